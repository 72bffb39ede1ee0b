/** The six fronts of the expeditions, each with the guardian that waits there. */
import { caveSerpent, forestGiant, furnace, iceBeast, scrapCrab, sovereign } from '../../kit/beasts.js';
import { cottage } from '../../kit/building.js';
import { woodPine } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { cog, campfire, crate, dish, flag, logs } from '../../kit/things.js';
import { VISTA, cloud, plain, range, sky, wayAt } from '../../kit/vista.js';
import { random } from '../../studio/numbers.js';
import { P } from '../../studio/palette.js';

/** Sows things over the view, away from its path; `draw(x, z, i)`. */
function scatter(count, seed, draw, { near = 1.6, from = -8, to = 12, side = 6.6 } = {}) {
  // One generator serves all places and gives two numbers to each, even to a place that is then
  // skipped. A change of `near` therefore adds or removes things without moving the others, while
  // a change of `from`, `to` or `side` shifts them all.
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    // With the default bounds, a draw of 0.75 gives x = 3.3 and a draw of 0.25 gives z = -3.
    const [x, z] = [(next() * 2 - 1) * side, from + next() * (to - from)];
    // A place too near the path is dropped, not drawn again, so `count` is an upper limit. The
    // index still moves on, and patterns that callers build on `i` can have gaps.
    if (Math.abs(x - wayAt(z)) > near) draw(x, z, i);
  }
}

function lostPines(m) {
  plain(m, ['#7fa552', '#5c8a44'], { way: '#c9a878' });
  range(m, '#7fa3a8', [
    [-5, 3, 3.4],
    [-1.4, 3.2, 2.5],
    [2.4, 3, 3.1],
    [5.6, 2.8, 2.4],
  ]);
  const grove = (x, z, i) => {
    // The giant stands at x 1.75, z -2.2. This keeps the strip from x 0.05 to 3.45 free of pines
    // beside and before it, while those at z -3 or further back stay as its backdrop. Move the
    // giant and these numbers must follow.
    const hidesGiant = Math.abs(x - 1.75) < 1.7 && z > -3;
    // The middle term runs through 0, 2, 4, 1, 3, so neighbouring indexes differ clearly: 1.5,
    // 1.9, 2.3, 1.7, 2.1. Beyond z -4 each gains 0.4, which keeps the far wood tall.
    if (!hidesGiant) woodPine(m, x, 0, z, 1.5 + ((i * 7) % 5) * 0.2 + (z < -4 ? 0.4 : 0), i);
  };
  scatter(110, 4, grove, {
    near: 2.2,
    to: 3,
  });
  // These pines stand in front, from z 4 to 13, and need no test for the giant. The wider `near`
  // of 4 pushes them to the edges so that they frame the view.
  scatter(16, 8, (x, z, i) => woodPine(m, x, 0, z, 1.5, i), { near: 4, from: 4, to: 13 });
  scatter(40, 3, (x, z, i) => bush(m, x, 0, z, 0.14 + 0.05 * (i % 4), i % 3 ? P.leaf : P.lightLeaf, i), { from: 0 });
  m.at(1.75, -0.12, -2.2, { turn: -14, scale: 0.95 }, () => forestGiant(m));
  m.at(-2.9, 0.05, 1.6, { turn: 38, scale: 1.5 }, () => {
    cottage(m, 0, 0, 0, 0, P.coral, { wall: P.plank });
    flag(m, 0.75, 0, 0.2, 1.5, P.teal);
  });
  campfire(m, -1.3, 0.05, 3, 2);
  m.at(-4.6, 0.1, 3.3, { scale: 1.6 }, () => logs(m, 0, 0, 0, 3));
}

function rustDesert(m) {
  plain(m, ['#e2a463', '#cc8449'], { way: '#f0c890', lift: 0.5 });
  // Each row holds x, radius, height and z of one mesa, built from five layers. For the first, 2.5
  // high, they stand 0.5 apart from y -0.3 and are 0.55 thick; the extra 0.05 closes the seams.
  // The radius factors 1, 0.98, 0.88, 0.86, 0.76 make it narrow in uneven steps.
  for (const [x, r, h, z] of [
    [-5.2, 1.9, 2.5, -8.4],
    [-2.2, 1.3, 1.7, -9],
    [3.4, 2.3, 2.9, -9.6],
    [6, 1.5, 1.9, -8],
  ])
    for (let i = 0; i < 5; i++)
      m.drum(
        x,
        -0.3 + (i * h) / 5,
        z,
        r * (1 - 0.06 * i + 0.04 * (i % 2)),
        h / 5 + 0.05,
        i % 2 ? '#c4683c' : '#dd8a52',
        {
          sides: 11,
          bevel: 0.08,
        },
      );
  // Rows hold x, y, z, radius, turn and roll. The radius also picks the paint: 1.5 and 1.1 take
  // the first colour, 0.9 and 0.75 the second.
  for (const [x, y, z, r, turn, roll] of [
    [-3.4, 0.5, -2.6, 1.5, 22, 8],
    [-1.5, 0.1, -4.6, 0.9, -30, 20],
    [4.8, 0.2, -3.4, 1.1, 38, 0],
    [-4.9, 0, 2.2, 0.75, 10, 30],
  ])
    cog(
      m,
      x,
      y,
      z,
      r,
      { colour: r > 1 ? '#a5522f' : '#7c6a66', metal: 0.25, rough: 0.6 },
      { turn, roll, thick: 0.32, teeth: 12 },
    );
  /* A crane that has not moved for years. */
  m.at(-0.2, 0, -5.6, { turn: 25, roll: 7 }, () => {
    // The legs lean inwards, from 0.25 at the foot to 0.2 at the top. They start at -0.4, so the
    // tilt of the whole crane does not lift a foot clear of the sand.
    for (const [x, z] of [
      [-0.25, -0.25],
      [0.25, 0.25],
      [0.25, -0.25],
      [-0.25, 0.25],
    ])
      m.beam([x, -0.4, z], [x * 0.8, 3.2, z * 0.8], 0.06, '#b4602f');
    // Five braces on the front face, each 0.6 high at steps of 0.62. The last ends at 3.08, just
    // under the arm at 3.1.
    for (let i = 0; i < 5; i++) m.beam([-0.24, i * 0.62, 0.24], [0.24, i * 0.62 + 0.6, 0.24], 0.04, '#8d4a2a');
    // The arm is centred on 0.7 and 3 long, so it reaches from -0.8 to 2.2. The cable hangs at x
    // 2, inside that end.
    m.box(0.7, 3.1, 0, 3, 0.24, 0.3, '#b4602f');
    m.beam([2, 3.1, 0], [2, 1.9, 0], 0.025, P.dark);
    m.ring(2, 1.75, 0, 0.14, 0.05, P.steel, { upright: true });
  });
  m.at(2, 0.05, 0.4, { turn: -16, scale: 0.9 }, () => scrapCrab(m));
  // Size goes by `i % 4` and colour by `i % 2`, so they are tied: sizes 0.2 and 0.36 take the
  // first colour, 0.12 and 0.28 the second.
  scatter(30, 5, (x, z, i) =>
    m.rock(x, 0.05, z, 0.12 + 0.08 * (i % 4), i % 2 ? '#b8683c' : '#8b7a74', i, { lumps: 0 }),
  );
  scatter(9, 9, (x, z, i) => {
    // Heights are 0.7, 0.95 or 1.2, and the side arm is measured from them. At 1.2 the arm leaves
    // at 0.6, and its upright part ends at 1.08, below the top of the stem.
    const tall = 0.7 + 0.25 * (i % 3);
    m.drum(x, 0, z, 0.15, tall, '#6f9a4a', { sides: 9, bevel: 0.08 });
    m.beam([x, tall * 0.5, z], [x + 0.36, tall * 0.6, z], 0.09, '#6f9a4a');
    m.drum(x + 0.36, tall * 0.5, z, 0.09, tall * 0.4, '#7fab54', { sides: 8, bevel: 0.05 });
  });
}

function blueGlacier(m) {
  plain(m, ['#eef5fc', '#c4ddf2'], { way: '#a6d4f0', lift: 0.4 });
  range(
    m,
    '#86a9d0',
    [
      [-5.4, 2.6, 3.3],
      [-2.4, 2.8, 2.5],
      [1, 3, 3.5],
      [5, 3.2, 2.8],
    ],
    { top: '#ffffff' },
  );
  // The power makes girth grow more slowly than height: 2.6 high gives about 0.53, 0.9 high about
  // 0.28. Turning by `x * 50` shows a different face of each crystal without another column in the
  // table, and the sunken foot hides the gap that a lean would open.
  const spire = (x, z, h, lean = 0) =>
    m.at(x, -0.1, z, { roll: lean, turn: x * 50 }, () =>
      m.crystal(0, 0, 0, 0.3 * h ** 0.6, h, '#7fd0f4', { glow: 0.1, shade: 0.4 }),
    );
  for (const [x, z, h, lean] of [
    [-5.2, -4, 2.6, 8],
    [-4.3, -4.5, 1.8, -4],
    [-5.8, -2, 1.5, 12],
    [5.2, -3.6, 2.4, -8],
    [5.9, -2.4, 1.7, -14],
    [4.4, -5.2, 1.6, 4],
    [-5.5, 3.4, 1.1, 12],
    [5.3, 4.4, 0.9, -10],
  ])
    spire(x, z, h, lean);
  /* The polar station. */
  m.at(-2.7, 0.05, -0.6, () => {
    m.drum(0, 0, 0, 1.15, 0.3, P.navy, { sides: 24 });
    m.dome(0, 0.28, 0, 1.02, 1, '#f4ead8');
    // Each window is pushed out to z 0.88 inside a frame turned about the dome's middle, so the
    // three follow its curve instead of standing in a row.
    for (const turn of [-40, 0, 40])
      m.at(0, 0.5, 0, { turn }, () => m.box(0, 0, 0.88, 0.34, 0.34, 0.14, P.window, { bevel: 0.05 }));
    // This ring, a little wider than the dome's 1.02, covers the seam where the dome meets its
    // base.
    m.ring(0, 0.34, 0, 1.04, 0.06, P.coral);
    m.at(1.5, 0, 0.1, () => {
      m.drum(0, 0, 0, 0.4, 0.8, P.coral, { sides: 16 });
      dish(m, 0, 0.78, 0, 1.8, 25);
    });
    flag(m, -1.35, 0, 0.2, 1.9, P.teal, 1.4);
  });
  m.at(2.3, 0, -0.6, { turn: -26, scale: 0.96 }, () => iceBeast(m));
  scatter(22, 5, (x, z, i) =>
    m.rock(x, 0.02, z, [0.3 + 0.1 * (i % 3), 0.16, 0.28], '#ffffff', i, { lumps: 2, jagged: 0.1 }),
  );
}

function prismCaves(m) {
  plain(m, ['#54428a', '#3e3170'], { way: '#7a68b8', lift: 0.3 });
  /* The vault: rocks that close to the sides and above. */
  const next = random(6);
  // The same generator goes on to place the hanging cones below, so another number of rocks, or
  // one more draw in this loop, rearranges those too.
  for (let i = 0; i < 34; i++) {
    // Dividing by 33, one less than the count, lets the arc end exactly at half a turn. The rocks
    // run from x -6.4 at y -0.3, over a crown near 3.4, down to x 6.4.
    const a = (i / 33) * Math.PI;
    const r = 1 + next() * 0.5;
    const paint = ['#4a3a7c', '#3c2f68', '#594890'][i % 3];
    m.rock(-Math.cos(a) * 6.4, Math.sin(a) * 3.7 - 0.3, -5 + next() * 2, [r * 1.25, r, r], paint, i, {
      lumps: 1,
      shade: 0.3,
    });
  }
  // The roll of 180 points the cones downwards. Their roots follow the vault: 3.52 high at the
  // middle, 2.72 at both ends.
  for (let i = 0; i < 12; i++)
    m.at(-5.5 + i + next() * 0.4, 3.6 - Math.abs(i - 5.5) * 0.16, -4, { roll: 180 }, () =>
      m.cone(0, 0, 0, 0.24, 0.7 + next() * 0.9, '#594890', { sides: 6 }),
    );
  const HUES = ['#ff7ad8', '#5ce6f4', '#b07cff', '#ffd36a'];
  // The row number sets both hue and turn, so changing the order of the rows recolours the
  // crystals.
  for (const [i, [x, z, h, lean]] of [
    [-4.7, -2.8, 2.9, 10],
    [-3.9, -2.3, 1.8, -8],
    [-5.4, -1.5, 1.7, 20],
    [4.9, -3, 2.7, -8],
    [5.6, -1.8, 1.8, -18],
    [4.2, -2.2, 1.4, 10],
    [-0.6, -5.6, 2.3, 3],
    [0.2, -5.8, 1.5, -10],
    [-4.6, 3.2, 1, 16],
    [5, 3.6, 1.1, -12],
  ].entries())
    m.at(x, 0, z, { roll: lean, turn: i * 40 }, () =>
      m.crystal(0, 0, 0, 0.24 * h ** 0.7, h, HUES[i % 4], { glow: 0.42, rough: 0.15 }),
    );
  m.at(1.7, 0, -1.2, { turn: -20, scale: 0.92 }, () => caveSerpent(m));
  /* The miners' cart and their lamps. */
  m.at(-2.2, 0.02, 1.2, { turn: 62 }, () => {
    for (const side of [-1, 1]) m.box(side * 0.26, 0, 0, 0.07, 0.07, 4.2, P.steel, { bevel: 0 });
    m.box(0, 0.2, 0, 0.9, 0.6, 1.2, P.orange, { bevel: 0.08 });
    // The crystals start at 0.7, below the cart's rim at 0.8, which hides their feet. They fan out
    // from a roll of -28 to 28.
    for (let i = 0; i < 5; i++)
      m.at((i % 2) * 0.3 - 0.15, 0.7, i * 0.2 - 0.4, { roll: i * 14 - 28 }, () =>
        m.crystal(0, 0, 0, 0.14, 0.55, HUES[i % 4], { glow: 0.4 }),
      );
  });
  for (const [x, z] of [
    [-3.6, 2.2],
    [-0.9, 3.2],
    [3.6, 2.6],
  ]) {
    m.drum(x, 0, z, 0.06, 0.8, P.darkWood, { sides: 8 });
    // Spreading `P.lamp` into a new object sets the glow for this ball alone and leaves the shared
    // palette entry as it is.
    m.ball(x, 0.94, z, 0.17, { ...P.lamp, glow: 1 }, { sides: 12 });
  }
}

function ashSea(m) {
  plain(m, ['#6a5560', '#4c3f50'], { way: { colour: '#ff7a1e' }, lift: 0.35, wide: 0.5 });
  range(m, '#6d4f5e', [
    [-5.6, 2.4, 2],
    [5.4, 2.6, 2.2],
    [2.2, 2, 1.5],
  ]);
  /* The volcano, open at the top, with streams of lava. */
  m.at(-1.8, -0.4, -9, { scale: [1, 0.74, 1] }, () => {
    // Pairs of radius and height, from the foot up. After the rim at 3.1 the outline turns inwards
    // and down to 2.8, which forms the crater.
    m.lathe(
      0,
      0,
      0,
      [
        [3.6, 0],
        [2.2, 1.4],
        [1.1, 3],
        [0.84, 3.1],
        [0.6, 2.8],
      ],
      '#59414f',
      { sides: 13, shade: 0.35 },
    );
    // The lava's surface lies at 2.98, below the rim. Its radius of 0.8 is wider than the crater
    // at that height, about 0.74, so no gap shows round the edge.
    m.drum(0, 2.8, 0, 0.8, 0.18, P.molten, { sides: 16 });
    for (const [turn, wide] of [
      [-22, 0.26],
      [14, 0.36],
      [46, 0.2],
    ])
      m.at(0, 0, 0, { turn }, () => {
        // The points follow the outline of the lathe above: at height 1.5 the slope has a radius
        // of about 2.13 and the stream lies at 2.14. A new outline needs new points here, or the
        // lava sinks in or floats.
        m.beam([0, 3.1, 0.98], [0.1, 1.5, 2.14], wide * 0.6, P.molten, { end: wide * 0.8 });
        // Starts as wide as the upper piece ends, so the joint has no step. A `wide` of 0.36 grows
        // from 0.216 to 0.288 to 0.36.
        m.beam([0.1, 1.5, 2.14], [-0.1, 0, 3.56], wide * 0.8, P.molten, { end: wide });
      });
    // The seed comes from the radius, so the puffs of 0.55 and 0.6 both use seed 6.
    for (const [x, y, r] of [
      [0.1, 3.6, 0.55],
      [0.6, 4.2, 0.75],
      [1.4, 4.7, 0.95],
      [-0.2, 4.4, 0.6],
    ])
      m.rock(x, y, 0, r, '#8a6a74', Math.round(r * 10), { lumps: 2, jagged: 0.15 });
  });
  m.at(2.5, 0, -0.8, { turn: -18, scale: 0.82 }, () => furnace(m));
  scatter(
    46,
    5,
    (x, z, i) => m.rock(x, 0.05, z, 0.2 + 0.12 * (i % 4), i % 3 ? '#4a3f4c' : '#77616a', i, { lumps: 0 }),
    { near: 1 },
  );
  scatter(
    14,
    12,
    (x, z, i) => {
      m.beam([x, 0, z], [x + 0.1, 1.1 + 0.3 * (i % 3), z], 0.1, '#3a3038', { end: 0.04 });
      // The branch goes right by 0.5 for odd indexes and left by 0.4 for even ones.
      m.beam([x + 0.05, 0.6, z], [x + (i % 2 ? 0.5 : -0.4), 1.1, z], 0.05, '#3a3038', { end: 0.02 });
    },
    { near: 1.4, to: 4 },
  );
  /* What the settlers left on the shore. */
  m.at(-3.7, 0.05, 1.5, { turn: 30, scale: 1.4 }, () => cottage(m, 0, 0, 0, 0, '#b4523a', { wall: '#c9b4a0' }));
  crate(m, -2.5, 0.05, 2.4, 0.5);
  crate(m, -2.1, 0.05, 2.9, 0.36, 40);
}

function skyCrown(m) {
  const next = random(9);
  /* A sea of clouds instead of ground. */
  for (let i = 0; i < 60; i++) {
    // Depth goes by index, from -9 to 20.5 in steps of 0.5, so the clouds cover the whole depth
    // evenly; only the sideways place, height and size are random.
    const z = -9 + i * 0.5;
    cloud(m, (next() * 2 - 1) * 6.5, -0.9 - 0.2 * next(), z, 1.5 + next() * 0.7, i % 3 ? '#f4efff' : '#ffe4ea');
  }
  // Draws a floating rock with its top near y 0 of its own frame, so `draw` can place things as if
  // on level ground. Without `draw` the island stays bare.
  const island = (x, y, z, r, draw) =>
    m.at(x, y, z, () => {
      m.lathe(
        0,
        -r * 1.1,
        0,
        [
          [0, 0],
          [r * 0.45, r * 0.35],
          [r * 0.95, r * 0.9],
          [r, r * 1.02],
        ],
        '#a58fc0',
        {
          sides: 9,
          shade: 0.5,
        },
      );
      // The turf hides the rim of the rock. For r 1.2 the rim lies at about -0.1, inside the
      // turf's span from -0.14 to 0.02.
      m.drum(0, -0.14, 0, r * 1.03, 0.16, '#8fd08a', { sides: 18, bevel: 0.06 });
      draw?.();
    });
  // All measures are multiples of `r`, so one group of towers fits every island. Callers pass 0.1
  // less than the island's radius.
  const spires = (r, roof) => {
    for (const [x, z, h] of [
      [0, 0, 1.5],
      [-0.5, 0.2, 0.95],
      [0.5, 0.15, 1.1],
    ]) {
      m.drum(x * r, 0, z * r, 0.23 * r, h * r, P.pearl, { sides: 14, top: 0.19 * r });
      m.cone(x * r, h * r, z * r, 0.3 * r, 0.62 * r, roof, { sides: 12 });
    }
  };
  island(-4.3, 0.7, -5, 1.2, () => spires(1.1, P.gold));
  island(4.9, 1.1, -6, 0.9, () => spires(0.8, '#56c8e0'));
  island(1.2, 1.7, -8, 0.6, () => spires(0.5, P.gold));
  /* The orbital bridge with its gate. */
  m.at(-0.4, 0.1, 0, () => {
    // Slabs 0.7 deep at steps of 0.75 leave narrow joints. Each one shifts 0.1 left and 0.02 down,
    // so the last lies at x -0.9, where the gate stands.
    for (let i = 0; i < 16; i++)
      m.box(-0.1 * i + 0.6, -0.02 * i, 5.5 - i * 0.75, 2.3, 0.26, 0.7, i % 2 ? P.pearl : '#e2d4ee', { bevel: 0.05 });
    // One pair of posts for every second slab: the steps of 1.5 in depth and 0.2 sideways are
    // twice those of the slabs. Change both together.
    for (let i = 0; i < 8; i++)
      for (const side of [-1.2, 1.2]) {
        m.drum(side - 0.2 * i + 0.6, 0.1, 5.5 - i * 1.5, 0.09, 0.5, P.gold, { sides: 10 });
        m.ball(side - 0.2 * i + 0.6, 0.68, 5.5 - i * 1.5, 0.13, P.wonder, { sides: 12 });
      }
    m.at(-0.9, 0.85, -6.4, { scale: 0.92 }, () => {
      m.ring(0, 0, 0, 1.75, 0.2, P.gold, { upright: true, sides: 48 });
      m.ring(0, 0, 0.05, 1.5, 0.07, P.wonder, { upright: true, sides: 48 });
    });
  });
  m.at(2.7, 0.2, -0.6, { turn: -18, scale: 0.95 }, () => sovereign(m));
}

/**
 * Keeps the scene function uncalled, to be run when its cell is drawn; a scene without stage
 * settings of its own carries an empty object.
 */
const view = (draw, air, stage = {}) => ({ draw, retouch: air, stage });

export const sheets = {
  fronts: {
    columns: 3,
    rows: 2,
    cell: 512,
    stage: VISTA,
    quality: 0.77,
    cells: [
      view(lostPines, sky('#6fb8e6', '#f3ecc8', { sun: [0.2, 0.27, 0.035, '#fff3c4'], clouds: '#ffffff' })),
      view(rustDesert, sky('#4fb0c8', '#ffe2ae', { sun: [0.74, 0.29, 0.04, '#fff2c0'], clouds: '#fff0d8' })),
      view(blueGlacier, sky('#3f86d8', '#d8f2ff', { clouds: '#ffffff' }), { skyTop: '#b4d4ff', exposure: 0.9 }),
      view(prismCaves, sky('#24184e', '#7c50c4'), {
        sunStrength: 2.1,
        sun: '#e6c8ff',
        skyTop: '#9a86ff',
        skyHorizon: '#ff9ae0',
        glow: 0.7,
      }),
      view(ashSea, sky('#5a2c48', '#ff9a54', { sun: [0.82, 0.34, 0.04, '#ffd080'], clouds: '#8a4a54' }), {
        sun: '#ffc090',
        skyHorizon: '#ffb088',
        skyTop: '#b890c0',
        glow: 0.6,
      }),
      view(skyCrown, sky('#4a62d0', '#ffc8dc', { sun: [0.5, 0.3, 0.03, '#fff4d8'], stars: 60 }), { glow: 0.5 }),
    ],
  },
};
