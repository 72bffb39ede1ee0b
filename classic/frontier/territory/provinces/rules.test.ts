/*
 * Tests the province rules from order to payment: what a site is worth, building, slots and swaps,
 * edicts, captures, computer governors and the check of saves. Most tests start from one realm, a
 * road of owned sectors between a headquarters and a city, and then give orders or run pulses by
 * hand. Sites and edicts are often written straight into `w.provinces` to reach a state without
 * playing up to it.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import type { Commander, TileKind, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { network } from '../network/rules.ts';
import { WEST, emptyBoard, give, way } from '../fixture.ts';
import * as provinces from './rules.ts';
import * as provincesSave from './save-check.ts';
import type { ProvinceSite } from './rules.ts';

/**
 * The network is worked out anew for each pulse, so changes of ownership made by a test count at
 * once.
 */
const pulse = (w: World) => provinces.pulse(w, services, network(w));
const order = (w: World, p: Commander, type: string, fields: object) =>
  provinces.order(w, p, { type: `province${type}`, ...fields }, services);

/** Ann governs a road from her headquarters to the western city; the tiles are its sectors. */
function realm(): [World, Commander, number[]] {
  const [w, ann] = emptyBoard('ann');
  // The headquarters is cut from the path. `road[0]` thus borders it, the last entry is the city,
  // and `road.at(-2)` lies beside the city.
  const road = way(w, ann.home, WEST).slice(1);
  give(w, ann, ...road);
  ann.buildings.hq = 2;
  ann.food = ann.metal = 1000;
  return [w, ann, road];
}

const site = (tile: number, kind: number, level: number, left = 0): ProvinceSite => ({ tile, kind, level, left });

test('a province pays by its level, its ground and its neighbours', () => {
  const [w, ann, road] = realm();
  ann.governor.xp = 90;
  // Each row gives the ground under its first site, whether a city is beside it, the sites on the
  // list and the amount that the first one pays.
  const cases: [TileKind, boolean, ProvinceSite[], number][] = [
    ['ruins', false, [site(road[1]!, 0, 1)], 6],
    // Beside a city and one other kind, on matching ground.
    ['farm', true, [site(road.at(-2)!, 0, 1), site(road.at(-3)!, 1, 1)], 12],
    // Equal kinds and provinces without a level add nothing.
    ['farm', true, [site(road.at(-2)!, 0, 1), site(road.at(-3)!, 0, 1)], 11],
    ['farm', true, [site(road.at(-2)!, 0, 1), site(road.at(-3)!, 1, 0, 2)], 11],
    ['ruins', false, [site(road[1]!, 2, 1)], 1],
    ['relay', true, [site(road.at(-2)!, 2, 1)], 2],
    ['mine', false, [site(road[1]!, 1, 3)], 27],
    ['ruins', false, [site(road[1]!, 3, 0, 2)], 0],
  ];
  for (const [kind, city, sites, amount] of cases) {
    w.provinces = { sites, laws: [], locks: [], nextBot: 1e6 };
    w.tiles[sites[0]!.tile]!.kind = kind;
    expect(provinces.board(w, network(w)).sites[0], JSON.stringify([kind, sites])).toMatchObject({ city, amount });
  }
  // The site on `road[1]` keeps its owner, but without `road[0]` no owned land joins it to the
  // headquarters.
  give(w, null, road[0]!);
  expect(provinces.board(w, network(w)).sites[0]).toMatchObject({ linked: false, amount: 0 });
});

test('building, paying and governing go hand in hand', () => {
  const [w, ann, road] = realm();
  const build = (tile: number, kind: number, level = 0) => order(w, ann, 'Build', { tile, kind, level });
  // Refused in turn: a city, the headquarters, a kind beyond the table, and level 1 where no site
  // stands yet.
  expect([build(WEST, 0), build(ann.home, 0), build(road[0]!, 4), build(road[0]!, 0, 1)]).toEqual(Array(4).fill(false));
  expect(build(road[0]!, 3)).toBe(true);
  // One construction at a time.
  expect(build(road[1]!, 0)).toBe(false);
  expect([ann.food, ann.metal]).toEqual([940, 935]);
  pulse(w);
  pulse(w);
  // Two pulses finish the first level. Nothing was paid meanwhile, as a site of level 0 yields 0,
  // so experience and influence are still 0.
  expect([ann.governor, ann.reports[0]!.en]).toEqual([
    { xp: 0, influence: 0, mandates: 0, finished: 1 },
    'Observatory · Level 1',
  ]);
  // The observatory pays on one active pulse in four.
  const { cores } = ann;
  // Experience is 0, 1, 2, 3 and 4 when the five pulses pay. Cores come at 0 and at 4, one each
  // time, which makes 2.
  for (let i = 0; i < 5; i++) pulse(w);
  expect([ann.cores - cores, ann.governor.xp, ann.governor.influence]).toEqual([2, 5, 5]);
  // The second level takes a higher rank.
  expect(build(road[0]!, 3, 1)).toBe(false);
  ann.governor.xp = 24;
  expect([build(road[0]!, 2, 1), build(road[0]!, 3, 1)]).toEqual([false, true]);
  provincesSave.check(w);
  // `working: false` does not fit a site under work. With `true` only the work is dropped and
  // level 1 stays; the next order, without that field, removes the site itself.
  expect(order(w, ann, 'Retire', { tile: road[0], kind: 3, level: 1, working: false })).toBe(false);
  expect(order(w, ann, 'Retire', { tile: road[0], kind: 3, level: 1, working: true })).toBe(true);
  expect(w.provinces!.sites).toEqual([site(road[0]!, 3, 1)]);
  expect(order(w, ann, 'Retire', { tile: road[0], kind: 3, level: 1 })).toBe(true);
  expect(w.provinces!.sites).toEqual([]);
});

test('a governor runs as many provinces as his rank allows; work comes first, and reserves can be swapped in', () => {
  const [w, ann, road] = realm();
  const sites = [site(road[0]!, 0, 1), site(road[1]!, 1, 1), site(road[2]!, 2, 1)];
  w.provinces = { sites, laws: [], locks: [], nextBot: 1e6 };
  const reserve = () => provinces.board(w, network(w)).sites.find((entry) => entry.reserve)?.tile;
  // Rank 1 gives two slots, so the third site on the list is the reserve. Once it has work it
  // takes a slot first, and the second site drops out instead.
  expect(reserve()).toBe(road[2]);
  sites[2]!.left = 4;
  expect(reserve()).toBe(road[1]);
  sites[2]!.left = 0;
  const swap = (tile: number, replace: number) => order(w, ann, 'Swap', { tile, replace });
  // The first swap fails because both sites are running. The second trades the list places of
  // `road[2]` and `road[0]`, and the third falls into the rest that follows a swap.
  expect([swap(road[0]!, road[1]!), swap(road[2]!, road[0]!), swap(road[0]!, road[2]!)]).toEqual([false, true, false]);
  expect([reserve(), w.provinces.sites.map(({ tile }) => tile)]).toEqual([road[0], [road[2], road[1], road[0]]]);
  w.time = 60;
  expect(swap(road[0]!, road[1]!)).toBe(true);
});

test('equal edicts pay a zone once, different ones add up, and a capture closes the city for the rest', () => {
  const [w, ann, road] = realm();
  const second = road.at(-4)!;
  tileOf(w, second).kind = 'city';
  ann.governor.influence = 60;
  const enact = (tile: number, kind: number) => order(w, ann, 'Law', { tile, kind });
  // Refused are plain land, a kind beyond the table and a second edict in the same city. The two
  // accepted ones cost 20 influence each, which takes 60 down to 20.
  expect([enact(road[0]!, 0), enact(WEST, 3), enact(WEST, 0), enact(WEST, 1), enact(second, 0)]).toEqual([
    false,
    false,
    true,
    false,
    true,
  ]);
  const { food, score } = ann;
  pulse(w);
  // Two markets in one zone pay 20 food once, not 40.
  expect([ann.food - food, ann.score - score, ann.governor.influence]).toEqual([20, 0, 20]);
  // The second edict becomes a festival, a different kind, so from here on both pay at each pulse.
  w.provinces!.laws[1]!.kind = 2;
  pulse(w);
  expect([ann.food - food, ann.score - score]).toEqual([40, 5]);
  pulse(w);
  pulse(w);
  // `changed` leaves the owner as he is, so the refusal that follows comes from the lock alone.
  // Four pulses have brought the rest from 24 down to 20.
  provinces.changed(w, w.tiles[WEST]!);
  expect([w.provinces!.locks, enact(WEST, 0)]).toEqual([[{ tile: WEST, cool: 20 }], false]);
  provincesSave.check(w);
  for (let i = 0; i < 20; i++) pulse(w);
  expect([w.provinces!.locks, w.provinces!.laws]).toEqual([[], []]);
  expect(enact(WEST, 0)).toBe(true);
  // Eighty from four pulses of the market, then nothing: the other edict was a festival, twelve times five.
  expect([ann.food - food, ann.score - score]).toEqual([80, 55]);
});

test('a captured building follows its land behind the captor’s own; unfinished work is gone', () => {
  const [w, , road] = realm();
  w.provinces = {
    sites: [site(road[0]!, 1, 2, 3), site(road[1]!, 0, 0, 2), site(road[2]!, 0, 1)],
    laws: [],
    locks: [],
    nextBot: 1e6,
  };
  // The site of level 2 loses its work and moves behind the untouched one; the site of level 0
  // disappears.
  for (const id of road.slice(0, 2)) provinces.changed(w, w.tiles[id]!);
  expect(w.provinces.sites).toEqual([site(road[2]!, 0, 1), site(road[0]!, 1, 2)]);
});

test('computer governors build, decree and bring reserves in by the same rules', () => {
  const [w, ann, road] = realm();
  w.players = [];
  w.bots = [{ ...ann, bot: true }];
  w.tiles[road[3]!]!.kind = 'mine';
  w.bots[0]!.governor.influence = 20;
  // The pool must exist before the clock moves: its first computer turn is set from the time of
  // its creation, and at 360 that turn is due.
  provinces.pool(w);
  w.time = 360;
  pulse(w);
  // The mine is the ground that suits kind 1, so the governor builds there. His 20 influence pays
  // for exactly one edict.
  expect(w.provinces).toMatchObject({
    nextBot: 540,
    sites: [site(road[3]!, 1, 0, 2)],
    laws: [{ tile: WEST, kind: (ann.home + 1) % 3 }],
  });
});

test('broken provinces are refused', () => {
  const [w, ann, road] = realm();
  const breaks: ((copy: World) => void)[] = [
    (copy) => copy.provinces!.sites.push(site(road[0]!, 0, 1)),
    (copy) => copy.provinces!.sites.push(site(road[1]!, 0, 0)),
    (copy) => copy.provinces!.sites.push(site(WEST, 0, 1)),
    (copy) => copy.provinces!.laws.push({ tile: WEST, kind: 0, left: 12, cool: 20 }),
    (copy) => (copy.players[0]!.governor.influence = 121),
    (copy) => (copy.players[0]!.governor.swapAfter = 61),
  ];
  w.provinces = { sites: [site(road[0]!, 0, 3)], laws: [], locks: [], nextBot: 360 };
  // The unbroken world has to pass first; otherwise a throw below would not prove that the break
  // caused it.
  provincesSave.check(w);
  for (const breakIt of breaks) {
    // Each break gets its own deep copy, so that one fault cannot hide another.
    const copy = structuredClone(w);
    breakIt(copy);
    expect(() => provincesSave.check(copy), String(breakIt)).toThrow('Invalid province');
  }
  expect(ann.governor.xp).toBe(0);
});
