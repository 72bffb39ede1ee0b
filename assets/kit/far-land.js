/** Plants and finds of a land seen from far above: a dozen pixels high, with few faces and clear colours. */
import { P, tone } from '../studio/palette.js';

const bare = { sides: 5, bevel: 0, shade: 0.35 };

/**
 * The upper cone starts at 0.46, inside the lower one that ends at 0.7, so no gap shows. Snow
 * replaces the paint of the upper cone only.
 */
export function pine(m, paint, snowy) {
  m.cone(0, 0.08, 0, 0.34, 0.62, paint, bare);
  m.cone(0, 0.46, 0, 0.25, 0.6, snowy ? '#eaf1fa' : tone(paint, 1.16), bare);
}

/**
 * The second, lighter heap takes `seed + 3` so that it is not a smaller copy of the first; `seed`
 * must be a number.
 */
export function roundTree(m, paint, seed) {
  m.rock(0, 0.42, 0, [0.36, 0.4, 0.36], paint, seed, { lumps: 0, shade: 0.45, jagged: 0.12 });
  m.rock(0.08, 0.66, 0.04, [0.24, 0.24, 0.24], tone(paint, 1.16), seed + 3, { lumps: 0, shade: 0.3, jagged: 0.1 });
}

export function palmTree(m) {
  m.beam([0, 0, 0], [0.14, 0.72, 0], 0.05, P.wood, { sides: 4 });
  // Five fronds at 72 degrees close the circle round the trunk's tip. As five is odd, the first
  // and last are neighbours of the same light green.
  for (let i = 0; i < 5; i++)
    m.at(0.14, 0.72, 0, { turn: i * 72, pitch: 18 }, () =>
      m.box(0, -0.02, 0.22, 0.13, 0.05, 0.44, i % 2 ? P.leaf : P.lightLeaf, { bevel: 0 }),
    );
}

export function cactus(m) {
  m.drum(0, 0, 0, 0.09, 0.62, '#5f9a58', { sides: 6 });
  m.beam([0, 0.28, 0], [0.2, 0.3, 0], 0.055, '#5f9a58', { sides: 4 });
  // The raised part of the arm starts where the beam ends and has its thickness, 0.055, so the
  // elbow looks whole.
  m.drum(0.2, 0.28, 0, 0.055, 0.24, '#6aa85e', { sides: 5 });
}

/** Dry bushes and dead trees where the desert keeps a little water, and what travellers left there. */
export const DESERT = {
  // `i` only chooses paint and shape: every third bush takes the greener paint. The remainders 20
  // and 17 share no factor, so a pair of seeds returns only after 340 bushes.
  bush(m, i) {
    m.rock(0, 0.12, 0, [0.26, 0.2, 0.24], i % 3 ? '#b3a04a' : '#8f9a4a', i % 20, { lumps: 0, shade: 0.4 });
    m.rock(0.24, 0.07, 0.12, [0.15, 0.12, 0.15], '#c4ac58', i % 17, { lumps: 0, shade: 0.3 });
  },
  dead(m) {
    m.beam([0, 0, 0], [0.05, 0.62, 0], 0.07, '#8a6a4c', { end: 0.04, sides: 5 });
    // Both branches start inside the trunk, which leans to x 0.05; straightening it would leave
    // them off its middle.
    m.beam([0.03, 0.34, 0], [0.34, 0.7, 0.05], 0.04, '#8a6a4c', { end: 0.015, sides: 5 });
    m.beam([0.05, 0.5, 0], [-0.22, 0.84, -0.04], 0.035, '#8a6a4c', { end: 0.012, sides: 5 });
  },
  // Each rock is sunk by a quarter of its height: r = 0.42 puts the centre at 0.17 and the bottom
  // at -0.17. All three share one seed, from 1 to 20.
  boulders(m, i) {
    for (const [x, z, r] of [
      [0, 0, 0.42],
      [0.46, 0.2, 0.27],
      [-0.32, 0.32, 0.2],
    ])
      m.rock(x, r * 0.4, z, [r, r * 0.8, r * 0.9], i % 2 ? '#c07a4c' : '#a8623e', (i % 20) + 1, {
        lumps: 0,
        shade: 0.4,
      });
  },
  arch(m) {
    for (const side of [-1, 1])
      m.rock(side * 0.66, 0.36, 0, [0.3, 0.62, 0.32], '#c2703f', 6 + side, { lumps: 0, shade: 0.4 });
    // The lintel reaches down to about 0.74 while the pillars rise to 0.98, so they overlap and
    // the arch has no gaps.
    m.rock(0, 1, 0, [0.92, 0.26, 0.34], '#d28a52', 12, { lumps: 0, shade: 0.3 });
  },
  columns(m) {
    for (const [x, z, high] of [
      [-0.5, 0, 0.95],
      [0, 0.1, 0.6],
      [0.5, 0, 0.8],
      [0.1, -0.55, 0.4],
    ]) {
      m.drum(x, 0, z, 0.13, high, '#ead7ae', { sides: 8 });
      m.box(x, 0, z, 0.36, 0.08, 0.36, '#d9c08c', { bevel: 0.02 });
    }
    // A fallen column, lying outside the standing ones.
    m.beam([0.6, 0.1, 0.5], [1.1, 0.1, 0.72], 0.12, '#ead7ae', { sides: 8 });
  },
  camp(m) {
    // A tent of six sides looks the same every 60 degrees, so these turns act as 20, 30 and 10 and
    // no two tents stand alike.
    for (const [x, z, turn, paint] of [
      [-0.5, 0, 20, P.coral],
      [0.46, -0.2, -30, P.canvas],
      [0.1, 0.62, 70, P.teal],
    ])
      m.at(x, 0, z, { turn }, () =>
        m.lathe(
          0,
          0,
          0,
          [
            [0.4, 0],
            [0.33, 0.14],
            [0, 0.52],
          ],
          paint,
          { sides: 6, shade: 0.3 },
        ),
      );
    m.ball(0, 0.06, 0.1, 0.09, P.fire, { sides: 8 });
  },
};
/** Small things to find when one looks closely. */
export const FINDS = {
  boat(m) {
    m.ball(0, 0.05, 0, [0.5, 0.2, 0.2], P.darkWood, { sides: 10 });
    m.drum(0, 0.1, 0, 0.035, 1, P.darkWood, { sides: 4, bevel: 0 });
    // The sail starts at the mast and ends at 0.3 + 0.78 = 1.08, just under the mast's top at 1.1.
    m.at(0.06, 0.3, 0, { turn: 20 }, () =>
      m.plate(
        [
          [0, 0],
          [0.46, 0.06],
          [0, 0.78],
        ],
        0.05,
        P.white,
        { bevel: 0 },
      ),
    );
    // Foam on the water line, y = 0; the arc leaves a third of the circle open.
    m.ring(-0.1, 0, 0, 0.56, 0.035, '#dff8f2', { sides: 12, arc: 240 });
  },
  ship(m) {
    m.at(0, 0, 0, { scale: 1.3 }, () => {
      m.ball(0, 0.1, 0, [0.8, 0.3, 0.27], P.darkWood, { sides: 14 });
      m.box(0, 0.24, 0, 1.15, 0.1, 0.4, P.plank, { bevel: 0.04 });
      m.box(-0.55, 0.3, 0, 0.32, 0.2, 0.36, P.coral, { bevel: 0.04 });
      for (const [x, high, sail] of [
        [0.36, 1.05, 0.5],
        [-0.14, 1.3, 0.62],
      ]) {
        m.drum(x, 0.2, 0, 0.035, high, P.darkWood, { sides: 5, bevel: 0 });
        // The group starts at the mast's foot, so sail heights are shares of `high`. For 1.3 the
        // lower sail spans about 0.43 to 1.06 and the upper 1.02 to 1.41, below the mast's top at
        // 1.5.
        m.at(x + 0.05, 0.2, 0, { turn: 62 }, () => {
          m.ball(0, high * 0.42, 0, [sail * 0.62, high * 0.24, 0.1], P.white, { sides: 12 });
          m.ball(0, high * 0.78, 0, [sail * 0.44, high * 0.15, 0.08], P.teal, { sides: 12 });
        });
      }
      m.ring(-0.1, 0, 0, 0.86, 0.04, '#dff8f2', { sides: 16, arc: 250 });
    });
  },
  berg(m) {
    m.rock(0, 0.05, 0, [0.95, 0.5, 0.7], '#d6ecfb', 5, { lumps: 0, shade: 0.4 });
    m.rock(0.25, 0.42, -0.1, [0.5, 0.7, 0.45], '#f1f8ff', 9, { lumps: 0, shade: 0.35 });
    for (const [x, z, r] of [
      [1.3, 0.5, 0.4],
      [-1.25, 0.75, 0.52],
      [-0.9, -0.95, 0.34],
      [0.7, 1.25, 0.28],
    ])
      m.drum(x, -0.04, z, r, 0.1, '#eaf5ff', { sides: 6 });
  },
  whale(m) {
    m.ball(0, -0.05, 0, [0.85, 0.36, 0.4], '#3c6292', { sides: 16 });
    m.beam([-0.7, 0, 0], [-1.15, 0.4, 0], 0.13, '#3c6292', { end: 0.07 });
    for (const side of [-1, 1]) m.ball(-1.24, 0.48, side * 0.2, [0.13, 0.06, 0.24], '#4a74a8', { sides: 10 });
    // Three jets leave one point just inside the back and, unlike the tail, widen towards their
    // ends.
    for (const [x, z] of [
      [0.2, 0],
      [0.3, 0.08],
      [0.28, -0.08],
    ])
      m.beam([0.25, 0.28, 0], [x, 0.85, z], 0.03, '#e8fbff', { end: 0.08 });
    m.ring(-0.2, 0, 0, 0.9, 0.022, '#bff2ee', { sides: 18, arc: 250 });
  },
  serpent(m) {
    // Half rings make the humps. Their centres lie slightly below the water, so the open ends stay
    // hidden.
    for (const [x, r] of [
      [-0.95, 0.3],
      [-0.2, 0.42],
    ])
      m.at(x, -0.02, 0, () => m.ring(0, 0, 0, r, 0.14, '#2f9c7c', { upright: true, arc: 180, sides: 16 }));
    m.beam([0.62, -0.05, 0], [0.72, 0.75, 0], 0.15, '#2f9c7c', { end: 0.12 });
    m.ball(0.86, 0.84, 0, [0.27, 0.16, 0.17], '#38ad8a', { sides: 12 });
    for (const side of [-1, 1]) m.ball(0.9, 0.95, side * 0.1, 0.05, P.amber, { sides: 8 });
    // Ripples where the body breaks the surface: at the humps' ends, x ± r, and at the neck. The
    // one at -0.62 serves both humps, whose ends nearly meet there.
    for (const x of [-1.25, -0.62, 0.22, 0.68]) m.ring(x, 0, 0, 0.24, 0.022, '#bff2ee', { sides: 12 });
  },
  mill(m) {
    m.drum(0, 0, 0, 0.26, 0.8, P.white, { top: 0.17, sides: 7 });
    m.cone(0, 0.8, 0, 0.24, 0.28, P.coral, { sides: 7 });
    // The hub stands clear in front of the tower, and the roll of 24 keeps the four sails from
    // forming an upright cross.
    m.at(0, 0.78, 0.26, { roll: 24 }, () => {
      for (let i = 0; i < 4; i++)
        m.at(0, 0, 0, { roll: i * 90 }, () => m.box(0.06, 0.04, 0, 0.13, 0.56, 0.03, P.cream, { bevel: 0 }));
    });
  },
  pyramid(m) {
    m.lathe(
      0,
      0,
      0,
      [
        [0.95, 0],
        [0, 0.95],
      ],
      '#d9985a',
      { sides: 4, shade: 0.34 },
    );
  },
  // Turned across the x axis, the ribs form a cage. Measuring from 1.5 makes the second and third
  // largest, 0.315, and the last smallest, 0.215, so it tapers to one end.
  ribs(m) {
    for (let i = 0; i < 5; i++)
      m.at((i - 2) * 0.24, 0, 0, { turn: 90 }, () =>
        m.ring(0, 0, 0, 0.34 - 0.05 * Math.abs(i - 1.5), 0.04, P.bone, { upright: true, arc: 180, sides: 8 }),
      );
  },
  stones(m) {
    // Heights cycle through 0.5, 0.62 and 0.74; with seven stones the first and last are both low.
    m.around(0, 0, 0, 7, (i) => m.box(0, 0, 0.62, 0.2, 0.5 + 0.12 * (i % 3), 0.14, P.stone, { bevel: 0.03 }));
  },
  ice(m) {
    // The side crystals lean away from the middle one, and all start at -0.05 so that a tilted
    // foot does not lift off the ground.
    for (const [x, h, lean] of [
      [0, 1.3, 0],
      [0.26, 0.8, -18],
      [-0.24, 0.7, 20],
    ])
      m.at(x, 0, 0, { roll: lean }, () =>
        m.crystal(0, -0.05, 0, 0.17, h, { colour: '#a4dcf4', rough: 0.2, glow: 0.15 }),
      );
  },
  light(m) {
    m.drum(0, 0, 0, 0.2, 1.1, P.white, { top: 0.13, sides: 8 });
    // The band follows the tower's taper, a hair wider at both ends: 0.175 and 0.16 against about
    // 0.1745 and 0.159. A new tower width needs a new band, or it sinks into the wall.
    m.drum(0, 0.4, 0, 0.175, 0.24, P.coral, { top: 0.16, sides: 8 });
    m.ball(0, 1.2, 0, 0.15, P.lamp, { sides: 8 });
    m.cone(0, 1.28, 0, 0.18, 0.18, P.coral, { sides: 7 });
  },
};
