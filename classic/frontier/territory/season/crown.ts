import type { World } from '../../engine/records.ts';

/** To be called after every change of ownership: holds of crown, outposts and war fronts are timed from here. */
export function territoryChanged(_w: World): void {
  // stand-in: crown
}

/** To be called after every change of membership, and when a save is loaded. */
export function realignTerritory(_w: World): void {
  // stand-in: crown
}
