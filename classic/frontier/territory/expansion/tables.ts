export type Pace = 'calm' | 'standard' | 'intense';

/** How fast the computer commanders expand; the host's setting. `delay` is a factor on their waiting times. */
export const EXPANSION: Readonly<Record<Pace, { fr: string; en: string; delay: number }>> = {
  calm: { fr: 'Calme', en: 'Calm', delay: 1.55 },
  standard: { fr: 'Standard', en: 'Standard', delay: 1 },
  intense: { fr: 'Intense', en: 'Intense', delay: 0.78 },
};

/** What makes a sector worth taking for a computer alliance; every tile from home takes 1 off. */
export const WORTH = {
  /** First step of the way to the alliance's goal. */
  primary: 95,
  /** A city or the core. */
  site: 140,
  /** Land of the enemy alliance. */
  enemy: 42,
  /** It touches land that is cut off. */
  reconnection: 90,
  /** It counts for an advance in the contested region. */
  region: 80,
  priority: 9,
  resource: 7,
  /** For each point of defense, taken off. */
  defense: 0.17,
} as const;
