import type { Command, Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { TimedTask } from '../timed-tasks.ts';
import type { Input } from './tables.ts';

/** One order of the workshop; play seconds. Only the first batch of the queue runs. */
export interface FactoryBatch {
  /** Product index, 0 to 6. */
  i: number;
  /** 1, 3 or 5 units. */
  count: number;
  /** What was taken when it was ordered, zero amounts left out. */
  paid: Partial<Record<Input, number>>;
  start: number;
  end: number;
}

export interface FactoryRecord {
  alloy: number;
  cloth: number;
  cell: number;
  /** Mastery manuals. */
  books: number;
  /** The time reserve, in seconds. */
  seconds: number;
  /** Units completed over time. */
  made: number;
  /** Counts every change, so that a tap on an older view is refused. */
  revision: number;
  queue: FactoryBatch[];
  /** Calendar day of `done`, −1 before any delivery. */
  day: number;
  /** Market orders (0 to 2) delivered on that day. */
  done: number[];
}

export interface FactoryQuote {
  paid: Partial<Record<Input, number>>;
  /** Products made inside the batch, the ordered one last. */
  steps: { i: number; n: number }[];
  duration: number;
  /** The workshop and the product's building stand. */
  ready: boolean;
  affordable: boolean;
}

export interface MarketOrder {
  day: number;
  /** Index of the order, and of the intermediate good that it asks for. */
  i: number;
  count: number;
  /** 0 reserve time, 1 recruitment tickets, 2 heirloom sparks. */
  prize: number;
  done: boolean;
}

export type FastKind =
  | 'build'
  | 'study'
  | 'training'
  | 'healing'
  | 'refining'
  | 'forging'
  | 'district'
  | 'drill'
  | 'prestige';

/** A running task that the time reserve can shorten. */
export interface FastTarget {
  kind: FastKind;
  j: TimedTask;
  id: string;
  /** Names the task at its present deadline. */
  key: string;
}

/** What orders and quotes read of a commander or of a seat's own record. */
export type Maker = Pick<Commander, 'buildings' | 'food' | 'metal' | 'cores' | 'factory' | 'fastTimers'>;

export type Busy = Pick<
  Commander,
  'job' | 'otherJobs' | 'study' | 'training' | 'healing' | 'refining' | 'forging' | 'drills' | 'outskirts' | 'prestige'
>;

export function init(p: Pick<Commander, 'factory'>): FactoryRecord {
  return (p.factory ??= {
    alloy: 0,
    cloth: 0,
    cell: 0,
    books: 0,
    seconds: 0,
    made: 0,
    revision: 0,
    queue: [],
    day: -1,
    done: [],
  });
}

// stand-in: workshop
export function capacity(_p: Pick<Commander, 'buildings'>): number {
  return 2;
}

// stand-in: workshop
export function quote(_p: Maker, _product: number, _count: number): FactoryQuote | null {
  return null;
}

// stand-in: workshop
export function finish(_p: Commander, _now: number): void {}

// stand-in: workshop
export function requests(_p: Pick<Commander, 'factory'>, _clock: number): MarketOrder[] {
  return [];
}

// stand-in: workshop
export function tasks(_p: Busy): FastTarget[] {
  return [];
}

// stand-in: workshop
export function bookXP(_p: Pick<Commander, 'heroes' | 'experience'>, _hero: string): number {
  return 0;
}

// stand-in: workshop
export function order(
  _w: World,
  _p: Commander,
  _command: Command,
  _services: Pick<EngineServices, 'complete' | 'report'>,
): boolean {
  return false;
}

// stand-in: workshop
export function validate(p: Commander): void {
  init(p);
}
