/** Where troops are made: infantry school, armour plant, airfield, tactical centre; each solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, bars, crate, dummy, flag, lamp, sandbags, target } from '../things.js';
import { person } from '../people.js';
import { jet, soldier, tank, gunship } from '../vehicles.js';

/**
 * BLUE runs through the three infantry school tiers and MINT through the three airfield tiers, so
 * a change here recolours a whole family; STEEL_BLUE is just the wall colour of the elite armour
 * plant.
 */
const BLUE = '#4f86b8';
const STEEL_BLUE = '#5c6a7c';
const MINT = '#58b89c';

/** A row of obstacles: a wall to climb, a beam, tyres. */
function obstacles(m, x, y, z) {
  m.box(x, y, z - 0.55, 0.62, 0.5, 0.1, P.wood, { bevel: 0.02 });
  // The climbing wall is 0.1 deep around z - 0.55, so its front is at z - 0.5. The ropes start
  // 0.02 clear of that, level with the wall's top, and slant outwards; nearer in they would sink
  // into the wood.
  for (const dx of [-0.15, 0.1]) m.beam([x + dx, y + 0.5, z - 0.48], [x + dx, y + 0.08, z - 0.4], 0.014, P.rope);
  m.beam([x - 0.3, y + 0.2, z], [x + 0.3, y + 0.2, z], 0.05, P.plank);
  // The posts are 0.2 high, which is where the beam lies, and their outer edges (0.27 + 0.03) end
  // flush with the beam's ends at 0.3.
  for (const side of [-1, 1]) m.box(x + side * 0.27, y, z, 0.06, 0.2, 0.16, P.darkWood, { bevel: 0.01 });
  // The parity of i picks the side and i > 1 picks the second row, so the tyres lie at x -0.15 and
  // 0.15, first at z + 0.42 and then at z + 0.72.
  for (let i = 0; i < 4; i++)
    m.ring(x + (i % 2 ? 0.15 : -0.15), y + 0.05, z + 0.42 + (i > 1 ? 0.3 : 0), 0.12, 0.045, '#33363f', { sides: 16 });
}

/**
 * The order in this list is the tier order. The first entry passes 1 to pad, so an index here is
 * one lower than the tier number, unlike in the foundry's list, which starts with a tier 0.
 */
export const infantrySchool = [
  function solid(m) {
    // pad comes first because it returns the height that everything else on the plot is measured
    // from.
    const y = pad(m, 1, BLUE, 41);
    const hall = walls(m, -0.55, y, -0.45, 1.5, 1.15, 1.9, P.cream, { plinth: P.stone, corners: P.stone });
    // Roofs and upper parts start a little below the top of what carries them, here 0.02, so that
    // no gap or flicker shows at the seam. The gable is also larger than the 1.5 by 1.9 hall,
    // which gives it eaves.
    m.gable(-0.55, hall.top - 0.02, -0.45, 1.85, 0.7, 2.2, BLUE, { shade: 0.3 });
    hall.left
      .timber(P.darkWood, 2)
      .door(0, { w: 0.42, h: 0.62, paint: BLUE })
      .window(-0.48, 0.78, { h: 0.24, w: 0.22 })
      .window(0.48, 0.78, { h: 0.24, w: 0.22 });
    // The lower row ends at 0.22 + 0.3 = 0.52 and the upper one runs from 0.74 to 1.02, so both
    // fit under the 1.15 wall top.
    hall.right.windows(3, 0.22, { h: 0.3 }).windows(3, 0.74, { h: 0.28 });
    // The callback draws in the wall face's own coordinates. At 1.32 the badge is above the 1.15
    // wall, so it sits against the gable; changing the hall's height means moving it too.
    hall.left.put(0, 1.32, () => {
      m.plate(
        [
          [-0.18, 0.16],
          [0, 0.22],
          [0.18, 0.16],
          [0.16, -0.08],
          [0, -0.2],
          [-0.16, -0.08],
        ],
        0.07,
        BLUE,
      );
      // A plate's thickness is centred on its position, so the shield's front is at 0.035 and the
      // back of a chevron at 0.05 - 0.015, the same place. With a smaller offset the chevrons
      // would vanish into the shield.
      for (const up of [0, 0.07])
        m.at(0, up, 0.05, () =>
          m.plate(
            [
              [-0.1, -0.04],
              [0, 0.04],
              [0.1, -0.04],
              [0.1, -0.08],
              [0, 0],
              [-0.1, -0.08],
            ],
            0.03,
            P.gold,
            { bevel: 0 },
          ),
        );
    });
    obstacles(m, 1.12, y, -0.1);
    target(m, 1.3, y, -1.2, 55, BLUE);
    dummy(m, 0.65, y, -1.2);
    // The skin is chosen from the position: x of -0.9, -0.45 and 0 gives 2, 1 and 0. Math.abs is
    // needed because a negative index would read undefined from the palette.
    for (const [x, z, turn] of [
      [-0.9, 1.1, 45],
      [-0.45, 1.1, 45],
      [0, 1.1, 45],
    ])
      soldier(m, x, y, z, 0, turn, { scale: 0.42, skin: P.skin[Math.abs(Math.round(x * 2)) % 4] });
    person(m, 0.45, y, 1.35, P.navy, -120, { hat: 'cap', holds: 'board' });
    flag(m, -1.45, y, 1.4, 1.25, BLUE);
    lamp(m, 1.45, y, 1.4);
  },

  function elite(m) {
    const y = pad(m, 2, BLUE, 41);
    const hall = walls(m, -0.5, y, -0.35, 1.7, 1.1, 2.1, P.ivory, { bevel: 0.08 });
    // This plinth and the gold band after it are solid boxes slightly wider than the hall, so one
    // box makes a stripe on all its sides. Both must stay larger than 1.7 by 2.1 to be seen.
    m.box(-0.5, y, -0.35, 1.78, 0.18, 2.18, P.navy, { bevel: 0.03 });
    m.box(-0.5, hall.top - 0.02, -0.35, 1.84, 0.1, 2.24, P.gold, { bevel: 0.03 });
    m.hip(-0.5, hall.top + 0.07, -0.35, 1.75, 0.6, 2.15, BLUE, { flat: 0.4 });
    // The turrets stand 0.6 either side of the hall's centre at z -0.35. The roof ends 0.67 above
    // the hall and they start at 0.6, so their feet are sunk into it.
    for (const z of [-0.95, 0.25]) {
      m.drum(-0.5, hall.top + 0.6, z, 0.2, 0.3, P.ivory, { sides: 8 });
      goldenDome(m, -0.5, hall.top + 0.9, z, 0.21, 0.24, BLUE, { ribs: 0 });
    }
    hall.left
      .door(0, { w: 0.6, h: 0.7, paint: BLUE, frame: P.gold })
      .window(-0.58, 0.3, { w: 0.28, h: 0.44, frame: P.navy })
      .window(0.58, 0.3, { w: 0.28, h: 0.44, frame: P.navy });
    hall.right.windows(4, 0.3, { h: 0.44, frame: P.navy });
    // Set further back than in the solid tier: the last tyres are now centred at z 0.32, which
    // leaves the ground from 0.75 on to the squad.
    obstacles(m, 1.12, y, -0.4);
    // Two rows of three: the remainder gives the column and the division the row, so i = 4 stands
    // at x 0.89 and z 1.15. The skins run 0, 1, 2, 3, 0, 1.
    for (let i = 0; i < 6; i++)
      soldier(m, 0.55 + (i % 3) * 0.34, y, 0.75 + Math.floor(i / 3) * 0.4, 1, 30, { scale: 0.4, skin: P.skin[i % 4] });
    person(m, 0.2, y, 1.35, P.navy, 80, { hat: 'cap' });
    target(m, 1.38, y, -1.25, 55, BLUE);
    flag(m, -1.25, y, 1.2, 1.25, P.coral);
  },

  function ascended(m) {
    const y = pad(m, 3, BLUE, 41);
    m.drum(0, y, 0, 1.2, 0.3, P.pearl, { top: 1.1, sides: 6, bevel: 0.05 });
    m.drum(0, y + 0.29, 0, 0.95, 0.85, P.pearl, { top: 0.8, sides: 6 });
    // The storey narrows from 0.95 to 0.8 over a height of 0.85, a lean of about ten degrees, and
    // the pitch tips the panes back with it. If the taper changes, the pitch and the 0.76 distance
    // must follow.
    m.around(0, y + 0.42, 0, 6, () =>
      m.at(0, 0, 0.76, { pitch: -9 }, () => m.box(0, 0, 0, 0.42, 0.5, 0.1, P.window, { bevel: 0.04 })),
    );
    m.drum(0, y + 1.12, 0, 0.84, 0.1, P.gold, { top: 0.9, sides: 6 });
    // The profile is a list of radius and height pairs from the eaves upwards. Its last point has
    // radius 0, which closes the top; without it the roof would be an open tube.
    m.lathe(
      0,
      y + 1.2,
      0,
      [
        [0.82, 0],
        [0.55, 0.3],
        [0.2, 0.42],
        [0, 0.42],
      ],
      BLUE,
      { sides: 6 },
    );
    /* A great helmet watches over the drill. */
    m.at(0, y + 2.05, 0, { turn: 12 }, () => {
      // The helmet is drawn around its own origin at y + 2.05. Its lowest part starts at -0.2, so
      // it hovers at y + 1.85, clear of the roof that ends at y + 1.62.
      m.dome(0, 0, 0, 0.46, 0.5, P.silver, { sides: 24 });
      m.drum(0, -0.2, -0.04, 0.46, 0.22, P.silver, { sides: 24 });
      m.ring(0, 0.02, 0, 0.47, 0.04, P.gold);
      m.box(0, -0.16, 0.3, 0.5, 0.14, 0.22, P.wonder, { bevel: 0.05 });
      // The crest is half an ellipse. Dividing by 13 for 14 points makes the last one land exactly
      // on the far end: i = 0 gives 0.62 and i = 13 gives -0.62, both at height 0. The quarter
      // turn sets the flat plate front to back, and it rises to 0.78, well over the dome's 0.5.
      m.at(0, 0.18, -0.05, { turn: 90 }, () =>
        m.plate(
          Array.from({ length: 14 }, (_, i) => [
            Math.cos((i / 13) * Math.PI) * 0.62,
            Math.sin((i / 13) * Math.PI) * 0.6,
          ]),
          0.12,
          P.coral,
          { bevel: 0.03 },
        ),
      );
    });
    orbit(m, 0, y + 2, 0, 0.85, 0.04, 12, 12);
    // Two ranks meet at the front corner, one along x at 0.15, 0.47 and 0.79, the other back along
    // z from 0.55. The second counts its skins down from 3, so opposite numbers do not start
    // alike.
    for (let i = 0; i < 3; i++) {
      soldier(m, 0.15 + i * 0.32, y, 1.33, 1, 15, { scale: 0.4, skin: P.skin[i] });
      soldier(m, 1.35, y, 0.55 - i * 0.32, 1, 75, { scale: 0.4, skin: P.skin[3 - i] });
    }
  },
];

/**
 * Drawn around the origin, so it has to be called inside a wall's put. The frame is 0.07 wider
 * than the opening on both sides, which callers must allow for when they set doors next to each
 * other.
 */
const rollDoor = (m, w, h, frame, inside = '#2f3240') => {
  m.box(0, 0, 0, w + 0.14, h + 0.1, 0.1, frame, { bevel: 0.02 });
  m.box(0, 0, 0.05, w, h, 0.02, inside, { bevel: 0 });
  // Three slats hang from the top and the rest stays dark, so the door looks rolled up. For h =
  // 0.86 they start at 0.76, 0.67 and 0.58; the 0.09 step less the 0.08 height leaves a thin line
  // between them.
  for (let i = 0; i < 3; i++)
    m.box(0, h - 0.1 - i * 0.09, 0.06, w, 0.08, 0.04, tone(P.silver, 0.95 + (i % 2) * 0.1), { bevel: 0.012 });
};

export const armourPlant = [
  function solid(m) {
    const y = pad(m, 1, P.orange, 42);
    const hall = walls(m, -0.35, y, -0.45, 2.2, 1.25, 1.75, '#8d7a70', { plinth: P.darkStone, corners: P.darkStone });
    m.box(-0.35, hall.top - 0.03, -0.45, 2.32, 0.1, 1.87, P.stone);
    // A sawtooth roof: the same profile three times, 0.75 apart and 0.74 wide, so the teeth stand
    // side by side without overlapping. A wider profile needs a wider step.
    for (const x of [-0.95, -0.2, 0.55])
      m.at(x, hall.top + 0.05, -0.45, () =>
        m.plate(
          [
            [-0.37, 0],
            [0.37, 0],
            [0.37, 0.12],
            [-0.2, 0.5],
            [-0.37, 0.5],
          ],
          1.72,
          P.orange,
          { bevel: 0.03 },
        ),
      );
    // The frame of the door is 1.12 wide and reaches from -0.11 to 1.01, so the window, whose
    // right edge is at -0.36, stays clear of it. put hands the face back, which lets the window be
    // chained on.
    hall.left.put(0.45, 0, () => rollDoor(m, 0.98, 0.86, P.orange)).window(-0.62, 0.4, { w: 0.52, h: 0.36 });
    hall.right.bricks(12, '#8d7a70', 3).windows(3, 0.48, { w: 0.36, h: 0.36 });
    // Vehicles are drawn at full size around their own origin; position and scale are set here,
    // and the position itself is not scaled.
    m.at(0.38, y, 0.95, { turn: 8, scale: 0.5 }, () => tank(m, 0));
    m.at(-0.95, y, 0.95, { turn: 90 }, () => {
      m.box(0, 0, 0, 0.7, 0.24, 0.4, P.steel);
      for (const x of [-0.2, 0.2])
        m.at(x, 0.24, 0, { pitch: 0 }, () => m.drum(0, 0, 0, 0.16, 0.09, P.iron, { sides: 14 }));
    });
    bars(m, 1.3, y, -0.05, P.steel, 3, 90);
    barrel(m, 1.38, y, 0.62, P.coral);
    person(m, -0.35, y, 1.3, P.orange, 70, { hat: 'helmet', holds: 'tool' });
    person(m, 1.2, y, 1.25, P.orange, -100, { hat: 'helmet' });
    m.drum(-1.15, hall.top, -1, 0.13, 0.9, P.iron, { sides: 10 });
    lamp(m, -1.42, y, 1.42);
  },

  function elite(m) {
    const y = pad(m, 2, P.orange, 42);
    const hall = walls(m, -0.35, y, -0.45, 2.25, 1.2, 1.8, STEEL_BLUE, { bevel: 0.08 });
    // Each rib is one box pushed through the whole hall. It is 0.12 deeper and 0.16 higher than
    // the walls, so it shows at the front and back at once.
    for (const x of [-1.1, -0.35, 0.4]) m.box(x, y, -0.45, 0.14, 1.36, 1.92, P.gold, { bevel: 0.03 });
    // After the quarter turn the profile lies across the hall's depth and the 2.35 thickness runs
    // along its length, 0.05 past either end.
    m.at(-0.35, hall.top - 0.02, -0.45, { turn: 90 }, () =>
      m.plate(
        [
          [-0.98, 0],
          [0.98, 0],
          [0.7, 0.42],
          [-0.7, 0.42],
        ],
        2.35,
        P.orange,
        { bevel: 0.05 },
      ),
    );
    // The roof's flat top is 0.4 above the hall, so the skylight starting at 0.38 is sunk by 0.02
    // and stands 0.1 proud.
    m.box(-0.35, hall.top + 0.38, -0.45, 1.7, 0.12, 0.7, P.coolWindow, { bevel: 0.03 });
    // Three frames of 0.72 fill a wall 2.25 wide, from -1.11 to 1.12 with gaps of 0.05 and 0.02.
    // There is no room for wider doors.
    hall.left
      .put(0.02, 0, () => rollDoor(m, 0.58, 0.9, P.gold))
      .put(-0.75, 0, () => rollDoor(m, 0.58, 0.9, P.gold))
      .put(0.76, 0, () => rollDoor(m, 0.58, 0.9, P.gold));
    hall.right.windows(2, 0.5, { w: 0.5, h: 0.36, frame: P.dark });
    m.at(0.7, y, 0.98, { turn: 10, scale: 0.5 }, () => tank(m, 1));
    m.at(-0.62, y, 1.02, { turn: 10, scale: 0.5 }, () => tank(m, 1));
    m.beam([1.4, y, -0.2], [1.4, y + 1.45, -0.2], 0.06, P.gold);
    m.beam([1.4, y + 1.4, -0.2], [0.75, y + 1.6, 0.55], 0.045, P.gold);
    // The cable hangs just short of the arm's tip and ends inside the ball, whose top is at y +
    // 0.98, so the load looks attached. Moving the arm means moving both.
    m.beam([0.8, y + 1.55, 0.5], [0.8, y + 0.95, 0.5], 0.012, P.dark);
    m.ball(0.8, y + 0.92, 0.5, 0.06, P.coral);
    person(m, 0.05, y, 1.35, P.orange, 90, { hat: 'helmet', holds: 'board' });
    person(m, 1.4, y, 1.35, P.orange, -110, { hat: 'helmet', holds: 'tool' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.orange, 42);
    m.drum(0, y, 0, 1.2, 0.35, '#4a4560', { top: 1.1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.36, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.34, 0, 0.85, 0.03, P.molten, { sides: 24, shade: 0 });
    /* Two ring gates weld a machine out of light. */
    m.at(0, y + 0.95, 0, { turn: 45, scale: 0.62 }, () => tank(m, 1));
    // The gates share the tank's 45 degree turn and must keep it to stay in line with it. Their
    // centre at 1.35 less the radius 0.98 is 0.37, so they stand just on the base, which ends at
    // 0.35.
    m.at(0, y + 1.35, 0, { turn: 45 }, () => {
      for (const z of [-0.5, 0.45]) {
        m.ring(0, 0, z, 0.98, 0.09, z < 0 ? P.pearl : P.gold, { upright: true, sides: 40 });
        // Rolling about the gate's centre spreads six spikes at 30, 90 and so on to 330 degrees.
        // They point outwards and end at 0.72 + 0.2 = 0.92, just inside the gate's 0.98.
        for (let i = 0; i < 6; i++)
          m.at(0, 0, z, { roll: i * 60 + 30 }, () => m.cone(0, 0.72, 0, 0.045, 0.2, P.wonder, { sides: 6 }));
      }
    });
    // The callback draws one brazier 1.32 out from the centre and it is repeated a quarter turn
    // apart. Starting at 45 degrees puts them in the corners, where there is more room than at the
    // sides.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.drum(0, 0, 1.32, 0.2, 0.5, P.pearl, { top: 0.14, sides: 8 });
        m.drum(0, 0.5, 1.32, 0.16, 0.07, P.gold, { sides: 8 });
        m.cone(0, 0.56, 1.32, 0.1, 0.26, P.fire, { sides: 6 });
      },
      45,
    );
    // The base has eight sides and so a step of 45 degrees; 22 is about half of that.
    m.around(0, y, 0, 8, () => m.box(0, 0.08, 1.12, 0.3, 0.18, 0.08, P.window, { bevel: 0.02 }), 22);
    person(m, 0.45, y, 1.4, P.orange, 20, { hat: P.gold, holds: 'tool' });
    person(m, 1.4, y, 0.45, P.orange, 70, { hat: P.gold });
  },
];

/** A runway stripe along z with lights. */
const runway = (m, x, y, z, w, d, paint = '#6f6c72') => {
  // The slab's top is at y + 0.02. The dashes start at y + 0.018 and so rise slightly out of it,
  // since two surfaces at the same height would flicker.
  m.box(x, y - 0.03, z, w, 0.05, d, paint, { bevel: 0.01 });
  // The number of dashes follows the length: 3.1 / 0.4 rounds down to 7, with centres from -1.33
  // to 1.07 along a runway centred on 0.
  for (let i = 0; i < Math.floor(d / 0.4); i++)
    m.box(x, y + 0.018, z - d / 2 + 0.22 + i * 0.4, 0.05, 0.01, 0.2, P.white, { bevel: 0 });
  // Here the end is included, so a length of 3.1 gives i from 0 to 5, six pairs in alternating
  // colours. At 0.47 of the width the lamps stay just inside the edge at 0.5.
  for (let i = 0; i <= Math.floor(d / 0.55); i++)
    for (const side of [-1, 1])
      m.ball(x + side * w * 0.47, y + 0.035, z - d / 2 + 0.12 + i * 0.55, 0.035, i % 2 ? P.lamp : P.wonder, {
        sides: 9,
      });
};

export const airfield = [
  function solid(m) {
    const y = pad(m, 1, MINT, 43);
    runway(m, 0.95, y, 0, 0.95, 3.1);
    const hall = walls(m, -0.75, y, -0.75, 1.3, 0.75, 1.3, P.cream, { plinth: P.stone });
    m.gable(-0.75, hall.top - 0.02, -0.75, 1.5, 0.45, 1.5, MINT, { alongX: true });
    hall.left.windows(2, 0.26, { h: 0.3 });
    hall.right.door(0, { paint: MINT }).window(-0.4, 0.3, { w: 0.2, h: 0.26 }).window(0.4, 0.3, { w: 0.2, h: 0.26 });
    /* The control tower. */
    m.drum(-0.85, y, 0.65, 0.3, 1.55, P.cream, { top: 0.24, sides: 10 });
    // Deck, glass and roof all start slightly below the end of the part under them: the shaft ends
    // at 1.55 and the deck starts at 1.5, the glass ends at 1.94 and the cone starts at 1.93. A
    // new shaft height has to be carried through all of them and the aerial.
    m.drum(-0.85, y + 1.5, 0.65, 0.42, 0.1, MINT, { sides: 10 });
    m.drum(-0.85, y + 1.6, 0.65, 0.36, 0.34, P.coolWindow, { top: 0.42, sides: 10 });
    m.cone(-0.85, y + 1.93, 0.65, 0.5, 0.26, MINT, { sides: 10 });
    m.beam([-0.85, y + 2.15, 0.65], [-0.85, y + 2.6, 0.65], 0.018, P.steel);
    m.ball(-0.85, y + 2.62, 0.65, 0.04, P.coral, { glow: 0.6, night: 2 });
    // The 0.25 is in the building's units and is not shrunk by the scale, so the two have to be
    // adjusted together.
    m.at(0.95, y - 0.25, -0.5, { turn: 0, scale: 0.48 }, () => gunship(m, { mark: MINT }));
    m.at(0.95, y - 0.28, 0.95, { turn: 0, scale: 0.42 }, () => jet(m, { body: '#8fa0a8', mark: P.coral }));
    /* A windsock and a fuel truck's worth of barrels. */
    m.beam([0.15, y, 1.42], [0.15, y + 0.95, 1.42], 0.02, P.white);
    m.beam([0.15, y + 0.9, 1.42], [0.55, y + 0.84, 1.1], 0.085, P.coral, { end: 0.045, sides: 10 });
    barrel(m, -1.3, y, 1.3, P.coral);
    barrel(m, -1.08, y, 1.42, MINT);
    person(m, 0.1, y, 0.25, P.orange, 90, { hat: 'helmet' });
    person(m, -0.3, y, 1.3, MINT, 60, { hat: 'cap', holds: 'board' });
  },

  function elite(m) {
    const y = pad(m, 2, MINT, 43);
    runway(m, 0.9, y, 0, 1.05, 2.8, P.navy);
    const hall = walls(m, -0.75, y, -0.65, 1.35, 0.85, 1.5, P.ivory, { bevel: 0.08 });
    m.box(-0.75, hall.top - 0.02, -0.65, 1.48, 0.09, 1.62, P.gold, { bevel: 0.03 });
    // Without a turn the profile faces the front and the 1.5 thickness runs back along z. Its foot
    // at 0.05 is hidden in the gold slab, which ends 0.07 above the hall.
    m.at(-0.75, hall.top + 0.05, -0.65, () =>
      m.plate(
        [
          [-0.7, 0],
          [0.7, 0],
          [0.55, 0.3],
          [-0.2, 0.42],
          [-0.7, 0.25],
        ],
        1.5,
        MINT,
        { bevel: 0.05 },
      ),
    );
    hall.right.windows(3, 0.2, { w: 0.36, h: 0.46, frame: P.gold, pane: P.coolWindow });
    m.drum(-0.8, y, 0.75, 0.34, 1.75, P.ivory, { top: 0.22, sides: 12 });
    m.drum(-0.8, y + 1.72, 0.75, 0.4, 0.1, P.gold, { top: 0.5, sides: 12 });
    m.drum(-0.8, y + 1.82, 0.75, 0.44, 0.34, P.coolWindow, { top: 0.5, sides: 12 });
    goldenDome(m, -0.8, y + 2.15, 0.75, 0.5, 0.26, MINT, { ribs: 0 });
    m.at(0.9, y - 0.2, -0.62, { turn: 0, scale: 0.44 }, () => jet(m, { mark: MINT }));
    m.at(0.9, y - 0.2, 0.78, { turn: 0, scale: 0.44 }, () => jet(m, { mark: P.coral }));
    person(m, 0.15, y, 0.35, P.orange, 90, { hat: 'helmet' });
    person(m, -0.05, y, 1.35, MINT, 60, { hat: 'helmet', holds: 'board' });
    crate(m, 0.1, y, -0.5, 0.28);
  },

  function ascended(m) {
    const y = pad(m, 3, MINT, 43);
    m.drum(0, y, 0, 1.1, 0.3, P.pearl, { top: 1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 0.98, 0.05, P.gold);
    // Radius and height pairs again: a wide foot, a waist of 0.2 and a flare to 0.36 that carries
    // the glass room. The top ends at y + 1.73, and the gold ring from 1.68 to 1.74 covers that
    // joint.
    m.lathe(
      0,
      y + 0.28,
      0,
      [
        [0.7, 0],
        [0.3, 0.4],
        [0.2, 1.2],
        [0.36, 1.45],
        [0, 1.45],
      ],
      P.pearl,
      { sides: 12 },
    );
    // The struts lean in from 0.75 to 0.26, which is about the tower's radius at that height, so
    // they end on its surface. They stand at 45 degrees, between the first two decks.
    m.around(0, y + 0.28, 0, 4, () => m.beam([0, 0.1, 0.75], [0, 1.3, 0.26], 0.035, P.gold), 45);
    /* Landing decks like leaves round the tower. */
    for (const [turn, up, out] of [
      [0, 0.75, 0.98],
      [90, 0.75, 0.98],
      [225, 1.3, 0.8],
    ])
      m.at(0, y + up, 0, { turn }, () => {
        // The arm stops 0.3 short of the deck's centre, and since the deck's radius is 0.48 it
        // always reaches 0.18 under it, whatever the value of out.
        m.beam([0, 0, 0.2], [0, 0, out - 0.3], 0.05, P.gold);
        m.drum(0, -0.03, out, 0.48, 0.08, P.pearl, { sides: 24 });
        m.ring(0, 0.055, out, 0.42, 0.025, MINT);
        m.ring(0, 0.05, out, 0.47, 0.02, P.wonder);
        // Subtracting turn cancels the rotation inherited from the deck, so the jets' headings are
        // chosen freely: 40 degrees for the first and third deck, 70 for the second.
        m.at(0, -0.28, out, { turn: 10 - turn + (turn === 90 ? 60 : 30), scale: 0.34 }, () => jet(m, { mark: MINT }));
      });
    m.drum(0, y + 1.72, 0, 0.44, 0.32, P.coolWindow, { top: 0.52, sides: 14 });
    m.drum(0, y + 1.68, 0, 0.5, 0.06, P.gold, { sides: 14 });
    goldenDome(m, 0, y + 2.03, 0, 0.52, 0.32, MINT);
    orbit(m, 0, y + 2.45, 0, 0.6, 0.03, 10, 12);
    person(m, 0.6, y, 1.32, MINT, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.35, y, 0.55, MINT, 70, { hat: P.gold });
  },
];

const SAND = '#c9a878';

/** A map table with small markers on it. */
const mapTable = (m, x, y, z, turn = 0) =>
  m.at(x, y, z, { turn }, () => {
    // The layers are 0.005 to 0.01 apart on purpose: the top ends at 0.31, the sheet runs from
    // 0.305 to 0.32, the patch from 0.31 to 0.325, and the markers start at 0.32. Equal heights
    // would flicker.
    m.box(0, 0.26, 0, 0.8, 0.05, 0.55, P.wood, { bevel: 0.015 });
    for (const sx of [-1, 1]) m.box(sx * 0.32, 0, 0, 0.06, 0.27, 0.44, P.darkWood, { bevel: 0.01 });
    m.box(0, 0.305, 0, 0.7, 0.015, 0.46, '#a8c488', { bevel: 0 });
    m.box(0.12, 0.31, 0.05, 0.3, 0.015, 0.14, '#6fb0c4', { bevel: 0 });
    for (const [u, v, paint] of [
      [-0.22, -0.1, P.coral],
      [-0.05, 0.12, P.coral],
      [0.2, -0.12, P.teal],
      [0.05, -0.05, P.teal],
    ])
      m.cone(u, 0.32, v, 0.035, 0.1, paint, { sides: 6 });
  });

export const tacticalCentre = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 44);
    const bunker = walls(m, -0.2, y, -0.25, 2, 0.85, 1.9, SAND, { plinth: P.darkStone, bevel: 0.1 });
    m.box(-0.2, bunker.top - 0.03, -0.25, 2.16, 0.16, 2.06, tone(SAND, 0.85), { bevel: 0.06 });
    bunker.left.window(0, 0.4, { w: 1.5, h: 0.16, plain: true, sill: false });
    bunker.right
      .door(-0.45, { h: 0.6, paint: P.iron })
      .window(0.35, 0.4, { w: 0.7, h: 0.16, plain: true, sill: false });
    // The cabin stands on the roof slab, which ends 0.13 above the bunker, and the roof and the
    // mast's foot are measured from cabin.top in turn.
    const cabin = walls(m, -0.45, bunker.top + 0.12, -0.45, 1.1, 0.62, 1.1, P.cream, { corners: P.stone });
    cabin.left.windows(2, 0.18, { w: 0.34, h: 0.3, pane: P.coolWindow });
    cabin.right.windows(2, 0.18, { w: 0.34, h: 0.3, pane: P.coolWindow });
    m.hip(-0.45, cabin.top, -0.45, 1.35, 0.34, 1.35, P.coral, { flat: 0.35 });
    /* The mast whose signal goes round every few seconds. */
    m.beam([-0.45, cabin.top + 0.3, -0.02], [-0.45, y + 3.15, -0.02], 0.035, P.steel);
    // The arms shorten towards the top. Adding w on one axis and taking it off the other lays them
    // diagonally, so an arm with w = 0.3 is about 0.85 long.
    for (const [up, w] of [
      [2.5, 0.3],
      [2.75, 0.22],
      [3, 0.14],
    ])
      m.beam([-0.45 - w, y + up, -0.02 + w], [-0.45 + w, y + up, -0.02 - w], 0.014, P.steel);
    // The mast's head is measured from y, not from the cabin, and is at the same x and height in
    // the elite tier.
    m.ball(-0.45, y + 3.2, -0.02, 0.06, P.coral, { glow: 0.6, night: 2 });
    mapTable(m, 1.2, y, 0.4, 90);
    person(m, 0.92, y, 1.02, P.navy, 150, { hat: 'cap' });
    person(m, 1.48, y, -0.15, P.coral, -20, { hat: 'cap' });
    sandbags(m, -0.3, y, 1.4, 7);
    sandbags(m, 1.3, y, -0.95, 3, 90);
    person(m, 0.75, y, 1.35, P.teal, 30, { hat: 'helmet', holds: 'spear' });
    flag(m, 0.55, bunker.top + 0.1, 0.4, 0.85, P.coral);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 44);
    // The tower is a stack of eight-sided drums, each starting 0.01 or 0.02 below the end of the
    // one it stands on. It is set back by 0.15, which frees the front corner for the table.
    m.drum(-0.15, y, -0.15, 1.15, 0.85, P.ivory, { top: 1.05, sides: 8, bevel: 0.06 });
    m.drum(-0.15, y, -0.15, 1.2, 0.18, P.navy, { sides: 8 });
    // The panes reach 1.05 from the axis while the wall's radius there is about 1.11. They still
    // show because the flats of an octagon lie closer in than its corners.
    m.around(-0.15, y + 0.32, -0.15, 8, () => m.box(0, 0, 1, 0.62, 0.24, 0.1, P.coolWindow, { bevel: 0.03 }), 0);
    m.drum(-0.15, y + 0.83, -0.15, 1.12, 0.1, P.gold, { sides: 8 });
    m.drum(-0.15, y + 0.92, -0.15, 0.72, 0.6, P.navy, { top: 0.62, sides: 8 });
    m.drum(-0.15, y + 1.5, -0.15, 0.7, 0.08, P.gold, { sides: 8 });
    m.drum(-0.15, y + 1.57, -0.15, 0.58, 0.34, P.coolWindow, { top: 0.66, sides: 8 });
    m.drum(-0.15, y + 1.9, -0.15, 0.74, 0.12, P.coral, { top: 0.5, sides: 8 });
    m.beam([-0.45, y + 2, -0.05], [-0.45, y + 3.15, -0.05], 0.035, P.gold);
    for (const [up, r] of [
      [2.55, 0.24],
      [2.8, 0.17],
      [3.02, 0.1],
    ])
      m.ring(-0.45, y + up, -0.05, r, 0.016, P.coral);
    m.ball(-0.45, y + 3.2, -0.05, 0.07, P.wonder);
    /* A table of light shows the front. */
    m.drum(1.05, y, 1.05, 0.36, 0.28, P.navy, { sides: 12 });
    m.drum(1.05, y + 0.28, 1.05, 0.4, 0.04, P.wonder, { sides: 24, glow: 0.08 });
    // The offsets are from the table's centre and must stay within its radius of 0.4. The markers
    // start at 0.32, exactly where the top ends.
    for (const [dx, dz, paint] of [
      [-0.14, 0, P.coral],
      [0.1, 0.12, P.coral],
      [0.06, -0.16, P.gold],
      [0.2, -0.02, P.gold],
    ])
      m.cone(1.05 + dx, y + 0.32, 1.05 + dz, 0.045, 0.13, paint, { sides: 6 });
    person(m, 0.52, y, 1.35, P.navy, 110, { hat: 'cap' });
    person(m, 1.4, y, 0.58, P.coral, -20, { hat: 'cap', holds: 'board' });
    person(m, -0.5, y, 1.42, P.navy, 30, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 44);
    m.drum(0, y, 0, 1.2, 0.3, P.navy, { top: 1.1, sides: 12, bevel: 0.05 });
    m.ring(0, y + 0.31, 0, 1.08, 0.05, P.gold);
    /* Land and troops in small, under a compass of gold. */
    m.drum(0, y + 0.28, 0, 0.95, 0.12, P.pearl, { sides: 24 });
    m.drum(0, y + 0.38, 0, 0.84, 0.05, '#6fb0c4', { sides: 24 });
    // The middle radius of 0.11 flattens the rocks into islands. Rounding r * 50 gives them
    // different whole numbers: 17, 15, 11 and 10.
    for (const [x, z, r, paint] of [
      [-0.3, -0.2, 0.34, P.lightLeaf],
      [0.3, 0.1, 0.3, '#d9b878'],
      [-0.05, 0.45, 0.22, P.lightLeaf],
      [0.25, -0.45, 0.2, P.white],
    ])
      m.rock(x, y + 0.43, z, [r, 0.11, r], paint, Math.round(r * 50), { jagged: 0.2 });
    for (const [x, z, paint] of [
      [-0.35, -0.1, P.teal],
      [-0.2, -0.3, P.teal],
      [0.3, 0.2, P.coral],
      [0.4, 0, P.coral],
      [0, 0.5, P.gold],
    ])
      m.cone(x, y + 0.52, z, 0.055, 0.2, paint, { sides: 6 });
    // Four bent pillars in the corners: the gold part starts where the pearl one ends, a ball
    // covers the bend, and the tips at 0.55 meet the ring of radius 0.6 at the same height of
    // 1.95.
    m.around(
      0,
      y,
      0,
      4,
      () => {
        m.beam([0, 0.2, 1.25], [0, 1.3, 1.12], 0.09, P.pearl, { end: 0.06 });
        m.beam([0, 1.3, 1.12], [0, 1.95, 0.55], 0.05, P.gold);
        m.ball(0, 1.3, 1.12, 0.1, P.gold);
      },
      45,
    );
    m.ring(0, y + 1.95, 0, 0.6, 0.06, P.gold, { sides: 36 });
    m.at(0, y + 2.35, 0, { turn: 45, pitch: 25 }, () => {
      // A drum stands upright, so it is pitched by 90 degrees to face forwards; starting at -0.05
      // centres its 0.1 thickness. The parts in front are then layered outwards: ring at 0.05,
      // needles at 0.09, hub at 0.13.
      m.at(0, 0, 0, { pitch: 90 }, () => m.drum(0, -0.05, 0, 0.5, 0.1, P.navy, { sides: 28 }));
      m.ring(0, 0, 0.05, 0.5, 0.05, P.gold, { upright: true, sides: 36 });
      // Even needles are 0.42 long and odd ones 0.3, and the first alone is coral, so the compass
      // has one marked direction.
      for (let i = 0; i < 4; i++)
        m.at(0, 0, 0.09, { roll: i * 90 }, () =>
          m.plate(
            [
              [-0.07, 0],
              [0.07, 0],
              [0, i % 2 ? 0.3 : 0.42],
            ],
            0.06,
            i ? P.pearl : P.coral,
            { bevel: 0.015 },
          ),
        );
      m.ball(0, 0, 0.13, 0.07, P.wonder);
    });
    person(m, 0.5, y, 1.38, P.coral, 150, { hat: P.gold, holds: 'board' });
    person(m, 1.38, y, 0.5, P.coral, -60, { hat: P.gold });
    person(m, -0.5, y, 1.42, P.navy, 20, { hat: P.gold, holds: 'spear' });
  },
];
