/** Allies who can help with one task at most. */
export const MAX_HELPERS = 8;

/** What each help takes off a task's first duration, per cent. */
export const HELP = 6;
