/** Numbers of a city that the main front tells too. */

/** Goods of a supply crate, and minutes that a tool takes off a job. */
export const CRATE = { food: 100, metal: 100 };
export const TOOL_MINUTES = 5;
/** Surplus that a building puts aside for each level, and minutes until the next one. */
export const SURPLUS = { each: 12, minutes: 15 };
/** Seconds that anything takes for an administrator in fast mode. */
export const FAST_WAIT = 2;
