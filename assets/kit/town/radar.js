/** The radar: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, crate, dish, lamp, sandbags } from '../things.js';
import { person } from '../people.js';

/**
 * Each builder takes its ground height from `pad`, then stacks a base, a pedestal and one large
 * dish, with smaller props round the edge. Later heights are written from y or `base.top`, so
 * raising a lower part means raising what stands on it.
 */
export const radar = [
  function solid(m) {
    const y = pad(m, 1, P.teal, 32);
    const base = walls(m, -0.25, y, -0.25, 1.85, 0.85, 1.85, P.cream, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.25, base.top - 0.03, -0.25, 2, 0.12, 2, P.teal);
    m.box(-0.25, base.top + 0.06, -0.25, 1.8, 0.05, 1.8, '#a8a39c', { bevel: 0.01 });
    base.left.door(-0.45, { paint: P.teal }).window(0.35, 0.32, { w: 0.6, h: 0.28 });
    base.right.windows(3, 0.32, { h: 0.3 }).bricks(6, '#d9c7a4', 2);
    // The pedestal ends at +0.5 and the dish is placed at +0.42, which sinks its foot into the
    // stone instead of leaving it balanced on the edge.
    m.drum(-0.25, base.top + 0.08, -0.25, 0.42, 0.42, P.stone, { top: 0.34, sides: 12 });
    dish(m, -0.25, base.top + 0.42, -0.25, 2.5, 35);
    m.beam([-1.02, base.top, 0.45], [-1.02, base.top + 1.3, 0.45], 0.03, P.steel);
    for (const up of [0.6, 0.85, 1.1])
      m.beam([-1.16, base.top + up, 0.45], [-0.88, base.top + up, 0.45], 0.014, P.steel);
    m.ball(-1.02, base.top + 1.35, 0.45, 0.05, P.coral, { glow: 0.5, night: 2 });
    /* Aerials and a field desk with a screen. */
    dish(m, 1.2, y, -0.85, 1, 60, P.ivory, P.teal);
    m.box(1.15, y, 0.55, 0.4, 0.32, 0.62, P.steel);
    // The quarter turn points the screen along x, towards the person standing at x = 1.5.
    m.at(1.15, y + 0.32, 0.55, { turn: 90, pitch: 0 }, () => {
      m.box(0, 0, 0.05, 0.42, 0.3, 0.08, P.dark, { bevel: 0.02 });
      // The casing's front is at 0.09 and this panel reaches 0.105, so the lit face stands out by
      // 0.015 rather than sharing a surface with the casing.
      m.box(0, 0.03, 0.09, 0.35, 0.23, 0.03, P.wonder, { bevel: 0.01, glow: 0.15 });
    });
    person(m, 1.5, y, 0.5, P.teal, -90, { hat: 'cap' });
    person(m, 0.35, y, 1.25, P.teal, 50, { holds: 'board' });
    crate(m, -0.9, y, 1.25, 0.3);
    barrel(m, -1.25, y, 1.2);
    sandbags(m, 0.95, y, 1.4, 4, 0);
    lamp(m, 0.05, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, P.teal, 32);
    m.drum(-0.1, y, -0.1, 1.12, 0.75, P.ivory, { top: 1.05, sides: 8, bevel: 0.06 });
    m.drum(-0.1, y, -0.1, 1.18, 0.18, P.navy, { sides: 8 });
    m.drum(-0.1, y + 0.73, -0.1, 1.12, 0.1, P.gold, { sides: 8 });
    // Eight windows match the eight sides of the drum, one to a face. Changing `sides` means
    // changing this count as well.
    m.around(-0.1, y + 0.26, -0.1, 8, () => m.box(0, 0, 1, 0.5, 0.3, 0.1, P.coolWindow, { bevel: 0.03 }), 0);
    m.drum(-0.1, y + 0.8, -0.1, 0.62, 0.7, P.navy, { top: 0.42, sides: 8 });
    m.drum(-0.1, y + 1.48, -0.1, 0.5, 0.1, P.gold, { sides: 8 });
    dish(m, -0.1, y + 1.45, -0.1, 3, 35, P.ivory, P.teal);
    // The two positions mirror each other through the centre of the plot, leaving the front corner
    // free for the dome.
    for (const [x, z] of [
      [-1.2, 1.15],
      [1.2, -1.15],
    ])
      dish(m, x, y, z, 1.2, 45, P.ivory, P.gold);
    m.dome(1.12, y, 1.05, 0.36, 0.42, P.white, { sides: 14 });
    m.ring(1.12, y + 0.03, 1.05, 0.37, 0.035, P.teal);
    person(m, 0.55, y, 1.3, P.teal, 45, { holds: 'board' });
    person(m, 0.2, y, 1.42, P.navy, 70, { hat: 'cap' });
    person(m, 1.42, y, 0.4, P.teal, 80, { hat: 'cap' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.teal, 32);
    m.drum(0, y, 0, 1.1, 0.3, P.pearl, { top: 1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.98, 0.05, P.gold);
    m.lathe(
      0,
      y + 0.3,
      0,
      [
        [0.7, 0],
        [0.34, 0.5],
        [0.26, 1.05],
        [0.4, 1.2],
        [0, 1.22],
      ],
      P.pearl,
      { sides: 12 },
    );
    // The ribs run straight from radius 0.72 to 0.3 while the stem curves inwards. Halfway up they
    // stand clear of it, and at the top they end inside its flared head, which is about 0.35 wide
    // there.
    m.around(0, y + 0.3, 0, 6, () => m.beam([0, 0, 0.72], [0, 1.15, 0.3], 0.035, P.gold));
    /* A dish of petals round a listening crystal. */
    m.at(0, y + 1.6, 0, { turn: 45, pitch: 24 }, () => {
      // The nesting order matters: turn to the petal's direction, move out 0.18, then tilt, so
      // that each petal leans about its own foot. Ten petals 36 degrees apart let the two colours
      // alternate all the way round, where an odd count would put two alike side by side.
      for (let i = 0; i < 10; i++)
        m.at(0, 0, 0, { turn: i * 36 }, () =>
          m.at(0, 0, 0.18, { pitch: 62 }, () =>
            m.plate(
              [
                [-0.08, 0],
                [0.08, 0],
                [0.3, 0.6],
                [0.22, 0.82],
                [0, 0.9],
                [-0.22, 0.82],
                [-0.3, 0.6],
              ],
              0.05,
              i % 2 ? P.pearl : tone(P.teal, 1.05),
              { bevel: 0.015 },
            ),
          ),
        );
      // The hub covers the petals' feet, which start 0.18 from the middle. It shares their tilted
      // frame with the crystal and rings, so these lean with the dish.
      m.drum(0, -0.08, 0, 0.2, 0.16, P.gold, { top: 0.26, sides: 12 });
      m.crystal(0, 0.15, 0, 0.14, 0.75, P.wonder);
      m.ring(0, 0.45, 0, 0.42, 0.025, P.wonder);
      m.ring(0, 0.7, 0, 0.6, 0.025, P.wonder);
    });
    // Drawn outside the tilted group, so its position counts from the ground height y and it does
    // not take on the dish's lean.
    orbit(m, 0, y + 1.75, 0, 1.2, 0.035, -6, 14);
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0, 1.35, 0.1, 0.7, P.pearl, { top: 0.07, sides: 8 });
        m.crystal(0, 0.75, 1.35, 0.08, 0.32, P.wonder);
      },
      45,
    );
    // At the windows' middle height the base has narrowed from 1.1 to about 1.05, so the boxes sit
    // half in its slope.
    m.around(0, y, 0, 8, () => m.box(0, 0.07, 1.05, 0.3, 0.17, 0.08, P.window, { bevel: 0.02 }), 22);
    person(m, 0.45, y, 1.4, P.teal, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.4, y, 0.4, P.teal, 70, { hat: P.gold });
  },
];
