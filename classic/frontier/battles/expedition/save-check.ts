/*
 * Vets the expedition part of a world and throws at the first unsound commander or run. Commanders
 * come first, because the highest stage a run may have can depend on its owner's front record,
 * which must be known to be sound by then. The predicates lean on short-circuiting: each shape
 * test guards the reads after it.
 */
import type { Commander, World } from '../../ground/records.ts';
import { MOST_REPORTS } from '../lane/report.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { owns, pick } from '../../ground/lookups.ts';
import { level } from './rules.ts';
import { DAILY_SWEEPS, STAGES, chests } from './tables.ts';
import { CHEST_ID, fresh, type FrontProgress, nextStage, regionStars, WORD_BITS } from './progress.ts';

const WORDS = 2;

/** Refuses a save with malformed progress or runs; live runs get their stage's current names and difficulty. */
export function check(w: World): void {
  for (const p of w.players) {
    fresh(p);
    if (!soundProgress(p)) throw new Error('Invalid Varrow expedition');
  }
  for (const b of w.battles) {
    if (!b.expedition) continue;
    if (!soundRun(w, b)) throw new Error('Invalid Varrow expedition');
    Object.assign(b.expedition, level(b.expedition.stage));
  }
}

function soundProgress(p: Commander): boolean {
  const { front, laneReports } = p;
  // The record test must stay first, since soundPractice already reads a field of front. A
  // repeated chest id makes the set smaller than the list and fails; empty lists pass.
  return (
    isRecord(front) &&
    soundPractice(p) &&
    Array.isArray(front.stars) &&
    front.stars.length <= STAGES &&
    front.stars.every((stars) => isWhole(stars, 1, 3)) &&
    Array.isArray(front.chests) &&
    new Set(front.chests).size === front.chests.length &&
    front.chests.every((id) => soundChest(front, id)) &&
    Number.isSafeInteger(front.day) &&
    isWhole(front.used, 0, DAILY_SWEEPS) &&
    isWhole(front.last, 0, STAGES) &&
    Array.isArray(laneReports) &&
    laneReports.length <= MOST_REPORTS
  );
}

function soundPractice(p: Commander): boolean {
  const { practice } = p.front;
  if (practice === undefined) return true;
  return (
    isRecord(practice) &&
    Object.entries(practice).every(
      ([hero, words]) =>
        owns(p, hero) &&
        Array.isArray(words) &&
        words.length === WORDS &&
        words.every((word) => isWhole(word, 0, 2 ** WORD_BITS - 1)),
    )
  );
}

function soundChest(front: FrontProgress, id: string): boolean {
  // The pattern must match before the digits are read. For "1:2", region 1 needs chests[2], so 30
  // stars.
  return typeof id === 'string' && CHEST_ID.test(id) && regionStars(front, Number(id[0])) >= chests[Number(id[2])]!;
}

function soundRun(w: World, b: LaneBattle): boolean {
  const run = b.expedition!;
  const p = pick(w.players, b.id);
  if (!p || b.titan || b.tile !== p.home) return false;
  // Trail and site runs may use any of the 60 stages, while a plain run may not pass its owner's
  // next stage.
  const last = run.trail || run.site !== undefined ? STAGES : nextStage(p.front);
  return isWhole(run.stage, 1, last) && [run.gates, run.beacons, run.strikes].every((n) => isWhole(n, 0));
}
