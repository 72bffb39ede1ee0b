import type { Label } from '../../ground/records.ts';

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

export interface Era {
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

export const CHARTERS: Record<CharterId, Label> = {
  gardens: {
    fr: 'Jardins publics',
    en: 'Public gardens',
    descFr: '+25 % de production de vivres.',
    descEn: '+25% food production.',
  },
  mills: {
    fr: 'Forges municipales',
    en: 'Municipal forges',
    descFr: '+25 % de production de métal.',
    descEn: '+25% metal production.',
  },
  builders: {
    fr: 'Compagnons bâtisseurs',
    en: 'Master builders',
    descFr: '+20 % de vitesse sur les nouveaux chantiers.',
    descEn: '+20% speed on new construction.',
  },
  schools: {
    fr: 'Écoles publiques',
    en: 'Public schools',
    descFr: '+25 % de vitesse pour les nouvelles recherches.',
    descEn: '+25% speed on new research.',
  },
  convoys: {
    fr: 'Convois marchands',
    en: 'Trade convoys',
    descFr: '+30 % au rendement des collectes.',
    descEn: '+30% gathering yield.',
  },
  hospices: {
    fr: 'Hôpitaux de campagne',
    en: 'Field hospitals',
    descFr: '+8 points de récupération après les combats.',
    descEn: 'Recover 8 percentage points more casualties after battles.',
  },
  guilds: {
    fr: 'Guildes de formation',
    en: 'Training guilds',
    descFr: '+35 % de vitesse de formation et de promotion des troupes.',
    descEn: '+35% speed for troop training and promotions.',
  },
  observatories: {
    fr: 'Observatoires',
    en: 'Observatories',
    descFr: '+40 % aux gains d’expérience des héros.',
    descEn: '+40% hero experience gains.',
  },
  prisms: {
    fr: 'Prismes solaires',
    en: 'Solar prisms',
    descFr: '+50 % de noyaux pour chaque nouveau cycle de raffinage.',
    descEn: '+50% cores from each new refining cycle.',
  },
  foundries: {
    fr: 'Fonderies de précision',
    en: 'Precision foundries',
    descFr: '−25 % de métal pour forger les reliques.',
    descEn: 'Relics cost 25% less metal to forge.',
  },
  fleet: {
    fr: 'Flotte orbitale',
    en: 'Orbital fleet',
    descFr: '+20 % de puissance en expédition et en siège.',
    descEn: '+20% expedition and siege power.',
  },
  sanctuary: {
    fr: 'Sanctuaire',
    en: 'Sanctuary',
    descFr: '+25 % à la puissance de la garnison locale et 5 000 ressources de chaque type protégées en plus.',
    descEn: '+25% local garrison strength and protection for an extra 5,000 food and metal.',
  },
};

/** Cores that replacing an adopted charter costs; the first choice of an era is free. */
export const CHARTER_CORES = 12;

/** Calendar seconds during which an adopted charter stays. */
export const CHARTER_LOCK = 1800;
