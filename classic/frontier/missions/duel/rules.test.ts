/*
 * Plays the alliance duel through its public functions on small worlds, moving the clock by hand.
 * The helpers build the banners, place points directly and print boards as short strings. Time is
 * set before tick, which closes the rounds that have passed, so each expectation reads the state
 * after that call.
 */
import { describe, expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { tick, contribution, order, view, fresh } from './rules.ts';
import { check } from './save-check.ts';
import { PERIOD } from './tables.ts';

/** Humans under banners named by their letter: "a1" and "a2" are the first two of banner a. */
function league(...ids: string[]): [World, (id: string) => Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  for (const id of ids) {
    const alliance = id.charAt(0);
    join(w, id, id)!.alliance = alliance;
    // The first commander of a letter creates the alliance and leads it; later ones only join.
    if (w.alliances.some((entry) => entry.id === alliance)) continue;
    const cohesion = { rank: 0, xp: 0, next: 4, bonus: 0 };
    w.alliances.push({ id: alliance, name: alliance, leader: id, score: 0, war: null, cohesion });
  }
  return [w, (id) => w.players.find((p) => p.id === id)!];
}

/**
 * Pushes a finished entry and so bypasses contribution: no milestone tokens are paid. Use it once
 * per commander and round, after the alliance is set.
 */
const score = (w: World, id: string, points: number): void => {
  const alliance = w.players.find((p) => p.id === id)!.alliance!;
  tick(w).entries.push({ id, team: alliance, name: alliance, points, boost: false, counts: {} });
};

const rows = (list: readonly { id: string; points: number; rank: number }[]) =>
  list.map(({ id, points, rank }) => `${id} ${points} #${rank}`);

describe('a round', () => {
  test('pays banners by their best members and members by their banner', () => {
    const [w, at] = league('a1', 'a2', 'a3', 'b1', 'c1', 'c2', 'd1');
    const points = { a1: 60, a2: 40, a3: 20, b1: 50, c1: 30, c2: 30, d1: 12 };
    for (const [id, n] of Object.entries(points)) score(w, id, n);
    // Banner a gets 60 + floor((40 + 20) / 4) = 75, and c gets 30 + floor(30 / 4) = 37.
    expect(rows(view(w, at('a1')).rows)).toEqual(['a 75 #1', 'b 50 #2', 'c 37 #3', 'd 12 #4']);
    // Just short of the boundary, yet inside the 1e-7 margin of roundAt, so round 1 has begun.
    w.time = PERIOD - 5e-8;
    const cup = tick(w);
    expect(cup).toMatchObject({ round: 1, entries: [] });
    expect(rows(cup.table)).toEqual(['a 5 #1', 'b 3 #2', 'c 2 #3', 'd 1 #4']);
    // These are podium tokens alone. The 12 points of d1 neither qualify nor reach the podium, so
    // no contender is set.
    const tokens = Object.keys(points).map((id) => [fresh(at(id)).tokens, fresh(at(id)).contender?.id]);
    expect(tokens).toEqual([
      [3, 'a'],
      [3, 'a'],
      [3, 'a'],
      [2, 'b'],
      [1, 'c'],
      [1, 'c'],
      [0, undefined],
    ]);
    // Milestones were paid when they were crossed; the result only names them.
    expect(fresh(at('a1')).last).toMatchObject({ round: 0, name: 'a', rank: 1, award: 5 });
    // The round trip through JSON imitates saving and loading.
    expect(() => check(JSON.parse(JSON.stringify(w)))).not.toThrow();
  });

  test('counts whole steps of the running total, up to the cap', () => {
    const [w, at] = league('a1');
    const p = at('a1');
    // 250 units hold two whole steps of six points, and 50 more complete the third. The fraction
    // and the capture add nothing.
    contribution(w, p, 'gathered', 250);
    expect(view(w, p).me!.points).toBe(12);
    contribution(w, p, 'gathered', 50);
    contribution(w, p, 'gathered', 0.5);
    contribution(w, p, 'capture', 5);
    expect(view(w, p).me!.points).toBe(18);
    // The id must name the running round, and a second boost in the same cup is refused.
    expect(order(w, p, { type: 'duelBoost', id: '1' })).toBe(false);
    expect(order(w, p, { type: 'duelBoost', id: '0' })).toBe(true);
    expect(order(w, p, { type: 'duelBoost', id: '0' })).toBe(false);
    // The doubled gain passes the cap and stops at 120, crossing three milestones for one token
    // each.
    contribution(w, p, 'works', 9);
    expect([view(w, p).me!.points, fresh(p).tokens]).toEqual([120, 3]);
  });

  test('keeps a member who moves on its first banner', () => {
    const [w, at] = league('a1', 'b1');
    const p = at('a1');
    contribution(w, p, 'works', 2);
    p.alliance = 'b';
    // The entry still belongs to a, so this work counts for neither banner.
    contribution(w, p, 'works', 2);
    expect(order(w, p, { type: 'duelBoost', id: '0' })).toBe(false);
    expect(rows(view(w, p).rows)).toEqual(['a 32 #1', 'b 0 #0']);
    expect(view(w, p).members).toEqual([{ id: 'a1', points: 32, boost: false }]);
  });
});

test('the final counts double and crowns those who qualified for the winner', () => {
  const [w, at] = league('a1', 'a2', 'b1');
  score(w, 'a1', 30);
  w.time = 5 * PERIOD;
  tick(w);
  at('a1').alliance = 'b';
  // In the final b earns 2 × 5 = 10 and a earns 2 × 3 = 6, which with its earlier 5 makes 11. The
  // trophy goes to a1, who qualified under a before moving; a2 stayed but never qualified.
  score(w, 'a2', 10);
  score(w, 'b1', 40);
  expect(rows(tick(w).table)).toEqual(['a 5 #1']);
  w.time = 6 * PERIOD;
  const cup = tick(w);
  // Banner b wins the final with ten table points; a ends with eleven.
  expect([cup.champions, cup.table]).toEqual([['a'], []]);
  expect(['a1', 'a2', 'b1'].map((id) => fresh(at(id)).wins)).toEqual([1, 0, 0]);
  expect(at('a1').reports[0]?.en).toContain('+5 tokens');
});

test('after a long gap only the running cup is played on', () => {
  const [w] = league('a1');
  score(w, 'a1', 50);
  w.time = 100 * PERIOD;
  const cup = tick(w);
  // Round 0 is closed, then the cup jumps to round 96, the start of the running cup, and plays 96
  // to 99.
  expect([cup.round, cup.table, cup.last.map(({ round }) => round)]).toEqual([100, [], [99, 98, 97, 96]]);
  w.time = 0;
  expect(tick(w).round).toBe(0);
});

test('tokens buy goods', () => {
  const [w, at] = league('a1');
  const p = at('a1');
  Object.assign(fresh(p), { tokens: 8, earned: 8 });
  for (const id of ['parts', 'cores', 'metal']) expect(order(w, p, { type: 'duelBuy', id })).toBe(true);
  // The remaining tokens do not cover more metal, and "constructor" must not pass as an inherited
  // key of the shop.
  for (const id of ['metal', 'constructor', undefined]) expect(order(w, p, { type: 'duelBuy', id })).toBe(false);
  expect([p.drone!.parts, p.cores, p.metal, fresh(p).earned]).toEqual([6, 31, 400, 8]);
  expect(p.notice).toMatchObject({ fr: 'Métal +180', en: 'Metal +180' });
});
