import type { Commander, Tile, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import { COSTS, FIRST_BOT_TURN, thresholds } from './tables.ts';
import type { ProvinceCost } from './tables.ts';

export { edicts, thresholds, types } from './tables.ts';

/** A commander as governor; it outlasts the seasons. */
export interface GovernorRecord {
  xp: number;
  /** 0 to 120. */
  influence: number;
  /** Edicts issued and construction levels finished, ever. */
  mandates: number;
  finished: number;
  /** Play time before which no province can be swapped. */
  swapAfter?: number;
}

export interface ProvinceSite {
  tile: number;
  /** Row of `types`. */
  kind: number;
  /** 0 while first under construction, to 3. */
  level: number;
  /** Pulses of work left; 0 without work. */
  left: number;
}

export interface ProvinceEdict {
  /** A city or the core. */
  tile: number;
  /** Row of `edicts`. */
  kind: number;
  /** Pulses on which it still pays. */
  left: number;
  /** Pulses until the city may take another. */
  cool: number;
}

/** A city whose edict was cut short by a capture. */
export interface ProvinceLock {
  tile: number;
  cool: number;
}

/** The provinces of one season. */
export interface ProvincePool {
  /** Earlier sites take their owners' slots first. */
  sites: ProvinceSite[];
  laws: ProvinceEdict[];
  locks: ProvinceLock[];
  /** Next turn of the computer governors. */
  nextBot: number;
}

export interface BoardSite extends ProvinceSite {
  linked: boolean;
  /** Without a slot: it keeps its level and does nothing. */
  reserve: boolean;
  /** It stands on matching terrain; beside a city; number of other kinds beside it. */
  match: boolean;
  city: boolean;
  variety: number;
  /** What it pays at a pulse. */
  amount: number;
}

export interface ProvinceBoard {
  sites: BoardSite[];
  /** Each with the commanders whom it supports. */
  laws: (ProvinceEdict & { members: string[] })[];
  locks: ProvinceLock[];
}

export type ProvinceCommand = { type: string; tile?: unknown } & Partial<
  Record<'kind' | 'level' | 'working' | 'replace', unknown>
>;

export function init(p: Pick<Commander, 'governor'>): GovernorRecord {
  p.governor ??= { xp: 0, influence: 0, mandates: 0, finished: 0 };
  return p.governor;
}

/** Governor rank, 1 to 7. */
export function rank(p: Pick<Commander, 'governor'>): number {
  const { xp } = p.governor;
  let reached = 0;
  while (reached < thresholds.length && thresholds[reached] <= xp) reached++;
  return reached;
}

/** Provinces that a commander can run at once. */
export const limit = (p: Pick<Commander, 'governor'>): number => 1 + rank(p);

export function pool(w: Pick<World, 'time' | 'provinces'>): ProvincePool {
  w.provinces ??= { sites: [], laws: [], locks: [], nextBot: w.time + FIRST_BOT_TURN };
  w.provinces.locks ??= [];
  return w.provinces;
}

/** Price of the next level; none from the last. */
export const cost = (level: number): ProvinceCost | undefined => COSTS[level];

/** To be called before a tile changes its owner. */
export function changed(_w: World, _tile: Pick<Tile, 'id'>): void {
  // stand-in: provinces
}

export function board(w: World, _net: SupplyNetwork): ProvinceBoard {
  return { sites: [], laws: [], locks: w.provinces?.locks ?? [] }; // stand-in: provinces
}

export function order(_w: World, _p: Commander, _command: ProvinceCommand, _s: EngineServices): boolean {
  return false; // stand-in: provinces
}

/** The provinces' share of a network payment. */
export function pulse(_w: World, _s: EngineServices, _net: SupplyNetwork): void {
  // stand-in: provinces
}

export function validate(w: World): void {
  pool(w); // stand-in: provinces
}
