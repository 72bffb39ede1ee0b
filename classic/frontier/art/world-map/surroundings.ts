/** The sea around the board: its land runs on a little further, to a coast with surf, and far out lie clouds. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { closeLand, CONTINENT } from '../../../../shared/drawing/close-land.ts';
import { isWet } from '../../../../shared/drawing/continent.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';
import { glow } from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';

const SEA = '#1d86ad';
const SHALLOWS = '#63dfe02e';
const SAND = '#f3dfae';
/** How far from the board the coast runs, in sectors, and how far land is painted at most. */
const NEAREST = 0.45;
const FARTHEST = 1.9;
/** Where the board ends in water, the water runs on so far before it mixes with the sea. */
const LAGOON = 1.5;
/** Points from a river's mouth to where the coast has its full distance. */
const TURN = 7;
/** Points a sector of coast. */
const FINE = 3;
/** Sectors between clouds, and from the board to the first ones. */
const CLOUDS = 3.1;
const CLEAR = 4.6;

interface Coast {
  /** The edge of all that is painted beyond the board. */
  edge: Path2D;
  /** Its parts along land. */
  beach: Path2D;
  /** Where the board's own waters mix with the sea: x, y and radius of each place. */
  lagoon: number[];
  /** Where waves break, from the inner to the outer ones. */
  surf: Path2D[];
}

/** The same as long as the board has its size; anew once the continent's waters are known. */
let known: { key: string; coast: Coast } | null = null;

interface ShorePoint {
  x: number;
  y: number;
  /** Away from the board. */
  nx: number;
  ny: number;
  out: number;
  wet: boolean;
}

/** Walks round the board; corners are turned in arcs. */
function shore(w: number, h: number): ShorePoint[] {
  const points: ShorePoint[] = [];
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
      points.push({ x: x + dx * far, y: y + dy * far, nx: dy, ny: -dx, out: 0, wet: false });
    }
    const turn = Math.atan2(-dx, dy);
    for (let i = 1; i < 6; i++) {
      const angle = turn + (i * Math.PI) / 12;
      const [ex, ey] = [x + dx * length, y + dy * length];
      points.push({ x: ex, y: ey, nx: Math.cos(angle), ny: Math.sin(angle), out: 0, wet: false });
    }
  }
  const inside = 0.35;
  for (const p of points) p.wet = isWet((p.x - p.nx * inside) / w, (p.y - p.ny * inside) / h);
  const count = points.length;
  points.forEach((p, i) => {
    // Bays of several sectors, with a ragged line.
    const wave = (length: number, seed: number): number => {
      const waves = Math.max(1, Math.round(count / length));
      const at = (i / count) * waves;
      const t = at - Math.floor(at);
      const a = noise(seed + Math.floor(at));
      const b = noise(seed + ((Math.floor(at) + 1) % waves));
      return a + (b - a) * t * t * (3 - 2 * t);
    };
    const bay = 0.7 * wave(3.4 * FINE, 11) ** 1.6 + 0.24 * wave(1.3 * FINE, 170) + 0.06 * noise(i);
    // Where land and water take turns, the coast comes back to the board, whose own shore goes on there.
    let steady = 1;
    while (
      steady < TURN &&
      points[(i + steady) % count].wet === p.wet &&
      points[(i - steady + count) % count].wet === p.wet
    )
      steady++;
    const turn = Math.sin((steady / TURN) * (Math.PI / 2));
    p.out = p.wet ? LAGOON * (0.6 + 0.4 * turn) : (NEAREST + (FARTHEST - NEAREST - 0.2) * bay) * turn ** 1.5;
  });
  return points;
}

function survey(w: number, h: number): Coast {
  const points = shore(w, h);
  const count = points.length;
  const at = (i: number, more: number): [number, number] => {
    const n = (i + count) % count;
    const { x, y, nx, ny, out } = points[n];
    return [x + nx * (out + more), y + ny * (out + more)];
  };
  const line = (more: number): Path2D => {
    const path = new Path2D();
    for (let i = 0; i < count; i++) {
      const [x, y] = at(i, more);
      const [u, f] = at(i + 1, more);
      if (!i) path.moveTo((x + u) / 2, (y + f) / 2);
      else path.quadraticCurveTo(x, y, (x + u) / 2, (y + f) / 2);
    }
    path.closePath();
    return path;
  };
  const beach = new Path2D();
  const lagoon: number[] = [];
  const surf = [new Path2D(), new Path2D()];
  for (let i = 0; i < count; i++) {
    const part = (path: Path2D, more: number): void => {
      const [[a, b], [x, y], [u, f]] = [at(i - 1, more), at(i, more), at(i + 1, more)];
      path.moveTo((a + x) / 2, (b + y) / 2);
      path.quadraticCurveTo(x, y, (x + u) / 2, (y + f) / 2);
    };
    if (points[i].wet) {
      lagoon.push(...at(i, 0.15), points[i].out);
      continue;
    }
    if (points[(i + 1) % count].wet || points[(i - 1 + count) % count].wet) continue;
    part(beach, 0);
    part(surf[0], 0.2);
    // Waves break off here and there.
    if (noise(3000 + Math.floor(i / 4)) > 0.35) part(surf[1], 0.52);
  }
  return { edge: line(0), beach, lagoon, surf };
}

/** What a view shows of the continent, in its units. */
export function landArea({ x, y, s, w, h }: WorldCamera, v: Pick<BoardView, 'w'>): Parameters<typeof closeLand>[1] {
  const unit = CONTINENT / (s * v.w);
  return { left: -x * unit, top: -y * unit, right: (w - x) * unit, bottom: (h - y) * unit };
}

/** The land beyond the board is its own reflection. */
function reflection(c: Context, g: WorldCamera, v: BoardView, image: ImageBitmap, ratio: number): void {
  const across = image.width / v.w;
  const down = image.height / v.h;
  const unit = CONTINENT / v.w;
  const seen = landArea(g, v);
  const strip = (side: number, size: number): [from: number, length: number, mirror: number] =>
    side ? [side < 0 ? 0 : size - FARTHEST, FARTHEST, side < 0 ? 0 : 2 * size] : [0, size, 0];
  for (let j = -1; j <= 1; j++)
    for (let i = -1; i <= 1; i++) {
      if (!i && !j) continue;
      const [x, w, mx] = strip(i, v.w);
      const [y, h, my] = strip(j, v.h);
      const shown = {
        left: i ? x * unit : Math.max(0, seen.left),
        top: j ? y * unit : Math.max(0, seen.top),
        right: i ? (x + w) * unit : Math.min(CONTINENT, seen.right),
        bottom: j ? (y + h) * unit : Math.min(CONTINENT, seen.bottom),
      };
      const [near, under] = [
        i < 0 ? seen.left < 0 : seen.right > CONTINENT,
        j < 0 ? seen.top < 0 : seen.bottom > CONTINENT,
      ];
      if ((i && !near) || (j && !under)) continue;
      c.save();
      c.translate(mx, my);
      c.scale(i ? -1 : 1, j ? -1 : 1);
      c.drawImage(image, x * across, y * down, w * across, h * down, x, y, w, h);
      closeLand(c, shown, 1 / unit, g.s * ratio);
      c.restore();
    }
}

/** Bulges of a cloud: where they lie on it, and how large they are. */
const BULGES = [-0.95, 0.1, 0.42, -0.42, -0.16, 0.6, 0.2, -0.22, 0.66, 0.78, 0.02, 0.5, 1.25, 0.16, 0.3];

function cloud(c: Context, x: number, y: number, size: number, side: number): void {
  const puffs = (lift: number, share: number, color: string): void => {
    c.beginPath();
    for (let k = 0; k < BULGES.length; k += 3) {
      const [u, f] = [x + side * BULGES[k] * size, y + (BULGES[k + 1] - lift) * size];
      const r = BULGES[k + 2] * size * share;
      c.moveTo(u + r, f);
      c.ellipse(u, f, r, 0.72 * r, 0, 0, 7);
    }
    c.fillStyle = color;
    c.fill();
  };
  puffs(-1.5, 0.95, '#0b46662e');
  puffs(0, 1, '#c4deebe0');
  puffs(0.1, 0.9, '#ffffffe8');
}

function clouds(c: Context, { x, y, s, w, h }: WorldCamera, v: Pick<BoardView, 'w' | 'h'>): void {
  const step = CLOUDS * s;
  const first = (corner: number): number => Math.floor(-corner / step) - 2;
  for (let j = first(y); j * step + y < h + 2 * step; j++)
    for (let i = first(x); i * step + x < w + 2 * step; i++) {
      const seed = 61 * i + 977 * j;
      const u = (i + noise(seed)) * CLOUDS;
      const f = (j + noise(seed + 1)) * CLOUDS;
      const far = Math.hypot(Math.max(-u, 0, u - v.w), Math.max(-f, 0, f - v.h)) - CLEAR;
      if (far < 0 || noise(seed + 2) > 0.14 + far / 16) continue;
      cloud(c, x + u * s, y + f * s, s * (0.7 + 0.8 * noise(seed + 3)), noise(seed + 4) > 0.5 ? 1 : -1);
    }
}

/** Paints all that lies beyond the board, if the view shows any of it. */
export function surroundings(
  c: Context,
  g: WorldCamera,
  v: BoardView,
  image: ImageBitmap | null,
  washes: readonly string[],
  ratio: number,
): void {
  const { x, y, s, w, h } = g;
  if (x <= 0 && y <= 0 && x + s * v.w >= w && y + s * v.h >= h) return;
  c.fillStyle = SEA;
  c.fillRect(0, 0, w, h);
  const key = `${v.w}/${v.h}/${image !== null}`;
  if (known?.key !== key) known = { key, coast: survey(v.w, v.h) };
  const { edge, beach, lagoon, surf } = known.coast;

  c.save();
  c.translate(x, y);
  c.scale(s, s);
  c.lineJoin = c.lineCap = 'round';
  const stroke = (path: Path2D, color: string, width: number): void => {
    c.strokeStyle = color;
    c.lineWidth = width;
    c.stroke(path);
  };
  for (const width of [4.6, 3.3, 2.1, 1.2]) stroke(edge, SHALLOWS, width);
  stroke(surf[1], '#ffffff4a', 0.045);
  stroke(surf[0], '#ffffff9c', 0.07);
  if (image) {
    c.save();
    c.clip(edge);
    reflection(c, g, v, image, ratio);
    for (const wash of washes) {
      c.fillStyle = wash;
      c.fill(edge);
    }
    c.restore();
    for (let i = 0; i < lagoon.length; i += 3) glow(c, lagoon[i], lagoon[i + 1], lagoon[i + 2], '#43b4cc');
  } else {
    c.fillStyle = SAND;
    c.fill(edge);
  }
  stroke(beach, '#fffdf0c0', 0.3);
  stroke(beach, SAND, 0.19);
  c.restore();
  clouds(c, g, v);
}
