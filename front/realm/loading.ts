import { inhabit } from './alliance/settlement.ts';
import { between, fault, flag, number, optional, recordOf, type RowCheck, text, whole } from './checks.ts';
import { DAY } from './clock.ts';
import { type Env, stage } from './env.ts';
import {
  type About,
  type Change,
  editGame,
  emptyRealm,
  type Game,
  game,
  insert,
  load,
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

/** A stored row that cannot be used, and why. The host moves it out of the way and logs it. */
export interface Aside extends StoredRow {
  why: string;
}

const aboutCheck: RowCheck<About> = {
  name: text,
  rival: whole,
  map: optional(whole),
  chance: whole,
  ids: recordOf(whole),
};
const gameCheck: RowCheck<Game> = {
  generation: whole,
  start: whole,
  time: whole,
  step: whole,
  offset: number,
  remaining: whole,
  inviteOnly: flag,
  ids: recordOf(whole),
};

const join = (first: object, ...others: (object | undefined)[]): Record<string, object> =>
  Object.assign({}, first, ...others) as Record<string, object>;
const worldChecks = join({ about: aboutCheck }, ...SUBJECTS.map(({ tables }) => tables));
const commonChecks = join({ game: gameCheck }, ...SUBJECTS.map(({ commonTables }) => commonTables));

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
  remaining: 0,
  inviteOnly: false,
});

/** A new game: two worlds, so that the weekly war has two sides, each with simulated commanders. */
export function freshRealm(env: Env, generation = 1, names: readonly string[] = WORLD_NAMES): Realm {
  const realm = empty();
  insert(realm.common, 'game', { id: 1, ...firstDay(env, generation), ids: {} });
  const common = stage(realm, env, env.now);
  for (const name of names) inhabit({ ...common, world: newWorld(common, name) }, PEOPLE);
  pairWorlds(realm, 0);
  openWars(common);
  return realm;
}

/** All worlds begin anew; subjects keep what an administrator's restart promises to keep. */
export function restartRealm(old: Realm, env: Env): Realm {
  const { generation, inviteOnly } = game(old);
  const names = worlds(old).map((world) => world.about[1].name);
  const realm = freshRealm(env, generation + 1, names);
  editGame(realm).inviteOnly = inviteOnly;
  for (const subject of SUBJECTS) subject.outlive?.(stage(realm, env, env.now), old);
  return realm;
}

function usable({ place, table, id, row }: StoredRow): Row | string {
  const checks = place ? worldChecks : commonChecks;
  if (!whole(place)) return 'unknown place';
  if (!Object.hasOwn(checks, table)) return 'unknown table';
  let value: unknown;
  try {
    value = JSON.parse(row);
  } catch {
    return 'unreadable text';
  }
  if (typeof value !== 'object' || value === null) return 'no row';
  if ((value as Row).id !== id || !between(1, Number.MAX_SAFE_INTEGER)(id)) return 'another id';
  const field = fault(value as Record<string, unknown>, checks[table]);
  return field === undefined ? (value as Row) : `field ${field}`;
}

/** Last ids as far as the rows tell them, for a counter that was lost. */
const lastIds = (place: object): Record<string, number> =>
  Object.fromEntries(
    Object.entries(place)
      .filter(([, rows]) => typeof rows === 'object')
      .map(([table, rows]) => [table, Math.max(0, ...Object.keys(rows as object).map(Number))]),
  );

/**
 * Loads what the store holds. A damaged row is left out and named; what pointed to it is mended, and the mending is a
 * change like any other, to be stored.
 */
export function openRealm(rows: Iterable<StoredRow>, env: Env): { realm: Realm; aside: Aside[] } {
  const realm = empty();
  const aside: Aside[] = [];
  for (const stored of rows) {
    const row = usable(stored);
    if (typeof row === 'string') aside.push({ ...stored, why: row });
    else load(stored.place ? placeOf(realm, stored.place) : realm.common, stored.table, row);
  }
  if (!game(realm)) {
    // Without its own row the game begins its first day again, under a number that no page has seen.
    insert(realm.common, 'game', { id: 1, ...firstDay(env, Math.floor(env.now / 1000)), ids: lastIds(realm.common) });
  }
  for (const world of Object.values(realm.worlds)) {
    if (world.about[1]) continue;
    const chance = Number.parseInt(env.secret().slice(0, 8), 16);
    insert(world, 'about', { id: 1, name: `Monde ${world.id}`, rival: 0, chance, ids: lastIds(world) });
  }
  const common = stage(realm, env, game(realm).time);
  for (const subject of SUBJECTS) for (const world of worlds(realm)) subject.mend?.({ ...common, world });
  return { realm, aside };
}
