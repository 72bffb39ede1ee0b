/** Length of the muster and of each battle phase, in seconds. */
export const MUSTER = 45;
export const TURN = 12;
export const TURNS = 3;
/** The longest approach takes nine seconds; a call needs muster, approach and battle to fit into the season. */
export const CALL_MARGIN = MUSTER + 9 + TURNS * TURN + 1;
/** A side and all who joined its attack wait this long after a call. */
export const CALL_REST = 150;
export const LOG_LIMIT = 12;
export const WAR_LIMIT = 5;
export const PAID_LIMIT = 100;
export const COOLDOWN_LIMIT = 256;
export const SEAT_LIMIT = 20;

/** March kind of an offensive's columns in each phase. */
export const phases = { forming: 'cityWait', march: 'cityMarch', fight: 'cityFight' } as const;

/** Move x counters move (x + 2) mod 3. */
export const MOVES = 3;
export const COUNTER = 1.4;
export const RESERVE = 1.3;
/** Each further commander of a camp strengthens it, up to three of them. */
export const SUPPORT = 0.09;
export const SUPPORTERS = 3;
/** Share of the tile's defense that stands in the garrison; what each wall level gives defending columns, in percent. */
export const GARRISON = 0.8;
export const WALL = 8;
/** Control points that a phase splits between the camps, and how many the attack must exceed in all. */
export const POINTS = 100;
export const CONTROL = 150;
export const LOSSES = { won: 0.12, lost: 0.28 } as const;
/** Paid once a season, city and commander to the victors who did not lead the capture. */
export const SUPPORT_REWARD = { cores: 10, points: 40, experience: 12 } as const;

/** Computer calls: start of the season's first one, time between two, and what an alliance waits after its own. */
export const BOT_START = 1800;
export const BOT_EVERY = 470;
export const BOT_SPREAD = 140;
export const BOT_TURN = 200;
export const FIRST_THOUGHT = 4;
export const THINK_EVERY = 8;
