/** The rows of the strategic worlds, as the rules hand them out. What belongs together is written together or not at all. */
import type Database from 'better-sqlite3';
import { type Aside, ALONG, type Change, type StoredRow } from '../../front/realm/realm.ts';

/** An order that was carried out, so that the same request does not act twice. */
export interface Request {
  account: number;
  id: string;
}

/** Rows that one start has set aside. */
export interface Batch {
  at: number;
  rows: Aside[];
}

export interface Rows {
  all(): IterableIterator<StoredRow>;
  /** `also` writes what belongs to the same order. */
  write(changes: readonly Change[], request?: Request, also?: () => void): void;
  /** A new game: nothing of the old one stays. */
  replace(changes: readonly Change[]): void;
  /** Moves rows out of the way until they can come back, and writes what was mended without them. */
  setAside(rows: readonly Aside[], changes: readonly Change[]): void;
  /** What was set aside, start by start, the newest first. */
  aside(): Batch[];
  /** Damaged rows that wait for somebody. */
  damaged(): number;
  /** Writes what came back, and ends the matter. */
  settle(batch: Batch, changes: readonly Change[]): void;
  isAnswered(request: Request): boolean;
}

const TABLES = `
  CREATE TABLE IF NOT EXISTS world_rows (
    place INTEGER NOT NULL,
    list TEXT NOT NULL,
    id INTEGER NOT NULL,
    row TEXT NOT NULL,
    PRIMARY KEY (place, list, id)
  );
  CREATE TABLE IF NOT EXISTS damaged_rows (
    at INTEGER NOT NULL,
    why TEXT NOT NULL,
    place INTEGER NOT NULL,
    list TEXT NOT NULL,
    id INTEGER NOT NULL,
    row TEXT NOT NULL,
    remains TEXT
  );
  CREATE TABLE IF NOT EXISTS answered_requests (
    account INTEGER NOT NULL,
    id TEXT NOT NULL,
    at INTEGER NOT NULL,
    PRIMARY KEY (account, id)
  ) WITHOUT ROWID;
`;
/**
 * A page repeats a request whose answer was lost, also when its device slept for a day meanwhile. So the last ones of each
 * account stay known however old they are, and those of the last minutes however many; with more a vandal would fill the disk.
 */
const KEPT = 500;
const RECENT = 600_000;
/** After so many orders of an account its older ones are forgotten. */
const FORGET = 100;

export function openRows(db: Database.Database): Rows {
  db.exec(TABLES);
  const hasRemains = db.prepare(`SELECT 1 FROM pragma_table_info('damaged_rows') WHERE name = 'remains'`).get();
  if (!hasRemains) db.exec('ALTER TABLE damaged_rows ADD COLUMN remains TEXT');
  const all = db.prepare<[], StoredRow>(
    'SELECT place, list AS "table", id, row FROM world_rows ORDER BY place, list, id',
  );
  const put = db.prepare(
    'INSERT INTO world_rows (place, list, id, row) VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET row = excluded.row',
  );
  const remove = db.prepare('DELETE FROM world_rows WHERE place = ? AND list = ? AND id = ?');
  const setAside = db.prepare(
    'INSERT INTO damaged_rows (at, why, place, list, id, row, remains) VALUES (?, ?, ?, ?, ?, ?, ?)',
  );
  const aside = db.prepare<[], Aside & { at: number }>(
    `SELECT at, why, place, list AS "table", id, row, remains AS "left" FROM damaged_rows ORDER BY at DESC, rowid`,
  );
  const damaged = db.prepare<[string], number>('SELECT count(*) FROM damaged_rows WHERE why <> ?').pluck();
  const settle = db.prepare('DELETE FROM damaged_rows WHERE at = ?');
  const answer = db.prepare('INSERT OR IGNORE INTO answered_requests (account, id, at) VALUES (?, ?, ?)');
  const answered = db.prepare('SELECT 1 FROM answered_requests WHERE account = ? AND id = ?');
  const forget = db.prepare(
    `DELETE FROM answered_requests WHERE account = @account AND at < min(@recent, (
       SELECT at FROM answered_requests WHERE account = @account ORDER BY at DESC LIMIT 1 OFFSET ${KEPT - 1}
     ))`,
  );
  /** Orders of each account since its older ones were forgotten. */
  const fresh = new Map<number, number>();

  function remember({ account, id }: Request): void {
    const now = Date.now();
    answer.run(account, id, now);
    const count = (fresh.get(account) ?? 0) + 1;
    fresh.set(account, count % FORGET);
    if (count === FORGET) forget.run({ account, recent: now - RECENT });
  }

  const store = (changes: readonly Change[]) => {
    for (const { place, table, id, row } of changes)
      if (row === null) remove.run(place, table, id);
      else put.run(place, table, id, row);
  };

  return {
    all: () => all.iterate(),
    write: db.transaction((changes: readonly Change[], request?: Request, also?: () => void) => {
      store(changes);
      also?.();
      if (request) remember(request);
    }),
    replace: db.transaction((changes: readonly Change[]) => {
      db.exec('DELETE FROM world_rows; DELETE FROM damaged_rows');
      store(changes);
    }),
    setAside: db.transaction((rows: readonly Aside[], changes: readonly Change[]) => {
      const now = Date.now();
      for (const { place, table, id, row, why, left } of rows) {
        setAside.run(now, why, place, table, id, row, left);
        remove.run(place, table, id);
      }
      store(changes);
    }),
    aside() {
      const batches: Batch[] = [];
      for (const { at, ...row } of aside.all()) {
        if (batches.at(-1)?.at !== at) batches.push({ at, rows: [] });
        batches.at(-1)!.rows.push(row);
      }
      return batches;
    },
    damaged: () => damaged.get(ALONG)!,
    settle: db.transaction(({ at }: Batch, changes: readonly Change[]) => {
      store(changes);
      settle.run(at);
    }),
    isAnswered: ({ account, id }) => answered.get(account, id) !== undefined,
  };
}
