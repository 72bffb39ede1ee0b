import type { Commander, March, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { ArenaFighter, ArenaMatch, ArenaOrder } from '../arena/engine.ts';
import { FIRST_TURN } from './tables.ts';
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

export interface FreightOrder extends ArenaOrder {
  type: string;
  army?: number;
}

/** A point of the board in tile units, and how much of the way lies behind it. */
export interface RoadPoint {
  x: number;
  y: number;
  p: number;
}

export function init(p: Pick<Commander, 'shipping'>): ShippingRecord {
  return (p.shipping ??= { cycle: -1, roll: 0, used: [], ready: 0, delivered: 0, raids: 0, history: [] });
}

/** The world's freight board, created when absent. */
export function pool(w: Pick<World, 'freight' | 'time' | 'seed'>): FreightBoard {
  return (w.freight ??= { trucks: [], archive: [], think: w.time + FIRST_TURN, turn: 0, seed: w.seed });
}

/** Where a freight or intercept march is at a play time. Also runs on the phone's snapshot. */
export function position(
  v: Pick<World, 'marches' | 'w'>,
  m: Pick<March, 'from' | 'tile' | 'start' | 'end' | 'kind' | 'truck' | 'contact'>,
  _t: number,
): RoadPoint {
  return { x: (m.from % v.w) + 0.5, y: Math.floor(m.from / v.w) + 0.5, p: 0 }; // stand-in: freight
}

export function order(_w: World, _p: Commander, _a: FreightOrder, _s: EngineServices): boolean {
  return false; // stand-in: freight
}

/** Calls a truck or an interceptor back. */
export function recall(_w: World, _m: March, _s: EngineServices): boolean {
  return false; // stand-in: freight
}

export function tick(_w: World, _s: EngineServices): void {
  // stand-in: freight
}

export function view(w: World, p: Commander, _s: EngineServices): FreightPrivateView {
  const record = init(p); // stand-in: freight
  return {
    offers: [],
    refreshAt: w.time,
    rerolls: 0,
    ready: record.ready,
    trucks: [],
    own: null,
    fight: null,
    replays: [],
    history: record.history,
    delivered: record.delivered,
    raids: record.raids,
    teams: [],
  };
}

export function validate(w: World, _s: EngineServices): void {
  pool(w); // stand-in: freight
  for (const p of w.players) init(p);
}
