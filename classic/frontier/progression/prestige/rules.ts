import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { CombatEvent, SiegeCombat, SiegeFighter, SiegeSide } from '../../battles/siege/rules.ts';
import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SpecialistRoster } from '../specialists/rules.ts';
import type { Hit, PerBranch } from '../veterans/rules.ts';
import type { PairId } from './tables.ts';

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

export type PrestigeCommand =
  | { type: 'honorBranch'; branch: number; level: number }
  | { type: 'pairPlan'; slot: number; id: PairPlan };

/** The engine's writer of siege events. */
export type SiegeEvent = (
  combat: SiegeCombat,
  side: SiegeSide,
  fighter: SiegeFighter,
  hero: string | null,
  kind: CombatEvent['kind'],
  amount: number,
  fr: string,
  en: string,
) => void;

export function init(p: Commander): PrestigeRecord {
  return (p.prestige ??= {
    levels: [0, 0, 0],
    marks: [0, 0, 0],
    plans: ['auto', 'auto', 'auto', 'auto'],
    job: null,
  });
}

// stand-in: prestige
export function branchIndex(_branch: string): number {
  return -1;
}

// stand-in: prestige
export function level(_p: Partial<Pick<Commander, 'prestige'>>, _branch: string): number {
  return 0;
}

// stand-in: prestige
export function counts(_roster: SpecialistRoster): PerBranch {
  return [0, 0, 0];
}

// stand-in: prestige
export function command(_raw: unknown): PrestigeCommand | null {
  return null;
}

// stand-in: prestige
export function order(
  _w: World,
  _p: Commander,
  _action: unknown,
  _services: Pick<EngineServices, 'pay' | 'deployments'>,
  _tierFor: (p: Commander, branch: string) => number,
): boolean {
  return false;
}

// stand-in: prestige
export function complete(_p: Commander, _now: number): Ceremony | null {
  return null;
}

// stand-in: prestige
export function setup(
  _p: Partial<Pick<Commander, 'bot' | 'prestige' | 'veterans'>>,
  _army: number,
  _roster: SpecialistRoster,
  _n: number,
): UnitPlan | null {
  return null;
}

// stand-in: prestige
export function start(_p: Commander, _battle: LaneBattle): void {}

// stand-in: prestige
export function road(_w: World, _battle: LaneBattle, _power: number, _hit: Hit): void {}

// stand-in: prestige
export function siege(_combat: SiegeCombat, _side: SiegeSide, _fighter: SiegeFighter, _event: SiegeEvent): void {}

// stand-in: prestige
export function award(_p: Commander, _branches: number[], _n: number): MarkGain[] {
  return [];
}

// stand-in: prestige
export function roadReward(_p: Commander, _battle: LaneBattle, _won: boolean, _fresh: boolean): MarkGain[] {
  return [];
}

// stand-in: prestige
export function validate(w: World): void {
  for (const p of w.players) init(p);
}
