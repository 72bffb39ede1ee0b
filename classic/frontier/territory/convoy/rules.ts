import type { March } from '../../battles/march/rules.ts';
import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SpecialistRoster } from '../../progression/specialists/rules.ts';

/** The running supply convoy; times in play seconds. */
export interface SupplyConvoy {
  id: string;
  /** The sponsoring side, or `neutral` once it has no member left. */
  owner: string;
  /** The side's name at the start. */
  name: string;
  /** The sponsor's headquarters. */
  from: number;
  /** The city it travels to. */
  tile: number;
  /** Row of `LOADS`. */
  load: number;
  start: number;
  depart: number;
  end: number;
  /** When the computers next think of escorts. */
  think: number;
}

export interface ConvoyDelivery {
  at: number;
  owner: string;
  /** Name of the winning side. */
  name: string;
  tile: number;
  /** The sponsoring side won. */
  delivered: boolean;
  /** The city gained a level. */
  fortified: boolean;
  /** Nobody won. */
  unclaimed?: true;
}

export interface ConvoyStanding {
  id: string;
  name: string;
  /** Influence. */
  points: number;
}

export interface ConvoyQuote {
  arrival: number;
  influence: number;
  roster: SpecialistRoster;
}

export function startConvoy(_w: World): void {
  // stand-in: supply convoys
}

/** The escorts, in the order in which they were sent. */
export function convoyUnits(w: Pick<World, 'marches'>, c: Pick<SupplyConvoy, 'id'>): March[] {
  return w.marches.filter((m) => m.kind === 'convoy' && m.convoyId === c.id);
}

/** What sending these troops now would give. */
export function convoyQuote(w: World, _p: Commander, _army: number, _count: number, _s: EngineServices): ConvoyQuote {
  return { arrival: w.time, influence: 1, roster: {} }; // stand-in: supply convoys
}

export function dispatchConvoy(
  _w: World,
  _p: Commander,
  _command: { id?: unknown; army?: unknown; count?: unknown },
  _s: EngineServices,
): boolean {
  return false; // stand-in: supply convoys
}

/** Turns an escort home from where it is. */
export function recallConvoy(_w: World, _m: March, _s: Pick<EngineServices, 'player' | 'travelTime'>): boolean {
  return false; // stand-in: supply convoys
}

/** Influence of the sides, the leader first. */
export function convoyStandings(_w: World, _c: SupplyConvoy): ConvoyStanding[] {
  return []; // stand-in: supply convoys
}

export function resolveConvoy(_w: World, _s: EngineServices): void {
  // stand-in: supply convoys
}

/** The computer alliances send escorts. */
export function convoyCouncil(_w: World, _s: EngineServices): void {
  // stand-in: supply convoys
}
