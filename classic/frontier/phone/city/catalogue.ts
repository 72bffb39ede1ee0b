import { type BuildingId, BUILDINGS } from '../../ground/vocabulary.ts';
import { jobFor } from '../kit/jobs.ts';
import type { Phone } from '../kit/phone.ts';
import { afford } from '../kit/stocks.ts';

/** What no other district names belongs to the city itself. */
const DISTRICTS: Record<string, readonly string[]> = {
  industry: ['mill', 'foundry', 'depot', 'market', 'power', 'quarry', 'refinery', 'vault'],
  forces: ['barracks', 'hospital', 'garage', 'walltower', 'hangar', 'infantry', 'armory', 'airfield', 'command'],
  heroes: ['tavern', 'workshop', 'academyhall'],
  tech: ['lab', 'academy', 'radar'],
} satisfies Record<string, BuildingId[]>;

/** The group of buildings that an id belongs to. */
const districtOf = (building: string): string =>
  Object.entries(DISTRICTS).find(([, ids]) => ids.includes(building))?.[0] ?? 'city';

/** The building can be started or upgraded now. */
export const eligible = (phone: Phone, building: string): boolean =>
  !jobFor(phone, building) && afford(phone, phone.m.buildCosts[building]);

/** Buildings that pass both filters, in table order. */
function catalogIds(phone: Phone, catalog: string, district: string): string[] {
  const placed = (id: string) => Object.hasOwn(phone.m.layout, id);
  const groups: Record<string, (id: string) => boolean> = {
    all: () => true,
    ready: (id) => eligible(phone, id),
    owned: placed,
    new: (id) => !placed(id),
  };
  return Object.keys(BUILDINGS).filter(
    (id) => (district === 'all' || districtOf(id) === district) && groups[catalog]!(id),
  );
}

/** The same in the order in which the catalogue shows them: new ones first, of these the ones that can start now. */
export function catalogOrder(phone: Phone, catalog: string, district: string): string[] {
  const entries = catalogIds(phone, catalog, district).map((id) => ({
    id,
    placed: Object.hasOwn(phone.m.layout, id),
    waits: !eligible(phone, id),
    hq: phone.m.buildCosts[id]?.hq ?? 0,
  }));
  return entries
    .sort((a, b) => {
      if (a.placed || b.placed) return Number(a.placed) - Number(b.placed);
      return Number(a.waits) - Number(b.waits) || a.hq - b.hq;
    })
    .map(({ id }) => id);
}
