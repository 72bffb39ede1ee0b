/*
 * Checks the raid's rules by feeding lanes taken from pattern back into replay with the same seed,
 * so the expected totals follow from the scoring alone and no lane is written out by hand.
 */
import { expect, test } from 'vitest';
import { pattern, replay, rounds } from './rules.ts';

test('gold always moves, never stands on red, and a perfect fight deals sixty in eighteen seconds', () => {
  for (const seed of [0, 1, 77, 4_000_000_000]) {
    const waves = pattern(seed);
    expect(waves).toHaveLength(rounds);
    for (const [i, { gold, red }] of waves.entries()) expect([red, waves[i + 1]?.gold]).not.toContain(gold);
    expect(
      replay(
        seed,
        waves.map(({ gold }) => gold),
      ),
    ).toEqual({ score: 60, ms: 18_000, hearts: 3 });
  }
});

test('a fight is twelve lanes, or ends with the third heart', () => {
  const reds = pattern(5).map(({ red }) => red);
  expect(replay(5, reds.slice(0, 3))).toEqual({ score: 0, ms: 5400, hearts: 0 });
  // Red in waves 0, 1 and 11, gold in the other nine: 9 × 5 = 45. The third heart goes with the
  // twelfth lane, so nothing follows it.
  const last = pattern(5).map(({ gold, red }, i) => (i < 2 || i === 11 ? red : gold));
  expect(replay(5, last)).toEqual({ score: 45, ms: 18_000, hearts: 0 });
  const refused: [unknown, string][] = [
    [reds.slice(0, 4), 'Combat déjà terminé.'],
    [reds.slice(0, 2), 'Combat incomplet.'],
    [[...last, 0], 'Combat invalide.'],
    ['012', 'Combat invalide.'],
    [[3], 'Position de combat invalide.'],
  ];
  for (const [trace, text] of refused) expect(() => replay(5, trace)).toThrow(text);
});
