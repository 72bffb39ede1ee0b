/** What encounters on the map bring to whoever takes part: the server pays it, screens and rewards tell it. */

/** More gold for each winner, once so many commanders have won. */
export const SHARED = {
  boss: { goal: 2, gold: 6 },
  convoy: { goal: 2, gold: 3 },
  village: { goal: 3, gold: 2 },
  frontier: { goal: 2, gold: 3 },
};
/** A share of the depot that a frontier's defence opens, and of a harvest. */
export const DEPOT = { food: 50, metal: 50 };
export const HARVEST = { food: 30, metal: 30 };
/** More gold for a marked encounter, in the week after a common success. */
export const BOOST = 1;
/** Merit for a giant. */
export const GIANT_MERIT = 1;
