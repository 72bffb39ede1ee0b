/** The infantry school: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { dummy, flag, lamp, target } from '../things.js';
import { person } from '../people.js';
import { soldier } from '../vehicles.js';

/**
 * Shared by the pads, roofs and doors of all three builders, so one edit recolours the whole
 * school.
 */
const BLUE = '#4f86b8';

/** A row of obstacles: a wall to climb, a beam, tyres. */
function obstacles(m, x, y, z) {
  // The offsets are added by hand instead of in a placed frame, so the course cannot be turned. It
  // runs along z, from the wall at z - 0.55 to the last tyres at z + 0.72.
  m.box(x, y, z - 0.55, 0.62, 0.5, 0.1, P.wood, { bevel: 0.02 });
  for (const dx of [-0.15, 0.1]) m.beam([x + dx, y + 0.5, z - 0.48], [x + dx, y + 0.08, z - 0.4], 0.014, P.rope);
  m.beam([x - 0.3, y + 0.2, z], [x + 0.3, y + 0.2, z], 0.05, P.plank);
  for (const side of [-1, 1]) m.box(x + side * 0.27, y, z, 0.06, 0.2, 0.16, P.darkWood, { bevel: 0.01 });
  // Four tyres form a two by two grid: odd i goes right, and i above 1 goes to the far row. So i =
  // 2 lands at x - 0.15, z + 0.72.
  for (let i = 0; i < 4; i++)
    m.ring(x + (i % 2 ? 0.15 : -0.15), y + 0.05, z + 0.42 + (i > 1 ? 0.3 : 0), 0.12, 0.045, '#33363f', { sides: 16 });
}

export const infantrySchool = [
  function solid(m) {
    const y = pad(m, 1, BLUE, 41);
    const hall = walls(m, -0.55, y, -0.45, 1.5, 1.15, 1.9, P.cream, { plinth: P.stone, corners: P.stone });
    m.gable(-0.55, hall.top - 0.02, -0.45, 1.85, 0.7, 2.2, BLUE, { shade: 0.3 });
    hall.left
      .timber(P.darkWood, 2)
      .door(0, { w: 0.42, h: 0.62, paint: BLUE })
      .window(-0.48, 0.78, { h: 0.24, w: 0.22 })
      .window(0.48, 0.78, { h: 0.24, w: 0.22 });
    // The lower row spans 0.22 to 0.52 and the upper 0.74 to 1.02, so both fit under the wall top
    // at 1.15.
    hall.right.windows(3, 0.22, { h: 0.3 }).windows(3, 0.74, { h: 0.28 });
    // A height of 1.32 is above the 1.15 wall, which puts the emblem in the triangle of the gable.
    hall.left.put(0, 1.32, () => {
      m.plate(
        [
          [-0.18, 0.16],
          [0, 0.22],
          [0.18, 0.16],
          [0.16, -0.08],
          [0, -0.2],
          [-0.16, -0.08],
        ],
        0.07,
        BLUE,
      );
      // Two chevrons, each 0.04 thick and 0.07 apart, leave a 0.03 stripe of shield between them.
      // The 0.05 push forward keeps them from sinking into the shield.
      for (const up of [0, 0.07])
        m.at(0, up, 0.05, () =>
          m.plate(
            [
              [-0.1, -0.04],
              [0, 0.04],
              [0.1, -0.04],
              [0.1, -0.08],
              [0, 0],
              [-0.1, -0.08],
            ],
            0.03,
            P.gold,
            { bevel: 0 },
          ),
        );
    });
    obstacles(m, 1.12, y, -0.1);
    target(m, 1.3, y, -1.2, 55, BLUE);
    dummy(m, 0.65, y, -1.2);
    // The skin index comes from x: -0.9, -0.45 and 0 give 2, 1 and 0. Math.abs matters because a
    // negative remainder would index outside the array and yield undefined.
    for (const [x, z, turn] of [
      [-0.9, 1.1, 45],
      [-0.45, 1.1, 45],
      [0, 1.1, 45],
    ])
      soldier(m, x, y, z, 0, turn, { scale: 0.42, skin: P.skin[Math.abs(Math.round(x * 2)) % 4] });
    person(m, 0.45, y, 1.35, P.navy, -120, { hat: 'cap', holds: 'board' });
    flag(m, -1.45, y, 1.4, 1.25, BLUE);
    lamp(m, 1.45, y, 1.4);
  },

  function elite(m) {
    const y = pad(m, 2, BLUE, 41);
    const hall = walls(m, -0.5, y, -0.35, 1.7, 1.1, 2.1, P.ivory, { bevel: 0.08 });
    m.box(-0.5, y, -0.35, 1.78, 0.18, 2.18, P.navy, { bevel: 0.03 });
    m.box(-0.5, hall.top - 0.02, -0.35, 1.84, 0.1, 2.24, P.gold, { bevel: 0.03 });
    m.hip(-0.5, hall.top + 0.07, -0.35, 1.75, 0.6, 2.15, BLUE, { flat: 0.4 });
    // The turrets stand 0.6 either side of the hall's centre at z = -0.35. Their feet start at
    // 0.6, below the roof's top at 0.67, so they grow out of it.
    for (const z of [-0.95, 0.25]) {
      m.drum(-0.5, hall.top + 0.6, z, 0.2, 0.3, P.ivory, { sides: 8 });
      goldenDome(m, -0.5, hall.top + 0.9, z, 0.21, 0.24, BLUE, { ribs: 0 });
    }
    hall.left
      .door(0, { w: 0.6, h: 0.7, paint: BLUE, frame: P.gold })
      .window(-0.58, 0.3, { w: 0.28, h: 0.44, frame: P.navy })
      .window(0.58, 0.3, { w: 0.28, h: 0.44, frame: P.navy });
    hall.right.windows(4, 0.3, { h: 0.44, frame: P.navy });
    obstacles(m, 1.12, y, -0.4);
    // Six soldiers fill two rows of three: i = 4 is column 1, row 1, at x = 0.89, z = 1.15. The
    // course sits further back than in the solid builder, which leaves this ground free.
    for (let i = 0; i < 6; i++)
      soldier(m, 0.55 + (i % 3) * 0.34, y, 0.75 + Math.floor(i / 3) * 0.4, 1, 30, { scale: 0.4, skin: P.skin[i % 4] });
    person(m, 0.2, y, 1.35, P.navy, 80, { hat: 'cap' });
    target(m, 1.38, y, -1.25, 55, BLUE);
    flag(m, -1.25, y, 1.2, 1.25, P.coral);
  },

  function ascended(m) {
    const y = pad(m, 3, BLUE, 41);
    m.drum(0, y, 0, 1.2, 0.3, P.pearl, { top: 1.1, sides: 6, bevel: 0.05 });
    m.drum(0, y + 0.29, 0, 0.95, 0.85, P.pearl, { top: 0.8, sides: 6 });
    // The wall's flat sides draw in by about 0.13 over a height of 0.85, a slope near 9 degrees,
    // so this pitch lays the windows flat against it. Change the drum's taper and the pitch must
    // follow.
    m.around(0, y + 0.42, 0, 6, () =>
      m.at(0, 0, 0.76, { pitch: -9 }, () => m.box(0, 0, 0, 0.42, 0.5, 0.1, P.window, { bevel: 0.04 })),
    );
    m.drum(0, y + 1.12, 0, 0.84, 0.1, P.gold, { top: 0.9, sides: 6 });
    m.lathe(
      0,
      y + 1.2,
      0,
      [
        [0.82, 0],
        [0.55, 0.3],
        [0.2, 0.42],
        [0, 0.42],
      ],
      BLUE,
      { sides: 6 },
    );
    /* A great helmet watches over the drill. */
    m.at(0, y + 2.05, 0, { turn: 12 }, () => {
      m.dome(0, 0, 0, 0.46, 0.5, P.silver, { sides: 24 });
      m.drum(0, -0.2, -0.04, 0.46, 0.22, P.silver, { sides: 24 });
      m.ring(0, 0.02, 0, 0.47, 0.04, P.gold);
      m.box(0, -0.16, 0.3, 0.5, 0.14, 0.22, P.wonder, { bevel: 0.05 });
      // Dividing by 13, not 14, makes the last point land on 180 degrees, so the arch ends level
      // on both sides. The quarter turn then runs the crest from front to back.
      m.at(0, 0.18, -0.05, { turn: 90 }, () =>
        m.plate(
          Array.from({ length: 14 }, (_, i) => [
            Math.cos((i / 13) * Math.PI) * 0.62,
            Math.sin((i / 13) * Math.PI) * 0.6,
          ]),
          0.12,
          P.coral,
          { bevel: 0.03 },
        ),
      );
    });
    orbit(m, 0, y + 2, 0, 0.85, 0.04, 12, 12);
    // Two files of three line adjacent sides of the pad. One takes skins 0, 1, 2 and the other 3,
    // 2, 1, so the index stays within 0 to 3.
    for (let i = 0; i < 3; i++) {
      soldier(m, 0.15 + i * 0.32, y, 1.33, 1, 15, { scale: 0.4, skin: P.skin[i] });
      soldier(m, 1.35, y, 0.55 - i * 0.32, 1, 75, { scale: 0.4, skin: P.skin[3 - i] });
    }
  },
];
