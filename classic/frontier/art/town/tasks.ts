import type { BuildJob } from '../../progression/construction-crews.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { Town, TownTask } from './renderer.ts';

/** The running constructions, however the record names them. */
export const constructions = (town: Town): BuildJob[] =>
  town.jobs ?? (town.job ? [town.job, ...(town.otherJobs ?? [])] : (town.otherJobs ?? []));

export const construction = (town: Town, id: string): BuildJob | undefined =>
  constructions(town).find((job) => job.id === id);

export const drill = (town: Town, branch: string) => town.drills?.find((entry) => entry.id === branch);

/** Branch of the specialists that a building trains. */
export const BRANCH_OF: Record<string, string> = { infantry: 'infantry', armory: 'armor', airfield: 'air' };

/** What a building is busy with, besides its own construction. */
export function operation(town: Town, id: string): TownTask | null | undefined {
  switch (id) {
    case 'hospital':
      return town.healing;
    case 'lab':
      return town.study;
    case 'barracks':
      return town.training;
    case 'refinery':
      return town.refining;
    case 'workshop': {
      const batch = town.factory?.queue[0];
      return town.forging && (!batch || town.forging.end <= batch.end) ? town.forging : batch;
    }
    default:
      return Object.hasOwn(BRANCH_OF, id) ? drill(town, BRANCH_OF[id]!) : undefined;
  }
}

/** How much of a task is done, 0 to 1. */
export const progress = ({ start, end }: TownTask, now: number): number =>
  clamp((now - start) / Math.max(0.01, end - start), 0, 1);
