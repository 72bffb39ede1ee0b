/**
 * Lines between sectors, as a hand would draw them: they sway a little, and two neighbours share each of them. All paths are
 * in map units.
 */
import { COLUMNS, SECTOR_HEIGHT, SECTOR_WIDTH, SECTORS, type Point } from '../geometry.ts';
import { noise } from './places.ts';

const ROWS = SECTORS / COLUMNS;
/** How far a line leaves the ruler, in units. */
const SWAY = 1.5;
/** Points between two corners. */
const STEPS = 4;

const swayAt = (n: number): number => (noise(n) - 0.5) * 2 * SWAY;

/** A corner of the sectors' net; those at the map's edge stay on it. */
function corner(column: number, row: number): Point {
  const n = column * 31 + row * 977;
  return {
    x: column * SECTOR_WIDTH + (column % COLUMNS ? swayAt(n) : 0),
    y: row * SECTOR_HEIGHT + (row % ROWS ? swayAt(n + 13) : 0),
  };
}

/** The points from one corner to the next one, without the last; the same line either way. */
function side(c0: number, r0: number, c1: number, r1: number): Point[] {
  const back = c1 < c0 || r1 < r0;
  const [a, b] = back ? [corner(c1, r1), corner(c0, r0)] : [corner(c0, r0), corner(c1, r1)];
  const upright = c0 === c1;
  const edge = upright ? c0 % COLUMNS === 0 : r0 % ROWS === 0;
  const n = Math.min(c0, c1) * 53 + Math.min(r0, r1) * 1171 + (upright ? 7 : 0);
  const line: Point[] = [];
  for (let i = 0; i <= STEPS; i++) {
    const t = i / STEPS;
    const sway = edge || i === 0 || i === STEPS ? 0 : swayAt(n + i) * 0.8;
    line.push({ x: a.x + (b.x - a.x) * t + (upright ? sway : 0), y: a.y + (b.y - a.y) * t + (upright ? 0 : sway) });
  }
  if (back) line.reverse();
  line.pop();
  return line;
}

/** A closed line through the middles of its points, which rounds all corners. */
function smooth(path: Path2D, points: Point[]): void {
  const middle = (a: Point, b: Point): [number, number] => [(a.x + b.x) / 2, (a.y + b.y) / 2];
  path.moveTo(...middle(points.at(-1)!, points[0]!));
  points.forEach((p, i) => path.quadraticCurveTo(p.x, p.y, ...middle(p, points[(i + 1) % points.length]!)));
  path.closePath();
}

/** The outline of some sectors that belong together, holes included. */
export function outline(ids: Iterable<number>): Path2D {
  const held = new Set(ids);
  // Sides without a neighbour on the other side, clockwise, by the corner that they start from.
  const sides = new Map<number, [c0: number, r0: number, c1: number, r1: number][]>();
  const add = (c0: number, r0: number, c1: number, r1: number): void => {
    const from = c0 + r0 * 100;
    const list = sides.get(from);
    if (list) list.push([c0, r0, c1, r1]);
    else sides.set(from, [[c0, r0, c1, r1]]);
  };
  for (const id of held) {
    const [c, r] = [(id - 1) % COLUMNS, Math.floor((id - 1) / COLUMNS)];
    if (!r || !held.has(id - COLUMNS)) add(c, r, c + 1, r);
    if (c === COLUMNS - 1 || !held.has(id + 1)) add(c + 1, r, c + 1, r + 1);
    if (r === ROWS - 1 || !held.has(id + COLUMNS)) add(c + 1, r + 1, c, r + 1);
    if (!c || !held.has(id - 1)) add(c, r + 1, c, r);
  }
  const path = new Path2D();
  for (const list of sides.values())
    while (list.length) {
      let next = list.pop();
      const points: Point[] = [];
      while (next) {
        const [c0, r0, c1, r1] = next;
        points.push(...side(c0, r0, c1, r1));
        const on = sides.get(c1 + r1 * 100);
        if (!on?.length) break;
        // Where two lands only touch at a corner, each keeps a line of its own: turn right.
        const right = on.findIndex(([a, b, x, y]) => x - a === r0 - r1 && y - b === c1 - c0);
        next = on.splice(Math.max(0, right), 1)[0];
      }
      smooth(path, points);
    }
  return path;
}

/** The four corners of a sector, following its line. */
export function corners(id: number): Path2D {
  const [c, r] = [(id - 1) % COLUMNS, Math.floor((id - 1) / COLUMNS)];
  const points = [
    ...side(c, r, c + 1, r),
    ...side(c + 1, r, c + 1, r + 1),
    ...side(c + 1, r + 1, c, r + 1),
    ...side(c, r + 1, c, r),
  ];
  const path = new Path2D();
  const at = (i: number): Point => points[(i + points.length) % points.length]!;
  for (let i = 0; i < points.length; i += STEPS) {
    const [a, b, d] = [at(i - 1), at(i), at(i + 1)];
    path.moveTo(a.x, a.y);
    path.lineTo((a.x + b.x) / 2, (a.y + b.y) / 2);
    path.quadraticCurveTo(b.x, b.y, (b.x + d.x) / 2, (b.y + d.y) / 2);
    path.lineTo(d.x, d.y);
  }
  return path;
}

const cells = new Map<number, Path2D>();

/** One sector. */
export function cellPath(id: number): Path2D {
  let path = cells.get(id);
  if (!path) cells.set(id, (path = outline([id])));
  return path;
}

let whole: Path2D | undefined;

/** All lines of the net. */
export function net(): Path2D {
  if (whole) return whole;
  whole = new Path2D();
  const draw = (c0: number, r0: number, c1: number, r1: number): void => {
    const [first, ...rest] = side(c0, r0, c1, r1);
    whole!.moveTo(first!.x, first!.y);
    for (const p of rest) whole!.lineTo(p.x, p.y);
    const end = corner(c1, r1);
    whole!.lineTo(end.x, end.y);
  };
  for (let row = 0; row <= ROWS; row++)
    for (let column = 0; column <= COLUMNS; column++) {
      if (column < COLUMNS) draw(column, row, column + 1, row);
      if (row < ROWS) draw(column, row, column, row + 1);
    }
  return whole;
}
