/**
 * The cities of the four regions, the capital, and a commander's headquarters at four levels. Whatever is painted in `TEAM`
 * takes the commander's colour in the game; nothing else in those cells may be blue.
 */
import { battlements, cottage, goldenDome, orbit, tower, walls } from '../../kit/building.js';
import { palm, pine, tree } from '../../kit/nature.js';
import { houses, plinth, rampart, TEAM, TEAM_LIGHT } from '../../kit/sites.js';
import { crate, flag, lamp, sandbags } from '../../kit/things.js';
import { P, tone } from '../../studio/palette.js';
import { BUILDING } from '../../studio/stages.js';

/**
 * The colour is shared by the plinth, the lids laid by `cap` and the cones on towers and pines, so
 * all the snow changes together.
 */
const SNOW = '#eef3fb';

/** Snow lying on something: a soft white lid. */
const cap = (m, x, y, z, w, d) => m.box(x, y, z, w, 0.09, d, SNOW, { bevel: 0.04, shade: 0.05 });

/**
 * Borealis is built from the ground up: `plinth` returns the height of its top, and everything
 * after it is placed from that `y`. `walls` likewise returns its `top`, from which the roof, snow,
 * crystal and ring are measured, so a taller hall carries them all up with it.
 */
function borealis(m) {
  const y = plinth(m, 1.86, SNOW, '#a9b4c6');
  const roof = '#5f8fb8';
  houses(m, y, 1.32, [-62, -22, 18, 72, 112, 152], ['#dfe9f6', roof], { wall: '#b8764e', scale: 0.5 });
  const hall = walls(m, -0.12, y, -0.12, 1.35, 1, 1.35, '#dfe4ec', { plinth: '#8d99ad' });
  hall.left.door(0, { w: 0.36, h: 0.5 }).window(-0.42, 0.42).window(0.42, 0.42);
  hall.right.windows(3, 0.42, { w: 0.24 });
  m.hip(-0.12, hall.top, -0.12, 1.7, 0.95, 1.7, roof, { flat: 0.2 });
  // The roof rises 0.95 above the hall, so a lid starting at 0.92 sinks 0.03 into it instead of
  // floating over the flat top.
  cap(m, -0.12, hall.top + 0.92, -0.12, 0.42, 0.42);
  for (const [x, z, h] of [
    [0.72, 0.5, 1.55],
    [-0.95, 0.55, 1.2],
    [0.6, -0.95, 1.25],
  ]) {
    tower(m, x, y, z, 0.24, h, '#d3dae6', roof, { pitch: 0.75 });
    m.cone(x, y + h + 0.5, z, 0.17, 0.42, SNOW, { sides: 12 });
  }
  /* The northern light, caught in a crystal. */
  m.crystal(-0.12, hall.top + 1, -0.12, 0.22, 0.95, { colour: '#9be6ff', rough: 0.2, glow: 0.45, night: 1.6 });
  // The crystal runs from 1.0 to 1.95 above the hall; at 1.42 the ring circles it close to its
  // middle.
  orbit(m, -0.12, hall.top + 1.42, -0.12, 0.42, 0.03, 18, 12, P.silver);
  for (const [x, z, s] of [
    [-1.45, 0.2, 0.55],
    [1.2, -1.05, 0.6],
    [0.1, 1.6, 0.42],
  ]) {
    // The snow cone takes its height and size from the same `s` as the tree. At 0.55 it starts
    // 0.451 above the ground and is 0.231 tall, so a pine can be resized by its third number
    // alone.
    pine(m, x, y, z, s, '#4f8078');
    m.cone(x, y + 0.82 * s, z, 0.19 * s, 0.42 * s, SNOW, { sides: 7 });
  }
}

/**
 * The hall of Amberfall is a stack whose heights must add up: the lower drum is 0.42 high, the
 * upper one 0.62, and the dome therefore starts at `y + 1.04`. Changing either drum means moving
 * the dome and the windows by hand.
 */
function amberfall(m) {
  const sand = '#e6c086';
  const y = plinth(m, 1.86, sand, '#c98f5c');
  houses(m, y, 1.36, [-70, 8, 82, 160], ['#e9a24c', P.coral], { wall: '#f0d9ae', scale: 0.46 });
  m.drum(-0.1, y, -0.1, 1.02, 0.42, '#f0d7a6', { sides: 8 });
  m.drum(-0.1, y + 0.42, -0.1, 0.84, 0.62, '#f6e4bd', { sides: 8 });
  // The callback is drawn eight times round the hall in turned coordinates, where z is the
  // distance out from the centre. The pane sits 0.02 further out than its brown frame and is
  // smaller, which leaves a border showing.
  m.around(-0.1, y + 0.5, -0.1, 8, () => {
    m.box(0, 0, 0.78, 0.28, 0.4, 0.1, '#8a5a34', { bevel: 0.03 });
    m.box(0, 0.02, 0.8, 0.2, 0.33, 0.1, P.window, { bevel: 0.05 });
  });
  goldenDome(m, -0.1, y + 1.04, -0.1, 0.8, 0.82, '#e89a35', { ribs: 8 });
  for (const [x, z, h] of [
    [0.95, 0.25, 1.5],
    [-0.3, 1.05, 1.5],
    [-1.2, -0.25, 1.9],
    [0.3, -1.2, 1.9],
  ]) {
    m.drum(x, y, z, 0.19, h, '#f3deb2', { top: 0.14, sides: 10 });
    // Each minaret is stacked on its own `h`: the gold gallery is 0.1 thick, so the small dome
    // begins at `h + 0.1`.
    m.drum(x, y + h, z, 0.15, 0.1, P.gold, { top: 0.22, sides: 10 });
    goldenDome(m, x, y + h + 0.1, z, 0.18, 0.26, P.coral, { ribs: 0, sides: 14 });
  }
  /* A basin of clear water with palms. */
  m.drum(1.12, y, 1.02, 0.36, 0.08, '#f3deb2', { sides: 14 });
  m.drum(1.12, y + 0.07, 1.02, 0.28, 0.02, { colour: '#45c4c8', rough: 0.15, glow: 0.1 }, { sides: 14, bevel: 0 });
  palm(m, 1.5, y, 0.7, 0.75);
  palm(m, 0.82, y, 1.42, 0.68);
  palm(m, -1.5, y, 0.55, 0.7);
}

/**
 * The height is fixed for the water of Azure Bay, whose surface lies at 0.13 + 0.05 = 0.18. The
 * keel is 0.04 below the ship's origin, or 0.025 after scaling by 0.62, which puts it at about
 * 0.115 and lets the hull sit in the sea. `sail` colours only the larger sail; the other stays
 * white.
 */
function ship(m, x, z, turn, sail) {
  m.at(x, 0.14, z, { turn, scale: 0.62 }, () => {
    m.plate(
      [
        [-0.62, 0.26],
        [-0.42, -0.04],
        [0.4, -0.04],
        [0.72, 0.3],
      ],
      0.36,
      P.wood,
      { bevel: 0.06 },
    );
    m.drum(0, 0.1, 0, 0.03, 1.2, P.darkWood, { sides: 6, bevel: 0 });
    m.plate(
      [
        [0.05, 0.32],
        [0.62, 0.4],
        [0.05, 1.24],
      ],
      0.04,
      sail,
      { bevel: 0.01 },
    );
    m.plate(
      [
        [-0.05, 0.32],
        [-0.46, 0.38],
        [-0.05, 1.08],
      ],
      0.04,
      P.white,
      { bevel: 0.01 },
    );
  });
}

/**
 * This city does without `plinth`: it lays its own sand and sea, then raises a stone island to a
 * fixed `y` of 0.3. Things on land use `y`, while the lighthouse, piers and ships give their own
 * heights from the bottom of the model.
 */
function azureBay(m) {
  const sea = { colour: '#38bcc6', rough: 0.2, glow: 0.06 };
  m.drum(0, 0, 0, 1.86, 0.16, '#e9d9ac', { sides: 28, bevel: 0.05 });
  m.drum(0, 0.13, 0, 1.78, 0.05, sea, { sides: 28, bevel: 0.01, shade: 0 });
  const y = 0.3;
  m.at(-0.42, 0, -0.42, () => {
    m.drum(0, 0, 0, 1.4, y, P.stone, { sides: 18 });
    // The paving goes from 0.27 to 0.32, so houses set at 0.3 stand slightly sunk in it and show
    // no gap underneath.
    m.drum(0, y - 0.03, 0, 1.34, 0.05, '#d9c8a2', { sides: 18, shade: 0 });
  });
  const hall = walls(m, -0.66, y, -0.66, 0.95, 1.15, 0.95, P.white, { plinth: P.stone });
  hall.left.windows(2, 0.62, { w: 0.2 });
  hall.right.windows(2, 0.62, { w: 0.2 });
  m.hip(-0.66, hall.top, -0.66, 1.32, 0.68, 1.32, P.teal, { flat: 0.15 });
  m.drum(-0.66, hall.top + 0.62, -0.66, 0.12, 0.3, P.white, { sides: 10 });
  goldenDome(m, -0.66, hall.top + 0.9, -0.66, 0.16, 0.2, P.gold, { ribs: 0, sides: 12 });
  for (const [x, z, turn, roof, scale] of [
    [-1.38, 0.05, 0, P.coral, 0.52],
    [-0.62, 0.36, 0, P.teal, 0.56],
    [0.38, -0.56, 90, P.coral, 0.56],
    [0.12, -1.36, 90, P.teal, 0.5],
  ])
    cottage(m, x, y, z, turn, roof, { scale, wall: P.white });
  for (const [x, z, paint] of [
    [0.16, 0.34, P.coral],
    [0.42, 0.1, P.gold],
  ]) {
    m.drum(x, y, z, 0.02, 0.34, P.darkWood, { sides: 5, bevel: 0 });
    m.cone(x, y + 0.28, z, 0.24, 0.14, paint, { sides: 8 });
  }
  /* The lighthouse on its mole. */
  m.at(1.24, 0, -0.72, () => {
    m.rock(0, 0.12, 0, [0.46, 0.26, 0.46], P.darkStone, 4);
    // Each band starts 0.36 above the last but is 0.37 tall, so they overlap by 0.01. Its top
    // radius equals the next band's bottom radius (0.26 for the first pair), which keeps the taper
    // unbroken. The fifth band ends at 2.06, just inside the gallery that starts at 2.05.
    for (let i = 0; i < 5; i++)
      m.drum(0, 0.25 + i * 0.36, 0, 0.29 - i * 0.03, 0.37, i % 2 ? P.coral : P.white, {
        top: 0.26 - i * 0.03,
        sides: 14,
        bevel: 0.005,
      });
    m.drum(0, 2.05, 0, 0.25, 0.07, P.gold, { sides: 14 });
    m.drum(0, 2.12, 0, 0.14, 0.24, P.lamp, { sides: 10 });
    m.cone(0, 2.36, 0, 0.24, 0.27, P.coral, { sides: 12 });
  });
  for (const [x, z, turn, length] of [
    [1.1, 0.12, 90, 0.75],
    [-0.3, 1.12, 0, 0.75],
  ])
    m.at(x, 0.2, z, { turn }, () => {
      // The deck runs along z until the turn swings it. Raised by 0.2, its top comes to 0.32,
      // level with the island's paving, and the posts reach from 0.14, below the water, to 0.34,
      // just above the planks.
      m.box(0, 0.06, 0, 0.24, 0.06, length, P.plank, { bevel: 0.02 });
      for (const side of [-1, 1])
        for (const end of [-0.4, 0, 0.4]) m.drum(side * 0.1, -0.06, end, 0.035, 0.2, P.wood, { sides: 6 });
    });
  ship(m, 0.42, 1.22, 30, P.coral);
  ship(m, 1.2, 0.66, 62, P.gold);
  palm(m, -1.1, y, 0.6, 0.62);
}

/**
 * Here the great tree takes the place of a hall. Trunk, roots, doors and leaves share the centre
 * -0.1, -0.1, so moving the tree means changing that offset in each of them.
 */
function briarwood(m) {
  const y = plinth(m, 1.86, '#86a554', '#8f8a70');
  const roofs = ['#5f9a45', '#7fae4a', '#b4753c'];
  houses(m, y, 1.34, [-66, -18, 28, 72, 118, 160], roofs, { wall: '#e2c79a', scale: 0.46 });
  /* The great tree with the town hall in its roots. */
  m.lathe(
    -0.1,
    y,
    -0.1,
    [
      [0.78, 0],
      [0.56, 0.22],
      [0.42, 0.7],
      [0.4, 1.25],
      [0.55, 1.7],
      [0, 1.7],
    ],
    '#8d5d38',
    { sides: 12, smooth: true },
  );
  // Each root leaves the trunk 0.3 up and ends 0.02 under the ground, so its thin tip never
  // hovers.
  m.around(-0.1, y, -0.1, 6, () => m.beam([0, 0.3, 0.4], [0, -0.02, 0.92], 0.13, '#7d5130', { end: 0.06 }), 20);
  for (const turn of [0, 90])
    m.at(-0.1, y, -0.1, { turn }, () => {
      m.box(0, 0.02, 0.56, 0.34, 0.46, 0.14, P.darkWood, { bevel: 0.05 });
      m.box(0, 0.02, 0.6, 0.22, 0.36, 0.13, P.window, { bevel: 0.04 });
      m.box(0, 0.85, 0.42, 0.18, 0.24, 0.1, P.window, { bevel: 0.03 });
    });
  const leaves = [P.leaf, '#58a24a', P.lightLeaf, '#66ac48'];
  // The index picks the leaf colour and also feeds the number `i + 3` given to each clump.
  // Inserting or reordering rows therefore changes the look of the clumps that follow, not just
  // the one touched. The first and largest clump hides the flat top of the trunk at 1.7.
  for (const [i, [x, up, z, r]] of [
    [0, 1.75, 0, 0.88],
    [0.72, 1.5, 0.3, 0.52],
    [-0.2, 1.46, 0.78, 0.54],
    [0.4, 1.62, 0.66, 0.46],
    [-0.8, 1.62, 0.12, 0.52],
    [0.28, 1.7, -0.72, 0.54],
    [-0.55, 1.95, -0.5, 0.52],
    [0.34, 2.12, 0.24, 0.48],
    [-0.3, 2.2, 0.2, 0.5],
    [0.02, 2.42, -0.12, 0.44],
  ].entries())
    m.rock(x - 0.1, y + up, z - 0.1, [r, r * 0.78, r], leaves[i % 4], i + 3, { lumps: 1, jagged: 0.2, shade: 0.45 });
  // These positions are used as they stand, without the -0.1 shift given to the leaves. `up` is
  // the height of the lamp, and its cord rises 0.22 from there into the foliage.
  for (const [x, up, z] of [
    [0.92, 0.98, 0.42],
    [-0.1, 0.95, 1.02],
  ]) {
    m.beam([x, y + up, z], [x, y + up + 0.22, z], 0.01, P.dark);
    m.ball(x, y + up, z, 0.08, P.lamp, { sides: 10 });
  }
  tree(m, -1.5, y, 0.35, 0.5, P.lightLeaf, 2);
  pine(m, 1.25, y, -1.05, 0.62);
  pine(m, 0.4, y, 1.58, 0.5);
}

/** The capital: a golden palace on a basalt rock, gripped by the horns of the Varrow. */
function capital(m) {
  const basalt = '#5d5166';
  m.drum(0, 0, 0, 1.9, 0.2, basalt, { sides: 18, bevel: 0.06 });
  m.ring(0, 0.21, 0, 1.66, 0.06, P.molten, { sides: 40 });
  m.drum(0, 0.16, 0, 1.5, 0.36, tone(basalt, 1.2), { top: 1.36, sides: 12, bevel: 0.06 });
  // This is the top of the rock, 0.16 + 0.36, written out by hand; a change to the rock's height
  // must be repeated here.
  const y = 0.52;
  rampart(m, y, 1.2, 0.3, '#d8c7a4', { towers: 8, roof: '#7a3f86' });
  // From here to the crown, each layer starts 0.02 below the top of the one under it: the wall
  // ends at 0.62 and the gold band starts at 0.6, the band ends at 0.7 and the next storey starts
  // at 0.68. The overlap closes the joints.
  m.drum(0, y, 0, 0.92, 0.62, P.cream, { top: 0.84, sides: 8 });
  m.drum(0, y + 0.6, 0, 0.9, 0.1, P.gold, { sides: 8 });
  m.around(0, y + 0.12, 0, 8, () => m.box(0, 0, 0.83, 0.24, 0.36, 0.1, P.window, { bevel: 0.04 }));
  m.drum(0, y + 0.68, 0, 0.64, 0.6, P.cream, { top: 0.56, sides: 8 });
  m.around(0, y + 0.8, 0, 8, () => m.box(0, 0, 0.56, 0.17, 0.34, 0.09, P.window, { bevel: 0.03 }));
  /* A crown round the glowing heart. */
  m.drum(0, y + 1.26, 0, 0.62, 0.16, P.gold, { top: 0.68, sides: 16 });
  m.around(0, y + 1.4, 0, 8, () => {
    m.cone(0, 0, 0.6, 0.14, 0.42, P.gold, { sides: 4 });
    m.ball(0, 0.45, 0.6, 0.055, P.coral, { sides: 9 });
  });
  m.ball(0, y + 1.72, 0, 0.42, { colour: '#ff9a3a', glow: 0.75, night: 1.9, rough: 0.25 });
  m.around(
    0,
    0.2,
    0,
    6,
    (i) => {
      // Odd horns are tall and even ones short, so the six alternate round the rock.
      const h = i % 2 ? 1.9 : 1.5;
      m.beam([0, -0.1, 1.55], [0, h * 0.55, 1.62], 0.24, P.varrow, { end: 0.17, sides: 7 });
      // Each piece begins a little below the end of the previous one, at nearly the same
      // thickness, to hide the bend. With `h` at 1.9 the first ends at 1.045 and the second starts
      // at 1.007; the last runs from 1.862 to 2.32 while leaning in from 1.32 to 0.9.
      m.beam([0, h * 0.53, 1.62], [0, h, 1.3], 0.17, P.varrow, { end: 0.09, sides: 7 });
      m.beam([0, h * 0.98, 1.32], [0, h + 0.42, 0.9], 0.1, P.bone, { end: 0.01, sides: 7 });
    },
    15,
  );
}

/* --- Headquarters: blue is the commander's colour -------------------------------------------------------------------- */

const pennon = (m, x, y, z, h, size = 1.5) => flag(m, x, y, z, h, TEAM, size);

function outpostCamp(m) {
  const y = plinth(m, 1.78, P.earth, '#a48a62', { height: 0.14 });
  m.around(0, y, 0, 40, (i) => {
    // Posts 3 to 7 are left out, which opens a gateway of five posts, or 45 degrees, in a ring of
    // forty.
    if (i > 2 && i < 8) return;
    // Heights cycle through 0.5, 0.55 and 0.6, and tones through four steps, so the pattern
    // repeats only after twelve posts. The point on the next line repeats the height formula and
    // must change with it.
    m.drum(0, 0, 1.56, 0.12, 0.5 + (i % 3) * 0.05, tone(P.wood, 0.9 + (i % 4) * 0.07), { sides: 7, bevel: 0 });
    m.cone(0, 0.5 + (i % 3) * 0.05, 1.56, 0.12, 0.16, P.plank, { sides: 7 });
  });
  // The profile is a list of radius and height pairs. It climbs the wall to 0.5, steps out and
  // slightly down to the eaves at 1.08, then closes at the peak. The whole shape is in the
  // commander's colour.
  m.lathe(
    -0.15,
    y,
    -0.15,
    [
      [0.95, 0],
      [0.95, 0.5],
      [1.08, 0.46],
      [0.5, 1.08],
      [0.1, 1.62],
      [0, 1.64],
    ],
    TEAM,
    { sides: 10, shade: 0.25 },
  );
  // This canvas band has a radius of 0.965 against the wall's 0.95, so it covers the team colour
  // there and leaves it to the roof.
  m.lathe(
    -0.15,
    y,
    -0.15,
    [
      [0.965, 0.02],
      [0.965, 0.44],
      [0.94, 0.44],
    ],
    P.canvas,
    { sides: 10 },
  );
  m.around(-0.15, y, -0.15, 10, () => m.beam([0, 0.5, 1.04], [0, 1.6, 0.1], 0.05, P.canvas), 0);
  m.at(-0.15, y, -0.15, { turn: 45 }, () => {
    m.box(0, 0, 0.88, 0.5, 0.46, 0.14, P.darkWood, { bevel: 0.03 });
    m.box(0, 0, 0.92, 0.34, 0.38, 0.14, P.window, { bevel: 0.02 });
  });
  pennon(m, -0.15, y + 1.6, -0.15, 0.85);
  /* A watchtower. */
  m.at(1.05, y, -0.95, () => {
    // The legs spread towards the ground, from 0.22 at the top to 0.264 at the foot, and end at
    // 1.25, inside the platform that starts at 1.22.
    for (const x of [-0.22, 0.22])
      for (const z of [-0.22, 0.22]) m.beam([x * 1.2, 0, z * 1.2], [x, 1.25, z], 0.05, P.wood);
    m.box(0, 1.22, 0, 0.7, 0.26, 0.7, P.plank, { bevel: 0.03 });
    m.hip(0, 1.72, 0, 0.92, 0.45, 0.92, TEAM, { flat: 0.05, rows: 3 });
    for (const x of [-0.25, 0.25]) for (const z of [-0.25, 0.25]) m.beam([x, 1.4, z], [x, 1.75, z], 0.035, P.wood);
  });
  crate(m, 0.85, y, 0.45, 0.34);
  crate(m, 1.15, y, 0.2, 0.28, 40);
  sandbags(m, -0.4, y, 1.12, 3);
}

function stoneKeep(m) {
  const y = plinth(m, 1.84, '#b8ab95', P.darkStone);
  rampart(m, y, 1.5, 0.4, P.stone, { towers: 5, roof: TEAM });
  const base = walls(m, -0.1, y, -0.1, 1.4, 0.95, 1.4, P.cream, { plinth: P.darkStone, corners: P.stone });
  // The slab spans -0.02 to 0.08 around the wall top. The battlements at 0.06 and the upper storey
  // at 0.05 both start inside it, so neither shows a seam.
  m.box(-0.1, base.top - 0.02, -0.1, 1.54, 0.1, 1.54, P.stone);
  battlements(m, -0.1, base.top + 0.06, -0.1, 1.54, 1.54, P.stone, 5);
  base.left.door(0, { w: 0.38, h: 0.54 }).window(-0.42, 0.42, { w: 0.2 }).window(0.42, 0.42, { w: 0.2 });
  // The banner is 0.46 wide and so reaches 0.23 to each side; the windows begin at 0.35, which
  // leaves 0.12 of bare wall between them.
  base.right.banner(0, 0.86, TEAM, { w: 0.46, h: 0.7 }).window(-0.45, 0.42, { w: 0.2 }).window(0.45, 0.42, { w: 0.2 });
  const upper = walls(m, -0.15, base.top + 0.05, -0.15, 0.95, 0.6, 0.95, P.cream);
  upper.left.windows(2, 0.18, { w: 0.2, h: 0.28 });
  upper.right.windows(2, 0.18, { w: 0.2, h: 0.28 });
  m.hip(-0.15, upper.top, -0.15, 1.4, 0.85, 1.4, TEAM, { flat: 0.08 });
  pennon(m, -0.15, upper.top + 0.8, -0.15, 0.7, 1.35);
  tree(m, 1.15, y, -0.85, 0.45);
  lamp(m, 0.55, y, 1.02, 0.5);
}

function domedCitadel(m) {
  const y = plinth(m, 1.86, '#ddd2bd', '#a89a86');
  rampart(m, y, 1.62, 0.3, P.ivory, { towers: 6, roof: TEAM });
  m.drum(0, y, 0, 1.18, 0.62, P.ivory, { top: 1.1, sides: 8, bevel: 0.06 });
  m.drum(0, y + 0.6, 0, 1.16, 0.1, P.gold, { sides: 8 });
  m.around(0, y + 0.1, 0, 8, () => m.box(0, 0, 1.06, 0.3, 0.4, 0.1, P.window, { bevel: 0.04 }));
  m.drum(0, y + 0.68, 0, 0.82, 0.62, P.ivory, { top: 0.76, sides: 8 });
  // The upper storey carries panels in the commander's colour where the lower one has windows.
  // With the domes and the rampart roofs, they mark the owner.
  m.around(0, y + 0.78, 0, 8, () => m.box(0, 0, 0.74, 0.34, 0.4, 0.09, TEAM, { bevel: 0.03 }));
  m.drum(0, y + 1.28, 0, 0.82, 0.1, P.gold, { sides: 8 });
  goldenDome(m, 0, y + 1.36, 0, 0.74, 0.76, TEAM, { ribs: 8 });
  // The corner towers stand about 1.39 from the centre, inside the rampart's 1.62.
  for (const [x, z] of [
    [-0.98, 0.98],
    [0.98, 0.98],
    [0.98, -0.98],
    [-0.98, -0.98],
  ]) {
    m.drum(x, y, z, 0.25, 1.1, P.ivory, { top: 0.2, sides: 10 });
    m.drum(x, y + 1.1, z, 0.22, 0.09, P.gold, { top: 0.28, sides: 10 });
    goldenDome(m, x, y + 1.18, z, 0.25, 0.32, TEAM, { ribs: 0, sides: 14 });
  }
}

function crystalPalace(m) {
  const y = plinth(m, 1.9, P.pearl, P.gold, { height: 0.18 });
  m.ring(0, y, 0, 1.6, 0.04, P.wonder, { sides: 48 });
  m.drum(0, y, 0, 1.3, 0.42, P.pearl, { top: 1.22, sides: 10, bevel: 0.05 });
  m.around(0, y + 0.08, 0, 10, () => m.box(0, 0, 1.18, 0.36, 0.28, 0.1, TEAM, { bevel: 0.04 }));
  m.drum(0, y + 0.4, 0, 1.28, 0.08, P.gold, { sides: 10 });
  m.drum(0, y + 0.46, 0, 0.92, 0.7, P.pearl, { top: 0.8, sides: 10 });
  m.around(0, y + 0.58, 0, 10, () => m.box(0, 0, 0.82, 0.2, 0.44, 0.09, P.window, { bevel: 0.04 }));
  // The roof outline is shared by the roof surface and its gold ribs, so both follow any change.
  // The point that closes the top is added only for the surface, because a rib there would run
  // flat to the centre.
  const roof = [
    [1.02, 0],
    [0.98, 0.1],
    [0.62, 0.5],
    [0.44, 0.95],
  ];
  m.lathe(0, y + 1.14, 0, [...roof, [0, 0.95]], TEAM, { sides: 10, shade: 0.25 });
  m.around(0, y + 1.14, 0, 10, () => {
    // `slice(1)` shifts the index, so `roof[i]` is the point before `[r, h]`. The first rib piece
    // joins 1.02, 0 to 0.98, 0.1. Points are stored as radius then height, while a beam wants
    // height before distance, hence the swapped order.
    for (const [i, [r, h]] of roof.slice(1).entries())
      m.beam([0, roof[i][1], roof[i][0]], [0, h, r], 0.035, P.gold, { sides: 6 });
  });
  m.ring(0, y + 1.16, 0, 1, 0.05, P.gold);
  // The roof ends at 1.14 + 0.95 = 2.09 with a radius of 0.44. The collar starts at 2.05 with that
  // same radius and widens, holding the foot of the crystal.
  m.drum(0, y + 2.05, 0, 0.44, 0.1, P.gold, { top: 0.54, sides: 10 });
  m.crystal(0, y + 2.14, 0, 0.28, 0.95, P.wonder);
  orbit(m, 0, y + 2.5, 0, 0.62, 0.045, 16, 13);
  m.around(
    0,
    y,
    0,
    4,
    () => {
      m.drum(0, 0, 1.5, 0.22, 1.05, P.pearl, { top: 0.15, sides: 8 });
      m.cone(0, 1.05, 1.5, 0.28, 0.55, TEAM, { sides: 8 });
      m.ball(0, 1.63, 1.5, 0.06, P.gold, { sides: 9 });
    },
    0,
  );
  // The four spires are 90 degrees apart starting from 0, so a turn of 45 puts the gate midway
  // between two of them.
  m.at(0, y, 0, { turn: 45 }, () => {
    m.box(0, 0, 1.22, 0.62, 0.62, 0.2, P.gold, { bevel: 0.05 });
    m.box(0, 0, 1.28, 0.42, 0.5, 0.2, P.window, { bevel: 0.05 });
    // Each step out is 0.12 further and 0.04 lower, with heights of 0.12, 0.08 and 0.04. A depth
    // of 0.14 makes neighbours overlap by 0.02.
    for (let i = 0; i < 3; i++) m.box(0, 0, 1.4 + i * 0.12, 0.7, 0.12 - i * 0.04, 0.14, P.pearl, { bevel: 0.02 });
  });
}

/* The map cuts this sheet at fixed pixels, others cut it evenly; these boxes serve both. */
const COLUMNS = [
  [2, 410],
  [420, 414],
  [842, 410],
];
/**
 * Each box must stay within its even third of 418 pixels to suit both ways of cutting. The middle
 * row, for example, runs from 420 to 808, inside 418 to 836.
 */
const ROWS = [
  [2, 396],
  [420, 388],
  [838, 414],
];
/**
 * Boxes come out row by row, left to right, as x, y, width and height. The fifth, for the capital,
 * is 420, 420, 414, 388.
 */
const places = ROWS.flatMap(([y, height]) => COLUMNS.map(([x, width]) => [x, y, width, height]));

const STAGE = { ...BUILDING, width: 4.25, ground: 0.7, reach: 3.4, centre: [0, 1.2, 0], contour: 0.7 };
/**
 * Wraps a headquarters so that its cell carries the stage `TEAM_LIGHT`; the five cities are listed
 * as bare functions and name no stage of their own.
 */
const team = (draw) => ({ draw, stage: TEAM_LIGHT });

/**
 * The order of `cells` is the order of `places`: four regions, the capital in the middle, then the
 * headquarters from lowest to highest. Moving an entry moves its picture to another box on the
 * sheet.
 */
export const sheets = {
  capitals: {
    columns: 3,
    rows: 3,
    size: [1254, 1254],
    places,
    stage: STAGE,
    cells: [
      borealis,
      amberfall,
      azureBay,
      briarwood,
      capital,
      team(outpostCamp),
      team(stoneKeep),
      team(domedCitadel),
      team(crystalPalace),
    ],
  },
};
