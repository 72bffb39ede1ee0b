/** The paving around the plots and the streets between them. */
import type { Context } from '../../../../../shared/drawing/canvas.ts';
import { rand } from '../drawing.ts';
import { cellKey, GRID, type WorldPoint } from '../grid.ts';
import type { Site } from '../scene.ts';
import { civicColors } from '../tables.ts';
import { LAST_CELL } from './streets.ts';

/** Town cells as world units: a context with this transform draws in cells. */
export const CELLS = [32, 20, -32, 20, 0, -600] as const;

/** Outlines of all that follows from the layout. */
export interface GroundPaths {
  /** In cells. */
  paving: Path2D;
  /**
   * One outline for each entry of `TINTS`; a cell goes to the one given by its number modulo 4.
   */
  tints: Path2D[];
  seams: Path2D;
  cracks: Path2D;
  /** In world units. */
  streets: Path2D;
}

/** Joins the outer edges of a set of cells into closed lines, the cells always on the right hand. */
function outline(cells: ReadonlySet<number>): Path2D {
  // A row of GRID cells has GRID + 1 corners. Counted by GRID, the last corner of a row would get
  // the number of the next row's first.
  const side = GRID + 1;
  const next = new Map<number, number[]>();
  const edge = (x: number, y: number, toX: number, toY: number) => {
    const from = x + side * y;
    const ends = next.get(from);
    // Two edges leave a corner where two cells touch only diagonally, so each corner keeps a list
    // of ends.
    if (ends) ends.push(toX + side * toY);
    else next.set(from, [toX + side * toY]);
  };
  for (const cell of cells) {
    const x = cell % GRID;
    const y = Math.floor(cell / GRID);
    // Only sides without a paved neighbour count. Around a hole the edges run the other way, so
    // the nonzero fill leaves it open.
    if (!cells.has(cell - GRID)) edge(x, y, x + 1, y);
    if (!cells.has(cell + 1)) edge(x + 1, y, x + 1, y + 1);
    if (!cells.has(cell + GRID)) edge(x + 1, y + 1, x, y + 1);
    if (!cells.has(cell - 1)) edge(x, y + 1, x, y);
  }
  const path = new Path2D();
  for (const start of next.keys()) {
    let at = next.get(start)!.pop();
    if (at === undefined) continue;
    path.moveTo(start % side, Math.floor(start / side));
    // Each edge is popped as it is walked, so none is drawn twice. A lone cell at (0, 0) gives (0,
    // 0), (1, 0), (1, 1), (0, 1); back at the start, `closePath` draws the last side.
    for (; at !== undefined && at !== start; at = next.get(at)!.pop()) path.lineTo(at % side, Math.floor(at / side));
    path.closePath();
  }
  return path;
}

export function layPaths(sites: readonly Site[], streets: readonly (readonly WorldPoint[])[]): GroundPaths {
  const paved = new Set<number>();
  for (const site of sites) {
    // Six by six cells around the corner (site.x, site.y): 10 gives 7 to 12, cut off at the grid's
    // edge. The set merges overlaps of neighbouring sites.
    for (let y = Math.max(0, site.y - 3); y <= Math.min(LAST_CELL, site.y + 2); y++) {
      for (let x = Math.max(0, site.x - 3); x <= Math.min(LAST_CELL, site.x + 2); x++) paved.add(cellKey(x, y));
    }
  }
  const paths: GroundPaths = {
    paving: outline(paved),
    tints: Array.from({ length: 4 }, () => new Path2D()),
    seams: new Path2D(),
    cracks: new Path2D(),
    streets: new Path2D(),
  };
  for (const cell of paved) {
    const x = cell % GRID;
    const y = Math.floor(cell / GRID);
    paths.tints[cell % 4]!.rect(x, y, 1, 1);
    // In column 0, `cell - 1` would be the last cell of the row above. Row 0 needs no such check
    // below, as its `cell - GRID` is negative.
    if (x % 2 === 0 && x > 0 && paved.has(cell - 1)) {
      paths.seams.moveTo(x, y);
      paths.seams.lineTo(x, y + 1);
    }
    if (y % 2 === 0 && paved.has(cell - GRID)) {
      paths.seams.moveTo(x, y);
      paths.seams.lineTo(x + 1, y);
    }
    if (rand(cell) < 0.18) {
      paths.cracks.moveTo(x + 0.25, y + 0.2);
      paths.cracks.lineTo(x + 0.45, y + 0.42);
      paths.cracks.lineTo(x + 0.4, y + 0.6);
      paths.cracks.moveTo(x + 0.7, y + 0.65);
      paths.cracks.lineTo(x + 0.82, y + 0.8);
    }
  }
  for (const street of streets) street.forEach((point, i) => paths.streets[i ? 'lineTo' : 'moveTo'](point.x, point.y));
  return paths;
}

const TINTS = ['#fff6df2e', '#b99c7326', '#ffffff12', '#8a6c4a1c'];

/** Paving around the plots; one kerb runs around all of it. */
export function apron(c: Context, { paving, tints, seams, cracks }: GroundPaths): void {
  c.save();
  c.transform(...CELLS);
  c.lineJoin = c.lineCap = 'round';
  c.strokeStyle = '#57492f8c';
  // Widths are in cells here. The fill later hides the inner half of both strokes, leaving 0.115
  // of light kerb and 0.04 of dark rim outside it.
  c.lineWidth = 0.31;
  c.stroke(paving);
  c.strokeStyle = '#f3e6cb';
  c.lineWidth = 0.23;
  c.stroke(paving);
  c.fillStyle = '#dcc9a7';
  c.fill(paving);
  tints.forEach((tint, i) => {
    c.fillStyle = TINTS[i]!;
    c.fill(tint);
  });
  c.strokeStyle = '#a08a664d';
  c.lineWidth = 0.05;
  c.stroke(seams);
  c.strokeStyle = '#8b745233';
  c.stroke(cracks);
  c.restore();
}

const SAND = '#f1e3c4';

export function road(c: Context, { streets }: GroundPaths, era: number): void {
  const tint = civicColors[era]!;
  c.lineJoin = c.lineCap = 'round';
  // Each pass leaves a border of the one before: 1 unit of dark edge, then 4.5 of sand on each
  // side. The half-transparent tint needs the opaque sand beneath it.
  for (const [width, color] of [
    [47, '#4a3f39'],
    [45, SAND],
    [45, era >= 2 ? `${tint}80` : SAND],
    [36, era >= 3 ? '#8290ab' : '#ac9a84'],
  ] as const) {
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke(streets);
  }
  c.lineWidth = 2;
  c.strokeStyle = era >= 4 ? tint : '#fff1cf';
  c.setLineDash([10, 12]);
  c.stroke(streets);
  // The dash pattern would otherwise carry over to later strokes in the same context.
  c.setLineDash([]);
}
