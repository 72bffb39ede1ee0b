/** What heroes hold: drawn upright with the grip at the origin. Add new ones here. */
import { P } from '../../studio/palette.js';

const WOOD = '#6e4630';
const GUNMETAL = '#4a5568';

export const WEAPONS = {
  hammer(m, { metal, gem = P.molten }) {
    m.drum(0, -2.6, 0, 0.1, 5.2, WOOD, { sides: 10 });
    m.box(0, 2.2, 0, 0.9, 0.9, 1.5, '#7d8796', { metal: 0.4, rough: 0.4, bevel: 0.12 });
    m.box(0, 2.12, 0, 1, 1.06, 0.3, metal, { bevel: 0.05 });
    for (const side of [-1, 1]) m.box(0, 2.28, side * 0.78, 0.74, 0.74, 0.12, metal, { bevel: 0.04 });
    m.ball(-0.5, 2.65, 0, 0.13, gem, { glow: 0.6 });
  },
  axe(m, { metal }) {
    m.drum(0, -2.2, 0, 0.09, 4.6, WOOD, { sides: 10 });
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
    m.crystal(0, 2.45, 0, 0.24, 1, gem, { glow: 0.5 });
    m.drum(0, 2.2, 0, 0.1, 0.25, metal, { top: 0.16, sides: 10 });
  },
  spear(m, { metal, gem }) {
    m.drum(0, -2.6, 0, 0.07, 5.4, P.dark, { sides: 10 });
    m.at(0, 2.8, 0, () => {
      m.plate(
        [
          [0, 1.25],
          [0.3, 0.35],
          [0.12, 0],
          [-0.12, 0],
          [-0.3, 0.35],
        ],
        0.14,
        gem,
        { bevel: 0.05, glow: 0.4, rough: 0.2 },
      );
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
  sabre(m, { metal }) {
    m.drum(0, -0.3, 0, 0.09, 0.6, WOOD, { sides: 10 });
    m.at(0, 0.3, 0, () =>
      m.plate(
        [
          [-0.12, 0],
          [0.14, 0],
          [0.2, 1.2],
          [0.1, 2.3],
          [-0.15, 2.95],
          [-0.1, 1.4],
        ],
        0.1,
        '#dfe8ee',
        { metal: 0.4, rough: 0.25 },
      ),
    );
    m.ring(0, 0.3, 0, 0.24, 0.06, metal);
    m.ball(0, -0.35, 0, 0.13, metal);
  },
  rifle(m, { metal }) {
    m.box(0, -1.1, 0, 0.2, 1.2, 0.38, WOOD, { bevel: 0.07 });
    m.box(0, 0, 0, 0.24, 1.1, 0.32, GUNMETAL, { bevel: 0.06 });
    m.drum(0, 1, 0, 0.09, 1.9, GUNMETAL, { top: 0.07, sides: 10, metal: 0.4 });
    m.drum(0, 2.7, 0, 0.12, 0.3, metal, { sides: 10 });
    m.drum(0, 0.25, 0.3, 0.11, 0.8, metal, { sides: 12 });
    m.drum(0, 1.03, 0.3, 0.11, 0.1, P.wonder, { top: 0.13, sides: 12 });
  },
  wrench(m, { metal }) {
    m.box(0, -0.6, 0, 0.2, 2.1, 0.14, '#9aa6b4', { metal: 0.4, rough: 0.35, bevel: 0.05 });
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
    m.at(0, 1.65, 0, () => m.plate(jaws, 0.22, metal, { bevel: 0.05 }));
  },
  book(m, { metal, gem }) {
    m.at(0, 0.1, 0.1, { pitch: 20 }, () => {
      m.box(0, 0, 0, 0.9, 1.15, 0.24, '#f6ecd4', { bevel: 0.04 });
      for (const side of [-1, 1])
        m.box(0, -0.04, side * 0.15, 0.98, 1.23, 0.07, gem ?? P.teal, { bevel: 0.03, glow: 0 });
      m.ball(0, 0.55, 0.2, [0.16, 0.16, 0.06], metal);
    });
  },
};
