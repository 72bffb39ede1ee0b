/*
 * Defines the relics as constant tables: what a level of each one adds, what its first forging
 * asks for, and its names and descriptions in French and English. The descriptions are built from
 * the gains when the module loads, so a changed gain also changes the wording that players read.
 * No bonus is computed here.
 */
import type { Label } from '../../ground/records.ts';

export type RelicId = 'compass' | 'ember' | 'aegis' | 'balm' | 'prism' | 'hourglass' | 'crown' | 'wings';

interface Relic extends Label {
  /** Headquarters level that the first forging asks for. */
  hq: number;
  /** Mastery rank that the first forging asks of any hero. */
  rank: number;
}

/** What each level of a worn relic adds: per cent, percentage points, or crystals for the crown. */
export const RELIC_GAINS = {
  compass: 8,
  ember: 5,
  aegis: 8,
  balm: 2,
  prism: 12,
  hourglass: 10,
  crown: 1,
  wings: 10,
} as const satisfies Record<RelicId, number>;
const GAINS = RELIC_GAINS;

/**
 * The Record type makes the compiler demand an entry for each relic id. From compass to wings the
 * headquarters level climbs from 2 to 15 and the mastery rank from 0 to 6, and neither falls on
 * the way.
 */
export const RELICS: Record<RelicId, Relic> = {
  compass: {
    hq: 2,
    rank: 0,
    fr: 'Boussole d’or',
    en: 'Golden compass',
    descFr: `+${GAINS.compass} % de collecte par niveau.`,
    descEn: `+${GAINS.compass}% gathering yield per level.`,
  },
  ember: {
    hq: 3,
    rank: 1,
    fr: 'Cœur de braise',
    en: 'Ember heart',
    descFr: `+${GAINS.ember} % de puissance par niveau.`,
    descEn: `+${GAINS.ember}% power per level.`,
  },
  aegis: {
    hq: 4,
    rank: 1,
    fr: 'Égide de givre',
    en: 'Frost aegis',
    descFr: `+${GAINS.aegis} % de protection par niveau.`,
    descEn: `+${GAINS.aegis}% casualty protection per level.`,
  },
  balm: {
    hq: 5,
    rank: 2,
    fr: 'Trousse du voyageur',
    en: 'Traveler’s kit',
    descFr: `+${GAINS.balm} points de récupération par niveau.`,
    descEn: `Recover ${GAINS.balm} more percentage points of casualties per level.`,
  },
  prism: {
    hq: 7,
    rank: 3,
    fr: 'Prisme nocturne',
    en: 'Midnight prism',
    descFr: `+${GAINS.prism} % au pouvoir de siège du porteur par niveau.`,
    descEn: `+${GAINS.prism}% wearer siege ability strength per level.`,
  },
  hourglass: {
    hq: 9,
    rank: 4,
    fr: 'Sablier des marées',
    en: 'Tidal hourglass',
    descFr: `+${GAINS.hourglass} % de vitesse de recharge du pouvoir en expédition par niveau.`,
    descEn: `+${GAINS.hourglass}% expedition ability recharge speed per level.`,
  },
  crown: {
    hq: 12,
    rank: 5,
    fr: 'Couronne solaire',
    en: 'Solar crown',
    descFr: `+${GAINS.crown} noyau par niveau à chaque première tarrowen.`,
    descEn: `+${GAINS.crown} core per level on each first tarrowen.`,
  },
  wings: {
    hq: 15,
    rank: 6,
    fr: 'Ailes célestes',
    en: 'Sky wings',
    descFr: `+${GAINS.wings} % de vitesse de marche par niveau.`,
    descEn: `+${GAINS.wings}% march speed per level.`,
  },
};

/**
 * With the gains above, a compass at this level gives 5 × 8 = 40 per cent, and a crown gives 5
 * cores on each first tarrowen.
 */
export const MAX_RELIC_LEVEL = 5;
