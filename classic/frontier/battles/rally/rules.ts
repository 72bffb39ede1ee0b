import { canSend, free, rosterFor } from '../../numbers/armies.ts';
import { ally, everyone, pick, player, tileOf } from '../../ground/lookups.ts';
import { renew } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import { isDue } from '../../progression/deadline.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { march } from '../march/rules.ts';
import { resolveSiege } from '../siege/resolve.ts';
import { runCombat, type SiegeCombat, startCombat } from '../siege/rules.ts';
import { SIEGE_TIME } from '../siege/tables.ts';
import type { LiveTactics } from '../tactics/rules.ts';
import { contingent, depart, disband, hostile, strength } from './columns.ts';
import { FORMING } from './tables.ts';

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

interface RallyMember {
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

/** Sends a column for one of the four headquarters missions. A refusal leaves no notice. */
export function dispatch(w: World, p: Commander, command: DispatchCommand, army: number): boolean {
  const available = free(w, p);
  const { type, count = available } = command;
  if (!canSend(w, p, army) || !Number.isInteger(count) || count < MIN_TROOPS || count > available) return false;
  const joined = type === 'joinRally' ? joinable(w, p, command.id) : null;
  if (type === 'joinRally' && !joined) return false;
  const q = headquarters(w, joined ? joined.tile : command.tile);
  if (!q) return false;
  const aiding = type === 'reinforce';
  if (aiding ? q === p || !ally(p, q) : !hostile(w, p, q) || (type === 'rally' && !p.alliance)) return false;

  const roster = rosterFor(w, p, army, count);
  const power = strength(p, army, count, roster);
  const rally = aiding ? null : (joined ?? callRally(w, p, q, type === 'rally'));
  march(w, p, p.home, q.home, aiding ? 'reinforce' : 'rally', army, count, null, roster);
  const column = w.marches.at(-1)!;
  column.power = power;
  if (!rally) return true;
  column.rallyId = rally.id;
  column.end = rally.end;
  if (!rally.group) depart(w, rally);
  return true;
}

/** The rally of the commander's alliance that still takes columns. */
function joinable(w: World, p: Commander, id: unknown): Rally | null {
  const rally = pick(w.rallies, id);
  const open = rally?.phase === 'forming' && !!p.alliance && p.alliance === rally.alliance && rally.end > w.time;
  return open ? rally : null;
}

/** The commander whose headquarters stands on this tile. */
function headquarters(w: World, tile: unknown): Commander | undefined {
  const q = Number.isInteger(tile) ? player(w, w.tiles[tile as number]?.owner) : undefined;
  return q?.home === tile ? q : undefined;
}

/** Opens a rally and warns everybody concerned. */
function callRally(w: World, p: Commander, q: Commander, group: boolean): Rally {
  w.serial += 1;
  const rally: Rally = {
    id: `r${w.serial}`,
    leader: p.id,
    alliance: p.alliance,
    tile: q.home,
    group,
    start: w.time,
    end: w.time + FORMING,
    phase: 'forming',
  };
  w.rallies.push(rally);
  for (const friend of everyone(w)) {
    if (!ally(friend, q)) continue;
    renew(
      w,
      friend,
      `threat ${p.id} ${q.id}`,
      `${p.name} prépare une attaque contre ${q.name}`,
      `${p.name} is preparing to attack ${q.name}`,
    );
  }
  for (const friend of group ? everyone(w) : []) {
    if (friend === p || !ally(friend, p)) continue;
    renew(
      w,
      friend,
      `call ${p.id}`,
      `${p.name} appelle au rassemblement contre ${q.name}`,
      `${p.name} is rallying against ${q.name}`,
    );
  }
  return rally;
}

/**
 * Moves every rally through its phases. Runs once a step, after the city offensives. A breach shields its target,
 * which cancels the rallies that come later in the list within the same pass.
 */
export function advanceRallies(w: World): void {
  // `disband` writes a new list, so this walk meets every rally once.
  for (const rally of w.rallies) {
    const q = player(w, tileOf(w, rally.tile).owner);
    const leader = player(w, rally.leader);
    if (!leader || !hostile(w, leader, q)) {
      disband(w, rally, true);
      continue;
    }
    const ended = isDue(rally, w.time);
    if (rally.phase === 'siege') {
      runCombat(w, rally);
      const { attack, defense } = rally.combat!;
      if (ended || attack <= 0 || defense <= 0) resolveSiege(w, rally, q);
    } else if (ended) {
      if (rally.phase === 'forming') depart(w, rally);
      else besiege(w, rally);
    }
  }
}

/** The columns have arrived: the siege begins. Its first exchanges wait for the next pass. */
function besiege(w: World, rally: Rally): void {
  rally.phase = 'siege';
  rally.start = w.time;
  rally.end = w.time + SIEGE_TIME;
  for (const column of contingent(w, rally)) {
    column.kind = 'assault';
    column.from = rally.tile;
    column.start = rally.start;
    column.end = rally.end;
  }
  startCombat(w, rally);
}
