/** The vault: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { bars, crate, lamp } from '../things.js';
import { person } from '../people.js';
import { wheel } from '../vehicles.js';

/** The round door of a strong room, facing +z. */
function vaultDoor(m, r, paint = P.steel) {
  // The centre is lifted by r * 1.05 but the gold rim has a radius of r * 1.18, so with r = 0.5
  // the rim reaches 0.065 below the point of placement. Callers that centre the door on something
  // must allow for this lift.
  m.at(0, r * 1.05, 0, () => {
    // Pitching by 90 turns the drums' height into depth along z. The layers overlap, 0 to 0.1,
    // 0.08 to 0.2 and 0.19 to 0.24, so no gap shows between them.
    m.at(0, 0, 0, { pitch: 90 }, () => {
      m.drum(0, 0, 0, r * 1.18, 0.1, P.gold, { sides: 32 });
      m.drum(0, 0.08, 0, r, 0.12, paint, { sides: 32 });
      m.drum(0, 0.19, 0, r * 0.72, 0.05, tone(paint, 1.15), { sides: 32 });
    });
    // The bolts stay outside the pitched block, where z is still the depth. At r * 0.86 they sit
    // on the band between the inner plate, r * 0.72, and the door's edge, r.
    for (let i = 0; i < 8; i++)
      m.at(0, 0, 0.21, { roll: i * 45 }, () => m.ball(0, r * 0.86, 0, 0.035, P.gold, { sides: 9 }));
    m.ring(0, 0, 0.32, r * 0.34, 0.03, P.gold, { upright: true });
    // A bar runs through the hub from -0.45 r to 0.45 r, so three bars 60 degrees apart make six
    // spokes.
    for (let i = 0; i < 3; i++)
      m.at(0, 0, 0.32, { roll: i * 60 }, () => m.box(0, -r * 0.45, 0, 0.035, r * 0.9, 0.03, P.gold, { bevel: 0.01 }));
    m.ball(0, 0, 0.33, 0.06, P.gold);
  });
}

/**
 * Here count is the number of stacks, not of coins. Stacks 0 to 3 hold four coins, 4 to 7 hold
 * three, and so on: a count of 7 draws 16 + 9 = 25 coins, and stacks from 16 on would be empty.
 */
const coins = (m, x, y, z, count) => {
  for (let i = 0; i < count; i++) {
    // This angle is in radians, near the golden angle; with the square root below it spreads the
    // stacks evenly, the tallest in the middle.
    const a = i * 2.4;
    const out = Math.sqrt(i) * 0.075;
    for (let k = 0; k < 4 - Math.floor(i / 4); k++)
      m.drum(
        x + Math.sin(a) * out,
        y + k * 0.04,
        z + Math.cos(a) * out,
        0.075,
        0.035,
        k % 2 ? P.gold : tone(P.gold, 1.12),
        { sides: 12, bevel: 0.008 },
      );
  }
};

export const vault = [
  function solid(m) {
    // The height that pad returns is the ground for what follows, so it must run first.
    const y = pad(m, 1, P.gold, 54);
    const keep = walls(m, -0.3, y, -0.4, 2.05, 1.35, 1.8, P.stone, {
      plinth: P.darkStone,
      corners: P.darkStone,
      bevel: 0.06,
    });
    m.box(-0.3, keep.top - 0.03, -0.4, 2.22, 0.16, 1.97, tone(P.stone, 1.1));
    m.hip(-0.3, keep.top + 0.12, -0.4, 2.05, 0.42, 1.8, '#c99a3c', { flat: 0.4 });
    keep.left.bricks(12, P.stone, 2).put(0, 0, () => vaultDoor(m, 0.5));
    for (const u of [-0.82, 0.82])
      keep.left.put(u, 0, () => m.box(0, 0, 0, 0.2, 1.32, 0.12, tone(P.stone, 1.12), { bevel: 0.03 }));
    keep.right
      .bricks(12, P.stone, 3)
      .window(-0.5, 0.72, { w: 0.22, h: 0.3 })
      .window(0, 0.72, { w: 0.22, h: 0.3 })
      .window(0.5, 0.72, { w: 0.22, h: 0.3 });
    crate(m, 1.15, y, 0.15, 0.36, 8, P.wood);
    coins(m, 1.15, y + 0.36, 0.15, 7);
    bars(m, 1.2, y, 0.8, P.gold, 3, 0);
    /* A strong cart with a chest. */
    m.at(0.55, y, 1.2, { turn: 60, scale: 0.4 }, () => {
      for (const side of [-1, 1]) for (const z of [-0.45, 0.45]) wheel(m, side, 0.55, 0.28, z, 0.28, 0.16);
      m.box(0, 0.4, 0, 1.1, 0.12, 1.6, P.darkWood);
      m.box(0, 0.5, 0, 0.9, 0.5, 1.2, P.coral);
      m.box(0, 0.98, 0, 0.96, 0.18, 1.26, P.gold);
    });
    person(m, -1.05, y, 0.95, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, 0.35, y, 0.8, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, 0.95, y, 1.42, P.gold.colour, -120, { holds: 'board' });
    lamp(m, -1.42, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.gold, 54);
    const keep = walls(m, -0.2, y, -0.3, 2.2, 1.15, 1.95, P.ivory, { bevel: 0.08 });
    m.box(-0.2, y, -0.3, 2.3, 0.2, 2.05, P.navy, { bevel: 0.03 });
    m.box(-0.2, keep.top - 0.02, -0.3, 2.34, 0.12, 2.08, P.gold, { bevel: 0.03 });
    m.hip(-0.2, keep.top + 0.08, -0.3, 2.1, 0.32, 1.9, P.navy, { flat: 0.55 });
    m.drum(-0.2, keep.top + 0.34, -0.3, 0.56, 0.12, P.gold, { sides: 16 });
    goldenDome(m, -0.2, keep.top + 0.45, -0.3, 0.52, 0.5, P.gold);
    keep.left.put(0, 0.02, () => vaultDoor(m, 0.48, P.silver));
    // The door's rim has a radius of 0.48 * 1.18 = 0.57 and the inner columns begin at 0.66 - 0.07
    // = 0.59, so a door radius above 0.5 would run into them.
    for (const u of [-0.88, -0.66, 0.66, 0.88])
      keep.left.put(u, 0.16, () => m.drum(0, 0, 0.06, 0.07, 0.96, P.white, { sides: 10 }));
    keep.right.windows(3, 0.42, { w: 0.26, h: 0.42, frame: P.gold });
    for (const [x, z] of [
      [1.2, 0.4],
      [1.2, 0.95],
    ]) {
      m.box(x, y, z, 0.42, 0.24, 0.36, P.coral, { bevel: 0.03 });
      m.box(x, y + 0.2, z, 0.46, 0.07, 0.4, P.gold, { bevel: 0.02 });
      coins(m, x, y + 0.26, z, 8);
    }
    bars(m, 0.75, y, 1.3, P.gold, 3, 0);
    person(m, -0.85, y, 1.2, P.navy, 20, { hat: 'helmet', holds: 'spear' });
    person(m, 0.4, y, 1.15, P.navy, 20, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.gold, 54);
    m.drum(0, y, 0, 1.2, 0.3, P.navy, { top: 1.1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.28, 0, 0.95, 0.08, P.pearl, { sides: 24 });
    for (const [x, z] of [
      [-0.6, 0.5],
      [0.55, 0.6],
      [0.75, -0.2],
      [-0.2, 0.8],
    ])
      coins(m, x, y + 0.36, z, 9);
    /* A sphere with many locks floats over the hoard. */
    m.at(0, y + 1.5, 0, { turn: 45 }, () => {
      m.ball(0, 0, 0, 0.78, P.navy, { sides: 32, rough: 0.35 });
      m.ring(0, 0, 0, 0.79, 0.07, P.gold, { sides: 44 });
      for (const turn of [45, 135])
        m.at(0, 0, 0, { turn }, () => m.ring(0, 0, 0, 0.79, 0.04, P.gold, { upright: true, sides: 44 }));
      // The door lifts itself by 0.38 * 1.05 = 0.4, so starting at -0.42 brings its centre almost
      // level with the centre of the sphere.
      m.at(0, -0.42, 0.62, { pitch: -6 }, () => vaultDoor(m, 0.38, P.silver));
      m.cone(0, 0.76, 0, 0.16, 0.32, P.gold, { sides: 8 });
      // Starting at 30 degrees keeps the front free for the door. Height 0.4 and depth 0.68 lie
      // 0.79 from the centre, just on the sphere's surface of 0.78.
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { turn: i * 60 + 30 }, () => m.ball(0, 0.4, 0.68, 0.07, P.wonder, { sides: 12 }));
    });
    orbit(m, 0, y + 1.5, 0, 1.15, 0.04, 10, 12);
    // Spreading P.wonder into a new object leaves the shared palette entry unchanged. The glass
    // ends at y + 0.7, just under the sphere's lowest point at y + 0.72.
    m.drum(0, y + 0.35, 0, 0.3, 0.35, { ...P.wonder, glass: true, opacity: 0.45 }, { top: 0.5, sides: 16, bevel: 0 });
    person(m, 0.5, y, 1.4, P.navy, 20, { hat: P.gold, holds: 'spear' });
    person(m, 1.4, y, 0.5, P.navy, 70, { hat: P.gold, holds: 'spear' });
  },
];
