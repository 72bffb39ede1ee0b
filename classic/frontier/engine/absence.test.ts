/*
 * Checks when an absence leaves a summary and that a stored one survives JSON, while damaged ones
 * are refused.
 */
import { expect, test } from 'vitest';
import { departure, returnSummary, validReturn } from './absence.ts';
import { createWorld, join } from './world-creation.ts';

test('an absence is summed up when it was long or brought something', () => {
  const p = join(createWorld(1, 0, { individualCity: true }), 'ann', 'Ann')!;
  const before = departure(p);
  p.offline = { seconds: 30, food: 10, metal: 5 };
  returnSummary(p, before, 99, false);
  // Gains of food and metal do not make an absence eventful, so these 30 seconds stay under the 60
  // that a quiet one needs.
  expect(p.lastAway).toBeUndefined();
  p.buildings.mill += 1;
  returnSummary(p, before, 99, false);
  expect(p.lastAway).toMatchObject({ at: 99, capped: false, seconds: 30, buildings: [['mill', 2]], study: null });
  expect(validReturn(JSON.parse(JSON.stringify(p.lastAway)))).toBe(true);
  for (const broken of [{ seconds: -1 }, { buildings: [['nowhere', 1]] }, { tasks: null }, { study: 'magic' }]) {
    expect(validReturn({ ...p.lastAway, ...broken })).toBe(false);
  }
});
