/** Where minor sites stand: neither in a row nor in the middle of their sectors. */
import type { Tile } from '../../ground/records.ts';
import { noise } from '../../../../shared/arithmetic.ts';

/** How far sites move together with their neighbours, and each for itself, in sectors. */
const GATHER = 0.22;
const STRAY = 0.17;

/** Where a minor site stands in its sector: two or four neighbours draw near each other, with open land between them. */
export function place({ id, x, y }: Pick<Tile, 'id' | 'x' | 'y'>): [dx: number, dy: number] {
  const column = Math.floor((x + 1) / 2);
  const row = Math.floor((y + column) / 2);
  const lean = GATHER * (0.4 + 0.6 * noise(71 * column + 13 * row));
  return [
    lean * (2 * column - x > 0.5 ? 1 : -1) + (noise(id + 34) - 0.5) * 2 * STRAY,
    lean * (2 * row - y + column > 0.5 ? 0.6 : -0.6) + (noise(id + 63) - 0.5) * 2 * STRAY,
  ];
}
