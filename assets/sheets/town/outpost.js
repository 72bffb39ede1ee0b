/** The six starter buildings as humble huts, for the first outpost; the main front uses copies of the same files. */
import { pad, walls } from '../../kit/building.js';
import { barrel, campfire, crate, dummy, flag, flasks, lamp, logs, plants, sandbags, bed } from '../../kit/things.js';
import { person } from '../../kit/people.js';
import { P, tone } from '../../studio/palette.js';
import { BUILDING } from '../../studio/stages.js';

/** A cabin of logs with a thatched or boarded roof in the colour of its trade. */
function cabin(m, y, roof, { w = 1.7, d = 1.45, h = 0.85, x = -0.35, z = -0.4 } = {}) {
  m.box(x, y, z, w, h, d, P.wood);
  // Logs are laid in six courses, on both pairs of opposite walls. With the default h of 0.85 the
  // highest sits at 0.075 plus 5 times 0.145, which is 0.8; a taller wall gets no more of them.
  for (let i = 0; i < 6; i++)
    for (const side of [-1, 1]) {
      const up = y + 0.075 + i * 0.145;
      // The remainder runs from -1 to 2, since JavaScript keeps the sign: the very first log gets
      // 0.79, the others 0.88, 0.97 or 1.06, so neighbours differ in shade.
      const paint = tone(P.wood, 0.88 + ((i + side) % 3) * 0.09);
      // Drops courses above a low wall: with h at 0.5 the fourth, at 0.51, is skipped.
      if (up > y + h) continue;
      m.beam([x - w / 2 - 0.1, up, z + (side * d) / 2], [x + w / 2 + 0.1, up, z + (side * d) / 2], 0.078, paint, {
        sides: 9,
      });
      m.beam([x + (side * w) / 2, up, z - d / 2 - 0.1], [x + (side * w) / 2, up, z + d / 2 + 0.1], 0.078, paint, {
        sides: 9,
      });
    }
  m.gable(x, y + h, z, w + 0.55, 0.72, d + 0.4, roof, { shade: 0.3 });
  // Made 0.14 wider and deeper than the box, so doors and windows sit 0.07 further out than the
  // centre lines of the logs.
  const house = walls(m, x, y, z, w + 0.14, h, d + 0.14, P.wood);
  // Uses the same 0.72 as the gable above; change both together, or a flag set on the ridge floats
  // or sinks.
  return { ...house, ridge: y + h + 0.72 };
}

/**
 * Each key names the output, picks the entry in ACCENTS and, by its position, the number given to
 * pad; y is the height that pad returns.
 */
const HUTS = {
  hq(m, y) {
    const house = cabin(m, y, P.teal, { w: 1.9, h: 1 });
    house.left.door(0, { w: 0.42, h: 0.6 }).window(-0.62, 0.35, { w: 0.26 }).window(0.62, 0.35, { w: 0.26 });
    house.right.windows(2, 0.35);
    flag(m, -0.35, house.ridge - 0.05, -0.4, 0.9, P.coral, 1.2);
    sandbags(m, -0.6, y, 1.4, 5);
    campfire(m, 0.75, y, 1.05, 1.1);
    person(m, 0.4, y, 1.25, P.teal, 80);
    crate(m, 1.2, y, 0.1, 0.32);
    crate(m, 1.25, y, -0.35, 0.28, 35);
  },
  mill(m, y) {
    const house = cabin(m, y, P.green, { w: 1.15, d: 1.15, x: -0.75, z: -0.75 });
    house.left.door(0, { w: 0.34, h: 0.54 });
    house.right.window(0, 0.34, { w: 0.26 });
    for (let i = 0; i < 3; i++) {
      // Sunk by 0.02, the bed tops out at y + 0.07, and the plants start at 0.05, inside the soil.
      m.box(0.35 + i * 0.45, y - 0.02, -0.1, 0.34, 0.09, 2.6, '#7a5435', { bevel: 0.03 });
      plants(m, 0.35 + i * 0.45, y + 0.05, -0.1, 9, { size: 0.12, fruit: [P.coral, '#ffc94a', '#f08a3a'][i] });
    }
    barrel(m, -1.15, y, 0.4, P.wood, 1.2);
    person(m, -0.25, y, 0.75, P.green, 80, { hat: 'straw', holds: 'tool' });
  },
  foundry(m, y) {
    const house = cabin(m, y, P.orange);
    house.left.hearth(-0.2, 0.5, 0.46).window(0.52, 0.36, { w: 0.22 });
    house.right.windows(2, 0.36);
    m.drum(0.05, y + 1, -0.75, 0.2, 1.35, P.brick, { top: 0.16, sides: 10 });
    m.drum(0.05, y + 2.33, -0.75, 0.19, 0.08, P.dark, { sides: 10 });
    logs(m, 1.05, y, 0.55, 4, 0.7);
    for (const [x, z] of [
      [-1.1, 1.05],
      [-0.85, 1.2],
      [-1, 1.3],
    ])
      m.rock(x, y + 0.1, z, 0.18, P.coal, Math.round(z * 9), { lumps: 0 });
    person(m, 0.2, y, 1.1, P.orange, -70, { holds: 'tool' });
  },
  hospital(m, y) {
    const house = cabin(m, y, '#3fae90');
    house.left
      .door(0, { w: 0.38, h: 0.56, paint: P.white })
      .cross(0.55, 0.5, 0.26, P.mint)
      .window(-0.55, 0.36, { w: 0.24 });
    house.right.windows(2, 0.36);
    // Both bars share one tilted frame and one centre, so they stay a cross whatever the roll.
    m.at(0.32, y + 1.22, -0.35, { roll: -37 }, () => {
      m.box(0, 0.05, 0, 0.18, 0.05, 0.56, P.white, { bevel: 0.01 });
      m.box(0, 0.05, 0, 0.56, 0.05, 0.18, P.white, { bevel: 0.01 });
    });
    bed(m, 1.15, y, 0.35);
    person(m, 0.78, y, 0.75, P.white, 80, { holds: 'board' });
    lamp(m, 0.2, y, 1.35);
  },
  lab(m, y) {
    const house = cabin(m, y, P.violet);
    house.left.door(-0.35, { w: 0.36, h: 0.56 }).window(0.35, 0.36, { w: 0.32 });
    house.right.windows(2, 0.36);
    m.drum(0.1, y + 1.15, -0.6, 0.07, 0.85, P.copper, { sides: 9 });
    m.ball(0.1, y + 2.1, -0.6, 0.14, { colour: '#a884ff', glow: 0.4 });
    flasks(m, 0.85, y, 0.85, [P.wonder, P.coral, { colour: '#a884ff', glow: 0.4 }], 0);
    person(m, 0.85, y, 0.45, P.violet, 0, { holds: 'board' });
    m.rock(-0.95, y + 0.12, 1.1, 0.2, P.wonder, 3, { lumps: 0, glow: 0.2 });
    crate(m, 1.25, y, -0.35, 0.3, 20);
  },
  barracks(m, y) {
    const house = cabin(m, y, P.coral, { d: 1.6 });
    house.left.door(0, { w: 0.42, h: 0.58 });
    house.right.windows(3, 0.36, { w: 0.2 });
    // Set at 1.02, above the 0.85 wall: the shield spans 0.82 to 1.28.
    house.left.put(0, 1.02, () =>
      m.plate(
        [
          [-0.18, 0.2],
          [0, 0.26],
          [0.18, 0.2],
          [0.16, -0.06],
          [0, -0.2],
          [-0.16, -0.06],
        ],
        0.08,
        P.gold,
      ),
    );
    dummy(m, 1.2, y, 0.1);
    dummy(m, 1.25, y, 0.75);
    person(m, 0.82, y, 0.45, P.coral, 90, { hat: 'helmet', holds: 'spear' });
    person(m, 0.2, y, 1.2, P.coral, 30, { hat: 'helmet', holds: 'spear' });
    flag(m, -1.25, y, 1.25, 1.35, P.coral);
    sandbags(m, -0.5, y, 1.45, 4, 0, 1);
  },
};
/**
 * Needs one entry for each hut, under the same key.
 */
const ACCENTS = { hq: P.teal, mill: P.green, foundry: P.orange, hospital: P.mint, lab: P.violet, barracks: P.coral };

/**
 * The pad is drawn before the hut because it is evaluated as an argument. The key hq, for example,
 * gives outpost/hq, a copy at city/hq.png and the number 60; barracks, the last, gets 65.
 */
export const sheets = Object.fromEntries(
  Object.entries(HUTS).map(([name, draw], i) => [
    `outpost/${name}`,
    {
      png: true,
      copies: [`city/${name}.png`],
      stage: { ...BUILDING, ground: 0.68 },
      cells: [(m) => draw(m, pad(m, 0, ACCENTS[name], i + 60))],
    },
  ]),
);
