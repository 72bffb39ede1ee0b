import type { Label } from '../../ground/records.ts';

export type RelicId = 'compass' | 'ember' | 'aegis' | 'balm' | 'prism' | 'hourglass' | 'crown' | 'wings';

export interface Relic extends Label {
  /** Headquarters level that the first forging asks for. */
  hq: number;
  /** Mastery rank that the first forging asks of any hero. */
  rank: number;
}

export const RELICS: Record<RelicId, Relic> = {
  compass: {
    hq: 2,
    rank: 0,
    fr: 'Boussole d’or',
    en: 'Golden compass',
    descFr: '+8 % de collecte par niveau.',
    descEn: '+8% gathering yield per level.',
  },
  ember: {
    hq: 3,
    rank: 1,
    fr: 'Cœur de braise',
    en: 'Ember heart',
    descFr: '+5 % de puissance par niveau.',
    descEn: '+5% power per level.',
  },
  aegis: {
    hq: 4,
    rank: 1,
    fr: 'Égide de givre',
    en: 'Frost aegis',
    descFr: '+8 % de protection par niveau.',
    descEn: '+8% casualty protection per level.',
  },
  balm: {
    hq: 5,
    rank: 2,
    fr: 'Trousse du voyageur',
    en: 'Traveler’s kit',
    descFr: '+2 points de récupération par niveau.',
    descEn: 'Recover 2 more percentage points of casualties per level.',
  },
  prism: {
    hq: 7,
    rank: 3,
    fr: 'Prisme nocturne',
    en: 'Midnight prism',
    descFr: '+12 % au pouvoir de siège du porteur par niveau.',
    descEn: '+12% wearer siege ability strength per level.',
  },
  hourglass: {
    hq: 9,
    rank: 4,
    fr: 'Sablier des marées',
    en: 'Tidal hourglass',
    descFr: '+10 % de vitesse de recharge du pouvoir en expédition par niveau.',
    descEn: '+10% expedition ability recharge speed per level.',
  },
  crown: {
    hq: 12,
    rank: 5,
    fr: 'Couronne solaire',
    en: 'Solar crown',
    descFr: '+1 noyau par niveau à chaque première tarrowen.',
    descEn: '+1 core per level on each first tarrowen.',
  },
  wings: {
    hq: 15,
    rank: 6,
    fr: 'Ailes célestes',
    en: 'Sky wings',
    descFr: '+10 % de vitesse de marche par niveau.',
    descEn: '+10% march speed per level.',
  },
};

export const MAX_RELIC_LEVEL = 5;
