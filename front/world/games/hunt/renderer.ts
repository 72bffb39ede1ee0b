/** The hunting field: 360 × 460 units, drawn from scratch from the state. */
import {
  type Context,
  cover,
  figure,
  glow,
  layer,
  lay,
  mood,
  NAVY,
  prepare,
  rehearse,
  setLight,
  shafts,
  soft,
  still as kept,
} from '../../../../shared/drawing/stage/canvas.ts';
import { rear } from '../dialog.ts';
import { band, bar, burst, dust, groundRing, noise, say, streak } from '../../../../shared/drawing/stage/marks.ts';
import { loadPictures, picture } from '../../../../shared/drawing/stage/pictures.ts';
import { type Effect, type Foe, type HuntState, over, type Warning } from './rules.ts';
import { type Air, LIMIT, LINE, PIERCE_REACH, SUPPLIES, SUPPLY_REACH, SUPPLY_STEPS, WAVE_STEPS } from './tables.ts';

export const FIELD = 'hunt-field';
export const FROST = '/frost-pass.webp';
const W = 360;
const H = 460;
/** Pixels a unit; the canvas is 720 × 920. */
export const SCALE = 2;
/** Steps that an effect stays. */
const SHOWN = 10;

/** Height of the signs over a zone, above the squad's life. */
const SIGN = 268;

const X = (x: number): number => 60 + x;

const FIGURES = ['units', 'mobs', 'titans'];
export const PICTURES = [FIELD, ...FIGURES];

export async function load(frost: boolean, portraits: number[]): Promise<void> {
  setLight(frost ? { tint: '#8fc8ff16', edge: '#f0fbff' } : { edge: '#fff6cf', slant: 0.75 });
  const sheets = new Set(portraits.map((portrait) => rear(portrait)[0]));
  await loadPictures([frost ? FROST : FIELD, ...FIGURES, ...sheets]);
  prepare(SCALE);
  rehearse('mobs', SMALL_CELLS, SMALL_HEIGHT);
}

/** Shown before the first step, all at full life. */
const PREVIEW: Foe[] = [
  { id: 30, x: 120, y: 127, hp: 1, max: 1, big: true },
  ...[34, 104, 172, 207].map((x, i) => ({ id: i, x, y: i % 2 ? 256 : 220, hp: 1, max: 1, big: false })),
];

export interface Showing {
  /** The number that ends the encounter's id. */
  slot: string;
  preview: boolean;
  calm: boolean;
  practice: boolean;
  /** What the air around the giant is full of. */
  air: Air;
}

/** Where everybody stood before a step, so that the picture can glide to where they stand after it. */
export interface Past {
  x: number;
  foes: Map<number, { x: number; y: number }>;
  /** Where the big foe fell, and at which step. */
  fallen?: { x: number; y: number; at: number };
}

/** Called before each step. */
export function remember({ x, foes, tick }: HuntState, past?: Past): Past {
  const big = foes.find((foe) => foe.big);
  // Should it fall in this very step, it is known where.
  const fallen = big ? { x: big.x, y: big.y, at: tick + 1 } : past?.fallen;
  return { x, foes: new Map(foes.map((foe) => [foe.id, { x: foe.x, y: foe.y }])), fallen };
}

/** `phase` is the share of the next step that has passed; after the last one it goes on growing. */
export function draw(canvas: HTMLCanvasElement, now: HuntState, showing: Showing, phase = 1, past?: Past): void {
  const glide = (from: number, to: number): number => from + (to - from) * Math.min(1, phase);
  const s = past ? { ...now, x: glide(past.x, now.x) } : now;
  const c = canvas.getContext('2d', { alpha: false })!;
  prepare(SCALE);
  c.setTransform(SCALE, 0, 0, SCALE, 0, 0);
  c.imageSmoothingQuality = 'low';
  const { calm, preview } = showing;
  const t = s.tick + phase - 1;
  const ended = over(s);
  c.drawImage(place(s.frost), 0, 0, W, H);
  if (s.frost && !calm) snow(c, t);
  // After the last step no blow lands any more.
  const warnings = ended ? [] : s.warnings;
  for (const warning of warnings) danger(c, warning, t);
  const foes = preview ? PREVIEW : s.foes;
  // Whoever stands further down stands in front.
  for (const foe of foes.toSorted((a, b) => a.y - b.y)) {
    const before = past?.foes.get(foe.id) ?? foe;
    const here = { ...foe, x: glide(before.x, foe.x), y: glide(before.y, foe.y) };
    enemy(c, here, s.frost, showing, t);
  }
  const fallen = s.foes.some(({ big }) => big) ? undefined : past?.fallen;
  if (fallen && !calm) fall(c, fallen, giant(s.frost, showing), t - fallen.at);
  supplies(c, s);
  if (s.echoX !== null) echo(c, s.echoX);
  squad(c, s, t, calm || preview, ended ? phase : 0);
  // Signs stand above whoever has to read them.
  for (const warning of warnings) sign(c, warning, t);
  for (const effect of s.fx) show(c, s, effect, (t - effect.at) / SHOWN, calm);
  head(c, s, showing);
  band(c, W, H - 50, 50, true);
  const [hint, colour = '#fff'] = hintOf(s, showing);
  // Nobody is left to heed it.
  if (s.hp) say(c, hint, W / 2, H - 15, 18, colour, { most: W - 16 });
}

const place = (frost: boolean): HTMLCanvasElement =>
  layer(picture(frost ? FROST : FIELD) ? `field ${frost}` : 'bare field', W, H, (b) => {
    cover(b, frost ? FROST : FIELD, W, H, frost ? '#b9d4ee' : '#a9b566');
    mood(b, W, H, frost ? { from: '#e8f6ff', frame: '#10284e' } : { from: '#fff0a8', dark: 0.6, frame: '#12204a' });
    shafts(b, W, H, frost ? '#e8f6ff' : '#fff2c0', 0.18);
  });

function snow(c: Context, t: number): void {
  c.fillStyle = '#ffffffd8';
  c.beginPath();
  for (let i = 0; i < 38; i++) {
    const size = 1 + (i % 2);
    c.rect((71 * i + 0.4 * t) % W, (113 * i + 0.6 * (1 + (i % 3)) * t) % H, size, size);
  }
  c.fill();
}

// Danger: stripes, light edges, a sign, and a ring that closes until the blow lands ------------------------------------

/** A strip of the field in a colour, with stripes; stretched to its width. */
function strip(c: Context, name: string, x: number, r: number, top: number, bottom: number, colours: string[]): void {
  const tall = bottom - top;
  const drawn = layer(`strip ${name} ${r}`, 2 * r, tall, (q) => {
    const g = q.createLinearGradient(0, 0, 0, tall);
    g.addColorStop(0, `${colours[0]}20`);
    g.addColorStop(0.85, `${colours[0]}a8`);
    g.addColorStop(1, `${colours[0]}a8`);
    q.fillStyle = g;
    q.fillRect(0, 0, 2 * r, tall);
    q.strokeStyle = `${colours[1]}40`;
    q.lineWidth = 9;
    for (let y = -60; y < tall + 60; y += 30) {
      q.beginPath();
      q.moveTo(-6, y + 1.2 * r);
      q.lineTo(2 * r + 6, y);
      q.stroke();
    }
    const edge = q.createLinearGradient(0, 0, 0, tall);
    edge.addColorStop(0, `${colours[1]}00`);
    edge.addColorStop(0.35, colours[1]!);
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
  if (k > 0.03) c.drawImage(ring.picture, x - (ring.w * k) / 2, LINE - (ring.h * k) / 2, ring.w * k, ring.h * k);
}

function danger(c: Context, w: Warning, t: number): void {
  const left = Math.min(1, Math.max(0, (w.at - t) / 26));
  if (w.ice) {
    const x = X(w.end!);
    strip(c, 'ice', x, w.r, 45, 426, ['#2f9dff', '#d8f4ff']);
    groundRing(c, x, LINE, w.r, w.r * 0.42, '#6fd0ff', { width: 3, fill: 0.3 });
    closing(c, x, w.r, left);
    const shard = kept('ice shard', 30, 40, (q) => {
      glow(q, 0, 0, 15, '#9fe4ff', 0.8, 1.2);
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

function sign(c: Context, w: Warning, t: number): void {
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

// Foes ---------------------------------------------------------------------------------------------------------------

const BIG_CELLS: Record<string, number> = { 4: 9, 5: 5, 6: 2 };
const SMALL_CELLS = [6, 4, 8, 7];
const SMALL_HEIGHT = 46;

interface Giant {
  sheet: 'titans' | 'mobs';
  cell: number;
  height: number;
  /** Nothing blows around a creature. */
  air?: Air;
  dye?: string;
}

function giant(frost: boolean, { slot, air }: Showing): Giant {
  if (frost) return { sheet: 'titans', cell: 1, height: 118 };
  if (slot === '0') return { sheet: 'titans', cell: 0, height: 118, air, dye: AIRS[air].dye };
  return { sheet: 'mobs', cell: BIG_CELLS[slot] ?? 7, height: 96 };
}

function enemy(c: Context, foe: Foe, frost: boolean, showing: Showing, t: number): void {
  const { calm } = showing;
  const [x, y] = [X(foe.x), foe.y + 20];
  const bob = calm ? 0 : 2 + 2 * Math.sin((t + foe.x) / 4);
  if (foe.big) {
    const { sheet, cell, height, air, dye } = giant(frost, showing);
    const raging = foe.hp * 2 < foe.max;
    const { light, dust: ground } = AIRS[frost ? 'snow' : (air ?? 'embers')];
    if (air) soft(c, x, y + 3, 78, 24, ground, 0.85);
    glow(c, x, y, 100, raging && !frost ? '#ff3a1e' : light, raging ? 0.7 : 0.45, 0.35);
    if (!calm) dust(c, x, y + 4, 80, { dir: -1, colour: ground, alpha: 0.5, t: t / 20 });
    figure(c, sheet, cell, x, y, height, { lift: bob, dye });
    if (air) blowing(c, x, y, height, air, calm ? 0 : t);
    bar(c, x, Math.max(38, y - height - 12), 104, 8, foe.hp / foe.max, raging ? '#ff7a2e' : '#f0502e');
    return;
  }
  figure(c, 'mobs', SMALL_CELLS[foe.id % 4]!, x, y, SMALL_HEIGHT, { lift: bob, flip: foe.x < 100 });
  bar(c, x, Math.max(36, y - 60), 36, 5, foe.hp / foe.max, '#f0502e');
}

/** What surrounds a giant: its light, the dust at its feet, what blows past, and the colour that it takes on. */
const AIRS: Record<Air, { light: string; dust: string; bits: string; dye?: string }> = {
  embers: { light: '#ff6a1e', dust: '#d8b98c', bits: '#ffb347' },
  snow: { light: '#4fb8ff', dust: '#f2f9ff', bits: '#ffffff', dye: '#5aa9dcc0' },
  sand: { light: '#e8a33a', dust: '#e7c078', bits: '#f3cf80', dye: '#b98a4ac0' },
  spray: { light: '#2fd0e8', dust: '#a8f0ff', bits: '#c8f8ff', dye: '#1c9cb0d0' },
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
function fall(c: Context, foe: { x: number; y: number }, { sheet, cell, height, dye }: Giant, steps: number): void {
  const [x, y] = [X(foe.x), foe.y + 20];
  const gone = Math.max(0, steps / FALLS);
  if (gone < 1)
    figure(c, sheet, cell, x, y + 26 * gone ** 3, height, {
      tilt: 1.1 * gone ** 3 + 0.06 * Math.sin(3 * steps) * (1 - gone),
      flash: steps % 3 < 1.2 ? 0.85 : 0.1,
      alpha: Math.min(1, 4 * (1 - gone)),
      dye,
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

// The squad ----------------------------------------------------------------------------------------------------------

/** `after` counts steps since the last one: winners jump, ever lower, losers lie down. */
function squad(c: Context, s: HuntState, t: number, still: boolean, after: number): void {
  const x = X(s.x);
  const spread = s.formation === 'line' ? 36 : 23;
  const hurt = s.fx.find(({ kind }) => kind === 'hurt');
  const flash = hurt && !still ? Math.max(0, 0.8 - (t - hurt.at) / 5) : 0;
  groundRing(c, x, LINE + 4, spread + 16, (spread + 16) * 0.4, '#61eaff', { width: 3, fill: 0.18 });
  const joy = s.won ? 26 * Math.max(0, 1 - after / 24) : s.hp ? 2 : 0;
  const lift = (i: number): number => (still ? 0 : joy * Math.abs(Math.sin(t / (s.won ? 2.4 : 3) + 2 * i)));
  const down = s.hp ? 0 : 1.35 * Math.min(1, after / 7) ** 2;
  const low = s.formation === 'line' ? 13 : 17;
  figure(c, 'units', 1, x - spread, LINE + low, 44, { flash, lift: lift(1), tilt: -down });
  figure(c, 'units', 2, x + spread, LINE + low, 44, { flash, lift: lift(2), tilt: down });
  const [sheet, cell] = s.captain ? rear(s.captain.portrait) : (['units', 0] as const);
  const height = s.captain ? 68 : 56;
  figure(c, sheet, cell, x, LINE + 6, height, { flash, lift: lift(0), tilt: down });
  if (s.shield) dome(c, x, 43, '#ffd76a');
  if (s.ward || s.armor) dome(c, x, 50, '#61eaff');
  if (s.haste > s.tick) groundRing(c, x, LINE + 4, 48, 19, '#baf881', { width: 4, fill: 0.1 });
  bar(c, x, LINE - height - 10, 60, 7, s.hp / s.max, '#34c8f0', (s.ward + s.armor + s.shield) / s.max);
}

function dome(c: Context, x: number, r: number, colour: string): void {
  const drawn = kept(`dome ${r} ${colour}`, 2 * r + 12, 2 * r + 12, (q) => {
    const g = q.createRadialGradient(-r * 0.3, -r * 0.4, r * 0.1, 0, 0, r);
    g.addColorStop(0, `${colour}10`);
    g.addColorStop(0.72, `${colour}2c`);
    g.addColorStop(1, `${colour}a0`);
    q.fillStyle = g;
    q.beginPath();
    q.arc(0, 0, r, 0, 7);
    q.fill();
    q.strokeStyle = '#eaffff';
    q.lineWidth = 2;
    q.stroke();
  });
  lay(c, drawn, x, LINE - 22);
}

function echo(c: Context, echoX: number): void {
  const x = X(echoX);
  groundRing(c, x, LINE + 4, 21, 9, '#5fb8ff', { width: 3.4, fill: 0.35 });
  groundRing(c, x, LINE + 4, 30, 13, '#5fb8ff', { fill: 0 });
  figure(c, 'units', 0, x, LINE + 6, 54, { alpha: 0.55, shadow: 0 });
  say(c, 'Écho', x, LINE - 62, 16, '#bfe4ff');
}

function supplies(c: Context, s: HuntState): void {
  const wait = `Prochaine vague dans ${Math.ceil((WAVE_STEPS * s.wave + 1 - s.tick) / 20)} s`;
  if (s.pickup && !s.foes.length && !s.won) {
    say(c, s.pickup === 'ward' ? 'Armure renforcée' : 'Onde et soin prêts', W / 2, 118, 21, '#a6ffd6');
    say(c, wait, W / 2, 142, 15);
  }
  if (!s.supply) return;
  say(c, 'Choisis ton ravitaillement', W / 2, 92, 20, '#ffe27a');
  say(c, wait, W / 2, 114, 15);
  for (const [i, place] of SUPPLIES.entries()) {
    const x = X(place);
    const held = s.supply.side === (i ? 1 : -1);
    const box = kept(`supply ${i}`, 148, 250, (q) => {
      q.strokeStyle = '#ffffffa0';
      q.lineWidth = 2.5;
      q.setLineDash([3, 6]);
      q.beginPath();
      q.moveTo(0, -38);
      q.lineTo(0, 112);
      q.stroke();
      q.setLineDash([]);
      q.fillStyle = '#1d4189f0';
      q.beginPath();
      q.roundRect(-68, -122, 136, 84, 14);
      q.fill();
      q.strokeStyle = '#ffffffc4';
      q.lineWidth = 1.6;
      q.beginPath();
      q.roundRect(-64, -118, 128, 76, 11);
      q.stroke();
      say(q, i ? '↻' : '+', 0, -92, 24, i ? '#8fe0ff' : '#a6ffd6', { line: 0 });
      say(q, i ? 'Recharge' : 'Armure', 0, -71, 17, '#fff', { line: 0 });
      say(q, i ? 'Onde et soin' : '+12 protection', 0, -53, 13, '#dbe6fb', { line: 0 });
    });
    lay(c, box, x, LINE - 120);
    groundRing(c, x, LINE, SUPPLY_REACH, 11, held ? '#ffd34a' : '#a6ffd6', { width: 4, fill: held ? 0.5 : 0.25 });
    if (held) bar(c, x, LINE + 22, 60, 7, s.supply.ticks / SUPPLY_STEPS, '#ffc533');
  }
}

// Effects ------------------------------------------------------------------------------------------------------------

const noteOf: Partial<Record<Effect['kind'], [sign: string, colour: string, size: number]>> = {
  hit: ['−', '#ffe9a8', 17],
  hurt: ['−', '#ff9a86', 30],
  heal: ['+', '#a6ffd6', 28],
};

/** A widening ring, one drawing for all sizes. */
function wave(c: Context, x: number, y: number, r: number, colour: string): void {
  const drawn = kept(`wave ${colour}`, 170, 170, (q) => {
    q.beginPath();
    q.arc(0, 0, 76, 0, 7);
    q.lineWidth = 10;
    q.strokeStyle = `${colour}60`;
    q.stroke();
    q.lineWidth = 4;
    q.strokeStyle = colour;
    q.stroke();
  });
  const k = r / 76;
  c.drawImage(drawn.picture, x - (drawn.w * k) / 2, y - (drawn.h * k) / 2, drawn.w * k, drawn.h * k);
}

function show(c: Context, s: HuntState, { kind, x: at, y, n }: Effect, age: number, calm: boolean): void {
  if (age < 0 || age >= 1) return;
  const x = X(at);
  c.save();
  c.globalAlpha = 1 - age;
  if (kind === 'beam' && age < 0.4) {
    const [from, to] = [X(n), [x, y] as const];
    const reach = calm ? 1 : Math.min(1, 0.35 + age * 3);
    streak(c, from, LINE - 44, from + (to[0] - from) * reach, LINE - 44 + (to[1] - LINE + 44) * reach, 4, '#5fe6ff');
    if (reach === 1) burst(c, to[0], to[1], 11, age * 1.5, '#5fe6ff', 3);
  }
  if (kind === 'strike') {
    c.fillStyle = '#ff2a14';
    c.globalAlpha = 0.45 * (1 - age) ** 2;
    c.fillRect(x - n, 0, 2 * n, H);
    c.globalAlpha = 1;
    if (!calm) burst(c, x, LINE - 8, 26, age, '#ff6a3a', 5);
  }
  if (kind === 'nova') wave(c, x, LINE - 20, calm ? 75 : 20 + 420 * age, '#8fe0ff');
  if (kind === 'burst') {
    burst(c, x, y, 20, age, '#ffb43a', 7);
    if (calm) wave(c, x, y, 28, '#ffd34a');
    else
      for (let i = 0; i < 6; i++)
        soft(c, x + 40 * age * Math.cos(i), y - 30 * age * noise(i), 9, 8, '#6b4a44', 0.6, true);
  }
  if (kind === 'heal') wave(c, x, LINE - 20, 52, '#8dffb0');
  if (kind === 'pierce') {
    c.fillStyle = '#ffb74680';
    c.fillRect(x - PIERCE_REACH, 0, 2 * PIERCE_REACH, LINE - 30);
    c.fillStyle = '#fffbe6';
    c.fillRect(x - 3, 0, 6, LINE - 30);
  }
  if (kind === 'guard') say(c, `Bouclier ${n}`, x, LINE - 96 - (calm ? 0 : 12 * age), 17, '#bdf6ff');
  if (kind === 'link') wave(c, x, LINE - 10, calm ? 52 : 40 + 55 * age, '#61eaff');
  if (kind === 'scout') wave(c, x, LINE - 20, calm ? 70 : 20 + 400 * age, '#baf881');
  const number = noteOf[kind];
  if (number) {
    const [sign, colour, size] = number;
    const dx = kind === 'hit' ? 12 * (noise(n + at) - 0.5) : 0;
    say(c, `${sign}${n}`, x + dx, y - 34 - (calm ? 0 : 25 * age), size, colour, {
      scale: calm ? 1 : Math.min(1.1, 0.7 + 3 * age),
    });
  }
  c.restore();
}

// Words --------------------------------------------------------------------------------------------------------------

function head(c: Context, s: HuntState, { slot, preview }: Showing): void {
  band(c, W, 0, 50, false);
  say(c, `${s.hp} / ${s.max}`, 10, 19, 15, '#fff', { align: 'left' });
  bar(c, 51, 26, 82, 8, s.hp / s.max, s.hp * 3 < s.max ? '#f0502e' : '#2fc07a');
  const cover = s.ward + s.shield + s.armor;
  if (cover) say(c, `Bouclier ${cover}`, 10, 52, 13, '#bdf6ff', { align: 'left' });
  const last = s.frost ? 'Loup' : slot === '0' ? 'Géant' : 'Gardien';
  const title = preview ? (s.frost ? 'Défense' : 'Chasse') : s.wave === 3 ? last : `Vague ${s.wave} / 3`;
  say(c, title, W / 2, 22, 18);
  say(c, `${Math.ceil((LIMIT - s.tick) / 20)} s`, 350, 22, 18, '#ffd76a', { align: 'right' });
}

/** The one sentence that matters now. */
function hintOf(s: HuntState, { preview, practice }: Showing): [text: string, colour?: string] {
  if (s.won) return [practice ? 'Entraînement réussi' : 'Trois vagues repoussées'];
  if (s.warnings.some(({ ice }) => ice)) return ['Évite les pointillés et le rouge !', '#bfeaff'];
  if (s.warnings.length) return ['Sors du rouge !'];
  if (s.supply) return ['Glisse et reste dans un cercle'];
  if (s.echoX !== null) return ['Rejoins le cercle bleu de l’écho'];
  if (s.ward) return [`Protection active · ${s.ward}`];
  if (!preview && s.foes.some(({ big, hp, max }) => big && hp * 2 < max)) return ['Furie · frappes accélérées'];
  if (!preview && !s.foes.length) return ['Renforts en approche…'];
  return ['←   Glisse pour viser et esquiver   →'];
}
