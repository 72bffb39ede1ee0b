import type { Order } from '../../engine/commands.ts';
import type { Commander, Cost, World } from '../../ground/records.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { isDue } from '../deadline.ts';
import { FOOD, GROUP, LIMIT } from './tables.ts';

/**
 * Groups of basic recruits that train one after another on the barracks' clock, also while the commander is away.
 * The commander's `muster`, absent until the first order.
 */
export interface MusterQueue {
  /** Rises with every order and every start of a group, so that an old tap cannot act on a changed queue. */
  revision: number;
  /** Recruits of each waiting group, already paid for. The group in training is the commander's `training`. */
  queue: number[];
}

/** Seconds that `count` recruits take to train. */
type Duration = (p: Commander, count: number) => number;

/** The most groups that may wait. */
export const limit = LIMIT;

/** Recruits in waiting groups. */
export const waiting = (p: Pick<Commander, 'muster'>): number =>
  p.muster?.queue.reduce((sum, group) => sum + group, 0) ?? 0;

/** Recruits of a full group. */
export const size = (p: Pick<Commander, 'buildings'>): number => GROUP.base + GROUP.perLevel * p.buildings.barracks;

/** Recruits that the queue can still take; an idle barracks takes one more group. */
export const room = (p: Pick<Commander, 'buildings' | 'muster' | 'training'>): number =>
  size(p) * (LIMIT - (p.muster?.queue.length ?? 0) + (p.training ? 0 : 1));

/** Cuts recruits into full groups and a last one with the rest. */
export function groups(count: number, full: number): number[] {
  const cut: number[] = [];
  for (let left = count; left > 0; left -= full) cut.push(Math.min(left, full));
  return cut;
}

/**
 * Applies `musterAdd` or `musterCancel`. `space` is the garrison room that the host grants; recruits keep theirs from
 * the order on.
 */
export function order(
  w: World,
  p: Commander,
  command: Order<'musterAdd' | 'musterCancel'>,
  space: number,
  duration: Duration,
  pay: (w: World, p: Commander, cost: Cost) => boolean,
): boolean {
  const muster = p.muster ?? { revision: 0, queue: [] };
  if (command.revision !== muster.revision) return false;

  if (command.type === 'musterAdd') {
    const { count } = command;
    if (!Number.isSafeInteger(count) || count < 1 || count > Math.min(space, room(p))) return false;
    if (!pay(w, p, { food: FOOD * count, metal: 0, cores: 0, seconds: 0, hq: 1 })) return false;
    muster.queue.push(...groups(count, size(p)));
  } else {
    const { index } = command;
    if (!Number.isInteger(index) || !(index in muster.queue)) return false;
    const [cancelled = 0] = muster.queue.splice(index, 1);
    p.food += FOOD * cancelled;
  }

  p.muster = muster;
  muster.revision++;
  startNext(p, w.time, duration);
  return true;
}

/** Sends the first waiting group to an idle barracks. */
function startNext(p: Commander, now: number, duration: Duration): void {
  if (p.training || !p.muster?.queue.length) return;
  const count = p.muster.queue.shift()!;
  p.training = { count, start: now, end: now + duration(p, count) };
  p.muster.revision++;
}

/** Completes the groups that are due; `trained` hears the size of each. */
export function finish(p: Commander, now: number, duration: Duration, trained: (count: number) => void): void {
  while (p.training && isDue(p.training, now)) {
    const { count, end } = p.training;
    p.training = null;
    p.troops += count;
    trained(count);
    // From that end, not from now: groups that fell due during an absence followed each other.
    startNext(p, end, duration);
  }
}

/** Refuses a save with a bad queue. */
export function check(w: Pick<World, 'players'>): void {
  for (const p of w.players) if (p.muster && !isSound(p, p.muster)) throw new Error('Invalid recruit queue');
}

function isSound(p: Commander, { revision, queue }: MusterQueue): boolean {
  return (
    isWhole(revision, 0) &&
    Array.isArray(queue) &&
    queue.length <= LIMIT &&
    queue.every((group) => isWhole(group, 1, size(p))) &&
    (!queue.length || !!p.training)
  );
}
