import { expect, test } from 'vitest';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { advance, newFrame } from './frame.ts';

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
  advance(f, snapshot(0.1, { count: 40 }), 0.45);
  expect(f).toMatchObject({ delta: 0, changed: -2, turn: 0 });
});

test('the column glides to its place and stays on the road', () => {
  const f = frame();
  advance(f, snapshot(1, { x: 0.5 }), 0);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.15);
  expect(f.x).toBeCloseTo(200);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.18);
  expect(f.x).toBeGreaterThan(40);
  expect(f.turn).toBeLessThan(0);
  advance(f, snapshot(1.15, { x: 0.02 }), 0.25);
  expect(f.x).toBeCloseTo(36);
});
