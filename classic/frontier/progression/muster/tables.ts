/** Groups that may wait behind the one in training. */
export const LIMIT = 12;

/** Food for each recruit; recruits cost nothing else. */
export const FOOD = 3;

/** Recruits of a full group without barracks, and for each barracks level. */
export const GROUP = { base: 8, perLevel: 2 };
