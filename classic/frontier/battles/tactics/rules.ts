import type { Commander } from '../../ground/records.ts';
import { combatEvent } from '../../ground/siege-combat.ts';
import type { CombatEvent, PowerKind, SiegeCombat, SiegeFighter, SiegeSide } from '../siege/rules.ts';
import {
  ACTIONS_KEPT,
  COOLDOWN,
  DURATION,
  JAM_EFFECT,
  LIMIT,
  LINK_OTHER_KIND,
  LINK_SAME_KIND,
  ORDERS,
  type TacticalOrder,
  VOLLEY_EFFECT,
  WINDOW,
} from './tables.ts';

/*
 * The tactics keep no state. Every order, link and disruption is an entry of the combat's log, and each rule
 * reads those entries: a restored save, a replay and a phone with the live form reach the same results.
 */

/** An order as the log tells it: the whole event in a full combat, this much of it in the live form. */
export type Directive = Pick<CombatEvent, 't' | 'id' | 'army' | 'side' | 'order' | 'spent'>;

/** The last ability of a camp, while an ally may still link to it. */
interface Opening {
  id: string;
  army: number;
  hero: string;
  kind: PowerKind;
  t: number;
}

/** What the live form of a combat adds, so that a phone reaches the same results as the host. */
export interface LiveTactics {
  directives?: Directive[];
  openings?: Record<SiegeSide, Opening | null>;
}

/** An order that changed a volley, and by how much. */
export interface VolleyAction {
  id: string;
  order: TacticalOrder;
  side: SiegeSide;
  delta: number;
}

interface VolleyPlan {
  amount: number;
  actions: VolleyAction[];
}

export interface PowerPlan {
  amount: number;
  link?: Opening & { extra: number };
  jam?: { id: string; army: number; blocked: number };
}

/** A combat as these rules read it: the full record or the live form. */
export type TacticalCombat = SiegeCombat & LiveTactics;

const SIDES: readonly SiegeSide[] = ['attack', 'defense'];

/**
 * Siege seconds from a to b. Siege time has six decimals; without rounding, two orders exactly 4 s apart could
 * pass when they are given and fail when the save is checked.
 */
export const elapsed = (a: number, b: number): number => Math.round((b - a) * 1e6) / 1e6;

/** Seconds until a commander may give its next order, at time x. */
const cooldown = (last: number, x: number): number => Math.max(0, COOLDOWN - elapsed(last, x));

/** Whether an order given at `start` still lasts at x. */
function lasts(start: number, x: number): boolean {
  const age = elapsed(start, x);
  return age >= 0 && age < DURATION;
}

/** Whether an ability cast at x may link to one cast at `start`. */
function linkable(start: number, x: number): boolean {
  const age = elapsed(start, x);
  return age >= 0 && age <= WINDOW;
}

/** Old recordings do not tell when the first camps joined: at the start. */
const present = ({ joined = 0, left }: SiegeFighter, x: number): boolean =>
  joined <= x && (left === undefined || x < left);

/** The fighters of a camp at time x. */
const members = (combat: SiegeCombat, side: SiegeSide, x: number): SiegeFighter[] =>
  (side === 'attack' ? combat.attackers : combat.defenders).filter((unit) => present(unit, x));

const isMember = (combat: SiegeCombat, side: SiegeSide, id: string, x: number): boolean =>
  (side === 'attack' ? combat.attackers : combat.defenders).some((unit) => unit.id === id && present(unit, x));

/** A hero ability; combined maneuvers of troops look alike but are none. */
export const isPower = (event: CombatEvent): event is CombatEvent & { kind: PowerKind } =>
  (event.kind === 'burst' || event.kind === 'heal' || event.kind === 'shield') && event.pair === undefined;

const clamp = (value: number, cap: number): number => Math.min(cap, Math.max(1, Math.round(value)));

export const opposite = (side: SiegeSide): SiegeSide => (side === 'attack' ? 'defense' : 'attack');

/** The camp of a commander at this moment, the attack first, or null. */
export const sideOf = (combat: SiegeCombat, id: string): SiegeSide | null =>
  SIDES.find((side) => isMember(combat, side, id, combat.t)) ?? null;

const orderLog = (combat: TacticalCombat): Directive[] =>
  combat.directives ?? combat.events.filter((event) => event.kind === 'order');

/** Orders left to a commander, and the seconds until its next one. */
export function remaining(combat: TacticalCombat, id: string): { count: number; wait: number } {
  const given = orderLog(combat).filter((order) => order.id === id);
  return { count: LIMIT - given.length, wait: cooldown(given.at(-1)?.t ?? -COOLDOWN, combat.t) };
}

/** The orders in force at time x, oldest first. */
export function activeOrders(combat: TacticalCombat, x = combat.t): Directive[] {
  return orderLog(combat).filter(
    (order) =>
      lasts(order.t, x) && (order.spent === undefined || order.spent > x) && isMember(combat, order.side, order.id, x),
  );
}

/**
 * A commander's weight in its camp at time x, 0 to 1. Taken when an order acts, not when it is given: whoever joins
 * or leaves changes its effect.
 */
export function share(combat: SiegeCombat, side: SiegeSide, id: string, x = combat.t): number {
  let own = 0;
  let total = 0;
  for (const unit of members(combat, side, x)) {
    const weight = Math.max(1, unit.power);
    total += weight;
    if (unit.id === id) own += weight;
  }
  return own / Math.max(1, total);
}

/** The last ability of a camp while another commander may link to it. Linked ones are none, so links never chain. */
export function prime(combat: TacticalCombat, side: SiegeSide): Opening | null {
  if (!combat.tactics) return null;
  if (combat.openings) return combat.openings[side];
  const last = combat.events.findLast((event) => event.side === side && isPower(event) && event.amount > 0);
  if (!last || last.link || !linkable(last.t, combat.t) || !isMember(combat, side, last.id, combat.t)) return null;
  return { id: last.id, army: last.army, hero: last.hero!, kind: last.kind as PowerKind, t: last.t };
}

export function issue(combat: SiegeCombat, p: Commander, side: SiegeSide | null, order: string): boolean {
  if (!combat.tactics || !side || !Object.hasOwn(ORDERS, order)) return false;
  if (combat.attack <= 0 || combat.defense <= 0 || combat.t >= combat.duration) return false;
  const { count, wait } = remaining(combat, p.id);
  if (count <= 0 || wait > 0) return false;
  const unit = members(combat, side, combat.t).find(({ id }) => id === p.id);
  if (!unit) return false;
  const key = order as TacticalOrder;
  const { fr, en } = ORDERS[key];
  combatEvent(combat, side, unit, null, 'order', 0, `${p.name} · ${fr}`, `${p.name} · ${en}`).order = key;
  return true;
}

/** A volley as the orders of both camps bend it: own ones add up in its strike, enemy ones in its exposure. */
export function volleyPlan(combat: SiegeCombat, side: SiegeSide, raw: number, cap: number): VolleyPlan {
  let strike = 1;
  let exposure = 1;
  const actions: VolleyAction[] = [];
  for (const { id, side: camp, order } of combat.tactics ? activeOrders(combat) : []) {
    if (!order || order === 'jam') continue;
    const before = clamp(raw * strike * exposure, cap);
    const weight = share(combat, camp, id);
    if (camp === side) strike += weight * VOLLEY_EFFECT[order].own;
    else exposure += weight * VOLLEY_EFFECT[order].received;
    const delta = clamp(raw * strike * exposure, cap) - before;
    if (delta !== 0 && actions.length < ACTIONS_KEPT) actions.push({ id, order, side: camp, delta });
  }
  return { amount: clamp(raw * strike * exposure, cap), actions };
}

/** An ability as an ally's recent one strengthens it and an enemy disruption, then spent, weakens it. */
export function powerPlan(
  combat: SiegeCombat,
  side: SiegeSide,
  unit: SiegeFighter,
  kind: PowerKind,
  raw: number,
  cap: number,
): PowerPlan {
  const opening = prime(combat, side);
  const linked = opening && opening.id !== unit.id ? opening : null;
  const boosted = linked ? raw * (linked.kind === kind ? LINK_SAME_KIND : LINK_OTHER_KIND) : raw;
  const jammer = combat.tactics
    ? activeOrders(combat).find((order) => order.order === 'jam' && order.side !== side)
    : undefined;
  const factor = jammer ? 1 - JAM_EFFECT * share(combat, jammer.side, jammer.id) : 1;
  const adjusted = (value: number) => clamp(clamp(value, cap) * factor, cap);

  const amount = adjusted(boosted);
  const plan: PowerPlan = { amount };
  if (linked && amount > 0) plan.link = { ...linked, extra: amount - adjusted(raw) };
  const free = clamp(boosted, cap);
  if (jammer && free > 0) {
    jammer.spent = combat.t;
    plan.jam = { id: jammer.id, army: jammer.army, blocked: free - amount };
  }
  return plan;
}

export function liveTactics(combat: SiegeCombat): LiveTactics {
  if (!combat.tactics) return {};
  const directives = orderLog(combat).map(({ t, id, army, side, order, spent }): Directive => {
    const directive: Directive = { t, id, army, side, order };
    if (spent !== undefined) directive.spent = spent;
    return directive;
  });
  return { directives, openings: { attack: prime(combat, 'attack'), defense: prime(combat, 'defense') } };
}

/** Load check of a combat's orders, links and disruptions; every fault calls `fail`. */
export function checkTactics(combat: SiegeCombat, fail: () => never): void {
  if (combat.tactics === undefined) return;
  if (combat.tactics !== 1) fail();
  const given = new Map<string, number[]>();
  const known = (order: unknown) => typeof order === 'string' && Object.hasOwn(ORDERS, order);
  const amount = (value: unknown) => Number.isFinite(value) && (value as number) >= 0;
  for (const event of combat.events) {
    const { t, link, jam, actions, spent } = event;
    if (event.kind === 'order') {
      if (!known(event.order)) fail();
      const times = given.get(event.id) ?? [];
      if (times.length >= LIMIT || (times.length > 0 && cooldown(times.at(-1)!, t) > 0)) fail();
      given.set(event.id, [...times, t]);
      if (spent !== undefined && (event.order !== 'jam' || !Number.isFinite(spent) || !lasts(t, spent))) fail();
    }
    if (link !== undefined && (!link || link.id === event.id || !amount(link.extra) || !linkable(link.t, t))) fail();
    if (jam !== undefined && (!jam || !amount(jam.blocked))) fail();
    if (actions === undefined) continue;
    if (!Array.isArray(actions) || actions.length > ACTIONS_KEPT) fail();
    if (actions.some((action) => !known(action?.order) || !Number.isFinite(action.delta))) fail();
  }
}
