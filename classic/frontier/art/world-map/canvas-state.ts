/** What the map remembers of each canvas between two paints: the drawn ground, and where it put what can be tapped. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { density } from '../../../../shared/drawing/density.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { PublicCommander, WallView } from '../../engine/snapshots.ts';
import type { Occupied, Palette } from '../../../../shared/drawing/map-signs.ts';
import type { Realms } from './realms.ts';
import type { RoadNetwork } from './roads.ts';

/** A seat's snapshot, or the public one that a projector shows. */
export type BoardView = WallView & { me?: PhoneSnapshot['me'] | null } & Pick<PhoneSnapshot, 'paused' | 'offline'>;

/** A camera as the map draws it, in CSS pixels of the canvas. */
export interface WorldCamera {
  /** The board's top left corner. */
  x: number;
  y: number;
  /** Pixels a sector. */
  s: number;
  w: number;
  h: number;
  /** The view's centre in sectors. */
  cx: number;
  cy: number;
  zoom: number;
}

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** A march or battle under the finger. */
export interface Hit extends Box {
  key: string;
}

/** A sector's name on the map; it also stands for its sector when tapped. */
export interface Caption extends Box {
  tile: number;
  text: string;
  color: string;
}

/** The supply convoy's vehicle; it leads to its destination. */
interface TransitMarker {
  x: number;
  y: number;
  r: number;
  tile: number;
}

/** The camera that the ground was drawn for, its margins included. */
export interface LayerFrame extends WorldCamera {
  /** Device pixels a CSS pixel. */
  dx: number;
  dy: number;
}

export interface MarkedSectors {
  /** Their sites show only because something happens there. */
  revealed: Set<number>;
  /** Cut off from their headquarters. */
  isolated: Set<number>;
  /** The seat may attack them now. */
  targets: Set<number>;
}

export interface MapCanvasState {
  /** The ground, drawn once and copied every frame. */
  layer: Context;
  /** Where the layer's corner lies on its surface, in its pixels; it goes on beyond the edges from the other side. */
  turn: { x: number; y: number };
  /** What the ground was drawn for; null when it must be drawn again. */
  key: string | null;
  frame: LayerFrame | null;
  /** Drawn before the finest land was there. */
  rough: boolean;
  /** Sectors that the ground shows as they were. */
  dirty: Set<number>;
  marked: MarkedSectors;
  /** The objective, then the way there; empty without one. */
  advice: number[];
  /** Paints since the scale changed. */
  steady: number;
  /** The snapshot and the view for which `wanted`, the key that the ground should have, was worked out. */
  snapshot: BoardView | null;
  view: string;
  wanted: string;
  camera: WorldCamera;
  /** Play time of the newest snapshot, and the animation time at which it came. */
  seen: number;
  since: number;
  /** The newest list of sectors, and what the roads depend on. */
  tiles: BoardView['tiles'];
  layout: string;
  roads: RoadNetwork | null;
  /** Who holds what; null when it must be worked out again. */
  realms: Realms | null;
  /** What they depend on besides the sectors' owners. */
  sides: string;
  /** Whether the roads know the continent's waters. */
  surveyed: boolean;
  palette: Map<string, string>;
  commanders: ReadonlyMap<string, PublicCommander>;
  /** Room taken by captions, badges and labels. */
  occupied: Occupied;
  /** Operations of the last paint: badges, then labels, then figures. */
  hits: Hit[];
  bases: Caption[];
  transit: TransitMarker | null;
}

export const maps = new WeakMap<HTMLCanvasElement, MapCanvasState>();

/** One paint, as all its parts see it. */
export interface Paint {
  c: Context;
  g: WorldCamera;
  v: BoardView;
  /** The seat; null on a projector, so that nothing private can get there. */
  me: PhoneSnapshot['me'] | null;
  palette: Palette;
  commanders: ReadonlyMap<string, PublicCommander>;
  /** Animation clock, seconds. */
  t: number;
  /** Play time. */
  now: number;
  lang: 'fr' | 'en';
  /** The season whose traces lie on the land, 0 to 3; −1 for none. */
  season: number;
  wall: boolean;
  /** The selected sector, −1 when none. */
  selected: number;
  /** Key of the followed operation. */
  follow: string | null;
  state: MapCanvasState;
}

/** Sizes that canvases without a place on the page had before they got more pixels. */
const own = new WeakMap<HTMLCanvasElement, { w: number; h: number; width: number; height: number }>();

export function cssSize(canvas: HTMLCanvasElement): [w: number, h: number] {
  const { clientWidth, clientHeight, width, height } = canvas;
  const staged = own.get(canvas);
  const kept = staged && staged.width === width && staged.height === height ? staged : null;
  return [clientWidth || kept?.w || width || 1, clientHeight || kept?.h || height || 1];
}

/** Sizes a canvas to its place on the page, clears it and lets everything be drawn in CSS pixels. */
export function stage(canvas: HTMLCanvasElement): [context: CanvasRenderingContext2D, w: number, h: number] {
  const [w, h] = cssSize(canvas);
  const ratio = density();
  const width = Math.max(1, Math.round(w * ratio));
  const height = Math.max(1, Math.round(h * ratio));
  // Setting a size reallocates the surface, even when it stays the same.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  own.set(canvas, { w, h, width, height });
  const c = canvas.getContext('2d')!;
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.clearRect(0, 0, w, h);
  c.lineJoin = c.lineCap = 'round';
  return [c, w, h];
}

export const visible = (g: Pick<WorldCamera, 'w' | 'h' | 's'>, x: number, y: number, pad = 2 * g.s): boolean =>
  x >= -pad && y >= -pad && x <= g.w + pad && y <= g.h + pad;
