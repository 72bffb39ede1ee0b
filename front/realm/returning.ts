/** Rows that were set aside come back, together with what had to go with them. */
import { type Env, setting } from './env.ts';
import { type Aside, ALONG, readRow } from './loading.ts';
import type { Moment } from './moments.ts';
import {
  type About,
  edit,
  game,
  list,
  placeOf,
  putRow,
  type Realm,
  remove,
  type Row,
  rowAt,
  worlds,
} from './record.ts';
import { type Commander, commanderIn } from './people/commanders.ts';
import { SUBJECTS } from './subjects.ts';

type Fields = Record<string, unknown>;

const isSame = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** Why a row still cannot be read; nothing when it can. */
export function obstacle(aside: Aside): string | undefined {
  const found = readRow(aside);
  return 'why' in found ? found.why : undefined;
}

/** The commander whom a returning one's player has made meanwhile. */
function successor(realm: Realm, { place, table, id }: Aside, row: Row): Readonly<Commander> | undefined {
  if (!place || table !== 'commanders') return undefined;
  const world = realm.worlds[place];
  const present = world && commanderIn(world, realm.common.seats[(row as Commander).account]);
  return present?.id === id ? undefined : present;
}

/** What somebody has begun anew in a row's place; nothing when it may simply come back. */
export function rival(realm: Realm, aside: Aside): Readonly<Row> | undefined {
  const found = readRow(aside);
  if ('why' in found) return undefined;
  const present = rowAt(realm, aside);
  if (!present) return successor(realm, aside, found.row);
  // What was only changed is put together field by field.
  const isUntouched = aside.left !== null && isSame(present, JSON.parse(aside.left));
  return isUntouched || aside.why === ALONG ? undefined : present;
}

/** The row with the fields that the mending had changed as they were, but for those that have changed since. */
const merged = (present: object, before: object, left: Fields): Row =>
  Object.fromEntries(
    Object.entries(present).map(([field, value]) => [
      field,
      isSame(value, left[field]) ? (before as Fields)[field] : value,
    ]),
  ) as unknown as Row;

/** Ids that were given meanwhile are taken. */
function keepCounting({ ids }: About, present: Readonly<About>): void {
  for (const [table, last] of Object.entries(present.ids)) ids[table] = Math.max(ids[table] ?? 0, last);
}

/** The mending has planned the same again: it must not happen twice, and a simulated commander has one rhythm. */
const isPlanned = (realm: Realm, { place, table }: Aside, row: Row): boolean =>
  table === 'moments' &&
  list(placeOf(realm, place), 'moments').some(
    ({ kind, target }) => kind === (row as Moment).kind && target === (row as Moment).target,
  );

/**
 * Puts back what one start had set aside. `declined` are the damaged rows in whose place something newer stays; what
 * belonged to them goes for good.
 */
export function bringBack(realm: Realm, env: Env, batch: readonly Aside[], declined: ReadonlySet<Aside>): void {
  for (const aside of batch) {
    const found = readRow(aside);
    if ('why' in found || declined.has(aside)) continue;
    const { row } = found;
    if (isPlanned(realm, aside, row)) continue;
    const present = rowAt(realm, aside);
    if (aside.why === ALONG && aside.left !== null) {
      // One that was only changed, and is gone now, went its own way since: an army has come home.
      if (present) putRow(realm, aside, merged(present, row, JSON.parse(aside.left) as Fields));
      continue;
    }
    if (present && aside.table === 'about') keepCounting(row as About, present as About);
    const next = successor(realm, aside, row);
    if (next) remove(placeOf(realm, aside.place), 'commanders', next.id);
    putRow(realm, aside, row);
    if (next) edit(realm.common, 'seats', next.account).commanders[aside.place] = row.id;
  }
  const common = setting(realm, env, game(realm).time);
  for (const subject of SUBJECTS) for (const world of worlds(realm)) subject.mend?.({ ...common, world });
}
