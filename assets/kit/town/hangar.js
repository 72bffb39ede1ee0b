/** The hangar: solid, elite and ascended. */
import { pad, tower } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, crate } from '../things.js';
import { bush } from '../nature.js';
import { person } from '../people.js';
import { gunship, jet } from '../vehicles.js';

const SKY = '#5b9fc4';
/**
 * Traces a half ellipse in 13 points, from the right foot over the top to the left foot, with from
 * as the height of the feet. archway(1.1, 1.25) starts at (1.1, 0), peaks at (0, 1.25) for i = 6
 * and ends at (-1.1, 0).
 */
const archway = (r, h, from = 0) =>
  Array.from({ length: 13 }, (_, i) => [Math.cos((i / 12) * Math.PI) * r, from + Math.sin((i / 12) * Math.PI) * h]);

/**
 * The first entry stands on pad 1, so an entry's pad number is its index plus one.
 */
export const hangar = [
  function solid(m) {
    const y = pad(m, 1, SKY, 34);
    m.at(-0.35, y, -0.45, () => {
      m.plate(archway(1.1, 1.25), 2.05, '#8f9ca8', { bevel: 0.03, shade: 0.3 });
      // Seven ribs from z = -0.96 to 0.96. The 1.02 scale lifts them about 0.02 off the shell,
      // without which they would sink into it; i % 3 colours the first, middle and last.
      for (let i = 0; i < 7; i++)
        m.at(0, 0, -0.96 + i * 0.32, { scale: [1.02, 1.02, 1] }, () =>
          m.plate(archway(1.1, 1.25), 0.07, i % 3 === 0 ? SKY : '#a5b1bc', { bevel: 0.015 }),
        );
      m.at(0, 0, 1.02, () => {
        m.plate(archway(0.98, 1.1), 0.04, '#2f3240', { bevel: 0 });
        // Door leaves slid aside, leaving 0.89 clear in the middle. Their heights step down under
        // the arch, which at the leaves' centres, 0.52, 0.68 and 0.84, is about 0.93, 0.79 and
        // 0.57 high.
        for (const side of [-1, 1])
          for (let i = 0; i < 3; i++)
            m.box(side * (0.52 + i * 0.16), 0, 0.04, 0.15, [0.92, 0.75, 0.5][i], 0.05, tone(SKY, 0.9 + i * 0.1), {
              bevel: 0.01,
            });
      });
      m.box(0, 1.2, 1.03, 0.7, 0.16, 0.08, P.white, { bevel: 0.02 });
    });
    m.drum(0.75, y - 0.005, 0.85, 0.72, 0.03, '#6f6c72', { sides: 28, bevel: 0 });
    m.ring(0.75, y + 0.03, 0.85, 0.6, 0.025, '#ffd04a');
    // The drop of 0.28 is not scaled along with the craft: at scale 0.5 it equals 0.56 of the
    // model's own units. Change both together to keep it resting on the disc.
    m.at(0.75, y - 0.28, 0.85, { turn: 25, scale: 0.5 }, () => gunship(m, { mark: P.coral }));
    /* The control booth. */
    m.box(1.2, y, -0.9, 0.55, 0.95, 0.55, P.cream, { bevel: 0.04 });
    m.box(1.2, y + 0.95, -0.9, 0.72, 0.08, 0.72, SKY);
    m.box(1.2, y + 1.02, -0.9, 0.6, 0.3, 0.6, P.coolWindow);
    m.hip(1.2, y + 1.32, -0.9, 0.8, 0.2, 0.8, SKY, { flat: 0.4 });
    m.drum(1.2, y + 1.5, -0.9, 0.02, 0.45, P.steel, { sides: 6 });
    barrel(m, -1.25, y, 0.95, P.coral);
    barrel(m, -1.0, y, 1.05, P.coral);
    crate(m, -1.2, y, 1.35, 0.28);
    person(m, -0.15, y, 1.15, SKY, 60, { hat: 'cap' });
    person(m, 1.42, y, 0.1, P.orange, 30, { hat: 'cap', holds: 'board' });
  },

  function elite(m) {
    const y = pad(m, 2, SKY, 34);
    m.at(-0.35, y, -0.4, () => {
      m.box(0, 0, 0, 2.3, 0.35, 2.1, P.ivory, { bevel: 0.05 });
      // The arch springs from 0.34, a hundredth inside the 0.35 base, so no seam opens between
      // them.
      m.plate(archway(1.12, 1, 0.34), 2.1, P.ivory, { bevel: 0.04, shade: 0.25 });
      for (const z of [-0.95, -0.32, 0.32, 0.95])
        m.at(0, 0, z, { scale: [1.03, 1.02, 1] }, () => m.plate(archway(1.12, 1, 0.34), 0.1, P.gold, { bevel: 0.02 }));
      for (const z of [-0.63, 0, 0.63])
        m.at(0.62, 1.02, z, { roll: -38 }, () => m.box(0, 0, 0, 0.42, 0.07, 0.42, P.coolWindow, { bevel: 0.02 }));
      m.at(0, 0, 1.05, () => {
        // The arch ends at its left foot, so the lower left corner must come before the lower
        // right; the other order would make the outline cross itself.
        m.plate([...archway(0.95, 0.82, 0.34), [-0.95, 0], [0.95, 0]], 0.06, '#23263a', { bevel: 0 });
        m.box(0, 0.02, 0.04, 1.5, 0.03, 0.04, P.wonder, { bevel: 0 });
      });
    });
    m.drum(0.72, y - 0.005, 0.85, 0.74, 0.03, P.navy, { sides: 28, bevel: 0 });
    m.ring(0.72, y + 0.03, 0.85, 0.66, 0.025, P.wonder);
    m.at(0.72, y - 0.32, 0.85, { turn: 10, scale: 0.48 }, () => jet(m));
    tower(m, 1.2, y, -1, 0.25, 1.5, P.ivory, SKY, { pitch: 0.3, windows: false });
    m.drum(1.2, y + 1.15, -1, 0.36, 0.3, P.coolWindow, { top: 0.4, sides: 10 });
    m.drum(1.2, y + 1.08, -1, 0.34, 0.08, P.gold, { sides: 10 });
    person(m, -0.2, y, 1.3, SKY, 60, { hat: 'helmet' });
    person(m, 1.42, y, 0, P.navy, 30, { hat: 'helmet', holds: 'board' });
    person(m, -0.95, y, 1.4, P.orange, 50, { hat: 'cap' });
  },

  function ascended(m) {
    const y = pad(m, 3, SKY, 34);
    m.drum(0, y, 0, 1.15, 0.28, P.pearl, { top: 1.05, sides: 16, bevel: 0.05 });
    m.drum(0, y + 0.27, 0, 0.9, 0.03, P.navy, { sides: 28 });
    m.ring(0, y + 0.3, 0, 0.75, 0.03, P.wonder);
    m.ring(0, y + 0.3, 0, 1.02, 0.045, P.gold);
    /* A gate to the sky, the jet already on its way. */
    m.at(0, y + 1.45, 0, { turn: 45, pitch: -6 }, () => {
      m.ring(0, 0, -0.35, 1.08, 0.13, P.pearl, { upright: true, sides: 44 });
      m.ring(0, 0, -0.24, 1.08, 0.05, P.gold, { upright: true, sides: 44 });
      // A drum stands upright by default, so the pitch of 90 turns this thin one into a pane
      // facing along z. Its radius 0.98 overlaps the ring's inner edge at 1.08 - 0.13 = 0.95 and
      // leaves no gap.
      m.at(0, 0, -0.35, { pitch: 90 }, () =>
        m.drum(
          0,
          0,
          0,
          0.98,
          0.02,
          { colour: '#7fe6f0', glass: true, opacity: 0.35, glow: 0.25, night: 1.2 },
          { sides: 36, bevel: 0 },
        ),
      );
      // Rolling the frame before placing each crystal makes all eight point outward. They start at
      // 1.12, inside the ring's tube, which ends at 1.21.
      for (let i = 0; i < 8; i++) m.at(0, 0, -0.3, { roll: i * 45 }, () => m.crystal(0, 1.12, 0, 0.08, 0.3, P.wonder));
    });
    // Placed outside the gate's frame, so it shares the 45 degree heading but not the -6 pitch.
    // Equal x and z keep it on the gate's axis.
    m.at(0.22, y + 0.75, 0.22, { turn: 45, pitch: 0, scale: 0.56 }, () => jet(m, { mark: SKY }));
    // The gate faces 45 degrees, so -45 and 135 put a support under each of its two sides.
    for (const turn of [-45, 135])
      m.at(0, y, 0, { turn }, () => m.beam([0, 0.1, 1.2], [0, 0.95, 1.05], 0.12, P.gold, { end: 0.07 }));
    person(m, 0.5, y, 1.38, SKY, 30, { hat: P.gold });
    person(m, 1.38, y, 0.5, SKY, 70, { hat: P.gold, holds: 'board' });
    bush(m, -1.32, y, 1.32, 0.13);
  },
];
