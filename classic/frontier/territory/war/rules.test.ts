/*
 * Plays alliance wars on small boards and compares phases, points, stats and payouts with numbers
 * worked out by hand. Most scoring starts from battlefield, where the war runs from second 100 to
 * 700 and the muster ends at 160, so w.time has to pass 160 before points can be earned. Captures
 * and sieges go straight to the scoring functions, while control points and the settlement come
 * from tick. The alliance that declares is side 0, its target side 1.
 */
import { expect, test } from 'vitest';
import type { Rally } from '../../battles/rally/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { tick } from '../season/tick.ts';
import * as season from '../season/save-check.ts';
import { CORE, NORTH, WEST, emptyBoard, give, way } from '../fixture.ts';
import { coordinate } from './plans.ts';
import { contestedCity, declareWar, phaseEnd, rivalWar, tarrowenCapture, tarrowenSiege, warPhase } from './rules.ts';

/** Two alliances of two at war since second 100. */
function battlefield(): [World, Commander, Commander, Commander, Commander] {
  const [w, ann, friend, bob, mate] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  w.time = 100;
  w.tarrowen.next = 100;
  w.tarrowen.nextConvoy = 1e6;
  w.tarrowen.nextIncome = 1e6;
  expect(declareWar(w, ann, 'a-bob', services)).toBe(true);
  return [w, ann, friend, bob, mate];
}

/**
 * The owner is set first because tarrowenCapture expects a tile that has already changed hands.
 * Without previous the sector counts as taken from nobody, at the lower rate.
 */
const capture = (w: World, p: Commander, id: number, previous?: Commander) => {
  w.tiles[id]!.owner = p.id;
  return tarrowenCapture(w, p, w.tiles[id]!, previous, services);
};

const siege = (attackers: Commander[], defenders: Commander[]) =>
  ({
    alliance: attackers[0]!.alliance,
    combat: { attackers: attackers.map(({ id }) => ({ id })), defenders: defenders.map(({ id }) => ({ id })) },
  }) as Rally;

const totals = (w: World) => w.tarrowen.wars[0]!.sides.map(({ total }) => total);

test('a war needs a mandate, time, and two alliances free to fight', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  const declare = (p = ann, target = 'a-bob') => declareWar(w, p, target, services);
  expect([declare(friend), declare(ann, 'a-ann'), declare(ann, 'a-nobody')]).toEqual([false, false, false]);
  w.left = 599;
  expect(declare()).toBe(false);
  w.left = 600;
  // A truce ends on its very second: it blocks before 1, but at time 1 the test 1 > 1 is false and
  // the same call succeeds.
  w.alliances[1]!.truceUntil = 1;
  expect(declare()).toBe(false);
  w.time = 1;
  expect(declare()).toBe(true);
  expect(declare(bob, 'a-ann')).toBe(false);
  expect(bob.reports[0]!.en).toBe('Team ann vs Team bob · War declared. Muster for 60 s.');
  expect(w.alliances.map(({ war }) => war)).toEqual([
    { id: 'a-bob', end: 601 },
    { id: 'a-ann', end: 601 },
  ]);
  const war = w.tarrowen.wars[0]!;
  // Declared at 1, the war musters until 1 + 60 and enters its last 120 s at 601 - 120. A border
  // second belongs to the phase that starts there.
  expect([60.9, 61, 480.9, 481].map((time) => [warPhase(war, time), phaseEnd(war, time)])).toEqual([
    ['prepare', 61],
    ['advance', 481],
    ['advance', 481],
    ['final', 601],
  ]);
});

test('the contested city costs both sides alike, and is not the last war’s', () => {
  const [w] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  expect(contestedCity(w, 'a-ann', 'a-bob')).toBe(NORTH);
  w.tarrowen.history = [{ season: 1, at: 0, front: NORTH, sides: [] }];
  expect(contestedCity(w, 'a-ann', 'a-bob')).not.toBe(NORTH);
  expect(contestedCity(w, 'a-ann', 'a-nobody')).toBeNull();
});

test('captures count after the muster, each sector once, more from the enemy and around the front', () => {
  const [w, ann, friend, bob] = battlefield();
  const { front, sides } = w.tarrowen.wars[0]!;
  expect(front).toBe(NORTH);
  // One second before the muster ends, a capture enters the stats but earns nothing and does not
  // make Ann a participant.
  w.time = 159;
  expect(capture(w, ann, 5)).toBeUndefined();
  expect([sides[0].active, w.tarrowen.stats[0]!.captures]).toEqual([[], 1]);

  w.time = 160;
  expect(coordinate(w, ann, { type: 'warPlan', id: 'advance' }, services)).toBe(true);
  // Outside the front's region a capture gives 1, or 6 from Bob's side; inside it 2 more, hence 3
  // and 8. The repeated sector answers undefined because side.taken already lists it.
  const points = [
    capture(w, ann, WEST),
    capture(w, ann, WEST + 1, bob),
    capture(w, ann, NORTH - 1),
    capture(w, ann, NORTH - 2, bob),
    capture(w, ann, NORTH - 2, bob),
    capture(w, ann, NORTH - 3),
  ];
  expect(points).toEqual([1, 6, 3, 8, undefined, 3]);
  // Three sectors of one member are no joint operation.
  expect(sides[0].plan?.done).toBe(false);
  const { cores } = ann;
  capture(w, friend, NORTH - 4);
  // Ann's five sectors gave 1 + 6 + 3 + 8 + 3 = 21, the friend's gives 3, and 35 is the bonus of
  // the operation, which a second member completes. It also pays Ann 5 crystals.
  expect([sides[0].plan?.done, sides[0].total, ann.cores - cores]).toEqual([true, 24 + 35, 5]);
});

test('a siege gives each side points for a headquarters once', () => {
  const [w, ann, friend, bob, mate] = battlefield();
  w.time = 200;
  coordinate(w, ann, { type: 'warPlan', id: 'siege' }, services);
  tarrowenSiege(w, siege([ann], [bob, mate]), bob, false, services);
  tarrowenSiege(w, siege([ann], [bob]), bob, false, services);
  expect(totals(w)).toEqual([0, 8]);
  tarrowenSiege(w, siege([ann], [bob]), bob, true, services);
  expect(totals(w)).toEqual([15, 8]);
  // Bob's headquarters is already scored for Ann's side, so there are no further 15 points. The 35
  // come from the siege operation, which the lone raid before could not complete.
  tarrowenSiege(w, siege([ann, friend], [bob]), bob, true, services);
  expect(totals(w)).toEqual([50, 8]);
  // Stats also count the repeated sieges that gave no points.
  expect(w.tarrowen.stats.map(({ id, sieges, defenses }) => [id, sieges, defenses])).toEqual([
    ['bob', 0, 2],
    ['bob+', 0, 1],
    ['ann', 2, 0],
    ['ann+', 1, 0],
  ]);
});

test('eighteen pulses count land and objectives, the last four twice; then the war is settled', () => {
  const [w, ann, friend, bob] = battlefield();
  // Bob only has four sectors; Ann holds a city, the capital and the front.
  give(w, ann, ...way(w, ann.home, WEST), ...way(w, WEST, CORE), ...way(w, CORE, NORTH));
  // Four sectors stay below the land cap of 6, so Bob's side earns 4 at each of the 18 pulses, 72
  // in all.
  give(w, bob, ...[1, 2, 3, 4].map((x) => bob.home - x));
  w.tarrowen.crowned = ['a-ann'];
  w.time = 160;
  // Corners belong to the front's north.
  capture(w, ann, 0);
  // Sums of small slices never hit a deadline exactly.
  for (let i = 0; i < 5400; i++) {
    w.time += 0.1;
    w.left -= 0.1;
    tick(w, services);
    // Checks what a save from the middle of the war would hold. The copy also keeps the check from
    // changing the running world.
    if (i === 2000) season.check(JSON.parse(JSON.stringify(w)));
  }
  // Two cities at 4, the capital at 12 and the front at 6 make 26; NORTH counts both as a city and
  // as the front. Ann's total is 3 + 108 + 22 * 26 = 683.
  const objectives = 2 * 4 + 12 + 6;
  expect(w.tarrowen.wars).toEqual([]);
  expect(w.tarrowen.history).toMatchObject([
    {
      front: NORTH,
      sides: [
        { name: 'Team ann', total: 3 + 18 * 6 + (14 + 2 * 4) * objectives },
        { name: 'Team bob', total: 18 * 4 },
      ],
    },
  ]);
  // Ann alone took part, so the 300 points are not divided. The friend's 16 crystals show that
  // membership without a deed pays nothing.
  expect([ann.score, ann.cores, ann.tickets, friend.cores]).toEqual([300, 16 + 18, 7, 16]);
  expect(ann.reports[0]!.en).toBe('Victory · Team ann 683 / Team bob 72 · +18 crystals, +2 tickets');
  expect(friend.reports[0]!.en).toMatch(/ · No participation$/);
  expect(bob.reports[0]!.en).toMatch(/^Defeat/);
  expect([w.alliances[0]!.war, w.tarrowen.wins]).toEqual([null, ['a-ann']]);
  expect(declareWar(w, ann, 'a-bob', services)).toBe(false);
});

test('a city held for ninety seconds completes its operation, unless the road is cut in between', () => {
  const [w, ann, friend] = battlefield();
  const road = way(w, ann.home, NORTH);
  give(w, ann, ...road);
  const plan = () => w.tarrowen.wars[0]!.sides[0].plan!;
  const at = (time: number) => {
    w.time = time;
    tick(w, services);
  };
  expect(coordinate(w, friend, { type: 'warPlan', id: 'hold' }, services)).toBe(false);
  expect(coordinate(w, ann, { type: 'warPlan', id: 'hold' }, services)).toBe(true);
  at(170);
  expect(plan().since).toBeNull();
  expect(coordinate(w, friend, { type: 'warJoin', id: 'hold' }, services)).toBe(true);
  expect(coordinate(w, friend, { type: 'warJoin', id: 'hold' }, services)).toBe(false);
  at(180);
  // Losing one sector of the road cuts NORTH off. The friend's capture of a corner has the
  // territory looked at again, which clears the hold without a tick.
  w.time = 200.2;
  give(w, null, road[2]!);
  capture(w, friend, 0);
  expect(plan().since).toBeNull();
  w.time = 200.4;
  capture(w, friend, road[2]!);
  at(201.4);
  // Counted from 180, the ninety seconds would be over at 270, so a plan still open at 290 proves
  // the restart. Even from 200.4 on, just 89.6 s have passed.
  at(290);
  expect(plan().done).toBe(false);
  at(291.4);
  expect([plan().done, plan().members]).toEqual([true, ['ann', 'ann+']]);
});

test('the computers declare war by two draws, never on a resting alliance or a pact partner', () => {
  const [w, ann, friend, bob, mate] = emptyBoard('ann', 'ann+', 'bob', 'bob+');
  expect(rivalWar(w, services)).toBe(false);
  // Without a computer alliance rivalWar returns before it draws, so the seed still equals that of
  // a fresh board.
  expect(w.seed).toBe(emptyBoard('ann')[0].seed);
  w.alliances[1]!.bot = true;
  ann.resting = friend.resting = true;
  expect(rivalWar(w, services)).toBe(false);
  friend.resting = false;
  expect(rivalWar(w, services)).toBe(true);
  expect(w.tarrowen.wars[0]!.sides.map(({ id }) => id)).toEqual(['a-bob', 'a-ann']);
  expect([bob, mate].every(({ reports }) => reports.length === 1)).toBe(true);
});
