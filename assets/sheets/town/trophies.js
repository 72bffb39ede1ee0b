/** The six trophies of the elite foes, one a region, each on its own stone. */
import { common, egg, limb, melt } from '../../studio/fields.js';
import { mix, P, tone } from '../../studio/palette.js';
import { UNIT } from '../../studio/stages.js';

/**
 * Draws the stone first and returns the height at which the figure on it begins. Each trophy uses
 * that value as its base, so a change in the drums has to be carried into the return value by
 * hand.
 */
const plinth = (m, paint) => {
  m.drum(0, 0, 0, 0.95, 0.16, P.navy, { sides: 8 });
  m.drum(0, 0.15, 0, 0.82, 0.3, P.pearl, { top: 0.76, sides: 8 });
  m.drum(0, 0.44, 0, 0.8, 0.08, P.gold, { sides: 8 });
  m.drum(0, 0.5, 0, 0.7, 0.035, mix(paint, P.white, 0.55), { sides: 8, bevel: 0.01 });
  m.at(0, 0.28, 0, { turn: 45 }, () => m.ball(0, 0, 0.78, [0.12, 0.12, 0.05], paint));
  // The top disc ends at 0.535, so a figure standing at 0.53 sinks in slightly and shows no gap.
  return 0.53;
};
const eyes = (m, x, y, z, r, paint = '#241a24') => {
  for (const side of [-1, 1]) m.ball(side * x, y, z, r, paint, { sides: 10 });
};

function pineStag(m) {
  const y = plinth(m, P.leaf);
  const hide = '#8a5a3a';
  m.at(0, y, 0, () => {
    // A distance field: it is evaluated at a point and joins simple shapes with `melt`, whose last
    // number sets how softly they flow together. Legs and ears are measured from `side`, the
    // absolute x, so each one described at positive x also appears mirrored; parts on the middle
    // line use px itself.
    const body = (px, py, pz) => {
      const side = Math.abs(px);
      let d = egg(px, py, pz, 0, 0.88, -0.08, 0.26, 0.28, 0.52);
      // Two passes give four legs through the mirroring: front at z 0.28, back at -0.42.
      for (const z of [0.28, -0.42])
        d = melt(d, limb(side, py, pz, [0.15, 0.8, z], [0.17, 0.03, z + 0.05], 0.12, 0.055), 0.08);
      d = melt(d, limb(px, py, pz, [0, 1, 0.3], [0, 1.45, 0.5], 0.18, 0.13), 0.12);
      d = melt(d, egg(px, py, pz, 0, 1.55, 0.6, 0.14, 0.14, 0.25), 0.08);
      return melt(d, egg(side, py, pz, 0.2, 1.64, 0.42, 0.12, 0.05, 0.07), 0.04);
    };
    // The two corners must enclose the whole field. The muzzle reaches z 0.85 within the limit of
    // 1, and the rump -0.6 within -0.8. The antlers go beyond this box but are separate beams.
    m.body(body, [-0.6, -0.05, -0.8], [0.6, 1.85, 1], 0.032, hide, {
      shade: 0.3,
      // Faces that point downwards get the pale belly colour; the others keep the hide through a
      // factor of 1.
      tint: (x, py, z, nx, ny) => (ny < -0.3 ? '#d8b48c' : 1),
    });
    eyes(m, 0.12, 1.6, 0.68, 0.035);
    m.ball(0, 1.53, 0.85, 0.05, '#2a1c1a');
    /* Antlers that are branches of pine. */
    for (const side of [-1, 1]) {
      // Later beams start on earlier ones, and the upper part takes over at the same point and
      // thickness, 0.035, so the antler looks grown in one piece. Moving the fork at 0.4, 2.05,
      // 0.35 means changing all three beams that meet there.
      m.beam([side * 0.08, 1.65, 0.48], [side * 0.4, 2.05, 0.35], 0.045, P.wood, { end: 0.035 });
      m.beam([side * 0.4, 2.05, 0.35], [side * 0.48, 2.5, 0.3], 0.035, P.wood, { end: 0.015 });
      m.beam([side * 0.3, 1.92, 0.4], [side * 0.2, 2.3, 0.45], 0.03, P.wood, { end: 0.012 });
      m.beam([side * 0.4, 2.05, 0.35], [side * 0.72, 2.25, 0.25], 0.03, P.wood, { end: 0.012 });
      for (const [x, up, z] of [
        [0.48, 2.42, 0.3],
        [0.7, 2.2, 0.25],
        [0.2, 2.24, 0.45],
      ])
        m.cone(side * x, up - 0.05, z, 0.12, 0.26, P.pine, { sides: 7 });
    }
    m.ball(0, 0.98, -0.62, [0.07, 0.1, 0.07], P.white);
    m.ring(0, 1.2, 0.4, 0.18, 0.03, P.gold);
  });
}

function copperCrab(m) {
  const y = plinth(m, P.copper);
  m.at(0, y, 0, () => {
    m.ball(0, 0.48, 0, [0.72, 0.36, 0.55], P.copper, { shade: 0.35 });
    // The studs follow the curve of the shell: 0.82 high in the middle, 0.77 beside it and 0.72 at
    // the ends.
    for (let i = 0; i < 5; i++)
      m.ball((i - 2) * 0.24, 0.82 - Math.abs(i - 2) * 0.05, -0.05, 0.07, P.gold, { sides: 10 });
    m.ring(0, 0.47, 0, 0.62, 0.05, P.gold);
    for (const side of [-1, 1]) {
      m.beam([side * 0.16, 0.75, 0.32], [side * 0.2, 1.02, 0.4], 0.04, P.copper);
      m.ball(side * 0.2, 1.07, 0.41, 0.1, P.white);
      m.ball(side * 0.2, 1.08, 0.49, 0.05, '#241a24', { sides: 10 });
      // The spacing grows from 0.22 at the hips to 0.26 at the knees and 0.28 at the feet, so the
      // legs fan out backwards. Both beams of a leg share the knee point.
      for (let i = 0; i < 3; i++) {
        m.beam([side * 0.5, 0.42, 0.05 - i * 0.22], [side * 0.92, 0.56, 0.05 - i * 0.26], 0.07, P.copper, {
          end: 0.055,
        });
        m.beam([side * 0.92, 0.56, 0.05 - i * 0.26], [side * 0.98, 0.02, 0.1 - i * 0.28], 0.055, tone(P.copper, 0.85), {
          end: 0.015,
        });
      }
      m.beam([side * 0.5, 0.5, 0.3], [side * 0.78, 0.72, 0.68], 0.1, P.copper);
      m.at(side * 0.8, 0.78, 0.78, { turn: side * 12, pitch: -30 }, () => {
        m.ball(0, 0.1, 0, [0.22, 0.28, 0.17], P.copper);
        for (const k of [-1, 1])
          m.beam([k * 0.1, 0.28, 0], [k * 0.05, 0.62, 0.02], 0.1, k > 0 ? P.copper : P.gold, { end: 0.015 });
      });
    }
  });
}

function polarBear(m) {
  const y = plinth(m, '#9fd8ee');
  m.at(0, y, 0, () => {
    // Built like the stag's field, with legs and ears mirrored through `side`.
    const body = (px, py, pz) => {
      const side = Math.abs(px);
      let d = egg(px, py, pz, 0, 0.75, -0.08, 0.42, 0.42, 0.62);
      for (const z of [0.36, -0.48])
        d = melt(d, limb(side, py, pz, [0.24, 0.6, z], [0.26, 0.12, z + 0.06], 0.19, 0.15), 0.1);
      d = melt(d, egg(px, py, pz, 0, 1.05, 0.62, 0.28, 0.27, 0.3), 0.15);
      d = melt(d, egg(px, py, pz, 0, 0.97, 0.9, 0.14, 0.12, 0.17), 0.08);
      d = melt(d, egg(side, py, pz, 0.22, 1.3, 0.55, 0.09, 0.1, 0.06), 0.05);
      // The product of sines roughens the coat by at most 0.012. `common` with -py then keeps only
      // what lies above y 0: the legs would reach down to 0.12 - 0.15 = -0.03, and the cut gives
      // them flat soles.
      return common(d + Math.sin(px * 14) * Math.sin(py * 13) * Math.sin(pz * 12) * 0.012, -py, 0.03);
    };
    m.body(body, [-0.8, -0.05, -1], [0.8, 1.6, 1.3], 0.035, '#eef2f4', { shade: 0.3, rough: 0.9, foot: '#b8cbe0' });
    eyes(m, 0.12, 1.12, 0.87, 0.035);
    m.ball(0, 1.02, 1.05, [0.06, 0.045, 0.04], '#241a24', { sides: 10 });
    // Each crystal starts just below the surface of the back so that it seems to grow out of it; a
    // lower body would leave them hanging in the air.
    for (const [x, up, z, roll] of [
      [-0.2, 1.05, -0.25, 16],
      [0.12, 1.08, -0.4, -12],
      [0.02, 1.12, -0.05, 4],
    ])
      m.at(x, up, z, { roll }, () => m.crystal(0, 0, 0, 0.11, 0.5, '#8fe0ff'));
    m.ring(0, 0.9, 0.48, 0.3, 0.04, P.gold, {});
  });
}

function prismSerpent(m) {
  const y = plinth(m, P.violet);
  // Thirty points make a spiral of about two turns, 13 radians. The radius stays 0.56 until t is
  // 0.45 and then shrinks to about 0.33. Height grows with t squared, from 0.16 through 0.57
  // halfway to 1.81, so the lower coils lie close together and the neck rears up.
  const points = Array.from({ length: 30 }, (_, i) => {
    const t = i / 29;
    const r = 0.56 - 0.42 * Math.max(0, t - 0.45);
    return [Math.sin(t * 13) * r, 0.16 + t * t * 1.65, Math.cos(t * 13) * r];
  });
  m.at(0, y, 0, () => {
    const colours = ['#e4574f', '#f0a23c', '#f2d850', '#5fc070', '#4fb4e0', '#8a6ae0'];
    for (let i = 0; i < 29; i++) {
      // The tail starts at 0.025 and swells along a quarter of a sine wave, reaching its full 0.18
      // at segment 12.
      const r = 0.025 + 0.155 * Math.sin(Math.min(1, i / 12) * 1.57);
      m.beam(points[i], points[i + 1], r, { colour: colours[i % 6], rough: 0.3 }, { sides: 12, bevel: 0 });
      // Spines stand at points 9, 12 and so on to 27, which leaves the thin tail bare. Lifting
      // them by 0.8 of the radius keeps their roots inside the body.
      if (i > 8 && i % 3 === 0)
        m.at(points[i][0], points[i][1] + r * 0.8, points[i][2], () => m.crystal(0, 0, 0, 0.05, 0.2, P.wonder));
    }
    // The head sits on the last point, where the last segment ends, and so follows any change to
    // the spiral.
    const [x, up, z] = points[29];
    m.at(x, up + 0.04, z, { turn: 45 }, () => {
      m.ball(0, 0.06, 0.14, [0.22, 0.17, 0.32], P.violet);
      m.ball(0, -0.02, 0.2, [0.18, 0.1, 0.26], '#d8c8f4');
      eyes(m, 0.15, 0.13, 0.24, 0.05, P.amber);
      for (const side of [-1, 1])
        m.beam([side * 0.12, 0.18, 0], [side * 0.22, 0.46, -0.16], 0.05, P.wonder, { end: 0.01 });
      m.beam([0, -0.02, 0.42], [0, -0.06, 0.62], 0.018, P.coral);
    });
  });
}

function ashPhoenix(m) {
  const y = plinth(m, P.fire);
  const coal = '#5a4a54';
  // The root is at the origin and the tip at `length`, so a roll applied by the caller swings the
  // feather about its root.
  const feather = (length, paint) =>
    m.plate(
      [
        [-0.1, 0],
        [0.1, 0],
        [0.13, length * 0.7],
        [0, length],
        [-0.09, length * 0.75],
      ],
      0.06,
      paint,
      { bevel: 0.02 },
    );
  // The origin is the middle of the body. The legs reach down to -0.74, so the lift of 0.75 sets
  // the feet on the stone.
  m.at(0, y + 0.75, 0, () => {
    m.ball(0, 0, 0, [0.26, 0.36, 0.28], coal, { shade: 0.4 });
    m.ball(0, 0, 0.2, [0.13, 0.22, 0.12], P.fire, { glow: 0.5 });
    m.beam([0, 0.25, 0.06], [0, 0.58, 0.16], 0.13, coal);
    m.ball(0, 0.66, 0.2, 0.15, coal);
    m.at(0, 0.64, 0.33, { pitch: 105 }, () => m.cone(0, 0, 0, 0.06, 0.2, P.gold, { sides: 6 }));
    eyes(m, 0.1, 0.71, 0.29, 0.035, P.amber);
    // One wing is described at positive x, and the scale of -1 mirrors it for the other side.
    for (const side of [-1, 1])
      m.at(0, 0.12, -0.05, { scale: [side, 1, 1] }, () => {
        // The dark feathers fan from -20 to -118 degrees. The one at i = 3 is longest at 1.05,
        // falling to 0.87 at the first and 0.81 at the last.
        for (let i = 0; i < 8; i++)
          m.at(0.14 + i * 0.03, 0, -i * 0.02, { roll: -20 - i * 14 }, () =>
            feather(1.05 - Math.abs(i - 3) * 0.06, i % 2 ? coal : '#76606a'),
          );
        for (let i = 0; i < 5; i++)
          m.at(0.12, 0, 0.05, { roll: -26 - i * 18 }, () =>
            feather(0.58, { colour: '#ff7a2a', glow: 0.35, night: 1.4 }),
          );
      });
    for (const roll of [-20, 0, 20])
      m.at(0, 0.78, 0.12, { roll, pitch: -25 }, () => feather(0.3, { colour: '#ffb03a', glow: 0.4 }));
    for (const side of [-1, 1]) m.beam([side * 0.12, -0.3, 0], [side * 0.14, -0.74, 0.04], 0.045, P.gold);
  });
  // The stones lie one radian apart, so seven nearly close the circle; numbers 0, 3 and 6 glow.
  // They are drawn outside the raised frame and therefore add y themselves.
  for (let i = 0; i < 7; i++)
    m.rock(
      Math.sin(i) * 0.5,
      y + 0.04,
      Math.cos(i) * 0.5,
      0.13,
      i % 3 ? '#4a3d46' : { colour: '#ff7a2a', glow: 0.4 },
      i,
      { lumps: 0 },
    );
}

function sunCrown(m) {
  const y = plinth(m, '#ffd24a');
  m.drum(0, y, 0, 0.55, 0.22, P.coral, { top: 0.5, sides: 20, bevel: 0.08 });
  m.at(0, y + 0.42, 0, { pitch: 6 }, () => {
    // The profile climbs the outside, crosses the rim from 0.6 to 0.56 and goes down the inside,
    // which gives the band its thickness.
    m.lathe(
      0,
      0,
      0,
      [
        [0.56, 0],
        [0.62, 0.06],
        [0.6, 0.34],
        [0.56, 0.34],
        [0.54, 0.05],
      ],
      P.gold,
      { sides: 32 },
    );
    m.dome(0, 0.08, 0, 0.52, 0.5, P.coral, { sides: 24 });
    // Tall and short points alternate, which closes evenly because there are eight. The points
    // lean out by 8 degrees, so their jewels sit further out than the base at 0.6: 0.66 on the
    // short ones, 0.71 on the tall.
    m.around(0, 0.3, 0, 8, (i) => {
      m.at(0, 0, 0.6, { pitch: 8 }, () =>
        m.plate(
          [
            [-0.14, 0],
            [0.14, 0],
            [0, i % 2 ? 0.42 : 0.72],
          ],
          0.07,
          P.gold,
          { bevel: 0.02 },
        ),
      );
      m.ball(0, i % 2 ? 0.46 : 0.78, i % 2 ? 0.66 : 0.71, 0.06, i % 2 ? P.coral : P.wonder, { sides: 12 });
      m.ball(0, -0.12, 0.63, 0.055, i % 2 ? P.teal : { colour: '#ffe68a', glow: 0.3 }, { sides: 12 });
    });
    m.ball(0, 0.86, 0, 0.22, { colour: '#ffd84a', glow: 0.5, night: 1.8 }, { sides: 24 });
    // The pitch of 90 lays the cones outwards as rays; they start at 0.26, just clear of the
    // ball's radius of 0.22.
    m.around(0, 0.86, 0, 9, () =>
      m.at(0, 0, 0.26, { pitch: 90 }, () => m.cone(0, 0, 0, 0.06, 0.2, P.gold, { sides: 5 })),
    );
  });
}

/**
 * The figures are turned 62 degrees together with their plinths, except the crown. It is
 * recognised by index 5, so reordering the list changes which trophy stays unturned.
 */
export const sheets = {
  trophies: {
    columns: 3,
    rows: 2,
    stage: { ...UNIT, width: 3.55, ground: 0.82, reach: 3 },
    cells: [pineStag, copperCrab, polarBear, prismSerpent, ashPhoenix, sunCrown].map(
      (draw, i) => (m) => (i === 5 ? draw(m) : m.at(0, 0, 0, { turn: 62 }, () => draw(m))),
    ),
  },
};
