/** How a gate is built: two posts, a beam, and a heavy panel that hangs from it. Painted once for each look. */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { pool } from './marks.ts';

/** A gate's colours: its light, its panel from top to bottom, its posts from the sun to the shade, its crystals. */
interface Look {
  light: string;
  panel: readonly [string, string, string];
  post: readonly [string, string, string];
  band: string;
  stone: string;
  rivet: string;
}

const GOOD: Look = {
  light: '#6affff',
  panel: ['#1fb3bd', '#0e7f8c', '#075560'],
  post: ['#fffaf0', '#e6d2ac', '#a58a64'],
  band: '#f2b63c',
  stone: '#7dfcff',
  rivet: '#ffe9b0',
};
const BAD: Look = {
  light: '#ff8171',
  panel: ['#b93a2e', '#8a2620', '#5a1512'],
  post: ['#8a7486', '#5c4a60', '#2f2336'],
  band: '#3a2c40',
  stone: '#ff5a46',
  rivet: '#c98a80',
};
export const GOLD = '#ffe46a';
const EDGE = '#2a1c34b0';

/** 0 for a gate of the other half, 1 for one that the column will cross, 2 when it is charged too, 3 when it was crossed. */
export type Rank = 0 | 1 | 2 | 3;
const OPEN = 3;

/** Height of the posts as a share of the panel's. */
export const POST = 1.24;
/** Room around a prepared gate for its light and shadow, and above it for its crown. */
export const MARGIN = 16;
export const CROWN = 14;

/** The panel's thickness shows below it. */
const THICK = 5;
const ROUND = 5;

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export function paintGate(c: Context, width: number, height: number, good: boolean, rank: Rank): void {
  const look = good ? GOOD : BAD;
  const tall = POST * height;
  const left = MARGIN;
  const crown = MARGIN + CROWN;
  const foot = crown + tall;
  const top = crown + (tall - height) / 2;
  const wide = clamp(0.2 * height, 8, 14);

  if (rank === OPEN) for (const x of [left, left + width]) pool(c, x + 4, foot, wide, 6, '#1c1830', 0.6);
  else {
    if (rank) pool(c, left + width / 2, foot + 1, width / 2 + 6, MARGIN, look.light, 0.6);
    pool(c, left + width / 2 + 4, foot, width / 2 + 8, 8, '#1c1830', 0.6);
    panel(c, { left, top, width, height }, look, good, rank, wide);
  }

  const beam = c.createLinearGradient(0, top - 6, 0, top + 4);
  beam.addColorStop(0, look.post[0]);
  beam.addColorStop(1, look.post[2]);
  block(c, left - wide / 2 - 3, top - 6, width + wide + 6, 9, beam, 3);
  for (const x of [left + wide / 4, left + width - wide / 4]) post(c, x, crown, wide, tall, look, good);
}

function block(
  c: Context,
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string | CanvasGradient,
  radius: number,
): void {
  c.beginPath();
  c.roundRect(x, y, width, height, radius);
  c.fillStyle = fill;
  c.fill();
  c.lineWidth = 1.2;
  c.strokeStyle = EDGE;
  c.stroke();
}

/** Enamel with light running over it, or iron with stripes. */
function panel(c: Context, box: Box, look: Look, good: boolean, rank: Rank, post: number): void {
  const { left, top, width, height } = box;
  c.shadowColor = look.light;
  c.shadowBlur = (rank ? 15 : 7) * (c.getTransform().a || 1);
  c.fillStyle = look.panel[2];
  c.beginPath();
  c.roundRect(left, top, width, height, ROUND);
  c.fill();
  c.shadowBlur = 0;

  const fill = c.createLinearGradient(0, top, 0, top + height);
  fill.addColorStop(0, look.panel[0]);
  fill.addColorStop(0.55, look.panel[1]);
  fill.addColorStop(1, look.panel[2]);
  c.save();
  c.beginPath();
  c.roundRect(left, top, width, height - THICK, ROUND);
  c.fillStyle = fill;
  c.fill();
  c.clip();
  c.beginPath();
  if (good) {
    c.moveTo(left, top);
    c.lineTo(left + 0.62 * width, top);
    c.lineTo(left + 0.4 * width, top + height);
    c.lineTo(left, top + height);
    c.fillStyle = '#ffffff26';
    c.fill();
  } else {
    for (let x = left - height; x < left + width; x += 22) {
      c.moveTo(x, top + height);
      c.lineTo(x + height, top);
    }
    c.lineWidth = 9;
    c.strokeStyle = '#2a060630';
    c.stroke();
  }
  c.restore();
  c.lineWidth = 2;
  c.strokeStyle = look.light;
  c.beginPath();
  c.roundRect(left, top, width, height - THICK, ROUND);
  c.stroke();
  if (rank) {
    c.beginPath();
    c.roundRect(left + 5, top + 4.5, width - 10, height - 14, 3);
    c.lineWidth = 3;
    c.strokeStyle = rank === 2 ? GOLD : '#ffffff';
    c.stroke();
  }
  c.fillStyle = look.rivet;
  for (const x of [left + post / 2 + 5, left + width - post / 2 - 5])
    for (const y of [top + 6, top + height - 11]) {
      c.beginPath();
      c.arc(x, y, 1.6, 0, 7);
      c.fill();
    }
}

/** A post in the sun: a foot of stone, two bands, a crystal or a spike on top. */
function post(c: Context, x: number, top: number, wide: number, tall: number, look: Look, good: boolean): void {
  const round = c.createLinearGradient(x - wide / 2, 0, x + wide / 2, 0);
  round.addColorStop(0, look.post[1]);
  round.addColorStop(0.25, look.post[0]);
  round.addColorStop(0.62, look.post[1]);
  round.addColorStop(1, look.post[2]);
  for (const [y, height, extra, fill] of [
    [top, tall, 0, round],
    [top + tall - 9, 10, 3, round],
    [top + 0.2 * tall, 4.5, 1.5, look.band],
    [top + 0.72 * tall, 4.5, 1.5, look.band],
    [top - 2, 5, 2.5, look.band],
  ] as const)
    block(c, x - wide / 2 - extra, y, wide + 2 * extra, height, fill, 2);

  c.beginPath();
  c.moveTo(x + (good ? 0 : 1), top - CROWN);
  c.lineTo(x + 5, top - (good ? 7 : 1));
  if (good) c.lineTo(x, top - 1);
  c.lineTo(x - 5, top - (good ? 7 : 1));
  c.closePath();
  c.fillStyle = look.stone;
  c.fill();
  c.strokeStyle = EDGE;
  c.stroke();
  c.beginPath();
  c.moveTo(x, top - CROWN + 2);
  c.lineTo(x - 3.4, top - (good ? 7 : 2));
  c.lineTo(x, top - (good ? 6 : 2));
  c.fillStyle = '#ffffffb0';
  c.fill();
}
