import type { Commander, World } from '../records.ts';

/** One growth turn of a rival, worth 30 s of its economy. */
export function grow(w: World, p: Commander): void {
  // stand-in: rival growth
}
