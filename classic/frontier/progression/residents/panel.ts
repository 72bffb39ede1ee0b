/*
 * Keeps the residents' current choice, readiness check and dialog headings apart from the markup,
 * which screens fetches by dynamic import when called.
 */
import type { BuildingId } from '../../ground/vocabulary.ts';
import { own } from '../../phone/kit/lookups.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { achievements } from './rules.ts';
import { PEOPLE, type PersonId } from './tables.ts';

/**
 * The order of PEOPLE becomes the default order of the lists and the number of each portrait.
 */
export const IDS = Object.keys(PEOPLE) as PersonId[];

interface Choice {
  person: PersonId;
  post: BuildingId;
  filter: string;
}

export const fresh = (): Choice => ({ person: 'ines', post: 'hq', filter: 'all' });

export const goals = (phone: Phone): Record<PersonId, number> => achievements(phone.m);

/**
 * Leaves out anyone already rescued, whose goal stays met for good because the counted records
 * only grow.
 */
export function ready(phone: Phone): PersonId[] {
  const values = goals(phone);
  return IDS.filter((id) => !own(phone.m.residents, id) && values[id] >= PEOPLE[id].goal);
}

/** Rescued residents to be welcomed. */
export const readyCount = (phone: Phone): number => (phone.m.residents ? ready(phone).length : 0);

export const headings = (phone: Phone) => ({
  rvTown: t('Habitants', 'Residents'),
  rvPerson: PEOPLE[phone.chosen.residents.person].name,
  rvPost: buildingName(phone.chosen.residents.post),
});

export const screens = () => import('./screens.ts');
