/** A data folder with a week of play that an earlier version stored. */
import Database from 'better-sqlite3';
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { HOUR } from '../../front/realm/clock.ts';
import { startServer } from '../server.ts';
import { DATABASE } from '../store/backup.ts';
import type { inventory } from './inventory.ts';

const beside = (name: string): Buffer => readFileSync(new URL(name, import.meta.url));

/** What must be found in it. */
export const found = JSON.parse(String(beside('week.json'))) as ReturnType<typeof inventory>;

/** Answers the folder of a fresh copy. */
export function unpackWeek(): string {
  const data = mkdtempSync(join(tmpdir(), 'varrow-'));
  writeFileSync(join(data, DATABASE), brotliDecompressSync(beside('week.db.br')));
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
