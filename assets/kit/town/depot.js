/** The depot: solid, elite and ascended. */
import { orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrelStack, basket, crate, lamp } from '../things.js';
import { person } from '../people.js';

/**
 * Colours the pad of all three stages and also one of the goods in the ascended capsules.
 */
const AMBER = '#d99a3c';

/**
 * Builds a silo from its radius and height alone: bands sit at fractions of h, and the roof and
 * its gold ball follow from r, so any size keeps its proportions. The ball's centre is at the
 * roof's tip, r * 0.85 above the body.
 */
function silo(m, x, y, z, r, h, roof, bands = P.teal) {
  m.drum(x, y, z, r, h, P.ivory, { sides: 18 });
  for (const at of [0.12, 0.5, 0.86]) m.drum(x, y + h * at, z, r * 1.03, 0.08, bands, { sides: 18, bevel: 0.01 });
  m.cone(x, y + h, z, r * 1.1, r * 0.85, roof, { sides: 16 });
  m.ball(x, y + h + r * 0.85, z, 0.05, P.gold);
  // Turning the whole frame lets the ladder be drawn straight along z, just outside the wall at r
  // + 0.02, and still stand on the diagonal.
  m.at(x, y, z, { turn: 45 }, () => {
    for (const side of [-1, 1]) m.box(side * 0.08, 0, r + 0.02, 0.02, h, 0.03, P.iron, { bevel: 0 });
    // Rungs start one step up and stay below the top. For h = 1.75 the limit is 12.5, so there are
    // 12 rungs, the last at 1.68.
    for (let i = 1; i < h / 0.14; i++) m.box(0, i * 0.14, r + 0.02, 0.16, 0.02, 0.03, P.iron, { bevel: 0 });
  });
}

/**
 * In all three builders pad comes first, since every later height is counted from the y it
 * returns. The first argument after m grows with the stage.
 */
export const depot = [
  function solid(m) {
    const y = pad(m, 1, AMBER, 11);
    silo(m, -0.95, y, -0.85, 0.48, 1.75, P.orange);
    silo(m, 0.1, y, -0.95, 0.48, 1.95, P.orange);
    silo(m, 1.08, y, -0.98, 0.42, 1.55, P.orange);
    const shed = walls(m, -0.65, y, 0.45, 1.5, 0.75, 0.9, P.wood, { plinth: P.stone });
    // With alongX the ridge runs along x, so the 1.1 spans the shed's depth of 0.9 and the 1.7 its
    // width of 1.5, leaving 0.2 for the eaves both ways.
    m.gable(-0.65, shed.top, 0.45, 1.1, 0.42, 1.7, P.teal, { alongX: true });
    shed.left.door(0.2, { w: 0.6, h: 0.58 }).window(-0.45, 0.3, { w: 0.22, h: 0.24 });
    // Each row holds x, z, lift, size and turn. The third crate is lifted 0.35 and placed between
    // the first two, so it rests on their tops at 0.36 and 0.34.
    for (const [x, z, up, size, turn] of [
      [0.7, 0.1, 0, 0.36, 8],
      [1.1, 0.12, 0, 0.34, -6],
      [0.9, 0.1, 0.35, 0.32, 25],
      [0.72, 0.55, 0, 0.3, 14],
      [1.3, 0.6, 0, 0.3, 40],
    ])
      crate(m, x, y + up, z, size, turn);
    barrelStack(m, 0.95, y, 1.15);
    person(m, 0.4, y, 1.1, P.orange, 60, { hat: 'cap' });
    person(m, -0.05, y, 1.4, P.teal, -40, { holds: 'board' });
    basket(m, -1.1, y, 1.35, P.coral, 0.3);
    lamp(m, 1.45, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, AMBER, 11);
    const hall = walls(m, -0.45, y, -0.35, 1.9, 0.95, 2.1, P.ivory, { bevel: 0.08 });
    // Nine points trace half an ellipse from right to left, with both ends at height 0 so the flat
    // side lies on the walls. Point 4 is the crown, at 0 and 0.72. The half width of 1.04
    // overhangs the hall's 0.95.
    const arch = Array.from({ length: 9 }, (_, i) => [
      Math.cos((i / 8) * Math.PI) * 1.04,
      Math.sin((i / 8) * Math.PI) * 0.72,
    ]);
    m.at(-0.45, hall.top, -0.35, () => m.plate(arch, 2.25, P.orange, { bevel: 0.05, shade: 0.25 }));
    // The gold ribs reuse the roof's outline, scaled by 1.04 so that they stand proud of it
    // instead of vanishing inside. They are spaced 0.85 apart about the hall's centre at -0.35.
    for (const z of [-1.2, -0.35, 0.5])
      m.at(-0.45, hall.top, z, { scale: 1.04 }, () => m.plate(arch, 0.1, P.gold, { bevel: 0.02 }));
    hall.left
      .door(0, { w: 0.95, h: 0.74, paint: P.navy, frame: P.gold })
      .put(0, 1.2, () => crate(m, 0, -0.05, 0.08, 0.24, 45));
    hall.right.windows(3, 0.4, { w: 0.36, h: 0.34, frame: P.navy });
    silo(m, 1.02, y, -1.02, 0.42, 2.1, P.gold, P.navy);
    /* Containers and the crane that stacks them. */
    const container = (x, up, z, paint) => {
      m.box(x, y + up, z, 0.5, 0.36, 0.8, paint, { bevel: 0.03 });
      // Five ribs sit on the +x face, half sunk into it, at offsets from -0.3 to 0.3 within a
      // length of 0.8. Their colour is derived from the container's own paint.
      for (let i = 0; i < 5; i++)
        m.box(x + 0.25, y + up + 0.04, z + (i - 2) * 0.15, 0.02, 0.28, 0.05, tone(paint, 0.75), { bevel: 0 });
    };
    container(1.1, 0, 0.2, P.teal);
    // The lift of 0.37 is the lower container's height of 0.36 plus a gap of 0.01.
    container(1.1, 0.37, 0.25, P.coral);
    container(0.55, 0, 1.15, P.navy);
    container(1.18, 0, 1.1, P.orange);
    m.beam([1.48, y, 0.65], [1.48, y + 1.75, 0.65], 0.05, P.gold);
    m.beam([1.48, y + 1.7, 0.65], [0.55, y + 1.85, 0.65], 0.04, P.gold);
    // The cable hangs from the arm at x = 0.7 down to 1.05, just inside the top of the crate
    // below, which starts at 0.78 and is 0.28 high. Move cable and crate together.
    m.beam([0.7, y + 1.8, 0.65], [0.7, y + 1.05, 0.65], 0.01, P.dark);
    crate(m, 0.7, y + 0.78, 0.65, 0.28, 10);
    person(m, -0.1, y, 1.35, P.orange, 50, { hat: 'helmet', holds: 'board' });
    person(m, -1, y, 1.35, P.navy, 50, { hat: 'helmet' });
  },

  function ascended(m) {
    const y = pad(m, 3, AMBER, 11);
    m.drum(0, y, 0, 1.2, 0.4, P.pearl, { top: 1.1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.41, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.38, 0, 0.32, 2.2, P.pearl, { top: 0.2, sides: 8 });
    /* Glass capsules full of goods hang round a mast in two rings. */
    for (const [up, count, out, first] of [
      [0.6, 6, 0.85, 0],
      [1.5, 5, 0.68, 20],
    ]) {
      // The hoop has the same radius as the circle of capsules, so it runs through all of them.
      m.ring(0, y + up + 0.02, 0, out, 0.04, P.gold, { sides: 36 });
      m.around(
        0,
        y + up,
        0,
        count,
        (i) => {
          // The colour list wraps round, so the sixth capsule of the lower ring (i = 5) is coral
          // again.
          const goods = [P.coral, P.lightLeaf, '#ffd04a', AMBER, P.teal][i % 5];
          m.drum(0, -0.08, out, 0.24, 0.1, P.gold, { sides: 12 });
          for (let k = 0; k < 5; k++)
            m.ball(Math.sin(k * 1.26) * 0.11, 0.1 + (k % 2) * 0.13, out + Math.cos(k * 1.26) * 0.11, 0.1, goods, {
              sides: 9,
            });
          // The glass must enclose the goods: the balls sit 0.11 from the capsule's axis with
          // radius 0.1, reaching 0.21 of the 0.22 available.
          m.drum(0, 0.02, out, 0.22, 0.46, P.clearGlass, { sides: 14 });
          m.dome(0, 0.46, out, 0.24, 0.13, P.gold, { sides: 12 });
        },
        first,
      );
    }
    m.drum(0, y + 2.5, 0, 0.36, 0.08, P.gold, { sides: 8 });
    m.crystal(0, y + 2.62, 0, 0.17, 0.6, P.wonder);
    // The orbit circles the crystal near its middle: the crystal runs from 2.62 to 3.22.
    orbit(m, 0, y + 2.9, 0, 0.42, 0.03, 16, 10);
    m.around(0, y, 0, 8, () => m.box(0, 0.08, 1.14, 0.28, 0.24, 0.08, P.window, { bevel: 0.02 }), 0);
    crate(m, 1.25, y, 0.6, 0.28, 10, P.pearl);
    person(m, 0.6, y, 1.35, P.orange, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.35, y, 0.2, P.orange, 70, { hat: P.gold });
  },
];
