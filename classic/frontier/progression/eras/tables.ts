/*
 * Holds the numbers and the French and English texts of the eras and their charters. ERAS assigns
 * the charters to headquarters levels, CHARTER_GAINS sets their strength, and CHARTERS writes
 * those same gains into its descriptions, so a changed gain shows up in the text as well. The
 * rules read the levels, gains, cost and lock time from here, and the screens read the labels.
 */
import { grouped } from '../../../../shared/typography.ts';
import type { Label } from '../../ground/records.ts';

/**
 * CHARTER_GAINS and CHARTERS must both cover this union, so a new id does not compile until it has
 * a gain and a text. Nothing checks in the same way that ERAS offers it.
 */
export type CharterId =
  | 'gardens'
  | 'mills'
  | 'builders'
  | 'schools'
  | 'convoys'
  | 'hospices'
  | 'guilds'
  | 'observatories'
  | 'prisms'
  | 'foundries'
  | 'fleet'
  | 'sanctuary';

/**
 * A commander's charters and charterUntil are indexed by an era's position in ERAS, so inserting
 * or reordering eras would attach existing choices to other eras. The levels must also rise along
 * the list, because eraFor counts the entries reached: headquarters 12 meets 1, 4 and 8, and three
 * entries make era 2.
 */
interface Era {
  /** Headquarters level that opens the era. */
  hq: number;
  fr: string;
  en: string;
  /** The two charters of which the town adopts one. */
  choices: [CharterId, CharterId];
}

/** A town's eras; the position is the era's number. */
export const ERAS: Era[] = [
  { hq: 1, fr: 'Camp fortifié', en: 'Fortified camp', choices: ['gardens', 'mills'] },
  { hq: 4, fr: 'Avant-poste industriel', en: 'Industrial outpost', choices: ['builders', 'schools'] },
  { hq: 8, fr: 'Citadelle', en: 'Citadel', choices: ['convoys', 'hospices'] },
  { hq: 13, fr: 'Métropole solaire', en: 'Solar metropolis', choices: ['guilds', 'observatories'] },
  { hq: 18, fr: 'Capitale de cristal', en: 'Crystal capital', choices: ['prisms', 'foundries'] },
  { hq: 23, fr: 'Palais orbital', en: 'Orbital palace', choices: ['fleet', 'sanctuary'] },
];

/** What an adopted charter adds, per cent or percentage points. */
export const CHARTER_GAINS = {
  gardens: 25,
  mills: 25,
  builders: 20,
  schools: 25,
  convoys: 30,
  hospices: 8,
  guilds: 35,
  observatories: 40,
  prisms: 50,
  foundries: -25,
  fleet: 20,
  sanctuary: 25,
} as const satisfies Record<CharterId, number>;
/**
 * The rules turn these numbers into shares through bonus(): 25 becomes 0.25, and the foundries'
 * −25 becomes −0.25, a reduction.
 */
const GAINS = CHARTER_GAINS;

/** Food and metal that the sanctuary keeps from a breach beyond the vault. */
export const SANCTUARY_STOCK = 5000;

/**
 * The texts are put together once, when the module loads. The foundries' gain is negated here
 * because the wording already says that the cost falls, so the player reads 25 and not a double
 * minus. The sanctuary's stock is formatted for each language; the English text shows 5,000.
 */
export const CHARTERS: Record<CharterId, Label> = {
  gardens: {
    fr: 'Jardins publics',
    en: 'Public gardens',
    descFr: `+${GAINS.gardens} % de production de vivres.`,
    descEn: `+${GAINS.gardens}% food production.`,
  },
  mills: {
    fr: 'Forges municipales',
    en: 'Municipal forges',
    descFr: `+${GAINS.mills} % de production de métal.`,
    descEn: `+${GAINS.mills}% metal production.`,
  },
  builders: {
    fr: 'Compagnons bâtisseurs',
    en: 'Master builders',
    descFr: `+${GAINS.builders} % de vitesse sur les nouveaux chantiers.`,
    descEn: `+${GAINS.builders}% speed on new construction.`,
  },
  schools: {
    fr: 'Écoles publiques',
    en: 'Public schools',
    descFr: `+${GAINS.schools} % de vitesse pour les nouvelles recherches.`,
    descEn: `+${GAINS.schools}% speed on new research.`,
  },
  convoys: {
    fr: 'Convois marchands',
    en: 'Trade convoys',
    descFr: `+${GAINS.convoys} % au rendement des collectes.`,
    descEn: `+${GAINS.convoys}% gathering yield.`,
  },
  hospices: {
    fr: 'Hôpitaux de campagne',
    en: 'Field hospitals',
    descFr: `+${GAINS.hospices} points de récupération après les combats.`,
    descEn: `Recover ${GAINS.hospices} percentage points more casualties after battles.`,
  },
  guilds: {
    fr: 'Guildes de formation',
    en: 'Training guilds',
    descFr: `+${GAINS.guilds} % de vitesse de formation et de promotion des troupes.`,
    descEn: `+${GAINS.guilds}% speed for troop training and promotions.`,
  },
  observatories: {
    fr: 'Observatoires',
    en: 'Observatories',
    descFr: `+${GAINS.observatories} % aux gains d’expérience des héros.`,
    descEn: `+${GAINS.observatories}% hero experience gains.`,
  },
  prisms: {
    fr: 'Prismes solaires',
    en: 'Solar prisms',
    descFr: `+${GAINS.prisms} % de noyaux pour chaque nouveau cycle de raffinage.`,
    descEn: `+${GAINS.prisms}% cores from each new refining cycle.`,
  },
  foundries: {
    fr: 'Fonderies de précision',
    en: 'Precision foundries',
    descFr: `−${-GAINS.foundries} % de métal pour forger les reliques.`,
    descEn: `Relics cost ${-GAINS.foundries}% less metal to forge.`,
  },
  fleet: {
    fr: 'Flotte orbitale',
    en: 'Orbital fleet',
    descFr: `+${GAINS.fleet} % de puissance en expédition et en siège.`,
    descEn: `+${GAINS.fleet}% expedition and siege power.`,
  },
  sanctuary: {
    fr: 'Sanctuaire',
    en: 'Sanctuary',
    descFr: `+${GAINS.sanctuary} % à la puissance de la garnison locale et ${grouped(SANCTUARY_STOCK)} ressources de chaque type protégées en plus.`,
    descEn: `+${GAINS.sanctuary}% local garrison strength and protection for an extra ${SANCTUARY_STOCK.toLocaleString('en')} food and metal.`,
  },
};

/** Cores that replacing an adopted charter costs; the first choice of an era is free. */
export const CHARTER_CORES = 12;

/** Calendar seconds during which an adopted charter stays. */
export const CHARTER_LOCK = 1800;
