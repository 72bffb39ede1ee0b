/** Body and clothes of a hero below the head: torso, arms, legs, trims, capes. The figure stands on y = 0 and faces +z. */
import { common, egg, limb, melt } from '../../studio/fields.js';
import { P } from '../../studio/palette.js';
import { BACKS } from './back.js';
import { star } from '../emblems.js';
import { bend } from './poses.js';

/**
 * Only the belt hangs from this constant. The hips at 2.4, the buckle at 2.47 and the pouches at
 * 2.36 are plain numbers, so they must be moved by hand along with it.
 */
const WAIST = 2.5;
/** How far feet point outwards, in degrees. */
const FOOT_TURN = 14;

/** The chest; clothes are shells of the same field, a little larger. */
function torsoField({ shoulders: sh, bulk }) {
  return (x, y, z) => {
    let d = egg(x, y, z, 0, 3.5, 0, sh * 0.92, 0.95, 0.66 * bulk);
    d = melt(d, egg(x, y, z, 0, 2.6, 0, 0.74 * bulk, 0.7, 0.52 * bulk), 0.5);
    // Folding x with Math.abs lets one egg serve both shoulders. Every field cut from this one,
    // such as the plate or a sash, follows the same shoulders and bulk.
    return melt(d, egg(Math.abs(x), y, z, sh * 0.72, 3.95, -0.05, 0.45, 0.36, 0.42), 0.3);
  };
}

/** Adds a trim: the part of a field's shell where `region` is negative. */
function shell(m, field, region, thickness, paint, fine, [low, high], look = {}) {
  // Taking `thickness` off the field pushes its surface outwards by that much; the region then
  // cuts away the rest. Where two trims overlap, the one with the larger thickness is the one that
  // shows.
  const cut = (x, y, z) => common(field(x, y, z) - thickness, region(x, y, z), 0.02);
  m.body(cut, low, high, fine, paint, { shade: 0.12, ...look });
}

/** Everything above the waist except head and arms; nothing is drawn below `from`. */
export function drawTorso(m, { outfit, build }, fine, from) {
  const torso = torsoField(build);
  const { shoulders: sh, bulk } = build;
  const chest = [
    [-1.9, from, -1.4],
    [1.9, 4.9, 1.5],
  ];
  m.body(torso, ...chest, fine, outfit.main, { shade: 0.2 });
  // Patterns see only this function, so they need not know the torso field, the box or `from`. A
  // missing or unknown pattern, like an unknown collar further down, adds nothing.
  const sew = (region, thickness, paint) => shell(m, torso, region, thickness, paint, fine, chest);
  PATTERNS[outfit.pattern]?.(sew, outfit);
  // Buttons are solid balls, which a shell cannot make, so they are set here instead of in
  // PATTERNS. Each is 0.04 further out than the one below: the top one, at x 0.28 and y 3.61,
  // stays inside the panel, whose edge is at about 0.39 there.
  if (outfit.pattern === 'buttons')
    for (const side of [-1, 1])
      for (let i = 0; i < 3; i++)
        m.ball(side * (0.2 + i * 0.04), 2.95 + i * 0.33, 0.56 * bulk + 0.05 + i * 0.035, 0.06, outfit.metal, {
          sides: 10,
        });

  if (outfit.plate) {
    // The breastplate is a shell of the chest held between y 2.85 and 4.1 and within 0.78 of the
    // shoulder width on either side.
    const plate = (x, y, z) =>
      common(common(torso(x, y, z) - 0.07, 2.85 - y, 0.05), common(y - 4.1, Math.abs(x) - sh * 0.78, 0.1), 0.05);
    // Metal shows on a ridge down the middle and on rims of 0.13 at the foot and 0.12 at the top.
    // These limits follow the cut of the plate above and have to change with it.
    const tint = (x, y) => (Math.abs(x) < 0.05 || y < 2.98 || y > 3.98 ? outfit.metal : 1);
    m.body(plate, [-1.9, Math.max(2.5, from), -1.4], [1.9, 4.5, 1.5], fine, outfit.plate, {
      metal: 0.45,
      rough: 0.3,
      shade: 0.25,
      tint,
    });
    if (outfit.gem)
      m.at(0, 3.55, 0.74 * bulk, () => {
        m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 0.24, 0.08, outfit.metal, { top: 0.2, sides: 18 }));
        m.ball(0, 0, 0.07, [0.15, 0.15, 0.08], outfit.gem, { glow: 0.55, rough: 0.15 });
      });
  }
  COLLARS[outfit.collar]?.(m, outfit, fine);
  if (outfit.order) drawOrder(m, torso);
  // An explicit `back` wins over `pack`. Because `??` passes over only null and undefined, `back:
  // false` leaves the back bare even when there is a pack.
  const back = outfit.back ?? (outfit.pack && 'pack');
  // There is no optional call here, so the name must be a key of BACKS or this throws.
  if (back) m.at(0, 0, -0.62 * bulk, () => BACKS[back](m, outfit));
}

/** What is sewn on the chest: `sew(region, thickness, paint)` covers the part of it where `region` is negative. */
const PATTERNS = {
  buttons(sew, { trim, second }) {
    // Negative inside the front panel, zero on its edge. The half width grows with height: 0.3 at
    // y = 3 and 0.44 at y = 4.
    const edge = (x, y) => Math.abs(x) - 0.3 - 0.14 * (y - 3);
    // The absolute value turns the edge into a band reaching 0.045 to both sides, and `-z` keeps
    // it off the back. At 0.035 it stands above the panel, which is only 0.02 thick.
    sew((x, y, z) => Math.max(Math.abs(edge(x, y)) - 0.045, -z), 0.035, trim);
    sew((x, y, z) => Math.max(edge(x, y), -z), 0.02, second);
  },
  vest(sew, { trim, second }) {
    const edge = (x, y) => Math.abs(x) - 0.14 - 0.34 * Math.max(0, y - 2.6);
    sew((x, y, z) => Math.max(edge(x, y), -z), 0.025, second);
    sew((x, y, z) => Math.max(Math.abs(edge(x, y) - 0.03) - 0.045, -z), 0.05, trim);
  },
  // The band crosses the middle at y = 3.3 and falls towards +x, the left side of the figure: at x
  // = 0.65 its centre is at y = 2.55. Without a test on z it shows on the back as well.
  sash: (sew, { trim }) => sew((x, y) => Math.abs(x * 0.75 + (y - 3.3) * 0.65) - 0.15, 0.05, trim),
  yoke: (sew, { second }) => sew((x, y) => 3.7 - Math.abs(x) * 0.2 - y, 0.04, second),
  straps(sew, { trim }) {
    // The outer absolute value gives the strap its width, the inner one mirrors it: two bands
    // between 0.51 and 0.73 from the middle, in front and behind.
    sew((x, y) => Math.max(Math.abs(Math.abs(x) - 0.62) - 0.11, 2.6 - y), 0.05, trim);
    sew((x, y) => Math.abs(y - 3.45) - 0.09, 0.05, trim);
  },
  apron: (sew, { second }) =>
    sew((x, y, z) => Math.max(Math.abs(x) - 0.66 + 0.25 * Math.max(0, y - 3.2), y - 3.95, -z), 0.05, second),
  /** Squares of many cloths. */
  patches(sew, { patches }) {
    // Each paint gets a body of its own, made of all the squares that fall to it.
    for (const [i, paint] of patches.entries())
      sew(
        (x, y, z) => {
          // Adding 40 keeps both cell numbers positive over the whole chest; the remainder of a
          // negative number would be negative and match no paint.
          const [a, b] = [Math.floor(x / 0.62 + 40), Math.floor(y / 0.62 + 40)];
          // The remainder runs over one more value than there are paints, so some squares stay
          // bare: with three paints, those with remainder 3 show the main cloth. The back is
          // shifted by one against the front.
          const inside = (a + 2 * b + (z > 0 ? 0 : 1)) % (patches.length + 1) === i;
          const [u, v] = [x / 0.62 + 40 - a - 0.5, y / 0.62 + 40 - b - 0.5];
          // The square ends at 0.46 of a cell, not 0.5, which leaves a seam of about 0.05 between
          // neighbours. Multiplying by 0.62 turns cells back into figure units; the constant 0.05
          // is positive, so other cells stay empty.
          return inside ? (Math.max(Math.abs(u), Math.abs(v)) - 0.46) * 0.62 : 0.05;
        },
        0.035,
        paint,
      );
  },
  /** Broad stripes across. */
  stripes: (sew, { second }) => sew((x, y) => Math.abs(((y + 10) % 0.5) - 0.25) - 0.12, 0.02, second),
};

/** An order on the left breast: a star on a ribbon. */
function drawOrder(m, torso) {
  const [x, y] = [0.46, 3.42];
  let z = 1.2;
  // Walks back from in front of the chest until the field is at most 0.06, so the order lies on a
  // chest of any bulk. The spot must be over the chest: beside it the field would never fall that
  // low and the loop would not end.
  while (torso(x, y, z) > 0.06) z -= 0.02;
  m.at(x, y, z, { turn: 24, pitch: -6 }, () => {
    m.box(0, 0.08, 0, 0.2, 0.32, 0.05, P.coral, { bevel: 0.02 });
    m.plate(star(8, 0.27, 0.16), 0.09, P.gold, { bevel: 0.03 });
    m.ball(0, 0, 0.05, [0.11, 0.11, 0.06], P.wonder, { glow: 0.4, sides: 12 });
  });
}

const COLLARS = {
  high(m, { main, metal }) {
    m.lathe(
      0,
      4.2,
      -0.08,
      [
        [0.56, -0.1],
        [0.62, 0.05],
        [0.74, 0.42],
        [0.68, 0.43],
        [0.5, 0.1],
      ],
      main,
      { sides: 24, shade: 0.15 },
    );
    // Sits on the rim of the collar: 4.2 + 0.43 is 4.63, and 0.71 is midway between the top radii
    // 0.74 and 0.68.
    m.ring(0, 4.63, -0.08, 0.71, 0.045, metal);
  },
  scarf(m, { trim }, fine) {
    const scarf = (x, y, z) => {
      // The distance to a circle of radius 0.62 around the neck, less a thickness of 0.24. The z
      // term tips the circle, so the scarf lies lower in front than behind.
      const round = Math.hypot(Math.hypot(x * 0.95, z * 1.05 + 0.05) - 0.62, (y - 4.38 + 0.12 * z) * 0.8) - 0.24;
      return (
        melt(round, limb(x, y, z, [0.35, 4.3, 0.6], [0.55, 3.3, 0.78], 0.2, 0.16), 0.1) +
        Math.sin(Math.atan2(x, z) * 10 + y * 6) * 0.02
      );
    };
    m.body(scarf, [-1.3, 3, -1.3], [1.3, 5, 1.3], fine, trim, { shade: 0.2 });
  },
  fur(m, { fur = '#e9dcc4' }, fine) {
    const ruff = (x, y, z) =>
      Math.hypot(Math.hypot(x * 0.72, z * 0.95 + 0.05) - 0.72, y - 4.2 + 0.05 * z) -
      0.32 +
      Math.sin(x * 13) * Math.sin(y * 13 + 1) * Math.sin(z * 13) * 0.07;
    m.body(ruff, [-1.7, 3.6, -1.4], [1.7, 4.9, 1.4], fine, fur, { shade: 0.3, rough: 0.95 });
  },
  /** White fur with black tails, as kings wear it. */
  ermine(m, { fur }, fine) {
    const ruff = (x, y, z) =>
      Math.hypot(Math.hypot(x * 0.7, z * 0.92 + 0.05) - 0.74, (y - 4.2 + 0.08 * z) * 0.9) -
      0.27 +
      Math.sin(x * 15) * Math.sin(y * 15 + 1) * Math.sin(z * 15) * 0.03;
    const tint = (x, y, z) => {
      // Six tails to a row. Shifting the phase by a quarter wave moves the lower row 15 degrees
      // round, so its tails do not hang straight below the upper ones.
      const turn = Math.atan2(x, z) * 6;
      const row = y > 4.24 ? 0 : Math.PI / 2;
      return Math.cos(turn + row) > 0.86 && Math.abs(Math.abs(y - 4.24) - 0.14) < 0.08 ? '#3a3240' : 1;
    };
    m.body(ruff, [-1.8, 3.6, -1.4], [1.8, 4.9, 1.4], fine, fur, { shade: 0.2, rough: 0.95, tint });
  },
  gorget: (m, { metal }) =>
    m.lathe(
      0,
      4.12,
      -0.05,
      [
        [0.95, -0.08],
        [0.92, 0.04],
        [0.62, 0.3],
        [0.66, 0.42],
        [0.56, 0.44],
      ],
      metal,
      { sides: 24 },
    ),
  round: (m, { trim }) => m.ring(0, 4.28, -0.05, 0.62, 0.12, trim),
  leaves(m, { leaf }) {
    // Eleven leaves are about 33 degrees apart, so 16 degrees for the upper row puts its leaves
    // over the gaps of the lower. Adding `row` to the index keeps the paler leaves from lining up.
    for (const [row, r, y] of [
      [0, 0.98, 4.02],
      [1, 0.78, 4.22],
    ])
      m.around(
        0,
        y,
        -0.05,
        11,
        (i) =>
          m.at(0, 0, r, { pitch: 62 - row * 10 }, () =>
            m.ball(0, 0.12, 0, [0.26, 0.42, 0.06], (i + row) % 3 ? leaf : P.limeLeaf, { sides: 12 }),
          ),
        row * 16,
      );
  },
  /** A stiff collar with a bow tie. */
  bow(m, { second, trim }) {
    m.lathe(
      0,
      4.16,
      -0.05,
      [
        [0.74, -0.06],
        [0.66, 0.3],
        [0.56, 0.3],
      ],
      second,
      { sides: 24 },
    );
    for (const side of [-1, 1])
      m.at(side * 0.3, 4.18, 0.78, { roll: side * 90 }, () => m.cone(0, -0.3, 0, 0.3, 0.42, trim, { sides: 10 }));
    m.ball(0, 4.18, 0.8, 0.13, trim);
  },
};

/** Both arms with hands, gloves and what sits on the shoulders, down to `from`; returns where the hands are, right one first. */
export function drawArms(m, { outfit, build, skin }, pose, fine, from) {
  const { shoulders: sh, bulk } = build;
  // The figure faces +z, so its right is at negative x. A pose counts outwards from the shoulder:
  // with shoulders of 1, an `out` of 0.62 puts the right hand at x = -1.62. The loop below takes
  // the side from this order.
  const hands = [
    [-1, pose.right],
    [1, pose.left],
  ].map(([side, [out, y, z]]) => [side * (sh + out), y, z]);
  for (const [i, hand] of hands.entries()) {
    const side = i ? 1 : -1;
    const shoulder = [side * sh * 0.92, 3.95, -0.05];
    // The elbow goes outwards, down and back. If the hand is further away than two bones reach,
    // `bend` keeps the elbow only 0.05 off the line and the arm stretches instead.
    const elbow = bend(shoulder, hand, 0.98, [side * 0.9, -0.35, -0.75]);
    // Two corners around shoulder, elbow and hand with 0.5 to spare. The margin has to exceed the
    // thickest radius, 0.36 * bulk, or the sleeve would be cut flat.
    const box = [-0.5, 0.5].map((pad) =>
      shoulder.map((_, k) => Math[pad < 0 ? 'min' : 'max'](shoulder[k], elbow[k], hand[k]) + pad),
    );
    box[0][1] = Math.max(from, box[0][1]);
    const sleeve = (x, y, z) =>
      melt(
        limb(x, y, z, shoulder, elbow, 0.36 * bulk, 0.27 * bulk),
        limb(x, y, z, elbow, hand, 0.27 * bulk, 0.22 * bulk),
        0.12,
      );
    m.body(sleeve, ...box, fine, outfit.sleeves ?? outfit.main, { shade: 0.15 });
    const along = (t) => elbow.map((value, k) => value + (hand[k] - value) * t);
    // Covers the forearm from its middle to nine tenths. It must be wider than the sleeve beneath,
    // which is about 0.245 * bulk where the cuff begins at 0.32 * bulk.
    const cuff = (x, y, z) => limb(x, y, z, along(0.5), along(0.9), 0.32 * bulk, 0.28 * bulk);
    m.body(cuff, ...box, fine, outfit.gloves ?? outfit.trim, { shade: 0.15 });
    // Hands grow half as fast as the body: a bulk of 1.4 gives a grip of 1.2.
    const grip = 0.5 + 0.5 * bulk;
    m.ball(...hand, [0.24 * grip, 0.26 * grip, 0.25 * grip], outfit.hands ?? skin, { sides: 16 });
    m.beam(
      hand,
      [hand[0] - side * 0.17 * grip, hand[1] + 0.16 * grip, hand[2] + 0.14 * grip],
      0.09 * grip,
      outfit.hands ?? skin,
    );
    if (outfit.pauldrons) drawPauldron(m, side, sh, bulk, outfit);
    if (outfit.epaulettes) drawEpaulette(m, side, sh, outfit);
  }
  return hands;
}

function drawPauldron(m, side, sh, bulk, { pauldrons, doublePauldrons, spikes, metal, gem }) {
  const plate = { metal: 0.45, rough: 0.3, shade: 0.25 };
  m.at(side * sh * 0.98, 3.98, -0.03, { roll: -side * 24 }, () => {
    m.dome(0, -0.12, 0, 0.56 * bulk, 0.5 * bulk, pauldrons, plate);
    m.ring(0, -0.1, 0, 0.56 * bulk, 0.06, metal);
    if (doublePauldrons) {
      m.dome(0, -0.42, 0, 0.5 * bulk, 0.36 * bulk, pauldrons, plate);
      m.ring(0, -0.4, 0, 0.5 * bulk, 0.05, metal);
    }
    m.ball(0, 0.2 * bulk, 0.42 * bulk, 0.08, gem ?? metal, { sides: 10 });
    // Both spikes turn about the middle of the dome's foot, so they stand out from its surface at
    // either lean. They start at 0.44 * bulk, just under the dome's height of 0.5 * bulk, which
    // hides their bases.
    if (spikes)
      for (const [lean, long] of [
        [10, 0.55],
        [48, 0.48],
      ])
        m.at(0, -0.12, 0, { roll: -side * lean }, () => m.cone(0, 0.44 * bulk, 0, 0.15, long, metal, { sides: 8 }));
  });
}

function drawEpaulette(m, side, sh, { metal }) {
  m.at(side * sh * 0.95, 4.22, -0.03, { roll: -side * 17 }, () => {
    m.lathe(
      0,
      0,
      0,
      [
        [0.44, -0.04],
        [0.48, 0],
        [0.42, 0.1],
        [0, 0.13],
      ],
      metal,
      { sides: 20 },
    );
    m.around(0, 0, 0, 14, () => m.beam([0, 0, 0.44], [0, -0.24, 0.47], 0.045, metal, { sides: 6 }));
  });
}

/** Legs with boots, or the skirt of a robe or coat. `cut`: jacket, coat or robe. */
export function drawLegs(m, { outfit, build }, { legs }, fine) {
  const { bulk } = build;
  const rough = fine * 1.15;
  const boots = outfit.boots ?? '#5a3c2c';
  if (outfit.cut === 'robe') {
    // A robe hides the legs, so only two shoe tips are drawn, mirrored from one egg and cut flat
    // just above the ground.
    m.body(
      (x, y, z) => common(egg(Math.abs(x), y, z, 0.35, 0.12, 0.65, 0.22, 0.18, 0.4), 0.02 - y, 0.03),
      [-0.8, -0.1, 0],
      [0.8, 0.5, 1.3],
      fine,
      boots,
    );
  } else
    for (const side of [-1, 1]) {
      const hip = [side * 0.36 * bulk, 2.4, 0];
      /* The right foot is the hind one. */
      const lift = side < 0 ? (legs.lift ?? 0) : 0;
      // The left foot goes forward and the right one back by a full stride, so a stride of 0.45
      // sets them 0.9 apart. A negative stride swaps them.
      const ankle = [side * (0.42 * bulk + legs.spread), 0.42 + lift, side * legs.stride];
      const knee = bend(hip, ankle, 1.02, [side * 0.25, 0, 1]);
      const leg = (x, y, z) =>
        melt(
          limb(x, y, z, hip, knee, 0.37 * bulk, 0.29 * bulk),
          limb(x, y, z, knee, ankle, 0.28 * bulk, 0.24 * bulk),
          0.1,
        );
      m.body(leg, [-1.6, 0.2, -1.2], [1.6, 2.9, 1.2], rough, outfit.legs ?? outfit.second);
      const top = ankle.map((value, i) => value + (knee[i] - value) * 0.68);
      m.at(ankle[0], lift, ankle[2], { turn: side * FOOT_TURN }, () => {
        const [sin, cos] = [Math.sin, Math.cos].map((of) => of((side * FOOT_TURN * Math.PI) / 180));
        const [x, z] = [top[0] - ankle[0], top[2] - ankle[2]];
        // The boot is drawn in a frame turned with the foot and raised by `lift`, while the leg is
        // not. The top of the shaft is therefore turned back by the same angle and lowered by
        // `lift`; otherwise the boot would part from the shin.
        const shaft = [x * cos - z * sin, top[1] - lift, x * sin + z * cos];
        const boot = (x, y, z) => {
          const d = melt(
            limb(x, y, z, shaft, [0, 0.4, 0], 0.34 * bulk, 0.29 * bulk),
            egg(x, y, z, 0, 0.2, 0.2, 0.3 * bulk, 0.24, 0.52),
            0.15,
          );
          return common(common(d, 0.02 - y, 0.04), y - 1.12, 0.05);
        };
        m.body(boot, [-0.7, -0.1, -0.8], [0.7, 1.4, 1], rough, boots, { shade: 0.2, rough: 0.5 });
      });
    }
  // A jacket has no entry here, so no skirt or hem follows.
  const skirt = SKIRTS[outfit.cut]?.(bulk);
  if (skirt) {
    const room = [
      [-1.9, 0.02, -1.6],
      [1.9, 3.1, 1.6],
    ];
    m.body(skirt, ...room, rough, outfit.main, { shade: 0.25 });
    // The trim covers whatever lies below this height: from 0.12 to 0.4 on a robe, from 1.15 to
    // 1.38 on a coat, where the skirts end.
    shell(m, skirt, (x, y) => y - (outfit.cut === 'robe' ? 0.4 : 1.38), 0.035, outfit.trim, fine, room);
    if (outfit.cut === 'robe')
      shell(m, skirt, (x, y, z) => Math.max(Math.abs(x) - 0.26, -z), 0.025, outfit.second, fine, room);
  }
  // Squeezing z makes the belt oval: 0.82 * bulk wide but about 0.62 * bulk deep, which is why the
  // buckle sits at 0.64 * bulk.
  m.at(0, WAIST, 0, { scale: [1, 1, 0.76] }, () =>
    m.lathe(
      0,
      0,
      0,
      [
        [0.74 * bulk, 0],
        [0.82 * bulk, 0.03],
        [0.82 * bulk, 0.2],
        [0.74 * bulk, 0.23],
      ],
      outfit.belt ?? '#5a3c2c',
      { sides: 28 },
    ),
  );
  m.box(0, 2.47, 0.64 * bulk, 0.3, 0.28, 0.1, outfit.metal, { bevel: 0.04 });
  for (const side of [-1, 1])
    m.box(side * 0.55 * bulk, 2.36, 0.44 * bulk, 0.26, 0.3, 0.2, outfit.belt ?? '#5a3c2c', { bevel: 0.05 });
}

const SKIRTS = {
  robe: (bulk) => (x, y, z) => {
    const t = (3 - y) / 2.8;
    const folds = Math.sin(Math.atan2(x, z) * 9) * 0.04 * t;
    // Here `t` is 0 at y = 3 and 1 at y = 0.2, so the radius grows from 0.72 to 1.22 times the
    // bulk and the folds deepen downwards. The factor 0.8 makes up for z * 1.25, which steepens
    // the field.
    return Math.max((Math.hypot(x, z * 1.25) - (0.72 + 0.5 * t) * bulk - folds) * 0.8, y - 2.9, 0.12 - y);
  },
  coat: (bulk) => (x, y, z) => {
    const t = (3 - y) / 2;
    const folds = Math.sin(Math.atan2(x, z) * 7) * 0.035 * t;
    // Positive within the front slit, which cuts the cloth away there. The slit widens from 0.04
    // at y = 3 to about 0.13 at the hem; behind, -9 never wins the maximum.
    const opening = z > 0 ? 0.1 * t + 0.04 - Math.abs(x) : -9;
    return Math.max((Math.hypot(x, z * 1.2) - (0.74 + 0.33 * t) * bulk - folds) * 0.8, y - 2.9, 1.15 - y, opening);
  },
};

/** A cape from the shoulders to the ankles, blown a little to one side; nothing is drawn below `from`. */
export function drawCape(m, { outfit, build }, fine, from) {
  const { shoulders: sh, bulk } = build;
  const cape = (x, y, z) => {
    const t = (4.3 - y) / 3.9;
    const drift = x - 0.22 * t * t;
    // A sheet 0.1 thick to either side, hanging further back and rippling more towards the hem.
    // The square of `drift` brings its side edges forward around the body.
    const sheet = Math.abs(z + 0.62 * bulk + 0.36 * t + Math.sin(x * 5 + t) * 0.08 * t - drift * drift * 0.1) - 0.1;
    // Within the limits the maximum is 0 and only the sheet counts; beyond them it grows and ends
    // the cape. The sheet reaches -0.07 at its core, so the edges thin out over that distance
    // instead of ending square.
    return (
      sheet * 0.7 + Math.max(0, Math.abs(drift) - (sh * 0.85 + 0.38 * t), y - 4.35, 0.35 + 0.1 * Math.sin(x * 3) - y)
    );
  };
  m.body(cape, [-2.4, from, -2], [2.5, 4.7, 0.6], fine, outfit.cape, {
    shade: 0.3,
    tint: (x, y) => (y < 0.66 ? outfit.trim : 1),
  });
}
