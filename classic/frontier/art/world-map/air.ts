/** The season's weather and the hour over the map. From afar it stays as clear as a printed one, only darker at night. */
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { glow } from '../../../../shared/drawing/map-signs.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { weather } from '../sky/renderer.ts';
import { visible } from './canvas-state.ts';
import type { Paint } from './canvas-state.ts';
import { scaleLandmark } from './cells.ts';
import { isOverview } from './overview.ts';
import { place } from './places.ts';
import { built, major, passagesOf } from './sites.ts';

/** What the night leaves of red, green and blue, by season: more than in the town, for here small things are told apart. */
const NIGHT = [
  [0.42, 0.52, 0.84],
  [0.38, 0.52, 0.8],
  [0.58, 0.65, 0.82],
  [0.47, 0.47, 0.88],
] as const;
/** How much lighter it is from afar, where colours tell the owners. */
const AFAR = 0.35;
const FAINT = 0.02;

export function air(paint: Paint, sky: SkyState | null | undefined): void {
  if (!sky) return;
  const { c, g, t } = paint;
  const far = isOverview(paint);
  if (sky.lamps > FAINT) {
    c.globalCompositeOperation = 'multiply';
    if (far) {
      c.fillStyle = shade(sky, AFAR);
      c.fillRect(0, 0, g.w, g.h);
    } else lamplight(paint, sky);
    c.globalCompositeOperation = 'source-over';
  }
  if (!far) weather(c, g.w, g.h, sky.id, t, true);
}

/** What the hour leaves of every colour; a low sun takes the blue ones. */
function shade({ id, dark, dusk, dawn }: SkyState, lift = 0): string {
  const low = 0.35 * Math.max(dawn, dusk) * (1 - dark);
  const sun = [1, 1 - 0.5 * low, 1 - low];
  const left = NIGHT[id]!.map((share, i) => Math.round(255 * sun[i]! * (1 - dark * (1 - share) * (1 - lift))));
  return `rgb(${left.join(' ')})`;
}

/** Pixels of the night's picture for one of the view, and how far it reaches beyond the view, CSS pixels. */
const SOFT = 0.25;
const MARGIN = 64;
const LAMP = '#ffecc4';

interface Night {
  c: Context;
  v: Paint['v'];
  key: string;
  /** The board's corner when it was drawn. */
  x: number;
  y: number;
}
let night: Night | undefined;

/** Lays the night over the view. It is drawn anew only when the view has left its picture, or something has changed. */
function lamplight(paint: Paint, sky: SkyState): void {
  const { c, g, v, selected, wall } = paint;
  const { x, y, s, w, h } = g;
  const color = shade(sky);
  const key = `${s} ${w} ${h} ${wall} ${selected} ${color} ${!!sheet('capitals')} ${!!sheet('districts-map')}`;
  const strayed = !night || Math.max(Math.abs(night.x - x), Math.abs(night.y - y)) > MARGIN;
  if (!night || strayed || night.v !== v || night.key !== key) {
    night = { c: night?.c ?? offscreen(1, 1), v, key, x, y };
    const view = { ...g, x: x + MARGIN, y: y + MARGIN, w: w + 2 * MARGIN, h: h + 2 * MARGIN };
    kindle({ ...paint, c: night.c, g: view }, color, sky.lamps);
  }
  const [left, top] = [MARGIN + night.x - x, MARGIN + night.y - y];
  c.drawImage(night.c.canvas, left * SOFT, top * SOFT, w * SOFT, h * SOFT, 0, 0, w, h);
}

/** Darkness, but for the lamps of all that stands on the map: what it is and whose must be seen as by day. */
function kindle(paint: Paint, color: string, lamps: number): void {
  const { c, g, v, selected, state } = paint;
  const { x, y, s } = g;
  const [width, height] = [Math.ceil(g.w * SOFT), Math.ceil(g.h * SOFT)];
  if (c.canvas.width !== width) c.canvas.width = width;
  if (c.canvas.height !== height) c.canvas.height = height;
  c.setTransform(SOFT, 0, 0, SOFT, 0, 0);
  c.globalAlpha = 1;
  c.fillStyle = color;
  c.fillRect(0, 0, g.w + 1 / SOFT, g.h + 1 / SOFT);

  c.save();
  c.translate(x, y);
  c.scale(s, s);
  c.strokeStyle = c.fillStyle = '#fff';
  c.lineWidth = 0.22;
  for (const { outline, varrow } of state.realms?.holdings ?? []) {
    if (varrow) continue;
    c.globalAlpha = 0.2 * lamps;
    c.fill(outline);
    c.globalAlpha = 0.6 * lamps;
    c.stroke(outline);
  }
  c.restore();

  const near = v.tiles.filter((tile) => visible(g, x + (tile.x + 0.5) * s, y + (tile.y + 0.5) * s, s));
  const passages = passagesOf(v);
  for (const tile of built(paint, near)) {
    const large = major(tile);
    // No lamp burns before its house is there.
    if (!sheet(large ? 'capitals' : 'districts-map')) continue;
    const [dx, dy] = large || passages.has(tile.id) ? [0, 0] : place(tile);
    const called = tile.id === selected || state.marked.targets.has(tile.id);
    const r = large ? 0.75 * scaleLandmark(s, tile.kind) : (called ? 0.62 : 0.5) * s;
    const [u, f] = [x + (tile.x + 0.5 + dx) * s, y + (tile.y + 0.55 + dy) * s];
    c.globalAlpha = lamps * (called || large || tile.owner ? 1 : 0.75);
    for (let i = called ? 2 : 1; i > 0; i--) glow(c, u, f, r, LAMP);
  }
}
