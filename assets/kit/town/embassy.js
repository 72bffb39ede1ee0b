/** The embassy: solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P } from '../../studio/palette.js';
import { flag, lamp } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';

/**
 * Each stage raises one flag per entry and spaces them by index. The ascended stage also looks up
 * an angle for each index, so a new colour needs a new angle in both lists there; without one the
 * turn would be undefined.
 */
const NATIONS = [P.teal, P.coral, '#efb23c', P.violet];

/**
 * The stages share one scheme: pad lays the ground and returns y, walls or drums rise from it, and
 * roof parts are placed from the top of what carries them. Changing a wall height therefore moves
 * the roof, but not the portico, flags or fountain, which are measured from y.
 */
export const embassy = [
  function solid(m) {
    const y = pad(m, 1, P.violet, 13);
    const villa = walls(m, -0.25, y, -0.3, 2.1, 1.2, 1.8, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.25, villa.top - 0.03, -0.3, 2.28, 0.09, 1.98, P.white);
    m.hip(-0.25, villa.top + 0.05, -0.3, 2.3, 0.62, 2, P.violet, { flat: 0.35 });
    // The lower floor has just two single windows at the sides on this face, leaving the middle
    // free for the door and the portico. The right face has no door and takes a full row.
    villa.left.windows(4, 0.78, { h: 0.3, w: 0.22 }).window(-0.8, 0.24, { h: 0.34 }).window(0.8, 0.24, { h: 0.34 });
    villa.right.windows(3, 0.78, { h: 0.3, w: 0.22 }).windows(3, 0.24, { h: 0.34 });
    /* A portico with four columns. */
    m.box(-0.25, y, 0.85, 1.15, 0.1, 0.6, P.stone);
    m.box(-0.25, y, 1.2, 0.8, 0.05, 0.25, P.stone, { bevel: 0.015 });
    // The columns run from -0.69 to about 0.19, centred on the portico at -0.25. They stand on its
    // floor at 0.1 and reach 0.76, slightly into the beam that starts at 0.75.
    for (let i = 0; i < 4; i++) m.drum(-0.69 + i * 0.293, y + 0.1, 1.02, 0.055, 0.66, P.white, { sides: 10 });
    m.box(-0.25, y + 0.75, 0.85, 1.15, 0.09, 0.5, P.white, { bevel: 0.02 });
    m.gable(-0.25, y + 0.84, 0.85, 1.2, 0.34, 0.55, P.white, { rows: 0 });
    m.at(-0.25, y + 0.94, 1.14, () => m.ball(0, 0, 0, [0.1, 0.1, 0.04], P.gold));
    // The door is raised by 0.08 to meet the portico floor, which lies 0.1 above the pad.
    villa.left.door(0, { w: 0.4, h: 0.6, paint: P.violet, y: 0.08 });
    NATIONS.forEach((paint, i) => flag(m, 1.35, y, -1.2 + i * 0.72, 1.25, paint, 0.85));
    for (const x of [-1.1, 0.6]) bush(m, x, y, 1.05, 0.17, P.leaf);
    flowers(m, -1.25, y, 1.42, 0.45);
    person(m, 0.35, y, 1.4, P.violet, -60);
    person(m, 0.75, y, 1.4, P.teal, 110);
    person(m, -0.72, y, 1.42, P.navy, 20, { hat: 'cap' });
    lamp(m, 1.4, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, P.violet, 13);
    const palace = walls(m, -0.2, y, -0.3, 2.2, 1.1, 1.7, P.ivory, { bevel: 0.06 });
    m.box(-0.2, y, -0.3, 2.3, 0.18, 1.8, P.navy, { bevel: 0.03 });
    m.box(-0.2, palace.top - 0.02, -0.3, 2.32, 0.1, 1.82, P.gold, { bevel: 0.03 });
    m.box(-0.2, palace.top + 0.06, -0.3, 2.1, 0.05, 1.6, P.ivory, { bevel: 0.01 });
    // The drum starts at 0.08, inside the ivory slab, and ends at 0.48, exactly where the dome
    // begins. A change to its height must be repeated in the dome's position.
    m.drum(-0.2, palace.top + 0.08, -0.3, 0.7, 0.4, P.ivory, { sides: 16 });
    // At 0.68 from the axis and 0.08 deep, each window pokes 0.02 out of the drum's radius of 0.7.
    // Any nearer and it would disappear into the wall.
    m.around(-0.2, palace.top + 0.16, -0.3, 10, () =>
      m.box(0, 0, 0.68, 0.18, 0.24, 0.08, P.coolWindow, { bevel: 0.02 }),
    );
    goldenDome(m, -0.2, palace.top + 0.48, -0.3, 0.68, 0.66, P.violet);
    // The upper row stays at 0.66 so that it passes above the door, which is 0.5 high.
    palace.left
      .windows(5, 0.66, { h: 0.28, w: 0.2, frame: P.gold })
      .door(0, { w: 0.5, h: 0.5, paint: P.violet, frame: P.gold });
    palace.left.window(-0.75, 0.16, { h: 0.32, frame: P.gold }).window(0.75, 0.16, { h: 0.32, frame: P.gold });
    palace.right
      .windows(4, 0.66, { h: 0.28, w: 0.2, frame: P.gold })
      .windows(4, 0.2, { h: 0.32, w: 0.22, frame: P.gold });
    NATIONS.forEach((paint, i) => {
      flag(m, 1.32, y, -1.05 + i * 0.6, 1.45, paint, 0.9);
      // The gold foot repeats the flag's position formula, so the two must be changed together.
      m.drum(1.32, y, -1.05 + i * 0.6, 0.09, 0.1, P.gold, { sides: 8 });
    });
    /* A round fountain before the door. */
    m.drum(-0.2, y, 1.1, 0.36, 0.14, P.pearl, { sides: 18 });
    // The water's surface is at 0.15, a hair above the basin's top at 0.14; lower, the solid drum
    // would cover it.
    m.drum(-0.2, y + 0.11, 1.1, 0.3, 0.04, P.wonder, { sides: 18, glow: 0.15 });
    m.drum(-0.2, y + 0.1, 1.1, 0.05, 0.28, P.gold, { sides: 8 });
    m.ball(-0.2, y + 0.42, 1.1, 0.07, P.gold);
    tree(m, -1.2, y, 1.15, 0.5);
    tree(m, 0.75, y, 1.15, 0.5);
    person(m, 0.35, y, 1.35, P.violet, -60);
    person(m, -0.75, y, 1.4, P.teal, 80);
    person(m, 1.2, y, 1.35, P.navy, 45, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.violet, 13);
    m.drum(0, y, 0, 1.15, 0.25, P.pearl, { sides: 24, bevel: 0.04 });
    m.drum(0, y + 0.24, 0, 0.72, 0.95, P.pearl, { sides: 16 });
    // Starting at 22 turns the eight windows by about half of their 45 degree step. The ten
    // columns outside likewise start at 18, half of their 36.
    m.around(0, y + 0.36, 0, 8, () => m.box(0, 0, 0.7, 0.26, 0.6, 0.08, P.window, { bevel: 0.04 }), 22);
    // The columns end at 1.16, just inside the gold ring that starts at 1.15, so the roof looks
    // carried.
    m.around(0, y + 0.24, 0, 10, () => m.drum(0, 0, 0.98, 0.06, 0.92, P.white, { sides: 10 }), 18);
    m.drum(0, y + 1.15, 0, 1.12, 0.12, P.gold, { sides: 24 });
    m.drum(0, y + 1.25, 0, 1, 0.1, P.violet, { top: 0.85, sides: 24 });
    // This pedestal ends at 1.45, while the globe's lowest point is 2.1 - 0.52 = 1.58, so the
    // globe floats 0.13 above it.
    m.drum(0, y + 1.33, 0, 0.3, 0.12, P.gold, { sides: 12 });
    /* The globe: everybody's land, turning in rings. */
    m.at(0, y + 2.1, 0, () => {
      m.ball(0, 0, 0, 0.52, '#2f9ac4', { sides: 28, rough: 0.4, shade: 0.3 });
      for (const [a, up, size] of [
        [0.4, 0.15, 0.26],
        [1.5, -0.12, 0.22],
        [2.6, 0.3, 0.2],
        [0.95, -0.3, 0.16],
        [3.7, 0, 0.3],
        [5, 0.1, 0.26],
      ]) {
        // Finds the globe's radius at height up by Pythagoras, as 0.27 is nearly 0.52 squared,
        // then sinks the land by 0.02 so it sits in the surface. For up = 0.3 that gives about
        // 0.40. A height beyond about 0.52 would make the root NaN.
        const r = Math.sqrt(0.27 - up * up) - 0.02;
        // The angle a is in radians, unlike the degrees used for turns. Rounding a * 3 gives every
        // patch its own whole number, from 1 to 15.
        m.rock(Math.sin(a) * r, up, Math.cos(a) * r, size * 0.75, P.lightLeaf, Math.round(a * 3), { jagged: 0.2 });
      }
      // Both rings share the globe's frame and centre, lean opposite ways, and have radii well
      // outside its 0.52.
      orbit(m, 0, 0, 0, 0.82, 0.045, 14, 16);
      orbit(m, 0, 0, 0, 0.7, 0.025, -30, 10, P.wonder);
    });
    // The outer turn swings each flag round the building at a distance of 1.38, and the inner one
    // undoes the same angle, so all four flags face the same way. For 70 the net turn is 70 - 70 =
    // 0, which is why the two lists must stay identical.
    NATIONS.forEach((paint, i) =>
      m.at(0, y, 0, { turn: [20, 70, 110, -20][i] }, () =>
        m.at(0, 0, 1.38, { turn: -[20, 70, 110, -20][i] }, () => flag(m, 0, 0, 0, 1.25, paint, 0.85)),
      ),
    );
    person(m, 0.9, y, 1.2, P.violet, 45, { hat: P.gold });
    person(m, 1.18, y, 0.92, P.teal, -135, { hat: P.gold });
  },
];
