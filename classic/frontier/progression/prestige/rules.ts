import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { isFoe, shelter } from '../../ground/lane-combat.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import { MOST_TROOPS } from '../../battles/lane/tables.ts';
import type { SiegeCombat, SiegeFighter, SiegeSide } from '../../battles/siege/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { combatEvent } from '../../ground/siege-combat.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { isDue } from '../deadline.ts';
import type { SpecialistRoster } from '../specialists/rules.ts';
import type { Branch } from '../specialists/tables.ts';
import { counts, type Hit, type PerBranch, rank } from '../veterans/rules.ts';
import { BRANCHES } from '../veterans/tables.ts';
import { AUTOMATIC, ELITE_TROOPS, PAIRS, type PairId, ROAD_GAINS, SIEGE_GAINS, TIERS } from './tables.ts';

/** The ceremony under way; play seconds. */
export interface Ceremony {
  /** Branch index, 0 to 2. */
  branch: number;
  /** The prestige level it gives. */
  level: number;
  start: number;
  end: number;
  /** Present and true only when started with the host's fast timers. */
  fast?: true;
}

export type PairPlan = 'auto' | PairId;

export interface PrestigeRecord {
  /** Prestige level (0 to 3) of each branch. */
  levels: PerBranch;
  /** Service marks of each branch, at most what its remaining tiers still ask for. */
  marks: PerBranch;
  /** Combined manoeuvres of armies 0 to 2 and, last, of the headquarters garrison. */
  plans: [PairPlan, PairPlan, PairPlan, PairPlan];
  job: Ceremony | null;
}

/** What prestige brings to one contingent. */
export interface UnitPlan {
  /** Manoeuvres it can perform, in the order in which they are tried. */
  pairs: PairId[];
  /** The player chose the manoeuvre: it has its full effect. */
  manual: boolean;
  /** Branch indices that can earn service marks. */
  qualifying: number[];
  /** Prestige level of each branch present at grade VI, else 0. */
  levels: PerBranch;
}

/** The combined manoeuvre that fired in a lane battle; battle time and the target's place. */
export interface PairCast {
  id: PairId;
  at: number;
  amount: number;
  x: number;
  y: number;
}

/** Service marks that a branch (by index) gained. */
export interface MarkGain {
  i: number;
  n: number;
}

type PrestigeCommand =
  | { type: 'honorBranch'; branch: number; level: number }
  | { type: 'pairPlan'; slot: number; id: PairPlan };

const PAIR_IDS = Object.keys(PAIRS) as PairId[];
const GARRISON = 3;

export const isPair = (id: unknown): id is PairId => typeof id === 'string' && Object.hasOwn(PAIRS, id);
export const isPlan = (id: unknown): id is PairPlan => id === 'auto' || isPair(id);

export function fresh(p: Commander): PrestigeRecord {
  return (p.prestige ??= {
    levels: [0, 0, 0],
    marks: [0, 0, 0],
    plans: ['auto', 'auto', 'auto', 'auto'],
    job: null,
  });
}

export const branchIndex = (branch: string): number => BRANCHES.indexOf(branch as Branch);

/** A branch's prestige level, 0 to 3. */
export const level = (p: Partial<Pick<Commander, 'prestige'>>, branch: string): number =>
  p.prestige?.levels[branchIndex(branch)] ?? 0;

/** Marks that a branch can still use from a prestige level on. */
export const marksLeft = (from: number): number => TIERS.slice(from).reduce((sum, tier) => sum + tier.marks, 0);

/** The most marks a branch may hold: those of the tier under ceremony are spent already. */
export const markLimit = ({ levels, job }: PrestigeRecord, i: number): number =>
  marksLeft(job?.branch === i ? job.level : levels[i]!);

/** Reads one of the two prestige commands off the wire. */
export function command(raw: unknown): PrestigeCommand | null {
  if (!isRecord(raw)) return null;
  const { type, branch, level: from, slot, id } = raw;
  if (type === 'honorBranch' && isWhole(branch, 0, 2) && isWhole(from, 0, 2)) return { type, branch, level: from };
  if (type === 'pairPlan' && isWhole(slot, 0, GARRISON) && isPlan(id)) return { type, slot, id };
  return null;
}

export function order(
  w: World,
  p: Commander,
  action: unknown,
  services: Pick<EngineServices, 'pay' | 'deployments'>,
  tierFor: (p: Commander, branch: string) => number,
): boolean {
  const wanted = command(action);
  if (!wanted) return false;
  if (wanted.type === 'pairPlan') return plan(w, p, wanted.slot, wanted.id, services);
  return honor(w, p, wanted.branch, wanted.level, services, tierFor);
}

function plan(
  w: World,
  p: Commander,
  slot: number,
  id: PairPlan,
  services: Pick<EngineServices, 'deployments'>,
): boolean {
  const { plans } = fresh(p);
  if (plans[slot] === id) return false;
  const engaged =
    slot === GARRISON
      ? w.rallies.some((rally) => rally.tile === p.home && rally.phase === 'siege')
      : services.deployments(w, p.id).some((sent) => sent.army === slot);
  if (engaged) return false;
  plans[slot] = id;
  return true;
}

function honor(
  w: World,
  p: Commander,
  i: number,
  from: number,
  services: Pick<EngineServices, 'pay'>,
  tierFor: (p: Commander, branch: string) => number,
): boolean {
  const record = fresh(p);
  const branch = BRANCHES[i]!;
  const tier = TIERS[record.levels[i]!];
  if (record.job || !tier || from !== record.levels[i] || record.marks[i]! < tier.marks) return false;
  if (tierFor(p, branch) < 6 || rank(p.veterans?.xp[i] ?? 0) < tier.rank) return false;
  if ((p.regiments[`${branch}6`] ?? 0) < ELITE_TROOPS) return false;
  const { food, metal, cores } = tier;
  if (!services.pay(w, p, { food, metal, cores, seconds: tier.seconds, hq: 1 })) return false;
  record.marks[i]! -= tier.marks;
  record.job = {
    branch: i,
    level: from + 1,
    start: w.time,
    end: w.time + (p.fastTimers ? FAST_WAIT : tier.seconds),
  };
  if (p.fastTimers) record.job.fast = true;
  return true;
}

/** Ends a due ceremony and hands it out. */
export function complete(p: Commander, now: number): Ceremony | null {
  const job = p.prestige?.job;
  if (!job || !isDue(job, now)) return null;
  p.prestige.levels[job.branch] = job.level;
  p.prestige.job = null;
  return job;
}

/** What a contingent of `n` troops, recruits included, can do; army −1 is the garrison at home. */
export function setup(
  p: Partial<Pick<Commander, 'bot' | 'prestige' | 'veterans'>>,
  army: number,
  roster: SpecialistRoster,
  n: number,
): UnitPlan | null {
  if (p.bot || n === 0) return null;
  const troops = counts(roster);
  const elite = BRANCHES.map((branch) => roster[`${branch}6`] ?? 0);
  const selected = p.prestige?.plans[army < 0 ? GARRISON : army] ?? 'auto';
  const eligible = troops.map((count, i) => 5 * count >= n && rank(p.veterans?.xp[i] ?? 0) >= 1);
  const pairs = PAIR_IDS.filter(
    (id) => (selected === 'auto' || selected === id) && PAIRS[id].branches.every((i) => eligible[i]),
  );
  const qualifying = [0, 1, 2].filter((i) => elite[i]! >= ELITE_TROOPS && 5 * elite[i]! >= n);
  const levels = elite.map((count, i) => (count > 0 ? (p.prestige?.levels[i] ?? 0) : 0)) as PerBranch;
  if (pairs.length === 0 && qualifying.length === 0 && levels.every((reached) => reached === 0)) return null;
  return { pairs, manual: selected !== 'auto', qualifying, levels };
}

export function start(p: Commander, battle: LaneBattle): void {
  const unit = setup(p, battle.army, battle.roster, battle.regular);
  if (unit) battle.unitPlan = unit;
}

/** Fires the column's first manoeuvre whose moment has come; one a battle. Asked at every step, so it makes no lists. */
export function road(w: World, battle: LaneBattle, power: number, hit: Hit): void {
  const unit = battle.unitPlan;
  if (!unit || unit.pairs.length === 0 || battle.pairCast || battle.count <= 0) return;
  const effect = unit.manual ? 1 : AUTOMATIC;
  for (const id of unit.pairs) {
    const target = id === 'focus' ? focusTarget(battle, power) : undefined;
    let amount = 0;
    if (target) amount = hit(w, battle, target, Math.ceil(power * ROAD_GAINS.strike * effect));
    else if (id === 'cover') amount = cover(battle, effect);
    else if (id === 'rescue') amount = rescue(battle, effect);
    if (amount <= 0) continue;
    battle.pairCast = { id, at: battle.t, amount, x: target?.x ?? battle.x, y: target?.y ?? 0.76 };
    return;
  }
}

const isBoss = (object: LaneObject): boolean => object.kind === 'boss' && object.hp > 0;
const isThreat = (object: LaneObject): boolean => isBoss(object) || (isFoe(object) && object.y >= 0.47);

/** "Skybreak" strikes the guardian or else a strong column, unless armour would waste it. */
function focusTarget(battle: LaneBattle, power: number): LaneObject | undefined {
  if (battle.titan?.armored || battle.expedition?.armored) return undefined;
  return battle.objects.find(isBoss) ?? battle.objects.find((object) => isFoe(object) && object.maxHp >= 0.8 * power);
}

/** "Moving wall" shields the column once an enemy is near. */
function cover(battle: LaneBattle, effect: number): number {
  if (!battle.objects.some(isThreat)) return 0;
  const amount = Math.max(1, Math.ceil(Math.min(ROAD_GAINS.shieldMost, battle.regular * ROAD_GAINS.shield) * effect));
  shelter(battle, amount);
  return amount;
}

/** "Airlift" brings fallen troops back, after heavy losses or before the guardian. */
function rescue(battle: LaneBattle, effect: number): number {
  if (battle.loss <= 0 || (battle.loss < ROAD_GAINS.rescueFrom * battle.regular && !battle.objects.some(isBoss)))
    return 0;
  const room = Math.max(0, MOST_TROOPS - battle.count);
  const amount = Math.min(battle.loss, room, Math.ceil(battle.regular * ROAD_GAINS.rescue * effect));
  battle.loss -= amount;
  battle.count += amount;
  return amount;
}

/** Fires a contingent's manoeuvre in a siege; one a commander and army, also when its line-up changes meanwhile. */
export function siege(combat: SiegeCombat, side: SiegeSide, unit: SiegeFighter, event: typeof combatEvent): void {
  const pairs = unit.unitPlan?.pairs ?? [];
  if (pairs.length === 0 || combat.attack <= 0 || combat.defense <= 0) return;
  if (combat.events.some((past) => past.pair && past.id === unit.id && past.army === unit.army)) return;
  const base = unit.power * 10 * (unit.unitPlan?.manual ? 1 : AUTOMATIC);
  for (const id of pairs) {
    const amount = SIEGE_EFFECTS[id](combat, side, base);
    if (amount === 0) continue;
    const { fr, en, kind } = PAIRS[id];
    const change = `${id === 'focus' ? ' −' : ' +'}${amount}`;
    event(combat, side, unit, null, kind, amount, fr + change, en + change).pair = id;
    return;
  }
}

/** Each manoeuvre changes the pools when its moment has come, and tells by how much. */
const SIEGE_EFFECTS: Record<PairId, (combat: SiegeCombat, side: SiegeSide, base: number) => number> = {
  cover(combat, side, base) {
    if (combat[side] > SIEGE_GAINS.cover.from * combat[`${side}Max`]) return 0;
    const amount = Math.max(1, Math.round(base * SIEGE_GAINS.cover.gain));
    combat[side] += amount;
    combat[`${side}Max`] += amount;
    return amount;
  },
  focus(combat, side, base) {
    const enemy = side === 'attack' ? 'defense' : 'attack';
    const most = combat[`${enemy}Max`];
    if (combat[enemy] > SIEGE_GAINS.focus.from * most) return 0;
    const amount = Math.min(
      combat[enemy],
      Math.ceil(most * SIEGE_GAINS.focus.most),
      Math.max(1, Math.round(base * SIEGE_GAINS.focus.gain)),
    );
    combat[enemy] -= amount;
    return amount;
  },
  rescue(combat, side, base) {
    const most = combat[`${side}Max`];
    if (combat[side] > SIEGE_GAINS.rescue.from * most) return 0;
    const amount = Math.min(most - combat[side], Math.max(1, Math.round(base * SIEGE_GAINS.rescue.gain)));
    combat[side] += amount;
    return amount;
  },
};

/** Gives service marks to each listed branch, once, as far as it can still use them. */
export function award(p: Commander, branches: number[], n: number): MarkGain[] {
  if (p.bot || n === 0 || branches.length === 0) return [];
  const record = fresh(p);
  const gains: MarkGain[] = [];
  for (const i of new Set(branches)) {
    const gain = Math.min(n, markLimit(record, i) - record.marks[i]!);
    if (gain <= 0) continue;
    record.marks[i]! += gain;
    gains.push({ i, n: gain });
  }
  return gains;
}

/** Marks of a finished lane battle. `fresh` means that the capture paid its loot. */
export const roadReward = (p: Commander, battle: LaneBattle, won: boolean, fresh: boolean): MarkGain[] =>
  award(p, battle.unitPlan?.qualifying ?? [], roadMarks(battle, won, fresh));

function roadMarks({ titan, expedition }: LaneBattle, won: boolean, fresh: boolean): number {
  if (titan) return titan.damage >= 100 ? 2 : 0;
  if (!won) return 0;
  if (!expedition) return fresh ? 2 : 0;
  if (expedition.site !== undefined || expedition.stage < 30) return 0;
  return expedition.road?.elite ? 3 : 1;
}
