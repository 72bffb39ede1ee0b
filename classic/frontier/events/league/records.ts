import type { PowerKind } from '../../battles/powers/tables.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { BranchId } from '../../ground/vocabulary.ts';
import type { TowerReward } from '../spire/rules.ts';

export type ArenaSide = 0 | 1;
export type ArenaInputKind = 'auto' | 'focus' | 'cast' | 'yield';

/** All that the arena knows of the engine. */
export type ArenaServices = Pick<EngineServices, 'heroes' | 'effects'>;

/** One slot of a frozen lineup; slots 0 and 1 are the front row. */
export interface ArenaFighter {
  id: string;
  branch: BranchId;
  /** Maximum health. */
  hp: number;
  /** Damage of a basic attack. */
  attack: number;
  /** Strength of the power, in percent. */
  skill: number;
  /** The hero's journey style. */
  path: '' | 'solo' | 'relay';
  /** Ticks between basic attacks. */
  tempo: number;
  /** Distinction rank 1..3; absent without one, like the ceremonial portrait's flag. */
  medal?: number;
  dressed?: boolean;
  /** Heirloom rank 1..12; absent without one. */
  heir?: number;
  /** Health, shield and energy at the start of the fight; absent means full, none and none. */
  current?: number;
  openShield?: number;
  openEnergy?: number;
}

export interface ArenaInput {
  /** Tick at which it took effect. */
  t: number;
  side: ArenaSide;
  kind: ArenaInputKind;
  /** auto: 0 or 1 for off or on; focus: the rival's slot; cast: the own slot. */
  slot: number;
}

/** A match as it is stored: two frozen teams and the players' inputs. Every moment of the fight is replayed from them. */
export interface ArenaMatch {
  id: string;
  /** Commanders of side 0 and 1; null for the computer. */
  ids: [string, string | null];
  names: [string, string];
  /** League stage 1..30 that set the computer's strength; 0 between two commanders. */
  stage: number;
  /** Play time of tick 0. */
  start: number;
  teams: [ArenaFighter[], ArenaFighter[]];
  log: ArenaInput[];
  /** Deciding tick, and the winning side or 2 for a draw; absent while the match is live. */
  end?: number;
  winner?: number;
  /** Paid for the first win of a league stage. */
  loot?: { cores: number; tickets: number };
  /** The distinction trial that this match is. */
  laurel?: { id: string; tier: number };
  /** The tower fight that this match is, and what its third win paid. */
  spire?: boolean;
  house?: number;
  floor?: number;
  round?: number;
  prize?: TowerReward;
  /** True for a freight duel. */
  cargo?: boolean;
}

/** A duel before it begins. */
export type Bout = Pick<ArenaMatch, 'stage' | 'teams' | 'laurel' | 'spire' | 'house' | 'floor' | 'round'>;

export interface ArenaUnit extends ArenaFighter {
  side: ArenaSide;
  slot: number;
  max: number;
  /** Health now; 0 is down. */
  hp: number;
  shield: number;
  energy: number;
  /** Ticks of the next basic attack, and from which the power may fire again. */
  next: number;
  ready: number;
  /** Ticks until which each bonus holds. */
  fury: number;
  haste: number;
  relay: number;
  damage: number;
  healing: number;
}

/** What the screens show of a hit or a power. */
export interface ArenaEvent {
  t: number;
  side: ArenaSide;
  slot: number;
  /** Side and slot of the unit affected. */
  to: ArenaSide;
  target: number;
  kind: 'basic' | PowerKind;
  /** Damage dealt, health restored or the new shield. */
  n: number;
}

/** The fight at one tick. */
export interface ArenaFrame {
  tick: number;
  winner: number | null;
  events: ArenaEvent[];
  /** Per side, the rival slot to strike first, or -1. */
  focus: [number, number];
  /** Per side, whether full gauges fire by themselves. */
  auto: [boolean, boolean];
  /** Side 0 in slot order, then side 1. */
  units: ArenaUnit[];
}

/** A commander's progress in the hero league. */
export interface LeagueRecord {
  /** Highest stage won, 0..30. */
  cleared: number;
  /** Results of friendly matches. */
  wins: number;
  losses: number;
  draws: number;
}

export interface LeagueInvitation {
  id: string;
  from: string;
  to: string;
  /** The sender's formation. */
  army: number;
  /** Play time at which it lapses. */
  end: number;
}

/** The world's arena: a commander is in one live match or one invitation at most. */
export interface LeagueBoard {
  live: ArenaMatch[];
  invitations: LeagueInvitation[];
  /** Finished matches, newest first. */
  archive: ArenaMatch[];
}

/** What the save check reads; towers and freight hand over their own matches in this shape. */
export interface LeagueHolder {
  players: { id: string; league?: LeagueRecord }[];
  league?: LeagueBoard;
}

/** A player's input as it arrives: id is the match's. */
export interface ArenaOrder {
  id?: string;
  kind?: string;
  slot?: number;
}
