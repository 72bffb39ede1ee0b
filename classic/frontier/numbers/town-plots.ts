import type { Commander } from '../ground/records.ts';
import { isMonument } from '../progression/plaza/rules.ts';
import { FOOTPRINT, GRID_MAX, GRID_MIN } from '../progression/urban/tables.ts';
import { BUILDINGS, type StarterId } from '../ground/vocabulary.ts';

export interface Plot {
  x: number;
  y: number;
}

/** Centres of the buildings every town starts with, at level 1. */
export const startingTown = (): Record<StarterId, Plot> => ({
  hq: { x: 10, y: 10 },
  barracks: { x: 10, y: 16 },
  foundry: { x: 16, y: 10 },
  lab: { x: 16, y: 16 },
  mill: { x: 16, y: 22 },
  hospital: { x: 22, y: 16 },
});

const onGrid = (n: unknown): n is number =>
  typeof n === 'number' && Number.isInteger(n) && n >= GRID_MIN && n <= GRID_MAX;

/** Whether a building, or a landmark the commander owns, fits with its centre there. Its own old place does not count. */
export function canPlace(p: Pick<Commander, 'layout' | 'plaza'>, id: unknown, x: unknown, y: unknown): boolean {
  if (typeof id !== 'string' || !onGrid(x) || !onGrid(y)) return false;
  const known = Object.hasOwn(BUILDINGS, id) || (isMonument(id) && (p.plaza?.levels[id] ?? 0) >= 1);
  if (!known) return false;
  for (const other in p.layout) {
    const plot = p.layout[other]!;
    if (other !== id && Math.abs(plot.x - x) < FOOTPRINT && Math.abs(plot.y - y) < FOOTPRINT) return false;
  }
  return true;
}
