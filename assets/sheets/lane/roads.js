/**
 * The roads of lane battles, seen straight from above. The game puts mirrored copies end to end: light comes from the left, and
 * whatever crosses one end of a road comes back at the other.
 */
import { blend, ground, patches, rise } from '../../kit/land.js';
import { cog } from '../../kit/things.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';
import { LAND } from '../../studio/stages.js';

/** Model units across a picture; the road reaches this far from its middle. */
const WIDTH = 10;
/**
 * Measured from the middle line to either side. Loose paving keeps 0.7 inside it, and most of what
 * stands beside the road begins at 2.9 or further out.
 */
const EDGE = 2.8;

/** A pattern that meets itself after `length`: two copies of it fade into each other. */
const endless = (u, v, size, length) => {
  // At v = -length/2 the share is 0 and the first copy counts alone; at +length/2 it is 1 and the
  // second copy, moved by `length`, is read at that same -length/2. Both ends therefore give one
  // value.
  const share = rise(0, 1, v / length + 0.5);
  // Mixing two unlike copies flattens the pattern, most of all halfway; the factor 1.2 gives some
  // of the contrast back.
  return (patches(u, v, size) * (1 - share) + patches(u, v - length, size) * share) * 1.2;
};

/* --- What lies beside the roads --------------------------------------------------------------------------------------- */

function pineTop(m, paint, snow) {
  // Four tiers, each 0.4 higher, narrower and lighter than the last: tone runs from 0.8 to 1.25,
  // so from straight above the tip stands out against the lower branches.
  for (const [i, r] of [0.95, 0.74, 0.52, 0.3].entries()) {
    const branch = tone(paint, 0.8 + i * 0.15);
    // Nine twigs stand 40 degrees apart, and each tier is turned 20 degrees more than the one
    // below, so its twigs show in the gaps.
    m.around(0, i * 0.4, 0, 9, () => m.cone(0, 0, r * 0.52, r * 0.36, 0.3, branch, { sides: 5 }), i * 20);
    m.cone(0, i * 0.4, 0, r * 0.84, 0.55, branch, { sides: 9 });
  }
  // Without `snow` the loop ends before its first turn. Steps of 2.4 radians with a radius growing
  // by the square root of i spread the sixteen pads evenly, out to about 0.77.
  for (let i = 0; snow && i < 16; i++) {
    const r = 0.2 * Math.sqrt(i);
    const size = 0.13 + 0.05 * ((i * 5) % 4);
    // The height falls by 1.5 for each unit outwards, so the pads follow the slope of the tree:
    // 1.75 at the tip, about 0.59 for the outermost.
    m.ball(Math.sin(i * 2.4) * r, 1.75 - 1.5 * r, Math.cos(i * 2.4) * r, [size, 0.09, size * 0.8], '#f1f5fb', {
      sides: 9,
    });
  }
}

/**
 * Each row is x, z, radius and height. Height also sets the tone, so the crown at 1.1 gets about
 * 1.17 and the lowest lump at 0.45 about 1.0.
 */
function treeTop(m, paint, seed) {
  for (const [i, [x, z, r, h]] of [
    [0, 0, 0.72, 0.7],
    [0.5, 0.24, 0.46, 0.45],
    [-0.42, 0.36, 0.46, 0.5],
    [-0.3, -0.44, 0.48, 0.5],
    [0.34, -0.42, 0.42, 0.55],
    [-0.08, 0.02, 0.42, 1.1],
  ].entries())
    m.rock(x, h, z, [r, r * 0.8, r], tone(paint, 0.88 + h * 0.26), seed + i, { jagged: 0.22, shade: 0.35 });
}

const boulder = (m, paint, seed, r = 0.5) =>
  m.rock(0, r * 0.3, 0, [r, r * 0.7, r * 0.85], paint, seed, { lumps: 1, jagged: 0.3, shade: 0.3 });

/**
 * The blades lean by 35 degrees because upright ones would be mere dots from above; turns of 51
 * degrees share out the full circle among seven.
 */
const grass = (m, paint) => {
  for (let i = 0; i < 7; i++)
    m.at(Math.sin(i * 2.4) * 0.17, 0, Math.cos(i * 2.4) * 0.17, { turn: i * 51, pitch: 35 }, () =>
      m.cone(0, 0, 0, 0.05, 0.28, tone(paint, 0.9 + (i % 3) * 0.12), { sides: 4 }),
    );
};

/**
 * The distance grows with i, so the largest crystal stands in the centre and smaller ones lean
 * around it. `seed` turns the whole group.
 */
const crystals = (m, paint, seed) => {
  for (let i = 0; i < 4; i++)
    m.at(
      Math.sin(i * 2.1 + seed) * 0.22 * i,
      0,
      Math.cos(i * 2.1 + seed) * 0.22 * i,
      { pitch: 30, turn: i * 95 + seed * 40 },
      () => m.crystal(0, 0, 0, 0.24 - i * 0.035, 1 - i * 0.14, paint),
    );
};

/**
 * One patch has one colour, picked by `seed`. The list of things passes its running number here,
 * so neighbouring patches take the three colours in turn.
 */
const flowers = (m, seed) => {
  for (let i = 0; i < 6; i++)
    m.ball(
      Math.sin(i * 2.4) * 0.1 * i,
      0.1,
      Math.cos(i * 2.4) * 0.1 * i,
      0.07,
      ['#ffd36a', P.white, P.coral][seed % 3],
      {
        sides: 8,
      },
    );
};

/** A stone lantern with a warm light. */
const lantern = (m) => {
  m.box(0, 0, 0, 0.42, 0.5, 0.42, P.darkStone);
  m.box(0, 0.5, 0, 0.54, 0.08, 0.54, P.stone, { bevel: 0.03 });
  m.ball(0, 0.72, 0, 0.17, P.lamp, { sides: 12 });
};

const cloud = (m, seed) => {
  for (let i = 0; i < 7; i++)
    m.ball(
      Math.sin(i * 2.4 + seed) * 0.2 * i,
      0.35 + 0.06 * i,
      Math.cos(i * 2.4 + seed) * 0.13 * i,
      [0.56 - 0.03 * i, 0.4, 0.5 - 0.02 * i],
      tone('#d7e4f4', 0.82 + 0.05 * i),
      { sides: 14, shade: 0.35 },
    );
};

/**
 * The pool is flat and lies almost level with the ground; nine stones at 0.6 hide its rim. `seed`
 * shifts which of the three stone sizes, 0.17, 0.22 or 0.27, comes first.
 */
const lava = (m, seed) => {
  m.ball(0, -0.02, 0, [0.62, 0.06, 0.45], P.molten, { sides: 12 });
  m.around(
    0,
    0,
    0,
    9,
    (i) => m.rock(0, 0.05, 0.6, 0.17 + 0.05 * ((i + seed) % 3), '#4b4152', i, { lumps: 0 }),
    seed * 20,
  );
};

/* --- The roads --------------------------------------------------------------------------------------------------------- */

/**
 * `road` and `side` are two colours each, mixed in patches; `paving` lies on the road in loose groups, or as `tiles` from edge
 * to edge; `cracks` run across it, `kerb` stones along its sides. `things` stand beside it: how many, how far out (from, to),
 * and how each is drawn. `wall` raises the outer sides, `sheer` lets them fall away.
 */
const ROADS = {
  /** The common road of the campaign: a trodden way between meadows and woods. */
  common: {
    road: ['#c6b18c', '#b59d77'],
    side: ['#7f9f50', '#66893f'],
    paving: { paint: '#d2c3a4', count: 20 },
    kerb: P.stone,
    things: [
      [26, 3.9, 5, (m, i) => treeTop(m, [P.leaf, P.lightLeaf, '#58a04a'][i % 3], i)],
      [60, 2.9, 4.6, (m) => grass(m, P.lightLeaf)],
      [16, 3, 4.4, flowers],
      [10, 3, 4.2, (m, i) => boulder(m, P.stone, i, 0.28)],
      [4, 3.05, 3.05, lantern],
    ],
  },
  pines: {
    road: ['#a88d66', '#8f7550'],
    side: ['#4f7a45', '#3c6338'],
    paving: { paint: '#a3967a', count: 11 },
    kerb: '#7d8a6a',
    things: [
      [38, 3.75, 5, (m, i) => pineTop(m, ['#3f8a50', '#357a4a', '#4c955a'][i % 3])],
      [50, 2.9, 4.4, (m) => grass(m, '#6fa04a')],
      [12, 3, 3.9, (m, i) => boulder(m, '#8d9484', i, 0.34)],
      [
        9,
        3,
        3.8,
        (m, i) => {
          m.drum(0, 0, 0, 0.08, 0.2, P.white, { sides: 8 });
          m.dome(0, 0.18, 0, 0.22, 0.16, i % 2 ? P.coral : P.orange, { sides: 12 });
        },
      ],
    ],
  },
  rust: {
    road: ['#dcb27a', '#cb9c63'],
    side: ['#c58a56', '#b5764a'],
    paving: { paint: '#cfa06a', count: 10 },
    wall: '#b5653f',
    things: [
      [9, 2.95, 3.15, (m, i) => cogFlat(m, i)],
      [14, 2.9, 3.2, (m, i) => boulder(m, '#c27a4c', i, 0.26)],
      [16, 3.8, 5, (m, i) => boulder(m, '#c8784a', i, 0.62)],
      [
        6,
        2.95,
        3.1,
        (m) => {
          m.ball(0, 0.2, 0, [0.26, 0.24, 0.26], '#5fa058', { sides: 12 });
          m.ball(0, 0.42, 0, 0.09, '#ff8aa0', { sides: 8 });
        },
      ],
    ],
  },
  glacier: {
    road: ['#c3dbef', '#a9cbe6'],
    side: ['#eef4fc', '#dce8f6'],
    paving: { paint: '#d3e6f5', count: 6 },
    cracks: { paint: '#7fb4d8', count: 9 },
    kerb: '#f4f8fd',
    things: [
      [15, 3.5, 5, (m, i) => crystals(m, { colour: '#8fd0f2', glow: 0.12, rough: 0.15 }, i)],
      [12, 3.9, 5, (m) => pineTop(m, '#4a8078', true)],
      [26, 3, 4.8, (m, i) => boulder(m, i % 2 ? '#f1f5fb' : '#b8c8de', i, 0.42)],
    ],
  },
  caves: {
    road: ['#9d8cb4', '#84739e'],
    side: ['#4f4470', '#3f3560'],
    paving: { paint: '#a495bd', count: 16 },
    kerb: '#6d5f8e',
    things: [
      [
        16,
        3.3,
        5,
        (m, i) => crystals(m, { colour: ['#b48cff', '#56e6e2', '#ff8ad0'][i % 3], glow: 0.45, rough: 0.2 }, i),
      ],
      [34, 3, 5, (m, i) => boulder(m, i % 2 ? '#5d5085' : '#4a3f70', i, 0.55)],
    ],
  },
  ashes: {
    road: ['#8d8082', '#74686e'],
    side: ['#4f4550', '#3f3742'],
    paving: { paint: '#978a8a', count: 12 },
    cracks: { paint: P.molten, count: 6, outer: true },
    kerb: '#5a4e58',
    things: [
      [11, 3.6, 4.9, lava],
      [32, 3, 5, (m, i) => boulder(m, i % 2 ? '#5d5260' : '#483e4a', i, 0.5)],
      [
        8,
        3.1,
        4.6,
        (m, i) => {
          m.around(0, 0, 0, 4, () => m.beam([0, 0, 0.05], [0, 0.5, 0.5], 0.07, '#3a3038', { end: 0.02 }), i * 30);
          m.drum(0, 0, 0, 0.14, 0.5, '#3a3038', { sides: 7 });
        },
      ],
    ],
  },
  sky: {
    road: ['#efe7d8', '#e0d5c2'],
    side: ['#9fd2f0', '#86c2ea'],
    tiles: '#efe7d6',
    kerb: P.gold,
    sheer: true,
    things: [
      [26, 3.7, 5, cloud],
      [
        5,
        2.62,
        2.62,
        (m) => {
          // At 2.62 these stand just inside the edge of 2.8. Any place beyond the edge of a sheer
          // road has height -1.6, and they would sink out of sight.
          m.drum(0, 0, 0, 0.24, 0.5, P.pearl, { sides: 8 });
          m.crystal(0, 0.5, 0, 0.16, 0.5, P.wonder);
        },
      ],
    ],
  },
};

/**
 * Odd numbers give a cog lying almost flat, even ones a pipe with a collar. `lane` puts odd
 * numbers on the right, so the cogs lie on that side and the pipes on the left.
 */
function cogFlat(m, seed) {
  if (seed % 2) return m.at(0, 0.12, 0, { pitch: 90 - 8 }, () => cog(m, 0, 0, 0, 0.42, '#a8643c', { teeth: 9 }));
  m.at(0, 0.1, 0, { turn: seed * 40 }, () => {
    m.beam([-0.5, 0, 0], [0.5, 0, 0], 0.12, '#9a5a3a', { sides: 10 });
    m.beam([-0.16, 0, 0], [-0.08, 0, 0], 0.17, '#7c4630', { sides: 10 });
  });
}

/**
 * Every random choice comes from one seeded sequence, in the order of the code. An extra call to
 * `next`, or a changed count, moves everything drawn after it, though the same seed and style
 * repeat the same picture.
 */
function lane(m, style, length, seed) {
  const next = random(seed);
  const [road, worn] = style.road.map(linear);
  const [side, dark] = style.side.map(linear);
  const wall = style.wall && linear(style.wall);
  const half = WIDTH / 2 + 0.3;
  // The ground is a square reaching `half` each way. This factor draws it out to cover the length
  // and 0.6 more at either end: for a length of 16.67 it is about 1.69.
  const stretch = (length + 1.2) / (2 * half);
  // Makes the edge of the road wander. It is built from `endless`, so the edge meets itself at the
  // seam.
  const bend = (u, v) => 0.14 * endless(u + 9, v, 1.6, length) + 0.05 * endless(u, v, 0.6, length);
  const colourAt = (u, z) => {
    const v = z * stretch;
    // Distance from the edge of the road: below zero on it, above zero beside it. `heightAt` works
    // out the same value, and the two must stay alike or colour and relief drift apart.
    const out = Math.abs(u) - EDGE + (style.sheer ? 0 : bend(u, v));
    const patch = 0.5 + 0.6 * endless(u, v, 1.9, length) + 0.25 * endless(u + 4, v, 0.7, length);
    /* Two ruts, where the wheels go. */
    const rut = style.sheer ? 0 : Math.exp(-(((Math.abs(u) - 0.95 - 0.1 * bend(u, v)) / 0.2) ** 2));
    // In the middle of a rut the colour moves a further 55 percent towards the worn one and loses
    // 8 percent of its light.
    const way = blend(blend(road, worn, patch), worn, 0.55 * rut).map((channel) => channel * (1 - 0.08 * rut));
    let beside = blend(side, dark, patch);
    // The colour of the wall sets in slightly before the height does, so the foot of the cliff is
    // already tinted.
    if (wall) beside = blend(beside, wall, rise(0.35, 0.55, out + 0.2 * patch));
    return blend(way, beside, rise(-0.08, 0.1, out));
  };
  const heightAt = (u, z) => {
    const v = z * stretch;
    const out = Math.abs(u) - EDGE + (style.sheer ? 0 : bend(u, v));
    if (style.sheer) return out > 0 ? -1.6 : 0;
    const rough = 0.07 * endless(u, v, 0.9, length);
    // The wall climbs in two steps, 1.1 near u = 3.3 and 0.7 more near u = 4, before the wobble is
    // added. Things placed further out land on top of it through `put`.
    const cliff = wall ? 1.1 * rise(0.45, 0.62, out) + 0.7 * rise(1.15, 1.35, out + 0.4 * endless(u, v, 2, length)) : 0;
    // Both terms fade to nothing inside the edge, so the road itself stays flat and paving lies
    // evenly on it.
    return rough * rise(-0.2, 0.4, out) + 0.16 * rise(0, 0.5, out) + cliff;
  };
  m.at(0, 0, 0, { scale: [1, 1, stretch] }, () => ground(m, half, 0.05, colourAt, heightAt));

  /* Draws something, and once more where it sticks out over an end. */
  const put = (u, v, move, draw) => {
    // Something at v = 0 is drawn once; something 0.5 short of one end is drawn again 0.5 beyond
    // the other. `draw` can therefore run twice and must not call `next`, or the two halves at the
    // seam would differ.
    for (const copy of [-length, 0, length])
      if (Math.abs(v + copy) < length / 2 + 1.3) m.at(u, heightAt(u, v / stretch), v + copy, move, draw);
  };
  if (style.paving)
    for (let i = 0; i < style.paving.count; i++) {
      const [u, v] = [(next() * 2 - 1) * (EDGE - 0.7), (next() - 0.5) * length];
      const stones = 2 + Math.floor(next() * 5);
      for (let k = 0; k < stones; k++) {
        const size = 0.2 + next() * 0.17 - 0.012 * k;
        const slab = tone(style.paving.paint, 0.93 + next() * 0.12);
        // The first slab lies in the centre of its group and the others 0.44 around it. Centres
        // stay within 2.1 + 0.44 = 2.54, short of the edge.
        const [du, dv] = [Math.sin(k * 2.1 + i) * 0.44, Math.cos(k * 2.1 + i) * 0.44].map((d) => (k ? d : 0));
        put(u + du, v + dv, { turn: next() * 90, scale: [1, 1, 0.8 + next() * 0.2] }, () =>
          m.rock(0, -0.02, 0, [size, 0.06, size], slab, k + i, { lumps: 1, jagged: 0.18, shade: 0 }),
        );
      }
    }
  if (style.tiles) {
    // A whole number of rows makes the tiling close at the seam: 16.67 / 0.9 gives 19 rows of
    // about 0.88 each.
    const rows = Math.round(length / 0.9);
    for (let row = 0; row < rows; row++)
      for (let i = 0; i < 6; i++) {
        const inner = i === 2 || i === 3;
        const slab = tone(inner ? '#f4eddd' : style.tiles, 0.9 + next() * 0.12);
        // Odd columns are shifted by half a row. Their last tile is centred right on the end of
        // the road, and `put` supplies its other half at the opposite end.
        put((i - 2.5) * 0.89, ((row + 0.5 + (i % 2) * 0.5) / rows - 0.5) * length, {}, () =>
          m.box(0, -0.06, 0, 0.86, 0.1, length / rows - 0.03, slab, { bevel: 0.02, shade: 0 }),
        );
      }
    // These bands look alike all along the road, so they simply run 1 past each end and need no
    // copies.
    for (const edge of [-1, 1]) m.box(edge * 0.9, 0.03, 0, 0.05, 0.025, length + 2, P.gold, { bevel: 0 });
  }
  if (style.cracks)
    for (let i = 0; i < style.cracks.count; i++) {
      const edge = i % 2 ? 1 : -1;
      let u = edge * (style.cracks.outer ? EDGE + 1.2 : EDGE * next());
      let v = (next() - 0.5) * length;
      // Outer cracks start beside the road at 4 and head inwards: on the right sin(1.5 pi) is -1,
      // on the left sin(0.5 pi) is 1. The others set off in any direction.
      let way = style.cracks.outer ? Math.PI * (edge > 0 ? 1.5 : 0.5) : next() * 6.3;
      for (let k = 0; k < 9; k++) {
        way += (next() - 0.5) * 1.5;
        const long = 0.16 + next() * 0.2;
        const [nu, nv] = [u + Math.sin(way) * long, v + Math.cos(way) * long];
        const thin = 0.06 - k * 0.005;
        // Each piece is centred between its two ends and is 0.05 longer than the step, which
        // closes the joints where the crack turns.
        put((u + nu) / 2, (v + nv) / 2, { turn: (way * 180) / Math.PI }, () =>
          m.box(0, -0.02, 0, thin, 0.04, long + 0.05, style.cracks.paint, { bevel: 0, shade: 0 }),
        );
        [u, v] = [nu, nv];
      }
    }
  if (style.kerb) {
    // Rounded to a whole number, so that the spacing runs on unbroken over the seam.
    const stones = Math.round(length / 0.36);
    for (const edge of [-1, 1])
      for (let i = 0; i < stones; i++) {
        const v = ((i + 0.5) / stones - 0.5) * length;
        const size = 0.1 + next() * 0.13;
        // Sheer roads get an unbroken kerb just inside the edge, where the height is still 0.
        // Elsewhere about 62 in 100 places get a stone, which leaves gaps.
        if (style.sheer)
          put(edge * (EDGE - 0.08), v, {}, () =>
            m.box(0, 0, 0, 0.2, 0.1, length / stones, style.kerb, { bevel: 0.02 }),
          );
        else if (next() < 0.62)
          put(edge * (EDGE + 0.04) + (next() - 0.5) * 0.3, v, { turn: next() * 360 }, () =>
            m.rock(0, 0.02, 0, [size, size * 0.7, size * 1.3], tone(style.kerb, 0.86 + 0.05 * (i % 5)), i % 20, {
              jagged: 0.25,
            }),
          );
      }
  }
  for (const [number, from, to, draw] of style.things)
    for (let i = 0; i < number; i++) {
      const edge = i % 2 ? 1 : -1;
      // Each thing keeps to its own slot along the road and strays at most 0.4 of a slot from its
      // middle, so none bunch up. With four lanterns the first lies between -0.475 and -0.275 of
      // the length.
      const v = ((i + 0.5 + (next() - 0.5) * 0.8) / number - 0.5) * length;
      // Equal distances mark set pieces such as lanterns: they stand in line, at full size and
      // unturned.
      const scale = from === to ? 1 : 0.8 + next() * 0.4;
      put(edge * (from + next() * (to - from)), v, { turn: from === to ? 0 : next() * 360, scale }, () => draw(m, i));
    }
}

/**
 * The sun has no part along the road, so shadows fall straight across it and do not run over the
 * ends.
 */
const ABOVE = {
  ...LAND,
  azimuth: 0,
  elevation: 90,
  width: WIDTH,
  sunFrom: [-1, 1.25, 0],
  reach: 11,
  shadowMap: 2048,
  shadowBias: 0.02,
  contourStep: 0.16,
  grainScale: 2,
};
const CELL = [384, 640];
/**
 * The length follows from the shape of the cell: 10 units across 384 pixels make 640 pixels 16.67
 * units long. Cell and length must change together, or the seam no longer falls on the edge of the
 * picture.
 */
const cellOf = (style, seed) => ({
  draw: (m) => lane(m, style, (WIDTH * CELL[1]) / CELL[0], seed),
  /* Clouds have no hard edges. */
  stage: style.sheer ? { contour: 0.12, crease: 0.2 } : {},
});

/**
 * The place in the list of names decides both the cell in the 3 by 2 sheet and the seed, 5 to 10.
 * Reordering it moves the pictures and also changes them.
 */
export const sheets = {
  road: {
    cell: [768, 1146],
    stage: ABOVE,
    quality: 0.77,
    cells: [(m) => lane(m, ROADS.common, (WIDTH * 1146) / 768, 3)],
  },
  routes: {
    columns: 3,
    rows: 2,
    cell: CELL,
    stage: ABOVE,
    quality: 0.77,
    cells: ['pines', 'rust', 'glacier', 'caves', 'ashes', 'sky'].map((name, i) => cellOf(ROADS[name], i + 5)),
  },
};
