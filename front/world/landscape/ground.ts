/** The painted ground. */
import type { Context } from '../../../classic/frontier/art/canvas.ts';
import { sheet } from '../../../classic/frontier/art/sheets.ts';
import type { Area } from './mosaic.ts';

const SIZE = 500;
const GRASS = '#73883e';
const SEA = '#17335e';

/** Draws a part of a picture that covers the whole map, with a little more at each side against seams. */
function part(c: Context, image: HTMLImageElement, area: Area, z: number): void {
  const k = image.naturalWidth / SIZE;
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
function beyond(c: Context, image: HTMLImageElement, area: Area, z: number): void {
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
  const mist = (x0: number, y0: number, x1: number, y1: number, x: number, y: number, w: number, h: number): void => {
    const fade = c.createLinearGradient(x0 * z, y0 * z, x1 * z, y1 * z);
    fade.addColorStop(0, '#17335ea0');
    fade.addColorStop(0.3, '#17335ed8');
    fade.addColorStop(1, '#17335efa');
    c.fillStyle = fade;
    c.fillRect(x * z, y * z, w * z, h * z);
  };
  mist(0, 0, -MIST, 0, -SIZE, -SIZE, SIZE, 3 * SIZE);
  mist(SIZE, 0, SIZE + MIST, 0, SIZE, -SIZE, SIZE, 3 * SIZE);
  mist(0, 0, 0, -MIST, 0, -SIZE, SIZE, SIZE);
  mist(0, SIZE, 0, SIZE + MIST, 0, SIZE, SIZE, SIZE);
}

export function ground(c: Context, area: Area, z: number, light: boolean): void {
  c.fillStyle = SEA;
  c.fillRect(area.left * z, area.top * z, (area.right - area.left) * z, (area.bottom - area.top) * z);
  const image = light ? null : sheet('continent');
  const outside = area.left < 0 || area.top < 0 || area.right > SIZE || area.bottom > SIZE;
  if (outside && image) beyond(c, image, area, z);
  if (image) part(c, image, area, z);
  else {
    c.fillStyle = GRASS;
    c.fillRect(0, 0, SIZE * z, SIZE * z);
  }
  if (!outside) return;
  c.strokeStyle = '#f2dcae';
  c.lineWidth = 3;
  c.strokeRect(0, 0, SIZE * z, SIZE * z);
}
