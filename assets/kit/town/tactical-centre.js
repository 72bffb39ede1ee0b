/** The tactical centre: solid, elite and ascended. */
import { pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { flag, sandbags } from '../things.js';
import { person } from '../people.js';

/**
 * Wall colour of the solid bunker, and darkened through `tone` for the slab on top of it.
 */
const SAND = '#c9a878';

/** A map table with small markers on it. */
const mapTable = (m, x, y, z, turn = 0) =>
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0.26, 0, 0.8, 0.05, 0.55, P.wood, { bevel: 0.015 });
    for (const sx of [-1, 1]) m.box(sx * 0.32, 0, 0, 0.06, 0.27, 0.44, P.darkWood, { bevel: 0.01 });
    // Each layer tops the one below by a little: wood ends at 0.31, the green sheet at 0.32 and
    // the blue patch at 0.325. Equal heights would make the surfaces flicker through each other.
    m.box(0, 0.305, 0, 0.7, 0.015, 0.46, '#a8c488', { bevel: 0 });
    m.box(0.12, 0.31, 0.05, 0.3, 0.015, 0.14, '#6fb0c4', { bevel: 0 });
    for (const [u, v, paint] of [
      [-0.22, -0.1, P.coral],
      [-0.05, 0.12, P.coral],
      [0.2, -0.12, P.teal],
      [0.05, -0.05, P.teal],
    ])
      m.cone(u, 0.32, v, 0.035, 0.1, paint, { sides: 6 });
  });

/**
 * Builders in rising order, each beginning with `pad`, whose result y is the ground for the rest.
 * The bunker and its cabin chain their heights through `top`, while the other two add fixed
 * offsets to y. Each shows a small battle map with cones as troops: `mapTable` in the first, drawn
 * in place in the others.
 */
export const tacticalCentre = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 44);
    const bunker = walls(m, -0.2, y, -0.25, 2, 0.85, 1.9, SAND, { plinth: P.darkStone, bevel: 0.1 });
    m.box(-0.2, bunker.top - 0.03, -0.25, 2.16, 0.16, 2.06, tone(SAND, 0.85), { bevel: 0.06 });
    bunker.left.window(0, 0.4, { w: 1.5, h: 0.16, plain: true, sill: false });
    bunker.right
      .door(-0.45, { h: 0.6, paint: P.iron })
      .window(0.35, 0.4, { w: 0.7, h: 0.16, plain: true, sill: false });
    // The slab over the bunker ends at +0.13, so starting the cabin at +0.12 sinks it by 0.01 and
    // leaves no gap.
    const cabin = walls(m, -0.45, bunker.top + 0.12, -0.45, 1.1, 0.62, 1.1, P.cream, { corners: P.stone });
    cabin.left.windows(2, 0.18, { w: 0.34, h: 0.3, pane: P.coolWindow });
    cabin.right.windows(2, 0.18, { w: 0.34, h: 0.3, pane: P.coolWindow });
    m.hip(-0.45, cabin.top, -0.45, 1.35, 0.34, 1.35, P.coral, { flat: 0.35 });
    /* The mast whose signal goes round every few seconds. */
    m.beam([-0.45, cabin.top + 0.3, -0.02], [-0.45, y + 3.15, -0.02], 0.035, P.steel);
    // Adding w to x while taking it from z lays each crossbar on the diagonal. A w of 0.3 gives a
    // bar about 0.85 long.
    for (const [up, w] of [
      [2.5, 0.3],
      [2.75, 0.22],
      [3, 0.14],
    ])
      m.beam([-0.45 - w, y + up, -0.02 + w], [-0.45 + w, y + up, -0.02 - w], 0.014, P.steel);
    m.ball(-0.45, y + 3.2, -0.02, 0.06, P.coral, { glow: 0.6, night: 2 });
    // Turned by 90, the table's 0.8 side runs along z, which keeps it clear of the bunker wall at
    // x = 0.8.
    mapTable(m, 1.2, y, 0.4, 90);
    person(m, 0.92, y, 1.02, P.navy, 150, { hat: 'cap' });
    person(m, 1.48, y, -0.15, P.coral, -20, { hat: 'cap' });
    sandbags(m, -0.3, y, 1.4, 7);
    sandbags(m, 1.3, y, -0.95, 3, 90);
    person(m, 0.75, y, 1.35, P.teal, 30, { hat: 'helmet', holds: 'spear' });
    flag(m, 0.55, bunker.top + 0.1, 0.4, 0.85, P.coral);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 44);
    m.drum(-0.15, y, -0.15, 1.15, 0.85, P.ivory, { top: 1.05, sides: 8, bevel: 0.06 });
    m.drum(-0.15, y, -0.15, 1.2, 0.18, P.navy, { sides: 8 });
    m.around(-0.15, y + 0.32, -0.15, 8, () => m.box(0, 0, 1, 0.62, 0.24, 0.1, P.coolWindow, { bevel: 0.03 }), 0);
    // From here each tier starts 0.01 to 0.02 below the end of the one under it: 0.83 against
    // 0.85, 0.92 against 0.93, 1.5 against 1.52, 1.57 against 1.58, 1.9 against 1.91. After
    // changing one height, shift every tier above it, and the mast too.
    m.drum(-0.15, y + 0.83, -0.15, 1.12, 0.1, P.gold, { sides: 8 });
    m.drum(-0.15, y + 0.92, -0.15, 0.72, 0.6, P.navy, { top: 0.62, sides: 8 });
    m.drum(-0.15, y + 1.5, -0.15, 0.7, 0.08, P.gold, { sides: 8 });
    m.drum(-0.15, y + 1.57, -0.15, 0.58, 0.34, P.coolWindow, { top: 0.66, sides: 8 });
    m.drum(-0.15, y + 1.9, -0.15, 0.74, 0.12, P.coral, { top: 0.5, sides: 8 });
    m.beam([-0.45, y + 2, -0.05], [-0.45, y + 3.15, -0.05], 0.035, P.gold);
    for (const [up, r] of [
      [2.55, 0.24],
      [2.8, 0.17],
      [3.02, 0.1],
    ])
      m.ring(-0.45, y + up, -0.05, r, 0.016, P.coral);
    m.ball(-0.45, y + 3.2, -0.05, 0.07, P.wonder);
    /* A table of light shows the front. */
    m.drum(1.05, y, 1.05, 0.36, 0.28, P.navy, { sides: 12 });
    m.drum(1.05, y + 0.28, 1.05, 0.4, 0.04, P.wonder, { sides: 24, glow: 0.08 });
    // Offsets count from the table's centre at (1.05, 1.05), and the cones stand at 0.32, exactly
    // its top. The farthest is 0.2 out, well inside the radius of 0.4.
    for (const [dx, dz, paint] of [
      [-0.14, 0, P.coral],
      [0.1, 0.12, P.coral],
      [0.06, -0.16, P.gold],
      [0.2, -0.02, P.gold],
    ])
      m.cone(1.05 + dx, y + 0.32, 1.05 + dz, 0.045, 0.13, paint, { sides: 6 });
    person(m, 0.52, y, 1.35, P.navy, 110, { hat: 'cap' });
    person(m, 1.4, y, 0.58, P.coral, -20, { hat: 'cap', holds: 'board' });
    person(m, -0.5, y, 1.42, P.navy, 30, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 44);
    m.drum(0, y, 0, 1.2, 0.3, P.navy, { top: 1.1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.08, 0.05, P.gold);
    /* Land and troops in small, under a compass of gold. */
    m.drum(0, y + 0.28, 0, 0.95, 0.12, P.pearl, { sides: 24 });
    m.drum(0, y + 0.38, 0, 0.84, 0.05, '#6fb0c4', { sides: 24 });
    // The centres lie on the water's surface at 0.43, so each rock shows only its upper half as an
    // island. `Math.round(r * 50)` turns the radius into a whole number, here 17, 15, 11 and 10,
    // giving each rock its own value.
    for (const [x, z, r, paint] of [
      [-0.3, -0.2, 0.34, P.lightLeaf],
      [0.3, 0.1, 0.3, '#d9b878'],
      [-0.05, 0.45, 0.22, P.lightLeaf],
      [0.25, -0.45, 0.2, P.white],
    ])
      m.rock(x, y + 0.43, z, [r, 0.11, r], paint, Math.round(r * 50), { jagged: 0.2 });
    // The islands peak near 0.54, so cones starting at 0.52 have their feet in the land. Their
    // positions are tied to the islands above and have to move with them.
    for (const [x, z, paint] of [
      [-0.35, -0.1, P.teal],
      [-0.2, -0.3, P.teal],
      [0.3, 0.2, P.coral],
      [0.4, 0, P.coral],
      [0, 0.5, P.gold],
    ])
      m.cone(x, y + 0.52, z, 0.055, 0.2, paint, { sides: 6 });
    // Each support is a leg and an arm meeting at (1.3, 1.12), where the ball hides the joint. The
    // arm ends at height 1.95 and radius 0.55, inside the thickness of the gold ring drawn next,
    // so the ring looks carried.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.beam([0, 0.2, 1.25], [0, 1.3, 1.12], 0.09, P.pearl, { end: 0.06 });
        m.beam([0, 1.3, 1.12], [0, 1.95, 0.55], 0.05, P.gold);
        m.ball(0, 1.3, 1.12, 0.1, P.gold);
      },
      45,
    );
    m.ring(0, y + 1.95, 0, 0.6, 0.06, P.gold, { sides: 36 });
    m.at(0, y + 2.35, 0, { turn: 45, pitch: 25 }, () => {
      // Pitched by 90, the disc stands on edge facing local z. The -0.05 centres its thickness, so
      // its front lies at 0.05, where the gold rim is drawn.
      m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, -0.05, 0, 0.5, 0.1, P.navy, { sides: 28 }));
      m.ring(0, 0, 0.05, 0.5, 0.05, P.gold, { upright: true, sides: 36 });
      // Even steps get the long point of 0.42 and odd ones 0.3. Only step 0 is coral, which marks
      // one direction of the compass.
      for (let i = 0; i < 4; i++)
        m.at(0, 0, 0.09, { roll: i * 90 }, () =>
          m.plate(
            [
              [-0.07, 0],
              [0.07, 0],
              [0, i % 2 ? 0.3 : 0.42],
            ],
            0.06,
            i ? P.pearl : P.coral,
            { bevel: 0.015 },
          ),
        );
      m.ball(0, 0, 0.13, 0.07, P.wonder);
    });
    person(m, 0.5, y, 1.38, P.coral, 150, { hat: P.gold, holds: 'board' });
    person(m, 1.38, y, 0.5, P.coral, -60, { hat: P.gold });
    person(m, -0.5, y, 1.42, P.navy, 20, { hat: P.gold, holds: 'spear' });
  },
];
