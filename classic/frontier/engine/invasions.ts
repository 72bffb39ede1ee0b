import type { World } from './records.ts';

/** The Varrow tries to spread into one sector beside its own. */
export function invade(w: World): void {
  // stand-in: invasions
}
