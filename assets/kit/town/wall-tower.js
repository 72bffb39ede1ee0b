/** The wall tower: solid, elite and ascended. */
import { pad } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, flag, sandbags } from '../things.js';
import { person } from '../people.js';

/** A gun on a turning mount, aimed to the lower left. */
function gun(m, x, y, z, turn, scale, grade) {
  // The barrels are laid out along +z, so a turn of 0 aims at +z and other turns swing the whole
  // gun from there.
  m.at(x, y, z, { turn, scale }, () => {
    // The grade works as a plain switch: 0 gives one iron barrel on wood, and a truthy value gives
    // two silver ones on gold.
    m.drum(0, 0, 0, 0.3, 0.16, grade ? P.gold : P.darkWood, { sides: 10 });
    m.box(0, 0.14, 0, 0.34, 0.28, 0.42, grade ? P.navy : P.iron, { bevel: 0.06 });
    for (const dx of grade ? [-0.09, 0.09] : [0]) {
      // The barrel climbs 0.12 over a length of 0.75, which is about 9 degrees.
      m.beam([dx, 0.3, 0.1], [dx, 0.42, 0.85], grade ? 0.055 : 0.09, grade ? P.silver : P.iron, { sides: 12 });
      // The thicker muzzle follows the same slope: at z = 0.76 the barrel's axis is at about
      // 0.405, where this piece starts, and it ends at 0.9, past the barrel's own 0.85.
      m.beam([dx, 0.405, 0.76], [dx, 0.425, 0.9], grade ? 0.075 : 0.115, grade ? P.wonder : P.gold, { sides: 12 });
    }
  });
}

export const wallTower = [
  function solid(m) {
    const y = pad(m, 1, P.teal, 33);
    // One straight run of wall is drawn twice, the second a quarter turn round, so the two cross
    // at a corner.
    for (const turn of [0, 90])
      m.at(0, 0, 0, { turn }, () => {
        m.box(0, y, -1.05, 3.1, 0.75, 0.42, P.stone, { shade: 0.25 });
        m.box(0, y + 0.72, -1.05, 3.1, 0.1, 0.52, tone(P.stone, 1.1), { bevel: 0.02 });
        // Blocks 0.2 wide at steps of 0.4 run from -1.4 to 1.4 with equal gaps. Their depth of 0.1
        // at z = -0.84 ends flush with the edge of the cap, at -0.79.
        for (let i = 0; i < 8; i++)
          m.box(-1.4 + i * 0.4, y + 0.81, -0.84, 0.2, 0.15, 0.1, tone(P.stone, 1.1), { bevel: 0.02 });
      });
    m.drum(-0.25, y, -0.25, 0.98, 1.7, P.stone, { top: 0.82, sides: 16, shade: 0.3 });
    m.drum(-0.25, y, -0.25, 1.05, 0.2, P.darkStone, { sides: 16 });
    // Loose stones in six rows follow the taper of the tower. It loses 0.16 of radius over a
    // height of 1.7, or about 0.021 per row of 0.22, which is the amount taken from z; change the
    // taper and this must change too. Since 53 and 360 share no factor, no two stones get the same
    // angle.
    for (let i = 0; i < 26; i++)
      m.at(-0.25, y + 0.3 + (i % 6) * 0.22, -0.25, { turn: i * 53 }, () =>
        m.box(0, 0, 0.94 - (i % 6) * 0.021, 0.2, 0.1, 0.05, tone(P.stone, 0.85 + (i % 4) * 0.09), {
          bevel: 0.012,
          shade: 0,
        }),
      );
    m.drum(-0.25, y + 1.68, -0.25, 0.86, 0.16, tone(P.stone, 1.08), { top: 1.02, sides: 16 });
    m.around(-0.25, y + 1.84, -0.25, 12, () =>
      m.box(0, 0, 0.94, 0.26, 0.2, 0.13, tone(P.stone, 1.1), { bevel: 0.025 }),
    );
    // The floor ends at y + 1.85, the height at which the gun, the two guards and the flag are
    // placed.
    m.drum(-0.25, y + 1.82, -0.25, 0.86, 0.03, P.plank, { sides: 16 });
    gun(m, -0.25, y + 1.85, -0.12, 45, 0.95, 0);
    person(m, -0.7, y + 1.85, 0.1, P.teal, 30, { hat: 'helmet', holds: 'spear' });
    person(m, 0.2, y + 1.85, -0.55, P.teal, 60, { hat: 'helmet' });
    flag(m, -0.85, y + 1.85, -0.85, 1.15, P.teal, 1.2);
    m.at(-0.25, y, -0.25, { turn: 0 }, () => {
      m.box(0, 0, 0.92, 0.5, 0.72, 0.14, P.darkStone, { bevel: 0.03 });
      m.box(0, 0, 0.96, 0.36, 0.62, 0.12, P.darkWood, { bevel: 0.02 });
      m.box(0, 1.05, 0.86, 0.12, 0.3, 0.08, P.window, { bevel: 0.02 });
    });
    m.at(-0.25, y, -0.25, { turn: 90 }, () => {
      m.plate(
        [
          [-0.2, 1.35],
          [0.2, 1.35],
          [0.2, 0.85],
          [0, 0.68],
          [-0.2, 0.85],
        ].map(([u, v]) => [u, v]),
        0.04,
        P.coral,
        { bevel: 0.01 },
      );
      // Moving out to 0.94 hangs the banner clear of the stone, whose radius is about 0.92 at the
      // banner's lowest point, 0.68. The points are across and up, on the side a quarter turn from
      // the door.
      m.at(0, 0, 0.94, () =>
        m.plate(
          [
            [-0.2, 1.35],
            [0.2, 1.35],
            [0.2, 0.85],
            [0, 0.68],
            [-0.2, 0.85],
          ],
          0.04,
          P.coral,
          { bevel: 0.01 },
        ),
      );
    });
    // Three balls lie low and the fourth rests on top, picked out by its exact x of 1.28; editing
    // that x here alone would drop it to the lower height.
    for (const [x, z] of [
      [1.2, 0.75],
      [1.38, 0.95],
      [1.2, 1],
      [1.28, 0.87],
    ])
      m.ball(x, y + (x === 1.28 ? 0.25 : 0.1), z, 0.11, P.iron, { sides: 12 });
    sandbags(m, 0.2, y, 1.4, 5, 0);
    person(m, 0.9, y, 0.6, P.teal, 50, { hat: 'helmet', holds: 'spear' });
    barrel(m, -1.2, y, 1.2);
  },

  function elite(m) {
    const y = pad(m, 2, P.teal, 33);
    m.drum(0, y, 0, 1.2, 0.4, P.navy, { top: 1.1, sides: 8 });
    m.drum(0, y + 0.38, 0, 0.95, 1.45, P.ivory, { top: 0.72, sides: 8, shade: 0.28 });
    // The ribs start at 22.5 degrees, so the four windows below, which start at 0, fall midway
    // between two ribs. The pitch of -8 leans them inwards with the wall, which narrows by 0.23
    // over 1.45, about 9 degrees.
    m.around(
      0,
      y + 0.5,
      0,
      8,
      () => m.at(0, 0, 0.86, { pitch: -8 }, () => m.box(0, 0, 0, 0.12, 1.2, 0.08, P.gold, { bevel: 0.02 })),
      22.5,
    );
    m.around(0, y + 0.85, 0, 4, () => m.box(0, 0, 0.83, 0.22, 0.42, 0.08, P.coolWindow, { bevel: 0.02 }), 0);
    m.drum(0, y + 1.82, 0, 0.8, 0.16, P.gold, { top: 1, sides: 8 });
    m.drum(0, y + 1.97, 0, 0.98, 0.08, P.ivory, { sides: 8 });
    m.around(0, y + 2.03, 0, 16, () => m.box(0, 0, 0.88, 0.2, 0.16, 0.12, P.ivory, { bevel: 0.02 }), 11.25);
    // At a scale of 1.25 the rear of the barrels is at y + 2.415, above the parapet's top at y +
    // 2.19.
    gun(m, 0, y + 2.04, 0, 45, 1.25, 1);
    // Three corners get a small gun, turned 0, 45 and 90; the corner at -1.1, -1.1 gets none.
    for (const [x, z, turn] of [
      [-1.1, 1.1, 0],
      [1.1, 1.1, 45],
      [1.1, -1.1, 90],
    ]) {
      m.drum(x, y, z, 0.3, 0.5, P.ivory, { top: 0.25, sides: 8 });
      m.drum(x, y + 0.48, z, 0.3, 0.07, P.gold, { sides: 8 });
      gun(m, x, y + 0.54, z, turn, 0.62, 1);
    }
    person(m, 0.45, y, 1.35, P.navy, 30, { hat: 'helmet', holds: 'spear' });
    person(m, 1.38, y, 0.3, P.navy, 70, { hat: 'helmet', holds: 'spear' });
    flag(m, -0.62, y + 2.1, -0.62, 0.95, P.teal, 1.1);
  },

  function ascended(m) {
    const y = pad(m, 3, P.teal, 33);
    m.drum(0, y, 0, 1.1, 0.3, P.navy, { top: 1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.95, 0.05, P.gold);
    // The profile is a list of radius and height pairs, from the foot up. The last pair has a
    // radius of 0, which closes the top at y + 2.1, and the gold disc starts slightly lower to
    // hide the join.
    m.lathe(
      0,
      y + 0.28,
      0,
      [
        [0.75, 0],
        [0.55, 0.35],
        [0.42, 1.5],
        [0.58, 1.72],
        [0.58, 1.82],
        [0, 1.82],
      ],
      P.pearl,
      { sides: 8, shade: 0.3 },
    );
    m.around(0, y + 0.4, 0, 4, () => m.box(0, 0.1, 0.5, 0.09, 1.05, 0.1, P.wonder, { bevel: 0.02, glow: 0.3 }), 22.5);
    m.drum(0, y + 2.08, 0, 0.6, 0.09, P.gold, { sides: 8 });
    /* An eye of crystal that sees and strikes. */
    m.at(0, y + 2.62, 0, { turn: 45 }, () => {
      // Three shrinking balls step forward along z and reach 0.34, 0.39 and 0.42, so each later
      // one pokes out of the one before.
      m.ball(0, 0, 0, 0.34, P.wonder, { sides: 22, glow: 0.2, rough: 0.15 });
      m.ball(0, 0, 0.22, 0.17, P.navy, { rough: 0.2 });
      m.ball(0, 0, 0.34, 0.08, '#fff4c8', { glow: 0.7 });
      // The sign of side mirrors the outline left to right, which also reverses the direction in
      // which its points run. The fifth point, at 0.46, notches the inner edge.
      for (const side of [-1, 1])
        m.plate(
          [
            [side * 0.34, 0.32],
            [side * 0.62, 0.1],
            [side * 0.62, -0.1],
            [side * 0.34, -0.32],
            [side * 0.46, 0],
          ],
          0.14,
          P.gold,
        );
      m.at(0, 0, 0, { pitch: 8 }, () => m.ring(0, 0, 0, 0.62, 0.04, P.gold));
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // The posts end at y + 0.95, and the shields' lowest tip is at about y + 0.99, so they
        // float just above.
        m.drum(0, 0, 1.32, 0.17, 0.95, P.pearl, { top: 0.1, sides: 8 });
        m.at(0, 1.15, 1.32, { pitch: 10 }, () => {
          m.plate(
            [
              [-0.19, 0.3],
              [0, 0.37],
              [0.19, 0.3],
              [0.19, 0.05],
              [0, -0.16],
              [-0.19, 0.05],
            ],
            0.09,
            P.teal,
          );
          // This smaller plate is thicker, 0.13 against 0.09, so that it stands out from the teal
          // one instead of vanishing inside it.
          m.plate(
            [
              [-0.09, 0.2],
              [0, 0.24],
              [0.09, 0.2],
              [0.09, 0.08],
              [0, -0.03],
              [-0.09, 0.08],
            ],
            0.13,
            P.wonder,
            { bevel: 0.02 },
          );
        });
      },
      45,
    );
    person(m, 0.5, y, 1.36, P.teal, 20, { hat: P.gold, holds: 'spear' });
    person(m, -0.45, y, 1.4, P.teal, 20, { hat: P.gold, holds: 'spear' });
    person(m, 1.4, y, 0.4, P.teal, 80, { hat: P.gold, holds: 'spear' });
  },
];
