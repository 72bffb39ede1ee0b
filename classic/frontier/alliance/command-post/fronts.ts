import type { Realm, Tile, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../../territory/network/rules.ts';
import type { JointInvitation } from '../joint-front/rules.ts';

export interface Outpost {
  tile: number;
  /** The volunteer who paid its deposit. */
  id: string | null;
}

/** Two outposts on the approaches of a city; times in play seconds. */
export interface OutpostFront {
  id: string;
  /** The objective. */
  tile: number;
  start: number;
  end: number;
  /** Since when both posts have been staffed, linked and fortified without a break. */
  since: number | null;
  posts: [Outpost, Outpost];
  /** The organizer. */
  by: string;
  /** Next supply pass of the computer members. */
  next: number;
  /** The human to whom a computer alliance offered it after a joint offensive. */
  partner?: string;
}

/** The approaches of an objective: north, east, south, west. */
export function adjacentPosts(_w: Pick<Realm, 'tiles' | 'w'>, _tile: number): Tile[] {
  return []; // stand-in: outpost fronts
}

/** The councils' share of a territory pass. */
export function commandTick(_w: World, _net: SupplyNetwork, _s: EngineServices): void {
  // stand-in: outpost fronts
}

/** Restarts every hold whose posts the changed map no longer links. */
export function interruptPosts(_w: World, _net: SupplyNetwork): void {
  // stand-in: outpost fronts
}

/** Percent of power that the side's boost gives at this city. */
export function frontBonus(_w: Pick<World, 'time' | 'commandPosts'>, _side: string, _tile: number): number {
  return 0; // stand-in: outpost fronts
}

/** What the side's open front adds to a tile's value. */
export function postPriority(_w: Pick<World, 'commandPosts'>, _side: string, _tile: number): number {
  return 0; // stand-in: outpost fronts
}

/** The city that a computer alliance prepares or may now attack with its human partner. */
export function jointCity(_w: World, _side: string): { tile: number; building: boolean } | null {
  return null; // stand-in: outpost fronts
}

/** Opens a short front for the pair that won a joint offensive. */
export function offerPosts(_w: World, _pair: JointInvitation, _net: SupplyNetwork, _s: EngineServices): boolean {
  return false; // stand-in: outpost fronts
}

/** Closes every front at the season's end. */
export function resetFronts(_w: World): void {
  // stand-in: outpost fronts
}
