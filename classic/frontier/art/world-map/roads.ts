/** The map's roads: decoration that follows from the board alone. */
import { sheet, sheetFailed } from '../../../../shared/drawing/sheets.ts';
import { regionOf } from '../../ground/geography.ts';
import type { TileKind } from '../../ground/records.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { isWet } from '../../../../shared/drawing/continent.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { place } from './places.ts';
import { PHONE_DETAIL } from './sites.ts';

/** In sector coordinates. */
export interface RoadNetwork {
  /** From the capital to the cities. */
  trunk: Path2D;
  /** Between the cities, and from the headquarters. */
  track: Path2D;
  /** Short spurs to farms, mines and forts. */
  branches: Path2D;
  /** Where highways and tracks cross water, and where spurs do. */
  bridges: Path2D;
  footbridges: Path2D;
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

/** Lines a stretch of road: short enough to tell a river from its banks. */
const FINE = 6;

/** Adds a road's next stretch, a curve from `a` to `b`, to its path, or to the bridges where water lies. */
type Lay = (path: Path2D, a: Point, bend: Point, b: Point) => void;

function layer(v: Pick<RoadBoard, 'w' | 'h'>, { branches, bridges, footbridges }: RoadNetwork): Lay {
  return (path, a, bend, b) => {
    let from = a;
    let wasWet: boolean | undefined;
    for (let i = 1; i <= FINE; i++) {
      const u = i / FINE;
      const at = (p: number, q: number, r: number) => (1 - u) * (1 - u) * p + 2 * u * (1 - u) * q + u * u * r;
      const to = { x: at(a.x, bend.x, b.x), y: at(a.y, bend.y, b.y) };
      const wet = isWet((from.x + to.x) / 2 / v.w, (from.y + to.y) / 2 / v.h);
      const on = !wet ? path : path === branches ? footbridges : bridges;
      if (wet !== wasWet) on.moveTo(from.x, from.y);
      on.lineTo(to.x, to.y);
      wasWet = wet;
      from = to;
    }
  };
}

/** Adds a meandering road that meets the straight line at both ends. Its points are added to `junctions`, if any. */
function connect(
  lay: Lay,
  path: Path2D,
  start: Point,
  end: Point,
  seed: number,
  amplitude: number,
  junctions?: Point[],
): void {
  const dx = end.x - start.x;
  const dy = end.y - start.y;
  const d = Math.hypot(dx, dy);
  if (d < 0.1) return;
  const n = Math.max(2, Math.ceil(d / 1.1));
  const phase = noise(seed) * 6.28;
  let prev = start;
  let from = start;
  for (let j = 1; j <= n; j++) {
    const u = j / n;
    const swerve = 0.69 * Math.sin(5 * u + phase) + 0.31 * (noise(seed + j) - 0.5);
    const k = (amplitude * Math.sin(Math.PI * u) * swerve) / d;
    const point = { x: start.x + dx * u - dy * k, y: start.y + dy * u + dx * k };
    const mid = { x: (prev.x + point.x) / 2, y: (prev.y + point.y) / 2 };
    lay(path, from, prev, mid);
    junctions?.push(mid);
    prev = point;
    from = mid;
  }
  lay(path, from, { x: (from.x + end.x) / 2, y: (from.y + end.y) / 2 }, end);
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
  const roads: RoadNetwork = {
    trunk: new Path2D(),
    track: new Path2D(),
    branches: new Path2D(),
    bridges: new Path2D(),
    footbridges: new Path2D(),
  };
  const lay = layer(v, roads);
  const core = v.tiles.find(({ kind }) => kind === 'core');
  if (!core) return roads;
  const capital = centre(core);
  const junctions: Point[] = [];
  const cities = v.tiles.filter(({ kind }) => kind === 'city').sort((a, b) => regionOf(v, a) - regionOf(v, b));
  cities.forEach((city, i) => {
    connect(lay, roads.trunk, capital, centre(city), city.id, 0.7, junctions);
    if (cities.length !== RING_CITIES) return;
    const next = cities[(i + 1) % RING_CITIES]!;
    connect(lay, roads.track, centre(city), centre(next), city.id + 10, 1.25, junctions);
  });

  // Headquarters join the highways only, so that a newcomer's road never leads another one elsewhere.
  const highways = [...junctions];
  for (const { home } of v.players) {
    const tile = v.tiles[home];
    if (!tile) continue;
    const start = centre(tile);
    connect(lay, roads.track, start, nearest(start, capital, highways), home, 0.95, junctions);
  }

  for (const tile of v.tiles) {
    if (!SPUR_KINDS.has(tile.kind) || noise(tile.id + 180 * v.season) < 0.64) continue;
    const [dx, dy] = place(tile);
    const start = { x: tile.x + 0.5 + dx, y: tile.y + 0.5 + dy };
    const end = nearest(start, capital, junctions);
    const d = Math.hypot(end.x - start.x, end.y - start.y);
    if (d > SPUR_MIN && d < SPUR_MAX) connect(lay, roads.branches, start, end, tile.id, 0.32);
  }
  return roads;
}

/** Widths as shares of the road's, and colours, from the shadow up to the worn middle. */
const COURSES: readonly (readonly [number, string])[] = [
  [1.5, '#4a321c48'],
  [1.12, '#96703f'],
  [0.88, '#cfa974'],
  [0.5, '#e8cf9f'],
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
  // Footpaths wait for the sites to which they lead.
  const spurs = s >= PHONE_DETAIL && (!!sheet('districts-map') || sheetFailed('districts-map'));
  c.lineCap = 'butt';
  for (const [path, width] of [
    [roads.footbridges, spurs ? 0.6 : 0],
    [roads.bridges, 1],
  ] as const) {
    if (!width) continue;
    stroke(path, '#0c3f6a48', 0.21 * width);
    stroke(path, '#5b3a20', 0.155 * width);
    stroke(path, '#c08d55', 0.115 * width);
    if (s <= 25) continue;
    c.setLineDash([0.014, 0.05]);
    stroke(path, '#6f4a29', 0.115 * width);
    c.setLineDash([]);
  }
  c.lineCap = 'round';
  for (const [path, width] of [
    [roads.branches, spurs ? 0.055 : 0],
    [roads.track, 0.085],
    [roads.trunk, 0.12],
  ] as const) {
    if (width) for (const [share, color] of COURSES) stroke(path, color, share * width);
  }
  c.restore();
}
