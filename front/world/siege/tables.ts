/** The heroes' siege powers by their branch, and the order that each of them matches. */
interface SiegeSkill {
  name: string;
  order: string;
  /** What the player reads for that order. */
  hint: string;
  color: string;
}

export const skills: Record<string, SiegeSkill> = {
  guard: { name: 'Égide', order: 'guard', hint: 'Garde', color: '#73ddff' },
  assault: { name: 'Brasier', order: 'rush', hint: 'Percée', color: '#ffb746' },
  scout: { name: 'Éclair', order: 'flank', hint: 'Débordement', color: '#baf881' },
};

/** Reports of a commander that are kept. */
export const REPORTS = 12;
/** Points of the ground itself, and of each level of its fortification. */
export const GROUND = 4;
export const EACH_FORT = 2;
/** Percent that walls add to a garrison's power. */
export const WALLS = 15;
/**
 * Percent of its power that a detachment gains in a round: by the steady order, or by any other, which gains more on its own
 * ground, and so much at most for enemies who fight by the order that it beats.
 */
export const GAINS = { steady: 10, daring: 5, favoured: 5, counter: 20 };
/** Percent that its best hero adds, more in the right place, and more by the matching order. */
export const CAST = { always: 2, placed: 3, matched: 3 };
