/** The tavern: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrelStack, lamp } from '../things.js';
import { bush, flowers } from '../nature.js';
import { person } from '../people.js';

/** A big mug of beer with foam. */
function mug(m, x, y, z, scale, paint = P.wood) {
  // Sizes are in the group's own units with the origin under the mug, so a caller gives the spot
  // it stands on and a scale: at 0.55 the 0.46 body comes out about 0.25 tall.
  m.at(x, y, z, { scale }, () => {
    m.drum(0, 0, 0, 0.26, 0.46, paint, { sides: 14 });
    for (const h of [0.06, 0.34]) m.drum(0, h, 0, 0.275, 0.06, P.gold, { sides: 14, bevel: 0.01 });
    m.at(0.34, 0.24, 0, () => m.ring(0, 0, 0, 0.14, 0.045, P.gold, { upright: true }));
    // The index serves as an angle in radians, so six puffs cover 5 of the circle's 6.28 and leave
    // one slightly wider gap. Their centres alternate between 0.5 and 0.55, just over the rim at
    // 0.46.
    for (let i = 0; i < 6; i++)
      m.ball(Math.sin(i) * 0.14, 0.5 + (i % 2) * 0.05, Math.cos(i) * 0.14, 0.13, '#fff8e6', { sides: 12 });
  });
}

const table = (m, x, y, z) => {
  m.drum(x, y, z, 0.05, 0.24, P.darkWood, { sides: 8 });
  m.drum(x, y + 0.23, z, 0.26, 0.05, P.plank, { sides: 14 });
  for (const side of [-1, 1]) {
    m.drum(x + side * 0.36, y, z + side * 0.06, 0.08, 0.15, P.wood, { sides: 8 });
    m.drum(x + side * 0.1, y + 0.28, z, 0.035, 0.08, P.gold, { sides: 8 });
  }
};

/**
 * The order matches the 1, 2 and 3 handed to pad. Each builder calls pad first, because the height
 * it returns is the ground that the rest is built up from.
 */
export const tavern = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 14);
    const house = walls(m, -0.4, y, -0.4, 1.9, 0.72, 1.8, tone(P.stone, 1.02), { corners: P.darkStone });
    // The upper storey starts at house.top, so it follows a change of the lower height. It is 0.15
    // larger both ways and its centre is moved by 0.02, which gives an overhang of 0.095 towards
    // +x and +z but 0.055 at the back.
    const upper = walls(m, -0.38, house.top, -0.38, 2.05, 0.7, 1.95, P.cream);
    upper.left.timber(P.darkWood, 4).windows(3, 0.2, { h: 0.3, w: 0.24 });
    upper.right.timber(P.darkWood, 4).windows(3, 0.2, { h: 0.3, w: 0.24 });
    m.gable(-0.38, upper.top - 0.02, -0.38, 2.35, 0.95, 2.25, '#c9583f', { shade: 0.3 });
    house.left
      .door(0.1, { w: 0.42, h: 0.58 })
      .window(-0.6, 0.24, { w: 0.34, h: 0.28 })
      .window(0.7, 0.24, { w: 0.3, h: 0.28 });
    house.right.windows(2, 0.24, { w: 0.36, h: 0.28 });
    m.drum(-1, y + 1.7, -0.9, 0.15, 0.95, P.stone, { sides: 8 });
    /* The sign: a mug over the yard. */
    m.beam([0.68, y + 1.25, 0.62], [1.2, y + 1.25, 0.62], 0.03, P.iron);
    for (const x of [0.85, 1.1]) m.beam([x, y + 1.25, 0.62], [x, y + 1.1, 0.62], 0.01, P.iron);
    // The mug's foam reaches about y + 1.17 at this scale, so the two hangers, which end at y +
    // 1.1, run into it and leave no gap. Move the mug and the hangers together.
    mug(m, 0.97, y + 0.8, 0.62, 0.55);
    table(m, 1.12, y, -0.35);
    table(m, 0.7, y, 1.2);
    barrelStack(m, -1.05, y, 1.05);
    person(m, 1.42, y, -0.62, P.green, -120);
    person(m, 1.02, y, 1.42, P.coral, -130);
    person(m, 0.2, y, 1.1, P.white, 60);
    lamp(m, -0.35, y, 1.3);
    flowers(m, 1.35, y, 1.4, 0.35);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 14);
    const house = walls(m, -0.4, y, -0.4, 1.9, 0.8, 1.9, P.ivory, { bevel: 0.06 });
    // The ledge reaches 0.07 above house.top while the upper walls start at 0.05, so they sink
    // 0.02 into it and no seam shows.
    m.box(-0.4, house.top - 0.03, -0.4, 2.05, 0.1, 2.05, P.gold, { bevel: 0.03 });
    const upper = walls(m, -0.4, house.top + 0.05, -0.4, 1.7, 0.7, 1.7, P.navy, { bevel: 0.06 });
    m.hip(-0.4, upper.top, -0.4, 2.1, 0.72, 2.1, P.coral, { flat: 0.2 });
    upper.left.windows(4, 0.16, { w: 0.26, h: 0.4, frame: P.gold, plain: true });
    upper.right.windows(4, 0.16, { w: 0.26, h: 0.4, frame: P.gold, plain: true });
    house.left
      .door(0, { w: 0.5, h: 0.6, paint: '#c9583f', frame: P.gold })
      .window(-0.62, 0.24, { w: 0.36, h: 0.34, frame: P.navy })
      .window(0.62, 0.24, { w: 0.36, h: 0.34, frame: P.navy });
    house.left.awning(0, 0.74, 1.7, P.coral, { depth: 0.42 });
    house.right.windows(3, 0.24, { w: 0.34, h: 0.34, frame: P.navy });
    mug(m, -0.4, upper.top + 0.68, -0.4, 1.1, P.copper);
    m.box(1.08, y, -0.4, 0.8, 0.07, 1.9, P.plank, { bevel: 0.02 });
    table(m, 1.08, y + 0.06, -0.9);
    table(m, 1.08, y + 0.06, 0.05);
    for (const z of [-1.3, -0.4, 0.5]) lamp(m, 1.44, y + 0.06, z, 0.95);
    m.beam([1.44, y + 0.95, -1.3], [1.44, y + 0.95, 0.5], 0.008, P.dark);
    // Seven bulbs run from z -1.1 to 0.34 under the wire. The spreads copy P.lamp and replace only
    // the colour, so the shared palette entry stays as it is.
    for (let i = 0; i < 7; i++)
      m.ball(
        1.44,
        y + 0.9,
        -1.1 + i * 0.24,
        0.035,
        [P.lamp, { ...P.lamp, colour: '#ff8a6a' }, { ...P.lamp, colour: '#8ae0d0' }][i % 3],
        { sides: 9 },
      );
    table(m, -0.9, y, 1.25);
    person(m, 0.25, y, 1.25, P.white, 45);
    person(m, -0.45, y, 1.4, P.green, -60);
    person(m, 1.3, y, 1.1, P.violet, -130);
    barrelStack(m, 0.95, y, 1.28);
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 14);
    /* A barrel as large as a house, a garden on its lid, a golden mug above. */
    const oak = '#9a5f38';
    m.lathe(
      0,
      y,
      0,
      [
        [0.95, 0],
        [1.12, 0.45],
        [1.16, 0.75],
        [1.1, 1.05],
        [0.95, 1.45],
        [0, 1.45],
      ],
      oak,
      { sides: 20, smooth: false, shade: 0.3 },
    );
    // Each hoop's radius follows the bulge of the oak at its height: at 0.14 the wood is about
    // 1.00 wide from the axis and the hoop 1.03. A new barrel profile needs new radii here.
    for (const [up, r] of [
      [0.14, 1.03],
      [0.5, 1.16],
      [0.95, 1.16],
      [1.3, 1.04],
    ])
      m.drum(0, y + up, 0, r, 0.09, P.gold, { sides: 20, bevel: 0.015 });
    m.around(
      0,
      y + 0.62,
      0,
      8,
      () =>
        m.at(0, 0, 1.14, { pitch: 90 }, () => {
          m.drum(0, 0, 0, 0.17, 0.06, P.gold, { sides: 16 });
          m.drum(0, 0.03, 0, 0.125, 0.05, P.window, { sides: 16 });
        }),
      22.5,
    );
    m.drum(0, y + 1.43, 0, 0.98, 0.07, P.lightLeaf, { sides: 20 });
    m.ring(0, y + 1.48, 0, 0.97, 0.045, P.gold);
    // Odd turns get a bush and even ones a lamp. With seven places the last and the first are both
    // even, so two lamps stand side by side.
    m.around(0, y + 1.48, 0, 7, (i) =>
      i % 2 ? bush(m, 0, 0, 0.72, 0.15, P.leaf, i) : m.ball(0, 0.08, 0.76, 0.07, P.lamp, { sides: 10 }),
    );
    m.around(0, y + 1.48, 0, 4, () => m.beam([0, 0, 0.6], [0, 0.5, 0.36], 0.03, P.gold), 45);
    m.drum(0, y + 1.95, 0, 0.42, 0.06, P.gold, { sides: 16 });
    mug(m, 0, y + 2.02, 0, 1.5, P.gold);
    orbit(m, 0, y + 2.35, 0, 0.78, 0.035, 16, 12);
    m.at(0, y, 0, { turn: 0 }, () => {
      m.box(0, 0, 1.12, 0.5, 0.62, 0.14, P.gold, { bevel: 0.04 });
      m.box(0, 0, 1.16, 0.36, 0.52, 0.14, '#c9583f', { bevel: 0.03 });
    });
    table(m, 1.32, y, 0.5);
    person(m, 0.62, y, 1.36, P.white, 30, { hat: P.gold });
    person(m, -0.55, y, 1.42, P.green, 60, { hat: P.gold });
  },
];
