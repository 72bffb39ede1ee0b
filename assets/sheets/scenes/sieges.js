/**
 * The defender's fortress in six ages, seen from the besiegers' field. The game lights fires at the gate, so each gate stands
 * exactly where `GATES` says; the lower half belongs to the armies.
 */
import { battlements, chimney, cottage, goldenDome, orbit, tower, walls } from '../../kit/building.js';
import { air, FIELD, fieldGround, hills, nearEdge, peaks, spotAt, strew, wayFrom } from '../../kit/field.js';
import {
  banner,
  curtain,
  drumTower,
  gate,
  guards,
  hedgehog,
  merlons,
  palisade,
  smoke,
  trebuchet,
} from '../../kit/fortress.js';
import { woodPine, woodTree } from '../../kit/land.js';
import { bush, palm } from '../../kit/nature.js';
import { person } from '../../kit/people.js';
import { barrel, campfire, cog, crate, flag, lamp, logs, sandbags, tent } from '../../kit/things.js';
import { gunship, jet, tank } from '../../kit/vehicles.js';
import {
  aurora,
  CELL,
  cluster,
  ICE_GLOW,
  LILAC,
  PEARL,
  planet,
  ROSE_GLOW,
  skyIsland,
  spire,
  sunLeaf,
  terrace,
  WHITE,
} from '../../kit/wonders.js';
import { mix, P, tone } from '../../studio/palette.js';

/** The middle of each gate, in shares of the picture, and how high above the ground it is. */
const GATES = [
  [0.82, 0.411, 0.84],
  [0.815, 0.411, 0.86],
  [0.836, 0.411, 0.84],
  [0.825, 0.385, 1.02],
  [0.844, 0.357, 1.15],
  [0.873, 0.358, 1.2],
];

/** Where a fortress stands. */
const gateSpot = (era) => spotAt(...GATES[era]);

/**
 * Eras 0 to 4 hand these same four rows to `hills` and change only the colour, so an edit here
 * shifts the skyline in five pictures. Era 5 draws no hills.
 */
const FAR_HILLS = [
  [-7.6, -8.6, 3.6, 1.5],
  [-3.4, -9, 3.2, 1.2],
  [0.6, -8.7, 3.4, 1.6],
  [5, -9, 3.8, 1.3],
];

/** Tents, a fire and a few sentries of the army outside, at the far left. */
function camp(m, { cloth = '#e9d7b0', accent = P.teal, hat = 'helmet', fire = true } = {}) {
  // The camp has fixed places measured from the field's own origin, not from the gate. It
  // therefore stays put when a row of `GATES` changes, and the scenes and the cut-outs show the
  // same tents in the same spots.
  tent(m, -5.9, 0, -4.4, 1.7, 1.25, 1.3, cloth, accent, 22);
  tent(m, -4, 0, -5, 1.4, 1.05, 1.2, accent, P.gold, 16);
  tent(m, -8.4, 0, -3.4, 1.7, 1.3, 1.4, accent, P.gold, 30);
  for (const [x, z, h] of [
    [-5.5, -3.4, 1.9],
    [-6.7, -2.9, 1.7],
    [-3.3, -3.2, 1.6],
  ])
    flag(m, x, 0, z, h, accent, 1.5);
  // The later scenes, eras 3 to 5, switch the fire off. A call with no options at all falls back
  // to the `{}` default and keeps it burning.
  if (fire) campfire(m, -5.2, 0, -2.9, 2.6);
  // The index does two jobs. Its parity picks the clothing, so the middle sentry wears the accent
  // and the other two ivory, and as the seed it gives each figure a different number.
  for (const [i, [x, z]] of [
    [-4.7, -3.2],
    [-5.8, -2.7],
    [-3.8, -3.7],
  ].entries())
    person(m, x, 0, z, i % 2 ? accent : P.ivory, 60, { hat, holds: 'spear', scale: 2, seed: i });
}

/** A belt of trees before the mountains; `kinds` draw them in turn. */
function woods(m, kinds, { from = -10.6, to = 3, z = -6.9, size = 0.95, gap = 0.4 } = {}) {
  // The number of trees follows from the span: 13.6 units at a gap of 0.4 gives about 34. The term
  // `(i * 7) % 5` runs 0, 2, 4, 1, 3, so neighbours jump between five depths up to 1.28 apart and
  // never form a visible row, while sizes climb in four steps of 0.16. Anything put in `kinds`
  // must accept the model, x, y, z, size and seed in that order.
  for (let i = 0; i < (to - from) / gap; i++)
    kinds[i % kinds.length](m, from + i * gap, 0, z + ((i * 7) % 5) * 0.32, size + 0.16 * (i % 4), i);
}

/* --- Era 0: a camp behind sharpened trunks ------------------------------------------------------------------------------------ */

function logTower(m, x, z, h, roof, seed) {
  // Everything inside is measured from the tower's own foot, with heights tied to `h`, so a taller
  // tower keeps its platform, guard and roof together. The legs lean inwards, from 0.62 off centre
  // at the ground to 0.46 under the platform.
  m.at(x, 0, z, () => {
    for (const [sx, sz] of [
      [-1, 1],
      [1, 1],
      [-1, -1],
      [1, -1],
    ])
      m.beam([sx * 0.62, 0, sz * 0.5], [sx * 0.46, h, sz * 0.4], 0.095, sz > 0 ? '#a3713f' : '#7d5530');
    // Two crossed pairs of braces on the front face, placed by share of the height. At `h` 2.55
    // the lower pair runs from about 0.36 to 1.08, so the crosses spread out as a tower grows.
    for (const up of [0.26, 0.62])
      for (const s of [-1, 1]) m.beam([-s * 0.58, h * up - 0.3, 0.5], [s * 0.5, h * up + 0.42, 0.44], 0.05, '#b98650');
    m.box(0, h, 0, 1.5, 0.13, 1.3, P.plank, { bevel: 0.03 });
    // Seven boards centred on the tower: `i - 3` runs from -3 to 3, which puts them from -0.66 to
    // 0.66. A board is 0.19 wide on a 0.22 step, leaving a slit of 0.03 between neighbours.
    for (let i = 0; i < 7; i++)
      m.box((i - 3) * 0.22, h + 0.1, 0.62, 0.19, 0.46, 0.07, tone('#a9774a', 0.9 + 0.05 * (i % 3)), { bevel: 0.02 });
    for (const s of [-1, 1]) {
      m.box(s * 0.72, h + 0.1, 0, 0.07, 0.46, 1.2, '#97683d', { bevel: 0.02 });
      // The roof posts end at `h + 1.3` while the roof starts at `h + 1.24`. That overlap of 0.06
      // hides the joint, so move both numbers together.
      m.beam([s * 0.62, h, 0.5], [s * 0.62, h + 1.3, 0.5], 0.055, P.darkWood);
      m.beam([s * 0.62, h, -0.5], [s * 0.62, h + 1.3, -0.5], 0.055, P.darkWood);
    }
    person(m, 0, h + 0.12, 0.2, P.coral, 0, { hat: 'helmet', holds: 'spear', scale: 2, seed });
    m.hip(0, h + 1.24, 0, 2, 0.85, 1.7, roof, { flat: 0.05, rows: 5 });
    // A drum stands upright by default. Pitching it by 90 degrees turns its flat face to the
    // viewer, which makes a round shield with a gold boss hanging below the platform.
    m.at(0, h * 0.62, 0.56, { pitch: 90 }, () => {
      m.drum(0, 0, 0, 0.36, 0.08, P.coral, { sides: 20 });
      m.drum(0, 0.06, 0, 0.11, 0.07, P.gold, { sides: 14 });
    });
  });
}

const THATCH = '#d9a850';

/**
 * Like the other five fortresses, this takes only the model and the gate's x and z, which is what
 * lets `cutOut` call any of them in the same way. The numbers inside are shrunk by 0.84 and
 * measured from the middle of the gate, so a wall end at 6 lies 5.04 from it in the field.
 */
function trunks(m, x, z) {
  m.at(x, 0, z, { scale: 0.84 }, () => {
    // The two front runs stop at -0.95 and 0.95 to leave the gateway open, and the gateposts at
    // 0.98 cover their ends. The third run goes back from the left front corner to close the side
    // that shows.
    palisade(m, [-5.6, -0.2], [-0.95, 0], 1.75, { seed: 2 });
    palisade(m, [0.95, 0], [6, -0.1], 1.75, { seed: 5 });
    palisade(m, [-5.7, -3.4], [-5.6, -0.3], 1.7, { seed: 7 });
    /* The gate: two trunks, a lintel with the garrison's sign. */
    for (const s of [-1, 1]) {
      m.drum(s * 0.98, 0, 0.1, 0.21, 2.75, '#8a5c36', { sides: 10, top: 0.18 });
      m.cone(s * 0.98, 2.74, 0.1, 0.22, 0.36, P.coral, { sides: 10 });
      m.ball(s * 0.98, 2.2, 0.34, 0.13, { ...P.lamp, glow: 0.8 }, { sides: 10 });
    }
    m.at(0, 0, 0.08, () => gate(m, 1.62, 1.9, { leaf: '#a06a3e', back: '#3a2a22' }));
    m.box(0, 2.04, 0.1, 2.5, 0.24, 0.34, '#7b5130', { bevel: 0.05 });
    m.at(0, 2.32, 0.2, () => {
      m.plate(
        [
          [-0.44, 0.46],
          [0.44, 0.46],
          [0.44, 0.05],
          [0, -0.34],
          [-0.44, 0.05],
        ],
        0.12,
        P.coral,
        { bevel: 0.03 },
      );
      // A square rolled by 45 degrees becomes a diamond. A box grows upwards from its y, so
      // starting at -0.13 with a height of 0.26 centres it on the pivot; without that the diamond
      // would swing off the middle of the shield.
      m.at(0, 0.17, 0.08, { roll: 45 }, () => m.box(0, -0.13, 0, 0.26, 0.26, 0.06, P.gold, { bevel: 0.02 }));
    });
    logTower(m, -1.95, -0.5, 2.55, THATCH, 1);
    logTower(m, 2.05, -0.5, 2.55, THATCH, 2);
    logTower(m, -5.2, -1, 2.2, THATCH, 3);
    guards(m, [-3.2, -4], 1.15, -0.6, P.coral);
    /* Inside: the chief's great tent, a hall under thatch, smoke. */
    m.at(-0.35, 0.5, -3.2, () => {
      // The tent wall narrows from 1.62 to 1.5 and its top at 1.9 reaches just inside the roof,
      // which starts at 1.86 and overhangs to a radius of 1.86.
      m.drum(0, 0, 0, 1.62, 1.9, '#ecd9b2', { sides: 14, top: 1.5, shade: 0.3 });
      m.around(0, 0, 0, 7, () => m.box(0, 0.02, 1.53, 0.34, 1.88, 0.1, P.coral, { bevel: 0.02 }), 8);
      m.lathe(
        0,
        1.86,
        0,
        [
          [1.86, -0.1],
          [1.8, 0.04],
          [0.9, 0.86],
          [0.14, 1.95],
          [0, 1.95],
        ],
        '#f0dfba',
        { sides: 14 },
      );
      // Straight ribs over a roof that sags. At a radius of 0.9 the canvas is 0.86 up, while the
      // rib passes at about 1.07, so it stands clear in the middle and meets the cloth near both
      // ends. The count and the last argument repeat those of the wall strips, which keeps ribs
      // and strips in line.
      m.around(0, 1.86, 0, 7, () => m.beam([0, 0.05, 1.8], [0, 1.95, 0.12], 0.07, P.coral, { end: 0.03 }), 8);
      // The tip of the roof is at 1.86 + 1.95 = 3.81, so a pole starting at 3.75 is rooted
      // slightly inside it. Change the roof's height and this must follow.
      flag(m, 0, 3.75, 0, 1.1, P.gold, 2.1);
    });
    m.at(-3.7, 0.3, -2.8, { turn: 8 }, () => {
      m.box(0, 0, 0, 2.4, 1.5, 1.6, '#9a6a40', { bevel: 0.04 });
      // Six logs, 0.25 apart from 0.14 to 1.39, cover the 1.5 high front of the hall. At z 0.8
      // they lie on its front face, half sunk, and the box behind closes the gaps.
      for (let i = 0; i < 6; i++)
        m.beam(
          [-1.24, 0.14 + i * 0.25, 0.8],
          [1.24, 0.14 + i * 0.25, 0.8],
          0.12,
          tone('#a97646', 0.9 + 0.07 * (i % 3)),
        );
      m.gable(0, 1.45, 0, 2, 1.3, 2.8, THATCH, { alongX: true });
      // Spreading `P.window` into a new object changes the glow for these panes alone. Setting it
      // on the palette entry itself would alter the windows of every scene that uses it.
      for (const u of [-0.6, 0.6]) m.box(u, 0.6, 0.88, 0.4, 0.5, 0.1, { ...P.window, glow: 0.8 }, { bevel: 0.03 });
    });
    m.at(3.4, 0.3, -2.7, { turn: -14 }, () => {
      m.box(0, 0, 0, 1.9, 1.4, 1.5, '#a5734a', { bevel: 0.04 });
      m.gable(0, 1.36, 0, 1.9, 1.2, 2.3, THATCH, { alongX: true });
    });
    smoke(m, -4.4, 3, -3, 0.42, '#f0e6dc');
    /* Stakes before the wall, and daily life beside the gate. */
    for (const px of [-4.8, -4.1, -3.4, -2.7, 1.7, 2.4, 3.1])
      m.beam([px, 0, 0.5], [px + 0.1, 0.62, 1.15], 0.08, '#b98650', { end: 0.01, sides: 7 });
    m.at(-1.6, 0, 0.75, { scale: 1.7, turn: 30 }, () => logs(m, 0, 0, 0, 3));
    crate(m, 1.5, 0, 0.85, 0.55);
    barrel(m, 2.05, 0, 0.95, P.wood, 2);
  });
}

/**
 * One pair from `gateSpot` feeds both the road and the fortress, so the way still leads to the
 * gate after a change in `GATES`. What is drawn here directly, such as trees, hedgehogs and
 * ground, belongs to the full scene only; the cut-out takes just the camp and `trunks`.
 */
function fortifiedCamp(m) {
  const [x, z] = gateSpot(0);
  fieldGround(m, {
    soils: ['#b48f5e', '#a58052'],
    wild: '#86a84c',
    way: '#cfae7a',
    path: wayFrom([x, z]),
    wide: 1.2,
    dents: [
      [-4.6, 3.4, 1],
      [1, 9.9, 1.2],
    ],
  });
  peaks(
    m,
    '#8fa6c4',
    [
      [-8, 3.6, 2.7],
      [-4.9, 3, 1.9],
      [-1.8, 3.2, 2.6],
      [1.8, 2.8, 2.1],
      [4.8, 3.2, 2.8],
      [8, 3, 2.2],
    ],
    { snow: '#fff4e2' },
  );
  hills(m, '#7fa860', FAR_HILLS);
  // This belt runs on to x 11, beyond the default end at 3, so trees also show behind and to the
  // right of the palisade. The next line adds a nearer, smaller and sparser row that stops at 1.
  woods(m, [woodPine, woodPine, woodTree], { to: 11, size: 1.1 });
  woods(m, [woodPine], { from: -10.4, to: 1, z: -5.9, size: 0.8, gap: 0.7 });
  camp(m);
  trunks(m, x, z);
  strew(m, { seed: 12, blade: '#93ad4c' });
  for (const [hx, hz] of [
    [-6.8, 2],
    [-6.9, 8.6],
    [6.9, 7.4],
  ])
    hedgehog(m, hx, hz, hx * 40);
  nearEdge(m, { paints: ['#6f9a44', '#86ad50', '#5f8f48'] });
}

/* --- Era 1: brick, copper and steam ------------------------------------------------------------------------------------------- */

const BRICK = '#b9694a';

/**
 * The smoke takes its place and width from the chimney: it starts 0.3 above the top, at 5.3 for a
 * stack of height 5, and is 1.35 times as wide as the shaft's radius. `y` raises both together.
 */
function stack(m, x, z, r, h, y = 0) {
  chimney(m, x, y, z, r, h, BRICK, P.dark);
  smoke(m, x, y + h + 0.3, z, r * 1.35, '#ffe9d2', { count: 9, rise: 0.42, drift: 0.42 });
}

/**
 * The front wall leaves an opening from -1.1 to 1.1, and the two gatehouse blocks cover its edges.
 * The works behind stand at negative z, with most of them tall enough to look over a wall of 1.9.
 */
function brickworks(m, x, z) {
  m.at(x, 0, z, { scale: 0.84 }, () => {
    curtain(m, -6.4, -1.1, -0.1, 1.9, BRICK, { seed: 3, trim: P.stone });
    curtain(m, 1.1, 6, -0.1, 1.9, BRICK, { seed: 5, trim: P.stone });
    for (const px of [-5.9, -4.4, -2.95, 2.9]) m.box(px, 0, 0.36, 0.4, 2.2, 0.5, tone(P.stone, 0.96), { bevel: 0.05 });
    drumTower(m, -6.4, 0, 0.66, 2.6, BRICK, { roof: P.teal, seed: 3, pitch: 1.3, trim: P.stone });
    /* The gatehouse: steel leaves under a great cog. */
    for (const s of [-1, 1]) {
      // `walls` returns a handle to the finished block. Its `left` face takes bricks and windows
      // in a chain, and `top`, used for the hall further down, tells where a roof may start.
      const house = walls(m, s * 1.62, 0, 0.05, 1.24, 3, 1.3, tone(BRICK, 1.05), {
        plinth: P.darkStone,
        corners: P.stone,
      });
      house.left
        .bricks(12, BRICK, 4 + s)
        .window(0, 1.75, { w: 0.42, h: 0.56, frame: P.iron, pane: { ...P.window, glow: 0.9 } });
      // Each piece of the roof begins a little below the end of the one under it: the slab at 2.96
      // on a block of height 3, the hip at 3.1 on a slab that ends at 3.12. The small overlaps
      // prevent gaps and coinciding faces.
      m.box(s * 1.62, 2.96, 0.05, 1.42, 0.16, 1.48, P.stone, { bevel: 0.03 });
      m.hip(s * 1.62, 3.1, 0.05, 1.5, 0.8, 1.5, P.teal, { flat: 0.2, rows: 4 });
      m.drum(s * 1.62, 3.85, 0.05, 0.06, 0.8, P.iron, { sides: 6 });
      m.ball(s * 1.62, 4.7, 0.05, 0.12, { ...P.amber, glow: 0.9 }, { sides: 10 });
    }
    m.at(0, 0, 0.2, () => gate(m, 1.96, 1.9, { leaf: '#6c7684', band: P.copper, back: '#2c2830', planks: false }));
    m.box(0, 1.94, 0.1, 2.1, 0.62, 0.9, P.iron, { bevel: 0.05 });
    // Seven slanted bars from -0.84 to 0.84 make a warning stripe across the iron lintel. The
    // lintel's front is at z 0.55, so bars centred at 0.56 stand out by 0.03 instead of sharing
    // its plane.
    for (let i = 0; i < 7; i++)
      m.at(-0.84 + i * 0.28, 2, 0.56, { roll: -32 }, () => m.box(0, 0, 0, 0.13, 0.42, 0.04, P.gold, { bevel: 0.01 }));
    // The cog's centre is at 3.1 and its radius 0.66, which brings its lower edge to 2.44, below
    // the lintel's top at 2.56. It therefore looks seated on the beam rather than floating above
    // it.
    cog(m, 0, 3.1, 0.3, 0.66, P.gold, { teeth: 12, thick: 0.22 });
    m.ball(0, 3.1, 0.42, 0.24, { ...P.fire, glow: 0.9 }, { sides: 16 });
    /* Works behind the wall: a hall under saw-teeth, chimneys, a tank, a crane, pipes. */
    const hall = walls(m, -3.9, 0.5, -2.3, 3.7, 2.5, 1.9, tone(BRICK, 1.04), { corners: P.stone });
    hall.left.windows(5, 1.45, { w: 0.42, h: 0.7, frame: P.iron, pane: { ...P.window, glow: 0.85 } });
    // Four teeth fill the hall exactly. Each is 0.92 wide on a step of 0.93, so they reach from
    // -5.76 to -2.05, and the hall itself spans -5.75 to -2.05. Using `hall.top` keeps them on the
    // roof if the hall's height changes.
    for (let i = 0; i < 4; i++)
      m.at(-5.3 + i * 0.93, hall.top, -2.3, () => {
        m.plate(
          [
            [-0.46, 0],
            [0.46, 0],
            [0.46, 0.72],
          ],
          1.95,
          P.navy,
          { bevel: 0.03 },
        );
        // The glass lies on the sloping side of the tooth. A rise of 0.72 over 0.92 is an angle of
        // about 38 degrees and a length of about 1.17, hence the roll of 38, the width of 1.12 and
        // the pivot near half the rise. Change the triangle and all three must change.
        m.at(0, 0.37, 0, { roll: 38 }, () => m.box(0, 0, 0, 1.12, 0.06, 2, tone(P.teal, 0.95), { bevel: 0.02 }));
      });
    stack(m, -4.9, -3.8, 0.36, 5);
    stack(m, -3.7, -3.8, 0.36, 4.4);
    stack(m, 3.5, -3.2, 0.42, 5);
    // A water tower whose legs end at 3.5, a little inside the tank that begins at 3.4. The tank
    // ends at 4.6 and its cap starts at 4.58, so both joints are covered.
    m.at(0, 0, -2.6, () => {
      for (const [sx, sz] of [
        [-1, 1],
        [1, 1],
        [-1, -1],
        [1, -1],
      ])
        m.beam([sx * 0.66, 0.5, sz * 0.5], [sx * 0.52, 3.5, sz * 0.4], 0.09, P.iron);
      for (const s of [-1, 1]) m.beam([-s * 0.62, 2.4, 0.5], [s * 0.56, 3.3, 0.46], 0.05, P.iron);
      m.drum(0, 3.4, 0, 0.95, 1.2, P.copper, { sides: 20 });
      for (const up of [3.65, 4.25]) m.ring(0, up, 0, 0.96, 0.045, P.gold, { sides: 30 });
      m.cone(0, 4.58, 0, 1.08, 0.62, P.teal, { sides: 20 });
    });
    // The crane's arm climbs from 4.3 to 4.7 and crosses the mast at about 4.53, just under the
    // mast's top at 4.6. The two thin stays start from the peak at 5.3 and end almost on the arm:
    // at x 1.3 the arm is at 4.68 and the stay at 4.7.
    m.at(2.3, 0.5, -2.3, () => {
      m.beam([0, 0, 0], [0, 4.6, 0], 0.14, P.gold);
      m.beam([-2.1, 4.3, 0], [1.5, 4.7, 0], 0.1, P.gold);
      m.beam([0, 5.3, 0], [-1.9, 4.34, 0], 0.03, P.dark);
      m.beam([0, 5.3, 0], [1.3, 4.7, 0], 0.03, P.dark);
      m.beam([0, 4.6, 0], [0, 5.3, 0], 0.08, P.gold);
      m.box(1.2, 4.3, 0, 0.5, 0.5, 0.5, P.iron);
    });
    // Two pipes run along the wall at heights 0.72 and 1.05, and the test on `up` makes the upper
    // one copper and the lower one steel. The cogs below sit at 0.88, about midway between them,
    // so they seem to grip both.
    for (const up of [0.62, 0.95])
      m.beam([-6.2, up + 0.1, 0.52], [-2.3, up + 0.1, 0.52], 0.09, up > 0.8 ? P.copper : P.steel, { sides: 10 });
    for (const px of [-5.2, -3.7, -2.5]) cog(m, px, 0.88, 0.56, 0.24, P.gold, { teeth: 8, thick: 0.08 });
    guards(m, [-4.9, -3.5, 2.5, 3.3], 2, -0.1, P.coral, { hat: 'cap' });
    for (const s of [-1, 1]) m.at(s * 2.5, 0, 0.95, () => lamp(m, 0, 0, 0, 1.5));
    crate(m, -2.9, 0, 1, 0.5);
    barrel(m, 3, 0, 1, P.coral, 2.1);
  });
}

function industrialOutpost(m) {
  const [x, z] = gateSpot(1);
  fieldGround(m, {
    soils: ['#a48363', '#92735a'],
    wild: '#8f9650',
    way: '#c9a478',
    path: wayFrom([x, z], 1),
    wide: 1.5,
    dents: [
      [-3.6, 4.4, 1.2],
      [2, 11.2, 1.3],
      [-2.5, 13, 1.1],
    ],
  });
  peaks(
    m,
    '#a98a8e',
    [
      [-8, 3.8, 1.7],
      [-4.6, 3.4, 1.3],
      [-1.2, 3, 1.5],
      [2.4, 3.4, 1.3],
      [7, 3.8, 1.7],
    ],
    {},
  );
  hills(m, '#a3a267', FAR_HILLS);
  woods(m, [woodTree, woodPine], { size: 0.9 });
  camp(m, { cloth: '#d9c7a0' });
  // The tank is part of the full scene, not of `camp` or `brickworks`, and so does not appear in
  // the cut-out of this era.
  m.at(-2.55, 0, -3.1, { turn: 74, scale: 0.6 }, () => tank(m, 0, { body: P.teal, mark: P.gold }));
  brickworks(m, x, z);
  strew(m, { seed: 19, blade: '#a3a152', stone: '#8f7f78' });
  for (const [hx, hz] of [
    [-6.8, 2],
    [-6.9, 8.6],
    [6.9, 7.4],
  ])
    hedgehog(m, hx, hz, hx * 40, P.steel);
  sandbags(m, -5.4, 0, 15.8, 8, 10, 3);
  sandbags(m, 5, 0, 16.2, 8, -8, 3);
  nearEdge(m, { paints: ['#83924a', '#98a052', '#71803f'] });
}

/* --- Era 2: the citadel, stone upon stone ------------------------------------------------------------------------------------ */

const CREAM_STONE = '#d3bd9f';

/**
 * The wall is lopsided on purpose of the layout's numbers: it ends in a round tower at -4.1 on the
 * left and runs on to 7 on the right. The gatehouse, 2.3 wide, and its two towers at 1.45 hide the
 * opening between -1.4 and 1.4.
 */
function castle(m, x, z) {
  m.at(x, 0, z, { scale: 0.84 }, () => {
    curtain(m, -4.1, -1.4, 0, 2.4, CREAM_STONE, { seed: 3 });
    curtain(m, 1.4, 7, 0, 2.4, CREAM_STONE, { seed: 5 });
    // This block over the gate ends at 1.95 + 1.1 = 3.05. The merlons and the two navy guards use
    // that same height, so raising the block means changing three lines.
    m.box(0, 1.95, 0, 2.3, 1.1, 1.1, tone(CREAM_STONE, 1.03), { bevel: 0.05 });
    merlons(m, -1.1, 1.1, 3.05, 0.5, tone(CREAM_STONE, 1.1), 0.43);
    m.at(0, 0, 0.5, () => gate(m, 1.84, 1.95, { arch: CREAM_STONE, leaf: '#8a5634' }));
    for (const px of [-1.45, 1.45]) {
      // Adding `px` to the seed gives 2.55 and 5.45, so the twin towers get different seeds
      // although all else is the same.
      drumTower(m, px, 0.25, 0.88, 3.4, CREAM_STONE, { roof: P.coral, seed: 4 + px, trim: P.gold });
      banner(m, px, 1.35, 1.28, 0.62, 1.25, P.coral);
    }
    drumTower(m, -4.1, -0.2, 0.76, 2.8, CREAM_STONE, { roof: P.coral, seed: 14 });
    banner(m, -2.85, 0.85, 0.52, 0.56, 1.1, P.coral);
    banner(m, 3.2, 0.85, 0.52, 0.56, 1.1, P.coral);
    guards(m, [-3.3, -2.5, 2.6, 3.3], 2.5, 0.1, P.coral);
    guards(m, [-0.4, 0.4], 3.05, 0.1, P.navy);
    /* The town climbs to its keep. */
    const keep = walls(m, 0.2, 1, -3, 2.6, 3.3, 2, '#e2d0b2', { corners: CREAM_STONE });
    keep.left.windows(3, 2.4, { w: 0.3, h: 0.6, frame: P.navy, pane: { ...P.window, glow: 0.9 } });
    // From here the keep is a pile in which each part starts just under the top of the last: walls
    // to 4.3, cornice from 4.28 to 4.42, battlements and drum from 4.4, and the dome at 4.86 on a
    // drum that ends at 4.9. A new keep height has to be carried through all of them.
    m.box(0.2, 4.28, -3, 2.86, 0.14, 2.2, P.gold, { bevel: 0.03 });
    battlements(m, 0.2, 4.4, -3, 2.8, 2.1, '#efdfc2', 7);
    m.drum(0.2, 4.4, -3, 0.86, 0.5, '#e9d9bc', { sides: 12 });
    goldenDome(m, 0.2, 4.86, -3, 0.92, 0.82, P.teal);
    // The three towers and the cottages start well above the ground, because their feet are hidden
    // by the front wall. That is what makes the town seem to climb.
    tower(m, 3.1, 1.4, -2.4, 0.7, 3, '#dcc8a8', P.coral, { pitch: 1.3 });
    tower(m, -2, 1.4, -2.6, 0.66, 3.1, '#dcc8a8', P.coral, { pitch: 1.35 });
    tower(m, -3.4, 1, -3, 0.5, 2.6, '#dcc8a8', P.teal, { pitch: 1.1 });
    for (const [i, [cx, cy]] of [
      [-3, 1.7],
      [-1.1, 1.9],
      [2.1, 1.9],
      [4.3, 1.8],
    ].entries())
      m.at(cx, cy, -1.9, { turn: -38, scale: 1.35 }, () =>
        cottage(m, 0, 0, 0, 0, i % 2 ? P.coral : '#b85a42', { wall: '#efdcba' }),
      );
  });
}

/**
 * No `wide` is given here, so the road takes the default width of `fieldGround`, unlike in the
 * other scenes.
 */
function citadel(m) {
  const [x, z] = gateSpot(2);
  fieldGround(m, {
    soils: ['#b9946a', '#a88159'],
    wild: '#93a05a',
    way: '#d2af83',
    path: wayFrom([x, z]),
    dents: [
      [-4.6, 3.4, 1.2],
      [1, 8.9, 1.3],
      [-3, 12, 1.4],
      [4.6, 13, 1.2],
    ],
  });
  peaks(
    m,
    '#a48aa8',
    [
      [-8, 3.6, 2.5],
      [-5.2, 3, 1.9],
      [-2.5, 2.9, 2.3],
      [0.8, 2.4, 1.4],
      [4.4, 3, 1.7],
      [8, 3, 2],
    ],
    { snow: '#ffe6cc' },
  );
  hills(m, '#9aa06c', FAR_HILLS);
  woods(m, [woodTree, woodPine, woodPine]);
  camp(m);
  trebuchet(m, -1.9, -4, 14, 0.72);
  castle(m, x, z);
  sandbags(m, 2.2, 0, -1.2, 6, 6, 3);
  sandbags(m, -5.6, 0, 15.6, 8, 10, 3);
  sandbags(m, 5.2, 0, 16, 9, -8, 3);
  for (const [hx, hz] of [
    [-6.8, 2],
    [-6.9, 8.6],
    [6.9, 7.4],
  ])
    hedgehog(m, hx, hz, hx * 40);
  strew(m, { seed: 31 });
  nearEdge(m, { paints: ['#7f9a4a', '#95ab58', '#6c8c46'] });
}

/* --- Era 3: white terraces that drink the sun ---------------------------------------------------------------------------------- */

function sunGate(m, x, z) {
  m.at(x, 0, z, { scale: 0.84 }, () => {
    /* The wall: smooth, white, with a blue band of cells that feeds the town. */
    for (const [from, to] of [
      [-6.2, -1.2],
      [1.2, 6],
    ]) {
      // A wall piece is given by its two ends, while a box wants a centre and a width. For -6.2 to
      // -1.2 that is -3.7 and 5.
      const [mid, w] = [(from + to) / 2, to - from];
      m.box(mid, 0, 0, w, 2, 0.9, WHITE, { bevel: 0.06, shade: 0.3 });
      m.box(mid, 0, 0.05, w, 0.3, 1, '#d8c49c', { bevel: 0.05 });
      m.box(mid, 2, 0, w, 0.14, 1.1, P.gold, { bevel: 0.03 });
      // The panel count follows the wall's width: 5 / 0.42 - 0.5 is 11.4, so twelve panels. The
      // half step taken off keeps the last centre, at -1.33, short of the wall's end at -1.2.
      for (let i = 0; i < w / 0.42 - 0.5; i++)
        m.at(from + 0.25 + i * 0.42, 1.62, 0.52, { pitch: -28 }, () =>
          m.box(0, -0.3, 0, 0.37, 0.58, 0.05, tone(CELL, 0.9 + 0.1 * (i % 3)), { bevel: 0.01, shade: 0 }),
        );
    }
    for (const px of [-5.6, -3.4, 3.3]) {
      m.drum(px, 0, 0.15, 0.58, 2.7, WHITE, { top: 0.48, sides: 20, shade: 0.3 });
      m.drum(px, 2.66, 0.15, 0.6, 0.14, P.gold, { sides: 22 });
      goldenDome(m, px, 2.8, 0.15, 0.5, 0.54, P.teal, { ribs: 6 });
    }
    /* The gate: a gold sun over teal leaves, on wide steps. */
    for (let i = 0; i < 3; i++)
      m.box(0, 0, 0.9 - i * 0.1, 3.3 - i * 0.4, 0.1 + i * 0.1, 1.5 - i * 0.36, tone(WHITE, 0.94 + 0.04 * i), {
        bevel: 0.03,
      });
    for (const s of [-1, 1]) {
      m.drum(s * 1.38, 0, 0.1, 0.62, 3.5, WHITE, { top: 0.46, sides: 22, shade: 0.3 });
      // The gold bands shrink with height but more slowly than the column does, so they stand out
      // all the way up. At 0.9 the band measures about 0.589 against a shaft of 0.579, and at 3.4
      // it is 0.501 against 0.465.
      for (const up of [0.9, 2.1, 3.4]) m.drum(s * 1.38, up, 0.1, 0.62 - up * 0.035, 0.13, P.gold, { sides: 24 });
      // Multiplying by `s` mirrors the two leaves, with 14 on one side and -14 on the other.
      sunLeaf(m, s * 1.38, 3.5, 0.1, 0.86, s * 14);
    }
    // The steps below all rise from the ground, to 0.1, 0.2 and 0.3. Setting the gate at 0.28
    // sinks its foot into the top step, so no light shows under the leaves.
    m.at(0, 0.28, 0.3, () => gate(m, 1.76, 1.62, { leaf: P.teal, band: P.gold, back: '#5a4632', planks: false }));
    m.box(0, 1.98, 0.1, 2.1, 0.34, 0.9, WHITE, { bevel: 0.05 });
    m.at(0, 2.72, 0.4, () => {
      m.around(0, 0, 0, 1, () => null);
      // Sixteen rays at 22.5 degrees close the full circle. Their bases lie at 0.5, the radius of
      // the gold disc drawn next, and odd rays reach 0.84 while even ones stop at 0.7.
      for (let i = 0; i < 16; i++)
        m.at(0, 0, 0, { roll: i * 22.5 }, () =>
          m.plate(
            [
              [-0.09, 0.5],
              [0.09, 0.5],
              [0, i % 2 ? 0.84 : 0.7],
            ],
            0.08,
            P.gold,
            { bevel: 0.015 },
          ),
        );
      m.at(0, 0, -0.04, { pitch: 90 }, () => m.drum(0, 0, 0, 0.5, 0.14, P.gold, { sides: 30 }));
      // Three radii instead of one flatten the ball to 0.16 in depth, which makes a bulging face
      // for the sun rather than a globe sticking out over the gate.
      m.ball(0, 0, 0.06, [0.38, 0.38, 0.16], { colour: '#ffdf6a', glow: 0.8, night: 2 }, { sides: 24 });
    });
    /* The town: terrace upon terrace, and the tower that gathers the light. */
    terrace(m, -3.9, 0.4, -2.4, 1.8, 2.6, { seed: 2 });
    terrace(m, -3.9, 3, -2.5, 1.15, 1.15, { seed: 3, panes: P.window });
    goldenDome(m, -3.9, 4.25, -2.5, 0.8, 0.72, P.gold, { ribs: 0 });
    // Terraces are stacked by hand: this one starts at 0.4 and is 2.9 high, so the next begins at
    // 3.3. A change of height here must be added to the y of everything above it, up to the
    // glowing ball at 5.2 and the ring that shares its centre.
    terrace(m, 0.1, 0.4, -3, 2.1, 2.9, { seed: 4 });
    terrace(m, 0.1, 3.3, -3, 1.35, 0.95, { seed: 5, panes: P.window });
    m.drum(0.1, 4.3, -3, 0.5, 0.7, WHITE, { top: 0.3, sides: 18 });
    m.ball(0.1, 5.2, -3, 0.38, { colour: '#ffe07a', glow: 0.95, night: 2 }, { sides: 24 });
    orbit(m, 0.1, 5.2, -3, 0.64, 0.05, 24, 14);
    // Six leaves stand in a circle of radius 1.12 round the tower. The sine that sets the sideways
    // place also sets the lean, so leaves at the right and left tilt opposite ways by up to 40 and
    // those near the front or back stay almost upright.
    for (let i = 0; i < 6; i++) {
      const a = (i / 6) * Math.PI * 2 + 0.3;
      sunLeaf(m, 0.1 + Math.sin(a) * 1.12, 4.2, -3 + Math.cos(a) * 1.12, 0.62, Math.sin(a) * 40);
    }
    terrace(m, 3.5, 0.4, -2.6, 1.4, 3.4, { seed: 6 });
    sunLeaf(m, 3.2, 3.9, -2.4, 1.15, -10);
    terrace(m, -1.9, 0.4, -1.5, 0.72, 3, { seed: 8 });
    sunLeaf(m, -1.9, 3.5, -1.5, 0.9, 6);
    // `P.gold` is a paint object. The clothing gets only its `colour` here, while the hat gets the
    // whole paint.
    guards(m, [-4.5, -2.4, 2.6], 2.12, 0.1, P.gold.colour, { hat: P.gold });
    palm(m, -2.5, 0, 1, 1.9);
    palm(m, 2.5, 0, 1.05, 1.9);
  });
}

function solarMetropolis(m) {
  const [x, z] = gateSpot(3);
  fieldGround(m, {
    soils: ['#c2a578', '#b39566'],
    wild: '#a3b356',
    way: '#d8c197',
    path: wayFrom([x, z], 1.2),
    wide: 1.4,
  });
  peaks(
    m,
    '#9db4cf',
    [
      [-8, 4, 1.9],
      [-4.4, 3.4, 1.5],
      [-0.6, 3.6, 2],
      [3, 3.2, 1.4],
      [7, 4, 1.9],
    ],
    {},
  );
  hills(m, '#93b56a', FAR_HILLS);
  woods(m, [woodTree, woodTree, woodPine], { size: 0.85 });
  // Eight palms from -7.2 to -0.55, in front of the belt of trees. Depth and size both follow `i %
  // 3`, so the nearest ones are also the largest.
  for (let i = 0; i < 8; i++) palm(m, -7.2 + i * 0.95, 0, -5.4 + 0.5 * (i % 3), 1.55 + 0.25 * (i % 3));
  camp(m, { cloth: P.white, fire: false });
  m.at(-2.4, 0, -3.1, { turn: 74, scale: 0.6 }, () => tank(m, 1, { body: P.ivory, mark: P.teal }));
  sunGate(m, x, z);
  strew(m, { seed: 45, blade: '#a8b45a', stone: '#cdb896', count: 130 });
  nearEdge(m, {
    paints: ['#8fae4c', '#a5bc5c', '#7a9c48'],
    // Palms are allowed only beyond 6.2 on either side, and there only for every third plant, so
    // tall trunks frame the picture without covering the armies in the middle. With `i` 3 and size
    // 0.5, x -7 gives a palm of 2.2 and x 2 gives a bush.
    draw: (px, pz, size, i) =>
      i % 3 === 0 && Math.abs(px) > 6.2
        ? palm(m, px, 0, pz, 1.4 + size * 1.6)
        : bush(m, px, 0, pz, size, ['#86a84a', '#9db858', '#74984a'][i % 3], i),
  });
}

/* --- Era 4: towers grown from crystal -------------------------------------------------------------------------------------------- */

function crystalGate(m, x, z) {
  m.at(x, 0, z, { scale: 0.84 }, () => {
    for (const [from, to] of [
      [-7, -1.4],
      [1.4, 5],
    ]) {
      const [mid, w] = [(from + to) / 2, to - from];
      m.box(mid, 0, 0, w, 1.9, 0.9, PEARL, { bevel: 0.08, shade: 0.34 });
      m.box(mid, 0, 0.05, w, 0.34, 1, '#8f86b4', { bevel: 0.05 });
      m.box(mid, 1.3, 0.42, w, 0.1, 0.1, ICE_GLOW, { bevel: 0.02 });
      m.box(mid, 1.88, 0, w, 0.13, 1.08, P.gold, { bevel: 0.03 });
      // One bay every 1.25, with a pier 0.62 to the left of each window, about half a bay. The
      // margins at the ends give four windows on the left wall, from -6.2 to -2.45, and two on the
      // right, at 2.2 and 3.45.
      for (let px = from + 0.8; px < to - 0.4; px += 1.25) {
        m.box(px - 0.62, 0, 0.46, 0.26, 1.86, 0.2, '#f2eef6', { bevel: 0.05 });
        m.box(px, 0.42, 0.45, 0.5, 0.66, 0.06, '#6f66a4', { bevel: 0.02 });
        // The pane's front reaches 0.505 and its frame's only 0.48. With the two in one plane, the
        // lit glass would flicker against the frame or vanish behind it.
        m.box(px, 0.46, 0.47, 0.38, 0.56, 0.07, { ...P.window, glow: 0.6 }, { foot: '#ff9ac8', bevel: 0.03 });
      }
      for (let px = from + 0.35; px < to; px += 0.7)
        m.crystal(px, 2, 0.3, 0.15, 0.62, px % 1.4 < 0.7 ? ICE_GLOW : ROSE_GLOW);
    }
    /* Broad steps lead to an arch of light. */
    for (let i = 0; i < 5; i++)
      m.box(0, 0, 1.6 - i * 0.17, 3.7 - i * 0.28, 0.09 + i * 0.09, 2.4 - i * 0.42, tone(PEARL, 0.92 + 0.03 * i), {
        bevel: 0.03,
      });
    // The five steps reach 0.09 + 4 × 0.09 = 0.45, so an arch placed at 0.42 stands slightly sunk
    // into the top one. All parts of the arch are measured from here and move with it.
    m.at(0, 0.42, 0.2, () => {
      m.box(0, 0, -0.2, 1.8, 1.9, 0.3, '#3a3a70', { bevel: 0 });
      m.box(
        0,
        0,
        0,
        1.5,
        1.72,
        0.12,
        { colour: '#7df0ee', glow: 0.5, night: 1.6, rough: 0.2 },
        { foot: '#b58cff', bevel: 0.02 },
      );
      // Gold bars divide the lit panel into panes. They sit at z 0.08, since the panel's own front
      // is at 0.06 and would otherwise swallow them.
      for (const u of [-0.5, 0, 0.5]) m.box(u, 0, 0.08, 0.045, 1.72, 0.04, P.gold, { bevel: 0.01 });
      for (const up of [0.45, 1.1]) m.box(0, up, 0.08, 1.5, 0.05, 0.04, P.gold, { bevel: 0.01 });
      for (const s of [-1, 1]) {
        m.drum(s * 1.05, 0, 0.1, 0.34, 2.2, PEARL, { top: 0.24, sides: 8, bevel: 0.05 });
        m.drum(s * 1.05, 2.2, 0.1, 0.3, 0.12, P.gold, { top: 0.36, sides: 8 });
        m.crystal(s * 1.05, 2.3, 0.1, 0.26, 1.15, ICE_GLOW);
      }
      m.plate(
        [
          [-1, 1.7],
          [1, 1.7],
          [0.7, 2.3],
          [0, 2.72],
          [-0.7, 2.3],
        ],
        0.5,
        PEARL,
        { bevel: 0.05 },
      );
      m.at(0, 1.86, 0.32, () => m.crystal(0, 0, 0, 0.17, 0.62, ROSE_GLOW));
    });
    spire(m, -2, 0.2, -0.9, 0.52, 2);
    spire(m, 2, 0.2, -0.9, 0.52, 2);
    spire(m, -0.1, 0.6, -3.3, 0.92, 2.2, ICE_GLOW);
    spire(m, -4, 0.4, -2.6, 0.7, 2.3, ROSE_GLOW);
    spire(m, -6.9, 0, 0.1, 0.62, 1.9);
    cluster(m, -3.2, 0.4, -1.7, 1.5, ROSE_GLOW, 2);
    cluster(m, 1.3, 0.4, -2.2, 1.5, ROSE_GLOW, 3);
    cluster(m, -5.3, 0.3, -2.6, 1.7, ICE_GLOW, 4);
    cluster(m, -1.3, 0.5, -2.1, 1.2, ICE_GLOW, 8);
    guards(m, [-4.6, -3.4], 2, 0, P.violet, { hat: P.gold });
    cluster(m, -2.4, 0, 1.1, 0.5, ICE_GLOW, 6);
    cluster(m, 2.3, 0, 1.1, 0.5, ROSE_GLOW, 7);
  });
}

function crystalCapital(m) {
  const [x, z] = gateSpot(4);
  fieldGround(m, {
    soils: ['#8d86a0', '#7d7896'],
    wild: '#5f9c92',
    way: '#aba2b8',
    path: wayFrom([x, z], 1.2),
    wide: 1.4,
  });
  peaks(
    m,
    '#7f83b8',
    [
      [-8, 3, 3.2],
      [-5.4, 2.4, 2.2],
      [-2.8, 2.6, 3],
      [0.2, 2.4, 2],
      [4, 2.6, 2.6],
      [8, 3, 3],
    ],
    { snow: '#d8f4ff' },
  );
  // The parameters match what `woods` passes to its tree kinds, so this local tree can be used
  // like the imported ones. The seed turns each tree by 41 degrees more than the last and gives
  // every third one the lighter green.
  const tealTree = (model, px, py, pz, size, seed) =>
    model.at(px, py, pz, { turn: seed * 41, scale: size }, () => {
      model.drum(0, 0, 0, 0.07, 0.3, '#5a4a70', { sides: 5, bevel: 0 });
      // The three cones overlap, the first ending at 0.8 and the second starting at 0.55, so no
      // trunk shows between them. The tone rises with `h`, from 0.94 at the bottom to about 1.14
      // at the top.
      for (const [h, r, tall] of [
        [0.2, 0.36, 0.6],
        [0.55, 0.27, 0.52],
        [0.85, 0.18, 0.44],
      ])
        model.cone(0, h, 0, r, tall, tone(seed % 3 ? '#3f8f92' : '#5aa79a', 0.88 + h * 0.3), { sides: 6, shade: 0.35 });
    });
  hills(m, '#6a8fae', FAR_HILLS);
  woods(m, [tealTree], { size: 1 });
  camp(m, { cloth: '#e8e0f0', fire: false });
  m.at(-2.5, 0.1, -3.2, { turn: 74, scale: 0.56 }, () => gunship(m, { body: P.ivory, mark: P.teal }));
  crystalGate(m, x, z);
  strew(m, { seed: 54, blade: '#6aa79a', stone: '#8f88a8', count: 130 });
  nearEdge(m, {
    // Every fourth plant is a crystal cluster, and `i % 8` alternates its colour: 1 is ice, 5 is
    // rose, 9 is ice again. The others are bushes in three paints taken in turn.
    draw: (px, pz, size, i) =>
      i % 4 === 1
        ? cluster(m, px, 0, pz, size * 1.5, i % 8 === 1 ? ICE_GLOW : ROSE_GLOW, i)
        : bush(m, px, 0, pz, size, ['#4f8f88', '#68a596', '#6f7fae'][i % 3], i),
  });
}

/* --- Era 5: a palace that has left the ground ------------------------------------------------------------------------------------- */

function lightGate(m, x, z) {
  // This fortress draws in two frames. The wall and the ring gate are placed and scaled with the
  // gate, but the floating islands come after that block and use field coordinates, so moving the
  // gate in `GATES` leaves them where they are. Both parts appear in the cut-out.
  m.at(x, 0, z, { scale: 0.84 }, () => {
    for (const [from, to] of [
      [-7.6, -1.5],
      [1.5, 4],
    ]) {
      const [mid, w] = [(from + to) / 2, to - from];
      m.box(mid, 0, 0, w, 1.3, 0.9, LILAC, { bevel: 0.1, shade: 0.34 });
      m.box(mid, 0, 0.06, w, 0.3, 1, P.gold, { bevel: 0.05 });
      m.box(mid, 0.82, 0.44, w, 0.09, 0.1, P.wonder, { bevel: 0.02 });
      // The gold cap ends at 1.28 + 0.12 = 1.4, exactly where the glass curtain begins. A higher
      // wall needs the band, the cap and the curtain raised with it.
      m.box(mid, 1.28, 0, w, 0.12, 1.08, P.gold, { bevel: 0.03 });
      /* A curtain of light between pylons. */
      m.box(
        mid,
        1.4,
        0,
        w,
        1,
        0.06,
        { colour: '#8fe8ff', glass: true, opacity: 0.2, glow: 0.2, rough: 0.1 },
        { bevel: 0 },
      );
    }
    for (const px of [-7, -5.2, -3.4, 3.2]) {
      m.drum(px, 0, 0.1, 0.42, 2.3, LILAC, { top: 0.26, sides: 12, shade: 0.3 });
      m.drum(px, 2.28, 0.1, 0.26, 0.12, P.gold, { top: 0.36, sides: 14 });
      m.ball(px, 2.72, 0.1, 0.26, { ...P.wonder, glow: 0.7 }, { sides: 18 });
      // The ring shares its centre with the glowing ball and is tilted on two axes. Turning inside
      // `m.at` makes it pivot about the ball and not about the pylon's foot.
      m.at(px, 2.72, 0.1, { pitch: 18, roll: 14 }, () => m.ring(0, 0, 0, 0.42, 0.03, P.gold, { sides: 36 }));
    }
    /* The gate is a ring that opens on the palace above. */
    for (let i = 0; i < 5; i++)
      m.drum(0, 0, 0.6 - i * 0.05, 2 - i * 0.2, 0.09 + i * 0.085, tone(LILAC, 0.9 + 0.03 * i), { sides: 30 });
    // The great ring has its centre at 1.42 and a radius of 1.14, so its lowest point is at 0.28.
    // The round steps rise to 0.43 and bury it, which is why the ring seems to stand firmly.
    m.at(0, 1.42, 0.2, () => {
      m.at(0, 0, -0.05, { pitch: 90 }, () =>
        m.drum(0, 0, 0, 1.04, 0.05, { colour: '#8a6cff', glow: 0.6, night: 1.6 }, { sides: 44 }),
      );
      // The radius also sets the turn: 0.3, 0.58 and 0.84 give 150, 290 and 420 degrees. The gaps
      // of the three open arcs thus point different ways, like a slow whirl.
      for (const r of [0.3, 0.58, 0.84])
        m.at(0, 0, 0.04, { roll: r * 500 }, () =>
          m.ring(0, 0, 0, r, 0.035, { colour: '#c8f6ff', glow: 0.9, night: 2 }, { arc: 250, sides: 44, upright: true }),
        );
      m.ring(0, 0, 0.02, 1.14, 0.17, LILAC, { upright: true, sides: 48 });
      m.ring(0, 0, 0.12, 1.14, 0.075, P.gold, { upright: true, sides: 48 });
      // Eight clasps, 45 degrees apart, reach from 1.02 to 1.32 and so grip the ring on both sides
      // of its radius of 1.14. The extra 22.5 degrees leaves the very top free for the crystal.
      for (let i = 0; i < 8; i++)
        m.at(0, 0, 0, { roll: i * 45 + 22.5 }, () => m.box(0, 1.02, 0.06, 0.26, 0.3, 0.42, P.gold, { bevel: 0.05 }));
      m.at(0, 1.3, 0.1, () => m.crystal(0, 0, 0, 0.17, 0.7, P.wonder));
    });
    for (const s of [-1, 1])
      person(m, s * 1.62, 0.3, 1.1, P.violet, 0, { hat: P.gold, holds: 'spear', scale: 2, seed: s + 4 });
    guards(m, [-6, -4.3], 1.4, 0.25, P.violet, { hat: P.gold });
    drumTower(m, -7.6, 0.1, 0.66, 1.9, LILAC, { stones: 0, trim: P.gold, pane: P.coolWindow });
  });
  // Turns a share of the width into a field x, with 0.5 as the middle: 0.665 becomes 2.31 and 0.31
  // becomes -2.66. It returns three numbers to be spread into a call; level and depth pass through
  // unchanged.
  const high = (share, level, depth) => [(share - 0.5) * 14, level, depth];
  skyIsland(m, ...high(0.665, 3, -4.4), 1.55, { halls: 2, seed: 2 });
  // The rings hang 0.25 below the island's own level and are tilted together with their two small
  // moons. The moons lie on the inner ring: -1.6 and 1.36 are 2.1 from the centre, and 1.8 and 1.1
  // are about 2.11, so a new radius needs new places for them.
  m.at(...high(0.665, 2.75, -4.4), { pitch: 9, roll: 11 }, () => {
    m.ring(0, 0, 0, 2.1, 0.055, P.gold, { sides: 90 });
    m.ring(0, 0, 0, 2.26, 0.025, P.wonder, { sides: 90 });
    m.ball(-1.6, 0, 1.36, 0.15, P.coral, { glow: 0.3 });
    m.ball(1.8, 0, 1.1, 0.11, P.gold);
  });
  skyIsland(m, ...high(0.43, 3.1, -5.8), 0.78, { seed: 4, dome: P.teal });
  skyIsland(m, ...high(0.92, 3.75, -6), 0.84, { seed: 6, dome: P.coral });
  skyIsland(m, ...high(0.31, 2.5, -7), 0.42, { seed: 7 });
}

/**
 * There are no hills or woods in this scene; the peaks and the floating islands fill the distance
 * instead.
 */
function orbitalPalace(m) {
  const [x, z] = gateSpot(5);
  fieldGround(m, {
    soils: ['#8783aa', '#78759f'],
    wild: '#7c84bc',
    way: '#a7a1c4',
    path: wayFrom([x, z], 1.2, -0.8),
    wide: 1.4,
  });
  peaks(
    m,
    '#6d68a8',
    [
      [-8, 3.8, 1.8],
      [-4.4, 3.2, 1.3],
      [-0.6, 3.4, 1.7],
      [3, 3, 1.2],
      [7, 3.8, 1.9],
    ],
    { snow: '#cbbcf0' },
  );
  camp(m, { cloth: '#e8e0f4', fire: false });
  m.at(-2.55, -0.1, -3, { turn: 74, scale: 0.56 }, () => jet(m, { body: P.ivory, mark: P.teal }));
  lightGate(m, x, z);
  strew(m, { seed: 63, blade: '#8e94c8', stone: '#8a84ae', count: 130 });
  nearEdge(m, {
    // Every fifth plant is a cluster, and since 1, 6, 11 and so on change between odd and even,
    // ice and rose alternate. The third bush paint is blended from the first and a pink.
    draw: (px, pz, size, i) =>
      i % 5 === 1
        ? cluster(m, px, 0, pz, size * 1.3, i % 2 ? ICE_GLOW : ROSE_GLOW, i)
        : bush(m, px, 0, pz, size, ['#7479b8', '#8f92cc', mix('#7479b8', '#e09ac8', 0.35)][i % 3], i),
  });
}

/**
 * Builds a full scene of one cell. `stage` is spread last, so an era can override any setting of
 * `FIELD` and even the shadow map size. The remaining arguments go to `air` as they come: first
 * the colour stops of the sky, then its options.
 */
const siege = (draw, stage, ...sky) => ({
  cell: [1404, 1200],
  quality: 0.77,
  stage: { ...FIELD, shadowMap: 4096, ...stage },
  retouch: air(...sky),
  cells: [draw],
});

/** The upper part of the same picture, cut out: whoever shows it puts another ground behind. */
const TOP = 0.53;

/** A fortress and the tents before it, without land and sky. */
const cutOut = (era, keep, tents) => ({
  cell: [1000, Math.round((1000 * 1200 * TOP) / 1404)],
  quality: 0.77,
  stage: { ...FIELD, ground: FIELD.ground / TOP, shadowMap: 4096, groundShadow: 0.5, fade: 0 },
  cells: [
    (m) => {
      // The same camp and fortress functions as in the full scene, at the same `gateSpot`, so both
      // pictures agree on where things stand. When `tents` is left out, `camp` uses its default
      // cloth and fire.
      camp(m, tents);
      keep(m, ...gateSpot(era));
    },
  ],
});

/**
 * The number in a key, the one given to `cutOut` and the row in `GATES` must agree, and each scene
 * function names its own era again inside. The cut-outs come out 1000 by 453, from 1000 × 1200 ×
 * 0.53 / 1404 rounded, so their scale matches the upper part of the 1404 by 1200 scenes.
 */
export const sheets = {
  'siege-walls-0': cutOut(0, trunks),
  'siege-walls-1': cutOut(1, brickworks),
  'siege-walls-2': cutOut(2, castle),
  'siege-walls-3': cutOut(3, sunGate),
  'siege-walls-4': cutOut(4, crystalGate),
  'siege-walls-5': cutOut(5, lightGate),
  'siege-era-0': siege(
    fortifiedCamp,
    { haze: { colour: '#dfe8ee', from: 5, to: 26 }, sunFrom: [-1, 0.95, 0.6] },
    [
      [0, '#4f97d2'],
      [0.2, '#a9d3ea'],
      [0.36, '#fff0d4'],
    ],
    {
      clouds: [
        [0.16, 0.12, 0.26],
        [0.52, 0.09, 0.2],
        [0.38, 0.2, 0.14],
      ],
      seed: 3,
    },
  ),
  'siege-era-1': siege(
    industrialOutpost,
    {
      sun: '#ffcf98',
      sunFrom: [-1.1, 0.8, 0.55],
      skyHorizon: '#ffd2a8',
      haze: { colour: '#f3c8a0', from: 4, to: 24 },
    },
    [
      [0, '#4d7f94'],
      [0.14, '#8fa49a'],
      [0.27, '#f0b27c'],
      [0.38, '#ffdca0'],
    ],
    {
      sun: [0.3, 0.24, 0.022, '#fff0c4'],
      clouds: [
        [0.12, 0.1, 0.24],
        [0.44, 0.07, 0.18],
      ],
      cloud: ['#ffe9cc', '#c99a86'],
      wisps: '#ffe2c0',
      seed: 5,
    },
  ),
  'siege-era-2': siege(
    citadel,
    {
      sun: '#ffc48a',
      sunStrength: 3.3,
      sunFrom: [-1.15, 0.72, 0.5],
      skyTop: '#b6b8ee',
      skyHorizon: '#ffcfa6',
      bounceGround: '#b07a58',
      exposure: 1.02,
      haze: { colour: '#f4c4b4', from: 5, to: 30 },
    },
    [
      [0, '#4a66b8'],
      [0.15, '#9a8ac6'],
      [0.27, '#f2a98c'],
      [0.38, '#ffdfa2'],
    ],
    {
      sun: [0.455, 0.235, 0.022, '#fff3cc'],
      clouds: [
        [0.14, 0.1, 0.27],
        [0.4, 0.08, 0.17],
      ],
      cloud: ['#ffe3cc', '#a58cc0'],
      wisps: '#ffe2c8',
      band: [0.03, 0.26],
      seed: 8,
    },
  ),
  'siege-era-3': siege(
    solarMetropolis,
    { sunStrength: 3.2, sunFrom: [-0.85, 1.1, 0.65], haze: { colour: '#d5ecf4', from: 5, to: 26 }, exposure: 0.94 },
    [
      [0, '#1f7fd0'],
      [0.18, '#6cbfe8'],
      [0.36, '#e4f6f2'],
    ],
    {
      clouds: [
        [0.14, 0.13, 0.3],
        [0.4, 0.07, 0.2],
        [0.36, 0.22, 0.16],
      ],
      seed: 11,
    },
  ),
  'siege-era-4': siege(
    crystalCapital,
    {
      sun: '#ffd2d8',
      sunStrength: 2.5,
      skyTop: '#a8a4ff',
      skyHorizon: '#ffc4e4',
      haze: { colour: '#c9a6dc', from: 5, to: 28 },
      glow: 0.8,
    },
    [
      [0, '#2c2f7c'],
      [0.16, '#6a58b4'],
      [0.28, '#d08cc0'],
      [0.38, '#ffcfc4'],
    ],
    { extra: aurora, stars: 70, seed: 14 },
  ),
  'siege-era-5': siege(
    orbitalPalace,
    {
      sun: '#ffe0c8',
      sunStrength: 2.6,
      skyTop: '#9c9cff',
      skyHorizon: '#e0b8ff',
      haze: { colour: '#8a78cc', from: 6, to: 30 },
      glow: 0.8,
    },
    [
      [0, '#14143c'],
      [0.16, '#2f2a74'],
      [0.29, '#7458b4'],
      [0.38, '#d79ad0'],
    ],
    { extra: planet(), stars: 190, wisps: '#c9a8ff', band: [0.05, 0.26], seed: 17 },
  ),
};
