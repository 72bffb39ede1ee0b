/** The rules of conquest: the server applies them, screens and refusals tell them. */

/** A land that was taken is safe for so many hours. */
export const SAFE_HOURS = 24;
/** Its alliance waits for so many minutes before it attacks owned land again. */
export const PAUSE_MINUTES = 5;
/** The world's capital is open on these days of the week, to whoever holds so many lands. */
export const CAPITAL_DAYS = [6, 7];
export const LANDS_FOR_CAPITAL = 2;
/** Whoever lost a siege rests for so many minutes before the way home. */
export const REST_MINUTES = 15;
/** Contribution that a land taken is worth to each who took part. */
export const CONQUEST = 10;
/** So many lands yield in full, the next ones less and less. */
export const FULL_LANDS = 5;
