/** The worlds of the cities inside the main front: a table of their own, so that no classic newcomer is seated there. */
import type Database from 'better-sqlite3';

export interface Copies {
  /** Newest first: perhaps one that nobody checked, then the last good one. */
  of(city: string): Uint8Array[];
  has(city: string): boolean;
  /** Only a good copy replaces the last good one. */
  save(city: string, world: Uint8Array, good: boolean): void;
  /** Keeps the newest copy for whoever mends it, since the city goes on without it. */
  setAside(city: string, fault: string): void;
  setFault(city: string, fault: string): void;
  /** Cities that fell or do not load. */
  faulty(): number;
  /** Cities of a game that is over. */
  forget(generation: number): void;
}

const TABLES = `
  CREATE TABLE IF NOT EXISTS city_worlds (
    id TEXT PRIMARY KEY,
    generation INTEGER NOT NULL,
    saved INTEGER NOT NULL,
    fault TEXT,
    good BLOB,
    latest BLOB
  );
  CREATE TABLE IF NOT EXISTS faulty_cities (
    id TEXT PRIMARY KEY,
    generation INTEGER NOT NULL,
    saved INTEGER NOT NULL,
    fault TEXT NOT NULL,
    world BLOB NOT NULL
  );
`;

export function openCopies(db: Database.Database): Copies {
  db.exec(TABLES);
  const copies = db.prepare<[string], { latest: Buffer | null; good: Buffer | null }>(
    'SELECT latest, good FROM city_worlds WHERE id = ?',
  );
  const has = db.prepare<[string]>('SELECT 1 FROM city_worlds WHERE id = ?');
  const save = (good: boolean) =>
    db.prepare<{ id: string; generation: number; saved: number; world: Uint8Array }>(
      `INSERT INTO city_worlds (id, generation, saved, ${good ? 'good' : 'latest'})
       VALUES (@id, @generation, @saved, @world)
       ON CONFLICT DO UPDATE SET saved = @saved, ${good ? 'good = @world, latest = NULL, fault = NULL' : 'latest = @world'}`,
    );
  const [saveGood, saveLatest] = [save(true), save(false)];
  const setAside = db.prepare(
    `INSERT OR REPLACE INTO faulty_cities (id, generation, saved, fault, world)
     SELECT id, generation, saved, ?, latest FROM city_worlds WHERE id = ? AND latest IS NOT NULL`,
  );
  const setFault = db.prepare('UPDATE city_worlds SET fault = ? WHERE id = ?');

  const faulty = db.prepare<[], number>('SELECT count(*) FROM city_worlds WHERE fault IS NOT NULL').pluck();

  return {
    of(city) {
      const { latest = null, good = null } = copies.get(city) ?? {};
      return [latest, good].filter((copy) => copy !== null);
    },
    has: (city) => has.get(city) !== undefined,
    save(id, world, good) {
      (good ? saveGood : saveLatest).run({ id, generation: parseInt(id), saved: Date.now(), world });
    },
    setAside: (city, fault) => void setAside.run(fault, city),
    setFault: (city, fault) => void setFault.run(fault, city),
    faulty: () => faulty.get()!,
    forget: db.transaction((generation: number) => {
      for (const table of ['city_worlds', 'faulty_cities'])
        db.prepare(`DELETE FROM ${table} WHERE generation <> ?`).run(generation);
    }),
  };
}
