/*
 * Pins the spread rules to worked numbers, so a changed constant or order of steps tends to show
 * here. Most cases build a small state, let treat and advance change it in place, and read levels
 * back by site id. Expectations after several waves therefore depend on the calls before them. The
 * last case goes through forecast, which builds its own states from a public outbreak.
 */
import { expect, test } from 'vitest';
import {
  advance,
  ballot,
  doseFor,
  type Edge,
  FINAL,
  forecast,
  ids,
  neighbours,
  reduction,
  type SpreadState,
  treat,
} from './rules.ts';

/** A week's state in which only the named sites are infected. */
const spread = (levels: Record<number, number>, wave = 0): SpreadState => ({
  wave,
  mine: 0,
  village: 0,
  sites: ids.map((id) => ({ id, level: levels[id] ?? 0, sealed: 0, shield: 0 })),
});
const level = (s: SpreadState, id: number): number => s.sites.find((x) => x.id === id)!.level;

test('thirteen sites touch in sixteen pairs', () => {
  expect(ids).toEqual([213, 237, 238, 239, 261, 262, 263, 264, 265, 287, 288, 289, 313]);
  // Each pair stands in the lists of both its sites, so sixteen pairs make 32 entries.
  expect(Object.values(neighbours).flat()).toHaveLength(32);
  expect(neighbours[288]).toEqual([263, 287, 289, 313]);
});

test('only the strongest open source counts, from 20 percent on, and each equal one gets an arrow', () => {
  const s = spread({ 213: 50, 237: 50, 288: 19.99 });
  const edges: Edge[] = [];
  advance(s, edges);
  // An empty site has no growth of its own, so this is 19 percent of 50; adding up both equal
  // sources would give 19.
  expect(level(s, 238)).toBeCloseTo(9.5, 10);
  expect(edges).toEqual([
    [213, 238],
    [237, 238],
    [237, 262],
  ]);
  // 288 lies just under the threshold: 263 gets only its own growth of 8, and 313 stays empty.
  expect([level(s, 263), level(s, 313)]).toEqual([8, 0]);
  // Twenty percent are enough; a site that is full anyway gets no arrow.
  const full = spread({ 238: 100, 288: 20 });
  const arrows: Edge[] = [];
  advance(full, arrows);
  expect(level(full, 313)).toBeCloseTo(3.8, 10);
  expect(arrows.filter(([, to]) => to === 238)).toEqual([]);

  const sealed = spread({ 213: 50, 237: 30 });
  // Dose 0 leaves the level alone and sets only the seal, so 238 draws on the 30 of 237 instead of
  // the 50 here.
  treat(sealed, sealed.sites[0]!, 0, 0, false, false, 0);
  treat(
    sealed,
    sealed.sites.find(({ id }) => id === 262)!,
    2,
    0,
    false,
    false,
    0,
  );
  advance(sealed);
  expect(level(sealed, 238)).toBeCloseTo(0.19 * 30, 10);
  expect(level(sealed, 262)).toBe(0);
  advance(sealed);
  expect(level(sealed, 262)).toBe(0);
  // The shield was set to wave 2, so waves 0 and 1 stay out and this third call lets the infection
  // in.
  advance(sealed);
  expect(level(sealed, 262)).toBeGreaterThan(0);
});

test('the site that won the vote recovers from Thursday on and still infects its neighbours', () => {
  const s = { ...spread({ 262: 60 }, 12), mine: 5, village: 4 };
  advance(s);
  // The neighbour receives 19 percent of the 60 before the wave, not of the 52 after it.
  expect([level(s, 262), level(s, 261)]).toEqual([52, 0.19 * 60]);
  const even = { ...spread({ 262: 60 }, 12), mine: 4, village: 4 };
  advance(even);
  expect(level(even, 262)).toBe(62);
});

test('care is weighed by the size of the world', () => {
  expect([doseFor(0), doseFor(13), doseFor(52)]).toEqual([1, 1, 0.25]);
  expect([reduction(1, 1, true, true), reduction(0, 0.5)]).toEqual([36, 3]);
});

test('a forecast never runs past Friday and counts a vote only on Wednesday', () => {
  const sites = ids.map((id) => ({ id, exact: 40, links: [false, false, false], sealEnd: 0, shieldEnd: 0 }));
  const o = { wave: 18, dose: 1, mine: 0, village: 0, vote: 0, previous: 0, sites };
  const { without, withOrder, priority } = forecast(o, 3, 262, 1, 5);
  // From wave 18 only two of the five steps run. Treating takes 24 off 40 at once, which leaves
  // 16.
  expect([without.state.wave, withOrder.immediate, priority, withOrder.state.mine]).toEqual([FINAL, 16, 262, 1]);
  expect(forecast(o, 3, 262, null, 1).withOrder).toEqual(forecast(o, 3, 262, null, 1).without);
  expect([ballot({ vote: 264 }, 3, 262), ballot({}, 2, 262), ballot({}, 3, 263)]).toEqual([0, 0, 0]);
  const end = without.state;
  advance(end);
  expect(end.wave).toBe(FINAL);
});
