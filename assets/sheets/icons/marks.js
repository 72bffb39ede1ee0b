/** The game's own crest, the icon of the installed application, and the shields of the alliances. */
import { FLAME, mirrored, shield, star } from '../../kit/emblems.js';
import { P, tone } from '../../studio/palette.js';
import { ICON } from '../../studio/stages.js';

const ROYAL = '#2456b4';

/** An arm of the whirl: it winds inwards and grows thinner. */
function arm(reach, wide) {
  // One edge of the arm has 22 points, with t running from exactly 0 to exactly 1. Called with -1
  // and 1, it gives the inner and the outer edge of the same spiral.
  const edge = (side) =>
    Array.from({ length: 22 }, (_, i) => {
      const t = i / 21;
      // The middle line runs from 0.1 to 1 times reach. The sine adds the half width: about 0.31
      // of wide at the start, all of it near t 0.47 and practically none at the tip. The cap at 1
      // matters, because just beyond it the sine turns negative, and a negative number raised to
      // 0.7 is NaN.
      const r = reach * (0.1 + 0.9 * t) + side * wide * Math.sin(Math.PI * Math.min(1, t * 0.94 + 0.06)) ** 0.7;
      // The arm turns through 3.3 radians, about 189 degrees. Sine goes to x and cosine to y, so
      // angle 0 points straight up.
      const angle = t * 3.3;
      return [Math.sin(angle) * r, Math.cos(angle) * r];
    });
  // The second edge is reversed so that the outline runs out along one side and back along the
  // other. In the same direction, the two would cross and fold the shape.
  return [...edge(-1), ...edge(1).reverse()];
}

/** The gate between the worlds: a ring of stones round a bright whirl. */
function gate(m, r) {
  // Measures are multiples of r, so the gate can be resized as one, while the depths stay fixed.
  // The arms reach 0.74 r and stay clear of the stones, which span 0.84 r to 1.14 r and cover the
  // edge of the disc at 0.92 r.
  m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, r * 0.92, 0.1, '#38147c', { sides: 40, glow: 0.1 }));
  for (let i = 0; i < 4; i++)
    m.at(0, 0, 0.13, { roll: i * 90 }, () =>
      m.plate(arm(r * 0.74, r * 0.085), 0.07, i % 2 ? '#b98cff' : '#efe0ff', { bevel: 0.02, glow: 0.55, shade: 0 }),
    );
  m.ball(0, 0, 0.14, [r * 0.2, r * 0.2, 0.1], '#ffffff', { glow: 0.9 });
  // Twelve stones stand 30 degrees apart. Those at 0, 90, 180 and 270 degrees are gold, because i
  // % 3 is 0 there. A stone is 0.42 r wide and the circle offers about 0.44 r for each at its
  // inner edge, so more or wider stones would overlap.
  for (let i = 0; i < 12; i++)
    m.at(0, 0, 0.1, { roll: i * 30 }, () =>
      m.box(0, r * 0.84, 0, r * 0.42, r * 0.3, 0.26, i % 3 ? '#f3e6cf' : P.gold, { bevel: 0.05 }),
    );
}

function crest(m) {
  m.at(0, -0.1, 0, () => {
    m.plate(shield(1.16), 0.32, P.gold, { bevel: 0.09 });
    m.plate(shield(0.98), 0.44, ROYAL, { bevel: 0.06 });
    m.at(0, 0.14, 0.22, () => gate(m, 0.68));
    m.at(0, -0.77, 0.25, () => m.plate(star(5, 0.16, 0.075), 0.1, P.gold, { bevel: 0.03 }));
    /* A crown on the upper edge. */
    for (let i = -1; i <= 1; i++)
      m.at(i * 0.3, 1.06 - 0.1 * Math.abs(i), 0.04, { roll: -i * 14 }, () => {
        // The middle point has i 0, which counts as false and selects the taller spike of 0.36.
        // Both neighbours take 0.27, sit 0.1 lower and lean outwards by 14 degrees. The jewels sit
        // 0.01 to 0.02 above the tips.
        m.plate(
          [
            [-0.17, 0],
            [0.17, 0],
            [0, i ? 0.27 : 0.36],
          ],
          0.2,
          P.gold,
          { bevel: 0.04 },
        );
        m.ball(0, i ? 0.28 : 0.38, 0, 0.075, i ? '#ff6a55' : '#8f6cf0', { sides: 12, glow: 0.2 });
      });
  });
}

/** Fills the whole square behind the crest, for systems that cut icons into their own shape. */
function onEnamel(canvas) {
  const { width: size } = canvas;
  const context = canvas.getContext('2d');
  // From here on, new paint goes beneath what the canvas already holds, so the background is
  // painted from front to back: the crest is there, then come the rays, then the gradient. With
  // the gradient first, the rays would vanish under it. The mode is set before save and therefore
  // still holds after restore.
  context.globalCompositeOperation = 'destination-over';
  context.save();
  context.translate(size / 2, size / 2);
  context.fillStyle = '#ffffff14';
  for (let i = 0; i < 12; i++) {
    // The turns add up, and twelve of 30 degrees close the circle. A ray is about 15 degrees wide,
    // which leaves gaps of the same width. Its length is the full size of the canvas, more than
    // the 0.71 from the centre to a corner, so the rays run off the edges.
    context.rotate(Math.PI / 6);
    context.beginPath();
    context.moveTo(0, 0);
    context.lineTo(-size * 0.13, -size);
    context.lineTo(size * 0.13, -size);
    context.fill();
  }
  context.restore();
  // The light starts a little above the centre, at 0.42 of the height. The outer circle has a
  // radius of 0.75 of the size and so takes in the corners. Only the width is read, so the canvas
  // has to be square.
  const light = context.createRadialGradient(size / 2, size * 0.42, 0, size / 2, size / 2, size * 0.75);
  light.addColorStop(0, '#4f8df0');
  light.addColorStop(0.55, '#2a5cc0');
  light.addColorStop(1, '#173a86');
  context.fillStyle = light;
  context.fillRect(0, 0, size, size);
  return canvas;
}

/* --- Alliances ------------------------------------------------------------------------------------------------------------ */

/** Ember: a burning shield with sharp shoulders. */
function ash(m) {
  m.at(0, -0.06, 0, () => {
    mirrored(m, () => {
      // These tongues of fire stand behind the shield at depth -0.08, and only their tips look out
      // past its edge. They shrink from 1 to 0.68 and tilt further out on the way down.
      for (const [x, y, roll, size] of [
        [0.78, 0.5, -28, 1],
        [0.84, 0.06, -48, 0.86],
        [0.72, -0.34, -66, 0.68],
      ])
        m.at(x, y, -0.08, { roll, scale: size }, () =>
          m.plate(
            [
              [-0.2, -0.1],
              [0.2, -0.1],
              [0.1, 0.3],
              [0, 0.62],
              [-0.16, 0.24],
            ],
            0.16,
            '#ff8a2c',
            { bevel: 0.04, glow: 0.15 },
          ),
        );
    });
    m.plate(shield(1.04), 0.3, P.gold, { bevel: 0.08 });
    m.plate(shield(0.87), 0.42, '#a52a1e', { bevel: 0.05 });
    m.at(0, -0.04, 0.26, { scale: 0.78 }, () => m.plate(FLAME, 0.18, '#ff7a24', { bevel: 0.05, glow: 0.2 }));
    // The inner flame is smaller, brighter and 0.1 further forward than the outer one. It also
    // sits lower, so the hot core lies near the foot of the fire.
    m.at(0, -0.2, 0.36, { scale: 0.46 }, () => m.plate(FLAME, 0.2, '#ffe08a', { bevel: 0.05, glow: 0.45 }));
  });
}

/** Ice: a silver shield that grows crystals, with a snowflake. */
function frost(m) {
  const ice = { colour: '#f2fbff', rough: 0.25, glow: 0.2 };
  m.at(0, -0.08, 0, () => {
    // The fan is symmetrical: equal x on both sides takes equal height and opposite lean. The feet
    // start at 0.32, behind the shield, and only the upper parts rise over its edge.
    for (const [x, lean, h] of [
      [-0.72, 24, 0.8],
      [-0.38, 11, 1],
      [0, 0, 1.16],
      [0.38, -11, 1],
      [0.72, -24, 0.8],
    ])
      m.at(x, 0.32, -0.08, { roll: lean }, () => m.crystal(0, 0, 0, 0.2, h, '#7fd6f8', { glow: 0.12 }));
    m.plate(shield(1.04), 0.3, { colour: '#dfe9f2', metal: 0.25, rough: 0.3 }, { bevel: 0.08 });
    m.plate(shield(0.87), 0.42, '#1f6fc0', { bevel: 0.05 });
    m.at(0, 0.04, 0.28, () => {
      // Six arms stand 60 degrees apart. Each is 0.6 long and carries a pair of twigs halfway up,
      // where one twig is drawn and mirrored. The ball at the centre covers the point where the
      // arms run into each other.
      for (let i = 0; i < 6; i++)
        m.at(0, 0, 0, { roll: i * 60 }, () => {
          m.box(0, 0, 0, 0.12, 0.6, 0.13, ice, { bevel: 0.03 });
          mirrored(m, () =>
            m.at(0.02, 0.3, 0, { roll: -46 }, () => m.box(0, 0, 0, 0.1, 0.24, 0.13, ice, { bevel: 0.03 })),
          );
        });
      m.ball(0, 0, 0.05, 0.13, ice);
    });
  });
}

/** Any other alliance: two halves that hold one star, above a scroll. */
function guild(m) {
  m.at(0, 0.06, 0, () => {
    m.plate(shield(1.08), 0.3, P.gold, { bevel: 0.08 });
    for (const [side, paint] of [
      [-1, P.teal],
      [1, '#2f4f8c'],
    ])
      m.plate(
        shield(0.9).map(([x, y]) => [side < 0 ? Math.min(0, x) : Math.max(0, x), y]),
        0.42,
        paint,
        { bevel: 0.05 },
      );
    m.at(0, 0.16, 0.28, () => m.plate(star(5, 0.56, 0.26), 0.2, '#ffd257', { bevel: 0.06 }));
  });
  m.at(0, -0.8, 0.26, () => {
    // The tails lie 0.1 behind the band and begin at 0.58 from the middle, while the band reaches
    // 0.75, so the joint is covered. The corner at 0.22 between two at 0.36 cuts the notch.
    mirrored(m, () =>
      m.at(0.78, -0.1, -0.1, { roll: 8 }, () =>
        m.plate(
          [
            [-0.2, -0.17],
            [0.36, -0.17],
            [0.22, 0],
            [0.36, 0.17],
            [-0.2, 0.17],
          ],
          0.1,
          tone(P.coral, 0.72),
          { bevel: 0.03 },
        ),
      ),
    );
    m.box(0, -0.18, 0, 1.5, 0.38, 0.14, P.coral, { bevel: 0.05 });
    for (const x of [-0.4, 0, 0.4]) m.ball(x, 0.01, 0.1, 0.075, P.gold, { sides: 12 });
  });
}

/**
 * The spread has to come first, so that the values after it replace those of ICON. TILE builds on
 * MARK in the same way and keeps its angles, so the crest is seen from the same side in the
 * installed icons.
 */
const MARK = { ...ICON, azimuth: 14, elevation: 10, outline: 0.022 };
const TILE = { ...MARK, width: 3.6, outline: 0.018 };

/**
 * One drawing of the crest serves three sheets. Those made as installed icons also pass through
 * onEnamel, which fills their background, while the plain crest has no such step.
 */
export const sheets = {
  crest: { cell: 256, stage: MARK, cells: [crest], png: true, file: 'crest.png' },
  'icon-192': { cell: 192, stage: TILE, retouch: onEnamel, cells: [crest], png: true, file: 'icon-192.png' },
  'icon-512': { cell: 512, stage: TILE, retouch: onEnamel, cells: [crest], png: true, file: 'icon-512.png' },
  ash: { cell: 256, stage: MARK, cells: [ash] },
  frost: { cell: 256, stage: MARK, cells: [frost] },
  guild: { cell: 256, stage: MARK, cells: [guild] },
};
