/** The one SQLite file of everything that outlives the process. */
import Database from 'better-sqlite3';
import type { FastifyBaseLogger } from 'fastify';
import { accessSync, constants, mkdirSync } from 'node:fs';
import { type FileHandle, open } from 'node:fs/promises';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { DATABASE } from './backup.ts';
import { beginLog, markFile, partFromForeignLog } from './log-owner.ts';

export type Log = Pick<FastifyBaseLogger, 'warn' | 'error'>;

/** How long a host that starts waits for another one to leave the folder, ms. */
const PATIENCE = 3000;
/** So often we look at what has changed, ms. */
const TURN = 250;
/** What changed reaches the disk within so many turns. */
const WRITE_THROUGH = 4;
/** The log moves into the file after so many turns, and at once when it has so many pages: weeks simulated in a row fill it. */
const MOVE = 40;
const LONG_LOG = 2000;
/** So often the thread moves what was written meanwhile, before the event loop has to wait for the disk with the rest. */
const PASSES = 4;
/** Pages of a log that nobody moved, after which SQLite does it in the middle of a write. */
const LAST_RESORT = 64_000;
/** A log that was longer gives its room back, bytes. */
const LOG_ROOM = 2 ** 24;

interface Stored {
  db: Database.Database;
  close(): void;
}

export function openDatabase(folder: string, log?: Log): Stored {
  try {
    mkdirSync(folder, { recursive: true });
    accessSync(folder, constants.W_OK);
  } catch (error) {
    throw unwritable(folder, (error as Error).message);
  }
  const lock = holdFolder(folder);
  const path = join(folder, DATABASE);
  const foreign = partFromForeignLog(path);
  if (foreign) log?.warn({ log: foreign }, 'the log beside the stored game belongs to another copy of it; set aside');

  const db = openFile(path);
  const stop = log && writeThrough(db, path, log);
  return {
    db,
    close() {
      stop?.();
      try {
        // Whoever copies the file now has everything.
        db.pragma('wal_checkpoint(TRUNCATE)');
      } catch (error) {
        log?.error({ error: String(error) }, 'the log stays beside the file; keep both together');
      }
      db.close();
      lock.close();
    },
  };
}

const unwritable = (folder: string, why: string) => new Error(`The data folder ${folder} cannot be written: ${why}`);

function openFile(path: string): Database.Database {
  try {
    const db = new Database(path);
    db.pragma('journal_mode = WAL');
    // A crash of the process loses nothing; for a power cut the log is brought to the disk every second.
    db.pragma('synchronous = NORMAL');
    db.pragma(`wal_autocheckpoint = ${LAST_RESORT}`);
    db.pragma(`journal_size_limit = ${LOG_ROOM}`);
    db.pragma('foreign_keys = ON');
    markFile(db);
    return db;
  } catch (error) {
    throw new Error(`The stored game ${path} cannot be opened: ${(error as Error).message}`);
  }
}

/** Brings what changed to the disk every second, and the log into the file now and then, beside the event loop. */
function writeThrough(db: Database.Database, path: string, log: Log): () => void {
  const changes = db.prepare<[], number>('SELECT total_changes()').pluck();
  const mover = new Worker(new URL('../thread.mjs', import.meta.url), {
    workerData: { file: './store/checkpoint-thread.ts', path },
  });
  let written = changes.get()!;
  let moved = written;
  let file: FileHandle | undefined;
  let busy = false;
  let failing = false;

  const note = (error: unknown) => {
    if (error && !failing) log.error({ error: String(error) }, 'what changed may not have reached the disk');
    if (!error && failing) log.warn('what changes reaches the disk again');
    failing = !!error;
  };

  async function write(): Promise<void> {
    const present = changes.get()!;
    if (busy || present === written) return;
    busy = true;
    try {
      file ??= await open(`${path}-wal`, 'r+');
      await file.datasync();
      written = present;
      note(null);
    } catch (error) {
      note(error);
    }
    busy = false;
  }

  /** Passes of the present move; 0 while the thread rests. */
  let passes = 0;
  const move = () => {
    passes++;
    mover.postMessage('move');
  };

  mover.on('message', (error: string | null) => {
    if (!db.open) return;
    if (error) {
      passes = 0;
      return note(error);
    }
    try {
      if (unmoved(db) && passes < PASSES) return move();
      // When all is moved, the next write begins a new log.
      if (!unmoved(db) || !unmoved(db, 'PASSIVE')) beginLog(db);
    } catch (failure) {
      note(failure);
    }
    passes = 0;
  });
  mover.on('error', note);
  mover.unref();

  let turns = 0;
  const timer = setInterval(() => {
    if (++turns % WRITE_THROUGH === 0) void write();
    if (passes || changes.get() === moved) return;
    if (turns % MOVE && unmoved(db) < LONG_LOG) return;
    moved = changes.get()!;
    move();
  }, TURN);

  return () => {
    clearInterval(timer);
    void mover.terminate();
    void file?.close();
  };
}

/** Pages of the log that do not stand in the file yet; PASSIVE first moves what nobody reads. */
function unmoved(db: Database.Database, mode: 'NOOP' | 'PASSIVE' = 'NOOP'): number {
  const [{ log, checkpointed }] = db.pragma(`wal_checkpoint(${mode})`) as [{ log: number; checkpointed: number }];
  return log - checkpointed;
}

/**
 * Two hosts on one folder would play the same worlds and overwrite each other's. The system gives the lock back by
 * itself when the process dies.
 */
function holdFolder(folder: string): Database.Database {
  const lock = new Database(join(folder, 'host.lock'), { timeout: PATIENCE });
  try {
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    const { code, message } = error as { code?: string; message: string };
    if (code?.startsWith('SQLITE_BUSY')) throw new Error(`Another host is using the data folder ${folder}.`);
    throw unwritable(folder, message);
  }
  return lock;
}
