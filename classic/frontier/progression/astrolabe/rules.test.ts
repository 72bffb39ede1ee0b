/*
 * Tests the astrolabe's rules on small hand-made worlds, and the cropping of its picture sheet.
 * Events go in through `record`, orders through `order` with a payment that always succeeds, and
 * several tests then run `check` to show that the rules leave a record the save check accepts.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { bounds, draw } from '../../art/astrolabe.ts';
import { complete, enabled, fresh, order, record, rollover } from './rules.ts';
import { check } from './save-check.ts';

/**
 * Holds just the fields these rules read, hence the double cast. It counts as 8 buildings, 3
 * heroes, 1 road won and 3 stars.
 */
const commander = (changes: object = {}): Commander =>
  ({
    buildings: { hq: 1, ...Object.fromEntries(Array.from({ length: 7 }, (_, i) => [`b${i}`, 1])) },
    heroes: { nova: 1, bram: 1, rex: 1, mei: 0 },
    research: {},
    front: { stars: [3] },
    charters: ['gardens', null, null, null, null, null],
    ...changes,
  }) as unknown as Commander;

const world = (p: Commander, season = 1): World => ({ time: 50, season, players: [p] }) as World;

const paying = { pay: () => true };

/** Completes three of a season's challenges. */
function constellation(w: World, p: Commander): void {
  // The amount of 500 is cut to each challenge's goal, so one event completes it; `signals` ends
  // at 4.
  for (const kind of ['titan', 'teamWin', 'signals']) record(w, p, kind, 500);
}

test('the third challenge of a season records one constellation, in table order', () => {
  const p = commander();
  const w = world(p);
  constellation(w, p);
  // A fourth challenge completed in the same season adds no second constellation. The amount is
  // floored to 900, then capped at the goal of 800.
  record(w, p, 'gathered', 900.5);
  expect(p.astrolabe).toMatchObject({
    count: 1,
    history: [{ season: 1, tracks: ['signals', 'titan', 'teamWin'] }],
    current: { values: { gathered: 800, signals: 4 } },
  });
  check(w);
});

test('a route counts once a season, works come from three sources, fractions are dropped', () => {
  const p = commander();
  const w = world(p);
  // The second 7 is a repeat, while 0 and 61 lie outside 1 to 60, which leaves routes 7 and 8.
  for (const route of [7, 7, 0, 61, 8]) record(w, p, 'roads', 1, route);
  // `constructor` is inherited by every plain object, so this shows that only the table's own keys
  // count as challenges.
  for (const kind of ['buildDone', 'researchDone', 'works', 'helped', 'constructor']) record(w, p, kind, 1);
  record(w, p, 'defended', 0.5);
  record(w, p, 'defended', 1.9);
  expect(p.astrolabe.current).toMatchObject({ roads: [7, 8], values: { roads: 2, works: 3, defended: 1 } });
  check(w);
});

test('thirteen seasons leave the twelve newest constellations', () => {
  const p = commander();
  const w = world(p);
  fresh(w, p);
  for (w.season = 1; w.season <= 13; w.season++) {
    // The journal must be renewed first, because `record` ignores events while the journal's
    // season differs from the world's.
    rollover(w);
    constellation(w, p);
    check(w);
  }
  expect(p.astrolabe.count).toBe(13);
  expect(p.astrolabe.history.map((entry) => entry.season)).toEqual([13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2]);
});

test('a stage asks for its goals and its era’s charter, and takes its time', () => {
  const p = commander();
  const w = world(p);
  const build = (level: number) => order(w, p, { type: 'wonderBuild', level }, paying);
  // Seven buildings are left standing instead of eight, and the stage no longer has the two goals
  // it needs.
  p.buildings.b0 = 0;
  expect(build(0)).toBe(false);
  p.buildings.b0 = 1;
  // The first order names stage 1 while stage 0 is next; the last one meets the job that the
  // second has started.
  expect([build(1), build(0), build(0)]).toEqual([false, true, false]);
  check(w);
  expect(complete(p, 139)).toBeNull();
  // The job began at 50 and ends at 140; a billionth of a second early already counts as due.
  expect(complete(p, 140 - 1e-9)?.en).toBe('Founders’ terrace');
  expect([p.astrolabe.level, p.astrolabe.job]).toEqual([1, null]);
  p.charters[0] = null;
  expect(() => check(w)).toThrow('Invalid astrolabe');
});

test('the alignment of the finished astrolabe changes once a season', () => {
  const p = commander({ buildings: { hq: 25 }, charters: Array(6).fill('x') });
  const w = world(p, 4);
  Object.assign(fresh(w, p), { level: 6, count: 3, history: [4, 3, 2].map((season) => ({ season, tracks: [] })) });
  const align = (id: string, season = w.season) => order(w, p, { type: 'wonderFocus', id, season }, paying);
  // An order from season 3 is stale in season 4, and after `harvest` the season's one change is
  // spent.
  expect([align('harvest', 3), align('harvest'), align('flight')]).toEqual([false, true, false]);
  expect([enabled(p, 'harvest'), enabled(p, 'flight'), enabled({}, 'harvest')]).toEqual([true, false, false]);
  w.season = 5;
  // A new season allows a change, but choosing the active alignment again is refused and does not
  // use it up.
  expect([align('harvest'), align('flight')]).toEqual([false, true]);
});

test('the crops of the six stages cover the sheet without overlap', () => {
  const area = [1, 2, 3, 4, 5, 6].map(bounds).reduce((sum, [, , w, h]) => sum + w * h, 0);
  expect(area).toBe(600 * 400);
  expect(bounds(6)).toEqual([400, 162, 200, 238]);

  const calls: number[][] = [];
  const context = {
    drawImage: (_: unknown, ...crop: number[]) => calls.push(crop),
  } as unknown as CanvasRenderingContext2D;
  const image = { width: 1200, height: 800 } as ImageBitmap;
  expect(draw(context, image, 4, 100, 300, 50)).toBe(true);
  // The image is twice the sheet's size, so the crop is doubled. A width of 50 gives a height of
  // 58, centred on x 100 (75 to 125) with its foot at y 300 (242 plus 58).
  expect(calls).toEqual([[0, 336, 400, 464, 75, 242, 50, 58]]);
  expect([draw(context, null, 4, 0, 0, 9), draw(context, image, 0, 0, 0, 9), draw(context, image, 7, 0, 0, 9)]).toEqual(
    [false, false, false],
  );
});
