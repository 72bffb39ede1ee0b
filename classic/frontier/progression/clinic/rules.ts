import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { STUDY_GAINS } from '../research/tables.ts';
import type { Commander, Cost, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { HelpRequest } from '../aid/rules.ts';
import { isDue } from '../deadline.ts';
import * as eras from '../eras/rules.ts';
import * as research from '../research/rules.ts';
import * as residents from '../residents/rules.ts';
import {
  adjust,
  type Garrison,
  recruitSpace,
  removeCasualties,
  type SpecialistRoster,
  take,
} from '../specialists/rules.ts';

/** Soldiers out of the army because of wounds. Each occupies a bed until its treatment ends. */
export interface WoundedGroup {
  /** Basic recruits included. */
  count: number;
  /** The specialists among them, who keep their grades. */
  roster: SpecialistRoster;
}

/** The group under treatment; play seconds. */
export interface Treatment extends WoundedGroup {
  start: number;
  end: number;
  help?: HelpRequest;
}

/** What became of a group of soldiers. */
export interface CasualtyOutcome {
  survived: number;
  wounded: number;
  dead: number;
}

/** A batch of wounded and its price. */
interface TreatmentOffer extends Cost {
  count: number;
  roster: SpecialistRoster;
  /** The most soldiers that one batch can take now. */
  max: number;
}

/** What prices a treatment. */
type Infirmary = Garrison &
  research.Researcher &
  residents.Town &
  Pick<Commander, 'buildings' | 'wounded' | 'fastTimers'>;

/** Largest batch of one treatment. */
const BATCH_LIMIT = 9999;

/** Beds of the infirmary; none before it is built. */
export function beds(p: research.Researcher & Pick<Commander, 'buildings'>): number {
  const { hospital } = p.buildings;
  if (!hospital) return 0;
  return (
    6 +
    6 * hospital +
    STUDY_GAINS.medicine * research.rank(p, 'medicine') +
    STUDY_GAINS.wards * research.rank(p, 'wards')
  );
}

export const occupied = (p: Pick<Commander, 'wounded' | 'healing'>): number =>
  p.wounded.count + (p.healing?.count ?? 0);

/** The share of fallen soldiers who are wounded rather than dead. */
const woundedShare = (p: Pick<Commander, 'buildings' | 'research' | 'charters'>): number =>
  Math.min(
    0.9,
    0.52 +
      0.012 * p.buildings.hospital +
      0.005 * research.rank(p, 'medicine') +
      (eras.charter(p, 'hospices') ? 0.06 : 0),
  );

/** Highest grades first, then by the key's text. */
const triage = (roster: SpecialistRoster, places: number): SpecialistRoster =>
  take(roster, places, (a, b) => Number(b.at(-1)) - Number(a.at(-1)) || (a < b ? -1 : 1));

/**
 * Applies `lost` casualties to a group of `total` soldiers: they leave the army, and the infirmary takes in as many
 * wounded as it has beds for. Takes the fallen specialists out of the roster that it is given, on which battles rely.
 */
export function admit(p: Commander, roster: SpecialistRoster, total: number, lost: number): CasualtyOutcome {
  const fallen = removeCasualties(p, roster, total, lost);
  p.troops -= lost;
  const wounded = Math.max(0, Math.min(beds(p) - occupied(p), Math.round(lost * woundedShare(p))));
  if (wounded) {
    p.wounded.count += wounded;
    adjust(p.wounded.roster, triage(fallen, wounded));
  }
  return { survived: total - lost, wounded, dead: lost - wounded };
}

export const outcomeText = ({ survived, wounded, dead }: CasualtyOutcome, en = false): string =>
  en
    ? `${survived} returned to duty · ${wounded} wounded · ${dead} dead`
    : `${survived} valides · ${wounded} blessés · ${dead} morts`;

/** Price and make-up of a treatment, or null. Without a count it takes everybody for whom the garrison has room. */
export function treatment(p: Infirmary, capacity: number, count?: number): TreatmentOffer | null {
  if (p.healing || !beds(p)) return null;
  const room = Math.max(0, capacity - p.troops - recruitSpace(p));
  const max = Math.min(BATCH_LIMIT, p.wounded.count, room);
  count ??= max;
  if (!Number.isSafeInteger(count) || count < 1 || count > max) return null;

  const roster = triage(p.wounded.roster, count);
  let work = count;
  for (const key in roster) work += roster[key]! * 0.4 * Number(key.at(-1));
  const seconds =
    (16 + 4 * work) /
    residents.factor(p, 'hospital') /
    (1 + 0.055 * p.buildings.hospital + 0.04 * research.rank(p, 'medicine'));
  return {
    count,
    max,
    roster,
    food: Math.ceil(work * 1.5 * (1 - residents.rate(p, 'tavern'))),
    metal: Math.ceil(work * 0.5),
    cores: 0,
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil(seconds),
    hq: 1,
  };
}

/** The largest treatment whose food and metal the commander holds; 0 when none. */
export function affordableBatch(p: Infirmary & Pick<Commander, 'food' | 'metal'>, capacity: number): number {
  let low = 0;
  let high = treatment(p, capacity)?.max ?? 0;
  while (low < high) {
    const mid = Math.ceil((low + high) / 2);
    const offer = treatment(p, capacity, mid);
    if (offer && offer.food <= p.food && offer.metal <= p.metal) low = mid;
    else high = mid - 1;
  }
  return low;
}

/** Starts a treatment of `count` soldiers, or of as many as the commander can pay for. */
export function heal(w: World, p: Commander, services: Pick<EngineServices, 'cap' | 'pay'>, count?: number): boolean {
  const capacity = services.cap(p);
  const offer = treatment(p, capacity, count ?? affordableBatch(p, capacity));
  if (!offer || !services.pay(w, p, offer)) return false;
  p.wounded.count -= offer.count;
  adjust(p.wounded.roster, offer.roster, -1);
  p.healing = { count: offer.count, roster: offer.roster, start: w.time, end: w.time + offer.seconds };
  return true;
}

/** Returns a finished group to the garrison. Runs before crews finish, so that new beds count only afterwards. */
export function recover(
  w: World,
  p: Commander,
  now: number,
  services: Pick<EngineServices, 'missionEvent' | 'report'>,
): void {
  const group = p.healing;
  if (!group || !isDue(group, now)) return;
  p.healing = null;
  p.troops += group.count;
  adjust(p.regiments, group.roster);
  if (p.bot) return;
  services.missionEvent(w, p, 'healed', group.count);
  services.report(
    w,
    p,
    `Infirmerie · ${group.count} de retour dans la garnison`,
    `Infirmary · ${group.count} returned to the garrison`,
  );
}
