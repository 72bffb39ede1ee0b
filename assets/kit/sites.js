/** What stands on the world map: a few large shapes each, since the game shows them 30 to 120 pixels wide. */
import { random } from '../studio/numbers.js';
import { P, tone } from '../studio/palette.js';
import { battlements, cottage, tower, walls } from './building.js';
import { stalker } from './creatures.js';
import { bush, palm, pine } from './nature.js';
import { dish } from './things.js';

/**
 * The game gives whatever is painted so the commander's colour. Nothing else in those pictures may be blue: they stand in a
 * light without bluish shine.
 */
export const TEAM = '#5883ea';
export const TEAM_LIGHT = { rim: 0.15, skyTop: '#e8e4dc' };

/** A round piece of ground with a stone rim, `r` wide to each side; returns its height. */
export function plinth(m, r, top, rim = P.stone, { height = 0.2, seed = 1 } = {}) {
  // Two draws go to a stone, first its height and then its tone, so a further draw in between
  // would change the stones after it.
  const next = random(seed);
  m.drum(0, 0, 0, r, height, rim, { top: r * 0.97, sides: 28, bevel: 0.05 });
  // The top starts 0.03 under the rim's upper edge and is 0.05 thick, so it stands 0.02 above the
  // rim. With the default height of 0.2 it ends at 0.22, which is the height returned.
  m.drum(0, height - 0.03, 0, r * 0.93, 0.05, top, { sides: 28, bevel: 0.02, shade: 0 });
  // 22 steps of 16.4 degrees make 360.8, so the last gap is slightly narrower than the others. A
  // stone is 0.3 r wide against a step of about 0.28 r, which makes neighbours overlap.
  for (let i = 0; i < 22; i++)
    m.at(0, 0, 0, { turn: i * 16.4 }, () =>
      m.box(0, 0.01, r * 0.965, 0.3 * r, height * (0.75 + next() * 0.4), 0.12, tone(rim, 0.88 + next() * 0.24), {
        bevel: 0.03,
      }),
    );
  return height + 0.02;
}

/** A town wall on a circle, with battlements and a gate towards us. */
export function rampart(m, y, r, h, paint, { towers = 6, roof = P.coral, gate = 45 } = {}) {
  const pieces = 36;
  for (let i = 0; i < pieces; i++) {
    const turn = (i * 360) / pieces;
    // The difference is folded into -180 to 180, so the gate may lie near 0 degrees too. With the
    // gate at 45, turns 40 and 50 are 5 away and left out, while 30 and 60 are 15 away and stay. A
    // gate at a multiple of ten drops a single piece.
    if (Math.abs(((turn - gate + 540) % 360) - 180) < 9) continue;
    m.at(0, y, 0, { turn }, () => {
      // Ten degrees of the circle are about 0.175 r long, so a width of 0.185 r lets the pieces
      // overlap and hides the joints.
      m.box(0, 0, r, r * 0.185, h, 0.16, paint, { bevel: 0.02 });
      if (i % 2) m.box(0, h - 0.02, r, r * 0.1, 0.1, 0.17, tone(paint, 1.1), { bevel: 0.02 });
    });
  }
  // The half step keeps the gate midway between two towers: with 6 towers and the gate at 45 they
  // stand at 75, 135 and so on up to 375, which is 15.
  for (let i = 0; i < towers; i++)
    m.at(0, y, 0, { turn: gate + ((i + 0.5) * 360) / towers }, () =>
      tower(m, 0, 0, r, 0.17, h + 0.28, paint, roof, { pitch: 0.4, windows: false, sides: 10 }),
    );
}

/** Small houses on a circle; `roofs` take turns. `where` lists their angles in degrees. */
export function houses(m, y, r, where, roofs, { wall = P.cream, scale = 0.42 } = {}) {
  where.forEach((turn, i) => {
    // Angle 0 points to +z and 90 to +x, the same way round as `turn`. The size goes through 0.92,
    // 1.02 and 1.12 times `scale`, and `roofs` needs at least one entry, since its length is the
    // divisor for the colour.
    const a = (turn * Math.PI) / 180;
    cottage(m, Math.sin(a) * r, y, Math.cos(a) * r, i % 2 ? 90 : 0, roofs[i % roofs.length], {
      scale: scale * (0.92 + (i % 3) * 0.1),
      wall,
    });
  });
}

/** How a site looks in each climate: the ground it stands on, its stone, and what lies on its roofs. */
export const CLIMATES = {
  temperate: { ground: '#8fae5a', edge: '#a98a5e', stone: P.stone, wall: P.cream, soil: '#7a5435', crop: '#dcb24a' },
  snow: {
    ground: '#e8eff9',
    edge: '#b4c4da',
    stone: '#aab6c8',
    wall: '#dfe5ee',
    soil: '#8a7a74',
    crop: '#9ecf8a',
    snowy: true,
  },
  desert: {
    ground: '#e8c68c',
    edge: '#c9935c',
    stone: '#d3a878',
    wall: '#f3deb4',
    soil: '#a8683c',
    crop: '#7fb04a',
    dry: true,
  },
};

/** A soft patch of the climate's ground under a site. */
function patch(m, climate, r, seed = 2) {
  // The edge lies 0.04 lower and reaches 4% further out, so it shows as a rim round the ground.
  // Both take the same seed and lumps; the sites below set their own heights and don't use the
  // returned 0.07.
  m.rock(0, -0.03, 0, [r * 1.04, 0.09, r * 1.04], climate.edge, seed, { lumps: 2, jagged: 0.12, shade: 0 });
  m.rock(0, 0.01, 0, [r, 0.09, r], climate.ground, seed, { lumps: 2, jagged: 0.12, shade: 0 });
  return 0.07;
}

function plant(m, climate, x, z, size = 0.5) {
  if (climate.dry) return palm(m, x, 0.05, z, size * 1.15);
  pine(m, x, 0.05, z, size, climate.snowy ? '#4f8078' : P.pine);
  // The snow follows the size of the pine: at 0.5 it starts at 0.47 and is 0.2 high, covering the
  // tip.
  if (climate.snowy) m.cone(x, 0.05 + 0.84 * size, z, 0.2 * size, 0.4 * size, '#f1f5fb', { sides: 7 });
}

/** Snow on a flat top. */
const lid = (m, climate, x, y, z, w, d) =>
  climate.snowy && m.box(x, y, z, w, 0.08, d, '#f1f5fb', { bevel: 0.035, shade: 0 });

function fort(m, climate) {
  patch(m, climate, 1.25);
  const { stone } = climate;
  const roof = P.coral;
  for (const side of [-1, 1]) {
    // The walls are 0.24 thick round 0.78, so their outer faces lie at 0.9. The battlements below
    // are 1.8 wide to match and start 0.02 inside the wall tops.
    m.box(side * 0.78, 0, 0, 0.24, 0.52, 1.6, stone, { bevel: 0.04 });
    m.box(0, 0, side * 0.78, 1.6, 0.52, 0.24, stone, { bevel: 0.04 });
  }
  battlements(m, 0, 0.5, 0, 1.8, 1.8, tone(stone, 1.1), 6);
  const keep = walls(m, -0.1, 0, -0.1, 0.82, 1.2, 0.82, climate.wall);
  keep.left.window(0, 0.7, { w: 0.26, h: 0.3, sill: false });
  keep.right.window(0, 0.7, { w: 0.26, h: 0.3, sill: false });
  m.hip(-0.1, keep.top, -0.1, 1.2, 0.62, 1.2, roof, { flat: 0.08, rows: 3 });
  lid(m, climate, -0.1, keep.top + 0.5, -0.1, 0.3, 0.3);
  for (const [x, z] of [
    [-0.8, 0.8],
    [0.8, 0.8],
    [0.8, -0.8],
    [-0.8, -0.8],
  ])
    tower(m, x, 0, z, 0.22, 0.82, tone(stone, 1.06), roof, { pitch: 0.46, windows: false, sides: 8 });
  m.box(0, 0, 0.9, 0.42, 0.42, 0.08, P.darkWood, { bevel: 0.03 });
}

function farm(m, climate) {
  patch(m, climate, 1.3, 4);
  for (const [x, z, paint] of [
    [-0.62, 0.72, climate.crop],
    [0.72, 0.55, '#8fbf4a'],
  ])
    for (let i = 0; i < 4; i++) {
      // Four strips, 0.26 apart and 0.24 wide, leave furrows of 0.02. The crop starts at 0.1,
      // inside the soil that ends at 0.12, so no gap shows between them.
      m.box(x + (i - 1.5) * 0.26, 0.03, z, 0.24, 0.09, 0.9, climate.soil, { bevel: 0.03 });
      m.box(x + (i - 1.5) * 0.26, 0.1, z, 0.15, 0.1, 0.84, i % 2 ? paint : tone(paint, 1.14), { bevel: 0.04 });
    }
  const barn = walls(m, -0.42, 0.03, -0.45, 0.9, 0.62, 0.8, '#c2513c');
  m.gable(-0.42, barn.top, -0.45, 1.18, 0.5, 1, climate.snowy ? '#f1f5fb' : '#9a5a3c', { rows: 4 });
  barn.left.put(0, 0, () => {
    m.box(0, 0, 0, 0.44, 0.46, 0.08, P.white, { bevel: 0.02 });
    // The smaller door lies 0.03 further out than the white board, which is left showing 0.05 wide
    // at the sides.
    m.box(0, 0, 0.03, 0.34, 0.4, 0.08, '#8a3526', { bevel: 0.01 });
  });
  m.drum(0.62, 0.03, -0.62, 0.25, 0.95, P.ivory, { sides: 14 });
  m.dome(0.62, 0.97, -0.62, 0.26, 0.22, climate.snowy ? '#f1f5fb' : P.teal, { sides: 14 });
}

function mine(m, climate) {
  patch(m, climate, 1.25, 6);
  const rock = climate.dry ? '#b97a50' : climate.snowy ? '#8d99b0' : '#8f8790';
  // `sides` also sets the turn, so the three peaks, with 7, 6 and 5 sides, show their edges at
  // different angles.
  const peak = (x, z, r, h, paint, sides) =>
    m.at(x, 0, z, { turn: sides * 17 }, () => {
      m.lathe(
        0,
        0,
        0,
        [
          [r, 0],
          [r * 0.82, h * 0.36],
          [r * 0.5, h * 0.68],
          [r * 0.16, h],
          [0, h],
        ],
        paint,
        { sides, shade: 0.4, rough: 0.9 },
      );
      // The snow must be wider than the rock beneath it. At 0.62 h the rock is about 0.56 r wide
      // and the cap 0.6 r; at its tip the cap ends at 1.04 h, just over the summit.
      if (climate.snowy)
        m.lathe(
          0,
          h * 0.62,
          0,
          [
            [r * 0.6, 0],
            [r * 0.2, h * 0.4],
            [0, h * 0.42],
          ],
          '#f1f5fb',
          { sides, shade: 0.1 },
        );
    });
  peak(-0.28, -0.4, 1, 1.75, rock, 7);
  peak(0.58, -0.52, 0.66, 1.05, tone(rock, 0.9), 6);
  peak(-0.86, 0.1, 0.5, 0.75, tone(rock, 1.08), 5);
  m.at(-0.05, 0, 0.36, { turn: 22 }, () => {
    m.box(0, 0, 0, 0.74, 0.72, 0.22, P.wood, { bevel: 0.04 });
    m.box(0, 0, 0.05, 0.5, 0.56, 0.22, '#2a2430', { bevel: 0.02 });
    for (const side of [-1, 1]) m.box(side * 0.12, 0.03, 0.55, 0.05, 0.05, 0.9, P.steel, { bevel: 0 });
    m.box(0, 0.1, 0.68, 0.42, 0.26, 0.46, P.iron, { bevel: 0.04 });
    m.rock(0, 0.4, 0.68, 0.2, P.wonder, 2, { lumps: 0, glow: 0.3 });
  });
  for (const [x, z, size] of [
    [0.92, 0.28, 1],
    [1.14, -0.05, 0.72],
    [0.78, 0.6, 0.6],
    [-0.95, 0.3, 0.85],
  ])
    m.crystal(x, 0, z, 0.21 * size, 0.86 * size, P.wonder);
}

function relay(m, climate) {
  patch(m, climate, 1.15, 8);
  m.drum(0, 0.03, 0, 0.78, 0.2, climate.stone, { sides: 8 });
  m.drum(0, 0.22, 0, 0.5, 0.4, climate.wall, { top: 0.42, sides: 8 });
  m.around(0, 0.3, 0, 8, () => m.box(0, 0, 0.42, 0.16, 0.2, 0.08, P.coolWindow, { bevel: 0.02 }));
  lid(m, climate, 0, 0.6, 0, 0.62, 0.62);
  // The legs lean in from 0.36 to 0.06 over a height of 1.25. At 0.95 and 1.3 they are about 0.28
  // and 0.19 from the middle, which is where the two rings get their radii, so change them
  // together.
  m.around(0, 0.6, 0, 4, () => m.beam([0, 0, 0.36], [0, 1.25, 0.06], 0.05, P.steel), 45);
  for (const [up, r] of [
    [0.95, 0.28],
    [1.3, 0.2],
  ])
    m.ring(0, up, 0, r, 0.035, P.steel, { sides: 4 });
  m.at(0.12, 1.15, 0.12, { scale: 1.25 }, () => dish(m, 0, 0, 0, 1, 45, P.white, P.coral));
  m.drum(0, 1.8, 0, 0.04, 0.42, P.coral, { sides: 6, bevel: 0 });
  m.ball(0, 2.3, 0, 0.13, { colour: '#ffd052', glow: 0.8, night: 2 }, { sides: 12 });
  m.ring(0, 2.3, 0, 0.3, 0.03, P.gold);
}

function ruins(m, climate) {
  patch(m, climate, 1.3, 9);
  const marble = climate.dry ? '#f0d7a8' : '#e6dccb';
  m.drum(0, 0, 0, 1.08, 0.16, tone(marble, 0.82), { sides: 10 });
  m.drum(0, 0.14, 0, 0.86, 0.12, marble, { sides: 10 });
  const heights = [1.25, 0.5, 1.05, 1.3, 0.35, 0.8, 1.2];
  // Seven steps of 0.9 radians nearly fill the circle. Columns over 1 high are whole and get a
  // capital, and snow in the cold climate; the shorter ones are broken off and stay bare.
  heights.forEach((h, i) => {
    const a = i * 0.9 + 0.2;
    const [x, z] = [Math.sin(a) * 0.78, Math.cos(a) * 0.78];
    m.drum(x, 0.2, z, 0.15, h, marble, { top: 0.12, sides: 9 });
    if (h > 1) m.box(x, 0.2 + h, z, 0.36, 0.11, 0.36, tone(marble, 1.06), { bevel: 0.02 });
    if (h > 1) lid(m, climate, x, 0.3 + h, z, 0.34, 0.34);
  });
  m.crystal(0, 0.36, 0, 0.24, 0.95, { colour: '#b48cff', glow: 0.4, night: 1.5, rough: 0.2 });
  m.ring(0, 0.28, 0, 0.48, 0.04, { colour: '#b48cff', glow: 0.5, night: 1.4 });
  m.at(0.95, 0.08, 0.75, { roll: 80, turn: 30 }, () => m.drum(0, 0, 0, 0.14, 0.6, marble, { sides: 9 }));
  if (!climate.dry && !climate.snowy) bush(m, -0.9, 0.05, 0.85, 0.18, P.leaf, 3);
}

function lair(m, climate) {
  // The spread makes a new object, so the darker ground stays out of the shared climate entry.
  patch(m, { ...climate, ground: climate.snowy ? '#b9b0cc' : '#6e5a66', edge: climate.edge }, 1.25, 11);
  m.rock(0, 0.1, -0.1, [0.98, 0.5, 0.9], '#4a3550', 3, { lumps: 1, shade: 0.4 });
  m.around(0, 0.05, 0, 9, (i) => {
    // The heights go through 0.75, 0.975 and 1.2. The upper half of a spine starts at 0.58 h, a
    // little below the lower half's end at 0.6 h, so the bend stays closed.
    const h = 0.75 + 0.45 * ((i * 4) % 3) * 0.5;
    m.beam([0, 0, 0.8], [0, h * 0.6, 1], 0.19, i % 2 ? P.varrow : '#744b80', { end: 0.12, sides: 6 });
    m.beam([0, h * 0.58, 1], [0, h * 1.15, 0.8], 0.12, i % 2 ? P.varrow : '#744b80', { end: 0.01, sides: 6 });
  });
  m.ball(0, 0.62, -0.05, [0.5, 0.42, 0.5], { colour: '#ff8a2c', glow: 0.7, night: 1.8, rough: 0.3 });
  if (climate.snowy) m.rock(-0.55, 0.3, 0.5, [0.3, 0.12, 0.25], '#f1f5fb', 4, { lumps: 1 });
  m.at(0.72, 0.02, 0.72, { turn: 30, scale: 0.34 }, () => stalker(m));
}

/** The minor sites by name; each is drawn for a climate. */
export const SITES = { fort, farm, mine, relay, ruins, lair };

/** A site with the plants of its climate beside it. */
export function planted(site, climate, plants) {
  // The names are looked up when the returned function runs, so a wrong site or climate fails then
  // and not here. An entry in `plants` without a size gets the default of `plant`.
  return (m) => {
    SITES[site](m, CLIMATES[climate]);
    for (const [x, z, size] of plants) plant(m, CLIMATES[climate], x, z, size);
  };
}
