/**
 * One description, every view: `portrait`, `ceremony`, `side` and `rear` each turn a hero's description into a cell of a
 * sheet. README.md lists what a description may say.
 */
import { P, mix } from '../../studio/palette.js';
import { BUST, CEREMONY, FULL_FIGURE } from '../../studio/stages.js';
import { drawHead } from './head.js';
import { drawArms, drawCape, drawLegs, drawTorso } from './outfit.js';
import { poseOf } from './poses.js';
import { WEAPONS } from './weapons.js';

const WAIST = 2.5;
const NECK = 4.55;
/** Mesh steps, about three pixels of a finished picture: portraits are seen close. */
const FINE = 0.045;
const COARSE = 0.075;
/** On the small full figures heads are larger, so that one knows them at 50 pixels. */
const FIGURE_HEAD = 1.22;
/** Portraits end at the shoulders: nothing is built below. */
const BUST_EDGE = 3.3;

/**
 * Draws a whole hero on the ground, facing +z. `view` is bust, ceremony, side or rear; any other word keeps the hero's own pose
 * and draws the whole figure with coarse meshes.
 */
export function drawHero(m, hero, view) {
  const pose = poseOf(hero, view);
  const bust = view === 'bust';
  const figure = view === 'side' || view === 'rear';
  const fine = bust || view === 'ceremony' ? FINE : COARSE;
  const from = bust ? BUST_EDGE : view === 'ceremony' ? WAIST : 0.1;
  if (from < WAIST) drawLegs(m, hero, pose, fine);
  const { lean = 0, twist = 0, sway = 0 } = pose;
  m.at(0, WAIST, 0, { turn: twist, pitch: lean, roll: sway }, () =>
    m.at(0, -WAIST, 0, () => {
      drawTorso(m, hero, fine, Math.max(from, 1.8));
      const [right, left] = drawArms(m, hero, pose, fine, from);
      if (hero.outfit.cape) drawCape(m, hero, fine, from);
      hold(m, hero, hero.weapon, right, pose.weapon);
      hold(m, hero, hero.offhand, left, pose.offhand);
      /* The head keeps itself upright while the chest bends. */
      const { turn = 0, pitch = 0, roll = 0 } = pose.head;
      m.at(0, NECK, 0, { turn: turn - twist, pitch: pitch - lean, roll: roll - sway }, () =>
        m.at(0, figure ? 1.14 : 1, 0.05, { scale: (hero.head.size ?? 1) * (figure ? FIGURE_HEAD : 1) }, () =>
          drawHead(m, hero, fine),
        ),
      );
    }),
  );
}

/** Draws a weapon in a hand; in a view without hands `tip` is null. */
function hold(m, { outfit }, weapon, hand, tip = {}) {
  if (!weapon || !tip) return;
  const draw = typeof weapon === 'function' ? weapon : WEAPONS[weapon];
  m.at(hand[0], hand[1], hand[2] + 0.05, tip, () => draw(m, outfit));
}

/** The medallion behind a hero in ceremonial dress; paragons have gems on its rays. */
function drawMedallion(m, { crest, paragon }) {
  m.at(0, 5.2, -2, () => {
    m.at(0, 0, 0, { pitch: 90 }, () => {
      m.drum(0, -0.1, 0, 2.12, 0.12, crest, { sides: 56, bevel: 0.03, shade: 0.1 });
      m.drum(0, 0, 0, 1.62, 0.06, mix(crest, '#ffe6b0', 0.42), { sides: 48, bevel: 0.02, shade: 0.1, glow: 0.22 });
      m.ring(0, 0.05, 0, 2.12, 0.12, P.gold, { sides: 72 });
      m.ring(0, 0.05, 0, 1.64, 0.045, P.gold, { sides: 64 });
    });
    for (let i = 0; i < 24; i++)
      m.at(0, 0, 0, { roll: i * 15 }, () => {
        const long = i % 3 === 0;
        const ray = [
          [-0.16, 0],
          [0.16, 0],
          [0, long ? 0.38 : 0.2],
        ];
        m.at(0, 2.2, 0, () => m.plate(ray, 0.12, long ? P.gold : P.copper, { bevel: 0.03 }));
        if (!long) return;
        m.ball(0, 1.88, 0.12, 0.1, paragon ? P.wonder : P.gold, { sides: 12 });
      });
  });
}

/** Gold for every trim, a cape in the colour of the medallion, ermine, a sash and an order on the chest. */
function inState({ crest, outfit, gear = [] }) {
  const hooded = gear.some((name) => /hood/i.test(name));
  return {
    ...outfit,
    metal: P.gold,
    trim: P.gold,
    fur: outfit.fur ?? '#fbf6ea',
    collar: hooded ? undefined : outfit.collar === 'bow' || outfit.collar === 'leaves' ? outfit.collar : 'ermine',
    cape: mix(crest, '#ffffff', 0.1),
    pattern: 'sash',
    epaulettes: !outfit.pauldrons,
    plate: outfit.plate && mix(outfit.plate, '#ffd98a', 0.4),
    pauldrons: outfit.pauldrons && P.gold,
    back: undefined,
    pack: undefined,
    order: true,
  };
}

/** Where the head of a leaning body lies beside its upright place, `[x, y, z]`. */
function headShift({ lean = 0, twist = 0, sway = 0 }) {
  const [p, t, r] = [lean, twist, sway].map((degrees) => (degrees * Math.PI) / 180);
  const high = NECK + 1 - WAIST;
  const [x, y, z] = [-Math.sin(r) * high, Math.cos(r) * Math.cos(p) * high, Math.cos(r) * Math.sin(p) * high];
  return [x * Math.cos(t) + z * Math.sin(t), y - high, z * Math.cos(t) - x * Math.sin(t)];
}

/** Head and shoulders; the head stays in the middle however the body leans. */
export const portrait = (hero) => ({
  draw(m) {
    const shift = headShift(poseOf(hero, 'bust'));
    m.at(...shift.map((value) => -value), () => drawHero(m, hero, 'bust'));
  },
  stage: { ...BUST, ...hero.framing },
});

/** Down to the waist in ceremonial dress, with the weapon, before a medallion; `dress` changes more of the hero. */
export function ceremony(hero, dress = {}) {
  /* Giants need more room; the waist stays at the lower edge. */
  const width = CEREMONY.width * Math.max(1, hero.build.shoulders / 1.36);
  const draw = (m) => {
    const dressed = { ...hero, outfit: inState(hero), ...dress };
    const [x] = headShift(poseOf(hero, 'ceremony'));
    m.at(-x * 0.8, 0, 0, { turn: -10 }, () => drawHero(m, dressed, 'ceremony'));
    drawMedallion(m, dressed);
  };
  return { draw, stage: { ...CEREMONY, width, ground: 1 - (CEREMONY.width * (1 - CEREMONY.ground)) / width } };
}

/* A little broader than high, the feet at 0.94 of the cell. */
const STOCKY = [1.1, 1, 1.1];
const FIGURE = { ...FULL_FIGURE, width: 8.9, ground: 0.566 };

/** Feathers and crowns need more air: `headroom` shrinks the figure, its feet stay. */
const roomFor = ({ headroom = 1 }) => {
  const width = FIGURE.width * headroom;
  return { ...FIGURE, width, ground: 0.94 - ((0.94 - FIGURE.ground) * FIGURE.width) / width };
};

/** The whole figure looking to the right, never a dead profile. */
export const side = (hero) => ({
  draw: (m) => m.at(0, 0, 0, { turn: 68, scale: STOCKY }, () => drawHero(m, hero, 'side')),
  stage: { ...roomFor(hero), middle: 0.42 },
});

/** The whole figure from behind. */
export const rear = (hero) => ({
  draw: (m) => m.at(0, 0, 0, { turn: 197, scale: STOCKY }, () => drawHero(m, hero, 'rear')),
  stage: roomFor(hero),
});
