/** Small signs of activities: what a place shows when it is opened, and what nothing else shows. */
import { star } from '../../kit/emblems.js';
import { P } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

/**
 * Makes a plain record rather than a draw function, so one `cells` list can mix signs drawn here
 * with pictures borrowed from other sheets. The cell number counts from zero: `trail-kit` lists
 * nine cells and both 0, the escort, and 8, the banner, are taken from it. Reordering a borrowed
 * sheet therefore changes the sign shown here without any error.
 */
const from = (sheet, cell) => ({ from: sheet, cell });

/** What has to be done, ticked off. */
function tasks(m) {
  m.at(0, -0.08, 0, { turn: -12, roll: 3 }, () => {
    m.box(0, -1.16, 0, 1.86, 2.3, 0.22, P.wood, { bevel: 0.09 });
    // The board's front lies at z 0.11 and the paper reaches from 0.08 to 0.18, so it is sunk a
    // little into the wood and leaves no gap.
    m.box(0, -1, 0.13, 1.52, 1.9, 0.1, '#fdf6e2', { bevel: 0.04 });
    m.box(0, 0.86, 0.12, 0.94, 0.4, 0.26, '#9fb2cc', { metal: 0.4, rough: 0.3, bevel: 0.07 });
    for (const y of [0.4, -0.12, -0.64]) {
      m.at(-0.42, y, 0.22, () =>
        m.plate(
          [
            [-0.24, 0.04],
            [-0.12, 0.15],
            [-0.04, 0.03],
            [0.2, 0.28],
            [0.3, 0.17],
            [-0.04, -0.2],
          ],
          0.08,
          '#24915f',
          { bevel: 0.01 },
        ),
      );
      // The bar runs from y - 0.08 to y + 0.09, level with its tick, and starts at x -0.04, just
      // clear of the tick's right end at -0.12.
      m.box(0.32, y - 0.08, 0.2, 0.72, 0.17, 0.06, '#9db3d6', { bevel: 0.02 });
    }
  });
}

function calendar(m) {
  m.at(0, -0.06, 0, { turn: -14 }, () => {
    m.box(0, -1.05, 0, 2.1, 2.05, 0.3, '#fdf6e2', { bevel: 0.09 });
    // The band is wider and deeper than the page and ends at 1.04 where the page ends at 1, so it
    // wraps the upper edge on every side.
    m.box(0, 0.42, 0.03, 2.16, 0.62, 0.34, P.coral, { bevel: 0.09 });
    for (const x of [-0.58, 0.58]) m.drum(x, 0.78, 0.06, 0.11, 0.46, '#dfe7f2', { sides: 14, metal: 0.4, bevel: 0.04 });
    for (let i = 0; i < 9; i++) {
      const now = i === 4;
      // Column comes from the remainder and row from the quotient: i = 5 gives x 0.6 and y -0.4.
      // The middle day, i = 4, lands at x 0 and stands out thicker and in gold.
      const [x, y] = [-0.6 + 0.6 * (i % 3), 0.02 - 0.42 * Math.floor(i / 3)];
      m.box(x, y - 0.14, 0.18, 0.42, 0.28, now ? 0.14 : 0.06, now ? P.gold : '#9db3d6', { bevel: 0.03 });
    }
  });
}

/** A recording to be seen again. */
function film(m) {
  m.at(0, -0.1, 0, { turn: -14, roll: -3 }, () => {
    m.box(0, -1, 0, 2.2, 1.34, 0.34, '#2b3f74', { bevel: 0.09 });
    // The group's origin is the arm's left end, and the bar inside is shifted by about half its
    // length. The roll therefore swings the arm open from that end; without the shift it would
    // turn about its middle.
    m.at(-1.08, 0.36, 0, { roll: 13 }, () => {
      m.box(1.08, 0, 0, 2.2, 0.42, 0.36, '#fdf6e2', { bevel: 0.05 });
      for (let i = 0; i < 3; i++)
        m.at(0.36 + 0.72 * i, 0, 0.2, () =>
          m.plate(
            [
              [-0.2, 0.03],
              [0.1, 0.03],
              [0.3, 0.39],
              [0, 0.39],
            ],
            0.05,
            '#2b3f74',
            { bevel: 0.01 },
          ),
        );
    });
    m.at(0, -0.34, 0.2, () =>
      m.plate(
        [
          [-0.26, 0.4],
          [0.44, 0],
          [-0.26, -0.4],
        ],
        0.1,
        P.gold,
        { bevel: 0.03 },
      ),
    );
  });
}

/** A place on the map that somebody has marked. */
function pin(m) {
  m.at(0, 0.1, 0, { turn: -10 }, () => {
    m.drum(0, -1.3, 0, 0.62, 0.1, '#7fc45a', { sides: 28, bevel: 0.04 });
    // The wedge stands on its tip at y -1.2 and its flat top ends at 0.1. There the ball below is
    // wider than the wedge, so it swallows the two upper corners.
    m.at(0, -1.2, 0, () =>
      m.plate(
        [
          [0, 0],
          [0.74, 1.3],
          [-0.74, 1.3],
        ],
        0.5,
        P.coral,
        { bevel: 0.1 },
      ),
    );
    m.ball(0, 0.4, 0, [0.92, 0.92, 0.5], P.coral, { sides: 30 });
    // Pitched by 90, the drum faces the viewer as a disc. It ends at z 0.58, past the ball's front
    // at 0.5, so it isn't buried.
    m.at(0, 0.4, 0.36, { pitch: 90 }, () => m.drum(0, 0, 0, 0.44, 0.22, '#fdf6e2', { sides: 26, bevel: 0.06 }));
  });
}

/** An agreement with its seal. */
function contract(m) {
  m.at(0, 0, 0, { turn: -12, roll: 5 }, () => {
    m.box(0, -0.94, 0, 1.6, 1.9, 0.12, '#fbeecb', { bevel: 0.04 });
    for (const y of [-1, 0.98])
      m.at(-0.96, y, 0.06, { roll: -90 }, () => {
        m.drum(0, 0, 0, 0.22, 1.92, '#f0d9a4', { sides: 20, bevel: 0.05 });
        // The rod starts 0.12 before the roll and is 0.24 longer, so it sticks out equally at both
        // ends.
        m.drum(0, -0.12, 0, 0.1, 2.16, P.wood, { sides: 12 });
      });
    for (const y of [0.46, 0.16, -0.14]) m.box(0, y, 0.08, 1.06, 0.12, 0.05, '#b99a64', { bevel: 0.02 });
    m.at(0.36, -0.5, 0.12, { pitch: 90 }, () => m.drum(0, 0, 0, 0.34, 0.14, P.coral, { sides: 18, bevel: 0.05 }));
    m.at(0.36, -0.5, 0.28, () => m.plate(star(5, 0.19, 0.08), 0.05, '#ffd9cf', { bevel: 0.01 }));
  });
}

/** What allies write to each other. */
function chat(m) {
  // `side` is 1 or -1 and moves the tail and its tip to that side; the two upper points stay as
  // they are, so the outline runs the same way round in both cases.
  const bubble = (x, y, z, size, paint, side) =>
    m.at(x, y, z, { scale: size }, () => {
      m.box(0, -0.5, 0, 1.9, 1.2, 0.36, paint, { bevel: 0.18 });
      m.at(side * 0.5, -0.42, 0, () =>
        m.plate(
          [
            [-0.3, 0.1],
            [0.3, 0.1],
            [side * 0.42, -0.5],
          ],
          0.3,
          paint,
          { bevel: 0.03 },
        ),
      );
    });
  m.at(0, 0.05, 0, { turn: -10 }, () => {
    bubble(0.32, 0.42, -0.3, 0.92, '#5b9df0', 1);
    bubble(-0.2, -0.3, 0.2, 1, '#fdf6e2', -1);
    // The dots belong to the front bubble: -0.2 is its middle both across and in height, and z
    // 0.42 leaves them half sunk in its face at 0.38. Move them with it.
    for (const x of [-0.72, -0.2, 0.32]) m.ball(x, -0.2, 0.42, 0.14, '#2f62bd', { sides: 14 });
  });
}

/**
 * The blank lines part the cells into nine groups of eight, which fills all 72 places. Position is
 * the only link between a sign and its name, so put a new sign in place of an old one; an
 * insertion would shift every sign after it.
 */
export const sheets = {
  signs: {
    columns: 8,
    rows: 9,
    cell: 72,
    quality: 0.8,
    stage: ICON,
    /* `phone/kit/icons.ts` names them in this order. */
    cells: [
      tasks,
      calendar,
      film,
      pin,
      contract,
      from('factory-goods', 5),
      from('heirlooms-a', 3),
      from('trail-kit', 8),

      from('heirlooms-a', 11),
      from('trail-kit', 1),
      from('outskirts', 5),
      from('trail-kit', 6),
      from('trail-kit', 4),
      from('research-advanced', 12),
      from('passages', 3),
      from('factory-goods', 6),

      from('relics', 5),
      from('research', 3),
      from('factory-goods', 0),
      from('factory-goods', 3),
      from('research-advanced', 3),
      from('residents', 1),
      from('regiments', 3),
      from('outskirts', 0),

      from('eras', 2),
      from('landmarks', 4),
      from('landmarks', 7),
      from('relics', 8),
      from('research', 5),
      from('regiments', 0),
      from('research-advanced', 10),
      from('research-advanced', 14),

      from('regiments', 1),
      from('distinctions', 2),
      from('companions', 0),
      from('regiments', 5),
      from('distinctions', 5),
      from('regiments', 4),
      from('regiments', 6),
      from('research', 6),

      from('relics', 6),
      from('relics', 1),
      from('research', 1),
      from('heirlooms-a', 7),
      from('research-advanced', 11),
      from('heirlooms-a', 1),
      from('trail-kit', 0),
      from('research-advanced', 2),

      from('research-advanced', 13),
      from('titans', 0),
      from('trail-kit', 2),
      from('world', 8),
      from('storm-posts', 1),
      from('freight', 1),
      from('world', 1),
      from('research-advanced', 9),

      from('capitals', 7),
      from('provinces', 1),
      from('supplies', 6),
      from('caravans', 0),
      from('passages', 0),
      from('research', 13),
      from('dig-relics', 2),
      from('research', 9),

      chat,
      from('research-advanced', 4),
      from('research-advanced', 5),
      from('distinctions', 8),
      from('insignia', 7),
      from('landmarks', 11),
      from('trophies', 5),
      from('supplies', 5),
    ],
  },
};
