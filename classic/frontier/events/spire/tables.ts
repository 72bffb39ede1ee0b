export const HOUSES = 10;
export const FLOORS = 10;

/** Fights in a row that clear a floor. */
export const ROUNDS = 3;

/** Cleared floors a calendar day that pay extra sparks, and how many. */
export const DAILY_BONUSES = 3;
export const DAILY_DUST = 4;

/** What the rivals of each house bring to every fight; the houses follow the order of the hero bonds. */
export const effects = [
  { fr: 'Bouclier initial au premier rang', en: 'Opening shield on the front row' },
  { fr: 'Énergie de départ pour tous', en: 'Starting energy for everyone' },
  { fr: 'Vitalité accrue', en: 'Extra health' },
  { fr: 'Pouvoirs renforcés', en: 'Stronger skills' },
  { fr: 'Dernier adversaire colossal', en: 'Giant final opponent' },
  { fr: 'Attaques rapides', en: 'Fast attacks' },
  { fr: 'Bouclier initial pour tous', en: 'Opening shield for everyone' },
  { fr: 'Deuxième rang renforcé', en: 'Stronger back row' },
  { fr: 'Premier rang rapide', en: 'Fast front row' },
  { fr: 'Pouvoirs et vitalité accrus', en: 'Stronger skills and health' },
] as const;

export type BoonId = 'camp' | 'return' | 'charge' | 'aegis' | 'speed' | 'power';

/** French name, English name, French text, English text. */
export const boons: Readonly<Record<BoonId, readonly [string, string, string, string]>> = {
  camp: ['Bivouac', 'Camp', 'Soigne 45 % des PV maximum des survivants.', 'Heal survivors by 45% of maximum HP.'],
  return: [
    'Rappel',
    'Return',
    'Ranime un héros à 75 % et soigne les survivants de 15 %.',
    'Revive one hero at 75% and heal survivors by 15%.',
  ],
  charge: [
    'Impulsion',
    'Surge',
    'Commence chaque combat avec 60 points d’énergie de plus.',
    'Start each fight with 60 extra energy.',
  ],
  aegis: [
    'Bastion',
    'Bastion',
    'Commence chaque combat avec un bouclier de 35 % des PV maximum.',
    'Start each fight with a shield worth 35% of max HP.',
  ],
  speed: [
    'Élan',
    'Momentum',
    'Réduit de 0,3 s le délai entre attaques, jusqu’à 0,5 s.',
    'Reduce time between attacks by 0.3 s, down to 0.5 s.',
  ],
  power: [
    'Ferveur',
    'Fervour',
    'Augmente de 35 % les dégâts des attaques et la puissance des pouvoirs.',
    'Increase attack damage and skill strength by 35%.',
  ],
};

/** The two boons beside the healing one are neighbours in this circle. */
export const CYCLE: readonly BoonId[] = ['charge', 'aegis', 'speed', 'power'];
