/** Numbers of the escort that rewards and screens tell. */
import { SECONDS } from '../tables.ts';

/** Crates on the road, those that make a drive a success, and blows that end it. */
export const CRATES = 12;
export const MIN_CRATES = 4;
export const LIVES = 3;
/** Gold beside the delivery's: one for so many crates, one without a scratch. */
export const CRATES_A_GOLD = 3;
export const MOST_PREMIUM = CRATES / CRATES_A_GOLD + 1;

/** Milliseconds a step, and steps of a drive. */
export const MS = 50;
export const TICKS = (1000 * SECONDS.escort) / MS;
