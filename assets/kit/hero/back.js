/** What heroes carry on their backs: it fills the view from behind and peeps over the shoulders from the front. */
import { P, tone } from '../../studio/palette.js';

const LEATHER = '#6a4630';

/**
 * The body shared by several loads. It reaches from z = -0.65 to -0.05, so what is strapped to its
 * rear sits near z = -0.7 and sinks a little into it. The foot stays at y = 2.75 whatever `h` is;
 * a taller bag only raises the top, and whatever lies on it has to move too.
 */
const bag = (m, paint, w = 1.15, h = 1.3) => m.box(0, 2.75, -0.35, w, h, 0.6, paint, { bevel: 0.17 });
/**
 * Runs `draw` for -1, then for 1, so multiplying x by the side mirrors a part. forEach also hands
 * over an index and the array, so a callback should take one parameter only.
 */
const pair = (draw) => [-1, 1].forEach(draw);

/** Each is drawn in the frame of the chest, z = 0 at its back. */
export const BACKS = {
  pack(m, { pack, trim, belt = LEATHER, metal }) {
    bag(m, pack);
    // The bag ends at 2.75 + 1.3 = 4.05 and this roll starts at 3.88, so the two overlap and no
    // gap shows.
    m.box(0, 3.88, -0.35, 1.3, 0.32, 0.36, trim, { bevel: 0.14 });
    m.box(0, 2.9, -0.68, 0.7, 0.5, 0.2, belt, { bevel: 0.07 });
    pair((side) => m.drum(side * 0.72, 2.85, -0.35, 0.16, 0.8, metal, { sides: 12 }));
  },
  /** A soldier's load, made to be known from behind: a blanket across the shoulders, a broad pack, a pot. */
  marching(m, { pack, trim, belt = LEATHER, metal }) {
    m.box(0, 2.35, -0.4, 1.62, 1.55, 0.74, pack, { bevel: 0.18 });
    // The flap stands out behind the pack: its rear is at z = -0.91, the pack's at -0.77. The
    // straps below end at -0.85 and so vanish under it, while the buckles at -0.94 sit on its
    // surface.
    m.box(0, 3.3, -0.6, 1.66, 0.56, 0.62, tone(pack, 1.2), { bevel: 0.14 });
    pair((side) => {
      m.box(side * 0.42, 2.4, -0.8, 0.16, 1.4, 0.1, belt, { bevel: 0.03 });
      m.ball(side * 0.42, 3.3, -0.94, 0.1, metal, { sides: 10 });
      m.drum(side * 0.98, 2.5, -0.36, 0.2, 0.8, metal, { sides: 12 });
    });
    // With radius 0.36 the blanket reaches down to y = 3.8, just into the pack, whose top is at
    // 3.9.
    m.beam([-1.3, 4.16, -0.42], [1.3, 4.16, -0.42], 0.36, trim, { sides: 18 });
    pair((side) => {
      // Narrower, darker ends start 0.02 inside the blanket and stand out by 0.04, so that it
      // reads as rolled cloth.
      m.beam([side * 1.28, 4.16, -0.42], [side * 1.34, 4.16, -0.42], 0.22, tone(trim, 0.7), { sides: 14 });
      // A ring lies flat by default; the roll of 90 stands it around the sideways blanket. Its
      // radius equals the blanket's, so half of the band shows.
      m.at(side * 0.55, 4.16, -0.42, { roll: 90 }, () => m.ring(0, 0, 0, 0.36, 0.05, belt, { sides: 18 }));
    });
  },
  /** A pedlar's frame: rolled mats above, boxes below. */
  mats(m, { trim, second }) {
    bag(m, '#a4703f', 1.35, 1.25);
    // Height, depth, paint and radius of each mat. Every mat dips about 0.05 into what is below:
    // the first reaches down to 4.2 - 0.25 = 3.95, under the bag's top at 4. Change a radius and
    // the heights above it must follow.
    for (const [y, z, paint, r] of [
      [4.2, -0.35, trim, 0.25],
      [4.62, -0.4, '#4fb0a0', 0.23],
      [4.98, -0.36, second, 0.18],
    ]) {
      m.beam([-1.12, y, z], [1.12, y, z], r, paint, { sides: 16 });
      pair((side) => m.beam([side * 1.12, y, z], [side * 1.15, y, z], r * 0.6, tone(paint, 0.7), { sides: 12 }));
      pair((side) => m.at(side * 0.5, y, z, { roll: 90 }, () => m.ring(0, 0, 0, r, 0.04, LEATHER, { sides: 16 })));
    }
    m.box(0, 2.95, -0.7, 0.8, 0.6, 0.25, second, { bevel: 0.06 });
  },
  quiver(m, { trim }) {
    // Quiver and arrows share one tilted frame, so the arrows keep to its axis whatever the roll.
    m.at(-0.2, 3.3, -0.28, { roll: -26 }, () => {
      m.drum(0, -1, 0, 0.3, 1.9, LEATHER, { top: 0.36, sides: 16 });
      m.ring(0, 0.8, 0, 0.36, 0.06, trim);
      for (const [x, z, up] of [
        [-0.14, 0, 1.5],
        [0.14, 0.08, 1.65],
        [0, -0.14, 1.38],
        [0.02, 0.16, 1.46],
      ]) {
        // `up` is where the shaft ends. It starts at 0.6, hidden below the quiver's mouth at 0.9,
        // hence the length `up - 0.6`.
        m.drum(x, 0.6, z, 0.03, up - 0.6, P.plank, { sides: 6, bevel: 0 });
        // Two vanes turned by 45 and -45 cross on the shaft, so the feathers show from any side.
        pair((turn) =>
          m.at(x, up - 0.3, z, { turn: 45 * turn }, () => m.box(0, 0, 0, 0.24, 0.4, 0.04, P.coral, { bevel: 0.01 })),
        );
      }
    });
  },
  speaker(m, { trim, gem, second }) {
    m.box(0, 2.6, -0.38, 1.5, 1.75, 0.7, '#2c2840', { bevel: 0.14 });
    for (const [y, r] of [
      [3.1, 0.46],
      [3.92, 0.28],
    ])
      m.at(0, y, -0.74, { pitch: -90 }, () => {
        // The pitch of -90 points local y to the rear, so heights here count outwards from the
        // box: rim, then cone, then the glowing middle. Each starts inside the one before.
        m.drum(0, 0, 0, r, 0.08, second, { sides: 24 });
        m.drum(0, 0.05, 0, r * 0.78, 0.06, '#3a3350', { sides: 24 });
        m.ball(0, 0.1, 0, [r * 0.34, 0.08, r * 0.34], gem, { glow: 0.5 });
      });
    m.ring(0, 4.35, -0.38, 0.3, 0.05, trim, { upright: true, arc: 180 });
  },
  /** A prospector's pan and shovel. */
  pan(m) {
    bag(m, '#8a6a3c', 1.1, 1.1);
    m.at(0.1, 3.3, -0.7, { pitch: -90 }, () => {
      m.drum(0, 0, 0, 0.72, 0.16, P.iron, { top: 0.55, sides: 26 });
      m.drum(0, 0.13, 0, 0.42, 0.05, P.steel, { sides: 22 });
    });
    // The handle shifts 1.4 sideways over a rise of 2.7, a lean of about 27 degrees. The blade's
    // roll of -27 repeats that and has to change with these end points.
    m.beam([-0.9, 2.4, -0.3], [0.5, 5.1, -0.45], 0.08, LEATHER);
    m.at(0.6, 5.25, -0.45, { roll: -27 }, () => m.box(0, -0.25, 0, 0.5, 0.7, 0.08, P.steel, { bevel: 0.04 }));
  },
  rope(m, { trim }) {
    bag(m, '#c8a060', 1, 1.1);
    m.at(0, 3.4, -0.78, () => {
      // Three rings of slightly different radius and depth; neighbours are closer than their
      // thickness of 0.17, so they merge into one uneven coil.
      for (const [r, z] of [
        [0.62, 0],
        [0.56, -0.12],
        [0.66, 0.1],
      ])
        m.ring(0, 0, z, r, 0.085, trim, { upright: true, sides: 30 });
      m.box(0, 0.4, 0, 0.24, 0.42, 0.4, P.rope, { bevel: 0.06 });
    });
  },
  /** Folded wings of canvas. */
  glider(m, { main, metal }) {
    m.box(0, 2.9, -0.22, 0.8, 1.2, 0.4, LEATHER, { bevel: 0.12 });
    // The wing is drawn once, towards +x, and the scale of -1 mirrors it for the other side. The
    // roll changes sign with the side as well.
    pair((side) =>
      m.at(side * 0.3, 4, -0.34, { scale: [side, 1, 1], roll: side * 6 }, () => {
        m.plate(
          [
            [0, 0.15],
            [0.95, 0.95],
            [1.35, 0.35],
            [0.95, -0.5],
            [0.8, -1.35],
            [0.35, -0.95],
            [0, -1.1],
          ],
          0.09,
          '#fff4e0',
          { bevel: 0.03 },
        );
        // The spars end at three corners of the canvas outline above; move a corner and its spar
        // must move along.
        for (const [x, y] of [
          [0.95, 0.95],
          [1.35, 0.35],
          [0.8, -1.35],
        ])
          m.beam([0, -0.1, -0.06], [x, y, -0.06], 0.05, metal, { sides: 6 });
        m.ball(0.72, 0.1, -0.08, [0.24, 0.24, 0.05], main, { sides: 14 });
      }),
    );
  },
  exhaust(m, { trim, gem }) {
    m.box(0, 2.8, -0.3, 1.1, 1.2, 0.55, '#2c2a34', { bevel: 0.14 });
    m.box(0, 3.15, -0.6, 0.5, 0.5, 0.14, trim, { bevel: 0.06 });
    pair((side) => {
      // The roll leans the pipes outwards and the pitch leans them to the rear. Inside the frame
      // the parts stack along the pipe: the collar ends at 1.87 and the fire at 1.89, so a thin
      // glowing disc shows.
      m.at(side * 0.52, 2.7, -0.48, { roll: -side * 12, pitch: -10 }, () => {
        m.drum(0, 0, 0, 0.2, 1.7, P.silver, { sides: 14 });
        m.drum(0, 1.65, 0, 0.25, 0.22, gem, { sides: 14 });
        m.drum(0, 1.84, 0, 0.17, 0.05, P.fire, { sides: 12, glow: 0.8 });
      });
    });
  },
  /** A giant's furnace with two chimneys. */
  furnace(m, { metal }) {
    m.drum(0, 2.5, -0.45, 0.95, 1.75, P.iron, { top: 0.8, sides: 20 });
    m.ring(0, 3.9, -0.45, 0.86, 0.08, metal);
    m.at(0, 3.25, -1.3, { pitch: -90 }, () => {
      m.drum(0, 0, 0, 0.5, 0.1, metal, { sides: 22 });
      m.drum(0, 0.07, 0, 0.38, 0.06, P.fire, { sides: 20, glow: 0.9 });
    });
    // The fire's face ends at z = -1.43 and the bars reach from -1.42 to -1.5, so the grate stands
    // right in front of the glow.
    for (let i = -1; i <= 1; i++) m.box(i * 0.24, 2.85, -1.46, 0.08, 0.8, 0.08, P.iron, { bevel: 0.02 });
    pair((side) => {
      m.drum(side * 0.72, 3.9, -0.5, 0.2, 1.1, P.iron, { sides: 14 });
      m.drum(side * 0.72, 4.9, -0.5, 0.26, 0.18, metal, { sides: 14 });
    });
  },
  mushrooms(m, { leaf }) {
    m.beam([-0.85, 2.9, -0.4], [0.85, 3.35, -0.4], 0.42, '#7a5434', { sides: 12 });
    for (const [x, y, r] of [
      [-0.5, 3.4, 0.34],
      [0.15, 3.65, 0.46],
      [0.7, 3.75, 0.28],
    ]) {
      // The stem ends at y + 0.2 and the cap begins at y + 0.12, which hides the joint. Spots are
      // placed and sized in shares of `r`, so they stay on the skin of a cap of any size.
      m.drum(x, y - 0.25, -0.45, r * 0.35, 0.45, P.cream, { sides: 10 });
      m.dome(x, y + 0.12, -0.45, r, r * 0.8, P.coral, { sides: 16 });
      m.ball(x + r * 0.3, y + 0.12 + r * 0.6, -0.45 - r * 0.45, r * 0.17, P.white, { sides: 8 });
      m.ball(x - r * 0.35, y + 0.12 + r * 0.5, -0.45 - r * 0.55, r * 0.15, P.white, { sides: 8 });
    }
    // The height climbs with x as the log does: 2.67 at x = -0.9, 2.96 at x = 0.55.
    for (const x of [-0.9, -0.2, 0.55]) m.ball(x, 2.85 + 0.2 * x, -0.72, [0.28, 0.18, 0.14], leaf, { sides: 10 });
  },
  boiler(m, { hat, metal, gem }) {
    // The kettle takes the paint of `hat`, so it matches the headgear's colour. The dome starts
    // 0.02 below the drum's top to close the seam.
    m.drum(0, 2.45, -0.45, 0.72, 1.4, hat, { sides: 22 });
    m.dome(0, 3.83, -0.45, 0.72, 0.4, hat, { sides: 22 });
    for (const y of [2.7, 3.6]) m.ring(0, y, -0.45, 0.74, 0.07, metal);
    m.at(0, 3.2, -1.16, { pitch: -90 }, () => {
      m.drum(0, 0, 0, 0.3, 0.1, metal, { sides: 20 });
      m.drum(0, 0.07, 0, 0.22, 0.04, gem, { sides: 18, glow: 0.4 });
    });
    m.beam([0.62, 3.4, -0.45], [1.05, 4.75, -0.5], 0.14, P.silver, { sides: 12 });
    m.ball(1.07, 4.85, -0.5, 0.19, metal, { sides: 12 });
  },
  tanks(m, { trim, second }) {
    pair((side) => {
      // Radius 0.36 at x = 0.38 leaves a gap of 0.04 between the tanks; the dark beam at the end
      // bridges it by joining the two valves.
      m.drum(side * 0.38, 2.4, -0.4, 0.36, 1.45, trim, { sides: 18 });
      m.dome(side * 0.38, 3.83, -0.4, 0.36, 0.3, trim, { sides: 18 });
      m.drum(side * 0.38, 4.08, -0.4, 0.1, 0.2, P.silver, { sides: 10 });
      m.ring(side * 0.38, 2.9, -0.4, 0.37, 0.06, second);
    });
    m.beam([-0.4, 4.22, -0.4], [0.4, 4.22, -0.4], 0.07, P.dark);
  },
  /** Two great reels of thread. */
  thread(m, { patches, second }) {
    // `patches` must hold at least two paints. The reels lie 0.9 apart: their end discs of radius
    // 0.46 just touch, while the thread of radius 0.4 leaves a gap.
    for (const [y, paint] of [
      [2.95, patches[0]],
      [3.85, patches[1]],
    ]) {
      m.beam([-0.72, y, -0.45], [0.72, y, -0.45], 0.4, paint, { sides: 20 });
      for (let i = -3; i <= 3; i++)
        m.at(i * 0.18, y, -0.45, { roll: 90 }, () => m.ring(0, 0, 0, 0.4, 0.035, tone(paint, 0.85)));
      pair((side) => m.beam([side * 0.72, y, -0.45], [side * 0.84, y, -0.45], 0.46, second, { sides: 20 }));
    }
  },
  battery(m, { trim, metal, gem }) {
    m.box(0, 2.6, -0.38, 1.05, 1.4, 0.65, '#3c4a70', { bevel: 0.14 });
    pair((side) => {
      m.drum(side * 0.3, 3.95, -0.38, 0.17, 0.22, trim, { sides: 12 });
      m.beam([side * 0.3, 4.15, -0.38], [side * 0.75, 4.7, -0.4], 0.05, metal, { sides: 6 });
      m.ball(side * 0.78, 4.76, -0.4, 0.16, gem, { glow: 0.9, sides: 12 });
    });
    // The frame's origin is the middle of the bolt, which spans y = 2.78 to 3.8 and so stays
    // within the case, 2.6 to 4.
    m.at(0, 3.3, -0.74, () =>
      m.plate(
        [
          [0.1, 0.5],
          [-0.26, -0.08],
          [-0.02, -0.08],
          [-0.12, -0.52],
          [0.26, 0.1],
          [0.03, 0.1],
        ],
        0.08,
        trim,
        { glow: 0.3 },
      ),
    );
  },
  /** Baskets of spices. */
  spices(m, { second, trim }) {
    bag(m, second, 1.2, 1);
    for (const [x, paint] of [
      [-0.42, '#e8b82c'],
      [0.42, '#c8402c'],
    ]) {
      // The basket widens to 0.42 at its rim, y = 4.12. The heap starts lower, at 4.08, and is
      // narrower, so it seems to lie inside.
      m.drum(x, 3.7, -0.42, 0.36, 0.42, P.plank, { top: 0.42, sides: 14 });
      m.cone(x, 4.08, -0.42, 0.38, 0.42, paint, { sides: 14 });
    }
    m.box(0, 2.95, -0.68, 0.5, 0.5, 0.12, trim, { bevel: 0.05 });
  },
  /** Wings of metal feathers. */
  wings(m, { second, metal }) {
    m.box(0, 3, -0.2, 0.6, 1, 0.35, metal, { bevel: 0.1 });
    pair((side) =>
      m.at(side * 0.25, 3.85, -0.36, { scale: [side, 1, 1] }, () => {
        // Lean in degrees and length, from the top feather to one that points down and out. The
        // lean also sets the depth: -28 gives z = -0.122 and -126 gives -0.005, so overlapping
        // feathers never share a plane.
        for (const [lean, long] of [
          [-28, 1.75],
          [-50, 1.85],
          [-74, 1.65],
          [-100, 1.35],
          [-126, 1],
        ])
          m.at(0, 0, -0.0012 * (lean + 130), { roll: lean }, () =>
            m.plate(
              [
                [-0.16, 0],
                [0.16, 0],
                [0.24, long * 0.7],
                [0, long],
                [-0.2, long * 0.75],
              ],
              0.08,
              second,
              { bevel: 0.03 },
            ),
          );
        // Covers the point where all the feathers meet.
        m.ball(0, 0, 0, 0.26, metal);
      }),
    );
  },
};
