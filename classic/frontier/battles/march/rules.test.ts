/*
 * Takes detachments through their stages in a small world: `camp` sets up two allied commanders,
 * `send` puts a march on the board, and the tests call `arrive` by hand. `arrive` itself doesn't
 * look at `end`, so a march can be delivered at once and the clock stays where it is. One stage
 * often pushes the next march, which is why the assertions read `w.marches` again after a call.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { arrive, FOR_GOOD, march, type March, travelTime } from './rules.ts';
import { createWorld, join } from '../../engine/world-creation.ts';

function camp(): { w: World; p: Commander; ally: Commander } {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  const ally = join(w, 'bob', 'Bob')!;
  p.alliance = 'a1';
  ally.alliance = 'a1';
  // Takes the building's share out of the speed, so that the journey times can be worked out by
  // hand.
  p.buildings.garage = 0;
  p.troops = 200;
  return { w, p, ally };
}

/**
 * `march` returns just `true`, so the new march is taken from the end of the list. It is the
 * listed object itself, which `arrive` removes by identity.
 */
const send = (w: World, p: Commander, tile: number, kind: March['kind'], count = 40): March => {
  march(w, p, p.home, tile, kind, 0, count);
  return w.marches.at(-1)!;
};

test('a journey takes between one and nine seconds', () => {
  const { w, p } = camp();
  const time = (to: number): number => travelTime(w, p, p.home, to, 0, {}, 10);
  // One step away at plain speed: 2.8 + 0.48 × 1 = 3.28 seconds.
  expect(time(p.home + 1)).toBeCloseTo(3.28);
  expect(time(0)).toBe(9);
  p.specialty = 'marshal';
  // A quarter more speed: 3.28 / 1.25 = 2.624.
  expect(time(p.home + 1)).toBeCloseTo(2.624);
  p.research.logistics = 100;
  expect(time(p.home + 1)).toBe(1);
});

test('only an attack takes the support of allies along', () => {
  const { w, p } = camp();
  p.buildings.embassy = 3;
  // The 5 supporters raise `count` but not `regular`, so they fight without coming home with the
  // column.
  expect(send(w, p, p.home + 2, 'attack')).toMatchObject({ regular: 40, count: 45 });
  expect(send(w, p, p.home + 2, 'gather')).toMatchObject({ regular: 40, count: 40 });
});

test('gathering stays half a minute, then brings its cargo home', () => {
  const { w, p } = camp();
  const tile = tileOf(w, p.home + 1);
  Object.assign(tile, { kind: 'mine', owner: null });
  arrive(w, send(w, p, tile.id, 'gather'));
  const stay = w.marches[0]!;
  expect(stay).toMatchObject({ kind: 'harvest', from: tile.id, end: w.time + 30, cargo: { food: 0 } });
  const { metal } = stay.cargo!;
  expect(metal).toBeGreaterThanOrEqual(120);
  arrive(w, stay);
  // Read before the return arrives: the end of the harvest merely hands the cargo on, and `unload`
  // credits it.
  const stock = p.metal;
  expect(w.marches).toMatchObject([{ kind: 'return', tile: p.home, regular: 40 }]);
  arrive(w, w.marches[0]!);
  expect(p.metal).toBe(stock + metal);
  expect(p.notice!.en).toBe(`Cargo delivered · +0 food · +${metal} metal`);
  expect(w.marches).toEqual([]);
});

test('reinforcements stand guard at an ally’s headquarters, and only there', () => {
  const { w, p, ally } = camp();
  arrive(w, send(w, p, ally.home, 'reinforce'));
  expect(w.marches).toMatchObject([{ kind: 'guard', from: ally.home, end: FOR_GOOD }]);
  // JSON would turn an infinite `end` into null, so the endless guard needs a finite number to
  // survive a save.
  expect(JSON.parse(JSON.stringify(w.marches))).toEqual(w.marches);
  expect(ally.reports[0]!.fr).toBe('Ann · 40 renforts arrivés');

  // The copy is not in the list, so the original stays there as well; the new guard is still the
  // last entry. Its report replaces the earlier one, as both use the key `guard ann#0`.
  arrive(w, { ...send(w, p, ally.home, 'reinforce'), requested: true });
  expect(w.marches.at(-1)!.end).toBe(w.time + 180);
  expect(ally.reports).toHaveLength(1);
  // Another army has another key and so gets a line of its own, newest first.
  arrive(w, { ...send(w, p, ally.home, 'reinforce', 5), key: 'ann#1', army: 1 });
  expect(ally.reports.map(({ en }) => en)).toEqual([
    'Ann · 5 reinforcements arrived',
    'Ann · 40 reinforcements arrived',
  ]);
  ally.alliance = null;
  arrive(w, send(w, p, ally.home, 'reinforce'));
  expect(w.marches.at(-1)!.kind).toBe('return');
});

test('an attack on a sector that an ally took meanwhile turns home', () => {
  const { w, p, ally } = camp();
  const attack = send(w, p, p.home + 2, 'attack');
  w.tiles[p.home + 2]!.owner = ally.id;
  arrive(w, attack);
  expect(w.battles).toEqual([]);
  expect(w.marches).toMatchObject([{ kind: 'return', regular: 40 }]);

  w.tiles[p.home + 2]!.owner = null;
  // With the owner gone, the same attack reaches `launch` instead of turning home.
  arrive(w, { ...attack });
  expect(w.battles).toMatchObject([{ tile: p.home + 2, regular: 40, count: attack.count }]);
});

test('a hunt whose titan is gone turns home with all its troops', () => {
  const { w, p } = camp();
  const hunt = { ...send(w, p, w.titan.tile, 'hunt'), hunt: 't0' };
  // Clears the original, which `arrive` would leave behind because it is handed a copy.
  w.marches = [];
  arrive(w, hunt);
  expect(w.marches).toMatchObject([{ kind: 'return', from: w.titan.tile, regular: 40 }]);
});
