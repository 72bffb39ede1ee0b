import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Commander, Cost } from '../../ground/records.ts';
import * as eras from '../eras/rules.ts';
import * as residents from '../residents/rules.ts';
import { MAX_RELIC_LEVEL, RELIC_GAINS, RELICS, type RelicId } from './tables.ts';

/** The one forging under way in a town; play seconds. */
export interface ForgeOrder {
  id: string;
  /** The level that the relic reaches. */
  level: number;
  start: number;
  end: number;
}

export interface ForgeCost extends Cost {
  level: number;
  hq: number;
  /** Workshop level asked for. */
  shop: number;
  /** Mastery rank that any one hero must have. */
  rank: number;
}

export const isRelic = (id: string): id is RelicId => Object.hasOwn(RELICS, id);

/** The relic's level while a hero of the acting formation wears it, else 0. */
export const relicLevel = (p: Pick<Commander, 'squad' | 'relics' | 'equippedRelics'>, id: RelicId): number =>
  p.squad.some((hero) => p.equippedRelics[hero] === id) ? (p.relics[id] ?? 0) : 0;

/** What a worn relic adds, as a share. */
export const relicGain = (p: Pick<Commander, 'squad' | 'relics' | 'equippedRelics'>, id: RelicId): number =>
  (RELIC_GAINS[id] / 100) * relicLevel(p, id);

/** The hero who wears a relic. */
export const wearer = (p: Pick<Commander, 'equippedRelics'>, id: RelicId): string | undefined =>
  Object.keys(p.equippedRelics).find((hero) => p.equippedRelics[hero] === id);

/** Puts a relic on a hero, from whoever wore it, or takes the hero's relic off with `none`. */
export function equip(p: Commander, hero: string, id: string, locked: readonly string[]): boolean {
  if (!Object.hasOwn(p.heroes, hero) || !p.heroes[hero] || locked.includes(hero)) return false;
  if (id === 'none') {
    if (!Object.hasOwn(p.equippedRelics, hero)) return false;
    delete p.equippedRelics[hero];
    return true;
  }
  if (!isRelic(id) || !p.relics[id]) return false;
  const previous = wearer(p, id);
  if (previous === hero || (previous && locked.includes(previous))) return false;
  if (previous) delete p.equippedRelics[previous];
  p.equippedRelics[hero] = id;
  return true;
}

/** Requirements and price of a relic's next level, or null when there is none. */
export function forgeCost(
  p: residents.Town & Pick<Commander, 'relics' | 'buildings' | 'charters' | 'fastTimers'>,
  id: string,
): ForgeCost | null {
  if (!isRelic(id)) return null;
  const level = (p.relics[id] ?? 0) + 1;
  if (level > MAX_RELIC_LEVEL) return null;
  const { hq, rank } = RELICS[id];
  const seconds = ((40 + 4 * hq) * level ** 2) / residents.factor(p, 'workshop') / (1 + 0.04 * p.buildings.workshop);
  return {
    level,
    hq: Math.min(25, hq + 3 * (level - 1)),
    shop: 1 + 4 * (level - 1),
    rank: rank + level - 1,
    food: 0,
    metal: Math.ceil((80 + 10 * hq) * level ** 2 * (1 + eras.bonus(p, 'foundries'))),
    cores: level * (2 + rank),
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil(seconds),
  };
}
