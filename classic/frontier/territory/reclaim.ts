import type { Tile, World } from '../engine/records.ts';

/** An invasion arrives: it wears a fortification down, or takes the sector. */
export function captureAI(w: World, tile: Tile): void {
  // stand-in: invasions
}
