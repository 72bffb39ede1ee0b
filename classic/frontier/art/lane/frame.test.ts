/*
 * Drives a lane frame through a series of snapshots and clock times, and checks what it carries
 * from one call to the next: shown time, last change of the count, place of the column, the fallen
 * and the passed gates. The calls within a test build on each other, because each snapshot is
 * compared with the one before it. The last test needs no such history and checks only how road
 * fractions become pixels.
 */
import { expect, test } from 'vitest';
import type { LaneBattleView, LaneObject } from '../../battles/lane/rules.ts';
import { shownX, shownY } from './depth.ts';
import { advance, newFrame } from './frame.ts';

/**
 * Each call makes a new object under the same key, so a frame takes it for another snapshot of one
 * battle unless the time goes back.
 */
const snapshot = (t: number, change: Partial<LaneBattleView> = {}): LaneBattleView =>
  ({ key: 'ann#0', t, x: 0.5, count: 40, objects: [], ...change }) as unknown as LaneBattleView;
const frame = () => Object.assign(newFrame(), { w: 400, h: 500 });

test('a late snapshot freezes the road', () => {
  const f = frame();
  const battle = snapshot(3);
  advance(f, battle, 10);
  expect(f.t).toBe(3);
  advance(f, battle, 10.12);
  const frozen = f.t;
  expect(frozen).toBeCloseTo(3.12);
  advance(f, battle, 10.6);
  expect(f.t).toBeCloseTo(frozen);
});

test('the road runs evenly, though snapshots are rarer than the clock may run ahead, and come unevenly', () => {
  const f = frame();
  const arrivals = Array.from({ length: 30 }, (_, i) => 0.15 * i + 0.02 * Math.sin(7 * i));
  const steps: number[] = [];
  for (let i = 0; i < 240; i++) {
    const now = i / 60;
    const latest = arrivals.findLastIndex((at) => at <= now);
    const before = f.t;
    advance(f, snapshot(0.15 * Math.max(0, latest)), now);
    // The first second is left out, while the clock still gains its trail behind the snapshots. An
    // even step is 1/60 s, about 0.0167.
    if (i > 60) steps.push(f.t - before);
  }
  // Sixty frames a second: none stands still, none leaps.
  expect(Math.min(...steps)).toBeGreaterThan(0.008);
  expect(Math.max(...steps)).toBeLessThan(0.025);
});

test('a change of the count is told until the next one, and forgotten when the battle starts again', () => {
  const f = frame();
  advance(f, snapshot(1), 0);
  expect(f.delta).toBe(0);
  advance(f, snapshot(1.15, { count: 52 }), 0.15);
  advance(f, snapshot(1.3, { count: 52 }), 0.3);
  expect(f).toMatchObject({ delta: 12, changed: 1.15 });
  // Under the same key, time falling from 1.3 to 0.1 means a new start, so the drop from 52 to 40
  // is not told as a loss.
  advance(f, snapshot(0.1, { count: 40 }), 0.45);
  expect(f).toMatchObject({ delta: 0, changed: -2, turn: 0 });
});

test('the column glides to its place and stays on the road', () => {
  const f = frame();
  advance(f, snapshot(1, { x: 0.5 }), 0);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.15);
  expect(f.x).toBeCloseTo(200);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.18);
  // After 0.03 s the column has covered 17 × 0.03 = 0.51 of its way: 0.5 − 0.48 × 0.51 ≈ 0.255,
  // about 102 pixels.
  expect(f.x).toBeGreaterThan(40);
  expect(f.turn).toBeLessThan(0);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.25);
  // The glide has ended at 0.02, but the centre is held at 0.09 of the width.
  expect(f.x).toBeCloseTo(36);
});

const pack = (hp: number, y: number) => ({ kind: 'enemy', at: 2, x: 0.3, y, value: '', hp, maxHp: 60 }) as LaneObject;
const gate = (x: number, y: number) => ({ kind: 'gate', at: 0, x, y, value: '+9', hp: 0, maxHp: 0 }) as LaneObject;

test('whoever is struck falls where he was seen, in battle time; a pack without strength falls whole', () => {
  const f = frame();
  advance(f, snapshot(3, { objects: [pack(60, 0.3)] }), 0);
  advance(f, snapshot(3.15, { objects: [pack(25, 0.339)] }), 0.15);
  // Full strength shows 18 figures; 18 × 25 / 60 = 7.5 is rounded up to 8. Time and place come
  // from the frame drawn before this snapshot.
  expect(f.falls).toMatchObject([{ at: 3, x: 0.3, y: 0.3, from: 8, to: 18 }]);
  advance(f, snapshot(3.3, { objects: [] }), 0.3);
  expect(f.falls.at(-1)).toMatchObject({ from: 0, to: 8 });
  // No snapshot comes: the fallen wait with the road.
  advance(f, f.b, 0.9);
  const { t } = f;
  advance(f, f.b, 1.9);
  expect(f.t).toBeCloseTo(t);
  expect(f.falls).toHaveLength(2);
  advance(f, snapshot(0.1), 2);
  expect(f.falls).toEqual([]);
});

test('gates that went by are kept for a moment, the crossed one open', () => {
  const f = frame();
  advance(f, snapshot(3, { x: 0.2, objects: [gate(0.25, 0.8), gate(0.75, 0.8)] }), 0);
  advance(f, snapshot(3.15, { x: 0.2 }), 0.15);
  expect(f.passed).toMatchObject([
    { x: 0.25, crossed: true },
    { x: 0.75, crossed: false },
  ]);
  // Gates are dropped by the time shown before a snapshot comes: here still about 3.12, and 5 only
  // at the next call.
  advance(f, snapshot(5), 2);
  advance(f, snapshot(5.15), 2.15);
  expect(f.passed).toEqual([]);
});

test('only the far end of the road is moved: near the column everything stands where the host has it', () => {
  const field = { w: 400, h: 500 };
  for (const y of [0.24, 0.5, 0.82]) {
    expect(shownY(field, y)).toBeCloseTo(500 * y);
    expect(shownX(field, 0.1, y)).toBeCloseTo(40);
  }
  const steps = [0.02, 0.08, 0.14, 0.2, 0.2399, 0.26].map((y) => shownY(field, y));
  expect(steps).toEqual(steps.toSorted((one, other) => one - other));
  expect(shownY(field, 0.2399)).toBeCloseTo(120, 0);
  expect(shownX(field, 0.1, 0.02)).toBeGreaterThan(100);
});
