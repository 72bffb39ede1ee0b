import { CAPITAL_REGION } from '../territory/season/tables.ts';
import type { Realm, Tile } from './records.ts';

/** Side of a new board; older campaigns keep theirs until the next season. */
export const WORLD_SIDE = 37;
/** Bound of the sector ids that a command may carry. */
export const MAX_SECTORS = WORLD_SIDE ** 2;

/** "A1" in the top left corner, "AK37" in the bottom right one. */
function cellName(x: number, y: number): string {
  if (!Number.isInteger(x) || !Number.isInteger(y) || x < 0 || y < 0) return '–';
  let letters = '';
  for (let n = x + 1; n > 0; n = Math.floor((n - 1) / 26)) letters = String.fromCharCode(65 + ((n - 1) % 26)) + letters;
  return letters + (y + 1);
}

export function sectorName(id: number, width: number): string {
  return cellName(id % width, Math.floor(id / width));
}

/** The sector named by a typed text, or −1. */
export function sectorAtName(text: string, width: number): number {
  const parts = /^([A-Z]{1,2})\s*([1-9]\d?)$/.exec(text.trim().toUpperCase());
  if (!parts) return -1;
  const column = [...parts[1]!].reduce((n, letter) => n * 26 + letter.charCodeAt(0) - 64, 0);
  const row = Number(parts[2]);
  return column <= width && row <= width ? (row - 1) * width + column - 1 : -1;
}

/** Starts of the full board, x and y in seat order: equally far from the capital and from the nearest city. */
const STARTS = [
  [5, 12],
  [31, 24],
  [24, 5],
  [12, 31],
  [5, 24],
  [31, 12],
  [12, 5],
  [24, 31],
] as const;

/** The eight starting sectors in seat order, taken or not. */
export function homes({ w: side }: { w: number }): number[] {
  const near = side === 13 ? 1 : 3;
  const far = side - 1 - near;
  const centre = (side - 1) / 2;
  const starts =
    side === WORLD_SIDE
      ? STARTS
      : ([
          [near, near],
          [far, far],
          [far, near],
          [near, far],
          [centre, near],
          [centre, far],
          [near, centre],
          [far, centre],
        ] as const);
  return starts.map(([x, y]) => x + y * side);
}

type Place = Pick<Tile, 'x' | 'y' | 'kind'>;
type Board = Pick<Realm, 'w' | 'h'>;

/** A tile's row in `REGIONS`. Diagonals belong to north and south. */
export function regionOf(w: Board, tile: Place): number {
  if (tile.kind === 'core') return CAPITAL_REGION;
  const dx = 2 * tile.x - w.w + 1;
  const dy = 2 * tile.y - w.h + 1;
  if (Math.abs(dx) > Math.abs(dy)) return dx > 0 ? 1 : 3;
  return dy > 0 ? 2 : 0;
}

/** Cities and the capital's core: what sides fight for. */
export function objectiveTile(tile: Pick<Tile, 'kind'> | null | undefined): boolean {
  return tile?.kind === 'city' || tile?.kind === 'core';
}

const compasses = new Map<number, Int16Array>();

/**
 * The neighbours of every tile of a square board, four entries a tile: left, right, up, down; −1 beyond an edge.
 * This order decides all ties between searches. Shared: not to be changed.
 */
export function neighbours(width: number): Int16Array {
  const known = compasses.get(width);
  if (known) return known;
  const table = new Int16Array(4 * width * width).fill(-1);
  for (let id = 0; id < width * width; id++) {
    const x = id % width;
    if (x > 0) table[4 * id] = id - 1;
    if (x < width - 1) table[4 * id + 1] = id + 1;
    if (id >= width) table[4 * id + 2] = id - width;
    if (id < width * (width - 1)) table[4 * id + 3] = id + width;
  }
  compasses.set(width, table);
  return table;
}

/** Ids of the tiles beside a tile: left, right, up, down. */
export function adjacent(w: Pick<Realm, 'w'>, id: number): number[] {
  const table = neighbours(w.w);
  const out: number[] = [];
  for (let i = 4 * id; i < 4 * id + 4; i++) if (table[i]! >= 0) out.push(table[i]!);
  return out;
}
