/*
 * Checks the rules of the rampart by playing them, with presses taken from the very waves that
 * start() draws from a seed. Whole traces go through replay(), while the lock is followed step by
 * step. That test keeps one state which step() changes, so its loops depend on their order.
 */
import { expect, test } from 'vitest';
import { LIMIT, replay, start, step } from './rules.ts';

/** Presses that stop every crystal, so many steps after its window opens. */
const presses = (seed: number, late = 0): number[] =>
  Array.from({ length: LIMIT }, (_, i) => start(seed).waves.find(({ open }) => open + late === i + 1)?.lane ?? 0);

test('windows shrink from fourteen steps to ten, never overlap, and all ten can be stopped', () => {
  for (const seed of [0, -1, 12, 2 ** 53 - 1]) {
    const { waves } = start(seed);
    expect(waves.map(({ open, end }) => end - open + 1)).toEqual([14, 14, 13, 13, 12, 12, 11, 11, 10, 10]);
    // Ends lie at least 27 - 3 = 24 apart, and a window opens at most 13 before its end: 24 - 13 =
    // 11.
    for (const [i, wave] of waves.slice(1).entries()) expect(wave.open - waves[i]!.end).toBeGreaterThanOrEqual(11);
    expect(replay(seed, presses(seed))).toEqual({ score: 10, bonus: 30 });
    expect(replay(seed, presses(seed, 9)).score).toBe(10);
    expect(replay(seed, Array(LIMIT).fill(0)).score).toBe(0);
  }
  expect(start(-1)).toEqual(start(2 ** 32 - 1));
});

test('a wrong press locks all gates, and presses meanwhile do nothing', () => {
  const s = start(4);
  const { open, end, lane } = s.waves[0]!;
  while (s.tick < open) step(s, 0);
  step(s, (lane % 3) + 1);
  // The press falls on step open + 1 and the lock adds 16. The window ends at open + 13, too early
  // for another try.
  expect([s.feedback?.kind, s.ready]).toEqual(['wrong', open + 17]);
  while (s.tick < end) step(s, lane);
  expect([s.feedback?.kind, s.score]).toEqual(['missed', 0]);
  while (s.tick < s.ready) step(s, 0);
  expect(step(s, 2).feedback?.kind).toBe('early');
});

test('other traces are refused', () => {
  const trace = presses(1);
  expect(() => replay(1, trace.slice(1))).toThrow('Défense incomplète ou trop longue.');
  for (const input of [4, -1, 1.5]) expect(() => replay(1, trace.with(9, input))).toThrow('Commande de rempart');
  expect(() => replay(2 ** 53, trace)).toThrow('Défense inconnue.');
});
