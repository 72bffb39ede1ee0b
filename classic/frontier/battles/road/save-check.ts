/*
 * Refuses malformed road logs by throwing. `check` walks the live battles and the players'
 * reports, and `checkLog` throws at the first bad log, while the predicates below it only answer
 * true or false.
 */
import type { Commander, World } from '../../ground/records.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { type GateStep, type HeroCasts, MOST_GATES, type RoadLog } from './rules.ts';

/**
 * One sign and one to four digits, anchored at both ends: "+5" passes, "<b>1" does not. The minus
 * is the typographic one that `through` compares with, not a hyphen.
 */
const GATE_VALUE = /^[×÷−+]\d{1,4}$/;

/**
 * Types are gone at run time, so the kinds are listed again; a new one must be added here or its
 * saves are refused.
 */
const KINDS: readonly string[] = ['strike', 'wave', 'shield', 'heal', 'fury', 'haste'];

/** Refuses a save with a malformed road log, in a live battle or in a report. */
export function check(w: World, heroes: object): void {
  for (const b of w.battles) checkLog(b.roadLog, heroes);
  for (const p of w.players as Commander[]) {
    for (const report of p.laneReports ?? []) checkLog(report.roadLog, heroes);
  }
}

function checkLog(entry: RoadLog | undefined, heroes: object): void {
  // A battle or report without a log is valid.
  if (entry === undefined) return;
  if (!isLog(entry, heroes)) throw new Error('Invalid road log');
}

/**
 * The order matters: each object is tested before its fields are read. `Object.hasOwn` keeps
 * inherited names such as "toString" from passing as heroes.
 */
function isLog(entry: RoadLog | null, heroes: object): boolean {
  return (
    isRecord(entry) &&
    isWhole(entry.damage, 0) &&
    isWhole(entry.blocked, 0) &&
    isWhole(entry.bursts, 0) &&
    isRecord(entry.loss) &&
    isWhole(entry.loss.column, 0) &&
    isWhole(entry.loss.hazard, 0) &&
    isWhole(entry.loss.boss, 0) &&
    isRecord(entry.heroes) &&
    Array.isArray(entry.gates) &&
    entry.gates.length <= MOST_GATES &&
    entry.gates.every(isStep) &&
    Object.entries(entry.heroes).every(([id, casts]) => Object.hasOwn(heroes, id) && isCasts(casts))
  );
}

/**
 * The alternative is checked only when there is another gate.
 */
function isStep(step: GateStep): boolean {
  return (
    isRecord(step) &&
    isGate(step.value) &&
    isWhole(step.before, 0) &&
    isWhole(step.after, 0) &&
    Number.isFinite(step.at) &&
    Number.isFinite(step.x) &&
    (step.other === undefined || (isGate(step.other) && isWhole(step.alternative, 0)))
  );
}

/**
 * Manual casts are part of the uses, so they can equal them but not exceed them.
 */
function isCasts(casts: HeroCasts): boolean {
  return (
    isRecord(casts) &&
    KINDS.includes(casts.kind) &&
    isWhole(casts.uses, 0) &&
    isWhole(casts.manual, 0) &&
    isWhole(casts.amount, 0) &&
    isWhole(casts.extra, 0) &&
    casts.manual <= casts.uses
  );
}

/**
 * The type comes first because `test` turns its argument into a string, and an array holding "+5"
 * would match.
 */
function isGate(value: unknown): boolean {
  return typeof value === 'string' && GATE_VALUE.test(value);
}
