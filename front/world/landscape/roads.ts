/** Worn tracks between neighbouring sites, and wooden bridges where they meet water. All in map units. */
import type { Context } from '../../../shared/drawing/canvas.ts';
import { COLUMNS, type Point } from '../../ground/geometry.ts';
import { noise, type SitePlace } from './places.ts';
import { isWater, waterKnown } from './water.ts';

interface Way {
  track: Path2D;
  bridge: Path2D | null;
}

const STEPS = 16;
const ways = new Map<string, Way>();
/** Without the continent's picture nobody knows where water is. */
let surveyed = false;

/**
 * Cached by the two ids in the order given, so the curve and its water tests are worked out once
 * until `roads` clears the map.
 */
function wayBetween(p: SitePlace, q: SitePlace): Way {
  const key = `${p.t.id} ${q.t.id}`;
  const known = ways.get(key);
  if (known) return known;
  // Between -5.5 and 5.5 units; the two inner control points take it with opposite signs, which
  // gives the road an S shape.
  const bend = (noise(3 * q.t.id + p.t.id) - 0.5) * 11;
  // Roads end at the foot of the building.
  const [py, qy] = [p.y + 1.6, q.y + 1.6];
  const control = [
    { x: p.x, y: py },
    { x: 0.6 * p.x + 0.4 * q.x + bend, y: 0.65 * py + 0.35 * qy - bend },
    { x: 0.35 * p.x + 0.65 * q.x - bend, y: 0.4 * py + 0.6 * qy + bend },
    { x: q.x, y: qy },
  ] as const;
  // Cubic Bézier: the weights sum to 1, at t = 0.5 they are 0.125, 0.375, 0.375 and 0.125.
  const at = (t: number): Point => {
    const s = 1 - t;
    const weights = [s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t];
    return control.reduce((sum, { x, y }, i) => ({ x: sum.x + x * weights[i]!, y: sum.y + y * weights[i]! }), {
      x: 0,
      y: 0,
    });
  };
  const track = new Path2D();
  let bridge: Path2D | null = null;
  let before = at(0);
  let wasWet: boolean | undefined;
  for (let i = 1; i <= STEPS; i++) {
    const next = at(i / STEPS);
    const wet = surveyed && isWater((before.x + next.x) / 2, (before.y + next.y) / 2);
    const path = wet ? (bridge ??= new Path2D()) : track;
    // Each change between land and water starts a new subpath; otherwise lineTo would draw
    // straight across the gap from where that path last ended.
    if (wet !== wasWet) path.moveTo(before.x, before.y);
    path.lineTo(next.x, next.y);
    wasWet = wet;
    before = next;
  }
  const way = { track, bridge };
  ways.set(key, way);
  return way;
}

/** Draws the roads that begin in some sectors; the canvas's unit is the map's, `wide` their share of the usual width. */
export function roads(c: Context, places: SitePlace[], sectors: Iterable<number>, wide: number): void {
  const known = waterKnown();
  // Cached ways were split with the old knowledge of water, so they go before `wayBetween` reads
  // the new value.
  if (known !== surveyed) ways.clear();
  surveyed = known;
  const tracks = new Path2D();
  const bridges = new Path2D();
  for (const id of sectors) {
    const p = places[id - 1];
    if (!p) continue;
    // Only the left and upper neighbours, so each pair comes up once; in the first column or row
    // the index finds no place and is skipped.
    for (const other of [id % COLUMNS === 1 ? 0 : id - 1, id - COLUMNS]) {
      const q = places[other - 1];
      if (!q || (!p.major && !q.major && noise(other + id) > 0.44)) continue;
      const way = wayBetween(p, q);
      tracks.addPath(way.track);
      if (way.bridge) bridges.addPath(way.bridge);
    }
  }
  const stroke = (path: Path2D, width: number, color: string): void => {
    c.lineWidth = width * wide;
    c.strokeStyle = color;
    c.stroke(path);
  };
  c.lineJoin = 'round';
  c.lineCap = 'butt';
  stroke(bridges, 1.7, '#0c3f6a38');
  stroke(bridges, 1.2, '#5b3a20');
  stroke(bridges, 0.92, '#b98650');
  // Planks: dashes 0.1 long with gaps of 0.42. This needs butt caps, since at `wide` 1 round ones
  // would add 0.46 to each end and close the gaps.
  c.setLineDash([0.1, 0.42]);
  stroke(bridges, 0.92, '#6f4a29');
  c.setLineDash([]);
  c.lineCap = 'round';
  stroke(tracks, 1.2, '#4a321c40');
  stroke(tracks, 0.92, '#a07a49');
  stroke(tracks, 0.7, '#cfa974');
  stroke(tracks, 0.4, '#e6cb9c');
  stroke(tracks, 0.14, '#f6e6c4');
}
