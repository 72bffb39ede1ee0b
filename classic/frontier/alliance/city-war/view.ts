import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { Camp, CityAward, CityOffensive, CityResult } from './rules.ts';
import { initCities } from './rules.ts';

export interface CityWarRow extends Pick<
  CityOffensive,
  'id' | 'leader' | 'tile' | 'start' | 'end' | 'phase' | 'turns' | 'fort' | 'attack' | 'defense' | 'wallBonus'
> {
  /** The attack's road to the city is open. */
  connected: boolean;
  /** Columns in each camp. */
  attackers: number;
  defenders: number;
  /** Base power of attack and defense, during the fight only. */
  power?: number;
  guard?: number;
}

export interface CityWarPublicView {
  log: Omit<CityResult, 'awards'>[];
  wars: CityWarRow[];
}

export interface CityOrders {
  id: string;
  camp: Camp;
  joined: boolean;
  members: { id: string; army: number; power: number; count: number }[];
  power: number;
  postBonus: number;
  /** The camp's currently decided move. */
  vote: number | null;
  votes: { id: string; choice: number }[];
  /** The viewer's reserve is used. */
  spent: boolean;
  boost: string[];
}

export interface CityChoice {
  army: number;
  count: number;
  power: number;
  /** Tile and seconds from home. */
  travel: [tile: number, seconds: number][];
}

export interface CityWarPrivateView {
  /** Running offensives that concern the viewer. */
  orders: CityOrders[];
  /** Play time before which he cannot call, or 0. */
  cooldown: number;
  /** Objectives that he may call on now. */
  sites: number[];
  choices: CityChoice[];
  results: (CityAward & { operation: string })[];
  /** Cities for which he received the support reward this season. */
  paid: number[];
}

export function citiesView(_w: World, _s: EngineServices): CityWarPublicView {
  return { log: [], wars: [] }; // stand-in: city offensives
}

export function citiesPrivate(
  _w: World,
  _p: Commander,
  _s: EngineServices,
  _border?: readonly number[],
): CityWarPrivateView {
  return { orders: [], cooldown: 0, sites: [], choices: [], results: [], paid: [] }; // stand-in: city offensives
}

/** The city front's load check. Creates a missing front. */
export function validateCities(w: World, _s: EngineServices): void {
  if (!w.cityFront) initCities(w); // stand-in: city offensives
}
