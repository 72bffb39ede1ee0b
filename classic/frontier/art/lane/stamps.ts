/**
 * Pictures and numbers of the lane, prepared once in the pixels in which they are drawn. Stamping them costs a phone a
 * tenth of scaling sheets or writing outlined text in every frame.
 */
import { clamp, type Context, glowStamp, offscreen } from '../../../../shared/drawing/canvas.ts';
import { type Grid, GRIDS, sheet } from '../../../../shared/drawing/sheets.ts';
import { stamp } from '../town/drawing.ts';
import { decorated } from '../town/life/people.ts';

/** Pixels a CSS pixel that prepared pictures have. */
let density = 2;
let scale = 1;
let breadth = 0;
let fontReady = false;

const FONT = 'Bricolage, "Segoe UI", sans-serif';
const NAVY = '#101729';

/** By sheet, then by cell and size; they go when the sheet is let go. */
let shelves = new WeakMap<ImageBitmap, Map<number, HTMLCanvasElement>>();
let cuts = new WeakMap<ImageBitmap, Map<number, Cut>>();
/** By colour, then by size. */
const faces = new Map<string, Map<number, Face>>();
/** Pictures that the lane draws itself. */
const drawings = new Map<string, HTMLCanvasElement>();

let place = -1;

/** Starts a frame; another land, scale or width, or the font's arrival, makes everything prepared outdated. */
export function prepare(pixels: number, s: number, width: number, route: number): void {
  const font = fontReady || document.fonts.check(`800 20px ${FONT}`);
  if (pixels === density && s === scale && width === breadth && route === place && font === fontReady) return;
  density = pixels;
  scale = s;
  breadth = width;
  place = route;
  fontReady = font;
  shelves = new WeakMap();
  cuts = new WeakMap();
  faces.clear();
  drawings.clear();
  lights.clear();
}

/** A surface of that many CSS pixels, to be drawn on in CSS pixels. */
function sketch(width: number, height: number): Context {
  const c = offscreen(Math.max(1, Math.ceil(width * density)), Math.max(1, Math.ceil(height * density)));
  c.scale(density, density);
  c.imageSmoothingQuality = 'high';
  return c;
}

/** Stamps something prepared in its own size, pixel on pixel: that takes half the time of any other place or size. */
export function stampExact(c: Context, art: HTMLCanvasElement, x: number, y: number): void {
  const left = Math.round(x * density) / density;
  const top = Math.round(y * density) / density;
  stamp(c, art, left, top, art.width / density, art.height / density);
}

/** Stretches something soft. Smoothing would double the price, and nobody sees its steps. */
export function spread(c: Context, art: HTMLCanvasElement, x: number, y: number, w: number, h: number): void {
  c.imageSmoothingEnabled = false;
  c.drawImage(art, x, y, w, h);
  c.imageSmoothingEnabled = true;
}

const lights = new Map<string, Map<number, HTMLCanvasElement>>();

/** Light that keeps its size, prepared in it; see `glow` of the town for one that grows. */
export function shine(c: Context, x: number, y: number, radius: number, color: string, opacity = 1): void {
  if (opacity <= 0) return;
  const size = Math.round(radius);
  let sizes = lights.get(color);
  if (!sizes) lights.set(color, (sizes = new Map()));
  let art = sizes.get(size);
  if (!art) {
    const q = sketch(2 * size, 2 * size);
    q.drawImage(glowStamp(color), 0, 0, 2 * size, 2 * size);
    sizes.set(size, (art = q.canvas));
  }
  const before = c.globalAlpha;
  c.globalAlpha = before * opacity;
  stampExact(c, art, x - size, y - size);
  c.globalAlpha = before;
}

// Figures.

/** Sheets leave different room around their figures; sizes on the road are those of the figures themselves. */
const PROBE = 48;
const VISIBLE = 40;
/** The soft end of a painted shadow. */
const FAINT = 8;
let probe: Context | undefined;

/** The part of a sheet, in its pixels, that the figure in this cell fills. */
function extent(img: ImageBitmap, left: number, top: number, w: number, h: number, least = VISIBLE): DOMRect {
  if (!probe) {
    probe = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    probe.canvas.width = probe.canvas.height = PROBE;
  }
  probe.clearRect(0, 0, PROBE, PROBE);
  probe.drawImage(img, left, top, w, h, 0, 0, PROBE, PROBE);
  const { data } = probe.getImageData(0, 0, PROBE, PROBE);
  let [x0, y0, x1, y1] = [PROBE, PROBE, 0, 0];
  for (let i = 0; i < PROBE * PROBE; i++) {
    if (data[4 * i + 3]! < least) continue;
    const x = i % PROBE;
    const y = Math.floor(i / PROBE);
    x0 = Math.min(x0, x);
    x1 = Math.max(x1, x + 1);
    y0 = Math.min(y0, y);
    y1 = Math.max(y1, y + 1);
  }
  if (x1 <= x0) return new DOMRect(left, top, w, h);
  const [kx, ky] = [w / PROBE, h / PROBE];
  return new DOMRect(left + x0 * kx, top + y0 * ky, (x1 - x0) * kx, (y1 - y0) * ky);
}

/** Cells are narrower than this many pixels. */
const WIDEST = 4096;

const PLUM = '#1c1830';
/** Over those who have fallen: nobody takes them for runners. */
const DUSTY = '#5d4a5ca8';

/** How a figure is turned: a runner leans to either side, and who has fallen lies there, flatter than he stood. */
type Pose = -2 | -1 | 0 | 1 | 2;
const TURN = { lean: 0.07, lie: 1.5, flat: 0.75 };

function turn(c: Context, pose: Pose, width: number, height: number): void {
  const lies = Math.abs(pose) === 2;
  c.translate(width / 2, lies ? height / 2 : height);
  if (lies) c.scale(1, TURN.flat);
  c.rotate(lies ? Math.sign(pose) * TURN.lie : pose * TURN.lean);
  c.translate(-width / 2, lies ? -height / 2 : -height);
}

/** A figure in the sun of the road: a dark spot under its feet, and a pale edge on its left. */
function light(c: Context, body: (to: Context) => void, width: number, height: number, foot: number): void {
  const spot = c.createRadialGradient(0, 0, 0, 0, 0, 1);
  spot.addColorStop(0, `${PLUM}90`);
  spot.addColorStop(1, `${PLUM}00`);
  c.save();
  c.translate(0.53 * width, foot - 0.015 * height);
  c.scale(0.46 * width, 0.075 * height);
  c.fillStyle = spot;
  c.fillRect(-1, -1, 2, 2);
  c.restore();
  body(c);
  const edge = sketch(width, height);
  body(edge);
  edge.globalCompositeOperation = 'source-in';
  edge.fillStyle = '#fff4d0';
  edge.fillRect(0, 0, width, height);
  edge.globalCompositeOperation = 'destination-out';
  const step = Math.max(0.7, 0.02 * height);
  edge.translate(step, 0.7 * step);
  body(edge);
  c.globalAlpha = 0.55;
  c.drawImage(edge.canvas, 0, 0, width, height);
  c.globalAlpha = 1;
}

function pictureOf(
  id: Grid | 'prestige',
  cell: number,
  width: number,
  height: number,
  grounded: boolean,
  pose: Pose,
): HTMLCanvasElement | null {
  const img = sheet(id);
  if (!img) return null;
  let shelf = shelves.get(img);
  const key = (cell * WIDEST + Math.round(width)) * 10 + 2 * (pose + 2) + Number(grounded);
  const known = shelf?.get(key);
  if (known) return known;
  if (!shelf) shelves.set(img, (shelf = new Map()));

  const c = sketch(width, height);
  if (id === 'prestige') decorated(c, cell, width / 2, height / 2, width);
  else {
    const [cols, rows] = GRIDS[id];
    const w = img.width / cols;
    const h = img.height / rows;
    const part = extent(img, (cell % cols) * w, Math.floor(cell / cols) * h, w, h);
    // A standing figure keeps some room for its shadow.
    const room = grounded ? 0.94 : 1;
    const k = Math.min(width / part.width, (room * height) / part.height);
    const left = (width - k * part.width) / 2;
    const top = grounded ? room * height - k * part.height : (height - k * part.height) / 2;
    const body = (to: Context) => {
      to.save();
      if (pose) turn(to, pose, width, height);
      to.drawImage(img, part.x, part.y, part.width, part.height, left, top, k * part.width, k * part.height);
      to.restore();
    };
    if (grounded) light(c, body, width, height, top + 0.985 * k * part.height);
    else body(c);
    if (Math.abs(pose) === 2) {
      c.globalCompositeOperation = 'source-atop';
      c.fillStyle = DUSTY;
      c.fillRect(0, 0, width, height);
    }
  }
  shelf.set(key, c.canvas);
  return c.canvas;
}

/**
 * Stamps a sheet's cell centred on (x, y); false while the sheet is on the way. `grounded` puts a shadow under its feet;
 * `prepared` is the width to prepare it in when the width itself changes from frame to frame; `pose` turns it.
 */
export function stampCell(
  c: Context,
  id: Grid | 'prestige',
  cell: number,
  x: number,
  y: number,
  width: number,
  height = width,
  grounded = false,
  prepared = width,
  pose: Pose = 0,
): boolean {
  const art = pictureOf(id, cell, prepared, (height * prepared) / width, grounded, pose);
  if (!art) return false;
  if (width === prepared) stampExact(c, art, x - width / 2, y - height / 2);
  else stamp(c, art, x - width / 2, y - height / 2, width, height);
  return true;
}

/** Things beside the road stand at this share of their cell's height, and cells are that much taller than wide. */
const FOOT = 0.8;
const UPRIGHT = 1.12;

/** A thing beside the road: the part of its cell that holds something, in shares of the thing's size from its foot. */
interface Cut {
  art: HTMLCanvasElement;
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Stamps a cell with its painted shadow, its foot at (x, y); `prepared` as for `stampCell`. */
export function roadside(
  c: Context,
  id: Grid,
  cell: number,
  x: number,
  y: number,
  size: number,
  prepared = size,
): void {
  const img = sheet(id);
  if (!img) return;
  let shelf = cuts.get(img);
  if (!shelf) cuts.set(img, (shelf = new Map()));
  const key = cell * WIDEST + Math.round(prepared);
  let cut = shelf.get(key);
  if (!cut) {
    const w = img.width / GRIDS[id][0];
    const part = extent(img, cell * w, 0, w, img.height, FAINT);
    const k = 1 / w;
    cut = {
      art: null!,
      x: (part.x - cell * w) * k - 0.5,
      y: part.y * k - FOOT * UPRIGHT,
      w: part.width * k,
      h: part.height * k,
    };
    const q = sketch(cut.w * prepared, cut.h * prepared);
    q.drawImage(img, part.x, part.y, part.width, part.height, 0, 0, cut.w * prepared, cut.h * prepared);
    cut.art = q.canvas;
    shelf.set(key, cut);
  }
  stamp(c, cut.art, x + cut.x * size, y + cut.y * size, cut.w * size, cut.h * size);
}

/** A picture that the lane draws itself, once for each name and scale. */
export function drawing(name: string, width: number, height: number, draw: (c: Context) => void): HTMLCanvasElement {
  const known = drawings.get(name);
  if (known) return known;
  const c = sketch(width, height);
  draw(c);
  drawings.set(name, c.canvas);
  return c.canvas;
}

// Numbers.

const SIGNS = '0123456789+−×÷→↑%!✓★⚡ /';

/** WebKit copies a surface of fewer pixels again for every sign. */
const KEPT = 257 * 257;

/** The signs of one size and colour, side by side. */
interface Face {
  art: HTMLCanvasElement;
  /** Left edge and width of each sign, CSS pixels, at its place in `SIGNS`. */
  left: number[];
  width: number[];
  height: number;
  margin: number;
}

function faceOf(size: number, color: string): Face {
  const key = Math.max(6, Math.round(size));
  let sizes = faces.get(color);
  const known = sizes?.get(key);
  if (known) return known;
  if (!sizes) faces.set(color, (sizes = new Map()));

  const edge = Math.max(2.5, 0.17 * key);
  const margin = Math.ceil(edge);
  const height = Math.ceil(1.3 * key + 2 * edge);
  const font = `800 ${key}px ${FONT}`;
  const ruler = offscreen(1, 1);
  ruler.font = font;
  const left: number[] = [];
  const width: number[] = [];
  let total = 0;
  for (const sign of SIGNS) {
    const advance = ruler.measureText(sign).width;
    left.push(total);
    width.push(advance);
    total += Math.ceil(advance) + 2 * margin;
  }
  const c = sketch(total, Math.max(height, KEPT / (total * density ** 2)));
  c.font = font;
  c.textBaseline = 'middle';
  c.lineJoin = 'round';
  c.lineWidth = edge;
  c.strokeStyle = NAVY;
  c.fillStyle = color;
  [...SIGNS].forEach((sign, i) => {
    const x = left[i]! + margin;
    c.strokeText(sign, x, height / 2);
    // A second, lower edge gives the digits a foot to stand on.
    c.strokeText(sign, x, height / 2 + 0.05 * key);
    c.fillText(sign, x, height / 2);
  });
  const face = { art: c.canvas, left, width, height, margin };
  sizes.set(key, face);
  return face;
}

/** The text being written, as places in `SIGNS`; room for the longest number. */
const line = new Uint8Array(40);
let length = 0;

const put = (sign: string): void => {
  for (let i = 0; i < sign.length && length < line.length; i++) line[length++] = Math.max(0, SIGNS.indexOf(sign[i]!));
};

/** Writes the digits without making a text of them. */
function putNumber(value: number): void {
  const whole = Math.max(0, Math.floor(value));
  let digit = 1;
  while (digit * 10 <= whole) digit *= 10;
  for (; digit >= 1 && length < line.length; digit /= 10) line[length++] = Math.floor(whole / digit) % 10;
}

function stampLine(c: Context, x: number, y: number, size: number, color: string, fit = Infinity): void {
  const { art, left, width, height, margin } = faceOf(size, color);
  let total = 0;
  for (let i = 0; i < length; i++) total += width[line[i]!]!;
  // A size between two prepared ones, or a box too narrow for the text.
  const k = Math.min(size / Math.max(6, Math.round(size)), fit / total);
  let at = x - (total * k) / 2;
  c.imageSmoothingQuality = 'low';
  for (let i = 0; i < length; i++) {
    const sign = line[i]!;
    const w = width[sign]! + 2 * margin;
    c.drawImage(
      art,
      left[sign]! * density,
      0,
      w * density,
      height * density,
      at - margin * k,
      y - (height * k) / 2,
      w * k,
      height * k,
    );
    at += width[sign]! * k;
  }
  c.imageSmoothingQuality = 'high';
}

/** Writes a gate's value or another text made of signs, centred on (x, y), no wider than `fit`. */
export function signs(c: Context, text: string, x: number, y: number, size: number, color: string, fit?: number): void {
  length = 0;
  put(text);
  stampLine(c, x, y, size, color, fit);
}

/** Writes a whole number behind an optional sign, centred on (x, y). */
export function number(
  c: Context,
  value: number,
  x: number,
  y: number,
  size: number,
  color: string,
  sign = '',
  end = '',
): void {
  length = 0;
  if (sign) put(sign);
  putNumber(value);
  if (end) put(end);
  stampLine(c, x, y, size, color);
}

// Bars and plates.

const BAR_EDGE = '#0c1b40';

/** A bar filled to a fraction, centred on x. */
export function gauge(
  c: Context,
  x: number,
  y: number,
  width: number,
  height: number,
  share: number,
  color: string,
): void {
  const left = x - width / 2;
  c.fillStyle = BAR_EDGE;
  c.beginPath();
  c.roundRect(left - 1.5, y - 1.5, width + 3, height + 3, height / 2 + 1.5);
  c.fill();
  const full = clamp(share, 0, 1) * width;
  if (full <= 0) return;
  c.fillStyle = color;
  c.beginPath();
  c.roundRect(left, y, Math.max(height, full), height, height / 2);
  c.fill();
}

/** An enamel plate for the column's number, centred on (x, y). */
export function plate(c: Context, x: number, y: number, width: number, height: number): void {
  c.beginPath();
  c.roundRect(x - width / 2, y - height / 2, width, height, 9);
  c.fillStyle = '#1d4189';
  c.fill();
  c.lineWidth = 2;
  c.strokeStyle = '#ffffffe0';
  c.stroke();
}
