/** Medals of the branches, crests of the heroes' powers, and the badges of the seasons. */
import { laurel, mirrored, shield, star } from '../../kit/emblems.js';
import { cog } from '../../kit/things.js';
import { P, mix, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Ordered from lowest to highest, since medals pick by level and badges by tier.
 */
const METALS = [{ colour: '#cf8448', metal: 0.4, rough: 0.3 }, { colour: '#d3dde6', metal: 0.3, rough: 0.3 }, P.gold];
/**
 * The drum starts at its own origin and the pitch turns it towards us, so it grows forwards: z is
 * the back and z + depth the front.
 */
const facing = (m, z, r, depth, paint, look = {}) =>
  m.at(0, 0, z, { pitch: 90 }, () => m.drum(0, 0, 0, r, depth, paint, { sides: 40, ...look }));

/** A wing of four feathers to the right of the origin. */
function wing(m, size, paint) {
  // Lean and length of each feather, from the top one down. Each next one lies 0.03 * size further
  // back, so the upper feathers cover the lower, and since thickness and bevel follow the size
  // too, the wing keeps its proportions.
  for (const [i, [lean, long]] of [
    [-52, 0.72],
    [-74, 0.86],
    [-96, 0.74],
    [-118, 0.54],
  ].entries())
    m.at(0, 0, -i * 0.03 * size, { roll: lean }, () =>
      m.plate(
        [
          [-0.11, 0],
          [0.11, 0],
          [0.15, long * 0.7],
          [0, long],
          [-0.12, long * 0.74],
        ].map(([x, y]) => [x * size, y * size]),
        0.1 * size,
        i % 2 ? tone(paint, 0.88) : paint,
        { bevel: 0.03 * size },
      ),
    );
}

/* --- Distinctions ------------------------------------------------------------------------------------------------------- */

const BRANCHES = [
  /* Infantry: crossed blades. */
  {
    ribbon: P.coral,
    // The two blades pivot about the same point, and the offset of 0.04 forwards or back keeps
    // them from sharing one plane where they cross. Guard and grip take the metal of the medal;
    // the other two signs ignore it.
    sign(m, metal) {
      for (const side of [-1, 1])
        m.at(0, 0, side * 0.04, { roll: side * 42 }, () => {
          m.plate(
            [
              [-0.09, -0.28],
              [0.09, -0.28],
              [0.09, 0.42],
              [0, 0.58],
              [-0.09, 0.42],
            ],
            0.1,
            P.white,
            { bevel: 0.03 },
          );
          m.box(0, -0.36, 0, 0.34, 0.1, 0.14, metal, { bevel: 0.03 });
          m.box(0, -0.56, 0, 0.09, 0.22, 0.1, metal, { bevel: 0.02 });
        });
    },
  },
  /* Armour: a wheel in a shield. */
  {
    ribbon: '#3f78c0',
    sign(m) {
      m.plate(shield(0.52), 0.1, P.white, { bevel: 0.03 });
      cog(m, 0, 0.02, 0.08, 0.34, P.steel, { teeth: 8, thick: 0.1 });
    },
  },
  /* Air: wings. */
  {
    ribbon: P.teal,
    // The star comes last and covers the place where the two wings meet.
    sign(m) {
      mirrored(m, () => m.at(0.08, -0.06, 0, () => wing(m, 0.72, P.white)));
      m.plate(star(5, 0.24, 0.11), 0.16, P.coral, { bevel: 0.03 });
    },
  },
];

/**
 * Takes a branch and a level and returns the function that draws the cell, so nothing is drawn
 * while the table of sheets is built.
 */
const medal =
  ({ ribbon, sign }, level) =>
  (m) => {
    const metal = METALS[level];
    // The ribbon starts at x = 0.3 and leans 18 degrees inwards over its length of 0.92, ending
    // near x = 0.02, so it meets its mirror image at the top.
    mirrored(m, () =>
      m.at(0.3, 0.38, -0.1, { roll: 18 }, () => {
        m.box(0, 0, 0, 0.44, 0.92, 0.1, ribbon, { bevel: 0.03 });
        m.box(0, 0, 0.02, 0.12, 0.92, 0.1, P.white, { bevel: 0.02 });
      }),
    );
    m.at(0, -0.3, 0, () => {
      /* Silver has rays behind it, gold more of them. */
      if (level) m.plate(star(level === 1 ? 8 : 12, 1.02, 0.78), 0.14, tone(metal, 0.9), { bevel: 0.04 });
      facing(m, -0.06, 0.82, 0.24, metal, { bevel: 0.07 });
      // The outer disc ends at 0.18 and this one at 0.2, so the darker field shows; the sign then
      // sits in front, at 0.26.
      facing(m, 0.14, 0.64, 0.06, tone(metal, 0.72));
      m.at(0, 0, 0.26, () => sign(m, metal));
    });
  };

/* --- Crests of the powers ------------------------------------------------------------------------------------------------ */

const crest = (colour, sign) => (m) => {
  // A star whose inner and outer radius are equal has its six corners on one circle, which makes a
  // hexagon.
  const hexagon = (r) => star(3, r, r).map(([x, y]) => [x, y]);
  m.plate(hexagon(1.18), 0.3, P.gold, { bevel: 0.08 });
  m.plate(hexagon(0.98), 0.42, tone(colour, 0.62), { bevel: 0.06 });
  // Signs get a pale, glowing tint of the crest's own colour, which stands out from the darkened
  // field. Fury brings its own paints instead.
  m.at(0, 0, 0.28, () => sign(m, { colour: mix(colour, '#ffffff', 0.55), rough: 0.3, glow: 0.3 }));
};
const bolt = [
  [0.14, 0.66],
  [-0.38, -0.1],
  [-0.04, -0.1],
  [-0.16, -0.68],
  [0.38, 0.12],
  [0.05, 0.12],
];

const CRESTS = [
  /* wave */
  crest('#9a6cf4', (m, paint) => {
    /* Three rolling waves, the middle one broader. */
    for (const [y, half] of [
      [0.4, 0.5],
      [0, 0.72],
      [-0.4, 0.5],
    ]) {
      // One edge of the wave in 25 points from -half to half; `side` moves it 0.1 down or up, so
      // the band is 0.2 thick. The sine depends on x alone, so the three waves swing in step.
      const edge = (side) =>
        Array.from({ length: 25 }, (_, i) => {
          const x = (i / 12 - 1) * half;
          return [x, y + 0.1 * Math.sin(x * 8.7) + side * 0.1];
        });
      // The upper edge is reversed so that the outline goes there and back; otherwise it would
      // cross itself.
      m.plate([...edge(-1), ...edge(1).reverse()], 0.2, paint, { bevel: 0.04 });
    }
  }),
  /* shield */
  crest('#2fb4dc', (m, paint) => {
    m.plate(shield(0.62), 0.16, paint, { bevel: 0.05 });
    m.at(0, 0.02, 0.1, () => m.plate(shield(0.36), 0.1, '#2f90c0', { bevel: 0.03 }));
  }),
  /* heal */
  crest('#3fc47a', (m, paint) => {
    // Boxes stand on their y, so each bar starts at minus half its height, -0.19 and -0.54, to
    // centre the cross.
    m.box(0, -0.19, 0, 1.08, 0.38, 0.2, paint, { bevel: 0.08 });
    m.box(0, -0.54, 0, 0.38, 1.08, 0.2, paint, { bevel: 0.08 });
  }),
  /* strike */
  crest('#f08a24', (m, paint) => {
    m.plate(star(4, 0.74, 0.2), 0.18, paint, { bevel: 0.05 });
    m.at(0, 0, 0.04, { roll: 45 }, () => m.plate(star(4, 0.46, 0.16), 0.18, '#fff4d0', { bevel: 0.04, glow: 0.3 }));
  }),
  /* fury */
  crest('#e0402c', (m) => {
    const flame = [
      [0, 0.78],
      [-0.14, 0.36],
      [-0.42, 0.12],
      [-0.5, -0.24],
      [-0.3, -0.58],
      [0, -0.66],
      [0.3, -0.58],
      [0.5, -0.24],
      [0.44, 0.2],
      [0.28, 0.02],
      [0.18, 0.4],
    ];
    m.plate(flame, 0.18, '#ffb03c', { bevel: 0.05, glow: 0.3 });
    // At 0.52 of the size and lowered by 0.22 the inner flame spans -0.56 to 0.19, inside the foot
    // of the outer one.
    m.at(0, -0.22, 0.08, { scale: 0.52 }, () => m.plate(flame, 0.2, '#fff0b0', { bevel: 0.05, glow: 0.5 }));
  }),
  /* haste */
  crest('#e8b418', (m, paint) => m.plate(bolt, 0.2, paint, { bevel: 0.05 })),
];

/* --- Badges of the seasons ------------------------------------------------------------------------------------------------ */

const SEASONS = [
  /* A dawn over ashes. */
  {
    field: '#8a3426',
    accent: '#ff8a2c',
    sign(m) {
      m.at(0, -0.16, 0, () => {
        for (let i = -3; i <= 3; i++)
          m.at(0, 0, 0, { roll: i * 26 }, () =>
            m.at(0, 0.42, 0, () =>
              m.plate(
                [
                  [-0.09, 0],
                  [0.09, 0],
                  [0, i % 2 ? 0.2 : 0.3],
                ],
                0.1,
                '#ffc04a',
                { bevel: 0.02, glow: 0.3 },
              ),
            ),
          );
        // Points over half a circle; the closing line from the last to the first forms the flat
        // horizon.
        m.plate(
          Array.from({ length: 17 }, (_, i) => [
            Math.cos((i * Math.PI) / 16) * 0.36,
            Math.sin((i * Math.PI) / 16) * 0.36,
          ]),
          0.14,
          '#ffd868',
          { bevel: 0.03, glow: 0.3 },
        );
        m.box(0, -0.14, 0, 1, 0.12, 0.14, '#f4ead6', { bevel: 0.03 });
        m.box(0, -0.32, 0, 0.64, 0.1, 0.14, '#f4ead6', { bevel: 0.03 });
      });
    },
  },
  /* A tide of iron: an anchor. */
  {
    field: '#1f5470',
    accent: '#4fb8c8',
    sign(m) {
      const iron = { colour: '#dfe9f0', metal: 0.25, rough: 0.3 };
      m.ring(0, 0.42, 0, 0.13, 0.06, iron, { upright: true });
      m.box(0, -0.5, 0, 0.13, 0.82, 0.13, iron, { bevel: 0.04 });
      m.box(0, 0.08, 0, 0.56, 0.12, 0.13, iron, { bevel: 0.04 });
      // The arc runs from 200 to 340 degrees, so it is centred on the bottom and touches the foot
      // of the shaft at -0.5. The flukes below sit near its two ends.
      m.at(0, -0.08, 0, { roll: 200 }, () => m.ring(0, 0, 0, 0.42, 0.075, iron, { upright: true, arc: 140 }));
      mirrored(m, () => m.at(0.42, -0.2, 0, { roll: -20 }, () => m.cone(0, 0, 0, 0.13, 0.2, iron, { sides: 8 })));
    },
  },
  /* The polar night: a snowflake. */
  {
    field: '#34508c',
    accent: '#a8dcf8',
    sign(m) {
      const ice = { colour: '#eefaff', rough: 0.25, glow: 0.22 };
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { roll: i * 60 }, () => {
          m.box(0, 0, 0, 0.1, 0.58, 0.12, ice, { bevel: 0.03 });
          // Mirrors within the turned frame, so the twigs branch to both sides of their own arm.
          mirrored(m, () =>
            m.at(0, 0.3, 0, { roll: -48 }, () => m.box(0, 0, 0, 0.08, 0.22, 0.12, ice, { bevel: 0.02 })),
          );
        });
      m.ball(0, 0, 0.04, 0.12, ice);
    },
  },
  /* The prismatic storm: a bolt before a crystal. */
  {
    field: '#5a3490',
    accent: '#e07ae8',
    sign(m) {
      // The crystals fan out from a common foot. A lean of 0 also selects the greater height, 1.1.
      for (const [lean, paint] of [
        [34, '#ff6f9a'],
        [0, '#63d8f0'],
        [-34, '#ffd85a'],
      ])
        m.at(0, -0.48, -0.06, { roll: lean }, () => m.crystal(0, 0, 0, 0.18, lean ? 0.85 : 1.1, paint, { glow: 0.2 }));
      m.at(0, -0.06, 0.16, { scale: 0.62 }, () => m.plate(bolt, 0.16, P.white, { bevel: 0.04, glow: 0.4 }));
    },
  },
];

/** Tier 0 is a plain badge in bronze; each further one gains a better metal and a finer frame. */
const badge =
  ({ field, accent, sign }, tier) =>
  (m) => {
    // Four tiers share three metals, so tiers 2 and 3 are both gold.
    const metal = METALS[Math.min(2, tier)];
    // The badge shrinks as its frame grows, to leave room for it, and the top tier also moves down
    // to make way for its crown. The list needs one scale per tier.
    m.at(0, tier === 3 ? -0.1 : 0, 0, { scale: [1, 0.92, 0.86, 0.84][tier] }, () => {
      if (tier === 1) mirrored(m, () => m.at(0.62, -0.05, -0.12, () => wing(m, 0.95, tone(metal, 0.95))));
      if (tier >= 2)
        laurel(m, { paint: tier === 3 ? P.gold : P.leaf, light: tier === 3 ? '#ffd978' : P.lightLeaf, r: 1.16 });
      if (tier === 3) {
        // The squared term lowers the outer spikes, 0.96, 0.93 and 0.84 from the middle out, and
        // the roll spreads them.
        for (let i = -2; i <= 2; i++)
          m.at(i * 0.24, 0.96 - 0.03 * i * i, 0, { roll: -i * 9 }, () => {
            m.plate(
              [
                [-0.14, 0],
                [0.14, 0],
                [0, i % 2 ? 0.3 : 0.42],
              ],
              0.16,
              P.gold,
              { bevel: 0.03 },
            );
            m.ball(0, i % 2 ? 0.32 : 0.44, 0, 0.07, accent, { sides: 10, glow: 0.3 });
          });
      }
      m.plate(shield(1.02), 0.28, metal, { bevel: 0.08 });
      m.plate(shield(0.84), 0.38, field, { bevel: 0.05 });
      m.at(0, 0.06, 0.24, { scale: 0.98 }, () => sign(m));
      // One star more than the tier number, centred on the middle: tier 3 gives x = -0.36, -0.12,
      // 0.12 and 0.36. The outer ones sit higher, -0.83 against -0.93, in a shallow bow.
      for (let i = 0; i <= tier; i++)
        m.at((i - tier / 2) * 0.24, -0.98 + 0.1 * Math.abs(i - tier / 2), 0.24, () =>
          m.plate(star(5, 0.15, 0.07), 0.1, accent, { bevel: 0.02, glow: 0.2 }),
        );
    });
  };

/**
 * The cells come branch by branch from bronze to gold, and season by season from tier 0 to 3, so 3
 * x 3 and 4 x 4 fill their sheets. A new branch or season needs another row.
 */
export const sheets = {
  distinctions: {
    columns: 3,
    rows: 3,
    cell: 128,
    stage: ICON,
    cells: BRANCHES.flatMap((branch) => METALS.map((_, level) => medal(branch, level))),
  },
  crests: { columns: 3, rows: 2, cell: 128, stage: ICON, cells: CRESTS },
  insignia: {
    columns: 4,
    rows: 4,
    cell: 192,
    stage: { ...ICON, azimuth: 8, elevation: 8, outline: 0.022 },
    cells: SEASONS.flatMap((season) => [0, 1, 2, 3].map((tier) => badge(season, tier))),
  },
};
