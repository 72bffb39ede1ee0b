/** The greenhouses in four tiers: glass that shows what grows. */
import { orbit, pad } from '../building.js';
import { P } from '../../studio/palette.js';
import { barrel, basket, lamp, plants, solarPanel } from '../things.js';
import { bush, tree } from '../nature.js';
import { person } from '../people.js';

/** One glasshouse, open to the eye: white ribs, clear panes, a few bright reflections, beds of plants inside. */
function glasshouse(m, x, y, z, w, h, d, roof, beds) {
  m.box(x, y, z, w, 0.14, d, P.stone, { bevel: 0.02 });
  m.box(x, y + 0.11, z, w * 0.86, 0.05, d * 0.94, P.soil, { bevel: 0.01 });
  // The caller plants the beds through this callback. It receives y + 0.15, a hair below the soil
  // top at y + 0.11 + 0.05 = y + 0.16, so stems start inside the earth.
  beds(y + 0.15);
  const frame = P.white;
  // The eave counts from the same y + 0.12 as the glass box below, so the wall panes end where the
  // roof starts. With h 0.62 and roof 0.45 the eave is y + 0.74 and the ridge y + 1.19.
  const [eave, ridge] = [y + 0.12 + h, y + 0.12 + h + roof];
  // Five frames, as i / 4 - 0.5 runs from -0.5 to 0.5. For d = 2.5 they stand 0.6125 apart, from z
  // - 1.225 to z + 1.225.
  for (let i = 0; i <= 4; i++) {
    const along = z + (i / 4 - 0.5) * d * 0.98;
    for (const side of [-1, 1]) {
      m.beam([x + side * w * 0.48, y + 0.1, along], [x + side * w * 0.48, eave, along], 0.02, frame);
      m.beam([x + side * w * 0.48, eave, along], [x, ridge, along], 0.02, frame);
    }
  }
  for (const side of [-1, 1])
    m.beam([x + side * w * 0.48, eave, z - d / 2], [x + side * w * 0.48, eave, z + d / 2], 0.026, frame);
  m.beam([x, ridge, z - d / 2], [x, ridge, z + d / 2], 0.034, frame);
  // The glass ends at 0.475 of the width from the centre, just inside the posts at 0.48, so the
  // ribs stand outside the panes.
  m.box(x, y + 0.12, z, w * 0.95, h, d * 0.97, P.clearGlass, { bevel: 0.01 });
  m.gable(x, eave, z, w, roof, d, P.clearGlass, { bevel: 0.01 });
  /* Streaks of sky on the panes that face us. */
  const lean = (Math.atan2(roof, w / 2) * 180) / Math.PI;
  // Each streak lies at a quarter of the width and halfway between eave and ridge, the middle of
  // the right-hand slope, raised 0.02 to clear the pane. The outer roll lays the frame on the
  // slope, about 44 degrees for w 0.94 and roof 0.45; the inner turn then slants the streak within
  // that plane. Swapping the two would tip it off the glass.
  for (const [along, size] of [
    [-0.3, 0.2],
    [0.13, 0.12],
  ])
    m.at(x + w * 0.25, (eave + ridge) / 2 + 0.02, z + along * d, { roll: -lean }, () =>
      m.at(0, 0, 0, { turn: 22 }, () =>
        m.box(0, 0, 0, w * 0.5, 0.008, size, { colour: '#ffffff', glass: true, opacity: 0.4 }, { bevel: 0 }),
      ),
    );
  m.box(x, y + 0.12, z + d * 0.49, 0.26, h * 0.95, 0.03, P.green, { bevel: 0.01 });
}

/**
 * A builder's position in this list equals the number it hands to pad, 0 to 3, so the order
 * carries meaning. Each one draws into m and stands its parts on the height that pad returns.
 */
export const greenhouses = [
  function humble(m) {
    const y = pad(m, 0, P.green, 5);
    // The beds are centred on x = 0.25, 0.7 and 1.15; at 0.34 wide they leave paths of 0.11. The
    // colour lists are indexed by i, so a fourth bed needs a fourth entry in both.
    for (let i = 0; i < 3; i++) {
      m.box(0.25 + i * 0.45, y - 0.02, -0.05, 0.34, 0.1, 2.7, '#7a5435', { bevel: 0.03 });
      plants(m, 0.25 + i * 0.45, y + 0.06, -0.05, 9, {
        gap: 0.29,
        size: 0.12,
        paint: [P.lightLeaf, P.limeLeaf, P.lightLeaf][i],
        fruit: [P.coral, '#ffc94a', null][i],
      });
    }
    m.box(-0.78, y - 0.02, -0.25, 1.05, 0.1, 2.2, '#7a5435');
    for (const x of [-1, -0.58]) plants(m, x, y + 0.06, -0.25, 7, { gap: 0.3, size: 0.13, fruit: '#f08a3a' });
    // Hoops of radius 0.6 straddle the bed, whose half width is 0.525. They stand from z = -1.28
    // to 0.77 in steps of 0.41.
    for (let i = 0; i < 6; i++)
      m.at(-0.78, y, -1.28 + i * 0.41, () =>
        m.ring(0, 0, 0, 0.6, 0.022, P.plank, { upright: true, arc: 180, sides: 14 }),
      );
    // Eleven points from (0.58, 0) over (0, 0.58) to (-0.58, 0). The radius stays under the hoops'
    // 0.6, so the sheet hangs inside them.
    const half = Array.from({ length: 11 }, (_, i) => [
      Math.cos((i / 10) * Math.PI) * 0.58,
      Math.sin((i / 10) * Math.PI) * 0.58,
    ]);
    // The sheet is 1.2 long around z = -0.66, so it ends near -0.06 and leaves the front two hoops
    // bare. Spreading P.clearGlass makes a new material, so the shared palette entry keeps its own
    // colour and opacity.
    m.at(-0.78, y, -0.66, () => m.plate(half, 1.2, { ...P.clearGlass, colour: '#f4f8e4', opacity: 0.3 }, { bevel: 0 }));
    /* A scarecrow in a coral coat. */
    m.drum(-0.35, y, 1.3, 0.03, 0.75, P.wood, { sides: 6, bevel: 0 });
    m.beam([-0.62, y + 0.5, 1.3], [-0.08, y + 0.5, 1.3], 0.025, P.wood);
    m.box(-0.35, y + 0.28, 1.3, 0.26, 0.32, 0.12, P.coral, { bevel: 0.03 });
    m.ball(-0.35, y + 0.7, 1.3, 0.1, P.rope);
    m.cone(-0.35, y + 0.75, 1.3, 0.19, 0.18, P.darkCanvas);
    barrel(m, -1.32, y, 1.25, P.wood, 1.15);
    basket(m, -0.95, y, 1.3, P.coral, 0.28);
    person(m, 0.02, y, 0.62, P.green, 70, { hat: 'straw', holds: 'tool' });
    lamp(m, 1.48, y, 1.48, 0.6);
  },

  function solid(m) {
    const y = pad(m, 1, P.green, 5);
    const crops = [
      ['#f08a3a', P.lightLeaf],
      [P.coral, P.leaf],
      ['#ffd04a', P.limeLeaf],
    ];
    // Houses 0.94 wide at a spacing of 1.05 leave gaps of 0.11. The callback takes its height from
    // glasshouse but its x from this loop, and repeats the -0.25 for z, so moving a house in z
    // means changing both numbers.
    [-1.05, 0, 1.05].forEach((x, i) =>
      glasshouse(m, x, y, -0.25, 0.94, 0.62, 2.5, 0.45, (bed) => {
        const [fruit, leaf] = crops[i];
        for (const side of [-1, 1])
          plants(m, x + side * 0.2, bed, -0.25, 8, { gap: 0.29, size: 0.17, paint: leaf, fruit, seed: i + 2 });
      }),
    );
    m.drum(-1.32, y, 1.32, 0.17, 0.5, P.brick, { sides: 10 });
    m.cone(-1.32, y + 0.5, 1.32, 0.22, 0.2, P.green);
    basket(m, 0.1, y, 1.4, P.coral, 0.3, 5);
    basket(m, 0.48, y, 1.42, '#ffd04a', 0.28, 20);
    basket(m, 1.25, y, 1.38, P.limeLeaf, 0.3, -8);
    person(m, -0.55, y, 1.38, P.green, 50, { hat: 'straw' });
    person(m, 0.85, y, 1.42, '#b98b4a', -70, { hat: 'straw' });
  },

  function elite(m) {
    const y = pad(m, 2, P.green, 5);
    // Shifted off the pad's centre, the planter of radius 1.2 reaches x = 0.9 and just clears the
    // bed edge at 1.22 - 0.3 = 0.92.
    const [x, z] = [-0.3, -0.3];
    m.drum(x, y, z, 1.2, 0.27, P.ivory, { top: 1.15, sides: 24 });
    m.drum(x, y + 0.22, z, 1.05, 0.07, P.soil, { sides: 24 });
    tree(m, x, y + 0.24, z, 1.55, P.leaf, 3);
    // Eleven steps of 0.571 radians make 6.281, almost exactly a full circle. A different count
    // needs a new step of 2π / count, or the ring gets a gap or overlaps.
    for (let i = 0; i < 11; i++) {
      const a = i * 0.571;
      bush(m, x + Math.sin(a) * 0.8, y + 0.26, z + Math.cos(a) * 0.8, 0.17, i % 2 ? P.lightLeaf : P.limeLeaf, i);
      m.ball(x + Math.sin(a + 0.2) * 0.88, y + 0.48, z + Math.cos(a + 0.2) * 0.88, 0.05, i % 3 ? P.coral : '#ffd04a', {
        sides: 9,
      });
    }
    m.dome(x, y + 0.25, z, 1.12, 1.45, P.clearGlass, { sides: 24 });
    // The ribs are circles of radius 1.12, so the vertical stretch of 1.3 lifts their tops to
    // 1.456, level with the dome's 1.45.
    m.at(x, y + 0.25, z, { scale: [1, 1.3, 1] }, () => {
      // Each half ring reaches down both sides, so five turns of 36 degrees give ten ribs. A sixth
      // at 180 would fall on the first.
      for (let i = 0; i < 5; i++)
        m.at(0, 0, 0, { turn: i * 36 }, () =>
          m.ring(0, 0, 0, 1.12, 0.022, P.white, { upright: true, arc: 180, sides: 24 }),
        );
    });
    // The radii follow the dome's curve, 1.12 * sqrt(1 - (up / 1.45)²): about 1.02 at height 0.6
    // and 0.71 at 1.12. Changing the dome's size means working them out again.
    for (const [up, r] of [
      [0.6, 1.02],
      [1.12, 0.72],
    ])
      m.ring(x, y + 0.25 + up, z, r, 0.02, P.white, { sides: 36 });
    m.ring(x, y + 0.25, z, 1.14, 0.05, P.gold, { sides: 36 });
    m.ball(x, y + 1.74, z, 0.09, P.gold);
    for (const turn of [0, 90])
      m.at(0, 0, 0, { turn }, () => {
        const side = turn ? -1 : 1;
        m.at(turn ? 0.3 : 1.22, 0, turn ? 1.22 : -0.3, { turn: turn ? 90 : 0 }, () => {
          // The moves around this block leave the height at 0, so each part adds y itself.
          m.box(0, y, 0, 0.6, 0.2, 2.1, P.ivory);
          m.box(0, y + 0.16, 0, 0.48, 0.06, 1.95, P.soil);
          plants(m, -0.1, y + 0.2, 0, 7, { gap: 0.27, size: 0.13, fruit: side > 0 ? P.coral : '#ffd04a' });
          plants(m, 0.12, y + 0.2, 0.1, 6, { gap: 0.29, size: 0.12, paint: P.limeLeaf, fruit: null });
        });
      });
    solarPanel(m, 1.15, y, 1.2, 0.7, 0.45, 45);
    person(m, 0.72, y, 0.72, P.green, 45, { hat: 'straw', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.green, 5);
    m.drum(0, y, 0, 1.3, 0.35, P.pearl, { top: 1.2, sides: 12, bevel: 0.05 });
    m.drum(0, y + 0.32, 0, 1.1, 0.06, P.lightLeaf, { sides: 12 });
    m.drum(0, y + 0.35, 0, 0.82, 0.45, P.pearl, { top: 0.75, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.36, 0, 1.17, 0.05, P.gold);
    m.ring(0, y + 0.8, 0, 0.75, 0.04, P.gold);
    m.drum(0, y + 0.77, 0, 0.68, 0.06, P.leaf, { sides: 12 });
    // The callback works in a frame turned for each copy, where z is the distance from the centre.
    // At 0.95 the shrubs sit on the ledge between the upper drum, 0.82, and the rim, 1.2.
    m.around(0, y + 0.4, 0, 14, (i) => {
      m.rock(0, 0.08, 0.95, 0.15, i % 3 ? P.lightLeaf : P.limeLeaf, i, { lumps: 0 });
      m.ball(0.05, 0.17, 1.04, 0.05, i % 2 ? P.coral : '#ffd36a', { sides: 9 });
    });
    m.drum(0, y + 0.8, 0, 0.35, 0.5, P.gold, { top: 0.2, sides: 8 });
    /* A tree that lives in a sphere of its own. */
    m.at(0, y + 2.1, 0, () => {
      // Profile points are radius and height. The rim, 0.7 at height -0.36, stays inside the glass
      // sphere, which is about 0.76 wide there.
      m.lathe(
        0,
        -0.78,
        0,
        [
          [0.2, 0],
          [0.5, 0.15],
          [0.7, 0.42],
        ],
        P.gold,
        { sides: 16 },
      );
      m.drum(0, -0.42, 0, 0.68, 0.06, P.lightLeaf, { sides: 16 });
      tree(m, 0, -0.4, 0, 1.2, '#57b45a', 4);
      for (let i = 0; i < 6; i++)
        m.ball(Math.sin(i) * 0.32, 0.35 + (i % 3) * 0.12, Math.cos(i) * 0.32 + 0.05, 0.05, i % 2 ? P.coral : P.gold, {
          sides: 9,
        });
      m.ball(0, 0, 0, 0.84, P.clearGlass, { sides: 28 });
      m.ball(-0.3, 0.45, 0.55, [0.2, 0.1, 0.08], { colour: '#ffffff', glass: true, opacity: 0.45 });
      orbit(m, 0, -0.05, 0, 1, 0.04, 14, 12);
    });
    m.around(
      0,
      y,
      0,
      4,
      (i) => {
        m.beam([0, 0, 1.42], [0, 0.9, 1.42], 0.05, P.gold);
        m.lathe(
          0,
          0.9,
          1.42,
          [
            [0.05, 0],
            [0.24, 0.12],
            [0.26, 0.2],
          ],
          P.pearl,
          { sides: 10 },
        );
        bush(m, 0, 1, 1.42, 0.19, P.lightLeaf, i);
        m.ball(0.08, 1.25, 1.5, 0.05, P.coral, { sides: 9 });
      },
      45,
    );
    /* Water runs down the front steps. */
    m.at(0, y, 0, { turn: 45 }, () => {
      // The two falls meet at y + 0.38: this one covers the upper step up to 0.8, the next the
      // lower step from 0.05. Their z values follow the two drums' walls.
      m.box(0, 0.38, 0.84, 0.24, 0.42, 0.12, P.wonder, { glow: 0.25 });
      m.box(0, 0.05, 1.24, 0.28, 0.33, 0.12, P.wonder, { glow: 0.25 });
    });
    person(m, 0.45, y, 1.42, P.green, 20, { hat: P.gold });
    person(m, 1.42, y, 0.2, P.green, 80, { hat: P.gold });
  },
];
