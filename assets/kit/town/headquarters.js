/** The headquarters in its six eras, from a fortified camp to an orbital palace, and the keep between camp and outpost. */
import { battlements, goldenDome, orbit, pad, tower, walls } from '../building.js';
import { mix, P, tone } from '../../studio/palette.js';
import { barrel, campfire, crate, flag, lamp, sandbags } from '../things.js';
import { flowers, tree } from '../nature.js';
import { person } from '../people.js';

/**
 * Sign pairs for four-legged things: users multiply them by their own half width.
 */
const CORNERS = [
  [-1, -1],
  [1, -1],
  [-1, 1],
  [1, 1],
];

/** A watchtower of poles with a guard on it. */
function watchtower(m, x, y, z, h, roof = P.teal) {
  // The legs lean inward, from 0.3 off the centre at the ground to 0.24 under the deck.
  for (const [sx, sz] of CORNERS)
    m.beam([x + sx * 0.3, y, z + sz * 0.3], [x + sx * 0.24, y + h, z + sz * 0.24], 0.04, P.wood);
  // One diagonal brace per side, from 0.25 above the ground to three quarters of the height. Pairs
  // on opposite sides run parallel.
  for (const side of [-1, 1]) {
    m.beam([x - 0.28, y + 0.25, z + side * 0.28], [x + 0.26, y + h * 0.75, z + side * 0.26], 0.02, P.darkWood);
    m.beam([x + side * 0.28, y + h * 0.75, z - 0.28], [x + side * 0.28, y + 0.25, z + 0.26], 0.02, P.darkWood);
  }
  m.box(x, y + h, z, 0.74, 0.08, 0.74, P.plank, { bevel: 0.02 });
  for (const side of [-1, 1]) {
    m.box(x + side * 0.34, y + h + 0.08, z, 0.04, 0.17, 0.7, P.wood, { bevel: 0.01 });
    m.box(x, y + h + 0.08, z + side * 0.34, 0.7, 0.17, 0.04, P.wood, { bevel: 0.01 });
  }
  // The roof posts reach h + 0.64 while the roof starts at h + 0.62, so their tops are hidden in
  // it. The whole tower ends at y + h + 1.
  for (const [sx, sz] of CORNERS)
    m.beam([x + sx * 0.3, y + h, z + sz * 0.3], [x + sx * 0.3, y + h + 0.64, z + sz * 0.3], 0.03, P.wood);
  m.hip(x, y + h + 0.62, z, 0.92, 0.38, 0.92, roof, { flat: 0.05 });
  person(m, x, y + h + 0.08, z + 0.05, P.coral, 45, { hat: 'helmet', holds: 'spear' });
}

/** A round command tent with coloured seams. */
function commandTent(m, x, y, z, r, trim) {
  // The tent is modelled with a wall radius of 1 and scaled by r in all directions, so its tip is
  // at 1.62 * r. Flags are placed by hand to match: r = 1.05 gives 1.70, and camp plants its flag
  // at 1.68; r = 0.92 gives 1.49, and fortifiedCamp uses 1.48.
  m.at(x, y, z, { scale: r }, () => {
    // Points are radius and height, from the ground up. The step from (1, 0.55) out and down to
    // (1.12, 0.5) forms the overhanging eave; the last point closes the tip on the axis.
    m.lathe(
      0,
      0,
      0,
      [
        [1, 0],
        [1, 0.55],
        [1.12, 0.5],
        [0.55, 1.1],
        [0.12, 1.6],
        [0, 1.62],
      ],
      P.canvas,
      { sides: 12, shade: 0.28 },
    );
    // Twelve steps to match the twelve sides of the canvas. The added half step puts the first
    // pennant at 15 degrees.
    for (let i = 0; i < 12; i++) {
      const a = ((i + 0.5) / 12) * Math.PI * 2;
      const [s, c] = [Math.sin(a), Math.cos(a)];
      // Seams go on odd steps, six in all, from just above the eave to near the tip. The ends are
      // typed in from the profile above, so reshaping the tent means moving them too.
      if (i % 2) m.beam([s * 1.1, 0.52, c * 1.1], [s * 0.13, 1.59, c * 0.13], 0.035, trim);
      // Math.sin and Math.cos took radians, but turn takes degrees, hence the conversion. It makes
      // each pennant face away from the tent.
      m.at(s * 1.11, 0.5, c * 1.11, { turn: (a * 180) / Math.PI }, () =>
        m.plate(
          [
            [-0.2, 0.02],
            [0.2, 0.02],
            [0, -0.12],
          ],
          0.03,
          i % 2 ? trim : P.white,
          { bevel: 0 },
        ),
      );
    }
  });
}

/**
 * Each builder takes m, calls pad first and measures its heights from the y that comes back. Those
 * that use walls stack the next storey on the returned top and decorate the returned left and
 * right faces.
 */
export const headquarters = {
  /** Levels 1 and 2: tents, sandbags and a watchtower. */
  camp(m) {
    const y = pad(m, 0, P.teal, 1);
    m.box(-0.3, y, -0.3, 2.35, 0.16, 2.35, P.plank, { bevel: 0.03 });
    // Eight boards of 0.28 at a spacing of 0.295 leave thin dark joints. They run from -1.47 to
    // 0.875, the width of the platform beneath, and their tone repeats every three boards.
    for (let i = 0; i < 8; i++)
      m.box(-1.33 + i * 0.295, y + 0.13, -0.3, 0.28, 0.04, 2.33, tone(P.plank, 0.9 + (i % 3) * 0.08), { bevel: 0.01 });
    // The boards' top, 0.13 + 0.04. The tent, its door and the flag all stand on this height, so
    // it must change with the boards.
    const floor = y + 0.17;
    commandTent(m, -0.3, floor, -0.3, 1.05, P.teal);
    // A thin slab serves as the door. It is built with walls rather than as a box because the
    // awning below needs a face to hang from.
    const door = walls(m, -0.3, floor, 0.72, 0.5, 0.5, 0.1, '#4a3428');
    for (const side of [-1, 1])
      m.beam([-0.3 + side * 0.3, floor, 0.86], [-0.3 + side * 0.3, floor + 0.66, 0.86], 0.04, P.wood);
    m.box(-0.3, floor + 0.6, 0.86, 0.78, 0.08, 0.1, P.wood, { bevel: 0.02 });
    door.left.awning(0, 0.56, 0.7, P.teal, { depth: 0.3 });
    // About 1.13 from the tent's centre, just outside its wall radius of 1.05, so the window shows
    // on the canvas instead of sinking into it.
    m.at(0.74, floor + 0.14, 0.14, { turn: 78 }, () => {
      m.box(0, -0.03, 0, 0.32, 0.28, 0.06, P.wood, { bevel: 0.015 });
      m.box(0, 0, 0.02, 0.24, 0.22, 0.06, P.window, { bevel: 0.01 });
    });
    flag(m, -0.3, floor + 1.68, -0.3, 0.9, P.teal, 1.25);
    watchtower(m, 1.2, y, -1.15, 1.45);
    sandbags(m, -0.75, y, 1.45, 6);
    sandbags(m, 1.46, y, 0.95, 4, 90);
    crate(m, 1.15, y, 0.1);
    crate(m, 1.18, y, -0.28, 0.24, 28);
    crate(m, 1.13, y + 0.28, 0.02, 0.2, 45);
    barrel(m, 1.45, y, 0.25);
    campfire(m, 0.85, y, 1.12);
    person(m, 0.5, y, 1.22, P.teal, 80);
    person(m, 1.15, y, 1.22, '#b98b4a', -60);
  },

  /** Levels 3 to 7, until the first era: a stone keep with four towers. */
  keep(m) {
    const y = pad(m, 1, P.teal, 1);
    const base = walls(m, -0.05, y, -0.05, 2.2, 1.05, 2.2, P.cream, { plinth: P.darkStone, corners: P.stone });
    // The cornice runs from 0.03 below the wall top to 0.09 above it. The battlements at + 0.07
    // and the upper storey at + 0.05 both start inside it, which hides the joints.
    m.box(-0.05, base.top - 0.03, -0.05, 2.34, 0.12, 2.34, P.stone);
    battlements(m, -0.05, base.top + 0.07, -0.05, 2.34, 2.34, P.stone, 6);
    // Set 0.1 further back than the base on both axes, so the walkway is 0.5 deep at the front and
    // right but 0.3 at the back and left.
    const upper = walls(m, -0.15, base.top + 0.05, -0.15, 1.4, 0.78, 1.4, P.cream, { corners: P.stone });
    m.box(-0.15, upper.top - 0.03, -0.15, 1.78, 0.07, 1.78, P.darkWood, { bevel: 0.02 });
    m.hip(-0.15, upper.top + 0.02, -0.15, 1.8, 0.8, 1.8, P.teal, { flat: 0.12, shade: 0.3 });
    for (const [x, z] of [
      [-1.12, 1.05],
      [1.05, 1.05],
      [1.05, -1.12],
      [-1.12, -1.12],
    ])
      tower(m, x, y, z, 0.27, 1.4, P.stone, P.teal);
    // The face calls chain because each returns the face again. left looks toward +z, where the
    // two guards stand; right looks toward +x, where the flowers are.
    base.left
      .bricks(10, '#d9c7a4', 1)
      .door(0, { w: 0.5, h: 0.7 })
      .window(-0.56, 0.42)
      .window(0.56, 0.42)
      .awning(0, 0.86, 0.7, P.teal, { depth: 0.26 });
    base.right.bricks(10, '#d9c7a4', 2).window(-0.52, 0.42).window(0.52, 0.42).banner(0, 0.98, P.coral);
    upper.left.windows(3, 0.24, { w: 0.2, h: 0.3 });
    upper.right.windows(3, 0.24, { w: 0.2, h: 0.3 });
    flag(m, -0.15, upper.top + 0.78, -0.15, 0.75, P.coral, 1.15);
    person(m, 0.36, y, 1.42, P.teal, 10, { hat: 'helmet', holds: 'spear' });
    person(m, -0.42, y, 1.42, P.teal, 10, { hat: 'helmet', holds: 'spear' });
    flowers(m, 1.42, y, -0.3, 0.5, 90);
    flowers(m, 1.42, y, 0.42, 0.5, 90);
    lamp(m, 0.78, y, 1.5);
  },

  /** Era 0: the camp behind a palisade. */
  fortifiedCamp(m) {
    const y = pad(m, 0, P.teal, 4);
    const stake = (x, z, h) => {
      // The tone comes from the position, not from chance, so the palisade looks the same on each
      // build. JavaScript's % keeps the sign: the stake at (-1.45, -1.45) gives -26.1 % 1 = -0.1
      // and so a tone of 0.86. The range is 0.68 to 1.08.
      m.drum(x, y, z, 0.085, h, tone(P.wood, 0.88 + ((x * 7 + z * 11) % 1) * 0.2), { sides: 7, bevel: 0 });
      m.cone(x, y + h, z, 0.085, 0.15, P.plank, { sides: 7 });
    };
    // Eighteen stakes at 0.17 run from -1.45 to 1.44, one pass for the four sides. The front and
    // right rows are lower, 0.62 against 0.78, which leaves a better view into the camp.
    for (let i = 0; i < 18; i++) {
      const along = -1.45 + i * 0.17;
      stake(along, -1.45, 0.78);
      stake(-1.45, along, 0.78);
      // Steps 6 to 11, x from -0.43 to 0.42, are left out for the gateway. The gate posts below
      // stand at -0.5 and 0.42, so moving the gate means changing both.
      if (i < 6 || i > 11) stake(along, 1.45, 0.62);
      stake(1.45, along, 0.62);
    }
    for (const x of [-0.5, 0.42]) {
      m.drum(x, y, 1.45, 0.11, 1.25, P.darkWood, { sides: 8 });
      m.cone(x, y + 1.25, 1.45, 0.13, 0.18, P.teal, { sides: 8 });
    }
    // Centred at -0.04, the middle between the posts at -0.5 and 0.42, and long enough to stick
    // out past both.
    m.box(-0.04, y + 1, 1.45, 1.1, 0.1, 0.14, P.darkWood, { bevel: 0.02 });
    // The outline uses negative heights, so the banner hangs down from the crossbeam's underside.
    // At z = 1.53 its front lies ahead of the beam, which ends at 1.52.
    m.at(-0.04, y + 1, 1.53, () =>
      m.plate(
        [
          [-0.24, 0],
          [0.24, 0],
          [0.24, -0.28],
          [0, -0.4],
          [-0.24, -0.28],
        ],
        0.04,
        P.coral,
        { bevel: 0.01 },
      ),
    );
    commandTent(m, -0.35, y, -0.45, 0.92, P.teal);
    // The tent wall stands at -0.45 + 0.92 = 0.47, so this door, from 0.41 to 0.51, pokes through
    // it. It must move with the tent's position or radius.
    m.box(-0.35, y, 0.46, 0.44, 0.48, 0.1, '#4a3428', { bevel: 0.02 });
    flag(m, -0.35, y + 1.48, -0.45, 0.9, P.teal, 1.3);
    watchtower(m, 1, y, -1, 1.5, P.teal);
    const hut = walls(m, 0.92, y, 0.55, 0.8, 0.55, 0.75, P.wood);
    m.gable(0.92, hut.top, 0.55, 1, 0.4, 0.95, P.darkCanvas);
    hut.left.window(0, 0.18, { w: 0.24, h: 0.22 });
    campfire(m, -0.15, y, 0.92, 1.1);
    person(m, -0.55, y, 0.95, P.teal, 90);
    person(m, 0.25, y, 1.05, P.coral, -70);
    barrel(m, -1.1, y, 0.85);
    crate(m, -1.1, y, 1.18, 0.26);
  },

  /** Era 1: brick halls, pipes, a crane and a water tank. */
  industrialOutpost(m) {
    const y = pad(m, 1, P.teal, 5);
    const hall = walls(m, -0.35, y, -0.2, 2.1, 1.25, 2.2, P.brick, {
      plinth: P.darkStone,
      corners: tone(P.stone, 1.05),
    });
    m.box(-0.35, hall.top - 0.03, -0.2, 2.24, 0.1, 2.34, P.stone);
    battlements(m, -0.35, hall.top + 0.06, -0.2, 2.24, 2.34, P.stone, 5);
    const top = walls(m, -0.5, hall.top + 0.04, -0.45, 1.35, 0.75, 1.35, P.brick, { corners: P.stone });
    m.hip(-0.5, top.top, -0.45, 1.7, 0.6, 1.7, P.teal, { flat: 0.2 });
    hall.left
      .bricks(14, P.brick, 1)
      .door(0, { w: 0.62, h: 0.78, paint: P.navy, frame: P.gold })
      .window(-0.68, 0.5, { h: 0.42 })
      .window(0.68, 0.5, { h: 0.42 });
    hall.left.awning(0, 0.98, 0.9, P.teal);
    hall.right.bricks(14, P.brick, 2).windows(3, 0.5, { h: 0.42, w: 0.3 });
    top.left.windows(3, 0.24, { w: 0.2, h: 0.32 });
    top.right.windows(3, 0.24, { w: 0.2, h: 0.32 });
    // Placed on the hall's front right corner at (0.7, 0.9), so the tower hides the edge where the
    // two brick faces meet.
    tower(m, 0.72, y, 0.9, 0.3, 1.9, tone(P.brick, 1.05), P.teal, { pitch: 0.7 });
    /* A water tank with pipes, and two chimneys. */
    for (const [sx, sz] of CORNERS)
      m.beam([1.2 + sx * 0.24, y, -0.3 + sz * 0.24], [1.2 + sx * 0.2, y + 0.75, -0.3 + sz * 0.2], 0.035, P.iron);
    // The tank starts at 0.72, slightly below the leg tops at 0.75, and the lid at 1.2 sinks into
    // it by 0.02. Such small overlaps keep gaps from showing.
    m.drum(1.2, y + 0.72, -0.3, 0.34, 0.5, P.copper, { sides: 16 });
    m.cone(1.2, y + 1.2, -0.3, 0.38, 0.24, P.teal, { sides: 16 });
    // The pipe runs from inside the tank to x = 0.7, which is the hall's right wall: -0.35 + 2.1 /
    // 2.
    m.beam([1.2, y + 0.9, -0.3], [0.7, y + 0.9, -0.3], 0.06, P.copper);
    for (const z of [-1.15, -0.8]) {
      m.drum(0.98, y, z, 0.15, 2.3, tone(P.brick, 0.9), { top: 0.11, sides: 10 });
      m.drum(0.98, y + 2.28, z, 0.15, 0.1, P.dark, { sides: 10 });
    }
    flag(m, -0.5, top.top + 0.58, -0.45, 0.75, P.coral, 1.15);
    crate(m, 1.25, y, 0.45, 0.3);
    crate(m, 1.3, y, 0.85, 0.26, 40);
    barrel(m, 1.35, y, 1.2, P.teal);
    person(m, 0.25, y, 1.35, P.teal, 20, { hat: 'cap' });
    person(m, -1.1, y, 1.3, P.orange, 60, { hat: 'cap', holds: 'board' });
    lamp(m, 0.4, y, 1.55);
  },

  /** Era 2: cream blocks, domes and gold bands. */
  citadel(m) {
    const y = pad(m, 2, P.teal, 6);
    const base = walls(m, 0, y, 0, 2.4, 1.25, 2.4, P.ivory, { bevel: 0.1 });
    // Plinth and gold band are 2.51 wide against walls of 2.4, so they stand out by 0.055 on each
    // side. At equal width the surfaces would coincide and flicker.
    m.box(0, y, 0, 2.51, 0.18, 2.51, P.navy, { bevel: 0.03 });
    m.box(0, base.top - 0.02, 0, 2.51, 0.1, 2.51, P.gold, { bevel: 0.03 });
    const upper = walls(m, 0, base.top + 0.05, 0, 1.8, 1, 1.8, P.navy, { bevel: 0.1 });
    m.box(0, upper.top - 0.02, 0, 1.92, 0.08, 1.92, P.gold, { bevel: 0.03 });
    // From 0.05 to 1.07 above the storey; the large dome below starts at exactly that 1.07, so a
    // change in height here must be carried over.
    m.drum(0, upper.top + 0.05, 0, 0.78, 1.02, P.ivory, { top: 0.68, sides: 8 });
    m.around(0, upper.top + 0.18, 0, 8, () => m.box(0, 0, 0.66, 0.19, 0.66, 0.09, P.coolWindow, { bevel: 0.02 }), 0);
    goldenDome(m, 0, upper.top + 1.07, 0, 0.74, 0.86, P.teal);
    for (const [x, z] of [
      [-1.15, 1.15],
      [1.15, 1.15],
      [1.15, -1.15],
      [-1.15, -1.15],
    ]) {
      m.drum(x, y, z, 0.36, 2.1, P.ivory, { top: 0.28, sides: 8 });
      m.drum(x, y + 2.1, z, 0.3, 0.12, P.gold, { top: 0.38, sides: 8 });
      goldenDome(m, x, y + 2.21, z, 0.31, 0.42, P.teal, { ribs: 0 });
    }
    // Both faces get windows at ±0.55, which keeps the middle free for the door on the left face
    // and the banner on the right.
    for (const face of [base.left, base.right])
      face
        .window(-0.55, 0.32, { w: 0.3, h: 0.46, frame: P.navy })
        .window(0.55, 0.32, { w: 0.3, h: 0.46, frame: P.navy });
    for (const face of [upper.left, upper.right])
      face.windows(4, 0.28, { w: 0.23, h: 0.5, frame: P.gold, pane: P.coolWindow, plain: true });
    base.left.door(0, { w: 0.52, h: 0.74, paint: P.teal, frame: P.gold });
    base.right.banner(0, 1, P.coral, { w: 0.42, h: 0.75 });
    person(m, 0.4, y, 1.45, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, -0.4, y, 1.45, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    tree(m, 1.45, y, 0.5, 0.42);
    tree(m, 1.45, y, -0.5, 0.42);
  },

  /** Era 3: white terraces under solar wings. */
  solarMetropolis(m) {
    const y = pad(m, 2, P.gold, 7);
    m.drum(0, y, 0, 1.38, 0.4, P.ivory, { top: 1.3, sides: 8 });
    m.ring(0, y + 0.4, 0, 1.3, 0.05, P.gold, { sides: 32 });
    // Each row is radius, height and start. A start is the previous start plus height, 0.4 + 0.92
    // = 1.32 and 1.32 + 0.92 = 2.24, so a taller tier moves those above it. The top tier ends at
    // 3.44, and the collar and sun are placed above it by hand.
    for (const [r, h, up] of [
      [1.1, 0.92, 0.4],
      [0.8, 0.92, 1.32],
      [0.54, 1.2, 2.24],
    ]) {
      m.drum(0, y + up, 0, r, h, P.white, { top: r * 0.94, sides: 8 });
      m.drum(0, y + up + h - 0.02, 0, r * 1.08, 0.09, P.gold, { sides: 8 });
      m.drum(0, y + up + h + 0.05, 0, r * 0.99, 0.035, P.ivory, { sides: 8, bevel: 0.01 });
      // Panels go on the two lower tiers, whose roofs stick out beyond the tier above. For r = 1.1
      // they lie from about 0.78 to 1.03, just clear of most of the next drum's 0.8.
      if (up < 2)
        m.around(0, y + up + h + 0.08, 0, 8, () => {
          m.box(0, 0, r * 0.82, r * 0.66, 0.03, 0.25, P.silver, { bevel: 0.01 });
          // Three cells of 0.19 r at a spacing of 0.2 r cover 0.59 r, so a silver edge of the 0.66
          // r frame stays visible on both sides.
          for (const x of [-1, 0, 1])
            m.box(x * r * 0.2, 0.02, r * 0.82, r * 0.19, 0.025, 0.2, '#1c4a8c', { bevel: 0, rough: 0.25, glow: 0.04 });
        });
      // Windows take half the tier's height and start 0.2 above its foot. The test up > 1 gives
      // the upper two tiers the cool glass and the lowest the other pane.
      m.around(
        0,
        y + up + 0.2,
        0,
        8,
        () => m.box(0, 0, r * 0.9, r * 0.44, h * 0.5, 0.08, up > 1 ? P.coolWindow : P.window, { bevel: 0.02 }),
        0,
      );
    }
    /* A burning sun in a gold collar on top, solar wings to the sides. */
    m.ball(0, y + 4.02, 0, 0.34, { colour: '#ffd052', glow: 0.5, night: 1.6 });
    orbit(m, 0, y + 4.02, 0, 0.54, 0.05, 20, 12);
    m.drum(0, y + 3.5, 0, 0.36, 0.15, P.gold, { top: 0.16, sides: 10 });
    // The added 45 sends the wings out over the pad's corners, where there is more room than at
    // its sides.
    for (const turn of [0, 90, 180, 270])
      m.at(0, y + 1.35, 0, { turn: turn + 45 }, () => {
        m.beam([0, 0, 0.7], [0, 0.18, 1.25], 0.05, P.gold);
        // Frame and cells share one pitched group, so the cells stay flush with the tilted panel.
        // The indices are centred first: i - 1 gives -1, 0, 1 and j - 0.5 gives -0.5, 0.5.
        m.at(0, 0.16, 1.35, { pitch: 22 }, () => {
          m.box(0, 0, 0, 0.62, 0.04, 0.5, P.silver, { bevel: 0.01 });
          for (let i = 0; i < 3; i++)
            for (let j = 0; j < 2; j++)
              m.box((i - 1) * 0.2, 0.03, (j - 0.5) * 0.23, 0.18, 0.02, 0.2, '#1c4a8c', {
                bevel: 0,
                rough: 0.25,
                glow: 0.04,
              });
        });
      });
    m.at(0, y, 0, { turn: 0 }, () => {
      // The gold frame ends at z = 1.35 and the teal door at 1.38, so the door stands proud while
      // the wider frame shows around it.
      m.box(0, 0, 1.3, 0.44, 0.5, 0.1, P.gold, { bevel: 0.03 });
      m.box(0, 0, 1.33, 0.32, 0.42, 0.1, P.teal, { bevel: 0.02 });
    });
    person(m, 0.45, y, 1.42, P.teal, 20, { hat: P.gold });
    person(m, -0.45, y, 1.42, P.teal, 20, { hat: P.gold });
    tree(m, -1.3, y, 1.3, 0.5);
    tree(m, 1.3, y, 1.28, 0.5);
    tree(m, 1.36, y, -1.1, 0.5);
  },

  /** Era 4: a spire of crystal in gold rings. */
  crystalCapital(m) {
    const y = pad(m, 3, P.teal, 8);
    // The tower is stacked by hand: the drums end at 0.55, 1.5 and 2.95, and the last gold collar
    // at 2.93 + 0.12 = 3.05, where the great crystal starts. Raising one drum means shifting
    // whatever stands above it.
    m.drum(0, y, 0, 1.32, 0.55, P.pearl, { top: 1.2, sides: 8, bevel: 0.06 });
    m.ring(0, y + 0.55, 0, 1.2, 0.05, P.gold, { sides: 32 });
    m.drum(0, y + 0.55, 0, 1, 0.95, P.pearl, { top: 0.82, sides: 8, bevel: 0.06 });
    m.drum(0, y + 1.48, 0, 0.88, 0.08, P.gold, { top: 0.95, sides: 8 });
    m.drum(0, y + 1.55, 0, 0.7, 1.4, P.pearl, { top: 0.5, sides: 8 });
    m.drum(0, y + 2.93, 0, 0.5, 0.12, P.gold, { top: 0.62, sides: 8 });
    m.crystal(0, y + 3.05, 0, 0.38, 1.72, P.wonder);
    // The tilt is taken from the position, so each shard leans away from the centre: x = 0.28
    // gives a roll of -14 and z = 0.24 a pitch of 12. The first number just sets the length, 0.72,
    // 0.8 or 0.88.
    for (const [i, x, z] of [
      [0, 0.28, 0.24],
      [1, -0.3, 0.16],
      [2, 0.1, -0.32],
    ])
      m.at(x, y + 3.01, z, { roll: -x * 50, pitch: z * 50 }, () => m.crystal(0, 0, 0, 0.14, 0.72 + i * 0.08, P.wonder));
    orbit(m, 0, y + 3.5, 0, 0.74, 0.045, 17, 14);
    orbit(m, 0, y + 3.5, 0, 0.98, 0.03, -20, 6);
    // One callback draws a column of three windows, each z following the wall of its own drum
    // inward: 1.21, 0.88, 0.6. The 22.5 is half the 45 degree spacing of eight copies.
    m.around(
      0,
      y,
      0,
      8,
      () => {
        m.box(0, 0.1, 1.21, 0.22, 0.34, 0.12, P.window, { bevel: 0.03 });
        m.box(0, 0.76, 0.88, 0.18, 0.56, 0.12, P.coolWindow, { bevel: 0.03 });
        m.box(0, 1.74, 0.6, 0.13, 0.94, 0.08, P.coolWindow, { bevel: 0.02, foot: P.teal });
      },
      22.5,
    );
    m.around(0, y, 0, 8, () => m.beam([0, 0.5, 1.28], [0, 1.7, 0.74], 0.05, P.gold));
    for (const [x, z] of [
      [-1.2, 1.2],
      [1.2, 1.2],
      [1.2, -1.2],
      [-1.2, -1.2],
    ]) {
      m.drum(x, y, z, 0.22, 1.6, P.pearl, { top: 0.13, sides: 8 });
      m.drum(x, y + 1.6, z, 0.12, 0.1, P.gold, { top: 0.2, sides: 8 });
      // The cap ends at 1.7 and the crystal starts at 1.77, so it hovers clear of the pillar.
      m.crystal(x, y + 1.77, z, 0.14, 0.6, P.wonder);
    }
    person(m, 0.4, y, 1.42, P.teal, 20, { hat: P.gold });
    person(m, -0.4, y, 1.42, P.teal, 20, { hat: P.gold });
  },

  /** Era 5: a palace that has left the ground. */
  orbitalPalace(m) {
    const y = pad(m, 3, P.violet, 9);
    m.drum(0, y, 0, 0.8, 0.22, P.pearl, { top: 0.62, sides: 12 });
    m.drum(0, y + 0.2, 0, 0.56, 0.05, P.wonder, { sides: 24 });
    // A column of light that widens from 0.16 to 0.4. It ends at 0.95, past the keel's lowest
    // point at 0.84, so it reaches into the island and no gap shows.
    m.drum(0, y + 0.2, 0, 0.16, 0.75, { ...P.wonder, glass: true, opacity: 0.5 }, { top: 0.4, sides: 16, bevel: 0 });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Each pylon bends: out to z = 1.5 at height 0.75, then back in to 1.32. The second beam
        // starts at the first one's end point, so change that point in both.
        m.beam([0, 0, 1.35], [0, 0.75, 1.5], 0.1, P.pearl, { end: 0.06 });
        m.beam([0, 0.75, 1.5], [0, 1.35, 1.32], 0.06, P.gold, { end: 0.03 });
        m.crystal(0, 1.33, 1.3, 0.08, 0.3, P.wonder);
      },
      45,
    );
    /* The floating island: a gilded keel, a garden, white halls under domes. */
    m.at(0, y + 0.84, 0, { scale: [1.22, 1.4, 1.22] }, () => {
      // The profile begins and ends at radius 0, which closes the keel below and the deck on top.
      // The group's scale applies here: the rim of 1.12 becomes about 1.37 wide, and the deck at
      // 0.68 lies 0.84 + 0.68 * 1.4 = 1.79 above the pad.
      m.lathe(
        0,
        0,
        0,
        [
          [0, 0],
          [0.3, 0.06],
          [0.85, 0.42],
          [1.12, 0.6],
          [1.12, 0.68],
          [0, 0.68],
        ],
        P.gold,
        { sides: 12, foot: P.copper },
      );
      m.drum(0, 0.66, 0, 1.06, 0.06, P.lightLeaf, { sides: 24 });
      m.drum(0, 0.7, 0, 0.76, 0.62, P.pearl, { top: 0.7, sides: 8 });
      m.drum(0, 1.3, 0, 0.78, 0.07, P.gold, { sides: 8 });
      m.around(0, 0.8, 0, 8, () => m.box(0, 0, 0.68, 0.21, 0.4, 0.09, P.window, { bevel: 0.02 }), 0);
      // The upper hall ends at 1.36 + 0.62 = 1.98, exactly where the main dome starts.
      m.drum(0, 1.36, 0, 0.52, 0.62, P.pearl, { top: 0.45, sides: 8 });
      m.around(0, 1.46, 0, 8, () => m.box(0, 0, 0.45, 0.14, 0.38, 0.08, P.coolWindow, { bevel: 0.02 }), 0);
      goldenDome(m, 0, 1.98, 0, 0.5, 0.56, P.violet);
      m.around(
        0,
        0.7,
        0,
        4,
        (i) => {
          m.drum(0, 0, 0.9, 0.15, 1.05, P.pearl, { top: 0.11, sides: 8 });
          goldenDome(m, 0, 1.05, 0.9, 0.16, 0.24, P.violet, { ribs: 0 });
          m.rock(0.36, 0.08, 0.8, 0.12, i % 2 ? P.leaf : P.limeLeaf, i, { lumps: 0 });
        },
        0,
      );
      orbit(m, 0, 0.62, 0, 1.42, 0.045, 10, 12);
      orbit(m, 0, 0.62, 0, 1.55, 0.025, -12, 8, P.wonder);
      // Both moons lie about 1.41 from the centre, close to the gold ring's radius of 1.42.
      // Tilting the group moves them together, out of the level plane.
      m.at(0, 0.62, 0, { pitch: 10, roll: 12 }, () => {
        m.ball(1.2, 0, 0.75, 0.1, P.coral, { glow: 0.3 });
        m.ball(-1.3, 0, 0.55, 0.08, P.wonder);
      });
    });
    person(m, 0.55, y, 1.3, P.violet, 20, { hat: P.gold });
    person(m, -0.55, y, 1.3, P.violet, 20, { hat: P.gold });
  },
};

/** The ornament beside a building of the highest level: a gold cup on a marble base. */
export function trophyOrnament(m) {
  // Drawn at a small size and enlarged as a whole, so the numbers inside are in cup units: the rim
  // at 1.1 ends up 2.09 high.
  m.at(0, 0, 0, { scale: 1.9 }, () => {
    m.drum(0, 0, 0, 0.42, 0.14, P.navy, { sides: 8 });
    m.drum(0, 0.14, 0, 0.32, 0.22, P.pearl, { top: 0.28, sides: 8 });
    m.drum(0, 0.35, 0, 0.3, 0.05, P.gold, { sides: 8 });
    // The wall narrows to a stem, opens into the bowl and turns inward at the last point, from
    // 0.36 to 0.27, which gives the rim a flat lip.
    m.lathe(
      0,
      0.4,
      0,
      [
        [0.14, 0],
        [0.06, 0.12],
        [0.07, 0.2],
        [0.26, 0.36],
        [0.34, 0.62],
        [0.37, 0.66],
        [0.36, 0.7],
        [0.27, 0.7],
      ],
      P.gold,
      { sides: 24, smooth: true },
    );
    // The filling ends at 1.06, a little below the rim at 1.1. Its radius of 0.29 is larger than
    // the 0.27 opening, so its edge is tucked under the lip.
    m.drum(0, 1.03, 0, 0.29, 0.03, P.wonder, { sides: 20 });
    for (const side of [-1, 1])
      m.at(0, 0.84, 0, { turn: -45 }, () => m.ring(side * 0.36, 0, 0, 0.13, 0.035, P.gold, { upright: true }));
    m.at(0, 0.78, 0, { turn: 45 }, () => m.ball(0, 0, 0.32, [0.11, 0.11, 0.05], mix(P.teal, P.wonder, 0.3)));
    for (const side of [-1, 1]) m.crystal(side * 0.3, 0.14, side * -0.3, 0.06, 0.25, P.wonder);
  });
}
