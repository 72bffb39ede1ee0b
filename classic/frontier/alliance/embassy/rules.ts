import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { Outcome } from './tables.ts';

export type Good = 'food' | 'metal';

/** What an offer is about. */
export type Terms =
  | { kind: 'peace'; duration: number }
  | {
      kind: 'trade';
      /** The good that the proposer hands over; the recipient pays the other one. */
      give: Good;
      /** Amount already taken from the proposer. */
      send: number;
      ask: number;
    };

/** An offer between the leaders of two sides; times in play seconds. */
export type EnvoyOffer = Terms & {
  id: string;
  /** Proposing and target side. */
  a: string;
  b: string;
  /** The leaders of the two sides when the offer was made. */
  from: string;
  to: string;
  nameA: string;
  nameB: string;
  start: number;
  end: number;
};

export type FinishedOffer = EnvoyOffer & { result: Outcome; at: number };

/** A non-aggression pact between two sides; times in play seconds. */
export interface Pact {
  a: string;
  b: string;
  nameA: string;
  nameB: string;
  /** Every commander bound to side a, leavers included. */
  left: string[];
  /** The same for side b. */
  right: string[];
  start: number;
  end: number;
}

/** After a finished offer its two parties wait before they deal again. */
export interface EmbassyRest {
  a: string;
  b: string;
  from?: string;
  to?: string;
  kind: EnvoyOffer['kind'];
  /** True for a signed pact, whose rest binds its parties against everybody. */
  full: boolean;
  end: number;
  /** Everybody bound by the signed pact. */
  signed?: string[];
}

/** The season's embassy. */
export interface Embassy {
  pacts: Pact[];
  offers: EnvoyOffer[];
  rest: EmbassyRest[];
  /** Finished offers, newest first. */
  log: FinishedOffer[];
  /** Play time of the computer envoys' next proposal. */
  next: number;
  /** Proposal turns so far. */
  turn: number;
}

/** Why two sides cannot deal now; empty when they can. */
export type Obstacle = '' | 'war' | 'rest' | 'pending' | 'pact' | 'combat' | 'late' | 'mixed';

export type EnvoyCommand =
  | ({ type: 'envoy'; season: number; side: string; target: string; recipient: string } & Terms)
  | { type: 'envoyReply'; id: string; answer: 'accept' | 'decline' | 'withdraw' };

/** Reads an embassy command from the wire. */
export function diplomaticCommand(_raw: unknown): EnvoyCommand | null {
  return null; // stand-in: embassy
}

export function diplomaticOrder(_w: World, _p: Commander, _raw: unknown, _s: EngineServices): boolean {
  return false; // stand-in: embassy
}

/** Opens the season's empty embassy. */
export function initDiplomacy(w: World): void {
  w.tarrowen.embassy = { pacts: [], offers: [], rest: [], log: [], next: w.time + 480, turn: 0 };
}

/** Whether pacts allow the commander this change of alliance. */
export function maySwitch(_w: World, _p: Commander, _command: { type: string; id?: unknown }): boolean {
  return true; // stand-in: embassy
}

/** To be called after a commander joined or left an alliance, or took its lead. */
export function membershipChanged(_w: World, _p: Commander, _s: EngineServices): void {
  // stand-in: embassy
}

/** Closes the open offers between two sides for a war, or all of them for the season's end. */
export function cancelDiplomacy(_w: World, _s: EngineServices, _a?: string, _b?: string): void {
  // stand-in: embassy
}
