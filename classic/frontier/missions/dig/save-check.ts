/*
 * Checks the dig data of a loaded world: the shared site with its boards, then each player's
 * collection. Shape tests stand before the reads that depend on them, so the order inside the &&
 * chains matters. Any failure ends in one error, and ensure runs only on data that passed.
 */
import type { World } from '../../ground/records.ts';
import { isDistinct, isNumber, isRecord, isRow, isWhole } from '../../../../shared/input-checks.ts';
import { cap, CELLS, CELLS_OF_PIECE, COMPUTER_REST, MAX_BOARDS, PIECES, rest } from './tables.ts';
import { type DigCollection, type DigSite, ensure, fits, roundOf, treasureOf, TREASURES } from './rules.ts';

/** Ids of commanders and alliances. */
const isId = (value: unknown): boolean => typeof value === 'string' && value.length > 0 && value.length <= 128;

/**
 * A side is "a:" or "p:" followed by an id of 1 to 128 characters. The time in next may lie at
 * most 15 seconds ahead (14 + 1), and no cell may be opened twice.
 */
function isBoard(w: World, board: unknown): boolean {
  if (!isRecord(board) || typeof board.side !== 'string') return false;
  if (!/^[ap]:/.test(board.side) || !isId(board.side.slice(2))) return false;
  const { opened, next } = board;
  return (
    isNumber(next, 0, w.time + COMPUTER_REST + 1) &&
    Array.isArray(opened) &&
    opened.length <= CELLS &&
    opened.every((entry) => isRecord(entry) && isWhole(entry.x, 0, CELLS - 1) && isId(entry.id)) &&
    isDistinct(opened.map((entry) => entry.x))
  );
}

/**
 * Cells are compared as joined text, so their order must match a listed placement too.
 */
const isPiece = (piece: unknown, id: number): boolean =>
  isRecord(piece) &&
  piece.id === id &&
  isRow(piece.cells, CELLS_OF_PIECE, 0, CELLS - 1) &&
  fits.some((place) => place.join() === String(piece.cells));

function isSite(w: World, dig: DigSite): boolean {
  const { round, season, tile, pieces, boards } = dig;
  // The round is checked first because it decides which treasure each piece must be. Distinct
  // cells across the three pieces rule out overlaps.
  return (
    isWhole(round, 0, roundOf(w)) &&
    isWhole(season, 0, w.season) &&
    isWhole(tile, 0, w.tiles.length - 1) &&
    Array.isArray(pieces) &&
    pieces.length === PIECES &&
    pieces.every((piece, i) => isPiece(piece, treasureOf(round, i))) &&
    isDistinct(pieces.flatMap((piece) => piece.cells)) &&
    Array.isArray(boards) &&
    boards.length <= MAX_BOARDS &&
    boards.every((board) => isBoard(w, board)) &&
    isDistinct(boards.map((board) => board.side))
  );
}

/**
 * A paid treasure must have a count above zero, and ready may lie at most 7 × 6 seconds ahead,
 * plus a small margin.
 */
const isCollection = (w: World, { items, paid, ready }: DigCollection): boolean =>
  isRow(items, TREASURES, 0, 1e8) &&
  Array.isArray(paid) &&
  paid.length <= PIECES &&
  isDistinct(paid) &&
  paid.every((treasure) => isWhole(treasure, 0, TREASURES - 1) && items[treasure]! > 0) &&
  isNumber(ready, 0, w.time + cap * rest + 0.01);

/** Load check. Without a site only the collections are looked at. */
export function check(w: World): void {
  const sound =
    (w.dig === undefined || (isRecord(w.dig) && isSite(w, w.dig))) &&
    w.players.every((p) => p.collection === undefined || (isRecord(p.collection) && isCollection(w, p.collection)));
  if (!sound) throw new Error('Invalid excavation');
  ensure(w);
}
