/** Wide covers under the open sky: what happens there, told at a glance behind a heading. */
import { air } from '../../kit/field.js';
import { banner, curtain, drumTower, gate, guards, pointedRoof, trebuchet } from '../../kit/fortress.js';
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { blend, rise } from '../../kit/land.js';
import { palm } from '../../kit/nature.js';
import { actor, blaze, COVER, country, lightning, litter, massif, plume, sea, woodland } from '../../kit/panorama.js';
import { person } from '../../kit/people.js';
import { ship } from '../../kit/ships.js';
import { barrel, basket, crate, flag, lamp, tent } from '../../kit/things.js';
import { gunship, jet, soldier, tank } from '../../kit/vehicles.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';

/**
 * Besides mirroring positions, the sign goes into seeds: 3 + side gives 2 and 4, so the two halves
 * of a wall match in shape but not in detail.
 */
const SIDES = [-1, 1];

/* --- Two allied columns on their way to one gate --------------------------------------------------------------------------- */

function jointFront(m) {
  country(m, ['#94a25a', '#7b904c'], { way: '#d9b886', path: () => 0, wide: 1.5, lift: 0.3 });
  massif(m, -24, -52, 30, 17, { rock: '#9a93ac', seed: 2 });
  massif(m, 26, -56, 32, 20, { rock: '#9a93ac', seed: 5 });
  // `clear` widens with distance. At the wall's z of -14 it gives 9.4, more than the 8.5 that the
  // wall reaches to each side.
  woodland(m, { near: -9, clear: (z) => 8 - z * 0.1, count: 90, size: 1.5 });
  /* The gate that both want. */
  const wall = '#8b7f9c';
  m.at(0, 0, -14, () => {
    for (const side of SIDES) {
      // Both ends are written out because the smaller x comes first on either side: -8.5 to -2,
      // then 2 to 8.5. Multiplying by `side` would swap the ends on the left.
      curtain(m, side > 0 ? 2 : -8.5, side > 0 ? 8.5 : -2, 0, 1.9, wall, { seed: 3 + side });
      drumTower(m, side * 1.75, 0.2, 0.72, 3, wall, { roof: '#6a3f8c', seed: 5 + side });
      drumTower(m, side * 6.2, 0.1, 0.62, 2.4, wall, { roof: '#6a3f8c', seed: 8 + side });
      banner(m, side * 3.9, 0.6, 0.5, 0.6, 1, '#6a3f8c', P.amber);
    }
    // Bridges the gate: it starts at 1.7, the height of the gate, and its half width of 1.2
    // reaches into the towers, whose inner edge is at 1.03.
    m.box(0, 1.7, 0, 2.4, 0.9, 0.9, wall, { bevel: 0.05 });
    m.at(0, 0, 0.5, () => gate(m, 1.7, 1.7, { arch: wall, leaf: '#6a4a5c' }));
    m.at(0, 2.7, 0, () => m.crystal(0, 0, 0, 0.34, 1.3, '#b77aff', { glow: 0.5 }));
  });
  /* Left in teal, right in coral: the heroes lead, the ranks follow. */
  for (const [side, coat, grade, lead] of [
    [-1, P.teal, 1, HEROES[0]],
    [1, P.coral, 0, CHAMPIONS[0]],
  ]) {
    // 163 degrees on the left and 197 on the right, so both columns slant inwards to the gate at x
    // 0.
    const turn = 180 + side * 17;
    actor(m, lead, side * 1.75, -1.3, turn);
    // Everything inside the bracket is measured outwards from the middle and then mirrored by
    // `side`. Each rank further back moves 0.2 inwards, so the block leans towards the gate: its
    // inner file goes from 2.75 to 2.35.
    for (let row = 0; row < 3; row++)
      for (let i = 0; i < 3; i++)
        soldier(m, side * (2.75 + i * 0.84 - row * 0.2), 0, -1.5 - row * 1.35 + i * 0.12, grade, turn, {
          scale: 0.95,
          stride: (row + i) % 2 ? 0.09 : -0.09,
          skin: P.skin[(row + i) % 4],
        });
    m.at(side * 4.1, 0, -7.6, { turn, scale: 0.84 }, () => tank(m, grade));
    m.at(side * 2, 0, -8.8, { turn, scale: 0.8 }, () => tank(m, grade));
    flag(m, side * 2.3, 0, -2.4, 2.7, coat, 1.7);
    flag(m, side * 4.5, 0, -4.4, 2.8, coat, 1.7);
  }
  m.at(-3.4, 3.2, -9, { turn: 160, scale: 0.64 }, () => jet(m));
  m.at(3.6, 3.1, -9, { turn: 200, scale: 0.64 }, () => gunship(m));
  litter(m, { free: (x) => Math.abs(x) < 5 });
}

/* --- A citadel under siege, in the last light ------------------------------------------------------------------------------- */

function citadelWar(m) {
  // The road drifts right as it recedes, so that it meets the citadel: at z -18 it is at 0.9 +
  // 3.06 = 3.96, and the gate stands at x 4. Moving the citadel means changing this slope.
  country(m, ['#8a7a5c', '#6f7348'], { way: '#b08d68', path: (z) => 0.9 - z * 0.17, wide: 1.1, lift: 0.2 });
  massif(m, -30, -58, 30, 13, { rock: '#6f5f8c', snow: '#e8c0c0', foot: '#5a5470', seed: 4 });
  massif(m, 22, -64, 40, 15, { rock: '#6f5f8c', snow: '#e8c0c0', foot: '#5a5470', seed: 8 });
  const wall = '#c2a894';
  m.at(4, 0, -18, { scale: 1.06 }, () => {
    // The hill under the upper town, given as pairs of radius and height. Its rim, 4.8 wide, lies
    // at -0.2 + 1.9 = 1.7, the very height at which the keep is placed. The outer keep towers
    // stand about 4.4 from the hill's centre, so there is little room to move them out.
    m.lathe(
      0,
      -0.2,
      -6.6,
      [
        [7.4, 0],
        [6, 0.9],
        [4.8, 1.9],
        [0, 2],
      ],
      '#7c7450',
      { sides: 26, rough: 1 },
    );
    curtain(m, -6.4, -1.1, 0, 1.9, wall, { seed: 3 });
    curtain(m, 1.1, 7.5, 0, 1.9, wall, { seed: 4 });
    m.box(0, 1.6, 0, 2, 0.9, 1, wall, { bevel: 0.05 });
    m.at(0, 0, 0.5, () => gate(m, 1.5, 1.6, { arch: wall }));
    // The seed comes from the tower's x, which gives each its own: -1.45 becomes 26, 1.45 becomes
    // 34, -6.3 becomes 11 and 6.6 becomes 50. Adding 30 keeps them all above 0.
    for (const [x, h] of [
      [-1.45, 3],
      [1.45, 3],
      [-6.3, 2.7],
      [6.6, 2.7],
    ])
      drumTower(m, x, 0.2, 0.68, h, wall, { roof: P.coral, seed: Math.round(x * 3) + 30 });
    // The height 1.98 puts the guards just above the curtain of 1.9. Their places leave out the
    // stretch from -2.7 to 2.8, where the gate and its towers are.
    guards(m, [-5.2, -4, -2.7, 2.8, 4, 5.2], 1.98, 0, P.coral);
    /* The upper town and the keep. */
    m.at(0, 1.7, -4.4, () => {
      m.box(0, 0, 0, 2.5, 3.2, 2, '#dcc6a8', { bevel: 0.06 });
      for (const x of [-0.75, 0, 0.75])
        for (const y of [1.2, 2.1]) m.box(x, y, 1, 0.3, 0.5, 0.1, { ...P.window, glow: 1 }, { bevel: 0.04 });
      m.hip(0, 3.2, 0, 2.9, 1.5, 2.4, P.coral, { flat: 0.1 });
      flag(m, 0, 4.6, 0, 1.2, P.gold, 1.8);
      for (const [x, h] of [
        [-1.9, 3.5],
        [1.9, 4.3],
        [-3.7, 1.9],
        [3.6, 2.3],
      ]) {
        // Roof and window are both placed from `h`, so a tower can be made taller in the table
        // alone. The window's centre at z 0.72 sits about on the tower's front (0.2 plus a radius
        // between 0.5 and 0.56), half sunk into the stone.
        m.drum(x, 0, 0.2, 0.56, h, '#d2bca0', { sides: 16, top: 0.5 });
        pointedRoof(m, x, h, 0.2, 0.72, 1.3, P.coral);
        m.box(x, h - 0.8, 0.72, 0.2, 0.4, 0.1, { ...P.window, glow: 1 }, { bevel: 0.03 });
      }
    });
    /* Where it already burns. */
    blaze(m, -4.2, 1.9, 0.2, 1.5);
    blaze(m, 4.6, 1.9, 0.2, 1.2);
    blaze(m, 3.6, 4, -4, 1.2);
    // Each plume starts above a fire, here 3.2 over the blaze at 1.9, and has to follow when that
    // fire is moved. The fire on the right wall has no smoke of its own.
    plume(m, -4.1, 3.2, -0.4, 0.46, '#5f4c60', { count: 8 });
    plume(m, 3.8, 5, -4.2, 0.36, '#5f4c60', { count: 6 });
  });
  /* The besiegers. */
  trebuchet(m, -4.6, -6.2, 8, 1.05);
  trebuchet(m, -1.9, -7.6, 4, 0.9);
  for (const [x, y, z, r] of [
    [-1.6, 4.1, -9, 0.24],
    [1.4, 4.9, -12, 0.24],
    [-3.4, 4.9, -12, 0.2],
  ]) {
    m.ball(x, y, z, r, P.fire, { sides: 12, glow: 1 });
    // Five shrinking sparks trail down to the left, so the shot seems to fly up towards the
    // citadel. The last has a quarter of the ball's radius; from i = 7 on the factor would be
    // negative.
    for (let i = 1; i < 6; i++)
      m.ball(x - i * 0.24, y - i * 0.09, z, r * (1 - i * 0.15), '#ffb04a', { sides: 9, glow: 0.9 });
  }
  actor(m, HEROES[5], -2.7, -0.9, 146);
  // A turn of 148 looks into the picture and to the right, where the citadel stands. The
  // alternating stride keeps the group from marching in step.
  for (const [i, [x, z]] of [
    [-4.3, -1.4],
    [-3.6, -2.4],
    [-4.9, -2.8],
    [-1.4, -2.8],
    [-2.3, -3.4],
    [-0.5, -3.8],
  ].entries())
    soldier(m, x, 0, z, 1, 148, { scale: 0.95, stride: i % 2 ? 0.1 : -0.1, skin: P.skin[i % 4] });
  m.at(4.2, 0, -4.6, { turn: 172, scale: 0.9 }, () => tank(m, 1));
  m.at(1.5, 0, -7, { turn: 168, scale: 0.84 }, () => tank(m, 1));
  flag(m, -3.3, 0, -2.6, 2.7, P.teal, 1.7);
  litter(m, { blade: '#7f8048', stone: '#8f7f78' });
}

/* --- Ruins come out of the sand ----------------------------------------------------------------------------------------------- */

const PIT = [0.4, -6, 6, 4.3];
const SANDSTONE = '#e2b47c';

/** A guardian of old, buried to the chin. */
function colossus(m) {
  const [light, dark] = [SANDSTONE, '#2f7fa8'];
  m.ball(0, 1.25, 0, [1.15, 1.5, 1.05], light, { sides: 30, shade: 0.3 });
  for (const side of SIDES) {
    // Seven stripes of the headcloth, gold at both ends. Each lies 0.42 lower and 0.075 further
    // out than the one before; being 0.44 high, they overlap slightly and leave no gaps.
    for (let i = 0; i < 7; i++)
      m.at(side * (1.12 + i * 0.075), 2.2 - i * 0.42, -0.1, { roll: side * 10 }, () =>
        m.box(0, -0.2, 0, 0.66, 0.44, 1.3, i % 2 ? dark : P.gold, { bevel: 0.08 }),
      );
    m.ball(side * 0.42, 1.55, 0.93, [0.23, 0.12, 0.12], { ...P.wonder, glow: 0.7 }, { sides: 14 });
    m.at(side * 0.42, 1.78, 0.95, { roll: side * 9 }, () => m.box(0, -0.05, 0, 0.56, 0.11, 0.2, dark, { bevel: 0.04 }));
  }
  m.at(0, 2.62, 0, { pitch: -8 }, () => m.ball(0, 0, 0, [1.22, 0.52, 1.06], P.gold, { sides: 28 }));
  m.ring(0, 2.3, 0.04, 1.16, 0.14, dark);
  // Nose, mouth and cracks are all tones of `light`, by 1.05, 0.76 and 0.5, so another stone
  // colour carries over to them.
  m.box(0, 1.05, 1, 0.3, 0.62, 0.34, tone(light, 1.05), { bevel: 0.1 });
  m.box(0, 0.62, 0.96, 0.66, 0.13, 0.2, tone(light, 0.76), { bevel: 0.05 });
  m.at(0, 2.62, 1.02, { pitch: 8 }, () => m.crystal(0, 0, 0, 0.16, 0.62, P.wonder));
  /* Cracks and a broken cheek. */
  for (const [x, y, roll] of [
    [0.66, 1.1, 24],
    [-0.72, 2, -30],
  ])
    m.at(x, y, 0.82, { roll }, () => m.box(0, -0.25, 0, 0.05, 0.5, 0.2, tone(light, 0.5), { bevel: 0 }));
}

/** Poles and planks with ladders, `w` wide. */
function scaffold(m, w, floors) {
  // Six poles that start 0.6 below the scaffold's own zero, so their feet stay buried although the
  // pit floor is not level. They end 0.5 above the top deck and carry its rail.
  for (const x of [-w / 2, 0, w / 2])
    for (const z of [-0.35, 0.35]) m.beam([x, -0.6, z], [x, floors * 1.05 + 0.5, z], 0.045, P.wood);
  for (let i = 1; i <= floors; i++) {
    m.box(0, i * 1.05 - 0.1, 0, w + 0.3, 0.08, 0.86, P.plank, { bevel: 0.02 });
    m.beam([-w / 2, i * 1.05 + 0.38, 0.38], [w / 2, i * 1.05 + 0.38, 0.38], 0.03, P.rope);
  }
  for (const x of [-0.16, 0.16]) m.beam([w * 0.3 + x, -0.7, 0.75], [w * 0.3 + x, 1.2, 0.42], 0.03, P.darkWood);
  // The rungs follow the lean of the rails by hand: the rails lose 0.33 in z over a height of 1.9,
  // which is about 0.045 for each 0.26 step. Change the slope of the rails and these numbers must
  // change as well.
  for (let i = 0; i < 7; i++)
    m.beam(
      [w * 0.3 - 0.16, -0.6 + i * 0.26, 0.73 - i * 0.045],
      [w * 0.3 + 0.16, -0.6 + i * 0.26, 0.73 - i * 0.045],
      0.024,
      P.darkWood,
    );
}

function digSite(m) {
  const wet = linear('#b9824c');
  const [px, pz, rx, rz] = PIT;
  // Distance from the pit's centre, measured in its own radii: 0 in the middle and 1 on the rim,
  // for example at x 6.4, z -6 or at x 0.4, z -1.7. Digging, colouring and litter all use it, so
  // the pit keeps one outline.
  const inside = (x, z) => Math.hypot((x - px) / rx, (z - pz) / rz);
  // Each step takes 0.5 off the ground: the ledge between about 0.78 and 0.97 lies at -0.5 and the
  // floor within 0.73 at -1. The heights of the colossus, the scaffolds and the diggers are plain
  // numbers that rely on this depth.
  country(m, ['#f0c98c', '#e4b273'], {
    lift: 0.9,
    calm: -12,
    /* Two steps down. */
    dip: (x, z) => -0.5 * (rise(1.02, 0.97, inside(x, z)) + rise(0.78, 0.73, inside(x, z))),
    // The weights add up with depth: 0.5 on the ledge and 0.9 on the floor, so the deepest sand is
    // the darkest but never quite the plain wet colour.
    tint: (x, z, colour) =>
      blend(colour, wet, 0.5 * rise(1.03, 0.97, inside(x, z)) + 0.4 * rise(0.8, 0.72, inside(x, z))),
  });
  // A lathe with four sides and a profile that runs to radius 0 is a pyramid. Size 11 gives a
  // height of 9.02.
  for (const [x, z, size] of [
    [-15, -50, 11],
    [-3, -66, 9],
    [21, -56, 13],
  ])
    m.at(x, -0.2, z, { turn: 34 }, () =>
      m.lathe(
        0,
        0,
        0,
        [
          [size, 0],
          [0, size * 0.82],
        ],
        '#e0ae74',
        { sides: 4 },
      ),
    );
  m.at(px, -1.05, pz - 1.3, { scale: 1.2 }, () => colossus(m));
  m.at(px + 3, -1.2, pz + 0.2, { turn: -16 }, () => scaffold(m, 1.9, 2));
  m.at(px - 3.1, -1.2, pz - 0.2, { turn: 14 }, () => scaffold(m, 1.7, 1));
  for (const [x, z, h] of [
    [-5.4, -9.6, 2.3],
    [-6.7, -8.6, 1.3],
    [6.6, -10.4, 2.6],
    [7.8, -9, 1.2],
  ]) {
    m.drum(x, 0, z, 0.4, h, SANDSTONE, { sides: 12, top: 0.34 });
    m.box(x, h, z, 1, 0.26, 1, tone(SANDSTONE, 1.08), { bevel: 0.05 });
  }
  /* Those who dig, and what they found. */
  actor(m, CHAMPIONS[5], -3.5, -1.9, 34);
  actor(m, PARAGONS[10], 3.9, -1.9, -36);
  // The fixed heights match what each figure stands on. The upper deck of the right scaffold has
  // its top at -1.2 + 2.08 = 0.88, so that digger is at 0.92; the left deck is at -0.17 and its
  // digger at -0.1. Move a scaffold and its digger has to move too.
  for (const [i, [x, y, z, turn]] of [
    [px - 1.9, -1, pz + 0.9, 130],
    [px + 1.7, -1, pz + 1.1, 220],
    [px + 3.2, 0.92, pz + 0.2, 240],
    [px - 3, -0.1, pz - 0.1, 120],
    [px + 0.1, -1, pz + 2, 180],
    [-4.4, 0, -3.9, 100],
  ].entries())
    person(m, x, y, z, [P.teal, P.coral, P.ivory, P.orange][i % 4], turn, {
      hat: 'straw',
      holds: i % 3 ? 'tool' : 'board',
      scale: 1.75,
      seed: i,
    });
  tent(m, -6.2, 0, -5.2, 2, 1.5, 1.9, P.canvas, P.teal, 28);
  tent(m, 6.6, 0, -5, 2, 1.5, 1.9, P.ivory, P.coral, -24);
  m.at(5.2, 0, -2.2, { scale: 1.7 }, () => {
    crate(m, 0, 0, 0, 0.34, 14);
    basket(m, 0.42, 0, 0.06, P.gold, 0.3, -12);
  });
  m.at(-5.1, 0, -2.4, { scale: 1.6 }, () => {
    crate(m, 0, 0, 0, 0.36, -16);
    barrel(m, -0.34, 0, 0.05);
  });
  for (const [x, z, s] of [
    [-8, -9, 2.5],
    [9.2, -12, 2.8],
    [-10.6, -15, 2.9],
    [-4.9, -12, 2.2],
  ])
    palm(m, x, 0, z, s, '#6fa04a');
  flag(m, -3.9, 0, -4.4, 2.4, P.teal, 1.6);
  for (const x of [-2.3, 2.7]) lamp(m, x, 0, -1.7, 1.1);
  // The limit 1.05 lies just outside the 1.02 where the ground starts to drop, so no stones hang
  // over the edge of the pit.
  litter(m, { blade: null, stone: '#d09a62', free: (x, z) => inside(x, z) > 1.05 });
}

/* --- Ships in the storm ------------------------------------------------------------------------------------------------------- */

function stormBanner(m) {
  sea(m, ['#123a66', '#2f86a8', '#d8f0f2'], 0.95);
  /* The spire that everybody wants, on its rock. */
  m.at(4.6, -0.2, -17, { scale: 1.25 }, () => {
    m.rock(0, 0, 0, [3.2, 1.3, 2.2], '#4c5878', 3, { lumps: 2, jagged: 0.24 });
    m.rock(1.7, 0.2, 0.7, [1.5, 0.9, 1.1], '#5d6a8c', 5, { lumps: 1 });
    m.drum(-0.2, 0.9, 0, 0.8, 2.5, P.ivory, { top: 0.56, sides: 20 });
    // The bands shrink by 0.1 per unit of height, close to the tower's own taper of (0.8 - 0.56) /
    // 2.5 = 0.096, so they hug the wall at both heights.
    for (const y of [1.4, 2.4]) m.drum(-0.2, y, 0, 0.8 - (y - 0.9) * 0.1, 0.44, P.coral, { sides: 20, bevel: 0.01 });
    // From here each part rests on the one below: the tower ends at 0.9 + 2.5 = 3.4, the gallery
    // at 3.56 and the lantern at 4.16. Lantern and roof start 0.02 lower than that, which closes
    // the joints.
    m.drum(-0.2, 3.4, 0, 0.82, 0.16, P.navy, { sides: 18 });
    m.drum(-0.2, 3.54, 0, 0.46, 0.62, { ...P.lamp, glow: 1 }, { sides: 16 });
    pointedRoof(m, -0.2, 4.14, 0, 0.72, 0.8, P.navy);
  });
  m.at(-1.5, 0.1, -4.2, { turn: 62, roll: -9, pitch: -8, scale: 1.12 }, () =>
    ship(m, { hull: '#1f6c8c', cloth: '#f4ead2', stripe: '#2fb4c8', masts: 2, guns: true }),
  );
  m.at(3.5, 0, -7.4, { turn: -64, roll: 9, pitch: -5, scale: 1.02 }, () =>
    ship(m, { hull: '#8c3c34', cloth: '#f8ead6', stripe: P.coral, masts: 2, guns: true }),
  );
  m.at(-6.6, 0, -13, { turn: 70, roll: -7, scale: 1.1 }, () =>
    ship(m, { hull: '#1f6c8c', cloth: '#f4ead2', stripe: '#2fb4c8' }),
  );
  lightning(m, -8.6, 15, -40, 1.6, 4);
  lightning(m, 17, 15, -44, 1.4, 9);
  /* Spray at the bows. */
  const next = random(3);
  // `side` is the direction in which the spray is thrown, the way each ship is heading. Both bows
  // draw from one seeded sequence, so another number of drops at the first changes the spray at
  // the second.
  for (const [x, z, side] of [
    [0.5, -3.5, 1],
    [1.9, -6.9, -1],
  ])
    for (let i = 0; i < 60; i++) {
      // `out` ties height to distance: near 0 a drop may fly high, near 1 it is left at 0.05, just
      // over the water. Each drop takes four numbers in a fixed order, so an extra call would
      // reshuffle all that follow.
      const out = next();
      m.ball(
        x + side * (out * 1.1 - 0.3),
        0.05 + next() * (1 - out) * 0.9,
        z + next() * 0.5,
        0.02 + 0.045 * next(),
        '#eafafc',
        {
          sides: 6,
        },
      );
    }
}

/** Rows of cloud over the whole sky, the lowest in front. */
const THUNDERHEADS = Array.from({ length: 24 }, (_, i) => [
  ((i * 0.618) % 1) * 1.16 - 0.08,
  0.3 - 0.05 * Math.floor(i / 5) + 0.03 * ((i * 0.377) % 1),
  0.24 + 0.12 * ((i * 0.754) % 1),
]);

/* ------------------------------------------------------------------------------------------------------------------------------ */

const cover = (draw, retouch, stage = {}) => ({
  cell: [1280, 540],
  stage: { ...COVER, ...stage },
  quality: 0.77,
  cells: [{ draw, retouch }],
});

/**
 * One sheet with a single wide cell for each cover. The stage is laid over COVER field by field,
 * so `haze` and `lens` replace the whole object and must be complete; the joint front passes none
 * and keeps COVER as it is. All skies are built on loading, which is why `cover` and THUNDERHEADS
 * must stand above. The dig site lowers the horizon to 0.29, and its sky gradient ends earlier to
 * suit, at 0.31 instead of 0.38.
 */
export const sheets = {
  'joint-front': cover(
    jointFront,
    air(
      [
        [0, '#4f9ada'],
        [0.38, '#fbe3b8'],
      ],
      { sun: [0.3, 0.2, 0.018, '#fff2c8'], clouds: [[0.56, 0.16, 0.2]] },
    ),
  ),
  'citadel-war': cover(
    citadelWar,
    air(
      [
        [0, '#3a3a78'],
        [0.2, '#a8607c'],
        [0.38, '#ffb070'],
      ],
      { sun: [0.36, 0.31, 0.03, '#ffe6a8'], wisps: '#ffc8a0', stars: 50 },
    ),
    {
      sun: '#ffb884',
      sunStrength: 2.9,
      skyTop: '#8f8ad0',
      skyHorizon: '#ffb898',
      haze: { colour: '#e8a088', from: 16, to: 90 },
      night: 0.6,
      glow: 0.9,
    },
  ),
  'dig-site': cover(
    digSite,
    air(
      [
        [0, '#4aa0d8'],
        [0.31, '#ffeccc'],
      ],
      { sun: [0.16, 0.14, 0.022, '#fff6d0'], clouds: [[0.78, 0.2, 0.16]] },
    ),
    { haze: { colour: '#f6dcb4', from: 18, to: 100 }, lens: { height: 3.5, back: 11, focal: 1.1, horizon: 0.29 } },
  ),
  'storm-banner': cover(
    stormBanner,
    air(
      [
        [0, '#232c5c'],
        [0.24, '#4a5f98'],
        [0.38, '#ffd49a'],
      ],
      { clouds: THUNDERHEADS, cloud: ['#8c94c4', '#363e74'] },
    ),
    {
      sun: '#ffe0b0',
      sunStrength: 2.7,
      skyTop: '#8fa8e8',
      skyHorizon: '#c8c0e0',
      haze: { colour: '#8f9cc4', from: 18, to: 90 },
      night: 0.6,
      glow: 0.9,
    },
  ),
};
