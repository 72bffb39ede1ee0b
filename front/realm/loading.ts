/** Worlds begin, are loaded from their stored rows, or begin anew. */
import { inhabit } from './alliance/settlement.ts';
import {
  between,
  complete,
  flag,
  flaw,
  number,
  recordOf,
  type RowCheck,
  shape,
  since,
  type Test,
  text,
  whole,
} from './checks.ts';
import { DAY } from './clock.ts';
import { refusedItems } from './economy/content.ts';
import { type Env, setting } from './env.ts';
import { LATEST_MAP } from './map/lands.ts';
import {
  type About,
  about,
  type Change,
  editGame,
  emptyRealm,
  type Game,
  game,
  insert,
  load,
  pendingChanges,
  placeOf,
  type Realm,
  type Row,
  worlds,
} from './record.ts';
import { SUBJECTS } from './subjects.ts';
import { pairWorlds } from './war/pairing.ts';
import { openWars } from './war/war.ts';
import { newWorld } from './worlds.ts';

/** A row as it comes from the store. */
export type StoredRow = Pick<Change, 'place' | 'table' | 'id'> & { row: string };

/** A stored row that is kept out of the way until it can come back. */
export interface Aside extends StoredRow {
  why: string;
  /** What the mending left in its place. */
  left: string | null;
}

interface Flawed extends Omit<Aside, 'left'> {
  /** The field that fails, in a row that can be read otherwise. */
  field?: string;
  missing?: boolean;
}

const aboutCheck: RowCheck<About> = {
  name: text,
  rival: whole,
  map: since(whole, 0),
  chance: whole,
  ids: recordOf(whole),
};
const gameCheck: RowCheck<Game> = {
  generation: whole,
  start: whole,
  time: whole,
  step: whole,
  offset: number,
  astray: since(whole, 0),
  remaining: whole,
  inviteOnly: flag,
  ids: recordOf(whole),
};

const join = (first: object, ...others: (object | undefined)[]): Record<string, Test<object>> =>
  Object.fromEntries(
    Object.entries(Object.assign({}, first, ...others) as Record<string, Record<string, never>>).map(
      ([table, tests]) => [table, shape(tests)],
    ),
  );
const worldChecks = join({ about: aboutCheck }, ...SUBJECTS.map(({ tables }) => tables));
const commonChecks = join({ game: gameCheck }, ...SUBJECTS.map(({ commonTables }) => commonTables));

const checksOf = (place: number): Record<string, Test<object>> => (place ? worldChecks : commonChecks);

const empty = (): Realm => emptyRealm(Object.keys(commonChecks), Object.keys(worldChecks));

/** Names of the first worlds. */
const WORLD_NAMES = ['Aubevarrow', 'Valcendre'];
const PEOPLE = 60;

const firstDay = ({ now }: Env, generation: number): Omit<Game, 'id' | 'ids'> => ({
  generation,
  start: Math.floor(now / DAY) * DAY,
  time: now,
  step: 0,
  offset: 0,
  astray: 0,
  remaining: 0,
  inviteOnly: false,
});

/** A new game: two worlds, so that the weekly war has two sides, each with simulated commanders. */
export function freshRealm(env: Env, generation = 1, names: readonly string[] = WORLD_NAMES): Realm {
  const realm = empty();
  insert(realm.common, 'game', { id: 1, ...firstDay(env, generation), ids: {} });
  const common = setting(realm, env, env.now);
  for (const name of names) inhabit({ ...common, world: newWorld(common, name) }, PEOPLE);
  pairWorlds(realm, 0);
  openWars(common);
  return realm;
}

/** All worlds begin anew; subjects keep what an administrator's restart promises to keep. */
export function restartRealm(old: Realm, env: Env): Realm {
  const { generation, inviteOnly } = game(old);
  const names = worlds(old).map((world) => about(world).name);
  const realm = freshRealm(env, generation + 1, names);
  editGame(realm).inviteOnly = inviteOnly;
  for (const subject of SUBJECTS) subject.outlive?.(setting(realm, env, env.now), old);
  return realm;
}

/** What a row is kept for that had to change only because of another one. */
export const ALONG = 'another row is missing';

/** The row as it is used from now on; `completed` when fields that came later got their first values. */
export function readRow({
  place,
  table,
  id,
  row,
}: StoredRow): { row: Row; completed: boolean } | Omit<Flawed, keyof StoredRow> {
  const checks = checksOf(place);
  if (!Object.hasOwn(checks, table)) return { why: 'unknown table' };
  const check = checks[table]!;
  let value: unknown;
  try {
    value = JSON.parse(row);
  } catch {
    return { why: 'unreadable text' };
  }
  if (typeof value !== 'object' || value === null) return { why: 'no row' };
  if ((value as Row).id !== id || !between(1, Number.MAX_SAFE_INTEGER)(id)) return { why: 'another id' };
  if (check(value)) return { row: value as Row, completed: false };
  complete(value, check);
  if (check(value)) return { row: value as Row, completed: true };
  const { field, missing } = flaw(value, check)!;
  return { why: `field ${field}`, field, missing };
}

/** More rows of a table that fail alike are no accident: the code has changed. */
const ACCIDENTS = 5;

/** Refuses a game that this version would empty. It throws before anything has changed. */
function refuseMany(stored: readonly StoredRow[], flawed: readonly Flawed[]): void {
  const reasons = new Map<string, Flawed[]>();
  for (const row of flawed) {
    const reason = `${row.place ? 'world' : 'common'}/${row.table}/${row.why}`;
    reasons.set(reason, [...(reasons.get(reason) ?? []), row]);
  }
  for (const alike of reasons.values()) {
    const { place, table, why, field, missing } = alike[0]!;
    const all = stored.filter((row) => row.table === table && !row.place === !place).length;
    // One text alone that nobody can read is an accident, though its table has no other.
    const isWhole = alike.length === all && (all > 1 || field !== undefined);
    if (!missing && alike.length <= ACCIDENTS && !isWhole) continue;
    const what = missing ? `have no "${field}"` : `fail (${why})`;
    const mend = missing
      ? `give the field a first value with since() in the check of "${table}"`
      : field
        ? `let the check of "${table}" take what is stored`
        : 'bring back the last backup';
    throw new Error(
      `The stored game was left as it is: ${alike.length} of ${all} rows of "${table}" ${what}; start the version that stored them, or ${mend}.`,
    );
  }
}

/** Last ids as far as the rows tell them, for a counter that was lost. */
const lastIds = (place: object): Record<string, number> =>
  Object.fromEntries(
    Object.entries(place)
      .filter(([, rows]) => typeof rows === 'object')
      .map(([table, rows]) => [table, Math.max(0, ...Object.keys(rows as object).map(Number))]),
  );

const keyOf = ({ place, table, id }: Omit<StoredRow, 'row'>): string => `${place}/${table}/${id}`;

/** These rows hold the last ids given, which never go back. */
const BOOKS = ['game', 'about'];

/** The damaged rows, and those that the mending has changed since: a commander's purse goes and comes with the commander. */
function setAside(
  flawed: readonly Flawed[],
  changes: readonly Change[],
  completed: ReadonlyMap<string, string | null>,
): Aside[] {
  const left = new Map(changes.map((change) => [keyOf(change), change.row]));
  return [
    ...flawed.map(({ place, table, id, row, why }) => {
      const aside = { place, table, id, row, why };
      return { ...aside, left: left.get(keyOf(aside)) ?? null };
    }),
    ...changes.flatMap(({ place, table, id, row, before }) =>
      before === null || BOOKS.includes(table) || completed.get(keyOf({ place, table, id })) === row
        ? []
        : { place, table, id, row: before, why: ALONG, left: row },
    ),
  ];
}

/**
 * Loads what the store holds. A single damaged row is left out; what pointed to it is mended, and the mending is a change
 * like any other, to be stored. Both are named in `aside`, as they were. When many rows fail alike it throws one sentence
 * for the operator. Rows of tables that this version does not know stay where they are, for the one that does.
 */
export function openRealm(rows: Iterable<StoredRow>, env: Env): { realm: Realm; aside: Aside[] } {
  const all = [...rows];
  const stored = all.filter(({ place, table }) => Object.hasOwn(checksOf(place), table));
  const unheard = new Set(all.map(({ table }) => table));
  for (const { table } of stored) unheard.delete(table);
  for (const table of unheard)
    env.tell?.(`this version knows no "${table}"; what is stored of it stays for the one that does`);
  const realm = empty();
  const flawed: Flawed[] = [];
  for (const entry of stored) {
    const found = readRow(entry);
    if ('why' in found) flawed.push({ ...entry, ...found });
    else {
      const place = entry.place ? placeOf(realm, entry.place) : realm.common;
      load(place, entry.table, found.row, found.completed ? entry.row : undefined);
    }
  }
  refuseMany(stored, flawed);
  if (!realm.common.game[1])
    throw new Error('The stored game was left as it is: its own row "game" is lost; bring back the last backup.');
  for (const world of Object.values(realm.worlds)) {
    const known = world.about[1];
    if (known && known.map > LATEST_MAP)
      throw new Error(
        `The stored game was left as it is: "${known.name}" began with a map that this version does not have; start the newer version that stored it, or bring back the last backup.`,
      );
    if (known) continue;
    const chance = Number.parseInt(env.secret().slice(0, 8), 16);
    insert(world, 'about', {
      id: 1,
      name: `Monde ${world.id}`,
      rival: 0,
      map: LATEST_MAP,
      chance,
      ids: lastIds(world),
    });
  }
  const completed = new Map(pendingChanges(realm).map((change) => [keyOf(change), change.row]));
  const common = setting(realm, env, game(realm).time);
  for (const subject of SUBJECTS) for (const world of worlds(realm)) subject.mend?.({ ...common, world });
  for (const item of refusedItems(realm)) {
    env.tell?.(`the shop has the standard "${item}" again: what an administrator had set no longer fits the rest`);
  }
  return { realm, aside: flawed.length ? setAside(flawed, pendingChanges(realm), completed) : [] };
}
