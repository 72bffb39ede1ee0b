/** The convoy's road from above: 360 × 530 units that scroll under the blue vehicle. */
import {
  type Context,
  gleam,
  layer,
  lay,
  NAVY,
  PLUM,
  prepare,
  setLight,
  soft,
  still as kept,
  thing,
} from '../../../../shared/drawing/stage/canvas.ts';
import { band, burst, dust, groundRing, say } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture } from '../../../../shared/drawing/stage/pictures.ts';
import { type EscortGate, type EscortState, MIDDLE } from './rules.ts';
import { LIVES, MIN_CRATES, TICKS } from './tables.ts';

export const ROAD = 'convoy-road';
const LORRY = 'escort-lorry';
const W = 360;
const H = 530;
/** Pixels a unit; the canvas is 720 × 1060. */
export const SCALE = 2;
/** The vehicle's line, and how far the road moves in a step. */
const LINE = 341;
const STEP = 5;
/** The road's picture repeats after so many units. */
const LOOP = 700;
/** What has been passed sinks into the dust between these lines, so that it never lies under the slider. */
const PASSED = [428, 464] as const;
/** A contact is told for so many steps. */
const TOLD = 17;
/** Steps that a caught chest leaps, then those that it bounces on the lorry; and how high it flies. */
const LEAP = 11;
const BOUNCE = 4;
const HIGH = 84;
/** A chest's size on the road and on the lorry. */
const [LYING, LOADED] = [54, 31];

/** Where a road position, 0 to 200, is drawn. */
export const roadX = (v: number): number => 63 + 1.17 * v;

export const PICTURES = [ROAD, LORRY, 'column', 'supplies', 'hazards'];

export function artwork(): Promise<void> {
  setLight({ edge: '#fff6d0' });
  return loadPictures(PICTURES);
}

interface Drive {
  state: EscortState;
  gates: EscortGate[];
  /** The vehicle's positions after each step. */
  trail: number[];
  /** Share of the next step that has passed. */
  phase: number;
  /** Steps that the convoy has rolled on after the last one. */
  rolled: number;
  /** Steps that have passed since. */
  after: number;
  calm: boolean;
  preview: boolean;
}

export function draw(
  canvas: HTMLCanvasElement,
  { state, gates, trail, phase, rolled, after, calm, preview }: Drive,
): void {
  const c = canvas.getContext('2d', { alpha: false })!;
  prepare(SCALE);
  c.setTransform(SCALE, 0, 0, SCALE, 0, 0);
  c.imageSmoothingQuality = 'low';
  /** The road's clock; what the head tells stands still with the rules. */
  const time = state.tick + phase + rolled;
  road(c, time);
  const finish = LINE - (TICKS - time) * STEP;
  if (finish > -20 && finish < H) c.drawImage(chequers(), 48, finish, 264, 24);
  const y = (at: number): number => LINE - (at - time) * STEP;
  for (let i = gates.length - 1; i >= 0; i--) {
    const gate = gates[i]!;
    const at = y(gate.at);
    if (at < -55 || at > PASSED[1]) continue;
    c.globalAlpha = Math.min(1, (PASSED[1] - at) / (PASSED[1] - PASSED[0]));
    if (!(state.taken & (1 << i))) crate(c, roadX(gate.crate), at, calm ? 0 : time);
    for (const block of gate.blocks) roadblock(c, roadX(block), at, [0, 3, 4, 1][i % 4]!);
  }
  c.globalAlpha = 1;
  /** Where the vehicle was so many steps ago; drawn a step late, so that both ends of the way are known. */
  const way: Way = (steps) => {
    const ago = Math.max(0, steps + 1 - phase - rolled);
    const [from, to] = [past(trail, Math.ceil(ago)), past(trail, Math.floor(ago))];
    return roadX(from + (to - from) * (Math.ceil(ago) - ago));
  };
  const now = state.tick + phase + after;
  const { last, crates } = state;
  /** Steps since the newest chest was caught. */
  const caught = last && !last.hit && !calm ? now - last.tick : Infinity;
  const coming = caught < LEAP + BOUNCE;
  convoy(c, way, calm || preview ? 0 : time / 20, crates - Number(coming));
  if (coming) {
    // `taken` has a bit for each gate: its highest is the newest.
    const { at, crate: lane } = gates[31 - Math.clz32(state.taken)]!;
    leap(c, roadX(lane), LINE - (at - last!.tick) * STEP, way(LAG), crates - 1, caught);
  }
  if (!state.life && !calm) smoke(c, way(0), now / 20);
  contact(c, state, now, way(0), calm);
  frame(c, state, state.tick + phase, way(0), preview);
}

type Way = (steps: number) => number;

/** Where the vehicle was so many steps ago; it starts in the middle. */
const past = (trail: number[], steps: number): number => trail[trail.length - 1 - steps] ?? MIDDLE;

function road(c: Context, time: number): void {
  const strip = layer(ROAD, W, LOOP, (b) => {
    const image = picture(ROAD);
    b.fillStyle = '#c79a5c';
    b.fillRect(0, 0, W, LOOP);
    if (image) b.drawImage(image, -55, 0, 470, LOOP + 1);
  });
  const from = (STEP * time) % LOOP;
  // The part above the seam, then the part below it.
  const pixels = strip.height / LOOP;
  if (from > 0)
    c.drawImage(strip, 0, (LOOP - from) * pixels, strip.width, Math.min(from, H) * pixels, 0, 0, W, Math.min(from, H));
  if (from < H) c.drawImage(strip, 0, 0, strip.width, (H - from) * pixels, 0, from, W, H - from);

  const line = kept('edge line', 5, 34, (q) => {
    q.fillStyle = '#fffbe8d0';
    q.beginPath();
    q.roundRect(-2.5, -17, 5, 34, 2.5);
    q.fill();
  });
  for (const x of [48, 312]) for (let i = -1; i < 9; i++) lay(c, line, x, i * 66 + ((STEP * time) % 66));
  c.drawImage(shade(), 0, 0, W, H);
}

/** Sun from the left, a darker rim. */
const shade = (): HTMLCanvasElement =>
  layer('road light', W, H, (b) => {
    const warm = b.createRadialGradient(0, 0, 0, 0, 0, 420);
    warm.addColorStop(0, '#fff0a850');
    warm.addColorStop(1, '#fff0a800');
    b.fillStyle = warm;
    b.fillRect(0, 0, W, H);
    const rim = b.createRadialGradient(W / 2, H / 2, 170, W / 2, H / 2, 345);
    rim.addColorStop(0, '#14205000');
    rim.addColorStop(1, '#1420508c');
    b.fillStyle = rim;
    b.fillRect(0, 0, W, H);
  });

const chequers = (): HTMLCanvasElement =>
  layer('finish', 264, 24, (b) => {
    for (let i = 0; i < 44; i++) {
      b.fillStyle = (i + Math.floor(i / 22)) % 2 ? '#fffdf7' : NAVY;
      b.fillRect((i % 22) * 12, Math.floor(i / 22) * 12, 12, 12);
    }
  });

function crate(c: Context, x: number, y: number, time: number): void {
  const lift = 3 * Math.sin(time / 4);
  gleam(c, x, y, 48, '#ffc533', 0.75);
  groundRing(c, x, y + 12, 30, 13, '#ffd34a', { width: 3.4, fill: 0.3 });
  soft(c, x + 6, y + 14, 24, 9, PLUM, 0.5);
  thing(c, 'supplies', 7, x, y - 6 + lift, LYING);
  if (!time) return;
  const star = kept('sparkle', 14, 14, (q) => {
    q.fillStyle = '#fffbe0';
    q.beginPath();
    for (let i = 0; i < 8; i++)
      q.lineTo(Math.cos((i * Math.PI) / 4) * (i % 2 ? 2 : 6.5), Math.sin((i * Math.PI) / 4) * (i % 2 ? 2 : 6.5));
    q.fill();
  });
  lay(c, star, x - 25, y - 24 + lift);
  lay(c, star, x + 26, y - 16 - lift);
}

/** A striped beam on two feet, its danger behind it. */
function roadblock(c: Context, x: number, y: number, cell: number): void {
  gleam(c, x, y, 60, '#ff3a1e', 0.65);
  groundRing(c, x, y + 10, 42, 17, '#ff4a2a', { width: 3.4, fill: 0.4 });
  thing(c, 'hazards', cell, x, y - 16, 62);
  const barrier = kept('barrier', 92, 46, (q) => {
    soft(q, 8, 17, 40, 8, PLUM, 0.6);
    q.fillStyle = '#3b4152';
    for (const dx of [-27, 27]) {
      q.beginPath();
      q.roundRect(dx - 4, -5, 8, 24, 3);
      q.fill();
    }
    q.save();
    q.beginPath();
    q.roundRect(-39, -6, 78, 16, 5);
    q.fillStyle = '#fff7ea';
    q.fill();
    q.clip();
    q.fillStyle = '#dc3a26';
    for (let i = -4; i < 6; i++) {
      q.beginPath();
      q.moveTo(i * 18, 11);
      q.lineTo(i * 18 + 9, 11);
      q.lineTo(i * 18 + 19, -7);
      q.lineTo(i * 18 + 10, -7);
      q.fill();
    }
    q.fillStyle = '#00000026';
    q.fillRect(-40, 5, 80, 6);
    q.restore();
    q.strokeStyle = NAVY;
    q.lineWidth = 2;
    q.beginPath();
    q.roundRect(-39, -6, 78, 16, 5);
    q.stroke();
  });
  lay(c, barrier, x, y + 3);
}

const clamp = (n: number, most: number): number => Math.min(most, Math.max(-most, n));

/** The lorry's line, and how many steps later it follows the vehicle's track. */
const BEHIND = 418;
const LAG = 14;

/** Where chests stand on its bed, from its middle: two in a row, three rows, then a second layer. */
const across = (i: number): number => (i % 2 ? 9 : -9);
const along = (i: number): number => 13 * (Math.floor(i / 2) % 3) - 9 * Math.floor(i / 6);

/** A caught chest flies over the vehicle onto the lorry, `age` steps after the catch. */
function leap(c: Context, x: number, y: number, lorry: number, i: number, age: number): void {
  const u = Math.min(1, age / LEAP);
  const bounce = Math.max(0, age - LEAP) / BOUNCE;
  const size = LYING + (LOADED - LYING) * u * u + 7 * Math.sin(Math.PI * bounce);
  const [dx, dy] = [lorry + across(i) - x, BEHIND + along(i) - y];
  thing(c, 'supplies', 7, x + dx * u, y + dy * u - HIGH * Math.sin(Math.PI * u), size, {
    turn: 0.5 * Math.sin(2 * Math.PI * u),
    cutAt: LYING,
  });
}

/** The lorry follows the vehicle with the chests that it has got. */
function convoy(c: Context, way: Way, t: number, chests: number): void {
  const lorry = way(LAG);
  const lean = clamp((lorry - way(LAG + 2)) / 42, 0.45);
  for (const dx of [-16, 16]) {
    if (t) dust(c, lorry + dx, 458, 62, { dir: dx / 60, color: '#f0d6a4', alpha: 0.8, t });
  }
  soft(c, lorry + 10, 424, 42, 40, PLUM, 0.5);
  const image = picture(LORRY);
  if (image) {
    const drawn = kept(LORRY, 132, 132, (q) => q.drawImage(image, -66, -66, 132, 132));
    c.save();
    c.translate(lorry, BEHIND);
    c.rotate(lean);
    lay(c, drawn, 0, 0);
    if (chests) {
      const load = kept(`load ${chests}`, 70, 96, (q) => {
        for (let i = 0; i < chests; i++) {
          soft(q, across(i) + 2, along(i) + 6, 17, 12, PLUM, 0.7);
          thing(q, 'supplies', 7, across(i), along(i), LOADED);
        }
      });
      lay(c, load, 0, 0);
    }
    c.restore();
  }

  const x = way(0);
  if (t) for (const dx of [-16, 16]) dust(c, x + dx, LINE + 34, 56, { dir: dx / 50, color: '#f0d6a4', alpha: 0.75, t });
  const lights = kept('headlights', 120, 130, (q) => {
    for (const dx of [-17, 17]) {
      const g = q.createLinearGradient(0, 60, 0, -60);
      g.addColorStop(0, '#fff4c0a0');
      g.addColorStop(1, '#fff4c000');
      q.fillStyle = g;
      q.beginPath();
      q.moveTo(dx - 4, 62);
      q.lineTo(dx + 4, 62);
      q.lineTo(dx * 1.5 + 22, -60);
      q.lineTo(dx * 1.5 - 22, -60);
      q.fill();
    }
  });
  lay(c, lights, x, LINE - 90);
  soft(c, x + 8, LINE + 8, 42, 36, PLUM, 0.5);
  groundRing(c, x, LINE + 12, 45, 27, '#5fe0ff', { width: 3, fill: 0.2 });
  const turn = clamp((x - way(2)) * 0.017, 0.4);
  thing(c, 'column', 1, x, LINE - 4, 84, { turn });
}

/** What three impacts leave of a vehicle. */
function smoke(c: Context, x: number, t: number): void {
  for (let i = 0; i < 12; i++) {
    const age = (0.55 * t + i / 12) % 1;
    const r = 9 + 26 * age;
    soft(c, x + 22 * age * Math.sin(5 * i) + 14 * age, LINE - 14 - 92 * age, r, r, '#3a3346', 0.75 * (1 - age), true);
  }
}

function contact(c: Context, { last }: EscortState, time: number, vehicle: number, calm: boolean): void {
  if (!last || time - last.tick > TOLD) return;
  const age = time - last.tick;
  const x = Math.min(W - 80, Math.max(80, vehicle));
  if (!calm && age < 7) {
    c.globalAlpha = 0.28 * (1 - age / 7);
    c.fillStyle = last.hit ? '#ff3a1e' : '#ffd34a';
    c.fillRect(0, 0, W, H);
    c.globalAlpha = 1;
    burst(c, vehicle, LINE - 46, 23, age / 7, last.hit ? '#ff5a3a' : '#ffc533', 4);
  }
  say(
    c,
    last.hit ? '−1 blindage' : '+1 coffre',
    x,
    288 - (calm ? 0 : 1.3 * age),
    25,
    last.hit ? '#ffb0a0' : '#ffe27a',
    {
      turn: -0.04,
      alpha: Math.min(1, (TOLD - age) / 4),
      scale: calm ? 1 : Math.min(1, 0.7 + 0.2 * age),
    },
  );
}

function frame(c: Context, state: EscortState, time: number, x: number, preview: boolean): void {
  band(c, W, 0, 62, false);
  band(c, W, H - 60, 60, true);
  c.fillStyle = '#0c1b40';
  c.fillRect(0, 0, W, 7);
  c.fillStyle = '#ffc533';
  if (!preview) c.fillRect(0, 0, (W * time) / TICKS, 7);
  const lives = '♥'.repeat(state.life) + '♡'.repeat(LIVES - state.life);
  [...lives].forEach((heart, i) => say(c, heart, 22 + 23 * i, 35, 23, heart === '♥' ? '#ff6a5a' : '#ffd0c8'));
  say(c, preview ? 'Aperçu' : `${Math.ceil((TICKS - state.tick) / 20)} s`, W / 2, 35, 22);
  thing(c, 'supplies', 7, state.crates < 10 ? 291 : 279, 27, 30);
  say(c, `${state.crates} / ${MIN_CRATES}`, 350, 35, 20, state.crates >= MIN_CRATES ? '#a6ffd6' : '#ffe27a', {
    align: 'right',
  });

  const rail = layer('rail', 250, 14, (b) => {
    b.fillStyle = '#0c1b40c0';
    b.beginPath();
    b.roundRect(2, 1, 244, 12, 6);
    b.fill();
  });
  c.drawImage(rail, 56, 490, 250, 14);
  c.fillStyle = '#3f86e8';
  c.beginPath();
  c.roundRect(60, 493, Math.max(8, x - 60), 8, 4);
  c.fill();
  const knob = kept('knob', 40, 40, (q) => {
    for (const [r, fill] of [
      [16, NAVY],
      [14.5, '#fff'],
      [12, '#ffc533'],
    ] as const) {
      q.fillStyle = fill;
      q.beginPath();
      q.arc(0, 0, r, 0, 7);
      q.fill();
    }
  });
  lay(c, knob, x, 497);
  say(c, '‹', 34, 507, 32);
  say(c, '›', 326, 507, 32);
}

/** Where a finger at this share of the canvas wants the vehicle. */
export const steer = (share: number): number => Math.min(200, Math.max(0, Math.round((share * W - 63) / 1.17)));
