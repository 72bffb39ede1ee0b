import type { World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** Moves the live match through lobby, play and result. */
export function stormTick(_w: World, _s: EngineServices): void {
  // stand-in: storm isles
}

/** Clears match, prizes and standings for a new season; the old standings are kept. */
export function resetStorm(w: World): void {
  w.isles ??= { serial: 0, live: null, awards: [], history: [], table: [], archives: [] }; // stand-in: storm isles
}
