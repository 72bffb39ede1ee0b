import type { Label } from '../../ground/records.ts';

/** Experience that each mastery rank (0 to 12) asks for. The last entry is also the ceiling of a hero's experience. */
export const EXPERIENCE = [0, 20, 55, 100, 170, 260, 390, 570, 820, 1160, 1600, 2200, 3000];

export const MAX_EXPERIENCE = 3000;

/** Power that each mastery rank of its heroes gives a formation, per cent. */
export const RANK_POWER = 0.4;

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

/** What each holder of a talent adds, per cent or percentage points. */
export const TALENT_GAINS = {
  lead: 6,
  ward: 9,
  trail: 12,
  focus: 18,
  recover: 6,
  forage: 20,
  command: 11,
  shelter: 20,
  salvage: 25,
  legend: 15,
  guardian: { protection: 25, recovery: 5 },
  /** March speed and gathering alike. */
  pioneer: { ways: 25, experience: 20 },
} as const satisfies Record<TalentId, unknown>;
const GAINS = TALENT_GAINS;

/** Three talents a row; a hero holds at most one of each row, taken in row order. */
export const TALENTS: Record<TalentId, Label & { row: number }> = {
  lead: {
    row: 0,
    fr: 'Avant-garde',
    en: 'Vanguard',
    descFr: `+${GAINS.lead} % de puissance en expédition et en siège.`,
    descEn: `+${GAINS.lead}% expedition and siege power.`,
  },
  ward: {
    row: 0,
    fr: 'Escorte',
    en: 'Escort',
    descFr: `+${GAINS.ward} % de protection contre les pertes.`,
    descEn: `+${GAINS.ward}% casualty protection.`,
  },
  trail: {
    row: 0,
    fr: 'Guide',
    en: 'Guide',
    descFr: `+${GAINS.trail} % de vitesse de marche.`,
    descEn: `+${GAINS.trail}% march speed.`,
  },
  focus: {
    row: 1,
    fr: 'Concentration',
    en: 'Focus',
    descFr: `+${GAINS.focus} % à la puissance du pouvoir de siège de ce héros.`,
    descEn: `+${GAINS.focus}% to this hero’s siege ability.`,
  },
  recover: {
    row: 1,
    fr: 'Premier secours',
    en: 'First aid',
    descFr: `Récupère ${GAINS.recover} % des pertes avant le retour.`,
    descEn: `Recover ${GAINS.recover}% more casualties before returning.`,
  },
  forage: {
    row: 1,
    fr: 'Intendance',
    en: 'Quartermaster',
    descFr: `+${GAINS.forage} % au rendement des collectes.`,
    descEn: `+${GAINS.forage}% gathering yield.`,
  },
  command: {
    row: 2,
    fr: 'Fer de lance',
    en: 'Spearhead',
    descFr: `+${GAINS.command} % de puissance en expédition et en siège.`,
    descEn: `+${GAINS.command}% expedition and siege power.`,
  },
  shelter: {
    row: 2,
    fr: 'Abri',
    en: 'Shelter',
    descFr: `+${GAINS.shelter} % de protection contre les pertes.`,
    descEn: `+${GAINS.shelter}% casualty protection.`,
  },
  salvage: {
    row: 2,
    fr: 'Récupération',
    en: 'Salvage',
    descFr: `+${GAINS.salvage} % de vivres et de métal lors des premières tarrowens.`,
    descEn: `+${GAINS.salvage}% food and metal on first tarrowens.`,
  },
  legend: {
    row: 3,
    fr: 'Légende',
    en: 'Legend',
    descFr: `+${GAINS.legend} % de puissance et +${GAINS.legend} % au pouvoir de siège de ce héros.`,
    descEn: `+${GAINS.legend}% power and +${GAINS.legend}% to this hero’s siege ability.`,
  },
  guardian: {
    row: 3,
    fr: 'Protecteur',
    en: 'Protector',
    descFr: `+${GAINS.guardian.protection} % de protection et +${GAINS.guardian.recovery} % de récupération.`,
    descEn: `+${GAINS.guardian.protection}% casualty protection and +${GAINS.guardian.recovery}% recovery.`,
  },
  pioneer: {
    row: 3,
    fr: 'Pionnier',
    en: 'Pioneer',
    descFr: `+${GAINS.pioneer.ways} % de vitesse, +${GAINS.pioneer.ways} % de collecte et +${GAINS.pioneer.experience} % d’expérience.`,
    descEn: `+${GAINS.pioneer.ways}% speed, +${GAINS.pioneer.ways}% gathering and +${GAINS.pioneer.experience}% experience.`,
  },
};

/** Cores that a reset of a hero's talents costs. */
export const RESPEC_CORES = 5;

/** Experience that mentoring gives for one spare shard. */
export const SHARD_EXPERIENCE = 4;

/** Shards that the tavern takes for a shard of another hero, and for a spark or a while of the reserve. */
export const RATES = { hero: 2, other: 5 };
