/** The main front's server: its books, its worlds and its requests. */
import type Database from 'better-sqlite3';
import type { FastifyInstance } from 'fastify';
import { Worker } from 'node:worker_threads';
import { DAY } from '../../shared/milliseconds.ts';
import type { Keeper } from '../campaigns/keeper.ts';
import type { Settings } from '../settings.ts';
import { describeBackup } from '../store/backup.ts';
import type { Store } from '../store/store.ts';
import { openAccounts } from './accounts.ts';
import { openCities } from './cities/cities.ts';
import { type Copies, openCopies } from './cities/copies.ts';
import { desk } from './desk.ts';
import { entrance } from './entrance.ts';
import { type Game, openGame } from './game.ts';
import { Refusal } from './refusal.ts';
import { serveFront } from './requests.ts';
import { openRows } from './rows.ts';
import { steadyClock } from './steady-clock.ts';
import { countTraffic } from './traffic.ts';

/** Books are tidied this often, ms. */
const TIDY = 600_000;
/** Note of when the server last ran, by its own clock. */
const RAN = 'ran';

export function openFront(
  app: FastifyInstance,
  store: Store,
  keeper: Keeper,
  settings: Settings,
): Pick<Game, 'health'> & Pick<Copies, 'faulty'> {
  const db = store.database;
  const now = steadyClock((by) => {
    app.log.warn({ days: by / DAY }, 'the system’s clock has leapt, and stays there');
    accounts.shift(by);
  });
  const accounts = openAccounts(db, now);
  const rows = openRows(db);
  const notes = openNotes(db);
  keepBooks(() => {
    const away = now() - Number(notes.get(RAN) ?? now());
    // Some machines start in the wrong year, and would sign everybody out for good.
    if (Math.abs(away) > DAY) accounts.shift(away);
  });
  const traffic = countTraffic(app);
  const copies = openCopies(db);

  /** A full disk keeps nobody from playing. */
  function keepBooks(work: () => void): void {
    try {
      work();
      notes.set(RAN, String(now()));
    } catch (error) {
      app.log.warn({ error: String(error) }, 'books not tidied');
    }
  }

  async function backup(reason: 'order' | 'restart'): Promise<void> {
    try {
      const made = describeBackup(await copyEverything(settings.data));
      notes.set('backup', made);
      if (reason === 'restart') notes.set('resetBackup', made);
    } catch (error) {
      app.log.error({ error: String(error) }, 'backup failed');
      notes.set('backup', `Échec le ${new Date().toISOString().slice(0, 16).replace('T', ' à ')} UTC`);
      throw new Refusal('La sauvegarde a échoué. Rien n’a changé.', 503);
    }
  }

  const game = openGame({
    rows,
    accounts,
    now,
    natural: !settings.manualClock,
    androidVersion: settings.androidVersion,
    backup,
    report: () => ({
      ...accounts.count(),
      dbBytes: Number(db.pragma('page_count', { simple: true })) * Number(db.pragma('page_size', { simple: true })),
      rss: process.memoryUsage.rss(),
      backup: notes.get('backup'),
      resetBackup: notes.get('resetBackup'),
      traffic: traffic(),
      security: accounts.signals(),
    }),
    log: app.log,
    cities: (surroundings) => openCities(keeper, copies, surroundings, settings.classicCities ? store : undefined),
  });
  serveFront(
    app,
    accounts,
    { ...entrance(accounts, game), ...desk(accounts, () => backup('order'), game.record) },
    game,
  );

  const tidy = setInterval(() => keepBooks(accounts.tidy), TIDY);
  app.addHook('preClose', async () => {
    clearInterval(tidy);
    game.stop();
  });
  return { health: game.health, faulty: () => copies.faulty() + rows.damaged() };
}

/** Short texts for administrators that outlive the process. */
function openNotes(db: Database.Database) {
  db.exec('CREATE TABLE IF NOT EXISTS notes (name TEXT PRIMARY KEY, text TEXT NOT NULL) WITHOUT ROWID');
  const get = db.prepare<[string], string>('SELECT text FROM notes WHERE name = ?').pluck();
  const set = db.prepare('INSERT OR REPLACE INTO notes (name, text) VALUES (?, ?)');
  return { get: (name: string) => get.get(name), set: (name: string, text: string) => void set.run(name, text) };
}

/** Beside the event loop: a large copy takes seconds. */
function copyEverything(folder: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(new URL('../thread.mjs', import.meta.url), {
      workerData: { file: './store/backup-thread.ts', folder },
    });
    worker.once('message', resolve);
    worker.once('error', reject);
    worker.once('exit', () => reject(new Error('The copy was not finished.')));
  });
}
