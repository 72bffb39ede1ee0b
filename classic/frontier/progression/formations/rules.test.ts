/*
 * Checks that `readPlan` normalises good input and refuses bad input, and that `recommend` finds
 * strong squads within a bounded number of ratings. The search tests use invented ratings, so the
 * best squad can be worked out by hand.
 */
import { expect, test, vi } from 'vitest';
import { blankPlan, readPlan, recommend, type Ratings } from './rules.ts';

const plan = (changes: object) => ({ ...blankPlan(), ...changes });

test('a plan is read into a clean copy', () => {
  // The extra field must vanish and the runs of spaces shrink to one.
  const raw = plan({ name: '  Les   Aigles  ', presets: { scout: ['mei'], assault: ['nova', 'rex'] }, extra: 1 });
  expect(readPlan(raw)).toEqual({
    name: 'Les Aigles',
    style: 'assault',
    exclusive: false,
    presets: { assault: ['nova', 'rex'], scout: ['mei'] },
  });
  expect(readPlan(plan({ name: 'É’t_é-2. ' }))?.name).toBe('É’t_é-2.');
  expect(readPlan(blankPlan())).toEqual(blankPlan());
});

test.each<[string, unknown]>([
  ['nothing', null],
  ['a list', []],
  ['17 letters', plan({ name: 'a'.repeat(17) })],
  ['41 units before trimming', plan({ name: `a${' '.repeat(40)}` })],
  ['a tab inside the name', plan({ name: 'a\tb' })],
  ['markup', plan({ name: '<b>' })],
  ['an unknown style', plan({ style: 'constructor' })],
  ['a flag in words', plan({ exclusive: 'yes' })],
  ['a preset of no style', plan({ presets: { siege: ['nova'] } })],
  ['an empty preset', plan({ presets: { guard: [] } })],
  ['a repeated hero', plan({ presets: { guard: ['nova', 'nova'] } })],
  ['too many heroes', plan({ presets: { guard: ['a', 'b', 'c', 'd'] } })],
  ['a hero not owned', plan({ presets: { guard: ['iris'] } })],
])('refuses %s', (_, raw) => {
  // Iris counts as not owned and a squad may have three heroes, which is what the last two cases
  // rely on.
  expect(readPlan(raw, (id) => id !== 'iris', 3)).toBeNull();
});

/** Rates by the letter of each hero; `b` and `z` together are worth more than anybody. */
const ratings: Ratings = (heroes) => {
  const worth: Record<string, number> = { a: 9, b: 1, c: 8, d: 7, z: 1 };
  // For guard, a, b and z make 11 plus 30, or 41, against 24 for a, c and d, although b and z are
  // the weakest alone.
  const sum = heroes.reduce((total, id) => total + worth[id]!, 0);
  const bond = heroes.includes('b') && heroes.includes('z') ? 30 : 0;
  return { assault: sum, guard: sum + bond, scout: 1 };
};

test('a suggestion serves the chosen style', () => {
  const pool = ['a', 'b', 'c', 'd', 'z', 'a'];
  expect(recommend(pool, 3, [], 'assault', ratings).toSorted()).toEqual(['a', 'c', 'd']);
  expect(recommend(pool, 3, [], 'guard', ratings).toSorted()).toEqual(['a', 'b', 'z']);
  expect(recommend([], 3, [], 'guard', ratings)).toEqual([]);
  expect(recommend(['a', 'b'], 5, [], 'guard', ratings).toSorted()).toEqual(['a', 'b']);
});

test('a squad that nothing beats stays as it is', () => {
  // Any order of a, c and d rates 24, so the current squad survives only because it is listed
  // first and the sort is stable.
  expect(recommend(['a', 'b', 'c', 'd'], 3, ['d', 'a', 'c'], 'assault', ratings)).toEqual(['d', 'a', 'c']);
});

test('the search stays small enough for a phone', () => {
  // The passes cost 30 + 232 + 224 + 216 + 208 ratings, the current squad 1, the reordered squads
  // 90 and the replacements 125: 1126 in all. A wider beam would soon break the limit.
  const pool = Array.from({ length: 30 }, (_, i) => `h${i}`);
  const rate = vi.fn<Ratings>((heroes) => ({ assault: heroes.length, guard: 1, scout: 1 }));
  recommend(pool, 5, pool.slice(0, 5), 'assault', rate);
  expect(rate.mock.calls.length).toBeLessThan(1300);
});
