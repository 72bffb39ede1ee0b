/*
 * Checks the alliance cup and every commander's wallet in a loaded world, and creates either one
 * where it is absent. Small predicates for names, counts and rows build up to the two large ones.
 * Creation comes before checking, so new and loaded data pass through the same tests.
 */
import type { World } from '../../ground/records.ts';
import { isDistinct, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { CAP, CUP_ROUNDS } from './tables.ts';
import { type Cup, type CupWallet, fresh, freshCup, roundAt } from './rules.ts';

/** What a save may hold. */
const MAX_ENTRIES = 20;

const MAX_ROWS = 80;

const MAX_NAME = 128;

/**
 * An empty name is accepted.
 */
const isName = (value: unknown): boolean => typeof value === 'string' && value.length <= MAX_NAME;

const isCount = (value: unknown): boolean => isWhole(value, 0);

const isStanding = (row: unknown): boolean =>
  isRecord(row) && isName(row.id) && isName(row.name) && isCount(row.points) && isCount(row.rank);

const isTable = (rows: unknown): boolean => Array.isArray(rows) && rows.length <= MAX_ROWS && rows.every(isStanding);

const isEntry = (entry: unknown): boolean =>
  isRecord(entry) &&
  isName(entry.id) &&
  isName(entry.team) &&
  isName(entry.name) &&
  isWhole(entry.points, 0, CAP) &&
  typeof entry.boost === 'boolean' &&
  isRecord(entry.counts) &&
  Object.values(entry.counts).every(isCount);

/**
 * Entries are checked one by one before their ids are read, and a commander may have only one
 * entry per round.
 */
const isCup = ({ round, table, entries, last, champions }: Cup): boolean =>
  isCount(round) &&
  isTable(table) &&
  Array.isArray(entries) &&
  entries.length <= MAX_ENTRIES &&
  entries.every(isEntry) &&
  isDistinct(entries.map((entry) => entry.id)) &&
  Array.isArray(last) &&
  last.length <= CUP_ROUNDS &&
  last.every((closed) => isRecord(closed) && isCount(closed.round) && isTable(closed.rows)) &&
  Array.isArray(champions) &&
  champions.every(isName);

/**
 * Lifetime tokens are checked first because they limit the balance: spending lowers tokens but
 * leaves earned as it is. A boost of -1 means none was used yet, and last and contender may be
 * absent.
 */
function isWallet({ tokens, earned, wins, boost: used, last, contender }: CupWallet): boolean {
  return (
    isWhole(earned, 0) &&
    isWhole(tokens, 0, earned) &&
    isCount(wins) &&
    isWhole(used, -1) &&
    (!last || (isName(last.name) && [last.round, last.points, last.rank, last.award].every(isCount))) &&
    (!contender || (isCount(contender.cup) && isName(contender.id) && isName(contender.name)))
  );
}

/** Load check; creates what is missing. */
export function check(w: World): void {
  w.duel ??= freshCup(roundAt(w));
  if (!isRecord(w.duel) || !isCup(w.duel)) throw new Error('Invalid alliance cup');
  // Calling fresh stores the new wallet on the commander, which is why p.cup can be read directly
  // in the second test.
  for (const p of w.players)
    if (!isRecord(p.cup ?? fresh(p)) || !isWallet(p.cup)) throw new Error('Invalid alliance cup');
}
