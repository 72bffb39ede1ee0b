/** The journal's headings: where a commander's story takes place. */
import { emberColossus } from '../../kit/beasts.js';
import { walls } from '../../kit/building.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { drawHero } from '../../kit/hero/hero.js';
import { woodPine, woodTree } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { person } from '../../kit/people.js';
import { SITES, CLIMATES } from '../../kit/sites.js';
import { barrel, crate, fence, flag, lamp, logs, sandbags, tent } from '../../kit/things.js';
import { barracks } from '../../kit/town/barracks.js';
import { constructionOffice } from '../../kit/town/construction-office.js';
import { headquarters } from '../../kit/town/headquarters.js';
import { MONUMENTS } from '../../kit/town/monuments.js';
import { lorry, squad, tank } from '../../kit/vehicles.js';
import { VISTA, plain, range, sky, wayAt } from '../../kit/vista.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/**
 * The two ground colours that outpost and company hand to plain; changing them repaints both
 * scenes.
 */
const MEADOW = ['#8fb65c', '#6f9c48'];
/** Town models show their corner to the town's camera; this turns it towards us. */
const FRONT = -45;

/** Trees along the horizon and a few bushes in front, away from the middle. */
function woods(m, seed = 1, count = 34) {
  // Trees and bushes draw their numbers in turn from this one seeded generator, so an extra next()
  // in the tree loop also moves the bushes that follow.
  const next = random(seed);
  for (let i = 0; i < count; i++) {
    // With next() between 0 and 1 the trees stand at x from -6.4 to 6.4 and z from -8 to -5.6.
    // Depth runs towards us as z grows, so this is the far edge.
    const [x, z] = [(next() * 2 - 1) * 6.4, -8 + next() * 2.4];
    // Two trees in three are woodTree; i = 0, 3, 6 and so on are woodPine. Adding the seed to i
    // gives the scenes different trees at the same index.
    (i % 3 ? woodTree : woodPine)(m, x, 0, z, 1.5 + 0.5 * next(), i + seed);
  }
  for (let i = 0; i < 22; i++) {
    // Odd i goes right and even i left, at least 3.6 from the middle, which keeps the view of the
    // scene open between the bushes. Here z runs from 3.5 to 13.5, in front of the models.
    const [x, z] = [(i % 2 ? 1 : -1) * (3.6 + next() * 2.8), 3.5 + next() * 10];
    bush(m, x, 0, z, 0.16 + 0.14 * next(), i % 3 ? P.leaf : P.lightLeaf, i);
  }
}

/** The way's direction at a depth, in degrees. */
const bend = (z) => (Math.atan(wayAt(z + 0.5) - wayAt(z - 0.5)) * 180) / Math.PI;

/**
 * Rows of x, r and h for the peaks, from left to right. The scenes with mountains share this list,
 * so a scene that wants them otherwise has to work on a copy.
 */
const MOUNTAINS = [
  [-5, 2.8, 2.8],
  [-1, 3, 2.2],
  [3, 3.2, 3],
  [6, 2.6, 2],
];

function outpost(m) {
  plain(m, MEADOW, { way: '#cfae7e' });
  range(m, '#86a6b4', MOUNTAINS, { top: '#f4f8fb' });
  woods(m, 3);
  // FRONT + 14 is -31 degrees: the model faces us, then swings 14 degrees aside. The callback
  // draws in the moved and scaled frame.
  m.at(-2.3, 0.05, -1.8, { turn: FRONT + 14, scale: 1.2 }, () => headquarters.camp(m));
  tent(m, 3.9, 0.05, -3.4, 1.6, 1.3, 1.7, P.canvas, P.coral, -12);
  tent(m, 5.5, 0.05, -2.6, 1.5, 1.2, 1.6, P.ivory, P.teal, -24);
  /* The first company falls in. */
  for (const [x, z] of [
    [1.5, -0.6],
    [3.4, -0.4],
    [2.5, 1.6],
    [4.6, 1.8],
  ])
    m.at(x, 0.04, z, { turn: -18, scale: 0.78 }, () => squad(m));
  flag(m, 0.6, 0, 1.2, 2.5, P.teal, 2);
  sandbags(m, -4.4, 0.05, 3.2, 7, 14, 3);
  // The offsets inside are scaled too: the second crate, at 0.34, ends up about 0.58 from the
  // first.
  m.at(-1.4, 0.02, 3.4, { scale: 1.7 }, () => {
    crate(m, 0, 0, 0);
    crate(m, 0.34, 0, 0.06, 0.24, 30);
    barrel(m, -0.32, 0, 0.05);
  });
}

/** A house that still stands in its scaffold. */
function shell(m) {
  m.box(0, 0, 0, 3, 0.16, 2.4, P.darkStone);
  // The walls begin at 0.14 while the slab is 0.16 high, so they sink 0.02 into it and no gap
  // shows along the plinth.
  const house = walls(m, 0, 0.14, 0, 2.6, 1.1, 2, P.brick, { plinth: P.stone });
  house.left.bricks(22, P.brick, 3).door(0, { w: 0.5 }).windows(2, 0.4, { span: 2.2, w: 0.36, h: 0.44 });
  // Four pairs of rafters. Their feet at 1.2 sit just under the wall top of 0.14 + 1.1 = 1.24, and
  // each pair meets at height 2 over the middle, where the ridge beam runs.
  for (const x of [-1.2, -0.4, 0.4, 1.2]) {
    m.beam([x, 1.2, 0.9], [x, 2, 0], 0.06, P.plank);
    m.beam([x, 1.2, -0.9], [x, 2, 0], 0.06, P.plank);
  }
  m.beam([-1.35, 2, 0], [1.35, 2, 0], 0.07, P.plank);
  // The roof is only begun: seven tiles of 0.12 at steps of 0.13, from x = -0.86 to -0.08, on the
  // side towards us.
  for (let i = 0; i < 7; i++)
    m.box(-0.86 + i * 0.13, 1.3 + i * 0.001, 0.82, 0.12, 0.06, 0.3, P.orange, { bevel: 0.01 });
  for (const x of [-1.6, -0.55, 0.55, 1.6]) m.beam([x, 0, 1.5], [x, 2.1, 1.5], 0.045, P.wood);
  // Each deck is 0.07 thick, so the tops lie at 0.92 and 1.72. The two workers below stand at
  // exactly these heights; move a deck and its worker has to move with it.
  for (const y of [0.85, 1.65]) {
    m.box(0, y, 1.36, 3.4, 0.07, 0.46, P.plank, { bevel: 0.02 });
    m.beam([-1.65, y + 0.35, 1.52], [1.65, y + 0.35, 1.52], 0.03, P.wood);
  }
  m.beam([-1.6, 0, 1.54], [-0.55, 0.85, 1.54], 0.035, P.wood);
  person(m, -0.5, 0.92, 1.34, P.orange, 20, { hat: 'helmet', holds: 'tool', scale: 1.7 });
  person(m, 0.9, 1.72, 1.34, P.teal, -30, { hat: 'helmet', holds: 'tool', scale: 1.7 });
}

/** A tall crane with a block on its hook. */
function crane(m, h) {
  const yellow = '#f2b32c';
  for (const [x, z] of [
    [-0.2, -0.2],
    [0.2, -0.2],
    [0.2, 0.2],
    [-0.2, 0.2],
  ])
    m.beam([x, 0, z], [x, h, z], 0.045, yellow);
  // Braces climb in steps of 0.4 and stop short of the top. For h = 2.5 they start at 0, 0.4 and
  // on to 2.0, six in all, the last ending at 2.4.
  for (let y = 0; y < h - 0.4; y += 0.4) {
    // Repeated adding of 0.4 leaves tiny errors in y, so the step number is rounded before its
    // parity is taken. Parity flips the brace and makes the zigzag.
    const side = Math.round(y / 0.4) % 2 ? 1 : -1;
    m.beam([-0.2 * side, y, 0.2], [0.2 * side, y + 0.4, 0.2], 0.025, tone(yellow, 0.85));
  }
  m.box(0, h, 0, 0.6, 0.46, 0.6, P.coral, { bevel: 0.06 });
  // Centred at -0.9 and 4.4 long, the arm reaches from x = -3.1 to 1.3. The long side carries rope
  // and block at -2.6, the short side the counterweight at 1.1.
  m.box(-0.9, h + 0.42, 0, 4.4, 0.16, 0.2, yellow, { bevel: 0.03 });
  m.beam([0, h + 1, 0], [-2.8, h + 0.55, 0], 0.02, P.dark);
  m.beam([0, h + 1, 0], [1.2, h + 0.55, 0], 0.02, P.dark);
  m.drum(0, h + 0.46, 0, 0.06, 0.6, yellow, { sides: 8 });
  m.box(1.1, h + 0.05, 0, 0.5, 0.5, 0.4, P.darkStone, { bevel: 0.05 });
  m.beam([-2.6, h + 0.45, 0], [-2.6, h - 0.5, 0], 0.02, P.dark);
  m.box(-2.6, h - 0.95, 0, 0.8, 0.42, 0.4, P.stone, { bevel: 0.04 });
}

function buildingSite(m) {
  plain(m, ['#b99a68', '#9fae62'], { way: '#d8bd8e', lift: 0.2 });
  // The shared mountains, mirrored: negating x reverses their order, so toReversed brings them
  // back to left to right, starting with [-6, 2.6, 2]. It returns a new array and leaves MOUNTAINS
  // as it was for the other scenes.
  range(
    m,
    '#8eabb4',
    MOUNTAINS.toReversed().map(([x, r, h]) => [-x, r, h]),
  );
  woods(m, 11);
  m.at(2.2, 0.05, -2, { turn: -12, scale: 1.2 }, () => shell(m));
  m.at(-3.5, 0.05, -2.6, { turn: FRONT + 12, scale: 0.95 }, () => constructionOffice[0](m));
  m.at(5.3, 0, -4.2, () => crane(m, 2.5));
  // The load is passed as a function for lorry to call, so the logs are placed by that function
  // and not by this scene directly.
  m.at(-1, 0.02, 2.2, { turn: 64, scale: 0.72 }, () =>
    lorry(m, { cab: '#f2b32c', load: () => m.at(0, 0.55, -0.6, { scale: 1.5 }, () => logs(m, 0, 0, 0, 4, 1.1)) }),
  );
  // A stepped pile of 5, 4, 3 and 2 bricks, 14 together. A row moves 0.2 to the right, about half
  // the spacing of 0.42, so bricks lie over the joints below.
  for (let row = 0; row < 4; row++)
    for (let i = 0; i < 5 - row; i++)
      m.box(
        3.6 + i * 0.42 + row * 0.2,
        0.02 + row * 0.24,
        2.2,
        0.4,
        0.23,
        0.6,
        tone(P.brick, 0.9 + ((i + row) % 3) * 0.1),
        {
          bevel: 0.03,
        },
      );
  person(m, 2.3, 0.05, 2.6, P.coral, -20, { hat: 'helmet', holds: 'board', scale: 2 });
}

function company(m) {
  plain(m, MEADOW, { way: '#cfae7e', wide: 1.4 });
  range(m, '#8eabc4', MOUNTAINS, { top: '#f4f8fb' });
  woods(m, 23);
  m.at(-3.9, 0.05, -4.2, { turn: FRONT + 10, scale: 0.98 }, () => barracks[1](m));
  for (const x of [1.2, 3, 4.8]) m.at(x, 0.04, -3.6, { turn: -14, scale: 0.8 }, () => squad(m));
  // The flags stand outside the squads, which fill x = 1.2 to 4.8.
  for (const [x, paint] of [
    [0.2, P.teal],
    [5.9, P.coral],
  ])
    flag(m, x, 0, -3.8, 3, paint, 2);
  /* Three who lead, in front of those who follow. */
  for (const [i, x, z, turn] of [
    [1, -2.3, 1.8, 24],
    [0, 0.2, 2.8, 4],
    [2, 2.6, 1.8, -24],
  ])
    m.at(x, 0.03, z, { turn, scale: 0.44 }, () => drawHero(m, HEROES[i], 'side'));
}

function convoy(m) {
  plain(m, ['#a9b458', '#7fa64c'], { way: '#d8b886', wide: 1.1 });
  range(m, '#9ab0a8', MOUNTAINS);
  woods(m, 31, 26);
  /* Each follows the bend it drives in. */
  const drive = (z, scale, draw) => m.at(wayAt(z), 0.03, z, { turn: bend(z), scale }, draw);
  // drive takes both the place and the heading from the same z, so a lorry stays on the way when
  // its depth changes. Scales fall from 0.95 to 0.74 with distance.
  drive(2.6, 0.95, () => lorry(m));
  drive(-1.5, 0.84, () => lorry(m, { cab: P.teal }));
  drive(-5, 0.74, () => lorry(m, { cab: P.coral }));
  m.at(-4.1, 0, -1.4, { turn: FRONT + 8, scale: 1.3 }, () => SITES.farm(m, CLIMATES.temperate));
  // A crop of 5 rows by 7, with colours alternating by column. The shift of 0.12 per row slants
  // the columns.
  for (let row = 0; row < 5; row++)
    for (let i = 0; i < 7; i++)
      m.rock(
        2.9 + i * 0.5 + row * 0.12,
        0.14,
        -2.8 + row * 0.8,
        [0.24, 0.26, 0.3],
        i % 2 ? '#e8b83e' : '#d8a430',
        i + row,
        {
          lumps: 0,
          shade: 0.4,
        },
      );
  fence(m, 4.6, 0, 1.7, 3.6, 4);
  person(m, 3, 0, 2.4, '#c85a3c', -60, { hat: 'straw', scale: 2.1 });
  person(m, 3.6, 0, 2.7, P.teal, -50, { hat: 'straw', scale: 1.6 });
}

function frontier(m) {
  plain(m, ['#a08a66', '#7f8a54'], { way: '#c8a47a', lift: 0.3 });
  range(m, '#8a6f8c', MOUNTAINS);
  /* The giant beyond the wall. */
  m.at(1.5, -1.55, -7.2, { turn: -10, scale: 1.12 }, () => emberColossus(m));
  // Blocks 0.95 wide at steps of 0.92 overlap by 0.03, which closes the wall from end to end.
  for (let i = 0; i < 15; i++) {
    const x = -6.4 + i * 0.92;
    m.box(x, 0, -3.6, 0.95, 1.25, 0.6, tone(P.stone, 0.92 + 0.06 * (i % 3)), { bevel: 0.03 });
    m.box(x, 1.2, -3.42, 0.5, 0.32, 0.3, tone(P.stone, 1.08), { bevel: 0.04 });
  }
  // The parts of a tower overlap in height: the collar starts at 1.9 inside a drum 1.95 high, and
  // the roof at 2.16 inside a collar that ends at 2.18.
  for (const x of [-5, -1.8, 4.6]) {
    m.drum(x, 0, -3.4, 0.62, 1.95, P.stone, { sides: 14 });
    m.drum(x, 1.9, -3.4, 0.74, 0.28, tone(P.stone, 1.12), { sides: 14 });
    m.cone(x, 2.16, -3.4, 0.76, 0.8, P.teal, { sides: 12 });
    m.box(x, 1.2, -2.8, 0.2, 0.36, 0.1, P.window, { bevel: 0.02 });
  }
  // The guards stand at 1.24 on a wall 1.25 high, behind the battlements and between the towers.
  for (const x of [-3.4, 0.2, 3]) person(m, x, 1.24, -3.64, P.teal, 170, { hat: 'helmet', holds: 'spear', scale: 1.5 });
  m.at(-3.2, 0.03, 0.9, { turn: 148, scale: 0.82 }, () => tank(m, 1));
  m.at(3.4, 0.03, 0.7, { turn: 204, scale: 0.82 }, () => tank(m, 0));
  m.at(0.2, 0.03, 1.6, { turn: 172, scale: 0.8 }, () => squad(m, 1));
  sandbags(m, -5.1, 0.04, 2.9, 7, -8, 3);
  sandbags(m, 5.2, 0.04, 3, 6, 10, 3);
}

function glory(m) {
  plain(m, ['#d9cdb8', '#c9bba6'], { way: '#eadfca', lift: 0, wide: 1.1 });
  woods(m, 41, 30);
  // FRONT + 45 is 0, so the outer frame only places and enlarges. The inner one makes the turn,
  // and the monument ends up facing as its two neighbours do.
  m.at(0, 0, -3.4, { turn: FRONT + 45, scale: 1.5 }, () => m.at(0, 0, 0, { turn: FRONT }, () => MONUMENTS[10](m)));
  m.at(-4.1, 0, -2.2, { turn: FRONT, scale: 0.95 }, () => MONUMENTS[4](m));
  m.at(4.1, 0, -2.2, { turn: FRONT, scale: 0.95 }, () => MONUMENTS[11](m));
  // Carpet pieces are 0.6 deep but follow at 0.4, so they still overlap where the way bends. The
  // red lies 0.02 higher and is 0.2 narrower, leaving a gold border of 0.1 on both sides.
  for (let z = -2.2; z < 16; z += 0.4) {
    const turn = bend(z);
    m.at(wayAt(z), 0, z, { turn }, () => {
      m.box(0, 0, 0, 1.5, 0.05, 0.6, P.gold, { bevel: 0, shade: 0 });
      m.box(0, 0.02, 0, 1.3, 0.05, 0.6, '#c23a44', { bevel: 0, shade: 0 });
    });
  }
  /* The town has come to cheer. */
  const next = random(7);
  const COATS = [P.teal, P.coral, P.orange, P.violet, '#4f8fd0', P.leaf, P.ivory];
  for (let i = 0; i < 44; i++) {
    const side = i % 2 ? 1 : -1;
    const z = 0.2 + next() * 4.6;
    // At least 1.5 from the middle of the way, clear of the carpet, whose half width is 0.75.
    const x = wayAt(z) + side * (1.5 + next() * 3.6);
    // The 7 has to match the length of COATS. On the right the turn is 130 to 170 degrees, on the
    // left 230 to 270, so the two sides mirror each other.
    person(m, x, 0, z, COATS[i % 7], 180 - side * 50 + next() * 40, { scale: 1.9, seed: i });
  }
  for (const x of [-2.4, 2.4]) lamp(m, x, 0, 0, 1.9);
  const HUES = ['#ffd45a', '#ff7a8a', '#7ae6f0', '#c89aff'];
  for (const [k, [x, y, r]] of [
    [-4.7, 2.5, 0.95],
    [-2.2, 3, 0.75],
    [2.4, 3.1, 0.8],
    [4.9, 2.4, 0.95],
  ].entries())
    for (let i = 0; i < 26; i++) {
      // Steps of 2.4 radians, close to the golden angle, scatter the sparks without visible
      // spokes. The root evens them out over the disc: for r = 0.95 and i = 3 it is 0.5, which
      // gives 0.675 * 0.95 = 0.64. At i = 13 the distances start again.
      const [a, far] = [i * 2.4, r * (0.35 + 0.65 * Math.sqrt((i % 13) / 12))];
      m.ball(
        x + Math.cos(a) * far,
        y + Math.sin(a) * far,
        -9,
        0.055,
        { colour: HUES[(k + (i % 2)) % 4], glow: 1 },
        { sides: 8 },
      );
    }
}

/**
 * An omitted stage becomes an empty object, so a cell without settings of its own adds nothing.
 */
const view = (draw, air, stage = {}) => ({ draw, retouch: air, stage });
const MORNING = sky('#6db4e8', '#f4eccb', { sun: [0.24, 0.24, 0.032, '#fff3c4'], clouds: '#ffffff' });
const NOON = sky('#4f9fe2', '#dcf0f4', { clouds: '#ffffff' });

/**
 * Six cells fill the grid of 3 by 2; another scene needs another row or column as well.
 */
export const sheets = {
  journal: {
    columns: 3,
    rows: 2,
    cell: 512,
    stage: VISTA,
    quality: 0.77,
    cells: [
      view(outpost, MORNING),
      view(buildingSite, NOON),
      view(company, NOON),
      view(convoy, MORNING),
      view(frontier, sky('#5a4a8c', '#ffb070', { sun: [0.22, 0.33, 0.035, '#ffe0a0'], clouds: '#c87a80' }), {
        sun: '#ffcf9a',
        skyTop: '#b0a8e0',
        glow: 0.5,
      }),
      view(glory, sky('#2c3478', '#f09a7a', { stars: 90 }), { sun: '#ffd6a0', skyTop: '#a8a0e8', glow: 0.8 }),
    ],
  },
};
