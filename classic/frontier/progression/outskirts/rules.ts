import type { ExpeditionRun } from '../../battles/expedition/rules.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Commander, Cost, World } from '../../engine/records.ts';
import { type District, type EffectId, SITES } from './tables.ts';

/** The one restoration under way; play seconds. */
export interface Restoration {
  /** District index. */
  site: number;
  start: number;
  end: number;
  /** Minutes of speed-up bought so far; absent before the first purchase. */
  paidMinutes?: number;
}

export interface OutskirtsRecord {
  /** One per district: 0 occupied, 1 freed, 2 to 5 restored. */
  levels: number[];
  job: Restoration | null;
}

export interface RescueLoot {
  food: number;
  metal: number;
  cores: number;
  tickets: number;
}

export interface RescueOutcome {
  cleared: boolean;
  /** What the freed district gave; empty when none was freed. */
  loot: Partial<RescueLoot>;
}

/** What the bonus lookups read of a commander or of a seat's own record. */
export type Holder = Partial<Pick<Commander, 'outskirts'>>;

export function init(p: Commander): OutskirtsRecord {
  return (p.outskirts ??= { levels: SITES.map(() => 0), job: null });
}

// stand-in: outskirts
export function bonus(_p: Holder, _effect: EffectId): number {
  return 0;
}

// stand-in: outskirts
export function factor(_p: Holder, _effect: EffectId): number {
  return 1;
}

// stand-in: outskirts
export function access(_p: Holder & Pick<Commander, 'buildings'>, _site: number): boolean {
  return false;
}

// stand-in: outskirts
export function needed(_site: number): number {
  return 1;
}

// stand-in: outskirts
export function repair(_p: Holder & Pick<Commander, 'fastTimers'>, _site: number): Cost | null {
  return null;
}

// stand-in: outskirts
export function restore(_w: World, _p: Commander, _site: unknown): boolean {
  return false;
}

// stand-in: outskirts
export function complete(_p: Commander, _time: number): District | undefined {
  return undefined;
}

// stand-in: outskirts
export function decorate(_run: ExpeditionRun, _site: number): void {}

// stand-in: outskirts
export function rescue(battle: LaneBattle, _site: number): LaneBattle {
  return battle;
}

// stand-in: outskirts
export function settle(_p: Commander, _battle: LaneBattle, _won: boolean): RescueOutcome {
  return { cleared: false, loot: {} };
}

// stand-in: outskirts
export function validate(w: World): void {
  for (const p of w.players) init(p);
}
