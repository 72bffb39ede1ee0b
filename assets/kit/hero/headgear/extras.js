/** Glasses, patches, jewellery and instruments worn with or without a hat. */
import { P } from '../../../studio/palette.js';
import { circlet, strap } from './fit.js';

/**
 * Pieces with the same `draw` contract as CROWNS. Those that use `w` move with the sides of the
 * head; fixed numbers stay put on wide heads.
 */
export const EXTRAS = {
  goggles: {
    draw(m, { w, fine, outfit, hero }) {
      // A hood is thicker than hair, so over it the strap grows from 1.19 to 1.3 skull sizes and
      // the lenses sit higher. The test is for the exact gear name `hood`.
      const over = hero.gear.includes('hood');
      const [high, out] = over ? [0.86, 1.02] : [0.66, 1.06];
      strap(m, w, over ? 1.3 : 1.19, high, fine, '#4a342c');
      for (const side of [-1, 1])
        m.at(side * 0.38, high, out, { turn: side * 17, pitch: 77 }, () => {
          // The pitch turns the drum's height towards the front. The rim ends at 0.16 and the lens
          // at 0.18, so the glass stands just proud of it.
          m.drum(0, -0.06, 0, 0.35, 0.22, outfit.metal, { top: 0.33, sides: 22, bevel: 0.05 });
          m.drum(0, 0.12, 0, 0.25, 0.06, outfit.lens ?? '#43c7d4', { sides: 20, rough: 0.12, glow: 0.25, shade: 0.5 });
          m.ball(-0.08, 0.17, -0.08, [0.07, 0.02, 0.045], P.white, { sides: 9, glow: 0.5 });
        });
      m.box(0, high - 0.04, out + 0.08, 0.16, 0.09, 0.1, outfit.metal, { bevel: 0.03 });
    },
  },

  glasses: {
    draw(m, { w, outfit }) {
      for (const side of [-1, 1]) {
        m.at(side * 0.4, -0.03, 1.13, { turn: side * 7 }, () =>
          m.ring(0, 0, 0, 0.34, 0.042, outfit.metal, { upright: true }),
        );
        // The arm starts at the outer edge of the rim (0.4 + 0.34) and only its rear end follows
        // `w`.
        m.beam([side * 0.73, 0.02, 1.06], [side * 1.02 * w, 0.04, 0.05], 0.03, outfit.metal);
      }
      m.beam([0.08, 0, 1.16], [-0.08, 0, 1.16], 0.034, outfit.metal);
    },
  },

  eyepatch: {
    draw(m, { w, fine }) {
      // `strap` tilts the band: with 0.1 its middle lies at y 0.12 at z 1 and at -0.08 at z -1.
      strap(m, w, 1.05, 0.1, fine, P.dark, 0.05);
      m.at(-0.41, -0.02, 1.02, { turn: -16 }, () =>
        m.plate(
          [
            [-0.3, 0.22],
            [0.3, 0.22],
            [0.24, -0.18],
            [0, -0.31],
            [-0.24, -0.18],
          ],
          0.1,
          P.dark,
        ),
      );
    },
  },

  headphones: {
    draw(m, { w, outfit }) {
      m.at(0, 0.1, -0.05, () => m.ring(0, 0, 0, 1.2 * w, 0.1, outfit.metal, { upright: true, arc: 180 }));
      for (const side of [-1, 1])
        m.at(side * 1.06 * w, -0.02, -0.02, { roll: -side * 90 }, () => {
          m.drum(0, 0, 0, 0.46, 0.28, outfit.second, { bevel: 0.08, sides: 24 });
          m.ring(0, 0.28, 0, 0.32, 0.06, outfit.gem, { glow: 0.6 });
          m.drum(0, 0.25, 0, 0.2, 0.06, P.dark, { sides: 16 });
          // After the cup's 90 degrees, turning back by 72 leaves the spike 18 degrees off
          // upright. The sign on 0.36 puts it at the upper edge on both sides.
          m.at(-side * 0.36, 0.1, -0.1, { roll: side * 72 }, () =>
            m.cone(0, 0, 0, 0.1, 0.85, outfit.gem, { sides: 6, glow: 0.3 }),
          );
        });
    },
  },

  /** A doctor's round mirror on a band. */
  headMirror: {
    draw(m, { w, outfit }) {
      circlet(m, w * 1.03, 0.44, 0.6, P.dark);
      m.at(0.28, 0.86, 1.1, { pitch: -10, turn: 12 }, () =>
        m.at(0, 0, 0, { pitch: 90 }, () => {
          // The three discs end at 0.1, 0.13 and 0.15, each in front of the one before; at equal
          // heights their faces would coincide.
          m.drum(0, 0, 0, 0.46, 0.1, outfit.metal, { sides: 28 });
          m.drum(0, 0.08, 0, 0.37, 0.05, '#d8f2f8', { sides: 26, rough: 0.1, glow: 0.25, shade: 0.3 });
          m.drum(0, 0.1, 0, 0.1, 0.05, P.dark, { sides: 14 });
        }),
      );
    },
  },

  earrings: {
    draw(m, { w, outfit }) {
      for (const side of [-1, 1])
        m.at(side * 1.04 * w, -0.45, 0.02, { turn: 69 }, () =>
          m.ring(0, 0, 0, 0.15, 0.04, outfit.metal, { upright: true }),
        );
    },
  },

  flower: {
    draw: (m, { w, outfit }) =>
      m.at(0.85 * w, 0.62, 0.62, { turn: 50, pitch: 70 }, () => {
        // Five petals round the centre, coral unless the outfit names a colour.
        m.around(0, 0, 0, 5, () => m.ball(0, 0, 0.16, [0.13, 0.05, 0.15], outfit.flower ?? P.coral, { sides: 10 }));
        m.ball(0, 0.05, 0, 0.1, P.gold);
      }),
  },

  /** Sparks that jump between strands of hair. */
  arcs: {
    draw(m) {
      // The points are given for one side; `k ? v : v * side` flips only x. Four points make three
      // beams, each starting where the last ended.
      for (const side of [-1, 1])
        for (const [points, r] of [
          [
            [
              [1.5, 0.95, 0.1],
              [1.28, 1.16, 0.2],
              [1.34, 1.3, 0.12],
              [1.08, 1.56, 0.2],
            ],
            0.035,
          ],
          [
            [
              [1.62, 0.1, 0.1],
              [1.46, 0.34, 0.2],
              [1.58, 0.44, 0.14],
              [1.5, 0.72, 0.2],
            ],
            0.03,
          ],
        ])
          for (let i = 0; i < points.length - 1; i++)
            m.beam(
              points[i].map((v, k) => (k ? v : v * side)),
              points[i + 1].map((v, k) => (k ? v : v * side)),
              r,
              '#ffe24a',
              { glow: 0.9, sides: 6 },
            );
    },
  },
};
