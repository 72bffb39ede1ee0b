import type { Commander, March, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { phases } from './tables.ts';

export type Phase = keyof typeof phases;
export type Camp = 'attack' | 'defense';

/** A resolved battle phase. */
export interface CityTurn {
  /** Moves of attack and defense. */
  a: number;
  d: number;
  /** Power after reserves, outposts, walls and counter. */
  attackPower: number;
  defensePower: number;
  /** Control points of the attack, of 100. */
  influence: number;
  /** Commanders whose reserve counted. */
  attackBoost: number;
  defenseBoost: number;
}

/** A running offensive on a city or the capital; times in play seconds. */
export interface CityOffensive {
  id: string;
  /** Always owns an attacking column. */
  leader: string;
  tile: number;
  /** The tile's owner at the call. */
  owner: string | null;
  /** Sides; a city that belongs to no commander is defended by `neutral`. */
  attack: string;
  defense: string;
  /** Bounds of the current phase. */
  start: number;
  end: number;
  phase: Phase;
  turns: CityTurn[];
  votes: { id: string; choice: number }[];
  /** Commanders whose reserve fights in this phase, and those who have none left. */
  boost: string[];
  spent: string[];
  /** When the computers look at this muster again. */
  think: number;
  /** Strength of the garrison. */
  fort: number;
  /** Percent that the walls add to defending columns. */
  wallBonus: number;
  /** City boosts of the camps in percent, frozen at contact. */
  outposts?: Record<Camp, number>;
  /** Moves of a camp without votes. */
  fallback?: [number, number];
}

/** What a human commander got out of an offensive. */
export interface CityAward {
  id: string;
  dead: number;
  wounded: number;
  victory: boolean;
  /** The support reward was paid. */
  bonus: boolean;
  /** He led the capture. */
  claim: boolean;
  loot: { food: number; metal: number; cores: number } | null;
}

export interface CityResult {
  id: string;
  season: number;
  tile: number;
  result: 'attack' | 'defense' | 'cut' | 'short';
  turns: CityTurn[];
  /** Names of the sides. */
  attack: string | null;
  defense: string | null;
  awards: CityAward[];
}

/** All city offensives of the world. */
export interface CityFront {
  wars: CityOffensive[];
  /** Support rewards paid this season. */
  paid: { id: string; tile: number }[];
  /** Sides that called, with everybody who joined their attack. */
  cooldowns: { id: string; until: number; seats?: string[] }[];
  /** Newest first; kept across seasons. */
  log: CityResult[];
  /** Earliest next computer call, and the alliance of the last one. */
  nextBot: number;
  lastBot?: string;
}

/** A march that waits, travels and fights for an offensive. */
export type CityColumn = March & { army: number; cityId: string; citySide: Camp; power: number };

export type CityCommand =
  | { type: 'cityCall'; tile: number; army: number; count: number }
  | { type: 'cityJoin'; id: string; army: number; count: number }
  | { type: 'cityTactic'; id: string; round: number; choice: number }
  | { type: 'cityReserve'; id: string; round: number; enabled: boolean };

export function cityOrder(_w: World, _p: Commander, _command: CityCommand, _s: EngineServices): boolean {
  return false; // stand-in: city offensives
}

export function recallCity(_w: World, _column: March, _s: EngineServices): boolean {
  return false; // stand-in: city offensives
}

export function cityTick(_w: World, _s: EngineServices): void {
  // stand-in: city offensives
}

/** Starts a season's city front; the log of results stays. */
export function initCities(w: World): void {
  w.cityFront = { wars: [], paid: [], cooldowns: [], log: w.cityFront?.log ?? [], nextBot: w.time + 1800 };
}
