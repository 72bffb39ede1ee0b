/*
 * Decides whether the astrolabe records in a world could have come from the rules, and fits older
 * records to the current tables. `check` creates a record where a player has none, then tests each
 * player's level, alignment, history, journal and stage against one another and throws at the
 * first mismatch. `fitAstrolabe` changes a record in place and reports nothing.
 */
import type { Commander, World } from '../../ground/records.ts';
import { isDistinct, isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { CONSTELLATION, HISTORY, ROUTES, STAGES, TRACKS } from './tables.ts';
import { achieve, type AstrolabeJob, type AstrolabeRecord, fresh, isFocus, isTrack, TRACK_IDS } from './rules.ts';

export function check(w: World): void {
  const holds = (p: Commander): boolean => {
    const astrolabe = fresh(w, p);
    // The order matters: the range of `level` is proved before `stageHolds` uses it as an index,
    // and `history` is proved to be an array before `journalHolds` reads its first entry.
    return (
      isWhole(astrolabe.level, 0, STAGES.length) &&
      isWhole(astrolabe.count, 0, w.season) &&
      focusHolds(w, astrolabe) &&
      historyHolds(w, astrolabe) &&
      journalHolds(w, astrolabe) &&
      stageHolds(w, p, astrolabe)
    );
  };
  if (!w.players.every(holds)) throw new Error('Invalid astrolabe');
}

/**
 * No alignment goes with `tuned` at 0; a chosen one needs a season above 0 and every stage built.
 */
const focusHolds = (w: World, { level, focus, tuned }: AstrolabeRecord): boolean =>
  isWhole(tuned, 0, w.season) && (focus === '' ? tuned === 0 : isFocus(focus) && tuned > 0 && level === STAGES.length);

/**
 * The entry at `k` is constellation number `count - k`, so it cannot be from an earlier season
 * than that number. With 13 constellations in season 13, the newest must be from 13 and the
 * twelfth entry from season 2 at the earliest.
 */
const historyHolds = (w: World, { count, history }: AstrolabeRecord): boolean =>
  Array.isArray(history) &&
  history.length === Math.min(HISTORY, count) &&
  history.every(
    (entry, k) =>
      // One constellation a season at most: the record before this one is at least a season older.
      isRecord(entry) &&
      isWhole(entry.season, count - k, k === 0 ? w.season : history[k - 1]!.season - 1) &&
      Array.isArray(entry.tracks) &&
      entry.tracks.length === CONSTELLATION &&
      entry.tracks.every(isTrack) &&
      isDistinct(entry.tracks),
  );

function journalHolds(w: World, astrolabe: AstrolabeRecord): boolean {
  const { current, history } = astrolabe;
  if (!isRecord(current) || current.season !== w.season || !isRecord(current.values)) return false;
  const { values, roads } = current;
  if (!TRACK_IDS.every((id) => isWhole(values[id], 0, TRACKS[id].goal))) return false;
  // Each counted route raised the `roads` value by one, so the list and the value must have the
  // same size.
  if (!Array.isArray(roads) || roads.length !== values.roads || !isDistinct(roads)) return false;
  if (!roads.every((route) => isWhole(route, 1, ROUTES))) return false;
  const done = achieve(astrolabe);
  const charted = history[0]?.season === w.season ? history[0] : undefined;
  // Three completed challenges and a constellation for this season must occur together. A fourth
  // challenge may be completed later, so the recorded three need only be among those done.
  return (
    done.length >= CONSTELLATION === (charted !== undefined) &&
    (charted?.tracks.every((id) => done.includes(id)) ?? true)
  );
}

/** What the highest stage built or under way asked for must still hold. */
function stageHolds(w: World, p: Commander, { level, job, count }: AstrolabeRecord): boolean {
  if (job !== null && !jobHolds(w, level, job)) return false;
  // At level 2 a running job puts the highest stage at index 2, and without one it is index 1. At
  // level 0 without a job it is −1, and nothing was asked for yet.
  const highest = job ? level : level - 1;
  if (highest < 0) return true;
  const { records, hq } = STAGES[highest]!;
  return count >= records && p.buildings.hq >= hq && STAGES.every((_, era) => era > highest || !!p.charters[era]);
}

/**
 * The small tolerances absorb floating-point rounding in the times. A fast job must last 2
 * seconds, any other the duration of its stage.
 */
const jobHolds = (w: World, level: number, job: AstrolabeJob): boolean =>
  isRecord(job) &&
  level < STAGES.length &&
  isNumber(job.start, -Infinity, w.time + 1e-6) &&
  isNumber(job.end) &&
  Math.abs(job.end - job.start - (job.fast === true ? 2 : STAGES[level]!.seconds)) <= 1e-5;

/** Brings an older record into today's tables: what was built and charted stays, no challenge stands above its goal. */
export function fitAstrolabe(w: World, p: Commander): void {
  const astrolabe = fresh(w, p);
  const { current } = astrolabe;
  astrolabe.level = Math.min(astrolabe.level, STAGES.length);
  // With every stage built, no table entry is left for a job to refer to, so this has to follow
  // the cap on `level`.
  if (astrolabe.level === STAGES.length) astrolabe.job = null;
  for (const id of TRACK_IDS) current.values[id] = Math.min(current.values[id] ?? 0, TRACKS[id].goal);
  // Cut to the same goal as the `roads` value: ten routes under a goal of 8 leave 8 in both, as
  // `journalHolds` demands.
  current.roads = current.roads.slice(0, TRACKS.roads.goal);
}
