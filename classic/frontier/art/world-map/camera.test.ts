/*
 * Checks how the map camera clamps a view, finds the sector under a finger and places marches on
 * their ways. The cases draw on one board of 25 × 25 sectors and a default march from (5, 5) to
 * (15, 5) between 90 and 110 s, of which each case overrides what it needs.
 */
import { expect, test } from 'vitest';
import type { PublicMarch } from '../../engine/snapshots.ts';
import { along, marchPosition, operationKey, path, tileAt, worldCamera } from './camera.ts';
import type { BoardView } from './canvas-state.ts';
import { blindCanvas } from './fixture.ts';

const SIDE = 25;
/**
 * Ids run row by row and equal the index, since `path` looks tiles up by id and `tileAt` returns y
 * × width + x.
 */
const tiles = Array.from({ length: SIDE * SIDE }, (_, id) => ({ id, x: id % SIDE, y: Math.floor(id / SIDE) }));
const board = { w: SIDE, h: SIDE, tiles, marches: [], time: 100 } as unknown as BoardView;
const at = (x: number, y: number) => y * SIDE + x;
const march = (more: Partial<PublicMarch>) =>
  ({ id: 'ann', kind: 'attack', from: at(5, 5), tile: at(15, 5), start: 90, end: 110, ...more }) as PublicMarch;

test('a camera keeps what it returned, and shows the sea only where controls may lie', () => {
  const canvas = blindCanvas(390, 844);
  const inland = { zoom: 3, cx: 9.5, cy: 14.5 };
  expect(worldCamera(canvas, board, inland)).toMatchObject({ ...inland, w: 390, h: 844, s: (3 * 390) / SIDE });
  // Zoom stops at 8, so a sector takes 8 × 390 / 25 = 124.8 pixels, and the centre is pulled back
  // until 72 pixels of sea show at the left and 174 at the bottom.
  const corner = worldCamera(canvas, board, { zoom: 40, cx: -90, cy: 1e9 });
  expect(corner.x).toBeCloseTo(72);
  expect(corner.y + SIDE * corner.s).toBeCloseTo(844 - 174);
  expect(worldCamera(canvas, board, corner)).toEqual(corner);
  // A projector has no controls.
  expect(worldCamera(canvas, board, { zoom: 3, cx: 0, cy: 0, wall: true }).y).toBeCloseTo(0);
});

test('a board that fits between the controls lies in the middle', () => {
  const small = worldCamera(blindCanvas(390, 844), board, { zoom: 1, cx: 3, cy: 3 });
  // The board's 390 pixels are fewer than the 844 − 2 × 174 = 496 between the controls, so the
  // requested 3 is ignored.
  expect(small.cy).toBe(12.5);
  expect(small.y).toBeCloseTo((844 - 390) / 2);
});

test('a finger finds its sector on a canvas of any size, and nothing beyond the board', () => {
  const canvas = blindCanvas(500, 500);
  // The page shows the canvas at half its size, so client distances double: 249 becomes 498, which
  // at 20 pixels a sector lies in column 24.
  canvas.getBoundingClientRect = () => ({ left: 100, top: 20, width: 250, height: 250 }) as DOMRect;
  expect(tileAt(canvas, board, 101, 21)).toBe(0);
  expect(tileAt(canvas, board, 349, 269)).toBe(at(24, 24));
  expect(tileAt(canvas, board, 99, 21)).toBe(-1);
  expect(tileAt(canvas, board, 101, 271)).toBe(-1);
  expect(tileAt(canvas, board, 225, 145, { zoom: 5, cx: 3.5, cy: 7.5 })).toBe(at(3, 7));
});

test('armies keep to their own side of a road, out and back', () => {
  const middle = (more: Partial<PublicMarch>) => along(path(board, march(more))!, 0.5);
  const home = { from: at(15, 5), tile: at(5, 5) };
  expect(middle({ army: 1 })).toMatchObject({ x: 10.5, y: 5.5 });
  const left = middle({ army: 0 }).y;
  // A share of 0.52 × 10 sectors would be 5.2, so the cap of 1.6 applies.
  expect(Math.abs(left - 5.5)).toBeCloseTo(1.6);
  expect(middle({ army: 2 }).y).toBeCloseTo(11 - left);
  // Homeward both the direction and the sign taken from the order of the ids flip, so the swerve
  // stays on the same side, at y = 3.9.
  expect(middle({ army: 0, ...home }).y).toBeCloseTo(left);
  // Short roads bend less; a recalled column and trucks go straight.
  expect(Math.abs(middle({ army: 0, tile: at(7, 5) }).y - 5.5)).toBeCloseTo(1.04);
  expect(middle({ army: 0, kind: 'freight' }).y).toBe(5.5);
  // Halfway between the turning point (3, 9.5) and the target's centre (15.5, 5.5).
  expect(middle({ army: 0, kind: 'return', returnX: 3, returnY: 9.5 })).toMatchObject({ x: 9.25, y: 7.5 });
});

// The march lasts 20 s, so 95 s is a quarter of the way: 5.5 + 10 × 0.25 = 8. Guards and assaults
// stand at the target and rallies and waits at the start, whatever the time.
test.each([
  ['attack', 100, 10.5],
  ['attack', 500, 15.5],
  ['rally', 100, 5.5],
  ['cityWait', 100, 5.5],
  ['guard', 91, 15.5],
  ['assault', 91, 15.5],
  ['freight', 95, 8],
] as const)('%s at %i s', (kind, now, x) => {
  expect(marchPosition(board, march({ kind, army: 1 }), now)!.x).toBeCloseTo(x);
});

test('an order keeps its name', () => {
  // Orders of 'ai' are told apart by tile; for other ids the tile plays no part, and a missing
  // army counts as 0.
  expect(operationKey({ id: 'ai', tile: 40 })).toBe('ai#40');
  expect(operationKey({ id: 'ann', tile: 40, army: 2 })).toBe('ann#2');
  expect(operationKey({ id: 'ann', tile: 40 })).toBe('ann#0');
  expect(operationKey({ id: 'ann', tile: 40, army: 2, key: 'x' })).toBe('x');
});
