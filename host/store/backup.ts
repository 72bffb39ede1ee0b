/** Whole copies of everything that is stored, made beside a running host and checked before they get their name. */
import Database from 'better-sqlite3';
import { randomUUID } from 'node:crypto';
import {
  accessSync,
  constants,
  existsSync,
  lchownSync,
  mkdirSync,
  readdirSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, resolve, sep } from 'node:path';
import { DAY } from '../../shared/milliseconds.ts';

export const DATABASE = 'varrow.db';
/** Where copies lie in the data folder, unless somebody names another place. */
export const BACKUPS = 'backups';

/** 2027-01-04-093000-125: two copies of one second have names of their own. */
const stamp = (date: Date): string => date.toISOString().slice(0, 23).replace(/[T.]/g, '-').replaceAll(':', '');

/** Answers the copy's path. Throws one sentence when the copy is not sound; then there is none. */
export function makeBackup(folder: string, target = join(folder, BACKUPS, `varrow-${stamp(new Date())}.db`)): string {
  const source = join(folder, DATABASE);
  if (!existsSync(source)) throw new Error(`There is nothing to copy in ${folder}.`);
  if (existsSync(target)) throw new Error(`${target} exists already.`);
  // Two copies that begin in the same second must not write into each other.
  const unfinished = `${target}.${randomUUID()}.part`;
  try {
    const made = makeFolder(dirname(target));
    if (made) leaveToServer(folder, made, dirname(target));
    accessSync(dirname(target), constants.W_OK);
    clearUnfinished(dirname(target));
    copy(source, unfinished);
    leaveToServer(folder, unfinished);
    renameSync(unfinished, target);
  } catch (error) {
    throw new Error(`No backup was made in ${dirname(target)}: ${(error as Error).message}`);
  }
  return target;
}

/**
 * Answers the first folder that was missing. Step by step, for Node.js never comes back from a folder below /proc. Only the
 * last one gets the given rights.
 */
export function makeFolder(path: string, mode?: number): string | undefined {
  // A drive that is missing has no folder above it.
  if (existsSync(path) || dirname(path) === path) return undefined;
  const first = makeFolder(dirname(path));
  mkdirSync(path, mode);
  return first ?? path;
}

/** What copies that were killed have left. */
function clearUnfinished(folder: string): void {
  for (const path of readdirSync(folder).map((name) => join(folder, name))) {
    if (!/\.[\da-f-]{36}\.part(-journal)?$/.test(path)) continue;
    try {
      if (Date.now() - statSync(path).mtimeMs > DAY) rmSync(path);
    } catch {
      // Another copy was faster, or it belongs to another user.
    }
  }
}

function copy(source: string, target: string): void {
  // Nobody else on the machine reads what players wrote, wherever the copy lies.
  writeFileSync(target, '', { flag: 'wx', mode: 0o600 });
  try {
    const db = new Database(source, { timeout: 30_000 });
    try {
      db.prepare('VACUUM INTO ?').run(target);
    } finally {
      db.close();
    }
    check(target);
  } catch (error) {
    rmSync(target, { force: true });
    throw error;
  }
}

/** Gives what root has made in the data folder, down to the last path, to the owner of the game: the server works there. */
export function leaveToServer(folder: string, first: string, last = first): void {
  const source = join(folder, DATABASE);
  if (process.getuid?.() !== 0 || !existsSync(source)) return;
  const { uid, gid } = statSync(source);
  // A link is never followed, nor one on the way: whoever owns the folder may have put it there.
  const inside = realpathSync(folder) + sep;
  const isInside = (path: string) => (realpathSync(dirname(path)) + sep).startsWith(inside);
  for (let path = resolve(last); path.length >= resolve(first).length && isInside(path); path = dirname(path))
    lchownSync(path, uid, gid);
}

function check(path: string): void {
  const copy = new Database(path, { fileMustExist: true });
  try {
    // A copy is one file, and belongs to no log.
    copy.pragma('journal_mode = DELETE');
    copy.pragma('user_version = 0');
    const fault = copy.pragma('integrity_check(1)', { simple: true });
    if (fault !== 'ok') throw new Error(`The copy is damaged: ${fault}`);
  } finally {
    copy.close();
  }
}

/** What administrators read about a copy. */
export const describeBackup = (path: string): string =>
  `${path.split(/[\\/]/).at(-1)} · ${(statSync(path).size / 2 ** 20).toFixed(1).replace('.', ',')} Mio · vérifiée`;
