/**
 * The astrolabe on its terrace, in six stages. The game cuts them out of uneven places and sets every stage on the lower edge
 * of its own.
 */
import { goldenDome, orbit } from '../../kit/building.js';
import { star } from '../../kit/town/monuments.js';
import { person } from '../../kit/people.js';
import { telescope } from '../../kit/things.js';
import { P, tone } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

/** How flat the ground looks from above. */
const SQUEEZE = 0.625;

const PLACES = [
  [0, 0, 400, 336],
  [400, 0, 400, 336],
  [800, 0, 400, 324],
  [0, 336, 400, 464],
  [400, 336, 400, 464],
  [800, 324, 400, 476],
];

const FOOT = 1.22;

/** Round steps; the higher the stage, the finer. */
function steps(m, level) {
  const fine = level > 2;
  m.drum(0, 0, 0, FOOT, 0.12, fine ? P.navy : P.darkStone, { sides: 44 });
  m.drum(0, 0.11, 0, FOOT - 0.1, 0.1, fine ? P.pearl : P.stone, { sides: 44 });
  m.drum(0, 0.2, 0, FOOT - 0.22, 0.08, fine ? P.pearl : tone(P.stone, 1.08), { sides: 44 });
  m.ring(0, 0.28, 0, FOOT - 0.25, 0.028, level > 1 ? P.gold : P.copper, { sides: 56 });
  m.around(0, 0.27, 0, 12, (i) =>
    m.box(0, 0, FOOT - 0.38, i % 3 ? 0.04 : 0.07, 0.018, i % 3 ? 0.08 : 0.14, fine ? P.gold : P.wood, { bevel: 0 }),
  );
  return 0.28;
}

const WORLDS = [P.coral, P.teal, P.violet, '#ffd84a'];
/** How each hoop of the instrument is tipped: pitch and roll. */
const HOOPS = [
  [0, 8],
  [90, 0],
  [62, 30],
  [-48, 24],
  [20, -60],
  [-20, 66],
];

/** The instrument: nested hoops round a heart, with small worlds on them. */
function sphere(m, y, r, hoops, heart) {
  m.at(0, y, 0, { turn: 30 }, () => {
    for (let i = 0; i < hoops; i++)
      m.at(0, 0, 0, { pitch: HOOPS[i][0], roll: HOOPS[i][1] }, () => {
        const radius = r * (1 - i * 0.085);
        m.ring(0, 0, 0, radius, 0.042 - i * 0.003, i === 3 ? P.wonder : i % 2 ? P.copper : P.gold, { sides: 52 });
        m.ball(radius, 0, 0, 0.07, WORLDS[i % 4], { sides: 14 });
      });
    m.ball(0, 0, 0, r * 0.25, heart, { sides: 24 });
  });
}

const SUN = { colour: '#ffd84a', glow: 0.35, night: 1.8 };
const reader = (m, y, hat) => person(m, 0.42, y, 0.74, P.violet, 190, { scale: 1.05, hat });

const STAGES = [
  /** I: a sundial of copper, and somebody who reads it. */
  function sundial(m, y) {
    m.drum(0, y, 0, 0.42, 0.5, P.stone, { top: 0.34, sides: 10 });
    m.at(0, y + 0.52, 0, { turn: 45, pitch: 24 }, () => {
      m.drum(0, 0, 0, 0.62, 0.08, P.copper, { sides: 36 });
      m.drum(0, 0.075, 0, 0.53, 0.02, P.ivory, { sides: 36 });
      m.around(0, 0.09, 0, 12, (i) => m.box(0, 0, 0.43, 0.035, 0.015, i % 3 ? 0.08 : 0.14, P.navy, { bevel: 0 }));
      m.at(0, 0.08, 0, { turn: 90 }, () =>
        m.plate(
          [
            [-0.32, 0],
            [0.34, 0],
            [-0.32, 0.52],
          ],
          0.06,
          P.gold,
          { bevel: 0.015 },
        ),
      );
    });
    telescope(m, 0.66, y, -0.42, 1.15, 45);
    reader(m, y);
  },
  /** II: the first two hoops. */
  function hoops(m, y) {
    m.drum(0, y, 0, 0.38, 0.34, P.stone, { top: 0.26, sides: 10 });
    m.around(0, y + 0.3, 0, 3, () => m.beam([0, 0, 0.2], [0, 0.32, 0.52], 0.04, P.wood), 30);
    sphere(m, y + 1.02, 0.66, 2, P.copper);
    reader(m, y);
  },
  /** III: gold, a sun in its middle. */
  function sunInTheMiddle(m, y) {
    m.drum(0, y, 0, 0.42, 0.3, P.pearl, { top: 0.3, sides: 12 });
    m.around(0, y + 0.25, 0, 4, () => m.beam([0, 0, 0.24], [0, 0.34, 0.56], 0.04, P.gold), 45);
    sphere(m, y + 0.94, 0.62, 4, SUN);
    reader(m, y, P.gold);
  },
  (m, y) => house(m, y, 4, { colour: '#c9a4ff', glow: 0.3, night: 1.5 }),
  (m, y) => house(m, y, 5, P.wonder),
  /** VI: everything turns, and stars come to look. */
  function wonder(m, y) {
    house(m, y, 6, SUN);
    orbit(m, 0, y + 1.95, 0, 1.28, 0.035, 12, 10);
    orbit(m, 0, y + 1.95, 0, 1.14, 0.022, -16, 6, P.wonder);
    for (let i = 0; i < 14; i++) {
      const a = i * 2.4;
      m.at(Math.sin(a) * 1.1, y + 1.3 + (i / 14) * 1.6, Math.cos(a) * 1.1, { turn: 45 }, () =>
        m.plate(star(0.06), 0.03, { colour: '#fff0b0', glow: 0.6, night: 2 }, { bevel: 0 }),
      );
    }
  },
];

/** From stage IV the instrument stands on a round house of its own. */
function house(m, y, level, heart) {
  const top = y + 0.72;
  m.drum(0, y, 0, 0.82, 0.72, P.pearl, { top: 0.76, sides: 16 });
  m.around(0, y + 0.14, 0, 12, (i) =>
    m.box(0, 0, 0.77, 0.2, 0.4, 0.09, i % 2 ? P.window : P.coolWindow, { bevel: 0.05 }),
  );
  m.drum(0, top - 0.02, 0, 0.88, 0.08, P.gold, { sides: 36 });
  m.drum(0, top + 0.05, 0, 0.8, 0.05, P.violet, { sides: 36, bevel: 0.02 });
  goldenDome(m, 0, top + 0.08, 0, 0.34, 0.2, level > 4 ? P.gold : P.pearl, { ribs: 0 });
  m.around(0, top + 0.06, 0, 4, () => m.beam([0, 0, 0.7], [0, 0.62, 0.8], 0.04, P.gold, { end: 0.028 }), 45);
  sphere(m, top + 1.16, 0.86, level, heart);
  m.around(
    0,
    y,
    0,
    4,
    () => {
      m.drum(0, 0, 0.9, 0.06, 0.46, P.gold, { top: 0.045, sides: 8 });
      if (level > 4) m.crystal(0, 0.46, 0.9, 0.06, 0.26, P.wonder);
      else m.ball(0, 0.51, 0.9, 0.06, P.lamp);
    },
    45,
  );
  reader(m, y, P.gold);
}

export const sheets = {
  observatory: {
    size: [1200, 800],
    places: PLACES,
    cells: PLACES.map(([, , width, height], i) => {
      const across = 2.95;
      /* The front of the lowest step touches the lower edge. */
      const foot = FOOT * SQUEEZE + 0.02;
      return {
        draw: (m) => STAGES[i](m, steps(m, i + 1)),
        stage: {
          ...DAY,
          width: across,
          ground: 1 - foot / ((across * height) / width),
          reach: 2.8,
          centre: [0, 1.4, 0],
        },
      };
    }),
  },
};
