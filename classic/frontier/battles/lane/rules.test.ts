/*
 * Plays lane battles through the real rules on a small fresh world. The attack helper launches a
 * battle without waiting for travel, and seedFor fixes the random draws a test depends on. Tests
 * then call single rules directly or step the battle in slices of 0.05 seconds, and check the
 * battle, the commander and the marches afterwards.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import { rand } from '../../../../shared/random-stream.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import { arrive, type March, march } from '../march/rules.ts';
import { fight, type LaneBattle, type LaneObject } from './rules.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { finish } from './finish.ts';
import { launch } from './launch.ts';
import { autopilot, burst } from './steering.ts';

/** A seed whose next draws are nearly these. */
function seedFor(...wanted: number[]): number {
  // Tries seeds upward, each in its own state object because rand advances it. Every further draw
  // makes a match about ten times rarer, and the loop has no end if nothing fits.
  for (let seed = 1; ; seed++) {
    const w = { seed };
    if (wanted.every((draw) => Math.abs(rand(w) - draw) < 0.05)) return seed;
  }
}

function attack(
  kind: Tile['kind'] = 'farm',
  count = 100,
  ...next: number[]
): {
  w: World;
  p: Commander;
  tile: Tile;
  b: LaneBattle;
} {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  p.troops = count;
  const tile = tileOf(w, p.home + 2);
  Object.assign(tile, { kind, owner: null });
  march(w, p, p.home, tile.id, 'attack', 0, count);
  // Seeded after the march is ordered, so the wanted draws are the ones the road takes. Popping
  // the march starts the battle at once.
  if (next.length) w.seed = seedFor(...next);
  launch(w, p, tile, w.marches.pop()!);
  return { w, p, tile, b: w.battles[0]! };
}

/**
 * Objects come first because launch has already moved the gates due at time 0 out of the events.
 */
const roadOf = (b: LaneBattle): (string | number)[][] =>
  [...b.objects, ...b.events].map((o) => [o.at, o.value || o.kind, o.x]);

test('six draws lay out the road of a sector', () => {
  // Read in pairs: 0.7 swaps the first gates and 0.1 starts that wave at 0.24; 0.2 and 0.4 keep
  // the order, while 0.9 and 0.6 start at 0.76.
  const road = [0.7, 0.1, 0.2, 0.9, 0.4, 0.6];
  const { w, b } = attack('farm', 100, ...road);
  const drawn = { seed: seedFor(...road) };
  for (const _ of road) rand(drawn);
  // Equal seeds prove that the whole launch took exactly six draws.
  expect(w.seed).toBe(drawn.seed);
  expect(roadOf(b)).toEqual([
    [0, '+3', 0.25],
    [0, '+8', 0.75],
    [2, 'enemy', 0.24],
    [3, 'enemy', 0.76],
    [6, '×2', 0.25],
    [6, '−5', 0.75],
    [8, 'enemy', 0.76],
    [9, 'enemy', 0.24],
    [12, '+12', 0.25],
    [12, '÷2', 0.75],
    [14, 'enemy', 0.76],
    [15, 'enemy', 0.24],
    [18, 'boss', 0.5],
  ]);
});

test.each([
  ['ruins', [2, 2, 2]],
  ['fort', [2, 2, 3]],
  ['city', [3, 3, 3]],
] as const)('a %s sends waves of %j', (kind, waves) => {
  const { b } = attack(kind);
  const columns = b.events.filter((event) => event.kind === 'enemy');
  expect([0, 6, 12].map((at) => columns.filter((c) => c.at >= at && c.at < at + 6).length)).toEqual(waves);
});

/**
 * The huge default strength lets a foe survive a hit, so a test can read the damage from what is
 * left.
 */
const foe = (x: number, y: number, hp = 1e6, kind: LaneObject['kind'] = 'enemy'): LaneObject => ({
  at: x,
  kind,
  x,
  y,
  value: '',
  hp,
  maxHp: hp,
});

test('a column in the middle takes the right-hand gate', () => {
  // A draw of 0.1 leaves +8 on the left and +3 on the right. Position 0.5 is not below 0.5, so it
  // counts as the right half.
  const { w, b } = attack('farm', 100, 0.1);
  for (let i = 0; i < 70; i += 1) fight(w, b, 0.05);
  expect(b.x).toBe(0.5);
  expect(b.roadLog!.gates).toMatchObject([{ x: 0.75, value: '+3', before: 100, other: '+8' }]);
});

test('the shot takes the later of two foes at the same height', () => {
  const { w, b } = attack();
  b.objects = [foe(0.4, 0.5), foe(0.6, 0.5)];
  fight(w, b, 0.05);
  expect(b.shot!.x).toBe(0.6);
  expect(b.objects[0]!.hp).toBe(1e6);
});

// With only the basic recovery of 0.13, the retreat costs 100 × 0.48 × 0.87 = 41.76, rounded up to
// 42, and the victory 20 × 0.45 × 0.87 = 7.83, rounded up to 8.
test.each([
  ['a retreat', false, 0, 42],
  ['a victory that lost 20 on the road', true, 20, 8],
])('%s costs its share of the troops', (_name, won, loss, losses) => {
  const { w, p, b } = attack();
  p.formations[0] = ['nova'];
  Object.assign(p.buildings, { hospital: 0 });
  b.loss = loss;
  finish(w, b, won);
  expect(p.laneReports[0]!.losses).toBe(losses);
  expect(w.marches).toMatchObject([{ kind: 'return', regular: 100 - losses, tile: p.home }]);
  expect(p.troops).toBe(100 - losses);
});

test('a sector pays its loot once a season, and eight reports are kept', () => {
  const { w, p, tile, b } = attack();
  p.formations[0] = ['iris'];
  b.power = 40;
  // The copy is a separate object, so it can be settled as a second battle for the same sector
  // after the first is gone.
  const again = structuredClone(b);
  finish(w, b, true);
  expect(tile.owner).toBe('ann');
  expect(p.laneReports[0]!.loot).toEqual({ food: 38, metal: 37, cores: 3, tickets: 0 });
  const { food, metal, score } = p;
  finish(w, again, true);
  expect(p.laneReports[0]).toMatchObject({ fr: 'Secteur repris · butin déjà reçu', loot: {} });
  expect(p).toMatchObject({ food, metal, score, wins: 2 });
  // Ten reports are filed in all, so these eight defeats push out both victories.
  for (let i = 0; i < 8; i += 1) finish(w, structuredClone(again), false);
  expect(p.laneReports.map((entry) => entry.won)).toEqual(Array.from({ length: 8 }, () => false));
});

test('a squad burst spares nobody and recharges in play time', () => {
  const { w, p, b } = attack();
  expect(burst(w, b, p)).toBe(false);
  w.time = b.burstReady;
  // Time is up, but only gates are on the road. The refusal must not start the recharge, since the
  // next burst succeeds at the same play time.
  expect(burst(w, b, p)).toBe(false);
  b.objects = [foe(0.2, 0.1), foe(0.8, 0.6)];
  expect(burst(w, b, p)).toBe(true);
  expect(b.objects.every((o) => o.hp < 1e6)).toBe(true);
  expect(b.burstReady).toBe(w.time + 9);
});

test.each([
  [0.6, 0.25],
  [0.5, 0.7],
])('with a gate at height %d the autopilot heads for %d', (y, aim) => {
  const { w, p, b } = attack();
  // At height 0.6 the better gate outranks the foe; at 0.5 the column still heads for the foe at
  // 0.7.
  b.objects = [{ ...foe(0.25, y, 0, 'gate'), value: '+8' }, { ...foe(0.75, y, 0, 'gate'), value: '−4' }, foe(0.7, 0.4)];
  autopilot(w, b, p);
  expect(b.aim).toBe(aim);
});

test('a rival that misjudges a pair takes the worse gate until the pair is gone', () => {
  const { w, p, b } = attack();
  const rival: Commander = { ...p, bot: true, personality: 'rookie' };
  b.objects = [
    { ...foe(0.25, 0.6, 0, 'gate'), value: '+8' },
    { ...foe(0.75, 0.6, 0, 'gate'), value: '−4' },
  ];
  w.seed = seedFor(0, 0.9, 0.1);
  autopilot(w, b, rival);
  expect(b.aim).toBe(0.75);
  // Moves battle time on so that the rival looks again. It must hold to its earlier misjudgement
  // of the same pair.
  b.t = 1;
  w.seed = seedFor(0, 0.9);
  autopilot(w, b, rival);
  expect(b).toMatchObject({ aim: 0.75, misread: true });
});

const play = (w: World): World => {
  while (w.battles.length > 0) {
    // Play time has to advance along with battle time, because the squad burst recharges on the
    // world's clock.
    w.time += 0.05;
    for (const b of w.battles) fight(w, b, 0.05);
  }
  return w;
};

test('a battle saved in its middle ends like the one that went on', () => {
  const { w, p } = attack('fort', 60);
  p.autoPowers = true;
  // Launch has already copied the setting, so the running battle needs its own flag.
  w.battles[0]!.autoPowers = true;
  for (let i = 0; i < 240; i += 1) {
    w.time += 0.05;
    fight(w, w.battles[0]!, 0.05);
  }
  // The copy shares nothing with the original and carries the seed along, so equal endings show
  // that a battle's state survives as plain JSON.
  const copy: World = JSON.parse(JSON.stringify(w));
  expect(JSON.stringify(play(copy))).toBe(JSON.stringify(play(w)));
  expect(p.laneReports).toHaveLength(1);
});

test('a guardian that nobody beats ends the battle at the contact line', () => {
  const { w, p, b } = attack();
  // The guardian is the last event scheduled. It appears at 18 seconds and needs about 8 more to
  // reach the contact line.
  b.events.at(-1)!.hp = 1e9;
  play(w);
  expect(b.t).toBeCloseTo(26, 0);
  expect(p.laneReports[0]!.won).toBe(false);
  arrive(w, w.marches[0] as March);
  expect(w.marches).toHaveLength(0);
});
