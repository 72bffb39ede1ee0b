import type { LaneObject } from '../../battles/lane/rules.ts';
import { HEAVY_POWER } from '../../battles/lane/tables.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { rand, stamp } from '../town/drawing.ts';
import { recede, shownX, shownY, sizeAt } from './depth.ts';
import { crowd, follow, type LaneFrame, progress } from './frame.ts';
import { routeOf } from './road.ts';
import { cloud, dome, oval, pool, star } from './marks.ts';
import { drawing, gauge, number, stampCell, stampExact } from './stamps.ts';
import { LYING, MOST_FALLEN, PACE, ROAR, STEPS, STRIP, THROWN } from './tables.ts';

const COLUMN_RADIUS = 70;
const GUARDIAN_RADIUS = 132;
const TITAN_RADIUS = 162;
/** A final guardian is larger. */
const FINAL = 1.23;

const MARKS = [0.32, 0.66];
/** Bars stay this far from the upper edge. */
const LOWEST_TOP = 14;

const TITAN_LIGHT = ['#ff7030', '#62dbff', '#d189ff'];
const SHELL = '#a95cff';
const FIRE = '#ff7a2c';
/** Names of the prepared shadows, by their light, so that a frame makes no text. */
const DREAD = Object.fromEntries([...TITAN_LIGHT, SHELL, FIRE].map((light) => [light, `dread ${light}`]));
const RED = '#f0483a';

/** A struck foe flinches for this long, s, and by that much of the unit. */
const FLINCH = 0.13;
const FLINCH_WAY = 5;

/** 1 when a shot has just hit this foe, falling to 0. */
function struck({ b, t }: LaneFrame, o: LaneObject): number {
  const { shot } = b;
  const age = shot ? t - shot.at : -1;
  if (!shot || age < 0 || age > FLINCH || Math.abs(shot.x - o.x) > 0.06 || Math.abs(shot.y - o.y) > 0.12) return 0;
  return 1 - age / FLINCH;
}

// Packs: a wedge whose point is the first figure, one more on either side in every row behind it.

/** Room between neighbours and between rows. */
const APART = 19;
const ROW = 18;

const one = { x: 0, row: 0, size: 0, cell: 0 };

/** Figure `j` of a pack of so many: its place from the pack's middle, and how it looks. The answer is overwritten. */
function member({ s, b }: LaneFrame, j: number, figures: number): typeof one {
  const row = Math.floor(Math.sqrt(j));
  const inRow = Math.min(figures, (row + 1) ** 2) - row ** 2;
  const large = j % 4 === 3;
  one.row = row;
  one.x = (j - row ** 2 - (inRow - 1) / 2) * APART * s;
  one.size = (b.expedition ? (large ? 45 : 36) : 37) * s;
  one.cell = b.expedition ? 2 * routeOf(b) + Number(large) : large ? 5 : 4;
  return one;
}

const sheetOf = ({ b }: LaneFrame) => (b.expedition ? 'mobs' : 'units');

/** A column of enemies: it thins out as its strength falls. */
export function column(f: LaneFrame, o: LaneObject): void {
  const { c, w, h, s, t, motion } = f;
  const glide = follow(f, o);
  const flinch = struck(f, o);
  const bob = 3 * Math.sin(12 * t + o.x) - FLINCH_WAY * s * flinch;
  const middle = progress(f, o) + bob / h;
  const figures = crowd(o);
  const rows = Math.floor(Math.sqrt(figures - 1));
  const x = shownX(f, glide.x, middle);
  const k = sizeAt(middle);
  if (motion) trample(f, x, shownY(f, middle) + 22 * s * k, (APART / 2) * s * k * (2 * rows + 1), k);
  // Each row is as far away as it stands: a pack comes over the horizon one row after the other.
  for (let row = rows; row >= 0; row--) {
    const down = middle + ((1 - row) * ROW * s) / h;
    const far = sizeAt(down);
    const y = shownY(f, down);
    for (let j = row ** 2; j < Math.min(figures, (row + 1) ** 2); j++) {
      const { x: aside, size, cell } = member(f, j, figures);
      const step = Math.sin(11 * t + 2.1 * j);
      // They run: each leans the other way than its neighbour.
      const lean = (motion ? Math.round(1.4 * step) : 0) as -1 | 0 | 1;
      const px = w / 2 + (glide.x * w + aside - w / 2) * far;
      const py = y + (1.6 * s * step - 0.2 * size) * far;
      stampCell(c, sheetOf(f), cell, px, py, size * far, 1.2 * size * far, true, size, lean);
    }
  }
  if (flinch > 0) star(f, x, shownY(f, middle) + 4 * s, (30 + 26 * flinch) * s * k, flinch);
  glide.barX = x;
  // A final guardian's strength stands at the top.
  const top = f.guardian && f.b.expedition?.boss ? 3.4 * LOWEST_TOP : LOWEST_TOP;
  glide.barY = Math.max(top, shownY(f, middle - (ROW * rows * s) / h) - 30 * s * k);
}

/** Those who fell: thrown aside, then lying in their dust while the road carries them down. Some lose a coin. */
export function fallen(f: LaneFrame): void {
  const { h, s, t, motion } = f;
  let room = MOST_FALLEN;
  for (let i = f.falls.length - 1; i >= 0 && room > 0; i--) {
    const fall = f.falls[i]!;
    const age = t - fall.at;
    if (age < 0 || age >= LYING) continue;
    const carried = motion ? PACE * STRIP * Math.max(0, age - THROWN) : 0;
    for (let j = fall.to - 1; j >= fall.from && room > 0; j--, room--) {
      const { row } = member(f, j, fall.to);
      const y = fall.y + ((1 - row) * ROW * s) / h + carried;
      recede(f, y);
      body(f, fall.x, j, y * h, age);
      f.c.restore();
    }
  }
}

/** The one that `member` has just found, `age` seconds after it was struck. */
function body(f: LaneFrame, middle: number, j: number, y: number, age: number): void {
  const { c, w, s, motion } = f;
  const { size, cell } = one;
  const way = j % 2 ? 1 : -1;
  const flight = motion ? Math.min(1, age / THROWN) : 1;
  const from = middle * w + one.x;
  const x = from + way * (6 + 42 * rand(j)) * s * flight;
  const ground = y + (36 * rand(j + 0.5) - 18) * s * flight;
  if (motion && j % 3 === 0 && age < COIN) coin(f, from, y, age / COIN, j);
  if (flight === 1) {
    const settled = (age - THROWN) / 0.36;
    if (motion && settled < 1) cloud(f, x, ground + 0.2 * size, (12 + 17 * settled) * s, 1 - settled);
    c.globalAlpha = 0.75 * clamp((LYING - age) / 0.4, 0, 1);
    stampCell(c, sheetOf(f), cell, x, ground, 1.2 * size, 1.2 * size, false, 1.2 * size, way === 1 ? 2 : -2);
    return;
  }
  c.translate(x, ground - (20 + 30 * rand(j + 0.2)) * s * Math.sin(Math.PI * flight));
  c.rotate(way * 1.5 * flight);
  stampCell(c, sheetOf(f), cell, 0, 0, size, 1.2 * size);
}

const COIN = 0.8;

function coin({ c, s, t }: LaneFrame, x: number, y: number, f: number, i: number): void {
  const art = drawing('coin', 16, 16, (q) => {
    for (const [r, color] of [
      [8, '#7a4a10'],
      [6.8, '#ffd24a'],
      [4.6, '#f2ab2a'],
    ] as const) {
      q.fillStyle = color;
      q.beginPath();
      q.arc(8, 8, r, 0, 7);
      q.fill();
    }
    q.fillStyle = '#fff6c8';
    q.fillRect(5.4, 4.4, 2, 5);
  });
  const size = 15 * s;
  const wide = size * Math.max(0.2, Math.abs(Math.cos(9 * t + i)));
  c.globalAlpha = Math.min(1, 4 * (1 - f));
  stamp(c, art, x + (i % 2 ? 24 : -20) * f * s - wide / 2, y - (96 * f - 74 * f * f) * s - size / 2, wide, size);
}

/** Dust behind many feet, `k` saying how large it is shown. */
function trample(f: LaneFrame, x: number, y: number, half: number, k: number): void {
  const { t } = f;
  const s = f.s * k;
  for (let i = 0; i < 6; i++) {
    const age = (1.7 * t + 0.37 * i) % 1;
    const up = (6 + 44 * age + 8 * (i % 2)) * s;
    cloud(f, x + half * Math.sin(2.4 * i), y - up, (9 + 17 * age) * s, 0.5 * (1 - age));
  }
}

/** How strong a foe still is, over whatever stands before it. */
export function health(f: LaneFrame, o: LaneObject): void {
  const { c, s, b } = f;
  if (o.kind === 'boss' && b.expedition?.boss) return finalHealth(f, o);
  const { barX, barY } = follow(f, o);
  const k = sizeAt(progress(f, o));
  const width = 0.94 * s * (o.kind === 'boss' ? (b.titan ? TITAN_RADIUS : GUARDIAN_RADIUS) : COLUMN_RADIUS);
  c.save();
  c.translate(barX, barY);
  c.scale(k, k);
  gauge(c, 0, 0, width, Math.max(6, 7 * s), o.hp / o.maxHp, RED);
  number(c, o.hp, 0, -3 * s, Math.max(14, 17 * s), '#ffffff');
  c.restore();
}

// Guardians and titans.

/** 1 when a guardian's foot has just come down, falling to 0. */
export const footfall = ({ t, motion, guardian: walker }: LaneFrame): number =>
  motion && walker ? Math.max(0, 1 - ((t * STEPS) % 1) / 0.3) : 0;

export function guardian(f: LaneFrame, o: LaneObject): void {
  const { c, w, h, s, t, b, motion } = f;
  const { expedition: run, titan } = b;
  const down = progress(f, o);
  recede(f, down);
  const glide = follow(f, o);
  const flinch = struck(f, o);
  const x = glide.x * w;
  const y = down * h - FLINCH_WAY * s * flinch;
  const radius = (titan ? TITAN_RADIUS : GUARDIAN_RADIUS) * s * (run?.boss ? FINAL : 1);
  const armored = titan?.armored ?? run?.armored ?? false;
  const size = 1.2 * radius;
  const foot = y + 0.44 * size;

  dread(f, x, foot, size, titan ? TITAN_LIGHT[titan.index]! : armored ? SHELL : FIRE);
  if (motion) steps(f, x, foot, size);
  const tread = footfall(f);
  c.save();
  c.translate(x, foot);
  c.rotate(motion ? 0.045 * Math.sin(Math.PI * STEPS * t) : 0);
  c.scale(1 + 0.025 * tread, 1 - 0.03 * tread);
  if (titan) stampCell(c, 'titans', titan.index, 0, -0.44 * size, size, size, true);
  else if (run) stampCell(c, 'wardens', run.region, 0, -0.44 * size, size, size, true);
  else stampCell(c, 'units', b.power >= HEAVY_POWER ? 7 : 6, 0, -0.44 * size, size, size, true);
  c.restore();
  if (flinch > 0) star(f, x + 0.1 * size * Math.sin(40 * o.hp), y, (0.2 + 0.1 * flinch) * size, flinch);
  if (armored) dome(c, x, y, 1.3 * radius, 1.3 * radius, SHELL);
  if (motion) roar(f, x, y, size, (t - o.at) / ROAR);
  c.restore();
  glide.barX = shownX(f, glide.x, down);
  glide.barY = Math.max(LOWEST_TOP, shownY(f, down) - 0.62 * radius * sizeAt(down));
}

/** The road grows dark under it, and glows at its edges. */
function dread({ c }: LaneFrame, x: number, foot: number, size: number, light: string): void {
  const [width, height] = [1.5 * size, 0.96 * size];
  const art = drawing(DREAD[light]!, width, height, (q) => {
    pool(q, width / 2, 0.5 * height, width / 2, 0.5 * height, light, 0.62);
    pool(q, width / 2, 0.667 * height, width / 2, 0.27 * height, '#1e0d28', 0.9);
  });
  stampExact(c, art, x - width / 2, foot - 0.64 * size);
}

/** Dust where its feet come down, one after the other. */
function steps(f: LaneFrame, x: number, foot: number, size: number): void {
  const since = (f.t * STEPS) % 1;
  const side = Math.floor(f.t * STEPS) % 2 ? 1 : -1;
  for (let i = 0; i < 3; i++)
    cloud(f, x + side * (0.2 + 0.12 * i) * size, foot - 4 * f.s * i, (12 + 30 * since) * f.s, 0.75 * (1 - since));
}

/** Its roar runs over the land when it appears; `part` of it has passed. */
function roar({ c, s }: LaneFrame, x: number, y: number, size: number, part: number): void {
  if (part < 0 || part >= 1) return;
  c.globalAlpha = 0.7 * (1 - part);
  const width = 7 * s * (1 - part) + 1;
  for (const late of [0, 0.22]) {
    const far = part - late;
    if (far < 0) continue;
    oval(c, x, y, (0.3 + 1.5 * far) * size, (0.2 + far) * size, width, '#fff0dc');
  }
  c.globalAlpha = 1;
}

/** A final guardian's strength stands at the top, with the marks at which it regroups. */
function finalHealth({ c, w, s, b }: LaneFrame, o: LaneObject): void {
  const width = Math.min(0.62 * w, 330);
  const height = Math.max(14, 16 * s);
  gauge(c, w / 2, LOWEST_TOP, width, height, o.hp / o.maxHp, b.expedition?.armored ? SHELL : RED);
  c.fillStyle = '#fff6e2';
  for (const mark of MARKS) c.fillRect(w / 2 + (mark - 0.5) * width - 1, LOWEST_TOP - 1, 2, height + 2);
  number(c, o.hp, w / 2, LOWEST_TOP + height / 2, Math.max(14, 17 * s), '#ffffff');
}
