/** What lies on the roads and what a squad takes along: supplies, obstacles, kits, and the drone's modules. */
import { roomy } from '../../kit/emblems.js';
import { BOLT, cross, FLAME, scaled, SHIELD, star } from '../../kit/signs.js';
import { cog } from '../../kit/things.js';
import { drone, lorry } from '../../kit/vehicles.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Factor for x, and in places for z, that draws mirrored pairs from one line.
 */
const SIDES = [-1, 1];
/**
 * Each of these four colours paints both a supply box and the sign on its front, so the two can't
 * drift apart. The pale disc between them is what keeps the sign visible.
 */
const FURY = '#f0503a';
const GUARD = '#3f9fe8';
const AID = '#4fbf62';
const HASTE = '#9a66ee';

/** A strongbox in one colour with its sign on the front, under a small parachute's ropes. */
function supply(paint, sign) {
  // Returns a draw function for a sheet cell; nothing is drawn until it is called with a model.
  // `sign` runs inside the frame of the front disc, so it draws around its own origin and needn't
  // know where the box stands.
  return (m) =>
    m.at(0, -0.95, 0, { turn: -16 }, () => {
      m.box(0, 0, 0, 1.75, 1.5, 1.45, paint, { bevel: 0.14, shade: 0.3 });
      m.box(0, 1.22, 0, 1.88, 0.42, 1.58, tone(paint, 1.12), { bevel: 0.14 });
      for (const side of SIDES) {
        // The straps are deeper than the lid, 1.64 against 1.58, and end at 1.67, just above its
        // top at 1.64. They stay visible over both box and lid.
        m.box(side * 0.72, -0.03, 0, 0.22, 1.7, 1.64, P.gold, { bevel: 0.05 });
        m.box(side * 0.72, 1.62, 0.3, 0.16, 0.1, 0.5, P.gold, { bevel: 0.03 });
      }
      // The layers are stacked by depth: the lid's front is at z 0.79, the disc ends at 0.87 and
      // the sign's middle lies at 0.9. A sign much thinner than the present 0.12 would sink into
      // the disc.
      m.at(0, 0.78, 0.76, () => {
        m.at(0, 0, -0.03, { pitch: 90 }, () => m.drum(0, 0, 0, 0.5, 0.14, '#fdf6e6', { sides: 24, bevel: 0.04 }));
        m.at(0, 0, 0.14, () => sign(m));
      });
    });
}

function beacon(m) {
  m.at(0, -1.1, 0, () => {
    m.drum(0, 0, 0, 0.78, 0.26, P.navy, { top: 0.66, sides: 8 });
    m.drum(0, 0.25, 0, 0.48, 0.5, P.gold, { top: 0.36, sides: 8 });
    // One leaning bar is described and repeated four times about the middle, to form the cage
    // round the light.
    m.around(0, 0.7, 0, 4, () => m.beam([0, 0, 0.36], [0, 0.92, 0.42], 0.07, P.gold), 45);
    m.ball(0, 1.2, 0, [0.36, 0.42, 0.36], { colour: '#ffe27a', glow: 0.85, rough: 0.2 }, { sides: 20 });
    m.drum(0, 1.58, 0, 0.56, 0.1, P.gold, { sides: 8 });
    m.cone(0, 1.66, 0, 0.56, 0.46, P.coral, { sides: 8 });
    m.ball(0, 2.16, 0, 0.1, P.gold);
  });
}

/**
 * `trail-kit` lists this function bare and relies on the defaults, so it must be called with the
 * model alone: a second argument would replace the wood. The supplies sheet wraps it to pass its
 * own two colours.
 */
function chest(m, body = P.wood, trim = P.gold) {
  m.at(0, -0.9, 0, { turn: -22 }, () => {
    m.box(0, 0, 0, 1.9, 0.92, 1.3, body, { bevel: 0.08, shade: 0.3 });
    // The lid is a half circle of 13 points, from (0.66, 0) over (0, 0.72) to (-0.66, 0), drawn
    // 1.9 deep. The turn of 90 lays that depth along the chest's width, and the scale flattens the
    // height from 0.72 to about 0.61.
    m.at(0, 0.92, 0, { scale: [1, 0.85, 1] }, () =>
      m.at(0, 0, 0, { turn: 90 }, () =>
        m.plate(
          Array.from({ length: 13 }, (_, i) => [
            Math.cos((i / 12) * Math.PI) * 0.66,
            Math.sin((i / 12) * Math.PI) * 0.72,
          ]),
          1.9,
          tone(body, 1.15),
          { bevel: 0.06 },
        ),
      ),
    );
    // This band spans 0.84 to 1 and so covers the joint at 0.92 where lid meets box.
    m.box(0, 0.84, 0, 1.98, 0.16, 1.38, trim, { bevel: 0.04 });
    for (const side of SIDES) {
      m.box(side * 0.78, -0.03, 0, 0.24, 0.96, 1.38, trim, { bevel: 0.05 });
      // Hoops with the lid's curve but slightly larger, 0.71 and 0.78, so they stand out from it.
      // They need the same flattening as the lid or they would lift off it.
      m.at(side * 0.78, 0.92, 0, { scale: [1, 0.85, 1], turn: 90 }, () =>
        m.plate(
          Array.from({ length: 13 }, (_, i) => [
            Math.cos((i / 12) * Math.PI) * 0.71,
            Math.sin((i / 12) * Math.PI) * 0.78,
          ]),
          0.24,
          trim,
          { bevel: 0.04 },
        ),
      );
    }
    m.box(0, 0.62, 0.66, 0.42, 0.5, 0.14, trim, { bevel: 0.05 });
    m.ball(0, 0.86, 0.76, 0.1, '#3a2a20', { sides: 10 });
  });
}

/** The same chest with its lid thrown back and light in it: the moment after `chest`. */
function openChest(m) {
  const body = P.wood;
  // Gives the same half circle as the lid of `chest`; the lid and its hoops call it with different
  // sizes. The box measures are repeated from `chest` too, so a change to one must be made in both
  // for the pictures to match.
  const lid = (radius, height) =>
    Array.from({ length: 13 }, (_, i) => [
      Math.cos((i / 12) * Math.PI) * radius,
      Math.sin((i / 12) * Math.PI) * height,
    ]);
  m.at(0, -1.12, 0.1, { turn: -22 }, () => {
    m.box(0, 0, 0, 1.9, 0.92, 1.3, body, { bevel: 0.08, shade: 0.3 });
    for (const side of SIDES) m.box(side * 0.78, -0.03, 0, 0.24, 0.96, 1.38, P.gold, { bevel: 0.05 });
    // The rim is made of four bars here, two along the width and two along the depth. The single
    // slab used on the closed chest would cover the opening.
    for (const z of [-0.64, 0.64]) m.box(0, 0.84, z, 1.98, 0.16, 0.12, P.gold, { bevel: 0.04 });
    for (const side of SIDES) m.box(side * 0.94, 0.84, 0, 0.12, 0.16, 1.38, P.gold, { bevel: 0.04 });
    // A glowing mound that carries the coins: its top is at 1.16, the height at which the first
    // coin lies.
    m.ball(0, 0.86, 0, [0.86, 0.3, 0.56], { colour: '#ffd052', glow: 0.85, rough: 0.3 }, { sides: 20 });
    for (let i = 0; i < 34; i++) {
      // Turning 2.4 radians per coin, close to the golden angle, while the distance grows with the
      // square root spreads the coins evenly, with no rows. Coin 0 lies in the middle and coin 33
      // at 0.985 of the full reach, still inside the box. The tilts come from sine and cosine of
      // i, so each drawing gives the same heap.
      const [a, far] = [2.4 * i, Math.sqrt(i / 34)];
      m.at(
        Math.cos(a) * far * 0.8,
        1.16 - 0.22 * far * far,
        Math.sin(a) * far * 0.5,
        { pitch: 50 * Math.sin(7 * i), roll: 50 * Math.cos(5 * i) },
        () => m.drum(0, 0, 0, 0.15, 0.05, { ...P.gold, glow: 0.25 }, { sides: 14 }),
      );
    }
    m.box(0, 0.5, 0.66, 0.42, 0.36, 0.14, P.gold, { bevel: 0.05 });
    // The lid turns round its hinge at the back.
    m.at(0, 0.98, -0.66, { pitch: -74 }, () =>
      m.at(0, 0, 0.66, { scale: [1, 0.85, 1] }, () => {
        // The shift by 0.66, the lid's own radius, puts its back edge on the hinge before the
        // pitch applies. Without it the lid would turn about its middle and cut into the box.
        m.at(0, 0, 0, { turn: 90 }, () => m.plate(lid(0.66, 0.72), 1.9, tone(body, 1.15), { bevel: 0.06 }));
        for (const side of SIDES)
          m.at(side * 0.78, 0, 0, { turn: 90 }, () => m.plate(lid(0.71, 0.78), 0.24, P.gold, { bevel: 0.04 }));
        m.box(0, -0.08, 0, 1.98, 0.14, 1.38, P.gold, { bevel: 0.04 });
      }),
    );
  });
}

/* --- What comes down the roads ---------------------------------------------------------------------------------------- */

function trunk(m) {
  m.at(0, 0, 0, { turn: 12, roll: 6 }, () => {
    const bark = '#8a5c38';
    m.beam([-1.25, 0, 0], [1.2, 0, 0], 0.52, bark, { sides: 14, bevel: 0.05 });
    // Strips of bark wind round the trunk, each 0.26 further along and 47 degrees further round.
    // They reach 0.54 from the axis, just past the trunk's 0.52, and their shade cycles through
    // 0.8, 0.96 and 1.12.
    for (let i = 0; i < 9; i++)
      m.at(-1.05 + i * 0.26, 0, 0, { pitch: i * 47 }, () =>
        m.box(0, 0.42, 0, 0.34, 0.12, 0.16, tone(bark, 0.8 + (i % 3) * 0.16), { bevel: 0.04 }),
      );
    // The cut face is two short discs, and each ends a little further out than what it covers: 1.2
    // for the trunk, then 1.24 and 1.27. Level ends would hide the rings.
    m.beam([1.18, 0, 0], [1.24, 0, 0], 0.45, '#e0b67c', { sides: 18, bevel: 0.01 });
    m.beam([1.22, 0, 0], [1.27, 0, 0], 0.24, '#c4925a', { sides: 16, bevel: 0.01 });
    m.beam([-0.5, 0.3, 0.2], [-0.66, 0.95, 0.35], 0.16, bark, { end: 0.12 });
    // The leaves sit at the tip of the branch drawn just before, so the two have to move together.
    m.rock(-0.7, 1, 0.38, [0.28, 0.22, 0.26], P.leaf, 3);
    m.beam([0.45, -0.3, 0.25], [0.6, -0.78, 0.5], 0.14, bark, { end: 0.1 });
    m.rock(0.1, 0.5, 0.15, [0.5, 0.1, 0.3], '#6aa04a', 5);
  });
}

/** Seen from its side: the game rolls it. */
function scrapWheel(m) {
  cog(m, 0, 0, 0, 1.2, '#b5683e', { teeth: 12, thick: 0.34 });
  m.ring(0, 0, 0.16, 0.78, 0.1, P.copper, { upright: true });
  for (let i = 0; i < 6; i++)
    m.at(0, 0, 0.12, { roll: i * 60 }, () => m.box(0, 0.2, 0, 0.16, 0.56, 0.16, P.iron, { bevel: 0.04 }));
  m.at(0, 0, 0.1, { pitch: 90 }, () => m.drum(0, 0, 0, 0.32, 0.24, P.iron, { sides: 16 }));
  m.ball(0, 0, 0.34, 0.14, P.fire, { sides: 12 });
  // Twelve spikes at 30 degrees match the twelve teeth of the cog, so the wheel repeats evenly as
  // it rolls. A change in the number of teeth needs the same change here.
  for (let i = 0; i < 12; i++)
    m.at(0, 0, 0, { roll: i * 30 + 12 }, () => m.cone(0, 1.04, 0.02, 0.1, 0.24, P.silver, { sides: 5 }));
}

function iceBlock(m) {
  const ice = { colour: '#8fd6f4', rough: 0.12, glow: 0.12 };
  m.at(0, -0.85, 0, { turn: -24, roll: 3 }, () => {
    m.box(0, 0, 0, 1.75, 1.55, 1.5, ice, { bevel: 0.2, foot: '#4f9fd4' });
    m.box(-0.12, 1.42, 0.02, 1.3, 0.24, 1.2, '#f4f8fd', { bevel: 0.1 });
    m.box(-0.5, 0.5, 0.74, 0.14, 0.7, 0.06, '#e8f8ff', { bevel: 0.03, glow: 0.3 });
    m.box(-0.25, 0.78, 0.74, 0.08, 0.4, 0.06, '#e8f8ff', { bevel: 0.03, glow: 0.3 });
    // The roll is taken from x with its sign reversed, so each crystal leans outwards: x 0.62
    // gives -12.4 degrees, to the right.
    for (const [x, z, h] of [
      [0.62, 0.55, 0.75],
      [0.35, 0.66, 0.5],
      [-0.72, -0.4, 0.6],
    ])
      m.at(x, 1.4, z, { roll: -x * 20 }, () => m.crystal(0, 0, 0, 0.17, h, ice));
    // A roll of 180 hangs the cones point down from the lower front edge, ending 0.28 below where
    // they start.
    for (const x of [-0.62, -0.2, 0.28, 0.66])
      m.at(x, 0.06, 0.7, { roll: 180 }, () => m.cone(0, 0, 0, 0.1, 0.28, ice, { sides: 6 }));
  });
}

function violetCrystal(m) {
  const violet = { colour: '#a86af0', rough: 0.15, glow: 0.3 };
  // Lean has the opposite sign to x, which fans the crystals outwards, and x is drawn in to 0.7 of
  // its value so their feet crowd together. Only the middle one, with r above 0.4, keeps the
  // deeper violet.
  for (const [x, z, lean, r, h] of [
    [0, 0, 0, 0.46, 2.25],
    [0.48, 0.2, -26, 0.34, 1.5],
    [-0.5, 0.18, 28, 0.34, 1.55],
    [0.2, 0.45, -8, 0.26, 1],
    [-0.22, 0.42, 16, 0.22, 0.8],
  ])
    m.at(x * 0.7, -1.05, z, { roll: lean }, () =>
      m.crystal(0, 0, 0, r, h, r > 0.4 ? violet : { ...violet, colour: '#d08af6' }),
    );
  m.rock(0, -1.02, 0.1, [0.9, 0.3, 0.7], '#4a3d70', 3);
}

function emberRift(m) {
  m.at(0, -0.4, 0, { pitch: 24 }, () => {
    m.rock(0, -0.1, 0, [1.25, 0.3, 0.95], '#4f4450', 4, { lumps: 2, jagged: 0.2 });
    m.plate(
      [
        [-1, 0.1],
        [-0.45, 0.28],
        [-0.1, 0.12],
        [0.4, 0.34],
        [1, 0.02],
        [0.45, -0.08],
        [0.05, -0.2],
        [-0.4, -0.05],
      ].map(([x, y]) => [x, y]),
      0.02,
      P.molten,
    );
    m.ball(0, 0.14, 0.1, [0.85, 0.1, 0.34], P.molten, { sides: 14 });
    // Stones round the rift: the height goes through 0.2, 0.29 and 0.38 and the two greys
    // alternate. Eleven is odd, so the first and last stones, which meet, share a grey.
    m.around(0, 0.08, 0.05, 11, (i) =>
      m.rock(0, 0, 0.72, [0.24, 0.2 + (i % 3) * 0.09, 0.2], i % 2 ? '#5d5060' : '#463b48', i, { lumps: 0 }),
    );
    for (const [x, z, h] of [
      [0, 0, 1.35],
      [-0.42, 0.1, 0.9],
      [0.4, 0.05, 1],
      [0.14, 0.28, 0.65],
    ]) {
      m.cone(x, 0.1, z, 0.24, h, P.fire, { sides: 7, glow: 0.7 });
      // The paler flame has 0.6 of the height and stands 0.1 nearer the viewer. That shift brings
      // its front level with the outer cone; without it the outer one would hide it.
      m.cone(x, 0.12, z + 0.1, 0.14, h * 0.6, '#ffc24a', { sides: 6, glow: 0.9 });
    }
  });
}

function energyBall(m) {
  m.ball(0, 0, 0, 0.66, { colour: '#6fd8ff', glow: 0.6, rough: 0.15 }, { sides: 24 });
  // The highlight's middle lies inside the ball, but it reaches about 0.77 from the centre against
  // the ball's 0.66, so a bright cap shows.
  m.ball(-0.14, 0.18, 0.46, 0.26, { colour: '#ffffff', glow: 0.9 }, { sides: 16 });
  for (const [pitch, roll] of [
    [30, 20],
    [-40, 50],
    [70, -30],
  ])
    m.at(0, 0, 0, { pitch, roll }, () => m.ring(0, 0, 0, 0.95, 0.055, P.gold, { sides: 36 }));
  // Seven bolts at 51 degrees make 357, nearly a full round. The roll comes before the shift of
  // 0.92, so each bolt is carried out along its own direction, clear of the ball.
  for (let i = 0; i < 7; i++)
    m.at(0, 0, 0, { roll: i * 51 + 12 }, () =>
      m.at(0, 0.92, 0, { scale: 0.25 }, () => m.plate(BOLT, 0.34, { colour: '#d6f6ff', glow: 0.7 }, { bevel: 0.04 })),
    );
}

/* --- The squad's kits -------------------------------------------------------------------------------------------------- */

function escort(m) {
  m.at(0, -0.8, 0, { turn: 48, scale: 0.92 }, () =>
    lorry(m, {
      cab: P.teal,
      // The lorry calls this back to draw its cargo, so the positions belong to the frame it sets
      // up at that moment. The turret starts at 0.55, the top of the crate.
      load: () => {
        m.box(0, 0, 0, 1.1, 0.55, 1.5, P.navy, { bevel: 0.08 });
        m.at(0, 0.55, 0, () => {
          m.drum(0, 0, 0, 0.34, 0.24, P.gold, { sides: 10 });
          m.beam([0, 0.2, 0.1], [0, 0.34, 0.95], 0.1, P.steel);
        });
      },
    }),
  );
}

function plating(m) {
  m.at(0, 0, 0, { turn: 12 }, () => {
    m.plate(scaled(SHIELD, 1.2), 0.3, P.steel, { bevel: 0.1 });
    // The smaller shield is the thicker one, 0.44 against 0.3, so it rises from the steel and
    // leaves a rim of it showing. The bars come further forward again, to z 0.28.
    m.plate(scaled(SHIELD, 0.94), 0.44, P.teal, { bevel: 0.07 });
    m.box(0, -0.85, 0.1, 0.24, 1.62, 0.36, P.silver, { bevel: 0.06 });
    m.box(0, -0.02, 0.1, 1.34, 0.24, 0.36, P.silver, { bevel: 0.06 });
    for (const [x, y] of [
      [-0.74, 0.66],
      [0.74, 0.66],
      [0, -0.94],
      [-0.74, -0.24],
      [0.74, -0.24],
    ])
      m.ball(x, y, 0.2, 0.11, P.gold, { sides: 12 });
  });
}

function turbo(m) {
  m.at(0, 0, 0, { turn: 38, roll: 12 }, () => {
    m.beam([0, 0, -0.7], [0, 0, 0.55], 0.74, P.coral, { sides: 22, bevel: 0.1 });
    m.beam([0, 0, 0.5], [0, 0, 0.72], 0.82, P.silver, { sides: 22, bevel: 0.05 });
    // The dark mouth ends at 0.74, only 0.02 past the silver lip, so it shows as a disc within the
    // ring. The blades lie in front of it at 0.76.
    m.beam([0, 0, 0.7], [0, 0, 0.74], 0.64, '#2c3040', { sides: 22, bevel: 0.01 });
    // Nine blades at 40 degrees close the circle. The inner step moves a blade outwards and twists
    // it by 30 about its own length, which gives it the pitch of a fan.
    for (let i = 0; i < 9; i++)
      m.at(0, 0, 0.76, { roll: i * 40 }, () =>
        m.at(0, 0.36, 0, { turn: 30 }, () => m.box(0, -0.24, 0, 0.17, 0.48, 0.05, P.silver, { bevel: 0.02 })),
      );
    m.ball(0, 0, 0.78, 0.18, P.gold);
    m.beam([0, 0, -1.15], [0, 0, -0.68], 0.4, P.steel, { end: 0.6, sides: 18 });
    m.cone(0, 0, 0, 0.01, 0.01, P.fire);
    // Pitched by -90, the cone points backwards out of the nozzle, from z -1.12 to -1.72.
    m.at(0, 0, -1.12, { pitch: -90 }, () => m.cone(0, 0, 0, 0.34, 0.6, P.fire, { sides: 10 }));
  });
}

function reactor(m) {
  m.at(0, -1.1, 0, () => {
    m.drum(0, 0, 0, 0.82, 0.34, P.navy, { sides: 8 });
    m.drum(0, 0.32, 0, 0.62, 0.12, P.gold, { sides: 8 });
    // The core runs from 0.42 to 1.62 and so ends inside the gold collars below and above, with no
    // gap at either joint.
    m.drum(0, 0.42, 0, 0.46, 1.2, P.wonder, { sides: 20, rough: 0.15, glow: 0.45 });
    m.drum(0, 1.6, 0, 0.62, 0.12, P.gold, { sides: 8 });
    m.drum(0, 1.7, 0, 0.74, 0.32, P.navy, { top: 0.56, sides: 8 });
    m.around(0, 0.3, 0, 4, () => m.box(0, 0, 0.62, 0.18, 1.5, 0.16, P.steel, { bevel: 0.05 }), 20);
    for (const y of [0.78, 1.2]) m.ring(0, y, 0, 0.52, 0.055, P.gold);
    m.at(0, 2.02, 0, () => m.ball(0, 0.04, 0, 0.16, P.coral, { glow: 0.4 }));
  });
}

function infirmaryKit(m) {
  m.at(0, -0.95, 0, { turn: -18 }, () => {
    m.box(0, 0, 0, 2, 1.5, 0.9, P.white, { bevel: 0.18, shade: 0.25 });
    m.box(0, 0.66, 0, 2.06, 0.14, 0.96, P.mint, { bevel: 0.05 });
    m.at(0, 1.55, 0, () => m.ring(0, 0, 0, 0.36, 0.09, P.steel, { upright: true, arc: 180 }));
    m.at(0, 0.74, 0.46, () => cross(m, 0.95, P.coral, 0.18));
    for (const side of SIDES) m.box(side * 0.66, 0.56, 0.46, 0.2, 0.34, 0.1, P.gold, { bevel: 0.04 });
  });
}

/** An arch of coils, with power between its posts. */
function inductionGate(m) {
  for (const side of SIDES) {
    m.box(side * 0.88, -1.12, 0, 0.62, 0.3, 0.66, P.navy, { bevel: 0.07 });
    m.drum(side * 0.88, -0.85, 0, 0.2, 1.3, P.ivory, { sides: 14 });
    for (let i = 0; i < 4; i++) m.ring(side * 0.88, -0.62 + i * 0.3, 0, 0.23, 0.075, P.copper);
    m.ball(side * 0.88, 0.55, 0, 0.26, P.wonder, { sides: 16 });
  }
  // The arch has a radius of 0.88, the same as the distance of the posts from the middle, so its
  // ends land in the balls on top of them. Change both together.
  m.at(0, 0.5, 0, () => m.ring(0, 0, 0, 0.88, 0.11, P.gold, { upright: true, arc: 180 }));
  m.ball(0, 1.36, 0, 0.17, P.coral, { glow: 0.3 });
  for (const y of [-0.45, 0, 0.42])
    for (let i = 0; i < 5; i++) {
      // Gives point k of a zigzag in five steps. Points 0 and 5 lie at x -0.68 and 0.68, the inner
      // faces of the posts, with no offset in height; between them odd points rise by 0.11 and
      // even ones drop by 0.11. Neighbouring beams share a point, so the line has no breaks.
      const at = (k) => [(k / 5 - 0.5) * 1.36, y + (k % 5 ? (k % 2 ? 0.11 : -0.11) : 0), 0];
      m.beam(at(i), at(i + 1), 0.045, P.wonder, { glow: 0.8 });
    }
}

function bigCrate(m) {
  m.at(0, -0.95, 0, { turn: -22 }, () => {
    m.box(0, 0.06, 0, 1.6, 1.6, 1.6, P.plank, { bevel: 0.03 });
    for (const x of SIDES)
      for (const z of SIDES) {
        // The posts reach 0.92 from the middle, the rails 0.91 and the panels 0.8. These small
        // steps keep the faces from lying in one plane, where they would flicker or merge.
        m.box(x * 0.78, 0, z * 0.78, 0.28, 1.76, 0.28, P.darkWood, { bevel: 0.05 });
        for (const y of [0, 1.5]) {
          m.box(0, y, z * 0.8, 1.5, 0.26, 0.22, P.wood, { bevel: 0.04 });
          m.box(x * 0.8, y, 0, 0.22, 0.26, 1.5, P.wood, { bevel: 0.04 });
        }
      }
    m.at(0, 0.9, 0.86, () => m.plate(star(5, 0.46, 0.21), 0.16, P.gold, { bevel: 0.04 }));
  });
}

function banner(m) {
  m.drum(-0.72, -1.2, 0, 0.08, 2.4, P.darkWood, { sides: 10 });
  m.ball(-0.72, 1.24, 0, 0.14, P.gold);
  m.beam([-0.85, 0.98, 0.04], [0.85, 0.98, 0.04], 0.07, P.gold);
  // The cloth runs from x -0.6 to 0.8, so its middle is 0.1. The notch in the lower edge and the
  // star both use that value and not 0.
  m.plate(
    [
      [-0.6, 0.95],
      [0.8, 0.95],
      [0.76, -0.62],
      [0.1, -0.3],
      [-0.56, -0.62],
    ],
    0.14,
    P.teal,
    { bevel: 0.05, shade: 0.3 },
  );
  m.at(0.1, 0.4, 0.12, () => m.plate(star(5, 0.42, 0.19), 0.1, P.gold, { bevel: 0.03 }));
}

function compass(m) {
  m.at(0, 0, 0, { pitch: 72 }, () => {
    m.drum(0, -0.16, 0, 1.02, 0.32, P.gold, { sides: 32, bevel: 0.08 });
    m.drum(0, 0.15, 0, 0.82, 0.05, '#fbf2dc', { sides: 32, bevel: 0.01 });
  });
  // The needle has its own frame, just in front of the tilted dial, so it stays upright to the
  // viewer while the dial leans back. Both halves share the line y 0, which makes the roll turn
  // them about their common middle.
  m.at(0, 0.08, 0.24, { roll: -28 }, () => {
    m.plate(
      [
        [-0.15, 0],
        [0, 0.72],
        [0.15, 0],
      ],
      0.1,
      P.coral,
      { bevel: 0.03 },
    );
    m.plate(
      [
        [-0.15, 0],
        [0, -0.72],
        [0.15, 0],
      ],
      0.1,
      P.navy,
      { bevel: 0.03 },
    );
  });
}

/* --- Modules of the companion drone: a round housing with what it does ---------------------------------------------- */

function module(paint, part) {
  // Like `supply`, this returns a draw function. The housing's front ends at z 0.1 and `part` is
  // drawn in a frame at 0.24, so a part may reach a little behind its own zero before the housing
  // hides it.
  return (m) => {
    m.at(0, 0, -0.1, { pitch: 90 }, () => {
      m.drum(0, -0.2, 0, 1.12, 0.3, P.steel, { sides: 6, bevel: 0.08 });
      m.drum(0, 0.08, 0, 0.94, 0.12, paint, { sides: 6, bevel: 0.04 });
    });
    // One bolt towards each corner of the six-sided housing: 60 degrees apart, started at 30.
    for (let i = 0; i < 6; i++)
      m.at(0, 0, 0.08, { roll: i * 60 + 30 }, () => m.ball(0, 0.97, 0, 0.09, P.gold, { sides: 10 }));
    m.at(0, 0, 0.24, () => part(m));
  };
}

/**
 * Six cells in the order in which the `modules` sheet shows them; they are spread at its start.
 */
const MODULES = [
  module('#c0453a', (m) => {
    m.beam([-0.62, -0.5, 0.1], [0.06, 0.05, 0.2], 0.25, P.ivory, { sides: 14 });
    // Each piece of the barrel starts slightly before the last one ends, so the joints stay
    // closed.
    m.beam([0.02, 0.02, 0.2], [0.24, 0.2, 0.23], 0.32, P.gold, { sides: 14 });
    m.beam([0.2, 0.16, 0.23], [0.74, 0.6, 0.3], 0.12, P.molten, { sides: 10, glow: 0.9 });
  }),
  module('#2f78c4', (m) => {
    m.plate(scaled(SHIELD, 0.66), 0.2, P.gold, { bevel: 0.06 });
    m.plate(scaled(SHIELD, 0.5), 0.3, { colour: '#7fe0ff', glow: 0.3 }, { bevel: 0.05 });
  }),
  module('#3fa66a', (m) => cross(m, 1.05, P.white, 0.26)),
  module('#7a56c4', (m) => {
    for (let i = 0; i < 3; i++)
      m.at(0, 0, 0.05, { roll: i * 120 }, () =>
        m.plate(
          [
            [0, 0.08],
            [0.32, 0.3],
            [0.26, 0.72],
            [-0.1, 0.66],
          ],
          0.12,
          P.ivory,
          { bevel: 0.04 },
        ),
      );
    m.ball(0, 0, 0.12, 0.2, P.gold);
  }),
  module('#2f4a6d', (m) => {
    m.at(0, 0, 0, { pitch: 90 }, () => {
      m.drum(0, 0, 0, 0.56, 0.3, P.gold, { top: 0.5, sides: 24 });
      m.drum(0, 0.28, 0, 0.4, 0.05, { colour: '#4fd0e8', rough: 0.1, glow: 0.35 }, { sides: 24 });
    });
    m.ball(-0.14, 0.16, 0.36, 0.09, '#ffffff', { glow: 0.8 });
  }),
  module('#c98a2f', (m) => {
    m.drum(0, -0.55, 0.1, 0.07, 0.75, P.ivory, { sides: 8 });
    m.ball(0, 0.25, 0.1, 0.14, P.coral, { glow: 0.4 });
    // Two quarter arcs on each side of the tip, as waves going out. The rolls of -45 and 135 are
    // half a turn apart, so the pairs face away from each other.
    for (const r of [0.36, 0.6])
      for (const side of SIDES)
        m.at(0, 0.25, 0.1, { roll: side > 0 ? -45 : 135 }, () =>
          m.ring(0, 0, 0, r, 0.06, P.white, { upright: true, arc: 90 }),
        );
  }),
];

function droneParts(m) {
  m.at(-0.2, -0.28, -0.1, { scale: 0.92, pitch: 24 }, () => drone(m, { cargo: false, y: 0 }));
  cog(m, 0.62, -0.62, 0.66, 0.46, P.gold, { teeth: 9, thick: 0.18, turn: 12 });
}

/**
 * The view shared by every sheet below except `modules`, which keeps the plain `ICON`. A cell may
 * still replace single values, as the wheel does to be seen straight from its side.
 */
const THINGS = { ...ICON, azimuth: 16, elevation: 20, outline: 0.018, passes: 28 };

/**
 * The signs sheet borrows by position from `supplies` (5 and 6) and `trail-kit` (0, 1, 2, 4, 6 and
 * 8), so moving a cell in either changes a sign there. The `null` in `modules` holds the eighth
 * place of its four by two grid, after six modules and the drone parts.
 */
export const sheets = {
  supplies: {
    columns: 4,
    rows: 2,
    stage: THINGS,
    cells: [
      supply(FURY, (m) => m.plate(scaled(FLAME, 0.38), 0.12, FURY, { bevel: 0.03 })),
      supply(GUARD, (m) => m.plate(scaled(SHIELD, 0.36), 0.12, GUARD, { bevel: 0.03 })),
      supply(AID, (m) => cross(m, 0.62, AID, 0.12)),
      supply(HASTE, (m) => m.plate(scaled(BOLT, 0.42), 0.12, HASTE, { bevel: 0.03 })),
      beacon,
      compass,
      bigCrate,
      (m) => chest(m, '#e0a23a', '#fff0b8'),
    ],
  },
  hazards: {
    columns: 3,
    rows: 2,
    stage: THINGS,
    cells: [
      trunk,
      { draw: scrapWheel, stage: { azimuth: 0, elevation: 0 } },
      iceBlock,
      violetCrystal,
      emberRift,
      energyBall,
    ],
  },
  'trail-kit': {
    columns: 3,
    rows: 3,
    stage: THINGS,
    cells: [escort, plating, turbo, reactor, infirmaryKit, roomy(inductionGate, 1.05), chest, compass, banner],
  },
  'chest-open': { stage: { ...THINGS, width: 3.6 }, cells: [openChest] },
  modules: {
    columns: 4,
    rows: 2,
    cell: 128,
    stage: ICON,
    cells: [...MODULES, roomy(droneParts, 1.2), null],
  },
};
