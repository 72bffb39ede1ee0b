import type { Commander, World } from '../../engine/records.ts';
import type { RelaySignal } from '../../missions/journeys/rules.ts';
import type { UnitPlan } from '../../progression/prestige/rules.ts';
import type { Branch } from '../../progression/specialists/tables.ts';
import type { StanceId } from '../garrison/tables.ts';
import type { March } from '../march/rules.ts';
import type { Rally } from '../rally/rules.ts';
import type { PowerPlan, VolleyAction } from '../tactics/rules.ts';
import type { TacticalOrder } from '../tactics/tables.ts';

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
export function ceremony(p: Commander, heroes: readonly string[]): { ceremony?: string[] } {
  return {}; // stand-in: siege
}

/** Opens the combat of a rally that enters its siege. `legacy` rebuilds a siege from an old save. */
export function startCombat(w: World, rally: Rally, legacy = false): void {
  // stand-in: siege
}

/** A contingent or guard as a fighter. */
export function fighter(w: World, march: March, combined = false): SiegeFighter {
  // stand-in: siege
  return {
    id: march.id,
    name: '',
    color: '',
    army: march.army ?? 0,
    branch: null,
    count: 0,
    heroes: [],
    power: 0,
    joined: 0,
  };
}

/** The garrison at home as a fighter. */
export function homeFighter(
  w: World,
  q: Commander,
  guards: readonly March[],
  legacy = false,
  combined = false,
): SiegeFighter {
  // stand-in: siege
  return { id: q.id, name: q.name, color: q.color, army: -1, branch: null, count: 0, heroes: [], power: 0, joined: 0 };
}

/** Performs every exchange that is due by now. */
export function runCombat(w: World, rally: Rally): void {
  // stand-in: siege
}

export function volley(w: World, combat: SiegeCombat, side: SiegeSide, turn: number): void {
  // stand-in: siege
}

export function abilityRate(combat: SiegeCombat, side: SiegeSide, hero: string): number {
  return 0; // stand-in: siege
}

export function ability(
  w: World,
  combat: SiegeCombat,
  side: SiegeSide,
  unit: SiegeFighter,
  hero: string,
  manual: boolean,
): void {
  // stand-in: siege
}

/** One ability by hand per commander and siege. */
export function manualSkill(w: World, p: Commander, rally: Rally | null | undefined, hero: string): boolean {
  return false; // stand-in: siege
}

/** Computer commanders answer the latest order of a human. */
export function counterOrders(w: World, combat: SiegeCombat): void {
  // stand-in: siege
}

/** Brings the defending camp up to date with who stands at the headquarters now. */
export function syncDefense(w: World, rally: Rally): void {
  // stand-in: siege
}
