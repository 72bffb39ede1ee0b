/** The relics that heroes wear, and the relic of the season. */
import { FLAME, scaled, SHIELD, star, WING } from '../../kit/signs.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

const SIDES = [-1, 1];

function compass(m) {
  // The compass is built lying flat, in layers that rise along y: the case ends at 0.16, the dial
  // at 0.19, and the marks start at 0.2. The pitch of 68 degrees then tips it up towards the
  // viewer.
  m.at(0, -0.12, 0, { pitch: 68, turn: -8 }, () => {
    m.drum(0, -0.2, 0, 1.02, 0.36, P.gold, { sides: 34, bevel: 0.1 });
    m.drum(0, 0.14, 0, 0.84, 0.05, '#2a5f86', { sides: 34, bevel: 0.01 });
    // Even places hold the four main marks, wider and longer, and odd places the four between
    // them. A number other than eight would break that alternation of quarters.
    m.around(0, 0.2, 0, 8, (i) =>
      m.box(0, 0, 0.72, i % 2 ? 0.05 : 0.09, 0.04, i % 2 ? 0.14 : 0.2, '#fdf4de', { bevel: 0 }),
    );
    m.at(0, 0.24, 0, { turn: -30 }, () => {
      // The needle is outlined upright, and the pitch of -90 degrees lays it down on the dial. Its
      // coral half then points to negative z, the side that ends up on top when the whole compass
      // is tipped.
      m.at(0, 0, 0, { pitch: -90 }, () => {
        m.plate(
          [
            [-0.16, 0],
            [0, 0.7],
            [0.16, 0],
          ],
          0.08,
          P.coral,
          { bevel: 0.03 },
        );
        m.plate(
          [
            [-0.16, 0],
            [0, -0.7],
            [0.16, 0],
          ],
          0.08,
          '#fdf4de',
          { bevel: 0.03 },
        );
      });
      m.ball(0, 0.04, 0, 0.1, P.gold);
    });
    // On the flat dial the loop lies at z -1.12. After the pitch of 68 degrees that becomes a
    // height of about 1.04 above the centre, so it hangs at the top of the case.
    m.ring(0, 0.02, -1.12, 0.2, 0.07, P.gold);
  });
}

/**
 * The outline starts at the lower tip, climbs the left side, dips to the notch at (0, 0.5) and
 * returns down the right. The points come in pairs with opposite x, so a change on one side needs
 * the same change on the other.
 */
const HEART = [
  [0, -0.95],
  [-0.58, -0.4],
  [-0.94, 0.1],
  [-0.92, 0.5],
  [-0.66, 0.78],
  [-0.3, 0.78],
  [0, 0.5],
  [0.3, 0.78],
  [0.66, 0.78],
  [0.92, 0.5],
  [0.94, 0.1],
  [0.58, -0.4],
];

/** A heart of fire in a cage of cooled stone. */
function emberHeart(m) {
  // The dark heart is larger and thinner, the red one smaller and thicker. It therefore shows as a
  // rim round the fire and doesn't cover it. The flames follow at depths 0.3 and 0.38, the
  // brighter one in front.
  m.plate(scaled(HEART, 1.18), 0.34, '#4a3f48', { bevel: 0.1 });
  m.plate(scaled(HEART, 0.94), 0.5, { colour: '#f2502a', glow: 0.25, rough: 0.3 }, { bevel: 0.08 });
  m.at(0, -0.08, 0.3, () => m.plate(scaled(FLAME, 0.72), 0.14, { colour: '#ffa83a', glow: 0.4 }, { bevel: 0.05 }));
  m.at(0, -0.22, 0.38, () => m.plate(scaled(FLAME, 0.4), 0.14, { colour: '#ffe27a', glow: 0.5 }, { bevel: 0.04 }));
}

function frostAegis(m) {
  m.plate(scaled(SHIELD, 1.18), 0.28, P.silver, { bevel: 0.1 });
  m.plate(scaled(SHIELD, 0.96), 0.4, { colour: '#6fc0ee', rough: 0.15, glow: 0.1 }, { bevel: 0.08, foot: '#2f78c0' });
  // Six rays start from one point at 60 degrees to each other and taper from 0.07 to 0.03. The
  // ball that follows hides the clumsy middle where they overlap.
  for (let i = 0; i < 6; i++)
    m.at(0, 0.05, 0.28, { roll: i * 60 }, () =>
      m.beam([0, 0, 0], [0, 0.56, 0], 0.07, '#f4fbff', { glow: 0.2, end: 0.03 }),
    );
  m.at(0, 0.05, 0.32, () => m.ball(0, 0, 0, 0.15, '#f4fbff', { glow: 0.3 }));
  for (const side of SIDES)
    m.at(side * 0.72, 0.72, 0, { roll: side * -30 }, () => m.crystal(0, 0, 0, 0.16, 0.6, '#b5ecff'));
}

/** A satchel with a bedroll and a flask. */
function travellersKit(m) {
  m.at(0, -0.95, 0, { turn: -16 }, () => {
    m.box(0, 0, 0, 1.7, 1.25, 0.8, '#a4643c', { bevel: 0.2, shade: 0.3 });
    m.box(0, 0.62, 0.08, 1.78, 0.68, 0.86, '#bf7d4c', { bevel: 0.18 });
    for (const side of SIDES) {
      m.box(side * 0.48, 0.14, 0.42, 0.2, 1.02, 0.16, P.darkWood, { bevel: 0.04 });
      m.box(side * 0.48, 0.5, 0.5, 0.3, 0.24, 0.1, P.gold, { bevel: 0.04 });
    }
    // A roll of 90 degrees turns the drums on their side, so y now measures along the bedroll. It
    // runs from -0.95 to 0.95, and the dark end discs stand out by 0.02 and 0.03. At height 1.5
    // with radius 0.3 it sinks 0.1 into the flap below.
    m.at(0, 1.5, 0, { roll: 90 }, () => {
      m.drum(0, -0.95, 0, 0.3, 1.9, P.teal, { sides: 18 });
      for (const y of [-0.5, 0.34]) m.drum(0, y, 0, 0.32, 0.14, P.darkWood, { sides: 18 });
      for (const y of [-0.97, 0.93]) m.drum(0, y, 0, 0.16, 0.05, tone(P.teal, 0.7), { sides: 16 });
    });
    m.at(0.98, 0.12, 0.2, () => {
      m.drum(0, 0, 0, 0.25, 0.55, '#6fd0a8', { sides: 16, rough: 0.2 });
      m.drum(0, 0.54, 0, 0.12, 0.2, P.plank, { sides: 10 });
    });
  });
}

function midnightPrism(m) {
  m.at(0, 0, 0, { turn: 30 }, () => {
    // Four sides turn this profile into two pyramids set base to base. The widest point is at
    // height 0.95, which the start at -0.95 brings to 0, the centre of the gold ring.
    m.lathe(
      0,
      -0.95,
      0,
      [
        [0, 0],
        [0.72, 0.95],
        [0, 1.9],
      ],
      { colour: '#5a3fb0', rough: 0.1, glow: 0.15 },
      { sides: 4, shade: 0.5 },
    );
    m.lathe(
      0,
      -0.62,
      0,
      [
        [0, 0],
        [0.5, 0.62],
        [0, 1.24],
      ],
      { colour: '#b88aff', rough: 0.1, glow: 0.4 },
      { sides: 4 },
    );
  });
  m.at(0, 0, 0, { roll: 20, pitch: 14 }, () => m.ring(0, 0, 0, 1.06, 0.07, P.gold, { sides: 40 }));
  for (const [x, y, r] of [
    [-0.82, 0.7, 0.15],
    [0.85, 0.82, 0.11],
    [0.78, -0.72, 0.13],
  ])
    m.at(x, y, 0.3, () => m.plate(star(4, r * 1.7, r * 0.5), 0.08, { colour: '#fff0b8', glow: 0.4 }, { bevel: 0.02 }));
}

function tidalHourglass(m) {
  for (const y of [-1.12, 0.9]) m.drum(0, y, 0, 0.74, 0.22, P.gold, { sides: 8 });
  // The profile is the same upside down about height 0.9: the neck lies from 0.86 to 0.94 and the
  // shoulders at 0.3 and 1.5. It is stored without its ends, and the lathe call adds a point at
  // radius 0 below and above to close the glass.
  const bulb = [
    [0.56, 0],
    [0.56, 0.3],
    [0.1, 0.86],
    [0.1, 0.94],
    [0.56, 1.5],
    [0.56, 1.8],
  ];
  m.lathe(0, -0.9, 0, [[0, 0], ...bulb, [0, 1.8]], '#cfeef4', { sides: 22, rough: 0.1, glass: true, opacity: 0.32 });
  m.lathe(
    0,
    -0.88,
    0,
    [
      [0.5, 0],
      [0.5, 0.26],
      [0.2, 0.52],
      [0, 0.56],
    ],
    { colour: '#2fb0d8', glow: 0.15 },
    { sides: 20 },
  );
  // The upper filling narrows to 0.06 at the neck and stays inside the glass: at its top it is 0.4
  // wide where the glass measures about 0.46. The middle of its surface dips from 0.46 to 0.42, as
  // if it were draining.
  m.lathe(
    0,
    0.02,
    0,
    [
      [0.06, 0],
      [0.4, 0.46],
      [0, 0.42],
    ],
    { colour: '#2fb0d8', glow: 0.15 },
    { sides: 20 },
  );
  // The falling stream ends inside both fillings: the lower heap rises to -0.32 and the upper one
  // starts at 0.02. The posts that follow stand at 0.64, between the glass at 0.56 and the rim of
  // the caps at 0.74.
  m.beam([0, -0.45, 0], [0, 0.06, 0], 0.03, '#8fe4f6');
  m.around(0, 0, 0, 3, () => m.beam([0, -0.95, 0.64], [0, 0.95, 0.64], 0.075, P.gold), 40);
}

function solarCrown(m) {
  m.at(0, -0.45, 0, { pitch: 10 }, () => {
    // No point of this profile touches radius 0, so the band stays open in the middle like a real
    // crown. The last points run down the inner wall.
    m.lathe(
      0,
      0,
      0,
      [
        [0.86, 0],
        [0.98, 0.05],
        [0.98, 0.34],
        [0.86, 0.36],
        [0.82, 0.05],
      ],
      P.gold,
      { sides: 34 },
    );
    // Of nine spikes, every third is tall, at places 0, 3 and 6, which are 120 degrees apart. The
    // same test picks the height of the ball and its coral colour, so the three conditions have to
    // change together.
    m.around(0, 0.3, 0, 9, (i) => {
      m.beam([0, 0, 0.92], [0, i % 3 ? 0.5 : 0.86, 1], 0.15, P.gold, { end: 0.03, sides: 8 });
      m.ball(0, i % 3 ? 0.55 : 0.92, 1, 0.085, i % 3 ? P.gold : P.coral, { sides: 10 });
    });
    m.at(0, 0.2, 1, () => m.plate(star(8, 0.36, 0.2), 0.12, { colour: '#ffe27a', glow: 0.4 }, { bevel: 0.04 }));
    m.at(0, 0.2, 1.08, () => m.ball(0, 0, 0, 0.13, P.coral));
  });
}

function skyWings(m) {
  // The negative x scale turns the one outline of the wing into its mirror image for the left
  // side. The gem in the middle is 0.27 wide to each side and covers the roots, which start at
  // 0.16.
  for (const side of SIDES)
    m.at(side * 0.16, -0.42, 0, { scale: [side * 0.98, 1.02, 1], roll: side * 2 }, () => {
      m.plate(WING, 0.2, '#f6f9fd', { bevel: 0.07, foot: '#9fc6ea' });
      m.at(0.06, -0.02, 0.14, { scale: 0.6 }, () => m.plate(WING, 0.16, '#cfe6f8', { bevel: 0.05 }));
    });
  m.at(0, -0.25, 0.22, () => {
    m.ball(0, 0, 0, [0.27, 0.36, 0.18], P.wonder, { sides: 18 });
    m.ring(0, 0, 0, 0.36, 0.075, P.gold, { upright: true });
  });
}

/** An astrolabe's heart: what a whole season of relics leads to. */
function seasonRelic(m) {
  m.ball(0, 0, 0, 0.42, { colour: '#ff9a3a', glow: 0.6, rough: 0.2 }, { sides: 22 });
  // Each ring carries its ball at distance r within the same tilt, so the ball stays on the ring
  // whatever the angles are. The silver and coral ring is recognised by its radius of exactly
  // 0.92. If that number changes here, both comparisons below must change too.
  for (const [r, pitch, roll] of [
    [0.72, 62, 10],
    [0.92, 20, 40],
    [1.12, 78, -24],
  ])
    m.at(0, 0, 0, { pitch, roll }, () => {
      m.ring(0, 0, 0, r, 0.065, r === 0.92 ? P.silver : P.gold, { sides: 42 });
      m.ball(r, 0, 0, 0.12, r === 0.92 ? P.coral : P.wonder, { sides: 12 });
    });
}

/**
 * Four columns and three rows make twelve places. Nine relics fill the first ones, and the three
 * nulls keep the list at the size of the grid, so a new relic can take one of them without moving
 * the rest.
 */
export const sheets = {
  relics: {
    columns: 4,
    rows: 3,
    stage: { ...ICON, passes: 28 },
    cells: [
      compass,
      emberHeart,
      frostAegis,
      travellersKit,
      midnightPrism,
      tidalHourglass,
      solarCrown,
      skyWings,
      seasonRelic,
      null,
      null,
      null,
    ],
  },
};
