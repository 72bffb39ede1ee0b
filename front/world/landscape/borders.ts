/** The lines between the world's sectors, in map units; sectors count from 1. */
import { borders } from '../../../shared/drawing/borders.ts';
import { COLUMNS, SECTOR_HEIGHT, SECTOR_WIDTH, SECTORS } from '../../ground/geometry.ts';

/** How far a line leaves the ruler, in units. */
const SWAY = 1.5;
const lines = borders(COLUMNS, SECTORS / COLUMNS, SECTOR_WIDTH, SECTOR_HEIGHT, SWAY);

/** The outline of some sectors that belong together, holes included. */
export const outline = (ids: Iterable<number>): Path2D => lines.outline(Array.from(ids, (id) => id - 1));

/** The four corners of a sector, following its line. */
export const corners = (id: number): Path2D => lines.corners(id - 1);

const cells = new Map<number, Path2D>();

/** One sector. */
export function cellPath(id: number): Path2D {
  let path = cells.get(id);
  if (!path) cells.set(id, (path = outline([id])));
  return path;
}

let whole: Path2D | undefined;

/** All lines of the net. */
export const net = (): Path2D => (whole ??= lines.net());
