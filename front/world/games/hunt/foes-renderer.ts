/** Foes of the hunt, the blows that they announce, and how a giant falls. */
import {
  type Context,
  figure,
  gleam,
  lay,
  NAVY,
  soft,
  still as kept,
  layer,
} from '../../../../shared/drawing/stage/canvas.ts';
import { bar, burst, dust, groundRing, noise, say } from '../../../../shared/drawing/stage/marks.ts';
import { H, wave, X } from './field-renderer.ts';
import type { Showing } from './renderer.ts';
import type { Foe, Warning } from './rules.ts';
import { type Air, LINE } from './tables.ts';

/** Height of the signs over a zone, above the squad's life. */
const SIGN = 268;

// Foes ---------------------------------------------------------------------------------------------------------------

const BIG_CELLS: Record<string, number> = { 4: 9, 5: 5, 6: 2 };
export const SMALL_CELLS = [6, 4, 8, 7];
export const SMALL_HEIGHT = 46;

interface Giant {
  sheet: 'giants' | 'titans' | 'mobs';
  cell: number;
  height: number;
  /** Nothing blows around a creature. */
  air?: Air;
}

export function giant(frost: boolean, { slot, air }: Showing): Giant {
  if (frost) return { sheet: 'titans', cell: 1, height: 118 };
  if (slot === '0') return { sheet: 'giants', cell: AIRS[air].cell, height: 118, air };
  return { sheet: 'mobs', cell: BIG_CELLS[slot] ?? 7, height: 96 };
}

export function enemy(c: Context, foe: Foe, frost: boolean, showing: Showing, t: number): void {
  const { calm } = showing;
  const [x, y] = [X(foe.x), foe.y + 20];
  const bob = calm ? 0 : 2 + 2 * Math.sin((t + foe.x) / 4);
  if (foe.big) {
    const { sheet, cell, height, air } = giant(frost, showing);
    const raging = foe.hp * 2 < foe.max;
    const { light, dust: ground } = AIRS[frost ? 'snow' : (air ?? 'embers')];
    if (air) soft(c, x, y + 3, 78, 24, ground, 0.85);
    gleam(c, x, y, 100, raging && !frost ? '#ff3a1e' : light, raging ? 0.7 : 0.45, 0.35);
    if (!calm) dust(c, x, y + 4, 80, { dir: -1, color: ground, alpha: 0.5, t: t / 20 });
    figure(c, sheet, cell, x, y, height, { lift: bob });
    if (air) blowing(c, x, y, height, air, calm ? 0 : t);
    bar(c, x, Math.max(38, y - height - 12), 104, 8, foe.hp / foe.max, raging ? '#ff7a2e' : '#f0502e');
    return;
  }
  figure(c, 'mobs', SMALL_CELLS[foe.id % 4]!, x, y, SMALL_HEIGHT, { lift: bob, flip: foe.x < 100 });
  bar(c, x, Math.max(36, y - 60), 36, 5, foe.hp / foe.max, '#f0502e');
}

/** A giant's picture, and what surrounds it: its light, the dust at its feet, what blows past. */
const AIRS: Record<Air, { cell: number; light: string; dust: string; bits: string }> = {
  embers: { cell: 0, light: '#ff6a1e', dust: '#d8b98c', bits: '#ffb347' },
  snow: { cell: 1, light: '#4fb8ff', dust: '#f2f9ff', bits: '#ffffff' },
  sand: { cell: 2, light: '#e8a33a', dust: '#e7c078', bits: '#f3cf80' },
  spray: { cell: 3, light: '#2fd0e8', dust: '#a8f0ff', bits: '#c8f8ff' },
};

const BITS = 26;

/** Embers rise, snow falls, sand blows past, spray leaps up and falls back. */
function blowing(c: Context, x: number, y: number, height: number, air: Air, t: number): void {
  for (let i = 0; i < BITS; i++) {
    const age = (0.02 * t * (0.7 + 0.6 * noise(i)) + noise(i + 30)) % 1;
    const side = 2 * noise(i + 60) - 1;
    const [rise, drift] = {
      embers: [1.15 * age, 0.1],
      snow: [1.2 * (1 - age), -0.4],
      sand: [0.15 + 0.7 * noise(i + 90), 1.6],
      spray: [3 * age * (1 - age), 0.7 * side],
    }[air] as [number, number];
    const size = 6.5 * (0.5 + noise(i + 120));
    const alpha = Math.min(1, 5 * age, 5 * (1 - age));
    const at = x + height * (0.6 * side + drift * (age - 0.5));
    soft(c, at, y - height * rise, air === 'sand' ? 2.2 * size : size, size, AIRS[air].bits, alpha, true);
  }
}

/** Blows of a giant's end: at which step, where from its feet, how large. */
const BLOWS = [
  [0, 0, -40, 34],
  [3, -38, -64, 26],
  [5, 34, -50, 30],
  [7, -8, -98, 26],
  [10, 0, -54, 62],
] as const;
/** Steps until a giant lies, and then until its ring has left the field. */
const FALLS = 13;
const RINGS = 12;

/** It shakes and goes down behind its blows, the last one the largest, and its ring runs over the whole field. */
export function fall(c: Context, foe: { x: number; y: number }, { sheet, cell, height }: Giant, steps: number): void {
  const [x, y] = [X(foe.x), foe.y + 20];
  const gone = Math.max(0, steps / FALLS);
  if (gone < 1)
    figure(c, sheet, cell, x, y + 26 * gone ** 3, height, {
      tilt: 1.1 * gone ** 3 + 0.06 * Math.sin(3 * steps) * (1 - gone),
      flash: steps % 3 < 1.2 ? 0.85 : 0.1,
      alpha: Math.min(1, 4 * (1 - gone)),
    });
  for (const [i, [at, dx, dy, r]] of BLOWS.entries())
    burst(c, x + dx, y + dy, r, (steps - at) / 11, r > 60 ? '#ffd34a' : '#ffb43a', 3 + i);
  const age = (steps - 10) / RINGS;
  if (age <= 0 || age >= 1) return;
  c.save();
  c.globalAlpha = 1 - age;
  wave(c, x, y - 54, 30 + 330 * Math.sqrt(age), '#ffe27a');
  c.restore();
}

// Danger: stripes, light edges, a sign, and a ring that closes until the blow lands ------------------------------------

/** A strip of the field in a colour, with stripes; stretched to its width. */
function strip(c: Context, name: string, x: number, r: number, top: number, bottom: number, colors: string[]): void {
  const tall = bottom - top;
  const drawn = layer(`strip ${name} ${r}`, 2 * r, tall, (q) => {
    const g = q.createLinearGradient(0, 0, 0, tall);
    g.addColorStop(0, `${colors[0]}20`);
    g.addColorStop(0.85, `${colors[0]}a8`);
    g.addColorStop(1, `${colors[0]}a8`);
    q.fillStyle = g;
    q.fillRect(0, 0, 2 * r, tall);
    q.strokeStyle = `${colors[1]}40`;
    q.lineWidth = 9;
    for (let y = -60; y < tall + 60; y += 30) {
      q.beginPath();
      q.moveTo(-6, y + 1.2 * r);
      q.lineTo(2 * r + 6, y);
      q.stroke();
    }
    const edge = q.createLinearGradient(0, 0, 0, tall);
    edge.addColorStop(0, `${colors[1]}00`);
    edge.addColorStop(0.35, colors[1]!);
    q.strokeStyle = edge;
    q.lineWidth = 3.2;
    if (name === 'ice') q.setLineDash([10, 7]);
    for (const side of [1.6, 2 * r - 1.6]) {
      q.beginPath();
      q.moveTo(side, 0);
      q.lineTo(side, tall);
      q.stroke();
    }
  });
  c.drawImage(drawn, x - r, top, 2 * r, tall);
}

/** The ring that closes has one drawing for all its sizes. */
function closing(c: Context, x: number, r: number, left: number): void {
  const ring = kept('closing ring', 112, 50, (q) => {
    q.beginPath();
    q.ellipse(0, 0, 50, 21, 0, 0, 7);
    q.lineWidth = 7;
    q.strokeStyle = `${NAVY}80`;
    q.stroke();
    q.lineWidth = 4.5;
    q.strokeStyle = '#fff3e0';
    q.stroke();
  });
  const k = (r * left) / 50;
  if (k > 0.03) lay(c, ring, x, LINE, k);
}

export function danger(c: Context, w: Warning, t: number): void {
  const left = Math.min(1, Math.max(0, (w.at - t) / 26));
  if (w.ice) {
    const x = X(w.end!);
    strip(c, 'ice', x, w.r, 45, 426, ['#2f9dff', '#d8f4ff']);
    groundRing(c, x, LINE, w.r, w.r * 0.42, '#6fd0ff', { width: 3, fill: 0.3 });
    closing(c, x, w.r, left);
    const shard = kept('ice shard', 30, 40, (q) => {
      gleam(q, 0, 0, 15, '#9fe4ff', 0.8, 1.2);
      q.beginPath();
      q.moveTo(0, -17);
      q.lineTo(9, 0);
      q.lineTo(0, 17);
      q.lineTo(-9, 0);
      q.closePath();
      q.fillStyle = '#dff6ff';
      q.fill();
      q.lineWidth = 2.4;
      q.strokeStyle = '#1c5fa8';
      q.stroke();
      q.fillStyle = '#8fd4ff';
      q.fillRect(0, -9, 4, 18);
    });
    // Between two steps it is already a little further.
    const way = (t - w.begin!) / (w.at - w.begin!);
    const at = X(w.origin! + (w.end! - w.origin!) * Math.min(1, Math.max(0, way)));
    for (let y = 70; y < 420; y += 32) lay(c, shard, at, y);
    return;
  }
  const x = X(w.x);
  strip(c, 'fire', x, w.r, 60, H, ['#ff2a14', '#ffe3d6']);
  groundRing(c, x, LINE, w.r, w.r * 0.42, '#ff4a2a', { width: 3, fill: 0.35 });
  closing(c, x, w.r, left);
}

export function sign(c: Context, w: Warning, t: number): void {
  if (w.ice) return say(c, `❄ ${(Math.max(0, w.at - t) / 20).toFixed(1)} s`, X(w.end!), SIGN + 8, 21, '#dff6ff');
  const triangle = kept('danger sign', 68, 62, (q) => {
    q.beginPath();
    q.moveTo(0, -21);
    q.lineTo(22, 17);
    q.lineTo(-22, 17);
    q.closePath();
    q.lineJoin = 'round';
    q.strokeStyle = NAVY;
    q.lineWidth = 10;
    q.stroke();
    q.strokeStyle = '#fff';
    q.lineWidth = 5;
    q.stroke();
    q.fillStyle = '#e0301c';
    q.fill();
    say(q, '!', 0, 14, 27, '#fff', { line: 0 });
  });
  lay(c, triangle, X(w.x), SIGN);
}
