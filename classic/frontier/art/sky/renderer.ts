import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { stamp } from '../town/drawing.ts';
import { halo } from './lights.ts';
import { fract, motes } from './tables.ts';

const RAIN = 1;
const SNOW = 2;
const PRISMS = 3;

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
    ]) {
      light.addColorStop(at, `hsla(${hue}, 94%, 68%, ${strength * a})`);
    }
    c.fillStyle = light;
    c.fillRect(i, 0, 1, height);
  }
  return (curtains[season] = c.canvas);
}

/** Embers and prisms rise, rain and snow fall. */
export function weather(c: Context, w: number, h: number, season: number, t: number): void {
  const count = Math.min(motes.length, Math.max(15, Math.round((w * h) / (season === RAIN ? 6700 : 10_200))));
  const rate = season === RAIN ? 0.64 : season === SNOW ? 0.066 : 0.053;
  if (season === RAIN) {
    c.beginPath();
    c.lineWidth = 1.1;
    c.lineCap = 'round';
    c.strokeStyle = '#cdf2ff9f';
  }
  for (let i = 0; i < count; i++) {
    const mote = motes[i];
    const r = mote.size;
    const u = t * mote.speed;
    const v = Math.sin(mote.wave + 0.88 * u);
    const f = fract(mote.y + u * rate);
    const shift = season === RAIN ? -107 * f : season === 0 ? 35 * f + 12 * v : 17 * v;
    const x = fract(mote.x + shift / w) * w;
    const y = (season === RAIN || season === SNOW ? f : 1 - f) * (h + 26) - 13;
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
  if (season === RAIN) c.stroke();
}

/** Adds a drop, and now and then its splash, to the one path of all rain. */
function rain(c: Context, w: number, h: number, mote: (typeof motes)[0], x: number, y: number, u: number): void {
  const r = mote.size;
  c.moveTo(x, y);
  c.lineTo(x - 2.4 * r, y + 13 * r);
  const q = fract(0.85 * u + mote.x);
  if (q >= 0.12) return;
  const a = 1 + (10 * r * q) / 0.12;
  const [splashX, splashY] = [mote.y * w, fract(7 * mote.x) * h];
  c.moveTo(splashX + a, splashY);
  c.ellipse(splashX, splashY, a, 0.3 * a, 0, 0, 2 * Math.PI);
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
