import { actingDeputy } from '../../alliance/command-post/rules.ts';
import { faction, type PerTheme, player, theme, type Theme, tileOf } from '../../ground/lookups.ts';
import type { Commander, Realm, Tile, TileKind, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { holder, holds, landOf, type SupplyNetwork } from '../network/rules.ts';
import { memberOf, sideOf } from '../../ground/sides.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { EPS } from '../season/tables.ts';
import {
  DURATIONS,
  type GoalKey,
  GOALS,
  LAST_STAGE,
  PASSAGES,
  type PathId,
  PAY,
  PRIZES,
  TEAM_LIMIT,
} from './tables.ts';

export { DURATIONS, PASSAGES } from './tables.ts';
export type { PathId } from './tables.ts';

/** A passage toward one side of the map. */
export interface Corridor {
  /** Its centre. */
  tile: number;
  /** All its tiles, the centre among them. */
  tiles: number[];
}

/** A side on its season path. */
export interface PathTeam {
  id: string;
  path: PathId;
  /** Stages finished, 0 to 4. */
  stage: number;
  /** Seconds that the present stage's goals have been held. */
  held: number;
}

/** A stage reward that a commander received; stages count from 0. */
export interface PaidPassage {
  id: string;
  path: PathId;
  stage: number;
}

export interface SeasonPaths {
  routes: Corridor[];
  teams: PathTeam[];
  paid: PaidPassage[];
  /** Play time of the latest hold. */
  at: number;
}

export interface PrivatePaths {
  side: string;
  /** The seat may choose its side's path. */
  leader: boolean;
  /** Its side's row. */
  order: PathTeam | null;
  /** Its own rewards. */
  paid: PaidPassage[];
}

export interface Goal {
  key: GoalKey;
  /** The tile kind that it asks for. */
  kind?: TileKind;
  need: number;
}

export interface PathPrize {
  food: number;
  metal: number;
  cores: number;
  points: number;
  tickets: number;
}

/** A world, or the snapshot that shows its passages. */
type PassageRealm = Pick<Realm, 'tiles' | 'season'> & {
  tarrowen?: { paths?: Pick<SeasonPaths, 'routes'> | null } | null;
};

const DIRECTIONS = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
] as const;

/** Distance of the passages from the centre, on the widest board and on smaller ones. */
const WIDEST = 37;
const RADIUS = { wide: 11, small: 8 } as const;
/** A centre on the season's own terrain may lie this much farther from its place. */
const TERRAIN_PULL = 0.7;

/** Shape of a season's passages: steps along their direction and across it, both without sign. */
const SHAPES: PerTheme<(along: number, across: number) => boolean> = [
  (along, across) => along + across <= 1,
  (along, across) => across === 0 && along <= 2,
  (along, across) => along <= 1 && across <= 1,
  (along, across) => along === 0 && across <= 3,
];

/** Most seconds that one pass adds to a hold. */
const LONGEST_PASS = 2;

export const isPath = (path: unknown): path is PathId => path === 'supply' || path === 'vanguard';

/** Lays the season's passages on the new map. */
export function fresh(w: World): void {
  w.tarrowen.paths = { routes: layRoutes(w), teams: [], paid: [], at: w.time };
}

function layRoutes(w: Pick<World, 'tiles' | 'w' | 'season'>): Corridor[] {
  const season = theme(w);
  const { kind, offset } = PASSAGES[season];
  const c = (w.w - 1) / 2;
  const radius = w.w === WIDEST ? RADIUS.wide : RADIUS.small;
  const routes: Corridor[] = [];
  for (const [dx, dy] of DIRECTIONS) {
    const x = c + radius * dx - offset * dy;
    const y = c + radius * dy + offset * dx;
    let centre: Tile | undefined;
    let shortest = Infinity;
    for (const tile of w.tiles) {
      if (tile.kind === 'base' || objectiveTile(tile)) continue;
      const distance = Math.abs(tile.x - x) + Math.abs(tile.y - y) - (tile.kind === kind ? TERRAIN_PULL : 0);
      if (distance >= shortest || routes.some(({ tiles }) => tiles.includes(tile.id))) continue;
      centre = tile;
      shortest = distance;
    }
    if (!centre) continue;
    const { id, x: cx, y: cy } = centre;
    const inside = (tile: Tile) => {
      const [sx, sy] = [Math.abs(tile.x - cx), Math.abs(tile.y - cy)];
      return tile.kind !== 'base' && (dx ? SHAPES[season](sx, sy) : SHAPES[season](sy, sx));
    };
    routes.push({ tile: id, tiles: w.tiles.filter(inside).map((tile) => tile.id) });
  }
  return routes;
}

/** The passage that a tile belongs to. */
export function passage(w: Pick<PassageRealm, 'tarrowen'>, tile: number): Corridor | undefined {
  return w.tarrowen?.paths?.routes.find(({ tiles }) => tiles.includes(tile));
}

/** Factor on the time of a march to that tile. */
export function roadFactor(w: Pick<PassageRealm, 'tarrowen' | 'season'>, tile: number): number {
  return passage(w, tile) ? 1 - PASSAGES[theme(w)].discount / 100 : 1;
}

export interface Dividend {
  /** Owner of the passage's centre. */
  owner: string;
  key: 'food' | 'metal' | 'points' | 'cores';
  amount: number;
}

/** What a passage pays at the territory income: nothing unless its centre is linked. */
export function dividend(w: PassageRealm, net: SupplyNetwork, route: Corridor): Dividend | undefined {
  const { owner } = tileOf(w, route.tile);
  const side = holder(net, w.tiles[route.tile]);
  if (!owner || side === undefined || !net.linked.has(route.tile)) return undefined;
  const held = route.tiles.filter((tile) => holds(w, net, side, tile));
  switch (theme(w)) {
    case 0:
      return { owner, key: 'food', amount: PAY.food * held.length };
    case 1:
      return {
        owner,
        key: 'metal',
        amount: PAY.metal + PAY.metal * held.filter((tile) => tileOf(w, tile).level >= 2).length,
      };
    case 2: {
      const centres = w.tarrowen!.paths!.routes.filter(({ tile }) => holds(w, net, side, tile)).length;
      return { owner, key: 'points', amount: PAY.points * centres };
    }
    default:
      return { owner, key: 'cores', amount: held.length >= PAY.cores.from ? PAY.cores.many : PAY.cores.few };
  }
}

export function payPassages(w: World, net: SupplyNetwork, s: EngineServices): void {
  for (const route of w.tarrowen.paths.routes) {
    const share = dividend(w, net, route);
    const p = share && player(w, share.owner);
    if (!p) continue;
    if (share.key === 'points') s.score(w, p, share.amount);
    else p[share.key] += share.amount;
  }
}

/** An independent chooses for itself, an alliance's leader or acting deputy for the alliance. */
function mayChoose(w: World, p: Commander): boolean {
  if (!p.alliance) return true;
  const alliance = faction(w, p.alliance);
  return alliance !== undefined && (alliance.leader === p.id || actingDeputy(w, alliance) === p.id);
}

/** A side chooses its path, once a season. */
export function order(
  w: World,
  p: Commander,
  { side, season, path }: { side?: unknown; season?: unknown; path?: unknown },
): boolean {
  const { teams } = w.tarrowen.paths;
  const own = sideOf(p);
  if (season !== w.season || side !== own || !isPath(path) || !mayChoose(w, p)) return false;
  if (teams.length >= TEAM_LIMIT || teams.some(({ id }) => id === own)) return false;
  teams.push({ id: own, path, stage: 0, held: 0 });
  return true;
}

/** Reward of a stage, counted from 0. */
export function pathPrize(path: PathId, stage: number): PathPrize {
  const { food, metal, cores, points, tickets } = PRIZES[path];
  const times = stage + 1;
  return {
    food: food * times,
    metal: metal * times,
    cores: cores * times,
    points: points * times,
    tickets: tickets * times,
  };
}

/** Goals of a stage, counted from 0, in a season with that theme. */
export function requirements(season: Theme, path: PathId, stage: number): Goal[] {
  const { kind, other } = PASSAGES[season];
  return (GOALS[path][stage] ?? []).map(([key, need]) => {
    if (key === 'theme') return { key, kind, need };
    return key === 'other' ? { key, kind: other, need } : { key, need };
  });
}

export function meets({ key, kind }: Goal, tile: Tile, routes: readonly Corridor[]): boolean {
  if (kind) return tile.kind === kind;
  if (key === 'land') return true;
  if (key === 'city') return objectiveTile(tile);
  if (key === 'fort') return tile.level >= 2;
  return routes.some((route) => route.tile === tile.id);
}

export interface GoalStatus extends Goal {
  /** Linked sectors of the side that meet it. */
  count: number;
}

/** The goals of a side's stage, each with what the side holds. */
export function status(w: PassageRealm, net: SupplyNetwork, side: string, path: PathId, stage: number): GoalStatus[] {
  const routes = w.tarrowen?.paths?.routes ?? [];
  const goals = requirements(theme(w), path, stage).map((goal) => ({ ...goal, count: 0 }));
  if (!goals.length) return goals;
  for (const id of landOf(w, net, side)) {
    const tile = tileOf(w, id);
    if (tile.kind === 'base') continue;
    for (const goal of goals) if (meets(goal, tile, routes)) goal.count++;
  }
  return goals;
}

export function privatePath(w: World, p: Commander): PrivatePaths {
  const { teams, paid } = w.tarrowen.paths;
  const side = sideOf(p);
  return {
    side,
    leader: mayChoose(w, p),
    order: teams.find(({ id }) => id === side) ?? null,
    paid: paid.filter(({ id }) => id === p.id),
  };
}

/** Holds and pays the sides' stages, on every territory pass. */
export function advancePaths(w: World, net: SupplyNetwork, s: EngineServices): void {
  const paths = w.tarrowen.paths;
  const passed = Math.min(LONGEST_PASS, Math.max(0, w.time - paths.at));
  paths.at = w.time;
  for (const alliance of w.botAlliances) {
    const leader = player(w, alliance.leader);
    if (!leader || paths.teams.some(({ id }) => id === alliance.id)) continue;
    const path = (alliance.id === 'ash') !== (theme(w) % 2 === 1) ? 'vanguard' : 'supply';
    order(w, leader, { side: alliance.id, season: w.season, path });
  }
  if (!passed) return;
  for (const team of paths.teams) {
    if (team.stage >= LAST_STAGE || !net.teams.has(team.id)) continue;
    if (status(w, net, team.id, team.path, team.stage).some(({ count, need }) => count < need)) continue;
    team.held += passed;
    if (team.held + EPS >= DURATIONS[team.stage]!) finishStage(w, net, team, s);
  }
}

/** Pays a finished stage to every member who holds linked land, each commander once a stage. */
function finishStage(w: World, net: SupplyNetwork, team: PathTeam, s: EngineServices): void {
  const { paid } = w.tarrowen.paths;
  const { path, stage } = team;
  team.stage++;
  team.held = 0;
  const prize = pathPrize(path, stage);
  const land = landOf(w, net, team.id);
  for (const p of memberOf(w, team.id)) {
    const settled = land.some((id) => tileOf(w, id).owner === p.id && tileOf(w, id).kind !== 'base');
    if (!settled || paid.some((row) => row.id === p.id && row.stage === stage)) continue;
    paid.push({ id: p.id, path, stage });
    p.food += prize.food;
    p.metal += prize.metal;
    p.cores += prize.cores;
    p.tickets += prize.tickets;
    s.score(w, p, prize.points);
    if (p.bot) continue;
    s.report(
      w,
      p,
      `Passages de saison · étape ${stage + 1} · prime reçue, détails dans Saison`,
      `Season passages · stage ${stage + 1} · reward received, see Season for details`,
    );
  }
}

const NEAR_PASSAGE = 22;
const GOAL_SECTOR = 24;

/** How much a side's path wants each tile. */
export function pathAdvice(w: World, net: SupplyNetwork, side: string): (tile: Tile) => number {
  const { routes, teams } = w.tarrowen.paths;
  const team = teams.find(({ id }) => id === side);
  const short = team ? status(w, net, side, team.path, team.stage).filter(({ count, need }) => count < need) : [];
  if (!short.length) return () => 0;
  const centres = short.some(({ key }) => key === 'pass')
    ? routes.filter(({ tile }) => !holds(w, net, side, tile)).map(({ tile }) => tileOf(w, tile))
    : [];
  return (tile) => {
    let near = 0;
    for (const { x, y } of centres) {
      near = Math.max(near, NEAR_PASSAGE - 2 * (Math.abs(tile.x - x) + Math.abs(tile.y - y)));
    }
    return near + (short.some((goal) => meets(goal, tile, routes)) ? GOAL_SECTOR : 0);
  };
}
