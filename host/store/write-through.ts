/** Brings what changes to the disk every second, and the log into the file now and then, beside the event loop. */
import type Database from 'better-sqlite3';
import { type FileHandle, open } from 'node:fs/promises';
import { Worker } from 'node:worker_threads';
import type { Log } from './database.ts';
import { beginLog } from './log-owner.ts';

/** So often we look at what has changed, ms. */
const TURN = 250;
/** What changed reaches the disk within so many turns. */
const WRITE = 4;
/** The log moves into the file after so many turns, and at once when it has so many pages: weeks simulated in a row fill it. */
const MOVE = 40;
const LONG_LOG = 2000;
/** So often the thread moves what was written meanwhile, before the event loop has to wait for the disk with the rest. */
const PASSES = 4;

type Note = (error: unknown) => void;

/** Answers how to stop it. */
export function writeThrough(db: Database.Database, path: string, log: Log): () => void {
  const counter = db.prepare<[], number>('SELECT total_changes()').pluck();
  const changes = (): number => counter.get()!;
  const writer = openWriter(
    path,
    changes,
    noteTrouble(log, 'what changed may not have reached the disk', 'what changes reaches the disk again'),
  );
  const mover = openMover(
    db,
    path,
    noteTrouble(log, 'what changed stays in the log, which grows', 'what changed stands in the stored game again'),
  );
  let moved = changes();
  let turns = 0;
  const timer = setInterval(() => {
    if (++turns % WRITE === 0) void writer.write();
    if (mover.isBusy() || changes() === moved) return;
    if (turns % MOVE && unmoved(db) < LONG_LOG) return;
    moved = changes();
    mover.move();
  }, TURN);
  return () => {
    clearInterval(timer);
    mover.close();
    writer.close();
  };
}

/** Says once that a work fails, and once that the same work succeeds again. */
function noteTrouble(log: Log, fails: string, again: string): Note {
  let failing = false;
  return (error) => {
    if (error && !failing) log.error({ error: String(error) }, fails);
    if (!error && failing) log.warn(again);
    failing = !!error;
  };
}

function openWriter(path: string, changes: () => number, note: Note): { write(): Promise<void>; close(): void } {
  let written = changes();
  let file: FileHandle | undefined;
  let busy = false;
  return {
    async write() {
      const present = changes();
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
    },
    close: () => void file?.close(),
  };
}

function openMover(
  db: Database.Database,
  path: string,
  note: Note,
): { isBusy(): boolean; move(): void; close(): void } {
  let thread: Worker | undefined;
  /** Of the present move; 0 while the thread rests. */
  let passes = 0;

  const move = (): void => {
    thread ??= start();
    passes++;
    thread.postMessage('move');
  };

  function start(): Worker {
    const started = new Worker(new URL('../thread.mjs', import.meta.url), {
      workerData: { file: './store/checkpoint-thread.ts', path },
    });
    started.on('message', hear);
    // The next move takes a new one.
    started.on('error', (error) => {
      thread = undefined;
      passes = 0;
      note(error);
    });
    started.unref();
    return started;
  }

  function hear(error: string | null): void {
    if (!db.open) return;
    try {
      if (!error && unmoved(db) && passes < PASSES) return move();
      // When all is moved, the next write begins a new log.
      if (!error && (!unmoved(db) || !unmoved(db, 'PASSIVE'))) beginLog(db);
      note(error);
    } catch (failure) {
      note(failure);
    }
    passes = 0;
  }

  return { isBusy: () => passes > 0, move, close: () => void thread?.terminate() };
}

/** Pages of the log that do not stand in the file yet; PASSIVE first moves what nobody reads. */
function unmoved(db: Database.Database, mode: 'NOOP' | 'PASSIVE' = 'NOOP'): number {
  const [{ log, checkpointed }] = db.pragma(`wal_checkpoint(${mode})`) as [{ log: number; checkpointed: number }];
  return log - checkpointed;
}
