export type MonumentStat = 'food' | 'metal' | 'capacity' | 'speed';
export type MonumentGate = 'hq' | 'sites' | 'science' | 'stars' | 'heroes' | 'league' | 'cargo' | 'fairs' | 'medals';

interface Monument {
  fr: string;
  en: string;
  /** The town value that each level raises. */
  stat: MonumentStat;
  /** The progress that must reach `need` before the landmark can be raised. */
  gate: MonumentGate;
  need: number;
}

/** The twelve landmarks, in the order of their pictures. */
const landmarks = {
  fountain: { fr: 'Fontaine des sources', en: 'Spring fountain', stat: 'food', gate: 'hq', need: 1 },
  orchard: { fr: 'Pommier solaire', en: 'Sun orchard', stat: 'food', gate: 'sites', need: 1 },
  sundial: { fr: 'Cadran de cristal', en: 'Crystal dial', stat: 'metal', gate: 'science', need: 10 },
  explorer: { fr: 'Exploratrice', en: 'Pathfinder', stat: 'speed', gate: 'stars', need: 15 },
  beaconstar: { fr: 'Étoile du mérite', en: 'Merit star', stat: 'capacity', gate: 'heroes', need: 8 },
  skywing: { fr: 'Aile de cuivre', en: 'Copper wing', stat: 'speed', gate: 'hq', need: 6 },
  violetgate: { fr: 'Porte du prisme', en: 'Prism gate', stat: 'metal', gate: 'league', need: 10 },
  airballoon: { fr: 'Montgolfière royale', en: 'Royal balloon', stat: 'speed', gate: 'cargo', need: 10 },
  unionhall: { fr: 'Pacte d’argent', en: 'Silver pact', stat: 'capacity', gate: 'fairs', need: 6 },
  beaconlight: { fr: 'Phare du nord', en: 'North beacon', stat: 'food', gate: 'sites', need: 8 },
  victoryarch: { fr: 'Arc des vainqueurs', en: 'Victory arch', stat: 'capacity', gate: 'stars', need: 125 },
  firebird: { fr: 'Phénix impérial', en: 'Imperial phoenix', stat: 'metal', gate: 'medals', need: 90 },
} satisfies Record<string, Monument>;

export type MonumentId = keyof typeof landmarks;
export const monuments: Record<MonumentId, Monument> = landmarks;
export const ids = Object.keys(monuments) as MonumentId[];

export const MAX_LEVEL = 5;

/** Seals for each next level. */
export const SEALS = [2, 4, 8, 14, 22];

/** What one landmark level adds to its stat. */
export const STAT_STEP: Record<MonumentStat, number> = { food: 1, metal: 1, capacity: 2, speed: 0.5 };

export type FairGoal = 'works' | 'trained' | 'gathered' | 'capture' | 'battleDamage' | 'studied';

/** Town fairs: the activity that counts and the amount to reach. */
export const goals: Record<FairGoal, number> = {
  works: 2,
  trained: 20,
  gathered: 200,
  capture: 3,
  battleDamage: 350,
  studied: 1,
};

export const FAIR_SEALS = 6;

/** Play seconds between the end of a fair and the next one. */
export const FAIR_PAUSE = 240;

/** Play seconds between two praises, and between two gifts of a computer rival. */
export const GIFT_PAUSE = 600;

/** Play time of a computer rival's first gift. */
export const FIRST_GIFT = 300;

/** Unopened gift chests that a town keeps. */
export const MAX_BOXES = 20;
