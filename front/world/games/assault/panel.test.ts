/*
 * Checks `isVictory` against a table of attempts: a win needs a score above the previous best,
 * equal to the confirmed one, and worth at least one point, so ties, weaker attempts and missing
 * points all fail.
 */
import { expect, test } from 'vitest';
import { isVictory } from './panel.ts';

test('only what strengthens the siege is celebrated', () => {
  const cases: [best: number, score: number, confirmed: { score?: number; points?: number }, won: boolean][] = [
    [0, 90, { score: 90, points: 9 }, true],
    [70, 90, { score: 90, points: 9 }, true],
    [0, 10, { score: 10, points: 0 }, false],
    [0, 10, { score: 10 }, false],
    [90, 90, { score: 90, points: 9 }, false],
    [70, 40, { score: 70, points: 7 }, false],
    // Another device was better meanwhile.
    [0, 40, { score: 70, points: 7 }, false],
  ];
  for (const [best, score, confirmed, won] of cases) expect(isVictory(best, score, confirmed)).toBe(won);
});
