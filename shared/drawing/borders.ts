/**
 * Lines between a map's sectors, as a hand would draw them: they sway a little, and two neighbours share each of them.
 * Sectors are counted from 0, row by row.
 */
import { noise } from '../arithmetic.ts';

interface Point {
  x: number;
  y: number;
}

/** A line between two corners of the net. */
type Side = [c0: number, r0: number, c1: number, r1: number];

export interface Borders {
  /** The closed outline of sectors that belong together, holes included. */
  outline(ids: Iterable<number>): Path2D;
  /** The four corners of a sector. */
  corners(id: number): Path2D;
  /** Adds one side of a sector to a path: 0 top, 1 right, 2 bottom, 3 left. */
  addSide(path: Path2D, id: number, which: number): void;
  /** All lines. */
  net(): Path2D;
}

/** Points between two corners. */
const STEPS = 4;

/** A closed line through the middles of its points, which rounds all corners. */
function smooth(path: Path2D, points: readonly Point[]): void {
  const middle = (a: Point, b: Point): [number, number] => [(a.x + b.x) / 2, (a.y + b.y) / 2];
  path.moveTo(...middle(points.at(-1)!, points[0]!));
  points.forEach((p, i) => path.quadraticCurveTo(p.x, p.y, ...middle(p, points[(i + 1) % points.length]!)));
  path.closePath();
}

/** The borders of a map whose sectors measure `width` by `height`; its lines leave the ruler by up to `sway`. */
export function borders(columns: number, rows: number, width: number, height: number, sway: number): Borders {
  const swayAt = (n: number): number => (noise(n) - 0.5) * 2 * sway;

  /** Corners at the map's edge stay on it. */
  const corner = (column: number, row: number): Point => {
    const n = column * 31 + row * 977;
    return {
      x: column * width + (column % columns ? swayAt(n) : 0),
      y: row * height + (row % rows ? swayAt(n + 13) : 0),
    };
  };

  /** The points from one corner to the next one, without the last; the same line either way. */
  const side = (c0: number, r0: number, c1: number, r1: number): Point[] => {
    const back = c1 < c0 || r1 < r0;
    const [a, b] = back ? [corner(c1, r1), corner(c0, r0)] : [corner(c0, r0), corner(c1, r1)];
    const upright = c0 === c1;
    const edge = upright ? c0 % columns === 0 : r0 % rows === 0;
    const n = Math.min(c0, c1) * 53 + Math.min(r0, r1) * 1171 + (upright ? 7 : 0);
    const line: Point[] = [];
    for (let i = 0; i <= STEPS; i++) {
      const t = i / STEPS;
      const off = edge || i === 0 || i === STEPS ? 0 : swayAt(n + i) * 0.8;
      line.push({ x: a.x + (b.x - a.x) * t + (upright ? off : 0), y: a.y + (b.y - a.y) * t + (upright ? 0 : off) });
    }
    if (back) line.reverse();
    line.pop();
    return line;
  };

  /** The sides of a sector, clockwise from the top. */
  const around = (id: number): [Side, Side, Side, Side] => {
    const [c, r] = [id % columns, Math.floor(id / columns)];
    return [
      [c, r, c + 1, r],
      [c + 1, r, c + 1, r + 1],
      [c + 1, r + 1, c, r + 1],
      [c, r + 1, c, r],
    ];
  };

  const draw = (path: Path2D, [c0, r0, c1, r1]: Side): void => {
    const [first, ...rest] = side(c0, r0, c1, r1);
    path.moveTo(first!.x, first!.y);
    for (const p of rest) path.lineTo(p.x, p.y);
    const end = corner(c1, r1);
    path.lineTo(end.x, end.y);
  };

  return {
    outline(ids) {
      const held = new Set(ids);
      // Sides without a neighbour on the other side, by the corner that they start from.
      const open = new Map<number, Side[]>();
      for (const id of held) {
        const [top, right, bottom, left] = around(id);
        const [c, r] = top;
        const outer = [
          (!r || !held.has(id - columns)) && top,
          (c === columns - 1 || !held.has(id + 1)) && right,
          (r === rows - 1 || !held.has(id + columns)) && bottom,
          (!c || !held.has(id - 1)) && left,
        ];
        for (const line of outer) {
          if (!line) continue;
          const from = line[0] + line[1] * 1000;
          const list = open.get(from);
          if (list) list.push(line);
          else open.set(from, [line]);
        }
      }
      const path = new Path2D();
      for (const list of open.values())
        while (list.length) {
          let next = list.pop();
          const points: Point[] = [];
          while (next) {
            const [c0, r0, c1, r1]: Side = next;
            points.push(...side(c0, r0, c1, r1));
            const on = open.get(c1 + r1 * 1000);
            if (!on?.length) break;
            // Where two lands only touch at a corner, each keeps a line of its own: turn right.
            const right = on.findIndex(([a, b, x, y]) => x - a === r0 - r1 && y - b === c1 - c0);
            next = on.splice(Math.max(0, right), 1)[0];
          }
          smooth(path, points);
        }
      return path;
    },

    corners(id) {
      const points = around(id).flatMap((line) => side(...line));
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
    },

    addSide: (path, id, which) => draw(path, around(id)[which]!),

    net() {
      const path = new Path2D();
      for (let row = 0; row <= rows; row++)
        for (let column = 0; column <= columns; column++) {
          if (column < columns) draw(path, [column, row, column + 1, row]);
          if (row < rows) draw(path, [column, row, column, row + 1]);
        }
      return path;
    },
  };
}
