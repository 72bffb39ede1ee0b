/** Seconds a leader must be away before a member acts for him. */
export const GRACE = 90;
/** Life of a leadership offer, in seconds. */
export const TRANSFER = 120;
export const LOG_LIMIT = 12;
export const BOARD_LIMIT = 10;
/** Eight human seats less the leader. */
export const ROLE_LIMIT = 7;

/** Longest life of an outpost front, time both posts must hold, and life of the city boost, in seconds. */
export const WINDOW = 1200;
export const HOLD = 60;
export const BOOST = 900;
/** Power of the alliance's formations at the boosted city, in percent. */
export const BONUS = 15;
/** Deposit of whoever supplies an outpost. */
export const COST = { food: 25, metal: 45 } as const;
/** Pause after an abandoned front. */
export const COOLDOWN = 60;
/** A post can only be staffed while this much of the front is left. */
export const STAFFING = 60;
/** No front opens with less of the season left. */
export const SEASON_MARGIN = 120;
/** Level from which an outpost counts. */
export const POST_LEVEL = 2;
/** Longest life of the front offered after a joint offensive; the boost's first seconds in which its city is called. */
export const PARTNER_WINDOW = 300;
export const PARTNER_CALL = 120;

/** One award per commander and objective; the save check refuses a longer list. */
export const AWARD_LIMIT = 60;
export const AWARD = { cores: 8, tickets: 1, points: 50 } as const;

/** Computer members: stock they need to spend on a front, start of their own fronts, pace of their supplies. */
export const BOT_STOCK = { food: 180, metal: 200 } as const;
export const BOT_START = 1800;
export const FIRST_SUPPLY = 2;
export const SUPPLY_EVERY = 15;
/** What an outpost adds to a tile's value in the computer's expansion. */
export const POST_VALUE = 45;
