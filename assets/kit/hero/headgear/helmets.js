/** Helmets, and two heads that are machines. */
import { common, egg, limb, melt } from '../../../studio/fields.js';
import { P, tone } from '../../../studio/palette.js';
import { skull } from '../hair.js';
import { circlet, strap } from './fit.js';
import { star } from '../../emblems.js';

/**
 * Keeps a table of hard headgear, plus closed heads that stand in for the face, each with a draw
 * function that builds it on m. Shells are distance functions, negative inside, mostly cut from
 * the skull form along a plane that rises towards the brow, with guards melted on after the cut.
 * Many share the ROOM box and the PLATE look; a spread of PLATE followed by another value
 * overrides just that value. Details go into nested m.at frames, and loops over a side of -1 and 1
 * mirror them.
 */
const PLATE = { metal: 0.45, rough: 0.3, shade: 0.25 };
/**
 * Lowest and highest corner of the meshing box, spread into m.body as two arguments. A shape that
 * passes it needs its own box, as the horns do with x up to 2.
 */
const ROOM = [
  [-1.5, -1.2, -1.5],
  [1.5, 1.8, 1.6],
];

/** A horn along a curve of points `[out, up, forward]`, ringed by ridges. */
function horns(m, fine, points, r, tips = 1.25) {
  const horn = (x, y, z) => {
    // A start far outside any limb, so the first melt leaves the first limb in effect unchanged.
    // With fewer than two points nothing is drawn.
    let d = 9;
    for (let i = 0; i < points.length - 1; i++) {
      // The radius falls evenly to 0.03 at the tip: eight points and r = 0.3 give 0.33 at the root
      // and about 0.287 at the next point. Neighbouring limbs share the radius at their joint, so
      // no step shows.
      const [a, b] = [i, i + 1].map((k) => (r * (points.length - 1 - k)) / (points.length - 1) + 0.03);
      d = melt(d, limb(Math.abs(x), y, z, points[i], points[i + 1], a, b), 0.06);
    }
    return d + Math.sin((Math.abs(x) + y) * 15) * 0.014;
  };
  // Tan begins 0.3 below tips and brown above it; the higher limit has to be tested first.
  const tint = (x, y) => (y > tips ? '#8a6a4a' : y > tips - 0.3 ? '#c9ad84' : 1);
  m.body(horn, [-2, 0, -0.6], [2, 2.2, 0.9], fine, '#f2e6c8', { tint });
}

/**
 * Samples at from 0 to 1 with both ends included, so 8 steps go in sevenths. It needs at least two
 * steps, since one would divide 0 by 0.
 */
const smoothCurve = (steps, at) => Array.from({ length: steps }, (_, i) => at(i / (steps - 1)));

export const HELMETS = {
  /** Steel with a comb, open at the face. */
  helmet: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      // The cut lies at y = 0.5 for z = 1 and at -0.54 for z = -1. The nose guard joins after it,
      // because it reaches down to about 0.1 in front, where the cut would remove it.
      const shell = (x, y, z) =>
        melt(
          common(skull(x, y, z, 1.15, w), 0.52 * z - 0.02 - y, 0.05),
          limb(x, y, z, [0, 0.78, 1], [0, 0.1, 1.2], 0.1, 0.06),
          0.05,
        );
      const crest = (x, y, z) =>
        common(Math.abs(x) - 0.09, common(egg(x, y, z, 0, 0.25, -0.1, 1.1, 1.22, 1.28), -0.3 - y, 0.05), 0.05);
      m.body(shell, ...ROOM, fine, outfit.plate ?? outfit.main, PLATE);
      m.body(crest, [-0.3, -0.6, -1.6], [0.3, 1.7, 1.4], fine * 0.9, outfit.metal);
    },
  },

  /** A soldier's round helmet with a brim; `badge` puts a cross on a white disc. */
  steel: {
    presses: 'helmet',
    draw: (m, { w, fine, outfit }) =>
      m.at(0, 0.02, 0, { pitch: -8 }, () => {
        const shell = (x, y, z) =>
          melt(common(skull(x, y, z, 1.2, w), 0.3 - y, 0.05), egg(x, y, z, 0, 0.34, 0.02, 1.38 * w, 0.085, 1.42), 0.1);
        m.body(shell, [-1.6, 0, -1.6], [1.6, 1.6, 1.7], fine, outfit.hat, { rough: 0.6, shade: 0.3 });
        m.ring(0, 0.34, 0.02, 1.36, 0.05, tone(outfit.hat, 0.75));
        for (const side of [-1, 1]) m.beam([side * w, 0.2, 0.12], [side * 0.55, -0.86, 0.52], 0.05, '#4a342c');
        // What follows belongs to the badge alone; a part meant for plain helmets too has to stand
        // above this return.
        if (!outfit.badge) return;
        m.at(0, 0.92, 1.02, { pitch: -28 }, () => {
          m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 0.36, 0.08, P.white, { sides: 20 }));
          // Both arms start half their height below the origin, at -0.07 and -0.23, so they cross
          // in the middle. z = 0.09 lifts them over the disc, which is 0.08 deep.
          m.box(0, -0.07, 0.09, 0.46, 0.14, 0.06, outfit.badge, { bevel: 0.02 });
          m.box(0, -0.23, 0.09, 0.14, 0.46, 0.06, outfit.badge, { bevel: 0.02 });
        });
      }),
  },

  /** The elite's helmet: a comb of colour, a rim of gold. */
  parade: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const shell = (x, y, z) => {
        const d = common(skull(x, y, z, 1.17, w), 0.5 * z + 0.06 - y, 0.05);
        // The absolute x makes both cheek guards from one egg. It joins after the cut, which at z
        // = 0.3 lies at 0.21 and so above the egg's top at 0.02.
        return melt(d, egg(Math.abs(x), y, z, 0.92 * w, -0.34, 0.3, 0.15, 0.36, 0.26), 0.1);
      };
      const comb = (x, y, z) =>
        common(
          Math.abs(x) - 0.15,
          common(egg(x, y, z, 0, 0.35, -0.16, 1.1, 1.28, 1.26), 0.5 * z + 0.15 - y, 0.06),
          0.07,
        );
      m.body(shell, ...ROOM, fine, outfit.hat, { ...PLATE, metal: 0.2 });
      m.body(comb, [-0.3, -0.8, -1.7], [0.3, 1.8, 1.3], fine, outfit.trim, { shade: 0.25 });
      // The pitch lifts the front to follow the slope of the shell's edge: the ring stays roughly
      // 0.2 above that edge at the brow and at the sides.
      m.at(0, 0.28, 0, { pitch: -26 }, () => m.ring(0, 0, 0, 1.16, 0.08, outfit.metal, { sides: 36 }));
      m.ball(0, 0.72, 1.06, [0.15, 0.15, 0.09], outfit.gem ?? P.wonder, { glow: 0.4, sides: 14 });
    },
  },

  /** An iron cap with a rim, straps and two great horns. */
  horned: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const shell = (x, y, z) => common(skull(x, y, z, 1.13, w), 0.5 + 0.06 * z - y, 0.04);
      // Two crossing bands 0.2 wide, one from front to back and one from side to side, on a skull
      // form of 1.17 so that they stand out from the shell's 1.13.
      const ribs = (x, y, z) => common(skull(x, y, z, 1.17, w), Math.min(Math.abs(x), Math.abs(z + 0.05)) - 0.1, 0.03);
      m.body(shell, ...ROOM, fine, outfit.hat ?? P.iron, PLATE);
      m.body((x, y, z) => Math.max(ribs(x, y, z), 0.5 - y), ...ROOM, fine, outfit.metal, PLATE);
      circlet(m, w * 1.1, 0.38, 0.64, outfit.metal);
      for (let i = -2; i <= 2; i++)
        m.at(0, 0.51, -0.05, { turn: i * 32 }, () => m.ball(0, 0, 1.15 * w, 0.07, P.iron, { sides: 10 }));
      // x grows from 0.85 to about 1.57 near t = 0.83 and then turns in a little, while y climbs
      // from 0.72 to 1.82.
      const curve = smoothCurve(8, (t) => [
        0.85 + 0.72 * Math.sin(t * 1.9),
        0.72 + 1.02 * t * t + 0.08 * t,
        0.05 + 0.1 * t,
      ]);
      horns(m, fine, curve, 0.3);
      for (const side of [-1, 1])
        m.at(side * 1.12, 0.76, 0.05, { roll: side * 66 }, () => m.ring(0, 0, 0, 0.3, 0.06, outfit.metal));
    },
  },

  /** A helmet with a guard for the nose and white wings. */
  winged: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const shell = (x, y, z) =>
        melt(
          common(skull(x, y, z, 1.15, w), 0.42 + 0.1 * z - y, 0.05),
          limb(x, y, z, [0, 0.75, 1.02], [0, 0, 1.2], 0.12, 0.08),
          0.06,
        );
      m.body(shell, ...ROOM, fine, outfit.hat ?? P.silver, PLATE);
      circlet(m, w * 1.13, 0.4, 0.62, outfit.metal);
      m.at(0, 0.05, 0, { turn: 90 }, () =>
        m.ring(0.02, 0.05, 0, 1.19, 0.07, outfit.metal, { upright: true, arc: 180 }),
      );
      for (const side of [-1, 1])
        m.at(side * 1.1 * w, 0.62, 0.05, { turn: side * 28 }, () => {
          // Angle and length of the feathers, from the tall inner one to the short outer one. Less
          // 6, the angles lean them 2 to 74 degrees outward, and a step of 0.05 backwards keeps
          // their faces out of one plane.
          for (const [i, [lean, long]] of [
            [8, 1.3],
            [30, 1.16],
            [54, 0.95],
            [80, 0.7],
          ].entries())
            m.at(0, 0, -i * 0.05, { roll: -side * (lean - 6) }, () =>
              m.plate(
                [
                  [-0.13, 0],
                  [0.13, 0],
                  [0.19, long * 0.62],
                  [0.05, long],
                  [-0.13, long * 0.7],
                ],
                0.09,
                i % 2 ? '#dfe4ea' : P.white,
                { bevel: 0.03 },
              ),
            );
          m.ball(0, 0, 0.2, 0.17, outfit.metal);
        });
    },
  },

  /** A helmet built like the top of a castle tower. */
  tower: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const stone = outfit.hat ?? P.stone;
      const shell = (x, y, z) => {
        const d = common(skull(x, y, z, 1.15, w), 0.5 * z - 0.1 - y, 0.05);
        return melt(d, egg(Math.abs(x), y, z, 0.9 * w, -0.42, 0.36, 0.18, 0.42, 0.3), 0.1);
      };
      m.body(shell, ...ROOM, fine, stone, { ...PLATE, metal: 0.2 });
      // The profile widens from 1.1 * w to 1.3 * w, then turns inward at one height to form a flat
      // ledge at y = 1.32, which carries the battlements.
      m.lathe(
        0,
        0.44,
        -0.05,
        [
          [1.1 * w, 0],
          [1.14 * w, 0.55],
          [1.3 * w, 0.7],
          [1.3 * w, 0.88],
          [1, 0.88],
        ],
        stone,
        { sides: 28, shade: 0.25 },
      );
      // Eight blocks stand 45 degrees apart, and the offset of half that turns a gap to the front.
      // At y = 1.3 they sink 0.02 into the ledge.
      m.around(0, 1.3, -0.05, 8, () => m.box(0, 0, 1.14 * w, 0.52, 0.42, 0.28, stone, { bevel: 0.05 }), 22.5);
      m.ring(0, 1.05, -0.05, 1.22 * w, 0.05, outfit.metal);
      circlet(m, w * 1.13, 0.42, 0.58, outfit.metal);
      // Odd bricks start at 0.68 and even ones at 0.83, so a height of 0.13 leaves a joint of 0.02
      // between the two courses.
      m.around(0, 0.66, -0.05, 10, (i) =>
        m.box(0, i % 2 ? 0.02 : 0.17, 1.11 * w, 0.3, 0.13, 0.05, tone(stone, 0.88), { bevel: 0.02 }),
      );
      m.box(0, 0.64, 1.12 * w, 0.18, 0.36, 0.1, P.dark, { bevel: 0.06 });
    },
  },

  /** Golden, with a crown of rays standing behind it. */
  radiant: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const shell = (x, y, z) => {
        const d = common(skull(x, y, z, 1.15, w), 0.56 * z - 0.06 - y, 0.05);
        return melt(d, egg(Math.abs(x), y, z, 0.92 * w, -0.4, 0.38, 0.16, 0.46, 0.28), 0.1);
      };
      m.body(shell, ...ROOM, fine, outfit.metal, PLATE);
      // Eleven rays from -105 to 105 degrees. The outer frame turns about the head and the inner
      // one moves out along the turned axis; swapped, the rays would all turn about one point at
      // the top. For negative odd i the remainder is -1, which still counts as true, so both sides
      // alternate alike.
      for (let i = -5; i <= 5; i++)
        m.at(0, 0.32, -0.12, { roll: -i * 21 }, () =>
          m.at(0, 1.08, 0, () =>
            m.plate(
              [
                [-0.19, 0],
                [0.19, 0],
                [0, i % 2 ? 0.52 : 0.8],
              ],
              0.13,
              i % 2 ? outfit.trim : outfit.metal,
              { bevel: 0.04 },
            ),
          ),
        );
      m.at(0, 0.32, -0.12, () => m.ring(0, 0, 0, 1.15, 0.1, outfit.metal, { upright: true, sides: 40 }));
      m.at(0, 0.82, 1.02, { pitch: -20 }, () => {
        m.plate(star(8, 0.32, 0.19), 0.1, P.white, { bevel: 0.03 });
        m.ball(0, 0, 0.06, [0.14, 0.14, 0.08], outfit.gem, { glow: 0.5 });
      });
    },
  },

  /** A welder's mask pushed up over the brow. */
  weldingMask: {
    presses: 'flat',
    draw(m, { w, fine, outfit }) {
      circlet(m, w * 1.04, 0.42, 0.62, P.dark);
      m.at(0, 0.78, 0.22, { pitch: -44 }, () => {
        // Taking 0.07 from the absolute distance leaves a wall 0.14 thick, and the second term
        // keeps just the piece of it in front of z = 0.05.
        const mask = (x, y, z) =>
          common(
            Math.abs(egg(x, y, z, 0, 0, -0.35, 1.12 * w, 1.25, 1.18)) - 0.07,
            Math.max(Math.abs(x) - 1, 0.05 - z, Math.abs(y - 0.05) - 0.88),
            0.08,
          );
        m.body(mask, [-1.4, -1.3, -0.2], [1.4, 1.3, 1.2], fine, outfit.hat, { ...PLATE, metal: 0.25 });
        m.box(0, 0.02, 0.78, 1, 0.42, 0.14, P.dark, { bevel: 0.06 });
        m.box(0, 0.1, 0.82, 0.82, 0.26, 0.14, P.molten, { bevel: 0.04, glow: 0.35 });
      });
      for (const side of [-1, 1])
        m.at(side * 1.1 * w, 0.48, 0.1, { roll: -side * 90 }, () =>
          m.drum(0, 0, 0, 0.2, 0.12, outfit.metal, { sides: 8 }),
        );
    },
  },

  /** A racer's goggles pushed up, as one wide pane. */
  visor: {
    draw(m, { w, fine, outfit }) {
      strap(m, w, 1.1, 0.56, fine, P.dark, 0.09);
      // The cosine pinches the pane over the nose: its half height is 0.13 at x = 0 but 0.27 near
      // x = 0.45, which makes two lobes. -z leaves out the back of the head.
      const pane = (x, y, z) =>
        common(
          Math.abs(skull(x, y, z, 1.2, w)) - 0.06,
          Math.max(Math.abs(x) - 0.84 * w, Math.abs(y - 0.6) - 0.2 + 0.07 * Math.cos(x * 7), -z),
          0.05,
        );
      m.body((x, y, z) => pane(x, y, z) - 0.02, [-1.3, 0, 0], [1.3, 1.2, 1.5], fine * 0.9, P.dark);
      // Smaller in outline than the pane but further out, 1.29 against 1.2, so the dark pane
      // remains as a rim.
      const glass = (x, y, z) =>
        common(
          skull(x, y, z, 1.29, w),
          Math.max(Math.abs(x) - 0.78 * w, Math.abs(y - 0.6) - 0.14 + 0.07 * Math.cos(x * 7), -z),
          0.04,
        );
      m.body(glass, [-1.3, 0.2, 0.2], [1.3, 1.1, 1.5], fine * 0.9, outfit.gem, { rough: 0.1, shade: 0.4 });
    },
  },

  /** A closed helmet of a giant: a burning slit and breathing holes. */
  greatHelm: {
    hides: 'face',
    draw(m, { w, fine, outfit }) {
      const steel = outfit.hat ?? P.iron;
      const shell = (x, y, z) => {
        const d = egg(x, y, z, 0, 0.08, -0.05, 1.14 * w, 1.2, 1.14);
        return common(melt(d, egg(x, y, z, 0, -0.55, 0.2, 0.95 * w, 0.72, 0.95), 0.25), -1.06 - y, 0.1);
      };
      // Negative inside the openings. The eye slit rises outward from y = -0.06 in the middle to
      // about 0.10 at x = 0.74, and the second term adds a narrow slot from 0.05 down to -0.78.
      const slit = (x, y) => {
        const side = Math.abs(x);
        const eyes = Math.max(Math.abs(y + 0.06 - 0.22 * side) - 0.1, side - 0.74);
        return Math.min(eyes, Math.max(side - 0.07, y - 0.05, -0.78 - y));
      };
      // In front and inside the slit the second value is at least 0.04, which takes the steel
      // away. Elsewhere -1 sets no limit, so the back stays closed.
      m.body(
        (x, y, z) => common(shell(x, y, z), Math.max(slit(x, y), -z) > 0 ? -1 : 0.04 - slit(x, y), 0.03),
        ...ROOM,
        fine * 0.9,
        steel,
        PLATE,
      );
      // The same shell drawn 0.1 further in, so that the fire shows through the openings and stays
      // covered by steel elsewhere.
      m.body((x, y, z) => shell(x, y, z) + 0.1, ...ROOM, fine * 1.2, P.fire, { glow: 0.95, shade: 0 });
      const bands = (x, y, z) => {
        const cross = Math.min(Math.abs(y - 0.36) - 0.09, Math.max(Math.abs(x) - 0.11, 0.3 - y));
        return common(shell(x, y, z) - 0.05, cross, 0.03);
      };
      m.body(bands, ...ROOM, fine * 0.9, outfit.metal, PLATE);
      // Three rows of two holes on either side: i = 5 gives x = 0.52, y = -0.8 and z = 0.85. z
      // shrinks outward and downward to follow the rounded face.
      for (const side of [-1, 1])
        for (let i = 0; i < 6; i++)
          m.ball(
            side * (0.32 + (i % 2) * 0.2),
            -0.42 - Math.floor(i / 2) * 0.19,
            1.02 - 0.07 * (i % 2) - 0.02 * i,
            0.045,
            '#1c1a24',
            { sides: 8 },
          );
      /* A comb like a saw blade, seen from every side. */
      for (let i = -3; i <= 3; i++)
        m.at(0, 0.08, -0.05, { roll: -i * 23 }, () =>
          m.at(0, 1.1, 0, () =>
            m.plate(
              [
                [-0.24, 0],
                [0.24, 0],
                [0.1, i ? 0.42 : 0.62],
              ],
              0.2,
              i % 2 ? outfit.metal : steel,
              { bevel: 0.05, metal: 0.4, rough: 0.3 },
            ),
          ),
        );
    },
  },

  /** The head of a machine: a copper boiler with two round lamps for eyes and a chimney for a hat. */
  automaton: {
    hides: 'face',
    draw(m, { fine, outfit }) {
      const copper = outfit.hat;
      m.body((x, y, z) => egg(x, y, z, 0, 0.12, -0.05, 1.08, 0.98, 1.02), ...ROOM, fine, copper, {
        metal: 0.4,
        rough: 0.28,
        shade: 0.3,
      });
      m.lathe(
        0,
        -1.15,
        0,
        [
          [0.5, -0.7],
          [0.55, 0],
          [0.86, 0.2],
          [0.96, 0.62],
          [0.9, 0.7],
        ],
        tone(copper, 0.78),
        { sides: 28, ...PLATE },
      );
      m.ring(0, -0.42, -0.02, 1, 0.08, outfit.metal);
      m.around(0, -0.42, -0.02, 14, () => m.ball(0, 0, 1.07, 0.05, outfit.metal, { sides: 8 }));
      for (const side of [-1, 1]) {
        // With a pitch of 90, local y points forward and the parts stack along it: the housing
        // ends at 0.2, the lamp at 0.23, the pupil at 0.26. Local -z points up, so the glint sits
        // in the upper part of the eye.
        m.at(side * 0.4, 0.1, 0.88, { turn: side * 14, pitch: 90 }, () => {
          m.drum(0, -0.1, 0, 0.36, 0.3, outfit.metal, { top: 0.34, sides: 24, bevel: 0.05 });
          m.drum(0, 0.16, 0, 0.27, 0.07, P.wonder, { sides: 20, glow: 0.75 });
          m.drum(0, 0.21, 0, 0.12, 0.05, '#0d3c46', { sides: 14 });
          m.ball(-0.09, 0.25, -0.09, [0.06, 0.03, 0.06], P.white, { glow: 0.6, sides: 8 });
        });
        m.at(side * 0.42, 0.6, 0.94, { roll: -side * 14 }, () =>
          m.box(0, 0, 0, 0.5, 0.1, 0.12, outfit.trim, { bevel: 0.04 }),
        );
        m.at(side * 1.06, 0.05, -0.05, { roll: -side * 90 }, () => {
          m.drum(0, 0, 0, 0.28, 0.14, outfit.metal, { sides: 16 });
          m.drum(0, 0.1, 0, 0.12, 0.2, outfit.trim, { sides: 10 });
        });
      }
      // The bars recede with the square of i, from z = 0.93 in the middle to 0.75 at the ends,
      // along the curve of the face.
      for (let i = -2; i <= 2; i++)
        m.at(i * 0.2, -0.86, 0.93 - 0.045 * i * i, () => m.box(0, 0, 0, 0.11, 0.32, 0.1, '#3a2420', { bevel: 0.03 }));
      m.at(0.12, 0.98, -0.1, { roll: -9 }, () => {
        m.drum(0, 0, 0, 0.78, 0.1, P.dark, { sides: 26 });
        m.drum(0, 0.08, 0, 0.46, 0.72, P.dark, { top: 0.52, sides: 24 });
        // The pipe widens from 0.46 but has only about 0.48 at this height, so a radius of 0.49
        // keeps the band outside it.
        m.drum(0, 0.1, 0, 0.49, 0.17, outfit.trim, { sides: 24 });
      });
    },
  },
};
