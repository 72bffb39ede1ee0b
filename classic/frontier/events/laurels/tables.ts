/** One distinction of a hero, and the trial that wins it. */
interface DistinctionTier {
  fr: string;
  en: string;
  /** Hero level and stars needed. */
  level: number;
  stars: number;
  /** League stage whose strength the rivals of the trial have. */
  stage: number;
  /** Heroes on each side of the trial. */
  size: number;
}

/** Tier i is fought to reach rank i + 1. */
export const tiers: readonly DistinctionTier[] = [
  { fr: 'Bronze', en: 'Bronze', level: 5, stars: 2, stage: 4, size: 1 },
  { fr: 'Argent', en: 'Silver', level: 12, stars: 3, stage: 13, size: 2 },
  { fr: 'Or', en: 'Gold', level: 22, stars: 5, stage: 23, size: 3 },
];
