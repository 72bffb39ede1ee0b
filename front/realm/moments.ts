import type * as fellows from './alliance/fellows.ts';
import type * as smallTalk from './chat/small-talk.ts';
import { type Checks, text, whole } from './checks.ts';
import type * as encounters from './map/encounters.ts';
import type * as frontier from './map/frontier.ts';
import type * as marches from './map/marches.ts';
import type * as rallies from './map/rallies.ts';
import type * as sieges from './map/sieges.ts';
import type * as strategy from './map/strategy.ts';
import type { ACT } from './people/population.ts';
import { edit, epoch, insert, remove, type Row, type World } from './record.ts';

/** What can be scheduled: the names in the subjects' `moments`. A subject that has some adds its line. */
export type MomentKind =
  | typeof ACT
  | keyof typeof encounters.moments
  | keyof typeof fellows.moments
  | keyof typeof frontier.moments
  | keyof typeof marches.moments
  | keyof typeof rallies.moments
  | keyof typeof sieges.moments
  | keyof typeof smallTalk.moments
  | keyof typeof strategy.moments;

/** One thing that will happen at one moment, such as an army's arrival. What comes every hour is no moment. */
export interface Moment extends Row {
  at: number;
  /** Names the function in a subject's `moments` that runs then. A stored one may be of another version. */
  kind: string;
  /** The row it is about. */
  target: number;
}

export interface Tables {
  moments: Moment;
}

export const tables: Checks<Tables> = { moments: { at: whole, kind: text, target: whole } };

/** [at, id]: earlier first, then in the order of their making. Removed and postponed ones stay until they come up. */
type Entry = [at: number, id: number];
const queues = new WeakMap<World, { epoch: number; heap: Entry[] }>();

const before = (a: Entry, b: Entry): boolean => a[0] < b[0] || (a[0] === b[0] && a[1] < b[1]);

function push(heap: Entry[], entry: Entry): void {
  let i = heap.length;
  while (i > 0) {
    const parent = (i - 1) >> 1;
    if (!before(entry, heap[parent]!)) break;
    heap[i] = heap[parent]!;
    i = parent;
  }
  heap[i] = entry;
}

function pop(heap: Entry[]): void {
  const last = heap.pop();
  if (!last || !heap.length) return;
  let i = 0;
  for (;;) {
    let child = 2 * i + 1;
    if (child >= heap.length) break;
    if (child + 1 < heap.length && before(heap[child + 1]!, heap[child]!)) child += 1;
    if (!before(heap[child]!, last)) break;
    heap[i] = heap[child]!;
    i = child;
  }
  heap[i] = last;
}

function queue(world: World): Entry[] {
  const now = epoch(world, 'moments');
  let held = queues.get(world);
  if (!held || held.epoch !== now) {
    const heap: Entry[] = Object.values(world.moments).map(({ at, id }) => [at, id]);
    // A sorted list is a heap.
    heap.sort((a, b) => a[0] - b[0] || a[1] - b[1]);
    queues.set(world, (held = { epoch: now, heap }));
  }
  return held.heap;
}

/** Lets something happen at a moment. The number cancels it. */
export function schedule(world: World, at: number, kind: MomentKind, target: number): number {
  const heap = queue(world);
  const { id } = insert(world, 'moments', { at, kind, target });
  push(heap, [at, id]);
  return id;
}

/** Lets the same thing happen again, or later than planned. */
export function postpone(world: World, id: number, at: number): void {
  const heap = queue(world);
  edit(world, 'moments', id).at = at;
  push(heap, [at, id]);
}

export const cancel = (world: World, id: number): void => remove(world, 'moments', id);

export function earliest(world: World): Readonly<Moment> | undefined {
  const heap = queue(world);
  for (;;) {
    const [first] = heap;
    if (!first) return undefined;
    const moment = world.moments[first[1]];
    if (moment?.at === first[0]) return moment;
    pop(heap);
  }
}
