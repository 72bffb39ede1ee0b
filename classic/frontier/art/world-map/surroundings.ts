/** The sea around the board: its land runs on a little further, to a coast with surf, and far out lie clouds. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { closeLand, CONTINENT } from '../../../../shared/drawing/close-land.ts';
import { isWet, surveyed } from '../../../../shared/drawing/continent.ts';
import { seasonOnCoast } from '../../../../shared/drawing/season-land.ts';
import type { BoardView, WorldCamera } from './canvas-state.ts';
import { glow } from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { beyond, capes, PAINTED, type Point, shore, type ShorePoint } from './coast.ts';

const SEA = '#1d86ad';
const SHALLOWS = '#63dfe02e';
const SAND = '#f3dfae';
/** Sectors between clouds, and from the board to the first ones. */
const CLOUDS = 3.1;
const CLEAR = 4.6;

/** Where a board lies on the canvas, and how many sectors it has. */
type Place = Pick<WorldCamera, 'x' | 'y' | 's' | 'w' | 'h'>;
type Board = Pick<BoardView, 'w' | 'h'>;

interface Coast {
  /** The edge of the shallow water around it. */
  edge: Path2D;
  /** The land beyond the board. */
  land: Path2D;
  /** Its parts along land. */
  beach: Path2D;
  /** Where the board's own waters mix with the sea: x, y and radius of each place. */
  lagoon: number[];
  /** Where waves break, from the inner to the outer ones. */
  surf: Path2D[];
}

/** The same as long as the board has its size; anew once the continent's waters are known. */
let known: { key: string; coast: Coast } | null = null;

/** A soft line through points. */
function curve(path: Path2D, points: readonly Point[], closed: boolean): void {
  points.forEach(([x, y], i) => {
    const [u, f] = points[(i + 1) % points.length]!;
    if (!i) path.moveTo(closed ? (x + u) / 2 : x, closed ? (y + f) / 2 : y);
    else if (closed || i < points.length - 1) path.quadraticCurveTo(x, y, (x + u) / 2, (y + f) / 2);
    else path.lineTo(x, y);
  });
  if (closed) path.closePath();
}

function survey(w: number, h: number): Coast {
  const points = shore(w, h, (x, y) => isWet(x / w, y / h));
  const [edge, land, beach, inner, outer] = Array.from({ length: 5 }, () => new Path2D());
  const lagoon: number[] = [];
  const shallow = points.map((p) => beyond(p, p.sea - p.out));
  curve(edge!, shallow, true);
  for (const p of points) if (p.wet) lagoon.push(...beyond(p, 0.15), p.out);
  for (const { first, length, line, round } of capes(points)) {
    curve(land!, line, round);
    curve(beach!, line, round);
    const at = (n: number): ShorePoint => points[(first + n) % points.length]!;
    for (let n = 0; n < length; n++) {
      // Its reflection reaches beyond the beach: water covers that.
      const p = at(n);
      const r = 0.75 * (p.sea - p.out) + 0.1;
      if (p.sea > p.out + 0.2) lagoon.push(...beyond(p, r + 0.05), r);
      if (n < 2 || n >= length - 2) continue;
      const breaks = (path: Path2D, far: number): void => {
        path.moveTo(...beyond(p, far));
        path.lineTo(...beyond(at(n + 1), far));
      };
      breaks(inner!, 0.22);
      // Waves break off here and there.
      if (noise(3000 + Math.floor((first + n) / 4)) >= 0.35) breaks(outer!, 0.52);
    }
  }
  return { edge: edge!, land: land!, beach: beach!, lagoon, surf: [inner!, outer!] };
}

/** What a view shows of the continent, in its units. */
export function landArea({ x, y, s, w, h }: Place, v: Pick<Board, 'w'>): Parameters<typeof closeLand>[1] {
  const unit = CONTINENT / (s * v.w);
  return { left: -x * unit, top: -y * unit, right: (w - x) * unit, bottom: (h - y) * unit };
}

/** The land beyond the board is its own reflection. */
function reflection(c: Context, g: Place, v: Board, image: ImageBitmap | HTMLCanvasElement, ratio: number): void {
  const across = image.width / v.w;
  const down = image.height / v.h;
  const unit = CONTINENT / v.w;
  const seen = landArea(g, v);
  const strip = (side: number, size: number): [from: number, length: number, mirror: number] =>
    side ? [side < 0 ? 0 : size - PAINTED, PAINTED, side < 0 ? 0 : 2 * size] : [0, size, 0];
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

function clouds(c: Context, { x, y, s, w, h }: Place, v: Board): void {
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
  g: Place,
  v: Board,
  image: ImageBitmap | HTMLCanvasElement,
  washes: readonly string[],
  season: number,
  ratio: number,
): void {
  const { x, y, s, w, h } = g;
  if (x <= 0 && y <= 0 && x + s * v.w >= w && y + s * v.h >= h) return;
  c.fillStyle = SEA;
  c.fillRect(0, 0, w, h);
  const key = `${v.w}/${v.h}/${surveyed()}`;
  if (known?.key !== key) known = { key, coast: survey(v.w, v.h) };
  const { edge, land, beach, lagoon, surf } = known.coast;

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
  const mirror = (area: Path2D): void => {
    c.save();
    c.clip(area);
    reflection(c, g, v, image, ratio);
    if (area === land) seasonOnCoast(c, season, land);
    for (const wash of washes) {
      c.fillStyle = wash;
      c.fill(area);
    }
    c.restore();
  };
  mirror(edge);
  for (let i = 0; i < lagoon.length; i += 3) glow(c, lagoon[i], lagoon[i + 1], lagoon[i + 2], '#43b4cc');
  mirror(land);
  stroke(beach, '#fffdf0c0', 0.3);
  stroke(beach, SAND, 0.19);
  c.restore();
  clouds(c, g, v);
}
