/*
 * Tests supply convoys from sponsoring and escorts to arrival, rewards and the path on the map.
 * Most tests start from `race`, which puts a running convoy on an empty board, then send escorts
 * and move `w.time` by hand. `arrive` resolves the convoy directly, while the last test goes
 * through the season's `tick` to let computer players decide. Marches, standings and deliveries
 * are read back from the world.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { tick } from '../season/tick.ts';
import * as season from '../season/save-check.ts';
import { view } from '../season/view.ts';
import { emptyBoard, type Seated } from '../fixture.ts';
import { convoyPoint, convoyUnitPoint, nearest } from './path.ts';
import { convoyStandings, dispatchConvoy, recallConvoy, resolveConvoy, startConvoy } from './rules.ts';

/** A convoy of Ann's, 180 seconds into the season. */
function race<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const [w, ...players] = emptyBoard(...names);
  w.time = 180;
  startConvoy(w);
  return [w, ...players];
}

/**
 * Takes the id of the convoy now running, so it must be called before that one is resolved.
 */
const send = (w: World, p: Commander, army = 0, count = 20) =>
  dispatchConvoy(w, p, { id: w.tarrowen.convoy!.id, army, count }, services);

/**
 * Overwrites the points of a march already sent, which lets a test set up exact standings.
 */
const influence = (w: World, p: Commander, points: number) => {
  w.marches.find(({ id }) => id === p.id)!.influence = points;
};

function arrive(w: World): void {
  w.time = w.tarrowen.convoy!.end;
  resolveConvoy(w, services);
}

// The loop starts a new convoy at the moment the previous one ends. Owners alternate, loads go 0,
// 1, 2 and back to 0, and Ann's second convoy heads for 351 because 675 was her last city.
test('sides sponsor convoys in turn, each to its nearest city', () => {
  const [w, ann, bob] = race('ann', 'bob');
  const seen = [];
  for (let i = 0; i < 4; i++) {
    const { id, owner, load, tile, start } = w.tarrowen.convoy!;
    seen.push([id, owner, load, tile, w.tarrowen.nextConvoy - start]);
    arrive(w);
    startConvoy(w);
  }
  // A side's last city counts as eight tiles farther away.
  expect(seen).toEqual([
    ['supply-1-1', 'solo:ann', 0, 675, 407],
    ['supply-1-2', 'solo:bob', 1, 693, 454],
    ['supply-1-3', 'solo:ann', 2, 351, 501],
    ['supply-1-4', 'solo:bob', 0, 1017, 367],
  ]);
  expect([ann.home, bob.home]).toContain(w.tarrowen.convoy!.from);
});

// Ann's side has the owner's 12 plus 1 and 1, which makes 14 and ties with Bob's 14. Being the
// owner, it is listed first and wins.
test('the owner leads with twelve and wins ties; victors share cargo, points and the city’s walls', () => {
  const [w, ann, friend, bob] = race('ann', 'ann+', 'bob');
  const c = w.tarrowen.convoy!;
  expect([send(w, ann), send(w, friend), send(w, bob)]).toEqual([true, true, true]);
  influence(w, ann, 1);
  influence(w, friend, 1);
  influence(w, bob, 14);
  expect(convoyStandings(w, c).map(({ id, points }) => [id, points])).toEqual([
    ['a-ann', 14],
    ['solo:bob', 14],
  ]);
  // The city must belong to the winning side for its walls to gain a level, so it is handed to
  // Ann's ally before the arrival.
  w.tiles[c.tile]!.owner = friend.id;
  const before = [ann.food, ann.cores, ann.tickets, bob.food, bob.cores];
  arrive(w);
  // 60 more for the smallest headquarters, and half of 320 food and 8 crystals.
  expect([ann.food, ann.cores, ann.tickets, bob.food, bob.cores].map((n, i) => n - before[i]!)).toEqual([
    75 + 160,
    4,
    1,
    75,
    0,
  ]);
  // Both allies are credited with a convoy, and Bob, who lost, has no entry.
  expect([ann.score, bob.score, w.tarrowen.stats]).toEqual([
    45,
    0,
    [expect.objectContaining({ id: 'ann', convoys: 1 }), expect.objectContaining({ id: 'ann+', convoys: 1 })],
  ]);
  expect(ann.reports[0]!.en).toBe('Convoy won · +235 food, +125 metal, +4 crystals, +1 ticket');
  expect([w.tiles[c.tile]!.level, w.tarrowen.deliveries[0]]).toEqual([
    2,
    { at: 285, owner: 'a-ann', name: 'Team ann', tile: c.tile, delivered: true, fortified: true },
  ]);
  // The same marches turn into returns, for the losing side as well.
  expect(w.marches.map(({ kind, tile }) => [kind, tile])).toEqual([
    ['return', ann.home],
    ['return', friend.home],
    ['return', bob.home],
  ]);
  season.check(w);
});

// The owner's own points are enough for a delivery without an escort, but the city stays at level
// 1.
test('an unescorted convoy arrives and pays nobody; without a side it is nobody’s', () => {
  const [w] = race('ann');
  const { tile } = w.tarrowen.convoy!;
  arrive(w);
  expect([w.tarrowen.deliveries[0]!.delivered, w.tiles[tile]!.level]).toEqual([true, 1]);
  startConvoy(w);
  // The convoy has a sponsor when it starts, so it is made neutral by hand.
  Object.assign(w.tarrowen.convoy!, { owner: 'neutral', name: '◇' });
  arrive(w);
  expect(w.tarrowen.deliveries[0]).toMatchObject({ name: '◇', delivered: false, fortified: false, unclaimed: true });
});

test('an escort leaves once, in time, and with troops that are there', () => {
  const [w, ann] = race('ann');
  const { options } = view(w, ann, services);
  expect(options.map(({ army, count }) => [army, count])).toEqual(
    [0, 1, 2].flatMap((army) => [5, 14, 28].map((n) => [army, n])),
  );
  // In turn: below the smallest offer of 5, above the largest of 28, an army beyond 0 to 2, and a
  // fraction of a troop.
  expect([send(w, ann, 0, 4), send(w, ann, 0, 29), send(w, ann, 3), send(w, ann, 0, 5.5)]).toEqual(
    Array(4).fill(false),
  );
  expect(dispatchConvoy(w, ann, { id: 'supply-1-0', army: 0, count: 5 }, services)).toBe(false);
  expect(send(w, ann, 1, 14)).toBe(true);
  const m = w.marches[0]!;
  // The options were read before the dispatch, so this holds the quote to what the march really
  // gets.
  const { arrival, influence: quoted } = options.find(({ army, count }) => army === 1 && count === 14)!;
  expect(m).toMatchObject({ escort: true, arrival, influence: quoted });
  // While one escort is out, a second is refused and no options are offered.
  expect([send(w, ann), view(w, ann, services).options]).toEqual([false, []]);
  season.check(w);

  // It turns back from where it is, counts no more, and another army may go.
  w.time = (m.start + m.arrival!) / 2;
  // The position is taken before the recall, which rewrites the march. The return starts from the
  // tile under this point and also keeps the exact coordinates.
  const { x, y } = convoyUnitPoint(w, w.tarrowen.convoy!, m, w.time);
  expect(recallConvoy(w, m, services)).toBe(true);
  expect(m).toMatchObject({ kind: 'return', from: nearest(w, { x, y }), tile: ann.home, returnX: x, returnY: y });
  expect(m).not.toHaveProperty('convoyId');
  expect(recallConvoy(w, m, services)).toBe(false);
  expect([convoyStandings(w, w.tarrowen.convoy!)[0]!.points, send(w, ann, 0, 5)]).toEqual([12, true]);
  // Without marches, the refusal below can come just from the time, as the convoy has one second
  // left.
  w.marches = [];
  w.time = w.tarrowen.convoy!.end - 1;
  expect(send(w, ann, 2, 5)).toBe(false);
});

test('a convoy waits, bows to one side and reaches its city', () => {
  const [w] = race('ann');
  const c = w.tarrowen.convoy!;
  const [a, b] = [w.tiles[c.from], w.tiles[c.tile]];
  expect(convoyPoint(w, c, c.depart)).toEqual({ x: a!.x + 0.5, y: a!.y + 0.5, p: 0 });
  // Progress stays at 1 after the end. The tile is compared rather than the coordinates, because
  // the sine of π is not exactly zero in floating point.
  const end = convoyPoint(w, c, c.end + 9);
  expect([nearest(w, end), end.p]).toEqual([c.tile, 1]);
  // Halfway the sine is 1, so the distance from the straight line is the full bend: 0.15 of the
  // length, capped at 1.65 from 11 tiles on.
  const half = convoyPoint(w, c, (c.depart + c.end) / 2);
  const off = Math.hypot(half.x - (a!.x + b!.x + 1) / 2, half.y - (a!.y + b!.y + 1) / 2);
  expect(off).toBeCloseTo(Math.min(1.65, 0.15 * Math.hypot(a!.x - b!.x, a!.y - b!.y)));
  // Points beyond the edge are pulled back to it: x −2 becomes column 0, y 3.9 is row 3, and 99
  // becomes 36 on a board 37 wide.
  expect([nearest(w, { x: -2, y: 3.9 }), nearest(w, { x: 99, y: 99 })]).toEqual([3 * 37, 37 * 37 - 1]);
});

test('computer alliances send the member who is nearest, once for each convoy', () => {
  const [w, ann, near, far] = race('ann', 'bob', 'bob+');
  w.alliances[0]!.bot = true;
  near.bot = far.bot = true;
  w.alliances[0]!.war = { id: 'solo:ann', end: 900 };
  ann.troops = 40;
  // Puts the next convoy far off, so that both ticks deal with the same one.
  w.tarrowen.nextConvoy = 1e6;
  w.time = w.tarrowen.convoy!.think;
  tick(w, services);
  // Of the two members one march leaves, with 10 troops, as 28 × 0.36 is 10.08. It is no escort,
  // since the convoy belongs to Ann.
  expect(w.marches).toMatchObject([{ kind: 'convoy', army: 2, regular: Math.floor(28 * 0.36), escort: false }]);
  // Read again from the convoy, as the first tick may have moved the moment of the next decision.
  w.time = w.tarrowen.convoy!.think;
  tick(w, services);
  expect(w.marches).toHaveLength(1);
});
