import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Commander, World } from '../../ground/records.ts';
import { CHARTER_CORES, CHARTER_GAINS, CHARTER_LOCK, type CharterId, ERAS } from './tables.ts';

/** The era of a town, 0 to 5, by its headquarters level. */
export const eraFor = (hq: number): number => Math.max(0, ERAS.filter((era) => hq >= era.hq).length - 1);

/** Whether the town has adopted a charter. Rivals of old saves have none. */
export const charter = (p: Partial<Pick<Commander, 'charters'>>, key: CharterId): boolean =>
  p.charters?.includes(key) ?? false;

/** What an adopted charter adds, as a share; 0 without it. */
export const bonus = (p: Partial<Pick<Commander, 'charters'>>, key: CharterId): number =>
  charter(p, key) ? CHARTER_GAINS[key] / 100 : 0;

/** Cores that setting an era's charter costs now. */
export const charterCost = (p: Pick<Commander, 'charters'>, era: number): number =>
  p.charters[era] ? CHARTER_CORES : 0;

/** Adopts a charter in its era. Each choice, the first included, locks that era on the calendar clock. */
export function chooseCharter(w: Pick<World, 'clock'>, p: Commander, id: string): boolean {
  const era = ERAS.findIndex((entry) => entry.choices.includes(id as CharterId));
  if (era < 0 || era > eraFor(p.buildings.hq)) return false;
  if (p.charters[era] === id || p.charterUntil[era]! > w.clock) return false;
  const cores = charterCost(p, era);
  if (p.cores < cores) return false;
  p.cores -= cores;
  p.charters[era] = id;
  p.charterUntil[era] = w.clock + (p.fastTimers ? FAST_WAIT : CHARTER_LOCK);
  return true;
}
