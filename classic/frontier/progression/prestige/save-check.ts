/*
 * Decides whether the prestige data in a world can be accepted, and throws one general error if
 * not. Player records, lane battles and siege combats go through separate predicates that repeat
 * the limits the rules keep when they write this data. Within a predicate the order counts, since
 * later tests index tables with values that earlier ones have bounded.
 */
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import type { World } from '../../ground/records.ts';
import { isDistinct, isNumber, isRecord, isRow, isWhole } from '../../../../shared/input-checks.ts';
import { PAIRS, TIERS } from './tables.ts';
import {
  type Ceremony,
  fresh,
  isPair,
  isPlan,
  markLimit,
  marksLeft,
  type PrestigeRecord,
  type UnitPlan,
} from './rules.ts';

/**
 * Not purely a reader: `fresh` gives a player without a prestige record the default one, so such a
 * player passes.
 */
export function check(w: World): void {
  // Rallies and archive entries without a combat are skipped.
  const combats = [...w.rallies, ...w.archive].flatMap(({ combat }) => (combat ? [combat] : []));
  if (
    !w.players.every((p) => recordHolds(fresh(p))) ||
    !w.battles.every((battle) => unitHolds(battle.unitPlan) && castHolds(battle)) ||
    !combats.every(combatHolds)
  ) {
    throw new Error('Invalid regimental honors');
  }
}

/**
 * Levels and job come before marks because `markLimit` reads both. With the first tier under
 * ceremony, for example, a branch may hold 42 marks, not 48.
 */
const recordHolds = (record: PrestigeRecord): boolean =>
  isRow(record.levels, 3, 0, TIERS.length) &&
  Array.isArray(record.plans) &&
  record.plans.length === 4 &&
  record.plans.every(isPlan) &&
  (record.job === null || ceremonyHolds(record, record.job)) &&
  isRow(record.marks, 3, 0, marksLeft(0)) &&
  record.marks.every((marks, i) => marks <= markLimit(record, i));

/** The workshop's time reserve may have shortened a ceremony, so only its longest duration is known. */
function ceremonyHolds({ levels }: PrestigeRecord, job: Ceremony): boolean {
  // The level is bounded before it picks a tier below; level 1 reads tier 0.
  if (!isRecord(job) || !isWhole(job.branch, 0, 2) || !isWhole(job.level, 1, TIERS.length)) return false;
  const longest = job.fast === true ? 2 : TIERS[job.level - 1]!.seconds;
  const duration = job.end - job.start;
  // The level must be one above the current one, since `complete` raises it only at the end. The
  // small margin absorbs rounding in the subtraction of two play times.
  return (
    job.level === levels[job.branch]! + 1 &&
    isNumber(job.start) &&
    isNumber(job.end) &&
    duration > 0 &&
    duration <= longest + 1e-5
  );
}

/**
 * A missing plan is valid, because `setup` yields none for a contingent without any benefit. A
 * manual plan keeps at most the one chosen manoeuvre, and none if its branches fall short.
 */
const unitHolds = (unit: UnitPlan | undefined): boolean =>
  unit === undefined ||
  (isRecord(unit) &&
    Array.isArray(unit.pairs) &&
    unit.pairs.every(isPair) &&
    isDistinct(unit.pairs) &&
    typeof unit.manual === 'boolean' &&
    (!unit.manual || unit.pairs.length <= 1) &&
    Array.isArray(unit.qualifying) &&
    unit.qualifying.every((i) => isWhole(i, 0, 2)) &&
    isDistinct(unit.qualifying) &&
    isRow(unit.levels, 3, 0, TIERS.length));

/**
 * The cast must belong to the battle's own plan, and its amount must be positive because `road`
 * passes over a manoeuvre that achieved nothing.
 */
const castHolds = ({ pairCast: cast, unitPlan }: LaneBattle): boolean =>
  cast === undefined ||
  (isRecord(cast) &&
    unitPlan?.pairs.includes(cast.id) === true &&
    [cast.at, cast.x, cast.y].every((value) => isNumber(value)) &&
    isNumber(cast.amount) &&
    cast.amount > 0);

/**
 * Ordinary events carry no pair and pass untested; one with a pair must match the kind in its
 * table entry.
 */
const combatHolds = ({ attackers, defenders, events }: SiegeCombat): boolean =>
  attackers.every((unit) => unitHolds(unit.unitPlan)) &&
  defenders.every((unit) => unitHolds(unit.unitPlan)) &&
  events.every(
    ({ pair, kind, amount }) =>
      pair === undefined || (isPair(pair) && PAIRS[pair].kind === kind && Number.isFinite(amount)),
  );
