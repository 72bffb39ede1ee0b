/**
 * SQLite applies the log that it finds beside a file, also when somebody has put an older file there: then pages of two
 * times are mixed and the game is lost. So the file carries a mark that grows by one with every new log, and every log
 * begins with its own mark. A file whose mark does not fit goes on without that log.
 */
import type Database from 'better-sqlite3';
import { randomInt } from 'node:crypto';
import { closeSync, existsSync, openSync, readSync, renameSync, rmSync } from 'node:fs';

/** Where page 1 keeps the number that belongs to the application. */
const MARK = 60;
const LOG_HEADER = 32;
const FRAME_HEADER = 24;

/** Moves the log out of the way unless it belongs to the file. Answers where it is now. */
export function partFromForeignLog(path: string): string | null {
  const log = `${path}-wal`;
  if (!existsSync(path) || !existsSync(log)) return null;
  const marks = marksOf(log);
  if (!marks) return null;
  const mark = readAt(path, MARK, 4)?.readUInt32BE() ?? 0;
  // Before the log was moved to the file the mark is one less; a part of it may have been moved.
  if (mark >= marks.first - 1 && mark <= marks.last) return null;
  const aside = `${log}-${Date.now()}`;
  renameSync(log, aside);
  rmSync(`${path}-shm`, { force: true });
  return aside;
}

/** The marks in the log's copies of page 1; null when it has none, and so nothing to tell it by. */
function marksOf(log: string): { first: number; last: number } | null {
  const file = openSync(log, 'r');
  try {
    const header = Buffer.alloc(LOG_HEADER);
    if (readSync(file, header, 0, LOG_HEADER, 0) < LOG_HEADER) return null;
    const pageSize = header.readUInt32BE(8);
    const salts = header.subarray(16, 24);
    const frame = Buffer.alloc(FRAME_HEADER + MARK + 4);
    const marks: number[] = [];
    for (
      let at = LOG_HEADER;
      readSync(file, frame, 0, frame.length, at) === frame.length;
      at += FRAME_HEADER + pageSize
    ) {
      // What follows is left of an older log.
      if (!frame.subarray(8, 16).equals(salts)) break;
      if (frame.readUInt32BE(0) !== 1) continue;
      marks.push(frame.readUInt32BE(FRAME_HEADER + MARK));
    }
    const [first] = marks;
    return first === undefined ? null : { first, last: marks.at(-1)! };
  } finally {
    closeSync(file);
  }
}

function readAt(path: string, at: number, length: number): Buffer | null {
  const file = openSync(path, 'r');
  try {
    const bytes = Buffer.alloc(length);
    return readSync(file, bytes, 0, length, at) === length ? bytes : null;
  } finally {
    closeSync(file);
  }
}

/** To be called when the whole log stands in the file: what is written next begins a new one. */
export function beginLog(db: Database.Database): void {
  const mark = Number(db.pragma('user_version', { simple: true }));
  db.pragma(`user_version = ${mark + 1}`);
}

/** Gives the file its first mark; copies of it have none. */
export function markFile(db: Database.Database): void {
  if (db.pragma('user_version', { simple: true }) === 0) db.pragma(`user_version = ${randomInt(1000, 2 ** 30)}`);
  db.pragma('wal_checkpoint(TRUNCATE)');
  beginLog(db);
}
