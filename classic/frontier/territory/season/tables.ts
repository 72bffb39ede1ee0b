import type { PerTheme } from '../../ground/lookups.ts';
import type { Label, TileKind } from '../../ground/records.ts';

/** The four quarters of the board and its centre, by region number. */
export const REGIONS = [
  { fr: 'Boréale', en: 'Borealis', short: 'N', color: '#8edcff' },
  { fr: 'Solambre', en: 'Amberfall', short: 'E', color: '#ffbf64' },
  { fr: 'Port Azur', en: 'Azure Bay', short: 'S', color: '#63ebd0' },
  { fr: 'Sylveronce', en: 'Briarwood', short: 'W', color: '#b3ed79' },
  { fr: 'La Capitale', en: 'The Capital', short: '★', color: '#ffdf76' },
] as const;

export const CAPITAL_REGION = 4;

/** The seasons' themes, in turn. */
export const SEASON_RULES: PerTheme<Label> = [
  {
    fr: 'Aube de cendre',
    en: 'Ash dawn',
    descFr: 'Les fermes et les serres produisent le double.',
    descEn: 'Farms and greenhouses produce twice as much.',
  },
  {
    fr: 'Marée de fer',
    en: 'Iron tide',
    descFr: 'Production de métal doublée. Les envahisseurs avancent plus vite sur la carte.',
    descEn: 'Double metal production. Invaders spread faster across the map.',
  },
  {
    fr: 'Nuit polaire',
    en: 'Polar night',
    descFr: 'Les relais et le cœur rapportent deux fois plus de points.',
    descEn: 'Relays and the core earn double points.',
  },
  {
    fr: 'Orage prismatique',
    en: 'Prismatic storm',
    descFr: 'Les captures rapportent le double de cristaux de base.',
    descEn: 'Captures pay double base crystals.',
  },
];

/** Themes whose rules reach into this folder. */
export const IRON_TIDE = 1;
export const POLAR_NIGHT = 2;

/** What a season asks commanders to hold; paid at every territory income. */
export interface Priority {
  fr: string;
  en: string;
  /** Matching sectors: of this kind, or fortified to this level. */
  kind?: TileKind;
  level?: number;
  /** Most sectors that are paid. */
  cap: number;
  /** Season points, or else crystals, for each of them. */
  points?: number;
  cores?: number;
}

/** By theme, like the season rules. */
export const PRIORITIES: PerTheme<Priority> = [
  { fr: 'Fermes', en: 'Farms', kind: 'farm', cap: 5, points: 10 },
  { fr: 'Secteurs de niveau 2 ou plus', en: 'Level 2+ sectors', level: 2, cap: 4, points: 14 },
  { fr: 'Relais', en: 'Relays', kind: 'relay', cap: 4, cores: 1 },
  { fr: 'Ruines', en: 'Ruins', kind: 'ruins', cap: 6, points: 9 },
];

export type ProjectId = 'roads' | 'bastions' | 'trade';

/** Alliance projects: prices for each unit paid, and the picture that the hub draws. */
export const PROJECTS: Readonly<
  Record<ProjectId, { fr: string; en: string; food: number; metal: number; art: number }>
> = {
  roads: { fr: 'Grandes routes', en: 'Highways', food: 15, metal: 18, art: 0 },
  bastions: { fr: 'Bastions', en: 'Bastions', food: 9, metal: 24, art: 1 },
  trade: { fr: 'Comptoirs', en: 'Trading posts', food: 23, metal: 10, art: 2 },
};

/** What a project's level gives: shorter marches, defence of headquarters and of sectors, food and metal of a held region. */
export const PROJECT_GAINS = { march: 0.03, home: 3, land: 4, trade: 8 } as const;
/** Units to the next level, by level. */
export const PROJECT_GOALS: readonly number[] = [10, 20, 35, 55, 80];
/** Units that can be paid at once. */
export const PROJECT_LOTS: readonly number[] = [1, 5, 10];
/** From this level on each unit costs a crystal too. */
export const CRYSTAL_LEVEL = 2;

export type PlanId = 'advance' | 'siege' | 'hold';

/** Joint operations of an alliance war. */
export const PLANS: Readonly<Record<PlanId, { fr: string; en: string; art: number }>> = {
  advance: { fr: 'Percée régionale', en: 'Regional advance', art: 3 },
  siege: { fr: 'Assaut conjoint', en: 'Joint assault', art: 4 },
  hold: { fr: 'Tenir la ville', en: 'Hold the city', art: 5 },
};

/** War points of a completed operation, and how long a city must be held for one. */
export const PLAN_POINTS = 35;
export const PLAN_HOLD = 90;
/** Most members that an operation waits for, crystals for each of them, and captures that make an advance. */
export const PLAN_MEMBERS = 2;
export const PLAN_CORES = 5;
export const PLAN_CAPTURES = 3;

/** Seconds that a side holds capital and cities before it reigns. */
export const HOLD = 180;
/** What a coronation gives each member, and the season points that the whole camp shares. */
export const CORONATION = { points: 1200, cores: 35, tickets: 3 } as const;
/** Season points that the reigning side shares at every territory income. */
export const CROWN_POINTS = 120;
/** Crystals of a regional city for each member of its side. */
export const CITY_CORES = 2;
/** Linked sectors that a side needs in a region for its cities there to pay. */
export const REGIONAL_MIN = 4;
/** Length of an alliance war, of its muster and of its final phase, and the truce after it. */
export const WAR_LENGTH = 600;
export const WAR_MUSTER = 60;
export const WAR_FINAL = 120;
export const TRUCE = 180;
/** First control pulse of a war, and the time between two. */
export const FIRST_PULSE = 90;
export const PULSE_EVERY = 30;

/** Network points of a linked sector; every other kind is worth 1. */
export const SECTOR_POINTS: Partial<Record<TileKind, number>> = {
  relay: 4,
  fort: 3,
  core: 12,
  city: 7,
  monster: 3,
};

/** Time between two payments of the networks. */
export const PULSE = 15;
/** Time between two territory incomes. */
export const INCOME_EVERY = 120;
/** Tolerance of the territory's deadlines. */
export const EPS = 1e-7;
/** Tolerance of the crown: that with which the season closes. */
export const CROWN_EPS = 1e-6;

/** A supply convoy without a side. */
export const NEUTRAL = 'neutral';

export const HISTORY_LIMIT = 8;
export const ARCHIVE_LIMIT = 12;
