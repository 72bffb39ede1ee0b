/*
 * Works the scoring rules through on small worlds whose results can be checked by hand. Each case
 * builds plain objects and calls the rule functions directly, without a screen or a server
 * snapshot. The cases share no state, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import type { WarState } from '../snapshot.ts';
import { advantage, forecast, INVADER, roundScore, verdict } from './rules.ts';

/**
 * Efforts left out count as 0, up to 16 entries: four rounds of four objectives.
 */
const world = (base: number, ...effort: number[]) => ({ base, effort: [...effort, ...Array(16).fill(0)].slice(0, 16) });

test('effort is weighed by members, and the invader gains a tenth at its entry', () => {
  const [a, b] = [world(20, 30), world(10, 14)];
  // Own 30 × 10 × 11 = 3300 against 14 × 20 × 10 = 2800 gives 500; with the rival invading, 3000
  // against 3080 gives -80.
  expect([advantage(a, b, 0, true, [0]), advantage(a, b, 0, false, [0])]).toEqual([500, -80]);
  expect(advantage(world(10, 20), world(20, 40), 0, true, [])).toBe(0);
});

test('objectives are worth one to four points, a tie nothing', () => {
  const w = { self: world(1, 2, 0, 1, 3), enemy: world(1, 1, 1, 1, 1), role: '', entry: [] };
  expect(roundScore(w, 0)).toEqual({ points: [5, 2], signs: [1, -1, 0, 1] });
});

test('a forecast names the fewest soldiers that take the lead', () => {
  const w = { self: world(1), enemy: world(1, 3), role: '', entry: [], window: 0, powers: [1, 2, 3, 4, 0] };
  // Three soldiers only draw level with the rival's 3, so the lead takes a fourth.
  expect(forecast(w, 0, 2)).toMatchObject({ power: 2, threshold: 4, after: { signs: [-1, 0, 0, 0] } });
  expect(forecast({ ...w, enemy: world(1, 9) }, 0, 2)?.threshold).toBe(0);
  // In turn: nobody sent, more than the list holds, a power of 0, an objective past the last, half
  // a soldier.
  for (const [choice, n] of [
    [0, 0],
    [0, 6],
    [0, 5],
    [4, 1],
    [0, 1.5],
  ] as const)
    expect(forecast(w, choice, n)).toBeNull();
});

test('a tied Saturday goes to the invader, under the first rules to the defence, and to nobody when nobody fought', () => {
  const sunday = (role: string, own: number, rival: number, legacy = false, effort = 4) => {
    // Both sides get equal effort, so only the battle points or the tie rule can decide; an effort
    // of 0 makes a week without a fight.
    const side = (battle: number) => ({ ...world(1, effort), battle });
    return verdict({ day: 7, role, self: side(own), enemy: side(rival), draw: { legacy } } as WarState);
  };
  expect([sunday('', 30, 10), sunday('', 10, 30)]).toEqual([1, -1]);
  expect([sunday(INVADER, 9, 9), sunday('', 9, 9)]).toEqual([1, -1]);
  expect([sunday(INVADER, 9, 9, true), sunday('', 9, 9, true)]).toEqual([-1, 1]);
  expect(sunday(INVADER, 0, 0, false, 0)).toBe(0);
});
