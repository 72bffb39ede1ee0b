/*
 * Exercises the neighbourhood links and saved city plans on small made-up towns. Orders pass
 * through the same entry point as in play, which compares revision and stamp before it applies
 * anything. Refitted layouts are then put through the check for saved records, so the planner and
 * the validator must agree on what is legal.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { links } from './tables.ts';
import { bonus, fresh, nearest, order, preview, ready, stamp, type TownLayout, check, value } from './rules.ts';

/**
 * Gives every plot in the layout the same level. There is no urban record, so the first accepted
 * order creates one.
 */
const town = (layout: TownLayout, level = 1): Commander =>
  ({ layout, buildings: Object.fromEntries(Object.keys(layout).map((id) => [id, level])) }) as unknown as Commander;

const send = (p: Commander, type: string, fields: object): boolean => {
  // Revision and stamp are current by default, so a refusal comes from the order itself; fields
  // come last so that a case can override either.
  const command = { type, revision: p.urban?.revision ?? 0, stamp: stamp(p), ...fields } as never;
  return order({} as World, p, command, { pay: () => true });
};

/**
 * Places the layout in the undo slot, where the check throws if it breaks a rule; returning
 * quietly means it is legal.
 */
const legal = (layout: TownLayout): void =>
  check({ players: [{ urban: { ...fresh(), undo: layout } }] } as unknown as World, () => true);

// The worth steps up every five levels, and walls count threefold: level 25 gives 3 × (5 + 2 × 5)
// = 45.
test.each<[keyof typeof links, number, number]>([
  ['food', 4, 5],
  ['food', 5, 7],
  ['walls', 25, 45],
])('the %s link at level %i is worth %i', (link, level, worth) => {
  const [a, b] = links[link];
  expect(value(town({ [a]: { x: 2, y: 2 }, [b]: { x: 8, y: 2 } }, level), link)).toBe(worth);
});

test('a link is paid once and pauses while its buildings stand apart', () => {
  // Offsets of 6 and 1 give a squared distance of 37, just past the reach; aligning the rows
  // brings it to 36.
  const p = town({ mill: { x: 2, y: 2 }, market: { x: 8, y: 3 } });
  expect([ready(p, 'food'), send(p, 'urbanFund', { id: 'food' })]).toEqual([false, false]);
  p.layout.market!.y = 2;
  expect([bonus(p, 'food'), send(p, 'urbanFund', { id: 'food' }), bonus(p, 'food')]).toEqual([0, true, 5]);
  // The second id is an inherited property name, which must not pass for a link.
  expect([send(p, 'urbanFund', { id: 'food' }), send(p, 'urbanFund', { id: 'toString' })]).toEqual([false, false]);
  p.layout.market!.y = 3;
  expect(bonus(p, 'food')).toBe(0);
});

test('the stamp names the layout, whatever its order', () => {
  const p = town({ hq: { x: 10, y: 10 }, barracks: { x: 10, y: 16 } });
  expect(stamp(p)).toBe(3961724827);
  expect(stamp(town({ barracks: { x: 10, y: 16 }, hq: { x: 10, y: 10 } }))).toBe(3961724827);
  expect(send(p, 'urbanSave', { index: 0, stamp: 1 })).toBe(false);
  expect(send(p, 'urbanSave', { index: 0, revision: 1 })).toBe(false);
});

test('the closest free centre wins, with the smaller x and then the smaller y on a tie', () => {
  const layout = { hq: { x: 14, y: 14 }, mill: { x: 2, y: 2 } };
  // Four centres lie 4 away from the blocked one; the scan runs x by x and keeps the first, so x =
  // 10 wins.
  expect(nearest(layout, 'lab', { x: 14, y: 14 })).toEqual({ x: 10, y: 14 });
  // A plot's own footprint does not block it, so it may stay put.
  expect(nearest(layout, 'mill', { x: 2, y: 2 })).toEqual({ x: 2, y: 2 });
  expect(nearest(layout, 'lab', { x: 2, y: 2 }, { x: 26, y: 26 })).toEqual({ x: 22, y: 22 });
});

test('loading a saved layout can be undone, and undone again', () => {
  const p = town({ hq: { x: 10, y: 10 }, mill: { x: 16, y: 10 } });
  expect(send(p, 'urbanSave', { index: 0 })).toBe(true);
  // Slot 0 would move nothing, slot 1 is empty, and index 3 means the undo layout, which does not
  // exist yet.
  for (const index of [0, 1, 3]) expect(send(p, 'urbanLoad', { index })).toBe(false);
  expect(send(p, 'urbanSave', { index: 3 })).toBe(false);

  p.layout.mill = { x: 20, y: 20 };
  for (const mill of [
    { x: 16, y: 10 },
    { x: 20, y: 20 },
  ]) {
    // Each load stores the layout it replaces, so index 3 swaps back and forth between the two.
    expect(send(p, 'urbanLoad', { index: p.urban!.undo ? 3 : 0 })).toBe(true);
    expect(p.layout).toEqual({ hq: { x: 10, y: 10 }, mill });
  }
  check({ players: [p] } as World, (id) => id in p.buildings);
});

test('a building newer than the plan stays, or moves as little as it must', () => {
  const saved = { hq: { x: 10, y: 10 } };
  expect(preview(town({ hq: { x: 20, y: 20 }, lab: { x: 6, y: 10 } }), saved)).toMatchObject({
    layout: { hq: { x: 10, y: 10 }, lab: { x: 6, y: 10 } },
    moved: ['hq'],
    shifted: [],
  });
  // At x = 7 the lab is 3 from the planned headquarters, less than the 4 a plot needs, so it moves
  // one step to 6.
  expect(preview(town({ hq: { x: 20, y: 20 }, lab: { x: 7, y: 10 } }), saved)).toMatchObject({
    layout: { lab: { x: 6, y: 10 } },
    moved: ['hq', 'lab'],
    shifted: ['lab'],
  });
});

test('however crowded the town, a refitted layout is complete and legal', () => {
  // 38 plots of the 49 that a perfect grid would hold; half of them are newer than the plan.
  const slots = Array.from({ length: 49 }, (_, i) => ({ x: 2 + 4 * (i % 7), y: 2 + 4 * Math.floor(i / 7) }));
  const ids = Array.from({ length: 38 }, (_, i) => (i ? `plot${i}` : 'hq'));
  const placed = (shift: number, names: string[]): TownLayout =>
    Object.fromEntries(names.map((id, i) => [id, { ...slots[(i * 10 + shift) % 49]! }]));
  // Steps of 10 visit all 49 slots without repeating, so no two plots share a slot at any shift.
  for (let shift = 0; shift < 49; shift++) {
    const p = town(placed(0, ids));
    const proposal = preview(p, placed(shift, ids.slice(0, 19)));
    expect(Object.keys(proposal!.layout)).toEqual(ids);
    legal(proposal!.layout);
  }
});

test('a save with plots on top of each other is refused', () => {
  // One rule is broken in each case: plots 3 apart on both axes, a centre beyond 26, and a layout
  // without headquarters.
  expect(() => legal({ hq: { x: 10, y: 10 }, lab: { x: 13, y: 13 } })).toThrow('Invalid city plan');
  expect(() => legal({ hq: { x: 27, y: 10 } })).toThrow('Invalid city plan');
  expect(() => legal({ lab: { x: 10, y: 10 } })).toThrow('Invalid city plan');
});
