/** Where leagues fight: six divisions, from the recruits' yard to a palace above the clouds. The floor belongs to the fighters. */
import { ARENA, arenaFloor, column, fireBowl, pennants, spectator, stands } from '../../kit/arena.js';
import { goldenDome, tower, walls } from '../../kit/building.js';
import { air, hills, peaks } from '../../kit/field.js';
import { banner, pointedRoof } from '../../kit/fortress.js';
import { woodPine, woodTree } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { person } from '../../kit/people.js';
import { crate, dummy, fence, flag, sandbags, target } from '../../kit/things.js';
import { cloud } from '../../kit/vista.js';
import { cluster, PEARL, rift, ROSE_GLOW, skyIsland } from '../../kit/wonders.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/**
 * Calls draw for the left side with -1 and for the right with 1. Callers multiply x and turns by
 * it to mirror a piece, add it to a seed so that the two sides differ, and use its sign to choose
 * teal or coral.
 */
const both = (draw) => {
  draw(-1);
  draw(1);
};

/** Trees from x to x2 at depth z. */
function grove(m, x, x2, z, size, kinds = [woodPine, woodTree, woodPine]) {
  // Trees stand 0.42 apart and x2 itself is left out: from -7 to 7 that makes 34 trees, and none
  // when x2 is not above x. The depth steps back by 0, 0.66, 0.44 and 0.22 in turn, which breaks
  // up the row without random numbers.
  for (let i = 0; i * 0.42 < x2 - x; i++)
    kinds[i % kinds.length](m, x + i * 0.42, 0, z - ((i * 7) % 4) * 0.22, size * (0.85 + 0.1 * (i % 4)), i);
}

function recruitYard(m) {
  arenaFloor(m, ['#b9945f', '#a98553'], { mark: '#e8d2a0', beyond: '#86a552', rim: '#8a6a42' });
  peaks(
    m,
    '#93a9c6',
    [
      [-6.4, 2.4, 1.6],
      [-3, 2, 1.1],
      [0.4, 2.4, 1.7],
      [3.6, 2, 1.2],
      [6.6, 2.4, 1.6],
    ],
    { snow: '#fff6e6', z: -5 },
  );
  hills(m, '#86ad5c', [
    [-4.4, -4.6, 3, 0.95],
    [0.6, -5, 3, 1.1],
    [5, -4.6, 3, 0.9],
  ]);
  grove(m, -7, 7, -3.2, 0.85);
  /* The barracks with its porch, a watchtower, a stand of comrades. */
  m.at(-2.9, 0, -1.6, { scale: 0.86 }, () => {
    // The wall object gives back its top, and the roof is placed from that, so a change to the
    // wall height carries the roof along. Sizes in here are multiplied by the 0.86 of the
    // surrounding block.
    const hall = walls(m, 0, 0, 0, 3.6, 1.15, 1.3, P.cream, { plinth: P.stone });
    hall.left
      .timber(P.darkWood, 6)
      .windows(3, 0.42, { w: 0.32, h: 0.4, from: -0.6, span: 2.2 })
      .door(1.2, { w: 0.46, h: 0.8, paint: P.coral });
    // Lowered by 0.03 into the walls so that no slit opens under the roof.
    m.gable(0, hall.top - 0.03, 0, 1.8, 0.95, 4, P.coral, { alongX: true });
    flag(m, -1.6, 1.9, 0, 0.9, P.gold, 1.1);
  });
  m.at(3.6, 0, -1.7, { scale: 0.8 }, () => {
    // Both the position and the size are scaled by the block around them: the tower ends up at x
    // 3.6 + 1.4 * 0.8 = 4.72 and z -2.02.
    tower(m, 1.4, 0, -0.4, 0.46, 2, P.stone, P.coral, { pitch: 0.9 });
  });
  stands(m, 0.5, 3.9, -0.9, { rows: 2, stone: '#b98650', seed: 4 });
  // A rail in front of the stand. Its centre, 2.2, is the middle of the stand's span from 0.5 to
  // 3.9, so move the two together.
  m.box(2.2, 0, -0.5, 3.5, 0.34, 0.07, P.wood, { bevel: 0.02 });
  fence(m, -4.4, 0, -0.35, 2.6, 0);
  // The two strings meet at x 0.3, and the posts below use the same x values and depth. Change
  // these three places together.
  pennants(m, [-4.9, 2.1, -0.6], [0.3, 1.7, -0.6]);
  pennants(m, [0.3, 1.7, -0.6], [4.9, 2, -0.6]);
  for (const x of [-4.9, 0.3, 4.9]) m.drum(x, 0, -0.6, 0.045, x ? 2.1 : 1.8, P.darkWood, { sides: 7 });
  // The props of the yard keep to x 4.9 and beyond on both sides, which leaves the middle of the
  // floor free.
  both((s) => {
    target(m, s * 5.35, 0, 1, -s * 18, s < 0 ? P.teal : P.coral);
    m.at(s * 5.5, 0, 3.6, { scale: 1.5 }, () => dummy(m, 0, 0, 0));
    crate(m, s * 5.5, 0, 6.2, 0.5, 20 * s);
    sandbags(m, s * 4.9, 0, 20.8, 6, -s * 12, 2);
    bush(m, s * 5.8, 0, 19.8, 0.42, P.lightLeaf, 3);
  });
}

/**
 * The code picks from this list with a fixed remainder of 4, so a fifth colour would stay unused
 * and a shorter list would give undefined.
 */
const REDS = ['#c8663a', '#dd8650', '#b85832', '#e39a62'];

/** A tower of rock in bands. */
function butte(m, x, z, r, h, seed, foot = 0) {
  // One seeded series supplies the shift, turn and tone of the layers, so the same seed builds the
  // same rock. An extra call to next() would change what comes after it. Seeds have to be whole
  // and not negative, because they also take part in the index into REDS.
  const next = random(seed);
  // Six layers, each 0.06 higher than its step so that it reaches into the next one. The radius
  // shrinks in pairs, 1.08 and 1.07, then 0.92 and 0.91, then 0.76 and 0.75, which gives ledges
  // instead of a smooth cone. The top lies at foot + h - 0.04.
  for (let k = 0; k < 6; k++)
    m.at(x + (next() - 0.5) * 0.12 * r, foot + (k * h) / 6 - 0.1, z, { turn: next() * 60, scale: [1, 1, 0.8] }, () =>
      m.drum(
        0,
        0,
        0,
        r * (1.08 - 0.08 * k + 0.07 * (k % 2)),
        h / 6 + 0.06,
        tone(REDS[(k + seed) % 4], 0.92 + 0.16 * next()),
        {
          sides: 9,
          bevel: 0.07,
          shade: 0.2,
        },
      ),
    );
}

function redCanyon(m) {
  arenaFloor(m, ['#c79a68', '#b58653'], { mark: '#f0c48c', beyond: '#d3905a', rim: '#9a5a34' });
  for (const [i, [x, z, r, h]] of [
    [-6.2, -4.8, 1.7, 1.9],
    [-2.9, -5.4, 1.2, 1.4],
    [2.2, -5.4, 1.3, 1.5],
    [5.6, -4.8, 1.8, 2],
    [-0.4, -5.8, 0.7, 1],
  ].entries())
    butte(m, x, z, r, h, i + 2);
  // Adding s to the seed gives the left and right rocks different shapes: the first pair uses 6
  // and 8.
  both((s) => {
    butte(m, s * 4.7, -2, 1.35, 2.1, 7 + s);
    butte(m, s * 6.3, -0.6, 1.2, 2.5, 11 + s);
    butte(m, s * 2.9, -2.7, 0.75, 1.5, 15 + s);
    butte(m, s * 6.5, 2.6, 0.75, 1.3, 19 + s);
    butte(m, s * 6.5, 6, 0.7, 0.7, 23 + s);
  });
  /* A bridge of planks across the gap, with a few onlookers. */
  const next = random(6);
  for (let i = 0; i < 26; i++) {
    // Divided by 25, not 26, so that the last plank lands exactly on the far end, x 3.55.
    const t = i / 25;
    // The product 4 * t * (1 - t) is 0 at both ends and 1 in the middle, so the bridge hangs from
    // 1.75 down to 1.43.
    const y = 1.75 - 0.32 * 4 * t * (1 - t);
    m.box(-3.55 + t * 7.1, y, -2, 0.22, 0.06, 0.62, tone('#b98650', 0.86 + 0.2 * next()), { bevel: 0.015 });
    // Posts stand on planks 0, 5, 10, 15, 20 and 25, so both ends of the bridge have one.
    if (i % 5 === 0) m.beam([-3.55 + t * 7.1, y, -1.7], [-3.55 + t * 7.1, y + 0.34, -1.7], 0.03, P.darkWood);
  }
  for (let i = 0; i < 10; i++) {
    // The rope repeats the sag of the planks, since 1.28 is 4 * 0.32, and runs 0.33 above them, a
    // little below the tops of the posts. A change to the curve must be made here, in the planks
    // and in the onlookers.
    const at = (t) => [-3.55 + t * 7.1, 2.08 - 1.28 * t * (1 - t), -1.7];
    m.beam(at(i / 10), at((i + 1) / 10), 0.02, P.rope, { sides: 5 });
  }
  // The onlookers stand on the same curve, raised to 1.8 so that their feet meet the upper face of
  // the planks, which lies at 1.81. They draw on the same series as the planks, so a different
  // number of planks changes them too.
  for (const [i, t] of [0.2, 0.32, 0.47, 0.63, 0.75].entries())
    spectator(
      m,
      -3.55 + t * 7.1,
      1.8 - 1.28 * t * (1 - t),
      -1.95,
      [P.teal, P.ivory, P.gold.colour, P.coral, P.violet][i],
      next,
      1.35,
    );
  both((s) => banner(m, s * 4.5, 0.75, -0.85, 0.5, 1, s < 0 ? P.teal : P.coral));
  for (let i = 0; i < 14; i++) {
    // Odd pieces go to the right and even ones to the left, between 5.2 and 5.9 from the middle.
    // The cacti fall on 0, 4, 8 and 12, so all four stand on the left.
    const x = (i % 2 ? 1 : -1) * (5.2 + next() * 0.7);
    const z = 0.4 + next() * 13;
    if (i % 4 === 0) {
      m.drum(x, 0, z, 0.13, 0.8, '#6f9a4a', { sides: 9, bevel: 0.06 });
      m.beam([x, 0.42, z], [x + 0.28, 0.5, z], 0.075, '#6f9a4a');
      m.drum(x + 0.28, 0.42, z, 0.075, 0.34, '#7fab54', { sides: 8, bevel: 0.04 });
    } else m.rock(x, 0.04, z, 0.14 + 0.24 * next(), REDS[i % 4], i, { lumps: 0 });
  }
  both((s) => m.rock(s * 5.5, 0, 21.0, [0.9, 0.5, 0.5], '#a8572f', 4 + s, { lumps: 1 }));
}

const FROST = ['#cfe6f8', '#a9d2f0', '#8abfe8'];

function iceCrown(m) {
  arenaFloor(m, ['#a5bfd8', '#93afcd'], { mark: '#e6f4fd', beyond: '#dbe9f6', rim: '#6d8db4' });
  peaks(
    m,
    '#7d97c4',
    [
      [-6.4, 2.5, 1.8],
      [-3.4, 2, 1.3],
      [0.2, 2.4, 1.7],
      [3.2, 2, 1.3],
      [6.4, 2.5, 1.9],
    ],
    { snow: '#f4f9ff', z: -5 },
  );
  /* The crown: shards on a ring, tallest in the middle, banded with gold. */
  for (let i = -8; i <= 8; i++) {
    // The angle runs from -1.25 to 1.25 radians. The comparison below counts as 1 or 0, so even
    // shards gain 0.4: the middle one is 2.1 high, its neighbours about 1.68 and the outermost
    // about 1.13.
    const a = (i / 8) * 1.25;
    const h = 1.7 * Math.cos(a * 0.9) + 0.4 * (i % 2 === 0);
    // Math.abs is needed because the remainder of a negative number is negative in JavaScript and
    // would miss the list.
    const ice = { colour: FROST[Math.abs(i) % 3], rough: 0.2, glow: 0.12 };
    // The ring is flattened and opens towards the front: its middle lies at z -4, its ends near x
    // 5.1 and z -1.5. The shards lean up to 17.6 degrees, in opposite directions on the two sides.
    m.at(Math.sin(a) * 5.4, 0, -4 + (1 - Math.cos(a)) * 3.7, { roll: -i * 2.2 }, () => {
      m.crystal(0, -0.2, 0, 0.36, h, ice, { shade: 0.45 });
      m.crystal(0.3, -0.1, 0.2, 0.2, h * 0.5, tone(ice, 0.94), { shade: 0.45 });
    });
  }
  for (let i = -11; i <= 11; i++) {
    // Neighbours are 0.12 radians apart, about 0.6 at this radius, so blocks 0.66 wide overlap and
    // the wall has no gaps.
    const a = (i / 11) * 1.32;
    // The angle is in radians but turn takes degrees. The minus sign keeps the blocks along the
    // curve of the wall.
    m.at(Math.sin(a) * 5, 0, -3.4 + (1 - Math.cos(a)) * 3.5, { turn: (-a * 180) / Math.PI }, () => {
      m.box(0, 0, 0, 0.66, 0.62, 0.4, i % 2 ? '#c4dcf0' : '#d6e8f7', { bevel: 0.05 });
      m.box(0, 0.62, 0, 0.68, 0.08, 0.46, P.gold, { bevel: 0.02 });
      // This also holds for negative i, since -9 % 3 gives -0 and that equals 0. Seven blocks
      // carry a ball, the middle one among them.
      if (i % 3 === 0) m.ball(0, 0.82, 0, 0.12, { ...P.wonder, glow: 0.7 }, { sides: 12 });
    });
  }
  stands(m, -2.2, 2.2, -1.9, {
    rows: 2,
    y: 0.26,
    stone: '#d6e8f7',
    seed: 9,
    coats: ['#4c78c8', P.ivory, P.teal, P.violet, '#8fb8e8'],
  });
  both((s) => {
    fireBowl(m, s * 4.9, 1, { size: 1.1, flame: { colour: '#66d8ff', glow: 1 }, heart: '#e8fbff', stone: '#7f9cc2' });
    banner(m, s * 2.75, 0.3, -1.95, 0.5, 0.95, s < 0 ? P.teal : P.coral);
    for (const [z, size] of [
      [3.4, 0.6],
      [7.2, 0.46],
      [20.2, 0.72],
    ])
      cluster(m, s * 5.75, 0, z, size, { colour: '#a9dcf6', rough: 0.16, glow: 0.16 }, Math.round(z) + s);
    m.rock(s * 5.2, -0.05, 20.7, [0.9, 0.26, 0.5], '#f2f8fe', 3 + s, { lumps: 2 });
  });
}

function imperialFestival(m) {
  arenaFloor(m, ['#d0a468', '#c09257'], { mark: '#fff0cc', beyond: '#b98a58', rim: '#9a6a3c' });
  const next = random(5);
  // The crowd picks from all eight colours through next() * 8, while the petals use the first
  // seven. Adjust both if the list changes.
  const coats = [P.teal, P.coral, P.gold.colour, P.ivory, P.violet, P.mint, P.orange, '#4c78c8'];
  // Turns an angle and a radius into x and z on a ring around z 4.2, slightly flattened in depth.
  // Angle 0 is the far middle: radius 6.2 gives x 0 and z about -1.5.
  const at = (a, r) => [Math.sin(a) * r, 4.2 - Math.cos(a) * r * 0.92];
  for (let i = -24; i <= 24; i++) {
    const a = (i / 24) * 1.2;
    const turn = (-a * 180) / Math.PI;
    const [x, z] = at(a, 6.2);
    m.at(x, 0, z, { turn }, () => {
      m.box(0, 0, 0, 0.34, 0.72, 0.3, i % 2 ? '#c98a5a' : '#d79a68', { bevel: 0.02, shade: 0.3 });
      m.box(0, 0.7, 0, 0.36, 0.08, 0.38, P.ivory, { bevel: 0.02 });
    });
    // The middle is left out because the box of honour stands there. Banners hang at 6, 12, 18 and
    // 24 on both sides, teal at 6 and 18, coral at 12 and 24.
    if (i % 6 === 0 && i) m.at(x, 0, z, { turn }, () => banner(m, 0, 0.14, 0.19, 0.3, 0.46, i % 12 ? P.teal : P.coral));
    // Each row lies 0.5 further out and 0.24 higher. The blocks also widen by 0.03 a row, because
    // the same angle spans more ground at a larger radius.
    for (let row = 0; row < 4; row++) {
      const [sx, sz] = at(a, 6.6 + row * 0.5);
      m.at(sx, 0, sz, { turn }, () =>
        m.box(0, 0, 0, 0.42 + row * 0.03, 0.6 + row * 0.24, 0.54, row % 2 ? '#d8c3a2' : '#e6d4b4', { bevel: 0.02 }),
      );
      // Leaves about one seat in ten empty. A taken seat draws more numbers from the series, so
      // changing this limit also changes the spectators and petals that follow.
      if (next() > 0.1)
        m.at(sx, 0, sz, { turn }, () =>
          spectator(m, 0.05 * next(), 0.6 + row * 0.24, 0, coats[Math.floor(next() * 8)], next, 1.15),
        );
    }
  }
  for (let i = -9; i <= 9; i++) {
    const a = (i / 9) * 1.16;
    const [x, z] = at(a, 8.9);
    column(m, x, z, 1.75, P.ivory, { r: 0.08 });
    m.at(x, 1.8, z, { turn: (-a * 180) / Math.PI }, () => {
      // The columns stand about 1.15 apart at radius 8.9, so beams 1.2 wide join up into one ring.
      m.box(0, 0, 0, 1.2, 0.18, 0.3, '#e0ccaa', { bevel: 0.02 });
      m.box(0, 0.17, 0, 1.24, 0.08, 0.4, P.coral, { bevel: 0.02 });
    });
    if (i % 2 === 0) flag(m, x, 2.02, z, 0.5, [P.teal, P.gold, P.coral][Math.abs(i / 2) % 3], 0.8);
  }
  /* The box of honour. */
  m.at(0, 0, -2.3, { scale: 0.62 }, () => {
    // The heights in this block build on each other: the people and posts stand on its top at 1.5,
    // the posts end at 2.8, and the roof starts at 2.78 to close over them.
    m.box(0, 0, 0, 2.5, 1.5, 1.3, '#c9a27a', { bevel: 0.05 });
    both((s) => {
      banner(m, s * 0.78, 0.4, 0.7, 0.5, 0.85, s < 0 ? P.teal : P.coral);
      for (const z of [0.55, -0.55]) m.drum(s * 1.12, 1.5, z, 0.08, 1.3, P.gold, { sides: 10 });
    });
    // The pitch of 90 degrees tips the flat drum upright, so that it shows as a round shield on
    // the front.
    m.at(0, 0.9, 0.7, { pitch: 90 }, () => m.drum(0, 0, 0, 0.34, 0.1, P.gold, { sides: 22 }));
    m.hip(0, 2.78, 0, 2.8, 0.85, 1.7, P.violet);
    m.ball(0, 3.7, 0, 0.12, P.gold, { sides: 12 });
    for (const [i, x] of [-0.6, 0, 0.6].entries())
      person(m, x, 1.5, 0.3, [P.coral, P.gold.colour, P.teal][i], 0, {
        scale: 2,
        seed: i,
        hat: i === 1 ? P.gold : 'hair',
      });
  });
  both((s) => {
    fireBowl(m, s * 3.6, 0.3, { size: 0.95 });
    fireBowl(m, s * 5.5, 3.2, { size: 1.1 });
  });
  /* Petals from the stands, at the rim only. */
  for (let i = 0; i < 110; i++) {
    // A little more than a full turn, which is about 6.283 radians, so petals fall all the way
    // round.
    const a = next() * 6.3;
    // Stays between 0.95 and 1.15, so the petals keep to a band around an oval 5.4 by 6.6 and
    // leave its middle bare.
    const r = 0.95 + 0.2 * next();
    m.at(Math.sin(a) * 5.4 * r, 0.02, 7.2 + Math.cos(a) * 6.6 * r, { turn: next() * 180 }, () =>
      m.box(0, 0, 0, 0.09, 0.012, 0.055, coats[i % 7], { bevel: 0, shade: 0 }),
    );
  }
}

function amethystVarrow(m) {
  arenaFloor(m, ['#7b6a9c', '#6c5c8e'], { mark: '#c9a8f4', beyond: '#5d4c84', rim: '#44356a' });
  for (const [i, [x, z, r, h]] of [
    [-6.6, -4.4, 1.7, 1.7],
    [-4.2, -4.8, 1.3, 1.3],
    [4.2, -4.8, 1.3, 1.4],
    [6.6, -4.4, 1.7, 1.8],
    [-2.2, -5, 1, 0.9],
    [2.2, -5, 1, 0.8],
  ].entries())
    m.rock(x, 0.3, z, [r, h, r], ['#4b3f7c', '#41366c', '#564888'][i % 3], i + 1, { lumps: 1, jagged: 0.4 });
  rift(m, 0, 1.22, -2.4, 1.16);
  both((s) => {
    // The seeds of these clusters lie four apart, so adding or taking away 1 for the side still
    // gives ten different seeds.
    cluster(m, s * 3, 0, -2.2, 1.05, ROSE_GLOW, 3 + s);
    cluster(m, s * 4.6, 0, -1.5, 1.2, { colour: '#a564f0', rough: 0.16, glow: 0.3 }, 7 + s);
    cluster(m, s * 5.9, 0, 1.2, 0.85, { colour: '#ff86d8', rough: 0.16, glow: 0.3 }, 11 + s);
    cluster(m, s * 5.8, 0, 6.4, 0.5, ROSE_GLOW, 15 + s);
    cluster(m, s * 5.6, 0, 20.6, 0.8, { colour: '#a564f0', rough: 0.16, glow: 0.3 }, 19 + s);
    /* Stones that the rift holds up. */
    for (const [x, y, z, r] of [
      [1.9, 2.3, -2.6, 0.2],
      [3.1, 2.1, -3, 0.26],
      [5, 2.3, -2.8, 0.22],
    ])
      m.rock(s * x, y, z, [r, r * 0.8, r], '#5d4c84', Math.round(x * 3) + s, { lumps: 0 });
    m.rock(s * 1.6, 0.05, -2.2, 0.3, '#57476c', 3 + s, { lumps: 0 });
  });
}

function skyPalace(m) {
  arenaFloor(m, ['#b9aca2', '#ada09a'], { mark: P.gold.colour, lines: '#a99a8c', beyond: '#d9cfc2', rim: '#9a8c98' });
  /* A terrace above a sea of cloud, with the palace behind. */
  for (let i = 0; i < 11; i++)
    cloud(
      m,
      -7.4 + i * 1.5,
      -0.5 + 0.3 * (i % 2),
      -3.9 - (i % 3) * 0.6,
      0.8 + 0.2 * (i % 3),
      i % 2 ? '#ffffff' : '#f4e8f6',
    );
  m.at(0, 0, -2.9, { scale: 0.66 }, () => {
    // The palace is stacked by hand: the main drum ends at 1.5, the gold ring covers the joint,
    // the upper drum runs from 1.6 to 2.1 and the dome starts there. A new height means moving all
    // that stands above it.
    m.drum(0, 0, 0, 2, 1.5, PEARL, { sides: 26, shade: 0.3 });
    // There are as many windows as the drum has sides. Their centres lie at 1.96 and they are 0.1
    // deep, so the front stands just clear of the wall at radius 2.
    m.around(0, 0.5, 0, 26, () => m.box(0, 0, 1.96, 0.2, 0.7, 0.1, { ...P.window, glow: 0.6 }, { bevel: 0.03 }));
    m.drum(0, 1.5, 0, 2.1, 0.12, P.gold, { sides: 30 });
    m.drum(0, 1.6, 0, 1.2, 0.5, PEARL, { sides: 22 });
    goldenDome(m, 0, 2.1, 0, 1.2, 0.95, P.teal);
    both((s) => {
      for (const [x, h, r] of [
        [2.7, 2.3, 0.44],
        [4, 1.7, 0.38],
      ]) {
        m.drum(s * x, 0, 0, r, h, PEARL, { top: r * 0.8, sides: 14, shade: 0.3 });
        m.drum(s * x, h, 0, r * 0.9, 0.09, P.gold, { sides: 16 });
        // Starts 0.01 below the top of the gold ring so that the roof closes on it.
        pointedRoof(m, s * x, h + 0.08, 0, r * 1.05, r * 2, P.violet);
      }
    });
  });
  for (const s of [-1, 1])
    for (let i = 0; i < 4; i++) {
      const x = s * (2.5 + i * 0.98);
      column(m, x, -0.9, 1.2, P.ivory, { r: 0.09 });
      // Four columns need three beams, so the last column gets none. A beam is centred halfway to
      // the next column, 0.49 of the 0.98 step, and is 1.1 wide to reach over both. The space
      // between -2.5 and 2.5 stays open in front of the palace.
      if (i < 3) m.box(x + s * 0.49, 1.27, -0.9, 1.1, 0.12, 0.28, P.ivory, { bevel: 0.02 });
    }
  // Thirty-one posts from -6 to 6. The rail reaches 0.2 past both ends and sits 0.01 into the tops
  // of the posts.
  for (let i = -15; i <= 15; i++) m.drum(i * 0.4, 0, -0.5, 0.05, 0.34, P.ivory, { top: 0.04, sides: 8 });
  m.box(0, 0.33, -0.5, 12.4, 0.07, 0.16, P.ivory, { bevel: 0.02 });
  skyIsland(m, -4.3, 1.15, -4.4, 0.36, { seed: 3, dome: P.coral });
  skyIsland(m, 4.5, 1.05, -4.6, 0.4, { seed: 5, dome: P.violet });
  both((s) => {
    column(m, s * 5.6, 1.6, 2.2, P.ivory, { r: 0.17 });
    m.ball(s * 5.6, 2.5, 1.6, 0.22, { ...P.lamp, glow: 0.8 }, { sides: 16 });
    column(m, s * 5.75, 7, 0.8, P.ivory, { r: 0.17 });
    m.ball(s * 5.75, 1.1, 7, 0.2, { ...P.lamp, glow: 0.8 }, { sides: 16 });
    bush(m, s * 5.4, 0, 20.8, 0.42, '#8fbf6a', 2);
    for (let k = 0; k < 12; k++)
      m.ball(
        s * (4.9 + 0.09 * k),
        0.3 + 0.1 * (k % 3),
        20.6 + 0.1 * (k % 4),
        0.06,
        ['#ffd0e0', P.white, '#ffe08a'][k % 3],
        { sides: 8 },
      );
  });
}

/**
 * Spread into the stage of the ice arena ahead of its haze.
 */
const COLD = { sun: '#f4f0ff', sunStrength: 2.9, skyTop: '#b4d0ff', skyHorizon: '#e6ecff' };

/**
 * Two columns by three rows hold exactly these six cells, so a further arena needs another row.
 * Each cell brings its own light and its own sky, whose colour stops rise from 0.
 */
export const sheets = {
  arenas: {
    columns: 2,
    rows: 3,
    cell: [840, 555],
    quality: 0.77,
    stage: ARENA,
    cells: [
      {
        draw: recruitYard,
        stage: { haze: { colour: '#dcebf2', from: 3, to: 16 } },
        retouch: air(
          [
            [0, '#4f9fdc'],
            [0.2, '#b8e2f2'],
            [0.3, '#fff2d8'],
          ],
          {
            clouds: [
              [0.2, 0.09, 0.2],
              [0.72, 0.07, 0.17],
            ],
            seed: 2,
          },
        ),
      },
      {
        draw: redCanyon,
        stage: { haze: { colour: '#ffd9ae', from: 3, to: 15 }, sun: '#ffd9a4' },
        retouch: air(
          [
            [0, '#3f9bd0'],
            [0.16, '#a6d8dc'],
            [0.3, '#ffe3b4'],
          ],
          { clouds: [[0.42, 0.08, 0.16]], cloud: ['#fff4e0', '#e8b894'], seed: 4 },
        ),
      },
      {
        draw: iceCrown,
        stage: { ...COLD, haze: { colour: '#dce9fa', from: 3, to: 18 } },
        retouch: air(
          [
            [0, '#3a6cb8'],
            [0.18, '#8fbce8'],
            [0.32, '#eaf4ff'],
          ],
          { wisps: '#ffffff', band: [0.02, 0.25], seed: 6 },
        ),
      },
      {
        draw: imperialFestival,
        stage: { sun: '#ffdca8' },
        retouch: air(
          [
            [0, '#4a8ed4'],
            [0.16, '#a8d4ee'],
            [0.3, '#ffeccb'],
          ],
          {
            clouds: [
              [0.3, 0.09, 0.2],
              [0.8, 0.08, 0.18],
            ],
            seed: 8,
          },
        ),
      },
      {
        draw: amethystVarrow,
        stage: {
          sun: '#e4ccff',
          sunStrength: 2.4,
          skyTop: '#a89aff',
          skyHorizon: '#ffa8e4',
          haze: { colour: '#8a5ec0', from: 3, to: 20 },
          glow: 0.8,
        },
        retouch: air(
          [
            [0, '#1f1850'],
            [0.18, '#5a3a9c'],
            [0.34, '#d07cc8'],
          ],
          { stars: 90, wisps: '#c98cff', band: [0.03, 0.28], seed: 10 },
        ),
      },
      {
        draw: skyPalace,
        stage: {
          sun: '#ffd9b0',
          skyTop: '#c0c8ff',
          skyHorizon: '#ffdcd0',
          haze: { colour: '#ffe6dc', from: 4, to: 20 },
        },
        retouch: air(
          [
            [0, '#4a7fd8'],
            [0.18, '#a9b8f0'],
            [0.34, '#ffd8c8'],
          ],
          {
            clouds: [
              [0.13, 0.1, 0.18],
              [0.86, 0.13, 0.2],
            ],
            cloud: ['#fff2ea', '#d3b4dc'],
            seed: 12,
          },
        ),
      },
    ],
  },
};
