import type { Commander, LaneBattle, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

/** A hero's distinction: bronze, silver or gold. */
export interface Distinction {
  /** 1..3. */
  rank: number;
  /** True when the player prefers the plain portrait. */
  classic: boolean;
}

/** The distinguished hero that leads a lane battle, frozen at its launch. */
export interface Captain {
  id: string;
  rank: number;
  branch: string;
  dressed: boolean;
}

type Heroes = EngineServices['heroes'];
type Honoured = Pick<Commander, 'laurels'>;

export function rank(p: Honoured, id: string): number {
  return p.laurels && Object.hasOwn(p.laurels, id) ? p.laurels[id]!.rank : 0;
}

/** True while the hero wears the ceremonial portrait. */
export function dressed(p: Honoured, id: string): boolean {
  return rank(p, id) >= 2 && !p.laurels![id]!.classic;
}

/** Switches between the ceremonial and the plain portrait. */
export function change(_p: Commander, _id: unknown, _classic: unknown): boolean {
  return false; // stand-in: distinctions
}

/** Makes the formation's first hero the captain of a lane battle at its launch. */
export function lead(_p: Commander, _b: LaneBattle, _heroes: Heroes): void {
  // stand-in: distinctions
}

/** The captain's bonus for what his branch strengthens, as a factor. */
export function factor(b: { captain?: Captain | null }, branch: string): number {
  return b.captain?.branch === branch ? 1 + 0.04 * b.captain.rank : 1;
}

export function validate(_w: World, _heroes: Heroes): void {
  // stand-in: distinctions
}
