/*
 * Puts one hand-made breach through a single short tick, or calls `power` on it directly, and
 * checks the numbers that come out. The builders give a quiet moment in mid-game, of which each
 * test changes the fields it is about; `step` moves the clock and returns the same breach, now
 * changed. Expected values follow from the tables, so a change of balance there must be carried
 * over here.
 */
import { expect, test } from 'vitest';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { power } from './rules.ts';
import { tick } from './waves.ts';
import type { Breach, BreachDefender, BreachEnemy } from './records.ts';

/**
 * `tick` hands this on to `close` alone, so an empty object will do as long as no breach here is
 * won or lost.
 */
const s = {} as EngineServices;

function defender(id: string, changes: Partial<BreachDefender> = {}): BreachDefender {
  const place = { lane: 1, arrived: true, skipped: 0, eta: 0, auto: true, next: 0, ready: 0, damage: 0, shot: null };
  const who = { id, key: `${id}#0`, army: 0, name: id, color: '#fff', heroes: ['nova'], bot: false, power: 4 };
  return { ...who, ...place, ...changes };
}

/**
 * With `next` at 999 no further wave opens, and after wave 3 enemies can be shot as soon as they
 * are out.
 */
function breach(changes: Partial<Breach> = {}): Breach {
  const clock = { time: 100, start: 80, end: 284, next: 999, freezeUntil: 0 };
  const progress = { wave: 4, cleared: 3, spawned: 0, kills: 0, serial: 9 };
  const place = { id: 'bd1', host: 'ann', alliance: null, tile: 5, tier: 1 };
  const state = { energy: 55, hp: 240, max: 240, barriers: [0, 0, 0], enemies: [], effects: [], schedule: [] };
  return { ...place, ...clock, ...progress, ...state, units: [defender('ann')], ...changes };
}

function enemy(lane: number, y: number, changes: Partial<BreachEnemy> = {}): BreachEnemy {
  return { at: 90, kind: 0, boss: false, lane, hp: 20, max: 20, speed: 0.132, id: 1 + lane, y, wave: 4, ...changes };
}

function step(b: Breach, dt = 0.05): Breach {
  tick({ time: b.time + dt, breaches: [b] } as World, dt, s);
  return b;
}

test('the first wave, and guardians that grow with difficulty and crowd', () => {
  const first = step(breach({ wave: 0, cleared: 0, next: 100, units: [defender('ann', { arrived: false })] }));
  const wave = [...first.enemies, ...first.schedule].map((e) => [e.at - first.time, e.lane, e.hp, e.kind]);
  expect(wave).toEqual([
    [0, 1, 14, 0],
    [2.25, 0, 9, 0],
    [4.5, 2, 14, 0],
    [6.75, 2, 23, 1],
  ]);
  // A guardian comes out 4 seconds after its wave opens, so after one step it is still in the
  // schedule.
  const guardian = (wave: number, tier: number, crowd: number) => {
    const units = Array.from({ length: crowd }, (_, i) => defender(`p${i}`, { arrived: false }));
    return step(breach({ wave: wave - 1, tier, units, next: 100 })).schedule.find((e) => e.boss);
  };
  expect(guardian(5, 1, 1)).toMatchObject({ hp: 125, lane: 2 });
  expect(guardian(10, 3, 1)).toMatchObject({ hp: 682, lane: 1 });
  // Two further defenders add 0.61 each: 220 * 2.22 = 488.4, rounded up.
  expect(guardian(10, 1, 3)).toMatchObject({ hp: 489 });
});

// Power 4 times 1, 1.32 and 0.28 gives 4, 5.28 and 1.12, then rounded.
test.each([
  ['its own lane by itself', { auto: true, lane: 0 }, 4],
  ['its own lane as ordered', { auto: false, lane: 2 }, 5],
  ['another lane', { auto: false, lane: 0 }, 1],
])('a shot into %s', (_, aim, damage) => {
  const b = step(breach({ units: [defender('ann', aim)], enemies: [enemy(2, 0.5)] }));
  expect(b.enemies[0]!.hp).toBe(20 - damage);
  expect(b.units[0]!.lane).toBe(aim.auto ? 2 : aim.lane);
});

test('an enemy that reaches the wall spends the barrier first and counts as no kill', () => {
  const away = [defender('ann', { arrived: false })];
  // One step carries both from 0.999 past 1. At full health each strikes with 12 + 25 = 37: the
  // barrier of 45 keeps 8, the bare lane costs the wall 37.
  const b = step(breach({ units: away, barriers: [45, 0, 0], enemies: [enemy(0, 0.999), enemy(1, 0.999)] }));
  expect(b).toMatchObject({ barriers: [8, 0, 0], hp: 203, kills: 0, energy: 55, enemies: [] });
  expect(b.effects.map((e) => e.amount)).toEqual([0, 37]);
});

test('a frozen enemy stands still but can be shot', () => {
  const b = step(breach({ freezeUntil: 104, enemies: [enemy(1, 0.999)] }));
  expect(b.enemies[0]).toMatchObject({ y: 0.999, hp: 16 });
});

test('powers have their price, their pause and their reason', () => {
  const common = [0.2, 0.4, 0.6].map((y) => enemy(1, y));
  const b = breach({ energy: 100, enemies: [...common, enemy(0, 0.5)], barriers: [0, 69, 0], hp: 200 });
  const u = b.units[0]!;
  common.forEach((e) => {
    e.hp = 18;
  });
  expect(power(b, u, 'blast')).toBe(true);
  // What the three kills bring is lost at a full gauge: the price comes last.
  expect(b).toMatchObject({ energy: 52, kills: 3 });
  expect(power(b, u, 'wall')).toBe(false);
  u.ready = 0;
  // Energy 52 would pay for it and the pause is lifted, but the only enemy left is in lane 0 and
  // the defender in lane 1.
  expect(power(b, u, 'blast')).toBe(false);
  expect(power(b, u, 'wall')).toBe(true);
  u.ready = 0;
  expect(power(b, u, 'wall')).toBe(false);
  expect(power(b, u, 'heal')).toBe(false);
  b.energy = 40;
  expect(power(b, u, 'heal')).toBe(true);
  // 69 + 45 stops at 90, and 200 + 55 at 240.
  expect(b).toMatchObject({ energy: 2, barriers: [0, 90, 0], hp: 240 });
  expect(power(b, u, 'constructor')).toBe(false);
});
