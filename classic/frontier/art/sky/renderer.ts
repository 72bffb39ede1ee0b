import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { stamp } from '../town/drawing.ts';
import type { CityProjection } from '../town/grid.ts';
import { halo } from './lights.ts';
import { PRISMS, RAIN, SNOW } from '../../../../shared/drawing/season-land.ts';
import { fract, motes } from './tables.ts';

const curtains: (HTMLCanvasElement | undefined)[] = [];

/** The aurora, drawn once a season in columns of one pixel. */
export function curtain(season: number): HTMLCanvasElement {
  const known = curtains[season];
  if (known) return known;
  const c = offscreen(256, 112);
  for (let i = 0; i < 256; i++) {
    const x = i / 256;
    const height = 18 + 44 * x + 13 * Math.sin(12 * x) + 9 * Math.cos(17 * x) + 16;
    const hue = season === SNOW ? 165 + 72 * x : 183 + 159 * x;
    const strength = 0.25 + 0.075 * Math.sin(157 * x) + 0.055 * Math.cos(51 * x);
    const light = c.createLinearGradient(0, 0, 0, height);
    for (const [at, a] of [
      [0, 0.1],
      [0.46, 0.42],
      [0.78, 1],
      [0.92, 0.12],
      [1, 0],
    ] as const) {
      light.addColorStop(at, `hsla(${hue}, 94%, 68%, ${strength * a})`);
    }
    c.fillStyle = light;
    c.fillRect(i, 0, 1, height);
  }
  return (curtains[season] = c.canvas);
}

/** Pictures of the weather that are drawn once. */
const clusters = new Map<string, HTMLCanvasElement>();

function cluster(name: string, w: number, h: number, draw: (c: Context) => void): HTMLCanvasElement {
  const known = clusters.get(name);
  if (known) return known;
  const c = offscreen(2 * w, 2 * h);
  c.scale(2, 2);
  draw(c);
  clusters.set(name, c.canvas);
  return c.canvas;
}

/** A flake, drop or spark, in a box around it. */
interface Speck {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Draws it from the box's upper left corner. */
  draw(c: Context): void;
}

/**
 * What flies around a particle: a few specks of different size, so that thirty particles fill the air. Their pictures stand
 * side by side and are stamped one by one: the empty air between them would cost ten times as much.
 */
interface Swarm {
  art: HTMLCanvasElement;
  specks: Speck[];
}

/** WebKit copies smaller surfaces at every stamp; units of the weather's pictures. */
const LEAST = 130;
const swarms = new Map<string, Swarm>();

function swarm(name: string, count: number, speck: (i: number) => Speck): Swarm {
  const known = swarms.get(name);
  if (known) return known;
  const specks = Array.from({ length: count }, (_, i) => speck(i));
  const width = specks.reduce((sum, { w }) => sum + w, 0);
  const art = cluster(name, Math.max(LEAST, width), LEAST, (c) => {
    for (const { w, draw } of specks) {
      c.save();
      draw(c);
      c.restore();
      c.translate(w, 0);
    }
  });
  const made = { art, specks };
  swarms.set(name, made);
  return made;
}

/**
 * Lets a swarm fly whose own upper left corner is at (x, y): one of several kinds, which share a surface because WebKit waits
 * whenever a stamp comes from another one.
 */
function scatter(c: Context, { art, specks }: Swarm, x: number, y: number, size: number, kind = 0, kinds = 1): void {
  c.imageSmoothingQuality = 'low';
  let left = 0;
  for (const [i, { x: dx, y: dy, w, h }] of specks.entries()) {
    if (i % kinds === kind) c.drawImage(art, left, 0, 2 * w, 2 * h, x + dx * size, y + dy * size, w * size, h * size);
    left += 2 * w;
  }
  c.imageSmoothingQuality = 'high';
}

/** Kinds of flakes and of embers. */
const KINDS = 3;

/** The square of a round speck. */
const around = (x: number, y: number, half: number) => ({ x: x - half, y: y - half, w: 2 * half, h: 2 * half });

/** Flakes: near ones large and soft, far ones small and sharp. */
const flakes = (): Swarm =>
  swarm('snow', 11 * KINDS, (n) => {
    const i = Math.floor(n / KINDS);
    const seed = 17 * (n % KINDS) + i;
    const [x, y] = [12 + 96 * fract(0.618 * seed + 0.13), 12 + 96 * fract(0.381 * seed * seed + 0.7)];
    const near = i === 0;
    const r = near ? 6.5 : i < 4 ? 3.4 : 1.3 + 1.1 * fract(0.73 * seed);
    const half = Math.ceil(r);
    return {
      ...around(x, y, half),
      draw(c) {
        const soft = c.createRadialGradient(half, half, 0, half, half, r);
        soft.addColorStop(0, '#ffffff');
        soft.addColorStop(near ? 0.2 : 0.55, near ? '#ffffff8c' : '#ffffffe6');
        soft.addColorStop(1, '#ffffff00');
        c.fillStyle = soft;
        c.fillRect(0, 0, 2 * half, 2 * half);
      },
    };
  });

/** Drops fall this far to the side for each pixel down. */
const SLANT = -2.4 / 13;

const drops = (): Swarm =>
  swarm('rain', 8, (i) => {
    const length = 16 + 20 * fract(0.73 * i);
    const w = Math.ceil(2 - SLANT * length);
    return {
      x: 14 + 50 * fract(0.618 * i + 0.1) - w + 1,
      y: 4 + 84 * fract(0.414 * i * i + 0.37) - 1,
      w,
      h: Math.ceil(length + 2),
      draw(c) {
        c.translate(w - 1, 1);
        const streak = c.createLinearGradient(0, 0, SLANT * length, length);
        streak.addColorStop(0, '#d8f0ff00');
        streak.addColorStop(1, i % 3 ? '#d8f0ff8c' : '#f2fbffd9');
        c.strokeStyle = streak;
        c.lineWidth = i % 3 ? 1 : 1.6;
        c.lineCap = 'round';
        c.beginPath();
        c.moveTo(0, 0);
        c.lineTo(SLANT * length, length);
        c.stroke();
      },
    };
  });

/** Sparks and ash that the warm air carries up. */
const embers = (): Swarm =>
  swarm('embers', 7 * KINDS, (n) => {
    const i = Math.floor(n / KINDS);
    const seed = 11 * (n % KINDS) + i;
    const [x, y] = [12 + 66 * fract(0.618 * seed + 0.3), 12 + 66 * fract(0.381 * seed * seed + 0.2)];
    const r = 2.5 + 4 * fract(0.73 * seed);
    const half = Math.ceil(r);
    return {
      ...around(x, y, half),
      draw(c) {
        stamp(c, halo('#ff811b'), half - r, half - r, 2 * r, 2 * r);
        c.fillStyle = i % 3 ? '#ffd27a' : '#6b4a3a';
        c.fillRect(half - 0.6, half - 0.9, 1.2, 1.8);
      },
    };
  });

const SPECTRUM = ['#ff5a7a', '#ffa24d', '#ffe96b', '#6df09a', '#56d8ff', '#7d8cff', '#d37dff'];
/** Where a floating crystal stands in its picture, and half of its width. */
const CRYSTAL = { x: 26, y: 30, a: 8 };

/** How far its ray reaches, and over a map, on which small things must be told apart. */
const [RAY, SHORT_RAY] = [118, 59];

/** A cut crystal in its own light, with the ray that it throws to the lower right. */
const crystal = (kind: number, reach: number): HTMLCanvasElement =>
  cluster(`prism ${kind} ${reach}`, 150, 110, (c) => {
    const { x, y, a } = CRYSTAL;
    SPECTRUM.forEach((color, i) => {
      const ray = c.createRadialGradient(x, y, 8, x, y, reach);
      ray.addColorStop(0, `${color}00`);
      ray.addColorStop(0.12, `${color}a6`);
      ray.addColorStop(1, `${color}00`);
      c.fillStyle = ray;
      c.beginPath();
      c.moveTo(x, y);
      c.arc(x, y, reach, 0.3 + 0.06 * i, 0.3 + 0.06 * (i + 1.2));
      c.fill();
    });
    const tint = kind ? '#77ffff' : '#ffa0f9';
    stamp(c, halo(tint), x - 26, y - 26, 52, 52);
    const face = (color: string, ...corners: [number, number][]): void => {
      c.fillStyle = color;
      c.beginPath();
      c.moveTo(x, y - 2 * a);
      for (const [dx, dy] of corners) c.lineTo(x + dx * a, y + dy * a);
      c.fill();
    };
    face('#ffffffe6', [-1, 0], [0, 2]);
    face(tint, [1, 0], [0, 2]);
    face('#ffffffb3', [0.4, -0.2], [0, 2], [-0.3, 0]);
  });

/** What surrounds particle `i` of size `r`, from 0.5 to 1, at (x, y); `few` of those that hide most. */
export function flurry(c: Context, season: number, i: number, r: number, x: number, y: number, few = false): void {
  const size = 0.6 + 0.75 * r;
  if (season === RAIN) {
    c.globalAlpha = 0.45 + 0.5 * r;
    scatter(c, drops(), x - 35 * size, y - 65 * size, size);
  } else if (season === SNOW) scatter(c, flakes(), x - 60 * size, y - 60 * size, size, i % KINDS, KINDS);
  else if (season === PRISMS) {
    // Few of them: more rays would hide the town.
    if (i % 4 > 1 || i > 32 || (few && i % 3)) return;
    c.globalAlpha = 0.65;
    stamp(c, crystal(i % 2, few ? SHORT_RAY : RAY), x - CRYSTAL.x * size, y - CRYSTAL.y * size, 150 * size, 110 * size);
  } else scatter(c, embers(), x - 45 * size, y - 45 * size, size, i % KINDS, KINDS);
  c.globalAlpha = 1;
}

/** Embers and prisms rise, rain and snow fall. */
export function weather(c: Context, w: number, h: number, season: number, t: number, few = false): void {
  const count = Math.min(motes.length, Math.max(15, Math.round((w * h) / (season === RAIN ? 6700 : 10_200))));
  const rate = season === RAIN ? 0.64 : season === SNOW ? 0.066 : 0.053;
  if (season === RAIN) {
    c.lineWidth = 1.1;
    c.lineCap = 'round';
    c.strokeStyle = '#cdf2ff9f';
  }
  for (let i = 0; i < count; i++) {
    const mote = motes[i]!;
    const r = mote.size;
    const u = t * mote.speed;
    const v = Math.sin(mote.wave + 0.88 * u);
    const f = fract(mote.y + u * rate);
    const shift = season === RAIN ? -107 * f : season === 0 ? 35 * f + 12 * v : 17 * v;
    const x = fract(mote.x + shift / w) * w;
    const y = (season === RAIN || season === SNOW ? f : 1 - f) * (h + 26) - 13;
    flurry(c, season, i, r, x, y, few);
    if (season === RAIN) rain(c, w, h, mote, x, y, u);
    else if (season === SNOW) {
      c.fillStyle = i % 3 ? '#f1fbffae' : '#ffffffde';
      c.beginPath();
      c.arc(x, y, 2.05 * r, 0, 2 * Math.PI);
      c.fill();
    } else if (season === PRISMS) prism(c, x, y, r * (2.9 + v), v, i % 2 ? '#77ffff' : '#ffa0f9');
    else {
      c.globalAlpha = 0.52 + 0.23 * v;
      stamp(c, halo('#ff811b'), x - 8 * r, y - 8 * r, 16 * r, 16 * r);
      c.fillStyle = '#ffe197';
      c.fillRect(x - 0.85 * r, y - 1.6 * r, 1.7 * r, 3.2 * r);
    }
  }
  c.globalAlpha = 1;
}

/** A drop, and now and then its splash. A path of all rain would be filled as if it covered the whole view. */
function rain(c: Context, w: number, h: number, mote: (typeof motes)[0], x: number, y: number, u: number): void {
  const r = mote.size;
  c.beginPath();
  c.moveTo(x, y);
  c.lineTo(x - 2.4 * r, y + 13 * r);
  c.stroke();
  const q = fract(0.85 * u + mote.x);
  if (q >= 0.12) return;
  const a = 1 + (10 * r * q) / 0.12;
  const [splashX, splashY] = [mote.y * w, fract(7 * mote.x) * h];
  c.beginPath();
  c.ellipse(splashX, splashY, a, 0.3 * a, 0, 0, 2 * Math.PI);
  c.stroke();
}

function prism(c: Context, x: number, y: number, a: number, v: number, color: string): void {
  c.globalAlpha = 0.48 + 0.22 * v;
  c.fillStyle = color;
  c.beginPath();
  c.moveTo(x, y - 2 * a);
  c.lineTo(x + a, y);
  c.lineTo(x, y + 2 * a);
  c.lineTo(x - a, y);
  c.fill();
  c.fillStyle = '#fff';
  c.fillRect(x - 0.65, y - a, 1.3, 2 * a);
}

const bank = (): HTMLCanvasElement =>
  cluster('mist', 160, 60, (c) => {
    for (let i = 0; i < 9; i++) {
      const [x, y, r] = [30 + 100 * fract(0.618 * i), 26 + 8 * fract(0.37 * i), 14 + 11 * fract(0.77 * i)];
      const soft = c.createRadialGradient(x, y, 0, x, y, r);
      soft.addColorStop(0, '#f3f4ff70');
      soft.addColorStop(1, '#f3f4ff00');
      c.fillStyle = soft;
      c.fillRect(x - r, y - r, 2 * r, 2 * r);
    }
  });

const BANKS = 14;

/** Banks that lie between the houses in the morning and drift slowly to the right. */
export function mist(c: Context, { w, h, x, y, s }: CityProjection, t: number, strength: number): void {
  c.globalAlpha = 0.3 * strength;
  for (let i = 0; i < BANKS; i++) {
    const across = 2400 * fract(0.618 * i + 0.004 * t * (1 + (i % 3))) - 1200;
    const [u, f] = [x + s * across, y + s * (1150 * fract(0.381 * i + 0.2) - 620)];
    const size = s * (620 + 300 * fract(0.7 * i));
    if (u + size < 0 || u - size > w || f + size < 0 || f - size > h) continue;
    stamp(c, bank(), u - size / 2, f - 0.19 * size, size, 0.38 * size);
  }
  c.globalAlpha = 1;
}
