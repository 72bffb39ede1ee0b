/**
 * The astrolabe on its terrace, in six stages. The game cuts them out of uneven places and sets every stage on the lower edge
 * of its own.
 */
import { goldenDome, orbit } from '../../kit/building.js';
import { person } from '../../kit/people.js';
import { telescope } from '../../kit/things.js';
import { P, tone } from '../../studio/palette.js';
import { DAY } from '../../studio/stages.js';

const PLACES = [
  [0, 0, 400, 336],
  [400, 0, 400, 336],
  [800, 0, 400, 324],
  [0, 336, 400, 464],
  [400, 336, 400, 464],
  [800, 324, 400, 476],
];

/** Round steps; the higher the stage, the finer. */
function steps(m, stage) {
  const fine = stage > 2;
  m.drum(0, 0, 0, 1.62, 0.14, fine ? P.navy : P.darkStone, { sides: 44 });
  m.drum(0, 0.13, 0, 1.48, 0.12, fine ? P.pearl : P.stone, { sides: 44 });
  m.drum(0, 0.24, 0, 1.3, 0.1, fine ? P.pearl : tone(P.stone, 1.08), { sides: 44 });
  if (stage > 1) m.ring(0, 0.34, 0, 1.26, 0.035, P.gold, { sides: 56 });
  m.around(0, 0.33, 0, 12, (i) =>
    m.box(0, 0, 1.1, i % 3 ? 0.05 : 0.09, 0.02, i % 3 ? 0.1 : 0.18, fine ? P.gold : P.wood, { bevel: 0 }),
  );
  return 0.34;
}

/** The instrument: `rings` nested hoops round a heart. */
function sphere(m, y, r, rings, heart) {
  const tilt = [
    [0, 0],
    [90, 0],
    [62, 30],
    [-48, 24],
    [20, -60],
    [-20, 66],
  ];
  for (let i = 0; i < rings; i++)
    m.at(0, y, 0, { turn: 45, pitch: tilt[i][0], roll: tilt[i][1] }, () => {
      m.ring(0, 0, 0, r * (1 - i * 0.09), 0.045 - i * 0.004, i === 3 ? P.wonder : P.gold, { sides: 52 });
      if (i > 1) m.ball(r * (1 - i * 0.09), 0, 0, 0.075, [P.coral, P.teal, P.violet, '#ffd84a'][i % 4], { sides: 14 });
    });
  m.ball(0, y, 0, r * 0.24, heart, { sides: 24 });
}

const SUN = { colour: '#ffd84a', glow: 0.45, night: 1.8 };

function stage(level) {
  return (m) => {
    const y = steps(m, level);
    if (level === 1) {
      /* A sundial of stone, and somebody who reads it. */
      m.drum(0, y, 0, 0.55, 0.35, P.stone, { top: 0.45, sides: 10 });
      m.at(0, y + 0.35, 0, { turn: 45, pitch: 16 }, () => {
        m.drum(0, 0, 0, 0.7, 0.07, P.copper, { sides: 32 });
        m.plate(
          [
            [-0.05, 0],
            [0.4, 0],
            [-0.05, 0.5],
          ],
          0.05,
          P.gold,
        );
      });
      telescope(m, 0.85, y, -0.35, 1.1, 45);
      person(m, 0.35, y, 0.85, P.violet, 170, { scale: 1.25 });
    }
    if (level === 2) {
      m.drum(0, y, 0, 0.4, 0.4, P.stone, { top: 0.3, sides: 10 });
      m.around(0, y, 0, 3, () => m.beam([0, 0.35, 0.3], [0, 0.75, 0.62], 0.045, P.copper));
      sphere(m, y + 1.15, 0.7, 2, P.copper);
      person(m, 0.55, y, 0.85, P.violet, 170, { scale: 1.25, holds: 'board' });
    }
    if (level === 3) {
      m.drum(0, y, 0, 0.5, 0.45, P.pearl, { top: 0.36, sides: 12 });
      m.around(0, y, 0, 4, () => m.beam([0, 0.35, 0.35], [0, 0.75, 0.75], 0.045, P.gold), 45);
      sphere(m, y + 1.2, 0.82, 4, SUN);
      person(m, 0.6, y, 0.9, P.violet, 170, { scale: 1.25, hat: P.gold });
    }
    if (level > 3) {
      /* From here on the instrument stands on a house of its own. */
      const up = y + 0.85;
      m.drum(0, y, 0, 0.98, 0.85, P.pearl, { top: 0.9, sides: 12 });
      m.around(0, y + 0.16, 0, 12, (i) =>
        m.box(0, 0, 0.9, 0.24, 0.48, 0.1, i % 2 ? P.window : P.coolWindow, { bevel: 0.05 }),
      );
      m.drum(0, up - 0.02, 0, 1.02, 0.09, P.gold, { sides: 36 });
      if (level === 4) goldenDome(m, 0, up + 0.06, 0, 0.5, 0.32, P.violet, { ribs: 0 });
      else m.drum(0, up + 0.06, 0, 0.62, 0.32, P.violet, { top: 0.32, sides: 12 });
      m.around(0, up, 0, 4, () => m.beam([0, 0.05, 0.85], [0, 0.85, 0.98], 0.05, P.gold, { end: 0.035 }), 45);
      sphere(m, up + 1.35, 0.98, level + 0, level === 6 ? SUN : { colour: '#c9a4ff', glow: 0.35, night: 1.5 });
      m.around(
        0,
        y,
        0,
        4,
        () => {
          m.drum(0, 0, 1.14, 0.08, 0.62, P.gold, { top: 0.06, sides: 8 });
          if (level > 4) m.crystal(0, 0.62, 1.14, 0.08, 0.32, P.wonder);
          else m.ball(0, 0.68, 1.14, 0.08, P.lamp);
        },
        45,
      );
      person(m, 0.72, y, 0.98, P.violet, 170, { scale: 1.2, hat: P.gold });
    }
    if (level === 6) {
      orbit(m, 0, y + 2.2, 0, 1.3, 0.04, 12, 10);
      orbit(m, 0, y + 2.2, 0, 1.18, 0.025, -16, 6, P.wonder);
      for (let i = 0; i < 12; i++) {
        const a = i * 2.4;
        m.ball(
          Math.sin(a) * 1.2,
          y + 1.5 + (i / 12) * 1.6,
          Math.cos(a) * 1.2,
          0.035,
          { colour: '#fff6c8', glow: 0.8 },
          { sides: 8 },
        );
      }
    }
  };
}

export const sheets = {
  observatory: {
    size: [1200, 800],
    places: PLACES,
    cells: PLACES.map(([, , width, height], i) => {
      const across = 3.5;
      /* The front of the lowest step touches the lower edge. */
      const foot = 1.62 * 0.625 + 0.02;
      return {
        draw: stage(i + 1),
        stage: {
          ...DAY,
          width: across,
          ground: 1 - foot / ((across * height) / width),
          reach: 3.2,
          centre: [0, 1.4, 0],
          fade: 0,
        },
      };
    }),
  },
};
