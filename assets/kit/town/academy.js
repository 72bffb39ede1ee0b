/** The academy: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { flag, lamp, telescope } from '../things.js';
import { flowers, tree } from '../nature.js';
import { person } from '../people.js';

const BLUE = '#3f6fb0';

/** An open book lying on a slope towards the viewer. */
function book(m, x, y, z, scale, cover = BLUE) {
  m.at(x, y, z, { turn: 45, pitch: 35, scale }, () => {
    // The halves are rolled 10 degrees in opposite ways and meet at an angle along the spine. The
    // covers reach 0.01 past the middle, so no gap opens between them.
    for (const side of [-1, 1])
      m.at(0, 0, 0, { roll: side * 10 }, () => {
        m.box(side * 0.42, -0.05, 0, 0.86, 0.05, 1.06, cover, { bevel: 0.02 });
        m.box(side * 0.4, 0, 0, 0.78, 0.09, 0.96, '#f8efd8', { bevel: 0.02 });
        for (let i = 0; i < 5; i++)
          m.box(side * 0.4, 0.09, -0.32 + i * 0.15, 0.55, 0.012, 0.035, '#b7a58a', { bevel: 0 });
      });
    // The bookmark lies outside the loop, so it isn't rolled with a page.
    m.box(0.12, 0.1, 0.35, 0.1, 0.015, 0.5, P.coral, { bevel: 0 });
  });
}

/**
 * The columns spread evenly over `span` round `x`, with one at each end. `count` must be 2 or
 * more, since it divides by `count - 1`. For 4 columns, a span of 0.95 and x = -0.15 they stand at
 * about -0.63, -0.31, 0.01 and 0.33.
 */
const columns = (m, y, z, count, span, h, x = 0) => {
  for (let i = 0; i < count; i++) {
    const at = x + (i / (count - 1) - 0.5) * span;
    m.drum(at, y, z, 0.075, h, P.white, { top: 0.062, sides: 12 });
    m.box(at, y + h - 0.03, z, 0.17, 0.05, 0.17, P.white, { bevel: 0.01 });
  }
};

export const academy = [
  function solid(m) {
    // `pad` gives the height of the ground, and the parts above it add to that `y`. The same holds
    // for the other two stages.
    const y = pad(m, 1, BLUE, 31);
    const hall = walls(m, -0.15, y, -0.35, 2.3, 1, 1.7, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.15, hall.top - 0.03, -0.35, 2.44, 0.1, 1.84, P.white);
    m.hip(-0.15, hall.top + 0.06, -0.35, 2.4, 0.5, 1.85, BLUE, { flat: 0.45 });
    hall.left.windows(2, 0.36, { span: 1.9, h: 0.44 }).door(0, { w: 0.42, h: 0.64, paint: BLUE });
    hall.right.windows(3, 0.36, { h: 0.44 });
    m.box(-0.15, y, 0.75, 1.15, 0.12, 0.6, P.stone);
    // The steps go down outwards from the porch at 0.12 to 0.08 and 0.04.
    for (let i = 0; i < 2; i++) m.box(-0.15, y, 1.1 + i * 0.13, 0.9, 0.08 - i * 0.04, 0.14, P.stone, { bevel: 0.01 });
    // The columns stand on the porch, and their capitals end at 0.12 + 0.72 + 0.02 = 0.86 above
    // `y`, exactly where the gable starts. Change these heights together.
    columns(m, y + 0.12, 0.95, 4, 0.95, 0.72, -0.15);
    m.gable(-0.15, y + 0.86, 0.78, 1.3, 0.4, 0.62, P.white, { rows: 0 });
    // `cover` is the emblem function at the end, drawn 1.5 wide and shrunk to 0.21 here. Inside
    // `book` the same name means a colour.
    m.at(-0.15, y + 0.96, 1.1, { scale: 0.14 }, () => cover(m));
    /* The clock tower. */
    const clock = walls(m, -0.15, y + 1.35, -0.4, 0.56, 0.75, 0.56, P.cream, { corners: P.stone });
    for (const face of [clock.left, clock.right])
      face.put(0, 0.45, () => {
        // Pitched by 90 degrees, the discs face outwards from the wall. The white one ends at
        // 0.07, so the hands at 0.08 lie just in front of it.
        m.at(0, 0, 0.01, { pitch: 90 }, () => {
          m.drum(0, 0, 0, 0.2, 0.05, P.gold, { sides: 18 });
          m.drum(0, 0.04, 0, 0.155, 0.02, P.white, { sides: 18 });
        });
        m.box(0, 0, 0.08, 0.02, 0.12, 0.015, P.dark, { bevel: 0 });
        m.box(0.04, -0.01, 0.08, 0.09, 0.02, 0.015, P.dark, { bevel: 0 });
      });
    m.hip(-0.15, clock.top, -0.4, 0.76, 0.55, 0.76, BLUE, { flat: 0.04 });
    flag(m, -0.15, clock.top + 0.5, -0.4, 0.4, P.coral, 0.75);
    tree(m, 1.3, y, -1.1, 0.65);
    tree(m, 1.35, y, 0.75, 0.5);
    for (const [x, z, coat, turn] of [
      [0.75, 1.2, BLUE, -60],
      [1, 1.35, P.coral, -100],
      [-1.15, 1.25, BLUE, 70],
      [-0.85, 1.38, P.green, -90],
    ])
      person(m, x, y, z, coat, turn, { holds: x > 0.9 ? 'board' : undefined });
    flowers(m, 1.38, y, 0.1, 0.5, 90);
    lamp(m, 0.55, y, 1.5);
  },

  function elite(m) {
    const y = pad(m, 2, BLUE, 31);
    const hall = walls(m, -0.1, y, -0.25, 2.4, 0.9, 1.9, P.ivory, { bevel: 0.07 });
    m.box(-0.1, y, -0.25, 2.48, 0.18, 1.98, P.navy, { bevel: 0.03 });
    m.box(-0.1, hall.top - 0.02, -0.25, 2.5, 0.1, 2, P.gold, { bevel: 0.03 });
    m.box(-0.1, hall.top + 0.06, -0.25, 2.3, 0.05, 1.8, P.ivory, { bevel: 0.01 });
    // The two roofs lie 0.85 to either side of the hall's middle at -0.1, with the drum and dome
    // between them.
    for (const x of [-0.95, 0.75]) m.hip(x, hall.top + 0.1, -0.25, 0.62, 0.4, 1.7, BLUE, { flat: 0.3 });
    m.drum(-0.1, hall.top + 0.08, -0.25, 0.66, 0.55, P.ivory, { sides: 16 });
    m.around(-0.1, hall.top + 0.2, -0.25, 10, () => m.box(0, 0, 0.64, 0.16, 0.32, 0.08, P.window, { bevel: 0.03 }));
    // The dome starts where the drum ends, at 0.08 + 0.55 = 0.63 above the hall, and has the same
    // radius of 0.66, so the two join without a ledge.
    goldenDome(m, -0.1, hall.top + 0.63, -0.25, 0.66, 0.66, BLUE);
    hall.left
      .windows(2, 0.26, { span: 2.2, w: 0.34, h: 0.46, frame: P.gold })
      .door(0, { w: 0.5, h: 0.66, paint: BLUE, frame: P.gold });
    hall.right.windows(4, 0.26, { w: 0.28, h: 0.46, frame: P.gold });
    columns(m, y, 0.95, 6, 1.7, 0.86, -0.1);
    m.box(-0.1, y + 0.84, 0.9, 1.95, 0.1, 0.34, P.gold, { bevel: 0.02 });
    book(m, 1.28, y + 0.32, 1.15, 0.42);
    m.drum(1.28, y, 1.15, 0.2, 0.26, P.pearl, { sides: 8 });
    telescope(m, 1.25, y, -1.25, 1, 45);
    for (const [x, z, turn] of [
      [0.55, 1.35, 60],
      [0.2, 1.42, -80],
      [-0.8, 1.35, 60],
      [-1.1, 1.42, 100],
    ])
      person(m, x, y, z, BLUE, turn);
    tree(m, 1.35, y, 0.35, 0.45);
  },

  function ascended(m) {
    const y = pad(m, 3, BLUE, 31);
    // From here to the glass the parts are stacked, each starting 0.01 below the end of the one
    // under it: 0.18 and 0.17, 0.31 and 0.3, 1.15 and 1.14. A change of one height moves
    // everything above.
    m.drum(0, y, 0, 1.2, 0.18, P.pearl, { sides: 16 });
    m.drum(0, y + 0.17, 0, 1.05, 0.14, P.pearl, { sides: 16 });
    m.around(0, y + 0.3, 0, 10, () => m.drum(0, 0, 0.86, 0.07, 0.85, P.white, { sides: 12 }), 18);
    m.drum(0, y + 0.3, 0, 0.5, 0.85, BLUE, { sides: 12 });
    m.around(0, y + 0.4, 0, 8, () => m.box(0, 0, 0.48, 0.2, 0.6, 0.06, P.window, { bevel: 0.04 }));
    m.drum(0, y + 1.14, 0, 1, 0.13, P.gold, { sides: 20 });
    m.drum(0, y + 1.26, 0, 0.9, 0.12, P.pearl, { top: 0.6, sides: 20 });
    // The spread copies the palette entry, so the glass and opacity stay with this part.
    m.drum(0, y + 1.37, 0, 0.35, 0.25, { ...P.wonder, glass: true, opacity: 0.4 }, { top: 0.55, sides: 16, bevel: 0 });
    /* A book that turns its own pages, letters rising from it. */
    book(m, 0, y + 1.95, 0, 0.95);
    // Three steps of 2.1 radians come close to a full circle, so letters 0, 3 and 6 are nearly
    // above one another. `i % 4` gives them different heights, 2.35, 2.83 and 2.67, which keeps
    // them apart.
    for (let i = 0; i < 7; i++)
      m.at(
        Math.sin(i * 2.1) * 0.45,
        y + 2.35 + (i % 4) * 0.16,
        Math.cos(i * 2.1) * 0.35,
        { turn: 45, roll: i * 30 },
        () => m.box(0, 0, 0, 0.08, 0.08, 0.02, i % 2 ? P.gold : P.wonder, { bevel: 0.01 }),
      );
    orbit(m, 0, y + 2.05, 0, 1.12, 0.04, 10, 12);
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0, 1.4, 0.06, 0.9, P.gold, { sides: 8 });
        // The lamp reaches down to 0.88 and so covers the end of its post at 0.9.
        m.ball(0, 0.98, 1.4, 0.1, P.lamp);
      },
      45,
    );
    for (const [x, z] of [
      [0.5, 1.35],
      [0.1, 1.42],
      [1.36, 0.5],
    ])
      person(m, x, y, z, BLUE, 45, { hat: P.gold, holds: 'board' });
  },
];

/** The emblem of the academy: a closed book. */
function cover(m) {
  m.box(0, 0, 0, 1.5, 1.1, 0.4, BLUE, { bevel: 0.1 });
  m.box(0, 0.45, 0.2, 0.9, 0.2, 0.1, P.gold, { bevel: 0.04 });
}
