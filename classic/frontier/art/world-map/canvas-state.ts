/** What the map remembers of each canvas between two paints: the drawn ground, and where it put what can be tapped. */
import type { PhoneSnapshot } from '../../../frames.ts';
import type { WallView } from '../../engine/snapshots.ts';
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
export interface TransitMarker {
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

export interface MapCanvasState {
  /** The ground, drawn once and copied every frame. */
  layer: HTMLCanvasElement;
  /** What the ground was drawn for; null when it must be drawn again. */
  key: string | null;
  frame: LayerFrame | null;
  camera: WorldCamera;
  /** Play time of the newest snapshot, and the animation time at which it came. */
  seen: number;
  since: number;
  /** The newest list of sectors, what of it the ground shows, and what its roads depend on. */
  tiles: BoardView['tiles'] | null;
  signature: string;
  layout: string;
  roads: RoadNetwork | null;
  /** Operations of the last paint: badges, then labels, then figures. */
  hits: Hit[];
  bases: Caption[];
  transit: TransitMarker | null;
}

export const maps = new WeakMap<HTMLCanvasElement, MapCanvasState>();

/** More pixels than that are not seen, but paid for. */
const MAX_RATIO = 2;

export const cssSize = (canvas: HTMLCanvasElement): [w: number, h: number] => [
  canvas.clientWidth || canvas.width || 1,
  canvas.clientHeight || canvas.height || 1,
];

/** Sizes a canvas to its place on the page, clears it and lets everything be drawn in CSS pixels. */
export function stage(canvas: HTMLCanvasElement): [context: CanvasRenderingContext2D, w: number, h: number] {
  const [w, h] = cssSize(canvas);
  const ratio = Math.min(globalThis.devicePixelRatio || 1, MAX_RATIO);
  const width = Math.max(1, Math.round(w * ratio));
  const height = Math.max(1, Math.round(h * ratio));
  // Setting a size reallocates the surface, even when it stays the same.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  const c = canvas.getContext('2d')!;
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.clearRect(0, 0, w, h);
  c.lineJoin = c.lineCap = 'round';
  return [c, w, h];
}
