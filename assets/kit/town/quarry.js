/** The quarry: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';
import { bars, lamp, cog } from '../things.js';
import { bush } from '../nature.js';
import { person } from '../people.js';

/**
 * Plain stone colour for the solid quarry's cliff, one wagon load, the loose rock and, lightened
 * through `tone`, the cut blocks.
 */
const ROCK = '#a59a92';

/** The cut steps of a pit wall at the back of the plot, grass on top, ore between the blocks. */
function cliff(m, y, paint, ore) {
  // The whole cliff draws on this one generator in turn, so adding, removing or moving a `next()`
  // call changes the look of whatever is built after it.
  const next = random(24);
  const column = (x, z, h, size) => {
    // Blocks are 0.345 tall on a step of 0.34, and the small overlap closes the seams. The loop
    // rounds the height up to whole blocks: h = 0.95 places blocks at 0, 0.34 and 0.68, so the
    // column ends near 1.02.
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
    // The same rounding up finds the top of the last block: 0.95 / 0.34 rounds up to 3, which puts
    // the grass at 1.02. Using h itself would bury it inside the column.
    if (next() < 0.6)
      m.box(x, y + Math.ceil(h / 0.34) * 0.34, z, size * 0.96, 0.05, size * 0.96, P.grass, { bevel: 0.02 });
    // The ore is pushed towards the column's corner on the positive x and z side, which faces the
    // open pit, so that it sticks out of the stone.
    if (next() < 0.45)
      m.rock(x + size * 0.45, y + 0.18 + next() * 0.3, z + size * 0.45, 0.1, ore, 3, {
        lumps: 0,
        rough: 0.3,
        glow: 0.05,
      });
  };
  // Eight steps of 0.4 run from -1.42 to 1.38, and columns 0.42 wide overlap slightly to form a
  // closed wall.
  for (let i = 0; i < 8; i++) {
    const along = -1.42 + i * 0.4;
    column(along, -1.42, 0.95 + next() * 0.5, 0.42);
    // Step 0 is left out because the line above has already built the corner column at (-1.42,
    // -1.42).
    if (i) column(-1.42, along, 0.95 + next() * 0.5, 0.42);
    // The lower front step leaves out 4 and 5, opening a gap from about x = -0.02 to 0.78, where
    // the solid quarry places its tunnel mouth. Step 0 would land on a column of the left wall.
    if (i > 0 && i !== 4 && i !== 5) column(along, -1.02, 0.3 + next() * 0.35, 0.4);
    // Starting at 2 avoids a second column at (-1.02, -1.02), and stopping after 5 ends this step
    // at z = 0.58, short of the wall behind it.
    if (i > 1 && i < 6) column(-1.02, along, 0.3 + next() * 0.35, 0.4);
  }
}

/** A wagon on rails along z. */
const wagon = (m, x, y, z, load, turn = 0) =>
  m.at(x, y, z, { turn }, () => {
    // The outline is the wagon seen from the side. The quarter turn lays its 0.56 top edge along
    // the rails, and the plate's thickness of 0.36 becomes the wagon's width.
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
    // Rolling by 90 tips each drum on its side to make a wheel, and the -0.02 offset centres its
    // 0.04 thickness on the axle position.
    for (const sx of [-1, 1])
      for (const sz of [-1, 1])
        m.at(sx * 0.17, 0.08, sz * 0.15, { roll: 90 }, () =>
          m.drum(0, -0.02, 0, 0.075, 0.04, P.dark, { sides: 12, bevel: 0.005 }),
        );
    for (let i = 0; i < 6; i++)
      m.rock(i % 2 ? 0.07 : -0.07, 0.36 + (i % 3) * 0.02, (i - 2.5) * 0.085, 0.09, load, i, { lumps: 0 });
  });

/**
 * Expects z0 to be less than z1, since the difference is the rails' length. Sleepers lie every 0.2
 * from z0 and stop before z1: from -0.85 to 1.5 that makes twelve. The rails start 0.005 below the
 * sleepers' top, so no gap shows.
 */
const rails = (m, x, y, z0, z1) => {
  for (let z = z0; z < z1; z += 0.2) m.box(x, y, z, 0.46, 0.03, 0.07, P.darkWood, { bevel: 0.005 });
  for (const side of [-1, 1])
    m.box(x + side * 0.15, y + 0.025, (z0 + z1) / 2, 0.035, 0.035, z1 - z0, P.steel, { bevel: 0 });
};

/**
 * Builders in rising order, each starting with `pad` for the ground height y. The first two share
 * `cliff`, `rails` and `wagon` and differ in paint and ore, while the third replaces the pit with
 * a floating rock and uses none of them.
 */
export const quarry = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 24);
    cliff(m, y, ROCK, P.copper);
    rails(m, 0.35, y, -0.85, 1.5);
    wagon(m, 0.35, y + 0.02, 0.05, P.copper);
    wagon(m, 0.35, y + 0.02, 0.85, ROCK);
    // The dark box fills the gap left in the cliff's lower step. Its front face is at z = -0.85,
    // exactly where the rails begin, so the track seems to run out of the hill.
    m.box(0.35, y, -1, 0.62, 0.72, 0.3, '#3a3038', { bevel: 0.02 });
    for (const side of [-1, 1])
      m.beam([0.35 + side * 0.33, y, -0.82], [0.35 + side * 0.33, y + 0.78, -0.82], 0.05, P.wood);
    m.box(0.35, y + 0.74, -0.82, 0.85, 0.1, 0.12, P.wood, { bevel: 0.02 });
    /* A wooden crane with a block of stone on its rope. */
    m.beam([-0.5, y, -0.3], [-0.5, y + 1.75, -0.3], 0.075, P.wood);
    // The crane's parts are fitted to this sloping arm. It is about 1.86 high where the brace
    // meets it at z = 0.35 and 2.07 where the rope hangs at z = 0.92. The rope ends at 1.1, the
    // top of the block. Move the arm and these have to move too.
    m.beam([-0.5, y + 1.45, -0.75], [-0.5, y + 2.1, 1], 0.055, P.wood);
    m.beam([-0.5, y + 0.9, -0.3], [-0.5, y + 1.85, 0.35], 0.035, P.darkWood);
    m.beam([-0.5, y + 2.05, 0.92], [-0.5, y + 1.1, 0.92], 0.012, P.rope);
    m.box(-0.5, y + 0.82, 0.92, 0.32, 0.28, 0.28, tone(ROCK, 1.2), { bevel: 0.03 });
    // `up` also brightens the paint: the stacked block at 0.3 gets a tone of 1.19, the ground
    // blocks 1.1.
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
    // These angles follow the beam above, which goes 0.9 along x, -0.22 along z and 1.05 up: about
    // 14 degrees of turn and 49 of slope. The origin lies just above the beam's middle, so the
    // belt and its stones can be placed along a flat local x.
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
      // The lowest tip comes to about 0.4 above y, while the base ends at 0.27, so the mountain
      // visibly floats.
      m.rock(-0.2, -0.65, 0.1, [0.32, 0.5, 0.32], '#857b92', 5, { lumps: 0 });
      bush(m, 0.12, 0.82, 0.05, 0.17, P.leaf, 2);
      bush(m, -0.3, 0.5, 0.3, 0.14, P.lightLeaf, 3);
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
    // Steps of 1.9 radians, about 109 degrees, scatter the stones unevenly round a circle of
    // radius 0.8, between the glowing disc at 0.55 and the gold ring at 1.03.
    for (let i = 0; i < 5; i++)
      m.rock(Math.sin(i * 1.9) * 0.8, y + 0.32, Math.cos(i * 1.9) * 0.8, 0.1, i % 2 ? P.gold : '#9a90a4', i, {
        lumps: 0,
      });
    bars(m, 1.38, y, 0.15, P.gold, 3, 90);
    person(m, 0.45, y, 1.38, P.orange, 20, { hat: P.gold, holds: 'tool' });
    person(m, 1.35, y, 0.7, P.orange, 70, { hat: P.gold });
  },
];
