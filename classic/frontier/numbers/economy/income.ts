import { FOCUS_GAINS } from '../../progression/astrolabe/tables.ts';
import { BUILDING_GAINS as GAINS, LAND_GAINS, SPECIALTY_GAINS } from '../../ground/gains.ts';
import type { Realm, Tile, World } from '../../ground/records.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import * as drone from '../../progression/drone/rules.ts';
import * as eras from '../../progression/eras/rules.ts';
import { harvest, salvage } from '../../progression/hero-mastery/rules.ts';
import * as plaza from '../../progression/plaza/rules.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import * as research from '../../progression/research/rules.ts';
import * as residents from '../../progression/residents/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import { projectLevel } from '../../ground/sides.ts';
import { busyTiles, fieldFactor, type Leader, lvl, protection, teamwork, withSquad } from '../armies.ts';
import { ally, everyone, player, theme } from '../../ground/lookups.ts';
import { SECTOR_DEFENSE } from './tables.ts';
import { PROJECT_GAINS } from '../../territory/season/tables.ts';

export interface Resources {
  food: number;
  metal: number;
}

function addLand(sum: Resources, tile: Tile): void {
  if (tile.kind === 'city') {
    sum.food += 9;
    sum.metal += 9;
  } else if (tile.kind === 'mine') {
    sum.metal += 4 + tile.level;
  } else if (tile.kind === 'farm') {
    sum.food += 4 + tile.level;
  }
}

/** What a commander's sectors yield a minute, before any bonus. */
function landYield(w: Pick<World, 'tiles'>, id: string): Resources {
  const sum = { food: 0, metal: 0 };
  for (const tile of w.tiles) if (tile.owner === id) addLand(sum, tile);
  return sum;
}

/** `landYield` of every commander in one walk over the board; hand the entries to `income`. */
export function landYields(w: Pick<World, 'tiles' | 'players' | 'bots'>): Map<string, Resources> {
  const sums = new Map(everyone(w).map((p) => [p.id, { food: 0, metal: 0 }]));
  for (const tile of w.tiles) {
    const sum = tile.owner === null ? undefined : sums.get(tile.owner);
    if (sum) addLand(sum, tile);
  }
  return sums;
}

/** What a town without buildings and land makes, per minute. */
const BASE = { food: 12, metal: 10 };

/** Production per minute of play time. */
export function income(w: Pick<World, 'tiles' | 'season'>, p: Leader, land: Resources = landYield(w, p.id)): Resources {
  const { mill, foundry, quarry, vault } = p.buildings;
  const season = theme(w);
  const rate =
    (astrolabe.enabled(p, 'harvest') ? 1 + FOCUS_GAINS.harvest / 100 : 1) *
    residents.factor(p, 'depot') *
    (1 + (GAINS.vault.production / 100) * vault) *
    (1 + (LAND_GAINS.production / 100) * (p.land - 1)) *
    (p.specialty === 'merchant' ? 1 + SPECIALTY_GAINS.merchant.production / 100 : 1) *
    research.policy(p, 'abundance');
  const food = BASE.food + plaza.bonus(p, 'food') + outskirts.bonus(p, 'food') + GAINS.mill * mill + land.food;
  const metal =
    BASE.metal +
    plaza.bonus(p, 'metal') +
    outskirts.bonus(p, 'metal') +
    GAINS.metalworks * (foundry + quarry) +
    land.metal;
  return {
    food:
      food *
      urban.rate(p, 'food') *
      residents.factor(p, 'mill') *
      (1 + eras.bonus(p, 'gardens')) *
      (season === 0 ? 2 : 1) *
      rate *
      (1 + research.gain(p, 'agronomy')) *
      (1 + research.gain(p, 'irrigation')),
    metal:
      metal *
      urban.rate(p, 'metal') *
      residents.factor(p, 'foundry') *
      (1 + eras.bonus(p, 'mills')) *
      (season === 1 ? 2 : 1) *
      rate *
      (1 + research.gain(p, 'industry')) *
      (1 + research.gain(p, 'recycling')),
  };
}

/** What being held adds to a sector's defence. */
function ownerDefense(w: World, owner: string | null): number {
  if (owner === null) return 0;
  const p = owner === 'ai' ? undefined : player(w, owner);
  return p ? 9 + PROJECT_GAINS.land * projectLevel(w, p, 'bastions') + GAINS.walltower * p.buildings.walltower : 9;
}

/** `ownerDefense` of everybody, for a walk over the board. */
export function ownerDefenses(w: World): Map<string | null, number> {
  const owners = [null, 'ai', ...everyone(w).map((p) => p.id)];
  return new Map(owners.map((owner) => [owner, ownerDefense(w, owner)]));
}

/** Defence value of a sector: more towards the capital, and with every season. */
export function defense(w: World, tile: Tile, held: number = ownerDefense(w, tile.owner)): number {
  if (tile.kind === 'base') return 0;
  const centre = (w.w - 1) / 2;
  const distance = Math.max(Math.abs(tile.x - centre), Math.abs(tile.y - centre));
  const ring = Math.min(6, Math.round((6 * distance) / centre));
  const sum = 17 + 6 * (5 - ring) + (SECTOR_DEFENSE[tile.kind] ?? 0) + held + 12 * (tile.level - 1);
  return Math.round(sum * (1 + 0.045 * Math.min(10, w.season - 1)));
}

/** Manhattan distance of every sector to the nearest one of the given owners. */
function distances({ tiles, w: width }: Pick<World, 'tiles' | 'w'>, owners: ReadonlySet<string | null>): Uint16Array {
  const far = new Uint16Array(tiles.length);
  // Distances spread down and right, then back up and left: two walks are exact without obstacles.
  for (let i = 0; i < tiles.length; i++) {
    const above = i >= width ? far[i - width]! + 1 : 999;
    const left = i % width ? far[i - 1]! + 1 : 999;
    far[i] = owners.has(tiles[i]!.owner) ? 0 : Math.min(above, left, 999);
  }
  for (let i = tiles.length - 1; i >= 0; i--) {
    if (i + width < tiles.length) far[i] = Math.min(far[i]!, far[i + width]! + 1);
    if ((i + 1) % width) far[i] = Math.min(far[i]!, far[i + 1]! + 1);
  }
  return far;
}

/** Sectors that gatherers go further than at first. */
const extraReach = (p: Leader): number => Math.ceil(p.buildings.radar / 3) + research.rank(p, 'outposts');

/** Mines and farms the commander may send gatherers to, in board order. */
export function gatherTargets(w: Realm & Pick<World, 'marches' | 'battles'>, p: Leader): number[] {
  const reach = 2 + extraReach(p);
  const friends = new Set<string | null>([p.id]);
  for (const q of everyone(w)) if (ally(p, q)) friends.add(q.id);
  const far = distances(w, friends);
  const taken = busyTiles(w);
  const targets: number[] = [];
  for (const { id, kind, owner } of w.tiles) {
    if (kind !== 'mine' && kind !== 'farm') continue;
    if (far[id]! <= reach && (owner === null || friends.has(owner)) && !taken.has(id)) targets.push(id);
  }
  return targets;
}

/** Grows with the value, but never past the limit. */
export const diminishing = (value: number, limit: number): number => (limit * value) / (limit + value);

/** Cargo of a soldier without any bonus. */
const CARGO = 3;

/** Cargo per soldier. */
function gathering(p: Leader, mine: boolean): number {
  const common = 0.18 * lvl(p, 'mei') + 0.12 * lvl(p, 'mako');
  const heroes = mine ? common + 0.16 * lvl(p, 'flint') + 0.1 * lvl(p, 'copper') : common;
  return (
    CARGO *
    (1 + harvest(p)) *
    teamwork(p, 'scout') *
    (1 + (GAINS.market / 100) * p.buildings.market + research.gain(p, 'assay')) *
    residents.factor(p, mine ? 'radar' : 'market') *
    (1 + diminishing(heroes, 1.25))
  );
}

export const gatherYield = (p: Leader): number => gathering(p, false);
export const mineYield = (p: Leader): number => gathering(p, true);

/** What a harvest on the main front's map brings home. It stands for the loot of the board's sectors, too. */
export function worldHarvest(p: Leader, { food, metal }: Resources): Resources {
  const loot = (1 + research.gain(p, 'prospecting') + salvage(p)) * research.policy(p, 'salvagers');
  // The drone helps whichever army it follows.
  const share = (1 + (GAINS.reach / 100) * extraReach(p)) * loot * drone.gather(p, p.drone?.army ?? 0);
  return {
    food: Math.round((food * share * gatherYield(p)) / CARGO),
    metal: Math.round((metal * share * mineYield(p)) / CARGO),
  };
}

/** What a line-up would be worth to this commander, all else unchanged. */
export function formationRatings(p: Leader, ids: string[]): { assault: number; guard: number; scout: number } {
  const candidate = withSquad(p, ids);
  return {
    assault: fieldFactor(candidate),
    guard: protection(candidate),
    scout: (gatherYield(candidate) + mineYield(candidate)) / 2,
  };
}
