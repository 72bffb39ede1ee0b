/**
 * The Storm Isles, seen from above: a sea with seven islands. The game puts its posts on them and its ships between them, so
 * the middle of each island and the crossings stay calm. 50 places of its map are one unit.
 */
import { LANES, soil } from '../../kit/field.js';
import { blend, patches, rise } from '../../kit/land.js';
import { bush, palm, tree } from '../../kit/nature.js';
import { cluster, ICE_GLOW } from '../../kit/wonders.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';

const ELEVATION = 52;
const TILT = Math.sin((ELEVATION * Math.PI) / 180);
/** Place on the map of 900 by 600, then width of the island in units. */
const ISLES = [
  [108, 300, 1.34],
  [270, 144, 1.2],
  [270, 456, 1.2],
  [450, 300, 1.62],
  [630, 144, 1.2],
  [630, 456, 1.2],
  [792, 300, 1.34],
];
const CENTRE = 3;
const SPOTS = ISLES.map(([x, y, r]) => [(x - 450) / 50, (y - 300) / 50 / TILT, r]);

/** How far a place lies from the nearest coast; below 0 on land. */
const fromCoast = (x, z) =>
  Math.min(
    ...SPOTS.map(([a, b, r], i) => {
      const angle = Math.atan2(z - b, x - a);
      const bays =
        0.12 * Math.sin(angle * 3 + i * 2) + 0.07 * Math.sin(angle * 5 + i) + 0.05 * patches(x * 2 + i * 9, z * 2, 0.9);
      return Math.hypot(x - a, z - b) / (1 + bays) - r;
    }),
  );

/** Rocks in open water, clear of the islands and of the middle crossing; those of the map first, then those beside it. */
const SKERRIES = (() => {
  const next = random(77);
  const inside = Array.from({ length: 46 }, () => [
    (next() * 2 - 1) * 8.7,
    (next() * 2 - 1) * 7.2,
    0.14 + 0.2 * next(),
  ]).filter(([x, z]) => fromCoast(x, z) > 0.85 && Math.abs(z) > 0.9);
  const beside = Array.from({ length: 34 }, (_, i) => [
    (i % 2 ? 1 : -1) * (9.7 + 7 * next()),
    (next() * 2 - 1) * 7.2,
    0.14 + 0.2 * next(),
  ]);
  return [...inside, ...beside];
})();
const fromRocks = (x, z) =>
  Math.min(...SKERRIES.map(([a, b, r]) => Math.hypot(x - a, (z - b) * 1.2) - r - 0.13 * patches(x + a, z, 0.3)));

const C = Object.fromEntries(
  Object.entries({
    deep: '#144a86',
    sea: '#1d6ea6',
    swell: '#2b86b8',
    shoal: '#45bccb',
    reef: '#7adcd2',
    foam: '#dff8f2',
    wet: '#d6bd86',
    sand: '#f0dba6',
    grass: '#86ab55',
    lawn: '#9cbd62',
    storm: '#5d5a94',
    crag: '#8f8bb0',
  }).map(([name, colour]) => [name, linear(colour)]),
);

/** The storm turns round the middle island. */
function whirl(x, z) {
  const [r, a] = [Math.hypot(x, z), Math.atan2(z, x)];
  return Math.sin(a * 3 + r * 1.9) * rise(5.6, 3, r) * rise(1.8, 2.5, r);
}

function colourAt(x, z) {
  const d = fromCoast(x, z);
  const central = Math.hypot(x, z) < 2.4;
  if (d < 0) {
    const beach = blend(C.wet, C.sand, rise(-0.02, -0.12, d));
    const green = central
      ? blend(C.storm, C.crag, 0.5 + patches(x, z, 0.8))
      : blend(C.grass, C.lawn, 0.5 + 0.9 * patches(x, z, 0.9));
    return blend(beach, green, rise(-0.2, -0.34, d + 0.05 * patches(x, z, 0.4)));
  }
  let sea = blend(C.deep, C.sea, 0.5 + 0.7 * patches(x, z, 3.2));
  sea = blend(sea, C.swell, 0.45 * rise(0.2, 0.9, patches(x + 0.4 * patches(x, z, 1.4), z * 2.6, 1)));
  sea = blend(sea, C.storm, 0.36 * rise(-0.3, 1, whirl(x, z)));
  sea = blend(sea, C.foam, 0.1 * rise(0.7, 1, whirl(x, z)));
  const rocks = fromRocks(x, z);
  sea = blend(blend(sea, C.shoal, 0.7 * rise(0.34, 0.02, rocks)), C.foam, 0.7 * rise(0.05, 0, Math.abs(rocks - 0.04)));
  const shallow = blend(
    blend(sea, C.shoal, rise(0.62, 0.16, d + 0.1 * patches(x, z, 0.7))),
    C.reef,
    rise(0.3, 0.02, d),
  );
  const surf = Math.min(Math.abs(d - 0.06), Math.abs(d - 0.24 - 0.04 * patches(x, z, 0.5)) + 0.012);
  return blend(shallow, C.foam, 0.85 * rise(0.045, 0.012, surf));
}

function skerries(m) {
  for (const [i, [x, z, r]] of SKERRIES.entries())
    for (let k = 0; k < 4; k++) {
      const a = k * 1.9 + i;
      const size = r * (0.4 + 0.25 * ((i + k) % 3));
      m.rock(
        x + Math.sin(a) * r * 0.5,
        0.02,
        z + Math.cos(a) * r * 0.5,
        [size, size * 1.1, size],
        k % 2 ? '#7c88a2' : '#66738f',
        i + k,
        { lumps: 0 },
      );
    }
}

function storm(m) {
  soil(m, 10.6, colourAt, (x, z) => 0.26 * rise(0.02, -0.34, fromCoast(x, z)), 0.034);
  for (const [i, [x, z, r]] of SPOTS.entries()) {
    const next = random(i + 3);
    for (let k = 0; k < 26; k++) {
      const a = k * 2.4 + 0.5 * next();
      const q = r * (0.7 + 0.26 * next());
      const [px, pz] = [x + Math.sin(a) * q, z + Math.cos(a) * q];
      const d = fromCoast(px, pz);
      if (d > -0.1) continue;
      /* Where posts and names stand, nothing tall grows. */
      if (Math.cos(a) > 0.35 && k % 3) continue;
      if (i === CENTRE) {
        if (k % 3 === 0) cluster(m, px, 0.2, pz, 0.36 + 0.16 * next(), ICE_GLOW, k);
        else m.rock(px, 0.24, pz, 0.16 + 0.14 * next(), '#6d6896', k, { lumps: 0 });
      } else if (d > -0.22) {
        if (k % 2) palm(m, px, 0.1, pz, 0.62 + 0.2 * next());
        else m.rock(px, 0.08, pz, 0.08 + 0.08 * next(), tone(P.stone, 0.95), k, { lumps: 0 });
      } else if (k % 4) tree(m, px, 0.22, pz, 0.52 + 0.26 * next(), k % 2 ? P.leaf : P.lightLeaf, k);
      else bush(m, px, 0.24, pz, 0.16, P.lightLeaf, k);
    }
  }
  skerries(m);
  m.at(-5.9, 0, 5.5, { turn: 24, roll: 17 }, () => {
    m.ball(0, 0.02, 0, [0.62, 0.24, 0.24], P.darkWood, { sides: 18 });
    m.box(0, 0.16, 0, 0.8, 0.06, 0.3, P.plank, { bevel: 0.02 });
    m.beam([0.1, 0.1, 0], [0.26, 0.95, 0], 0.03, P.darkWood);
    m.at(0.22, 0.42, 0.02, { roll: -12 }, () => m.box(0, 0, 0, 0.4, 0.4, 0.02, P.canvas, { bevel: 0 }));
  });
}

/* --- The sea beside it ------------------------------------------------------------------------------------------------------- */

/** Units across the sea that a wide window shows left and right of the map. */
const ASIDE = 8;

/** The same sea goes on, with rocks of its own; `side` is −1 at the left. */
const beside = (side) => (m) => {
  m.at(side * 13, 0, 0, () => soil(m, 9, (x, z) => colourAt(x + side * 13, z), undefined, 0.05));
  skerries(m);
};

const SEA = { ...LANES, elevation: ELEVATION, width: 18, reach: 13, shadowMap: 4096, sunFrom: [-0.9, 1, 0.4] };

export const sheets = {
  'storm-isles': {
    cell: [1800, 1200],
    quality: 0.77,
    stage: SEA,
    cells: [storm],
  },
  'storm-sides': {
    columns: 2,
    rows: 1,
    cell: [400, 600],
    quality: 0.77,
    cells: [-1, 1].map((side) => ({
      draw: beside(side),
      stage: { ...SEA, width: ASIDE, target: [side * (9 + ASIDE / 2), 0, 0], centre: [side * 13, 0, 0] },
    })),
  },
};
