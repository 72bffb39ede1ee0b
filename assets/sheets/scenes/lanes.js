/** Fields of three lanes, down which foes come towards us: the breach, the weaver's nest, the road before the rampart. */
import { air, LANES, peaks, soil } from '../../kit/field.js';
import { blend, patches, rise, woodPine, woodTree } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';

/**
 * Shared by the body of the breach's wall and its towers, so that they read as one building.
 */
const WARM_STONE = '#c2ab92';

/** A gate of stones and crystals with a whirl of violet light; its ring is 1.7 high. */
function violetGate(m, x, y, z, size, turn = 0) {
  // Sizes inside are for a gate of scale 1. At 0.9 the ring is about 1.5 high, at 7.2 about 12.2.
  m.at(x, y, z, { scale: size, turn }, () => {
    // Drum and rings are made lying flat; the pitch of 76 raises them, short of upright, so the
    // whirl leans a little.
    m.at(0, 0.78, 0, { pitch: 76 }, () => {
      m.drum(0, -0.05, 0, 0.74, 0.06, '#7a2fe0', { sides: 36, glow: 0.75 });
      // Each arc covers 240 degrees and is turned by r * 400, that is 80, 160 and 240 degrees. The
      // gaps therefore lie apart, which gives the look of a whirl.
      for (const r of [0.2, 0.4, 0.6])
        m.at(0, 0.03, 0, { turn: r * 400 }, () =>
          m.ring(0, 0, 0, r, 0.032, '#e6b8ff', { arc: 240, glow: 1, sides: 36 }),
        );
    });
    for (let i = 0; i < 13; i++) {
      // Thirteen stones run from -26 to 206 degrees, 232 in all, and leave the ring open at the
      // bottom. The divisor 12 puts a stone on both ends.
      const a = ((i / 12) * 232 - 26) * (Math.PI / 180);
      // Taking 90 from the angle keeps the stones pointing outwards: the one at the top, at 90
      // degrees, has no roll.
      m.at(Math.cos(a) * 0.86, 0.78 + Math.sin(a) * 0.86, 0, { roll: (a * 180) / Math.PI - 90 }, () =>
        m.box(0, -0.14, 0, 0.34, 0.28, 0.4, tone(i % 4 ? '#6b5a80' : '#8f78ac', 0.9 + 0.2 * (i % 2)), { bevel: 0.05 }),
      );
    }
    for (const s of [-1, 1]) {
      m.at(s * 1.05, 0, 0.1, { roll: -s * 14 }, () => m.crystal(0, 0, 0, 0.15, 0.95, '#c58aff', { glow: 0.5 }));
      m.at(s * 1.22, 0, 0.3, { roll: -s * 30 }, () => m.crystal(0, 0, 0, 0.1, 0.55, '#c58aff', { glow: 0.5 }));
      m.rock(s * 0.9, 0.05, 0.3, 0.24, '#5b4a6e', 4 + s, { lumps: 0 });
    }
  });
}

/**
 * Three lanes, 3 units apart and `half` wide to each side. Paints: two soils, two kinds of slabs, what seeps in from the far end,
 * the kerb.
 */
function lanes(m, paints, half = 1.06) {
  // The mixing in the colour function works on converted paints. The kerb, slab groups and tone
  // take the raw entries of paints, so both forms stay in use.
  const [ground1, ground2, slab, slabDark, taint] = paints.map(linear);
  soil(
    m,
    9,
    (x, z) => {
      // Distance to the middle of the nearest lane: x = -3, 0 and 3 give 0, x = 2 gives 1, x = 1.5
      // gives 1.5. Adding 4.5 keeps the left side of % from going negative within the field.
      // Beyond it, 9 counts as far from any lane and yields plain soil.
      const lane = Math.abs(x) < 4.5 ? Math.abs(((x + 4.5) % 3) - 1.5) : 9;
      const base = blend(ground1, ground2, 0.5 + 0.8 * patches(x, z, 1.3));
      const road = blend(slab, slabDark, 0.4 + 0.6 * patches(x, z, 0.9));
      // Road turns to soil between half - 0.08 and half + 0.14, with noise to fray the edge. The
      // taint lies over both; its limits run backwards, so it grows from z = -2.2 to -6.4, and at
      // 0.75 the ground still shows through.
      return blend(
        blend(road, base, rise(half - 0.08, half + 0.14, lane + 0.12 * patches(x, z, 0.5))),
        taint,
        0.75 * rise(-2.2, -6.4, z + 0.8 * patches(x, z, 1.4)),
      );
    },
    () => 0,
    0.07,
  );
  // This generator is handed back at the end, and breach and nest go on drawing from it. One more
  // or one fewer next() here shifts their scenery as well.
  const next = random(31);
  for (let lane = -1; lane <= 1; lane++)
    for (let i = 0; i < 42; i++) {
      // Steps of 0.305 carry the kerb from z = -6.6 to about 5.9.
      const z = -6.6 + i * 0.305;
      for (const side of [-1, 1]) {
        /* Kerb stones, and now and then a group of slabs on the road. */
        m.rock(
          lane * 3 + side * (half + 0.03 * next()),
          0,
          z + 0.1 * next(),
          [0.1 + 0.05 * next(), 0.09, 0.13 + 0.05 * next()],
          tone(paints[5] ?? P.stone, 0.9 + 0.25 * next()),
          i,
          { lumps: 0 },
        );
      }
      // True for i = 2, 7 and on to 37: eight groups of five slabs per lane.
      if (i % 5 === 2)
        for (let k = 0; k < 5; k++) {
          const r = 0.13 + 0.1 * next();
          // Sideways a slab strays at most half - 0.34 from the middle. With its largest radius of
          // 0.23 it stays inside the kerb.
          m.at(
            lane * 3 + (next() * 2 - 1) * (half - 0.34),
            0,
            z + (next() - 0.5) * 0.8,
            { turn: next() * 90, scale: [1, 1, 0.8] },
            () =>
              m.drum(0, -0.03, 0, r, 0.05, tone(paints[2], 1.04 + 0.12 * next()), { sides: 7, bevel: 0.015, shade: 0 }),
          );
        }
    }
  return next;
}

/* --- The breach: from three gates to the wall ------------------------------------------------------------------------------- */

function breach(m) {
  // Five paints, so the kerb falls back to P.stone.
  const next = lanes(m, ['#78994c', '#93ac58', '#c0a67e', '#aa8e68', '#6a4c8c']);
  // These four strips lie halfway between lanes 3 units apart, and along the outer edges.
  for (const [i, x] of [-4.5, -1.5, 1.5, 4.5].entries())
    for (let k = 0; k < 17; k++) {
      const z = -7 + k * 0.66 + next() * 0.2;
      const sx = x + (next() - 0.5) * 0.34;
      // Beyond z = -3.2 the land is spoilt. That takes in k = 0 to 5, with crystals at odd k and
      // dark rocks at even. Nearer to us an even k gives a bush, while odd ones alternate: 7 a
      // rock, 9 a pine.
      const bad = z < -3.2;
      if (bad && k % 2)
        m.at(sx, 0, z, { roll: (next() - 0.5) * 30 }, () =>
          m.crystal(0, 0, 0, 0.12, 0.5 + 0.5 * next(), k % 3 ? '#b77aff' : '#ff86d8', { glow: 0.42 }),
        );
      else if (bad) m.rock(sx, 0.06, z, 0.26 + 0.14 * next(), '#57476c', k, { lumps: 0 });
      else if (k % 4 === 1) woodPine(m, sx, 0, z, 0.78 + 0.2 * next(), k + i);
      else if (k % 4 === 3) m.rock(sx, 0.06, z, 0.2 + 0.12 * next(), P.stone, k, { lumps: 0 });
      else bush(m, sx, 0, z, 0.2 + 0.08 * next(), k % 3 ? P.leaf : P.lightLeaf, k);
    }
  /* Woodland frames the battle on both sides. */
  for (let i = 0; i < 60; i++) {
    const side = i % 2 ? 1 : -1;
    const z = -7.4 + (i / 60) * 14.6;
    const scale = 0.95 + next() * 0.5;
    // Starts at 4.72, outside the 4.5 where the lanes end, so trunks stay off the outer strips'
    // middle line.
    const x = side * (4.72 + next() * 0.6);
    // At the far end, i up to 13, two of three become rocks and the rest remain trees. The rock
    // takes one more random number than the tree.
    if (z < -4.2 && i % 3) m.rock(x, 0.2, z, 0.42 + 0.2 * next(), i % 4 ? '#5d4c78' : '#6f5c90', i, { lumps: 0 });
    else (i % 5 ? woodPine : woodTree)(m, x, 0, z, scale, i);
  }
  for (const x of [-3, 0, 3]) violetGate(m, x, 0, -4.72, 0.9);
  // A hedge at z = 6.22, on our side of the wall, which ends at 5.12 + 0.75 = 5.87.
  for (let i = 0; i < 44; i++)
    bush(m, -5.1 + i * 0.24, 0, 6.22 + 0.12 * (i % 3), 0.2 + 0.05 * (i % 4), i % 3 ? P.leaf : P.lightLeaf, i);
  /* The wall with its walk; its defenders stand on it. */
  const z = 5.12;
  m.box(0, 0, z, 9.05, 0.72, 1.5, WARM_STONE, { shade: 0.35, bevel: 0.03 });
  // Paving in three rows. The middle one is shifted by 0.2, about half a slab, and all sink 0.03
  // into the wall's top at 0.72.
  for (let i = 0; i < 24; i++)
    for (let k = 0; k < 3; k++)
      m.box(
        -4.5 + i * 0.39 + (k % 2) * 0.2,
        0.69,
        z - 0.42 + k * 0.42,
        0.37,
        0.06,
        0.38,
        tone('#d8c2a2', 0.9 + 0.2 * next()),
        { bevel: 0.02, shade: 0 },
      );
  // Battlements stand at z - 0.66, along the edge the foes come to.
  for (let i = 0; i < 15; i++)
    m.box(-4.48 + i * 0.64, 0.7, z - 0.66, 0.42, 0.36, 0.22, tone('#e0cbab', 0.96 + 0.1 * (i % 2)), { bevel: 0.04 });
  for (const x of [-4.5, -1.5, 1.5, 4.5]) {
    m.drum(x, 0, z - 0.2, 0.5, 1.1, WARM_STONE, { sides: 18, shade: 0.3 });
    m.drum(x, 1.08, z - 0.2, 0.56, 0.14, '#e0cbab', { sides: 18 });
    m.around(x, 1.2, z - 0.2, 8, () => m.box(0, 0, 0.46, 0.2, 0.2, 0.14, '#e8d6b8', { bevel: 0.03 }));
    // Pairs of radius and height: the bowl widens from 0.1 to 0.25, then the last point returns to
    // radius 0 at the same height and closes it. The flame starts at 1.32, just under that rim at
    // 1.34.
    m.lathe(
      x,
      1.2,
      z - 0.2,
      [
        [0.1, 0],
        [0.25, 0.14],
        [0, 0.14],
      ],
      P.gold,
      { sides: 12 },
    );
    m.cone(x, 1.32, z - 0.2, 0.17, 0.42, P.fire, { sides: 6, glow: 1 });
  }
  // Doors at the ends of the lanes. The wall's far face is at 4.37 and the doors reach to about
  // 4.29, so they stand out from it.
  for (const x of [-3, 0, 3]) {
    m.at(x, 0.02, z - 0.78, { pitch: -2 }, () => m.box(0, 0, 0, 1.1, 0.66, 0.1, '#8a5634', { bevel: 0.02 }));
  }
}

/* --- The weaver's nest, under webs --------------------------------------------------------------------------------------------- */

function nest(m) {
  // Wider lanes than in the breach leave strips of 3 - 2 * 1.16 = 0.68, which is why the scatter
  // across them below is smaller. The sixth paint is the kerb.
  const next = lanes(m, ['#443c6c', '#574d82', '#a898c4', '#9282b2', '#2b2248', '#6f62a0'], 1.16);
  for (const [i, x] of [-4.5, -1.5, 1.5, 4.5].entries())
    for (let k = 0; k < 15; k++) {
      const z = -6 + k * 0.92 + next() * 0.2;
      const sx = x + (next() - 0.5) * 0.2;
      // Since k is a multiple of 3 here, (k + i) % 3 depends on the strip alone: each strip has
      // crystals of one hue, and the first and last are both pink.
      if (k % 3 === 0)
        m.at(sx, 0, z, { roll: (next() - 0.5) * 26 }, () =>
          m.crystal(0, 0, 0, 0.11, 0.42 + 0.4 * next(), ['#ff86d8', '#6ae6f4', '#b77aff'][(k + i) % 3], { glow: 0.5 }),
        );
      else m.rock(sx, 0.04, z, 0.15 + 0.1 * next(), '#453a66', k, { lumps: 0 });
    }
  // A half ellipse closes the far end, from x = -4.9 to 4.9, at z = -6.7 on the sides and -8.2 in
  // the middle. Dividing by 39 reaches both ends.
  for (let i = 0; i < 40; i++) {
    const a = (i / 39) * Math.PI;
    const r = 0.8 + next() * 0.6;
    m.rock(
      -Math.cos(a) * 4.9,
      0.3,
      -6.7 - Math.sin(a) * 1.5,
      [r, r * 1.5, r],
      ['#3b3060', '#2f2650', '#483b74'][i % 3],
      i,
      { lumps: 1 },
    );
  }
  /* Webs between the rocks. */
  const thread = { colour: '#e9e2ff', rough: 0.4, glow: 0.22 };
  for (const [cx, cy, cz, r, turn] of [
    [-3.5, 1.2, -5.8, 1.8, 28],
    [3.5, 1.2, -5.8, 1.8, -28],
    [0, 1.4, -6.8, 2.7, 0],
  ])
    m.at(cx, cy, cz, { turn, pitch: -18 }, () => {
      for (let i = 0; i < 11; i++) {
        const a = (i / 11) * Math.PI * 2;
        m.beam([0, 0, 0], [Math.cos(a) * r, Math.sin(a) * r, 0], 0.013, thread, { sides: 5 });
        for (let k = 1; k < 6; k++) {
          // The next spoke's angle. For i = 10 it is a full turn, so the last thread meets the
          // first spoke again.
          const b = ((i + 1) / 11) * Math.PI * 2;
          // The fifth ring lies at 5 / 5.6, about 0.89 of r, so the spokes run on past it like
          // anchor threads.
          const q = (r * k) / 5.6;
          m.beam([Math.cos(a) * q, Math.sin(a) * q, 0], [Math.cos(b) * q, Math.sin(b) * q, 0], 0.01, thread, {
            sides: 5,
          });
        }
      }
    });
  for (const [x, z, s] of [
    [-4.2, -3.6, 0.5],
    [4.2, -3.3, 0.56],
    [-4.4, 1.2, 0.4],
    [4.4, 2.4, 0.42],
  ])
    m.at(x, 0, z, () => {
      // The centre at 0.8 s with a half height of s puts the lowest fifth of s in the ground.
      m.ball(0, s * 0.8, 0, [s * 0.62, s, s * 0.62], '#efe8ff', { sides: 16, shade: 0.4 });
      // Five bands from 0.3 s to 1.3 s, their tilt going from 18 through 0 to -18 degrees.
      for (let i = 0; i < 5; i++)
        m.at(0, s * (0.3 + i * 0.25), 0, { roll: 18 - i * 9 }, () =>
          m.ring(0, 0, 0, s * (0.5 + 0.13 * Math.sin(i)), 0.014, '#cfc0f4'),
        );
    });
}

/* --- The rampart: lanes out of the distance -------------------------------------------------------------------------------------- */

function rampartRoad(m) {
  const [grass, light, road, dark, taint] = ['#7d9c50', '#a2b75f', '#d9bb88', '#bd9a68', '#7a62a0'].map(linear);
  soil(
    m,
    46,
    (x, z) => {
      // Lanes here are 2.25 apart, so the distance is measured to each middle and the least is
      // taken. The road fades out between 0.82 and 1.
      const lane = Math.min(...[-2.25, 0, 2.25].map((c) => Math.abs(x - c)));
      const base = blend(grass, light, 0.5 + 0.8 * patches(x, z, 3.4));
      return blend(
        blend(blend(road, dark, 0.5 + 0.6 * patches(x, z, 1.1)), base, rise(0.82, 1, lane)),
        taint,
        0.7 * rise(-24, -56, z),
      );
    },
    () => 0,
    0.24,
    -38,
  );
  const next = random(8);
  for (let i = 0; i < 190; i++) {
    const z = -64 + (i / 190) * 66;
    // The product of two random numbers favours small values, 0.25 on average, so the wood is
    // dense along the road and thins out to nearly 20.
    const x = (i % 2 ? 1 : -1) * (4.7 + next() * next() * 15);
    // The z test comes first, so the extra random number is drawn only for the far part. Swapping
    // the two conditions would rearrange the whole wood.
    if (z < -34 && next() < 0.35)
      m.at(x, 0, z, { roll: (next() - 0.5) * 24 }, () =>
        m.crystal(0, 0, 0, 0.6, 2.4 + 2.4 * next(), '#b77aff', { glow: 0.4 }),
      );
    else (next() < 0.7 ? woodPine : woodTree)(m, x, 0, z, 2.3 + 1.3 * next(), i);
  }
  // The strips run halfway between the lanes, at 2.25 / 2.
  for (const c of [-1.125, 1.125])
    for (let i = 0; i < 47; i++) {
      const z = -54 + i * 1.24;
      // A lamp at each fifth place, 6.2 apart. Of the rest, multiples of 3 are rocks and the
      // others bushes.
      if (i % 5 === 0) {
        m.drum(c, 0, z, 0.07, 0.75, P.darkWood, { sides: 6 });
        // Spreading P.lamp makes a new paint with its own glow and leaves the shared one
        // unchanged.
        m.ball(c, 0.84, z, 0.13, { ...P.lamp, glow: 0.8 }, { sides: 9 });
      } else if (i % 3) bush(m, c, 0, z, 0.2, i % 2 ? P.leaf : P.lightLeaf, i);
      else m.rock(c, 0, z, 0.16, P.stone, i, { lumps: 0 });
    }
  for (let i = 0; i < 150; i++) {
    const [x, z] = [(next() * 2 - 1) * 3.1, -50 + next() * 55];
    if (i % 3 === 0)
      m.at(x, 0, z, { turn: next() * 90, scale: [1, 1, 0.8] }, () =>
        m.drum(0, -0.04, 0, 0.16 + 0.16 * next(), 0.06, tone('#e6cb9c', 0.96 + 0.12 * next()), {
          sides: 7,
          bevel: 0.015,
          shade: 0,
        }),
      );
    else {
      // The grass takes its x from this side, 3.7 or more from the middle and off the road; it
      // uses z alone from the pair drawn above.
      const s = i % 2 ? 1 : -1;
      for (let k = 0; k < 4; k++)
        m.cone(
          s * (3.7 + next() * 1.6) + 0.2 * next(),
          0,
          z + 0.3 * next(),
          0.05,
          0.3 + 0.2 * next(),
          tone('#93b552', 0.85 + 0.3 * next()),
          { sides: 4 },
        );
    }
  }
  peaks(
    m,
    '#8d84b8',
    [
      [-42, 18, 17],
      [-22, 15, 12],
      [-5, 16, 10],
      [15, 15, 13],
      [33, 19, 18],
      [48, 15, 12],
    ],
    { snow: '#f6ecff', z: -84 },
  );
  /* The gateway the crystals come from. */
  violetGate(m, 0, 0, -53, 7.2);
}

/**
 * Each stage spreads LANES first, so the entries after it win and the shared settings stay
 * untouched. The nest's backdrop has the same colour at both stops and comes out flat.
 */
export const sheets = {
  breach: {
    cell: [1200, 1100],
    quality: 0.77,
    stage: { ...LANES, width: 10.17, sunFrom: [-0.9, 0.95, 0.45], glow: 0.7 },
    cells: [breach],
  },
  'titan-nest': {
    cell: [780, 1114],
    quality: 0.77,
    stage: {
      ...LANES,
      sun: '#d9c4ff',
      sunStrength: 2.3,
      skyTop: '#9a8cff',
      skyHorizon: '#ff9ee0',
      glow: 0.8,
    },
    retouch: air([
      [0, '#1d1636'],
      [1, '#1d1636'],
    ]),
    cells: [nest],
  },
  'rampart-road': {
    cell: [780, 1120],
    quality: 0.77,
    stage: {
      ...LANES,
      lens: { height: 6, back: 12, focal: 1.653, horizon: 0.12 },
      haze: { colour: '#d8a8c8', from: 40, to: 150 },
      reach: 46,
      centre: [0, 0, -26],
      shadowMap: 4096,
      sun: '#ffd0a0',
      sunFrom: [-1, 0.8, 0.35],
      skyHorizon: '#ffcfc0',
      glow: 0.7,
      contourStep: 0.5,
    },
    retouch: air(
      [
        [0, '#6a5cb4'],
        [0.08, '#c58fcc'],
        [0.15, '#ffcfa8'],
      ],
      { wisps: '#ffe6ea', band: [0, 0.12] },
    ),
    cells: [rampartRoad],
  },
};
