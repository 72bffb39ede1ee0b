/**
 * Hair and beards as distance fields round a head of radius 1 (its face looks to +z, `w` is the head's width). Locks are
 * waves cut into the surface, never strands.
 */
import { common, egg, limb, melt } from '../../studio/fields.js';

/** The skull, `size` times as large. */
export const skull = (x, y, z, size, w = 1) => egg(x, y, z, 0, 0.17, -0.05, 0.96 * w * size, 0.99 * size, 0.99 * size);

/**
 * Returns a value from 0 to `depth` that callers add to a distance, so it can only sink the
 * surface. It is 0 where the sine is ±1 and the full `depth` where the sine is 0, and the root
 * makes those grooves narrow and sharp. A groove comes each time `angle` grows by π: `locks(x *
 * 9)` puts them about 0.35 apart.
 */
const locks = (angle, depth = 0.05) => depth * (1 - Math.sqrt(Math.abs(Math.sin(angle))));
/** A cap of hair that leaves the face free. */
const cap = (x, y, z, w, size = 1.08, slope = 0.64, line = -0.02) =>
  common(skull(x, y, z, size, w), slope * z + line - y, 0.06);
/** Joins limbs given as `[from, to, radius, end radius]`. */
function strands(x, y, z, d, list, softness = 0.1) {
  // Each limb joins what has been built so far, so `d` has to come in as a finished field, such as
  // a cap. `softness` sets how far neighbours flow together; small values keep a crease between
  // them.
  for (const [from, to, r, end] of list) d = melt(d, limb(x, y, z, from, to, r, end), softness);
  return d;
}
/** Beads of a plait along a line of points. */
function chain(x, y, z, points, r, end) {
  // A start far larger than distances near the plait, so the first limb replaces it. With fewer
  // than two points the loop does not run and 9 comes back, which means nothing is there.
  let d = 9;
  for (let i = 0; i < points.length - 1; i++) {
    // Radius at point `k`, on a straight line from `r` to `end`, so that each limb begins as thick
    // as the last one stopped. For five points from 0.3 to 0.12 it gives 0.3, 0.255, 0.21, 0.165
    // and 0.12.
    const share = (k) => r + ((end - r) * k) / (points.length - 1);
    d = melt(d, limb(x, y, z, points[i], points[i + 1], share(i), share(i + 1)), 0.05);
  }
  return d;
}

/**
 * Fields by style name; drawHead's helper looks them up by `hair.style` and draws no hair for a
 * name that is missing. Each returns a distance that is negative inside the hair. The mesh is
 * sampled only within x ±2.1, y -2.6 to 2.3 and z -1.9 to 1.4, so a new lock has to stay inside
 * that box or it is cut off.
 */
export const HAIR = {
  short: (x, y, z, w) =>
    melt(cap(x, y, z, w), egg(x, y, z, 0, 0.95, 0.25, 0.75, 0.3, 0.8), 0.12) + Math.sin(x * 18 + z * 5) * 0.015,

  /** Brushed up and to one side in a wave. */
  sweep(x, y, z, w) {
    // Takes the place of `cap`: hair stays where y is above 0.64 * z, and the line lies 0.05
    // higher beyond |x| 0.6. At z 0.8 that is 0.51 in the middle and 0.56 at the temples.
    let d = common(skull(x, y, z, 1.06, w), 0.64 * z - y + (Math.abs(x) > 0.6 ? 0.05 : 0), 0.08);
    d = melt(d, egg(x, y, z, 0.1, 0.98, 0.2, 0.85, 0.38, 0.85), 0.15);
    // The wave swells from 0.2 to 0.34 on its way across the brow, and the next limb takes it down
    // to a thin end at the other side. Both use plain `x`, as a mirrored one would give two waves.
    d = melt(d, limb(x, y, z, [-0.55, 0.72, 0.75], [0.5, 1.12, 0.78], 0.2, 0.34), 0.15);
    d = melt(d, limb(x, y, z, [0.5, 1.1, 0.75], [0.85, 0.7, 0.5], 0.3, 0.12), 0.12);
    return d + locks((x * 0.35 + z * 0.85 - y * 0.55) * 7 + Math.sin(x * 3) * 0.5, 0.075);
  },

  long(x, y, z, w) {
    // Fields measured at |x| appear on both sides from one set of numbers. Those that take `x`
    // itself are either centred or meant for one side.
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.1, 0.7);
    // The curtain of hair behind the head. The second term keeps only what lies below y 0.6, so
    // the egg does not bulge through the cap.
    d = melt(d, common(egg(x, y, z, 0, -0.8, -0.62, 1.08 * w, 1.7, 0.5), y - 0.6, 0.2), 0.3);
    d = melt(d, limb(side, y, z, [0.3, 1, 0.72], [0.92, 0.2, 0.5], 0.24, 0.2), 0.15);
    // Moves the side tresses in and out with height, one full sway in about 1.85. The egg and the
    // limb below share it, so that the tips stay attached to the tresses.
    const wave = 0.07 * Math.sin(y * 3.4);
    d = melt(d, egg(side + wave, y, z, 1.02 * w, -0.62, 0.05, 0.27, 1.25, 0.46), 0.15);
    d = melt(d, limb(side + wave, y, z, [1.04 * w, -1.3, 0.2], [1.02 * w, -2.05, 0.5], 0.26, 0.03), 0.15);
    // The angle round the head jumps by 2π behind it. Times 8 that is 16π, a whole number of
    // grooves, so no seam shows; a factor such as 8.3 would leave one.
    return d + locks(Math.atan2(x, z + 0.1) * 8 + y * 0.7, 0.07);
  },

  bob(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.09, 0.7);
    // Keeps what lies above y -0.98. The egg alone would reach down to -1.1, so this gives the bob
    // its blunt lower edge.
    d = melt(d, common(egg(side, y, z, 0.78 * w, -0.25, -0.12, 0.4, 0.85, 0.62), -0.98 - y, 0.1), 0.2);
    d = melt(d, egg(x, y, z, 0, -0.35, -0.7, 0.85 * w, 0.62, 0.42), 0.2);
    // Unmirrored on purpose of shape: the first two limbs start at one point, x -0.3, and part
    // from there to either side, and the side tips differ slightly in length.
    d = strands(x, y, z, d, [
      [[-0.3, 0.9, 0.8], [0.75, 0.34, 0.86], 0.22, 0.1],
      [[-0.3, 0.9, 0.8], [-0.85, 0.2, 0.62], 0.2, 0.12],
      [[0.9, 0, 0.4], [1.12, -0.85, 0.55], 0.24, 0.03],
      [[-0.9, 0, 0.4], [-1.1, -0.75, 0.5], 0.22, 0.03],
    ]);
    return d + locks(Math.atan2(x, z + 0.2) * 9 + y * 0.5, 0.05);
  },

  fringe(x, y, z, w) {
    // Four locks fan out from the crown over the brow. They are joined with 0.08 instead of the
    // usual 0.1, which keeps their tips apart.
    const d = strands(
      x,
      y,
      z,
      cap(x, y, z, w, 1.07),
      [
        [[-0.1, 0.95, 0.72], [-0.72, 0.3, 0.82], 0.24, 0.07],
        [[0.05, 0.98, 0.72], [-0.28, 0.4, 1], 0.2, 0.07],
        [[0.1, 0.95, 0.72], [0.42, 0.46, 0.98], 0.2, 0.07],
        [[0.2, 0.95, 0.65], [0.85, 0.26, 0.62], 0.2, 0.07],
      ],
      0.08,
    );
    return (
      melt(d, limb(Math.abs(x), y, z, [0.85, 0.2, 0.5], [0.9, -0.65, 0.45], 0.16, 0.05), 0.08) +
      locks(x * 9 + y * 2, 0.05)
    );
  },

  /** White spikes in all directions. */
  wild(x, y, z, w) {
    const side = Math.abs(x);
    // The cap has a high hairline here: at z 0.8 it lies at 0.75 * 0.8 + 0.22 = 0.82, where the
    // default gives 0.49. The spikes are given for one side and mirrored through `side`; the last
    // starts at x 0, so its two copies grow from one root.
    const d = strands(
      side,
      y,
      z,
      cap(x, y, z, w, 1.07, 0.75, 0.22),
      [
        [[0.8, 0.35, -0.1], [1.6, 0.8, -0.1], 0.32, 0.05],
        [[0.85, 0.05, -0.15], [1.66, 0.22, -0.2], 0.32, 0.05],
        [[0.85, -0.2, -0.2], [1.42, -0.36, -0.25], 0.28, 0.05],
        [[0.6, 0.75, -0.1], [1.2, 1.32, -0.15], 0.32, 0.05],
        [[0.25, 0.95, -0.2], [0.5, 1.62, -0.25], 0.32, 0.05],
        [[0, 0.95, 0.15], [0.08, 1.35, 0.45], 0.22, 0.05],
      ],
      0.12,
    );
    return d + locks(Math.atan2(y, side) * 11, 0.05);
  },

  // Takes no `w`, so the ball keeps its size on a wide head. The plane frees the face below y 0.85
  // * z - 0.12, and the product of three sines raises and sinks small tufts by up to 0.04.
  afro: (x, y, z) =>
    common(egg(x, y, z, 0, 0.42, -0.2, 1.32, 1.2, 1.2), 0.85 * z - 0.12 - y, 0.12) +
    Math.sin(x * 11) * Math.sin(y * 11) * Math.sin(z * 11) * 0.04,

  mohawk(x, y, z, w) {
    // A hard intersection of a slab and a toothed disc. The slab thins upwards, from 0.3 to either
    // side at y 0 to 0.24 at y 1. The factor 13 must stay whole, or the teeth would not meet where
    // the angle wraps. Radius and teeth reach 1.72, which ends at z -1.82, just inside the sampled
    // box.
    const crest = Math.max(
      Math.abs(x) - 0.3 + 0.06 * y,
      Math.hypot(y - 0.1, z + 0.1) - 1.62 - 0.1 * Math.sin(Math.atan2(y, z) * 13),
    );
    return (
      melt(cap(x, y, z, w, 1.03), common(crest, 0.55 * z + 0.35 - y, 0.08), 0.06) + locks(Math.atan2(y, z) * 10, 0.05)
    );
  },

  ponytail(x, y, z, w) {
    let d = cap(x, y, z, w, 1.07, 0.62, 0.05);
    d = melt(d, limb(x, y, z, [-0.25, 0.98, 0.7], [0.8, 0.45, 0.68], 0.2, 0.1), 0.1);
    // The gathered root of the tail. It ends at the very point where the next limb starts, and the
    // small softness towards the cap leaves a visible nick at the tie.
    d = melt(d, limb(x, y, z, [0, 0.75, -0.95], [0, 0.7, -1.25], 0.24, 0.3), 0.06);
    d = melt(d, limb(x, y, z, [0, 0.7, -1.25], [0.15, -1.2, -1.15], 0.32, 0.08), 0.12);
    return d + locks(Math.atan2(x, z + 0.3) * 8 + y * 2, 0.05);
  },

  braids(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.66, 0.02);
    d = melt(d, limb(side, y, z, [0.05, 1, 0.7], [0.82, 0.25, 0.66], 0.2, 0.14), 0.08);
    // The added |sin| only thins the limb, with a notch about every 0.63 in height. The sign of
    // `x` turns the slant of the notches, so the two braids lean opposite ways. Its jump at x 0
    // does no harm, since the braids hang near |x| 1.
    const tail =
      limb(side, y, z, [1.02 * w, -0.2, 0.3], [1, -1.95, 0.72], 0.31, 0.2) +
      0.09 * Math.abs(Math.sin(y * 5 + (x > 0 ? 1 : -1) * z * 2));
    return melt(d, tail, 0.08) + locks(x * 9, 0.04);
  },

  /** One thick plait over the shoulder. */
  plait(x, y, z, w) {
    let d = cap(x, y, z, w, 1.08, 0.64, 0.02);
    d = melt(d, limb(x, y, z, [0.3, 0.98, 0.7], [-0.85, 0.3, 0.66], 0.2, 0.12), 0.1);
    // The points lead from behind the neck (z -0.8) round the side to the chest (z 0.82). Their
    // order matters, as `chain` links neighbours and thins towards the last.
    const tail = chain(
      x,
      y,
      z,
      [
        [0.5, -0.4, -0.8],
        [1.05, -0.85, -0.1],
        [1.1, -1.35, 0.55],
        [0.95, -2.05, 0.8],
        [0.9, -2.4, 0.82],
      ],
      0.3,
      0.12,
    );
    // The notches are added to the tail before the join, so the cap gets none of them; the fine
    // grooves come after it and run over both.
    return melt(d, tail + 0.07 * Math.abs(Math.sin(y * 6.5 + z)), 0.08) + locks(x * 9, 0.04);
  },

  bun(x, y, z, w) {
    let d = cap(x, y, z, w, 1.06, 0.62, 0.06);
    d = melt(d, egg(x, y, z, 0, 1.25, -0.35, 0.42, 0.38, 0.42), 0.06);
    d = melt(d, limb(x, y, z, [0.25, 0.98, 0.68], [-0.82, 0.3, 0.66], 0.18, 0.1), 0.1);
    return d + locks(Math.atan2(x, z + 0.3) * 9, 0.045);
  },

  /** Two round buns and a straight fringe. */
  buns(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.66, -0.02);
    // The angle is taken round the bun's own centre, which gives eight grooves that meet there.
    // They are added before the join and so stay off the cap. Moving the bun means changing 0.88
    // and 1.08 in both places.
    d = melt(
      d,
      egg(side, y, z, 0.88, 1.08, -0.12, 0.46, 0.46, 0.44) + locks(Math.atan2(side - 0.88, y - 1.08) * 4, 0.05),
      0.05,
    );
    d = strands(side, y, z, d, [
      [[0.1, 0.98, 0.74], [0.16, 0.48, 1.02], 0.2, 0.1],
      [[0.3, 0.95, 0.7], [0.52, 0.44, 0.92], 0.2, 0.1],
      [[0.85, 0.3, 0.5], [1, -0.62, 0.5], 0.2, 0.05],
    ]);
    return d + locks(x * 8.5, 0.045);
  },

  /** A high knot, the hair drawn up smoothly from all sides. */
  knot(x, y, z, w) {
    let d = cap(x, y, z, w, 1.05, 0.6, 0.1);
    d = melt(d, limb(x, y, z, [0, 1, -0.2], [0, 1.34, -0.25], 0.3, 0.24), 0.12);
    // Sits on the short neck of hair made by the limb before it. Its top is at 1.62 + 0.36 = 1.98,
    // and the pins in CROWNS cross near its middle, so the two have to move together.
    d = melt(d, egg(x, y, z, 0, 1.62, -0.28, 0.46, 0.36, 0.44), 0.05);
    d = melt(d, limb(Math.abs(x), y, z, [0.88, 0.25, 0.48], [1, -0.95, 0.42], 0.12, 0.04), 0.06);
    return d + locks(Math.atan2(x, z + 0.25) * 10 - y, 0.04);
  },

  curls: (x, y, z, w) =>
    melt(cap(x, y, z, w, 1.14, 0.68, 0.04), egg(x, y, z, 0, -0.25, -0.55, 1.05 * w, 0.85, 0.7), 0.2) +
    0.07 * Math.sin(x * 8 + 1) * Math.sin(y * 8) * Math.sin(z * 8 + 2),

  /** Big round curls down to the shoulders. */
  ringlets(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.12, 0.7, 0);
    // Centre and radius of each curl, mirrored to both sides. Only the sideways place is scaled by
    // `w`: on a wider head the curls move out but stay round.
    for (const [a, b, c, r] of [
      [0.98, 0.3, 0.25, 0.34],
      [1.16, -0.15, 0.2, 0.38],
      [1.2, -0.65, 0.18, 0.38],
      [1.02, -1.08, 0.2, 0.3],
      [0.7, 0.72, 0.55, 0.32],
      [0.3, 0.82, 0.74, 0.28],
      [0.9, -0.4, -0.5, 0.5],
      [0.35, -0.6, -0.8, 0.5],
    ])
      d = melt(d, egg(side, y, z, a * w, b, c, r, r, r), 0.06);
    return d + 0.03 * Math.sin(x * 12) * Math.sin(y * 12 + 1);
  },

  /** Two tails that zigzag outwards like lightning. */
  bolts(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.64, 0);
    // Each limb starts where the one before ended, which makes the zigzag; moving a corner means
    // changing it in two rows. The locks over the brow come in a second call with plain `x`,
    // because they are not symmetrical.
    d = strands(
      side,
      y,
      z,
      d,
      [
        [[0.8, 0.62, -0.1], [1.42, 0.92, -0.05], 0.22, 0.32],
        [[1.42, 0.92, -0.05], [1.28, 0.2, 0.02], 0.3, 0.25],
        [[1.28, 0.2, 0.02], [1.78, 0.3, 0.02], 0.24, 0.2],
        [[1.78, 0.3, 0.02], [1.5, -0.62, 0.08], 0.2, 0.02],
      ],
      0.05,
    );
    d = strands(x, y, z, d, [
      [[0.3, 0.95, 0.7], [-0.62, 0.4, 0.9], 0.24, 0.05],
      [[0.2, 0.95, 0.72], [0.05, 0.42, 1.03], 0.2, 0.04],
      [[0.3, 0.95, 0.68], [0.72, 0.4, 0.82], 0.22, 0.05],
    ]);
    return d + locks(x * 8 + y * 3, 0.04);
  },

  /** A lion's mane, brushed back. */
  mane(x, y, z, w) {
    const side = Math.abs(x);
    // The second term adds up to -0.5 - z, so of the broad egg only the part in front of z -0.5 is
    // kept, as a ruff behind the face.
    let d = melt(
      cap(x, y, z, w, 1.1, 0.72),
      common(egg(x, y, z, 0, -0.05, -0.42, 1.38 * w, 1.3, 0.8), 0.4 - z - 0.9, 0.2),
      0.2,
    );
    d = strands(side, y, z, d, [
      [[0.2, 0.98, 0.7], [0.72, 1.28, 0.45], 0.26, 0.2],
      [[0.72, 1.2, 0.45], [1.3, 0.72, 0.1], 0.3, 0.16],
      [[0.9, 0.7, 0.35], [1.52, 0.15, 0.05], 0.3, 0.06],
      [[0.95, 0.2, 0.25], [1.55, -0.5, 0.1], 0.32, 0.05],
      [[0.95, -0.3, 0.2], [1.35, -1.1, 0.2], 0.32, 0.05],
    ]);
    return d + locks(Math.atan2(side, y + 0.2) * 9, 0.06);
  },

  /** Shaved on one side, a long lock over the other. */
  swoop(x, y, z, w) {
    // At 1.02 the cap is barely larger than the skull, which reads as shaved. The volume comes
    // from the egg and the unmirrored limbs, which lead over to positive x.
    let d = cap(x, y, z, w, 1.02, 0.6, 0.04);
    d = melt(d, egg(x, y, z, 0.15, 0.92, 0.1, 0.85, 0.42, 0.95), 0.1);
    d = strands(x, y, z, d, [
      [[-0.45, 0.95, 0.55], [0.55, 0.98, 0.8], 0.3, 0.34],
      [[0.55, 0.98, 0.8], [1.12, 0.25, 0.62], 0.34, 0.26],
      [[1.12, 0.25, 0.62], [1.22, -0.62, 0.55], 0.28, 0.04],
      [[0.9, 0.4, 0], [1.25, -0.3, -0.1], 0.32, 0.06],
    ]);
    return d + locks((x * 0.55 - y * 0.6 + z * 0.5) * 8, 0.06);
  },

  /** Tongues of fire. */
  flames(x, y, z, w) {
    let d = cap(x, y, z, w, 1.08, 0.72, 0.06);
    // Root, bend, tip and root radius of each tongue. Left and right have their own rows with
    // slightly different numbers, so the fire is not a mirror image. The tallest tip is at 2.2,
    // close to the top of the sampled box at 2.3.
    for (const [from, middle, tip, r] of [
      [[0, 0.9, 0.2], [-0.22, 1.6, 0.1], [0.16, 2.2, 0], 0.42],
      [[0.5, 0.85, 0.1], [0.6, 1.45, 0], [0.98, 1.85, -0.05], 0.36],
      [[-0.5, 0.85, 0.1], [-0.8, 1.35, 0], [-0.68, 1.92, -0.05], 0.36],
      [[0.85, 0.45, 0], [1.25, 0.8, -0.05], [1.42, 1.35, -0.1], 0.32],
      [[-0.85, 0.45, 0], [-1.3, 0.75, -0.05], [-1.36, 1.25, -0.1], 0.32],
      [[0.9, 0, 0], [1.32, 0.15, -0.1], [1.6, 0.6, -0.1], 0.26],
      [[-0.9, 0, 0], [-1.3, 0.2, -0.1], [-1.62, 0.5, -0.1], 0.26],
      [[0.25, 0.9, 0.6], [0.1, 1.2, 0.85], [0.35, 1.5, 0.75], 0.22],
      [[0, 0.4, -0.8], [0, 0.9, -1.3], [0.1, 1.5, -1.3], 0.45],
    ]) {
      // Both limbs have `r * 0.62` at the bend, so the tongue narrows without a step: 0.42 becomes
      // 0.26 there and 0.02 at the tip.
      d = melt(d, limb(x, y, z, from, middle, r, r * 0.62), 0.1);
      d = melt(d, limb(x, y, z, middle, tip, r * 0.62, 0.02), 0.06);
    }
    return d;
  },

  /** A heap of cloud. */
  cloud(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.72, 0.02);
    for (const [a, b, c, r] of [
      [0, 1.18, 0.1, 0.72],
      [0.68, 0.98, 0.15, 0.6],
      [1.12, 0.52, -0.05, 0.5],
      [1.18, 0, -0.12, 0.38],
      [0.36, 0.86, 0.68, 0.36],
      [0.5, 0.3, -0.85, 0.75],
    ])
      d = melt(d, egg(side, y, z, a * w, b, c, r, r, r), 0.05);
    return d;
  },

  /** Two great puffs at the sides. */
  puffs: (x, y, z, w) => {
    const side = Math.abs(x);
    const d = melt(cap(x, y, z, w, 1.06, 0.64, 0.02), egg(side, y, z, 1.12, 0.62, -0.15, 0.62, 0.6, 0.58), 0.08);
    return d + Math.sin(x * 12) * Math.sin(y * 12) * Math.sin(z * 12) * 0.045;
  },

  /** Thick cords to the shoulders. */
  cords(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.68, 0);
    // Each row gives the start's x and z, then the end's x and height. A cord hangs from y 0.3,
    // and a softness of just 0.03 keeps it apart from its neighbours.
    for (const [a, c, to, low] of [
      [0.95, 0.45, 1.1, -0.9],
      [1.02, 0.15, 1.28, -1.15],
      [1, -0.2, 1.2, -1.3],
      [0.75, -0.6, 0.9, -1.4],
      [0.3, -0.85, 0.35, -1.45],
    ])
      d = melt(d, limb(side, y, z, [a * w, 0.3, c], [to * w, low, c + 0.05], 0.17, 0.15), 0.03);
    return d + 0.03 * Math.sin(y * 14) + locks(Math.atan2(x, z) * 9, 0.04);
  },
};

/**
 * Fields by style name, sampled within x ±1.2, y -2.3 to 0.2 and z -0.3 to 1.5. Unlike hair styles
 * they are called without a check, so a beard with an unknown style throws.
 */
export const BEARDS = {
  full(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.78, 0.42, 0.82 * w, 0.62, 0.62);
    d = melt(d, limb(side, y, z, [0.3, -1, 0.7], [0.16, -1.85, 0.78], 0.36, 0.12), 0.2);
    d = melt(d, limb(side, y, z, [0.9 * w, -0.2, 0.2], [0.72 * w, -0.65, 0.38], 0.1, 0.28), 0.15);
    d = melt(d, limb(side, y, z, [0.08, -0.42, 1.06], [0.58, -0.62, 0.92], 0.13, 0.06), 0.05);
    // Cuts out the mouth and what is above it: the negated egg frees y -0.37 to 0.47 at the front.
    // It has to follow the joins, or a later limb would fill the opening again.
    return common(d, -egg(x, y, z, 0, 0.05, 1, 0.68, 0.42, 0.5), 0.1) + locks(x * 8 + Math.sin(y * 4) * 0.5, 0.075);
  },

  /** A broad beard that ends in two plaits. */
  forked(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.8, 0.42, 0.88 * w, 0.6, 0.64);
    d = melt(d, limb(side, y, z, [0.9 * w, -0.15, 0.2], [0.74 * w, -0.65, 0.38], 0.1, 0.3), 0.15);
    d = melt(d, limb(side, y, z, [0.07, -0.42, 1.06], [0.66, -0.66, 0.92], 0.15, 0.06), 0.05);
    // Mouth and grooves are finished before the plaits are joined on, so the plaits carry only
    // their own notches.
    d = common(d, -egg(x, y, z, 0, 0.05, 1, 0.68, 0.42, 0.5), 0.1) + locks(x * 8, 0.07);
    const tail = limb(side, y, z, [0.32, -1.2, 0.78], [0.42, -2, 0.9], 0.24, 0.13) + 0.05 * Math.abs(Math.sin(y * 7));
    return melt(d, tail, 0.1);
  },

  /** A long pointed one. */
  long(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.75, 0.42, 0.8 * w, 0.6, 0.62);
    // The point is a single limb in the middle, its end 0.05 off centre. At y -2.2 it nearly
    // touches the floor of the sampled box, -2.3.
    d = melt(d, limb(x, y, z, [0, -1.1, 0.6], [0.05, -2.2, 0.85], 0.56, 0.1), 0.2);
    d = melt(d, limb(side, y, z, [0.9 * w, -0.2, 0.2], [0.72 * w, -0.65, 0.38], 0.1, 0.26), 0.15);
    d = melt(d, limb(side, y, z, [0.07, -0.42, 1.06], [0.7, -0.78, 0.9], 0.14, 0.04), 0.05);
    return common(d, -egg(x, y, z, 0, 0.05, 1, 0.66, 0.42, 0.5), 0.1) + locks(x * 7 + Math.sin(y * 3) * 0.6, 0.075);
  },

  short(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.72, 0.35, 0.86 * w, 0.5, 0.68);
    d = melt(d, limb(side, y, z, [0.94 * w, -0.1, 0.15], [0.74 * w, -0.65, 0.38], 0.07, 0.2), 0.12);
    d = melt(d, limb(side, y, z, [0.06, -0.43, 1.02], [0.4, -0.58, 0.94], 0.09, 0.06), 0.05);
    return common(d, -egg(x, y, z, 0, 0, 1, 0.7, 0.44, 0.55), 0.08) + locks(x * 10, 0.04);
  },

  moustache(x, y, z) {
    const side = Math.abs(x);
    // Two limbs that meet with the same radius, 0.12: the first sinks to y -0.5, the second lifts
    // the thin tip to -0.28.
    const d = melt(
      limb(side, y, z, [0.06, -0.42, 1.04], [0.45, -0.5, 0.95], 0.13, 0.12),
      limb(side, y, z, [0.45, -0.5, 0.95], [0.82, -0.28, 0.84], 0.12, 0.03),
      0.06,
    );
    return d + locks(side * 5 - y * 9, 0.03);
  },

  goatee: (x, y, z) => limb(x, y, z, [0, -0.92, 0.78], [0, -1.35, 0.85], 0.2, 0.05) + Math.sin(x * 22) * 0.012,
};
