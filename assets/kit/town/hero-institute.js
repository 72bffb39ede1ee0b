/** The hero institute: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { dummy, lamp } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';

/** A hero in stone and gold on a pedestal, sword raised. */
function statue(m, x, y, z, scale, paint = P.gold, turn = 45) {
  // One placed frame holds everything, so scale and turn act on pedestal and figure together.
  // Ground to sword tip is 0.4 + 1.35 = 1.75 units before scaling, so a scale of 1.15 gives about
  // 2.01. The paint colours the figure but not the pedestal or the blade.
  m.at(x, y, z, { turn, scale }, () => {
    m.drum(0, 0, 0, 0.34, 0.12, P.darkStone, { sides: 8 });
    m.drum(0, 0.11, 0, 0.26, 0.3, P.pearl, { top: 0.23, sides: 8 });
    m.at(0, 0.4, 0, () => {
      for (const side of [-1, 1])
        m.beam([side * 0.07, 0.32, 0], [side * 0.1, 0, side * 0.06], 0.055, paint, { end: 0.05 });
      // Each pair is a radius and a height above 0.26, from hip to neck. The last point has radius
      // 0, which closes the top under the head.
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
      // The blade starts at 0.72, a little below the hand at 0.78, so it seems to pass through the
      // grip.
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

/**
 * Position 0 holds the builder that passes 1 to pad, so list position and pad number differ by one
 * here.
 */
export const heroInstitute = [
  function solid(m) {
    const y = pad(m, 1, P.violet, 52);
    const hall = walls(m, -0.35, y, -0.5, 2, 1.15, 1.6, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.35, hall.top - 0.03, -0.5, 2.14, 0.09, 1.74, P.white);
    // With alongX the ridge runs along x: 1.85 then spans the hall's depth of 1.6 and 2.2 its
    // width of 2, which leaves eaves on all sides.
    m.gable(-0.35, hall.top + 0.04, -0.5, 1.85, 0.7, 2.2, P.violet, { alongX: true, shade: 0.3 });
    const front = walls(m, -0.35, y, 0.4, 0.9, 1.3, 0.4, P.white);
    m.gable(-0.35, front.top - 0.02, 0.4, 1.15, 0.5, 0.6, P.violet);
    front.left.door(0, { w: 0.44, h: 0.66, paint: P.violet, frame: P.gold });
    // Ten points 36 degrees apart alternate between radius 0.19 and 0.08, which draws a
    // five-pointed star. Point 0 is the tip at (0, 0.19); point 1 is the notch at about (0.05,
    // 0.07).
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
    // Twelve windows stand 30 degrees apart, and the final 15 shifts them half a step so that they
    // fall between the twelve columns of the next call, which start at 0.
    m.around(-0.2, y + 0.28, -0.25, 12, () => m.box(0, 0, 1.08, 0.26, 0.44, 0.08, P.window, { bevel: 0.05 }), 15);
    m.around(-0.2, y, -0.25, 12, () => m.drum(0, 0.15, 1.15, 0.06, 0.74, P.white, { sides: 8 }));
    // Each layer starts slightly inside the one below, which leaves no gap: this ends at 1.00, the
    // next starts at 0.98 and ends at 1.33, and the dome starts at 1.32.
    m.drum(-0.2, y + 0.88, -0.25, 1.22, 0.12, P.gold, { sides: 24 });
    m.drum(-0.2, y + 0.98, -0.25, 0.85, 0.35, P.ivory, { sides: 12 });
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
        // Heights here count from y + 0.38, the base given to around, and z = 0.92 is the distance
        // from the centre. The gold rings below use radius 0.93 to run over these columns, so
        // change both together.
        m.drum(0, 0, 0.92, 0.09, 1, P.white, { top: 0.075, sides: 10 });
        m.drum(0, 1, 0.92, 0.1, 0.08, P.gold, { top: 0.13, sides: 10 });
        m.ball(0, 1.2, 0.92, 0.1, P.lamp);
      },
      30,
    );
    m.ring(0, y + 1.47, 0, 0.93, 0.07, P.gold, { sides: 40 });
    m.ring(0, y + 1.55, 0, 0.93, 0.025, P.wonder, { sides: 40 });
    // At scale 1.65 the head tops out near y + 0.4 + 1.23 × 1.65 = y + 2.43, just below the
    // crystal at y + 2.75. A larger statue needs the crystal and its orbit raised.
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
