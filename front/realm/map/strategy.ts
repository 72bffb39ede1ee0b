import type { OrderPlan } from '../../snapshot.ts';
import { terrainOrder, UNDERWAY } from '../../ground/siege-orders.ts';
import { CAPITAL, COLUMNS, sector } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { SMALLEST_MARCH } from '../../ground/travel.ts';
import { type Alliance, hasPeople, leader, members } from '../alliance/alliances.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { freeSoldiers } from '../city/city.ts';
import type { Lent } from '../city/city.ts';
import { grant } from '../city/simulated-town.ts';
import { DAY, HOUR, MINUTE, weekAt } from '../clock.ts';
import { schedule } from '../moments.ts';
import type { Moment } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { attempt, list, read, remember } from '../record.ts';
import type { World } from '../record.ts';
import { Refusal } from '../refusal.ts';
import type { Habit, Scene, Turn } from '../subject.ts';
import { armiesAt, armiesOf, hasFreePlace, homeOf, sideOf, travelTime, turnBack } from './armies.ts';
import type { Army } from './armies.ts';
import { MOST_FOR_PRIZE } from './calls.ts';
import { factsAt, FORTRESS_RATE, isPrize, wardensOf } from './lands.ts';
import { march, mobilize } from './marches.ts';
import { gather, gathered, hasJoined, join, ralliesOf, type Rally } from './rallies.ts';
import { militia } from './siege-combat.ts';
import { SIEGE } from './sieges.ts';
import { blockOf, landLimit, landsOf, wardensAt } from './territories.ts';

/**
 * How simulated commanders fight: they take land towards their neighbours, besiege what is weakly held, answer rallies
 * and alarms of their alliance, and spare whoever has little.
 */

/** Lands below its limit that an alliance leaves open for itself, and for the people in it. */
const SPARE = 1;
const SPARE_FOR_PEOPLE = 3;
/**
 * Room from which on they take neutral land, an alliance by itself and all on average; less is for what others hold, or
 * nobody could ever move again.
 */
const ROOM_FOR_NEUTRAL = 3;
const COMMON_ROOM = 1.5;
/** An alliance that holds no land within so many steps of its leader's home grows there first. */
const AROUND_HOME = 3;
/** An alliance tries to take the capital from others every so many weeks, but a long reign has all of them against it. */
const CAPITAL_WEEKS = 3;
const REIGN = 10 * DAY;
/** What each who is called to a prize gives for it, and how much stronger the garrison may look. */
const FOR_PRIZE = 0.8;
const DARING = 1.2;
/** Garrisons that its holders want in a prize. */
const PRIZE_GUARDS = 4;
/** An alliance with so few lands is left alone; one of people that are away, with so few. */
const LEAST = 2;
const LEAST_ASLEEP = 5;
/** People who were seen this lately can defend themselves. */
const AWAKE = 10 * MINUTE;
/** New alliances of people are left alone. */
const GRACE = 2 * DAY;
/**
 * After a conquest an alliance leaves others alone for so long: whoever lost a land sees the next attack coming. Young
 * alliances have no time for that.
 */
const REST = 5 * HOUR;
const YOUNG = 10 * DAY;
/** A garrison of a simulated commander stays this long. */
const WATCH = 8 * HOUR;

/** Most have nobody out, which is seen without a search. */
const isOut = (world: World, player: number): boolean => read(world, 'purses', player).away > 0;
const canSend = (world: World, player: number): boolean => !isOut(world, player) || hasFreePlace(world, player);

/** Steps across sides between two sectors. */
const distance = (a: number, b: number): number =>
  Math.abs(((a - 1) % COLUMNS) - ((b - 1) % COLUMNS)) +
  Math.abs(Math.floor((a - 1) / COLUMNS) - Math.floor((b - 1) / COLUMNS));

/** Whether a land's owner can bear the loss, with all that marches on their lands already. */
function isFair({ world, time }: Scene, owner: number): boolean {
  const people = members(world, owner).filter(({ account }) => account);
  if (people.length && read(world, 'alliances', owner).founded > time - GRACE) return false;
  const awake = !people.length || people.some(({ id }) => read(world, 'purses', id).seen > time - AWAKE);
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
  /** Neutral ones, those towards the goal first, or towards others. */
  neutral: number[];
}

/**
 * Where an alliance grows: home first, then every other one to the world's capital and the others to the nearest
 * stronghold that they lack. Where strongholds are no prize, the others have no goal until somebody holds the capital.
 */
function goalOf(world: World, alliance: number): number {
  const chief = leader(world, alliance);
  const home = chief && sectorOf(chief);
  if (home && landsOf(world, alliance).every(({ id }) => distance(id, home) > AROUND_HOME)) return home;
  if (alliance % 2) return CAPITAL;
  const [nearest] = list(world, 'lands')
    .filter(({ id, owner }) => owner !== alliance && wardensOf(world, id))
    .toSorted((a, b) => distance(a.id, home || CAPITAL) - distance(b.id, home || CAPITAL));
  return nearest?.id ?? (read(world, 'lands', CAPITAL).owner ? CAPITAL : 0);
}

/** What an alliance could take next, as far as only the lands decide it. */
const frontier = (world: World, alliance: number, goal: number): Frontier =>
  remember(world, `frontier/${alliance}/${goal}`, ['lands'], () => {
    const own = landsOf(world, alliance);
    const beside = [...new Set(own.flatMap(({ id }) => neighbours(id)))];
    const ownerOf = (id: number): number => read(world, 'lands', id).owner;
    const others = list(world, 'lands').filter(({ owner }) => owner && owner !== alliance);
    const away = (id: number): number =>
      others.reduce((least, land) => Math.min(least, distance(land.id, id)), COLUMNS);
    return {
      hostile: beside.filter((id) => ownerOf(id) && ownerOf(id) !== alliance),
      neutral: beside
        .filter((id) => !ownerOf(id))
        .map((id) => ({ id, steps: goal ? distance(id, goal) : away(id) }))
        .toSorted((a, b) => a.steps - b.steps)
        .map(({ id }) => id),
    };
  });

/** What stands on a land, as anybody can see it. */
const strength = (scene: Scene, sector: number): number =>
  militia(read(scene.world, 'lands', sector).level) +
  1.15 * wardensAt(scene, sector) +
  armiesAt(scene.world, sector)
    .filter(({ phase }) => phase === 'guard')
    .reduce((sum, { lent }) => sum + 1.15 * lent.power, 0);

/** One favoured order, one steady, one of their own choice. */
const planFor = (world: World, sector: number): OrderPlan => [
  terrainOrder(sector),
  'balance',
  pick(world, ['rush', 'guard', 'flank'] as const),
];

/** Lands that an alliance could still take, without those that it leaves open. */
const roomOf = (world: World, alliance: Readonly<Alliance>): number =>
  landLimit(alliance) - landsOf(world, alliance.id).length - (hasPeople(world, alliance.id) ? SPARE_FOR_PEOPLE : SPARE);

/** What the alliances of simulated commanders could still take, on average. */
const commonRoom = (world: World): number =>
  remember(world, 'common room', ['lands', 'alliances', 'commanders'], () => {
    const all = list(world, 'alliances').filter(({ id }) => !hasPeople(world, id));
    return all.reduce((sum, alliance) => sum + roomOf(world, alliance), 0) / Math.max(1, all.length);
  });

interface Target {
  sector: number;
  count: number;
}

/** A prize is worth nearly everybody whom a commander has, and their friends' soldiers. */
function choosePrize(turn: Turn, prize: number): Target | null {
  const { world, me } = turn;
  if (ralliesOf(world, me.alliance).some(({ sector: goal }) => goal === prize)) return null;
  const needed = Math.ceil(1.2 * strength(turn, prize)) + 2 * SMALLEST_MARCH;
  const most = Math.floor(0.9 * freeSoldiers(world, me));
  const company = willing(world, me.alliance)
    .filter(({ id }) => id !== me.id)
    .slice(0, MOST_FOR_PRIZE)
    .reduce((sum, friend) => sum + Math.floor(FOR_PRIZE * freeSoldiers(world, friend)), 0);
  return needed <= DARING * (most + company) ? { sector: prize, count: Math.min(needed, most) } : null;
}

function chooseCapital(turn: Turn): Target | null {
  const { realm, world, me, time } = turn;
  const { owner, taken } = read(world, 'lands', CAPITAL);
  const rests = owner > 0 && taken > time - REIGN && (weekAt(realm, time) + me.alliance) % CAPITAL_WEEKS > 0;
  return rests || blockOf(realm, world, me.alliance, CAPITAL, time).code ? null : choosePrize(turn, CAPITAL);
}

/** The best of some lands. */
const best = (ids: readonly number[], value: (id: number) => number): number =>
  ids.reduce((a, b) => (value(b) > value(a) ? b : a));

/** A fortress or a capital if there is one, a step towards the goal, or a land that their own surround already. */
function choosePrey(world: World, alliance: number, prey: readonly number[], goal: number): number {
  const rich = prey.filter((id) => factsAt(world, id).rate >= FORTRESS_RATE);
  if (rich.length && roll(world) < 0.5) return pick(world, rich);
  if (goal && roll(world) < 0.5) return best(prey, (id) => -distance(id, goal));
  // Fronts move, they do not fray.
  const around = (id: number): number =>
    neighbours(id).filter((next) => read(world, 'lands', next).owner === alliance).length;
  return best([pick(world, prey), pick(world, prey), pick(world, prey)], around);
}

/** The land that an alliance wants next, or 0: one of somebody else, or a neutral one while there is room to spare. */
function chooseLand(turn: Turn, alliance: Readonly<Alliance>): number {
  const { realm, world, me, time } = turn;
  const room = roomOf(world, alliance);
  if (room <= 0) return 0;
  const isOpen = (id: number): boolean => !blockOf(realm, world, alliance.id, id, time).code;
  const own = landsOf(world, alliance.id);
  const goal = goalOf(world, alliance.id);
  const { hostile, neutral } = own.length
    ? frontier(world, alliance.id, goal)
    : { hostile: [], neutral: neighbours(sectorOf(leader(world, alliance.id) ?? me)) };
  const [step] = neutral;
  const isNear = step && goal && wardensAt(turn, goal) && distance(step, goal) < room;
  if (isNear && isOpen(step) && roll(world) < 0.5) return step;
  const rests = alliance.founded < time - YOUNG && own.some(({ taken }) => taken > time - REST);
  const prey = !rests && roll(world) < 0.6 ? hostile.filter(isOpen) : [];
  if (prey.length) {
    const id = choosePrey(world, alliance.id, prey, goal);
    return isFair(turn, read(world, 'lands', id).owner) ? id : 0;
  }
  if (hostile.length && (room < ROOM_FOR_NEUTRAL || commonRoom(world) < COMMON_ROOM)) return 0;
  const id = neutral[rollWhole(world, 3)];
  return id && isOpen(id) ? id : 0;
}

/** A land worth marching to, and the soldiers it takes. */
function chooseTarget(turn: Turn): Target | null {
  const { world, me } = turn;
  const alliance = world.alliances[me.alliance];
  if (!alliance || !canSend(world, me.id)) return null;
  const capital = chooseCapital(turn);
  if (capital) return capital;
  const land = chooseLand(turn, alliance);
  if (!land) return null;
  if (wardensOf(world, land)) return choosePrize(turn, land);
  const count = Math.ceil(1.2 * strength(turn, land)) + 3 + rollWhole(world, 5);
  return count <= 0.7 * freeSoldiers(world, me) ? { sector: land, count } : null;
}

/** Soldiers that a simulated commander gives to a garrison. */
const watchOf = (world: World, me: Readonly<Commander>): number =>
  SMALLEST_MARCH + Math.floor(freeSoldiers(world, me) / 12);

/** An own land without a garrison, or a prize. */
function chooseRelief({ world, me }: Turn): Target | null {
  if (!me.alliance) return null;
  for (const { id: sector } of canSend(world, me.id) ? landsOf(world, me.alliance) : []) {
    if (!isPrize(world, sector)) continue;
    const guards = armiesAt(world, sector).filter(({ phase }) => phase === 'guard' || phase === 'out');
    if (guards.length < PRIZE_GUARDS && !guards.some(({ player }) => player === me.id)) {
      return { sector, count: Math.max(SMALLEST_MARCH, Math.floor(freeSoldiers(world, me) / 3)) };
    }
  }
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
      const { owner } = read(world, 'lands', target.sector);
      const together =
        wardensAt(turn, target.sector) || (owner && (isPrize(world, target.sector) || roll(world) < 0.4));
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
function part(world: World, me: Readonly<Commander>, { leader: caller, sector }: Readonly<Rally>): number {
  const free = freeSoldiers(world, me);
  if (isPrize(world, sector)) return Math.max(SMALLEST_MARCH, Math.floor(FOR_PRIZE * free));
  return world.commanders[caller]?.account ? Math.floor(free / 3) : watchOf(world, me);
}

function answerRally(scene: Scene, { target }: Readonly<Moment>): void {
  const { world, time } = scene;
  const rally = world.rallies[target];
  if (!rally || rally.due <= time || gathered(world, target).length > MOST_FOR_PRIZE) return;
  const friends = willing(world, rally.alliance).filter(({ id }) => !hasJoined(world, id, target));
  if (!friends.length) return;
  const me = pick(world, friends);
  send(scene, me, rally.sector, part(world, me, rally), (turn, _, plan, lent) => join(turn, rally, plan, lent));
}

/** The nearest friend comes to a land that is marched upon, if there is time. */
function answerAlarm(scene: Scene, { target }: Readonly<Moment>): void {
  const { world, time } = scene;
  const enemy = world.armies[target];
  if (enemy?.phase !== 'out') return;
  const { sector, due } = enemy;
  const [nearest] = willing(world, read(world, 'lands', sector).owner)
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
  if (!target) return;
  const { sector, count } = target;
  const { owner } = read(world, 'lands', sector);
  const together = wardensAt(scene, sector) || (isPrize(world, sector) && ![0, me.alliance].includes(owner));
  send(scene, me, sector, count, together ? gather : march);
}

export const moments = { rallyCall: answerRally, alarm: answerAlarm, watch };

export function mend({ world, time }: Scene): void {
  if (!list(world, 'moments').some(({ kind }) => kind === 'watch')) schedule(world, time + ROUND, 'watch', 0);
}

export const fresh = mend;
