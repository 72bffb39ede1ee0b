/** The thirty heirlooms of the heroes, in the order of their bonds. */
import { BOLT, cutStone, FLAME, scaled, sickle, star, WING } from '../../kit/signs.js';
import { cog } from '../../kit/things.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Mirror factors: an x or a roll multiplied by the side gives the left and the right copy from one
 * set of numbers.
 */
const SIDES = [-1, 1];
/**
 * The glow is set per use, from 0.06 on a leaf facet to 0.8 on the glint of the eye.
 */
const lit = (colour, glow = 0.2) => ({ colour, glow, rough: 0.25 });
const JADE = { colour: '#3fc07c', rough: 0.25 };
const BRONZE = { colour: '#c8823e', metal: 0.4, rough: 0.35 };
const INK = { colour: '#2c3358', rough: 0.35 };
const VIOLET = lit('#9a5cf0', 0.2);

/** A round disc facing us, its front at z. */
const disc = (m, r, depth, paint, z = 0, look = {}) =>
  m.at(0, 0, z, { pitch: 90 }, () => m.drum(0, -depth, 0, r, depth, paint, { sides: 40, bevel: 0.05, ...look }));

/** The same thing `count` times round the middle, upright at the top. */
const rays = (m, count, draw, first = 0) => {
  // The frame turns by 360 / count degrees a step, and `first` shifts the whole set. With an odd
  // count the first and last pieces are neighbours and both even, so looks chosen by `i % 2`
  // repeat there.
  for (let i = 0; i < count; i++) m.at(0, 0, 0, { roll: first + (i * 360) / count }, () => draw(i));
};

/**
 * Draws a bent tube as a chain of tapering beams, with a ball at each joint so that no notch opens
 * at the bends. The first point gets no ball, so the spout and the coil's arcs begin inside a body
 * that hides their start. Fewer than two points draw nothing.
 */
const curve = (m, points, r, paint, end = r) => {
  for (let i = 1; i < points.length; i++) {
    // Thickness at point k, going evenly from `r` to `end`. The spout has three points from 0.2 to
    // 0.11 and so gets 0.2, 0.155 and 0.11.
    const at = (k) => r + ((end - r) * k) / (points.length - 1);
    m.beam(points[i - 1], points[i], at(i - 1), paint, { end: at(i), sides: 12 });
    m.ball(...points[i], at(i), paint, { sides: 12 });
  }
};

/**
 * Runs clockwise from the tip. Points n and 8 - n mirror each other, so change them in pairs. The
 * raven borrows this outline for its wing feathers.
 */
const LEAF = [
  [0, 1.15],
  [0.4, 0.62],
  [0.56, 0.1],
  [0.42, -0.4],
  [0, -0.8],
  [-0.42, -0.4],
  [-0.56, 0.1],
  [-0.4, 0.62],
];

/* --- First line, sparks, watchkeepers, caravaneers, giant breakers ------------------------------------------------------ */

/** The sun over the edge of the world, on a brooch. */
function dawn(m) {
  // Puts the origin in the middle of the sun, so that the rays can fan out by roll alone.
  m.at(0, -0.42, 0, () => {
    // Seven rays from -81 to 81 degrees. In JavaScript -3 % 2 is -1, which still counts as true,
    // so the short orange rays fall alike on both sides.
    for (let i = -3; i <= 3; i++)
      m.at(0, 0, -0.06, { roll: i * 27 }, () =>
        m.plate(
          [
            [-0.17, 0.7],
            [0.17, 0.7],
            [0, i % 2 ? 1.2 : 1.46],
          ],
          0.16,
          i % 2 ? '#ff8a3a' : P.gold,
          { bevel: 0.04 },
        ),
      );
    disc(m, 0.74, 0.26, lit('#ffc93e', 0.25), 0.14);
    // A box stands on its y, so this one reaches from -0.78 to 0.08 and hides the lower half of
    // the sun, whose rim ends at -0.74.
    m.box(0, -0.78, 0.1, 2.3, 0.86, 0.5, P.teal, { bevel: 0.16 });
    m.box(0, -0.06, 0.12, 2.38, 0.17, 0.56, P.gold, { bevel: 0.06 });
    for (const x of [-0.7, 0, 0.7])
      m.at(x, -0.42, 0.38, () => cutStone(m, star(4, 0.24, 0.12), 0.1, P.white, '#bfe8ea'));
  });
}

/**
 * Stacked from the foot upwards, then lowered as a whole by 1.15. Each drum starts 0.02 below the
 * top of the one beneath, for example at 0.28 on a base 0.3 high, so no gap shows. After changing
 * a height, move what stands on it too.
 */
function jadeTower(m) {
  m.at(0, -1.15, 0, () => {
    m.drum(0, 0, 0, 0.86, 0.3, P.gold, { sides: 28 });
    m.drum(0, 0.28, 0, 0.74, 0.22, tone(JADE, 0.8), { top: 0.6, sides: 28 });
    m.drum(0, 0.48, 0, 0.56, 1, JADE, { top: 0.46, sides: 28 });
    m.ring(0, 0.56, 0, 0.56, 0.07, P.gold);
    m.drum(0, 1.46, 0, 0.5, 0.24, tone(JADE, 1.1), { top: 0.76, sides: 28 });
    m.drum(0, 1.68, 0, 0.76, 0.14, tone(JADE, 1.1), { sides: 28 });
    m.around(0, 1.78, 0, 6, () => m.box(0, 0, 0.58, 0.42, 0.42, 0.3, JADE, { bevel: 0.07 }), 14);
    // Its centre lies 0.49 from the axis, where the tapering wall is about 0.51 wide, so the
    // window is half sunk and half proud.
    m.box(0.16, 0.8, 0.46, 0.24, 0.42, 0.14, P.window, { bevel: 0.06 });
  });
}

function skyEye(m) {
  // Walks once round an ellipse but flattens the height near the corners, which pinches them into
  // an almond. At 30 degrees the height is 0.39 of `h` instead of 0.5.
  const lid = (w, h) =>
    Array.from({ length: 24 }, (_, i) => {
      const a = (i / 24) * Math.PI * 2;
      // The absolute value is needed: a negative sine raised to 0.35 would be NaN and spoil the
      // lower lid.
      return [Math.cos(a) * w, Math.sin(a) * h * Math.abs(Math.sin(a)) ** 0.35];
    });
  m.plate(lid(1.26, 0.86), 0.3, P.gold, { bevel: 0.09 });
  m.at(0, 0, 0.08, () => m.plate(lid(1.02, 0.64), 0.3, '#fbfdff', { bevel: 0.06 }));
  // The three discs shrink while their fronts step forward, 0.36, 0.4 and 0.44, so each leaves a
  // rim of the one behind it.
  disc(m, 0.55, 0.2, lit('#2f9ff0', 0.15), 0.36);
  disc(m, 0.38, 0.2, lit('#7fdcff', 0.25), 0.4);
  disc(m, 0.2, 0.2, '#1c2548', 0.44);
  m.ball(-0.2, 0.2, 0.44, [0.11, 0.11, 0.04], lit('#ffffff', 0.8), { sides: 12 });
  // A negative roll leans to the right, so the lash at 0.62 tilts 26 degrees outwards and its twin
  // mirrors it. The middle one has x = 0, which picks the greater height.
  for (const x of [-0.62, 0, 0.62])
    m.at(x, x ? 0.78 : 0.96, -0.02, { roll: -x * 42 }, () => m.cone(0, 0, 0, 0.13, 0.36, P.gold, { sides: 6 }));
  m.at(0, -0.94, 0, { roll: 180 }, () => m.crystal(0, 0, 0.05, 0.17, 0.42, '#7fdcff', { glow: 0.2 }));
}

function lightningShard(m) {
  m.at(0.02, 0, 0, { roll: -8 }, () => {
    m.plate(scaled(BOLT, 1.3), 0.34, lit('#ffc62e', 0.2), { bevel: 0.12 });
    m.at(0, 0, 0.12, () => m.plate(scaled(BOLT, 0.84), 0.24, lit('#fff4b4', 0.35), { bevel: 0.08 }));
  });
  for (const [x, y, s] of [
    [-0.86, 0.56, 0.3],
    [0.86, -0.42, 0.34],
    [0.72, 0.86, 0.2],
  ])
    m.at(x, y, 0, () => m.plate(star(4, s, s * 0.34), 0.12, lit('#7fe0ff', 0.4), { bevel: 0.03 }));
}

function azureCoil(m) {
  m.at(0, -1.12, 0, () => {
    m.drum(0, 0, 0, 0.82, 0.32, INK, { sides: 8 });
    m.drum(0, 0.28, 0, 0.6, 0.12, P.gold, { sides: 24 });
    m.drum(0, 0.36, 0, 0.3, 1.2, P.ivory, { sides: 18 });
    // The rings climb by 0.22 and are 0.2 thick, which leaves a thin line between them, while
    // their radius shrinks from 0.47 to 0.35.
    for (let i = 0; i < 5; i++) m.ring(0, 0.52 + i * 0.22, 0, 0.47 - i * 0.03, 0.1, lit('#2f8cf2', 0.08));
    // The ball reaches down to 1.46, below the column's top at 1.56, and so swallows its end.
    m.ball(0, 1.84, 0, 0.38, lit('#62dcff', 0.35), { sides: 24 });
    m.ring(0, 1.62, 0, 0.34, 0.07, P.gold);
    for (const side of SIDES)
      curve(
        m,
        [
          [side * 0.36, 1.9, 0],
          [side * 0.62, 2.12, 0],
          [side * 0.76, 1.86, 0],
          [side * 1.06, 2.04, 0],
        ],
        0.06,
        lit('#d2f8ff', 0.6),
        0.03,
      );
  });
}

function blazingWheel(m) {
  // The shared roll of -24 tilts the flames one way, as if the wheel were turning. Their roots at
  // 0.92 lie within the tyre, which covers 0.5 to 0.98.
  rays(m, 9, (i) =>
    m.at(0, 0.92, -0.08, { roll: -24 }, () =>
      m.plate(scaled(FLAME, i % 2 ? 0.4 : 0.48), 0.16, lit(i % 2 ? '#ff8a2a' : '#f04a2a', 0.2), { bevel: 0.05 }),
    ),
  );
  m.ring(0, 0, 0, 0.74, 0.24, '#343846', { upright: true, sides: 40 });
  disc(m, 0.58, 0.16, P.silver, 0.06);
  rays(m, 5, () => m.box(0, 0.12, 0.1, 0.2, 0.42, 0.12, P.coral, { bevel: 0.05 }));
  disc(m, 0.2, 0.16, P.gold, 0.24);
}

function raven(m) {
  const plume = { colour: '#2a3866', rough: 0.3 };
  m.at(0.02, -0.02, 0, { turn: 8 }, () => {
    m.at(-0.12, -0.14, 0, { roll: 34 }, () => m.ball(0, 0, 0, [0.52, 0.84, 0.5], plume, { sides: 24 }));
    m.ball(0.34, 0.62, 0.06, 0.42, plume, { sides: 24 });
    // A cone points up at first; -102 degrees lays it to the right with its tip 12 degrees below
    // level.
    m.at(0.62, 0.6, 0.08, { roll: -102 }, () => m.cone(0, 0, 0, 0.23, 0.78, '#8f9ab4', { sides: 10 }));
    m.ball(0.48, 0.74, 0.4, 0.1, lit('#a8f0ff', 0.6), { sides: 12 });
    /* Wing and tail reach down behind. */
    for (const [i, roll] of [150, 138, 126].entries())
      m.at(0.02 - i * 0.06, 0.22 - i * 0.06, 0.44 + i * 0.06, { roll }, () =>
        m.at(0, 0.62, 0, () =>
          m.plate(scaled(LEAF, 0.78 - i * 0.13), 0.12, tone(plume, 1.3 + i * 0.5), { bevel: 0.05 }),
        ),
      );
    // Boxes grow upwards from their pivot, so rolls past 90 degrees swing the three tail feathers
    // down to the left.
    for (const roll of [128, 140, 152])
      m.at(-0.42, -0.5, -0.1, { roll }, () => m.box(0, 0, 0, 0.24, 0.72, 0.12, plume, { bevel: 0.05 }));
    for (let i = 0; i < 3; i++)
      m.at(0.12 + i * 0.13, 0.94 + i * 0.03, 0.02, { roll: 46 - i * 16 }, () =>
        m.cone(0, 0, 0, 0.1, 0.32, plume, { sides: 5 }),
      );
    for (const x of [-0.06, 0.24]) m.beam([x, -0.7, 0.1], [x + 0.04, -1.04, 0.14], 0.07, '#8f9ab4');
  });
  // The perch stays outside the raven's group, so turning the bird leaves it in place. The legs
  // end at about -1.06, inside the bar; move both together.
  m.beam([-0.9, -1.1, 0.1], [1, -1.04, 0.1], 0.13, P.silver, { sides: 12 });
  for (const x of [-0.92, 1.02]) m.ball(x, x < 0 ? -1.1 : -1.04, 0.1, 0.17, P.gold);
}

function bronzeLion(m) {
  // The tufts reach out to 1.18, and their inner halves vanish behind the face, which is drawn
  // further forward.
  rays(m, 13, (i) =>
    m.at(0, 0.74, -0.1, () => m.ball(0, 0, 0, [0.26, 0.44, 0.22], tone(BRONZE, i % 2 ? 0.74 : 0.9), { sides: 12 })),
  );
  m.ball(0, 0.02, 0.1, [0.74, 0.72, 0.42], tone(BRONZE, 1.35), { sides: 26 });
  for (const side of SIDES) {
    m.ball(side * 0.54, 0.62, 0.16, [0.2, 0.2, 0.12], tone(BRONZE, 1.35), { sides: 14 });
    m.ball(side * 0.2, -0.3, 0.5, [0.25, 0.2, 0.18], '#f4d4a0', { sides: 16 });
    m.ball(side * 0.28, 0.16, 0.48, [0.1, 0.12, 0.06], '#3a2420', { sides: 12 });
    // The mirrored roll lowers the inner ends of the brows, which makes the look stern.
    m.at(side * 0.28, 0.32, 0.5, { roll: side * 14 }, () =>
      m.box(0, 0, 0, 0.3, 0.1, 0.1, tone(BRONZE, 0.7), { bevel: 0.03 }),
    );
  }
  m.ball(0, -0.12, 0.62, [0.17, 0.12, 0.1], '#4a2a24', { sides: 12 });
  // The top of the ring, at -0.35, lies within the muzzle, so it seems to hang from the mouth.
  m.ring(0, -0.62, 0.46, 0.27, 0.08, P.gold, { upright: true });
}

function snowDiadem(m) {
  m.at(0, -0.72, 0, { pitch: 8 }, () => {
    m.ring(0, 0, 0, 1.06, 0.13, P.silver, { sides: 44 });
    // Two nested frames are needed: the outer one turns, and the inner one then steps 1.06
    // outwards along the turned axis, onto the silver ring. One frame with both would put the
    // seven crystals in the same spot.
    for (let i = -3; i <= 3; i++)
      m.at(0, 0.06, 0, { turn: i * 26 }, () =>
        m.at(0, 0, 1.06, { pitch: 8 }, () => {
          // The height falls by 0.3 a step from the middle: 1.78, 1.48, 1.18, 0.88.
          m.crystal(0, 0, 0, 0.23, 1.78 - Math.abs(i) * 0.3, i % 2 ? '#7fcdf6' : '#dcf6ff', { glow: 0.14 });
          m.ball(0, 0, 0.14, 0.09, '#ffffff', { sides: 10 });
        }),
      );
  });
}

function tea(m) {
  const china = { colour: '#fdf6ea', rough: 0.2 };
  m.at(-0.04, -0.3, 0, () => {
    m.ball(0, -0.06, 0, [0.82, 0.66, 0.82], china, { sides: 32 });
    m.ring(0, -0.06, 0, 0.82, 0.07, '#3f7fd0');
    m.drum(0, 0.5, 0, 0.46, 0.12, '#3f7fd0', { sides: 24 });
    m.dome(0, 0.6, 0, 0.42, 0.2, china);
    m.ball(0, 0.86, 0, 0.12, P.gold);
    curve(
      m,
      [
        [0.66, -0.2, 0.1],
        [1, 0.04, 0.1],
        [1.2, 0.46, 0.1],
      ],
      0.2,
      china,
      0.11,
    );
    // The centre of the handle lies close to the pot's side, so about half of the ring disappears
    // into the china.
    m.at(-0.86, 0, 0, () => m.ring(0, 0, 0, 0.36, 0.1, '#3f7fd0', { upright: true }));
    m.drum(0, -0.8, 0, 0.52, 0.16, '#3f7fd0', { sides: 24 });
    for (let i = 0; i < 5; i++)
      m.at(0.1, -0.12, 0.8, { roll: i * 72 }, () => m.ball(0, 0.17, 0, [0.1, 0.14, 0.05], P.coral, { sides: 10 }));
    m.ball(0.1, -0.12, 0.86, 0.09, P.gold, { sides: 10 });
  });
  // The steam is drawn outside the pot's group, so its heights are absolute: it starts at 0.78,
  // just above the knob, which ends at 0.68.
  for (const x of [-0.26, 0.16])
    curve(
      m,
      [
        [x, 0.78, 0],
        [x + 0.12, 0.96, 0],
        [x - 0.04, 1.12, 0],
        [x + 0.08, 1.3, 0],
      ],
      0.07,
      '#eaf6ff',
      0.03,
    );
}

/** A sea snail's house, turned up step by step. */
function tideShell(m) {
  // The shell is a pile of flattened balls that shrink as they climb and circle a little round the
  // axis. Fifteen of them make about 1.4 turns.
  m.at(-0.1, -0.15, 0, { roll: 38 }, () => {
    for (let i = 0; i < 15; i++) {
      const t = i / 14;
      const a = i * 0.62;
      // The 0.05 keeps the last ball from shrinking to nothing. Halfway, at t = 0.5, the radius is
      // about 0.43 and the height about 0.38.
      const r = 0.78 * (1 - t) ** 1.05 + 0.05;
      m.ball(
        Math.cos(a) * r * 0.22,
        -0.62 + 1.9 * t ** 0.92,
        Math.sin(a) * r * 0.22,
        [r, r * 0.56, r],
        i % 2 ? '#38b8c4' : '#9eeade',
        {
          sides: 22,
        },
      );
    }
    // The mouth is two balls, the smaller one further forward, so the pale one is left as a lip.
    m.at(0.34, -0.72, 0.44, { roll: 18 }, () => {
      m.ball(0, 0, 0, [0.42, 0.6, 0.26], '#fff0dc', { sides: 20 });
      m.ball(0.02, 0, 0.14, [0.26, 0.44, 0.2], '#ff9a86', { sides: 18 });
    });
  });
}

function masterGear(m) {
  cog(m, 0, 0, 0, 1.24, P.gold, { teeth: 10, thick: 0.34 });
  disc(m, 0.74, 0.14, '#7a4a34', 0.24);
  m.ring(0, 0, 0.22, 0.72, 0.07, tone(P.gold, 1.15), { upright: true });
  // With inner and outer radius so close, 0.45 and 0.52, the star becomes a nearly round stone
  // with twelve corners.
  m.at(0, 0, 0.24, () => cutStone(m, star(6, 0.52, 0.45), 0.26, lit('#ff7a5a'), lit('#d23a34')));
}

/** An open book from which the stars rise. */
function atlas(m) {
  // The pitch tips the top of the book towards us; seen level, the pages would be a mere edge.
  m.at(0, -0.62, 0, { pitch: 24 }, () => {
    // Each half hinges at the spine, x = 0, and the mirrored roll lifts its outer edge by 14
    // degrees.
    for (const side of SIDES)
      m.at(0, 0, 0, { roll: side * 14 }, () => {
        m.box(side * 0.62, -0.14, 0, 1.24, 0.14, 1.26, INK, { bevel: 0.04 });
        m.box(side * 0.58, -0.02, 0, 1.12, 0.2, 1.12, '#fdf3dc', { bevel: 0.05 });
        // The lines of writing lie at 0.18, exactly the top of the page block (-0.02 + 0.2). They
        // must follow if the pages get thicker.
        for (let i = 0; i < 3; i++)
          m.box(side * 0.6, 0.18, 0.32 - i * 0.3, 0.8, 0.02, 0.07, '#9fb0d8', { bevel: 0, shade: 0 });
      });
  });
  m.ball(0, 0.46, 0.05, 0.46, lit('#3f78e0', 0.1), { sides: 28 });
  m.ball(0.14, 0.58, 0.16, [0.3, 0.24, 0.36], '#6fd08a', { sides: 14 });
  m.at(0, 0.46, 0, { pitch: 20, roll: -24 }, () => m.ring(0, 0, 0, 0.72, 0.06, P.gold, { sides: 44 }));
  for (const [x, y, s] of [
    [-0.86, 0.92, 0.22],
    [0.9, 0.86, 0.18],
  ])
    m.at(x, y, 0, () => m.plate(star(5, s, s * 0.45), 0.1, P.gold, { bevel: 0.02 }));
}

function giantFist(m) {
  const stone = '#a89cb0';
  m.at(0, 0.1, 0, { turn: -12 }, () => {
    m.box(0, -0.5, -0.05, 1.5, 0.96, 0.9, stone, { bevel: 0.2 });
    // Four fingers 0.38 apart and 0.36 wide leave a groove of 0.02. The upper box is the knuckle,
    // the lower one in front is the finger folded in.
    for (let i = 0; i < 4; i++) {
      m.box(-0.57 + i * 0.38, 0.2, 0.02, 0.36, 0.74, 0.94, tone(stone, 1.06 + 0.05 * (i % 2)), { bevel: 0.13 });
      m.box(-0.57 + i * 0.38, -0.18, 0.42, 0.35, 0.56, 0.3, tone(stone, 0.92), { bevel: 0.12 });
    }
    m.at(-0.2, -0.3, 0.62, { roll: 12 }, () => m.box(0, 0, 0, 1.02, 0.36, 0.32, tone(stone, 1.16), { bevel: 0.13 }));
    m.box(0, -1.22, -0.05, 1.16, 0.76, 0.76, tone(stone, 0.84), { bevel: 0.1 });
    m.box(0, -0.86, -0.05, 1.3, 0.28, 0.9, P.gold, { bevel: 0.07 });
    m.at(0, -0.72, 0.44, () => cutStone(m, star(4, 0.22, 0.16), 0.14, P.wonder));
  });
}

/** A coal that never cools, in a pair of iron claws. */
function ember(m) {
  m.rock(0, -0.1, 0, [0.88, 0.82, 0.8], '#4a3a44', 5, { lumps: 1, jagged: 0.2 });
  // Each crack is a thin glowing ball. Its z falls with the distance from the middle, to follow
  // the curve of the coal: 0.52 for the one at (0.02, -0.34), 0.45 at (-0.42, -0.38).
  for (const [x, y, roll, s] of [
    [-0.34, 0.14, 30, 0.36],
    [0.3, 0.2, -24, 0.42],
    [0.02, -0.34, 80, 0.4],
    [-0.42, -0.38, -20, 0.24],
    [0.5, -0.3, 30, 0.24],
  ])
    m.at(x, y, 0.62 - 0.3 * Math.hypot(x, y), { roll }, () =>
      m.ball(0, 0, 0, [0.1, s, 0.14], lit('#ff7a1a', 0.45), { sides: 12 }),
    );
  // The middle flame has x = 0, and that zero also selects the yellow paint below.
  for (const [x, y, s] of [
    [-0.36, 0.78, 0.3],
    [0.34, 0.84, 0.34],
    [0, 0.98, 0.42],
  ])
    m.at(x, y - 0.06, 0, () => m.plate(scaled(FLAME, s), 0.16, lit(x ? '#f0522a' : '#ffb02e', 0.3), { bevel: 0.05 }));
  for (const side of SIDES)
    curve(
      m,
      [
        [side * 0.2, -1.16, 0.1],
        [side * 0.8, -1.02, 0.1],
        [side * 1.08, -0.52, 0.1],
        [side * 0.98, 0.02, 0.16],
      ],
      0.15,
      P.iron,
      0.07,
    );
}

/* --- Northern wings, new dawn, fractured light, trailblazers, iron crown -------------------------------------------------- */

function silverWing(m) {
  m.at(-0.72, -0.42, 0, { roll: -4 }, () => {
    // The layers get smaller and paler towards the front, so the larger ones behind show as rows
    // of feathers.
    for (const [size, paint, z] of [
      [1.62, '#a8b8d4', 0],
      [1.3, '#d4deee', 0.1],
      [0.92, '#ffffff', 0.2],
    ])
      m.at(0, 0.04, z, () =>
        m.plate(scaled(WING, size), 0.16, { colour: paint, rough: 0.3, metal: 0.08 }, { bevel: 0.05 }),
      );
    m.at(0.1, 0, 0.36, () => {
      disc(m, 0.3, 0.16, P.gold, 0.02);
      m.ball(0, 0, 0.06, [0.18, 0.18, 0.1], lit('#54c8f8'));
    });
  });
}

function starCompass(m) {
  disc(m, 1, 0.3, INK, 0.05);
  m.ring(0, 0, 0.02, 1, 0.12, P.gold, { upright: true, sides: 44 });
  // Turned by 45 degrees, so that its points appear between those of the large star.
  m.at(0, 0, 0.08, { roll: 45 }, () => cutStone(m, star(4, 0.72, 0.16), 0.1, '#8fb4f4', '#5f86d8'));
  m.plate(star(4, 1.26, 0.3), 0.26, BRONZE, { bevel: 0.05 });
  m.at(0, 0, 0.14, () => cutStone(m, star(4, 1.16, 0.25), 0.22, '#fff6d8', P.gold));
  m.ball(0, 0, 0.36, 0.12, P.coral, { sides: 14 });
}

/**
 * Starts at the lower tip and runs clockwise; point 6 is the notch. Points n and 12 - n are mirror
 * pairs.
 */
const HEART = [
  [0, -1],
  [-0.6, -0.42],
  [-0.96, 0.1],
  [-0.94, 0.5],
  [-0.68, 0.8],
  [-0.3, 0.8],
  [0, 0.5],
  [0.3, 0.8],
  [0.68, 0.8],
  [0.94, 0.5],
  [0.96, 0.1],
  [0.6, -0.42],
];

function stormHeart(m) {
  m.plate(scaled(HEART, 1.16), 0.36, { colour: '#4a62b8', rough: 0.3 }, { bevel: 0.13 });
  m.at(0, 0, 0.1, () => m.plate(scaled(HEART, 0.86), 0.32, lit('#7f9cf0', 0.08), { bevel: 0.1 }));
  m.at(0.04, -0.06, 0.34, { roll: -6 }, () => m.plate(scaled(BOLT, 0.72), 0.18, lit('#ffe04a', 0.35), { bevel: 0.05 }));
  for (const [x, y, r] of [
    [-0.86, 0.74, 0.3],
    [-0.5, 0.92, 0.34],
    [-0.14, 0.8, 0.24],
  ])
    m.ball(x, y, 0.22, [r, r * 0.8, r * 0.7], '#eef4ff', { sides: 16 });
}

function sunDisk(m) {
  disc(m, 1.2, 0.24, P.gold, 0.04);
  disc(m, 0.98, 0.2, '#d8702c', 0.1);
  // The feet of the rays, at 0.5, lie under the face of radius 0.54, and the longest tips, at
  // 0.92, stay within the copper disc of 0.98.
  rays(m, 12, (i) =>
    m.plate(
      [
        [-0.14, 0.5],
        [0.14, 0.5],
        [0, i % 2 ? 0.78 : 0.92],
      ],
      0.34,
      lit('#ffdc62', 0.1),
      { bevel: 0.03 },
    ),
  );
  disc(m, 0.54, 0.26, lit('#ffd04a', 0.2), 0.28);
  for (const side of SIDES) m.ball(side * 0.19, 0.08, 0.29, [0.07, 0.1, 0.03], '#8a4420', { sides: 10 });
  // An arc starts at the right and runs anticlockwise, so 180 degrees give an upper half. The roll
  // turns it over into a smile.
  m.at(0, -0.08, 0.29, { roll: 180 }, () => m.ring(0, 0, 0, 0.19, 0.045, '#8a4420', { upright: true, arc: 180 }));
}

function bag(m) {
  const leather = '#b8703c';
  m.at(0, -0.2, 0, { roll: -5 }, () => {
    m.ball(0, -0.2, 0, [0.96, 0.84, 0.72], leather, { sides: 26 });
    m.drum(0, 0.42, 0, 0.5, 0.22, P.rope, { sides: 20 });
    // Pairs of radius and height, turned round the axis. The neck widens to 0.74 at the rim and
    // then dips to 0.3 in the middle, so the mouth looks gathered.
    m.lathe(
      0,
      0.58,
      0,
      [
        [0.42, 0],
        [0.74, 0.42],
        [0, 0.3],
      ],
      tone(leather, 1.14),
      { sides: 14 },
    );
    // The three angles lay the patch against the round belly. It starts at -0.28 with a height of
    // 0.56, so it turns about its own centre.
    m.at(0.3, -0.16, 0.64, { roll: 12, pitch: -4, turn: 18 }, () => {
      m.box(0, -0.28, 0, 0.58, 0.56, 0.14, P.teal, { bevel: 0.05 });
      for (const [x, y] of [
        [-0.2, 0.18],
        [0.2, 0.18],
        [-0.2, -0.18],
        [0.2, -0.18],
      ])
        m.ball(x, y, 0.08, 0.045, '#fdf0d0', { sides: 8 });
    });
    m.at(-0.42, -0.34, 0.58, { roll: -18, turn: -24 }, () =>
      m.box(0, -0.18, 0, 0.42, 0.36, 0.12, P.coral, { bevel: 0.05 }),
    );
    m.beam([0.36, 0.5, 0.4], [0.62, 0.2, 0.66], 0.06, P.rope);
    m.ball(0.64, 0.16, 0.68, 0.1, P.gold, { sides: 12 });
  });
}

function lotus(m) {
  m.at(0, -0.62, 0, { pitch: 12 }, () => {
    m.ball(0, -0.12, 0, [1.16, 0.16, 0.9], '#1f8a5c', { sides: 28 });
    // Count, lean, size, paint and first angle of each circle of petals. The outer ones lie
    // flattest, at 62 degrees, the inner ones stand almost upright. Different counts and first
    // angles keep the petals from lining up.
    for (const [count, lean, size, paint, first] of [
      [9, 62, 1.02, '#2fa86c', 0],
      [7, 38, 1.12, '#58d090', 20],
      [5, 14, 1.1, '#b4f2cc', 8],
    ])
      m.around(
        0,
        0,
        0,
        count,
        () =>
          m.at(0, 0, 0.16, { pitch: lean }, () => {
            // Half height and centre are the same, size * 0.56, so the foot of the petal stays on
            // the pivot however large it is.
            m.ball(0, size * 0.56, 0, [0.27, size * 0.56, 0.1], { colour: paint, rough: 0.25 }, { sides: 16 });
          }),
        first,
      );
    m.ball(0, 0.52, 0.22, 0.24, lit('#ffd04a', 0.3), { sides: 16 });
  });
}

function pureLight(m) {
  const HUES = ['#ff5a5a', '#ffa03a', '#ffe04a', '#5ad88a', '#4ab4ff', '#a070ff'];
  m.beam([-1.3, -0.26, 0], [-0.3, 0.02, 0], 0.1, lit('#ffffff', 0.6));
  // The colours lie 11 degrees apart, while a strip spans about 12 at its far end (0.125 to either
  // side at 1.2), so no gap opens between them.
  HUES.forEach((colour, i) =>
    m.at(0.2, 0.08, -0.06, { roll: -62 - i * 11 }, () =>
      m.plate(
        [
          [-0.04, 0.1],
          [0.04, 0.1],
          [0.125, 1.2],
          [-0.125, 1.2],
        ],
        0.12,
        lit(colour, 0.25),
        { bevel: 0.01 },
      ),
    ),
  );
  const triangle = [
    [0, 1.02],
    [-0.86, -0.62],
    [0.86, -0.62],
  ];
  m.plate(scaled(triangle, 1.06), 0.34, '#b8d4f4', { bevel: 0.09 });
  m.at(0, 0, 0.18, () => {
    const paints = ['#ffffff', '#d4ecff', '#9cc8f8'].map((colour) => lit(colour, 0.12));
    // Each facet joins one edge of the triangle to a common point near the middle. The remainder
    // leads from the last corner back to the first.
    triangle.forEach((corner, i) =>
      cutStone(
        m,
        [corner, triangle[(i + 1) % 3], [0, -0.06]].map(([x, y]) => [x * 0.92, y * 0.92]),
        0.02,
        paints[i],
      ),
    );
  });
}

/** A moon on a chain. */
function silverMoon(m) {
  for (let i = 0; i < 8; i++)
    for (const side of SIDES) {
      // Runs from the bottom of the loop, at 0.78, nearly to its top. The factor 0.92 stops short
      // of a half turn, so the two ends stay 0.26 apart.
      const a = (i / 7) * Math.PI * 0.92;
      m.ball(side * Math.sin(a) * 0.52, 1.02 - Math.cos(a) * 0.24, -0.05, 0.085, P.silver, { sides: 10 });
    }
  m.at(0, 0.66, 0, () => m.ring(0, 0, 0, 0.15, 0.06, P.gold, { upright: true }));
  m.at(0.08, -0.3, 0, { roll: -24 }, () => {
    m.at(0, 0, 0, { scale: 0.96 }, () => sickle(m, { colour: '#f2f6ff', rough: 0.25, glow: 0.1 }));
  });
  m.at(0.3, -0.34, 0.1, () => {
    m.ball(0, 0, 0, 0.25, lit('#8fa8ff', 0.3), { sides: 20 });
    m.ball(-0.08, 0.09, 0.2, 0.06, lit('#ffffff', 0.7), { sides: 8 });
  });
}

/** A tuning fork whose sound one can see. */
function violetEcho(m) {
  // Two waves on either side, the outer one fainter. Arcs of 84 degrees that begin at -42 and 138
  // are centred on the right and the left.
  for (const [r, glow] of [
    [0.72, 0.35],
    [1.06, 0.2],
  ])
    for (const first of [-42, 138])
      m.at(0, 0.28, 0, { roll: first }, () =>
        m.ring(0, 0, 0, r, 0.085, lit('#c79aff', glow), { upright: true, arc: 84, sides: 22 }),
      );
  for (const side of SIDES) m.beam([side * 0.27, -0.16, 0.1], [side * 0.27, 1.04, 0.1], 0.13, VIOLET, { sides: 14 });
  // The bend has the prongs' spacing, 0.27, and their thickness, 0.13, and starts at their feet,
  // so the fork looks like one piece. Change these numbers together.
  m.at(0, -0.16, 0.1, { roll: 180 }, () => m.ring(0, 0, 0, 0.27, 0.13, VIOLET, { upright: true, arc: 180 }));
  m.beam([0, -1.18, 0.1], [0, -0.4, 0.1], 0.14, P.gold, { sides: 14 });
  m.ball(0, -1.16, 0.1, 0.2, P.gold);
}

function mask(m) {
  const half = [
    [0, 0.42],
    [0.5, 0.62],
    [1.24, 0.86],
    [1.14, 0.1],
    [0.84, -0.42],
    [0.4, -0.5],
    [0.12, -0.16],
    [0, -0.1],
  ];
  // The first and last points lie on the middle line and would be doubled, so the mirrored half
  // leaves them out. Reversing it lets the path run on from the chin back to the brow: 8 + 6 = 14
  // points.
  const outline = [
    ...half,
    ...half
      .slice(1, -1)
      .reverse()
      .map(([x, y]) => [-x, y]),
  ];
  const eye = (side) =>
    [
      [0.24, 0.16],
      [0.5, 0.34],
      [0.86, 0.34],
      [0.74, 0.06],
      [0.44, -0.02],
    ].map(([x, y]) => [x * side, y]);
  m.at(0, -0.12, 0, () => {
    // The plates are scaled but the eye holes are not, so that the holes stay in line through
    // both.
    m.plate(scaled(outline, 1.03), 0.2, P.gold, { bevel: 0.06, holes: [eye(1), eye(-1)] });
    m.at(0, 0, 0.08, () =>
      m.plate(scaled(outline, 0.92), 0.2, { colour: '#4a3a8c', rough: 0.3 }, { bevel: 0.05, holes: [eye(1), eye(-1)] }),
    );
    m.box(0, 0, -0.16, 1.7, 0.4, 0.1, '#161430', { bevel: 0.02 });
    m.at(0, 0.42, 0.2, () => cutStone(m, star(4, 0.3, 0.2), 0.16, lit('#b88aff'), lit('#7a4ae0')));
    // Each plume reaches 0.08 below its pivot, which roots it in the brow.
    for (const [x, roll, h] of [
      [0, 0, 0.7],
      [-0.26, 20, 0.56],
      [0.26, -20, 0.56],
    ])
      m.at(x, 0.62, -0.02, { roll }, () => m.ball(0, h / 2, 0, [0.15, h / 2 + 0.08, 0.07], x ? '#6a5ab8' : '#8a7ae0'));
  });
}

function leaf(m) {
  m.at(0.02, -0.1, 0, { roll: -32 }, () => {
    m.plate(scaled(LEAF, 1.16), 0.24, tone(JADE, 0.72), { bevel: 0.08 });
    m.at(0, 0.04, 0.12, () => {
      const paints = [lit('#7ff0a4', 0.1), lit('#2fb866', 0.06)];
      cutStone(m, scaled(LEAF, 1), 0.24, ...paints);
    });
    // The stalk ends at the lower point of the leaf, y = -0.8, and the vein starts there, further
    // forward.
    m.beam([0, -1.36, 0], [0, -0.8, 0.05], 0.1, P.gold);
    m.beam([0, -0.8, 0.16], [0, 0.98, 0.18], 0.05, P.gold, { end: 0.02 });
  });
}

/** An arrowhead of flint with a living spark in it. */
function flint(m) {
  // Runs clockwise from the tip; points n and 11 - n are mirror pairs. The last 0.4 of the length
  // is the stem that the bindings hold.
  const head = [
    [0, 1.2],
    [0.34, 0.6],
    [0.7, 0],
    [0.62, -0.5],
    [0.3, -0.42],
    [0.26, -0.9],
    [-0.26, -0.9],
    [-0.3, -0.42],
    [-0.62, -0.5],
    [-0.7, 0],
    [-0.34, 0.6],
  ];
  m.at(0, 0, 0, { roll: 24 }, () => {
    m.plate(scaled(head, 1.06), 0.24, '#5a6070', { bevel: 0.06 });
    m.at(0, 0, 0.12, () => cutStone(m, head, 0.3, '#aab2c4', '#737c92'));
    for (const y of [-0.86, -0.68]) m.box(0, y, 0.02, 0.66, 0.13, 0.42, '#b8703c', { bevel: 0.05 });
    m.at(0, 0.04, 0.38, () => m.plate(scaled(FLAME, 0.34), 0.14, lit('#ff8a24', 0.4), { bevel: 0.04 }));
  });
  for (const [x, y, s] of [
    [0.9, 0.7, 0.26],
    [0.94, 0.1, 0.16],
    [-0.92, -0.5, 0.2],
  ])
    m.at(x, y, 0, () => m.plate(star(4, s, s * 0.34), 0.1, lit('#ffc23a', 0.4), { bevel: 0.02 }));
}

function crown(m) {
  m.at(0, -0.72, 0, { pitch: 6 }, () => {
    m.dome(0, 0.16, 0, 0.84, 0.82, '#c2323e', { sides: 24 });
    m.drum(0, -0.14, 0, 0.98, 0.44, P.gold, { top: 1.02, sides: 32, bevel: 0.07 });
    m.ring(0, -0.1, 0, 0.98, 0.09, '#fff6e6');
    // Eight is even, so the two kinds of jewel keep alternating where the circle closes.
    m.around(0, 0.26, 0, 8, (i) => {
      m.at(0, 0, 0.98, { pitch: 8 }, () => {
        m.plate(
          [
            [-0.3, 0],
            [0.3, 0],
            [0.08, 0.66],
            [-0.08, 0.66],
          ],
          0.14,
          P.gold,
          { bevel: 0.04 },
        );
        m.ball(0, 0.74, 0, 0.14, i % 2 ? P.gold : lit('#4ac8ff'), { sides: 14 });
      });
      // Counted from the frame at 0.26, this puts the jewel at 0.1, about the middle of the gold
      // band.
      m.ball(0, -0.16, 1.02, [0.11, 0.13, 0.07], i % 2 ? lit('#4ac8ff') : lit('#ff5a5a'), { sides: 12 });
    });
    m.ball(0, 1.08, 0, 0.17, P.gold);
    m.box(0, 1.2, 0, 0.12, 0.4, 0.12, P.gold, { bevel: 0.03 });
    m.box(0, 1.33, 0, 0.36, 0.12, 0.12, P.gold, { bevel: 0.03 });
  });
}

function lantern(m) {
  m.at(0, -1.14, 0, { turn: 20 }, () => {
    m.drum(0, 0, 0, 0.76, 0.24, P.copper, { sides: 8 });
    m.drum(0, 0.22, 0, 0.54, 1.04, lit('#ffc64a', 0.35), { sides: 20 });
    m.at(0, 0.7, 0.5, () => m.plate(scaled(FLAME, 0.36), 0.14, lit('#fff4c0', 0.5), { bevel: 0.04 }));
    // Starting at 45 degrees keeps the four bars clear of the flame, which sits at the front.
    m.around(0, 0.2, 0, 4, () => m.beam([0, 0, 0.62], [0, 1.06, 0.62], 0.08, P.iron), 45);
    m.ring(0, 0.74, 0, 0.63, 0.055, P.iron);
    m.drum(0, 1.24, 0, 0.8, 0.14, P.copper, { sides: 8 });
    m.lathe(
      0,
      1.36,
      0,
      [
        [0.72, 0],
        [0.34, 0.34],
        [0.34, 0.46],
        [0, 0.5],
      ],
      tone(P.copper, 0.9),
      { sides: 8 },
    );
    // Takes back the group's turn of 20 degrees, so that the handle faces us squarely.
    m.at(0, 1.9, 0, { turn: -20 }, () => m.ring(0, 0, 0, 0.34, 0.08, P.iron, { upright: true, arc: 190 }));
  });
}

function solarWheel(m) {
  // The feet of the spikes, at 0.96, are buried in the rim, which covers 0.75 to 1.05.
  rays(m, 8, () =>
    m.at(0, 1.02, 0, () =>
      m.plate(
        [
          [-0.22, -0.06],
          [0.22, -0.06],
          [0, 0.34],
        ],
        0.2,
        lit('#ff9a2e', 0.12),
        { bevel: 0.05 },
      ),
    ),
  );
  m.ring(0, 0, 0, 0.9, 0.15, P.gold, { upright: true, sides: 44 });
  rays(m, 8, (i) => m.box(0, 0.1, 0, 0.13, 0.78, 0.14, i % 2 ? P.gold : tone(P.gold, 1.2), { bevel: 0.05 }));
  disc(m, 0.34, 0.24, lit('#fff0a8', 0.35), 0.18);
  m.ring(0, 0, 0.14, 0.34, 0.07, P.gold, { upright: true });
  // Half of the 45 degree step, so the beads sit between the spokes.
  rays(m, 8, () => m.ball(0, 0.9, 0.14, 0.09, lit('#ff6a3a', 0.1), { sides: 12 }), 22.5);
}

/**
 * Five by three gives fifteen cells, so each list below needs exactly fifteen drawings to fill its
 * sheet.
 */
const sheet = (cells) => ({ columns: 5, rows: 3, cell: 160, stage: ICON, cells });

/**
 * The cells hold the functions themselves, without names, so a drawing is known by its place in
 * the list alone. Inserting or swapping one shifts the places of others.
 */
export const sheets = {
  'heirlooms-a': sheet([
    dawn,
    jadeTower,
    skyEye,
    lightningShard,
    azureCoil,
    blazingWheel,
    raven,
    bronzeLion,
    snowDiadem,
    tea,
    tideShell,
    masterGear,
    atlas,
    giantFist,
    ember,
  ]),
  'heirlooms-b': sheet([
    silverWing,
    starCompass,
    stormHeart,
    sunDisk,
    bag,
    lotus,
    pureLight,
    silverMoon,
    violetEcho,
    mask,
    leaf,
    flint,
    crown,
    lantern,
    solarWheel,
  ]),
};
