import type { Commander, World } from '../../engine/records.ts';
import type { SiegeCombat } from '../siege/rules.ts';
import type { LiveTactics } from '../tactics/rules.ts';

/**
 * An attack on a headquarters by one commander or several.
 * Its columns are the marches that carry its id; all of them share its `end`.
 */
export interface Rally {
  id: string;
  leader: string;
  /** The creator's alliance then. */
  alliance: string | null;
  /** The headquarters under attack. */
  tile: number;
  /** False for a siege by one commander, which never waits for others. */
  group: boolean;
  /** Play time; bounds of the current phase. */
  start: number;
  end: number;
  phase: 'forming' | 'march' | 'siege';
  /** A human who had a computer ally lead it. */
  requester?: string;
  /** From the siege on. */
  combat?: SiegeCombat;
  /** Set when the siege opens: heroes at home lead the defence, and units bring their maneuvers. */
  localCommand?: true;
  combined?: true;
  /** A siege rebuilt from an old save. */
  legacyWatch?: true;
}

export interface RallyMember {
  id: string;
  army: number;
  count: number;
  power: number;
}

export interface RallySummary extends Omit<Rally, 'combat'> {
  power: number;
  members: RallyMember[];
  combat?: SiegeCombat & LiveTactics;
}

/** A rally in the public snapshot. */
export interface RallyView extends RallySummary {
  /** Play time at which the siege starts or started. */
  impact: number;
}

/** The four headquarters missions. */
export interface DispatchCommand {
  type: 'siege' | 'rally' | 'joinRally' | 'reinforce';
  tile?: number;
  /** Rally to join. */
  id?: string;
  /** All free troops when absent. */
  count?: number;
}

export function dispatch(w: World, p: Commander, command: DispatchCommand, army: number): boolean {
  return false; // stand-in: rallies
}

/** Moves every rally through its phases. Runs once a step, after the city offensives. */
export function advanceRallies(w: World): void {
  // stand-in: rallies
}
