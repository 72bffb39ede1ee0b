import type { Label } from '../../ground/records.ts';

/** Experience that each mastery rank (0 to 12) asks for. The last entry is also the ceiling of a hero's experience. */
export const EXPERIENCE = [0, 20, 55, 100, 170, 260, 390, 570, 820, 1160, 1600, 2200, 3000];

export const MAX_EXPERIENCE = 3000;

/** What each talent row asks for: the hero's mastery rank and the level of the hero institute. */
export const TALENT_GATES = [
  { rank: 1, school: 1 },
  { rank: 4, school: 4 },
  { rank: 8, school: 9 },
  { rank: 12, school: 15 },
];

export type TalentId =
  | 'lead'
  | 'ward'
  | 'trail'
  | 'focus'
  | 'recover'
  | 'forage'
  | 'command'
  | 'shelter'
  | 'salvage'
  | 'legend'
  | 'guardian'
  | 'pioneer';

/** Three talents a row; a hero holds at most one of each row, taken in row order. */
export const TALENTS: Record<TalentId, Label & { row: number }> = {
  lead: {
    row: 0,
    fr: 'Avant-garde',
    en: 'Vanguard',
    descFr: '+6 % de puissance en expédition et en siège.',
    descEn: '+6% expedition and siege power.',
  },
  ward: {
    row: 0,
    fr: 'Escorte',
    en: 'Escort',
    descFr: '+9 % de protection contre les pertes.',
    descEn: '+9% casualty protection.',
  },
  trail: {
    row: 0,
    fr: 'Guide',
    en: 'Guide',
    descFr: '+12 % de vitesse de marche.',
    descEn: '+12% march speed.',
  },
  focus: {
    row: 1,
    fr: 'Concentration',
    en: 'Focus',
    descFr: '+18 % à la puissance du pouvoir de siège de ce héros.',
    descEn: '+18% to this hero’s siege ability.',
  },
  recover: {
    row: 1,
    fr: 'Premier secours',
    en: 'First aid',
    descFr: 'Récupère 6 % des pertes avant le retour.',
    descEn: 'Recover 6% more casualties before returning.',
  },
  forage: {
    row: 1,
    fr: 'Intendance',
    en: 'Quartermaster',
    descFr: '+20 % au rendement des collectes.',
    descEn: '+20% gathering yield.',
  },
  command: {
    row: 2,
    fr: 'Fer de lance',
    en: 'Spearhead',
    descFr: '+11 % de puissance en expédition et en siège.',
    descEn: '+11% expedition and siege power.',
  },
  shelter: {
    row: 2,
    fr: 'Abri',
    en: 'Shelter',
    descFr: '+20 % de protection contre les pertes.',
    descEn: '+20% casualty protection.',
  },
  salvage: {
    row: 2,
    fr: 'Récupération',
    en: 'Salvage',
    descFr: '+25 % de vivres et de métal lors des premières tarrowens.',
    descEn: '+25% food and metal on first tarrowens.',
  },
  legend: {
    row: 3,
    fr: 'Légende',
    en: 'Legend',
    descFr: '+15 % de puissance et +15 % au pouvoir de siège de ce héros.',
    descEn: '+15% power and +15% to this hero’s siege ability.',
  },
  guardian: {
    row: 3,
    fr: 'Protecteur',
    en: 'Protector',
    descFr: '+25 % de protection et +5 % de récupération.',
    descEn: '+25% casualty protection and +5% recovery.',
  },
  pioneer: {
    row: 3,
    fr: 'Pionnier',
    en: 'Pioneer',
    descFr: '+25 % de vitesse, +25 % de collecte et +20 % d’expérience.',
    descEn: '+25% speed, +25% gathering and +20% experience.',
  },
};

/** Cores that a reset of a hero's talents costs. */
export const RESPEC_CORES = 5;

/** Experience that mentoring gives for one spare shard. */
export const SHARD_EXPERIENCE = 4;
