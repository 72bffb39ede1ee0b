/**
 * Where the world ends: its land runs on a little to a coast, and far out on the sea lie clouds. Areas are in units of the
 * continent, `z` is pixels a unit.
 */
import { noise } from '../arithmetic.ts';
import { type Context, offscreen } from './canvas.ts';
import { type Area, closeSquares, coastIn, CONTINENT, SQUARES, PIXELS, RIM, SPAN, type Square } from './close-land.ts';
import { waterOn } from './continent.ts';
import { seasonOnLand, SNOW, snowOn } from './season-land.ts';
import { GRIDS, sheet, sheetFailed } from './sheets.ts';
import { firstSight, type Tiny } from './tiny-lands.ts';

/** Open water, as the outermost squares show it. */
export const SEA = '#35a8cc';

/** Pixels of a cell that are left empty on each of its sides. */
const AIR = 2;

/** Units between clouds, half the width of one, and from the coast to the first ones. */
const CLOUDS = 40;
const CLOUD = 13;
const CLEAR = 52;
/** How many of their places are taken near the coast and far out, and how much a unit adds on the way. */
const CLOUDY = { least: 0.14, most: 0.45, more: 1 / 200 };

export const reachesOut = ({ left, top, right, bottom }: Area): boolean =>
  left < 0 || top < 0 || right > CONTINENT || bottom > CONTINENT;

/** The sheet has only the squares round the world, row by row. */
export function coastCell([column, row]: Square): number {
  const across = SQUARES + 2;
  if (row < 0) return column + 1;
  if (row === SQUARES) return across + 2 * SQUARES + column + 1;
  return across + 2 * row + (column < 0 ? 0 : 1);
}

/** The coast from afar, or plain water until it is there. */
export function coast(c: Context, area: Area, z: number): void {
  c.fillStyle = SEA;
  c.fillRect(area.left * z, area.top * z, (area.right - area.left) * z, (area.bottom - area.top) * z);
  const squares = coastIn(area);
  const picture = squares.length ? sheet('shores') : null;
  if (!picture) return;
  const [columns] = GRIDS.shores;
  const side = picture.width / columns;
  const k = ((side - 2 * AIR) * PIXELS) / (PIXELS + 2 * RIM) / SPAN;
  const rim = (side - k * SPAN) / 2;
  // Neighbours overlap a little, so that no seam shows.
  const edge = 0.5;
  const span = SPAN + 2 * edge;
  for (const square of squares) {
    const cell = coastCell(square);
    const [x, y] = [cell % columns, Math.floor(cell / columns)].map((n) => n * side + rim - edge * k) as [
      number,
      number,
    ];
    const [left, top] = square.map((n) => (n * SPAN - edge) * z) as [number, number];
    c.drawImage(picture, x, y, span * k, span * k, left, top, span * z, span * z);
  }
}

/** Whether an area's coast has come, or cannot be had; asking fetches it. */
export const coastReady = (area: Area): boolean => !coastIn(area).length || !!sheet('shores') || sheetFailed('shores');

let wet: Uint8Array | undefined;

/** Whether the sea round the continent is open at a point; false on it, and where clouds may lie. */
export function isSea(x: number, y: number): boolean {
  const point = { left: x, top: y, right: x, bottom: y };
  const far = CONTINENT + SPAN;
  if (!reachesOut(point) || x < -SPAN || y < -SPAN || x >= far || y >= far) return false;
  const side = Math.round(CONTINENT + 2 * SPAN);
  if (!wet && sheet('shores')) {
    const c = offscreen(side, side);
    c.translate(SPAN, SPAN);
    coast(c, { left: -SPAN, top: -SPAN, right: far, bottom: far }, 1);
    wet = waterOn(c);
  }
  return wet?.[Math.floor(y + SPAN) * side + Math.floor(x + SPAN)] === 1;
}

/** Dots of a square that tell where snow lies on the coast, about as large as the continent's. */
const DOTS = 8;
let drifts: Tiny | undefined;

/** Where snow lies on the coast: read from its picture, which must be there, as on the continent. */
function snowOnCoast(): HTMLCanvasElement {
  if (drifts) return firstSight(drifts);
  const side = DOTS * (SQUARES + 2);
  const c = offscreen(side, side);
  c.translate(DOTS, DOTS);
  coast(c, { left: -SPAN, top: -SPAN, right: CONTINENT + SPAN, bottom: CONTINENT + SPAN }, DOTS / SPAN);
  const { data } = c.getImageData(0, 0, side, side);
  const looks = Array.from({ length: side * side }, (_, i) => snowOn(data[4 * i]!, data[4 * i + 1]!, data[4 * i + 2]!));
  const colors = [...new Set(looks)];
  const pixels = looks.map((look) => String.fromCharCode(97 + colors.indexOf(look))).join('');
  drifts = { w: side, palette: colors.join(''), digits: 8, pixels };
  return firstSight(drifts);
}

/** Snow reaches as far as the coast is painted, rain and light lie on the open sea too. */
function wear(c: Context, season: number, { left, top, right, bottom }: Area, z: number): void {
  if (season !== SNOW) return seasonOnLand(c, season, left * z, top * z, (right - left) * z, (bottom - top) * z);
  if (!sheet('shores')) return;
  const whole = CONTINENT + 2 * SPAN;
  seasonOnLand(c, season, -SPAN * z, -SPAN * z, whole * z, whole * z, snowOnCoast);
}

/** Everything beyond the continent, which is painted over it afterwards; `ratio` is the screen's pixels a CSS pixel. */
export function shores(c: Context, area: Area, z: number, ratio: number, season: number): void {
  coast(c, area, z);
  closeSquares(c, coastIn(area), area, z, ratio);
  wear(c, season, area, z);
  clouds(c, area, z);
}

/** Bulges of a cloud: where they lie on it, and how large they are. */
const BULGES = [
  [-0.95, 0.1, 0.42],
  [-0.42, -0.16, 0.6],
  [0.2, -0.22, 0.66],
  [0.78, 0.02, 0.5],
  [1.25, 0.16, 0.3],
] as const;

function cloud(c: Context, x: number, y: number, size: number, side: number): void {
  const puffs = (lift: number, share: number, color: string): void => {
    c.beginPath();
    for (const [dx, dy, width] of BULGES) {
      const [u, f] = [x + side * dx * size, y + (dy - lift) * size];
      const r = width * size * share;
      c.moveTo(u + r, f);
      c.ellipse(u, f, r, 0.72 * r, 0, 0, 7);
    }
    c.fillStyle = color;
    c.fill();
  };
  puffs(-1.5, 0.95, '#0b46662e');
  puffs(0, 1, '#c4deebe0');
  puffs(0.1, 0.9, '#ffffffe8');
}

function clouds(c: Context, { left, top, right, bottom }: Area, z: number): void {
  const first = (n: number): number => Math.floor(n / CLOUDS) - 2;
  for (let j = first(top); j * CLOUDS < bottom + 2 * CLOUDS; j++)
    for (let i = first(left); i * CLOUDS < right + 2 * CLOUDS; i++) {
      const seed = 61 * i + 977 * j;
      const [x, y] = [(i + noise(seed)) * CLOUDS, (j + noise(seed + 1)) * CLOUDS];
      const far = Math.hypot(Math.max(-x, 0, x - CONTINENT), Math.max(-y, 0, y - CONTINENT)) - CLEAR;
      if (far < 0 || noise(seed + 2) > Math.min(CLOUDY.most, CLOUDY.least + CLOUDY.more * far)) continue;
      cloud(c, x * z, y * z, CLOUD * z * (0.7 + 0.8 * noise(seed + 3)), noise(seed + 4) > 0.5 ? 1 : -1);
    }
}
