/*
 * Checks numbers behind the map's looks: a recoloured pixel, the size of a site, and which minor
 * sites drop out at a given scale. Each check calls its function directly with plain values, so no
 * canvas or loaded sheet is needed. Small helpers build the pixel or the board afresh for each
 * call.
 */
import { expect, test } from 'vitest';
import type { Tile } from '../../classic/frontier/ground/records.ts';
import type { BoardView } from '../../classic/frontier/art/world-map/canvas-state.ts';
import { noise } from '../arithmetic.ts';
import { thinned } from '../../classic/frontier/art/world-map/sites.ts';
import { recolor } from './map-sprites.ts';
import { scaleLandmark } from '../../classic/frontier/art/world-map/cells.ts';

test('only blue panels take the commander’s colour', () => {
  const painted = (...pixel: number[]) => {
    const pixels = new Uint8ClampedArray([...pixel, 255]);
    recolor(pixels, '#Ff0000');
    return [...pixels.subarray(0, 3)];
  };
  // Both blue margins are wide enough for a mix of 1. The value is 0.15 × 40 + 0.25 × 60 + 0.6 ×
  // 200 = 141, too dark for extra light, so red becomes 141 × 1.21 = 170.61, stored as 171.
  expect(painted(40, 60, 200)).toEqual([171, 0, 0]);
  // Blue 237 is below green 242 plus 12, so the pixel is skipped.
  expect(painted(85, 242, 237)).toEqual([85, 242, 237]);
  expect(painted(239, 183, 76)).toEqual([239, 183, 76]);
});

test('strategic sites grow towards the overview', () => {
  expect(scaleLandmark(100, 'city')).toBeCloseTo(114);
  expect(scaleLandmark(20, 'city')).toBeCloseTo(40.4);
  expect(scaleLandmark(10, 'core')).toBe(25);
});

test('minor sites come in as the map gets larger', () => {
  /** A lone sector whose decoration noise lies in this tenth. */
  const sector = (tenth: number, owner: string | null): [BoardView, Tile] => {
    let id = 40;
    // Tries ids from 40 upwards until the noise falls in the wanted tenth: 6 means from 0.6 to
    // just under 0.7.
    while (Math.floor(noise(371 * id + 1) * 10) !== tenth) id++;
    const tile: Tile = { id, x: id % 25, y: Math.floor(id / 25), kind: 'farm', owner, level: 1 };
    const tiles = Array.from({ length: 625 }, () => ({ owner: null }));
    return [{ season: 1, w: 25, tiles } as unknown as BoardView, tile];
  };
  const hidden = (tenth: number, owner: string | null, s: number, wall = false) =>
    thinned(...sector(tenth, owner), s, wall);
  expect(hidden(6, null, 50)).toBe(true);
  expect(hidden(6, null, 50, true)).toBe(false);
  expect(hidden(6, null, 70)).toBe(false);
  expect(hidden(8, null, 50)).toBe(false);
  expect(hidden(7, null, 30, true)).toBe(true);
  expect(hidden(5, 'ann', 30)).toBe(false);
  expect(hidden(3, 'ann', 30)).toBe(true);
  // A Varrow outpost stands alone, so it always shows, but not on the smallest map.
  expect(hidden(0, 'ai', 19)).toBe(false);
  expect(hidden(0, 'ai', 18)).toBe(true);
});
