/** What grows between the settlements of the map: a column for each kind of land, rows of large, middle and small plants. */
import { palm, tree } from '../../kit/nature.js';
import { tone, P } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

const SNOW = '#f1f5fb';
const CACTUS = '#4f9a58';

/**
 * The turn is taken from the position, x times 90 degrees, so the two firs of the first cell stand
 * at -9 and about 56 degrees and don't look like copies.
 */
function fir(m, x, z, size) {
  m.at(x, 0, z, { scale: size, turn: x * 90 }, () => {
    m.drum(0, 0, 0, 0.1, 0.3, P.darkWood, { sides: 7 });
    for (const [up, r, h] of [
      [0.2, 0.5, 0.62],
      [0.55, 0.4, 0.56],
      [0.9, 0.29, 0.5],
    ]) {
      m.cone(0, up, 0, r, h, '#3f7f78', { shade: 0.35 });
      // The snow starts 38 percent up the green cone and is 66 percent as high, so it ends at 1.04
      // of the height and covers the green tip. At that level the green has narrowed to 0.62 of r,
      // so a snow radius of 0.68 stays outside it.
      m.cone(0, up + h * 0.38, 0, r * 0.68, h * 0.66, SNOW, { shade: 0.15 });
    }
  });
}

/**
 * Each entry of arms is a side (-1 or 1), the height where the arm leaves the trunk, and the
 * length of its upright part.
 */
function cactus(m, x, z, size, arms) {
  const green = { sides: 9, shade: 0.35 };
  m.at(x, 0, z, { scale: size, turn: 45 }, () => {
    m.drum(0, 0, 0, 0.17, 1.35, CACTUS, { ...green, top: 0.15 });
    m.dome(0, 1.33, 0, 0.15, 0.14, CACTUS);
    for (const [side, up, h] of arms) {
      m.beam([0, up, 0], [side * 0.38, up + 0.05, 0], 0.1, CACTUS, green);
      m.drum(side * 0.38, up, 0, 0.1, h, tone(CACTUS, 1.1), green);
      // The cap sits 0.01 below the end of the arm so that no gap shows between them.
      m.dome(side * 0.38, up + h - 0.01, 0, 0.1, 0.1, tone(CACTUS, 1.1));
    }
    m.ball(0, 1.5, 0, 0.09, '#ff8aa0', { sides: 9 });
  });
}

/**
 * Pass null as blossom for a plain shrub. The four lumps take seed to seed + 3 and grow lighter
 * from 0.92 to 1.13 of the paint.
 */
function shrub(m, paint, blossom, seed) {
  for (const [i, [x, y, z, r]] of [
    [0, 0.32, 0, 0.42],
    [0.4, 0.24, 0.1, 0.3],
    [-0.34, 0.24, 0.2, 0.3],
    [0.12, 0.2, 0.34, 0.26],
  ].entries())
    m.rock(x, y, z, [r, r * 0.86, r], tone(paint, 0.92 + i * 0.07), seed + i, { jagged: 0.2, shade: 0.4 });
  if (blossom)
    for (let i = 0; i < 9; i++) {
      // Steps of 2.4 radians, close to the golden angle, keep the blossoms from lining up. While r
      // grows from 0.14 to 0.5, the height falls from about 0.64 to 0.45, which follows the round
      // top of the shrub.
      const a = i * 2.4;
      const r = 0.14 + 0.045 * i;
      m.ball(Math.sin(a) * r, 0.72 - r * 0.55, Math.cos(a) * r + 0.1, 0.07, blossom, { sides: 9 });
    }
}

/** Long leaves that bend outwards. */
function blades(m, count, h, paint, tip) {
  m.around(0, 0, 0, count, (i) => {
    // Heights repeat in threes: 0.8, 1 and 1.2 times h. The upper beam starts at 0.68 of this,
    // just below the end of the lower one at 0.7, so the bend stays closed.
    const tall = h * (0.8 + 0.2 * (i % 3));
    m.beam([0, 0, 0.06], [0, tall * 0.7, 0.18], 0.05, tone(paint, 0.9 + (i % 3) * 0.1), { end: 0.04, sides: 5 });
    m.beam([0, tall * 0.68, 0.18], [0, tall, 0.34], 0.04, tone(paint, 1.1), { end: 0.008, sides: 5 });
    if (tip && i % 2) m.ball(0, tall, 0.32, 0.075, tip, { sides: 9 });
  });
}

/**
 * The order counts: cells fill the sheet row by row, four to a row, and the index also picks the
 * stage width.
 */
const CELLS = [
  (m) => {
    fir(m, -0.1, -0.1, 1.2);
    fir(m, 0.62, 0.1, 0.72);
  },
  (m) => {
    cactus(m, 0, 0, 1.15, [
      [1, 0.5, 0.55],
      [-1, 0.72, 0.42],
    ]);
    m.rock(0.52, 0.08, 0.32, [0.26, 0.2, 0.22], '#c47a4c', 4, { lumps: 0 });
  },
  (m) => {
    palm(m, 0, 0, 0, 1.5);
    palm(m, 0.5, 0, 0.2, 1);
    m.rock(-0.22, 0.06, 0.3, [0.22, 0.16, 0.2], P.stone, 3, { lumps: 0 });
  },
  (m) => {
    tree(m, 0, 0, 0, 1.5, P.leaf, 2);
    tree(m, 0.72, 0, 0.2, 0.85, P.lightLeaf, 5);
  },
  (m) => {
    fir(m, -0.05, -0.1, 0.85);
    m.rock(0.5, 0.14, 0, [0.32, 0.26, 0.3], '#9fb0c8', 4, { lumps: 0 });
    m.rock(0.5, 0.32, 0, [0.25, 0.1, 0.23], SNOW, 6, { lumps: 0 });
  },
  (m) => {
    m.rock(-0.12, 0.3, -0.1, [0.55, 0.48, 0.46], '#c87c4c', 3, { lumps: 1 });
    m.rock(0.42, 0.18, 0.22, [0.34, 0.28, 0.3], '#d89460', 6, { lumps: 1 });
    m.at(0.1, 0, 0.5, { scale: 0.6 }, () => blades(m, 9, 0.7, '#8fae58'));
  },
  (m) => {
    shrub(m, '#4fa060', '#ff9a7a', 5);
    m.at(-0.5, 0, 0.35, { scale: 0.8 }, () => blades(m, 7, 0.7, '#5fae58'));
  },
  (m) => shrub(m, P.leaf, null, 2),
  (m) => {
    m.rock(0, 0.08, 0, [0.42, 0.16, 0.38], SNOW, 2, { lumps: 1 });
    for (const [x, z, h] of [
      [0, 0, 0.75],
      [0.24, 0.1, 0.5],
      [-0.2, 0.12, 0.42],
    ])
      m.crystal(x, 0.05, z, 0.12, h, { colour: '#a6def6', glow: 0.12, rough: 0.2 });
  },
  (m) => {
    for (const [x, z, r] of [
      [0, 0, 0.36],
      [0.42, 0.16, 0.24],
    ]) {
      m.ball(x, r * 0.85, z, [r, r * 0.95, r], CACTUS, { sides: 14, shade: 0.4 });
      for (const up of [0.5, 0.95, 1.4])
        m.around(
          x,
          0,
          z,
          9,
          () => m.ball(0, r * up, r * (up === 0.95 ? 1 : 0.88), 0.035, tone(P.lightLeaf, 1.4), { sides: 6 }),
          up * 40,
        );
      // The body is centred at 0.85 r and reaches 0.95 r upwards, so its top is at 1.8 r and the
      // flower sits right on it.
      m.ball(x, r * 1.82, z, r * 0.3, '#ff7f9c', { sides: 10 });
    }
  },
  (m) => blades(m, 11, 0.95, '#5fae50', '#ff9a5a'),
  (m) => {
    blades(m, 8, 0.6, P.lightLeaf);
    for (const [x, z, paint] of [
      [0.3, 0.16, '#ffd36a'],
      [-0.16, 0.3, P.white],
      [0.12, 0.34, '#ff8f8a'],
      [0.36, -0.12, '#ffd36a'],
    ]) {
      m.drum(x, 0, z, 0.025, 0.4, P.leaf, { sides: 5, bevel: 0 });
      m.ball(x, 0.44, z, [0.13, 0.08, 0.13], paint, { sides: 9 });
      m.ball(x, 0.5, z, 0.05, P.gold, { sides: 7 });
    }
  },
];

/* Every reader cuts this sheet at other pixels; these boxes serve all of them. */
const COLUMNS = [
  [2, 358],
  [366, 342],
  [726, 336],
  [1088, 358],
];
/**
 * Top edge and height in pixels, then the stage width for the drawings of that row.
 */
const ROWS = [
  [2, 358, 2.3],
  [422, 300, 2.05],
  [742, 342, 1.5],
];

/**
 * Places and cells must run in the same order. Cell 5, for example, gets the second row and second
 * column, the box [366, 422, 342, 300], and a stage width of 2.05.
 */
export const sheets = {
  wilds: {
    columns: 4,
    rows: 3,
    size: [1448, 1086],
    places: ROWS.flatMap(([y, height]) => COLUMNS.map(([x, width]) => [x, y, width, height])),
    stage: { ...DAY, ground: 0.76, reach: 2.4, centre: [0, 0.8, 0], contour: 0.75, shadowMap: 512 },
    cells: CELLS.map((draw, i) => ({ draw, stage: { width: ROWS[Math.floor(i / 4)][2] } })),
  },
};
