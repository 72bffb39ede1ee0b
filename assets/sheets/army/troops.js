/** The army: its column on the road, veterans and decorated regiments, fighters of a siege, and the pictures of the schools. */
import { laurel, star } from '../../kit/emblems.js';
import { drawHero, side } from '../../kit/hero/hero.js';
import { bulwark, carrier, engineers, interceptor, ram, thrust, trooper } from '../../kit/troops.js';
import { constructionOffice } from '../../kit/town/construction-office.js';
import { crystalRefinery } from '../../kit/town/crystal-refinery.js';
import { flag } from '../../kit/things.js';
import { drone, gunship, jet, tank } from '../../kit/vehicles.js';
import { P } from '../../studio/palette.js';
import { BUILDING, FULL_FIGURE, ICON, UNIT } from '../../studio/stages.js';

/* --- The column, from behind ------------------------------------------------------------------------------------------- */

const fromBehind = (draw, width, more = {}) => ({
  // Turning the model by half a circle shows its back while the camera stays in front. `more` is
  // spread last in the stage, so it can replace the values set here: `inTheAir` brings its own
  // `ground` of 0.52 in place of 0.67.
  draw: (m) => m.at(0, 0, 0, { turn: 180 }, () => draw(m)),
  stage: { ...UNIT, azimuth: 0, elevation: 40, width, ground: 0.67, ...more },
});
/**
 * A soldier on the march, seen from low behind. In a column each rank covers the next one up to the shoulders: so the head is
 * small, and what shows above it is broad and bright.
 */
const marcher = (soldier, { high = 0, ...more } = {}) => ({
  draw: (m) =>
    m.at(0, high, 0, { turn: 194, scale: [1.26, 1, 1.2] }, () => {
      // The smaller head goes into a copy, so the soldier passed in stays as it was and can be
      // drawn elsewhere at full size. A soldier without a `head` works too, because spreading
      // undefined adds nothing.
      drawHero(m, { ...soldier, head: { ...soldier.head, size: 0.8 } }, 'rear');
      // `high` does two jobs: it lifts the figure, and any value but 0 also adds the thrust behind
      // its back.
      if (high) m.at(0, 2.5, -0.95, { pitch: 14 }, () => thrust(m));
    }),
  stage: { ...FULL_FIGURE, elevation: 6, width: 7.9, ground: 0.512, ...more },
});
/**
 * `outfit` is spread after the marching back, so a caller can replace that as well as add a pack.
 */
const ranker = (grade, outfit) =>
  trooper({ grade, face: 1, outfit: { back: 'marching', ...outfit }, build: { shoulders: 1.16, bulk: 1.04 } });
/**
 * Stage values for machines that fly: the camera aims at 1.35 above the ground rather than at the
 * stage's usual target. Passed as `more`, they override the defaults of the helper.
 */
const inTheAir = { target: [0, 1.35, 0], ground: 0.52 };

/* --- Veterans: three specialties a branch ------------------------------------------------------------------------------ */

const BRONZE = { colour: '#d08a4e', metal: 0.4, rough: 0.3 };
/**
 * The order is that of the columns: the decorated cells pick their honour by index, so the first
 * column is bronze, the second silver and the third gold.
 */
const HONOURS = [BRONZE, P.silver, P.gold];

/**
 * The honour colours both the metal and the pauldrons. `pack` is listed as undefined on purpose of
 * the spread rules: such a key replaces an earlier value, while a key left out would not. The road
 * version spreads this outfit and then sets its own pack and back.
 */
const sentinel = (honour) =>
  trooper({
    grade: 1,
    face: 1,
    outfit: { pack: undefined, metal: honour, plate: '#f2ead8', pauldrons: honour, main: P.teal, sleeves: '#e9e0d0' },
    weapon: 'spear',
    offhand: 'towerShield',
    build: { shoulders: 1.14, bulk: 1.06 },
    pose: 'guarding',
  });
/**
 * Only the metal follows the honour here; the coral badge, trim and pack stay the same in every
 * grade. For the road, the pack becomes white and the back changes to marching, while the
 * remaining outfit carries over.
 */
const medic = (honour) =>
  trooper({
    face: 2,
    gear: ['steel'],
    outfit: {
      main: P.white,
      second: P.mint,
      trim: P.coral,
      metal: honour,
      hat: P.white,
      badge: P.coral,
      pauldrons: P.mint,
      pack: P.coral,
      legs: '#4f8a80',
      cut: 'coat',
    },
    weapon: 'injector',
    pose: 'telling',
  });
/**
 * The quiver already takes the place on the back, so this soldier goes on the road unchanged,
 * unlike the two before.
 */
const pathfinder = (honour) =>
  trooper({
    face: 0,
    gear: ['feathered'],
    outfit: {
      main: '#4f9a48',
      second: '#8a5c38',
      trim: P.coral,
      metal: honour,
      hat: '#3f7f3c',
      pauldrons: undefined,
      pack: undefined,
      back: 'quiver',
      cape: '#3f7f3c',
      gem: P.amber,
    },
    weapon: 'bow',
    build: { shoulders: 0.98, bulk: 0.88 },
    pose: 'dashing',
  });
/**
 * The honour shows on the boots as well as the metal. Height is no part of the soldier: whoever
 * places it passes `high`, and the side view among the fighters uses the same soldier without any
 * lift or thrust.
 */
const skyDancer = (honour) =>
  trooper({
    grade: 1,
    face: 2,
    gear: ['aviator', 'goggles'],
    outfit: {
      main: '#8a5fd0',
      second: P.ivory,
      trim: '#ffd25a',
      metal: honour,
      hat: '#5c3f96',
      pauldrons: undefined,
      pack: undefined,
      back: 'wings',
      legs: '#4a3a76',
      boots: honour,
    },
    weapon: 'pistol',
    build: { shoulders: 0.96, bulk: 0.86 },
    pose: 'dashing',
  });

/* People and machines look to the lower right, as the recruits do. */
const PERSON = { ...FULL_FIGURE, elevation: 20, target: [0, 3.5, 0], centre: [0, 3.8, 0], reach: 5 };
/**
 * Wraps a soldier as a cell. The default width of 8.2 suits a plain figure; a larger one shows
 * more of the scene and so makes the figure smaller, as for the bow at 8.8 and the wings at 9.
 */
const person = (soldier, { high = 0, width = 8.2 } = {}) => ({
  draw: (m) =>
    m.at(0, high, 0, { turn: 52, scale: [1.12, 1, 1.12] }, () => {
      // The figure is drawn within the lifted and turned frame, and the thrust below shares that
      // frame, so the two stay together whatever the height or the turn.
      drawHero(m, soldier, 'side');
      if (high) m.at(0, 2.75, -0.95, { pitch: 24 }, () => thrust(m));
    }),
  stage: { ...PERSON, width, ground: 0.52 },
});
/**
 * The counterpart of `person` for vehicles, with a stronger turn of 82 degrees. As `more` comes
 * last, flying machines can replace the `ground` of 0.66.
 */
const machine = (draw, width, more = {}) => ({
  draw: (m) => m.at(0, 0, 0, { turn: 82 }, () => draw(m)),
  stage: { ...UNIT, width, ground: 0.66, ...more },
});

/** The nine roles in the order of the rules; `honour` is the metal of their trims. */
const roles = (honour) => [
  person(sentinel(honour(0))),
  person(medic(honour(1))),
  person(pathfinder(honour(2)), { width: 8.8 }),
  machine((m) => bulwark(m, { body: P.ivory, trim: P.teal, mark: honour(0) }), 4.3),
  machine((m) => ram(m, { body: '#c8503c', trim: '#7a3430', mark: honour(1) }), 4.5),
  machine((m) => engineers(m), 4.3, { ground: 0.7 }),
  machine((m) => interceptor(m, '#3f6cb0', honour(0)), 5.1, inTheAir),
  machine((m) => carrier(m, '#e8873a', honour(1)), 4.4, { target: [0, 1.3, 0], ground: 0.55 }),
  person(skyDancer(honour(2)), { high: 0.9, width: 9 }),
];

/** The same nine on the road, from behind. */
const onTheRoad = [
  marcher({ ...sentinel(P.gold), outfit: { ...sentinel(P.gold).outfit, back: 'marching', pack: P.teal } }),
  marcher({ ...medic(P.gold), outfit: { ...medic(P.gold).outfit, back: 'marching', pack: P.white } }),
  marcher(pathfinder(P.gold)),
  fromBehind((m) => bulwark(m), 4.1),
  fromBehind((m) => ram(m), 4.1),
  fromBehind((m) => engineers(m), 3.9, { ground: 0.7 }),
  fromBehind((m) => interceptor(m, '#3f6cb0', P.gold), 4.1, inTheAir),
  fromBehind((m) => carrier(m, '#e8873a', P.gold), 3.9, { target: [0, 1.2, 0], ground: 0.55 }),
  marcher(skyDancer(P.gold), { high: 0.5, width: 8.4 }),
];

/* --- Decorated regiments ----------------------------------------------------------------------------------------------- */

/** A banner with a star in the metal of the honour, behind whoever earned it. */
function banner(m, honour, x, z, high, size) {
  // `size` scales the thickness of the pole, the knob and the cloth, but not the height, which
  // `high` gives in plain units. A tall banner can thus keep a modest cloth.
  m.drum(x, 0, z, 0.035 * size, high, P.darkWood, { sides: 8 });
  m.ball(x, high, z, 0.08 * size, honour);
  // The negative scale mirrors the cloth, so an outline written towards +x flies to the other side
  // of the pole. It hangs just under the knob, by the same 0.08 `size` that is the knob's radius.
  m.at(x, high - 0.08 * size, z, { turn: 28, scale: [-1, 1, 1] }, () => {
    // The first and last points lie on the pole. The middle one is drawn in from 0.85 to 0.7,
    // which cuts the notch of a swallowtail.
    const cloth = [
      [0, 0],
      [0.85, -0.04],
      [0.7, -0.34],
      [0.85, -0.66],
      [0, -0.62],
    ];
    m.plate(
      cloth.map(([a, b]) => [a * size, b * size]),
      0.05 * size,
      P.coral,
      { bevel: 0.012 * size },
    );
    // Unequal radii press the ball flat, to a quarter of its width, so that it sits on the cloth
    // like a badge.
    m.ball(0.34 * size, -0.32 * size, 0.04 * size, [0.16 * size, 0.16 * size, 0.04 * size], honour, { sides: 12 });
  });
}

/** A ribbon with a star that flies behind. */
function streamer(m, honour, x, y, z, size) {
  // Half a turn sends the ribbon, outlined towards +x, back towards -x. The position given is
  // where it is fastened.
  m.at(x, y, z, { turn: 180 }, () => {
    const ribbon = [
      [0, 0.1],
      [0.5, 0.16],
      [0.95, 0.05],
      [0.82, -0.08],
      [0.95, -0.22],
      [0.5, -0.1],
      [0, -0.12],
    ];
    m.plate(
      ribbon.map(([a, b]) => [a * size, b * size]),
      0.05 * size,
      P.coral,
      { bevel: 0.012 * size },
    );
    m.ball(0.1 * size, 0, 0, [0.19 * size, 0.19 * size, 0.07 * size], honour, { sides: 14 });
  });
}

/* The crops of the sheet, in pixels: its rows are not evenly spaced. */
const PRESTIGE_PLACES = [0, 376, 776].flatMap((y, row) =>
  [8, 408, 808].map((x, column) => [x, y, column === 2 ? 392 : 384, [364, 378, 424][row]]),
);
/**
 * Builds on the nine roles with one metal per column. Each stage is copied and widened by 8
 * percent to make room for the added cloth, for example from 8.2 to 8.856, and the first six also
 * get 0.03 more `ground`. The indices below rely on the order of `roles`: reorder that list and
 * they must change with it.
 */
const decorated = roles((column) => HONOURS[column]).map(({ draw, stage }, i) => ({
  draw(m) {
    draw(m);
    // True for the people, at 0 to 2 and 8, and false for the five machines between them; it
    // selects the larger measures.
    const tall = i < 3 || i === 8;
    const honour = HONOURS[i % 3];
    // The first two rows stand on the ground and get a banner on a pole; the last row flies and
    // gets a streamer. The tuples fill the arguments after the honour: cell 4, a machine, has its
    // pole at x -0.75, z -1.25, with a height of 2.75 and size 1.1.
    if (i < 6) banner(m, honour, ...(tall ? [-1.5, -0.9, 7.4, 2.3] : [-0.75, -1.25, 2.75, 1.1]));
    else streamer(m, honour, ...(tall ? [-1.1, 3.6, 1.4, 2.2] : [-1, 1.75, 0.1, 1]));
  },
  stage: { ...stage, width: stage.width * 1.08, ground: i < 6 ? stage.ground + 0.03 : stage.ground },
}));

/* --- Fighters seen from the side ----------------------------------------------------------------------------------------- */

const sideways = (draw, width) => ({
  // A low camera and a turn of 76 degrees show the machine nearly in profile, to match the
  // fighters on foot in the same sheet.
  draw: (m) => m.at(0, 0, 0, { turn: 76 }, () => draw(m)),
  stage: { ...UNIT, azimuth: 0, elevation: 12, width, middle: 0.45, ground: 0.88 },
});
/**
 * The hero is spread last and only at the top level, so a `build` of its own replaces the default
 * one whole. The fourth volunteer does this with both of its numbers; naming just one would drop
 * the other.
 */
const volunteer = (hero) =>
  side({ head: { width: 1, jaw: 0.62, nose: 1 }, build: { shoulders: 1.04, bulk: 0.94 }, ...hero });

/**
 * Four entries fill the second row of the `fighters` sheet, which has room for 12 cells in all.
 * Another entry here would push the machines along and overfill the grid.
 */
const VOLUNTEERS = [
  {
    skin: '#e8ac80',
    hair: { style: 'sweep', colour: '#7a4a2a' },
    face: { eye: '#3f86c0', mouth: 'smirk' },
    outfit: {
      main: '#c8503c',
      second: P.ivory,
      trim: P.gold,
      metal: P.gold,
      cut: 'coat',
      pattern: 'buttons',
      collar: 'scarf',
      legs: P.navy,
      gem: P.wonder,
    },
    weapon: 'greatsword',
    pose: 'rallying',
  },
  {
    skin: '#9a6444',
    hair: { style: 'ponytail', colour: '#2a2022' },
    face: { eye: '#5a3a22', lashes: true, mouth: 'firm' },
    gear: ['tiedBand'],
    outfit: {
      main: '#4f8fc0',
      second: P.ivory,
      trim: P.coral,
      metal: P.silver,
      cut: 'jacket',
      pattern: 'sash',
      pauldrons: P.silver,
      legs: '#3b4152',
    },
    weapon: 'axe',
    pose: 'ready',
  },
  {
    skin: '#f4c8a4',
    hair: { style: 'bun', colour: '#d8672a' },
    face: { eye: '#4f8a5a', lashes: true, mouth: 'smile' },
    outfit: {
      main: '#8a5fd0',
      second: P.ivory,
      trim: P.gold,
      metal: P.gold,
      cut: 'robe',
      pattern: 'vest',
      collar: 'high',
      boots: '#4a3a5a',
      gem: P.wonder,
    },
    weapon: 'staff',
    pose: 'casting',
  },
  {
    skin: '#c4885a',
    hair: { style: 'bald', colour: '#3a2620' },
    beard: { style: 'full' },
    face: { eye: '#6a4426', browWidth: 0.09, mouth: 'firm' },
    gear: ['helmet'],
    outfit: {
      main: '#5d8a4a',
      second: '#6a4a34',
      trim: P.gold,
      metal: P.gold,
      plate: P.steel,
      cut: 'jacket',
      collar: 'fur',
      pauldrons: P.steel,
      legs: '#5c5040',
    },
    build: { shoulders: 1.22, bulk: 1.14 },
    weapon: 'hammer',
    offhand: 'roundShield',
    pose: 'mighty',
  },
];

/* --- Pictures of the schools and talents ---------------------------------------------------------------------------------- */

/** Three of a kind in loose order before their flag. */
const parade = (places, draw, flagAt, accent, stage) => ({
  draw(m) {
    // `draw` also receives the index, so that each place can show someone else. The pairs are x
    // and z: the second place of `GROUP` is 1.9 to the left and 0.9 to the front.
    for (const [i, [x, z]] of places.entries()) m.at(x, 0, z, { turn: 30 }, () => draw(m, i));
    // `flagAt` must hold exactly four numbers, since the accent has to arrive as the next argument
    // after them.
    flag(m, ...flagAt, accent, 3);
  },
  stage,
});
const GROUP = [
  [1.9, 2.1],
  [-1.9, 0.9],
  [1, -2.1],
];
/**
 * Looked up by the index of a place in `GROUP`, so it needs at least as many soldiers as there are
 * places.
 */
const crew = [
  trooper({ face: 0, pose: 'proud' }),
  trooper({ face: 1, pose: 'ready', gear: ['steel'] }),
  trooper({ face: 2, pose: 'aiming' }),
];

/**
 * Turns a bare drawing function into a cell. The copy of `ICON` sets its own outline and leaves
 * the shared stage as it is.
 */
const emblem = (draw) => ({ draw, stage: { ...ICON, outline: 0.016 } });

function shieldTalent(m) {
  laurel(m);
  // One shape serves both layers, scaled by `k` about the middle. At the shoulder the gold reaches
  // 0.73 and the teal 0.59, and that difference is the visible rim.
  const outline = (k) =>
    [
      [-0.72, 0.66],
      [0, 0.84],
      [0.72, 0.66],
      [0.66, -0.12],
      [0, -0.86],
      [-0.66, -0.12],
    ].map(([x, y]) => [x * k, y * k]);
  m.plate(outline(1.02), 0.26, P.gold, { bevel: 0.07 });
  // Smaller but thicker than the gold, 0.38 against 0.26, so that it stands out in front instead
  // of vanishing inside it.
  m.plate(outline(0.82), 0.38, P.teal, { bevel: 0.05 });
  m.at(0, 0.06, 0.22, () => {
    // A box is placed by its foot, so each bar starts at minus half its height: -0.11 for 0.22 and
    // -0.33 for 0.66. Both are then centred on the same point and the arms come out equal.
    m.box(0, -0.11, 0, 0.66, 0.22, 0.12, P.white, { bevel: 0.04 });
    m.box(0, -0.33, 0, 0.22, 0.66, 0.12, P.white, { bevel: 0.04 });
  });
}

function swordTalent(m) {
  laurel(m);
  m.at(0, -0.05, 0.12, { turn: 10 }, () => {
    const blade = [
      [-0.17, -0.2],
      [0.17, -0.2],
      [0.17, 0.92],
      [0, 1.24],
      [-0.17, 0.92],
    ];
    m.plate(blade, 0.14, { colour: '#eaf1f6', metal: 0.2, rough: 0.3 }, { bevel: 0.06 });
    // Guard, blade and grip overlap by 0.04 at each joint: the guard spans -0.36 to -0.16, the
    // blade begins at -0.2 and the grip ends at -0.32.
    m.box(0, -0.36, 0, 0.94, 0.2, 0.26, P.gold, { bevel: 0.06 });
    m.drum(0, -0.78, 0, 0.1, 0.46, P.coral, { sides: 12 });
    m.ball(0, -0.84, 0, 0.15, P.gold);
    // Within this loop `side` is a sign, not the imported function of that name.
    for (const side of [-1, 1])
      m.at(side * 0.52, 0.34, 0, () => m.plate(star(4, 0.24, 0.08), 0.1, P.molten, { glow: 0.4, bevel: 0.02 }));
  });
}

function compassTalent(m) {
  laurel(m);
  // Drums stand upright, so a pitch of 90 degrees turns their flat ends to the viewer. The dial
  // ends at 0.18, 0.04 in front of the gold case.
  m.at(0, 0, 0, { pitch: 90 }, () => {
    m.drum(0, -0.14, 0, 0.84, 0.28, P.gold, { sides: 40, bevel: 0.07 });
    m.drum(0, 0.1, 0, 0.68, 0.08, '#f8f0dc', { sides: 40 });
  });
  // Star, needle and pin share this frame and tilt together. It lies at 0.24, in front of the
  // dial's face at 0.18.
  m.at(0, 0, 0.24, { roll: -30 }, () => {
    m.plate(star(4, 0.6, 0.13), 0.06, '#9ab0c8', { bevel: 0.02 });
    m.at(0, 0, 0.06, () => {
      // The same triangle is drawn twice, the second time upside down, so the coral and navy
      // halves meet along their bases and form one needle.
      for (const [turn, paint] of [
        [0, P.coral],
        [180, P.navy],
      ])
        m.at(0, 0, 0, { roll: turn }, () =>
          m.plate(
            [
              [-0.15, 0],
              [0.15, 0],
              [0, 0.58],
            ],
            0.1,
            paint,
            { bevel: 0.03 },
          ),
        );
    });
    m.ball(0, 0, 0.12, 0.1, P.gold);
  });
}

/**
 * Each cell pairs a `draw` function with a `stage`. In the grids, columns times rows equals the
 * number of cells, and cells run row by row, as the honours by column rely on. `prestige` gives a
 * size and nine places instead, matched to its cells by order.
 */
export const sheets = {
  column: {
    columns: 3,
    rows: 2,
    cells: [
      marcher(ranker(0, { pack: '#b8743c' })),
      /* Blue: it also leads the convoy in the escort game. */
      fromBehind((m) => tank(m, 0, { body: '#4f82c4', trim: '#34588c', mark: P.gold }), 3.8),
      fromBehind((m) => gunship(m), 4.2, inTheAir),
      marcher(ranker(1, { pack: '#e4dccb' })),
      fromBehind((m) => tank(m, 1), 3.8),
      fromBehind((m) => jet(m), 4.1, inTheAir),
    ],
  },
  veterans: { columns: 3, rows: 3, cells: roles(() => P.gold) },
  'veterans-rear': { columns: 3, rows: 3, cells: onTheRoad },
  prestige: { size: [1200, 1200], places: PRESTIGE_PLACES, cells: decorated },
  fighters: {
    columns: 4,
    rows: 3,
    cells: [
      side(trooper({ face: 0, pose: 'aiming' })),
      side(trooper({ face: 1, weapon: 'spear', offhand: 'roundShield', pose: 'guarding' })),
      side(trooper({ face: 2, weapon: 'pistol', pose: 'dashing' })),
      side(trooper({ face: 3, weapon: 'hammer', pose: 'easy' })),
      ...VOLUNTEERS.map(volunteer),
      sideways((m) => tank(m, 0), 4),
      sideways((m) => bulwark(m), 4.2),
      sideways((m) => drone(m, { cargo: false, y: 1.5 }), 3.6),
      side(skyDancer(P.gold)),
    ],
  },
  regiments: {
    columns: 4,
    rows: 2,
    cells: [
      parade(GROUP, (m, i) => drawHero(m, crew[i], 'street'), [-2.4, 0, -2.4, 7.2], P.coral, {
        ...FULL_FIGURE,
        azimuth: 45,
        elevation: 26,
        width: 10.8,
        target: [0, 3.4, 0],
        centre: [0, 3.5, 0],
        reach: 7,
        ground: 0.55,
      }),
      machine((m) => tank(m, 0), 4.1),
      machine((m) => gunship(m), 4.2, inTheAir),
      { draw: constructionOffice[1], stage: BUILDING },
      emblem(shieldTalent),
      emblem(swordTalent),
      emblem(compassTalent),
      { draw: crystalRefinery[1], stage: BUILDING },
    ],
  },
};
