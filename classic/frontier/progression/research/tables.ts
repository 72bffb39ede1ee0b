import type { Label } from '../../ground/records.ts';

export type TreeId = 'city' | 'heroes' | 'troops' | 'operations';

export interface ResearchTree {
  fr: string;
  en: string;
  /**
   * Seven studies by position: two base studies, the advanced study under each of them, the junction that joins
   * both columns, and the policy of each column.
   */
  ids: [string, string, string, string, string, string, string];
}

export const TREES: Record<TreeId, ResearchTree> = {
  city: {
    fr: 'Ville',
    en: 'City',
    ids: ['agronomy', 'industry', 'irrigation', 'recycling', 'prefab', 'abundance', 'planning'],
  },
  heroes: {
    fr: 'Héros',
    en: 'Heroes',
    ids: ['engineering', 'tactics', 'artisan', 'mentors', 'archives', 'resonance', 'scholars'],
  },
  troops: {
    fr: 'Troupes',
    en: 'Troops',
    ids: ['medicine', 'command', 'wards', 'cadets', 'quarters', 'bastions', 'reserves'],
  },
  operations: {
    fr: 'Opérations',
    en: 'Operations',
    ids: ['logistics', 'prospecting', 'routing', 'assay', 'outposts', 'express', 'salvagers'],
  },
};

/** Top level of a study by its position in the tree. */
export const TOP_LEVELS = [20, 20, 5, 5, 3, 1, 1];

/** Calendar seconds that a tree's policy stays in force after each switch. */
export const SWITCH_SECONDS = 1800;

/** The studies of positions 2 to 6, tree by tree; the study catalogue lists them behind the eight base studies. */
export const ADVANCED: Record<string, Label> = {
  irrigation: {
    fr: 'Irrigation',
    en: 'Irrigation',
    descFr: '+4 % de production de vivres par niveau.',
    descEn: '+4% food production per level.',
  },
  recycling: {
    fr: 'Recyclage',
    en: 'Recycling',
    descFr: '+4 % de production de métal par niveau.',
    descEn: '+4% metal production per level.',
  },
  prefab: {
    fr: 'Préfabrication',
    en: 'Prefabrication',
    descFr: 'Nouveaux chantiers et améliorations : −4 % de vivres et de métal par niveau.',
    descEn: 'New construction and upgrades cost 4% less food and metal per level.',
  },
  abundance: {
    fr: 'Abondance',
    en: 'Abundance',
    descFr: '+18 % de production de vivres et de métal.',
    descEn: '+18% food and metal production.',
  },
  planning: {
    fr: 'Urbanisme',
    en: 'Urban planning',
    descFr: 'Nouveaux chantiers et améliorations 30 % plus rapides.',
    descEn: 'New construction and upgrades are 30% faster.',
  },
  artisan: {
    fr: 'Pièces standard',
    en: 'Standard parts',
    descFr: 'Les trois équipements des héros coûtent 4 % de métal en moins par niveau.',
    descEn: 'All three hero equipment slots cost 4% less metal per level.',
  },
  mentors: {
    fr: 'Mentorat',
    en: 'Mentoring',
    descFr: '+6 % d’expérience pour les héros par niveau.',
    descEn: '+6% hero experience per level.',
  },
  archives: {
    fr: 'Archives',
    en: 'Archives',
    descFr: 'Monter un héros de niveau coûte 6 % de cristaux en moins par niveau, arrondi au-dessus.',
    descEn: 'Hero level upgrades cost 6% fewer crystals per level, rounded up.',
  },
  resonance: {
    fr: 'Résonance',
    en: 'Resonance',
    descFr: '+20 % de dégâts directs des pouvoirs de héros sur la route et +20 % d’effet en siège.',
    descEn: '+20% direct hero skill damage on the road and +20% hero skill effects in sieges.',
  },
  scholars: {
    fr: 'Érudition',
    en: 'Scholarship',
    descFr: '+30 % d’expérience pour les héros.',
    descEn: '+30% hero experience.',
  },
  wards: {
    fr: 'Salles de soins',
    en: 'Hospital wards',
    descFr: '+4 lits d’infirmerie par niveau.',
    descEn: '+4 infirmary beds per level.',
  },
  cadets: {
    fr: 'École des cadres',
    en: 'Officer school',
    descFr: 'Recrues, spécialistes et promotions : formation 5 % plus rapide par niveau.',
    descEn: 'Recruits, specialists and promotions train 5% faster per level.',
  },
  quarters: {
    fr: 'Cantonnements',
    en: 'Quarters',
    descFr: '+8 places permanentes dans la garnison par niveau.',
    descEn: '+8 permanent garrison slots per level.',
  },
  bastions: {
    fr: 'Défense locale',
    en: 'Home defense',
    descFr: 'Les troupes de ton QG défendent 20 % mieux. Les renforts alliés ne changent pas.',
    descEn: 'Your own HQ troops defend 20% better. Allied reinforcements are unchanged.',
  },
  reserves: {
    fr: 'Mobilisation',
    en: 'Mobilization',
    descFr: 'Recrues, spécialistes et promotions : formation 30 % plus rapide.',
    descEn: 'Recruits, specialists and promotions train 30% faster.',
  },
  routing: {
    fr: 'Itinéraires',
    en: 'Route planning',
    descFr: '+4 % de vitesse de marche par niveau.',
    descEn: '+4% march speed per level.',
  },
  assay: {
    fr: 'Cartographie',
    en: 'Resource mapping',
    descFr: '+4 % de vivres et de métal collectés par niveau.',
    descEn: '+4% food and metal gathering yield per level.',
  },
  outposts: {
    fr: 'Relais',
    en: 'Relay stations',
    descFr: '+1 secteur de portée de collecte par niveau, depuis la frontière alliée.',
    descEn: '+1 gathering range per level from the allied frontier.',
  },
  express: {
    fr: 'Marche rapide',
    en: 'Rapid march',
    descFr: 'Nouvelles marches 20 % plus rapides.',
    descEn: 'New marches are 20% faster.',
  },
  salvagers: {
    fr: 'Récupération',
    en: 'Salvage crews',
    descFr: '+30 % de vivres et de métal à la première prise d’un secteur chaque saison.',
    descEn: '+30% food and metal from the first capture of a sector each season.',
  },
};

/** What one kind of advanced study costs: laboratory level and base seconds by level, and the scale of its price. */
export interface StudyTariff {
  lab: number[];
  seconds: number[];
  scale: number;
}

const COLUMN: StudyTariff = { lab: [2, 4, 6, 8, 10], seconds: [90, 240, 600, 1800, 5400], scale: 1 };
const JUNCTION: StudyTariff = { lab: [5, 9, 16], seconds: [900, 3600, 18000], scale: 1.3 };
const POLICY: StudyTariff = { lab: [12], seconds: [14400], scale: 1.7 };

/** Tariffs by position; the base studies of positions 0 and 1 are priced by the engine. */
export const TARIFFS: (StudyTariff | null)[] = [null, null, COLUMN, COLUMN, JUNCTION, POLICY, POLICY];
