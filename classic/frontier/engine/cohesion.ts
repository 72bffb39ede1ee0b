import type { March } from '../battles/march/rules.ts';
import type { Rally } from '../battles/rally/rules.ts';
import type { Commander, World } from './records.ts';

/** Points for the ranks 1 to 8; the last is the most an alliance can have. */
export const milestones = [4, 10, 18, 28, 40, 54, 70, 88];

/** What an alliance earned by fighting sieges together. Derived from its points. */
export interface Cohesion {
  rank: number;
  xp: number;
  /** The next milestone, or null at the last rank. */
  next: number | null;
  /** Percent. */
  bonus: number;
}

export function cohesion(xp = 0): Cohesion {
  const rank = milestones.filter((points) => points <= xp).length;
  return { rank, xp, next: milestones[rank] ?? null, bonus: 2 * rank };
}

/** The cohesion bonus of the commander's alliance, as a fraction. */
export function cooperation(w: World, p: Commander): number {
  return 0; // stand-in: cohesion
}

/** What a guard adds to the headquarters of p. */
export function guardPower(w: World, p: Commander, march: March): number {
  return march.power ?? 0; // stand-in: cohesion
}

/** Cohesion for the side that won a siege together. */
export function progressAlliance(
  w: World,
  rally: Rally,
  target: Commander,
  won: boolean,
  attack: number,
  defense: number,
): void {
  // stand-in: cohesion
}
