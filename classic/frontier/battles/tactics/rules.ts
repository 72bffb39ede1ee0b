import type { Commander } from '../../engine/records.ts';
import type { CombatEvent, PowerKind, SiegeCombat, SiegeFighter, SiegeSide } from '../siege/rules.ts';
import type { TacticalOrder } from './tables.ts';

/** An order as the log tells it: the whole event in a full combat, this much of it in the live form. */
export type Directive = Pick<CombatEvent, 't' | 'id' | 'army' | 'side' | 'order' | 'spent'>;

/** The last ability of a camp, while an ally may still link to it. */
export interface Opening {
  id: string;
  army: number;
  hero: string;
  kind: PowerKind;
  t: number;
}

/** What the live form of a combat adds, so that a phone reaches the same results as the host. */
export interface LiveTactics {
  directives?: Directive[];
  openings?: Record<SiegeSide, Opening | null>;
}

/** An order that changed a volley, and by how much. */
export interface VolleyAction {
  id: string;
  order: TacticalOrder;
  side: SiegeSide;
  delta: number;
}

export interface VolleyPlan {
  amount: number;
  actions: VolleyAction[];
}

export interface PowerPlan {
  amount: number;
  link?: Opening & { extra: number };
  jam?: { id: string; army: number; blocked: number };
}

/** The camp of a commander at this moment, the attack first, or null. */
export function sideOf(combat: SiegeCombat, id: string): SiegeSide | null {
  return null; // stand-in: siege tactics
}

export function orderLog(combat: SiegeCombat): Directive[] {
  return []; // stand-in: siege tactics
}

/** Orders left to a commander, and the seconds until its next one. */
export function remaining(combat: SiegeCombat, id: string): { count: number; wait: number } {
  return { count: 0, wait: 0 }; // stand-in: siege tactics
}

export function activeOrders(combat: SiegeCombat, x = combat.t): Directive[] {
  return []; // stand-in: siege tactics
}

/** A commander's weight in its camp, 0 to 1. */
export function share(combat: SiegeCombat, side: SiegeSide, id: string, x = combat.t): number {
  return 0; // stand-in: siege tactics
}

export function opposite(side: SiegeSide): SiegeSide {
  return side === 'attack' ? 'defense' : 'attack';
}

export function prime(combat: SiegeCombat, side: SiegeSide): Opening | null {
  return null; // stand-in: siege tactics
}

export function issue(combat: SiegeCombat, p: Commander, side: SiegeSide | null, order: string): boolean {
  return false; // stand-in: siege tactics
}

export function volleyPlan(combat: SiegeCombat, side: SiegeSide, raw: number, cap: number): VolleyPlan {
  return { amount: Math.min(cap, Math.max(1, Math.round(raw))), actions: [] }; // stand-in: siege tactics
}

export function powerPlan(
  combat: SiegeCombat,
  side: SiegeSide,
  unit: SiegeFighter,
  kind: PowerKind,
  raw: number,
  cap: number,
): PowerPlan {
  return { amount: Math.min(cap, Math.max(1, Math.round(raw))) }; // stand-in: siege tactics
}

export function liveTactics(combat: SiegeCombat): LiveTactics {
  return {}; // stand-in: siege tactics
}

/** Load check of a combat's orders, links and disruptions; every fault calls `fail`. */
export function validateTactics(combat: SiegeCombat, fail: () => never): void {
  // stand-in: siege tactics
}
