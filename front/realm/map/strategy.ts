import type { OrderPlan } from '../../snapshot.ts';
import { terrainOrder, UNDERWAY } from '../../ground/siege-orders.ts';
import { COLUMNS, sector } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { SMALLEST_MARCH } from '../../ground/travel.ts';
import { hasPeople, leader, members } from '../alliance/alliances.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { freeSoldiers } from '../city/city.ts';
import type { Lent } from '../city/city.ts';
import { grant } from '../city/simulated-town.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { schedule } from '../moments.ts';
import type { Moment } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { attempt, list, remember } from '../record.ts';
import type { World } from '../record.ts';
import { Refusal } from '../refusal.ts';
import type { Habit, Scene, Turn } from '../subject.ts';
import { armiesAt, armiesOf, hasFreePlace, homeOf, sideOf, travelTime, turnBack } from './armies.ts';
import type { Army } from './armies.ts';
import { MOST_ANSWERS } from './calls.ts';
import { march, mobilize } from './marches.ts';
import { gathered, hasJoined, join } from './rallies.ts';
import { militia } from './siege-combat.ts';
import { SIEGE } from './sieges.ts';
import { blockOf, landLimit, landsOf } from './territories.ts';

/**
 * How simulated commanders fight: they take land towards their neighbours, besiege what is weakly held, answer rallies
 * and alarms of their alliance, and spare whoever has little.
 */

/** Lands below its limit that an alliance leaves open for itself, and for the people in it. */
const SPARE = 1;
const SPARE_FOR_PEOPLE = 3;
/** Room from which on they take neutral land; less is for what others hold, or nobody could ever move again. */
const ROOM_FOR_NEUTRAL = 3;
/** An alliance with so few lands is left alone; one of people that are away, with so few. */
const LEAST = 2;
const LEAST_ASLEEP = 5;
/** People who were seen this lately can defend themselves. */
const AWAKE = 10 * MINUTE;
/** New alliances of people are left alone. */
const GRACE = 2 * DAY;
/** A garrison of a simulated commander stays this long. */
const WATCH = 8 * HOUR;

/** Most have nobody out, which is seen without a search. */
const isOut = (world: World, player: number): boolean => world.purses[player].away > 0;
const canSend = (world: World, player: number): boolean => !isOut(world, player) || hasFreePlace(world, player);

/** Steps across sides between two sectors. */
const distance = (a: number, b: number): number =>
  Math.abs(((a - 1) % COLUMNS) - ((b - 1) % COLUMNS)) +
  Math.abs(Math.floor((a - 1) / COLUMNS) - Math.floor((b - 1) / COLUMNS));

/** Whether a land's owner can bear the loss, with all that marches on their lands already. */
function isFair({ world, time }: Scene, owner: number): boolean {
  const people = members(world, owner).filter(({ account }) => account);
  if (people.length && world.alliances[owner].founded > time - GRACE) return false;
  const awake = !people.length || people.some(({ id }) => world.purses[id].seen > time - AWAKE);
  const lands = landsOf(world, owner);
  const least = awake ? LEAST : LEAST_ASLEEP;
  if (lands.length <= least) return false;
  const threatened = lands.filter(({ id }) =>
    armiesAt(world, id).some((army) => UNDERWAY.includes(army.phase) && sideOf(world, army) !== owner),
  );
  return lands.length - threatened.length > least;
}

function sectorOf(commander: Readonly<Commander>): number {
  const { x, y } = homeOf(commander);
  return sector(x, y);
}

interface Frontier {
  /** Lands of others beside an alliance's own. */
  hostile: number[];
  /** Neutral ones, those towards others first: alliances grow towards each other. */
  neutral: number[];
}

/** What an alliance could take next, as far as only the lands decide it. */
const frontier = (world: World, alliance: number): Frontier =>
  remember(world, `frontier/${alliance}`, ['lands'], () => {
    const own = landsOf(world, alliance);
    const beside = [...new Set(own.flatMap(({ id }) => neighbours(id)))];
    const ownerOf = (id: number): number => world.lands[id].owner;
    const others = list(world, 'lands').filter(({ owner }) => owner && owner !== alliance);
    const away = (id: number): number =>
      others.reduce((least, land) => Math.min(least, distance(land.id, id)), COLUMNS);
    return {
      hostile: beside.filter((id) => ownerOf(id) && ownerOf(id) !== alliance),
      neutral: beside
        .filter((id) => !ownerOf(id))
        .map((id) => ({ id, steps: away(id) }))
        .toSorted((a, b) => a.steps - b.steps)
        .map(({ id }) => id),
    };
  });

/** What stands on a land, as anybody can see it. */
const strength = (world: World, sector: number): number =>
  militia(world.lands[sector].level) +
  armiesAt(world, sector)
    .filter(({ phase }) => phase === 'guard')
    .reduce((sum, { lent }) => sum + 1.15 * lent.power, 0);

/** One favoured order, one steady, one of their own choice. */
const planFor = (world: World, sector: number): OrderPlan => [
  terrainOrder(sector),
  'balance',
  pick(world, ['rush', 'guard', 'flank'] as const),
];

/** A land worth marching to, and the soldiers it takes. */
function chooseTarget(turn: Turn): { sector: number; count: number } | null {
  const { realm, world, me, time } = turn;
  const alliance = world.alliances[me.alliance];
  if (!alliance || !canSend(world, me.id)) return null;
  const own = landsOf(world, alliance.id).length;
  const room = landLimit(alliance) - own - (hasPeople(world, alliance.id) ? SPARE_FOR_PEOPLE : SPARE);
  if (room <= 0) return null;
  const { hostile, neutral } = own
    ? frontier(world, alliance.id)
    : { hostile: [], neutral: neighbours(sectorOf(leader(world, alliance.id) ?? me)) };
  const fights = hostile.length > 0 && roll(world) < 0.6;
  const id = fights ? pick(world, hostile) : neutral[rollWhole(world, 3)];
  if (!id || (!fights && room < ROOM_FOR_NEUTRAL) || blockOf(realm, world, alliance.id, id, time).code) return null;
  if (fights && !isFair(turn, world.lands[id].owner)) return null;
  const count = Math.ceil(1.2 * strength(world, id)) + 3 + rollWhole(world, 5);
  return count <= 0.7 * freeSoldiers(world, me) ? { sector: id, count } : null;
}

/** Soldiers that a simulated commander gives to a garrison. */
const watchOf = (world: World, me: Readonly<Commander>): number =>
  SMALLEST_MARCH + Math.floor(freeSoldiers(world, me) / 12);

/** An own land without a garrison. */
function chooseRelief({ world, me }: Turn): { sector: number; count: number } | null {
  if (!me.alliance) return null;
  const bare = landsOf(world, me.alliance).filter(({ id }) => !armiesAt(world, id).length);
  if (!bare.length || !canSend(world, me.id)) return null;
  return { sector: pick(world, bare).id, count: watchOf(world, me) };
}

/** A garrison that has stood long enough. */
const tired = ({ world, time }: Scene, player: number): Readonly<Army> | undefined =>
  isOut(world, player)
    ? armiesOf(world, player).find(({ phase, due }) => phase === 'guard' && due < time - WATCH)
    : undefined;

export const habits: readonly Habit[] = [
  {
    weight: { conqueror: 5, intensive: 3, regular: 2, collaborative: 1, casual: 1, explorer: 1 },
    choose(turn) {
      const { world } = turn;
      const target = chooseTarget(turn);
      if (!target) return null;
      // Against somebody's land they like company.
      const together = world.lands[target.sector].owner && roll(world) < 0.4;
      const plan = planFor(world, target.sector);
      return { action: together ? 'world.rally' : 'world.march', ...target, plan, requireTrail: false };
    },
  },
  {
    weight: { conqueror: 3, intensive: 3, regular: 3, collaborative: 3, casual: 3, explorer: 3, industrial: 3 },
    choose(turn) {
      const army = tired(turn, turn.me.id);
      return army ? { action: 'world.recall', id: army.id } : null;
    },
  },
  {
    weight: { collaborative: 3, regular: 1, industrial: 1, intensive: 1 },
    choose(turn) {
      const target = chooseRelief(turn);
      return (
        target && { action: 'world.march', ...target, plan: planFor(turn.world, target.sector), requireTrail: false }
      );
    },
  },
];

// What cannot wait for somebody's next turn --------------------------------------------------------------------------

type Go = (turn: Turn, sector: number, plan: OrderPlan, lent: Lent) => void;

/** Sends a simulated commander's soldiers, if the rules let them go. */
function send(scene: Scene, me: Readonly<Commander>, sector: number, count: number, go: Go = march): void {
  const { realm, world } = scene;
  const turn = { ...scene, me };
  const plan = planFor(world, sector);
  try {
    attempt(realm, () => {
      const wish = mobilize(turn, sector, { requireTrail: false, count, plan });
      go(turn, sector, plan, grant(world, me, wish)!);
    });
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
}

const simulated = (world: World, alliance: number): Readonly<Commander>[] =>
  members(world, alliance).filter(({ behaviour }) => behaviour && behaviour !== 'inactive');

const willing = (world: World, alliance: number): Readonly<Commander>[] =>
  simulated(world, alliance).filter(({ id }) => canSend(world, id));

/** They give a third to a person's call, and little to each other's: a newcomer's twenty soldiers must count. */
const part = (world: World, me: Readonly<Commander>, caller: number): number =>
  world.commanders[caller]?.account ? Math.floor(freeSoldiers(world, me) / 3) : watchOf(world, me);

function answerRally(scene: Scene, { target }: Readonly<Moment>): void {
  const { world, time } = scene;
  const rally = world.rallies[target];
  if (!rally || rally.due <= time || gathered(world, target).length > 2 * MOST_ANSWERS) return;
  const friends = willing(world, rally.alliance).filter(({ id }) => !hasJoined(world, id, target));
  if (!friends.length) return;
  const me = pick(world, friends);
  send(scene, me, rally.sector, part(world, me, rally.leader), (turn, _, plan, lent) => join(turn, rally, plan, lent));
}

/** The nearest friend comes to a land that is marched upon, if there is time. */
function answerAlarm(scene: Scene, { target }: Readonly<Moment>): void {
  const { world, time } = scene;
  const enemy = world.armies[target];
  if (enemy?.phase !== 'out') return;
  const { sector, due } = enemy;
  const [nearest] = willing(world, world.lands[sector].owner)
    .map((me) => ({ me, arrival: time + travelTime(scene, me.id, homeOf(me), sector) }))
    .filter(({ arrival }) => arrival < due + SIEGE)
    .toSorted((a, b) => a.arrival - b.arrival || a.me.id - b.me.id);
  if (nearest) send(scene, nearest.me, sector, watchOf(world, nearest.me));
}

/** Every few minutes somebody in a world moves soldiers, so that whoever looks at the map sees it live. */
const ROUND = 2 * MINUTE;
const ATTACKS = 0.35;

function watch(scene: Scene): void {
  const { world, time } = scene;
  schedule(world, time + ROUND / 2 + rollWhole(world, ROUND), 'watch', 0);
  const alliances = list(world, 'alliances');
  const friends = alliances.length ? simulated(world, pick(world, alliances).id) : [];
  if (!friends.length) return;
  const me = pick(world, friends);
  const army = tired(scene, me.id);
  if (army) {
    turnBack(scene, army.id);
    return;
  }
  const turn = { ...scene, me };
  const target = roll(world) < ATTACKS ? chooseTarget(turn) : chooseRelief(turn);
  if (target) send(scene, me, target.sector, target.count);
}

export const moments = { rallyCall: answerRally, alarm: answerAlarm, watch };

export function mend({ world, time }: Scene): void {
  if (!list(world, 'moments').some(({ kind }) => kind === 'watch')) schedule(world, time + ROUND, 'watch', 0);
}

export const fresh = mend;
