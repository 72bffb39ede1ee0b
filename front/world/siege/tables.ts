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
