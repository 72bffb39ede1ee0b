import type { TileKind } from '../../ground/records.ts';

export interface ProvinceType {
  fr: string;
  en: string;
  /** What it pays for each level and pulse, and how much. */
  yields: 'food' | 'metal' | 'points' | 'cores';
  base: number;
  /** Matching terrain. */
  terrain: readonly TileKind[];
}

/** Province buildings, by kind. */
export const types: readonly ProvinceType[] = [
  { fr: 'Grenier', en: 'Granary', yields: 'food', base: 6, terrain: ['farm'] },
  { fr: 'Fonderie régionale', en: 'Regional foundry', yields: 'metal', base: 6, terrain: ['mine'] },
  { fr: 'Beffroi', en: 'Belfry', yields: 'points', base: 1, terrain: ['fort', 'relay'] },
  { fr: 'Observatoire', en: 'Observatory', yields: 'cores', base: 1, terrain: ['monster'] },
];

/** Percent that a province yields more on matching terrain, beside a city, and for each other type beside it. */
export const YIELD_GAINS = { terrain: 50, city: 25, variety: 25 } as const;

export interface ProvinceCost {
  food: number;
  metal: number;
  /** Payments that the work lasts. */
  pulses: number;
  /** Governor rank needed. */
  rank: number;
}

/** Price of the next level, by present level. */
export const COSTS: readonly ProvinceCost[] = [
  { food: 60, metal: 65, pulses: 2, rank: 1 },
  { food: 160, metal: 180, pulses: 4, rank: 2 },
  { food: 350, metal: 390, pulses: 8, rank: 4 },
];
export const TOP_LEVEL = 3;

interface Edict {
  fr: string;
  en: string;
  effectFr: string;
  effectEn: string;
}

/** What an edict pays a member of its zone at each pulse; a festival pays the city's owner. */
export const MARKET = 20;
export const ACADEMY = 1;
export const FESTIVAL = 5;

/** City edicts, by kind. */
export const edicts: readonly Edict[] = [
  {
    fr: 'Marché commun',
    en: 'Common market',
    effectFr: `+${MARKET} vivres et métal`,
    effectEn: `+${MARKET} food and metal`,
  },
  { fr: 'Académie ouverte', en: 'Open academy', effectFr: `+${ACADEMY} cristal`, effectEn: `+${ACADEMY} crystal` },
  {
    fr: 'Fête des provinces',
    en: 'Provincial festival',
    effectFr: `+${FESTIVAL} points de tarrowen par réseau`,
    effectEn: `+${FESTIVAL} tarrowen points per network`,
  },
];

/** Influence that an edict costs, and the most that a governor can hold. */
export const EDICT_COST = 20;
export const INFLUENCE_LIMIT = 120;
/** Pulses on which an edict pays, and for which it closes its city to another. */
export const EDICT_PULSES = 12;
export const EDICT_REST = 24;

/** Governor experience of each rank. */
export const thresholds: readonly number[] = [0, 24, 90, 240, 540, 1080, 1800];

/** Headquarters level from which a commander governs. */
export const GOVERNOR_HQ = 2;
/** Seconds between two swaps, and between two turns of the computer governors. */
export const SWAP_REST = 60;
export const FIRST_BOT_TURN = 360;
export const BOT_TURN = 180;
/** Stocks below which a computer governor builds nothing. */
export const BOT_FOOD = 260;
export const BOT_METAL = 300;
