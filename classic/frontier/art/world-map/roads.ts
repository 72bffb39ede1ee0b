/** The map's roads: decoration that follows from the board alone. */
import { regionOf } from '../../ground/geography.ts';
import type { TileKind } from '../../ground/records.ts';
import type { Context } from '../canvas.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';
import { noise } from './drawing.ts';

/** In sector coordinates. */
export interface RoadNetwork {
  /** From the capital to the cities. */
  trunk: Path2D;
  /** Between the cities, and from the headquarters. */
  track: Path2D;
  /** Short spurs to farms, mines and forts. */
  branches: Path2D;
}

interface Point {
  x: number;
  y: number;
}

/** What `roadNetwork` reads. */
type RoadBoard = Pick<BoardView, 'w' | 'h' | 'season'> & {
  tiles: readonly (Point & { id: number; kind: TileKind })[];
  players: readonly { home: number }[];
};

const RING_CITIES = 4;
const SPUR_KINDS: ReadonlySet<TileKind> = new Set(['mine', 'farm', 'fort']);
/** Shorter spurs would be hidden by their site, longer ones would be roads. */
const SPUR_MIN = 0.48;
const SPUR_MAX = 2.9;

const centre = ({ x, y }: Point): Point => ({ x: x + 0.5, y: y + 0.5 });

/** Adds a meandering road that meets the straight line at both ends. Its points are added to `junctions`, if any. */
function connect(path: Path2D, start: Point, end: Point, seed: number, amplitude: number, junctions?: Point[]): void {
  const dx = end.x - start.x;
  const dy = end.y - start.y;
  const d = Math.hypot(dx, dy);
  if (d < 0.1) return;
  const n = Math.max(2, Math.ceil(d / 1.1));
  const phase = noise(seed) * 6.28;
  path.moveTo(start.x, start.y);
  let prev = start;
  for (let j = 1; j <= n; j++) {
    const u = j / n;
    const swerve = 0.69 * Math.sin(5 * u + phase) + 0.31 * (noise(seed + j) - 0.5);
    const k = (amplitude * Math.sin(Math.PI * u) * swerve) / d;
    const point = { x: start.x + dx * u - dy * k, y: start.y + dy * u + dx * k };
    const mid = { x: (prev.x + point.x) / 2, y: (prev.y + point.y) / 2 };
    path.quadraticCurveTo(prev.x, prev.y, mid.x, mid.y);
    junctions?.push(mid);
    prev = point;
  }
  path.lineTo(end.x, end.y);
}

function nearest(to: Point, first: Point, points: readonly Point[]): Point {
  let best = first;
  let least = (to.x - first.x) ** 2 + (to.y - first.y) ** 2;
  for (const point of points) {
    const d = (to.x - point.x) ** 2 + (to.y - point.y) ** 2;
    if (d >= least) continue;
    best = point;
    least = d;
  }
  return best;
}

export function roadNetwork(v: RoadBoard): RoadNetwork {
  const roads: RoadNetwork = { trunk: new Path2D(), track: new Path2D(), branches: new Path2D() };
  const core = v.tiles.find(({ kind }) => kind === 'core');
  if (!core) return roads;
  const capital = centre(core);
  const junctions: Point[] = [];
  const cities = v.tiles.filter(({ kind }) => kind === 'city').sort((a, b) => regionOf(v, a) - regionOf(v, b));
  cities.forEach((city, i) => {
    connect(roads.trunk, capital, centre(city), city.id, 0.7, junctions);
    if (cities.length !== RING_CITIES) return;
    const next = cities[(i + 1) % RING_CITIES];
    connect(roads.track, centre(city), centre(next), city.id + 10, 1.25, junctions);
  });

  // Headquarters join the highways only, so that a newcomer's road never leads another one elsewhere.
  const highways = [...junctions];
  for (const { home } of v.players) {
    const tile = v.tiles[home];
    if (!tile) continue;
    const start = centre(tile);
    connect(roads.track, start, nearest(start, capital, highways), home, 0.95, junctions);
  }

  for (const tile of v.tiles) {
    if (!SPUR_KINDS.has(tile.kind) || noise(tile.id + 180 * v.season) < 0.64) continue;
    const start = centre(tile);
    const end = nearest(start, capital, junctions);
    const d = Math.hypot(end.x - start.x, end.y - start.y);
    if (d > SPUR_MIN && d < SPUR_MAX) connect(roads.branches, start, end, tile.id, 0.32);
  }
  return roads;
}

/** Widths as shares of the road's, and colours, from the shadow up to the pavement. */
const COURSES: readonly (readonly [number, string])[] = [
  [1.65, '#1e1919a0'],
  [1.24, '#957a58'],
  [1, '#dcb982'],
  [0.72, '#837363'],
];

export function drawRoads(c: Context, { x, y, s }: WorldCamera, roads: RoadNetwork): void {
  c.save();
  c.translate(x, y);
  c.scale(s, s);
  const stroke = (path: Path2D, color: string, width: number) => {
    c.strokeStyle = color;
    c.lineWidth = width;
    c.stroke(path);
  };
  if (s > 25) {
    stroke(roads.branches, '#241e21a0', 0.075);
    stroke(roads.branches, '#d2ac74ad', 0.047);
  }
  for (const [path, width] of [
    [roads.track, 0.095],
    [roads.trunk, 0.155],
  ] as const) {
    for (const [share, color] of COURSES) stroke(path, color, share * width);
    if (s <= 46) continue;
    stroke(path, '#665b50', 0.59 * width);
    c.setLineDash([0.09, 0.12]);
    stroke(path, '#ffe2a6ae', 0.009);
    c.setLineDash([]);
  }
  c.restore();
}
