import { FAST_WAIT } from '../../../shared/city-numbers.ts';
import type { Commander } from '../ground/records.ts';
import { type BuildJob, projects } from './construction-crews.ts';
import { isDue } from './deadline.ts';
import { finishDrills } from './specialists/rules.ts';

/** Anything private that runs for a time; play seconds. */
export interface TimedTask {
  start: number;
  end: number;
}

/** Every running private timer but the outskirts restoration, which the host treats beside this list. */
export function timedTasks(
  p: Pick<
    Commander,
    | 'job'
    | 'otherJobs'
    | 'study'
    | 'training'
    | 'refining'
    | 'forging'
    | 'healing'
    | 'prestige'
    | 'astrolabe'
    | 'drills'
  >,
): TimedTask[] {
  const single = [p.study, p.training, p.refining, p.forging, p.healing, p.prestige?.job, p.astrolabe?.job];
  return [...projects(p), ...single.filter((task) => !!task), ...p.drills];
}

/** Fast mode begins: all that runs goes on as if it had been begun now, in that mode. */
export function hasten(p: Commander, now: number): void {
  const restoration = p.outskirts.job;
  for (const task of [...timedTasks(p), ...(restoration ? [restoration] : [])]) shorten(task, now);
  // Their whole duration is checked at loading.
  for (const job of [p.prestige.job, p.astrolabe.job]) if (job?.start === now) job.fast = true;
  // Batches follow each other without a gap.
  let free = now;
  for (const batch of p.factory.queue) {
    shorten(batch, free);
    free = batch.end;
  }
}

function shorten(task: TimedTask, start: number): void {
  if (task.end > start + FAST_WAIT) Object.assign(task, { start, end: start + FAST_WAIT });
}

/**
 * Completes the constructions, the refinery cycle, the forging and the drills that are due. The callbacks hear of each
 * finished building and of soldiers who became specialists.
 */
export function finishProgression(
  p: Commander,
  now: number,
  onBuild: (id: string) => void,
  onTrain: (count: number) => void,
): void {
  if (p.job && (isDue(p.job, now) || p.otherJobs.some((job) => isDue(job, now)))) finishProjects(p, now, onBuild);
  if (p.refining && isDue(p.refining, now)) {
    p.cores += p.refining.yield;
    p.refining = null;
  }
  if (p.forging && isDue(p.forging, now)) {
    p.relics[p.forging.id] = p.forging.level;
    p.forging = null;
  }
  if (p.drills.length) finishDrills(p, now, onTrain);
}

function finishProjects(p: Commander, now: number, onBuild: (id: string) => void): void {
  const kept: BuildJob[] = [];
  for (const job of projects(p)) {
    if (!isDue(job, now)) {
      kept.push(job);
      continue;
    }
    p.buildings[job.id]!++;
    onBuild(job.id);
  }
  p.job = kept.shift() ?? null;
  p.otherJobs = kept;
}

interface FastQuote {
  /** Names the task, its next level and what was bought for it, so that an old tap cannot buy again. */
  id: string;
  seconds: number;
  minutes: number;
  cost: number;
}

/** The running study or district restoration that a fast quote speeds up. */
export function fastTask(
  p: Pick<Commander, 'study' | 'research' | 'outskirts'>,
  kind: unknown,
): { task: TimedTask & { paidMinutes?: number }; id: string | number; level: number } | null {
  const { study } = p;
  const district = p.outskirts?.job;
  if (kind === 'study' && study) return { task: study, id: study.id, level: p.research[study.id]! + 1 };
  if (kind === 'district' && district) {
    return { task: district, id: district.site, level: p.outskirts!.levels[district.site]! + 1 };
  }
  return null;
}

/** Price of speeding up the study or the restoration by at most `limit` minutes (5 or 30), or null. */
export function fastQuote(
  p: Pick<Commander, 'study' | 'research' | 'outskirts'>,
  kind: unknown,
  now: number,
  limit: number,
): FastQuote | null {
  const running = fastTask(p, kind);
  if (!running || running.task.end <= now || (limit !== 5 && limit !== 30)) return null;
  const { task, id, level } = running;
  const paid = task.paidMinutes ?? 0;
  const seconds = Math.min(60 * limit, task.end - now);
  const minutes = Math.ceil(seconds / 60);
  // Each minute has its own price, by its place among all minutes bought for the task.
  let cost = 0;
  for (let i = 0; i < minutes; i++) cost += 1 + Math.floor((paid + i) / 15);
  return { id: `${id}.${level}.${paid}`, seconds, minutes, cost };
}
