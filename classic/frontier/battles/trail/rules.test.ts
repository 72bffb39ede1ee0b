/*
 * Plays the trail rules in a real world: commands go through `order`, legs end through the lane's
 * `finish`, and `check` runs between steps to prove that the states reached also pass as saves.
 * Table rows and direct calls pin the numbers for routes, kits, prices and cargo.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { finish } from '../lane/finish.ts';
import { choices, cost, fresh, order, preview, ranking, route } from './rules.ts';
import { check } from './save-check.ts';

function camp(): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  // `depart` refuses a commander without a star.
  p.front.stars = [1];
  return [w, p];
}

/**
 * The revision defaults to the current one; a test passes it only to send an outdated command.
 */
const go = (w: World, p: Commander, index: number, revision = p.trail?.revision ?? 0): boolean =>
  order(w, p, { type: 'trailGo', index, army: 0, revision } as never, services);

/**
 * Writes the crate count straight into the leg, then wins it.
 */
const clear = (w: World, boxes = 0): void => {
  const leg = w.battles[0]!;
  leg.expedition!.trail!.boxes = boxes;
  finish(w, leg, true);
};

// Power grows by 1.24 per leg, with a further 1.15 on every fifth: leg 5 gives 9 × 1.24^4 × 1.15 =
// 24.47, rounded up to 25. Leg 80 shows the upper limit.
test.each([
  [0, 1, 9, false],
  [1, 2, 12, false],
  [4, 5, 25, true],
  [7, 8, 41, false],
  [9, 10, 72, true],
  [19, 20, 617, true],
  [79, 80, 1e8, true],
])('after %i legs comes leg %i with power %i', (legs, leg, power, boss) => {
  const d = { ...fresh(), run: { legs, cargo: legs, boost: [0, 0, 0, 0, 0, 0] } };
  expect(route({ season: 1 }, d)).toMatchObject({ leg, power, boss });
});

test('kits, prices and cargo', () => {
  const d = fresh();
  expect(choices({ season: 1 }, d)).toEqual([1, 3, 5]);
  d.run = { legs: 1, cargo: 1, boost: [0, 1, 0, 0, 0, 0] };
  // After one leg the first kit is (1 + 5) % 6 = 0, and the odd count shifts the others to 3 and
  // 5.
  expect(choices({ season: 1 }, d).sort()).toEqual([0, 3, 5]);
  expect([0, 1, 11, 12].map(cost)).toEqual([4, 7, 147, null]);
  expect(preview(15)).toEqual({ crates: 15, scrap: 15, cores: 5, tickets: 1 });
  expect(preview(15, true)).toEqual({ crates: 7, scrap: 7, cores: 2, tickets: 0 });
});

test('a run carries kits and cargo from leg to leg, and loads at every point', () => {
  const [w, p] = camp();
  // Season 1 offers kits 1, 3 and 5 at the start, so kit 0 is refused.
  expect(go(w, p, 0)).toBe(false);
  expect(go(w, p, 1, 3)).toBe(false);
  expect(go(w, p, 1)).toBe(true);
  expect(w.battles[0]).toMatchObject({ power: 9, barrier: 12, expedition: { fr: 'Percée 1' } });
  expect(go(w, p, 3)).toBe(false);
  check(w);

  clear(w, 2);
  check(w);
  // One crate for the win plus the two taken on the road.
  expect(p.trail!.run).toMatchObject({ legs: 1, cargo: 3 });
  expect(ranking(w)).toEqual([{ id: 'ann', record: 1 }]);
  expect(go(w, p, 5)).toBe(true);
  expect(w.battles[0]).toMatchObject({ duration: 27, barrier: 12 });
  check(structuredClone(w));

  const scrap = p.trail!.scrap;
  finish(w, w.battles[0]!, false);
  // Half of 3 crates, rounded down, is 1, which brings one part.
  expect(p.trail).toMatchObject({ run: null, scrap: scrap + 1, last: { crates: 1, legs: 1, loss: true } });
  check(w);
});

test('only a run with a cleared leg can be banked, and its parts buy the garage', () => {
  const [w, p] = camp();
  const say = (type: string, index = 1): boolean =>
    order(w, p, { type, index, revision: p.trail?.revision ?? 0 } as never, services);
  expect(say('trailBank')).toBe(false);
  go(w, p, 1);
  expect(say('trailBank')).toBe(false);
  clear(w, 3);
  expect(say('trailBank')).toBe(true);
  // The 1 + 3 crates became 4 parts, exactly the first level's price; the second costs 7.
  expect(say('trailBuy')).toBe(true);
  expect(say('trailBuy')).toBe(false);
  expect(p.trail).toMatchObject({ scrap: 0, garage: [0, 1, 0, 0, 0, 0], run: null });
  p.trail!.garage[1] = 13;
  expect(() => check(w)).toThrow('Invalid breakthrough');
});

test('the infirmary kit makes poor gates worse, but a charge still mends them', () => {
  const [w, p] = camp();
  // Season 4 puts kit 4 among the first offers.
  w.season = 4;
  p.trail = { ...fresh(), garage: [0, 0, 0, 0, 2, 0] };
  expect(go(w, p, 4)).toBe(true);
  const gates = [...w.battles[0]!.objects, ...w.battles[0]!.events].filter((o) => o.crate);
  expect(gates.map((gate) => gate.value)).toEqual(['÷2', '÷2', '÷2']);
  expect(gates[1]!.upgrade).toBe('+16');
});
