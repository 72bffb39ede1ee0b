/** The icons of docks, menus and resources. Each stands for one thing and is read at 24 pixels. */
import { roomy, shield, star } from '../../kit/emblems.js';
import { common, egg, melt } from '../../studio/fields.js';
import { ICON } from '../../studio/stages.js';
import { P, tone } from '../../studio/palette.js';

/**
 * Multiplying an x position, a roll or a scale by -1 and 1 draws a part twice as mirror images.
 * When side scales both the position and the roll, both factors must keep it, or one copy leans
 * the wrong way.
 */
const SIDES = [-1, 1];

/**
 * The house is built up from height zero and then lowered by 1 as a whole. The mast runs from 1.7
 * to 2.32 and is scaled by 0.93, so its tip ends near 1.16 above the centre of the cell.
 */
function base(m) {
  m.at(0, -1, 0, { turn: -14, scale: 0.93 }, () => {
    m.box(0, 0, 0, 1.8, 0.22, 1.6, P.stone, { bevel: 0.07 });
    m.box(0, 0.2, 0, 1.5, 0.85, 1.3, P.cream, { bevel: 0.08 });
    m.hip(0, 1, 0, 2.15, 0.78, 1.95, P.teal, { rows: 3, flat: 0.3 });
    m.box(0, 0.2, 0.65, 0.46, 0.62, 0.12, P.darkWood, { bevel: 0.05 });
    for (const side of SIDES) m.box(side * 0.52, 0.5, 0.65, 0.28, 0.32, 0.1, P.window, { glow: 0.5, bevel: 0.03 });
    m.drum(0, 1.7, 0, 0.05, 0.62, P.darkWood, { sides: 8 });
    // The pennant hangs down from its upper corner at the mast. The point at 0.5 lies between two
    // points at 0.72 and cuts the swallowtail. Its lowest edge is at 2.3 - 0.42 = 1.88, just above
    // the roof, which ends at 1 + 0.78 = 1.78.
    m.at(0.02, 2.3, 0, () =>
      m.plate(
        [
          [0, 0],
          [0.72, -0.14],
          [0.5, -0.24],
          [0.72, -0.4],
          [0, -0.42],
        ],
        0.1,
        P.coral,
        { bevel: 0.03 },
      ),
    );
  });
}

function world(m) {
  m.ball(0, 0, 0, 0.98, '#2fa0d8', { sides: 34, rough: 0.35, shade: 0.3 });
  // A field that is below zero where there is land. The first part is a sphere of radius 1.05, so
  // land stands 0.07 above the sea ball of 0.98. The second part drops below zero where coast
  // exceeds 0.4. At (0, 0, 1) coast is about 0.61 and gives -0.06, which is land. At (0, 1, 0) it
  // is about 0.15 and gives 0.07, which is sea.
  const land = (x, y, z) => {
    const coast = Math.sin(x * 2.9 + 1.1) * Math.sin(y * 2.7 + 0.6) + Math.sin(z * 2.6 + x * 1.5 + 0.4) * 0.75;
    return common(Math.hypot(x, y, z) - 1.05, 0.12 - coast * 0.3, 0.04);
  };
  // The search box reaches 1.15 on each axis and so leaves 0.1 around the land radius of 1.05. A
  // larger radius needs a larger box, or the coasts are cut flat. Land above y 0.72 takes a
  // near-white tint for the polar cap.
  m.body(land, [-1.15, -1.15, -1.15], [1.15, 1.15, 1.15], 0.05, '#66c04a', {
    tint: (x, y) => (y > 0.72 ? '#f6faff' : 1),
  });
  m.at(0, 0, 0, { roll: -18, pitch: 14 }, () => m.ring(0, 0, 0, 1.22, 0.09, P.gold, { sides: 48 }));
}

function heroes(m) {
  m.at(0, -0.05, 0, { turn: 24 }, () => {
    // The helmet is two merged egg shapes with an opening taken out of the front and a flat cut at
    // the neck. The order matters: the opening and the neck are applied to the finished union, so
    // they pass through both eggs.
    const shell = (x, y, z) => {
      const d = melt(egg(x, y, z, 0, 0.08, 0, 0.86, 0.92, 0.9), egg(x, y, z, 0, -0.55, 0.08, 0.76, 0.55, 0.78), 0.2);
      const side = Math.abs(x);
      // Two slits are joined by the smaller of their values. The eye slit is 0.32 high, reaches
      // 0.62 to each side and rises by 0.12 per unit of width. The lower slit is 0.1 wide on each
      // side down to y -0.3 and then flares, to 0.16 at y -0.8. It ends at y -0.05, inside the eye
      // slit, so no bar remains between the two.
      const opening = Math.min(
        Math.max(Math.abs(y + 0.1 - side * 0.12) - 0.16, side - 0.62),
        Math.max(side - 0.1 - 0.12 * Math.max(0, -0.3 - y), y + 0.05),
      );
      // Taking the larger of opening and 0.2 - z limits the slits to the front, where z exceeds
      // 0.2. Without it they would also pierce the back of the helmet. The last term keeps what
      // lies above y -0.98 and gives the neck a level edge.
      return common(common(d, -Math.max(opening, 0.2 - z), 0.04), -0.98 - y, 0.05);
    };
    m.body(shell, [-1.1, -1.2, -1.1], [1.1, 1.2, 1.2], 0.04, '#f2ead8', { metal: 0.25, rough: 0.3, shade: 0.25 });
    // A dark ball sits inside the shell, so the slits show shadow instead of the inner wall. It
    // has to stay smaller than the shell, or it would push through the front.
    m.ball(0, -0.2, 0.05, [0.7, 0.66, 0.7], '#2a2438', { shade: 0 });
    m.ring(0, 0.18, 0.02, 0.92, 0.075, P.gold);
    // The plume is a slab 0.34 thick, kept within an egg and above a sloping plane. The plane lies
    // at y 0.43 for z 1 and at y -0.67 for z -1, so the plume reaches far down at the back. The
    // sine adds sixteen ridges of 0.03 round the edge. Sixteen is a whole number, so the ripple
    // meets itself without a step where atan2 jumps from pi to -pi.
    const crest = (x, y, z) =>
      common(Math.abs(x) - 0.17, common(egg(x, y, z, 0, 0.3, -0.12, 1, 1.05, 1.22), 0.55 * z - 0.12 - y, 0.06), 0.08) +
      0.03 * Math.sin(Math.atan2(y - 0.2, z) * 16);
    m.body(crest, [-0.3, -0.8, -1.5], [0.3, 1.5, 1.3], 0.04, P.coral, { shade: 0.25 });
  });
}

function alliance(m) {
  m.at(0, 0, 0, { turn: 8 }, () => {
    m.plate(shield(1.16), 0.32, P.gold, { bevel: 0.09 });
    // Both halves come from the same outline. For the left one a positive x is pulled to 0, so a
    // corner at x 0.5 lands on the middle line, and the right half does the reverse. The halves
    // therefore share one straight seam and still follow any change to the shield.
    for (const [side, paint] of [
      [-1, P.teal],
      [1, P.coral],
    ])
      m.plate(
        shield(0.94).map(([x, y]) => [side < 0 ? Math.min(0, x) : Math.max(0, x), y]),
        0.46,
        paint,
        { bevel: 0.05 },
      );
    m.at(0, 0.06, 0.28, () => m.plate(star(5, 0.5, 0.23), 0.16, P.white, { bevel: 0.05 }));
  });
}

function season(m) {
  // Ten rays stand 36 degrees apart, long orange ones at even places and short coral ones at odd
  // places. The number has to be even, or two of a kind would meet where the circle closes. Their
  // feet at 0.78 are hidden by the disc of radius 0.84, and the tips reach 1.3 and 1.16.
  for (let i = 0; i < 10; i++)
    m.at(0, 0, -0.05, { roll: i * 36 }, () =>
      m.at(0, 0.78, 0, () =>
        m.plate(
          [
            [-0.25, 0],
            [0.25, 0],
            [0, i % 2 ? 0.38 : 0.52],
          ],
          0.26,
          i % 2 ? P.coral : P.orange,
          { bevel: 0.06 },
        ),
      ),
    );
  m.ball(0, 0, 0, [0.84, 0.84, 0.4], '#ffd04a', { sides: 30, glow: 0.08 });
  m.at(0, 0, 0.38, { roll: 10 }, () => m.plate(star(5, 0.48, 0.22), 0.16, P.white, { bevel: 0.05 }));
}

function gift(m) {
  m.at(0, 0, 0, { turn: -16 }, () => {
    m.box(0, -1.05, 0, 1.5, 1.12, 1.3, P.coral, { bevel: 0.08 });
    m.box(0, 0, 0, 1.74, 0.36, 1.52, '#ea7860', { bevel: 0.08 });
    // The two ribbons are slightly larger than the lid, so they show on it: 1.56 against 1.52 in
    // depth, 1.78 against 1.74 in width, and a top at 0.39 against 0.36. If the lid grows, the
    // ribbons have to grow with it.
    m.box(0, -1.05, 0, 0.38, 1.44, 1.56, P.gold, { bevel: 0.04 });
    m.box(0, -1.05, 0, 1.78, 1.44, 0.36, P.gold, { bevel: 0.04 });
    for (const side of SIDES)
      m.at(side * 0.36, 0.62, 0, { roll: side * 32, scale: [1.35, 1, 1] }, () =>
        m.ring(0, 0, 0, 0.26, 0.11, P.gold, { upright: true }),
      );
    m.ball(0, 0.48, 0, 0.2, P.gold);
  });
}

function science(m) {
  m.at(0, -0.02, 0, { roll: -8 }, () => {
    // Each pair is a radius and a height. The profile begins and ends at radius 0, which closes
    // the bulb at the bottom and at the surface of the liquid.
    const liquid = [
      [0, 0],
      [0.86, 0],
      [0.95, 0.14],
      [0.88, 0.32],
      [0.52, 0.86],
      [0, 0.86],
    ];
    m.lathe(0, -1.05, 0, liquid, '#9a66ee', { sides: 26, smooth: true, glow: 0.22, rough: 0.2, shade: 0.35 });
    // The neck starts at radius 0.5 without a floor, because the liquid covers that end: it is
    // 0.52 wide and ends at -1.05 + 0.86 = -0.19, while the glass begins at -0.2. Moving one of
    // the two lathes alone opens a gap.
    const glass = [
      [0.5, 0],
      [0.28, 0.42],
      [0.27, 0.95],
      [0.4, 1],
      [0.4, 1.14],
      [0, 1.14],
    ];
    m.lathe(0, -0.2, 0, glass, '#dcf0f4', { sides: 22, rough: 0.15 });
    m.drum(0, 0.9, 0, 0.25, 0.3, P.wood, { sides: 14 });
    for (const [x, y, r] of [
      [-0.3, -0.55, 0.13],
      [0.18, -0.72, 0.1],
      [0.06, -0.36, 0.08],
    ])
      m.ball(x, y, 0.68 + y * 0.1, r, '#f2e2ff', { sides: 12, glow: 0.4 });
  });
}

function troops(m) {
  // The swords cross at 43 degrees to either side. The shift of 0.15 in depth, one forward and one
  // back, keeps the blades from running into each other where they cross.
  for (const side of SIDES)
    m.at(0, -0.08, side * 0.15, { roll: side * 43 }, () => {
      const blade = [
        [-0.2, -0.5],
        [0.2, -0.5],
        [0.2, 0.95],
        [0, 1.36],
        [-0.2, 0.95],
      ];
      m.plate(blade, 0.14, { colour: '#eaf1f6', metal: 0.2, rough: 0.3 }, { bevel: 0.06 });
      // The guard spans -0.7 to -0.48 and hides both the square foot of the blade at -0.5 and the
      // upper end of the grip at -0.68.
      m.box(0, -0.7, 0, 0.84, 0.22, 0.28, P.gold, { bevel: 0.07 });
      m.drum(0, -1.14, 0, 0.11, 0.46, side < 0 ? P.teal : P.coral, { sides: 12 });
      m.ball(0, -1.2, 0, 0.17, P.gold);
    });
}

function buildings(m) {
  m.at(0, 0, 0, { roll: -34, turn: 12 }, () => {
    m.drum(0, -1.3, 0, 0.15, 2, P.wood, { sides: 14 });
    // The head covers 0.38 to 1.18 and the handle ends at -1.3 + 2 = 0.7, well inside it. The gold
    // band is 0.88 in height and depth against 0.8 for the head, so it stands out by 0.04 on those
    // faces.
    m.box(0, 0.38, 0, 1.72, 0.8, 0.8, '#93a3b6', { bevel: 0.13, metal: 0.2, rough: 0.35 });
    m.box(0, 0.34, 0, 0.46, 0.88, 0.88, P.gold, { bevel: 0.06 });
    m.drum(0, -1.38, 0, 0.2, 0.42, P.coral, { sides: 14 });
  });
}

function journal(m) {
  m.at(0, 0, 0, { turn: -30, roll: 5 }, () => {
    m.box(0, -1, 0, 1.5, 2, 0.42, '#fbf2dc', { bevel: 0.04 });
    // The covers are 0.14 thick at 0.25 from the middle, so they begin at 0.18 and bite into the
    // pages, which end at 0.21. They also overhang the pages by 0.07 at the top and the bottom, as
    // a hard cover does.
    for (const z of [-0.25, 0.25]) m.box(-0.03, -1.07, z, 1.64, 2.14, 0.14, P.teal, { bevel: 0.05 });
    m.box(-0.8, -1.07, 0, 0.16, 2.14, 0.6, tone(P.teal, 0.75), { bevel: 0.06 });
    for (const y of [-1.08, 0.78]) m.box(0.62, y, 0.25, 0.36, 0.3, 0.2, P.gold, { bevel: 0.05 });
    m.at(0.02, 0.05, 0.36, () => m.plate(star(5, 0.46, 0.21), 0.12, P.gold, { bevel: 0.04 }));
    m.box(0.3, -1.36, 0.04, 0.24, 0.46, 0.08, P.coral, { bevel: 0.02 });
  });
}

/** A flag on a conquered peak. */
function conquest(m) {
  // A peak is two cones on a common floor at -1. The rock ends at 0.62 of h with 0.42 of its
  // radius, and the snow starts there with 0.46, so its edge overhangs the rock. The whole stands
  // 1.02 times h high. For the main peak, h 1.62 puts the summit at about 0.65.
  const peak = (x, z, r, h, paint) => {
    m.lathe(
      x,
      -1,
      z,
      [
        [r, 0],
        [r * 0.42, h * 0.62],
      ],
      paint,
      { sides: 7, shade: 0.3 },
    );
    m.lathe(
      x,
      -1 + h * 0.62,
      z,
      [
        [r * 0.46, 0],
        [0, h * 0.4],
      ],
      '#fbfcff',
      { sides: 7, shade: 0.15 },
    );
  };
  peak(-0.22, 0, 1.02, 1.62, '#7f90ac');
  peak(0.7, 0.3, 0.66, 0.98, '#66789a');
  peak(-0.85, 0.42, 0.5, 0.7, '#8fa0ba');
  // The pole starts at 0.45, inside the summit of the main peak, and ends at 1.4, where the flag
  // is fastened. A change to the height or the x of that peak has to move the pole and the flag
  // too.
  m.drum(-0.22, 0.45, 0, 0.06, 0.95, P.darkWood, { sides: 8 });
  m.at(-0.2, 1.4, 0, () =>
    m.plate(
      [
        [0, 0],
        [0.95, -0.26],
        [0, -0.54],
      ],
      0.12,
      P.coral,
      { bevel: 0.04 },
    ),
  );
}

function rank(m) {
  // The profile climbs the outer wall, crosses the rim at 1.36 and comes back down inside to
  // radius 0 at height 0.6. That return makes the cup hollow instead of a solid block.
  const bowl = [
    [0.12, 0],
    [0.54, 0.24],
    [0.76, 0.72],
    [0.8, 1.2],
    [0.88, 1.24],
    [0.88, 1.36],
    [0.66, 1.36],
    [0.5, 0.8],
    [0, 0.6],
  ];
  m.lathe(0, -0.25, 0, bowl, P.gold, { sides: 30 });
  m.drum(0, -0.76, 0, 0.24, 0.55, P.gold, { top: 0.13, sides: 14 });
  m.box(0, -1.1, 0, 1.1, 0.38, 0.84, '#6a4560', { bevel: 0.08 });
  for (const side of SIDES)
    m.at(side * 0.86, 0.52, 0, { roll: side * -12 }, () => m.ring(0, 0, 0, 0.34, 0.1, P.gold, { upright: true }));
  m.at(0, 0.45, 0.76, { pitch: -14 }, () => m.plate(star(5, 0.36, 0.17), 0.14, P.white, { bevel: 0.04 }));
}

function food(m) {
  // The field uses the distance from the middle for x, so one lobe at 0.22 serves both sides and
  // the apple is symmetrical by construction. The narrower egg below draws the base in. The
  // negated egg at the top reaches down to y 0.55 and leaves the dimple from which the stalk
  // grows.
  const apple = (x, y, z) => {
    const side = Math.abs(x);
    const d = melt(
      egg(side, y, z, 0.22, -0.02, 0, 0.78, 0.78, 0.84),
      egg(side, y, z, 0.16, -0.5, 0, 0.55, 0.5, 0.6),
      0.3,
    );
    return common(d, -egg(x, y, z, 0, 0.95, 0, 0.34, 0.4, 0.34), 0.3);
  };
  m.at(0, -0.1, 0, () => {
    m.body(apple, [-1.2, -1.2, -1.1], [1.2, 1, 1.1], 0.045, '#e2402c', {
      rough: 0.28,
      shade: 0.3,
    });
    m.beam([0, 0.5, 0], [0.13, 1.12, 0], 0.09, P.darkWood, { end: 0.12 });
    m.at(0.18, 0.86, 0.05, { roll: -62 }, () => m.ball(0, 0.42, 0, [0.24, 0.48, 0.09], '#6cc03a', { sides: 16 }));
    m.ball(-0.5, 0.3, 0.68, [0.13, 0.2, 0.06], '#ffd0c0', { glow: 0.3, sides: 10 });
  });
}

function metal(m) {
  // A bar is a trapezium drawn out to 1.25, with a strip on top that ends at 0.54 + 0.06 = 0.6.
  // The upper bar of the pile is placed at exactly that height, so it rests on the strips of the
  // two below.
  const bar = (x, y, z, paint, turn) =>
    m.at(x, y, z, { turn }, () => {
      m.plate(
        [
          [-0.54, 0],
          [0.54, 0],
          [0.38, 0.56],
          [-0.38, 0.56],
        ],
        1.25,
        { colour: paint, metal: 0.25, rough: 0.3 },
        { bevel: 0.07 },
      );
      m.box(0, 0.54, 0, 0.4, 0.06, 0.7, tone(paint, 1.25), { bevel: 0.02 });
    });
  m.at(0, -0.82, 0, { turn: -6 }, () => {
    bar(-0.58, 0, 0, '#9db0c8', 0);
    bar(0.58, 0, 0, '#8a9db8', 0);
    bar(0, 0.6, 0, '#c4d4e4', 0);
  });
}

function cores(m) {
  // The crystals share a floor at -0.95. Those beside the middle lean with a roll opposite in sign
  // to their x, which spreads the tips outwards. The rock is placed over the feet, so the slanted
  // lower ends don't show.
  const grow = (x, z, lean, r, h, paint) =>
    m.at(x, -0.95, z, { roll: lean }, () => m.crystal(0, 0, 0, r, h, paint, { glow: 0.2, sides: 6 }));
  grow(0, 0, 0, 0.5, 2.2, '#3fd4e0');
  grow(0.5, 0.2, -24, 0.36, 1.4, '#62e6e2');
  grow(-0.5, 0.2, 24, 0.34, 1.25, '#2fb4d8');
  m.rock(0, -1, 0.15, [0.95, 0.28, 0.7], '#5a4a72', 3);
}

function mail(m) {
  m.at(0, 0, 0, { turn: -8, roll: 4 }, () => {
    m.box(0, -0.76, 0, 2.2, 1.52, 0.26, '#fdf4de', { bevel: 0.07 });
    m.at(0, 0, 0.13, () =>
      m.plate(
        [
          [-1.06, 0.72],
          [1.06, 0.72],
          [0, -0.2],
        ],
        0.16,
        '#ecd6a4',
        { bevel: 0.05 },
      ),
    );
    // The seal is pitched by 90 degrees so that its round face looks forward. It sits at y -0.1
    // with radius 0.34 and covers the tip of the flap at -0.2. Its front lies at 0.2 + 0.16 =
    // 0.36, and the small star at 0.38 just breaks through it.
    m.at(0, -0.1, 0.2, { pitch: 90 }, () => m.drum(0, 0, 0, 0.34, 0.16, P.coral, { sides: 20, bevel: 0.05 }));
    m.at(0, -0.1, 0.38, () => m.plate(star(5, 0.18, 0.08), 0.05, '#f4a08c', { bevel: 0.01 }));
  });
}

/**
 * The list holds sixteen drawings for a grid of four by four. Their order decides the place of
 * each icon, so a new one can't be slipped in between without moving those that follow.
 */
export const sheets = {
  'ui-icons': {
    columns: 4,
    rows: 4,
    cell: 128,
    stage: ICON,
    cells: [
      base,
      world,
      heroes,
      alliance,
      season,
      gift,
      science,
      troops,
      roomy(buildings),
      roomy(journal),
      roomy(conquest),
      rank,
      food,
      metal,
      cores,
      mail,
    ],
  },
};
