/** The twelve monuments that a town earns, each on a low round base about 2.6 wide. */
import { orbit } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { melt, egg, limb } from '../../studio/fields.js';
import { bush, tree } from '../nature.js';
import { lamp } from '../things.js';

/**
 * Stacks the shared plinth and returns the height on which a monument stands. Positions in the
 * builders below are measured from that value, so a change to the drums moves whole monuments.
 * Callers may pass their own rim and floor paints.
 */
const base = (m, rim = P.gold, floor = P.pearl) => {
  m.drum(0, 0, 0, 1.34, 0.14, P.navy, { sides: 36 });
  m.drum(0, 0.12, 0, 1.24, 0.1, floor, { sides: 36 });
  m.ring(0, 0.21, 0, 1.2, 0.035, rim, { sides: 48 });
  // Sixteen small tiles near the edge, odd ones in the rim paint and even ones in a lighter navy,
  // so an even count keeps the pattern unbroken where the circle closes.
  m.around(0, 0.2, 0, 16, (i) =>
    m.box(0, 0, 1.08, 0.16, 0.025, 0.09, i % 2 ? rim : tone(P.navy, 1.2), { bevel: 0.008 }),
  );
  // Top of the floor drum: it starts at 0.12 and is 0.1 high. Keep this in step with the drums
  // above.
  return 0.22;
};

/** A five-pointed outline. */
export const star = (r, inner = r * 0.46, points = 5) =>
  Array.from({ length: points * 2 }, (_, i) => {
    // Corners are half a point apart, so five points give ten corners 36 degrees apart. Sine goes
    // to x and cosine to y, which puts corner 0 straight up at [0, r].
    const a = (i / points) * Math.PI;
    // Even corners lie on the outer radius and odd ones on the inner, so the outline begins on a
    // tip and ends in a notch.
    const out = i % 2 ? inner : r;
    return [Math.sin(a) * out, Math.cos(a) * out];
  });

/**
 * Shared by the bowls and the falling streams, so both change together.
 */
const water = { colour: '#4fc4dc', glow: 0.12, night: 0.9, rough: 0.12 };

function springFountain(m) {
  const y = base(m, P.gold, '#dfe6e2');
  // Bowl radius and its height above the base, from the lowest up. The falls further down repeat
  // these radii and rely on these heights.
  for (const [r, up] of [
    [1.02, 0],
    [0.66, 0.42],
    [0.36, 0.95],
  ]) {
    // The lowest bowl rests on the base and needs no stem. The others get one that begins 0.45
    // below them and reaches to 0.03 under the bowl.
    if (up) m.drum(0, y + up - 0.45, 0, r * 0.34, 0.42, P.pearl, { top: r * 0.24, sides: 12 });
    // The profile lists [radius, height] pairs: up the outside, over the lip at 0.2, then down the
    // inside to 0.12, which leaves a hollow for the water.
    m.lathe(
      0,
      y + up,
      0,
      [
        [r * 0.75, 0],
        [r, 0.14],
        [r + 0.03, 0.2],
        [r - 0.07, 0.2],
        [r - 0.1, 0.12],
      ],
      P.pearl,
      { sides: 28 },
    );
    // The surface ends at 0.15 above the bowl's foot, a little under the lip at 0.2, so the rim
    // stays visible.
    m.drum(0, y + up + 0.11, 0, r - 0.08, 0.04, water, { sides: 28 });
    m.ring(0, y + up + 0.2, 0, r, 0.025, P.gold, { sides: 40 });
  }
  m.crystal(0, y + 1.12, 0, 0.14, 0.5, P.wonder);
  /* Water falls from bowl to bowl. */
  for (const [r, from, to, count] of [
    [0.66, 0.6, 0.14, 8],
    [0.36, 1.12, 0.56, 6],
  ])
    m.around(0, y, 0, count, () => {
      // A stream first tips over the lip: for the middle bowl, whose lip is at 0.42 + 0.2 = 0.62,
      // it starts at 0.6 and radius 0.64.
      m.beam([0, from, r - 0.02], [0, from - 0.12, r + 0.12], 0.03, water);
      // The drop ends 0.17 outside its own bowl, inside the next one: 0.36 + 0.17 = 0.53 against a
      // radius of 0.66. The end height 0.56 lies within that bowl's water, which spans 0.53 to
      // 0.57.
      m.beam([0, from - 0.12, r + 0.12], [0, to, r + 0.17], 0.035, water);
    });
  m.around(0, y, 0, 6, (i) => bush(m, 0, 0, 1.12, 0.09, i % 2 ? P.lightLeaf : P.leaf, i), 20);
}

function sunOrchard(m) {
  const y = base(m, P.gold, P.grass);
  // Position, size and seed of the trees. The seed also marks the middle tree, since 2 selects the
  // golden crown below, so renumbering it changes the colour as well.
  for (const [x, z, size, seed] of [
    [0, -0.1, 1.35, 2],
    [-0.72, 0.25, 0.85, 3],
    [0.55, 0.55, 0.8, 5],
    [0.35, -0.8, 0.85, 7],
  ]) {
    tree(m, x, y, z, size, seed === 2 ? '#d9a23a' : P.lightLeaf, seed);
    for (let i = 0; i < 10; i++) {
      // Steps of 2.4 radians, about 137 degrees, keep the fruits from lining up in columns. Adding
      // the seed turns the pattern differently for each tree.
      const a = i * 2.4 + seed;
      // Distance, height and fruit radius all scale with the tree, so fruits stay at the crown of
      // a small one. The remainder by 4 gives heights from 0.48 to 0.87 of the size.
      m.ball(
        x + Math.sin(a) * 0.26 * size,
        y + (0.48 + (i % 4) * 0.13) * size,
        z + Math.cos(a) * 0.26 * size,
        0.055 * size,
        { colour: '#ffd24a', glow: 0.4, night: 1.4 },
        { sides: 10 },
      );
    }
  }
  m.at(0, y + 1.75, 0, () => {
    m.ball(0, 0, 0, 0.2, { colour: '#ffd24a', glow: 0.5, night: 1.6 });
    m.ring(0, 0, 0, 0.34, 0.025, P.gold);
  });
  m.around(0, y, 0, 10, (i) => m.box(0, 0, 1.14, 0.28, 0.1, 0.06, i % 2 ? P.gold : P.white, { bevel: 0.02 }));
}

function crystalDial(m) {
  const y = base(m);
  m.drum(0, y, 0, 0.92, 0.22, P.navy, { sides: 32 });
  m.ring(0, y + 0.23, 0, 0.9, 0.05, P.gold, { sides: 40 });
  // Twelve hour marks at radius 0.72. Numbers 0, 3, 6 and 9 leave no remainder by 3 and become the
  // longer, wider gold ones.
  m.around(0, y + 0.22, 0, 12, (i) =>
    m.box(0, 0, 0.72, i % 3 ? 0.05 : 0.1, 0.04, i % 3 ? 0.14 : 0.22, i % 3 ? P.pearl : P.gold, { bevel: 0.01 }),
  );
  /* The blade whose shadow tells the hour. */
  m.at(0, y + 0.22, 0, { turn: 45 }, () => {
    m.plate(
      [
        [-0.5, 0],
        [0.45, 0],
        [0.28, 1.5],
        [0.16, 1.72],
      ],
      0.12,
      P.wonder,
      { bevel: 0.03, glow: 0.2, rough: 0.15 },
    );
    // This foot is 0.22 thick against 0.12 for the blade, so it shows as a gold band around the
    // blade's lower edge.
    m.plate(
      [
        [-0.58, 0],
        [0.53, 0],
        [0.45, 0.14],
        [-0.5, 0.14],
      ],
      0.22,
      P.gold,
    );
    // Centre 1.82 less radius 0.1 gives 1.72, the height of the blade's highest corner, so the
    // ball sits on the tip.
    m.ball(0.2, 1.82, 0, 0.1, P.gold);
  });
  orbit(m, 0, y + 1.05, 0, 0.95, 0.035, 28, 16);
  m.around(0, y, 0, 4, () => m.crystal(0, 0, 1.08, 0.08, 0.35, P.wonder), 45);
}

function pathfinderStatue(m) {
  const y = base(m, P.gold, '#cfd8c0');
  m.drum(0, y, 0, 0.62, 0.55, P.stone, { top: 0.5, sides: 8 });
  m.drum(0, y + 0.54, 0, 0.58, 0.08, P.gold, { sides: 8 });
  const bronze = { colour: '#c98a4a', metal: 0.4, rough: 0.35 };
  m.at(0, y + 0.62, 0, { turn: 38 }, () => {
    // A distance field: it takes a point and returns how far it is from the figure's surface.
    // Torso, legs, arms and head are joined one after another by melt, whose last number sets how
    // softly they flow together.
    const body = (x, by, z) => {
      let d = egg(x, by, z, 0, 0.72, 0, 0.23, 0.3, 0.17);
      d = melt(d, limb(x, by, z, [0.1, 0.5, 0], [0.14, 0.04, 0.2], 0.11, 0.09), 0.08);
      d = melt(d, limb(x, by, z, [-0.1, 0.5, 0], [-0.13, 0.04, -0.12], 0.11, 0.09), 0.08);
      d = melt(d, limb(x, by, z, [0.2, 0.88, 0], [0.42, 1.02, 0.42], 0.09, 0.065), 0.06);
      d = melt(d, limb(x, by, z, [-0.2, 0.88, 0], [-0.36, 0.6, 0.16], 0.09, 0.07), 0.06);
      return melt(d, egg(x, by, z, 0, 1.2, 0.02, 0.16, 0.18, 0.16), 0.05);
    };
    // The two corners bound the space in which the field is turned into a surface. The raised hand
    // and the head must stay inside them, so a longer limb needs a larger box; 0.03 is the step of
    // the sampling.
    m.body(body, [-0.6, -0.1, -0.5], [0.7, 1.5, 0.7], 0.03, bronze, { shade: 0.3 });
    m.drum(0, 1.28, 0, 0.27, 0.04, bronze, { sides: 18 });
    m.dome(0, 1.31, 0, 0.16, 0.14, bronze);
    m.plate(
      [
        [-0.2, 0.95],
        [0.2, 0.95],
        [0.34, 0.2],
        [-0.34, 0.2],
      ],
      0.05,
      tone(bronze, 0.85),
      { bevel: 0.01 },
    );
    // Held in the raised hand, whose limb ends at [0.42, 1.02, 0.42]. Move both together.
    m.drum(0.44, 1, 0.46, 0.11, 0.05, P.gold, { sides: 14 });
    m.ball(0.44, 1.06, 0.46, 0.05, P.wonder);
    // The staff passes through the lowered hand: at height 0.6 it is near x -0.36 and z 0.16,
    // where that arm ends.
    m.beam([-0.38, 0.02, 0.18], [-0.34, 1.35, 0.14], 0.028, P.darkWood);
  });
  // The radius also yields the number that shapes the rock: 0.2, 0.14, 0.22 and 0.13 round to 8,
  // 6, 9 and 5, so no two look alike.
  for (const [x, z, r] of [
    [0.85, 0.4, 0.2],
    [0.98, 0.15, 0.14],
    [-0.85, 0.5, 0.22],
    [0.3, 1, 0.13],
  ])
    m.rock(x, y + r * 0.3, z, r, P.stone, Math.round(r * 40), { lumps: 0 });
  m.around(0, y, 0, 5, (i) => bush(m, 0, 0, 1.05, 0.12, P.leaf, i), 10);
}

function meritStar(m) {
  const y = base(m);
  m.drum(0, y, 0, 0.7, 0.2, P.pearl, { sides: 5 });
  m.drum(0, y + 0.19, 0, 0.52, 0.75, P.pearl, { top: 0.3, sides: 5 });
  m.drum(0, y + 0.93, 0, 0.34, 0.08, P.gold, { sides: 5 });
  m.at(0, y + 1.65, 0, { turn: 45 }, () => {
    m.plate(star(0.68), 0.24, P.gold, { bevel: 0.08 });
    // The paler star is smaller but thicker, 0.32 against 0.24, so it stands out of the gold one
    // instead of vanishing inside it.
    m.plate(star(0.42), 0.32, { colour: '#fff0b8', glow: 0.25, night: 1.3 }, { bevel: 0.05 });
    m.ring(0, 0, 0, 0.78, 0.035, P.wonder, { upright: true, sides: 40 });
  });
  // The count must match the five colours in the list below, which are picked by index.
  m.around(0, y, 0, 5, (i) => {
    m.at(0, 0, 0.98, () => {
      m.drum(0, 0, 0, 0.13, 0.3, P.navy, { sides: 8 });
      m.ball(0, 0.38, 0, 0.1, [P.coral, P.teal, P.violet, P.mint, P.orange][i]);
    });
  });
}

/**
 * The root lies at the origin and the tip at [0, length], so callers place a feather by its root
 * and fan it out with roll. The outline is deliberately uneven: 0.6 of the width on one side, 0.4
 * on the other.
 */
const feather = (m, length, width, paint) =>
  m.plate(
    [
      [-width / 2, 0],
      [width / 2, 0],
      [width * 0.6, length * 0.7],
      [0, length],
      [-width * 0.4, length * 0.75],
    ],
    0.06,
    paint,
    { bevel: 0.02 },
  );

function copperWing(m) {
  const y = base(m, P.copper);
  m.drum(0, y, 0, 0.5, 0.4, P.navy, { top: 0.4, sides: 8 });
  m.drum(0, y + 0.39, 0, 0.45, 0.07, P.copper, { sides: 8 });
  m.at(0, y + 0.5, 0, { turn: 45 }, () => {
    /* Raised wings: an arm from shoulder to tip, feathers standing on it, short ones before long ones. */
    for (const side of [-1, 1])
      m.at(side * 0.12, 0.12, 0, { scale: [side, 1, 1] }, () => {
        // A point on the wing's arm for t from 0 at the shoulder to 1 at the tip, [0.62, 1.05,
        // -0.06]. The power 0.8 makes it climb faster at first: halfway along it is already about
        // 0.6 high.
        const arm = (t) => [0.62 * t, 1.05 * t ** 0.8, -0.06 * t];
        // Nine feathers from shoulder to tip grow from 0.42 to 0.9 long, while their roll goes
        // from 78 degrees off upright to 30.
        for (let i = 0; i < 9; i++) {
          const [x, up, z] = arm(i / 8);
          m.at(x, up, z, { roll: -78 + i * 6 }, () =>
            feather(m, 0.42 + i * 0.06, 0.2, tone(P.copper, 0.84 + (i % 3) * 0.16)),
          );
        }
        // A second, shorter row set 0.06 forward so it overlaps the first. Seven feathers over
        // eighths stop at three quarters of the arm.
        for (let i = 0; i < 7; i++) {
          const [x, up, z] = arm(i / 8);
          m.at(x, up, z + 0.06, { roll: -80 + i * 7 }, () =>
            feather(m, 0.28 + i * 0.02, 0.17, tone(P.gold, 0.95 + (i % 2) * 0.12)),
          );
        }
        // Eight straight pieces follow the curve and thin from 0.075 to 0.04. They use the same
        // arm function as the feathers, so roots stay attached.
        for (let i = 0; i < 8; i++) m.beam(arm(i / 8), arm((i + 1) / 8), 0.075 - i * 0.005, P.copper);
      });
    m.ball(0, 0.28, 0.06, [0.18, 0.28, 0.16], P.gold);
    m.ball(0, 0.32, 0.2, 0.09, P.wonder);
  });
}

function prismGate(m) {
  const y = base(m, P.wonder);
  m.at(0, y, 0, { turn: 45 }, () => {
    const colours = ['#e4574f', '#f0a23c', '#f2d850', '#5fc070', '#4fb4e0', '#8a6ae0'];
    for (const side of [-1, 1]) {
      m.drum(side * 0.78, 0, 0, 0.25, 0.2, P.navy, { sides: 6 });
      m.lathe(
        side * 0.78,
        0.18,
        0,
        [
          [0.17, 0],
          [0.2, 0.5],
          [0.12, 1.35],
          [0, 1.6],
        ],
        P.pearl,
        { sides: 6 },
      );
      m.crystal(side * 0.78, 1.6, 0, 0.1, 0.4, P.wonder);
    }
    m.at(0, 0.75, 0, () => {
      // List order runs from the outermost arc inward: radius 0.82 for the first colour, then
      // 0.075 less each time, down to 0.445 for the sixth.
      colours.forEach((paint, i) =>
        m.ring(
          0,
          0,
          0,
          0.82 - i * 0.075,
          0.04,
          { colour: paint, glow: 0.25, night: 1.2 },
          { upright: true, arc: 180, sides: 32 },
        ),
      );
      m.ring(0, 0, 0, 0.92, 0.06, P.gold, { upright: true, arc: 180, sides: 32 });
    });
    // The pane must fit under the innermost arc. Its top is at 0.02 + 1.12 = 1.14, and that arc
    // peaks at 0.75 + 0.445 = 1.195.
    m.at(0, 0.02, 0, () =>
      m.plate(
        [
          [-0.36, 0],
          [0.36, 0],
          [0.36, 0.75],
          [0.25, 1],
          [0, 1.12],
          [-0.25, 1],
          [-0.36, 0.75],
        ],
        0.03,
        { colour: '#d8f8ff', glass: true, opacity: 0.5, glow: 0.05, night: 1.5 },
        { bevel: 0 },
      ),
    );
    m.box(0, 0, 0.42, 0.9, 0.08, 0.5, P.pearl, { bevel: 0.02 });
  });
}

function royalBalloon(m) {
  const y = base(m, P.gold, P.grass);
  m.drum(0, y, 0, 0.5, 0.08, P.plank, { sides: 18 });
  m.at(0, y + 0.42, 0, () => {
    m.drum(0, 0, 0, 0.2, 0.25, P.wood, { top: 0.24, sides: 10 });
    m.ring(0, 0.26, 0, 0.24, 0.03, P.darkWood);
    // [radius, height] pairs from mouth to crown, used for both the cloth and the stripes so that
    // they keep the same shape.
    const profile = [
      [0.12, 0],
      [0.3, 0.22],
      [0.58, 0.62],
      [0.66, 0.98],
      [0.55, 1.32],
      [0.3, 1.54],
      [0, 1.62],
    ];
    /* Twelve stripes of cloth. */
    m.at(0, 0.5, 0, () => {
      m.lathe(0, 0, 0, profile, P.coral, { sides: 24, smooth: true });
      /* White stripes follow the curve in small steps. */
      const curve = (t) => {
        // Maps t from 0 to 1 onto the six spans between seven points. Taking 1.001 instead of 1
        // keeps t = 1 at 5.999, so k stays 5 and profile[k + 1] still exists.
        const at = t * (profile.length - 1.001);
        const [k, share] = [Math.floor(at), at % 1];
        // Blends radius and height alike between neighbouring points: a share of 0.5 between
        // [0.12, 0] and [0.3, 0.22] gives [0.21, 0.11].
        return profile[k].map((value, n) => value + (profile[k + 1][n] - value) * share);
      };
      // Six white stripes leave six coral ones between them, which makes the twelve.
      m.around(0, 0, 0, 6, () => {
        for (let k = 0; k < 30; k++) {
          // Each piece runs 1.6 steps, so it overlaps the next and leaves no gaps on the bend. The
          // last one ends at 30.6 / 34 = 0.9, short of the crown.
          const [[r0, h0], [r1, h1]] = [curve(k / 34), curve((k + 1.6) / 34)];
          // The centre line lies 0.1 inside the cloth, so the beam is mostly buried and shows as a
          // low stripe.
          m.beam([0, h0, r0 - 0.1], [0, h1, r1 - 0.1], 0.12 - k * 0.0012, P.white, { sides: 10, bevel: 0 });
        }
      });
      m.ring(0, 0.9, 0, 0.665, 0.045, P.gold, { sides: 36 });
      m.ball(0, 1.65, 0, 0.07, P.gold);
    });
    m.around(0, 0, 0, 6, () => m.beam([0, 0.26, 0.22], [0, 0.62, 0.22], 0.01, P.rope));
    m.ball(0, 0.4, 0, 0.06, P.fire);
  });
  m.around(
    0,
    y,
    0,
    3,
    () => {
      m.beam([0, 0.6, 0.2], [0, 0, 1], 0.012, P.rope);
      m.drum(0, 0, 1, 0.05, 0.12, P.darkWood, { sides: 8 });
    },
    30,
  );
  m.around(0, y, 0, 5, (i) => bush(m, 0, 0, 1.06, 0.1, i % 2 ? P.lightLeaf : P.leaf, i));
}

function silverPact(m) {
  const y = base(m, P.silver);
  // Eight columns stand 45 degrees apart; 22.5 is half that step.
  m.around(0, y, 0, 8, () => m.drum(0, 0, 0.86, 0.075, 0.9, P.white, { top: 0.06, sides: 10 }), 22.5);
  m.ring(0, y + 0.94, 0, 0.87, 0.08, P.silver, { sides: 40 });
  m.drum(0, y, 0, 0.36, 0.5, P.navy, { top: 0.28, sides: 8 });
  /* Two hands of silver hold one another. */
  m.at(0, y + 1.3, 0, { turn: 45 }, () => {
    for (const side of [-1, 1]) {
      m.beam([side * 0.78, -0.42, 0], [side * 0.2, 0, 0], 0.15, P.silver, { end: 0.13, sides: 14 });
      m.beam([side * 0.86, -0.48, 0], [side * 0.58, -0.28, 0], 0.2, side < 0 ? P.teal : P.coral, { sides: 14 });
      m.ball(side * 0.08, 0.04, 0, [0.26, 0.17, 0.17], P.silver);
      // Four fingers per hand start on its own side and reach across the middle to 0.2 on the
      // other, so the two hands appear clasped.
      for (let i = 0; i < 4; i++)
        m.beam(
          [side * 0.1, 0.14 - i * 0.085, 0.13],
          [-side * 0.2, 0.1 - i * 0.075, 0.13],
          0.045,
          tone(P.silver, 1.05),
          { sides: 9 },
        );
      m.beam([side * 0.12, 0.12, 0.05], [-side * 0.02, 0.26, 0.06], 0.05, P.silver);
    }
    m.at(0, 0.62, 0, () => m.plate(star(0.2), 0.1, P.gold));
  });
  m.drum(0, y + 0.5, 0, 0.32, 0.06, P.silver, { sides: 8 });
}

function northBeacon(m) {
  const y = base(m, P.gold, '#d8e4ec');
  // Nine steps of 0.7 radians make 6.3, just over a full turn, so the rocks close the ring almost
  // evenly.
  for (let i = 0; i < 9; i++)
    m.rock(Math.sin(i * 0.7) * 0.75, y + 0.08, Math.cos(i * 0.7) * 0.75, 0.24 + (i % 3) * 0.05, '#9aa8b8', i, {
      lumps: 0,
    });
  for (let i = 0; i < 4; i++) {
    // The top of a section is 0.055 narrower than its foot, exactly the foot of the next, so the
    // tower tapers without ledges. Sections are 0.39 high but 0.38 apart, which hides the seams.
    const r = 0.5 - i * 0.055;
    m.drum(0, y + 0.1 + i * 0.38, 0, r, 0.39, i % 2 ? P.coral : P.white, { top: r - 0.055, sides: 18, bevel: 0.01 });
  }
  m.drum(0, y + 1.6, 0, 0.42, 0.07, P.navy, { sides: 18 });
  m.drum(0, y + 1.66, 0, 0.24, 0.34, { colour: '#ffe48a', glow: 0.6, night: 2 }, { sides: 12 });
  m.around(0, y + 1.66, 0, 8, () => m.beam([0, 0, 0.3], [0, 0.35, 0.28], 0.018, P.navy));
  m.cone(0, y + 2, 0, 0.38, 0.32, P.navy, { sides: 14 });
  m.ball(0, y + 2.36, 0, 0.06, P.gold);
  for (const turn of [35, 215]) m.at(0, y + 1.83, 0, { turn, pitch: 88 }, () => m.cone(0, 0.2, 0, 0.02, 0.02, P.gold));
  m.box(0, y + 0.08, 0.47, 0.2, 0.36, 0.08, P.navy, { bevel: 0.03 });
  for (const [x, z] of [
    [0.95, 0.35],
    [-0.4, 1],
  ])
    m.crystal(x, y, z, 0.1, 0.4, '#b8ecff');
}

function victoryArch(m) {
  const y = base(m);
  m.at(0, y, 0, { turn: 45 }, () => {
    for (const side of [-1, 1]) {
      m.box(side * 0.68, 0, 0, 0.52, 0.16, 0.72, P.darkStone);
      m.box(side * 0.68, 0.14, 0, 0.44, 1.1, 0.6, P.pearl, { shade: 0.3 });
      m.drum(side * 0.68, 0.14, 0.35, 0.08, 0.95, P.white, { sides: 10 });
      // At 0.8 thick the banner is deeper than the 0.6 pier, so one plate shows on both faces.
      m.plate(
        [
          [side * 0.55, 0.95],
          [side * 0.81, 0.95],
          [side * 0.81, 0.55],
          [side * 0.68, 0.42],
          [side * 0.55, 0.55],
        ],
        0.8,
        P.coral,
        { bevel: 0.01 },
      );
    }
    // Nine points from left to right over the opening, from [-0.46, 0.95] through [0, 1.31] to
    // [0.46, 0.95]. The half width 0.46 meets the inner faces of the piers, 0.68 - 0.22.
    const curve = Array.from({ length: 9 }, (_, i) => [
      Math.cos(Math.PI - (i / 8) * Math.PI) * 0.46,
      0.95 + Math.sin((i / 8) * Math.PI) * 0.36,
    ]);
    // One closed outline: along the underside with the opening bent into it, then up the right and
    // back over the top. The curve must keep its left-to-right order or the edges would cross.
    m.plate([[-0.9, 0.95], ...curve, [0.9, 0.95], [0.9, 1.5], [-0.9, 1.5]], 0.6, P.pearl);
    m.box(0, 1.48, 0, 1.95, 0.1, 0.76, P.gold, { bevel: 0.03 });
    m.box(0, 1.57, 0, 1.6, 0.28, 0.56, P.pearl);
    m.at(0, 1.71, 0.29, () => {
      for (let i = -2; i <= 2; i++) m.box(i * 0.24, -0.05, 0, 0.14, 0.1, 0.04, P.gold, { bevel: 0.01 });
    });
    /* A chariot of gold leads the way. */
    m.at(0, 1.85, 0, () => {
      for (const side of [-1, 0, 1]) {
        m.ball(side * 0.3, 0.2, 0.08, [0.09, 0.11, 0.2], P.gold);
        m.beam([side * 0.3, 0.25, 0.22], [side * 0.3, 0.42, 0.32], 0.055, P.gold);
        m.ball(side * 0.3, 0.45, 0.37, [0.05, 0.06, 0.1], P.gold);
        for (const leg of [-0.05, 0.15]) m.beam([side * 0.3, 0.15, leg], [side * 0.3, 0, leg + 0.04], 0.025, P.gold);
      }
      m.box(0, 0.05, -0.2, 0.3, 0.24, 0.2, P.gold);
      m.ball(0, 0.45, -0.2, 0.08, P.gold);
    });
  });
  // Placed outside the turned group, so these positions are in the monument's own axes and not in
  // those of the arch.
  for (const [x, z] of [
    [1, 0],
    [0, 1],
  ])
    lamp(m, x, y, z, 0.5);
}

function imperialPhoenix(m) {
  const y = base(m, P.coral);
  // The profile turns back to the axis at 0.66, which closes the bowl with a floor. The flames
  // below stand at that same height.
  m.lathe(
    0,
    y,
    0,
    [
      [0.62, 0],
      [0.5, 0.12],
      [0.26, 0.3],
      [0.3, 0.52],
      [0.56, 0.66],
      [0.5, 0.72],
      [0, 0.66],
    ],
    P.gold,
    { sides: 16 },
  );
  m.around(0, y + 0.66, 0, 7, (i) => m.cone(0, 0, 0.3, 0.1, 0.3 + (i % 3) * 0.1, P.fire, { sides: 6 }));
  // Runs from deep red at 0 to pale yellow at 3; the remainder by 4 keeps larger shares inside the
  // list.
  const fire = (share) => ({ colour: ['#d8402f', '#ee7a2c', '#f6b63c', '#ffd86a'][share % 4], glow: 0.12, night: 0.9 });
  m.at(0, y + 1.15, 0, { turn: 45 }, () => {
    m.ball(0, 0, 0, [0.2, 0.32, 0.2], fire(1), { shade: 0.4, foot: '#b83428' });
    m.beam([0, 0.2, 0.02], [0, 0.55, 0.1], 0.12, fire(1), { end: 0.08 });
    m.ball(0, 0.62, 0.13, 0.12, fire(2));
    m.at(0, 0.61, 0.24, { pitch: 100 }, () => m.cone(0, 0, 0, 0.05, 0.16, P.gold, { sides: 6 }));
    for (const side of [-1, 1]) m.ball(side * 0.07, 0.66, 0.2, 0.025, '#2a1820', { sides: 9 });
    for (const roll of [-22, 0, 22]) m.at(0, 0.7, 0.08, { roll, pitch: -20 }, () => feather(m, 0.26, 0.07, fire(3)));
    for (const side of [-1, 1])
      m.at(0, 0.12, -0.04, { scale: [side, 1, 1] }, () => {
        // Eight long feathers fan from 18 to 109 degrees of roll. Length peaks at 1.08 for i = 3
        // and falls to 0.87 at the first and 0.8 at the last, giving the wing a rounded edge.
        for (let i = 0; i < 8; i++)
          m.at(0.1 + i * 0.035, 0, -i * 0.015, { roll: -18 - i * 13 }, () =>
            feather(m, 1.08 - Math.abs(i - 3) * 0.07, 0.2, fire(i % 3)),
          );
        // Shorter feathers lie in front at z 0.06 and take the two brightest paints, so they stand
        // out from the long row.
        for (let i = 0; i < 5; i++)
          m.at(0.08 + i * 0.03, 0, 0.06, { roll: -24 - i * 18 }, () => feather(m, 0.55, 0.16, fire(2 + (i % 2))));
      });
    // Adding 180 degrees points the feathers down as a tail. The middle one, with roll 0, takes a
    // brighter paint than its neighbours.
    for (const roll of [-16, 0, 16])
      m.at(0, -0.2, -0.12, { roll: 180 + roll, pitch: 24 }, () => feather(m, 0.62, 0.15, fire(roll ? 1 : 2)));
  });
}

/** In the order of the town's list. */
export const MONUMENTS = [
  springFountain,
  sunOrchard,
  crystalDial,
  pathfinderStatue,
  meritStar,
  copperWing,
  prismGate,
  royalBalloon,
  silverPact,
  northBeacon,
  victoryArch,
  imperialPhoenix,
];
