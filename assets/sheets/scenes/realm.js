/** Headings of the strategic screens: the realm's regions, what alliances build and plan there, and its seasons. */
import { column, fireBowl, pennants } from '../../kit/arena.js';
import { battlements, chimney, cottage, goldenDome, tower, walls } from '../../kit/building.js';
import { stalker, wing } from '../../kit/creatures.js';
import { air } from '../../kit/field.js';
import { banner, curtain, drumTower, gate, guards, hedgehog } from '../../kit/fortress.js';
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { blend, patches, rise, woodPine } from '../../kit/land.js';
import { bush, palm, tree } from '../../kit/nature.js';
import {
  actor,
  blaze,
  country,
  HEADING,
  lightning,
  litter,
  massif,
  plume,
  sea,
  winding,
  woodland,
} from '../../kit/panorama.js';
import { person } from '../../kit/people.js';
import { ship } from '../../kit/ships.js';
import { star } from '../../kit/signs.js';
import { CLIMATES, SITES } from '../../kit/sites.js';
import { barrel, basket, bars, crate, flag, lamp, sandbags } from '../../kit/things.js';
import { greenhouses } from '../../kit/town/greenhouses.js';
import { market } from '../../kit/town/market.js';
import { lorry, soldier, tank } from '../../kit/vehicles.js';
import { aurora, cluster, rift, ROSE_GLOW, spire } from '../../kit/wonders.js';
import { random } from '../../studio/numbers.js';
import { linear, P, tone } from '../../studio/palette.js';

/**
 * Signs for mirroring: loops multiply x, and often a turn, by `side`, so -1 gives the left half of
 * a scene and 1 the right. Several scenes also pick teal for `side < 0` and coral otherwise, which
 * ties the colour to the half as well.
 */
const SIDES = [-1, 1];
/** Town models show their corner to the town's camera; this turns it towards us. */
const FRONT = -45;
/**
 * Handed to each `country` and `sea` call through the shorthand property, so the name must stay
 * `near`. The `woodland` and `litter` calls set a `near` of their own and do not follow this
 * value.
 */
const near = 8;

/** A company of soldiers in ranks, `wide` by `deep`. */
function company(m, x, z, turn, grade, { wide = 3, deep = 2, gap = 0.8, scale = 1.1 } = {}) {
  // Row 0 is the front rank and stands on the given point; each further rank goes back by gap *
  // 1.25, which is 1 at the default gap. Files are centred, so three abreast stand at -0.8, 0 and
  // 0.8, and odd ranks shift by 0.2 to look less rigid. Every soldier is placed inside the same
  // turned frame, so the block wheels about the middle of its front rank. Stride flips with the
  // parity of row plus file, so neighbours are out of step.
  for (let row = 0; row < deep; row++)
    for (let i = 0; i < wide; i++)
      m.at(x, 0, z, { turn }, () =>
        soldier(m, (i - (wide - 1) / 2) * gap + 0.2 * (row % 2), 0, -row * gap * 1.25, grade, 0, {
          scale,
          stride: (row + i) % 2 ? 0.09 : -0.09,
          skin: P.skin[(row * 2 + i) % 4],
        }),
      );
}

/* --- The five regions and the war --------------------------------------------------------------------------------------------- */

const snowed = (m, x, z, size, i) => {
  woodPine(m, x, 0, z, size, i);
  // The snow sits on the crown as a second cone whose measures all scale with the tree. At size 2
  // it starts at 1.56, is 0.44 in radius and ends at 2.52.
  m.cone(x, size * 0.78, z, size * 0.22, size * 0.48, '#f4f8fd', { sides: 7 });
};

function borealis(m) {
  const ice = linear('#8fd0ee');
  // The path gives the river's x for a depth z. `country` gets no path here: the river exists only
  // in the tint, which is ice up to about 1 from that line and has faded into snow by 1.35. The
  // patches term shifts that distance by up to 0.3 of its value, so the banks are uneven.
  const path = winding(1.6, -0.4);
  country(m, ['#eef4fc', '#cfdff2'], {
    near,
    lift: 0.5,
    /* A frozen river. */
    tint: (x, z, colour) => blend(ice, colour, rise(1, 1.35, Math.abs(x - path(z)) + 0.3 * patches(x, z, 1))),
  });
  massif(m, -22, -48, 26, 17, { rock: '#7f93b8', foot: '#c8d8ec', snowline: 0.3, seed: 3 });
  massif(m, 23, -52, 27, 20, { rock: '#7f93b8', foot: '#c8d8ec', snowline: 0.3, seed: 7 });
  // The default tree is replaced by a snowed pine through `draw`; the wrapper is needed because
  // `snowed` also wants `m` as its first argument. The clearance of 5.6 leaves room for the keep,
  // whose right roof reaches to about x 5, and for the crystals on the left.
  woodland(m, { near: -4, clear: () => 5.6, count: 56, size: 2.1, draw: (x, z, size, i) => snowed(m, x, z, size, i) });
  /* A keep of grey stone and crystal holds the pass. */
  m.at(2.9, 0, -6.4, () => {
    const stone = '#b4c2d8';
    m.drum(0, 0, 0, 1.9, 0.4, tone(stone, 0.85), { sides: 10 });
    for (const [x, z, h] of [
      [-1.3, 0.7, 2.3],
      [1.3, 0.7, 2.3],
      [0, -0.8, 3.6],
    ]) {
      m.drum(x, 0.3, z, 0.6, h, stone, { sides: 14, top: 0.52 });
      m.cone(x, 0.3 + h, z, 0.78, 1.15, '#4f86c4', { sides: 12 });
      // The snow cone begins 0.45 above the foot of the roof and ends 0.04 above its tip, so white
      // shows at the peak. For the tower of 3.6 the roof runs from 3.9 to 5.05 and the snow from
      // 4.35 to 5.09. Change the height of one and the other must follow.
      m.cone(x, 0.75 + h, z, 0.46, 0.74, '#f6fafe', { sides: 12 });
      m.box(x, h - 0.4, z + 0.52, 0.2, 0.42, 0.12, P.window, { bevel: 0.03 });
    }
    m.box(0, 0.3, 0.7, 2, 1.3, 0.5, stone, { bevel: 0.05 });
    // The wall is 0.5 deep around z 0.7, so its face lies at 0.95; the gate is set just in front
    // of it so that it isn't buried in the stone.
    m.at(0, 0.3, 0.96, () => gate(m, 0.8, 0.95, { arch: stone }));
    m.box(0, 1.58, 0.7, 2.1, 0.14, 0.66, '#f6fafe', { bevel: 0.06 });
  });
  cluster(m, -3.5, 0, -2.4, 0.85);
  // The `undefined` only holds the place of the colour argument, so that 4 lands in the last
  // parameter, where the other scenes pass a number that varies from cluster to cluster.
  cluster(m, -4.5, 0, -3.6, 1.2, undefined, 4);
  actor(m, PARAGONS[2], -1.9, -0.2, 40, { scale: 0.34 });
  flag(m, 0.9, 0, -4.2, 2.4, '#8edcff', 1.8);
  litter(m, { blade: null, stone: '#ffffff', near: 7 });
}

function mesa(m, x, z, r, h, seed) {
  // One draw is taken for each layer, from the bottom up. Another call to `next` inside the loop
  // would move the layers that come after it.
  const next = random(seed);
  const HUES = ['#c8703c', '#e08c4e', '#b8602f', '#e8a060'];
  // Six bands are stacked with a small overlap so no gap shows. With h = 8 the second runs from
  // 1.23 to 2.63 and the third starts at 2.57. The lowest is sunk by 0.1 into the ground. The
  // radius factors go 1.1, 1.09, 0.96, 0.95, 0.82, 0.81, so the bands pair up into three steps
  // instead of a smooth taper.
  for (let k = 0; k < 6; k++)
    m.drum(
      x + (next() - 0.5) * 0.3,
      (k * h) / 6 - 0.1,
      z,
      r * (1.1 - 0.07 * k + 0.06 * (k % 2)),
      h / 6 + 0.06,
      HUES[k % 4],
      {
        sides: 11,
        bevel: 0.12,
        shade: 0.16,
      },
    );
}

function amberfall(m) {
  const water = linear('#3fb8c8');
  // Distance measured in units of the pool's own ellipse: it is 0 at (-1, -0.6) and about 1 on the
  // shore, 2.3 away along x or 1.1 along z, with patches to roughen the line. Both the tint and
  // the litter below read it, so moving the pool here moves its banks and its stone-free zone too.
  const pool = (x, z) => Math.hypot((x + 1) / 2.3, (z + 0.6) / 1.1) + 0.08 * patches(x, z, 0.8);
  country(m, ['#f2c684', '#e6a862'], {
    near,
    lift: 0.8,
    calm: -9,
    // The inner blend settles water against green, and the outer one lays the result over the
    // sand. Going outwards, the value gives water below 0.9, green from 1 to 1.06 and plain sand
    // from 1.3. The litter starts at 1.2, where the green is already giving way.
    tint: (x, z, colour) =>
      blend(blend(water, linear('#7fa04e'), rise(0.9, 1, pool(x, z))), colour, rise(1.06, 1.3, pool(x, z))),
  });
  // The seed comes from the radius, so a mesa keeps its shape when it is moved but changes when it
  // is resized: 3.4 gives 34 and 4.6 gives 46. The two of radius 5 both get 50, and differ in
  // height and place only.
  for (const [x, z, r, h] of [
    [-13, -26, 4, 8],
    [-7, -34, 3.4, 6],
    [12, -28, 4.6, 8.6],
    [19, -38, 5, 9],
    [4, -44, 5, 6],
  ])
    mesa(m, x, z, r, h, Math.round(r * 10));
  /* A domed town on the caravan's way. */
  m.at(1.5, 0, -5.6, { scale: 1.1 }, () => {
    const wall = '#f2d8a6';
    m.box(0, 0, 0, 4.6, 0.9, 1.4, tone(wall, 0.92), { bevel: 0.06 });
    battlements(m, 0, 0.9, 0, 4.6, 1.4, wall, 9);
    m.drum(0, 0.5, -0.9, 1.25, 1.5, wall, { sides: 24 });
    goldenDome(m, 0, 2, -0.9, 1.2, 1.05, P.coral);
    for (const x of [-1.9, 1.9]) {
      m.drum(x, 0, -0.6, 0.42, 2.5, wall, { sides: 14, top: 0.34 });
      goldenDome(m, x, 2.5, -0.6, 0.44, 0.5, P.gold, { ribs: 0 });
    }
    // The front block reaches to z 0.7, so 0.72 puts the gate a hair before its face. Changing the
    // block's depth of 1.4 means moving the gate as well.
    m.at(0, 0, 0.72, () => gate(m, 0.9, 0.78, { arch: wall }));
  });
  for (const [x, z, s] of [
    [-3.7, -1, 3],
    [-3, -2, 2.5],
    [4.9, -3.2, 3],
    [6, -4.6, 3],
  ])
    palm(m, x, 0, z, s, '#7fae48');
  for (const [i, [x, z]] of [
    [-4.9, 0.4],
    [5.2, -0.6],
    [2.9, -1.2],
  ].entries())
    cluster(m, x, 0, z, 0.55, { colour: '#ffac3a', glow: 0.3, rough: 0.2 }, i + 2);
  actor(m, PARAGONS[10], 4, 0, -34, { scale: 0.34 });
  person(m, -2.9, 0, 0.9, P.coral, 120, { hat: 'straw', scale: 2.8 });
  litter(m, { blade: null, stone: '#d0925a', near: 7, free: (x, z) => pool(x, z) > 1.2 });
}

function azureBay(m) {
  sea(m, ['#1f86b8', '#46bcd2', '#e4fbf8'], 0.16, { near, seed: 4 });
  /* The town climbs the shore on the right; a mole reaches out from it. */
  for (const [x, z, rx, ry, rz, paint] of [
    [7.4, -8.4, 5.6, 1.5, 4.4, '#f0dba6'],
    [8, -9.6, 5.2, 2.8, 4.4, '#8fb25a'],
    [11, -13, 7, 5, 5, '#7aa04e'],
    [-9.6, -17, 4.6, 1.5, 2.8, '#8fb25a'],
  ])
    m.rock(x, -0.2, z, [rx, ry, rz], paint, Math.round(rx * 3), { lumps: 2, jagged: 0.12, shade: 0.2 });
  // The heights follow the rocks placed above, which are not measured here, so each house has its
  // own y. The extra 0.2 taken off sinks its foot into the slope and hides a gap on the low side.
  // The turn runs from -35 for the first to -59 for the seventh, so the street doesn't look
  // copied.
  for (const [i, [x, y, z]] of [
    [3.8, 0.9, -5.4],
    [5.1, 1, -5],
    [4.4, 1.9, -6.8],
    [5.9, 2.1, -6.6],
    [7.2, 1.5, -5.2],
    [5.2, 2.7, -8.3],
    [6.9, 2.9, -8.2],
  ].entries())
    cottage(m, x, y - 0.2, z, -35 - i * 4, [P.teal, P.coral, '#3f9fc8'][i % 3], { scale: 1.15, wall: P.white });
  m.box(1.9, -0.3, -4, 3.2, 0.62, 0.9, P.stone, { bevel: 0.06 });
  // The mole's top is at 0.32, so a foot at 0.3 is just set into it. The parts stack without gaps
  // in local units: shaft to 2.6, gallery to 2.7, lamp to 3.1, roof to 3.56. A change to one
  // height shifts those above it. The scale of 0.8 then shrinks the whole.
  m.at(0.6, 0.3, -4, { scale: 0.8 }, () => {
    m.drum(0, 0, 0, 0.5, 2.6, P.white, { top: 0.36, sides: 18 });
    for (const y of [0.5, 1.4]) m.drum(0, y, 0, 0.47 - y * 0.04, 0.44, P.coral, { sides: 18, bevel: 0.01 });
    m.drum(0, 2.6, 0, 0.52, 0.1, P.navy, { sides: 16 });
    m.drum(0, 2.7, 0, 0.28, 0.4, { ...P.lamp, glow: 1 }, { sides: 14 });
    m.cone(0, 3.1, 0, 0.46, 0.46, P.coral, { sides: 12 });
  });
  m.at(-2.7, 0.02, -1.7, { turn: 62, roll: -3, scale: 1.12 }, () =>
    ship(m, { hull: P.teal, cloth: P.white, stripe: '#3fb8d8', masts: 2 }),
  );
  m.at(-5.4, 0, -9, { turn: 96, scale: 1.05 }, () => ship(m, { hull: P.wood, cloth: P.white, stripe: P.coral }));
  m.at(-0.8, 0, -12, { turn: 80, scale: 1 }, () => ship(m, { hull: P.navy, cloth: P.white, stripe: P.teal }));
  for (const [x, y, z, s] of [
    [3, 0.8, -4.8, 2],
    [6.4, 0.9, -4.2, 2.3],
    [-8.6, 0.9, -15.4, 2.6],
    [-10.4, 1, -15.6, 2.4],
  ])
    palm(m, x, y - 0.2, z, s, '#5fa848');
}

/** A tree as old as the realm, with a house in its crown. */
function elder(m, x, z, size, house, seed) {
  m.at(x, 0, z, { scale: size, turn: seed * 20 }, () => {
    m.lathe(
      0,
      0,
      0,
      [
        [0.9, 0],
        [0.52, 0.5],
        [0.42, 1.8],
        [0.56, 3],
      ],
      '#8a6240',
      { sides: 11 },
    );
    // One root is drawn and repeated five times around the trunk: it leaves the bark at 0.45 and
    // thins out until it reaches the ground 1.25 from the centre.
    m.around(0, 0, 0, 5, () => m.beam([0, 0.45, 0.3], [0, 0, 1.25], 0.2, '#7d5636', { end: 0.08 }));
    for (const [a, b, c, r, paint] of [
      [0, 3.7, 0, 1.5, P.leaf],
      [1.2, 3.3, 0.2, 1, '#5a9e4a'],
      [-1.2, 3.2, 0.3, 1.05, '#468c46'],
      [0.2, 4.6, 0, 1.05, P.lightLeaf],
      [0.1, 3.1, 0.9, 0.8, '#6aaa4c'],
    ])
      m.rock(a, b, c, [r, r * 0.8, r], paint, seed + Math.round(r * 9), { lumps: 2, jagged: 0.2, shade: 0.4 });
  });
  // Leaving out the roof colour gives a bare tree, since `house` is both the switch and the paint.
  if (!house) return;
  // The house stands outside the tree's own frame, so it takes neither the tree's turn nor its
  // scale and keeps facing front. Only its place follows the size: a tree of 1.12 holds it at
  // 1.68, one of 1.26 at 1.89.
  m.at(x, size * 1.5, z + 0.5 * size, () => {
    m.drum(0, -0.1, 0, 0.85, 0.14, P.plank, { sides: 12 });
    cottage(m, 0, 0, 0, 0, house, { scale: 0.95, wall: P.canvas });
    // The ladder has a fixed length: the last rung lies 1.98 below the floor and the ropes end at
    // 2.3 below. At the sizes used that is under ground level, so the ladder meets the earth. A
    // tree larger than about 1.53 would leave it hanging.
    for (let i = 0; i < 8; i++) m.box(0.66, -0.3 - i * 0.24, 0.6, 0.34, 0.04, 0.1, P.plank, { bevel: 0.01 });
    for (const side of SIDES) m.beam([0.66 + side * 0.17, -0.1, 0.6], [0.66 + side * 0.17, -2.3, 0.62], 0.02, P.rope);
  });
}

function briarwood(m) {
  country(m, ['#70934a', '#577d40'], { near, way: '#cba877', path: winding(1.5), wide: 0.8, lift: 0.4 });
  // The clearance grows with depth because z is negative: 1.84 at -6 and 3.2 at -40. The gap
  // between the trees thus stays readable far back in the picture.
  woodland(m, { near: -6, far: -40, clear: (z) => 1.6 - z * 0.04, count: 150, size: 2.9 });
  elder(m, -3.5, -3.8, 1.12, P.coral, 3);
  elder(m, 3.6, -4.6, 1.26, P.teal, 6);
  /* A rope bridge from crown to crown. */
  const at = (t) => [-2.7 + 5.2 * t, 1.75 + 0.1 * t - 1.3 * t * (1 - t), -3.2 - 0.8 * t];
  // `at` runs from the left crown at t = 0 to the right one at t = 1. The term 1.3 * t * (1 - t)
  // is zero at both ends and takes off 0.325 in the middle, which is the sag. The end points are
  // plain numbers matched to the two houses, so moving or resizing a tree means changing them too.
  // Planks sit at the middle of each of the 19 steps.
  for (let i = 0; i < 19; i++) {
    const [x, y, z] = at((i + 0.5) / 19);
    m.box(x, y, z, 0.22, 0.05, 0.5, P.plank, { bevel: 0.01 });
    for (const side of SIDES) {
      // The hand ropes use the ends of each step, not its middle, so each piece starts exactly
      // where the last one stopped. They run 0.42 above the deck and 0.26 to either side, just
      // past the edge of planks 0.5 wide.
      const [a, b] = [at(i / 19), at((i + 1) / 19)].map(([u, v, w]) => [u, v + 0.42, w + side * 0.26]);
      m.beam(a, b, 0.018, P.rope, { sides: 5 });
    }
  }
  /* Briars as thick as an arm. */
  for (const side of SIDES)
    for (let i = 0; i < 9; i++) {
      const a = (i / 9) * Math.PI;
      const to = ((i + 1) / 9) * Math.PI;
      // Half a circle of nine pieces, mirrored by `side`: from |x| 4.5 on the ground, up to 1.5 at
      // the top, and down again at 7.9. The depth depends on i and not on t, so each piece lies
      // 0.05 behind the one before; the stem's thickness of 0.13 covers that step. A thorn is set
      // on each joint.
      const on = (t) => [side * 6.2 - side * Math.cos(t) * 1.7, Math.sin(t) * 1.5, 0.5 - i * 0.05];
      m.beam(on(a), on(to), 0.13, '#5d7a3a', { sides: 8 });
      m.at(...on(to), { roll: i * 50 }, () => m.cone(0, 0.08, 0, 0.06, 0.26, P.bone, { sides: 5 }));
    }
  actor(m, PARAGONS[0], -1.1, 0.3, 30, { scale: 0.34 });
  actor(m, HEROES[4], 1.4, -0.7, -24, { scale: 0.33 });
  // Multiples of 0.618 taken modulo 1 scatter the heights evenly without a random source: the
  // first lights hang at 0.8, 1.67 and 1.13. The range is 0.8 to 2.2, and the depth cycles through
  // four planes.
  for (let i = 0; i < 16; i++)
    m.ball(
      -5 + i * 0.7,
      0.8 + 1.4 * ((i * 0.618) % 1),
      -1.5 - (i % 4),
      0.045,
      { colour: '#e8ff9a', glow: 1 },
      { sides: 7 },
    );
  const next = random(5);
  // Bushes alternate sides and keep at least 2.6 from the middle, so they frame the foreground
  // without covering the two figures. Each takes three draws in the order x, z, size, and that
  // order is part of the picture.
  for (let i = 0; i < 26; i++)
    bush(
      m,
      (i % 2 ? 1 : -1) * (2.6 + next() * 4),
      0,
      1.5 + next() * 6,
      0.24 + next() * 0.2,
      i % 3 ? P.leaf : P.lightLeaf,
      i,
    );
  litter(m, { near: 7, blade: '#8fb84e' });
}

function capital(m) {
  country(m, ['#8fac5f', '#7c9c54'], { near, way: '#eadcc0', path: () => 0, wide: 1.9, lift: 0.2 });
  massif(m, -26, -60, 26, 12, { rock: '#a4aec8', seed: 2 });
  massif(m, 26, -60, 26, 12, { rock: '#a4aec8', seed: 6 });
  const wall = '#f4e8d0';
  m.at(0, 0, -8.6, () => {
    // Each step is 0.15 higher, 0.35 narrower and 0.2 further back than the last. A thickness of
    // 0.16 makes it bite 0.01 into the one below, so no slit appears. The tone rises from 0.88 to
    // 1.03, which keeps the edges apart in flat light.
    for (let i = 0; i < 6; i++)
      m.box(0, i * 0.15, 1.6 - i * 0.2, 5.4 - i * 0.35, 0.16, 2.6, tone(wall, 0.88 + 0.03 * i), { bevel: 0.03 });
    m.box(0, 0.7, -0.6, 5.6, 2, 2.4, wall, { bevel: 0.06 });
    m.box(0, 2.6, -0.6, 5.9, 0.2, 2.7, P.gold, { bevel: 0.05 });
    for (let i = 0; i < 6; i++) column(m, -2.2 + i * 0.88, 0.95, 1.9, P.white, { y: 0.8, r: 0.17 });
    m.drum(0, 2.7, -0.6, 1.35, 0.8, wall, { sides: 28 });
    // Twelve windows around the drum. Their centres lie at 1.34, just inside the wall's 1.35, so
    // with a depth of 0.08 only about 0.03 stands proud.
    m.around(0, 2.8, -0.6, 12, () => m.box(0, 0, 1.34, 0.24, 0.5, 0.08, P.window, { bevel: 0.03 }));
    goldenDome(m, 0, 3.5, -0.6, 1.4, 1.3, P.teal);
    for (const x of [-3.3, 3.3]) {
      m.drum(x, 0, -0.2, 0.62, 3.3, wall, { sides: 18, top: 0.54 });
      m.ring(x, 3.24, -0.2, 0.58, 0.08, P.gold);
      goldenDome(m, x, 3.3, -0.2, 0.62, 0.74, P.teal, { ribs: 0 });
      banner(m, x, 1.2, 0.5, 0.56, 1.4, P.coral);
    }
    m.at(0, 0.85, 0.62, () => gate(m, 0.9, 1.1, { leaf: '#2f6f9c', band: P.gold }));
  });
  // Both x and turn take the sign, so the two rows are true mirror images. A positive turn swings
  // the front from us towards larger x; the left houses get 30 and the right ones -30, and both
  // face the avenue.
  for (const side of SIDES) {
    for (const [i, [x, z]] of [
      [4.7, -5.4],
      [6.2, -6.6],
      [5.2, -3.2],
      [6.9, -4.6],
    ].entries())
      cottage(m, side * x, 0, z, side * -30, [P.coral, P.teal, '#c8743c'][i % 3], { scale: 1.35 });
    for (const z of [-5, -2.8, -0.6]) {
      m.drum(side * 2.25, 0, z, 0.05, 2.1, P.ivory, { sides: 8 });
      flag(m, side * 2.25, 0, z, 2.2, side < 0 ? P.teal : P.coral, 1.4);
      tree(m, side * 2.9, 0, z - 0.8, 1.3, P.leaf, 4);
    }
  }
  m.at(0, 0, -3.4, () => {
    m.drum(0, 0, 0, 1, 0.3, P.white, { sides: 28 });
    m.drum(0, 0.24, 0, 0.86, 0.06, { colour: '#4fc4e0', rough: 0.1 }, { sides: 28 });
    m.drum(0, 0.2, 0, 0.2, 0.8, P.gold, { sides: 12 });
    m.at(0, 1.35, 0, () => m.plate(star(5, 0.5, 0.23), 0.16, P.gold, { bevel: 0.04 }));
  });
  for (const [i, [x, z, turn]] of [
    [-1.3, -0.7, 60],
    [-0.9, -0.3, -120],
    [1.2, -1, 200],
    [1.5, 0.3, -60],
  ].entries())
    person(m, x, 0, z, [P.teal, P.coral, P.violet, P.orange][i], turn, { scale: 2.9, seed: i });
}

function war(m) {
  country(m, ['#9c7c5c', '#7f6a4a'], { near, way: '#b8926a', path: () => 0, wide: 1.2, lift: 0.3 });
  massif(m, -24, -52, 26, 13, { rock: '#7a5f80', snow: null, foot: '#6f5a6a', seed: 4 });
  massif(m, 24, -54, 28, 15, { rock: '#7a5f80', snow: null, foot: '#6f5a6a', seed: 9 });
  /* Two sides meet; what they fight over stands between them. */
  m.at(0, 0, -8.5, () => {
    m.rock(0, 0, 0, [2, 0.6, 1.2], '#8a7468', 4, { lumps: 1 });
    drumTower(m, 0, 0, 0.95, 3, '#c2b0a4', { seed: 7 });
    flag(m, 0, 3.4, 0, 1.5, P.gold, 2);
  });
  blaze(m, -1.5, 0.2, -7.6, 1);
  plume(m, -1.6, 1, -8, 0.4, '#6a5564', { count: 8 });
  plume(m, 6.6, 0.6, -12, 0.5, '#6a5564', { count: 7 });
  // Each row keeps a side, its grade and its heading together, and the tank and the company share
  // them. Headings of 72 and -72 point the two armies at each other; swapping only the signs would
  // have them march apart.
  for (const [side, grade, turn] of [
    [-1, 1, 72],
    [1, 0, -72],
  ]) {
    m.at(side * 4.6, 0, -4.8, { turn, scale: 1.05 }, () => tank(m, grade));
    company(m, side * 3.7, -1.6, turn, grade, { wide: 3, deep: 3 });
    flag(m, side * 4.2, 0, -3.1, 2.9, side < 0 ? P.teal : P.coral, 2);
  }
  actor(m, HEROES[1], -1.5, -0.7, 70, { scale: 0.36 });
  actor(m, CHAMPIONS[11], 1.6, -0.7, -70, { scale: 0.33 });
  for (const [x, z] of [
    [-5.6, 1.6],
    [5.4, 1.8],
  ])
    hedgehog(m, x, z, x * 10);
  litter(m, { near: 7, blade: '#8f8a4c', stone: '#a08a7c' });
}

/* --- What an alliance builds, and what it plans --------------------------------------------------------------------------------- */

const HILLS = (m, rock = '#9aa8be') => {
  // Called as a function because each scene draws into its own `m`; the colour can be changed for
  // a scene with a different light, as the trading posts do. Call it after `country`, as the
  // scenes here do.
  massif(m, -22, -52, 26, 13, { rock, seed: 3 });
  massif(m, 24, -54, 27, 15, { rock, seed: 8 });
};

function highways(m) {
  // The single source for the road's line: the paving, the lorries with their headings, the lamps
  // and the litter-free strip all read it. Change the curve here and they stay together.
  const path = winding(2.2, 0.2);
  const [slab, kerb, line] = ['#cfc2ae', '#8f8578', '#fff6da'].map(linear);
  country(m, ['#7fa255', '#688f48'], {
    near,
    lift: 0.4,
    tint: (x, z, colour) => {
      const away = Math.abs(x - path(z));
      // The remainder in JavaScript keeps the sign of z, which is mostly negative here, so 1.6 is
      // added and the remainder taken again to bring it into 0 to 1.6. Dashes are then 0.9 long
      // with gaps of 0.7: z = -1 gives 0.6 and is painted, z = -0.5 gives 1.1 and is not.
      const dash = away < 0.07 && ((z % 1.6) + 1.6) % 1.6 < 0.9;
      // Bands outwards from the centre line: dash, slab up to 1.18, a quick change to kerb by
      // 1.26, then kerb to 1.35 and a fade into grass by 1.5. The dash has to be tested first,
      // since it lies within the slab's range. Both branches give pure kerb at 1.35, so no seam
      // shows there.
      return dash
        ? line
        : away < 1.35
          ? blend(slab, kerb, rise(1.18, 1.26, away))
          : blend(kerb, colour, rise(1.35, 1.5, away));
    },
  });
  HILLS(m);
  woodland(m, { near: -6, clear: () => 5, count: 80, size: 1.9 });
  const drive = (z, scale, look, off = 0.62) => {
    // The heading is the slope of the road, taken between half a unit before and half a unit
    // behind. That span is 1, so the difference in x is the slope itself: 0.5 gives about 27
    // degrees. `off` then keeps the lorry to the right of the dashes.
    const turn = (Math.atan(path(z + 0.5) - path(z - 0.5)) * 180) / Math.PI;
    m.at(path(z) + off, 0.03, z, { turn, scale }, () => lorry(m, look));
  };
  drive(-0.9, 0.9, { cab: P.teal });
  drive(-5.6, 0.9, { cab: P.coral });
  drive(-11, 0.9, { cab: P.orange });
  /* Those who lay the next slabs. */
  m.at(-3.6, 0, -1.6, { turn: 30 }, () => {
    // A drum stands upright, so it is rolled by 90 to lie across. Starting at -0.7 with a length
    // of 1.4 centres it, and its radius of 0.72 equals its height above ground, so it just
    // touches. The rear wheels below follow the same rule with 0.55.
    m.at(0, 0.72, 0.85, { roll: 90 }, () => m.drum(0, -0.7, 0, 0.72, 1.4, P.iron, { sides: 24 }));
    m.box(0, 0.62, -0.5, 1.15, 0.85, 1.5, '#f0b02c', { bevel: 0.1 });
    for (const side of SIDES) {
      m.at(side * 0.7, 0.55, -0.8, { roll: 90 }, () => m.drum(0, -0.12, 0, 0.55, 0.24, P.dark, { sides: 18 }));
      m.beam([side * 0.5, 1.4, -0.2], [side * 0.5, 2.2, -0.2], 0.05, P.dark);
      m.beam([side * 0.5, 1.4, -1.1], [side * 0.5, 2.2, -1.1], 0.05, P.dark);
    }
    m.box(0, 2.18, -0.65, 1.3, 0.1, 1.25, '#f0b02c', { bevel: 0.03 });
    person(m, 0, 1.35, -0.6, P.orange, 0, { hat: 'helmet', scale: 1.9 });
  });
  for (const [i, [x, z, turn]] of [
    [-2.2, 0.6, 60],
    [-3.3, 1.1, 20],
    [3.5, -1.7, -60],
  ].entries())
    person(m, x, 0, z, [P.orange, P.teal, P.coral][i], turn, { hat: 'helmet', holds: i ? 'tool' : 'board', scale: 3 });
  // Rows of four, three and two slabs. Each row starts 0.3 further right, about half the spacing
  // of 0.62, so its slabs bridge the joints below.
  for (let row = 0; row < 3; row++)
    for (let i = 0; i < 4 - row; i++)
      m.box(3.9 + i * 0.62 + row * 0.3, row * 0.2, -0.6, 0.58, 0.19, 0.8, tone('#d8cbb6', 0.92 + 0.05 * i), {
        bevel: 0.03,
      });
  // Lamps stand at 1.8 from the centre line, clear of the kerb's fade, which ends at 1.5. The
  // litter begins beyond 2, so nothing lies at their feet.
  for (const z of [-3, -8, -14]) for (const side of SIDES) lamp(m, path(z) + side * 1.8, 0, z, 1.7);
  litter(m, { near: 7, free: (x, z) => Math.abs(x - path(z)) > 2 });
}

function bastions(m) {
  country(m, ['#7fa255', '#688f48'], { near, way: '#d8bd8e', path: () => 0.4, wide: 1.1, lift: 0.3 });
  HILLS(m);
  woodland(m, { near: -12, clear: () => 3, count: 70, size: 2 });
  const wall = '#c9baa6';
  m.at(0.4, 0, -5.4, () => {
    // The curtains stop 1.4 from the middle while the block over the gate reaches only 1.2. The
    // gate towers at 1.75 with radius 0.72 cover both ends, so they can't be narrowed or moved out
    // without opening a slit. The group is shifted by 0.4 to sit on the road, whose path is also
    // 0.4.
    curtain(m, -8, -1.4, 0, 1.9, wall, { seed: 2 });
    curtain(m, 1.4, 8, 0, 1.9, wall, { seed: 5 });
    m.box(0, 1.5, 0, 2.4, 1, 1, wall, { bevel: 0.05 });
    m.at(0, 0, 0.5, () => gate(m, 1.6, 1.5, { arch: wall }));
    // Only the inner pair gets roofs; the outer towers carry the guns set at 2.75 in the next
    // loop. Adding 20 to the rounded x keeps the seeds positive and different: 18, 22, 15 and 25.
    for (const [x, r, h, roof] of [
      [-1.75, 0.72, 2.9, P.teal],
      [1.75, 0.72, 2.9, P.teal],
      [-5.3, 0.86, 2.5, undefined],
      [5.3, 0.86, 2.5, undefined],
    ])
      drumTower(m, x, 0.3, r, h, wall, { roof, seed: Math.round(x) + 20 });
    for (const x of [-5.3, 5.3])
      m.at(x, 2.75, 0.3, { turn: x * -3 }, () => {
        m.box(0, 0, 0, 0.5, 0.3, 0.6, P.darkWood, { bevel: 0.05 });
        m.beam([0, 0.42, -0.4], [0, 0.62, 1], 0.17, P.iron, { end: 0.14, sides: 14 });
        m.ring(0, 0.6, 0.94, 0.001, 0.001, P.gold);
      });
    // The guards stand just above the wall's height of 1.9. Their x values fall between the
    // towers, which take up 1.03 to 2.47 and 4.44 to 6.16 on either side.
    guards(m, [-4.1, -3, 3, 4.1], 1.98, 0, P.teal, { scale: 2.3 });
    banner(m, -3.4, 0.55, 0.52, 0.62, 1.1, P.teal);
    banner(m, 3.4, 0.55, 0.52, 0.62, 1.1, P.teal);
  });
  actor(m, PARAGONS[9], -2, -0.7, 20, { scale: 0.36 });
  company(m, 2.9, -1.2, -12, 1, { wide: 3, deep: 2 });
  for (const x of [-5.2, 5.7]) sandbags(m, x, 0, 0.2, 7, x * -3, 3);
  m.at(-4.2, 0, -0.9, { scale: 2 }, () => {
    for (let i = 0; i < 3; i++) m.ball(i * 0.16, 0.09, 0, 0.09, P.iron, { sides: 12 });
    for (let i = 0; i < 2; i++) m.ball(0.08 + i * 0.16, 0.23, 0, 0.09, P.iron, { sides: 12 });
  });
  litter(m, { near: 7 });
}

function tradingPosts(m) {
  country(m, ['#a0a85c', '#82994f'], { near, way: '#e0c494', path: winding(1.2), wide: 2, lift: 0.3 });
  HILLS(m, '#a8a8b8');
  woodland(m, { near: -8, clear: () => 5, count: 60, size: 2 });
  // FRONT turns the town model to face us, and the 10 added gives it a slight angle, -35 in all.
  m.at(-3, 0, -4.6, { turn: FRONT + 10, scale: 1.35 }, () => market[1](m));
  /* Stalls, each with goods of one colour. */
  for (const [x, z, paint, goods, turn] of [
    [2.1, -3.7, P.coral, '#ffb83a', -8],
    [4.5, -3, P.teal, P.coral, -18],
    [3.4, -6.6, P.violet, P.lightLeaf, -10],
  ])
    m.at(x, 0, z, { turn }, () => {
      // The front posts are 1.5 and the rear ones 1.8, so the awning slopes down towards the
      // buyer; the pitch of 14 below matches that fall closely enough for the posts to meet the
      // cloth.
      for (const a of [-0.85, 0.85])
        for (const b of [-0.5, 0.5]) m.drum(a, 0, b, 0.05, b > 0 ? 1.5 : 1.8, P.wood, { sides: 8 });
      m.box(0, 0, 0.35, 1.9, 0.62, 0.6, P.plank, { bevel: 0.04 });
      m.at(0, 1.72, 0, { pitch: 14 }, () => {
        // Seven strips of 0.3 make an awning 2.1 wide. The count is odd and the even strips are
        // coloured, so both outer edges show the stall's own paint.
        for (let i = 0; i < 7; i++)
          m.box((i - 3) * 0.3, 0, 0, 0.3, 0.06, 1.5, i % 2 ? P.white : paint, { bevel: 0.01 });
      });
      for (const a of [-0.5, 0.1, 0.62])
        m.at(a, 0.6, 0.36, { scale: 1.2 }, () => basket(m, 0, 0, 0, goods, 0.34, a * 14));
      person(m, 0, 0, -0.24, P.ivory, 0, { scale: 2.9, hat: 'cap', seed: Math.round(x) });
    });
  m.at(-0.6, 0.02, -7.6, { turn: 24, scale: 0.95 }, () => lorry(m));
  actor(m, CHAMPIONS[1], 0.4, -0.5, 44, { scale: 0.34 });
  actor(m, PARAGONS[6], 2.5, -0.5, -50, { scale: 0.34, peaceful: true });
  m.at(1.45, 0, -0.4, () => {
    barrel(m, 0, 0, 0, P.wood, 2);
    m.at(0, 0.56, 0, { scale: 0.9 }, () => bars(m, 0, 0, 0, P.gold, 2, 12));
  });
  m.at(-2.9, 0, -0.4, { scale: 2.1 }, () => {
    crate(m, 0, 0, 0, 0.4, 12);
    crate(m, -0.42, 0, 0.05, 0.32, -16);
    crate(m, -0.12, 0.4, 0, 0.28, 34);
  });
  pennants(m, [-0.9, 2.6, -3], [6, 2.5, -2.2], { size: 0.3, count: 15 });
  litter(m, { near: 7, free: (x) => Math.abs(x) > 2 });
}

function regionalAdvance(m) {
  country(m, ['#93a65a', '#7a964e'], { near, way: '#d8bd8e', path: winding(2, -0.6), wide: 1.1, lift: 1 });
  HILLS(m);
  woodland(m, { near: -8, clear: () => 5.4, count: 70, size: 1.9 });
  /* The border stone lies behind them; the next flag goes up. */
  m.rock(1.9, -0.2, -4.6, [3, 1.15, 2], '#93ac54', 5, { lumps: 2, jagged: 0.1, shade: 0.2 });
  m.at(2, 0.82, -4.4, () => {
    m.drum(0, 0, 0, 0.07, 3.3, P.darkWood, { sides: 8 });
    m.ball(0, 3.35, 0, 0.13, P.gold);
    // The outline is traced around the cloth from the pole's edge: along the top, in to 1.74 for
    // the notch of the swallowtail, and back along the bottom. The points must stay in order, or
    // the edges would cross.
    m.plate(
      [
        [0.05, 3.2],
        [1, 3.08],
        [2, 3.22],
        [1.74, 2.66],
        [2, 2.08],
        [1, 1.98],
        [0.05, 2.1],
      ],
      0.07,
      P.teal,
      { bevel: 0.02, shade: 0.2 },
    );
    m.at(0.86, 2.6, 0.06, () => m.plate(star(5, 0.36, 0.16), 0.06, P.gold, { bevel: 0.01 }));
  });
  actor(m, HEROES[0], 1.35, -3.9, 24, { y: 0.8, scale: 0.33 });
  soldier(m, 2.9, 0.78, -3.9, 1, -20, { scale: 1.2 });
  // These are the same two numbers that `country` got for the road at the top of this scene. They
  // have to be changed together, or the column leaves the road. The tanks then turn from 158 to
  // 176, nearly straight away from us.
  const path = winding(2, -0.6);
  for (const [i, z] of [-0.4, -4, -8, -12].entries())
    m.at(path(z) - 0.3, 0, z, { turn: 158 + i * 6, scale: 0.92 }, () => tank(m, 1));
  company(m, -3.5, -0.4, 160, 1, { wide: 3, deep: 2 });
  company(m, -4.4, -5, 160, 1, { wide: 3, deep: 2 });
  flag(m, -2.4, 0, -2.4, 2.7, P.teal, 2);
  m.at(-5.9, 0, 0.9, { turn: 16 }, () => {
    m.box(0, 0, 0, 0.6, 1.3, 0.4, P.stone, { bevel: 0.12 });
    m.box(0, 0.8, 0.19, 0.4, 0.08, 0.06, P.coral, { bevel: 0.01 });
  });
  litter(m, { near: 7 });
}

function jointAssault(m) {
  country(m, ['#b09a68', '#93904e'], { near, way: '#d0ae80', path: () => 0, wide: 1.3, lift: 0.3 });
  massif(m, -24, -52, 26, 13, { rock: '#8f7f9c', seed: 3 });
  massif(m, 24, -54, 28, 15, { rock: '#8f7f9c', seed: 9 });
  const wall = '#7f7394';
  m.at(0, 0, -8.4, () => {
    curtain(m, -7, -1.3, 0, 1.9, wall, { seed: 2 });
    curtain(m, 1.3, 7, 0, 1.9, wall, { seed: 6 });
    m.box(0, 1.5, 0, 2.4, 1, 1, wall, { bevel: 0.05 });
    m.at(0, 0, 0.5, () => gate(m, 1.5, 1.5, { arch: wall, leaf: '#5f4458' }));
    // These towers reach from 1 to 2.4 on either side of the middle and so hide where the curtains
    // end at 1.3 and the gate block at 1.2.
    for (const x of [-1.7, 1.7, -5.6, 5.6])
      drumTower(m, x, 0.2, 0.7, 2.8, wall, { roof: '#a03c48', seed: Math.round(x) + 20 });
    blaze(m, -3.6, 1.9, 0.2, 1.2);
    blaze(m, 4, 1.9, 0.2, 1);
    plume(m, -3.5, 3, 0, 0.4, '#6a5a6c', { count: 7 });
  });
  // Two grades attack side by side instead of facing each other. The heading starts from 180,
  // straight away from us, and `side` bends it inwards: 150 on the left and 210 on the right both
  // lead to the gate. The tanks bend by 20 instead of 30, as they stand nearer to the middle.
  for (const [side, grade, who] of [
    [-1, 1, HEROES[0]],
    [1, 0, HEROES[5]],
  ]) {
    const turn = 180 + side * 30;
    actor(m, who, side * 1.5, -0.9, turn, { scale: 0.36 });
    company(m, side * 3.4, -1.6, turn, grade, { wide: 3, deep: 3 });
    m.at(side * 2.1, 0, -4.6, { turn: 180 + side * 20, scale: 0.9 }, () => tank(m, grade));
    flag(m, side * 4.4, 0, -3.2, 3, side < 0 ? P.teal : P.coral, 2);
  }
  litter(m, { near: 7, blade: '#9a9a4c' });
}

function holdTheCity(m) {
  country(m, ['#7f8f54', '#6a7c48'], { near, way: '#b89a74', path: () => 0, wide: 1.2, lift: 0.2 });
  massif(m, -24, -56, 26, 13, { rock: '#6a6a98', seed: 5 });
  massif(m, 24, -56, 28, 13, { rock: '#6a6a98', seed: 8 });
  /* The town under its shield, seen from the field in front of its wall. */
  m.at(0, 0, -7.5, () => {
    for (const [i, [x, y, z]] of [
      [-2.9, 0.4, -1.4],
      [-1.5, 0.6, -2],
      [1.6, 0.6, -2],
      [3, 0.4, -1.4],
    ].entries())
      cottage(m, x, y, z, -35, i % 2 ? P.coral : P.orange, { scale: 1.5 });
    tower(m, 0, 0.4, -2.4, 0.75, 2.9, P.cream, P.teal, { pitch: 1.3 });
    const wall = '#cdbda8';
    curtain(m, -4.7, -1.1, 0, 1.3, wall, { seed: 4 });
    curtain(m, 1.1, 4.7, 0, 1.3, wall, { seed: 7 });
    m.box(0, 1.1, 0, 2, 0.7, 1, wall, { bevel: 0.05 });
    m.at(0, 0, 0.5, () => gate(m, 1.2, 1.1, { arch: wall }));
    for (const x of [-1.3, 1.3, -4.7, 4.7])
      drumTower(m, x, 0.1, 0.55, 2, wall, { roof: P.teal, seed: Math.round(x) + 20, stones: 30 });
    m.at(0, 0, -1, () => {
      // The dome's centre lies 1 behind the wall. The corner towers at 4.7 with radius 0.55 reach
      // about 5.4 from it, so they fit under the radius of 6; a longer wall needs a wider dome.
      m.dome(0, 0, 0, 6, 4.9, { colour: '#8fe8f4', rough: 0.1, glass: true, opacity: 0.2 }, { sides: 40 });
      // Ribs of the shield. Each is an upright half circle of radius 6 going over the top,
      // squashed by 4.9 / 6 so that it ends at the dome's height and follows its skin. Four of
      // them, 45 degrees apart, give eight ribs seen from above. Change the dome's size and this
      // ratio and radius must change too.
      for (let i = 0; i < 4; i++)
        m.at(0, 0, 0, { turn: i * 45, scale: [1, 4.9 / 6, 1] }, () =>
          m.ring(0, 0, 0, 6, 0.04, { ...P.wonder, glow: 0.9 }, { upright: true, arc: 180, sides: 60 }),
        );
      m.ring(0, 0.1, 0, 6, 0.07, { ...P.wonder, glow: 0.9 }, { sides: 70 });
    });
  });
  // Turns below 180 on the left and above it on the right send the beasts away from us and
  // inwards, to the town. The flyers below follow the same pattern, while the two defenders look
  // out towards us.
  for (const [x, z, turn, scale] of [
    [-4.7, -0.4, 150, 0.85],
    [4.9, -0.9, 205, 0.9],
    [6.6, -3, 220, 0.85],
    [-6.4, -3.2, 140, 0.85],
  ])
    m.at(x, 0, z, { turn, scale }, () => stalker(m));
  m.at(-5, 3.2, -5, { turn: 140, scale: 0.9 }, () => wing(m));
  m.at(5.6, 3.6, -6, { turn: 215, scale: 0.9 }, () => wing(m));
  actor(m, CHAMPIONS[7], -1.3, -1.3, -14, { scale: 0.36 });
  actor(m, PARAGONS[5], 1.4, -1.3, 16, { scale: 0.36 });
  litter(m, { near: 7, blade: '#7a8f4c' });
}

/* --- Seasons -------------------------------------------------------------------------------------------------------------------- */

/** A court paved with large slabs. */
function court(m, first, second) {
  // The lift must stay 0: the joints are long straight bars at 0.01, and any swell in the ground
  // would swallow some and leave others floating.
  country(m, [first, second], { near, lift: 0 });
  const joint = tone(second, 0.74);
  // The offset of 0.7 is half a slab, so joints run at -0.7 and 0.7 and a slab, not a joint, lies
  // in the middle. The cross joints in the next loop use the same step of 1.4, which keeps the
  // slabs square.
  for (let i = -12; i <= 12; i++) m.box(i * 1.4 + 0.7, 0.01, -11, 0.035, 0.04, 40, joint, { bevel: 0, shade: 0 });
  for (let i = 0; i < 24; i++) m.box(0, 0.01, 7.7 - i * 1.4, 34, 0.04, 0.04, joint, { bevel: 0, shade: 0 });
}

function crownHall(m) {
  court(m, '#e8d8bc', '#d4bf9c');
  massif(m, -24, -56, 26, 12, { rock: '#8f88b8', seed: 5 });
  massif(m, 24, -56, 28, 13, { rock: '#8f88b8', seed: 8 });
  for (const side of SIDES)
    for (const z of [-1.6, -4.4, -7.2, -10]) {
      column(m, side * 4.3, z, 4, P.ivory, { r: 0.3 });
      banner(m, side * 4.3, 1.5, z + 0.42, 0.7, 1.7, side < 0 ? '#6a4fb0' : '#6a4fb0');
    }
  m.at(0, 0, -4.2, () => {
    // Four discs of radius 2.5, 2.05, 1.6 and 1.15, pale and gold in turn. The top one ends at
    // 0.9, the pillar starts at 0.86 inside it, and the cushion ends at 2, just under the crown at
    // 2.02.
    for (let i = 0; i < 4; i++) m.drum(0, i * 0.22, 0, 2.5 - i * 0.45, 0.24, i % 2 ? P.gold : '#f4ead6', { sides: 36 });
    m.drum(0, 0.86, 0, 0.55, 0.9, '#f4ead6', { top: 0.42, sides: 20 });
    m.box(0, 1.74, 0, 1.3, 0.26, 1.3, '#8a3fa0', { bevel: 0.12 });
    /* The crown itself. */
    m.at(0, 2.02, 0, { scale: 0.98 }, () => {
      m.drum(0, 0, 0, 0.8, 0.42, P.gold, { top: 0.86, sides: 32, bevel: 0.06 });
      m.dome(0, 0.3, 0, 0.7, 0.62, '#b8323e', { sides: 22 });
      // The callback gets the index, which alternates the colours of tips and jewels. The count
      // has to stay even: with an odd one, the first and last points would be neighbours of the
      // same colour.
      m.around(0, 0.36, 0, 8, (i) =>
        m.at(0, 0, 0.82, () => {
          m.plate(
            [
              [-0.26, 0],
              [0.26, 0],
              [0.07, 0.72],
              [-0.07, 0.72],
            ],
            0.12,
            P.gold,
            { bevel: 0.03 },
          );
          m.ball(0, 0.8, 0, 0.13, i % 2 ? P.gold : { colour: '#5ad0ff', glow: 0.4 }, { sides: 12 });
          m.ball(0, -0.16, 0.06, 0.1, i % 2 ? P.wonder : { colour: '#ff6a6a', glow: 0.3 }, { sides: 12 });
        }),
      );
    });
  });
  for (const x of [-2.9, 2.9]) fireBowl(m, x, -1.9, { size: 1.5 });
  actor(m, CHAMPIONS[0], -1.7, -0.3, 150, { scale: 0.34 });
  actor(m, HEROES[0], 1.8, -0.3, 212, { scale: 0.34 });
}

function seasonResults(m) {
  court(m, '#cfd4e4', '#b4bcd4');
  massif(m, -24, -56, 26, 12, { rock: '#8f98c0', seed: 3 });
  massif(m, 24, -56, 28, 13, { rock: '#8f98c0', seed: 6 });
  m.at(0, 0, -2.8, () => {
    for (const [x, h, paint, who, place] of [
      [0, 1.3, P.gold, HEROES[0], 1],
      [-1.95, 0.86, P.silver, CHAMPIONS[0], 2],
      [1.95, 0.56, P.copper, HEROES[5], 3],
    ]) {
      m.box(x, 0, 0, 1.86, h, 1.5, '#f4ead6', { bevel: 0.06 });
      m.box(x, h - 0.04, 0, 1.94, 0.14, 1.58, paint, { bevel: 0.04 });
      m.at(x, h * 0.46, 0.78, () => m.plate(star(5, 0.3, 0.13), 0.08, paint, { bevel: 0.02 }));
      // The place is marked by strokes and not by a digit. They are centred on the block: third
      // place puts them at -0.16, 0 and 0.16 from its middle, first place puts one right on it.
      for (let i = 0; i < place; i++)
        m.box(x - (place - 1) * 0.08 + i * 0.16, 0.08, 0.77, 0.07, 0.12, 0.04, P.navy, { bevel: 0.01 });
      // The figure stands on the coloured cap, which starts at h - 0.04 and is 0.14 thick, hence h
      // + 0.1. The turn of x * -12 points the outer two inwards, by about 23 degrees.
      actor(m, who, x, -0.05, x * -12, { y: h + 0.1, scale: 0.33 });
    }
  });
  /* Cups and the people who cheer. */
  for (const side of SIDES) {
    m.at(side * 3.9, 0, -1.6, { scale: 1.2 }, () => {
      m.box(0, 0, 0, 0.8, 0.4, 0.8, P.navy, { bevel: 0.05 });
      m.lathe(
        0,
        0.4,
        0,
        [
          [0.3, 0],
          [0.1, 0.2],
          [0.12, 0.42],
          [0.44, 0.66],
          [0.52, 1.2],
          [0, 1.1],
        ],
        P.gold,
        { sides: 24 },
      );
      for (const s of SIDES) m.at(s * 0.6, 1.25, 0, () => m.ring(0, 0, 0, 0.2, 0.06, P.gold, { upright: true }));
    });
    for (const z of [-5.4, -8]) {
      m.drum(side * 3.6, 0, z, 0.07, 4.2, P.darkWood, { sides: 8 });
      banner(m, side * 3.6, 2, z + 0.1, 1, 2, side < 0 ? P.teal : P.coral);
    }
  }
  // The crowd and the confetti draw from one generator, the crowd first with two draws a head.
  // Changing the number of people therefore scatters the confetti anew.
  const next = random(4);
  const COATS = [P.teal, P.coral, P.orange, P.violet, '#4f8fd0', P.leaf, P.ivory];
  for (let i = 0; i < 42; i++) {
    const x = (next() * 2 - 1) * 7;
    person(m, x, 0, -5.6 - next() * 4, COATS[i % 7], -x * 5, { scale: 2.9, seed: i });
  }
  for (let i = 0; i < 110; i++)
    m.at((next() * 2 - 1) * 6.4, 0.8 + next() * 4.6, -5 + next() * 5, { turn: next() * 180, pitch: next() * 180 }, () =>
      m.box(
        0,
        0,
        0,
        0.12,
        0.015,
        0.08,
        { colour: ['#ffd45a', '#ff6a6a', '#5ad0e0', '#c89aff', '#ffffff'][i % 5], glow: 0.25 },
        { bevel: 0 },
      ),
    );
}

function ashDawn(m) {
  country(m, ['#7a6a68', '#5f565c'], {
    near,
    lift: 0.5,
    // Green returns in patches, never stronger than 0.85 so that ash shows through. Beyond z = -4
    // a growing amount is taken off: at -14 it is 0.5, so a patch must exceed 0.6 before any green
    // appears, and the far ground stays grey.
    tint: (x, z, colour) =>
      blend(colour, linear('#86a850'), 0.85 * rise(0.1, 0.5, patches(x, z, 2.4) - 0.05 * Math.max(0, -z - 4))),
  });
  /* The mountain has spoken; the light comes back. */
  m.at(3.6, -0.5, -34, { turn: 12 }, () => {
    m.lathe(
      0,
      0,
      0,
      [
        [15, 0],
        [9.4, 4.4],
        [5, 9.2],
        [2.7, 12.6],
        [2, 12.2],
        [0, 11],
      ],
      '#5d4a5c',
      { sides: 15, rough: 1 },
    );
    // The profile above turns inwards after the rim at 12.6 and dips to 11 in the middle, which
    // leaves a crater. The lava fills it to 12.1, just below where the inner wall reaches radius
    // 2.
    m.drum(0, 11.6, 0, 2, 0.5, { colour: '#ff7a2a', glow: 1 }, { sides: 16 });
    for (const [turn, long] of [
      [-24, 6],
      [10, 8.6],
      [38, 5],
    ])
      m.at(0, 0, 0, { turn }, () => {
        const at = (i) => [0.5 * Math.sin(i * 1.1), 12.2 - i * 1.12, 2.7 + i * 1.08];
        // Each piece ends with the thickness of the next one's start: 0.62 to 0.57, then 0.57 to
        // 0.52, so the stream narrows without steps. A fractional length rounds up, so 8.6 gives
        // nine pieces. Much longer streams would bring the thickness down to nothing.
        for (let i = 0; i < long; i++)
          m.beam(
            at(i),
            at(i + 1),
            0.62 - i * 0.05,
            { colour: '#ff6a1e', glow: 0.9 },
            { end: 0.57 - i * 0.05, sides: 9 },
          );
      });
  });
  plume(m, 4, 12.4, -34, 2.1, '#8a6a74', { count: 7, drift: 0.55, up: 0.62 });
  m.at(-3, 0, -4.6, { turn: FRONT + 14, scale: 1.4 }, () => greenhouses[2](m));
  /* Young green in rows of ash. */
  for (let row = 0; row < 5; row++)
    for (let i = 0; i < 7; i++) {
      const [x, z] = [1.2 + i * 0.68 + row * 0.12, -2.9 + row * 0.9];
      m.rock(x, 0, z, [0.3, 0.1, 0.3], '#4f4448', i, { lumps: 1 });
      // Three leaves share one foot and fan out. Each ball is centred 0.2 up and is 0.2 in half
      // height, so its lower tip rests on the point about which it is rolled.
      for (const roll of [-28, 0, 28])
        m.at(x, 0.06, z, { roll }, () =>
          m.ball(0, 0.2, 0, [0.07, 0.2, 0.04], i % 2 ? '#9ad04a' : '#78c04a', { sides: 9 }),
        );
    }
  actor(m, PARAGONS[4], 0.3, -0.9, 40, { scale: 0.35 });
  person(m, 5, 0, -0.2, P.coral, -70, { hat: 'straw', holds: 'tool', scale: 3 });
  litter(m, { near: 7, blade: '#86a850', stone: '#6a5c62' });
}

function ironTide(m) {
  sea(m, ['#33485c', '#5d7a8c', '#d0dade'], 0.5, { near, seed: 9 });
  massif(m, 26, -56, 26, 12, { rock: '#6f7486', snow: null, foot: '#5f6672', seed: 8 });
  /* A foundry on iron legs; the tide brings ore, and others too. */
  m.at(2.9, 0, -6, () => {
    for (const x of [-2, 0, 2]) for (const z of [-1, 1]) m.drum(x, -0.6, z, 0.2, 1.5, P.iron, { sides: 10 });
    m.box(0, 0.72, 0, 5.2, 0.3, 2.8, P.steel, { bevel: 0.05 });
    // `walls` returns the hall's faces and its top. The hearth is worked into the left face, and
    // the gable below takes `hall.top`, so the roof follows if the wall height changes. The hall
    // stands at 1, just inside the deck, which ends at 1.02.
    const hall = walls(m, -0.5, 1, -0.3, 3, 1.6, 1.8, '#a05a44', { plinth: P.iron });
    hall.left.hearth(0, 1, 0.9).bricks(14, '#a05a44', 3);
    m.gable(-0.5, hall.top, -0.3, 3.3, 0.9, 2, P.iron, { rows: 4 });
    for (const [x, h] of [
      [-1.5, 3.3],
      [0.5, 3.9],
    ])
      chimney(m, x, 1, -1, 0.4, h, '#8a5448');
    m.at(1.9, 1, 0.3, { scale: 2.1 }, () => bars(m, 0, 0, 0, P.silver, 3, 12));
    m.beam([2.2, 1, -0.8], [2.2, 3.6, -0.8], 0.1, '#f0b02c');
    m.beam([2.2, 3.4, -0.8], [3.9, 3.9, 0.2], 0.08, '#f0b02c');
    // The cable hangs from the tip of the jib and ends at 2.5, inside the load, whose top is at
    // 2.52. At x 3.9 the load is clear of the deck, which ends at 2.6, so it hangs over the water.
    m.beam([3.9, 3.9, 0.2], [3.9, 2.5, 0.2], 0.025, P.dark);
    m.box(3.9, 2.1, 0.2, 0.6, 0.42, 0.5, P.copper, { bevel: 0.05 });
  });
  // Smoke is placed in scene coordinates, outside the foundry's frame, so the sums are done by
  // hand: chimneys at 2.9 - 1.5 = 1.4 and 2.9 + 0.5 = 3.4, both at z -7, with tops at 4.3 and 4.9.
  // Each plume starts 0.6 higher. Move the foundry and these must move too.
  plume(m, 1.4, 4.9, -7, 0.42, '#c2b4b4', { count: 8 });
  plume(m, 3.4, 5.5, -7, 0.42, '#c2b4b4', { count: 7 });
  for (const [x, z, turn, scale] of [
    [-3.3, -1.6, 64, 1.15],
    [-5.6, -9, 80, 1.1],
  ])
    m.at(x, 0.05, z, { turn, roll: -5, scale }, () => {
      ship(m, { hull: '#5f6f7c', trim: P.copper, cloth: '#e4dccb', stripe: '#b8563c', masts: 2, guns: true });
      for (const side of SIDES)
        for (const at of [-0.8, 0, 0.8]) m.ball(side * 0.54, 0.1, at, 0.05, P.gold, { sides: 8 });
    });
  for (const [x, z, r] of [
    [0.5, -0.6, 0.4],
    [4.9, -1.4, 0.5],
    [-0.6, -4.4, 0.4],
  ]) {
    m.ball(x, 0.1, z, r, P.iron, { sides: 18 });
    m.around(x, 0.1, z, 6, () => m.cone(0, 0, r * 0.9, 0.08, 0.3, P.copper, { sides: 6 }));
  }
}

function polarNight(m) {
  country(m, ['#b4c8ec', '#8fa8dc'], { near, lift: 0.7 });
  massif(m, -22, -50, 26, 16, { rock: '#4a5f98', foot: '#7f98cc', snowline: 0.32, seed: 3 });
  massif(m, 24, -54, 27, 18, { rock: '#4a5f98', foot: '#7f98cc', snowline: 0.32, seed: 6 });
  woodland(m, { near: -5, clear: () => 5.4, count: 50, size: 2, draw: (x, z, size, i) => snowed(m, x, z, size, i) });
  /* The relay speaks with the stars; it counts twice now. */
  m.at(1.9, 0, -4.8, { scale: 1.75, turn: FRONT + 20 }, () => SITES.relay(m, CLIMATES.snow));
  // The beam shares x and z with the relay but isn't part of its scaled frame, so its place and
  // starting height have to be adjusted by hand when the relay changes.
  m.drum(1.9, 4.1, -4.8, 0.09, 9, { colour: '#9af4ff', glow: 1 }, { sides: 10 });
  m.at(-3, 0, -2.6, () => {
    m.ball(0, 0, 0, [1.3, 1.1, 1.2], '#e8f0fc', { sides: 26 });
    // The ball is centred on the ground, so only its upper half shows. The ring's radius follows
    // the ellipse at its height: at 0.66 the root is 0.8 and the radius 1.02, at 0.3 it is 1.23.
    // The 1.1 must match the ball's height.
    for (const y of [0.3, 0.66]) m.ring(0, y, 0, Math.sqrt(1 - (y / 1.1) ** 2) * 1.28, 0.025, '#a8bce0', { sides: 40 });
    m.at(0.5, 0, 1.2, { turn: 20 }, () => {
      m.at(0, 0, 0, () => m.ring(0, 0.05, 0, 0.48, 0.14, '#dbe6f8', { upright: true, arc: 180 }));
      m.box(0, 0, -0.1, 0.8, 0.46, 0.1, { ...P.lamp, glow: 0.9 }, { bevel: 0.02 });
    });
  });
  fireBowl(m, -0.9, -0.9, { h: 0.3, size: 1.6 });
  actor(m, PARAGONS[2], -1.9, -0.3, 70, { scale: 0.34 });
  actor(m, CHAMPIONS[7], 0.4, -0.3, -70, { scale: 0.34 });
  lamp(m, 3.9, 0, -1.8, 1.9);
  litter(m, { near: 7, blade: null, stone: '#dfe9fa' });
}

function prismaticStorm(m) {
  const HUES = ['#ff7ab8', '#7ad0ff', '#b48cff', '#7af0c0', '#ffd06a'];
  country(m, ['#6a5f98', '#54508a'], {
    near,
    lift: 0.7,
    // Hues run in slanting bands, as x and z together pick the index. The absolute value is needed
    // because a negative remainder would find no colour: x = 2, z = -10 rounds to -2 and takes the
    // third hue. At 0.22 at most, the ground only shimmers.
    tint: (x, z, colour) =>
      blend(
        colour,
        linear(HUES[Math.abs(Math.round(x * 0.5 + z * 0.3)) % 5]),
        0.22 * rise(0.1, 0.8, patches(x, z, 1.8)),
      ),
  });
  massif(m, -24, -54, 26, 13, { rock: '#5f5490', snow: null, foot: '#54508a', seed: 5 });
  massif(m, 24, -54, 28, 14, { rock: '#5f5490', snow: null, foot: '#54508a', seed: 8 });
  // A fresh paint object for each cluster. There are eight clusters and five hues, so the index
  // wraps and the sixth matches the first. The clusters are set 0.1 into the ground to hide their
  // feet.
  const crystal = (i) => ({ colour: HUES[i % 5], glow: 0.35, night: 1.2, rough: 0.15 });
  for (const [i, [x, z, size]] of [
    [-3.6, -4.2, 1.9],
    [3.8, -4.8, 2.1],
    [-5.7, -7, 2],
    [6.4, -8, 2.2],
    [-1.6, -8.6, 1.7],
    [1.9, -9.6, 1.8],
    [5.3, -1.3, 0.9],
    [-5.4, -0.9, 0.9],
  ].entries())
    cluster(m, x, -0.1, z, size, crystal(i), i + 2);
  rift(m, 0, 3.1, -11, 1.8, { seed: 3 });
  lightning(m, -5, 9, -15, 1, 4, '#ffd6ff');
  lightning(m, 6, 9, -16, 1.1, 12, '#c8f0ff');
  lightning(m, 0.8, 6, -12, 0.6, 21, '#fff4c0');
  spire(m, 0, 0, -5.4, 0.42, 2.3, ROSE_GLOW);
  actor(m, PARAGONS[3], -1.5, -0.8, 158, { scale: 0.35 });
  actor(m, CHAMPIONS[10], 1.5, -0.8, 206, { scale: 0.35 });
  litter(m, { near: 7, blade: null, stone: '#8a7fc0' });
}

/* ---------------------------------------------------------------------------------------------------------------------------------- */

const view = (draw, retouch, stage = {}) => ({ draw, retouch, stage });
/**
 * The grid has six cells, and each sheet below passes exactly six views. A seventh would need more
 * rows or columns.
 */
const headings = (cells) => ({ columns: 3, rows: 2, cell: 512, stage: HEADING, quality: 0.77, cells });

/**
 * A function, so that a scene can bring its own clouds; the call still needs its brackets when the
 * default is wanted. As in all skies here, the last colour stop is at 0.37.
 */
const DAYLIGHT = (clouds = [[0.72, 0.27, 0.34]]) =>
  air(
    [
      [0, '#3f92dc'],
      [0.37, '#e6f3f2'],
    ],
    { clouds },
  );
/**
 * Built once and shared by the capital, the trading posts and the regional advance, so a change
 * here shows in all three.
 */
const MORNING = air(
  [
    [0, '#5a9ee0'],
    [0.37, '#fbe8c0'],
  ],
  { sun: [0.24, 0.26, 0.032, '#fff4cc'], clouds: [[0.74, 0.26, 0.3]] },
);
const DUSK = air(
  [
    [0, '#3f3a80'],
    [0.22, '#b0647c'],
    [0.37, '#ffb878'],
  ],
  { sun: [0.5, 0.3, 0.035, '#ffe6a8'], wisps: '#ffc8a0', band: [0.08, 0.32], stars: 40 },
);
/**
 * Stage settings for low sun. Scenes that spread this and then give a `haze` replace the whole
 * haze object, since the spread is shallow, so they must repeat `from` and `to` along with the
 * colour.
 */
const WARM = {
  sun: '#ffbe8c',
  skyTop: '#9a94d8',
  skyHorizon: '#ffc0a0',
  haze: { colour: '#eab094', from: 16, to: 90 },
  glow: 0.8,
};
/**
 * Stage settings for night scenes. Overrides have to come after the spread, as they do below;
 * placed before it they would be overwritten. The polar night uses these values unchanged.
 */
const COLD = {
  sun: '#b4c8ff',
  sunStrength: 2.3,
  skyTop: '#7f96e8',
  skyHorizon: '#a8b8f0',
  haze: { colour: '#5f78b8', from: 18, to: 90 },
  night: 0.7,
  glow: 0.85,
};

/**
 * The scene functions are passed on without being called, so loading this module draws nothing,
 * while the skies are already built by `air` at that point. A view without a third argument gets
 * an empty stage and adds no settings of its own.
 */
export const sheets = {
  regions: headings([
    view(
      borealis,
      air(
        [
          [0, '#2f5fa8'],
          [0.37, '#c8ecf4'],
        ],
        { extra: aurora, stars: 40 },
      ),
      { haze: { colour: '#c4def2', from: 18, to: 90 } },
    ),
    view(
      amberfall,
      air(
        [
          [0, '#5aa0d0'],
          [0.37, '#ffe2ae'],
        ],
        { sun: [0.26, 0.24, 0.036, '#fff2c4'], wisps: '#ffffff' },
      ),
      { haze: { colour: '#f8d4a0', from: 18, to: 96 } },
    ),
    view(
      azureBay,
      DAYLIGHT([
        [0.3, 0.28, 0.36],
        [0.86, 0.2, 0.24],
      ]),
    ),
    view(
      briarwood,
      air(
        [
          [0, '#6aa8b8'],
          [0.37, '#e8f4c8'],
        ],
        {},
      ),
      { haze: { colour: '#c8e4b0', from: 12, to: 60 } },
    ),
    view(capital, MORNING),
    view(war, DUSK, WARM),
  ]),
  'war-works': headings([
    view(highways, DAYLIGHT()),
    view(bastions, DAYLIGHT([[0.3, 0.27, 0.32]])),
    view(tradingPosts, MORNING),
    view(regionalAdvance, MORNING),
    view(jointAssault, DUSK, WARM),
    view(
      holdTheCity,
      air(
        [
          [0, '#242a60'],
          [0.37, '#8f7ab8'],
        ],
        { stars: 120, wisps: '#8a7ac0' },
      ),
      { ...COLD, sunStrength: 2.6, sun: '#d8d0ff' },
    ),
  ]),
  seasons: headings([
    view(
      crownHall,
      air(
        [
          [0, '#3a3a88'],
          [0.37, '#ffd0a0'],
        ],
        { sun: [0.5, 0.27, 0.09, '#fff0b8'], stars: 60 },
      ),
      { ...WARM, haze: { colour: '#e8c0b0', from: 18, to: 90 } },
    ),
    view(seasonResults, DAYLIGHT()),
    view(
      ashDawn,
      air(
        [
          [0, '#6a5a88'],
          [0.2, '#d88a7a'],
          [0.37, '#ffd8a0'],
        ],
        { sun: [0.2, 0.31, 0.04, '#fff0c0'], wisps: '#e8a898' },
      ),
      { ...WARM, haze: { colour: '#e8b49c', from: 22, to: 110 } },
    ),
    view(
      ironTide,
      air(
        [
          [0, '#54687c'],
          [0.37, '#e4d4c0'],
        ],
        {
          clouds: [
            [0.2, 0.24, 0.4],
            [0.66, 0.18, 0.4],
            [0.95, 0.28, 0.3],
          ],
          cloud: ['#c8d0d8', '#7f8c9c'],
        },
      ),
      { haze: { colour: '#b8bcc4', from: 16, to: 80 }, skyTop: '#b0c0d8', glow: 0.8 },
    ),
    view(
      polarNight,
      air(
        [
          [0, '#0f1a4c'],
          [0.37, '#4a74b8'],
        ],
        { extra: aurora, stars: 200 },
      ),
      COLD,
    ),
    view(
      prismaticStorm,
      air(
        [
          [0, '#2a2260'],
          [0.37, '#c07ac8'],
        ],
        {
          clouds: [
            [0.12, 0.2, 0.44],
            [0.5, 0.12, 0.5],
            [0.88, 0.2, 0.44],
          ],
          cloud: ['#9a84d0', '#4a3a88'],
          stars: 40,
        },
      ),
      { ...COLD, sun: '#e8c8ff', sunStrength: 2.6, haze: { colour: '#8a64b0', from: 18, to: 90 } },
    ),
  ]),
};
