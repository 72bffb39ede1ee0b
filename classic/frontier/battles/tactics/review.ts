import type { CombatEvent, SiegeCombat, SiegeSide } from '../siege/rules.ts';
import { isPower, opposite } from './rules.ts';

/** What one camp did in a siege. */
interface CampTotals {
  damage: number;
  healed: number;
  shield: number;
  links: number;
  /** Amount gained by links. */
  extra: number;
  /** Amount this camp prevented. */
  blocked: number;
}

/** A finished siege as one commander reads it in its debrief. */
export interface SiegeReview {
  side: SiegeSide | null;
  attack: CampTotals;
  defense: CampTotals;
  personal: {
    orders: number;
    /** Net effect of the commander's orders. */
    net: number;
    powers: number;
    links: number;
    sent?: number;
    received?: number;
  };
  maneuvers?: { side: SiegeSide; pair: string; amount: number }[];
  peak: { t: number; fr: string; en: string; weight: number } | null;
}

const reviews = new WeakMap<SiegeCombat, Map<string, SiegeReview>>();

/** The debrief of an archived combat. Computed once per record and commander: archived records never change. */
export function review(combat: SiegeCombat, id: string): SiegeReview {
  let known = reviews.get(combat);
  if (!known) reviews.set(combat, (known = new Map()));
  let result = known.get(id);
  if (!result) known.set(id, (result = summarize(combat, id)));
  return result;
}

const totals = (): CampTotals => ({ damage: 0, healed: 0, shield: 0, links: 0, extra: 0, blocked: 0 });

function summarize(combat: SiegeCombat, id: string): SiegeReview {
  const fought = (units: { id: string }[]) => units.some((unit) => unit.id === id);
  const result: SiegeReview = {
    side: fought(combat.attackers) ? 'attack' : fought(combat.defenders) ? 'defense' : null,
    attack: totals(),
    defense: totals(),
    personal: { orders: 0, net: 0, powers: 0, links: 0 },
    peak: null,
  };
  for (const event of combat.events) {
    countEffects(result, event);
    countTactics(result, event, id);
    result.peak = highlight(result.peak, event);
  }
  return result;
}

function countEffects(result: SiegeReview, event: CombatEvent): void {
  const { side, kind, amount, pair } = event;
  if (pair !== undefined) (result.maneuvers ??= []).push({ side, pair, amount });
  if (kind === 'hit' || kind === 'burst') result[side].damage += amount;
  else if (kind === 'shield') result[side].shield += amount;
  else if (kind === 'heal') result[side].healed += amount;
}

function countTactics(result: SiegeReview, event: CombatEvent, id: string): void {
  const { personal } = result;
  const { side, link, relay, jam, actions = [] } = event;
  const own = event.id === id;
  if (own && event.kind === 'order') personal.orders += 1;
  if (own && isPower(event)) personal.powers += event.amount;
  if (link) {
    result[side].links += 1;
    result[side].extra += link.extra;
    if (own || link.id === id) personal.links += 1;
  }
  if (relay && own) personal.received = (personal.received ?? 0) + 1;
  if (relay?.id === id) personal.sent = (personal.sent ?? 0) + 1;
  if (jam) {
    result[opposite(side)].blocked += jam.blocked;
    if (jam.id === id) personal.net += jam.blocked;
  }
  for (const action of actions) {
    const foreign = action.side !== side;
    if (foreign && action.delta < 0) result[action.side].blocked -= action.delta;
    // On an enemy volley, an order that let more damage through counts against the commander.
    if (action.id === id) personal.net += foreign ? -action.delta : action.delta;
  }
}

/** The most telling ability so far: a linked one before a disrupted one, that before a relayed one, then by size. */
function highlight(peak: SiegeReview['peak'], event: CombatEvent): SiegeReview['peak'] {
  if (!isPower(event) || event.amount <= 0) return peak;
  const { t, fr, en, amount } = event;
  const rank = event.link ? 4 : event.jam ? 2 : event.relay ? 1 : 0;
  const weight = rank + Math.min(0.99, amount / Math.max(1, event[`${event.side}Max`]));
  return weight > (peak?.weight ?? -1) ? { t, fr, en, weight } : peak;
}
