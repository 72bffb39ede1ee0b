/** The barracks in four tiers: coral roofs, a drill yard, people in step. */
import { orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { campfire, crate, dummy, flag, lamp, sandbags, target, tent } from '../things.js';
import { person } from '../people.js';

/** Spears and shields on a stand. */
function armsRack(m, x, y, z, turn = 0) {
  // Parts are placed in the rack's own frame, so turn swings posts, rail and spears as one.
  m.at(x, y, z, { turn }, () => {
    for (const side of [-1, 1]) m.box(side * 0.34, 0, 0, 0.05, 0.4, 0.05, P.darkWood, { bevel: 0.01 });
    m.box(0, 0.3, 0, 0.74, 0.05, 0.06, P.wood, { bevel: 0.01 });
    for (let i = 0; i < 4; i++) {
      // The shafts stand 0.16 apart between posts at 0.34 either side and lean back over the rail.
      // The tip starts at 0.56, a little below the shaft's end at 0.58, so that no gap shows.
      m.beam([-0.24 + i * 0.16, 0, 0.12], [-0.24 + i * 0.16, 0.58, -0.02], 0.014, P.plank);
      m.cone(-0.24 + i * 0.16, 0.56, -0.02, 0.035, 0.12, P.silver, { sides: 5 });
    }
  });
}

/**
 * x and z give the first person's place, not the middle of the block: columns grow along +x and
 * rows along +z. Everyone gets the same heading of 12, and even columns carry spears. With three
 * rows of three the seeds run 0 to 8 without a repeat. Callers pass hat either as a word or as a
 * paint.
 */
const marching = (m, x, y, z, rows, columns, coat, hat) => {
  for (let i = 0; i < rows; i++)
    for (let j = 0; j < columns; j++)
      person(m, x + j * 0.3, y, z + i * 0.31, coat, 12, { hat, holds: j % 2 ? undefined : 'spear', seed: i * 3 + j });
};

/**
 * Four builders, whose pad tiers 0 to 3 equal their places in the array, unlike the sets that
 * begin at solid.
 */
export const barracks = [
  function humble(m) {
    const y = pad(m, 0, P.coral, 2);
    tent(m, -0.9, y, -0.45, 1.05, 1, 1.5, P.darkCanvas, P.coral);
    tent(m, 0.35, y, -0.6, 1.05, 1, 1.5, P.canvas, P.coral);
    dummy(m, 1.28, y, 0.35);
    target(m, 1.3, y, -0.75, 50);
    armsRack(m, -0.85, y, 1.1, 8);
    campfire(m, 0.1, y, 0.95, 0.9);
    crate(m, 1.2, y, 1.2, 0.28, 30);
    person(m, 0.9, y, 0.62, P.coral, 60, { hat: 'helmet', holds: 'spear' });
    person(m, 0.48, y, 1.2, P.coral, -60);
    person(m, -0.28, y, 1.05, '#b98b4a', 80);
    flag(m, 1.05, y, -1.35, 1.6, P.coral, 1.15);
    sandbags(m, -0.1, y, 1.52, 4, 0, 1);
  },

  function solid(m) {
    const y = pad(m, 1, P.coral, 2);
    const hall = walls(m, -0.4, y, -0.45, 1.75, 1.25, 2, P.brick, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.4, hall.top - 0.04, -0.45, 1.95, 0.07, 2.2, P.darkWood, { bevel: 0.02 });
    // The ridge runs along z, so the gable end rises above the left face, where the crest is hung.
    m.gable(-0.4, hall.top, -0.45, 2.15, 0.85, 2.3, P.coral, { shade: 0.3 });
    hall.left
      .bricks(14, P.brick, 1)
      .door(0, { w: 0.46, h: 0.62 })
      .window(-0.55, 0.3)
      .window(0.55, 0.3)
      .windows(3, 0.85, { h: 0.26, span: 1.4 });
    hall.right.bricks(14, P.brick, 2).windows(3, 0.28).windows(3, 0.83, { h: 0.28 });
    // The roof is 2.3 deep over walls 2 deep, so its end stands 0.15 in front of the wall face.
    // The crest is moved out by that 0.15 and would be buried in the gable without it.
    hall.left.put(0, 1.45, () => {
      m.at(0, 0, 0.15, { pitch: 90 }, () => m.drum(0, 0, 0, 0.2, 0.06, P.gold, { sides: 18 }));
      for (const roll of [-45, 45])
        m.at(0, 0, 0.23, { roll }, () => m.box(0, -0.15, 0, 0.035, 0.3, 0.03, P.white, { bevel: 0.008 }));
    });
    m.drum(-0.95, y + 1.6, -1, 0.14, 0.75, P.stone, { sides: 8 });
    m.drum(-0.95, y + 2.33, -1, 0.17, 0.07, P.darkStone, { sides: 8 });
    target(m, 1.28, y, -1, 55);
    dummy(m, 1.25, y, -0.2);
    person(m, 0.85, y, -0.15, P.coral, 90, { holds: 'spear' });
    armsRack(m, 1.3, y, 0.6, 90);
    marching(m, -0.4, y, 1.02, 2, 4, P.coral, 'helmet');
    person(m, 1.05, y, 1.2, P.navy, -80, { hat: 'cap' });
    flag(m, 1.45, y, 1.45, 1.25, P.coral);
    lamp(m, -1.45, y, 1.1);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 2);
    const hall = walls(m, -0.6, y, -0.3, 1.5, 1.05, 2.4, P.ivory, { bevel: 0.08 });
    // One outline serves the roof and its gold ribs. The ribs are drawn at 1.05 scale, so at the
    // crown they reach 0.651 against 0.62 and show above the coral.
    const vault = [
      [-0.84, 0],
      [0.84, 0],
      [0.84, 0.15],
      [0.32, 0.62],
      [-0.32, 0.62],
      [-0.84, 0.15],
    ];
    m.at(-0.6, hall.top, -0.3, () => m.plate(vault, 2.6, P.coral, { bevel: 0.05, shade: 0.3 }));
    for (const z of [-1.2, -0.3, 0.6])
      m.at(-0.6, hall.top, z, { scale: 1.05 }, () => m.plate(vault, 0.1, P.gold, { bevel: 0.02 }));
    hall.left.door(0, { w: 0.74, h: 0.72, paint: P.navy, frame: P.gold });
    hall.right.windows(4, 0.38, { w: 0.28, h: 0.4, frame: P.navy });
    const keep = walls(m, 0.75, y, -0.8, 1.1, 1.6, 1.1, P.navy, { bevel: 0.08 });
    m.box(0.75, keep.top - 0.02, -0.8, 1.25, 0.13, 1.25, P.gold);
    const lookout = walls(m, 0.75, keep.top + 0.1, -0.8, 0.92, 0.5, 0.92, P.ivory, { bevel: 0.06 });
    for (const face of [lookout.left, lookout.right])
      face.window(0, 0.13, { w: 0.66, h: 0.26, frame: P.gold, pane: P.coolWindow, plain: true, sill: false });
    m.hip(0.75, lookout.top, -0.8, 1.2, 0.38, 1.2, P.coral, { flat: 0.35 });
    m.drum(0.75, lookout.top + 0.36, -0.8, 0.03, 0.5, P.steel, { sides: 6 });
    m.ball(0.75, lookout.top + 0.88, -0.8, 0.05, P.coral, { glow: 0.5, night: 2 });
    keep.left.banner(0, 1.4, P.coral, { w: 0.5, h: 0.85 });
    keep.right.banner(0, 1.4, P.coral, { w: 0.5, h: 0.85 });
    target(m, 1.35, y, 0.15, 60);
    armsRack(m, 0.65, y, 0.02, 0);
    marching(m, 0.42, y, 0.5, 3, 3, P.coral, P.navy);
    person(m, 1.3, y, 1.2, P.navy, -70, { hat: 'cap', holds: 'board' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 2);
    // Centre of the hexagonal hall, set back from the middle, which leaves room in front for
    // pylons and guards. The hall's parts are placed from it, while the pylons and people use plot
    // coordinates.
    const at = [-0.25, -0.25];
    m.drum(at[0], y, at[1], 1.2, 1, P.pearl, { top: 1.08, sides: 6, bevel: 0.06 });
    m.drum(at[0], y, at[1], 1.27, 0.2, P.navy, { top: 1.22, sides: 6 });
    m.drum(at[0], y + 0.98, at[1], 1.15, 0.1, P.gold, { top: 1.2, sides: 6 });
    m.lathe(
      at[0],
      y + 1.07,
      at[1],
      [
        [1.1, 0],
        [0.88, 0.48],
        [0.3, 0.85],
        [0, 0.9],
      ],
      P.coral,
      { sides: 6, shade: 0.3 },
    );
    m.around(
      at[0],
      y,
      at[1],
      6,
      () => {
        // The rib's points trace the roof profile: radius 0.88 at 0.48 above y + 1.07 becomes 0.92
        // at 1.54 here. Reshape one and the other must follow.
        m.beam([0, 1.08, 1.14], [0, 1.54, 0.92], 0.05, P.gold);
        m.beam([0, 1.54, 0.92], [0, 1.92, 0.3], 0.05, P.gold);
      },
      30,
    );
    m.around(at[0], y, at[1], 6, () => {
      m.box(0, 0.3, 0.98, 0.44, 0.44, 0.1, P.window, { bevel: 0.03 });
      for (const x of [-0.11, 0.11]) m.box(x, 0.3, 1.03, 0.03, 0.44, 0.08, P.gold, { bevel: 0.01 });
    });
    m.crystal(at[0], y + 2.05, at[1], 0.24, 0.85, P.wonder);
    orbit(m, at[0], y + 2.42, at[1], 0.52, 0.035, 12, 12);
    orbit(m, at[0], y + 2.42, at[1], 0.66, 0.022, -14, 4);
    /* Shields watch from three pylons. */
    for (const [x, z] of [
      [1.18, 1.18],
      [1.2, -1],
      [-1, 1.2],
    ]) {
      m.lathe(
        x,
        y,
        z,
        [
          [0.3, 0],
          [0.32, 0.2],
          [0.2, 0.9],
          [0.26, 1.05],
          [0, 1.1],
        ],
        P.pearl,
        { sides: 8 },
      );
      // The lathe ends at 1.1 and the shield's point hangs to 1.28 - 0.16 = 1.12, so it floats
      // just clear. The turn of 45 aims it along the diagonal of the plot.
      m.at(x, y + 1.28, z, { turn: 45 }, () => {
        m.plate(
          [
            [-0.21, 0.36],
            [0, 0.43],
            [0.21, 0.36],
            [0.21, 0.08],
            [0, -0.16],
            [-0.21, 0.08],
          ],
          0.1,
          P.coral,
        );
        // Thicker than the coral plate, 0.14 against 0.1, so it stands out 0.02 on both faces.
        m.plate(
          [
            [-0.1, 0.25],
            [0, 0.3],
            [0.1, 0.25],
            [0.1, 0.1],
            [0, -0.02],
            [-0.1, 0.1],
          ],
          0.14,
          P.wonder,
          { bevel: 0.02 },
        );
      });
    }
    // Two files of three guards, one along each front edge, with seeds one apart between the
    // files.
    for (let i = 0; i < 3; i++) {
      person(m, 0.15 + i * 0.28, y, 1.3, P.coral, 12, { hat: P.gold, holds: 'spear', seed: i });
      person(m, 1.3, y, 0.6 - i * 0.28, P.coral, 80, { hat: P.gold, holds: 'spear', seed: i + 1 });
    }
  },
];
