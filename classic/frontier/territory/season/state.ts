import { initDiplomacy } from '../../alliance/embassy/rules.ts';
import { checkDiplomacy } from '../../alliance/embassy/view.ts';
import { checkJoint } from '../../alliance/joint-front/rules.ts';
import { faction, factions } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { soundConvoys } from '../convoy/save-check.ts';
import { FIRST_CONVOY } from '../convoy/tables.ts';
import { setExpansion } from '../expansion/rules.ts';
import { checkPaths, initPaths } from '../passages/rules.ts';
import type { AllianceWar } from '../war/plans.ts';
import { freshSide } from '../war/rules.ts';
import { distinctTexts, soundWars } from '../war/save-check.ts';
import { validateArchives } from './archive-check.ts';
import { objectiveTile } from '../../ground/geography.ts';
import type { TarrowenState } from './rules.ts';
import { HISTORY_LIMIT, INCOME_EVERY, PROJECT_GOALS, PROJECTS, WAR_LENGTH } from './tables.ts';
import type { ProjectId } from './tables.ts';

/** Time to the season's first war of the computer alliances. */
const FIRST_WAR = 900;

/** Opens the territory season on a new map; war history and archives stay. */
export function initTarrowen(w: World): void {
  const { time } = w;
  const old: TarrowenState | undefined = w.tarrowen;
  const whole = w.left >= w.duration;
  w.expansion ??= 'standard';
  const fresh: Omit<TarrowenState, 'paths' | 'joint' | 'embassy'> = {
    next: time,
    nextIncome: time + INCOME_EVERY,
    nextWar: time + FIRST_WAR,
    nextConvoy: time + FIRST_CONVOY,
    convoy: null,
    deliveries: [],
    hold: null,
    crowned: [],
    wars: [],
    history: old?.history?.slice(0, HISTORY_LIMIT) ?? [],
    seasons: old?.seasons ?? [],
    tracked: time,
    partial: !whole,
    tracksPoints: whole,
    stats: [],
    wins: [],
    reigns: [],
    reigning: null,
  };
  // The three parts left out are opened by their own features.
  w.tarrowen = fresh as TarrowenState;
  initPaths(w);
  checkJoint(w);
  initDiplomacy(w);

  for (const p of w.players) {
    delete p.reviewSeason;
    delete p.reviewUntil;
  }
  for (const side of [...factions(w), ...w.players] as (Alliance | (Commander & { truceUntil?: number }))[]) {
    delete side.objective;
    delete side.truceUntil;
  }
  for (const alliance of factions(w)) adoptDuel(w, alliance);
}

/** Carries a duel of an older save over as a war that only runs out. */
function adoptDuel(w: World, alliance: Alliance): void {
  const { war } = alliance;
  const { wars } = w.tarrowen;
  if (!war || wars.some(({ sides }) => sides.some(({ id }) => id === alliance.id))) return;
  const enemy = faction(w, war.id);
  if (enemy?.war?.id !== alliance.id) {
    alliance.war = null;
    return;
  }
  // No longer than a war may last, or the campaign would not load again.
  const end = Math.min(Math.max(war.end, w.time), w.time + WAR_LENGTH);
  war.end = end;
  enemy.war.end = end;
  const sides: AllianceWar['sides'] = [freshSide(alliance.id), freshSide(enemy.id)];
  wars.push({ start: w.time, end, next: end, front: null, sides, legacy: true });
}

function fail(): never {
  throw new Error('Invalid Varrow tarrowen');
}

/** The territory season's load check. Fills what older saves lack. */
export function validateTarrowen(w: World): void {
  w.expansion ??= 'standard';
  if (!setExpansion(w, w.expansion) || !soundState(w)) fail();
  validateArchives(w, fail);
  checkJoint(w);
  checkPaths(w, fail);
  checkDiplomacy(w, fail);
  if (!soundConvoys(w) || !soundHistory(w) || !soundSides(w) || !soundWars(w)) fail();
}

function soundState(w: World): boolean {
  const state: TarrowenState | undefined = w.tarrowen;
  if (!state || ![state.next, state.nextIncome, state.nextWar].every(Number.isFinite)) return false;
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
  const soundObjective = ({ objective }: Alliance | Commander) =>
    objective === undefined || objective === null || (Number.isInteger(objective) && objectiveTile(w.tiles[objective]));
  return (
    factions(w).every((alliance) => soundObjective(alliance) && soundProjects(alliance)) &&
    w.players.every(soundObjective)
  );
}

function soundProjects({ projects, projectDonors }: Alliance): boolean {
  const donors = projectDonors ?? [];
  const isRecord = typeof (projects ?? {}) === 'object' && !Array.isArray(projects);
  return (
    Array.isArray(donors) &&
    donors.every((row) => typeof row?.id === 'string' && Number.isInteger(row.count) && row.count >= 1) &&
    isRecord &&
    Object.entries(projects ?? {}).every(([id, project]) => soundProject(id as ProjectId, project))
  );
}

function soundProject(id: ProjectId, project: { level: number; paid: number } | null): boolean {
  if (!project || !Object.hasOwn(PROJECTS, id)) return false;
  const { level, paid } = project;
  if (!Number.isInteger(level) || level < 0 || level > PROJECT_GOALS.length) return false;
  return Number.isInteger(paid) && paid >= 0 && paid < (PROJECT_GOALS[level] ?? 1);
}
