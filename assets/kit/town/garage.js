/** The garage: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, cog, crate } from '../things.js';
import { person } from '../people.js';
import { car, lorry, tank } from '../vehicles.js';

/**
 * The tyres are 0.12 thick but stacked 0.11 apart, so they touch; every second one is shifted by
 * 0.02 so the pile looks uneven.
 */
const tyres = (m, x, y, z, count = 3) => {
  for (let i = 0; i < count; i++)
    m.ring(x + (i % 2) * 0.02, y + 0.06 + i * 0.11, z, 0.13, 0.06, '#33363f', { sides: 18 });
};

function fuelPump(m, x, y, z, paint = P.coral) {
  m.box(x, y, z, 0.24, 0.52, 0.18, paint);
  m.box(x, y + 0.3, z + 0.08, 0.17, 0.14, 0.05, P.white, { bevel: 0.01 });
  // The lamp's lower edge is at 0.51, just inside the 0.52 body, so it does not float.
  m.ball(x, y + 0.6, z, 0.09, P.lamp, { sides: 12 });
  m.beam([x + 0.13, y + 0.4, z], [x + 0.22, y + 0.12, z + 0.05], 0.018, P.dark);
}

export const garage = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 21);
    const hall = walls(m, -0.35, y, -0.5, 2.1, 1.05, 1.7, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.35, hall.top - 0.03, -0.5, 2.24, 0.12, 1.84, P.coral);
    // This sheet is 0.19 smaller than the coral slab and ends 0.02 above it, which leaves the slab
    // visible as a border.
    m.box(-0.35, hall.top + 0.06, -0.5, 2.05, 0.05, 1.65, '#9a9690', { bevel: 0.01 });
    // Two bays of 0.92 leave a pier of 0.14 between them. The left one is closed by six slats that
    // end at 0.73, the right one shows a dark opening.
    for (const u of [-0.53, 0.53])
      hall.left.put(u, 0, () => {
        m.box(0, 0, 0, 0.92, 0.8, 0.1, P.stone, { bevel: 0.02 });
        if (u < 0)
          for (let i = 0; i < 6; i++)
            m.box(0, 0.02 + i * 0.12, 0.05, 0.76, 0.11, 0.05, tone(P.silver, 0.92 + (i % 2) * 0.1), { bevel: 0.015 });
        else m.box(0, 0, 0.05, 0.76, 0.7, 0.02, '#3a3038', { bevel: 0.01 });
      });
    hall.right.bricks(14, P.brick, 3).windows(3, 0.42, { w: 0.36, h: 0.34 });
    // The callback places the parts around the foot of the sign: the board's front is at 0.04, and
    // the cog and bars sit at 0.06 and 0.05 so that they stand out from it.
    m.at(-0.35, hall.top + 0.08, 0.12, () => {
      m.box(0, 0, 0, 1.1, 0.4, 0.08, P.white, { bevel: 0.02 });
      cog(m, -0.32, 0.2, 0.06, 0.15, P.coral, { thick: 0.05, teeth: 8 });
      for (const i of [0, 1, 2]) m.box(0.12 + i * 0.14, 0.12, 0.05, 0.1, 0.16, 0.03, P.dark, { bevel: 0.01 });
    });
    m.box(0.4, hall.top + 0.08, -0.9, 0.42, 0.22, 0.42, P.steel);
    m.at(0.42, y, 0.85, { turn: 25, scale: 0.45 }, () => car(m, 'hatch', P.teal));
    m.at(-0.95, y, 1.05, { turn: 10, scale: 0.42 }, () => car(m, 'buggy', P.orange));
    tyres(m, 1.05, y, -0.2);
    tyres(m, 1.32, y, 0.02, 2);
    fuelPump(m, 1.2, y, 0.75);
    fuelPump(m, 1.2, y, 1.15, P.teal);
    person(m, -0.2, y, 0.75, P.coral, 90, { hat: 'cap', holds: 'tool' });
    person(m, 0.75, y, 1.4, P.navy, -120, { hat: 'cap' });
    barrel(m, 1.35, y, -0.75, P.coral);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 21);
    const hall = walls(m, -0.35, y, -0.45, 2.2, 1.15, 1.8, P.ivory, { bevel: 0.08 });
    m.box(-0.35, y, -0.45, 2.28, 0.2, 1.88, P.navy, { bevel: 0.03 });
    // The quarter turn lays the profile across the hall's depth. Its flat top spans 0.4 either way
    // at 0.43 above the hall, so the skylights, 0.25 either way and ending at 0.46, fit on it.
    m.at(-0.35, hall.top - 0.02, -0.45, { turn: 90 }, () =>
      m.plate(
        [
          [-1, 0],
          [1, 0],
          [1, 0.18],
          [0.4, 0.45],
          [-0.4, 0.45],
          [-1, 0.18],
        ],
        2.35,
        P.coral,
        { bevel: 0.05 },
      ),
    );
    for (const x of [-1.1, -0.35, 0.4]) m.box(x, hall.top + 0.38, -0.45, 0.5, 0.08, 0.5, P.coolWindow, { bevel: 0.02 });
    // The open bay covers -1 to 0 and the closed one 0.15 to 1.01, so widening either soon closes
    // the gap. Nothing but the dark sheet is drawn in this one.
    hall.left.put(-0.5, 0, () => {
      m.box(0, 0, 0, 1, 0.92, 0.12, P.gold, { bevel: 0.03 });
      m.box(0, 0, 0.05, 0.86, 0.84, 0.04, '#2c2a3a', { bevel: 0.01 });
    });
    hall.left.put(0.58, 0, () => {
      m.box(0, 0, 0, 0.86, 0.92, 0.12, P.gold, { bevel: 0.03 });
      // Six slats 0.135 apart end at 0.82, below the frame's 0.92; the fourth, i = 3, is the coral
      // stripe.
      for (let i = 0; i < 6; i++)
        m.box(0, 0.02 + i * 0.135, 0.06, 0.74, 0.125, 0.05, i === 3 ? P.coral : P.silver, { bevel: 0.015 });
    });
    hall.right.windows(3, 0.55, { w: 0.4, h: 0.34, frame: P.navy });
    m.at(-0.85, y, 0.8, { turn: 4, scale: 0.42 }, () => tank(m, 1));
    m.at(0.55, y, 1.02, { turn: 20, scale: 0.42 }, () => car(m, 'van', P.coral));
    /* A lifting arm over a work bay. */
    m.drum(1.18, y, 0, 0.2, 0.16, P.navy, { sides: 10 });
    // The elbow at 1.1, 0.95, 0.1 is written out in both beams and the ball between them, so all
    // three have to move together. The arm ends above the pile of tyres at z 0.65.
    m.beam([1.18, y + 0.14, 0], [1.1, y + 0.95, 0.1], 0.07, P.gold);
    m.ball(1.1, y + 0.95, 0.1, 0.1, P.coral);
    m.beam([1.1, y + 0.95, 0.1], [1.15, y + 0.75, 0.62], 0.055, P.gold);
    m.ball(1.15, y + 0.73, 0.65, 0.07, P.steel);
    tyres(m, 1.2, y, 0.65, 3);
    bars(m, 1.32, y, -0.7, P.steel, 2, 90);
    person(m, -0.12, y, 1.05, P.coral, -90, { hat: 'helmet', holds: 'tool' });
    person(m, 1.15, y, 1.35, P.navy, -90, { hat: 'helmet', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 21);
    m.drum(0, y, 0, 1.15, 0.3, '#4a4560', { top: 1.05, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.03, 0.05, P.gold);
    m.drum(0, y + 0.29, 0, 0.8, 0.03, P.wonder, { sides: 24, glow: 0.08 });
    /* Four arms work on a vehicle that floats in their middle. */
    m.at(0, y + 1.15, 0, { turn: 25, scale: 0.62 }, () =>
      lorry(m, { cab: P.coral, load: () => [-0.45, 0.45].forEach((z) => crate(m, 0, 0, z, 0.62, 4, P.pearl)) }),
    );
    orbit(m, 0, y + 1.35, 0, 1.25, 0.045, 6, 8);
    orbit(m, 0, y + 1.35, 0, 1.12, 0.025, -8, 5, P.wonder);
    // One arm is drawn and repeated in the four corners. Its beams meet in the ball at height
    // 1.55, leaning out to 1.42 and then back in to 0.85 over the vehicle. The tool under the
    // wrist starts at 1.78 and ends at 2, inside the wrist ball, so it looks held.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0.2, 1.2, 0.17, 0.3, P.pearl, { sides: 8 });
        m.beam([0, 0.45, 1.2], [0, 1.55, 1.42], 0.075, P.pearl);
        m.ball(0, 1.55, 1.42, 0.12, P.gold);
        m.beam([0, 1.55, 1.42], [0, 2.05, 0.85], 0.055, P.gold);
        m.ball(0, 2.05, 0.85, 0.08, P.coral);
        m.cone(0, 1.78, 0.78, 0.05, 0.22, P.wonder, { sides: 6 });
      },
      45,
    );
    // With its radius of 0.32 the cog reaches down to y + 2.18, just above the wrists, whose balls
    // end at 2.13.
    m.at(0, y + 2.5, 0, { turn: 45 }, () => cog(m, 0, 0, 0, 0.32, P.gold, { thick: 0.12 }));
    m.around(0, y, 0, 12, () => m.box(0, 0.06, 1.1, 0.24, 0.16, 0.08, P.window, { bevel: 0.02 }));
    person(m, 0.5, y, 1.4, P.coral, 30, { hat: P.gold, holds: 'tool' });
    person(m, 1.4, y, 0.5, P.coral, 70, { hat: P.gold });
  },
];
