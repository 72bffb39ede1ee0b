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

/** Opening shields of the houses that bring one, percent of full life. */
export const SHIELDS = { front: 35, everyone: 20 } as const;

export type BoonId = 'camp' | 'return' | 'charge' | 'aegis' | 'speed' | 'power';

/** What the boons give: per cent, or points of energy. */
export const BOON = { camp: 45, return: { revive: 75, heal: 15 }, charge: 60, aegis: 35, power: 35 } as const;

/** French name, English name, French text, English text. */
export const boons: Readonly<Record<BoonId, readonly [string, string, string, string]>> = {
  camp: [
    'Bivouac',
    'Camp',
    `Soigne ${BOON.camp} % des PV maximum des survivants.`,
    `Heal survivors by ${BOON.camp}% of maximum HP.`,
  ],
  return: [
    'Rappel',
    'Return',
    `Ranime un héros à ${BOON.return.revive} % et soigne les survivants de ${BOON.return.heal} %.`,
    `Revive one hero at ${BOON.return.revive}% and heal survivors by ${BOON.return.heal}%.`,
  ],
  charge: [
    'Impulsion',
    'Surge',
    `Commence chaque combat avec ${BOON.charge} points d’énergie de plus.`,
    `Start each fight with ${BOON.charge} extra energy.`,
  ],
  aegis: [
    'Bastion',
    'Bastion',
    `Commence chaque combat avec un bouclier de ${BOON.aegis} % des PV maximum.`,
    `Start each fight with a shield worth ${BOON.aegis}% of max HP.`,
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
    `Augmente de ${BOON.power} % les dégâts des attaques et la puissance des pouvoirs.`,
    `Increase attack damage and skill strength by ${BOON.power}%.`,
  ],
};

/** The two boons beside the healing one are neighbours in this circle. */
export const CYCLE: readonly BoonId[] = ['charge', 'aegis', 'speed', 'power'];

/** Part of their full life that survivors regain between two fights. */
export const RECOVERY = 0.12;
