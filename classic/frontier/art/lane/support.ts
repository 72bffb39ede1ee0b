/*
 * Draws the short-lived effects of a lane battle over one frame. The exported effect functions
 * read an event from the battle state `b`, turn its time into an age against `t`, and draw nothing
 * outside that event's lifetime; only the drone itself stays visible between its shots. No
 * progress is stored between calls, so the same frame gives the same picture. Targets pass through
 * `shownX` and `shownY`, and `ray` is the beam that several effects share. Effects that change
 * `globalAlpha` set it back to 1 rather than to the caller's value.
 */
import { PAIRS } from '../../progression/prestige/tables.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { glow, lettering } from '../town/drawing.ts';
import type { LaneFrame } from './frame.ts';
import { shownX, shownY } from './depth.ts';
import { oval } from './marks.ts';
import { number, shine, stampCell } from './stamps.ts';

/**
 * Lifetimes here are in the unit of `t`; an effect shows while its age is at least 0 and below its
 * lifetime.
 */
const SHOT = 0.23;
const DASHES = 7;
const SPARKS = 11;
/** Widths and colours of a glowing trail with a white core. */
const TRAIL = [
  [8, '#ff9a2e66'],
  [4.4, '#ffc542'],
  [2, '#ffffff'],
] as const;

const PAIR = 1.55;
const PAIR_TONE = { focus: '#ffd363', cover: '#6ae5ff', rescue: '#7cffae' };

const VETERAN = 0.95;
/** Veterans whose action strikes a foe. */
const STRIKERS = [4, 6];

const BURST = 0.8;
const DRONE = 0.38;

/** Tracers from the column to the foe that it has just shot at. */
export function shotTracer(f: LaneFrame): void {
  const { c, s, b, t, x, line, motion } = f;
  const { shot } = b;
  // An age of -1 stands for no shot, so one range check covers both a missing event and one that
  // lies ahead of `t`.
  const age = shot ? t - shot.at : -1;
  if (!shot || age < 0 || age >= SHOT) return;
  const tx = shownX(f, shot.x, shot.y);
  const ty = shownY(f, shot.y);
  c.lineCap = 'round';
  for (const [width, color] of TRAIL) {
    c.lineWidth = width * s;
    c.strokeStyle = color;
    for (let j = 0; j < DASHES; j++) {
      const fromX = x + (j - 3) * 12 * s;
      const fromY = line - 22 * s;
      // Each dash starts a seventh of the way further on and wraps at the target. At age 0.1, dash
      // 3 stands at 0.5 + 3/7, about 0.93 of its way.
      const way = (5 * age + j / DASHES) % 1;
      // Capped so that no dash overshoots the target: from 0.98 it ends at 1, not 1.025.
      const end = Math.min(1, way + 0.045);
      c.beginPath();
      c.moveTo(fromX + (tx - fromX) * way, fromY + (ty - fromY) * way);
      c.lineTo(fromX + (tx - fromX) * end, fromY + (ty - fromY) * end);
      c.stroke();
    }
  }
  const rest = 1 - age / SHOT;
  for (let j = 0; j < 3; j++) glow(c, x + (j - 1) * 26 * s, line - 24 * s, 13 * s * rest, '#ffe9a3', rest);
  shine(c, tx, ty, 38 * s, '#ffc542', rest);
  shine(c, tx, ty, 18 * s, '#ffffff', rest);
  if (motion) {
    c.strokeStyle = '#ffe9a3';
    c.lineWidth = 2 * s;
    c.globalAlpha = rest;
    for (let j = 0; j < SPARKS; j++) {
      // Fixed turns instead of random ones keep each spark on its own line from frame to frame.
      const angle = 2.399 * j;
      // Later sparks fly faster: at age 0.1 the first is 9 * s out and the last, with j = 10, 21 *
      // s.
      const reach = (90 + 12 * j) * s * age;
      const px = tx + Math.cos(angle) * reach;
      const py = ty + Math.sin(angle) * reach;
      c.beginPath();
      c.moveTo(px, py);
      c.lineTo(px + Math.cos(angle) * 5 * s, py + Math.sin(angle) * 5 * s);
      c.stroke();
    }
    c.globalAlpha = 1;
  }
  c.lineCap = 'butt';
}

/** A curved ray in strokes of falling width. */
export function ray(
  c: Context,
  fromX: number,
  fromY: number,
  toX: number,
  toY: number,
  bend: number,
  width: number,
  color: string,
): void {
  // `bend` moves the control point sideways, so the middle of the curve shifts by only half of it.
  const midX = (fromX + toX) / 2 + bend;
  const midY = (fromY + toY) / 2;
  // The caller's opacity is kept as a factor, so a ray fades along with the effect that draws it.
  // The one path is stroked three times.
  const opacity = c.globalAlpha;
  c.lineCap = 'round';
  c.beginPath();
  c.moveTo(fromX, fromY);
  c.quadraticCurveTo(midX, midY, toX, toY);
  c.strokeStyle = color;
  c.globalAlpha = 0.35 * opacity;
  c.lineWidth = width;
  c.stroke();
  c.globalAlpha = opacity;
  c.lineWidth = 0.45 * width;
  c.stroke();
  c.strokeStyle = '#ffffff';
  c.lineWidth = 0.18 * width;
  c.stroke();
  c.lineCap = 'butt';
}

/** A manoeuvre of two branches. */
export function manoeuvre(frame: LaneFrame): void {
  const { c, w, s, b, t, x, line, english } = frame;
  const { pairCast } = b;
  const age = pairCast ? t - pairCast.at : -1;
  if (!pairCast || age < 0 || age >= PAIR) return;
  const f = age / PAIR;
  const tone = PAIR_TONE[pairCast.id];
  // Full opacity holds for two thirds of the lifetime, then falls: at f = 0.9 it is 0.3.
  c.globalAlpha = Math.min(1, 3 * (1 - f));
  shine(c, x, line, 96 * s, tone, 0.6);
  oval(c, x, line, (18 + 59 * f) * s, (9 + 27 * f) * s, 4 * s, tone);
  if (pairCast.id === 'focus' && f < 0.36) {
    const tx = shownX(frame, pairCast.x, pairCast.y);
    const ty = shownY(frame, pairCast.y);
    // The two rays start on either side of the column and bow outwards, away from each other,
    // before they meet at the target.
    ray(c, x - 52 * s, line, tx, ty, -46 * s, 13 * s, tone);
    ray(c, x + 52 * s, line, tx, ty, 46 * s, 13 * s, tone);
  }
  // Keeps the lettering's anchor off the edges: on a width of 400 it stays between 128 and 272.
  const at = clamp(x, 0.32 * w, 0.68 * w);
  const { fr, en } = PAIRS[pairCast.id];
  lettering(c, english ? en : fr, at, line - 122 * s, Math.max(15, 18 * s), tone);
  number(c, pairCast.amount, at, line - 100 * s, Math.max(17, 22 * s), tone, pairCast.id === 'focus' ? '−' : '+');
  c.globalAlpha = 1;
}

/** A deployed veteran does what he is there for. */
export function veteranAction(frame: LaneFrame): void {
  const { c, s, b, t, x, line } = frame;
  const { veteranCast } = b;
  const age = veteranCast ? t - veteranCast.at : -1;
  if (!veteranCast || age < 0 || age >= VETERAN) return;
  const f = age / VETERAN;
  const y = line - (62 + 34 * f) * s;
  c.globalAlpha = 1 - f * f;
  // The ray shows only in the first 42 percent of the action, while the portrait goes on rising
  // from 62 * s to 96 * s above the line.
  if (STRIKERS.includes(veteranCast.role) && f < 0.42) {
    const tx = shownX(frame, veteranCast.x, veteranCast.y);
    ray(c, x, line - 20 * s, tx, shownY(frame, veteranCast.y), 0, 10 * s, '#ffd363');
  }
  shine(c, x, y, 44 * s, '#6ae5ff', 0.9);
  stampCell(c, 'veterans', veteranCast.role, x, y, 57 * s);
  c.globalAlpha = 1;
}

/** The squad power runs over the road as a ring. */
export function burstRing({ c, h, s, b, t, x, line }: LaneFrame): void {
  // Compared with null because a burst at time 0 is valid.
  const age = b.burstAt === null ? -1 : t - b.burstAt;
  if (age < 0 || age >= BURST) return;
  const f = age / BURST;
  c.globalAlpha = 1 - f;
  shine(c, x, line, 120 * s, '#8ff5ff', 1 - f);
  oval(c, x, line, f * h, f * h, 11, '#6affff');
  oval(c, x, line, f * h, f * h, 3, '#ffffff');
  c.globalAlpha = 1;
}

/** The companion drone flies at the column's side. */
export function drone(f: LaneFrame): void {
  const { c, w, s, b, t, x, line } = f;
  if (!b.drone) return;
  const { frame, at } = b.drone;
  const tx = shownX(f, b.drone.x, b.drone.y);
  const ty = shownY(f, b.drone.y);
  // The drone takes the side with more room: with w = 400 and s = 1, a column at 150 puts it at
  // 226, one at 250 at 174.
  const place = clamp(x + (x < w / 2 ? 76 : -76) * s, 22, w - 22);
  const y = line - 25 * s + 4 * Math.sin(4 * t);
  const age = t - at;
  if (age >= 0 && age < DRONE) {
    const rest = 1 - age / DRONE;
    c.globalAlpha = rest;
    ray(c, place, y, tx, ty, 0, 11 * s, '#6ae5ff');
    // Reset before the glow, which gets `rest` as its own argument and would otherwise fade twice.
    c.globalAlpha = 1;
    shine(c, tx, ty, 34 * s, '#6ae5ff', rest);
  }
  shine(c, place, y, 34 * s, '#6ae5ff', 0.5);
  stampCell(c, 'companions', frame, place, y, clamp(48 * s, 28, 63));
}
