/** Marches: out to a land, on to another, and home. Armies of a rally leave together (`rallies.ts`). */
import type { Dispatch, OrderPlan, WorldArmy } from '../../snapshot.ts';
import { closedBefore, UNDERWAY } from '../../ground/siege-orders.ts';
import type { Point } from '../../ground/geometry.ts';
import { ALL_AWAY, LARGEST_MARCH, SMALLEST_MARCH } from '../../ground/travel.ts';
import { type CityWish, freeSoldiers, type Lent } from '../city/city.ts';
import { flag, plan, squad, whole } from '../fields.ts';
import { type Moment, type MomentKind, schedule } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, list, listBy, read, remember, remove, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, Turn, View } from '../subject.ts';
import {
  type Army,
  armiesAt,
  armiesOf,
  dissolve,
  hasFreePlace,
  homeOf,
  muster,
  sideOf,
  travelTime,
  turnBack,
  whereIs,
} from './armies.ts';
import { call } from './calls.ts';
import { factsOf, landName } from './lands.ts';
import { tell } from './news.ts';
import { assaultEnd, besiege, gamePoints, liftEmpty, settle, siegeOf, threatsTo } from './sieges.ts';
import { blockOf, wardensAt } from './territories.ts';
import { isTrailOpen } from './trails.ts';

/** The fields that every order has which sends soldiers out of the city. */
export const dispatchFields = { squad, requireTrail: flag, count: whole(), plan };

/** Refuses a land that the commander's alliance neither holds nor may take. */
function mustBeOpen({ realm, world, time }: Scene, me: Readonly<Commander>, sector: number): void {
  must(me.alliance, 'Une alliance est nécessaire pour conquérir une terre.');
  if (read(world, 'lands', sector).owner === me.alliance) return;
  const { code, text } = blockOf(realm, world, me.alliance, sector, time);
  must(!code, text || 'Ce secteur est fermé à la tarrowen.');
}

const mustHaveTrail = ({ world, time }: Scene, sector: number, required: boolean): void =>
  must(!required || isTrailOpen(world, sector, time), 'La piste vient de fermer. Vérifie le trajet, puis recommence.');

/** What a march wants of the city, once everything else allows it. */
export function mobilize(turn: Turn, sector: number, { squad: team, requireTrail, count }: Dispatch): CityWish {
  const { world, me } = turn;
  mustBeOpen(turn, me, sector);
  must(hasFreePlace(world, me.id), ALL_AWAY);
  const free = freeSoldiers(world, me);
  must(free >= SMALLEST_MARCH, `Il faut ${SMALLEST_MARCH} soldats dans ta cité. Tu en as ${free}.`);
  const most = Math.min(LARGEST_MARCH, free);
  must(count >= SMALLEST_MARCH && count <= most, `Choisis de ${SMALLEST_MARCH} à ${most} soldats.`);
  mustHaveTrail(turn, sector, requireTrail);
  return { soldiers: { count, ...(team !== undefined && { squad: team }) } };
}

/** The simulated friends of whoever holds its target hear of an army that has set out. */
export function warn(scene: Scene, id: number): void {
  const { world } = scene;
  const army = read(world, 'armies', id);
  if (![0, sideOf(world, army)].includes(read(world, 'lands', army.sector).owner)) call(scene, 'alarm', id);
}

export function march(turn: Turn, sector: number, orders: OrderPlan, lent: Lent): void {
  const { world, me, time } = turn;
  const travel = travelTime(turn, me.id, homeOf(me), sector);
  const way = { depart: time, due: time + travel, travel };
  const { id } = muster(world, { player: me.id, phase: 'out', sector, lent, plan: orders, ...way });
  warn(turn, id);
}

function own({ world, me }: Turn, id: number): Readonly<Army> {
  const army = world.armies[id];
  must(army?.player === me.id, 'Cette armée a terminé sa mission.');
  return army;
}

const MOVABLE = ['out', 'siege', 'guard', 'return'];
const RECALLABLE = ['out', 'siege', 'guard'];

const redirectBlock = ({ phase }: Readonly<Army>): string =>
  phase === 'rally'
    ? 'Quitte le rassemblement pour changer de cible.'
    : phase === 'war'
      ? 'Ces soldats servent dans la guerre des Varrows.'
      : '';

/** Points of a way are sent and stored to a tenth of a unit. */
const tenth = ({ x, y }: Point): Point => ({ x: Math.round(x * 10) / 10, y: Math.round(y * 10) / 10 });

export const orders: Orders = {
  'world.march': {
    fields: { ...dispatchFields, sector: whole(1, 500) },
    ask: (turn, fields) => mobilize(turn, fields.sector, fields),
    apply: (turn, fields, lent) => march(turn, fields.sector, fields.plan, lent!),
  },
  'world.redirect': {
    fields: { id: whole(1), revision: whole(), sector: whole(1, 500), requireTrail: flag, plan },
    apply(turn, fields) {
      const { world, me, time } = turn;
      const army = own(turn, fields.id);
      const { sector } = fields;
      must(army.revision === fields.revision, 'Cette armée a déjà reçu un autre ordre. Choisis-la de nouveau.');
      must(MOVABLE.includes(army.phase), redirectBlock(army));
      must(sector !== army.sector || army.phase === 'return', 'Choisis un autre secteur.');
      mustBeOpen(turn, me, sector);
      mustHaveTrail(turn, sector, fields.requireTrail);
      const from = tenth(whereIs(world, army, time));
      const left = army.sector;
      const depart = Math.max(time, army.rest);
      const travel = travelTime(turn, me.id, from, sector);
      const row = edit(world, 'armies', army.id);
      Object.assign(row, { phase: 'out', sector, from, depart, due: depart + travel, travel, ramparts: [] });
      row.plan = fields.plan;
      row.revision += 1;
      delete row.assault;
      schedule(world, depart + travel, 'arrival', army.id);
      warn(turn, army.id);
      liftEmpty(turn, left);
    },
  },
  'world.plan': {
    fields: { id: whole(1), plan },
    apply(turn, fields) {
      const { id, phase } = own(turn, fields.id);
      must([...UNDERWAY, 'guard'].includes(phase), 'Ces ordres ne peuvent plus changer.');
      edit(turn.world, 'armies', id).plan = fields.plan;
    },
  },
  'world.recall': {
    fields: { id: whole(1) },
    apply(turn, fields) {
      const { id, phase, sector } = own(turn, fields.id);
      must(RECALLABLE.includes(phase), 'Cette armée ne peut pas être rappelée maintenant.');
      turnBack(turn, id);
      liftEmpty(turn, sector);
    },
  },
};

/** The end of a way out: a garrison, a siege, or the way back when the land has closed meanwhile. */
function arrive(scene: Scene, { target, at }: Readonly<Moment>): void {
  const { realm, world, time } = scene;
  const army = world.armies[target];
  if (army?.phase !== 'out' || army.due !== at) return;
  const { player, sector } = army;
  const side = sideOf(world, army);
  if (side && read(world, 'lands', sector).owner === side) {
    settle(scene, target);
    tell(scene, player, `Tes soldats gardent le secteur ${sector}.`);
    return;
  }
  const { code, text, until } = blockOf(realm, world, side, sector, time);
  // A pause after a capture holds the siege up, it does not send anybody home.
  const waits = code === 'delay';
  if (code && !waits && !siegeOf(world, sector, side)) {
    turnBack(scene, target);
    tell(scene, player, `${closedBefore(sector)} ${text} Tes soldats rentrent.`);
  } else besiege(scene, target, side, waits ? until : time);
}

function comeHome(scene: Scene, { target, at }: Readonly<Moment>): void {
  const army = scene.world.armies[target];
  if (army?.phase !== 'return' || army.due !== at) return;
  const { player, lent } = army;
  dissolve(scene.world, target);
  tell(scene, player, `${lent.count} soldats sont rentrés dans la cité.`);
}

export const moments = { arrival: arrive, homecoming: comeHome };

/** Soldiers in a garrison, a siege or a rally whose commander has changed sides go home. */
export function sendStrangersHome(scene: Scene, armies: readonly Readonly<Army>[]): void {
  const { world } = scene;
  for (const army of armies) {
    const { id, phase, sector, rally } = army;
    const side = sideOf(world, army);
    if (phase === 'rally' && world.rallies[rally]?.alliance !== side) {
      dissolve(world, id);
      if (!listBy(world, 'armies', 'rally', rally).length) remove(world, 'rallies', rally);
    }
    if (phase !== 'guard' && phase !== 'siege') continue;
    const stays =
      phase === 'guard' ? side && read(world, 'lands', sector).owner === side : siegeOf(world, sector, side);
    if (stays) continue;
    turnBack(scene, id);
    liftEmpty(scene, sector);
  }
}

/** Whoever leaves an alliance takes the soldiers along at once; the hour finds those that an order has missed. */
export function hour(scene: Scene): void {
  sendStrangersHome(scene, list(scene.world, 'armies'));
}

const MOMENTS: Partial<Record<Army['phase'], MomentKind>> = { out: 'arrival', return: 'homecoming' };

/** Whoever is on the way arrives, also when the moment of it was set aside. */
export function mend({ world }: Scene): void {
  const planned = new Set(list(world, 'moments').map(({ kind, target, at }) => `${kind}/${target}/${at}`));
  for (const { id, phase, due } of list(world, 'armies')) {
    const kind = MOMENTS[phase];
    if (kind && !planned.has(`${kind}/${id}/${due}`)) schedule(world, due, kind, id);
  }
}

// What players see ---------------------------------------------------------------------------------------------------

/** What anybody may know of an army. */
function seen(world: World, army: Readonly<Army>): WorldArmy {
  const { id, player, sector, phase, lent, from, travel } = army;
  // A garrison waits for nothing.
  const { depart, due } = phase === 'guard' ? { depart: 0, due: 0 } : army;
  const entry: WorldArmy = {
    id,
    player,
    alliance: sideOf(world, army),
    sector,
    phase,
    count: lent.count,
    power: Math.round(lent.power),
    depart,
    due,
    travel,
  };
  return from ? { ...entry, from } : entry;
}

function mine(scene: Scene, army: Readonly<Army>): WorldArmy {
  const { world } = scene;
  const { lent, plan: present, revision, rest, sector, assault } = army;
  const until = assaultEnd(scene, army);
  const threats = threatsTo(world, army);
  return {
    ...seen(world, army),
    label: `Secteur ${sector} · ${landName(sector)}`,
    revision,
    canRedirect: MOVABLE.includes(army.phase),
    redirectBlock: redirectBlock(army),
    restUntil: rest,
    plan: present,
    ...(lent.team && { team: { army: lent.team.army, name: lent.team.name, heroes: lent.team.heroes } }),
    ...(until && {
      assault: {
        until,
        seed: assault?.seed ?? 0,
        ...(assault?.score !== undefined && {
          score: assault.score,
          bonus: assault.bonus ?? 0,
          points: gamePoints(army, assault),
        }),
      },
    }),
    ...(threats.length && { ramparts: threats }),
  };
}

/** The garrison of a land without one's own part, as one entry: who exactly stands there is nobody's business. */
function garrison(world: World, [first, ...others]: readonly Readonly<Army>[]): WorldArmy {
  const entry = { ...seen(world, first!), travel: 0 };
  delete entry.from;
  for (const { lent } of others) {
    entry.count += lent.count;
    entry.power += Math.round(lent.power);
  }
  return entry;
}

/** Soldiers of its own on a neutral land; they are nobody's army. */
function wardens(scene: Scene, sector: number): WorldArmy {
  const count = wardensAt(scene, sector);
  const still = { phase: 'guard', depart: 0, due: 0, travel: 0 } as const;
  return { id: -sector, player: 0, alliance: 0, sector, count, power: count, ...still };
}

interface Shown {
  /** Whoever gathers still stands at home: their target is their alliance's own business. */
  moving: WorldArmy[];
  /** By sector. */
  garrisons: Map<number, WorldArmy>;
}

/** Wardens who come back are seen when the next army moves. */
const shown = (scene: Scene): Shown =>
  remember(scene.world, 'armies shown', ['armies', 'commanders', 'lands'], () => {
    const { world } = scene;
    const all = list(world, 'armies');
    const guards = new Set(all.filter(({ phase }) => phase === 'guard').map(({ sector }) => sector));
    const standing = (sector: number) => armiesAt(world, sector).filter(({ phase }) => phase === 'guard');
    return {
      moving: all.filter(({ phase }) => phase !== 'guard').map((army) => seen(world, army)),
      garrisons: new Map([
        ...factsOf(world).flatMap(({ id }) => (wardensAt(scene, id) ? [[id, wardens(scene, id)] as const] : [])),
        ...[...guards].map((sector) => [sector, garrison(world, standing(sector))] as const),
      ]),
    };
  });

function armies(scene: Scene, { id: me, alliance: side }: Readonly<Commander>): WorldArmy[] {
  const { world } = scene;
  const own = armiesOf(world, me);
  const { moving, garrisons } = shown(scene);
  const foreign = new Map(garrisons);
  for (const { phase, sector } of own) {
    if (phase !== 'guard') continue;
    const others = armiesAt(world, sector).filter((army) => army.phase === 'guard' && army.player !== me);
    if (others.length) foreign.set(sector, garrison(world, others));
    else foreign.delete(sector);
  }
  return [
    ...own.map((army) => mine(scene, army)),
    ...moving.filter(
      ({ player, phase, alliance }) => player !== me && (phase !== 'rally' || (side > 0 && alliance === side)),
    ),
    ...foreign.values(),
  ];
}

export const view: View = { world: (look) => ({ armies: armies(look, look.me) }) };
