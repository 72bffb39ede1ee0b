import { CREW_LEVELS } from '../ground/gains.ts';
import type { Commander, World } from '../ground/records.ts';
import type { HelpRequest } from './aid/rules.ts';

/** One running construction. Times are play seconds. */
export interface BuildJob {
  kind: 'build';
  /** The building that gains a level when the job ends. */
  id: string;
  start: number;
  end: number;
  /** Minutes of acceleration bought so far; absent before the first purchase. */
  paidMinutes?: number;
  help?: HelpRequest;
}

/** The running constructions, first crew first. */
export const projects = (p: Pick<Commander, 'job' | 'otherJobs'>): BuildJob[] => (p.job ? [p.job, ...p.otherJobs] : []);

/** How many constructions the town can run at once: 1 to 4. */
export const builders = (p: Pick<Commander, 'buildings'>): number =>
  1 + CREW_LEVELS.filter((level) => p.buildings.bureau >= level).length;

/** Whether a crew is free and none of them works on this building yet. */
export function canBuild(p: Pick<Commander, 'buildings' | 'job' | 'otherJobs'>, id: string): boolean {
  const running = projects(p);
  return running.length < builders(p) && running.every((job) => job.id !== id);
}

/** Puts a crew to work. The caller has asked `canBuild` and paid. */
export function startProject(
  w: Pick<World, 'time'>,
  p: Pick<Commander, 'job' | 'otherJobs'>,
  id: string,
  seconds: number,
): void {
  const job: BuildJob = { kind: 'build', id, start: w.time, end: w.time + seconds };
  if (p.job) p.otherJobs.push(job);
  else p.job = job;
}

/** Seconds that one acceleration removes at most. */
export const ACCELERATION = 300;

/** Minutes at one price. */
export const RATE_MINUTES = 15;

/** Cores for each minute of the next purchase: one more after so many minutes bought. */
export const accelerationRate = (job: Pick<BuildJob, 'paidMinutes'>): number =>
  1 + Math.floor((job.paidMinutes ?? 0) / RATE_MINUTES);

/** Minutes that the next acceleration buys. */
export const accelerationMinutes = (job: Pick<BuildJob, 'end'>, time: number): number =>
  Math.max(1, Math.ceil(Math.min(ACCELERATION, job.end - time) / 60));

/** Cores that the next acceleration costs: the whole purchase goes at one rate. */
export const acceleration = (job: Pick<BuildJob, 'end' | 'paidMinutes'>, time: number): number =>
  accelerationMinutes(job, time) * accelerationRate(job);
