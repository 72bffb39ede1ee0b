/** The infirmary in four tiers: white and mint, beds in the sun. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { bed, crate, lamp } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';

const ROOF = '#3fae90';
/**
 * A paint can be a plain colour or an object like this one. The floating cross and the balls on
 * the masts share it, so they change together.
 */
const CROSS = { colour: '#7df0c4', glow: 0.4, night: 1.3, rough: 0.2 };

/**
 * The order matches the numbers passed to pad, 0 to 3, so a new builder belongs at the position of
 * its pad number.
 */
export const infirmary = [
  function humble(m) {
    const y = pad(m, 0, P.mint, 6);
    const linen = '#f4eedd';
    m.at(-0.4, y, -0.4, () => {
      // The outline is the tent's end seen from the front, stretched 2 units along z. The pieces
      // that follow use the same centre and slightly greater depths, 2.04, 2.06 and 2.1, so each
      // shows in front of the canvas instead of sharing its face.
      m.plate(
        [
          [-0.95, 0],
          [-0.9, 0.55],
          [0, 1.4],
          [0.9, 0.55],
          [0.95, 0],
        ],
        2,
        linen,
        { shade: 0.25 },
      );
      m.plate(
        [
          [-0.26, 0],
          [0.26, 0],
          [0.26, 0.5],
          [0, 0.72],
          [-0.26, 0.5],
        ],
        2.04,
        '#5a4a48',
        { bevel: 0 },
      );
      for (const side of [-1, 1]) {
        m.plate(
          [
            [side * 0.26, 0],
            [side * 0.42, 0],
            [side * 0.3, 0.52],
            [0, 0.78],
            [side * 0.12, 0.6],
            [side * 0.26, 0.5],
          ],
          2.1,
          tone(linen, 1.08),
          { bevel: 0.01 },
        );
        // Ropes run from the eaves to pegs further out. Multiplying z by 1.12 splays the outer
        // ones, 0.95 to about 1.06, while the middle one stays straight.
        for (const z of [-0.95, 0, 0.95]) m.beam([side * 0.9, 0.55, z], [side * 1.22, 0, z * 1.12], 0.012, P.rope);
      }
      m.at(0, 0, 0, () =>
        m.plate(
          [
            [-0.1, 1.3],
            [0, 1.46],
            [0.1, 1.3],
          ],
          2.06,
          P.mint,
          { bevel: 0.01 },
        ),
      );
      // The roof falls 0.85 over 0.9, about 43 degrees, so this roll lays the cross flat on the
      // slope. At x = 0.45 the canvas is 0.975 high, which is where 0.98 comes from.
      m.at(0.45, 0.98, 0.1, { roll: -43 }, () => {
        m.box(0, 0, 0, 0.2, 0.05, 0.62, P.mint, { bevel: 0.01 });
        m.box(0, 0, 0, 0.62, 0.05, 0.2, P.mint, { bevel: 0.01 });
      });
      // A box is placed by its underside, so the upright starts at -0.15 and the bar at -0.05 to
      // centre both on the same point.
      m.at(0, 0.98, 1.02, () => {
        m.box(0, -0.15, 0, 0.1, 0.3, 0.06, P.mint, { bevel: 0.01 });
        m.box(0, -0.05, 0, 0.3, 0.1, 0.06, P.mint, { bevel: 0.01 });
      });
    });
    bed(m, 1.18, y, -0.55);
    bed(m, 1.18, y, 0.45);
    person(m, 0.85, y, 0.1, P.white, 90, { holds: 'board' });
    person(m, 0.55, y, 1.2, P.white, 30);
    person(m, 0.85, y, 1.28, '#b98b4a', -60);
    crate(m, -1.15, y, 1.18, 0.3, 10, P.white);
    lamp(m, 0.15, y, 1.2, 0.7);
    m.drum(-0.55, y, 1.35, 0.14, 0.2, P.steel, { top: 0.16, sides: 12 });
    // The disc ends at 0.21, just over the bucket's 0.2 rim, so it can be seen from above.
    m.drum(-0.55, y + 0.18, 1.35, 0.13, 0.03, P.wonder, { sides: 12 });
  },

  function solid(m) {
    const y = pad(m, 1, P.mint, 6);
    const ward = walls(m, -0.2, y, -0.35, 2.2, 1.1, 1.8, P.cream, { plinth: P.stone, corners: tone(P.stone, 1.1) });
    m.box(-0.2, ward.top - 0.04, -0.35, 2.36, 0.07, 2, P.darkWood, { bevel: 0.02 });
    m.gable(-0.2, ward.top, -0.35, 2.1, 0.8, 2.45, ROOF, { alongX: true, shade: 0.3 });
    // The porch reaches back to z = 0.43, inside the ward's front wall at 0.55, so no gap opens
    // between them. It is also 0.1 taller, which lifts its gable clear of the eaves.
    const porch = walls(m, -0.2, y, 0.68, 0.95, 1.2, 0.5, P.white);
    m.gable(-0.2, porch.top - 0.02, 0.66, 1.2, 0.5, 0.72, ROOF);
    porch.left.cross(0, 0.98, 0.34, P.mint).door(0, { w: 0.44, h: 0.62, paint: ROOF });
    ward.left.window(-0.78, 0.4, { h: 0.4 }).window(0.78, 0.4, { h: 0.4 });
    ward.right.windows(3, 0.4, { h: 0.4 });
    // At this spot the roof surface is near y + 1.63, so a foot at y + 1.5 is hidden inside. The
    // top at y + 2 just clears the ridge at y + 1.9.
    m.drum(-0.95, y + 1.5, -0.7, 0.12, 0.5, P.stone, { sides: 8 });
    bed(m, 1.28, y, 0.25);
    person(m, 1.28, y, 0.78, P.white, 0, { holds: 'board' });
    tree(m, 1.3, y, -1.05, 0.7);
    flowers(m, -1.2, y, 1.3, 0.55);
    flowers(m, 0.62, y, 0.98, 0.4);
    person(m, 0.35, y, 1.35, P.white, 40);
    person(m, 0.68, y, 1.4, P.coral, -70);
    lamp(m, 1.4, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.mint, 6);
    const [x, z] = [-0.2, -0.2];
    // Mapping both builds the wings and keeps their faces for later. Entry 0 is the wing that is
    // long in x and entry 1 the one long in z; swapping them would move the doors and crosses
    // below to other walls.
    const wings = [
      [2.5, 1.1],
      [1.1, 2.5],
    ].map(([w, d]) => {
      const wing = walls(m, x, y, z, w, 0.9, d, P.ivory, { bevel: 0.12 });
      m.box(x, y + 0.88, z, w + 0.06, 0.1, d + 0.06, P.mint);
      return wing;
    });
    m.drum(x, y + 0.95, z, 0.78, 0.85, P.ivory, { top: 0.74, sides: 18, bevel: 0.06 });
    m.around(x, y + 1.2, z, 9, () => m.box(0, 0, 0.72, 0.34, 0.32, 0.08, P.coolWindow, { bevel: 0.02 }));
    m.drum(x, y + 1.78, z, 0.82, 0.12, P.gold, { top: 0.98, sides: 24 });
    m.drum(x, y + 1.89, z, 0.9, 0.05, '#dfe9e6', { sides: 24 });
    m.box(x, y + 1.93, z, 0.95, 0.03, 0.3, P.mint, { bevel: 0, glow: 0.15, night: 1 });
    // This bar is 0.005 taller than the one it crosses, so their top faces do not coincide in the
    // middle and flicker.
    m.box(x, y + 1.93, z, 0.3, 0.035, 0.95, P.mint, { bevel: 0, glow: 0.15, night: 1 });
    wings[1].left.cross(0, 0.62, 0.3, P.mint).door(0, { w: 0.6, h: 0.42, paint: P.teal, frame: P.gold });
    wings[0].right.cross(0, 0.5, 0.34, P.mint);
    // At 0.88 from the centre the windows are clear of the other wing, which covers 0.55 to each
    // side.
    wings[0].left
      .window(-0.88, 0.28, { w: 0.42, h: 0.38, frame: P.gold })
      .window(0.88, 0.28, { w: 0.42, h: 0.38, frame: P.gold });
    wings[1].right
      .window(-0.88, 0.28, { w: 0.42, h: 0.38, frame: P.gold })
      .window(0.88, 0.28, { w: 0.42, h: 0.38, frame: P.gold });
    bed(m, 1.32, y, 0.62);
    person(m, 1, y, 0.72, P.white, 90, { holds: 'board' });
    tree(m, 1.25, y, 1.25, 0.6);
    bush(m, 0.82, y, 1.35, 0.18);
    tree(m, -1.3, y, 1.3, 0.55);
    tree(m, 1.3, y, -1.25, 0.55);
    person(m, 0.45, y, 1.4, P.white, 30);
  },

  function ascended(m) {
    const y = pad(m, 3, P.mint, 6);
    m.drum(0, y, 0, 1.25, 0.3, P.pearl, { top: 1.15, sides: 16, bevel: 0.05 });
    m.ring(0, y + 0.3, 0, 1.1, 0.05, P.gold);
    m.around(
      0,
      y,
      0,
      8,
      () => m.box(0, 0.05, 1.19, 0.34, 0.17, 0.08, P.mint, { bevel: 0.02, glow: 0.1, night: 1 }),
      22,
    );
    m.drum(0, y + 0.28, 0, 1, 0.05, '#3fb8c4', { sides: 24, glow: 0.1, night: 0.9, rough: 0.1 });
    // Two rings of eight petals: the outer leans 36 degrees, the inner 14. The turn of i × 22.5 is
    // half of the 45 degree spacing, so inner petals fill the gaps between outer ones. Scaling z
    // by 0.35 flattens each round shape, and tall must stay above 1.1, the height of the point
    // before the tip.
    for (const [i, lean, out, tall, paint, foot] of [
      [0, 36, 0.45, 1.2, '#e2f2e4', '#58c09a'],
      [1, 14, 0.28, 1.35, '#f4ecdc', P.mint],
    ])
      m.around(
        0,
        y + 0.3,
        0,
        8,
        () =>
          m.at(0, 0, out, { pitch: lean, scale: [1, 1, 0.35] }, () =>
            m.lathe(
              0,
              0,
              0,
              [
                [0.1, 0],
                [0.24, 0.25],
                [0.3, 0.5],
                [0.25, 0.8],
                [0.12, 1.1],
                [0, tall],
              ],
              paint,
              { sides: 16, smooth: true, foot },
            ),
          ),
        i * 22.5,
      );
    // The inner petals end near y + 1.61 and the lowest arm of the cross at y + 1.83, so it floats
    // free. The orbit that follows uses the same centre and has to move with it.
    m.at(0, y + 2.25, 0, { turn: 45 }, () =>
      m.plate(
        [
          [-0.14, 0.42],
          [0.14, 0.42],
          [0.14, 0.14],
          [0.42, 0.14],
          [0.42, -0.14],
          [0.14, -0.14],
          [0.14, -0.42],
          [-0.14, -0.42],
          [-0.14, -0.14],
          [-0.42, -0.14],
          [-0.42, 0.14],
          [-0.14, 0.14],
        ],
        0.26,
        CROSS,
        { bevel: 0.05 },
      ),
    );
    orbit(m, 0, y + 2.25, 0, 0.75, 0.04, 17, 14);
    // The 45 degree start puts the four masts on the pad's diagonals. Each ball reaches down to
    // 0.79, just into the mast top at 0.8.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0, 1.45, 0.09, 0.8, P.gold, { top: 0.05, sides: 8 });
        m.ball(0, 0.9, 1.45, 0.11, CROSS);
      },
      45,
    );
    person(m, 0.5, y, 1.42, P.white, 20, { hat: P.gold });
    person(m, 1.42, y, 0.4, P.white, 70, { hat: P.gold, holds: 'board' });
  },
];
