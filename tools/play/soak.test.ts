/*
 * A reloaded copy that differs makes soak throw, so only totals are checked here.
 */
import { expect, test } from 'vitest';
import { soak } from './soak.ts';

test('a full board played at random through a season’s end loads every minute and plays on the same', () => {
  // With 70 seconds left, the season turns in the second of the two minutes.
  const { played, seasons } = soak(20270101, 2, 70);
  const accepted = [...played.accepted.values()].reduce((sum, count) => sum + count, 0);
  expect(seasons).toBe(2);
  expect(accepted).toBeGreaterThan(played.sent / 10);
});
