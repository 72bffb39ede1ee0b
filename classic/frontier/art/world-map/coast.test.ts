/*
 * Checks the coast on 120 boards of varying size and wetness, all derived from the seed so that a
 * failure can be repeated. Each board's shore is cut into capes, whose lines become short steps
 * that are searched for crossings and gaps.
 */
import { expect, test } from 'vitest';
import { noise } from '../../../../shared/arithmetic.ts';
import { capes, type Point, shore } from './coast.ts';

/** Land and water as chance has it: islands and bays of `size` sectors, a share of them wet. */
const chance = (seed: number, size: number, share: number) => (x: number, y: number) =>
  noise(seed + Math.floor(x / size) + 91 * Math.floor(y / size)) < share;

/**
 * Two steps cross when each has its ends strictly on opposite sides of the other. A shared end
 * gives 0, so consecutive steps do not count.
 */
const crossing = ([ax, ay]: Point, [bx, by]: Point, [cx, cy]: Point, [dx, dy]: Point): boolean => {
  const side = (px: number, py: number, qx: number, qy: number, rx: number, ry: number) =>
    Math.sign((qx - px) * (ry - py) - (qy - py) * (rx - px));
  return (
    side(ax, ay, bx, by, cx, cy) * side(ax, ay, bx, by, dx, dy) < 0 &&
    side(cx, cy, dx, dy, ax, ay) * side(cx, cy, dx, dy, bx, by) < 0
  );
};

/**
 * Compares only where the steps start, a cheap filter before `crossing`.
 */
const near = ([[x, y]]: [Point, Point], [[u, f]]: [Point, Point]): boolean =>
  Math.abs(x - u) < 2 && Math.abs(y - f) < 2;

test('the coast of any board is whole: it ends nowhere in the sea, and crosses neither itself nor another one', () => {
  let pieces = 0;
  for (let seed = 0; seed < 120; seed++) {
    const [w, h] = [12 + (seed % 4) * 7, 14 + (seed % 5) * 5];
    const points = shore(w, h, chance(100 * seed, 0.4 + (seed % 7), (seed % 10) / 9));
    const found = capes(points);
    pieces += found.length;
    const steps: [Point, Point][] = [];
    for (const { line, round } of found) {
      // A round coast has no ends; any other must begin and end strictly inside the board.
      const ends = round ? [] : [line[0]!, line.at(-1)!];
      for (const [x, y] of ends) expect(x > 0 && y > 0 && x < w && y < h, `board ${seed}: ${x} ${y}`).toBe(true);
      // Starting at 0, a round line also gets the step from its last point to its first.
      for (let i = round ? 0 : 1; i < line.length; i++) steps.push([line.at(i - 1)!, line[i]!]);
    }
    const tangled = steps.find((a, i) => steps.some((b, k) => k > i && near(a, b) && crossing(...a, ...b)));
    expect(tangled, `board ${seed}`).toBeUndefined();
    const gap = steps.find(([[x, y], [u, f]]) => Math.hypot(u - x, f - y) > 1.2);
    expect(gap, `board ${seed}`).toBeUndefined();
    // Nowhere does land stand out of the shallow water.
    expect(points.every(({ wet, out, sea }) => wet || out <= sea)).toBe(true);
  }
  // Without enough capes the checks above would pass on nothing.
  expect(pieces).toBeGreaterThan(200);
});
