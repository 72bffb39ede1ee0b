/** Allies who can help with one task at most. */
export const MAX_HELPERS = 8;

/** Soldiers in one gift to an ally. */
export const GIFT = 5;

/** What each help takes off a task's first duration, per cent. */
export const HELP = 6;
