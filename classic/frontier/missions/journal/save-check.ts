/*
 * Guards the journals of a loaded world. checkJournals fills in fields that may be absent, then
 * throws at the first player whose journal breaks a rule, so one bad journal rejects the whole
 * world. fitJournal instead lowers values to the limits of the current tables, so a journal above
 * those limits passes the check only if it is fitted first.
 */
import type { Commander, World } from '../../ground/records.ts';
import type { OperationsJournal, SeasonTrack } from './records.ts';
import { isDistinct, isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { CITY_RULES } from './city-tables.ts';
import { freshTrack, journalRules } from './goals.ts';
import { GOALS, STANDARD_RULES, tierAt } from './tables.ts';

const MAX_BADGES = 16;

const isCounts = (counts: unknown): boolean =>
  isRecord(counts) && Object.values(counts).every((count) => isNumber(count, 0));

/**
 * The entries of `claimed` are not looked at here, just that it is an array.
 */
const isPeriod = (period: unknown): boolean =>
  isRecord(period) && Number.isInteger(period.id) && isCounts(period.counts) && Array.isArray(period.claimed);

/** Renown cap of a kind in hundredths; both rule sets may have left activity behind. */
function cap(kind: string): number | undefined {
  // A kind found in both sets takes the standard cap. For `capture`, capped at 1200, the result is
  // 120000 hundredths.
  for (const { RENOWN } of [STANDARD_RULES, CITY_RULES]) {
    if (Object.hasOwn(RENOWN, kind)) return 100 * RENOWN[kind as keyof typeof RENOWN]![1];
  }
  return undefined;
}

function isTrack(track: SeasonTrack, season: number): boolean {
  const { points, paid, activity } = track;
  if (track.season !== season || !isWhole(points, 0) || !isWhole(paid, 0, tierAt(points))) return false;
  if (!isRecord(activity)) return false;
  // Each kind is rounded down before it is added, so 150 and 250 hundredths give 1 + 2 = 3, not 4.
  // `points` must equal this sum.
  let sum = 0;
  for (const [kind, hundredths] of Object.entries(activity)) {
    const most = cap(kind);
    if (most === undefined || !isWhole(hundredths, 0, most)) return false;
    sum += Math.floor(hundredths / 100);
  }
  return sum === points;
}

/**
 * Number.MIN_VALUE is the smallest positive number, so a goal of zero is refused.
 */
const isContract = (contract: unknown): boolean =>
  isRecord(contract) &&
  typeof contract.kind === 'string' &&
  Object.hasOwn(GOALS, contract.kind) &&
  isNumber(contract.goal, Number.MIN_VALUE) &&
  isNumber(contract.progress, 0) &&
  isNumber(contract.end) &&
  isRecord(contract.reward);

function isJournal(journal: OperationsJournal, season: number): boolean {
  const { chapter, honors, serial, badges, contract } = journal;
  const { CHAPTERS, HONORS } = journalRules(journal);
  return (
    isWhole(chapter, 0, CHAPTERS.length) &&
    Array.isArray(honors) &&
    honors.length === HONORS.length &&
    honors.every((rank, i) => isWhole(rank, 0, HONORS[i]![1].length)) &&
    isWhole(serial, 0) &&
    isCounts(journal.life) &&
    [journal.day, journal.week, journal.event].every(isPeriod) &&
    isTrack(journal.track, season) &&
    Array.isArray(badges) &&
    badges.length <= MAX_BADGES &&
    badges.every((badge) => isWhole(badge, 0, MAX_BADGES - 1)) &&
    isDistinct(badges) &&
    (!contract || isContract(contract))
  );
}

const wearsEarned = ({ badge, journal }: Commander): boolean => badge == null || !!journal?.badges.includes(badge);

/** Load check. A journal from before the season track gets a fresh one. */
export function checkJournals(w: World): void {
  for (const p of w.players) {
    const { journal } = p;
    // Defaults go in before the check, because isTrack reads `season` from the track and would
    // crash on an absent one.
    if (isRecord(journal)) {
      journal.track ??= freshTrack(w.season);
      journal.badges ??= [];
      p.badge ??= null;
    }
    if (!isRecord(journal) || !isJournal(journal, w.season) || !wearsEarned(p)) {
      throw new Error('Invalid Varrow journal');
    }
  }
}

/** Brings an older journal into today's tables: no renown above what an activity gives, no honor above its last rank. */
export function fitJournal({ journal }: Commander): void {
  if (!journal?.track) return;
  const { track } = journal;
  const { CHAPTERS, HONORS } = journalRules(journal);
  journal.chapter = Math.min(journal.chapter, CHAPTERS.length);
  journal.honors = HONORS.map(([, steps], i) => Math.min(journal.honors[i] ?? 0, steps.length));
  // Kinds in neither rule set are dropped, since isTrack refuses them.
  const kinds = Object.entries(track.activity).filter(([kind]) => cap(kind) !== undefined);
  track.activity = Object.fromEntries(kinds.map(([kind, counted]) => [kind, Math.min(counted, cap(kind)!)]));
  // Recounted after the caps are applied and before `paid`, which may not exceed the tier of the
  // new total.
  track.points = Object.values(track.activity).reduce((sum, counted) => sum + Math.floor(counted / 100), 0);
  track.paid = Math.min(track.paid, tierAt(track.points));
}
