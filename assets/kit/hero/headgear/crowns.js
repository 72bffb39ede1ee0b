/** Crowns, circlets and what is stuck into hair. */
import { limb, melt } from '../../../studio/fields.js';
import { P } from '../../../studio/palette.js';
import { circlet } from './fit.js';
import { star } from '../../emblems.js';

/**
 * Each piece has a `draw` that drawHead calls after the head and hair are built, in the order of
 * the hero's gear. No piece here sets `hides` or `presses`, so by itself it leaves the face
 * visible and the hair in its full shape.
 */
export const CROWNS = {
  /** Gold with tall crystals. */
  crown: {
    draw(m, { w, outfit }) {
      circlet(m, w * 1.03, 0.5, 0.7, outfit.metal);
      // Seven crystals in steps of 24 degrees, so they span 144 degrees and leave the back free.
      // The outer `at` turns about the middle of the head, the inner one moves out to the rim.
      // Heights fall from 0.98 in the middle to 0.38 at the ends.
      for (let i = -3; i <= 3; i++)
        m.at(0, 0.62, -0.05, { turn: i * 24 }, () =>
          m.at(0, 0, 1.1 * w, { pitch: -7 }, () =>
            m.crystal(0, 0, 0, 0.14 - 0.012 * Math.abs(i), 0.98 - 0.2 * Math.abs(i), outfit.gem, {
              sides: 5,
              glow: 0.35,
            }),
          ),
        );
    },
  },

  /** A heavy crown of iron points with rubies. */
  ironCrown: {
    // Takes no `w`: the crown has a fixed size and sits tilted on top of the head instead of round
    // the brow.
    draw: (m, { outfit }) =>
      m.at(0.04, 1.02, 0.05, { pitch: -4, roll: -9 }, () => {
        m.lathe(
          0,
          0,
          0,
          [
            [0.76, 0],
            [0.84, 0.04],
            [0.86, 0.34],
            [0.78, 0.36],
          ],
          outfit.metal,
          { sides: 32, metal: 0.4, rough: 0.3 },
        );
        // The points stand at radius 0.82, within the wall of the band, whose profile runs from
        // 0.76 to 0.86. Stones alternate between two colours, but seven is odd, so two neighbours
        // share one.
        m.around(0, 0.3, 0, 7, (i) =>
          m.at(0, 0, 0.82, { pitch: 8 }, () => {
            m.plate(
              [
                [-0.32, 0],
                [0.32, 0],
                [0, 0.56],
              ],
              0.13,
              outfit.metal,
              { bevel: 0.04 },
            );
            m.ball(0, 0.57, 0, 0.1, outfit.trim, { sides: 10 });
            m.ball(0, -0.12, 0.06, [0.11, 0.12, 0.07], i % 2 ? P.wonder : outfit.gem, { sides: 12, glow: 0.25 });
          }),
        );
      }),
  },

  /** A crescent moon over the brow, a thin chain of crystals beside it. */
  moon: {
    draw(m, { w, outfit }) {
      circlet(m, w * 1.06, 0.52, 0.62, outfit.metal);
      m.at(0, 1.14, 0.98, { pitch: -10 }, () => {
        // One closed outline: points 0 to 16 follow the outer arc, the rest come back along the
        // inner one, which is why its index counts down. With both in the same direction the
        // outline would cross itself. The inner circle is smaller and 0.17 higher, so the moon is
        // 0.32 thick at the bottom (-0.6 to -0.28) and thins towards its horns.
        const crescent = Array.from({ length: 33 }, (_, i) => {
          const inner = i > 16;
          const t = ((inner ? 33 - i : i) / 16 - 0.5) * 250 * (Math.PI / 180) + Math.PI;
          const [r, up] = inner ? [0.45, 0.17] : [0.6, 0];
          return [Math.sin(t) * r, Math.cos(t) * r + up];
        });
        m.plate(crescent, 0.16, outfit.metal, { bevel: 0.04 });
        m.crystal(0, -0.22, 0.02, 0.15, 0.62, outfit.gem, { glow: 0.5 });
      });
      // The middle places are left out to make room for the moon. The crystals are 0.36 high at ±2
      // and 0.31 at ±3.
      for (const i of [-3, -2, 2, 3])
        m.at(0, 0.52, -0.05, { turn: i * 21 }, () =>
          m.crystal(0, 0, 1.12 * w, 0.1, 0.46 - 0.05 * Math.abs(i), outfit.gem, { sides: 5, glow: 0.4 }),
        );
    },
  },

  /** Antlers out of a wreath of leaves. */
  antlers: {
    draw(m, { w, fine, outfit }) {
      // One antler, mirrored by |x|. The tines start on points of the limbs before them, so moving
      // a fork means changing each row that names it.
      const antler = (x, y, z) => {
        const side = Math.abs(x);
        let d = limb(side, y, z, [0.62, 0.8, 0], [1, 1.25, -0.05], 0.13, 0.1);
        for (const [from, to, r] of [
          [[1, 1.25, -0.05], [1.06, 1.95, 0.05], 0.1],
          [[1, 1.25, -0.05], [1.52, 1.42, 0.05], 0.1],
          [[1.52, 1.42, 0.05], [1.68, 1.85, 0.1], 0.08],
          [[0.8, 1, 0], [0.66, 1.5, 0.15], 0.08],
        ])
          d = melt(d, limb(side, y, z, from, to, r, 0.035), 0.05);
        return d;
      };
      m.body(antler, [-1.9, 0.6, -0.4], [1.9, 2.1, 0.5], fine, '#c9a070', { tint: (x, y) => (y > 1.6 ? 1.25 : 1) });
      // For odd negative `i` the remainder is -1, so those leaves sit 0.04 lower while odd
      // positive ones sit 0.04 higher. The roll only asks whether it is zero and treats both
      // alike.
      for (let i = -6; i <= 6; i++)
        m.at(0, 0.6, -0.05, { turn: i * 17 }, () =>
          m.at(0, 0.04 * (i % 2), 1.12 * w, { pitch: -25, roll: i % 2 ? 50 : -50 }, () =>
            m.ball(0, 0.1, 0, [0.12, 0.26, 0.05], i % 3 ? outfit.leaf : P.limeLeaf, { sides: 10 }),
          ),
        );
      for (const i of [-2, 1, 4])
        m.at(0, 0.62, -0.05, { turn: i * 17 }, () => m.ball(0, 0, 1.22 * w, 0.1, P.coral, { sides: 10 }));
    },
  },

  /** Pins with beads through a knot. */
  pins: {
    draw(m, { w, outfit }) {
      for (const side of [-1, 1]) {
        // Each pin starts on the far side and they cross at x 0, y 1.61, inside the knot of
        // `HAIR.knot`.
        m.beam([-side * 0.62, 1.42, -0.16], [side * 0.95, 1.9, -0.1], 0.05, outfit.metal);
        m.ball(side * 0.98, 1.9, -0.1, 0.13, outfit.gem, { glow: 0.2, rough: 0.2 });
        m.beam([side * 0.96, 1.82, -0.1], [side * 0.98, 1.5, -0.1], 0.025, outfit.trim);
        m.ball(side * 0.98, 1.47, -0.1, 0.08, outfit.trim, { sides: 10 });
      }
      circlet(m, w * 1.02, 0.66, 0.78, outfit.metal);
      m.at(0, 0.74, 1.04, { pitch: -14 }, () =>
        m.ball(0, 0, 0, [0.17, 0.22, 0.08], outfit.gem, { glow: 0.2, rough: 0.15 }),
      );
    },
  },

  /** Pencils and a ribbon in two buns. */
  pencils: {
    draw(m, { outfit }) {
      for (const side of [-1, 1])
        m.at(side * 0.72, 0.86, -0.1, { roll: side * 36 }, () => m.ring(0, 0, 0, 0.36, 0.09, outfit.trim));
      // One pencil in three pieces that share end points: shaft, tapering tip and rubber end. Move
      // them together.
      m.beam([0.5, 1.42, 0.2], [1.5, 1.02, 0.25], 0.065, P.gold, { sides: 6 });
      m.beam([1.5, 1.02, 0.25], [1.66, 0.96, 0.255], 0.065, P.plank, { end: 0.01, sides: 6 });
      m.beam([0.5, 1.42, 0.2], [0.38, 1.47, 0.2], 0.07, P.coral, { sides: 8 });
    },
  },

  /** Hair of crystal in all colours of the light. */
  shards: {
    draw(m) {
      const colours = ['#ff5f8a', '#ffa24a', '#ffe066', '#63e08a', '#4fd8f0', '#6f8cff', '#b46aff'];
      // Both `at` calls share one root inside the head: the outer turns the direction, the inner
      // moves 0.72 along it. Colours wrap after seven.
      const grow = (angle, back, size, i) =>
        m.at(0, 0.25, -0.12, { roll: angle, pitch: back }, () =>
          m.at(0, 0.72, 0, () =>
            m.crystal(0, 0, 0, 0.24 * size, 1.05 * size, colours[i % colours.length], {
              glow: 0.22,
              sides: 6,
              shade: 0.35,
            }),
          ),
        );
      // Five rows fan out from front to back. Each starts at another colour or tilt, so like
      // colours do not line up.
      for (let i = 0; i < 9; i++) grow(104 - i * 26, 6, i % 2 ? 0.95 : 1.12, i);
      for (let i = 0; i < 8; i++) grow(92 - i * 26, -24, 1, i + 3);
      for (let i = 0; i < 7; i++) grow(84 - i * 28, -58, 0.85, i + 5);
      for (let i = 0; i < 5; i++) grow(60 - i * 30, -94, 0.75, i + 1);
      for (let i = 0; i < 7; i++) grow(66 - i * 22, 34, i % 2 ? 0.62 : 0.78, i);
    },
  },

  /** A ring of embers. */
  embers: {
    draw(m, { w, outfit }) {
      circlet(m, w * 1.04, 0.52, 0.7, outfit.metal);
      m.at(0, 0.62, 1.09 * w, () => {
        m.plate(star(4, 0.3, 0.13), 0.12, outfit.metal, { bevel: 0.03 });
        m.ball(0, 0, 0.06, 0.1, P.fire, { glow: 0.9 });
      });
    },
  },
};
