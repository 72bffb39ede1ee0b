/** What a season leaves on the town's ground: snow, wet stone and puddles, crystals. Drawn into the ground's tiles, once. */
import { type Context, offscreen } from '../../../../../shared/drawing/canvas.ts';
import { crystal, crystalLight, puddle } from '../../../../../shared/drawing/season-land.ts';
import { sheet } from '../../../../../shared/drawing/sheets.ts';
import { BUILDING_FOOT, buildingArt, buildingSize } from '../models.ts';
import { diamond, rand, sprite } from '../drawing.ts';
import { cellKey, GRID, project, type WorldPoint, type WorldRect } from '../grid.ts';
import type { CityScene } from '../scene.ts';
import { CELLS, type GroundPaths } from './paving.ts';
import { LAST_CELL } from './streets.ts';

/** A building whose picture shows in wet stone. */
export interface Mirrored extends WorldPoint {
  id: string;
  level: number;
}

/** Snow on paving: thin where people walk. */
export function snowyPaving(c: Context, { paving, tints, seams, streets }: GroundPaths): void {
  c.save();
  c.transform(...CELLS);
  c.lineJoin = 'round';
  c.strokeStyle = '#f6f9ff';
  c.lineWidth = 0.42;
  c.stroke(paving);
  c.fillStyle = '#edf2fdb3';
  c.fill(paving);
  tints.forEach((tint, i) => {
    c.fillStyle = ['#ffffff80', '#ffffff33', '#c8d6f033', '#ffffff66'][i]!;
    c.fill(tint);
  });
  c.strokeStyle = '#93a6cc59';
  c.lineWidth = 0.045;
  c.stroke(seams);
  c.restore();
  // What the shovels threw aside.
  c.lineJoin = c.lineCap = 'round';
  c.strokeStyle = '#b9c8e6';
  c.lineWidth = 57;
  c.stroke(streets);
  c.strokeStyle = '#fbfdff';
  c.lineWidth = 54;
  c.stroke(streets);
}

export function snowyStreets(c: Context, { streets }: GroundPaths): void {
  c.strokeStyle = '#eaf1ff4d';
  c.lineWidth = 36;
  c.stroke(streets);
}

const pools = new WeakMap<CityScene, Path2D>();

/** Where water stands: on some of the cells that no building takes, most of all on paving. */
function puddles(scene: CityScene): Path2D {
  const known = pools.get(scene);
  if (known) return known;
  const path = new Path2D();
  for (let y = 0; y <= LAST_CELL; y++)
    for (let x = 0; x <= LAST_CELL; x++) {
      const seed = cellKey(x, y) + 500;
      const room = Math.min(...scene.sites.map((site) => Math.max(Math.abs(site.x - x), Math.abs(site.y - y))));
      if (room < 2.5 || rand(seed) > (room < 4 ? 0.3 : 0.07)) continue;
      const spot = project(x + rand(seed + 1) - 0.5, y + rand(seed + 2) - 0.5);
      puddle(path, spot.x, spot.y, seed, 13 + 15 * rand(seed + 4));
    }
  pools.set(scene, path);
  return path;
}

/** From a plot's middle to the foot of a building's front corner, and how fast its walls run to the sides. */
const [FOOT, EDGE] = [50, 0.625];
const SOFT = 110;
/** Wet stone draws everything out downwards: a reflection keeps so many pixels across, and so few of its height. */
const [ACROSS, DOWN] = [36, 9];
const mirrors = new Map<string, HTMLCanvasElement>();

/** A building's colours as wet stone shows them, fading with its height. */
function mirrorOf(id: string, level: number): HTMLCanvasElement | null {
  const art = buildingArt(id, level);
  if (!art || !sheet(art.sheet)) return null;
  const key = `${art.sheet} ${art.cell}`;
  const known = mirrors.get(key);
  if (known) return known;
  const c = offscreen(SOFT, SOFT);
  const fade = c.createLinearGradient(0, 0, 0, SOFT);
  const smear = offscreen(ACROSS, DOWN);
  sprite(smear, art.sheet, art.cell, ACROSS / 2, DOWN / 2, ACROSS, DOWN);
  c.drawImage(smear.canvas, 0, 0, SOFT, SOFT);
  fade.addColorStop(0.02, '#0000');
  fade.addColorStop(0.75, '#000');
  c.globalCompositeOperation = 'destination-in';
  c.fillStyle = fade;
  c.fillRect(0, 0, SOFT, SOFT);
  mirrors.set(key, c.canvas);
  return c.canvas;
}

/** Whether a building's picture is there, if it has one. */
export function isMirrored({ id, level }: Mirrored): boolean {
  const art = buildingArt(id, level);
  return !art || !!sheet(art.sheet);
}

function reflection(c: Context, { id, level, x, y }: Mirrored): void {
  const art = mirrorOf(id, level);
  if (!art) return;
  const size = buildingSize(id, level);
  for (const side of [0, 1]) {
    c.save();
    c.translate(x, y);
    c.transform(1, side ? -2 * EDGE : 2 * EDGE, 0, -1, 0, 2 * FOOT);
    const half = (side * SOFT) / 2;
    c.drawImage(art, half, 0, SOFT / 2, SOFT, side ? 0 : -size / 2, BUILDING_FOOT - size, size / 2, size);
    c.restore();
  }
}

/** The houses whose reflection may reach into a part of the ground. */
export const mirroredIn = (houses: readonly Mirrored[], { left, top, right, bottom }: WorldRect): Mirrored[] =>
  houses.filter(({ x, y }) => x + 130 > left && x - 130 < right && y + 330 > top && y < bottom);

let mirrored: Context | undefined;

/** The reflections of some houses, where a surface would show them: drawn once for stone and for puddles. */
function reflections(c: Context, houses: readonly Mirrored[]): HTMLCanvasElement | null {
  if (!houses.length) return null;
  const { width, height } = c.canvas;
  mirrored ??= offscreen(width, height);
  mirrored.setTransform(1, 0, 0, 1, 0, 0);
  mirrored.clearRect(0, 0, width, height);
  mirrored.setTransform(c.getTransform());
  for (const house of houses) reflection(mirrored, house);
  return mirrored.canvas;
}

function mirror(c: Context, images: HTMLCanvasElement | null, strength: number): void {
  if (!images) return;
  const world = c.getTransform();
  c.setTransform(1, 0, 0, 1, 0, 0);
  c.globalAlpha = strength;
  c.drawImage(images, 0, 0);
  c.globalAlpha = 1;
  c.setTransform(world);
}

/** The bright sky lies on wet surfaces in long soft streaks. */
function gleam(c: Context, { left, top, right, bottom }: WorldRect): void {
  const sheen = c.createLinearGradient(-420, -260, 420, 260);
  for (let i = 0; i <= 18; i++) sheen.addColorStop(i / 18, `rgb(214 232 250 / ${i % 2 ? 0.3 : 0.02})`);
  c.fillStyle = sheen;
  c.fillRect(left, top, right - left, bottom - top);
}

/** Does something with the paving, whose outline is in cells, and goes on in world units. */
function inCells(c: Context, act: () => void): void {
  const world = c.getTransform();
  c.transform(...CELLS);
  act();
  c.setTransform(world);
}

function soak(c: Context, { paving, streets }: GroundPaths, { left, top, right, bottom }: WorldRect): void {
  c.save();
  c.globalCompositeOperation = 'multiply';
  c.fillStyle = '#bccdd0';
  c.fillRect(left, top, right - left, bottom - top);
  c.fillStyle = '#a3b0cb';
  inCells(c, () => c.fill(paving));
  c.lineWidth = 45;
  c.lineCap = c.lineJoin = 'round';
  c.strokeStyle = '#8f9bbb';
  c.stroke(streets);
  c.restore();
}

/** Darkens the wet ground and lets stone and puddles mirror what stands behind them. */
export function wetGround(
  c: Context,
  scene: CityScene,
  paths: GroundPaths,
  houses: readonly Mirrored[],
  rect: WorldRect,
): void {
  const images = reflections(c, mirroredIn(houses, rect));
  soak(c, paths, rect);
  c.save();
  inCells(c, () => c.clip(paths.paving));
  gleam(c, rect);
  mirror(c, images, 0.42);
  c.restore();

  const water = puddles(scene);
  c.save();
  c.lineJoin = 'round';
  c.lineWidth = 5;
  c.strokeStyle = '#1c2c4a3d';
  c.stroke(water);
  c.fillStyle = '#9dbbd9';
  c.fill(water);
  c.clip(water);
  mirror(c, images, 0.75);
  gleam(c, rect);
  c.lineWidth = 2.4;
  c.strokeStyle = '#f2f9ffb3';
  c.translate(0, 1.4);
  c.stroke(water);
  c.restore();
}

interface Crystal extends WorldPoint {
  seed: number;
  size: number;
}

const fields = new WeakMap<CityScene, Crystal[]>();
/** They keep this distance, in world units, so that their light stays apart. */
const APART = 150;

/** Where crystals stand: on free cells, the same at every paint. */
function crystalsOf(scene: CityScene): Crystal[] {
  const known = fields.get(scene);
  if (known) return known;
  const found: Crystal[] = [];
  for (let y = 1; y < LAST_CELL; y++)
    for (let x = 1; x < LAST_CELL; x++) {
      const seed = x + GRID * y + 4000;
      if (rand(seed) > 0.11 || scene.network.has(cellKey(x, y))) continue;
      if (scene.sites.some((site) => Math.max(Math.abs(site.x - x), Math.abs(site.y - y)) < 3)) continue;
      if (scene.yards.some((yard) => Math.max(Math.abs(yard.x - x), Math.abs(yard.y - y)) < 3)) continue;
      const point = project(x, y);
      if (found.some((other) => Math.hypot(other.x - point.x, 1.6 * (other.y - point.y)) < APART)) continue;
      found.push({ ...point, seed, size: 0.8 + 0.6 * rand(seed + 7) });
    }
  fields.set(scene, found);
  return found;
}

/** Draws the crystals and the coloured light that they throw; the light first, so that none falls on a crystal. */
export function crystals(c: Context, scene: CityScene, rect: WorldRect): void {
  const near = crystalsOf(scene).filter(
    ({ x, y }) => x > rect.left - 260 && x < rect.right + 60 && y > rect.top - 60 && y < rect.bottom + 170,
  );
  for (const { x, y, size } of near) crystalLight(c, x + 4, y - 4, 200 * size, 0.95);
  for (const { x, y, seed, size } of near) {
    diamond(c, x + 6, y, 0.42 * size, '#1c183038');
    crystal(c, x, y, size, seed);
  }
}
