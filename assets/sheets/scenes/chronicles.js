/** The war's six chapters: one picture for each week's story. */
import { onyxScarab } from '../../kit/beasts.js';
import { cottage, goldenDome } from '../../kit/building.js';
import { air } from '../../kit/field.js';
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { blend, patches, rise } from '../../kit/land.js';
import { actor, country, litter, massif, SCENE, winding, woodland } from '../../kit/panorama.js';
import { person } from '../../kit/people.js';
import { barrel, crate, flag, flasks, lamp } from '../../kit/things.js';
import { laboratory } from '../../kit/town/laboratory.js';
import { radar } from '../../kit/town/radar.js';
import { lorry, soldier, tank } from '../../kit/vehicles.js';
import { cluster, rift, ROSE_GLOW } from '../../kit/wonders.js';
import { linear, P } from '../../studio/palette.js';

/**
 * Mirror factors. Multiplied into an x offset or a roll, they let one loop body build the left and
 * the right half of a thing.
 */
const SIDES = [-1, 1];
/** Town models show their corner to the town's camera; this turns it towards us. */
const FRONT = -45;

/** Ground that the Varrow have touched: violet where `where(x, z)` is 1. */
const touched = (where, colour = '#6a4a98') => {
  // Converted once, outside the returned function, so that the blending for each ground point
  // doesn't repeat it.
  const violet = linear(colour);
  // The patches are added before the 0.3 to 0.7 threshold, which makes the border ragged instead
  // of following `where` exactly. With no patch, a `where` of 0.5 lies midway through the change
  // and 0.2 lies below it. `where` may run far below 0 or above 1, since only its place around
  // these two limits counts. The factor 0.8 lets some of the soil's own colour through.
  return (x, z, soil) => blend(soil, violet, 0.8 * rise(0.3, 0.7, where(x, z) + 0.35 * patches(x, z, 1.7)));
};

/** Week 1: a light in the sky that nobody has seen before. */
function firstSignal(m) {
  country(m, ['#5f7f78', '#4a685f'], { way: '#9a9484', path: winding(1.2, 1.2), wide: 0.7, lift: 0.6 });
  massif(m, -24, -50, 26, 13, { rock: '#4f5f94', foot: '#4f6a78', seed: 3 });
  massif(m, 24, -52, 27, 12, { rock: '#4f5f94', foot: '#4f6a78', seed: 7 });
  woodland(m, { near: -8, clear: () => 6.5, count: 60, size: 1.9 });
  // FRONT + 12 is -33 degrees, so the model stands slightly off square to the viewer. The
  // laboratory of week 3 uses the same angle.
  m.at(-3.7, 0, -4.6, { turn: FRONT + 12, scale: 1.15 }, () => radar[1](m));
  // The index turns each house 6 degrees further, from -30 to -54, and walks through the three
  // roof colours, so the fourth house is coral again.
  for (const [i, [x, z]] of [
    [2.7, -8.2],
    [4.6, -9.4],
    [6.6, -8.4],
    [3.6, -11.4],
    [6, -12.4],
  ].entries())
    cottage(m, x, 0, z, -30 - i * 6, [P.coral, P.teal, P.orange][i % 3], { scale: 1.5 });
  rift(m, 2.2, 6.2, -24, 2.7, { seed: 2 });
  for (const [who, x, z, turn] of [
    [HEROES[0], -0.7, -1.5, 166],
    [CHAMPIONS[2], 0.8, -1.3, 186],
    [PARAGONS[7], 2.2, -1.7, 200],
  ])
    actor(m, who, x, z, turn, { scale: 0.3 });
  lamp(m, -1.9, 0, -2.2, 1.6);
  litter(m, { blade: '#6f9a78' });
}

/** Week 2: whole villages on the road, the violet behind them. */
function longRoad(m) {
  // The one source for the road's x at a given z. The ground, the lorries and the litter all read
  // it, so a new bend moves the three together. The people and heroes have fixed places and would
  // have to be moved by hand.
  const path = winding(2.4, 0.4);
  // The tint is a product, so both parts must be high: z going from -6 back to -20, and x going
  // from 6 over to -6. The violet therefore gathers at the far left, where the crystal clusters
  // stand.
  country(m, ['#a89a58', '#8f8a4c'], {
    way: '#d8b48a',
    path,
    wide: 1.1,
    lift: 0.5,
    tint: touched((x, z) => rise(-6, -20, z) * rise(6, -6, x)),
  });
  massif(m, -24, -50, 26, 13, { rock: '#8a6a9c', snow: '#f4d8d4', foot: '#7a5a8c', seed: 5 });
  massif(m, 24, -52, 27, 14, { rock: '#a08a9c', snow: '#f8e0d0', foot: '#a08a5c', seed: 2 });
  woodland(m, { near: -6, clear: (z) => 5.4 - z * 0.04, count: 50, size: 1.9 });
  for (const [i, [x, z, size]] of [
    [-6.4, -10, 1.5],
    [-8.6, -13, 1.9],
    [-4.4, -15, 1.4],
    [-10, -18, 2.2],
    [-6, -20, 1.8],
  ].entries())
    cluster(m, x, 0, z, size, ROSE_GLOW, i + 2);
  // Places one lorry by its z alone; position and heading both come from `path`.
  const drive = (z, look) => {
    // The two samples lie exactly one unit of z apart, so their difference is already the slope of
    // the road and needs no division. If the road shifts 0.5 in x over that unit, the heading is
    // atan(0.5), about 26.6 degrees. A turn of 0 looks along growing z, towards the viewer.
    const turn = (Math.atan(path(z + 0.5) - path(z - 0.5)) * 180) / Math.PI;
    m.at(path(z) - 0.3, 0.02, z, { turn, scale: 0.92 }, () => lorry(m, look));
  };
  drive(-3.6, { cab: P.teal });
  drive(-8.6, { cab: P.orange });
  drive(-13.6, { cab: P.coral });
  // Scales of 2.1 and 2.2 among the 3s give two smaller figures. The colour list is read by index
  // without wrapping, so it needs an entry for each row here.
  for (const [i, [x, z, scale]] of [
    [2, -2.2, 3],
    [2.7, -1.8, 2.1],
    [3.3, -2.6, 3],
    [2.4, -4.6, 3],
    [3.2, -5.4, 2.2],
    [3.9, -5, 3],
  ].entries())
    person(m, x, 0, z, [P.coral, P.ivory, P.violet, P.orange, P.teal, '#8a6a4c'][i], -8 + i * 5, {
      scale,
      hat: i % 2 ? 'hair' : 'straw',
      seed: i,
    });
  actor(m, HEROES[2], -2.2, -1.2, 36, { scale: 0.31 });
  actor(m, PARAGONS[8], -3.6, -2, 150, { scale: 0.31 });
  // The margin of 1.6 is wider than the road's `wide` of 1.1, which leaves the verge free of
  // litter as well.
  litter(m, { blade: '#a8a454', free: (x, z) => Math.abs(x - path(z)) > 1.6 });
}

/** Week 3: a piece of it under glass, and those who want to understand. */
function underGlass(m) {
  country(m, ['#7fa255', '#6b9048'], { way: '#dccdb0', path: () => 0, wide: 6, lift: 0.3, calm: -10 });
  massif(m, -24, -52, 26, 12, { rock: '#9aa8c4', seed: 6 });
  massif(m, 24, -52, 27, 13, { rock: '#9aa8c4', seed: 4 });
  woodland(m, { near: -10, clear: () => 4, count: 60, size: 1.9 });
  m.at(-4, 0, -7, { turn: FRONT + 12, scale: 1.35 }, () => laboratory[2](m));
  // The whole exhibit is built around its own origin, so plinth, crystal and glass move as one
  // when these three numbers change.
  m.at(0.9, 0, -4.4, () => {
    m.drum(0, 0, 0, 1.9, 0.4, P.navy, { sides: 32 });
    // Starts at 0.36, inside the navy drum that ends at 0.4, so no gap shows between them. Its top
    // is at 0.46; ring, crystal and dome all begin slightly below that and look set into the
    // plinth.
    m.drum(0, 0.36, 0, 1.7, 0.1, '#e8e4da', { sides: 32 });
    m.ring(0, 0.42, 0, 1.72, 0.08, P.gold, { sides: 50 });
    cluster(m, 0, 0.4, 0, 1.05, ROSE_GLOW, 4);
    m.dome(0, 0.42, 0, 1.62, 2.9, { colour: '#c8f0fa', rough: 0.08, glass: true, opacity: 0.3 }, { sides: 36 });
    // Each rib is a half ring that comes down on both sides, so three of them, 60 degrees apart,
    // make six ribs. The vertical scale 2.9 / 1.62 repeats the dome's height over its radius: 1.63
    // becomes about 2.92, just outside the glass at 2.9. A new dome size has to be entered here
    // too.
    for (let i = 0; i < 3; i++)
      m.at(0, 0.42, 0, { turn: i * 60, scale: [1, 2.9 / 1.62, 1] }, () =>
        m.ring(0, 0, 0, 1.63, 0.04, P.gold, { upright: true, arc: 180, sides: 50 }),
      );
    // The glass ends at 0.42 + 2.9 = 3.32. The knob reaches from 3.24 to 3.56 and so covers the
    // point where the ribs cross.
    m.ball(0, 3.4, 0, 0.16, P.gold);
    for (const x of [-1.5, 1.5]) m.beam([x, 0.2, 0.9], [x * 1.7, 0.05, 2], 0.07, P.dark);
  });
  actor(m, PARAGONS[6], -1.6, -2.6, 70, { scale: 0.31 });
  actor(m, CHAMPIONS[10], 3.4, -2.8, -66, { scale: 0.31 });
  actor(m, HEROES[3], 2.5, -1.3, 214, { scale: 0.3 });
  m.at(-3.2, 0, -1.7, { scale: 2.3 }, () => flasks(m, 0, 0, 0, ['#7ae6f0', '#c89aff', '#ffd45a', '#8af0a0'], 8));
  m.at(5.2, 0, -3, { scale: 1.9 }, () => {
    crate(m, 0, 0, 0, 0.4, 10, P.ivory);
    barrel(m, 0.4, 0, 0.1, P.violet);
  });
  for (const x of [-5.4, 6]) lamp(m, x, 0, -2.8, 1.9);
  litter(m, { blade: null, stone: '#d8c8ac', count: 50 });
}

/** Week 4: the gate opens, and another world marches through. */
function otherWorld(m) {
  // The violet is strongest at x 0.6, z -13 and its value reaches 0 on an ellipse: 7 units away in
  // x, but 10 in z, because z counts only 0.7. Without patches the colour starts where the value
  // is 0.3, which is 4.9 units to the side.
  country(m, ['#9a8a5c', '#7f7a4c'], {
    way: '#c8a47a',
    // 0.6 is the axis of this picture. The tint's centre, the rift, the pillars and the marching
    // block repeat it as a plain number, so they have to be moved together.
    path: () => 0.6,
    wide: 1.4,
    lift: 0.4,
    tint: touched((x, z) => 1 - Math.hypot(x - 0.6, (z + 13) * 0.7) / 7, '#7a4fa8'),
  });
  massif(m, -25, -50, 26, 13, { rock: '#7a6a98', snow: '#e8d0e4', foot: '#6f6480', seed: 8 });
  massif(m, 26, -52, 27, 14, { rock: '#7a6a98', snow: '#e8d0e4', foot: '#6f6480', seed: 5 });
  rift(m, 0.6, 2.9, -14, 3.1, { seed: 6 });
  for (const side of SIDES) {
    m.box(0.6 + side * 3.5, 0, -14, 1.1, 3.4, 1.1, '#8f7fa8', { bevel: 0.1 });
    m.crystal(0.6 + side * 3.5, 3.4, -14, 0.4, 1.5, ROSE_GLOW);
  }
  // Subtracting 1.5 centres the four files on the axis, from 1.425 left of it to 1.425 right. The
  // ranks stand from z -7.4 back to -11.6, in front of the rift at -14. Flipping the stride by row
  // + i gives neighbours opposite steps.
  for (let row = 0; row < 4; row++)
    for (let i = 0; i < 4; i++)
      soldier(m, 0.6 + (i - 1.5) * 0.95, 0, -7.4 - row * 1.4, 0, 0, {
        scale: 1.15,
        stride: (row + i) % 2 ? 0.09 : -0.09,
        coat: '#b8403c',
        helmet: '#8a2f3a',
        skin: P.skin[(row + i) % 4],
      });
  flag(m, -1.7, 0, -7.2, 3, P.coral, 2);
  flag(m, 2.9, 0, -7.2, 3, P.coral, 2);
  m.at(4.6, 0, -9, { turn: -12, scale: 0.95 }, () => tank(m, 0, { body: '#b8403c', trim: '#7a2f3a', mark: P.gold }));
  m.at(-3.6, 0, -9, { turn: 12, scale: 0.95 }, () => tank(m, 0, { body: '#b8403c', trim: '#7a2f3a', mark: P.gold }));
  actor(m, HEROES[0], -2.5, -1.5, 156, { scale: 0.31 });
  actor(m, HEROES[5], 3.5, -1.5, 204, { scale: 0.31 });
  // Turns below 180 on the left and above it on the right angle both pairs inwards, against the
  // ranks that come on with a turn of 0.
  for (const [x, turn] of [
    [-4.8, 152],
    [-3.9, 154],
    [5.2, 206],
    [6.1, 208],
  ])
    soldier(m, x, 0, -2, 1, turn, { scale: 1.15 });
  litter(m, { blade: '#8f8f50' });
}

/** Week 5: what spun the threads. */
function weaver(m) {
  country(m, ['#5a4f88', '#483f72'], { way: '#8a7cac', path: () => 0, wide: 1.8, lift: 0.9, calm: -7 });
  // These ranges stand at z -34, while those of the other weeks lie at -50 or beyond, so the
  // valley closes in behind the webs.
  massif(m, -20, -34, 19, 16, { rock: '#4f4480', snow: null, foot: '#483f72', seed: 5 });
  massif(m, 20, -34, 19, 16, { rock: '#4f4480', snow: null, foot: '#483f72', seed: 3 });
  const thread = { colour: '#e4dcff', rough: 0.4, glow: 0.3 };
  // Each row is a web: centre, radius and turn. The side webs are turned 30 degrees inwards. The
  // lowest spokes run below y 0 (the large one to 4.4 - 6.21 = -1.81), so the webs seem fixed in
  // the ground.
  for (const [cx, cy, cz, r, turn] of [
    [0, 4.4, -14, 5.4, 0],
    [-6.4, 2.4, -9, 2.7, 30],
    [6.4, 2.4, -9, 2.7, -30],
  ])
    m.at(cx, cy, cz, { turn }, () => {
      for (let i = 0; i < 12; i++) {
        // The angles of this spoke and the next, 30 degrees apart. For i = 11 the second one is a
        // full circle, the same direction as 0, which closes the rings without a special case.
        const [a, b] = [i, i + 1].map((k) => (k / 12) * Math.PI * 2);
        m.beam([0, 0, 0], [Math.cos(a) * r * 1.15, Math.sin(a) * r * 1.15, 0], 0.025, thread, { sides: 5 });
        for (let k = 1; k < 7; k++) {
          // The rings are straight chords from spoke to spoke. In the large web they run from 0.84
          // to 5.06, while the spokes reach 6.21 and stick out beyond the last ring. Each web
          // costs 12 spokes and 72 chords.
          const q = (r * k) / 6.4;
          m.beam([Math.cos(a) * q, Math.sin(a) * q, 0], [Math.cos(b) * q, Math.sin(b) * q, 0], 0.018, thread, {
            sides: 5,
          });
        }
      }
    });
  m.at(0.6, 0, -8, { turn: 8, scale: 1.65 }, () => onyxScarab(m));
  // The clusters start at y -0.1 so that their feet are sunk into uneven ground. The `undefined`
  // for odd rows only holds the colour's place, so that the seed stays the last argument.
  for (const [i, [x, z, size]] of [
    [-5, -3, 1],
    [5.4, -3.2, 1.1],
    [-7, -5.4, 1.5],
    [7.4, -5.6, 1.5],
  ].entries())
    cluster(m, x, -0.1, z, size, i % 2 ? undefined : ROSE_GLOW, i + 3);
  actor(m, CHAMPIONS[0], -3.7, -1.4, 150, { scale: 0.31 });
  actor(m, PARAGONS[4], -2.2, -0.9, 158, { scale: 0.3 });
  actor(m, CHAMPIONS[7], 3.6, -1.2, 208, { scale: 0.31 });
  litter(m, { blade: null, stone: '#7a70a8' });
}

/** Week 6: the first morning after. */
function newMorning(m) {
  country(m, ['#8aa85a', '#6f9449'], { way: '#ead2a0', path: winding(2.2, -0.4), wide: 0.9, lift: 0.5 });
  massif(m, -25, -56, 27, 12, { rock: '#a89ab8', snow: '#fff0dc', seed: 3 });
  massif(m, 25, -58, 27, 14, { rock: '#a89ab8', snow: '#fff0dc', seed: 6 });
  woodland(m, { near: -14, clear: () => 9, count: 50, size: 2 });
  /* The town still stands. */
  m.at(2.6, 0, -15, { scale: 1.25 }, () => {
    for (let i = 0; i < 13; i++) {
      const [x, z] = [-5 + i * 0.86, 1.2 - (i % 3) * 1.5];
      // Leaves the middle free for the domed hall, whose radius is 1.3. It drops i = 5, 6 and 7 (x
      // -0.7, 0.16 and 1.02), and ten cottages remain.
      if (Math.abs(x) > 1.4)
        cottage(m, x, 0, z, -30 - i * 5, [P.coral, P.teal, P.orange, '#c8743c'][i % 4], { scale: 1.2 });
    }
    m.drum(0, 0, -1, 1.3, 2.3, P.cream, { sides: 24 });
    goldenDome(m, 0, 2.3, -1, 1.3, 1.2, P.teal);
    // The towers stand at both sides of the hall. Each dome starts at y 3, the height of its drum,
    // and is a little wider than it, 0.42 against 0.4; a new tower height must be changed in both
    // calls.
    for (const x of [-1.7, 1.7]) {
      m.drum(x, 0, -0.6, 0.4, 3, P.cream, { sides: 14 });
      goldenDome(m, x, 3, -0.6, 0.42, 0.5, P.coral, { ribs: 0 });
    }
  });
  const line = [
    [HEROES[1], -3.7, -1.9, 160],
    [HEROES[2], -2.4, -1.5, 168],
    [HEROES[0], -1, -1.2, 174],
    [CHAMPIONS[1], 0.3, -1.5, 182],
    [HEROES[5], 1.7, -1.9, 190],
  ];
  for (const [who, x, z, turn] of line) actor(m, who, x, z, turn, { scale: 0.3 });
  flag(m, -4.7, 0, -2.2, 3, P.teal, 2.2);
  /* Birds are back. */
  for (let i = 0; i < 9; i++)
    m.at(1 + i * 0.62, 4.1 + 0.5 * Math.sin(i * 1.7), -9 - (i % 3), { turn: 20, scale: 0.9 }, () => {
      // A wing is 0.34 long and its centre is 0.17 out, so its inner end lies on the bird's axis.
      // The opposite rolls then bend the two wings there into a V.
      for (const side of SIDES)
        m.at(0, 0, 0, { roll: side * 24 }, () => m.box(side * 0.17, 0, 0, 0.34, 0.03, 0.12, P.white, { bevel: 0.01 }));
    });
  for (const [i, [x, z]] of [
    [3.6, -3.2],
    [4.4, -2.6],
    [5.3, -3.4],
  ].entries())
    person(m, x, 0, z, [P.coral, P.violet, P.orange][i], 170, { scale: i === 1 ? 2.2 : 3, seed: i });
  litter(m, { blade: '#9ac050' });
}

/**
 * Bundles one picture. `draw` is handed over uncalled, while the sky from `air` is already built
 * when the module loads. Week 3 gives no stage and gets an empty one.
 */
const view = (draw, retouch, stage = {}) => ({ draw, retouch, stage });
/**
 * Week 5 spreads this and replaces some fields. A spread is shallow, so a replaced `haze` has to
 * bring its own colour, from and to.
 */
const NIGHT = {
  sun: '#b8ccff',
  sunStrength: 2.3,
  skyTop: '#7f96e8',
  skyHorizon: '#a8b0f0',
  haze: { colour: '#5f5fa8', from: 18, to: 90 },
  night: 0.8,
  glow: 0.85,
};
const EVENING = {
  sun: '#ffbe8c',
  skyTop: '#9a94d8',
  skyHorizon: '#ffc0a0',
  haze: { colour: '#eab094', from: 16, to: 90 },
  glow: 0.8,
};

/**
 * Two columns by three rows need exactly the six cells below, kept in the order of the weeks. The
 * cells are evaluated on loading, so `view`, NIGHT and EVENING must be defined above. Each sky
 * ends its gradient at 0.36.
 */
export const sheets = {
  chronicles: {
    columns: 2,
    rows: 3,
    cell: [640, 360],
    stage: SCENE,
    quality: 0.77,
    cells: [
      view(
        firstSignal,
        air(
          [
            [0, '#10184a'],
            [0.36, '#6a6ac0'],
          ],
          { stars: 170 },
        ),
        NIGHT,
      ),
      view(
        longRoad,
        air(
          [
            [0, '#4a4490'],
            [0.2, '#c0708a'],
            [0.36, '#ffc088'],
          ],
          { sun: [0.76, 0.28, 0.035, '#ffecb0'], wisps: '#ffd0b0' },
        ),
        EVENING,
      ),
      view(
        underGlass,
        air(
          [
            [0, '#4a9ee0'],
            [0.36, '#eaf6f0'],
          ],
          {
            clouds: [
              [0.74, 0.24, 0.24],
              [0.3, 0.18, 0.18],
            ],
          },
        ),
      ),
      view(
        otherWorld,
        air(
          [
            [0, '#2f2a6c'],
            [0.36, '#d88aa8'],
          ],
          { stars: 60, wisps: '#d8a0d0' },
        ),
        { ...EVENING, haze: { colour: '#b888b0', from: 18, to: 90 }, skyTop: '#a08ae0', night: 0.4 },
      ),
      view(
        weaver,
        air(
          [
            [0, '#1c1648'],
            [0.36, '#8a5ab8'],
          ],
          { stars: 90 },
        ),
        { ...NIGHT, sun: '#d8c8ff', sunStrength: 2.7, haze: { colour: '#5f4a98', from: 16, to: 70 } },
      ),
      view(
        newMorning,
        air(
          [
            [0, '#4f90d8'],
            [0.36, '#ffe8b4'],
          ],
          { sun: [0.3, 0.27, 0.045, '#fff8d0'], clouds: [[0.8, 0.2, 0.24]] },
        ),
        { haze: { colour: '#ffe4bc', from: 18, to: 90 } },
      ),
    ],
  },
};
