/** Soft bodies as distance fields: a function of x, y, z that is negative inside. Shapes join with `melt`. */
import { BufferGeometry, Float32BufferAttribute } from 'three';

/** An egg round `a, b, c` with the radii `rx, ry, rz`. */
export function egg(x, y, z, a, b, c, rx, ry, rz) {
  const [p, q, r] = [(x - a) / rx, (y - b) / ry, (z - c) / rz];
  const k0 = Math.sqrt(p * p + q * q + r * r);
  const k1 = Math.sqrt((p * p) / rx / rx + (q * q) / ry / ry + (r * r) / rz / rz);
  return k1 < 1e-5 ? -Math.min(rx, ry, rz) : (k0 * (k0 - 1)) / k1;
}

/** A limb from point to point, with a radius at each end. */
export function limb(x, y, z, from, to, r, end = r) {
  const bx = to[0] - from[0];
  const by = to[1] - from[1];
  const bz = to[2] - from[2];
  const px = x - from[0];
  const py = y - from[1];
  const pz = z - from[2];
  const t = Math.max(0, Math.min(1, (px * bx + py * by + pz * bz) / (bx * bx + by * by + bz * bz)));
  return Math.hypot(px - bx * t, py - by * t, pz - bz * t) - (r + (end - r) * t);
}

/** A box round `a, b, c`, reaching `w, h, d` to each side, with corners of radius `r`. */
export function block(x, y, z, a, b, c, w, h, d, r) {
  const p = Math.abs(x - a) - w + r;
  const q = Math.abs(y - b) - h + r;
  const s = Math.abs(z - c) - d + r;
  return Math.hypot(Math.max(p, 0), Math.max(q, 0), Math.max(s, 0)) + Math.min(Math.max(p, q, s), 0) - r;
}

/** Joins two bodies; `softness` is the width of the seam. */
export function melt(a, b, softness) {
  const h = Math.max(softness - Math.abs(a - b), 0) / softness;
  return Math.min(a, b) - h * h * softness * 0.25;
}

/** What two bodies share; with `-b`, what is left of `a` when `b` is cut away. */
export function common(a, b, softness) {
  return -melt(-a, -b, softness);
}

/* The twelve edges of a grid cell, as pairs of its corners; bit 0 of a corner is x, bit 1 is y, bit 2 is z. */
const EDGES = [
  [0, 1],
  [0, 2],
  [0, 4],
  [1, 3],
  [1, 5],
  [2, 3],
  [2, 6],
  [3, 7],
  [4, 5],
  [4, 6],
  [5, 7],
  [6, 7],
];

/** The surface of a field between two corners, as a mesh of quads with one vertex a cell (surface nets). */
export function surfaceOf(field, low, high, step) {
  const [X, Y, Z] = low.map((from, i) => Math.ceil((high[i] - from) / step) + 1);
  const at = (i, j, k) => i + X * (j + Y * k);
  const values = new Float32Array(X * Y * Z);
  for (let k = 0; k < Z; k++)
    for (let j = 0; j < Y; j++)
      for (let i = 0; i < X; i++) values[at(i, j, k)] = field(low[0] + i * step, low[1] + j * step, low[2] + k * step);

  const vertex = new Int32Array(X * Y * Z).fill(-1);
  const positions = [];
  const normals = [];
  const corner = new Float32Array(8);
  for (let k = 0; k < Z - 1; k++)
    for (let j = 0; j < Y - 1; j++)
      for (let i = 0; i < X - 1; i++) {
        let inside = 0;
        for (let c = 0; c < 8; c++) {
          corner[c] = values[at(i + (c & 1), j + ((c >> 1) & 1), k + (c >> 2))];
          if (corner[c] < 0) inside |= 1 << c;
        }
        if (inside === 0 || inside === 255) continue;
        let [x, y, z, crossings] = [0, 0, 0, 0];
        for (const [a, b] of EDGES) {
          if (corner[a] < 0 === corner[b] < 0) continue;
          const t = corner[a] / (corner[a] - corner[b]);
          x += (a & 1) + ((b & 1) - (a & 1)) * t;
          y += ((a >> 1) & 1) + (((b >> 1) & 1) - ((a >> 1) & 1)) * t;
          z += (a >> 2) + ((b >> 2) - (a >> 2)) * t;
          crossings++;
        }
        vertex[at(i, j, k)] = positions.length / 3;
        const px = low[0] + (i + x / crossings) * step;
        const py = low[1] + (j + y / crossings) * step;
        const pz = low[2] + (k + z / crossings) * step;
        const e = step * 0.6;
        const nx = field(px + e, py, pz) - field(px - e, py, pz);
        const ny = field(px, py + e, pz) - field(px, py - e, pz);
        const nz = field(px, py, pz + e) - field(px, py, pz - e);
        const length = Math.hypot(nx, ny, nz) || 1;
        positions.push(px, py, pz);
        normals.push(nx / length, ny / length, nz / length);
      }

  const index = [];
  const quad = (a, b, c, d, outward) => {
    if (a < 0 || b < 0 || c < 0 || d < 0) return;
    if (outward) index.push(a, b, c, a, c, d);
    else index.push(a, c, b, a, d, c);
  };
  for (let k = 1; k < Z - 1; k++)
    for (let j = 1; j < Y - 1; j++)
      for (let i = 1; i < X - 1; i++) {
        const inside = values[at(i, j, k)] < 0;
        const here = vertex[at(i, j, k)];
        const [left, below, behind] = [vertex[at(i - 1, j, k)], vertex[at(i, j - 1, k)], vertex[at(i, j, k - 1)]];
        if (inside !== values[at(i + 1, j, k)] < 0) quad(vertex[at(i, j - 1, k - 1)], behind, here, below, inside);
        if (inside !== values[at(i, j + 1, k)] < 0) quad(vertex[at(i - 1, j, k - 1)], left, here, behind, inside);
        if (inside !== values[at(i, j, k + 1)] < 0) quad(vertex[at(i - 1, j - 1, k)], below, here, left, inside);
      }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('normal', new Float32BufferAttribute(normals, 3));
  geometry.setIndex(index);
  return geometry;
}
