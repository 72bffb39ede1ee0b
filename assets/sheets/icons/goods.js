/** What the workshop makes, and the signs of the constellations. */
import { roomy, star } from '../../kit/emblems.js';
import { cog } from '../../kit/things.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Models the workshop's goods and three constellations, and lists them in two sheets that share
 * their cell settings. The goods are functions that draw on the modeller m when called. The
 * constellations come from one maker, which takes a sky colour, stars and links and returns such a
 * function. Solids are layered along the line of sight throughout: a part laid on another starts
 * at or below its surface and ends in front of it, so depths must be changed together.
 */
function alloy(m) {
  const bar = (x, y, paint) =>
    m.at(x, y, 0, { pitch: 90 }, () => {
      m.drum(0, -1, 0, 0.5, 2, { colour: paint, metal: 0.3, rough: 0.3 }, { sides: 6, bevel: 0.08 });
      m.drum(0, 0.98, 0, 0.28, 0.05, tone(paint, 1.3), { sides: 6, bevel: 0.01 });
    });
  m.at(0, -0.1, 0, { turn: -34, pitch: 8, scale: 0.92 }, () => {
    // The centres form a nearly even triangle, 1.04 apart below and about 1.01 up to the top bar,
    // so bars of radius 0.5 stack without running into each other.
    bar(-0.52, -0.45, '#6f8fb8');
    bar(0.52, -0.45, '#88a6cc');
    bar(0, 0.42, '#e29a58');
  });
}

function fabric(m) {
  m.at(0, 0.1, 0, { turn: -12, roll: 6 }, () => {
    // The roll of -90 lays the drums along x, from -1.1 to 1.1. The wooden core starts 0.14
    // earlier and is 0.28 longer, so it sticks out equally at both ends.
    m.at(-1.1, 0.28, 0, { roll: -90 }, () => {
      m.drum(0, 0, 0, 0.62, 2.2, P.coral, { sides: 30, bevel: 0.06 });
      m.drum(0, -0.14, 0, 0.2, 2.48, P.wood, { sides: 14 });
    });
    /* The loose end hangs down in front. */
    for (let i = 0; i < 5; i++)
      m.box(
        0,
        0.18 - (i + 1) * 0.27,
        0.58 + 0.05 * Math.sin(i * 1.8),
        2.1,
        0.3,
        0.1,
        i === 3 ? '#ffd98a' : tone(P.coral, 1.08),
        {
          bevel: 0.03,
          shade: 0.05,
        },
      );
    for (let i = 0; i < 9; i++) m.box(-0.92 + i * 0.23, -1.32, 0.56, 0.1, 0.2, 0.07, '#ffd98a', { bevel: 0.02 });
  });
}

function cell(m) {
  m.at(0, -1.16, 0, { roll: 8 }, () => {
    // Every part of the stack starts 0.02 below the top of the last: the base ends at 0.42 and the
    // tube starts at 0.4.
    m.drum(0, 0, 0, 0.72, 0.42, P.navy, { sides: 30, bevel: 0.08 });
    m.drum(0, 0.4, 0, 0.62, 1.2, '#35d6e6', { sides: 30, glow: 0.25, rough: 0.2 });
    m.drum(0, 1.58, 0, 0.72, 0.4, P.navy, { sides: 30, bevel: 0.08 });
    m.drum(0, 1.96, 0, 0.3, 0.24, P.gold, { sides: 18, bevel: 0.05 });
    for (const y of [0.4, 1.56]) m.ring(0, y, 0, 0.7, 0.06, P.gold, { sides: 36 });
    m.at(0.1, 0.99, 0.66, { turn: 12 }, () =>
      m.plate(
        [
          [0.12, 0.5],
          [-0.3, -0.08],
          [-0.03, -0.08],
          [-0.13, -0.5],
          [0.3, 0.1],
          [0.04, 0.1],
        ],
        0.1,
        '#fff6c0',
        { bevel: 0.02, glow: 0.5 },
      ),
    );
  });
}

function stopwatch(m) {
  m.at(0, -0.2, 0, { roll: -10 }, () => {
    m.at(0, 0, -0.18, { pitch: 90 }, () => m.drum(0, 0, 0, 1.02, 0.36, P.gold, { sides: 40, bevel: 0.1 }));
    m.at(0, 0, 0.14, { pitch: 90 }, () => m.drum(0, 0, 0, 0.8, 0.07, '#fdf6e2', { sides: 36, bevel: 0.01 }));
    /* A quarter of the dial is still in reserve. */
    const slice = Array.from({ length: 13 }, (_, i) => [
      Math.sin((i / 12) * 2.1) * 0.68,
      Math.cos((i / 12) * 2.1) * 0.68,
    ]);
    // The arc starts at the top and runs clockwise through 2.1 radians, about 120 degrees; the
    // centre point in front of it makes it a wedge.
    m.at(0, 0, 0.24, () => m.plate([[0, 0], ...slice], 0.05, '#3fb8ee', { bevel: 0.01, glow: 0.1 }));
    // The hands lie along the wedge's two edges, so -120 has to follow the arc's 2.1 radians.
    for (const roll of [0, -120])
      m.at(0, 0, 0.3, { roll }, () => m.box(0, -0.06, 0, 0.12, 0.72, 0.07, P.navy, { bevel: 0.03 }));
    m.ball(0, 0, 0.33, 0.13, P.coral);
    m.drum(0, 1, 0, 0.16, 0.22, P.gold, { sides: 14 });
    m.drum(0, 1.18, 0, 0.27, 0.2, P.coral, { sides: 18, bevel: 0.05 });
    m.at(0.68, 0.74, 0, { roll: -42 }, () => m.drum(0, 0, 0, 0.13, 0.3, P.gold, { sides: 12 }));
  });
}

function droneParts(m) {
  m.at(-0.12, 0.3, 0, { pitch: 52, roll: -6 }, () => {
    m.ring(0, 0, 0, 1.06, 0.07, P.navy, { sides: 44 });
    // A plate stands upright, so the pitch of 90 lays each blade flat in the rotor's plane. The
    // far corner lies about 1.01 from the hub, inside the ring at 1.06.
    m.around(0, 0.06, 0, 3, () =>
      m.at(0, 0, 0, { pitch: 90, turn: 12 }, () =>
        m.plate(
          [
            [-0.08, 0.1],
            [0.12, 0.1],
            [0.36, 0.6],
            [0.24, 0.98],
            [-0.12, 0.94],
          ],
          0.09,
          P.coral,
          { bevel: 0.03 },
        ),
      ),
    );
    m.drum(0, -0.12, 0, 0.24, 0.34, P.gold, { sides: 18, bevel: 0.06 });
  });
  cog(m, 0.78, -0.72, 0.4, 0.52, P.steel, { teeth: 8, thick: 0.26 });
  m.at(-0.55, -0.88, 0.4, { roll: 12 }, () => {
    m.box(0, -0.26, 0, 0.86, 0.52, 0.16, '#2f7a5a', { bevel: 0.04 });
    m.box(0, -0.13, 0.08, 0.34, 0.26, 0.1, P.dark, { bevel: 0.02 });
    for (const x of [-0.32, 0.32]) m.box(x, -0.15, 0.08, 0.08, 0.3, 0.06, P.gold, { bevel: 0.01 });
  });
}

function ticket(m) {
  // Gives seven points on a half circle of radius 0.2, turning anticlockwise from the given angle.
  const bite = (x, from) =>
    Array.from({ length: 7 }, (_, i) => {
      const a = from + (i / 6) * Math.PI;
      return [x + Math.cos(a) * 0.2, Math.sin(a) * 0.2];
    });
  // The outline runs anticlockwise. Each half circle bulges outwards and is then mirrored about
  // its own edge to cut inwards: on the right, x 1.4 becomes 2.4 - 1.4 = 1. Its y order already
  // matches the outline's direction, so the edge does not cross itself.
  const card = [
    [-1.2, -0.66],
    [1.2, -0.66],
    ...bite(1.2, -Math.PI / 2).map(([x, y]) => [2.4 - x, y]),
    [1.2, 0.66],
    [-1.2, 0.66],
    ...bite(-1.2, Math.PI / 2).map(([x, y]) => [-2.4 - x, y]),
  ];
  m.at(0.08, 0.22, -0.2, { roll: 24 }, () => m.plate(card, 0.14, '#e0853a', { bevel: 0.03 }));
  m.at(0, -0.1, 0.1, { roll: 8 }, () => {
    m.plate(card, 0.16, '#ffcf4a', { bevel: 0.04 });
    m.at(-0.16, 0, 0.12, () => m.plate(star(5, 0.46, 0.21), 0.1, P.coral, { bevel: 0.03 }));
    for (let i = 0; i < 5; i++) m.box(0.6, -0.52 + i * 0.23, 0.09, 0.07, 0.12, 0.04, '#b86a20', { bevel: 0.01 });
  });
}

function manual(m) {
  m.at(0, 0, 0, { turn: -26, roll: -5 }, () => {
    m.box(0.04, -1, 0, 1.5, 2, 0.5, '#fbf2dc', { bevel: 0.04 });
    // The covers overlap the pages by 0.02 in depth and stand 0.08 beyond them above and below.
    for (const z of [-0.3, 0.3]) m.box(0, -1.08, z, 1.7, 2.16, 0.14, P.violet, { bevel: 0.05 });
    m.box(-0.8, -1.08, 0, 0.18, 2.16, 0.72, tone(P.violet, 0.72), { bevel: 0.06 });
    cog(m, 0.06, 0.18, 0.44, 0.52, P.gold, { teeth: 9, thick: 0.14 });
    m.box(0.06, -0.78, 0.38, 0.9, 0.16, 0.08, '#f6e8c0', { bevel: 0.03 });
  });
}

/** Stars on a night sky, joined by lines; `links` are pairs of their numbers. */
const constellation = (night, stars, links) => (m) => {
  m.at(0, 0, -0.2, { pitch: 90 }, () => m.drum(0, 0, 0, 1.24, 0.28, P.gold, { sides: 44, bevel: 0.09 }));
  m.at(0, 0, 0.04, { pitch: 90 }, () => m.drum(0, 0, 0, 1.04, 0.08, night, { sides: 40, bevel: 0.01 }));
  // A star's optional third value is its size, so slice drops it and 0.18 becomes the depth,
  // between the sky's face at 0.12 and the stars at 0.24. Links count from 0, and a number outside
  // the list throws when the cell is drawn.
  for (const [a, b] of links)
    m.beam([...stars[a].slice(0, 2), 0.18], [...stars[b].slice(0, 2), 0.18], 0.055, '#a8dcff', { glow: 0.4 });
  // A star without a size gets 0.15 and so an outer radius of 0.255; the 0.21 given to one star in
  // each figure makes it 0.357.
  for (const [x, y, r = 0.15] of stars)
    m.at(x, y, 0.24, () => m.plate(star(4, r * 1.7, r * 0.75), 0.1, '#fff4c4', { bevel: 0.02, glow: 0.6 }));
};

/* An ear of corn. */
const harvest = constellation(
  '#1f5a52',
  [
    [0, -0.78],
    [0, -0.25],
    [0, 0.2],
    [0, 0.74, 0.21],
    [-0.46, 0.02],
    [0.46, 0.02],
    [-0.42, 0.48],
    [0.42, 0.48],
  ],
  [
    [0, 1],
    [1, 2],
    [2, 3],
    [1, 4],
    [1, 5],
    [2, 6],
    [2, 7],
  ],
);
/* An arrow on its way up. */
const momentum = constellation(
  '#7a3038',
  [
    [-0.62, -0.6],
    [-0.1, -0.08],
    [0.6, 0.6, 0.21],
    [0.02, 0.62],
    [0.62, 0],
    [-0.72, -0.12],
    [-0.14, -0.7],
  ],
  [
    [0, 1],
    [1, 2],
    [2, 3],
    [2, 4],
    [5, 1],
    [6, 1],
  ],
);
/* A crown. */
const legacy = constellation(
  '#43307c',
  [
    [-0.6, -0.46],
    [0.6, -0.46],
    [-0.74, 0.36],
    [-0.3, -0.02],
    [0, 0.64, 0.21],
    [0.3, -0.02],
    [0.74, 0.36],
  ],
  [
    [0, 1],
    [0, 2],
    [2, 3],
    [3, 4],
    [4, 5],
    [5, 6],
    [6, 1],
  ],
);

const SMALL = { cell: 128, stage: ICON, columns: 3 };

/**
 * Two nulls fill the nine places that three columns and three rows make for seven goods.
 */
export const sheets = {
  'factory-goods': {
    ...SMALL,
    rows: 3,
    cells: [alloy, fabric, cell, stopwatch, roomy(droneParts), roomy(ticket), manual, null, null],
  },
  constellations: { ...SMALL, rows: 1, cells: [harvest, momentum, legacy] },
};
