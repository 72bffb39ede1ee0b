/** The citadel's picture and the forest in which it lies. */
import { clamp, type Context, offscreen } from '../../../../../shared/drawing/canvas.ts';
import { loadPicture } from '../../../../../shared/drawing/sheets.ts';
import { firstSight, type Tiny } from '../../../../../shared/drawing/tiny-lands.ts';
import { cover } from '../../sky/covers.ts';
import type { WorldRect } from '../grid.ts';

/**
 * The citadel's picture in world units, a little larger than it was drawn: its front walls then leave room for the street
 * behind them. Where a view leaves the inner part, the forest shows.
 */
export const CITADEL = { x: -1082, y: -694, w: 2163, h: 1352 };
const INNER = { left: -977, right: 977, top: -618, bottom: 538 };

/** The same in a few dots, for as long as the picture is on its way, and what lies around it then. */
export const DOTS: Tiny = {
  w: 56,
  palette: '98b7518db04a7ca444377a314d8a3565933dacad75beb688908e6ad2c398787f5f67a069498f846d9385c3905daa734a',
  pixels:
    'efddddedddddeedefffccccccbbggbbbbcbbccccceeddddddddddddddddddeeddedeedefcccccbbbbaghjgabbcccccccfeeddddddddddddddddddeeeddeedeefbbbbbbbaghgigjjgbccccccccfeeeefeeeddddddddddddeddeefeccbaaaaallggiiiggjjhllcccccccfdddeeffeedddddddddddddffccbaaaaaaanmiiibbaaghhnmccccccccfedeededddddddddddddeecbbaaaaaaaghgkkcbbbbaaagghhbccccccccfeddeededdddddefedffcbbbaaaaahhikicbbbbbbabaggjjhccccccccccceddddeddeeefcfccbccbbbllhgkiabbbbbbbbbbbaaghjjllcccccbccffdddddddeefccccccccclmnkkbbbbbbaabbbbbbbaagghgmlccbbbbbcfeeedeeefccccccccccggikkbbbbbaaaaaabbbbbbaaaggghgabbbbbbcfffeedffccccccccbggiiibbaaaaaaaaaabbbbbbabbbaghjhgaaabbbccfccfcccccccllggiiiaaaaaabaaaaaaaaaaaaaabbbbaghjjhllbbbbbbcccccccccclmnkiaaaaabbbbaaaaabbaaaaaaabbbbbaaghhmlbbbbbbbbccccccchhikcaaaaaaabbbbbbbbbaaaaaaaaabbbbbbaahhjgaaaabaacccccajgkiabaaaabbbbbbbbbbaaaaaaaaaaababbbbbbaghjjgaaaaacclmihikaaaaaaabbbbbbbbbbaaaaaaabbaaaaaaaaabbbaggjjhmlbbcclnikiaaaaaaaabbbbbbbbbbaaaaaaaaaaaaaaaaaaaaabaaghhnlccccigggaaaaaaaaaaabbbbbbbaaaaaaaaabbbbbbbbbbaaaaaaahhikffbbbbgjjgaaaaaaaaabbbbbbbaaaaaaaabbbbbbbbbbbbaaaaghgkfffcbbbbbahjhaaaaaaabbbbbbbaaaaaaaabbbbbbbbbbbbbaaahhifffcccbbbbbbbgjjgaaaaabaaaaaaaaaaaaaabbbbbbbbbbbbbagjgkfccccccbbbbbbbbahjhaaaabbabaaaaaaaaabbbbbbbbbbbbaaaghifccccccbbbbbbbbbbbbgjjgabbaaaaaaaaaaaaaabbbbbbbbbaaghgkcbbbbbbbbbbbbbbbbbbbbbhjglbaaaaaaaaaaaaaaaaabbbbbblghifcccbbaaaaabbbbbabbbbbbbbggmlaaaaaaaaaaaaaaaaabbbbagmkkfcccccbbaaabebcbbbbabbbbbbbbighgaaaaaaaaaaaaaaabbbahgkffccccccbbbccfdeefcbbbbaaabbbccbhjhaaaaaaaaaaaaaabahhicbcccccccccccfddeedeefcbaaaaabcccccijjgaaaaaaaaaaaagjgkbaabbcccccccccfffceeedfbabbaaabbccccccgjhaaaaaaaaaahhicaaaabbcccccccccccccdddeffbffcaaabbccccccgjjgaaaaaaghgkcaaaaaabbcccfefccceeddddeeeceffcaabbbcbbbbcbgjopaaoohifcbaaaaaaabcfffdffefddeeddeeeedeefbabbbbbbbbccbaopioopkfcbbbaaaaaabbfefefeddddedddddddeeefcbfbbaaabbbcbbgiiigkefccbbbabbbbbcefeefeddddeddddeddeeeeffebaaabbbbbbbaiggifffccccbbbcfecfddecfedddddeddddedeeddeefcbaabbbbaaaahjhbccccccccbcfdefedddeedddded',
};

export const MEADOW = '#55803f';

/**
 * The lower part of the forest's picture, in world units; further up it shows other land. `full` is the height of the
 * whole picture.
 */
const STRIP = { w: 2500, h: 660, full: 2500, fade: 90 };

/**
 * The paintings under the town, already trimmed. They are decoded aside and made ready outside of any paint, since each
 * would hold one up for long.
 */
const paintings = new Map<string, HTMLCanvasElement | null>();
/** What could not be had is asked for again after this, ms. */
const RETRY = 3000;

/** A painting once it can be drawn, else null; asking starts the load. */
function painting(name: string, trim: (picture: ImageBitmap) => HTMLCanvasElement): HTMLCanvasElement | null {
  const known = paintings.get(name);
  if (known !== undefined) return known;
  paintings.set(name, null);
  loadPicture(name)
    .then((picture) => {
      paintings.set(name, trim(picture));
      picture.close();
    })
    .catch(() => setTimeout(() => paintings.delete(name), RETRY));
  return null;
}

/** Lets a part of a picture fade in, in the direction (dx, dy). */
function soften(c: Context, x: number, y: number, w: number, h: number, dx: number, dy: number): void {
  const [left, top] = [dx < 0 ? x + w : x, dy < 0 ? y + h : y];
  const gradient = c.createLinearGradient(left, top, left + dx * w, top + dy * h);
  gradient.addColorStop(0, '#000f');
  gradient.addColorStop(1, '#0000');
  c.globalCompositeOperation = 'destination-out';
  c.fillStyle = gradient;
  c.fillRect(x, y, w, h);
}

/** A strip of forest whose upper edge fades into the one above: trees stand upright, so they cannot be mirrored there. */
function strip(picture: ImageBitmap | HTMLCanvasElement): HTMLCanvasElement {
  const { width, height } = picture;
  const h = Math.round((STRIP.h / STRIP.full) * height);
  const c = offscreen(width, h);
  c.drawImage(picture, 0, h - height);
  soften(c, 0, 0, width, (STRIP.fade / STRIP.h) * h, 0, 1);
  return c.canvas;
}

export const forest = (): HTMLCanvasElement | null => painting('terrain', strip);

/** The forest around the citadel: rows of strips, each strip mirrored beside the last one so that no seam shows. */
function countryside(c: Context, strip: HTMLCanvasElement, rect: WorldRect, k: number): void {
  const { w, h, fade } = STRIP;
  const step = h - fade;
  // A canvas that has hardly any size yet would show thousands of strips in one pixel.
  if (step * k < 4) return;
  // Half a pixel more on both sides hides hairlines.
  const width = w + 1 / k;
  for (let row = Math.floor(rect.top / step); row * step - fade < rect.bottom; row++) {
    // Every row starts elsewhere, or the same trees would stand in columns.
    const start = row * 0.381 * w;
    for (let column = Math.floor((rect.left - start) / w); column * w + start < rect.right; column++) {
      c.save();
      c.translate((column + 0.5) * w + start, row * step - fade);
      if (column % 2) c.scale(-1, 1);
      c.drawImage(strip, -width / 2, 0, width, h);
      c.restore();
    }
  }
}

/** Shares of the citadel's picture that its edges take. */
const SOFT = { x: 0.03, y: 0.055 };

/** The citadel's picture with soft edges, so that it lies in the forest without a seam. */
function softEdges(picture: ImageBitmap | HTMLCanvasElement): HTMLCanvasElement {
  const { width: w, height: h } = picture;
  const c = offscreen(w, h);
  c.drawImage(picture, 0, 0);
  const [x, y] = [SOFT.x * w, SOFT.y * h];
  soften(c, 0, 0, x, h, 1, 0);
  soften(c, w - x, 0, x, h, -1, 0);
  soften(c, 0, 0, w, y, 0, 1);
  soften(c, 0, h - y, w, y, 0, -1);
  return c.canvas;
}

export const citadel = (): HTMLCanvasElement | null => painting('citadel', softEdges);

/** A cover, and its shape in the blue of snow in the shade. */
interface Snow {
  white: HTMLCanvasElement;
  blue: HTMLCanvasElement;
}

const shades = new WeakMap<HTMLCanvasElement, HTMLCanvasElement>();

function shaded(white: HTMLCanvasElement): Snow {
  let blue = shades.get(white);
  if (!blue) {
    const c = offscreen(white.width, white.height);
    c.drawImage(white, 0, 0);
    c.globalCompositeOperation = 'source-in';
    c.fillStyle = '#a6b5da';
    c.fillRect(0, 0, white.width, white.height);
    shades.set(white, (blue = c.canvas));
  }
  return { white, blue };
}

/** The snow on both, once it is there: trimmed like what it lies on. */
export function fallen(): { town: Snow; woods: Snow } | null {
  const town = cover('snow', 'citadel', (c) => softEdges(c.canvas));
  const woods = cover('snow', 'terrain', (c) => strip(c.canvas));
  return town && woods && { town: shaded(town), woods: shaded(woods) };
}

/**
 * Covers have few pixels. So the painting below lends them its own: it turns blue, what the sun lights becomes white, and
 * only then a layer lies over both, `thick` from 0 to 1.
 */
function snowOver(c: Context, { white, blue }: Snow, thick: number, lay: (picture: HTMLCanvasElement) => void): void {
  for (const [mode, picture, strength] of [
    ['color', blue, 0.7],
    ['overlay', white, 1],
    ['source-over', white, thick],
  ] as const) {
    c.globalCompositeOperation = mode;
    c.globalAlpha = strength;
    lay(picture);
  }
  c.globalAlpha = 1;
}

/** The forest's air begins here and is thickest there; world units from the middle of the town, along its streets. */
const AIR = { from: 950, to: 2300, up: 0.625 };

/** From afar single trees are only noise: air lies over them, the more the farther they stand from the town. */
function veil(c: Context, { left, top, right, bottom }: WorldRect, k: number, snowy: boolean): void {
  const far = clamp((0.75 - k) / 0.4, 0, 1);
  if (!far) return;
  const { from, to, up } = AIR;
  const color = snowy ? '#d7e2f1' : '#356a3b';
  const air = c.createRadialGradient(0, 0, from, 0, 0, to);
  air.addColorStop(0, `${color}00`);
  air.addColorStop(1, color);
  c.save();
  c.scale(1, up);
  c.globalAlpha = 0.65 * far;
  c.fillStyle = air;
  c.fillRect(left, top / up, right - left, (bottom - top) / up);
  c.restore();
}

export const FRESH_SNOW = '#eef3fcc4';

/** Whether a part of the town reaches into the forest around it. */
export const reachesForest = ({ left, right, top, bottom }: WorldRect): boolean =>
  left < INNER.left || right > INNER.right || top < INNER.top || bottom > INNER.bottom;

/** Draws the land under the town at `k` pixels a world unit; until its picture is there, out of focus. */
export function landscape(
  c: Context,
  town: HTMLCanvasElement | null,
  woods: HTMLCanvasElement | null,
  rect: WorldRect,
  k: number,
  snowy: boolean,
): void {
  const { x, y, w, h } = CITADEL;
  const snow = snowy ? fallen() : null;
  c.fillStyle = town ? '#193529' : MEADOW;
  c.fillRect(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
  // Fine scaling of an off-screen picture is dear and shows only where much is left out.
  c.imageSmoothingQuality = k < 0.6 ? 'high' : 'low';
  if (woods) countryside(c, woods, rect, k);
  if (woods && snow) snowOver(c, snow.woods, 0.4, (picture) => countryside(c, picture, rect, k));
  if (woods) veil(c, rect, k, snowy);
  c.drawImage(town ?? firstSight(DOTS), x, y, w, h);
  if (town && snow) snowOver(c, snow.town, 0.62, (picture) => c.drawImage(picture, x, y, w, h));
  c.imageSmoothingQuality = 'high';
  if (!snowy || snow) return;
  // Until its picture is there, snow lies everywhere alike.
  c.fillStyle = FRESH_SNOW;
  c.fillRect(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
}
