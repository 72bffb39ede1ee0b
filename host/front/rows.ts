/** The rows of the strategic worlds, as the rules hand them out. What belongs together is written together or not at all. */
import type Database from 'better-sqlite3';
import type { Aside, Change, StoredRow } from '../../front/realm/realm.ts';

/** An order that was carried out, so that the same request does not act twice. */
export interface Request {
  account: number;
  id: string;
}

export interface Rows {
  all(): IterableIterator<StoredRow>;
  /** `also` writes what belongs to the same order. */
  write(changes: readonly Change[], request?: Request, also?: () => void): void;
  /** A new game: nothing of the old one stays. */
  replace(changes: readonly Change[]): void;
  /** Moves damaged rows out of the way, for whoever mends them. */
  setAside(rows: readonly Aside[]): void;
  isAnswered(request: Request): boolean;
  tidy(): void;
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
    row TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS answered_requests (
    account INTEGER NOT NULL,
    id TEXT NOT NULL,
    at INTEGER NOT NULL,
    PRIMARY KEY (account, id)
  ) WITHOUT ROWID;
`;
/** A page repeats a request within seconds, if at all. */
const REMEMBERED = 3_600_000;

export function openRows(db: Database.Database): Rows {
  db.exec(TABLES);
  const all = db.prepare<[], StoredRow>(
    'SELECT place, list AS "table", id, row FROM world_rows ORDER BY place, list, id',
  );
  const put = db.prepare(
    'INSERT INTO world_rows (place, list, id, row) VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET row = excluded.row',
  );
  const remove = db.prepare('DELETE FROM world_rows WHERE place = ? AND list = ? AND id = ?');
  const setAside = db.prepare('INSERT INTO damaged_rows (at, why, place, list, id, row) VALUES (?, ?, ?, ?, ?, ?)');
  const answer = db.prepare('INSERT OR IGNORE INTO answered_requests (account, id, at) VALUES (?, ?, ?)');
  const answered = db.prepare('SELECT 1 FROM answered_requests WHERE account = ? AND id = ?');
  const forget = db.prepare('DELETE FROM answered_requests WHERE at < ?');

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
      if (request) answer.run(request.account, request.id, Date.now());
    }),
    replace: db.transaction((changes: readonly Change[]) => {
      db.exec('DELETE FROM world_rows');
      store(changes);
    }),
    setAside: db.transaction((rows: readonly Aside[]) => {
      for (const { place, table, id, row, why } of rows) {
        setAside.run(Date.now(), why, place, table, id, row);
        remove.run(place, table, id);
      }
    }),
    isAnswered: ({ account, id }) => answered.get(account, id) !== undefined,
    tidy: () => void forget.run(Date.now() - REMEMBERED),
  };
}
