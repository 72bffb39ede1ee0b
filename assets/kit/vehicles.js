/**
 * Soldiers and vehicles, about 3 units long, looking along +z (to the lower left of a town picture). `grade` 0 is the plain
 * army in olive, 1 the elite in ivory with teal and gold.
 */
import { egg, limb, melt } from '../studio/fields.js';
import { P, tone } from '../studio/palette.js';
import { crate } from './things.js';

/**
 * Draws soldiers, ground vehicles and aircraft by placing simple solids through the surface `m`.
 * No state is kept between calls, and the result is what has been drawn on `m`. Ground vehicles
 * measure heights from 0, while the hovering ones draw inside a frame lifted by `y`. Rounded hulls
 * and chests are functions of a point, built from blended shapes and handed to `m.body` with two
 * corners of a surrounding box. The figures in `troops.js` add parts to the tank, lorry and
 * gunship at fixed coordinates, so a changed size here can break their fit.
 */
const OLIVE = '#7a8a56';
const OLIVE_SHADE = '#5d6c40';
/**
 * A paint can be an object as well as a colour string, which lets glass carry its own roughness
 * and glow wherever it is used.
 */
const GLAZING = { colour: '#5fc6d6', rough: 0.12, glow: 0.12 };

/**
 * The test is for truth, so 0 gives the plain set and any other number the elite one.
 */
const armyPaint = (grade) =>
  grade
    ? { body: P.ivory, trim: P.teal, mark: P.gold, dark: P.navy }
    : { body: OLIVE, trim: OLIVE_SHADE, mark: P.coral, dark: '#4c4436' };

/** A soldier about 1.35 tall. `stride` moves the feet, `helmet` and `coat` may replace the army's colours. */
export function soldier(
  m,
  x,
  y,
  z,
  grade = 0,
  turn = 0,
  { scale = 1, skin = P.skin[0], stride = 0.06, coat, helmet, armed = true } = {},
) {
  const paint = armyPaint(grade);
  const body = coat ?? paint.body;
  const accent = grade ? P.teal : P.coral;
  // The frame applies place, turn and scale together, so the numbers inside stay those of a
  // soldier of scale 1 standing at the origin.
  m.at(x, y, z, { turn, scale }, () => {
    for (const side of [-1, 1])
      m.at(side * 0.1, 0, side * stride, () => {
        // The foot's frame moves by `side * stride` and the top of the leg goes back by 0.7 of
        // that. With stride 0.06 the right foot is at z 0.06 but its hip at 0.018, so the legs
        // spread while the hips stay under the body.
        m.beam([0, 0.42, -side * stride * 0.7], [0, 0.1, 0], 0.1, paint.dark, { end: 0.085, sides: 10 });
        m.box(0, 0, 0.03, 0.17, 0.13, 0.27, '#4a3426', { bevel: 0.05 });
      });
    // Two eggs, chest and belly, blend into one shape. Together they span heights 0.34 to 0.92,
    // inside the box from 0.25 to 1 given to `m.body`; enlarge an egg and the box has to grow too.
    const chest = (px, py, pz) =>
      melt(egg(px, py, pz, 0, 0.68, 0, 0.25, 0.24, 0.18), egg(px, py, pz, 0, 0.48, 0, 0.19, 0.14, 0.16), 0.1);
    m.body(chest, [-0.4, 0.25, -0.4], [0.4, 1, 0.4], 0.035, body, { shade: 0.2 });
    m.box(0, 0.42, 0, 0.42, 0.08, 0.34, '#5a3c2c', { bevel: 0.03 });
    m.box(0, 0.56, 0.13, 0.27, 0.2, 0.1, accent, { bevel: 0.04 });
    for (const side of [-1, 1]) {
      m.beam([side * 0.24, 0.8, 0], [side * 0.28, 0.6, 0.12], 0.085, body, { sides: 10 });
      // The forearms end at x 0.10 and -0.06, centred on 0.02, which is where the weapon's frame
      // is placed. Move one and the other must follow. The arms keep this pose when `armed` is
      // false.
      m.beam([side * 0.28, 0.62, 0.1], [side * 0.08 + 0.02, 0.6, 0.32], 0.07, body, { sides: 10 });
      m.ball(side * 0.08 + 0.02, 0.6, 0.33, 0.075, '#4a3426', { sides: 9 });
      m.dome(side * 0.25, 0.76, 0, 0.14, 0.12, grade ? P.gold : accent, { sides: 12 });
    }
    m.ball(0, 1.08, 0, 0.23, skin, { sides: 18 });
    for (const side of [-1, 1]) m.ball(side * 0.085, 1.07, 0.205, [0.035, 0.05, 0.025], '#231a24', { sides: 9 });
    // The negative pitch tips the helmet backwards and lifts its front edge off the eyes.
    m.at(0, 1.12, -0.03, { pitch: -22 }, () => {
      // `helmet` recolours the dome alone; the rim below keeps the colour of its grade.
      m.dome(0, 0, 0, 0.265, 0.24, helmet ?? (grade ? body : '#66783f'), { sides: 18 });
      m.ring(0, 0.01, 0, 0.265, 0.03, grade ? P.gold : '#4f5e34');
    });
    // The elite add a visor level with the eyes and a crest along the helmet.
    if (grade) {
      m.box(0, 1.04, 0.17, 0.34, 0.1, 0.1, P.wonder, { bevel: 0.04 });
      m.box(0, 1.28, -0.1, 0.07, 0.14, 0.34, accent, { bevel: 0.03 });
    }
    if (armed)
      m.at(0.02, 0.6, 0.4, () => {
        m.box(0, 0, 0, 0.08, 0.13, 0.5, grade ? '#dfe3e8' : '#5b4432', { bevel: 0.03 });
        m.beam([0, 0.08, 0.2], [0, 0.08, 0.6], 0.03, P.dark);
        if (grade) m.box(0, 0.13, 0.1, 0.05, 0.05, 0.2, P.wonder);
      });
    m.box(0, 0.55, -0.24, 0.3, 0.32, 0.16, grade ? accent : P.wood, { bevel: 0.05 });
  });
}

/** Three soldiers in loose order. */
export function squad(m, grade = 0) {
  // The index picks the skin as well, so the palette needs a tone for each of the three places.
  // Scale 1.42 brings a soldier of 1.35 to about 1.9.
  [
    [0.35, 0.75],
    [-0.75, 0.15],
    [0.55, -0.75],
  ].forEach(([x, z], i) => soldier(m, x, 0, z, grade, 24, { scale: 1.42, skin: P.skin[i] }));
}

/** A wheel standing at the side of a vehicle, its hub outwards. */
export function wheel(m, side, x, y, z, r, width = 0.22, hub = '#c9b48a') {
  // A drum stands along y. Rolling it by -90 on the right and 90 on the left points its upper end
  // outwards on both sides, so hub and cap can be drawn once, at positive y.
  m.at(side * x, y, z, { roll: -side * 90 }, () => {
    m.drum(0, -width / 2, 0, r, width, '#33363f', { sides: 18, bevel: 0.04 });
    // With the default width the tyre ends at 0.11, the hub runs from 0.09 to 0.14 and the cap
    // from 0.13 to 0.17, each starting inside the one before.
    m.drum(0, width / 2 - 0.02, 0, r * 0.55, 0.05, hub, { sides: 12, bevel: 0.01 });
    m.drum(0, width / 2 + 0.02, 0, r * 0.2, 0.04, P.dark, { sides: 8 });
  });
}

/** Lights at the front of a vehicle. */
const headlights = (m, x, y, z, r = 0.08) => {
  // `x` is half the distance between the lamps, mirrored about the middle.
  for (const side of [-1, 1]) m.ball(side * x, y, z, r, P.lamp, { sides: 10 });
};

/**
 * Builds the tank from the tracks up: running gear, hull, turret, gun, then fittings. `grade`
 * decides the form, such as one barrel or two, while the third argument changes colours only. Each
 * colour falls back to that of the grade by itself, so a caller may pass just one.
 */
export function tank(
  m,
  grade = 0,
  { body = armyPaint(grade).body, trim = armyPaint(grade).trim, mark = armyPaint(grade).mark } = {},
) {
  for (const side of [-1, 1]) {
    // The side outline is drawn in x and y, and the turn of 90 lays its x along the length of the
    // tank. The hull below does the same.
    m.at(side * 0.78, 0, 0, { turn: 90 }, () =>
      m.plate(
        [
          [-1.35, 0.32],
          [-1.1, 0.06],
          [1.1, 0.06],
          [1.4, 0.36],
          [1.2, 0.66],
          [-1.2, 0.66],
        ],
        0.46,
        '#3a3d47',
        { bevel: 0.07 },
      ),
    );
    // `i % 4` is 0 for the first and last of the five wheels, which take the mark colour; the
    // middle three stay grey.
    for (let i = 0; i < 5; i++) {
      m.at(side * 0.98, 0.3, (i - 2) * 0.5, { roll: -side * 90 }, () =>
        m.drum(0, 0, 0, 0.2, 0.07, i % 4 ? '#8a8f99' : mark, { sides: 14 }),
      );
    }
    // Thirteen links at steps of 0.2 run from z -1.2 to 1.2. They start at height 0.03, below the
    // track's own underside at 0.06, so they show as ridges.
    for (let i = 0; i < 13; i++) m.box(side * 0.78, 0.03, (i - 6) * 0.2, 0.47, 0.07, 0.09, '#2a2c34', { bevel: 0.01 });
    m.box(side * 0.8, 0.62, 0, 0.54, 0.09, 2.6, body, { bevel: 0.04 });
  }
  // At 1.15 wide the hull reaches x 0.575, slightly into the tracks, whose inner faces are at
  // 0.55. Its deck lies at 0.35 + 0.6 = 0.95, which the parts on top build upon.
  m.at(0, 0.35, 0, { turn: 90 }, () =>
    m.plate(
      [
        [-1.25, 0.1],
        [1.15, 0],
        [1.4, 0.25],
        [0.9, 0.6],
        [-1.15, 0.6],
      ],
      1.15,
      body,
      { bevel: 0.08 },
    ),
  );
  m.box(0, 0.94, -0.85, 0.8, 0.1, 0.5, trim);
  // The slats reach 1.05, only 0.01 above the cover they lie in.
  for (let i = 0; i < 4; i++) m.box(0, 1, -1.05 + i * 0.12, 0.6, 0.05, 0.05, P.dark, { bevel: 0.01 });
  // The profile pairs a radius with a height, and the last radius of 0 closes the top. Starting at
  // 0.93 sinks the turret 0.02 into the deck.
  m.lathe(
    0,
    0.93,
    -0.1,
    [
      [0.72, 0],
      [0.78, 0.12],
      [0.62, 0.45],
      [0, 0.5],
    ],
    body,
    { sides: grade ? 8 : 10, shade: 0.25 },
  );
  m.drum(-0.2, 1.38, -0.25, 0.22, 0.12, trim, { top: 0.2, sides: 12 });
  m.at(0, 1.16, 0.5, () => {
    m.box(0, -0.17, 0, 0.5, 0.36, 0.3, trim, { bevel: 0.07 });
    // Two barrels at 0.14 either side for the elite, a single thicker one in the middle for the
    // plain army.
    for (const x of grade ? [-0.14, 0.14] : [0]) {
      m.beam([x, 0, 0.1], [x, 0, 1.45], grade ? 0.075 : 0.1, grade ? '#dfe3e8' : OLIVE_SHADE, {
        end: 0.065,
        sides: 12,
      });
      // The muzzle starts at 1.35, inside a barrel that ends at 1.45, so the two join without a
      // gap.
      m.beam([x, 0, 1.35], [x, 0, 1.55], grade ? 0.09 : 0.13, grade ? P.wonder : P.dark, { sides: 12 });
    }
  });
  m.box(0, 1.05, -0.85, 0.9, 0.25, 0.22, P.wood, { bevel: 0.08 });
  if (grade) {
    m.crystal(0.3, 1.36, -0.3, 0.12, 0.4, P.wonder);
    m.ring(0, 1.05, -0.1, 0.78, 0.04, P.gold);
  }
  m.drum(0.35, 1.35, -0.4, 0.02, 0.8, P.dark, { sides: 6, bevel: 0 });
  // The pennant's first point is its own origin, placed on the mast 0.05 below the tip at 2.15.
  m.at(0.35, 2.1, -0.4, { turn: 45 }, () =>
    m.plate(
      [
        [0, 0],
        [0.38, -0.1],
        [0, -0.22],
      ],
      0.03,
      mark,
      { bevel: 0.005 },
    ),
  );
  headlights(m, 0.45, 0.72, 1.13);
}

/** A gunship with two rotors, hovering. */
export function gunship(m, { body = OLIVE, mark = P.coral, y = 1.35 } = {}) {
  // `y` lifts the whole machine. `carrier` raises it to 1.75, which puts the belly at 1.33 above
  // crates that end at 1.02; at the default 1.35 the belly would be down at 0.93, inside them.
  m.at(0, y, 0, () => {
    // An egg for the cabin and a limb that thins from 0.25 to 0.09 for the tail. The tail ends
    // near z -1.69, so the box given to `m.body` has to reach back to -1.8.
    const hull = (px, py, pz) =>
      melt(
        egg(px, py, pz, 0, 0, 0.25, 0.42, 0.42, 0.85),
        limb(px, py, pz, [0, 0.1, -0.4], [0, 0.25, -1.6], 0.25, 0.09),
        0.25,
      );
    m.body(hull, [-0.7, -0.7, -1.8], [0.7, 0.7, 1.3], 0.045, body, { shade: 0.3 });
    m.ball(0, 0.1, 0.72, [0.33, 0.3, 0.42], GLAZING);
    m.box(0, 0.18, -1.55, 0.07, 0.6, 0.36, mark);
    m.box(0, 0.28, -1.45, 0.9, 0.06, 0.26, body, { bevel: 0.02 });
    for (const side of [-1, 1]) {
      m.beam([side * 0.3, 0.1, 0.05], [side * 1.15, 0.25, 0.05], 0.09, body);
      m.drum(side * 1.2, 0.05, 0.05, 0.15, 0.42, mark, { top: 0.18, sides: 14 });
      m.drum(side * 1.2, 0.47, 0.05, 0.05, 0.12, P.dark, { sides: 8 });
      m.ring(side * 1.2, 0.42, 0.05, 0.66, 0.05, '#4a4f5c', { sides: 36 });
      // Three blades per rotor. Each spans 0.01 to 0.63 from the axle and so stays within the ring
      // of radius 0.66. The starting angle changes sign with the side, so the rotors do not stand
      // alike.
      m.around(
        side * 1.2,
        0.55,
        0.05,
        3,
        () => m.box(0.32, 0, 0, 0.62, 0.025, 0.11, P.ivory, { bevel: 0.01 }),
        side * 23,
      );
      m.beam([side * 0.3, -0.25, 0.4], [side * 0.34, -0.62, 0.5], 0.03, P.dark);
      m.beam([side * 0.34, -0.62, -0.35], [side * 0.34, -0.62, 0.75], 0.04, P.dark);
      m.beam([side * 0.6, -0.08, -0.05], [side * 0.6, -0.08, 0.55], 0.09, P.dark, { sides: 10 });
    }
  });
}

/** A swept-wing jet, hovering. */
export function jet(m, { body = P.ivory, mark = P.teal, y = 1.35 } = {}) {
  m.at(0, y, 0, () => {
    // A long narrow egg makes the fuselage and a flat wide one behind it the shoulders that the
    // wings grow from.
    const hull = (px, py, pz) =>
      melt(egg(px, py, pz, 0, 0, 0.2, 0.36, 0.3, 1.25), egg(px, py, pz, 0, -0.02, -0.6, 0.6, 0.2, 0.7), 0.3);
    m.body(hull, [-0.9, -0.6, -1.6], [0.9, 0.6, 1.7], 0.045, body, { shade: 0.25 });
    m.ball(0, 0.17, 0.55, [0.22, 0.2, 0.5], { colour: '#3fd0dc', rough: 0.1, glow: 0.25 });
    for (const side of [-1, 1]) {
      // Scaling x by `side` mirrors the wing for the left, so its outline is written once, for
      // positive x.
      m.at(0, -0.02, -0.25, { scale: [side, 1, 1] }, () =>
        m.at(0, 0, 0, { pitch: 90 }, () => {
          // Pitched by 90 the plate lies flat and its y becomes z. The root at x 0.3 is buried in
          // the shoulders, which are 0.6 wide to each side.
          m.plate(
            [
              [0.3, 0.55],
              [1.75, -0.5],
              [1.8, -0.85],
              [1.3, -0.72],
              [0.3, -0.65],
            ],
            0.12,
            body,
            { bevel: 0.04 },
          );
          // The coloured tip overlaps the wing and is 0.16 thick against 0.12, so it stands out on
          // both faces instead of sharing a surface with it.
          m.plate(
            [
              [1.5, -0.34],
              [1.78, -0.5],
              [1.84, -0.88],
              [1.6, -0.8],
            ],
            0.16,
            mark,
          );
        }),
      );
      m.beam([side * 0.42, 0.12, -1], [side * 0.42, 0.12, -0.3], 0.2, P.gold, { end: 0.17, sides: 14 });
      // The glow begins 0.05 behind the engine and ends 0.02 inside it.
      m.beam([side * 0.42, 0.12, -1.05], [side * 0.42, 0.12, -0.98], 0.15, P.wonder, { sides: 14 });
      // The outer frame leans the fin outwards and the inner one turns its outline along the
      // fuselage. Swapping the two would tilt it along a different axis.
      m.at(side * 0.42, 0.25, -0.9, { roll: -side * 17 }, () =>
        m.at(0, 0, 0, { turn: 90 }, () =>
          m.plate(
            [
              [0.35, 0],
              [-0.25, 0],
              [-0.4, 0.5],
              [-0.15, 0.5],
            ],
            0.07,
            mark,
            { bevel: 0.02 },
          ),
        ),
      );
    }
  });
}

/** A supply lorry; `load` draws the cargo on the bed, else it has a canvas cover and fruit. */
export function lorry(m, { cab = P.orange, load } = {}) {
  // Underside of the chassis; the parts above the wheels are measured from it. The wheels use
  // their own radius, 0.3, as height and so touch the ground.
  const y = 0.28;
  for (const side of [-1, 1]) for (const z of [1, -0.35, -1.05]) wheel(m, side, 0.58, 0.3, z, 0.3, 0.24);
  m.box(0, y, 0, 1, 0.18, 3, P.dark);
  m.box(0, y + 0.14, 1.05, 1.2, 0.55, 0.95, cab, { bevel: 0.1 });
  m.box(0, y + 0.6, 0.9, 1.15, 0.55, 0.65, cab, { bevel: 0.12 });
  m.box(0, y + 0.68, 1.2, 0.95, 0.34, 0.1, GLAZING, { bevel: 0.03 });
  for (const side of [-1, 1]) m.box(side * 0.56, y + 0.7, 0.9, 0.08, 0.3, 0.42, GLAZING, { bevel: 0.02 });
  headlights(m, 0.42, y + 0.38, 1.52, 0.09);
  m.box(0, y + 0.15, 1.55, 1.1, 0.14, 0.1, P.ivory, { bevel: 0.03 });
  for (let i = 0; i < 4; i++) m.box(0, y + 0.34 + i * 0.06, 1.53, 0.5, 0.03, 0.03, P.dark, { bevel: 0 });
  // The top of the bed is at `y` + 0.14 + 0.16, the `y + 0.3` from which the cargo below starts.
  m.box(0, y + 0.14, -0.5, 1.3, 0.16, 1.95, P.plank, { bevel: 0.03 });
  for (const side of [-1, 1]) m.box(side * 0.62, y + 0.3, -0.5, 0.07, 0.3, 1.95, P.wood, { bevel: 0.02 });
  // `load` draws in a frame with its origin on the bed's centre, where it has 1.3 across and 1.95
  // along to fill; nothing here checks that it fits. Returning now skips the cover and the fruit,
  // and `void` drops the value of `m.at`.
  if (load) return void m.at(0, y + 0.3, -0.5, () => load(m));
  // The cover runs from z -1.4 to -0.1 while the bed goes on to 0.475, which leaves open space
  // behind the cab for the fruit crates.
  m.at(0, y + 0.3, -0.75, () =>
    m.plate(
      [
        [-0.6, 0],
        [0.6, 0],
        [0.6, 0.5],
        [0.4, 0.85],
        [-0.4, 0.85],
        [-0.6, 0.5],
      ],
      1.3,
      P.canvas,
      { bevel: 0.06, shade: 0.25 },
    ),
  );
  // The hoops follow the canvas outline but are 0.02 to 0.03 larger, so they stand out from the
  // cloth.
  for (const z of [-1.3, -0.75, -0.2])
    m.at(0, y + 0.3, z, () =>
      m.plate(
        [
          [-0.62, 0],
          [0.62, 0],
          [0.62, 0.51],
          [0.41, 0.88],
          [-0.41, 0.88],
          [-0.62, 0.51],
        ],
        0.07,
        P.darkCanvas,
        { bevel: 0.02 },
      ),
    );
  for (const [x, paint] of [
    [-0.28, P.coral],
    [0.28, P.lightLeaf],
  ]) {
    crate(m, x, y + 0.3, 0.21, 0.36, 6);
    // `i % 2` picks the column and `i > 1` the row, giving two by two fruits. Their centres lie
    // 0.04 above the crate's rim, so they look half sunk in it.
    for (let i = 0; i < 4; i++)
      m.ball(x + ((i % 2) - 0.5) * 0.16, y + 0.7, 0.21 + (i > 1 ? 0.08 : -0.08), 0.09, paint, { sides: 10 });
  }
}

/** A small car. `look`: hatch, van, buggy or coach. */
export function car(m, look = 'hatch', paint = P.coral) {
  // `look` must be one of these four keys. Another name gives an undefined length, which spoils
  // the axles and the body, and matches none of the branches below.
  const long = { hatch: 1.9, van: 2.2, buggy: 1.8, coach: 3 }[look];
  const wide = look === 'coach' ? 1.25 : 1.1;
  // The coach has its axles at fixed places; the others put them at 0.3 of the length from the
  // middle, so a hatch of 1.9 gets -0.57 and 0.57.
  const axles = look === 'coach' ? [-1.05, 0.95] : [-long * 0.3, long * 0.3];
  for (const side of [-1, 1])
    for (const z of axles) wheel(m, side, wide / 2 - 0.02, 0.25, z, look === 'buggy' ? 0.32 : 0.25, 0.2);
  const trim = tone(paint, 0.7);
  m.box(0, 0.2, 0, wide, look === 'coach' ? 0.5 : 0.42, long, paint, { bevel: 0.12 });
  m.box(0, 0.18, 0, wide + 0.04, 0.1, long + 0.06, P.dark, { bevel: 0.03 });
  headlights(m, wide * 0.33, 0.46, long / 2, 0.075);
  for (const side of [-1, 1])
    m.box(side * wide * 0.35, 0.42, -long / 2, 0.16, 0.08, 0.05, '#e2483a', { glow: 0.4, night: 1.5, bevel: 0.01 });
  // One block of glass with a roof and three posts on each side laid over it, so the windows are
  // what the posts leave free. It starts at 0.56, below the top of the body, to hide the seam.
  // Dividing by 2.15 keeps the end posts just inside the glass.
  const cabin = (z, h, length, glass = GLAZING) => {
    m.box(0, 0.56, z, wide * 0.88, h, length, glass, { bevel: 0.1 });
    m.box(0, 0.56 + h - 0.08, z, wide * 0.92, 0.12, length * 0.96, paint, { bevel: 0.05 });
    for (const side of [-1, 1])
      for (const end of [-1, 0, 1])
        m.box(side * wide * 0.43, 0.56, z + (end * length) / 2.15, 0.06, h - 0.02, 0.09, paint, { bevel: 0.02 });
  };
  if (look === 'hatch') {
    cabin(-0.2, 0.46, 1.05);
    // The stripe ends at 1.07 and the roof at 1.06, enough to show on top.
    m.box(0, 0.61, -0.2, 0.14, 0.46, 1.07, P.white, { bevel: 0.02 });
  }
  if (look === 'van') {
    // The cabin covers z 0 to 0.7 and the goods box ends at 0.075, so the two overlap a little.
    cabin(0.35, 0.5, 0.7);
    m.box(0, 0.45, -0.5, wide * 0.98, 0.78, 1.15, P.ivory, { bevel: 0.08 });
    m.box(0, 0.62, -0.5, wide, 0.16, 1.17, trim, { bevel: 0.02 });
  }
  if (look === 'buggy') {
    for (const side of [-1, 1]) {
      m.beam([side * 0.42, 0.55, 0.35], [side * 0.36, 1.12, 0.05], 0.05, P.dark);
      m.beam([side * 0.36, 1.12, 0.05], [side * 0.42, 0.55, -0.7], 0.05, P.dark);
    }
    m.beam([-0.36, 1.12, 0.05], [0.36, 1.12, 0.05], 0.05, P.dark);
    m.box(0, 0.55, -0.1, 0.7, 0.3, 0.2, P.wood, { bevel: 0.05 });
    crate(m, 0, 0.6, -0.6, 0.36, 8);
  }
  if (look === 'coach') {
    cabin(0, 0.62, 2.75);
    m.box(0, 0.66, 0, wide * 0.93, 0.07, 2.8, P.white, { bevel: 0.01 });
    // The roof's surface is at 1.22, so luggage that starts at 1.17 sits firmly in it.
    for (const z of [-0.7, 0.3]) m.box(0, 1.17, z, 0.55, 0.18, 0.5, P.wood, { bevel: 0.05 });
  }
}

/** A carrier drone with four rotors. */
export function drone(m, { body = P.ivory, trim = P.teal, eye = P.wonder, cargo = true, y = 1.2 } = {}) {
  m.at(0, y, 0, () => {
    m.ball(0, 0, 0, [0.5, 0.3, 0.5], body, { sides: 26 });
    m.ring(0, 0, 0, 0.5, 0.05, trim);
    m.ball(0, -0.02, 0.42, 0.2, P.dark, { rough: 0.2 });
    m.ball(0, -0.02, 0.57, 0.1, eye, { glow: 1, night: 1.8 });
    // One arm is drawn along z and repeated four times from 45 degrees, which sets the rotors on
    // the diagonals.
    m.around(
      0,
      0,
      0,
      4,
      () => {
        m.beam([0, 0.05, 0.4], [0, 0.15, 1], 0.05, P.gold);
        m.ring(0, 0.2, 1.1, 0.42, 0.045, trim, { sides: 32 });
        m.drum(0, 0.1, 1.1, 0.09, 0.16, P.dark, { top: 0.07, sides: 10 });
        // Two crossed bars make four blades. At 0.78 long they reach 0.39 from the axle, inside
        // the ring of 0.42.
        for (const turn of [0, 90])
          m.at(0, 0.27, 1.1, { turn }, () => m.box(0, 0, 0, 0.78, 0.02, 0.08, '#f4eedd', { bevel: 0 }));
      },
      45,
    );
    // This leaves only the frame's callback, so parts that do not belong to the cargo must be
    // drawn before it.
    if (!cargo) return;
    // The crate hangs from -0.72 to -0.3 below the centre, and the ropes end at -0.32, inside it.
    // With the default `y` its floor is 0.48 above the ground; a `y` under 0.72 would push it
    // below.
    crate(m, 0, -0.72, 0, 0.42, 17);
    for (const side of [-1, 1]) m.beam([side * 0.2, -0.2, 0], [side * 0.15, -0.32, 0], 0.015, P.rope);
  });
}
