import type { World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** Plays every breach for one slice of time. */
export function defenseTick(_w: World, _dt: number, _s: EngineServices): void {
  // stand-in: breach
}
