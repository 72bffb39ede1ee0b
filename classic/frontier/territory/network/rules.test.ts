/*
 * Checks the supply network, and the border, routes and advice derived from it, on small hand-made
 * boards. The tests give out tiles, have the network computed, then compare exact tiles and
 * counts. Ownership, alliances and time change between checks, so the network is asked for again
 * after a change of land or membership; a net returned earlier keeps its old links. The advice
 * tests also need snapshots whose tiles carry a power, which the plain board is copied into.
 */
import { expect, test } from 'vitest';
import type { Pact } from '../../alliance/embassy/rules.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { March } from '../../battles/march/rules.ts';
import { sectorPoints } from '../season/rules.ts';
import { CORE, EAST, NORTH, WEST, emptyBoard, give, way } from '../fixture.ts';
import { advice, type AdvisedRealm, lifeline, networkOpportunity, nextMove } from './advice.ts';
import { network, routeTo, tarrowenTargets } from './rules.ts';

test('members supply each other, and the Varrow cut what lies behind them', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob');
  const { home } = ann;
  // The friend's sector is the only bridge from Ann's headquarters to home + 2. Both owners
  // resolve to side a-ann, so the chain holds until the Varrow tile at home + 3.
  give(w, friend, home + 1);
  give(w, ann, home + 2, home + 4);
  give(w, bob, home + 5);
  w.tiles[home + 3]!.owner = 'ai';
  const net = network(w);
  expect([home, home + 1, home + 2, home + 3, home + 4].map((id) => net.linked.has(id))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
  expect(net.isolated).toEqual([home + 4, home + 5].sort((a, b) => a - b));
  // Land 2 is home + 1 and home + 2: the headquarters is linked but not counted. Cut 1 is home +
  // 4.
  expect(net.teams.get('a-ann')).toEqual({
    id: 'a-ann',
    land: 2,
    cut: 1,
    cities: 0,
    regions: [0, 0, 0, 2],
    capital: false,
  });
  expect([...net.teams.keys()]).toEqual(['a-ann', 'solo:bob']);
  expect([net.need, net.sites]).toEqual([2, [NORTH, WEST, CORE, EAST, 1017]]);

  // The network follows ownership, membership and headquarters at once.
  give(w, ann, home + 3);
  expect(network(w).linked.has(home + 4)).toBe(true);
  // No tile changes owner here. The stored survey must compare memberships too, or home + 2 would
  // still count as linked through a sector that is now another side's.
  friend.alliance = null;
  expect(network(w).linked.has(home + 2)).toBe(false);
});

test('the border leaves out busy sectors, headquarters, pact partners and a core that is still locked', () => {
  const [w, ann, bob] = emptyBoard('ann', 'bob');
  const road = way(w, ann.home, CORE - 1);
  give(w, ann, ...road);
  const last = road.at(-1)!;
  const border = () => tarrowenTargets(w, ann);
  expect(border()).toContain(last + w.w);
  // Ann has no linked city and needs two, so the core stays locked although her road ends beside
  // it.
  expect(border()).not.toContain(CORE);

  give(w, bob, last + w.w);
  w.tarrowen.embassy.pacts = [{ a: 'solo:ann', b: 'solo:bob', left: ['ann'], right: ['bob'], end: 300 } as Pact];
  expect(border()).not.toContain(last + w.w);
  // The end of a pact is exclusive: at time 300 it no longer protects Bob's tile.
  w.time = 300;
  expect(border()).toContain(last + w.w);

  w.battles = [{ tile: last + w.w, titan: {} } as LaneBattle];
  w.marches = [{ tile: last + w.w, kind: 'convoy' } as March];
  expect(border()).toContain(last + w.w);
  w.marches = [{ tile: last + w.w, kind: 'invasion' } as March];
  expect(border()).not.toContain(last + w.w);

  // Two linked cities meet the need of 2, which unlocks the core.
  give(w, ann, ...way(w, ann.home, NORTH), ...way(w, ann.home, WEST));
  expect(border()).toContain(CORE);
});

test('a route counts captures only: cut land is a shortcut, and its first capture can be limited', () => {
  const [w, ann] = emptyBoard('ann');
  const { home } = ann;
  // Straight east it is five captures; by the isolated row above it is two.
  const goal = home + 5;
  const row = [1, 2, 3, 4, 5].map((x) => home + x - w.w);
  give(w, ann, ...row);
  const net = network(w);
  expect(routeTo(w, net, 'solo:ann', goal)).toEqual([home, home + 1, ...row, goal]);
  // The limit applies only to captures made straight from linked land. The goal is not in the set,
  // yet it is allowed as the second capture.
  expect(routeTo(w, net, 'solo:ann', goal, new Set([home - w.w]))).toEqual([home, home - w.w, ...row, goal]);
  expect(routeTo(w, net, 'solo:ann', goal, new Set())).toEqual([]);
  // Headquarters cannot be crossed, but linked land seeds the search at zero captures, so home is
  // a way of one tile.
  expect(routeTo(w, net, 'solo:ann', home)).toEqual([home]);
  expect(routeTo(w, net, 'solo:nobody', goal)).toEqual([]);
  expect(routeTo(w, net, 'solo:ann', CORE)).toEqual([]);
});

test('advice prefers the chosen site, then the nearest, and leaves out what is held', () => {
  const [w, ann] = emptyBoard('ann');
  give(w, ann, ...way(w, ann.home, WEST));
  const net = network(w);
  // The core would rank before any unchosen city, but with one linked city of two it is closed and
  // has no path. That leaves distance to decide.
  expect(advice(w, net, 'solo:ann')?.tile).toBe(NORTH);
  expect(advice(w, net, 'solo:ann', EAST)?.tile).toBe(EAST);
  expect(advice(w, net, 'solo:ann', WEST)?.tile).toBe(NORTH);
});

test('the holder of the capital is shown its weakest link, and the capture that covers it', () => {
  const [w, ann] = emptyBoard('ann');
  // West to the core along one row, and on to the north.
  give(w, ann, ...way(w, ann.home, WEST), ...way(w, WEST, CORE), ...way(w, CORE, NORTH));
  const net = network(w);
  expect(net.teams.get('solo:ann')).toMatchObject({ capital: true, cities: 2 });
  // Critical tiles are collected backwards from the core, so CORE - 1 is tried first. With no
  // targets nothing can cover its loss, and the first breaking tile is reported.
  expect(lifeline(w, net, 'solo:ann', new Set())).toEqual({ kind: 'protect', tile: CORE - 1 });
  // Only where the road turns can a single capture replace a lost sector.
  const corner = ann.home + 4;
  const advised = lifeline(w, net, 'solo:ann', new Set(tarrowenTargets(w, ann)));
  // This tile touches corner - 1, still supplied after the cut, and corner + w.w, the road beyond
  // it. The search passes over earlier cuts that have no cover before it returns this one.
  expect(advised).toEqual({ kind: 'bypass', tile: corner - 1 + w.w, cut: corner });
});

test('the best capture links cut land again and costs the rival what lies behind it', () => {
  const [w, ann, bob] = emptyBoard('ann', 'bob');
  const { home } = ann;
  for (const id of [home + 1, home + 2]) w.tiles[id]!.kind = 'relay';
  w.tiles[home + 1]!.level = 5;
  give(w, ann, home + 2);
  const snap = { ...w, tiles: w.tiles.map((tile) => ({ ...tile, power: tile.id })) } as unknown as AdvisedRealm;
  const me = { ...ann, targets: tarrowenTargets(w, ann) };
  // A captured relay starts again at level 1.
  expect(networkOpportunity(snap, network(w), me)).toEqual({
    kind: 'income',
    tile: home + 1,
    gain: 2 * sectorPoints(w, { kind: 'relay', level: 1 }),
    loss: 0,
    recovered: 1,
  });

  // Bob's road passes Ann's border; taking its first sector cuts the rest off.
  const road = way(w, bob.home, home + 3 * w.w + 1).slice(1);
  give(w, bob, ...road);
  const near = { ...ann, targets: [road.at(-1)!, road.at(-2)!] };
  // The snapshot copies the tiles, so it is taken after Bob has his road; later changes to w would
  // not reach it.
  const rival = { ...w, tiles: w.tiles.map((tile) => ({ ...tile, power: 1 })) } as unknown as AdvisedRealm;
  // Losing the last sector costs Bob that one alone, while losing the one before it also strands
  // the last: loss 2.
  expect(networkOpportunity(rival, network(w), near, 'solo:bob')).toMatchObject({ tile: road.at(-2), loss: 2 });

  const next = (chosen: number | null) =>
    nextMove(rival, network(w), { ...ann, targets: tarrowenTargets(w, ann) }, chosen);
  expect(next(null)).toMatchObject({ kind: 'road', goal: WEST, pinned: false });
  expect(next(EAST)).toMatchObject({ kind: 'road', goal: EAST, pinned: true });
  // Too late for the crown, only the chosen site is worth a road.
  rival.left = 180;
  expect([next(null)?.kind, next(EAST)?.kind]).toEqual(['income', 'road']);
});
