import { inTurn } from '../../../../shared/arithmetic.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { factions, pick } from '../../ground/lookups.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import {
  cap,
  CELLS,
  CELLS_OF_PIECE,
  COMPUTER_REST,
  names,
  period,
  PIECES,
  rest,
  SET_CORES,
  SET_TICKETS,
  shapes,
  SIDE,
  TREASURE_CORES,
} from './tables.ts';

/** One side's digging at the site. */
export interface DigBoard {
  /** "a:" and an alliance, or "p:" and a commander without one. */
  side: string;
  /** Cells in digging order, each with the commander who dug it. */
  opened: { x: number; id: string }[];
  /** Play time of the computer members' next dig. */
  next: number;
}

interface DigPiece {
  /** Treasure, 0 to 15. */
  id: number;
  cells: number[];
}

export interface DigSite {
  round: number;
  season: number;
  tile: number;
  pieces: DigPiece[];
  boards: DigBoard[];
}

export interface DigCollection {
  /** Treasures received ever, by id. */
  items: number[];
  /** Treasures received at the current site. */
  paid: number[];
  /** Play time at which the energy is full again. */
  ready: number;
}

/** What a seat sees, as `excavation`; pieces show only where the side has dug. */
export interface ExcavationView {
  /** Piece cells still hidden in each row and column. */
  rows: number[];
  cols: number[];
  /** -2 not dug, -1 empty, else the treasure found there. */
  cells: number[];
  round: number;
  season: number;
  side: string;
  /** Play time at which the site closes. */
  end: number;
  /** `n` cells of the treasure opened. */
  pieces: { id: number; n: number }[];
  /** Energy, and play time of the next point (0 when full). */
  stock: number;
  next: number;
  paid: number[];
  items: number[];
  helpers: { id: string; n: number }[];
  last?: { x: number; id: string };
  /** Next dig of the alliance's computer members; -1 before the first dig, 0 without such members. */
  bot: number;
}

type Reporter = Pick<EngineServices, 'report'>;

export const TREASURES = names.length;

/** A cell's state before it is dug, and dug without a find. */
const HIDDEN = -2;
const EMPTY = -1;

/** Every place a treasure can lie in, shape by shape: none leaves the board or wraps round its edge. */
export const fits: readonly (readonly number[])[] = shapes.flatMap((shape) =>
  Array.from({ length: CELLS }, (_, anchor) => shape.map((offset) => anchor + offset)).filter((cells, anchor) =>
    cells.every((cell, i) => cell < CELLS && cell % SIDE === (anchor % SIDE) + (shape[i]! % SIDE)),
  ),
);

export const roundOf = (w: Pick<World, 'time'>): number => Math.floor(w.time / period);

const sideOf = (p: Pick<Commander, 'id' | 'alliance'>): string => (p.alliance ? `a:${p.alliance}` : `p:${p.id}`);

const boardOf = (dig: DigSite, side: string): DigBoard | undefined => dig.boards.find((board) => board.side === side);

/** Draws a site from a stream of its own: the world's is read, never moved. */
function create(w: World, round: number): DigSite {
  let seed = (w.seed ^ Math.imul(round + 1, 2_654_435_761)) >>> 0;
  const draw = <T>(list: readonly T[]): T => {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0;
    return inTurn(list, seed);
  };
  const deposits = w.tiles.filter(({ kind }) => kind === 'mine' || kind === 'monster');
  const { id: tile } = draw(deposits.length ? deposits : w.tiles);
  const taken = new Set<number>();
  const pieces = Array.from({ length: PIECES }, (_, i): DigPiece => {
    const cells = draw(fits.filter((place) => !place.some((cell) => taken.has(cell))));
    for (const cell of cells) taken.add(cell);
    return { id: treasureOf(round, i), cells: [...cells] };
  });
  return { round, season: w.season, tile, pieces, boards: [] };
}

/** Sixteen rounds offer every treasure, whatever the draws. */
export const treasureOf = (round: number, piece: number): number => (PIECES * round + piece) % TREASURES;

/** The current site; a new round or season opens the next one. */
export function ensure(w: World): DigSite {
  const round = roundOf(w);
  if (w.dig?.round === round && w.dig.season === w.season) return w.dig;
  for (const p of w.players) if (p.collection) p.collection.paid = [];
  w.dig = create(w, round);
  return w.dig;
}

/** The sector of the current site. */
export const site = (w: World): number => ensure(w).tile;

/** Complete copies of a set. */
export const laps = (items: readonly number[], set: number): number => Math.min(...items.slice(4 * set, 4 * set + 4));

const freshCollection = (): DigCollection => ({ items: Array<number>(TREASURES).fill(0), paid: [], ready: 0 });

const energy = (w: Pick<World, 'time'>, ready: number): number =>
  Math.min(cap, Math.max(0, cap - Math.ceil((ready - w.time) / rest)));

interface Clues {
  rows: number[];
  cols: number[];
  cells: number[];
}

/** What a side can tell of the board: its finds, and how much each row and column still hides. */
function clues({ pieces }: DigSite, opened: DigBoard['opened']): Clues {
  const cells = Array<number>(CELLS).fill(HIDDEN);
  const rows = Array<number>(SIDE).fill(0);
  const cols = Array<number>(SIDE).fill(0);
  for (const { x } of opened) cells[x] = EMPTY;
  for (const piece of pieces) {
    for (const cell of piece.cells) {
      if (cells[cell] === EMPTY) {
        cells[cell] = piece.id;
      } else {
        rows[Math.floor(cell / SIDE)]! += 1;
        cols[cell % SIDE]! += 1;
      }
    }
  }
  return { rows, cols, cells };
}

/** Only where both the row and the column still hide something. */
const diggable = ({ rows, cols, cells }: Clues, cell: number): boolean =>
  cells[cell] === HIDDEN && rows[Math.floor(cell / SIDE)]! > 0 && cols[cell % SIDE]! > 0;

const found = ({ opened }: DigBoard, { cells }: DigPiece): number =>
  cells.filter((cell) => opened.some(({ x }) => x === cell)).length;

/** Opens a cell; the last one of a treasure pays everybody who has dug on the board. */
function reveal(w: World, dig: DigSite, board: DigBoard, cell: number, digger: string, s: Reporter): void {
  board.opened.push({ x: cell, id: digger });
  const piece = dig.pieces.find(({ cells }) => cells.includes(cell));
  if (piece && found(board, piece) === CELLS_OF_PIECE) award(w, board, piece.id, s);
}

function award(w: World, board: DigBoard, treasure: number, s: Reporter): void {
  const set = Math.floor(treasure / 4);
  const { fr, en } = names[treasure]!;
  for (const p of w.players) {
    if (sideOf(p) !== board.side || !board.opened.some(({ id }) => id === p.id)) continue;
    const collection = (p.collection ??= freshCollection());
    if (collection.paid.includes(treasure)) continue;
    collection.paid.push(treasure);
    const before = laps(collection.items, set);
    collection.items[treasure]! += 1;
    if (laps(collection.items, set) > before) {
      p.cores += SET_CORES;
      p.tickets += SET_TICKETS;
      s.report(
        w,
        p,
        `Fouilles · ${fr} · série complète, +${SET_CORES} cristaux et ${SET_TICKETS} billets`,
        `Dig · ${en} · full set, +${SET_CORES} crystals and ${SET_TICKETS} tickets`,
      );
    } else {
      p.cores += TREASURE_CORES;
      s.report(w, p, `Fouilles · ${fr} · +${TREASURE_CORES} cristaux`, `Dig · ${en} · +${TREASURE_CORES} crystals`);
    }
  }
}

/** A side's board, opened by its first dig. Boards of sides that are gone make room. */
function openBoard(w: World, dig: DigSite, side: string): DigBoard {
  const known = boardOf(dig, side);
  if (known) return known;
  const sides = new Set([...w.players.map(({ id }) => `p:${id}`), ...factions(w).map(({ id }) => `a:${id}`)]);
  const board = { side, opened: [], next: w.time + COMPUTER_REST };
  dig.boards = [...dig.boards.filter((other) => sides.has(other.side)), board];
  return board;
}

/** Handles `excavate`. */
export function order(
  w: World,
  p: Commander,
  { round, season, side, cell }: { round?: unknown; season?: unknown; side?: unknown; cell?: unknown },
  s: Reporter,
): boolean {
  const dig = ensure(w);
  if (p.bot || round !== dig.round || season !== dig.season || side !== sideOf(p)) return false;
  if (!isWhole(cell, 0, CELLS - 1) || energy(w, p.collection?.ready ?? 0) < 1) return false;
  if (!diggable(clues(dig, boardOf(dig, side)?.opened ?? []), cell)) return false;
  const board = openBoard(w, dig, side);
  const collection = (p.collection ??= freshCollection());
  collection.ready = Math.max(w.time, collection.ready) + rest;
  reveal(w, dig, board, cell, p.id, s);
  return true;
}

/** Cells above, below, left and right of a cell. */
const neighbours = (cell: number): number[] => {
  const column = cell % SIDE;
  const out = [cell - SIDE, cell + SIDE].filter((other) => other >= 0 && other < CELLS);
  if (column > 0) out.push(cell - 1);
  if (column < SIDE - 1) out.push(cell + 1);
  return out;
};

/** The most promising cell by the side's own clues, or -1. */
function bestCell(dig: DigSite, board: DigBoard): number {
  const known = clues(dig, board.opened);
  const started = new Set(dig.pieces.filter((piece) => found(board, piece) < CELLS_OF_PIECE).map(({ id }) => id));
  let best = -1;
  let most = 0;
  for (let cell = 0; cell < CELLS; cell++) {
    if (!diggable(known, cell)) continue;
    const near = neighbours(cell).some((other) => started.has(known.cells[other]!));
    const score = known.rows[Math.floor(cell / SIDE)]! + known.cols[cell % SIDE]! + (near ? 10 : 0);
    if (score > most) {
      most = score;
      best = cell;
    }
  }
  return best;
}

const computerMembers = (w: World, side: string): Commander[] => w.bots.filter((bot) => sideOf(bot) === side);

/** Computer members of an alliance dig beside its humans. */
export function tick(w: World, s: Reporter): void {
  const dig = ensure(w);
  for (const board of dig.boards) {
    if (board.next > w.time || !board.side.startsWith('a:')) continue;
    if (!w.players.some((p) => sideOf(p) === board.side)) continue;
    board.next = w.time + COMPUTER_REST;
    const diggers = computerMembers(w, board.side);
    const cell = diggers.length ? bestCell(dig, board) : -1;
    if (cell >= 0) reveal(w, dig, board, cell, inTurn(diggers, board.opened.length).id, s);
  }
}

export function view(w: World, p: Commander): ExcavationView {
  const dig = ensure(w);
  const side = sideOf(p);
  const board = boardOf(dig, side);
  const opened = board?.opened ?? [];
  const { items, paid, ready } = p.collection ?? freshCollection();
  const stock = energy(w, ready);
  const helpers: ExcavationView['helpers'] = [];
  for (const { id } of opened) {
    const helper = pick(helpers, id);
    if (helper) helper.n += 1;
    else helpers.push({ id, n: 1 });
  }
  const last = opened.at(-1);
  return {
    ...clues(dig, opened),
    round: dig.round,
    season: dig.season,
    side,
    end: Math.min((dig.round + 1) * period, w.time + w.left),
    pieces: dig.pieces.map((piece) => ({ id: piece.id, n: board ? found(board, piece) : 0 })),
    stock,
    next: stock < cap ? ready - (cap - stock - 1) * rest : 0,
    paid,
    items,
    helpers,
    ...(last && { last }),
    bot: p.alliance && computerMembers(w, side).length ? (board?.next ?? -1) : 0,
  };
}
