/*
 * Covers the sizing of a sortie, the commands that change a preference and the check of saved
 * preferences, on bare objects that hold only `sorties`.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { check, order, size, type SortiePreference } from './rules.ts';

const owner = (...sorties: SortiePreference[]) => ({ sorties });

// In the second row 50% of 9 is 4.5, rounded down to 4, which is below the minimum of 5, so nobody
// leaves. In the fourth the reserve cuts 20 to exactly 5, which may go.
test.each([
  [12, { share: 50, reserve: 0 }, 6, 6],
  [9, { share: 50, reserve: 0 }, 4, 0],
  [20, { share: 100, reserve: 18 }, 20, 0],
  [20, { share: 100, reserve: 15 }, 20, 5],
  [4, { share: 100, reserve: 0 }, 4, 0],
])('of %i free troops at %j, %i are wanted and %i leave', (free, preference, desired, count) => {
  expect(size(owner(preference), 0, free)).toMatchObject({ desired, count });
});

test('an army without a preference sends everybody', () => {
  expect(size({}, 2, 7)).toEqual({ share: 100, reserve: 0, desired: 7, allowed: 7, count: 7 });
});

test('preferences are set, nudged within their bounds and reset', () => {
  const p = {} as Pick<Commander, 'sorties'>;
  const set = (field: string, value?: unknown) => order(p, { type: 'sortieSize', army: 1, field, value });
  // A nudge past a bound still succeeds: the share stays at 1, and 99,990 + 50 is held at 100,000.
  expect([set('share', 1), set('addShare', -1), set('reserve', 99_990), set('addReserve', 50)]).toEqual(
    Array(4).fill(true),
  );
  expect(p.sorties[1]).toEqual({ share: 1, reserve: 100_000 });
  // The name `constructor` is refused because only own keys of the value table count.
  expect([set('share', 0), set('addReserve', 5), set('share'), set('constructor', 1)]).toEqual(Array(4).fill(false));
  expect(set('reset', 7)).toBe(true);
  expect(p.sorties).toEqual(Array(3).fill({ share: 100, reserve: 0 }));
});

test('a save with bad preferences is refused', () => {
  const good = { share: 50, reserve: 5 };
  expect(() => check(owner(good, good, good))).not.toThrow();
  for (const sorties of [
    [good, good],
    [good, good, { share: 0, reserve: 0 }],
    [good, good, null],
  ]) {
    expect(() => check({ sorties } as ReturnType<typeof owner>)).toThrow('Invalid Varrow deployment preferences');
  }
});
