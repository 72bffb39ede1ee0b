import type { CityNote } from './city.ts';
import type { Commander } from './commanders.ts';
import type { World } from './record.ts';

/** Simulated commanders have no city: what others may see of one follows from the commander's number and level. */

/** Soldiers at home. */
export const freeOfSimulated = (commander: Readonly<Commander>): number =>
  Math.max(0, 40 + 12 * commander.hq - commander.away);

export function noteOfSimulated(_world: World, commander: Readonly<Commander>): CityNote {
  const free = freeOfSimulated(commander);
  return {
    free,
    worth: Array.from({ length: Math.min(free, 400) }, (_, n) => n + 1),
    squads: [],
    captains: [],
    stocks: {
      food: 0,
      metal: 0,
      cores: 0,
      tickets: 0,
      itemTargets: { build: [], study: [], module: [] },
      jobs: [],
      wounded: 0,
      healing: 0,
      last: '',
    },
    buildings: { hq: commander.hq },
  };
}
