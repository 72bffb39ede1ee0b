import type { Commander, World } from '../records.ts';

/** The computer commanders' turn, every 2 s while a human is seated. */
export function council(w: World): void {
  // stand-in: rival council
}

/** A rival guards a threatened ally, and goes home when the threat is over. */
export function defendAlly(w: World, p: Commander): void {
  // stand-in: rival council
}
