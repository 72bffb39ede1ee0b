/** What stands about in the town's streets and on its building sites. */
import { bush, flowers, pine, tree } from '../../kit/nature.js';
import { crate, sandbags } from '../../kit/things.js';
import { person } from '../../kit/people.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

/**
 * DAY is spread first, so the three values named here win over any of the same name in it.
 */
const PROP = { ...DAY, ground: 0.86, width: 2, reach: 3 };
/**
 * Pairs a draw function with the stage values of its own cell. `stage` is spread after `width`, so
 * a width inside it would win; prop(urn, 1.8, { ground: 0.8 }) gives a stage of width 1.8 and
 * ground 0.8.
 */
const prop = (draw, width, stage = {}) => ({ draw, stage: { width, ...stage } });

function wallPiece(m) {
  // Odd rows sit 0.18 of a block further right, and the constant 0.09 centres that shift: the
  // first block lies at x -0.572 in row 0 and -0.508 in row 1. Blocks are slightly smaller than
  // their spacing (0.35 in 0.36, 0.195 in 0.2), which leaves the joints. The tone index (i * 3 +
  // row) % 4 runs 0, 3, 2, 1 in row 0 and 1, 0, 3, 2 in row 1, so touching blocks in a row or
  // column never share a shade.
  for (let row = 0; row < 3; row++)
    for (let i = 0; i < 4; i++)
      m.box(
        (i - 1.5 + (row % 2) * 0.18 - 0.09) * 0.36,
        row * 0.2,
        0,
        0.35,
        0.195,
        0.32,
        tone(P.stone, 0.9 + ((i * 3 + row) % 4) * 0.07),
        { bevel: 0.03 },
      );
  // The cap starts at 0.6, the height of three rows of 0.2, and overhangs the staggered ends by
  // about 0.03.
  m.box(0, 0.6, 0, 1.56, 0.09, 0.42, tone(P.stone, 1.12), { bevel: 0.03 });
  bush(m, 0.5, 0, 0.3, 0.15, P.lightLeaf, 3);
  flowers(m, -0.35, 0, 0.3, 0.5);
}

/** A stone urn with flowers, for buildings that have come of age. */
function urn(m) {
  // The three blocks overlap by 0.01 so that no gap shows between them; the last one ends at 0.53,
  // where the turned bowl begins.
  m.box(0, 0, 0, 0.62, 0.14, 0.62, P.darkStone);
  m.box(0, 0.13, 0, 0.48, 0.34, 0.48, P.ivory);
  m.box(0, 0.46, 0, 0.56, 0.07, 0.56, P.white, { bevel: 0.02 });
  m.lathe(
    0,
    0.53,
    0,
    [
      [0.14, 0],
      [0.08, 0.07],
      [0.2, 0.2],
      [0.3, 0.36],
      [0.33, 0.4],
      [0.26, 0.4],
    ],
    P.ivory,
    { sides: 18, smooth: true },
  );
  m.rock(0, 1, 0, [0.36, 0.24, 0.36], P.leaf, 4, { shade: 0.35, jagged: 0.2 });
  // Steps of 2.4 radians, about 137.5 degrees, scatter the blooms instead of lining them up in
  // spokes. The distance cycles through 0.12, 0.185, 0.25 and 0.315, and the outer ones sit lower,
  // which rounds the bouquet. Four distances against three colours repeat a pairing only after
  // twelve blooms.
  for (let i = 0; i < 16; i++) {
    const out = 0.12 + (i % 4) * 0.065;
    m.ball(
      Math.sin(i * 2.4) * out,
      1.23 - out * 0.42,
      Math.cos(i * 2.4) * out,
      0.062,
      [P.coral, '#ffd36a', P.white][i % 3],
      { sides: 10 },
    );
  }
  // The bosses lie on the face of the ivory block, 0.24 being half its depth, and at 0.22 + 0.08 =
  // 0.3 they are at its mid-height. Two of the four sides get one.
  for (const turn of [0, 90]) m.at(0, 0.22, 0, { turn }, () => m.ball(0, 0.08, 0.24, [0.09, 0.09, 0.03], P.gold));
}

/** A crane whose cable hangs straight down at the left, where the game ties its own hook. */
function crane(m) {
  m.at(0, 0, 0, { turn: 45 }, () => {
    // The x of the jib's tip. Trolley, cables and hook block all take it from here, so they stay
    // in one vertical line when it changes.
    const reach = -1.35;
    const top = 3.55;
    m.box(0.05, 0, 0, 0.95, 0.16, 0.7, P.dark);
    for (const x of [-0.3, 0.4]) m.box(x, 0.12, 0, 0.26, 0.2, 0.62, P.stone);
    for (const sx of [-0.14, 0.14])
      for (const sz of [-0.14, 0.14]) m.beam([0.05 + sx, 0.14, sz], [0.05 + sx, top, sz], 0.035, P.gold, { sides: 6 });
    // Nine braces of 0.36 climb from 0.3 to 3.54, just below `top` at 3.55, so a new height needs
    // a new count. `side` flips each time, and each brace starts at the leg where the one below
    // ended.
    for (let i = 0; i < 9; i++) {
      const y = 0.3 + i * 0.36;
      const side = i % 2 ? 1 : -1;
      for (const z of [-0.14, 0.14])
        m.beam([0.05 - 0.14 * side, y, z], [0.05 + 0.14 * side, y + 0.36, z], 0.018, tone(P.gold, 0.85), { sides: 5 });
    }
    m.box(0.2, top - 0.75, 0.05, 0.4, 0.42, 0.36, P.coral, { bevel: 0.05 });
    m.box(0.12, top - 0.66, 0.22, 0.26, 0.24, 0.06, P.coolWindow, { bevel: 0.02 });
    // The first pass lays the level lower chord; the second rises from top + 0.096 at the tip to
    // top + 0.24 at the rear.
    for (const y of [top, top + 0.24])
      m.beam([reach - 0.1, top + (y - top) * 0.4, 0], [0.95, y, 0], 0.035, P.gold, { sides: 6 });
    // The nine bays of 0.24 run from -1.35 to 0.81. Their peaks climb by 0.012 a bay to keep close
    // to the sloping upper chord.
    for (let i = 0; i < 9; i++) {
      const x = reach + i * 0.24;
      m.beam([x, top, 0], [x + 0.12, top + 0.11 + i * 0.012, 0], 0.016, tone(P.gold, 0.85), { sides: 5 });
      m.beam([x + 0.12, top + 0.11 + i * 0.012, 0], [x + 0.24, top, 0], 0.016, tone(P.gold, 0.85), { sides: 5 });
    }
    m.box(0.82, top - 0.32, 0, 0.32, 0.34, 0.34, P.stone);
    m.beam([0.05, top, 0], [0.05, top + 0.62, 0], 0.04, P.coral);
    m.beam([0.05, top + 0.6, 0], [reach * 0.85, top + 0.1, 0], 0.01, P.dark);
    m.beam([0.05, top + 0.6, 0], [0.85, top + 0.2, 0], 0.01, P.dark);
    m.box(reach, top - 0.13, 0, 0.2, 0.1, 0.16, P.coral, { bevel: 0.02 });
    // The cables stop at a fixed height of 1, inside the hook block, which spans 0.92 to 1.05.
    for (const dx of [-0.03, 0.03]) m.beam([reach + dx, top - 0.1, 0], [reach + dx, 1, 0], 0.009, P.dark);
    m.box(reach, 0.92, 0, 0.16, 0.13, 0.12, P.coral, { bevel: 0.03 });
  });
}

/** A slim pillar with a floating gem, for elite buildings. */
function gemPillar(m) {
  m.drum(0, 0, 0, 0.34, 0.12, P.navy, { sides: 8 });
  m.drum(0, 0.12, 0, 0.24, 0.1, P.gold, { sides: 8 });
  m.drum(0, 0.2, 0, 0.19, 0.75, P.pearl, { top: 0.13, sides: 8 });
  m.drum(0, 0.94, 0, 0.14, 0.1, P.gold, { top: 0.22, sides: 8 });
  // The gem starts at 1.1 while the capital ends at 1.04, and that gap makes it float. The tilted
  // ring circles it near mid-height, its radius of 0.3 well clear of the gem's 0.16.
  m.crystal(0, 1.1, 0, 0.16, 0.55, P.wonder);
  m.at(0, 1.36, 0, { pitch: 14, roll: 10 }, () => m.ring(0, 0, 0, 0.3, 0.025, P.gold));
  for (const side of [-1, 1]) bush(m, side * 0.36, 0, side * -0.2 + 0.1, 0.13, P.lightLeaf, 2 + side);
}

function handCart(m) {
  m.at(0, 0, 0, { turn: 90 }, () => {
    m.box(0, 0.3, 0, 0.72, 0.07, 1.05, P.plank, { bevel: 0.02 });
    for (const side of [-1, 1]) {
      m.box(side * 0.35, 0.36, 0, 0.05, 0.2, 1.05, P.wood, { bevel: 0.015 });
      // Each wheel has its own frame with the hub at the origin. The hub height of 0.28 is just
      // over the ring's radius of 0.27, which brings the rim down to the ground.
      m.at(side * 0.44, 0.28, 0.05, { turn: 90 }, () => {
        m.ring(0, 0, 0, 0.27, 0.035, P.darkWood, { upright: true, sides: 24 });
        // A spoke box runs from -0.26 to 0.26 through the hub, so four of them, 45 degrees apart,
        // make eight spokes.
        for (let i = 0; i < 4; i++)
          m.at(0, 0, 0, { roll: i * 45 }, () => m.box(0, -0.26, 0, 0.03, 0.52, 0.03, P.wood, { bevel: 0 }));
        m.ball(0, 0, 0, 0.06, P.gold);
      });
      m.beam([side * 0.28, 0.33, -0.5], [side * 0.24, 0.55, -1.05], 0.028, P.wood);
    }
    m.beam([-0.24, 0.55, -1.05], [0.24, 0.55, -1.05], 0.028, P.wood);
    crate(m, -0.14, 0.37, 0.25, 0.34, 8);
    for (let i = 0; i < 3; i++)
      m.box(0.13, 0.37 + i * 0.11, -0.22, 0.36, 0.1, 0.5, tone(P.stone, 1.05 + i * 0.05), { bevel: 0.02 });
    sandbags(m, -0.17, 0.35, -0.25, 1, 90, 1);
  });
}

/** Bare ground made ready for a building: trenches, pegs, planks, somebody with a plan. */
function buildingSite(m) {
  // The foundation stones and the bricks draw from this one sequence in turn, so an extra call or
  // a changed loop order alters the shades of everything after it.
  const next = random(6);
  m.box(0, 0, 0, 3.25, 0.09, 3.25, P.earth, { shade: 0.1 });
  m.box(0, 0.06, 0, 2.5, 0.05, 2.5, tone(P.earth, 0.8), { bevel: 0.01 });
  m.box(0, 0.08, 0, 2.2, 0.05, 2.2, tone(P.earth, 1.06), { bevel: 0.01 });
  for (let i = 0; i < 5; i++)
    for (const turn of [0, 90])
      m.at(0, 0, 0, { turn }, () => {
        // Only the turned side stops early, because a turn of 0 is falsy: five stones lie along
        // one side and three along the other.
        if (turn && i > 2) return;
        m.box(-0.96 + i * 0.48, 0.1, -1.16, 0.46, 0.2, 0.2, tone(P.stone, 0.92 + next() * 0.2), { bevel: 0.025 });
      });
  for (const x of [-1.4, 1.4])
    for (const z of [-1.4, 1.4]) {
      m.drum(x, 0.08, z, 0.035, 0.42, P.wood, { sides: 6 });
      m.box(x, 0.42, z, 0.12, 0.07, 0.12, P.coral, { bevel: 0.02 });
    }
  // The strings end at the pegs' own coordinates of 1.4 and must move with them; at 0.38 they run
  // just under the coral caps at 0.42.
  for (const side of [-1, 1]) {
    m.beam([-1.4, 0.38, side * 1.4], [1.4, 0.38, side * 1.4], 0.011, P.white);
    m.beam([side * 1.4, 0.38, -1.4], [side * 1.4, 0.38, 1.4], 0.011, P.white);
  }
  for (let i = 0; i < 4; i++)
    m.box(0.72, 0.1 + i * 0.055, 0.55, 0.42, 0.05, 1.1, tone(P.plank, 0.92 + (i % 2) * 0.14), { bevel: 0.01 });
  for (let row = 0; row < 3; row++)
    for (let i = 0; i < 3; i++)
      m.box(-0.55 + i * 0.22, 0.12 + row * 0.13, 0.72, 0.2, 0.12, 0.34, tone(P.brick, 0.9 + next() * 0.25), {
        bevel: 0.015,
      });
  m.cone(-0.55, 0.1, -0.35, 0.42, 0.36, tone(P.earth, 0.92), { sides: 9 });
  m.beam([-0.3, 0.2, -0.1], [-0.12, 0.72, 0.05], 0.02, P.wood);
  person(m, 0.12, 0.12, 0.25, P.orange, 60, { hat: 'helmet', holds: 'board', scale: 1.15 });
  person(m, 0.18, 0.12, -0.6, P.teal, 10, { hat: 'helmet', holds: 'tool', scale: 1.15 });
}

function bench(m) {
  for (const x of [-0.5, 0.5]) {
    m.box(x, 0, 0, 0.08, 0.28, 0.34, P.iron, { bevel: 0.02 });
    m.box(x, 0.26, -0.16, 0.07, 0.36, 0.06, P.iron, { bevel: 0.02 });
  }
  for (let i = 0; i < 3; i++) m.box(0, 0.28, -0.1 + i * 0.12, 1.25, 0.045, 0.1, P.wood, { bevel: 0.012 });
  for (let i = 0; i < 2; i++) m.box(0, 0.42 + i * 0.12, -0.2, 1.25, 0.1, 0.04, P.wood, { bevel: 0.012 });
}

/**
 * The twelve cells fill the four by three grid exactly. Each brings its own width, and a ground,
 * reach or centre where it needs one.
 */
export const sheets = {
  props: {
    columns: 4,
    rows: 3,
    stage: PROP,
    cells: [
      prop((m) => tree(m, 0, 0, 0, 1.35, P.leaf, 2), 1.65),
      prop((m) => pine(m, 0, 0, 0, 1.3), 1.75),
      prop(
        (m) => {
          m.rock(-0.08, 0.14, -0.06, [0.42, 0.36, 0.36], P.stone, 3, { lumps: 1, jagged: 0.24 });
          m.rock(0.32, 0.06, 0.1, [0.22, 0.18, 0.2], P.darkStone, 6, { lumps: 1 });
          m.rock(-0.1, 0.4, -0.08, [0.3, 0.12, 0.26], '#7fa04c', 4, { lumps: 1 });
          bush(m, -0.3, 0, 0.22, 0.17, P.leaf, 4);
          bush(m, 0.18, 0, 0.3, 0.12, P.lightLeaf, 5);
        },
        1.7,
        { ground: 0.76 },
      ),
      prop(
        (m) => {
          flowers(m, -0.12, 0, -0.2, 0.9);
          flowers(m, 0.1, 0, 0.14, 0.9, 0, [P.violet, '#ffd36a', P.white]);
        },
        1.5,
        { ground: 0.72 },
      ),
      prop((m) => crate(m, 0, 0, 0, 0.8, 8), 1.7, { ground: 0.74 }),
      prop(wallPiece, 2.05, { ground: 0.73 }),
      prop(urn, 1.8, { ground: 0.8 }),
      prop(crane, 4.05, { reach: 4.5, centre: [0, 2, 0] }),
      prop(bench, 1.8, { ground: 0.72 }),
      prop(gemPillar, 2),
      prop(handCart, 2.1, { ground: 0.78 }),
      prop(buildingSite, 4.95, { ground: 0.664, reach: 3.5 }),
    ],
  },
};
