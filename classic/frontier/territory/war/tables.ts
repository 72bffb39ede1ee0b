/** War points: of a capture, from the enemy, and more in the contested region; of a siege won and held. */
export const CAPTURE = 1;
export const CONQUEST = 6;
export const REGIONAL = 2;
export const SIEGE_WON = 15;
export const SIEGE_HELD = 8;

/** Control points at a pulse: of linked land, at most, and of each objective. */
export const CONTROL = { land: 6, city: 4, capital: 12, front: 6 } as const;
/** How often objectives count in the final phase. */
export const FINAL_TIMES = 2;

/** Crystals for taking part, and what the winners get instead. */
export const SHARE = { cores: 6, victory: { cores: 18, tickets: 2, points: 300 } } as const;
