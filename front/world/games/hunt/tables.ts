/** Numbers of the hunt, shared by the rules and the screens that show them. */
import { SECONDS } from '../tables.ts';

/** Milliseconds a step, and the most steps of a fight. */
export const MS = 50;
export const LIMIT = (1000 * SECONDS.hunt) / MS;
/** Steps a wave. */
export const WAVE_STEPS = 140;
export const WAVES = 3;

/** The field's width, the squad's line, and the middle where it starts. */
export const WIDTH = 240;
export const LINE = 378;
export const MIDDLE = 120;

/** What an input asks for beside its position. */
export const NOVA = 256;
export const HEAL = 512;
export const ORDER = 1024;

/** Half of the strip in front of the squad that an assault captain strikes. */
export const PIERCE_REACH = 52;
/** A blow takes this much life. */
export const BLOW = 22;

/** Gold of a won fight: for the victory, for much life, for speed, and for a giant or the frontier. */
export const GOLD = { victory: 2, life: 1, speed: 1, giant: 1 };
export const LEAST_GOLD = { creature: GOLD.victory, giant: GOLD.victory + GOLD.giant };
export const MOST_GOLD = {
  creature: GOLD.victory + GOLD.life + GOLD.speed,
  giant: GOLD.victory + GOLD.life + GOLD.speed + GOLD.giant,
};
/** Damage that joining the echo takes, and armour found between two waves; and life that the healing power gives. */
export const WARD = 12;
export const ARMOR = 12;
export const CURE = 30;
/** Foes of the small waves; the last wave is one big foe. */
export const SMALL = [
  { count: 4, life: 10 },
  { count: 6, life: 13 },
];
export const FOES = SMALL.reduce((sum, { count }) => sum + count, 1);

/** Circles of the two supplies on the squad's line, and steps that it takes to pick one up. */
export const SUPPLIES = [30, 210] as const;
export const SUPPLY_REACH = 26;
export const SUPPLY_STEPS = 12;

export type Formation = 'line' | 'guard';

export const formations: Record<Formation, { life: number; reach: number; damage: number }> = {
  line: { life: 100, reach: 81, damage: 4 },
  guard: { life: 125, reach: 53, damage: 5 },
};

/** What blows around a giant. */
export type Air = 'embers' | 'snow' | 'sand' | 'spray';

export const AIR: Record<string, Air> = {
  'Brise-col': 'embers',
  'Mère des congères': 'snow',
  'Le Dormeur de grès': 'sand',
  'Grand-Ressac': 'spray',
};
