/**
 * Wide views for the heads of screens. A cell is square, and screens show the band from a quarter to two thirds of its height:
 * what matters stands there. The horizon lies at z = -8, the front of that band at z = 5, and 12 units fit across.
 */
import { linear, P, tone } from '../studio/palette.js';
import { LAND } from '../studio/stages.js';
import { blend, ground, patches, rise } from './land.js';

export const VISTA = {
  ...LAND,
  azimuth: 0,
  elevation: 14,
  width: 12,
  ground: 0.56,
  sunFrom: [-0.9, 1, 0.75],
  reach: 13,
  centre: [0, 0, -1],
  shadowMap: 2048,
  saturation: 1.12,
  passes: 24,
};

/** Rolling ground between two colours; `way` is the colour of a winding path, or null. `lift` raises its swells. */
export function plain(m, [first, second], { way = null, lift = 0.3, wide = 0.9 } = {}) {
  const [a, b, trodden] = [first, second, way ?? first].map(linear);
  const colour = (x, z) => {
    const soil = blend(a, b, 0.5 + 0.7 * patches(x, z, 3));
    const away = Math.abs(x - wayAt(z));
    return way ? blend(trodden, soil, rise(wide, wide + 0.5, away + 0.3 * patches(x, z, 0.9))) : soil;
  };
  const height = (x, z) => lift * patches(x, z, 4.5) * (way ? rise(0.6, 3, Math.abs(x - wayAt(z))) : 1);
  m.at(0, 0, 8, () =>
    ground(
      m,
      16,
      0.2,
      (x, z) => colour(x, z + 8),
      (x, z) => height(x, z + 8),
    ),
  );
}

/** Where the path runs, for a depth. */
export const wayAt = (z) => 1.5 * Math.sin(z * 0.32 + 0.4) - 0.3;

/** Mountains behind the horizon, `[x, width, height]` each, with lower shoulders; `top` is the colour of snow. */
export function range(m, paint, peaks, { top = null } = {}) {
  const peak = (r, h, rock, sides) => {
    const profile = [
      [r, 0],
      [r * 0.7, h * 0.34],
      [r * 0.38, h * 0.66],
      [r * 0.06, h],
      [0, h],
    ];
    m.lathe(0, 0, 0, profile, rock, { sides, shade: 0.25, rough: 1 });
    if (!top) return;
    const snow = [
      [r * 0.41, h * 0.65],
      [r * 0.09, h * 1.01],
      [0, h * 1.02],
    ];
    m.lathe(0, 0, 0, snow, top, { sides, shade: 0.1 });
  };
  for (const [i, [x, r, h]] of peaks.entries()) {
    const z = -9.5 - (i % 3) * 1.5;
    m.at(x, -0.4, z, { turn: 20 + i * 37 }, () => peak(r, h, tone(paint, 0.94 + 0.06 * (i % 3)), 7));
    m.at(x + r * 0.62, -0.4, z + 0.7, { turn: i * 53 }, () => peak(r * 0.62, h * 0.62, tone(paint, 1.06), 6));
    m.at(x - r * 0.58, -0.4, z + 0.5, { turn: i * 71 }, () => peak(r * 0.5, h * 0.44, tone(paint, 0.9), 5));
  }
}

/** A heap of cloud. */
export function cloud(m, x, y, z, size, paint = P.white) {
  m.at(x, y, z, { scale: size }, () => {
    for (const [dx, dy, r] of [
      [0, 0.12, 0.62],
      [-0.62, 0, 0.44],
      [0.62, 0.02, 0.48],
      [-0.26, 0.36, 0.42],
      [0.32, 0.34, 0.4],
      [1.08, -0.08, 0.3],
      [-1.04, -0.08, 0.28],
    ])
      m.ball(dx, dy, 0.1 * (dx - dy), [r, r * 0.72, r * 0.8], paint, { sides: 16, shade: 0.3, rough: 1 });
  });
}

/**
 * Paints the sky behind a finished cell: from `top` down to `low` at the horizon, with a `sun` at `[x, y, radius, colour]` in
 * shares of the cell, bands of `clouds`, or `stars`.
 */
export const sky =
  (top, low, { sun, clouds, stars = 0 } = {}) =>
  (canvas) => {
    const { width: size } = canvas;
    const context = canvas.getContext('2d');
    /* The studio's glow leaves its blur behind. From here on, what is drawn first lies in front. */
    context.filter = 'none';
    context.globalCompositeOperation = 'destination-over';
    if (clouds)
      for (let i = 0; i < 26; i++) {
        const [x, y] = [((i * 0.377) % 1) * size, (0.2 + 0.16 * ((i * 0.618) % 1)) * size];
        context.fillStyle = clouds;
        context.globalAlpha = 0.16 + 0.1 * (i % 3);
        context.beginPath();
        context.ellipse(x, y, size * (0.06 + 0.05 * (i % 4)), size * (0.009 + 0.004 * (i % 3)), 0, 0, 7);
        context.fill();
      }
    context.globalAlpha = 1;
    context.fillStyle = '#ffffff';
    for (let i = 0; i < stars; i++) {
      const r = size * (0.0012 + 0.0016 * ((i * 0.37) % 1));
      context.beginPath();
      context.arc(((i * 0.754877) % 1) * size, ((i * 0.569841) % 1) * size * 0.5, r, 0, 7);
      context.fill();
    }
    if (sun) {
      const [x, y, r, colour] = sun;
      context.fillStyle = colour;
      context.beginPath();
      context.arc(x * size, y * size, r * size, 0, 7);
      context.fill();
      const halo = context.createRadialGradient(x * size, y * size, r * size, x * size, y * size, r * size * 5);
      halo.addColorStop(0, `${colour}a0`);
      halo.addColorStop(1, `${colour}00`);
      context.fillStyle = halo;
      context.fillRect(0, 0, size, size);
    }
    const air = context.createLinearGradient(0, size * 0.16, 0, size * 0.42);
    air.addColorStop(0, top);
    air.addColorStop(1, low);
    context.fillStyle = air;
    context.fillRect(0, 0, size, size);
    return canvas;
  };
