/** Where the town makes and repairs: garage, workshop, power plant, quarry; each solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, crate, lamp, solarPanel } from '../things.js';
import { bush } from '../nature.js';
import { person } from '../people.js';
import { car, lorry, tank } from '../vehicles.js';

/** A cog wheel facing +z. */
export function cog(m, x, y, z, r, paint, { teeth = 10, thick = 0.14, turn = 0, roll = 0 } = {}) {
  // The outline takes four points per tooth at shares of one tooth's pitch. With ten teeth the
  // pitch is 36 degrees: the crown at full radius runs from about 5 to 15 degrees, and the root at
  // 0.8 of the radius from about 20 to the next tooth.
  const outline = [];
  for (let i = 0; i < teeth; i++)
    for (const [share, size] of [
      [0, 0.8],
      [0.14, 1],
      [0.42, 1],
      [0.56, 0.8],
    ]) {
      // Sine for x and cosine for y start the first tooth at the top and go clockwise as seen from
      // +z.
      const a = ((i + share) / teeth) * Math.PI * 2;
      outline.push([Math.sin(a) * r * size, Math.cos(a) * r * size]);
    }
  // 0.4488 is a full turn in radians divided by 14, so the points close the circle. It must change
  // with the length of the array.
  const hole = Array.from({ length: 14 }, (_, i) => [Math.cos(i * 0.4488) * r * 0.3, Math.sin(i * 0.4488) * r * 0.3]);
  // The wheel is centred on x, y, z, so one that stands on the ground needs its radius added to y.
  m.at(x, y, z, { turn, roll }, () => {
    m.plate(outline, thick, paint, { bevel: 0.025, holes: [hole] });
    // The plate is centred in depth, so half the thickness puts this ring on the front face. The
    // back stays plain.
    m.ring(0, 0, thick / 2, r * 0.55, r * 0.05, tone(paint, 1.15), { upright: true });
  });
}

/**
 * Rings climb 0.11 apiece and odd ones shift 0.02 along x, so the stack looks hand-piled. The
 * first centre sits 0.06 up, and count sets the height.
 */
const tyres = (m, x, y, z, count = 3) => {
  for (let i = 0; i < count; i++)
    m.ring(x + (i % 2) * 0.02, y + 0.06 + i * 0.11, z, 0.13, 0.06, '#33363f', { sides: 18 });
};

function fuelPump(m, x, y, z, paint = P.coral) {
  m.box(x, y, z, 0.24, 0.52, 0.18, paint);
  m.box(x, y + 0.3, z + 0.08, 0.17, 0.14, 0.05, P.white, { bevel: 0.01 });
  m.ball(x, y + 0.6, z, 0.09, P.lamp, { sides: 12 });
  m.beam([x + 0.13, y + 0.4, z], [x + 0.22, y + 0.12, z + 0.05], 0.018, P.dark);
}

export const garage = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 21);
    const hall = walls(m, -0.35, y, -0.5, 2.1, 1.05, 1.7, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.35, hall.top - 0.03, -0.5, 2.24, 0.12, 1.84, P.coral);
    m.box(-0.35, hall.top + 0.06, -0.5, 2.05, 0.05, 1.65, '#9a9690', { bevel: 0.01 });
    // The two bays are 0.92 wide and centred 1.06 apart, so 0.14 of wall is left between them.
    for (const u of [-0.53, 0.53])
      hall.left.put(u, 0, () => {
        m.box(0, 0, 0, 0.92, 0.8, 0.1, P.stone, { bevel: 0.02 });
        // One test tells the bays apart: the one at -0.53 gets six slats and looks shut, the other
        // a dark panel and looks open.
        if (u < 0)
          for (let i = 0; i < 6; i++)
            m.box(0, 0.02 + i * 0.12, 0.05, 0.76, 0.11, 0.05, tone(P.silver, 0.92 + (i % 2) * 0.1), { bevel: 0.015 });
        else m.box(0, 0, 0.05, 0.76, 0.7, 0.02, '#3a3038', { bevel: 0.01 });
      });
    hall.right.bricks(14, P.brick, 3).windows(3, 0.42, { w: 0.36, h: 0.34 });
    m.at(-0.35, hall.top + 0.08, 0.12, () => {
      m.box(0, 0, 0, 1.1, 0.4, 0.08, P.white, { bevel: 0.02 });
      cog(m, -0.32, 0.2, 0.06, 0.15, P.coral, { thick: 0.05, teeth: 8 });
      for (const i of [0, 1, 2]) m.box(0.12 + i * 0.14, 0.12, 0.05, 0.1, 0.16, 0.03, P.dark, { bevel: 0.01 });
    });
    m.box(0.4, hall.top + 0.08, -0.9, 0.42, 0.22, 0.42, P.steel);
    m.at(0.42, y, 0.85, { turn: 25, scale: 0.45 }, () => car(m, 'hatch', P.teal));
    m.at(-0.95, y, 1.05, { turn: 10, scale: 0.42 }, () => car(m, 'buggy', P.orange));
    tyres(m, 1.05, y, -0.2);
    tyres(m, 1.32, y, 0.02, 2);
    fuelPump(m, 1.2, y, 0.75);
    fuelPump(m, 1.2, y, 1.15, P.teal);
    person(m, -0.2, y, 0.75, P.coral, 90, { hat: 'cap', holds: 'tool' });
    person(m, 0.75, y, 1.4, P.navy, -120, { hat: 'cap' });
    barrel(m, 1.35, y, -0.75, P.coral);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 21);
    const hall = walls(m, -0.35, y, -0.45, 2.2, 1.15, 1.8, P.ivory, { bevel: 0.08 });
    m.box(-0.35, y, -0.45, 2.28, 0.2, 1.88, P.navy, { bevel: 0.03 });
    m.at(-0.35, hall.top - 0.02, -0.45, { turn: 90 }, () =>
      m.plate(
        [
          [-1, 0],
          [1, 0],
          [1, 0.18],
          [0.4, 0.45],
          [-0.4, 0.45],
          [-1, 0.18],
        ],
        2.35,
        P.coral,
        { bevel: 0.05 },
      ),
    );
    // The flat of the roof lies 0.43 above hall.top, so these skylights, which start at 0.38, show
    // 0.03. Their depth of 0.5 fits the flat, which is 0.8 across.
    for (const x of [-1.1, -0.35, 0.4]) m.box(x, hall.top + 0.38, -0.45, 0.5, 0.08, 0.5, P.coolWindow, { bevel: 0.02 });
    hall.left.put(-0.5, 0, () => {
      m.box(0, 0, 0, 1, 0.92, 0.12, P.gold, { bevel: 0.03 });
      m.box(0, 0, 0.05, 0.86, 0.84, 0.04, '#2c2a3a', { bevel: 0.01 });
    });
    hall.left.put(0.58, 0, () => {
      m.box(0, 0, 0, 0.86, 0.92, 0.12, P.gold, { bevel: 0.03 });
      for (let i = 0; i < 6; i++)
        m.box(0, 0.02 + i * 0.135, 0.06, 0.74, 0.125, 0.05, i === 3 ? P.coral : P.silver, { bevel: 0.015 });
    });
    hall.right.windows(3, 0.55, { w: 0.4, h: 0.34, frame: P.navy });
    m.at(-0.85, y, 0.8, { turn: 4, scale: 0.42 }, () => tank(m, 1));
    m.at(0.55, y, 1.02, { turn: 20, scale: 0.42 }, () => car(m, 'van', P.coral));
    /* A lifting arm over a work bay. */
    m.drum(1.18, y, 0, 0.2, 0.16, P.navy, { sides: 10 });
    m.beam([1.18, y + 0.14, 0], [1.1, y + 0.95, 0.1], 0.07, P.gold);
    m.ball(1.1, y + 0.95, 0.1, 0.1, P.coral);
    m.beam([1.1, y + 0.95, 0.1], [1.15, y + 0.75, 0.62], 0.055, P.gold);
    m.ball(1.15, y + 0.73, 0.65, 0.07, P.steel);
    tyres(m, 1.2, y, 0.65, 3);
    bars(m, 1.32, y, -0.7, P.steel, 2, 90);
    person(m, -0.12, y, 1.05, P.coral, -90, { hat: 'helmet', holds: 'tool' });
    person(m, 1.15, y, 1.35, P.navy, -90, { hat: 'helmet', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 21);
    m.drum(0, y, 0, 1.15, 0.3, '#4a4560', { top: 1.05, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.03, 0.05, P.gold);
    m.drum(0, y + 0.29, 0, 0.8, 0.03, P.wonder, { sides: 24, glow: 0.08 });
    /* Four arms work on a vehicle that floats in their middle. */
    m.at(0, y + 1.15, 0, { turn: 25, scale: 0.62 }, () =>
      lorry(m, { cab: P.coral, load: () => [-0.45, 0.45].forEach((z) => crate(m, 0, 0, z, 0.62, 4, P.pearl)) }),
    );
    orbit(m, 0, y + 1.35, 0, 1.25, 0.045, 6, 8);
    orbit(m, 0, y + 1.35, 0, 1.12, 0.025, -8, 5, P.wonder);
    // Each arm is drawn in a frame where z is the distance from the centre. The step is 90 degrees
    // and the start 45, which sets the arms on the diagonals.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0.2, 1.2, 0.17, 0.3, P.pearl, { sides: 8 });
        m.beam([0, 0.45, 1.2], [0, 1.55, 1.42], 0.075, P.pearl);
        m.ball(0, 1.55, 1.42, 0.12, P.gold);
        m.beam([0, 1.55, 1.42], [0, 2.05, 0.85], 0.055, P.gold);
        m.ball(0, 2.05, 0.85, 0.08, P.coral);
        m.cone(0, 1.78, 0.78, 0.05, 0.22, P.wonder, { sides: 6 });
      },
      45,
    );
    m.at(0, y + 2.5, 0, { turn: 45 }, () => cog(m, 0, 0, 0, 0.32, P.gold, { thick: 0.12 }));
    m.around(0, y, 0, 12, () => m.box(0, 0.06, 1.1, 0.24, 0.16, 0.08, P.window, { bevel: 0.02 }));
    person(m, 0.5, y, 1.4, P.coral, 30, { hat: P.gold, holds: 'tool' });
    person(m, 1.4, y, 0.5, P.coral, 70, { hat: P.gold });
  },
];

export const workshop = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 22);
    const house = walls(m, -0.35, y, -0.35, 1.9, 1.05, 1.8, P.cream, { plinth: P.stone });
    house.left.timber(P.darkWood, 3).door(0, { w: 0.6, h: 0.7 }).window(-0.62, 0.38, { w: 0.26 });
    house.right.timber(P.darkWood, 3).windows(3, 0.4, { w: 0.32, h: 0.34 });
    house.left.window(0.62, 0.38, { w: 0.26 });
    m.gable(-0.35, house.top - 0.02, -0.35, 2.2, 0.8, 2.1, P.orange, { alongX: true, shade: 0.3 });
    // The dormer starts within the main roof, and its front at z = 0.6 stands 0.05 ahead of the
    // house wall. Its gable lacks alongX, so the end of it faces front.
    const dormer = walls(m, -0.35, y + 1.1, 0.3, 0.7, 0.35, 0.6, P.cream);
    m.gable(-0.35, dormer.top, 0.3, 0.9, 0.34, 0.75, P.orange);
    // The dormer roof reaches forward to z = 0.675. The cog's centre at 0.68 keeps its front half
    // clear of that edge.
    cog(m, -0.35, y + 1.32, 0.68, 0.22, P.gold, { thick: 0.08 });
    m.drum(0.3, y + 1.5, -0.7, 0.13, 0.75, P.brick, { sides: 8 });
    /* Benches, saw, half a cart wheel: somebody is always making something. */
    m.at(1.08, y, 0.35, { turn: 90 }, () => {
      m.box(0, 0.26, 0, 0.95, 0.06, 0.4, P.plank, { bevel: 0.015 });
      for (const x of [-0.4, 0.4]) m.box(x, 0, 0, 0.06, 0.27, 0.34, P.darkWood, { bevel: 0.01 });
      m.box(-0.25, 0.32, 0, 0.2, 0.08, 0.14, P.steel, { bevel: 0.02 });
      m.at(0.2, 0.33, 0, { pitch: -12 }, () =>
        m.plate(
          [
            [-0.2, 0],
            [0.2, 0],
            [0.2, 0.06],
            [-0.2, 0.14],
          ],
          0.02,
          P.silver,
          { bevel: 0 },
        ),
      );
    });
    // Lifted by its own radius of 0.24, so the wheel touches the ground.
    cog(m, 1.2, y + 0.24, -0.75, 0.24, P.copper, { turn: 60, roll: 10 });
    m.at(0.55, y, 1.25, { turn: 10 }, () => {
      for (let i = 0; i < 5; i++)
        m.box(0, i * 0.05, 0, 0.75, 0.045, 0.26 - i * 0.03, tone(P.plank, 0.92 + (i % 2) * 0.15), { bevel: 0.008 });
    });
    crate(m, -1.25, y, 1.15, 0.3);
    barrel(m, -0.92, y, 1.3);
    person(m, 0.78, y, 0.35, P.orange, 90, { hat: 'cap', holds: 'tool' });
    person(m, -0.25, y, 1.25, P.green, 50);
    person(m, 1.25, y, 1.2, P.orange, -100, { hat: 'cap' });
    lamp(m, -1.42, y, 0.72);
  },

  function elite(m) {
    const y = pad(m, 2, P.orange, 22);
    const hall = walls(m, -0.35, y, -0.35, 2, 1.1, 1.95, P.ivory, { bevel: 0.08 });
    m.box(-0.35, y, -0.35, 2.08, 0.2, 2.03, P.navy, { bevel: 0.03 });
    m.box(-0.35, hall.top - 0.02, -0.35, 2.12, 0.1, 2.07, P.gold, { bevel: 0.03 });
    m.hip(-0.35, hall.top + 0.07, -0.35, 2, 0.55, 1.95, P.orange, { flat: 0.5 });
    m.at(-0.35, hall.top + 0.9, -0.35, { turn: 45 }, () => {
      // The foot sinks into the roof: it starts 0.58 above hall.top and the hip ends at 0.62. The
      // big cog in turn reaches 0.08 below the foot's top, so the emblem holds together.
      m.box(0, -0.32, 0, 0.3, 0.2, 0.3, P.navy);
      cog(m, 0, 0.3, 0, 0.5, P.gold, { thick: 0.2, teeth: 12 });
      cog(m, 0.5, -0.08, 0.14, 0.26, P.copper, { teeth: 9 });
    });
    hall.left
      .door(0, { w: 0.7, h: 0.74, paint: P.orange, frame: P.gold })
      .window(-0.68, 0.36, { w: 0.34, h: 0.42, frame: P.navy })
      .window(0.68, 0.36, { w: 0.34, h: 0.42, frame: P.navy });
    hall.right.windows(3, 0.36, { w: 0.38, h: 0.42, frame: P.navy });
    /* A moving belt carries crates out of the side. */
    m.box(1.12, y + 0.2, 0.1, 0.34, 0.08, 2, P.dark, { bevel: 0.02 });
    for (const z of [-0.7, 0.1, 0.9])
      for (const x of [0.98, 1.26]) m.box(x, y, z, 0.05, 0.2, 0.05, P.steel, { bevel: 0.01 });
    // Crates ride at y + 0.28, the leg height of 0.2 plus the belt's 0.08.
    for (const [z, paint] of [
      [-0.55, P.plank],
      [0.1, P.plank],
      [0.75, P.plank],
    ])
      crate(m, 1.12, y + 0.28, z, 0.25, 0, paint);
    person(m, 0.78, y, 0.85, P.orange, 90, { hat: 'helmet', holds: 'tool' });
    person(m, 1.1, y, 1.42, P.navy, 180, { hat: 'helmet' });
    bars(m, -0.95, y, 1.25, P.copper, 3, 0);
    cog(m, -0.3, y + 0.24, 1.2, 0.24, P.steel, { turn: 12, roll: 8 });
    person(m, 0.2, y, 1.3, P.orange, 60, { hat: 'helmet', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.orange, 22);
    m.drum(0, y, 0, 1.2, 0.45, P.pearl, { top: 1.08, sides: 10, bevel: 0.06 });
    m.ring(0, y + 0.46, 0, 1.06, 0.05, P.gold);
    m.drum(0, y + 0.44, 0, 0.85, 0.7, P.pearl, { top: 0.7, sides: 10 });
    m.around(0, y + 0.55, 0, 10, () => m.box(0, 0, 0.76, 0.26, 0.42, 0.09, P.window, { bevel: 0.03 }), 0);
    m.drum(0, y + 1.12, 0, 0.76, 0.1, P.gold, { sides: 10 });
    m.drum(0, y + 1.2, 0, 0.3, 0.35, P.orange, { top: 0.16, sides: 10 });
    /* A clockwork of floating wheels. */
    m.at(0, y + 2.15, 0, { turn: 45 }, () => {
      cog(m, 0, 0, 0, 0.58, P.gold, { thick: 0.2, teeth: 14 });
      m.ball(0, 0, 0, 0.17, P.wonder);
      // The centre lies about 0.88 from the hub, the sum of the radii 0.58 and 0.3, so the rims
      // just meet. The next two wheels sit at 0.87 and 0.83 for sums of 0.85 and 0.8. Change a
      // radius and the place must change too.
      cog(m, -0.72, 0.5, 0.05, 0.3, P.copper, { teeth: 9, thick: 0.16 });
      cog(m, 0.74, 0.46, -0.02, 0.27, P.silver, { teeth: 8, thick: 0.16 });
      cog(m, 0.66, -0.5, 0.06, 0.22, P.orange, { teeth: 8, thick: 0.14 });
    });
    m.around(
      0,
      y,
      0,
      4,
      (i) => {
        m.beam([0, 0, 1.32], [0, 1.2, 1.22], 0.09, P.pearl, { end: 0.06 });
        m.ball(0, 1.25, 1.22, 0.11, P.gold);
        m.beam([0, 1.25, 1.22], [0, 1.05, 0.86], 0.035, P.gold);
        // around hands its callback an index, and the odd test puts a flame on two of the four
        // arms.
        if (i % 2) m.ball(0, 1.02, 0.84, 0.06, P.fire);
      },
      45,
    );
    bars(m, 1.35, y, 0.3, P.gold, 2, 90);
    person(m, 0.4, y, 1.38, P.orange, 20, { hat: P.gold, holds: 'tool' });
    person(m, -0.35, y, 1.42, P.orange, 40, { hat: P.gold });
    person(m, 1.35, y, 0.85, P.orange, 70, { hat: P.gold, holds: 'tool' });
  },
];

/**
 * Shared by the three power plants; the other sets in this file take their main colour from P.
 */
const YELLOW = '#f2c13a';
/**
 * Closed outline centred on the origin, 0.4 wide and 0.84 tall. Users scale it through at: 0.42
 * makes it about 0.35 tall, 0.62 about 0.52.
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
  // Spacing and thickness of the copper rings grow with h. The last ring ends at 0.1 + 0.68 h,
  // 0.576 for the default 0.7, so the rod shows above it. An h below about 0.31 would lift the
  // ring past the rod's end.
  for (let i = 0; i < 5; i++) m.drum(x, y + 0.1 + i * h * 0.15, z, 0.1, h * 0.08, P.copper, { sides: 12 });
  m.drum(x, y, z, 0.04, h, P.steel, { sides: 8 });
  m.ball(x, y + h + 0.05, z, 0.09, P.wonder, { sides: 12 });
};

export const power = [
  function solid(m) {
    const y = pad(m, 1, YELLOW, 23);
    const plant = walls(m, -0.55, y, 0, 1.5, 1.05, 2, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.55, plant.top - 0.03, 0, 1.64, 0.12, 2.14, P.stone);
    m.box(-0.55, plant.top + 0.06, 0, 1.45, 0.06, 1.95, '#8f8a88', { bevel: 0.01 });
    for (const z of [-0.55, 0.1, 0.75]) {
      m.box(-0.55, plant.top + 0.1, z, 0.9, 0.2, 0.44, P.steel);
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
        // The scale shrinks the bolt's depth as well, from 0.06 to about 0.025, so at 0.04 its
        // back lies just in front of the sign's face at 0.025. A smaller z would sink it.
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
    // Each band's radius follows the tower's profile at its height: at 1.72 the wall is about
    // 0.433 from the axis and the band 0.45. Change the profile and these must follow.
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
    // Both cables end at y + 0.62, the top of the copper post at x = 1. This one starts just off
    // the plant's wall, the next at the centre of the first coil's ball, 0.75 + 0.05 up.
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
        // The pitch of 90 tips the drum so that its flat face looks out from the wall. It fills 0
        // to 0.06 in depth, and the bolt starts at about 0.045, so it bites into the disc.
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
    // The lowest band needs the wider radius because the shell is about 0.51 there. Higher up, at
    // 1.2 and 2, it is 0.39 to 0.41.
    for (const up of [0.3, 1.2, 2]) m.ring(0.75, y + up, -0.95, up === 0.3 ? 0.52 : 0.42, 0.035, P.gold, { sides: 32 });
    m.beam([-0.75, y, -1.1], [-0.75, y + 2.3, -1.1], 0.06, P.white, { end: 0.035 });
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
    // The pedestal ends at y + 0.88, while the cage above comes down to about y + 0.95, so the
    // whole ball hovers.
    m.drum(0, y + 0.78, 0, 0.42, 0.1, P.gold, { top: 0.5, sides: 12 });
    /* Caught lightning in a cage of gold. */
    m.at(0, y + 1.75, 0, () => {
      // Spreading clearGlass into a new object changes colour and opacity for this ball and leaves
      // the shared palette entry as it was.
      m.ball(0, 0, 0, 0.7, { ...P.clearGlass, colour: '#bff4ff', opacity: 0.25 }, { sides: 28 });
      m.ball(0, 0, 0, 0.24, { colour: '#fff0a8', glow: 0.7, night: 2 });
      // Turn and pitch both change with i, the pitch from 30 to 235 degrees, so the six bolts
      // point different ways.
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { turn: i * 60 + 20, pitch: 30 + i * 41 }, () => {
          m.beam([0, 0.2, 0], [0.09, 0.4, 0.03], 0.028, P.wonder, { end: 0.022 });
          m.beam([0.09, 0.4, 0.03], [-0.02, 0.5, -0.02], 0.022, P.wonder);
          // The three beams share end points and thin toward the tip. The tip is about 0.67 from
          // the centre, inside the glass at 0.7.
          m.beam([-0.02, 0.5, -0.02], [0.05, 0.67, 0], 0.018, P.wonder, { end: 0.008 });
        });
      for (const turn of [45, 105, 165])
        m.at(0, 0, 0, { turn }, () => m.ring(0, 0, 0, 0.76, 0.035, P.gold, { upright: true, sides: 40 }));
      m.ring(0, 0, 0, 0.77, 0.04, P.gold, { sides: 40 });
      m.cone(0, 0.74, 0, 0.1, 0.35, P.gold, { sides: 8 });
    });
    m.around(0, y, 0, 4, () => coil(m, 0, 0.2, 1.25, 1.05), 45);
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

const ROCK = '#a59a92';

/** The cut steps of a pit wall at the back of the plot, grass on top, ore between the blocks. */
function cliff(m, y, paint, ore) {
  // One generator feeds the whole cliff in order. An extra next() call, or a taller column with
  // more blocks, shifts the values that later columns get.
  const next = random(24);
  const column = (x, z, h, size) => {
    // Blocks are 0.345 tall on a step of 0.34, so they overlap a little. A column of h = 1.2 gets
    // four, and its real top is near 1.36, not 1.2.
    for (let up = 0; up < h; up += 0.34)
      m.box(
        x + (next() - 0.5) * 0.05,
        y + up,
        z + (next() - 0.5) * 0.05,
        size,
        0.345,
        size,
        tone(paint, 0.86 + next() * 0.22),
        {
          bevel: 0.05,
        },
      );
    // Rounding h up to whole blocks finds the real top: 1.2 / 0.34 is about 3.5, so four blocks
    // and grass at 1.36. Without the rounding the grass would lie inside the top block.
    if (next() < 0.6)
      m.box(x, y + Math.ceil(h / 0.34) * 0.34, z, size * 0.96, 0.05, size * 0.96, P.grass, { bevel: 0.02 });
    if (next() < 0.45)
      m.rock(x + size * 0.45, y + 0.18 + next() * 0.3, z + size * 0.45, 0.1, ore, 3, {
        lumps: 0,
        rough: 0.3,
        glow: 0.05,
      });
  };
  for (let i = 0; i < 8; i++) {
    const along = -1.42 + i * 0.4;
    column(along, -1.42, 0.95 + next() * 0.5, 0.42);
    // Skips i = 0, since the back row has already filled that corner.
    if (i) column(-1.42, along, 0.95 + next() * 0.5, 0.42);
    // Lower front step. Leaving out 4 and 5 opens a gap in x from about -0.02 to 0.78, where the
    // solid quarry sets its tunnel and rails at 0.35.
    if (i > 0 && i !== 4 && i !== 5) column(along, -1.02, 0.3 + next() * 0.35, 0.4);
    // Starts at i = 2 because the row along x has put a column at the shared corner, -1.02 by
    // -1.02, when i was 1.
    if (i > 1 && i < 6) column(-1.02, along, 0.3 + next() * 0.35, 0.4);
  }
}

/** A wagon on rails along z. */
const wagon = (m, x, y, z, load, turn = 0) =>
  m.at(x, y, z, { turn }, () => {
    // Turned by 90 so that the sloping ends look along the rails and the 0.36 thickness becomes
    // the width.
    m.at(0, 0.1, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-0.22, 0],
          [0.22, 0],
          [0.28, 0.24],
          [-0.28, 0.24],
        ],
        0.36,
        P.iron,
        { bevel: 0.02 },
      ),
    );
    // The roll lays each drum on its side, with the axle along x. The drum starts at -0.02 to
    // centre its 0.04 thickness on the wheel's place.
    for (const sx of [-1, 1])
      for (const sz of [-1, 1])
        m.at(sx * 0.17, 0.08, sz * 0.15, { roll: 90 }, () =>
          m.drum(0, -0.02, 0, 0.075, 0.04, P.dark, { sides: 12, bevel: 0.005 }),
        );
    for (let i = 0; i < 6; i++)
      m.rock(i % 2 ? 0.07 : -0.07, 0.36 + (i % 3) * 0.02, (i - 2.5) * 0.085, 0.09, load, i, { lumps: 0 });
  });

/**
 * z0 must lie below z1: sleepers are laid while z is short of z1, and the difference is the length
 * of the rails. From -0.85 to 1.5 there are twelve sleepers, the last at 1.35.
 */
const rails = (m, x, y, z0, z1) => {
  for (let z = z0; z < z1; z += 0.2) m.box(x, y, z, 0.46, 0.03, 0.07, P.darkWood, { bevel: 0.005 });
  for (const side of [-1, 1])
    m.box(x + side * 0.15, y + 0.025, (z0 + z1) / 2, 0.035, 0.035, z1 - z0, P.steel, { bevel: 0 });
};

export const quarry = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 24);
    cliff(m, y, ROCK, P.copper);
    rails(m, 0.35, y, -0.85, 1.5);
    wagon(m, 0.35, y + 0.02, 0.05, P.copper);
    wagon(m, 0.35, y + 0.02, 0.85, ROCK);
    m.box(0.35, y, -1, 0.62, 0.72, 0.3, '#3a3038', { bevel: 0.02 });
    for (const side of [-1, 1])
      m.beam([0.35 + side * 0.33, y, -0.82], [0.35 + side * 0.33, y + 0.78, -0.82], 0.05, P.wood);
    m.box(0.35, y + 0.74, -0.82, 0.85, 0.1, 0.12, P.wood, { bevel: 0.02 });
    /* A wooden crane with a block of stone on its rope. */
    m.beam([-0.5, y, -0.3], [-0.5, y + 1.75, -0.3], 0.075, P.wood);
    m.beam([-0.5, y + 1.45, -0.75], [-0.5, y + 2.1, 1], 0.055, P.wood);
    m.beam([-0.5, y + 0.9, -0.3], [-0.5, y + 1.85, 0.35], 0.035, P.darkWood);
    // The rope starts where the boom passes at z = 0.92 and ends at y + 1.1, the top of the
    // hanging stone: 0.82 + 0.28.
    m.beam([-0.5, y + 2.05, 0.92], [-0.5, y + 1.1, 0.92], 0.012, P.rope);
    m.box(-0.5, y + 0.82, 0.92, 0.32, 0.28, 0.28, tone(ROCK, 1.2), { bevel: 0.03 });
    // up sets both height and shade. The third stone at 0.3 rests over the first two, whose tops
    // are at 0.288 and 0.256, and its tone is 1.19.
    for (const [x, z, up, size] of [
      [-0.75, 0.85, 0, 0.36],
      [-0.38, 0.95, 0, 0.32],
      [-0.58, 0.9, 0.3, 0.3],
      [-0.9, 1.25, 0, 0.3],
    ])
      m.box(x, y + up, z, size, size * 0.8, size * 0.9, tone(ROCK, 1.1 + up * 0.3), { bevel: 0.025 });
    person(m, -0.15, y, 1.25, P.orange, 150, { hat: 'helmet', holds: 'tool' });
    person(m, 0.9, y, 0.3, P.orange, 130, { hat: 'helmet', holds: 'tool' });
    person(m, 0.85, y, 1.1, P.teal, -90, { hat: 'helmet' });
    m.rock(1.2, y + 0.1, -0.55, 0.28, ROCK, 4, { lumps: 0 });
    m.rock(1.35, y + 0.06, -0.2, 0.16, P.copper, 5, { lumps: 0 });
    lamp(m, 1.4, y, 1.4);
  },

  function elite(m) {
    const y = pad(m, 2, P.orange, 24);
    cliff(m, y, '#8f8aa0', P.gold);
    const mill = walls(m, 0.72, y, -0.45, 0.95, 1.35, 1, P.navy, { bevel: 0.06 });
    m.hip(0.72, mill.top, -0.45, 1.15, 0.4, 1.2, P.orange, { flat: 0.3 });
    mill.left.hearth(0, 0.4, 0.4, P.gold);
    mill.right.windows(2, 0.75, { w: 0.26, h: 0.3, frame: P.gold });
    /* The belt climbs from the pit into the crusher. */
    m.beam([-0.55, y + 0.25, -0.2], [0.35, y + 1.3, -0.42], 0.06, P.gold);
    // The angles match the beam above: it rises 1.05 over 0.9 in x, about 49 degrees, and drifts
    // 0.22 in z, about 14. The frame sits near its midpoint, a little higher. Move the beam and
    // these need working out again.
    m.at(-0.1, y + 0.83, -0.3, { turn: 14, roll: 49 }, () => {
      m.box(0, 0, 0, 1.35, 0.05, 0.3, P.dark, { bevel: 0.01 });
      for (let i = 0; i < 6; i++) m.rock(-0.55 + i * 0.21, 0.09, 0, 0.08, i % 2 ? P.gold : '#8f8aa0', i, { lumps: 0 });
    });
    /* A digger with a wheel of buckets. */
    m.at(-0.55, y, 0.55, { turn: -30 }, () => {
      m.box(0, 0, 0, 0.62, 0.18, 0.75, P.dark, { bevel: 0.06 });
      m.box(0, 0.18, -0.08, 0.5, 0.36, 0.5, P.orange, { bevel: 0.06 });
      m.box(0, 0.36, 0.1, 0.4, 0.16, 0.2, P.coolWindow, { bevel: 0.02 });
      m.beam([0, 0.35, 0.2], [0, 0.5, 0.75], 0.05, P.gold);
      // Turned by 90 so that the wheel stands in line with the boom. Its rim stays 0.15 above the
      // ground.
      m.at(0, 0.42, 0.82, { turn: 90 }, () => cog(m, 0, 0, 0, 0.27, P.steel, { teeth: 8, thick: 0.14 }));
    });
    rails(m, 1.2, y, 0.1, 1.5);
    wagon(m, 1.2, y + 0.02, 0.5, P.gold);
    wagon(m, 1.2, y + 0.02, 1.15, P.gold);
    bars(m, 0.45, y, 1.25, P.gold, 3, 0);
    person(m, 0.75, y, 0.85, P.orange, 90, { hat: 'helmet', holds: 'board' });
    person(m, -0.15, y, 1.35, P.orange, 60, { hat: 'helmet', holds: 'tool' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.orange, 24);
    m.drum(0, y, 0, 1.15, 0.25, '#4a4560', { top: 1.05, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.26, 0, 1.03, 0.05, P.gold);
    m.drum(0, y + 0.25, 0, 0.55, 0.02, P.wonder, { sides: 24 });
    /* A mountain lifted out of the ground, cut by beams of light. */
    m.at(0, y + 1.55, 0, () => {
      m.rock(0, -0.1, 0, [0.82, 0.72, 0.8], '#9a90a4', 7, { lumps: 1, jagged: 0.32, shade: 0.4 });
      m.rock(0.1, 0.45, -0.05, [0.5, 0.45, 0.5], '#a89eae', 9, { lumps: 1, jagged: 0.32 });
      m.rock(-0.2, -0.65, 0.1, [0.32, 0.5, 0.32], '#857b92', 5, { lumps: 0 });
      bush(m, 0.12, 0.82, 0.05, 0.17, P.leaf, 2);
      bush(m, -0.3, 0.5, 0.3, 0.14, P.lightLeaf, 3);
      // Where roll is not zero it has the opposite sign to x, which tips the crystal away from the
      // middle, and the pitch of 35 leans them all to the front. size scales radius and height
      // alike.
      for (const [x, up, z, roll, size] of [
        [0.62, 0.1, 0.4, -40, 1],
        [-0.2, 0.1, 0.78, 0, 1.1],
        [0.2, -0.25, 0.72, -20, 0.8],
        [-0.66, 0.2, 0.35, 50, 0.9],
        [0.7, -0.2, 0.1, -70, 0.8],
      ])
        m.at(x, up, z, { roll, pitch: 35 }, () =>
          m.crystal(0, -0.08, 0, 0.1 * size, 0.42 * size, x > 0 ? P.gold : P.wonder, { glow: 0.2 }),
        );
      orbit(m, 0, -0.05, 0, 1.18, 0.045, 10, 12);
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0.2, 1.22, 0.16, 0.55, P.pearl, { top: 0.1, sides: 8 });
        m.ball(0, 0.84, 1.22, 0.13, P.gold);
        m.beam([0, 0.88, 1.14], [0, 1.25, 0.72], 0.025, P.wonder, { end: 0.012 });
      },
      45,
    );
    // Steps of 1.9 radians, about 109 degrees, spread the five stones round the disc at roughly 0,
    // 109, 218, 327 and 75 degrees, so no two fall together.
    for (let i = 0; i < 5; i++)
      m.rock(Math.sin(i * 1.9) * 0.8, y + 0.32, Math.cos(i * 1.9) * 0.8, 0.1, i % 2 ? P.gold : '#9a90a4', i, {
        lumps: 0,
      });
    bars(m, 1.38, y, 0.15, P.gold, 3, 90);
    person(m, 0.45, y, 1.38, P.orange, 20, { hat: P.gold, holds: 'tool' });
    person(m, 1.35, y, 0.7, P.orange, 70, { hat: P.gold });
  },
];
