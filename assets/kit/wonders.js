/** What later ages build: solar leaves, crystal towers, islands in the air; and the skies above them. */
import { random } from '../studio/numbers.js';
import { P, tone } from '../studio/palette.js';
import { goldenDome } from './building.js';
import { pointedRoof } from './fortress.js';

export const WHITE = '#f1e9d8';
export const CELL = { colour: '#2a63ad', rough: 0.22, metal: 0.1, glow: 0.08 };

/** A leaf of solar cells on a stalk. */
export function sunLeaf(m, x, y, z, size, turn = 0, pitch = 52) {
  // The scale applies to everything inside, so the numbers below describe a leaf of size 1 and
  // also hold for the stalk's thickness.
  m.at(x, y, z, { turn, scale: size }, () => {
    m.beam([0, 0, 0], [0, 0.5, 0], 0.05, P.gold);
    // The tilt turns about the stalk's upper end, so a change of `pitch` swings the panel and
    // leaves the stalk upright.
    m.at(0, 0.52, 0, { pitch }, () => {
      m.box(0, 0, 0, 1.24, 0.07, 0.86, P.gold, { bevel: 0.03 });
      // Subtracting 1.5 and 1 centres the grid: the columns stand at -0.435, -0.145, 0.145 and
      // 0.435. Steps of 0.29 and 0.26 exceed the cells by 0.03, which leaves gold lines between
      // them. The tone runs through 0.9, 1 and 1.1 along the diagonals.
      for (let i = 0; i < 4; i++)
        for (let j = 0; j < 3; j++)
          m.box((i - 1.5) * 0.29, 0.05, (j - 1) * 0.26, 0.26, 0.03, 0.23, tone(CELL, 0.9 + 0.1 * ((i + j) % 3)), {
            bevel: 0.005,
            shade: 0,
          });
    });
  });
}

/** A round hall of white stone with a gold rim, lit windows and a garden on its roof. */
export function terrace(m, x, y, z, r, h, { seed = 1, garden = true, panes = P.coolWindow } = {}) {
  const next = random(seed);
  m.drum(x, y, z, r, h, WHITE, { top: r * 0.95, sides: 26, shade: 0.28 });
  // The layers overlap so that no gap opens: the rim runs from 0.04 below the wall's top to 0.1
  // above it, and the roof starts at 0.08 and ends at 0.13. The roof is narrower than the rim, so
  // a gold edge stays in view.
  m.drum(x, y + h - 0.04, z, r * 1.04, 0.14, P.gold, { sides: 30 });
  m.drum(x, y + h + 0.08, z, r * 0.98, 0.05, garden ? '#8cb85a' : WHITE, { sides: 26, bevel: 0.01 });
  // The number grows with the girth, so windows keep about 0.67 units from centre to centre at any
  // radius; a hall with `r` 2 gets 18.
  const count = Math.round(r * 9);
  // The wall tapers from `r` to 0.95 `r`, and 0.965 `r` lies between the two. `panes` has to be a
  // paint object, because spreading a plain colour string would lose the colour.
  m.around(x, y + h * 0.34, z, count, () =>
    m.box(0, 0, r * 0.965, 0.24, h * 0.4, 0.09, { ...panes, glow: 0.35 }, { bevel: 0.03 }),
  );
  if (garden)
    for (let i = 0; i < r * 9; i++) {
      // 6.3 is just over a full turn in radians, so shrubs can land anywhere around the edge.
      // Angle and size draw from the same generator, so an extra draw here changes the rest of the
      // garden.
      const a = next() * 6.3;
      m.rock(
        x + Math.sin(a) * r * 0.88,
        y + h + 0.16,
        z + Math.cos(a) * r * 0.88,
        0.12 + 0.1 * next(),
        i % 3 ? P.lightLeaf : P.leaf,
        i,
        { lumps: 1 },
      );
    }
}

export const PEARL = '#e6e2ee';
export const ICE_GLOW = { colour: '#62e4ea', rough: 0.16, glow: 0.34, night: 1.4 };
export const ROSE_GLOW = { colour: '#c79bff', rough: 0.16, glow: 0.3, night: 1.4 };

/** A cluster of leaning crystals. */
export function cluster(m, x, y, z, size, paint = ICE_GLOW, seed = 1) {
  const next = random(seed);
  m.crystal(x, y, z, 0.3 * size, 1.9 * size, paint, { shade: 0.55 });
  for (let i = 0; i < 5; i++) {
    // Five steps of 1.25 radians come to 6.25, almost a full turn. The random part varies the gaps
    // between the crystals.
    const a = i * 1.25 + next();
    // Roll and pitch use the same sine and cosine as the offset, so each crystal leans away from
    // the middle one.
    m.at(
      x + Math.sin(a) * 0.26 * size,
      y,
      z + Math.cos(a) * 0.2 * size,
      { roll: -Math.sin(a) * 30, pitch: Math.cos(a) * 22 },
      () =>
        m.crystal(0, 0, 0, 0.17 * size, (0.8 + 0.5 * next()) * size, i % 3 ? paint : tone(paint, 1.15), { shade: 0.5 }),
    );
  }
}

/** A slender tower that ends in a crystal, held by gold rings. */
export function spire(m, x, y, z, r, h, paint = ICE_GLOW) {
  m.drum(x, y, z, r, h, PEARL, { top: r * 0.6, sides: 8, shade: 0.34, bevel: 0.05 });
  for (const up of [0.3, 0.66]) {
    // The tower's radius at a share `up` of its height is `r * (1 - 0.4 * up)`. Starting from 1.06
    // keeps each ring 0.06 `r` outside it: at 0.3 the wall is 0.88 `r` and the ring 0.94 `r`.
    m.drum(x, y + h * up, z, r * (1.06 - 0.4 * up), 0.09, P.gold, { sides: 8 });
    // The flat sides of an octagon lie nearer the axis than its corners, by the cosine of 22.5
    // degrees, about 0.92; hence the factor 0.93. The last argument turns the panes by half of the
    // 45 degree step.
    m.around(
      x,
      y + h * (up + 0.05),
      z,
      8,
      () => m.box(0, 0, r * (0.95 - 0.4 * up) * 0.93, r * 0.26, h * 0.2, 0.05, paint, { bevel: 0.02 }),
      22.5,
    );
  }
  m.drum(x, y + h, z, r * 0.62, 0.14, P.gold, { top: r * 0.85, sides: 8 });
  m.crystal(x, y + h + 0.1, z, r * 0.6, r * 3.2, paint, { shade: 0.5 });
  // The outer turn picks a diagonal, and the inner placement moves out along it before tilting.
  // Joined in one step, the four crystals would not share the same outward lean.
  for (let i = 0; i < 4; i++)
    m.at(x, y + h + 0.1, z, { turn: i * 90 + 45 }, () =>
      m.at(0, 0, r * 0.55, { pitch: 24 }, () => m.crystal(0, 0, 0, r * 0.26, r * 1.5, paint)),
    );
  m.at(x, y + h + r * 1.7, z, { pitch: 14, roll: 10 }, () => m.ring(0, 0, 0, r * 1.35, 0.035, P.gold, { sides: 40 }));
}

export const LILAC = '#e9e4f4';

/** An island in the air: a gilded keel, lawns, halls under domes. */
export function skyIsland(m, x, y, z, r, { halls = 1, dome = P.violet, seed = 1 } = {}) {
  // Inside, the island has radius 1 and its lawn starts at height 0; `r` scales heights as well as
  // widths.
  m.at(x, y, z, { scale: r }, () => {
    // The profile lists radius and height from the tip upwards. Its last point returns to the axis
    // and closes the top at 0.02, just under the lawn's surface.
    m.lathe(
      0,
      -0.95,
      0,
      [
        [0, 0],
        [0.12, 0.1],
        [0.4, 0.42],
        [0.86, 0.74],
        [1, 0.9],
        [1, 0.97],
        [0, 0.97],
      ],
      P.gold,
      { sides: 16, foot: '#8a5aa8', shade: 0.4 },
    );
    m.crystal(0, -1.5, 0, 0.13, 0.62, P.wonder);
    // Both rings hover clear of the keel, whose radius is about 0.56 at the lower height and 0.87
    // at the upper.
    for (const up of [-0.42, -0.2]) m.ring(0, up, 0, up < -0.3 ? 0.68 : 0.93, 0.028, P.wonder, { sides: 40 });
    m.drum(0, 0, 0, 0.96, 0.06, '#8fc07a', { sides: 28 });
    const next = random(seed);
    for (let i = 0; i < 22; i++) {
      const a = next() * 6.3;
      m.rock(
        Math.sin(a) * 0.86,
        0.1,
        Math.cos(a) * 0.86,
        0.06 + 0.05 * next(),
        ['#f0a8c8', P.leaf, P.lightLeaf, '#c9a2ee'][i % 4],
        i,
        { lumps: 1 },
      );
    }
    m.drum(0, 0.05, 0, 0.66, 0.44, LILAC, { top: 0.62, sides: 16, shade: 0.3 });
    m.around(0, 0.13, 0, 16, () => m.box(0, 0, 0.64, 0.1, 0.26, 0.05, { ...P.window, glow: 0.7 }, { bevel: 0.015 }));
    m.drum(0, 0.48, 0, 0.7, 0.06, P.gold, { sides: 24 });
    // Any count above 1 gives exactly one more storey. It starts at 0.53, sunk 0.01 into the
    // cornice below.
    if (halls > 1) {
      m.drum(0, 0.53, 0, 0.46, 0.4, LILAC, { top: 0.42, sides: 16, shade: 0.3 });
      m.around(0, 0.6, 0, 12, () =>
        m.box(0, 0, 0.44, 0.09, 0.24, 0.05, { ...P.coolWindow, glow: 0.5 }, { bevel: 0.015 }),
      );
      m.drum(0, 0.92, 0, 0.5, 0.05, P.gold, { sides: 24 });
    }
    // The dome also sinks 0.01 into the cornice that carries it, which ends at 0.54 with one
    // storey and at 0.97 with two. Move a storey and these numbers must follow.
    const top = halls > 1 ? 0.96 : 0.53;
    const size = halls > 1 ? 0.44 : 0.52;
    goldenDome(m, 0, top, 0, size, size * 1.02, dome);
    m.around(0, 0.05, 0, 6, () => {
      m.drum(0, 0, 0.8, 0.09, 0.62, LILAC, { top: 0.07, sides: 10 });
      pointedRoof(m, 0, 0.62, 0.8, 0.12, 0.3, dome);
    });
  });
}

/** A planet with a ring, its place and radius in shares of the picture. */
export const planet =
  (shareX = 0.2, shareY = 0.16, size = 0.085) =>
  (c, w, h) => {
    // The radius depends on the width alone, so the planet stays round in a picture that is not
    // square.
    const [x, y, r] = [shareX * w, shareY * h, size * w];
    // Draws one arc of the three bands. It is called once before the ball and once after, so that
    // the ball comes between the two halves of the ring.
    const ring = (from, to) => {
      // Saving and restoring keeps the shift, tilt and flattening away from the ball, which is
      // drawn in plain picture coordinates.
      c.save();
      c.translate(x, y);
      c.rotate(-0.35);
      c.scale(1, 0.24);
      // This `size` hides the outer one and counts in radii of the planet. With a line of 0.13 the
      // bands at 1.56, 1.75 and 2 stay apart.
      for (const [size, colour] of [
        [1.75, '#ffd9a8a0'],
        [1.56, '#f3b9c890'],
        [2, '#c9b2ff70'],
      ]) {
        c.lineWidth = r * 0.13;
        c.strokeStyle = colour;
        c.beginPath();
        c.arc(0, 0, r * size, from, to);
        c.stroke();
      }
      c.restore();
    };
    ring(0, Math.PI);
    const ball = c.createRadialGradient(x - r * 0.4, y - r * 0.45, r * 0.1, x, y, r);
    ball.addColorStop(0, '#ffe9c8');
    ball.addColorStop(0.55, '#f0a4a8');
    ball.addColorStop(1, '#7d58b0');
    c.fillStyle = ball;
    c.beginPath();
    // An end angle of 7 exceeds a full turn, which the canvas draws as a whole circle.
    c.arc(x, y, r, 0, 7);
    c.fill();
    ring(Math.PI, Math.PI * 2);
  };

/** Curtains of light in the north. */
export function aurora(c, w, h) {
  c.filter = `blur(${w * 0.008}px)`;
  for (const [colour, base, swing, seed] of [
    ['#6ff5d8', 0.2, 0.05, 1],
    ['#c08cff', 0.13, 0.04, 4],
  ])
    for (let i = 0; i < 120; i++) {
      // Strips are 0.012 of the width but only about 0.0084 apart, so they overlap and merge into
      // one curtain.
      const x = (i / 119) * w;
      const y = (base + swing * Math.sin(i * 0.07 + seed) + 0.02 * Math.sin(i * 0.23 + seed)) * h;
      const tall = h * (0.09 + 0.05 * Math.sin(i * 0.31 + seed * 2));
      // The colours carry six hex digits, so two more can be added for the opacity. The brightest
      // stop falls close to `y`, with a long fade above and a short one below.
      const light = c.createLinearGradient(0, y - tall, 0, y + h * 0.02);
      light.addColorStop(0, `${colour}00`);
      light.addColorStop(0.8, `${colour}66`);
      light.addColorStop(1, `${colour}00`);
      c.fillStyle = light;
      c.fillRect(x - w * 0.006, y - tall, w * 0.012, tall + h * 0.02);
    }
  // The filter belongs to the context and would blur whatever is drawn next.
  c.filter = 'none';
}

/** A rift in the air, `r` wide to each side and facing +z: arms of light turn in a frame of shards. */
export function rift(m, x, y, z, r, { deep = '#5a2fc4', light = '#d9a8ff', shards = 19, seed = 1 } = {}) {
  const next = random(seed);
  // Shards reach past `r`: their feet stand near 0.91 and their tips can lie beyond 1.2 times the
  // radius.
  m.at(x, y, z, { scale: r }, () => {
    for (const [size, colour, out] of [
      [1, deep, 0],
      [0.72, '#8a4fe8', 0.02],
      [0.4, '#c27cf6', 0.04],
    ])
      m.at(0, 0, out - 0.08, { pitch: 90 }, () =>
        m.drum(0, 0, 0, size, 0.04, { colour, glow: 0.75, night: 1.7 }, { sides: 48, bevel: 0 }),
      );
    for (let arm = 0; arm < 4; arm++) {
      // A point on a spiral arm for `t` from 0 to 1: it turns by 4.4 radians while its distance
      // grows from 0.1 to 0.96.
      const at = (t) => {
        const [a, q] = [t * 4.4 + (arm * Math.PI) / 2, 0.1 + 0.86 * t];
        return [Math.cos(a) * q, Math.sin(a) * q, 0.06];
      };
      for (let i = 0; i < 26; i++) {
        // The arm is 0.014 thick at both ends and 0.064 halfway. `t` must stay within 0 and 1,
        // since a negative sine raised to 0.8 gives NaN.
        const wide = (t) => 0.014 + 0.05 * Math.sin(Math.PI * t) ** 0.8;
        m.beam(
          at(i / 26),
          at((i + 1) / 26),
          wide(i / 26),
          { colour: arm % 2 ? light : '#ffe0ff', glow: 1, night: 2 },
          { end: wide((i + 1) / 26), sides: 6 },
        );
      }
    }
    m.ball(0, 0, 0.06, 0.13, { colour: '#fff4ff', glow: 1, night: 2 }, { sides: 18 });
    for (let i = 0; i < shards; i++) {
      const a = (i / shards) * Math.PI * 2;
      // Taking 90 degrees off the angle points a shard's upright axis outwards; the random part
      // sways it by up to 15 degrees either way.
      m.at(Math.cos(a) * 0.99, Math.sin(a) * 0.99, 0, { roll: (a * 180) / Math.PI - 90 + (next() - 0.5) * 30 }, () =>
        m.crystal(0, -0.08, 0, 0.12, 0.3 + 0.32 * next(), i % 3 ? '#8a5ad0' : '#c58aff', { glow: 0.3 }),
      );
    }
  });
}
