import { inTurn } from '../../../../shared/arithmetic.ts';
import { everyone, faction } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { BOOK_LIMIT, LONGEST_GAP, PALETTE, interval } from './tables.ts';

export { interval } from './tables.ts';

interface ChronicleGroup {
  /** `a:` and the alliance, or `p:` and the independent commander. */
  key: string;
  name: string;
  color: string;
}

/** What changed by a moment of the season. */
export interface ChronicleFrame {
  /** Elapsed season seconds. */
  at: number;
  /** Tile and new group, in turn, for every changed tile. */
  diff: number[];
  /** Group and score of every side, highest first. */
  scores: [group: number, score: number][];
  /** Headquarters of every commander. */
  homes: number[];
}

/** One season's ownership of the board. Groups are named by their index, −1 is nobody. */
export interface ChronicleBook {
  season: number;
  /** Board width. */
  size: number;
  /** Length of the season in seconds. */
  duration: number;
  /** Elapsed seconds at the latest look at the board; −1 before the first. */
  last: number;
  groups: ChronicleGroup[];
  cities: number[];
  capital: number;
  frames: ChronicleFrame[];
  /** Group of every tile's owner at the latest look. */
  owners: number[];
}

export const NOBODY = -1;
export const COLOR = /^#[0-9a-f]{6}$/i;

/** Whole seconds of the season that have passed. */
const elapsed = (w: Pick<World, 'duration' | 'left'>): number => Math.max(0, Math.round(w.duration - w.left));

const isCurrent = (w: World, book: ChronicleBook, at: number): boolean =>
  book.season === w.season && book.size === w.w && book.last <= at;

/** Keeps the current book. Runs at the end of every step, and nearly always leaves at once. */
export function record(w: World, force = false): void {
  w.chronicle ??= [];
  const at = elapsed(w);
  const newest: ChronicleBook | undefined = w.chronicle[0];
  const seen = newest !== undefined && newest.last >= 0 && isCurrent(w, newest, at);
  if (seen && !force && Math.floor(at / interval) <= Math.floor(newest.last / interval)) return;
  look(w, currentBook(w, w.chronicle, at), at);
}

/** A copy of the chronicle that ends now. For the host's shared display. */
export function read(w: World): ChronicleBook[] {
  const books = structuredClone(w.chronicle ?? []);
  const at = elapsed(w);
  look(w, currentBook(w, books, at), at, true);
  return books;
}

/** The newest book, or a new one in a new season, on another board, or when time went back. */
function currentBook(w: World, books: ChronicleBook[], at: number): ChronicleBook {
  const newest: ChronicleBook | undefined = books[0];
  if (newest && isCurrent(w, newest, at)) return newest;
  const book: ChronicleBook = {
    season: w.season,
    size: w.w,
    duration: w.duration,
    last: -1,
    groups: [],
    cities: w.tiles.filter(({ kind }) => kind === 'city').map(({ id }) => id),
    capital: w.tiles.find(({ kind }) => kind === 'core')?.id ?? NOBODY,
    frames: [],
    owners: w.tiles.map(() => NOBODY),
  };
  if (newest?.season === w.season) books[0] = book;
  else books.unshift(book);
  books.length = Math.min(books.length, BOOK_LIMIT);
  return book;
}

/** Looks at the board, and adds a frame when something changed, after a long gap, at the season's end, or `always`. */
function look(w: World, book: ChronicleBook, at: number, always = false): void {
  const groups = new Map<string, number>();
  const scores: ChronicleFrame['scores'] = [];
  const homes: number[] = [];
  for (const p of everyone(w)) {
    const alliance = faction(w, p.alliance);
    const group = groupOf(book, alliance ? `a:${alliance.id}` : `p:${p.id}`, alliance ?? p);
    groups.set(p.id, group);
    homes.push(p.home);
    if (!scores.some(([other]) => other === group)) scores.push([group, Math.round((alliance ?? p).score ?? 0)]);
  }
  scores.sort((a, b) => b[1] - a[1]);

  const diff: number[] = [];
  for (const { id, owner } of w.tiles) {
    const group = owner === null ? NOBODY : (groups.get(owner) ?? NOBODY);
    if (group === book.owners[id]) continue;
    diff.push(id, group);
    book.owners[id] = group;
  }

  const last = book.frames.at(-1);
  if (last?.at === at) {
    last.diff = merge(last.diff, diff);
    last.scores = scores;
    last.homes = homes;
  } else if (always || !last || diff.length || at - last.at >= LONGEST_GAP || at >= book.duration) {
    book.frames.push({ at, diff, scores, homes });
  }
  book.last = at;
}

/** A side's group in the book. A side with a new name gets a new one, so that older frames keep theirs. */
function groupOf(book: ChronicleBook, key: string, side: Alliance | Commander): number {
  const { groups } = book;
  const known = groups.findIndex((group) => group.key === key && group.name === side.name);
  if (known >= 0) return known;
  const used = new Set(groups.map(({ color }) => color.toLowerCase()));
  const own = side.color && COLOR.test(side.color) && !used.has(side.color.toLowerCase()) ? side.color : undefined;
  const color = own ?? PALETTE.find((entry) => !used.has(entry)) ?? inTurn(PALETTE, groups.length);
  return groups.push({ key, name: side.name, color }) - 1;
}

/** Both lists of changes in one: a tile keeps its first place and takes its newest group. */
function merge(old: readonly number[], recent: readonly number[]): number[] {
  const changes = new Map<number, number>();
  for (const diff of [old, recent]) for (let i = 0; i < diff.length; i += 2) changes.set(diff[i]!, diff[i + 1]!);
  return [...changes].flat();
}

/** Group of every tile after a frame. */
export function state(book: Pick<ChronicleBook, 'size' | 'frames'>, frame: number): number[] {
  const owners = Array.from({ length: book.size ** 2 }, () => NOBODY);
  for (const { diff } of book.frames.slice(0, frame + 1)) {
    for (let i = 0; i < diff.length; i += 2) owners[diff[i]!] = diff[i + 1]!;
  }
  return owners;
}
