/** The head of a hero: skull and features, hair, beard, and what is worn on it. */
import { common, egg, limb, melt } from '../../studio/fields.js';
import { P } from '../../studio/palette.js';
import { FACE_AREA, paintFace } from './face.js';
import { BEARDS, HAIR, skull } from './hair.js';

/** The bare head: nose, brow, cheeks, jaw and ears are sculpted, so that the light finds them. */
function headField({ width: w = 1, jaw = 0.62, chin = 0, nose = 1, neck = 0.42 }) {
  return (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 0.15, -0.05, 0.95 * w, 1, 1);
    d = melt(d, egg(side, y, z, jaw * 0.28, -0.5 - chin * 0.5, 0.17, jaw * w, 0.56 + chin, 0.7), 0.4);
    d = melt(d, egg(side, y, z, 0.46 * w, -0.26, 0.56, 0.3, 0.26, 0.26), 0.25);
    d = common(d, -egg(side, y, z, 0.4 * w, 0, 1.17, 0.27, 0.17, 0.2), 0.22);
    d = melt(d, egg(side, y, z, 0.25, 0.25, 0.83, 0.36, 0.09, 0.13), 0.18);
    d = melt(d, limb(x, y, z, [0, 0.08, 0.9], [0, -0.24, 1.04], 0.07 * nose, 0.125 * nose), 0.12);
    d = melt(d, egg(side, y, z, 0.1 * nose, -0.28, 0.97, 0.08 * nose, 0.07 * nose, 0.08), 0.06);
    d = melt(d, egg(x, y, z, 0, -0.7 - chin * 0.4, 0.78, 0.24, 0.1, 0.12), 0.16);
    const ear = common(
      egg(side, y, z, 0.99 * w, -0.06, -0.08, 0.11, 0.25, 0.17),
      -egg(side, y, z, 1.09 * w, -0.05, -0.03, 0.06, 0.14, 0.09),
      0.05,
    );
    d = melt(d, ear, 0.08);
    return melt(d, limb(x, y, z, [0, -0.8, -0.15], [0, -1.75, -0.2], neck, neck * 1.12), 0.22);
  };
}

/** Draws the head round the origin; `fine` is the mesh step for soft parts. */
export function drawHead(m, hero, fine) {
  const { head, hair, beard, skin, gear = [], outfit } = hero;
  const w = head.width ?? 1;
  const wears = (thing) => gear.includes(thing);
  m.paintedBody(headField(head), [-1.25, -1.7, -1.2], [1.25, 1.3, 1.3], fine * 0.9, skin, paintFace(hero), FACE_AREA);

  const style = HAIR[hair.style];
  if (style) {
    /* A hat presses the hair down, a hood keeps it away from its opening. */
    const worn = (x, y, z) => {
      const d = style(x, y, z, w);
      if (wears('cap') || wears('hat')) return common(d, y - 0.5, 0.04);
      if (wears('helmet') || wears('aviator')) return common(d, y > 0.1 ? skull(x, y, z, 1.08, w) : -1, 0.02);
      return wears('hood') ? common(d, egg(x, y, z, 0, 0, 0.9, 0.82 * w, 1, 1.3), 0.05) : d;
    };
    const tint = (x, y, z, nx, ny) => 0.9 + 0.22 * Math.max(0, ny);
    m.body(worn, [-1.8, -2.6, -1.8], [1.8, 1.9, 1.35], fine, hair.colour, { shade: 0.25, rough: 0.55, tint });
  }
  if (beard) {
    const field = (x, y, z) => BEARDS[beard.style](x, y, z, w);
    m.body(field, [-1.15, -2.1, -0.3], [1.15, 0.2, 1.4], fine * 0.9, beard.colour ?? hair.colour, {
      shade: 0.2,
      rough: 0.6,
    });
  }
  for (const thing of gear) GEAR[thing](m, { w, fine, outfit, wears, options: hero });
}

/** A band of a shell round the skull, for straps. */
const strap = (m, w, size, y, fine, paint) =>
  m.body(
    (x, py, z) => common(skull(x, py, z, size, w), Math.abs(py - y + 0.08 - 0.1 * z) - 0.08, 0.03),
    [-1.5, -0.2, -1.7],
    [1.5, 1.4, 1.4],
    fine,
    paint,
    { shade: 0 },
  );

/** Everything that can be worn on a head; add new things here. */
const GEAR = {
  goggles(m, { w, fine, outfit, wears }) {
    const high = wears('hood') ? 0.86 : 0.64;
    const out = wears('hood') ? 1.02 : 1.06;
    strap(m, w, wears('hood') ? 1.3 : 1.19, high, fine, '#4a342c');
    for (const side of [-1, 1])
      m.at(side * 0.36, high, out, { turn: side * 17, pitch: 77 }, () => {
        m.drum(0, -0.06, 0, 0.33, 0.22, outfit.metal, { top: 0.31, sides: 20, bevel: 0.05 });
        m.drum(0, 0.12, 0, 0.235, 0.06, '#43c7d4', { sides: 20, rough: 0.12, glow: 0.25, shade: 0.5 });
        m.ball(-0.08, 0.17, -0.08, [0.06, 0.02, 0.04], P.white, { sides: 9, glow: 0.5 });
      });
    m.box(0, high - 0.04, out + 0.08, 0.16, 0.09, 0.1, outfit.metal, { bevel: 0.03 });
  },

  glasses(m, { w, outfit }) {
    for (const side of [-1, 1]) {
      m.at(side * 0.38, 0, 1.14, { turn: side * 7 }, () =>
        m.ring(0, 0, 0, 0.31, 0.038, outfit.metal, { upright: true }),
      );
      m.beam([side * 0.69, 0.04, 1.08], [side * 1.02 * w, 0.04, 0.05], 0.03, outfit.metal);
    }
    m.beam([0.09, 0.03, 1.17], [-0.09, 0.03, 1.17], 0.03, outfit.metal);
  },

  eyepatch(m, { w, fine }) {
    strap(m, w, 1.06, 0.1, fine, P.dark);
    m.at(-0.4, -0.02, 1.04, { turn: -14 }, () =>
      m.plate(
        [
          [-0.28, 0.2],
          [0.28, 0.2],
          [0.2, -0.2],
          [0, -0.28],
          [-0.2, -0.2],
        ],
        0.08,
        P.dark,
      ),
    );
  },

  hood(m, { w, fine, outfit }) {
    const opening = (x, y, z, size = 1) => egg(x, y, z, 0, 0, 0.9, 0.84 * w * size, 1.02 * size, 1.15);
    const cloth = (x, y, z) => {
      let d = egg(x, y, z, 0, 0.12, -0.16, 1.24 * w, 1.28, 1.26);
      d = melt(d, limb(x, y, z, [0, 0.95, -0.5], [0, 1.15, -1.15], 0.4, 0.1), 0.3);
      d = melt(d, egg(x, y, z, 0, -1.15, -0.15, 1.25, 0.42, 0.95), 0.3);
      return common(common(d, -opening(x, y, z), 0.1), -skull(x, y, z, 1.09, w), 0.05);
    };
    const hem = (x, y, z) =>
      common(cloth(x, y, z) - 0.035, Math.max(Math.abs(opening(x, y, z)) - 0.08, 0.05 - z), 0.03);
    m.body(cloth, [-1.5, -1.8, -1.6], [1.5, 1.6, 1.2], fine, outfit.main, { shade: 0.3 });
    m.body(hem, [-1.5, -1.8, -0.2], [1.5, 1.6, 1.4], fine, outfit.trim, { shade: 0.1 });
  },

  /** An officer's cap with a badge. */
  cap(m, { w, fine, outfit }) {
    m.at(0, 0.1, 0, () => {
      const crown = (x, y, z) => common(egg(x, y, z, 0, 0.95, -0.08, 1.16 * w, 0.48, 1.16), 0.62 - y, 0.06);
      const peak = (x, y, z) =>
        common(
          Math.abs(y - 0.47 + 0.25 * (z - 0.9) + x * x * 0.16) - 0.045,
          Math.max(Math.hypot(x / 0.86, (z - 0.78) / 0.66) - 1, 0.72 - z),
          0.03,
        );
      m.body(crown, [-1.4, 0.3, -1.5], [1.4, 1.7, 1.3], fine, outfit.main, { shade: 0.25 });
      m.lathe(
        0,
        0.48,
        -0.06,
        [
          [1.02 * w, 0],
          [1.07 * w, 0.04],
          [1.07 * w, 0.24],
          [1.02 * w, 0.28],
        ],
        outfit.second,
        { sides: 32 },
      );
      m.ring(0, 0.75, -0.06, 1.07 * w, 0.04, outfit.metal);
      m.body(peak, [-1.1, -0.1, 0.6], [1.1, 0.8, 1.6], fine * 0.8, outfit.second, { rough: 0.25 });
      m.at(0, 0.86, 1.06, { pitch: -7 }, () => {
        m.plate(
          [
            [0, 0.2],
            [0.17, 0.04],
            [0.1, -0.18],
            [-0.1, -0.18],
            [-0.17, 0.04],
          ],
          0.08,
          outfit.metal,
          { bevel: 0.02 },
        );
        m.ball(0, 0, 0.06, 0.06, outfit.gem ?? P.wonder);
      });
    });
  },

  /** A wide-brimmed hat. */
  hat(m, { w, fine, outfit }) {
    const brim = (x, y, z) =>
      Math.max(Math.hypot(x / w, z + 0.05) - 1.75, Math.abs(y - 0.55 - 0.1 * x * x + 0.05 * z) - 0.05) * 0.7;
    m.body(brim, [-2, 0.2, -2], [2, 1.2, 2], fine, outfit.hat ?? outfit.main, { shade: 0.15 });
    m.lathe(
      0,
      0.52,
      -0.05,
      [
        [1.05 * w, 0],
        [1, 0.3],
        [0.82, 0.8],
        [0.6, 0.92],
        [0, 0.86],
      ],
      outfit.hat ?? outfit.main,
      { sides: 28, smooth: true },
    );
    m.lathe(
      0,
      0.56,
      -0.05,
      [
        [1.08 * w, 0],
        [1.04, 0.2],
        [0.98, 0.2],
      ],
      outfit.trim,
      { sides: 28 },
    );
  },

  aviator(m, { w, fine, outfit }) {
    const leather = (x, y, z) => {
      const side = Math.abs(x);
      let d = common(skull(x, y, z, 1.13, w), 0.5 * z - y, 0.06);
      d = melt(d, egg(side, y, z, w, -0.2, -0.02, 0.17, 0.42, 0.32), 0.12);
      return melt(d, limb(side, y, z, [w, -0.45, 0.05], [0.62, -0.95, 0.45], 0.1, 0.07), 0.08);
    };
    const tint = (x, y) => (Math.abs(x) < 0.05 && y > 0.3 ? 0.6 : 1);
    m.body(leather, [-1.4, -1.2, -1.3], [1.4, 1.5, 1.3], fine, outfit.hat ?? '#7a4a30', {
      shade: 0.25,
      rough: 0.55,
      tint,
    });
    for (const side of [-1, 1])
      m.at(side * 1.13 * w, -0.15, -0.02, { roll: -side * 90 }, () =>
        m.drum(0, 0, 0, 0.22, 0.08, outfit.metal, { top: 0.2 }),
      );
  },

  crown(m, { w, outfit }) {
    m.lathe(
      0,
      0.5,
      -0.05,
      [
        [1.04 * w, 0],
        [1.1 * w, 0.03],
        [1.1 * w, 0.15],
        [1.04 * w, 0.18],
      ],
      outfit.metal,
      { sides: 32 },
    );
    for (let i = -3; i <= 3; i++)
      m.at(0, 0.62, -0.05, { turn: i * 24 }, () =>
        m.at(0, 0, 1.07 * w, { pitch: -7 }, () =>
          m.crystal(0, 0, 0, 0.13 - 0.012 * Math.abs(i), 0.95 - 0.2 * Math.abs(i), outfit.gem, { sides: 5, glow: 0.4 }),
        ),
      );
  },

  horns(m, { fine, outfit }) {
    const points = Array.from({ length: 8 }, (_, i) => {
      const t = i / 7;
      return [0.72 + 0.78 * Math.sin(t * 1.9), 0.62 + 1.15 * t * t + 0.12 * t, 0.05 + 0.1 * t, 0.25 * (1 - t) + 0.03];
    });
    const horn = (x, y, z) => {
      let d = 9;
      for (let i = 0; i < 7; i++)
        d = melt(d, limb(Math.abs(x), y, z, points[i], points[i + 1], points[i][3], points[i + 1][3]), 0.06);
      return d + Math.sin((Math.abs(x) + y) * 16) * 0.012;
    };
    const tint = (x, y) => (y > 1.25 ? '#8a6a4a' : y > 1 ? '#c9ad84' : '#efe2c4');
    m.body(horn, [-1.8, 0.2, -0.4], [1.8, 2.1, 0.6], fine, '#efe2c4', { tint });
    for (const side of [-1, 1])
      m.at(side, 0.72, 0.05, { roll: side * 66 }, () => m.ring(0, 0, 0, 0.25, 0.055, outfit.metal));
  },

  helmet(m, { w, fine, outfit }) {
    const shell = (x, y, z) =>
      melt(
        common(skull(x, y, z, 1.15, w), 0.52 * z - 0.02 - y, 0.05),
        limb(x, y, z, [0, 0.78, 1], [0, 0.1, 1.2], 0.1, 0.06),
        0.05,
      );
    const crest = (x, y, z) =>
      common(Math.abs(x) - 0.09, common(egg(x, y, z, 0, 0.25, -0.1, 1.1, 1.22, 1.28), -0.3 - y, 0.05), 0.05);
    m.body(shell, [-1.4, -1, -1.4], [1.4, 1.5, 1.4], fine, outfit.plate ?? outfit.main, {
      metal: 0.45,
      rough: 0.3,
      shade: 0.25,
    });
    m.body(crest, [-0.3, -0.6, -1.6], [0.3, 1.7, 1.4], fine * 0.9, outfit.metal);
  },

  band(m, { w, outfit }) {
    m.lathe(
      0,
      0.42,
      -0.05,
      [
        [1.02 * w, 0],
        [1.07 * w, 0.03],
        [1.05 * w, 0.17],
        [w, 0.2],
      ],
      outfit.trim,
      { sides: 32 },
    );
  },

  headphones(m, { w, outfit }) {
    m.at(0, 0.1, -0.05, () => m.ring(0, 0, 0, 1.14 * w, 0.07, outfit.metal, { upright: true, arc: 180 }));
    for (const side of [-1, 1])
      m.at(side * 1.06 * w, -0.05, -0.05, { roll: -side * 90 }, () => {
        m.drum(0, 0, 0, 0.3, 0.2, outfit.second, { bevel: 0.06, sides: 20 });
        m.drum(0, 0.19, 0, 0.17, 0.04, outfit.gem ?? P.wonder);
      });
  },

  earrings(m, { w, outfit }) {
    for (const side of [-1, 1])
      m.at(side * 1.03 * w, -0.4, -0.02, { turn: 69 }, () =>
        m.ring(0, 0, 0, 0.1, 0.03, outfit.metal, { upright: true }),
      );
  },

  flower(m, { w }) {
    m.at(0.85 * w, 0.62, 0.62, { turn: 50, pitch: 70 }, () => {
      m.around(0, 0, 0, 5, () => m.ball(0, 0, 0.14, [0.1, 0.04, 0.12], P.coral, { sides: 10 }));
      m.ball(0, 0.04, 0, 0.08, P.gold);
    });
  },
};
