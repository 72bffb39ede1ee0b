/**
 * Season, time of day and lamp light over a finished picture of the town. Each of many washes keeps a share of every colour
 * and adds some of its own. So they are laid over white and black in small, which tells what all of them keep and add
 * together, and the large picture takes two washes. The night among them keeps little but blue; lamps give the rest back.
 */
import { clamp, type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { mist, weather } from '../sky/renderer.ts';
import { air, aurora, daylight, MARGIN, nightAir, nightColor } from './air.ts';
import type { CityProjection, WorldRect } from './grid.ts';
import { drawHalos, drawLitGround, drawShine, lampPictures, type LitTown } from './lamps.ts';

/** Lamps below this strength do not show. */
const FAINT = 0.015;
/** How far the view may move before its light is drawn again, and how far ahead of a drag it is then drawn; CSS pixels. */
const MOVED = 48;
const LEAD = 40;
const LONGEST_EDGE = 704;
const MAX_RESOLUTION = 1.5;
/** Light on things is softer than what shines: this share of the pixels is enough. */
const SOFT = 0.6;
/** How often the hour's light changes, an hour of the town. */
const SHADES = 40;

/** The finished light of a part of the town. */
interface Shown {
  /** What the picture is multiplied with, and what is added. */
  kept: Context;
  added: Context;
  /** The view that it was drawn for, and its other grounds. */
  view: CityProjection | null;
  place: string;
  hour: number;
}

/** A part of a surface, in its pixels. */
interface Part {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Lamps alone. They go along with the view, so that a drag draws only those that it uncovers. */
interface Lamps {
  c: Context;
  view: CityProjection | null;
  place: string;
  /** What has yet to be drawn. */
  bare: Part[];
}

interface Light {
  shown: Shown;
  /** The next one, which takes a few paints. */
  next: Shown;
  /** What is done of it. */
  step: number;
  halos: Lamps;
  ground: Lamps;
  shine: Lamps;
  /** What the washes keep and add, and at which hour of which view. */
  clear: Context;
  film: Context;
  washed: string;
}

const lights = new WeakMap<HTMLCanvasElement, Light>();

function lightOf(canvas: HTMLCanvasElement): Light {
  let known = lights.get(canvas);
  if (!known) {
    const surface = (): Context => offscreen(1, 1);
    const shown = (): Shown => ({ kept: surface(), added: surface(), view: null, place: '', hour: 0 });
    const lamps = (): Lamps => ({ c: surface(), view: null, place: '', bare: [] });
    const [halos, ground, shine] = [lamps(), lamps(), lamps()];
    const [clear, film] = [surface(), surface()];
    known = { shown: shown(), next: shown(), step: 0, halos, ground, shine, clear, film, washed: '' };
    lights.set(canvas, known);
  }
  return known;
}

const resolution = ({ w, h }: CityProjection): number =>
  Math.min(MAX_RESOLUTION, LONGEST_EDGE / (Math.max(w, h) + 2 * MARGIN));

/** Makes a surface ready that shows the view and its margins, at `scale` pixels a CSS pixel, empty or in one colour. */
function clean(c: Context, { w, h }: CityProjection, scale: number, color?: string): void {
  // The longest edge must not be rounded up past its bound.
  const width = Math.ceil((w + 2 * MARGIN) * scale - 1e-6);
  const height = Math.ceil((h + 2 * MARGIN) * scale - 1e-6);
  if (c.canvas.width !== width || c.canvas.height !== height) {
    c.canvas.width = width;
    c.canvas.height = height;
  }
  c.setTransform(1, 0, 0, 1, 0, 0);
  c.globalAlpha = 1;
  c.globalCompositeOperation = 'source-over';
  c.imageSmoothingQuality = 'low';
  if (color) {
    c.fillStyle = color;
    c.fillRect(0, 0, width, height);
  } else c.clearRect(0, 0, width, height);
}

/** Lets a surface be drawn in world units; answers what it shows of the town. */
function inWorld(c: Context, { w, h, x, y, s }: CityProjection, scale: number): WorldRect {
  c.setTransform(scale * s, 0, 0, scale * s, scale * (x + MARGIN), scale * (y + MARGIN));
  return {
    left: (-MARGIN - x) / s,
    top: (-MARGIN - y) / s,
    right: (w + MARGIN - x) / s,
    bottom: (h + MARGIN - y) / s,
  };
}

/** Pixels by which lamps move at once: whole ones also on the softer surfaces. */
const GRAIN = 5;

/** A view a little farther on the way of a drag, whose lamps need only be moved. */
function ahead({ view: old }: Shown, view: CityProjection): CityProjection {
  if (!old || old.s !== view.s) return { ...view };
  const grain = GRAIN / resolution(view);
  const next = (from: number, to: number): number =>
    from + grain * Math.round((to + clamp(to - from, -LEAD, LEAD) - from) / grain);
  return { ...view, x: next(old.x, view.x), y: next(old.y, view.y) };
}

/** Moves lamps to where a view shows them, and notes what they lack there. */
function follow(lamps: Lamps, view: CityProjection, place: string, scale: number): void {
  const { c, view: old } = lamps;
  const { width, height } = c.canvas;
  const [dx, dy] = old ? [scale * (view.x - old.x), scale * (view.y - old.y)] : [0, 0];
  const [x, y] = [Math.round(dx), Math.round(dy)];
  const whole = Math.abs(dx - x) + Math.abs(dy - y) < 1e-3;
  if (old?.s !== view.s || lamps.place !== place || lamps.bare.length || !whole) {
    clean(c, view, scale);
    const [w, h] = [c.canvas.width, Math.ceil(c.canvas.height / 2)];
    lamps.bare = [0, h].map((top) => ({ x: 0, y: top, w, h }));
  } else if (x || y) {
    c.setTransform(1, 0, 0, 1, 0, 0);
    c.globalAlpha = 1;
    c.globalCompositeOperation = 'copy';
    c.drawImage(c.canvas, x, y);
    c.globalCompositeOperation = 'source-over';
    const beside = { x: x > 0 ? 0 : width + x, y: 0, w: Math.abs(x), h: height };
    const across = { x: Math.max(0, x), y: y > 0 ? 0 : height + y, w: width - Math.abs(x), h: Math.abs(y) };
    lamps.bare = [beside, across].filter(({ w, h }) => w > 0 && h > 0);
  }
  Object.assign(lamps, { view, place });
}

/** Draws what lamps lack, or so many parts of it, in world units. */
function kindle(
  { c, view, bare }: Lamps,
  scale: number,
  draw: (c: Context, rect: WorldRect) => void,
  parts = bare.length,
): void {
  for (const { x, y, w, h } of bare.splice(0, parts)) {
    c.save();
    c.setTransform(1, 0, 0, 1, 0, 0);
    c.beginPath();
    c.rect(x, y, w, h);
    c.clip();
    const { left, top } = inWorld(c, view!, scale);
    const k = scale * view!.s;
    draw(c, { left: left + x / k, top: top + y / k, right: left + (x + w) / k, bottom: top + (y + h) / k });
    c.restore();
  }
}

/** Season and hour over white and over black: what they keep, and what they add. */
function washes({ clear, film }: Light, view: CityProjection, sky: SkyState): void {
  const soft = resolution(view) * SOFT;
  for (const [c, color] of [
    [film, '#000'],
    [clear, '#fff'],
  ] as const) {
    clean(c, view, soft, color);
    c.setTransform(soft, 0, 0, soft, soft * MARGIN, soft * MARGIN);
    air(c, view.w, view.h, sky);
    c.setTransform(1, 0, 0, 1, 0, 0);
  }
  clear.globalCompositeOperation = 'difference';
  clear.drawImage(film.canvas, 0, 0);
  for (const c of [clear, film]) fillWith(c, 'multiply', nightColor(sky));
  fillWith(film, 'lighter', nightAir(sky));
}

/** The parts of the work, each short enough for one paint. */
const STEPS: ((all: Light, view: CityProjection, sky: SkyState, town: LitTown) => void)[] = [
  // What the washes leave of the picture, and the ground that lamps give back.
  (all, view, sky, town) => {
    const { next, ground, clear } = all;
    const soft = resolution(view) * SOFT;
    const washed = `${next.hour} ${view.w} ${view.h} ${sky.id}`;
    if (all.washed !== washed) washes(all, view, sky);
    all.washed = washed;
    follow(ground, view, next.place, soft);
    kindle(ground, soft, (c, rect) => drawLitGround(c, town, rect));
    clean(next.kept, view, soft);
    next.kept.drawImage(clear.canvas, 0, 0);
    next.kept.globalAlpha = sky.lamps * clamp(0.35 + sky.dark, 0, 1);
    next.kept.drawImage(ground.c.canvas, 0, 0);
  },
  // What a halo covers is no longer kept.
  ({ next: { kept, place }, halos }, view, sky, town) => {
    const k = resolution(view);
    follow(halos, view, place, k);
    kindle(halos, k, (c, rect) => drawHalos(c, town, rect, view.s));
    const { width, height } = kept.canvas;
    kept.globalCompositeOperation = 'destination-out';
    kept.globalAlpha = sky.lamps;
    kept.drawImage(halos.c.canvas, 0, 0, width, height);
    kept.globalAlpha = 1;
    fillWith(kept, 'destination-over', '#000');
    daylight(kept, width, height, sky);
  },
  ({ next: { added, place }, film, halos, shine }, view, sky, town) => {
    const k = resolution(view);
    clean(added, view, k, '#000');
    added.drawImage(film.canvas, 0, 0, added.canvas.width, added.canvas.height);
    added.globalAlpha = sky.lamps;
    added.drawImage(halos.c.canvas, 0, 0);
    follow(shine, view, place, k);
    kindle(shine, k, (c, rect) => drawShine(c, town, rect), 1);
  },
  ({ next: { added }, shine }, view, sky, town) => {
    kindle(shine, resolution(view), (c, rect) => drawShine(c, town, rect));
    added.globalAlpha = sky.lamps;
    added.globalCompositeOperation = 'lighter';
    added.drawImage(shine.c.canvas, 0, 0);
    added.globalAlpha = 1;
    daylight(added, added.canvas.width, added.canvas.height, sky);
  },
];

function fillWith(c: Context, mode: GlobalCompositeOperation, color: string): void {
  c.globalCompositeOperation = mode;
  c.fillStyle = color;
  c.fillRect(0, 0, c.canvas.width, c.canvas.height);
  c.globalCompositeOperation = 'source-over';
}

/** The part of a finished light that a view shows, in CSS pixels of its own view; null when it reaches beyond it. */
function partOf({ view: old }: Shown, { w, h, x, y, s }: CityProjection): [x: number, y: number, k: number] | null {
  if (!old || old.w !== w || old.h !== h) return null;
  const k = old.s / s;
  const [left, top] = [MARGIN + old.x - x * k, MARGIN + old.y - y * k];
  const inside = left >= 0 && top >= 0 && left + w * k <= w + 2 * MARGIN && top + h * k <= h + 2 * MARGIN;
  return inside ? [left, top, k] : null;
}

/** Whether a view has moved so far from a light's that it needs another one. */
const strayed = ({ view: old }: Shown, { x, y, s }: CityProjection): boolean =>
  old?.s !== s || Math.abs(old.x - x) > MOVED || Math.abs(old.y - y) > MOVED;

/**
 * Brings the light nearer to what a view needs: a step a paint, two while it only moves, or all at once when the old one
 * does not cover the view.
 */
function advance(light: Light, view: CityProjection, sky: SkyState, town: LitTown): void {
  const place = `${view.w} ${view.h} ${sky.id} ${town.scene.sig} ${lampPictures(town)}`;
  const hour = Math.round(SHADES * sky.hour);
  const { shown, next } = light;
  const covered = partOf(shown, view) !== null;
  const fits = shown.place === place && !strayed(shown, view);
  if (!light.step && fits && shown.hour === hour) return;
  // Whoever turns back or zooms meanwhile may leave what the next light shows.
  if (!light.step || !covered || !partOf(next, view)) {
    light.step = 0;
    Object.assign(next, { place, hour, view: fits ? shown.view : ahead(shown, view) });
  }
  const moves = shown.place === place && shown.hour === hour && shown.view?.s === view.s;
  const last = covered ? Math.min(STEPS.length, light.step + (moves ? 2 : 1)) : STEPS.length;
  do {
    STEPS[light.step]!(light, next.view!, sky, town);
    light.step += 1;
  } while (light.step < last);
  if (light.step < STEPS.length) return;
  light.step = 0;
  light.shown = next;
  light.next = shown;
}

/** Lets go of a town's light, which is drawn again at once when it is wanted. */
export const putOut = (canvas: HTMLCanvasElement): boolean => lights.delete(canvas);

/** Whether the paint of a view has lamps to light, and no time for anything else. */
export function isKindling(canvas: HTMLCanvasElement, view: CityProjection): boolean {
  const light = lights.get(canvas);
  return !!light && (light.step > 0 || strayed(light.shown, view));
}

/** Lays season, time of day, lamp light and weather over the town. */
export function paintLight(c: Context, view: CityProjection, sky: SkyState, t: number, town: LitTown): void {
  const { w, h } = view;
  c.save();
  if (sky.lamps > FAINT) {
    const light = lightOf(c.canvas);
    advance(light, view, sky, town);
    const { shown } = light;
    const [left, top, stretch] = partOf(shown, view)!;
    const k = resolution(view);
    const lay = ({ canvas }: Context, scale: number): void => {
      c.imageSmoothingQuality = 'low';
      const [u, f] = [w * stretch * scale, h * stretch * scale];
      c.drawImage(canvas, left * scale, top * scale, u, f, 0, 0, w, h);
    };
    c.globalCompositeOperation = 'multiply';
    lay(shown.kept, k * SOFT);
    c.globalCompositeOperation = 'source-over';
    aurora(c, view, sky, t);
    c.globalCompositeOperation = 'lighter';
    lay(shown.added, k);
    c.globalCompositeOperation = 'source-over';
  } else {
    putOut(c.canvas);
    air(c, w, h, sky);
    aurora(c, view, sky, t);
    daylight(c, w, h, sky);
  }
  if (sky.dawn > 0) mist(c, view, t, sky.dawn);
  weather(c, w, h, sky.id, t);
  c.restore();
}
