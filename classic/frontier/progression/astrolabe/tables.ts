/** The terrace's place on the town grid, outside the walls. */
export const SITE = { x: 32, y: 32 };

/**
 * The keys that a stage's `goals` may use. A stage names just the ones it asks for: `buildings`
 * appears in the first stage alone, `elite` in the last two. Because `goals` is partial, a new key
 * added here compiles without a change to the stages.
 */
export type ObjectiveId = 'buildings' | 'heroes' | 'roads' | 'stars' | 'tech' | 'districts' | 'elite';

export interface Stage {
  fr: string;
  en: string;
  /** Lowest headquarters level. */
  hq: number;
  /** Constellations that the commander must have recorded. */
  records: number;
  /**
   * The price rises from stage to stage in food, metal and cores alike; the first stage asks for
   * no cores.
   */
  food: number;
  metal: number;
  cores: number;
  /**
   * Grows with each stage, from 90 for the first to 5400, an hour and a half, for the last.
   */
  seconds: number;
  /** Objective thresholds, in the order in which they are shown. */
  goals: Partial<Record<ObjectiveId, number>>;
}

/**
 * The stages go from easiest to hardest: `hq` and `records` never fall from one entry to the next,
 * and an objective that comes back does so with a higher threshold, as `heroes` does with 4, 6,
 * 10, 15, 21 and 26. The key order inside `goals` matters too, since objects keep the order in
 * which such keys are written: `heroes` stands second in the second stage and last in the third.
 */
export const STAGES: Stage[] = [
  {
    fr: 'Terrasse des origines',
    en: 'Founders’ terrace',
    hq: 1,
    records: 0,
    food: 100,
    metal: 85,
    cores: 0,
    seconds: 90,
    goals: { buildings: 8, heroes: 4, roads: 1 },
  },
  {
    fr: 'Colonnes du levant',
    en: 'Dawn pillars',
    hq: 4,
    records: 0,
    food: 320,
    metal: 490,
    cores: 3,
    seconds: 300,
    goals: { tech: 4, heroes: 6, roads: 5, districts: 1 },
  },
  {
    fr: 'Anneau des horizons',
    en: 'Horizon ring',
    hq: 8,
    records: 1,
    food: 950,
    metal: 1350,
    cores: 8,
    seconds: 720,
    goals: { tech: 12, roads: 12, districts: 3, heroes: 10 },
  },
  {
    fr: 'Globe des marées',
    en: 'Tidal globe',
    hq: 13,
    records: 1,
    food: 2700,
    metal: 4200,
    cores: 15,
    seconds: 1500,
    goals: { tech: 30, stars: 55, districts: 5, heroes: 15 },
  },
  {
    fr: 'Voûte céleste',
    en: 'Celestial vault',
    hq: 18,
    records: 2,
    food: 7600,
    metal: 11000,
    cores: 25,
    seconds: 2700,
    goals: { tech: 60, stars: 90, districts: 8, heroes: 21, elite: 12 },
  },
  {
    fr: 'Astrolabe des six âges',
    en: 'Astrolabe of the Six Ages',
    hq: 23,
    records: 3,
    food: 18000,
    metal: 32000,
    cores: 45,
    seconds: 5400,
    goals: { tech: 100, stars: 120, districts: 10, heroes: 26, elite: 30 },
  },
];

/**
 * `TRACKS` is a full record over these keys, so a key without a goal and texts does not compile.
 * `roads` is also an objective of the stages, with thresholds of its own there.
 */
export type TrackId = 'roads' | 'lands' | 'gathered' | 'works' | 'signals' | 'titan' | 'defended' | 'teamWin';

/** The season's eight challenges. Their order decides which three are written into a constellation. */
export const TRACKS: Record<TrackId, { goal: number; fr: string; en: string }> = {
  roads: { goal: 5, fr: 'Gagner sur cinq routes différentes', en: 'Win on five different roads' },
  lands: { goal: 5, fr: 'Prendre cinq secteurs avec un nouveau butin', en: 'Take five sectors with fresh loot' },
  gathered: { goal: 800, fr: 'Rapporter des ressources de collecte', en: 'Bring home gathered resources' },
  works: {
    goal: 4,
    fr: 'Terminer des chantiers, rénovations ou recherches',
    en: 'Finish builds, renovations or studies',
  },
  signals: { goal: 4, fr: 'Résoudre des signaux radar', en: 'Resolve radar signals' },
  titan: { goal: 500, fr: 'Infliger des dégâts au colosse', en: 'Damage the titan' },
  defended: { goal: 5, fr: 'Défendre des vagues de la brèche', en: 'Defend breach waves' },
  teamWin: { goal: 1, fr: 'Gagner un siège à plusieurs', en: 'Win a siege together' },
};

/** Expedition routes that the `roads` challenge tells apart. */
export const ROUTES = 60;

/** Completed challenges that make a constellation. */
export const CONSTELLATION = 3;

/** Constellations kept in the journal. */
export const HISTORY = 12;

/**
 * `FOCUS` must have an entry for each of these keys, but `FOCUS_GAINS` is not tied to this type:
 * the compiler will not ask for the gain of a new focus.
 */
export type FocusId = 'harvest' | 'flight' | 'legacy';

/** What each focus adds while it is in force, per cent. */
export const FOCUS_GAINS = { harvest: 6, flight: 8, legacy: { experience: 8, skill: 3 } } as const;
/**
 * Must stand above `FOCUS`, whose texts read it once, while the module loads. A changed gain thus
 * reaches both languages by itself: 6 for `harvest` gives “+6%” in the English text.
 */
const GAINS = FOCUS_GAINS;

export const FOCUS: Record<FocusId, { fr: string; en: string; frText: string; enText: string }> = {
  harvest: {
    fr: 'Moisson',
    en: 'Harvest',
    frText: `Production de vivres et de métal de la ville +${GAINS.harvest} %.`,
    enText: `City food and metal income +${GAINS.harvest}%.`,
  },
  flight: {
    fr: 'Élan',
    en: 'Momentum',
    frText: `Vitesse des nouvelles marches +${GAINS.flight} %, dans les limites de trajet.`,
    enText: `New marches travel ${GAINS.flight}% faster, within travel time limits.`,
  },
  legacy: {
    fr: 'Transmission',
    en: 'Legacy',
    frText: `Expérience de maîtrise +${GAINS.legacy.experience} %. Puissance des compétences de héros sur route, en siège et dans les duels de ligue +${GAINS.legacy.skill}\u00a0%.`,
    enText: `Mastery XP +${GAINS.legacy.experience}%. Hero skill power on roads, in sieges and in league duels +${GAINS.legacy.skill}%.`,
  },
};
