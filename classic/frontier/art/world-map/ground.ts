/** What the map's land is made of, and everything that grows or glimmers on it. It carries no rule of the game. */
import { type Theme, theme as themeOf, tileOf } from '../../ground/lookups.ts';
import { regionOf } from '../../ground/geography.ts';
import type { Tile } from '../../ground/records.ts';
import { PASSAGES } from '../../territory/passages/tables.ts';
import { clamp, offscreen } from '../../../../shared/drawing/canvas.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';
import { dot, ellipse, glow } from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { mapSprite } from '../../../../shared/drawing/map-sprites.ts';

/** Ground types; those below water are the columns of `wilds`. */
export const SNOW = 0;
export const DESERT = 1;
const SOUTH = 2;
const TEMPERATE = 3;
export const WATER = 4;

const SAMPLES = 128;
let groundSamples: Uint8ClampedArray | null = null;

/** The painted continent, small enough to read its colours. */
function samples(): Uint8ClampedArray | null {
  const continent = !groundSamples && sheet('continent');
  if (!continent) return groundSamples;
  const c = offscreen(SAMPLES, SAMPLES);
  c.imageSmoothingQuality = 'high';
  c.drawImage(continent, 0, 0, SAMPLES, SAMPLES);
  groundSamples = c.getImageData(0, 0, SAMPLES, SAMPLES).data;
  return groundSamples;
}

/**
 * The ground type at a sector, so that plants and sites follow the painted snowline, sand and sea. Without the picture
 * it follows the region.
 */
export function biome(v: Pick<BoardView, 'w' | 'h'>, at: { x: number; y: number }, region: () => number): number {
  const pixels = samples();
  if (!pixels) return region();
  const fx = (at.x + 0.5) / v.w;
  const fy = (at.y + 0.5) / v.h;
  const col = Math.floor(SAMPLES * fx);
  const row = Math.floor(SAMPLES * fy);
  if (col >= 0 && row >= 0 && col < SAMPLES && row < SAMPLES) {
    const i = 4 * (row * SAMPLES + col);
    const [red, green, blue] = [pixels[i]!, pixels[i + 1]!, pixels[i + 2]!];
    if (fy > 0.64 && green > 1.16 * red && blue > 0.69 * green) return WATER;
    const pale = (blue > 1.04 * red && blue > 0.97 * green) || (blue > 175 && blue > 0.92 * red);
    if (fy < 0.48 && pale) return SNOW;
    if (fx > 0.48 && red > 1.06 * green && red > 1.22 * blue) return DESERT;
  }
  return fy > 0.66 ? SOUTH : TEMPERATE;
}

/** Size of the plants in each row of `wilds`, in sectors. */
const PLANTS = [0.24, 0.2, 0.13];

/** Woods and scrub between the settlements. */
export function wilderness(c: Context, g: WorldCamera, v: BoardView, tiles: readonly Tile[]): void {
  const { s } = g;
  texture(c, g);
  if (s < 30 || !sheet('wilds')) return;
  const opacity = c.globalAlpha;
  c.globalAlpha = opacity * clamp((s - 30) / 35, 0, 0.94);
  for (const tile of tiles) {
    const region = () => regionOf(v, tile);
    const ground = biome(v, tile, region);
    if (ground === WATER) continue;
    const x = g.x + (tile.x + 0.5) * s;
    const y = g.y + (tile.y + 0.5) * s;
    const seed = 37 * tile.id + 97 * v.season;
    const count = 1 + Math.floor(noise(seed) * 4);
    for (let j = 0; j < count; j++) {
      const k = seed + 7 * j;
      // The sector's middle stays free for its site; groups spill over its edges.
      const side = noise(k + 2) > 0.5 ? 1 : -1;
      const dx = (noise(k + 1) - 0.5) * 0.98;
      const dy = side * (0.34 + 0.17 * noise(k + 3));
      if (ground === SOUTH && biome(v, { x: tile.x + dx, y: tile.y + dy }, region) === WATER) continue;
      const kind = noise(k + 4);
      const row = kind < 0.26 ? 0 : kind < 0.52 ? 1 : 2;
      const size = s * PLANTS[row]! * (0.75 + 0.75 * noise(k + 5));
      const u = x + s * dx;
      const f = y + s * dy;
      ellipse(c, u, f + 0.25 * size, 0.37 * size, 0.11 * size, '#0f222842');
      mapSprite(c, 'wilds', 4 * row + ground, u, f, size, noise(k + 6) > 0.5);
    }
  }
  c.globalAlpha = opacity;
}

const SHORE = Array.from({ length: 16 }, (_, i) => [Math.cos((i * Math.PI) / 8), Math.sin((i * Math.PI) / 8)] as const);

/** Land under a site that stands in open water. */
export function islet(c: Context, x: number, y: number, r: number, seed: number): void {
  const outline = (across: number, down: number, lift: number) => {
    c.beginPath();
    SHORE.forEach(([dx, dy], i) => {
      const reach = r * (0.42 + 0.09 * noise(seed + i));
      c.lineTo(x + dx * reach * across, y - lift + dy * reach * 0.73 * down);
    });
    c.closePath();
  };
  const paint = (fill: string, edge: string, width: number) => {
    c.fillStyle = fill;
    c.fill();
    c.lineWidth = width;
    c.strokeStyle = edge;
    c.stroke();
  };
  glow(c, x, y, 0.68 * r, '#58efd9b3');
  outline(1, 1, 0);
  paint('#b99765', '#bcffefba', Math.max(1, 0.018 * r));
  outline(0.92, 0.88, 0.037 * r);
  paint('#859640', '#edcb83', 0.027 * r);
  if (r <= 29) return;
  const side = noise(seed) > 0.5 ? 1 : -1;
  mapSprite(c, 'wilds', 6, x - 0.31 * r * side, y + 0.13 * r, 0.29 * r);
  mapSprite(c, 'wilds', 2, x + 0.32 * r * side, y - 0.22 * r, 0.35 * r, side === 1);
}

const GRAIN = 192;
let grain: CanvasPattern | null = null;

/** The pixels of the film grain: black or white, barely opaque, the same on every device. */
function grainPixels(pixels: Uint8ClampedArray): void {
  let seed = 13921;
  for (let i = 0; i < pixels.length; i += 4) {
    seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
    pixels[i] = pixels[i + 1] = pixels[i + 2] = seed & 256 ? 255 : 0;
    pixels[i + 3] = (seed >>> 24) * 0.085;
  }
}

function grainPattern(): CanvasPattern {
  if (grain) return grain;
  const c = offscreen(GRAIN, GRAIN);
  const image = c.createImageData(GRAIN, GRAIN);
  grainPixels(image.data);
  c.putImageData(image, 0, 0);
  grain = c.createPattern(c.canvas, 'repeat')!;
  return grain;
}

/** Grain that fades in close up, where the painted land would look smooth. */
function texture(c: Context, { x, y, s, w, h }: WorldCamera): void {
  if (s < 71) return;
  const scale = clamp(s / 128, 0.6, 2.2);
  c.save();
  c.globalAlpha = clamp((s - 71) / 66, 0, 1);
  c.translate(x, y);
  c.scale(scale, scale);
  c.fillStyle = grainPattern();
  c.fillRect(-x / scale, -y / scale, w / scale, h / scale);
  c.restore();
}

/** Each season's light on the whole land. */
const TINTS = ['#ffcf491a', '#ed561314', '#356ac720', '#882dae14'] as const;
const FROST = 2;
/** The lean of the flecks on each season's passages, in sectors; frost has dots. */
const RISE = [0.053, 0.015, 0, 0.053] as const;
const FLECKS = 18;

/** None before the season has opened its passages. */
export const seasonLight = (v: BoardView): string | null =>
  v.tarrowen?.paths?.routes.length ? TINTS[themeOf(v)] : null;

/** The season's passages and the districts around them. */
export function seasonalTerrain(c: Context, g: WorldCamera, v: BoardView): void {
  const routes = v.tarrowen?.paths?.routes;
  if (!routes?.length) return;
  const { s } = g;
  const theme = themeOf(v);
  const { color } = PASSAGES[theme];
  const reach = 3.8 * s;
  for (const route of routes) {
    const middle = tileOf(v, route.tile);
    const u = g.x + (middle.x + 0.5) * s;
    const f = g.y + (middle.y + 0.5) * s;
    if (u + reach < 0 || f + reach < 0 || u - reach > g.w || f - reach > g.h) continue;
    glow(c, u, f, reach, `${color}8a`);
    for (const id of route.tiles) passageSector(c, g, v, route, id, theme, u, f);
  }
}

function passageSector(
  c: Context,
  g: WorldCamera,
  v: BoardView,
  route: { tile: number; tiles: number[] },
  id: number,
  theme: Theme,
  u: number,
  f: number,
): void {
  const { s } = g;
  const { color } = PASSAGES[theme];
  const p = g.x + tileOf(v, id).x * s;
  const q = g.y + tileOf(v, id).y * s;
  c.fillStyle = `${color}33`;
  c.fillRect(p, q, s, s);

  c.beginPath();
  const edge = (neighbour: number, x1: number, y1: number, x2: number, y2: number) => {
    if (route.tiles.includes(neighbour)) return;
    c.moveTo(p + x1 * s, q + y1 * s);
    c.lineTo(p + x2 * s, q + y2 * s);
  };
  edge(id - 1, 0, 0, 0, 1);
  edge(id + 1, 1, 0, 1, 1);
  edge(id - v.w, 0, 0, 1, 0);
  edge(id + v.w, 0, 1, 1, 1);
  c.strokeStyle = `${color}cc`;
  c.lineWidth = clamp(0.045 * s, 1, 3);
  c.stroke();

  if (id !== route.tile) {
    c.beginPath();
    c.moveTo(p + s / 2, q + s / 2);
    c.lineTo(u, f);
    c.strokeStyle = `${color}b3`;
    c.lineWidth = clamp(0.08 * s, 1, 5);
    c.stroke();
  }

  if (s <= 34) return;
  c.beginPath();
  for (let k = 0; k < FLECKS; k++) {
    const x = p + s * noise(31 * id + k);
    const y = q + s * noise(17 * id + k + 5);
    if (theme === FROST) dot(c, x, y, 0.013 * s, '#e3f8ffbd');
    else {
      c.moveTo(x, y);
      c.lineTo(x + 0.021 * s, y - RISE[theme] * s);
    }
  }
  if (theme === FROST) return;
  c.strokeStyle = `${color}bb`;
  c.lineWidth = Math.max(0.8, 0.014 * s);
  c.stroke();
}
