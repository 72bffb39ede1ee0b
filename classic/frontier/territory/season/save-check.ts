/*
 * Decides whether the territory part of a loaded world can be played on, and throws if not.
 * `check` fills gaps and tests in one pass, so its order matters: the basic state comes first,
 * then the archives and the neighbouring systems, and last the records of convoys, wars and sides.
 * The world is changed in place, and a refused one may already be partly filled.
 */
import * as embassies from '../../alliance/embassy/save-check.ts';
import * as jointFront from '../../alliance/joint-front/rules.ts';
import { factions } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { soundConvoys } from '../convoy/save-check.ts';
import { setExpansion } from '../expansion/rules.ts';
import * as passagesSave from '../passages/save-check.ts';
import { distinctTexts, soundWars } from '../war/save-check.ts';
import { checkArchives } from './archive-check.ts';
import { objectiveTile } from '../../ground/geography.ts';
import type { TarrowenState } from './rules.ts';
import { HISTORY_LIMIT, PROJECT_GOALS, type ProjectId, PROJECTS } from './tables.ts';

/**
 * The return type `never` tells the compiler that nothing after a call runs. The same function is
 * handed to other checks as their `fail`.
 */
function fail(): never {
  throw new Error('Invalid Varrow tarrowen');
}

/** The territory season's load check. Fills what older saves lack. */
export function check(w: World): void {
  w.expansion ??= 'standard';
  // `soundState` has to pass before `checkArchives`, which reads fields of `w.tarrowen` without
  // testing that it exists.
  if (!setExpansion(w, w.expansion) || !soundState(w)) fail();
  checkArchives(w, fail);
  jointFront.check(w);
  passagesSave.check(w, fail);
  embassies.check(w, fail);
  if (!soundConvoys(w) || !soundHistory(w) || !soundSides(w) || !soundWars(w)) fail();
}

function soundState(w: World): boolean {
  const state: TarrowenState | undefined = w.tarrowen;
  if (!state || ![state.next, state.nextIncome, state.nextWar].every(Number.isFinite)) return false;
  // Filled before the destructuring below, so that an absent hold is read as null, meaning that
  // nobody holds the crown.
  state.hold ??= null;
  const { wars, crowned, history, hold } = state;
  return (
    Array.isArray(wars) &&
    distinctTexts(crowned) &&
    Array.isArray(history) &&
    history.length <= HISTORY_LIMIT &&
    (!hold || (typeof hold.id === 'string' && Number.isFinite(hold.start) && hold.start <= w.time))
  );
}

const soundHistory = (w: World): boolean =>
  w.tarrowen.history.every(
    (entry) =>
      Number.isInteger(entry?.season) &&
      Array.isArray(entry.sides) &&
      entry.sides.length === 2 &&
      entry.sides.every((side) => typeof side?.name === 'string' && Number.isInteger(side.total)),
  );

/** Objectives, projects and donors of alliances and humans. */
function soundSides(w: World): boolean {
  // The integer test comes first, so that only a whole number is used as an index into the tiles.
  const soundObjective = ({ objective }: Alliance | Commander) =>
    objective === undefined || objective === null || (Number.isInteger(objective) && objectiveTile(w.tiles[objective]));
  return (
    factions(w).every((alliance) => soundObjective(alliance) && soundProjects(alliance)) &&
    w.players.every(soundObjective)
  );
}

function soundProjects({ projects, projectDonors }: Alliance): boolean {
  const donors = projectDonors ?? [];
  // `typeof` also answers 'object' for an array, hence the second test. Absent projects count as
  // an empty record.
  const isRecord = typeof (projects ?? {}) === 'object' && !Array.isArray(projects);
  return (
    Array.isArray(donors) &&
    donors.every((row) => typeof row?.id === 'string' && Number.isInteger(row.count) && row.count >= 1) &&
    isRecord &&
    Object.entries(projects ?? {}).every(([id, project]) => soundProject(id as ProjectId, project))
  );
}

function soundProject(id: ProjectId, project: { level: number; paid: number } | null): boolean {
  // `Object.hasOwn` keeps out inherited names: 'constructor' is no project, although
  // `PROJECTS['constructor']` would find something.
  if (!project || !Object.hasOwn(PROJECTS, id)) return false;
  const { level, paid } = project;
  if (!Number.isInteger(level) || level < 0 || level > PROJECT_GOALS.length) return false;
  // `paid` counts towards the next level and stays below its goal. At the highest level there is
  // no goal left, so the fallback of 1 admits only 0.
  return Number.isInteger(paid) && paid >= 0 && paid < (PROJECT_GOALS[level] ?? 1);
}
