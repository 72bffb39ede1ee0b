/** Where the board lies on a canvas, where its marches are, and what a finger touches. */
import type { PublicMarch } from '../../engine/snapshots.ts';
import { position } from '../../events/freight/road.ts';
import type { PhoneMapCamera } from '../../phone/kit/phone.ts';
import { convoyUnitPoint } from '../../territory/convoy/path.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { type BoardView, type Box, cssSize, maps, type WorldCamera } from './canvas-state.ts';

const MAX_ZOOM = 8;
/**
 * How far the phone's controls reach into the view, CSS pixels, and their largest share of a small one. The board may
 * leave the view's edge by so much, so that each of its sectors can be seen and tapped, and no further.
 */
const CONTROLS = { sides: 72, ends: 174 };
const MOST_COVERED = 0.27;
const NOTHING = { sides: 0, ends: 0 };
/** An army's largest swerve off the straight line, in sectors, and as a share of short ways. */
const MAX_BEND = 1.6;
const BEND = 0.52;

/** A point in sector coordinates, and how much of the way lies behind it. */
interface MarchPoint {
  x: number;
  y: number;
  p: number;
}

/** A march's way: a straight line, bent sideways by (bx, by) halfway. */
export interface MarchPath {
  x: number;
  y: number;
  dx: number;
  dy: number;
  bx: number;
  by: number;
}

type Marching = Pick<PublicMarch, 'from' | 'tile' | 'kind'> &
  Partial<Pick<PublicMarch, 'army' | 'returnX' | 'returnY'>>;

/** The view's centre along one axis: a board that fits between the controls lies in the middle. */
function centre(at: number, sectors: number, s: number, size: number, controls: number): number {
  const least = (size / 2 - Math.min(controls, MOST_COVERED * size)) / s;
  return 2 * least < sectors ? clamp(at, least, sectors - least) : sectors / 2;
}

/** Resolves a requested camera; a returned one comes out unchanged. Zoom 1 shows the whole board. */
export function worldCamera(
  canvas: HTMLCanvasElement,
  v: Pick<BoardView, 'w' | 'h'>,
  cam: Partial<PhoneMapCamera> & { wall?: boolean } = {},
): WorldCamera {
  const [w, h] = cssSize(canvas);
  const zoom = clamp(cam.zoom ?? 1, 1, MAX_ZOOM);
  const s = zoom * Math.min(w / v.w, h / v.h);
  const { sides, ends } = cam.wall ? NOTHING : CONTROLS;
  const cx = centre(cam.cx ?? v.w / 2, v.w, s, w, sides);
  const cy = centre(cam.cy ?? v.h / 2, v.h, s, h, ends);
  return { x: w / 2 - cx * s, y: h / 2 - cy * s, s, w, h, cx, cy, zoom };
}

/** Names a march or battle for as long as it lasts. */
export function operationKey(order: { id: string; tile: number; army?: number; key?: string }): string {
  return order.key || `${order.id}#${order.id === 'ai' ? order.tile : (order.army ?? 0)}`;
}

/** The way of a march. Armies 0 and 2 keep to the two sides of a road, out and back alike; army 1 takes its middle. */
export function path(v: Pick<BoardView, 'tiles'>, m: Marching): MarchPath | null {
  const a = v.tiles[m.from];
  const b = v.tiles[m.tile];
  if (!a || !b) return null;
  if (m.returnX !== undefined) {
    const y = m.returnY!;
    return { x: m.returnX, y, dx: b.x + 0.5 - m.returnX, dy: b.y + 0.5 - y, bx: 0, by: 0 };
  }
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const d = Math.hypot(dx, dy) || 1;
  const side = ((m.army ?? 1) - 1) * (m.from < m.tile ? 1 : -1);
  const bend = m.kind === 'freight' ? 0 : (side * Math.min(MAX_BEND, BEND * d)) / d;
  return { x: a.x + 0.5, y: a.y + 0.5, dx, dy, bx: -dy * bend, by: dx * bend };
}

export function along(q: MarchPath, p: number): MarchPoint {
  const bend = 4 * p * (1 - p);
  return { x: q.x + q.dx * p + q.bx * bend, y: q.y + q.dy * p + q.by * bend, p };
}

/** Where a march is at a play time. */
export function marchPosition(v: BoardView, m: PublicMarch, now = v.time): MarchPoint | null {
  if (m.kind === 'freight' || m.kind === 'intercept') return position(v, m, now);
  const convoy = m.kind === 'convoy' && v.tarrowen?.convoy;
  if (convoy) return convoyUnitPoint(v, convoy, m, now);
  const q = path(v, m);
  return q && along(q, progress(m, now));
}

function progress({ kind, start, end }: PublicMarch, now: number): number {
  if (kind === 'rally' || kind === 'cityWait') return 0;
  if (kind === 'guard' || kind === 'assault') return 1;
  return clamp((now - start) / Math.max(0.001, end - start), 0, 1);
}

const within = (box: Box, x: number, y: number): boolean =>
  x >= box.x && y >= box.y && x < box.x + box.w && y < box.y + box.h;

/** A client point in CSS pixels of the canvas, which the page may show at another size. */
function localPoint(canvas: HTMLCanvasElement, g: WorldCamera, clientX: number, clientY: number): [number, number] {
  const place = canvas.getBoundingClientRect();
  return [((clientX - place.left) * g.w) / place.width, ((clientY - place.top) * g.h) / place.height];
}

/** The sector under a client point, or −1. A caption and the convoy stand for their sectors, which may be tiny. */
export function tileAt(
  canvas: HTMLCanvasElement,
  v: Pick<BoardView, 'w' | 'h'>,
  clientX: number,
  clientY: number,
  cam?: Partial<PhoneMapCamera>,
): number {
  const last = maps.get(canvas);
  const g = cam || !last ? worldCamera(canvas, v, cam) : last.camera;
  const [x, y] = localPoint(canvas, g, clientX, clientY);
  if (last && last.camera.s === g.s && last.camera.cx === g.cx && last.camera.cy === g.cy) {
    const { transit, bases } = last;
    if (transit && Math.hypot(x - transit.x, y - transit.y) <= transit.r) return transit.tile;
    const caption = bases.find((box) => within(box, x, y));
    if (caption) return caption.tile;
  }
  const i = Math.floor((x - g.x) / g.s);
  const j = Math.floor((y - g.y) / g.s);
  return i >= 0 && j >= 0 && i < v.w && j < v.h ? j * v.w + i : -1;
}

/** The key of the operation drawn under a client point. */
export function operationAt(canvas: HTMLCanvasElement, clientX: number, clientY: number): string | null {
  const last = maps.get(canvas);
  if (!last) return null;
  const [x, y] = localPoint(canvas, last.camera, clientX, clientY);
  return last.hits.find((box) => within(box, x, y))?.key ?? null;
}
