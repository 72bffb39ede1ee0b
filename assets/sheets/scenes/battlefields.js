/**
 * Open battlefields without a fortress to storm: fire, ice, and the field before the rampart. The last one is pulled down to the
 * player's gates by its game, so it shows nothing but ground in its lower third.
 */
import { battlements, goldenDome, tower, walls } from '../../kit/building.js';
import { air, FIELD, fieldGround, hills, nearEdge, peaks, spotAt, strew, wayFrom } from '../../kit/field.js';
import { banner, curtain, drumTower, gate, guards, smoke } from '../../kit/fortress.js';
import { woodPine, woodTree } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { flag } from '../../kit/things.js';
import { cluster } from '../../kit/wonders.js';
import { random } from '../../studio/numbers.js';
import { P, tone } from '../../studio/palette.js';

/* --- The caldera ----------------------------------------------------------------------------------------------------------- */

const BASALT = ['#5d4f5e', '#6b5a66', '#4f4454'];
/**
 * Shared by the beds, the crater and the streams. Where a lighter colour is wanted, the object is
 * copied with a new colour and not changed.
 */
const LAVA = { colour: '#ff7a20', glow: 0.85, night: 2, rough: 0.4 };

/** Six-sided pillars of cooled stone, tallest in the middle. */
function pillars(m, x, z, size, seed) {
  const next = random(seed);
  for (let i = 0; i < 15; i++) {
    // Steps of 2.4 radians, close to the golden angle, together with the square root in the
    // radius, spread the pillars evenly over a disc.
    const a = i * 2.4;
    const r = size * 0.23 * Math.sqrt(i);
    // Before the random factor of 0.86 to 1.14, the height falls from 1.55 times size in the
    // middle to about 0.43 at the edge. Very small groups thus lose their outer pillars to the
    // test below, and a dropped pillar takes no number for its tone.
    const h = size * (1.55 - 0.3 * Math.sqrt(i)) * (0.86 + 0.28 * next());
    if (h > 0.06)
      m.drum(x + Math.sin(a) * r, 0, z + Math.cos(a) * r, size * 0.2, h, tone(BASALT[i % 3], 0.95 + 0.2 * next()), {
        sides: 6,
        bevel: 0.03,
        shade: 0.34,
      });
  }
}

/** A bed of lava: a strip of points with a width each. */
function lavaBed(m, points, y = 0.02) {
  // Starts at 1 because each stretch needs the point before it. A list with fewer than two points
  // draws nothing.
  for (let i = 1; i < points.length; i++) {
    const [[x, z, w], [x2, z2, w2]] = [points[i - 1], points[i]];
    for (let k = 0; k < 9; k++) {
      // Stops at 8/9, since the next stretch begins on the shared point. The last point of the
      // list gets no blob of its own.
      const t = k / 9;
      // The width runs evenly from one point to the next and is varied by 0.94, 1 and 1.06 in
      // turn, which makes the banks uneven without random numbers.
      const r = (w + (w2 - w) * t) * (0.94 + 0.12 * ((k * 7) % 3) * 0.5);
      m.ball(
        x + (x2 - x) * t,
        y - 0.03,
        z + (z2 - z) * t,
        [r, 0.05, r * 1.4],
        k % 3 ? LAVA : { ...LAVA, colour: '#ffa83a' },
        { sides: 14, shade: 0 },
      );
    }
  }
}

/** A mountain `h` high with an open crown, and streams of lava down its near side. */
function volcano(m, x, z, h) {
  // Pairs of radius and height for a mountain of height 1, from the foot up. The heights must keep
  // rising, because outAt looks for the first one that reaches the level it is given.
  const slope = [
    [1.22, 0],
    [0.84, 0.24],
    [0.54, 0.52],
    [0.34, 0.8],
    [0.25, 1],
  ];
  // Finds the radius of the slope at a height by going straight between two points of the profile.
  // For 0.66 these are [0.54, 0.52] and [0.34, 0.8], and halfway between them the radius is 0.44.
  const outAt = (up) => {
    // At height 0 the search gives 0, which has no point before it, so the index is raised to 1.
    // Heights above 1 find nothing and would land on the lowest stretch, so callers must stay at
    // or below 1.
    const i = Math.max(
      1,
      slope.findIndex(([, level]) => level >= up),
    );
    const [[r0, y0], [r1, y1]] = [slope[i - 1], slope[i]];
    return r0 + ((r1 - r0) * (up - y0)) / (y1 - y0);
  };
  m.at(x, -0.4, z, { scale: h }, () => {
    // The profile goes on past the slope, over the rim at 1.02 and down to 0.94 in the middle,
    // which forms the crater that the lava fills.
    m.lathe(0, 0, 0, [...slope, [0.21, 1.02], [0.17, 0.95], [0, 0.94]], '#75596a', { sides: 26, shade: 0.3, rough: 1 });
    m.drum(0, 0.94, 0, 0.2, 0.03, LAVA, { sides: 20, bevel: 0 });
    const next = random(3);
    for (let i = 0; i < 40; i++) {
      const [a, up, size] = [next() * 6.3, 0.04 + 0.86 * next(), 0.025 + 0.05 * next()];
      // Slightly inside the slope, so that the rocks are set into it and don't float.
      const out = outAt(up) * 0.99;
      m.rock(Math.sin(a) * out, up, Math.cos(a) * out, [size, size * 1.1, size], i % 2 ? '#6b5062' : '#836576', i, {
        lumps: 0,
      });
    }
    for (const [turn, end, wide] of [
      [-34, 0.34, 0.028],
      [8, 0.06, 0.042],
      [44, 0.48, 0.026],
    ]) {
      // Gives the point of a stream at t, from the rim at 0 down to the height `end` at 1. The
      // turn also shifts the sine, so the three streams wander differently, by up to 9 degrees
      // either way.
      const at = (t) => {
        const up = 1.01 - (1.01 - end) * t;
        const a = ((turn + 9 * Math.sin(t * 7 + turn)) * Math.PI) / 180;
        // The stream starts at 1.01, above the profile, so the height is capped at 1 before the
        // lookup. The added 0.012 lifts the lava clear of the rock.
        const out = outAt(Math.min(1, up)) + 0.012;
        return [Math.sin(a) * out, up, Math.cos(a) * out];
      };
      m.ball(...at(1), wide * 1.3, LAVA, { sides: 12, shade: 0 });
      // Eighteen short beams follow the curve. A beam ends with the width at which the next
      // begins, so the stream widens from 0.7 to 1.2 times `wide` without steps, and the ball
      // above rounds off its lower end.
      for (let i = 0; i < 18; i++)
        m.beam(at(i / 18), at((i + 1) / 18), wide * (0.7 + 0.5 * (i / 18)), LAVA, {
          end: wide * (0.7 + 0.5 * ((i + 1) / 18)),
          sides: 8,
          bevel: 0,
        });
    }
  });
}

function caldera(m) {
  fieldGround(m, {
    soils: ['#84706c', '#746064'],
    wild: '#54464f',
    way: '#a08a7c',
    path: wayFrom([2.6, -4], 1.6, -0.4),
    wide: 1.8,
    dents: [
      [-4.4, 4.4, 1.1],
      [3.6, 11.4, 1.2],
    ],
  });
  volcano(m, 3.6, -10.4, 3.7);
  smoke(m, 3.7, 3.7, -10.4, 0.62, '#c9a8a4', { count: 9, rise: 0.2, drift: 0.5 });
  peaks(
    m,
    '#7b6276',
    [
      [-7.6, 3, 2.3],
      [-4.6, 2.6, 1.6],
      [-1.6, 2.4, 1.9],
      [8, 2.6, 2.4],
    ],
    { z: -9.4, seed: 3 },
  );
  // The bed crosses the whole width just behind the row of pillars, which stand around z -4.
  lavaBed(m, [
    [7.6, -5.4, 0.5],
    [5.2, -5.9, 0.42],
    [3, -5.2, 0.46],
    [0.4, -5.8, 0.4],
    [-2.4, -5.2, 0.45],
    [-5.2, -5.9, 0.5],
    [-7.8, -5.4, 0.5],
  ]);
  for (const [i, [x, z, size]] of [
    [-6.5, -3.9, 1.5],
    [-4.9, -4.4, 1.05],
    [-2.9, -4.1, 0.7],
    [1, -4.3, 0.75],
    [4.6, -4.2, 1.2],
    [6.3, -3.7, 1.7],
    [-7, 1.6, 0.9],
    [7.1, 2.4, 0.9],
    [-7.1, 8.6, 0.7],
    [7.2, 9.6, 0.7],
  ].entries())
    pillars(m, x, z, size, i + 2);
  /* Old standards show where the two sides form up. */
  for (const [x, paint] of [
    [-3.7, P.teal],
    [2.6, P.coral],
  ])
    flag(m, x, 0, -3.5, 2, paint, 1.7);
  strew(m, { blade: null, stone: '#8a7880', seed: 21 });
  nearEdge(m, {
    draw: (x, z, size, i) => {
      // The order of the tests matters: 16 fits both this one and the next, and becomes a group of
      // pillars.
      if (i % 4 === 0) pillars(m, x, z, size * 1.5, i);
      else if (i % 7 === 2) m.ball(x, -0.02, z, [size, 0.06, size * 1.3], LAVA, { sides: 14, shade: 0 });
      else m.rock(x, size * 0.3, z, [size, size * 0.7, size], BASALT[i % 3], i, { lumps: 1 });
    },
  });
}

/* --- The glacier ------------------------------------------------------------------------------------------------------------ */

const ICE = { colour: '#a4d6f4', rough: 0.18, glow: 0.13 };

function glacier(m) {
  fieldGround(m, {
    soils: ['#a9c0d8', '#98b2ce'],
    wild: '#dbe8f4',
    way: '#c3d6e8',
    path: wayFrom([4.2, -4], 1.4, -0.4),
    wide: 1.6,
  });
  peaks(
    m,
    '#7f98c6',
    [
      [-7.8, 3.4, 3],
      [-4.6, 2.8, 2],
      [-1.4, 3.2, 2.9],
      [2.2, 2.8, 2.1],
      [5.6, 3.4, 3.3],
      [8.6, 2.8, 2.4],
    ],
    { snow: '#f6faff', seed: 8 },
  );
  /* The ice wall on the right with its cave, blue within. */
  const next = random(5);
  for (let i = 0; i < 22; i++) {
    const x = 0.9 + i * 0.31;
    // Leaves out four columns, at x 3.69 to 4.62, for the mouth of the cave around 4.2. The skip
    // comes before the calls to next(), so moving the opening changes the shapes of the columns
    // after it.
    if (x > 3.5 && x < 4.9) continue;
    // The wall rises from 1.5 at its left end to 3.1 from the tenth step on, with up to 0.7 more
    // by chance.
    const h = 1.5 + 1.6 * Math.min(1, i / 9) + 0.7 * next();
    m.at(x, -0.1, -5 - 0.35 * next(), { turn: next() * 60, roll: (next() - 0.5) * 7 }, () =>
      m.drum(0, 0, 0, 0.42 + 0.12 * next(), h, tone(i % 3 ? '#b5dcf5' : '#96c8ee', 0.94 + 0.1 * next()), {
        sides: 6,
        top: 0.3,
        bevel: 0.08,
        shade: 0.42,
      }),
    );
    // The columns are sunk by 0.1, so their tops lie at h - 0.1. The snow is centred a little
    // above that and thick enough to cover the edge.
    m.rock(x, h - 0.04, -5.1, [0.42, 0.16, 0.42], '#f7fbff', i, { lumps: 1, shade: 0.08 });
  }
  // The glowing back of the cave stands behind the arch, so it is seen through the opening.
  m.box(4.2, 0, -5.5, 1.6, 2, 0.4, { colour: '#2f6fc0', glow: 0.2, rough: 0.3 }, { foot: '#7fdcff' });
  for (const s of [-1, 1]) m.box(4.2 + s * 0.98, 0, -4.9, 0.5, 1.12, 0.7, '#cfe8f9', { bevel: 0.12 });
  for (let i = 0; i < 9; i++) {
    // Nine stones over half a circle, from the right post to the left. The roll follows the angle
    // less 90 degrees, so the top stone stands straight and the outer ones lie on their sides.
    const a = (i / 8) * Math.PI;
    m.at(4.2 + Math.cos(a) * 0.98, 1.1 + Math.sin(a) * 0.98, -4.9, { roll: (a * 180) / Math.PI - 90 }, () =>
      m.box(0, -0.2, 0, 0.5, 0.5, 0.7, i % 2 ? '#cfe8f9' : '#b5dcf5', { bevel: 0.12 }),
    );
  }
  // The roll of 180 degrees lets the icicles hang point down from 1.95. Their lengths alternate
  // between 0.34 and 0.54.
  for (let i = 0; i < 6; i++)
    m.at(3.62 + i * 0.24, 1.95, -4.5, { roll: 180 }, () =>
      m.cone(0, 0, 0, 0.07, 0.34 + 0.2 * (i % 2), '#e3f4ff', { sides: 6 }),
    );
  // Thirty snowy trees from x -8 to 0.7, which ends the wood just before the ice wall begins at
  // 0.9.
  for (let i = 0; i < 30; i++) {
    const x = -8 + i * 0.3;
    m.at(x, 0, -5.7 - 0.4 * ((i * 7) % 4) * 0.5, { scale: 0.85 + 0.14 * (i % 4) }, () => {
      for (const [h, r, tall] of [
        [0.2, 0.36, 0.55],
        [0.5, 0.28, 0.48],
        [0.78, 0.2, 0.44],
      ]) {
        m.cone(0, h, 0, r, tall, '#4f8590', { sides: 7, shade: 0.3 });
        // Starts 30 percent up the green cone and ends at 1.04 of its height, so the snow covers
        // the tip.
        m.cone(0, h + tall * 0.3, 0, r * 0.82, tall * 0.74, '#f2f8fe', { sides: 7, shade: 0.1 });
      }
    });
  }
  for (const [i, [x, z, size]] of [
    [-6.6, -3.4, 1.1],
    [-2.3, -4.2, 0.7],
    [1.6, -3.6, 0.8],
    [6.4, -3.2, 0.9],
    [-7, 3, 0.7],
    [7, 4.4, 0.7],
    [-7.1, 9.6, 0.55],
    [7.1, 11, 0.55],
  ].entries())
    cluster(m, x, 0, z, size, ICE, i + 2);
  for (const [x, paint] of [
    [-4, P.teal],
    [2.8, P.coral],
  ])
    flag(m, x, 0, -3.5, 2, paint, 1.7);
  strew(m, { blade: null, stone: '#c3d3e6', seed: 27, count: 120 });
  nearEdge(m, {
    draw: (x, z, size, i) =>
      i % 5 === 1
        ? cluster(m, x, 0, z, size * 1.3, ICE, i)
        : m.rock(x, size * 0.1, z, [size * 1.3, size * 0.62, size], i % 2 ? '#f4f9ff' : '#dfebf8', i, {
            lumps: 2,
            jagged: 0.12,
            shade: 0.2,
          }),
  });
}

/* --- The field before the rampart ---------------------------------------------------------------------------------------------- */

const STONE = '#c9b79c';

function rampart(m) {
  fieldGround(m, { soils: ['#92a559', '#84994f'], wild: '#92a559', rim: 0, way: '#c8ac78', path: () => 0, wide: 2.6 });
  peaks(
    m,
    '#8ba2c6',
    [
      [-7.6, 3.2, 2.9],
      [-4.4, 2.8, 2],
      [-1, 3.4, 3.3],
      [2.4, 2.6, 1.9],
      [5.4, 3, 2.4],
      [8.4, 3, 2.9],
    ],
    { snow: '#fdf4e6', seed: 14 },
  );
  hills(m, '#86a862', [
    [-7, -8.6, 3.6, 1.5],
    [-2.6, -9, 3.4, 1.1],
    [1.8, -8.7, 3.4, 1.4],
    [6, -8.4, 3.8, 1.8],
  ]);
  for (let i = 0; i < 46; i++) {
    const x = -9 + i * 0.4;
    // Leaves out the four trees nearest the middle, which opens a gap in the wood on the line of
    // the way.
    if (Math.abs(x) < 0.8) continue;
    (i % 3 ? woodPine : woodTree)(m, x, 0, -6.7 + ((i * 7) % 5) * 0.26, 0.9 + 0.16 * (i % 4), i);
  }
  // The whole fortress is placed from this one spot and scaled as a block, so moving it means
  // changing this line and not the parts below.
  const [x, z] = spotAt(0.8, 0.47);
  m.at(x, 0, z, { scale: 0.74 }, () => {
    curtain(m, -3.3, -0.9, 0, 1.7, STONE, { seed: 3 });
    // The two curtains leave x -0.9 to 0.9 open. The block above the gate is 1.8 wide and fills
    // just that space, so these numbers belong together.
    curtain(m, 0.9, 5, 0, 1.7, STONE, { seed: 5 });
    m.at(0, 0, 0.4, () => gate(m, 1.3, 1.4, { arch: STONE }));
    m.box(0, 1.6, 0, 1.8, 0.7, 0.9, tone(STONE, 1.04), { bevel: 0.05 });
    drumTower(m, -3.3, 0, 0.68, 2.3, STONE, { roof: P.teal, seed: 4 });
    // Adding s to the seed gives the two gate towers the different seeds 7 and 9.
    for (const s of [-1, 1]) {
      drumTower(m, s * 1.2, 0.2, 0.66, 2.6, STONE, { roof: P.teal, seed: 8 + s });
      banner(m, s * 1.2, 1, 0.98, 0.5, 1, P.coral);
    }
    guards(m, [-2.5, -1.9, 2.4, 3.1], 1.8, 0.1, P.teal, { scale: 1.7 });
    // The battlements, dome and flag take their height from keep.top, so the keep can grow or
    // shrink without touching them.
    const keep = walls(m, 0.4, 0.8, -2.3, 2.1, 2.9, 1.6, '#e2d3b8', { corners: STONE });
    keep.left.windows(3, 2.1, { w: 0.26, h: 0.5, frame: P.navy, pane: { ...P.window, glow: 0.9 } });
    battlements(m, 0.4, keep.top, -2.3, 2.3, 1.8, '#efdfc2', 6);
    goldenDome(m, 0.4, keep.top, -2.3, 0.84, 0.8, P.teal);
    flag(m, 0.4, keep.top + 0.9, -2.3, 0.9, P.gold, 1.6);
    tower(m, -1.8, 1, -2, 0.5, 2.2, '#dcc8a8', P.coral, { pitch: 1 });
    tower(m, 3, 1, -2, 0.56, 2.4, '#dcc8a8', P.coral, { pitch: 1.1 });
  });
  // The bushes alternate between the sides and start 2.9 from the middle, well outside the way,
  // which is 2.6 wide in all. Remainders scatter them, so the picture is the same on each run.
  for (let i = 0; i < 16; i++)
    bush(
      m,
      (i % 2 ? 1 : -1) * (2.9 + ((i * 13) % 9) * 0.5),
      0,
      -4.2 + ((i * 5) % 6) * 0.45,
      0.2 + 0.05 * (i % 4),
      i % 3 ? P.leaf : P.lightLeaf,
      i,
    );
  strew(m, { blade: '#9db454', stone: '#b5a68e', count: 26, box: [-7.2, 7.2, -4, 3.4], seed: 33 });
}

/**
 * Builds a sheet with a single drawing. The given stage is spread last, so it wins over the shared
 * field settings, and the remaining arguments go on to the sky: first the colour stops, then the
 * options for clouds and wisps.
 */
const battlefield = (draw, stage, ...sky) => ({
  cell: [1404, 1200],
  quality: 0.77,
  stage: { ...FIELD, shadowMap: 4096, ...stage },
  retouch: air(...sky),
  cells: [draw],
});

export const sheets = {
  caldera: battlefield(
    caldera,
    {
      sun: '#ffc08c',
      sunStrength: 2.9,
      skyTop: '#b898c8',
      skyHorizon: '#ffb48c',
      haze: { colour: '#d08474', from: 5, to: 30 },
      glow: 0.8,
    },
    [
      [0, '#3a2c5a'],
      [0.14, '#7d4a74'],
      [0.27, '#e0785c'],
      [0.38, '#ffc27a'],
    ],
    {
      clouds: [
        [0.14, 0.1, 0.26],
        [0.43, 0.08, 0.2],
      ],
      cloud: ['#f0a890', '#6d4a74'],
      wisps: '#ffb48c',
      band: [0.05, 0.3],
      seed: 3,
    },
  ),
  glacier: battlefield(
    glacier,
    {
      sun: '#fff0dc',
      sunStrength: 2.8,
      skyTop: '#b4d0ff',
      skyHorizon: '#e4ecff',
      haze: { colour: '#d6e6f8', from: 5, to: 28 },
      exposure: 0.94,
    },
    [
      [0, '#2f68b4'],
      [0.18, '#84b6e6'],
      [0.36, '#eef5fb'],
    ],
    { clouds: [[0.2, 0.1, 0.24]], wisps: '#ffffff', band: [0.03, 0.28], seed: 6 },
  ),
  rampart: battlefield(
    rampart,
    { haze: { colour: '#dfeaf0', from: 5, to: 28 }, sunFrom: [-1, 0.95, 0.6], sun: '#ffe0b0' },
    [
      [0, '#4b93d2'],
      [0.2, '#acd5ea'],
      [0.36, '#fff0d4'],
    ],
    {
      clouds: [
        [0.2, 0.1, 0.27],
        [0.52, 0.07, 0.18],
      ],
      seed: 9,
    },
  ),
};
