/*
 * Checks the councils and outpost awards of a loaded world and throws if anything in them breaks a
 * rule. `check` first fills in absent lists, then `sound` tests the world as a whole and hands
 * each board to `soundBoard`, which leaves the front to `soundFront`. The conditions are chained
 * with `&&`, so type checks come before the tests that rely on them.
 */
import { everyone, faction } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { isDistinct, isNumber, isToken, isWhole } from '../../../../shared/input-checks.ts';
import { soundFront } from './fronts.ts';
import type { CommandBoard } from './rules.ts';
import { AWARD_LIMIT, BOARD_LIMIT, LOG_LIMIT, ROLE_LIMIT, TRANSFER } from './tables.ts';

const TOLERANCE = 0.001;

/** The councils' load check. Creates what an older save lacks. */
export function check(w: World): void {
  // Replaces null or undefined only; a value of a wrong type stays and is rejected by `sound`.
  w.commandPosts ??= [];
  w.commandAwards ??= [];
  if (!sound(w)) throw new Error('Invalid alliance council');
}

function sound(w: World): boolean {
  const { commandPosts: boards, commandAwards: awards } = w;
  const commanders = new Set(everyone(w).map(({ id }) => id));
  return (
    w.alliances.every(({ id, leader }) => w.players.some((p) => p.id === leader && p.alliance === id)) &&
    Array.isArray(boards) &&
    boards.length <= BOARD_LIMIT &&
    isDistinct(boards.map(({ id }) => id)) &&
    boards.every((board) => soundBoard(w, board)) &&
    Array.isArray(awards) &&
    awards.length <= AWARD_LIMIT &&
    awards.every(({ id, tile }) => commanders.has(id) && isWhole(tile, 0) && objectiveTile(w.tiles[tile])) &&
    isDistinct(awards.map(({ id, tile }) => `${tile} ${id}`))
  );
}

function soundBoard(w: World, board: CommandBoard): boolean {
  const { id, roles, handover, ready, log } = board;
  const alliance = typeof id === 'string' ? faction(w, id) : undefined;
  if (!alliance) return false;
  // The leader does not count as a member here, so he can neither hold a role nor be offered the
  // leadership he already has.
  const member = (who: unknown) => w.players.some((p) => p.id === who && p.alliance === id && who !== alliance.leader);
  return (
    isNumber(ready, 0) &&
    Array.isArray(log) &&
    log.length <= LOG_LIMIT &&
    log.every(({ at, fr, en }) => isNumber(at, 0) && typeof fr === 'string' && typeof en === 'string') &&
    Array.isArray(roles) &&
    roles.length <= ROLE_LIMIT &&
    roles.every((holder) => member(holder.id) && typeof holder.war === 'boolean') &&
    roles.every(({ role }) => role === 'deputy' || role === 'officer') &&
    roles.filter(({ role }) => role === 'deputy').length <= 1 &&
    isDistinct(roles.map((holder) => holder.id)) &&
    !(alliance.bot && (roles.length || handover)) &&
    (!handover || (isToken(handover.id) && member(handover.to) && soundOffer(w, handover.end))) &&
    soundFront(w, board)
  );
}

/**
 * Only the far end is bounded: an offer that has already expired still loads, but one that
 * outlasts a full `TRANSFER` from now does not.
 */
function soundOffer(w: World, end: number): boolean {
  return isNumber(end, 0) && end <= w.time + TRANSFER + TOLERANCE;
}
