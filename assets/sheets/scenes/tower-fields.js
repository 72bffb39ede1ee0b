/** Where the houses of the receive their guests: ten fields, each told by those who hold it. The floor belongs to the fighters. */
import { ARENA, arenaFloor, column, fireBowl, pennants } from '../../kit/arena.js';
import { walls } from '../../kit/building.js';
import { air, hills, peaks } from '../../kit/field.js';
import { banner, curtain, drumTower, guards, smoke } from '../../kit/fortress.js';
import { woodPine, woodTree } from '../../kit/land.js';
import { bush, palm } from '../../kit/nature.js';
import { person } from '../../kit/people.js';
import {
  barrel,
  basket,
  campfire,
  cog,
  crate,
  dish,
  fence,
  flag,
  lamp,
  logs,
  sandbags,
  tent,
} from '../../kit/things.js';
import { jet, lorry, tank } from '../../kit/vehicles.js';
import { cloud } from '../../kit/vista.js';
import { cluster, ROSE_GLOW } from '../../kit/wonders.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/**
 * Runs the callback for -1 and then for 1. Callers multiply x by that sign to mirror a prop across
 * the middle, and often add it to a seed, so that 4 + s becomes 3 on one side and 5 on the other
 * and the pair is not identical.
 */
const both = (draw) => {
  draw(-1);
  draw(1);
};

/**
 * Plants one tree every 0.42 from x until x2 is reached, so -7 to 7 gives 34 trees, and an x2 at
 * or below x gives none. The step (i * 7) % 4 runs 0, 3, 2, 1 and sets trees back by up to 0.66,
 * which breaks the straight row without any random draw. Sizes cycle from 0.85 to 1.15 of the
 * given size.
 */
function grove(m, x, x2, z, size, kinds = [woodPine, woodTree, woodPine]) {
  for (let i = 0; i * 0.42 < x2 - x; i++)
    kinds[i % kinds.length](m, x + i * 0.42, 0, z - ((i * 7) % 4) * 0.22, size * (0.85 + 0.1 * (i % 4)), i);
}

/**
 * Four scenes pass this same list to peaks and differ only in colour, snow and seed, so a change
 * here moves the skyline in all four.
 */
const RANGE = [
  [-6.4, 2.4, 1.6],
  [-3, 2, 1.1],
  [0.4, 2.4, 1.7],
  [3.6, 2, 1.2],
  [6.6, 2.4, 1.6],
];
/**
 * Shared by the first line and the sparks field; the market and the mill pass hill lists of their
 * own.
 */
const FAR_HILLS = [
  [-4.4, -4.6, 3, 0.95],
  [0.6, -5, 3, 1.1],
  [5, -4.6, 3, 0.9],
];

/** First line: a redoubt of earth and sandbags, with its hospital tent close by. */
function firstLine(m) {
  arenaFloor(m, ['#a3875c', '#937850'], { mark: '#d9c191', beyond: '#8a9f54', rim: '#7a6240' });
  peaks(m, '#9aabc0', RANGE, { snow: '#fff4e2', z: -5, seed: 2 });
  hills(m, '#91a862', FAR_HILLS);
  grove(m, -7, 7, -3.4, 0.8);
  // Each row sits 0.1 higher and 0.3 further back than the one before, with its count dropping
  // from 17 to 15, so the bank climbs in steps. The rising last argument keeps the three rows from
  // being given the same value.
  for (let row = 0; row < 3; row++) sandbags(m, -0.3, row * 0.1, -0.9 - row * 0.3, 17 - row, 0, 2 + row);
  // The defenders stand at 0.35, raised above the floor behind the bags. Their angle follows x,
  // from 34 at the left end to -9 at the right, and the rounded seeds -7, -3, 2 and 6 all differ.
  for (const x of [-2.4, -1, 0.6, 1.9])
    person(m, x, 0.35, -1.7, x > 0 ? P.teal : '#5d7a4a', 10 - x * 10, {
      hat: 'helmet',
      holds: 'spear',
      scale: 1.7,
      seed: Math.round(x * 3),
    });
  tent(m, -4.3, 0, -1.9, 2, 1.4, 1.6, P.white, P.coral, 12);
  // The two bars cross at one centre: a box rises from its y, so 0.34 from -0.05 and 0.1 from 0.07
  // both centre on 0.12. Coordinates inside the callback are relative to this placement, and its
  // turn of 12 must match the tent's last argument or the sign leaves the cloth.
  m.at(-4.15, 0.98, -1.02, { turn: 12 }, () => {
    m.box(0, -0.05, 0, 0.1, 0.34, 0.05, P.coral, { bevel: 0.01 });
    m.box(0, 0.07, 0, 0.34, 0.1, 0.05, P.coral, { bevel: 0.01 });
  });
  m.at(4, 0, -1.8, { turn: -62, scale: 0.62 }, () => tank(m, 0, { body: '#5f7d4c', mark: P.gold }));
  for (const [x, h, paint] of [
    [-2.95, 2.1, P.teal],
    [0, 2.4, P.gold],
    [2.9, 2.1, P.teal],
  ])
    flag(m, x, 0, -1.5, h, paint, 1.2);
  // Standing props at positive z keep to the sides in every scene, centred 4.6 or more from the
  // middle, so the fighters' floor stays open. Only flat markings are laid there. Angles take the
  // sign too, or the two sides would not mirror.
  both((s) => {
    sandbags(m, s * 5.4, 0, 2, 4, s * 70, 2);
    crate(m, s * 5.6, 0, 5, 0.5, 14);
    sandbags(m, s * 4.9, 0, 20.8, 7, -s * 10, 2);
    bush(m, s * 5.9, 0, 20.0, 0.4, P.leaf, 4);
  });
}

/** Sparks: coils and a garage, with lightning in the air. */
function sparks(m) {
  arenaFloor(m, ['#7f8694', '#737a8a'], { mark: '#7fe8f0', lines: '#5c6472', beyond: '#6d7484', rim: '#4c5266' });
  hills(m, '#5f7f8c', FAR_HILLS);
  m.at(-3.4, 0, -2, { scale: 0.9 }, () => {
    const hall = walls(m, 0, 0, 0, 3.2, 1.5, 1.4, '#c9b79a', { plinth: P.darkStone });
    // Spreading the palette entry makes a new object, so the glow set here stays with these
    // windows and does not reach other users of the same colour.
    hall.left.windows(2, 0.7, { w: 0.42, h: 0.5, from: -0.85, span: 1.2, pane: { ...P.coolWindow, glow: 0.6 } });
    // The garage door is placed in the wall's own coordinates, so it follows the hall if that
    // moves. Slats 0.16 tall at steps of 0.2 leave gaps of 0.04 where the dark backing shows, and
    // the last one ends at 1.02, inside the 1.1 frame.
    hall.left.put(0.75, 0, () => {
      m.box(0, 0, 0, 1.3, 1.1, 0.1, P.dark, { bevel: 0.02 });
      for (let i = 0; i < 5; i++) m.box(0, 0.06 + i * 0.2, 0.06, 1.16, 0.16, 0.05, P.orange, { bevel: 0.02 });
    });
    // Starts 0.02 below the wall top of 1.5, so the slab bites into the walls and no slit shows.
    m.box(0, 1.48, 0, 3.4, 0.14, 1.6, P.teal, { bevel: 0.03 });
    cog(m, -0.8, 2, 0.4, 0.5, P.gold, { teeth: 10, thick: 0.16 });
    dish(m, 0.9, 1.6, 0, 1.5, 20);
  });
  const bolt = { colour: '#c8fbff', glow: 1, night: 2 };
  // Builds a coil upward from its foot: the post starts at 0.28, ring and ball sit at 0.36 + h and
  // 0.42 + h. The copper rings follow h too, so a height of 1.5 gets 11 of them, the last at 1.78.
  // The size factor changes widths only, never the height.
  const coil = (x, z, h, size = 1) => {
    m.drum(x, 0, z, 0.42 * size, 0.3, P.navy, { sides: 18 });
    m.drum(x, 0.28, z, 0.16 * size, h, '#d9d2c4', { sides: 14 });
    for (let i = 0; i < h / 0.14; i++) m.ring(x, 0.38 + i * 0.14, z, 0.22 * size, 0.045, P.copper, { sides: 20 });
    m.ring(x, 0.36 + h, z, 0.36 * size, 0.11, P.silver, { sides: 26 });
    m.ball(x, 0.42 + h, z, 0.2 * size, { ...P.wonder, glow: 0.9 }, { sides: 16 });
  };
  // Draws a jagged bolt as seven beams, each starting where the last one ended so there are no
  // breaks. Points lie evenly along the line and are pushed up to 0.17 either way in x and y, not
  // in z. The seventh point gets no push, so the bolt lands exactly on its target.
  const flash = (from, to, seed) => {
    const next = random(seed);
    let last = from;
    for (let i = 1; i <= 7; i++) {
      const t = i / 7;
      const point = from.map((v, k) => v + (to[k] - v) * t + (i < 7 && k < 2 ? (next() - 0.5) * 0.34 : 0));
      m.beam(last, point, 0.028, bolt, { sides: 5 });
      last = point;
    }
  };
  coil(0.2, -2.2, 1.7, 1.1);
  coil(2.4, -2.2, 1.5);
  coil(4.6, -2.1, 1.8, 1.1);
  // End heights are typed by hand to meet the balls on the coils: 0.42 + 1.7 is 2.12, and the bolt
  // starts at 2.1. If a coil's height or place changes, these points must be changed with it. They
  // lie slightly in front of the coils in z.
  flash([0.2, 2.1, -2], [2.4, 1.95, -2], 3);
  flash([2.4, 1.95, -2], [4.6, 2.2, -2], 8);
  for (const x of [-1.1, 1.3, 3.5])
    person(m, x, 0, -1.1, [P.orange, P.teal, P.gold.colour][Math.round(x + 1) % 3], 0, {
      scale: 1.6,
      hat: 'cap',
      holds: 'tool',
      seed: 3,
    });
  both((s) => {
    barrel(m, s * 5.5, 0, 1, P.teal, 1.8);
    // The coil is drawn at the origin because the surrounding placement already moves it to the
    // side.
    m.at(s * 5.6, 0, 4, () => coil(0, 0, 0.7, 0.7));
    m.drum(s * 5.7, 0, 9, 0.06, 0.9, P.dark, { sides: 6 });
    m.ball(s * 5.7, 1, 9, 0.15, { ...P.wonder, glow: 0.9 }, { sides: 12 });
    // Three tyres stand on edge, stepping outward by 0.6 and back by 0.2. The profile begins and
    // ends at radius 0.14, which leaves the hole in the middle, and starting at -0.12 centres its
    // 0.24 thickness. With an outer radius of 0.34 and a centre at 0.3, each tyre sinks 0.04 into
    // the floor.
    for (const [k, x] of [4.6, 5.2, 5.8].entries())
      m.at(s * x, 0.3, 20.9 - 0.2 * k, { pitch: 90, roll: 0 }, () =>
        m.lathe(
          0,
          -0.12,
          0,
          [
            [0.14, 0],
            [0.3, 0],
            [0.34, 0.12],
            [0.3, 0.24],
            [0.14, 0.24],
          ],
          '#3a3d47',
          { sides: 18 },
        ),
      );
  });
}

/** Watchkeepers: a tower with its fire over a snowy night. */
function watchkeepers(m) {
  arenaFloor(m, ['#8f9cc0', '#8391b8'], { mark: '#ffd9a0', beyond: '#b9c6e4', rim: '#5d6a9c' });
  peaks(m, '#5f6ca4', RANGE, { snow: '#cfdcf6', z: -5, seed: 5 });
  // Repeats the spacing and the 0, 3, 2, 1 setback of grove, but draws the trees here so that each
  // tier can carry snow. The last of the 34 stands at 6.86.
  for (let i = 0; i < 34; i++)
    m.at(-7 + i * 0.42, 0, -3.6 - ((i * 7) % 4) * 0.25, { scale: 0.8 + 0.1 * (i % 4) }, () => {
      // Each tier is its base height, radius and height, and the snow cone is derived from them.
      // For the first, green runs from 0.15 to 0.70 and snow from 0.315 to 0.722, so the white
      // covers the tip and leaves a green skirt below. Snow is wider than the green at that
      // height, or it would be hidden inside.
      for (const [h, r, tall] of [
        [0.15, 0.36, 0.55],
        [0.46, 0.28, 0.48],
        [0.74, 0.2, 0.44],
      ]) {
        m.cone(0, h, 0, r, tall, '#3f6a86', { sides: 7, shade: 0.3 });
        m.cone(0, h + tall * 0.3, 0, r * 0.82, tall * 0.74, '#dfe9f8', { sides: 7, shade: 0.1 });
      }
    });
  // The whole castle is laid out at full size and shrunk together, so a wall end at 7.6 lands near
  // 5 on the floor. The two curtains stop at -1 and 1 to leave room for the middle tower.
  m.at(0, 0, -2, { scale: 0.66 }, () => {
    curtain(m, -7.6, -1, 0, 1.2, '#8f96b4', { seed: 3 });
    curtain(m, 1, 7.6, 0, 1.2, '#8f96b4', { seed: 6 });
    drumTower(m, 0, 0, 1, 1.9, '#9aa0bc', { seed: 5 });
    // A y of 2.1 lifts the bowl from the ground onto the tower, whose height argument is 1.9;
    // raise one and the other must follow.
    fireBowl(m, 0, 0, { y: 2.1, h: 0.2, size: 1.7 });
    for (const x of [-4.4, 4.4]) {
      drumTower(m, x, 0, 0.62, 1.8, '#9aa0bc', { roof: P.navy, seed: 7 + x });
      m.ball(x, 0.9, 0.75, 0.16, { ...P.lamp, glow: 1 }, { sides: 12 });
    }
    guards(m, [-3, -2, 2.2, 3.2, 5.8, -6], 1.3, 0, P.navy, { scale: 1.9 });
    banner(m, 0, 0.5, 1.13, 0.66, 1.05, P.navy);
  });
  both((s) => {
    fireBowl(m, s * 5.1, 1, { size: 1.15 });
    fireBowl(m, s * 5.7, 6.4, { size: 0.9 });
    // Adding the sign to the seed gives 3 and 5, so the two snow-covered rocks do not share a
    // shape.
    m.rock(s * 5.3, -0.05, 20.8, [1, 0.34, 0.5], '#dfe8f8', 4 + s, { lumps: 2 });
  });
}

/** Caravaneers: a market under palms at sunset. */
function caravaneers(m) {
  arenaFloor(m, ['#cfa066', '#c09158'], { mark: '#f3d6a0', beyond: '#dcb274', rim: '#a8743f' });
  hills(m, '#e0b478', [
    [-5, -4.6, 3.6, 0.9],
    [0.2, -5, 4, 1.2],
    [5.4, -4.6, 3.4, 0.95],
  ]);
  // Depth and size use the same i % 3, so the palms set furthest back are also the largest: 1.75
  // at -3.2, up to 2.25 at -4.2. Nine steps of 1.55 run evenly from -6.2 to 6.2.
  for (let i = 0; i < 9; i++) palm(m, -6.2 + i * 1.55, 0, -3.2 - 0.5 * (i % 3), 1.75 + 0.25 * (i % 3));
  // Each stall reads exactly three goods, one per basket, so the list needs three entries. Baskets
  // rest at 0.42, the height of the counter.
  const stall = (x, paint, goods) => {
    m.box(x, 0, -1.5, 1.3, 0.42, 0.5, P.wood, { bevel: 0.03 });
    for (let i = 0; i < 3; i++) basket(m, x + (i - 1) * 0.4, 0.42, -1.45, goods[i], 0.34, 0);
    for (const s of [-0.68, 0.68]) m.drum(x + s, 0, -1.25, 0.035, 1.25, P.darkWood, { sides: 6 });
    m.at(x, 1.28, -1.75, { pitch: 24 }, () => {
      // An odd count makes the awning start and end on the stall's own colour. Nine stripes of
      // 0.175 span 1.575, which just fits the 1.7 between neighbouring stalls.
      for (let i = 0; i < 9; i++)
        m.box((i - 4) * 0.175, 0, 0.42, 0.175, 0.05, 0.95, i % 2 ? P.white : paint, { bevel: 0.01 });
    });
    person(m, x + 0.1, 0.1, -2, paint, 0, { scale: 1.7, hat: 'straw', seed: Math.round(x * 5) });
  };
  stall(-2.5, P.teal, [P.coral, '#e8b04a', '#7fb04a']);
  stall(-0.8, P.coral, ['#c0613a', '#e8d06a', '#a04a8a']);
  stall(0.9, P.violet, [P.gold, '#d98a3a', '#8fbf4a']);
  m.at(3.7, 0, -1.8, { turn: 76, scale: 0.62 }, () => lorry(m, { cab: P.orange }));
  tent(m, -4.7, 0, -1.9, 1.9, 1.35, 1.5, P.coral, P.gold, 18);
  // Both strings meet at the middle pole, and their ends repeat the x and height values of the
  // poles drawn below. Moving a pole means editing both places, or the string hangs in the air.
  pennants(m, [-5.4, 2.3, -1.2], [-0.2, 2, -1.2], { sag: 0.25 });
  pennants(m, [-0.2, 2, -1.2], [5.4, 2.4, -1.2], { sag: 0.25 });
  for (const [x, h] of [
    [-5.4, 2.3],
    [-0.2, 2],
    [5.4, 2.4],
  ])
    m.drum(x, 0, -1.2, 0.045, h, P.darkWood, { sides: 7 });
  both((s) => {
    m.at(s * 5.5, 0, 1, () => lamp(m, 0, 0, 0, 1.3));
    m.at(s * 5.6, 0, 3.8, { scale: 1.7 }, () => basket(m, 0, 0, 0, s < 0 ? P.coral : '#e8b04a'));
    palm(m, s * 6, 0, 9, 1.3);
    m.at(s * 5.2, 0, 20.8, { scale: 1.5 }, () => barrel(m, 0, 0, 0, P.wood, 1.2));
    crate(m, s * 5.8, 0, 20.6, 0.6, 16);
  });
}

/** Giant breakers: a forge in a quarry, beside a fallen giant of stone. */
function giantBreakers(m) {
  arenaFloor(m, ['#8f7a74', '#816c68'], { mark: '#ffb070', beyond: '#7d6866', rim: '#5a484c' });
  peaks(m, '#84707c', RANGE, { z: -5, seed: 9 });
  const stone = '#a79c98';
  /* The giant: a head and a hand, half in the ground. */
  m.at(-2.6, 0, -2.6, { turn: 14, roll: -9 }, () => {
    // Centred at 0.75 with a half-height of 1.3, the head reaches 0.55 below the ground, which is
    // what buries it. The features share its placement, so turn and tilt carry the whole face
    // together.
    m.ball(0, 0.75, 0, [1.15, 1.3, 1], stone, { sides: 8, shade: 0.34 });
    m.box(0, 0.92, 0.72, 1.5, 0.26, 0.4, tone(stone, 0.84), { bevel: 0.08 });
    both((s) => m.ball(s * 0.42, 0.72, 0.86, [0.2, 0.13, 0.1], { ...P.amber, glow: 0.8 }, { sides: 12 }));
    m.box(0, 0.38, 0.86, 0.3, 0.52, 0.4, tone(stone, 1.08), { bevel: 0.1 });
    m.box(0, 0.02, 0.84, 0.86, 0.2, 0.3, tone(stone, 0.74), { bevel: 0.06 });
    for (let i = 0; i < 5; i++) m.rock(-0.8 + i * 0.4, 1.72, 0.1, [0.26, 0.13, 0.26], '#7f9a58', i, { lumps: 1 });
  });
  m.at(1, 0, -2.2, { turn: -12 }, () => {
    m.box(0, -0.1, 0, 0.9, 0.8, 0.5, stone, { bevel: 0.12 });
    // The comparison counts as 1 or 0 in the sum, so the two middle fingers are 0.74 long and the
    // outer two 0.6. They start at 0.62 while the palm ends at 0.7, and that overlap hides the
    // joints.
    for (let i = 0; i < 4; i++)
      m.box(
        -0.36 + i * 0.24,
        0.62,
        0.05 * (i % 2),
        0.2,
        0.6 + 0.14 * (i === 1 || i === 2),
        0.26,
        tone(stone, 1 + 0.05 * (i % 2)),
        { bevel: 0.07 },
      );
  });
  m.at(3.8, 0, -2, { scale: 0.95 }, () => {
    const forge = walls(m, 0, 0, 0, 1.9, 1.15, 1.2, P.brick, { plinth: P.darkStone });
    forge.left.hearth(0, 0.8, 0.7);
    // The roof takes its height from the walls and follows them if they change. The chimney and
    // smoke below do not.
    m.hip(0, forge.top, 0, 2.2, 0.7, 1.5, P.dark, { flat: 0.25 });
    // The chimney runs from 1.1 to 2.4, and the smoke starts 0.1 above its mouth.
    m.drum(0.6, 1.1, -0.2, 0.24, 1.3, P.brick, { sides: 12 });
    smoke(m, 0.6, 2.5, -0.2, 0.26, '#d9b8ac');
  });
  // The anvil is a stack in which each part starts where the one beneath ends: block to 0.3, iron
  // to 0.48, then the glowing workpiece.
  m.at(2.2, 0, -1, () => {
    m.box(0, 0, 0, 0.4, 0.3, 0.3, P.darkWood);
    m.box(0, 0.3, 0, 0.6, 0.18, 0.28, P.iron, { bevel: 0.05 });
    m.box(0, 0.48, 0, 0.36, 0.05, 0.08, P.fire, { glow: 1, bevel: 0.01 });
  });
  person(m, 2.75, 0, -1.1, P.orange, -50, { scale: 1.75, holds: 'tool', seed: 3 });
  person(m, -0.7, 0, -1.2, P.teal, 40, { scale: 1.75, holds: 'tool', hat: 'helmet', seed: 2 });
  both((s) => {
    fireBowl(m, s * 5.3, 1, { size: 1.05 });
    // Height and all three sizes come from r, so 0.7 gives a y of 0.21 and sizes of 0.84, 0.7 and
    // 0.7. The rounded z plus the sign gives a different seed to each of the eight rocks.
    for (const [z, r] of [
      [3.6, 0.46],
      [5.2, 0.28],
      [9.4, 0.32],
      [20.6, 0.7],
    ])
      m.rock(s * 5.7, r * 0.3, z, [r * 1.2, r, r], stone, Math.round(z) + s, { lumps: 0 });
  });
}

/** Northern wings: an airfield above the clouds. */
function northernWings(m) {
  arenaFloor(m, ['#8f9aa8', '#84909f'], { lines: '#76828f', beyond: '#dfe8f2', rim: '#5f6d80' });
  // Dashes of 0.62 at steps of 1.16 leave gaps of 0.54. They lie 0.005 above the floor, since two
  // surfaces at one height would flicker.
  for (let i = 0; i < 19; i++) m.box(0, 0.005, 0.6 + i * 1.16, 0.14, 0.01, 0.62, '#e9edf0', { bevel: 0, shade: 0 });
  peaks(m, '#7f97c2', RANGE, { snow: '#f6faff', z: -5, seed: 12 });
  // Height and colour repeat every two clouds, depth and size every three, so the pattern only
  // returns after six. The low y keeps the bank down around the edge of the field.
  for (let i = 0; i < 10; i++)
    cloud(
      m,
      -7.2 + i * 1.6,
      -0.4 + 0.25 * (i % 2),
      -3.8 - (i % 3) * 0.5,
      0.75 + 0.2 * (i % 3),
      i % 2 ? '#ffffff' : '#e6eefa',
    );
  m.at(-3.3, 0, -1.9, { scale: 0.9 }, () => {
    // The drum is tipped onto its side and centred on the ground, so its upper half forms the
    // vaulted roof. The flattening sits in an outer placement so that it acts on the height after
    // the tipping, bringing the crown from 1.45 to about 1.33, and leaves the hangar's length
    // alone.
    m.at(0, 0, 0, { scale: [1, 0.92, 1] }, () =>
      m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, -0.8, 0, 1.45, 1.6, '#c9d4e0', { sides: 30 })),
    );
    m.box(0, 0, 0.84, 1.9, 0.95, 0.06, '#3c4a63', { bevel: 0.02 });
    // Panels 0.34 wide at steps of 0.38 let the dark backing show through as seams. Their z puts
    // them in front of that backing.
    for (let i = 0; i < 5; i++)
      m.box(-0.76 + i * 0.38, 0, 0.88, 0.34, 0.9, 0.05, i % 2 ? P.teal : tone(P.teal, 1.15), { bevel: 0.015 });
  });
  // The control tower is stacked by hand: shaft to 1.5, cab to 1.9, roof to 2.02, then the mast.
  // The cab starts at 1.48, inside the shaft, and widens upward from 0.62 to 0.7.
  m.at(3.1, 0, -2, () => {
    m.drum(0, 0, 0, 0.42, 1.5, P.ivory, { top: 0.34, sides: 16 });
    m.drum(0, 1.48, 0, 0.62, 0.42, { ...P.coolWindow, glow: 0.5 }, { top: 0.7, sides: 12 });
    m.drum(0, 1.9, 0, 0.78, 0.12, P.coral, { sides: 12 });
    m.drum(0, 2.02, 0, 0.03, 0.5, P.dark, { sides: 6 });
  });
  m.at(-0.4, -0.25, -1.6, { turn: 62, scale: 0.5 }, () => jet(m, { body: P.ivory, mark: P.coral }));
  m.at(5, -0.25, -1.4, { turn: -58, scale: 0.46 }, () => jet(m, { body: '#8fb8e0', mark: P.gold }));
  person(m, 0.9, 0, -1, P.orange, 0, { scale: 1.6, hat: 'helmet' });
  m.drum(1.7, 0, -1.4, 0.035, 1.7, P.white, { sides: 6 });
  // The windsock is four tapering pieces laid end to end along x. A roll of -94 goes four degrees
  // past level, which with the 0.03 drop per piece makes it sag. Each piece begins at 0.018 less
  // radius than the last, so it narrows toward the tail.
  for (let i = 0; i < 4; i++)
    m.at(1.74 + i * 0.2, 1.58 - i * 0.03, -1.4, { roll: -94 }, () =>
      m.drum(0, 0, 0, 0.14 - i * 0.018, 0.2, i % 2 ? P.white : P.coral, {
        top: 0.125 - i * 0.018,
        sides: 12,
        bevel: 0,
      }),
    );
  both((s) => {
    // Seven lamps a side, from z 0.6 to 13.2, alternate between two glowing colours; both sides
    // use the same i, so facing lamps match.
    for (let i = 0; i < 7; i++) {
      m.drum(s * 5.6, 0, 0.6 + i * 2.1, 0.07, 0.16, P.dark, { sides: 8 });
      m.ball(s * 5.6, 0.22, 0.6 + i * 2.1, 0.1, i % 2 ? { ...P.lamp, glow: 1 } : { ...P.wonder, glow: 0.9 }, {
        sides: 10,
      });
    }
    m.rock(s * 6, -0.05, 4.6, [0.6, 0.3, 0.8], '#eef4fb', 3 + s, { lumps: 2 });
    m.rock(s * 5.4, -0.05, 20.8, [0.9, 0.3, 0.5], '#eef4fb', 6 + s, { lumps: 2 });
  });
}

/** New dawn: fields, a mill and greenhouses in the first light. */
function newDawn(m) {
  arenaFloor(m, ['#b39a5c', '#a58c50'], { mark: '#f0dc9c', beyond: '#a8b856', rim: '#7f8a40' });
  hills(m, '#b4bd64', [
    [-4.8, -4.4, 3.4, 0.95],
    [0.8, -5, 3.6, 1.2],
    [5.4, -4.4, 3.2, 0.9],
  ]);
  // Every third bed along a row is green, and adding k shifts the green ones by one in the next
  // row, so they run as diagonals.
  for (let i = 0; i < 14; i++)
    for (let k = 0; k < 3; k++)
      m.box(-6.4 + i * 0.98, 0, -2.3 - k * 0.7, 0.9, 0.2, 0.3, (i + k) % 3 ? '#d9b84e' : '#8fb04a', { bevel: 0.08 });
  m.at(-2.9, 0, -1.9, () => {
    m.drum(0, 0, 0, 0.78, 1.7, P.white, { top: 0.5, sides: 12 });
    pointed(m, 0, 1.7, 0, 0.68, 0.7);
    // The outer roll of 20 sets the resting angle of all the sails at once; the inner roll spaces
    // them by quarter turns. Each sail is drawn upward from the hub, because the rotation is about
    // that point, and its cloth is offset to one side of the spar.
    m.at(0, 1.5, 0.72, { roll: 20 }, () => {
      for (let i = 0; i < 4; i++)
        m.at(0, 0, 0, { roll: i * 90 }, () => {
          m.box(0, 0, 0, 0.07, 1.35, 0.05, P.wood, { bevel: 0.01 });
          m.box(0.17, 0.3, 0, 0.3, 1, 0.035, P.cream, { bevel: 0.01 });
        });
      m.ball(0, 0, 0.05, 0.11, P.gold);
    });
    m.box(0, 0, 0.7, 0.36, 0.6, 0.14, P.teal, { bevel: 0.03 });
  });
  m.at(2.8, 0, -1.9, () => {
    // Two glasshouses 1.5 wide, centred 1.7 apart, leave a passage of 0.2. The roof starts at 0.58
    // inside the 0.6 body, and the white bars stand at 0.56, just proud of the front face at 0.55.
    for (const x of [-0.85, 0.85]) {
      m.box(x, 0, 0, 1.5, 0.6, 1.1, { colour: '#5fae98', rough: 0.2, glow: 0.03 }, { bevel: 0.04 });
      m.gable(x, 0.58, 0, 1.1, 0.5, 1.6, { colour: '#7fc8b2', rough: 0.2, glow: 0.03 }, { alongX: true, rows: 0 });
      for (let i = 0; i < 4; i++) m.box(x - 0.72 + i * 0.48, 0, 0.56, 0.045, 0.62, 0.04, P.white, { bevel: 0 });
    }
  });
  for (const [x, coat, hat] of [
    [-0.9, P.mint, 'straw'],
    [0.4, P.coral, 'straw'],
    [5, P.gold.colour, 'straw'],
  ])
    person(m, x, 0, -1, coat, x * 12, { scale: 1.7, hat, holds: 'tool' });
  m.at(1.2, 0, -0.9, { scale: 1.6 }, () => basket(m, 0, 0, 0, P.coral));
  fence(m, 0, 0, -0.35, 11.4, 0, '#b98650');
  both((s) => {
    // A quarter turn makes the fence run along the edge of the floor instead of across it.
    m.at(s * 5.5, 0, 1.4, { turn: 90 }, () => fence(m, 0, 0, 0, 2.4));
    m.rock(s * 5.7, 0.3, 4.8, [0.5, 0.46, 0.5], '#e0bd5a', 4, { lumps: 2, jagged: 0.08 });
    // Sixteen sunflowers a side step outward by 0.1 while k % 4 staggers them over four depths.
    // The head is tilted as one group at the stem's top, and the brown centre ends 0.02 above the
    // petals so that it shows.
    for (let k = 0; k < 16; k++) {
      const [x, z] = [s * (4.6 + 0.1 * k), 20.5 + 0.16 * (k % 4)];
      m.drum(x, 0, z, 0.02, 0.5, P.leaf, { sides: 5 });
      m.at(x, 0.52, z, { pitch: 62 }, () => {
        m.drum(0, 0, 0, 0.14, 0.03, '#ffc93a', { sides: 11 });
        m.drum(0, 0.025, 0, 0.06, 0.025, '#7a4a26', { sides: 9 });
      });
    }
  });
}

/**
 * Caps a round tower with a cone and sets a gold ball on its tip at y + h. The mill's call places
 * the foot at 1.7 and the ball at 2.4, with a radius of 0.68 so the roof overhangs the 0.5 wall
 * top.
 */
function pointed(m, x, y, z, r, h) {
  m.cone(x, y, z, r, h, P.coral, { sides: 14, shade: 0.3 });
  m.ball(x, y + h, z, 0.05, P.gold);
}

/** Fractured light: shards under a great moon, and colours where they part its light. */
function fracturedLight(m) {
  arenaFloor(m, ['#68649c', '#5d598f'], { mark: '#b9f0ff', beyond: '#524c88', rim: '#39346a' });
  for (const [i, x] of [-6.4, -4.6, -2.4, 2.2, 4.5, 6.4].entries())
    m.rock(
      x,
      0.2,
      -4.2 - (i % 2) * 0.6,
      [1.5, 1.1 + 0.4 * (i % 3), 1.2],
      ['#4a4688', '#403c78', '#565196'][i % 3],
      i + 1,
      {
        lumps: 1,
        jagged: 0.4,
      },
    );
  // Used in order for the fan and by index for the crystal clusters below, so reordering the list
  // recolours both.
  const hues = ['#ff8aa8', '#ffc46a', '#f4f08a', '#7fe8a8', '#7ad4ff', '#b59aff'];
  /* The great prism and the fan that leaves it. */
  m.at(0, 0.1, -2.6, () => {
    m.plate(
      [
        [-1, 0],
        [1, 0],
        [0, 1.75],
      ],
      0.7,
      { colour: '#8fb8dc', rough: 0.1, glow: 0.1 },
      { bevel: 0.06 },
    );
    m.ring(0, 0.62, 0.36, 0.36, 0.035, P.gold, { upright: true });
  });
  // All six colours leave one point and end 0.36 apart in height, from 0.7 to 2.5. That point lies
  // inside the prism's outline, as does the end of the white beam, so the glass hides where the
  // beams start and stop.
  hues.forEach((colour, i) =>
    m.beam([0.45, 0.85, -2.75], [6.9, 0.7 + i * 0.36, -3.4], 0.03, { colour, glow: 0.9 }, { end: 0.15, sides: 6 }),
  );
  m.beam([-6.9, 2, -3.4], [-0.45, 0.85, -2.75], 0.06, { colour: '#ffffff', glow: 0.9 }, { end: 0.06, sides: 6 });
  const next = random(4);
  // Draws are taken in a fixed order: x, then z, turn and roll, then the height inside the
  // callback. One more draw anywhere would alter every later shard.
  for (let i = 0; i < 13; i++) {
    const x = -6 + i + 0.3 * next();
    // Keeps shards away from the prism. Steps 5, 6 and 7 fall inside this band, leaving ten
    // shards, and a skipped step uses up only its one draw for x.
    if (Math.abs(x) < 1.3) continue;
    m.at(x, 0, -1.5 - next(), { turn: next() * 60 - 30, roll: (next() - 0.5) * 22 }, () =>
      m.box(
        0,
        0,
        0,
        0.36,
        0.7 + 0.8 * next(),
        0.07,
        { colour: ['#cfe9ff', '#e4d4ff', '#d0fff4'][i % 3], rough: 0.06, metal: 0.2, glow: 0.2 },
        { bevel: 0.02 },
      ),
    );
  }
  both((s) => {
    cluster(m, s * 5.3, 0, 0.6, 0.8, { colour: hues[s < 0 ? 4 : 0], rough: 0.12, glow: 0.34 }, 4 + s);
    cluster(m, s * 5.8, 0, 4.6, 0.5, { colour: hues[s < 0 ? 3 : 5], rough: 0.12, glow: 0.34 }, 7 + s);
    cluster(m, s * 5.8, 0, 9, 0.42, ROSE_GLOW, 12 + s);
    cluster(m, s * 5.4, 0, 20.6, 0.72, { colour: hues[s < 0 ? 5 : 2], rough: 0.12, glow: 0.34 }, 9 + s);
  });
}

/** Trailblazers: old stones deep in the forest, with lanterns along the way. */
function trailblazers(m) {
  arenaFloor(m, ['#7f8a52', '#727f4a'], { mark: '#c9cf8a', beyond: '#5f7c42', rim: '#425c34' });
  const next = random(9);
  // Each tree takes four draws in order: depth, trunk radius, bark tone and crown height. Trunks
  // reach 3.6 and the crowns sit between 2.4 and 3.1, so the leaves wrap the trunk. Twenty-six
  // steps of 0.56 fill -7 to 7.
  for (let i = 0; i < 26; i++) {
    const x = -7 + i * 0.56;
    const z = -3.6 - 1.6 * next();
    const r = 0.2 + 0.1 * next();
    m.drum(x, 0, z, r, 3.6, tone('#7a5a42', 0.8 + 0.3 * next()), { sides: 8, top: r * 0.8, shade: 0.3 });
    m.rock(x, 2.4 + next() * 0.7, z, [0.85, 0.6, 0.8], [P.leaf, '#3f7f44', P.lightLeaf][i % 3], i, {
      lumps: 1,
      shade: 0.4,
    });
  }
  grove(m, -7, 7, -4.8, 1.5);
  // Entries without a third value leave broken undefined, which marks the whole columns.
  for (const [x, h, broken] of [
    [-2.2, 1.6],
    [-1.1, 0.8, true],
    [1.1, 1.6],
    [2.2, 1.1, true],
  ])
    column(m, x, -1.9, h, '#b9b59c', { r: 0.17, broken, trim: '#a39f88' });
  m.box(0, 1.66, -1.9, 0.1, 0.01, 0.1, P.stone);
  m.at(0, 0, -2.5, () => {
    // Dividing by 10 with eleven stones puts one at each end of the half circle and one at the
    // very top. Subtracting 90 turns each stone to point outward: the top one at 90 degrees gets a
    // roll of 0, the first gets -90.
    for (let i = 0; i < 11; i++) {
      const a = (i / 10) * Math.PI;
      m.at(Math.cos(a) * 0.72, 0.9 + Math.sin(a) * 0.72, 0, { roll: (a * 180) / Math.PI - 90 }, () =>
        m.box(0, -0.14, 0, 0.28, 0.3, 0.4, tone('#b9b59c', i % 2 ? 1.08 : 0.95), { bevel: 0.05 }),
      );
    }
    both((s) => m.box(s * 0.72, 0, 0, 0.32, 0.95, 0.44, '#aaa68e', { bevel: 0.05 }));
    // The glowing panel is square, yet its upper corners lie about 0.85 from the arch's centre,
    // within the band of stones from 0.58 to 0.88. They are buried there, so the opening looks
    // round. A wider or taller panel would poke out.
    m.box(0, 0, -0.1, 1.2, 1.5, 0.1, { colour: '#8ff0b8', glow: 0.42, night: 1.4 }, { foot: '#3f8f6a', bevel: 0.02 });
  });
  tent(m, 4.2, 0, -1.8, 1.6, 1.15, 1.3, P.teal, P.gold, -16);
  campfire(m, 3, 0, -1, 1.9);
  person(m, 3.5, 0, -0.9, '#5d7a4a', -50, { scale: 1.65 });
  m.at(-4.2, 0, -1.5, { scale: 1.5, turn: 16 }, () => logs(m, 0, 0, 0, 3));
  person(m, -3.3, 0, -1.1, P.violet, 20, { scale: 1.65, holds: 'spear' });
  // The lamp hangs below an arm that leaves the post at 1.25, so post top, arm and lamp height
  // belong together.
  for (const x of [-5.2, -2.8, 2.6, 5.4]) {
    m.beam([x, 0, -0.9], [x + 0.04, 1.25, -0.9], 0.04, P.darkWood);
    m.ball(x + 0.16, 1.08, -0.85, 0.12, { ...P.lamp, glow: 1 }, { sides: 10 });
    m.beam([x, 1.25, -0.9], [x + 0.18, 1.22, -0.87], 0.025, P.darkWood);
  }
  both((s) => {
    for (let k = 0; k < 7; k++) {
      const z = 0.6 + k * 1.9;
      bush(m, s * (5.6 + 0.2 * (k % 2)), 0, z, 0.3 + 0.06 * (k % 3), k % 2 ? '#4f7f44' : '#6a9a4c', k);
    }
    // Caps start at 0.18 on stems 0.2 tall, so the stem always reaches into the cap.
    for (let k = 0; k < 5; k++) {
      const x = s * (4.8 + 0.26 * k);
      m.drum(x, 0, 20.8, 0.05, 0.2, P.cream, { sides: 8 });
      m.dome(x, 0.18, 20.8, 0.15, 0.13, k % 2 ? P.coral : { ...P.wonder, glow: 0.5 }, { sides: 12 });
    }
  });
}

/** Iron crown: a throne between gears, under banners. */
function ironCrown(m) {
  arenaFloor(m, ['#8b8088', '#7f747d'], { mark: P.gold.colour, lines: '#645a66', beyond: '#6f6470', rim: '#4c4250' });
  const wall = '#756b80';
  m.box(0, 0, -3, 13, 3.2, 0.6, wall, { bevel: 0.05, shade: 0.34 });
  // Pillars are shifted by half a step to fall between the windows. The three middle windows are
  // left out, because the throne and its gears stand before that stretch of wall, which leaves
  // four on each side.
  for (let i = -5; i <= 5; i++) {
    const x = i * 1.2;
    m.box(x + 0.6, 0, -2.6, 0.26, 3.1, 0.3, tone(wall, 1.14), { bevel: 0.04 });
    if (Math.abs(i) > 1) {
      m.box(x, 0.75, -2.68, 0.5, 1.25, 0.1, '#3e3650', { bevel: 0.03 });
      // Set 0.03 further forward than the dark frame, or the lit pane would be hidden inside it.
      m.box(x, 0.8, -2.65, 0.38, 1.12, 0.1, { ...P.window, glow: 0.75 }, { foot: '#ff9a4a', bevel: 0.02 });
    }
  }
  /* The crown itself, above the throne, framed by gears. */
  both((s) => {
    cog(m, s * 1.55, 1.75, -2.4, 0.62, P.copper, { teeth: 12, thick: 0.18, roll: 8 });
    cog(m, s * 2.42, 2.15, -2.42, 0.4, P.gold, { teeth: 9, thick: 0.16, roll: 14 });
  });
  m.at(0, 0, -1.9, () => {
    // Three steps of 0.14 rise to 0.42, which is the height at which the seat and its arms start
    // below. Changing the steps means moving those parts as well.
    for (let i = 0; i < 3; i++)
      m.box(0, i * 0.14, -0.1 * i, 2.7 - i * 0.4, 0.14, 1.5 - i * 0.26, tone('#b5aab0', 0.92 + 0.07 * i), {
        bevel: 0.03,
      });
    m.box(0, 0.42, -0.32, 0.95, 1.25, 0.2, P.gold, { bevel: 0.06 });
    m.box(0, 0.46, -0.2, 0.72, 1.08, 0.12, P.coral, { bevel: 0.05 });
    m.box(0, 0.42, -0.02, 0.86, 0.3, 0.5, P.coral, { bevel: 0.06 });
    both((s) => m.box(s * 0.48, 0.42, -0.04, 0.14, 0.5, 0.56, P.gold, { bevel: 0.04 }));
    // The points start at 1.64, sunk into the throne's back, which ends at 1.67. Taking 0.05 off
    // per place from the middle gives heights of 0.3, 0.35, 0.4, 0.35 and 0.3, and only the middle
    // ball, where i is 0, burns.
    for (let i = -2; i <= 2; i++)
      m.at(i * 0.2, 1.64, -0.32, () => {
        m.cone(0, 0, 0, 0.1, 0.4 - 0.05 * Math.abs(i), P.iron, { sides: 4 });
        m.ball(0, 0.42 - 0.05 * Math.abs(i), 0, 0.055, i ? P.gold : { ...P.fire, glow: 0.9 }, { sides: 10 });
      });
  });
  // The carpet's top lies at 0.024 and the gold edging's at 0.032, so floor, carpet and edging
  // never share a height and do not flicker.
  m.box(0, 0.012, 0.9, 1.5, 0.012, 4, '#9c4a48', { bevel: 0, shade: 0 });
  both((s) => m.box(s * 0.72, 0.02, 0.9, 0.07, 0.012, 4, P.gold, { bevel: 0, shade: 0 }));
  for (const x of [-4.8, -3.6, 3.6, 4.8]) banner(m, x, 0.95, -2.28, 0.62, 1.75, Math.abs(x) > 4 ? P.navy : P.coral);
  for (const x of [-3.9, -2.7, 2.7, 3.9])
    person(m, x, 0, -1.2, P.navy, 0, { scale: 1.8, hat: 'helmet', holds: 'spear', seed: 5 });
  both((s) => {
    fireBowl(m, s * 1.75, -0.9, { size: 0.85, stone: P.iron });
    fireBowl(m, s * 5.3, 0.8, { size: 1.15, stone: P.iron });
    column(m, s * 5.9, 4.2, 1.4, '#9a8f9c', { r: 0.2 });
    column(m, s * 5.9, 9.4, 0.7, '#9a8f9c', { r: 0.2 });
    cog(m, s * 5.4, 0.3, 20.8, 0.44, P.copper, { teeth: 10, thick: 0.2 });
  });
}

/**
 * Bundles one cell of the sheet. The scene function is only stored, not run, while air is called
 * at once, when the module loads, and its result is kept as the retouch step.
 */
const field = (draw, stage, stops, sky = {}) => ({ draw, stage, retouch: air(stops, sky) });
/**
 * Pairs of position and colour in rising order from 0. The other skies follow the same form, and
 * each ends at 0.34 or sooner.
 */
const FRESH = [
  [0, '#5a9ed4'],
  [0.2, '#b8dcec'],
  [0.32, '#fff0d8'],
];

/** A full moon, shares of the picture. */
const moon = (x, y, r, colour = '#f4f0ff') => [x, y, r, colour];

/**
 * Two columns by five rows make ten places for the ten entries in cells, so adding a field means
 * changing the grid too. The sky seeds run from 21 to 39 in steps of two, so no two fields share
 * one.
 */
export const sheets = {
  'tower-fields': {
    columns: 2,
    rows: 5,
    cell: [840, 555],
    quality: 0.77,
    stage: ARENA,
    cells: [
      field(firstLine, { haze: { colour: '#dfe8ea', from: 3, to: 16 } }, FRESH, {
        clouds: [
          [0.24, 0.09, 0.2],
          [0.78, 0.07, 0.17],
        ],
        seed: 21,
      }),
      field(
        sparks,
        {
          sun: '#ffdcb8',
          sunStrength: 2.5,
          skyTop: '#8fc4e8',
          skyHorizon: '#ffc8a8',
          haze: { colour: '#7fb0b8', from: 4, to: 22 },
          glow: 0.85,
        },
        [
          [0, '#1c3b66'],
          [0.18, '#3f8494'],
          [0.34, '#f4c08c'],
        ],
        {
          clouds: [
            [0.5, 0.1, 0.26],
            [0.9, 0.08, 0.18],
          ],
          cloud: ['#7fb4bc', '#33607c'],
          seed: 23,
        },
      ),
      field(
        watchkeepers,
        {
          sun: '#c4ccff',
          sunStrength: 2.2,
          skyTop: '#8a9cf0',
          skyHorizon: '#e8b4b8',
          haze: { colour: '#8a94cc', from: 4, to: 22 },
          glow: 0.9,
        },
        [
          [0, '#141c4a'],
          [0.2, '#3f4c94'],
          [0.34, '#c49ac0'],
        ],
        { sun: moon(0.8, 0.1, 0.03), stars: 120, seed: 25 },
      ),
      field(
        caravaneers,
        {
          sun: '#ffc48a',
          sunFrom: [-1.1, 0.75, 0.5],
          skyTop: '#b4b4ee',
          skyHorizon: '#ffc89a',
          haze: { colour: '#ffc89c', from: 3, to: 18 },
        },
        [
          [0, '#6a5cb0'],
          [0.16, '#e08c8c'],
          [0.32, '#ffd89a'],
        ],
        { sun: [0.62, 0.17, 0.035, '#fff0c0'], wisps: '#ffe0c0', band: [0.03, 0.22], seed: 27 },
      ),
      field(
        giantBreakers,
        {
          sun: '#ffc89c',
          sunStrength: 2.8,
          skyTop: '#b8a4c8',
          skyHorizon: '#ffb890',
          haze: { colour: '#c99084', from: 3, to: 20 },
          glow: 0.8,
        },
        [
          [0, '#54466e'],
          [0.18, '#b4747c'],
          [0.34, '#ffc08c'],
        ],
        { clouds: [[0.3, 0.1, 0.22]], cloud: ['#e8a890', '#7d5474'], wisps: '#ffc4a0', band: [0.04, 0.25], seed: 29 },
      ),
      field(
        northernWings,
        {
          sun: '#fff0dc',
          skyTop: '#b4d0ff',
          skyHorizon: '#e8eeff',
          haze: { colour: '#dde9f8', from: 3, to: 18 },
          exposure: 0.94,
        },
        [
          [0, '#2c6cc0'],
          [0.2, '#8cbcea'],
          [0.34, '#f2f6fc'],
        ],
        { wisps: '#ffffff', band: [0.02, 0.24], clouds: [[0.55, 0.08, 0.16]], seed: 31 },
      ),
      field(
        newDawn,
        {
          sun: '#ffd294',
          sunFrom: [-1.15, 0.7, 0.45],
          skyTop: '#bcc8ff',
          skyHorizon: '#ffd8a8',
          haze: { colour: '#ffe0b0', from: 3, to: 16 },
        },
        [
          [0, '#6aa4d8'],
          [0.16, '#f0c4b0'],
          [0.3, '#fff0b8'],
        ],
        {
          sun: [0.5, 0.19, 0.04, '#fff8d0'],
          clouds: [
            [0.22, 0.09, 0.17],
            [0.8, 0.08, 0.19],
          ],
          cloud: ['#fff0dc', '#f0b8a0'],
          seed: 33,
        },
      ),
      field(
        fracturedLight,
        {
          sun: '#d4dcff',
          sunStrength: 2.3,
          skyTop: '#9a9aff',
          skyHorizon: '#e0a8f0',
          haze: { colour: '#6c66b4', from: 4, to: 22 },
          glow: 0.8,
        },
        [
          [0, '#151440'],
          [0.2, '#3c3880'],
          [0.34, '#a47cc8'],
        ],
        { sun: moon(0.3, 0.13, 0.055), stars: 130, seed: 35 },
      ),
      field(
        trailblazers,
        {
          sun: '#fff0b8',
          sunStrength: 2.9,
          skyTop: '#a8d0c4',
          skyHorizon: '#e8f0b0',
          haze: { colour: '#a4c88c', from: 2.5, to: 14 },
          glow: 0.8,
        },
        [
          [0, '#6fa86a'],
          [0.34, '#d9eaa0'],
        ],
        { seed: 37 },
      ),
      field(
        ironCrown,
        { sun: '#ffd4a4', sunStrength: 2.8, skyTop: '#b0a4d8', skyHorizon: '#ffc49c', glow: 0.8 },
        [
          [0, '#3a3058'],
          [0.3, '#8a6480'],
        ],
        { seed: 39 },
      ),
    ],
  },
};
