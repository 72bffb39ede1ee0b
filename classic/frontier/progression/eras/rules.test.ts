/*
 * Pins the headquarters level at which each era opens, then takes one town through the cost and
 * lock rules of its charters.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { World } from '../../ground/records.ts';
import { charter, chooseCharter, eraFor } from './rules.ts';

test('a headquarters opens the six eras', () => {
  expect([0, 3, 4, 12, 13, 22, 23, 25].map(eraFor)).toEqual([0, 0, 1, 2, 3, 4, 5, 5]);
});

test('an era’s first charter is free, its replacement is not, and each locks the era', () => {
  const w = { time: 0, clock: 1000 } as World;
  const p = commander(w, 'ana', 0);
  p.buildings.hq = 4;
  p.cores = 0;
  expect(chooseCharter(w, p, 'gardens')).toBe(true);
  expect(chooseCharter(w, p, 'hospices')).toBe(false);
  expect(chooseCharter(w, p, 'constructor')).toBe(false);

  p.cores = 12;
  // The free choice at clock 1000 locked the era until 2800, so 2799 still refuses a replacement.
  w.clock += 1799;
  expect(chooseCharter(w, p, 'mills')).toBe(false);
  w.clock += 1;
  // The lock is over and the cores suffice, but choosing the charter already in force is refused.
  expect(chooseCharter(w, p, 'gardens')).toBe(false);
  p.cores = 11;
  expect(chooseCharter(w, p, 'mills')).toBe(false);
  p.cores = 12;
  expect(chooseCharter(w, p, 'mills')).toBe(true);
  expect(p.cores).toBe(0);
  expect([charter(p, 'gardens'), charter(p, 'mills')]).toEqual([false, true]);
});
