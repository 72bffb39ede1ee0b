import type { Commander, Tile, World } from '../records.ts';

/** Seats both rival factions and, on large boards, the settlers. Runs at creation and at every season's start. */
export function placeRivals(w: World): void {
  // stand-in: rival placement
}

/** Seats the eight settlers on tiles of the list. */
export function placeSettlers(w: World, open: readonly Tile[]): void {
  // stand-in: rival placement
}

/** Completes the rivals of a loaded save; runs before diplomacy is checked. */
export function restoreRivals(w: World): void {
  // stand-in: rival placement
}

/** Makes these heroes a rival's captains. */
export function assignCaptains(p: Commander, team: readonly string[]): void {
  // stand-in: rival placement
}
