/** The market: solid, elite and ascended. */
import { orbit, pad } from '../building.js';
import { P, tone } from '../../studio/palette.js';
import { barrel, basket, crate, flag, lamp } from '../things.js';
import { flowers } from '../nature.js';
import { person } from '../people.js';

/** A market stall: a counter full of goods under a striped roof. */
function stall(m, x, y, z, paint, goods, turn = 0) {
  // The stall is built around its own centre and then turned as one piece. Its customers' side
  // faces positive z when turn is 0.
  m.at(x, y, z, { turn }, () => {
    m.box(0, 0, 0, 0.88, 0.3, 0.5, P.wood, { bevel: 0.02 });
    m.box(0, 0.29, 0.02, 0.94, 0.05, 0.58, P.plank, { bevel: 0.01 });
    // Front posts end at 0.78 and back posts at 0.98 because the roof drops 18 degrees towards the
    // front: 0.3 from the middle, that is about 0.1 below or above 0.88.
    for (const sx of [-1, 1])
      for (const sz of [-1, 1])
        m.beam([sx * 0.42, 0, sz * 0.26], [sx * 0.42, sz > 0 ? 0.78 : 0.98, sz * 0.3], 0.022, P.darkWood);
    m.at(0, 0.88, 0, { pitch: 18 }, () => {
      // Subtracting 3 centres the seven stripes. Each is 0.146 wide at a spacing of 0.145, a tiny
      // overlap that closes the seams. Even stripes take the paint, so both outer edges are
      // coloured. The second box hangs a matching flap from the front edge.
      for (let i = 0; i < 7; i++) {
        m.box((i - 3) * 0.145, 0, 0.02, 0.146, 0.04, 0.8, i % 2 ? P.white : paint, { bevel: 0.008 });
        m.box((i - 3) * 0.145, -0.08, 0.42, 0.13, 0.1, 0.03, i % 2 ? P.white : paint, { bevel: 0.01 });
      }
    });
    // Ten balls lie in two rows of five, with i above 4 in front. Goods repeat in turn, so i = 7
    // with two colours takes the second. The list must not be empty, since a remainder by zero is
    // NaN and finds no colour.
    for (let i = 0; i < 10; i++)
      m.ball(((i % 5) - 2) * 0.16, 0.38, i > 4 ? 0.14 : 0, 0.07, tone(goods[i % goods.length], 0.9 + (i % 3) * 0.1), {
        sides: 9,
      });
  });
}

export const market = [
  function solid(m) {
    const y = pad(m, 1, P.coral, 12);
    stall(m, -0.75, y, -0.8, P.coral, [P.coral, '#e87a5a']);
    stall(m, 0.75, y, -0.8, P.teal, ['#6fa8c8', P.white]);
    stall(m, -0.75, y, 0.55, '#efb23c', ['#ffd04a', P.orange]);
    stall(m, 0.75, y, 0.55, P.green, [P.lightLeaf, P.limeLeaf]);
    /* A well with a small roof in the middle of the square. */
    m.drum(0, y, -0.1, 0.24, 0.24, P.stone, { sides: 12 });
    // The surface ends at 0.25, just above the rim at 0.24, and is narrower than the well, so a
    // ring of stone stays visible.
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
    // Six posts carry the roof. They start at 0.1, inside the 0.12 floor, and their gold caps end
    // at 1.18, exactly where the glass gable begins.
    for (const x of [-1.3, -0.3, 0.7])
      for (const z of [-1.3, 0.5]) {
        m.drum(x, y + 0.1, z, 0.07, 1.05, P.navy, { sides: 8 });
        m.drum(x, y + 1.1, z, 0.12, 0.08, P.gold, { sides: 8 });
      }
    stall(m, -0.8, y + 0.1, -0.1, P.coral, [P.coral, P.orange]);
    stall(m, 0.2, y + 0.1, -0.1, P.teal, ['#ffd04a', P.lightLeaf]);
    // Spreading the palette glass into a new object changes the opacity for this roof alone and
    // leaves the shared entry as it was.
    m.gable(-0.3, y + 1.18, -0.4, 2.35, 0.75, 2.1, { ...P.glass, opacity: 0.5 }, { bevel: 0.02 });
    // Five pairs of rafters span the full length of the glass, from -1.45 to 0.65. They meet at y
    // + 1.95, slightly above the ridge at y + 1.93, so they show on the outside.
    for (const z of [-1.45, -0.93, -0.4, 0.13, 0.65])
      for (const side of [-1, 1]) m.beam([-0.3 + side * 1.17, y + 1.2, z], [-0.3, y + 1.95, z], 0.035, P.gold);
    for (const side of [-1, 1]) m.box(-0.3 + side * 1.15, y + 1.12, -0.4, 0.1, 0.12, 2.2, P.coral);
    m.box(-0.3, y + 1.92, -0.4, 0.12, 0.1, 2.2, P.coral);
    m.at(-0.3, y + 1.2, 0.68, () => {
      // Pitching a drum by 90 degrees turns its flat end to the front. The gold disc, the white
      // face and the hands are each set further forward, at 0, 0.08 and 0.13, so none hides the
      // next.
      m.at(0, 0.3, 0, { pitch: 90 }, () => m.drum(0, 0, 0, 0.24, 0.07, P.gold, { sides: 20 }));
      m.at(0, 0.3, 0.08, { pitch: 90 }, () => m.drum(0, 0, 0, 0.18, 0.03, P.white, { sides: 20 }));
      m.box(0, 0.3, 0.13, 0.02, 0.13, 0.02, P.dark, { bevel: 0 });
      m.box(0.04, 0.29, 0.13, 0.09, 0.02, 0.02, P.dark, { bevel: 0 });
    });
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
      // The index i picks the colour, so this list needs as many entries as the six stalls placed
      // by around.
      const paint = [P.coral, P.teal, '#efb23c', P.green, P.violet, P.orange][i];
      m.box(0, 0, 0.82, 0.66, 0.28, 0.3, P.pearl);
      m.box(0, 0.27, 0.84, 0.72, 0.05, 0.36, P.gold, { bevel: 0.015 });
      for (let k = 0; k < 5; k++) m.ball((k - 2) * 0.13, 0.37, 0.86, 0.065, tone(paint, 0.95 + k * 0.05), { sides: 9 });
      /* Petals of cloth open from the mast. */
      m.at(0, 1.3, 0.28, { pitch: 20 }, () => {
        // The inner 90 degree pitch lays the cloth flat so its length points outward, and the
        // outer 20 makes it droop. The tip ends near height 0.94 at 1.26 from the centre, right
        // above the lamp at 0.86 and 1.28.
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
      m.ball(0, 0.86, 1.28, 0.06, P.lamp);
    });
    m.drum(0, y + 0.2, 0, 0.16, 1.5, P.gold, { top: 0.1, sides: 10 });
    // This collar has radius 0.32 and covers the inner ends of the petals, which begin 0.28 from
    // the centre at y + 1.48.
    m.drum(0, y + 1.45, 0, 0.32, 0.12, P.gold, { top: 0.2, sides: 12 });
    m.at(0, y + 2.15, 0, () => {
      // The globe's underside is at y + 1.85, clear of the mast's top at y + 1.7, so it hovers.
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
