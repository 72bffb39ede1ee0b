/*
 * Plays short territory seasons on a small board and checks holds, coronations, payments, orders,
 * archives and the load check. Tests set up land with `give` and `conquer`, then move the clock
 * either with `at`, which runs a tick, or by setting `w.time` directly, which runs none. That
 * difference shows which effects come from a change of ownership itself and which need a pass.
 * `reload` additionally sends a finished world through the load check.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { network } from '../network/rules.ts';
import { CORE, EAST, NORTH, WEST, emptyBoard, give, way } from '../fixture.ts';
import { freshSide } from '../war/rules.ts';
import { archiveSeason, finalizeSeason, review } from './archive.ts';
import { realignTerritory, territoryChanged } from './crown.ts';
import { order } from './orders.ts';
import { credit, seasonOrder } from '../../ground/sides.ts';
import { regionOf } from '../../ground/geography.ts';
import { sectorPoints, tooLate } from './rules.ts';
import { fresh } from './state.ts';
import { check } from './save-check.ts';
import { tick } from './tick.ts';
import { view, wall } from './view.ts';

/** Runs the territory's share of a step at a later moment of the season. */
function at(w: World, time: number): void {
  // The remaining time shrinks by the same amount as the clock advances, and both are set before
  // the tick reads them. A long jump is still a single tick.
  w.left -= time - w.time;
  w.time = time;
  tick(w, services);
}

/** Roads from a headquarters to two cities and the capital. */
function conquer(w: World, p: Commander): void {
  give(w, p, ...way(w, p.home, WEST), ...way(w, WEST, CORE), ...way(w, CORE, NORTH));
  // Starts the hold at the current `w.time`, without waiting for a tick.
  territoryChanged(w);
}

/** What is saved must load again. */
function reload(w: World): World {
  const copy = JSON.parse(JSON.stringify(w)) as World;
  check(copy);
  // The expected side goes through JSON too, so that a difference can only come from `check`,
  // which must leave a current world as it is.
  expect(copy).toEqual(JSON.parse(JSON.stringify(w)));
  return copy;
}

test('regions, sector points and the season’s order', () => {
  const [w, ann, , bob] = emptyBoard('ann', 'ann+', 'bob');
  const region = (x: number, y: number) => regionOf(w, w.tiles[x + y * w.w]!);
  expect([NORTH, EAST, 1017, WEST, CORE].map((id) => regionOf(w, w.tiles[id]!))).toEqual([0, 1, 2, 3, 4]);
  expect([region(17, 17), region(19, 17), region(19, 19), region(20, 19)]).toEqual([0, 0, 2, 1]);
  const relay = { kind: 'relay', level: 3 } as const;
  // At level 3 the relay adds two points to its base value and gives 6. In season 3 the polar
  // night doubles that to 12.
  expect([1, 3].map((season) => sectorPoints({ season }, relay))).toEqual([6, 12]);
  expect(sectorPoints({ season: 3 }, { kind: 'base', level: 5 })).toBe(0);
  // With equal scores of 10, the alliance is placed before the lone commander.
  bob.score = 10;
  w.alliances[0]!.score = 10;
  expect(seasonOrder(w)).toEqual([w.alliances[0], bob]);
  expect(ann.alliance).toBe('a-ann');
});

test('a side with the capital and two linked cities reigns after three minutes and is crowned once', () => {
  const [w, ann, friend, third] = emptyBoard('ann', 'ann+', 'ann++');
  // Marks the third member as crowned already this season. He is paid nothing, yet the points are
  // still divided by three.
  third.crownedSeason = w.season;
  // Moves the regular payment out of reach, so that the scores below come from the coronation
  // alone.
  w.tarrowen.nextIncome = 1e6;
  at(w, 100.5);
  conquer(w, ann);
  expect(w.tarrowen.hold).toEqual({ id: 'a-ann', start: 100.5 });
  // The hold began at 100.5 and needs 180 seconds, so it is complete at 280.5. At 280 half a
  // second is missing.
  at(w, 280);
  expect(w.tarrowen.crowned).toEqual([]);
  // The coronation does not wait for the next pass.
  at(w, 280.5);
  expect(w.tarrowen.crowned).toEqual(['a-ann']);
  // The crowned members rise from 16 to 51 crystals and from 5 to 8 tickets, while the third keeps
  // what he had.
  expect([ann, friend, third].map(({ score, cores, tickets }) => [score, cores, tickets])).toEqual([
    [400, 51, 8],
    [400, 51, 8],
    [0, 16, 5],
  ]);
  expect(ann.reports[0]!.en).toBe('Coronation · +400 points, +35 crystals, +3 tickets');

  // Losing the road for a moment ends the reign and starts the hold again, without a pass in between.
  w.time = 300;
  // Takes one sector next to the capital out of the road, which unlinks it. The reign is booked
  // from 280.5 to 300, giving 19.5 seconds.
  give(w, null, CORE - 1);
  territoryChanged(w);
  expect([w.tarrowen.hold, w.tarrowen.reigning]).toEqual([null, null]);
  expect(w.tarrowen.reigns).toEqual([{ id: 'a-ann', name: 'Team ann', duration: 19.5 }]);
  w.time = 301;
  give(w, ann, CORE - 1);
  territoryChanged(w);
  expect(w.tarrowen.hold?.start).toBe(301);
  // A new hold needs its full 180 seconds from 301. The side reigns again at 481, but its score
  // stays at 400 because `crowned` already lists it.
  at(w, 481);
  expect([w.tarrowen.reigning, ann.score]).toEqual([{ id: 'a-ann', start: 481 }, 400]);

  // Brings the regular payment forward to 490, where it adds 40 points.
  w.tarrowen.nextIncome = 490;
  at(w, 490);
  expect(ann.score).toBe(440);
  reload(w);
});

test('it is too late for a crown that the season does not outlast', () => {
  const [w, ann] = emptyBoard('ann');
  conquer(w, ann);
  w.left = 180;
  // Ann's hold began at 0 and completes at 180, exactly when the season ends, which still counts.
  // Bob holds nothing, and 180 seconds left are not enough for him to begin.
  expect([tooLate(w, 'solo:ann'), tooLate(w, 'solo:bob')]).toEqual([false, true]);
  w.left = 179.9;
  expect(tooLate(w, 'solo:ann')).toBe(true);
});

test('every two minutes the season pays its priority, its cities and the crown', () => {
  const [w, ann, friend] = emptyBoard('ann', 'ann+');
  w.alliances[0]!.projects = { trade: { level: 2, paid: 0 } };
  const west = way(w, ann.home, WEST);
  give(w, ann, ...west);
  // A field that is cut off pays nothing.
  for (const id of [...west.slice(1, 8), EAST + 1]) w.tiles[id]!.kind = 'farm';
  give(w, ann, EAST + 1);
  const { food } = friend;
  at(w, 120);
  expect([ann.score, w.tarrowen.stats]).toEqual([50, [expect.objectContaining({ id: 'ann', points: 50 })]]);
  // The friend owns no sector here and still receives crystals and food, but the ledger has a row
  // for ann only.
  expect([friend.cores, friend.food - food]).toEqual([16 + 2, 16]);
  expect(w.tarrowen.nextIncome).toBe(240);

  // Three linked sectors in its region are too few for a city.
  give(w, null, ...west.slice(1, -1));
  give(w, ann, WEST - 1, WEST - 2);
  // Moves the headquarters next to the shortened road, so that the city remains connected and only
  // the number of sectors is too small.
  ann.home = WEST - 2;
  w.tiles[ann.home]!.kind = 'base';
  at(w, 240);
  expect(friend.cores).toBe(18);
});

test('an alliance that dissolves leaves no path, and its convoy to nobody', () => {
  const [w, ann, friend] = emptyBoard('ann', 'ann+');
  at(w, 180);
  expect(w.tarrowen.convoy).toMatchObject({ id: 'supply-1-1', owner: 'a-ann', from: ann.home });
  const path = { side: 'a-ann', season: 1, path: 'supply' };
  // The friend belongs to the alliance but may not choose its path, whereas ann may.
  expect(order(w, friend, { type: 'seasonPath', ...path }, services)).toBe(false);
  expect(order(w, ann, { type: 'seasonPath', ...path }, services)).toBe(true);
  ann.alliance = null;
  friend.alliance = null;
  // The members leave and the alliance goes before the realignment, which looks up the faction for
  // the path and the remaining members for the convoy.
  w.alliances = [];
  realignTerritory(w);
  expect(w.tarrowen.paths.teams).toEqual([]);
  expect(w.tarrowen.convoy).toMatchObject({ owner: 'neutral', name: '◇' });
});

test('objectives are marked by whoever directs, and a second order takes the mark away', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob');
  const mark = (p: Commander, tile: unknown) => order(w, p, { type: 'objective', tile }, services);
  // Refused are a member who does not direct, a headquarters tile, and a tile number given as
  // text. Bob has no alliance and marks his own objective.
  expect([mark(friend, WEST), mark(ann, ann.home), mark(ann, '675'), mark(ann, WEST), mark(bob, EAST)]).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
  expect([w.alliances[0]!.objective, view(w, friend, services).objective, bob.objective]).toEqual([WEST, WEST, EAST]);
  expect(mark(ann, WEST)).toBe(true);
  // The key itself is deleted, not merely set to undefined.
  expect(w.alliances[0]).not.toHaveProperty('objective');
  expect(order(w, ann, { type: 'constructor' }, services)).toBe(false);
});

test('a closed season keeps who did what, who reigned to the end, and where the points came from', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob');
  conquer(w, ann);
  at(w, 180);
  at(w, 200);
  credit(w, friend, 'captures', 3);
  // Points scored without a source belong to none of the ledger's counters, so the archive shows
  // these 25 as `other`.
  services.score(w, friend, 25);
  // More points by source than score: nothing is claimed.
  credit(w, bob, 'networkPoints', 5);
  const score = w.alliances[0]!.score;
  archiveSeason(w, seasonOrder(w)[0]);
  const archive = w.tarrowen.seasons[0]!;
  // The hold runs from 0 and the reign from 180, so at 200 the archive shows 200 seconds held but
  // only 20 reigned.
  expect(archive).toMatchObject({ season: 1, sovereign: 'a-ann', reigns: [{ id: 'a-ann', duration: 20 }] });
  expect(archive.sides.map(({ id, rank, members }) => [id, rank, members])).toEqual([
    ['a-ann', 0, 2],
    ['solo:bob', 1, 1],
  ]);
  expect(archive.sides[0]!.finish).toMatchObject({ capital: 'linked', held: 200, points: { other: 25 } });
  expect(archive.sides[0]!.score).toBe(score);
  expect(archive.sides[1]!.finish?.points).toBeNull();
  // The friend gets the winners' prize of 40 because his side won, whatever his own share in it.
  expect(archive.people.find(({ id }) => id === 'ann+')).toMatchObject({ captures: 3, prize: 40 });
  expect(archive.people.find(({ id }) => id === 'bob')).toMatchObject({ prize: 10, land: 0 });

  // The next season keeps archive and war history, and nothing else.
  w.season = 2;
  w.left = w.duration;
  const track = { season: 1, points: 9, tier: 1, food: 2, metal: 3, cores: 4, tickets: 5, badges: 0 };
  ann.journal = { ...ann.journal!, lastSeason: track };
  // Set only to show that `fresh` clears objectives.
  w.alliances[0]!.objective = WEST;
  fresh(w);
  finalizeSeason(w);
  expect([w.tarrowen.crowned, w.tarrowen.stats, w.alliances[0]!.objective]).toEqual([[], [], undefined]);
  expect(wall(w).archived).toEqual([1]);
  reload(w);

  const ask = (id: unknown) => order(w, ann, { type: 'seasonReview', id }, services);
  // The id must be text and match an archived season exactly: '2' is not archived, '01' differs
  // from '1', and the number 1 is not text.
  expect([ask('2'), ask('01'), ask(1), ask('1')]).toEqual([false, false, false, true]);
  const open = review(w, ann)!;
  expect([open.prize, open.track?.points]).toEqual([40, 9]);
  expect(open.people.every((row) => !('prize' in row) && !('track' in row))).toBe(true);
  expect(ask('')).toBe(true);
  expect(review(w, ann)).toBeUndefined();
});

test('a throne whose road was cut in the last battle has no sovereign', () => {
  const [w, ann] = emptyBoard('ann');
  conquer(w, ann);
  at(w, 190);
  // `territoryChanged` is left out on purpose, so ann is still recorded as reigning when the
  // archive is made. `archiveSeason` works out the network anew and finds the capital cut off. Her
  // 10 seconds, from 180 to 190, are booked all the same.
  give(w, null, CORE - 1);
  archiveSeason(w, ann);
  expect(w.tarrowen.seasons[0]).toMatchObject({ sovereign: null, reigns: [{ duration: 10 }] });
});

test('broken territory records are refused', () => {
  const [w, ann] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  // At 180 a convoy is under way, which the convoy case below alters.
  at(w, 180);
  const broken: [string, (copy: World) => void][] = [
    ['pace', (copy) => (copy.expansion = 'constructor' as never)],
    ['hold', (copy) => (copy.tarrowen.hold = { id: 'a-ann', start: 999 })],
    ['crowned', (copy) => (copy.tarrowen.crowned = ['a', 'a'])],
    ['project', (copy) => (copy.alliances[0]!.projects = { roads: { level: 5, paid: 1 } })],
    ['objective', (copy) => (copy.players[0]!.objective = ann.home)],
    ['convoy', (copy) => (copy.tarrowen.convoy!.tile = ann.home)],
    ['lone war', (copy) => (copy.alliances[0]!.war = { id: 'a-bob', end: 500 })],
    [
      'war total',
      (copy) => {
        // Both alliances name each other here, unlike in the lone war above.
        copy.alliances[0]!.war = { id: 'a-bob', end: 700 };
        copy.alliances[1]!.war = { id: 'a-ann', end: 700 };
        const sides: [ReturnType<typeof freshSide>, ReturnType<typeof freshSide>] = [
          { ...freshSide('a-ann'), total: 3 },
          freshSide('a-bob'),
        ];
        copy.tarrowen.wars = [{ start: 100, end: 700, next: 190, front: null, sides }];
      },
    ],
    ['ledger', (copy) => credit(copy, ann, 'captures', -1)],
    ['path', (copy) => copy.tarrowen.paths.teams.push({ id: 'x', path: 'supply', stage: 4, held: 1 })],
  ];
  for (const [name, breakIt] of broken) {
    // Every case breaks a copy of its own, so that no damage carries over to the next.
    const copy = JSON.parse(JSON.stringify(w)) as World;
    breakIt(copy);
    // The message is compared as well, so an accidental error from reading a broken record would
    // not pass for a refusal.
    expect(() => check(copy), name).toThrow('Invalid Varrow tarrowen');
  }
  const old = JSON.parse(JSON.stringify(w)) as World;
  // Without `tracked` the load check opens a new ledger, which therefore begins at 180 with no
  // rows.
  for (const field of ['nextConvoy', 'deliveries', 'convoy', 'tracked', 'hold'] as const)
    delete (old.tarrowen as Partial<World['tarrowen']>)[field];
  check(old);
  expect(old.tarrowen).toMatchObject({ nextConvoy: 360, deliveries: [], convoy: null, tracked: 180, stats: [] });
  // Has no expectation of its own: the filled world only has to get through a tick without an
  // error.
  at(old, 181);
});

test('a duel of an older save becomes a war that only runs out', () => {
  const [w] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  w.alliances[0]!.war = { id: 'a-bob', end: 5000 };
  w.alliances[1]!.war = { id: 'a-ann', end: 5000 };
  fresh(w);
  reload(w);
  // The old end of 5000 has become 600. `isScored` is false for a legacy war, so deeds earn
  // nothing in it.
  expect(w.tarrowen.wars).toMatchObject([{ legacy: true, end: 600 }]);
  at(w, 600);
  // The war ends without an entry in the history, and the alliance's own record of it is cleared.
  expect([w.tarrowen.wars, w.tarrowen.history, w.alliances[0]!.war]).toEqual([[], [], null]);
  expect(network(w).teams.size).toBe(2);
});
