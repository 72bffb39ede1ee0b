/** The crystal refinery: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { crate, lamp } from '../things.js';
import { person } from '../people.js';

/**
 * One paint object serves all three stages, as the default of cluster and directly, so an edit
 * here shows in each of them.
 */
const MAGENTA = { colour: '#e06ad0', glow: 0.25, night: 1.2, rough: 0.2 };

/**
 * Builds one upright crystal with three smaller ones leaning round its foot. The outer frame
 * carries position and scale, so offsets and sizes shrink together. Each side height is 0.7 times
 * its size: 0.75 gives 0.525. Pitch grows with dz, so the third crystal, which has no roll, still
 * leans 22.5 degrees outward (0.15 * 150).
 */
const cluster = (m, x, y, z, scale, paint = MAGENTA) => {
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

/**
 * Each builder draws into m and returns nothing. It must call pad first, because pad returns the
 * height y on which the rest stands. The number given to pad is the stage's place in the array
 * plus one.
 */
export const crystalRefinery = [
  function solid(m) {
    const y = pad(m, 1, '#b85aa8', 53);
    const hall = walls(m, -0.7, y, 0.1, 1.25, 0.95, 1.7, P.brick, { plinth: P.darkStone, corners: P.stone });
    // The roof is 0.25 larger than the hall in width and depth, which makes the eaves, and starts
    // 0.02 below the wall top so that no gap shows.
    m.gable(-0.7, hall.top - 0.02, 0.1, 1.5, 0.5, 1.95, '#a84e98');
    hall.left.door(0, { w: 0.4, h: 0.58 }).window(-0.42, 0.36, { w: 0.2 }).window(0.42, 0.36, { w: 0.2 });
    hall.right.bricks(10, P.brick, 4).windows(3, 0.36);
    /* The still: copper, pipes, and a dome of glass where crystals grow. */
    m.drum(0.35, y, -0.55, 0.62, 0.3, P.darkStone, { sides: 16 });
    // Each part of the still overlaps the one below it. The copper starts at 0.28 inside a base
    // 0.3 high and ends at 1.53, inside the dark lid that spans 1.5 to 1.6. Move one part and its
    // neighbours must follow.
    m.drum(0.35, y + 0.28, -0.55, 0.52, 1.25, P.copper, { sides: 18 });
    for (const up of [0.4, 0.95, 1.45]) m.ring(0.35, y + up, -0.55, 0.53, 0.035, P.gold, { sides: 32 });
    m.drum(0.35, y + 1.5, -0.55, 0.56, 0.1, P.dark, { sides: 18 });
    // At scale 1.15 the tallest crystal is 0.805 high and ends near y + 2.39, under the glass,
    // which reaches y + 2.55.
    cluster(m, 0.35, y + 1.58, -0.55, 1.15);
    m.dome(0.35, y + 1.6, -0.55, 0.5, 0.95, P.clearGlass, { sides: 20 });
    m.beam([0.85, y + 1.1, -0.45], [1.2, y + 1.1, -0.1], 0.06, P.copper);
    // The pipe starts 0.04 above the end of the one before it to close the elbow, and ends at 0.4,
    // just inside the vat, whose rim is at 0.45.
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
    // Ten windows match the ten sides of the drum, so the two counts must change together.
    m.around(0, y + 0.24, 0, 10, () => m.box(0, 0, 1, 0.34, 0.22, 0.09, P.window, { bevel: 0.02 }), 0);
    m.drum(0, y + 0.54, 0, 1.08, 0.08, P.gold, { sides: 10 });
    m.drum(0, y + 0.6, 0, 0.62, 0.75, P.navy, { top: 0.55, sides: 12 });
    m.drum(0, y + 1.33, 0, 0.66, 0.1, P.gold, { sides: 16 });
    cluster(m, 0, y + 1.42, 0, 1.6);
    m.dome(0, y + 1.42, 0, 0.62, 1.25, P.clearGlass, { sides: 24 });
    // The ribs are half circles of radius 0.62, stretched upward by 2.02 to about 1.25, the height
    // of the glass dome. A new dome height needs a new factor: height divided by radius. Three
    // half circles at 60 degree steps look like six ribs.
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
    // The spread makes a new paint with a weaker glow, leaving the shared MAGENTA as it was.
    m.drum(0, y + 0.29, 0, 0.85, 0.02, { ...MAGENTA, glow: 0.04 }, { sides: 24 });
    // The remainders vary the ring without randomness: heights run 0.42, 0.54, 0.66 and repeat,
    // while colours alternate. An even count keeps two equal colours from meeting where the ring
    // closes.
    m.around(0, y + 0.3, 0, 8, (i) =>
      m.at(0, 0, 0.72, { pitch: 22 }, () =>
        m.crystal(0, 0, 0, 0.11, 0.42 + (i % 3) * 0.12, i % 2 ? P.wonder : MAGENTA),
      ),
    );
    /* The mother crystal, held between claws of gold. */
    m.at(0, y + 0.95, 0, () => {
      // The outline pairs a radius with a height. It begins and ends at radius 0, which closes the
      // crystal to a point at both ends.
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
      // The shoots alternate between heights 0.55 and 0.8. They start 0.3 from the axis, inside
      // the mother crystal's body, so their feet stay hidden.
      for (let i = 0; i < 5; i++)
        m.at(0, 0.55 + (i % 2) * 0.25, 0, { turn: i * 72 }, () =>
          m.at(0, 0, 0.3, { pitch: 55 }, () => m.crystal(0, 0, 0, 0.09, 0.42, P.wonder)),
        );
    });
    // One claw is drawn and repeated four times from 45 degrees. Heights inside are measured from
    // y, which around already adds. Each beam starts where the last one ended, and the tip stops
    // 0.55 from the axis, clear of the crystal's widest radius of 0.45.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.beam([0, 0.2, 1.12], [0, 1, 1.25], 0.1, P.pearl, { end: 0.07 });
        m.ball(0, 1, 1.25, 0.1, P.gold);
        m.beam([0, 1, 1.25], [0, 1.75, 1], 0.06, P.gold);
        m.beam([0, 1.75, 1], [0, 1.85, 0.55], 0.045, P.gold, { end: 0.015 });
      },
      45,
    );
    orbit(m, 0, y + 1.75, 0, 0.82, 0.04, 14, 14);
    person(m, 0.45, y, 1.4, '#b85aa8', 20, { hat: P.gold, holds: 'board' });
    person(m, 1.4, y, 0.45, '#b85aa8', 70, { hat: P.gold });
  },
];
