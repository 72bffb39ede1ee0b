/** What the radar finds: six places that need help, or keep a secret. */
import { woodPine, woodTree } from '../../kit/land.js';
import { bush, tree } from '../../kit/nature.js';
import { person } from '../../kit/people.js';
import { basket, campfire, crate, flag, flasks, lamp } from '../../kit/things.js';
import { greenhouses } from '../../kit/town/greenhouses.js';
import { infirmary } from '../../kit/town/infirmary.js';
import { lorry } from '../../kit/vehicles.js';
import { VISTA, plain, range, sky, wayAt } from '../../kit/vista.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/** Town models show their corner to the town's camera; this turns it towards us. */
const FRONT = -45;
/**
 * Shared by four of the scenes, which differ only in the colours they give it, so a change here
 * moves the skyline of all four.
 */
const MOUNTAINS = [
  [-5.2, 2.8, 2.4],
  [-0.8, 3, 2],
  [3.2, 3, 2.7],
  [6.2, 2.6, 2],
];

/** Rocks on both sides of the way. */
function rocks(m, paint, seed, count = 26) {
  // Skipped rocks use up two draws and placed ones four, so a change to the way or to the gap
  // below also shifts the rocks that follow.
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    const [x, z] = [(next() * 2 - 1) * 6.3, -5 + next() * 16];
    // A rock too near the way is dropped and not drawn again, so count is an upper limit. With the
    // way at 0.5, anything between -1.1 and 2.1 is left out.
    if (Math.abs(x - wayAt(z)) < 1.6) continue;
    m.rock(x, 0.03, z, 0.12 + 0.2 * next(), tone(paint, 0.9 + 0.2 * next()), i, { lumps: 0 });
  }
}

function brokenBridge(m) {
  // The way is painted blue here and serves as the river under the bridge.
  plain(m, ['#8fb65c', '#6f9c48'], { way: '#3f9fd0', wide: 1.3, lift: 0.2 });
  range(m, '#86a6b4', MOUNTAINS, { top: '#f4f8fb' });
  for (let i = 0; i < 24; i++) {
    const x = -6.2 + i * 0.54;
    // The middle 2.8 units stay open so the river can run back between the trees. Each third place
    // gets a pine, and four depths break up the row.
    if (Math.abs(x) > 1.4) (i % 3 ? woodTree : woodPine)(m, x, 0, -6.4 - (i % 4) * 0.4, 1.7, i);
  }
  /* Two halves of stone; what lay between hangs in the river. */
  for (const side of [-1, 1]) {
    // Slabs 0.56 wide stand 0.58 apart, from 1.25 out to 5.89 on either side. The inner edges end
    // at 0.97, which leaves the break in the middle.
    for (let i = 0; i < 9; i++) {
      const x = side * (1.25 + i * 0.58);
      // Only the slab at the break hangs lower, and it also goes without parapet blocks, because
      // the test on i below skips it.
      const sag = i ? 0 : 0.12;
      // The deck's top lies at 0.95 + 0.24 = 1.19. The people and the lorry are placed at about
      // that height, so they must move with it.
      m.box(x, 0.95 - sag, -0.9, 0.56, 0.24, 1.7, tone(P.stone, 0.94 + 0.06 * (i % 3)), { bevel: 0.04 });
      for (const z of [-1.66, -0.14])
        if (i) m.box(x, 1.16, z, 0.5, i % 2 ? 0.34 : 0.5, 0.2, tone(P.stone, 1.08), { bevel: 0.04 });
    }
    // Piers reach up to 1.0, a little into the deck that starts at 0.95, so no gap shows between
    // them.
    for (const x of [1.75, 3.7, 5.6]) m.box(side * x, -0.2, -0.9, 0.62, 1.2, 1.5, P.darkStone, { bevel: 0.06 });
  }
  m.at(0.5, 0.12, -0.5, { roll: -34, turn: 20 }, () => m.box(0, 0, 0, 1.1, 0.24, 1.4, P.stone));
  m.at(-0.6, 0.02, 0.3, { roll: 22, turn: -30 }, () => m.box(0, 0, 0, 0.7, 0.24, 0.8, tone(P.stone, 0.9)));
  // Both ropes span the break from -1.3 to 1.3 and drop 0.24 on the way to the right.
  for (const y of [1.28, 1.5]) m.beam([-1.3, y, -0.2], [1.3, y - 0.24, -0.2], 0.03, P.rope);
  m.at(4.1, 1.2, -0.85, { turn: -90, scale: 0.62 }, () => lorry(m, { cab: P.coral }));
  // All five wait on the left half, in two staggered lines. The colour list is read by the same
  // index, so another place needs another colour.
  for (const [i, x] of [-2.1, -2.7, -3.3, -4.1, -4.6].entries())
    person(m, x, 1.19, -0.75 + 0.25 * (i % 2), [P.teal, P.orange, P.violet, P.ivory, P.leaf][i], 70, {
      scale: i % 2 ? 1.6 : 2.2,
      seed: i,
    });
  rocks(m, P.stone, 4);
}

function desertWreck(m) {
  plain(m, ['#e8b878', '#d89a5c'], { lift: 0.7 });
  // The centres lie below ground, so just the upper part of each ball shows as a dune. Each next
  // one stands a step further back and a shade lighter.
  for (const [i, [x, r, h]] of [
    [-4.6, 3.4, 1.5],
    [0.2, 3.8, 1.1],
    [5, 3.2, 1.8],
  ].entries())
    m.ball(x, -0.3, -9 - i, [r, h, 2], tone('#dba266', 0.94 + 0.06 * i), { sides: 36, shade: 0.2 });
  m.at(0.4, -0.32, -0.6, { turn: 62, roll: -13, pitch: 9, scale: 1.35 }, () => lorry(m, { cab: P.ivory }));
  // Flat mounds around the sunken lorry. Their centres are at -0.12 with a half height of 0.42, so
  // they rise 0.3 above the ground and cover its lower edge.
  for (const [x, z, r] of [
    [-1.7, 0.4, 1],
    [1.6, 0.3, 0.8],
    [0.2, 0.9, 0.7],
  ])
    m.ball(x, -0.12, z, [r * 1.3, 0.42, r * 0.7], '#e4b070', { sides: 20, shade: 0.1 });
  // The puffs grow and drift to the right as they climb. Rounding turns the radii into the whole
  // numbers 6, 8 and 11, so the puffs don't share one.
  for (const [x, y, r] of [
    [1.5, 1.9, 0.3],
    [1.8, 2.5, 0.42],
    [2.4, 3.1, 0.55],
  ])
    m.rock(x, y, -0.8, r, '#8a7a74', Math.round(r * 20), { lumps: 2, jagged: 0.15 });
  crate(m, 3.1, 0, 1.2, 0.66, 24);
  crate(m, 3.9, -0.05, 0.6, 0.5, -14);
  m.at(2.5, 0.1, 2.2, { roll: 18, turn: 40 }, () => crate(m, 0, 0, 0, 0.5));
  person(m, -3.2, 0.1, 1, P.coral, 70, { hat: 'straw', scale: 2.3 });
  person(m, -4, 0.1, 1.4, P.teal, 80, { hat: 'straw', scale: 2.1 });
  rocks(m, '#b8683c', 7);
}

function polarClinic(m) {
  plain(m, ['#dfeaf8', '#b4cbe8'], { way: '#c8d8ec', lift: 0.4 });
  range(m, '#5f7fb4', MOUNTAINS, { top: '#e8f0fc' });
  m.at(-1.4, 0.05, -1.7, { turn: FRONT + 12, scale: 1.35 }, () => infirmary[1](m));
  // Even trees go left and odd ones right. The remainder of i * 5 by 7 scatters them without a
  // random draw, between 3.6 and 6 from the middle.
  for (let i = 0; i < 12; i++) {
    const x = (i % 2 ? 1 : -1) * (3.6 + ((i * 5) % 7) * 0.4);
    const z = -5.5 + (i % 5) * 0.8;
    woodPine(m, x, 0, z, 1.7, 3);
    // The snow cap is set for a tree of size 1.7. Change that size and this height must follow, or
    // the cap floats or sinks.
    m.cone(x, 1.5, z, 0.34, 0.7, '#f4f8fd', { sides: 7 });
  }
  // A sledge built in its own frame, so one turn swings it whole. The plank ends at 0.16 + 0.12 =
  // 0.28, where the load stands.
  m.at(3.1, 0.05, 1.2, { turn: -66 }, () => {
    for (const x of [-0.34, 0.34]) m.box(x, 0, 0, 0.09, 0.1, 1.9, P.coral, { bevel: 0.03 });
    m.box(0, 0.16, 0, 0.86, 0.12, 1.6, P.plank, { bevel: 0.03 });
    crate(m, 0, 0.28, -0.3, 0.56, 0, P.ivory);
    m.box(0, 0.28, 0.4, 0.6, 0.3, 0.5, P.mint, { bevel: 0.1 });
  });
  for (const [i, x] of [1.7, 4.5, 5].entries())
    person(m, x, 0.04, 1.2 + 0.4 * i, [P.orange, P.coral, P.orange][i], -50, { hat: P.white, scale: 2.3, seed: i });
  campfire(m, 2.1, 0.05, 2.5, 2);
  for (const x of [-4.4, 1.4]) lamp(m, x, 0, 1.2, 1.5);
  rocks(m, '#f4f8fd', 5);
}

function buriedGate(m) {
  plain(m, ['#a58c6c', '#8a7a66'], { way: '#cdb48c', lift: 0.3 });
  range(m, '#9a8aa8', MOUNTAINS);
  // The whole gate leans as one. Its stones reach 2.34 from a centre only 0.5 above ground, so the
  // lower part is buried.
  m.at(-0.3, 0.5, -3.2, { roll: -9, turn: 8 }, () => {
    // A drum stands upright by itself; the pitch turns its flat face to us. At 1.85 it reaches
    // under the stones, which begin at 1.78, so no slit shows.
    m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 1.85, 0.1, '#6a34d0', { sides: 44, glow: 0.5 }));
    // Each radius also sets the roll: 50, 95 and 140 degrees. The open parts of the arcs therefore
    // don't line up.
    for (const r of [0.5, 0.95, 1.4])
      m.at(0, 0, 0.12, { roll: r * 100 }, () =>
        m.ring(0, 0, 0, r, 0.06, '#d0a8ff', { upright: true, arc: 250, glow: 0.8, sides: 40 }),
      );
    // Eighteen stones at 20 degrees close the circle. At the inner edge each has about 0.62 of
    // room and is 0.66 wide, so neighbours touch. Each third one is golden.
    for (let i = 0; i < 18; i++)
      m.at(0, 0, 0, { roll: i * 20 }, () =>
        m.box(0, 1.78, 0, 0.66, 0.56, 0.7, tone(i % 3 ? '#b8a8b8' : '#d9b860', 0.92 + 0.08 * (i % 2)), { bevel: 0.07 }),
      );
  });
  for (const [i, [x, z, r]] of [
    [-2.6, -2.6, 0.9],
    [2.3, -2.7, 1],
    [-1.4, -2.2, 0.55],
    [1.2, -2.2, 0.6],
    [3.6, -3.4, 1.2],
    [-3.9, -3.4, 1.1],
  ].entries())
    m.rock(x, 0.1, z, [r, r * 0.7, r * 0.8], '#94806c', i + 2, { lumps: 1 });
  // A negative lean tips to the right. All but the one at 2.6 therefore point away from the gate.
  for (const [x, z, h, lean] of [
    [3.1, -1.6, 1.7, -10],
    [3.8, -1.3, 1.1, -22],
    [2.6, -1.3, 0.9, 12],
    [-3.2, -1.7, 1.3, 12],
    [-3.8, -1.4, 0.8, 24],
  ])
    m.at(x, 0, z, { roll: lean }, () => m.crystal(0, 0, 0, 0.24, h, '#c08aff', { glow: 0.4 }));
  for (const [i, [x, z, turn]] of [
    [-1.9, 0.6, 150],
    [1.7, 0.4, 210],
    [-2.8, 1.4, 120],
  ].entries())
    person(m, x, 0.04, z, [P.teal, P.coral, P.orange][i], turn, {
      hat: 'helmet',
      holds: i ? 'tool' : 'board',
      scale: 2.2,
    });
  for (const x of [-1.6, 1.2]) lamp(m, x, 0, -0.8, 1.2);
  crate(m, 3.4, 0, 1.6, 0.56, 20);
  crate(m, 4.1, 0, 1.3, 0.44, -12);
  rocks(m, '#94806c', 8);
}

function roofOrchard(m) {
  plain(m, ['#cbb9a4', '#bda98f'], { lift: 0 });
  /* The town beyond the parapet, its lights already on. */
  const next = random(5);
  for (let i = 0; i < 14; i++) {
    const [x, h] = [-6.3 + i * 0.98, 0.8 + next() * 1.9];
    const wall = ['#8a7ca8', '#a08cae', '#7a74a4'][i % 3];
    // The base sits at -0.5 and the height adds 0.5 again, so the roof ends exactly at h.
    m.box(x, -0.5, -9.4 - (i % 2), 0.94, h + 0.5, 0.9, wall, { bevel: 0.03 });
    // Taller houses get more rows: h = 2 gives four, the top one ending at 1.54. Dark windows use
    // a draw too, so one house's height affects those after it.
    for (let k = 0; k < h * 2.4 - 1; k++)
      for (const u of [-0.22, 0.22])
        if (next() < 0.7)
          m.box(x + u, 0.2 + k * 0.38, -8.94 - (i % 2), 0.18, 0.2, 0.05, P.window, { bevel: 0, glow: 0.8 });
  }
  for (let i = 0; i < 15; i++) m.box(-6.6 + i * 0.94, 0, -6.6, 0.9, i % 2 ? 0.5 : 0.62, 0.34, P.brick, { bevel: 0.04 });
  m.at(-3, 0, -3, { turn: FRONT + 12, scale: 1.1 }, () => greenhouses[1](m));
  for (const [i, [x, z, size]] of [
    [0.6, -4, 1.7],
    [2.5, -4.3, 1.9],
    [4.6, -3.9, 1.8],
    [1.5, -1.2, 1.6],
    [3.6, -1.2, 1.75],
    [5.6, -1.3, 1.6],
  ].entries()) {
    // The soil fills 0.42 to 0.5, just over the rim at 0.46, and the tree starts inside it so that
    // its foot is covered.
    m.box(x, 0, z, 1.1, 0.46, 1.1, P.wood, { bevel: 0.05 });
    m.box(x, 0.42, z, 0.96, 0.08, 0.96, P.soil, { bevel: 0.02 });
    tree(m, x, 0.42, z, size, i % 2 ? P.leaf : P.lightLeaf, i + 2);
    // Fruit climbs in nine steps while the sine swings it from side to side. Everything grows with
    // size, and the shift in z keeps it on the side we see.
    for (let k = 0; k < 9; k++)
      m.ball(
        x + Math.sin(k * 2.4) * 0.28 * size,
        0.42 + size * (0.5 + 0.06 * k),
        z + 0.3 * size,
        0.085,
        i % 2 ? P.coral : '#ffb83a',
        {
          sides: 10,
        },
      );
  }
  for (const [i, x] of [0.2, 2.5, 4.5].entries())
    basket(m, x, 0, 1.2, [P.coral, '#ffb83a', P.lightLeaf][i], 0.75, 10 + i * 14);
  person(m, 1.3, 0, 1.3, P.teal, 30, { hat: 'straw', scale: 2.3 });
  person(m, 3.5, 0, 1.5, P.coral, -40, { hat: 'straw', scale: 2.3 });
  for (const x of [-5.4, -0.4]) lamp(m, x, 0, 0.6, 1.6);
}

function lostObservatory(m) {
  plain(m, ['#5f7f78', '#48685f'], { way: '#9a9484', lift: 0.3 });
  range(m, '#4a5a90', MOUNTAINS);
  m.rock(0.8, -0.2, -3.6, [3.4, 0.95, 2.2], '#5a776c', 3, { lumps: 2, jagged: 0.1 });
  // Parts stack by height: the wall runs from 0.2 to 1.1, and ring and dome start there. A taller
  // wall means raising both, and the telescope too.
  m.at(0.8, 0.5, -3.2, () => {
    m.drum(0, 0, 0, 1.75, 0.24, P.darkStone, { sides: 26 });
    m.drum(0, 0.2, 0, 1.5, 0.9, '#d6ccc0', { sides: 26 });
    m.around(0, 0.2, 0, 10, () => m.box(0, 0, 1.5, 0.2, 0.9, 0.12, '#b9ad9f', { bevel: 0.03 }));
    m.ring(0, 1.1, 0, 1.52, 0.09, P.gold, { sides: 44 });
    m.dome(0, 1.1, 0, 1.5, 1.35, '#3f9a92', { sides: 30 });
    // Turn comes first and pitch inside it, so the telescope tilts towards the side it was turned
    // to.
    m.at(0, 1.2, 0, { turn: 28 }, () => {
      m.at(0, 0.2, 0, { pitch: 48 }, () => {
        m.box(0, 0.5, 0, 0.66, 1.02, 0.9, '#27384a', { bevel: 0.05 });
        m.drum(0, 0.6, 0, 0.26, 1.5, P.gold, { sides: 20, top: 0.34 });
        // The tube ends at 2.1 and the lens at 2.13, so it shows at the mouth. The spread sets the
        // glow on a copy and leaves the palette's entry alone.
        m.drum(0, 2.08, 0, 0.3, 0.05, { ...P.wonder, glow: 1 }, { sides: 20 });
      });
    });
    m.box(0, 0.2, 1.46, 0.62, 0.72, 0.16, '#2b3446', { bevel: 0.04 });
    // Stands 0.04 further out than the dark frame behind it; at equal depth the two faces would
    // flicker.
    m.box(0, 0.2, 1.5, 0.3, 0.6, 0.16, P.wonder, { bevel: 0.02 });
  });
  /* Columns that once held a roof, and what grew since. */
  for (const [x, z, h] of [
    [-2.2, -0.9, 1.5],
    [-3.2, -0.5, 0.7],
    [-4.3, -0.8, 1.7],
    [3.8, -0.8, 1.1],
    [4.8, -0.6, 1.6],
  ]) {
    m.drum(x, 0, z, 0.24, h, '#cfc6bb', { sides: 12, top: 0.2 });
    m.drum(x, 0, z, 0.34, 0.16, '#b5aba0', { sides: 12 });
    bush(m, x + 0.4, 0, z + 0.3, 0.24, '#4f8a68', Math.round(h * 10));
  }
  for (let i = 0; i < 16; i++)
    woodPine(m, (i % 2 ? 1 : -1) * (4 + (i % 5) * 0.55), 0, -6.6 + (i % 4) * 0.6, 1.8, i * 3);
  m.at(-2.8, 0.02, 1.3, { scale: 1.5 }, () => flasks(m, 0, 0, 0, ['#7ae6f0', '#c89aff', '#ffd45a'], 10));
  person(m, -1.5, 0.04, 1.3, P.violet, 150, { holds: 'board', scale: 2.3 });
  person(m, 1.9, 0.04, 0.9, P.teal, 200, { scale: 2.3 });
  lamp(m, -0.7, 0, 0.2, 1.4);
  flag(m, 3, 0, 0.6, 1.9, P.teal, 1.5);
  rocks(m, '#7a8a88', 9);
}

/**
 * Pairs a scene with its sky. A scene without light of its own gets an empty stage, as the first
 * two below do.
 */
const view = (draw, air, stage = {}) => ({ draw, retouch: air, stage });
const EVENING = { sun: '#ffc690', skyTop: '#a8a4e0', skyHorizon: '#ffc8b0', glow: 0.7 };
const NIGHT = { sun: '#b8ccff', sunStrength: 2.2, skyTop: '#7f96e8', skyHorizon: '#a8b8f0', night: 0.7, glow: 0.8 };

/**
 * Three columns by two rows take exactly the six cells listed, so a further scene needs a larger
 * grid.
 */
export const sheets = {
  signals: {
    columns: 3,
    rows: 2,
    cell: 512,
    stage: VISTA,
    quality: 0.77,
    cells: [
      view(brokenBridge, sky('#5fa8dc', '#eef0dc', { clouds: '#ffffff' })),
      view(desertWreck, sky('#a86c44', '#f6cf96', { sun: [0.26, 0.27, 0.035, '#fff0c0'], clouds: '#8a5434' })),
      view(polarClinic, sky('#182c66', '#6a9ad8', { clouds: '#7ef0c8', stars: 90 }), NIGHT),
      view(buriedGate, sky('#6a5aa8', '#ffc49a', { sun: [0.78, 0.32, 0.035, '#ffe2a8'], clouds: '#e8a0a0' }), EVENING),
      view(roofOrchard, sky('#4a4a98', '#ffb48a', { sun: [0.3, 0.33, 0.04, '#ffe0a0'], stars: 24 }), EVENING),
      view(lostObservatory, sky('#141c4c', '#5a6cc0', { stars: 160 }), NIGHT),
    ],
  },
};
