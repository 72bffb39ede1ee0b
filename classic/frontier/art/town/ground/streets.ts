import type { Plot } from '../../../numbers/town-plots.ts';
import { cellKey, GRID, project, type WorldPoint } from '../grid.ts';

/** The walled town spans the cells 0 to 28; its gate is the last one. */
export const LAST_CELL = 28;
export const GATE = cellKey(LAST_CELL, LAST_CELL);

export interface Streets {
  /** One polyline a plot, from the plot to the street that it joins; the first one ends at the gate. */
  paths: WorldPoint[][];
  /** Keys of all street cells. */
  network: Set<number>;
}

/** The order decides the whole street picture. */
const NEIGHBOURS = [
  [-1, 0],
  [0, -1],
  [1, 0],
  [0, 1],
] as const;

/** Whether a cell lies at the middle of one side of a plot's edge, where a street may end. */
function touches(x: number, y: number, plot: Plot): boolean {
  const dx = Math.abs(x - plot.x);
  const dy = Math.abs(y - plot.y);
  return (dx === 2 && dy <= 1) || (dy === 2 && dx <= 1);
}

/** By cell key, 1 where streets may run: along a plot's edge, never through it. */
function openCells(plots: readonly Plot[]): Uint8Array {
  const open = new Uint8Array(GRID * GRID);
  for (let y = 0; y <= LAST_CELL; y++) {
    for (let x = 0; x <= LAST_CELL; x++) {
      const free = plots.every((plot) => Math.abs(plot.x - x) >= 2 || Math.abs(plot.y - y) >= 2);
      if (free) open[cellKey(x, y)] = 1;
    }
  }
  return open;
}

/** Joins every plot that can be reached to the gate, each by the shortest way to the streets already there. */
export function streets(sites: readonly Plot[]): Streets {
  const open = openCells(sites);
  const paths: WorldPoint[][] = [];
  const network = new Set([GATE]);
  const waiting = [...sites];
  const origin = new Int16Array(GRID * GRID);
  while (waiting.length) {
    const found = search(open, network, waiting, origin);
    if (!found) break;
    waiting.splice(found.plot, 1);
    const path: WorldPoint[] = [];
    for (let cell = found.cell; cell >= 0; cell = origin[cell]!) {
      network.add(cell);
      path.push(project(cell % GRID, Math.floor(cell / GRID)));
    }
    if (path.length > 1) paths.push(path);
  }
  return { paths, network };
}

const UNSEEN = -2;
const START = -1;

/** The street cell nearest to the network that touches a waiting plot. `origin` then leads back from it. */
function search(
  open: Uint8Array,
  network: ReadonlySet<number>,
  waiting: readonly Plot[],
  origin: Int16Array,
): { cell: number; plot: number } | undefined {
  origin.fill(UNSEEN);
  const queue = [...network];
  for (const cell of queue) origin[cell] = START;
  for (const cell of queue) {
    const x = cell % GRID;
    const y = Math.floor(cell / GRID);
    const plot = waiting.findIndex((candidate) => touches(x, y, candidate));
    if (plot >= 0) return { cell, plot };
    for (const [dx, dy] of NEIGHBOURS) {
      const next = cellKey(x + dx, y + dy);
      if (x + dx < 0 || y + dy < 0 || !open[next] || origin[next] !== UNSEEN) continue;
      origin[next] = cell;
      queue.push(next);
    }
  }
  return undefined;
}
