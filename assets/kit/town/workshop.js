/** The workshop: solid, elite and ascended. */
import { pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, crate, lamp, cog } from '../things.js';
import { person } from '../people.js';

/**
 * Draws one building at three levels, each as a function that takes the drawing surface `m` and
 * returns nothing. Each function first calls `pad`, passing 1, 2 or 3 in array order, and adds the
 * ground height `y` it gets back to whatever it places, so `pad` has to run first. Walls come next
 * because the roof is set from their `top`, and wheels, goods and people fill the yard around
 * them. `m.at` opens a local frame, so numbers inside its callback count from that spot and turn
 * with it.
 */
export const workshop = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 22);
    // The returned house carries `top`, the height the roof is set from, and its `left` and
    // `right` faces, which take doors and windows.
    const house = walls(m, -0.35, y, -0.35, 1.9, 1.05, 1.8, P.cream, { plinth: P.stone });
    house.left.timber(P.darkWood, 3).door(0, { w: 0.6, h: 0.7 }).window(-0.62, 0.38, { w: 0.26 });
    house.right.timber(P.darkWood, 3).windows(3, 0.4, { w: 0.32, h: 0.34 });
    house.left.window(0.62, 0.38, { w: 0.26 });
    // The roof starts 0.02 below the wall tops so no gap shows, and at 2.2 by 2.1 over walls of
    // 1.9 by 1.8 it overhangs 0.15 on each side.
    m.gable(-0.35, house.top - 0.02, -0.35, 2.2, 0.8, 2.1, P.orange, { alongX: true, shade: 0.3 });
    // Centred at z 0.3 and 0.6 deep, the dormer reaches z 0.6, just past the house front at 0.55.
    // The cog at 0.68 hangs clear of it.
    const dormer = walls(m, -0.35, y + 1.1, 0.3, 0.7, 0.35, 0.6, P.cream);
    m.gable(-0.35, dormer.top, 0.3, 0.9, 0.34, 0.75, P.orange);
    cog(m, -0.35, y + 1.32, 0.68, 0.22, P.gold, { thick: 0.08 });
    m.drum(0.3, y + 1.5, -0.7, 0.13, 0.75, P.brick, { sides: 8 });
    /* Benches, saw, half a cart wheel: somebody is always making something. */
    m.at(1.08, y, 0.35, { turn: 90 }, () => {
      // The top starts at 0.26 while the legs are 0.27 high, so they overlap by 0.01. Its surface
      // is at 0.32, where the steel block stands.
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
    // A cog is placed by its centre, so a height equal to its radius, 0.24, rests it on the
    // ground.
    cog(m, 1.2, y + 0.24, -0.75, 0.24, P.copper, { turn: 60, roll: 10 });
    m.at(0.55, y, 1.25, { turn: 10 }, () => {
      // Five planks narrow from 0.26 to 0.14 as they rise, and `i % 2` alternates the tone between
      // 0.92 and 1.07 so the layers can be told apart.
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
    // The gold band ends at 0.08 above `hall.top`, so the roof starts 0.01 inside it.
    m.hip(-0.35, hall.top + 0.07, -0.35, 2, 0.55, 1.95, P.orange, { flat: 0.5 });
    m.at(-0.35, hall.top + 0.9, -0.35, { turn: 45 }, () => {
      // This foot spans 0.58 to 0.78 above `hall.top` and the roof peaks at 0.62, so it bites into
      // the roof. The big cog reaches down into the foot in turn.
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
    // Legs 0.2 high meet the underside of the belt, and their x values lie 0.14 either side of its
    // centre at 1.12.
    for (const z of [-0.7, 0.1, 0.9])
      for (const x of [0.98, 1.26]) m.box(x, y, z, 0.05, 0.2, 0.05, P.steel, { bevel: 0.01 });
    // The belt's surface is at 0.2 + 0.08 = 0.28 above the ground, the height the crates are
    // given.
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
    // Each tier begins slightly inside the one below: 0.44 against a top of 0.45, then 1.12
    // against 1.14, then 1.2 against 1.22. Change one height and the tiers above must move with
    // it.
    m.drum(0, y + 0.44, 0, 0.85, 0.7, P.pearl, { top: 0.7, sides: 10 });
    m.around(0, y + 0.55, 0, 10, () => m.box(0, 0, 0.76, 0.26, 0.42, 0.09, P.window, { bevel: 0.03 }), 0);
    m.drum(0, y + 1.12, 0, 0.76, 0.1, P.gold, { sides: 10 });
    m.drum(0, y + 1.2, 0, 0.3, 0.35, P.orange, { top: 0.16, sides: 10 });
    /* A clockwork of floating wheels. */
    m.at(0, y + 2.15, 0, { turn: 45 }, () => {
      // The lowest point of this wheel is 2.15 - 0.58 = 1.57 above the ground, just clear of the
      // orange cap that ends at 1.55.
      cog(m, 0, 0, 0, 0.58, P.gold, { thick: 0.2, teeth: 14 });
      m.ball(0, 0, 0, 0.17, P.wonder);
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
        // The callback draws a single pillar on the z axis, leaning in from 1.32 to 1.22, and
        // `around` repeats it four times starting at 45 degrees.
        m.beam([0, 0, 1.32], [0, 1.2, 1.22], 0.09, P.pearl, { end: 0.06 });
        m.ball(0, 1.25, 1.22, 0.11, P.gold);
        m.beam([0, 1.25, 1.22], [0, 1.05, 0.86], 0.035, P.gold);
        // Odd `i` means pillars 1 and 3, so the two flames sit opposite each other.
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
