/*
 * Holds the constant data of four research trees: names, study ids, level caps, gains, texts and
 * costs. The position of a study in its tree's ids ties several tables together, because
 * TOP_LEVELS and TARIFFS list their values by that same position. STUDY_GAINS is keyed by study id
 * instead, and its numbers are printed into the texts of ADVANCED, so one changed gain shows up in
 * both languages. The base studies have a gain here but neither a text nor a tariff.
 */
import type { Label } from '../../ground/records.ts';

/**
 * A new id here also needs an entry in TREES, since Record<TreeId, ResearchTree> does not compile
 * with a key absent.
 */
export type TreeId = 'city' | 'heroes' | 'troops' | 'operations';

/**
 * The tuple fixes the length at seven but takes plain strings, so the compiler does not notice an
 * id that has no entry in STUDY_GAINS or ADVANCED.
 */
interface ResearchTree {
  fr: string;
  en: string;
  /**
   * Seven studies by position: two base studies, the advanced study under each of them, the junction that joins
   * both columns, and the policy of each column.
   */
  ids: [string, string, string, string, string, string, string];
}

/**
 * The order inside ids carries meaning, so moving an id changes its level cap and its price. For
 * example, prefab stands at position 4 of the city tree: TOP_LEVELS[4] caps it at level 3, and
 * TARIFFS[4] gives it the junction tariff, whose lists have three entries to match.
 */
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

/** What a level of each study adds, or a policy while it is in force: per cent, or what its text names. */
export const STUDY_GAINS = {
  agronomy: 8,
  industry: 8,
  engineering: 8,
  tactics: 5,
  medicine: 2,
  command: 6,
  logistics: 6.5,
  prospecting: 10,
  irrigation: 4,
  recycling: 4,
  prefab: -4,
  abundance: 18,
  planning: 30,
  artisan: -4,
  mentors: 6,
  archives: -6,
  resonance: 20,
  scholars: 30,
  wards: 4,
  cadets: 5,
  quarters: 8,
  bastions: 20,
  reserves: 30,
  routing: 4,
  assay: 4,
  outposts: 1,
  express: 20,
  salvagers: 30,
} as const;
/**
 * Derived from the keys of the gains, so a study exists for the type checker once it has a gain.
 * The 28 keys are the seven studies of each of the four trees.
 */
export type StudyId = keyof typeof STUDY_GAINS;

/**
 * The texts below read the gains while the module loads, so the gains have to be declared first.
 * Reductions in cost are stored as negative numbers and negated for display: prefab is -4, and its
 * English text prints "cost 4% less". Gains in speed, such as planning with 30, stay positive
 * although they shorten a time.
 */
const GAINS = STUDY_GAINS;

/** The studies of positions 2 to 6, tree by tree; the study catalogue lists them behind the eight base studies. */
export const ADVANCED: Record<string, Label> = {
  irrigation: {
    fr: 'Irrigation',
    en: 'Irrigation',
    descFr: `+${GAINS.irrigation} % de production de vivres par niveau.`,
    descEn: `+${GAINS.irrigation}% food production per level.`,
  },
  recycling: {
    fr: 'Recyclage',
    en: 'Recycling',
    descFr: `+${GAINS.recycling} % de production de métal par niveau.`,
    descEn: `+${GAINS.recycling}% metal production per level.`,
  },
  prefab: {
    fr: 'Préfabrication',
    en: 'Prefabrication',
    descFr: `Nouveaux chantiers et améliorations : −${-GAINS.prefab} % de vivres et de métal par niveau.`,
    descEn: `New construction and upgrades cost ${-GAINS.prefab}% less food and metal per level.`,
  },
  abundance: {
    fr: 'Abondance',
    en: 'Abundance',
    descFr: `+${GAINS.abundance} % de production de vivres et de métal.`,
    descEn: `+${GAINS.abundance}% food and metal production.`,
  },
  planning: {
    fr: 'Urbanisme',
    en: 'Urban planning',
    descFr: `Nouveaux chantiers et améliorations ${GAINS.planning} % plus rapides.`,
    descEn: `New construction and upgrades are ${GAINS.planning}% faster.`,
  },
  artisan: {
    fr: 'Pièces standard',
    en: 'Standard parts',
    descFr: `Les trois équipements des héros coûtent ${-GAINS.artisan} % de métal en moins par niveau.`,
    descEn: `All three hero equipment slots cost ${-GAINS.artisan}% less metal per level.`,
  },
  mentors: {
    fr: 'Mentorat',
    en: 'Mentoring',
    descFr: `+${GAINS.mentors} % d’expérience pour les héros par niveau.`,
    descEn: `+${GAINS.mentors}% hero experience per level.`,
  },
  archives: {
    fr: 'Archives',
    en: 'Archives',
    descFr: `Monter un héros de niveau coûte ${-GAINS.archives} % de cristaux en moins par niveau, arrondi au-dessus.`,
    descEn: `Hero level upgrades cost ${-GAINS.archives}% fewer crystals per level, rounded up.`,
  },
  resonance: {
    fr: 'Résonance',
    en: 'Resonance',
    descFr: `+${GAINS.resonance} % de dégâts directs des pouvoirs de héros sur la route et +${GAINS.resonance} % d’effet en siège.`,
    descEn: `+${GAINS.resonance}% direct hero skill damage on the road and +${GAINS.resonance}% hero skill effects in sieges.`,
  },
  scholars: {
    fr: 'Érudition',
    en: 'Scholarship',
    descFr: `+${GAINS.scholars} % d’expérience pour les héros.`,
    descEn: `+${GAINS.scholars}% hero experience.`,
  },
  wards: {
    fr: 'Salles de soins',
    en: 'Hospital wards',
    descFr: `+${GAINS.wards} lits d’infirmerie par niveau.`,
    descEn: `+${GAINS.wards} infirmary beds per level.`,
  },
  cadets: {
    fr: 'École des cadres',
    en: 'Officer school',
    descFr: `Recrues, spécialistes et promotions : formation ${GAINS.cadets} % plus rapide par niveau.`,
    descEn: `Recruits, specialists and promotions train ${GAINS.cadets}% faster per level.`,
  },
  quarters: {
    fr: 'Cantonnements',
    en: 'Quarters',
    descFr: `+${GAINS.quarters} places permanentes dans la garnison par niveau.`,
    descEn: `+${GAINS.quarters} permanent garrison slots per level.`,
  },
  bastions: {
    fr: 'Défense locale',
    en: 'Home defense',
    descFr: `Les troupes de ton QG défendent ${GAINS.bastions} % mieux. Les renforts alliés ne changent pas.`,
    descEn: `Your own HQ troops defend ${GAINS.bastions}% better. Allied reinforcements are unchanged.`,
  },
  reserves: {
    fr: 'Mobilisation',
    en: 'Mobilization',
    descFr: `Recrues, spécialistes et promotions : formation ${GAINS.reserves} % plus rapide.`,
    descEn: `Recruits, specialists and promotions train ${GAINS.reserves}% faster.`,
  },
  routing: {
    fr: 'Itinéraires',
    en: 'Route planning',
    descFr: `+${GAINS.routing} % de vitesse de marche par niveau.`,
    descEn: `+${GAINS.routing}% march speed per level.`,
  },
  assay: {
    fr: 'Cartographie',
    en: 'Resource mapping',
    descFr: `+${GAINS.assay} % de vivres et de métal collectés par niveau.`,
    descEn: `+${GAINS.assay}% food and metal gathering yield per level.`,
  },
  outposts: {
    fr: 'Relais',
    en: 'Relay stations',
    descFr: `+${GAINS.outposts} secteur de portée de collecte par niveau, depuis la frontière alliée.`,
    descEn: `+${GAINS.outposts} gathering range per level from the allied frontier.`,
  },
  express: {
    fr: 'Marche rapide',
    en: 'Rapid march',
    descFr: `Nouvelles marches ${GAINS.express} % plus rapides.`,
    descEn: `New marches are ${GAINS.express}% faster.`,
  },
  salvagers: {
    fr: 'Récupération',
    en: 'Salvage crews',
    descFr: `+${GAINS.salvagers} % de vivres et de métal à la première prise d’un secteur chaque saison.`,
    descEn: `+${GAINS.salvagers}% food and metal from the first capture of a sector each season.`,
  },
};

/** What one kind of advanced study costs: laboratory level and base seconds by level, and the scale of its price. */
interface StudyTariff {
  /**
   * One entry for each level of the study, so the length has to equal the top level at the same
   * position in TOP_LEVELS.
   */
  lab: number[];
  /**
   * Runs parallel to lab: the same index describes the same level in both lists.
   */
  seconds: number[];
  /**
   * A single factor for the whole study; unlike the two lists it does not vary with the level.
   */
  scale: number;
}

/**
 * Five entries fit the cap of 5 at positions 2 and 3. The third level, for instance, pairs
 * laboratory level 6 with 600 base seconds.
 */
const COLUMN: StudyTariff = { lab: [2, 4, 6, 8, 10], seconds: [90, 240, 600, 1800, 5400], scale: 1 };
/**
 * Three entries fit the cap of 3 at position 4. The last level asks for laboratory level 16, more
 * than the policies behind it do.
 */
const JUNCTION: StudyTariff = { lab: [5, 9, 16], seconds: [900, 3600, 18000], scale: 1.3 };
/**
 * A policy has a single level, hence one entry in each list, and the highest scale of the three
 * tariffs.
 */
const POLICY: StudyTariff = { lab: [12], seconds: [14400], scale: 1.7 };

/** Tariffs by position; the base studies of positions 0 and 1 are priced by the engine. */
export const TARIFFS: (StudyTariff | null)[] = [null, null, COLUMN, COLUMN, JUNCTION, POLICY, POLICY];
