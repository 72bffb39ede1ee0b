/** The citadel's picture and the forest in which it lies. */
import { type Context, offscreen } from '../canvas.ts';
import type { WorldRect } from './grid.ts';

/**
 * The citadel's picture in world units, a little larger than it was drawn: its front walls then leave room for the street
 * behind them. Where a view leaves the inner part, the forest shows.
 */
const CITADEL = { x: -1082, y: -694, w: 2163, h: 1352 };
const INNER = { left: -977, right: 977, top: -618, bottom: 538 };

/**
 * The lower part of the forest's picture, in world units; further up it shows other land. `full` is the height of the
 * whole picture.
 */
const STRIP = { w: 2500, h: 660, full: 2500, fade: 90 };

const strips = new WeakMap<HTMLImageElement, HTMLCanvasElement>();

/** A strip of forest whose upper edge fades into the one above: trees stand upright, so they cannot be mirrored there. */
function forestStrip(img: HTMLImageElement): HTMLCanvasElement {
  const known = strips.get(img);
  if (known) return known;
  const { naturalWidth, naturalHeight } = img;
  const h = Math.round((STRIP.h / STRIP.full) * naturalHeight);
  const c = offscreen(naturalWidth, h);
  c.drawImage(img, 0, h - naturalHeight);
  const gradient = c.createLinearGradient(0, 0, 0, (STRIP.fade / STRIP.h) * h);
  gradient.addColorStop(0, '#0000');
  gradient.addColorStop(1, '#000f');
  c.globalCompositeOperation = 'destination-in';
  c.fillStyle = gradient;
  c.fillRect(0, 0, naturalWidth, h);
  strips.set(img, c.canvas);
  return c.canvas;
}

/** The forest around the citadel: rows of strips, each strip mirrored beside the last one so that no seam shows. */
function countryside(c: Context, img: HTMLImageElement, rect: WorldRect, k: number): void {
  const strip = forestStrip(img);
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

const softened = new WeakMap<HTMLImageElement, HTMLCanvasElement>();

/** The citadel's picture with soft edges, so that it lies in the forest without a seam. */
function softCitadel(img: HTMLImageElement): HTMLCanvasElement {
  const known = softened.get(img);
  if (known) return known;
  const { naturalWidth: w, naturalHeight: h } = img;
  const c = offscreen(w, h);
  c.drawImage(img, 0, 0);
  c.globalCompositeOperation = 'destination-in';
  for (const [gradient, soft] of [
    [c.createLinearGradient(0, 0, w, 0), 0.03],
    [c.createLinearGradient(0, 0, 0, h), 0.055],
  ] as const) {
    gradient.addColorStop(0, '#0000');
    gradient.addColorStop(soft, '#000f');
    gradient.addColorStop(1 - soft, '#000f');
    gradient.addColorStop(1, '#0000');
    c.fillStyle = gradient;
    c.fillRect(0, 0, w, h);
  }
  softened.set(img, c.canvas);
  return c.canvas;
}

/** Whether a part of the town reaches into the forest around it. */
export const reachesForest = ({ left, right, top, bottom }: WorldRect): boolean =>
  left < INNER.left || right > INNER.right || top < INNER.top || bottom > INNER.bottom;

/** Draws the land under the town at `k` pixels a world unit; without its pictures it is dark green. */
export function landscape(
  c: Context,
  citadel: HTMLImageElement | null,
  forest: HTMLImageElement | null,
  rect: WorldRect,
  k: number,
): void {
  const { x, y, w, h } = CITADEL;
  c.fillStyle = '#193529';
  c.fillRect(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
  // Fine scaling of an off-screen picture is dear and shows only where much is left out.
  c.imageSmoothingQuality = k < 0.6 ? 'high' : 'low';
  if (forest) countryside(c, forest, rect, k);
  if (citadel && forest) c.drawImage(softCitadel(citadel), x, y, w, h);
  c.imageSmoothingQuality = 'high';
  if (citadel && !forest) c.drawImage(citadel, x, y, w, h);
}
