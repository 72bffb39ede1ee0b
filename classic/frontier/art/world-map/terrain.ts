/** Everything on the map that stands still: land, roads, territories and sites. */
import { tileOf } from '../../ground/lookups.ts';
import { regionOf } from '../../ground/geography.ts';
import type { Tile } from '../../ground/records.ts';
import { REGIONS } from '../../territory/season/tables.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { closeLand, CONTINENT } from '../../../../shared/drawing/close-land.ts';
import { FEW, PRISMS, seasonInSector, seasonOnLand } from '../../../../shared/drawing/season-land.ts';
import { sheet, sheetFailed } from '../../../../shared/drawing/sheets.ts';
import { CONTINENT as DOTS, firstSight } from '../../../../shared/drawing/tiny-lands.ts';
import { visible } from './canvas-state.ts';
import type { BoardView, Paint, WorldCamera } from './canvas-state.ts';
import { brackets, glow, GOLD, INK } from '../../../../shared/drawing/map-signs.ts';
import { seasonalTerrain, seasonLight, wilderness } from './ground.ts';
import { isOverview } from './overview.ts';
import { drawRealms, realms } from './realms.ts';
import { drawRoads } from './roads.ts';
import { built, LARGE, major, outpost, sites } from './sites.ts';
import { landArea, surroundings } from './surroundings.ts';

const MEADOW = '#8aa24c';
const WALL_WASH = '#07181b20';
/** Keeps the painted land a little calmer than what stands on it. */
const CALM = '#b9bf8a16';

/** The continent could not be had. It is still tried again, but the other land stays until it comes. */
let lost = false;

/** The land's picture. */
export function land(): ImageBitmap | null {
  const continent = sheet('continent');
  if (continent) return continent;
  lost ||= sheetFailed('continent');
  return lost ? sheet('terrain') : null;
}

/** Neither picture could be had. */
export const landless = (): boolean => !land() && lost && sheetFailed('terrain');

/** Paints the ground of `paint.g`, whose view may be any part of the board; `ratio` is the canvas's pixels a unit. */
export function drawTerrain(paint: Paint, ratio: number): void {
  const { c, g, v, wall, state } = paint;
  const { x, y, s } = g;
  const [w, h] = [s * v.w, s * v.h];
  // Until the picture is there, the same land shows out of focus.
  const picture = land() ?? firstSight(DOTS);
  const washes = [wall ? WALL_WASH : CALM];
  const light = seasonLight(v);
  if (light) washes.push(light);
  surroundings(c, g, v, washes, paint.season, ratio);
  c.save();
  c.beginPath();
  c.rect(x, y, w, h);
  c.clip();

  if (landless()) {
    c.fillStyle = MEADOW;
    c.fillRect(x, y, w, h);
  } else backdrop(c, g, v, picture);
  c.translate(x, y);
  closeLand(c, landArea(g, v), w / CONTINENT, ratio);
  c.translate(-x, -y);
  seasonOnLand(c, paint.season, x, y, w, h);
  for (const wash of washes) {
    c.fillStyle = wash;
    c.fillRect(x, y, w, h);
  }

  const afar = isOverview(paint);
  // Cities reach farther than the rest.
  const tiles = v.tiles.filter((tile) =>
    visible(g, x + (tile.x + 0.5) * s, y + (tile.y + 0.5) * s, major(tile) ? 2 * s : 1.2 * s),
  );
  const standing = built(paint, tiles);
  c.globalAlpha = wall ? 1 : 0.45;
  wilderness(c, g, v, tiles);
  c.globalAlpha = afar ? 0.45 : 1;
  drawRoads(c, g, state.roads!);
  c.globalAlpha = 1;
  if (!afar) {
    // Beside crystals, nobody would find what stands there.
    const taken = new Set(paint.season === PRISMS ? standing : []);
    for (const tile of tiles) {
      if (taken.has(tile)) continue;
      seasonInSector(c, paint.season, tile.id, x + (tile.x + 0.5) * s, y + (tile.y + 0.5) * s, s, FEW);
    }
  }
  seasonalTerrain(c, g, v);
  if (s > LARGE) grid(c, g, v);
  c.restore();
  if (afar) {
    // Paler and greyer, as on a printed map: colours belong to their owners.
    c.globalCompositeOperation = 'saturation';
    c.fillStyle = '#8080803b';
    c.fillRect(0, 0, g.w, g.h);
    c.globalCompositeOperation = 'source-over';
    c.fillStyle = '#fbf4e133';
    c.fillRect(0, 0, g.w, g.h);
  }
  outposts(paint, tiles);
  drawRealms(c, paint, (state.realms ??= realms(paint)));
  if (v.tarrowen) {
    if (v.tiles[paint.selected]?.kind === 'city') focusRegion(paint, tiles);
    isolated(paint);
    suggestedRoute(paint);
  }
  sites(paint, standing);
}

/** Lone Varrow sectors smoulder. */
function outposts({ c, g, v }: Paint, tiles: readonly Tile[]): void {
  const { x, y, s } = g;
  for (const tile of tiles) {
    if (outpost(v, tile)) glow(c, x + (tile.x + 0.5) * s, y + (tile.y + 0.5) * s, 0.62 * s, '#ef2a3177');
  }
}

/** Draws only the part of the land that the view shows: close up, the whole would be a gigantic picture. */
function backdrop(
  c: Context,
  { x, y, s, w, h }: WorldCamera,
  v: BoardView,
  image: ImageBitmap | HTMLCanvasElement,
): void {
  const left = Math.max(0, x);
  const top = Math.max(0, y);
  const width = Math.min(w, x + s * v.w) - left;
  const height = Math.min(h, y + s * v.h) - top;
  if (width <= 0 || height <= 0) return;
  const across = image.width / (s * v.w);
  const down = image.height / (s * v.h);
  c.drawImage(image, (left - x) * across, (top - y) * down, width * across, height * down, left, top, width, height);
}

/** Lines or areas by their look. Those of one look are drawn as one: where they overlap they get no darker. */
type Batch = Map<string, { path: Path2D; color: string; width: number }>;

function pathOf(batch: Batch, color: string, width = 0): Path2D {
  const key = color + width;
  let entry = batch.get(key);
  if (!entry) batch.set(key, (entry = { path: new Path2D(), color, width }));
  return entry.path;
}

function fill(c: Context, batch: Batch): void {
  for (const { path, color } of batch.values()) {
    c.fillStyle = color;
    c.fill(path);
  }
}

/**
 * Strokes every path; for a casing, all of them wider and in one colour. Where two meet, the wider one lies on top, and
 * never another one when only a part of the map is drawn again.
 */
function stroke(c: Context, batch: Batch, casing?: string, extra = 0): void {
  const looks = [...batch.values()].sort((a, b) => a.width - b.width || (a.color < b.color ? -1 : 1));
  for (const { path, color, width } of looks) {
    c.strokeStyle = casing ?? color;
    c.lineWidth = width + extra;
    c.stroke(path);
  }
}

/** Calls `found` with every side of a sector, top, right, bottom, left, and the neighbour beyond it. */
function sides(
  v: BoardView,
  tile: Tile,
  g: WorldCamera,
  found: (neighbour: Tile | undefined, x1: number, y1: number, x2: number, y2: number) => void,
): void {
  const { id, x: i, y: j } = tile;
  const left = g.x + i * g.s;
  const top = g.y + j * g.s;
  const right = left + g.s;
  const bottom = top + g.s;
  found(v.tiles[id - v.w], left, top, right, top);
  found(i < v.w - 1 ? v.tiles[id + 1] : undefined, right, top, right, bottom);
  found(v.tiles[id + v.w], right, bottom, left, bottom);
  found(i > 0 ? v.tiles[id - 1] : undefined, left, bottom, left, top);
}

function grid(c: Context, { x, y, s, w, h }: WorldCamera, v: BoardView): void {
  c.beginPath();
  for (let i = 0; i <= v.w; i++) {
    c.moveTo(x + i * s, Math.max(0, y));
    c.lineTo(x + i * s, Math.min(h, y + s * v.h));
  }
  for (let j = 0; j <= v.h; j++) {
    c.moveTo(Math.max(0, x), y + j * s);
    c.lineTo(Math.min(w, x + s * v.w), y + j * s);
  }
  c.strokeStyle = '#fffbe630';
  c.lineWidth = 1;
  c.stroke();
}

/** Picks out the region of the selected city. */
function focusRegion({ c, g, v, selected }: Paint, tiles: readonly Tile[]): void {
  const { s } = g;
  const region = regionOf(v, tileOf(v, selected));
  const { color } = REGIONS[region]!;
  const areas: Batch = new Map();
  const edges: Batch = new Map();
  for (const tile of tiles) {
    const within = regionOf(v, tile) === region;
    pathOf(areas, within ? `${color}1c` : '#08101c55').rect(g.x + tile.x * s, g.y + tile.y * s, s + 0.5, s + 0.5);
    if (!within) continue;
    sides(v, tile, g, (neighbour, x1, y1, x2, y2) => {
      if (neighbour && regionOf(v, neighbour) === region) return;
      const path = pathOf(edges, color, 2);
      path.moveTo(x1, y1);
      path.lineTo(x2, y2);
    });
  }
  fill(c, areas);
  stroke(c, edges);
}

/** Hatches the holdings that are cut off from their headquarters. */
function isolated({ c, g, v }: Paint): void {
  const { s } = g;
  const areas = new Path2D();
  const hatching = new Path2D();
  for (const id of v.tarrowen.isolated) {
    const tile = tileOf(v, id);
    const u = g.x + (tile.x + 0.5) * s;
    const f = g.y + (tile.y + 0.5) * s;
    if (!visible(g, u, f)) continue;
    areas.rect(u - s / 2, f - s / 2, s, s);
    for (let k = -2; k <= 2; k++) {
      const d = (k * s) / 5;
      hatching.moveTo(u - s / 2 + Math.max(0, d), f + s / 2 + Math.min(0, d));
      hatching.lineTo(u + s / 2 + Math.min(0, d), f - s / 2 + Math.max(0, d));
    }
  }
  c.fillStyle = '#070c19ac';
  c.fill(areas);
  c.strokeStyle = '#ffddb491';
  c.lineWidth = 1.3;
  c.stroke(hatching);
}

/** The way from the commander's land to the city that he is after. */
function suggestedRoute({ c, g, v, state }: Paint): void {
  const { s } = g;
  const [goal, ...way] = state.advice;
  const target = v.tiles[goal ?? -1];
  if (!target) return;
  if (way.length > 1) {
    c.beginPath();
    for (const id of way) c.lineTo(g.x + (tileOf(v, id).x + 0.5) * s, g.y + (tileOf(v, id).y + 0.5) * s);
    c.strokeStyle = INK;
    c.lineWidth = 4.7;
    c.stroke();
    c.setLineDash([4, 5]);
    c.strokeStyle = GOLD;
    c.lineWidth = 2.7;
    c.stroke();
    c.setLineDash([]);
  }
  brackets(c, g.x + (target.x + 0.5) * s, g.y + (target.y + 0.5) * s, Math.max(10, 0.61 * s), GOLD);
}
