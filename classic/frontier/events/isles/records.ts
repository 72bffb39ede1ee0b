import type { BranchId } from '../../ground/vocabulary.ts';

/** 0 is Azure, 1 is Coral. */
export type StormSide = 0 | 1;
export type StormOwner = -1 | StormSide;
export type StormAbility = 'ward' | 'restore' | 'rally';
export type StormPace = 'calm' | 'normal';

export interface StormSite {
  /** -1 while neutral. */
  owner: StormOwner;
  /** -6..6, positive toward side 0. */
  charge: number;
  /** Both sides were docked here in the latest second. */
  contested: boolean;
  /** For each side, the seconds in which it scored here. */
  held: [number, number];
}

/** What a seat fights with. A computer captain has only the rating and the branch. */
export interface StormKit {
  /** 94..122. */
  rating: number;
  /** The captain's branch; it gives the seat its perk. */
  branch: BranchId;
  army?: number;
  heroes?: string[];
  branches?: BranchId[];
  /** Troops shown, 10..120, and how many of them are cadets. */
  count?: number;
  cadets?: number;
  /** Position in `heroes`. */
  captain?: number;
}

/** One of the three kits that a commander may bring. */
export interface StormChoice {
  army: number;
  heroes: string[];
  branches: BranchId[];
  count: number;
  cadets: number;
  rating: number;
}

/** A place in the match. All times are match seconds. */
export interface StormSeat {
  index: number;
  /** Commander id; null for a computer captain. */
  id: string | null;
  name: string;
  bot: boolean;
  side: StormSide;
  ready: boolean;
  /** The commander asked for the pilot; the pilot plays now. */
  auto: boolean;
  pilot: boolean;
  /** When the seat was first seen disconnected. */
  offline: number | null;
  /** When the pilot plans next, and until when the seat can neither mark nor cast. */
  next: number;
  ping: number;
  cool: number;
  /** Manual orders counted, and the second of the last one. */
  orders: number;
  last: number;
  captures: number;
  held: number;
  /** Damage dealt; a real number, since groups share it. */
  hits: number;
  repairs: number;
  revivals: number;
  /** Humans only: the side in the world's diplomacy, and the name it plays under. */
  faction?: string;
  banner?: string;
  kit: StormKit;
}

/** One of a seat's two groups of ships. All times are match seconds. */
export interface StormGroup {
  seat: number;
  /** 0 the scouts, 1 the guard. */
  k: number;
  side: StormSide;
  /** Where it is docked, or last left. */
  at: number;
  /** Where it is sailing; null when docked. */
  to: number | null;
  /** Where it is bound for; only its own commander sees it. */
  goal: number;
  start: number;
  end: number;
  /** 0..100; 0 is sunk. */
  hp: number;
  /** When a sunk group is back at its port. */
  back: number;
  /** Until when each effect lasts or shows. */
  ward: number;
  rally: number;
  heal: number;
  hit: number;
}

/** An island that a commander marked for his side. */
export interface StormSignal {
  tile: number;
  seat: number;
  end: number;
}

export interface StormEvent {
  type: 'capture' | 'lost' | 'storm' | StormAbility;
  tile: number;
  /** -1 for the storm. */
  side: StormOwner;
  t: number;
}

/** The live match. */
export interface StormRound {
  id: number;
  season: number;
  phase: 'lobby' | 'play' | 'result';
  /** Play times at which the phase began and ends; the result keeps the start of play. */
  start: number;
  end: number;
  /** Seconds of play resolved, 0..180. */
  t: number;
  scores: [number, number];
  seats: StormSeat[];
  /** Two for each seat, in seat order. */
  units: StormGroup[];
  sites: StormSite[];
  /** One a side; a lapsed signal stays until the next. */
  pings: [StormSignal | null, StormSignal | null];
  /** Newest first. */
  events: StormEvent[];
  /** Where the storm's way around the islands begins. */
  rotation: number;
  pace: StormPace;
  /** The side of computer captains that plays at a learner's pace, or -1. */
  rookie: StormOwner;
}

export interface StormPrize {
  cores: number;
  tickets: number;
  score: number;
}

/** A seat in a match report; the last four fields are a human's. */
export interface StormRow {
  index: number;
  name: string;
  side: StormSide;
  bot: boolean;
  ready: boolean;
  captures: number;
  held: number;
  hits: number;
  repairs: number;
  revivals: number;
  id?: string;
  orders?: number;
  eligible?: boolean;
  prize?: StormPrize | null;
}

export interface StormReport {
  id: number;
  season: number;
  /** -1 for a draw. */
  winner: StormOwner;
  scores: [number, number];
  /** For each island, the seconds in which each side scored there. */
  held: [number, number][];
  rows: StormRow[];
}

/** A banner in the season's standings: an alliance, or a commander without one. */
export interface StormStanding {
  id: string;
  name: string;
  solo: boolean;
  games: number;
  wins: number;
  draws: number;
  points: number;
}

/** The world's Storm Isles. */
export interface StormState {
  /** Id of the latest match opened. */
  serial: number;
  live: StormRound | null;
  /** Prizes that commanders received this season. */
  awards: { id: string; n: number }[];
  /** Newest first. */
  history: StormReport[];
  table: StormStanding[];
  archives: { season: number; table: StormStanding[] }[];
}

interface StormCall {
  type: 'isles';
  season: number;
  /** The match serial that the phone last saw. */
  id: number;
}

export type StormCommand = StormCall &
  (
    | { op: 'join'; army: number; side: StormSide; captain: number; pace?: StormPace }
    | { op: 'leave' }
    | { op: 'ready' | 'auto'; enabled: boolean }
    | { op: 'ping'; tile: number }
    | { op: 'go'; k: number; tile: number }
    | { op: 'cast'; k: number; skill: StormAbility }
  );
