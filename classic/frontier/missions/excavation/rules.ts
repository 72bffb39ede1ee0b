import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** One side's digging at the site. */
export interface DigBoard {
  /** "a:" and an alliance, or "p:" and a commander without one. */
  side: string;
  /** Cells in digging order, each with the commander who dug it. */
  opened: { x: number; id: string }[];
  /** Play time of the computer members' next dig. */
  next: number;
}

export interface DigPiece {
  /** Treasure, 0 to 15. */
  id: number;
  cells: number[];
}

export interface DigSite {
  round: number;
  season: number;
  tile: number;
  pieces: DigPiece[];
  boards: DigBoard[];
}

export interface DigCollection {
  /** Treasures received ever, by id. */
  items: number[];
  /** Treasures received at the current site. */
  paid: number[];
  /** Play time at which the energy is full again. */
  ready: number;
}

/** What a seat sees, as `excavation`; pieces show only where the side has dug. */
export interface ExcavationView {
  /** Piece cells still hidden in each row and column. */
  rows: number[];
  cols: number[];
  /** -2 not dug, -1 empty, else the treasure found there. */
  cells: number[];
  round: number;
  season: number;
  side: string;
  /** Play time at which the site closes. */
  end: number;
  /** `n` cells of the treasure opened. */
  pieces: { id: number; n: number }[];
  /** Energy, and play time of the next point (0 when full). */
  stock: number;
  next: number;
  paid: number[];
  items: number[];
  helpers: { id: string; n: number }[];
  last?: { x: number; id: string };
  /** Next dig of the alliance's computer members; -1 before the first dig, 0 without such members. */
  bot: number;
}

/** The sector of the current site. */
export function site(_w: World): number {
  return -1; // stand-in: excavation
}

/** Complete copies of a set. */
export function laps(items: readonly number[], set: number): number {
  return Math.min(...items.slice(4 * set, 4 * set + 4));
}

export function view(_w: World, _p: Commander): ExcavationView | null {
  return null; // stand-in: excavation
}

export function order(_w: World, _p: Commander, _command: { type: string }, _s: Pick<EngineServices, 'report'>): boolean {
  return false; // stand-in: excavation
}

export function tick(_w: World, _s: Pick<EngineServices, 'report'>): void {
  // stand-in: excavation
}

export function validate(_w: World): void {
  // stand-in: excavation
}
