/** The pack that crosses a border, and once it is beaten the way that it fled. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { Point } from '../../ground/geometry.ts';
import type { Encounter } from '../../snapshot.ts';
import { cutout, gleam, spot } from './atlas.ts';
import { corners } from './borders.ts';
import { looks, takeRoom } from './labels.ts';
import { noise } from './places.ts';
import { DETAILS_FROM, ellipse, groundRing, NAVY, near, type Stage } from './stage.ts';
import { mint } from './tables.ts';

/**
 * Six digits are needed here, as `band` adds two more for the opacity.
 */
const ICE = '#98ecff';
const PEACH = '#ffb27a';

/** The pack that still has to be beaten or has just been, as far as it is in view. */
function packOf(stage: Stage) {
  // The margin grows with the zoom because the way to the other land reaches far beyond the pack's
  // own point.
  const { scene, X, Y, z, clock } = stage;
  const pack = scene.s.world.frontier;
  if (!pack || pack.end <= clock || !near(stage, X(pack.x), Y(pack.y), 25 * z + 100)) return undefined;
  return pack;
}

export function frontier(stage: Stage): void {
  const { scene, z } = stage;
  const pack = packOf(stage);
  const held = pack && scene.sites[pack.sector - 1];
  const source = pack && scene.sites[pack.source - 1];
  if (!pack || !held || !source || z < DETAILS_FROM) return;
  const color = pack.done ? mint : ICE;
  frame(stage, pack.sector, pack.done ? mint : PEACH);
  // A beaten pack flees, so the ends change places and the arrows run from the defended land back
  // to the source.
  if (pack.done) band(stage, held, source, color);
  else band(stage, source, held, color);
  if (!pack.done && z >= 6) wolves(stage, pack, source);
  // Last, so that the leader stands over the band and the wolves.
  leader(stage, pack, source, color);
}

/** The same from afar: over everything that marches, and nothing is written over it. */
export function alarm(stage: Stage): void {
  // Takes over just where `frontier` stops, below `DETAILS_FROM`, so the pack never gets two touch
  // areas in one frame.
  const { c, X, Y, z, hits, labels } = stage;
  const pack = z < DETAILS_FROM ? packOf(stage) : undefined;
  if (!pack) return;
  const [x, y] = [X(pack.x), Y(pack.y)];
  ellipse(c, x, y, 10, 10, pack.done ? '#127a68' : '#c23322', pack.done ? mint : ICE, 2.4);
  c.font = '800 14px Bricolage, sans-serif';
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.fillStyle = '#fff';
  c.fillText(pack.done ? '✓' : '!', x, y + 1);
  hits.push({ x, y, w: 32, h: 32, id: { event: pack.id } });
  labels.push(takeRoom(x, y, 11, 11, 11));
}

/** Corners round the land that is defended; the colour of its owner stays. */
function frame({ c, X, Y, z }: Stage, sector: number, tint: string): void {
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  c.lineCap = c.lineJoin = 'round';
  const marks = corners(sector);
  for (const [width, ink] of [
    [4.6, `${NAVY}b0`],
    [2.4, tint],
  ] as const) {
    // The canvas is scaled to map units here; dividing by `z` keeps the lines equally thick on the
    // screen at every zoom.
    c.lineWidth = width / z;
    c.strokeStyle = ink;
    c.stroke(marks);
  }
  c.restore();
}

/** The way from one land to the next, with arrows that run along it. */
function band({ c, X, Y, z, t }: Stage, a: Point, b: Point, color: string): void {
  const long = Math.hypot(b.x - a.x, b.y - a.y) * z;
  c.save();
  c.lineCap = c.lineJoin = 'round';
  c.translate(X(a.x), Y(a.y));
  // From here on the x axis runs from `a` to `b`, so that line and arrows need only distances
  // along it.
  c.rotate(Math.atan2(b.y - a.y, b.x - a.x));
  for (const [width, ink] of [
    [11, `${NAVY}70`],
    [6, `${color}80`],
  ] as const) {
    c.beginPath();
    c.moveTo(0.14 * long, 0);
    c.lineTo(0.84 * long, 0);
    c.lineWidth = width;
    c.strokeStyle = ink;
    c.stroke();
  }
  // About one arrow for every 29 px, but never fewer than three: 290 px gives ten.
  const count = Math.max(3, Math.round(long / 29));
  c.beginPath();
  for (let i = 0; i < count; i++) {
    // In each round an arrow moves exactly one gap, to where the next one started, so the jump
    // back is not seen. 0.14 and 0.7 keep them on the line, which ends at 0.84.
    const p = long * (0.14 + (0.7 * (i + ((0.72 * t) % 1))) / count);
    c.moveTo(p - 3, -4);
    c.lineTo(p + 1, 0);
    c.lineTo(p - 3, 4);
  }
  c.lineWidth = 2.5;
  c.strokeStyle = '#f2fdff';
  c.stroke();
  c.restore();
}

/** Three that run ahead, side by side. */
function wolves({ c, X, Y, z, t, calm, ratio }: Stage, pack: Point, source: Point): void {
  const [x, y] = [X(pack.x), Y(pack.y)];
  const [dx, dy] = [x - X(source.x), y - Y(source.y)];
  // The wolves are set apart across the main direction of the way: sideways when it is steep, up
  // and down otherwise.
  const upright = Math.abs(dy) > Math.abs(dx);
  const size = clamp(3 * z, 20, 40);
  for (let i = 0; i < 3; i++) {
    // Each wolf's share of its run, a third apart. Calm freezes them at about 0.19, 0.52 and 0.86,
    // where all three are visible.
    const u = ((calm ? 0 : 0.19 * t) + i / 3 + 0.19) % 1;
    // Counted from the source, they run from 0.12 to 0.7 of the way and so stop short of the
    // leader.
    const p = 0.12 + 0.58 * u;
    const side = (i === 1 ? -0.85 : 0.85) * z;
    const [px, py] = [
      x - dx * (1 - p) + (upright ? side : 0),
      y - dy * (1 - p) + (upright ? 0 : side) + (calm ? 0 : 1.5 * Math.sin(7 * t + i)),
    ];
    // Fades in over the first seventh and out over the last eighth, which hides the jump back to
    // the start: at 0.95 the strength is 0.4.
    c.globalAlpha = Math.min(1, 7 * u, 8 * (1 - u));
    spot(c, px, py + 0.3 * size, 0.4 * size, 0.14 * size, '#1c1830', 0.7);
    cutout(c, 'mobs', 4, px, py, size, ratio, dx < 0);
    c.globalAlpha = 1;
  }
}

/** Its leader, or the shield that stands there once it has fled; and how far the defence has come. */
function leader(
  { c, scene, X, Y, z, t, ratio, hits, labels }: Stage,
  pack: Encounter,
  source: Point,
  color: string,
): void {
  const [x, y] = [X(pack.x), Y(pack.y)];
  const r = clamp(6.4 * z, 42, 92);
  const target = { event: pack.id };
  gleam(c, x, y, 0.96 * r, color, 0.55);
  groundRing(c, x, y + 0.33 * r, 0.52 * r, 0.18 * r, color, 2.2);
  for (let i = 0; i < 14; i++) {
    // Steps of 2.4 radians, close to the golden angle, scatter the flakes without visible spokes
    // while all turn slowly together.
    const angle = 2.4 * i + 0.35 * t;
    const far = r * (0.41 + 0.14 * noise(i));
    ellipse(c, x + Math.cos(angle) * far, y + 0.42 * r * Math.sin(angle), 1.3, 2.5, '#f2fdff');
  }
  const lift = 2 * Math.sin(2 * t);
  if (pack.done) cutout(c, 'ui-icons', 3, x, y + lift, r * 0.85, ratio);
  else cutout(c, 'titans', 1, x, y + lift, r * 1.1, ratio, X(source.x) > x + 1);
  hits.push({ x, y, w: r, h: r, id: target });
  // The text goes to the side that faces away from the land's own site; the other side is its
  // second choice. `frontier` has already checked that this site exists.
  const below = pack.y > scene.sites[pack.sector - 1]!.y ? 1 : -1;
  labels.push(takeRoom(x, y, 0.34 * r, 0.34 * r, 7.95), {
    text: pack.done ? 'Frontière défendue' : `Défendre · ${pack.progress}/${pack.goal}`,
    x,
    y: y + below * (0.54 * r + 14),
    elsewhere: [y - below * (0.54 * r + 14)],
    size: 13.5,
    look: pack.done ? looks.ally : looks.ice,
    priority: 8,
    target,
  });
}
