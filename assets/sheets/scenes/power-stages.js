/** Where a hero shows his power: a round stage before a place of that power, calm where the figure stands. */
import { column, fireBowl } from '../../kit/arena.js';
import { air } from '../../kit/field.js';
import { woodTree } from '../../kit/land.js';
import { bush, tree } from '../../kit/nature.js';
import { country, HEADING, lightning, massif, plume } from '../../kit/panorama.js';
import { BOLT, cross, scaled } from '../../kit/signs.js';
import { cluster, spire } from '../../kit/wonders.js';
import { cloud } from '../../kit/vista.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/**
 * Factors for x that mirror a thing to the left and right; added to a seed, they also make the two
 * sides differ.
 */
const SIDES = [-1, 1];
const near = 8;
/**
 * Builds a new paint at each call, so a glow chosen for one part does not reach another.
 */
const lit = (colour, glow = 0.5) => ({ colour, glow, night: 1.6, rough: 0.2 });

/** The round floor with its ring of light. */
function floor(m, stone, light) {
  // The floor's middle is at z = 3.1 and its radius 3, so it ends just before z = 0. Scenery is
  // set behind that or to the sides, and the figure's place stays clear.
  m.at(0, 0, 3.1, () => {
    // The lower drum ends at 0.14 and the upper starts at 0.08, so they overlap and show a step
    // without a gap.
    m.drum(0, -0.1, 0, 3, 0.24, tone(stone, 0.72), { sides: 48 });
    m.drum(0, 0.08, 0, 2.72, 0.18, stone, { sides: 48 });
    m.ring(0, 0.25, 0, 2.5, 0.05, lit(light, 0.8), { sides: 70 });
    m.ring(0, 0.25, 0, 1.5, 0.03, lit(light, 0.6), { sides: 60 });
    // Twelve marks, 0.7 long and centred 2 from the middle: they span 1.65 to 2.35, between the
    // rings of light at 1.5 and 2.5.
    m.around(0, 0.24, 0, 12, () => m.box(0, 0, 2, 0.05, 0.025, 0.7, lit(light, 0.4), { bevel: 0 }), 15);
  });
}

function wave(m) {
  country(m, ['#f0c27c', '#dca25c'], { near, lift: 0.8 });
  floor(m, '#e8cfa4', '#ffc453');
  /* A gong, and its sound as rings of gold. */
  m.at(0, 0, -4.6, () => {
    for (const side of SIDES) {
      // The column is 4.6 high; the ball of radius 0.3 at 4.9 rests on its top.
      column(m, side * 2.1, 0, 4.6, '#f0dcb4', { r: 0.24 });
      m.ball(side * 2.1, 4.9, 0, 0.3, P.gold);
    }
    m.beam([-2.3, 4.4, 0], [2.3, 4.4, 0], 0.13, P.darkWood);
    // The pitch of 90 stands the gong up. Its local height then points towards us, so drum, raised
    // disc and boss come forward one after another.
    m.at(0, 2.4, 0, { pitch: 90 }, () => {
      m.drum(0, -0.12, 0, 1.5, 0.2, P.gold, { sides: 44 });
      m.drum(0, 0.06, 0, 1.05, 0.08, tone(P.gold, 1.2), { sides: 40 });
      m.dome(0, 0.12, 0, 0.4, 0.2, P.copper);
    });
  });
  // All rings share the gong's height of 2.4. They grow as they recede and dim as they grow: the
  // glow is 0.85 at radius 2.5 and 0.52 at 5.8.
  for (const [r, z] of [
    [2.5, -5.4],
    [3.5, -5.8],
    [4.6, -6.2],
    [5.8, -6.6],
  ])
    m.at(0, 2.4, z, () => m.ring(0, 0, 0, r, 0.07, lit('#ffd878', 1.1 - r * 0.1), { upright: true, sides: 80 }));
  // Columns lower than 3 are drawn broken: the front pair is, while those of 3.2 and 3 stand
  // whole.
  for (const [x, z, h] of [
    [-5.2, -2.6, 2.2],
    [5.2, -2.6, 1.6],
    [-6.4, -5, 3.2],
    [6.6, -5.4, 3],
  ])
    column(m, x, z, h, '#e8cc9c', { r: 0.3, broken: h < 3 });
}

function shield(m) {
  country(m, ['#9fb4d0', '#8aa0c4'], { near, lift: 0.3 });
  massif(m, -24, -54, 26, 14, { rock: '#7f94bc', seed: 3 });
  massif(m, 24, -54, 26, 14, { rock: '#7f94bc', seed: 7 });
  floor(m, '#c8d6ea', '#72ddff');
  /* A wall of light, cell by cell. */
  const hexagon = (r) =>
    Array.from({ length: 6 }, (_, i) => [Math.sin((i * Math.PI) / 3) * r, Math.cos((i * Math.PI) / 3) * r]);
  // Nine places per row, thinned by the test below to 9, 8, 7, 6 and 5 cells, so the wall tapers
  // upwards.
  for (let row = 0; row < 5; row++)
    for (let i = -4; i <= 4; i++) {
      // Odd rows shift by half a cell, 0.61, so the hexagons interlock. The row height of 1.06 is
      // close to 1.22 * 0.87, as that pattern asks.
      const u = (i + (row % 2) / 2) * 1.22;
      // Treats u as a length along a circle of radius 5. The last cell of the lowest row has u =
      // 4.88, an angle of 0.98 or about 56 degrees.
      const a = u / 5;
      const y = 0.75 + row * 1.06;
      if (Math.abs(u) > 5.2 - row * 0.45) continue;
      // The wall curves round the stage: its middle is at z = -5.5, and the cell at 56 degrees
      // comes forward to about -3.7. Turning by the negative angle keeps the cells facing inwards.
      m.at(Math.sin(a) * 5, y, -1.5 - Math.cos(a) * 4, { turn: (-a * 180) / Math.PI }, () => {
        m.plate(hexagon(0.66), 0.08, { colour: '#a8f0ff', glass: true, opacity: 0.34, rough: 0.1 }, { bevel: 0.01 });
        // The hole of 0.62 is smaller than the pane of 0.66, so the glowing rim covers the pane's
        // edge.
        m.plate(hexagon(0.68), 0.05, lit('#7fe4ff', 0.9), { bevel: 0.01, holes: [hexagon(0.62)] });
      });
    }
  for (const side of SIDES) {
    m.drum(side * 5.1, 0, -2.4, 0.85, 3.2, '#b4c4dc', { sides: 8, top: 0.7 });
    m.drum(side * 5.1, 3.1, -2.4, 0.9, 0.2, P.gold, { sides: 8 });
    // The crystal stands at 3.3, where the gold cap ends: 3.1 + 0.2.
    m.crystal(side * 5.1, 3.3, -2.4, 0.42, 1.5, lit('#72ddff', 0.6));
  }
}

function heal(m) {
  country(m, ['#7db062', '#62994f'], { near, lift: 0.5 });
  floor(m, '#eef6e4', '#6bffc2');
  for (let i = 0; i < 26; i++) {
    // The trees leave a gap of 2.6 on either side of the middle, where the old tree shows. Their
    // places come from remainders of i, without random numbers.
    const x = (i % 2 ? 1 : -1) * (2.6 + (i % 7) * 0.9);
    woodTree(m, x, 0, -8 - (i % 5) * 1.6, 2.6, i);
  }
  /* The spring under the old tree. */
  m.at(0, 0, -5, () => {
    m.drum(0, 0, 0.6, 2.3, 0.34, '#e4ecdc', { sides: 36 });
    // The water reaches 0.36, slightly above the basin's 0.34, and its smaller radius leaves a
    // stone edge of 0.3.
    m.drum(0, 0.28, 0.6, 2, 0.08, lit('#6fe8d0', 0.3), { sides: 36 });
    m.lathe(
      0,
      0.2,
      -0.4,
      [
        [0.85, 0],
        [0.46, 0.6],
        [0.4, 2],
        [0.7, 3],
      ],
      '#8a6a4c',
      { sides: 11 },
    );
    for (const [x, y, z, r, paint] of [
      [0, 3.9, -0.4, 1.6, '#5fd09a'],
      [1.5, 3.4, -0.2, 1.1, '#7fe0a8'],
      [-1.5, 3.4, -0.2, 1.15, '#4fbf8a'],
      [0.1, 4.8, -0.5, 1.1, '#9af0bc'],
    ])
      m.rock(x, y, z, [r, r * 0.78, r], paint, Math.round(r * 9), { lumps: 2, jagged: 0.18, shade: 0.36, glow: 0.08 });
    // The cross is at z = 0.2, in front of the trunk, whose middle lies at -0.4.
    m.at(0, 1.7, 0.2, () => cross(m, 0.9, lit('#b4ffe0', 0.6), 0.2));
  });
  const next = random(8);
  for (let i = 0; i < 46; i++) {
    const side = i % 2 ? 1 : -1;
    // With x at 3.1 or more, flowers and bushes stay off the floor of radius 3.
    const [x, z] = [side * (3.1 + next() * 3.4), -3.4 + next() * 7];
    if (i % 3) m.ball(x, 0.22, z, 0.12, ['#ffd36a', '#ff8a9a', '#ffffff', '#b8a0ff'][i % 4], { sides: 9 });
    else bush(m, x, 0, z, 0.3 + next() * 0.16, i % 2 ? P.leaf : P.lightLeaf, i);
  }
  for (let i = 0; i < 22; i++)
    m.ball((next() * 2 - 1) * 5, 0.6 + next() * 4, -3 + next() * 3, 0.05, lit('#d4ffea', 1), { sides: 7 });
  for (const side of SIDES) tree(m, side * 5.6, 0, -3, 2.8, '#58b078', 5);
}

function strike(m) {
  country(m, ['#7468a8', '#5f5592'], { near, lift: 0.6 });
  // Both massifs have the same paints and differ in seed and slightly in size, so they do not look
  // like mirror images.
  massif(m, -24, -54, 26, 14, { rock: '#5f548c', snow: null, foot: '#5a5088', seed: 4 });
  massif(m, 24, -54, 26, 15, { rock: '#5f548c', snow: null, foot: '#5a5088', seed: 9 });
  floor(m, '#b4a8d8', '#bdacff');
  const violet = lit('#b08cff', 0.35);
  for (const side of SIDES) {
    spire(m, side * 3.4, 0, -5, 0.5, 3, violet);
    cluster(m, side * 5.2, 0, -3, 1.3, violet, 3 + side);
    cluster(m, side * 4.6, 0, 0.4, 0.7, violet, 7 + side);
    lightning(m, side * 3.4, 8.6, -5.4, 0.7, 5 + side, '#f0e0ff');
  }
  /* The sign of the blow, in stone and light. */
  m.at(0, 2.9, -6.4, () => {
    // The disc has a radius of 2.2 around a height of 2.9, so its lower edge at about 0.7 sinks
    // into the pedestal, which is 1.1 high.
    m.at(0, 0, -0.1, { pitch: 90 }, () => m.drum(0, -0.2, 0, 2.2, 0.3, '#6a5f9c', { sides: 8 }));
    m.ring(0, 0, 0.14, 2.05, 0.08, P.gold, { upright: true, sides: 60 });
    m.plate(scaled(BOLT, 1.5), 0.4, lit('#e4d4ff', 0.7), { bevel: 0.08 });
  });
  m.drum(0, 0, -6.6, 1, 1.1, '#6a5f9c', { sides: 8 });
}

function fury(m) {
  country(m, ['#5f4a50', '#4a3a44'], { near, lift: 0.6 });
  m.at(0, -0.5, -26, () => {
    // Pairs of radius and height from foot to crater. The last point drops from the rim at 10.4 to
    // 9.6 in the middle, which hollows the top; the glowing drum below fills it up to 10.2.
    m.lathe(
      0,
      0,
      0,
      [
        [13, 0],
        [7.6, 4.6],
        [3.6, 8.6],
        [1.9, 10.4],
        [0, 9.6],
      ],
      '#5a4048',
      { sides: 13, rough: 1 },
    );
    m.drum(0, 9.8, 0, 1.6, 0.4, lit('#ff7a2a', 1), { sides: 14 });
    // Points of the lava stream, falling 1.1 and coming 1.2 nearer per step while the sine sways
    // them. Each beam ends where the next begins, so the stream is unbroken.
    const at = (i) => [0.6 * Math.sin(i * 1.2), 10.2 - i * 1.1, 2 + i * 1.2];
    for (let i = 0; i < 8; i++) m.beam(at(i), at(i + 1), 0.6, lit('#ff6a1e', 0.9), { sides: 9 });
  });
  // Drawn outside the mountain's frame, which is lowered by 0.5: the rim is at 9.9 here, and the
  // smoke starts half a unit above it.
  plume(m, 0.4, 10.4, -26, 1.6, '#7a5a60', { count: 7 });
  floor(m, '#8a6a64', '#ff8a65');
  const next = random(6);
  for (let i = 0; i < 22; i++) {
    const side = i % 2 ? 1 : -1;
    const [x, z, r] = [side * (3.2 + next() * 4), -8 + next() * 9, 0.4 + next() * 0.8];
    m.rock(x, 0, z, [r, r * (1 + next()), r], tone('#5d464e', 0.9 + 0.2 * next()), i, { lumps: 1 });
    // A third of the rocks get a flat pool of lava, moved by r towards the middle so that it shows
    // beside the rock.
    if (i % 3 === 0)
      m.ball(x - side * r, 0.02, z + r * 0.8, [r * 0.9, 0.06, r * 0.5], lit('#ff7a22', 0.9), { sides: 14 });
  }
  for (const side of SIDES) {
    fireBowl(m, side * 2.7, -1.4, { h: 1.5, size: 1.7, stone: '#4a3a42' });
    fireBowl(m, side * 4.4, -4.4, { h: 1.8, size: 1.9, stone: '#4a3a42' });
  }
}

function haste(m) {
  floor(m, '#eef4fa', '#a7edff');
  // There is no country here: the floor floats. This rock widens upwards and ends at -3.2 + 3.1 =
  // -0.1, exactly where the floor's lower drum begins.
  m.lathe(
    0,
    -3.2,
    3.1,
    [
      [0.2, 0],
      [1, 1],
      [2.5, 2.6],
      [2.9, 3.1],
    ],
    '#c4b8b0',
    { sides: 14 },
  );
  const next = random(4);
  for (let i = 0; i < 34; i++) {
    const z = -3 - i * 1.5;
    // As z falls from -3 to -52.5 the possible spread grows from 8.5 to about 33 each way, and the
    // clouds get larger, so the sea of clouds fills the widening view.
    cloud(m, (next() * 2 - 1) * (7 - z * 0.5), -2.8 - next() * 0.9, z, 1.7 + next() * 1.6 + i * 0.06, '#eef6ff');
  }
  for (const [x, z] of [
    [-5, 2],
    [5.2, 1.6],
    [-4.6, 5.4],
    [4.8, 5.6],
  ])
    cloud(m, x, -1.8, z, 1.1, '#eef6ff');
  /* Wheels that turn in the wind, and rings to fly through. */
  for (const [x, y, z, size] of [
    [-4.3, 0.6, -6, 1.3],
    [4.5, 1.2, -8, 1.4],
  ])
    m.at(x, y, z, { scale: size }, () => {
      m.ball(0, -0.7, 0, [1.3, 0.6, 1], '#a8c878', { sides: 20 });
      // The underside of the island, widest at -0.7, the height at which the green top is centred.
      m.lathe(
        0,
        -2.4,
        0,
        [
          [0.1, 0],
          [0.9, 1.2],
          [1.26, 1.7],
        ],
        '#b8a498',
        { sides: 12 },
      );
      m.drum(0, -0.3, 0, 0.4, 2.4, P.ivory, { top: 0.26, sides: 14 });
      m.cone(0, 2.1, 0, 0.42, 0.5, P.teal, { sides: 12 });
      // At 0.34 the wheel turns clear of the tower, whose radius is about 0.28 at this height.
      m.at(0, 1.8, 0.34, { roll: 20 }, () => {
        for (let i = 0; i < 4; i++)
          m.at(0, 0, 0, { roll: i * 90 }, () =>
            m.box(0.12, 0.2, 0, 0.38, 1.5, 0.06, i % 2 ? P.white : P.coral, { bevel: 0.02 }),
          );
        m.ball(0, 0, 0.05, 0.13, P.gold);
      });
    });
  for (const [r, z, y] of [
    [1.7, -8, 2.9],
    [2, -13, 3.6],
    [2.3, -19, 4.5],
  ])
    m.at(0, y, z, () => {
      // Gold ring and light share one centre; at 0.86 of the radius the light lies just within the
      // gold.
      m.ring(0, 0, 0, r, 0.16, P.gold, { upright: true, sides: 60 });
      m.ring(0, 0, 0, r * 0.86, 0.06, lit('#a7edff', 1), { upright: true, sides: 60 });
    });
  for (let i = 0; i < 26; i++) {
    const [x, y, z] = [(next() * 2 - 1) * 6, 0.8 + next() * 5, -6 + next() * 5];
    // Streaks of wind 1 to 2.6 long, rising by 0.1 and thinning from 0.025 to 0.004.
    m.beam([x, y, z], [x + 1 + next() * 1.6, y + 0.1, z], 0.025, lit('#ffffff', 0.9), { end: 0.004, sides: 5 });
  }
}

const view = (draw, retouch, stage = {}) => ({ draw, retouch, stage });
/**
 * The result is wrapped in an object with the key haze, so it can serve as a whole stage or be
 * spread among other settings.
 */
const haze = (colour, from = 16, to = 80) => ({ haze: { colour, from, to } });

/**
 * The lens given here replaces the one from HEADING as a whole, since spreading does not merge
 * nested objects. In the first five cells the sky's last colour stop is 0.44, the same as the
 * lens's horizon; haste has no land, so its sky runs on to 1.
 */
export const sheets = {
  'power-stages': {
    columns: 3,
    rows: 2,
    cell: 512,
    quality: 0.77,
    stage: { ...HEADING, lens: { height: 2.7, back: 12, focal: 1.02, horizon: 0.44 } },
    cells: [
      view(
        wave,
        air(
          [
            [0, '#e08a4a'],
            [0.44, '#ffe6a8'],
          ],
          { sun: [0.5, 0.3, 0.14, '#fff0b0'], wisps: '#fff0c8' },
        ),
        haze('#f8d08c'),
      ),
      view(
        shield,
        air(
          [
            [0, '#2f6fc0'],
            [0.44, '#c4ecf8'],
          ],
          {
            clouds: [
              [0.2, 0.2, 0.3],
              [0.84, 0.26, 0.3],
            ],
          },
        ),
        haze('#bcdcf0'),
      ),
      view(
        heal,
        air(
          [
            [0, '#4fb8b0'],
            [0.44, '#e4fbd8'],
          ],
          { clouds: [[0.2, 0.18, 0.26]] },
        ),
        haze('#b8ecc8', 12, 60),
      ),
      view(
        strike,
        air(
          [
            [0, '#241c58'],
            [0.44, '#a07ad0'],
          ],
          { stars: 70, wisps: '#b49ae8' },
        ),
        { ...haze('#7f68b4'), sun: '#d8ccff', sunStrength: 2.5, skyTop: '#8f84e0', night: 0.5, glow: 0.8 },
      ),
      view(
        fury,
        air(
          [
            [0, '#3f2438'],
            [0.26, '#a83f3a'],
            [0.44, '#ff9a54'],
          ],
          { wisps: '#ff9a70' },
        ),
        { ...haze('#b8584a'), sun: '#ffb088', sunStrength: 2.6, skyTop: '#b08090', night: 0.5, glow: 0.9 },
      ),
      view(
        haste,
        air(
          [
            [0, '#2f8ce0'],
            [0.5, '#d8f2fa'],
            [1, '#f4fbff'],
          ],
          { sun: [0.22, 0.16, 0.04, '#fff8d8'], clouds: [[0.8, 0.16, 0.3]] },
        ),
        { ...haze('#d4eefa', 16, 70), contour: 0.16, sun: '#fff4dc' },
      ),
    ],
  },
};
