/*
 * Gives `openRows` thousands of orders on a faked clock and checks which requests it still knows.
 */
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DAY, MINUTE } from '../../shared/milliseconds.ts';
import { openRows } from './rows.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

it('knows an order again after a day and a hundred others, and does not keep all of them for ever', () => {
  const db = new Database(':memory:');
  const rows = openRows(db);
  let given = 0;
  const order = (count: number) => {
    for (let i = 0; i < count; i++) {
      vi.advanceTimersByTime(10);
      rows.write([], { account: 1, id: String(given++) });
    }
  };
  const count = () => db.prepare('SELECT count(*) FROM answered_requests').pluck().get();
  order(1);
  vi.advanceTimersByTime(DAY);
  // The hundredth order triggers the forgetting, but with fewer than 500 rows the inner SELECT
  // yields NULL, and nothing is deleted.
  order(120);
  expect(rows.isAnswered({ account: 1, id: '0' })).toBe(true);
  expect(rows.isAnswered({ account: 2, id: '0' })).toBe(false);

  // However many it gives, those of the last minutes are known.
  order(3000);
  expect(rows.isAnswered({ account: 1, id: '200' })).toBe(true);
  vi.advanceTimersByTime(11 * MINUTE);
  // The 79th of these completes a hundred and cuts the table to 500 rows; the remaining 21 make it
  // 521.
  order(100);
  expect(count()).toBeLessThan(700);
});
