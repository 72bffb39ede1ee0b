import type { Commander, Tile, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** Opens an offensive of two computer commanders in place of an ordinary expansion move. */
export function suggestCity(_w: World, _p: Commander, _tile: Tile, _s: EngineServices): boolean {
  return false; // stand-in: city offensives
}

/** Computer commanders join the musters that concern them. */
export function cityCouncil(_w: World, _s: EngineServices): void {
  // stand-in: city offensives
}
