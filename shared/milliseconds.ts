export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;
export const WEEK = 7 * DAY;

/** Whether less than `span` has passed since. A wait that seems to begin in the future is over: the clock was set back. */
export const isWithin = (span: number, since: number, now: number): boolean => since <= now && now < since + span;
