/** The power plant: solid, elite and ascended. */
import { pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { lamp, solarPanel } from '../things.js';
import { person } from '../people.js';

/**
 * One shade serves the pad and its matching details in the three builders below, so changing it
 * recolours the emblem, the roof units, the window strips and the people together.
 */
const YELLOW = '#f2c13a';
/**
 * Corner points of the bolt in order round its edge, so swapping two would make the outline cross
 * itself. It is centred on the origin and runs from -0.42 to 0.42 in height, which lets callers
 * size it with `scale` alone: 0.42 gives a half height of about 0.18, 0.62 about 0.26.
 */
const BOLT = [
  [0.05, 0.42],
  [-0.2, -0.04],
  [-0.03, -0.04],
  [-0.09, -0.42],
  [0.2, 0.08],
  [0.03, 0.08],
  [0.14, 0.42],
];

/** An insulator coil with a glowing ball. */
const coil = (m, x, y, z, h = 0.7) => {
  m.drum(x, y, z, 0.11, 0.1, P.steel, { sides: 10 });
  // Spacing and thickness grow with h, but the first disc stays 0.1 above the foot. With h = 0.6
  // the top disc ends at 0.508 and the ball starts at 0.56. Below about 0.44 the two would meet.
  for (let i = 0; i < 5; i++) m.drum(x, y + 0.1 + i * h * 0.15, z, 0.1, h * 0.08, P.copper, { sides: 12 });
  m.drum(x, y, z, 0.04, h, P.steel, { sides: 8 });
  m.ball(x, y + h + 0.05, z, 0.09, P.wonder, { sides: 12 });
};

/**
 * Three builders in rising order, where the second argument to `pad` is the array index plus one.
 * Each draws straight into m and returns nothing. `pad` has to come first because it returns y,
 * the ground height that the rest is measured from. `walls` then gives back the roof height as
 * `top` and the faces that doors, windows and emblems hang on.
 */
export const power = [
  function solid(m) {
    const y = pad(m, 1, YELLOW, 23);
    const plant = walls(m, -0.55, y, 0, 1.5, 1.05, 2, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.55, plant.top - 0.03, 0, 1.64, 0.12, 2.14, P.stone);
    m.box(-0.55, plant.top + 0.06, 0, 1.45, 0.06, 1.95, '#8f8a88', { bevel: 0.01 });
    for (const z of [-0.55, 0.1, 0.75]) {
      m.box(-0.55, plant.top + 0.1, z, 0.9, 0.2, 0.44, P.steel);
      // The yellow disc starts 0.01 inside the top of the steel box, which ends at +0.3. The dark
      // disc after it is narrower, 0.11 against 0.15, and ends 0.01 higher, so a yellow rim stays
      // visible.
      for (const x of [-0.78, -0.32]) m.drum(x, plant.top + 0.29, z, 0.15, 0.04, YELLOW, { sides: 14 });
      for (const x of [-0.78, -0.32]) m.drum(x, plant.top + 0.32, z, 0.11, 0.02, P.dark, { sides: 14 });
    }
    plant.left.bricks(10, P.brick, 4).door(0.38, { w: 0.42, h: 0.6, paint: P.navy });
    plant.left.put(-0.28, 0.55, () =>
      m.at(0, 0, 0.05, () => {
        m.plate(
          [
            [-0.28, -0.24],
            [0.28, -0.24],
            [0, 0.28],
          ],
          0.05,
          YELLOW,
          { bevel: 0.015 },
        );
        // Scaled down, the bolt reaches from about -0.2 to 0.16 in height and stays inside the
        // triangle, whose edges run from -0.24 to 0.28.
        m.at(0, -0.02, 0.04, { scale: 0.42 }, () => m.plate(BOLT, 0.06, P.dark, { bevel: 0 }));
      }),
    );
    plant.right.bricks(10, P.brick, 5).windows(4, 0.36, { w: 0.28, h: 0.42 });
    /* The cooling tower, where the steam comes from. */
    m.lathe(
      0.78,
      y,
      -0.95,
      [
        [0.62, 0],
        [0.5, 0.6],
        [0.42, 1.2],
        [0.42, 1.6],
        [0.47, 2.05],
        [0.4, 2.05],
        [0.36, 1.7],
        [0, 1.7],
      ],
      P.ivory,
      { sides: 24, smooth: false, shade: 0.3 },
    );
    // The bands must follow the tower's profile. Between heights 1.6 and 2.05 the radius grows
    // from 0.42 to 0.47, giving about 0.433 at 1.72 and 0.451 at 1.88, so these radii keep each
    // band just outside the wall.
    for (const [up, r] of [
      [1.72, 0.45],
      [1.88, 0.465],
    ])
      m.ring(0.78, y + up, -0.95, r, 0.04, P.coral, { sides: 32 });
    coil(m, 1.02, y, 0.15, 0.75);
    coil(m, 1.32, y, 0.15, 0.6);
    m.box(1.15, y, 0.75, 0.55, 0.42, 0.5, P.steel);
    for (let i = 0; i < 4; i++) m.box(1.43, y + 0.05, 0.58 + i * 0.11, 0.03, 0.32, 0.05, P.iron, { bevel: 0.005 });
    for (const x of [1, 1.3]) m.drum(x, y + 0.4, 0.75, 0.05, 0.22, P.copper, { sides: 8 });
    // Both cables end on top of the copper post at x = 1, which rises from 0.4 to 0.62. This one
    // leaves the plant's side wall at x = 0.2, the next leaves the ball of the 0.75 coil at height
    // 0.8.
    m.beam([0.22, y + 0.8, 0.4], [1, y + 0.62, 0.75], 0.012, P.dark);
    m.beam([1.02, y + 0.8, 0.15], [1, y + 0.62, 0.75], 0.012, P.dark);
    person(m, 0.55, y, 1.25, YELLOW, 50, { hat: 'helmet', holds: 'board' });
    person(m, -0.9, y, 1.4, P.navy, 40, { hat: 'helmet' });
    lamp(m, 1.45, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, YELLOW, 23);
    const plant = walls(m, -0.4, y, 0.25, 1.9, 0.9, 1.5, P.ivory, { bevel: 0.08 });
    m.box(-0.4, y, 0.25, 1.98, 0.18, 1.58, P.navy, { bevel: 0.03 });
    m.box(-0.4, plant.top - 0.02, 0.25, 2, 0.1, 1.6, YELLOW, { bevel: 0.03 });
    for (const x of [-0.95, -0.3]) solarPanel(m, x, plant.top + 0.08, 0.3, 0.62, 1, 0, 18);
    plant.left.windows(4, 0.28, { w: 0.3, h: 0.38, frame: P.navy });
    plant.right.put(0, 0.5, () =>
      m.at(0, 0, 0.06, () => {
        // Pitching the drum by 90 turns its flat side outwards, so that it forms a round backing
        // for the bolt.
        m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 0.32, 0.06, P.navy, { sides: 20 }));
        m.at(0, 0, 0.07, { scale: 0.62 }, () => m.plate(BOLT, 0.08, YELLOW, { glow: 0.3, night: 1.4 }));
      }),
    );
    /* Two turbines behind glass and a mast of wind wheels. */
    m.lathe(
      0.75,
      y,
      -0.95,
      [
        [0.56, 0],
        [0.46, 0.6],
        [0.39, 1.2],
        [0.4, 1.9],
        [0.44, 2.2],
        [0.38, 2.2],
        [0.34, 1.9],
        [0, 1.9],
      ],
      P.ivory,
      { sides: 24, shade: 0.3 },
    );
    // The lowest band needs the wider radius because the tower is about 0.51 there, while it
    // measures 0.39 and 0.41 at the two upper heights.
    for (const up of [0.3, 1.2, 2]) m.ring(0.75, y + up, -0.95, up === 0.3 ? 0.52 : 0.42, 0.035, P.gold, { sides: 32 });
    m.beam([-0.75, y, -1.1], [-0.75, y + 2.3, -1.1], 0.06, P.white, { end: 0.035 });
    // The hub sits 0.1 in front of the mast in z, and the blades another 0.1 out along the turned
    // axis, so they pass clear of the pole.
    m.at(-0.75, y + 2.3, -1, { turn: 45 }, () => {
      m.ball(0, 0, 0, [0.08, 0.08, 0.14], P.navy);
      for (let i = 0; i < 3; i++)
        m.at(0, 0, 0.1, { roll: i * 120 + 15 }, () =>
          m.plate(
            [
              [-0.03, 0],
              [0.05, 0.2],
              [0.02, 0.85],
              [-0.02, 0.85],
              [-0.05, 0.2],
            ],
            0.03,
            P.white,
            { bevel: 0.008 },
          ),
        );
    });
    coil(m, 1.05, y, 0.05, 0.85);
    coil(m, 1.05, y, 0.5, 0.85);
    coil(m, 1.05, y, 0.95, 0.85);
    person(m, 0.8, y, 1.35, YELLOW, 40, { hat: 'helmet', holds: 'board' });
    person(m, 0, y, 1.38, P.navy, 70, { hat: 'helmet' });
  },

  function ascended(m) {
    const y = pad(m, 3, YELLOW, 23);
    m.drum(0, y, 0, 1.2, 0.35, P.navy, { top: 1.08, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.36, 0, 1.06, 0.05, P.gold);
    m.drum(0, y + 0.34, 0, 0.7, 0.45, P.pearl, { top: 0.45, sides: 12 });
    m.drum(0, y + 0.78, 0, 0.42, 0.1, P.gold, { top: 0.5, sides: 12 });
    /* Caught lightning in a cage of gold. */
    m.at(0, y + 1.75, 0, () => {
      // Spreading the palette entry into a new object keeps its other glass settings and leaves
      // the shared entry unchanged.
      m.ball(0, 0, 0, 0.7, { ...P.clearGlass, colour: '#bff4ff', opacity: 0.25 }, { sides: 28 });
      m.ball(0, 0, 0, 0.24, { colour: '#fff0a8', glow: 0.7, night: 2 });
      // Each bolt is three beams, each starting where the last one ended. The first starts at 0.2,
      // inside the core of radius 0.24, and the last ends near 0.67, just within the glass at 0.7.
      // The uneven pitch steps of 41 scatter the six in different directions.
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { turn: i * 60 + 20, pitch: 30 + i * 41 }, () => {
          m.beam([0, 0.2, 0], [0.09, 0.4, 0.03], 0.028, P.wonder, { end: 0.022 });
          m.beam([0.09, 0.4, 0.03], [-0.02, 0.5, -0.02], 0.022, P.wonder);
          m.beam([-0.02, 0.5, -0.02], [0.05, 0.67, 0], 0.018, P.wonder, { end: 0.008 });
        });
      // An upright hoop shows on both sides of the ball, so three hoops 60 degrees apart make six
      // evenly spaced ribs.
      for (const turn of [45, 105, 165])
        m.at(0, 0, 0, { turn }, () => m.ring(0, 0, 0, 0.76, 0.035, P.gold, { upright: true, sides: 40 }));
      m.ring(0, 0, 0, 0.77, 0.04, P.gold, { sides: 40 });
      m.cone(0, 0.74, 0, 0.1, 0.35, P.gold, { sides: 8 });
    });
    m.around(0, y, 0, 4, () => coil(m, 0, 0.2, 1.25, 1.05), 45);
    // The base narrows from 1.2 to 1.08 over its height of 0.35. At the windows' middle, 0.18 up,
    // it measures about 1.14, so boxes centred at 1.13 sit half sunk in the slope.
    m.around(
      0,
      y,
      0,
      8,
      () => m.box(0, 0.08, 1.13, 0.3, 0.2, 0.08, { ...P.window, colour: YELLOW }, { bevel: 0.02 }),
      22,
    );
    person(m, 0.5, y, 1.4, YELLOW, 20, { hat: P.gold, holds: 'board' });
    person(m, 1.42, y, 0.45, YELLOW, 80, { hat: P.gold });
  },
];
