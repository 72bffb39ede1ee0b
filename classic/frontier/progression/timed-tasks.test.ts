/*
 * Runs private timers against hand-picked play seconds and checks what they deliver and what
 * speeding them up costs. Levels and running tasks are written straight into a new commander, so
 * each deadline is known exactly. Later checks in a case build on the state left by earlier ones.
 */
import { expect, test, vi } from 'vitest';
import { commander } from '../engine/commander.ts';
import type { World } from '../ground/records.ts';
import { acceleration, builders, canBuild, startProject } from './construction-crews.ts';
import { fastQuote, finishProgression } from './timed-tasks.ts';

const fresh = () => commander({ time: 0, clock: 0 } as World, 'ana', 0);

test('the construction office brings crews', () => {
  const p = fresh();
  // The levels sit on both sides of each step: a second crew at 1, a third at 8, a fourth at 18.
  const crews = [0, 1, 7, 8, 17, 18].map((bureau) => builders({ buildings: { ...p.buildings, bureau } }));
  expect(crews).toEqual([1, 2, 2, 3, 3, 4]);
});

test('crews finish in order, and the next one moves up', () => {
  const p = fresh();
  p.buildings.bureau = 8;
  startProject({ time: 0 }, p, 'mill', 20);
  startProject({ time: 0 }, p, 'lab', 10);
  // The mill is refused because it is already under way, while the depot can still take the third
  // crew.
  expect(canBuild(p, 'mill')).toBe(false);
  expect(canBuild(p, 'depot')).toBe(true);
  startProject({ time: 0 }, p, 'depot', 10);
  expect(canBuild(p, 'hospital')).toBe(false);

  const onBuild = vi.fn<(id: string) => void>();
  // The mill, first in line, ends at 20, so this passes only if the other jobs are checked for
  // being due as well.
  finishProgression(p, 10, onBuild, () => {});
  expect(onBuild.mock.calls).toEqual([['lab'], ['depot']]);
  expect([p.buildings.lab, p.buildings.depot]).toEqual([2, 1]);
  // The unfinished mill is kept as the main job, and the list of others empties.
  expect([p.job?.id, p.otherJobs]).toEqual(['mill', []]);
  finishProgression(p, 20, onBuild, () => {});
  expect(p.job).toBeNull();
});

test('a refinery cycle and a forging deliver when they end', () => {
  const p = fresh();
  p.refining = { start: 0, end: 5, yield: 3 };
  p.forging = { id: 'compass', level: 1, start: 0, end: 6 };
  finishProgression(
    p,
    5,
    () => {},
    () => {},
  );
  // A task is due at its exact end: the 3 cores arrive at 5, while the forging waits for 6.
  expect([p.cores, p.refining, p.relics]).toEqual([19, null, {}]);
  finishProgression(
    p,
    6,
    () => {},
    () => {},
  );
  expect([p.relics, p.forging]).toEqual([{ compass: 1 }, null]);
});

test('an acceleration goes at the rate of the minutes bought before it', () => {
  const price = (left: number, paidMinutes?: number) => acceleration({ end: left, paidMinutes }, 0);
  // The shorter wait of 420 costs more than the one of 720, because 19 minutes were bought before
  // it instead of 14.
  expect([price(10), price(720, 14), price(420, 19)]).toEqual([1, 5, 10]);
});

test('a fast quote prices each minute by its own place', () => {
  const p = fresh();
  p.research.medicine = 3;
  p.study = { id: 'medicine', start: 0, end: 1000 };
  expect(fastQuote(p, 'study', 0, 5)).toEqual({ id: 'medicine.4.0', seconds: 300, minutes: 5, cost: 5 });
  p.study.paidMinutes = 14;
  // Minute 15 still costs 1 and the next four cost 2 each, which makes 9; the id changes with the
  // paid minutes.
  expect(fastQuote(p, 'study', 0, 5)).toMatchObject({ id: 'medicine.4.14', cost: 9 });
  expect(fastQuote(p, 'study', 990, 30)).toMatchObject({ seconds: 10, minutes: 1 });
  // No quote is given for a task at its end, a limit other than 5 or 30, or a restoration that is
  // not running.
  expect([fastQuote(p, 'study', 1000, 5), fastQuote(p, 'study', 0, 6), fastQuote(p, 'district', 0, 5)]).toEqual([
    null,
    null,
    null,
  ]);
});
