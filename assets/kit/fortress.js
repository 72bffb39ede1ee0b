/** Walls, towers and gates seen from the front, and what besiegers bring. The wall's face looks to +z, its gate stands at x = 0. */
import { random } from '../studio/numbers.js';
import { P, tone } from '../studio/palette.js';
import { person } from './people.js';

/** A run of wall from x to x2 at depth z, with courses of stone, a walk and merlons. `trim` paints the walk's edge. */
export function curtain(m, x, x2, z, h, paint, { seed = 1, trim = tone(paint, 1.1), stones = 0.58, deep = 0.9 } = {}) {
  const next = random(seed);
  const w = x2 - x;
  const mid = (x + x2) / 2;
  m.box(mid, 0, z, w, h, deep, paint, { shade: 0.34, bevel: 0.03 });
  m.box(mid, 0, z + 0.06, w, 0.34, deep + 0.1, tone(paint, 0.8), { bevel: 0.06 });
  for (let row = 0; row < h / 0.27 - 1; row++)
    for (let i = 0; i < w / 0.52; i++) {
      const left = x + 0.28 + i * 0.52 + (row % 2) * 0.22;
      if (next() > stones || left > x2 - 0.2) continue;
      m.box(left, 0.36 + row * 0.27, z + deep / 2 + 0.005, 0.44, 0.21, 0.05, tone(paint, 0.86 + 0.24 * next()), {
        bevel: 0.02,
        shade: 0.05,
      });
    }
  m.box(mid, h, z, w, 0.12, deep + 0.24, trim, { bevel: 0.03 });
  merlons(m, x, x2, h + 0.1, z + deep / 2 + 0.01, tone(paint, 1.06));
}

/** A row of merlons from x to x2. */
export function merlons(m, x, x2, y, z, paint, gap = 0.55) {
  const count = Math.max(1, Math.floor((x2 - x) / gap));
  for (let i = 0; i < count; i++)
    m.box(x + ((i + 0.5) * (x2 - x)) / count, y, z, gap * 0.58, gap * 0.62, 0.2, tone(paint, 1 + 0.06 * (i % 2)), {
      bevel: 0.035,
    });
}

/** A round tower with merlons, lit slits and, with a `roof`, a pointed hat. */
export function drumTower(
  m,
  x,
  z,
  r,
  h,
  paint,
  { roof, seed = 1, y = 0, stones = 60, pitch = 1.7, trim, pane = P.window } = {},
) {
  const next = random(seed);
  m.drum(x, y, z, r * 1.12, h, paint, { top: r, sides: 22, shade: 0.36 });
  m.drum(x, y, z, r * 1.22, 0.36, tone(paint, 0.8), { sides: 22 });
  for (let i = 0; i < stones; i++) {
    const up = 0.42 + Math.floor(next() * (h / 0.27 - 2)) * 0.27;
    m.at(x, y + up, z, { turn: next() * 200 - 100 }, () =>
      m.box(0, 0, r * (1.115 - 0.115 * (up / h)), 0.36, 0.2, 0.05, tone(paint, 0.84 + 0.26 * next()), {
        bevel: 0.02,
        shade: 0.05,
      }),
    );
  }
  m.drum(x, y + h, z, r * 1.02, 0.22, trim ?? tone(paint, 1.06), { top: r * 1.24, sides: 22 });
  m.around(x, y + h + 0.2, z, 12, () =>
    m.box(0, 0, r * 1.12, 0.3 * r + 0.04, 0.34, 0.2, tone(paint, 1.1), { bevel: 0.035 }),
  );
  if (roof) {
    m.drum(x, y + h + 0.2, z, r * 0.86, 0.5, tone(paint, 0.92), { sides: 18 });
    pointedRoof(m, x, y + h + 0.68, z, r * 1.22, r * pitch, roof);
  }
  for (const turn of [-46, 4, 52])
    m.at(x, y + h * 0.6, z, { turn }, () => {
      m.box(0, -0.04, r * 1.03, 0.26, 0.52, 0.09, '#5d4a40', { bevel: 0.03 });
      m.box(0, 0, r * 1.05, 0.14, 0.42, 0.09, { ...pane, glow: 0.9 }, { bevel: 0.02 });
    });
}

/** A cone of overlapping rings of tiles under a gold ball. */
export function pointedRoof(m, x, y, z, r, h, paint) {
  const rows = Math.max(4, Math.round(h / 0.24));
  for (let row = 0; row < rows; row++) {
    const [low, high] = [row / rows, (row + 1) / rows].map((t) => r * (1 - t) ** 0.92);
    m.lathe(
      x,
      y + (row * h) / rows,
      z,
      [
        [low * 0.96, -0.03],
        [low + 0.03, 0],
        [high, h / rows],
        [0, h / rows],
      ],
      tone(paint, 0.86 + (0.22 * row) / rows + (row % 2 ? 0.05 : 0)),
      { sides: 18, shade: 0.12 },
    );
  }
  m.ball(x, y + h + 0.04, z, 0.05 + r * 0.05, P.gold, { sides: 10 });
}

/** A hanging banner, its foot at y, with a gold lozenge. */
export function banner(m, x, y, z, w, h, paint, sign = P.gold) {
  m.box(x, y + h, z, w + 0.14, 0.06, 0.08, P.darkWood, { bevel: 0.02 });
  m.at(x, y, z, () =>
    m.plate(
      [
        [-w / 2, h],
        [w / 2, h],
        [w / 2, 0.12],
        [0, -0.12],
        [-w / 2, 0.12],
      ],
      0.05,
      paint,
      { bevel: 0.012, shade: 0.2 },
    ),
  );
  m.at(x, y + h * 0.56, z + 0.04, { roll: 45 }, () =>
    m.box(0, -w * 0.16, 0, w * 0.32, w * 0.32, 0.03, sign, { bevel: 0.01 }),
  );
}

/** Two leaves of a gate with bands and knobs, `w` wide and `h` high, in front of a dark opening; `arch` paints its stones. */
export function gate(
  m,
  w,
  h,
  { leaf = '#8a5634', band = P.iron, arch, back = '#3a2a2a', knob = P.gold, planks = true } = {},
) {
  m.box(0, 0, -0.3, w, h + 0.12, 0.4, back, { bevel: 0 });
  for (const side of [-1, 1])
    m.at((side * w) / 4, 0, 0, () => {
      const half = w / 2 - 0.03;
      m.box(0, 0, 0, half, h, 0.14, leaf, { bevel: 0.03 });
      if (planks)
        for (let i = 1; i < 4; i++)
          m.box((i / 4 - 0.5) * half, 0.02, 0.071, 0.018, h - 0.04, 0.012, tone(leaf, 0.66), { bevel: 0 });
      for (let i = 0; i < 3; i++) {
        m.box(0, h * (0.13 + 0.33 * i), 0.08, half + 0.02, h * 0.06, 0.06, band, { bevel: 0.02 });
        for (const nail of [-0.36, 0.36]) m.ball(nail * half, h * (0.16 + 0.33 * i), 0.12, 0.03, knob, { sides: 7 });
      }
      m.ball(-side * half * 0.32, h * 0.5, 0.14, 0.075, knob, { sides: 10 });
    });
  if (!arch) return;
  for (let i = 0; i < 11; i++) {
    const a = (i / 10) * Math.PI;
    m.at((Math.cos(a) * w * 1.1) / 2, h * 0.79 + Math.sin(a) * w * 0.33, 0.1, { roll: (a * 180) / Math.PI - 90 }, () =>
      m.box(0, -0.05, 0, 0.34, 0.34, 0.3, tone(arch, i % 2 ? 1.16 : 1), { bevel: 0.04 }),
    );
  }
}

/** Guards in a row on a wall's walk. */
export function guards(m, places, y, z, coat, { holds = 'spear', hat = 'helmet', scale = 2 } = {}) {
  for (const [i, x] of places.entries()) person(m, x, y, z, coat, 18 - i * 12, { hat, holds, scale, seed: i });
}

/** Smoke that rises and drifts to the right: soft heaps that grow and thin out. */
export function smoke(m, x, y, z, size, paint = '#e9dcd0', { count = 11, drift = 0.3, rise = 0.42 } = {}) {
  const next = random(Math.round(Math.abs(x * 31 + y * 7)) + 1);
  for (let i = 0; i < count; i++)
    for (let k = 0; k < 3; k++) {
      const r = size * (0.3 + 0.13 * i) * (0.7 + 0.4 * next());
      const [dx, dy] = [next() - 0.5, next() - 0.5].map((off) => off * size * (0.3 + 0.13 * i));
      const look = { glass: true, opacity: 0.52 * (1 - i / count) ** 0.8 + 0.03, rough: 1, sides: 16, shade: 0.2 };
      m.ball(
        x + drift * size * i * (1 + 0.1 * i) + dx,
        y + rise * size * i * 1.2 + dy,
        z,
        [r * 1.1, r, r],
        paint,
        look,
      );
    }
}

/** A machine that throws stones, looking to +x. */
export function trebuchet(m, x, z, turn, scale) {
  m.at(x, 0, z, { turn, scale }, () => {
    for (const s of [-0.45, 0.45]) {
      m.box(0, 0.05, s, 2.4, 0.16, 0.16, P.darkWood);
      m.beam([-0.75, 0.1, s], [0, 1.75, s * 0.7], 0.09, P.wood);
      m.beam([0.75, 0.1, s], [0, 1.75, s * 0.7], 0.09, P.wood);
      for (const w of [-0.9, 0.9])
        m.at(w, 0.24, s * 1.3, { pitch: 90 }, () => m.drum(0, -0.06, 0, 0.26, 0.12, P.plank, { sides: 12 }));
    }
    m.beam([0, 1.75, -0.4], [0, 1.75, 0.4], 0.07, P.iron);
    m.beam([-1, 0.95, 0], [1.75, 3.1, 0], 0.1, P.plank, { end: 0.06 });
    m.box(-1.05, 0.3, 0, 0.62, 0.66, 0.5, P.iron, { bevel: 0.06 });
    m.beam([1.75, 3.1, 0], [2, 2.3, 0], 0.018, P.rope);
  });
}

/** Crossed beams against riders. */
export function hedgehog(m, x, z, turn = 0, paint = P.wood, scale = 1.25) {
  m.at(x, 0.1, z, { turn, scale }, () => {
    for (const roll of [-42, 42])
      m.at(0, 0.4, 0, { roll }, () => m.beam([0, -0.7, 0], [0, 0.7, 0], 0.07, paint, { end: 0.02 }));
    m.beam([0, 0.4, -0.8], [0, 0.4, 0.8], 0.07, tone(paint, 0.75));
  });
}

/** A palisade of pointed trunks from [x, z] to [x2, z2]. */
export function palisade(m, [x, z], [x2, z2], h, { seed = 1, thick = 0.15 } = {}) {
  const next = random(seed);
  const length = Math.hypot(x2 - x, z2 - z);
  const count = Math.round(length / (thick * 1.86));
  const at = (share) => [x + (x2 - x) * share, z + (z2 - z) * share];
  for (let i = 0; i < count; i++) {
    const [px, pz] = at((i + 0.5) / count);
    const tall = h * (0.93 + 0.13 * next());
    const bark = tone(['#9c6c40', '#8a5c36', '#ad7b4a'][i % 3], 0.92 + 0.16 * next());
    m.at(px, 0, pz, { roll: (next() - 0.5) * 4 }, () => {
      m.drum(0, 0, 0, thick, tall, bark, { sides: 8, bevel: 0, shade: 0.3, top: thick * 0.94 });
      m.cone(0, tall, 0, thick * 0.95, thick * 2.1, '#dcb27a', { sides: 8, shade: 0.2 });
    });
  }
  for (const up of [0.3, 0.72])
    m.beam([x, h * up, z + thick * 1.15], [x2, h * up, z2 + thick * 1.15], 0.055, P.rope, { sides: 7 });
}
