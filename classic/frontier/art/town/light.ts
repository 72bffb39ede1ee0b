/**
 * Season, time of day and lamp light over a finished picture of the town. Each of many washes keeps a share of every
 * colour and adds some of its own. So they are laid over black and white in small, which tells what all of them keep and
 * add together, and the large picture takes two washes.
 */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { lightMap, type LitBuilding } from '../sky/lights.ts';
import { curtain, weather } from '../sky/renderer.ts';
import { palette } from '../sky/tables.ts';
import { stamp } from './drawing.ts';
import type { CityProjection } from './grid.ts';

/** The first season with an aurora. */
const SNOW = 2;
/** Lamps below this strength do not show. */
const FAINT = 0.015;
/** Pixels of the small washes for one of the view; they are soft everywhere. */
const SOFT = 0.25;
/** The longest edge of the lamp light, which has panes and lanterns in it. */
const LAMP_EDGE = 800;
/** How often the aurora drifts on, a second, and the hour's light changes, an hour of the town. */
const DRIFTS = 8;
const SHADES = 100;

type Stops = [at: number, color: string][];

/** Fills the view with a gradient between two points. */
function wash(
  c: Context,
  w: number,
  h: number,
  [x0, y0, x1, y1]: [number, number, number, number],
  stops: Stops,
  opacity: number,
): void {
  const gradient = c.createLinearGradient(x0, y0, x1, y1);
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  c.globalAlpha = opacity;
  c.fillStyle = gradient;
  c.fillRect(0, 0, w, h);
}

/** Season, night, low sun and aurora, one over the other. */
function air(c: Context, w: number, h: number, { id, dawn, dusk, dark }: SkyState, t: number): void {
  const { day, night, edge } = palette[id];
  c.fillStyle = day;
  c.fillRect(0, 0, w, h);
  if (dark > 0) {
    c.globalCompositeOperation = 'multiply';
    const shade: Stops = [
      [0, '#6782be'],
      [0.48, '#354673'],
      [1, '#253359'],
    ];
    wash(c, w, h, [0, 0, 0.27 * w, h], shade, 0.46 * dark);
    c.globalCompositeOperation = 'source-over';
    const haze: Stops = [
      [0, `${edge}48`],
      [0.42, `${night}2c`],
      [1, `${night}68`],
    ];
    wash(c, w, h, [0, 0, 0, h], haze, 0.72 * dark);
  }
  if (dawn || dusk) {
    const low: Stops = [
      [0, dawn ? '#ffd07159' : '#ff8f4468'],
      [0.47, '#ff8a3726'],
      [1, '#47205a46'],
    ];
    wash(c, w, h, dawn ? [0, 0, w, 0.76 * h] : [w, 0, 0, 0.76 * h], low, 0.72 * (dawn || dusk));
  }
  if (id >= SNOW) {
    c.globalAlpha = 0.27 + 0.73 * dark;
    const left = w * (-0.16 + 0.08 * Math.sin(0.12 * t));
    stamp(c, curtain(id), left, -0.06 * h, 1.32 * w, 0.58 * h);
  }
  c.globalAlpha = 1;
}

/** Makes a surface ready that shows the whole view at another scale, in one colour. */
function clean(c: Context, w: number, h: number, scale: number, color: string): void {
  const width = Math.ceil(w * scale);
  const height = Math.ceil(h * scale);
  if (c.canvas.width !== width || c.canvas.height !== height) {
    c.canvas.width = width;
    c.canvas.height = height;
  }
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.fillStyle = color;
  c.fillRect(0, 0, w, h);
}

interface Surfaces {
  /** What they were drawn for. */
  key: string;
  /** What the washes keep of white. */
  kept: Context;
  /** What they add to black. */
  added: Context;
  /** The same with the lamps. */
  lit: Context;
}

const surfaces = new WeakMap<HTMLCanvasElement, Surfaces>();

function surfacesOf(canvas: HTMLCanvasElement): Surfaces {
  let known = surfaces.get(canvas);
  if (!known) {
    known = { key: '', kept: offscreen(1, 1), added: offscreen(1, 1), lit: offscreen(1, 1) };
    surfaces.set(canvas, known);
  }
  return known;
}

/** All washes and the lamps as two pictures of the view, drawn again only when one of them has changed visibly. */
function combine(
  canvas: HTMLCanvasElement,
  view: CityProjection,
  sky: SkyState,
  t: number,
  buildings: readonly LitBuilding[],
  layout: string,
): Surfaces {
  const { w, h, x, y, s } = view;
  const known = surfacesOf(canvas);
  const drift = sky.id >= SNOW ? Math.floor(DRIFTS * t) : 0;
  const key = `${w} ${h} ${x} ${y} ${s} ${sky.id} ${Math.round(SHADES * sky.hour)} ${drift} ${layout}`;
  if (known.key === key) return known;
  known.key = key;
  const { kept, added, lit } = known;
  clean(added, w, h, SOFT, '#000');
  air(added, w, h, sky, t);
  clean(kept, w, h, SOFT, '#fff');
  air(kept, w, h, sky, t);
  kept.globalCompositeOperation = 'difference';
  kept.drawImage(added.canvas, 0, 0, w, h);
  kept.globalCompositeOperation = 'source-over';

  clean(lit, w, h, Math.min(1, LAMP_EDGE / Math.max(w, h)), '#000');
  lit.drawImage(added.canvas, 0, 0, w, h);
  lit.globalAlpha = sky.lamps;
  lightMap(lit, view, sky, buildings, layout);
  lit.globalAlpha = 1;
  return known;
}

/**
 * Lays season, time of day, lamp light and weather over the town. `buildings` are in world units; `layout` names their
 * arrangement.
 */
export function paintLight(
  c: Context,
  view: CityProjection,
  sky: SkyState,
  t: number,
  buildings: readonly LitBuilding[],
  layout: string,
): void {
  const { w, h } = view;
  c.save();
  if (sky.lamps > FAINT) {
    const { kept, lit } = combine(c.canvas, view, sky, t, buildings, layout);
    c.imageSmoothingQuality = 'low';
    c.globalCompositeOperation = 'multiply';
    c.drawImage(kept.canvas, 0, 0, w, h);
    c.globalCompositeOperation = 'lighter';
    c.drawImage(lit.canvas, 0, 0, w, h);
    c.globalCompositeOperation = 'source-over';
  } else air(c, w, h, sky, t);
  weather(c, w, h, sky.id, t);
  c.restore();
}
