/** Fire on a fortress, for both films of sieges. */
import { type Context, gleam, soft, still } from './canvas.ts';
import { noise } from './marks.ts';

/** The gate of each age's fortress, as a part of the `siege-era` picture, and that picture's shape. */
export const GATES: readonly (readonly [x: number, y: number])[] = [
  [0.82, 0.411],
  [0.815, 0.411],
  [0.836, 0.411],
  [0.825, 0.385],
  [0.844, 0.357],
  [0.873, 0.358],
];
export const SHAPE = 1200 / 1404;

/** Colours of a flame, from its start to its end. */
export const FLAMES = ['#fff1a8', '#ffab3d', '#f0562b'] as const;

/** One tongue of fire, as tall as its still. */
export const tongue = (color: string) =>
  still(`siege flame ${color}`, 26, 44, (q) => {
    q.beginPath();
    q.moveTo(0, -21);
    q.bezierCurveTo(5, -9, 12, -3, 11, 8);
    q.bezierCurveTo(10, 18, 4, 21, 0, 21);
    q.bezierCurveTo(-5, 21, -11, 17, -11, 8);
    q.bezierCurveTo(-10, -2, -3, -7, 0, -21);
    q.fillStyle = color;
    q.fill();
  });

const TONGUES = 9;

/** A fire on one spot, `size` units high; `t` in seconds. Its smoke is another matter. */
export function flames(c: Context, x: number, y: number, size: number, t: number): void {
  if (size < 1) return;
  gleam(c, x, y - 0.25 * size, 0.95 * size, '#ff6a2a', 0.75 + 0.1 * Math.sin(9 * t + x));
  const before = c.globalAlpha;
  for (let j = 0; j < TONGUES; j++) {
    const age = (t * (0.9 + 0.5 * noise(j + x)) + noise(j + x + 37)) % 1;
    const flame = tongue(FLAMES[age < 0.2 ? 0 : age < 0.5 ? 1 : 2]);
    const [w, h] = [0.42 * size * (1 - 0.7 * age), 0.74 * size * (1 - 0.55 * age)];
    const left = x + (noise(j + x + 3) - 0.5) * 0.8 * size + 0.12 * size * age;
    c.globalAlpha = before * Math.min(1, 2 * (1 - age));
    c.drawImage(flame.picture, left - w / 2, y - 0.75 * age * size - h, w, h);
  }
  c.globalAlpha = before;
}

const PUFFS = 16;

/** Smoke over a place `wide` units across that burns as strongly as `share` says. */
export function smoke(c: Context, x: number, y: number, wide: number, share: number, t: number): void {
  for (let i = 0; i < PUFFS; i++) {
    const age = (0.17 * t + noise(i)) % 1;
    const r = wide * (0.065 + 0.22 * age) * (0.6 + 0.4 * share);
    const at = x + wide * share * (noise(i + 5) - 0.5) + 0.2 * wide * age;
    soft(c, at, y - 0.72 * wide * age, r, r, '#33293a', 0.85 * share * Math.min(1, 6 * age) * (1 - age), true);
  }
}
