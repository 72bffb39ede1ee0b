/*
 * Tests how charged gates and hazards change a run, and how the result turns into medals and a
 * trophy. Each test builds its own world with one battle of 100 troops. It then sets lane, time or
 * counters by hand and calls the rules directly, so no run is played through.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { frontBattle } from '../expedition/rules.ts';
import { spawn } from '../lane/power.ts';
import { configure, display, obstacle, roadTick, settle } from './rules.ts';
import { check } from './save-check.ts';

function run(stage: number, elite: boolean): { w: World; p: Commander; b: LaneBattle } {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  // The save check accepts a medal only on a stage with a star, so every stage gets one.
  p.front.stars = Array.from({ length: 60 }, () => 1);
  const b = configure(frontBattle(w, p, 0, 'ann#0', 100, {}, stage), elite);
  w.battles.push(b);
  return { w, p, b };
}

test.each([
  [2, false, []],
  [3, false, []],
  [6, false, [10]],
  [1, true, [4, 10, 16]],
])('hazards of stage %i, elite %s', (stage, elite, times) => {
  const { b } = run(stage, elite);
  const seen = [4, 10, 16, 22].filter((t) => obstacle(b.expedition!, t));
  expect(seen).toEqual(times);
});

test('a gate charges only in front of the squad, keeps its charge, and then gives more', () => {
  const { b } = run(21, false);
  spawn(b);
  const poor = b.objects.find((o) => o.value === '−4')!;
  b.x = poor.x + 0.19;
  roadTick(b, 1);
  b.x = poor.x + 0.25;
  roadTick(b, 1);
  expect(poor).toMatchObject({ charge: 1, value: '−4' });
  // The second spent 0.25 away added nothing, so 1 + 0.05 just reaches the goal of 1.05. The
  // upgrade in region 2 is 8 + 6 × 2 = 20.
  b.x = poor.x;
  roadTick(b, 0.05);
  expect(poor).toMatchObject({ charged: true, value: '+20' });
});

test('a hazard strikes its strip once', () => {
  const { b } = run(4, true);
  // This one comes down the middle: its strip is 0.27 to 0.73.
  b.x = 0.7;
  // The flight starts at 3.32 and lasts 1.84, so the tick at 5.17 is the first after landing. It
  // sets passed to 1, which hides this hazard from the last two ticks.
  for (const t of [5, 5.17, 5.2, 5.25]) {
    b.t = t;
    roadTick(b, 0.05);
  }
  expect(b.expedition!.road).toMatchObject({ hits: 1, passed: 1, obstacle: null });
  expect(b.loss).toBe(25);
});

test('better medals pay the difference, and the trophy needs the final stage', () => {
  const { w, p, b } = run(10, true);
  const road = b.expedition!.road!;
  // Nine stages of 2 make the 18 medals a trophy needs, but stage 10 itself has none yet.
  p.elite.medals.fill(2, 0, 9);
  road.hits = 1;
  road.charged = 2;
  expect(display(p, 0)).toBe(false);
  expect(settle(p, b, true)).toEqual({ cores: 4, tickets: 5 });
  expect(p.elite.display).toBe(0);
  road.hits = 0;
  expect(settle(p, b, true)).toEqual({ cores: 2, tickets: 0 });
  expect(settle(p, b, false)).toEqual({});
  expect(display(p, -1)).toBe(true);
  check(w);
  p.elite.display = 3;
  expect(() => check(w)).toThrow('Invalid elite front');
});
