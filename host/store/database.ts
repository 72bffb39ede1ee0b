/** The one SQLite file of everything that outlives the process. */
import Database from 'better-sqlite3';
import type { FastifyBaseLogger } from 'fastify';
import { accessSync, chmodSync, constants, existsSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { BACKUPS, DATABASE, leaveToServer, makeFolder } from './backup.ts';
import { markFile, partFromForeignLog } from './log-owner.ts';
import { writeThrough } from './write-through.ts';

export type Log = Pick<FastifyBaseLogger, 'warn' | 'error'>;

/** Whoever holds it plays the folder's game. */
const LOCK = 'host.lock';
/** How long a host that starts waits for another one to leave the folder, ms. */
const PATIENCE = 3000;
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
    makeFolder(folder, 0o700);
    accessSync(folder, constants.W_OK);
    keepPrivate(join(folder, LOCK));
    closeCopies(folder);
  } catch (error) {
    throw unwritable(folder, (error as Error).message);
  }
  const lock = holdFolder(folder);
  const path = join(folder, DATABASE);
  const db = openFile(path, log);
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

/** Nobody else on the machine reads what players wrote, or takes the lock. What SQLite makes beside a file has its rights. */
function keepPrivate(path: string): void {
  if (!existsSync(path)) writeFileSync(path, '', { flag: 'a', mode: 0o600 });
  closeToOthers(path);
  accessSync(path, constants.R_OK | constants.W_OK);
}

/** Earlier versions left them open. */
function closeCopies(folder: string): void {
  try {
    closeToOthers(join(folder, BACKUPS, 'varrow-'));
  } catch {
    // There are none, or they are another user's.
  }
}

/** The files whose paths begin like this. */
function closeToOthers(path: string): void {
  for (const name of readdirSync(dirname(path)).filter((other) => other.startsWith(basename(path))))
    try {
      chmodSync(join(dirname(path), name), 0o600);
    } catch {
      // It is gone, or another user shares it; and some disks know no rights.
    }
}

const unwritable = (folder: string, why: string) => new Error(`The data folder ${folder} cannot be written: ${why}`);

function openFile(path: string, log?: Log): Database.Database {
  try {
    keepPrivate(path);
    const foreign = partFromForeignLog(path);
    if (foreign) log?.warn({ log: foreign }, 'the log beside the stored game belongs to another copy of it; set aside');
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

/**
 * Two hosts on one folder would play the same worlds and overwrite each other's. The system gives the lock back by
 * itself when the process dies.
 */
function holdFolder(folder: string): Database.Database {
  const path = join(folder, LOCK);
  const lock = new Database(path, { timeout: PATIENCE });
  try {
    leaveToServer(folder, path);
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    const { code, message } = error as { code?: string; message: string };
    if (code?.startsWith('SQLITE_BUSY')) throw new Error(`Another host is using the data folder ${folder}.`);
    throw unwritable(folder, message);
  }
  return lock;
}
