/**
 * The town's drawing words: stage, picture cells, boxes, texts, glows and the noise that places all decoration. The
 * battle renderers draw with them too.
 */
import { clamp, type Context, glowStamp, offscreen } from '../../../../shared/drawing/canvas.ts';
import { density } from '../../../../shared/drawing/density.ts';
import { type Grid, GRIDS, sheet } from '../../../../shared/drawing/sheets.ts';
import { alias, glyphs } from './tables.ts';

const NAVY = '#101729';

/** Seeded noise from 0 to 1: the same at every paint. */
export function rand(n: number): number {
  const wave = Math.sin(12.9898 * n + 31) * 43758.5453;
  return wave - Math.floor(wave);
}

/** Slow at both ends of 0 to 1. */
export function easeWork(f: number): number {
  const eased = clamp(f, 0, 1);
  return eased * eased * (3 - 2 * eased);
}

/** The fraction of a cycle that has passed. */
export const loopWork = (t: number): number => t - Math.floor(t);

/**
 * Draws an off-screen picture at another size. The fine scaling that pictures from files get would halve such a one
 * again and again at every call.
 */
export function stamp(c: Context, art: HTMLCanvasElement, x: number, y: number, w: number, h: number): void {
  c.imageSmoothingQuality = 'low';
  c.drawImage(art, x, y, w, h);
  c.imageSmoothingQuality = 'high';
}

/**
 * Sizes a canvas to its place on the page, clears it and lets everything be drawn in CSS pixels, each of which has `finest`
 * of its own at most.
 */
export function stage(canvas: HTMLCanvasElement, finest = Infinity): { c: Context; w: number; h: number } {
  const place = canvas.getBoundingClientRect();
  const w = Math.max(1, place.width);
  const h = Math.max(1, place.height);
  const ratio = Math.min(density(), finest);
  const width = Math.round(w * ratio);
  const height = Math.round(h * ratio);
  // Setting a size reallocates the surface, even when it stays the same.
  if (canvas.width !== width || canvas.height !== height) {
    canvas.width = width;
    canvas.height = height;
  }
  const c = canvas.getContext('2d')!;
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.clearRect(0, 0, w, h);
  c.imageSmoothingQuality = 'high';
  return { c, w, h };
}

/** WebKit copies smaller surfaces anew at every stamp. */
const LEAST = { width: 257, height: 256 };
let halved = new WeakMap<ImageBitmap, (HTMLCanvasElement | undefined)[]>();

/** Lets go of all halved sheets; whoever draws them again halves them again. */
export function forgetSmallSheets(): void {
  halved = new WeakMap();
}

/**
 * A sheet halved so many times. A street full of people would otherwise hold the large sheet once for each of them until
 * the frame is out, which makes the browser stop and draw in between.
 */
function smallSheet(img: ImageBitmap, times: number): HTMLCanvasElement {
  let copies = halved.get(img);
  if (!copies) halved.set(img, (copies = []));
  const known = copies[times];
  if (known) return known;
  const [width, height] = [img.width / 2 ** times, img.height / 2 ** times];
  const c = offscreen(Math.max(LEAST.width, Math.ceil(width)), Math.max(LEAST.height, Math.ceil(height)));
  c.imageSmoothingQuality = 'high';
  c.drawImage(img, 0, 0, width, height);
  return (copies[times] = c.canvas);
}

/** Draws one cell of a sheet centred on (x, y); true when it was drawn. */
export function sprite(c: Context, id: Grid, index: number, x: number, y: number, w: number, h = w): true | undefined {
  const img = sheet(id);
  if (!img) return undefined;
  const [cols, rows] = GRIDS[id];
  const { a, b } = c.getTransform();
  const cell = img.width / cols;
  // A copy that is a little too small still looks sharp.
  const times = Math.min(4, Math.floor(Math.log2(cell / (w * Math.hypot(a, b))) + 0.25));
  const scale = times > 0 ? 1 / 2 ** times : 1;
  const width = cell * scale;
  const height = (img.height / rows) * scale;
  // Enlarged previews of these would show the neighbour's edge.
  const inset = id === 'village' ? 0.012 * width : 0;
  const left = (index % cols) * width + inset;
  const top = Math.floor(index / cols) * height;
  if (times > 0) {
    c.imageSmoothingQuality = 'low';
    c.drawImage(smallSheet(img, times), left, top, width - 2 * inset, height, x - w / 2, y - h / 2, w, h);
    c.imageSmoothingQuality = 'high';
  } else c.drawImage(img, left, top, width - 2 * inset, height, x - w / 2, y - h / 2, w, h);
  return true;
}

/** A box with round corners. */
export function box(
  c: Context,
  x: number,
  y: number,
  w: number,
  h: number,
  radius: number,
  color: string,
  stroke?: string,
): void {
  c.beginPath();
  c.roundRect(x, y, w, h, radius);
  c.fillStyle = color;
  c.fill();
  if (!stroke) return;
  c.lineWidth = 1.5;
  c.strokeStyle = stroke;
  c.stroke();
}

/** Heavy text centred on (x, y), outlined unless `edge` is off. */
export function lettering(
  c: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  color = '#fff',
  edge = true,
): void {
  c.font = `900 ${size}px "Segoe UI", sans-serif`;
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.lineJoin = 'round';
  if (edge) {
    c.lineWidth = Math.max(2, 0.17 * size);
    c.strokeStyle = NAVY;
    c.strokeText(text, x, y);
  }
  c.fillStyle = color;
  c.fillText(text, x, y);
}

/** Light that fades from the centre outwards. For colours from a fixed set, since each one's stamp is kept. */
export function glow(c: Context, x: number, y: number, radius: number, color: string, opacity = 1): void {
  if (radius <= 0 || opacity <= 0) return;
  const before = c.globalAlpha;
  c.globalAlpha = before * opacity;
  stamp(c, glowStamp(color), x - radius, y - radius, 2 * radius, 2 * radius);
  c.globalAlpha = before;
}

/** A rhombus on the ground; radius 2 covers exactly one plot. */
export function diamond(
  c: Context,
  x: number,
  y: number,
  radius: number,
  fill?: string | CanvasGradient,
  edge?: string,
  width = 2,
): void {
  c.beginPath();
  c.moveTo(x, y - 40 * radius);
  c.lineTo(x + 64 * radius, y);
  c.lineTo(x, y + 40 * radius);
  c.lineTo(x - 64 * radius, y);
  c.closePath();
  if (fill) {
    c.fillStyle = fill;
    c.fill();
  }
  if (!edge) return;
  c.lineWidth = width;
  c.strokeStyle = edge;
  c.stroke();
}

const outlines = new Map<string, Path2D>();

/** A building's line drawing, 16 pixels high, centred on (x, y); a star for anything without one. */
export function pictogram(c: Context, id: string, x: number, y: number, color: string): void {
  const key = Object.hasOwn(alias, id) ? alias[id]! : id;
  const outline = glyphs[Object.hasOwn(glyphs, key) ? key : 'star']!;
  let path = outlines.get(outline);
  if (!path) outlines.set(outline, (path = new Path2D(outline)));
  c.save();
  c.translate(x - 8, y - 8);
  c.lineWidth = 1.8;
  c.lineJoin = c.lineCap = 'round';
  c.strokeStyle = color;
  c.stroke(path);
  c.restore();
}

/** A timed task's progress as a thin bar. */
export function meter(
  c: Context,
  x: number,
  y: number,
  width: number,
  task: { start: number; end: number } | null | undefined,
  now: number | undefined,
  color: string,
): void {
  if (!task || now === undefined || !Number.isFinite(now) || task.end <= task.start) return;
  const f = clamp((now - task.start) / (task.end - task.start), 0, 1);
  box(c, x - 1, y - 1, width + 2, 4, 2, '#0b1224b8');
  if (f > 0) box(c, x, y, width * f, 2, 1, color);
}

/** Dust behind a marching column; `turn` is −1 to 1. Left out under reduced motion by the caller. */
export function roadDust(c: Context, x: number, y: number, s: number, t: number, turn: number, count: number): void {
  const opacity = c.globalAlpha;
  c.fillStyle = '#f8d699';
  for (let j = 0; j < Math.min(14, count); j++) {
    const f = loopWork(1.64 * t + 0.618 * j);
    const dx = (((17 * j) % 11) - 5) * 6;
    c.globalAlpha = opacity * 0.29 * (1 - f);
    c.beginPath();
    c.ellipse(
      x + (dx - 26 * turn * f) * s,
      y + (43 * f + 6 * (j % 3)) * s,
      (3 + 12 * f) * s,
      (2 + 6 * f) * s,
      0,
      0,
      2 * Math.PI,
    );
    c.fill();
  }
  c.globalAlpha = opacity;
}
