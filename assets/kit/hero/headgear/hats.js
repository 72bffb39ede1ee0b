/** Caps, hats, scarves and turbans. */
import { common, egg, limb, melt } from '../../../studio/fields.js';
import { P } from '../../../studio/palette.js';
import { skull } from '../hair.js';
import { circlet, strap } from './fit.js';
import { star } from '../../emblems.js';

/**
 * Keeps a table of soft headgear whose draw functions model each piece straight onto m, for a head
 * that faces +z. The main forms are mostly distance functions, negative inside the cloth, which
 * m.body meshes within a box; drums, rings, balls and plates then add the trimmings. An m.at call
 * sets the frame for what it encloses, so one tilt carries a cap together with its badge. Order
 * matters in the distance functions: a part melted on after a cut keeps what the cut would have
 * removed.
 */
const disc = (m, r, depth, paint, look = {}) =>
  m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, r, depth, paint, { top: r * 0.85, sides: 20, ...look }));

/**
 * GEAR spreads this table first, so an equal key in a later table would replace the one here. A
 * key containing `hood` would also make inState drop the hero's collar.
 */
export const HATS = {
  /** An officer's cap with a star. */
  cap: {
    presses: 'flat',
    draw: (m, { w, fine, outfit }) =>
      m.at(0, 0.1, 0, { roll: -5, pitch: -3 }, () => {
        // The egg's centre climbs with z, from 0.88 at z = -1 to 1.08 at z = 1, so the cap stands
        // higher over the brow. 0.62 - y cuts it flat below.
        const crown = (x, y, z) => common(egg(x, y, z, 0, 0.98 + 0.1 * z, -0.06, 1.22 * w, 0.46, 1.2), 0.62 - y, 0.06);
        // A sheet 0.09 thick, trimmed to the front of an ellipse. Its middle falls from y = 0.47
        // at z = 0.9 to 0.345 at z = 1.4, and the x * x term lets the sides droop.
        const peak = (x, y, z) =>
          common(
            Math.abs(y - 0.47 + 0.25 * (z - 0.9) + x * x * 0.16) - 0.045,
            Math.max(Math.hypot(x / 0.88, (z - 0.78) / 0.68) - 1, 0.72 - z),
            0.03,
          );
        m.body(crown, [-1.5, 0.3, -1.5], [1.5, 1.8, 1.4], fine, outfit.hat ?? outfit.main, { shade: 0.25 });
        m.drum(0, 0.46, -0.06, 1.08 * w, 0.3, outfit.second, { sides: 36 });
        m.ring(0, 0.76, -0.06, 1.08 * w, 0.045, outfit.metal);
        m.body(peak, [-1.1, -0.1, 0.6], [1.1, 0.8, 1.6], fine * 0.8, outfit.peak ?? P.dark, { rough: 0.25 });
        m.at(0, 0.88, 1.1, { pitch: -7 }, () => {
          m.plate(star(5, 0.3, 0.14), 0.1, outfit.metal, { bevel: 0.03 });
          m.ball(0, 0, 0.06, 0.08, outfit.gem ?? P.wonder);
        });
      }),
  },

  /** A wide-brimmed hat. */
  hat: {
    presses: 'flat',
    draw(m, { w, fine, outfit }) {
      const paint = outfit.hat ?? outfit.main;
      // The brim curls up at the sides: its middle is 0.55 at x = 0 and about 0.84 at x = 1.7. The
      // factor 0.7 leaves the surface, where the value is zero, in place and only flattens the
      // slope of the field.
      const brim = (x, y, z) =>
        Math.max(Math.hypot(x / w, z + 0.05) - 1.75, Math.abs(y - 0.55 - 0.1 * x * x + 0.05 * z) - 0.08) * 0.7;
      m.body(brim, [-2, 0.2, -2], [2, 1.2, 2], fine, paint, { shade: 0.15 });
      // Pairs of radius and height above the base. The last height is less than the one before it,
      // 0.86 after 0.92, which dents the top.
      const crown = [
        [1.05 * w, 0],
        [1, 0.3],
        [0.82, 0.8],
        [0.6, 0.92],
        [0, 0.86],
      ];
      m.lathe(0, 0.52, -0.05, crown, paint, { sides: 28, smooth: true });
      m.drum(0, 0.56, -0.05, 1.08 * w, 0.2, outfit.trim, { top: 1.03 * w, sides: 28 });
    },
  },

  /** A straw hat like a sun: its brim has rays. */
  sunHat: {
    draw: (m, { w, fine, outfit }) =>
      m.at(0, 0.02, -0.08, { pitch: -40, roll: 4 }, () => {
        // Twelve rays, the radius swinging between 1.49 and 1.75. The count has to stay whole, or
        // the edge would jump behind the head, where atan2 leaps from 180 to -180 degrees.
        const edge = (x, z) => 1.62 + 0.13 * Math.cos(Math.atan2(x, z) * 12);
        const brim = (x, y, z) =>
          Math.max(Math.hypot(x, z + 0.05) - edge(x, z), Math.abs(y - 0.6 - 0.13 * x * x) - 0.055) * 0.6;
        const tint = (x, y, z) =>
          Math.hypot(x, z) > 1.36 ? P.orange : Math.sin(Math.hypot(x, z) * 34) > 0 ? 1.04 : 0.92;
        m.body(brim, [-1.9, 0.3, -1.9], [1.9, 1.3, 1.9], fine, outfit.hat, { shade: 0.1, tint });
        m.dome(0, 0.6, -0.05, 0.98 * w, 0.92, outfit.hat, { sides: 30 });
        m.drum(0, 0.62, -0.05, w, 0.2, outfit.trim, { sides: 30 });
        m.at(0, 0.84, 0.99 * w, { pitch: -6 }, () => {
          m.plate(star(10, 0.3, 0.19), 0.08, P.gold, { bevel: 0.02 });
          m.ball(0, 0, 0.05, [0.15, 0.15, 0.08], P.molten, { glow: 0.35 });
        });
      }),
  },

  /** A miner's hard hat with a lamp. */
  minerHat: {
    presses: 'flat',
    draw: (m, { w, fine, outfit }) =>
      m.at(0, 0, 0, { pitch: -6 }, () => {
        const shell = (x, y, z) =>
          melt(
            common(skull(x, y, z, 1.17, w), 0.42 - y, 0.05),
            egg(x, y, z, 0, 0.45, 0.12, 1.36 * w, 0.07, 1.38),
            0.06,
          );
        m.body(shell, [-1.6, 0.2, -1.5], [1.6, 1.6, 1.8], fine, outfit.hat, { rough: 0.4, shade: 0.25 });
        for (const x of [-0.36, 0, 0.36])
          m.at(x, 0.5, -0.05, { turn: 90, scale: [1, 0.75, 1] }, () =>
            m.ring(0, 0, 0, 1.13 - 0.3 * x * x, 0.06, outfit.hat, { upright: true, arc: 180 }),
          );
        // The lit disc starts at 0.17 and is 0.08 deep, so it ends 0.05 in front of the iron one.
        m.at(0, 0.9, 1.02, { pitch: -14 }, () => {
          disc(m, 0.36, 0.2, P.iron);
          m.at(0, 0, 0.17, () => disc(m, 0.27, 0.08, P.lamp, { glow: 0.8 }));
        });
      }),
  },

  /** A flying cap of leather. */
  aviator: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const leather = (x, y, z) => {
        const side = Math.abs(x);
        // The cut runs along y = 0.5 * z, high at the brow and low at the nape. Ear flaps and chin
        // straps are melted on afterwards, since this cut would take their lower parts away.
        let d = common(skull(x, y, z, 1.13, w), 0.5 * z - y, 0.06);
        d = melt(d, egg(side, y, z, w, -0.2, -0.02, 0.17, 0.42, 0.32), 0.12);
        return melt(d, limb(side, y, z, [w, -0.45, 0.05], [0.72, -0.95, 0.4], 0.1, 0.07), 0.08);
      };
      const tint = (x, y) => (Math.abs(x) < 0.05 && y > 0.3 ? 0.6 : 1);
      const paint = outfit.hat ?? '#7a4a30';
      m.body(leather, [-1.4, -1.2, -1.3], [1.4, 1.5, 1.3], fine, paint, { shade: 0.25, rough: 0.55, tint });
      for (const side of [-1, 1])
        m.at(side * 1.13 * w, -0.15, -0.02, { roll: -side * 90 }, () =>
          m.drum(0, 0, 0, 0.24, 0.09, outfit.metal, { top: 0.2 }),
        );
    },
  },

  /** A tall turban with a jewel and a feather. */
  turban: {
    presses: 'flat',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => {
        let d = egg(x, y, z, 0, 0.92, -0.12, 1.26 * w, 0.72, 1.22);
        d = common(d, 0.36 + 0.18 * z * z * Math.sign(z) * -0.4 - y, 0.12);
        const turn = Math.atan2(x, z + 0.1);
        // Adds up to 0.07 where the sine nears zero, which presses narrow creases into the cloth
        // about 0.49 apart in height. The turn term slants them across the front.
        return d + 0.07 * (1 - Math.sqrt(Math.abs(Math.sin((y + 0.34 * Math.sin(turn)) * 6.4))));
      };
      m.body(cloth, [-1.6, 0, -1.6], [1.6, 1.8, 1.4], fine, outfit.hat ?? outfit.main, { shade: 0.3 });
      m.at(0, 0.92, 1.07, { pitch: -12 }, () => {
        m.ball(0, 0, 0, [0.24, 0.28, 0.1], outfit.metal);
        m.ball(0, 0, 0.07, [0.15, 0.19, 0.09], outfit.gem, { glow: 0.3, rough: 0.15 });
      });
      // The centre drifts to +x and backwards as y grows, so the feather bends: at y = 2 it is
      // shifted by about 0.08 and lies at z = 0.85.
      const feather = (x, y, z) =>
        Math.max(egg(x - 0.22 * (y - 1.4) ** 2, y, z, 0, 1.62, 1.05 - 0.2 * (y - 1), 0.17, 0.62, 0.05), -9);
      m.body(feather, [-0.4, 0.9, 0.5], [0.7, 2.3, 1.4], fine * 0.8, P.white, { shade: 0.1 });
    },
  },

  /** A headscarf with a cross in a white disc, knotted behind. */
  kerchief: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => {
        let d = common(skull(x, y, z, 1.17, w), 0.56 * z + 0.1 - y, 0.06);
        for (const side of [-1, 1])
          d = melt(d, limb(x, y, z, [0, -0.1, -1.12], [side * 0.5, -0.75, -1.35], 0.14, 0.2), 0.08);
        return d + 0.02 * Math.sin(y * 7 + Math.abs(x) * 5);
      };
      // The cloth swollen by 0.03, kept within 0.07 of a plane that lies 0.07 above the cloth's
      // own cut, so the band starts right at the edge. The last term ends it before the knot.
      const hem = (x, y, z) => Math.max(cloth(x, y, z) - 0.03, Math.abs(0.56 * z + 0.17 - y) - 0.07, -0.6 - z);
      m.body(cloth, [-1.4, -1.2, -1.8], [1.4, 1.5, 1.4], fine, outfit.hat ?? P.white, { shade: 0.2 });
      m.body(hem, [-1.4, -0.8, -0.8], [1.4, 1.5, 1.4], fine * 0.9, outfit.trim, { shade: 0.05 });
      m.at(0, 0.98, 0.94, { pitch: -34 }, () => {
        m.box(0, -0.09, 0, 0.52, 0.18, 0.1, outfit.badge ?? P.coral, { bevel: 0.04 });
        m.box(0, -0.26, 0, 0.18, 0.52, 0.1, outfit.badge ?? P.coral, { bevel: 0.04 });
      });
    },
  },

  /** A scout's soft cap with a feather. */
  feathered: {
    presses: 'flat',
    draw(m, { w, fine, outfit }) {
      const cloth = (x, y, z) => {
        const d = melt(
          common(egg(x, y, z, 0, 0.72, -0.05, 1.14 * w, 0.62, 1.12), 0.42 - y, 0.06),
          limb(x, y, z, [0, 0.95, 0.5], [0, 0.62, 1.55], 0.3, 0.05),
          0.2,
        );
        return melt(d, egg(x, y, z, 0, 0.5, -0.1, 1.3 * w, 0.12, 1.2), 0.08);
      };
      m.body(cloth, [-1.5, 0.2, -1.5], [1.5, 1.6, 1.8], fine, outfit.hat, { shade: 0.3 });
      // Without max the square root would give NaN in front of z = 0.4. Behind that the feather
      // arches up, its middle at 0.7 for z = 0.4 and about 1.22 for z = -0.5.
      const plume = (x, y, z) =>
        egg(x, y - 0.55 * Math.sqrt(Math.max(0, -z + 0.4)), z, 1.1 * w, 0.7, -0.5, 0.07, 0.22, 0.95);
      m.body(plume, [0.7, 0.3, -1.6], [1.5, 2, 0.7], fine, outfit.trim, { shade: 0.1 });
      m.ball(1.12 * w, 0.74, 0.32, 0.13, outfit.metal);
    },
  },

  /** A knitted cap with a bobble. */
  beanie: {
    presses: 'helmet',
    draw(m, { w, fine, outfit }) {
      // The absolute sine touches zero 28 times round the head, which leaves 28 ridges with
      // hollows of up to 0.025 between them.
      const wool = (x, y, z) =>
        common(skull(x, y, z, 1.19, w), 0.42 + 0.06 * z - y, 0.06) + 0.025 * Math.abs(Math.sin(Math.atan2(x, z) * 14));
      m.body(wool, [-1.4, 0.2, -1.4], [1.4, 1.6, 1.4], fine, outfit.hat, { shade: 0.25, rough: 0.95 });
      m.drum(0, 0.36, -0.05, 1.16 * w, 0.3, outfit.trim, { sides: 32, bevel: 0.1 });
      m.ball(0, 1.5, -0.1, 0.32, outfit.trim, { sides: 12 });
    },
  },

  /** A workman's flat cap. */
  flatCap: {
    presses: 'flat',
    draw: (m, { w, fine, outfit }) =>
      m.at(0, 0, 0, { pitch: 6, roll: 5 }, () => {
        // Crown and peak are cut separately, at 0.5 and 0.4, before they melt together, so the
        // peak hangs lower than the edge of the cap.
        const cloth = (x, y, z) => {
          const top = common(egg(x, y, z, 0, 0.66, 0.05, 1.22 * w, 0.6, 1.26), 0.5 - y, 0.08);
          return melt(top, common(egg(x, y, z, 0, 0.5, 0.85, 0.86, 0.14, 0.72), 0.4 - y, 0.03), 0.08);
        };
        m.body(cloth, [-1.4, 0.3, -1.4], [1.4, 1.4, 1.8], fine, outfit.hat, { shade: 0.25, rough: 0.9 });
        m.ball(0, 1.26, 0.05, 0.1, outfit.hat, { sides: 10 });
      }),
  },

  /** A cook's tall hat. */
  chef: {
    presses: 'flat',
    draw: (m, { w, fine }) =>
      m.at(0, 0.08, 0, { roll: -7 }, () => {
        m.drum(0, 0.4, -0.05, 1.05 * w, 0.55, P.white, { top: 0.98 * w, sides: 32 });
        // The puff reaches down to about 0.7, well into the drum that ends at 0.95, so no gap
        // opens between them.
        const puff = (x, y, z) => {
          const turn = Math.atan2(x, z);
          return egg(x, y, z, 0, 1.25, -0.05, 1.24 * w, 0.55, 1.22) + 0.06 * Math.abs(Math.sin(turn * 5));
        };
        m.body(puff, [-1.5, 0.6, -1.5], [1.5, 2, 1.5], fine, P.white, { shade: 0.2 });
      }),
  },

  band: { draw: (m, { w, outfit }) => circlet(m, w * 1.07, 0.42, 0.62, outfit.trim) },

  /** A runner's headband, its ends flying behind. */
  tiedBand: {
    draw(m, { w, fine, outfit }) {
      strap(m, w, 1.1, 0.58, fine, outfit.trim, 0.12);
      // A plain minimum instead of melt keeps the two ends apart as separate strips; both stream
      // towards +x.
      const ends = (x, y, z) =>
        Math.min(
          limb(x, y, z, [0.5, 0.35, -1.05], [1.45, 0.62, -1.2], 0.1, 0.14),
          limb(x, y, z, [0.5, 0.3, -1.05], [1.35, 0.08, -1.15], 0.09, 0.13),
        );
      m.body(ends, [0, -0.3, -1.6], [2.1, 1, -0.7], fine, outfit.trim);
    },
  },
};
