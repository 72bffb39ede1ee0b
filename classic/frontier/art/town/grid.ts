/**
 * The town's grid, the projection onto the canvas and the way back. Every paint leaves its camera and what it drew with
 * its canvas; taps and camera moves are answered from there.
 */
import type { Plot } from '../../numbers/town-plots.ts';
import type { CityCamera } from '../../phone/kit/phone.ts';
import type { TownLayout } from '../../progression/urban/rules.ts';
import { FOOTPRINT, GRID_MAX, GRID_MIN } from '../../progression/urban/tables.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';

/** Cells a side, walls and all; a cell's key is x + 31 y. */
export const GRID = 31;
/** The middle of the grid, where the projection has its origin. */
const CENTRE = 15;

const MIN_ZOOM = 0.32;
const MAX_ZOOM = 2.5;
/** The pan's bounds, in world units. */
const PAN_X = 1030;
const PAN_Y = 675;
/** Town and free area of the overview (fit) and of the close view (normal), in world units. */
const FIT = { w: 2200, h: 1450 };
const NORMAL = { w: 700, h: 720 };
const LEAST_ROOM = 90;
const BUBBLE_REACH = 22;

/** A point in world units: CSS pixels at scale 1. */
export interface WorldPoint {
  x: number;
  y: number;
}

/** The camera of a canvas's last paint, in CSS pixels. */
export interface CityProjection {
  /** Size of the canvas. */
  w: number;
  h: number;
  /** Where the middle of the grid lies. */
  x: number;
  y: number;
  /** Pixels a world unit. */
  s: number;
  /** The scales at zoom 0.32 (the whole citadel) and at zoom 1. */
  fit: number;
  normal: number;
  /** How far the middle of the free area lies above that of the canvas. */
  offset: number;
}

/** A part of the town, in world units. */
export interface WorldRect {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** What a canvas shows of the town, and `margin` CSS pixels around it. */
export const shown = ({ w, h, x, y, s }: CityProjection, margin = 0): WorldRect => ({
  left: (-margin - x) / s,
  top: (-margin - y) / s,
  right: (w + margin - x) / s,
  bottom: (h + margin - y) / s,
});

/** Something that can be tapped: its body, and its badge's rectangle while `labelWidth` is above 0. */
export interface CityHit {
  id: string;
  x: number;
  y: number;
  w: number;
  labelWidth: number;
  labelHeight: number;
  labelX: number;
  labelY: number;
}

export interface HarvestSpot extends WorldPoint {
  /** The building that has something to harvest. */
  id: string;
}

export interface CityShortcut extends WorldPoint {
  width: number;
  /** "hero:" and an id. */
  action: string;
}

/** What a canvas showed last; replaced by every paint. */
export interface CityView {
  projection: CityProjection;
  /** The scale is that of the paint before: no zoom is under way. */
  resting: boolean;
  /** The town has not been shown yet. */
  opening: boolean;
  /** Monotonic ms until which plots' pictures may be drawn in this paint; the others show older ones. */
  deadline: number;
  /** Some plots have none yet. */
  unfinished: boolean;
  hits: CityHit[];
  harvest: HarvestSpot[];
  shortcuts: CityShortcut[];
}

/** What the camera reads of the paint options. */
export interface CityFrame extends Partial<CityCamera> {
  /** CSS pixels that bars cover; 0 and 60 when absent. */
  top?: number;
  bottom?: number;
}

const views = new WeakMap<HTMLCanvasElement, CityView>();

export const cellKey = (x: number, y: number): number => x + GRID * y;

/** A cell's place in world units. */
export const project = (x: number, y: number): WorldPoint => ({ x: 32 * (x - y), y: 20 * (x + y - 2 * CENTRE) });

/** Two plots with these centres would overlap. */
export const overlap = (a: Plot, b: Plot): boolean =>
  Math.abs(a.x - b.x) < FOOTPRINT && Math.abs(a.y - b.y) < FOOTPRINT;

export const cityScale = (fit: number, normal: number, zoom: number): number =>
  zoom < 1 ? fit + ((normal - fit) * (zoom - MIN_ZOOM)) / (1 - MIN_ZOOM) : normal * zoom;

/** Solves the camera of a new paint and starts its record of what can be tapped. */
export function beginView(canvas: HTMLCanvasElement, w: number, h: number, frame: CityFrame): CityView {
  const top = frame.top ?? 0;
  const room = Math.max(LEAST_ROOM, h - top - (frame.bottom ?? 60));
  const fit = Math.min(w / FIT.w, room / FIT.h);
  const normal = Math.min(w / NORMAL.w, room / NORMAL.h);
  const s = cityScale(fit, normal, clamp(frame.zoom || 1, MIN_ZOOM, MAX_ZOOM));
  const middle = top + room / 2;
  const projection = {
    w,
    h,
    x: w / 2 + clamp(frame.panX ?? 0, -PAN_X * s, PAN_X * s),
    y: middle + clamp(frame.panY ?? 0, -PAN_Y * s, PAN_Y * s),
    s,
    fit,
    normal,
    offset: h / 2 - middle,
  };
  const resting = views.get(canvas)?.projection.s === s;
  const view: CityView = {
    projection,
    resting,
    opening: false,
    deadline: Infinity,
    unfinished: false,
    hits: [],
    harvest: [],
    shortcuts: [],
  };
  views.set(canvas, view);
  return view;
}

/** The last paint's view, if there was one. */
export const lastView = (canvas: HTMLCanvasElement): CityView | undefined => views.get(canvas);

/** Records something that can be tapped by its body; a badge may add its rectangle. */
export function addHit(view: CityView, id: string, x: number, y: number, w: number): CityHit {
  const hit = { id, x, y, w, labelWidth: 0, labelHeight: 0, labelX: 0, labelY: 0 };
  view.hits.push(hit);
  return hit;
}

/** The same for what stands on a plot, in world units. */
export function addPlotHit(view: CityView, { id, x, y }: WorldPoint & { id: string }): CityHit {
  const { x: ox, y: oy, s } = view.projection;
  return addHit(view, id, ox + x * s, oy + s * (y - 38), 222 * s);
}

/** A client point in CSS pixels of the canvas. */
function pointer(canvas: HTMLCanvasElement, clientX: number, clientY: number): WorldPoint {
  const box = canvas.getBoundingClientRect();
  return { x: clientX - box.left, y: clientY - box.top };
}

/** The cell under a client point; it may lie outside the grid. */
export function cityPoint(canvas: HTMLCanvasElement, clientX: number, clientY: number): Plot {
  const projection = views.get(canvas)?.projection;
  if (!projection) return { x: CENTRE, y: CENTRE };
  const p = pointer(canvas, clientX, clientY);
  const a = (p.x - projection.x) / projection.s / 32;
  const b = (p.y - projection.y) / projection.s / 20;
  return { x: Math.round(CENTRE + (a + b) / 2), y: Math.round(CENTRE + (b - a) / 2) };
}

/** Keeps the pan within the town, for the camera's zoom. */
export function limitCityPan(canvas: HTMLCanvasElement, cam: CityCamera): void {
  const projection = views.get(canvas)?.projection;
  if (!projection) return;
  const s = cityScale(projection.fit, projection.normal, cam.zoom);
  cam.panX = clamp(cam.panX, -PAN_X * s, PAN_X * s);
  cam.panY = clamp(cam.panY, -PAN_Y * s, PAN_Y * s);
}

/**
 * Scales the pan after the zoom changed from `old`, so that the point (x, y), counted from the canvas's centre, stays
 * where it is. A pointer's y is measured from there; the pan from the middle of the free area.
 */
export function cityZoom(
  canvas: HTMLCanvasElement,
  cam: CityCamera,
  old: number,
  x: number,
  y: number,
  pointer: boolean,
): void {
  const projection = views.get(canvas)?.projection;
  if (!projection) return;
  const { fit, normal, offset } = projection;
  const ratio = cityScale(fit, normal, cam.zoom) / cityScale(fit, normal, old);
  const anchor = pointer ? y + offset : y;
  cam.panX = x + (cam.panX - x) * ratio;
  cam.panY = anchor + (cam.panY - anchor) * ratio;
}

/** The pan that shows a cell in the middle of the free area, at the last paint's scale. */
export function cityPan(canvas: HTMLCanvasElement, x: number, y: number): Pick<CityCamera, 'panX' | 'panY'> {
  const projection = views.get(canvas)?.projection;
  if (!projection) return { panX: 0, panY: 0 };
  const point = project(x, y);
  return { panX: -projection.s * point.x, panY: -projection.s * point.y };
}

/** By cell key, 1 where the plot's centre may not stand for another plot's sake. */
export function plotMask(town: { layout?: TownLayout }, id: string): Uint8Array {
  const mask = new Uint8Array(GRID * GRID);
  const reach = FOOTPRINT - 1;
  for (const other in town.layout) {
    if (other === id) continue;
    const plot = town.layout[other]!;
    for (let y = Math.max(GRID_MIN, plot.y - reach); y <= Math.min(GRID_MAX, plot.y + reach); y++) {
      for (let x = Math.max(GRID_MIN, plot.x - reach); x <= Math.min(GRID_MAX, plot.x + reach); x++) {
        mask[cellKey(x, y)] = 1;
      }
    }
  }
  return mask;
}

/** Free centres that a plot would take from others, its own included. */
function lostCentres(mask: Uint8Array, x: number, y: number): number {
  const reach = FOOTPRINT - 1;
  let lost = 0;
  for (let v = Math.max(GRID_MIN, y - reach); v <= Math.min(GRID_MAX, y + reach); v++) {
    for (let u = Math.max(GRID_MIN, x - reach); u <= Math.min(GRID_MAX, x + reach); u++) {
      if (!mask[cellKey(u, v)]) lost++;
    }
  }
  return lost;
}

/** The free plot nearest to a point; of equally near ones, that which leaves most room for others. */
export function nearestPlot(town: { layout?: TownLayout }, id: string, x = CENTRE, y = CENTRE): Plot | null {
  const mask = plotMask(town, id);
  let best: Plot | null = null;
  let nearest = Infinity;
  let least = Infinity;
  for (let cy = GRID_MIN; cy <= GRID_MAX; cy++) {
    for (let cx = GRID_MIN; cx <= GRID_MAX; cx++) {
      const distance = (cx - x) ** 2 + (cy - y) ** 2;
      if (distance > nearest || mask[cellKey(cx, cy)]) continue;
      const lost = lostCentres(mask, cx, cy);
      if (distance === nearest && lost >= least) continue;
      best = { x: cx, y: cy };
      nearest = distance;
      least = lost;
    }
  }
  return best;
}

/** The building, landmark, "astrolabe" or "out" and district under a client point. Badges come before bodies. */
export function buildingAt(canvas: HTMLCanvasElement, clientX: number, clientY: number): string | null {
  const hits = views.get(canvas)?.hits;
  if (!hits) return null;
  const p = pointer(canvas, clientX, clientY);
  const label = hits.find(
    (hit) =>
      hit.labelWidth > 0 &&
      Math.abs(p.x - hit.labelX) <= hit.labelWidth / 2 &&
      Math.abs(p.y - hit.labelY) <= hit.labelHeight / 2 + 2,
  );
  if (label) return label.id;
  let found: string | null = null;
  let nearest = Infinity;
  for (const hit of hits) {
    if (Math.abs(p.x - hit.x) >= hit.w / 2 || Math.abs(p.y - hit.y) >= 0.52 * hit.w) continue;
    const distance = Math.hypot(p.x - hit.x, p.y - hit.y);
    if (distance >= nearest) continue;
    nearest = distance;
    found = hit.id;
  }
  return found;
}

/** The producer whose harvest bubble is under a client point. */
export function cityHarvestAt(canvas: HTMLCanvasElement, clientX: number, clientY: number): string | undefined {
  const p = pointer(canvas, clientX, clientY);
  return views.get(canvas)?.harvest.find((spot) => Math.hypot(p.x - spot.x, p.y - spot.y) <= BUBBLE_REACH)?.id;
}

/** The action of the shortcut under a client point. */
export function cityShortcutAt(canvas: HTMLCanvasElement, clientX: number, clientY: number): string | undefined {
  const p = pointer(canvas, clientX, clientY);
  return views
    .get(canvas)
    ?.shortcuts.find((spot) => Math.abs(p.x - spot.x) <= spot.width / 2 && Math.abs(p.y - spot.y) <= BUBBLE_REACH)
    ?.action;
}
