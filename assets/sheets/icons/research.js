/** The studies of the laboratory: four trees, a row each; the second sheet ends each row with the emblem of its tree. */
import { common, limb, melt } from '../../studio/fields.js';
import { roomy } from '../../kit/emblems.js';
import { cross, DROP, scaled, SHIELD, star, WING } from '../../kit/signs.js';
import { basket, cog } from '../../kit/things.js';
import { lorry } from '../../kit/vehicles.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

const SIDES = [-1, 1];
/**
 * The shared metal paint for heads, tools and blades, so that a change here reaches tools in all
 * four trees.
 */
const METAL = { colour: '#aebccb', metal: 0.25, rough: 0.3 };
const PAPER = '#fdf4de';

/**
 * The leaf is placed by its root. Its centre lies at 0.42 of the size and its half length is 0.46,
 * so the root sits just below the origin and the roll swings the leaf about it. A positive roll
 * leans it left, a negative one right. The thickness of 0.12 doesn't grow with the size.
 */
const leaf = (m, x, y, roll, size, paint = P.lightLeaf) =>
  m.at(x, y, 0, { roll }, () => m.ball(0, 0.42 * size, 0, [0.24 * size, 0.46 * size, 0.12], paint, { sides: 16 }));

/* --- The city --------------------------------------------------------------------------------------------------------- */

function agronomy(m) {
  // The plant is drawn by sprout and only lowered here by 0.12, because its upper leaf rises
  // further above the centre than the pot reaches below it.
  m.at(0, -0.12, 0, () => sprout(m));
}

function sprout(m) {
  m.lathe(
    0,
    -1.1,
    0,
    [
      [0.42, 0],
      [0.66, 0.72],
      [0.74, 0.76],
      [0.74, 0.98],
      [0, 0.98],
    ],
    '#c9704a',
    { sides: 20 },
  );
  // The soil lies at -0.12, where the pot ends: -1.1 + 0.98. At 0.6 it is narrower than the rim of
  // 0.74, so a border of clay stays visible.
  m.ball(0, -0.12, 0, [0.6, 0.13, 0.6], P.soil);
  m.beam([0, -0.1, 0], [0, 0.62, 0], 0.08, P.leaf);
  leaf(m, 0.02, 0.25, -52, 1.3);
  leaf(m, -0.02, 0.35, 50, 1.3, P.leaf);
  leaf(m, 0, 0.42, -4, 1.2, P.limeLeaf);
}

function industry(m) {
  m.at(0, -0.72, 0, { turn: -18 }, () => {
    // The anvil is stacked from below, and its metal parts overlap by 0.02 to 0.04 to leave no
    // seam: the foot ends at 0.22 and the waist starts at 0.2, the waist ends at 0.6 and the top
    // starts at 0.56. The glowing bar lies on the upper face at 0.98.
    m.box(0, -0.36, 0, 1.1, 0.36, 0.86, P.darkWood, { bevel: 0.06 });
    m.box(0, 0, 0, 0.9, 0.22, 0.66, P.iron, { bevel: 0.06 });
    m.box(0, 0.2, 0, 0.5, 0.4, 0.48, P.iron, { bevel: 0.06 });
    m.box(0.05, 0.56, 0, 1.35, 0.42, 0.7, P.steel, { bevel: 0.08 });
    m.beam([-0.6, 0.78, 0], [-1.25, 0.86, 0], 0.22, P.steel, { end: 0.05, sides: 12 });
    m.box(0.12, 0.97, 0, 0.74, 0.2, 0.26, P.molten, { bevel: 0.05 });
  });
  // The hammer has a frame of its own, so its roll of -38 degrees doesn't depend on the turn of
  // the anvil.
  m.at(0.5, 0.62, 0.2, { roll: -38 }, () => {
    m.drum(0, -0.2, 0, 0.08, 1, P.wood, { sides: 10 });
    m.box(0, -0.42, 0, 0.62, 0.34, 0.34, METAL, { bevel: 0.07 });
  });
}

function prefab(m) {
  m.at(0, -0.95, 0, { turn: -28 }, () => {
    m.box(0, 0, 0, 1.75, 0.95, 0.5, P.cream, { bevel: 0.05 });
    m.box(0, -0.06, 0, 1.86, 0.14, 0.6, P.orange, { bevel: 0.04 });
    m.box(0, 0.9, 0, 1.86, 0.14, 0.6, P.orange, { bevel: 0.04 });
    for (const x of [-0.45, 0.45]) m.box(x, 0.26, 0.24, 0.46, 0.44, 0.08, P.coolWindow, { bevel: 0.03 });
    // The two cables run from the upper rail to one point at 1.62 above the middle. The gold ball
    // covers that joint. The ring over it spans 290 degrees and leaves 70 open, which makes it
    // read as a hook.
    for (const x of SIDES) m.beam([x * 0.78, 1, 0], [0, 1.62, 0], 0.05, P.dark);
    m.ball(0, 1.66, 0, 0.16, P.gold);
    m.at(0, 1.98, 0, () => m.ring(0, 0, 0, 0.22, 0.08, METAL, { upright: true, arc: 290 }));
  });
}

function planning(m) {
  m.at(0, -0.1, 0, { pitch: 14, roll: 5 }, () => {
    m.box(0, -0.75, 0, 1.9, 1.5, 0.1, '#3f7fc4', { bevel: 0.03 });
    for (const side of SIDES)
      m.beam([side * 0.98, -0.82, 0.06], [side * 0.98, 0.82, 0.06], 0.16, '#6aa4e0', { sides: 14 });
    // A stroke of the drawing has a fixed depth and no bevel, so it looks like ink on the sheet.
    // Its y is the lower edge: the walls start at -0.5, on the floor line, and end at 0.12.
    const line = (x, y, w, h) => m.box(x, y, 0.06, w, h, 0.05, '#eaf4ff', { bevel: 0 });
    line(0, -0.5, 1.1, 0.07);
    line(-0.52, -0.5, 0.07, 0.62);
    line(0.52, -0.5, 0.07, 0.62);
    // The two roof strokes are 0.82 long and turn about their middles, for which they start half
    // their thickness lower, at -0.035. At 38 degrees a stroke reaches 0.32 to each side of x 0.3,
    // so both meet at the ridge near y 0.55 and overhang the walls at 0.52.
    for (const side of SIDES)
      m.at(side * 0.3, 0.3, 0.06, { roll: side * -38 }, () =>
        m.box(0, -0.035, 0, 0.82, 0.07, 0.05, '#eaf4ff', { bevel: 0 }),
      );
    line(0, -0.5, 0.24, 0.34);
  });
  m.at(0.62, -0.55, 0.3, { roll: 32 }, () => {
    m.drum(0, -0.2, 0, 0.1, 1.1, P.gold, { sides: 6 });
    // The cone is rolled by 180 degrees to point down. It shares the radius of 0.1 and the six
    // sides of the shaft, so the edges of the pencil run on into its tip.
    m.at(0, -0.2, 0, { roll: 180 }, () => m.cone(0, 0, 0, 0.1, 0.28, P.plank, { sides: 6 }));
    m.drum(0, 0.9, 0, 0.11, 0.18, P.coral, { sides: 6 });
  });
}

function irrigation(m) {
  m.plate(scaled(DROP, 1.08), 0.42, '#3fa8e8', { bevel: 0.16, rough: 0.2, glow: 0.08 });
  // The flattened bright ball is a painted highlight. It doesn't depend on the light of the stage
  // and stays in the same place on the drop.
  m.ball(-0.28, -0.42, 0.24, [0.12, 0.26, 0.06], '#d6f2ff', { glow: 0.4 });
  m.at(0, -0.78, 0.3, () => {
    leaf(m, 0.02, 0, -34, 0.95, P.lightLeaf);
    leaf(m, -0.02, 0, 34, 0.95, P.limeLeaf);
  });
}

function recycling(m) {
  // Three arrows of 120 degrees make the cycle. The arc takes 72 of them, and the other 48 leave
  // room for the head and a gap. The list of greens is written twice, for arc and head, and both
  // must stay alike, or an arrow gets a head of another colour.
  for (let i = 0; i < 3; i++)
    m.at(0, -0.05, 0, { roll: i * 120 }, () => {
      m.at(0, 0, 0, { roll: 28 }, () =>
        m.ring(0, 0, 0, 0.78, 0.2, ['#4fae52', '#3f9a5a', '#74c050'][i], { upright: true, arc: 72, sides: 18 }),
      );
      // The head sits on the circle of the arc, at radius 0.78 and 0.42 radians, about 24 degrees,
      // just before the arc begins at 28. The roll of 198 degrees points it along the circle,
      // clockwise, away from its own arc.
      m.at(Math.cos(0.42) * 0.78, Math.sin(0.42) * 0.78, 0, { roll: 198 }, () =>
        m.cone(0, -0.08, 0, 0.42, 0.56, ['#4fae52', '#3f9a5a', '#74c050'][i], { sides: 4 }),
      );
    });
}

function abundance(m) {
  // The basket is drawn small and enlarged 3.1 times. The fruit stays outside that scale, so its
  // positions and radii are in the measures of the cell.
  m.at(0, -0.95, 0, { scale: 3.1 }, () => basket(m, 0, 0, 0, P.coral, 0.58, -18));
  for (const [x, y, z, r, paint] of [
    [-0.42, 0.42, 0.4, 0.3, '#ffb62e'],
    [0.4, 0.4, 0.35, 0.3, P.lightLeaf],
    [0, 0.62, 0, 0.34, P.coral],
  ])
    m.ball(x, y, z, r, paint, { rough: 0.35 });
  leaf(m, 0.04, 0.88, -30, 0.7);
}

function cityTree(m) {
  // The row lists x, height, wall and roof. The middle tower has x 0, which counts as false and
  // brings it forward to 0.12, while its neighbours stand back at -0.1. With any other x it would
  // fall in line with them.
  for (const [x, h, paint, roof] of [
    [-0.62, 1, P.cream, P.coral],
    [0.64, 1.15, P.cream, P.orange],
    [0, 1.55, P.ivory, P.teal],
  ])
    m.at(x, -1.05, x ? -0.1 : 0.12, () => {
      m.box(0, 0, 0, 0.66, h, 0.62, paint, { bevel: 0.05 });
      m.hip(0, h, 0, 0.92, 0.52, 0.86, roof, { flat: 0.05, rows: 3 });
      // A new row of windows starts only while at least 0.25 of wall remains above its lower edge,
      // enough for a window of 0.24. Heights of 1 and 1.15 get two rows, at 0.3 and 0.72, and a
      // height of 1.55 gets a third at 1.14.
      for (let y = 0.3; y < h - 0.25; y += 0.42)
        for (const side of SIDES) m.box(side * 0.15, y, 0.3, 0.17, 0.24, 0.06, P.window, { bevel: 0.02 });
    });
}

/* --- Heroes ----------------------------------------------------------------------------------------------------------- */

function engineering(m) {
  m.at(0, -0.35, 0, { turn: -22, pitch: 8 }, () => {
    m.dome(0, 0, 0, 0.95, 0.95, '#ffb62e', { rough: 0.3, sides: 28 });
    // The brim is wider than the dome, 1.1 against 0.95, and pushed forward by 0.08, so it juts
    // out more over the face than at the back.
    m.drum(0, -0.1, 0.08, 1.1, 0.14, '#f0a01e', { sides: 28 });
    m.box(0, 0.28, -0.02, 0.3, 0.72, 1.6, '#ffd058', { bevel: 0.1 });
    m.at(0, 0.45, 0.85, { pitch: -24 }, () => cog(m, 0, 0, 0.05, 0.3, METAL, { teeth: 8, thick: 0.16 }));
  });
}

function tactics(m) {
  // The head of the chess piece grows from limbs that merge one after another: neck, muzzle, ears.
  // The muzzle points to negative x. The last step limits the whole to 0.3 on either side, which
  // gives the flat cheeks of a carved piece, so it has to follow the merging.
  const knight = (x, y, z) => {
    let d = limb(x, y, z, [0.12, -0.62, 0], [0.2, 0.25, 0], 0.42, 0.34);
    d = melt(d, limb(x, y, z, [0.16, 0.42, 0], [-0.42, 0.22, 0], 0.36, 0.2), 0.14);
    // One limb makes both ears. The sign of z moves its ends to the side on which the point lies,
    // 0.1 at the root and 0.14 at the tip, so the ears spread apart towards the top.
    d = melt(d, limb(x, y, z, [0.2, 0.6, 0.1 * Math.sign(z)], [0.22, 0.98, 0.14 * Math.sign(z)], 0.13, 0.03), 0.06);
    return common(d, Math.abs(z) - 0.3, 0.08);
  };
  m.at(0, 0, 0, { turn: -20 }, () => {
    m.body(knight, [-0.9, -1.1, -0.5], [0.8, 1.2, 0.5], 0.04, P.ivory, { shade: 0.25, rough: 0.4 });
    // Five balls form the mane down the back of the neck, from y 0.62 to -0.34 in steps of 0.24.
    // The sine shifts them by up to 0.05, so that the row isn't a straight line.
    for (let i = 0; i < 5; i++) m.ball(0.52 + 0.05 * Math.sin(i), 0.62 - i * 0.24, 0, [0.13, 0.15, 0.14], P.coral);
    for (const side of SIDES) m.ball(-0.06, 0.5, side * 0.28, 0.075, P.dark, { sides: 10 });
    m.drum(0.08, -1.15, 0, 0.74, 0.26, P.coral, { sides: 22 });
    m.drum(0.08, -0.92, 0, 0.55, 0.14, P.gold, { sides: 22 });
  });
}

function archives(m) {
  // The index picks a shift and a turn for each book, so the three lists need as many entries as
  // there are colours. The uneven turns make the pile look stacked by hand.
  for (const [i, paint] of [P.coral, P.teal, P.violet].entries())
    m.at([0, 0.06, -0.05][i], -1 + i * 0.5, 0, { turn: [-16, -30, -8][i] }, () => {
      // The pages reach from 0.06 to 0.38 and so dip into both covers, which end at 0.11 and begin
      // at 0.34. They are also smaller than the covers, which leaves a border round the paper.
      m.box(0.04, 0.06, 0, 1.55, 0.32, 1.05, PAPER, { bevel: 0.03 });
      for (const y of [0, 0.34]) m.box(0, y, 0, 1.72, 0.11, 1.2, paint, { bevel: 0.04 });
      m.box(-0.82, 0, 0, 0.12, 0.45, 1.2, tone(paint, 0.8), { bevel: 0.04 });
      m.box(0.3, 0.02, 0.52, 0.16, 0.42, 0.16, P.gold, { bevel: 0.03 });
    });
  m.at(0.1, 0.82, 0.1, { roll: 90, turn: 20 }, () => {
    m.drum(0, -0.62, 0, 0.2, 1.24, PAPER, { sides: 16 });
    m.drum(0, -0.12, 0, 0.22, 0.24, P.coral, { sides: 16 });
  });
}

function scholars(m) {
  m.at(0, -0.1, 0, { turn: -24, pitch: 16 }, () => {
    m.drum(0, -0.62, 0, 0.66, 0.62, P.navy, { top: 0.6, sides: 24 });
    // The board is turned by 45 degrees on its own, so a corner points to the front while the rest
    // of the cap keeps its direction.
    m.at(0, 0, 0, { turn: 45 }, () => m.box(0, 0, 0, 1.55, 0.14, 1.55, tone(P.navy, 1.3), { bevel: 0.04 }));
    m.ball(0, 0.16, 0, 0.11, P.gold);
    // The cord is two beams that share the point (0.85, 0.15, 0.5), which lies beyond the edge of
    // the board. From there it can fall free. The tassel ends at -0.82 + 0.4 = -0.42 and covers
    // the lower end of the cord at -0.5.
    m.beam([0, 0.15, 0], [0.85, 0.15, 0.5], 0.045, P.gold);
    m.beam([0.85, 0.15, 0.5], [0.86, -0.5, 0.52], 0.045, P.gold);
    m.cone(0.86, -0.82, 0.52, 0.14, 0.4, P.gold, { sides: 8 });
  });
}

function artisan(m) {
  // The cog stands behind at -0.15 and the hammer in front at 0.3. The handle ends at 0.5, inside
  // the head, which covers 0.38 to 0.86.
  cog(m, 0.1, 0.1, -0.15, 1, P.copper, { teeth: 10, thick: 0.26, turn: -12 });
  m.at(-0.1, -0.1, 0.3, { roll: 42 }, () => {
    m.drum(0, -1.2, 0, 0.11, 1.7, P.wood, { sides: 12 });
    m.box(0, 0.38, 0, 1.05, 0.48, 0.5, METAL, { bevel: 0.09 });
    m.box(0.4, 0.35, 0, 0.2, 0.54, 0.56, P.gold, { bevel: 0.04 });
  });
}

function mentors(m) {
  // The same figure is drawn twice from one floor at -1.1, and the scale makes teacher and pupil.
  // Hair that ends at 1.64 comes to about 0.79 for the large one and 0.24 for the small one. The
  // factor on x brings the left figure forward and sets the right one back.
  for (const [x, size, coat, hair] of [
    [-0.38, 1.15, P.teal, '#d9d4c8'],
    [0.55, 0.82, P.coral, '#7a4a2c'],
  ])
    m.at(x, -1.1, x * -0.3, { scale: size }, () => {
      m.lathe(
        0,
        0,
        0,
        [
          [0.52, 0],
          [0.54, 0.35],
          [0.4, 0.82],
          [0.16, 0.98],
          [0, 1],
        ],
        coat,
        { sides: 20, smooth: true },
      );
      m.ball(0, 1.26, 0, 0.36, P.skin[x > 0 ? 3 : 0]);
      m.dome(0, 1.3, -0.03, 0.39, 0.34, hair, { sides: 18 });
    });
  m.at(0.2, 0.92, 0.5, () => m.plate(star(5, 0.34, 0.15), 0.12, P.gold, { bevel: 0.04 }));
}

function resonance(m) {
  // The crystal runs from -0.9 to 0.9, so its middle is also the centre of both rings. They tilt
  // in opposite directions, and the test r < 1 gives the inner one the gold.
  m.crystal(0, -0.9, 0, 0.42, 1.8, P.wonder, { glow: 0.3 });
  for (const [r, tilt] of [
    [0.75, 14],
    [1.08, -10],
  ])
    m.at(0, 0, 0, { roll: tilt, pitch: 12 }, () =>
      m.ring(0, 0, 0, r, 0.075, r < 1 ? P.gold : '#c79af6', { sides: 40 }),
    );
}

function heroesTree(m) {
  m.plate(star(5, 1.2, 0.56), 0.36, P.gold, { bevel: 0.12 });
  // The bust stands in front of the star: its parts lie at depths of 0.22 to 0.26, beyond the
  // plate. The helmet has a radius of 0.37 against 0.34 for the head, so it closes over it without
  // skin showing through.
  m.ball(0, 0.12, 0.26, 0.34, P.skin[0]);
  m.dome(0, 0.17, 0.24, 0.37, 0.3, P.coral, { sides: 18 });
  m.lathe(
    0,
    -0.55,
    0.22,
    [
      [0.36, 0],
      [0.34, 0.22],
      [0.15, 0.4],
      [0, 0.42],
    ],
    P.teal,
    { sides: 18, smooth: true },
  );
}

/* --- Troops ----------------------------------------------------------------------------------------------------------- */

function medicine(m) {
  m.lathe(
    0,
    -1.15,
    0,
    [
      [0.62, 0],
      [0.72, 0.1],
      [0.72, 1.1],
      [0.34, 1.42],
      [0.34, 1.62],
      [0, 1.62],
    ],
    { colour: '#8fdcc0', rough: 0.15 },
    { sides: 24 },
  );
  m.drum(0, 0.45, 0, 0.42, 0.4, P.ivory, { sides: 20 });
  // The label is a drum with a radius of 0.745 round a bottle of 0.72, so it stands out by 0.025.
  // It covers -0.9 to -0.18, within the straight part of the wall, and its middle is -0.54, the
  // height of the cross.
  m.drum(0, -0.9, 0, 0.745, 0.72, PAPER, { sides: 24, bevel: 0.01 });
  m.at(0, -0.54, 0.74, () => cross(m, 0.56, P.coral, 0.14));
}

function command(m) {
  m.at(0, 0.05, 0, { roll: 16, turn: -32 }, () => {
    // The horn widens from 0.24 to 0.66 along x. The pale rim overlaps its end, and the dark disc
    // reaches 0.93, just past the rim at 0.9. Without those 0.03 the rim would cover the dark
    // mouth.
    m.beam([-0.85, 0, 0], [0.75, 0, 0], 0.24, P.coral, { end: 0.66, sides: 22 });
    m.beam([0.72, 0, 0], [0.9, 0, 0], 0.76, P.ivory, { end: 0.78, sides: 22 });
    m.beam([0.89, 0, 0], [0.93, 0, 0], 0.62, '#5a2c28', { sides: 22, bevel: 0.01 });
    m.ball(-0.9, 0, 0, 0.25, P.ivory);
    m.box(-0.42, -0.75, 0, 0.22, 0.6, 0.22, P.dark, { bevel: 0.06 });
  });
  for (const [x, y, roll] of [
    [0.92, 0.82, -38],
    [1.15, 0.2, -82],
  ])
    m.at(x, y, 0.5, { roll }, () => m.box(0, 0, 0, 0.11, 0.34, 0.11, P.gold, { bevel: 0.04 }));
}

/** Where soldiers live, their arms over the door: it also stands for what war teaches. */
function quarters(m) {
  m.at(0, -0.94, 0, { turn: -16, scale: 0.84 }, () => {
    m.box(0, 0, 0, 1.9, 0.95, 1.3, P.cream, { bevel: 0.06 });
    m.box(0, 0, 0, 1.98, 0.2, 1.38, P.stone, { bevel: 0.05 });
    m.gable(0, 0.93, 0, 2.3, 0.95, 1.62, P.coral, { rows: 4 });
    m.box(0, 0, 0.66, 0.46, 0.6, 0.1, P.darkWood, { bevel: 0.04 });
    for (const x of [-0.66, 0.66]) m.box(x, 0.34, 0.66, 0.3, 0.34, 0.08, P.window, { bevel: 0.03 });
    // The arms hang before the gable in layers. The swords lie 0.04 behind, then comes the gold
    // shield. The teal one is equally thick but smaller and 0.06 further forward, so the gold is
    // left as a border.
    m.at(0, 1.16, 0.98, () => {
      for (const side of SIDES)
        m.at(0, 0, -0.04, { roll: side * 48 }, () => {
          // The sword is drawn with its point up, and the roll of 48 degrees to either side
          // crosses the pair. Blade, guard and grip overlap between -0.5 and -0.38, so no gap
          // shows at the hilt.
          m.box(0, -0.42, 0, 0.15, 1.24, 0.1, P.silver, { bevel: 0.04 });
          m.box(0, -0.5, 0.01, 0.42, 0.12, 0.14, P.gold, { bevel: 0.03 });
          m.box(0, -0.78, 0, 0.12, 0.3, 0.1, P.darkWood, { bevel: 0.03 });
        });
      m.plate(scaled(SHIELD, 0.5), 0.2, P.gold, { bevel: 0.05 });
      m.at(0, 0, 0.06, () => m.plate(scaled(SHIELD, 0.38), 0.2, P.teal, { bevel: 0.04 }));
    });
  });
}

function reserves(m) {
  // One helmet with its band and badge, placed by its lower edge. The badge is tilted back by 28
  // degrees to follow the curve of the dome. A size left out counts as 1, and only the helmet on
  // top of the pile is a little larger.
  const helmet = (x, y, z, paint, size = 1) =>
    m.at(x, y, z, { scale: size, turn: -18, pitch: 6 }, () => {
      m.dome(0, 0, 0, 0.6, 0.56, paint, { sides: 22, rough: 0.45 });
      m.ring(0, 0.02, 0, 0.62, 0.085, tone(paint, 0.75));
      m.at(0, 0.28, 0.52, { pitch: -28 }, () => m.plate(star(5, 0.17, 0.075), 0.08, P.gold, { bevel: 0.02 }));
    });
  helmet(-0.6, -0.95, 0, '#7a9a4c');
  helmet(0.6, -0.95, 0, '#8aa85a');
  helmet(0, -0.95, 0.75, '#9ab86a');
  helmet(0, -0.2, 0.2, '#7a9a4c', 1.05);
}

function wards(m) {
  m.at(0, -0.7, 0, { turn: -28 }, () => {
    // The boards at both ends start at -0.35. The one at the head, where x is negative, is 1.3
    // high and the one at the foot 0.95, so the pillow at x -0.68 lies at the higher end.
    for (const x of SIDES) m.box(x * 1, -0.35, 0, 0.12, x < 0 ? 1.3 : 0.95, 1, METAL, { bevel: 0.05 });
    m.box(0, 0, 0, 1.95, 0.24, 0.96, P.white, { bevel: 0.08 });
    m.box(0.28, 0.16, 0, 1.35, 0.22, 1, P.mint, { bevel: 0.08 });
    m.box(-0.68, 0.22, 0, 0.46, 0.2, 0.72, P.white, { bevel: 0.08 });
  });
  m.at(0.1, 0.72, 0.1, () => {
    // The disc of the sign is pitched by 90 degrees to face forward and ends at -0.04 + 0.12 =
    // 0.08. The cross is set at 0.1, in front of that face.
    m.at(0, 0, -0.04, { pitch: 90 }, () => m.drum(0, 0, 0, 0.48, 0.12, P.white, { sides: 24 }));
    m.at(0, 0, 0.1, () => cross(m, 0.6, P.coral, 0.12));
  });
}

function cadets(m) {
  m.at(0, -0.15, 0, { turn: -22, pitch: 10 }, () => {
    m.drum(0, -0.42, 0, 0.74, 0.44, P.navy, { top: 0.78, sides: 26 });
    m.lathe(
      0,
      0,
      0,
      [
        [0.78, 0],
        [1.02, 0.2],
        [1, 0.36],
        [0, 0.42],
      ],
      tone(P.navy, 1.35),
      { sides: 26 },
    );
    m.ring(0, -0.1, 0, 0.79, 0.085, P.gold);
    // The visor is a whole disc of radius 0.66, pushed forward and tilted down by 24 degrees. Its
    // rear half disappears inside the cap, and only the front crescent shows.
    m.at(0, -0.4, 0.5, { pitch: 24 }, () => m.drum(0, 0, 0.1, 0.66, 0.1, P.dark, { sides: 22 }));
    m.at(0, 0.16, 0.98, { pitch: -14 }, () => m.plate(star(5, 0.28, 0.13), 0.12, P.gold, { bevel: 0.04 }));
  });
}

function bastions(m) {
  m.drum(0, -1.15, 0, 0.86, 1.5, P.stone, { top: 0.7, sides: 12 });
  // Twelve stones are scattered over four rows, 0.34 apart. The wall narrows by 0.16 over a height
  // of 1.5, about 0.036 per row, and the 0.035 in the depth follows that slope. The turn of 61
  // degrees per stone keeps those of one row apart, and the three shades repeat out of step with
  // the four rows.
  for (let i = 0; i < 12; i++)
    m.at(0, -0.95 + (i % 4) * 0.34, 0, { turn: i * 61 }, () =>
      m.box(0, 0, 0.76 - (i % 4) * 0.035, 0.3, 0.15, 0.08, tone(P.stone, 0.8 + (i % 3) * 0.16), { bevel: 0.03 }),
    );
  m.drum(0, 0.3, 0, 0.76, 0.3, tone(P.stone, 1.08), { top: 0.94, sides: 12 });
  // Eight battlements start at 0.58, just below the top of the crown at 0.3 + 0.3 = 0.6, so they
  // grow out of it without a gap.
  m.around(0, 0.58, 0, 8, () => m.box(0, 0, 0.8, 0.36, 0.36, 0.24, tone(P.stone, 1.12), { bevel: 0.05 }));
  m.at(0, -0.35, 0.72, { pitch: -6 }, () => m.plate(scaled(SHIELD, 0.46), 0.14, P.coral, { bevel: 0.05 }));
  m.box(0, -1.12, 0.78, 0.44, 0.42, 0.16, P.darkWood, { bevel: 0.05 });
}

function troopsTree(m) {
  m.plate(scaled(SHIELD, 1.15), 0.3, P.coral, { bevel: 0.1 });
  m.plate(scaled(SHIELD, 0.94), 0.4, tone(P.coral, 1.25), { bevel: 0.05 });
  // The blades lie at depths 0.26 and 0.34, so one passes in front of the other where they cross,
  // and both stay before the shield.
  for (const side of SIDES)
    m.at(0, 0, 0.3 + side * 0.04, { roll: side * 42 }, () => {
      m.plate(
        [
          [-0.13, -0.4],
          [0.13, -0.4],
          [0.13, 0.75],
          [0, 1.05],
          [-0.13, 0.75],
        ],
        0.1,
        METAL,
        { bevel: 0.04 },
      );
      m.box(0, -0.55, 0, 0.56, 0.17, 0.16, P.gold, { bevel: 0.05 });
      m.drum(0, -0.92, 0, 0.08, 0.4, P.darkWood, { sides: 10 });
    });
}

/* --- Operations ------------------------------------------------------------------------------------------------------- */

const truck = (m) => m.at(0, -0.82, 0, { turn: 42, scale: 0.8 }, () => lorry(m));

function prospecting(m) {
  m.rock(0.15, -0.65, 0, [0.95, 0.55, 0.75], '#8f8790', 3, { jagged: 0.25 });
  // The last figure passed for a nugget comes from its radius: 0.26 gives 10, 0.22 gives 9 and 0.2
  // gives 8. Each nugget so gets its own number, and a change of radius may change that too.
  for (const [x, y, z, r] of [
    [-0.3, -0.42, 0.58, 0.26],
    [0.3, -0.62, 0.68, 0.22],
    [0.62, -0.28, 0.4, 0.2],
  ])
    m.rock(x, y, z, r, P.gold, Math.round(r * 40), { lumps: 0 });
  m.at(-0.1, 0.2, 0.3, { roll: -40 }, () => {
    m.drum(0, -0.85, 0, 0.09, 1.75, P.wood, { sides: 12 });
    // An arm of the pick is two beams, which gives it a bend. The second starts at 0.48, just
    // inside the end of the first at 0.5, with the same thickness of 0.13, and then runs out to a
    // point. The coral block covers the spot where both arms meet the handle.
    for (const side of SIDES) {
      m.beam([0, 0.82, 0], [side * 0.5, 0.74, 0], 0.15, METAL, { end: 0.13 });
      m.beam([side * 0.48, 0.75, 0], [side * 0.92, 0.46, 0], 0.13, METAL, { end: 0.02 });
    }
    m.box(0, 0.68, 0, 0.28, 0.28, 0.28, P.coral, { bevel: 0.05 });
  });
}

function outposts(m) {
  // The four legs lean inwards, from 0.62 at the ground to 0.42 under the platform. The braces on
  // the front change sides on the way up, so they cross.
  for (const x of SIDES)
    for (const z of SIDES) m.beam([x * 0.62, -1.15, z * 0.55], [x * 0.42, 0.1, z * 0.4], 0.09, P.wood);
  for (const side of SIDES) m.beam([side * 0.58, -0.95, 0.52], [-side * 0.45, 0, 0.42], 0.05, P.darkWood);
  m.box(0, 0.05, 0, 1.2, 0.42, 1.05, P.plank, { bevel: 0.05 });
  // The posts rise to 0.79, a little into the roof that starts at 0.75. Higher walls or a raised
  // roof need longer posts.
  for (const x of SIDES) for (const z of SIDES) m.box(x * 0.46, 0.45, z * 0.4, 0.1, 0.34, 0.1, P.wood, { bevel: 0.02 });
  m.hip(0, 0.75, 0, 1.55, 0.5, 1.4, P.teal, { flat: 0.05, rows: 3 });
}

function salvagers(m) {
  m.at(0, 0.28, 0, { turn: -14 }, () => {
    // Half a ring makes the bow of the magnet. Its tube of 0.25 has the same radius as the
    // straight legs below, so the two meet without a step. The metal ends are 0.01 wider and
    // overlap the legs, which hides the joint.
    m.ring(0, 0, 0, 0.62, 0.25, P.coral, { upright: true, arc: 180, sides: 26 });
    for (const side of SIDES) {
      m.drum(side * 0.62, -0.38, 0, 0.25, 0.4, P.coral, { sides: 16 });
      m.drum(side * 0.62, -0.68, 0, 0.26, 0.34, METAL, { sides: 16 });
    }
  });
  cog(m, -0.55, -0.72, 0.1, 0.34, P.copper, { teeth: 8, thick: 0.16 });
  cog(m, 0.5, -0.8, 0.15, 0.3, METAL, { teeth: 8, thick: 0.16, roll: 20 });
  m.at(0, -1.08, 0.1, { roll: 70 }, () => m.drum(0, -0.3, 0, 0.1, 0.6, P.steel, { sides: 6 }));
}

function routing(m) {
  m.drum(0, -1.2, 0, 0.11, 2.35, P.wood, { sides: 10 });
  m.ball(0, 1.18, 0, 0.14, P.gold);
  // The side is used as a scale for x: -1 flips the board to point left, and the outline is
  // written only once. The boards sit at depth 0.14, in front of the pole.
  for (const [y, side, paint] of [
    [0.68, 1, P.teal],
    [0.1, -1, P.coral],
    [-0.46, 1, P.gold],
  ])
    m.at(0, y, 0.14, { scale: [side, 1, 1] }, () =>
      m.plate(
        [
          [-0.42, -0.2],
          [0.72, -0.2],
          [1.05, 0.03],
          [0.72, 0.26],
          [-0.42, 0.26],
        ],
        0.14,
        paint,
        { bevel: 0.05 },
      ),
    );
  m.rock(0, -1.12, 0.1, [0.5, 0.2, 0.4], P.stone, 3);
}

function assay(m) {
  m.crystal(-0.15, -0.6, -0.1, 0.36, 1.2, P.wonder, { glow: 0.2 });
  m.at(-0.12, 0.12, 0.35, () => {
    m.ring(0, 0, 0, 0.8, 0.12, P.gold, { upright: true, sides: 36 });
    m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, -0.02, 0, 0.74, 0.04, P.glass, { sides: 32, opacity: 0.3, bevel: 0 }));
    // The handle starts at (0.56, -0.56), about 0.79 from the centre, which is on the ring of
    // radius 0.8. The roll of 45 degrees sends it straight away from the lens. If the ring changes
    // in size, this point has to move with it.
    m.at(0.56, -0.56, 0, { roll: 45 }, () => {
      m.drum(0, -0.85, 0, 0.14, 0.85, P.wood, { sides: 12 });
      m.drum(0, -0.12, 0, 0.17, 0.18, P.gold, { sides: 12 });
    });
  });
}

function express(m) {
  // The boot is a leg and a foot merged into one, then cut level at y -0.95 and 0.78. Both cuts
  // are hidden: the sole spans -1.08 to -0.91 and the cuff 0.62 to 0.88.
  const boot = (x, y, z) => {
    let d = limb(x, y, z, [-0.18, 0.75, 0], [-0.2, -0.45, 0], 0.4, 0.38);
    d = melt(d, limb(x, y, z, [-0.15, -0.55, 0], [0.68, -0.66, 0], 0.4, 0.3), 0.2);
    return common(common(d, -0.95 - y, 0.06), y - 0.78, 0.05);
  };
  m.at(0, 0, 0, { turn: -14 }, () => {
    m.body(boot, [-0.8, -1.1, -0.6], [1.2, 1, 0.6], 0.045, '#a4643c', { shade: 0.25 });
    m.box(0.22, -1.08, 0, 1.55, 0.17, 0.74, P.darkWood, { bevel: 0.06 });
    m.drum(-0.18, 0.62, 0, 0.47, 0.26, P.cream, { sides: 20 });
    m.ring(-0.18, 0.12, 0, 0.43, 0.07, P.gold);
    // The negative x scale turns the wing round, so that it sweeps back from the ankle, against
    // the direction of the toe.
    m.at(-0.42, -0.05, 0.42, { scale: [-0.78, 0.78, 1], roll: 8 }, () => m.plate(WING, 0.14, P.white, { bevel: 0.05 }));
  });
}

function operationsTree(m) {
  // Only the case is pitched. The marks and the needle are drawn upright in front of it, at depths
  // 0.24 and 0.3, so they need no second turn to lie on the dial.
  m.at(0, 0, 0, { pitch: 80 }, () => {
    m.drum(0, -0.16, 0, 1.16, 0.32, P.teal, { sides: 34, bevel: 0.09 });
    m.drum(0, 0.14, 0, 0.94, 0.06, PAPER, { sides: 34, bevel: 0.01 });
  });
  for (let i = 0; i < 4; i++)
    m.at(0, 0.04, 0.24, { roll: i * 90 }, () => m.box(0, 0.66, 0, 0.09, 0.2, 0.05, P.dark, { bevel: 0.01 }));
  m.at(0, 0.04, 0.3, { roll: -32 }, () => {
    m.plate(
      [
        [-0.2, 0],
        [0, 0.82],
        [0.2, 0],
      ],
      0.12,
      P.coral,
      { bevel: 0.04 },
    );
    m.plate(
      [
        [-0.2, 0],
        [0, -0.82],
        [0.2, 0],
      ],
      0.12,
      P.navy,
      { bevel: 0.04 },
    );
    m.ball(0, 0, 0.08, 0.12, P.gold);
  });
}

/**
 * Both sheets share this layout, so they can't drift apart in size or light. A list has to fill
 * sixteen places.
 */
const sheet = (cells) => ({ columns: 4, rows: 4, cell: 128, stage: ICON, cells });

/**
 * A row of four belongs to one tree, in the same order on both sheets: city, heroes, troops,
 * operations. A tree thus has seven studies, four here and three on the second sheet, before its
 * emblem. A drawing moved to another row would appear under the wrong tree.
 */
export const sheets = {
  research: sheet([
    agronomy,
    industry,
    prefab,
    planning,
    engineering,
    tactics,
    archives,
    scholars,
    medicine,
    command,
    quarters,
    roomy(reserves),
    truck,
    prospecting,
    outposts,
    salvagers,
  ]),
  'research-advanced': sheet([
    irrigation,
    recycling,
    abundance,
    cityTree,
    artisan,
    mentors,
    resonance,
    heroesTree,
    wards,
    cadets,
    bastions,
    troopsTree,
    routing,
    assay,
    roomy(express),
    operationsTree,
  ]),
};
