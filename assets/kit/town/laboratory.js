/** The laboratory in four tiers: violet domes, lenses, coloured glass. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { crate, dish, flasks, lamp, telescope } from '../things.js';
import { tree } from '../nature.js';
import { person } from '../people.js';

/**
 * All four builders use this one material, for glass, flasks, a rock, crystals and the sun of the
 * orrery, so an edit here reaches each of them.
 */
const lilac = { colour: '#a884ff', glow: 0.35, night: 1.2, rough: 0.2 };

export const laboratory = [
  function humble(m) {
    const y = pad(m, 0, P.violet, 4);
    const shed = walls(m, -0.42, y, -0.42, 1.75, 0.95, 1.5, P.wood);
    // One loop clads two walls. Six planks cover the front along x, but the side is shorter and
    // takes five: a sixth would sit at z = 0.48, past the front corner at 0.33. The tone cycles
    // through 0.92, 1.04 and 1.16 so that neighbours differ.
    for (let i = 0; i < 6; i++) {
      m.box(-1.15 + i * 0.292, y, 0.35, 0.26, 0.95, 0.04, tone(P.wood, 0.92 + (i % 3) * 0.12), { bevel: 0.01 });
      if (i < 5)
        m.box(0.47, y, -1.02 + i * 0.3, 0.04, 0.95, 0.27, tone(P.wood, 0.92 + (i % 3) * 0.12), { bevel: 0.01 });
    }
    // The roof, its stripes and the cupola share this tilted frame, so all of them follow the 9
    // degree slope.
    m.at(-0.42, shed.top, -0.42, { pitch: 9 }, () => {
      m.box(0, 0, 0, 2.05, 0.08, 1.9, P.canvas, { bevel: 0.03, foot: P.darkCanvas });
      for (const x of [-0.68, 0, 0.68]) m.box(x, 0.07, 0, 0.07, 0.03, 1.9, P.violet, { bevel: 0.01 });
      /* A glass cupola for the small telescope. */
      m.drum(0.1, 0.07, -0.1, 0.4, 0.12, P.violet, { sides: 16 });
      m.dome(0.1, 0.18, -0.1, 0.37, 0.34, lilac, { sides: 12 });
    });
    shed.left.door(-0.42, { w: 0.36, h: 0.6 }).window(0.36, 0.34, { w: 0.4, h: 0.3 });
    shed.right.window(0.2, 0.34, { w: 0.34, h: 0.3 });
    m.drum(-1, y + 0.95, -0.95, 0.05, 0.6, P.steel, { sides: 8 });
    telescope(m, 1.12, y, -0.7, 1.35, 50);
    flasks(m, 0.95, y, 0.72, [P.wonder, P.coral, lilac], 0);
    person(m, 0.98, y, 0.36, P.violet, 0, { holds: 'board' });
    person(m, 0.72, y, -0.55, P.white, 100);
    crate(m, -1.15, y, 0.85, 0.3);
    m.rock(-0.62, y + 0.12, 1.12, 0.2, P.wonder, 3, { lumps: 0, glow: 0.2, rough: 0.2 });
    m.rock(-0.3, y + 0.08, 1.28, 0.13, lilac, 5, { lumps: 0 });
    lamp(m, 0.35, y, 1.35);
  },

  function solid(m) {
    const y = pad(m, 1, P.violet, 4);
    const hall = walls(m, -0.05, y, -0.1, 2.3, 0.9, 2, P.cream, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.05, hall.top - 0.02, -0.1, 2.44, 0.1, 2.14, P.violet);
    // The stone surface ends at 0.11 above the walls. The dish and the tank are set at 0.1, so
    // they rest in it without a gap.
    m.box(-0.05, hall.top + 0.06, -0.1, 2.2, 0.05, 1.9, tone(P.stone, 1.05), { bevel: 0.01 });
    m.drum(-0.45, hall.top, -0.25, 0.78, 0.6, P.cream, { top: 0.75, sides: 18 });
    m.drum(-0.45, hall.top + 0.58, -0.25, 0.82, 0.08, P.gold, { sides: 18 });
    // Each pane is placed 0.02 further out than its brown frame, or the frame would hide it. The
    // final 22 is roughly half of the 45 degree spacing.
    m.around(
      -0.45,
      hall.top + 0.2,
      -0.25,
      8,
      () => {
        m.box(0, 0, 0.74, 0.2, 0.28, 0.08, '#6b5646', { bevel: 0.01 });
        m.box(0, 0.03, 0.76, 0.14, 0.22, 0.08, P.window, { bevel: 0.01 });
      },
      22,
    );
    m.dome(-0.45, hall.top + 0.65, -0.25, 0.76, 0.74, P.violet, { rough: 0.4, sides: 24 });
    // The slit and the telescope turn together, so the barrel stays in the opening. Pitched at 55
    // degrees, its far end reaches about z = 0.96, well beyond the slit's edge at 0.67.
    m.at(-0.45, hall.top + 0.68, -0.25, { turn: 43 }, () => {
      m.box(0, 0.12, 0.42, 0.28, 0.56, 0.5, '#2c2a44');
      for (const side of [-1, 1]) m.box(side * 0.17, 0.08, 0.44, 0.05, 0.62, 0.52, P.gold, { bevel: 0.015 });
      m.at(0, 0.38, 0.45, { pitch: 55 }, () => {
        m.drum(0, 0, 0, 0.1, 0.62, P.gold, { top: 0.12, sides: 14 });
        m.drum(0, 0.6, 0, 0.1, 0.04, P.coolWindow, { sides: 14 });
      });
    });
    hall.left.bricks(8, '#d9c7a4', 1).door(0.1).window(-0.62, 0.36, { h: 0.36 }).window(0.72, 0.36, { h: 0.36 });
    hall.right.bricks(8, '#d9c7a4', 2).windows(3, 0.36, { h: 0.36 });
    dish(m, 0.72, hall.top + 0.1, 0.4, 0.95, 50);
    m.drum(0.72, hall.top + 0.1, -0.55, 0.22, 0.6, P.wonder, { sides: 14 });
    // The bands cap both ends of the tank, which runs from 0.1 to 0.7, and are 0.03 wider so that
    // they stand out.
    for (const up of [0.1, 0.66]) m.drum(0.72, hall.top + up, -0.55, 0.25, 0.08, P.gold, { sides: 14 });
    flasks(m, -0.75, y, 1.35, [P.wonder, P.coral, lilac], 0);
    person(m, 0.45, y, 1.38, P.violet, 20, { holds: 'board' });
    person(m, -0.2, y, 1.42, P.white, -60);
    tree(m, 1.4, y, 0.9, 0.5);
    lamp(m, 1.42, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.violet, 4);
    const [x, z] = [-0.25, -0.25];
    m.drum(x, y, z, 1.18, 1, P.ivory, { top: 1.12, sides: 18, bevel: 0.06 });
    m.drum(x, y, z, 1.24, 0.17, P.navy, { sides: 18 });
    m.drum(x, y + 0.98, z, 1.18, 0.1, P.gold, { top: 1.22, sides: 18 });
    goldenDome(m, x, y + 1.07, z, 1.08, 1.12, P.violet, { ribs: 0 });
    m.at(x, y + 1.07, z, { turn: 45 }, () => {
      // The rails are half rings beside the telescope. The scale sits in the outer frame so that
      // it stretches height and depth after the ring has been turned. At 0.24 from its axis a
      // round dome 1.12 high is about 1.09 high, which matches 1.05 × 1.04, so the rails hug the
      // surface.
      for (const side of [-1, 1])
        m.at(side * 0.24, 0, 0, { scale: [1, 1.04, 1.03] }, () =>
          m.at(0, 0, 0, { turn: 90 }, () => m.ring(0, 0, 0, 1.05, 0.03, P.gold, { upright: true, arc: 180 })),
        );
      m.at(0, 0.55, 0.55, { pitch: 50 }, () => {
        m.drum(0, 0, 0, 0.2, 0.85, P.ivory, { sides: 16 });
        m.drum(0, 0.82, 0, 0.23, 0.16, P.gold, { top: 0.25, sides: 16 });
        // The lens ends at 1.0, just past the collar's 0.98; any lower and the collar would cover
        // it.
        m.drum(0, 0.96, 0, 0.19, 0.04, P.wonder, { sides: 16 });
      });
    });
    m.around(x, y + 0.32, z, 12, () => {
      m.box(0, -0.03, 1.1, 0.32, 0.46, 0.08, P.gold, { bevel: 0.02 });
      m.box(0, 0, 1.13, 0.25, 0.4, 0.08, P.window, { bevel: 0.02 });
    });
    // The loop names px and pz keep the main rotunda's x and z readable inside the body. The two
    // positions mirror each other across the diagonal.
    for (const [px, pz] of [
      [1.15, 0.35],
      [0.35, 1.15],
    ]) {
      m.drum(px, y, pz, 0.42, 0.48, P.ivory, { sides: 16 });
      m.ring(px, y + 0.48, pz, 0.41, 0.04, P.gold);
      m.dome(px, y + 0.48, pz, 0.39, 0.4, { colour: '#7fe0e6', glow: 0.12, night: 1, rough: 0.2 });
    }
    dish(m, 1.15, y, -1.05, 1.5, 50);
    flasks(m, -1.1, y, 1.3, [lilac, P.wonder, P.coral], 0);
    person(m, 1.25, y, 1.2, P.violet, 45, { holds: 'board' });
    person(m, 0.95, y, 1.38, P.white, 45);
  },

  function ascended(m) {
    const y = pad(m, 3, P.violet, 4);
    m.drum(0, y, 0, 1.2, 0.4, P.pearl, { top: 1, sides: 10, bevel: 0.05 });
    m.drum(0, y + 0.4, 0, 0.82, 0.75, P.violet, { top: 0.46, sides: 10, foot: '#4b3a86' });
    m.ring(0, y + 0.42, 0, 0.98, 0.05, P.gold);
    // The ribs follow the drum's taper: it is 0.82 wide at height 0.4 and 0.46 at 1.15, and the
    // ribs run 0.02 outside, from 0.84 to 0.48. Ten ribs match its ten sides.
    m.around(0, y, 0, 10, () => m.beam([0, 0.4, 0.84], [0, 1.15, 0.48], 0.035, P.gold));
    m.drum(0, y + 1.13, 0, 0.5, 0.12, P.gold, { top: 0.64, sides: 10 });
    /* An orrery: a violet sun with worlds on golden paths. */
    m.at(0, y + 2.25, 0, () => {
      m.ball(0, 0, 0, 0.42, lilac, { sides: 8 });
      // Paths shrink from 0.98 to 0.64, outside the sun's 0.42. The widest reaches down to y +
      // 1.27, just above the stand's top at y + 1.25, so a larger one would cut into it.
      orbit(m, 0, 0, 0, 0.98, 0.05, 0, 20);
      orbit(m, 0, 0, 0, 0.98, 0.05, 77, 0);
      orbit(m, 0, 0, 0, 0.78, 0.035, 46, 34, P.wonder);
      orbit(m, 0, 0, 0, 0.64, 0.03, -34, 17);
      // The worlds have fixed positions, not ones worked out from the paths, so tilting an orbit
      // leaves them behind.
      m.ball(0.78, 0.35, 0.5, 0.12, P.coral);
      m.ball(-0.62, -0.35, 0.5, 0.1, P.wonder);
      m.ball(-0.5, 0.6, 0.3, 0.07, P.gold);
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // The pylon leans out to 1.22 and the golden arm bends back in to 0.92. Both beams share
        // the point at height 1.25, which must be edited in both.
        m.beam([0, 0.3, 1.1], [0, 1.25, 1.22], 0.09, P.pearl, { end: 0.06 });
        m.beam([0, 1.25, 1.22], [0, 1.8, 0.92], 0.06, P.gold);
        m.crystal(0, 1.25, 1.25, 0.1, 0.36, lilac);
      },
      45,
    );
    // The 18 is half of the 36 degree spacing, so the windows sit between the ribs, which start at
    // 0.
    m.around(0, y, 0, 10, () => m.box(0, 0.1, 1.08, 0.18, 0.22, 0.1, P.window, { bevel: 0.02 }), 18);
    person(m, 0.7, y, 1.3, P.violet, 20, { hat: P.gold, holds: 'board' });
    person(m, 1.32, y, 0.6, P.violet, 70, { hat: P.gold });
  },
];
