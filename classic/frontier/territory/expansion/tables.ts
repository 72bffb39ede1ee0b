export type Pace = 'calm' | 'standard' | 'intense';

/** How fast the computer commanders expand; the host's setting. `delay` is a factor on their waiting times. */
export const EXPANSION: Readonly<Record<Pace, { fr: string; en: string; delay: number }>> = {
  calm: { fr: 'Calme', en: 'Calm', delay: 1.55 },
  standard: { fr: 'Standard', en: 'Standard', delay: 1 },
  intense: { fr: 'Intense', en: 'Intense', delay: 0.78 },
};
