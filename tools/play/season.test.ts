/*
 * The seeded run checks its own worlds and hands back what it found as text.
 */
import { expect, test } from 'vitest';
import { playSeason } from './season.ts';

test('days of random orders leave no flaw, and a restart each midnight changes nothing', () => {
  const { faults, sent, accepted } = playSeason({ seed: 20270102, days: 3, people: 12, crowd: 80 });
  expect(faults).toEqual([]);
  const taken = [...accepted.values()].reduce((sum, count) => sum + count, 0);
  // Without this, a run whose orders were all refused would pass too.
  expect(taken).toBeGreaterThan(sent / 3);
});
