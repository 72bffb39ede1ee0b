import type { Rally } from '../../battles/rally/rules.ts';
import type { Commander, Tile, World } from '../records.ts';
import type { Personality } from './tables.ts';

/** What a computer commander can do for its allies; part of its public record. */
export interface BotStatus {
  personality: Personality;
  independent: boolean;
  /** Free troops. */
  available: number;
  /** Play times from which it helps again. */
  guardReady: number;
  rallyReady: number;
  canGuard: boolean;
  canRally: boolean;
}

export function botStatus(w: World, p: Commander): BotStatus {
  // stand-in: rival support
  return {
    personality: p.personality ?? 'regular',
    independent: !!p.independent,
    available: 0,
    guardReady: p.guardReady,
    rallyReady: p.rallyReady,
    canGuard: false,
    canRally: false,
  };
}

/** Whether a human may have its computer allies attack this commander. */
export function canDelegate(w: World, p: Commander, target: Commander | null | undefined): boolean {
  return false; // stand-in: rival support
}

/** The computer ally with most troops leads a rally against the headquarters on this tile. */
export function requestRally(w: World, p: Commander, tile: Tile | undefined): boolean {
  return false; // stand-in: rival support
}

/** Asks a computer ally to join this rally or, without one, to guard the asker's headquarters. */
export function askBot(w: World, p: Commander, q: Commander | null | undefined, rally: Rally | null = null): boolean {
  return false; // stand-in: rival support
}
