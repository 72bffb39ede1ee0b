import type { Command, Commander, Cost, World } from '../../engine/records.ts';

/** One prepaid upgrade waiting for a crew. */
export interface PlanEntry {
  id: string;
  /** The level it brings the building to. */
  level: number;
  food: number;
  metal: number;
}

export interface ConstructionPlan {
  /** Counts every change of the queue, so that a tap on an older view is refused. */
  revision: number;
  queue: PlanEntry[];
}

/** Price of the next level that can be reserved. */
export interface PlanQuote extends Cost {
  id: string;
  level: number;
  /** Headquarters, district and supporting buildings suffice once everything reserved is built. */
  allowed: boolean;
}

export type PathBlock = '' | 'land' | 'space' | 'cost';

export interface PathStep {
  id: string;
  level: number;
  food: number;
  metal: number;
  /** The highest district that the path needs up to this step. */
  land: number;
  /** What stops the path here or before; empty for a step that can be reserved. */
  blocked: PathBlock;
}

export interface PlanPath {
  /** Projected level of the target building before the path. */
  from: number;
  list: PathStep[];
  /** The steps at the front of `list` that can be reserved now. */
  batch: PlanEntry[];
  total: { food: number; metal: number };
  /** Price of `batch`. */
  pay: { food: number; metal: number };
  blocked: PathBlock;
  land: number;
  /** Names what the player saw; the host refuses a path that has changed since. */
  stamp: string;
}

/** The engine's building price: the cost of the next level on a commander-shaped record, null at the top. */
export type BuildPrice = (p: Builder, id: string) => Cost | null;

/** What planning and pricing read of a commander or of a seat's own record. */
export type Builder = Commander;

export function init(p: Pick<Commander, 'plan'>): ConstructionPlan {
  return (p.plan ??= { revision: 0, queue: [] });
}

// stand-in: construction planner
export function capacity(_p: Pick<Commander, 'buildings'>): number {
  return 3;
}

// stand-in: construction planner
export function quote(_p: Builder, _id: string, _price: BuildPrice): PlanQuote | null {
  return null;
}

// stand-in: construction planner
export function pathTo(_p: Builder, _id: string, _level: number, _price: BuildPrice): PlanPath | null {
  return null;
}

// stand-in: construction planner
export function removal(_p: Builder, _index: number, _price: BuildPrice): number[] {
  return [];
}

// stand-in: construction planner
export function pump(_p: Commander, _time: number, _price: BuildPrice): void {}

// stand-in: construction planner
export function order(_w: World, _p: Commander, _command: Command, _price: BuildPrice): boolean {
  return false;
}

// stand-in: construction planner
export function validate(p: Commander, _price: BuildPrice): void {
  init(p);
}

// stand-in: construction planner
export function forecast(_p: Builder, _time: number, _price: BuildPrice): Map<string, number> {
  return new Map();
}
