/** Ships, about 3.4 units long, their bow to +z; y = 0 is the water. */
import { P, tone } from '../studio/palette.js';

/** Half of a ship seen from above, `size` its share of the deck's outline. */
const deck = (size, sharp = 1) => {
  const half = [
    [0.14, 1.68 * sharp],
    [0.34, 1.2],
    [0.5, 0.62],
    [0.57, 0],
    [0.56, -0.7],
    [0.46, -1.36],
    [0.3, -1.5],
  ];
  return [...half, ...half.toReversed().map(([x, y]) => [-x, y])].map(([x, y]) => [x * size, y * (0.4 + 0.6 * size)]);
};

/** A sail full of wind from behind, in stripes; its foot at the origin. */
function sail(m, w, h, paint, stripe) {
  const count = 7;
  for (let i = 0; i < count; i++) {
    const u = (i + 0.5) / count - 0.5;
    m.at(u * w, 0, (1 - 4 * u * u) * w * 0.26, { turn: u * 74 }, () => {
      m.plate(
        [
          [-w / count / 1.7, 0],
          [w / count / 1.7, 0],
          [(w / count / 1.7) * 0.86, h],
          [(-w / count / 1.7) * 0.86, h],
        ],
        0.05,
        i % 2 ? stripe : paint,
        { bevel: 0.012, shade: 0.12 },
      );
    });
  }
}

/**
 * A sailing ship. `hull` and `cloth` are its colours, `masts` one or two; `lamp` hangs a light at the stern, `guns` look out of
 * its sides, and `lean` lays the sails back in degrees, so that one sees them from above.
 */
export function ship(
  m,
  {
    hull = P.navy,
    trim = P.gold,
    cloth = P.ivory,
    stripe = P.teal,
    masts = 1,
    lamp = true,
    guns = false,
    lean = 0,
  } = {},
) {
  for (let i = 0; i < 5; i++)
    m.at(0, -0.2 + i * 0.14, 0, { pitch: 90 }, () =>
      m.plate(deck(0.8 + i * 0.05, 1 + i * 0.02), 0.17, i === 3 ? trim : tone(hull, 0.9 + i * 0.06), {
        bevel: 0.03,
        shade: 0.05,
      }),
    );
  m.at(0, 0.44, 0, { pitch: 90 }, () => m.plate(deck(0.88), 0.06, P.plank, { bevel: 0.01 }));
  for (let i = -2; i <= 2; i++) m.box(i * 0.17, 0.47, -0.1, 0.018, 0.012, 2.3, P.wood, { bevel: 0, shade: 0 });
  /* A raised cabin at the stern, and the bowsprit. */
  m.box(0, 0.42, -1.02, 0.86, 0.34, 0.66, tone(hull, 1.15), { bevel: 0.06 });
  m.box(0, 0.74, -1.02, 0.96, 0.08, 0.76, trim, { bevel: 0.03 });
  for (const x of [-0.24, 0.24]) m.box(x, 0.52, -0.7, 0.16, 0.16, 0.06, P.window, { bevel: 0.02 });
  m.beam([0, 0.45, 1.35], [0, 0.82, 2.1], 0.05, P.wood, { end: 0.03 });
  if (guns)
    for (const side of [-1, 1])
      for (const z of [-0.35, 0.1, 0.55]) m.beam([side * 0.42, 0.3, z], [side * 0.72, 0.3, z], 0.07, P.dark);
  for (const [z, high, wide] of masts > 1
    ? [
        [0.62, 2, 1.16],
        [-0.42, 2.4, 1.34],
      ]
    : [[0.16, 2.5, 1.6]]) {
    m.drum(0, 0.4, z, 0.055, high, P.darkWood, { top: 0.035, sides: 8 });
    m.beam([-wide / 2, high * 0.94, z], [wide / 2, high * 0.94, z], 0.035, P.darkWood);
    m.at(0, 0.72, z + 0.03, { pitch: -lean }, () => sail(m, wide, high * 0.94 - 0.74, cloth, stripe));
    m.at(0.03, high + 0.38, z, { turn: 180 }, () =>
      m.plate(
        [
          [0, 0],
          [0.5, -0.1],
          [0, -0.24],
        ],
        0.03,
        stripe,
        { bevel: 0.006 },
      ),
    );
  }
  if (!lamp) return;
  m.drum(0, 0.8, -1.28, 0.03, 0.3, P.dark, { sides: 6 });
  m.ball(0, 1.16, -1.28, 0.1, P.lamp, { sides: 10 });
}
