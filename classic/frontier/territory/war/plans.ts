import { directs, recordOrder } from '../../alliance/command-post/rules.ts';
import type { FieldServices } from '../../battles/field-services.ts';
import { faction, player, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { learning } from '../../numbers/rivals/pacing.ts';
import type { EngineServices } from '../../engine/services.ts';
import { holds, type SupplyNetwork } from '../network/rules.ts';
import { memberOf } from '../../ground/sides.ts';
import { reportAlliance } from '../season/rules.ts';
import {
  EPS,
  PLAN_CORES,
  PLAN_HOLD,
  PLAN_MEMBERS,
  PLAN_POINTS,
  type PlanId,
  PLANS,
  WAR_MUSTER,
} from '../season/tables.ts';

/** A side's joint operation in a war. */
export interface WarPlan {
  id: PlanId;
  /** Members that it takes. */
  need: number;
  /** Who joined, the chooser first. */
  joined: string[];
  /** Credited members. */
  members: string[];
  /** Captures that count for an advance. */
  tiles: number[];
  /** When the present hold of the city began. */
  since: number | null;
  done: boolean;
}

export interface WarSide {
  /** Alliance. */
  id: string;
  /** War points for captures, sieges, control and a completed operation, and their sum. */
  land: number;
  sieges: number;
  control: number;
  bonus: number;
  total: number;
  /** Sectors captured in this war, each counted once. */
  taken: number[];
  /** Commanders whose headquarters already gave siege points. */
  bases: string[];
  /** Members who took part. */
  active: string[];
  plan?: WarPlan;
}

/** A war between two alliances; times in play seconds. */
export interface AllianceWar {
  start: number;
  end: number;
  /** Next control pulse. */
  next: number;
  /** The contested city. */
  front: number | null;
  /** The declaring alliance first. */
  sides: [WarSide, WarSide];
  /** A duel of an older save: it only runs out. */
  legacy?: true;
}

export interface WarHistoryEntry {
  season: number;
  at: number;
  front: number | null;
  sides: { name: string; total: number }[];
}

/** A siege needs a target that is open to raids soon after the muster. */
const SHIELD_MARGIN = 60;
const RAID_MARGIN = 120;
/** What a computer owner keeps before it fortifies the contested city, and how far it does so. */
const FORTIFY = { level: 3, food: 170, metal: 220 } as const;

const isPlan = (id: unknown): id is PlanId => typeof id === 'string' && Object.hasOwn(PLANS, id);

export function addOnce<T>(list: T[], entry: T): void {
  if (!list.includes(entry)) list.push(entry);
}

/** Handles `warPlan` and `warJoin`. */
export function coordinate(
  w: World,
  p: Commander,
  command: { type: string; id?: unknown },
  s: EngineServices,
): boolean {
  const war = w.tarrowen.wars.find(
    ({ legacy, end, sides }) => !legacy && end > w.time && sides.some(({ id }) => id === p.alliance),
  );
  if (!war || !isPlan(command.id)) return false;
  const side = war.sides.find(({ id }) => id === p.alliance)!;
  if (command.type === 'warPlan') return choose(w, p, war, side, command.id, s);
  const { plan } = side;
  if (plan?.id !== command.id || plan.done || plan.joined.includes(p.id)) return false;
  plan.joined.push(p.id);
  return true;
}

function choose(w: World, p: Commander, war: AllianceWar, side: WarSide, id: PlanId, s: EngineServices): boolean {
  if (side.plan || !directs(w, p) || war.end - w.time < PLAN_HOLD) return false;
  if (id === 'hold' && war.front === null) return false;
  const need = Math.min(PLAN_MEMBERS, memberOf(w, side.id).length);
  side.plan = { id, need, joined: [p.id], members: [], tiles: [], since: null, done: false };
  const { fr, en } = PLANS[id];
  recordOrder(w, p, fr, en);
  reportAlliance(
    w,
    side.id,
    `Opération choisie · ${fr}. Rejoins tes alliés dans Tarrowen.`,
    `Operation selected · ${en}. Join your allies in Tarrowen.`,
    s,
  );
  return true;
}

/** Closes a side's operation once enough members took part in it. */
export function completePlan(
  w: World,
  side: WarSide,
  participants: readonly string[],
  s: Pick<FieldServices, 'report'>,
): void {
  const { plan } = side;
  const members = [...new Set(participants)];
  if (!plan || plan.done || members.length < plan.need) return;
  plan.done = true;
  plan.members = members;
  side.bonus += PLAN_POINTS;
  side.total += PLAN_POINTS;
  for (const id of members) {
    addOnce(side.active, id);
    const p = player(w, id);
    if (p) p.cores += PLAN_CORES;
  }
  reportAlliance(
    w,
    side.id,
    `Opération réussie · +${PLAN_POINTS} points de guerre et ${PLAN_CORES} cristaux par participant.`,
    `Operation complete · +${PLAN_POINTS} war points and ${PLAN_CORES} crystals per participant.`,
    s,
  );
}

/** The operations' share of a territory pass. */
export function planTick(w: World, war: AllianceWar, net: SupplyNetwork, s: EngineServices): void {
  if (war.legacy) return;
  for (const side of war.sides) {
    const alliance = faction(w, side.id);
    if (!alliance) continue;
    const held = war.front !== null && holds(w, net, side.id, war.front);
    if (alliance.bot && !side.plan) chooseAsComputer(w, war, side, alliance, held, s);
    const { plan } = side;
    if (!plan || plan.done) continue;
    for (const p of w.bots) if (p.alliance === side.id) addOnce(plan.joined, p.id);
    if (plan.id === 'hold' && w.time >= war.start + WAR_MUSTER) holdCity(w, war.front!, side, plan, held, s);
  }
}

function chooseAsComputer(
  w: World,
  war: AllianceWar,
  side: WarSide,
  alliance: Alliance,
  held: boolean,
  s: EngineServices,
): void {
  const leader = player(w, alliance.leader);
  if (!leader) return;
  const enemy = war.sides.find((other) => other !== side)!;
  const raid = alliance.id === 'ash' && memberOf(w, enemy.id).some((p) => open(w, p));
  const id = held ? 'hold' : raid ? 'siege' : 'advance';
  if (!coordinate(w, leader, { type: 'warPlan', id }, s)) return;
  // The joint raid musters as soon as sieges count.
  if (id === 'siege') alliance.nextRaid = war.start + WAR_MUSTER + 1;
}

/** The commander can be raided shortly after the muster. */
function open(w: World, p: Commander): boolean {
  if (learning(w, p) || p.shieldUntil > w.time + SHIELD_MARGIN) return false;
  return p.bot === true || (!p.resting && p.raidsAfter < w.time + RAID_MARGIN);
}

function holdCity(w: World, front: number, side: WarSide, plan: WarPlan, held: boolean, s: EngineServices): void {
  if (!held || plan.joined.length < plan.need) {
    plan.since = null;
    return;
  }
  const tile = tileOf(w, front);
  const owner = player(w, tile.owner);
  const { level, food, metal } = FORTIFY;
  if (owner?.bot && tile.level < level && owner.food >= food && owner.metal >= metal && !s.busy(w, front)) {
    s.orders(w, owner, { type: 'fortify', tile: front });
  }
  plan.since ??= w.time;
  if (w.time + EPS >= plan.since + PLAN_HOLD) completePlan(w, side, plan.joined, s);
}
