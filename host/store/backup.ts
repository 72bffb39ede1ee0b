/** Whole copies of everything that is stored, made beside a running host and checked before they get their name. */
import Database from 'better-sqlite3';
import { existsSync, mkdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';

export const DATABASE = 'varrow.db';

/** 2027-01-04-093000. */
const stamp = (date: Date): string => date.toISOString().slice(0, 19).replace('T', '-').replaceAll(':', '');

/** Answers the copy's path. Throws when the copy is not sound; then there is none. */
export function makeBackup(folder: string, target = join(folder, 'backups', `varrow-${stamp(new Date())}.db`)): string {
  const source = join(folder, DATABASE);
  if (!existsSync(source)) throw new Error(`There is nothing to copy in ${folder}.`);
  if (existsSync(target)) throw new Error(`${target} exists already.`);
  mkdirSync(dirname(target), { recursive: true });
  const unfinished = `${target}.part`;
  rmSync(unfinished, { force: true });
  try {
    const db = new Database(source, { timeout: 30_000 });
    try {
      db.prepare('VACUUM INTO ?').run(unfinished);
    } finally {
      db.close();
    }
    check(unfinished);
    renameSync(unfinished, target);
  } catch (error) {
    rmSync(unfinished, { force: true });
    throw error;
  }
  return target;
}

function check(path: string): void {
  const copy = new Database(path);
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
