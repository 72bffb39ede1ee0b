/*
 * Tests the season ledger, the reigns and the closed seasons of a world being loaded.
 * `checkArchives` first fills in a ledger that is absent, because the tests after it would refuse
 * its undefined fields. From there the functions only read: table tests check list length, row ids
 * and row fields, and the callers add the links between tables, such as a person's side. One
 * broken rule anywhere makes the whole result false and leads to a single call of `fail`.
 */
import type { World } from '../../ground/records.ts';
import { LAST_STAGE } from '../passages/tables.ts';
import {
  type FinishLine,
  SEASON_PRIZE,
  type SeasonArchive,
  type SeasonPersonRow,
  type SeasonSideRow,
  total,
} from './archive.ts';
import type { LedgerCounter, PointSource, ReignRecord, SeasonLedgerRow, TarrowenState } from './rules.ts';
import { ARCHIVE_LIMIT, CROWN_EPS } from './tables.ts';

const ROW_LIMIT = 64;
const WIN_LIMIT = 1024;
const REIGN_LIMIT = 256;

/**
 * Counters that a row must have. The point sources are kept apart in `SOURCES`, since a row gains
 * each of those only once it has paid.
 */
const COUNTERS: readonly Exclude<LedgerCounter, PointSource>[] = [
  'captures',
  'sieges',
  'defenses',
  'convoys',
  'wars',
  'points',
  'cores',
];
const SOURCES: readonly PointSource[] = ['networkPoints', 'capturePoints', 'crownPoints'];

/**
 * `Number.isFinite` does not convert, so '5', null, NaN and Infinity all fail. Fractions pass,
 * which durations such as 19.5 need.
 */
const isCount = (value: unknown): value is number => Number.isFinite(value) && (value as number) >= 0;
const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** A list of limited length whose rows have ids of their own and pass the test. */
function isTable<T extends { id: string }>(rows: unknown, limit: number, sound: (row: T) => boolean): rows is T[] {
  // The id is tested before `sound` runs, so null rows stop here and the row tests can destructure
  // without a guard. The set then shrinks below the list's length if two rows share an id.
  if (!Array.isArray(rows) || rows.length > limit || !rows.every((row) => isText(row?.id) && sound(row))) return false;
  return new Set(rows.map(({ id }: T) => id)).size === rows.length;
}

const isReign = ({ name, duration }: ReignRecord): boolean => isText(name) && isCount(duration);

const counts = (row: Pick<SeasonLedgerRow, (typeof COUNTERS)[number]>): boolean =>
  COUNTERS.every((counter) => isCount(row[counter]));

const isLedgerRow = (row: SeasonLedgerRow): boolean =>
  counts(row) && SOURCES.every((source) => row[source] === undefined || isCount(row[source]));

/** The load check of ledger, reigns and archives. Opens a missing ledger, calls `fail` for a broken rule. */
export function checkArchives(w: World, fail: () => void): void {
  const state: Partial<TarrowenState> = w.tarrowen;
  // `tracked` alone decides whether a ledger exists. When it is undefined, the other fields listed
  // here are replaced too, archives included, and counting starts at the present moment. `partial`
  // becomes true if part of the season has already run.
  if (state.tracked === undefined) {
    Object.assign(state, {
      tracked: w.time,
      partial: w.left < w.duration,
      stats: [],
      wins: [],
      reigns: [],
      reigning: null,
      seasons: [],
    });
  }
  if (!soundLedger(w) || !soundArchives(w)) fail();
}

function soundLedger(w: World): boolean {
  // `wins` may name the same side repeatedly, once for each war won, so its entries are not tested
  // for being distinct. A reigning side needs its row in `reigns`, because `reign` adds the
  // elapsed time to that row and would drop it if there were none.
  const { tracked, partial, tracksPoints, stats, wins, reigns, reigning } = w.tarrowen;
  return (
    (tracksPoints === undefined || typeof tracksPoints === 'boolean') &&
    isCount(tracked) &&
    tracked <= w.time &&
    typeof partial === 'boolean' &&
    isTable(stats, ROW_LIMIT, isLedgerRow) &&
    Array.isArray(wins) &&
    wins.length <= WIN_LIMIT &&
    wins.every(isText) &&
    isTable(reigns, REIGN_LIMIT, isReign) &&
    (!reigning ||
      (reigns.some(({ id }) => id === reigning.id) && isCount(reigning.start) && reigning.start <= w.time + CROWN_EPS))
  );
}

function soundArchives(w: World): boolean {
  const { seasons } = w.tarrowen;
  if (!Array.isArray(seasons) || seasons.length > ARCHIVE_LIMIT) return false;
  // Archives run from newest to oldest, each season strictly below the one before and the first
  // below the current season. In season 4, the list 3, 1 passes, while 3, 3 and 4, 3 fail.
  let later = w.season;
  return seasons.every((archive: SeasonArchive | null) => {
    if (!archive || !Number.isInteger(archive.season) || archive.season < 1 || archive.season >= later) return false;
    later = archive.season;
    return isCount(archive.at) && archive.at <= w.time && soundArchive(archive);
  });
}

function soundArchive({ reigns, sovereign, sides, people }: SeasonArchive): boolean {
  // `sides` is tested before `people`, whose rows must each name one of those sides.
  return (
    isTable(reigns, REIGN_LIMIT, isReign) &&
    (sovereign === null || reigns.some(({ id }) => id === sovereign)) &&
    isTable(sides, ROW_LIMIT, isSide) &&
    isTable(people, ROW_LIMIT, (row: SeasonPersonRow) => isPerson(row) && sides.some(({ id }) => id === row.side))
  );
}

const isSide = ({ name, score, land, cities, members, wars, finish }: SeasonSideRow): boolean =>
  isText(name) &&
  [score, land, cities, members, wars].every(isCount) &&
  (finish === undefined || finish === null || isFinish(finish, score));

/**
 * The comparison with the score is exact. `finishLine` stores points only if the same `total`
 * already matched, and null otherwise. A crown source of 400 with 25 as other fits a score of 425,
 * but not 424.
 */
function isFinish({ need, cut, held, partial, capital, points }: FinishLine, score: number): boolean {
  return (
    [need, cut, held].every(isCount) &&
    typeof partial === 'boolean' &&
    ['missing', 'isolated', 'linked'].includes(capital) &&
    (points === null ||
      ([points?.networkPoints, points?.capturePoints, points?.crownPoints, points?.points, points?.other].every(
        isCount,
      ) &&
        total(points) === score))
  );
}

function isPerson(row: SeasonPersonRow): boolean {
  // Passage prizes and track may be absent, as `finalizeSeason` adds a track only for a matching
  // journal. A track that is null fails, because its fields then read as undefined. Paid stages
  // run from 0 to `LAST_STAGE` - 1.
  const { name, score, land, cities, prize, passagePrizes, track } = row;
  return (
    isText(name) &&
    [score, land, cities].every(isCount) &&
    counts(row) &&
    (prize === SEASON_PRIZE.won || prize === SEASON_PRIZE.lost) &&
    (passagePrizes === undefined ||
      (Array.isArray(passagePrizes) &&
        passagePrizes.length <= LAST_STAGE &&
        passagePrizes.every(
          (paid) =>
            (paid?.path === 'supply' || paid?.path === 'vanguard') &&
            Number.isInteger(paid.stage) &&
            paid.stage >= 0 &&
            paid.stage < LAST_STAGE,
        ))) &&
    (track === undefined ||
      [track?.points, track?.tier, track?.food, track?.metal, track?.cores, track?.tickets, track?.badges].every(
        isCount,
      ))
  );
}
