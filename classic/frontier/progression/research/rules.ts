import type { Commander, Cost } from '../../engine/records.ts';
import type { TreeId } from './tables.ts';

/** The policy in force in a tree. */
export interface PolicyFocus {
  id: string;
  /** Calendar seconds before which the tree's policy cannot be switched; 0 for one that took effect when it was learned. */
  until: number;
}

/** The policies in force; a tree without an entry has none. */
export type ResearchFocus = Partial<Record<TreeId, PolicyFocus>>;

/** Where a study stands in its tree. */
export interface StudyNode {
  tree: TreeId;
  /** Position 0 to 6. */
  i: number;
  /** Top level. */
  max: number;
}

/** What the research rules read of a commander or of a seat's own record. */
export type Researcher = Partial<Pick<Commander, 'research' | 'researchFocus'>>;

// stand-in: research
export function node(_id: unknown): StudyNode | null {
  return null;
}

// stand-in: research
export function rank(_p: Researcher, _id: string): number {
  return 0;
}

// stand-in: research
export function active(_p: Researcher, _id: string): boolean {
  return false;
}

// stand-in: research
export function requirements(_id: string, _level: number): [id: string, level: number][] {
  return [];
}

// stand-in: research
export function unlocked(_p: Researcher, _id: string): boolean {
  return true;
}

// stand-in: research
export function advancedCost(_p: Researcher & Pick<Commander, 'fastTimers'>, _id: string, _speed: number): Cost | null {
  return null;
}

// stand-in: research
export function completed(_p: Pick<Commander, 'researchFocus'>, _id: string): void {}

// stand-in: research
export function switchFocus(_p: Pick<Commander, 'research' | 'researchFocus'>, _id: string, _now: number): boolean {
  return false;
}

// stand-in: research
export function restoreResearch(p: Commander): void {
  p.researchFocus ??= {};
}
