/** The drone that keeps a commander company, in its five looks; each hovers round the middle of its cell. */
import { P, tone } from '../../studio/palette.js';
import { UNIT } from '../../studio/stages.js';

const lit = (colour, glow = 0.6) => ({ colour, glow, night: 1.8, rough: 0.2 });

/** A face of two eyes behind dark glass. */
function face(m, y, z, paint, r = 0.34) {
  // The eyes must break through the glass: with r = 0.34 an eye reaches 0.197 in front of z, the
  // glass at that spot only 0.17. Set further back they would vanish. The face looks along +z, and
  // the drones are built to match.
  m.ball(0, y, z, [r, r * 0.66, r * 0.55], '#241f33', { rough: 0.15 });
  for (const side of [-1, 1])
    m.ball(side * r * 0.42, y + 0.01, z + r * 0.46, [r * 0.17, r * 0.28, r * 0.12], paint, { sides: 12 });
}

function rotor(m, x, y, z, r, trim) {
  m.ring(x, y, z, r, r * 0.1, trim, { sides: 32 });
  m.drum(x, y - 0.08, z, r * 0.2, 0.16, P.dark, { sides: 10 });
  // Two bars at right angles make four blades; at 1.85 r long they stay inside the ring, which is
  // 2 r across.
  for (const turn of [20, 110])
    m.at(x, y + 0.06, z, { turn }, () => m.box(0, 0, 0, r * 1.85, 0.02, r * 0.2, P.white, { bevel: 0 }));
}

function ember(m) {
  const cyan = lit('#56e6e2');
  m.ball(0, 0, 0, [0.55, 0.5, 0.55], P.ivory, { sides: 28 });
  m.ring(0, -0.02, 0, 0.55, 0.05, P.orange);
  face(m, 0.08, 0.42, cyan);
  for (const side of [-1, 1]) {
    m.beam([side * 0.5, 0.12, 0], [side * 0.82, 0.3, 0], 0.06, P.gold);
    rotor(m, side * 1.05, 0.36, 0, 0.4, P.teal);
  }
  // Pairs of radius and height, counted from -0.66: a point at the bottom that widens to 0.2 at
  // -0.44 and so ends inside the body, whose lower end is at -0.5.
  m.lathe(
    0,
    -0.66,
    0,
    [
      [0, 0],
      [0.12, 0.06],
      [0.2, 0.22],
    ],
    P.gold,
    { sides: 14 },
  );
  m.ball(0, -0.66, 0, 0.09, cyan);
  m.beam([0, 0.48, 0], [0.05, 0.75, -0.05], 0.025, P.dark);
  m.ball(0.05, 0.79, -0.05, 0.06, P.orange, { glow: 0.4 });
}

function scout(m) {
  const blue = lit('#5aa8ff');
  m.ball(0, 0, 0.05, [0.4, 0.36, 0.8], '#3f6fb0', { sides: 28 });
  // The belly sits 0.1 lower but is smaller, so the ivory shows only below: it reaches -0.4
  // against the hull's -0.36, while at the top it stays 0.16 under it.
  m.ball(0, -0.1, 0.05, [0.36, 0.3, 0.72], P.ivory, { sides: 26 });
  face(m, 0.08, 0.74, blue, 0.29);
  for (const side of [-1, 1]) {
    // One outline serves both wings: a scale of -1 in x mirrors it. The inner pitch of 90 lays the
    // plate flat, so the outline's second number runs along the body.
    m.at(side * 0.3, 0.08, -0.05, { scale: [side, 1, 1] }, () =>
      m.at(0, 0, 0, { pitch: 90, roll: 8 }, () =>
        m.plate(
          [
            [0, 0.35],
            [0.95, -0.25],
            [1.05, -0.55],
            [0.75, -0.5],
            [0, -0.3],
          ],
          0.08,
          P.ivory,
          { bevel: 0.03 },
        ),
      ),
    );
    m.beam([side * 0.62, 0.08, -0.5], [side * 0.62, 0.08, 0], 0.13, '#3f6fb0', { end: 0.1, sides: 14 });
    m.beam([side * 0.62, 0.08, -0.55], [side * 0.62, 0.08, -0.48], 0.1, blue, { sides: 12 });
    // The inner frame turns the fin along the body first; the outer one then leans it outwards,
    // with a sign that follows the side.
    m.at(side * 0.12, 0.3, -0.5, { roll: -side * 24 }, () =>
      m.at(0, 0, 0, { turn: 90 }, () =>
        m.plate(
          [
            [0.2, 0],
            [-0.15, 0],
            [-0.28, 0.42],
            [-0.08, 0.42],
          ],
          0.05,
          P.coral,
          { bevel: 0.015 },
        ),
      ),
    );
  }
  m.drum(0, 0.34, 0.2, 0.1, 0.08, P.gold, { sides: 12 });
}

function sentinel(m) {
  const ice = lit('#b8f4ff');
  m.lathe(
    0,
    -0.5,
    0,
    [
      [0.18, 0],
      [0.5, 0.25],
      [0.58, 0.6],
      [0.42, 0.95],
      [0, 1.05],
    ],
    P.navy,
    { sides: 8 },
  );
  face(m, 0.05, 0.42, ice, 0.36);
  m.ring(0, 0.12, 0, 0.6, 0.05, P.gold);
  m.around(
    0,
    0,
    0,
    3,
    (i) =>
      m.at(0, -0.05, 1.02, { pitch: -6 }, () => {
        m.plate(
          [
            [-0.32, 0.42],
            [0, 0.54],
            [0.32, 0.42],
            [0.28, -0.2],
            [0, -0.5],
            [-0.28, -0.2],
          ],
          0.1,
          P.ivory,
          { bevel: 0.04 },
        );
        // Thicker than the ivory plate, 0.16 against 0.1, so that it stands out of it; a thinner
        // one would be hidden inside.
        m.plate(
          [
            [-0.17, 0.24],
            [0, 0.31],
            [0.17, 0.24],
            [0.15, -0.1],
            [0, -0.26],
            [-0.15, -0.1],
          ],
          0.16,
          ice,
          { bevel: 0.03, glow: i ? 0.2 : 0.3 },
        );
      }),
    55,
  );
  m.ring(0, -0.02, 0, 0.95, 0.025, P.gold, { sides: 44 });
  m.cone(0, 0.52, 0, 0.12, 0.32, P.gold, { sides: 8 });
  m.ball(0, -0.55, 0, 0.12, ice);
}

function specter(m) {
  const violet = lit('#c08aff');
  m.lathe(
    0,
    -0.55,
    0,
    [
      [0.62, 0],
      [0.56, 0.3],
      [0.5, 0.65],
      [0.36, 0.98],
      [0.1, 1.2],
      [0, 1.22],
    ],
    '#4a3a72',
    { sides: 20, smooth: true, foot: '#2f2850' },
  );
  m.ball(0, 0.12, 0.24, [0.36, 0.4, 0.26], '#1c1830', { rough: 0.2 });
  for (const side of [-1, 1]) {
    m.at(side * 0.14, 0.16, 0.48, { roll: side * 18 }, () =>
      m.ball(0, 0, 0, [0.09, 0.05, 0.04], violet, { sides: 12 }),
    );
    m.beam([side * 0.5, 0, 0], [side * 0.85, 0.18, 0.05], 0.055, P.gold);
    m.crystal(side * 0.92, -0.08, 0.05, 0.14, 0.55, violet);
  }
  // Seven strips hang from the hem in three lengths: the drop is 0.3, 0.42 or 0.54, by i % 3.
  m.around(0, -0.55, 0, 7, (i) =>
    m.beam([0, 0, 0.48], [0, -0.3 - (i % 3) * 0.12, 0.36], 0.09, '#3f3266', { end: 0.015, sides: 8 }),
  );
  m.ring(0, -0.3, 0, 0.64, 0.03, violet, { sides: 36 });
  m.ring(0, 0.55, 0.02, 0.34, 0.03, P.gold);
}

function phoenix(m) {
  const sun = lit('#ffd84a', 0.4);
  m.ball(0, 0, 0, [0.42, 0.42, 0.62], P.gold, { sides: 28 });
  m.ball(0, -0.12, 0.08, [0.36, 0.32, 0.52], P.coral, { sides: 24 });
  face(m, 0.12, 0.46, sun, 0.3);
  m.at(0, 0.02, 0.72, { pitch: 105 }, () => m.cone(0, 0, 0, 0.09, 0.24, P.orange, { sides: 6 }));
  // A feather grows upwards from its root at 0, so the frame round a call decides where it points.
  // Wings, tail and crest share it.
  const feather = (length, paint) =>
    m.plate(
      [
        [-0.09, 0],
        [0.09, 0],
        [0.12, length * 0.7],
        [0, length],
        [-0.08, length * 0.75],
      ],
      0.05,
      paint,
      { bevel: 0.015 },
    );
  for (const side of [-1, 1])
    m.at(side * 0.3, 0.1, -0.08, { scale: [side, 1, 1] }, () => {
      // From first to last the feathers shorten from 1.15 to 0.75 and fan out from 38 to 98
      // degrees away from upright.
      for (let i = 0; i < 6; i++)
        m.at(i * 0.04, 0, -i * 0.03, { roll: -38 - i * 12, pitch: -14 }, () =>
          feather(1.15 - i * 0.08, [P.gold, P.orange, P.coral][i % 3]),
        );
    });
  for (const roll of [-20, 0, 20])
    m.at(0, 0.02, -0.5, { pitch: -75, roll }, () => feather(0.75, roll ? P.orange : P.gold));
  for (const roll of [-24, 0, 24]) m.at(0, 0.36, 0.1, { roll, pitch: -24 }, () => feather(0.34, sun));
  m.ring(0, -0.02, 0, 0.5, 0.03, tone(P.gold, 1.1));
}

/**
 * The sheet has 4 times 2 places and five drones. `draw &&` passes the three nulls on as they are;
 * wrapped like the others, they would fail once called. The turn of 74 is added here, so a new
 * drone should be built looking straight along +z.
 */
export const sheets = {
  companions: {
    columns: 4,
    rows: 2,
    stage: { ...UNIT, width: 3.1, ground: 0.52, elevation: 24, centre: [0, 0, 0], reach: 2.5 },
    cells: [ember, scout, sentinel, specter, phoenix, null, null, null].map(
      (draw) => draw && ((m) => m.at(0, 0, 0, { turn: 74 }, () => draw(m))),
    ),
  },
};
