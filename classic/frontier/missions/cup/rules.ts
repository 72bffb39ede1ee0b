import type { Commander, World } from '../../engine/records.ts';

/** A commander's part in the running round. */
export interface CupEntry {
  /** Commander. */
  id: string;
  /** The alliance it scores for, fixed by its first contribution; and that alliance's name then. */
  team: string;
  name: string;
  points: number;
  /** Later points count double. */
  boost: boolean;
  /** Units counted this round, by goal kind. */
  counts: Record<string, number>;
}

/** An alliance on a board or in the cup's table. */
export interface CupStanding {
  id: string;
  name: string;
  points: number;
  /** 0 without points. */
  rank: number;
}

export interface Cup {
  round: number;
  entries: CupEntry[];
  table: CupStanding[];
  /** Closed rounds, newest first, with the alliances that scored. */
  last: { round: number; rows: CupStanding[] }[];
  /** Names of the winners of the last final. */
  champions: string[];
}

export interface CupWallet {
  tokens: number;
  /** Lifetime tokens. */
  earned: number;
  /** Trophies. */
  wins: number;
  /** The cup in which the boost was used, or -1. */
  boost: number;
  last: { round: number; name: string; points: number; rank: number; award: number } | null;
  /** The alliance that represents the commander for the trophy of that cup. */
  contender?: { cup: number; id: string; name: string };
}

/** What a seat sees, as `duel`. */
export interface CupView {
  round: number;
  rows: CupStanding[];
  table: CupStanding[];
  last: Cup['last'];
  champions: string[];
  me?: CupEntry;
  members: { id: string; points: number; boost: boolean }[];
  wallet: CupWallet;
}

export function purse(p: Commander): CupWallet {
  p.cup ??= { tokens: 0, earned: 0, wins: 0, boost: -1, last: null };
  return p.cup;
}

export function advance(w: World): Cup {
  w.duel ??= { round: 0, entries: [], table: [], last: [], champions: [] };
  return w.duel; // stand-in: cup
}

export function contribution(_w: World, _p: Commander, _kind: string, _n: number): void {
  // stand-in: cup
}

export function botCycle(_w: World, _p: Commander): void {
  // stand-in: cup
}

export function duelOrder(_w: World, _p: Commander, _command: { type: string; id?: unknown }): boolean {
  return false; // stand-in: cup
}

export function duelView(_w: World, _p: Commander): CupView | null {
  return null; // stand-in: cup
}

export function validateDuel(_w: World): void {
  // stand-in: cup
}
