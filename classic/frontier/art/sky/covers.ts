/**
 * What the seasons and the night add to a sheet: the snow that lies on its pictures, and what shines of them in the dark. Both
 * are small sheets of the same grid, drawn from the same models, so that they fit to the pixel.
 */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { type Grid, GRIDS, loadPicture } from '../../../../shared/drawing/sheets.ts';

type Kind = 'snow' | 'glow';

/** Shades of snow from its thin edge to its top. */
const [THIN, DEEP] = [
  [170, 194, 236],
  [253, 254, 255],
];
const FULL = 225;
const RETRY = 4000;

const covers = new Map<string, HTMLCanvasElement | null>();
let wanted = false;

/** Covers may be fetched from now on: the first screen stands. */
export function wantCovers(): void {
  wanted = true;
}

/** Files know no transparency, which would make them three times as large: how bright a pixel is tells how much lies there. */
function settle(c: Context): void {
  const { width, height } = c.canvas;
  const picture = c.getImageData(0, 0, width, height);
  const { data } = picture;
  for (let i = 0; i < data.length; i += 4) {
    const depth = Math.min(1, data[i]! / FULL);
    for (let k = 0; k < 3; k++) data[i + k] = THIN[k]! + (DEEP[k]! - THIN[k]!) * depth;
    data[i + 3] = data[i + 3]! && 255 * Math.min(1, 1.2 * depth);
  }
  c.putImageData(picture, 0, 0);
}

/** A cover once it can be drawn, else null; asking starts the load. `trim` is its last touch. */
export function cover(kind: Kind, id: string, trim?: (c: Context) => HTMLCanvasElement): HTMLCanvasElement | null {
  const name = `${kind}/${id}`;
  const known = covers.get(name);
  if (known !== undefined || !wanted) return known ?? null;
  covers.set(name, null);
  loadPicture(name)
    .then((picture) => {
      const c = offscreen(picture.width, picture.height);
      c.drawImage(picture, 0, 0);
      picture.close();
      if (kind === 'snow') settle(c);
      covers.set(name, trim ? trim(c) : c.canvas);
    })
    .catch(() => setTimeout(() => covers.delete(name), RETRY));
  return null;
}

/** Lays the cover of one cell where `sprite` has drawn the cell itself. */
export function coverCell(
  c: Context,
  kind: Kind,
  id: Grid,
  index: number,
  x: number,
  y: number,
  w: number,
  h = w,
): void {
  const art = cover(kind, id);
  if (!art) return;
  const [columns, rows] = GRIDS[id];
  const [width, height] = [art.width / columns, art.height / rows];
  // Fine scaling of an off-screen picture is dear.
  c.imageSmoothingQuality = 'low';
  c.drawImage(
    art,
    (index % columns) * width,
    Math.floor(index / columns) * height,
    width,
    height,
    x - w / 2,
    y - h / 2,
    w,
    h,
  );
  c.imageSmoothingQuality = 'high';
}
