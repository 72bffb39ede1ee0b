/**
 * The lamps of a town, in three layers of the same part of it: the halos around them, the ground and walls that they light
 * up, and what shines itself. Nearer houses hide the lights behind them.
 */
import { isMonument } from '../../progression/plaza/rules.ts';
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { type Grid, sheet } from '../../../../shared/drawing/sheets.ts';
import { cover, coverCell } from '../sky/covers.ts';
import { DETAIL, illuminate, lantern } from '../sky/lights.ts';
import { RAIN } from '../../../../shared/drawing/season-land.ts';
import { cool, palette } from '../sky/tables.ts';
import { sprite, stamp } from './drawing.ts';
import type { WorldPoint, WorldRect } from './grid.ts';
import { CITADEL } from './ground/landscape.ts';
import type { OuterLot } from './ground/outskirts.ts';
import { BUILDING_FOOT, buildingArt, buildingSize } from './models.ts';
import { monumentPicture } from './places.ts';
import type { CityScene, Site } from './scene.ts';

/** All that the lamps depend on, besides their place on the view. */
export interface LitTown {
  scene: CityScene;
  levels: Readonly<Record<string, number>>;
  /** Of its landmarks. */
  ranks: Readonly<Record<string, number>>;
  lots: readonly OuterLot[];
  season: number;
}

const WARM = '#ffb866';
const COLD = '#8fd8ec';
/** The gate's own lamps stand at this height of the town. */
const GATE = 590;

const DISC = 64;
const discs = new Map<string, HTMLCanvasElement>();

/** Light on the ground: bright to half of its reach, then soft. */
function disc(tint: string): HTMLCanvasElement {
  const known = discs.get(tint);
  if (known) return known;
  const c = offscreen(2 * DISC, 2 * DISC);
  const light = c.createRadialGradient(DISC, DISC, 0, DISC, DISC, DISC);
  for (const [at, alpha] of [
    [0, 'ff'],
    [0.3, 'e0'],
    [0.55, '94'],
    [0.8, '2e'],
    [1, '00'],
  ] as const)
    light.addColorStop(at, tint + alpha);
  c.fillStyle = light;
  c.fillRect(0, 0, 2 * DISC, 2 * DISC);
  discs.set(tint, c.canvas);
  return c.canvas;
}

function pool(c: Context, x: number, y: number, reach: number, tint: string, strength: number): void {
  c.globalAlpha = strength;
  stamp(c, disc(tint), x - reach, y - 0.625 * reach, 2 * reach, 1.25 * reach);
  c.globalAlpha = 1;
}

/** A building as a flat shape: in lamp light, warm at its foot, and black, to hide what shines behind it. */
interface Body {
  lit: HTMLCanvasElement;
  dark: HTMLCanvasElement;
}

const BODY = 64;
const bodies = new Map<string, Body>();

function bodyOf(id: Grid, cell: number): Body | null {
  if (!sheet(id)) return null;
  const key = `${id} ${cell}`;
  const known = bodies.get(key);
  if (known) return known;
  const [lit, dark] = [offscreen(BODY, BODY), offscreen(BODY, BODY)];
  const rise = lit.createLinearGradient(0, BODY, 0, 0);
  rise.addColorStop(0, '#ffb866e6');
  rise.addColorStop(0.32, '#ffb866b8');
  rise.addColorStop(0.55, '#e59a6a59');
  rise.addColorStop(0.85, '#b98a9a14');
  for (const [c, fill] of [
    [lit, rise],
    [dark, '#000'],
  ] as const) {
    sprite(c, id, cell, BODY / 2, BODY / 2, BODY);
    c.globalCompositeOperation = 'source-in';
    c.fillStyle = fill;
    c.fillRect(0, 0, BODY, BODY);
  }
  const made = { lit: lit.canvas, dark: dark.canvas };
  bodies.set(key, made);
  return made;
}

/** Pixels of a building's glow, and the share that it takes of its picture with the air around. */
const GLOW = 96;
const SPREAD = 0.72;
const glows = new Map<string, HTMLCanvasElement>();

/** A building's own lights, and those that they spread: the glow made tiny and large again, which softens it. */
function glowOf(id: Grid, cell: number): HTMLCanvasElement | null {
  if (!cover('glow', id)) return null;
  const key = `${id} ${cell}`;
  const known = glows.get(key);
  if (known) return known;
  let [size, soft] = [14, offscreen(14, 14)];
  coverCell(soft, 'glow', id, cell, size / 2, size / 2, SPREAD * size);
  while (size < 50) {
    const next = offscreen(2 * size, 2 * size);
    next.drawImage(soft.canvas, 0, 0, 2 * size, 2 * size);
    [size, soft] = [2 * size, next];
  }
  const side = 2 * Math.round(GLOW / SPREAD / 2);
  const c = offscreen(side, side);
  c.globalCompositeOperation = 'lighter';
  c.globalAlpha = 0.5;
  c.drawImage(soft.canvas, 0, 0, side, side);
  c.globalAlpha = 0.8;
  coverCell(c, 'glow', id, cell, side / 2, side / 2, GLOW);
  glows.set(key, c.canvas);
  return c.canvas;
}

function glowing(c: Context, id: Grid, cell: number, x: number, y: number, size: number): void {
  const glow = glowOf(id, cell);
  if (!glow) return;
  const wide = (size * glow.width) / GLOW;
  c.globalCompositeOperation = 'lighter';
  stamp(c, glow, x - wide / 2, y - wide / 2, wide, wide);
  c.globalCompositeOperation = 'source-over';
}

/**
 * Lights over wet stone begin at the two front edges of the plot, which rise to the sides by so much of its width, and
 * reach so far down, in world units. Their picture has so many pixels for the width of a building of that size.
 */
const TRAIL = { rise: 0.3125, reach: 190, size: 200, pixels: 104 };
const trails = new Map<string, HTMLCanvasElement>();

/** Each column of a building's glow, drawn out to a streak that fades. */
function trailOf(id: Grid, cell: number): HTMLCanvasElement | null {
  if (!cover('glow', id)) return null;
  const key = `${id} ${cell}`;
  const known = trails.get(key);
  if (known) return known;
  const [columns, height] = [26, 64];
  const flat = offscreen(columns, 4);
  // Several rows of the glow fall on one: all of them count.
  flat.globalCompositeOperation = 'lighter';
  for (let i = 0; i < 4; i++) coverCell(flat, 'glow', id, cell, columns / 2, 1 + i * 0.7, columns, 9);
  const streak = offscreen(columns, height);
  streak.drawImage(flat.canvas, 0, 1, columns, 2, 0, 0, columns, height);
  const fade = streak.createLinearGradient(0, 0, 0, height);
  fade.addColorStop(0, '#000');
  fade.addColorStop(0.25, '#000c');
  fade.addColorStop(1, '#0000');
  streak.globalCompositeOperation = 'destination-in';
  streak.fillStyle = fade;
  streak.fillRect(0, 0, columns, height);

  const { rise, reach, size, pixels } = TRAIL;
  const k = pixels / size;
  const c = offscreen(pixels, Math.ceil(k * (rise * size + reach)));
  c.globalAlpha = 0.5;
  for (const side of [0, 1]) {
    c.setTransform(k, (side ? -2 : 2) * rise * k, 0, k, pixels / 2, rise * pixels);
    c.drawImage(streak.canvas, (side * columns) / 2, 0, columns / 2, height, side ? 0 : -size / 2, 0, size / 2, reach);
  }
  trails.set(key, c.canvas);
  return c.canvas;
}

function streaks(c: Context, id: Grid, cell: number, x: number, y: number, size: number): void {
  const trail = trailOf(id, cell);
  if (!trail) return;
  const rise = TRAIL.rise * size;
  c.globalCompositeOperation = 'lighter';
  stamp(c, trail, x - size / 2, y + 66 - rise, size, rise + TRAIL.reach);
  c.globalCompositeOperation = 'source-over';
}

/** Street lamps stand this many cells apart, in turns on both sides. */
const APART = 4;
const streets = new WeakMap<CityScene, WorldPoint[]>();

function streetLamps(scene: CityScene): WorldPoint[] {
  let lamps = streets.get(scene);
  if (!lamps) {
    lamps = scene.paths.flatMap((path) =>
      path.filter((_, i) => i % APART === 2).map(({ x, y }, i) => ({ x: x + (i % 2 ? 27 : -27), y: y + 3 })),
    );
    streets.set(scene, lamps);
  }
  return lamps;
}

interface Standing {
  sheet: Grid;
  cell: number;
  size: number;
  /** How far its picture's middle lies above the plot's. */
  up: number;
}

/** What stands on a plot and can shine. */
function standing({ levels, ranks }: LitTown, id: string): Standing | null {
  if (isMonument(id)) return monumentPicture(id, ranks[id] ?? 0);
  const level = levels[id] ?? 0;
  const art = level > 0 && buildingArt(id, level);
  const size = buildingSize(id, level);
  return art ? { ...art, size, up: size / 2 - BUILDING_FOOT } : null;
}

/** How far the light of a lamp, a building or a district reaches, in world units. */
const REACH = 260;

const near =
  ({ left, top, right, bottom }: WorldRect) =>
  ({ x, y }: WorldPoint): boolean =>
    x + REACH > left && x - REACH < right && y + REACH > top && y - REACH < bottom;

/** Calls `draw` for the houses of a part of the town, the farther ones first. */
function houses(
  town: LitTown,
  rect: WorldRect,
  draw: (plot: Site, house: Standing | null, body: Body | null) => void,
): void {
  const plots = town.scene.plots.filter(near(rect)).sort((a, b) => a.y - b.y);
  for (const plot of plots) {
    const house = standing(town, plot.id);
    draw(plot, house, house && bodyOf(house.sheet, house.cell));
  }
}

/** Lays the shape of a house where `sprite` draws it. */
const shape = (c: Context, art: HTMLCanvasElement, { x, y }: WorldPoint, { size, up }: Standing): void =>
  stamp(c, art, x - size / 2, y - up - size / 2, size, size);

function hide(c: Context, { dark }: Body, plot: WorldPoint, house: Standing): void {
  c.globalCompositeOperation = 'destination-out';
  shape(c, dark, plot, house);
  c.globalCompositeOperation = 'source-over';
}

/** The light around windows and lamps, on an empty surface in world units; `s` is the view's scale. */
export function drawHalos(c: Context, town: LitTown, rect: WorldRect, s: number): void {
  const close = s >= DETAIL;
  const street = close ? streetLamps(town.scene).filter(near(rect)) : [];
  const waiting = street.toSorted((a, b) => b.y - a.y);
  const tint = palette[town.season]!.lamp;
  const upTo = (y: number): void => {
    while (waiting.length && waiting.at(-1)!.y <= y) {
      const lamp = waiting.pop()!;
      lantern(c, lamp.x, lamp.y, tint);
    }
  };
  houses(town, rect, (plot, house, body) => {
    upTo(plot.y);
    if (body) hide(c, body, plot, house!);
    illuminate(c, plot, town.season, close);
  });
  upTo(Infinity);
}

/** What the lamps light up, in their colour, on an empty surface. */
export function drawLitGround(c: Context, town: LitTown, rect: WorldRect): void {
  const seen = near(rect);
  for (const { x, y } of streetLamps(town.scene)) if (seen({ x, y })) pool(c, x, y, 92, WARM, 0.9);
  for (const x of [-27, 27]) pool(c, x, GATE, 110, WARM, 0.9);
  for (const { level, point } of town.lots) if (level && seen(point)) pool(c, point.x, point.y + 10, 150, WARM, 0.6);
  for (const { id, x, y } of town.scene.plots.filter(seen)) {
    pool(c, x, y + 24, id === 'hq' ? 250 : 195, cool.has(id) ? COLD : WARM, 0.62);
    for (const side of [-85, 85])
      if (id === 'hq' || (id.length % 2 === 1) === side > 0) pool(c, x + side, y + 10, 95, WARM, 0.8);
  }
  houses(town, rect, (plot, house, body) => {
    if (!body) return;
    hide(c, body, plot, house!);
    shape(c, body.lit, plot, house!);
  });
}

/** Windows, beacons and crystals, on a black surface. */
export function drawShine(c: Context, town: LitTown, rect: WorldRect): void {
  const towers = cover('glow', 'citadel');
  if (towers) c.drawImage(towers, CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
  for (const { level, point, sheet: id, i } of town.lots)
    if (level && near(rect)(point)) glowing(c, id, i, point.x, point.y - 51, 202);
  houses(town, rect, (plot, house, body) => {
    if (!house) return;
    const { x, y } = plot;
    const { sheet: id, cell, size, up } = house;
    if (body) shape(c, body.dark, plot, house);
    if (town.season === RAIN) streaks(c, id, cell, x, y, size);
    glowing(c, id, cell, x, y - up, size);
  });
}

/** Lets go of what the lamps of houses are prepared from; whoever lights them again prepares it again. */
export function forgetGlows(): void {
  glows.clear();
  trails.clear();
}

/** Which of their pictures are there; asking fetches the others. */
export function lampPictures(town: LitTown): string {
  const there = (id: Grid): string => (cover('glow', id) && sheet(id) ? '+' : '-');
  let all = cover('glow', 'citadel') ? '+' : '-';
  for (const { id } of town.scene.plots) {
    const house = standing(town, id);
    all += house ? `${house.cell}${there(house.sheet)}` : '0';
  }
  for (const { level, sheet: id } of town.lots) all += level ? there(id) : '0';
  return all;
}
