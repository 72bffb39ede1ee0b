import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { ExpeditionRun } from '../../battles/expedition/rules.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import { PAIR_SECONDS } from '../../battles/lane/tables.ts';
import type { Commander, Cost, World } from '../../ground/records.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { type District, type EffectId, EFFECTS, MAX_LEVEL, OPENING_LEVEL, ROAD_LENGTH, SITES } from './tables.ts';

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

interface RescueLoot {
  food: number;
  metal: number;
  cores: number;
  tickets: number;
}

interface RescueOutcome {
  cleared: boolean;
  /** What the freed district gave; empty when none was freed. */
  loot: Partial<RescueLoot>;
}

/** What the bonus lookups read of a commander or of a seat's own record. */
export type Holder = Partial<Pick<Commander, 'outskirts'>>;

const EPSILON = 1e-7;

/** The districts of each effect: income asks for them in every slice. */
const SOURCES = Object.fromEntries(
  Object.keys(EFFECTS).map((effect) => [
    effect,
    SITES.flatMap((site, i) => (site.effect === effect ? [{ i, amount: site.amount }] : [])),
  ]),
) as Record<EffectId, { i: number; amount: number }[]>;

export function fresh(p: Commander): OutskirtsRecord {
  return (p.outskirts ??= { levels: SITES.map(() => 0), job: null });
}

/** What the freed districts add to one value of the town. */
export function bonus(p: Holder, effect: EffectId): number {
  const levels = p.outskirts?.levels;
  if (!levels) return 0;
  let sum = 0;
  for (const source of SOURCES[effect]) sum += source.amount * levels[source.i]!;
  return sum;
}

export const factor = (p: Holder, effect: EffectId): number => 1 + bonus(p, effect) / 100;

export const isSite = (site: unknown): site is number => isWhole(site, 0, SITES.length - 1);

/** Whether the road to a district is open: each road opens one district after the other. */
export const access = (p: Holder & Pick<Commander, 'buildings'>, site: number): boolean =>
  isSite(site) &&
  p.buildings.hq >= SITES[site]!.hq &&
  (site % ROAD_LENGTH === 0 || (p.outskirts?.levels[site - 1] ?? 0) >= OPENING_LEVEL);

/** Crews, one a golden beacon, that a rescue must bring home. */
export const needed = (site: number): number => (site % ROAD_LENGTH === 0 ? 1 : 2);

/** Price of a district's next level; null while it is occupied and once it is fully restored. */
export function repair(p: Holder & Pick<Commander, 'fastTimers'>, site: number): Cost | null {
  const level = isSite(site) ? (p.outskirts?.levels[site] ?? 0) : 0;
  if (level < 1 || level >= MAX_LEVEL) return null;
  const tier = SITES[site]!.hq;
  const scale = (tier + 2) * level * level;
  return {
    food: 18 * scale,
    metal: 24 * scale,
    cores: level < 3 ? 0 : (level - 2) * tier,
    hq: Math.min(25, tier + 2 * level - 1),
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil((25 * scale) / factor(p, 'build')),
  };
}

/** Starts a restoration. One crew serves all districts. */
export function restore(w: Pick<World, 'time'>, p: Commander, site: unknown): boolean {
  if (!isSite(site) || !p.outskirts || p.outskirts.job) return false;
  const cost = repair(p, site);
  if (!cost || p.buildings.hq < cost.hq) return false;
  if (p.food < cost.food || p.metal < cost.metal || p.cores < cost.cores) return false;
  p.food -= cost.food;
  p.metal -= cost.metal;
  p.cores -= cost.cores;
  p.outskirts.job = { site, start: w.time, end: w.time + cost.seconds };
  return true;
}

/** Ends a due restoration and hands out its district. */
export function complete(p: Commander, time: number): District | undefined {
  const job = p.outskirts?.job;
  if (!job || job.end > time + EPSILON) return undefined;
  p.outskirts.levels[job.site]!++;
  p.outskirts.job = null;
  return SITES[job.site];
}

/** Labels an expedition as the rescue of a district. */
export function decorate(run: ExpeditionRun, site: number): void {
  run.site = site;
  const { fr, en } = SITES[site]!;
  run.fr = fr;
  run.en = en;
  run.type = 'rescue';
  run.goalFr = 'Suis les balises dorées';
  run.goalEn = 'Follow the gold beacons';
}

/** Turns a stage battle into the rescue of a district: one gate of each pair now carries a beacon. */
export function rescue(battle: LaneBattle, site: number): LaneBattle {
  if (battle.expedition) decorate(battle.expedition, site);
  for (const event of battle.events) {
    if (event.kind !== 'gate') continue;
    const onStronger = (site + Math.round(event.at / PAIR_SECONDS)) % 3 === 0;
    event.beacon = onStronger === (event.rich === true);
    delete event.rich;
  }
  return battle;
}

/** Frees the district of a won rescue that brought enough crews home, and pays its reward. */
export function settle(p: Commander, battle: LaneBattle, won: boolean): RescueOutcome {
  const run = battle.expedition;
  const site = run?.site;
  if (!run || site === undefined || !won || run.beacons < needed(site) || p.outskirts.levels[site]! > 0) {
    return { cleared: false, loot: {} };
  }
  const tier = SITES[site]!.hq;
  const loot = { food: 65 * tier, metal: 70 * tier, cores: 5 + tier, tickets: 1 + (site % 3) };
  p.outskirts.levels[site] = 1;
  p.food += loot.food;
  p.metal += loot.metal;
  p.cores += loot.cores;
  p.tickets += loot.tickets;
  return { cleared: true, loot };
}
