import type { World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** The territory season's share of every step. */
export function tarrowenTick(_w: World, _s: EngineServices): void {
  // stand-in: territory season
}
