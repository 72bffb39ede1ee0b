/** Play seconds in which others may join. */
export const FORMING = 45;

/** Share of its power that each further commander adds to a group, for so many at most. */
export const SHARED_BONUS = 0.1;
export const MOST_HELPERS = 3;
