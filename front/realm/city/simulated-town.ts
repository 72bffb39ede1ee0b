import type { BuildingId } from '../../../classic/frontier/ground/vocabulary.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, read, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { CityNote, CityWish, Lent } from './city.ts';

const soldiers = ({ hq }: Readonly<Commander>): number => 40 + 12 * hq;

/**
 * Simulated commanders have no city: soldiers and town follow from the commander's number and headquarters, and only
 * how many soldiers are out is kept.
 */
export const freeOfSimulated = (world: World, commander: Readonly<Commander>): number =>
  Math.max(0, soldiers(commander) - read(world, 'purses', commander.id).away);

/** What one soldier is worth; veterans of a high headquarters a little more. */
const worth = ({ hq }: Readonly<Commander>): number => 1 + 0.02 * Math.min(30, hq);

/** The buildings of a town, as far behind the headquarters as the commander's number says. */
const TOWN = [
  'mill',
  'barracks',
  'hospital',
  'foundry',
  'lab',
  'quarry',
  'walltower',
] as const satisfies readonly BuildingId[];

export const townOf = ({ id, hq }: Readonly<Commander>): Record<string, number> => ({
  hq,
  ...Object.fromEntries(TOWN.map((name, i) => [name, Math.max(1, hq - ((id * 7 + i * 5) % 4))])),
});

/** What all its soldiers are worth, wherever they are. */
export const strengthOf = (commander: Readonly<Commander>): number => soldiers(commander) * worth(commander);

export function noteOfSimulated(world: World, commander: Readonly<Commander>): CityNote {
  const free = freeOfSimulated(world, commander);
  return {
    free,
    worth: Array.from({ length: Math.min(free, 400) }, (_, n) => Math.round((n + 1) * worth(commander))),
    hourly: 0,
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
    buildings: townOf(commander),
  };
}

/** Does for a simulated commander what a city does for a player. */
export function grant(world: World, commander: Readonly<Commander>, { soldiers, item }: CityWish): Lent | undefined {
  must(!item, 'Aucune cité.');
  if (!soldiers) return undefined;
  const back = soldiers.back?.count ?? 0;
  must(soldiers.count <= freeOfSimulated(world, commander) + back, 'Effectif indisponible dans la cité.');
  edit(world, 'purses', commander.id).away += soldiers.count - back;
  return { count: soldiers.count, power: Math.round(soldiers.count * worth(commander)), roster: {} };
}
