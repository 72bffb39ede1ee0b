/**
 * The ground on show. It is drawn once, in tiles, and copied; a drag adds only the tiles that it uncovers. When something
 * in it changes, the new tiles are drawn a few at every paint, and the old ones stay on show until all of them are there;
 * a zoom under way stretches them.
 */
import { type Context, offscreen } from '../../../../../shared/drawing/canvas.ts';
import type { CityProjection, WorldRect } from '../grid.ts';
import type { CityScene } from '../scene.ts';
import { drawGround, landed, picturesOf, type Soil } from './ground.ts';

/** Device pixels of a tile's side. */
const SIDE = 256;
/** Tiles that one paint draws while nobody waits for them, and the time after which it leaves the others, ms. */
const BUDGET = 14;
const LONGEST = 22;
/** How long the first picture of a town waits for those of its land, ms. */
const PATIENCE = 1500;
/** How far a zoom under way may stretch the tiles. */
const STRETCH = 1.4;

interface Drawing {
  layer: Context;
  /** The pictures that were there when it was drawn. */
  pictures: number;
}

interface Tile extends Drawing {
  column: number;
  row: number;
  /** The same with pictures that came later; it shows when its neighbours are as far. */
  next: Drawing | null;
}

/** Tiles of one look at one scale. Column 0 and row 0 start at the town's origin. */
interface TileSet {
  scene: CityScene;
  look: string;
  /** Device pixels a world unit. */
  k: number;
  tiles: Map<number, Tile>;
}

export interface GroundCache {
  now: TileSet;
  /** What covers for missing tiles. */
  before: TileSet | null;
  /** Surfaces to draw on again. */
  spare: Context[];
  /** Monotonic ms of the first paint, until there was a whole ground to show. */
  since: number | null;
  /** The town's origin in the last paint, and how far it had moved then, in device pixels. */
  at: { x: number; y: number };
  drift: { x: number; y: number };
}

/** The tiles that a view shows, and where they lie on the canvas, in device pixels. */
interface Frame {
  left: number;
  right: number;
  top: number;
  bottom: number;
  /** The town's origin. */
  x: number;
  y: number;
  /** Size of one tile, and of the canvas. */
  side: number;
  width: number;
  height: number;
}

const keyOf = (column: number, row: number): number => (column + 4096) * 8192 + row + 4096;

function frameOf(set: TileSet, k: number, x: number, y: number, width: number, height: number): Frame {
  const side = (SIDE * k) / set.k;
  return {
    left: Math.floor(-x / side),
    right: Math.ceil((width - x) / side) - 1,
    top: Math.floor(-y / side),
    bottom: Math.ceil((height - y) / side) - 1,
    x,
    y,
    side,
    width,
    height,
  };
}

function show(c: Context, { column, row, layer }: Tile, { x, y, side }: Frame): void {
  // Common rounded edges leave no gap between stretched tiles.
  const left = Math.round(x + column * side);
  const top = Math.round(y + row * side);
  if (side === SIDE) c.drawImage(layer.canvas, left, top);
  else {
    const right = Math.round(x + (column + 1) * side);
    const bottom = Math.round(y + (row + 1) * side);
    c.drawImage(layer.canvas, left, top, right - left, bottom - top);
  }
}

function give(cache: GroundCache, { layer, next }: Tile): void {
  cache.spare.push(layer);
  if (next) cache.spare.push(next.layer);
}

function release(cache: GroundCache, set: TileSet | null): void {
  if (set) for (const tile of set.tiles.values()) give(cache, tile);
}

/** Gives back what lies farther from the view than so many tiles. */
function forget(cache: GroundCache, { left, right, top, bottom }: Frame, rim: number): void {
  for (const [key, tile] of cache.now.tiles) {
    const { column, row } = tile;
    if (column >= left - rim && column <= right + rim && row >= top - rim && row <= bottom + rim) continue;
    cache.now.tiles.delete(key);
    give(cache, tile);
  }
  cache.spare.length = Math.min(cache.spare.length, bottom - top + 1);
}

function complete(set: TileSet, { left, right, top, bottom }: Frame): boolean {
  for (let row = top; row <= bottom; row++) {
    for (let column = left; column <= right; column++) if (!set.tiles.has(keyOf(column, row))) return false;
  }
  return true;
}

/** Everything but scene and pictures that the ground depends on. */
function lookOf({ era, placement, lots, season, houses }: Soil): string {
  let look = `${era} ${season}`;
  for (const { level } of houses) look += ` ${level}`;
  if (placement) look += ` ${placement.x} ${placement.y}`;
  for (const lot of lots) look += ` ${lot.level}${lot.working}`;
  return look;
}

/** The ground as it shows in one paint. */
interface Ground {
  sets: { set: TileSet; frame: Frame }[];
  /** A tile beside the view that was just drawn. */
  ahead: Tile | null;
}

/** Lets go of the tiles that were drawn ahead. */
export function restGround({ ground }: CityScene, view: CityProjection, width: number, height: number): void {
  if (!ground) return;
  const ratio = width / view.w;
  forget(ground, frameOf(ground.now, ground.now.k, ratio * view.x, ratio * view.y, width, height), 0);
  ground.spare.length = 0;
}

/**
 * Makes the ground of a view ready; `resting` while no zoom is under way. `width` and `height` are device pixels. Who is
 * `patient` gets nothing until the first ground is whole, and paints on. With `spare` time, a tile beside the view is drawn.
 */
export function prepareGround(
  soil: Soil,
  view: CityProjection,
  width: number,
  height: number,
  resting: boolean,
  patient: boolean,
  spare: boolean,
): Ground | null {
  const ratio = width / view.w;
  const k = ratio * view.s;
  const x = Math.round(view.x * ratio);
  const y = Math.round(view.y * ratio);
  const place = (set: TileSet) => frameOf(set, k, x, y, width, height);
  const look = lookOf(soil);
  const { scene } = soil;
  const fresh = (): TileSet => ({ scene, look, k, tiles: new Map() });
  const cache = (scene.ground ??= {
    now: fresh(),
    before: null,
    spare: [],
    since: performance.now(),
    at: { x, y },
    drift: { x: 0, y: 0 },
  });
  const first = patient && cache.since !== null;
  if (first && !landed(soil) && performance.now() - cache.since! < PATIENCE) return null;
  const stretch = k / cache.now.k;
  const sharp = stretch === 1 || (!resting && stretch < STRETCH && stretch > 1 / STRETCH);
  if (cache.now.scene !== scene || cache.now.look !== look || !sharp) {
    // A set that was never finished covers for nothing.
    if (!cache.before || complete(cache.now, place(cache.now))) {
      release(cache, cache.before);
      cache.before = cache.now;
    } else release(cache, cache.now);
    cache.now = fresh();
  }
  const { now, before } = cache;
  const frame = place(now);
  const old = before && place(before);
  const covered = !!old && complete(before, old);
  const missing = drawMissing(cache, soil, frame, covered || first);
  if (missing && covered) return { sets: [{ set: before, frame: old }], ahead: null };
  if (missing) return null;
  cache.since = null;
  release(cache, before);
  cache.before = null;
  forget(cache, frame, 1);
  const { at } = cache;
  if (x !== at.x || y !== at.y) cache.drift = { x: x - at.x, y: y - at.y };
  cache.at = { x, y };
  return { sets: [{ set: now, frame }], ahead: spare ? drawAhead(cache, soil, frame) : null };
}

/** The tile around the view that a drag needs first, of those that are not there yet. */
function nextAhead(
  { now, drift }: GroundCache,
  { left, right, top, bottom, x, y, side, width, height }: Frame,
): { column: number; row: number } | null {
  /** Paints until a line of tiles shows; 0 when it does, and none when the town goes the other way. */
  const wait = (gap: number, speed: number): number => (gap <= 0 ? 0 : speed > 0 ? gap / speed : Infinity);
  let next: { column: number; row: number } | null = null;
  let soonest = Infinity;
  for (let row = top - 1; row <= bottom + 1; row++) {
    const inner = row >= top && row <= bottom;
    const above = wait(-(y + (row + 1) * side), drift.y);
    const below = wait(y + row * side - height, -drift.y);
    for (let column = left - 1; column <= right + 1; column += inner ? right - left + 2 : 1) {
      if (now.tiles.has(keyOf(column, row))) continue;
      const before = wait(-(x + (column + 1) * side), drift.x);
      const after = wait(x + column * side - width, -drift.x);
      const due = Math.max(above, below, before, after);
      if (next && due >= soonest) continue;
      soonest = due;
      next = { column, row };
    }
  }
  return next;
}

function drawAhead(cache: GroundCache, soil: Soil, frame: Frame): Tile | null {
  const { now } = cache;
  const next = nextAhead(cache, frame);
  if (!next) return null;
  const { column, row } = next;
  const drawing = drawTile(cache, soil, column, row, picturesOf(soil, rectOf(now, column, row)));
  const tile = { column, row, ...drawing, next: null };
  now.tiles.set(keyOf(column, row), tile);
  return tile;
}

const rectOf = ({ k }: TileSet, column: number, row: number): WorldRect => {
  const size = SIDE / k;
  return { left: column * size, top: row * size, right: (column + 1) * size, bottom: (row + 1) * size };
};

function drawTile(
  { now, spare }: GroundCache,
  soil: Soil,
  column: number,
  row: number,
  pictures: number,
  layer = spare.pop() ?? offscreen(SIDE, SIDE),
): Drawing {
  layer.imageSmoothingQuality = 'high';
  layer.setTransform(now.k, 0, 0, now.k, -column * SIDE, -row * SIDE);
  drawGround(layer, soil, pictures, rectOf(now, column, row), now.k);
  return { layer, pictures };
}

/** Draws tiles that a view lacks, all of them unless there is time; true when some are still missing. */
function drawMissing(cache: GroundCache, soil: Soil, frame: Frame, patient: boolean): boolean {
  const { tiles } = cache.now;
  let budget = BUDGET;
  const end = performance.now() + LONGEST;
  let missing = false;
  let outdated = false;
  for (let row = frame.top; row <= frame.bottom; row++) {
    for (let column = frame.left; column <= frame.right; column++) {
      const key = keyOf(column, row);
      const tile = tiles.get(key);
      const known = tile?.next ?? tile;
      const there = picturesOf(soil, rectOf(cache.now, column, row));
      // A picture that is no longer asked for may stay.
      if (known && !(there & ~known.pictures)) continue;
      const late = budget <= 0 || (budget < BUDGET && performance.now() > end);
      if (late && (tile || patient)) {
        if (tile) outdated = true;
        else missing = true;
        continue;
      }
      budget--;
      if (tile) tile.next = drawTile(cache, soil, column, row, there | known!.pictures, tile.next?.layer);
      else tiles.set(key, { column, row, ...drawTile(cache, soil, column, row, there), next: null });
    }
  }
  if (!outdated) renew(cache);
  return missing;
}

/** Shows all tiles with their newest pictures. */
function renew({ now, spare }: GroundCache): void {
  for (const tile of now.tiles.values()) {
    if (!tile.next) continue;
    spare.push(tile.layer);
    Object.assign(tile, tile.next, { next: null });
  }
}

/** Copies the ground onto the canvas, within its clip. */
export function copyGround(c: Context, { sets, ahead }: Ground): void {
  c.save();
  c.setTransform(1, 0, 0, 1, 0, 0);
  c.imageSmoothingQuality = 'low';
  for (const { set, frame } of sets) {
    // Browsers carry out what was drawn on a surface when it is first copied.
    if (ahead) show(c, ahead, frame);
    for (let row = frame.top; row <= frame.bottom; row++) {
      for (let column = frame.left; column <= frame.right; column++) {
        const tile = set.tiles.get(keyOf(column, row));
        if (tile) show(c, tile, frame);
      }
    }
  }
  c.restore();
}
