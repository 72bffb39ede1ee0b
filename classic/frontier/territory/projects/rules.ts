import { faction, player, theme, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { landOf, type SupplyNetwork } from '../network/rules.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { priorityOf, projectCost, reportAlliance, seasonalSites } from '../season/rules.ts';
import { projectLevel } from '../../ground/sides.ts';
import { IRON_TIDE, PROJECT_GOALS, PROJECT_LOTS, type ProjectId, PROJECTS } from '../season/tables.ts';

/** An investment of a whole alliance; it lasts as long as the alliance. */
interface AllianceProject {
  /** 0 to 5. */
  level: number;
  /** Units paid towards the next level. */
  paid: number;
}

export type AllianceProjects = Partial<Record<ProjectId, AllianceProject>>;

export interface ProjectDonor {
  id: string;
  /** Units paid, all projects together. */
  count: number;
  /** Project and play time of the latest payment. */
  project: ProjectId;
  at: number;
}

const isProject = (id: unknown): id is ProjectId => typeof id === 'string' && Object.hasOwn(PROJECTS, id);

/** The `project` command: a payment meant for another level than the present one is refused. */
export function payProject(
  w: World,
  p: Commander,
  { id, count, level }: { id?: unknown; count?: unknown; level?: unknown },
  s: EngineServices,
): boolean {
  return isProject(id) && level === projectLevel(w, p, id) && donate(w, p, id, count as number, s);
}

/** Pays units of a project of the commander's alliance; the last unit opens the next level for all members. */
function donate(w: World, p: Commander, id: ProjectId, count: number, s: EngineServices): boolean {
  const alliance = faction(w, p.alliance);
  if (!alliance || !isProject(id) || !PROJECT_LOTS.includes(count)) return false;
  const project = alliance.projects?.[id] ?? { level: 0, paid: 0 };
  const goal = PROJECT_GOALS[project.level];
  if (goal === undefined || project.paid + count > goal) return false;
  if (!s.pay(w, p, projectCost(id, project.level, count))) return false;

  alliance.projects ??= {};
  alliance.projects[id] = project;
  alliance.projectDonors ??= [];
  let donor = alliance.projectDonors.find((row) => row.id === p.id);
  if (!donor) {
    donor = { id: p.id, count: 0, project: id, at: w.time };
    alliance.projectDonors.push(donor);
  }
  donor.count += count;
  donor.project = id;
  donor.at = w.time;

  project.paid += count;
  if (project.paid < goal) return true;
  project.level++;
  project.paid = 0;
  const { fr, en } = PROJECTS[id];
  reportAlliance(
    w,
    alliance.id,
    `${fr} · niveau ${project.level} pour toute l’alliance.`,
    `${en} · level ${project.level} for the whole alliance.`,
    s,
  );
  return true;
}

/** Least stocks of a computer investor, and those from which it pays five units. */
const INVESTOR = { food: 170, metal: 200, generous: 500 } as const;
/** A human's payment draws the computer members along for this long. */
const FOLLOW = 300;
/** Fortified sectors that the last stage of the supply path asks for, and the stage where it does. */
const FORTS = { count: 2, stage: 3 } as const;

/** What a computer member funds first when levels are equal. */
const preference = (alliance: Alliance): ProjectId[] =>
  alliance.id === 'ash' ? ['roads', 'trade', 'bastions'] : ['bastions', 'trade', 'roads'];

/** The computer commanders invest after each territory income. */
export function invest(w: World, s: EngineServices, net: SupplyNetwork): void {
  for (const p of w.bots) {
    const alliance = faction(w, p.alliance);
    if (!alliance || p.food < INVESTOR.food || p.metal < INVESTOR.metal) continue;
    if (wantsForts(w, p, alliance, net)) fortify(w, p, net, s);
    fund(w, p, alliance, s);
  }
}

function wantsForts(w: World, p: Commander, alliance: Alliance, net: SupplyNetwork): boolean {
  if (theme(w) === IRON_TIDE && seasonalSites(w, p, net) < priorityOf(w).cap) return true;
  const team = w.tarrowen.paths.teams.find(({ id }) => id === alliance.id);
  if (team?.path !== 'supply' || team.stage !== FORTS.stage) return false;
  const forts = landOf(w, net, alliance.id).filter((id) => tileOf(w, id).kind !== 'base' && tileOf(w, id).level >= 2);
  return forts.length < FORTS.count;
}

function fortify(w: World, p: Commander, net: SupplyNetwork, s: EngineServices): void {
  const land = w.tiles.filter(
    ({ id, kind, level, owner }) => owner === p.id && kind !== 'base' && level === 1 && net.linked.has(id),
  );
  const sites = land.filter((tile) => objectiveTile(tile));
  const others = land.filter((tile) => !objectiveTile(tile));
  for (const { id } of [...sites, ...others]) if (s.orders(w, p, { type: 'fortify', tile: id })) return;
}

function fund(w: World, p: Commander, alliance: Alliance, s: EngineServices): void {
  const level = (id: ProjectId) => alliance.projects?.[id]?.level ?? 0;
  const open = preference(alliance)
    .filter((id) => level(id) < PROJECT_GOALS.length)
    .sort((a, b) => level(a) - level(b));
  if (!open.length) return;
  const id = matched(w, alliance, open) ?? open[0]!;
  const left = PROJECT_GOALS[level(id)]! - (alliance.projects?.[id]?.paid ?? 0);
  const generous = left >= 5 && p.food > INVESTOR.generous && p.metal > INVESTOR.generous;
  const count = generous ? 5 : 1;
  if (p.cores >= projectCost(id, level(id), count).cores) donate(w, p, id, count, s);
}

/** The project that a human member paid for last, if that was a short while ago and it is not finished. */
function matched(w: World, alliance: Alliance, open: readonly ProjectId[]): ProjectId | undefined {
  let latest: ProjectDonor | undefined;
  for (const donor of alliance.projectDonors ?? []) {
    const member = player(w, donor.id);
    const counts =
      member?.alliance === alliance.id && !member.bot && donor.at >= w.time - FOLLOW && open.includes(donor.project);
    if (counts && donor.at > (latest?.at ?? -1)) latest = donor;
  }
  return latest?.project;
}
