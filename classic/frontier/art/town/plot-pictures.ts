/**
 * What stands still on a plot, drawn once at the size in which it shows. Copying such a picture costs a fraction of
 * scaling its parts at every paint.
 */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { stamp } from './drawing.ts';
import type { CityView } from './grid.ts';

/** What a picture covers around its point, in world units. */
interface Area {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** A plot with whatever may stand on it. */
export const PLOT: Area = { left: 126, right: 150, top: 196, bottom: 88 };
/** Finer ones would take too much memory; few plots are in view then. */
const MAX_PIXELS = 2.2;
/** How far a zoom under way may stretch a picture. */
const STRETCH = 1.4;

interface PlotPicture {
  /** What it shows. */
  key: string;
  /** Pixels a world unit. */
  k: number;
  area: Area;
  layer: Context;
}

const albums = new WeakMap<HTMLCanvasElement, Map<string, PlotPicture>>();

function album(canvas: HTMLCanvasElement): Map<string, PlotPicture> {
  let pictures = albums.get(canvas);
  if (!pictures) albums.set(canvas, (pictures = new Map()));
  return pictures;
}

/** Whether a plot's picture is there at this many pixels a world unit. */
export const isPictured = (canvas: HTMLCanvasElement, id: string, k: number): boolean =>
  k > MAX_PIXELS || albums.get(canvas)?.get(id)?.k === k;

/** Lets go of all other pictures. */
export function keepPictures(canvas: HTMLCanvasElement, names: ReadonlySet<string>): void {
  const pictures = albums.get(canvas);
  if (pictures) for (const name of pictures.keys()) if (!names.has(name)) pictures.delete(name);
}

/**
 * Shows a plot's still parts at (x, y), which `draw` draws around the origin; `key` names all that they depend on. The
 * context is in world units.
 */
export function plotPicture(
  c: Context,
  view: CityView,
  id: string,
  key: string,
  x: number,
  y: number,
  draw: (c: Context) => void,
  area = PLOT,
): void {
  const world = c.getTransform();
  const k = world.a;
  if (k > MAX_PIXELS) {
    c.translate(x, y);
    draw(c);
    c.translate(-x, -y);
    return;
  }
  const pictures = album(c.canvas);
  let picture = pictures.get(id);
  if (!picture) pictures.set(id, (picture = { key: '', k: 1, area, layer: offscreen(1, 1) }));
  const stretch = k / picture.k;
  const sharp = stretch === 1 || (!view.resting && stretch < STRETCH && stretch > 1 / STRETCH);
  if (picture.key !== key || !sharp) {
    // A plot that a drag bares cannot wait.
    if (performance.now() < view.deadline || !(picture.key || view.opening)) renew(picture, key, k, area, draw);
    else if (!picture.key) {
      view.unfinished = true;
      return;
    }
  }
  const { layer, area: shown } = picture;
  if (picture.k === k) {
    c.setTransform(1, 0, 0, 1, 0, 0);
    c.imageSmoothingEnabled = false;
    const left = Math.round(world.e + k * x) - Math.ceil(shown.left * k);
    const top = Math.round(world.f + k * y) - Math.ceil(shown.top * k);
    c.drawImage(layer.canvas, left, top);
    c.imageSmoothingEnabled = true;
    c.setTransform(world);
  } else {
    const { width, height } = layer.canvas;
    const left = x - Math.ceil(shown.left * picture.k) / picture.k;
    const top = y - Math.ceil(shown.top * picture.k) / picture.k;
    stamp(c, layer.canvas, left, top, width / picture.k, height / picture.k);
  }
}

function renew(picture: PlotPicture, key: string, k: number, area: Area, draw: (c: Context) => void): void {
  const { layer } = picture;
  const width = Math.ceil(area.left * k) + Math.ceil(area.right * k);
  const height = Math.ceil(area.top * k) + Math.ceil(area.bottom * k);
  layer.setTransform(1, 0, 0, 1, 0, 0);
  if (layer.canvas.width === width && layer.canvas.height === height) layer.clearRect(0, 0, width, height);
  else {
    layer.canvas.width = width;
    layer.canvas.height = height;
  }
  layer.imageSmoothingQuality = 'high';
  layer.setTransform(k, 0, 0, k, Math.ceil(area.left * k), Math.ceil(area.top * k));
  draw(layer);
  Object.assign(picture, { key, k, area });
}
