/** The kit of every building: pads by tier, walls that take windows and doors, towers, chimneys, domes. */
import { random } from '../studio/numbers.js';
import { mix, P, tone } from '../studio/palette.js';

/**
 * The plot's ground in the look of a tier, 3.3 units wide; returns its height. `accent` is the colour of the building's
 * kind.
 */
export function pad(m, tier, accent, seed = 1) {
  // The tier picks the painter and must be 0, 1, 2 or 3, as anything else finds no function to
  // call. The same seed gives the same pad again. Only the two upper tiers use the accent, and
  // only the two lower ones draw random numbers.
  return [earthPad, slabPad, rimmedPad, pearlPad][tier](m, accent, random(seed + tier * 9));
}

/**
 * All scatter comes from one row of random numbers, so an added or removed call of next changes
 * everything that is drawn after it.
 */
function earthPad(m, accent, next) {
  m.box(0, -0.02, 0, 3.25, 0.1, 3.25, P.earth, { bevel: 0.05, shade: 0.1 });
  // Flat spots of earth: their undersides lie just below the top of the slab at 0.08 and their
  // tops just above, so no two faces share a plane.
  for (let i = 0; i < 9; i++)
    m.drum(
      (next() - 0.5) * 2.6,
      0.075,
      (next() - 0.5) * 2.6,
      0.15 + next() * 0.3,
      0.012,
      tone(P.earth, 0.92 + next() * 0.16),
      {
        bevel: 0,
        shade: 0,
        sides: 9,
      },
    );
  for (let i = 0; i < 24; i++) {
    const along = (next() - 0.5) * 3;
    // The index walks round the four edges, which gives each of them six stones or tufts.
    const [x, z] = [
      [along, 1.53],
      [1.53, along],
      [along, -1.53],
      [-1.53, along],
    ][i % 4];
    if (next() < 0.4) m.rock(x, 0.08, z, 0.06 + next() * 0.07, P.stone, i, { lumps: 0 });
    else tuft(m, x, 0.06, z, 0.7 + next() * 0.6);
  }
  // The top of the slab, -0.02 + 0.1. The stones and tufts that rise above it keep to the rim.
  return 0.08;
}

/** A few blades of grass. */
function tuft(m, x, y, z, size = 1, paint = P.lightLeaf) {
  // The size scales the blades and the gaps between them, while the root stays at x, y and z.
  for (const [dx, dz, h] of [
    [0, 0, 0.16],
    [0.05, 0.02, 0.11],
    [-0.04, 0.04, 0.12],
  ])
    m.cone(x + dx * size, y, z + dz * size, 0.035 * size, h * size, paint, { sides: 4 });
}

function slabPad(m, accent, next) {
  m.box(0, 0, 0, 3.3, 0.15, 3.3, P.darkStone, { bevel: 0.05 });
  // Slabs of 0.51 at steps of 0.535 leave joints of 0.025 through which the dark base shows. Their
  // tops, at 0.1 + 0.08, are the height returned below.
  for (let i = 0; i < 6; i++)
    for (let j = 0; j < 6; j++)
      m.box((i - 2.5) * 0.535, 0.1, (j - 2.5) * 0.535, 0.51, 0.08, 0.51, tone(P.paving, 0.93 + next() * 0.13), {
        bevel: 0.02,
        shade: 0.02,
      });
  for (let i = 0; i < 8; i++) {
    const along = (next() - 0.5) * 3;
    // Grass grows only along the edges at positive x and positive z, the directions in which the
    // furnished faces of `walls` look.
    tuft(m, i % 2 ? along : 1.58, 0.12, i % 2 ? 1.58 : along, 0.6);
  }
  return 0.18;
}

function rimmedPad(m, accent) {
  m.box(0, 0, 0, 3.36, 0.14, 3.36, P.navy, { bevel: 0.05 });
  m.box(0, 0.1, 0, 3.2, 0.1, 3.2, '#d9d5cc', { bevel: 0.03, shade: 0.05 });
  for (let i = -2; i <= 2; i++) {
    // The joints rise 0.004 above the tiles, whose top is 0.2; level with them, the two surfaces
    // would flicker.
    m.box(i * 0.62, 0.192, 0, 0.018, 0.012, 3.1, '#b4afa8', { bevel: 0, shade: 0 });
    m.box(0, 0.192, i * 0.62, 3.1, 0.012, 0.018, '#b4afa8', { bevel: 0, shade: 0 });
  }
  for (const side of [-1, 1]) {
    // Strips in the accent colour make a square frame, one pair along each axis, within the corner
    // posts.
    m.box(side * 1.42, 0.19, 0, 0.07, 0.025, 2.9, accent, { bevel: 0 });
    m.box(0, 0.19, side * 1.42, 2.9, 0.025, 0.07, accent, { bevel: 0 });
    for (const other of [-1, 1]) {
      m.drum(side * 1.5, 0.18, other * 1.5, 0.1, 0.12, P.gold, { sides: 8, top: 0.08 });
      m.ball(side * 1.5, 0.34, other * 1.5, 0.055, P.lamp, { sides: 10 });
    }
  }
  return 0.2;
}

function pearlPad(m, accent) {
  m.box(0, 0, 0, 3.3, 0.1, 3.3, P.gold, { bevel: 0.04 });
  // The middle layer is 0.03 wider on each side than the ones above and below, so it shows as a
  // thin line round the pad.
  m.box(0, 0.06, 0, 3.36, 0.06, 3.36, P.wonder, { bevel: 0.02 });
  m.box(0, 0.11, 0, 3.3, 0.12, 3.3, P.pearl, { bevel: 0.04, shade: 0.05 });
  // The building stands on this disc, so the returned height is its top, 0.2 + 0.06, and not that
  // of the pearl slab.
  m.drum(0, 0.2, 0, 1.55, 0.06, mix(accent, '#1f2c4c', 0.5), { top: 1.5, sides: 40, shade: 0.05 });
  m.ring(0, 0.26, 0, 1.5, 0.035, P.gold, { sides: 48 });
  m.ring(0, 0.27, 0, 1.36, 0.022, P.wonder, { sides: 48 });
  m.around(0, 0.25, 0, 12, () => m.box(0, 0, 1.3, 0.05, 0.02, 0.22, P.gold, { bevel: 0 }), 15);
  for (const x of [-1.45, 1.45])
    for (const z of [-1.45, 1.45]) {
      m.drum(x, 0.2, z, 0.12, 0.22, P.gold, { top: 0.07, sides: 6 });
      m.crystal(x, 0.42, z, 0.08, 0.3, P.wonder);
    }
  return 0.26;
}

/** One visible side of a wall. `u` runs from left to right on the picture, 0 in the middle; `y` from the wall's foot. */
class Face {
  /**
   * The point is the middle of the wall's foot and `turn` its direction in degrees. Width and
   * height are kept because windows, bricks and beams are spread by them.
   */
  constructor(m, x, y, z, turn, width, height) {
    Object.assign(this, { m, x, y, z, turn, width, height });
  }

  /** Draws something flat on the wall: x is along it, z out of it. */
  put(u, y, draw) {
    // The outer step turns to face out of the wall and the inner one moves along it, so `u` means
    // the same on every face. Returning the face lets calls be chained.
    this.m.at(this.x, this.y, this.z, { turn: this.turn }, () => this.m.at(u, y, 0, draw));
    return this;
  }

  /**
   * `y` is the lower edge of the pane; the frame reaches 0.04 farther down. A plain window ends
   * before the bars, so it has no sill either, whatever `sill` says.
   */
  window(u, y, { w = 0.26, h = 0.34, frame = '#6b5646', pane = P.window, plain = false, sill = true } = {}) {
    return this.put(u, y, (m) => {
      m.box(0, -0.04, 0, w + 0.09, h + 0.08, 0.07, frame, { bevel: 0.015 });
      m.box(0, 0, 0.02, w, h, 0.07, pane, { bevel: 0.01, shade: 0.3 });
      if (plain) return;
      m.box(0, h * 0.52, 0.05, w, 0.022, 0.03, frame, { bevel: 0 });
      m.box(0, 0, 0.05, 0.022, h, 0.03, frame, { bevel: 0 });
      if (sill) m.box(0, -0.065, 0.05, w + 0.15, 0.045, 0.1, tone(P.stone, 1.1), { bevel: 0.012 });
    });
  }

  /** Some windows side by side, spread over the wall or `span` units of it. */
  windows(count, y, look = {}) {
    // Each window stands in the middle of an equal share of the span: two on a wall 0.95 wide get
    // 0.722 units and stand at -0.18 and 0.18. The same look goes on to each window.
    const { span = this.width * 0.76, from = 0 } = look;
    for (let i = 0; i < count; i++) this.window(from + ((i + 0.5) / count - 0.5) * span, y, look);
    return this;
  }

  door(u, { w = 0.42, h = 0.62, paint = P.darkWood, frame = P.stone, step = true, y = 0 } = {}) {
    return this.put(u, y, (m) => {
      m.box(0, 0, 0, w + 0.14, h + 0.09, 0.1, frame, { bevel: 0.02 });
      m.box(0, 0, 0.03, w, h, 0.09, paint, { bevel: 0.015 });
      // Two lighter leaves with a gap in the middle; the knob sits at the inner edge of the right
      // one.
      for (const side of [-1, 1])
        m.box(side * w * 0.22, h * 0.12, 0.07, w * 0.3, h * 0.74, 0.02, tone(paint, 1.22), { bevel: 0.006 });
      if (step) m.box(0, 0, 0.2, w + 0.2, 0.06, 0.3, frame, { bevel: 0.02 });
      m.ball(w * 0.08, h * 0.45, 0.1, 0.025, P.gold, { sides: 9 });
    });
  }

  /** A wide opening with fire behind it. */
  hearth(u, w, h, frame = P.darkStone) {
    return this.put(u, 0, (m) => {
      m.box(0, 0, 0, w + 0.18, h + 0.14, 0.12, frame, { bevel: 0.03 });
      m.box(0, 0, 0.04, w, h, 0.1, P.fire, { bevel: 0.02, foot: '#ffb63a', shade: 0 });
      // Three bars stand in front of the fire, at the middle and 0.3 of the width to either side.
      for (let i = 0; i < 3; i++) m.box((i - 1) * w * 0.3, 0, 0.09, 0.025, h, 0.03, P.dark, { bevel: 0 });
    });
  }

  /** A hanging banner with an emblem. */
  banner(u, y, paint, { w = 0.36, h = 0.6, emblem = P.gold } = {}) {
    // `y` is the upper edge and the cloth hangs down from it to a point at y - h. An emblem of
    // null leaves the cloth plain.
    return this.put(u, y, (m) => {
      m.plate(
        [
          [-w / 2, 0],
          [w / 2, 0],
          [w / 2, -h * 0.78],
          [0, -h],
          [-w / 2, -h * 0.78],
        ],
        0.04,
        paint,
        { bevel: 0.01 },
      );
      m.box(0, -0.03, 0.01, w + 0.08, 0.05, 0.07, P.gold, { bevel: 0.015 });
      if (emblem)
        m.at(0, -h * 0.42, 0.03, { roll: 45 }, () =>
          m.box(0, -w * 0.16, 0, w * 0.32, w * 0.32, 0.03, emblem, { bevel: 0.01 }),
        );
    });
  }

  /** Odd bricks or stones that break up a plain wall. */
  bricks(count, paint, seed = 1, { from = 0.2, to = 0.85 } = {}) {
    // A generator of its own keeps the pattern the same for a seed, whatever else is drawn. Bricks
    // stay within 0.43 of the width from the middle and start between the shares `from` and `to`
    // of the height.
    const next = random(seed);
    for (let i = 0; i < count; i++)
      this.put((next() - 0.5) * this.width * 0.86, this.height * (from + (to - from) * next()), (m) =>
        m.box(0, 0, 0, 0.13 + 0.06 * next(), 0.065, 0.03, tone(paint, 0.88 + next() * 0.26), {
          bevel: 0.008,
          shade: 0,
        }),
      );
    return this;
  }

  /** Beams set into plaster. */
  timber(paint = P.darkWood, count = 3) {
    const { width: w, height: h } = this;
    // `count` is the number of bays, so there is one post more. It must be at least 1, because 0
    // divided by 0 gives no position. The outer posts end 0.005 inside the edges of the wall.
    for (let i = 0; i <= count; i++)
      this.put((i / count - 0.5) * (w - 0.08), 0, (m) => m.box(0, 0, 0, 0.07, h, 0.05, paint, { bevel: 0.01 }));
    return this.put(0, h * 0.5, (m) => m.box(0, 0, 0, w, 0.06, 0.045, paint, { bevel: 0.01 }));
  }

  /** A cross of equal arms. */
  cross(u, y, size, paint) {
    return this.put(u, y, (m) => {
      // Both bars are centred on y: the upright starts half its length below it, the crossbar half
      // its thickness.
      m.box(0, -size / 2, 0, size * 0.34, size, 0.09, paint, { bevel: 0.015, glow: 0.2, night: 0.9 });
      m.box(0, -size * 0.17, 0, size, size * 0.34, 0.09, paint, { bevel: 0.015, glow: 0.2, night: 0.9 });
    });
  }

  /** A striped awning over a door or a counter. */
  awning(u, y, w, paint, { depth = 0.4, other = P.white } = {}) {
    // Setting the lowest bit makes the number odd, so both outer stripes have the main colour. A
    // width of 0.56 gives 4, which becomes 5 stripes.
    const count = Math.max(3, Math.round(w / 0.14) | 1);
    return this.put(u, y, (m) =>
      m.at(0, 0, 0, { pitch: 24 }, () => {
        // Shifting by half the depth puts the back edge on the wall, and the whole awning tilts
        // about that edge.
        for (let i = 0; i < count; i++)
          m.box(((i + 0.5) / count - 0.5) * w, 0, depth / 2, w / count, 0.04, depth, i % 2 ? other : paint, {
            bevel: 0.01,
          });
      }),
    );
  }
}

/**
 * Walls: a box, with a `left` and a `right` face to furnish. `plinth` puts a stone foot under it, `corners` quoins at its
 * corners.
 */
export function walls(m, x, y, z, w, h, d, paint, look = {}) {
  m.box(x, y, z, w, h, d, paint, look);
  if (look.plinth) m.box(x, y, z, w + 0.08, 0.17, d + 0.08, look.plinth, { bevel: 0.03 });
  // Three corners get stones; the one at negative x and z touches neither of the returned faces.
  // Rounding down keeps the courses below the top: a wall of 0.65 gets 4, ending at 0.63. Long and
  // short sides alternate from course to course.
  if (look.corners)
    for (const [sx, sz] of [
      [1, 1],
      [-1, 1],
      [1, -1],
    ])
      for (let i = 0; i < Math.floor(h / 0.16); i++)
        m.box(
          x + sx * (w / 2 - 0.06),
          y + i * 0.16 + 0.01,
          z + sz * (d / 2 - 0.06),
          i % 2 ? 0.16 : 0.21,
          0.14,
          i % 2 ? 0.21 : 0.16,
          look.corners,
          { bevel: 0.015, shade: 0 },
        );
  // `left` looks along +z and is as wide as the box; `right` looks along +x, so its width is the
  // depth. `top` is where a roof or another storey goes.
  return {
    left: new Face(m, x, y, z + d / 2, 0, w, h),
    right: new Face(m, x + w / 2, y, z, 90, d, h),
    top: y + h,
  };
}

/** A round tower with a pointed roof. */
export function tower(m, x, y, z, r, h, paint, roof, { sides = 12, pitch = 0.6, windows = true } = {}) {
  // Here `pitch` is the height of the roof, not an angle. Shaft, cornice and cone are stacked by h
  // and the fixed 0.12 of the cornice.
  m.drum(x, y, z, r * 1.12, h, paint, { top: r, sides });
  m.drum(x, y, z, r * 1.22, 0.14, tone(paint, 0.85), { sides });
  m.drum(x, y + h, z, r * 1.15, 0.12, tone(paint, 1.06), { top: r * 1.28, sides });
  m.cone(x, y + h + 0.12, z, r * 1.38, pitch, roof, { sides: 12, shade: 0.32 });
  m.ball(x, y + h + 0.14 + pitch, z, 0.045, P.gold, { sides: 9 });
  if (windows)
    for (const turn of [0, 90])
      m.at(x, y + h * 0.58, z, { turn }, () => {
        m.box(0, -0.02, r * 1.02, 0.15, 0.24, 0.09, '#6b5646', { bevel: 0.01 });
        m.box(0, 0, r * 1.04, 0.1, 0.19, 0.09, P.window, { bevel: 0.01 });
      });
}

/** Battlements round a flat roof. */
export function battlements(m, x, y, z, w, d, paint, count = 5) {
  // Places run from one end of each side to the other, so count must be at least 2; with 1 the
  // division has no result. The end blocks are flush with the corners, where those of two sides
  // overlap.
  for (let i = 0; i < count; i++)
    for (const side of [-1, 1]) {
      const along = i / (count - 1) - 0.5;
      m.box(x + along * (w - 0.16), y, z + side * (d / 2 - 0.06), 0.16, 0.14, 0.12, paint, { bevel: 0.02 });
      m.box(x + side * (w / 2 - 0.06), y, z + along * (d - 0.16), 0.12, 0.14, 0.16, paint, { bevel: 0.02 });
    }
}

/** A factory chimney with two bands. */
export function chimney(m, x, y, z, r, h, paint, band = P.dark) {
  m.drum(x, y, z, r, h, paint, { top: r * 0.72, sides: 12 });
  m.drum(x, y, z, r * 1.25, 0.2, tone(paint, 0.8), { sides: 12 });
  m.drum(x, y + h, z, r * 0.8, 0.12, band, { top: r * 0.92, sides: 12 });
  // A thin dark disc that rises 0.005 above the rim and so reads as the opening.
  m.drum(x, y + h + 0.115, z, r * 0.6, 0.01, '#2a2430', { sides: 12, bevel: 0 });
  m.drum(x, y + h * 0.62, z, r * 0.88, 0.1, band, { top: r * 0.85, sides: 12 });
}

/** A gilded dome with ribs and a finial. */
export function goldenDome(m, x, y, z, r, h, paint, { ribs = 8, sides = 24 } = {}) {
  m.dome(x, y, z, r, h, paint, { rough: 0.35, sides });
  m.ring(x, y + 0.01, z, r * 1.01, r * 0.06 + 0.012, P.gold, { sides: 32 });
  // Each half ring passes over the top and makes two ribs, so 8 ribs need 4 rings, 45 degrees
  // apart. An even number keeps them evenly spaced. The scale h / r stretches the round arcs to
  // the height of the dome.
  if (ribs)
    for (let i = 0; i < ribs / 2; i++)
      m.at(x, y, z, { turn: (i * 360) / ribs, scale: [1, h / r, 1] }, () =>
        m.ring(0, 0, 0, r * 1.005, 0.016, P.gold, { upright: true, arc: 180 }),
      );
  m.drum(x, y + h - 0.02, z, 0.05, 0.14, P.gold, { top: 0.025, sides: 8 });
  m.ball(x, y + h + 0.16, z, 0.05, P.gold, { sides: 10 });
}

/** A thin ring that floats tilted, `pitch` and `roll` in degrees. */
export function orbit(m, x, y, z, radius, thickness, pitch, roll, paint = P.gold) {
  // The ring tilts about its own centre, since the move to x, y and z takes the tilt along.
  m.at(x, y, z, { pitch, roll }, () => m.ring(0, 0, 0, radius, thickness, paint, { sides: 40 }));
}

/** A small dwelling, for gaps between larger buildings. */
export function cottage(m, x, y, z, turn, roof, { scale = 1, wall = P.cream } = {}) {
  m.at(x, y, z, { turn, scale }, () => {
    const house = walls(m, 0, 0, 0, 1.1, 0.65, 0.95, wall, { plinth: P.stone });
    // The roof starts 0.02 below the top of the walls, so no gap shows under it.
    m.gable(0, 0.63, 0, 1.4, 0.55, 1.15, roof);
    house.right.windows(2, 0.25, { w: 0.18, h: 0.24 });
    // Window and door share the front, at -0.24 and 0.24, and are chained, as each call returns
    // the face.
    house.left.window(-0.24, 0.25, { w: 0.18, h: 0.24 }).door(0.24, { w: 0.24, h: 0.44 });
    m.box(0.3, 0.85, -0.25, 0.16, 0.45, 0.16, P.brick);
    m.box(0.3, 1.28, -0.25, 0.21, 0.06, 0.21, P.stone, { bevel: 0.015 });
  });
}
