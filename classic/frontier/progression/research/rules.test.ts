/*
 * Tests the research rules and the check of loaded saves on small hand-made commanders. The cases
 * follow a study from its prerequisites and price to the policy it puts in force, then feed
 * check() one save that it completes and several that it refuses. Policy times are plain numbers
 * passed in, so no clock is involved.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { active, advancedCost, completed, requirements, order, unlocked } from './rules.ts';
import { check } from './save-check.ts';

/**
 * Holds just the fields that the research rules read; the cast hides the rest, so a rule that
 * reads another field needs it passed in changes.
 */
const lab = (research: Record<string, number>, changes: Partial<Commander> = {}): Commander =>
  ({ research, researchFocus: {}, study: null, ...changes }) as Commander;

/** Everything that the city tree's two policies ask for. */
const scholar = { agronomy: 9, industry: 9, irrigation: 4, recycling: 4, prefab: 2 };

// Irrigation 5 asks for agronomy 2 × 5 - 1 = 9, while prefab 2 takes the second junction need, 3,
// from both of its studies.
test.each([
  ['agronomy', 20, []],
  ['irrigation', 5, [['agronomy', 9]]],
  ['recycling', 1, [['industry', 1]]],
  [
    'prefab',
    2,
    [
      ['irrigation', 3],
      ['recycling', 3],
    ],
  ],
  [
    'planning',
    1,
    [
      ['prefab', 2],
      ['recycling', 4],
      ['industry', 9],
    ],
  ],
])('%s at level %i waits for its tree', (id, level, needs) => {
  expect(requirements(id, level)).toEqual(needs);
});

test('a study opens with the level that it needs', () => {
  // The next irrigation level is 2, which needs agronomy 2 × 2 - 1 = 3.
  expect(unlocked(lab({ agronomy: 2, irrigation: 1 }), 'irrigation')).toBe(false);
  expect(unlocked(lab({ agronomy: 3, irrigation: 1 }), 'irrigation')).toBe(true);
});

test('advanced studies are priced by the laboratory that they need', () => {
  // Laboratory 9 gives 16 × 81 = 1296 food before scaling; a scale of 1.3 makes that 1684.8,
  // rounded up to 1685.
  expect(advancedCost(lab({ prefab: 1 }), 'prefab', 1.5)).toEqual({
    food: 1685,
    metal: 2528,
    cores: 12,
    seconds: 2400,
    hq: 1,
    lab: 9,
  });
  expect(advancedCost(lab({ prefab: 3 }), 'prefab', 1)).toBeNull();
  expect(advancedCost(lab({}, { fastTimers: true }), 'wards', 9)?.seconds).toBe(2);
});

test('the first policy learned takes effect, the second only after a switch, and a switch holds for half an hour', () => {
  const p = lab({ ...scholar, abundance: 1 });
  completed(p, 'abundance');
  p.research.planning = 1;
  completed(p, 'planning');
  expect([active(p, 'abundance'), active(p, 'planning')]).toEqual([true, false]);

  expect(order(p, 'abundance', 100)).toBe(false);
  expect(order(p, 'express', 100)).toBe(false);
  expect(order(p, 'prefab', 100)).toBe(false);
  expect(order(p, 'planning', 100)).toBe(true);
  // The switch at 100 holds until 100 + 1800 = 1900, and that second itself is already free.
  expect(order(p, 'abundance', 1899)).toBe(false);
  expect(order(p, 'abundance', 1900)).toBe(true);
  expect(active(p, 'abundance')).toBe(true);
});

test('a save without advanced studies is completed, and learned policies get their focus', () => {
  const p = lab({ ...scholar, abundance: 1, planning: 1 }, { researchFocus: undefined });
  check(p);
  expect(p.research.salvagers).toBe(0);
  // Both policies are learned, but the first one reached takes the empty place and the second
  // leaves it alone.
  expect(p.researchFocus).toEqual({ city: { id: 'abundance', until: 0 } });
});

test.each<[string, Commander]>([
  ['a level without its prerequisite', lab({ agronomy: 4, irrigation: 3 })],
  ['a level above the top', lab({ agronomy: 20, irrigation: 6 })],
  [
    'a focus on a policy that was never learned',
    lab(scholar, { researchFocus: { city: { id: 'planning', until: 0 } } }),
  ],
  [
    'a focus in the wrong tree',
    lab({ ...scholar, planning: 1 }, { researchFocus: { troops: { id: 'planning', until: 0 } } }),
  ],
  ['a study beyond its top level', lab({ agronomy: 20 }, { study: { id: 'agronomy', start: 0, end: 9 } })],
  ['an unknown study', lab({}, { study: { id: 'constructor', start: 0, end: 9 } })],
])('a save with %s is refused', (_, p) => {
  expect(() => check(p)).toThrow('Invalid Varrow research');
});
