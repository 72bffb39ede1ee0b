/**
 * The ground of a road with everything low on it, painted once into a strip that joins its own beginning. x = 0 is the
 * road's middle; lengths are CSS pixels.
 */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { rand } from '../town/drawing.ts';
import { CYCLE, FAR } from './depth.ts';
import type { LaneFrame } from './frame.ts';
import { cellOf, landOf, routeOf } from './road.ts';
import { pool } from './marks.ts';
import { roadside } from './stamps.ts';
import { type Land, VERGE } from './tables.ts';

/** The road's breadth as a share of the surface, and the strip's, which fills the surface even at the horizon. */
export const ROAD = 0.83;
export const BREADTH = 1 / FAR + 0.01;
/** A frame lays the strip down in bands of this height. */
export const BAND = 8;
/** Ground is soft: more pixels a CSS pixel, or across the surface, are not seen, and still fewer of the wilds around it. */
const FINE = 1.6;
const FINEST = 850;
const WILD = 0.7;
/** The part of a road's picture that shows road alone, as shares of its width. */
const INNER = { from: 0.25, size: 0.5 };

interface Strip {
  art: HTMLCanvasElement;
  width: number;
  /** Pixels a CSS pixel. */
  fine: number;
  /** What it was made of: the road, and what grows beside it once that has come. */
  source: ImageBitmap;
  verge: ImageBitmap | null;
  route: number;
}

const strips = new WeakMap<HTMLCanvasElement, Strip>();

/** The strip under this surface, `width` wide; none before the road's picture has come. */
export function stripOf(f: LaneFrame, width = BREADTH * f.w): Strip | null {
  const { canvas } = f.c;
  const route = routeOf(f.b);
  const source = sheet(route < 0 ? 'road' : 'routes');
  const verge = sheet(landOf(f).sheet);
  if (!source) return null;
  const known = strips.get(canvas);
  const fine = Math.min(canvas.width / f.w, FINE, FINEST / f.w) * (width > BREADTH * f.w + 1 ? WILD : 1);
  const size = Math.round(width * fine);
  const tall = Math.round((CYCLE * f.h + BAND) * fine);
  if (known?.source === source && known.verge === verge && known.route === route)
    if (known.art.width === size && known.art.height === tall) return known;
  const c = offscreen(size, tall);
  c.scale(fine, fine);
  c.translate(width / 2, 0);
  paint(c, f, width, source);
  const strip = { art: c.canvas, width, fine, source, verge, route };
  strips.set(canvas, strip);
  return strip;
}

/** What all painters of one strip share. */
interface Bed {
  c: Context;
  land: Land;
  length: number;
  /** Half of the road's breadth. */
  half: number;
  s: number;
}

/** Draws something at a height of the strip, and again where it comes back at the other end. */
function place({ c, length }: Bed, y: number, reach: number, draw: () => void): void {
  for (const shift of [0, -length, length]) {
    if (y + shift < -reach || y + shift > length + BAND + reach) continue;
    c.save();
    c.translate(0, y + shift);
    draw();
    c.restore();
  }
}

/** A wave along the strip that meets itself. */
function wave(y: number, length: number, seed: number): number {
  const a = (2 * Math.PI * y) / length;
  return 0.62 * Math.sin(3 * a + seed) + 0.28 * Math.sin(8 * a + 2.3 * seed) + 0.1 * Math.sin(23 * a + 5.1 * seed);
}

/** The road's ragged edge, from its middle. */
const edgeAt = ({ length, half, s }: Bed, y: number, side: number): number =>
  half + 9 * s * wave(y, length, 3 + side) + 1.6 * s * Math.sin((134 * Math.PI * y) / length + side);

/** A line down the whole strip. */
function trace({ c, length }: Bed, xAt: (y: number) => number, width: number, color: string, alpha: number): void {
  c.beginPath();
  for (let y = -4; y <= length + BAND + 4; y += 4) c.lineTo(xAt(y), y);
  c.globalAlpha = alpha;
  c.lineWidth = width;
  c.strokeStyle = color;
  c.stroke();
  c.globalAlpha = 1;
}

/** Soft patches need few pixels: they are painted small and enlarged. */
const SOFT = 8;

function softly(bed: Bed, width: number, draw: (soft: Bed) => void): void {
  const { c, length } = bed;
  const tall = length + BAND;
  const small = offscreen(Math.ceil(width / SOFT), Math.ceil(tall / SOFT));
  small.scale(small.canvas.width / width, small.canvas.height / tall);
  small.translate(width / 2, 0);
  draw({ ...bed, c: small });
  c.drawImage(small.canvas, -width / 2, 0, width, tall);
}

function paint(c: Context, f: LaneFrame, width: number, img: ImageBitmap): void {
  const { w, h, s } = f;
  const land = landOf(f);
  const length = CYCLE * h;
  const half = (ROAD / 2) * w;
  const bed: Bed = { c, land, length, half, s };
  const [bank, light, dark] = land.bank;

  paintRoad(bed, f, img);

  // The banks close over the road's ragged edges.
  c.save();
  c.beginPath();
  for (const side of [-1, 1]) {
    c.moveTo((side * width) / 2, -4);
    for (let y = -4; y <= length + BAND + 4; y += 4) c.lineTo(side * edgeAt(bed, y, side), y);
    c.lineTo((side * width) / 2, length + BAND + 4);
    c.closePath();
  }
  c.clip();
  // A wider land begins with the same one in its middle, so that both meet without a seam.
  const core = BREADTH * w;
  const outside = (i: number): number => (i % 2 ? 1 : -1) * (core / 2 + 60 * s + rand(i + 0.11) * (width - core) * 0.5);
  const inner = Math.round((core * length) / 2600);
  softly(bed, width, (soft) => {
    soft.c.fillStyle = bank;
    soft.c.fillRect(-width / 2, 0, width, length + BAND);
    for (let i = 0; i < (width * length) / 2600; i++) {
      const x = i < inner ? (rand(i) - 0.5) * core : outside(i);
      const size = (14 + 40 * rand(i + 0.3)) * s;
      const color = i % 2 ? light : dark;
      place(soft, rand(i + 0.7) * length, size, () => pool(soft.c, x, 0, 1.5 * size, size, color, 0.4));
    }
  });
  c.restore();

  // The bank drops to the road: a lit edge above a dark step.
  for (const side of [-1, 1])
    for (const [out, thick, color, alpha] of [
      [-2.5, 7, land.step, 0.5],
      [0, 3.5, land.step, 0.95],
      [2.4, 2.4, land.rim, 0.9],
    ] as const)
      trace(bed, (y) => side * (edgeAt(bed, y, side) + out * s), thick * s, color, alpha);

  // Tufts and stones, far ones first, thickest along the road's edge.
  const count = Math.round((58 * h) / (450 * s));
  for (let i = 0; i < count; i++) {
    const y = ((i + 0.6 * rand(i + 0.2)) / count) * length;
    const side = i % 2 ? 1 : -1;
    const x = side * (edgeAt(bed, y, side) + 5 * s + rand(i + 0.5) ** 2 * (core / 2 - half));
    const size = (34 + 22 * rand(i + 0.9)) * s;
    place(bed, y, size, () => roadside(c, land.sheet, i % 5 < 3 ? VERGE.tuft : VERGE.stones, x, 0, size, 50 * s));
  }
}

/** The road itself: the sheet's own, then what wheels, feet and weather have left on it. */
function paintRoad(bed: Bed, f: LaneFrame, img: ImageBitmap): void {
  const { c, land, length, half, s } = bed;
  const { w } = f;
  const cell = cellOf(img, routeOf(f.b));
  const [from, size] = [cell.x + INNER.from * cell.width, INNER.size * cell.width];
  // Enlarged stones are blurred ones: half of the picture is its own average, and sharp slabs come on top.
  const mean = offscreen(3, 6);
  mean.imageSmoothingQuality = 'high';
  mean.drawImage(img, from, cell.y, size, cell.height, 0, 0, 3, 6);
  for (let j = 0; j < 3; j++) {
    c.save();
    c.translate(0, (j * length) / 2);
    // Every other copy is mirrored, so that their edges meet.
    if (j % 2) c.transform(1, 0, 0, -1, 0, length / 2);
    c.drawImage(mean.canvas, 0, 0, 3, 6, -1.04 * half, 0, 2.08 * half, length / 2 + 0.5);
    c.globalAlpha = 0.5;
    c.drawImage(img, from, cell.y, size, cell.height, -1.04 * half, 0, 2.08 * half, length / 2 + 0.5);
    c.restore();
  }

  // Broad light and dark, so that the way never looks like a wall.
  softly(bed, w, (soft) => {
    for (let i = 0; i < 46; i++) {
      const reach = (34 + 60 * rand(i + 50)) * s;
      const x = (rand(i + 60) - 0.5) * 2 * half;
      const [color, alpha] = i % 2 ? ([land.light, 0.2] as const) : ([land.step, 0.13] as const);
      place(soft, rand(i + 70) * length, reach, () => pool(soft.c, x, 0, 1.6 * reach, 0.7 * reach, color, alpha));
    }
  });
  // Two pairs of wheel tracks.
  for (const [middle, seed] of [
    [-0.36, 1],
    [0.4, 4],
  ] as const)
    for (const rut of [-13, 13])
      for (const [dx, color, alpha, thick] of [
        [0, land.step, 0.13, 9],
        [-1.5, land.step, 0.2, 3.4],
        [3.6, land.light, 0.4, 1.6],
      ] as const) {
        const xAt = (y: number): number => middle * half + (rut + dx) * s + 9 * s * wave(y, length, seed);
        trace(bed, xAt, thick * s, color, alpha);
      }
  for (let i = 0; i < 7; i++) {
    const x = (rand(i + 5.5) - 0.5) * 1.6 * half;
    const r = (15 + 15 * rand(i + 8)) * s;
    place(bed, ((i + 0.5 * rand(i + 3)) / 7) * length, r, () => hollow(c, x, r, land));
  }
  slabs(bed);
  pebbles(bed);
}

/** A hollow with something in it that shines. */
function hollow(c: Context, x: number, r: number, { pool: [deep, shine], step, rim }: Land): void {
  const water = c.createLinearGradient(0, -0.5 * r, 0, 0.5 * r);
  water.addColorStop(0, deep);
  water.addColorStop(1, shine);
  for (const [k, dy, fill, alpha] of [
    [1.22, 0.4, step, 0.16],
    [1.08, -1, step, 0.42],
    [1.05, 1.2, rim, 0.5],
    [1, 0, water, 0.85],
  ] as const) {
    c.beginPath();
    for (let i = 0; i < 40; i++) {
      const a = (i / 40) * 2 * Math.PI;
      const far = r * k * (1 + 0.13 * Math.sin(2 * a + x) + 0.1 * Math.sin(3 * a + 2 * x));
      c.lineTo(x + 1.6 * far * Math.cos(a), dy + 0.5 * far * Math.sin(a));
    }
    c.globalAlpha = alpha;
    c.fillStyle = fill;
    c.fill();
  }
  c.globalAlpha = 0.75;
  c.strokeStyle = shine;
  c.lineWidth = 0.09 * r;
  c.lineCap = 'round';
  c.beginPath();
  for (const [dx, dy, reach] of [
    [-0.3, 0.02, 0.5],
    [0.5, -0.16, 0.26],
    [0.2, 0.22, 0.3],
  ] as const) {
    c.moveTo(x + (dx - reach) * r, dy * r);
    c.lineTo(x + (dx + reach) * r, dy * r);
  }
  c.stroke();
}

/** Flat stones, three of a kind together, worn by many feet. */
function slabs(bed: Bed): void {
  const { c, half, length, s, land } = bed;
  for (let i = 0; i < 44; i++) {
    const group = Math.floor(i / 3);
    const x = (rand(group + 31) - 0.5) * 1.8 * half + (rand(i + 0.4) - 0.5) * 46 * s;
    const y = ((group + 0.8 * rand(group + 12)) / 15) * length + (rand(i + 9) - 0.5) * 30 * s;
    const r = (5 + 11 * rand(i + 0.1) ** 2) * s;
    place(bed, y, r, () => {
      for (const [dy, color, alpha] of [
        [1.8, land.step, 0.34],
        [0, land.light, 0.3],
        [-0.5, land.light, 0.12],
      ] as const) {
        c.beginPath();
        for (let n = 0; n < 9; n++) {
          const a = (n / 9) * 2 * Math.PI + i;
          const far = r * (0.8 + 0.34 * rand(n + 9 * i));
          c.lineTo(x + 1.15 * far * Math.cos(a), dy * s + 0.6 * far * Math.sin(a));
        }
        c.globalAlpha = alpha;
        c.fillStyle = color;
        c.fill();
      }
    });
  }
}

function pebbles({ c, half, length, s, land }: Bed): void {
  for (let j = 0; j < (half * length) / 700; j++) {
    const x = (2 * rand(j + 0.6) - 1) * half;
    const y = rand(j + 0.75) * length;
    const size = (0.7 + ((7 * j) % 5) * 0.42 + (j % 23 ? 0 : 2.4)) * s;
    c.globalAlpha = 0.26;
    c.fillStyle = land.step;
    c.fillRect(x + 0.7 * size, y + 0.5 * size, 1.8 * size, 0.9 * size);
    c.globalAlpha = 0.5;
    c.fillStyle = land.light;
    c.fillRect(x, y, 1.7 * size, size);
  }
  c.globalAlpha = 1;
}
