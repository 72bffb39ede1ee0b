/**
 * Writes the frames that the phone's `varrowReceiver` reads. A book keeps, for every value of a record, its text and the
 * publication that changed it last. So a value is compared once for everybody, and each connection gets what is new since
 * its own last frame, however long ago that was.
 *
 * Snapshots share records with the world: they are noted before the next order or tick, and only texts are kept.
 */
import type { SeatPrivate, WallView } from '../../classic/frontier/engine/snapshots.ts';

type Fields = Record<string, unknown>;

interface Value {
  /** Null once the value is gone. */
  text: string | null;
  /** Publication of its last change. */
  at: number;
  parts: Parts | null;
}

/** The values of a nested record, so that it can be patched. */
interface Parts {
  /** Publication since which it has the same keys in the same order: the phone reads ties from that order. */
  since: number;
  values: Map<string, { text: string; at: number }>;
}

export type Book = Map<string, Value>;

/** The public part of a campaign's snapshots. Sectors and battles change one by one while their list stands. */
export interface WallBook {
  fields: Book;
  tiles: { since: number; list: { tile: Fields; at: number }[] };
  battles: { since: number; list: { key: string; fields: Book }[] };
  /** What the last connection was sent; most others need the same. */
  latest: { since: number; changes: WallChanges } | null;
}

export const emptyWall = (): WallBook => ({
  fields: new Map(),
  tiles: { since: 0, list: [] },
  battles: { since: 0, list: [] },
  latest: null,
});

/** Takes the public snapshot, with the link's own fields, as it stands at this publication. */
export function noteWall(book: WallBook, wall: WallView & Fields, at: number): void {
  const { tiles, battles, ...fields } = wall;
  book.latest = null;
  note(book.fields, fields, at, true);

  if (tiles.length !== book.tiles.list.length) book.tiles = { since: at, list: [] };
  const known = book.tiles.list;
  (tiles as unknown as Fields[]).forEach((tile, i) => {
    if (!known[i] || !same(known[i].tile, tile)) known[i] = { tile: { ...tile }, at };
  });

  const { list } = book.battles;
  if (battles.length !== list.length || battles.some(({ key }, i) => key !== list[i]!.key))
    book.battles = { since: at, list: battles.map(({ key }) => ({ key, fields: new Map() })) };
  battles.forEach((battle, i) => note(book.battles.list[i]!.fields, battle as unknown as Fields, at, false));
}

/** Takes the seat's own record. */
export function noteSeat(book: Book, me: SeatPrivate, at: number): void {
  note(book, me as unknown as Fields, at, true);
}

/** Takes some fields of the seat's own record; the others stay as they were. */
export function notePart(book: Book, part: Partial<SeatPrivate>, at: number): void {
  write(book, part, at, true);
}

/** Sectors hold plain values only. */
function same(a: Fields, b: Fields): boolean {
  for (const key in b) if (a[key] !== b[key]) return false;
  return true;
}

function note(book: Book, record: Fields, at: number, divided: boolean): void {
  for (const [key, value] of book)
    if (value.text !== null && (!Object.hasOwn(record, key) || record[key] === undefined))
      book.set(key, { text: null, at, parts: null });
  write(book, record, at, divided);
}

function write(book: Book, record: Fields, at: number, divided: boolean): void {
  for (const key of Object.keys(record)) {
    const text = JSON.stringify(record[key]) as string | undefined;
    if (text === undefined) continue;
    const known = book.get(key);
    if (known?.text !== text)
      book.set(key, { text, at, parts: divided ? divide(record[key], at, known?.parts) : null });
  }
}

function divide(value: unknown, at: number, before: Parts | null = null): Parts | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  const parts: Parts = { since: at, values: new Map() };
  const order = before?.values.keys();
  let kept = before !== null;
  for (const [key, part] of Object.entries(value)) {
    const text = JSON.stringify(part) as string | undefined;
    if (text === undefined) continue;
    const known = before?.values.get(key);
    parts.values.set(key, known?.text === text ? known : { text, at });
    kept &&= order!.next().value === key;
  }
  if (kept && before!.values.size === parts.values.size) parts.since = before!.since;
  return parts;
}

/** What changed in a record since a publication, as members of a JSON record. */
interface Changes {
  fields: string[];
  patches: string[];
  /** Keys, quoted. */
  removed: string[];
}

interface WallChanges extends Changes {
  tiles: string[];
  /** One patch a battle, or none at all. */
  battles: string[];
}

const members = (entries: Iterable<[string, { text: string }]>): string =>
  Array.from(entries, ([key, { text }]) => `${JSON.stringify(key)}:${text}`).join();

/** Everything, when nothing was published before. */
function changes(book: Book, since: number): Changes {
  const found: Changes = { fields: [], patches: [], removed: [] };
  for (const [key, { text, at, parts }] of book) {
    if (at <= since) continue;
    const name = JSON.stringify(key);
    if (text === null) {
      if (since) found.removed.push(name);
    } else if (since && parts && parts.since <= since) {
      const changed = [...parts.values].filter(([, part]) => part.at > since);
      found.patches.push(`${name}:[{${members(changed)}}]`);
    } else {
      found.fields.push(`${name}:${text}`);
    }
  }
  return found;
}

function wallChanges(book: WallBook, since: number): WallChanges {
  const found: WallChanges = { ...changes(book.fields, since), tiles: [], battles: [] };
  const { tiles, battles } = book;

  if (!since || tiles.since > since) found.fields.push(`"tiles":${JSON.stringify(tiles.list.map(({ tile }) => tile))}`);
  else
    tiles.list.forEach(({ tile, at }, i) => {
      if (at > since) found.tiles.push(`[${i},${JSON.stringify(tile)}]`);
    });

  const whole = !since || battles.since > since;
  const lanes = battles.list.map(({ fields }) => changes(fields, whole ? 0 : since));
  if (whole) found.fields.push(`"battles":[${lanes.map(({ fields }) => `{${fields.join()}}`).join()}]`);
  else if (lanes.some(({ fields, removed }) => fields.length || removed.length))
    found.battles = lanes.map(({ fields, removed }) => `[{${fields.join()}},[${removed.join()}]]`);
  return found;
}

/**
 * Frame `seq` of a connection whose last one showed the publication `since`; frame 1 is whole. Someone without a seat has
 * no book.
 */
export function writeFrame(wall: WallBook, me: Book | null, seq: number, since: number): string {
  const base = seq === 1 ? 0 : since;
  if (wall.latest?.since !== base) wall.latest = { since: base, changes: wallChanges(wall, base) };
  const shared = wall.latest.changes;
  const own = me && changes(me, base);

  const removed = own ? shared.removed : [...shared.removed, '"me"'];
  const header = [
    `"seq":${seq}`,
    `"removed":[${removed.join()}]`,
    `"privateRemoved":[${own ? own.removed.join() : ''}]`,
  ];
  if (shared.tiles.length) header.push(`"tiles":[${shared.tiles.join()}]`);
  const nested = [];
  if (shared.patches.length) nested.push(`"world":{${shared.patches.join()}}`);
  if (own?.patches.length) nested.push(`"me":{${own.patches.join()}}`);
  if (shared.battles.length) nested.push(`"battles":[${shared.battles.join()}]`);
  if (nested.length) header.push(`"nested":{${nested.join()}}`);

  const fields = [`"varrowFrame":{${header.join()}}`, ...shared.fields];
  if (own?.fields.length) fields.push(`"me":{${own.fields.join()}}`);
  return `{${fields.join()}}`;
}
