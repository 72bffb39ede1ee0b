/** Small things that stand about: crates, barrels, lamps, flags, tents, tools. Sizes fit a town building. */
import { P, tone } from '../studio/palette.js';
import { random } from '../studio/numbers.js';

export function crate(m, x, y, z, size = 0.28, turn = 12, paint = P.plank) {
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0, 0, size, size, size, paint, { bevel: 0.02 });
    for (const side of [-1, 1]) {
      // The slats and the band below differ slightly in height and depth, 1.03 and 1.05 against
      // 1.04, so that their faces don't coincide where they cross.
      m.box(side * size * 0.42, 0, 0, size * 0.16, size * 1.03, size * 1.05, P.darkWood, { bevel: 0.008 });
    }
    m.box(0, size * 0.42, 0, size * 1.04, size * 0.16, size * 1.04, P.darkWood, { bevel: 0.008 });
  });
}

/** A crate full of something round: apples, cabbages, ore. */
export function basket(m, x, y, z, goods, size = 0.28, turn = 10) {
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0, 0, size, size * 0.6, size * 0.85, P.plank, { bevel: 0.015 });
    m.box(0, size * 0.42, 0, size * 1.06, size * 0.12, size * 0.92, P.darkWood, { bevel: 0.01 });
    // `i % 3` gives the column and `i > 2` the row, three by two. The centres lie just above the
    // box's top at 0.6, so the lower halves are hidden in it, and the tones rise from 0.85 to 1.25
    // to tell the pieces apart.
    for (let i = 0; i < 6; i++)
      m.ball(
        ((i % 3) - 1) * size * 0.28,
        size * 0.62,
        (i > 2 ? 0.2 : -0.2) * size,
        size * 0.19,
        tone(goods, 0.85 + 0.08 * i),
        { sides: 9 },
      );
  });
}

export function barrel(m, x, y, z, paint = P.wood, scale = 1) {
  m.at(x, y, z, { scale }, () => {
    // The profile is a list of radius and height. It begins and ends at radius 0, which closes the
    // bottom and the lid.
    m.lathe(
      0,
      0,
      0,
      [
        [0, 0],
        [0.1, 0],
        [0.13, 0.14],
        [0.1, 0.28],
        [0, 0.28],
      ],
      paint,
      { sides: 12 },
    );
    // The hoops have their widest line at 0.07 and 0.21, the same distance from both ends. The
    // barrel is 0.115 wide there and the hoop 0.13, so it stands out; a new barrel profile needs
    // new hoops.
    for (const h of [0.05, 0.19])
      m.lathe(
        0,
        h,
        0,
        [
          [0.118, 0],
          [0.13, 0.02],
          [0.118, 0.04],
        ],
        P.dark,
        { sides: 12 },
      );
  });
}

/** A low wall of sandbags, `count` bags long. */
export function sandbags(m, x, y, z, count, turn = 0, rows = 2) {
  m.at(x, y, z, { turn }, () => {
    // A row has one bag fewer than the row under it and is centred again, so its bags lie over the
    // joints. With 4 bags the first row runs from -0.36 to 0.36 and the second from -0.24 to 0.24.
    // Rows beyond `count` stay empty.
    for (let row = 0; row < rows; row++)
      for (let i = 0; i < count - row; i++)
        m.ball(
          (i - (count - 1 - row) / 2) * 0.24,
          0.08 + row * 0.13,
          0,
          [0.14, 0.08, 0.1],
          tone('#cdb083', 0.94 + ((i * 7) % 3) * 0.05),
          { sides: 10 },
        );
  });
}

/** A flag on a pole, its cloth to the right on the picture. */
export function flag(m, x, y, z, h, paint, scale = 1) {
  m.drum(x, y, z, 0.03, h, '#5a4a42', { top: 0.022, sides: 6, bevel: 0 });
  m.ball(x, y + h, z, 0.045, P.gold, { sides: 9 });
  // `scale` changes the cloth alone, not the pole or its knob. The cloth hangs down from its
  // origin near the top, 0.35 deep at scale 1, so a short pole needs a smaller scale.
  m.at(x, y + h - 0.04, z, { turn: 45, scale }, () =>
    m.plate(
      [
        [0.02, 0],
        [0.24, -0.03],
        [0.52, 0.02],
        [0.43, -0.14],
        [0.52, -0.3],
        [0.24, -0.35],
        [0.02, -0.32],
      ],
      0.03,
      paint,
      { bevel: 0.008, shade: 0.15 },
    ),
  );
}

export function lamp(m, x, y, z, h = 0.7) {
  m.drum(x, y, z, 0.05, 0.06, P.dark, { sides: 8, bevel: 0.01 });
  m.drum(x, y, z, 0.025, h, P.dark, { top: 0.02, sides: 6, bevel: 0 });
  m.ball(x, y + h + 0.03, z, 0.065, P.lamp, { sides: 10 });
  // The cap is wider than the bulb, 0.085 against 0.065, and starts below the bulb's top, so it
  // sits over it like a hat.
  m.cone(x, y + h + 0.07, z, 0.085, 0.07, P.dark, { sides: 6 });
}

/** A solar panel leaning towards the viewer. */
export function solarPanel(m, x, y, z, w = 0.8, d = 0.5, turn = 0, pitch = 26) {
  m.at(x, y, z, { turn }, () => {
    m.beam([0, 0, 0], [0, 0.2, 0], 0.03, P.steel);
    // The pitch lies inside the turn, so the panel leans towards its own front whichever way it is
    // turned.
    m.at(0, 0.18, 0, { pitch }, () => {
      m.box(0, 0, 0, w, 0.05, d, '#dfe5ea', { bevel: 0.01 });
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 2; j++)
          m.box((i - 1) * w * 0.32, 0.035, (j - 0.5) * d * 0.47, w * 0.29, 0.025, d * 0.43, '#1c4a8c', {
            bevel: 0,
            rough: 0.2,
            metal: 0.1,
            glow: 0.06,
            shade: 0,
          });
    });
  });
}

/** A dish that listens to the sky. */
export function dish(m, x, y, z, scale = 1, turn = 45, paint = P.ivory, tip = P.coral) {
  m.at(x, y, z, { turn, scale }, () => {
    m.drum(0, 0, 0, 0.09, 0.25, P.steel, { top: 0.05, sides: 8 });
    m.at(0, 0.32, 0, { pitch: 43 }, () => {
      // The profile runs out along the back of the bowl to 0.36 and returns along its inside to
      // the middle, which gives the dish a thickness and a visible inner face.
      m.lathe(
        0,
        0,
        0,
        [
          [0.04, 0],
          [0.2, 0.05],
          [0.34, 0.18],
          [0.36, 0.19],
          [0.21, 0.09],
          [0, 0.05],
        ],
        paint,
        { sides: 20, smooth: true },
      );
      // The three struts start inside the bowl and meet on its axis at 0.3, where the ball covers
      // their ends.
      for (const turn2 of [0, 120, 240])
        m.at(0, 0, 0, { turn: turn2 }, () => m.beam([0, 0.1, 0.24], [0, 0.3, 0], 0.01, P.steel));
      m.ball(0, 0.31, 0, 0.045, tip, { sides: 9, glow: 0.5 });
    });
  });
}

/** A ridge tent with an open front and guy ropes. */
export function tent(m, x, y, z, w, h, d, paint, trim = P.coral, turn = 0) {
  m.at(x, y, z, { turn }, () => {
    // The layers of the tent share one middle and differ in depth: canvas d, opening d + 0.03,
    // trim d + 0.06, flaps d + 0.09. Each therefore stands a little in front of the one before at
    // both ends; equal depths would make their faces coincide.
    m.plate(
      [
        [-w / 2, 0],
        [-w * 0.44, h * 0.28],
        [0, h],
        [w * 0.44, h * 0.28],
        [w / 2, 0],
      ],
      d,
      paint,
      { shade: 0.3 },
    );
    m.plate(
      [
        [-w * 0.22, 0],
        [w * 0.22, 0],
        [0, h * 0.66],
      ],
      d + 0.03,
      '#4a3428',
      { bevel: 0 },
    );
    for (const side of [-1, 1])
      m.plate(
        [
          [side * w * 0.22, 0],
          [side * w * 0.36, 0],
          [side * w * 0.06, h * 0.6],
          [0, h * 0.68],
        ],
        d + 0.09,
        tone(paint, 1.12),
        { bevel: 0.01 },
      );
    m.plate(
      [
        [-w * 0.07, h * 0.88],
        [0, h * 1.06],
        [w * 0.07, h * 0.88],
      ],
      d + 0.06,
      trim,
      { bevel: 0.01 },
    );
    for (const side of [-1, 1])
      for (const end of [-1, 1]) {
        // The ropes start near the bend of the canvas and reach the ground outside it. With the
        // pegs a tent takes about 1.38 w by 1.22 d, more than its own size, so leave room for
        // that.
        m.beam([side * w * 0.44, h * 0.3, end * d * 0.48], [side * w * 0.68, 0, end * d * 0.6], 0.012, P.rope);
        m.beam([side * w * 0.68, 0, end * d * 0.6], [side * w * 0.69, 0.09, end * d * 0.61], 0.018, P.darkWood);
      }
  });
}

/** Round logs stacked in a heap, their ends to the left of the picture. */
export function logs(m, x, y, z, count = 4, length = 0.7) {
  // The top row has two logs: a `count` of 4 gives 4 + 3 + 2 = 9, and a `count` of 1 gives none.
  // Rows rise by 0.17 for a spacing of 0.2, so the logs lie in the hollows of the row below.
  for (let row = 0; row < count - 1; row++)
    for (let i = 0; i < count - row; i++)
      m.at(x + (i - (count - 1 - row) / 2) * 0.2, y + 0.1 + row * 0.17, z, { pitch: 90 }, () => {
        m.drum(0, -length / 2, 0, 0.095, length, tone(P.wood, 0.9 + 0.1 * ((i + row) % 3)), { sides: 9, bevel: 0.005 });
        // The pale disc sticks out 0.01 at one end, as the cut face. The other end has none.
        m.drum(0, length / 2 - 0.01, 0, 0.07, 0.02, P.plank, { sides: 9, bevel: 0 });
      });
}

/** Bars of metal in a neat stack. */
export function bars(m, x, y, z, paint = P.gold, rows = 3, turn = 0) {
  m.at(x, y, z, { turn }, () => {
    // The stack narrows to a single bar, so 3 rows hold 3 + 2 + 1 = 6 bars.
    for (let row = 0; row < rows; row++)
      for (let i = 0; i < rows - row; i++)
        m.at((i - (rows - 1 - row) / 2) * 0.2, row * 0.1, 0, () =>
          m.plate(
            [
              [-0.09, 0],
              [0.09, 0],
              [0.065, 0.09],
              [-0.065, 0.09],
            ],
            0.42,
            paint,
            { bevel: 0.012 },
          ),
        );
  });
}

/** An open fire with a ring of stones. */
export function campfire(m, x, y, z, scale = 1) {
  m.at(x, y, z, { scale }, () => {
    // The index serves as the seed, so the stones differ from one another but stay the same from
    // one fire to the next.
    m.around(0, 0, 0, 7, (i) => m.rock(0, 0.03, 0.16, 0.055, P.darkStone, i, { lumps: 0 }));
    // The sticks end 0.02 beyond the middle, so they cross at the top and seem to lean on each
    // other.
    m.around(0, 0, 0, 3, () => m.beam([0, 0.02, 0.13], [0, 0.13, -0.02], 0.025, P.darkWood), 20);
    m.cone(0, 0.04, 0, 0.1, 0.3, P.fire, { sides: 6, night: 2 });
    m.cone(0.02, 0.05, 0.03, 0.055, 0.18, '#ffc24a', { sides: 5, glow: 0.9, night: 2 });
  });
}

/** A round target on two legs. */
export function target(m, x, y, z, turn = 35, accent = P.coral) {
  // The origin is the middle of the disc, 0.36 above the ground, so the legs run down to -0.34
  // from there.
  m.at(x, y + 0.36, z, { turn }, () => {
    // The smaller discs stand 0.015 further out in turn, so the larger ones don't cover them.
    for (const [r, paint, out] of [
      [0.25, P.ivory, 0],
      [0.17, accent, 0.015],
      [0.08, P.ivory, 0.03],
    ])
      m.at(0, 0, out, { pitch: 90 }, () => m.drum(0, 0, 0, r, 0.04, paint, { sides: 18, bevel: 0.005, shade: 0 }));
    for (const side of [-1, 1]) m.beam([side * 0.14, -0.34, -0.12], [0, 0.1, -0.03], 0.02, P.wood);
  });
}

/** A straw figure for sword practice. */
export function dummy(m, x, y, z) {
  // The parts are placed directly, without a group, so a new part must add x, y and z itself. The
  // head reaches from 0.485 to 0.655 and hides the end of the pole at 0.55.
  m.drum(x, y, z, 0.04, 0.55, P.wood, { sides: 6, bevel: 0 });
  m.beam([x - 0.2, y + 0.36, z + 0.05], [x + 0.2, y + 0.36, z - 0.05], 0.03, P.wood);
  m.ball(x, y + 0.32, z, [0.11, 0.15, 0.11], P.rope);
  m.ball(x, y + 0.57, z, 0.085, P.rope);
  m.ring(x, y + 0.3, z, 0.11, 0.012, P.coral);
}

/** A telescope on three legs. */
export function telescope(m, x, y, z, scale = 1, turn = 45, paint = P.gold, trim = P.violet) {
  m.at(x, y, z, { turn, scale }, () => {
    m.around(0, 0, 0, 3, () => m.beam([0, 0, 0.25], [0, 0.5, 0], 0.02, P.darkWood));
    m.at(0, 0.52, 0, { pitch: 52 }, () => {
      // Tube, collar and lens each begin slightly inside the part before: the tube ends at 0.26
      // and the collar starts at 0.25, and the lens starts at 0.385 where the collar ends at 0.39.
      m.drum(0, -0.28, 0, 0.07, 0.54, paint, { top: 0.1, sides: 12 });
      m.drum(0, 0.25, 0, 0.11, 0.14, trim, { top: 0.13, sides: 12 });
      m.drum(0, 0.385, 0, 0.1, 0.012, P.coolWindow, { sides: 12, bevel: 0 });
    });
  });
}

/** A row of coloured flasks on a table. */
export function flasks(m, x, y, z, paints, turn = 0) {
  m.at(x, y, z, { turn }, () => {
    // The table grows by 0.28 a flask while the flasks stand 0.24 apart, so a margin remains at
    // the ends. Its top lies at 0.33, the height at which the flasks start.
    m.box(0, 0.28, 0, 0.28 * paints.length, 0.05, 0.36, P.plank, { bevel: 0.01 });
    for (const side of [-1, 1]) m.box(side * 0.12 * paints.length, 0, 0, 0.05, 0.28, 0.32, P.darkWood, { bevel: 0.01 });
    paints.forEach((paint, i) =>
      m.lathe(
        (i - (paints.length - 1) / 2) * 0.24,
        0.33,
        0,
        [
          [0.075, 0],
          [0.085, 0.06],
          [0.028, 0.14],
          [0.028, 0.21],
          [0, 0.21],
        ],
        paint,
        { sides: 10, glow: 0.4, rough: 0.2 },
      ),
    );
  });
}

/** A hospital bed. */
export function bed(m, x, y, z, turn = 0, accent = P.mint) {
  m.at(x, y, z, { turn }, () => {
    for (const side of [-1, 1]) m.box(0, 0, side * 0.26, 0.27, 0.16, 0.04, P.darkWood, { bevel: 0 });
    m.box(0, 0.14, 0, 0.3, 0.07, 0.65, P.white, { bevel: 0.02 });
    // The blanket is 0.02 wider than the mattress and hangs over its sides. It ends at z = -0.13,
    // clear of the pillow, which begins at -0.18.
    m.box(0, 0.18, 0.08, 0.32, 0.055, 0.42, accent, { bevel: 0.02 });
    m.box(0, 0.2, -0.24, 0.2, 0.06, 0.12, '#fffaf0', { bevel: 0.02 });
    m.box(0, 0.14, -0.33, 0.3, 0.2, 0.035, P.wood, { bevel: 0.012 });
  });
}

/** A bed of flowers or vegetables, `count` plants long, along z. */
export function plants(
  m,
  x,
  y,
  z,
  count,
  { gap = 0.28, size = 0.11, paint = P.lightLeaf, fruit = P.coral, seed = 1 } = {},
) {
  // The position goes into the seed, so beds in different places usually bear fruit on different
  // plants, while the same bed looks the same each time. At x = 1, z = 0 and seed 1 it is 41.
  const next = random(seed + Math.round(x * 40 + z * 7));
  for (let i = 0; i < count; i++) {
    const along = z + (i - (count - 1) / 2) * gap;
    m.rock(x, y + size * 0.7, along, [size, size * 1.1, size], i % 3 ? paint : P.leaf, i + 1, { lumps: 0 });
    // Pass null for a bed without fruit; leaving `fruit` out gives the default colour.
    if (fruit && next() < 0.55)
      m.ball(x + size * 0.6, y + size * 1.35, along + size * 0.3, size * 0.34, fruit, { sides: 9 });
  }
}

/** A fence along x, `length` units long. */
export function fence(m, x, y, z, length, turn = 0, paint = P.wood) {
  m.at(x, y, z, { turn }, () => {
    // Posts stand about 0.3 apart, with one at each end: a length of 1 gives 4 posts, 0.333 apart.
    // At least two are needed, because the position divides by `posts - 1`.
    const posts = Math.max(2, Math.round(length / 0.3) + 1);
    for (let i = 0; i < posts; i++)
      m.box((i / (posts - 1) - 0.5) * length, 0, 0, 0.05, 0.26, 0.05, paint, { bevel: 0.01 });
    for (const h of [0.09, 0.18]) m.box(0, h, 0, length, 0.035, 0.03, tone(paint, 1.15), { bevel: 0.008 });
  });
}

/** Barrels lying in a heap of three, their lids to the left of the picture. */
export function barrelStack(m, x, y, z, paint = P.wood) {
  for (const [dx, up] of [
    [-0.14, 0],
    [0.14, 0],
    [0, 0.23],
  ])
    m.at(x + dx, y + 0.13 + up, z - 0.2, { pitch: 90 }, () => barrel(m, 0, 0, 0, tone(paint, 0.95 + up), 1.35));
}

/** A cog wheel facing +z. */
export function cog(m, x, y, z, r, paint, { teeth = 10, thick = 0.14, turn = 0, roll = 0 } = {}) {
  // A tooth takes four points: up from the root at 0.8 r, along the tip at r between shares 0.14
  // and 0.42, and down again at 0.56. The root then runs on to the next tooth, so 10 teeth make 40
  // points.
  const outline = [];
  for (let i = 0; i < teeth; i++)
    for (const [share, size] of [
      [0, 0.8],
      [0.14, 1],
      [0.42, 1],
      [0.56, 0.8],
    ]) {
      const a = ((i + share) / teeth) * Math.PI * 2;
      outline.push([Math.sin(a) * r * size, Math.cos(a) * r * size]);
    }
  // 14 steps of 0.4488 radians make one full circle. The hole's 0.3 r must stay inside the ring at
  // 0.55 r and the roots at 0.8 r.
  const hole = Array.from({ length: 14 }, (_, i) => [Math.cos(i * 0.4488) * r * 0.3, Math.sin(i * 0.4488) * r * 0.3]);
  m.at(x, y, z, { turn, roll }, () => {
    m.plate(outline, thick, paint, { bevel: 0.025, holes: [hole] });
    m.ring(0, 0, thick / 2, r * 0.55, r * 0.05, tone(paint, 1.15), { upright: true });
  });
}
