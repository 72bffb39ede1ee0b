import { MAX_BUILDING } from '../../numbers/economy/tables.ts';
import { eraFor } from '../../progression/eras/rules.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { type Grid, GRIDS, sheet } from '../../../../shared/drawing/sheets.ts';
import { sprite } from './drawing.ts';
import { names } from './tables.ts';

/** Three groups of building sheets, each with its humbler, elite and ascended looks; `first` is a place in `names`. */
const SHEETS = [
  { first: 0, looks: ['village', 'village-elite', 'village-ascended'] },
  { first: 6, looks: ['districts', 'districts-elite', 'districts-ascended'] },
  { first: 18, looks: ['works', 'works-elite', 'works-ascended'] },
] as const;
const BUILDINGS = 26;
const places = new Map(
  Object.keys(names)
    .slice(0, BUILDINGS)
    .map((id, k) => [id, k]),
);

/** Levels from which a building is elite and ascended. */
export const tierOf = (level: number): 0 | 1 | 2 => (level >= 18 ? 2 : level >= 8 ? 1 : 0);

interface BuildingArt {
  sheet: Grid;
  cell: number;
}

/** The picture of a building at a level; none for anything that is no building. */
export function buildingArt(id: string, level: number): BuildingArt | undefined {
  const k = places.get(id);
  if (k === undefined) return undefined;
  // The headquarters has a look of its own for every era but the first.
  if (id === 'hq' && level >= 4) return { sheet: 'eras', cell: eraFor(level) };
  const { first, looks } = SHEETS.findLast((group) => k >= group.first)!;
  const tier = tierOf(level);
  const sheet = first === 0 && tier === 0 && level >= 3 ? 'upgrades' : looks[tier];
  return { sheet, cell: k - first };
}

/** How far below its plot's middle the picture of a building ends, in world units, and how large it is. */
export const BUILDING_FOOT = 73;
export const buildingSize = (id: string, level: number): number => (id === 'hq' ? 267 : level >= 8 ? 225 : 235);

/** The level from which a building looks another way than at this one; none after its last look. */
export function nextLook(id: string, level: number): number | undefined {
  const look = (at: number): string => JSON.stringify(buildingArt(id, Math.max(1, at)));
  for (let next = level + 1; next <= MAX_BUILDING; next++) if (look(next) !== look(level)) return next;
  return undefined;
}

/** Pixels of a building's side when its height is measured. */
const PROBE = 64;
let probe: Context | undefined;
const heights = new Map<string, number>();

/** How high a building rises in its cell, as a share of it: above most of them is nothing but air. */
export function heightOf({ sheet: id, cell }: BuildingArt): number {
  const key = `${id} ${cell}`;
  const known = heights.get(key);
  if (known) return known;
  const img = sheet(id);
  if (!img) return 1;
  const [columns, rows] = GRIDS[id];
  const [w, h] = [img.width / columns, img.height / rows];
  probe ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  probe.canvas.width = probe.canvas.height = PROBE;
  probe.imageSmoothingQuality = 'high';
  probe.drawImage(img, (cell % columns) * w, Math.floor(cell / columns) * h, w, h, 0, 0, PROBE, PROBE);
  const { data } = probe.getImageData(0, 0, PROBE, PROBE);
  const row = Math.floor(data.findIndex((part, i) => i % 4 === 3 && part > 0) / 4 / PROBE);
  // What is thinner than a row may reach into the one above.
  const height = 1 - Math.max(0, row - 1) / PROBE;
  heights.set(key, height);
  return height;
}

/** Draws a building centred on (x, y); true when it was drawn. */
export function model(c: Context, id: string, level: number, x: number, y: number, size: number): boolean {
  const art = buildingArt(id, level);
  return !!art && !!sprite(c, art.sheet, art.cell, x, y, size);
}
