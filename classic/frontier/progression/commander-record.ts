/*
 * Supplies the starting values of a commander's progression fields, completes older saves with
 * them, and refuses saves that break the rules. `progression` and `heritage` build new objects at
 * each call, so that no two commanders share a list or a roster. An older save must be filled
 * before `checkDevelopment`, which does not add what is absent. That check joins the `sound…`
 * functions, which only answer yes or no, and turns the first no into an error.
 */
import { owns } from '../ground/lookups.ts';
import type { Commander } from '../ground/records.ts';
import { builders, projects } from './construction-crews.ts';
import { eraFor } from './eras/rules.ts';
import { ERAS } from './eras/tables.ts';
import { FACILITIES } from '../ground/facilities.ts';
import { isTalent, mastery } from './hero-mastery/rules.ts';
import { MAX_EXPERIENCE, TALENT_GATES, TALENTS } from './hero-mastery/tables.ts';
import { forgeCost, isRelic } from './relic-forge/rules.ts';
import { MAX_RELIC_LEVEL } from './relic-forge/tables.ts';
import { isDistinct, isNumber, isWhole } from '../../../shared/input-checks.ts';
import {
  type Drill,
  idleRoster,
  isBranch,
  isRoster,
  size,
  type SpecialistRoster,
  tierFor,
} from './specialists/rules.ts';
import { timedTasks } from './timed-tasks.ts';

/** Fields that saves of the current version may still lack. */
const heritage = () => ({
  wounded: { count: 0, roster: {} },
  healing: null,
  reliefGiven: 0,
  reliefSaved: 0,
  siegeLosses: {},
  charters: ERAS.map(() => null),
  charterUntil: ERAS.map(() => 0),
  relics: {},
  equippedRelics: {},
  forging: null,
});

/** What a new commander has of works, specialists, talents and relics. */
export const progression = () => ({
  otherJobs: [],
  drills: [],
  refining: null,
  regiments: {},
  doctrines: ['balanced', 'balanced', 'balanced'],
  experience: {},
  talents: {},
  ...heritage(),
});

function fill(p: Commander, fields: Partial<Commander>): void {
  // Null counts as lacking, like an absent field, while 0 and empty lists stay. Only whole fields
  // are replaced: an object that is there but incomplete is left as it is.
  const lacking = Object.entries(fields).filter(([field]) => (p[field as keyof Commander] ?? null) === null);
  Object.assign(p, Object.fromEntries(lacking));
}

/** Gives an older commander every progression field that it lacks. */
export function fillProgression(p: Commander): void {
  // `fill` does not look inside `buildings`, so each facility that is absent gets its level 0
  // here.
  for (const id of Object.keys(FACILITIES)) p.buildings[id] ??= 0;
  fill(p, progression());
}

/**
 * Leaves the other progression fields alone: a save without `otherJobs` is still refused
 * afterwards.
 */
export const fillHeritage = (p: Commander): void => fill(p, heritage());

/** Absent until the first purchase. */
const isPaid = (task: { paidMinutes?: number } | null | undefined): boolean =>
  task?.paidMinutes === undefined || isWhole(task.paidMinutes, 1);

/**
 * The position in the list is the era. An empty slot always passes; an adopted charter must be one
 * of that era's own choices, and the era must have been reached. `schools` in the first slot is
 * therefore refused.
 */
function soundCharters(p: Commander): boolean {
  const era = eraFor(p.buildings.hq);
  const isAdopted = (id: unknown, i: number) => i <= era && ERAS[i]!.choices.some((choice) => choice === id);
  return (
    Array.isArray(p.charters) &&
    p.charters.length === ERAS.length &&
    p.charters.every((id, i) => id === null || isAdopted(id, i)) &&
    Array.isArray(p.charterUntil) &&
    p.charterUntil.length === ERAS.length &&
    p.charterUntil.every((until) => isNumber(until))
  );
}

/**
 * The level in the forge must be the one that `forgeCost` names: with a compass at 2, level 3
 * passes and 2 does not. When there is no price, the comparison fails and so does the save. Worn
 * relics must be owned, each by one hero at most.
 */
function soundRelics(p: Commander): boolean {
  const { forging } = p;
  const worn = Object.values(p.equippedRelics);
  return (
    Object.entries(p.relics).every(([id, level]) => isRelic(id) && isWhole(level, 1, MAX_RELIC_LEVEL)) &&
    (!forging || (isWhole(forging.level, 1) && forging.level === forgeCost(p, forging.id)?.level)) &&
    isDistinct(worn) &&
    Object.keys(p.equippedRelics).every((hero) => owns(p, hero)) &&
    worn.every((id) => Object.hasOwn(p.relics, id))
  );
}

function soundProjects(p: Commander): boolean {
  // `job` is the first crew's place, so further jobs without it are refused.
  if (!Array.isArray(p.otherJobs) || (p.otherJobs.length && !p.job)) return false;
  const running = projects(p);
  return (
    running.length <= builders(p) &&
    isDistinct(running.map((job) => job.id)) &&
    running.every((job) => Object.hasOwn(p.buildings, job.id) && isPaid(job))
  );
}

/**
 * The checks on branch, count, tier and roster come first, because the cases below rely on them.
 */
function soundDrill(p: Commander, drill: Drill): boolean {
  const { id, type, count, tier, roster, from } = drill;
  if (!isBranch(id) || !isWhole(count, 1) || !isWhole(tier, 1) || tier > tierFor(p, id) || !isRoster(roster)) {
    return false;
  }
  const grades = Object.keys(roster).map((key) => ({ branch: key.slice(0, -1), grade: Number(key.at(-1)) }));
  switch (type) {
    case 'drill':
    case 'convert':
      // These two kinds hold no specialists, so a roster with any grade in it is refused.
      return !grades.length;
    case 'promote':
      // Those in the drill must match its count exactly, or soldiers would appear or vanish when
      // it ends: five `infantry2` for tier 3 pass, but not with a count of 6.
      return size(roster) === count && grades.every(({ branch, grade }) => branch === id && grade < tier);
    case 'retrain':
      // The soldiers come from another branch and, unlike in a promotion, may already have the
      // target grade.
      return (
        isBranch(from ?? '') &&
        from !== id &&
        size(roster) === count &&
        grades.every(({ branch, grade }) => branch === from && grade <= tier)
      );
    default:
      return false;
  }
}

/**
 * A talent's place in the list must equal its row, so a list cannot skip one: `focus` alone is
 * refused. Testing the talent and its row first keeps the lookup of the gate within the table.
 */
function soundHeroes(p: Commander): boolean {
  return (
    Object.entries(p.experience).every(([hero, xp]) => owns(p, hero) && isWhole(xp, 0, MAX_EXPERIENCE)) &&
    Object.entries(p.talents).every(
      ([hero, list]) =>
        owns(p, hero) &&
        Array.isArray(list) &&
        list.every((id, row) => isTalent(id) && TALENTS[id].row === row && mastery(p, hero) >= TALENT_GATES[row]!.rank),
    )
  );
}

/** Deployments of one commander, as far as their soldiers matter here. */
type Deployment = { regular?: number; roster?: SpecialistRoster | null };

function soundSoldiers(p: Commander, sent: readonly Deployment[], available: number): boolean {
  if (!isRoster(p.regiments) || size(p.regiments) > p.troops || available < 0) return false;
  // A deployment without a roster passes; one with a roster but no `regular` counts as zero
  // soldiers, so only an empty roster fits.
  if (!sent.every(({ roster, regular }) => !roster || (isRoster(roster) && size(roster) <= (regular ?? 0)))) {
    return false;
  }
  if (!isDistinct(p.drills.map((drill) => drill.id)) || !p.drills.every((drill) => soundDrill(p, drill))) return false;
  // Catches specialists who are in two places. With twelve `infantry2`, seven sent and five in a
  // drill, none are left and the save passes; with eleven it is refused. Those who stay idle must
  // also fit among the free soldiers.
  const idle = idleRoster(p, sent);
  return isRoster(idle) && size(idle) <= available;
}

/**
 * Refuses a save whose town, rosters or heroes break the rules: a corrupt record must never duplicate a squad or lose a
 * promotion. `sent` holds the commander's deployments, `available` its free soldiers.
 */
export function checkDevelopment(p: Commander, sent: readonly Deployment[], available: number): void {
  // Evaluation stops at the first failure, and the order matters: `drills` must be known to be a
  // list before `soundSoldiers` goes through it.
  const sound =
    isPaid(p.study) &&
    isPaid(p.outskirts?.job) &&
    soundCharters(p) &&
    soundRelics(p) &&
    soundProjects(p) &&
    Array.isArray(p.drills) &&
    timedTasks(p).every(({ start, end }) => isNumber(start) && isNumber(end, start)) &&
    Array.isArray(p.doctrines) &&
    p.doctrines.length === 3 &&
    p.doctrines.every((id) => id === 'balanced' || isBranch(id)) &&
    (!p.refining || isWhole(p.refining.yield, 1)) &&
    soundSoldiers(p, sent, available) &&
    soundHeroes(p);
  // The tests match this text, so a new wording must be made there as well.
  if (!sound) throw new Error('Invalid Varrow town or specialist roster');
}
