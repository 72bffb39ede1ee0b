import type { Commander } from '../../engine/records.ts';
import type { SiegeCombat, SiegeSide } from '../siege/rules.ts';
import type { StanceId } from './tables.ts';

/** How a commander wants its headquarters defended. Private until a siege starts. */
export interface GarrisonPreference {
  stance: StanceId;
  /** Preferred defenders in order: owned heroes, at most the preset size. */
  priority: string[];
}

export interface GarrisonCommand {
  type: 'garrison';
  op: 'stance' | 'add' | 'remove' | 'up' | 'down' | 'clear';
  id: string;
}

/** The heroes who would defend, and those who would step in for them. */
export interface GarrisonLine {
  active: string[];
  bench: string[];
}

/** How much the stance changed the volleys of an archived siege. */
export interface StanceImpact {
  stance: StanceId;
  outgoing: number;
  incoming: number;
}

/** What the line-up reads of a commander; the phone's own record has it too. */
export type GarrisonOwner = Pick<Commander, 'garrison' | 'formations' | 'heroes' | 'stars' | 'skills'>;

export function defaults(): GarrisonPreference {
  return { stance: 'balanced', priority: [] };
}

/** Load check; a commander without a preference gets the defaults. Throws "Invalid Varrow garrison". */
export function restore(p: Commander, size: number, heroes: object): void {
  p.garrison ??= defaults(); // stand-in: garrison
}

/** Reads the `garrison` command off the wire, or gives null. */
export function command(raw: unknown): GarrisonCommand | null {
  return null; // stand-in: garrison
}

export function order(p: Commander, raw: unknown, size: number, heroes: object, locked: boolean): boolean {
  return false; // stand-in: garrison
}

export function lineup(p: GarrisonOwner, absent: readonly string[], size: number, legacy = false): GarrisonLine {
  return { active: [], bench: [] }; // stand-in: garrison
}

/** What the defender's stance does to a volley of this side. */
export function modifier(combat: SiegeCombat, side: SiegeSide): number {
  return 1; // stand-in: garrison
}

export function impact(combat: SiegeCombat): StanceImpact | null {
  return null; // stand-in: garrison
}

/** Load check of a combat's stance; every fault calls `fail`. */
export function validateCombat(combat: SiegeCombat, fail: () => never): void {
  // stand-in: garrison
}
