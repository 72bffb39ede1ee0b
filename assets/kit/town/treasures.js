/** Construction office, hero institute, crystal refinery, vault; each solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { bars, crate, dummy, lamp, logs } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';
import { wheel } from '../vehicles.js';

/**
 * Besides the pad of all three offices, this colours the solid office's crane through jib's
 * default paint, as well as coats, roofs and blocks.
 */
const YELLOW = '#f0b93a';

/** A jib crane, its arm to the left of the picture. */
function jib(m, x, y, z, h, paint = YELLOW) {
  for (const dx of [-0.07, 0.07])
    for (const dz of [-0.07, 0.07]) m.beam([x + dx, y, z + dz], [x + dx, y + h, z + dz], 0.022, paint, { sides: 5 });
  // The braces climb in steps of 0.22, all leaning the same way on the +z side only. The bound
  // keeps the upper end of the last one below the top: h = 2.35 gives ten braces, ending at 2.2.
  for (let i = 0; i < h / 0.22 - 1; i++)
    m.beam([x - 0.07, y + i * 0.22, z + 0.07], [x + 0.07, y + (i + 1) * 0.22, z + 0.07], 0.014, paint, { sides: 5 });
  // From here the origin is the top of the mast, so arm, weight and load rise with h unchanged.
  // The long arm points to +z, with the stone on the short end behind. The load hangs about 0.7
  // below the mast's top, which a low crane must leave free.
  m.at(x, y + h, z, { turn: 0 }, () => {
    m.box(0, 0, 0, 0.22, 0.2, 0.22, P.coral, { bevel: 0.03 });
    m.beam([0, 0.2, -0.5], [0, 0.2, 1.35], 0.035, paint);
    m.beam([0, 0.2, 0], [0, 0.55, 0], 0.025, paint);
    m.beam([0, 0.54, 0], [0, 0.22, 1.2], 0.009, P.dark);
    m.beam([0, 0.54, 0], [0, 0.22, -0.45], 0.009, P.dark);
    m.box(0, 0.05, -0.45, 0.2, 0.2, 0.2, P.stone, { bevel: 0.03 });
    m.beam([0, 0.2, 1.1], [0, -0.55, 1.1], 0.009, P.dark);
    for (let i = 0; i < 3; i++)
      m.box(0, -0.72 + i * 0.055, 1.1, 0.42, 0.05, 0.16, tone(P.plank, 0.95 + i * 0.08), { bevel: 0.01 });
  });
}

/** A plan of a house on a drawing board. */
const drawingBoard = (m, x, y, z, turn) =>
  m.at(x, y, z, { turn }, () => {
    for (const side of [-1, 1]) m.beam([side * 0.2, 0, -0.08], [side * 0.2, 0.42, 0.02], 0.02, P.darkWood);
    // The layers are stacked by a few thousandths so that each shows above the last: board, blue
    // sheet, white block, and a smaller blue block. What remains of the white is an outline 0.02
    // wide, the plan of the house.
    m.at(0, 0.36, 0, { pitch: 42 }, () => {
      m.box(0, 0, 0, 0.62, 0.035, 0.46, P.wood, { bevel: 0.01 });
      m.box(0, 0.033, 0, 0.54, 0.01, 0.38, '#4a86b8', { bevel: 0 });
      m.box(0, 0.04, 0.03, 0.2, 0.008, 0.14, P.white, { bevel: 0 });
      m.box(0, 0.045, 0.03, 0.16, 0.008, 0.1, '#4a86b8', { bevel: 0 });
    });
  });

/**
 * Ordered as pad's 1, 2 and 3. Each builder fixes the ground with pad, raises its main body, and
 * takes roof and wall details from what walls returns, so the house has to come before its windows
 * and signs.
 */
export const constructionOffice = [
  function solid(m) {
    const y = pad(m, 1, YELLOW, 51);
    const house = walls(m, -0.45, y, -0.5, 1.7, 1.15, 1.5, P.cream, { plinth: P.stone });
    house.left
      .timber(P.wood, 3)
      .door(-0.28, { w: 0.38 })
      .window(0.3, 0.3, { w: 0.3 })
      .windows(3, 0.74, { h: 0.26, w: 0.24 });
    house.right.timber(P.wood, 3).windows(2, 0.28, { w: 0.3 }).windows(2, 0.74, { h: 0.26 });
    m.hip(-0.45, house.top - 0.02, -0.5, 2, 0.62, 1.8, YELLOW, { flat: 0.25 });
    // Handle and head of the hammer are rolled as one group about the middle of the handle.
    // Tilting the boxes one by one would pull the head off.
    house.left.put(0, 1.12, () =>
      m.at(0, 0, 0.1, { roll: -38 }, () => {
        m.box(0, -0.25, 0, 0.07, 0.5, 0.06, P.wood, { bevel: 0.015 });
        m.box(0, 0.16, 0, 0.34, 0.15, 0.14, P.steel, { bevel: 0.03 });
      }),
    );
    jib(m, 1.15, y, -0.95, 2.35);
    drawingBoard(m, 0.3, y, 0.85, 40);
    person(m, 0.02, y, 1.12, YELLOW, 140, { hat: 'helmet', holds: 'board' });
    person(m, 0.65, y, 0.95, P.teal, -80, { hat: 'helmet' });
    logs(m, 1.2, y, 0.85, 4, 0.7);
    // Bricks of 0.19 by 0.115 are laid at steps of 0.2 and 0.12, which leaves thin joints. Adding
    // the row to the index shifts the three shades along, so no brick lies on one of its own
    // shade.
    for (let row = 0; row < 4; row++)
      for (let i = 0; i < 3; i++)
        m.box(-1.2 + i * 0.2, y + row * 0.12, 0.95, 0.19, 0.115, 0.32, tone(P.brick, 0.9 + ((i + row) % 3) * 0.1), {
          bevel: 0.015,
        });
    m.cone(-0.6, y, 1.3, 0.26, 0.26, tone(P.earth, 1.1), { sides: 9 });
    lamp(m, 0.55, y, 1.5);
  },

  function elite(m) {
    const y = pad(m, 2, YELLOW, 51);
    const house = walls(m, -0.4, y, -0.45, 1.9, 0.85, 1.6, P.ivory, { bevel: 0.08 });
    m.box(-0.4, y, -0.45, 1.98, 0.18, 1.68, P.navy, { bevel: 0.03 });
    m.box(-0.4, house.top - 0.02, -0.45, 2.02, 0.1, 1.72, YELLOW, { bevel: 0.03 });
    const studio = walls(m, -0.4, house.top + 0.08, -0.45, 1.5, 0.65, 1.2, P.coolWindow, { bevel: 0.04 });
    // The studio's walls are painted as window all over, and these eight posts divide them. They
    // start at the same height as the walls and stand out 0.01 from the front and back.
    for (const x of [-1.13, -0.65, -0.15, 0.33])
      for (const z of [-1.03, 0.13]) m.box(x, house.top + 0.08, z, 0.06, 0.66, 0.06, P.navy, { bevel: 0.01 });
    m.at(-0.4, studio.top, -0.45, { roll: -7 }, () => m.box(0, 0, 0, 1.85, 0.1, 1.5, YELLOW, { bevel: 0.04 }));
    house.left
      .door(0, { w: 0.5, h: 0.62, paint: YELLOW, frame: P.gold })
      .window(-0.6, 0.28, { w: 0.34, h: 0.34, frame: P.navy })
      .window(0.6, 0.28, { w: 0.34, h: 0.34, frame: P.navy });
    house.right.windows(3, 0.28, { w: 0.32, h: 0.34, frame: P.navy });
    jib(m, 1.2, y, -1.1, 2.5, P.gold);
    /* A model of the next building on a pedestal. */
    m.drum(1.1, y, 0.95, 0.36, 0.26, P.navy, { sides: 8 });
    m.drum(1.1, y + 0.25, 0.95, 0.4, 0.04, P.gold, { sides: 8 });
    // The model is built with the same helpers as a real house, in units shrunk to 0.3: the roof
    // of 1.4 becomes 0.42 and fits the pedestal. small.top belongs to this group and must not be
    // used outside it.
    m.at(1.1, y + 0.28, 0.95, { scale: 0.3 }, () => {
      const small = walls(m, 0, 0, 0, 1.1, 0.8, 1.1, P.white);
      m.hip(0, small.top, 0, 1.4, 0.6, 1.4, P.teal, { flat: 0.1 });
    });
    drawingBoard(m, -0.9, y, 1.1, 30);
    person(m, -1.2, y, 1.35, YELLOW, 130, { hat: 'helmet' });
    person(m, 0.62, y, 1.28, YELLOW, 70, { hat: 'helmet', holds: 'board' });
    person(m, 0.2, y, 1.35, P.navy, 60, { hat: 'cap' });
  },

  function ascended(m) {
    const y = pad(m, 3, YELLOW, 51);
    m.drum(0, y, 0, 1.15, 0.3, P.pearl, { top: 1.05, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.02, 0.05, P.gold);
    m.drum(0, y + 0.29, 0, 0.8, 0.03, P.wonder, { sides: 24, glow: 0.08 });
    /* A house puts itself together out of floating blocks. */
    m.at(0, y + 0.5, 0, () => {
      // A block is 0.8 as high as it is wide, so one of 0.35 is 0.28 high. Layers are 0.32 apart
      // and columns 0.37, which leaves gaps of 0.04 and 0.02 between the blocks.
      const block = (x, up, z, size, paint, turn = 0) =>
        m.at(x, up, z, { turn }, () => m.box(0, 0, 0, size, size * 0.8, size, paint));
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 3; j++)
          block((i - 1) * 0.37, 0.12, (j - 1) * 0.37, 0.35, (i + j) % 2 ? P.pearl : tone(P.pearl, 0.92));
      // Only two of the three rows are filled here and two single blocks above, so the house rises
      // in steps towards the back and looks half built.
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 2; j++) block((i - 1) * 0.37, 0.44, (j - 1) * 0.37, 0.35, (i + j) % 2 ? P.pearl : YELLOW);
      for (const [x, z] of [
        [-0.37, -0.37],
        [0, -0.37],
      ])
        block(x, 0.76, z, 0.35, P.pearl);
      // The loose blocks are smaller than those already in place, and each has its own turn, which
      // sets them apart from the straight grid.
      block(0.45, 0.98, 0.05, 0.3, YELLOW, 20);
      block(-0.25, 1.28, 0.1, 0.28, P.pearl, 35);
      block(0.12, 1.55, -0.2, 0.24, P.wonder, 10);
      block(0.6, 0.62, 0.62, 0.26, P.pearl, 40);
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Each arm is a chain whose parts share end points: the pillar hides the foot of the first
        // beam, the ball covers the bend at 1.55, and the tip of the crystal cone meets the end of
        // the upper beam. Move one point and its partner must follow.
        m.drum(0, 0.2, 1.2, 0.14, 0.35, P.pearl, { sides: 8 });
        m.beam([0, 0.5, 1.2], [0, 1.55, 1.35], 0.06, P.gold);
        m.ball(0, 1.55, 1.35, 0.09, YELLOW);
        m.beam([0, 1.55, 1.35], [0, 1.95, 0.75], 0.045, P.gold);
        m.cone(0, 1.78, 0.72, 0.04, 0.18, P.wonder, { sides: 6 });
      },
      45,
    );
    orbit(m, 0, y + 1.3, 0, 1.2, 0.035, 8, 10);
    person(m, 0.5, y, 1.4, YELLOW, 20, { hat: P.gold, holds: 'board' });
    person(m, 1.4, y, 0.45, YELLOW, 70, { hat: P.gold });
  },
];

/** A hero in stone and gold on a pedestal, sword raised. */
function statue(m, x, y, z, scale, paint = P.gold, turn = 45) {
  // The origin is the underside of the plinth, so scale lets the statue grow upwards from the
  // given spot. The sword's tip is the highest point, 1.75 before scaling, or about 2.9 at a scale
  // of 1.65.
  m.at(x, y, z, { turn, scale }, () => {
    m.drum(0, 0, 0, 0.34, 0.12, P.darkStone, { sides: 8 });
    m.drum(0, 0.11, 0, 0.26, 0.3, P.pearl, { top: 0.23, sides: 8 });
    m.at(0, 0.4, 0, () => {
      // The side also shifts the foot in z, one forward and one back, which gives the figure a
      // stride.
      for (const side of [-1, 1])
        m.beam([side * 0.07, 0.32, 0], [side * 0.1, 0, side * 0.06], 0.055, paint, { end: 0.05 });
      // The body widens from 0.12 at the hips to 0.17 at the shoulders and closes at radius 0.
      // That end lies at 0.64, inside the head, whose lower edge is at 0.61.
      m.lathe(
        0,
        0.26,
        0,
        [
          [0.12, 0],
          [0.12, 0.08],
          [0.17, 0.3],
          [0.06, 0.38],
          [0, 0.38],
        ],
        paint,
        { sides: 12, smooth: true },
      );
      m.ball(0, 0.72, 0, 0.11, paint);
      m.at(0, 0.3, -0.1, { pitch: 12 }, () =>
        m.plate(
          [
            [-0.16, 0.28],
            [0.16, 0.28],
            [0.24, -0.3],
            [-0.24, -0.3],
          ],
          0.04,
          paint,
          { bevel: 0.01 },
        ),
      );
      m.beam([-0.15, 0.52, 0], [-0.3, 0.78, 0.06], 0.045, paint);
      m.beam([0.15, 0.52, 0], [0.26, 0.32, 0.12], 0.045, paint);
      // The sword starts 0.06 below the end of the raised arm, so the hand closes around its grip.
      // It stays silver whatever paint the statue is given.
      m.beam([-0.3, 0.72, 0.06], [-0.36, 1.35, 0.1], 0.03, P.silver, { end: 0.012 });
      m.plate(
        [
          [0.14, 0.42],
          [0.26, 0.46],
          [0.38, 0.42],
          [0.36, 0.2],
          [0.26, 0.1],
          [0.16, 0.2],
        ],
        0.05,
        paint,
        { bevel: 0.015 },
      );
    });
  });
}

export const heroInstitute = [
  function solid(m) {
    const y = pad(m, 1, P.violet, 52);
    const hall = walls(m, -0.35, y, -0.5, 2, 1.15, 1.6, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.35, hall.top - 0.03, -0.5, 2.14, 0.09, 1.74, P.white);
    // Here the sizes swap their axes because of alongX: 1.85 spans the hall's depth of 1.6 and 2.2
    // its width of 2, so the eaves stand out by a little over 0.1.
    m.gable(-0.35, hall.top + 0.04, -0.5, 1.85, 0.7, 2.2, P.violet, { alongX: true, shade: 0.3 });
    // The porch overlaps the hall by 0.1 in depth and sticks out by 0.3. It shares the hall's
    // centre in x, and the windows at 0.75 on either side clear its half width of 0.45.
    const front = walls(m, -0.35, y, 0.4, 0.9, 1.3, 0.4, P.white);
    m.gable(-0.35, front.top - 0.02, 0.4, 1.15, 0.5, 0.6, P.violet);
    front.left.door(0, { w: 0.44, h: 0.66, paint: P.violet, frame: P.gold });
    // Ten points, 36 degrees apart, alternate between a radius of 0.19 and 0.08, which makes a
    // star of five tips. The first point has x 0 and y 0.19, so one tip points straight up.
    front.left.put(0, 1.05, () =>
      m.at(0, 0, 0.05, () =>
        m.plate(
          Array.from({ length: 10 }, (_, i) => [
            Math.sin((i / 5) * Math.PI) * (i % 2 ? 0.08 : 0.19),
            Math.cos((i / 5) * Math.PI) * (i % 2 ? 0.08 : 0.19),
          ]),
          0.07,
          P.gold,
          { bevel: 0.015 },
        ),
      ),
    );
    hall.left.window(-0.75, 0.4, { h: 0.42 }).window(0.75, 0.4, { h: 0.42 });
    hall.right.windows(3, 0.4, { h: 0.42 }).banner(0, 1.05, P.violet, { h: 0.36, w: 0.26 });
    statue(m, 0.95, y, 0.95, 1.15);
    dummy(m, 1.3, y, -0.5);
    person(m, 1.25, y, 0.02, P.coral, 170, { holds: 'spear' });
    person(m, 0.35, y, 1.2, P.violet, 70, { hat: P.gold });
    person(m, -0.85, y, 1.2, P.teal, 80);
    flowers(m, -1.25, y, 1.42, 0.45);
    bush(m, -1.3, y, 0.75, 0.16, P.leaf);
    lamp(m, 0.4, y, 1.5);
  },

  function elite(m) {
    const y = pad(m, 2, P.violet, 52);
    m.drum(-0.2, y, -0.25, 1.12, 0.9, P.ivory, { sides: 12, bevel: 0.05 });
    m.drum(-0.2, y, -0.25, 1.18, 0.18, P.navy, { sides: 12 });
    // Twelve windows and twelve columns are each 30 degrees apart. The start of 15 puts every
    // window midway between two columns; without it the columns would stand in front of the glass.
    m.around(-0.2, y + 0.28, -0.25, 12, () => m.box(0, 0, 1.08, 0.26, 0.44, 0.08, P.window, { bevel: 0.05 }), 15);
    m.around(-0.2, y, -0.25, 12, () => m.drum(0, 0.15, 1.15, 0.06, 0.74, P.white, { sides: 8 }));
    m.drum(-0.2, y + 0.88, -0.25, 1.22, 0.12, P.gold, { sides: 24 });
    m.drum(-0.2, y + 0.98, -0.25, 0.85, 0.35, P.ivory, { sides: 12 });
    // The dome starts 0.01 below the top of the drum and is 0.01 narrower, so it rests on it
    // without a slit.
    goldenDome(m, -0.2, y + 1.32, -0.25, 0.84, 0.62, P.violet);
    statue(m, 0.98, y, 0.98, 1.4);
    statue(m, 1.25, y, -0.95, 0.85, P.copper);
    statue(m, -0.95, y, 1.25, 0.85, P.copper);
    person(m, 0.35, y, 1.35, P.violet, 80, { hat: P.gold });
    person(m, 1.42, y, 0.25, P.coral, 70, { hat: 'helmet', holds: 'spear' });
    tree(m, 1.4, y, -0.4, 0.42);
    tree(m, -0.4, y, 1.42, 0.42);
  },

  function ascended(m) {
    const y = pad(m, 3, P.violet, 52);
    m.drum(0, y, 0, 1.2, 0.22, P.pearl, { sides: 16 });
    m.drum(0, y + 0.2, 0, 1, 0.2, P.pearl, { sides: 16 });
    m.drum(0, y + 0.38, 0, 0.8, 0.04, P.violet, { sides: 24 });
    /* A hall of arches open to the sky, its hero made of light and gold. */
    m.around(
      0,
      y + 0.38,
      0,
      6,
      () => {
        // Column, cap and lamp share one axis, and the start of 30 degrees is half a step, which
        // leaves an opening at the front. The caps end at 1.08 in this group, just where the gold
        // ring at y + 1.47 lies across them.
        m.drum(0, 0, 0.92, 0.09, 1, P.white, { top: 0.075, sides: 10 });
        m.drum(0, 1, 0.92, 0.1, 0.08, P.gold, { top: 0.13, sides: 10 });
        m.ball(0, 1.2, 0.92, 0.1, P.lamp);
      },
      30,
    );
    m.ring(0, y + 1.47, 0, 0.93, 0.07, P.gold, { sides: 40 });
    m.ring(0, y + 1.55, 0, 0.93, 0.025, P.wonder, { sides: 40 });
    // At this scale the head ends near y + 2.43, so the crystal at 2.75 hovers above it. A larger
    // statue needs the crystal and its orbit raised too.
    statue(m, 0, y + 0.4, 0, 1.65);
    m.crystal(0, y + 2.75, 0, 0.16, 0.55, P.wonder);
    orbit(m, 0, y + 3, 0, 0.45, 0.03, 14, 12);
    for (const [x, z, coat] of [
      [0.45, 1.4, P.violet],
      [1.4, 0.45, P.violet],
      [-0.6, 1.4, P.coral],
      [1.15, 1.1, P.teal],
    ])
      person(m, x, y, z, coat, 200, { hat: P.gold });
  },
];

/**
 * A paint as an object, with glow and roughness next to the colour. It is shared by all three
 * refineries, so a variant must be a copy, as the floor of the ascended one makes with its spread.
 */
const MAGENTA = { colour: '#e06ad0', glow: 0.25, night: 1.2, rough: 0.2 };

const cluster = (m, x, y, z, scale, paint = MAGENTA) => {
  // The three small crystals lean away from the big one. Roll takes the opposite sign to dx, and
  // pitch grows with dz, so 0.15 gives 22.5 degrees. Their heights are shares of 0.7: 0.525, 0.455
  // and 0.35.
  m.at(x, y, z, { scale }, () => {
    m.crystal(0, 0, 0, 0.16, 0.7, paint);
    for (const [dx, dz, roll, size] of [
      [0.14, 0.05, -26, 0.75],
      [-0.14, 0.06, 28, 0.65],
      [0.02, 0.15, 0, 0.5],
    ])
      m.at(dx, 0, dz, { roll, pitch: dz * 150 }, () => m.crystal(0, 0, 0, 0.11, 0.7 * size, paint));
  });
};

export const crystalRefinery = [
  function solid(m) {
    const y = pad(m, 1, '#b85aa8', 53);
    const hall = walls(m, -0.7, y, 0.1, 1.25, 0.95, 1.7, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.gable(-0.7, hall.top - 0.02, 0.1, 1.5, 0.5, 1.95, '#a84e98');
    hall.left.door(0, { w: 0.4, h: 0.58 }).window(-0.42, 0.36, { w: 0.2 }).window(0.42, 0.36, { w: 0.2 });
    hall.right.bricks(10, P.brick, 4).windows(3, 0.36);
    /* The still: copper, pipes, and a dome of glass where crystals grow. */
    m.drum(0.35, y, -0.55, 0.62, 0.3, P.darkStone, { sides: 16 });
    m.drum(0.35, y + 0.28, -0.55, 0.52, 1.25, P.copper, { sides: 18 });
    for (const up of [0.4, 0.95, 1.45]) m.ring(0.35, y + up, -0.55, 0.53, 0.035, P.gold, { sides: 32 });
    m.drum(0.35, y + 1.5, -0.55, 0.56, 0.1, P.dark, { sides: 18 });
    // At a scale of 1.15 the tallest crystal is about 0.8 high, which fits beneath the glass dome
    // of 0.95 that is set over it. A larger cluster would break through.
    cluster(m, 0.35, y + 1.58, -0.55, 1.15);
    m.dome(0.35, y + 1.6, -0.55, 0.5, 0.95, P.clearGlass, { sides: 20 });
    // The pipe begins just inside the copper wall, 0.51 from the still's axis against a radius of
    // 0.52. The second piece starts 0.04 above the first one's end to fill the corner, then runs
    // down into the vat, whose top is at 0.45.
    m.beam([0.85, y + 1.1, -0.45], [1.2, y + 1.1, -0.1], 0.06, P.copper);
    m.beam([1.2, y + 1.14, -0.1], [1.2, y + 0.4, -0.1], 0.06, P.copper);
    m.drum(1.2, y, -0.1, 0.26, 0.45, P.steel, { sides: 14 });
    m.drum(1.2, y + 0.45, -0.1, 0.2, 0.04, MAGENTA, { sides: 14 });
    crate(m, 1.05, y, 0.65, 0.32, 10);
    cluster(m, 1.05, y + 0.3, 0.65, 0.34);
    crate(m, 0.62, y, 0.95, 0.32, -10);
    cluster(m, 0.62, y + 0.3, 0.95, 0.34, P.wonder);
    m.rock(1.3, y + 0.1, 1.2, 0.2, '#7d728e', 4, { lumps: 0 });
    cluster(m, 1.3, y + 0.12, 1.2, 0.4);
    person(m, 0.15, y, 0.7, '#b85aa8', 60, { hat: 'helmet', holds: 'tool' });
    person(m, 0.35, y, 1.4, P.white, 40, { holds: 'board' });
    lamp(m, -0.15, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, '#b85aa8', 53);
    m.drum(0, y, 0, 1.1, 0.55, P.ivory, { top: 1.02, sides: 10, bevel: 0.05 });
    m.drum(0, y, 0, 1.15, 0.17, P.navy, { sides: 10 });
    m.around(0, y + 0.24, 0, 10, () => m.box(0, 0, 1, 0.34, 0.22, 0.09, P.window, { bevel: 0.02 }), 0);
    m.drum(0, y + 0.54, 0, 1.08, 0.08, P.gold, { sides: 10 });
    m.drum(0, y + 0.6, 0, 0.62, 0.75, P.navy, { top: 0.55, sides: 12 });
    m.drum(0, y + 1.33, 0, 0.66, 0.1, P.gold, { sides: 16 });
    cluster(m, 0, y + 1.42, 0, 1.6);
    m.dome(0, y + 1.42, 0, 0.62, 1.25, P.clearGlass, { sides: 24 });
    // The half rings have the dome's radius of 0.62, and the stretch of 2.02 raises them to 1.25,
    // the dome's height. Only y is stretched, so they still fit at the foot. Three of them, each
    // running from side to side over the top, make six ribs.
    m.at(0, y + 1.42, 0, { scale: [1, 2.02, 1] }, () => {
      for (const turn of [0, 60, 120])
        m.at(0, 0, 0, { turn }, () => m.ring(0, 0, 0, 0.62, 0.02, P.gold, { upright: true, arc: 180, sides: 24 }));
    });
    for (const [x, z] of [
      [1.15, 0.9],
      [0.9, 1.15],
      [1.25, -0.95],
      [-0.95, 1.25],
    ]) {
      // The canister's glowing neck is narrower than the body and lid, so it shows as a band
      // between them. Each part starts where the one below ends, or 0.01 inside it.
      m.drum(x, y, z, 0.2, 0.65, P.ivory, { sides: 12 });
      m.drum(x, y + 0.65, z, 0.16, 0.22, MAGENTA, { sides: 12 });
      m.drum(x, y + 0.86, z, 0.2, 0.07, P.gold, { sides: 12 });
    }
    m.beam([0.95, y + 0.4, 0.95], [0.5, y + 0.85, 0.5], 0.05, P.copper);
    person(m, 0.45, y, 1.4, '#b85aa8', 30, { hat: 'helmet', holds: 'board' });
    person(m, 1.42, y, 0.4, P.white, 70, { hat: 'helmet' });
    crate(m, 1.35, y, 1.35, 0.26, 20);
  },

  function ascended(m) {
    const y = pad(m, 3, '#b85aa8', 53);
    m.drum(0, y, 0, 1.2, 0.3, '#4a4560', { top: 1.1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.29, 0, 0.85, 0.02, { ...MAGENTA, glow: 0.04 }, { sides: 24 });
    // Heights go 0.42, 0.54 and 0.66 in turn, while the colours alternate by odd and even. Two
    // rhythms of three and two over eight places keep neighbours from looking alike.
    m.around(0, y + 0.3, 0, 8, (i) =>
      m.at(0, 0, 0.72, { pitch: 22 }, () =>
        m.crystal(0, 0, 0, 0.11, 0.42 + (i % 3) * 0.12, i % 2 ? P.wonder : MAGENTA),
      ),
    );
    /* The mother crystal, held between claws of gold. */
    m.at(0, y + 0.95, 0, () => {
      // The profile begins and ends with radius 0, so the crystal is closed below as well, which
      // matters because it floats free of the floor. Few sides give it broad facets.
      m.lathe(
        0,
        0,
        0,
        [
          [0, 0],
          [0.45, 0.62],
          [0.4, 1.05],
          [0, 1.85],
        ],
        MAGENTA,
        { sides: 7, shade: 0.5 },
      );
      // Five side crystals sit 72 degrees apart, low and high in turn. They start 0.3 from the
      // axis, inside the mother crystal, so their roots are hidden and only the slanted tips come
      // out.
      for (let i = 0; i < 5; i++)
        m.at(0, 0.55 + (i % 2) * 0.25, 0, { turn: i * 72 }, () =>
          m.at(0, 0, 0.3, { pitch: 55 }, () => m.crystal(0, 0, 0, 0.09, 0.42, P.wonder)),
        );
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.beam([0, 0.2, 1.12], [0, 1, 1.25], 0.1, P.pearl, { end: 0.07 });
        m.ball(0, 1, 1.25, 0.1, P.gold);
        m.beam([0, 1, 1.25], [0, 1.75, 1], 0.06, P.gold);
        // The claw ends 0.55 from the axis at a height where the crystal measures about 0.42, so
        // it reaches for the stone without touching it.
        m.beam([0, 1.75, 1], [0, 1.85, 0.55], 0.045, P.gold, { end: 0.015 });
      },
      45,
    );
    orbit(m, 0, y + 1.75, 0, 0.82, 0.04, 14, 14);
    person(m, 0.45, y, 1.4, '#b85aa8', 20, { hat: P.gold, holds: 'board' });
    person(m, 1.4, y, 0.45, '#b85aa8', 70, { hat: P.gold });
  },
];

/** The round door of a strong room, facing +z. */
function vaultDoor(m, r, paint = P.steel) {
  // Lifting the centre by 1.05 r puts the origin at the foot of the door: the steel disc clears
  // the ground by 0.05 r, while the gold rim, at 1.18 r, dips slightly below it. Callers place the
  // door by moving m first, as it takes no position.
  m.at(0, r * 1.05, 0, () => {
    m.at(0, 0, 0, { pitch: 90 }, () => {
      m.drum(0, 0, 0, r * 1.18, 0.1, P.gold, { sides: 32 });
      m.drum(0, 0.08, 0, r, 0.12, paint, { sides: 32 });
      m.drum(0, 0.19, 0, r * 0.72, 0.05, tone(paint, 1.15), { sides: 32 });
    });
    // The studs lie at 0.86 r, between the raised middle plate at 0.72 r and the edge of the disc,
    // just in front of the steel.
    for (let i = 0; i < 8; i++)
      m.at(0, 0, 0.21, { roll: i * 45 }, () => m.ball(0, r * 0.86, 0, 0.035, P.gold, { sides: 9 }));
    m.ring(0, 0, 0.32, r * 0.34, 0.03, P.gold, { upright: true });
    // Each bar is a full 0.9 r long and centred on the hub, so three of them make six spokes. They
    // run past the wheel's ring at 0.34 r and form its handles.
    for (let i = 0; i < 3; i++)
      m.at(0, 0, 0.32, { roll: i * 60 }, () => m.box(0, -r * 0.45, 0, 0.035, r * 0.9, 0.03, P.gold, { bevel: 0.01 }));
    m.ball(0, 0, 0.33, 0.06, P.gold);
  });
}

const coins = (m, x, y, z, count) => {
  for (let i = 0; i < count; i++) {
    // 2.4 radians is close to the golden angle, and with the distance growing as the square root
    // of i the stacks spread evenly, without lines or clumps.
    const a = i * 2.4;
    const out = Math.sqrt(i) * 0.075;
    // Stacks get lower outwards: four coins for i from 0 to 3, three up to 7, two up to 11, one up
    // to 15. Past that nothing is drawn, so a count above 16 adds no coins. A count of 9 draws 30.
    for (let k = 0; k < 4 - Math.floor(i / 4); k++)
      m.drum(
        x + Math.sin(a) * out,
        y + k * 0.04,
        z + Math.cos(a) * out,
        0.075,
        0.035,
        k % 2 ? P.gold : tone(P.gold, 1.12),
        { sides: 12, bevel: 0.008 },
      );
  }
};

export const vault = [
  function solid(m) {
    const y = pad(m, 1, P.gold, 54);
    const keep = walls(m, -0.3, y, -0.4, 2.05, 1.35, 1.8, P.stone, {
      plinth: P.darkStone,
      corners: P.darkStone,
      bevel: 0.06,
    });
    m.box(-0.3, keep.top - 0.03, -0.4, 2.22, 0.16, 1.97, tone(P.stone, 1.1));
    m.hip(-0.3, keep.top + 0.12, -0.4, 2.05, 0.42, 1.8, '#c99a3c', { flat: 0.4 });
    // put moves m to a spot on the wall before it runs the callback, so the door can be drawn as
    // if the wall were at its origin.
    keep.left.bricks(12, P.stone, 2).put(0, 0, () => vaultDoor(m, 0.5));
    for (const u of [-0.82, 0.82])
      keep.left.put(u, 0, () => m.box(0, 0, 0, 0.2, 1.32, 0.12, tone(P.stone, 1.12), { bevel: 0.03 }));
    keep.right
      .bricks(12, P.stone, 3)
      .window(-0.5, 0.72, { w: 0.22, h: 0.3 })
      .window(0, 0.72, { w: 0.22, h: 0.3 })
      .window(0.5, 0.72, { w: 0.22, h: 0.3 });
    crate(m, 1.15, y, 0.15, 0.36, 8, P.wood);
    // The coins start at the crate's size of 0.36 above the ground, which is its lid; both calls
    // share the same x and z.
    coins(m, 1.15, y + 0.36, 0.15, 7);
    bars(m, 1.2, y, 0.8, P.gold, 3, 0);
    /* A strong cart with a chest. */
    m.at(0.55, y, 1.2, { turn: 60, scale: 0.4 }, () => {
      // The cart is written in large units and shrunk to 0.4, so its bed of 1.1 by 1.6 comes out
      // as 0.44 by 0.64. Bed, chest and lid overlap by 0.02 each.
      for (const side of [-1, 1]) for (const z of [-0.45, 0.45]) wheel(m, side, 0.55, 0.28, z, 0.28, 0.16);
      m.box(0, 0.4, 0, 1.1, 0.12, 1.6, P.darkWood);
      m.box(0, 0.5, 0, 0.9, 0.5, 1.2, P.coral);
      m.box(0, 0.98, 0, 0.96, 0.18, 1.26, P.gold);
    });
    person(m, -1.05, y, 0.95, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, 0.35, y, 0.8, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    // P.gold is a paint object, and the coat here takes just its colour.
    person(m, 0.95, y, 1.42, P.gold.colour, -120, { holds: 'board' });
    lamp(m, -1.42, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.gold, 54);
    const keep = walls(m, -0.2, y, -0.3, 2.2, 1.15, 1.95, P.ivory, { bevel: 0.08 });
    m.box(-0.2, y, -0.3, 2.3, 0.2, 2.05, P.navy, { bevel: 0.03 });
    m.box(-0.2, keep.top - 0.02, -0.3, 2.34, 0.12, 2.08, P.gold, { bevel: 0.03 });
    m.hip(-0.2, keep.top + 0.08, -0.3, 2.1, 0.32, 1.9, P.navy, { flat: 0.55 });
    m.drum(-0.2, keep.top + 0.34, -0.3, 0.56, 0.12, P.gold, { sides: 16 });
    goldenDome(m, -0.2, keep.top + 0.45, -0.3, 0.52, 0.5, P.gold);
    keep.left.put(0, 0.02, () => vaultDoor(m, 0.48, P.silver));
    // The inner columns must stay outside the door's gold rim: it reaches 0.57 from the middle,
    // and their inner edge is at 0.59. A larger door would cut into them.
    for (const u of [-0.88, -0.66, 0.66, 0.88])
      keep.left.put(u, 0.16, () => m.drum(0, 0, 0.06, 0.07, 0.96, P.white, { sides: 10 }));
    keep.right.windows(3, 0.42, { w: 0.26, h: 0.42, frame: P.gold });
    for (const [x, z] of [
      [1.2, 0.4],
      [1.2, 0.95],
    ]) {
      m.box(x, y, z, 0.42, 0.24, 0.36, P.coral, { bevel: 0.03 });
      // The lid ends at 0.27 and the coins start at 0.26, so the hoard lies on the chest without a
      // gap.
      m.box(x, y + 0.2, z, 0.46, 0.07, 0.4, P.gold, { bevel: 0.02 });
      coins(m, x, y + 0.26, z, 8);
    }
    bars(m, 0.75, y, 1.3, P.gold, 3, 0);
    person(m, -0.85, y, 1.2, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, 0.4, y, 1.15, P.navy, 20, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.gold, 54);
    m.drum(0, y, 0, 1.2, 0.3, P.navy, { top: 1.1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.28, 0, 0.95, 0.08, P.pearl, { sides: 24 });
    for (const [x, z] of [
      [-0.6, 0.5],
      [0.55, 0.6],
      [0.75, -0.2],
      [-0.2, 0.8],
    ])
      coins(m, x, y + 0.36, z, 9);
    /* A sphere with many locks floats over the hoard. */
    m.at(0, y + 1.5, 0, { turn: 45 }, () => {
      // The sphere's underside is at y + 0.72, while the tallest coin stacks end near 0.52, so it
      // hangs free above them. The rings are 0.01 larger, enough to show on its surface.
      m.ball(0, 0, 0, 0.78, P.navy, { sides: 32, rough: 0.35 });
      m.ring(0, 0, 0, 0.79, 0.07, P.gold, { sides: 44 });
      // Two upright rings cross at the poles, each 45 degrees away from the group's +z, which
      // leaves that side free for the door.
      for (const turn of [45, 135])
        m.at(0, 0, 0, { turn }, () => m.ring(0, 0, 0, 0.79, 0.04, P.gold, { upright: true, sides: 44 }));
      // The door's own centre is about 0.4 above its origin, so the -0.42 brings it back to the
      // sphere's equator.
      m.at(0, -0.42, 0.62, { pitch: -6 }, () => vaultDoor(m, 0.38, P.silver));
      m.cone(0, 0.76, 0, 0.16, 0.32, P.gold, { sides: 8 });
      // The start of 30 degrees keeps all six lights away from the door's direction. Height 0.4
      // and distance 0.68 lie about 0.79 from the centre, right on the sphere.
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { turn: i * 60 + 30 }, () => m.ball(0, 0.4, 0.68, 0.07, P.wonder, { sides: 12 }));
    });
    orbit(m, 0, y + 1.5, 0, 1.15, 0.04, 10, 12);
    // A glassy shaft that widens from 0.3 to 0.5 and ends at y + 0.7, just below the sphere. The
    // spread makes a copy, so P.wonder itself does not turn to glass elsewhere.
    m.drum(0, y + 0.35, 0, 0.3, 0.35, { ...P.wonder, glass: true, opacity: 0.45 }, { top: 0.5, sides: 16, bevel: 0 });
    person(m, 0.5, y, 1.4, P.navy, 20, { hat: P.gold, holds: 'spear' });
    person(m, 1.4, y, 0.5, P.navy, 70, { hat: P.gold, holds: 'spear' });
  },
];
