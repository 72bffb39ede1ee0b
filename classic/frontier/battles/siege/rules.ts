import { inTurn } from '../../../../shared/arithmetic.ts';
import { formationSize, free, inField } from '../../numbers/armies.ts';
import { guardPower } from '../../numbers/cohesion.ts';
import { player, teamOf, tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { personality } from '../../numbers/rivals/pacing.ts';
import { activeUnits, combatEvent } from '../../ground/siege-combat.ts';
import { dressed } from '../../events/laurels/rules.ts';
import type { RelaySignal } from '../../missions/journeys/rules.ts';
import { eraFor } from '../../progression/eras/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import type { UnitPlan } from '../../progression/prestige/rules.ts';
import { unitStats } from '../../progression/specialists/rules.ts';
import { type Branch, CORPS } from '../../progression/specialists/tables.ts';
import { defenders, modifier } from '../garrison/rules.ts';
import { type StanceId, STANCES } from '../garrison/tables.ts';
import type { March } from '../march/rules.ts';
import { contingent, guards, rallySummary } from '../rally/columns.ts';
import { baseDefense, homeTroops } from '../rally/defense.ts';
import type { Rally } from '../rally/rules.ts';
import { elapsed, issue, opposite, type PowerPlan, type VolleyAction, volleyPlan } from '../tactics/rules.ts';
import type { TacticalOrder } from '../tactics/tables.ts';
import { ability, poolOf } from './abilities.ts';
import { arenaOf } from './ground.ts';
import { EXCHANGE_TIME, EXCHANGES, POOL_FACTOR, SIEGE_SKILLS, SIEGE_TIME } from './tables.ts';

export type SiegeSide = 'attack' | 'defense';
export type PowerKind = 'burst' | 'heal' | 'shield';

/** The strength of both camps, ten points for one of strength. Integers. */
export interface SiegePools {
  attack: number;
  defense: number;
  attackMax: number;
  defenseMax: number;
}

/** One contingent, guard or home garrison of a siege. */
export interface SiegeFighter {
  /** The commander's id, name and colour. */
  id: string;
  name: string;
  color: string;
  /** 0 to 2; -1 for the home garrison. */
  army: number;
  /** Main troop branch, or null without troops. */
  branch: Branch | null;
  count: number;
  heroes: string[];
  power: number;
  /** Siege seconds. */
  joined: number;
  /** Siege seconds; absent while the unit is present. */
  left?: number;
  /** Heroes shown in ceremonial dress. */
  ceremony?: string[];
  /** Combined maneuvers; only in sieges of rallies marked `combined`. */
  unitPlan?: UnitPlan;
}

/** A change of the combat. The log of these is its state, its replay and the source of its tactics. */
export interface CombatEvent extends SiegePools {
  t: number;
  side: SiegeSide;
  id: string;
  army: number;
  hero: string | null;
  kind: 'arrival' | 'hit' | 'order' | PowerKind;
  amount: number;
  fr: string;
  en: string;
  /** Abilities: cast by hand. */
  manual?: boolean;
  /** Hits: damage due to the defender's stance. */
  stanceDelta?: number;
  /** Hits: the orders that changed this volley. */
  actions?: VolleyAction[];
  /** Abilities: the ally's ability it combined with, and the enemy order that weakened it. */
  link?: PowerPlan['link'];
  jam?: PowerPlan['jam'];
  /** Abilities: the relay signal it used up, and the hero's journey style and grade. */
  relay?: RelaySignal;
  style?: string;
  rank?: number;
  /** Key of a combined maneuver. */
  pair?: string;
  /** Orders: which one, and the siege time at which a disruption was spent. */
  order?: TacticalOrder;
  spent?: number;
}

export interface SiegeCombat extends SiegePools {
  /** The defender's era, 0 to 5; null for a computer commander. */
  fortress: number | null;
  arena: 'caldera' | 'glacier' | 'rampart';
  /** Siege seconds reached, to six decimals. */
  t: number;
  /** 12 while it runs, then the final `t`. */
  duration: number;
  attackers: SiegeFighter[];
  /** The home garrison first. A unit that changes leaves and joins again as a new entry. */
  defenders: SiegeFighter[];
  /** Commanders who have spent their manual ability. */
  used: string[];
  /** Never empty: the first is the opening. */
  events: CombatEvent[];
  /** Exchanges done, 0 to 24. */
  pulse: number;
  /** Absent in combats older than orders, links and hero styles. */
  tactics?: 1;
  /** Absent in combats older than stances. */
  stance?: StanceId;
  initial: SiegePools;
  /** At most one relay signal a side. */
  signals?: Partial<Record<SiegeSide, RelaySignal>>;
}

/** The listed heroes whom the commander shows in ceremonial dress, as a part of a fighter. */
function ceremony(p: Commander, heroes: readonly string[]): { ceremony?: string[] } {
  const ids = heroes.filter((id) => dressed(p, id));
  return ids.length ? { ceremony: ids } : {};
}

/** A contingent or guard as a fighter. */
function fighter(w: World, march: March, combined = false): SiegeFighter {
  const p = player(w, march.id)!;
  const { army, regular, roster = {} } = march;
  const heroes = [...teamOf(p, army)];
  const plan = combined ? prestige.setup(p, army, roster, regular) : null;
  return {
    ...ceremony(p, heroes),
    ...(plan ? { unitPlan: plan } : {}),
    id: p.id,
    name: p.name,
    color: p.color,
    army,
    branch: unitStats(p, army, roster, regular).main,
    count: regular,
    heroes,
    power: march.kind === 'guard' ? guardPower(w, p, march) : march.power!,
    joined: 0,
  };
}

/** The garrison at home as a fighter: whatever the headquarters' defence has beyond its guards. */
function homeFighter(w: World, q: Commander, watch: readonly March[], legacy = false, combined = false): SiegeFighter {
  const heroes = defenders(q, inField(w, q), formationSize(q), legacy);
  const troops = homeTroops(w, q);
  const { count, roster, stats } = troops;
  const plan = combined ? prestige.setup(q, -1, roster, count) : null;
  let power = baseDefense(w, q, null, troops);
  for (const march of watch) power -= guardPower(w, q, march);
  return {
    ...ceremony(q, heroes),
    ...(plan ? { unitPlan: plan } : {}),
    id: q.id,
    name: q.name,
    color: q.color,
    army: -1,
    branch: stats.main,
    count,
    heroes,
    power,
    joined: 0,
  };
}

const owner = (w: World, tile: number): Commander => player(w, tileOf(w, tile).owner)!;

/** Opens the combat of a rally that enters its siege. `legacy` rebuilds a siege from an old save. */
export function startCombat(w: World, rally: Rally, legacy = false): void {
  // Marked before the defence is measured, so that the heroes at home count in it.
  if (legacy) rally.legacyWatch = true;
  else {
    rally.localCommand = true;
    rally.combined = true;
  }
  const q = owner(w, rally.tile);
  const watch = guards(w, q);
  const attack = rallySummary(w, rally).power * POOL_FACTOR;
  const defense = baseDefense(w, q) * POOL_FACTOR;
  const pools: SiegePools = { attack, defense, attackMax: attack, defenseMax: defense };
  const stance: StanceId = legacy ? 'balanced' : (q.garrison?.stance ?? 'balanced');
  const attackers = contingent(w, rally).map((march) => fighter(w, march, !legacy));
  const combat: SiegeCombat = {
    fortress: q.bot ? null : eraFor(q.buildings.hq),
    arena: arenaOf(q.alliance),
    t: 0,
    duration: SIEGE_TIME,
    ...pools,
    attackers,
    defenders: [homeFighter(w, q, watch, legacy, !legacy), ...watch.map((march) => fighter(w, march, !legacy))],
    used: [],
    events: [],
    pulse: 0,
    tactics: 1,
    stance,
    initial: pools,
  };
  rally.combat = combat;
  const posture = stance === 'balanced' ? null : STANCES[stance];
  combatEvent(
    combat,
    'attack',
    attackers[0]!,
    null,
    'arrival',
    0,
    `Début du siège${posture ? ` · ${posture.fr}` : ''}`,
    `Siege begins${posture ? ` · ${posture.en}` : ''}`,
  );
}

/**
 * Performs every exchange that is due by now, then brings the defending camp up to date. An exchange due exactly now
 * comes last, so that an army arriving at this instant takes part.
 */
export function runCombat(w: World, rally: Rally): void {
  const combat = rally.combat!;
  const now = Math.min(combat.duration, Math.max(0, elapsed(rally.start, w.time)));
  while (fighting(combat) && combat.pulse < EXCHANGES && nextExchange(combat) < now) exchange(w, combat);
  if (!fighting(combat)) return;
  combat.t = now;
  if (elapsed(now, nextExchange(combat)) <= SLICE || !holdsLine(w, rally)) syncDefense(w, rally);
  if (fighting(combat) && combat.pulse < EXCHANGES && nextExchange(combat) === now) exchange(w, combat);
}

/** The longest step of the world while armies are out. */
const SLICE = 0.05;

/**
 * Whether the same troops defend the headquarters as recorded. Cheap enough for every step; what changes their power
 * alone, such as a finished building, is measured just before each exchange. Reads nothing but the saved records, so
 * that a reloaded siege goes on exactly alike.
 */
function holdsLine(w: World, rally: Rally): boolean {
  const q = owner(w, rally.tile);
  const watch = guards(w, q);
  const line = rally.combat!.defenders.filter(({ left }) => left === undefined);
  return (
    line.length === watch.length + 1 &&
    line.every(({ id, army, count }) =>
      army === -1
        ? count === free(w, q)
        : watch.some((march) => march.id === id && march.army === army && march.regular === count),
    )
  );
}

const fighting = (combat: SiegeCombat): boolean => combat.attack > 0 && combat.defense > 0;
const nextExchange = (combat: SiegeCombat): number => (combat.pulse + 1) * EXCHANGE_TIME;

/** The next volley of the camps in turn, the attack first. */
function exchange(w: World, combat: SiegeCombat): void {
  combat.t = nextExchange(combat);
  counterOrders(w, combat);
  volley(w, combat, combat.pulse % 2 ? 'defense' : 'attack', Math.floor(combat.pulse / 2));
  combat.pulse += 1;
}

/** A volley takes at most this share of the enemy's maximum. */
const VOLLEY_CAP = 0.14;
const VOLLEY_FORCE = 0.66;
/** Against the branch that the unit's own one counters. */
const COUNTER_FORCE = 1.15;

function volley(w: World, combat: SiegeCombat, side: SiegeSide, turn: number): void {
  const other = opposite(side);
  const units = activeUnits(combat, side);
  const unit = inTurn(units, turn);
  const hero = unit.heroes[Math.floor(turn / units.length) % unit.heroes.length] ?? null;
  const target = activeUnits(combat, other).reduce((best, foe) => (foe.power > best.power ? foe : best));
  let force = 0;
  for (const { power, branch } of units) {
    force += power * (branch && target.branch && CORPS[branch].beats === target.branch ? COUNTER_FORCE : 1);
  }
  const factor = modifier(combat, side);
  const enemy = poolOf(combat, other);
  const cap = Math.min(enemy.value, Math.ceil(enemy.max * VOLLEY_CAP));
  const { amount, actions } = volleyPlan(combat, side, force * VOLLEY_FORCE * factor, cap);
  const stanceDelta = factor === 1 ? 0 : amount - volleyPlan(combat, side, force * VOLLEY_FORCE, cap).amount;
  combat[other] -= amount;

  const posture = stanceDelta ? `${stanceDelta > 0 ? '+' : '−'}${Math.abs(stanceDelta)}` : '';
  const event = combatEvent(
    combat,
    side,
    unit,
    hero,
    'hit',
    amount,
    `${unit.name} · impact −${amount}${posture && ` · posture ${posture}`}`,
    `${unit.name} · hit −${amount}${posture && ` · stance ${posture}`}`,
  );
  if (stanceDelta) event.stanceDelta = stanceDelta;
  if (actions.length) event.actions = actions;

  for (const member of units) if (member.unitPlan) prestige.siege(combat, side, member, combatEvent);
  if (combat[other] > 0 && turn % 3 === 1) automaticAbility(w, combat, side, units, Math.floor(turn / 3));
}

/** The heroes of a camp take turns: all first heroes, then all second ones; unit by unit in older combats. */
function automaticAbility(w: World, combat: SiegeCombat, side: SiegeSide, units: SiegeFighter[], turn: number): void {
  const roster = units.flatMap((unit) => unit.heroes.map((hero, place) => ({ unit, hero, place })));
  if (!roster.length) return;
  if (combat.tactics) roster.sort((a, b) => a.place - b.place);
  const { unit, hero } = inTurn(roster, turn);
  ability(w, combat, side, unit, hero, false);
}

/** One ability by hand per commander and siege. */
export function manualSkill(w: World, p: Commander, rally: Rally | null | undefined, hero: string): boolean {
  const combat = rally?.combat;
  if (!combat || combat.used.includes(p.id) || !Object.hasOwn(SIEGE_SKILLS, hero) || !fighting(combat)) return false;
  syncDefense(w, rally);
  for (const side of ['attack', 'defense'] as const) {
    const unit = activeUnits(combat, side).find(({ id, heroes }) => id === p.id && heroes.includes(hero));
    if (!unit) continue;
    const own = poolOf(combat, side);
    if (SIEGE_SKILLS[hero]!.kind === 'heal' && own.value === own.max) return false;
    combat.used.push(p.id);
    ability(w, combat, side, unit, hero, true);
    return true;
  }
  return false;
}

/** Seconds that a computer commander takes to answer an order; the others are faster. */
const REPLY_DELAY: Record<string, number> = { rookie: 1.8, regular: 1.25 };
const FAST_REPLY = 0.85;
/** An order is answered from this age on, and before that one. */
const ANSWERED = { from: 0.6, until: 2 };
const ALLIED_REPLY: Record<TacticalOrder, TacticalOrder> = { press: 'jam', hold: 'press', jam: 'press' };
const ENEMY_REPLY: Record<TacticalOrder, TacticalOrder> = { press: 'hold', hold: 'jam', jam: 'press' };

/** Computer commanders answer the latest order of a human, one a camp. */
function counterOrders(w: World, combat: SiegeCombat): void {
  if (!combat.tactics) return;
  const signal = combat.events.findLast((event) => {
    const age = elapsed(event.t, combat.t);
    return event.kind === 'order' && age >= ANSWERED.from && age < ANSWERED.until && !player(w, event.id)?.bot;
  });
  if (!signal?.order) return;
  for (const side of ['attack', 'defense'] as const) {
    const unit = activeUnits(combat, side).find(({ id }) => player(w, id)?.bot);
    const p = unit && player(w, unit.id);
    if (!p || elapsed(signal.t, combat.t) < (REPLY_DELAY[personality(p)] ?? FAST_REPLY)) continue;
    // A beginner notices only some orders, the same ones in every replay.
    if (personality(p) === 'rookie' && Math.floor(signal.t * 10) % 3 !== 0) continue;
    issue(combat, p, side, (side === signal.side ? ALLIED_REPLY : ENEMY_REPLY)[signal.order]);
  }
}

/** Whether a unit still fights as it was recorded. */
function unchanged(old: SiegeFighter, now: SiegeFighter): boolean {
  return (
    old.power === now.power &&
    old.branch === now.branch &&
    old.count === now.count &&
    old.heroes.length === now.heroes.length &&
    old.heroes.every((id, i) => id === now.heroes[i]) &&
    (old.army !== -1 || JSON.stringify(old.unitPlan) === JSON.stringify(now.unitPlan))
  );
}

/** Brings the defending camp up to date with who stands at the headquarters now. */
export function syncDefense(w: World, rally: Rally): void {
  const combat = rally.combat!;
  const q = owner(w, rally.tile);
  const watch = guards(w, q);
  const legacy = !combat.stance || !!rally.legacyWatch;
  const roster = [
    homeFighter(w, q, watch, legacy, !!rally.combined),
    ...watch.map((march) => fighter(w, march, !!rally.combined)),
  ];
  const match = (unit: SiegeFighter, units: SiegeFighter[]) =>
    units.find(({ id, army }) => id === unit.id && army === unit.army);

  for (const old of activeUnits(combat, 'defense')) {
    const now = match(old, roster);
    if (now && unchanged(old, now)) continue;
    old.left = combat.t;
    if (now?.army === -1) replaceHome(combat, old, now);
    else dismissGuard(combat, old, !now);
  }
  const present = activeUnits(combat, 'defense');
  for (const unit of roster) {
    if (match(unit, present)) continue;
    const gain = unit.power * POOL_FACTOR;
    combat.defenders.push({ ...unit, joined: combat.t });
    combat.defense += gain;
    combat.defenseMax += gain;
    const fr = `${unit.name} rejoint la défense`;
    combatEvent(combat, 'defense', unit, null, 'arrival', gain, fr, `${unit.name} joins the defense`);
  }
}

/** The pool keeps its proportion of the maximum: a new line-up refills no lost strength. */
function rescaleDefense(combat: SiegeCombat, delta: number): void {
  combat.defense = Math.round(combat.defense * (1 + delta / combat.defenseMax));
  combat.defenseMax += delta;
}

function replaceHome(combat: SiegeCombat, old: SiegeFighter, now: SiegeFighter): void {
  const delta = (now.power - old.power) * POOL_FACTOR;
  rescaleDefense(combat, delta);
  combat.defenders.push({ ...now, joined: combat.t });
  const { name } = now;
  combatEvent(combat, 'defense', now, null, 'arrival', delta, `${name} · garnison`, `${name} · garrison`);
}

/** A guard takes its share of the remaining strength along; one that only changed comes back at once. */
function dismissGuard(combat: SiegeCombat, unit: SiegeFighter, gone: boolean): void {
  const loss = unit.power * POOL_FACTOR;
  rescaleDefense(combat, -loss);
  if (!gone) return;
  const { name } = unit;
  combatEvent(combat, 'defense', unit, null, 'arrival', -loss, `Repli de ${name}`, `${name} withdraws`);
}
