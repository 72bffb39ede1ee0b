/** The land from close by: squares of a far finer painting, loaded where the player looks. */
import type { Context } from '../../../classic/frontier/art/canvas.ts';
import { PICTURES } from '../../../classic/frontier/art/sheets.ts';
import type { Area } from './mosaic.ts';

const COUNT = 8;
/** Side of a square in map units and in pixels, and the rim that it shares with its neighbours. */
const SPAN = 500 / COUNT;
const PIXELS = 1024;
const RIM = 16;
/** Decoded, each takes 4.5 MB; what was painted needs its picture no more. */
const MOST = 16;
/** Screen pixels a map unit from which the whole continent's picture is too coarse. */
const CLOSE_FROM = 7;

const pictures = new Map<string, HTMLImageElement>();
let arrived: Area[] = [];

function pictureOf(column: number, row: number): HTMLImageElement | null {
  const key = `${column}-${row}`;
  let image = pictures.get(key);
  if (image) {
    // The latest used stand last.
    pictures.delete(key);
    pictures.set(key, image);
  } else {
    image = new Image();
    image.decoding = 'async';
    image.src = `${PICTURES}land/${key}.webp`;
    const area = { left: column * SPAN, top: row * SPAN, right: (column + 1) * SPAN, bottom: (row + 1) * SPAN };
    image.decode().then(
      () => arrived.push(area),
      // The coarse picture below stays.
      () => {},
    );
    pictures.set(key, image);
    if (pictures.size > MOST) pictures.delete(pictures.keys().next().value!);
  }
  return image.complete && image.naturalWidth ? image : null;
}

/** Where finer land has arrived since the last call. */
export function takeArrivals(): Area[] {
  const areas = arrived;
  arrived = [];
  return areas;
}

/** Paints what is there over the coarse land; `ratio` is the screen's pixels a CSS pixel. */
export function closeLand(c: Context, area: Area, z: number, ratio: number): void {
  if (z * ratio < CLOSE_FROM) return;
  const k = PIXELS / SPAN;
  // Neighbours overlap a little, so that no seam shows.
  const edge = 1 / (z * ratio);
  const index = (n: number): number => Math.min(COUNT - 1, Math.max(0, Math.floor(n / SPAN)));
  for (let row = index(area.top); row <= index(area.bottom); row++)
    for (let column = index(area.left); column <= index(area.right); column++) {
      const [x0, y0] = [column * SPAN, row * SPAN];
      const left = Math.max(area.left, x0) - edge;
      const top = Math.max(area.top, y0) - edge;
      const w = Math.min(area.right, x0 + SPAN) + edge - left;
      const h = Math.min(area.bottom, y0 + SPAN) + edge - top;
      if (w <= 2 * edge || h <= 2 * edge) continue;
      const image = pictureOf(column, row);
      if (image)
        c.drawImage(image, RIM + (left - x0) * k, RIM + (top - y0) * k, w * k, h * k, left * z, top * z, w * z, h * z);
    }
}
