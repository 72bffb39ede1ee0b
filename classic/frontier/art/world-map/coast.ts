/** Where the land beyond the board ends: its outline follows from where the board's own edge lies in water. */
import { noise } from '../../../../shared/arithmetic.ts';

/** How far from the board the coast runs, in sectors, and how far land is painted at most. */
const NEAREST = 0.45;
const FARTHEST = 1.7;
/** How far land is painted, so that it fills its coast. */
export const PAINTED = 1.9;
/** Where the board ends in water, the water runs on so far before it mixes with the sea. */
const LAGOON = 1.5;
/** Points from a river's mouth to where the coast has its full distance. */
const TURN = 7;
/** Points of the longest piece of land that counts as an island. */
const ISLAND = 11;
/** Points a sector of coast. */
export const FINE = 3;
/** How far inside the board its edge is asked for water, and how far under the board a coast begins and ends. */
const INSIDE = 0.35;
const ROOT = 0.4;

export type Point = [x: number, y: number];

export interface ShorePoint {
  x: number;
  y: number;
  /** Away from the board. */
  nx: number;
  ny: number;
  /** How far the land reaches, or the water where it is wet. */
  out: number;
  /** How far the shallow water reaches; never back to the board, or the open sea would cut into the coast. */
  sea: number;
  wet: boolean;
}

/** A piece of land beyond the board. */
export interface Cape {
  /** The places of its first and last points in the shore. */
  first: number;
  length: number;
  /** Its coast, which begins and ends under the board, where the painted shore goes on; or the whole round. */
  line: Point[];
  round: boolean;
}

/** A point of the shore's land or water, `more` sectors farther out. */
export const beyond = ({ x, y, nx, ny, out }: ShorePoint, more = 0): Point => [
  x + nx * (out + more),
  y + ny * (out + more),
];

/** Points all round the board; corners are turned in arcs. */
function around(w: number, h: number): ShorePoint[] {
  const points: ShorePoint[] = [];
  const add = (x: number, y: number, nx: number, ny: number): void =>
    void points.push({ x, y, nx, ny, out: 0, sea: 0, wet: false });
  const legs = [
    [0, 0, 1, 0, w],
    [w, 0, 0, 1, h],
    [w, h, -1, 0, w],
    [0, h, 0, -1, h],
  ] as const;
  for (const [x, y, dx, dy, length] of legs) {
    const steps = Math.round(length * FINE);
    for (let i = 0; i <= steps; i++) {
      const far = (i / steps) * length;
      add(x + dx * far, y + dy * far, dy, -dx);
    }
    const turn = Math.atan2(-dx, dy);
    for (let i = 1; i < 6; i++) {
      const angle = turn + (i * Math.PI) / 12;
      add(x + dx * length, y + dy * length, Math.cos(angle), Math.sin(angle));
    }
  }
  return points;
}

/** How many neighbours in one direction are alike, up to `most`. */
function alike(points: readonly ShorePoint[], i: number, step: 1 | -1, most: number): number {
  const { wet } = points[i]!;
  let n = 1;
  while (n < most && points.at((i + step * n) % points.length)!.wet === wet) n++;
  return n;
}

/** The shore of a board; `isWet` tells of a point, in sectors, whether the painted land shows water there. */
export function shore(w: number, h: number, isWet: (x: number, y: number) => boolean): ShorePoint[] {
  const points = around(w, h);
  const count = points.length;
  for (const p of points) p.wet = isWet(p.x - p.nx * INSIDE, p.y - p.ny * INSIDE);
  // Small islands on the board's edge are closed by their own reflection.
  const islands = points.filter(
    ({ wet }, i) => !wet && alike(points, i, 1, ISLAND) + alike(points, i, -1, ISLAND) - 1 < ISLAND,
  );
  for (const p of islands) p.wet = true;

  /** Bays of about so many points, from 0 to 1. */
  const wave = (i: number, length: number, seed: number): number => {
    const waves = Math.max(1, Math.round(count / length));
    const at = (i / count) * waves;
    const t = at - Math.floor(at);
    const a = noise(seed + Math.floor(at));
    const b = noise(seed + ((Math.floor(at) + 1) % waves));
    return a + (b - a) * t * t * (3 - 2 * t);
  };
  points.forEach((p, i) => {
    const bay = 0.7 * wave(i, 3.4 * FINE, 11) ** 1.6 + 0.24 * wave(i, 1.3 * FINE, 170) + 0.06 * noise(i);
    // Where land and water take turns, the coast comes back to the board, whose own shore goes on there.
    const [before, after] = [alike(points, i, -1, 4 * TURN), alike(points, i, 1, 4 * TURN)];
    const turn = Math.sin((Math.min(1, Math.min(before, after) / TURN) * Math.PI) / 2);
    // A short piece of land ends in a round cape.
    const short = Math.min(1, (before + after) / (3 * TURN));
    p.out = p.wet ? LAGOON * (0.6 + 0.4 * turn) : (NEAREST + (FARTHEST - NEAREST) * bay) * turn * short;
    p.sea = Math.max(p.out, LAGOON * (p.wet ? 1 : 1 - 0.5 * turn));
  });
  return points;
}

/** The pieces of land along a shore. */
export function capes(points: readonly ShorePoint[]): Cape[] {
  const count = points.length;
  const water = points.findIndex(({ wet }) => wet);
  if (water < 0) return [{ first: 0, length: count, line: points.map((p) => beyond(p)), round: true }];
  const found: Cape[] = [];
  for (let k = 0; k < count; k++) {
    const first = (water + k) % count;
    if (points[first]!.wet) continue;
    const land: ShorePoint[] = [];
    for (; !points[(first + land.length) % count]!.wet; k++) land.push(points[(first + land.length) % count]!);
    const root = (p: ShorePoint): Point => beyond(p, -ROOT - p.out);
    const line = [root(land[0]!), ...land.map((p) => beyond(p)), root(land.at(-1)!)];
    found.push({ first, length: land.length, line, round: false });
  }
  return found;
}
