/** Signs that icons, medals and uniforms share: outlines for `plate`, and laurels. */
import { P } from '../studio/palette.js';
import { ICON } from '../studio/stages.js';

/** A star with its first point up. */
export const star = (points, outer, inner) =>
  Array.from({ length: points * 2 }, (_, i) => {
    const r = i % 2 ? inner : outer;
    const angle = (i * Math.PI) / points;
    return [Math.sin(angle) * r, Math.cos(angle) * r];
  });

/** A shield about 2 high. */
export const shield = (size) =>
  [
    [-0.86, 0.76],
    [-0.4, 0.82],
    [0, 1],
    [0.4, 0.82],
    [0.86, 0.76],
    [0.82, -0.05],
    [0.55, -0.62],
    [0, -1.02],
    [-0.55, -0.62],
    [-0.82, -0.05],
  ].map(([x, y]) => [x * size, y * size]);

/** A flame about 1.7 high, its middle at the origin. */
export const FLAME = [
  [0.05, 0.95],
  [-0.1, 0.5],
  [-0.44, 0.2],
  [-0.56, -0.2],
  [-0.36, -0.62],
  [0, -0.76],
  [0.36, -0.62],
  [0.56, -0.2],
  [0.48, 0.26],
  [0.3, 0.06],
  [0.22, 0.5],
];

/** Two sprays of leaves, open above, round the origin. */
export function laurel(m, { paint = P.leaf, light = P.lightLeaf, r = 1.08, leaves = 8, size = 1 } = {}) {
  for (const side of [-1, 1])
    for (let i = 0; i < leaves; i++) {
      const angle = Math.PI * (0.94 - (i * 0.84) / leaves);
      const roll = -side * ((angle * 180) / Math.PI - 62);
      m.at(side * Math.sin(angle) * r, Math.cos(angle) * r, 0, { roll, scale: size }, () =>
        m.ball(0, 0.12, 0.02 * (i % 2), [0.11, 0.26, 0.07], i % 2 ? paint : light, { sides: 12 }),
      );
    }
  m.ball(0, -r, 0.05, 0.12 * size, P.gold);
}

/** An icon's cell with more air round a sign that would touch its neighbours. */
export const roomy = (draw, by = 1.06) => ({ draw, stage: { width: ICON.width * by } });

/** Draws something on both sides, mirrored. */
export function mirrored(m, draw) {
  for (const side of [-1, 1]) m.at(0, 0, 0, { scale: [side, 1, 1] }, () => draw(side));
}
