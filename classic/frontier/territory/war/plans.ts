import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import type { PlanId } from '../season/tables.ts';

/** A side's joint operation in a war. */
export interface WarPlan {
  id: PlanId;
  /** Members that it takes. */
  need: 1 | 2;
  /** Who joined, the chooser first. */
  joined: string[];
  /** Credited members. */
  members: string[];
  /** Captures that count for an advance. */
  tiles: number[];
  /** When the present hold of the city began. */
  since: number | null;
  done: boolean;
}

export interface WarSide {
  /** Alliance. */
  id: string;
  /** War points for captures, sieges, control and a completed operation, and their sum. */
  land: number;
  sieges: number;
  control: number;
  bonus: number;
  total: number;
  /** Sectors captured in this war, each counted once. */
  taken: number[];
  /** Commanders whose headquarters already gave siege points. */
  bases: string[];
  /** Members who took part. */
  active: string[];
  plan?: WarPlan;
}

/** A war between two alliances; times in play seconds. */
export interface AllianceWar {
  start: number;
  end: number;
  /** Next control pulse. */
  next: number;
  /** The contested city. */
  front: number | null;
  /** The declaring alliance first. */
  sides: [WarSide, WarSide];
  /** A duel of an older save: it only runs out. */
  legacy?: true;
}

export interface WarHistoryEntry {
  season: number;
  at: number;
  front: number | null;
  sides: { name: string; total: number }[];
}

/** Handles `warPlan` and `warJoin`. */
export function coordinate(
  _w: World,
  _p: Commander,
  _command: { type: string; id?: unknown },
  _s: EngineServices,
): boolean {
  return false; // stand-in: war operations
}

export function planTick(_w: World, _war: AllianceWar, _net: SupplyNetwork, _s: EngineServices): void {
  // stand-in: war operations
}
