import type { Commander, World } from '../../engine/records.ts';
import type { ArenaFighter, ArenaMatch, ArenaOrder, ArenaServices, LeagueInvitation } from './engine.ts';

export { init, validate } from './engine.ts';

export interface LeagueRank {
  id: string;
  cleared: number;
  wins: number;
  losses: number;
  draws: number;
  /** In a live match or an invitation. */
  busy: boolean;
}

/** A seat's private view of the arena. */
export interface ArenaView {
  live: ArenaMatch | null;
  invite: LeagueInvitation | null;
  archive: ArenaMatch[];
  /** Lineups of the three formations. */
  teams: ArenaFighter[][];
  ranks: LeagueRank[];
}

export interface LeagueOrder extends ArenaOrder {
  type: string;
  army?: number;
  stage?: number;
  tier?: number;
}

/** What the first win of a stage pays. */
export function prize(stage: number): { cores: number; tickets: number } {
  return { cores: 4 + stage, tickets: stage % 5 === 0 ? 4 : 1 };
}

/** Drops lapsed invitations and settles decided matches. */
export function tickLeague(w: World): void {
  w.league ??= { live: [], invitations: [], archive: [] }; // stand-in: league
}

export function order(_w: World, _p: Commander, _a: LeagueOrder, _s: ArenaServices): boolean {
  return false; // stand-in: league
}

export function view(_w: World, _p: Commander, _s: ArenaServices): ArenaView {
  return { live: null, invite: null, archive: [], teams: [[], [], []], ranks: [] }; // stand-in: league
}
