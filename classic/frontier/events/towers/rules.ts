import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { ArenaFighter, ArenaMatch, ArenaOrder, ArenaServices } from '../arena/engine.ts';
import type { BoonId } from './tables.ts';

/** What clearing a floor pays, in heirloom sparks. */
export interface TowerReward {
  /** The floor was not cleared before. */
  first: boolean;
  /** Fighters of the run that belong to the house. */
  kin: number;
  /** Sparks of the daily bonus in it. */
  daily: number;
  dust: number;
}

/** A climb: three fights in a row on one floor. */
export interface TowerRun {
  key: string;
  house: number;
  floor: number;
  /** Fights won so far. */
  round: number;
  /** Boons chosen so far. */
  picks: BoonId[];
  /** The commander's fighters with their health; boons change them for the rest of the run. */
  team: ArenaFighter[];
  live: ArenaMatch | null;
}

export interface TowerRecord {
  /** Highest floor cleared in each house. */
  cleared: number[];
  run: TowerRun | null;
  /** The three newest finished fights, newest first. */
  archive: ArenaMatch[];
  /** Calendar day of the last daily reset, and the bonuses used on it. */
  day: number;
  bonuses: number;
  /** Floors cleared in all. */
  wins: number;
}

export interface TowerOrder extends ArenaOrder {
  type: string;
  army?: number;
  house?: number;
  floor?: number;
  round?: number;
  boon?: string;
}

export function init(p: Pick<Commander, 'spire'>): TowerRecord {
  return (p.spire ??= {
    cleared: Array.from({ length: 10 }, () => 0),
    run: null,
    archive: [],
    day: -1,
    bonuses: 0,
    wins: 0,
  });
}

/** Daily bonuses left today. */
export function daily(w: Pick<World, 'clock'>, d: Pick<TowerRecord, 'day' | 'bonuses'>): number {
  return d.day === Math.floor(w.clock / 86_400) ? 3 - d.bonuses : 3;
}

/** The three boons on offer between two fights. */
export function choices(_run: TowerRun): BoonId[] {
  return []; // stand-in: towers
}

export function rivals(_house: number, _floor: number, _round: number, _s: Pick<ArenaServices, 'heroes'>): ArenaFighter[] {
  return []; // stand-in: towers
}

/** What clearing the run's floor now would pay. */
export function reward(
  _w: Pick<World, 'clock'>,
  _p: Pick<Commander, 'spire'>,
  _run: Pick<TowerRun, 'house' | 'floor' | 'team'>,
): TowerReward {
  return { first: false, kin: 0, daily: 0, dust: 0 }; // stand-in: towers
}

export function order(_w: World, _p: Commander, _a: TowerOrder, _s: ArenaServices): boolean {
  return false; // stand-in: towers
}

/** Settles decided tower fights. */
export function tick(_w: World): void {
  // stand-in: towers
}

export function validate(_w: World, _s: EngineServices): void {
  // stand-in: towers
}
