/** The painted ground. */
import type { Context } from '../../../shared/drawing/canvas.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { reachesOut, SEA, shores } from '../../../shared/drawing/shores.ts';
import { CONTINENT, firstSight } from '../../../shared/drawing/tiny-lands.ts';
import type { Area } from './mosaic.ts';

const SIZE = 500;
const PLAIN = '#73883e';
const BEACH = '#f2dcae';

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

export function ground(c: Context, area: Area, z: number, ratio: number, season: number, light: boolean): void {
  if (!light) {
    if (reachesOut(area)) shores(c, area, z, ratio, season);
    // Until the picture is there, the same land shows out of focus.
    return part(c, sheet('continent') ?? firstSight(CONTINENT), area, z);
  }
  c.fillStyle = SEA;
  c.fillRect(area.left * z, area.top * z, (area.right - area.left) * z, (area.bottom - area.top) * z);
  c.fillStyle = PLAIN;
  c.fillRect(0, 0, SIZE * z, SIZE * z);
  c.strokeStyle = BEACH;
  c.lineWidth = 4;
  c.strokeRect(0, 0, SIZE * z, SIZE * z);
}
