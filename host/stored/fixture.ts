/** Data folders with some days of play that earlier versions stored; `tools/record-days.ts` adds one. */
import Database from 'better-sqlite3';
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { brotliDecompressSync } from 'node:zlib';
import { HOUR } from '../../front/realm/clock.ts';
import { startServer } from '../server.ts';
import { DATABASE } from '../store/backup.ts';
import type { inventory } from './inventory.ts';

export const SHELF = fileURLToPath(new URL('.', import.meta.url));
const PACKED = '.db.br';

/** Their names, the oldest first. */
export const recorded = readdirSync(SHELF)
  .filter((name) => name.endsWith(PACKED))
  .map((name) => name.slice(0, -PACKED.length))
  .sort();

/** What must be found in one. */
export const foundIn = (name: string) =>
  JSON.parse(readFileSync(`${SHELF}${name}.json`, 'utf8')) as ReturnType<typeof inventory>;

/** Answers the folder of a fresh copy. */
export function unpackDays(name = recorded.at(-1)!): string {
  const data = mkdtempSync(join(tmpdir(), 'varrow-'));
  writeFileSync(join(data, DATABASE), brotliDecompressSync(readFileSync(`${SHELF}${name}${PACKED}`)));
  // The game's clock rests for an hour, so that nobody marches on while we count.
  database(data, (db) =>
    db
      .prepare(`UPDATE world_rows SET row = json_set(row, '$.offset', (row ->> 'time') - ?) WHERE list = 'game'`)
      .run(Date.now() + HOUR),
  );
  return data;
}

export function database<T>(data: string, work: (db: Database.Database) => T): T {
  const db = new Database(join(data, DATABASE));
  try {
    return work(db);
  } finally {
    db.close();
  }
}

export const startOn = (data: string) =>
  startServer({ port: 0, host: '127.0.0.1', data, threads: 1, log: 'silent', proxy: false, manualClock: true });
