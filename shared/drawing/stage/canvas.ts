/**
 * The stage of duels and games of skill. Figures are cut and lit once for their size, whatever is costly to draw is kept
 * as a picture, and a frame only stamps.
 */
import { density as densityOf } from '../density.ts';
import { GRIDS } from '../sheets.ts';
import { forgetPictures, picture, type Sheet } from './pictures.ts';

export type Context = CanvasRenderingContext2D;

export const NAVY = '#101729';
export const PLUM = '#1c1830';

/** Pixels a unit of the drawing. */
let density = 2;

interface Still {
  picture: HTMLCanvasElement;
  w: number;
  h: number;
}

/** A figure cut for a size: itself, its shadow, itself in white, and how far below its top its feet are. */
interface Figure extends Still {
  shade: HTMLCanvasElement;
  white: HTMLCanvasElement;
  foot: number;
}

const layers = new Map<string, HTMLCanvasElement>();
const stills = new Map<string, Still>();
const figures = new Map<string, Figure>();
/** Numbers change all the time; more stills than this are old ones. */
const MOST_STILLS = 600;

/** Starts a frame; pictures prepared for another density are outdated. */
export function prepare(pixels: number): void {
  if (pixels === density) return;
  density = pixels;
  forgetDrawings();
}

/**
 * Starts a frame on a canvas that fills its place on the page, in the page's pixels; nothing while it has no size. The
 * whole canvas must be painted.
 */
export function fill(canvas: HTMLCanvasElement): { c: Context; w: number; h: number } | null {
  const { clientWidth: w, clientHeight: h } = canvas;
  if (!w || !h) return null;
  const ratio = densityOf();
  const [width, height] = [Math.round(w * ratio), Math.round(h * ratio)];
  if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  const c = canvas.getContext('2d', { alpha: false })!;
  prepare(ratio);
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.imageSmoothingQuality = 'low';
  return { c, w, h };
}

export function forgetDrawings(): void {
  layers.clear();
  stills.clear();
  figures.clear();
}

/** A closed game leaves no picture behind. */
export function strike(): void {
  forgetDrawings();
  forgetPictures();
}

/** A canvas of so many units, to be drawn on in units. */
function surface(w: number, h: number, pixels = density): Context {
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.ceil(w * pixels));
  canvas.height = Math.max(1, Math.ceil(h * pixels));
  const c = canvas.getContext('2d')!;
  c.scale(pixels, pixels);
  c.imageSmoothingQuality = 'high';
  return c;
}

/** What doesn't move, painted once for its size. */
export function layer(name: string, w: number, h: number, draw: (c: Context) => void): HTMLCanvasElement {
  const key = `${name} ${Math.round(w)} ${Math.round(h)}`;
  const known = layers.get(key);
  if (known) return known;
  const c = surface(w, h);
  draw(c);
  layers.set(key, c.canvas);
  return c.canvas;
}

/** A drawing that comes back often; its origin is its middle. */
export function still(key: string, w: number, h: number, draw: (c: Context) => void): Still {
  const known = stills.get(key);
  if (known) return known;
  if (stills.size > MOST_STILLS) stills.clear();
  const c = surface(w, h);
  c.translate(w / 2, h / 2);
  draw(c);
  const made = { picture: c.canvas, w: c.canvas.width / density, h: c.canvas.height / density };
  stills.set(key, made);
  return made;
}

/** A still that was made before. */
export const known = (key: string): Still | undefined => stills.get(key);

/** `k` times as large as it was drawn. */
export const lay = (c: Context, s: Still, x: number, y: number, k = 1): void =>
  c.drawImage(s.picture, x - (s.w * k) / 2, y - (s.h * k) / 2, s.w * k, s.h * k);

// Figures ------------------------------------------------------------------------------------------------------------

/** How much of its cell's height an ordinary figure fills, so that sizes are those of figures. */
const BODY: Partial<Record<Sheet, number>> = {
  giants: 0.9,
  mobs: 0.62,
  'paragon-rear': 0.76,
  titans: 0.7,
  units: 0.53,
  vanguard: 0.76,
};

/** The light of a scene, from the left. */
export interface Light {
  /** Over the whole figure. */
  tint?: string;
  /** Colour and strength of the lit edge. */
  edge: string;
  strength: number;
  /** How far shadows lie to the right, and how flat and dark they are. */
  slant: number;
  flat: number;
  shadow: number;
}

const SUN: Light = { edge: '#fff4d8', strength: 0.6, slant: 0.7, flat: 0.2, shadow: 0.32 };
let light = SUN;

/** Light is part of a scene: every game sets its own before its first figure. */
export function setLight(change: Partial<Light>): void {
  light = { ...SUN, ...change };
  figures.clear();
}

const PROBE = 48;

/** The lowest row of a picture that holds something, as a share of its height. */
function footOf(image: HTMLCanvasElement): number {
  const probe = surface(PROBE, PROBE, 1);
  probe.drawImage(image, 0, 0, PROBE, PROBE);
  const { data } = probe.getImageData(0, 0, PROBE, PROBE);
  let last = data.length - 1;
  while (last > 0 && data[last]! <= 60) last -= 4;
  return (Math.floor(last / 4 / PROBE) + 1) / PROBE;
}

function cut(sheet: Sheet, cell: number, height: number, flip: boolean): Figure | null {
  const key = `${sheet} ${cell} ${Math.round(height)} ${flip}`;
  const ready = figures.get(key);
  if (ready) return ready;
  const image = picture(sheet);
  if (!image) return null;
  const [columns, rows] = GRIDS[sheet];
  const [w, h] = [image.width / columns, image.height / rows];
  const sh = height / (BODY[sheet] ?? 1);
  const sw = (sh * w) / h;
  // Mirrored here, so that the light still comes from the left.
  const place = (c: Context): void => {
    c.save();
    if (flip) c.transform(-1, 0, 0, 1, sw, 0);
    c.drawImage(image, (cell % columns) * w + 1, Math.floor(cell / columns) * h + 1, w - 2, h - 2, 0, 0, sw, sh);
    c.restore();
  };
  const silhouette = (color: string, blur = 0): HTMLCanvasElement => {
    const c = surface(sw, sh);
    if (blur) c.filter = `blur(${blur * density}px)`;
    place(c);
    c.filter = 'none';
    c.globalCompositeOperation = 'source-in';
    c.fillStyle = color;
    c.fillRect(0, 0, sw, sh);
    return c.canvas;
  };
  const body = surface(sw, sh);
  place(body);
  body.globalCompositeOperation = 'source-atop';
  if (light.tint) {
    body.fillStyle = light.tint;
    body.fillRect(0, 0, sw, sh);
  }
  // The lit edge is the silhouette less itself, moved away from the sun.
  const edge = surface(sw, sh);
  edge.drawImage(silhouette(light.edge), 0, 0, sw, sh);
  edge.globalCompositeOperation = 'destination-out';
  const step = Math.max(0.8, height * 0.018);
  edge.drawImage(silhouette('#000', 0.6), step, step * 0.7, sw, sh);
  body.globalAlpha = light.strength;
  body.drawImage(edge.canvas, 0, 0, sw, sh);
  const made: Figure = {
    picture: body.canvas,
    shade: silhouette(PLUM, 1.2),
    white: silhouette('#fffbe8'),
    w: sw,
    h: sh,
    foot: footOf(body.canvas) * sh,
  };
  figures.set(key, made);
  return made;
}

/** Cuts figures before they appear, looking either way, so that no frame of the game has to. */
export function rehearse(sheet: Sheet, cells: number[], height: number): void {
  for (const cell of cells) for (const flip of [false, true]) cut(sheet, cell, height, flip);
}

export interface Pose {
  /** Looks to the left. */
  flip?: boolean;
  /** Leans, in radians. */
  tilt?: number;
  /** Turns white after a hit, 0 to 1. */
  flash?: number;
  /** Height above the ground. */
  lift?: number;
  alpha?: number;
  /** Strength of the shadow; 0 for a passing copy. */
  shadow?: number;
}

/** A standing figure with its feet at a point; the height is the figure's own. */
export function figure(
  c: Context,
  sheet: Sheet,
  cell: number,
  x: number,
  y: number,
  height: number,
  { flip = false, tilt = 0, flash = 0, lift = 0, alpha = 1, shadow = 1 }: Pose = {},
): void {
  const s = cut(sheet, cell, height, flip);
  if (!s) return;
  c.save();
  const full = c.globalAlpha * alpha;
  c.globalAlpha = full;
  if (shadow) {
    soft(c, x, y + height * 0.01, height * 0.34, height * 0.1, PLUM, 0.5 * shadow);
    c.save();
    c.globalAlpha = light.shadow * full * shadow;
    c.transform(1, 0, -light.slant, light.flat, x + lift * light.slant, y - lift * light.flat);
    c.drawImage(s.shade, -s.w / 2, -s.foot, s.w, s.h);
    c.restore();
  }
  c.translate(x, y - lift);
  if (tilt) c.rotate(tilt);
  c.drawImage(s.picture, -s.w / 2, -s.foot, s.w, s.h);
  if (flash) {
    c.globalAlpha = flash * full;
    c.drawImage(s.white, -s.w / 2, -s.foot, s.w, s.h);
  }
  c.restore();
}

/** A cell in a square round a point: things, vehicles, signs. `cut` is the size it is prepared in when sizes change. */
export function thing(
  c: Context,
  sheet: Sheet,
  cell: number,
  x: number,
  y: number,
  size: number,
  { turn = 0, alpha = 1, cutAt = size }: { turn?: number; alpha?: number; cutAt?: number } = {},
): void {
  const key = `${sheet} ${cell} ${Math.round(cutAt)}`;
  const image = picture(sheet);
  if (!image) return;
  const [columns, rows] = GRIDS[sheet];
  const [w, h] = [image.width / columns, image.height / rows];
  const k = cutAt / Math.max(w, h);
  const [left, top] = [(cell % columns) * w + 1, Math.floor(cell / columns) * h + 1];
  const piece = still(key, w * k, h * k, (q) =>
    q.drawImage(image, left, top, w - 2, h - 2, (-w * k) / 2, (-h * k) / 2, w * k, h * k),
  );
  const scale = size / cutAt;
  const [pw, ph] = [piece.w * scale, piece.h * scale];
  const before = c.globalAlpha;
  c.globalAlpha = before * alpha;
  if (turn) {
    c.save();
    c.translate(x, y);
    c.rotate(turn);
    c.drawImage(piece.picture, -pw / 2, -ph / 2, pw, ph);
    c.restore();
  } else c.drawImage(piece.picture, x - pw / 2, y - ph / 2, pw, ph);
  c.globalAlpha = before;
}

// Light --------------------------------------------------------------------------------------------------------------

const SPOT = 64;

/** A soft spot that covers: shadows, dust, smoke. */
export function soft(
  c: Context,
  x: number,
  y: number,
  rx: number,
  ry: number,
  color: string,
  alpha = 1,
  hard = false,
): void {
  const spot = still(`spot ${color} ${hard}`, SPOT / density, SPOT / density, (q) => {
    const r = SPOT / density / 2;
    const g = q.createRadialGradient(0, 0, 0, 0, 0, r);
    g.addColorStop(0, color);
    g.addColorStop(hard ? 0.55 : 0.28, color + (hard ? 'c0' : '80'));
    g.addColorStop(1, `${color}00`);
    q.fillStyle = g;
    q.fillRect(-r, -r, 2 * r, 2 * r);
  });
  const before = c.globalAlpha;
  c.globalAlpha = before * alpha;
  c.drawImage(spot.picture, x - rx, y - ry, 2 * rx, 2 * ry);
  c.globalAlpha = before;
}

/** A soft spot that shines. */
export function gleam(c: Context, x: number, y: number, r: number, color: string, alpha = 1, flat = 1): void {
  const before = c.globalCompositeOperation;
  c.globalCompositeOperation = 'lighter';
  soft(c, x, y, r, r * flat, color, alpha);
  c.globalCompositeOperation = before;
}

/** A warm corner and a darker frame: painted into a place once. */
export function mood(
  c: Context,
  w: number,
  h: number,
  { from = '#ffdf9a', x = 0, y = 0, reach = 0.9, alpha = 0.45, frame = '#1a1440', dark = 0.5 } = {},
): void {
  c.save();
  c.globalCompositeOperation = 'soft-light';
  const warm = c.createRadialGradient(x * w, y * h, 0, x * w, y * h, reach * Math.hypot(w, h));
  warm.addColorStop(0, from);
  warm.addColorStop(1, `${from}00`);
  c.globalAlpha = alpha;
  c.fillStyle = warm;
  c.fillRect(0, 0, w, h);
  c.globalCompositeOperation = 'multiply';
  c.globalAlpha = dark;
  const rim = c.createRadialGradient(w / 2, h / 2, Math.min(w, h) * 0.42, w / 2, h * 0.52, Math.hypot(w, h) * 0.62);
  rim.addColorStop(0, '#fff');
  rim.addColorStop(1, frame);
  c.fillStyle = rim;
  c.fillRect(0, 0, w, h);
  c.restore();
}

/** Pixels across the picture of all shafts: stretched, it is soft in every browser, also where canvases have no filter. */
const SHAFTS = 40;

/** Shafts of light from the upper left: painted into a place once. */
export function shafts(c: Context, w: number, h: number, color = '#fff2c0', alpha = 0.16): void {
  const small = surface(w, h, SHAFTS / w);
  small.globalCompositeOperation = 'lighter';
  for (let i = 0; i < 5; i++) {
    const x = -w * 0.25 + i * w * 0.26;
    const wide = w * (0.05 + 0.05 * ((i * 7) % 3));
    const g = small.createLinearGradient(0, 0, 0, h * 0.85);
    g.addColorStop(0, color);
    g.addColorStop(1, `${color}00`);
    small.globalAlpha = alpha * (0.5 + 0.25 * ((i * 5) % 3));
    small.fillStyle = g;
    small.beginPath();
    small.moveTo(x, 0);
    small.lineTo(x + wide, 0);
    small.lineTo(x + wide * 2.4 + 0.5 * h, h);
    small.lineTo(x + 0.5 * h, h);
    small.fill();
  }
  c.save();
  c.globalCompositeOperation = 'lighter';
  c.imageSmoothingQuality = 'high';
  c.drawImage(small.canvas, 0, 0, w, (small.canvas.height * w) / SHAFTS);
  c.restore();
}

/** Fills a place with a picture without distorting it, its middle in the middle. */
export function cover(c: Context, name: string, w: number, h: number, fallback: string): void {
  const image = picture(name);
  c.fillStyle = fallback;
  c.fillRect(0, 0, w, h);
  if (!image) return;
  const k = Math.max(w / image.width, h / image.height);
  const [pw, ph] = [image.width * k, image.height * k];
  c.drawImage(image, (w - pw) / 2, (h - ph) / 2, pw, ph);
}
