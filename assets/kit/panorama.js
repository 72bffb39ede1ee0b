/**
 * Pictures with true depth, for covers and story scenes. The lens stands at z = 11 and looks to -z: people and stories between
 * z = 1 and -4, the subject from -5 to -14, what is beyond pales in the air. `air` of `field.js` paints the sky.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import { random } from '../studio/numbers.js';
import { linear, P, tone } from '../studio/palette.js';
import { LAND } from '../studio/stages.js';
import { drawHero } from './hero/hero.js';
import { blend, ground, patches, rise, woodPine, woodTree } from './land.js';

const DEPTH = {
  ...LAND,
  haze: { colour: '#cfe2f0', from: 22, to: 96 },
  reach: 17,
  centre: [0, 0, -6],
  sunFrom: [-0.9, 1, 0.62],
  saturation: 1.14,
  contrast: 0.34,
  glow: 0.6,
  shadowMap: 2048,
  contourStep: 0.2,
  passes: 20,
};

/** A cover, more than twice as wide as high: 10 units fit across at z = 0, where its lower edge lies. */
export const COVER = { ...DEPTH, lens: { height: 2.6, back: 11, focal: 1.1, horizon: 0.37 } };
/** A scene 16 to 9. */
export const SCENE = { ...DEPTH, lens: { height: 2.9, back: 11, focal: 1.05, horizon: 0.36 } };
/** A square heading: screens show its band from a quarter to two thirds of the height. */
export const HEADING = { ...DEPTH, lens: { height: 2.7, back: 12, focal: 1.02, horizon: 0.37 } };

/** The middle of a way that winds into the distance. */
export const winding =
  (bend = 1.4, start = 0) =>
  (z) =>
    start + bend * Math.sin((z + 2) * 0.16) * rise(3, -10, z);

/**
 * A sheet of land or water from below the lens to the horizon, its squares all of one size on the picture. Colour (linear light)
 * and height are given by place.
 */
function carpet(m, colourAt, heightAt, { near = 3, far = -120, wide = 0.66, columns = 230, rows = 150 } = {}) {
  const [positions, colours, index] = [[], [], []];
  const [first, last] = [near, far].map((z) => 1 / (12.5 - z));
  for (let j = 0; j <= rows; j++) {
    const away = 1 / (first + ((last - first) * j) / rows);
    const z = 12.5 - away;
    for (let i = 0; i <= columns; i++) {
      const x = (i / columns - 0.5) * 2 * (away * wide + 1);
      positions.push(x, heightAt(x, z), z);
      colours.push(...colourAt(x, z));
      if (i === columns || j === rows) continue;
      const k = j * (columns + 1) + i;
      index.push(k, k + 1, k + columns + 2, k, k + columns + 2, k + columns + 1);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('color', new Float32BufferAttribute(colours, 3));
  geometry.setIndex(index);
  geometry.computeVertexNormals();
  m.add(geometry, P.white, { shade: 0, rough: 0.95 });
}

/**
 * The land itself, between two colours: `way` and `path(z)` draw a trodden way `wide` to each side, `lift` raises swells beyond
 * it, `dip(x, z)` adds to the height, `tint(x, z, colour)` may change a place.
 */
export function country(
  m,
  [first, second],
  { way = null, path = winding(), wide = 1, lift = 0.5, calm = -4, dip = () => 0, tint, near = 3 } = {},
) {
  /* Open ground catches all the light there is. */
  const [a, b, trodden] = [first, second, way ?? first].map((paint) => linear(tone(paint, 0.84)));
  const colour = (x, z) => {
    const soil = blend(a, b, 0.5 + 0.7 * patches(x, z, 3.1) + 0.22 * patches(x, z, 0.9));
    const walked = way
      ? blend(trodden, soil, rise(wide * 0.75, wide * 1.25, Math.abs(x - path(z)) + 0.3 * patches(x, z, 0.9)))
      : soil;
    return tint ? tint(x, z, walked) : walked;
  };
  const height = (x, z) => {
    const free = way ? rise(wide, wide * 3, Math.abs(x - path(z))) : 1;
    return (
      lift * free * rise(calm, calm - 18, z) * (1.4 + 2.2 * patches(x, z, 9)) + 0.03 * patches(x, z, 0.9) + dip(x, z)
    );
  };
  carpet(m, colour, height, { near });
}

/** Open water with waves up to `high`, white where they break. */
export function sea(m, [deep, light, foam], high = 0.5, { seed = 0, near = 3 } = {}) {
  const [a, b, white] = [deep, light, foam].map(linear);
  const wave = (x, z) =>
    0.62 * patches(x + seed, z * 1.7, 3.4) + 0.3 * patches(x * 1.1, z * 2 + seed, 1.5) + 0.1 * patches(x, z * 2, 0.7);
  carpet(
    m,
    (x, z) => {
      const h = wave(x, z);
      const crest = rise(0.3, 0.52, h + 0.22 * patches(x * 1.6, z * 3, 0.5));
      return blend(blend(a, b, 0.45 + 0.8 * h), white, crest * 0.9);
    },
    (x, z) => high * wave(x, z),
    { near, columns: 280, rows: 190 },
  );
}

/* Sharp where smooth patches pass through nought: the crest of a chain. */
const crest = (x, z, size) => 1 - Math.abs(patches(x, z, size));

/**
 * Mountains: a piece of land `half` to each side round [x, z], folded into crests up to `high`. `snow` lies above the share
 * `snowline` of the height, `foot` is what grows below.
 */
export function massif(
  m,
  x,
  z,
  half,
  high,
  { rock = '#8a8fa4', snow = '#f6fafd', snowline = 0.5, foot = '#7d9a5c', seed = 0, fine = half / 62 } = {},
) {
  const [stone, white, grown] = [rock, snow ?? rock, foot ?? rock].map(linear);
  const dark = stone.map((channel) => channel * 0.66);
  const share = (u, v) => {
    const away = Math.hypot(u / half, v / half);
    const folds =
      0.6 * crest(u + seed * 31, v, half * 0.42) ** 2 +
      0.28 * crest(u, v + seed * 17, half * 0.18) ** 2 +
      0.12 * crest(u, v, half * 0.07);
    return folds * rise(1, 0.3, away) ** 0.8;
  };
  m.at(x, 0, z, () =>
    ground(
      m,
      half,
      fine,
      (u, v) => {
        const h = share(u, v);
        const bare = blend(dark, stone, 0.5 + 0.9 * patches(u + seed, v, half * 0.09));
        const line = snowline + 0.09 * patches(u, v + seed, half * 0.1);
        return blend(blend(grown, bare, rise(0.12, 0.3, h)), white, snow ? rise(line, line + 0.05, h) : 0);
      },
      (u, v) => high * share(u, v) - 0.3,
    ),
  );
}

/** Woods on both sides: `near` and `far` in z, `clear(z)` how far from the middle they begin. */
export function woodland(
  m,
  { near = -5, far = -34, clear = (z) => 5 - z * 0.12, wide = 0.62, count = 90, size = 1.7, seed = 3, draw } = {},
) {
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    const z = near + (far - near) * (i / count) ** 1.15;
    const edge = (11 - z) * wide;
    const start = clear(z);
    if (start > edge) continue;
    const x = (i % 2 ? 1 : -1) * (start + (edge - start) * next());
    const scale = size * (0.8 + 0.5 * next());
    if (draw) draw(x, z, scale, i);
    else (next() < 0.6 ? woodPine : woodTree)(m, x, -0.05, z, scale, i);
  }
}

/** Pebbles and grass near the lens; `free(x, z)` keeps places clear. */
export function litter(
  m,
  { stone = P.stone, blade = P.grass, seed = 6, count = 120, free = () => true, near = 2, far = -10 } = {},
) {
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    const [x, z] = [(next() * 2 - 1) * 6.6, far + (near - far) * next()];
    if (!free(x, z)) continue;
    if (blade && i % 3)
      for (let k = 0; k < 6; k++)
        m.cone(x + 0.5 * next(), 0, z + 0.4 * next(), 0.035, 0.12 + 0.12 * next(), tone(blade, 0.8 + 0.4 * next()), {
          sides: 4,
        });
    else m.rock(x, 0.01, z, 0.04 + 0.12 * next() * next(), tone(stone, 0.8 + 0.4 * next()), i, { lumps: 0 });
  }
}

/** A heap of smoke or dust, `count` puffs that grow as they rise and drift. */
export function plume(m, x, y, z, size, paint = '#d8cfc8', { count = 9, drift = 0.4, up = 0.62, glow = 0 } = {}) {
  const next = random(Math.round(x * 13 + z * 7 + size * 31) + 60);
  for (let i = 0; i < count; i++) {
    const r = size * (0.3 + 0.13 * i);
    m.rock(
      x + drift * i * size + (next() - 0.5) * r,
      y + up * i * size,
      z + (next() - 0.5) * r,
      [r, r * 0.86, r],
      tone(paint, 0.92 + 0.16 * next()),
      i + 1,
      { lumps: 2, jagged: 0.16, rough: 1, shade: 0.24, glow },
    );
  }
}

/** A hero of `kit/hero` in a scene, about two units tall; `peaceful` leaves the weapons at home. */
export function actor(m, who, x, z, turn, { scale = 0.28, view = 'side', y = 0, peaceful = false } = {}) {
  const hero = peaceful ? { ...who, weapon: undefined, offhand: undefined, pose: 'telling' } : who;
  m.at(x, y, z, { turn, scale }, () => drawHero(m, hero, view));
}

/** Fire on something: tongues in two colours. */
export function blaze(m, x, y, z, size) {
  for (const [dx, dz, s] of [
    [0, 0, 1],
    [-0.3, 0.1, 0.72],
    [0.32, 0.06, 0.78],
    [0.1, 0.24, 0.5],
  ]) {
    m.cone(x + dx * size, y, z + dz * size, 0.26 * size * s, 1.1 * size * s, P.fire, { sides: 7, glow: 0.9 });
    m.cone(x + dx * size, y, z + (dz + 0.12) * size, 0.15 * size * s, 0.66 * size * s, '#ffd35a', {
      sides: 6,
      glow: 1,
    });
  }
}

/** A flash of lightning from the height `top` down to the ground. */
export function lightning(m, x, top, z, scale, seed, colour = '#fff6c8') {
  const next = random(seed);
  const bolt = { colour, glow: 1, rough: 0.3 };
  let at = [x, top, z];
  for (let i = 0; i < 8; i++) {
    const to = [at[0] + (next() - 0.5) * 1.7 * scale, at[1] - top / 8, z];
    m.beam(at, to, 0.09 * scale * (1 - i * 0.08), bolt, { sides: 6 });
    if (i === 2 || i === 4)
      m.beam(to, [to[0] + (i - 3) * 1.5 * scale, to[1] - 1.3 * scale, z], 0.045 * scale, bolt, { sides: 5, end: 0.01 });
    at = to;
  }
}
