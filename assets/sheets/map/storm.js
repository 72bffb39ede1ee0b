/** Storm Isles: what stands on the islands, and the four groups of ships from above. */
import { pointedRoof } from '../../kit/fortress.js';
import { bush, palm } from '../../kit/nature.js';
import { ship } from '../../kit/ships.js';
import { barrel, crate, flag } from '../../kit/things.js';
import { walls } from '../../kit/building.js';
import { P, tone } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

const SIDES = [-1, 1];
const STONE = '#d8c8ae';

/** A paved round with a kerb, `r` wide to each side. */
function quay(m, r, paint = STONE) {
  // The wide drum reaches 0.2 and the paving starts at 0.16, so the two interlock.
  m.drum(0, -0.1, 0, r, 0.3, tone(paint, 0.84), { sides: 30, top: r * 0.97 });
  m.drum(0, 0.16, 0, r * 0.92, 0.08, paint, { sides: 30 });
  // Fourteen stones at 25.7 degrees make 359.8, a closed ring to the eye. The even count also lets
  // light and dark alternate across the join; an odd one would put two light stones side by side.
  for (let i = 0; i < 14; i++)
    m.at(0, 0, 0, { turn: i * 25.7 }, () =>
      m.box(0, 0.14, r * 0.93, 0.34, 0.16, 0.12, tone(paint, i % 2 ? 1.06 : 0.94), { bevel: 0.03 }),
    );
  // The top of the paving, 0.16 + 0.08. Callers use it as the floor for what they place, so it
  // must change with the drum above.
  return 0.24;
}

/**
 * Windows and roof are shares of `w`, `h` and `d`, so a house of another size keeps its
 * proportions: a height of 0.5 puts the windows at 0.18 and makes them 0.18 high.
 */
function house(m, x, y, z, w, h, d, roof, turn = 0) {
  m.at(x, y, z, { turn }, () => {
    const body = walls(m, 0, 0, 0, w, h, d, P.cream, { plinth: P.stone });
    body.left.windows(2, h * 0.36, { w: w * 0.17, h: h * 0.36, sill: false });
    body.right.window(0, h * 0.36, { w: w * 0.17, h: h * 0.36, sill: false });
    m.gable(0, body.top, 0, w * 1.24, h * 0.8, d * 1.16, roof, { rows: 4 });
  });
}

function port(m) {
  const y = quay(m, 2);
  m.at(-0.2, y, -0.5, { turn: 0 }, () => {
    const hall = walls(m, 0, 0, 0, 1.7, 1, 1.3, P.cream, { plinth: P.stone, corners: P.stone });
    hall.left.windows(3, 0.36, { w: 0.24, h: 0.36 });
    hall.right.door(0, { w: 0.34, h: 0.6 });
    m.hip(0, hall.top, 0, 2.2, 0.6, 1.8, P.teal, { flat: 0.4 });
    // The turret starts at 0.5 above the hall, inside the roof that is 0.6 high, and ends at 1,
    // where its own roof begins.
    m.box(0, hall.top + 0.5, 0, 0.74, 0.5, 0.6, P.cream, { bevel: 0.04 });
    m.hip(0, hall.top + 1, 0, 1.12, 0.6, 0.96, P.teal, { flat: 0.08 });
    flag(m, 0, hall.top + 1.5, 0, 0.7, P.gold, 1.2);
  });
  house(m, -1.3, y, 0.7, 0.8, 0.5, 0.7, P.coral, 0);
  house(m, 1.1, y, -1, 0.8, 0.55, 0.7, P.coral, 90);
  /* A boat at the pier. */
  m.box(1, 0.1, 1.15, 0.5, 0.14, 1.1, P.plank, { bevel: 0.03 });
  for (const z of [1.1, 1.55]) m.drum(1.26, -0.1, z, 0.06, 0.5, P.darkWood, { sides: 7 });
  // The boat is placed at 0 and not at `y`: it lies beside the quay, below the paving.
  m.at(1.78, 0, 1, { scale: 0.4 }, () => ship(m, { hull: P.coral, cloth: P.ivory, stripe: P.ivory, lamp: false }));
  crate(m, -0.2, y, 1.2, 0.34, 12);
  crate(m, 0.2, y, 1.05, 0.28, -20);
  barrel(m, -0.55, y, 1.3, P.wood, 1.2);
  palm(m, -1.6, y, -0.5, 1.2);
}

function beacon(m) {
  // The seed also sets the shade: 3 and 7 give 1.05, 5 gives 0.95 and 2 gives 1.
  for (const [x, z, r, seed] of [
    [0, 0, 1.5, 3],
    [-1, 0.6, 0.8, 5],
    [0.9, 0.8, 0.8, 7],
    [1, -0.7, 0.7, 2],
  ])
    m.rock(x, -0.05, z, [r, r * 0.42, r * 0.9], tone('#9a93a4', 0.9 + 0.05 * (seed % 4)), seed, { lumps: 1 });
  m.drum(0, 0.4, 0, 0.86, 0.3, P.stone, { sides: 20 });
  m.drum(0, 0.66, 0, 0.62, 2.3, P.white, { top: 0.42, sides: 22 });
  // The bands follow the taper of the tower and stay just outside it: at 1.72 the white wall is
  // about 0.528 wide and the band 0.535. Change the taper and these radii must be worked out
  // again, or the bands vanish into the wall.
  for (const [y, r] of [
    [0.98, 0.6],
    [1.72, 0.535],
    [2.42, 0.48],
  ])
    m.drum(0, y, 0, r, 0.36, P.coral, { top: r - 0.03, sides: 22, bevel: 0.01 });
  m.drum(0, 2.94, 0, 0.66, 0.12, P.navy, { sides: 18 });
  m.around(0, 3.04, 0, 10, () => m.box(0, 0, 0.6, 0.04, 0.22, 0.04, P.gold, { bevel: 0 }));
  // The spread makes a copy, so the stronger glow does not reach other users of `P.lamp`.
  m.drum(0, 3.04, 0, 0.34, 0.5, { ...P.lamp, glow: 1 }, { sides: 16 });
  pointedRoof(m, 0, 3.52, 0, 0.54, 0.56, P.coral);
  house(m, -0.95, 0.34, 0.75, 0.66, 0.42, 0.56, P.teal);
  bush(m, 0.9, 0.3, 0.6, 0.2, P.leaf, 3);
}

function docks(m) {
  const y = quay(m, 2, '#c9a678');
  /* A hull on the slip, half in planks. */
  m.at(0.35, y + 0.22, 0.55, { turn: 62, scale: 0.72 }, () =>
    ship(m, { hull: P.wood, trim: P.plank, masts: 1, cloth: P.ivory, stripe: P.orange, lamp: false }),
  );
  // Five pairs of props lean inward from 0.66 to 0.44. They share the place and turn of the hull
  // but not its scale, so their measures are in full size; move or turn the two together.
  for (const i of [-2, -1, 0, 1, 2])
    for (const side of SIDES)
      m.at(0.35, y, 0.55, { turn: 62 }, () =>
        m.beam([side * 0.66, 0, i * 0.42], [side * 0.44, 0.46, i * 0.42], 0.045, P.darkWood),
      );
  m.at(-0.5, y, -0.95, () => {
    for (const x of [-0.95, 0.95]) for (const z of [-0.5, 0.5]) m.drum(x, 0, z, 0.08, 0.95, P.darkWood, { sides: 8 });
    m.box(0, 0, -0.5, 1.9, 0.9, 0.1, P.wood, { bevel: 0.02 });
    // The ridge runs along x, so 2.3 covers the posts at 0.95 to each side and 1.5 those at 0.5 in
    // depth.
    m.gable(0, 0.92, 0, 1.5, 0.6, 2.3, P.orange, { alongX: true });
  });
  /* The crane. */
  m.at(1.25, y, -0.75, { turn: -38 }, () => {
    m.box(0, 0, 0, 0.5, 0.24, 0.5, P.darkStone, { bevel: 0.04 });
    m.beam([0, 0.2, 0], [0, 1.9, 0], 0.08, '#f2b32c');
    m.beam([0, 1.75, 0], [-1.25, 2.45, 0.2], 0.07, '#f2b32c');
    m.beam([0, 1.1, 0], [-0.7, 2.1, 0.1], 0.04, '#f2b32c');
    // The rope drops straight from the tip of the jib and ends at 1.5, just inside the load, whose
    // top is at 1.52.
    m.beam([-1.25, 2.45, 0.2], [-1.25, 1.5, 0.2], 0.02, P.dark);
    m.box(-1.25, 1.3, 0.2, 0.34, 0.22, 0.26, P.coral, { bevel: 0.03 });
  });
  // Every other plank lies 0.11 higher, which makes the pile look loosely stacked.
  for (let i = 0; i < 4; i++)
    m.beam(
      [-1.6, y + 0.08 + 0.11 * (i % 2), 0.5 + i * 0.13],
      [-0.8, y + 0.08 + 0.11 * (i % 2), 0.75 + i * 0.13],
      0.07,
      P.plank,
    );
  barrel(m, 1.35, y, 0.5, P.wood, 1.2);
}

function spire(m) {
  const pearl = '#f4ecdc';
  m.drum(0, -0.1, 0, 2, 0.3, P.navy, { sides: 36 });
  m.drum(0, 0.16, 0, 1.86, 0.1, pearl, { sides: 36 });
  m.ring(0, 0.26, 0, 1.6, 0.05, P.wonder, { sides: 48 });
  m.drum(0, 0.24, 0, 1.1, 0.3, pearl, { sides: 30 });
  m.ring(0, 0.54, 0, 1.06, 0.06, P.gold, { sides: 40 });
  m.lathe(
    0,
    0.5,
    0,
    [
      [0.82, 0],
      [0.5, 0.5],
      [0.36, 1.3],
      [0.44, 1.5],
      [0, 1.5],
    ],
    pearl,
    { sides: 24, smooth: true },
  );
  // The last argument turns the four buttresses by 45 degrees, onto the diagonals.
  m.around(
    0,
    0.26,
    0,
    4,
    () => {
      m.beam([0, 0, 1.5], [0, 1.1, 0.95], 0.09, pearl, { end: 0.06 });
      // Starts where the pearl beam ends, so that point must stay the same in both. The tip
      // reaches 0.26 + 1.72 = 1.98, close to the widened head of the column.
      m.beam([0, 1.1, 0.95], [0, 1.72, 0.48], 0.06, P.gold, { end: 0.03 });
      m.crystal(0, 0, 1.62, 0.13, 0.5, P.wonder);
    },
    45,
  );
  m.crystal(0, 2.06, 0, 0.44, 1.75, P.wonder, { glow: 0.5 });
  // The two rings tilt in opposite directions, so they cross around the crystal.
  for (const [y, r, pitch, roll] of [
    [2.7, 0.86, 12, -14],
    [2.9, 0.66, -14, 16],
  ])
    m.at(0, y, 0, { pitch, roll }, () => m.ring(0, 0, 0, r, 0.05, P.gold, { sides: 44 }));
}

const FROM_ABOVE = { ...DAY, azimuth: 0, elevation: 80, width: 4.3, ground: 0.5, centre: [0, 0.6, 0], outline: 0.02 };

/** Bow to the right; the second group has two masts. */
const vessel = (look, masts) => (m) =>
  m.at(-0.24, 0, 0.1, { turn: 90, scale: [1.3, 0.9, 1] }, () => ship(m, { ...look, masts, lean: 46, lamp: false }));

const AZURE = { hull: '#1f86b4', trim: P.white, cloth: '#f4fbff', stripe: '#2fc4ec' };
const CORAL = { hull: '#c2443a', trim: P.gold, cloth: '#fff4e6', stripe: '#ff6a56' };

/**
 * The port alone brings its own `stage` values, with a wider view than the sheet's. The fleet goes
 * by colour first and then by masts, one before two.
 */
export const sheets = {
  'storm-posts': {
    columns: 4,
    rows: 1,
    cell: [250, 280],
    stage: { ...DAY, azimuth: 32, elevation: 40, width: 4.8, ground: 0.71, centre: [0, 1.2, 0] },
    cells: [{ draw: port, stage: { width: 5.05, ground: 0.69 } }, beacon, docks, spire],
  },
  'storm-fleet': {
    columns: 4,
    rows: 1,
    cell: 128,
    stage: FROM_ABOVE,
    cells: [vessel(AZURE, 1), vessel(AZURE, 2), vessel(CORAL, 1), vessel(CORAL, 2)],
  },
};
