import type { World } from '../../engine/records.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import type { SpecialistRoster } from '../../progression/specialists/rules.ts';
import type { PairCast, UnitPlan } from '../../progression/prestige/rules.ts';
import type { SpecialistUnit } from '../../progression/veterans/rules.ts';
import type { RelaySignal } from '../../missions/journeys/rules.ts';
import type { BattleDrone } from '../drone/rules.ts';
import type { ExpeditionRun } from '../expedition/rules.ts';
import type { LaneAbility, LaneCast, LaneImpact } from '../powers/rules.ts';
import type { GateStep, RoadLog } from '../road/rules.ts';
import type { HuntRecord } from '../titan/rules.ts';

export type LaneObjectKind = 'gate' | 'enemy' | 'boss';

/** What gates and columns of the solo fronts carry beside the common fields. */
export interface RoadTraits {
  /** The lane a column swings around; with `at` it names the column. */
  origin?: number;
  /** Fall per second; 0.26 when absent. */
  speed?: number;
  /** Swing speed of a column that changes lanes. */
  weave?: number;
  /** The column changes lanes. */
  veer?: boolean;
  /** The stronger gate of its pair. */
  rich?: boolean;
  /** Crossing it brings a rescue crew home. */
  beacon?: boolean;
  /** Crossing it takes a crate of the breakthrough run. */
  crate?: boolean;
  /** Seconds that the squad stood in front of the gate, the seconds needed, and the value they earn. */
  charge?: number;
  goal?: number;
  upgrade?: string;
  charged?: boolean;
}

/** An object that is still to come, in ascending order of `at`. */
export interface LaneEvent extends RoadTraits {
  /** Battle time at which it appears. */
  at: number;
  kind: LaneObjectKind;
  x: number;
  /** A gate's sign and number. */
  value?: string;
  /** Strength of a column or guardian. */
  hp?: number;
}

/** A gate, enemy column or guardian on the road. */
export interface LaneObject extends RoadTraits {
  at: number;
  kind: LaneObjectKind;
  /** 0 (left) to 1 (right). */
  x: number;
  /** 0.02 where it appears, 0.82 at the contact line. */
  y: number;
  /** A gate's sign and number, else empty. */
  value: string;
  hp: number;
  maxHp: number;
}

/** The hero whose distinction leads the column. */
export interface LaneCaptain {
  id: string;
  /** 1 to 3. */
  rank: number;
  branch: string;
  dressed: boolean;
}

/** A real-time battle of one army on its own road. Times are battle time unless said otherwise. */
export interface LaneBattle {
  /** The commander. */
  id: string;
  /** Commander id, "#" and the army. */
  key: string;
  army: number;
  /** The commander's own troops engaged; these are what comes home. */
  regular: number;
  /** The specialists among them; casualties leave it in place. */
  roster: SpecialistRoster;
  /** The autopilot steers from here on. */
  manualUntil: number;
  /** The contested sector; the home sector for the solo fronts. */
  tile: number;
  /** The column's position across the road, and where it is heading, 0 to 1. */
  x: number;
  aim: number;
  /** Troops in the lane, gate gains and allied support included. */
  count: number;
  /** `regular` at launch, the most that can be lost. */
  initial: number;
  /** Play time from which the squad burst may fire; the only field on the world's clock. */
  burstReady: number;
  burstAt: number | null;
  t: number;
  /** Time limit in seconds. */
  duration: number;
  /** Difficulty. */
  power: number;
  objects: LaneObject[];
  events: LaneEvent[];
  nextShot: number;
  nextHeal: number;
  /** Troops lost on the road so far. */
  loss: number;
  shot: { x: number; y: number; at: number } | null;
  autoPowers: boolean;

  /** From when each hero may cast again. */
  cooldowns?: Record<string, number>;
  /** From when any hero may cast. */
  skillLock?: number;
  /** Shield points that take losses first, 0 to 999. */
  barrier?: number;
  /** Percent, and the end of its effect. */
  fury?: number;
  furyUntil?: number;
  haste?: number;
  hasteUntil?: number;
  cast?: LaneCast;
  impacts?: LaneImpact[];
  /** Useful casts per hero, 1 to 99. */
  journeyCasts?: Record<string, number>;
  signal?: RelaySignal;
  /** When automatic powers look again. */
  nextCastCheck?: number;
  roadLog?: RoadLog;

  /** Computer commanders: next look at the road, the gate pair last judged, and whether they misjudged it. */
  lookAt?: number;
  gateAt?: string;
  misread?: boolean;

  outcome?: CasualtyOutcome;
  captain?: LaneCaptain;
  specialists?: SpecialistUnit[];
  veteranCast?: { role: number; at: number; x: number; y: number };
  unitPlan?: UnitPlan;
  pairCast?: PairCast;
  drone?: BattleDrone;
  titan?: HuntRecord;
  expedition?: ExpeditionRun;
}

/** A battle as every seat sees it. */
export interface LaneBattleView {
  id: string;
  key: string;
  army: number;
  regular: number;
  tile: number;
  x: number;
  aim: number;
  count: number;
  t: number;
  duration: number;
  power: number;
  objects: LaneObject[];
  shot: LaneBattle['shot'];
  burstReady: number;
  burstAt: number | null;
  manualUntil: number;
  /** The autopilot steers. */
  auto: boolean;
  /** The army's heroes, in their order. */
  heroes: string[];
  /** Specialists as [unit, troops]. */
  corps: [string, number][];
  /** Extra share of a gate's gain, 0 without the hero Sylva. */
  gateBonus: number;
  abilities: LaneAbility[];
  cast: LaneCast | null;
  autoPowers: boolean;
  barrier: number;
  furyUntil: number;
  hasteUntil: number;
  impacts: LaneImpact[];
  drone?: BattleDrone;
  /** Prestige level of each branch present at the highest grade. */
  insignia?: number[];
  pairCast?: PairCast;
  specialists?: SpecialistUnit[];
  veteranCast?: LaneBattle['veteranCast'];
  captain?: LaneCaptain;
  /** The last gate crossed. */
  crossing?: GateStep;
  expedition?: ExpeditionRun;
  titan?: HuntRecord;
}

/** Advances one battle; may end it. */
export function fight(_w: World, _b: LaneBattle, _dt: number): void {
  // stand-in: lane battles
}
