/** Who comes down the roads: the bands and guardians of the six fronts, and the titans. */
import {
  caveSerpent,
  emberColossus,
  forestGiant,
  frostWolf,
  furnace,
  iceBeast,
  onyxScarab,
  scrapCrab,
  sovereign,
} from '../../kit/beasts.js';
import { brute, spitter, stalker, wing } from '../../kit/creatures.js';
import { bush } from '../../kit/nature.js';
import { P } from '../../studio/palette.js';
import { UNIT } from '../../studio/stages.js';

/** They come towards us, a little to the right. */
const coming = (draw, stage = {}) => ({ draw: (m) => m.at(0, 0, 0, { turn: 26 }, () => draw(m)), stage });
/**
 * Shared base for the three sheets below. Each sheet spreads it and lists its own values
 * afterwards, so the later ones win; `mobs`, for example, replaces the elevation of 22 with 26.
 */
const FOE = { ...UNIT, azimuth: 0, elevation: 22, reach: 3.6, centre: [0, 2, 0], ground: 0.9 };

/**
 * Used as a factor on x, so one line draws a left and a right part. The same factor on a roll or
 * turn mirrors the lean as well.
 */
const SIDES = [-1, 1];

/* Each front changes the Varrow that live there: a small one and a large one. Their colours stand out from its road. */

const mushroom = (m, x, y, z, r) => {
  m.drum(x, y, z, r * 0.4, r, P.white, { sides: 8 });
  // The cap starts at nine tenths of the stem's height, so the two overlap. With r = 0.2 the stem
  // is 0.2 tall and the cap begins 0.18 above its foot.
  m.dome(x, y + r * 0.9, z, r, r * 0.75, P.coral, { sides: 12 });
};

/**
 * The kit draws the body and the mushrooms are then set at fixed points on it. Nothing ties those
 * points to the body's measures, so a change to `stalker` means checking them again. The other
 * variants of kit bodies work the same way.
 */
function mossStalker(m) {
  stalker(m, '#4f6a3f', { colour: '#c9f06a', glow: 0.8 });
  mushroom(m, 0.2, 1.28, -0.15, 0.2);
  mushroom(m, -0.22, 1.2, -0.5, 0.16);
}

function barkBrute(m) {
  brute(m, '#74553c', { colour: '#c9f06a', glow: 0.7 });
  for (const side of SIDES) {
    bush(m, side * 0.72, 1.72, -0.05, 0.32, P.leaf, 3);
    mushroom(m, side * 1.2, 1.15, 0.25, 0.17);
  }
  bush(m, 0, 1.85, -0.2, 0.36, P.lightLeaf, 5);
}

function scorpion(m) {
  const shell = { colour: '#5d6d80', rough: 0.35 };
  m.ball(0, 0.62, 0.1, [0.5, 0.34, 0.6], shell, { shade: 0.35 });
  m.ball(0, 0.66, 0.72, [0.36, 0.26, 0.3], '#465465');
  for (const side of SIDES) {
    m.ball(side * 0.16, 0.82, 0.94, 0.08, P.amber, { sides: 10 });
    for (let i = 0; i < 3; i++) {
      m.beam([side * 0.4, 0.6, 0.3 - i * 0.3], [side * 0.85, 0.85, 0.32 - i * 0.36], 0.09, '#465465');
      // The lower leg starts at exactly the point where the upper one ends, so both knee
      // expressions must change together. The foot lies at y 0, on the ground.
      m.beam([side * 0.85, 0.85, 0.32 - i * 0.36], [side * 1.02, 0, 0.4 - i * 0.4], 0.09, '#38434f', { end: 0.02 });
    }
    m.beam([side * 0.4, 0.65, 0.6], [side * 0.85, 0.75, 1.1], 0.13, shell);
    m.ball(side * 0.88, 0.8, 1.3, [0.24, 0.2, 0.32], shell);
    // Here the two values pick the fingers of one claw: they start 0.13 either side of its middle
    // and close to 0.05 at the tips.
    for (const k of SIDES)
      m.beam([side * 0.88 + k * 0.13, 0.8, 1.5], [side * 0.88 + k * 0.05, 0.82, 1.88], 0.1, P.bone, { end: 0.01 });
  }
  /* The tail comes over its back. */
  for (let i = 0; i < 11; i++) {
    // The angle runs from -0.3 to 2.4. The tail leaves low behind the body at y 0.38, z -0.94,
    // peaks near y 2 and ends at about y 1.59, z 0.11, above the shell.
    const a = -0.3 + i * 0.27;
    m.ball(0, 0.75 + Math.sin(a) * 1.25, -0.35 - Math.cos(a) * 0.62, 0.26 - i * 0.01, i % 2 ? '#465465' : shell, {
      sides: 14,
    });
  }
  // The sting starts inside the last tail ball and points forward and down. It is placed by hand,
  // so it has to follow any change to the arc.
  m.beam([0, 1.5, 0.28], [0, 1.22, 0.72], 0.15, P.amber, { end: 0.01 });
}

function scrapBrute(m) {
  brute(m, '#566274', P.fire);
  for (const side of SIDES) m.drum(side * 0.55, 1.7, -0.45, 0.16, 0.75, P.iron, { sides: 10 });
  m.at(0, 1.15, 0.62, { pitch: 8 }, () => m.box(0, -0.4, 0, 0.75, 0.55, 0.14, P.copper, { bevel: 0.05 }));
}

function frostStalker(m) {
  stalker(m, '#3a62ac', { colour: '#5fe6ff', glow: 0.9 });
  for (const side of SIDES)
    m.at(side * 0.3, 1.15, 0.35, { roll: side * -35 }, () =>
      m.crystal(0, 0, 0, 0.13, 0.6, { colour: '#a8e8ff', glow: 0.25 }),
    );
}

function yeti(m) {
  brute(m, '#5d82c2', { colour: '#5fd8ff', glow: 0.6, rough: 0.2 });
}

function prismSpitter(m) {
  spitter(m, '#1f7a86', '#ff8ad0');
  for (const [x, z] of [
    [0.3, -0.1],
    [-0.3, -0.7],
    [0, -1],
  ])
    m.crystal(x, 1, z, 0.14, 0.8, P.wonder);
}

function cinderStalker(m) {
  stalker(m, '#a5352c', P.fire);
  // A crest from front to back. The cones are 0.32 apart and 0.36 wide at the foot, so they touch
  // without gaps.
  for (let i = 0; i < 4; i++) m.cone(0, 1.3 - i * 0.02, 0.35 - i * 0.32, 0.18, 0.62, P.fire, { sides: 6, glow: 0.7 });
}

function lavaBrute(m) {
  brute(m, '#8f322c', P.molten);
  m.cone(0, 1.9, -0.15, 0.3, 0.8, P.fire, { sides: 7, glow: 0.7 });
}

function skySpitter(m) {
  spitter(m, '#4457b4', '#ffd052');
  // Both wings use the same outline; only the place, turn and roll change sign, and the negative
  // roll on the right leans that wing outwards.
  for (const side of SIDES)
    m.at(side * 0.55, 1.1, -0.35, { turn: side * 20, roll: side * -42 }, () =>
      m.plate(
        [
          [-0.2, 0],
          [0.2, 0],
          [0.42, 0.9],
          [0, 1.6],
          [-0.3, 0.9],
        ],
        0.05,
        '#ffd98a',
        { bevel: 0.015 },
      ),
    );
}

/** Flyers dive, so that their wings are seen. */
const diving = (hue, membrane) =>
  coming((m) => m.at(0, 1.15, 0, { pitch: 48 }, () => m.at(0, -1.15, 0, () => wing(m, hue, membrane))), {
    width: 3.9,
    middle: 0.45,
    target: [0, 1.1, 0],
    ground: 0.5,
  });

/**
 * Every cell passes through `coming`, `diving` included, so all of them face the same way. In
 * `mobs` two neighbouring cells make up a front, twelve for six fronts. A flyer is raised by 1.15,
 * pitched and lowered again, which turns it about that height and not about the ground. The signs
 * sheet borrows cell 0 of `titans`, so its order matters there too.
 */
export const sheets = {
  mobs: {
    columns: 4,
    rows: 3,
    stage: { ...FOE, width: 3.5, elevation: 26, ground: 0.82 },
    cells: [
      coming(mossStalker),
      coming(barkBrute),
      coming(scorpion, { width: 3.6, middle: 0.44 }),
      coming(scrapBrute),
      coming(frostStalker),
      coming(yeti),
      diving('#1f7a86', '#6fe0d8'),
      coming(prismSpitter),
      coming(cinderStalker),
      coming(lavaBrute),
      diving('#4457b4', '#ffd98a'),
      coming(skySpitter, { width: 3.9 }),
    ],
  },
  wardens: {
    columns: 3,
    rows: 2,
    cell: 384,
    stage: { ...FOE, width: 4.9 },
    cells: [
      coming(forestGiant, { width: 5.35 }),
      coming(scrapCrab, { width: 5.7, ground: 0.8 }),
      coming(iceBeast, { width: 4.5, ground: 0.86 }),
      coming(caveSerpent, { width: 4.9, ground: 0.86 }),
      coming(furnace, { width: 5.1 }),
      coming(sovereign, { width: 5.4 }),
    ],
  },
  titans: {
    columns: 3,
    rows: 1,
    cell: 384,
    stage: { ...FOE, ground: 0.86 },
    cells: [
      coming(emberColossus, { width: 5.3 }),
      coming(frostWolf, { width: 4.9 }),
      coming(onyxScarab, { width: 5.6, ground: 0.74, middle: 0.55 }),
    ],
  },
};
