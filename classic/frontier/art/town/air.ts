/** The colours that season and hour lay over the town. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { RAIN, SNOW } from '../../../../shared/drawing/season-land.ts';
import { curtain } from '../sky/renderer.ts';
import { palette } from '../sky/tables.ts';
import { stamp } from './drawing.ts';
import type { CityProjection } from './grid.ts';

/** How far they reach beyond the view, CSS pixels. */
export const MARGIN = 112;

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
  c.fillRect(-MARGIN, -MARGIN, w + 2 * MARGIN, h + 2 * MARGIN);
}

/** Season, night and low sun, one over the other. */
export function air(c: Context, w: number, h: number, { id, dawn, dusk, dark }: SkyState): void {
  const { day, night, edge } = palette[id]!;
  c.fillStyle = day;
  c.fillRect(-MARGIN, -MARGIN, w + 2 * MARGIN, h + 2 * MARGIN);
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
  c.globalAlpha = 1;
}

export function aurora(c: Context, { w, h }: CityProjection, { id, dark }: SkyState, t: number): void {
  if (id < SNOW) return;
  c.globalAlpha = 0.27 + 0.73 * dark;
  stamp(c, curtain(id), w * (-0.16 + 0.08 * Math.sin(0.12 * t)), -0.06 * h, 1.32 * w, 0.58 * h);
  c.globalAlpha = 1;
}

type Color = readonly [number, number, number];
/** What the night keeps of red, green and blue, by season, from 0 to 1. */
const NIGHT: Color[] = [
  [0.34, 0.46, 0.92],
  [0.28, 0.44, 0.86],
  [0.6, 0.66, 0.76],
  [0.4, 0.42, 0.98],
];
/** The night air's own light, which keeps shadows from going black. */
const AIR: Color[] = [
  [0.03, 0.035, 0.14],
  [0.01, 0.04, 0.13],
  [0.02, 0.03, 0.1],
  [0.05, 0.025, 0.16],
];
/** A weaker sun does not show. */
const FAINT = 0.015;
/** How far a low sun lifts red, green and blue: what it shines on glows, and shadows stay dark. */
const SUNLIGHT: Color = [0.3, 0.22, 0.06];
/** A wet sky takes some of the daylight. */
const CLOUDY = '#dbe8f5';

const css = (color: number[]): string => `rgb(${color.map((part) => Math.round(255 * part)).join(' ')})`;
/** The blue of the night waits until the sun is gone: mornings and evenings are golden, not grey. */
const blue = ({ dark }: SkyState): number => dark ** 2;
export const nightColor = (sky: SkyState): string => css(NIGHT[sky.id]!.map((left) => 1 - blue(sky) * (1 - left)));
export const nightAir = (sky: SkyState): string => css(AIR[sky.id]!.map((light) => blue(sky) * light));

/** The hour's colour alone, for a town whose pictures are on their way. */
export function tint(c: Context, w: number, h: number, sky: SkyState): void {
  air(c, w, h, sky);
  c.globalCompositeOperation = 'multiply';
  c.fillStyle = nightColor(sky);
  c.fillRect(0, 0, w, h);
  c.globalCompositeOperation = 'source-over';
}

/** A low sun and clouds: laid over what the light keeps and what it adds, they need not be laid over the large picture. */
export function daylight(c: Context, w: number, h: number, sky: SkyState): void {
  sunlight(c, w, h, sky);
  overcast(c, w, h, sky);
  c.globalCompositeOperation = 'source-over';
}

/** A low sun; not through clouds, and snow is as bright as can be. */
function sunlight(c: Context, w: number, h: number, { id, dawn, dusk, dark }: SkyState): void {
  const sun = id === RAIN || id === SNOW ? 0 : Math.max(dawn, dusk) * (1 - dark);
  if (sun <= FAINT) return;
  c.globalCompositeOperation = 'color-dodge';
  c.fillStyle = css(SUNLIGHT.map((part) => part * sun));
  c.fillRect(0, 0, w, h);
}

function overcast(c: Context, w: number, h: number, { id, dark }: SkyState): void {
  if (id !== RAIN || dark >= 1) return;
  c.globalCompositeOperation = 'multiply';
  c.globalAlpha = 1 - dark;
  c.fillStyle = CLOUDY;
  c.fillRect(0, 0, w, h);
  c.globalAlpha = 1;
}
