/** The armour plant: solid, elite and ascended. */
import { pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, lamp } from '../things.js';
import { person } from '../people.js';
import { tank } from '../vehicles.js';

const STEEL_BLUE = '#5c6a7c';

/**
 * Draws around its own origin with the sill at height 0, so the caller places it with put. The
 * frame adds 0.14 to the width and 0.1 to the height of the opening.
 */
const rollDoor = (m, w, h, frame, inside = '#2f3240') => {
  m.box(0, 0, 0, w + 0.14, h + 0.1, 0.1, frame, { bevel: 0.02 });
  m.box(0, 0, 0.05, w, h, 0.02, inside, { bevel: 0 });
  // Three slats hang under the lintel, so the door reads as rolled up. With h = 0.86 their
  // undersides lie at 0.76, 0.67 and 0.58, and the rest stays dark.
  for (let i = 0; i < 3; i++)
    m.box(0, h - 0.1 - i * 0.09, 0.06, w, 0.08, 0.04, tone(P.silver, 0.95 + (i % 2) * 0.1), { bevel: 0.012 });
};

export const armourPlant = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 42);
    const hall = walls(m, -0.35, y, -0.45, 2.2, 1.25, 1.75, '#8d7a70', { plinth: P.darkStone, corners: P.darkStone });
    m.box(-0.35, hall.top - 0.03, -0.45, 2.32, 0.1, 1.87, P.stone);
    // The teeth are 0.74 wide and stand 0.75 apart, which leaves a thin gap between them. Change
    // the outline and the spacing together.
    for (const x of [-0.95, -0.2, 0.55])
      m.at(x, hall.top + 0.05, -0.45, () =>
        m.plate(
          [
            [-0.37, 0],
            [0.37, 0],
            [0.37, 0.12],
            [-0.2, 0.5],
            [-0.37, 0.5],
          ],
          1.72,
          P.orange,
          { bevel: 0.03 },
        ),
      );
    // The left face runs along x. With its frame the door covers -0.11 to 1.01 of it and the
    // window ends at -0.36, so they stay clear of each other.
    hall.left.put(0.45, 0, () => rollDoor(m, 0.98, 0.86, P.orange)).window(-0.62, 0.4, { w: 0.52, h: 0.36 });
    hall.right.bricks(12, '#8d7a70', 3).windows(3, 0.48, { w: 0.36, h: 0.36 });
    m.at(0.38, y, 0.95, { turn: 8, scale: 0.5 }, () => tank(m, 0));
    m.at(-0.95, y, 0.95, { turn: 90 }, () => {
      m.box(0, 0, 0, 0.7, 0.24, 0.4, P.steel);
      for (const x of [-0.2, 0.2])
        m.at(x, 0.24, 0, { pitch: 0 }, () => m.drum(0, 0, 0, 0.16, 0.09, P.iron, { sides: 14 }));
    });
    bars(m, 1.3, y, -0.05, P.steel, 3, 90);
    barrel(m, 1.38, y, 0.62, P.coral);
    person(m, -0.35, y, 1.3, P.orange, 70, { hat: 'helmet', holds: 'tool' });
    person(m, 1.2, y, 1.25, P.orange, -100, { hat: 'helmet' });
    m.drum(-1.15, hall.top, -1, 0.13, 0.9, P.iron, { sides: 10 });
    lamp(m, -1.42, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.orange, 42);
    const hall = walls(m, -0.35, y, -0.45, 2.25, 1.2, 1.8, STEEL_BLUE, { bevel: 0.08 });
    // Ribs deeper than the hall, 1.92 against 1.8, stand out 0.06 at its front and back.
    for (const x of [-1.1, -0.35, 0.4]) m.box(x, y, -0.45, 0.14, 1.36, 1.92, P.gold, { bevel: 0.03 });
    // The quarter turn lays the roof's 2.35 length along x. The outline then spans z, 1.96 over a
    // hall 1.8 deep.
    m.at(-0.35, hall.top - 0.02, -0.45, { turn: 90 }, () =>
      m.plate(
        [
          [-0.98, 0],
          [0.98, 0],
          [0.7, 0.42],
          [-0.7, 0.42],
        ],
        2.35,
        P.orange,
        { bevel: 0.05 },
      ),
    );
    m.box(-0.35, hall.top + 0.38, -0.45, 1.7, 0.12, 0.7, P.coolWindow, { bevel: 0.03 });
    // Each door is 0.72 wide with its frame, so the three fill -1.11 to 1.12 of a wall that ends
    // at 1.125 either side. A wider door would overlap its neighbour or pass the corner.
    hall.left
      .put(0.02, 0, () => rollDoor(m, 0.58, 0.9, P.gold))
      .put(-0.75, 0, () => rollDoor(m, 0.58, 0.9, P.gold))
      .put(0.76, 0, () => rollDoor(m, 0.58, 0.9, P.gold));
    hall.right.windows(2, 0.5, { w: 0.5, h: 0.36, frame: P.dark });
    m.at(0.7, y, 0.98, { turn: 10, scale: 0.5 }, () => tank(m, 1));
    m.at(-0.62, y, 1.02, { turn: 10, scale: 0.5 }, () => tank(m, 1));
    m.beam([1.4, y, -0.2], [1.4, y + 1.45, -0.2], 0.06, P.gold);
    m.beam([1.4, y + 1.4, -0.2], [0.75, y + 1.6, 0.55], 0.045, P.gold);
    m.beam([0.8, y + 1.55, 0.5], [0.8, y + 0.95, 0.5], 0.012, P.dark);
    m.ball(0.8, y + 0.92, 0.5, 0.06, P.coral);
    person(m, 0.05, y, 1.35, P.orange, 90, { hat: 'helmet', holds: 'board' });
    person(m, 1.4, y, 1.35, P.orange, -110, { hat: 'helmet', holds: 'tool' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.orange, 42);
    m.drum(0, y, 0, 1.2, 0.35, '#4a4560', { top: 1.1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.36, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.34, 0, 0.85, 0.03, P.molten, { sides: 24, shade: 0 });
    /* Two ring gates weld a machine out of light. */
    m.at(0, y + 0.95, 0, { turn: 45, scale: 0.62 }, () => tank(m, 1));
    m.at(0, y + 1.35, 0, { turn: 45 }, () => {
      for (const z of [-0.5, 0.45]) {
        m.ring(0, 0, z, 0.98, 0.09, z < 0 ? P.pearl : P.gold, { upright: true, sides: 40 });
        // Rolling the frame by 60 degrees a step carries one cone round the ring. Each points
        // outward, with its tip at radius 0.92.
        for (let i = 0; i < 6; i++)
          m.at(0, 0, z, { roll: i * 60 + 30 }, () => m.cone(0, 0.72, 0, 0.045, 0.2, P.wonder, { sides: 6 }));
      }
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Local z is the distance from the centre, so 1.32 sets the post's radius on the plot
        // while around supplies the angle.
        m.drum(0, 0, 1.32, 0.2, 0.5, P.pearl, { top: 0.14, sides: 8 });
        m.drum(0, 0.5, 1.32, 0.16, 0.07, P.gold, { sides: 8 });
        m.cone(0, 0.56, 1.32, 0.1, 0.26, P.fire, { sides: 6 });
      },
      45,
    );
    m.around(0, y, 0, 8, () => m.box(0, 0.08, 1.12, 0.3, 0.18, 0.08, P.window, { bevel: 0.02 }), 22);
    person(m, 0.45, y, 1.4, P.orange, 20, { hat: P.gold, holds: 'tool' });
    person(m, 1.4, y, 0.45, P.orange, 70, { hat: P.gold });
  },
];
