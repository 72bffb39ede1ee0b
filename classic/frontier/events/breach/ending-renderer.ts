/** How a breach ends: the gates close, or the wall breaks; and the blow that decided it. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { type Context, gleam, soft, still } from '../../../../shared/drawing/stage/canvas.ts';
import { burst, dust, noise } from '../../../../shared/drawing/stage/marks.ts';
import { closed, fallen } from './ending.ts';
import { GOLD, place, RED } from './field-renderer.ts';
import type { Shot } from './renderer.ts';
import { END, LANES } from './tables.ts';

/** Of the picture: the light in a gate, as shares of the road's width and of the height. */
const GATE = { y: 0.085, wide: 0.216, high: 0.047 };

const shutter = (rx: number, ry: number) =>
  still(`shut gate ${Math.round(rx)} ${Math.round(ry)}`, 2 * rx, 2 * ry, (q) => {
    q.scale(rx, ry);
    const stone = q.createRadialGradient(0, -0.3, 0, 0, 0, 1);
    stone.addColorStop(0, '#7c68a8');
    stone.addColorStop(1, '#45346c');
    q.fillStyle = stone;
    q.beginPath();
    q.arc(0, 0, 1, 0, 7);
    q.fill();
    // Its leaves meet in the middle.
    q.strokeStyle = '#2a1c48';
    q.lineWidth = 0.05;
    for (let i = 0; i < 6; i++) {
      const angle = (Math.PI / 3) * i + 0.3;
      q.beginPath();
      q.moveTo(0, 0);
      q.quadraticCurveTo(0.6 * Math.cos(angle), 0.6 * Math.sin(angle), Math.cos(angle + 0.5), Math.sin(angle + 0.5));
      q.stroke();
    }
  });

/** Stone leaves close over the light of each gate, which flares up once more. */
export function gates(shot: Shot): void {
  const { c, h, road, toX } = shot;
  const [y, rx, ry] = [GATE.y * h, GATE.wide * road, GATE.high * h];
  for (let k = 0; k < LANES; k++) {
    const part = closed(shot, k);
    if (!part) continue;
    const x = toX(k);
    const hole = 1 - part;
    c.save();
    c.beginPath();
    c.ellipse(x, y, rx, ry, 0, 0, 7);
    if (hole > 0) c.ellipse(x, y, rx * hole, ry * hole, 0, 0, 7);
    c.clip('evenodd');
    const leaves = shutter(rx, ry);
    c.drawImage(leaves.picture, x - rx, y - ry, 2 * rx, 2 * ry);
    c.restore();
    gleam(c, x, y, rx * (0.5 + 1.6 * Math.sin(Math.PI * part)), '#f6d8ff', Math.sin(Math.PI * part), 0.7);
  }
}

// The broken wall.

/** Where it begins and how high a course of its stones is, as shares of the height; half a gap's share of the road. */
const WALL = { top: 0.772, courses: 3, stones: 5, wide: 0.35, course: 0.052 };

/** Lays a part of the painted place somewhere else. */
function lift(shot: Shot, x: number, y: number, w: number, h: number, toX: number, toY: number): void {
  const ground = place(shot);
  const k = ground.width / shot.w;
  shot.c.drawImage(ground, x * k, y * k, w * k, h * k, toX, toY, w, h);
}

/** The ragged outline of a gap. */
function edge(c: Context, x: number, top: number, half: number, bottom: number, seed: number): void {
  c.beginPath();
  c.moveTo(x - half, top);
  const steps = 6;
  for (let i = 0; i <= steps; i++)
    c.lineTo(x - half * (0.82 + 0.3 * noise(seed + i)), top + ((bottom - top) * i) / steps);
  for (let i = steps; i >= 0; i--)
    c.lineTo(x + half * (0.82 + 0.3 * noise(seed + i + 20)), top + ((bottom - top) * i) / steps);
  c.closePath();
}

/** The gap that foes run through. */
export function gap(shot: Shot): void {
  const { c, h, road, toX } = shot;
  const top = WALL.top * h;
  const half = WALL.wide * road;
  for (let k = 0; k < LANES; k++) {
    if (fallen(shot, k) < 0) continue;
    const x = toX(k);
    c.save();
    edge(c, x, top, half, h, 7 * k);
    c.clip();
    const high = h - top;
    lift(shot, x - 1.2 * half, top - high, 2.4 * half, high, x - 1.2 * half, top);
    // What is left of the wall throws its shadow into the gap.
    edge(c, x, top - 4, half, h + 4, 7 * k);
    c.lineWidth = 0.05 * road;
    c.strokeStyle = '#6b4a3870';
    c.stroke();
    c.restore();
  }
}

/** Its stones fly, and its dust hides how it falls. */
export function debris(shot: Shot): void {
  const { c, h, road, toX } = shot;
  const wide = (2 * WALL.wide * road) / WALL.stones;
  const high = WALL.course * h;
  for (let k = 0; k < LANES; k++) {
    const age = fallen(shot, k);
    if (age < 0) continue;
    const x = toX(k);
    for (let i = 0; i < WALL.courses * WALL.stones; i++) {
      const luck = noise(i + 31 * k);
      const column = (i % WALL.stones) - (WALL.stones - 1) / 2;
      const row = Math.floor(i / WALL.stones);
      const [fromX, fromY] = [x + (column - 0.5) * wide, WALL.top * h + row * high];
      const out = (column + luck - 0.5) * wide * 2.4 * age;
      const fall = (-1.1 - 0.9 * luck) * h * 0.42 * age + 1.25 * h * age * age;
      const alpha = clamp(3.2 - 2.6 * age - luck, 0, 1);
      if (!alpha) continue;
      c.save();
      c.globalAlpha = alpha;
      c.translate(fromX + wide / 2 + out, fromY + high / 2 + fall);
      c.rotate((luck - 0.5) * 11 * age);
      lift(shot, fromX + 1, fromY + 1, wide - 2, high - 2, -wide / 2, -high / 2);
      c.restore();
    }
    cloud(shot, x, age);
  }
}

/** Seconds for which the dust of a fallen wall hangs in the air. */
const HANGS = 1.1;

function cloud({ c, h, road, scale }: Shot, x: number, age: number): void {
  dust(c, x, (WALL.top + 0.1) * h, 40 * scale, { alpha: 0.3 * clamp(1.4 - age, 0, 1), t: age });
  const part = age / HANGS;
  if (part >= 1) return;
  gleam(c, x, WALL.top * h, road * (0.5 + 0.4 * part), RED, 0.7 * (1 - part) ** 3);
  for (let i = 0; i < 9; i++) {
    const r = road * (0.12 + 0.3 * part) * (0.7 + 0.6 * noise(i));
    const aside = (noise(i + x) - 0.5) * road * (0.7 + 0.7 * part);
    const rise = r * part * 0.9 * noise(i + 5);
    soft(c, x + aside, (WALL.top + 0.07) * h - rise, r, 0.8 * r, '#d9c3a0', 0.85 * (1 - part), true);
  }
}

// The last blow.

/** Blows of the burst in which a foe ends, as seconds, place beside him and size, both as shares of his. */
const BLOWS = [
  [0, 0, 0.5],
  [0.1, -0.3, 0.32],
  [0.17, 0.28, 0.36],
  [0.28, 0.02, 0.62],
] as const;

/** Whoever falls last bursts, and a ring of light runs over the field. */
export function lastBlow(shot: Shot): void {
  const { c, end, age, toX, toY, w, h, scale } = shot;
  if (!end?.won) return;
  for (const e of [...end.strikers, ...end.shot]) {
    const { lane, y, boss } = e;
    const at = end.shot.includes(e) ? END.shot : END.crash;
    const size = (boss ? 110 : 52) * scale;
    const [x, chest] = [toX(lane), toY(y) - 0.4 * size];
    for (const [wait, aside, r] of BLOWS) {
      const up = 0.5 * Math.abs(aside) * size;
      burst(c, x + aside * size, chest - up, r * size, (age - at - wait) / 0.42, GOLD, lane + 1);
    }
    const ring = (age - at - BLOWS[3][0]) / 0.6;
    if (ring <= 0 || ring >= 1) continue;
    c.save();
    c.globalAlpha = (1 - ring) ** 1.5;
    c.strokeStyle = '#ffe9a0';
    c.lineWidth = 2 + 9 * scale * (1 - ring);
    c.beginPath();
    c.ellipse(x, chest, Math.max(w, h) * 0.9 * ring, Math.max(w, h) * 0.6 * ring, 0, 0, 7);
    c.stroke();
    c.restore();
  }
}
