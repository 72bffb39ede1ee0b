/** The foundry in four tiers: fire behind a door, chimneys, metal in stacks. */
import { chimney, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, crate, lamp, logs } from '../things.js';
import { person } from '../people.js';

/**
 * The offsets are fixed, with the third lump raised to 0.22 so that it lies on the others. The
 * tone grows with the radius: 1.1 for the largest, 1.04 for the smallest.
 */
const lumps = (m, x, y, z, paint = P.coal) => {
  for (const [dx, dz, r, up] of [
    [0, 0, 0.2, 0.08],
    [0.28, 0.14, 0.17, 0.06],
    [0.1, 0.2, 0.14, 0.22],
    [-0.18, 0.18, 0.14, 0.05],
  ])
    m.rock(x + dx, y + up, z + dz, r, tone(paint, 0.9 + r), Math.round(r * 50), { lumps: 0 });
};

const anvil = (m, x, y, z, turn = 20) =>
  m.at(x, y, z, { turn }, () => {
    // Block, waist and top overlap by 0.01 as they are stacked. The glowing piece starts at 0.405,
    // just inside the anvil's top at 0.41, so it seems to lie on it.
    m.drum(0, 0, 0, 0.14, 0.24, P.darkWood, { sides: 9 });
    m.box(0, 0.23, 0, 0.2, 0.1, 0.14, P.iron, { bevel: 0.02 });
    m.box(0, 0.32, 0, 0.4, 0.09, 0.17, P.steel, { bevel: 0.025 });
    m.box(0.05, 0.405, 0, 0.2, 0.025, 0.05, P.fire, { bevel: 0.01 });
  });

/**
 * This list starts with tier 0, so an index is also the number passed to pad.
 */
export const foundry = [
  function humble(m) {
    const y = pad(m, 0, P.orange, 3);
    const clay = '#b5764f';
    // The profile climbs the outside, turns over the lip at 2.06 and goes back down to 1.85 at
    // radius 0.2. Those last points make the mouth look hollow.
    m.lathe(
      -0.55,
      y,
      -0.55,
      [
        [0.78, 0],
        [0.75, 0.5],
        [0.47, 1.15],
        [0.32, 1.4],
        [0.32, 1.9],
        [0.4, 1.94],
        [0.38, 2.06],
        [0.2, 2.06],
        [0.2, 1.85],
      ],
      clay,
      { sides: 14, shade: 0.28 },
    );
    // Loose bricks in four courses. Bricks of one course are four steps apart, 4 * 67 = 268
    // degrees, so the lowest has them at 0, 268, 176 and 84, nearly even. The distance shrinks
    // with the furnace: in the top course it is 0.575, where the clay's radius is about 0.58.
    for (let i = 0; i < 16; i++)
      m.at(-0.55, y + 0.15 + (i % 4) * 0.25, -0.55, { turn: i * 67 }, () =>
        m.box(0, 0, 0.74 - (i % 4) * 0.055, 0.17, 0.08, 0.05, tone(clay, 0.82 + (i % 3) * 0.15), { bevel: 0.01 }),
      );
    m.lathe(
      -0.55,
      y + 0.52,
      -0.55,
      [
        [0.75, 0],
        [0.79, 0.05],
        [0.72, 0.1],
      ],
      P.iron,
      { sides: 14 },
    );
    // A round furnace has no flat face to hold a hearth, so a thin slab of wall is set against its
    // front and its left face is used.
    walls(m, -0.55, y, 0.14, 0.5, 0.5, 0.1, P.darkStone).left.hearth(0, 0.36, 0.34);
    // The posts differ because the roof tilts by 15 degrees around a height of 0.97: half a
    // metre-like unit is not needed here, the 0.48 offset alone raises one side to 1.10 and lowers
    // the other to 0.84, just over the posts.
    for (const [x, z] of [
      [0.45, -1.35],
      [1.42, -1.35],
      [0.45, 0.1],
      [1.42, 0.1],
    ])
      m.beam([x, y, z], [x, y + (x < 1 ? 1.08 : 0.82), z], 0.045, P.wood);
    m.at(0.93, y + 0.97, -0.62, { roll: -15 }, () => {
      for (let i = 0; i < 5; i++)
        m.box((i - 2) * 0.25, 0, 0, 0.24, 0.06, 1.8, i % 2 ? '#8e9aa3' : P.plank, { bevel: 0.01 });
    });
    anvil(m, 0.92, y, -0.5);
    person(m, 1.2, y, -0.3, P.orange, -70, { holds: 'tool' });
    logs(m, 0.9, y, 0.88, 4, 0.7);
    lumps(m, -1.15, y, 0.9);
    barrel(m, -0.25, y, 1.3);
    barrel(m, 0.02, y, 1.42, P.wood, 0.85);
    person(m, -0.3, y, 0.78, '#b98b4a', 160);
    lamp(m, 0.35, y, 0.2, 0.75);
  },

  function solid(m) {
    const y = pad(m, 1, P.orange, 3);
    const hall = walls(m, -0.35, y, -0.1, 2, 1.15, 2.2, P.brick, { plinth: P.darkStone, corners: tone(P.stone, 0.95) });
    // Three roof teeth 0.74 apart with a profile 0.76 wide, so they overlap slightly and close the
    // hall's 2.2 depth. The quarter turn lays the profile along z.
    for (const k of [-1, 0, 1])
      m.at(-0.35, hall.top - 0.02, -0.1 + k * 0.74, { turn: 90 }, () => {
        m.plate(
          [
            [-0.38, 0],
            [0.38, 0],
            [-0.31, 0.56],
          ],
          2.12,
          '#57606e',
          { bevel: 0.025 },
        );
        // The long slope falls 0.56 over 0.69, which is 39 degrees, hence the roll of the ribs.
        // The glass on the steep side leans 0.07 over 0.56, about 7 degrees. A new profile needs
        // new angles.
        for (let i = 0; i < 5; i++)
          m.at(0.06, 0.27, (i - 2) * 0.4, { roll: -39 }, () =>
            m.box(0, 0, 0, 0.74, 0.04, 0.05, '#6d7786', { bevel: 0.01 }),
          );
        m.at(-0.36, 0.26, 0, { roll: 7 }, () => m.box(0, -0.13, 0, 0.03, 0.3, 1.8, P.coolWindow, { bevel: 0.005 }));
      });
    hall.left.bricks(16, P.brick, 1).hearth(0, 0.66, 0.6).windows(2, 0.82, { h: 0.2, w: 0.36, span: 1.9, sill: false });
    hall.right.bricks(16, P.brick, 2).windows(3, 0.42, { w: 0.4, h: 0.42 });
    chimney(m, 0.3, y, -0.85, 0.25, 2.95, '#c9785a', P.dark);
    chimney(m, 1.05, y, -1.15, 0.22, 2.5, '#c9785a', P.dark);
    m.drum(1.18, y, 0.2, 0.32, 0.72, P.steel, { sides: 16 });
    m.ring(1.18, y + 0.58, 0.2, 0.33, 0.025, P.orange);
    m.beam([1.18, y + 0.68, 0.2], [0.64, y + 0.95, -0.05], 0.06, P.orange);
    /* Rails carry a glowing ingot out of the furnace. */
    for (const x of [-0.5, -0.2]) m.box(x, y, 1.3, 0.04, 0.04, 0.6, P.iron, { bevel: 0 });
    m.box(-0.35, y + 0.04, 1.35, 0.42, 0.12, 0.32, P.iron, { bevel: 0.02 });
    // The ingot is sunk 0.02 into the trolley, which itself rests on rails 0.04 high. All share
    // the hearth's centre line at x -0.35.
    m.box(-0.35, y + 0.14, 1.35, 0.3, 0.09, 0.2, P.fire);
    bars(m, 0.75, y, 1.25, P.steel, 3, 0);
    bars(m, 1.3, y, 1.2, P.copper, 3, 0);
    crate(m, 1.32, y, 0.72, 0.26, 20);
    person(m, 0.18, y, 1.3, P.orange, -70, { hat: 'cap', holds: 'tool' });
    person(m, -1, y, 1.35, P.orange, 60, { hat: 'cap' });
  },

  function elite(m) {
    const y = pad(m, 2, P.orange, 3);
    const hall = walls(m, -0.45, y, -0.2, 1.85, 1.2, 2.2, '#5c6a7c', { bevel: 0.07 });
    for (const z of [-1, -0.2, 0.6]) m.box(-0.45, y, z, 1.96, 1.3, 0.14, P.gold, { bevel: 0.03 });
    m.at(-0.45, hall.top - 0.02, -0.2, () =>
      m.plate(
        [
          [-1, 0],
          [1, 0],
          [0.8, 0.36],
          [-0.8, 0.36],
        ],
        2.35,
        P.orange,
        { bevel: 0.05, shade: 0.25 },
      ),
    );
    m.box(-0.45, hall.top + 0.3, -0.2, 0.72, 0.28, 1.8, P.ivory, { bevel: 0.05 });
    // The roof box ends at x -0.09, so panes centred on -0.08 and 0.05 thick are half set into it.
    for (const z of [-0.75, -0.2, 0.35])
      m.box(-0.08, hall.top + 0.36, z, 0.05, 0.15, 0.36, P.coolWindow, { bevel: 0.01 });
    hall.left.hearth(0, 0.9, 0.74, P.dark);
    hall.right.windows(2, 0.5, { w: 0.46, h: 0.36, frame: P.dark, span: 1.6 });
    chimney(m, 0.3, y, -0.8, 0.24, 3.1, P.ivory, P.orange);
    chimney(m, 0.95, y, -1.2, 0.22, 2.7, P.ivory, P.orange);
    /* A ladle of molten metal on its gantry. */
    m.at(1.12, y, 0.35, () => {
      // The profile goes over the rim and back inside to 0.45, which is a height of 0.8. The metal
      // drawn next also ends at 0.8, so the ladle looks full but not spilling.
      m.lathe(
        0,
        0.35,
        0,
        [
          [0.2, 0],
          [0.34, 0.12],
          [0.38, 0.5],
          [0.42, 0.52],
          [0.34, 0.52],
          [0.3, 0.45],
        ],
        P.iron,
        { sides: 16 },
      );
      m.drum(0, 0.7, 0, 0.33, 0.1, P.molten, { sides: 16, shade: 0 });
      // The stands' inner faces are at 0.47 - 0.05 = 0.42, exactly the rim's radius, so they touch
      // the ladle without cutting into it.
      for (const side of [-1, 1]) m.box(0, 0, side * 0.47, 0.14, 0.85, 0.1, P.steel);
      m.ring(0, 0.62, 0, 0.4, 0.03, P.gold);
    });
    bars(m, 1.15, y, 1.25, P.gold, 3, 0);
    bars(m, 0.6, y, 1.3, P.steel, 2, 0);
    person(m, 0.78, y, 0.85, P.orange, 60, { hat: 'helmet', holds: 'tool' });
    person(m, 0.3, y, 1.4, P.orange, 100, { hat: 'helmet' });
    person(m, -1.2, y, 1.3, P.navy, 50, { hat: 'cap', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.orange, 3);
    m.drum(0, y, 0, 1.25, 0.45, '#4a4560', { top: 1.1, sides: 12, bevel: 0.06 });
    m.ring(0, y + 0.46, 0, 1.1, 0.05, P.gold);
    m.drum(0, y + 0.42, 0, 0.8, 0.1, P.molten, { top: 0.75, sides: 24, shade: 0 });
    // Steps of 2.2 radians, about 126 degrees, keep neighbours in the count apart, and the 0.6 by
    // 0.55 oval stays inside the pool's radius of 0.75.
    for (let i = 0; i < 7; i++)
      m.rock(Math.sin(i * 2.2) * 0.6, y + 0.52, Math.cos(i * 2.2) * 0.55, 0.09, '#6a3a34', i, { lumps: 0 });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Points are pairs of distance out and height, so the beams below swap them into y and z.
        // Four points make three beams, which is why k stops at 2. The balls and the cone repeat
        // these numbers and must be changed with them.
        const arm = [
          [1.15, 0.1],
          [1.3, 0.95],
          [1.15, 1.7],
          [0.75, 2.3],
        ];
        for (let k = 0; k < 3; k++)
          m.beam(
            [0, arm[k][1], arm[k][0]],
            [0, arm[k + 1][1], arm[k + 1][0]],
            0.12 - 0.02 * k,
            k % 2 ? P.gold : P.pearl,
          );
        m.ball(0, 0.95, 1.3, 0.14, P.gold);
        m.ball(0, 1.7, 1.15, 0.12, P.gold);
        m.cone(0, 2.25, 0.78, 0.1, 0.32, P.orange, { sides: 6, glow: 0.5, night: 1.5 });
      },
      45,
    );
    /* The heart: a sun of molten metal held by rings. */
    m.ball(0, y + 1.4, 0, 0.56, { colour: '#ff7a22', glow: 0.6, night: 1.6 }, { sides: 8, shade: 0.4 });
    // Slag spread over the ball: turns of 2.4 radians, close to the golden angle, while h climbs
    // evenly from -0.756 to 0.756. The square root gives the ring's radius at that height and
    // needs h within -1 and 1. At 0.52 from the centre, rocks of 0.13 stick out of the 0.56 ball.
    for (let i = 0; i < 9; i++) {
      const a = i * 2.4;
      const h = ((i + 0.5) / 9) * 1.7 - 0.85;
      const r = Math.sqrt(1 - h * h) * 0.52;
      m.rock(Math.sin(a) * r, y + 1.4 + h * 0.52, Math.cos(a) * r, 0.13, '#5a3038', i, { lumps: 0 });
    }
    orbit(m, 0, y + 1.4, 0, 0.8, 0.05, 20, 12);
    orbit(m, 0, y + 1.4, 0, 0.69, 0.03, -35, 17, P.navy);
    m.drum(0, y + 0.5, 0, 0.16, 0.45, P.molten, { top: 0.06, sides: 10 });
    // Twelve blocks 30 degrees apart from 15 on. Every third one has a fire in front, at 15, 105,
    // 195 and 285 degrees, which keeps the fires clear of the arms at 45, 135 and so on.
    m.around(
      0,
      y,
      0,
      12,
      (i) => {
        m.box(0, 0.45, 0.98, 0.3, 0.28, 0.16, P.pearl, { bevel: 0.03 });
        if (i % 3 === 0) m.box(0, 0.08, 1.2, 0.3, 0.3, 0.1, P.fire, { bevel: 0.02 });
      },
      15,
    );
    bars(m, 1.32, y, 0.2, P.gold, 2, 90);
    bars(m, 0.2, y, 1.35, P.gold, 2, 0);
    person(m, 0.75, y, 1.3, P.orange, 0, { hat: P.gold, holds: 'tool' });
    person(m, 1.35, y, 0.75, P.orange, 90, { hat: P.gold });
  },
];
