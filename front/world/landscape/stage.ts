/** What all parts of the map's moving half share. */
import type { Context } from '../../../shared/drawing/canvas.ts';
import type { HitBox, Label } from './labels.ts';
import type { Scene } from './scene.ts';

/** Something that lies over the map, in CSS pixels of its canvas. */
export interface Plate {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export interface Frame {
  /** Size of the canvas in CSS pixels. */
  width: number;
  height: number;
  /** CSS pixels a map unit. */
  z: number;
  /** Device pixels a CSS pixel, at most 2. */
  ratio: number;
  /** No name is written under them. */
  plates?: readonly Plate[];
  /** What a sheet covers at the right and at the foot, CSS pixels: the view may go that much further. */
  covered?: { right: number; bottom: number };
}

/** What all parts of the overlay draw with. */
export interface Stage extends Frame {
  c: Context;
  scene: Scene;
  /** Map units to CSS pixels. */
  X(x: number): number;
  Y(y: number): number;
  /** The server's time, Unix milliseconds. */
  clock: number;
  /** Seconds for everything that swings; 0 when nothing may move. */
  t: number;
  calm: boolean;
  light: boolean;
  hits: HitBox[];
  labels: Label[];
}

export const NAVY = '#101729';
/** Countdowns and pulses wait for this scale. */
export const DETAILS_FROM = 3;

export function ellipse(
  c: Context,
  x: number,
  y: number,
  a: number,
  b: number,
  fill: string | null,
  line?: string,
  width = 1,
): void {
  c.beginPath();
  c.ellipse(x, y, Math.max(0, a), Math.max(0, b), 0, 0, 7);
  if (fill) {
    c.fillStyle = fill;
    c.fill();
  }
  if (line) {
    c.lineWidth = width;
    c.strokeStyle = line;
    c.stroke();
  }
}

/** A ring on the ground that stands out from any land. */
export function groundRing(c: Context, x: number, y: number, a: number, b: number, color: string, width = 2.4): void {
  ellipse(c, x, y, a, b, `${color}2e`, `${NAVY}80`, width + 2.2);
  ellipse(c, x, y, a, b, null, color, width);
}

/** A ring round what stands on the ground, which hides its far side. */
export function hoop(c: Context, x: number, y: number, size: number, color: string): void {
  c.lineCap = 'round';
  c.beginPath();
  c.ellipse(x, y + 0.16 * size, 0.58 * size, 0.33 * size, 0, -0.1 * Math.PI, 1.1 * Math.PI);
  c.lineWidth = 5;
  c.strokeStyle = `${NAVY}90`;
  c.stroke();
  c.lineWidth = 2.6;
  c.strokeStyle = color;
  c.stroke();
}

/** Whether a point lies near the canvas. */
export const near = ({ width, height }: Frame, x: number, y: number, dx: number, dy = dx): boolean =>
  x > -dx && x < width + dx && y > -dy && y < height + dy;
