/*
 * Runs `steadyClock` on a system clock and an uptime set by hand.
 */
import { expect, it } from 'vitest';
import { steadyClock } from './steady-clock.ts';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

it('believes the system’s clock a leap of days only after five minutes', () => {
  const leaps: number[] = [];
  let minutes = 0;
  let error = 0;
  const clock = steadyClock(
    (by) => leaps.push(by),
    () => minutes * MINUTE + error,
    () => minutes * MINUTE,
  );
  const after = (passed: number, wrong: number) => {
    minutes += passed;
    error = wrong;
    return clock() - minutes * MINUTE;
  };
  expect(after(1, 90 * DAY)).toBe(0);
  expect(after(1, 0)).toBe(0);
  // The doubt begins anew with each leap.
  expect(after(9, -20 * DAY)).toBe(0);
  // The doubt began at minute 11. This is minute 15, four minutes on; the next call makes it five,
  // which is enough.
  expect(after(4, -20 * DAY)).toBe(0);
  expect(after(1, -20 * DAY)).toBe(-20 * DAY);
  expect(leaps).toEqual([-20 * DAY]);
  // Half a day is no leap, so it is followed at once and not reported.
  expect(after(1, -19.5 * DAY)).toBe(-19.5 * DAY);
});
