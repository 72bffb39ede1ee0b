/**
 * What one level is worth, or the thing itself: per cent where its text says so, else what the text names. Rules,
 * texts and previews all read it here. `n / 100` is exactly the number that a rule would write out.
 */

export const BUILDING_GAINS = {
  /** Garrison places. */
  hq: 4,
  barracks: 8,
  depot: 8,
  academy: 10,
  garage: 7,
  market: 10,
  /** Load of a harvest on the main front's map, for each sector of reach: it has no borders to reach over. */
  reach: 5,
  workshop: 2,
  /** Defence of a held sector. */
  walltower: 4,
  hangar: 8,
  power: 8,
  /** Food a minute of the greenhouses; metal a minute of foundry and quarry. Before bonuses. */
  mill: 6,
  metalworks: 6,
  bureau: 2,
  academyhall: 5,
  /** Power of the chosen branch: at once, and with each level. */
  command: { base: 5, level: 1 },
  /** Food and metal kept from a breach, and production. */
  vault: { stock: 80, production: 2 },
} as const;

/** Levels of the construction office that bring one more crew each. */
export const CREW_LEVELS = [1, 8, 18] as const;

/** Each further step of land: garrison places, and production. */
export const LAND_GAINS = { garrison: 4, production: 5 } as const;

/** What a hero's equipment adds. */
export const GEAR_GAINS = { gear: 3.5, scanner: 8 } as const;

export const SPECIALTY_GAINS = {
  builder: { speed: 30 },
  marshal: { power: 20, speed: 25 },
  merchant: { production: 30 },
} as const;

/** What a hero of the squad adds with each effective level. */
export const HERO_GAINS = { nova: 9, rex: 7, mei: 4, orion: 15 } as const;

/** A number as French writes it. */
export const comma = (n: number): string => String(n).replace('.', ',');

/** A share as its text gives it: 0.45 reads 45. */
export const percent = (share: number): number => Math.round(1000 * share) / 10;
