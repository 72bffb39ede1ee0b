/** The little people of the town, about 0.45 units tall: they stay this size in every tier. */
import { P } from '../studio/palette.js';

const HAIR = ['#5a3a28', '#3a2420', '#b4652a', '#e8d8a8'];

/**
 * A townsperson in a coat of one colour, facing `turn` (0 to the lower left, 90 to the lower right). `hat`: 'hair', 'helmet',
 * 'straw' or 'cap', or a paint for hair; `holds`: 'tool', 'spear', 'board'.
 */
export function person(
  m,
  x,
  y,
  z,
  coat,
  turn = 45,
  { hat = 'hair', holds, scale = 1, seed = Math.round(x * 31 + z * 17) } = {},
) {
  const pick = Math.abs(seed);
  m.at(x, y, z, { turn, scale }, () => {
    for (const side of [-1, 1]) m.drum(side * 0.035, 0, 0, 0.032, 0.13, P.dark, { sides: 7, bevel: 0.01 });
    m.lathe(
      0,
      0.09,
      0,
      [
        [0.075, 0],
        [0.085, 0.07],
        [0.075, 0.15],
        [0.04, 0.22],
        [0, 0.23],
      ],
      coat,
      { sides: 10, smooth: true, shade: 0.3 },
    );
    for (const side of [-1, 1]) {
      m.beam([side * 0.07, 0.27, 0], [side * 0.1, 0.16, 0.04], 0.025, coat, { sides: 7 });
      m.ball(side * 0.102, 0.145, 0.045, 0.026, P.skin[pick % 4], { sides: 9 });
    }
    m.ball(0, 0.38, 0, 0.078, P.skin[pick % 4], { sides: 12 });
    if (hat === 'helmet') {
      m.dome(0, 0.385, -0.005, 0.092, 0.085, P.steel, { sides: 12 });
      m.ring(0, 0.387, -0.005, 0.09, 0.012, P.gold);
    } else if (hat === 'straw') {
      m.drum(0, 0.42, 0, 0.14, 0.015, P.canvas, { sides: 12, bevel: 0 });
      m.dome(0, 0.425, 0, 0.075, 0.06, P.canvas, { sides: 10 });
    } else if (hat === 'cap') {
      m.dome(0, 0.39, -0.005, 0.086, 0.075, coat, { sides: 12 });
      m.box(0, 0.4, 0.075, 0.1, 0.015, 0.07, coat, { bevel: 0.005 });
    } else m.dome(0, 0.383, -0.008, 0.086, 0.078, hat === 'hair' ? HAIR[pick % 4] : hat, { sides: 10 });
    if (holds === 'spear') {
      m.drum(0.12, 0, 0.06, 0.012, 0.62, P.darkWood, { sides: 6, bevel: 0 });
      m.cone(0.12, 0.6, 0.06, 0.03, 0.1, P.silver, { sides: 5 });
    }
    if (holds === 'tool') {
      m.beam([0.1, 0.1, 0.05], [0.14, 0.34, 0.1], 0.012, P.wood);
      m.box(0.14, 0.31, 0.1, 0.05, 0.05, 0.12, P.steel, { bevel: 0.01 });
    }
    if (holds === 'board') m.box(0.02, 0.16, 0.1, 0.13, 0.15, 0.02, P.white, { bevel: 0.005 });
  });
}
