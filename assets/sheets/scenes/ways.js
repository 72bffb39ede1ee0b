/** Ways through the wild, seen from behind or above: the hunt in summer and winter, the convoy's road, the canyon of the assault. */
import { air, LANES, soil } from '../../kit/field.js';
import { blend, ground, patches, rise, woodPine, woodTree } from '../../kit/land.js';
import { bush, flowers } from '../../kit/nature.js';
import { campfire, crate, fence, logs } from '../../kit/things.js';
import { lorry } from '../../kit/vehicles.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';
import { LAND } from '../../studio/stages.js';

/* --- The hunting ground ------------------------------------------------------------------------------------------------------ */

/** How the hunting ground looks: its soils, trees and small things. */
const SUMMER = {
  soils: ['#7d9f4c', '#a5ba5e', '#d0ab72', '#4f7a40'],
  slab: '#e2c795',
  blade: '#8fb04e',
  stone: P.stone,
  // A luck of 0.5 gives a woodPine, 0.7 a woodTree. The caller draws the number whichever look it
  // paints, so the trees stand at the same places in summer and winter.
  tree: (m, x, z, size, i, luck) => (luck < 0.62 ? woodPine : woodTree)(m, x, 0, z, size, i),
};
/**
 * snowyPine can be named here before its declaration because function declarations are hoisted.
 * Only this look has `snowy`; in SUMMER it is undefined, which sends clearing to bushes and
 * flowers.
 */
const WINTER = {
  soils: ['#c9d9ea', '#dfe9f4', '#a9bfd6', '#9db6d2'],
  slab: '#c6d6e8',
  blade: '#8fb2c4',
  stone: '#a4b2c8',
  tree: snowyPine,
  snowy: true,
};

function snowyPine(m, x, z, size, i) {
  m.at(x, 0, z, { turn: i * 41, scale: size }, () => {
    m.drum(0, 0, 0, 0.07, 0.3, P.darkWood, { sides: 5, bevel: 0 });
    for (const [h, r, tall] of [
      [0.2, 0.36, 0.55],
      [0.5, 0.28, 0.48],
      [0.78, 0.2, 0.44],
    ]) {
      m.cone(0, h, 0, r, tall, i % 3 ? '#4a8088' : '#3f7080', { sides: 7, shade: 0.3 });
      // The snow starts 30% up its tier, where the green cone has shrunk to 0.7 of r, and is 0.82
      // of r wide, so it overhangs. Its tip ends at 1.04 of the tier's height, which keeps the
      // green tip from poking out.
      m.cone(0, h + tall * 0.3, 0, r * 0.82, tall * 0.74, '#eef5fc', { sides: 7, shade: 0.12 });
    }
  });
}

/** A clearing seen from behind the squad; its middle stays free. */
const clearing = (look) => (m) => {
  const [grass, light, path, dark] = look.soils.map(linear);
  const middle = (z) => 0.5 * Math.sin(z * 0.5);
  soil(
    m,
    13,
    (x, z) => {
      const away = Math.abs(x - middle(z));
      const base = blend(blend(grass, light, 0.5 + 0.8 * patches(x, z, 1.6)), dark, rise(3.1, 5.2, away));
      return blend(path, base, rise(1.5, 2.5, away + 0.7 * patches(x, z, 1.2)));
    },
    (x, z) => 0.06 * patches(x, z, 1.2),
    0.1,
  );
  // One seeded stream feeds the trees and the small things in turn. An extra draw anywhere shifts
  // whatever comes after it.
  const next = random(21);
  for (let i = 0; i < 150; i++) {
    const z = -10 + (i / 150) * 20;
    const side = i % 2 ? 1 : -1;
    // Trees begin 3.35 from the centre line, but from z = -6.4 to -8 they close in by up to 2.6:
    // at z = -8 they may stand 0.75 from it, which shuts the far end of the clearing.
    const x = side * (3.35 + next() * 2.6 + (z < -6.4 ? -2.6 * Math.min(1, (-6.4 - z) / 1.6) : 0));
    look.tree(m, x, z, 1.5 + next() * 0.9, i, next());
  }
  /* Old stones of a watch post, and light-coloured things to catch the eye at the edge. */
  for (const [x, z, h] of [
    [-3, -4.9, 1.5],
    [-2.7, -5.9, 0.9],
    [2.9, -5.3, 1.8],
    [3.2, -3.9, 0.7],
  ]) {
    m.drum(x, 0, z, 0.3, h, look.stone, { sides: 10, top: 0.27 });
    m.drum(x, 0, z, 0.42, 0.16, tone(look.stone, 0.8), { sides: 10 });
    if (h > 1) m.box(x, h, z, 0.74, 0.16, 0.74, look.stone, { bevel: 0.04 });
  }
  m.at(-2.95, 0.05, 1.9, { turn: 40, scale: 1.7 }, () => logs(m, 0, 0, 0, 3));
  campfire(m, 2.95, 0, 2.6, 2.2);
  for (let i = 0; i < 90; i++) {
    const [x, z] = [(next() * 2 - 1) * 3.6, -8 + next() * 16];
    // Within 1.9 of the path only flat slabs appear, in about 40% of cases; `continue` keeps
    // taller things off it.
    if (Math.abs(x - middle(z)) < 1.9) {
      if (next() < 0.4) m.rock(x, 0, z, [0.12 + 0.16 * next(), 0.03, 0.1 + 0.12 * next()], look.slab, i, { lumps: 1 });
      continue;
    }
    // Two in three numbers become a tuft of six blades. The rest, the multiples of 3, take turns
    // by odd and even: in snow 3 is a drift and 6 a crystal, in summer 3 is a bush and 6 a group
    // of five small balls.
    if (i % 3)
      for (let k = 0; k < 6; k++)
        m.cone(
          x + next() * 0.4,
          0,
          z + next() * 0.4,
          0.04,
          0.16 + 0.1 * next(),
          tone(look.blade, 0.85 + 0.3 * next()),
          {
            sides: 4,
          },
        );
    else if (look.snowy) {
      if (i % 2)
        m.rock(x, -0.02, z, [0.4 + 0.2 * next(), 0.12, 0.3], '#eff5fc', i, { lumps: 2, jagged: 0.1, shade: 0.1 });
      else m.crystal(x, 0, z, 0.07, 0.3 + 0.2 * next(), { colour: '#a9dcf6', rough: 0.16, glow: 0.14 });
    } else if (i % 2) bush(m, x, 0, z, 0.18 + 0.14 * next(), i % 4 ? P.lightLeaf : P.leaf, i);
    else
      for (let k = 0; k < 5; k++)
        m.ball(x + next() * 0.5, 0.1, z + next() * 0.5, 0.055, ['#ffe08a', P.white, '#f08a7a'][k % 3], { sides: 7 });
  }
};

/* --- The canyon of the assault ------------------------------------------------------------------------------------------------ */

function canyon(m) {
  const [sand, pale, red, worn] = ['#e8b06c', '#f4cc92', '#c96f3f', '#d89a58'].map(linear);
  soil(
    m,
    21,
    (x, z) => {
      const away = Math.abs(x);
      // Four worn strips, 0.32 wide: at x = 1.24 and 3.7 and their mirror images. x = 1.3 is 0.06
      // from the nearest, below 0.16, so it takes 40% of the worn colour.
      const tracks = Math.min(Math.abs(away - 1.24), Math.abs(away - 3.7)) < 0.16 ? 0.4 : 0;
      const base = blend(blend(sand, pale, 0.5 + 0.8 * patches(x, z, 1.5)), worn, tracks);
      return blend(base, red, rise(4, 5, away + 0.5 * patches(x, z, 1.4)));
    },
    () => 0,
    0.13,
    -5,
  );
  const next = random(17);
  const HUES = ['#c8663a', '#dd8650', '#b85832', '#e39a62'];
  for (const s of [-1, 1])
    for (let i = 0; i < 13; i++) {
      const z = -25 + i * 2.9;
      const r = 1.9 + next() * 0.8;
      // A wider stack stands further out, by 0.7 of its radius, so that its foot does not swallow
      // the canyon floor; the first two on each side step 0.7 inwards and narrow the far end.
      const x = s * (5.4 + r * 0.7 + next() * 0.6 - (i < 2 ? 0.7 : 0));
      const h = (i < 6 ? 3.4 - i * 0.16 : 2.1) + next() * 1.3;
      // Five layers, each 0.06 taller than its share, so that they overlap without gaps. Odd
      // layers are a little wider: the factors run 1.08, 1.04, 0.90, 0.86, 0.72, which makes
      // ledges.
      for (let k = 0; k < 5; k++)
        m.drum(
          x + (next() - 0.5) * 0.24,
          (k * h) / 5 - 0.1,
          z,
          r * (1.08 - 0.09 * k + 0.05 * (k % 2)),
          h / 5 + 0.06,
          tone(HUES[k % 4], 0.94 + 0.12 * next()),
          { sides: 9, bevel: 0.12, shade: 0.16 },
        );
      if (i % 3 === 1) bush(m, x, h, z, 0.4, '#8aa04e', i);
    }
  for (const [x, z, r, h] of [
    [-8.5, -31, 4, 5.4],
    [-2.6, -33, 2.6, 3.5],
    [4.4, -32, 3, 4.6],
    [10, -31, 3.8, 5.6],
  ])
    for (let k = 0; k < 6; k++)
      m.drum(
        x,
        -3 + (k * (h + 3)) / 6,
        z,
        r * (1 - 0.06 * k + 0.04 * (k % 2)),
        (h + 3) / 6 + 0.06,
        tone(HUES[k % 4], 1.08),
        { sides: 11, bevel: 0.14, shade: 0.1 },
      );
  for (let i = 0; i < 120; i++) {
    const [x, z] = [(next() * 2 - 1) * 4, -23 + next() * 35];
    if (i % 3) m.rock(x, 0, z, 0.05 + 0.07 * next(), '#d99a62', i, { lumps: 0 });
    else
      m.at(x, 0, z, { turn: next() * 90, scale: [1, 1, 0.8] }, () =>
        m.drum(0, -0.04, 0, 0.14 + 0.2 * next(), 0.055, tone('#f2cd97', 0.95 + 0.1 * next()), {
          sides: 7,
          bevel: 0.015,
          shade: 0,
        }),
      );
  }
  for (let i = 0; i < 70; i++) {
    const s = i % 2 ? 1 : -1;
    const [x, z] = [s * (4.25 + next() * 0.9), -24 + next() * 36];
    // Every fifth thing is a green column whose side arm leaves it at half its height; the others
    // are stones. The product of two draws favours small ones: 0.5 and 0.5 give 0.14 + 0.065.
    if (i % 5 === 0) {
      const tall = 0.7 + 0.5 * next();
      m.drum(x, 0, z, 0.17, tall, '#6f9a4a', { sides: 9, bevel: 0.08 });
      m.beam([x, tall * 0.5, z], [x + 0.36, tall * 0.6, z], 0.1, '#6f9a4a');
      m.drum(x + 0.36, tall * 0.5, z, 0.1, tall * 0.42, '#7fab54', { sides: 8, bevel: 0.05 });
    } else m.rock(x, 0.04, z, 0.14 + 0.26 * next() * next(), i % 3 ? '#b8683c' : '#e0a070', i, { lumps: 0 });
  }
}

/* --- The convoy's road: it scrolls, so whatever crosses its upper end comes back at the lower one ----------------------------- */

const LOOP = 22.3;

function convoyRoad(m) {
  const [grass, light, road, pale, rut] = ['#76994a', '#9db45a', '#d3ab74', '#e9ca95', '#a97f52'].map(linear);
  // Noise that repeats along z. It fades from the noise at z to the noise one LOOP earlier: at z =
  // -11.15 the share is 0, at 11.15 it is 1 and reads -11.15 again, so the two ends match.
  const endless = (x, z, size) => {
    const share = rise(0, 1, z / LOOP + 0.5);
    return patches(x, z, size) * (1 - share) + patches(x, z - LOOP, size) * share;
  };
  // Wraps z into the range from -11.15 up to 11.15. JavaScript's % keeps the minus sign, hence the
  // second round: z = -12 gives -0.85, then 21.45, then 10.3.
  const within = (z) => ((((z + LOOP / 2) % LOOP) + LOOP) % LOOP) - LOOP / 2;
  m.at(0, 0, 0, { scale: [0.5, 1, 1] }, () =>
    ground(m, 17, 0.1, (x2, z0) => {
      // The scale of 0.5 packs the ground twice as densely across the road, so x2 must be halved
      // to get the real x.
      const [x, z] = [x2 / 2, within(z0)];
      const away = Math.abs(x);
      const base = blend(grass, light, 0.5 + 0.9 * endless(x, z, 1.7));
      // Three lanes with two ruts each, 0.36 to either side of the lane's middle; the result is
      // the distance to the nearest of the six. For x = 1.6 it is 0.01, from the lane at 1.95.
      const track = Math.min(...[-1.95, 0, 1.95].flatMap((c) => [Math.abs(x - c - 0.36), Math.abs(x - c + 0.36)]));
      const soilColour = blend(
        blend(road, pale, 0.5 + 0.8 * endless(x, z, 1.4)),
        rut,
        0.22 * (1 - rise(0.05, 0.3, track + 0.1 * endless(x, z, 0.9))),
      );
      return blend(soilColour, base, rise(2.75, 3.15, away + 0.22 * endless(x, z, 0.8)));
    }),
  );
  for (const shift of [-LOOP, 0, LOOP]) {
    // The stream restarts with the same seed for each copy, so a thing at z has twins one LOOP
    // away. Made outside the loop, it would give three different plantings and a visible seam. The
    // tests on i below draw equally often in each copy.
    const next = random(41);
    for (let i = 0; i < 120; i++) {
      const z = shift - LOOP / 2 + (i / 120) * LOOP;
      const side = i % 2 ? 1 : -1;
      const x = side * (4.05 + next() * 1.7);
      (next() < 0.55 ? woodPine : woodTree)(m, x, 0, z, 1.25 + next() * 0.8, i);
      if (i % 3 === 0)
        m.rock(side * (3 + next() * 0.16), 0, z, 0.12 + 0.1 * next(), tone(P.stone, 0.9 + 0.25 * next()), i, {
          lumps: 0,
        });
      if (i % 5 === 1)
        bush(m, side * (3.35 + next() * 0.3), 0, z, 0.17 + 0.09 * next(), i % 4 ? P.leaf : P.lightLeaf, i);
      if (i % 4 === 2)
        for (let k = 0; k < 6; k++)
          m.cone(
            side * (3.1 + next() * 0.7),
            0,
            z + next() * 0.5,
            0.035,
            0.15 + 0.1 * next(),
            tone('#93b552', 0.85 + 0.3 * next()),
            { sides: 4 },
          );
      if (i % 7 === 3)
        for (let k = 0; k < 5; k++)
          m.ball(side * (3.2 + next() * 0.6), 0.1, z + next() * 0.5, 0.05, ['#ffe08a', P.white, '#f08a7a'][k % 3], {
            sides: 7,
          });
      if (i % 5 === 4)
        for (let k = 0; k < 4; k++)
          m.at((next() * 2 - 1) * 2.5, 0, z + next(), { turn: next() * 90, scale: [1, 1, 0.8] }, () =>
            m.drum(0, -0.035, 0, 0.1 + 0.12 * next(), 0.05, tone('#ecd0a0', 0.98 + 0.1 * next()), {
              sides: 7,
              bevel: 0.015,
              shade: 0,
            }),
          );
    }
    for (let i = 0; i < 5; i++) {
      // Lamps stand 4.46 apart, and the step from the last one to the first of the next copy is
      // 4.46 too, so the row runs on across the seam.
      const z = shift - LOOP / 2 + 2 + i * (LOOP / 5);
      const side = i % 2 ? 1 : -1;
      m.drum(side * 3.25, 0, z, 0.07, 0.95, P.darkWood, { sides: 7 });
      m.box(side * 3.12, 0.92, z, 0.42, 0.07, 0.07, P.darkWood);
      m.ball(side * 2.98, 0.76, z, 0.11, { ...P.lamp, glow: 0.9 }, { sides: 10 });
    }
  }
}

/* --- The road under a freight truck ------------------------------------------------------------------------------------------ */

/** Trucks look this many degrees to the right; their road runs the same way. */
const HEADING = 62;

/** A country road between a fence and its woods. A truck stands in the middle, where its shadow lies already. */
function countryRoad(m) {
  const [grass, light, road, pale, rut, shade] = ['#7fa14d', '#a9be62', '#cfa673', '#e9ca95', '#a37a50', '#5a4238'].map(
    linear,
  );
  // The road is laid out along z and then turned: x in here is the way across it, z the way along
  // it.
  m.at(0, 0, 0, { turn: HEADING }, () =>
    ground(
      m,
      9,
      0.05,
      (x, z) => {
        const away = Math.abs(x) + 0.1 * patches(x, z, 0.6);
        const base = blend(grass, light, 0.5 + 0.9 * patches(x, z, 1.3));
        const track = Math.abs(Math.abs(x) - 0.58) + 0.08 * patches(x, z, 0.5);
        const soilColour = blend(
          blend(road, pale, 0.5 + 0.8 * patches(x, z, 1)),
          rut,
          0.4 * (1 - rise(0.06, 0.2, track)),
        );
        // The shade under the truck: at most 0.62, full within 0.62 of x = -0.12 and gone at 0.98;
        // along the road it is full up to 1.5 and gone at 1.95.
        const under = 0.62 * rise(0.98, 0.62, Math.abs(x + 0.12)) * rise(1.95, 1.5, Math.abs(z));
        return blend(blend(soilColour, shade, under), base, rise(1.18, 1.32, away));
      },
      (x, z) => 0.03 * patches(x, z, 0.8) * rise(1.1, 1.6, Math.abs(x)),
    ),
  );
  const next = random(8);
  m.at(0, 0, 0, { turn: HEADING }, () => {
    for (let i = 0; i < 44; i++) {
      const z = -6 + (i / 44) * 11;
      const side = i % 2 ? 1 : -1;
      m.rock(side * (1.3 + 0.08 * next()), 0, z, 0.05 + 0.05 * next(), tone(P.stone, 0.95 + 0.2 * next()), i, {
        lumps: 0,
      });
      const x = side * (1.6 + 1.2 * next());
      for (let k = 0; k < 5; k++)
        m.cone(
          x + 0.2 * next(),
          0,
          z + 0.2 * next(),
          0.025,
          0.1 + 0.09 * next(),
          tone('#93b552', 0.85 + 0.3 * next()),
          { sides: 4 },
        );
      if (i % 6 === 1) flowers(m, side * (1.7 + 0.5 * next()), 0, z, 0.3, 40 * i);
      if (i % 8 === 5) bush(m, side * (1.75 + 0.4 * next()), 0, z, 0.16 + 0.06 * next(), P.lightLeaf, i);
    }
    for (let i = 0; i < 8; i++) fence(m, 1.95, 0, -5.6 + 1.1 * i, 1.1, 90);
  });
  for (let i = 0; i < 48; i++) {
    const x = -3.4 + (i / 48) * 7;
    (i % 3 ? woodTree : woodPine)(m, x + 0.2 * next(), 0, -3.7 - 2.4 * next(), 0.7 + 0.4 * next(), i);
  }
}

/**
 * Both hunting sheets spread this; later keys win, so frost-pass changes only the sun's colour and
 * strength, the sky and the exposure.
 */
const HUNT = { ...LANES, elevation: 44, width: 8.6, ground: 0.52, reach: 11, sunFrom: [-0.9, 0.95, 0.35], glow: 0.5 };

/**
 * `cells` holds functions that take m. clearing must be called with a look to get one, while
 * canyon and the roads are such functions themselves.
 */
export const sheets = {
  'hunt-field': {
    cell: [780, 1000],
    quality: 0.77,
    stage: HUNT,
    retouch: air([
      [0, '#8fc46a'],
      [1, '#8fc46a'],
    ]),
    cells: [clearing(SUMMER)],
  },
  'frost-pass': {
    file: 'frost-pass.webp',
    cell: [720, 920],
    quality: 0.77,
    stage: { ...HUNT, sun: '#fff0dc', sunStrength: 2.8, skyTop: '#b4d0ff', skyHorizon: '#e4ecff', exposure: 0.92 },
    retouch: air([
      [0, '#b9cfe6'],
      [1, '#b9cfe6'],
    ]),
    cells: [clearing(WINTER)],
  },
  'assault-canyon': {
    cell: [780, 1120],
    quality: 0.77,
    stage: {
      ...LANES,
      lens: { height: 11.1, back: 16, focal: 1.92, horizon: -0.186 },
      haze: { colour: '#ffd9ae', from: 34, to: 90 },
      reach: 26,
      centre: [0, 0, -8],
      shadowMap: 4096,
      sun: '#ffd9a6',
      sunFrom: [-1, 0.9, 0.3],
      contourStep: 0.4,
    },
    retouch: air(
      [
        [0, '#4aa6cf'],
        [0.1, '#a8dde2'],
        [0.2, '#ffe7b8'],
      ],
      { wisps: '#ffffff', band: [0, 0.12] },
    ),
    cells: [canyon],
  },
  'convoy-road': {
    cell: [940, 1402],
    quality: 0.77,
    stage: {
      ...LANES,
      elevation: 44,
      width: 10.4,
      reach: 18,
      sunFrom: [-1.5, 0.78, 0.22],
      shadowMap: 4096,
      glow: 0.4,
      exposure: 1.06,
    },
    cells: [convoyRoad],
  },
  'freight-road': {
    cell: 320,
    quality: 0.8,
    stage: {
      ...LAND,
      azimuth: 0,
      elevation: 27,
      width: 3.7,
      ground: 0.72,
      reach: 9,
      centre: [0, 0, -2],
      shadowMap: 2048,
      contourStep: 0.16,
      saturation: 1.12,
    },
    cells: [countryRoad],
  },
  'escort-lorry': {
    cell: 256,
    stage: {
      ...LAND,
      azimuth: 180,
      elevation: 46,
      width: 4.6,
      ground: 0.6,
      reach: 4,
      centre: [0, 1, 0],
      shadowMap: 1024,
      sunFrom: [0.7, 1, -0.3],
      exposure: 1.04,
    },
    cells: [
      (m) =>
        lorry(m, {
          cab: P.orange,
          load: () => {
            // The size also decides the height: the crate of 0.5 is the one put at 0.62, just
            // above the 0.6 ones. Another crate of size 0.5 would be lifted up there too.
            for (const [x, z, s] of [
              [-0.32, -0.3, 0.6],
              [0.34, -0.3, 0.6],
              [0, -0.95, 0.66],
              [0, -0.35, 0.5],
            ])
              crate(m, x, s === 0.5 ? 0.62 : 0, z, s, 4);
          },
        }),
    ],
  },
};
