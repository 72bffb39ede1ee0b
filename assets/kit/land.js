/** Large pieces of ground and what grows on them in numbers. */
import * as THREE from 'three';
import { linear, P, tone } from '../studio/palette.js';

/* A fixed number between -1 and 1 for a point of the grid. */
function lattice(i, j) {
  const n = Math.imul(i, 374761393) ^ Math.imul(j, 668265263);
  return (Math.imul(n ^ (n >>> 13), 1274126177) >>> 0) / 2147483648 - 1;
}

/** Smooth patches between -1 and 1, about `size` units across. */
export function patches(x, z, size = 6) {
  /* Turned a little, so that the grid never shows. */
  const [u, v] = [(x * 0.83 + z * 0.56) / size, (z * 0.83 - x * 0.56) / size];
  const [i, j] = [Math.floor(u), Math.floor(v)];
  const [a, b] = [u - i, v - j].map((t) => t * t * (3 - 2 * t));
  const row = (k) => lattice(i, k) + (lattice(i + 1, k) - lattice(i, k)) * a;
  return row(j) + (row(j + 1) - row(j)) * b;
}

/** Mixes two colours given as linear light. */
export const blend = (a, b, share) =>
  a.map((channel, i) => channel + (b[i] - channel) * Math.min(1, Math.max(0, share)));

/** A smooth step from 0 below `from` to 1 above `to`. */
export function rise(from, to, value) {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
}

const [MEADOW, SUNNY, SHADY] = ['#76964f', '#8ea45c', '#64874a'].map(linear);

/** The colour of a meadow at a place. */
export function meadow(x, z) {
  const n = patches(x, z);
  const colour = blend(MEADOW, n > 0 ? SUNNY : SHADY, Math.abs(n) * 0.85);
  return colour.map((channel) => channel * (1 + 0.07 * patches(x, z, 2.1)));
}

/**
 * The ground itself: a sheet from -`half` to `half`, its colour (linear light) and height given by place. `fine` is the size
 * of its squares.
 */
export function ground(m, half, fine, colourAt, heightAt = () => 0, look = {}) {
  const count = Math.round((2 * half) / fine);
  const geometry = new THREE.PlaneGeometry(2 * half, 2 * half, count, count).rotateX(-Math.PI / 2);
  const { position } = geometry.attributes;
  const colours = [];
  for (let i = 0; i < position.count; i++) {
    const [x, z] = [position.getX(i), position.getZ(i)];
    position.setY(i, heightAt(x, z));
    colours.push(...colourAt(x, z));
  }
  geometry.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  geometry.computeVertexNormals();
  m.add(geometry, P.white, { shade: 0, rough: 0.95, ...look });
}

/* Trees for whole woods: few faces, no trunks that nobody sees. */
const WOODS = [P.pine, '#4a8f5a', P.leaf, '#5a9e4a', P.lightLeaf];

export function woodPine(m, x, y, z, scale, seed) {
  const paint = WOODS[seed % 3];
  m.at(x, y, z, { turn: seed * 41, scale }, () => {
    m.drum(0, 0, 0, 0.07, 0.3, P.darkWood, { sides: 5, bevel: 0 });
    for (const [h, r, tall, light] of [
      [0.2, 0.36, 0.55, 0.88],
      [0.5, 0.28, 0.48, 1],
      [0.78, 0.2, 0.44, 1.14],
    ])
      m.cone(0, h, 0, r, tall, tone(paint, light), { sides: 6, shade: 0.35 });
  });
}

export function woodTree(m, x, y, z, scale, seed) {
  const paint = seed % 47 === 7 ? P.autumn : WOODS[1 + (seed % 4)];
  m.at(x, y, z, { turn: seed * 53, scale }, () => {
    m.drum(0, 0, 0, 0.07, 0.3, P.darkWood, { sides: 5, bevel: 0 });
    m.rock(0, 0.55, 0, [0.36, 0.34, 0.36], paint, seed % 40, { shade: 0.42, jagged: 0.2 });
    m.rock(0.12, 0.78, 0.05, [0.22, 0.2, 0.22], tone(paint, 1.15), (seed % 40) + 3, {
      lumps: 0,
      shade: 0.3,
      jagged: 0.15,
    });
  });
}

/**
 * Tufts of grass and a few flowers and stones, sown in small groups over a field; `free(x, z)` says where, `calm` leaves out
 * all but grass.
 */
export function sow(m, next, half, count, free, calm = () => false) {
  for (let i = 0; i < count; i++) {
    const [x, z] = [(next() - 0.5) * 2 * half, (next() - 0.5) * 2 * half];
    if (!free(x, z)) continue;
    const kind = calm(x, z) ? 0 : next();
    const near = (spread) => [x + (next() - 0.5) * spread, z + (next() - 0.5) * spread];
    if (kind < 0.8)
      for (let k = 0; k < 7; k++) {
        const [gx, gz] = near(0.9);
        m.cone(gx, 0, gz, 0.03, 0.07 + 0.05 * next(), tone(P.grass, 0.86 + next() * 0.22), { sides: 4, shade: 0.1 });
      }
    else if (kind < 0.86)
      m.rock(x, 0.04, z, 0.09 + next() * 0.14, tone(P.stone, 0.9 + next() * 0.2), i % 30, { lumps: 0 });
    else
      for (let k = 0; k < 6; k++) {
        const [fx, fz] = near(0.8);
        m.ball(fx, 0.06, fz, 0.04, ['#ffe08a', P.white, '#e88a7a', '#b9a0e0'][i % 4], { sides: 6 });
      }
  }
}
