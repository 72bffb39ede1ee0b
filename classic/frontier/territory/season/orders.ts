import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** Takes every command that the dispatcher has no case for. */
export function tarrowenOrder(_w: World, _p: Commander, _command: { type: string }, _s: EngineServices): boolean {
  return false; // stand-in: territory season
}
