/*
 * Walks a world's commanders, then its battles, and throws at the first district record,
 * restoration or rescue that breaks the rules. Commanders go first because the rescue test reads
 * `p.outskirts.levels`, which `fresh` creates when absent.
 */
import type { ExpeditionRun } from '../../battles/expedition/rules.ts';
import { pick } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { isNumber, isRecord, isRow } from '../../../../shared/input-checks.ts';
import { MAX_LEVEL, SITES } from './tables.ts';
import { access, decorate, fresh, isSite, repair, type Restoration } from './rules.ts';

/** Runs behind the expeditions' own check, which writes the labels of the stage over those of the rescue. */
export function check(w: World): void {
  for (const p of w.players) {
    const { levels, job } = fresh(p);
    // The row is tested first because `repair` indexes `levels`. A job on an occupied or fully
    // restored district fails, since `repair` returns null for both.
    if (!isRow(levels, SITES.length, 0, MAX_LEVEL) || !restorationHolds(p, job)) throw invalid();
  }
  for (const battle of w.battles) {
    const run = battle.expedition;
    if (run?.site === undefined) continue;
    if (!rescueHolds(pick(w.players, battle.id), run)) throw invalid();
    decorate(run, run.site);
  }
}

const invalid = (): Error => new Error('Invalid outskirts');

const restorationHolds = (p: Commander, job: Restoration | null): boolean =>
  job === null ||
  (isRecord(job) && repair(p, job.site) !== null && isNumber(job.start) && isNumber(job.end) && job.end > job.start);

/**
 * The district must still be at level 0.
 */
const rescueHolds = (p: Commander | undefined, run: ExpeditionRun): boolean =>
  p !== undefined &&
  isSite(run.site) &&
  p.outskirts.levels[run.site] === 0 &&
  run.stage === SITES[run.site]!.stage &&
  access(p, run.site) &&
  run.beacons <= 3;
