/** What lies in the ground: four treasures each of the sands, the sea, the fire and the sky. */
import { roomy } from '../../kit/emblems.js';
import { cutStone, FLAME, scaled, sickle, star, WING } from '../../kit/signs.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Models sixteen treasures and lists them as one sheet of four by four cells. Each drawing is a
 * function that takes the modeller m and sets simple solids on it, while at shifts, turns or
 * scales the frame for the parts drawn in its callback. The sheet holds the functions themselves,
 * so nothing is modelled when the module loads. Before any turn, x runs right, y up and z towards
 * the viewer, and boxes and drums rise from the y they are given. The paints are shared by the
 * drawings, so a variant is spread into a new object or passed through tone.
 */
const SIDES = [-1, 1];
const LAPIS = { colour: '#2f6fd0', rough: 0.3 };
const TURQUOISE = { colour: '#35c4b8', rough: 0.3 };
const SANDSTONE = '#e2b878';
const CORAL = { colour: '#ff7a6a', rough: 0.5 };
const PEARL = { colour: '#fff4ee', rough: 0.15 };
const AQUA = { colour: '#45c8dc', rough: 0.25 };
const BRONZE = { colour: '#c07a3e', metal: 0.4, rough: 0.35 };
const EMBER = { colour: '#ff5a00', glow: 0.12, rough: 0.4 };
const NIGHT = { colour: '#3a4aa0', rough: 0.3 };
const MOONLIGHT = { colour: '#eef3ff', rough: 0.2, glow: 0.12 };

/** A bent horn or leg through points. */
function bent(m, points, r, paint, end = r * 0.4) {
  // The radius changes evenly by point number, not by length: a scarab leg of three points with r
  // 0.12 and end 0.07 gets 0.12, 0.095 and 0.07. A ball of the local radius closes each joint and
  // the tip. The first point gets none, so a root has to lie inside another part or be covered. A
  // single point draws nothing.
  for (let i = 1; i < points.length; i++) {
    const at = (k) => r + ((end - r) * k) / (points.length - 1);
    m.beam(points[i - 1], points[i], at(i - 1), paint, { end: at(i), sides: 10 });
    m.ball(...points[i], at(i), paint, { sides: 10 });
  }
}

/* --- The sands ----------------------------------------------------------------------------------------------------------- */

function scarab(m) {
  m.at(0, -0.16, 0, () => {
    for (const side of SIDES) {
      // Each row holds the height at the body, the reach and the height of the foot. The knee lies
      // at 86 percent of the reach and 0.1 above the middle height, so the first leg bends at x
      // 0.84, y 0.74.
      for (const [y, out, up] of [
        [0.42, 0.98, 0.86],
        [0.05, 1.12, 0.1],
        [-0.3, 0.98, -0.72],
      ])
        bent(
          m,
          [
            [side * 0.4, y, 0],
            [side * out * 0.86, (y + up) / 2 + 0.1, 0.06],
            [side * out, up, 0],
          ],
          0.12,
          P.gold,
          0.07,
        );
      m.at(side * 0.3, -0.22, 0.14, { roll: side * 8 }, () => m.ball(0, 0, 0, [0.42, 0.74, 0.3], LAPIS, { sides: 24 }));
      m.at(side * 0.36, -0.2, 0.42, { roll: side * 8 }, () =>
        m.ball(0, 0, 0, [0.14, 0.4, 0.06], { ...TURQUOISE, glow: 0.15 }, { sides: 14 }),
      );
    }
    m.box(0, -0.86, 0.34, 0.1, 1.2, 0.12, P.gold, { bevel: 0.04 });
    m.ball(0, 0.42, 0.14, [0.6, 0.27, 0.32], TURQUOISE);
    m.ball(0, 0.36, 0.16, [0.64, 0.08, 0.34], P.gold);
    m.ball(0, 0.72, 0.14, [0.32, 0.2, 0.24], P.gold);
    // A pitch of 90 turns a drum's axis towards the viewer, so that its round face shows as a
    // disc.
    m.at(0, 1.12, 0.1, { pitch: 90 }, () =>
      m.drum(0, -0.1, 0, 0.27, 0.2, { colour: '#e8500a', rough: 0.4 }, { sides: 24 }),
    );
  });
}

function sunDisc(m) {
  // Sixteen steps of 22.5 degrees close the circle. Odd rays reach 1.08 and even ones 1.28, and
  // all start at 0.78, hidden under the disc of radius 0.88.
  for (let i = 0; i < 16; i++)
    m.at(0, 0, 0, { roll: i * 22.5 }, () =>
      m.plate(
        [
          [-0.17, 0.78],
          [0.17, 0.78],
          [0, i % 2 ? 1.08 : 1.28],
        ],
        0.16,
        i % 2 ? { colour: '#ff9a3a', rough: 0.4 } : P.gold,
        { bevel: 0.04 },
      ),
    );
  // In this pitched frame y points at the viewer, so y stacks the layers: gold ends at 0.16, lapis
  // runs from 0.12 to 0.22 and the centre from 0.18 to 0.3. Each starts inside the one before,
  // which leaves no gap.
  m.at(0, 0, 0, { pitch: 90 }, () => {
    m.drum(0, -0.14, 0, 0.88, 0.3, P.gold, { sides: 40, bevel: 0.07 });
    m.drum(0, 0.12, 0, 0.66, 0.1, LAPIS, { sides: 36, bevel: 0.02 });
    m.drum(0, 0.18, 0, 0.42, 0.12, { colour: '#ffd35a', glow: 0.3, rough: 0.3 }, { sides: 30, bevel: 0.04 });
  });
  // The beads sit at 0.54, midway between the centre's edge at 0.42 and the lapis edge at 0.66.
  for (let i = 0; i < 8; i++)
    m.at(0, 0, 0.24, { roll: i * 45 }, () => m.ball(0, 0.54, 0, [0.06, 0.06, 0.04], TURQUOISE, { sides: 10 }));
}

function jackal(m) {
  const hide = { colour: '#2f3350', rough: 0.3 };
  m.at(-0.1, -0.13, 0, { turn: 30, scale: 0.94 }, () => {
    /* A striped cloth falls to the shoulders; the head looks out of it. */
    for (const side of SIDES)
      for (let i = 0; i < 5; i++)
        m.at(side * (0.42 + i * 0.07), 0.32 - i * 0.27, -0.1, { roll: side * 12 }, () =>
          m.box(0, -0.14, 0, 0.4, 0.28, 0.56, i % 2 ? LAPIS : P.gold, { bevel: 0.07 }),
        );
    m.ball(0, 0.2, 0, [0.5, 0.56, 0.5], hide, { sides: 22 });
    m.beam([0, 0.1, 0.2], [0, -0.14, 1.02], 0.34, hide, { end: 0.15, sides: 16 });
    m.ball(0, -0.1, 1.06, [0.15, 0.12, 0.12], P.gold, { sides: 12 });
    for (const side of SIDES) {
      // The negative sign leans each ear outwards. The gold cone is smaller and stands 0.1 further
      // forward, or the hide would swallow it.
      m.at(side * 0.3, 0.5, -0.02, { roll: side * -10 }, () => {
        m.cone(0, 0, 0, 0.22, 0.98, hide, { sides: 10 });
        m.cone(0, 0.06, 0.1, 0.12, 0.66, P.gold, { sides: 8 });
      });
      m.ball(side * 0.25, 0.24, 0.42, [0.1, 0.07, 0.09], { colour: '#ffe08a', glow: 0.7 }, { sides: 12 });
    }
    m.drum(0, -1.1, 0, 0.86, 0.26, P.gold, { top: 0.62, sides: 24 });
    m.drum(0, -0.88, 0, 0.62, 0.2, TURQUOISE, { top: 0.5, sides: 24 });
  });
}

function pyramid(m) {
  m.at(0, -0.95, 0, { turn: 28 }, () => {
    for (let i = 0; i < 5; i++) {
      // Widths run 2, 1.6, 1.2, 0.8, 0.4. Steps are 0.34 high but rise by 0.33, so each sinks
      // slightly into the one below.
      const w = 2 - i * 0.4;
      m.box(0, i * 0.33, 0, w, 0.34, w, tone(SANDSTONE, 0.94 + 0.05 * i), { bevel: 0.05 });
      if (i % 2) m.box(0, i * 0.33 + 0.25, 0, w + 0.04, 0.08, w + 0.04, P.gold, { bevel: 0.02 });
    }
    m.at(0, 1.64, 0, { turn: 45 }, () => m.cone(0, 0, 0, 0.36, 0.48, { ...TURQUOISE, glow: 0.5 }, { sides: 4 }));
    m.box(0, 0, 0.9, 0.5, 0.62, 0.28, tone(SANDSTONE, 1.1), { bevel: 0.04 });
    // The doorway is a dark block, not a hole: its front at z 1.09 has to stay ahead of the
    // frame's at 1.04.
    m.box(0, 0, 0.95, 0.3, 0.48, 0.28, '#3a2a30', { bevel: 0.03 });
  });
}

/* --- The sea ------------------------------------------------------------------------------------------------------------- */

function pearl(m) {
  // Nine ribs fan from -76 to 76 degrees about the hinge, the outer ones set further back. Odd
  // negative numbers give -1 for i % 2, which still counts as true, so the two paints alternate on
  // both sides.
  const shell = (paint, dark) => {
    for (let i = -4; i <= 4; i++)
      m.at(0, 0, 0, { roll: i * 19 }, () =>
        m.ball(0, 0.66, -0.03 * Math.abs(i), [0.19, 0.62, 0.13], i % 2 ? paint : dark, { sides: 16 }),
      );
  };
  m.at(0, -0.28, -0.3, { pitch: -10 }, () => shell('#ff9fa6', '#f7b9b4'));
  m.at(0, -0.34, 0.12, { scale: [1, 1, 1] }, () => {
    // The same fan, pitched past 90, lies down towards the viewer as the lower half.
    m.at(0, 0, 0, { pitch: 100 }, () => shell(tone('#ff9fa6', 1.06), '#ffd0c4'));
    m.ball(0, -0.16, 0.42, [0.98, 0.3, 0.6], '#f08a92', { sides: 24 });
    m.ball(0, 0.02, 0.45, [0.82, 0.16, 0.46], '#ffe2d8', { sides: 24 });
  });
  m.ball(0, 0.1, 0.5, 0.42, PEARL, { sides: 28 });
  m.ball(-0.14, 0.26, 0.82, [0.1, 0.08, 0.05], { colour: '#ffffff', glow: 0.8 }, { sides: 10 });
}

function trident(m) {
  m.at(0.02, -0.05, 0, { roll: -32 }, () => {
    m.beam([0, -1.32, 0], [0, 0.42, 0], 0.1, AQUA, { sides: 12 });
    for (const y of [-0.95, -0.55, -0.15]) m.ring(0, y, 0, 0.12, 0.05, P.gold);
    m.ball(0, -1.32, 0, 0.16, P.gold);
    for (const side of SIDES)
      bent(
        m,
        [
          [0, 0.16, 0],
          [side * 0.4, 0.26, 0],
          [side * 0.52, 0.55, 0],
          [side * 0.5, 0.86, 0],
        ],
        0.12,
        P.gold,
        0.1,
      );
    // The middle head is longer but starts lower, so the points end almost level: 0.5 + 0.86 =
    // 1.36 against 0.8 + 0.55 = 1.35.
    for (const [x, y] of [
      [0, 0.5],
      [-0.5, 0.8],
      [0.5, 0.8],
    ])
      m.at(x, y, 0, () =>
        m.plate(
          [
            [-0.11, -0.1],
            [0.11, -0.1],
            [0.11, 0.14],
            [0.24, 0.1],
            [0, x ? 0.55 : 0.86],
            [-0.24, 0.1],
            [-0.11, 0.14],
          ],
          0.16,
          P.gold,
          { bevel: 0.05 },
        ),
      );
    // Covers the fork, where both side prongs start without a ball of their own.
    m.ball(0, 0.2, 0.12, 0.17, { ...CORAL, glow: 0.2 });
  });
}

function seahorse(m) {
  const body = { colour: '#ffa04a', rough: 0.4 };
  // Rows of x, y and radius from head to tail tip. Neighbours must overlap to read as one body;
  // their alternating tones make the rings.
  const spine = [
    [0.12, 0.78, 0.3],
    [-0.06, 0.55, 0.26],
    [-0.2, 0.3, 0.28],
    [-0.24, 0.04, 0.36],
    [-0.14, -0.22, 0.38],
    [0, -0.46, 0.31],
    [0.08, -0.68, 0.23],
    [0.06, -0.9, 0.18],
    [-0.1, -1.06, 0.15],
    [-0.3, -1.08, 0.13],
    [-0.42, -0.94, 0.11],
    [-0.36, -0.8, 0.09],
  ];
  m.at(0.06, 0.08, 0, () => {
    for (const [i, [x, y, r]] of spine.entries())
      m.ball(x, y, 0, [r * 1.04, r * 0.8, r], i % 2 ? body : tone(body, 0.82), { sides: 18 });
    m.beam([0.2, 0.78, 0], [0.72, 0.62, 0], 0.17, body, { end: 0.11, sides: 14 });
    m.ball(0.74, 0.62, 0, [0.09, 0.14, 0.14], tone(body, 0.82));
    for (let i = 0; i < 5; i++)
      m.at(-0.12 - Math.sin(i * 0.8) * 0.22, 0.86 - i * 0.25, 0, { roll: 62 + i * 14 }, () =>
        m.cone(0, 0.12, 0, 0.13, 0.34, AQUA, { sides: 6 }),
      );
    m.at(-0.46, 0.06, 0.05, { roll: 96 }, () => m.ball(0, 0.1, 0, [0.2, 0.26, 0.06], AQUA));
    m.ball(0.22, 0.86, 0.25, 0.1, '#2a2038', { sides: 12 });
    m.ball(0.25, 0.9, 0.33, 0.035, '#ffffff', { sides: 8, glow: 0.6 });
    for (const [x, roll] of [
      [-0.06, 20],
      [0.1, 0],
      [0.26, -20],
    ])
      m.at(x, 1.02, 0, { roll }, () => m.cone(0, 0, 0, 0.1, 0.3, P.gold, { sides: 6 }));
  });
}

function coralCrown(m) {
  m.at(0, -0.6, 0, { pitch: 4 }, () => {
    m.drum(0, -0.1, 0, 0.92, 0.38, P.gold, { top: 0.98, sides: 32, bevel: 0.06 });
    m.ring(0, 0.28, 0, 0.96, 0.08, AQUA);
    m.ring(0, -0.08, 0, 0.92, 0.08, AQUA);
    m.around(0, 0.2, 0, 9, (i) => {
      const h = i % 2 ? 0.86 : 1.18;
      bent(
        m,
        [
          [0, 0, 0.86],
          [0.04, h * 0.55, 0.98],
          [-0.04, h, 1.02],
        ],
        0.13,
        CORAL,
        0.09,
      );
      // The twigs start at z 0.95 because the stem has leaned out to about there at 0.4 of its
      // height, so their open roots stay hidden inside it.
      for (const side of SIDES)
        bent(
          m,
          [
            [0, h * 0.4, 0.95],
            [side * 0.2, h * 0.6, 1],
            [side * 0.22, h * 0.8, 1.02],
          ],
          0.09,
          tone(CORAL, side > 0 ? 1.12 : 0.94),
          0.07,
        );
      m.ball(0, 0.02, 0.98, 0.13, PEARL, { sides: 14 });
    });
  });
}

/* --- The fire ------------------------------------------------------------------------------------------------------------ */

function phoenix(m) {
  const feathers = [
    [1.16, '#e2402c'],
    [0.94, '#ff8a2c'],
    [0.66, '#ffd04a'],
  ];
  // A scale of -1 in x mirrors the wing, so one outline serves both sides.
  for (const side of SIDES)
    m.at(side * 0.16, -0.02, 0, { scale: [side, 1, 1] }, () => {
      for (const [i, [size, paint]] of feathers.entries())
        m.at(0, i * 0.04, i * 0.1, { roll: 6 }, () =>
          m.plate(scaled(WING, size), 0.14, { colour: paint, rough: 0.5, glow: 0.08 * i }, { bevel: 0.04 }),
        );
    });
  for (const [roll, paint] of [
    [-24, '#e2402c'],
    [24, '#e2402c'],
    [0, '#ff8a2c'],
  ])
    m.at(0, -0.35, 0.02, { roll: 180 + roll }, () => m.plate(scaled(FLAME, 0.56), 0.16, paint, { bevel: 0.04 }));
  m.ball(0, 0.02, 0.2, [0.3, 0.46, 0.28], { colour: '#ffb43a', glow: 0.1 }, { sides: 20 });
  m.ball(0, 0.58, 0.26, 0.25, '#ff8a2c', { sides: 18 });
  m.at(0.1, 0.54, 0.46, { pitch: 84, roll: -24 }, () => m.cone(0, 0, 0, 0.1, 0.32, '#ffe27a', { sides: 6 }));
  // The shift of 0.03 puts the eyes at -0.07 and 0.13, so the head looks to the right like the
  // beak.
  for (const side of SIDES) m.ball(side * 0.1 + 0.03, 0.64, 0.47, 0.05, '#2a1a20', { sides: 9 });
  for (const roll of [-26, 0, 26])
    m.at(0, 0.76, 0.16, { roll }, () => m.cone(0, 0, 0, 0.09, 0.42, roll ? '#e2402c' : '#ffd04a', { sides: 6 }));
}

function bull(m) {
  m.at(0, -0.1, 0, { turn: -6 }, () => {
    m.ball(0, 0.16, 0, [0.62, 0.6, 0.5], BRONZE, { sides: 24 });
    m.ball(0, -0.46, 0.2, [0.46, 0.42, 0.42], tone(BRONZE, 1.18), { sides: 22 });
    for (const side of SIDES) {
      bent(
        m,
        [
          [side * 0.42, 0.46, 0],
          [side * 0.92, 0.52, 0.06],
          [side * 1.14, 0.86, 0.08],
          [side * 1, 1.2, 0.06],
        ],
        0.2,
        P.bone,
        0.05,
      );
      m.at(side * 0.74, 0.14, 0, { roll: side * -72 }, () => m.ball(0, 0.04, 0, [0.13, 0.3, 0.1], BRONZE));
      m.ball(side * 0.28, 0.2, 0.44, [0.12, 0.1, 0.08], EMBER, { sides: 12 });
      // The roll raises the outer end of each brow and lowers the inner one, which makes the
      // frown.
      m.at(side * 0.28, 0.36, 0.42, { roll: side * 18 }, () =>
        m.box(0, -0.03, 0, 0.34, 0.11, 0.16, tone(BRONZE, 0.7), { bevel: 0.04 }),
      );
      m.ball(side * 0.17, -0.42, 0.6, [0.09, 0.07, 0.05], '#4a2418', { sides: 10 });
    }
    m.ring(0, -0.72, 0.56, 0.2, 0.06, P.gold, { upright: true });
    m.at(0, 0.5, 0.4, { pitch: -20 }, () => m.plate(scaled(FLAME, 0.3), 0.12, P.gold, { bevel: 0.03 }));
  });
}

function flame(m) {
  // The profile lists pairs of radius and height from the foot up; the last point returns to
  // radius 0 and closes the bowl.
  m.lathe(
    0,
    -1.16,
    0,
    [
      [0.5, 0],
      [0.46, 0.1],
      [0.18, 0.2],
      [0.2, 0.38],
      [0.78, 0.62],
      [0.86, 0.8],
      [0, 0.8],
    ],
    P.gold,
    { sides: 28 },
  );
  m.ring(0, -0.38, 0, 0.84, 0.07, BRONZE);
  for (const [size, y, z, paint] of [
    [1.08, 0.42, 0, { colour: '#e8402a', glow: 0.2 }],
    [0.78, 0.22, 0.16, { colour: '#ff8a2a', glow: 0.35 }],
    [0.46, 0.02, 0.3, { colour: '#ffe06a', glow: 0.5 }],
  ])
    m.at(0, y, z, () => m.plate(scaled(FLAME, size), 0.24, paint, { bevel: 0.08 }));
}

function dragonEgg(m) {
  const egg = { colour: '#c2323a', rough: 0.3 };
  m.at(0, 0.1, 0, { roll: 8 }, () => {
    m.ball(0, 0, 0, [0.74, 1, 0.74], egg, { sides: 28 });
    /* Scales from the foot to the top, each row over the one below. */
    for (let row = 0; row < 8; row++) {
      // a is the row's latitude in radians, from -1.1 near the foot to 1.21 near the top. Its
      // cosine gives the row's radius and its sine the height, matching the egg's half-axes of
      // 0.74 and 1; change them together.
      const a = -1.1 + row * 0.33;
      const r = Math.cos(a) * 0.74;
      // Keeps the spacing similar as rows shrink: row 3 gets 11 scales, row 0 gets 5 and the top
      // row 4.
      const count = Math.max(4, Math.round(r * 15));
      // Pitching by -a lays each scale along the shell. Odd rows start half a gap round, 180 / 11
      // or about 16 degrees for row 3, so scales cover the joints below.
      m.around(
        0,
        Math.sin(a) * 1,
        0,
        count,
        (i) =>
          m.at(0, 0, r * 0.97, { pitch: (-a * 180) / Math.PI }, () =>
            m.ball(0, 0, 0, [0.15, 0.18, 0.06], tone(egg, 0.86 + 0.09 * row + (i % 2) * 0.1), { sides: 10 }),
          ),
        (row % 2) * (180 / count),
      );
    }
    // The z formula roughly follows the shell's front: for x -0.2, y 0.2 it gives 0.66, a little
    // under the surface, so the ember bulges out.
    for (const [x, y] of [
      [-0.2, 0.2],
      [0.26, -0.16],
      [0.06, 0.56],
    ])
      m.ball(x, y, Math.sqrt(1 - (y / 1) ** 2) * 0.7 - Math.abs(x) * 0.14, [0.1, 0.12, 0.08], EMBER, { sides: 10 });
  });
  m.around(0, -0.92, 0, 9, (i) =>
    m.at(0, 0, 0.64, { pitch: 20 }, () =>
      m.cone(0, -0.1, 0, 0.24, i % 2 ? 0.62 : 0.46, i % 2 ? P.gold : BRONZE, { sides: 5 }),
    ),
  );
  m.drum(0, -1.1, 0, 0.68, 0.26, BRONZE, { sides: 20 });
}

/* --- The sky ------------------------------------------------------------------------------------------------------------- */

function moon(m) {
  m.at(0.14, 0, 0, { roll: -14, scale: 1.18 }, () => {
    // The tint darkens the lower right: x 0.4, y -0.6 gives 0.8, over 0.5, hence 0.86.
    sickle(m, MOONLIGHT, { tint: (x, y) => (x * 0.5 - y > 0.5 ? 0.86 : 1) });
    for (const [x, y, r] of [
      [-0.68, 0.2, 0.09],
      [-0.62, -0.3, 0.12],
      [-0.3, -0.68, 0.08],
    ])
      m.ball(x, y, 0.2, [r, r, 0.04], '#a9bbee', { sides: 14 });
  });
  m.at(0.42, 0.1, 0.1, { roll: 10 }, () => m.plate(star(5, 0.42, 0.19), 0.18, P.gold, { bevel: 0.05 }));
}

function saturn(m) {
  m.ball(0, 0, 0, 0.72, { colour: '#f0b070', rough: 0.5 }, { sides: 32 });
  m.at(0, 0, 0, { pitch: 24, roll: -22 }, () => {
    // Each band takes the ball's radius at its height, less 0.035 to sink it in: y 0.3 gives 0.62.
    for (const [y, paint] of [
      [0.3, '#ffd49a'],
      [-0.02, '#d8845a'],
      [-0.34, '#ffd49a'],
    ])
      m.ring(0, y, 0, Math.sqrt(0.72 ** 2 - y * y) - 0.035, 0.07, paint, { sides: 40 });
    // The profile ends where it began, making a closed flat ring. Its inner radius of 0.94 clears
    // the planet's 0.72.
    m.lathe(
      0,
      -0.03,
      0,
      [
        [0.94, 0],
        [1.3, 0],
        [1.3, 0.06],
        [0.94, 0.06],
        [0.94, 0],
      ],
      { colour: '#a88af0', rough: 0.3 },
      { sides: 56 },
    );
    m.ring(0, 0, 0, 1.12, 0.05, '#e8dcff', { sides: 56 });
    m.ring(0, 0, 0, 1.3, 0.055, P.gold, { sides: 56 });
  });
}

function hourglass(m) {
  m.at(0, 0, 0, { roll: -10 }, () => {
    for (const side of SIDES) {
      // Drums rise from their y, so half the height is taken off to mirror the caps about the
      // middle.
      m.drum(0, side * 0.98 - 0.13, 0, 0.78, 0.26, NIGHT, { sides: 8, bevel: 0.06 });
      m.drum(0, side * 0.82 - 0.05, 0, 0.68, 0.1, P.gold, { sides: 24 });
      m.at(0, side * 0.98, 0.72, () => m.plate(star(5, 0.16, 0.07), 0.08, P.gold, { bevel: 0.02 }));
    }
    m.lathe(
      0,
      -0.8,
      0,
      [
        [0.54, 0],
        [0.5, 0.34],
        [0.12, 0.76],
        [0.12, 0.84],
        [0.5, 1.26],
        [0.54, 1.6],
      ],
      { colour: '#cfe0ff', rough: 0.1 },
      { sides: 28, smooth: true },
    );
    const sand = { colour: '#a06af0', glow: 0.35, rough: 0.4 };
    // Both heaps of sand are slightly wider than the glass at the same height, 0.55 against 0.51
    // near the bottom, so that they show outside it.
    m.lathe(
      0,
      -0.8,
      0,
      [
        [0.58, 0],
        [0.55, 0.26],
        [0.1, 0.5],
        [0, 0.5],
      ],
      sand,
      { sides: 28 },
    );
    m.lathe(
      0,
      0.06,
      0,
      [
        [0.14, 0],
        [0.5, 0.36],
        [0.53, 0.46],
        [0, 0.46],
      ],
      sand,
      { sides: 28 },
    );
    for (const x of [-0.64, 0.64]) m.drum(x, -0.86, 0.12, 0.08, 1.72, P.gold, { sides: 10 });
  });
}

function starStone(m) {
  m.plate(star(5, 1.28, 0.6), 0.3, P.gold, { bevel: 0.08 });
  m.at(0, 0, 0.16, () => {
    const [light, dark] = ['#bcd4ff', '#4f6ae0'].map((colour) => ({ colour, rough: 0.25, glow: 0.12 }));
    cutStone(m, star(5, 1.06, 0.48), 0.34, light, dark);
  });
  m.ball(0, 0, 0.5, 0.12, { colour: '#ffffff', glow: 0.8 }, { sides: 12 });
}

export const sheets = {
  'dig-relics': {
    columns: 4,
    rows: 4,
    cell: 192,
    stage: ICON,
    cells: [
      scarab,
      sunDisc,
      jackal,
      pyramid,
      pearl,
      trident,
      seahorse,
      coralCrown,
      roomy(phoenix, 1.03),
      bull,
      roomy(flame),
      dragonEgg,
      moon,
      saturn,
      hourglass,
      starStone,
    ],
  },
};
