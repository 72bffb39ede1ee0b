/**
 * The Varrow: dark plum shells with pale horn and amber seams, looking along +z. Each has its own silhouette and colour, and
 * `hue` may change that for a region.
 */
import { block, common, egg, limb, melt } from '../studio/fields.js';
import { random } from '../studio/numbers.js';
import { P, tone } from '../studio/palette.js';

/* Lighter on top, with bands like the plates of a beetle. */
const plates = (bands) => (x, y, z, nx, ny) =>
  1 + 0.5 * Math.max(0, ny) + (Math.sin(z * bands + Math.abs(x) * 5) > 0.55 ? 0.3 : 0);
/**
 * Gloss shared by the four Varrow bodies, each of which adds its own `tint` after the spread. The
 * golem leaves it out and gives its own rougher values.
 */
const SHELL = { shade: 0.35, rough: 0.45 };

/**
 * Each eye is a flattened ball, wider than it is high or deep. `x` is the distance from the
 * middle, so a positive value gives the pair. Callers that pass no paint get amber, whatever their
 * hue.
 */
const eyes = (m, x, y, z, r, paint = P.amber) => {
  for (const side of [-1, 1]) m.ball(side * x, y, z, [r, r * 0.72, r * 0.72], paint, { sides: 10 });
};

/** A lean hunter on four legs with a row of spikes. */
export function stalker(m, hue = P.varrow, seam = P.amber) {
  // A distance field, negative inside the body. `melt` joins each new part softly, and its last
  // number sets how wide the seam flows.
  const hide = (x, y, z) => {
    // Folding x lets one leg description serve both sides. The trunk, neck and tail lie on the
    // middle plane and use plain x.
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 0.9, 0.15, 0.46, 0.44, 0.7);
    d = melt(d, egg(x, y, z, 0, 0.86, -0.6, 0.34, 0.34, 0.5), 0.2);
    d = melt(d, limb(x, y, z, [0, 1, 0.55], [0, 1.15, 0.98], 0.28, 0.24), 0.15);
    d = melt(d, limb(x, y, z, [0, 0.9, -0.95], [0, 1.05, -1.4], 0.17, 0.1), 0.15);
    d = melt(d, limb(x, y, z, [0, 1.05, -1.4], [0, 1.6, -1.7], 0.1, 0.03), 0.1);
    for (const z0 of [0.5, -0.62]) {
      // The knees bend opposite ways: the front one lies at z 0.5 + 0.1 = 0.6, the rear one at
      // -0.62 - 0.16 = -0.78. Both limbs of a leg share this point, so the leg stays whole if it
      // moves.
      const back = z0 < 0 ? -0.16 : 0.1;
      d = melt(d, limb(side, y, z, [0.28, 0.85, z0], [0.6, 0.62, z0 + back], 0.23, 0.14), 0.12);
      d = melt(d, limb(side, y, z, [0.6, 0.62, z0 + back], [0.58, 0.08, z0 + 0.22], 0.13, 0.08), 0.06);
      d = melt(d, egg(side, y, z, 0.58, 0.07, z0 + 0.3, 0.12, 0.08, 0.18), 0.06);
    }
    return d;
  };
  // These corners enclose the whole field. The tail tip is the tightest part, reaching about y
  // 1.63 and z -1.73, so a longer tail needs a larger box.
  m.body(hide, [-1, -0.05, -1.9], [1, 1.75, 1.5], 0.045, hue, { ...SHELL, tint: plates(9) });
  // The row is highest at i = 2, just behind the shoulders, and sinks to 1.1 at the last spike.
  // Meanwhile the spikes shrink from 0.5 to 0.23 high.
  for (let i = 0; i < 7; i++)
    m.at(0, 1.24 - Math.abs(i - 2) * 0.035, 0.5 - i * 0.23, { pitch: -28 }, () =>
      m.cone(0, 0, 0, 0.13 - 0.008 * i, 0.5 - 0.045 * i, P.bone, { sides: 5 }),
    );
  /* A skull mask with a lower jaw. */
  m.ball(0, 1.2, 1.12, [0.26, 0.18, 0.3], P.bone, { shade: 0.3 });
  m.ball(0, 1.02, 1.12, [0.18, 0.08, 0.25], tone(hue, 0.7));
  eyes(m, 0.15, 1.25, 1.33, 0.075, seam);
  for (const side of [-1, 1]) {
    // The horn has two pieces that meet at one point, where the first ends with the thickness 0.05
    // that the second starts with. Change both together.
    m.beam([side * 0.2, 1.3, 1], [side * 0.42, 1.62, 0.78], 0.09, P.bone, { end: 0.05 });
    m.beam([side * 0.42, 1.62, 0.78], [side * 0.34, 1.86, 0.95], 0.05, P.bone, { end: 0.01 });
    for (const z of [1.3, 1.18])
      m.beam([side * 0.1, 1.06, z], [side * 0.09, 0.92, z + 0.02], 0.035, P.white, { end: 0.005 });
    for (let i = 0; i < 4; i++)
      m.ball(side * (0.43 - i * 0.02), 0.95, 0.42 - i * 0.32, [0.04, 0.1, 0.07], seam, { sides: 8 });
    // The claws follow the paws of `hide`: 0.86 and -0.26 are its `z0` values plus 0.36, and the
    // middle x of 0.58 is the paw's centre. Moving a leg means moving these too.
    for (const z of [0.86, -0.26])
      for (const x of [0.5, 0.58, 0.66])
        m.beam([side * x, 0.06, z], [side * x, 0.01, z + 0.12], 0.03, P.bone, { end: 0.008 });
  }
}

/** A hulk that walks on its fists, a rocky hump with crystals on its back. */
export function brute(m, hue = '#4c4a78', seam = P.amber) {
  const hide = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 1.3, -0.05, 0.82, 0.62, 0.6);
    d = melt(d, egg(x, y, z, 0, 0.75, 0, 0.5, 0.4, 0.42), 0.25);
    d = melt(d, egg(x, y, z, 0, 1.42, 0.55, 0.34, 0.32, 0.32), 0.15);
    d = melt(d, limb(side, y, z, [0.72, 1.45, 0], [1.14, 0.9, 0.16], 0.32, 0.24), 0.15);
    // The forearm swells from 0.23 to 0.3 towards the ground, so its end forms the fist without a
    // part of its own.
    d = melt(d, limb(side, y, z, [1.14, 0.9, 0.16], [1.02, 0.3, 0.45], 0.23, 0.3), 0.1);
    d = melt(d, limb(side, y, z, [0.3, 0.6, 0], [0.42, 0.12, 0.08], 0.25, 0.24), 0.1);
    // Keeps only what lies above y = 0. The feet would otherwise bulge to about -0.12, and now
    // they end in flat soles.
    return common(d, -y, 0.03);
  };
  m.body(hide, [-1.6, -0.05, -1], [1.6, 2.1, 1.2], 0.05, hue, { ...SHELL, tint: plates(9) });
  // A fixed seed gives the same hump each time. Every rock draws x, y, z and size in that order,
  // so an extra draw would shift all the rocks after it.
  const next = random(4);
  for (let i = 0; i < 10; i++)
    m.rock((next() - 0.5) * 1.25, 1.6 + next() * 0.22, -0.2 - next() * 0.38, 0.2 + next() * 0.13, '#8a84a8', i, {
      lumps: 0,
    });
  m.ball(0, 1.47, 0.76, [0.3, 0.27, 0.17], P.bone, { shade: 0.4 });
  eyes(m, 0.13, 1.53, 0.91, 0.07, seam);
  m.box(0, 1.6, 0.86, 0.5, 0.09, 0.14, tone(P.bone, 0.85), { bevel: 0.03 });
  for (const side of [-1, 1]) {
    m.beam([side * 0.2, 1.27, 0.78], [side * 0.28, 1.56, 1.06], 0.075, P.white, { end: 0.01 });
    m.crystal(side * 0.72, 1.65, -0.1, 0.17, 0.7, seam, { glow: 0.7 });
    m.crystal(side * 0.48, 1.75, -0.3, 0.12, 0.5, seam, { glow: 0.7 });
    // Knuckles centred on the fist's x of 1.02, at its front.
    for (const x of [0.88, 1.02, 1.16]) m.ball(side * x, 0.16, 0.72, [0.08, 0.12, 0.08], P.bone, { sides: 9 });
    // Sits halfway down the forearm of `hide`, whose radius there is about 0.265, so a ring of
    // 0.28 just clears the skin.
    m.ring(side * 1.08, 0.62, 0.3, 0.28, 0.05, seam, { glow: 0.5 });
  }
  m.ball(0, 1.05, 0.5, [0.2, 0.16, 0.08], seam);
}

/** A beetle with glowing sacs that spits from afar. */
export function spitter(m, hue = '#3f6a62', acid = '#c6f04a') {
  const glowing = { glow: 0.45, night: 1.4, rough: 0.2 };
  // No folded x here: every part lies on the middle plane, and the legs are added later as beams.
  const hide = (x, y, z) => {
    let d = egg(x, y, z, 0, 0.62, -0.3, 0.74, 0.5, 0.82);
    d = melt(d, limb(x, y, z, [0, 0.75, 0.3], [0, 1.45, 0.6], 0.3, 0.22), 0.3);
    d = melt(d, egg(x, y, z, 0, 1.6, 0.75, 0.32, 0.26, 0.42), 0.15);
    // The inner `common` with a negated egg hollows out the mouth, and the outer one cuts at the
    // ground. The acid ball drawn last sits in this hollow.
    return common(common(d, -egg(x, y, z, 0, 1.55, 1.2, 0.14, 0.12, 0.3), 0.05), -y, 0.03);
  };
  m.body(hide, [-1, -0.05, -1.3], [1, 2.1, 1.4], 0.045, hue, { ...SHELL, tint: plates(9) });
  for (let i = 0; i < 3; i++)
    for (const side of [-1, 1]) {
      const z = 0.25 - i * 0.5;
      m.beam([side * 0.55, 0.6, z], [side * 1.05, 0.95, z + 0.1], 0.1, hue, { end: 0.08 });
      m.beam([side * 1.05, 0.95, z + 0.1], [side * 1.28, 0, z + 0.2], 0.08, P.bone, { end: 0.02 });
    }
  for (const [x, y, z, r] of [
    [0, 1.12, -0.45, 0.3],
    [-0.38, 0.97, -0.25, 0.22],
    [0.38, 0.97, -0.3, 0.22],
    [0.15, 1.02, -0.85, 0.2],
  ]) {
    m.ball(x, y, z, r, acid, glowing);
    // A collar below each sac's middle. At 0.55 r down the ball is about 0.84 r wide, so 0.9 r
    // shows round it: for r = 0.3, a ring of 0.27 against 0.25.
    m.ring(x, y - r * 0.55, z, r * 0.9, 0.04, tone(hue, 0.7));
  }
  m.ball(0, 1.7, 0.92, [0.28, 0.17, 0.22], P.bone, { shade: 0.3 });
  eyes(m, 0.15, 1.78, 1.1, 0.065);
  for (const side of [-1, 1]) {
    m.beam([side * 0.15, 1.82, 0.6], [side * 0.38, 2.2, 0.4], 0.06, P.bone, { end: 0.01 });
    m.beam([side * 0.18, 1.5, 1.05], [side * 0.08, 1.42, 1.36], 0.06, P.bone, { end: 0.01 });
  }
  m.ball(0, 1.54, 1.08, 0.1, acid, { glow: 0.9 });
}

/** A bat-winged scout in flight. */
export function wing(m, hue = '#8a3f5a', membrane = '#d8845a') {
  // Everything inside is measured from the body's centre, 1.15 above the ground, so there is no
  // cut at y = 0 as in the walkers.
  m.at(0, 1.15, 0, () => {
    const hide = (x, y, z) => {
      let d = egg(x, y, z, 0, 0, 0, 0.3, 0.28, 0.62);
      d = melt(d, egg(x, y, z, 0, 0.12, 0.7, 0.22, 0.2, 0.34), 0.15);
      return melt(d, limb(x, y, z, [0, 0, -0.5], [0, -0.25, -1.5], 0.15, 0.03), 0.15);
    };
    m.body(hide, [-0.6, -0.6, -1.7], [0.6, 0.6, 1.3], 0.04, hue, { ...SHELL, tint: plates(11) });
    m.ball(0, 0.17, 0.86, [0.19, 0.14, 0.22], P.bone, { shade: 0.3 });
    m.cone(0, -0.2, -1.5, 0.12, 0.3, P.bone, { sides: 4 });
    eyes(m, 0.11, 0.24, 1.03, 0.06);
    for (const side of [-1, 1]) {
      // The mirror must stay outside the tilt. Then the roll is mirrored too and both wings rise
      // alike; the other way round, one would rise and the other sink.
      m.at(0, 0.1, 0, { scale: [side, 1, 1] }, () =>
        m.at(0, 0, 0, { turn: 0, pitch: 77, roll: 16 }, () => {
          m.plate(
            [
              [0.15, 0.35],
              [0.9, 0.75],
              [1.75, 0.3],
              [1.4, 0.15],
              [1.3, -0.3],
              [0.95, -0.12],
              [0.75, -0.6],
              [0.5, -0.25],
              [0.15, -0.4],
            ],
            0.05,
            membrane,
            { bevel: 0.015, glow: 0.05 },
          );
          // The bones reuse corners of the membrane's outline: the wrist at [0.9, 0.75], the tip
          // and two finger ends. A change to those corners has to be made here as well.
          m.beam([0.15, 0.35, 0], [0.9, 0.75, 0], 0.07, hue);
          m.beam([0.9, 0.75, 0], [1.75, 0.3, 0], 0.055, hue, { end: 0.01 });
          m.beam([0.9, 0.75, 0], [1.3, -0.3, 0], 0.035, hue);
          m.beam([0.9, 0.75, 0], [0.75, -0.6, 0], 0.035, hue);
          m.cone(0.9, 0.75, 0, 0.06, 0.2, P.bone, { sides: 5 });
        }),
      );
      m.beam([side * 0.1, 0.28, 0.6], [side * 0.22, 0.62, 0.3], 0.06, P.bone, { end: 0.01 });
      m.beam([side * 0.12, -0.2, -0.1], [side * 0.16, -0.42, 0.08], 0.05, P.bone, { end: 0.01 });
    }
    m.cone(0, 0.05, 1, 0.09, 0.3, P.bone, { sides: 6 });
    m.ball(0, -0.1, 0.1, [0.16, 0.14, 0.3], P.amber);
  });
}

/** A stone giant with grass on its shoulders, about 4 units tall; a guardian, no Varrow. `veins` may run over its skin. */
export function golem(m, stone = '#8f8a96', moss = '#6f9a58', heart = P.wonder, veins = null) {
  const rockBody = (x, y, z) => {
    const side = Math.abs(x);
    let d = egg(x, y, z, 0, 2.35, -0.05, 1, 0.72, 0.68);
    d = melt(d, egg(x, y, z, 0, 1.6, 0, 0.6, 0.45, 0.5), 0.2);
    d = melt(d, limb(side, y, z, [1, 2.6, 0], [1.4, 1.75, 0.15], 0.42, 0.3), 0.15);
    d = melt(d, limb(side, y, z, [1.4, 1.75, 0.15], [1.4, 0.85, 0.45], 0.32, 0.42), 0.1);
    d = melt(d, limb(side, y, z, [0.42, 1.45, 0], [0.5, 0.3, 0.1], 0.38, 0.4), 0.1);
    d = melt(d, block(x, y, z, 0, 3.05, 0.4, 0.4, 0.36, 0.34, 0.15), 0.12);
    // The product of sines shifts the surface by up to 0.06 for a lumpy skin. It uses x rather
    // than `side`, so left and right differ, and it comes before the ground cut, so the soles stay
    // flat.
    return common(d + Math.sin(x * 5 + 1) * Math.sin(y * 5) * Math.sin(z * 5 + 2) * 0.06, -y, 0.04);
  };
  // True near the zero line of two summed waves, which gives thin, wandering cracks; a larger
  // limit widens them.
  const cracked = (x, y, z) =>
    Math.abs(Math.sin(x * 2.7 + 2.2 * Math.sin(y * 2.1 + z)) + Math.sin(y * 3.3 + z * 2.6)) < 0.13;
  // Returns a colour or a brightness factor, and the first match wins: veins, then moss, then
  // lighter patches. Moss needs a surface facing up and y above 1, so shoulders turn green while
  // the feet stay stone. Without `veins` the cracks are never computed.
  const tint = (x, y, z, nx, ny) =>
    veins && cracked(x, y, z)
      ? veins
      : ny > 0.62 && y > 1
        ? moss
        : Math.sin(x * 4 + y * 3) * Math.sin(y * 5 + z * 3) > 0.45
          ? 1.18
          : 1;
  m.body(rockBody, [-2.1, -0.05, -1.2], [2.1, 3.8, 1.3], 0.06, stone, { shade: 0.35, rough: 0.9, tint });
  eyes(m, 0.17, 3.1, 0.76, 0.09, heart);
  for (const side of [-1, 1]) {
    m.crystal(side * 1.05, 3, -0.15, 0.2, 0.85, heart);
    m.crystal(side * 1.35, 2.75, -0.1, 0.13, 0.55, heart);
    // The cuff lies on the forearm's line, which at y 1.35 passes z 0.28 and leans about 18
    // degrees. The arm is about 0.36 thick there, so 0.44 leaves it loose.
    m.at(side * 1.4, 1.35, 0.28, { pitch: -17 }, () => m.ring(0, 0, 0, 0.44, 0.07, P.gold));
  }
  m.ball(0, 2.3, 0.62, [0.28, 0.28, 0.1], heart, { glow: 0.9 });
  m.ring(0, 2.3, 0.64, 0.34, 0.06, P.gold, { upright: true });
  m.crystal(0, 3.35, 0.2, 0.15, 0.6, heart);
}
