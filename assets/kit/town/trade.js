/** Where the town stores, sells, receives and drinks: depot, market, embassy, tavern; each solid, elite and ascended. */
import { goldenDome, orbit, pad, walls } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, barrelStack, basket, crate, flag, lamp } from '../things.js';
import { bush, flowers, tree } from '../nature.js';
import { person } from '../people.js';

/**
 * This colour goes to pad in all three depot builders and also fills one kind of capsule in the
 * ascended one.
 */
const AMBER = '#d99a3c';

function silo(m, x, y, z, r, h, roof, bands = P.teal) {
  m.drum(x, y, z, r, h, P.ivory, { sides: 18 });
  // Bands sit at fractions of the height, so they spread out with a taller silo: for h = 1.75 they
  // start at 0.21, 0.875 and 1.505. The factor 1.03 lets them stand out from the wall.
  for (const at of [0.12, 0.5, 0.86]) m.drum(x, y + h * at, z, r * 1.03, 0.08, bands, { sides: 18, bevel: 0.01 });
  // The roof's height and overhang both come from the radius. With r = 0.48 it is 0.528 wide from
  // the axis and 0.408 high, and the gold ball uses the same r * 0.85 to land on the tip.
  m.cone(x, y + h, z, r * 1.1, r * 0.85, roof, { sides: 16 });
  m.ball(x, y + h + r * 0.85, z, 0.05, P.gold);
  m.at(x, y, z, { turn: 45 }, () => {
    for (const side of [-1, 1]) m.box(side * 0.08, 0, r + 0.02, 0.02, h, 0.03, P.iron, { bevel: 0 });
    // Counting starts at 1 to keep the ground free of a rung, and the bound stops below the roof:
    // h = 1.75 gives 12.5, so twelve rungs, the last at 1.68.
    for (let i = 1; i < h / 0.14; i++) m.box(0, i * 0.14, r + 0.02, 0.16, 0.02, 0.03, P.iron, { bevel: 0 });
  });
}

/** A market stall: a counter full of goods under a striped roof. */
function stall(m, x, y, z, paint, goods, turn = 0) {
  // The whole stall is built facing +z and turned as one piece, so the numbers inside hold for any
  // turn.
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0, 0, 0.88, 0.3, 0.5, P.wood, { bevel: 0.02 });
    m.box(0, 0.29, 0.02, 0.94, 0.05, 0.58, P.plank, { bevel: 0.01 });
    // Posts at the front (+z) stop at 0.78 and those at the back at 0.98. Over the 0.6 between
    // their tops this is a slope of about 18 degrees, the same as the roof's pitch below, so
    // change both together.
    for (const sx of [-1, 1])
      for (const sz of [-1, 1])
        m.beam([sx * 0.42, 0, sz * 0.26], [sx * 0.42, sz > 0 ? 0.78 : 0.98, sz * 0.3], 0.022, P.darkWood);
    m.at(0, 0.88, 0, { pitch: 18 }, () => {
      // The strips are 0.146 wide at steps of 0.145, so neighbours overlap by a hair and no slit
      // opens. Even strips take the stall's colour, which makes both outer ones coloured: four
      // against three white. The short flap hangs at z 0.42, the front end of each strip.
      for (let i = 0; i < 7; i++) {
        m.box((i - 3) * 0.145, 0, 0.02, 0.146, 0.04, 0.8, i % 2 ? P.white : paint, { bevel: 0.008 });
        m.box((i - 3) * 0.145, -0.08, 0.42, 0.13, 0.1, 0.03, i % 2 ? P.white : paint, { bevel: 0.01 });
      }
    });
    // Ten goods lie in two rows of five, from x -0.32 to 0.32. The colours repeat through the
    // list, so goods needs at least one entry; with two, the second row starts on the other colour
    // and a chequered pattern results.
    for (let i = 0; i < 10; i++)
      m.ball(((i % 5) - 2) * 0.16, 0.38, i > 4 ? 0.14 : 0, 0.07, tone(goods[i % goods.length], 0.9 + (i % 3) * 0.1), {
        sides: 9,
      });
  });
}

/**
 * Three builders in the same order as the 1, 2 and 3 they give to pad. None keeps anything between
 * calls: all they draw goes into m, measured from the height pad returns.
 */
export const depot = [
  function solid(m) {
    const y = pad(m, 1, AMBER, 11);
    silo(m, -0.95, y, -0.85, 0.48, 1.75, P.orange);
    silo(m, 0.1, y, -0.95, 0.48, 1.95, P.orange);
    silo(m, 1.08, y, -0.98, 0.42, 1.55, P.orange);
    const shed = walls(m, -0.65, y, 0.45, 1.5, 0.75, 0.9, P.wood, { plinth: P.stone });
    // With alongX the ridge runs along x and the first size counts along z: 1.1 covers the shed's
    // depth of 0.9 and 1.7 its width of 1.5, an overhang of 0.1 on each side.
    m.gable(-0.65, shed.top, 0.45, 1.1, 0.42, 1.7, P.teal, { alongX: true });
    shed.left.door(0.2, { w: 0.6, h: 0.58 }).window(-0.45, 0.3, { w: 0.22, h: 0.24 });
    // Each row is x, z, height, size and turn. The third crate lies at 0.35 between the first two,
    // whose sizes are 0.36 and 0.34, so it rests across both of them.
    for (const [x, z, up, size, turn] of [
      [0.7, 0.1, 0, 0.36, 8],
      [1.1, 0.12, 0, 0.34, -6],
      [0.9, 0.1, 0.35, 0.32, 25],
      [0.72, 0.55, 0, 0.3, 14],
      [1.3, 0.6, 0, 0.3, 40],
    ])
      crate(m, x, y + up, z, size, turn);
    barrelStack(m, 0.95, y, 1.15);
    person(m, 0.4, y, 1.1, P.orange, 60, { hat: 'cap' });
    person(m, -0.05, y, 1.4, P.teal, -40, { holds: 'board' });
    basket(m, -1.1, y, 1.35, P.coral, 0.3);
    lamp(m, 1.45, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, AMBER, 11);
    const hall = walls(m, -0.45, y, -0.35, 1.9, 0.95, 2.1, P.ivory, { bevel: 0.08 });
    // Nine points trace half an ellipse from one eave to the other: i = 0 gives 1.04 and 0, i = 4
    // the crown at 0.72. The half width exceeds the hall's 0.95, so the roof overhangs by 0.09 on
    // each side.
    const arch = Array.from({ length: 9 }, (_, i) => [
      Math.cos((i / 8) * Math.PI) * 1.04,
      Math.sin((i / 8) * Math.PI) * 0.72,
    ]);
    m.at(-0.45, hall.top, -0.35, () => m.plate(arch, 2.25, P.orange, { bevel: 0.05, shade: 0.25 }));
    // The ribs reuse the roof's outline, and the scale of 1.04 lifts them clear of it, to about
    // 1.08 from the centre. At the same size their edges would lie in the roof's own surface.
    for (const z of [-1.2, -0.35, 0.5])
      m.at(-0.45, hall.top, z, { scale: 1.04 }, () => m.plate(arch, 0.1, P.gold, { bevel: 0.02 }));
    hall.left
      .door(0, { w: 0.95, h: 0.74, paint: P.navy, frame: P.gold })
      .put(0, 1.2, () => crate(m, 0, -0.05, 0.08, 0.24, 45));
    hall.right.windows(3, 0.4, { w: 0.36, h: 0.34, frame: P.navy });
    silo(m, 1.02, y, -1.02, 0.42, 2.1, P.gold, P.navy);
    /* Containers and the crane that stacks them. */
    const container = (x, up, z, paint) => {
      m.box(x, y + up, z, 0.5, 0.36, 0.8, paint, { bevel: 0.03 });
      // The ribs sit on the +x side only, at half the box's width of 0.5, and use a darker tone of
      // the container's own paint.
      for (let i = 0; i < 5; i++)
        m.box(x + 0.25, y + up + 0.04, z + (i - 2) * 0.15, 0.02, 0.28, 0.05, tone(paint, 0.75), { bevel: 0 });
    };
    container(1.1, 0, 0.2, P.teal);
    container(1.1, 0.37, 0.25, P.coral);
    container(0.55, 0, 1.15, P.navy);
    container(1.18, 0, 1.1, P.orange);
    m.beam([1.48, y, 0.65], [1.48, y + 1.75, 0.65], 0.05, P.gold);
    m.beam([1.48, y + 1.7, 0.65], [0.55, y + 1.85, 0.65], 0.04, P.gold);
    // The cable starts inside the arm and ends at y + 1.05, a hair inside the top of the crate,
    // which starts at 0.78 and is 0.28 in size. Cable and crate share x and z, so they must move
    // together.
    m.beam([0.7, y + 1.8, 0.65], [0.7, y + 1.05, 0.65], 0.01, P.dark);
    crate(m, 0.7, y + 0.78, 0.65, 0.28, 10);
    person(m, -0.1, y, 1.35, P.orange, 50, { hat: 'helmet', holds: 'board' });
    person(m, -1, y, 1.35, P.navy, 50, { hat: 'helmet' });
  },

  function ascended(m) {
    const y = pad(m, 3, AMBER, 11);
    m.drum(0, y, 0, 1.2, 0.4, P.pearl, { top: 1.1, sides: 8, bevel: 0.05 });
    m.ring(0, y + 0.41, 0, 1.08, 0.05, P.gold);
    m.drum(0, y + 0.38, 0, 0.32, 2.2, P.pearl, { top: 0.2, sides: 8 });
    /* Glass capsules full of goods hang round a mast in two rings. */
    for (const [up, count, out, first] of [
      [0.6, 6, 0.85, 0],
      [1.5, 5, 0.68, 20],
    ]) {
      // The ring has the same radius as the circle of capsules and so ties them together. Six hang
      // in the lower ring and five in the narrower upper one, which starts at 20 degrees and so
      // does not line up with it.
      m.ring(0, y + up + 0.02, 0, out, 0.04, P.gold, { sides: 36 });
      m.around(
        0,
        y + up,
        0,
        count,
        (i) => {
          // Five kinds of goods for up to six capsules: the sixth below takes the first colour
          // again, while the upper ring shows each one once.
          const goods = [P.coral, P.lightLeaf, '#ffd04a', AMBER, P.teal][i % 5];
          m.drum(0, -0.08, out, 0.24, 0.1, P.gold, { sides: 12 });
          // 1.26 radians is close to a fifth of a circle, so the five balls spread evenly. They
          // reach 0.11 + 0.1 = 0.21 from the capsule's axis and stay just inside the glass of
          // 0.22.
          for (let k = 0; k < 5; k++)
            m.ball(Math.sin(k * 1.26) * 0.11, 0.1 + (k % 2) * 0.13, out + Math.cos(k * 1.26) * 0.11, 0.1, goods, {
              sides: 9,
            });
          m.drum(0, 0.02, out, 0.22, 0.46, P.clearGlass, { sides: 14 });
          m.dome(0, 0.46, out, 0.24, 0.13, P.gold, { sides: 12 });
        },
        first,
      );
    }
    m.drum(0, y + 2.5, 0, 0.36, 0.08, P.gold, { sides: 8 });
    m.crystal(0, y + 2.62, 0, 0.17, 0.6, P.wonder);
    orbit(m, 0, y + 2.9, 0, 0.42, 0.03, 16, 10);
    m.around(0, y, 0, 8, () => m.box(0, 0.08, 1.14, 0.28, 0.24, 0.08, P.window, { bevel: 0.02 }), 0);
    crate(m, 1.25, y, 0.6, 0.28, 10, P.pearl);
    person(m, 0.6, y, 1.35, P.orange, 30, { hat: P.gold, holds: 'board' });
    person(m, 1.35, y, 0.2, P.orange, 70, { hat: P.gold });
  },
];

export const market = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 12);
    stall(m, -0.75, y, -0.8, P.coral, [P.coral, '#e87a5a']);
    stall(m, 0.75, y, -0.8, P.teal, ['#6fa8c8', P.white]);
    stall(m, -0.75, y, 0.55, '#efb23c', ['#ffd04a', P.orange]);
    stall(m, 0.75, y, 0.55, P.green, [P.lightLeaf, P.limeLeaf]);
    /* A well with a small roof in the middle of the square. */
    m.drum(0, y, -0.1, 0.24, 0.24, P.stone, { sides: 12 });
    // The well is a solid drum, so its water is a disc laid on top: it ends at 0.25, just above
    // the stone's 0.24, and would be hidden if lowered. The smaller radius leaves a stone rim of
    // 0.06.
    m.drum(0, y + 0.22, -0.1, 0.18, 0.03, P.wonder, { sides: 12, glow: 0.1 });
    for (const x of [-0.2, 0.2]) m.beam([x, y + 0.2, -0.1], [x, y + 0.75, -0.1], 0.025, P.darkWood);
    m.gable(0, y + 0.72, -0.1, 0.6, 0.24, 0.4, P.coral);
    for (const [x, z, coat, turn] of [
      [-0.2, 0.4, P.violet, 160],
      [0.15, 1.15, P.coral, -40],
      [-0.6, 1.25, P.teal, 70],
      [0.8, -0.15, '#b98b4a', 170],
      [-0.85, -0.15, P.green, 150],
      [1.35, 0.1, P.orange, -60],
    ])
      person(m, x, y, z, coat, turn);
    basket(m, 1.35, y, 1.2, P.coral, 0.28, 15);
    basket(m, 1.0, y, 1.38, '#ffd04a', 0.26, -10);
    barrel(m, -1.4, y, 1.35);
    crate(m, -1.35, y, -0.1, 0.26);
    lamp(m, 0.4, y, 1.5, 0.75);
    flag(m, -1.45, y, -1.4, 1.1, P.coral, 0.9);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 12);
    /* An iron hall with a glass roof over the stalls. */
    m.box(-0.3, y, -0.4, 2.2, 0.12, 2, P.stone);
    // Six columns stand evenly about the hall's centre at x -0.3, z -0.4. Each starts 0.02 inside
    // the floor and runs up into its cap, which ends at y + 1.18, where the roof begins.
    for (const x of [-1.3, -0.3, 0.7])
      for (const z of [-1.3, 0.5]) {
        m.drum(x, y + 0.1, z, 0.07, 1.05, P.navy, { sides: 8 });
        m.drum(x, y + 1.1, z, 0.12, 0.08, P.gold, { sides: 8 });
      }
    stall(m, -0.8, y + 0.1, -0.1, P.coral, [P.coral, P.orange]);
    stall(m, 0.2, y + 0.1, -0.1, P.teal, ['#ffd04a', P.lightLeaf]);
    m.gable(-0.3, y + 1.18, -0.4, 2.35, 0.75, 2.1, { ...P.glass, opacity: 0.5 }, { bevel: 0.02 });
    // Rafters follow the glass from eave to ridge, 0.02 above it. The first and last z are the two
    // ends of the roof, -0.4 minus and plus half of 2.1, so a longer roof needs new positions
    // here.
    for (const z of [-1.45, -0.93, -0.4, 0.13, 0.65])
      for (const side of [-1, 1]) m.beam([-0.3 + side * 1.17, y + 1.2, z], [-0.3, y + 1.95, z], 0.035, P.gold);
    for (const side of [-1, 1]) m.box(-0.3 + side * 1.15, y + 1.12, -0.4, 0.1, 0.12, 2.2, P.coral);
    m.box(-0.3, y + 1.92, -0.4, 0.12, 0.1, 2.2, P.coral);
    // A clock just in front of the gable's end at z 0.65. Each layer lies further forward than the
    // one before: the gold ends at 0.07, the white face at 0.11, and the hands start at 0.12, so
    // none is buried.
    m.at(-0.3, y + 1.2, 0.68, () => {
      m.at(0, 0.3, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 0.24, 0.07, P.gold, { sides: 20 }));
      m.at(0, 0.3, 0.08, { pitch: 90 }, () => m.drum(0, 0, 0, 0.18, 0.03, P.white, { sides: 20 }));
      m.box(0, 0.3, 0.13, 0.02, 0.13, 0.02, P.dark, { bevel: 0 });
      m.box(0.04, 0.29, 0.13, 0.09, 0.02, 0.02, P.dark, { bevel: 0 });
    });
    // Turned by 90 degrees, these two counters run along z. Their striped roofs are about 1.02
    // long, and with centres 1.25 apart they stay clear of each other.
    stall(m, 1.15, y, -0.75, '#efb23c', [P.orange, '#ffd04a'], 90);
    stall(m, 1.15, y, 0.5, P.green, [P.lightLeaf, P.limeLeaf], 90);
    for (const [x, z, coat, turn] of [
      [-1, 1.1, P.teal, 170],
      [-0.35, 1.25, P.coral, 60],
      [0.3, 1.05, P.violet, 150],
      [0.75, 1.35, '#b98b4a', -50],
    ])
      person(m, x, y, z, coat, turn);
    flowers(m, -1.15, y, 1.45, 0.5);
    basket(m, 1.35, y, 1.3, P.coral);
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 12);
    m.drum(0, y, 0, 1.22, 0.2, P.pearl, { sides: 12, bevel: 0.04 });
    m.around(0, y + 0.18, 0, 6, (i) => {
      // One paint for each of the six turns. The index is used without wrapping, so a larger count
      // needs a longer list.
      const paint = [P.coral, P.teal, '#efb23c', P.green, P.violet, P.orange][i];
      m.box(0, 0, 0.82, 0.66, 0.28, 0.3, P.pearl);
      m.box(0, 0.27, 0.84, 0.72, 0.05, 0.36, P.gold, { bevel: 0.015 });
      for (let k = 0; k < 5; k++) m.ball((k - 2) * 0.13, 0.37, 0.86, 0.065, tone(paint, 0.95 + k * 0.05), { sides: 9 });
      /* Petals of cloth open from the mast. */
      m.at(0, 1.3, 0.28, { pitch: 20 }, () => {
        // The outline is drawn upright, narrow end first; pitch 90 lays it flat with its length
        // pointing outwards, and the outer pitch of 20 lets the tip droop. At its widest, 1.0, a
        // petal is about 0.86 from the mast, where a sixth of the circle is 0.99 wide, so
        // neighbours just meet.
        m.at(0, 0, 0, { pitch: 90 }, () =>
          m.plate(
            [
              [-0.12, 0],
              [0.12, 0],
              [0.5, 0.62],
              [0.34, 0.94],
              [0, 1.04],
              [-0.34, 0.94],
              [-0.5, 0.62],
            ],
            0.05,
            paint,
            { bevel: 0.02 },
          ),
        );
        m.beam([0, 0.04, 0], [0, 0.04, 1.02], 0.022, P.gold);
      });
      // The petal's tip ends near z 1.26 and a height of 0.94, and the lamp hangs just below it. A
      // change to the pitch or length of the petal moves that tip but not the lamp.
      m.ball(0, 0.86, 1.28, 0.06, P.lamp);
    });
    m.drum(0, y + 0.2, 0, 0.16, 1.5, P.gold, { top: 0.1, sides: 10 });
    m.drum(0, y + 1.45, 0, 0.32, 0.12, P.gold, { top: 0.2, sides: 12 });
    m.at(0, y + 2.15, 0, () => {
      m.ball(0, 0, 0, 0.3, P.gold, { sides: 22 });
      m.ring(0, 0, 0, 0.31, 0.03, P.wonder);
      orbit(m, 0, 0, 0, 0.55, 0.035, 17, 14);
    });
    for (const [x, z, coat] of [
      [0.55, 1.38, P.coral],
      [1.38, 0.5, P.teal],
      [1.1, 1.1, P.violet],
      [-0.5, 1.42, P.orange],
    ])
      person(m, x, y, z, coat, 160, { hat: P.gold });
  },
];

/**
 * One flag each, in this order, for all three embassies. The solid and elite ones space the flags
 * by index, but the ascended one looks up a fixed list of four angles, so a fifth colour needs a
 * fifth angle there.
 */
const NATIONS = [P.teal, P.coral, '#efb23c', P.violet];

export const embassy = [
  function solid(m) {
    const y = pad(m, 1, P.violet, 13);
    const villa = walls(m, -0.25, y, -0.3, 2.1, 1.2, 1.8, P.cream, { plinth: P.stone, corners: P.stone });
    m.box(-0.25, villa.top - 0.03, -0.3, 2.28, 0.09, 1.98, P.white);
    m.hip(-0.25, villa.top + 0.05, -0.3, 2.3, 0.62, 2, P.violet, { flat: 0.35 });
    villa.left.windows(4, 0.78, { h: 0.3, w: 0.22 }).window(-0.8, 0.24, { h: 0.34 }).window(0.8, 0.24, { h: 0.34 });
    villa.right.windows(3, 0.78, { h: 0.3, w: 0.22 }).windows(3, 0.24, { h: 0.34 });
    /* A portico with four columns. */
    m.box(-0.25, y, 0.85, 1.15, 0.1, 0.6, P.stone);
    m.box(-0.25, y, 1.2, 0.8, 0.05, 0.25, P.stone, { bevel: 0.015 });
    // Four columns from x -0.69 to about 0.19, which centres them on the villa's -0.25. They start
    // on the porch at 0.1 and end at 0.76, just inside the beam that begins at 0.75.
    for (let i = 0; i < 4; i++) m.drum(-0.69 + i * 0.293, y + 0.1, 1.02, 0.055, 0.66, P.white, { sides: 10 });
    m.box(-0.25, y + 0.75, 0.85, 1.15, 0.09, 0.5, P.white, { bevel: 0.02 });
    m.gable(-0.25, y + 0.84, 0.85, 1.2, 0.34, 0.55, P.white, { rows: 0 });
    m.at(-0.25, y + 0.94, 1.14, () => m.ball(0, 0, 0, [0.1, 0.1, 0.04], P.gold));
    // The door is raised by 0.08 because the porch in front of it is 0.1 high; at ground level its
    // foot would vanish behind the porch.
    villa.left.door(0, { w: 0.4, h: 0.6, paint: P.violet, y: 0.08 });
    NATIONS.forEach((paint, i) => flag(m, 1.35, y, -1.2 + i * 0.72, 1.25, paint, 0.85));
    for (const x of [-1.1, 0.6]) bush(m, x, y, 1.05, 0.17, P.leaf);
    flowers(m, -1.25, y, 1.42, 0.45);
    person(m, 0.35, y, 1.4, P.violet, -60);
    person(m, 0.75, y, 1.4, P.teal, 110);
    person(m, -0.72, y, 1.42, P.navy, 20, { hat: 'cap' });
    lamp(m, 1.4, y, 1.45);
  },

  function elite(m) {
    const y = pad(m, 2, P.violet, 13);
    const palace = walls(m, -0.2, y, -0.3, 2.2, 1.1, 1.7, P.ivory, { bevel: 0.06 });
    m.box(-0.2, y, -0.3, 2.3, 0.18, 1.8, P.navy, { bevel: 0.03 });
    m.box(-0.2, palace.top - 0.02, -0.3, 2.32, 0.1, 1.82, P.gold, { bevel: 0.03 });
    m.box(-0.2, palace.top + 0.06, -0.3, 2.1, 0.05, 1.6, P.ivory, { bevel: 0.01 });
    // The drum ends at palace.top + 0.48, exactly where the dome starts. The windows around it
    // reach out to 0.72 against its radius of 0.7, so only 0.02 of them shows.
    m.drum(-0.2, palace.top + 0.08, -0.3, 0.7, 0.4, P.ivory, { sides: 16 });
    m.around(-0.2, palace.top + 0.16, -0.3, 10, () =>
      m.box(0, 0, 0.68, 0.18, 0.24, 0.08, P.coolWindow, { bevel: 0.02 }),
    );
    goldenDome(m, -0.2, palace.top + 0.48, -0.3, 0.68, 0.66, P.violet);
    palace.left
      .windows(5, 0.66, { h: 0.28, w: 0.2, frame: P.gold })
      .door(0, { w: 0.5, h: 0.5, paint: P.violet, frame: P.gold });
    palace.left.window(-0.75, 0.16, { h: 0.32, frame: P.gold }).window(0.75, 0.16, { h: 0.32, frame: P.gold });
    palace.right
      .windows(4, 0.66, { h: 0.28, w: 0.2, frame: P.gold })
      .windows(4, 0.2, { h: 0.32, w: 0.22, frame: P.gold });
    NATIONS.forEach((paint, i) => {
      flag(m, 1.32, y, -1.05 + i * 0.6, 1.45, paint, 0.9);
      m.drum(1.32, y, -1.05 + i * 0.6, 0.09, 0.1, P.gold, { sides: 8 });
    });
    /* A round fountain before the door. */
    m.drum(-0.2, y, 1.1, 0.36, 0.14, P.pearl, { sides: 18 });
    // The water ends at 0.15, 0.01 above the solid basin, and is narrower so that a rim of pearl
    // remains around it.
    m.drum(-0.2, y + 0.11, 1.1, 0.3, 0.04, P.wonder, { sides: 18, glow: 0.15 });
    m.drum(-0.2, y + 0.1, 1.1, 0.05, 0.28, P.gold, { sides: 8 });
    m.ball(-0.2, y + 0.42, 1.1, 0.07, P.gold);
    tree(m, -1.2, y, 1.15, 0.5);
    tree(m, 0.75, y, 1.15, 0.5);
    person(m, 0.35, y, 1.35, P.violet, -60);
    person(m, -0.75, y, 1.4, P.teal, 80);
    person(m, 1.2, y, 1.35, P.navy, 45, { hat: 'helmet', holds: 'spear' });
  },

  function ascended(m) {
    const y = pad(m, 3, P.violet, 13);
    m.drum(0, y, 0, 1.15, 0.25, P.pearl, { sides: 24, bevel: 0.04 });
    m.drum(0, y + 0.24, 0, 0.72, 0.95, P.pearl, { sides: 16 });
    m.around(0, y + 0.36, 0, 8, () => m.box(0, 0, 0.7, 0.26, 0.6, 0.08, P.window, { bevel: 0.04 }), 22);
    // Ten columns stand 36 degrees apart, and the start of 18 is half a step, which keeps the
    // front direction open. They end at y + 1.16, inside the gold ring that begins at 1.15.
    m.around(0, y + 0.24, 0, 10, () => m.drum(0, 0, 0.98, 0.06, 0.92, P.white, { sides: 10 }), 18);
    m.drum(0, y + 1.15, 0, 1.12, 0.12, P.gold, { sides: 24 });
    m.drum(0, y + 1.25, 0, 1, 0.1, P.violet, { top: 0.85, sides: 24 });
    m.drum(0, y + 1.33, 0, 0.3, 0.12, P.gold, { sides: 12 });
    /* The globe: everybody's land, turning in rings. */
    m.at(0, y + 2.1, 0, () => {
      m.ball(0, 0, 0, 0.52, '#2f9ac4', { sides: 28, rough: 0.4, shade: 0.3 });
      for (const [a, up, size] of [
        [0.4, 0.15, 0.26],
        [1.5, -0.12, 0.22],
        [2.6, 0.3, 0.2],
        [0.95, -0.3, 0.16],
        [3.7, 0, 0.3],
        [5, 0.1, 0.26],
      ]) {
        // This is the radius of the globe's slice at the given height: 0.27 is close to 0.52
        // squared, and 0.02 is taken off to root the land in the sea. For up = 0.3 it gives about
        // 0.40. Heights must stay within 0.52 of the centre, or the root becomes NaN.
        const r = Math.sqrt(0.27 - up * up) - 0.02;
        m.rock(Math.sin(a) * r, up, Math.cos(a) * r, size * 0.75, P.lightLeaf, Math.round(a * 3), { jagged: 0.2 });
      }
      orbit(m, 0, 0, 0, 0.82, 0.045, 14, 16);
      orbit(m, 0, 0, 0, 0.7, 0.025, -30, 10, P.wonder);
    });
    // The outer turn swings each flag to its place on a circle of 1.38, and the inner turn takes
    // the same angle back. The flags therefore stand around the globe but all point the same way.
    NATIONS.forEach((paint, i) =>
      m.at(0, y, 0, { turn: [20, 70, 110, -20][i] }, () =>
        m.at(0, 0, 1.38, { turn: -[20, 70, 110, -20][i] }, () => flag(m, 0, 0, 0, 1.25, paint, 0.85)),
      ),
    );
    person(m, 0.9, y, 1.2, P.violet, 45, { hat: P.gold });
    person(m, 1.18, y, 0.92, P.teal, -135, { hat: P.gold });
  },
];

/** A big mug of beer with foam. */
function mug(m, x, y, z, scale, paint = P.wood) {
  // The handle's ring is centred at 0.34 with a radius of 0.14, so its inner edge at 0.20 lies
  // inside the body of 0.26 and the two join without a gap.
  m.at(x, y, z, { scale }, () => {
    m.drum(0, 0, 0, 0.26, 0.46, paint, { sides: 14 });
    for (const h of [0.06, 0.34]) m.drum(0, h, 0, 0.275, 0.06, P.gold, { sides: 14, bevel: 0.01 });
    m.at(0.34, 0.24, 0, () => m.ring(0, 0, 0, 0.14, 0.045, P.gold, { upright: true }));
    for (let i = 0; i < 6; i++)
      m.ball(Math.sin(i) * 0.14, 0.5 + (i % 2) * 0.05, Math.cos(i) * 0.14, 0.13, '#fff8e6', { sides: 12 });
  });
}

/**
 * The parts build on each other: the leg ends at 0.24 inside the top, the top ends at 0.28, and
 * the gold mugs start there. With both stools the set is 0.88 wide, which is the room a caller
 * must leave.
 */
const table = (m, x, y, z) => {
  m.drum(x, y, z, 0.05, 0.24, P.darkWood, { sides: 8 });
  m.drum(x, y + 0.23, z, 0.26, 0.05, P.plank, { sides: 14 });
  for (const side of [-1, 1]) {
    m.drum(x + side * 0.36, y, z + side * 0.06, 0.08, 0.15, P.wood, { sides: 8 });
    m.drum(x + side * 0.1, y + 0.28, z, 0.035, 0.08, P.gold, { sides: 8 });
  }
};

export const tavern = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 14);
    const house = walls(m, -0.4, y, -0.4, 1.9, 0.72, 1.8, tone(P.stone, 1.02), { corners: P.darkStone });
    const upper = walls(m, -0.38, house.top, -0.38, 2.05, 0.7, 1.95, P.cream);
    upper.left.timber(P.darkWood, 4).windows(3, 0.2, { h: 0.3, w: 0.24 });
    upper.right.timber(P.darkWood, 4).windows(3, 0.2, { h: 0.3, w: 0.24 });
    m.gable(-0.38, upper.top - 0.02, -0.38, 2.35, 0.95, 2.25, '#c9583f', { shade: 0.3 });
    house.left
      .door(0.1, { w: 0.42, h: 0.58 })
      .window(-0.6, 0.24, { w: 0.34, h: 0.28 })
      .window(0.7, 0.24, { w: 0.3, h: 0.28 });
    house.right.windows(2, 0.24, { w: 0.36, h: 0.28 });
    // The chimney is measured from the ground and not from the roof, so changing the height of
    // either storey means moving it by hand.
    m.drum(-1, y + 1.7, -0.9, 0.15, 0.95, P.stone, { sides: 8 });
    /* The sign: a mug over the yard. */
    m.beam([0.68, y + 1.25, 0.62], [1.2, y + 1.25, 0.62], 0.03, P.iron);
    for (const x of [0.85, 1.1]) m.beam([x, y + 1.25, 0.62], [x, y + 1.1, 0.62], 0.01, P.iron);
    mug(m, 0.97, y + 0.8, 0.62, 0.55);
    table(m, 1.12, y, -0.35);
    table(m, 0.7, y, 1.2);
    barrelStack(m, -1.05, y, 1.05);
    person(m, 1.42, y, -0.62, P.green, -120);
    person(m, 1.02, y, 1.42, P.coral, -130);
    person(m, 0.2, y, 1.1, P.white, 60);
    lamp(m, -0.35, y, 1.3);
    flowers(m, 1.35, y, 1.4, 0.35);
  },

  function elite(m) {
    const y = pad(m, 2, P.coral, 14);
    const house = walls(m, -0.4, y, -0.4, 1.9, 0.8, 1.9, P.ivory, { bevel: 0.06 });
    m.box(-0.4, house.top - 0.03, -0.4, 2.05, 0.1, 2.05, P.gold, { bevel: 0.03 });
    const upper = walls(m, -0.4, house.top + 0.05, -0.4, 1.7, 0.7, 1.7, P.navy, { bevel: 0.06 });
    m.hip(-0.4, upper.top, -0.4, 2.1, 0.72, 2.1, P.coral, { flat: 0.2 });
    upper.left.windows(4, 0.16, { w: 0.26, h: 0.4, frame: P.gold, plain: true });
    upper.right.windows(4, 0.16, { w: 0.26, h: 0.4, frame: P.gold, plain: true });
    house.left
      .door(0, { w: 0.5, h: 0.6, paint: '#c9583f', frame: P.gold })
      .window(-0.62, 0.24, { w: 0.36, h: 0.34, frame: P.navy })
      .window(0.62, 0.24, { w: 0.36, h: 0.34, frame: P.navy });
    house.left.awning(0, 0.74, 1.7, P.coral, { depth: 0.42 });
    house.right.windows(3, 0.24, { w: 0.34, h: 0.34, frame: P.navy });
    // The roof is 0.72 high and the mug starts at 0.68, so it sinks 0.04 into the top and does not
    // seem to hover.
    mug(m, -0.4, upper.top + 0.68, -0.4, 1.1, P.copper);
    m.box(1.08, y, -0.4, 0.8, 0.07, 1.9, P.plank, { bevel: 0.02 });
    table(m, 1.08, y + 0.06, -0.9);
    table(m, 1.08, y + 0.06, 0.05);
    for (const z of [-1.3, -0.4, 0.5]) lamp(m, 1.44, y + 0.06, z, 0.95);
    m.beam([1.44, y + 0.95, -1.3], [1.44, y + 0.95, 0.5], 0.008, P.dark);
    for (let i = 0; i < 7; i++)
      m.ball(
        1.44,
        y + 0.9,
        -1.1 + i * 0.24,
        0.035,
        [P.lamp, { ...P.lamp, colour: '#ff8a6a' }, { ...P.lamp, colour: '#8ae0d0' }][i % 3],
        { sides: 9 },
      );
    table(m, -0.9, y, 1.25);
    person(m, 0.25, y, 1.25, P.white, 45);
    person(m, -0.45, y, 1.4, P.green, -60);
    person(m, 1.3, y, 1.1, P.violet, -130);
    barrelStack(m, 0.95, y, 1.28);
  },

  function ascended(m) {
    const y = pad(m, 3, P.coral, 14);
    /* A barrel as large as a house, a garden on its lid, a golden mug above. */
    const oak = '#9a5f38';
    // The profile runs from the bottom up as pairs of radius and height, widest with 1.16 at 0.75.
    // The last pair has radius 0 and closes the lid; the underside has no such pair, as it stands
    // on the pad.
    m.lathe(
      0,
      y,
      0,
      [
        [0.95, 0],
        [1.12, 0.45],
        [1.16, 0.75],
        [1.1, 1.05],
        [0.95, 1.45],
        [0, 1.45],
      ],
      oak,
      { sides: 20, smooth: false, shade: 0.3 },
    );
    for (const [up, r] of [
      [0.14, 1.03],
      [0.5, 1.16],
      [0.95, 1.16],
      [1.3, 1.04],
    ])
      m.drum(0, y + up, 0, r, 0.09, P.gold, { sides: 20, bevel: 0.015 });
    // The eight portholes are 45 degrees apart and start at half a step, so none falls on the
    // front, where the door is. Pitch 90 turns their drums to face outwards.
    m.around(
      0,
      y + 0.62,
      0,
      8,
      () =>
        m.at(0, 0, 1.14, { pitch: 90 }, () => {
          m.drum(0, 0, 0, 0.17, 0.06, P.gold, { sides: 16 });
          m.drum(0, 0.03, 0, 0.125, 0.05, P.window, { sides: 16 });
        }),
      22.5,
    );
    m.drum(0, y + 1.43, 0, 0.98, 0.07, P.lightLeaf, { sides: 20 });
    m.ring(0, y + 1.48, 0, 0.97, 0.045, P.gold);
    m.around(0, y + 1.48, 0, 7, (i) =>
      i % 2 ? bush(m, 0, 0, 0.72, 0.15, P.leaf, i) : m.ball(0, 0.08, 0.76, 0.07, P.lamp, { sides: 10 }),
    );
    m.around(0, y + 1.48, 0, 4, () => m.beam([0, 0, 0.6], [0, 0.5, 0.36], 0.03, P.gold), 45);
    m.drum(0, y + 1.95, 0, 0.42, 0.06, P.gold, { sides: 16 });
    mug(m, 0, y + 2.02, 0, 1.5, P.gold);
    orbit(m, 0, y + 2.35, 0, 0.78, 0.035, 16, 12);
    m.at(0, y, 0, { turn: 0 }, () => {
      // The red leaf is smaller and lies 0.04 further forward than the gold box, so the gold is
      // left showing as a frame, 0.07 at the sides and 0.1 above.
      m.box(0, 0, 1.12, 0.5, 0.62, 0.14, P.gold, { bevel: 0.04 });
      m.box(0, 0, 1.16, 0.36, 0.52, 0.14, '#c9583f', { bevel: 0.03 });
    });
    table(m, 1.32, y, 0.5);
    person(m, 0.62, y, 1.36, P.white, 30, { hat: P.gold });
    person(m, -0.55, y, 1.42, P.green, 60, { hat: P.gold });
  },
];
