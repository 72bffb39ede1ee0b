/*
 * Validates the passage state of a loaded world. When the record is absent, new routes are laid
 * first; then one boolean test covers routes, teams, paid rows and the hold time, and a false
 * result calls the given callback. Nothing but an absent record is filled in.
 */
import { isDistinct, isWhole } from '../../../../shared/input-checks.ts';
import { everyone } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { DURATIONS, LAST_STAGE, ROUTE_LIMIT, ROUTE_TILES, TEAM_LIMIT } from './tables.ts';
import { type Corridor, fresh, isPath, type PaidPassage, type PathTeam } from './rules.ts';

/** One row for each commander and stage; smaller worlds may carry rows of commanders who left. */
const paidLimit = (w: World): number => Math.max(64, LAST_STAGE * everyone(w).length);

/** The passages' part of the load check. Lays missing ones, calls `fail` for a broken rule. */
export function check(w: World, fail: () => void): void {
  if (!w.tarrowen.paths) fresh(w);
  if (!sound(w)) fail();
}

function sound(w: World): boolean {
  const { routes, teams, paid, at } = w.tarrowen.paths;
  const isTile = (id: unknown) => isWhole(id, 0, w.tiles.length - 1);

  const soundRoute = (route: Corridor | null) =>
    isTile(route?.tile) &&
    Array.isArray(route!.tiles) &&
    route!.tiles.length <= ROUTE_TILES &&
    route!.tiles.every(isTile) &&
    isDistinct(route!.tiles) &&
    route!.tiles.includes(route!.tile);
  // Finishing a stage sets held back to 0 and the last stage adds no more time, so a nonzero value
  // there is rejected. Earlier stages must stay below their duration, since reaching it ends the
  // stage.
  const soundTeam = (team: PathTeam | null) =>
    typeof team?.id === 'string' &&
    isPath(team.path) &&
    isWhole(team.stage, 0, LAST_STAGE) &&
    Number.isFinite(team.held) &&
    team.held >= 0 &&
    (team.stage === LAST_STAGE ? team.held === 0 : team.held < DURATIONS[team.stage]!);
  const soundRow = (row: PaidPassage | null) =>
    typeof row?.id === 'string' && isPath(row.path) && isWhole(row.stage, 0, LAST_STAGE - 1);

  // Array and row tests come before the calls that destructure rows, so a null entry gives false
  // instead of throwing. The paid key leaves out the path, as finishStage pays a commander once
  // per stage on either path.
  return (
    Number.isFinite(at) &&
    at >= 0 &&
    at <= w.time &&
    Array.isArray(routes) &&
    routes.length <= ROUTE_LIMIT &&
    routes.every(soundRoute) &&
    isDistinct(routes.map(({ tile }) => tile)) &&
    Array.isArray(teams) &&
    teams.length <= TEAM_LIMIT &&
    teams.every(soundTeam) &&
    isDistinct(teams.map(({ id }) => id)) &&
    Array.isArray(paid) &&
    paid.every(soundRow) &&
    isDistinct(paid.map(({ id, stage }) => `${stage} ${id}`)) &&
    paid.length <= paidLimit(w)
  );
}
