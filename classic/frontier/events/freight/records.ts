import type { ArenaFighter, ArenaMatch } from '../league/records.ts';
import type { Good } from './tables.ts';

/** Goods in the order in which they are listed to the player. */
export type Cargo = Partial<Record<Good, number>>;

/** A contract on offer; computed afresh each time, never stored. */
export interface FreightOffer {
  /** Cycle, draw, index, headquarters level, garage level and home, joined by colons. */
  id: string;
  grade: number;
  tile: number;
  /** Travel time. */
  seconds: number;
  loot: Cargo;
}

/** A truck on the road. */
export interface FreightTruck {
  id: string;
  owner: string;
  tile: number;
  /** 0..4. */
  grade: number;
  /** Play time of delivery. */
  end: number;
  /** Cargo left. */
  loot: Cargo;
  /** The owner's lineup, frozen at dispatch. */
  team: ArenaFighter[];
  /** Who is after it, and the play time of contact. */
  raider: string | null;
  contact: number | null;
  /** One duel a truck: true once it was fought. */
  spent: boolean;
  robbed: boolean;
  /** The interceptor's lineup while an interception is pending. */
  rivals?: ArenaFighter[];
  /** The live duel, from contact until it is settled. */
  fight?: ArenaMatch;
}

export interface FreightBoard {
  /** In the order of their dispatch. */
  trucks: FreightTruck[];
  /** Finished duels, newest first. */
  archive: ArenaMatch[];
  /** Play time of the computer rivals' next turn, and its number. */
  think: number;
  turn: number;
  /** The world's random state when the board was created; offers are drawn from it. */
  seed: number;
}

/** A commander's own freight book. */
export interface ShippingRecord {
  /** Cycle of the offers, -1 before the first. */
  cycle: number;
  /** Boards drawn again in this cycle. */
  roll: number;
  /** Offers dispatched from this board. */
  used: string[];
  /** Play time from which the next mission may start. */
  ready: number;
  delivered: number;
  /** Interceptions won. */
  raids: number;
  /** Newest first. */
  history: { at: number; fr: string; en: string }[];
}

/** Why a commander may not intercept a truck; empty when he may. */
export type RaidRefusal = '' | 'self' | 'ally' | 'truce' | 'hit' | 'busy' | 'late';

export interface FreightTruckView extends Omit<FreightTruck, 'team' | 'rivals' | 'fight'> {
  /** Rating of the lineup aboard. */
  power: number;
  reason: RaidRefusal;
}

/** A seat's private view of the roads. */
export interface FreightPrivateView {
  offers: FreightOffer[];
  /** Play time of the next board of offers. */
  refreshAt: number;
  rerolls: number;
  ready: number;
  trucks: FreightTruckView[];
  /** The truck that the commander owns or chases, and its duel. */
  own: string | null;
  fight: ArenaMatch | null;
  replays: ArenaMatch[];
  history: ShippingRecord['history'];
  delivered: number;
  raids: number;
  /** For each army its rating, whether it must stay, and the seconds to a truck. */
  teams: { army: number; power: number; blocked: boolean; eta: number }[];
}
