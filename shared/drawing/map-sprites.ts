/** The map's picture cells: where they lie in their sheets, how large sites are, and whose colours they wear. */
import { clamp } from './canvas.ts';
import type { Context } from './canvas.ts';
import { GRIDS, sheet } from './sheets.ts';
import type { Grid } from './sheets.ts';

/** The cell of `capitals` for a headquarters of this level. */
export function hqArt(level: number): number {
  if (level >= 13) return 8;
  if (level >= 8) return 7;
  return level >= 4 ? 6 : 5;
}

interface Frame {
  x: number;
  y: number;
  w: number;
  h: number;
  /** The cell's sides as shares of its longer one. */
  dx: number;
  dy: number;
}

/** Cell edges of sheets whose art overruns an even grid; only for pictures of exactly this size, or of half of it. */
const MEASURED: { readonly [Id in Grid]?: { columns: number[]; rows: number[] } } = {
  capitals: { columns: [0, 414, 840, 1254], rows: [0, 400, 831, 1254] },
  'districts-map': { columns: [0, 309, 601, 895, 1174, 1474, 1774], rows: [0, 300, 588, 887] },
  wilds: { columns: [0, 364, 710, 1064, 1448], rows: [0, 420, 740, 1086] },
};
/** In the third column of `capitals` the lowest crown rises above its row. */
const CROWN_EDGE = 810;

const sourceRects = new WeakMap<ImageBitmap, Frame[]>();

const evenEdges = (size: number, count: number): number[] =>
  Array.from({ length: count + 1 }, (_, i) => (i * size) / count);

/** The cells of a sheet, in reading order. */
function frames(id: Grid, image: ImageBitmap): Frame[] {
  const known = sourceRects.get(image);
  if (known) return known;
  const [cols, rows] = GRIDS[id];
  const { width, height } = image;
  const edges = MEASURED[id];
  const scale = edges?.columns.at(-1) === width ? 1 : 0.5;
  const measured = edges?.columns.at(-1) === width / scale && edges.rows.at(-1) === height / scale ? edges : undefined;
  const across = measured?.columns.map((x) => x * scale) ?? evenEdges(width, cols);
  const down = measured?.rows.map((y) => y * scale) ?? evenEdges(height, rows);
  const list: Frame[] = [];
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const crowned = measured && id === 'capitals' && col === 2;
      const top = crowned && row === 2 ? CROWN_EDGE * scale : down[row]!;
      const bottom = crowned && row === 1 ? CROWN_EDGE * scale : down[row + 1]!;
      // Half a pixel less on every side keeps the neighbours out of the smoothed edges.
      const left = across[col]!;
      const w = across[col + 1]! - left - 1;
      const h = bottom - top - 1;
      const longer = Math.max(w, h);
      list.push({ x: left + 0.5, y: top + 0.5, w, h, dx: w / longer, dy: h / longer });
    }
  }
  sourceRects.set(image, list);
  return list;
}

/** Draws a cell centred on (x, y), `size` long on its longer side. False without a picture. */
export function mapSprite(
  c: Context,
  id: Grid,
  index: number,
  x: number,
  y: number,
  size: number,
  flip = false,
): boolean {
  const image = sheet(id);
  if (!image) return false;
  const frame = frames(id, image)[index];
  if (!frame) return true;
  const w = size * frame.dx;
  const h = size * frame.dy;
  if (flip) mirror(c, x);
  c.drawImage(image, frame.x, frame.y, frame.w, frame.h, x - w / 2, y - h / 2, w, h);
  if (flip) mirror(c, x);
  return true;
}

/** Turns left and right around x. Twice is as before. */
function mirror(c: Context, x: number): void {
  c.translate(2 * x, 0);
  c.scale(-1, 1);
}

/** Draws a cell of the icon atlas. */
export function icon(c: Context, index: number, x: number, y: number, size: number, flip = false): boolean {
  return square(c, 'world', index, x, y, size, flip);
}

/** Draws a vehicle of the supply convoy: 0 the convoy, 1 an escort, 2 an interceptor. */
export function vehicle(c: Context, index: number, x: number, y: number, size: number, flip = false): boolean {
  return square(c, 'caravans', index, x, y, size, flip);
}

/** Draws a whole cell as a square. */
export function square(c: Context, id: Grid, index: number, x: number, y: number, size: number, flip = false): boolean {
  const image = sheet(id);
  if (!image) return false;
  const [cols, rows] = GRIDS[id];
  const w = image.width / cols;
  const h = image.height / rows;
  if (flip) mirror(c, x);
  c.drawImage(image, (index % cols) * w, Math.floor(index / cols) * h, w, h, x - size / 2, y - size / 2, size, size);
  if (flip) mirror(c, x);
  return true;
}

const HEX = /^#[\da-f]{6}$/i;
const HQ_SIZE = 320;
const UNIT_SIZE = 96;
const MAX_LIVERY = 112;
const MAX_WARDROBE = 320;

/** Cells in commanders' colours, oldest first. */
const livery = new Map<string, HTMLCanvasElement>();
/** Small cells that had to leave it: twenty owners on the march wear more than it holds, in every frame. */
const wardrobe = new Map<string, HTMLCanvasElement>();

function store(cache: Map<string, HTMLCanvasElement>, limit: number, key: string, picture: HTMLCanvasElement): void {
  if (cache.size >= limit) {
    const [oldest, old] = cache.entries().next().value!;
    cache.delete(oldest);
    if (cache === livery && old.width === UNIT_SIZE) store(wardrobe, MAX_WARDROBE, oldest, old);
  }
  cache.set(key, picture);
}

/** Draws a headquarters (of `capitals`) or a marching unit (of `columns-map`) in its owner's colour. */
export function teamSprite(
  c: Context,
  id: 'capitals' | 'columns-map',
  index: number,
  color: string,
  x: number,
  y: number,
  size: number,
  flip = false,
): boolean {
  if (!sheet(id)) return false;
  const hq = id === 'capitals';
  if (!HEX.test(color)) return mapSprite(c, id, index, x, y, size, flip);
  const key = (hq ? 'h' : 'u') + index + color;
  let picture = livery.get(key);
  if (!picture) {
    picture = wardrobe.get(key);
    if (picture) wardrobe.delete(key);
    else {
      const n = hq ? HQ_SIZE : UNIT_SIZE;
      const canvas = document.createElement('canvas');
      canvas.width = canvas.height = n;
      const paint = canvas.getContext('2d', { willReadFrequently: true })!;
      paint.imageSmoothingQuality = 'high';
      mapSprite(paint, id, index, n / 2, n / 2, n);
      const pixels = paint.getImageData(0, 0, n, n);
      recolor(pixels.data, color);
      paint.putImageData(pixels, 0, 0);
      picture = canvas;
    }
    store(livery, MAX_LIVERY, key, picture);
  }
  if (flip) mirror(c, x);
  c.drawImage(picture, x - size / 2, y - size / 2, size, size);
  if (flip) mirror(c, x);
  return true;
}

/** Gives the painted blue panels another colour. Stone, gold and cyan lights are not blue enough and stay. */
export function recolor(pixels: Uint8ClampedArray, color: string): void {
  const target = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16) / 255);
  for (let i = 0; i < pixels.length; i += 4) {
    const red = pixels[i]!;
    const green = pixels[i + 1]!;
    const blue = pixels[i + 2]!;
    if (!pixels[i + 3] || blue < red + 24 || blue < green + 12 || green < red - 12) continue;
    const mix = clamp((blue - red - 24) / 42, 0, 1) * clamp((blue - green - 12) / 38, 0, 1);
    const value = 0.15 * red + 0.25 * green + 0.6 * blue;
    const light = Math.max(0, value - 162) * 1.5;
    for (let j = 0; j < 3; j++) {
      const old = pixels[i + j]!;
      pixels[i + j] = old + (light + (value - light) * target[j]! * 1.21 - old) * mix;
    }
  }
}
