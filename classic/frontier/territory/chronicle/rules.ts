import type { World } from '../../engine/records.ts';

export interface ChronicleGroup {
  /** `a:` and the alliance, or `p:` and the independent commander. */
  key: string;
  name: string;
  color: string;
}

/** What changed by a moment of the season. */
export interface ChronicleFrame {
  /** Elapsed season seconds. */
  at: number;
  /** Tile and new group, in turn, for every changed tile. */
  diff: number[];
  /** Group and score of every side, highest first. */
  scores: [group: number, score: number][];
  /** Headquarters of every commander. */
  homes: number[];
}

/** One season's ownership of the board. Groups are named by their index, −1 is nobody. */
export interface ChronicleBook {
  season: number;
  /** Board width. */
  size: number;
  /** Length of the season in seconds. */
  duration: number;
  /** Elapsed seconds at the latest look at the board; −1 before the first. */
  last: number;
  groups: ChronicleGroup[];
  cities: number[];
  capital: number;
  frames: ChronicleFrame[];
  /** Group of every tile's owner at the latest look. */
  owners: number[];
}

/** Seconds between two looks at the board. */
export const interval = 30;

/** Keeps the current book. Runs at the end of every step. */
export function record(w: World, _force = false): void {
  w.chronicle ??= []; // stand-in: season chronicle
}

/** A copy of the chronicle that ends now. */
export function read(w: World): ChronicleBook[] {
  return structuredClone(w.chronicle ?? []); // stand-in: season chronicle
}

/** Group of every tile after a frame. */
export function state(book: ChronicleBook, _frame: number): number[] {
  return [...book.owners]; // stand-in: season chronicle
}

export function validate(_w: World): void {
  // stand-in: season chronicle
}
