/*
 * Drives whole courses through `verify` with made-up traces, one target position a step, and
 * checks the state that comes back, the traces that are refused and the gold.
 */
import { expect, test } from 'vitest';
import { course, type EscortState, over, premium, verify, won } from './rules.ts';
import { TICKS } from './tables.ts';

/** A drive from crate to crate. */
const perfect = (seed: number): number[] => {
  const gates = course(seed);
  // Index `t` steers step `t + 1`, so a lane is held through `at + 3`, the last step of contact;
  // turning sooner could touch the next roadblock.
  return Array.from({ length: TICKS }, (_, t) => (gates.find(({ at }) => at + 3 > t) ?? gates.at(-1)!).crate);
};

test('every course can be driven without a scratch, and no lane is safe all the way', () => {
  for (let seed = 0; seed < 40; seed++) {
    const s = verify(seed, perfect(seed));
    expect([s.crates, s.life, won(s), premium(s)]).toEqual([12, 3, true, 5]);
    for (const lane of [24, 100, 176])
      expect(course(seed).filter(({ blocks }) => blocks.includes(lane)).length).toBeGreaterThanOrEqual(3);
  }
});

test('a drive ends with its third hit, and the trace with it', () => {
  const still = (steps: number) => Array<number>(steps).fill(100);
  // The first three gates block the middle; contact starts three steps early, at 43, 81 and 119.
  const s = verify(9, still(119));
  expect([s.tick, s.life, over(s), won(s)]).toEqual([119, 0, true, false]);
  const refused: [unknown, string][] = [
    [still(120), 'Commande de conduite invalide.'],
    [still(118), 'Trajet incomplet.'],
    [perfect(9).with(3, 201), 'Commande de conduite invalide.'],
    [[], 'Trajet invalide.'],
    [still(501), 'Trajet invalide.'],
  ];
  for (const [trace, text] of refused) expect(() => verify(9, trace)).toThrow(text);
});

test('gold for three crates each, and for whole armour', () => {
  const gold = (crates: number, life: number, tick = TICKS) => premium({ tick, life, crates } as EscortState);
  // Six crates give two, whole armour one; three crates miss `MIN_CRATES`, so even whole armour
  // pays nothing.
  expect([gold(6, 3), gold(4, 2), gold(3, 3), gold(11, 0, 470)]).toEqual([3, 1, 0, 0]);
});
