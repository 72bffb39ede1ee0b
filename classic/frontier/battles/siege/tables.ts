import { skill } from '../../ground/label.ts';
import type { SiegeSkill } from '../../ground/label.ts';
import { newSkills } from '../../progression/paragons/tables.ts';
import type { PowerKind } from './rules.ts';

/** Seconds of a siege, and between two of its alternating exchanges. */
export const SIEGE_TIME = 12;
export const EXCHANGE_TIME = 0.5;
export const EXCHANGES = 24;

/** Points of a combat pool per point of strength. */
export const POOL_FACTOR = 10;

export interface SiegeAbility extends SiegeSkill {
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
