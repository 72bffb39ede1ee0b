/** The construction office: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { lamp, logs } from '../things.js';
import { person } from '../people.js';

const YELLOW = '#f0b93a';

/** A jib crane, its arm to the left of the picture. */
function jib(m, x, y, z, h, paint = YELLOW) {
  for (const dx of [-0.07, 0.07])
    for (const dz of [-0.07, 0.07]) m.beam([x + dx, y, z + dz], [x + dx, y + h, z + dz], 0.022, paint, { sides: 5 });
  // Braces climb one side in steps of 0.22, and the bound keeps the last one under the tower's
  // top: h = 2.35 gives ten, ending at 2.2.
  for (let i = 0; i < h / 0.22 - 1; i++)
    m.beam([x - 0.07, y + i * 0.22, z + 0.07], [x + 0.07, y + (i + 1) * 0.22, z + 0.07], 0.014, paint, { sides: 5 });
  // The head has its own frame at the top of the tower, so a change of turn would swing arm,
  // counterweight, rope and load together.
  m.at(x, y + h, z, { turn: 0 }, () => {
    m.box(0, 0, 0, 0.22, 0.2, 0.22, P.coral, { bevel: 0.03 });
    m.beam([0, 0.2, -0.5], [0, 0.2, 1.35], 0.035, paint);
    m.beam([0, 0.2, 0], [0, 0.55, 0], 0.025, paint);
    m.beam([0, 0.54, 0], [0, 0.22, 1.2], 0.009, P.dark);
    m.beam([0, 0.54, 0], [0, 0.22, -0.45], 0.009, P.dark);
    m.box(0, 0.05, -0.45, 0.2, 0.2, 0.2, P.stone, { bevel: 0.03 });
    m.beam([0, 0.2, 1.1], [0, -0.55, 1.1], 0.009, P.dark);
    // Three planks stacked from -0.72 end at -0.56, where the rope's lower end at -0.55 meets
    // them.
    for (let i = 0; i < 3; i++)
      m.box(0, -0.72 + i * 0.055, 1.1, 0.42, 0.05, 0.16, tone(P.plank, 0.95 + i * 0.08), { bevel: 0.01 });
  });
}

/** A plan of a house on a drawing board. */
const drawingBoard = (m, x, y, z, turn) =>
  m.at(x, y, z, { turn }, () => {
    for (const side of [-1, 1]) m.beam([side * 0.2, 0, -0.08], [side * 0.2, 0.42, 0.02], 0.02, P.darkWood);
    // Everything inside shares the tilt of 42 degrees. Each sheet's top lies a little above the
    // last, from 0.035 up to 0.053, so none vanishes into the one below. The smaller blue sheet
    // leaves a white border 0.02 wide that draws the plan.
    m.at(0, 0.36, 0, { pitch: 42 }, () => {
      m.box(0, 0, 0, 0.62, 0.035, 0.46, P.wood, { bevel: 0.01 });
      m.box(0, 0.033, 0, 0.54, 0.01, 0.38, '#4a86b8', { bevel: 0 });
      m.box(0, 0.04, 0.03, 0.2, 0.008, 0.14, P.white, { bevel: 0 });
      m.box(0, 0.045, 0.03, 0.16, 0.008, 0.1, '#4a86b8', { bevel: 0 });
    });
  });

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
    // Handle and head share one frame, so roll leans the hammer as a whole, and the 0.1 holds it
    // off the wall.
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
    // Bricks are 0.19 wide on a pitch of 0.2, which leaves visible joints. Adding row to the
    // column before the remainder shifts the three tones by one place on each row.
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
    // The posts stand at the corners and along the long sides of the glass box, which reaches from
    // -1.15 to 0.35 in x. Move them with it.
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
    m.at(1.1, y + 0.28, 0.95, { scale: 0.3 }, () => {
      // Inside the scaled frame walls starts from 0, so small.top is in the model's units. A
      // height of 0.8 comes out as 0.24 on the plot.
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
      // Height is 0.8 of the width, so a 0.35 block is 0.28 tall. The grid steps 0.37 sideways and
      // 0.32 up, which leaves gaps all round and makes the blocks look afloat.
      const block = (x, up, z, size, paint, turn = 0) =>
        m.at(x, up, z, { turn }, () => m.box(0, 0, 0, size, size * 0.8, size, paint));
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 3; j++)
          block((i - 1) * 0.37, 0.12, (j - 1) * 0.37, 0.35, (i + j) % 2 ? P.pearl : tone(P.pearl, 0.92));
      // The second layer has two rows in z, not three, and the third a single pair, so the house
      // steps back from the front and looks half built.
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 2; j++) block((i - 1) * 0.37, 0.44, (j - 1) * 0.37, 0.35, (i + j) % 2 ? P.pearl : YELLOW);
      for (const [x, z] of [
        [-0.37, -0.37],
        [0, -0.37],
      ])
        block(x, 0.76, z, 0.35, P.pearl);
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
        m.drum(0, 0.2, 1.2, 0.14, 0.35, P.pearl, { sides: 8 });
        // The beams meet at one point, 1.55 high and 1.35 out, and the ball covers the joint. Move
        // all of them together.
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
