/** The painted ground. */
import type { Context } from '../../../shared/drawing/canvas.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { CONTINENT, firstSight } from '../../../shared/drawing/tiny-lands.ts';
import type { Area } from './mosaic.ts';

const SIZE = 500;
const PLAIN = '#73883e';
const SEA = '#17335e';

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

/** Units from the map's edge over which the land beyond sinks into mist. */
const MIST = 46;

/** Beyond its edges the land goes on as its own reflection, and soon lies in mist. */
function beyond(c: Context, image: ImageBitmap | HTMLCanvasElement, area: Area, z: number): void {
  for (let j = -1; j <= 1; j++)
    for (let i = -1; i <= 1; i++) {
      if (!i && !j) continue;
      const [x, y] = [i * SIZE, j * SIZE];
      if (x >= area.right || y >= area.bottom || x + SIZE <= area.left || y + SIZE <= area.top) continue;
      c.save();
      c.translate((i ? x + SIZE : x) * z, (j ? y + SIZE : y) * z);
      c.scale(i ? -1 : 1, j ? -1 : 1);
      c.drawImage(image, 0, 0, SIZE * z, SIZE * z);
      c.restore();
    }
  const mist = (fade: CanvasGradient, x: number, y: number): void => {
    fade.addColorStop(0, '#17335e58');
    fade.addColorStop(0.4, '#17335ec0');
    fade.addColorStop(1, '#17335efa');
    c.fillStyle = fade;
    c.fillRect(x * z, y * z, SIZE * z, SIZE * z);
  };
  for (const [near, far] of [
    [0, -MIST],
    [SIZE, SIZE + MIST],
  ] as const) {
    const side = near ? SIZE : -SIZE;
    mist(c.createLinearGradient(near * z, 0, far * z, 0), side, 0);
    mist(c.createLinearGradient(0, near * z, 0, far * z), 0, side);
    // The corners sink in every direction alike.
    for (const x of [0, SIZE])
      mist(c.createRadialGradient(x * z, near * z, 0, x * z, near * z, MIST * z), x || -SIZE, side);
  }
}

export function ground(c: Context, area: Area, z: number, light: boolean): void {
  c.fillStyle = SEA;
  c.fillRect(area.left * z, area.top * z, (area.right - area.left) * z, (area.bottom - area.top) * z);
  // Until the picture is there, the same land shows out of focus.
  const image = light ? null : (sheet('continent') ?? firstSight(CONTINENT));
  const outside = area.left < 0 || area.top < 0 || area.right > SIZE || area.bottom > SIZE;
  if (outside && image) beyond(c, image, area, z);
  if (image) part(c, image, area, z);
  else {
    c.fillStyle = PLAIN;
    c.fillRect(0, 0, SIZE * z, SIZE * z);
  }
  if (!outside) return;
  c.strokeStyle = '#f2dcae';
  c.lineWidth = 3;
  c.strokeRect(0, 0, SIZE * z, SIZE * z);
}
