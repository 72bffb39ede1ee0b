/** Wide covers of places with a roof, or nearly: the commander's tent, the embassy's hall, the shop in its street. */
import { air } from '../../kit/field.js';
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { patches } from '../../kit/land.js';
import { bush, flowers, tree } from '../../kit/nature.js';
import { actor, COVER, country, litter, massif, woodland } from '../../kit/panorama.js';
import { person } from '../../kit/people.js';
import { BOLT, cutStone, scaled, SHIELD, star } from '../../kit/signs.js';
import { barrel, basket, crate, dish, flag, flasks, lamp, tent } from '../../kit/things.js';
import { lorry, soldier } from '../../kit/vehicles.js';
import { P, tone } from '../../studio/palette.js';

/**
 * Left and right as factors: multiplying an x, a turn or a roll by them mirrors a part.
 */
const SIDES = [-1, 1];

/** A long banner that hangs from a rod, its foot at y. */
function hanging(m, x, y, z, w, h, paint, sign) {
  // The rod sticks out by a tenth of the width beyond the cloth on each side. It is drawn in the
  // caller's frame, the rest in one placed at the banner's foot.
  m.beam([x - w * 0.6, y + h, z], [x + w * 0.6, y + h, z], 0.05, P.gold);
  // The cloth's sides end 0.24 above `y` and its point hangs 0.16 below. These two are fixed, not
  // scaled with `h`, so leave room under a banner.
  m.at(x, y, z, () => {
    m.plate(
      [
        [-w / 2, h],
        [w / 2, h],
        [w / 2, 0.24],
        [0, -0.16],
        [-w / 2, 0.24],
      ],
      0.06,
      paint,
      { bevel: 0.015, shade: 0.24 },
    );
    // The stripes run from 0.24 up to just under the rod, so `h` has to be more than 0.26.
    for (const side of SIDES) m.box(side * w * 0.44, 0.24, 0.03, w * 0.06, h - 0.26, 0.03, P.gold, { bevel: 0 });
    // The sign is told nothing of the banner's size; this scale fits it. A width of 1.1 gives
    // 0.396, a width of 0.8 gives 0.288.
    m.at(0, h * 0.58, 0.05, { scale: w * 0.36 }, () => sign(m));
  });
}

const starSign = (m) => m.plate(star(5, 1, 0.45), 0.16, P.gold, { bevel: 0.03 });
const shieldSign = (m) => m.plate(SHIELD, 0.16, P.gold, { bevel: 0.03 });

/* --- The commander's tent ------------------------------------------------------------------------------------------------------ */

/** The world on a table: land, snow, a road of pins, and two armies of wood. */
function mapTable(m) {
  // Width, depth and the height of the legs. Whatever lies on the table is placed from `y`, so a
  // new height carries the whole map along.
  const [w, d, y] = [4.7, 2, 0.86];
  for (const x of [-w / 2 + 0.3, w / 2 - 0.3])
    for (const z of [-d / 2 + 0.25, d / 2 - 0.25]) m.drum(x, 0, z, 0.12, y, P.darkWood, { sides: 10 });
  m.box(0, y - 0.14, 0, w, 0.2, d, P.wood, { bevel: 0.06 });
  // The sea rises 0.04 above the wood and is 0.3 narrower, which leaves a wooden rim of 0.15 left
  // and right.
  m.box(0, y + 0.02, 0, w - 0.3, 0.08, d - 0.28, '#2f86b4', { bevel: 0.03 });
  // The third number of each size is kept to 0.1 upwards, so the lumps lie flat as land.
  for (const [x, z, rx, rz, paint, seed] of [
    [-1.15, 0.05, 0.92, 0.66, '#86b055', 3],
    [0.15, 0.12, 0.8, 0.6, '#a9bc5c', 5],
    [1.4, 0.02, 0.74, 0.64, '#e4bd7c', 8],
    [0.1, -0.42, 0.9, 0.3, '#eef4fa', 4],
  ])
    m.rock(x, y + 0.06, z, [rx, 0.1, rz], paint, seed, { lumps: 2, jagged: 0.16, shade: 0.1 });
  // The first three peaks stand on the pale northern land, the last on the sandy one to the right.
  // Move a land and its peaks have to follow.
  for (const [x, z, r, h, paint] of [
    [-0.3, -0.4, 0.16, 0.34, '#a9b4c8'],
    [0.1, -0.46, 0.2, 0.44, '#b8c4d8'],
    [0.5, -0.4, 0.15, 0.3, '#a9b4c8'],
    [1.5, -0.2, 0.15, 0.26, '#c98a5a'],
  ])
    m.cone(x, y + 0.1, z, r, h, paint, { sides: 6 });
  // Pins from left to right; the fourth, with index 3, gets the gold head that marks the end of
  // the road.
  for (const [i, [x, z]] of [
    [-1.7, 0.2],
    [-1.3, 0.34],
    [-0.9, 0.2],
    [-0.5, 0.3],
  ].entries()) {
    m.drum(x, y + 0.1, z, 0.014, 0.28, P.dark, { sides: 5, bevel: 0 });
    m.ball(x, y + 0.4, z, 0.055, i === 3 ? P.gold : P.teal, { sides: 10 });
  }
  // Teal pieces have a negative x and coral ones a positive x, so the two armies face each other
  // over the map.
  for (const [x, z, paint] of [
    [-1.5, -0.2, P.teal],
    [-1.2, -0.24, P.teal],
    [1.2, 0.3, P.coral],
    [1.5, 0.34, P.coral],
    [1.74, 0.18, P.coral],
  ]) {
    m.drum(x, y + 0.12, z, 0.08, 0.14, paint, { sides: 10, top: 0.05 });
    m.ball(x, y + 0.3, z, 0.055, paint, { sides: 10 });
  }
  m.at(0.15, y + 0.34, 0.14, () => {
    m.crystal(0, 0, 0, 0.1, 0.4, P.wonder, { glow: 0.7 });
    m.ring(0, 0.16, 0, 0.34, 0.02, { ...P.wonder, glow: 0.9 });
    m.ring(0, 0.02, 0, 0.5, 0.016, { ...P.wonder, glow: 0.9 });
  });
}

/**
 * The scene is layered by depth: hills and camp from z -54 to -11.6, the canvas wall near -7.4
 * with its opening, then the table and the people in front. What should be seen outside has to fit
 * the gap between the two curtains.
 */
function commandPost(m) {
  country(m, ['#b9935f', '#a98352'], { lift: 0.1 });
  /* What one sees through the opening: the camp in the morning. */
  massif(m, 3, -54, 22, 10, { rock: '#8fa0bc', seed: 3 });
  // Turning by `x * -12` swings the tents on either side in opposite directions, 18 degrees at x
  // -1.5 and -20.4 at 1.7; the one near the middle barely turns.
  for (const [x, z, paint] of [
    [-1.5, -15, P.canvas],
    [1.7, -16, P.ivory],
    [0.2, -20, P.canvas],
  ])
    tent(m, x, 0, z, 1.9, 1.5, 1.9, paint, P.teal, x * -12);
  flag(m, 0.2, 0, -13, 2.6, P.teal, 1.7);
  for (const [i, x] of [-0.8, 0.9].entries())
    person(m, x, 0, -11.6, i ? P.ivory : P.teal, 170, { hat: 'helmet', holds: 'spear', scale: 2.1, seed: i });
  /* Canvas in long folds, tied back in the middle. */
  const cloth = '#ecd9b0';
  for (const side of SIDES) {
    // Each fold is 0.56 wide and turned 16 degrees, so it still covers about 0.54 of the step of
    // 0.5, and no daylight shows between folds. Turn, depth and tone all change with every second
    // fold.
    for (let i = 0; i < 17; i++) {
      const x = 2.1 + i * 0.5;
      m.at(side * x, 0, -7.4 + 0.1 * (i % 2), { turn: side * (i % 2 ? 16 : -16) }, () =>
        m.box(0, 0, 0, 0.56, 6.4, 0.14, tone(cloth, i % 2 ? 0.9 : 1), { bevel: 0.05, shade: 0.28 }),
      );
    }
    // A thick roll at the curtain's inner edge, just inside the first fold at 2.1; the gold ring
    // below ties it.
    m.at(side * 1.72, 0, -7.2, { roll: side * 7 }, () =>
      m.box(0, 0, 0, 0.6, 5.6, 0.3, tone(cloth, 0.84), { bevel: 0.13, shade: 0.3 }),
    );
    m.ring(side * 1.86, 1.7, -7.1, 0.36, 0.07, P.gold);
    m.drum(side * 2.5, 0, -6.9, 0.11, 6.4, P.wood, { sides: 10 });
    hanging(m, side * 4.3, 1.5, -7.05, 1.1, 2.6, P.teal, side > 0 ? shieldSign : starSign);
  }
  // The strips over the opening run from x -2.1 to 2.1. Their lower edge is 4.15 in the middle and
  // 4.78 at the ends, so the canvas seems to sag. At 0.56 wide and 0.525 apart they overlap.
  for (let i = 0; i < 9; i++) {
    const x = -2.1 + (i / 8) * 4.2;
    m.at(x, 4.15 + 0.3 * Math.abs(x), -7.2, () =>
      m.box(0, 0, 0, 0.56, 2.4, 0.16, tone(cloth, i % 2 ? 0.9 : 0.98), { bevel: 0.05 }),
    );
  }
  /* A carpet, the table, and those who decide. */
  m.box(0, 0, -3, 8.4, 0.05, 4.2, '#a8413c', { bevel: 0.01, shade: 0 });
  // Lies 0.02 higher than the carpet beneath it. On one level the two surfaces would coincide and
  // flicker.
  m.box(0, 0.02, -3, 7.9, 0.05, 3.8, '#c8584a', { bevel: 0.01, shade: 0 });
  m.at(0, 0.05, -3.1, () => mapTable(m));
  // People are picked by their place in the cast lists, so a new order there changes who stands
  // here. Three stand behind the table, whose back edge is at z -4.1, and two at its ends, turned
  // inwards.
  actor(m, HEROES[0], 0.05, -4.7, 2);
  actor(m, HEROES[1], -1.85, -4.5, 30);
  actor(m, CHAMPIONS[1], 1.85, -4.6, -34);
  actor(m, CHAMPIONS[7], -3.3, -2.7, 78);
  actor(m, PARAGONS[5], 3.35, -2.8, -76);
  /* Lamps over the table, boxes and instruments round about. */
  for (const x of [-2.3, 2.3]) {
    // Cord, cap, glass and foot of each lamp overlap a little, so the four heights belong
    // together.
    m.beam([x, 6, -4], [x, 3.75, -4], 0.02, P.rope);
    m.drum(x, 3.66, -4, 0.2, 0.08, P.iron, { sides: 10 });
    m.drum(x, 3.34, -4, 0.14, 0.34, { ...P.lamp, glow: 1 }, { sides: 12 });
    m.drum(x, 3.28, -4, 0.18, 0.07, P.iron, { sides: 10 });
  }
  // Sizes inside are multiplied by 1.9, so the crate of 0.4 comes out at 0.76. The third stands at
  // 0.4, on top of the first.
  m.at(-5.2, 0, -4.6, { scale: 1.9, turn: 10 }, () => {
    crate(m, 0, 0, 0, 0.4, 10);
    crate(m, 0.44, 0, 0.08, 0.3, -14);
    crate(m, 0.06, 0.4, 0, 0.28, 30);
    barrel(m, -0.38, 0, 0.16);
  });
  m.at(5.1, 0, -4.6, { scale: 1.8 }, () => {
    m.box(0, 0, 0, 0.9, 0.5, 0.5, P.navy, { bevel: 0.05 });
    // The screen sits at z 0.25, half the depth of the box, and so on its front face; the knobs
    // follow at 0.27.
    m.box(0, 0.16, 0.25, 0.36, 0.2, 0.04, { ...P.wonder, glow: 0.5 }, { bevel: 0.01 });
    for (const x of [-0.3, 0.3]) m.ball(x, 0.26, 0.27, 0.05, x < 0 ? P.coral : P.gold, { sides: 10 });
    dish(m, 0.1, 0.5, 0, 1.1, -20);
  });
  m.at(-6.4, 0, -2.6, { scale: 1.6 }, () => {
    for (let i = 0; i < 4; i++) m.beam([i * 0.14, 0, 0], [i * 0.14 - 0.05, 1.1, -0.24], 0.03, P.darkWood);
    // The heads use the same formula as the upper ends of the shafts above, and start 0.02 lower
    // so that they join. Change both loops together.
    for (let i = 0; i < 4; i++) m.cone(i * 0.14 - 0.05, 1.08, -0.24, 0.06, 0.24, P.silver, { sides: 5 });
  });
}

/* --- The embassy's hall ------------------------------------------------------------------------------------------------------------ */

function embassyHall(m) {
  const marble = '#f0e6d4';
  // Tiles of 1.08 at steps of 1.1 leave thin joints. For odd sums left of the middle the remainder
  // is -1, which still counts as true, so the chequered pattern runs on unbroken across x 0.
  for (let i = -9; i <= 9; i++)
    for (let k = 0; k < 11; k++)
      m.box(
        i * 1.1,
        -0.1,
        1.6 - k * 1.1,
        1.08,
        0.12,
        1.08,
        tone((i + k) % 2 ? '#d9c9ae' : '#f1e5ce', 0.97 + 0.05 * patches(i, k, 1.3)),
        {
          bevel: 0.02,
          shade: 0,
          rough: 0.35,
        },
      );
  m.box(0, 0, -9.4, 24, 7, 0.5, marble, { shade: 0.1 });
  m.box(0, 0, -9.05, 24, 0.6, 0.4, tone(marble, 0.82), { bevel: 0.05 });
  /* Three tall windows, the garden's light in them. */
  for (const x of [-6.4, -3.2, 0, 3.2, 6.4]) {
    // Zero counts as false, so just the middle window gets the greater height.
    const high = x ? 3.1 : 3.6;
    // Goes along the foot from left to right, then over the half circle back to the left, so the
    // outline never crosses itself. For w 0.98 and h 3.1 the crown is at 4.08.
    const arch = (w, h) => [
      [-w, 0],
      [w, 0],
      ...Array.from({ length: 11 }, (_, i) => [Math.cos((i / 10) * Math.PI) * w, h + Math.sin((i / 10) * Math.PI) * w]),
    ];
    m.at(x, 0.9, -9.1, () => {
      m.plate(arch(0.98, high), 0.3, P.gold, { bevel: 0.05 });
      // The pane is smaller than the gold plate but thicker, 0.36 against 0.3; otherwise it would
      // vanish inside the frame.
      m.plate(arch(0.84, high), 0.36, { colour: '#7fc4e0', glow: 0.16, rough: 0.2 }, { bevel: 0.02 });
      for (const side of [-0.3, 0.3]) m.box(side, 0, 0.18, 0.07, high + 0.7, 0.06, P.white, { bevel: 0.01 });
      // Bars at 0.8, 1.66, 2.52 and 3.38. The limit admits these four in the low windows as well
      // as in the high one.
      for (let y = 0.8; y < high + 0.3; y += 0.86) m.box(0, y, 0.18, 1.66, 0.07, 0.06, P.white, { bevel: 0.01 });
    });
  }
  /* Columns with the colours of both sides between them. */
  for (const x of [-8, -4.8, -1.62, 1.62, 4.8, 8]) {
    m.box(x, 0, -7.9, 0.86, 0.34, 0.86, tone(marble, 0.88), { bevel: 0.05 });
    m.drum(x, 0.3, -7.9, 0.31, 5.4, marble, { sides: 18, top: 0.27, shade: 0.16 });
    // Seven strips from -75 to 75 degrees cover the front of the column only, as its back faces
    // the wall. They are straight while the shaft narrows from 0.31 to 0.27, so they stand out
    // more towards the top.
    for (let i = 0; i < 7; i++)
      m.at(x, 0.4, -7.9, { turn: -75 + i * 25 }, () =>
        m.box(0, 0, 0.295, 0.035, 5.1, 0.03, tone(marble, 0.84), { bevel: 0 }),
      );
    m.drum(x, 0.36, -7.9, 0.37, 0.14, P.gold, { sides: 18 });
  }
  // The banners hang at the x of the four inner columns, a little in front of them. Colour goes by
  // side, but the signs swap between inner and outer, so each side shows both.
  for (const side of SIDES) {
    hanging(m, side * 1.62, 2.5, -7.45, 0.8, 2.3, side < 0 ? P.teal : P.coral, side < 0 ? shieldSign : starSign);
    hanging(m, side * 4.8, 2.5, -7.45, 0.8, 2.3, side < 0 ? P.teal : P.coral, side < 0 ? starSign : shieldSign);
  }
  m.box(0, 0, -3.2, 2.4, 0.04, 10, P.gold, { bevel: 0, shade: 0 });
  // The blue runner is narrower by 0.12 on each side and its top is higher than the gold, which
  // leaves a gold border.
  m.box(0, 0.01, -3.2, 2.16, 0.045, 10, '#2f6f9c', { bevel: 0, shade: 0 });
  /* The treaty between two who shake hands. */
  m.at(0, 0.04, -4.7, () => {
    m.drum(0, 0, 0, 0.5, 0.16, P.gold, { sides: 20 });
    m.drum(0, 0.1, 0, 0.18, 0.8, P.darkWood, { sides: 14 });
    m.drum(0, 0.86, 0, 1.06, 0.14, P.wood, { sides: 32 });
    m.drum(0, 0.98, 0, 0.98, 0.04, P.navy, { sides: 32 });
    // Sheet, lines and seal share one tilted frame. The lines start at 0.03, the thickness of the
    // sheet, and so lie right on its surface.
    m.at(-0.1, 1.03, 0.1, { turn: 12, pitch: 12 }, () => {
      m.box(0, 0, 0, 0.7, 0.03, 0.5, '#fdf3dc', { bevel: 0.01 });
      for (let i = 0; i < 4; i++)
        m.box(-0.05, 0.03, -0.15 + i * 0.09, 0.44, 0.01, 0.03, '#8a7a90', { bevel: 0, shade: 0 });
      m.drum(0.24, 0.02, 0.16, 0.06, 0.03, P.coral, { sides: 12 });
    });
    m.drum(0.6, 1.02, -0.1, 0.08, 0.14, P.dark, { sides: 12 });
    // The quill starts at 1.1, inside the inkwell that reaches from 1.02 to 1.16.
    m.beam([0.6, 1.1, -0.1], [0.76, 1.56, -0.2], 0.03, P.white, { end: 0.05 });
  });
  actor(m, HEROES[0], -1.3, -3.3, 68, { peaceful: true });
  actor(m, PARAGONS[10], 1.3, -3.3, -68, { peaceful: true });
  actor(m, HEROES[2], -2.8, -4.4, 58, { peaceful: true });
  actor(m, CHAMPIONS[0], 2.9, -4.4, -58, { peaceful: true });
  // The index takes one skin tone from the palette for each guard; the sign of x decides the coat
  // and which way they look.
  for (const [i, [x, z]] of [
    [-4.1, -5],
    [-5, -4.2],
    [4.2, -5],
    [5.1, -4.2],
  ].entries())
    soldier(m, x, 0, z, 1, x < 0 ? 62 : -62, {
      scale: 1.16,
      skin: P.skin[i],
      coat: x < 0 ? P.teal : P.coral,
      armed: false,
    });
  for (const x of [-6.3, 6.3])
    m.at(x, 0, -4.9, () => {
      m.drum(0, 0, 0, 0.36, 0.6, P.navy, { sides: 16, top: 0.46 });
      m.ring(0, 0.56, 0, 0.46, 0.05, P.gold);
      // Rooted at 0.45, below the pot's rim at 0.6, so the foot of the trunk is hidden.
      tree(m, 0, 0.45, 0, 1.7, P.leaf, 3);
    });
}

/* --- The shop ------------------------------------------------------------------------------------------------------------------------ */

/** A shelf full of one kind of thing. */
function shelf(m, x, y, z, w, count, draw) {
  m.box(x, y - 0.08, z, w, 0.09, 0.5, P.wood, { bevel: 0.02 });
  // Things stand in the middle of equal shares of the board, less a margin of 0.05 at each end.
  // Width 2.3 and five things give -0.88, -0.44, 0, 0.44, 0.88. A count of 0 leaves an empty
  // board. `draw` works from the thing's own spot and gets just its index.
  for (let i = 0; i < count; i++) m.at(x + ((i + 0.5) / count - 0.5) * (w - 0.1), y, z, () => draw(i));
}

/**
 * Box, lid, ribbon and bow are all parts of `size`. The ribbon is slightly higher and deeper than
 * the lid, so it shows over it instead of being buried.
 */
function gift(m, paint, ribbon, size = 0.34) {
  m.box(0, 0, 0, size, size * 0.8, size, paint, { bevel: 0.03 });
  m.box(0, size * 0.62, 0, size * 1.1, size * 0.24, size * 1.1, tone(paint, 1.12), { bevel: 0.03 });
  m.box(0, 0, 0, size * 0.2, size * 0.9, size * 1.14, ribbon, { bevel: 0.01 });
  for (const side of SIDES)
    m.ball(side * size * 0.2, size * 0.98, 0, [size * 0.2, size * 0.13, size * 0.1], ribbon, { sides: 10 });
}

/**
 * The shop is built in a frame of its own at z -5.2, and its parts are measured from there.
 * Customers, lorry and lamps use the coordinates of the street, so moving the shop does not take
 * them along.
 */
function store(m) {
  country(m, ['#7fa255', '#6b9048'], { way: '#dcc6a0', path: () => 0, wide: 9, lift: 0.3, calm: -10 });
  massif(m, -22, -56, 26, 12, { rock: '#9aa6bc', seed: 6 });
  massif(m, 24, -58, 26, 13, { rock: '#9aa6bc', seed: 9 });
  woodland(m, { near: -9, clear: () => 6.4, count: 60, size: 1.8 });
  m.at(0, 0, -5.2, () => {
    const wall = '#f3e2bf';
    m.box(0, 0, -0.4, 8.6, 3.5, 2, wall, { bevel: 0.05 });
    m.box(0, 0, -0.36, 8.7, 0.5, 2, P.stone, { bevel: 0.05 });
    // The posts mark off the bays: -2.85 lies midway between -4.2 and -1.5, and the gap of 2.48
    // holds a back panel of 2.4.
    for (const x of [-4.2, -1.5, 1.5, 4.2]) m.box(x, 0, 0.58, 0.22, 3.5, 0.2, P.darkWood, { bevel: 0.04 });
    /* Three bays of goods behind the counter. */
    for (const x of [-2.85, 0, 2.85]) m.box(x, 1, 0.6, 2.4, 1.7, 0.12, '#6a4330', { bevel: 0.02 });
    // The count has to match the list of colours, since the index looks up the paint; the gifts on
    // the other side work the same way.
    shelf(m, -2.85, 1.95, 0.86, 2.3, 5, (i) =>
      m.crystal(0, 0, 0, 0.14, 0.5, [P.wonder, '#b77aff', '#ff86b0', '#7fd46a', P.wonder][i], { glow: 0.35 }),
    );
    m.at(-2.85, 1.02, 0.9, { scale: 1.5 }, () =>
      m.at(0, -0.33, 0, () => flasks(m, 0, 0, 0, ['#ff6a5a', '#5ab4ff', '#ffd04a', '#8ae07a', '#c08aff'])),
    );
    shelf(m, 2.85, 1.95, 0.86, 2.3, 4, (i) =>
      gift(m, [P.coral, P.teal, P.violet, P.orange][i], i % 2 ? P.white : P.gold, 0.42),
    );
    shelf(m, 2.85, 1.06, 0.86, 2.3, 4, (i) => {
      // Even places get a bolt, odd ones a shield: silver at 1, teal at 3.
      m.at(0, 0.34, 0.1, { scale: 0.34 }, () =>
        i % 2
          ? m.plate(SHIELD, 0.3, i > 1 ? P.teal : P.silver, { bevel: 0.1 })
          : m.plate(scaled(BOLT, 1), 0.3, P.gold, { bevel: 0.1 }),
      );
    });
    /* Counter, awning, sign. */
    m.box(0, 0, 1.5, 7.6, 0.86, 0.7, P.wood, { bevel: 0.06 });
    // The top of the counter is at 0.96, the height at which the goods further down are placed.
    m.box(0, 0.84, 1.5, 7.9, 0.12, 0.9, P.plank, { bevel: 0.04 });
    // Slats from x -3.48 to 3.48, set on the counter's front. Odd negative indexes leave -1, which
    // counts as true, so the two tones alternate on the left too.
    for (let i = -6; i <= 6; i++)
      m.box(i * 0.58, 0.08, 1.87, 0.5, 0.68, 0.05, tone(P.wood, i % 2 ? 1.2 : 1.05), { bevel: 0.02 });
    m.at(0, 3.2, 0.6, { pitch: 24 }, () => {
      for (let i = 0; i < 17; i++) {
        // Seventeen strips lie edge to edge, an odd number, so both ends are teal. Each rounded
        // piece takes its strip's paint, and its radius of 0.27 is just under half the strip's
        // width.
        const paint = i % 2 ? '#fdf3e0' : P.teal;
        m.box((i - 8) * 0.55, 0, 0.85, 0.55, 0.08, 1.9, paint, { bevel: 0.02 });
        m.at((i - 8) * 0.55, 0.02, 1.8, { pitch: 66 }, () =>
          m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, -0.04, 0, 0.27, 0.08, paint, { sides: 16 })),
        );
      }
    });
    m.gable(0, 3.45, -0.4, 2.7, 1.35, 9.2, P.coral, { alongX: true });
    m.at(0, 4, 1, { scale: 0.92 }, () => {
      m.at(0, 0, 0, { pitch: 90 }, () => {
        m.drum(0, -0.1, 0, 0.92, 0.24, P.gold, { sides: 36, bevel: 0.07 });
        m.drum(0, 0.1, 0, 0.74, 0.1, P.navy, { sides: 36 });
      });
      // Drawn outside the frame that stands the discs upright, so here z points out of the sign.
      // The navy disc ends at 0.2, and 0.22 puts the star in front of it.
      m.at(0, 0, 0.22, () => cutStone(m, star(6, 0.58, 0.46), 0.3, '#a8f4f0', '#2fb8c8'));
    });
    /* On the counter. */
    m.at(-2.9, 0.96, 1.55, { scale: 1.3 }, () => basket(m, 0, 0, 0, P.coral, 0.42, 8));
    m.at(-1.9, 0.96, 1.55, { scale: 1.3 }, () => basket(m, 0, 0, 0, '#ffb83a', 0.42, -6));
    m.at(2.1, 0.96, 1.5, () => gift(m, P.violet, P.gold, 0.5));
    m.at(2.9, 0.96, 1.5, () => {
      // Discs 0.07 thick at steps of 0.075: the hairline between them lets each one be seen in the
      // stack.
      for (let i = 0; i < 5; i++) m.drum(0, i * 0.075, 0, 0.17, 0.07, P.gold, { sides: 18 });
      for (let i = 0; i < 3; i++) m.drum(0.4, i * 0.075, 0.05, 0.17, 0.07, P.gold, { sides: 18 });
    });
    // Stands in the space between the back panels, which end at 0.66, and the counter, which
    // begins at 1.15.
    actor(m, CHAMPIONS[1], 0, 0.95, 4, { scale: 0.31 });
  });
  /* Customers, and goods that found no room. */
  actor(m, HEROES[3], -3.3, -1.6, 140, { scale: 0.26 });
  // A turn of 218 here and 140 for the hero opposite, both near half a turn, make the customers
  // face the shop.
  actor(m, PARAGONS[7], 3.4, -1.7, 218, { scale: 0.26 });
  person(m, 1.5, 0, -1.5, P.coral, 200, { scale: 2.7, seed: 2 });
  person(m, 1.95, 0, -1.2, P.violet, 190, { scale: 1.9, seed: 5 });
  m.at(-5, 0, -3.4, { scale: 2 }, () => {
    crate(m, 0, 0, 0, 0.4, 12);
    crate(m, 0.05, 0.4, 0, 0.3, -18);
    barrel(m, 0.42, 0, 0.1, P.wood, 1.2);
  });
  m.at(5.1, 0, -3.2, { scale: 2 }, () => {
    barrel(m, 0, 0, 0, P.wood, 1.3);
    basket(m, -0.42, 0, 0.1, P.lightLeaf, 0.36, 12);
  });
  m.at(7.4, 0, -6.6, { turn: -38, scale: 1.05 }, () => lorry(m, { cab: P.orange }));
  for (const side of SIDES) {
    lamp(m, side * 5.9, 0, -2.2, 2.3);
    m.at(side * 4.3, 0, -1.2, { scale: 1.9 }, () => flowers(m, 0, 0, 0, 0.7));
    bush(m, side * 6.6, 0, -3.6, 0.5, P.leaf, 4);
  }
  litter(m, { blade: null, stone: '#d0b890', count: 40 });
}

/**
 * Settings given in `stage` win over those of `COVER`, as they are spread last. The result is a
 * new object, so one cover cannot change the settings of another.
 */
const cover = (draw, retouch, stage = {}) => ({
  cell: [1280, 540],
  stage: { ...COVER, ...stage },
  quality: 0.77,
  cells: [{ draw, retouch }],
});

/**
 * Made once and used by all three covers, so a change to the colours or clouds shows in each.
 */
const MORNING = air(
  [
    [0, '#5aa8de'],
    [0.38, '#f4f0d8'],
  ],
  {
    clouds: [
      [0.2, 0.2, 0.16],
      [0.82, 0.16, 0.2],
    ],
  },
);

export const sheets = {
  'command-post': cover(commandPost, MORNING, { sunFrom: [-0.7, 1, 1], night: 0.4 }),
  embassy: cover(embassyHall, MORNING, { sunFrom: [-0.7, 1, 1] }),
  store: cover(store, MORNING, { sunFrom: [-0.8, 1, 0.9] }),
};
