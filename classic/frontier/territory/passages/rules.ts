import type { Commander, Realm, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import { sideOf } from '../season/rules.ts';
import { GOALS, PASSAGES, PRIZES } from './tables.ts';
import type { GoalKey, PathId } from './tables.ts';

export { DURATIONS, PASSAGES } from './tables.ts';
export type { PathId } from './tables.ts';

/** A passage toward one side of the map. */
export interface Corridor {
  /** Its centre. */
  tile: number;
  /** All its tiles, the centre among them. */
  tiles: number[];
}

/** A side on its season path. */
export interface PathTeam {
  id: string;
  path: PathId;
  /** Stages finished, 0 to 4. */
  stage: number;
  /** Seconds that the present stage's goals have been held. */
  held: number;
}

/** A stage reward that a commander received; stages count from 0. */
export interface PaidPassage {
  id: string;
  path: PathId;
  stage: number;
}

export interface SeasonPaths {
  routes: Corridor[];
  teams: PathTeam[];
  paid: PaidPassage[];
  /** Play time of the latest hold. */
  at: number;
}

export interface PrivatePaths {
  side: string;
  /** The seat may choose its side's path. */
  leader: boolean;
  /** Its side's row. */
  order: PathTeam | null;
  /** Its own rewards. */
  paid: PaidPassage[];
}

export interface Goal {
  key: GoalKey;
  /** The tile kind that it asks for. */
  kind?: string;
  need: number;
}

export interface PathPrize {
  food: number;
  metal: number;
  cores: number;
  points: number;
  tickets: number;
}

/** A world, or the snapshot that shows its passages. */
export type PassageRealm = Pick<Realm, 'tiles' | 'w' | 'season'> & {
  tarrowen?: { paths?: Pick<SeasonPaths, 'routes'> | null } | null;
};

/** Lays the season's passages on the new map. */
export function initPaths(w: World): void {
  w.tarrowen.paths = { routes: [], teams: [], paid: [], at: w.time }; // stand-in: season passages
}

export function checkPaths(w: World, _fail: () => void): void {
  if (!w.tarrowen.paths) initPaths(w); // stand-in: season passages
}

/** The passage that a tile belongs to. */
export function passage(w: Pick<PassageRealm, 'tarrowen'>, tile: number): Corridor | undefined {
  return w.tarrowen?.paths?.routes.find(({ tiles }) => tiles.includes(tile));
}

/** Factor on the time of a march to that tile. */
export function roadFactor(w: Pick<PassageRealm, 'tarrowen' | 'season'>, tile: number): number {
  return passage(w, tile) ? 1 - PASSAGES[(w.season - 1) % 4].discount / 100 : 1;
}

export interface Dividend {
  /** Owner of the passage's centre. */
  owner: string;
  key: 'food' | 'metal' | 'points' | 'cores';
  amount: number;
}

/** What a passage pays at the territory income. */
export function dividend(_w: PassageRealm, _net: SupplyNetwork, _route: Corridor): Dividend | undefined {
  return undefined; // stand-in: season passages
}

export function payPassages(_w: World, _net: SupplyNetwork, _s: EngineServices): void {
  // stand-in: season passages
}

/** A side chooses its path, once a season. */
export function pathOrder(
  _w: World,
  _p: Commander,
  _command: { side?: unknown; season?: unknown; path?: unknown },
  _s: EngineServices,
): boolean {
  return false; // stand-in: season passages
}

/** Reward of a stage, counted from 0. */
export function pathPrize(path: PathId, stage: number): PathPrize {
  const { food, metal, cores, points, tickets } = PRIZES[path];
  const times = stage + 1;
  return {
    food: food * times,
    metal: metal * times,
    cores: cores * times,
    points: points * times,
    tickets: tickets * times,
  };
}

/** Goals of a stage, counted from 0, in a season with that theme. */
export function requirements(season: number, path: PathId, stage: number): Goal[] {
  const { kind, other } = PASSAGES[season];
  return (GOALS[path][stage] ?? []).map(([key, need]) => {
    if (key === 'theme') return { key, kind, need };
    return key === 'other' ? { key, kind: other, need } : { key, need };
  });
}

/** The goals of a side's stage, each with what the side holds. */
export function status(
  w: PassageRealm,
  _net: SupplyNetwork,
  _side: string,
  path: PathId,
  stage: number,
): (Goal & { count: number })[] {
  return requirements((w.season - 1) % 4, path, stage).map((goal) => ({ ...goal, count: 0 })); // stand-in: season passages
}

export function privatePath(_w: World, p: Commander, _s: EngineServices): PrivatePaths {
  return { side: sideOf(p), leader: false, order: null, paid: [] }; // stand-in: season passages
}

/** Holds and pays the sides' stages, on every territory pass. */
export function advancePaths(_w: World, _net: SupplyNetwork, _s: EngineServices): void {
  // stand-in: season passages
}

/** How much a side's path wants each tile. */
export function pathAdvice(_w: World, _net: SupplyNetwork, _side: string): (tile: number) => number {
  return () => 0; // stand-in: season passages
}
