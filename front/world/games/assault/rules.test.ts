/*
 * Plays the assault course without a page and checks its layout, the captains' powers and the
 * traces it refuses. Whole runs go through `replay`, fed with aims worked out from the course
 * itself. The captains' cases instead place a run just before one item and take a single step.
 */
import { expect, test } from 'vitest';
import { activate, createRun, replay, step, TICKS } from './rules.ts';

/** Aims that meet every gate and flag of a course. */
function perfect(seed: number): number[] {
  const targets = createRun(seed).items.filter(({ kind }) => kind !== 'varrow');
  return Array.from({ length: TICKS }, (_, t) => {
    // Aim t moves the squad from step t to t + 1, so an item due at t + 1 still counts as next.
    // The widest change of lane, 0.6, takes 15 steps at 0.042, well within the 42 between pairs.
    const next = targets.find(({ at }) => at > t) ?? targets.at(-1)!;
    return Math.round(next.x * 1000);
  });
}

test('a course changes lanes at every gate and can be played to its full score', () => {
  for (const seed of [0, 5, -1, 987_654_321]) {
    const { items } = createRun(seed);
    const gates = items.filter(({ kind }) => kind !== 'varrow');
    expect(gates[0]!.x).not.toBe(0.5);
    for (const [i, gate] of gates.entries()) {
      expect(gate.x).not.toBe(gates[i + 1]?.x);
      expect(items[2 * i + 1]!.x).not.toBe(gate.x);
    }
    expect(replay(seed, perfect(seed))).toEqual({ score: 120, bonus: 30 });
  }
  expect(createRun(2 ** 32).items).toEqual(createRun(0).items);
  expect(createRun(-1).items).toEqual(createRun(2 ** 32 - 1).items);
});

test('each captain changes what an item does for four seconds', () => {
  const meet = (branch: string, kind: 'gate' | 'varrow', offset: number) => {
    const run = createRun(3, branch);
    const item = run.items.find((q) => q.kind === kind)!;
    run.score = 20;
    run.combo = 2;
    run.tick = item.at - 1;
    // The offset points to the middle, since 0.2 - 0.165 would be held at 0.07 and so come closer
    // than meant. The distance 0.165 lies between the plain reach of 0.13 and the scout's 0.17.
    run.x = item.x + (item.x > 0.5 ? -offset : offset);
    expect([activate(run), activate(run)]).toEqual([true, false]);
    const [event] = step(run, run.x);
    return event && [event.points, event.ok, event.protectedHit, run.combo];
  };
  // The combo falls to 0 because the gate of the same pair is missed; the shielded hazard itself
  // leaves it alone.
  expect(meet('guard', 'varrow', 0)).toEqual([0, true, true, 0]);
  expect(meet('scout', 'varrow', 0)).toEqual([-10, false, false, 0]);
  expect(meet('assault', 'gate', 0)).toEqual([15, true, false, 3]);
  expect(meet('scout', 'gate', 0.165)).toEqual([10, true, false, 3]);
  expect(meet('assault', 'gate', 0.165)).toBeUndefined();
  // An inherited property name is no captain, so the run has no branch to activate.
  expect(activate(createRun(3, 'constructor'))).toBe(false);
});

test('a trace that this course cannot have had is refused', () => {
  const path = perfect(1);
  const refused: [unknown, string | null, string][] = [
    [path.slice(1), null, 'Parcours incomplet.'],
    [undefined, null, 'Parcours incomplet.'],
    [{ path, activate: 5 }, null, 'Activation du capitaine invalide.'],
    [{ path, activate: 540 }, 'guard', 'Activation du capitaine invalide.'],
    [{ path, activate: 5, more: 1 }, 'guard', 'Activation du capitaine invalide.'],
    [path.with(7, 1001), null, 'Trajectoire invalide.'],
    [path.with(7, 0.5), null, 'Trajectoire invalide.'],
  ];
  for (const [trace, branch, text] of refused) expect(() => replay(1, trace, branch)).toThrow(text);
  expect(replay(1, { path, activate: 539 }, 'guard').score).toBe(120);
});
