import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { BUILDING_GAINS } from '../../ground/gains.ts';
import type { Commander } from '../../ground/records.ts';
import { isDue } from '../deadline.ts';
import * as eras from '../eras/rules.ts';
import { UNLOCK } from '../../ground/facilities.ts';
import * as outskirts from '../outskirts/rules.ts';
import * as prestige from '../prestige/rules.ts';
import { buffs } from '../prestige/tables.ts';
import * as research from '../research/rules.ts';
import * as residents from '../residents/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import * as veterans from '../veterans/rules.ts';
import { BRANCHES } from '../veterans/tables.ts';
import { type Branch, CORPS, TIERS, TRAINING_METAL } from './tables.ts';

/**
 * Specialists by key: a branch and a grade from 1 to 6, such as `infantry2`. Counts are above 0. The keys keep the
 * order in which they were added, which settles ties. A group's soldiers beyond its roster are basic recruits.
 */
export type SpecialistRoster = Record<string, number>;

/** `drill` trains new soldiers, `convert` idle recruits; `promote` raises grades, `retrain` changes the branch. */
export type DrillType = 'drill' | 'convert' | 'promote' | 'retrain';

/** What a school offers for one order. */
export interface DrillOffer {
  type: DrillType;
  id: Branch;
  /** The grade that the soldiers reach. */
  tier: number;
  /** The most soldiers that the order could have taken. */
  max: number;
  count: number;
  /** The specialists taken by `promote` and `retrain`; empty otherwise. */
  roster: SpecialistRoster;
  /** The branch that `retrain` takes from. */
  from?: Branch;
  food: number;
  metal: number;
  cores: number;
  seconds: number;
}

/** A running order of a school, at most one a branch; play seconds. */
export interface Drill extends DrillOffer {
  start: number;
  end: number;
}

/** What a group's specialists change, each 1 without any, and its main branch. */
export interface UnitStats {
  power: number;
  protection: number;
  speed: number;
  yield: number;
  main: Branch | null;
}

/** What tells how much garrison room is promised. */
export type Garrison = Pick<Commander, 'troops' | 'muster' | 'healing' | 'training' | 'drills'>;

/** What speeds up every kind of troop training. */
type Trainer = research.Researcher & Partial<Pick<Commander, 'charters'>>;

/** What prices an order of a school. */
type School = Garrison & Trainer & outskirts.Holder & residents.Town & Pick<Commander, 'buildings' | 'fastTimers'>;

/** What chooses an army's specialists. */
type Doctrine = veterans.Veteran & Pick<Commander, 'doctrines'>;

/** A seat as the phone knows it. */
type SeatRoster = Doctrine & { idleRoster?: SpecialistRoster };

export const isBranch = (id: string): id is Branch => Object.hasOwn(CORPS, id);

const branchOf = (key: string) => key.slice(0, -1) as Branch;
const gradeOf = (key: string) => Number(key.at(-1));

const KEY = new RegExp(`^(infantry|armor|air)[1-${TIERS.length}]$`);

/** Whether a stored value is a sound roster. */
export const isRoster = (value: unknown): value is SpecialistRoster =>
  isRecord(value) && Object.entries(value).every(([key, count]) => KEY.test(key) && isWhole(count, 1));

/** Compares two roster keys. */
type KeyOrder = (a: string, b: string) => number;

export const lowestGrade: KeyOrder = (a, b) => gradeOf(a) - gradeOf(b);

export function size(roster: SpecialistRoster | null | undefined): number {
  let sum = 0;
  for (const key in roster) sum += roster[key]!;
  return sum;
}

/** Adds a roster to another in place, or takes it out with sign −1. */
export function adjust(destination: SpecialistRoster, source: SpecialistRoster, sign = 1): SpecialistRoster {
  for (const key in source) {
    const count = (destination[key] ?? 0) + sign * source[key]!;
    if (count) destination[key] = count;
    else delete destination[key];
  }
  return destination;
}

/** Picks up to `count` specialists in the given order of keys. The roster itself stays as it is. */
export function take(roster: SpecialistRoster, count: number, order: KeyOrder): SpecialistRoster {
  const taken: SpecialistRoster = {};
  for (const key of Object.keys(roster).sort(order)) {
    const n = Math.min(count, roster[key]!);
    if (n <= 0) break;
    taken[key] = n;
    count -= n;
  }
  return taken;
}

const filter = (roster: SpecialistRoster, keep: (key: string) => boolean): SpecialistRoster =>
  Object.fromEntries(Object.entries(roster).filter(([key]) => keep(key)));

/** The specialists neither deployed nor in a drill. */
export function idleRoster(
  p: Pick<Commander, 'regiments' | 'drills'>,
  sent: readonly { roster?: SpecialistRoster | null }[],
): SpecialistRoster {
  const idle = { ...p.regiments };
  for (const deployment of sent) if (deployment.roster) adjust(idle, deployment.roster, -1);
  for (const drill of p.drills) adjust(idle, drill.roster, -1);
  return idle;
}

/** Garrison room promised to soldiers who are not in `troops` yet: queued, in training or under treatment. */
export function recruitSpace(p: Omit<Garrison, 'troops'>): number {
  let promised = (p.healing?.count ?? 0) + (p.training?.count ?? 0);
  if (p.muster) for (const group of p.muster.queue) promised += group;
  for (const drill of p.drills) if (drill.type === 'drill') promised += drill.count;
  return promised;
}

/** Soldiers of the garrison who are busy in a school. */
export function trainees(p: Pick<Commander, 'drills'>): number {
  let busy = 0;
  for (const drill of p.drills) if (drill.type !== 'drill') busy += drill.count;
  return busy;
}

/** The specialists that an army takes along among `count` soldiers; the rest leave as basic recruits. */
export function selectRoster(p: Doctrine, idle: SpecialistRoster, army: number, count: number): SpecialistRoster {
  const priority = p.doctrines[army];
  const rank = (key: string) => gradeOf(key) + (branchOf(key) === priority ? 10 : 0);
  const best: KeyOrder = (a, b) => rank(b) - rank(a) || BRANCHES.indexOf(branchOf(a)) - BRANCHES.indexOf(branchOf(b));
  const quotas = veterans.quotas(p, army, count);
  if (!quotas) return take(idle, count, best);

  const chosen: SpecialistRoster = {};
  BRANCHES.forEach((branch, i) => {
    adjust(
      chosen,
      take(
        filter(idle, (key) => branchOf(key) === branch),
        quotas[i]!,
        best,
      ),
    );
  });
  const left = adjust({ ...idle }, chosen, -1);
  return adjust(chosen, take(left, count - size(chosen), best));
}

/** `selectRoster` on the phone. */
export const previewRoster = (me: SeatRoster, army: number, count: number): SpecialistRoster =>
  selectRoster(me, me.idleRoster ?? {}, army, count);

/** One line that names what an army of `count` soldiers would be made of. */
export function unitSummary(me: SeatRoster, army: number, count: number, lang: 'fr' | 'en'): string {
  const roster = previewRoster(me, army, count);
  const parts: string[] = [];
  for (const branch of BRANCHES) {
    const total = size(filter(roster, (key) => branchOf(key) === branch));
    if (total) parts.push(`${total} ${CORPS[branch][lang]}`);
  }
  const recruits = count - size(roster);
  if (recruits > 0) parts.push(`${recruits} ${lang === 'fr' ? 'recrues' : 'recruits'}`);
  return parts.join(' · ');
}

/** What a roster gives to a group of `count` soldiers. Army −1 is the home garrison, which has no doctrine. */
export function unitStats(
  p: Doctrine & Pick<Commander, 'buildings'> & Partial<Pick<Commander, 'prestige'>>,
  army: number,
  roster: SpecialistRoster,
  count: number,
): UnitStats {
  const stats: UnitStats = { power: 1, protection: 1, speed: 1, yield: 1, main: null };
  if (!count) return stats;
  const totals = { infantry: 0, armor: 0, air: 0 };
  const command = p.buildings.command;
  for (const key in roster) {
    const branch = branchOf(key);
    const grade = gradeOf(key);
    const share = roster[key]! / count;
    totals[branch] += roster[key]!;

    const focus =
      command && p.doctrines[army] === branch
        ? BUILDING_GAINS.command.base / 100 + (BUILDING_GAINS.command.level / 100) * command
        : 0;
    stats.power += share * ((branch === 'armor' ? 0.18 : 0.08) + 0.08 * grade + focus);
    stats.protection += share * (branch === 'infantry' ? 0.22 + 0.09 * grade : 0.02 + 0.025 * grade);
    if (branch === 'air') {
      stats.speed += share * (0.18 + 0.06 * grade);
      stats.yield += share * (0.12 + 0.06 * grade);
    }
    const honours = grade === 6 ? prestige.level(p, branch) : 0;
    if (honours) {
      const bonus = buffs(branch, honours);
      for (const stat in bonus) stats[stat as keyof typeof bonus] += share * bonus[stat as keyof typeof bonus]!;
    }
    const role = veterans.specialization(p, army, branch);
    if (role) stats[role.stat] += (share * role.percent) / 100;
  }
  for (const branch of BRANCHES) {
    if (totals[branch] > (stats.main ? totals[stats.main] : 0)) stats.main = branch;
  }
  return stats;
}

/**
 * Takes `lost` soldiers out of a group of `total`, spread over its specialists and recruits by largest remainder.
 * Removes the fallen specialists from the group's roster and from the regiments and returns them; `troops` is left
 * to the caller.
 */
export function removeCasualties(
  p: Pick<Commander, 'regiments'>,
  roster: SpecialistRoster,
  total: number,
  lost: number,
): SpecialistRoster {
  const fallen: SpecialistRoster = {};
  if (!lost || !total) return fallen;
  // Whole numbers throughout, so that equal fractions compare as equal. The last share is the recruits'.
  const share = (key: string | null, count: number) => ({
    key,
    whole: Math.floor((count * lost) / total),
    remainder: (count * lost) % total,
  });
  const shares = Object.entries(roster).map(([key, held]) => share(key, held));
  shares.push(share(null, total - size(roster)));
  let extras = lost - shares.reduce((sum, { whole }) => sum + whole, 0);
  for (const { key, whole } of shares.sort((a, b) => b.remainder - a.remainder)) {
    const losses = whole + (extras-- > 0 ? 1 : 0);
    if (key && losses) fallen[key] = losses;
  }
  adjust(p.regiments, fallen, -1);
  adjust(roster, fallen, -1);
  return fallen;
}

/** The highest grade that a branch can train now, 0 to 6. */
export function tierFor(p: Pick<Commander, 'buildings'>, id: string): number {
  if (!isBranch(id)) return 0;
  const school = p.buildings[CORPS[id].site];
  const { hq } = p.buildings;
  return TIERS.filter((level, i) => school >= level && hq >= level + (i ? 1 : 0)).length;
}

/** Price and make-up of a school order, or null when it cannot be placed. Without a count it takes all it may. */
export function drillOffer(
  p: School,
  id: string,
  type: string,
  idle: SpecialistRoster,
  available: number,
  capacity: number,
  count?: number,
  from = '',
): DrillOffer | null {
  if (!isBranch(id)) return null;
  if (type !== 'drill' && type !== 'promote' && type !== 'convert' && type !== 'retrain') return null;
  if (type === 'retrain' && (!isBranch(from) || from === id)) return null;
  const tier = tierFor(p, id);
  if (!tier || p.drills.some((drill) => drill.id === id)) return null;

  const { site } = CORPS[id];
  const level = p.buildings[site];
  const eligible = filter(idle, (key) =>
    type === 'promote'
      ? branchOf(key) === id && gradeOf(key) < tier
      : type === 'retrain' && branchOf(key) === from && gradeOf(key) <= tier,
  );
  let limit = size(eligible);
  if (type === 'drill') limit = capacity - p.troops - recruitSpace(p);
  if (type === 'convert') limit = available - size(idle);
  const max = Math.min(6 + 2 * level, limit);
  count ??= max;
  if (max < 1 || !Number.isInteger(count) || count < 1 || count > max) return null;

  const roster = take(eligible, count, lowestGrade);
  let prior = 0;
  for (const key in roster) prior += gradeOf(key) * roster[key]!;
  // A transfer keeps only half of what the soldiers had learned.
  const work = tier * count - (type === 'retrain' ? Math.floor(prior / 2) : prior);
  const seconds =
    (8 + 3 * work) /
    (1 + 0.035 * level + 0.03 * p.buildings.barracks) /
    trainingSpeed(p) /
    outskirts.factor(p, 'train') /
    (1 + residents.rate(p, 'command') + residents.rate(p, site));
  return {
    type,
    id,
    tier,
    max,
    count,
    roster,
    ...(type === 'retrain' && { from: from as Branch }),
    food: 2 * work + (type === 'drill' ? 3 * count : 0),
    metal: Math.ceil(work * TRAINING_METAL[id]),
    cores: tier >= 4 ? Math.ceil(work / 20) : 0,
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil(seconds),
  };
}

/** Completes the drills that are due. `onTrain` hears of soldiers who became specialists. */
export function finishDrills(p: Commander, now: number, onTrain: (count: number) => void): void {
  if (!p.drills.some((drill) => isDue(drill, now))) return;
  const done = p.drills.filter((drill) => isDue(drill, now));
  p.drills = p.drills.filter((drill) => !isDue(drill, now));
  for (const { type, id, tier, count, roster } of done) {
    if (type === 'drill') p.troops += count;
    adjust(p.regiments, roster, -1);
    adjust(p.regiments, { [id + tier]: count });
    if (type === 'retrain') continue;
    veterans.earn(p, id, count);
    if (type !== 'promote') onTrain(count);
  }
}

/** Where a rival's schools stand in its town. */
const RIVAL_SCHOOL = { x: 4, y: 10 };

/** A rival's investment in one branch: its school rises with the headquarters, and metal buys grades and specialists. */
export function trainRival(p: Commander, id: Branch, idle: SpecialistRoster, available: number): void {
  const { site } = CORPS[id];
  const { hq } = p.buildings;
  if (hq < UNLOCK[site]) return;
  p.layout[site] = { ...RIVAL_SCHOOL };
  p.buildings[site] = hq;

  const tier = tierFor(p, id);
  const target = id + tier;
  let budget = Math.min(2 + hq, Math.floor(p.metal / (2 * tier)));
  const train = (count: number, former: SpecialistRoster) => {
    adjust(p.regiments, former, -1);
    adjust(p.regiments, { [target]: count });
    p.metal -= 2 * tier * count;
    budget -= count;
  };
  const candidates = take(idle, budget, lowestGrade);
  const promoted = filter(candidates, (key) => branchOf(key) === id && gradeOf(key) < tier);
  train(size(promoted), promoted);

  const recruits = Math.min(budget, available - size(idle), Math.ceil(0.65 * p.troops) - size(p.regiments));
  if (recruits > 0) train(recruits, {});
}

/** Speed of every kind of troop training. */
export const trainingSpeed = (p: Trainer): number =>
  (1 + eras.bonus(p, 'guilds')) * (1 + research.gain(p, 'cadets')) * research.policy(p, 'reserves');

/** Strength of the home defence that comes from the wall's resident and the town's charter. */
export const garrisonPower = (p: residents.Town & Partial<Pick<Commander, 'charters'>>): number =>
  residents.factor(p, 'walltower') * (1 + eras.bonus(p, 'sanctuary'));
