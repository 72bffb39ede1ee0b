/**
 * Hair and beards as distance fields round a head of radius 1 (its face looks to +z, `w` is the head's width). Locks are
 * waves cut into the surface, never strands.
 */
import { common, egg, limb, melt } from '../../studio/fields.js';

/** The skull, `size` times as large. */
export const skull = (x, y, z, size, w = 1) => egg(x, y, z, 0, 0.15, -0.05, 0.95 * w * size, size, size);

const locks = (angle, depth = 0.05) => depth * (1 - Math.sqrt(Math.abs(Math.sin(angle))));
/** A cap of hair that leaves the face free. */
const cap = (x, y, z, w, size = 1.08, slope = 0.64, line = -0.02) =>
  common(skull(x, y, z, size, w), slope * z + line - y, 0.06);

export const HAIR = {
  short: (x, y, z, w) =>
    melt(cap(x, y, z, w), egg(x, y, z, 0, 0.95, 0.25, 0.75, 0.3, 0.8), 0.12) + Math.sin(x * 18 + z * 5) * 0.015,

  sweep(x, y, z, w) {
    let d = common(skull(x, y, z, 1.06, w), 0.64 * z - y + (Math.abs(x) > 0.6 ? 0.05 : 0), 0.08);
    d = melt(d, egg(x, y, z, 0.1, 0.98, 0.2, 0.85, 0.38, 0.85), 0.15);
    d = melt(d, limb(x, y, z, [-0.55, 0.72, 0.75], [0.5, 1.12, 0.78], 0.2, 0.34), 0.15);
    d = melt(d, limb(x, y, z, [0.5, 1.1, 0.75], [0.85, 0.7, 0.5], 0.3, 0.12), 0.12);
    return d + locks((x * 0.35 + z * 0.85 - y * 0.55) * 7 + Math.sin(x * 3) * 0.5, 0.075);
  },

  long(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.1, 0.7);
    d = melt(d, common(egg(x, y, z, 0, -0.8, -0.62, 1.08 * w, 1.7, 0.5), y - 0.6, 0.2), 0.3);
    d = melt(d, limb(side, y, z, [0.3, 1, 0.72], [0.9, 0.2, 0.5], 0.26, 0.22), 0.15);
    d = melt(d, limb(side, y, z, [0.9, 0.2, 0.5], [1, -1.25, 0.5], 0.22, 0.12), 0.12);
    return d + locks(Math.atan2(x, z + 0.1) * 8 + y * 0.7, 0.07);
  },

  bob(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.09, 0.7);
    d = melt(d, common(egg(side, y, z, 0.78 * w, -0.25, -0.12, 0.38, 0.85, 0.62), -0.98 - y, 0.1), 0.2);
    d = melt(d, egg(x, y, z, 0, -0.35, -0.7, 0.85 * w, 0.62, 0.42), 0.2);
    d = melt(d, limb(x, y, z, [-0.3, 0.9, 0.8], [0.75, 0.34, 0.86], 0.22, 0.1), 0.1);
    d = melt(d, limb(x, y, z, [-0.3, 0.9, 0.8], [-0.85, 0.2, 0.62], 0.2, 0.12), 0.1);
    return d + locks(Math.atan2(x, z + 0.2) * 9 + y * 0.5, 0.05);
  },

  fringe(x, y, z, w) {
    let d = cap(x, y, z, w, 1.07);
    for (const [from, to, r] of [
      [[-0.1, 0.95, 0.72], [-0.72, 0.26, 0.82], 0.24],
      [[0.05, 0.98, 0.72], [-0.28, 0.32, 1], 0.2],
      [[0.1, 0.95, 0.72], [0.42, 0.42, 0.98], 0.2],
      [[0.2, 0.95, 0.65], [0.85, 0.22, 0.62], 0.2],
    ])
      d = melt(d, limb(x, y, z, from, to, r, 0.07), 0.08);
    d = melt(d, limb(Math.abs(x), y, z, [0.85, 0.2, 0.5], [0.9, -0.65, 0.45], 0.16, 0.05), 0.08);
    return d + locks(x * 9 + y * 2, 0.05);
  },

  wild(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.07, 0.75, 0.22);
    for (const [from, to, r] of [
      [[0.8, 0.35, -0.1], [1.55, 0.75, -0.1], 0.3],
      [[0.85, 0.05, -0.15], [1.62, 0.2, -0.2], 0.3],
      [[0.85, -0.2, -0.2], [1.4, -0.35, -0.25], 0.26],
      [[0.6, 0.75, -0.1], [1.2, 1.25, -0.15], 0.3],
      [[0.25, 0.95, -0.2], [0.5, 1.55, -0.25], 0.3],
      [[0, 0.95, 0.15], [0.08, 1.35, 0.45], 0.22],
    ])
      d = melt(d, limb(side, y, z, from, to, r, 0.05), 0.12);
    return d + locks(Math.atan2(y, side) * 11, 0.05);
  },

  afro: (x, y, z) =>
    common(egg(x, y, z, 0, 0.42, -0.2, 1.32, 1.2, 1.2), 0.85 * z - 0.12 - y, 0.12) +
    Math.sin(x * 11) * Math.sin(y * 11) * Math.sin(z * 11) * 0.04,

  mohawk(x, y, z, w) {
    const crest = Math.max(
      Math.abs(x) - 0.2 + 0.04 * y,
      Math.hypot(y - 0.1, z + 0.1) - 1.5 - 0.07 * Math.sin(Math.atan2(y, z) * 14),
    );
    return (
      melt(cap(x, y, z, w, 1.03), common(crest, 0.55 * z + 0.35 - y, 0.08), 0.06) + locks(Math.atan2(y, z) * 10, 0.05)
    );
  },

  ponytail(x, y, z, w) {
    let d = cap(x, y, z, w, 1.07, 0.62, 0.05);
    d = melt(d, limb(x, y, z, [-0.25, 0.98, 0.7], [0.8, 0.45, 0.68], 0.2, 0.1), 0.1);
    d = melt(d, limb(x, y, z, [0, 0.75, -0.95], [0, 0.7, -1.25], 0.24, 0.3), 0.06);
    d = melt(d, limb(x, y, z, [0, 0.7, -1.25], [0.15, -1.2, -1.15], 0.32, 0.08), 0.12);
    return d + locks(Math.atan2(x, z + 0.3) * 8 + y * 2, 0.05);
  },

  braids(x, y, z, w) {
    const side = Math.abs(x);
    let d = cap(x, y, z, w, 1.08, 0.66, 0.02);
    d = melt(d, limb(side, y, z, [0.05, 1, 0.7], [0.82, 0.25, 0.66], 0.2, 0.14), 0.08);
    const plait =
      limb(side, y, z, [0.95 * w, -0.2, 0.3], [0.85, -2, 0.75], 0.21, 0.1) + 0.05 * Math.abs(Math.sin(y * 6));
    return melt(d, plait, 0.08) + locks(x * 9, 0.04);
  },

  bun(x, y, z, w) {
    let d = cap(x, y, z, w, 1.06, 0.62, 0.06);
    d = melt(d, egg(x, y, z, 0, 1.25, -0.35, 0.42, 0.38, 0.42), 0.06);
    d = melt(d, limb(x, y, z, [0.25, 0.98, 0.68], [-0.82, 0.3, 0.66], 0.18, 0.1), 0.1);
    return d + locks(Math.atan2(x, z + 0.3) * 9, 0.045);
  },

  curls: (x, y, z, w) =>
    melt(cap(x, y, z, w, 1.14, 0.68, 0.04), egg(x, y, z, 0, -0.25, -0.55, 1.05 * w, 0.85, 0.7), 0.2) +
    0.07 * Math.sin(x * 8 + 1) * Math.sin(y * 8) * Math.sin(z * 8 + 2),
};

export const BEARDS = {
  full(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.78, 0.42, 0.82 * w, 0.62, 0.62);
    d = melt(d, limb(side, y, z, [0.3, -1, 0.7], [0.16, -1.85, 0.78], 0.36, 0.12), 0.2);
    d = melt(d, limb(side, y, z, [0.9 * w, -0.2, 0.2], [0.72 * w, -0.65, 0.38], 0.1, 0.28), 0.15);
    d = melt(d, limb(side, y, z, [0.08, -0.42, 1.06], [0.58, -0.62, 0.92], 0.13, 0.06), 0.05);
    return common(d, -egg(x, y, z, 0, 0.05, 1, 0.68, 0.42, 0.5), 0.1) + locks(x * 8 + Math.sin(y * 4) * 0.5, 0.075);
  },

  short(x, y, z, w) {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, -0.72, 0.35, 0.84 * w, 0.48, 0.68);
    d = melt(d, limb(side, y, z, [0.94 * w, -0.1, 0.15], [0.74 * w, -0.65, 0.38], 0.07, 0.2), 0.12);
    d = melt(d, limb(side, y, z, [0.06, -0.43, 1.02], [0.4, -0.58, 0.94], 0.09, 0.06), 0.05);
    return common(d, -egg(x, y, z, 0, 0, 1, 0.7, 0.44, 0.55), 0.08) + locks(x * 10, 0.04);
  },

  moustache(x, y, z) {
    const side = Math.abs(x);
    const d = melt(
      limb(side, y, z, [0.06, -0.42, 1.04], [0.45, -0.5, 0.95], 0.13, 0.12),
      limb(side, y, z, [0.45, -0.5, 0.95], [0.78, -0.32, 0.82], 0.12, 0.03),
      0.06,
    );
    return d + locks(side * 5 - y * 9, 0.03);
  },

  goatee: (x, y, z) => limb(x, y, z, [0, -0.92, 0.78], [0, -1.35, 0.85], 0.2, 0.05) + Math.sin(x * 22) * 0.012,
};
