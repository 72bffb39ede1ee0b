/** The map's drawing words. */
import { glowStamp } from './canvas.ts';
import type { Context } from './canvas.ts';

export const INK = '#081223';
export const ICE = '#e6ffff';
export const GOLD = '#ffd46c';
export const CYAN = '#55f2ed';
export const RED = '#ff657c';

/** Colour by owner: every commander's own, red for the Varrow. */
export type Palette = ReadonlyMap<string, string>;

/** Texts are measured once at this size. */
const GAUGE = 20;
const MAX_TEXTS = 2000;

const TURN = 2 * Math.PI;

/** The room that a paint's captions and badges take, four numbers a box: the map asks it thousands of times a frame. */
export interface Occupied {
  edges: Float64Array;
  count: number;
}

/** Boxes closer than this disturb each other. */
const GAP = 2;

export function claim(list: Occupied, x: number, y: number, w: number, h: number): void {
  if (list.edges.length < list.count + 4) {
    const larger = new Float64Array(2 * list.edges.length);
    larger.set(list.edges);
    list.edges = larger;
  }
  list.edges[list.count++] = x - GAP;
  list.edges[list.count++] = y - GAP;
  list.edges[list.count++] = x + w + GAP;
  list.edges[list.count++] = y + h + GAP;
}

export function overlaps(list: Occupied, x: number, y: number, w: number, h: number): boolean {
  const { edges, count } = list;
  for (let i = 0; i < count; i += 4) {
    if (x < edges[i + 2]! && x + w > edges[i]! && y < edges[i + 3]! && y + h > edges[i + 1]!) return true;
  }
  return false;
}

export const font = (size: number, weight = 800): string => `${weight} ${size}px Bricolage, "Segoe UI", sans-serif`;

const widths = new Map<string, number>();

function textWidth(c: Context, text: string, size: number): number {
  let width = widths.get(text);
  if (width === undefined) {
    if (widths.size >= MAX_TEXTS) widths.clear();
    c.font = font(GAUGE);
    width = c.measureText(text).width;
    widths.set(text, width);
  }
  return (width * size) / GAUGE;
}

/** The plate of a text, as `label` draws it. */
export const labelWidth = (c: Context, text: string, size: number): number => textWidth(c, text, size) + 1.2 * size;
export const labelHeight = (size: number): number => 1.58 * size;

/** Least brightness of a text on a dark plate, of 1. */
const READABLE = 0.58;
const readable = new Map<string, string>();

/** A player's colour as it can be read on a dark plate: dark ones are raised towards white. */
export function onInk(color: string): string {
  let text = readable.get(color);
  if (text === undefined) {
    const part = (at: number) => parseInt(color.slice(at, at + 2), 16) / 255;
    const rgb = [part(1), part(3), part(5)] as const;
    const brightness = 0.2126 * rgb[0] + 0.7152 * rgb[1] + 0.0722 * rgb[2];
    const white = (READABLE - brightness) / (1 - brightness);
    text = white > 0 ? `rgb(${rgb.map((one) => Math.round(255 * (one + (1 - one) * white))).join(' ')})` : color;
    readable.set(color, text);
  }
  return text;
}

/** Text centred on (x, y), on a plate. */
export function label(c: Context, text: string, x: number, y: number, size: number, color = ICE, bar = INK): void {
  const w = labelWidth(c, text, size);
  const h = labelHeight(size);
  c.beginPath();
  c.roundRect(x - w / 2, y - h / 2, w, h, Math.min(6, 0.22 * h));
  c.fillStyle = bar;
  c.fill();
  c.font = font(size);
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.fillStyle = bar === INK ? onInk(color) : color;
  c.fillText(text, x, y);
}

export function dot(c: Context, x: number, y: number, r: number, color: string): void {
  c.beginPath();
  c.arc(x, y, r, 0, TURN);
  c.fillStyle = color;
  c.fill();
}

/** A circle's line. Closed and without round joins, it costs WebKit a fraction. */
export function ring(c: Context, x: number, y: number, r: number, color: string, width: number): void {
  const join = c.lineJoin;
  c.beginPath();
  c.arc(x, y, r, 0, TURN);
  c.closePath();
  c.lineJoin = 'miter';
  c.lineWidth = width;
  c.strokeStyle = color;
  c.stroke();
  c.lineJoin = join;
}

export function ellipse(c: Context, x: number, y: number, rx: number, ry: number, color: string): void {
  c.beginPath();
  c.ellipse(x, y, rx, ry, 0, 0, TURN);
  c.fillStyle = color;
  c.fill();
}

/** Light that fades from the centre outwards. Each colour's stamp is kept. */
export function glow(c: Context, x: number, y: number, r: number, color: string): void {
  c.drawImage(glowStamp(color), x - r, y - r, 2 * r, 2 * r);
}

/** The same path in ink and, thinner, in a colour: legible on snow and on forest. */
export function inked(c: Context, path: () => void, ink: number, color: string, width: number): void {
  c.beginPath();
  path();
  c.lineWidth = ink;
  c.strokeStyle = INK;
  c.stroke();
  c.lineWidth = width;
  c.strokeStyle = color;
  c.stroke();
}

/** Adds four corners around a place to the current path. */
function bracketsPath(c: Context, x: number, y: number, r: number): void {
  const arm = 0.52 * r;
  for (let i = -1; i <= 1; i += 2) {
    for (let j = -1; j <= 1; j += 2) {
      c.moveTo(x + i * (r - arm), y + j * r);
      c.lineTo(x + i * r, y + j * r);
      c.lineTo(x + i * r, y + j * (r - arm));
    }
  }
}

export function brackets(c: Context, x: number, y: number, r: number, color: string): void {
  inked(c, () => bracketsPath(c, x, y, r), 5, color, 3);
}

/** Makes the current path a polygon of (x, y) pairs, scaled by s around (x, y). */
export function polygon(c: Context, x: number, y: number, s: number, points: readonly number[]): void {
  c.beginPath();
  for (let i = 0; i < points.length; i += 2) c.lineTo(x + points[i]! * s, y + points[i + 1]! * s);
  c.closePath();
}

const FLAG = [0, 0, 0.56, 0.05, 0.39, 0.19, 0.55, 0.32, 0, 0.27];

/** A swallow-tailed flag; (x, y) is the top of its pole. Its fly can wave up and down by a few pixels. */
export function pennant(c: Context, x: number, y: number, s: number, color: string, wave = 0): void {
  const pole = () => {
    c.moveTo(x, y + 0.68 * s);
    c.lineTo(x, y);
  };
  inked(c, pole, Math.max(2, 0.08 * s), ICE, Math.max(1, 0.035 * s));
  c.beginPath();
  for (let i = 0; i < FLAG.length; i += 2) {
    const out = FLAG[i]!;
    c.lineTo(x + out * s, y + FLAG[i + 1]! * s + (out && wave));
  }
  c.closePath();
  c.fillStyle = color;
  c.fill();
  c.lineWidth = Math.max(1, 0.033 * s);
  c.strokeStyle = INK;
  c.stroke();
}

const SHIELD = [0, -1, 0.85, -0.67, 0.72, 0.38, 0, 1, -0.72, 0.38, -0.85, -0.67];
const SHIELD_HALF = [0, -0.72, 0.58, -0.46, 0.5, 0.26, 0, 0.7];

export function shield(c: Context, x: number, y: number, r: number, color: string): void {
  polygon(c, x, y, r, SHIELD);
  c.fillStyle = color;
  c.fill();
  c.lineWidth = Math.max(1.5, 0.16 * r);
  c.strokeStyle = INK;
  c.stroke();
  polygon(c, x, y, r, SHIELD_HALF);
  c.fillStyle = INK;
  c.fill();
}
