/** Where the town learns, listens and stands guard: academy, radar, wall tower, hangar; each solid, elite and ascended. */
import { goldenDome, orbit, pad, tower, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, crate, dish, flag, lamp, sandbags, telescope } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';
import { gunship, jet } from '../vehicles.js';

/**
 * A plain colour string, used in places where other calls pass an entry of P.
 */
const BLUE = '#3f6fb0';

/** An open book lying on a slope towards the viewer. */
function book(m, x, y, z, scale, cover = BLUE) {
  // Inside this block the spine lies along z with x running across the pages, and sizes are given
  // before scaling: at a scale of 0.42 a half 0.86 wide becomes 0.36.
  m.at(x, y, z, { turn: 45, pitch: 35, scale }, () => {
    // The two halves are mirrored by side and rolled 10 degrees in opposite directions about the
    // spine, so the book lies open in a shallow fold.
    for (const side of [-1, 1])
      m.at(0, 0, 0, { roll: side * 10 }, () => {
        // At 0.42 from the spine and 0.86 wide, each half of the cover passes the middle by 0.01,
        // so no slit opens between them. Its upper face is at 0, where the pages begin.
        m.box(side * 0.42, -0.05, 0, 0.86, 0.05, 1.06, cover, { bevel: 0.02 });
        m.box(side * 0.4, 0, 0, 0.78, 0.09, 0.96, '#f8efd8', { bevel: 0.02 });
        // Five lines of writing lie on the page's surface at 0.09, from z = -0.32 to 0.28.
        for (let i = 0; i < 5; i++)
          m.box(side * 0.4, 0.09, -0.32 + i * 0.15, 0.55, 0.012, 0.035, '#b7a58a', { bevel: 0 });
      });
    // The ribbon runs from z = 0.1 to 0.6, while the pages end at 0.48, so it hangs over the edge.
    // It is outside the loop and takes no part in the roll.
    m.box(0.12, 0.1, 0.35, 0.1, 0.015, 0.5, P.coral, { bevel: 0 });
  });
}

/**
 * Columns are spaced evenly over span, the first and last exactly on its ends, centred on x. The
 * count must be at least 2, because the step divides by count - 1. Four columns over 0.95 around
 * -0.15 stand at -0.625, -0.308, 0.008 and 0.325.
 */
const columns = (m, y, z, count, span, h, x = 0) => {
  for (let i = 0; i < count; i++) {
    const at = x + (i / (count - 1) - 0.5) * span;
    m.drum(at, y, z, 0.075, h, P.white, { top: 0.062, sides: 12 });
    // The capital starts 0.03 below the column's end and is 0.05 high, so the finished height is h
    // + 0.02; what rests on the columns has to count with that.
    m.box(at, y + h - 0.03, z, 0.17, 0.05, 0.17, P.white, { bevel: 0.01 });
  }
};

/**
 * The order of the entries is solid, elite, ascended, and they pass 1, 2 and 3 to pad in turn.
 */
export const academy = [
  function solid(m) {
    const y = pad(m, 1, BLUE, 31);
    const hall = walls(m, -0.15, y, -0.35, 2.3, 1, 1.7, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.15, hall.top - 0.03, -0.35, 2.44, 0.1, 1.84, P.white);
    m.hip(-0.15, hall.top + 0.06, -0.35, 2.4, 0.5, 1.85, BLUE, { flat: 0.45 });
    // The left face looks towards +z, where the porch stands. A span of 1.9 pushes the two windows
    // outwards and leaves the middle to the door.
    hall.left.windows(2, 0.36, { span: 1.9, h: 0.44 }).door(0, { w: 0.42, h: 0.64, paint: BLUE });
    hall.right.windows(3, 0.36, { h: 0.44 });
    m.box(-0.15, y, 0.75, 1.15, 0.12, 0.6, P.stone);
    // The first step is 0.08 high and the second, further out, 0.04, so they descend from the
    // porch floor at 0.12.
    for (let i = 0; i < 2; i++) m.box(-0.15, y, 1.1 + i * 0.13, 0.9, 0.08 - i * 0.04, 0.14, P.stone, { bevel: 0.01 });
    // The columns stand on the porch floor: 0.12 + 0.72 + 0.02 for the capital gives 0.86, the
    // height at which the gable begins. Change one of these and the others must follow.
    columns(m, y + 0.12, 0.95, 4, 0.95, 0.72, -0.15);
    m.gable(-0.15, y + 0.86, 0.78, 1.3, 0.4, 0.62, P.white, { rows: 0 });
    // This calls the function cover, declared further down and available here because declarations
    // are hoisted. It is not the cover parameter of book, which hides that function inside book.
    m.at(-0.15, y + 0.96, 1.1, { scale: 0.14 }, () => cover(m));
    /* The clock tower. */
    const clock = walls(m, -0.15, y + 1.35, -0.4, 0.56, 0.75, 0.56, P.cream, { corners: P.stone });
    // The same dial goes on two faces, with coordinates taken from the face, so +z points out of
    // the wall.
    for (const face of [clock.left, clock.right])
      face.put(0, 0.45, () => {
        // Only the round parts are pitched to face outwards; the hands stay in the upright frame,
        // where up is still up.
        m.at(0, 0, 0.01, { pitch: 90 }, () => {
          m.drum(0, 0, 0, 0.2, 0.05, P.gold, { sides: 18 });
          m.drum(0, 0.04, 0, 0.155, 0.02, P.white, { sides: 18 });
        });
        // The white dial ends at a depth of 0.07, and the hands start just in front of it, at
        // about 0.0725, so they are not swallowed by it.
        m.box(0, 0, 0.08, 0.02, 0.12, 0.015, P.dark, { bevel: 0 });
        m.box(0.04, -0.01, 0.08, 0.09, 0.02, 0.015, P.dark, { bevel: 0 });
      });
    m.hip(-0.15, clock.top, -0.4, 0.76, 0.55, 0.76, BLUE, { flat: 0.04 });
    flag(m, -0.15, clock.top + 0.5, -0.4, 0.4, P.coral, 0.75);
    tree(m, 1.3, y, -1.1, 0.65);
    tree(m, 1.35, y, 0.75, 0.5);
    // Entries hold x, z, coat and turn. The board depends on x being above 0.9, so just the person
    // at x = 1 carries one, and moving someone past that line changes what they hold.
    for (const [x, z, coat, turn] of [
      [0.75, 1.2, BLUE, -60],
      [1, 1.35, P.coral, -100],
      [-1.15, 1.25, BLUE, 70],
      [-0.85, 1.38, P.green, -90],
    ])
      person(m, x, y, z, coat, turn, { holds: x > 0.9 ? 'board' : undefined });
    flowers(m, 1.38, y, 0.1, 0.5, 90);
    lamp(m, 0.55, y, 1.5);
  },

  function elite(m) {
    const y = pad(m, 2, BLUE, 31);
    const hall = walls(m, -0.1, y, -0.25, 2.4, 0.9, 1.9, P.ivory, { bevel: 0.07 });
    m.box(-0.1, y, -0.25, 2.48, 0.18, 1.98, P.navy, { bevel: 0.03 });
    m.box(-0.1, hall.top - 0.02, -0.25, 2.5, 0.1, 2, P.gold, { bevel: 0.03 });
    m.box(-0.1, hall.top + 0.06, -0.25, 2.3, 0.05, 1.8, P.ivory, { bevel: 0.01 });
    // The two roofs lie 0.85 to either side of the hall's middle at -0.1 and leave room between
    // them for the drum of the dome.
    for (const x of [-0.95, 0.75]) m.hip(x, hall.top + 0.1, -0.25, 0.62, 0.4, 1.7, BLUE, { flat: 0.3 });
    // From hall.top + 0.08 this rises 0.55 to hall.top + 0.63, the exact height at which the dome
    // is set.
    m.drum(-0.1, hall.top + 0.08, -0.25, 0.66, 0.55, P.ivory, { sides: 16 });
    // The windows reach out to 0.68, and so stand 0.02 proud of the drum's radius of 0.66.
    m.around(-0.1, hall.top + 0.2, -0.25, 10, () => m.box(0, 0, 0.64, 0.16, 0.32, 0.08, P.window, { bevel: 0.03 }));
    goldenDome(m, -0.1, hall.top + 0.63, -0.25, 0.66, 0.66, BLUE);
    hall.left
      .windows(2, 0.26, { span: 2.2, w: 0.34, h: 0.46, frame: P.gold })
      .door(0, { w: 0.5, h: 0.66, paint: BLUE, frame: P.gold });
    hall.right.windows(4, 0.26, { w: 0.28, h: 0.46, frame: P.gold });
    // The finished columns reach y + 0.88 and the gold beam starts at y + 0.84, so the capitals
    // sink into it.
    columns(m, y, 0.95, 6, 1.7, 0.86, -0.1);
    m.box(-0.1, y + 0.84, 0.9, 1.95, 0.1, 0.34, P.gold, { bevel: 0.02 });
    // The slope lowers the near edge by about 0.13 at this scale, so the book's middle is set
    // above the top of its stand, y + 0.26.
    book(m, 1.28, y + 0.32, 1.15, 0.42);
    m.drum(1.28, y, 1.15, 0.2, 0.26, P.pearl, { sides: 8 });
    telescope(m, 1.25, y, -1.25, 1, 45);
    for (const [x, z, turn] of [
      [0.55, 1.35, 60],
      [0.2, 1.42, -80],
      [-0.8, 1.35, 60],
      [-1.1, 1.42, 100],
    ])
      person(m, x, y, z, BLUE, turn);
    tree(m, 1.35, y, 0.35, 0.45);
  },

  function ascended(m) {
    const y = pad(m, 3, BLUE, 31);
    m.drum(0, y, 0, 1.2, 0.18, P.pearl, { sides: 16 });
    m.drum(0, y + 0.17, 0, 1.05, 0.14, P.pearl, { sides: 16 });
    // Ten columns are 36 degrees apart; starting at 18 leaves an opening, not a column, straight
    // in front. They end at y + 1.15, just inside the gold roof that begins at y + 1.14.
    m.around(0, y + 0.3, 0, 10, () => m.drum(0, 0, 0.86, 0.07, 0.85, P.white, { sides: 12 }), 18);
    m.drum(0, y + 0.3, 0, 0.5, 0.85, BLUE, { sides: 12 });
    m.around(0, y + 0.4, 0, 8, () => m.box(0, 0, 0.48, 0.2, 0.6, 0.06, P.window, { bevel: 0.04 }));
    m.drum(0, y + 1.14, 0, 1, 0.13, P.gold, { sides: 20 });
    m.drum(0, y + 1.26, 0, 0.9, 0.12, P.pearl, { top: 0.6, sides: 20 });
    // A copy of the wonder paint is made see-through for this piece, which widens upwards from
    // 0.35 to 0.55 beneath the book.
    m.drum(0, y + 1.37, 0, 0.35, 0.25, { ...P.wonder, glass: true, opacity: 0.4 }, { top: 0.55, sides: 16, bevel: 0 });
    /* A book that turns its own pages, letters rising from it. */
    book(m, 0, y + 1.95, 0, 0.95);
    // The angle is in radians, and the letters go round an oval, wider in x than in z. Heights
    // repeat after four letters: 2.35, 2.51, 2.67, 2.83, then 2.35 again. Letter 6 is at 12.6
    // radians, almost two full turns, so it faces the same way as letter 0 but floats 0.32 higher.
    for (let i = 0; i < 7; i++)
      m.at(
        Math.sin(i * 2.1) * 0.45,
        y + 2.35 + (i % 4) * 0.16,
        Math.cos(i * 2.1) * 0.35,
        { turn: 45, roll: i * 30 },
        () => m.box(0, 0, 0, 0.08, 0.08, 0.02, i % 2 ? P.gold : P.wonder, { bevel: 0.01 }),
      );
    orbit(m, 0, y + 2.05, 0, 1.12, 0.04, 10, 12);
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // The post and its lamp are laid out once at a distance of 1.4 and repeated at 45, 135,
        // 225 and 315 degrees. The ball's underside, at 0.88, overlaps the post's end at 0.9.
        m.drum(0, 0, 1.4, 0.06, 0.9, P.gold, { sides: 8 });
        m.ball(0, 0.98, 1.4, 0.1, P.lamp);
      },
      45,
    );
    for (const [x, z] of [
      [0.5, 1.35],
      [0.1, 1.42],
      [1.36, 0.5],
    ])
      person(m, x, y, z, BLUE, 45, { hat: P.gold, holds: 'board' });
  },
];

/** The emblem of the academy: a closed book. */
function cover(m) {
  // Drawn at full size around x = 0 and z = 0, for the caller to scale: the school's 0.14 turns
  // the width of 1.5 into 0.21. The gold strip below stands 0.05 out of the front.
  m.box(0, 0, 0, 1.5, 1.1, 0.4, BLUE, { bevel: 0.1 });
  m.box(0, 0.45, 0.2, 0.9, 0.2, 0.1, P.gold, { bevel: 0.04 });
}

/**
 * As with the academy, the place in the list tells the grade, from solid to ascended.
 */
export const radar = [
  function solid(m) {
    const y = pad(m, 1, P.teal, 32);
    const base = walls(m, -0.25, y, -0.25, 1.85, 0.85, 1.85, P.cream, { plinth: P.darkStone, corners: P.stone });
    m.box(-0.25, base.top - 0.03, -0.25, 2, 0.12, 2, P.teal);
    // The grey deck ends at base.top + 0.11, 0.02 above the teal slab, so it stays visible within
    // the slab's border.
    m.box(-0.25, base.top + 0.06, -0.25, 1.8, 0.05, 1.8, '#a8a39c', { bevel: 0.01 });
    base.left.door(-0.45, { paint: P.teal }).window(0.35, 0.32, { w: 0.6, h: 0.28 });
    base.right.windows(3, 0.32, { h: 0.3 }).bricks(6, '#d9c7a4', 2);
    // The foot rises to base.top + 0.5 and the dish is set at 0.42, so its base is sunk in the
    // foot.
    m.drum(-0.25, base.top + 0.08, -0.25, 0.42, 0.42, P.stone, { top: 0.34, sides: 12 });
    dish(m, -0.25, base.top + 0.42, -0.25, 2.5, 35);
    // Mast, crossbars and light share x = -1.02 and z = 0.45 and must be moved together. The light
    // has a radius of 0.05 and its centre is at 1.35, so it rests on the mast's end at 1.3.
    m.beam([-1.02, base.top, 0.45], [-1.02, base.top + 1.3, 0.45], 0.03, P.steel);
    for (const up of [0.6, 0.85, 1.1])
      m.beam([-1.16, base.top + up, 0.45], [-0.88, base.top + up, 0.45], 0.014, P.steel);
    m.ball(-1.02, base.top + 1.35, 0.45, 0.05, P.coral, { glow: 0.5, night: 2 });
    /* Aerials and a field desk with a screen. */
    dish(m, 1.2, y, -0.85, 1, 60, P.ivory, P.teal);
    m.box(1.15, y, 0.55, 0.4, 0.32, 0.62, P.steel);
    // The desk is 0.32 high, which is where the screen starts. A turn of 90 points it at +x,
    // towards the person at x = 1.5, who is turned by -90 to look back at it.
    m.at(1.15, y + 0.32, 0.55, { turn: 90, pitch: 0 }, () => {
      m.box(0, 0, 0.05, 0.42, 0.3, 0.08, P.dark, { bevel: 0.02 });
      // The lit pane reaches a depth of 0.105 against 0.09 for its dark frame, so it shows in
      // front.
      m.box(0, 0.03, 0.09, 0.35, 0.23, 0.03, P.wonder, { bevel: 0.01, glow: 0.15 });
    });
    person(m, 1.5, y, 0.5, P.teal, -90, { hat: 'cap' });
    person(m, 0.35, y, 1.25, P.teal, 50, { holds: 'board' });
    crate(m, -0.9, y, 1.25, 0.3);
    barrel(m, -1.25, y, 1.2);
    sandbags(m, 0.95, y, 1.4, 4, 0);
    lamp(m, 0.05, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, P.teal, 32);
    // The body is stacked around one axis at -0.1, -0.1, and the pieces up to the large dish
    // overlap slightly in height: this one ends at y + 0.75 and the gold band starts at y + 0.73.
    m.drum(-0.1, y, -0.1, 1.12, 0.75, P.ivory, { top: 1.05, sides: 8, bevel: 0.06 });
    m.drum(-0.1, y, -0.1, 1.18, 0.18, P.navy, { sides: 8 });
    m.drum(-0.1, y + 0.73, -0.1, 1.12, 0.1, P.gold, { sides: 8 });
    m.around(-0.1, y + 0.26, -0.1, 8, () => m.box(0, 0, 1, 0.5, 0.3, 0.1, P.coolWindow, { bevel: 0.03 }), 0);
    m.drum(-0.1, y + 0.8, -0.1, 0.62, 0.7, P.navy, { top: 0.42, sides: 8 });
    m.drum(-0.1, y + 1.48, -0.1, 0.5, 0.1, P.gold, { sides: 8 });
    dish(m, -0.1, y + 1.45, -0.1, 3, 35, P.ivory, P.teal);
    for (const [x, z] of [
      [-1.2, 1.15],
      [1.2, -1.15],
    ])
      dish(m, x, y, z, 1.2, 45, P.ivory, P.gold);
    m.dome(1.12, y, 1.05, 0.36, 0.42, P.white, { sides: 14 });
    m.ring(1.12, y + 0.03, 1.05, 0.37, 0.035, P.teal);
    person(m, 0.55, y, 1.3, P.teal, 45, { holds: 'board' });
    person(m, 0.2, y, 1.42, P.navy, 70, { hat: 'cap' });
    person(m, 1.42, y, 0.4, P.teal, 80, { hat: 'cap' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.teal, 32);
    m.drum(0, y, 0, 1.1, 0.3, P.pearl, { top: 1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.98, 0.05, P.gold);
    // Radius and height pairs describe a stem that narrows to 0.26 and then flares to 0.4 under
    // the flower. The final radius of 0 closes it at y + 1.52.
    m.lathe(
      0,
      y + 0.3,
      0,
      [
        [0.7, 0],
        [0.34, 0.5],
        [0.26, 1.05],
        [0.4, 1.2],
        [0, 1.22],
      ],
      P.pearl,
      { sides: 12 },
    );
    // The struts lean from 0.72 at the foot to 0.3 at a height of 1.15, where the stem is about
    // 0.35 wide in radius, so their upper ends disappear into the flare.
    m.around(0, y + 0.3, 0, 6, () => m.beam([0, 0, 0.72], [0, 1.15, 0.3], 0.035, P.gold));
    /* A dish of petals round a listening crystal. */
    m.at(0, y + 1.6, 0, { turn: 45, pitch: 24 }, () => {
      // The nesting matters: the outer frame turns to the petal's direction, the inner one moves
      // out by 0.18 and tilts there, so a petal bends at its own root. Ten steps of 36 degrees
      // close the circle, and as ten is even, the two colours alternate without a clash where it
      // closes.
      for (let i = 0; i < 10; i++)
        m.at(0, 0, 0, { turn: i * 36 }, () =>
          m.at(0, 0, 0.18, { pitch: 62 }, () =>
            m.plate(
              [
                [-0.08, 0],
                [0.08, 0],
                [0.3, 0.6],
                [0.22, 0.82],
                [0, 0.9],
                [-0.22, 0.82],
                [-0.3, 0.6],
              ],
              0.05,
              i % 2 ? P.pearl : tone(P.teal, 1.05),
              { bevel: 0.015 },
            ),
          ),
        );
      m.drum(0, -0.08, 0, 0.2, 0.16, P.gold, { top: 0.26, sides: 12 });
      m.crystal(0, 0.15, 0, 0.14, 0.75, P.wonder);
      // The rings widen with height, 0.42 and then 0.6, as the dish does. Being inside the tilted
      // frame, they lean along with it.
      m.ring(0, 0.45, 0, 0.42, 0.025, P.wonder);
      m.ring(0, 0.7, 0, 0.6, 0.025, P.wonder);
    });
    orbit(m, 0, y + 1.75, 0, 1.2, 0.035, -6, 14);
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Posts and crystals stand at 1.35 on the four diagonals, which leaves the front and the
        // side to the two people.
        m.drum(0, 0, 1.35, 0.1, 0.7, P.pearl, { top: 0.07, sides: 8 });
        m.crystal(0, 0.75, 1.35, 0.08, 0.32, P.wonder);
      },
      45,
    );
    m.around(0, y, 0, 8, () => m.box(0, 0.07, 1.05, 0.3, 0.17, 0.08, P.window, { bevel: 0.02 }), 22);
    person(m, 0.45, y, 1.4, P.teal, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.4, y, 0.4, P.teal, 70, { hat: P.gold });
  },
];

/** A gun on a turning mount, aimed to the lower left. */
function gun(m, x, y, z, turn, scale, grade) {
  // Everything is built around the mount's own axis, so the turn swings the gun on the spot, and
  // the lengths below are multiplied by scale.
  m.at(x, y, z, { turn, scale }, () => {
    m.drum(0, 0, 0, 0.3, 0.16, grade ? P.gold : P.darkWood, { sides: 10 });
    m.box(0, 0.14, 0, 0.34, 0.28, 0.42, grade ? P.navy : P.iron, { bevel: 0.06 });
    // The list decides both number and place: two barrels 0.09 to either side for a truthy grade,
    // or one in the middle.
    for (const dx of grade ? [-0.09, 0.09] : [0]) {
      // The rear end starts at z = 0.1, inside the housing, which reaches to 0.21, so no gap shows
      // where the barrel leaves it.
      m.beam([dx, 0.3, 0.1], [dx, 0.42, 0.85], grade ? 0.055 : 0.09, grade ? P.silver : P.iron, { sides: 12 });
      m.beam([dx, 0.405, 0.76], [dx, 0.425, 0.9], grade ? 0.075 : 0.115, grade ? P.wonder : P.gold, { sides: 12 });
    }
  });
}

/**
 * The steps here match those of the wallTower in wall-tower.js. The two are separate code, so an
 * edit to one does not reach the other.
 */
export const wallTower = [
  function solid(m) {
    const y = pad(m, 1, P.teal, 33);
    for (const turn of [0, 90])
      m.at(0, 0, 0, { turn }, () => {
        // The height y is added inside the turned block because the block itself stays at height
        // 0. The wall ends at y + 0.75, the cap covers it from y + 0.72, and the blocks start at y
        // + 0.81 within the cap.
        m.box(0, y, -1.05, 3.1, 0.75, 0.42, P.stone, { shade: 0.25 });
        m.box(0, y + 0.72, -1.05, 3.1, 0.1, 0.52, tone(P.stone, 1.1), { bevel: 0.02 });
        for (let i = 0; i < 8; i++)
          m.box(-1.4 + i * 0.4, y + 0.81, -0.84, 0.2, 0.15, 0.1, tone(P.stone, 1.1), { bevel: 0.02 });
      });
    m.drum(-0.25, y, -0.25, 0.98, 1.7, P.stone, { top: 0.82, sides: 16, shade: 0.3 });
    m.drum(-0.25, y, -0.25, 1.05, 0.2, P.darkStone, { sides: 16 });
    // The remainders spread the stones: i % 6 picks the row and i % 4 one of four tints, 0.85,
    // 0.94, 1.03 or 1.12. Stone 5 is in the top row at y + 1.4, with its depth reduced to 0.835,
    // where the tower's radius is about 0.85.
    for (let i = 0; i < 26; i++)
      m.at(-0.25, y + 0.3 + (i % 6) * 0.22, -0.25, { turn: i * 53 }, () =>
        m.box(0, 0, 0.94 - (i % 6) * 0.021, 0.2, 0.1, 0.05, tone(P.stone, 0.85 + (i % 4) * 0.09), {
          bevel: 0.012,
          shade: 0,
        }),
      );
    // The flare widens from 0.86 to 1.02 to carry the ring of blocks, which is placed at 0.94 on
    // its upper rim.
    m.drum(-0.25, y + 1.68, -0.25, 0.86, 0.16, tone(P.stone, 1.08), { top: 1.02, sides: 16 });
    m.around(-0.25, y + 1.84, -0.25, 12, () =>
      m.box(0, 0, 0.94, 0.26, 0.2, 0.13, tone(P.stone, 1.1), { bevel: 0.025 }),
    );
    m.drum(-0.25, y + 1.82, -0.25, 0.86, 0.03, P.plank, { sides: 16 });
    gun(m, -0.25, y + 1.85, -0.12, 45, 0.95, 0);
    person(m, -0.7, y + 1.85, 0.1, P.teal, 30, { hat: 'helmet', holds: 'spear' });
    person(m, 0.2, y + 1.85, -0.55, P.teal, 60, { hat: 'helmet' });
    flag(m, -0.85, y + 1.85, -0.85, 1.15, P.teal, 1.2);
    m.at(-0.25, y, -0.25, { turn: 0 }, () => {
      // The door's face is at 1.02 and its frame's at 0.99, so the wood stands in front of the
      // stone. The slit higher up is set back to 0.86 because the tower is narrower there.
      m.box(0, 0, 0.92, 0.5, 0.72, 0.14, P.darkStone, { bevel: 0.03 });
      m.box(0, 0, 0.96, 0.36, 0.62, 0.12, P.darkWood, { bevel: 0.02 });
      m.box(0, 1.05, 0.86, 0.12, 0.3, 0.08, P.window, { bevel: 0.02 });
    });
    m.at(-0.25, y, -0.25, { turn: 90 }, () => {
      m.plate(
        [
          [-0.2, 1.35],
          [0.2, 1.35],
          [0.2, 0.85],
          [0, 0.68],
          [-0.2, 0.85],
        ].map(([u, v]) => [u, v]),
        0.04,
        P.coral,
        { bevel: 0.01 },
      );
      m.at(0, 0, 0.94, () =>
        m.plate(
          [
            [-0.2, 1.35],
            [0.2, 1.35],
            [0.2, 0.85],
            [0, 0.68],
            [-0.2, 0.85],
          ],
          0.04,
          P.coral,
          { bevel: 0.01 },
        ),
      );
    });
    // The raised ball is found by comparing x with 1.28, so its entry and that test have to be
    // edited together.
    for (const [x, z] of [
      [1.2, 0.75],
      [1.38, 0.95],
      [1.2, 1],
      [1.28, 0.87],
    ])
      m.ball(x, y + (x === 1.28 ? 0.25 : 0.1), z, 0.11, P.iron, { sides: 12 });
    sandbags(m, 0.2, y, 1.4, 5, 0);
    person(m, 0.9, y, 0.6, P.teal, 50, { hat: 'helmet', holds: 'spear' });
    barrel(m, -1.2, y, 1.2);
  },

  function elite(m) {
    const y = pad(m, 2, P.teal, 33);
    m.drum(0, y, 0, 1.2, 0.4, P.navy, { top: 1.1, sides: 8 });
    m.drum(0, y + 0.38, 0, 0.95, 1.45, P.ivory, { top: 0.72, sides: 8, shade: 0.28 });
    m.around(
      0,
      y + 0.5,
      0,
      8,
      () => m.at(0, 0, 0.86, { pitch: -8 }, () => m.box(0, 0, 0, 0.12, 1.2, 0.08, P.gold, { bevel: 0.02 })),
      22.5,
    );
    // Four windows, 90 degrees apart, begin at 0 and so keep clear of the ribs at 22.5, 67.5 and
    // onwards.
    m.around(0, y + 0.85, 0, 4, () => m.box(0, 0, 0.83, 0.22, 0.42, 0.08, P.coolWindow, { bevel: 0.02 }), 0);
    m.drum(0, y + 1.82, 0, 0.8, 0.16, P.gold, { top: 1, sides: 8 });
    m.drum(0, y + 1.97, 0, 0.98, 0.08, P.ivory, { sides: 8 });
    // Sixteen blocks are 22.5 degrees apart; the start of 11.25, half a step, puts a gap straight
    // ahead.
    m.around(0, y + 2.03, 0, 16, () => m.box(0, 0, 0.88, 0.2, 0.16, 0.12, P.ivory, { bevel: 0.02 }), 11.25);
    gun(m, 0, y + 2.04, 0, 45, 1.25, 1);
    for (const [x, z, turn] of [
      [-1.1, 1.1, 0],
      [1.1, 1.1, 45],
      [1.1, -1.1, 90],
    ]) {
      // The post ends at y + 0.5, the gold plate at y + 0.55, and the gun is set at y + 0.54, so
      // the parts sink into one another.
      m.drum(x, y, z, 0.3, 0.5, P.ivory, { top: 0.25, sides: 8 });
      m.drum(x, y + 0.48, z, 0.3, 0.07, P.gold, { sides: 8 });
      gun(m, x, y + 0.54, z, turn, 0.62, 1);
    }
    person(m, 0.45, y, 1.35, P.navy, 30, { hat: 'helmet', holds: 'spear' });
    person(m, 1.38, y, 0.3, P.navy, 70, { hat: 'helmet', holds: 'spear' });
    flag(m, -0.62, y + 2.1, -0.62, 0.95, P.teal, 1.1);
  },

  function ascended(m) {
    const y = pad(m, 3, P.teal, 33);
    m.drum(0, y, 0, 1.1, 0.3, P.navy, { top: 1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.95, 0.05, P.gold);
    m.lathe(
      0,
      y + 0.28,
      0,
      [
        [0.75, 0],
        [0.55, 0.35],
        [0.42, 1.5],
        [0.58, 1.72],
        [0.58, 1.82],
        [0, 1.82],
      ],
      P.pearl,
      { sides: 8, shade: 0.3 },
    );
    m.around(0, y + 0.4, 0, 4, () => m.box(0, 0.1, 0.5, 0.09, 1.05, 0.1, P.wonder, { bevel: 0.02, glow: 0.3 }), 22.5);
    m.drum(0, y + 2.08, 0, 0.6, 0.09, P.gold, { sides: 8 });
    /* An eye of crystal that sees and strikes. */
    m.at(0, y + 2.62, 0, { turn: 45 }, () => {
      m.ball(0, 0, 0, 0.34, P.wonder, { sides: 22, glow: 0.2, rough: 0.15 });
      m.ball(0, 0, 0.22, 0.17, P.navy, { rough: 0.2 });
      m.ball(0, 0, 0.34, 0.08, '#fff4c8', { glow: 0.7 });
      for (const side of [-1, 1])
        m.plate(
          [
            [side * 0.34, 0.32],
            [side * 0.62, 0.1],
            [side * 0.62, -0.1],
            [side * 0.34, -0.32],
            [side * 0.46, 0],
          ],
          0.14,
          P.gold,
        );
      // With a radius of 0.62 the ring passes by the outer edges of the two gold wings.
      m.at(0, 0, 0, { pitch: 8 }, () => m.ring(0, 0, 0, 0.62, 0.04, P.gold));
    });
    m.around(
      0,
      y,
      0,
      4,
      () => {
        // Post and shield are drawn once, 1.32 from the centre, and repeated on the four
        // diagonals.
        m.drum(0, 0, 1.32, 0.17, 0.95, P.pearl, { top: 0.1, sides: 8 });
        m.at(0, 1.15, 1.32, { pitch: 10 }, () => {
          m.plate(
            [
              [-0.19, 0.3],
              [0, 0.37],
              [0.19, 0.3],
              [0.19, 0.05],
              [0, -0.16],
              [-0.19, 0.05],
            ],
            0.09,
            P.teal,
          );
          m.plate(
            [
              [-0.09, 0.2],
              [0, 0.24],
              [0.09, 0.2],
              [0.09, 0.08],
              [0, -0.03],
              [-0.09, 0.08],
            ],
            0.13,
            P.wonder,
            { bevel: 0.02 },
          );
        });
      },
      45,
    );
    person(m, 0.5, y, 1.36, P.teal, 20, { hat: P.gold, holds: 'spear' });
    person(m, -0.45, y, 1.4, P.teal, 20, { hat: P.gold, holds: 'spear' });
    person(m, 1.4, y, 0.4, P.teal, 80, { hat: P.gold, holds: 'spear' });
  },
];

/**
 * The hangar's main colour, again a plain string and not an entry of P.
 */
const SKY = '#5b9fc4';
/**
 * Returns the 13 points of a half ellipse from right to left, r wide to either side and h high,
 * with its ends at height from. For vault(1.1, 1.25) they go from [1.1, 0] over [0, 1.25] at the
 * seventh point to [-1.1, 0]. The flat bottom is not listed: the outline is closed by joining the
 * last point to the first.
 */
const vault = (r, h, from = 0) =>
  Array.from({ length: 13 }, (_, i) => [Math.cos((i / 12) * Math.PI) * r, from + Math.sin((i / 12) * Math.PI) * h]);

/**
 * The grades follow the same order here; all three draw on SKY for their colour and their people.
 */
export const hangar = [
  function solid(m) {
    const y = pad(m, 1, SKY, 34);
    m.at(-0.35, y, -0.45, () => {
      m.plate(vault(1.1, 1.25), 2.05, '#8f9ca8', { bevel: 0.03, shade: 0.3 });
      // Seven ribs from z = -0.96 to 0.96 cover the shell's length of 2.05. Scaling by 1.02 across
      // and up lifts them just outside the shell, while 1 along z keeps their thickness. Ribs 0, 3
      // and 6, the two ends and the middle, are blue.
      for (let i = 0; i < 7; i++)
        m.at(0, 0, -0.96 + i * 0.32, { scale: [1.02, 1.02, 1] }, () =>
          m.plate(vault(1.1, 1.25), 0.07, i % 3 === 0 ? SKY : '#a5b1bc', { bevel: 0.015 }),
        );
      m.at(0, 0, 1.02, () => {
        m.plate(vault(0.98, 1.1), 0.04, '#2f3240', { bevel: 0 });
        // Folded door panels stand on both sides and get lower outwards, 0.92, 0.75 and 0.5, to
        // stay under the curve of the shell. The inner ones begin 0.445 from the middle, which
        // leaves an opening 0.89 wide.
        for (const side of [-1, 1])
          for (let i = 0; i < 3; i++)
            m.box(side * (0.52 + i * 0.16), 0, 0.04, 0.15, [0.92, 0.75, 0.5][i], 0.05, tone(SKY, 0.9 + i * 0.1), {
              bevel: 0.01,
            });
      });
      m.box(0, 1.2, 1.03, 0.7, 0.16, 0.08, P.white, { bevel: 0.02 });
    });
    m.drum(0.75, y - 0.005, 0.85, 0.72, 0.03, '#6f6c72', { sides: 28, bevel: 0 });
    m.ring(0.75, y + 0.03, 0.85, 0.6, 0.025, '#ffd04a');
    // The drop of 0.28 is measured before scaling and equals 0.56 in the gunship's own units, so a
    // new scale needs a new drop to keep it standing at the same height.
    m.at(0.75, y - 0.28, 0.85, { turn: 25, scale: 0.5 }, () => gunship(m, { mark: P.coral }));
    /* The control booth. */
    m.box(1.2, y, -0.9, 0.55, 0.95, 0.55, P.cream, { bevel: 0.04 });
    // The storeys overlap or meet: this slab ends at y + 1.03, the glass runs from 1.02 to 1.32,
    // and the roof begins at 1.32.
    m.box(1.2, y + 0.95, -0.9, 0.72, 0.08, 0.72, SKY);
    m.box(1.2, y + 1.02, -0.9, 0.6, 0.3, 0.6, P.coolWindow);
    m.hip(1.2, y + 1.32, -0.9, 0.8, 0.2, 0.8, SKY, { flat: 0.4 });
    m.drum(1.2, y + 1.5, -0.9, 0.02, 0.45, P.steel, { sides: 6 });
    barrel(m, -1.25, y, 0.95, P.coral);
    barrel(m, -1.0, y, 1.05, P.coral);
    crate(m, -1.2, y, 1.35, 0.28);
    person(m, -0.15, y, 1.15, SKY, 60, { hat: 'cap' });
    person(m, 1.42, y, 0.1, P.orange, 30, { hat: 'cap', holds: 'board' });
  },

  function elite(m) {
    const y = pad(m, 2, SKY, 34);
    m.at(-0.35, y, -0.4, () => {
      m.box(0, 0, 0, 2.3, 0.35, 2.1, P.ivory, { bevel: 0.05 });
      // The arch springs from 0.34, just inside the base that ends at 0.35, so the two join
      // without a seam.
      m.plate(vault(1.12, 1, 0.34), 2.1, P.ivory, { bevel: 0.04, shade: 0.25 });
      // The scale puts the bands slightly outside the shell; without it their surfaces would
      // coincide with the shell's.
      for (const z of [-0.95, -0.32, 0.32, 0.95])
        m.at(0, 0, z, { scale: [1.03, 1.02, 1] }, () => m.plate(vault(1.12, 1, 0.34), 0.1, P.gold, { bevel: 0.02 }));
      for (const z of [-0.63, 0, 0.63])
        m.at(0.62, 1.02, z, { roll: -38 }, () => m.box(0, 0, 0, 0.42, 0.07, 0.42, P.coolWindow, { bevel: 0.02 }));
      m.at(0, 0, 1.05, () => {
        // The arch ends at [-0.95, 0.34], so the two added points go down to the ground on that
        // side, across it, and the outline closes up the other side. In another order the edges
        // would cross.
        m.plate([...vault(0.95, 0.82, 0.34), [-0.95, 0], [0.95, 0]], 0.06, '#23263a', { bevel: 0 });
        m.box(0, 0.02, 0.04, 1.5, 0.03, 0.04, P.wonder, { bevel: 0 });
      });
    });
    m.drum(0.72, y - 0.005, 0.85, 0.74, 0.03, P.navy, { sides: 28, bevel: 0 });
    m.ring(0.72, y + 0.03, 0.85, 0.66, 0.025, P.wonder);
    // The jet is lowered by 0.32 in the pad's units, about 0.67 in its own at a scale of 0.48;
    // change the two together.
    m.at(0.72, y - 0.32, 0.85, { turn: 10, scale: 0.48 }, () => jet(m));
    tower(m, 1.2, y, -1, 0.25, 1.5, P.ivory, SKY, { pitch: 0.3, windows: false });
    // The glass starts at y + 1.15, where the gold ring below it ends at y + 1.16, and widens
    // upwards round the tower.
    m.drum(1.2, y + 1.15, -1, 0.36, 0.3, P.coolWindow, { top: 0.4, sides: 10 });
    m.drum(1.2, y + 1.08, -1, 0.34, 0.08, P.gold, { sides: 10 });
    person(m, -0.2, y, 1.3, SKY, 60, { hat: 'helmet' });
    person(m, 1.42, y, 0, P.navy, 30, { hat: 'helmet', holds: 'board' });
    person(m, -0.95, y, 1.4, P.orange, 50, { hat: 'cap' });
  },

  function ascended(m) {
    const y = pad(m, 3, SKY, 34);
    m.drum(0, y, 0, 1.15, 0.28, P.pearl, { top: 1.05, sides: 16, bevel: 0.05 });
    m.drum(0, y + 0.27, 0, 0.9, 0.03, P.navy, { sides: 28 });
    m.ring(0, y + 0.3, 0, 0.75, 0.03, P.wonder);
    m.ring(0, y + 0.3, 0, 1.02, 0.045, P.gold);
    /* A gate to the sky, the jet already on its way. */
    m.at(0, y + 1.45, 0, { turn: 45, pitch: -6 }, () => {
      // The gold ring lies 0.11 further forward than the thicker pearl one, so it shows along its
      // front.
      m.ring(0, 0, -0.35, 1.08, 0.13, P.pearl, { upright: true, sides: 44 });
      m.ring(0, 0, -0.24, 1.08, 0.05, P.gold, { upright: true, sides: 44 });
      // The pitch stands the thin drum upright to fill the gate. Its radius of 0.98 is larger than
      // 1.08 - 0.13 = 0.95, so its edge is hidden within the pearl ring.
      m.at(0, 0, -0.35, { pitch: 90 }, () =>
        m.drum(
          0,
          0,
          0,
          0.98,
          0.02,
          { colour: '#7fe6f0', glass: true, opacity: 0.35, glow: 0.25, night: 1.2 },
          { sides: 36, bevel: 0 },
        ),
      );
      // Rolling about the gate's axis sets eight crystals at a radius of 1.12, spaced by 45
      // degrees.
      for (let i = 0; i < 8; i++) m.at(0, 0, -0.3, { roll: i * 45 }, () => m.crystal(0, 1.12, 0, 0.08, 0.3, P.wonder));
    });
    // The jet is outside the gate's frame. Equal x and z of 0.22 together with the same turn of 45
    // keep it on the gate's axis, about 0.31 forward of the centre.
    m.at(0.22, y + 0.75, 0.22, { turn: 45, pitch: 0, scale: 0.56 }, () => jet(m, { mark: SKY }));
    // The gate faces along 45 degrees, so -45 and 135 are its two sides, and the supports lean
    // inwards there from 1.2 to 1.05.
    for (const turn of [-45, 135])
      m.at(0, y, 0, { turn }, () => m.beam([0, 0.1, 1.2], [0, 0.95, 1.05], 0.12, P.gold, { end: 0.07 }));
    person(m, 0.5, y, 1.38, SKY, 30, { hat: P.gold });
    person(m, 1.38, y, 0.5, SKY, 70, { hat: P.gold, holds: 'board' });
    bush(m, -1.32, y, 1.32, 0.13);
  },
];
