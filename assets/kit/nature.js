/** Trees, bushes, flowers. */
import { P, tone } from '../studio/palette.js';

/**
 * The seed sets both the turn and the shape of each lump, so trees given the same seed look alike;
 * its offsets 5, 7 and 6 give the smaller lumps different seeds.
 */
export function tree(m, x, y, z, scale = 1, paint = P.leaf, seed = 1) {
  m.at(x, y, z, { turn: seed * 73, scale }, () => {
    m.drum(0, 0, 0, 0.08, 0.45, P.darkWood, { top: 0.05, sides: 7 });
    m.rock(0, 0.62, 0, [0.34, 0.32, 0.34], paint, seed, { shade: 0.4, jagged: 0.2 });
    m.rock(0.17, 0.5, 0.12, [0.2, 0.18, 0.2], tone(paint, 1.08), seed + 5, { shade: 0.3, jagged: 0.2 });
    m.rock(-0.16, 0.56, 0.14, [0.18, 0.16, 0.18], tone(paint, 0.95), seed + 7, { shade: 0.3, jagged: 0.2 });
    m.rock(-0.08, 0.84, 0.04, [0.2, 0.17, 0.2], tone(paint, 1.15), seed + 6, { shade: 0.3, jagged: 0.2 });
  });
}

/**
 * Without a seed, the turn comes from the place: x = 1, z = 2 gives 514 degrees, so moving a pine
 * also turns it.
 */
export function pine(m, x, y, z, scale = 1, paint = P.pine) {
  m.at(x, y, z, { turn: x * 400 + z * 57, scale }, () => {
    m.drum(0, 0, 0, 0.08, 0.4, P.darkWood, { top: 0.05, sides: 6 });
    // Each cone starts below the tip of the one beneath, 0.52 against 0.25 + 0.55 = 0.8, which
    // leaves no gaps.
    for (const [h, r, tall, light] of [
      [0.25, 0.36, 0.55, 0.9],
      [0.52, 0.29, 0.48, 1],
      [0.8, 0.2, 0.42, 1.12],
    ])
      m.cone(0, h, 0, r, tall, tone(paint, light), { sides: 7, shade: 0.35 });
  });
}

export function palm(m, x, y, z, scale = 1, paint = P.leaf) {
  m.at(x, y, z, { turn: x * 300, scale }, () => {
    m.beam([0, 0, 0], [0.08, 0.45, 0], 0.06, P.wood, { end: 0.05 });
    // Starts where the lower piece ends, and its own end carries the crown: change these points
    // together.
    m.beam([0.08, 0.45, 0], [0.2, 0.9, 0], 0.05, P.wood, { end: 0.04 });
    m.at(0.2, 0.9, 0, () =>
      m.around(0, 0, 0, 7, (i) => {
        const leaf = tone(paint, 0.9 + (i % 3) * 0.1);
        m.at(0, 0, 0, { pitch: -12 }, () => m.box(0, 0, 0.17, 0.1, 0.03, 0.34, leaf, { bevel: 0.01 }));
        // The inner half, 0.34 long and tilted 12 degrees, ends about 0.07 up and 0.33 out; the
        // outer half bends down from there.
        m.at(0, 0.07, 0.32, { pitch: 38 }, () => m.box(0, 0, 0.14, 0.08, 0.025, 0.3, leaf, { bevel: 0.01 }));
      }),
    );
    for (const side of [-1, 1]) m.ball(0.2 + side * 0.05, 0.86, 0.05, 0.05, P.darkWood, { sides: 9 });
  });
}

export function bush(m, x, y, z, r = 0.2, paint = P.lightLeaf, seed = 1) {
  m.rock(x, y + r * 0.6, z, [r, r * 0.85, r], paint, seed, { shade: 0.35, jagged: 0.2 });
  m.rock(x + r * 0.7, y + r * 0.4, z + r * 0.4, [r * 0.6, r * 0.5, r * 0.6], tone(paint, 1.1), seed + 1, {
    shade: 0.3,
    jagged: 0.2,
  });
}

/** A low box of flowers. */
export function flowers(m, x, y, z, w = 0.5, turn = 0, paints = ['#ffd36a', P.coral, P.white]) {
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0, 0, w, 0.12, 0.2, P.wood, { bevel: 0.02 });
    const count = Math.round(w / 0.11);
    for (let i = 0; i < count; i++) {
      // Middles of equal slots: w = 0.5 gives 5 flowers, from -0.2 to 0.2 in steps of 0.1.
      const u = ((i + 0.5) / count - 0.5) * w;
      m.ball(u, 0.13, 0, 0.07, P.leaf, { sides: 8 });
      m.ball(u + 0.01, 0.2, i % 2 ? 0.04 : -0.03, 0.045, paints[i % paints.length], { sides: 9 });
    }
  });
}
