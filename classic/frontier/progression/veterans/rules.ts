import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import type { Command, Commander, World } from '../../engine/records.ts';
import type { SpecialistRoster } from '../specialists/rules.ts';
import type { Branch } from '../specialists/tables.ts';
import type { RoleStat } from './tables.ts';

/** Three integers, one per branch: infantry, armor, air. */
export type PerBranch = [number, number, number];

export interface VeteranRecord {
  /** Experience per branch, 0 to 1443. */
  xp: PerBranch;
  /** The chosen role (0 to 2) of each branch, for each army. */
  choices: [PerBranch, PerBranch, PerBranch];
  /** Roster weights (0 to 4) of the branches, for each army; all 0 asks for no quotas. */
  mix: [PerBranch, PerBranch, PerBranch];
}

/** A branch that acts by itself in a lane battle. */
export interface SpecialistUnit {
  /** Index of its role, 0 to 8. */
  role: number;
  /** The branch's part of the battle's regular troops, above 0 and at most 1. */
  share: number;
  /** Battle time of its next action. */
  ready: number;
}

/** The last action of a specialist unit; battle time and the target's place. */
export interface VeteranCast {
  role: number;
  at: number;
  x: number;
  y: number;
}

export interface BranchGain {
  id: Branch;
  xp: number;
}

export interface Specialization {
  /** Role index, 0 to 8. */
  index: number;
  rank: number;
  stat: RoleStat;
  percent: number;
}

/** Applies damage to an object of the road and returns the damage dealt. */
export type Hit = (w: World, battle: LaneBattle, target: LaneObject, damage: number) => number;

/** What the lookups read of a commander or of a seat's own record. */
export type Veteran = Partial<Pick<Commander, 'veterans'>>;

// stand-in: veterans
export function threshold(_rank: number): number {
  return 0;
}

// stand-in: veterans
export function rank(_xp: number): number {
  return 0;
}

export function init(p: Commander): VeteranRecord {
  const row = (): PerBranch => [0, 0, 0];
  return (p.veterans ??= { xp: row(), choices: [row(), row(), row()], mix: [row(), row(), row()] });
}

// stand-in: veterans
export function validate(w: World): void {
  for (const p of w.players) init(p);
}

// stand-in: veterans
export function order(_p: Commander, _command: Command): boolean {
  return false;
}

// stand-in: veterans
export function earn(_p: Commander | undefined, _branch: string, _n: number): number {
  return 0;
}

// stand-in: veterans
export function fieldXP(_p: Commander, _roster: SpecialistRoster, _regular: number, _amount: number): BranchGain[] {
  return [];
}

// stand-in: veterans
export function specialization(_p: Veteran, _army: number, _branch: string): Specialization | null {
  return null;
}

// stand-in: veterans
export function quotas(_p: Veteran, _army: number, _count: number): PerBranch | null {
  return null;
}

// stand-in: veterans
export function launch(_p: Commander, _battle: LaneBattle): void {}

// stand-in: veterans
export function pulse(_w: World, _battle: LaneBattle, _p: Commander, _power: number, _hit: Hit): void {}
