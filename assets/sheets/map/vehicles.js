/** Who travels on the map, looking to the right: marching armies in their commander's colour, convoys and freight. */
import { TEAM, TEAM_LIGHT } from '../../kit/sites.js';
import { bars, barrel, cog, crate } from '../../kit/things.js';
import { car, drone, jet, lorry, soldier, tank, wheel } from '../../kit/vehicles.js';
import { P, tone } from '../../studio/palette.js';
import { UNIT } from '../../studio/stages.js';

const SIDES = [-1, 1];

/** Turned to the right, a little towards us. */
const right = (draw, stage = {}) => ({ draw: (m) => m.at(0, 0, 0, { turn: 62 }, () => draw(m)), stage });

/** An armoured carrier with soldiers' hatches and a flag on its roof. */
function carrier(m) {
  for (const side of SIDES) for (const z of [-1, -0.3, 0.4, 1.05]) wheel(m, side, 0.62, 0.34, z, 0.34, 0.28, '#c9b48a');
  // The side outline is drawn flat and given a thickness of 1.3; the turn of 90 lays its long axis
  // along the vehicle.
  m.at(0, 0.34, 0, { turn: 90 }, () =>
    m.plate(
      [
        [-1.5, 0.16],
        [-1.3, 0],
        [1.25, 0],
        [1.55, 0.4],
        [1.1, 0.95],
        [-1.45, 0.95],
      ],
      1.3,
      TEAM,
      { bevel: 0.1, shade: 0.25 },
    ),
  );
  // The hull ends at 0.34 + 0.95 = 1.29, so a roof panel from 1.28 is bedded in it; the hatches at
  // 1.4 sink into the panel in the same way, as it ends at 1.42.
  m.box(0, 1.28, -0.3, 1, 0.14, 1.9, P.ivory, { bevel: 0.05 });
  for (const z of [-0.8, 0.1]) m.drum(0, 1.4, z, 0.28, 0.12, '#5a5148', { sides: 12 });
  m.box(0, 0.92, 1.2, 0.8, 0.24, 0.14, '#9fd8cc', { bevel: 0.03, rough: 0.2 });
  for (const side of SIDES) {
    m.box(side * 0.66, 0.72, -0.2, 0.06, 0.3, 1.9, P.ivory, { bevel: 0.02 });
    m.ball(side * 0.42, 0.62, 1.5, 0.1, P.lamp, { sides: 10 });
  }
}

function scout(m) {
  // The drone is raised to 1.1, and the dome below is placed to match: change both heights
  // together.
  drone(m, { body: P.ivory, trim: TEAM, cargo: false, y: 1.1 });
  m.ball(0, 1.3, 0, [0.36, 0.2, 0.36], TEAM);
}

/** One step of a march; `stride` moves the feet. */
const step = (stride, lift) =>
  right((m) => soldier(m, 0, lift, 0, 1, 0, { scale: 2, stride, coat: TEAM, helmet: TEAM }), {
    width: 3.35,
    ground: 0.87,
  });

/** A fast raider with a ram and a gun. */
function interceptor(m) {
  car(m, 'buggy', '#b8402f');
  // The pitch of 90 makes the cones point forward. Local z then points down, so -0.12 lifts them
  // to a height of 0.32.
  m.at(0, 0.2, 1.05, { pitch: 90 }, () => {
    for (const x of [-0.36, 0, 0.36]) m.cone(x, 0, -0.12, 0.15, 0.42, P.bone, { sides: 6 });
  });
  m.at(0, 1.12, -0.1, () => {
    m.drum(0, 0, 0, 0.24, 0.2, P.dark, { sides: 10 });
    for (const x of [-0.1, 0.1]) m.beam([x, 0.2, -0.1], [x, 0.26, 0.95], 0.07, P.steel);
  });
  m.beam([-0.4, 0.6, -0.85], [-0.4, 1.7, -0.95], 0.03, P.dark);
  // The turn of 90 swings the pennant from across the vehicle to along it, so it trails behind the
  // pole.
  m.at(-0.4, 1.68, -0.95, { turn: 90 }, () =>
    m.plate(
      [
        [0, 0],
        [0.62, -0.14],
        [0, -0.36],
      ],
      0.04,
      '#2c2430',
      { bevel: 0.01 },
    ),
  );
}

/* What freight trucks carry; drawn on their bed, 1.1 wide and 1.9 long. */
const LOADS = [
  (m) => {
    for (const [x, z, goods] of [
      [-0.28, 0.6, P.coral],
      [0.28, 0.6, '#ffc94a'],
      [-0.28, 0, P.lightLeaf],
      [0.28, 0, P.coral],
      [-0.28, -0.6, '#ffc94a'],
      [0.28, -0.6, P.lightLeaf],
    ]) {
      m.box(x, 0, z, 0.5, 0.42, 0.54, P.plank, { bevel: 0.03 });
      // The four balls fill a square of two by two: the parity of `i` picks left or right, `i > 1`
      // the row. Shades climb from 0.9 to 1.08 so that they stay apart.
      for (let i = 0; i < 4; i++)
        m.ball(x + ((i % 2) - 0.5) * 0.22, 0.46, z + (i > 1 ? 0.12 : -0.12), 0.15, tone(goods, 0.9 + i * 0.06), {
          sides: 10,
        });
    }
  },
  (m) => {
    for (const z of [-0.45, 0.45])
      m.at(0, 0, z, { scale: 1.75 }, () => bars(m, 0, 0, 0, { colour: '#b4c4d6', metal: 0.25, rough: 0.3 }, 3));
  },
  (m) => {
    m.box(0, 0, 0, 1.05, 0.22, 1.8, '#4a3d66', { bevel: 0.05 });
    // Side crystals roll away from the middle, positive on the left and negative on the right, so
    // the cluster opens like a fan.
    for (const [x, z, h, lean] of [
      [0, 0, 1.15, 0],
      [-0.28, 0.5, 0.85, 14],
      [0.28, 0.45, 0.7, -14],
      [0.26, -0.5, 0.85, -12],
      [-0.26, -0.55, 0.7, 14],
    ])
      m.at(x, 0.12, z, { roll: lean }, () => m.crystal(0, 0, 0, 0.24, h, P.wonder));
  },
  (m) => {
    m.box(0, 0, 0, 1.1, 0.2, 1.85, P.dark, { bevel: 0.04 });
    cog(m, 0.05, 0.75, -0.5, 0.52, P.copper, { teeth: 9, thick: 0.24, turn: 90 });
    cog(m, 0.05, 0.66, 0.42, 0.44, P.steel, { teeth: 8, thick: 0.24, turn: 90, roll: 18 });
    barrel(m, -0.32, 0.2, 0.1, P.teal, 1.5);
  },
  (m) => {
    m.box(0, 0, 0, 1.1, 0.2, 1.85, P.coral, { bevel: 0.05 });
    // Pairs of radius and height. After the rim at 1.2 the outline turns back in and down to 0.9
    // on the axis, which hollows the cup.
    m.lathe(
      0,
      0.2,
      0,
      [
        [0.42, 0],
        [0.42, 0.12],
        [0.14, 0.2],
        [0.12, 0.45],
        [0.42, 0.75],
        [0.52, 1.2],
        [0.42, 1.2],
        [0, 0.9],
      ],
      P.gold,
      { sides: 18 },
    );
    for (const side of SIDES)
      m.at(0, 1.1, side * 0.5, { turn: 90 }, () => m.ring(0, 0, 0, 0.2, 0.06, P.gold, { upright: true }));
    for (const z of [-0.75, 0.75]) m.box(0, 0.18, z, 0.5, 0.3, 0.26, P.gold, { bevel: 0.05 });
  },
];
/**
 * Matched to `LOADS` by index: a further load needs a colour here, or its cab would be undefined.
 */
const CABS = [P.lightLeaf, P.orange, P.violet, P.teal, P.navy];

/** The escort rides an armoured truck under a shield. */
function escort(m) {
  lorry(m, {
    cab: P.teal,
    // Drawn in the frame of the truck's bed, so height 0 is the bed and not the road.
    load: () => {
      m.box(0, 0, 0, 1.25, 0.62, 1.85, P.ivory, { bevel: 0.1 });
      m.box(0, 0.2, 0, 1.3, 0.16, 1.9, P.teal, { bevel: 0.03 });
      m.drum(0, 0.6, 0, 0.4, 0.24, P.gold, { sides: 10 });
      // The barrels begin inside the gold turret, which spans 0.6 to 0.84, so no open end shows.
      for (const x of [-0.12, 0.12]) m.beam([x, 0.76, 0.1], [x, 0.84, 1.1], 0.08, P.steel);
    },
  });
}

const MAP = { ...UNIT, azimuth: 0, elevation: 27, ground: 0.74, contour: 0.8 };

/**
 * The last four cells of `columns-map` are one march cycle and their order matters: feet apart at
 * 0.2, nearly together at 0.03 with the body lifted by 0.05, then the same with the other foot
 * ahead. In `freight` the five loads and the jet fill the three by two places.
 */
export const sheets = {
  'columns-map': {
    columns: 4,
    rows: 2,
    cell: 128,
    stage: { ...MAP, ...TEAM_LIGHT, width: 3.5, ground: 0.76 },
    cells: [
      right(carrier),
      right((m) => tank(m, 0, { body: TEAM, trim: P.ivory, mark: P.gold }), { width: 3.9 }),
      right((m) =>
        lorry(m, {
          cab: TEAM,
          load: () => {
            // Crates of 0.85 stand 0.95 apart, which leaves a gap of about 0.1 between them.
            for (const z of [-0.5, 0.45]) crate(m, 0, 0, z, 0.85, 4);
          },
        }),
      ),
      right(scout, { width: 3, ground: 0.83 }),
      step(0.2, 0),
      step(0.03, 0.05),
      step(-0.2, 0),
      step(-0.03, 0.05),
    ],
  },
  caravans: {
    columns: 3,
    rows: 1,
    stage: { ...MAP, width: 3.7, ground: 0.72 },
    cells: [right((m) => lorry(m)), right(escort), right(interceptor, { width: 3.3, ground: 0.74 })],
  },
  freight: {
    columns: 3,
    rows: 2,
    stage: { ...MAP, width: 3.7, ground: 0.72 },
    cells: [
      ...LOADS.map((load, i) => right((m) => lorry(m, { cab: CABS[i], load }))),
      right((m) => jet(m, { body: '#b8402f', mark: '#2c2430', y: 1 }), { width: 4.1, ground: 0.76 }),
    ],
  },
};
