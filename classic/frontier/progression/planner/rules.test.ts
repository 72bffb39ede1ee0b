/*
 * Runs the reservation rules against real building prices on a reduced commander record. `scene`
 * supplies the town and a `send` that adds the current revision; `busy` occupies the crew, because
 * an accepted order ends in `pump`, which would otherwise start reservations and take them out of
 * the queue. The tests then compare queue, stock and jobs after an order.
 */
import { expect, test } from 'vitest';
import { buildCost } from '../../numbers/economy/prices.ts';
import { levels } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { startingTown } from '../../numbers/town-plots.ts';
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import { capacity, forecast, fresh, order, pathTo, pump, quote, removal, check } from './rules.ts';

/** A new town, priced with the real formulas. */
function scene(built: Record<string, number> = {}) {
  const w = { time: 40 } as World;
  const layout = startingTown();
  // Later spreads win: buildings on the layout stand at 1 unless `built` names another level.
  const p = {
    buildings: { ...levels(BUILDINGS), ...levels(layout, 1), ...built },
    layout,
    research: levels(TECH),
    researchFocus: {},
    charters: [],
    food: 1e6,
    metal: 1e6,
    land: 6,
    job: null,
    otherJobs: [],
  } as unknown as Commander;
  fresh(p);
  // The revision is read at the moment of sending, since an accepted order raises it.
  const send = (type: string, fields: object) =>
    order(w, p, { type, revision: p.plan.revision, ...fields } as never, buildCost);
  return { w, p, send };
}

const names = (p: Commander) => p.plan.queue.map(({ id, level }) => `${id} ${level}`);

/** Keeps every crew of a town without construction office busy. */
const busy = (w: World, p: Commander) => {
  p.job = { kind: 'build', id: 'hospital', start: w.time, end: w.time + 500 };
};

test('the construction office widens the plan', () => {
  // Two office levels add one place: 17 gives 3 + 8 = 11, 18 gives 12, and 25 would give 15 but is
  // held at 12.
  expect([0, 1, 2, 17, 18, 25].map((bureau) => capacity({ buildings: { bureau } }))).toEqual([3, 3, 4, 11, 12, 12]);
});

test('a path begins with what the target needs and reserves as much as fits', () => {
  const { w, p, send } = scene();
  busy(w, p);
  // Three places are free, so the first three steps can be reserved and the fourth is the first
  // one blocked by space.
  const path = pathTo(p, 'lab', 3, buildCost)!;
  expect(path.list.map(({ id, level, blocked }) => [id, level, blocked])).toEqual([
    ['hq', 2, ''],
    ['lab', 2, ''],
    ['mill', 2, ''],
    ['hq', 3, 'space'],
    ['lab', 3, 'space'],
  ]);
  expect([path.from, path.batch.length, path.stamp]).toEqual([1, 3, `1.1.3.${path.pay.food}.${path.pay.metal}`]);
  expect(path.total.metal).toBeGreaterThan(path.pay.metal);

  // The stamp holds the price that was seen, so zero prices do not match and nothing is paid.
  expect(send('planPath', { id: 'lab', level: 3, stamp: '1.1.3.0.0' })).toBe(false);
  expect(send('planPath', { id: 'lab', level: 3, stamp: path.stamp })).toBe(true);
  expect([p.food, p.metal]).toEqual([1e6 - path.pay.food, 1e6 - path.pay.metal]);
  expect(names(p)).toEqual(['hq 2', 'lab 2', 'mill 2']);
  check(p, buildCost);
  // The path has filled all three places.
  expect(send('planAdd', { id: 'foundry', level: 2 })).toBe(false);
});

test('a path stops at the district, then at the purse, and never founds a building', () => {
  const { p, send } = scene({ hq: 5, hospital: 5 });
  p.land = 1;
  expect(pathTo(p, 'hq', 6, buildCost)).toMatchObject({ blocked: 'land', land: 2, batch: [], list: [{ land: 2 }] });
  // This stamp matches the path exactly; the refusal comes from the empty batch.
  expect(send('planPath', { id: 'hq', level: 6, stamp: '5.5.0.0.0' })).toBe(false);
  expect(quote(p, 'hq', buildCost)?.allowed).toBe(false);
  p.metal = 10;
  expect(pathTo(p, 'lab', 2, buildCost)).toMatchObject({ blocked: 'cost', batch: [], land: 1 });
  // A building without a place gives null, whereas a level already reached gives a path with no
  // steps.
  expect(pathTo(p, 'vault', 1, buildCost)).toBeNull();
  expect(pathTo(p, 'hq', 5, buildCost)?.list).toEqual([]);
});

test('cancelling a reservation takes along what depended on it and pays everything back', () => {
  const { w, p, send } = scene({ bureau: 0 });
  busy(w, p);
  for (const [id, level] of [
    ['hq', 2],
    ['lab', 2],
    ['barracks', 2],
  ] as const) {
    expect(send('planAdd', { id, level })).toBe(true);
  }
  expect(quote(p, 'lab', buildCost)).toMatchObject({ level: 3, allowed: false });

  // Even from the front, a dependent goes with its prerequisite.
  expect(send('planFirst', { index: 2 })).toBe(true);
  expect(names(p)).toEqual(['barracks 2', 'hq 2', 'lab 2']);
  // Barracks 2 goes alone, but without headquarters 2 both others fall, including the one ahead of
  // it.
  expect([removal(p, 0, buildCost), removal(p, 1, buildCost)]).toEqual([[0], [0, 1, 2]]);
  expect([send('planCancel', { index: 3 }), send('planCancel', { index: 1 })]).toEqual([false, true]);
  expect([p.plan.queue, p.food, p.metal]).toEqual([[], 1e6, 1e6]);
});

test('no level stays in the plan without the one below it', () => {
  const { w, p, send } = scene({ hq: 2, foundry: 3, bureau: 1 });
  busy(w, p);
  p.otherJobs = [{ kind: 'build', id: 'lab', start: 0, end: 400 }];
  // Headquarters 3 needs the mill at 2; headquarters 4 needs only what stands already.
  for (const [id, level] of [
    ['mill', 2],
    ['hq', 3],
    ['hq', 4],
  ] as const) {
    expect(send('planAdd', { id, level })).toBe(true);
  }
  // Dropping mill 2 takes the support from headquarters 3, and headquarters 4 goes because it is a
  // higher level of the same building.
  expect(removal(p, 0, buildCost)).toEqual([0, 1, 2]);
});

test('free crews take what can start and pass over what cannot', () => {
  const { w, p, send } = scene({ hq: 5, bureau: 1 });
  p.layout.bureau = { x: 2, y: 2 };
  busy(w, p);
  p.otherJobs = [{ kind: 'build', id: 'mill', start: 0, end: 400 }];
  for (const [id, level] of [
    ['lab', 2],
    ['lab', 3],
    ['foundry', 2],
  ] as const) {
    expect(send('planAdd', { id, level })).toBe(true);
  }
  [p.job, p.otherJobs] = [null, []];
  // Laboratory 2 takes the first crew. Laboratory 3 is passed over because level 2 does not stand
  // yet, and foundry 2 gets the second crew.
  pump(p, 77, buildCost);
  expect([p.job, ...p.otherJobs].map((job) => [job?.id, job?.start])).toEqual([
    ['lab', 77],
    ['foundry', 77],
  ]);
  expect(names(p)).toEqual(['lab 3']);
  check(p, buildCost);
});

test('the forecast plays the plan on a copy', () => {
  const { w, p, send } = scene();
  expect(send('planAdd', { id: 'hq', level: 2 })).toBe(true);
  expect(p.job).toMatchObject({ id: 'hq', end: w.time + 18 });
  expect(send('planAdd', { id: 'barracks', level: 2 })).toBe(true);
  const before = structuredClone(p);
  // Barracks 2 starts when headquarters 2 ends at 40 + 18 = 58, and takes 9 more, which gives 67.
  expect([...forecast(p, w.time, buildCost)]).toEqual([
    ['hq:2', w.time + 18],
    ['barracks:2', w.time + 27],
  ]);
  expect(p).toEqual(before);
});

test('a save with a reservation out of turn is refused', () => {
  const { p } = scene();
  // Headquarters stands at 1, so the first reservation for it must be level 2.
  p.plan.queue = [{ id: 'hq', level: 3, food: 1, metal: 1 }];
  expect(() => check(p, buildCost)).toThrow('Invalid construction plan');
  // A prepaid amount may reach twice the current price, rounded up: 30 food passes and 31 does
  // not.
  p.plan.queue = [{ id: 'hq', level: 2, food: 31, metal: 1 }];
  expect(() => check(p, buildCost)).toThrow('Invalid construction plan');
  p.plan.queue = [{ id: 'hq', level: 2, food: 30, metal: 84 }];
  check(p, buildCost);
});
