/*
 * Paints a generated board onto blind canvases and checks what the paint leaves behind: tap boxes,
 * captions, marks, the rough flag and the canvas size. One snapshot, made before the tests, serves
 * them all; those that need another board spread it into a copy. Most go through a helper that
 * hands back the canvas together with its state from `maps`, so that the camera's lookups can be
 * asked about that very paint.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { fieldArmies, freshBoard } from '../../../../tools/play/board.ts';
import { dice } from '../../../../tools/play/dice.ts';
import { citySky } from '../../../../shared/drawing/daylight.ts';
import { view } from '../../engine/snapshots.ts';
import { operationAt, operationKey, tileAt } from './camera.ts';
import { type BoardView, type Box, maps } from './canvas-state.ts';
import { blindCanvas, blindPage } from './fixture.ts';
import { drawWorld, type WorldPaintOptions } from './renderer.ts';

let board: BoardView;
beforeAll(() => {
  blindPage();
  const w = freshBoard(7);
  fieldArmies(w, dice(7));
  board = view(w, 'seat0');
});

/**
 * A new canvas for each call means that no state survives from an earlier paint. The clock stands
 * at 0 unless the options say otherwise.
 */
function paint(options: WorldPaintOptions = {}, v = board) {
  const canvas = blindCanvas(390, 844);
  drawWorld(canvas, v, { time: 0, ...options });
  return { canvas, ...maps.get(canvas)! };
}

const middle = ({ x, y, w, h }: Box): [number, number] => [x + w / 2, y + h / 2];
/**
 * Boxes that merely touch count as apart.
 */
const apart = (a: Box, b: Box) => a.x >= b.x + b.w || b.x >= a.x + a.w || a.y >= b.y + b.h || b.y >= a.y + a.h;

test('every order on the whole board can be tapped, and no caption covers another', () => {
  const { canvas, hits, bases } = paint();
  const keys = new Set([...board.marches, ...board.battles].map(operationKey));
  // Guards the comparison below: two empty sets would be equal too.
  expect(keys.size).toBeGreaterThan(30);
  expect(new Set(hits.map(({ key }) => key))).toEqual(keys);
  for (const hit of hits) expect(keys).toContain(operationAt(canvas, ...middle(hit)));
  expect(bases.length).toBeGreaterThan(10);
  bases.forEach((a, i) => bases.slice(i + 1).forEach((b) => expect(apart(a, b)).toBe(true)));
  for (const caption of bases) expect(tileAt(canvas, board, ...middle(caption))).toBe(caption.tile);
});

test('the followed order gets its badge before all others, and a larger one', () => {
  const last = board.marches.at(-1)!;
  const key = operationKey(last);
  const { x, y } = board.tiles[last.from]!;
  const close = { zoom: 8, cx: x + 0.5, cy: y + 0.5 };
  const badge = paint(close).hits.find((hit) => hit.key === key)!;
  const followed = paint({ ...close, follow: key }).hits[0]!;
  expect(followed.key).toBe(key);
  expect(followed.w).toBeGreaterThan(badge.w);
});

test('levels can be read at night', () => {
  const home = board.tiles[board.me!.home]!;
  const tiles = board.tiles.map((tile) => (tile === board.tiles[home.id + 1] ? { ...tile, level: 7 } : tile));
  const canvas = blindCanvas(390, 844);
  const c = canvas.getContext('2d')!;
  const steps: string[] = [];
  // Logs the order of drawing: texts as themselves, pictures as the blend mode in force when they
  // are drawn.
  Object.assign(c, {
    fillText: (text: string) => steps.push(text),
    drawImage: () => steps.push(c.globalCompositeOperation),
  });
  drawWorld(canvas, { ...board, tiles }, { time: 0, cx: home.x, cy: home.y, zoom: 8, sky: citySky(1, 1425) });
  expect(steps).toContain('multiply');
  // A missing '7' gives -1 and fails as well, since a 'multiply' is known to be there.
  expect(steps.indexOf('7')).toBeGreaterThan(steps.lastIndexOf('multiply'));
});

test('a projector shows nothing of the seat', () => {
  const { x: cx, y: cy } = board.tiles[board.me!.home]!;
  const texts = (wall: boolean) => paint({ zoom: 3, cx, cy, wall }).bases.map(({ text }) => text);
  expect(texts(false)).toContain('★ Élodie · 1');
  expect(texts(true)).toContain('Élodie · 1');
  const { me: _me, ...open } = board;
  const seat = paint({ wall: true });
  // The same board without its seat is the measure: whatever the projector drew from `me` would
  // tell the two apart.
  const stranger = paint({ wall: true }, open);
  expect(seat.bases).toEqual(stranger.bases);
  expect(seat.marked).toEqual(stranger.marked);
  expect(seat.advice).toEqual([]);
});

test('ground that lacks the picture of its coast is drawn again when that comes', () => {
  expect(paint({ zoom: 1 }).rough).toBe(true);
  expect(paint({ zoom: 3, cx: board.w / 2, cy: board.h / 2 }).rough).toBe(false);
});

test('sharp screens get at most twice the pixels, and a hidden canvas does not grow with every paint', () => {
  vi.stubGlobal('devicePixelRatio', 3);
  for (const [w, h] of [
    [390, 844],
    [0, 0],
  ]) {
    const canvas = Object.assign(blindCanvas(w!, h!), { width: 390, height: 844 });
    // The ratio of 3 is cut to 2, so 390 becomes 780. Without a layout size the canvas has only
    // its own width to go by; doubling that on every paint would end at 3120.
    for (let i = 0; i < 3; i++) drawWorld(canvas, board, { time: 0 });
    expect([canvas.width, canvas.height]).toEqual([780, 1688]);
  }
});
