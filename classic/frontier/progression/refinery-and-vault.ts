import { FAST_WAIT } from '../../../shared/city-numbers.ts';
import { SANCTUARY_STOCK } from './eras/tables.ts';
import { BUILDING_GAINS } from '../ground/gains.ts';
import type { Commander, Cost } from '../ground/records.ts';
import * as eras from './eras/rules.ts';
import * as residents from './residents/rules.ts';

/** One running cycle of the crystal refinery; play seconds. */
export interface RefineryCycle {
  start: number;
  end: number;
  /** Cores that the cycle delivers, fixed when it starts. */
  yield: number;
}

type Town = residents.Town & Pick<Commander, 'buildings' | 'charters' | 'fastTimers'>;

/** Price and yield of the next refinery cycle, or null without a refinery. */
export function refineryCost(p: Town): (Cost & { yield: number }) | null {
  const level = p.buildings.refinery;
  if (!level) return null;
  return {
    food: 45 + 4 * level,
    metal: Math.ceil((65 + 6 * level) * (1 - residents.rate(p, 'quarry'))),
    cores: 0,
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil(180 / residents.factor(p, 'refinery') / (1 + 0.06 * level)),
    hq: 1,
    yield: Math.ceil((2 + level) * (1 + eras.bonus(p, 'prisms'))),
  };
}

/** Food, and separately metal, that a raid cannot take. */
export const safeStock = (p: Town): number =>
  Math.floor(
    (60 + BUILDING_GAINS.vault.stock * p.buildings.vault + (eras.charter(p, 'sanctuary') ? SANCTUARY_STOCK : 0)) *
      residents.factor(p, 'vault'),
  );
