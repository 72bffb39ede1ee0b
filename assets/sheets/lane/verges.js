/**
 * What stands beside the roads of lane battles: a strip for each place, its cells in the same order everywhere, so that the
 * game can plant any road alike: two tall plants, a landmark, three little stories, a tuft and some stones. People are as
 * tall as the soldiers on the road.
 */
import { woodPine, woodTree } from '../../kit/land.js';
import { bush } from '../../kit/nature.js';
import { blaze, plume } from '../../kit/panorama.js';
import { person } from '../../kit/people.js';
import { barrel, basket, campfire, cog, crate, fence, flag, lamp, logs, sandbags, tent } from '../../kit/things.js';
import { lorry, tank } from '../../kit/vehicles.js';
import { cluster, skyIsland, sunLeaf } from '../../kit/wonders.js';
import { P, tone } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

/** The kit's people are town people; here they are twice as tall. */
const BIG = 2;
/**
 * Sizes inside a `big` drawing are halves: a person at x = 0.55 ends up at 1.1. Scales multiply
 * too, so a tank at 0.32 comes out at 0.64.
 */
const big = (draw) => (m) => m.at(0, 0, 0, { scale: BIG }, () => draw(m));

const SNOW = '#f1f5fb';
const MARBLE = '#f3ead8';
const ASH = '#76697a';
/**
 * A paint may be a plain colour or an object like this one, which also says how much it glows and
 * how rough it is.
 */
const LAVA = { colour: '#ff7a22', glow: 0.9, rough: 0.4 };
const ROSE = { colour: '#ff8ed6', glow: 0.5, rough: 0.2 };
const VIOLET = { colour: '#b487ff', glow: 0.5, rough: 0.2 };
const ICE = { colour: '#a6def6', glow: 0.14, rough: 0.16 };
/**
 * `mesa` goes through these in order and starts again after the fourth, so a change in their
 * number needs a change in its `% 4`.
 */
const STRATA = ['#c8663a', '#e08a52', '#b85832', '#eaa468'];

/**
 * The centre lies at 0.4 r and the stone reaches 0.75 r down from it, so about a third of r is
 * buried and no gap shows beneath.
 */
const stone = (m, x, z, r, paint, seed) => m.rock(x, r * 0.4, z, [r, r * 0.75, r * 0.9], paint, seed, { lumps: 1 });

/** Long leaves that bend outwards, some with a tip of colour. */
function blades(m, x, z, count, h, paint, tip) {
  // Heights go round in threes, 0.75, 1 and 1.25 times `h`, so a third of the leaves stand taller
  // than the number passed in: 0.66 gives 0.5, 0.66 and 0.83.
  m.around(x, 0, z, count, (i) => {
    const tall = h * (0.75 + 0.25 * (i % 3));
    m.beam([0, 0, 0.05], [0, tall * 0.7, 0.14], 0.035, tone(paint, 0.9 + (i % 3) * 0.12), { end: 0.028, sides: 5 });
    // The upper half starts at 0.68 of the height while the lower one ends at 0.7; the overlap
    // hides the bend.
    m.beam([0, tall * 0.68, 0.14], [0, tall, 0.28], 0.028, tone(paint, 1.15), { end: 0.005, sides: 5 });
    // Every second leaf gets a tip, five out of eleven. Without `tip` the tuft stays plain.
    if (tip && i % 2) m.ball(0, tall, 0.27, 0.06, tip, { sides: 9 });
  });
}

/**
 * The turn is taken from x, so two firs side by side show different faces without needing a seed.
 */
function snowyFir(m, x, z, size) {
  m.at(x, 0, z, { scale: size, turn: x * 90 }, () => {
    m.drum(0, 0, 0, 0.1, 0.3, P.darkWood, { sides: 7 });
    for (const [up, r, h] of [
      [0.2, 0.5, 0.62],
      [0.55, 0.4, 0.56],
      [0.9, 0.29, 0.5],
    ]) {
      m.cone(0, up, 0, r, h, '#3f7f78', { shade: 0.35 });
      // The snow starts 36 percent up a tier, where the green cone has narrowed to 0.64 of its
      // radius. At 0.74 the snow lies outside it, and it ends slightly above the green tip,
      // leaving a green skirt below.
      m.cone(0, up + h * 0.36, 0, r * 0.74, h * 0.68, SNOW, { shade: 0.15 });
    }
  });
}

/** A bare trunk with crooked arms. */
function deadTree(m, x, z, size, paint, ember) {
  // Trunk and arms are laid out for a tree about 1.8 tall; `size` scales thickness along with
  // height.
  m.at(x, 0, z, { scale: size }, () => {
    m.beam([0, 0, 0], [0.06, 1, 0], 0.13, paint, { end: 0.08 });
    for (const [h, dx, dz, up] of [
      [0.55, 0.5, 0.1, 0.42],
      [0.75, -0.48, 0.12, 0.5],
      [0.95, 0.3, -0.1, 0.7],
      [0.98, -0.16, 0.1, 0.8],
    ]) {
      // An arm is two beams that share an elbow. The first row, 0.55, 0.5, 0.1, 0.42, bends at
      // (0.3, 0.76, 0.1) and ends at (0.5, 0.97, 0.16).
      m.beam([0.04, h, 0], [dx * 0.6, h + up * 0.5, dz], 0.06, paint, { end: 0.04 });
      m.beam([dx * 0.6, h + up * 0.5, dz], [dx, h + up, dz * 1.6], 0.04, paint, { end: 0.01 });
      // The ember repeats the end point of the outer beam, so a change to one has to be made to
      // the other.
      if (ember) m.ball(dx, h + up, dz * 1.6, 0.05, LAVA, { sides: 7 });
    }
  });
}

/** A sail of the mill: a lattice with canvas. */
function sails(m, paint) {
  // One upright sail is drawn four times, a quarter turn apart. The 24 degrees keep the cross from
  // standing straight.
  for (let i = 0; i < 4; i++)
    m.at(0, 0, 0, { roll: 24 + i * 90 }, () => {
      m.beam([0, 0, 0], [0, 1.02, 0], 0.03, P.darkWood);
      m.box(0.14, 0.26, 0.01, 0.24, 0.74, 0.03, i % 2 ? paint : P.ivory, { bevel: 0.012 });
      // The laths lie at 0.3, 0.5, 0.7 and 0.9, within the canvas that spans 0.26 to 1, and a
      // little in front of it so that they stay visible.
      for (let k = 0; k < 4; k++) m.box(0.14, 0.3 + k * 0.2, 0.03, 0.26, 0.025, 0.03, P.wood, { bevel: 0 });
    });
  m.ball(0, 0, 0.06, 0.08, P.gold, { sides: 10 });
}

/**
 * The position in the list carries meaning: `strip` gives the entries at 6 and 7 a closer camera,
 * so each list needs eight drawings with the small ones last.
 */
const PLAIN = [
  (m) => {
    woodTree(m, 0, 0, 0, 2.5, 3);
    bush(m, 0.75, 0, 0.4, 0.26, P.lightLeaf, 2);
  },
  (m) => {
    woodPine(m, -0.25, 0, -0.2, 2.5, 2);
    woodPine(m, 0.65, 0, 0.25, 1.6, 5);
  },
  big((m) => {
    m.drum(0, 0, 0, 0.46, 1.15, P.cream, { top: 0.33, sides: 14, shade: 0.3 });
    m.drum(0, 0, 0, 0.5, 0.16, P.stone, { sides: 14 });
    // The roof starts 0.03 below the top of the tower, which leaves no slit, and at 0.44 it
    // overhangs the upper wall of 0.33.
    m.cone(0, 1.12, 0, 0.44, 0.44, P.coral, { sides: 12 });
    m.box(0.06, 0.02, 0.42, 0.2, 0.36, 0.12, P.darkWood, { bevel: 0.03 });
    // The tower narrows upwards: at this height its radius is about 0.39. The window is centred at
    // 0.37 and is 0.08 deep, so it is set in the wall and shows just in front of it.
    m.box(-0.02, 0.62, 0.37, 0.13, 0.15, 0.08, P.window, { bevel: 0.02 });
    // The hub hangs at 1.12 and a sail is 1.02 long, so the tips clear the ground by about 0.1. A
    // longer sail needs a higher mill.
    m.at(0.02, 1.12, 0.5, { pitch: -6 }, () => sails(m, '#f4d9a0'));
    for (const x of [-0.5, -0.66]) m.ball(x, 0.1, 0.34 + x * 0.2, [0.1, 0.13, 0.1], P.canvas, { sides: 10 });
  }),
  big((m) => {
    m.at(-0.12, 0.18, -0.05, { turn: 24 }, () => {
      m.box(0, 0, 0, 0.86, 0.1, 0.5, P.plank, { bevel: 0.02 });
      for (const z of [-0.24, 0.24]) m.box(0, 0.08, z, 0.88, 0.14, 0.04, P.wood, { bevel: 0.01 });
      m.rock(0, 0.3, 0, [0.42, 0.27, 0.27], '#ecc35a', 4, { lumps: 2, jagged: 0.18 });
      // A drum stands upright by nature; the pitch of 90 degrees sets it on its rim as a wheel.
      // The hub is at 0.17 and the radius 0.19, so the wheels press slightly into the ground.
      for (const z of [-0.29, 0.29])
        m.at(0.12, -0.01, z, { pitch: 90 }, () => m.drum(0, -0.03, 0, 0.19, 0.06, P.darkWood, { sides: 12 }));
      m.beam([0.42, 0.03, 0], [0.82, -0.12, 0], 0.025, P.wood);
    });
    person(m, 0.55, 0, 0.42, P.coral, 30, { hat: 'straw', holds: 'tool' });
  }),
  big((m) => {
    tent(m, -0.12, 0, -0.15, 0.9, 0.72, 0.7, P.canvas, P.teal, 20);
    campfire(m, 0.5, 0, 0.42, 1);
    flag(m, 0.42, 0, -0.36, 1.05, P.teal, 0.8);
  }),
  big((m) => {
    fence(m, 0, 0, -0.1, 1.5, 8);
    person(m, -0.32, 0, 0.2, P.teal, 60, { hat: 'straw' });
    person(m, 0.02, 0, 0.3, '#e8c04a', 20, {});
    basket(m, 0.36, 0, 0.3, P.coral, 0.26);
    for (let i = 0; i < 5; i++) {
      m.drum(-0.6 + i * 0.3, 0, -0.3, 0.018, 0.46, P.leaf, { sides: 5, bevel: 0 });
      // The heads tip forward by 70 degrees to face the viewer. The dark middle is drawn slightly
      // further along the tilted axis, which brings it out in front of the gold.
      m.at(-0.6 + i * 0.3, 0.5, -0.28, { pitch: 70 }, () => {
        m.drum(0, 0, 0, 0.1, 0.03, P.gold, { sides: 9, bevel: 0.01 });
        m.drum(0, 0.02, 0, 0.05, 0.03, P.darkWood, { sides: 8, bevel: 0.01 });
      });
    }
  }),
  (m) => blades(m, 0, 0, 11, 0.66, '#7fb24c', '#ffd66a'),
  (m) => {
    stone(m, 0, 0, 0.34, P.stone, 3);
    stone(m, 0.42, 0.16, 0.2, P.darkStone, 5);
    bush(m, -0.38, 0, 0.16, 0.16, P.leaf, 3);
  },
];

const PINES = [
  (m) => {
    woodPine(m, -0.3, 0, -0.25, 2.75, 4);
    woodPine(m, 0.55, 0, 0.1, 2, 7);
    for (const x of [-0.1, 0.12]) m.dome(x, 0.16, 0.6, 0.13, 0.12, P.coral, { sides: 10 });
  },
  (m) => {
    m.beam([0, 0, 0], [0.14, 1.3, 0], 0.24, '#6b4a34', { end: 0.15 });
    // Each row is x, y, z and radius. Higher lumps are lighter: 1.5 gives a tone of 1.01 and 2.25
    // about 1.12. The seed comes from x, rounded and raised by 20 to make a positive whole number.
    for (const [x, y, z, r] of [
      [0.1, 1.75, 0, 0.85],
      [0.72, 1.5, 0.2, 0.52],
      [-0.6, 1.5, 0.2, 0.58],
      [0.1, 2.25, 0, 0.52],
    ])
      m.rock(x, y, z, [r, r * 0.74, r], tone('#2f7a46', 0.8 + y * 0.14), Math.round(x * 10) + 20, { jagged: 0.24 });
    stone(m, 0.55, 0.45, 0.28, '#6f8a5a', 4);
  },
  big((m) => {
    // The legs spread from 0.3 under the platform to 0.36 at the ground, and the crossbars at 0.33
    // lie against the front pair.
    for (const x of [-0.3, 0.3])
      for (const z of [-0.3, 0.3]) m.beam([x * 1.2, 0, z * 1.2], [x, 1, z], 0.05, P.darkWood);
    for (const h of [0.35, 0.66]) m.box(0, h, 0.33, 0.74, 0.05, 0.05, P.wood, { bevel: 0.01 });
    m.box(0, 0.95, 0, 0.86, 0.08, 0.86, P.plank, { bevel: 0.02 });
    fence(m, 0, 1.02, 0.39, 0.82);
    // The platform is 0.08 thick and starts at 0.95, so 1.03 is exactly the floor the guard stands
    // on.
    person(m, 0.02, 1.03, 0.14, P.teal, 30, { hat: 'helmet', holds: 'spear' });
    // The roof has posts at the back alone, so nothing stands between the viewer and the guard.
    for (const x of [-0.36, 0.36]) m.beam([x, 1, -0.36], [x, 1.55, -0.36], 0.03, P.darkWood);
    m.hip(0, 1.5, -0.14, 1, 0.36, 0.8, P.coral, { rows: 3 });
  }),
  big((m) => {
    m.at(-0.14, 0, 0, { turn: 62 }, () => logs(m, 0, 0, 0, 4, 0.9));
    person(m, 0.5, 0, 0.36, P.coral, 20, { hat: 'cap', holds: 'tool' });
  }),
  big((m) => {
    // Blocks are 0.2 apart, and a new one starts as long as its foot is below h: 0.95 gives five
    // blocks, 0.72 gives four, which leaves the right pillar shorter.
    for (const [x, h] of [
      [-0.42, 0.95],
      [0.42, 0.72],
    ])
      for (let i = 0; i * 0.2 < h; i++)
        m.box(x, i * 0.2, 0, 0.27, 0.19, 0.27, tone('#8f9a8a', 0.86 + 0.08 * ((i * 3) % 4)), { bevel: 0.03 });
    // The arch rises from the left pillar and stops at x = 0.14, well before the right one at
    // 0.42. Each block is rolled 22 degrees further to follow the curve.
    for (let i = 0; i < 5; i++)
      m.at(-0.42 + i * 0.14, 1.02 + 0.14 * Math.sin(i * 0.75), 0, { roll: 40 - i * 22 }, () =>
        m.box(0, 0, 0, 0.17, 0.2, 0.27, '#9aa592', { bevel: 0.03 }),
      );
    m.rock(-0.42, 1.02, 0.06, [0.2, 0.06, 0.18], '#6da04a', 2, { lumps: 1 });
    stone(m, 0.1, 0.3, 0.14, '#8f9a8a', 6);
    cluster(m, 0.7, 0, 0.2, 0.2, VIOLET, 3);
  }),
  big((m) => {
    // The roll of 64 degrees lays the lorry on its side. It is lifted by 0.22 because turning
    // about its foot would push part of it under the ground.
    m.at(-0.1, 0.22, 0, { turn: 30, roll: 64, scale: 0.36 }, () => lorry(m, { cab: P.orange }));
    crate(m, 0.5, 0, 0.4, 0.24, 24);
    crate(m, 0.72, 0, 0.1, 0.2, 50);
  }),
  (m) => {
    blades(m, 0, 0, 10, 0.6, '#3f8a4c');
    for (const [x, z] of [
      [0.3, 0.3],
      [-0.2, 0.4],
    ]) {
      m.drum(x, 0, z, 0.05, 0.2, P.ivory, { sides: 8 });
      m.dome(x, 0.18, z, 0.15, 0.13, '#ee7a3a', { sides: 10 });
    }
  },
  (m) => {
    stone(m, 0, 0, 0.36, '#7d8a78', 4);
    m.rock(0, 0.36, 0, [0.26, 0.08, 0.24], '#6da04a', 2, { lumps: 1 });
    stone(m, 0.44, 0.2, 0.2, '#6f7a70', 6);
  },
];

/**
 * Six layers, each 0.05 taller than its share so that they overlap. Radii fall in pairs, 1.08,
 * 1.09, 0.94, 0.95, 0.8 and 0.81 of r, which makes ledges; `seed` picks the first colour.
 */
const mesa = (m, x, z, r, h, seed) => {
  for (let k = 0; k < 6; k++)
    m.drum(
      x + 0.05 * Math.sin(k * 2 + seed),
      (k * h) / 6,
      z,
      r * (1.08 - 0.07 * k + 0.08 * (k % 2)),
      h / 6 + 0.05,
      STRATA[(k + seed) % 4],
      { sides: 9, bevel: 0.05, shade: 0.15 },
    );
};
const RUST = [
  (m) => {
    mesa(m, -0.15, -0.15, 0.72, 2.5, 1);
    mesa(m, 0.72, 0.3, 0.36, 1.2, 2);
    // The bush repeats the x, z and height of the larger mesa; moving that one leaves the bush in
    // the air.
    bush(m, -0.15, 2.5, -0.15, 0.26, '#8aa04e', 2);
  },
  (m) => {
    const green = { sides: 9, shade: 0.35 };
    m.drum(0, 0, 0, 0.24, 1.9, '#4f9a58', { ...green, top: 0.21 });
    m.dome(0, 1.88, 0, 0.21, 0.2, '#4f9a58');
    for (const [side, up, h] of [
      [1, 0.7, 0.8],
      [-1, 1, 0.55],
    ]) {
      // An arm goes out to 0.55 and then straight up from the same spot. The thick upright covers
      // the end of the beam, and the dome closes the top 0.02 below its rim.
      m.beam([0, up, 0], [side * 0.55, up + 0.06, 0], 0.14, '#4f9a58', green);
      m.drum(side * 0.55, up, 0, 0.14, h, '#5aa862', green);
      m.dome(side * 0.55, up + h - 0.02, 0, 0.14, 0.14, '#5aa862');
    }
    m.ball(0, 2.12, 0, 0.13, '#ff8aa0', { sides: 9 });
    stone(m, 0.6, 0.4, 0.28, '#c8703f', 3);
  },
  big((m) => {
    for (const x of [-0.28, 0.28])
      for (const z of [-0.2, 0.2]) m.beam([x, 0, z], [x * 0.25, 1.2, z * 0.2], 0.035, P.iron);
    // The bars get shorter and move back with height, 0.39 wide at 0.36 and 0.26 at 0.74, because
    // the legs lean together.
    for (const h of [0.36, 0.74]) m.box(0, h, 0.14 - h * 0.08, 0.52 - h * 0.35, 0.04, 0.03, P.copper, { bevel: 0 });
    m.at(0, 1.16, 0, { roll: -9 }, () => {
      m.box(0, 0, 0, 1.16, 0.11, 0.13, P.orange, { bevel: 0.02 });
      m.box(0.58, -0.2, 0, 0.17, 0.42, 0.17, P.iron, { bevel: 0.04 });
    });
    m.beam([0.6, 0.9, 0], [0.6, 0.06, 0], 0.016, P.steel);
    cog(m, -0.3, 0.3, 0.3, 0.28, P.copper, {});
    barrel(m, 0.34, 0, 0.36, P.coral, 1.1);
    barrel(m, 0.58, 0, 0.3, P.teal, 1.1);
  }),
  big((m) => {
    // Sunk a little and tilted on all three axes, so it looks stuck; the heap of sand drawn next
    // covers part of its near side.
    m.at(0, -0.07, 0, { turn: -34, roll: 13, pitch: -6, scale: 0.32 }, () =>
      tank(m, 0, { body: '#a5673f', mark: '#7a4630' }),
    );
    m.rock(0.2, 0, 0.42, [0.62, 0.14, 0.26], '#edbd7c', 3, { lumps: 2, jagged: 0.1 });
  }),
  big((m) => {
    for (const [x, z] of [
      [-0.5, 0.3],
      [0.44, 0.3],
      [-0.5, -0.3],
      [0.44, -0.3],
    ])
      m.beam([x, 0, z], [x, z > 0 ? 0.66 : 0.86, z], 0.028, P.darkWood);
    // The back posts are 0.2 taller than the front ones over a depth of 0.6, a slope of about 18
    // degrees. Posts and pitch have to change together.
    m.at(-0.03, 0.74, 0, { pitch: 18 }, () => {
      for (let i = 0; i < 6; i++)
        m.box(-0.45 + i * 0.18, 0, 0, 0.18, 0.035, 0.8, i % 2 ? P.coral : P.ivory, { bevel: 0.01 });
    });
    basket(m, -0.24, 0, 0.12, '#f0a03a', 0.3);
    person(m, 0.14, 0, 0.12, '#e8c04a', 30, { hat: 'straw' });
    barrel(m, 0.62, 0, 0.42, P.wood, 1.1);
  }),
  (m) => {
    for (let i = 0; i < 5; i++) {
      // The ribs swell and shrink along the spine: 0.98, 1.18, 1.22, 1.02 and 0.82. Both halves of
      // a rib use this size, so they go on meeting at the bend.
      const size = 1.3 - Math.abs(i - 1.6) * 0.2;
      for (const side of [-1, 1]) {
        m.beam([side * 0.1, 0.1, -0.8 + i * 0.34], [side * 0.56 * size, 0.75 * size, -0.8 + i * 0.34], 0.09, P.bone, {
          end: 0.075,
        });
        m.beam(
          [side * 0.56 * size, 0.75 * size, -0.8 + i * 0.34],
          [side * 0.2, 1.25 * size, -0.78 + i * 0.34],
          0.075,
          P.bone,
          { end: 0.02 },
        );
      }
    }
    // The last ribs stand at z = 0.56; the skull lies ahead of them at 1, nearest the viewer, with
    // eyes and horns placed relative to its centre at x = 0.05.
    m.ball(0.05, 0.3, 1, [0.34, 0.3, 0.42], P.bone, { sides: 14 });
    for (const s of [-1, 1]) m.ball(0.05 + s * 0.15, 0.38, 1.32, 0.08, '#4a3020', { sides: 8 });
    for (const s of [-1, 1])
      m.beam([0.05 + s * 0.26, 0.46, 0.9], [0.05 + s * 0.6, 0.8, 1.02], 0.07, '#d8c19a', { end: 0.01 });
  },
  (m) => blades(m, 0, 0, 9, 0.55, '#b5a04a'),
  (m) => {
    stone(m, 0, 0, 0.36, '#c8703f', 2);
    stone(m, 0.42, 0.18, 0.22, '#e09a62', 5);
  },
];

const GLACIER = [
  (m) => {
    snowyFir(m, -0.25, -0.2, 1.95);
    snowyFir(m, 0.66, 0.25, 1.2);
  },
  (m) => {
    m.rock(0, 0.05, 0, [0.95, 0.2, 0.7], SNOW, 2, { lumps: 2, jagged: 0.12 });
    cluster(m, 0, 0, 0, 1.2, ICE, 4);
  },
  big((m) => {
    m.box(0, 0, 0, 0.9, 0.56, 0.74, P.wood, { bevel: 0.03 });
    for (let i = 0; i < 4; i++) m.box(0, 0.06 + i * 0.14, 0.365, 0.92, 0.05, 0.05, P.darkWood, { bevel: 0.015 });
    m.gable(0, 0.54, 0, 1.2, 0.5, 0.98, SNOW, { rows: 3 });
    m.box(-0.14, 0.02, 0.4, 0.22, 0.4, 0.06, P.coral, { bevel: 0.02 });
    // The spread makes a brighter copy for this window; the shared palette entry keeps its own
    // glow.
    m.box(0.24, 0.22, 0.4, 0.2, 0.2, 0.06, { ...P.window, glow: 0.9 }, { bevel: 0.02 });
    // The chimney begins inside the roof, which spans 0.54 to 1.04, so its foot stays hidden
    // whatever the slope does there.
    m.drum(0.3, 0.7, -0.1, 0.08, 0.5, P.stone, { sides: 8 });
    m.rock(-0.45, 0.04, 0.5, [0.3, 0.12, 0.2], SNOW, 3, { lumps: 2 });
  }),
  big((m) => {
    m.at(-0.06, 0, 0, { turn: 26 }, () => {
      for (const z of [-0.2, 0.2]) m.beam([-0.5, 0.05, z], [0.58, 0.07, z], 0.035, P.coral);
      m.box(0, 0.1, 0, 0.88, 0.06, 0.46, P.plank, { bevel: 0.02 });
      crate(m, -0.16, 0.15, 0, 0.32, 4);
      crate(m, 0.2, 0.15, 0.02, 0.25, 20);
    });
    person(m, 0.66, 0, 0.36, P.teal, 30, { hat: 'cap' });
  }),
  big((m) => {
    // The balls sink into one another: the lowest reaches up to 0.45 while the next begins at
    // 0.34, which keeps the figure from looking stacked.
    for (const [y, r] of [
      [0.2, 0.25],
      [0.52, 0.18],
      [0.77, 0.13],
    ])
      m.ball(-0.2, y, 0.1, r, SNOW, { sides: 16, shade: 0.12 });
    m.cone(-0.15, 0.76, 0.21, 0.03, 0.16, P.orange, { sides: 6 });
    m.ring(-0.2, 0.65, 0.1, 0.14, 0.04, P.coral);
    m.drum(-0.2, 0.86, 0.1, 0.12, 0.12, P.dark, { sides: 10 });
    for (const s of [-1, 1]) m.beam([-0.2 + s * 0.15, 0.55, 0.1], [-0.2 + s * 0.44, 0.74, 0.14], 0.018, P.darkWood);
    lamp(m, 0.4, 0, 0, 0.86);
    flag(m, 0.6, 0, -0.2, 1.05, P.teal, 0.7);
  }),
  big((m) => {
    m.at(0, -0.04, 0, { turn: 36, roll: -12, scale: 0.32 }, () => tank(m, 0, { body: '#7f93ab', mark: '#5a6f8c' }));
    m.rock(-0.2, 0, 0.34, [0.6, 0.2, 0.3], SNOW, 3, { lumps: 2, jagged: 0.1 });
    cluster(m, 0.5, 0, 0.1, 0.34, ICE, 6);
  }),
  (m) => {
    m.rock(0, 0, 0, [0.5, 0.16, 0.36], SNOW, 4, { lumps: 2, jagged: 0.1 });
    blades(m, 0.06, 0.06, 7, 0.42, '#8fb6c4');
  },
  (m) => {
    stone(m, 0, 0, 0.36, '#9fb0c8', 2);
    m.rock(0, 0.34, 0, [0.28, 0.1, 0.26], SNOW, 6, { lumps: 1 });
    m.crystal(0.44, 0, 0.18, 0.11, 0.5, ICE);
  },
];

/**
 * The outline is spun around the upright axis, each pair a radius and a height from foot to tip.
 * The last radius of 0 closes the top.
 */
const spike = (m, x, z, r, h, seed) =>
  m.lathe(
    x,
    0,
    z,
    [
      [r, 0],
      [r * 0.7, h * 0.3],
      [r * 0.42, h * 0.62],
      [r * 0.1, h],
      [0, h],
    ],
    tone('#8a78c0', 0.9 + 0.1 * (seed % 3)),
    { sides: 7, shade: 0.4 },
  );
/**
 * Every measure is multiplied by `size`, so one shape serves from 0.34 to 2. The stem leans by
 * 0.08, and cap and dots are shifted by the same amount to stay on it.
 */
const mushroom = (m, x, z, size, paint) => {
  m.beam([x, 0, z], [x + 0.08 * size, 0.95 * size, z], 0.11 * size, '#e6dcf4', { end: 0.08 * size });
  m.dome(x + 0.08 * size, 0.86 * size, z, 0.5 * size, 0.36 * size, paint, { sides: 16 });
  for (let i = 0; i < 6; i++)
    m.ball(
      x + 0.08 * size + Math.sin(i * 1.2) * 0.32 * size,
      1.06 * size,
      z + Math.cos(i * 1.2) * 0.32 * size,
      0.06 * size,
      '#ffffff',
      { sides: 8, glow: 0.5 },
    );
};
const CAVES = [
  (m) => {
    stone(m, 0, -0.1, 0.7, '#7a69b0', 3);
    cluster(m, 0, 0.1, 0, 1.25, VIOLET, 2);
  },
  (m) => {
    spike(m, -0.2, -0.2, 0.56, 2.6, 1);
    spike(m, 0.55, 0.15, 0.36, 1.5, 2);
    spike(m, -0.72, 0.3, 0.26, 0.95, 3);
  },
  (m) => {
    mushroom(m, -0.2, -0.15, 2, { colour: '#36b4b6', glow: 0.22, rough: 0.4 });
    mushroom(m, 0.72, 0.4, 1, { colour: '#f078c2', glow: 0.22, rough: 0.4 });
  },
  big((m) => {
    m.at(-0.1, 0, 0, { turn: 28 }, () => {
      for (const z of [-0.16, 0.16]) m.box(0, 0, z, 1.2, 0.04, 0.04, P.steel, { bevel: 0 });
      m.box(0, 0.12, 0, 0.66, 0.32, 0.46, P.iron, { bevel: 0.04 });
      // Wheels are drawn on the near side alone; the body of the cart hides the far one from this
      // camera.
      for (const x of [-0.2, 0.2])
        m.at(x, 0.1, 0.25, { pitch: 90 }, () => m.drum(0, -0.02, 0, 0.09, 0.05, P.copper, { sides: 10 }));
      for (let i = 0; i < 5; i++) m.crystal(-0.2 + i * 0.1, 0.36, 0.1 * (i % 2), 0.08, 0.3, i % 2 ? ROSE : VIOLET);
    });
    person(m, 0.6, 0, 0.34, P.orange, 30, { hat: 'helmet', holds: 'tool' });
  }),
  big((m) => {
    for (const x of [-0.46, 0.46]) m.box(x, 0, 0, 0.16, 1.05, 0.16, P.wood, { bevel: 0.03 });
    m.at(0, 1.02, 0, { roll: -5 }, () => m.box(0, 0, 0, 1.3, 0.17, 0.2, P.darkWood, { bevel: 0.03 }));
    m.beam([0.2, 1, 0.14], [0.2, 0.8, 0.14], 0.01, P.rope);
    m.ball(0.2, 0.74, 0.14, 0.1, { colour: '#ffcf70', glow: 1, rough: 0.3 }, { sides: 10 });
    stone(m, -0.6, 0.2, 0.22, '#7a69b0', 5);
    stone(m, 0.1, -0.24, 0.3, '#65549a', 6);
  }),
  (m) => {
    for (const [x, z, r] of [
      [-0.3, 0, 0.5],
      [0.45, 0.2, 0.36],
      [0.1, 0.55, 0.26],
    ]) {
      m.ball(x, r * 0.9, z, [r * 0.76, r * 1.1, r * 0.76], '#ece4ff', { sides: 16, shade: 0.4, glow: 0.06 });
      for (let i = 0; i < 4; i++)
        m.at(x, r * (0.4 + i * 0.34), z, { roll: 16 - i * 10 }, () => m.ring(0, 0, 0, r * 0.72, 0.018, '#bfa9ee'));
    }
    for (let i = 0; i < 6; i++) m.beam([-1 + i * 0.4, 0, 0.1], [-0.3 + i * 0.12, 0.9, 0], 0.012, '#e9e2ff');
  },
  (m) => {
    // The rolls 24, 8, -8 and -24 open the crystals like a fan, while their feet alternate in
    // depth so that they do not cut through each other.
    for (let i = 0; i < 4; i++)
      m.at(-0.2 + i * 0.14, 0, 0.1 * (i % 2), { roll: 24 - i * 16 }, () =>
        m.crystal(0, 0, 0, 0.08, 0.4 + 0.1 * (i % 3), i % 2 ? ROSE : VIOLET),
      );
  },
  (m) => {
    stone(m, 0, 0, 0.36, '#8a78c0', 2);
    stone(m, 0.42, 0.18, 0.22, '#6f5fa6', 5);
    mushroom(m, -0.42, 0.2, 0.34, { colour: '#3fd0cc', glow: 0.5 });
  },
];

/**
 * Columns spiral outwards and lose 0.13 of `h` each, with small jumps from `seed`. With 7 the last
 * is still 0.22 of `h`; a tenth would come out below zero, so keep `count` under ten.
 */
const basalt = (m, x, z, count, h, seed) => {
  for (let i = 0; i < count; i++) {
    const a = i * 2.4;
    const r = 0.26 * Math.sqrt(i);
    m.drum(
      x + Math.sin(a) * r,
      0,
      z + Math.cos(a) * r,
      0.24,
      h * (1 - 0.13 * i + 0.08 * ((i * seed) % 3)),
      tone('#84788a', 0.86 + 0.1 * (i % 3)),
      { sides: 6, bevel: 0.03, shade: 0.4 },
    );
  }
};
const ASHES = [
  (m) => deadTree(m, 0, 0, 1.5, '#5c4a52', true),
  (m) => {
    basalt(m, -0.1, -0.1, 7, 2.3, 2);
    m.rock(0.2, 0.02, 0.62, [0.6, 0.06, 0.24], LAVA, 3, { lumps: 1 });
  },
  big((m) => {
    // Rows list width, depth and height, while `box` takes width, height and depth; the call below
    // swaps them. Walls of three different heights make the house look broken down.
    for (const [x, z, w, d, h] of [
      [-0.4, 0, 0.1, 0.7, 0.82],
      [0.4, 0, 0.1, 0.7, 0.46],
      [0, -0.32, 0.9, 0.1, 0.66],
    ])
      m.box(x, 0, z, w, h, d, '#a08c88', { bevel: 0.03, shade: 0.4 });
    m.box(-0.22, 0, 0.33, 0.4, 0.4, 0.1, '#92807c', { bevel: 0.03 });
    for (const x of [-0.3, 0, 0.26]) m.beam([x, 0.5, 0.3], [x + 0.1, 0.95, -0.3], 0.035, '#54464e');
    blaze(m, 0.08, 0.1, 0.02, 0.42);
    plume(m, 0.12, 0.9, -0.1, 0.16, '#8a7e88', { count: 5 });
  }),
  big((m) => {
    m.at(0, -0.03, 0, { turn: -30, roll: 9, scale: 0.32 }, () => tank(m, 0, { body: '#4f454c', mark: '#7a3430' }));
    blaze(m, 0.06, 0.34, 0, 0.34);
  }),
  big((m) => {
    sandbags(m, 0, 0, 0.34, 5, 6, 3);
    flag(m, -0.38, 0, 0, 1.2, P.coral, 1);
    person(m, 0.08, 0, 0.06, P.teal, 20, { hat: 'helmet', holds: 'spear' });
    crate(m, 0.46, 0, -0.02, 0.28, 20);
  }),
  (m) => {
    // The outline climbs the flank to the rim at 0.95, then goes down inside to a floor at 0.82.
    // That dip is the crater the lava fills.
    m.lathe(
      0,
      0,
      0,
      [
        [1.05, 0],
        [0.7, 0.42],
        [0.42, 0.95],
        [0.3, 0.95],
        [0.2, 0.82],
        [0, 0.82],
      ],
      ASH,
      { sides: 11, shade: 0.4 },
    );
    // The surface ends at 0.86, above the crater floor and below the rim, so the glow shows from
    // above without spilling over.
    m.drum(0, 0.8, 0, 0.28, 0.06, LAVA, { sides: 11 });
    for (const [x, z] of [
      [0.16, 0.3],
      [-0.26, 0.24],
    ]) {
      // Each stream starts on the rim and runs outwards in two pieces that meet at twice the
      // starting x and z. At three times that it reaches the foot, about 1 from the middle,
      // widening on the way.
      m.beam([x, 0.92, z], [x * 2, 0.45, z * 2], 0.07, LAVA, { end: 0.09 });
      m.beam([x * 2, 0.45, z * 2], [x * 3, 0.02, z * 3], 0.09, LAVA, { end: 0.12 });
    }
  },
  (m) => {
    for (let i = 0; i < 5; i++)
      m.beam([0, 0, 0], [Math.sin(i * 1.3) * 0.4, 0.5, Math.cos(i * 1.3) * 0.3], 0.035, '#5c4a52', { end: 0.008 });
    m.ball(0.1, 0.04, 0.2, [0.16, 0.05, 0.12], LAVA, { sides: 8 });
  },
  (m) => {
    stone(m, 0, 0, 0.36, ASH, 2);
    stone(m, 0.42, 0.18, 0.22, '#54464e', 5);
    m.rock(0.2, 0.02, 0.36, [0.24, 0.04, 0.1], LAVA, 3, { lumps: 0 });
  },
];

const column = (m, x, z, h, whole = true) => {
  m.box(x, 0, z, 0.56, 0.14, 0.56, MARBLE, { bevel: 0.03 });
  m.drum(x, 0.12, z, 0.2, h, MARBLE, { top: 0.17, sides: 12, shade: 0.3 });
  // A broken column stops here, with base and shaft but no gold ring or top slab.
  if (!whole) return;
  m.drum(x, 0.12 + h, z, 0.25, 0.1, P.gold, { sides: 12 });
  m.box(x, 0.2 + h, z, 0.54, 0.12, 0.54, MARBLE, { bevel: 0.03 });
};
/**
 * `size` scales the offsets and the puffs, but the puffs all share one z, so the cloud is a row
 * facing the viewer rather than a round heap.
 */
const cloudlet = (m, x, y, z, size) => {
  for (const [dx, dy, r] of [
    [0, 0, 0.5],
    [0.5, -0.08, 0.36],
    [-0.5, -0.06, 0.4],
    [0.2, 0.2, 0.36],
    [-0.22, 0.16, 0.3],
  ])
    m.ball(x + dx * size, y + dy * size, z, r * size, '#ffffff', { sides: 18, shade: 0.16, rough: 1 });
};
const SKY = [
  (m) => {
    column(m, 0, 0, 1.9);
    // The column ends at 1.9 + 0.32 = 2.22 and the ball begins at 2.34, so it floats just above. A
    // taller column needs ball and ring raised too.
    m.ball(0, 2.62, 0, 0.28, { ...P.wonder, glow: 0.7 }, { sides: 14 });
    m.at(0, 2.62, 0, { pitch: 20, roll: 14 }, () => m.ring(0, 0, 0, 0.46, 0.035, P.gold));
    cloudlet(m, 0, 0.12, 0.5, 0.7);
  },
  (m) => {
    m.box(0, 0, 0, 0.7, 0.3, 0.7, MARBLE, { bevel: 0.04 });
    m.lathe(
      0,
      0.28,
      0,
      [
        [0.16, 0],
        [0.42, 0.5],
        [0.34, 1.2],
        [0.12, 2],
        [0, 2.2],
      ],
      '#3f9a6a',
      { sides: 12, smooth: true, shade: 0.4 },
    );
    m.ring(0, 0.3, 0, 0.3, 0.04, P.gold);
    cloudlet(m, 0.6, 0.16, 0.4, 0.5);
  },
  (m) => m.at(0, 1.35, 0, () => skyIsland(m, 0, 0, 0, 0.9, { dome: P.violet, seed: 2 })),
  big((m) => {
    m.ball(0, 1.14, 0, [0.44, 0.5, 0.44], P.coral, { sides: 18 });
    // One upright ring shows on both sides of the balloon, so three turned by 60 degrees give six
    // even seams. They are slightly wider than its 0.44 waist, which keeps them on the surface
    // there.
    for (const turn of [0, 60, 120])
      m.at(0, 1.14, 0, { turn }, () => m.ring(0, 0, 0, 0.455, 0.03, P.ivory, { upright: true }));
    for (const x of [-0.12, 0.12]) m.beam([x, 0.36, 0.04], [x * 2, 0.78, 0.04], 0.01, P.rope);
    m.box(0, 0.2, 0, 0.3, 0.18, 0.26, P.plank, { bevel: 0.03 });
    // A mooring line from the basket down to the ground; it is what makes the balloon look
    // tethered.
    m.beam([0, 0.2, 0], [0.4, 0, 0.3], 0.012, P.rope);
  }),
  (m) => {
    column(m, -0.45, -0.1, 1.3, false);
    column(m, 0.45, 0.05, 0.65, false);
    m.at(0.1, 0.18, 0.62, { roll: 86, turn: 20 }, () => m.drum(0, -0.5, 0, 0.18, 0.8, MARBLE, { sides: 12 }));
    bush(m, 0.85, 0, 0.4, 0.2, '#5fae78', 3);
  },
  big((m) => {
    sunLeaf(m, -0.26, 0, -0.1, 0.52, 20);
    person(m, 0.26, 0, 0.26, '#7d5fc0', 24, { hat: 'helmet', holds: 'spear' });
    person(m, 0.56, 0, 0.16, '#7d5fc0', 24, { hat: 'helmet', holds: 'spear' });
  }),
  (m) => cloudlet(m, 0, 0.14, 0, 0.5),
  (m) => {
    m.box(0, 0, 0, 0.44, 0.22, 0.34, MARBLE, { bevel: 0.04 });
    m.at(0.4, 0, 0.2, { turn: 30 }, () => m.box(0, 0, 0, 0.26, 0.16, 0.26, P.gold, { bevel: 0.03 }));
  },
];

/** Seen from in front and above, as the road is; its sun throws the shadows to the right, over the verge. */
const STAGE = {
  ...DAY,
  azimuth: 18,
  elevation: 34,
  width: 4.1,
  ground: 0.8,
  sunFrom: [-0.7, 1.3, 0.35],
  reach: 3.4,
  centre: [0, 1.3, 0],
  groundShadow: 0.5,
  exposure: 1.22,
  contour: 0.7,
  contrast: 0.2,
  saturation: 1.1,
  fade: 0.08,
};

/** Tuft and stones are small: they get a closer look. */
const closer = (draw) => ({ draw, stage: { width: 2, ground: 0.7 } });

/** Transparency in sixteen steps: nobody sees them in a shadow, and the file is a third smaller. */
function coarse(canvas) {
  const c = canvas.getContext('2d');
  const image = c.getImageData(0, 0, canvas.width, canvas.height);
  // Starts at 3 and steps by 4 to touch the alpha byte of each pixel and leave the colours alone.
  // Since 17 * 15 = 255, clear and solid stay exact: 100 becomes 102, and 8 or less becomes 0.
  for (let i = 3; i < image.data.length; i += 4) image.data[i] = 17 * Math.round(image.data[i] / 17);
  // Writing the pixels back replaces the old ones instead of blending over them, so the rounded
  // alpha stays as it is. The canvas handed in is itself changed and returned.
  c.putImageData(image, 0, 0);
  return canvas;
}

/**
 * `stage` is spread last, so a place overrides single settings of the common stage and inherits
 * the rest. The first six cells stay bare functions; the later ones become objects that bring
 * their own narrower view.
 */
const strip = (cells, stage = {}) => ({
  columns: 8,
  cell: [200, 224],
  quality: 0.77,
  retouch: coarse,
  stage: { ...STAGE, ...stage },
  cells: cells.map((draw, i) => (i < 6 ? draw : closer(draw))),
});

/**
 * The places differ here in sun, sky colours and glow, not in camera or width, so a plant has the
 * same scale and angle in every strip.
 */
export const sheets = {
  'verge-plain': strip(PLAIN),
  'verge-pines': strip(PINES, { skyTop: '#b4d0ff' }),
  'verge-rust': strip(RUST, { sun: '#ffd9a0' }),
  'verge-glacier': strip(GLACIER, { sun: '#fff0dc', skyTop: '#b0d0ff', skyHorizon: '#e0ecff' }),
  'verge-caves': strip(CAVES, { sun: '#e4d2ff', skyTop: '#a89cff', skyHorizon: '#ffb0e4', glow: 0.8 }),
  'verge-ashes': strip(ASHES, { sun: '#ffc49a', skyHorizon: '#ffb890', glow: 0.8 }),
  'verge-sky': strip(SKY, { sun: '#fff0cc', skyTop: '#b8d8ff' }),
};
