/** What pieces of headgear share. All are drawn round a head of radius 1 whose face looks to +z; `w` is its width. */
import { common, egg, limb, melt } from '../../../studio/fields.js';
import { skull } from '../hair.js';

/** A band of a shell round the skull. */
export const strap = (m, w, size, y, fine, paint, half = 0.08) =>
  m.body(
    (x, py, z) => common(skull(x, py, z, size, w), Math.abs(py - y + 0.08 - 0.1 * z) - half, 0.03),
    [-1.5, -0.2, -1.7],
    [1.5, 1.5, 1.5],
    fine,
    paint,
    { shade: 0 },
  );

/** How far a head with its hair reaches out at a height. */
const girth = (w, y) => 1.05 * w * Math.sqrt(Math.max(0.1, 1 - ((y - 0.17) / 1.08) ** 2));

/** A ring of metal round the forehead, from `low` to `high`. */
export function circlet(m, w, low, high, paint, look = {}) {
  const [below, above] = [girth(w, low), girth(w, high)];
  const profile = [
    [below - 0.06, low],
    [below, low + 0.03],
    [above, high - 0.03],
    [above - 0.06, high],
  ];
  m.at(0, 0, -0.05, { scale: [1, 1, 1.05] }, () => m.lathe(0, 0, 0, profile, paint, { sides: 36, ...look }));
}

/** The opening of a hood, `size` times as large. */
export const opening = (x, y, z, w, size = 1) => egg(x, y, z, 0, 0.02, 0.9, 0.85 * w * size, 1 * size, 1.15);

/** The cloth of a hood with its collar; `peak` is the point at the back of the head. */
export function hoodCloth(x, y, z, w, peak = 0.4) {
  let d = egg(x, y, z, 0, 0.14, -0.16, 1.22 * w, 1.26, 1.24);
  if (peak) d = melt(d, limb(x, y, z, [0, 0.95, -0.5], [0, 1.15, -1.15], peak, 0.1), 0.3);
  d = melt(d, egg(x, y, z, 0, -1.15, -0.15, 1.25, 0.42, 0.95), 0.3);
  return common(common(d, -opening(x, y, z, w), 0.1), -skull(x, y, z, 1.09, w), 0.05);
}

/** The seam along the opening of a hood, `size` thick. */
export const hoodHem = (cloth, w, size) => (x, y, z) =>
  common(cloth(x, y, z) - size * 0.45, Math.max(Math.abs(opening(x, y, z, w)) - size, 0.05 - z), 0.03);
