import { type SiegeSkill, skill } from '../../ground/label.ts';
import { newSkills } from '../../progression/paragons/tables.ts';
import type { PowerKind } from './rules.ts';

/** Seconds of a siege, and between two of its alternating exchanges. */
export const SIEGE_TIME = 12;
export const EXCHANGE_TIME = 0.5;
export const EXCHANGES = 24;

/** Points of a combat pool per point of strength. */
export const POOL_FACTOR = 10;

interface SiegeAbility extends SiegeSkill {
  kind: PowerKind;
}

/** The 30 hero siege abilities: the paragons first, then the eighteen campaign heroes. */
export const SIEGE_SKILLS = {
  ...newSkills(skill),
  nova: skill('burst', 0.16, 'Éruption', 'Eruption', 'Frappe directe puissante.', 'Heavy direct damage.'),
  bram: skill(
    'shield',
    0.16,
    'Bastion',
    'Bastion',
    'Ajoute une protection à toute la ligne.',
    'Shield the whole line.',
  ),
  iris: skill('heal', 0.23, 'Secours', 'Relief', 'Restaure la résistance perdue.', 'Restore lost strength.'),
  volt: skill(
    'burst',
    0.13,
    'Cascade',
    'Cascade',
    'Plus fort contre plusieurs armées.',
    'Stronger against several armies.',
  ),
  nyx: skill(
    'burst',
    0.14,
    'Embuscade',
    'Ambush',
    'Dégâts accrus en début de combat.',
    'Extra damage early in battle.',
  ),
  atlas: skill('burst', 0.15, 'Percée', 'Breakthrough', 'Plus puissant en attaque.', 'Stronger on offense.'),
  rex: skill('burst', 0.14, 'Ruée', 'Rush', 'Plus fort si ton camp est affaibli.', 'Stronger when your side is hurt.'),
  mei: skill(
    'shield',
    0.13,
    'Réserves',
    'Reserves',
    'Protection renforcée en groupe.',
    'Stronger protection in a group.',
  ),
  orion: skill(
    'burst',
    0.13,
    'Traque',
    'Pursuit',
    'Plus fort contre les unités affaiblies.',
    'Stronger against weakened units.',
  ),
  sol: skill(
    'heal',
    0.18,
    'Aurore',
    'Daybreak',
    'Soins renforcés sous la moitié de la résistance.',
    'Extra healing below half strength.',
  ),
  echo: skill(
    'shield',
    0.12,
    'Résonance',
    'Resonance',
    'Protection amplifiée par les héros alliés.',
    'Protection grows with allied heroes.',
  ),
  flint: skill(
    'burst',
    0.13,
    'Fracture',
    'Fracture',
    'Dégâts accrus contre une défense renforcée.',
    'Extra damage against reinforced defenses.',
  ),
  jade: skill(
    'heal',
    0.19,
    'Relève',
    'Relief team',
    'Soins renforcés avec des renforts.',
    'Extra recovery with allied contingents.',
  ),
  odin: skill('shield', 0.15, 'Rempart', 'Rampart', 'Protection renforcée en défense.', 'Extra protection on defense.'),
  sky: skill(
    'burst',
    0.15,
    'Point faible',
    'Weak spot',
    'Frappe plus fort contre un camp plus puissant.',
    'Hits harder against a stronger side.',
  ),
  axel: skill(
    'burst',
    0.14,
    'Accélération',
    'Overdrive',
    'Puissance croissante au fil du combat.',
    'Gains power as battle progresses.',
  ),
  luna: skill(
    'burst',
    0.14,
    'Prisme',
    'Prism',
    'Dégâts amplifiés par les héros alliés.',
    'Damage grows with allied heroes.',
  ),
  titan: skill(
    'burst',
    0.15,
    'Choc',
    'Impact',
    'Dégâts accrus face à une grande garnison.',
    'Extra damage against a large garrison.',
  ),
} as Record<string, SiegeAbility>;

/** A burst takes at most this share of the enemy's maximum. */
export const BURST_CAP = 0.24;
/** An ability that a volley sets off, beside one cast by hand. */
export const AUTOMATIC = 0.42;

/** What each level, skill level, star and gear level of a hero adds to its ability, and the most that they add. */
export const TRAINING = { level: 0.018, skill: 0.04, star: 0.035, gear: 0.012, most: 0.8 };

/** What makes an ability stronger: the side, who else fights, how the pools stand, or the time. */
export type Occasion =
  | 'attacking'
  | 'defending'
  | 'grouped'
  | 'severalFoes'
  | 'manyFoes'
  | 'outmatched'
  | 'weakened'
  | 'early'
  | 'late'
  | 'ownLosses'
  | 'enemyLosses'
  | 'perAlly'
  | 'perFoe'
  | 'perHero';

/** Enemy troops beyond which a garrison counts as large. */
export const LARGE_GARRISON = 30;
/** A camp below this share of its maximum is weakened. */
export const WEAKENED = 0.5;
/** Siege seconds that count as the opening. */
export const OPENING_TIME = 5;

/** The share that an occasion adds to an ability, and the most of it. Heroes without an entry are always the same. */
export const SITUATIONS: Record<string, { occasion: Occasion; gain: number; most?: number }> = {
  sylva: { occasion: 'grouped', gain: 0.45 },
  copper: { occasion: 'defending', gain: 0.4 },
  neve: { occasion: 'weakened', gain: 0.5 },
  prism: { occasion: 'severalFoes', gain: 0.5 },
  cinder: { occasion: 'late', gain: 0.55 },
  helios: { occasion: 'outmatched', gain: 0.45 },
  mako: { occasion: 'perAlly', gain: 0.15, most: 0.6 },
  patch: { occasion: 'ownLosses', gain: 0.65 },
  spark: { occasion: 'early', gain: 0.5 },
  rook: { occasion: 'defending', gain: 0.5 },
  saffron: { occasion: 'perHero', gain: 0.07, most: 0.6 },
  nimbus: { occasion: 'enemyLosses', gain: 0.65 },
  volt: { occasion: 'perFoe', gain: 0.2, most: 0.6 },
  nyx: { occasion: 'early', gain: 0.5 },
  atlas: { occasion: 'attacking', gain: 0.35 },
  rex: { occasion: 'ownLosses', gain: 0.6 },
  mei: { occasion: 'grouped', gain: 0.5 },
  orion: { occasion: 'enemyLosses', gain: 0.65 },
  sol: { occasion: 'weakened', gain: 0.55 },
  echo: { occasion: 'perHero', gain: 0.08, most: 0.65 },
  flint: { occasion: 'severalFoes', gain: 0.55 },
  jade: { occasion: 'grouped', gain: 0.45 },
  odin: { occasion: 'defending', gain: 0.45 },
  sky: { occasion: 'outmatched', gain: 0.45 },
  axel: { occasion: 'late', gain: 0.55 },
  luna: { occasion: 'perHero', gain: 0.07, most: 0.6 },
  titan: { occasion: 'manyFoes', gain: 0.4 },
};
