/**
 * The land of both world maps, seen from above: snow in the north, desert in the east, lagoons in the south, woods in the west
 * and the capital's volcanic hollow in the middle. The game reads the ground under a sector from this picture's colours, so
 * borders and colours are part of its rules; `REGIONS` keeps them.
 */
import { cactus, DESERT, FINDS, palmTree, pine, roundTree } from '../../kit/far-land.js';
import { blend, ground, patches, rise } from '../../kit/land.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';
import { LAND } from '../../studio/stages.js';

const PIXELS = 2048;
/** Model units across the picture; a sector of the board is about 2.7 units wide. */
const WIDTH = 100;
/** The ground is squeezed towards the eye. */
const SQUEEZE = 0.625;
/** All of these pictures look north, under one sun. */
const ABOVE = { ...LAND, azimuth: 0, sunFrom: [-0.9, 1.05, 0.12] };
/** Model units that are drawn beyond each edge. */
const MARGIN = 5;
const HALF = WIDTH / 2 + MARGIN;
const WATER = -0.14;
const SEABED = -1.3;

/** Noise of some octaves at a place, about -1 to 1. */
const rough = (u, v, size) =>
  0.55 * patches(u, v, size) + 0.3 * patches(u + 31, v, size * 0.47) + 0.15 * patches(u, v + 17, size * 0.22);
/** Jagged ranges between 0 and 1. */
function crests(u, v) {
  const [a, b, c] = [7.5, 3.4, 1.5].map((size, i) => 1 - Math.abs(patches(u + 23 * i, v, size)) * 1.5);
  const main = Math.max(0, a) ** 2;
  return main * (0.62 + 0.3 * Math.max(0, b) ** 2 + 0.16 * Math.max(0, c));
}

/** How deep a place lies inside each region, in shares of the picture; below 0 outside. x and y run from 0 to 1. */
const REGIONS = {
  snow: (x, y) => (0.39 - 0.77 * Math.abs(x - 0.47) - y) / 1.26,
  desert: (x, y) => (x - 0.52 - 0.88 * Math.abs(y - 0.49)) / 1.33,
  lagoon: (_, y) => y - 0.675,
  forest: (x) => 0.15 - x,
};
const HOLLOW = { x: 0.5, y: 0.524, radius: 0.08 };
/** The southern city stands on an island of its own. */
const SOUTH_CITY = { x: 0.5, y: 0.743 };

/** Streams from the snow to the lagoons and into a lake, as points of the picture. */
const STREAMS = [
  [
    [0.36, 0.27],
    [0.33, 0.34],
    [0.365, 0.42],
    [0.33, 0.5],
    [0.375, 0.59],
    [0.35, 0.7],
  ],
  [
    [0.16, 0.16],
    [0.2, 0.27],
    [0.17, 0.37],
    [0.215, 0.46],
    [0.18, 0.56],
    [0.22, 0.7],
  ],
  [
    [0.6, 0.27],
    [0.63, 0.33],
    [0.59, 0.4],
    [0.625, 0.45],
  ],
];
/** Still water: x, y, radius. Those in the snow are frozen, those in the desert have palms. */
const LAKES = [
  [0.63, 0.462, 0.015],
  [0.345, 0.47, 0.018],
  [0.08, 0.5, 0.02],
  [0.43, 0.64, 0.012],
  [0.29, 0.1, 0.024],
  [0.62, 0.14, 0.026],
  [0.8, 0.4, 0.014],
  [0.87, 0.7, 0.016],
];

/** The same way with its corners cut off. */
function smooth(points) {
  const cut = points.slice(1).flatMap(([bx, by], i) => {
    const [ax, ay] = points[i];
    return [0.25, 0.75].map((t) => [ax + (bx - ax) * t, ay + (by - ay) * t]);
  });
  return [points[0], ...cut, points.at(-1)];
}
const COURSES = STREAMS.map((stream) => smooth(smooth(stream)));

function toSegment(x, y, [ax, ay], [bx, by]) {
  const [dx, dy] = [bx - ax, by - ay];
  const t = Math.min(1, Math.max(0, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy)));
  return Math.hypot(x - ax - dx * t, y - ay - dy * t);
}

/** How far a place lies from running water, in shares of the picture. */
function fromStream(x, y) {
  let nearest = 1;
  for (const course of COURSES)
    for (let i = 1; i < course.length; i++)
      nearest = Math.min(nearest, toSegment(x, y, course[i - 1], course[i]) - 0.0018 - 0.0026 * (i / course.length));
  for (const [lx, ly, r] of LAKES) nearest = Math.min(nearest, Math.hypot(x - lx, (y - ly) * 1.35) - r);
  return nearest;
}

/**
 * Everything about the ground at a place: the weight of each region, its height and its distance from water and hollow.
 * `u` and `v` are model units right and down of the picture's middle.
 */
function survey(u, v) {
  const [x, y] = [u / WIDTH + 0.5, v / WIDTH + 0.5];
  const drift = 0.05 * patches(u, v, 11) + 0.022 * patches(u + 5, v, 4) + 0.008 * patches(u, v, 1.6);
  const snowy = REGIONS.snow(x, y) + 0.7 * drift;
  const snow = rise(-0.01, 0.014, snowy);
  const desert = rise(-0.014, 0.014, REGIONS.desert(x, y) - 0.7 * drift) * (1 - snow);
  const lagoon = rise(-0.02, 0.02, REGIONS.lagoon(x, y) + 0.8 * drift) * (1 - desert);
  const forest = rise(-0.02, 0.03, REGIONS.forest(x, y) + drift) * (1 - snow) * (1 - lagoon);
  const hollow = Math.hypot(x - HOLLOW.x, y - HOLLOW.y) / HOLLOW.radius + 0.1 * patches(u, v, 3.5);
  const meadow = Math.max(0, 1 - snow - desert - lagoon - forest);
  const water = fromStream(
    x + 0.011 * patches(u, v, 4.5) + 0.004 * patches(u, v, 1.5),
    y + 0.008 * patches(u + 7, v, 3.6) + 0.003 * patches(u + 7, v, 1.5),
  );

  const mountains = 0.2 + 4.4 * crests(u, v) * rise(0.004, 0.06, snowy) * rise(0.002, 0.03, water);
  const table = rough(u + 50, v, 7) + 0.07 * patches(u, v, 0.9);
  const mesa = rise(0.14, 0.19, table) + 0.8 * rise(0.34, 0.39, table);
  const wave = 0.5 + 0.5 * Math.sin(u * 0.7 + v * 1.5 + 4 * patches(u, v, 9));
  const dunes = 0.66 * wave * wave * rise(0.1, -0.2, table);
  const isle = Math.max(
    rough(u + 9, v + 4, 8.5) - 0.12,
    patches(u + 3, v, 3.1) - 0.62,
    1.2 - Math.hypot(x - SOUTH_CITY.x, (y - SOUTH_CITY.y) * 1.15) / 0.042,
  );
  let height =
    snow * mountains +
    desert * (0.15 + 0.85 * mesa + dunes) +
    lagoon * Math.max(-1.3, Math.min(0.4, 1.7 * isle)) +
    (forest + meadow) * Math.max(0.04, 0.3 + 0.95 * rough(u, v, 8)) +
    /* Small bumps everywhere catch the light. */
    (1 - lagoon) * (0.2 * patches(u, v + 60, 2.6) + 0.05 * patches(u, v + 60, 1));
  if (water < 0.014 && lagoon < 0.95)
    height +=
      (WATER - 0.1 + Math.min(0.2, 60 * Math.max(0, water)) - height) *
      rise(0.012, 0.002, water) *
      rise(0.95, 0.7, lagoon);
  /* No puddles beside the waters that are meant. */
  if (water > 0.003) height = Math.max(height, WATER + 0.03 - 1.2 * rise(0.05, 0.35, lagoon));
  const place = { x, y, u, v, snow, desert, lagoon, forest, meadow, hollow, mesa, water, height };
  if (hollow < 1.7) place.height += (craterHeight(place) - height) * rise(1.5, 1.1, hollow);
  return Math.max(Math.abs(u), Math.abs(v)) > WIDTH / 2 ? atCoast(place) : place;
}

/** Beyond the world's edge the same land runs on to its coast: snow breaks off, meadows and deserts end in a beach. */
function atCoast(place) {
  const { u, v, snow, desert, lagoon } = place;
  const out = Math.hypot(Math.max(0, Math.abs(u) - WIDTH / 2), Math.max(0, Math.abs(v) - WIDTH / 2));
  const cape = 2.7 + 1.7 * patches(u + 400, v, 6.2) + 0.8 * patches(u, v + 400, 2.3) + 0.25 * patches(u, v, 0.8);
  /* Model units from the waterline; the edge itself stays as it is. */
  const inland = Math.max(cape - out, 1.5 - 1.6 * out);
  const open = rise(1, 0, inland);
  const beach = rise(0.8, 0.35, inland);
  /* Islands lie off the coast, none in the ice and none where the picture ends. */
  const isle = patches(u + 30, v + 12, 2.4) - 0.62 - 2 * snow - rise(8, 11, out);
  /* Lagoons open to the sea without a bar. */
  const deep = SEABED + (WATER - 0.06 - SEABED) * Math.exp(0.6 * Math.min(0, inland));
  const mouth = Math.min(deep, -0.75);
  const bed = deep + (mouth - deep) * rise(WATER, WATER - 0.25, place.height);
  const off = SEABED * rise(3, 1.6, -inland);
  const floor = Math.max(bed, (isle > 0 ? Math.min(0.32, 1.6 * isle) : 4.5 * isle) + off);
  const slope = Math.min(place.height, 0.3 + (snow > 0.5 ? 3.4 : 1.6) * Math.max(0, inland));
  return {
    ...place,
    snow: snow * (1 - beach),
    desert: desert * (1 - beach),
    forest: place.forest * (1 - beach),
    lagoon: lagoon + (1 - lagoon) * beach,
    cold: snow,
    dry: desert,
    height: slope + (floor - slope) * open,
  };
}

/** 1 in a stream of lava: a ring round the capital's plateau, and arms that run out through the rim. */
function lavaAt({ u, v, x, y, hollow }) {
  if (hollow > 1.3) return 0;
  const angle = Math.atan2(y - HOLLOW.y, x - HOLLOW.x) + 0.7 * patches(u, v, 4) + 0.8 * hollow;
  const arm = hollow < 0.55 ? 1 : Math.abs(Math.sin(angle * 2.5)) * hollow * 0.6 + 0.1 * Math.max(0, hollow - 0.75);
  const ring = Math.abs(hollow - 0.56 - 0.06 * patches(u, v, 1.7)) * 0.9;
  return rise(0.1, 0.045, Math.min(arm, ring));
}

function craterHeight(place) {
  const { u, v, hollow } = place;
  const rim = 1.9 * Math.exp(-(((hollow - 1.04) / 0.17) ** 2)) * (0.75 + 0.7 * crests(u, v));
  return 0.25 + (rim + 0.35 * rise(0.52, 0.36, hollow)) * (1 - 0.8 * lavaAt(place));
}

const C = Object.fromEntries(
  Object.entries({
    snow: '#e2ebfa',
    ice: '#b9d3f0',
    crag: '#7b8aab',
    sand: '#dab078',
    dune: '#eccb8e',
    redRock: '#bd7448',
    meadow: '#7f9f50',
    sunny: '#98ad58',
    shady: '#6b8e4a',
    wheat: '#cdb45a',
    green: '#83a94a',
    clover: '#6f9c4c',
    earth: '#a08a56',
    young: '#a3bb5c',
    hedge: '#557a3c',
    forest: '#517a40',
    isle: '#7fa04f',
    beach: '#efdfb0',
    shallow: '#4fc9c4',
    deep: '#14709c',
    foam: '#e4f8ec',
    stream: '#2b714f',
    bank: '#a9b06a',
    frozen: '#a3cdea',
    basalt: '#51465a',
    ash: '#7b6a66',
    lava: '#ff6a1c',
    hot: '#ffa83a',
  }).map(([name, colour]) => [name, linear(colour)]),
);

/** Whether people till the ground at a place: open meadow near their settlements. */
const tilled = ({ u, v, meadow, water, hollow }) =>
  meadow > 0.98 &&
  hollow > 1.75 &&
  water > 0.011 &&
  patches(u + 200, v + 90, 5.2) > 0.36 &&
  rough(u + 120, v + 40, 6.5) < 0.02;

/** Fields between hedges, each with its crop in rows. Right of the middle none is golden: there the game takes gold for desert. */
function fields(m, wanted = () => true) {
  const next = random(63);
  const lean = 17;
  const [cos, sin] = [Math.cos((lean * Math.PI) / 180), Math.sin((lean * Math.PI) / 180)];
  const [wide, deep] = [1.75, 1.7];
  for (let j = -60; j <= 60; j++)
    for (let i = -60; i <= 60; i++) {
      const [a, b] = [(i + (j % 2 ? 0.4 : 0)) * wide, j * deep];
      const [x, z] = [a * cos + b * sin, b * cos - a * sin];
      const place = survey(x, z * SQUEEZE);
      const kind = Math.floor(next() * 5);
      if (Math.abs(x) > HALF || !tilled(place) || !wanted(x, z * SQUEEZE)) continue;
      const crop = [C.wheat, C.green, C.clover, C.earth, C.young][place.x > 0.46 && kind !== 3 ? 1 + (kind % 2) : kind];
      m.at(x, place.height, z, { turn: lean }, () => {
        m.box(0, -0.5, 0, wide * 0.98, 0.53, deep * 0.98, C.hedge, { bevel: 0, shade: 0 });
        m.box(0, -0.4, 0, wide * 0.86, 0.47, deep * 0.84, crop, { bevel: 0, shade: 0 });
        for (let k = 0; k < 4; k++)
          m.box(0, 0, (k - 1.5) * deep * 0.2, wide * 0.8, 0.12, deep * 0.09, tone(crop, 1.14), {
            bevel: 0,
            shade: 0.1,
          });
        if (next() < 0.16) roundTree(m, WOODS[kind], i & 15);
      });
    }
}

/** A border between two kinds of ground, broken up into tongues and islands instead of fading. */
const torn = (share, u, v) =>
  rise(0.34, 0.66, share + 1.5 * share * (1 - share) * (0.6 * patches(u, v, 0.95) + 0.5 * patches(u + 9, v, 0.42)));

function colourAt(u, v) {
  const place = survey(u, v);
  const { lagoon, forest, hollow, height, mesa, water } = place;
  const snow = torn(place.snow, u, v);
  const desert = torn(place.desert, u, v) * (1 - snow);
  const meadow = Math.max(0, 1 - snow - desert - lagoon - forest);
  const patch = rough(u + 70, v, 5);
  const fine = 1 + 0.06 * patches(u, v, 1.1);
  const mix = [0, 0, 0];
  const pour = (share, colour) => {
    if (share > 0) for (let i = 0; i < 3; i++) mix[i] += share * colour[i];
  };
  if (snow > 0) {
    /* Bare rock shows where the ground falls steeply. */
    const fall = Math.abs(survey(u + 0.25, v).height - height) + Math.abs(survey(u, v + 0.16).height - height);
    pour(snow, blend(blend(C.snow, C.ice, 0.4 - 0.6 * patch), C.crag, rise(0.26, 0.5, fall)));
  }
  pour(desert, blend(blend(C.sand, C.dune, 0.5 + patch), C.redRock, 0.8 * Math.min(1, mesa)));
  pour(meadow, patch > 0 ? blend(C.meadow, C.sunny, patch * 2.2) : blend(C.meadow, C.shady, -patch * 2.2));
  pour(forest, blend(C.forest, C.sunny, 0.9 * rise(0.1, -0.3, patch)));
  if (lagoon > 0) {
    const depth = WATER - height;
    const bank = blend(C.beach, C.snow, place.cold ?? 0);
    const land = blend(bank, place.dry > 0.5 ? C.dune : place.cold > 0.5 ? C.ice : C.isle, rise(0.08, 0.2, -depth));
    const swell = 0.12 * patches(u + 0.5 * patches(u, v, 1.2), v * 2.4, 0.9);
    const sea = blend(C.shallow, C.deep, rise(0.04, 0.9, depth + 0.25 * patch + swell));
    pour(lagoon, depth > 0 ? blend(C.foam, sea, rise(0.02, 0.09, depth)) : land);
  }
  let colour = mix.map((channel) => channel * fine);
  if (water < 0.02 && lagoon < 0.95) {
    const oasis = desert > 0.5;
    colour = blend(
      colour,
      oasis ? C.meadow : C.bank,
      rise(oasis ? 0.016 : 0.006, 0.002, water) * (snow > 0.5 ? 0 : 0.8),
    );
    colour = blend(colour, snow > 0.5 ? C.frozen : C.stream, rise(0.0016, 0.0004, water));
  }
  if (hollow < 1.6) {
    const rock = blend(C.basalt, C.ash, 0.4 + patch);
    colour = blend(colour, rock, rise(1.42, 1.12, hollow + 0.15 * patch));
    colour = blend(colour, C.lava, 0.6 * rise(0.2, 0.7, lavaAt(place)));
  }
  return colour;
}

const WOODS = ['#44864a', '#4f9148', '#5a9c4c', '#3c7a4a', '#6aa84c'];

/** What stands at a place, or nothing; `luck` is a number from 0 to 1. */
function plantAt(place, luck) {
  const { snow, desert, lagoon, forest, hollow, height, water, u, v } = place;
  if (hollow < 1.32) return hollow > 0.9 && luck < 0.3 && lavaAt(place) < 0.05 ? 'basalt' : null;
  if (water < 0.005) return null;
  const grove = rough(u + 120, v + 40, 6.5);
  if (snow > 0.5) return grove > 0 && height < 0.95 && luck < 0.5 ? 'snowy' : null;
  if (desert > 0.5) {
    if (water < 0.013) return luck < 0.4 ? 'palm' : null;
    return luck < 0.022 ? 'cactus' : luck > 0.982 ? 'stone' : null;
  }
  if (lagoon > 0.5) {
    if (height < WATER + 0.14 || place.cold > 0.4) return null;
    return luck < 0.16 ? 'palm' : luck > 0.66 && grove > 0 ? 'round' : null;
  }
  if (tilled(place)) return null;
  const woods = forest > 0.3 ? grove + 0.55 : grove;
  if (luck > 0.012 + 0.85 * rise(0.05, 0.2, woods)) return luck > 0.996 ? 'stone' : luck > 0.8 ? 'grass' : null;
  return patches(u, v, 11) + luck > 0.3 ? 'round' : 'pine';
}

/** How far plants were first set; those of the coast stand beyond. */
const PLANTED = [WIDTH + 3, WIDTH + 4];

function plants(m, wanted = () => true) {
  sow(m, 41, 42000, PLANTED, wanted);
}

function coastPlants(m, wanted) {
  const beyond = (u, v) => Math.abs(u) > PLANTED[0] / 2 || Math.abs(v) > PLANTED[1] / 2;
  sow(m, 43, 52000, [WIDTH + 14, WIDTH + 14], (u, v) => beyond(u, v) && wanted(u, v));
}

function sow(m, seed, count, [wide, deep], wanted) {
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    const [u, v] = [(next() - 0.5) * wide, (next() - 0.5) * deep];
    const place = survey(u, v);
    const kind = plantAt(place, next());
    const size = 0.62 + next() * 0.42;
    if (!kind || !wanted(u, v)) continue;
    m.at(u, place.height - 0.03, v / SQUEEZE, { turn: i * 47, scale: size }, () => {
      if (kind === 'snowy') pine(m, '#4f8078', true);
      else if (kind === 'pine') pine(m, WOODS[i % 4]);
      else if (kind === 'round') roundTree(m, i % 61 ? WOODS[1 + (i % 4)] : P.autumn, i % 30);
      else if (kind === 'grass') m.cone(0, 0, 0, 0.1, 0.24, P.lightLeaf, { sides: 4 });
      else if (kind === 'palm') palmTree(m);
      else if (kind === 'cactus') cactus(m);
      else if (kind === 'basalt') m.rock(0, 0.2, 0, [0.5, 0.55, 0.5], '#6a5f70', i % 30, { lumps: 0 });
      else m.rock(0, 0.08, 0, [0.3, 0.24, 0.26], place.desert > 0.5 ? '#b9754c' : P.stone, i % 30, { lumps: 0 });
    });
  }
}

const RARE = ['arch', 'columns', 'camp', 'boulders', 'boulders'];

/** Grown after everything else, so that the rest of the picture stays as it was. */
function badlands(m, wanted) {
  const next = random(97);
  const side = WIDTH + 12;
  for (let i = 0; i < 21000; i++) {
    const [u, v, luck, size] = [(next() - 0.5) * side, (next() - 0.5) * side, next(), 0.75 + 0.5 * next()];
    if (u < 0 || !wanted(u, v)) continue;
    const { desert, mesa, water, hollow, height } = survey(u, v);
    if (desert < 0.9 || hollow < 1.7 || water < 0.012 || (mesa > 0.05 && mesa < 0.95)) continue;
    /* Life keeps together in hollows. */
    const grove = patches(u + 500, v, 4.2);
    const kind =
      luck > 0.992
        ? RARE[i % RARE.length]
        : mesa > 0.5 || luck > 0.1 + 0.62 * rise(0.1, 0.55, grove)
          ? null
          : ['bush', 'cactus', 'bush', 'dead', 'bush', 'boulders'][i % 6];
    if (!kind) continue;
    m.at(u, height - 0.02, v / SQUEEZE, { turn: i * 47, scale: size }, () =>
      kind === 'cactus' ? cactus(m) : DESERT[kind](m, i),
    );
  }
}

/**
 * What there is to find: kind, x and y as shares of the picture, turn. Large ones stand where four of the strategic map's
 * sectors meet: nobody builds there.
 */
const PLACES = [
  ['boat', 0.1, 0.8, 30],
  ['boat', 0.21, 0.93, -40],
  ['boat', 0.3, 0.79, 80],
  ['boat', 0.7, 0.86, 20],
  ['boat', 0.8, 0.82, -60],
  ['boat', 0.56, 0.95, 10],
  ['boat', 0.84, 0.95, 50],
  ['mill', 0.24, 0.45, 0],
  ['mill', 0.32, 0.6, 20],
  ['mill', 0.4, 0.4, -20],
  ['mill', 0.56, 0.65, 10],
  ['pyramid', 0.76, 0.35, 20],
  ['pyramid', 0.8, 0.35, 20],
  ['pyramid', 0.92, 0.55, -10],
  ['ribs', 0.72, 0.5, 30],
  ['ribs', 0.88, 0.15, -40],
  ['stones', 0.12, 0.65, 0],
  ['stones', 0.04, 0.3, 0],
  ['stones', 0.32, 0.35, 0],
  ['ice', 0.24, 0.05, 0],
  ['ice', 0.48, 0.2, 0],
  ['ice', 0.72, 0.05, 0],
  ['ice', 0.52, 0.25, 0],
  ['light', 0.075, 0.9, 0],
  ['light', 0.66, 0.79, 0],
  /* Off the coast. */
  ['berg', 0.17, -0.055, 10],
  ['berg', 0.26, -0.08, 70],
  ['berg', 0.33, -0.052, -30],
  ['berg', 0.42, -0.095, 0],
  ['berg', 0.5, -0.06, 120],
  ['berg', 0.585, -0.085, 40],
  ['berg', 0.66, -0.056, -60],
  ['berg', 0.75, -0.09, 20],
  ['berg', 0.81, -0.06, 90],
  ['whale', 0.37, -0.09, 20],
  ['whale', -0.075, 0.55, -50],
  ['whale', 1.08, 0.86, 130],
  ['serpent', 1.09, 0.4, 20],
  ['serpent', 0.62, 1.09, -20],
  ['ship', -0.07, 0.18, 60],
  ['ship', 1.07, 0.52, -70],
  ['ship', 0.22, 1.085, 10],
  ['ship', 0.9, -0.07, 160],
  ['boat', -0.05, 0.36, 30],
  ['boat', -0.06, 0.76, -40],
  ['boat', 1.05, 0.13, 70],
  ['boat', 1.06, 0.7, 0],
  ['boat', 0.42, 1.06, 50],
  ['boat', 0.8, 1.07, -20],
];
const AFLOAT = ['boat', 'ship', 'berg', 'whale', 'serpent'];

function finds(m) {
  for (const [kind, x, y, turn] of PLACES) {
    const [u, v] = [(x - 0.5) * WIDTH, (y - 0.5) * WIDTH];
    const afloat = AFLOAT.includes(kind);
    const { height } = survey(u, v);
    /* A boat needs water below it, everything else dry ground. */
    if (afloat !== height < WATER) continue;
    m.at(u, afloat ? WATER : height, v / SQUEEZE, { turn, scale: 1.45 }, () => FINDS[kind](m));
  }
}

/** From afar half of the desert's life is enough, or nobody finds the sites; it is the same half in all pictures. */
function thinned(wanted = () => true) {
  const luck = random(5);
  return (u, v) => luck() < 0.5 && wanted(u, v);
}

function continent(m) {
  m.at(0, 0, 0, { scale: [1, 1, 1 / SQUEEZE] }, () => {
    ground(m, HALF, 0.125, colourAt, (u, v) => survey(u, v).height);
    /* The hollow's lava is a sheet of its own, which rises above the ground where it flows. */
    const middle = (HOLLOW.y - 0.5) * WIDTH;
    const surface = (u, v) => {
      const place = survey(u, v + middle);
      return place.height + 0.5 * (lavaAt(place) - 0.5);
    };
    const heat = (u, v) => blend(C.lava, C.hot, 0.5 + 0.8 * patches(u, v, 1.3));
    m.at(0, 0, middle, () => ground(m, 10.5, 0.15, heat, surface, { glow: 0.5 }));
  });
  m.box(0, WATER - 0.02, 0, 2 * HALF, 0.02, (2 * HALF) / SQUEEZE, '#7fdfe2', {
    glass: true,
    opacity: 0.2,
    rough: 0.12,
    bevel: 0,
    shade: 0,
  });
  fields(m);
  plants(m);
  badlands(m, thinned());
  finds(m);
}

/* --- The same land from close by: 8 × 8 pictures, each with a rim that overlaps its neighbours. --- */

const SQUARES = 8;
const SPAN = WIDTH / SQUARES;
const SQUARE_PIXELS = 1024;
const RIM = 16;

/** Where the strategic map builds its sites, so that no tree stands on them. */
const SITES = Array.from({ length: 500 }, (_, i) => {
  const id = i + 1;
  const [column, row] = [i % 25, Math.floor(i / 25)];
  const noise = (n) => {
    const wave = Math.sin(n * 78.233 + 43.1) * 43758.545;
    return wave - Math.floor(wave);
  };
  const major = id === 263 || (column % 5 === 2 && row % 4 === 1) || (column % 5 === 4 && row % 4 === 2);
  const [dx, dy] = major ? [0, 0] : [(noise(id) - 0.5) * 6, (noise(id + 71) - 0.5) * 7];
  return { u: (column * 20 + 10 + dx) / 5 - 50, v: (row * 25 + 12 + dy) / 5 - 50, room: major ? 1.25 : 0.85 };
});

/** Small things that only show from close by: tufts, flowers, pebbles, crests of waves. */
function trifles(m, wanted, [u0, v0], half) {
  const cell = 0.42;
  for (let j = Math.floor((v0 - half) / cell); j <= (v0 + half) / cell; j++)
    for (let i = Math.floor((u0 - half) / cell); i <= (u0 + half) / cell; i++) {
      const next = random(7919 * (i + 400) + 104729 * (j + 400));
      next();
      const [u, v] = [(i + next()) * cell, (j + next()) * cell];
      const luck = next();
      const place = survey(u, v);
      const { snow, desert, lagoon, hollow, water, height } = place;
      if (!wanted(u, v) || hollow < 1.3 || tilled(place)) continue;
      const turn = next() * 360;
      const at = (draw) => m.at(u, height, v / SQUEEZE, { turn }, draw);
      if (lagoon > 0.5 && height < WATER - 0.05) {
        if (luck < 0.07)
          m.at(u, WATER + 0.01, v / SQUEEZE, { turn: 20 * next() - 10 }, () =>
            m.ring(0, 0, 0, 0.14 + 0.12 * next(), 0.018, '#c9f7f2', { sides: 10, arc: 110 }),
          );
        continue;
      }
      if (water < 0.004 || height < WATER + 0.1) continue;
      if (snow > 0.5) {
        if (luck < 0.05) at(() => m.rock(0, 0.01, 0, [0.12, 0.07, 0.1], '#9aa9c6', i & 15, { lumps: 0 }));
      } else if (desert > 0.5) {
        if (luck < 0.07) at(() => m.rock(0, 0.01, 0, [0.08, 0.05, 0.07], '#b9754c', i & 15, { lumps: 0 }));
        else if (luck > 0.96)
          at(() => {
            for (let k = 0; k < 4; k++)
              m.cone(0.07 * Math.cos(k * 1.6), 0, 0.07 * Math.sin(k * 1.6), 0.03, 0.14, '#b9a052', { sides: 4 });
          });
      } else if (luck < 0.3)
        at(() => {
          for (let k = 0; k < 5; k++)
            m.cone(
              0.1 * Math.cos(k * 2.4) * next(),
              0,
              0.1 * Math.sin(k * 2.4) * next(),
              0.028,
              0.1 + 0.08 * next(),
              k % 2 ? P.leaf : P.lightLeaf,
              { sides: 4, shade: 0.1 },
            );
        });
      else if (luck > 0.93 && patches(u + 300, v, 3) > -0.1) {
        const paint = ['#fff3b0', P.white, '#f09aa8', '#c3a5ee'][Math.abs(i + j) % 4];
        at(() => {
          for (let k = 0; k < 5; k++)
            m.ball(0.16 * Math.cos(k * 2.4) * next(), 0.07, 0.16 * Math.sin(k * 2.4) * next(), 0.04, paint, {
              sides: 5,
            });
        });
      }
    }
}

/** Half of a square with its rim. */
const REACH = SPAN / 2 + 0.4;

/** Whether something that stands at a place shows in a square. */
const shownIn = (u0, v0) => (u, v) => Math.abs(u - u0) < REACH + 1.6 && v - v0 > -REACH - 1 && v - v0 < REACH + 2.4;

/** How far beyond a square ground may lie whose peaks still rise into it. */
const PEAKS = 3;

function squareGround(m, u0, v0, step) {
  m.at(0, 0, 0, { scale: [1, 1, 1 / SQUEEZE] }, () =>
    m.at(u0, 0, v0, () =>
      ground(
        m,
        REACH + PEAKS,
        step,
        (u, v) => colourAt(u + u0, v + v0),
        (u, v) => survey(u + u0, v + v0).height,
      ),
    ),
  );
  m.box(u0, WATER - 0.02, v0 / SQUEEZE, 2 * REACH + 5, 0.02, (2 * REACH + 5) / SQUEEZE, '#7fdfe2', {
    glass: true,
    opacity: 0.2,
    rough: 0.12,
    bevel: 0,
    shade: 0,
  });
}

function closeLand(m, u0, v0) {
  const free = (u, v) =>
    !SITES.some((site) => Math.abs(site.u - u) < 2 && Math.hypot(site.u - u, (site.v - v) * 1.1) < site.room);
  const inside = shownIn(u0, v0);
  const wanted = (u, v) => inside(u, v) && free(u, v);
  const middle = (HOLLOW.y - 0.5) * WIDTH;
  squareGround(m, u0, v0, 0.055);
  m.at(0, 0, 0, { scale: [1, 1, 1 / SQUEEZE] }, () => {
    if (Math.hypot(u0, v0 - middle) < 10.5 + SPAN)
      m.at(0, 0, middle, () => {
        const surface = (u, v) => {
          const place = survey(u, v + middle);
          return place.height + 0.5 * (lavaAt(place) - 0.5);
        };
        const heat = (u, v) => blend(C.lava, C.hot, 0.5 + 0.8 * patches(u, v, 1.3));
        ground(m, 10.5, 0.07, heat, surface, { glow: 0.5 });
      });
  });
  fields(m, inside);
  plants(m, wanted);
  if (Math.max(Math.abs(u0), Math.abs(v0)) > WIDTH / 2 - SPAN) coastPlants(m, wanted);
  badlands(m, wanted);
  trifles(m, wanted, [u0, v0], REACH);
  finds(m);
}

const middleOf = (column, row) => [column, row].map((n) => (n + 0.5) * SPAN - WIDTH / 2);

function square(column, row) {
  const [u0, v0] = middleOf(column, row);
  const middle = [u0, 0, v0 / SQUEEZE];
  return {
    file: `classic/frontier/land/${column}-${row}.webp`,
    cell: SQUARE_PIXELS + 2 * RIM,
    stage: {
      ...ABOVE,
      width: (SPAN * (SQUARE_PIXELS + 2 * RIM)) / SQUARE_PIXELS,
      target: middle,
      centre: middle,
      reach: 12.5,
      shadowMap: 1536,
      shadowBias: 0.03,
      contourStep: 0.2,
      passes: 9,
    },
    quality: 0.72,
    cells: [(m) => closeLand(m, u0, v0)],
  };
}

/** One more on each side shows the coast. */
const ACROSS = SQUARES + 2;
const places = Array.from({ length: ACROSS * ACROSS }, (_, i) => [(i % ACROSS) - 1, Math.floor(i / ACROSS) - 1]);
const squares = Object.fromEntries(places.map(([column, row]) => [`land-${column}-${row}`, square(column, row)]));

/** The coast from afar: all squares that lie round the world, row by row. */
const coast = places.filter((place) => place.some((n) => n < 0 || n === SQUARES));
const COAST_PIXELS = 176;
/** Pixels of a cell outside the square and its rim. */
const AIR = 2;

/** Shows what the whole continent's picture shows: that one's edge cuts trees and peaks, and their other half is here. */
function farCoast(column, row) {
  const [u0, v0] = middleOf(column, row);
  const middle = [u0, 0, v0 / SQUEEZE];
  const inside = shownIn(u0, v0);
  const share = COAST_PIXELS / (COAST_PIXELS - 2 * AIR);
  return {
    stage: {
      width: (SPAN * share * (SQUARE_PIXELS + 2 * RIM)) / SQUARE_PIXELS,
      target: middle,
      centre: middle,
    },
    draw(m) {
      squareGround(m, u0, v0, 0.07);
      fields(m, inside);
      plants(m, inside);
      coastPlants(m, inside);
      badlands(m, thinned(inside));
      finds(m);
    },
  };
}

export const sheets = {
  ...squares,
  shores: {
    columns: 6,
    rows: 6,
    cell: COAST_PIXELS,
    stage: {
      ...ABOVE,
      reach: 12.5,
      shadowMap: 1536,
      shadowBias: 0.05,
      contourStep: 0.45,
      /* Its pixels are coarse, and ground bends more from one to the next. */
      ridge: 0.25,
      crease: 0.22,
      passes: 24,
    },
    quality: 0.6,
    cells: coast.map((place) => farCoast(...place)),
  },
  continent: {
    cell: [PIXELS, PIXELS],
    stage: {
      ...ABOVE,
      width: WIDTH,
      reach: 95,
      shadowBias: 0.05,
      contourStep: 0.3,
      passes: 24,
    },
    quality: 0.62,
    cells: [continent],
  },
};
