import { MIN_TROOPS } from '../progression/sorties/tables.ts';
import { BUILDING_GAINS as GAINS, GEAR_GAINS, HERO_GAINS, LAND_GAINS, SPECIALTY_GAINS } from '../ground/gains.ts';
import { STUDY_GAINS } from '../progression/research/tables.ts';
import type { LaneBattle } from '../battles/lane/rules.ts';
import type { March } from '../battles/march/rules.ts';
import { type FormationPlan, readPlan } from '../progression/formations/rules.ts';
import { idleRoster, selectRoster, type SpecialistRoster, trainees } from '../progression/specialists/rules.ts';
import type { Commander, World } from '../ground/records.ts';
import * as heirlooms from '../progression/heirlooms/rules.ts';
import { heroPower, resilience } from '../progression/hero-mastery/rules.ts';
import * as plaza from '../progression/plaza/rules.ts';
import * as outskirts from '../progression/outskirts/rules.ts';
import { activeBonds } from '../progression/paragons/rules.ts';
import * as research from '../progression/research/rules.ts';
import { ally, everyone, owns, teamOf } from '../ground/lookups.ts';
import { type BranchId, HEROES, heroOf } from '../ground/vocabulary.ts';

/** A commander as the numbers see it. The seat's own record, which keeps no siege losses, serves as well. */
export type Leader = Omit<Commander, 'siegeLosses'>;

/** A hero equipment slot, which is also the field that holds its levels. */
export type GearSlot = 'gear' | 'armor' | 'scanner';

/** Everything of a commander that is out: it locks its army, and its troops are not free. */
type Deployment = March | LaneBattle;

/** What the order of a line-up is worth, in percent. Shared and frozen. */
export interface FormationEffects {
  readonly branches: readonly { readonly branch: BranchId; readonly percent: number }[];
  /** Rows of `BONDS` in force. */
  readonly bonds: readonly { readonly index: number; readonly percent: number }[];
  /** Guards in the front row, assault heroes and scouts behind it. */
  readonly front: number;
  readonly attack: number;
  readonly gather: number;
}

const FRONT_ROW = 2;

/** Percent that a hero in the right row adds: guards in front, the others behind them. */
export const PLACE_PERCENT = { guard: 6, assault: 6, scout: 10 } as const;

/** Percent for 0 to 5 heroes of one branch. */
export const BRANCH_PERCENT = [0, 0, 10, 25, 35, 45];

/** How many heroes a preset may hold. */
export function formationSize(p: { buildings: Record<'hq' | 'command', number> }): number {
  const { hq, command } = p.buildings;
  if (hq >= 8 && command >= 5) return 5;
  return hq >= 4 && command >= 1 ? 4 : 3;
}

const MAX_CACHED = 512;
const cache = new Map<string, FormationEffects>();

export function formationEffects(ids: readonly string[]): FormationEffects {
  const heroes = ids.filter((id, i) => Object.hasOwn(HEROES, id) && ids.indexOf(id) === i);
  const key = heroes.join();
  const known = cache.get(key);
  if (known) return known;

  const count: Record<BranchId, number> = { assault: 0, guard: 0, scout: 0 };
  let front = 0;
  let attack = 0;
  let gather = 0;
  heroes.forEach((id, i) => {
    const { branch } = heroOf(id);
    count[branch] += 1;
    if (branch === 'guard' && i < FRONT_ROW) front += PLACE_PERCENT.guard;
    if (branch === 'assault' && i >= FRONT_ROW) attack += PLACE_PERCENT.assault;
    if (branch === 'scout' && i >= FRONT_ROW) gather += PLACE_PERCENT.scout;
  });
  const branches = (Object.keys(count) as BranchId[])
    .filter((branch) => count[branch] >= 2)
    .map((branch) => Object.freeze({ branch, percent: BRANCH_PERCENT[Math.min(5, count[branch])]! }));

  const effects = Object.freeze({
    branches: Object.freeze(branches),
    bonds: Object.freeze(activeBonds(heroes)),
    front,
    attack,
    gather,
  });
  if (cache.size >= MAX_CACHED) cache.clear();
  cache.set(key, effects);
  return effects;
}

/** What the active squad's line-up is worth to one branch. */
export function teamwork(p: Pick<Commander, 'squad'>, branch: BranchId): number {
  const effects = formationEffects(p.squad);
  const percent = effects.branches.find((entry) => entry.branch === branch)?.percent ?? 0;
  if (branch === 'guard') return (1 + percent / 100) * (1 + effects.front / 100);
  if (branch === 'scout') return (1 + percent / 100) * (1 + effects.gather / 100);
  let bonds = 0;
  for (const bond of effects.bonds) bonds += bond.percent;
  return (1 + percent / 100) * (1 + effects.attack / 100) * (1 + bonds / 100);
}

/** Effective level of a hero; 0 outside the active squad. */
export function lvl(p: Pick<Commander, 'squad' | 'heroes' | 'stars' | 'skills'>, id: string): number {
  return p.squad.includes(id) ? p.heroes[id]! * (1 + 0.12 * (p.stars[id]! - 1) + 0.08 * p.skills[id]!) : 0;
}

/** Levels of an equipment slot over the active squad. */
export function equipped(p: Pick<Commander, 'squad' | GearSlot>, slot: GearSlot): number {
  let sum = 0;
  for (const id of p.squad) sum += p[slot][id]!;
  return sum;
}

/** Divides the losses of the active squad. */
export function protection(p: Leader): number {
  return (
    heirlooms.field(p, 'ward') *
    resilience(p) *
    (1 + 0.06 * equipped(p, 'armor') + 0.12 * lvl(p, 'odin') + 0.115 * lvl(p, 'neve') + 0.1 * lvl(p, 'rook')) *
    teamwork(p, 'guard')
  );
}

/** Assault multiplier of the active squad. */
export function bonus(p: Leader): number {
  return (
    heirlooms.field(p, 'force') *
    heroPower(p) *
    teamwork(p, 'assault') *
    (1 +
      (HERO_GAINS.nova / 100) * lvl(p, 'nova') +
      (HERO_GAINS.rex / 100) * lvl(p, 'rex') +
      (HERO_GAINS.mei / 100) * lvl(p, 'mei') +
      0.055 * lvl(p, 'titan') +
      0.06 * lvl(p, 'helios') +
      0.05 * lvl(p, 'nimbus') +
      0.055 * (p.buildings.lab - 1)) *
    (1 + 0.025 * lvl(p, 'volt')) *
    (1 + research.gain(p, 'tactics') + (GEAR_GAINS.gear / 100) * equipped(p, 'gear')) *
    (p.specialty === 'marshal' ? 1 + SPECIALTY_GAINS.marshal.power / 100 : 1)
  );
}

export const fieldFactor = (p: Leader): number =>
  bonus(p) * (1 + 0.03 * lvl(p, 'bram') + 0.02 * lvl(p, 'iris') + 0.025 * lvl(p, 'atlas'));

/** Allied reinforcements that an attack march takes along. */
export function support(w: World, p: Commander): number {
  if (!p.alliance) return 0;
  const allies = everyone(w).filter((q) => q.id !== p.id && ally(p, q)).length;
  return (2 + p.buildings.embassy) * allies;
}

export const power = (w: World, p: Commander): number => Math.round((p.troops + support(w, p)) * fieldFactor(p));

/** Garrison capacity. Troops lent to the main front keep their places. */
export function cap(p: Leader): number {
  return Math.max(
    0,
    24 +
      plaza.bonus(p, 'capacity') +
      outskirts.bonus(p, 'capacity') +
      GAINS.barracks * p.buildings.barracks +
      GAINS.hq * p.buildings.hq +
      LAND_GAINS.garrison * (p.land - 1) +
      STUDY_GAINS.command * research.rank(p, 'command') +
      GAINS.depot * p.buildings.depot +
      STUDY_GAINS.quarters * research.rank(p, 'quarters') -
      (p.worldAway ?? 0),
  );
}

/**
 * The same commander with other heroes as the active squad, read through instead of copied: a copy costs more than what
 * it is asked for. Not to be spread or saved.
 */
export function withSquad<T extends Pick<Commander, 'squad'>>(p: T, squad: string[]): T {
  const team = Object.create(p) as T;
  team.squad = squad;
  return team;
}

/** The same commander with that army's preset as its active squad. */
export const squadFor = <T extends Pick<Commander, 'squad' | 'formations'>>(p: T, army: number): T =>
  withSquad(p, teamOf(p, army));

type Field = Pick<World, 'marches' | 'battles'>;

/** Marches first, then lane battles, each in list order. */
export function deployments(w: Field, id: string): Deployment[] {
  const out: Deployment[] = w.marches.filter((march) => march.id === id);
  for (const battle of w.battles) if (battle.id === id) out.push(battle);
  return out;
}

export const away = (w: Field, id: string): boolean =>
  w.marches.some((march) => march.id === id) || w.battles.some((battle) => battle.id === id);

/** Troops at home and not busy in a school. Recruits in training are not in `troops` yet. */
export function free(w: Field, p: Pick<Commander, 'id' | 'troops' | 'drills'>): number {
  let troops = p.troops - trainees(p);
  for (const march of w.marches) if (march.id === p.id) troops -= march.regular;
  for (const battle of w.battles) if (battle.id === p.id) troops -= battle.regular;
  return troops;
}

/** Troops that may be lent to the main front's world. */
export const districtFree = (w: Field, p: Pick<Commander, 'id' | 'troops' | 'drills'>): number =>
  Math.max(0, free(w, p));

/** Specialists neither deployed nor in a school. */
export const idle = (w: Field, p: Pick<Commander, 'id' | 'regiments' | 'drills'>): SpecialistRoster =>
  idleRoster(p, deployments(w, p.id));

/** The specialists that would leave among `count` soldiers of an army. */
export const rosterFor = (w: Field, p: Commander, army: number, count: number): SpecialistRoster =>
  selectRoster(p, idle(w, p), army, count);

/** Presets that serve in the main front's world. */
export const worldTeams = (p: Pick<Commander, 'worldTeams'>): { army: number; ids: string[] }[] => p.worldTeams ?? [];

export const validArmy = (army: unknown): army is 0 | 1 | 2 => army === 0 || army === 1 || army === 2;

export const keyOf = (id: string, army: number): string => `${id}#${army}`;

export function lockedArmy(w: Field, p: Pick<Commander, 'id' | 'worldTeams'>, army: number): boolean {
  const taken = (entry: Deployment) => entry.id === p.id && entry.army === army;
  return worldTeams(p).some((team) => team.army === army) || w.marches.some(taken) || w.battles.some(taken);
}

/** Heroes who are away, army by army. */
export function inField(w: Field, p: Pick<Commander, 'id' | 'formations' | 'worldTeams'>): string[] {
  const out: string[] = [];
  for (const { army } of deployments(w, p.id)) out.push(...(p.formations[army] ?? []));
  for (const team of worldTeams(p)) out.push(...team.ids);
  return out;
}

export function canSend(w: Field, p: Pick<Commander, 'id' | 'formations' | 'worldTeams'>, army: unknown): boolean {
  if (!validArmy(army)) return false;
  const squad = teamOf(p, army);
  if (!squad.length || lockedArmy(w, p, army)) return false;
  const gone = inField(w, p);
  return !squad.some((id) => gone.includes(id));
}

/** The phone's own check before it offers to send an army. */
export const canDeploy = (
  me: { armies: readonly { blocked: boolean }[]; available: number },
  army: number,
  count: number,
): boolean =>
  validArmy(army) &&
  me.armies[army]?.blocked === false &&
  Number.isInteger(count) &&
  count >= MIN_TROOPS &&
  count <= me.available;

/** Marches that pass or work on a sector without contesting it. */
const PEACEFUL = new Set(['return', 'hunt', 'signal', 'survey', 'breach', 'bastion', 'convoy', 'freight', 'intercept']);

/** The battle is for the sector itself. */
export const contests = (battle: LaneBattle): boolean => !battle.titan && !battle.expedition;

/** A busy sector cannot be the target of another operation. */
export const busy = (w: Field, tile: number): boolean =>
  w.battles.some((battle) => battle.tile === tile && contests(battle)) ||
  w.marches.some((march) => march.tile === tile && !PEACEFUL.has(march.kind));

/** All busy sectors at once, for loops over the board. */
export function busyTiles(w: Field): Set<number> {
  const tiles = new Set<number>();
  for (const battle of w.battles) if (contests(battle)) tiles.add(battle.tile);
  for (const march of w.marches) if (!PEACEFUL.has(march.kind)) tiles.add(march.tile);
  return tiles;
}

/** A preset's plan read back: only heroes that the commander owns, and no more than a preset holds. */
export const checkedPlan = (p: Pick<Commander, 'heroes' | 'buildings'>, raw: unknown): FormationPlan | null =>
  readPlan(raw, (id) => Object.hasOwn(HEROES, id) && owns(p, id), formationSize(p));
