/** What a moving army means to the player, and the colours that say so. */

import type { AllianceListing, Relation, Territory, WorldArmy } from '../../snapshot.ts';

type MarchClass = 'ally' | 'attack' | 'neutral';

export const marchInk: Record<MarchClass, [marker: string, route: string]> = {
  ally: ['#48aaff', '#259affaa'],
  attack: ['#ff635d', '#ff3535b8'],
  neutral: ['#d4d9dd', '#d4d9dd70'],
};

type MovingArmy = Pick<WorldArmy, 'player' | 'alliance' | 'sector' | 'phase'>;

const FRIENDLY: Relation[] = ['allied', 'coalition'];
const PEACEFUL: Relation[] = ['pact', 'trade', 'truce'];

/** Answers for each army whether it is on one's side, comes to attack it, or only passes. */
export function marchRelations(
  player: number,
  mine: number | undefined,
  groups: Pick<AllianceListing, 'id' | 'relation'>[],
  sites: Pick<Territory, 'id' | 'owner'>[],
  armies: MovingArmy[],
): (army: MovingArmy) => MarchClass {
  const related = (kinds: Relation[]): number[] =>
    groups.filter(({ relation }) => kinds.includes(relation)).map(({ id }) => id);
  const friends = new Set(related(FRIENDLY));
  if (mine) friends.add(mine);
  const peaceful = new Set(related(PEACEFUL));
  const ours = (army: MovingArmy): boolean => army.player === player || friends.has(army.alliance);
  const held = new Set(sites.filter(({ owner }) => friends.has(owner)).map(({ id }) => id));
  for (const army of armies) if (ours(army) && ['guard', 'siege'].includes(army.phase)) held.add(army.sector);
  return (army) => {
    if (ours(army)) return 'ally';
    return army.phase === 'out' && !peaceful.has(army.alliance) && held.has(army.sector) ? 'attack' : 'neutral';
  };
}
