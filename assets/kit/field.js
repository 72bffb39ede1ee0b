/**
 * Large places, seen full width for seconds: a foreground at the rim, calm ground for the figures, a subject, and air. The sky
 * is painted behind the finished picture.
 */
import * as THREE from 'three';
import { random } from '../studio/numbers.js';
import { linear, P, tone } from '../studio/palette.js';
import { LAND } from '../studio/stages.js';
import { blend, ground, patches, rise } from './land.js';
import { bush } from './nature.js';

/** A field of battle, 14 units wide: its far end lies at z = -7, its near one at z = 19. */
export const FIELD = {
  ...LAND,
  azimuth: 0,
  elevation: 16,
  width: 14,
  ground: 0.545,
  reach: 15,
  centre: [0, 0, 3],
  saturation: 1.12,
  glow: 0.6,
  passes: 20,
};

/** Lanes and clearings seen from above: 9 units fit across, their middle in the middle of the picture. */
export const LANES = {
  ...LAND,
  azimuth: 0,
  elevation: 48,
  width: 9,
  ground: 0.5,
  reach: 10,
  shadowMap: 2048,
  saturation: 1.12,
  passes: 20,
};

/** Bare ground `half` to each side round z = `middle`; `paint(x, z)` gives linear light. */
export function soil(m, half, paint, height = () => 0, fine = 0.2, middle = 0) {
  m.at(0, 0, middle, () =>
    ground(
      m,
      half,
      fine,
      (x, z) => paint(x, z + middle),
      (x, z) => height(x, z + middle),
    ),
  );
}

/** Where on the field something stands whose point `y` above the ground shall be seen at these shares of the picture. */
export function spotAt(shareX, shareY, y = 0, { width, ground: base, elevation } = FIELD, aspect = 1200 / 1404) {
  const lean = (elevation * Math.PI) / 180;
  const up = (base - shareY) * width * aspect;
  return [(shareX - 0.5) * width, -(up - y * Math.cos(lean)) / Math.sin(lean)];
}

/**
 * The ground of a field: `soils` are its two main colours, `wild` grows at the rim and where nobody walks, `way` is trodden.
 * `path(z)` gives the middle of the way, or null. `dents` are craters: x, z, radius.
 */
export function fieldGround(
  m,
  {
    soils,
    wild,
    way = soils[1],
    path = () => null,
    wide = 1.5,
    dents = [],
    half = 17.2,
    middle = 9.4,
    rim = 1,
    fine = 0.16,
  },
) {
  const [first, second, grown, trodden] = [...soils, wild, way].map(linear);
  const dark = first.map((channel) => channel * 0.62);
  const dent = (x, z) =>
    dents.reduce((sum, [cx, cz, r]) => {
      const k = Math.hypot(x - cx, (z - cz) * 0.8) / r;
      return sum + (k < 1 ? -0.2 * (1 - k * k) : k < 1.7 ? 0.1 * Math.sin(((k - 1) / 0.7) * Math.PI) : 0);
    }, 0);
  const colour = (x, z) => {
    const soil = blend(first, second, 0.5 + 0.7 * patches(x, z, 1.9) + 0.2 * patches(x, z, 0.7));
    const centre = path(z);
    const walked =
      centre === null
        ? soil
        : blend(trodden, soil, rise(wide * 0.6, wide * 1.3, Math.abs(x - centre) + 0.5 * patches(x, z, 1.3)));
    const outer = rim * (rise(11, 18, z) * 0.9 + rise(-2.6, -6.5, z) + rise(6, 8.5, Math.abs(x)) * 0.5);
    const growth = rise(0.1, 0.75, 0.8 * patches(x, z, 3.4) + outer - 0.28);
    return blend(blend(walked, grown, growth), dark, Math.min(0.7, -dent(x, z) * 2.6));
  };
  m.at(0, 0, middle, () =>
    ground(
      m,
      half,
      fine,
      (x, z) => colour(x, z + middle),
      (x, z) => 0.05 * patches(x, z + middle, 1.5) + dent(x, z + middle),
    ),
  );
}

/** Pebbles and blades strewn thinly over the field, `box` = [left, right, far, near]. */
export function strew(
  m,
  { stone = '#b39b84', blade = '#9aa654', count = 170, seed = 12, box = [-7.2, 7.2, -1.5, 18] },
) {
  const next = random(seed);
  const [left, right, far, near] = box;
  for (let i = 0; i < count; i++) {
    const [x, z] = [left + next() * (right - left), far + next() * (near - far)];
    if (blade && i % 6 === 0)
      for (let k = 0; k < 6; k++)
        m.cone(x + 0.5 * next(), 0, z + 0.9 * next(), 0.045, 0.16 + 0.14 * next(), tone(blade, 0.85 + 0.3 * next()), {
          sides: 4,
        });
    else m.rock(x, 0.02, z, 0.04 + 0.09 * next() * next(), tone(stone, 0.8 + 0.4 * next()), i, { lumps: 0 });
  }
}

/** Bushes, or what `draw` makes, along the near edge: tall in the corners, low in the middle. */
export function nearEdge(m, { paints = [P.leaf, P.lightLeaf], seed = 5, count = 46, z = 17.4, half = 7.4, draw } = {}) {
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    const x = (next() * 2 - 1) * half;
    const corner = rise(3.2, half, Math.abs(x));
    const size = 0.2 + 0.16 * next() + 0.42 * corner * next();
    const depth = z + 1.7 * next() - 1.3 * corner;
    if (draw) draw(x, depth, size, i, next);
    else bush(m, x, 0, depth, size, tone(paints[i % paints.length], 0.82 + 0.24 * next()), i);
  }
}

/** A trodden way that bends from a gate at [x, z] to the near edge. */
export const wayFrom =
  ([gateX, gateZ], bend = 1.6, end = -0.6) =>
  (z) => {
    const share = Math.min(1, Math.max(0, (z - gateZ) / (19 - gateZ)));
    return gateX + (end - gateX) * rise(0, 1, share) + bend * Math.sin(share * Math.PI * 1.6) * share;
  };

/** A rugged mountain of flat faces, its foot at z; `snow` lies above a jagged line. */
function peak(m, x, z, r, h, paint, { snow, seed = 1, y = -0.4 } = {}) {
  const next = random(seed);
  const sides = 13;
  const levels = [0, 0.2, 0.42, 0.62, 0.8, 1];
  const ridges = Array.from({ length: sides }, (_, i) => (i % 2 ? 0.78 : 1.12) + 0.24 * (next() - 0.5));
  const lean = (next() - 0.5) * r * 0.3;
  const points = levels.map((t, level) =>
    ridges.map((ridge, i) => {
      const angle = ((i + 0.22 * level) / sides) * Math.PI * 2 + 0.2 * (next() - 0.5);
      const out = r * (1 - t) ** 1.18 * (1 + (ridge - 1) * (1.1 - 0.4 * t));
      const up = h * (t + (t > 0 && t < 1 ? 0.07 * (next() - 0.5) : 0));
      return [Math.sin(angle) * out + lean * t, up, Math.cos(angle) * out * 0.8];
    }),
  );
  const [rock, white] = [linear(paint), linear(snow ?? paint)];
  const positions = [];
  const colours = [];
  const face = (corners, colour) => {
    positions.push(...corners.flat());
    for (let i = 0; i < 3; i++) colours.push(...colour);
  };
  for (let level = 0; level < levels.length - 1; level++)
    for (let i = 0; i < sides; i++) {
      const j = (i + 1) % sides;
      const [a, b] = [points[level][i], points[level][j]];
      const [c, d] = [points[level + 1][j], points[level + 1][i]];
      const stone = () => rock.map((channel) => channel * (0.9 + 0.2 * next()));
      const covered = snow && (level > 2 || (level === 2 && i % 3 !== 1));
      face([a, b, c], covered ? white : stone());
      face([a, c, d], covered || (snow && level === 2) ? white : stone());
    }
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', new THREE.Float32BufferAttribute(positions, 3));
  geometry.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  geometry.computeVertexNormals();
  m.add(geometry.translate(x, y, z), paint, { rough: 1, shade: 0.14 });
}

/** A range of peaks, `[x, width, height]` each, with smaller ones between them. */
export function peaks(m, paint, list, { snow, seed = 1, z = -10 } = {}) {
  for (const [i, [x, r, h]] of list.entries()) {
    const depth = z - (i % 3) * 1.3;
    peak(m, x, depth, r, h, tone(paint, 0.95 + 0.06 * (i % 3)), { snow, seed: seed + i * 3 });
    peak(m, x + r * 0.7, depth + 1, r * 0.66, h * 0.5, tone(paint, 1.05), { seed: seed + i * 3 + 1 });
  }
}

/** Soft hills between woods and mountains: `[x, z, width, height]` each. */
export function hills(m, paint, list) {
  for (const [i, [x, z, w, h]] of list.entries())
    m.ball(x, -0.3, z, [w, h, w * 0.5], tone(paint, 0.94 + 0.06 * (i % 3)), { sides: 30, shade: 0.2, rough: 1 });
}

/* --- The sky --------------------------------------------------------------------------------------------------------------- */

/** One heap of cloud on a canvas of its own, lit from the upper left. */
function cumulus(width, next, light, shade) {
  const canvas = Object.assign(document.createElement('canvas'), { width: width * 1.3, height: width * 0.6 });
  const c = canvas.getContext('2d');
  const base = width * 0.46;
  const puffs = Array.from({ length: 17 }, () => {
    const along = next() * 2 - 1;
    const r = width * (0.06 + 0.12 * (1 - along * along) * (0.55 + 0.45 * next()));
    return [width * 0.65 + along * width * 0.46, base - r * (0.35 + 0.75 * next() * (1 - along * along)), r];
  });
  c.fillStyle = shade;
  for (const [x, y, r] of puffs) {
    c.beginPath();
    c.arc(x, y, r, 0, 7);
    c.fill();
  }
  c.globalCompositeOperation = 'source-atop';
  for (const [x, y, r] of puffs) {
    const lit = c.createRadialGradient(x - r * 0.35, y - r * 0.45, r * 0.1, x - r * 0.1, y - r * 0.1, r);
    lit.addColorStop(0, light);
    lit.addColorStop(0.55, `${light}c0`);
    lit.addColorStop(1, `${light}00`);
    c.fillStyle = lit;
    c.beginPath();
    c.arc(x, y, r, 0, 7);
    c.fill();
  }
  const dusk = c.createLinearGradient(0, base - width * 0.2, 0, base);
  dusk.addColorStop(0, `${shade}00`);
  dusk.addColorStop(1, `${shade}d0`);
  c.fillStyle = dusk;
  c.fillRect(0, 0, canvas.width, canvas.height);
  /* The foot is flat and melts into the air. */
  c.globalCompositeOperation = 'destination-out';
  const melt = c.createLinearGradient(0, base - width * 0.03, 0, base + width * 0.03);
  melt.addColorStop(0, '#0000');
  melt.addColorStop(1, '#000');
  c.fillStyle = melt;
  c.fillRect(0, 0, canvas.width, canvas.height);
  return canvas;
}

/**
 * A last touch that paints the sky behind a finished picture. `stops` are colours by share of the height; `sun` is x, y, radius
 * (shares) and colour; `clouds` lists x, y, width (shares); `wisps` is the colour of thin streaks within `band`; `stars` a number;
 * `extra(context, width, height)` paints between sky and clouds. `warmth` lays a soft light over everything from the sun's corner.
 */
export const air =
  (
    stops,
    {
      sun,
      clouds = [],
      cloud = ['#ffffff', '#c9d6ea'],
      wisps,
      band = [0.03, 0.3],
      stars = 0,
      extra,
      warmth,
      seed = 1,
    } = {},
  ) =>
  (canvas) => {
    const { width: w, height: h } = canvas;
    const c = canvas.getContext('2d');
    const next = random(seed);
    c.filter = 'none';
    c.globalAlpha = 1;
    if (warmth) {
      const [x, y, colour, strength = 0.3] = warmth;
      c.globalCompositeOperation = 'soft-light';
      const glow = c.createRadialGradient(x * w, y * h, 0, x * w, y * h, w * 0.95);
      glow.addColorStop(0, colour);
      glow.addColorStop(1, `${colour}00`);
      c.globalAlpha = strength;
      c.fillStyle = glow;
      c.fillRect(0, 0, w, h);
      c.globalAlpha = 1;
    }
    /* From here on, what is painted first lies in front. */
    c.globalCompositeOperation = 'destination-over';
    for (const [x, y, size] of clouds) {
      const heap = cumulus(size * w, next, cloud[0], cloud[1]);
      c.filter = `blur(${w * 0.0012}px)`;
      c.drawImage(heap, x * w - heap.width / 2, y * h - size * w * 0.46);
    }
    if (wisps) {
      c.filter = `blur(${w * 0.005}px)`;
      c.fillStyle = wisps;
      for (let i = 0; i < 30; i++) {
        const [x, y] = [next() * w, (band[0] + (band[1] - band[0]) * next()) * h];
        c.globalAlpha = 0.08 + 0.14 * next();
        c.beginPath();
        c.ellipse(x, y, w * (0.05 + 0.1 * next()), h * (0.004 + 0.008 * next()), 0, 0, 7);
        c.fill();
      }
    }
    c.filter = 'none';
    c.globalAlpha = 1;
    if (sun) {
      const [x, y, r, colour] = sun;
      c.fillStyle = colour;
      c.beginPath();
      c.arc(x * w, y * h, r * w, 0, 7);
      c.fill();
      const halo = c.createRadialGradient(x * w, y * h, r * w, x * w, y * h, r * w * 9);
      halo.addColorStop(0, `${colour}b0`);
      halo.addColorStop(0.3, `${colour}50`);
      halo.addColorStop(1, `${colour}00`);
      c.fillStyle = halo;
      c.fillRect(0, 0, w, h);
    }
    extra?.(c, w, h, next);
    c.fillStyle = '#ffffff';
    for (let i = 0; i < stars; i++) {
      c.globalAlpha = 0.35 + 0.65 * next();
      c.beginPath();
      c.arc(next() * w, next() * h * 0.5, w * (0.0006 + 0.0013 * next() * next()), 0, 7);
      c.fill();
    }
    c.globalAlpha = 1;
    const sky = c.createLinearGradient(0, 0, 0, h);
    for (const [at, colour] of stops) sky.addColorStop(at, colour);
    c.fillStyle = sky;
    c.fillRect(0, 0, w, h);
    c.globalCompositeOperation = 'source-over';
    return canvas;
  };
