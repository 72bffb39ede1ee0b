/** What heroes hold: drawn upright with the grip at the origin; shields face +z. Add new ones here. */
import { P } from '../../studio/palette.js';

const WOOD = '#6e4630';
const GUNMETAL = '#4a5568';
/**
 * A paint may be a colour or an object like this one, which brings its surface along; the blades
 * that share it look alike without repeating the numbers.
 */
const BLADE = { colour: '#dfe8ee', metal: 0.4, rough: 0.25 };

/**
 * Takes both ends as heights, while a drum wants its foot and its length: -2.4 to 2.5 becomes a
 * drum of 4.9 from -2.4.
 */
const pole = (m, low, high, r = 0.1, paint = WOOD) => m.drum(0, low, 0, r, high - low, paint, { sides: 10 });
/** The same outline mirrored at x = 0, from points of its right half, foot to tip. */
const mirrored = (points) => [
  ...points,
  ...points
    .filter(([x]) => x > 0)
    .reverse()
    .map(([x, y]) => [-x, y]),
];
/** A disc that faces +z. */
const facing = (m, z, r, depth, paint, look = {}) =>
  m.at(0, 0, z, { pitch: 90 }, () => m.drum(0, 0, 0, r, depth, paint, { sides: 32, ...look }));

/**
 * Each entry takes the studio and the paints it needs by name. Parts are stacked along y and
 * overlap a little, so no gap opens at a joint; when one part moves, its neighbours have to
 * follow.
 */
export const WEAPONS = {
  hammer(m, { metal, gem = P.molten }) {
    pole(m, -2.4, 2.5);
    m.box(0, 2.2, 0, 0.9, 0.9, 1.5, '#7d8796', { metal: 0.4, rough: 0.4, bevel: 0.12 });
    // Boxes are placed by their underside, so the head, this band and the caps start at different
    // heights to share one centre: 2.2 + 0.45, 2.12 + 0.53 and 2.28 + 0.37 are all 2.65, where the
    // gem sits too.
    m.box(0, 2.12, 0, 1, 1.06, 0.3, metal, { bevel: 0.05 });
    for (const side of [-1, 1]) m.box(0, 2.28, side * 0.78, 0.74, 0.74, 0.12, metal, { bevel: 0.04 });
    m.ball(-0.5, 2.65, 0, 0.13, gem, { glow: 0.6 });
  },
  axe(m, { metal }) {
    pole(m, -2.2, 2.4, 0.09);
    // One outline serves both blades, the second mirrored by a scale of -1. The quarter turn sets
    // them fore and aft, and their inner ends at 0.05 are hidden in the shaft.
    for (const side of [-1, 1])
      m.at(0, 1.9, 0, { turn: 90, scale: [side, 1, 1] }, () =>
        m.plate(
          [
            [0.05, -0.25],
            [0.5, -0.6],
            [0.95, -0.55],
            [1.1, 0],
            [0.95, 0.55],
            [0.5, 0.6],
            [0.05, 0.25],
          ],
          0.14,
          P.silver,
          { bevel: 0.05 },
        ),
      );
    m.drum(0, 1.6, 0, 0.16, 0.6, metal, { sides: 10 });
  },
  staff(m, { metal, gem }) {
    m.drum(0, -2.6, 0, 0.1, 5, WOOD, { top: 0.08, sides: 10 });
    m.ring(0, 2.95, 0, 0.5, 0.07, metal, { upright: true });
    // The crystal stands from 2.45 to 3.45, so its middle is the centre of the ring at 2.95. The
    // socket drawn last ends at 2.45, right at its foot.
    m.crystal(0, 2.45, 0, 0.24, 1, gem, { glow: 0.5 });
    m.drum(0, 2.2, 0, 0.1, 0.25, metal, { top: 0.16, sides: 10 });
  },
  moonStaff(m, { metal, gem, second }) {
    pole(m, -2.5, 2.2, 0.08, second);
    // An arc of 250 degrees leaves 110 open, which makes the ring a crescent around the crystal.
    m.at(0, 2.75, 0, { roll: -90 }, () => m.ring(0, 0, 0, 0.58, 0.11, metal, { upright: true, arc: 250 }));
    m.crystal(0, 2.3, 0, 0.26, 1, gem, { glow: 0.55 });
  },
  sunStaff(m, { metal, trim }) {
    pole(m, -2.5, 2.2, 0.09, metal);
    m.at(0, 2.8, 0, () => {
      facing(m, -0.1, 0.5, 0.2, metal);
      // Starts inside the larger disc, which ends at z = 0.1, and comes out to 0.16, so the glow
      // stands in front of the metal.
      facing(m, 0.06, 0.34, 0.1, P.molten, { glow: 0.7 });
      // Ten rays, 36 degrees apart: even ones are long and metal, odd ones short and in the trim
      // paint. The number has to stay even, or two long rays would meet where the circle closes.
      for (let i = 0; i < 10; i++)
        m.at(0, 0, 0, { roll: i * 36 }, () =>
          m.at(0, 0.52, 0, () =>
            m.plate(
              mirrored([
                [0.13, 0],
                [0, i % 2 ? 0.28 : 0.46],
              ]),
              0.12,
              i % 2 ? trim : metal,
            ),
          ),
        );
    });
  },
  spear(m, { metal, gem }) {
    pole(m, -2.6, 2.8, 0.07, P.dark);
    m.at(0, 2.8, 0, () => {
      m.plate(
        mirrored([
          [0.12, 0],
          [0.3, 0.35],
          [0, 1.25],
        ]),
        0.14,
        gem,
        { bevel: 0.05, glow: 0.4, rough: 0.2 },
      );
      // Thicker than the point, 0.18 against 0.14, so this crosspiece shows on both faces and
      // clasps the foot of the blade.
      m.plate(
        [
          [-0.5, 0.35],
          [-0.3, -0.1],
          [0.3, -0.1],
          [0.5, 0.35],
          [0.18, 0.12],
          [-0.18, 0.12],
        ],
        0.18,
        metal,
        { bevel: 0.04 },
      );
    });
  },
  stormGlaive(m, { metal, trim, second }) {
    pole(m, -2.5, 2, 0.08, second);
    // The collar runs from 1.9 to 2.2 and covers both the end of the shaft at 2 and the foot of
    // the blade at 2.15.
    m.drum(0, 1.9, 0, 0.15, 0.3, metal, { sides: 10 });
    m.at(0, 2.15, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-0.1, 0],
          [0.34, 0.1],
          [0.12, 0.72],
          [0.42, 0.72],
          [-0.08, 1.75],
          [0.02, 1.05],
          [-0.26, 1.05],
        ],
        0.16,
        trim,
        { bevel: 0.04, glow: 0.45 },
      ),
    );
  },
  sabre(m, { metal }) {
    pole(m, -0.3, 0.3, 0.09);
    m.at(0, 0.3, 0, () =>
      m.plate(
        [
          [-0.12, 0],
          [0.14, 0],
          [0.24, 1.2],
          [0.12, 2.3],
          [-0.18, 2.95],
          [-0.1, 1.4],
        ],
        0.12,
        BLADE,
      ),
    );
    m.ring(0, 0.3, 0, 0.26, 0.07, metal);
    m.ball(0, -0.35, 0, 0.13, metal);
  },
  scimitar(m, { metal, gem }) {
    pole(m, -0.3, 0.3, 0.1, '#8a2c3a');
    // The guard reaches up to 0.4 and so hides the square foot of the blade, which begins at 0.38.
    m.box(0, 0.26, 0, 0.7, 0.14, 0.2, metal, { bevel: 0.05 });
    m.at(0, 0.38, 0, () =>
      m.plate(
        [
          [-0.14, 0],
          [0.14, 0],
          [0.26, 0.8],
          [0.56, 1.5],
          [0.98, 2.1],
          [0.3, 1.95],
          [-0.1, 1.3],
          [-0.2, 0.6],
        ],
        0.13,
        BLADE,
      ),
    );
    m.ball(0, -0.38, 0, 0.15, gem);
  },
  greatsword(m, { metal, trim, gem }) {
    pole(m, -0.6, 0.4, 0.1, trim);
    m.box(0, 0.36, 0, 1.15, 0.2, 0.26, metal, { bevel: 0.06 });
    m.plate(
      mirrored([
        [0.27, 0.5],
        [0.32, 2.5],
        [0, 3.3],
      ]),
      0.16,
      BLADE,
      { bevel: 0.07 },
    );
    // A ridge along the blade, 0.2 deep against 0.16, so it stands 0.02 proud on each face. It
    // ends at 2.6, soon after the blade begins to narrow at 2.5.
    m.box(0, 0.5, 0, 0.12, 2.1, 0.2, '#a9b8c4', { bevel: 0.03 });
    m.ball(0, -0.68, 0, 0.17, gem);
  },
  dagger(m, { trim, metal }) {
    pole(m, -0.3, 0.25, 0.09, '#262340');
    m.box(0, 0.2, 0, 0.46, 0.1, 0.16, metal, { bevel: 0.03 });
    m.at(0, 0.3, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-0.12, 0],
          [0.14, 0],
          [0.2, 0.6],
          [0.02, 1.3],
          [-0.1, 0.7],
        ],
        0.1,
        trim,
        { glow: 0.35, rough: 0.25 },
      ),
    );
  },
  shard(m, { metal, gem }) {
    pole(m, -0.5, 0.5, 0.1, metal);
    m.crystal(0, 0.35, 0, 0.34, 2.6, gem, { glow: 0.3 });
    // The side crystals keep their own colours whatever the gem is, and lean 24 degrees to
    // opposite sides.
    m.at(0.2, 0.5, 0, { roll: -24 }, () => m.crystal(0, 0, 0, 0.17, 1.2, '#63d8f0', { glow: 0.3 }));
    m.at(-0.2, 0.5, 0, { roll: 24 }, () => m.crystal(0, 0, 0, 0.17, 1, '#ffd85a', { glow: 0.3 }));
  },
  pickaxe(m, { metal }) {
    pole(m, -2, 2, 0.1);
    m.at(0, 1.95, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-1.35, -0.42],
          [-0.7, 0.1],
          [0, 0.24],
          [0.7, 0.1],
          [1.35, -0.42],
          [0.6, -0.16],
          [0, -0.06],
          [-0.6, -0.16],
        ],
        0.2,
        P.silver,
        { bevel: 0.05 },
      ),
    );
    // Covers the crossing of shaft and head: it spans 1.75 to 2.25, while the middle of the head
    // lies between 1.89 and 2.19.
    m.box(0, 1.75, 0, 0.28, 0.5, 0.34, metal, { bevel: 0.05 });
  },
  iceAxe(m, { trim, metal }) {
    pole(m, -1.2, 1.7, 0.08, trim);
    // The outline is uneven on purpose of shape: the pick reaches 0.95 to one side, the broad end
    // only 0.5 to the other. The quarter turn points the pick ahead.
    m.at(0, 1.7, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-0.95, -0.3],
          [-0.4, 0.16],
          [0.4, 0.16],
          [0.5, 0.02],
          [0, -0.06],
        ],
        0.12,
        P.silver,
      ),
    );
    m.cone(0, -1.55, 0, 0.07, 0.36, metal, { sides: 6 });
  },
  torchMace(m, { metal, gem }) {
    pole(m, -1.4, 1.6, 0.1, P.dark);
    m.ball(0, 1.95, 0, 0.44, '#2a2430', { sides: 14 });
    m.ball(0, 1.95, 0, 0.38, gem, { sides: 14, glow: 0.9 });
    // Each rib starts 0.42 below the centre of the head and is 0.84 long, so the six are centred
    // on it.
    m.around(0, 1.95, 0, 6, () => m.box(0, -0.42, 0.4, 0.1, 0.84, 0.2, '#3c3440', { bevel: 0.04 }));
    m.cone(0, 2.3, 0, 0.2, 0.5, metal, { sides: 6 });
  },
  mace(m, { metal, plate }) {
    pole(m, -1, 1.3, 0.1);
    m.ball(0, 1.65, 0, 0.4, plate, { metal: 0.4, rough: 0.3 });
    // Pitching by 90 degrees points the cones outwards. They start at 0.34, inside the ball of
    // radius 0.4, so no base shows.
    m.around(0, 1.65, 0, 6, () =>
      m.at(0, 0, 0.34, { pitch: 90 }, () => m.cone(0, 0, 0, 0.13, 0.32, metal, { sides: 6 })),
    );
    m.cone(0, 1.95, 0, 0.13, 0.36, metal, { sides: 6 });
  },
  rifle(m, { metal }) {
    // Like the rest, the rifle is drawn upright with the muzzle on top; the pose brings it level,
    // as `aiming` does with a pitch of 88 from the side. Stock, body, barrel and muzzle each
    // overlap the next by at least 0.1.
    m.box(0, -1.1, 0, 0.2, 1.2, 0.38, WOOD, { bevel: 0.07 });
    m.box(0, 0, 0, 0.24, 1.1, 0.32, GUNMETAL, { bevel: 0.06 });
    m.drum(0, 1, 0, 0.09, 1.9, GUNMETAL, { top: 0.07, sides: 10, metal: 0.4 });
    m.drum(0, 2.7, 0, 0.12, 0.3, metal, { sides: 10 });
    m.drum(0, 0.25, 0.3, 0.11, 0.8, metal, { sides: 12 });
    m.drum(0, 1.03, 0.3, 0.11, 0.1, P.wonder, { top: 0.13, sides: 12 });
  },
  /** A siege cannon carried on the arm. */
  cannon(m, { hat, metal }) {
    m.drum(0, -0.9, 0, 0.42, 1.1, GUNMETAL, { sides: 18 });
    m.drum(0, 0.1, 0, 0.46, 0.9, hat, { sides: 18 });
    m.drum(0, 0.95, 0, 0.36, 1.1, GUNMETAL, { sides: 18, metal: 0.3 });
    m.drum(0, 2, 0, 0.46, 0.3, metal, { sides: 18 });
    // Ends at 2.32, just above the muzzle ring at 2.3, and is narrower than it, so the glow shows
    // as a disc within the rim.
    m.drum(0, 2.22, 0, 0.3, 0.1, P.molten, { sides: 16, glow: 0.6 });
    m.box(0, 0.2, 0.5, 0.2, 0.6, 0.24, P.dark, { bevel: 0.05 });
  },
  pistol(m, { trim, gem }) {
    m.box(0, -0.3, -0.1, 0.18, 0.5, 0.26, P.dark, { bevel: 0.05 });
    m.box(0, 0.1, 0, 0.26, 0.9, 0.36, '#e0382c', { bevel: 0.07 });
    m.drum(0, 0.95, 0, 0.12, 0.4, trim, { sides: 12 });
    m.drum(0, 1.3, 0, 0.15, 0.12, gem, { sides: 12, glow: 0.5 });
  },
  zapper(m, { trim, metal }) {
    m.box(0, -0.9, 0, 0.3, 1.1, 0.4, '#2f3c5c', { bevel: 0.08 });
    m.drum(0, 0.15, 0, 0.34, 0.7, trim, { sides: 16 });
    // The rings narrow towards the tip: radii of 0.34, 0.284 and 0.228.
    for (const y of [0.95, 1.3, 1.65]) m.ring(0, y, 0, 0.34 - (y - 0.95) * 0.16, 0.07, metal);
    m.drum(0, 0.8, 0, 0.1, 1.2, P.silver, { sides: 10 });
    m.ball(0, 2.1, 0, 0.22, '#ffe24a', { glow: 0.9, sides: 14 });
  },
  bow(m, { trim, gem }) {
    // Thirteen points from tip to tip, with t from -1 to 1. The wood is 0.5 ahead at the grip and
    // curves back with t squared; beyond 0.8 the second term bends the tips forward again. At t =
    // 1 that is 0.5 - 0.75 + 0.25 = 0, so the ends meet the string at z = 0.
    const curve = Array.from({ length: 13 }, (_, i) => {
      const t = (i - 6) / 6;
      return [0, t * 1.9, 0.5 - 0.75 * t * t + (Math.abs(t) > 0.8 ? 0.25 * (Math.abs(t) - 0.8) * 5 : 0)];
    });
    // Twelve pieces join the thirteen points. `i % 11` is 0 only for the first and the last, so
    // just the two tips take the trim paint.
    for (let i = 0; i < 12; i++) m.beam(curve[i], curve[i + 1], 0.1, i % 11 ? WOOD : trim, { sides: 8 });
    m.beam(curve[0], curve[12], 0.018, '#f4ead6', { sides: 5 });
    m.drum(0, -0.3, 0.48, 0.15, 0.6, trim, { sides: 10 });
    m.ball(0, 0, 0.66, 0.09, gem, { glow: 0.5 });
  },
  harpoon(m, { trim, metal }) {
    pole(m, -2.2, 2.6, 0.08, '#2f506a');
    m.at(0, 2.5, 0, () =>
      m.plate(
        mirrored([
          [0.08, 0],
          [0.4, -0.12],
          [0, 1],
        ]),
        0.14,
        P.silver,
        { bevel: 0.04 },
      ),
    );
    for (const y of [-0.5, 0.6]) m.ring(0, y, 0, 0.13, 0.05, trim);
    m.ring(0, -2.2, 0, 0.18, 0.05, metal, { upright: true });
  },
  wrench(m, { metal }) {
    m.box(0, -0.6, 0, 0.2, 2.1, 0.14, '#9aa6b4', { metal: 0.4, rough: 0.35, bevel: 0.05 });
    // The points run once around the outline. The step down to 0.15 between the two prongs, 0.16
    // to either side of the middle, is the open mouth.
    const jaws = [
      [-0.18, -0.3],
      [0.18, -0.3],
      [0.45, 0.05],
      [0.4, 0.5],
      [0.18, 0.55],
      [0.16, 0.15],
      [-0.16, 0.15],
      [-0.18, 0.55],
      [-0.4, 0.5],
      [-0.45, 0.05],
    ];
    m.at(0, 1.65, 0, { scale: 1.25 }, () => m.plate(jaws, 0.22, metal, { bevel: 0.05 }));
  },
  /** A medic's injector, as tall as she is. */
  injector(m, { trim, badge = P.coral }) {
    pole(m, -2.2, 0.8, 0.09, P.silver);
    m.drum(0, 0.8, 0, 0.3, 0.16, trim, { sides: 16 });
    m.drum(0, 0.95, 0, 0.25, 1.1, { colour: '#7af0b8', glow: 0.45, rough: 0.15 }, { sides: 16 });
    m.drum(0, 2, 0, 0.3, 0.16, trim, { sides: 16 });
    m.cone(0, 2.14, 0, 0.12, 0.8, P.silver, { sides: 10 });
    // Two bars with a common centre form the cross. At z = 0.27 it lies just outside the tube,
    // whose radius is 0.25.
    m.at(0, 1.5, 0.27, () => {
      m.box(0, -0.07, 0, 0.4, 0.14, 0.07, badge, { bevel: 0.02 });
      m.box(0, -0.2, 0, 0.14, 0.4, 0.07, badge, { bevel: 0.02 });
    });
  },
  /** A rod that gathers lightning. */
  coil(m, { metal }) {
    pole(m, -2.5, 1.6, 0.09);
    // Five rings climb from 1.45 to 2.33 while their radius shrinks from 0.36 to 0.2.
    for (let i = 0; i < 5; i++) m.ring(0, 1.45 + i * 0.22, 0, 0.36 - i * 0.04, 0.07, P.copper);
    m.drum(0, 1.3, 0, 0.13, 1.3, metal, { sides: 12 });
    m.ball(0, 2.8, 0, 0.3, '#fff07a', { glow: 0.8 });
    // Three sparks spread around the ball, each with its own lean so they look uneven. The first
    // piece starts at 0.28, inside the ball of radius 0.3, and each later piece starts where the
    // last one ended.
    for (const [turn, lean] of [
      [0, 40],
      [120, -30],
      [240, 60],
    ])
      m.at(0, 2.8, 0, { turn, roll: lean }, () => {
        m.beam([0, 0.28, 0], [0.14, 0.52, 0], 0.035, '#ffe24a', { glow: 1, sides: 5 });
        m.beam([0.14, 0.52, 0], [0.02, 0.64, 0], 0.035, '#ffe24a', { glow: 1, sides: 5 });
        m.beam([0.02, 0.64, 0], [0.16, 0.88, 0], 0.03, '#ffe24a', { glow: 1, sides: 5 });
      });
  },
  lantern(m, { metal, trim }) {
    pole(m, -2.5, 2.3, 0.09);
    m.beam([0, 2.25, 0], [0, 2.45, 0.6], 0.07, WOOD);
    // Hangs from the end of the arm at z = 0.6. The cap ends at 1.35 + 1.02 = 2.37, just under the
    // arm's end at 2.45; a change to either needs the other.
    m.at(0, 1.35, 0.6, () => {
      m.drum(0, 0, 0, 0.36, 0.12, trim, { sides: 14 });
      m.ball(0, 0.42, 0, [0.32, 0.34, 0.32], P.lamp, { glow: 0.9 });
      m.cone(0, 0.7, 0, 0.4, 0.32, metal, { sides: 14 });
    });
  },
  /** A tuning fork that hums. */
  fork(m, { trim, gem }) {
    pole(m, -1.9, 1, 0.09, P.dark);
    // Half a ring, rolled over to form the bend below the prongs. Its radius of 0.42 and height of
    // 1.5 are those of the prongs, so the ends meet.
    m.at(0, 1.5, 0, () =>
      m.at(0, 0, 0, { roll: 180 }, () => m.ring(0, 0, 0, 0.42, 0.1, P.silver, { upright: true, arc: 180 })),
    );
    for (const side of [-1, 1]) {
      m.drum(side * 0.42, 1.5, 0, 0.1, 1.3, P.silver, { sides: 12 });
      m.ball(side * 0.42, 2.85, 0, 0.14, trim);
    }
    // Radii of 0.16 and about 0.27 keep both rings clear of the prongs, whose inner sides are 0.32
    // from the middle.
    for (const r of [0.2, 0.34]) m.ring(0, 2.3, 0, r * 0.8, 0.03, gem, { upright: true, glow: 0.8 });
  },
  /** Living wood with leaves and a bud of light. */
  vine(m, { leaf, gem }) {
    // Sines of the index make the stem crooked, yet the same every time. The nine points climb
    // from -2.5 to 2.46, just below the bud's frame at 2.55.
    const points = Array.from({ length: 9 }, (_, i) => [
      0.13 * Math.sin(i * 1.3),
      -2.5 + i * 0.62,
      0.1 * Math.cos(i * 1.1),
    ]);
    for (let i = 0; i < 8; i++) m.beam(points[i], points[i + 1], 0.13, WOOD, { sides: 8 });
    m.at(0, 2.55, 0, () => {
      m.around(0, 0, 0, 4, () => m.beam([0, 0, 0.1], [0, 0.55, 0.42], 0.08, WOOD, { end: 0.03, sides: 6 }));
      m.ball(0, 0.5, 0, 0.3, gem, { glow: 0.45 });
    });
    // Leaves sit on points of the stem itself, so they follow its bends. Steps of 160 degrees
    // between them spread the three around it.
    for (const i of [2, 4, 6])
      m.at(...points[i], { turn: i * 80, roll: 50 }, () => m.ball(0, 0.26, 0, [0.14, 0.28, 0.05], leaf, { sides: 10 }));
  },
  needle(m, { metal }) {
    // The foot is thinner than the top, 0.03 against 0.1, so the point is at the bottom and the
    // eye above.
    m.drum(0, -1.6, 0, 0.03, 3.6, P.silver, { top: 0.1, sides: 10 });
    m.ring(0, 2.2, 0, 0.24, 0.07, P.silver, { upright: true });
    m.beam([0, 2.2, 0], [0.35, 1.2, 0.2], 0.035, metal);
    m.beam([0.35, 1.2, 0.2], [0.05, 0.3, 0.25], 0.035, metal);
  },
  book(m, { metal, gem }) {
    m.at(0, 0.1, 0.1, { pitch: 20 }, () => {
      m.box(0, 0, 0, 0.9, 1.15, 0.24, '#f6ecd4', { bevel: 0.04 });
      // The covers start 0.04 below the pages and end 0.04 above them, and at z = 0.15 to either
      // side they just overlap the block.
      for (const side of [-1, 1])
        m.box(0, -0.04, side * 0.15, 0.98, 1.23, 0.07, gem ?? P.teal, { bevel: 0.03, glow: 0 });
      m.ball(0, 0.55, 0.2, [0.16, 0.16, 0.06], metal);
    });
  },
  /** A clipboard with the list of everything. */
  ledger(m, { trim }) {
    m.at(0, -0.1, 0.2, { pitch: -20 }, () => {
      m.box(0, 0, 0, 1.05, 1.35, 0.12, P.wood, { bevel: 0.04 });
      m.box(0, 0.08, 0.07, 0.88, 1.1, 0.05, P.white, { bevel: 0.01 });
      // The lines of writing climb by 0.22 each and alternate between two paints; they lie
      // slightly in the sheet and stand out in front of it.
      for (let i = 0; i < 4; i++)
        m.box(-0.06, 0.24 + i * 0.22, 0.1, 0.58, 0.06, 0.03, i % 2 ? P.teal : trim, { bevel: 0 });
      m.box(0, 1.2, 0.08, 0.36, 0.18, 0.12, P.gold, { bevel: 0.04 });
    });
  },
  /** A gauntlet as large as a barrel. */
  fist(m, { plate, metal, gem }) {
    m.ball(0, -0.1, 0, [0.62, 0.66, 0.66], plate, { metal: 0.4, rough: 0.3 });
    m.ring(0, 0.35, -0.1, 0.5, 0.12, metal);
    // Four fingers at x = -0.38, -0.13, 0.12 and 0.37. They are 0.22 wide and 0.25 apart, which
    // leaves a gap of 0.03.
    for (let i = -1; i <= 2; i++)
      m.box(i * 0.25 - 0.13, -0.62, 0.46, 0.22, 0.5, 0.3, plate, { metal: 0.4, rough: 0.3, bevel: 0.08 });
    m.ball(0, 0.02, 0.6, 0.15, gem, { glow: 0.9 });
  },

  roundShield(m, { trim, metal }) {
    // The layers start at z = 0.15, ahead of the grip at the origin, so the hand stays behind the
    // shield. Each smaller layer reaches further forward.
    facing(m, 0.15, 1, 0.16, '#8a5434');
    facing(m, 0.24, 0.8, 0.1, trim);
    m.at(0, 0, 0.26, () => m.ring(0, 0, 0, 0.98, 0.09, metal, { upright: true, sides: 36 }));
    m.ball(0, 0, 0.34, [0.3, 0.3, 0.2], metal);
  },
  towerShield(m, { plate, trim, metal }) {
    // The steps between 1.3 and 1.6 cut two notches into the top edge. `mirrored` does not repeat
    // points at x = 0, so these nine become sixteen.
    const outline = mirrored([
      [0, -1.95],
      [0.75, -1.5],
      [0.85, 1.2],
      [0.85, 1.6],
      [0.45, 1.6],
      [0.45, 1.3],
      [0.2, 1.3],
      [0.2, 1.6],
      [0, 1.6],
    ]);
    m.at(0, 0, 0.3, () => m.plate(outline, 0.2, plate, { bevel: 0.06, metal: 0.3, rough: 0.35 }));
    m.at(0, -0.1, 0.44, () =>
      m.plate(
        mirrored([
          [0, -1.35],
          [0.5, -1],
          [0.5, 0.95],
        ]),
        0.1,
        trim,
        { bevel: 0.04 },
      ),
    );
    m.ball(0, 0, 0.52, [0.26, 0.26, 0.16], metal);
  },
  iceShield(m, { gem }) {
    const ice = { colour: '#a8e8f8', rough: 0.15, glow: 0.18 };
    m.at(0, 0, 0.3, () => {
      m.plate(
        mirrored([
          [0, -1.7],
          [0.9, -0.5],
          [1.05, 0.6],
          [0.45, 0.95],
          [0, 1.55],
        ]),
        0.26,
        ice,
        { bevel: 0.1 },
      );
      // Smaller but thicker than the ice, 0.42 against 0.26, so it stands 0.08 out on each face.
      m.plate(
        mirrored([
          [0, -1],
          [0.5, -0.3],
          [0.55, 0.3],
          [0, 0.85],
        ]),
        0.42,
        P.white,
        { bevel: 0.1, rough: 0.3 },
      );
      m.ball(0, 0, 0.24, [0.2, 0.24, 0.1], gem, { glow: 0.6 });
    });
  },
};
