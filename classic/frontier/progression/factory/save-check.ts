/*
 * Throws one error when a workshop's counters, day, done list or production queue break their
 * rules. The plain fields are tested first, then each batch together with the one before it,
 * because the batches must follow one another in time.
 */
import type { Commander } from '../../ground/records.ts';
import { isDistinct, isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { raw } from './tables.ts';
import { capacity, entries, type FactoryBatch, fresh, isBatch, open, recipe } from './rules.ts';

const MOST_STOCK = 1e12;

export function check(p: Commander): void {
  const factory = fresh(p);
  const { alloy, cloth, cell, books, seconds, made, revision, queue } = factory;
  if (
    ![alloy, cloth, cell, books, seconds, made, revision].every((count) => isWhole(count, 0, MOST_STOCK)) ||
    !Number.isInteger(factory.day) ||
    !Array.isArray(factory.done) ||
    !factory.done.every((i) => isWhole(i, 0, raw.length - 1)) ||
    !isDistinct(factory.done) ||
    !Array.isArray(queue) ||
    queue.length > capacity(p) ||
    !queue.every((batch, i) => batchHolds(p, batch, queue[i - 1]))
  ) {
    throw new Error('Invalid workshop');
  }
}

/** A batch must have paid to the unit what its recipe takes, given the intermediates that it had. */
function batchHolds(p: Commander, batch: FactoryBatch, previous: FactoryBatch | undefined): boolean {
  if (!isRecord(batch) || !isRecord(batch.paid) || !isBatch(batch.i, batch.count) || !open(p, batch.i)) return false;
  const { paid, start, end } = batch;
  if (!isNumber(start) || !isNumber(end) || end <= start) return false;
  // Batches run back to back, so this one must start where the previous one ended; the 1e-5 leaves
  // room for rounding in the times.
  if (previous && Math.abs(start - previous.end) > 1e-5) return false;
  if (!raw.every((good) => isWhole(paid[good] ?? 0, 0, 100))) return false;
  // The recipe runs with the paid amounts as its stock and must take exactly those; one input too
  // many changes the key count and fails.
  const due = recipe(paid, batch.i, batch.count).paid;
  return Object.keys(due).length === Object.keys(paid).length && entries(due).every(([input, n]) => paid[input] === n);
}
