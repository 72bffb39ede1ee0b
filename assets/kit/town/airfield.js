/** The airfield: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { barrel, crate } from '../things.js';
import { person } from '../people.js';
import { jet, gunship } from '../vehicles.js';

/**
 * Accent colour handed to pad and used on the roofs of all three tiers, so one change here
 * recolours the whole set.
 */
const MINT = '#58b89c';

/** A runway stripe along z with lights. */
const runway = (m, x, y, z, w, d, paint = '#6f6c72') => {
  // The slab rises from y - 0.03 to y + 0.02. The dashes start at y + 0.018, a little inside it,
  // so the two never share a plane and flicker.
  m.box(x, y - 0.03, z, w, 0.05, d, paint, { bevel: 0.01 });
  // Whole dashes only, counted from the low end of z: a length of 3.1 gives 7, with centres from z
  // - 1.33 to z + 1.07.
  for (let i = 0; i < Math.floor(d / 0.4); i++)
    m.box(x, y + 0.018, z - d / 2 + 0.22 + i * 0.4, 0.05, 0.01, 0.2, P.white, { bevel: 0 });
  // The bound is inclusive so that lamps stand near both ends. A length of 3.1 gives six pairs,
  // from z - 1.43 to z + 1.32, and the two paints alternate along the strip.
  for (let i = 0; i <= Math.floor(d / 0.55); i++)
    for (const side of [-1, 1])
      m.ball(x + side * w * 0.47, y + 0.035, z - d / 2 + 0.12 + i * 0.55, 0.035, i % 2 ? P.lamp : P.wonder, {
        sides: 9,
      });
};

/**
 * Ordered by tier from 1, so a builder's place in the array is one less than the number it passes
 * to pad.
 */
export const airfield = [
  function solid(m) {
    const y = pad(m, 1, MINT, 43);
    runway(m, 0.95, y, 0, 0.95, 3.1);
    const hall = walls(m, -0.75, y, -0.75, 1.3, 0.75, 1.3, P.cream, { plinth: P.stone });
    m.gable(-0.75, hall.top - 0.02, -0.75, 1.5, 0.45, 1.5, MINT, { alongX: true });
    hall.left.windows(2, 0.26, { h: 0.3 });
    hall.right.door(0, { paint: MINT }).window(-0.4, 0.3, { w: 0.2, h: 0.26 }).window(0.4, 0.3, { w: 0.2, h: 0.26 });
    /* The control tower. */
    m.drum(-0.85, y, 0.65, 0.3, 1.55, P.cream, { top: 0.24, sides: 10 });
    // Overlaps hide the joints of the tower: the shaft ends at y + 1.55 within this collar, and
    // the roof cone starts at y + 1.93 while the glass reaches y + 1.94.
    m.drum(-0.85, y + 1.5, 0.65, 0.42, 0.1, MINT, { sides: 10 });
    m.drum(-0.85, y + 1.6, 0.65, 0.36, 0.34, P.coolWindow, { top: 0.42, sides: 10 });
    m.cone(-0.85, y + 1.93, 0.65, 0.5, 0.26, MINT, { sides: 10 });
    m.beam([-0.85, y + 2.15, 0.65], [-0.85, y + 2.6, 0.65], 0.018, P.steel);
    m.ball(-0.85, y + 2.62, 0.65, 0.04, P.coral, { glow: 0.6, night: 2 });
    m.at(0.95, y - 0.25, -0.5, { turn: 0, scale: 0.48 }, () => gunship(m, { mark: MINT }));
    m.at(0.95, y - 0.28, 0.95, { turn: 0, scale: 0.42 }, () => jet(m, { body: '#8fa0a8', mark: P.coral }));
    /* A windsock and a fuel truck's worth of barrels. */
    m.beam([0.15, y, 1.42], [0.15, y + 0.95, 1.42], 0.02, P.white);
    m.beam([0.15, y + 0.9, 1.42], [0.55, y + 0.84, 1.1], 0.085, P.coral, { end: 0.045, sides: 10 });
    barrel(m, -1.3, y, 1.3, P.coral);
    barrel(m, -1.08, y, 1.42, MINT);
    person(m, 0.1, y, 0.25, P.orange, 90, { hat: 'helmet' });
    person(m, -0.3, y, 1.3, MINT, 60, { hat: 'cap', holds: 'board' });
  },

  function elite(m) {
    const y = pad(m, 2, MINT, 43);
    runway(m, 0.9, y, 0, 1.05, 2.8, P.navy);
    const hall = walls(m, -0.75, y, -0.65, 1.35, 0.85, 1.5, P.ivory, { bevel: 0.08 });
    m.box(-0.75, hall.top - 0.02, -0.65, 1.48, 0.09, 1.62, P.gold, { bevel: 0.03 });
    // The outline is drawn in x and height, then given a thickness of 1.5 along z to match the
    // depth of the hall.
    m.at(-0.75, hall.top + 0.05, -0.65, () =>
      m.plate(
        [
          [-0.7, 0],
          [0.7, 0],
          [0.55, 0.3],
          [-0.2, 0.42],
          [-0.7, 0.25],
        ],
        1.5,
        MINT,
        { bevel: 0.05 },
      ),
    );
    hall.right.windows(3, 0.2, { w: 0.36, h: 0.46, frame: P.gold, pane: P.coolWindow });
    m.drum(-0.8, y, 0.75, 0.34, 1.75, P.ivory, { top: 0.22, sides: 12 });
    m.drum(-0.8, y + 1.72, 0.75, 0.4, 0.1, P.gold, { top: 0.5, sides: 12 });
    m.drum(-0.8, y + 1.82, 0.75, 0.44, 0.34, P.coolWindow, { top: 0.5, sides: 12 });
    goldenDome(m, -0.8, y + 2.15, 0.75, 0.5, 0.26, MINT, { ribs: 0 });
    m.at(0.9, y - 0.2, -0.62, { turn: 0, scale: 0.44 }, () => jet(m, { mark: MINT }));
    m.at(0.9, y - 0.2, 0.78, { turn: 0, scale: 0.44 }, () => jet(m, { mark: P.coral }));
    person(m, 0.15, y, 0.35, P.orange, 90, { hat: 'helmet' });
    person(m, -0.05, y, 1.35, MINT, 60, { hat: 'helmet', holds: 'board' });
    crate(m, 0.1, y, -0.5, 0.28);
  },

  function ascended(m) {
    const y = pad(m, 3, MINT, 43);
    m.drum(0, y, 0, 1.1, 0.3, P.pearl, { top: 1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.98, 0.05, P.gold);
    // Pairs are radius and height. The last radius of 0 closes the top at y + 1.73, just inside
    // the cabin glass that starts at y + 1.72.
    m.lathe(
      0,
      y + 0.28,
      0,
      [
        [0.7, 0],
        [0.3, 0.4],
        [0.2, 1.2],
        [0.36, 1.45],
        [0, 1.45],
      ],
      P.pearl,
      { sides: 12 },
    );
    m.around(0, y + 0.28, 0, 4, () => m.beam([0, 0.1, 0.75], [0, 1.3, 0.26], 0.035, P.gold), 45);
    /* Landing decks like leaves round the tower. */
    for (const [turn, up, out] of [
      [0, 0.75, 0.98],
      [90, 0.75, 0.98],
      [225, 1.3, 0.8],
    ])
      m.at(0, y + up, 0, { turn }, () => {
        m.beam([0, 0, 0.2], [0, 0, out - 0.3], 0.05, P.gold);
        m.drum(0, -0.03, out, 0.48, 0.08, P.pearl, { sides: 24 });
        m.ring(0, 0.055, out, 0.42, 0.025, MINT);
        m.ring(0, 0.05, out, 0.47, 0.02, P.wonder);
        // The deck frame is already turned, so its turn is taken off again to aim the jet in plot
        // terms. For the deck at 225 the sum is 10 - 225 + 30 = -185, a net 40; the deck at 90
        // nets 70.
        m.at(0, -0.28, out, { turn: 10 - turn + (turn === 90 ? 60 : 30), scale: 0.34 }, () => jet(m, { mark: MINT }));
      });
    m.drum(0, y + 1.72, 0, 0.44, 0.32, P.coolWindow, { top: 0.52, sides: 14 });
    m.drum(0, y + 1.68, 0, 0.5, 0.06, P.gold, { sides: 14 });
    goldenDome(m, 0, y + 2.03, 0, 0.52, 0.32, MINT);
    orbit(m, 0, y + 2.45, 0, 0.6, 0.03, 10, 12);
    person(m, 0.6, y, 1.32, MINT, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.35, y, 0.55, MINT, 70, { hat: P.gold });
  },
];
