/**
 * A campaign that another version has stored grew up under other tables: a stage more or another price must not cost people
 * their city. Levels and lists are fitted to today's tables. What still differs, such as a stage that was built when it
 * asked for less, stays as people have it, and the campaign is excused from that check until it passes again.
 */
import { isRecord } from '../../../shared/input-checks.ts';
import { STAGES as ROADS } from '../battles/expedition/tables.ts';
import { frame } from '../events/league/engine.ts';
import type { ArenaMatch } from '../events/league/records.ts';
import { STAGES as LEAGUE } from '../events/league/tables.ts';
import * as isles from '../events/isles/save-check.ts';
import { POINTS } from '../events/isles/tables.ts';
import { FLOORS } from '../events/spire/tables.ts';
import { everyone } from '../ground/lookups.ts';
import type { Commander, World } from '../ground/records.ts';
import { fitJournal } from '../missions/journal/save-check.ts';
import { formationSize } from '../numbers/armies.ts';
import { canPlace } from '../numbers/town-plots.ts';
import { fitAstrolabe } from '../progression/astrolabe/save-check.ts';
import { MOST_LEVEL as DRONE } from '../progression/drone/tables.ts';
import { MAX_EXPERIENCE } from '../progression/hero-mastery/tables.ts';
import { MAX_LEVEL as DISTRICT } from '../progression/outskirts/tables.ts';
import { TIERS } from '../progression/prestige/tables.ts';
import { MAX_RELIC_LEVEL } from '../progression/relic-forge/tables.ts';
import { node } from '../progression/research/rules.ts';
import { fitPlans, nearest } from '../progression/urban/rules.ts';
import { services } from './services.ts';
import { view, wall } from './snapshots.ts';
import { tick } from './world-step.ts';

/**
 * Runs the parts of the save check. When an older campaign fails one, its records are brought into today's tables, and then
 * it is excused from what it still fails; any other one only from what it was excused from when it was older.
 */
export function inspector(w: World, older: boolean): (part: () => void) => void {
  const before = w.excused ?? [];
  delete w.excused;
  let isFitted = false;
  return function inspect(part) {
    try {
      part();
    } catch (error) {
      if (older && !isFitted) {
        isFitted = true;
        fitTables(w);
        return inspect(part);
      }
      const { message } = error as Error;
      if (!older && !before.includes(message)) throw error;
      w.excused = [...new Set([...(w.excused ?? []), message])];
    }
  };
}

/** As far as that takes nothing from anybody. */
function fitTables(w: World): void {
  for (const p of everyone(w)) fitCommander(p);
  for (const p of w.players) fitSeat(w, p);
  fitMatches(w);
}

/** Whoever stands above the top stands at the top, by name or in a list. */
function cut(levels: object = {}, top: (id: string) => number | undefined): void {
  const stored = levels as Record<string, number>;
  for (const [id, level] of Object.entries(stored)) stored[id] = Math.min(level, top(id) ?? level);
}

function fitCommander(p: Commander): void {
  const size = formationSize(p);
  p.formations = p.formations.map((team) => team.slice(0, size));
  cut(p.research, (id) => node(id)?.max);
  cut(p.experience, () => MAX_EXPERIENCE);
  cut(p.relics, () => MAX_RELIC_LEVEL);
  if (p.drone) p.drone.level = Math.min(p.drone.level, DRONE);
  for (const [id, spot] of Object.entries(p.layout))
    if (!canPlace(p, id, spot.x, spot.y)) p.layout[id] = nearest(p.layout, id, spot) ?? spot;
}

function fitSeat(w: World, p: Commander): void {
  fitAstrolabe(w, p);
  fitJournal(p);
  fitPlans(p);
  cut(p.spire?.cleared, () => FLOORS);
  cut(p.outskirts?.levels, () => DISTRICT);
  cut(p.prestige?.levels, () => TIERS.length);
  if (p.front) p.front.stars = p.front.stars.slice(0, ROADS);
  if (p.elite) p.elite.medals = p.elite.medals.slice(0, ROADS);
  if (p.league) p.league.cleared = Math.min(p.league.cleared, LEAGUE);
}

/** Recordings are played again from the orders given: one that ends otherwise today tells a lie. */
function endsAsTold(g: ArenaMatch): boolean {
  try {
    const { tick: end, winner } = frame(g, g.end!);
    return end === g.end && winner === g.winner;
  } catch {
    return false;
  }
}

function fitMatches(w: World): void {
  for (const shelf of [w.league, w.freight, ...w.players.map(({ spire }) => spire)])
    if (shelf) shelf.archive = shelf.archive.filter(endsAsTold);
  for (const report of w.isles?.history ?? []) report.held = POINTS.map((_, island) => report.held[island] ?? [0, 0]);
  try {
    if (w.isles) isles.check(w, services);
  } catch {
    // A match of three minutes, on islands that are no longer there.
    w.isles.live = null;
  }
}

/** Whether the game can go on with a campaign that was excused: it is tried for a second, and everybody looks at it. */
export function goesOn(w: World): boolean {
  try {
    const copy = JSON.parse(JSON.stringify(w)) as World;
    tick(copy, 1);
    const shared = wall(copy);
    return copy.players.every((p) => isRecord(view(copy, p.id, shared).me));
  } catch {
    return false;
  }
}
