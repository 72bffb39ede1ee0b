/** The four giants that sit on the strategic map. At the size of a thumbnail an outline and one colour must tell who it is. */
import { block, common, egg, limb, melt } from '../../studio/fields.js';
import { P } from '../../studio/palette.js';
import { UNIT } from '../../studio/stages.js';
import { emberColossus } from '../../kit/beasts.js';

const SIDES = [-1, 1];

/** Brise-col: fire and horns, and what is left of the barrier that should have stopped him. */
function passBreaker(m) {
  emberColossus(m);
  m.at(-1.3, 0.9, 0.95, { roll: 30, pitch: 8 }, () => {
    for (let i = 0; i < 7; i++) m.drum(0, i * 0.42 - 0.85, 0, 0.13, 0.42, i % 2 ? P.white : P.coral, { sides: 10 });
    m.drum(0, 2.09, 0, 0.24, 0.08, P.coral, { sides: 14 });
  });
}

/** Mère des congères: a hill of snow under a crown of ice, with two that she has rolled herself. */
function snowMother(m) {
  const robe = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 0.45, 0, 1.95, 0.95, 1.4);
    d = melt(d, egg(x, y, z, 0, 1.5, 0, 1.3, 1.1, 1.05), 0.5);
    d = melt(d, egg(x, y, z, 0, 2.95, 0.1, 0.72, 0.66, 0.62), 0.25);
    d = melt(d, limb(side, y, z, [0.95, 2.05, 0.2], [0.72, 1.25, 1.08], 0.36, 0.3), 0.16);
    return common(d + 0.035 * Math.sin(x * 6 + z) * Math.sin(y * 7) * Math.sin(z * 6), -y, 0.04);
  };
  m.body(robe, [-2.2, -0.05, -1.6], [2.2, 3.8, 1.7], 0.055, '#f2f7ff', {
    shade: 0.28,
    rough: 0.9,
    foot: '#79a6e0',
    tint: (x, y, z, nx, ny) => (z > 0.5 && y > 2.55 && y < 3.3 && Math.abs(x) < 0.5 ? '#3f6fb4' : 1 + 0.12 * ny),
  });
  const ice = { colour: '#74cdf6', rough: 0.15, glow: 0.3, night: 1.2 };
  for (const side of SIDES) m.ball(side * 0.22, 2.98, 0.7, [0.12, 0.14, 0.08], { colour: '#e8fbff', glow: 1 });
  /* A fan of ice from temple to temple. */
  for (let i = -3; i <= 3; i++)
    m.at(0.2 * i, 3.42 - 0.05 * i * i, -0.05, { roll: -21 * i }, () =>
      m.crystal(0, 0, 0, 0.2, i % 2 ? 0.85 : 1.3 - 0.07 * i * i, ice),
    );
  /* Icicles hem her shawl. */
  m.at(0, 2.2, 0, { scale: [1, 1, 0.85] }, () =>
    m.around(0, 0, 0, 18, (i) =>
      m.beam([0, 0.12, 1.16], [0, i % 2 ? -0.5 : -0.3, 1.28], 0.11, ice, { end: 0.01, sides: 6 }),
    ),
  );
  for (const [x, z, r] of [
    [-1.55, 1.25, 0.42],
    [1.6, 1.1, 0.34],
  ]) {
    m.ball(x, r * 0.8, z, r, '#f2f7ff', { shade: 0.3 });
    m.ball(x, r * 2.05, z, r * 0.66, '#f2f7ff', { shade: 0.2 });
    for (const side of SIDES) m.ball(x + side * r * 0.24, r * 2.12, z + r * 0.6, r * 0.13, '#2f4f86', { sides: 8 });
    m.crystal(x, r * 2.6, z, r * 0.26, r * 1.1, ice);
  }
}

/** Le Dormeur de grès: a tall stone in layers with closed eyes; a garden has grown on his head. */
function sandSleeper(m) {
  const LAYERS = ['#e6b478', '#c9824c', '#f0d09a', '#b96c3c', '#dca566'];
  const pillar = (x, y, z) => {
    const side = Math.abs(x);
    /* Hard layers stand out, soft ones have been blown away. */
    const worn = 0.07 * Math.sin(y * 6.2 + 0.5 * Math.sin(x * 2));
    let d = block(x, y, z, 0, 1.05, 0, 1.22, 1.15, 0.92, 0.3);
    d = melt(d, block(x, y, z, 0, 3.05, 0.08, 0.98, 1.15, 0.84, 0.28), 0.14);
    d = melt(d, limb(side, y, z, [1.28, 1.75, 0], [0.95, 0.95, 0.95], 0.34, 0.3), 0.1);
    d = melt(d, limb(side, y, z, [0.95, 0.95, 0.95], [0.1, 1.2, 1.1], 0.29, 0.24), 0.06);
    /* Brow, long nose, lips. */
    d = melt(d, block(x, y, z, 0, 3.52, 0.92, 0.86, 0.17, 0.2, 0.1), 0.06);
    d = melt(d, limb(x, y, z, [0, 3.45, 0.92], [0, 2.66, 1.2], 0.17, 0.27), 0.08);
    d = melt(d, block(x, y, z, 0, 2.3, 0.94, 0.42, 0.09, 0.13, 0.07), 0.05);
    return common(d + worn, -y, 0.04);
  };
  m.body(pillar, [-1.85, -0.05, -1.2], [1.85, 4.45, 1.7], 0.055, LAYERS[0], {
    shade: 0.3,
    rough: 0.95,
    tint: (x, y, z) => LAYERS[Math.floor((y + 0.1 * Math.sin(x * 2 + z)) / 0.36 + 20) % 5],
  });
  for (const side of SIDES)
    m.at(side * 0.48, 3.2, 0.98, { roll: side * 8 }, () =>
      m.box(0, -0.05, 0, 0.46, 0.1, 0.08, '#5b2c1c', { bevel: 0.04 }),
    );
  m.drum(0.42, 4.05, -0.1, 0.2, 0.85, '#5f9a58', { sides: 10 });
  m.ball(0.42, 4.9, -0.1, 0.2, '#6aa85e', { sides: 12 });
  for (const side of SIDES) {
    m.beam([0.42, 4.35, -0.1], [0.42 + side * 0.4, 4.42, -0.1], 0.1, '#5f9a58');
    m.drum(0.42 + side * 0.4, 4.38, -0.1, 0.1, 0.32, '#6aa85e', { sides: 8 });
  }
  m.ball(0.42, 5.1, -0.02, 0.12, '#f27a9c', { sides: 8 });
  for (const [x, z, r] of [
    [-0.5, 0.1, 0.3],
    [-0.15, -0.3, 0.24],
    [-0.7, -0.35, 0.22],
  ])
    m.rock(x, 4.16, z, [r, r * 0.7, r], P.lightLeaf, Math.round(r * 60), { shade: 0.4 });
}

/** Grand-Ressac: a wave that walks on land and breaks over its own face; it has brought a boat along. */
function greatSurf(m) {
  const CURL = [
    [-0.95, 0.9, 1.15],
    [-1.15, 1.9, 0.98],
    [-0.75, 2.9, 0.82],
    [0.1, 3.5, 0.66],
    [0.98, 3.45, 0.5],
    [1.55, 2.9, 0.34],
    [1.6, 2.4, 0.16],
  ];
  const water = (x, y, z) => {
    let d = egg(x, y, z, 0, 0.35, 0, 2.05, 0.62, 1.25);
    CURL.slice(1).forEach(([bx, by, r], i) => {
      const [ax, ay, first] = CURL[i];
      d = melt(d, limb(x, y, z * 0.85, [ax, ay, 0], [bx, by, 0], first, r), 0.3);
    });
    return common(d + 0.03 * Math.sin(y * 9 + x * 4) * Math.sin(z * 5), -y, 0.04);
  };
  /* Foam where the wave bends back, deep blue in its hollow. */
  const tint = (x, y) => {
    const far = Math.hypot(x - 0.25, (y - 2.1) * 0.9);
    if (y > 0.7 && far > 1.72 + 0.09 * Math.sin(9 * Math.atan2(y - 2.1, x))) return '#f4fffd';
    if (Math.sin(far * 9 + 0.6 * Math.sin(y * 3)) > 0.62) return '#7df0e2';
    return y < 0.5 ? '#1488ac' : 1;
  };
  m.body(water, [-2.4, -0.05, -1.6], [2.4, 4.4, 1.6], 0.055, '#1fb4c4', { shade: 0.3, rough: 0.22, tint });
  for (const side of SIDES) {
    m.ball(-0.95 + side * 0.37, 2.2, 1.12, [0.28, 0.34, 0.16], P.white, { sides: 14 });
    m.ball(-0.88 + side * 0.35, 2.16, 1.27, [0.14, 0.19, 0.07], '#123c5c', { sides: 12 });
  }
  m.at(-0.9, 1.62, 1.3, { roll: 180 }, () => m.ring(0, 0, 0, 0.32, 0.08, '#0f5f80', { upright: true, arc: 180 }));
  /* Foam along the crest, its drops, and what boils at its foot. */
  for (const [x, y, z, r] of [
    [1.62, 2.2, 0.1, 0.26],
    [1.36, 2.28, 0.35, 0.2],
    [1.8, 2.55, -0.2, 0.24],
    [1.75, 1.75, 0.15, 0.13],
    [1.5, 1.5, 0.3, 0.09],
    [-1.95, 0.12, 0.55, 0.3],
    [-1.62, 0.08, 0.95, 0.24],
    [-1.2, 0.04, 1.16, 0.34],
    [-0.72, 0.02, 1.26, 0.2],
    [-0.2, 0.02, 1.24, 0.3],
    [0.34, 0, 1.28, 0.18],
    [0.8, 0.04, 1.12, 0.32],
    [1.3, 0.02, 1.06, 0.2],
    [1.62, 0.1, 0.74, 0.34],
    [1.98, 0.08, 0.35, 0.24],
  ])
    m.ball(x, y, z, [r, r * 0.85, r], '#f4fffd', { sides: 12, shade: 0.25 });
  m.at(0.2, 4.14, 0.1, { roll: -10, turn: -12, scale: 1.25 }, () => {
    m.ball(0, 0.08, 0, [0.52, 0.22, 0.24], P.coral, { sides: 14 });
    m.drum(0, 0.15, 0, 0.04, 0.85, P.darkWood, { sides: 6 });
    m.plate(
      [
        [0.06, 0.3],
        [0.5, 0.36],
        [0.06, 0.95],
      ],
      0.06,
      P.white,
      { bevel: 0.02 },
    );
  });
}

/** They face us, a little to the right. */
const facing = (draw, turn, stage = {}) => ({ draw: (m) => m.at(0, 0, 0, { turn }, () => draw(m)), stage });

export const sheets = {
  giants: {
    columns: 4,
    rows: 1,
    cell: 256,
    stage: {
      ...UNIT,
      azimuth: 0,
      elevation: 22,
      reach: 3.8,
      centre: [0, 2.2, 0],
      ground: 0.88,
      width: 5.6,
      outline: 0.006,
    },
    quality: 0.84,
    cells: [
      facing(passBreaker, 26, { width: 5 }),
      facing(snowMother, 14),
      facing(sandSleeper, 24, { width: 5.9 }),
      facing(greatSurf, 10, { width: 6.2 }),
    ],
  },
};
