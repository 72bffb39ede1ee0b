/** Where the painted continent shows water: sites stand on islets there, and roads become bridges. */
import { type Context, offscreen } from './canvas.ts';
import { sheet } from './sheets.ts';
import { CONTINENT, firstSight } from './tiny-lands.ts';

const SIDE = 500;
let wet: Uint8Array | undefined;
/** It was read from the picture itself, not from its first sight. */
let exact = false;

/** Of a point's eight neighbours, so many must be wet too. */
const LAKE = 4;

/** The points of a picture of land that show water. */
export function waterOn(c: Context): Uint8Array {
  const { width, height } = c.canvas;
  const { data } = c.getImageData(0, 0, width, height);
  const found = new Uint8Array(width * height);
  for (let i = 0; i < found.length; i++) {
    const [r, g, b] = [data[4 * i]!, data[4 * i + 1]!, data[4 * i + 2]!];
    // Water is far greener and bluer than red; pines are too, but dark.
    if (b > 112 && g - r > 38 && b - r > 38) found[i] = 1;
  }
  // A blue shadow under a tree is no lake.
  const around = [-width - 1, -width, 1 - width, -1, 1, width - 1, width, width + 1];
  return found.map((is, i) => (is && around.filter((step) => found[i + step]).length >= LAKE ? 1 : 0));
}

function read(): Uint8Array | undefined {
  const picture = exact ? null : sheet('continent');
  if (wet && !picture) return wet;
  exact = !!picture;
  const image = picture ?? firstSight(CONTINENT);
  const c = offscreen(SIDE, SIDE);
  c.drawImage(image, 0, 0, SIDE, SIDE);
  return (wet = waterOn(c));
}

/** Whether the picture is there. */
export const surveyed = (): boolean => {
  read();
  return exact;
};

/** Whether water lies at a point, given in shares of the continent's sides. Unknown and far waters count as land. */
export function isWet(x: number, y: number): boolean {
  const [column, row] = [Math.round(x * SIDE), Math.round(y * SIDE)];
  return column >= 0 && row >= 0 && column < SIDE && row < SIDE && wet?.[row * SIDE + column] === 1;
}
