/** The painted ground. */
import { surroundings } from '../../../classic/frontier/art/world-map/surroundings.ts';
import type { Context } from '../../../shared/drawing/canvas.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { CONTINENT, firstSight } from '../../../shared/drawing/tiny-lands.ts';
import type { Area } from './mosaic.ts';

const SIZE = 500;
const PLAIN = '#73883e';
const SEA = '#1d86ad';

/** Draws a part of a picture that covers the whole map, with a little more at each side against seams. */
function part(c: Context, image: ImageBitmap | HTMLCanvasElement, area: Area, z: number): void {
  const k = image.width / SIZE;
  const edge = 1.5 / k;
  const left = Math.max(0, area.left - edge);
  const top = Math.max(0, area.top - edge);
  const right = Math.min(SIZE, area.right + edge);
  const bottom = Math.min(SIZE, area.bottom + edge);
  if (right <= left || bottom <= top) return;
  const [w, h] = [right - left, bottom - top];
  c.drawImage(image, left * k, top * k, w * k, h * k, left * z, top * z, w * z, h * z);
}

/** The city front's map has the same land, and so the same coast; it counts in square sectors. */
const COAST_SECTOR = 20;
const COAST = { w: SIZE / COAST_SECTOR, h: SIZE / COAST_SECTOR };

/** Beyond its edges the land runs on to a coast, and the sea to the clouds. */
function beyond(
  c: Context,
  image: ImageBitmap | HTMLCanvasElement,
  area: Area,
  z: number,
  ratio: number,
  season: number,
): void {
  const [x, y] = [area.left * z, area.top * z];
  c.save();
  c.translate(x, y);
  const place = { x: -x, y: -y, s: COAST_SECTOR * z, w: area.right * z - x, h: area.bottom * z - y };
  surroundings(c, place, COAST, image, [], season, ratio);
  c.restore();
}

export function ground(c: Context, area: Area, z: number, ratio: number, season: number, light: boolean): void {
  c.fillStyle = SEA;
  c.fillRect(area.left * z, area.top * z, (area.right - area.left) * z, (area.bottom - area.top) * z);
  // Until the picture is there, the same land shows out of focus.
  const image = light ? null : (sheet('continent') ?? firstSight(CONTINENT));
  const outside = area.left < 0 || area.top < 0 || area.right > SIZE || area.bottom > SIZE;
  if (outside && image) beyond(c, image, area, z, ratio, season);
  if (image) part(c, image, area, z);
  else {
    c.fillStyle = PLAIN;
    c.fillRect(0, 0, SIZE * z, SIZE * z);
  }
}
