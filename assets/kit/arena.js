/**
 * Places for a bout of a few figures: calm ground from a third of the height down, stories behind it and at its sides. The far
 * edge of the floor lies at z = 0, the near one at z = 22; figures stand between x = -4.8 and 4.8.
 */
import { random } from '../studio/numbers.js';
import { linear, mix, P, tone } from '../studio/palette.js';
import { LAND } from '../studio/stages.js';
import { blend, ground, patches, rise } from './land.js';

export const ARENA = {
  ...LAND,
  azimuth: 0,
  elevation: 14,
  width: 12.4,
  ground: 0.36,
  reach: 13,
  centre: [0, 0, 6],
  shadowMap: 2048,
  saturation: 1.12,
  glow: 0.65,
  glowSize: 0.6,
  passes: 20,
};

/**
 * The floor between two colours, darker towards its edges. `mark` is the colour of a ring that is only just to be seen, `lines` of
 * paving; `beyond` paints the ground behind z = -0.6.
 */
export function arenaFloor(m, [first, second], { mark, lines, beyond = first, rim = tone(first, 0.72) } = {}) {
  const [a, b, paved, far, dark] = [first, second, lines ?? first, beyond, rim].map(linear);
  m.at(0, 0, 10, () =>
    ground(
      m,
      16,
      0.12,
      (x, v) => {
        const z = v + 10;
        let colour = blend(a, b, 0.5 + 0.62 * patches(x, z, 2.1) + 0.2 * patches(x, z, 0.6));
        if (lines) {
          const shift = Math.floor(z / 1.6) % 2 ? 1.1 : 0;
          const gap = Math.min(Math.abs(((x + shift + 44) % 2.2) - 0.05), Math.abs(((z + 16) % 1.6) - 0.06));
          colour = blend(paved, colour, 0.45 + 0.55 * rise(0.03, 0.1, gap));
        }
        const away = Math.hypot(x / 5.3, (z - 10.4) / 8.7);
        colour = blend(colour, dark, 0.75 * rise(0.92, 1.5, away + 0.08 * patches(x, z, 1.2)));
        return blend(colour, far, rise(-0.3, -1.2, z + 0.4 * patches(x, z, 1.1)));
      },
      (x, v) => 0.02 * patches(x, v, 0.9),
    ),
  );
  if (mark)
    m.at(0, 0.012, 10.4, { scale: [4.56, 0.15, 7.48] }, () =>
      m.ring(0, 0, 0, 1, 0.011, mix(first, mark, 0.5), { sides: 120, shade: 0 }),
    );
}

const COATS = [P.teal, P.coral, P.gold.colour, P.ivory, P.violet, P.mint, P.orange, '#4c78c8'];
const HAIR = ['#4a3226', '#2f2022', '#b4652a', '#e0c890', '#8a5a3a'];

/** Steps full of people from x to x2, the lowest at y and z; every row stands higher and farther back. */
export function stands(
  m,
  x,
  x2,
  z,
  { rows = 3, y = 0, step = 0.42, stone = '#e0ccaa', coats = COATS, seed = 1, full = 0.92 } = {},
) {
  const next = random(seed);
  for (let row = 0; row < rows; row++) {
    const [up, depth] = [y + row * step, z - row * 0.5];
    m.box((x + x2) / 2, 0, depth, x2 - x, up + 0.12, 0.52, tone(stone, row % 2 ? 0.94 : 1.04), { bevel: 0.03 });
    for (let px = x + 0.18; px < x2 - 0.1; px += 0.27) {
      if (next() > full) continue;
      spectator(m, px + 0.06 * (next() - 0.5), up + 0.12, depth, coats[Math.floor(next() * coats.length)], next);
    }
  }
}

/** Someone who watches and sometimes cheers. */
export function spectator(m, x, y, z, coat, next, scale = 1.25) {
  m.at(x, y, z, { scale: scale * (0.92 + 0.16 * next()) }, () => {
    m.drum(0, 0, 0, 0.085, 0.2, coat, { top: 0.05, sides: 8 });
    m.ball(0, 0.27, 0, 0.075, P.skin[Math.floor(next() * 4)], { sides: 9 });
    m.dome(0, 0.272, -0.012, 0.086, 0.092, next() < 0.2 ? coat : HAIR[Math.floor(next() * 5)], { sides: 8 });
    if (next() < 0.3)
      for (const s of [-1, 1]) m.beam([s * 0.07, 0.17, 0], [s * 0.14, 0.36, 0.02], 0.022, coat, { sides: 5 });
  });
}

/** A column with foot and head. */
export function column(m, x, z, h, paint = P.ivory, { r = 0.15, y = 0, trim = P.gold, broken = false } = {}) {
  m.box(x, y, z, r * 3, 0.14, r * 3, tone(paint, 0.9), { bevel: 0.03 });
  m.drum(x, y + 0.12, z, r * 1.08, h - 0.12, paint, { top: r * 0.9, sides: 14, shade: 0.3 });
  if (broken) return m.rock(x, y + h, z, [r * 1.1, r * 0.6, r * 1.1], tone(paint, 1.05), 3, { lumps: 0 });
  m.drum(x, y + h - 0.1, z, r, 0.1, trim, { top: r * 1.35, sides: 14 });
  return m.box(x, y + h, z, r * 3, 0.1, r * 3, tone(paint, 1.04), { bevel: 0.02 });
}

/** A bowl of fire on a foot. */
export function fireBowl(
  m,
  x,
  z,
  { y = 0, h = 0.8, size = 1, flame = P.fire, heart = '#ffd35a', stone = P.darkStone } = {},
) {
  m.at(x, y, z, { scale: size }, () => {
    m.drum(0, 0, 0, 0.2, h, stone, { top: 0.12, sides: 10 });
    m.lathe(
      0,
      h - 0.04,
      0,
      [
        [0.12, 0],
        [0.32, 0.2],
        [0.34, 0.27],
        [0, 0.27],
      ],
      P.gold,
      { sides: 14 },
    );
    m.cone(0, h + 0.18, 0, 0.23, 0.6, flame, { sides: 7, glow: 1 });
    m.cone(0.05, h + 0.2, 0.09, 0.12, 0.34, heart, { sides: 6, glow: 1 });
  });
}

/** Small pennants on a rope that hangs between two points. */
export function pennants(
  m,
  from,
  to,
  { paints = [P.teal, P.gold.colour, P.coral, P.ivory], count = 11, sag = 0.35, size = 0.2 } = {},
) {
  const at = (t) => from.map((value, i) => value + (to[i] - value) * t - (i === 1 ? sag * 4 * t * (1 - t) : 0));
  for (let i = 0; i < count; i++) {
    m.beam(at(i / count), at((i + 1) / count), 0.012, P.rope, { sides: 4 });
    const [x, y, z] = at((i + 0.5) / count);
    m.at(x, y, z + 0.01, () =>
      m.plate(
        [
          [-size * 0.5, 0],
          [size * 0.5, 0],
          [0, -size * 1.25],
        ],
        0.02,
        paints[i % paints.length],
        { bevel: 0.004 },
      ),
    );
  }
}
