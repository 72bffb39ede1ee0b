/**
 * The ground under the town: the walled field that the game fills with plots, and the woods around it. Both match the town's
 * projection: one grid step is 32 town units right and 20 down.
 */
import { blend, ground, meadow, patches, rise, sow, woodPine, woodTree } from '../../kit/land.js';
import { lamp } from '../../kit/things.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';
import { LAND } from '../../studio/stages.js';

const STEP = 32;
/** How many model units fit across a picture that is `units` town units wide. */
const across = (units) => (units / STEP) * Math.SQRT1_2;

/** The town's field reaches 14 steps to each side; its wall stands just outside, the gate in the corner towards us. */
const FIELD = 14;
const WALL = 14.35;
const GATE = 1.5;
/** Districts lie along these lines; nothing may stand there. */
const DISTRICTS = [-18, 20];

const STONE = '#cfc3ae';

/** One side of the town wall along x, from `from` to `to`; the sides towards us are lower, so that they hide no building. */
function wall(m, from, to, height) {
  const [length, middle] = [to - from, (from + to) / 2];
  m.box(middle, 0, 0, length, height, 0.62, STONE, { shade: 0.3 });
  m.box(middle, 0, 0, length, 0.2, 0.78, P.darkStone);
  m.box(middle, height - 0.05, 0, length, 0.1, 0.74, tone(STONE, 1.08), { bevel: 0.03 });
  const next = random(5);
  for (let x = from + 0.25; x < to; x += 0.5)
    for (const side of [-1, 1])
      m.box(x, height + 0.03, side * 0.29, 0.28, 0.18, 0.14, tone(STONE, 1.08), { bevel: 0.02 });
  for (let i = 0; i < length * 2.2; i++)
    m.box(
      from + next() * length,
      0.22 + next() * (height - 0.42),
      0.3,
      0.24,
      0.1,
      0.04,
      tone(STONE, 0.85 + next() * 0.22),
      { bevel: 0.01, shade: 0 },
    );
}

function wallTower(m, x, z, height, roof) {
  m.drum(x, 0, z, 0.74, height, STONE, { top: 0.62, sides: 12, shade: 0.3 });
  m.drum(x, 0, z, 0.82, 0.22, P.darkStone, { sides: 12 });
  m.drum(x, height, z, 0.66, 0.17, tone(STONE, 1.08), { top: 0.78, sides: 12 });
  m.cone(x, height + 0.16, z, 0.86, 0.85, roof, { sides: 12, shade: 0.35 });
  m.ball(x, height + 1.04, z, 0.07, P.gold, { sides: 9 });
  for (const turn of [0, 90])
    m.at(x, height * 0.55, z, { turn }, () => {
      m.box(0, -0.03, 0.64, 0.22, 0.34, 0.08, '#6b5646', { bevel: 0.01 });
      m.box(0, 0, 0.66, 0.15, 0.27, 0.08, P.window, { bevel: 0.01 });
    });
}

/** The gate looks straight at us: two towers, an arch, a road that leaves between them. */
function gate(m) {
  m.at(WALL - 0.15, 0, WALL - 0.15, { turn: 45 }, () => {
    for (const side of [-1, 1]) wallTower(m, side * 1.55, 0.1, 1.75, P.coral);
    m.box(0, 1.05, 0, 2.2, 0.5, 0.7, STONE);
    for (let i = 0; i < 4; i++)
      m.box((i - 1.5) * 0.5, 1.54, 0.28, 0.26, 0.17, 0.14, tone(STONE, 1.08), { bevel: 0.02 });
    m.at(0, 1.5, 0.38, () =>
      m.plate(
        [
          [-0.3, 0],
          [0.3, 0],
          [0.3, -0.5],
          [0, -0.72],
          [-0.3, -0.5],
        ],
        0.06,
        P.coral,
        { bevel: 0.02 },
      ),
    );
    m.at(0, 1.24, 0.43, { roll: 45 }, () => m.box(0, -0.09, 0, 0.18, 0.18, 0.05, P.gold));
    for (const side of [-1, 1]) lamp(m, side * 0.85, 0, 1.1, 0.85);
  });
}

const FOREST_FLOOR = linear('#55803f');
/** How far a place lies outside the lines of districts, where the woods begin. */
const beyondDistricts = (x, z) => Math.max(-x - 21, -z - 21, x - 23, z - 23);

/** Distance from the road that leaves the gate. */
const fromRoad = (x, z) =>
  x + z > 2 * FIELD - 2 ? Math.abs(x - z + 0.9 * Math.sin((x + z - 28) * 0.2)) * Math.SQRT1_2 : 99;

function citadel(m) {
  const next = random(17);
  const [lawn, lawnDark, path] = ['#84a25a', '#75934f', '#b3a07f'].map(linear);
  ground(m, 34, 0.22, (x, z) => {
    const inside = Math.max(Math.abs(x), Math.abs(z));
    let colour = meadow(x, z);
    if (inside < WALL)
      colour = blend(lawn, lawnDark, 0.5 + 0.5 * patches(x, z, 5)).map(
        (channel) => channel * (1 + 0.05 * patches(x, z, 1.3)),
      );
    colour = blend(colour, FOREST_FLOOR, rise(-1, 6, beyondDistricts(x, z) + 1.5 * patches(x, z, 3)));
    /* A trodden way along the wall, and the road outside the gate. */
    const way = rise(0.75, 0.35, Math.abs(inside - 13.75) + 0.12 * patches(x, z, 1.1));
    const road = rise(1.25, 0.85, fromRoad(x, z) + 0.15 * patches(x, z, 1.2));
    return blend(colour, path, Math.max(inside < WALL ? way * 0.75 : 0, road * 0.9));
  });
  for (let i = 0; i < 60; i++) {
    const t = 28.5 + i * 0.62;
    const drift = -0.45 * Math.sin((t - 28) * 0.2);
    const across_ = (next() - 0.5) * 1.9;
    m.drum(
      t / 2 + drift + across_ / 2,
      -0.03,
      t / 2 - drift - across_ / 2,
      0.14 + next() * 0.16,
      0.055,
      tone(P.paving, 0.9 + next() * 0.18),
      { sides: 7, bevel: 0.015 },
    );
  }

  m.at(0, 0, -WALL, () => wall(m, -WALL, WALL, 0.9));
  m.at(-WALL, 0, 0, { turn: 90 }, () => wall(m, -WALL, WALL, 0.9));
  m.at(0, 0, WALL, () => wall(m, -WALL, WALL - GATE, 0.6));
  m.at(WALL, 0, 0, { turn: 90 }, () => wall(m, GATE - WALL, WALL, 0.6));
  for (const [x, z, height] of [
    [0, -WALL, 1.5],
    [-WALL, 0, 1.5],
    [7.4, -WALL, 1.3],
    [-WALL, 7.4, 1.3],
    [-7.4, -WALL, 1.3],
    [-WALL, -7.4, 1.3],
    [WALL, -WALL, 1.6],
    [-WALL, WALL, 1.6],
    [0, WALL + 0.2, 1.1],
    [WALL + 0.2, 0, 1.1],
  ])
    wallTower(m, x, z, height, P.teal);
  /* The far corner stays low: the game fades the picture's upper edge there. */
  m.drum(-WALL, 0, -WALL, 0.7, 1, STONE, { sides: 12, shade: 0.3 });
  m.around(-WALL, 0.98, -WALL, 9, () => m.box(0, 0, 0.58, 0.24, 0.18, 0.13, tone(STONE, 1.08), { bevel: 0.02 }));
  gate(m);

  const clear = (x, z) => {
    const outside = Math.max(Math.abs(x), Math.abs(z)) > 15.9;
    return outside && fromRoad(x, z) > 1.7;
  };
  const wood = (x, z) =>
    clear(x, z) && Math.min(...[x, z].map((v) => Math.min(...DISTRICTS.map((line) => Math.abs(v - line))))) > 3.1;
  const seen = (x, z) => Math.abs(x - z) < 34 && Math.abs(x + z) < 35;
  for (let i = 0; i < 5200; i++) {
    const [x, z] = [(next() - 0.5) * 68, (next() - 0.5) * 68];
    const far = beyondDistricts(x, z);
    if (!seen(x, z) || !wood(x, z) || far < 0 || next() > 0.25 + far * 0.16) continue;
    (next() < 0.62 ? woodPine : woodTree)(m, x, 0, z, 0.95 + next() * 0.75, i);
  }
  const inTown = (x, z) => Math.max(Math.abs(x), Math.abs(z)) < WALL;
  sow(
    m,
    next,
    33,
    3000,
    (x, z) => seen(x, z) && (inTown(x, z) ? Math.max(Math.abs(x), Math.abs(z)) < 13.2 && next() < 0.5 : clear(x, z)),
    inTown,
  );
}

/* --- The volcanic hollow of the capital; the town takes the woods in the lower quarter for its surroundings ------------------------------- */

const WOODS_SIZE = 1254;
/** Town units across the picture of the woods. */
const WOODS_UNITS = 2500;
const HOLLOW = { x: 627, y: 604, radius: 300 };
const DEEP_WOODS = linear('#41692f');
/** Model units for one pixel, and the squeeze of the ground towards the eye. */
const PIXEL = across(WOODS_UNITS) / WOODS_SIZE;
const SQUEEZE = 0.625;

/** How far a place lies from the hollow's middle, in pixels of the picture. */
function fromHollow(x, z) {
  const right = ((x - z) * Math.SQRT1_2) / PIXEL;
  const down = ((x + z) * Math.SQRT1_2 * SQUEEZE) / PIXEL + (WOODS_SIZE / 2 - HOLLOW.y);
  return [Math.hypot(right, down), Math.atan2(down, right)];
}

/**
 * What lies round the hollow, as on the continent, into which the world map fades this picture: meadow, sand to the right (0 to 1),
 * and closed woods (0 to 1) in the lower part.
 */
function surroundings(x, z) {
  const [r, a] = fromHollow(x, z);
  const [right, down] = [HOLLOW.x + r * Math.cos(a), HOLLOW.y + r * Math.sin(a)];
  const drift = 26 * patches(x, z, 5) + 12 * patches(x, z, 1.7);
  const woods_ = rise(838, 905, down + drift);
  const sand = rise(-14, 14, right - 742 - 0.88 * Math.abs(down - 452) + 2 * drift) * (1 - woods_);
  return [sand, woods_];
}

function woods(m) {
  const next = random(29);
  const [basalt, ash, lava, hot, floor] = ['#4a4152', '#7d6e66', '#ff5a1c', '#ffb43a', '#55803f'].map(linear);
  const [grass, sunny, dune, pale] = ['#7f9f50', '#98ad58', '#dab078', '#eccb8e'].map(linear);
  /* 1 in a stream of lava, 0 away from it: a ring round the plateau, and seven streams running outwards. */
  const lavaAt = (x, z) => {
    const [r, a] = fromHollow(x, z);
    const ring = Math.abs(r - 158 - 10 * patches(x, z, 3)) - 13;
    const bend = a + 0.25 * Math.sin(r * 0.03) + 0.1 * patches(x, z, 4);
    const stream = r > 150 && r < 270 ? Math.abs(Math.sin(bend * 3.5)) * r * 0.28 - 7 + (r - 150) * 0.03 : 99;
    return rise(9, -4, Math.min(ring, stream));
  };
  const height = (x, z) => {
    const [r] = fromHollow(x, z);
    const rim = 1.7 * Math.exp(-(((r - 285) / 34) ** 2)) + 0.5 * rise(175, 120, r);
    const bed = lavaAt(x, z);
    return rim * (1 + 0.35 * patches(x, z, 1.6)) * (1 - bed) - 0.4 * bed;
  };
  const colourAt = (x, z) => {
    const [r] = fromHollow(x, z);
    const rough = 0.6 * patches(x, z, 2.4) + 0.4 * patches(x, z, 0.9);
    const [sand, closed] = surroundings(x, z);
    const open = blend(blend(grass, sunny, 0.5 + 0.8 * rough), blend(dune, pale, 0.5 + rough), sand);
    const forest = blend(open, blend(floor, DEEP_WOODS, 0.5 + 0.5 * rough), closed);
    const burnt = blend(blend(basalt, ash, 0.35 + 0.4 * rough), ash, rise(230, 330, r));
    return blend(forest, burnt, rise(HOLLOW.radius + 42, HOLLOW.radius - 8, r + 16 * rough));
  };
  const half = across(WOODS_UNITS) * 1.32;
  ground(m, half, 0.14, colourAt, height);
  /* The lava is one level sheet; it shows where its beds lie lower. */
  ground(
    m,
    27,
    0.5,
    (x, z) => blend(hot, lava, 0.5 + 0.6 * patches(x, z, 1.2)),
    (x, z) => (fromHollow(x, z)[0] < 300 ? -0.12 : -3),
    { glow: 0.55, night: 1.6 },
  );
  for (let i = 0; i < 420; i++) {
    const [x, z] = [(next() - 0.5) * 60, (next() - 0.5) * 60];
    const [r] = fromHollow(x, z);
    if (r > 335 || r < 60 || lavaAt(x, z) > 0.05) continue;
    const size = r > 240 ? 0.5 + next() * 0.7 : 0.2 + next() * 0.35;
    m.rock(
      x,
      height(x, z) + size * 0.2,
      z,
      [size, size * (0.7 + next() * 0.7), size],
      tone('#6a5f70', 0.8 + next() * 0.4),
      i % 37,
      { lumps: 0 },
    );
    if (next() < 0.09) m.crystal(x + size, height(x, z), z + size, 0.16, 0.7, P.amber);
  }
  const seen = (x, z) =>
    Math.abs(x - z) * Math.SQRT1_2 < across(WOODS_UNITS) / 2 + 1.5 &&
    Math.abs(x + z) * Math.SQRT1_2 * SQUEEZE < across(WOODS_UNITS) / 2 + 2.5;
  for (let i = 0; i < 30000; i++) {
    const [x, z] = [(next() - 0.5) * 2 * half, (next() - 0.5) * 2 * half];
    if (!seen(x, z) || next() > 0.62 + 0.3 * patches(x, z, 5)) continue;
    const [r] = fromHollow(x, z);
    if (r < 318) continue;
    const [sand, closed] = surroundings(x, z);
    const grove = 0.6 * patches(x + 40, z, 4.2) + 0.4 * patches(x, z + 40, 1.8);
    if (closed < 0.5) {
      const luck = next();
      if (sand > 0.4) {
        if (luck < 0.025) m.rock(x, 0.1, z, [0.5, 0.36, 0.42], '#b9754c', i % 30, { lumps: 0 });
        else if (luck < 0.05) m.drum(x, 0, z, 0.14, 0.9, '#5f9a58', { sides: 6 });
        continue;
      }
      if (luck > 0.02 + 0.9 * rise(0.06, 0.26, grove)) {
        if (luck > 0.97) m.rock(x, 0.08, z, [0.3, 0.2, 0.26], P.stone, i % 30, { lumps: 0 });
        continue;
      }
    }
    (next() < 0.6 ? woodPine : woodTree)(m, x, height(x, z), z, 1.1 + next() * 0.85, i);
  }
}

export const sheets = {
  citadel: {
    cell: [2080, 1300],
    stage: { ...LAND, width: across(2080), reach: 34 },
    quality: 0.72,
    cells: [citadel],
  },
  terrain: {
    cell: [WOODS_SIZE, WOODS_SIZE],
    stage: { ...LAND, width: across(WOODS_UNITS), reach: 48, passes: 24 },
    quality: 0.72,
    cells: [woods],
  },
};
