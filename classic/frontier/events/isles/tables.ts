import type { StormAbility } from './records.ts';

/** Seconds that a lobby stays open, of play, and that the result stays on show. */
export const LOBBY = 30;
export const LENGTH = 180;
export const RESULT = 30;

/** Charge that captures an island. */
export const CLAIM = 6;

/** Groups of one side that count at an island, each for one step a second. */
export const PULLING = 3;

/** Prizes a commander, and games a banner, counts in a season. */
export const LIMIT = 3;

/** Seconds between two abilities of one seat. */
export const COOLDOWN = 25;

/** What abilities do: percent less damage, life restored, percent more firepower; and for how many seconds more. */
export const EFFECTS = {
  ward: 52,
  restore: { guard: 42, others: 30 },
  rally: 50,
  lasts: { assault: 12, others: 8 },
} as const;

/** Points a second of an island, of the spire, and of the island under the storm. */
export const WORTH = { island: 1, spire: 2, storm: 3 } as const;

/** Life that a port gives back a second, and each dock. */
export const HEALING = { port: 24, dock: 2 } as const;

/** Seconds between two orders that count for a prize, and without its commander until a seat is piloted. */
export const APART = 8;
export const PATIENCE = 10;

/** Troops that a match shows at most. */
export const MOST_TROOPS = 120;

/** Seconds until a sunk group is back in its port. */
export const SUNK = 9;

/** Tolerance when a match second is compared with play time. */
export const EPSILON = 1e-7;

export const SITES: readonly number[] = [1, 2, 3, 4, 5];

/** Home port of side 0 and of side 1. */
export const HOME: readonly [number, number] = [0, 6];

/** Direction in which each side pushes an island's charge. */
export const SIGNS: readonly [number, number] = [1, -1];

export const ABILITIES: readonly StormAbility[] = ['ward', 'restore', 'rally'];

export const SPIRE = 3;

/** Beacons speed up the crossings of the side that owns them, docks heal its ships. */
export const BEACONS: readonly [number, number] = [1, 4];
export const DOCKS: readonly [number, number] = [2, 5];

/** Islands in the order in which the storm strikes them, and the seconds it stays on one. */
export const STORM: readonly number[] = [1, 5, 4, 2];
export const STORM_STAY = 45;

/** Where the islands lie, in percent of the map's width and height. */
export const POINTS: readonly (readonly [number, number])[] = [
  [12, 50],
  [30, 24],
  [30, 76],
  [50, 50],
  [70, 24],
  [70, 76],
  [88, 50],
];

export const names = [
  { fr: 'Port azur', en: 'Azure port' },
  { fr: 'Phare ouest', en: 'West beacon' },
  { fr: 'Docks ouest', en: 'West docks' },
  { fr: 'Flèche', en: 'Spire' },
  { fr: 'Phare est', en: 'East beacon' },
  { fr: 'Docks est', en: 'East docks' },
  { fr: 'Port corail', en: 'Coral port' },
] as const;

export const teams = [
  { fr: 'Azur', en: 'Azure' },
  { fr: 'Corail', en: 'Coral' },
] as const;

/** Crossings; an island's neighbours are taken in this order. */
export const EDGES: readonly (readonly [number, number])[] = [
  [0, 1],
  [0, 2],
  [1, 2],
  [1, 3],
  [2, 3],
  [1, 4],
  [2, 5],
  [3, 4],
  [3, 5],
  [4, 5],
  [4, 6],
  [5, 6],
];

export const CAPTAINS = ['Aster', 'Mistral', 'Vega', 'Atlas', 'Cirrus', 'Onyx', 'Echo', 'Orion'] as const;

/** Prizes of an eligible commander: crystals, tickets and season points. */
export const PRIZES = {
  win: { cores: 18, tickets: 2, score: 70 },
  draw: { cores: 14, tickets: 1, score: 50 },
  loss: { cores: 10, tickets: 1, score: 35 },
} as const;

/** Counted orders and seconds on the islands that make a commander eligible for a prize. */
export const ELIGIBLE = { orders: 3, held: 20 } as const;

export const MAX_SEATS = 8;
export const MAX_EVENTS = 14;
export const MAX_HISTORY = 12;
export const MAX_TABLE = 24;
