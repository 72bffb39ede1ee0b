import type { Alliance, Commander, World } from '../records.ts';

/** A raider and its troops. */
export type Raider = [bot: Commander, count: number];

/** One faction plans a joint raid on a hostile headquarters. */
export function raidCouncil(w: World, faction: Alliance, members: readonly Commander[]): void {
  // stand-in: rival raids
}

/** The power a raid on this commander may bring: 0 forbids it, infinity sets no limit. */
export function openingRaid(w: World, faction: Alliance, q: Commander): number {
  return 0; // stand-in: rival raids
}

/** The raiding group that stays within the limit, possibly nobody. */
export function patrol(w: World, ready: readonly Commander[], fraction: number, limit: number): Raider[] {
  return []; // stand-in: rival raids
}
