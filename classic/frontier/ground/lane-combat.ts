/** What heroes, specialists, drone and powers alike do to a lane battle. */
import type { LaneBattle, LaneObject } from '../battles/lane/rules.ts';
import { MOST_TROOPS } from '../battles/lane/tables.ts';

/** An enemy that still stands; gates are none. */
export const isFoe = (o: Pick<LaneObject, 'kind' | 'hp'>): boolean => o.kind !== 'gate' && o.hp > 0;

/** The enemy nearest to the column. */
export function nearestFoe(objects: readonly LaneObject[]): LaneObject | undefined {
  let nearest: LaneObject | undefined;
  for (const o of objects) if (isFoe(o) && (!nearest || o.y > nearest.y)) nearest = o;
  return nearest;
}

/** Strengthens the barrier as far as it may grow, and answers by how much. */
export function shelter(b: Pick<LaneBattle, 'barrier'>, n: number): number {
  const before = b.barrier ?? 0;
  b.barrier = Math.min(MOST_TROOPS, before + n);
  return b.barrier - before;
}

/** Adds troops up to the limit, and answers how many; a column that set out larger keeps its size. */
export function reinforce(b: Pick<LaneBattle, 'count'>, n: number): number {
  const added = Math.max(0, Math.min(MOST_TROOPS - b.count, n));
  b.count += added;
  return added;
}
