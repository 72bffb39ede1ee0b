import type * as admissions from './alliance/admissions.ts';
import type * as alliances from './alliance/alliances.ts';
import type * as chronicle from './alliance/chronicle.ts';
import type * as contributions from './alliance/contributions.ts';
import type * as government from './alliance/government.ts';
import type * as teamwork from './alliance/teamwork.ts';
import type * as treasury from './alliance/treasury.ts';
import type * as moderation from './chat/moderation.ts';
import type * as rooms from './chat/rooms.ts';
import type * as city from './city/city.ts';
import type * as operations from './desk/operations.ts';
import type * as economy from './economy/economy.ts';
import type * as games from './games.ts';
import type * as armies from './map/armies.ts';
import type * as encounters from './map/encounters.ts';
import type * as fieldwork from './map/fieldwork.ts';
import type * as news from './map/news.ts';
import type * as objective from './map/objective.ts';
import type * as pins from './map/pins.ts';
import type * as rallies from './map/rallies.ts';
import type * as sieges from './map/sieges.ts';
import type * as territories from './map/territories.ts';
import type * as titan from './map/titan.ts';
import type * as trails from './map/trails.ts';
import type * as moments from './moments.ts';
import type * as brief from './overview/brief.ts';
import type * as commanders from './people/commanders.ts';
import type * as honours from './people/honours.ts';
import type * as annals from './war/annals.ts';
import type * as warContent from './war/content.ts';
import type * as outbreak from './war/outbreak.ts';
import type * as war from './war/war.ts';

/** Everything that is stored is a small plain row with a whole number as its id, unique in its table for ever. */
export interface Row {
  id: number;
}

/** The tables of each world: every subject adds its own. */
export interface WorldTables
  extends
    admissions.Tables,
    alliances.Tables,
    armies.Tables,
    brief.Tables,
    chronicle.Tables,
    city.Tables,
    commanders.Tables,
    contributions.Tables,
    economy.Tables,
    encounters.Tables,
    fieldwork.Tables,
    games.Tables,
    government.Tables,
    honours.Tables,
    news.Tables,
    objective.Tables,
    pins.Tables,
    rallies.Tables,
    rooms.Tables,
    sieges.Tables,
    trails.Tables,
    moments.Tables,
    outbreak.Tables,
    teamwork.Tables,
    territories.Tables,
    titan.Tables,
    treasury.Tables,
    war.Tables {
  /** One row, number 1. */
  about: About;
}

/** The tables that all worlds share. */
export interface CommonTables
  extends
    annals.CommonTables,
    commanders.CommonTables,
    economy.CommonTables,
    moderation.CommonTables,
    operations.CommonTables,
    rooms.CommonTables,
    war.CommonTables,
    warContent.CommonTables {
  /** One row, number 1. */
  game: Game;
}

export interface About extends Row {
  name: string;
  /** The other side of this week's war; 0 is the echo. */
  rival: number;
  /** The map that it began with, an index of `MAPS`. */
  map: number;
  /** State of the stream for everything that players may see coming. */
  chance: number;
  /** Last id given, by table. */
  ids: Record<string, number>;
}

export interface Game extends Row {
  generation: number;
  /** 00:00 UTC of game day 1. */
  start: number;
  /** The worlds are simulated up to this moment of the game's clock. */
  time: number;
  /** Hour hooks already run of the hour that is being simulated; 0 between hours. */
  step: number;
  /** What the game's clock is ahead of the real one, milliseconds. */
  offset: number;
  /** Days of it that made up for a wrong system clock, and go when that comes right again. */
  astray: number;
  /** Hours of an administrator's advance still to simulate. */
  remaining: number;
  /** New accounts need an invitation. */
  inviteOnly: boolean;
  ids: Record<string, number>;
}

/** Rows can be read anywhere; whoever changes one gets it from `edit`, so that the store hears of it. */
type Rows<S> = { readonly [T in keyof S]: { readonly [id: number]: Readonly<S[T]> } };
export type World = { readonly id: number } & Rows<WorldTables>;
type Common = { readonly id: 0 } & Rows<CommonTables>;

export interface Realm {
  readonly common: Common;
  readonly worlds: { readonly [id: number]: World };
}

/** A row as the store keeps it. Place 0 is the common one; no text means that the row is gone. */
export interface Change {
  place: number;
  table: string;
  id: number;
  row: string | null;
  /** What the store held before. */
  before: string | null;
}

type Place = World | Common;
type AnyTable = Record<number, Row>;

interface Note {
  place: Place;
  table: string;
  id: number;
  before: string | null;
}

/** Changes that the store has not seen yet; one for all places of a realm. */
interface Journal {
  notes: Map<string, Note>;
  /** Names of the tables that each world has. */
  worldTables: readonly string[];
}

/** What stands beside a place and is never stored. */
interface Shadow {
  journal: Journal;
  /** Grows with every change of a table. */
  revisions: Record<string, number>;
  memories: Map<string, { revision: number; value: unknown; tables?: readonly string[] }>;
  /** Grows when rows of a table were put back: whoever holds more than the table itself starts anew. */
  epochs: Record<string, number>;
}

const shadows = new WeakMap<Place, Shadow>();
const ONLY = 1;

function shadow(place: Place): Shadow {
  const found = shadows.get(place);
  if (!found) throw new Error('This place belongs to no realm.');
  return found;
}

const tableOf = (place: Place, table: string): AnyTable => (place as unknown as Record<string, AnyTable>)[table]!;

/** A realm without any row. */
export function emptyRealm(common: readonly string[], worldTables: readonly string[]): Realm {
  const place = { id: 0, ...emptyTables(common) } as unknown as Common;
  const journal = { notes: new Map(), worldTables };
  shadows.set(place, { journal, revisions: {}, memories: new Map(), epochs: {} });
  return { common: place, worlds: {} };
}

/** The place of a world, made when it is missing. */
export function placeOf(realm: Realm, id: number): World {
  const found = realm.worlds[id];
  if (found) return found;
  const { journal } = shadow(realm.common);
  const world = { id, ...emptyTables(journal.worldTables) } as unknown as World;
  shadows.set(world, { journal, revisions: {}, memories: new Map(), epochs: {} });
  (realm.worlds as Record<number, World>)[id] = world;
  return world;
}

const emptyTables = (tables: readonly string[]): Record<string, AnyTable> =>
  Object.fromEntries(tables.map((table) => [table, {}]));

/** Puts a row in that the store holds already; `stored` is its text there, when the row is no longer the same. */
export function load(place: World | Common, table: string, row: Row, stored?: string): void {
  tableOf(place, table)[row.id] = row;
  if (stored === undefined) return;
  const { id } = row;
  shadow(place).journal.notes.set(`${place.id}/${table}/${id}`, { place, table, id, before: stored });
}

/** To be called before the change. */
function note(place: Place, table: string, id: number, row: Row | null): void {
  const { journal, revisions } = shadow(place);
  revisions[table] = (revisions[table] ?? 0) + 1;
  const key = `${place.id}/${table}/${id}`;
  if (journal.notes.has(key)) return;
  journal.notes.set(key, { place, table, id, before: row && JSON.stringify(row) });
}

/** The row that a number in another row stands for. Where it may be gone, look into the table itself. */
export function read<T extends keyof WorldTables>(place: World, table: T, id: number): Readonly<WorldTables[T]>;
export function read<T extends keyof CommonTables>(place: Common, table: T, id: number): Readonly<CommonTables[T]>;
export function read(place: Place, table: string, id: number): Readonly<Row> {
  const row = tableOf(place, table)[id];
  if (!row) throw new Error(`No row ${id} in ${table}.`);
  return row;
}

/**
 * The row, to be changed at once: whatever is read between `edit` and the change may be remembered from before it.
 */
export function edit<T extends keyof WorldTables>(place: World, table: T, id: number): WorldTables[T];
export function edit<T extends keyof CommonTables>(place: Common, table: T, id: number): CommonTables[T];
export function edit(place: Place, table: string, id: number): Row {
  const row = read(place as World, table as keyof WorldTables, id) as Row;
  note(place, table, id, row);
  return row;
}

/** Adds a row. Without an id it gets the next one of its table. */
export function insert<T extends keyof CommonTables>(
  place: Common,
  table: T,
  row: New<CommonTables[T]>,
): CommonTables[T];
export function insert<T extends keyof WorldTables>(place: World, table: T, row: New<WorldTables[T]>): WorldTables[T];
export function insert(place: Place, table: string, fields: object): Row {
  const row = { id: 0, ...fields } as Row;
  row.id ||= nextId(place, table);
  const rows = tableOf(place, table);
  if (rows[row.id]) throw new Error(`Row ${row.id} in ${table} exists.`);
  note(place, table, row.id, null);
  rows[row.id] = row;
  return row;
}

export type New<R extends Row> = Omit<R, 'id'> & { id?: number };

function nextId(place: Place, table: string): number {
  const counter = place.id === 0 ? edit(place as Common, 'game', ONLY) : edit(place as World, 'about', ONLY);
  return (counter.ids[table] = (counter.ids[table] ?? 0) + 1);
}

export function remove<T extends keyof WorldTables>(place: World, table: T, id: number): void;
export function remove<T extends keyof CommonTables>(place: Common, table: T, id: number): void;
export function remove(place: Place, table: string, id: number): void {
  const rows = tableOf(place, table);
  if (!rows[id]) return;
  note(place, table, id, rows[id]);
  delete rows[id];
}

export const game = (realm: Realm): Readonly<Game> => read(realm.common, 'game', ONLY);
export const editGame = (realm: Realm): Game => edit(realm.common, 'game', ONLY);
export const about = (world: World): Readonly<About> => read(world, 'about', ONLY);
/** In the order of their numbers. A world whose making was undone has left an empty place. */
export const worlds = (realm: Realm): World[] => Object.values(realm.worlds).filter((world) => world.about[ONLY]);

// Remembered values --------------------------------------------------------------------------------------------------

const revision = (place: Place, tables: readonly string[]): number => {
  const { revisions } = shadow(place);
  // Each only grows, so equal sums mean equal revisions.
  return tables.reduce((sum, table) => sum + (revisions[table] ?? 0), 0);
};

/**
 * A value made from whole tables, made anew only after one of them changed. `name` must say everything else that the
 * value depends on, such as the alliance that looks.
 */
export function remember<V>(place: World, name: string, tables: readonly (keyof WorldTables)[], make: () => V): V;
export function remember<V>(place: Common, name: string, tables: readonly (keyof CommonTables)[], make: () => V): V;
export function remember<V>(place: Place, name: string, tables: readonly string[], make: () => V): V {
  const { memories } = shadow(place);
  const now = revision(place, tables);
  const held = memories.get(name);
  if (held?.revision === now) return held.value as V;
  const value = make();
  memories.set(name, { revision: now, value, tables });
  return value;
}

/** Lets go of values that would be made anew: many are about an alliance that is gone, or somebody who has left. */
export function forgetOutdated(place: World | Common): void {
  const { memories } = shadow(place);
  for (const [name, { revision: made, tables }] of memories) {
    if (tables && made !== revision(place, tables)) memories.delete(name);
  }
}

/** A value that may be a little old, for tables that change all the time. */
export function keep<V>(place: World | Common, name: string, time: number, life: number, make: () => V): V {
  const { memories } = shadow(place);
  const held = memories.get(`kept/${name}`);
  // Here the revision is the moment of the making.
  if (held && time >= held.revision && time < held.revision + life) return held.value as V;
  const value = make();
  memories.set(`kept/${name}`, { revision: time, value });
  return value;
}

/** All rows of a table in the order of their ids. */
export function list<T extends keyof WorldTables>(place: World, table: T): readonly Readonly<WorldTables[T]>[];
export function list<T extends keyof CommonTables>(place: Common, table: T): readonly Readonly<CommonTables[T]>[];
export function list(place: Place, table: string): readonly Row[] {
  return remember(place as World, `list/${table}`, [table as keyof WorldTables], () =>
    Object.values(tableOf(place, table)),
  );
}

const NONE: readonly never[] = [];

/** The rows whose field has this value, in the order of their ids: a world's members by alliance, armies by sector. */
export function listBy<T extends keyof WorldTables>(
  place: World,
  table: T,
  field: keyof WorldTables[T] & string,
  value: unknown,
): readonly Readonly<WorldTables[T]>[] {
  const groups = remember(place, `list/${table}/${field}`, [table], () => {
    const found = new Map<unknown, Readonly<WorldTables[T]>[]>();
    for (const row of list(place, table)) {
      const group = found.get(row[field]);
      if (group) group.push(row);
      else found.set(row[field], [row]);
    }
    return found;
  });
  return groups.get(value) ?? NONE;
}

export const epoch = (place: World, table: keyof WorldTables): number => shadow(place).epochs[table] ?? 0;

// Between record and store -------------------------------------------------------------------------------------------

/** What the store has not seen yet, in the order in which it was first touched. */
export function pendingChanges(realm: Realm): Change[] {
  const { journal } = shadow(realm.common);
  const changes: Change[] = [];
  for (const { place, table, id, before } of journal.notes.values()) {
    const present = tableOf(place, table)[id];
    const row = present ? JSON.stringify(present) : null;
    if (row !== before) changes.push({ place: place.id, table, id, row, before });
  }
  return changes;
}

/** The same, for whoever stores it: the next call answers what has changed since. */
export function takeChanges(realm: Realm): Change[] {
  const changes = pendingChanges(realm);
  shadow(realm.common).journal.notes = new Map();
  return changes;
}

function restore(place: Place, table: string, id: number, before: string | null): void {
  const rows = tableOf(place, table);
  if (before === null) delete rows[id];
  else rows[id] = JSON.parse(before) as Row;
  const { revisions, epochs } = shadow(place);
  revisions[table] = (revisions[table] ?? 0) + 1;
  epochs[table] = (epochs[table] ?? 0) + 1;
}

/** The row under these names, whatever table it is of: for rows that come from outside. */
export const rowAt = (realm: Realm, { place, table, id }: Pick<Change, 'place' | 'table' | 'id'>): Row | undefined =>
  tableOf(place ? placeOf(realm, place) : realm.common, table)[id];

/** Puts a row that comes from outside in place of whatever stood there. */
export function putRow(realm: Realm, at: Pick<Change, 'place' | 'table' | 'id'>, row: Row): void {
  const place = at.place ? placeOf(realm, at.place) : realm.common;
  note(place, at.table, at.id, rowAt(realm, at) ?? null);
  tableOf(place, at.table)[at.id] = row;
}

/** Undoes changes that could not be stored; nothing may have happened since they were taken. */
export function putBack(realm: Realm, changes: readonly Change[]): void {
  for (const { place, table, id, before } of changes) {
    restore(place === 0 ? realm.common : placeOf(realm, place), table, id, before);
  }
}

/** Does the work whole or not at all: when it throws, every row is as before. */
export function attempt<V>(realm: Realm, work: () => V): V {
  const { journal } = shadow(realm.common);
  const outer = journal.notes;
  journal.notes = new Map();
  try {
    const value = work();
    for (const [key, entry] of journal.notes) if (!outer.has(key)) outer.set(key, entry);
    return value;
  } catch (error) {
    for (const { place, table, id, before } of journal.notes.values()) restore(place, table, id, before);
    throw error;
  } finally {
    journal.notes = outer;
  }
}
