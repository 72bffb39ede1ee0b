/*
 * Checks how taps and camera moves on a canvas become cells, pans and ids, and how a free plot is
 * chosen. beginView keeps a view under the canvas object and the other canvas calls look it up
 * there, so tests make their own canvas and share no state. A changed camera reaches the
 * projection only through another beginView. Taps are client points, 10 and 20 more than the
 * canvas pixels in which hits and badges are recorded.
 */
import { expect, test } from 'vitest';
import {
  addHit,
  beginView,
  buildingAt,
  cityHarvestAt,
  cityPan,
  cityPoint,
  cityShortcutAt,
  cityZoom,
  limitCityPan,
  nearestPlot,
  project,
} from './grid.ts';

/**
 * With the default bars 740 pixels of height remain, so the width decides both scales: 400 / 2200
 * for fit, 400 / 700 for normal.
 */
const W = 400;
const H = 800;
/** A canvas that lies 10 pixels right of and 20 below the page's corner. */
const canvas = () => ({ getBoundingClientRect: () => ({ left: 10, top: 20 }) }) as HTMLCanvasElement;
const camera = (zoom = 1, panX = 0, panY = 0) => ({ zoom, panX, panY });

test('before its first paint a canvas answers neutrally', () => {
  const el = canvas();
  // A pan far out of bounds, so that any clamping would show.
  const cam = camera(2, 9000, 9000);
  limitCityPan(el, cam);
  cityZoom(el, cam, 1, 50, 50, true);
  expect(cam).toEqual(camera(2, 9000, 9000));
  expect(cityPoint(el, 0, 0)).toEqual({ x: 15, y: 15 });
  expect(cityPan(el, 3, 4)).toEqual({ panX: 0, panY: 0 });
  expect([buildingAt(el, 0, 0), cityHarvestAt(el, 0, 0), cityShortcutAt(el, 0, 0)]).toEqual([
    null,
    undefined,
    undefined,
  ]);
});

test.each([
  [0.32, 'fit', 1],
  [1, 'normal', 1],
  [undefined, 'normal', 1],
  [0, 'normal', 1],
  [3, 'normal', 2.5],
] as const)('zoom %s paints at the %s scale × %s', (zoom, scale, factor) => {
  const { projection } = beginView(canvas(), W, H, { zoom });
  expect(projection.s).toBeCloseTo(projection[scale] * factor, 10);
});

test('insets of 0 are 0, absent ones are 0 and 60, and some room is always left', () => {
  expect(beginView(canvas(), W, H, { top: 0, bottom: 0 }).projection.y).toBe(400);
  expect(beginView(canvas(), W, H, {}).projection).toMatchObject({ y: 370, offset: 30 });
  // Only 20 pixels would remain, so the least room of 90 takes over.
  expect(beginView(canvas(), W, 100, { bottom: 80 }).projection.normal).toBeCloseTo(90 / 720, 10);
});

test('the paint clamps its own copy of the pan; the camera waits for its own limit', () => {
  const el = canvas();
  const cam = camera(1, 5000, -5000);
  const { x, y, s } = beginView(el, W, H, cam).projection;
  expect([x, y]).toEqual([200 + 1030 * s, 370 - 675 * s]);
  limitCityPan(el, cam);
  expect(cam).toEqual(camera(1, 1030 * s, -675 * s));
});

test('a pinch keeps the cell under the fingers, across the bend of the scale curve', () => {
  const el = canvas();
  const cam = camera(0.5, 30, -40);
  const finger = { x: 10 + 120, y: 20 + 300 };
  beginView(el, W, H, cam);
  const cell = cityPoint(el, finger.x, finger.y);
  cam.zoom = 1.5;
  // Needs the new zoom already in the camera and the old one as argument. The scale grows from
  // about 0.285 to 0.857, so distances from the finger triple.
  cityZoom(el, cam, 0.5, 120 - W / 2, 300 - H / 2, true);
  beginView(el, W, H, cam);
  expect(cityPoint(el, finger.x, finger.y)).toEqual(cell);
});

test('a cell can be centred and found again', () => {
  const el = canvas();
  const { projection } = beginView(el, W, H, camera());
  const pan = cityPan(el, 22, 9);
  beginView(el, W, H, { zoom: 1, ...pan });
  // The first view had no pan, so its origin is the middle of the free area.
  expect(cityPoint(el, 10 + projection.x, 20 + projection.y)).toEqual({ x: 22, y: 9 });
});

test('the nearest free plot leaves most room to others', () => {
  expect(nearestPlot({ layout: {} }, 'lab')).toEqual({ x: 15, y: 15 });
  expect(nearestPlot({ layout: { lab: { x: 15, y: 15 } } }, 'lab')).toEqual({ x: 15, y: 15 });
  // Of equally near centres the first scanned, from the top row down, stays unless a later one
  // costs others less.
  expect(nearestPlot({ layout: { hq: { x: 15, y: 15 } } }, 'lab')).toEqual({ x: 15, y: 11 });
  // Centres 2 to 26 in steps of 4 each block 3 cells around them, which covers everything up to
  // 29.
  const layout = Object.fromEntries(
    Array.from({ length: 49 }, (_, i) => [i, { x: 2 + 4 * (i % 7), y: 2 + 4 * Math.floor(i / 7) }]),
  );
  expect(nearestPlot({ layout }, 'lab')).toBeNull();
});

test('taps find badges first, then the nearest body', () => {
  const el = canvas();
  const view = beginView(el, W, H, {});
  const { x, y, s } = view.projection;
  const place = (id: string, cellX: number, cellY: number) => {
    const point = project(cellX, cellY);
    return addHit(view, id, x + s * point.x, y + s * point.y, 222 * s);
  };
  const hq = place('hq', 15, 15);
  const lab = place('lab', 17, 15);
  const at = (px: number, py: number) => buildingAt(el, px + 10, py + 20);
  // Both bodies, about 127 pixels wide, contain this point; hq is 1 pixel away, lab about 42.
  expect(at(hq.x + 1, hq.y)).toBe('hq');
  expect(at(lab.x, lab.y)).toBe('lab');
  expect(at(hq.x, hq.y - 2 * hq.w)).toBeNull();
  // addHit returns the recorded object itself, so this changes the view.
  Object.assign(lab, { labelWidth: 40, labelHeight: 26, labelX: hq.x, labelY: hq.y });
  // The badge's very corner still counts: 40 / 2 across, 26 / 2 + 2 down.
  expect(at(hq.x + 20, hq.y + 15)).toBe('lab');
  view.harvest.push({ id: 'mill', x: 50, y: 50 });
  expect([cityHarvestAt(el, 82, 70), cityHarvestAt(el, 82.1, 70)]).toEqual(['mill', undefined]);
  view.shortcuts.push({ x: 50, y: 50, width: 44, action: 'hero:nova' });
  // The reach is a rectangle, so 22 off both ways still hits.
  expect([cityShortcutAt(el, 82, 92), cityShortcutAt(el, 83, 92)]).toEqual(['hero:nova', undefined]);
});
