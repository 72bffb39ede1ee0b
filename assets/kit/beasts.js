/**
 * Large foes with a name of their own: the guardians of the fronts and the titans. They look along +z and stand 3 to 4 units
 * tall; each is read by its outline first.
 */
import { common, egg, limb, melt } from '../studio/fields.js';
import { P, tone } from '../studio/palette.js';
import { golem } from './creatures.js';
import { cog } from './things.js';

/**
 * Paired parts are drawn in a loop over these two signs, with x multiplied by the sign, so a
 * change to one eye, horn or leg changes its twin as well.
 */
const SIDES = [-1, 1];
/**
 * Both eyes share y and z; r is the size across, and height and depth shrink to 0.75 and 0.7 of
 * it, so that an eye lies flat on the face.
 */
const eyes = (m, x, y, z, r, paint) => {
  for (const side of SIDES) m.ball(side * x, y, z, [r, r * 0.75, r * 0.7], paint, { sides: 10 });
};
/** A horn or claw through some points, thinner towards its end. */
const horn = (m, points, r, paint, look = {}) =>
  points.slice(1).forEach((to, i) => {
    // The thickness at point k. The 0.8 keeps the divisor above the last index, so the tip stays a
    // little thicker than nothing: three points with r = 0.15 give 0.15, 0.082 and 0.014, and two
    // points end at a sixth of r.
    const share = (k) => r * (1 - k / (points.length - 0.8));
    // Since slice(1) drops the first point, index i names the start of the piece that ends at
    // `to`. Each piece ends as thick as the next begins, so no step shows at a joint. `look` is
    // spread last, so an `end` in it replaces the taper: the arms of the furnace stay 0.2 thick
    // instead of shrinking to 0.037.
    m.beam(points[i], to, share(i), paint, { end: share(i + 1), sides: 9, ...look });
  });
/**
 * Points are written for the side of positive x; only x changes its sign, and fresh arrays are
 * returned.
 */
const mirrored = (side, points) => points.map(([x, y, z]) => [side * x, y, z]);

/** Bark for skin, a crown of branches, mushrooms on its arms. */
export function forestGiant(m) {
  // The parts below sit at fixed coordinates on the body that golem draws. They don't follow it,
  // so a change of its height or shoulders means moving them too.
  golem(m, '#8a6848', '#5f9a48', { colour: '#c9f06a', glow: 0.5, night: 1.6, rough: 0.3 });
  for (const side of SIDES) {
    // The main bough; the two-point branch after it starts about three quarters of the way up its
    // first piece.
    horn(
      m,
      mirrored(side, [
        [0.25, 3.35, 0.3],
        [0.75, 3.95, 0.2],
        [0.85, 4.55, 0.25],
      ]),
      0.15,
      '#7a5536',
    );
    // The first point has to stay on the line from (0.25, 3.35) to (0.75, 3.95), otherwise the
    // branch floats beside the bough.
    horn(
      m,
      mirrored(side, [
        [0.62, 3.78, 0.2],
        [1.2, 4.1, 0.1],
      ]),
      0.1,
      '#7a5536',
    );
    // The first clump hides the tip of the bough, the second that of the branch, and the third
    // fills the gap between them. Only the one of 0.34 gets the darker leaf, since 0.3 is not
    // above the limit. The rounded number differs for each clump: 17, 15 and 13.
    for (const [x, y, z, r] of [
      [0.88, 4.55, 0.25, 0.34],
      [1.28, 4.15, 0.1, 0.3],
      [0.55, 4.25, 0.2, 0.26],
    ])
      m.rock(side * x, y, z, [r, r * 0.8, r], r > 0.3 ? P.leaf : P.lightLeaf, Math.round(r * 50), { shade: 0.4 });
    for (const [x, y, z] of [
      [1.72, 1.95, 0.3],
      [1.78, 1.6, 0.45],
    ]) {
      // The stem comes first; its cap sits 0.05 above the middle of the stem, so the two overlap
      // without a gap.
      m.ball(side * x, y, z, [0.09, 0.1, 0.09], P.white, { sides: 8 });
      m.dome(side * x, y + 0.05, z, 0.18, 0.13, P.coral, { sides: 12 });
    }
  }
}

/** A crab that wears a scrapyard. */
export function scrapCrab(m, shell = '#ad3a34', metal = P.copper) {
  // The shape as a field that is negative inside. Limbs are measured with the absolute x, so one
  // arm and one palm in the formula appear on both sides.
  const body = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 1.25, 0, 1.22, 0.74, 0.95);
    // The arm runs from within the shell to the palm of the claw; melt rounds the places where
    // they meet.
    d = melt(d, limb(side, y, z, [0.9, 1.1, 0.5], [1.5, 1.25, 1], 0.3, 0.28), 0.15);
    return melt(d, egg(side, y, z, 1.6, 1.5, 1.2, 0.56, 0.62, 0.46), 0.08);
  };
  // The two corners must enclose the whole field. The palm reaches x = 1.6 + 0.56 = 2.16 and y =
  // 2.12, inside 2.4 and 2.3; a larger claw needs a larger box. The 0.06 is the fineness of the
  // surface.
  m.body(body, [-2.4, 0.3, -1.1], [2.4, 2.3, 1.8], 0.06, shell, {
    shade: 0.35,
    rough: 0.45,
    // A factor on the shell colour: up to 1.3 where the surface looks upwards, and 0.25 more in
    // the spots where the product of the two waves passes 0.55.
    tint: (x, y, z, nx, ny) => 1 + 0.3 * Math.max(0, ny) + (Math.sin(x * 6) * Math.sin(z * 6) > 0.55 ? 0.25 : 0),
  });
  for (const side of SIDES) {
    /* Two fingers make a claw. */
    horn(
      m,
      mirrored(side, [
        [1.85, 1.9, 1.3],
        [2.05, 2.4, 1.42],
        [1.95, 2.8, 1.5],
        [1.6, 3.05, 1.55],
      ]),
      0.34,
      P.bone,
    );
    // The shorter finger bends towards the middle. Both fingers begin inside the palm, which hides
    // their thick blunt ends.
    horn(
      m,
      mirrored(side, [
        [1.32, 1.9, 1.35],
        [1.1, 2.25, 1.45],
        [1.2, 2.65, 1.55],
      ]),
      0.27,
      shell,
    );
    // Three legs on each side, at z = 0.3, -0.12 and -0.54. Each rises to a knee and comes down to
    // y = 0, and the middle one is darker so that the legs can be told apart.
    for (let i = 0; i < 3; i++) {
      const z = 0.3 - i * 0.42;
      horn(
        m,
        mirrored(side, [
          [0.9, 1, z],
          [1.62, 1.4, z + 0.06],
          [1.9, 0, z + 0.25],
        ]),
        0.25,
        i % 2 ? tone(shell, 0.85) : shell,
      );
    }
    // The stalk ends inside the white of the eye. The pupil reaches z = 1.22 while the white ends
    // at 1.16, so it stands out in front rather than being swallowed.
    m.beam([side * 0.34, 1.7, 0.7], [side * 0.4, 2.2, 0.92], 0.1, shell);
    m.ball(side * 0.4, 2.28, 0.94, 0.22, P.white);
    m.ball(side * 0.38, 2.27, 1.11, 0.11, '#2a1c1a', { sides: 12 });
  }
  // Five teeth, from x = -0.34 to 0.34; the outer ones lie 0.06 farther back to follow the curve
  // of the shell.
  for (let i = 0; i < 5; i++)
    m.box((i - 2) * 0.17, 1.05, 0.92 - Math.abs(i - 2) * 0.03, 0.12, 0.2, 0.12, P.bone, { bevel: 0.03 });
  cog(m, 0, 2.3, -0.2, 0.7, metal, { teeth: 10, turn: 15, roll: 8, thick: 0.2 });
  cog(m, -0.82, 1.9, -0.25, 0.45, P.iron, { teeth: 8, turn: -20, thick: 0.16 });
  // A leaning pipe. The wider piece after it wraps its upper end as a collar and reaches slightly
  // beyond it.
  m.beam([0.6, 1.5, -0.2], [0.8, 2.75, -0.4], 0.2, P.iron, { sides: 12 });
  m.beam([0.78, 2.62, -0.38], [0.81, 2.8, -0.41], 0.26, metal, { sides: 12 });
  m.box(-0.35, 1.88, 0.36, 0.5, 0.1, 0.35, metal, { bevel: 0.03 });
}

/** A shaggy walker of the ice with blue horns. */
export function iceBeast(m) {
  // Body, head and muzzle are melted together one after the other, from the largest to the
  // smallest, before the legs join them.
  const fur = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 1.75, -0.25, 1.02, 0.92, 1.05);
    d = melt(d, egg(x, y, z, 0, 2.05, 0.6, 0.68, 0.62, 0.5), 0.25);
    d = melt(d, egg(x, y, z, 0, 1.62, 1.02, 0.36, 0.32, 0.32), 0.12);
    // One pair of legs for each z0, in front and behind; the absolute x makes four of the two. The
    // feet stand 0.16 ahead of the hips.
    for (const z0 of [0.42, -0.72])
      d = melt(d, limb(side, y, z, [0.62, 1.3, z0], [0.72, 0.22, z0 + 0.16], 0.42, 0.36), 0.16);
    // The waves raise and lower the surface by up to 0.03 as tufts. They use x with its sign, so
    // the fur differs from left to right. Joining with -y cuts the legs flat at the floor: a foot
    // of 0.36 around y = 0.22 would otherwise reach down to -0.14.
    return common(d + 0.03 * Math.sin(x * 11 + y * 4) * Math.sin(y * 9) * Math.sin(z * 10), -y, 0.04);
  };
  // The box starts at -0.05, just below the floor, so that the flat soles lie inside it and the
  // surface is closed there.
  m.body(fur, [-1.4, -0.05, -1.6], [1.4, 2.95, 1.6], 0.055, '#dce7f3', { shade: 0.3, rough: 0.9, foot: '#6f93c8' });
  // One paint for both horns and spikes, so that they read as the same ice.
  const ice = { colour: '#7fd0f4', rough: 0.15, glow: 0.2, night: 1 };
  for (const side of SIDES) {
    // The horn sweeps outwards first, then down and forward. Six points keep the bend smooth, and
    // the last piece ends at about 0.009.
    horn(
      m,
      mirrored(side, [
        [0.5, 2.4, 0.7],
        [0.85, 2.58, 0.7],
        [1.15, 2.5, 0.82],
        [1.32, 2.25, 1.04],
        [1.32, 2, 1.3],
        [1.18, 1.85, 1.52],
      ]),
      0.24,
      ice,
    );
    horn(
      m,
      mirrored(side, [
        [0.2, 1.42, 1.2],
        [0.28, 1.2, 1.42],
      ]),
      0.08,
      P.white,
    );
    // Three toes round x = 0.72, where the leg ends. At z = 0.92 they touch the front feet; the
    // hind feet have none.
    for (const x of [0.5, 0.72, 0.94]) m.ball(side * x, 0.12, 0.92, [0.1, 0.1, 0.14], '#8fa8c6', { sides: 9 });
  }
  eyes(m, 0.27, 2.02, 1.08, 0.1, { colour: '#39e0ff', glow: 0.9 });
  m.ball(0, 1.72, 1.32, [0.15, 0.1, 0.08], '#4a5a78', { sides: 12 });
  // Spikes run down the back in zigzag: the first stands in the middle, then odd ones go to 0.3
  // and even ones to -0.28, each with the opposite roll. They shrink from 0.85 to 0.55 towards the
  // tail.
  for (let i = 0; i < 7; i++)
    m.at(
      (i % 2 ? 0.3 : -0.28) * (i ? 1 : 0),
      2.45 - i * 0.04,
      0.3 - i * 0.24,
      { pitch: -22, roll: (i % 2 ? -1 : 1) * 18 },
      () => m.crystal(0, 0, 0, 0.17, 0.85 - i * 0.05, ice),
    );
}

/** A serpent of the caves, coiled, with crystals on its back. */
export function caveSerpent(m) {
  // 58 points make 57 pieces of body, counted from the tip of the tail to the head.
  const count = 58;
  const points = Array.from({ length: count }, (_, i) => {
    const t = i / (count - 1);
    // The coils take the first 38 points: a little over one and a half turns that narrow and
    // climb. At t = 0.66 the angle is 10.5, the radius 0.92 and the height about 1.11.
    if (t < 0.66) {
      const a = t * 15 + 0.6;
      const r = 1.25 - t * 0.5;
      return [Math.sin(a) * r, 0.32 + t * 1.2, Math.cos(a) * r];
    }
    /* The neck rises out of the coils and leans forward. */
    const u = (t - 0.66) / 0.34;
    // The numbers 10.5, 0.92 and 1.12 repeat where the coils end; change the coils and these must
    // follow, or the body breaks apart there. At u = 1 the sideways part is gone and the head sits
    // near (0, 3.16, 0.75). u must not pass 1, because a negative base to the power 1.5 gives NaN.
    return [
      Math.sin(10.5) * 0.92 * (1 - u) ** 1.5,
      1.12 + 2.05 * Math.sin(u * 1.45),
      Math.cos(10.5) * 0.92 * (1 - u) ** 1.5 + 0.75 * u * u,
    ];
  });
  const skins = ['#1f7f86', '#2a969a', '#38abaa'];
  for (let i = 0; i < count - 1; i++) {
    // The thickness grows from 0.06 at the tail to 0.36 at piece 16, stays so, and from piece 41
    // shrinks to about 0.33 below the head.
    const r = 0.06 + 0.3 * Math.sin(Math.min(1, i / 16) * 1.57) - 0.1 * Math.max(0, i / count - 0.7);
    m.beam(points[i], points[i + 1], r, skins[i % 3], { sides: 14, bevel: 0.02, rough: 0.4 });
    // Every fourth piece from 16 to 56 carries a crystal, which leaves the thin tail bare.
    // Multiples of 8 get P.wonder, those between them pink.
    if (i > 14 && i % 4 === 0) {
      const [x, y, z] = points[i];
      // The distance from the upright axis; the 1 prevents a division by zero for a point on that
      // axis.
      const out = Math.hypot(x, z) || 1;
      // The crystal moves outwards and up by a little more than half the thickness, so its foot
      // stays in the flesh, and leans away from the axis. Past piece 40 it also moves back by 0.3,
      // to the nape of the raised neck.
      m.at(
        x + (x / out) * r * 0.55,
        y + r * 0.6,
        z + (z / out) * r * 0.55 - (i > 40 ? 0.3 : 0),
        { roll: (-x / out) * 28, pitch: (z / out) * 28 },
        () => m.crystal(0, 0, 0, 0.12, 0.52, i % 8 ? { colour: '#ff8ad0', glow: 0.4, rough: 0.2 } : P.wonder),
      );
    }
  }
  // The last point of the neck is the origin of the head, so the head follows when the curve
  // changes.
  const [x, y, z] = points[count - 1];
  m.at(x, y, z, () => {
    const head = (px, py, pz) => {
      const side = Math.abs(px);
      // Skull and snout flow into each other over a wide seam of 0.2.
      const skull = melt(
        egg(px, py, pz, 0, 0.15, 0.2, 0.5, 0.36, 0.62),
        egg(px, py, pz, 0, 0.08, 0.72, 0.32, 0.22, 0.4),
        0.2,
      );
      const jaw = egg(px, py, pz, 0, -0.24, 0.45, 0.34, 0.13, 0.55);
      // The brows melt into the skull, but the jaw is joined by a plain minimum, which leaves a
      // sharp crease as the line of the mouth.
      return Math.min(melt(skull, egg(side, py, pz, 0.34, 0.36, 0.35, 0.14, 0.1, 0.2), 0.06), jaw);
    };
    m.body(head, [-0.8, -0.6, -0.6], [0.8, 0.8, 1.3], 0.04, '#38abaa', { shade: 0.3, rough: 0.4 });
    eyes(m, 0.36, 0.3, 0.55, 0.12, P.amber);
    for (const side of SIDES) {
      horn(
        m,
        mirrored(side, [
          [0.3, 0.4, 0],
          [0.62, 0.75, -0.25],
          [0.66, 1.15, -0.2],
        ]),
        0.13,
        P.wonder,
      );
      // Fangs: they start within the snout and point straight down, unlike the horns, which sweep
      // back.
      horn(
        m,
        mirrored(side, [
          [0.18, -0.02, 0.98],
          [0.17, -0.32, 1],
        ]),
        0.06,
        P.white,
      );
      m.at(side * 0.5, 0.05, -0.1, { turn: side * 60, roll: side * -20 }, () =>
        m.plate(
          [
            [-0.1, -0.35],
            [0.5, -0.5],
            [0.62, 0],
            [0.42, 0.45],
            [-0.1, 0.4],
          ],
          0.05,
          '#8ff0e0',
          { bevel: 0.015 },
        ),
      );
    }
  });
}

/** A furnace that learned to walk; its door is its mouth. */
export function furnace(m) {
  const iron = '#8a4640';
  // The barrel ends at y = 2.7 and the dome begins at 2.66, so the overlap closes the seam.
  m.drum(0, 0.85, 0, 1.02, 1.85, iron, { top: 0.9, sides: 16, bevel: 0.1, shade: 0.35 });
  m.dome(0, 2.66, 0, 0.88, 0.42, tone(iron, 1.15), { sides: 18 });
  // The bands narrow with the barrel, from 0.98 at the lowest to about 0.88 at the highest. The
  // rivets use the same slope, 0.08 farther out, so they stay on the bands.
  for (const y of [1, 1.78, 2.6]) {
    m.ring(0, y, 0, 0.98 - (y - 1) * 0.06, 0.085, P.copper);
    m.around(0, y, 0, 14, () => m.ball(0, 0, 1.06 - (y - 1) * 0.06, 0.05, P.gold, { sides: 7 }));
  }
  /* The mouth, with bars for teeth and melted iron running out. */
  m.at(0, 1.1, 0.9, () => {
    m.plate(
      [
        [-0.55, 0],
        [0.55, 0],
        [0.62, 0.34],
        [0.4, 0.6],
        [-0.4, 0.6],
        [-0.62, 0.34],
      ],
      0.3,
      P.copper,
      { bevel: 0.06 },
    );
    // The glowing plate is smaller than its copper frame but thicker, 0.36 against 0.3, so it
    // comes out in front instead of vanishing inside.
    m.plate(
      [
        [-0.44, 0.07],
        [0.44, 0.07],
        [0.5, 0.33],
        [0.33, 0.51],
        [-0.33, 0.51],
        [-0.5, 0.33],
      ],
      0.36,
      P.molten,
    );
    for (let i = 0; i < 4; i++) m.box((i - 1.5) * 0.24, 0.05, 0.18, 0.07, 0.48, 0.07, '#3a3440', { bevel: 0.02 });
    m.ball(0.1, -0.02, 0.2, [0.2, 0.1, 0.08], P.molten);
    m.ball(0.14, -0.2, 0.2, [0.07, 0.16, 0.06], P.molten);
  });
  for (const side of SIDES) {
    m.at(side * 0.38, 2.12, 0.86, { roll: side * -20 }, () =>
      m.box(0, 0, 0, 0.36, 0.17, 0.16, P.fire, { bevel: 0.05, glow: 0.9 }),
    );
    m.at(side * 0.38, 2.32, 0.9, { roll: side * -20 }, () =>
      m.box(0, 0, 0, 0.46, 0.1, 0.16, '#3a3440', { bevel: 0.03 }),
    );
    // The stack ends at y = 3.9, the copper rim spans 3.86 to 4.02, and the flame starts inside
    // the rim at 3.95.
    m.drum(side * 0.42, 2.85, -0.35, 0.22, 1.05, iron, { top: 0.19, sides: 12 });
    m.drum(side * 0.42, 3.86, -0.35, 0.26, 0.16, P.copper, { sides: 12 });
    m.cone(side * 0.42, 3.95, -0.35, 0.17, 0.5, P.fire, { sides: 7 });
    /* Arms of pipe, fists of anvil. */
    horn(
      m,
      mirrored(side, [
        [0.9, 2.25, 0],
        [1.5, 1.95, 0.12],
      ]),
      0.22,
      P.copper,
      { end: 0.2 },
    );
    // The ball covers the elbow, where the upper arm and the forearm meet at an angle.
    m.ball(side * 1.52, 1.92, 0.12, 0.28, iron);
    m.beam([side * 1.52, 1.9, 0.12], [side * 1.55, 1.1, 0.45], 0.19, P.copper, { sides: 12 });
    m.box(side * 1.55, 0.52, 0.5, 0.66, 0.66, 0.72, tone(iron, 0.85), { bevel: 0.12 });
    m.box(side * 1.55, 0.78, 0.87, 0.46, 0.12, 0.06, P.molten, { bevel: 0.02 });
    // The leg reaches up to 0.92, into the barrel that starts at 0.85, and down to 0.3, into the
    // foot.
    m.drum(side * 0.5, 0.3, 0, 0.26, 0.62, P.copper, { sides: 12 });
    m.box(side * 0.52, 0, 0.12, 0.62, 0.36, 0.86, tone(iron, 0.85), { bevel: 0.1 });
  }
}

/** The ruler of the Varrow: a floating robe of shell under a crown, wings of light behind. */
export function sovereign(m) {
  const plum = { colour: '#6a4482', rough: 0.4 };
  // Pairs of radius and height, turned about the upright axis. Radius 0 at both ends closes the
  // robe; its lowest point is at y = 0.35, which makes it float.
  m.lathe(
    0,
    0.35,
    0,
    [
      [0, 0],
      [0.28, 0.12],
      [0.62, 0.62],
      [0.52, 1.2],
      [0.38, 1.62],
      [0.5, 2.05],
      [0.3, 2.4],
      [0, 2.45],
    ],
    plum,
    { sides: 18, smooth: true, shade: 0.4 },
  );
  // Nine strips hang over the robe, alternating in colour and length. As nine is odd, the first
  // and the last are neighbours of the same kind.
  m.around(
    0,
    0.35,
    0,
    9,
    (i) =>
      horn(
        m,
        [
          [0, 1.2, 0.46],
          [0, 0.62, 0.72],
          [0, -0.1 + 0.1 * (i % 2), 0.66],
        ],
        0.2,
        i % 2 ? '#8a5aa0' : '#57386c',
      ),
    20,
  );
  m.ring(0, 1.62, 0, 0.56, 0.07, P.gold);
  m.ball(0, 2.28, 0.36, [0.2, 0.26, 0.14], P.amber);
  m.at(0, 2.28, 0.4, () => m.ring(0, 0, 0, 0.27, 0.05, P.gold, { upright: true }));
  /* The mask. */
  m.ball(0, 3.1, 0.08, [0.36, 0.44, 0.36], '#57386c');
  // The bone face lies 0.04 in front of the dark ball, which remains visible round it as a hood.
  m.ball(0, 3.06, 0.22, [0.3, 0.4, 0.26], P.bone, { shade: 0.35 });
  eyes(m, 0.13, 3.12, 0.44, 0.075, P.amber);
  m.beam([0, 3.02, 0.46], [0, 2.82, 0.45], 0.025, '#a8906a');
  m.at(0, 3.38, 0.06, { pitch: -10 }, () => {
    m.ring(0, 0, 0, 0.36, 0.07, P.gold);
    m.around(0, 0, 0, 7, (i) => {
      // Only one of the seven spikes divides evenly by 7, and that one is 0.85 tall instead of
      // 0.5.
      m.beam([0, 0, 0.35], [0, i % 7 ? 0.5 : 0.85, 0.44], 0.075, P.gold, { end: 0.01, sides: 6 });
      m.ball(0, 0.12, 0.42, 0.05, P.coral, { sides: 8 });
    });
  });
  for (const side of SIDES) {
    horn(
      m,
      mirrored(side, [
        [0.35, 2.5, 0],
        [0.95, 2.75, -0.1],
        [1.2, 3.3, -0.1],
      ]),
      0.26,
      plum,
    );
    m.beam([side * 0.45, 2.4, 0.05], [side * 1.05, 1.9, 0.35], 0.13, plum, { end: 0.1 });
    // The forearm starts exactly where the sleeve ends; move both points together. The three
    // fingers spread from its far end.
    m.beam([side * 1.05, 1.9, 0.35], [side * 0.98, 1.62, 0.85], 0.1, P.bone, { end: 0.07 });
    for (const x of [-0.1, 0, 0.1])
      m.beam([side * 0.98 + x, 1.62, 0.85], [side * 0.95 + x * 1.7, 1.5, 1.12], 0.035, P.bone, { end: 0.005 });
    m.ball(side * 0.96, 1.92, 1, 0.2, { colour: '#d189ff', glow: 0.8, night: 2 }, { sides: 14 });
    /* Six blades of light make a halo. */
    for (let i = 0; i < 3; i++)
      m.at(side * 0.2, 2.35, -0.4, { roll: side * -(28 + i * 32) }, () => {
        // The blades lean 28, 60 and 92 degrees to the side, and their tips come in from 2.45 to
        // 1.95. A fourth would have its tip level with its shoulders at 1.7.
        m.plate(
          [
            [-0.13, 0.7],
            [0.13, 0.7],
            [0.26, 1.7],
            [0, 2.45 - i * 0.25],
            [-0.2, 1.7],
          ],
          0.08,
          { colour: '#c77ae0', glow: 0.25 },
          { bevel: 0.03 },
        );
        // The amber core is narrower but thicker than the blade, so it shows on it. Its third tip,
        // at 1.7, is barely above the shoulders at 1.65.
        m.plate(
          [
            [-0.05, 0.8],
            [0.05, 0.8],
            [0.1, 1.65],
            [0, 2.2 - i * 0.25],
            [-0.08, 1.65],
          ],
          0.12,
          P.amber,
          { bevel: 0.02, glow: 0.5 },
        );
      });
  }
}

/* --- The titans ------------------------------------------------------------------------------------------------------- */

/** A giant of basalt with fire in its seams. */
export function emberColossus(m) {
  golem(m, '#5b4f5c', '#6e4a4a', P.molten, '#ff8a2a');
  for (const side of SIDES) {
    // The flames stand along the shoulder, and their feet sink as x grows: 2.84 at the inner one,
    // 2.65 at the outer one.
    for (const [x, z, h] of [
      [0.55, -0.25, 0.95],
      [0.95, -0.05, 1.15],
      [1.32, -0.1, 0.75],
    ])
      m.cone(side * x, 2.85 - (x - 0.5) * 0.25, z, 0.24, h, P.fire, { sides: 7, glow: 0.7 });
    horn(
      m,
      mirrored(side, [
        [0.3, 3.3, 0.35],
        [0.72, 3.6, 0.4],
        [0.8, 4.1, 0.5],
      ]),
      0.17,
      '#3a3040',
    );
    m.ball(side * 1.4, 0.75, 0.85, [0.3, 0.26, 0.14], P.molten, { sides: 10 });
  }
  m.cone(0, 3.3, 0.1, 0.3, 0.9, P.fire, { sides: 7, glow: 0.7 });
}

/**
 * A great wolf of frost. Body, legs and tail are one field and so one skin; eyes, nose, fangs,
 * claws and crystals are set on it at fixed places and must move with it.
 */
export function frostWolf(m) {
  const fur = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 1.55, -0.3, 0.62, 0.6, 1.15);
    d = melt(d, egg(x, y, z, 0, 1.85, 0.62, 0.72, 0.78, 0.6), 0.25);
    d = melt(d, egg(x, y, z, 0, 2.4, 1.15, 0.46, 0.42, 0.46), 0.18);
    d = melt(d, limb(x, y, z, [0, 2.28, 1.4], [0, 2.14, 1.9], 0.25, 0.16), 0.1);
    d = melt(d, limb(side, y, z, [0.26, 2.66, 1], [0.36, 3.14, 0.92], 0.17, 0.03), 0.06);
    // Each pair of legs bends at y = 0.78: the front one forward by 0.12, the hind one back by
    // 0.16. Both then come down 0.12 ahead of the hip, so only the joint tells them apart.
    for (const [z0, lean] of [
      [0.62, 0.12],
      [-0.95, -0.16],
    ]) {
      d = melt(d, limb(side, y, z, [0.4, 1.4, z0], [0.5, 0.78, z0 + lean], 0.32, 0.19), 0.15);
      d = melt(d, limb(side, y, z, [0.5, 0.78, z0 + lean], [0.5, 0.12, z0 + 0.12], 0.18, 0.15), 0.06);
      d = melt(d, egg(side, y, z, 0.5, 0.1, z0 + 0.24, 0.19, 0.12, 0.26), 0.06);
    }
    // The tail takes x with its sign, since it swings to one side only; the absolute x never
    // reaches -0.5. Its two pieces meet at 0.32, which makes it bushy in the middle.
    d = melt(d, limb(x, y, z, [0, 1.75, -1.3], [-0.5, 1.95, -1.85], 0.2, 0.32), 0.2);
    d = melt(d, limb(x, y, z, [-0.5, 1.95, -1.85], [-0.95, 2.55, -2], 0.32, 0.06), 0.2);
    return common(d + 0.035 * Math.sin(x * 9 + z * 3) * Math.sin(y * 8 + z * 5), -y, 0.04);
  };
  // The tail reaches back to about z = -2.17 and the muzzle forward to 2.06; both must stay inside
  // this box.
  m.body(fur, [-1.3, -0.05, -2.5], [1.3, 3.4, 2.2], 0.055, '#a9c6e8', {
    shade: 0.3,
    rough: 0.85,
    foot: '#4f78b4',
    // The result is either a colour of its own or a factor on the coat. White covers what lies
    // ahead of z = 1.05 and below 2.35: muzzle, chest and the very tips of the front paws.
    tint: (x, y, z, nx, ny) => (z > 1.05 && y < 2.35 ? '#f4f8fd' : 1 + 0.25 * Math.max(0, ny)),
  });
  const ice = { colour: '#7fe0ff', rough: 0.15, glow: 0.4, night: 1.4 };
  eyes(m, 0.25, 2.5, 1.5, 0.11, { colour: '#3fe6ff', glow: 1 });
  m.ball(0, 2.24, 2.05, [0.12, 0.09, 0.08], '#33405c', { sides: 10 });
  for (const side of SIDES) {
    horn(
      m,
      mirrored(side, [
        [0.1, 2.02, 1.86],
        [0.1, 1.82, 1.9],
      ]),
      0.05,
      P.white,
    );
    for (const x of [0.38, 0.5, 0.62])
      horn(
        m,
        mirrored(side, [
          [x, 0.1, 1.02],
          [x, 0.02, 1.2],
        ]),
        0.05,
        '#8fb4dc',
      );
    // The last number is the length of the crystal. All of them lean outwards and back, like a
    // raised mane.
    for (const [x, y, z, h] of [
      [0.5, 2.3, 0.5, 1],
      [0.62, 1.95, 0.1, 0.75],
      [0.25, 2.45, 0.25, 0.9],
      [0.3, 1.95, -0.4, 0.6],
    ])
      m.at(side * x, y, z, { roll: side * -28, pitch: -26 }, () => m.crystal(0, 0, 0, 0.17, h, ice));
  }
}

/** A beetle of onyx with a great horn. It winds threads of light into a ball, and rolls that along. */
export function onyxScarab(m) {
  const onyx = { colour: '#4a3c78', rough: 0.18 };
  const rune = { colour: '#c77aff', glow: 0.8, night: 2, rough: 0.3 };
  /* Two wing cases with a seam, a broad shield before them, and the head. */
  const cases = (x, y, z) => {
    const d = egg(x, y, z, 0, 1.05, -0.62, 1.32, 1.02, 1.42);
    // The second field cuts a slot 0.09 wide along x = 0. Below y = 1.1 the last term closes it
    // quickly, at about 1.08, so the seam parts the wing cases on top but leaves the belly whole.
    return common(d, 0.045 - Math.abs(x) - Math.max(0, 1.1 - y) * 2, 0.08);
  };
  // Dark grooves at even distances from the seam; the first covers 0.23 to 0.37 on either side.
  const band = (x, y, z, nx, ny) =>
    1 + 0.6 * Math.max(0, ny) + (Math.abs(Math.sin(Math.abs(x) * 5.2)) > 0.93 ? -0.3 : 0);
  m.body(cases, [-1.5, 0.1, -2.2], [1.5, 2.3, 1], 0.05, onyx, { shade: 0.35, rough: 0.18, tint: band });
  const front = (x, y, z) =>
    melt(
      egg(x, y, z, 0, 1.02, 0.82, 1.08, 0.74, 0.54),
      melt(egg(x, y, z, 0, 0.82, 1.42, 0.62, 0.44, 0.46), egg(x, y, z, 0, 0.6, 1.78, 0.56, 0.16, 0.3), 0.1),
      0.08,
    );
  // A body of its own, not melted with the wing cases, so an edge remains between them; the gold
  // ring after it runs along that overlap.
  m.body(front, [-1.3, 0.1, 0.1], [1.3, 2, 2.3], 0.045, '#5b4a94', {
    shade: 0.3,
    rough: 0.2,
    tint: (x, y, z, nx, ny) => 1 + 0.5 * Math.max(0, ny),
  });
  m.at(0, 1.04, 0.42, { pitch: 90, scale: [1.2, 1, 0.92] }, () => m.ring(0, 0, 0, 0.98, 0.075, P.gold, { sides: 44 }));
  horn(
    m,
    [
      [0, 1.02, 1.72],
      [0, 1.5, 2.2],
      [0, 2.12, 2.3],
      [0, 2.62, 2.06],
    ],
    0.2,
    P.gold,
  );
  horn(
    m,
    [
      [0, 1.6, 1.02],
      [0, 2, 1.3],
      [0, 2.34, 1.24],
    ],
    0.17,
    P.gold,
  );
  for (const side of SIDES) {
    /* Three short strong legs with combs, bent like those of a digger. */
    for (const [z, reach, foot] of [
      [0.95, 1.5, 0.6],
      [-0.1, 1.78, -0.1],
      [-1.05, 1.62, -0.6],
    ]) {
      // The knee takes 0.45 of the way that the foot goes along z: the first leg has its hip at
      // 0.95, its knee at 1.22 and its sole at 1.55.
      const knee = [reach, 0.9, z + foot * 0.45];
      const sole = [reach + 0.16, 0.04, z + foot];
      horn(m, mirrored(side, [[0.8, 0.66, z], knee, sole]), 0.32, '#57487f', { rough: 0.25 });
      m.ball(side * knee[0], knee[1], knee[2], 0.2, P.gold, { sides: 12 });
      for (const share of [0.3, 0.6]) {
        // A point on the shin between knee and sole. For the first leg a share of 0.3 gives
        // (1.548, 0.642, 1.319); the side is applied only afterwards, so the spine points outwards
        // on both sides.
        const at = knee.map((value, i) => value + (sole[i] - value) * share);
        m.beam([side * at[0], at[1], at[2]], [side * (at[0] + 0.3), at[1] - 0.04, at[2] + 0.05], 0.08, P.bone, {
          end: 0.015,
        });
      }
    }
    for (const [x, y, z, r] of [
      [0.56, 1.98, -0.3, 0.17],
      [0.7, 1.84, -0.95, 0.14],
      [0.42, 1.94, -1.3, 0.1],
    ])
      m.ball(side * x, y, z, [r, 0.08, r * 1.6], rune, { sides: 12 });
    m.ball(side * 0.46, 0.98, 1.66, [0.13, 0.12, 0.1], rune, { sides: 12 });
    /* Feelers that end in fans. */
    m.beam([side * 0.46, 0.72, 1.82], [side * 0.84, 0.9, 2.16], 0.05, P.bone);
    for (const turn of [-24, 0, 24])
      m.at(side * 0.86, 0.92, 2.18, { roll: -side * (52 + turn) }, () =>
        m.ball(0, 0.14, 0, [0.07, 0.17, 0.05], P.gold, { sides: 9 }),
      );
  }
  // The ball has its own origin and scale, so it can be moved whole. Its rings are only 0.01 wider
  // than the ball, so they look like threads wound on it; the steps of 37 and 61 degrees keep them
  // from lying on each other.
  m.at(-0.5, 1.62, -2.5, { scale: 0.9 }, () => {
    m.ball(0, 0, 0, 1.24, { colour: '#8a5fd8', glow: 0.25, rough: 0.4 }, { sides: 28 });
    for (let i = 0; i < 11; i++)
      m.at(0, 0, 0, { pitch: i * 37, roll: i * 61 }, () =>
        m.ring(0, 0, 0, 1.25, 0.035, i % 3 ? '#e2c8ff' : rune, { sides: 36 }),
      );
  });
}
