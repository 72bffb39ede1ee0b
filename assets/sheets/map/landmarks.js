/** Signs of the map: the icon of each kind of sector, the seasons' passages, and the buildings of the provinces. */
import { cottage, goldenDome, orbit, tower, walls } from '../../kit/building.js';
import { CLIMATES, plinth, SITES } from '../../kit/sites.js';
import { cog, flag, telescope } from '../../kit/things.js';
import { tank } from '../../kit/vehicles.js';
import { P, tone } from '../../studio/palette.js';
import { BUILDING, ICON } from '../../studio/stages.js';

const SIDES = [-1, 1];

/* --- Icons: the same things as on the map, with an outline ------------------------------------------------------------- */

const site = (name) => (m) => SITES[name](m, CLIMATES.temperate);

/**
 * `walls` hands back the height of its top and its two visible faces; door and windows hang on
 * those faces, and roof and flag are set from `house.top`, so a change of the wall height carries
 * them along.
 */
function base(m) {
  const house = walls(m, 0, 0, 0, 1.45, 0.95, 1.45, P.cream, { plinth: P.stone });
  house.left.door(0, { w: 0.46, h: 0.62 });
  house.right.windows(2, 0.4, { w: 0.3 });
  m.hip(0, house.top, 0, 2, 0.85, 2, P.teal, { flat: 0.1, rows: 4 });
  flag(m, 0, house.top + 0.75, 0, 0.62, P.coral, 1.35);
}

function city(m) {
  // The slab is 0.14 high, while towers start at 0.1 and cottages at 0.12: the small overlap keeps
  // a gap from showing under them.
  m.drum(0, 0, 0, 1.2, 0.14, P.stone, { sides: 16 });
  for (const [x, z, h, roof] of [
    [-0.05, -0.05, 1.5, P.teal],
    [-0.8, 0.28, 0.85, P.coral],
    [0.35, -0.8, 1, P.coral],
  ])
    tower(m, x, 0.1, z, 0.4, h, P.cream, roof, { pitch: 0.7 });
  cottage(m, 0.1, 0.12, 0.72, 0, P.orange, { scale: 0.62 });
  cottage(m, 0.84, 0.12, -0.02, 90, P.teal, { scale: 0.62 });
}

function capital(m) {
  // Storeys overlap a little on purpose: the base ends at 0.5 and the drum starts at 0.48, ends at
  // 1.03 and meets the gold band at 1. Move one and its neighbours must follow.
  m.drum(0, 0, 0, 1.15, 0.5, '#5d5166', { top: 1, sides: 8, bevel: 0.06 });
  m.drum(0, 0.48, 0, 0.82, 0.55, P.cream, { sides: 8 });
  m.around(0, 0.55, 0, 8, () => m.box(0, 0, 0.74, 0.24, 0.32, 0.1, P.window, { bevel: 0.04 }));
  m.drum(0, 1, 0, 0.86, 0.22, P.gold, { top: 0.94, sides: 16 });
  // `around` repeats the callback in a turned frame, so 0.84 on z is the distance from the centre.
  // Each coral ball sits at 0.66, just over the 0.62 tip of its spike.
  m.around(0, 1.18, 0, 8, () => {
    m.cone(0, 0, 0.84, 0.2, 0.62, P.gold, { sides: 4 });
    m.ball(0, 0.66, 0.84, 0.08, P.coral, { sides: 9 });
  });
  m.ball(0, 1.35, 0, 0.56, { colour: '#ff9a3a', glow: 0.6, rough: 0.25 });
}

/**
 * The spread comes first so that the values after it win over those of `ICON`.
 */
const SIGN = { ...ICON, azimuth: 45, elevation: 32, width: 3.3, ground: 0.72, reach: 2.8, centre: [0, 0.8, 0] };

/* --- Passages: one a season, between two posts ------------------------------------------------------------------------ */

/** A gate on a small piece of road: `post` draws a pillar, `top` what joins them. */
function gateway(road, post, top) {
  // Returns a draw function for a cell. `post` is called twice in a frame of its own, raised 0.14
  // and shifted 0.92 to the side; `top` is called once in the frame of the gate, so its heights
  // count from the ground. A post that ends at 2.35 therefore ends at 2.49 for `top`.
  return (m) => {
    m.at(0, 0, 0, { turn: 20 }, () => {
      m.box(0, 0, 0, 2.5, 0.16, 1.5, tone(road, 0.8), { bevel: 0.06 });
      m.box(0, 0.12, 0, 1.25, 0.08, 1.62, road, { bevel: 0.03, shade: 0 });
      // A scale of -1 on x mirrors the left post, so positive x in `post` points outward on both
      // sides: a detail at 0.22 lands at 1.14 on the right and at -1.14 on the left.
      for (const side of SIDES) m.at(side * 0.92, 0.14, 0, { scale: [side, 1, 1] }, () => post(m));
      top(m);
    });
  };
}

const harvestBridge = gateway(
  P.plank,
  (m) => {
    m.box(0, 0, 0, 0.5, 0.5, 0.6, P.stone, { bevel: 0.06 });
    m.drum(0, 0.45, 0, 0.2, 1.9, P.wood, { sides: 8 });
    /* Sheaves of wheat. */
    for (const z of [-0.16, 0.16])
      m.lathe(
        0.1,
        0.5,
        z + 0.3,
        [
          [0.16, 0],
          [0.08, 0.28],
          [0.24, 0.62],
          [0, 0.7],
        ],
        '#e8b440',
        { sides: 9 },
      );
  },
  (m) => {
    // With `alongX` the ridge runs from post to post: 2.6 is the length along x and 1.1 the depth.
    m.gable(0, 2.4, 0, 1.1, 0.62, 2.6, P.coral, { alongX: true });
    for (const z of SIDES) m.box(0, 2.25, z * 0.3, 2.3, 0.2, 0.16, P.darkWood, { bevel: 0.04 });
    // The garland sags towards the middle: the outer balls hang at 2.12, the next at 2.02 and the
    // centre one at 1.92.
    for (let i = 0; i < 5; i++)
      m.ball((i - 2) * 0.34, 2.12 - (2 - Math.abs(i - 2)) * 0.1, 0.42, 0.14, i % 2 ? '#f08a3a' : '#ffcb54', {
        sides: 10,
      });
  },
);

const forgeViaduct = gateway(
  '#7a6c72',
  (m) => {
    m.box(0, 0, 0, 0.62, 1.5, 0.72, P.brick, { bevel: 0.05 });
    // The fire reaches 0.39 on z, 0.03 beyond the brick front at 0.36; any further back and the
    // wall would swallow it.
    m.box(0, 0.4, 0.34, 0.34, 0.62, 0.1, P.fire, { bevel: 0.04 });
    m.drum(0, 1.46, 0, 0.24, 1.6, tone(P.brick, 0.85), { top: 0.19, sides: 10 });
    m.drum(0, 3.02, 0, 0.25, 0.16, P.iron, { sides: 10 });
  },
  (m) => {
    // The brick of a post ends at 1.5 + 0.14 = 1.64 in this frame, so a girder from 1.55 bites
    // into it, and a width of 2.2 covers both posts at 0.92.
    m.box(0, 1.55, 0, 2.2, 0.3, 0.62, P.iron, { bevel: 0.06 });
    m.box(0, 1.82, 0, 2.3, 0.12, 0.72, P.copper, { bevel: 0.03 });
    cog(m, 0, 2.1, 0.2, 0.55, P.copper, { teeth: 10, thick: 0.24 });
    m.ball(0, 2.1, 0.36, 0.15, P.fire, { sides: 12 });
  },
);

const frostArch = gateway(
  '#cfe0f0',
  (m) => {
    const ice = { colour: '#8fd6f4', rough: 0.15, glow: 0.18 };
    m.rock(0.06, 0.1, 0.02, [0.46, 0.34, 0.5], '#f1f5fb', 3, { lumps: 1 });
    m.crystal(0, 0, 0, 0.36, 2.3, ice);
    m.at(0.22, 0.1, 0.2, { roll: -14 }, () => m.crystal(0, 0, 0, 0.2, 1.15, ice));
  },
  (m) => {
    // Nine points on half an ellipse, from post to post: `i` = 0 gives (-0.92, 1.75), `i` = 4 the
    // top at (0, 2.7), `i` = 8 gives (0.92, 1.75).
    const points = Array.from({ length: 9 }, (_, i) => {
      const a = (i / 8) * Math.PI;
      return [-Math.cos(a) * 0.92, 1.75 + Math.sin(a) * 0.95, 0];
    });
    // Each beam joins a point to the next, so nine points make eight beams; one more turn would
    // read past the end of the list.
    for (let i = 0; i < 8; i++)
      m.beam(points[i], points[i + 1], 0.19, { colour: '#b5e6fa', rough: 0.15, glow: 0.15 }, { sides: 7 });
    m.crystal(0, 2.55, 0, 0.24, 0.8, { colour: '#8cecff', glow: 0.5, rough: 0.15 });
    // The roll of 180 points the cones down. Their roots follow the bend of the arch: about 2.47
    // at 0.2 from the middle, about 2.33 at 0.5.
    for (const x of [-0.5, -0.2, 0.2, 0.5])
      m.at(x, 2.5 - x * x * 0.7, 0, { roll: 180 }, () => m.cone(0, 0, 0, 0.08, 0.42, '#d6f2fc', { sides: 6 }));
  },
);

const prismGate = gateway(
  '#8f83ac',
  (m) => {
    m.drum(0, 0, 0, 0.4, 0.34, P.navy, { sides: 8 });
    m.drum(0, 0.32, 0, 0.24, 1.6, P.pearl, { top: 0.18, sides: 8 });
    m.drum(0, 1.9, 0, 0.2, 0.12, P.gold, { top: 0.32, sides: 8 });
    m.crystal(0, 2.02, 0, 0.22, 0.75, { colour: '#b48cff', glow: 0.45, rough: 0.2 });
  },
  (m) => {
    m.at(0, 1.35, 0, () => {
      m.ring(0, 0, 0, 0.86, 0.12, P.gold, { upright: true, sides: 40 });
      // A drum stands on its end, so the pitch of 90 turns its face to the front; starting at
      // -0.03 with a thickness of 0.06 centres it in the gold ring.
      m.at(0, 0, 0, { pitch: 90 }, () =>
        m.drum(0, -0.03, 0, 0.78, 0.06, { colour: '#b06cf0', glow: 0.5, rough: 0.3 }, { sides: 32, bevel: 0 }),
      );
      // Both arcs lie in front of the disc, whose face is at 0.03, or they would sink into it.
      // Open arcs of unequal length read as a swirl.
      m.ring(0, 0, 0.05, 0.5, 0.045, { colour: '#ffc8fa', glow: 0.8 }, { upright: true, arc: 250 });
      m.ring(0, 0, 0.06, 0.25, 0.04, { colour: '#ffffff', glow: 0.8 }, { upright: true, arc: 200 });
    });
  },
);

/* --- Province buildings, three levels each; a round seal shows them --------------------------------------------------- */

const LEVELS = [0, 1, 2];

/**
 * `y` is the top of the seal. Level 0 has one silo, level 1 two and level 2 three, since the slice
 * keeps `level` + 1 rows.
 */
function granary(m, y, level) {
  const roof = '#e2a236';
  [
    [0, 0, 0.62, 1.05],
    [-0.85, 0.3, 0.42, 0.72],
    [0.3, -0.85, 0.42, 0.78],
  ]
    .slice(0, level + 1)
    .forEach(([x, z, r, h]) => {
      m.drum(x, y, z, r, h * (1 + level * 0.12), P.ivory, { sides: 14 });
      m.ring(x, y + h * 0.55, z, r * 1.01, 0.05, P.wood);
      // The cone needs the same growth factor as the drum below it, or it would float or sink: at
      // level 2 the large silo is 1.05 * 1.24, about 1.3 high.
      m.cone(x, y + h * (1 + level * 0.12), z, r * 1.25, r * 1.05, roof, { sides: 12, shade: 0.3 });
    });
  for (const [x, z] of [
    [0.35, 0.85],
    [0.82, 0.42],
    [-0.2, 1],
  ])
    m.lathe(
      x,
      y,
      z,
      [
        [0.17, 0],
        [0.09, 0.28],
        [0.26, 0.6],
        [0, 0.7],
      ],
      '#f0c04a',
      { sides: 9 },
    );
}

function regionalFoundry(m, y, level) {
  const hall = walls(m, -0.1, y, -0.15, 1.2 + level * 0.12, 0.75 + level * 0.12, 1.1, P.brick, { plinth: P.darkStone });
  m.gable(-0.1, hall.top, -0.15, 1.5 + level * 0.12, 0.5, 1.3, '#5a5f70');
  hall.left.hearth(0, 0.56, 0.52);
  hall.right.windows(2, 0.3, { w: 0.24 });
  // One chimney more per level, each 0.36 further back and 0.12 taller than the last. The iron cap
  // starts 0.03 below the rim, so its height must keep the same `i * 0.12`.
  for (let i = 0; i <= level; i++) {
    const x = 0.72 - i * 0.05;
    m.drum(x, y, -0.5 - i * 0.36, 0.2, 1.5 + i * 0.12, tone(P.brick, 0.85), { top: 0.15, sides: 10 });
    m.drum(x, y + 1.47 + i * 0.12, -0.5 - i * 0.36, 0.2, 0.12, P.iron, { sides: 10 });
  }
  for (const [x, z] of [
    [0.7, 0.6],
    [0.95, 0.3],
  ])
    m.box(x, y, z, 0.3, 0.2, 0.36, { colour: '#ffb04a', glow: 0.35, rough: 0.4 }, { bevel: 0.05 });
}

/**
 * The shaft grows from 0.72 to 1.04 over the levels, and all above it is placed from `shaft.top`.
 * Stone corners come at level 1, the gold ledge at level 2.
 */
function belfry(m, y, level) {
  const h = 0.72 + level * 0.16;
  const shaft = walls(m, 0, y, 0, 0.95, h, 0.95, P.cream, { plinth: P.stone, corners: level ? P.stone : undefined });
  shaft.left.door(0, { w: 0.32, h: 0.46 });
  shaft.right.window(0, 0.26, { w: 0.26 });
  m.box(0, shaft.top, 0, 1.15, 0.1, 1.15, level > 1 ? P.gold : P.stone, { bevel: 0.03 });
  // Four posts from 0.08 to 0.58 above the shaft leave the bell in view; the roof starts at 0.56
  // and so rests on them.
  for (const x of SIDES)
    for (const z of SIDES) m.box(x * 0.42, shaft.top + 0.08, z * 0.42, 0.16, 0.5, 0.16, P.cream, { bevel: 0.03 });
  m.lathe(
    0,
    shaft.top + 0.1,
    0,
    [
      [0.32, 0],
      [0.26, 0.14],
      [0.18, 0.4],
      [0, 0.48],
    ],
    P.gold,
    { sides: 14 },
  );
  m.hip(0, shaft.top + 0.56, 0, 1.35, 0.55, 1.35, P.coral, { flat: 0.05, rows: 3 });
  // The slice adds no cottage at level 0, one at level 1 and two at level 2.
  if (level)
    for (const [x, z] of [
      [-0.95, 0.35],
      [0.35, -0.95],
    ].slice(0, level))
      cottage(m, x, y, z, 0, P.coral, { scale: 0.55 });
}

function observatory(m, y, level) {
  const r = 0.66 + level * 0.08;
  m.drum(0, y, 0, r, 0.7 + level * 0.12, P.ivory, { sides: 12 });
  // This repeats the height of the drum above; change the two together, since dome, tube and orbit
  // are all placed from it.
  const top = y + 0.7 + level * 0.12;
  m.around(0, y + 0.2, 0, 6, () => m.box(0, 0, r * 0.96, 0.2, 0.3, 0.08, P.coolWindow, { bevel: 0.03 }), 15);
  goldenDome(m, 0, top, 0, r * 1.02, r * 0.95, P.violet, { ribs: level ? 8 : 0 });
  // The tube is drawn upright and then tipped 52 degrees, so both drums stay in line however the
  // frame is turned.
  m.at(0, top + r * 0.42, 0, { turn: 45, pitch: 52 }, () => {
    m.drum(0, 0.2, 0, 0.17, 0.8, P.gold, { sides: 12 });
    m.drum(0, 0.98, 0, 0.2, 0.08, P.coolWindow, { sides: 12 });
  });
  if (level) telescope(m, 0.92, y, 0.5, 1.15, 40);
  if (level > 1) orbit(m, 0, top + r * 0.6, 0, r * 1.45, 0.045, 16, 12);
}

/** A building on a round seal; its rim tells the level. */
const province = (build, level) => (m) => {
  // `plinth` gives the height of its top, which the building takes as its floor. Ground and rim
  // are picked by `level`, so both lists need an entry for each level.
  const y = plinth(m, 1.32, ['#8fae5a', '#cbbd9e', '#e2d8c6'][level], [P.copper, P.silver, P.gold][level]);
  build(m, y, level);
};

/**
 * A cell is a draw function, an object with its own `stage` values, or null for an empty place.
 * Cells run row by row: in `provinces` the outer loop is the level, so each row is one level and
 * each column one building, and the observatory of level 2 comes last, at index 11.
 */
export const sheets = {
  world: {
    columns: 4,
    rows: 3,
    cell: 128,
    stage: SIGN,
    cells: [
      { draw: base, stage: { ground: 0.77, width: 3.5 } },
      city,
      { draw: capital, stage: { width: 3.3 } },
      site('fort'),
      { draw: site('farm'), stage: { width: 3.8 } },
      site('mine'),
      { draw: site('relay'), stage: { width: 3.5, ground: 0.75 } },
      site('ruins'),
      site('lair'),
      { draw: (m) => m.at(0, 0, 0, { turn: 90 }, () => tank(m)), stage: { width: 3.9, ground: 0.7 } },
      null,
      null,
    ],
  },
  passages: {
    columns: 4,
    rows: 1,
    cell: [192, 256],
    stage: {
      ...BUILDING,
      azimuth: 0,
      elevation: 30,
      width: 3.05,
      ground: 0.84,
      reach: 3,
      centre: [0, 1.4, 0],
      contour: 0.75,
    },
    cells: [harvestBridge, forgeViaduct, frostArch, prismGate],
  },
  provinces: {
    columns: 4,
    rows: 3,
    stage: { ...BUILDING, width: 3.15, ground: 0.68, reach: 2.6, centre: [0, 0.9, 0], contour: 0.75, shadowMap: 512 },
    cells: LEVELS.flatMap((level) =>
      [granary, regionalFoundry, belfry, observatory].map((build) => province(build, level)),
    ),
  },
};
