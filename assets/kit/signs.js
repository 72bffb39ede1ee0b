/** Outlines of signs, about 2 units high round the origin, for plates: `m.plate(scaled(SHIELD, 0.5), …)`. */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import { common, egg } from '../studio/fields.js';

export const scaled = (outline, size) => outline.map(([x, y]) => [x * size, y * size]);

export const star = (points, outer, inner) =>
  Array.from({ length: points * 2 }, (_, i) => {
    const r = i % 2 ? inner : outer;
    return [Math.sin((i * Math.PI) / points) * r, Math.cos((i * Math.PI) / points) * r];
  });

export const SHIELD = [
  [-0.8, 0.72],
  [0, 0.95],
  [0.8, 0.72],
  [0.76, -0.1],
  [0.46, -0.64],
  [0, -1],
  [-0.46, -0.64],
  [-0.76, -0.1],
];

export const BOLT = [
  [0.12, 1],
  [-0.55, -0.1],
  [-0.08, -0.1],
  [-0.2, -1],
  [0.55, 0.2],
  [0.08, 0.2],
];

export const FLAME = [
  [0, 1],
  [0.34, 0.42],
  [0.52, 0.5],
  [0.6, -0.1],
  [0.4, -0.62],
  [0, -0.8],
  [-0.4, -0.62],
  [-0.6, -0.08],
  [-0.36, 0.3],
  [-0.16, 0.2],
];

export const DROP = [
  [0, 1],
  [0.3, 0.4],
  [0.58, -0.1],
  [0.62, -0.5],
  [0.36, -0.88],
  [0, -1],
  [-0.36, -0.88],
  [-0.62, -0.5],
  [-0.58, -0.1],
  [-0.3, 0.4],
];

/** One feathered wing, its root at the origin, spread to the right. */
export const WING = [
  [0, -0.2],
  [0.1, 0.5],
  [0.55, 0.95],
  [1.15, 1.05],
  [0.98, 0.72],
  [1.1, 0.6],
  [0.84, 0.36],
  [0.92, 0.2],
  [0.6, 0.02],
  [0.62, -0.14],
  [0.3, -0.22],
];

/** A cross of equal arms, `size` wide, standing on z = 0. */
export function cross(m, size, paint, depth = 0.16) {
  m.box(0, -size / 2, 0, size * 0.34, size, depth, paint, { bevel: 0.04 });
  m.box(0, -size * 0.17, 0, size, size * 0.34, depth, paint, { bevel: 0.04 });
}

/** A cut stone: facets from an outline up to its middle, in two tones by turns, on the plane z = 0. */
export function cutStone(m, outline, rise, paint, other = paint) {
  outline.forEach(([ax, ay], i) => {
    const [bx, by] = outline[(i + 1) % outline.length];
    const face = new BufferGeometry();
    /* Towards us whichever way round the outline runs. */
    const corners = ax * by - ay * bx > 0 ? [ax, ay, 0, bx, by, 0] : [bx, by, 0, ax, ay, 0];
    face.setAttribute('position', new Float32BufferAttribute([...corners, 0, 0, rise], 3));
    face.computeVertexNormals();
    m.add(face, i % 2 ? other : paint, { shade: 0 });
  });
}

/** A sickle moon of radius 1, open to the right. */
export function sickle(m, paint, look = {}) {
  const field = (x, y, z) => common(egg(x, y, z, 0, 0, 0, 1, 1, 0.3), -egg(x, y, z, 0.5, 0, 0, 0.82, 0.82, 2), 0.08);
  m.body(field, [-1.1, -1.1, -0.4], [1.1, 1.1, 0.4], 0.035, paint, look);
}
