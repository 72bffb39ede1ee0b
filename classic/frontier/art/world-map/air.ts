/** The season's weather and the hour over the map. From afar it stays as clear as a printed one, only darker at night. */
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { glow } from '../../../../shared/drawing/map-signs.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { weather } from '../sky/renderer.ts';
import { visible } from './canvas-state.ts';
import type { Paint } from './canvas-state.ts';
import { scaleLandmark } from './cells.ts';
import { isOverview } from './overview.ts';
import { place } from './places.ts';
import { major, thinned } from './sites.ts';
import { coords } from './status.ts';

/** What night leaves of red, green and blue: enough to read the map by. */
const NIGHT = [0.3, 0.42, 0.82];
/** The same from afar, where colours tell the owners. */
const FAR_NIGHT = [0.62, 0.7, 0.92];
const FAINT = 0.02;

export function air(paint: Paint, sky: SkyState | null | undefined): void {
  if (!sky) return;
  const { c, g, t } = paint;
  const { dark, dusk, dawn, lamps } = sky;
  const far = isOverview(paint);
  if (lamps > FAINT) {
    const low = 0.35 * Math.max(dawn, dusk) * (1 - dark);
    const left = (far ? FAR_NIGHT : NIGHT).map((share) => 1 - dark * (1 - share));
    const [red, green, blue] = [left[0]!, left[1]! * (1 - 0.5 * low), left[2]! * (1 - low)];
    c.globalCompositeOperation = 'multiply';
    c.fillStyle = `rgb(${255 * red} ${255 * green} ${255 * blue})`;
    c.fillRect(0, 0, g.w, g.h);
    c.globalCompositeOperation = 'source-over';
    if (!far) settlements(paint, lamps);
  }
  if (!far) weather(c, g.w, g.h, sky.id, t);
}

/** Light in all that stands on the map. */
function settlements(paint: Paint, lamps: number): void {
  const { c, g, v, wall } = paint;
  const passages = new Set(v.tarrowen?.paths?.routes.map(({ tile }) => tile));
  c.globalCompositeOperation = 'lighter';
  for (const tile of v.tiles) {
    const [middleX, middleY] = coords(paint, tile);
    if (!visible(g, middleX, middleY, g.s)) continue;
    const large = major(tile);
    // No lamp burns before its house is there.
    if (!sheet(large ? 'capitals' : 'districts-map')) continue;
    if (!large && (!tile.owner || tile.owner === 'ai' || thinned(v, tile, g.s, wall))) continue;
    const [dx, dy] = large || passages.has(tile.id) ? [0, 0] : place(tile);
    const [x, y] = [middleX + dx * g.s, middleY + dy * g.s];
    const r = large ? 0.5 * scaleLandmark(g.s, tile.kind) : 0.3 * g.s;
    c.globalAlpha = 0.5 * lamps;
    glow(c, x, y + 0.1 * r, 1.5 * r, '#f09a3c');
    glow(c, x, y + 0.1 * r, 0.75 * r, '#ffc266');
  }
  c.globalCompositeOperation = 'source-over';
  c.globalAlpha = 1;
}
