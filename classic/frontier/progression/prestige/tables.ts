import type { Branch } from '../specialists/tables.ts';
import type { RoleStat } from '../veterans/tables.ts';

export interface PrestigeTier {
  fr: string;
  en: string;
  /** Veteran rank of the branch. */
  rank: number;
  /** Service marks that the ceremony takes. */
  marks: number;
  food: number;
  metal: number;
  cores: number;
  seconds: number;
}

/** The tier at index L is the one that a branch at prestige level L earns next. */
export const TIERS: PrestigeTier[] = [
  { fr: 'Bronze', en: 'Bronze', rank: 15, marks: 6, food: 3200, metal: 6000, cores: 20, seconds: 600 },
  { fr: 'Argent', en: 'Silver', rank: 22, marks: 15, food: 6500, metal: 12000, cores: 40, seconds: 1200 },
  { fr: 'Or', en: 'Gold', rank: 30, marks: 27, food: 12000, metal: 22000, cores: 70, seconds: 2100 },
];

type Buffs = Partial<Record<RoleStat, number>>;

/** Bonuses of each branch's grade VI troops, by prestige level. */
const BUFFS: Record<Branch, Buffs[]> = {
  infantry: [
    {},
    { protection: 0.06, power: 0.015 },
    { protection: 0.12, power: 0.03 },
    { protection: 0.18, power: 0.045 },
  ],
  armor: [{}, { power: 0.06 }, { power: 0.12 }, { power: 0.18 }],
  air: [
    {},
    { speed: 0.04, yield: 0.04, power: 0.025 },
    { speed: 0.08, yield: 0.08, power: 0.05 },
    { speed: 0.12, yield: 0.12, power: 0.075 },
  ],
};

/** What the grade VI troops of a branch gain at a prestige level; levels replace each other. */
export const buffs = (branch: Branch, level: number): Buffs => BUFFS[branch][level]!;

export type PairId = 'cover' | 'focus' | 'rescue';

interface Pair {
  fr: string;
  en: string;
  /** Branch indices, infantry 0, armor 1, air 2. */
  branches: [number, number];
  /** Kind of its event in a siege. */
  kind: 'shield' | 'burst' | 'heal';
  symbol: string;
}

/** The combined manoeuvres, in the order in which an automatic plan tries them. */
export const PAIRS: Record<PairId, Pair> = {
  cover: { fr: 'Rempart mobile', en: 'Moving wall', branches: [0, 1], kind: 'shield', symbol: '◆' },
  focus: { fr: 'Percée aérienne', en: 'Skybreak', branches: [1, 2], kind: 'burst', symbol: '✦' },
  rescue: { fr: 'Relève aérienne', en: 'Airlift', branches: [0, 2], kind: 'heal', symbol: '✚' },
};

/**
 * What the manoeuvres do on the road: a shield by starting troops, at most so many; damage by the column's power; troops
 * brought back by starting troops, once as many have fallen.
 */
export const ROAD_GAINS = { shield: 0.16, shieldMost: 60, strike: 0.58, rescue: 0.18, rescueFrom: 0.12 } as const;
/** And in a siege: the share of its hit points at which a camp is ready for one, and its gain by the army's strength. */
export const SIEGE_GAINS = {
  cover: { from: 0.94, gain: 0.045 },
  focus: { from: 0.78, gain: 0.06, most: 0.075 },
  rescue: { from: 0.55, gain: 0.075 },
} as const;
/** A manoeuvre chosen by the player has its full effect, an automatic one this part of it. */
export const AUTOMATIC = 0.8;
/** Troops of the highest grade that a branch needs for a ceremony, and in a contingent that earns marks. */
export const ELITE_TROOPS = 5;

/** Crop [x, y, w, h] of a decorated troop by veteran role, in a picture of 600 × 600; its rows are not evenly spaced. */
export function artBounds(index: number): [number, number, number, number] {
  const column = index % 3;
  const row = Math.floor(index / 3);
  return [[4, 204, 404][column]!, [0, 188, 388][row]!, [192, 192, 196][column]!, [182, 189, 212][row]!];
}
