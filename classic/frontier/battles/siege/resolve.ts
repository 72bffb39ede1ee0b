import type { Commander, World } from '../../engine/records.ts';
import type { Rally } from '../rally/rules.ts';

/** Settles a finished siege: outcome, spoils, losses, rewards, archive; then everybody goes home. */
export function resolveSiege(w: World, rally: Rally, target: Commander): void {
  // stand-in: siege resolution
}
