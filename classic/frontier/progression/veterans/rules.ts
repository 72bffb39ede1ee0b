import { nearestFoe, reinforce, shelter } from '../../ground/lane-combat.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import { isNumber, isRow, isWhole } from '../../../../shared/input-checks.ts';
import type { SpecialistRoster } from '../specialists/rules.ts';
import type { Branch } from '../specialists/tables.ts';
import { BRANCHES, GATES, MAX, PAUSE, ROLES, type RoleStat } from './tables.ts';

/** Three integers, one per branch: infantry, armor, air. */
export type PerBranch = [number, number, number];

export interface VeteranRecord {
  /** Experience per branch, 0 to 1443. */
  xp: PerBranch;
  /** The chosen role (0 to 2) of each branch, for each army. */
  choices: [PerBranch, PerBranch, PerBranch];
  /** Roster weights (0 to 4) of the branches, for each army; all 0 asks for no quotas. */
  mix: [PerBranch, PerBranch, PerBranch];
}

/** A branch that acts by itself in a lane battle. */
export interface SpecialistUnit {
  /** Index of its role, 0 to 8. */
  role: number;
  /** The branch's part of the battle's regular troops, above 0 and at most 1. */
  share: number;
  /** Battle time of its next action. */
  ready: number;
}

/** The last action of a specialist unit; battle time and the target's place. */
export interface VeteranCast {
  role: number;
  at: number;
  x: number;
  y: number;
}

export interface BranchGain {
  id: Branch;
  xp: number;
}

export interface Specialization {
  /** Role index, 0 to 8. */
  index: number;
  rank: number;
  stat: RoleStat;
  percent: number;
}

/** Applies damage to an object of the road and returns the damage dealt. */
export type Hit = (w: World, battle: LaneBattle, target: LaneObject, damage: number) => number;

/** What the lookups read of a commander or of a seat's own record. */
export type Veteran = Partial<Pick<Commander, 'veterans'>>;

/** Experience that a rank asks for. */
export const threshold = (reached: number): number =>
  reached <= 0 ? 0 : Math.round(3 + 3 * reached + 1.5 * reached * reached);

const THRESHOLDS = Array.from({ length: MAX + 1 }, (_, reached) => threshold(reached));

export function rank(xp: number): number {
  let reached = 0;
  while (reached < MAX && xp >= THRESHOLDS[reached + 1]!) reached++;
  return reached;
}

export function fresh(p: Commander): VeteranRecord {
  const row = (): PerBranch => [0, 0, 0];
  return (p.veterans ??= { xp: row(), choices: [row(), row(), row()], mix: [row(), row(), row()] });
}

/** Troops of a roster by branch. */
export function counts(roster: SpecialistRoster): PerBranch {
  const sums: PerBranch = [0, 0, 0];
  for (const unit in roster) sums[BRANCHES.indexOf(unit.slice(0, -1) as Branch)]! += roster[unit]!;
  return sums;
}

/** Chooses a branch's role, or its weight in an army's rosters. The engine refuses both while the army is away. */
export function order(p: Commander, command: Order<'branchRole' | 'branchMix'>): boolean {
  const { type, army, branch, value } = command;
  const record = fresh(p);
  if (type === 'branchMix' && isWhole(value, 0, 4)) {
    record.mix[army]![branch] = value;
    return true;
  }
  if (type !== 'branchRole' || !isWhole(value, 0, 2) || rank(record.xp[branch]!) < GATES[value]!) return false;
  record.choices[army]![branch] = value;
  return true;
}

/** Adds experience to a branch and returns what was added. Computer rivals earn none. */
export function earn(p: Commander | undefined, branch: string, n: number): number {
  const i = BRANCHES.indexOf(branch as Branch);
  if (!p || p.bot || i < 0 || !isWhole(n, 1)) return 0;
  const { xp } = fresh(p);
  const gain = Math.min(n, THRESHOLDS[MAX]! - xp[i]!);
  xp[i]! += gain;
  return gain;
}

/** Experience of a lane battle: the smaller a branch's part of the column, the less it learns. */
export function fieldXP(p: Commander, roster: SpecialistRoster, regular: number, amount: number): BranchGain[] {
  const troops = counts(roster);
  const gains: BranchGain[] = [];
  for (const [i, id] of BRANCHES.entries()) {
    if (troops[i] === 0) continue;
    const share = troops[i]! / Math.max(1, regular);
    const xp = earn(p, id, Math.max(1, Math.round(amount * Math.sqrt(share))));
    if (xp > 0) gains.push({ id, xp });
  }
  return gains;
}

/** The role of a branch in an army; an army without choices, like the home garrison (−1), uses the first. */
export function specialization(p: Veteran, army: number, branch: string): Specialization | null {
  const i = BRANCHES.indexOf(branch as Branch);
  if (!p.veterans || i < 0) return null;
  const reached = rank(p.veterans.xp[i]!);
  if (reached === 0) return null;
  const index = 3 * i + (p.veterans.choices[army]?.[i] ?? 0);
  const { stat, rate } = ROLES[index]!;
  return { index, rank: reached, stat, percent: rate * (0.5 + reached / 60) };
}

/** Head counts that an army's weights ask for, by largest remainder; null without weights. */
export function quotas(p: Veteran, army: number, count: number): PerBranch | null {
  const weights = p.veterans?.mix[army];
  const sum = weights ? weights[0] + weights[1] + weights[2] : 0;
  if (!weights || sum === 0) return null;
  const heads = weights.map((weight) => Math.floor((weight * count) / sum)) as PerBranch;
  const left = count - heads[0] - heads[1] - heads[2];
  // Whole numbers, so that equal remainders compare as equal and go to the first branch.
  const remainders = weights.map((weight) => (weight * count) % sum);
  const byRemainder = [0, 1, 2].sort((a, b) => remainders[b]! - remainders[a]!);
  for (const i of byRemainder.slice(0, left)) heads[i]!++;
  return heads;
}

/** Prepares the branches that will act by themselves, the first after 4 s, each further one 1.5 s later. */
export function launch(p: Commander, battle: LaneBattle): void {
  const troops = counts(battle.roster);
  const units: SpecialistUnit[] = [];
  for (const [i, id] of BRANCHES.entries()) {
    const role = troops[i]! > 0 && specialization(p, battle.army, id);
    if (role) units.push({ role: role.index, share: troops[i]! / battle.regular, ready: 4 + 1.5 * units.length });
  }
  if (units.length > 0) battle.specialists = units;
}

/** Lets the due units act. Without an enemy on the road they stay ready. */
export function pulse(w: World, battle: LaneBattle, _p: Commander, power: number, hit: Hit): void {
  if (!battle.specialists) return;
  for (const unit of battle.specialists) {
    if (battle.t < unit.ready) continue;
    const target = nearestFoe(battle.objects);
    if (!target) return;
    act(w, battle, unit, target, power, hit);
    battle.veteranCast = { role: unit.role, at: battle.t, x: target.x, y: target.y };
    unit.ready = battle.t + PAUSE;
  }
}

function act(w: World, battle: LaneBattle, unit: SpecialistUnit, target: LaneObject, power: number, hit: Hit): void {
  const strength = Math.max(1, Math.round(battle.count * unit.share * 0.09));
  switch (ROLES[unit.role]!.action) {
    case 'strike':
      hit(w, battle, target, Math.max(1, Math.round(power * unit.share * 0.45)));
      break;
    case 'shield':
      shelter(battle, strength);
      break;
    case 'aid':
      reinforce(battle, strength);
      break;
    case 'haste':
      battle.hasteUntil = Math.max(battle.hasteUntil ?? 0, battle.t + 1 + 2 * unit.share);
      break;
  }
}

export function check(w: World): void {
  for (const p of w.players) if (!recordHolds(fresh(p))) throw new Error('Invalid veteran roster');
  for (const { specialists } of w.battles) {
    if (specialists !== undefined && !unitsHold(specialists)) throw new Error('Invalid veteran deployment');
  }
}

const recordHolds = ({ xp, choices, mix }: VeteranRecord): boolean =>
  isRow(xp, 3, 0, THRESHOLDS[MAX]!) &&
  Array.isArray(mix) &&
  mix.length === 3 &&
  mix.every((row) => isRow(row, 3, 0, 4)) &&
  Array.isArray(choices) &&
  choices.length === 3 &&
  choices.every(
    (row) => isRow(row, 3, 0, 2) && row.every((choice, i) => choice === 0 || rank(xp[i]!) >= GATES[choice]!),
  );

const unitsHold = (units: SpecialistUnit[]): boolean =>
  Array.isArray(units) &&
  units.length <= 3 &&
  units.every(
    (unit) => isWhole(unit?.role, 0, ROLES.length - 1) && isNumber(unit.ready) && unit.share > 0 && unit.share <= 1,
  );
