import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../network/rules.ts';
import type { ProjectId } from '../season/tables.ts';

/** An investment of a whole alliance; it lasts as long as the alliance. */
export interface AllianceProject {
  /** 0 to 5. */
  level: number;
  /** Units paid towards the next level. */
  paid: number;
}

export type AllianceProjects = Partial<Record<ProjectId, AllianceProject>>;

export interface ProjectDonor {
  id: string;
  /** Units paid, all projects together. */
  count: number;
  /** Project and play time of the latest payment. */
  project: ProjectId;
  at: number;
}

export function donate(_w: World, _p: Commander, _id: unknown, _count: unknown, _s: EngineServices): boolean {
  return false; // stand-in: alliance projects
}

/** The computer commanders invest after each territory income. */
export function invest(_w: World, _s: EngineServices, _net: SupplyNetwork): void {
  // stand-in: alliance projects
}
