import { FAST_WAIT } from '../../../shared/city-numbers.ts';
import type { ArmyPhase, OrderPlan } from '../../snapshot.ts';
import { center, city, type Point, SECTORS } from '../../ground/geometry.ts';
import { marchPosition } from '../../ground/position.ts';
import { MARCHES, marchSeconds } from '../../ground/travel.ts';
import { among, between, type Checks, listOf, number, optional, shape, type Test, text, whole } from '../checks.ts';
import { isLent, type Lent, sendHome } from '../city/city.ts';
import { schedule } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, list, listBy, type New, read, type Realm, remove, type Row, type World } from '../record.ts';
import type { Scene } from '../subject.ts';
import { isTrailOpen } from './trails.ts';

/** A detachment that its commander's city lent to the world. It exists until its soldiers are home again. */
export interface Army extends Row {
  player: number;
  phase: ArmyPhase;
  /** Where it goes, stands or comes from. */
  sector: number;
  lent: Lent;
  plan: OrderPlan;
  /** Grows with every new destination. */
  revision: number;
  depart: number;
  due: number;
  /** Milliseconds of the whole way out. */
  travel: number;
  /** Where the present leg began, after a new order or a recall on the way. */
  from?: Point;
  /** It goes nowhere before this. */
  rest: number;
  /** The rally that it waits for, or 0. */
  rally: number;
  /** Its best assault run against the present target. */
  assault?: SiegeRun;
  /** Its best rampart runs, by siege. */
  ramparts: RampartRun[];
}

/** Result of a skill game for one siege: the seed of the run, then the best score and the percent of power it adds. */
export interface SiegeRun {
  seed: number;
  /** When the latest run began. */
  begun?: number;
  score?: number;
  bonus?: number;
}

export interface RampartRun extends SiegeRun {
  siege: number;
  /** While a run is open, and of the run that was judged last. */
  token?: string;
  judged?: string;
}

export interface Tables {
  armies: Army;
}

const order = among('balance', 'rush', 'guard', 'flank');
const isPlan = (value: unknown): value is OrderPlan => listOf(order)(value) && value.length === 3;
const point: Test<Point> = shape<Point>({ x: number, y: number });
const run = { seed: whole, begun: optional(whole), score: optional(whole), bonus: optional(whole) };

export const tables: Checks<Tables> = {
  armies: {
    player: whole,
    phase: among<ArmyPhase>('rally', 'out', 'siege', 'guard', 'return', 'war'),
    sector: between(1, SECTORS),
    lent: isLent,
    plan: isPlan,
    revision: whole,
    depart: whole,
    due: whole,
    travel: whole,
    from: optional(point),
    rest: whole,
    rally: whole,
    assault: optional(shape<SiegeRun>(run)),
    ramparts: listOf(shape<RampartRun>({ ...run, siege: whole, token: optional(text), judged: optional(text) })),
  },
};

export const homeOf = ({ id, name, alliance, slot, hq }: Readonly<Commander>): Point =>
  city([id, name, alliance, slot, hq]);

/** The alliance that an army fights for. */
export const sideOf = (world: World, { player }: Pick<Army, 'player'>): number =>
  world.commanders[player]?.alliance ?? 0;

export const armiesOf = (world: World, player: number): readonly Readonly<Army>[] =>
  listBy(world, 'armies', 'player', player);

export const armiesAt = (world: World, sector: number): readonly Readonly<Army>[] =>
  listBy(world, 'armies', 'sector', sector);

/** Armies in the weekly war take none of a commander's three places. */
export const hasFreePlace = (world: World, player: number): boolean =>
  armiesOf(world, player).filter(({ phase }) => phase !== 'war').length < MARCHES;

export const whereIs = (world: World, army: Readonly<Army>, time: number): Point =>
  marchPosition(army, homeOf(read(world, 'commanders', army.player)), center(army.sector), time)!;

/** Milliseconds from a point to a sector, by the trails that are open now. */
export function travelTime({ realm, world, time }: Scene, player: number, from: Point, sector: number): number {
  return isFast(realm, read(world, 'commanders', player))
    ? FAST_WAIT * 1000
    : marchSeconds(from, center(sector), isTrailOpen(world, sector, time)) * 1000;
}

const isFast = (realm: Realm, { account }: Readonly<Commander>): boolean =>
  !!account && !!realm.common.seats[account]?.fast;

/** A new army; its arrival is planned when it marches. */
export function muster(
  world: World,
  army: Pick<Army, 'player' | 'phase' | 'sector' | 'lent' | 'plan' | 'depart' | 'due' | 'travel'> & Partial<New<Army>>,
): Army {
  const row = insert(world, 'armies', { revision: 1, rest: 0, rally: 0, ramparts: [], ...army });
  if (row.phase === 'out') schedule(world, row.due, 'arrival', row.id);
  return row;
}

/** Turns an army home from where it is; after a lost siege it rests first. */
export function turnBack(scene: Scene, id: number, rest = 0): void {
  const { realm, world, time } = scene;
  const army = read(world, 'armies', id);
  const commander = read(world, 'commanders', army.player);
  const here = whereIs(world, army, time);
  const depart = Math.max(time + rest, army.phase === 'return' ? 0 : army.rest);
  const change: Partial<Army> = { phase: 'return', depart, rest: depart, rally: 0, ramparts: [] };
  let way: number;
  if (isFast(realm, commander)) way = FAST_WAIT * 1000;
  else if (army.from) {
    // It left its first way: the way home is measured anew.
    change.from = here;
    way = marchSeconds(here, homeOf(commander), false) * 1000;
  } else {
    // A rally goes at the pace of its farthest army; each of them comes home at its own.
    const full = Math.min(army.travel, marchSeconds(homeOf(commander), center(army.sector), false) * 1000);
    const gone = army.phase === 'out' ? Math.min(1, Math.max(0, time - army.depart) / (army.travel || 1)) : 1;
    change.travel = full;
    way = Math.round(full * gone);
  }
  change.due = depart + way;
  const row = edit(world, 'armies', id);
  Object.assign(row, change);
  delete row.assault;
  schedule(world, depart + way, 'homecoming', id);
}

/** Gives the soldiers back to their city at once. */
export function dissolve(world: World, id: number): void {
  const { player, lent } = read(world, 'armies', id);
  remove(world, 'armies', id);
  sendHome(world, player, { soldiers: lent });
}

/** Armies whose commander was set aside go with them. */
export function mend({ world }: Scene): void {
  for (const { id, player } of list(world, 'armies')) if (!world.commanders[player]) remove(world, 'armies', id);
}
