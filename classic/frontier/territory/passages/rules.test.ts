/*
 * Checks the season paths and passages: where routes are laid, how a stage is held and paid, what
 * a centre yields, what the save check accepts and how tiles are scored for computer commanders.
 * Time moves only when a test moves it, and progress is made by calling advancePaths with a newly
 * requested network. Laying routes depends on the season set on the world, so tests that compare
 * seasons set it first and then call fresh.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { network } from '../network/rules.ts';
import { emptyBoard, give, way } from '../fixture.ts';
import * as passages from './rules.ts';
import * as passagesSave from './save-check.ts';

/**
 * Goes second by second because one call credits at most two seconds; a single jump of 119 would
 * not hold a stage for 119.
 */
const advance = (w: World, seconds: number) => {
  for (let i = 0; i < seconds; i++) {
    w.time++;
    passages.advancePaths(w, network(w), services);
  }
};

/**
 * Builds a valid order for the commander's current side and season. The extra fields come last, so
 * a test can replace one of them with a wrong value.
 */
const choose = (w: World, p: Commander, path = 'supply', fields = {}) =>
  passages.order(w, p, { side: p.alliance ?? `solo:${p.id}`, season: w.season, path, ...fields });

test('each season lays its own shapes around shifted centres', () => {
  const [w] = emptyBoard('ann');
  const id = (x: number, y: number) => x + y * w.w;
  const lay = (season: number) => {
    w.season = season;
    passages.fresh(w);
    return w.tarrowen.paths.routes;
  };
  // The four centres are quarter turns of one offset around (18, 18): (1, -11), (11, 1), (-1, 11)
  // and (-11, -1).
  expect(lay(1).map(({ tile }) => tile)).toEqual([id(19, 7), id(29, 19), id(17, 29), id(7, 17)]);
  expect(lay(1)[0]!.tiles).toEqual([id(19, 6), id(18, 7), id(19, 7), id(20, 7), id(19, 8)]);
  // A line that runs with its direction, a block, and a line across it.
  expect(lay(2)[1]!.tiles).toEqual([-2, -1, 0, 1, 2].map((x) => id(29 + x, 16)));
  expect(lay(3)[0]!.tiles).toHaveLength(9);
  expect(lay(4)[0]!.tiles).toEqual([-3, -2, -1, 0, 1, 2, 3].map((x) => id(20 + x, 7)));
  // The line covers x from 17 to 23, so 20 is on it and gets the lower factor, while 24 is one
  // tile past its end.
  expect([id(20, 7), id(24, 7)].map((tile) => passages.roadFactor(w, tile))).toEqual([0.65, 1]);
  // Its own terrain draws a centre one step away only when that is no farther.
  w.tiles[id(20, 8)]!.kind = 'ruins';
  expect(lay(4)[0]!.tile).toBe(id(20, 7));
});

test('a stage is held in all, paid once to each commander, and never starts again', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob');
  // The orders run from first to last. The friend, an unknown path, a wrong season and a wrong
  // side are refused without using up the choice; after Ann's valid order a second choice is
  // refused.
  expect([
    choose(w, friend),
    choose(w, ann, 'both'),
    choose(w, ann, 'supply', { season: 2 }),
    choose(w, ann, 'supply', { side: 'solo:bob' }),
    choose(w, ann),
    choose(w, ann, 'vanguard'),
  ]).toEqual([false, false, false, false, true, false]);
  const farm = ann.home + 1;
  w.tiles[farm]!.kind = 'farm';
  give(w, ann, farm);
  advance(w, 119);
  // Losing the farm pauses the stage and does not reset it: held stays at 119 for ten seconds, and
  // one more second with the farm completes 120.
  give(w, null, farm);
  advance(w, 10);
  expect(w.tarrowen.paths.teams).toEqual([{ id: 'a-ann', path: 'supply', stage: 0, held: 119 }]);
  give(w, ann, farm);
  // A friend without land is not paid.
  const { food, cores } = ann;
  advance(w, 1);
  expect(w.tarrowen.paths).toMatchObject({
    teams: [{ stage: 1, held: 0 }],
    paid: [{ id: 'ann', path: 'supply', stage: 0 }],
  });
  expect([ann.food - food, ann.cores - cores, ann.score, w.alliances[0]!.score, friend.score]).toEqual([
    180, 5, 40, 40, 0,
  ]);

  // In a new side Ann is not paid for the first stage again.
  ann.alliance = null;
  choose(w, ann, 'vanguard');
  give(w, ann, farm + 1, farm + 2);
  advance(w, 121);
  expect(w.tarrowen.paths.teams[1]).toMatchObject({ id: 'solo:ann', stage: 1 });
  // The paid list is matched by commander and stage, not by path or side. The entry for supply
  // therefore also blocks the reward for the first stage of vanguard.
  expect([w.tarrowen.paths.paid, ann.score]).toEqual([[{ id: 'ann', path: 'supply', stage: 0 }], 40]);
  // A long pause counts two seconds at most.
  choose(w, bob, 'vanguard');
  give(w, bob, bob.home + 1, bob.home + 2, bob.home + 3);
  w.time += 500;
  advance(w, 0);
  passages.advancePaths(w, network(w), services);
  expect(w.tarrowen.paths.teams[2]!.held).toBe(2);
});

test('centres pay their owners while they are linked', () => {
  const [w, ann] = emptyBoard('ann');
  const amount = (season: number) => {
    w.season = season;
    passages.fresh(w);
    const { routes } = w.tarrowen.paths;
    // Land from the season before is cleared, since the centres move and old sectors could
    // otherwise link the new ones.
    for (const tile of w.tiles) if (tile.kind !== 'base') tile.owner = null;
    give(w, ann, ...way(w, ann.home, routes[0]!.tile), ...way(w, ann.home, routes[3]!.tile), ...routes[0]!.tiles);
    return passages.dividend(w, network(w), routes[0]!);
  };
  expect([1, 2, 3, 4].map(amount)).toEqual([
    { owner: 'ann', key: 'food', amount: 30 },
    { owner: 'ann', key: 'metal', amount: 10 },
    { owner: 'ann', key: 'points', amount: 16 },
    { owner: 'ann', key: 'cores', amount: 3 },
  ]);
  // Ann still owns the centre, but emptying these neighbours of her headquarters breaks its link,
  // and ownership alone pays nothing.
  give(w, null, ann.home + 1, ann.home + w.w, ann.home - w.w);
  expect(passages.dividend(w, network(w), w.tarrowen.paths.routes[0]!)).toBeUndefined();
});

test('a full world’s rewards load again', () => {
  const [w] = emptyBoard(...'abcdefgh');
  w.bots = Array.from({ length: 12 }, (_, i) => ({ ...w.players[0]!, id: `bot${i}` }));
  const everybody = [...w.players, ...w.bots];
  w.tarrowen.paths.paid = everybody.flatMap(({ id }) =>
    [0, 1, 2, 3].map((stage) => ({ id, path: 'supply' as const, stage })),
  );
  const check = () => {
    let failed = false;
    passagesSave.check(w, () => (failed = true));
    return !failed;
  };
  // Eight players and twelve bots with four stages each make 80 entries, which must still pass.
  expect([w.tarrowen.paths.paid.length, check()]).toEqual([80, true]);
  w.tarrowen.paths.paid.push({ id: 'gone', path: 'supply', stage: 0 });
  expect(check()).toBe(false);
});

test('computer commanders are drawn to what their stage lacks', () => {
  const [w, ann] = emptyBoard('ann');
  choose(w, ann, 'vanguard');
  // Sets the stage directly, so the score reflects the second stage without holding the first.
  w.tarrowen.paths.teams[0]!.stage = 1;
  const centre = tileOf(w, w.tarrowen.paths.routes[0]!.tile);
  const score = passages.pathAdvice(w, network(w), 'solo:ann');
  expect([score(centre), score(w.tiles[centre.id + 1]!), score(w.tiles[ann.home]!)]).toEqual([22 + 24, 20, 8]);
  // Bob's side has chosen no path, so even a centre adds nothing for him.
  expect(passages.pathAdvice(w, network(w), 'solo:bob')(centre)).toBe(0);
});
