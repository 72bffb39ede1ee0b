/*
 * Checks hero powers on a prepared lane battle: when a cast is accepted, what it writes into the
 * battle, and how damage and losses are booked. `lane` builds the battle with a chosen squad, and
 * the tests then set time, foes or barrier directly before calling `cast`, `autoCast`, `absorb` or
 * `hit`. `hit` is passed into the casts as an argument, so strikes land through the lane's own
 * damage code.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import { squadFor } from '../../numbers/armies.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { frontBattle } from '../expedition/rules.ts';
import { hit } from '../lane/hit.ts';
import { absorb, autoCast, cast, manualReady } from './rules.ts';
import { check } from './save-check.ts';

/**
 * Starts at full health, so `maxHp - hp` later reads as the damage taken.
 */
const foe = (y: number, hp: number, kind: LaneObject['kind'] = 'enemy'): LaneObject => ({
  at: y,
  kind,
  x: 0.5,
  y,
  value: '',
  hp,
  maxHp: hp,
});

function lane(...squad: string[]): { w: World; p: Commander; b: LaneBattle } {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  for (const hero of squad) {
    p.heroes[hero] = 1;
    p.stars[hero] = 1;
  }
  p.formations[0] = squad;
  const b = frontBattle(w, p, 0, 'ann#0', 100, {}, 1);
  // Late enough for the opening turns to be over; the test of those turns sets the time back.
  b.t = 5;
  // `check` receives the whole world, so the battle has to be listed there to be examined.
  w.battles.push(b);
  // The returned `p` is the team built for army 0, not the commander who joined.
  return { w, p: squadFor(p, 0), b };
}

test('heroes take their turns at the start and after every cast', () => {
  const { w, p, b } = lane('bram', 'iris', 'jade');
  // The third hero of the squad opens at 2 seconds, so 1.99 is just too early.
  b.t = 1.99;
  expect(cast(w, b, p, 'jade', true, 100, hit)).toBe(false);
  b.t = 2;
  expect(cast(w, b, p, 'jade', true, 100, hit)).toBe(true);
  b.t = 3.1;
  expect(cast(w, b, p, 'bram', true, 100, hit)).toBe(false);
  // The next cast by anyone has to wait 1.2 seconds: 2 + 1.2 = 3.2.
  b.t = 3.2;
  expect(cast(w, b, p, 'bram', true, 100, hit)).toBe(true);
});

test('a power that would achieve nothing is refused without a trace', () => {
  const { w, p, b } = lane('iris', 'bram', 'nyx');
  // Column and barrier both stand at their cap of 999, so neither can be raised further.
  b.count = 999;
  b.barrier = 999;
  // A deep copy, so that even a nested trace such as a cooldown or a log entry would show up.
  const before = structuredClone(b);
  for (const hero of p.squad) expect(cast(w, b, p, hero, true, 100, hit)).toBe(false);
  expect(b).toEqual(before);
});

test('a strike on a regrouping guardian fires, counts as a use and teaches nothing', () => {
  const { w, p, b } = lane('nyx');
  b.expedition!.boss = true;
  b.expedition!.regroup = 9;
  b.objects = [foe(0.2, 500, 'boss')];
  expect(cast(w, b, p, 'nyx', true, 100, hit)).toBe(true);
  // The cast succeeds with no damage done, yet it costs the cooldown and enters the log;
  // `journeyCasts` alone stays unset.
  expect(b.cast!.amount).toBe(0);
  expect(b.cooldowns!.nyx).toBe(14);
  expect(b.roadLog!.heroes.nyx!.uses).toBe(1);
  expect(b.journeyCasts).toBeUndefined();
});

test('a stronger fury is never replaced by a weaker one', () => {
  const { w, p, b } = lane('rex', 'helios', 'titan');
  b.objects = [foe(0.3, 1e6)];
  expect(cast(w, b, p, 'rex', true, 100, hit)).toBe(true);
  expect(b.fury).toBe(59);
  b.t = 7;
  // Without this the recharge could explain the refusal, and the comparison of furies would go
  // untested.
  b.cooldowns = {};
  expect(cast(w, b, p, 'rex', false, 100, hit)).toBe(false);
  b.fury = 99;
  expect(manualReady(b, p, 'rex', 0)).toBe(10);
  autoCast(w, b, p, () => 100, hit);
  expect(b.fury).toBe(99);
});

test.each([
  [[1000], [1.4]],
  [
    [1000, 1000],
    [1, 0.8],
  ],
])('a solo strike at grade 2 spreads over %j', (foes, shares) => {
  const { w, p, b } = lane('nyx');
  p.paths.nyx = { style: 'solo', chapter: 4 } as Commander['paths'][string];
  b.objects = foes.map((hp, i) => foe(0.6 - i / 10, hp));
  cast(w, b, p, 'nyx', false, 100, hit);
  // 100 × 0.85 × 2.35 = 199.75, rounded up to 200. A lone foe takes 1.4 times that, 280; of two,
  // the one further down the road takes 200 and the other 160.
  const damage = Math.ceil(100 * 0.85 * 2.35);
  expect(b.objects.map((o) => o.maxHp - o.hp)).toEqual(shares.map((share) => Math.ceil(damage * share)));
});

test('the barrier takes losses before the column does', () => {
  const { b } = lane('nyx');
  b.barrier = 30;
  absorb(b, 50, 'boss');
  // Of 50 losses the barrier stops 30; the remaining 20 bring the column from 100 to 80 and are
  // logged under their cause.
  expect(b).toMatchObject({ barrier: 0, count: 80, loss: 20 });
  expect(b.roadLog).toMatchObject({ blocked: 30, loss: { boss: 20 } });
});

test('hits on one column within a moment show as one number, and at most fourteen numbers show', () => {
  const { w, b } = lane('nyx');
  b.objects = Array.from({ length: 16 }, (_, i) => foe(i / 20, 100));
  for (const o of b.objects) hit(w, b, o, 10);
  expect(b.impacts).toHaveLength(14);
  // The clock has not moved since the 10 on this foe, so the 5 joins that number: 15, with 85 of
  // 100 health left.
  hit(w, b, b.objects[15]!, 5);
  expect(b.impacts!.at(-1)).toMatchObject({ amount: 15, dead: false });
});

test('a save with a foreign hero among the casts is refused; old names are renewed', () => {
  const { w, p, b } = lane('bram');
  cast(w, b, p, 'bram', true, 100, hit);
  b.cast!.fr = '<i>';
  check(w);
  expect(b.cast!.fr).toBe('Mur de lumière');
  // Every plain object inherits a `constructor`, so a careless lookup by name would take it for a
  // known hero.
  b.journeyCasts = { constructor: 1 };
  expect(() => check(w)).toThrow('Invalid Varrow lane');
});
