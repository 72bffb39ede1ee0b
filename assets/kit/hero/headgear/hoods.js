/** Hoods of cloth, fur and hide. */
import { common, egg, limb, melt } from '../../../studio/fields.js';
import { P } from '../../../studio/palette.js';
import { skull } from '../hair.js';
import { hoodCloth, hoodHem, opening } from './fit.js';

/**
 * Keeps a table of hoods whose draw functions mesh cloth, fur or hide round the head. Apart from
 * the cowl, they start from hoodCloth, melt on ears, a snout or a brow where the animal needs
 * them, and pass the resulting distance function, negative inside, to m.body. Where there is a
 * hem, hoodHem receives that same cloth function, so a change to the cloth reaches its trim as
 * well.
 */
const ROOM = [
  [-1.7, -1.8, -1.7],
  [1.7, 2.1, 1.7],
];
/**
 * A ripple between -depth and depth that repeats about every 0.48 along x, y and z. Added to a
 * distance, it moves the surface in or out by at most that much.
 */
const fluff = (x, y, z, depth = 0.05) => depth * Math.sin(x * 13) * Math.sin(y * 13 + 1) * Math.sin(z * 13);

/**
 * The keys carry meaning: inState looks for `hood` in a gear name, in either case, and then drops
 * the collar. The cowl does not match and keeps it.
 */
export const HOODS = {
  hood: {
    presses: 'hood',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => hoodCloth(x, y, z, w);
      m.body(cloth, ...ROOM, fine, outfit.main, { shade: 0.3 });
      m.body(hoodHem(cloth, w, 0.08), ...ROOM, fine, outfit.trim, { shade: 0.1 });
    },
  },

  /** A dark hood with two pointed ears. */
  catHood: {
    presses: 'hood',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => {
        // The second limb is negated, so it hollows out the front of the ear. The absolute x makes
        // the pair.
        const ear = common(
          limb(Math.abs(x), y, z, [0.66, 0.95, -0.05], [0.98, 1.85, -0.12], 0.42, 0.03),
          -limb(Math.abs(x), y, z, [0.68, 1, 0.42], [0.96, 1.7, 0.12], 0.24, 0.02),
          0.05,
        );
        return melt(hoodCloth(x, y, z, w, 0), ear, 0.12);
      };
      const tint = (x, y, z, nx, ny, nz) => (y > 1.12 && nz > 0.5 && Math.abs(x) > 0.5 ? outfit.trim : 1);
      m.body(cloth, ...ROOM, fine, outfit.hat ?? outfit.main, { shade: 0.3, tint });
      m.body(hoodHem(cloth, w, 0.08), ...ROOM, fine, outfit.trim, { shade: 0.1 });
    },
  },

  /** A parka's hood with a thick ring of fur round the face. */
  furHood: {
    presses: 'hood',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => hoodCloth(x, y, z, w, 0);
      // A tube of radius 0.33 round the edge of the opening. Its centre lies at z = 0.52 for y = 0
      // and about 0.43 for y = 1, so the ring bends back at the top.
      const ring = (x, y, z) => {
        const out = opening(x, y, 0.9, w, 1.04);
        return Math.hypot(out, z - 0.52 + 0.22 * y * y * 0.4) - 0.33 + fluff(x, y, z, 0.075);
      };
      m.body(cloth, ...ROOM, fine, outfit.hat ?? outfit.main, { shade: 0.3 });
      m.body(ring, [-1.7, -1.6, -0.1], [1.7, 1.8, 1.3], fine, outfit.fur, { shade: 0.2, rough: 0.95 });
    },
  },

  /** A wolf's pelt, its head worn as a hood. */
  wolfHood: {
    presses: 'hood',
    draw(m, { w, fine, outfit }) {
      const pelt = (x, y, z) => {
        const side = Math.abs(x);
        let d = hoodCloth(x, y, z, w, 0);
        d = melt(d, limb(x, y, z, [0, 1.12, 0.4], [0, 0.96, 1.42], 0.42, 0.2), 0.2);
        d = melt(d, limb(side, y, z, [0.58, 1.18, -0.1], [0.8, 1.86, -0.1], 0.28, 0.03), 0.1);
        // Carved after the snout and ears are joined, so that none of them can fill the face
        // again; the ripple follows, so the edge looks furry too.
        d = common(d, -egg(x, y, z, 0, -0.05, 1, 0.86 * w, 0.86, 1.1), 0.08);
        return d + fluff(x, y, z, 0.035);
      };
      const tint = (x, y, z) => (z > 0.75 && y > 0.6 && Math.abs(x) < 0.3 ? 0.72 : y > 1.5 ? 0.7 : 1);
      m.body(pelt, ...ROOM, fine, outfit.fur, { shade: 0.3, rough: 0.95, tint });
      m.ball(0, 1.06, 1.6, [0.13, 0.1, 0.1], P.dark, { sides: 12, rough: 0.3 });
      for (const side of [-1, 1]) {
        m.ball(side * 0.33, 1.33, 0.78, [0.1, 0.1, 0.08], P.amber, { sides: 12, glow: 0.5 });
        // The lower teeth point up from 0.62; a pitch of 180 makes the upper ones hang down from
        // 0.82.
        m.cone(side * 0.2, 0.62, 1.3, 0.06, 0.16, P.bone, { sides: 6 });
        for (const [x, z] of [
          [0.2, 1.28],
          [0.34, 1.02],
        ])
          m.at(side * x, 0.82, z, { pitch: 180 }, () => m.cone(0, 0, 0, 0.06, 0.2, P.bone, { sides: 6 }));
      }
    },
  },

  /** A hood like a shark: teeth round the face, a fin on top. */
  sharkHood: {
    presses: 'hood',
    draw(m, { w, fine, outfit }) {
      const hide = (x, y, z) => {
        let d = hoodCloth(x, y, z, w, 0);
        d = melt(d, limb(x, y, z, [0, 1.02, 0.35], [0, 0.98, 0.98], 0.46, 0.26), 0.25);
        return common(d, -egg(x, y, z, 0, -0.08, 1, 0.85 * w, 0.88, 1.1), 0.08);
      };
      // Passing 0 for x makes the limb a mere side outline; the first term gives the thickness, a
      // half width of 0.17 at y = 1 thinning to 0.07 at y = 2.
      const fin = (x, y, z) =>
        Math.max(Math.abs(x) - 0.17 + 0.1 * (y - 1), limb(0, y, z, [0, 0.95, -0.1], [0, 2, -0.72], 0.5, 0.05)) * 0.9;
      // Shares its centre with the carved face but is wider, 1.02 against 0.85, which leaves a
      // pale border round the opening.
      const belly = (x, y, z) => (egg(x, y, z, 0, -0.08, 1, 1.02 * w, 1.04, 1.1) < 0 && z > 0.2 ? '#e8ecea' : 1);
      m.body(hide, ...ROOM, fine, outfit.hat ?? outfit.main, { shade: 0.3, rough: 0.5, tint: belly });
      m.body(fin, [-0.3, 0.8, -1.4], [0.3, 2.1, 0.6], fine, outfit.hat ?? outfit.main, { rough: 0.5 });
      for (const side of [-1, 1]) {
        m.ball(side * 0.6, 1.06, 0.62, [0.14, 0.15, 0.1], P.white, { sides: 14 });
        m.ball(side * 0.62, 1.06, 0.72, [0.08, 0.09, 0.05], '#1c1a28', { sides: 12 });
      }
      // Nine teeth, 17 degrees apart, along the upper edge of the opening. The roll turns their
      // tips to its middle: 180 points the top one straight down.
      for (let i = -4; i <= 4; i++) {
        const angle = (i * 17 * Math.PI) / 180;
        m.at(
          Math.sin(angle) * 0.8 * w,
          -0.08 + Math.cos(angle) * 0.84,
          0.92 - 0.26 * Math.abs(Math.sin(angle)),
          { roll: 180 - i * 17 },
          () => m.cone(0, -0.03, 0, 0.11, 0.25, P.white, { sides: 5 }),
        );
      }
    },
  },

  /** A soft cowl over the shoulders only. */
  cowl: {
    draw(m, { w, fine, outfit }) {
      // The negated skull form keeps the head's place free. The ripple, added after the cut, makes
      // nine folds round the neck, slanted by the y term.
      const cloth = (x, y, z) =>
        common(egg(x, y, z, 0, -1.1, -0.18, 1.2, 0.46, 0.95), -skull(x, y, z, 1.05, w), 0.05) +
        0.03 * Math.sin(Math.atan2(x, z) * 9 + y * 5);
      m.body(cloth, ...ROOM, fine, outfit.trim, { shade: 0.25 });
    },
  },
};
