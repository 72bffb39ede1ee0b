/*
 * Runs openDatabase and makeBackup on real files and looks at what then lies on the disk: content,
 * logs, modes, owners and sizes. Each test begins in an empty temporary folder, which is removed
 * with all its content afterwards. A crash is played by copying the files of a database that is
 * still open, other mishaps by moving, replacing or ageing files by hand.
 */
import Database from 'better-sqlite3';
import { randomUUID } from 'node:crypto';
import {
  chmodSync,
  chownSync,
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmdirSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LONGEST_WAIT } from '../../tests/limits.ts';
import { DATABASE, makeBackup } from './backup.ts';
import { openDatabase } from './database.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'varrow-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const file = (name: string) => join(folder, name);
const put = (db: Database.Database, n: number) => db.prepare('INSERT INTO things VALUES (?)').run(n);
const things = (db: Database.Database) => db.prepare('SELECT n FROM things ORDER BY n').pluck().all();

/** Files as a crash leaves them: the log holds what came last. */
function crash(from: string, to: string): void {
  // The database must still be open in the first folder, or its log may be gone already. Its
  // shared memory file is left out, so the next one to open the copy has to read the log anew.
  for (const name of readdirSync(from)) if (/\.db(-wal)?$/.test(name)) copyFileSync(join(from, name), join(to, name));
}

it('goes on from what a crash left, and never applies the log of another copy', () => {
  const [host, left] = [file('host'), file('left')];
  let { db, close } = openDatabase(host);
  // The mask keeps the bits of group and others: 0o700 gives 0, while 0o755 would give 0o55.
  expect(statSync(host).mode & 0o77).toBe(0);
  db.exec('CREATE TABLE things (n INTEGER)');
  put(db, 1);
  const backup = makeBackup(host);
  // Takes the file without its log, where the table and the 1 still stand. That is why this copy
  // is expected to hold no table below, while the backup made just before has both.
  copyFileSync(join(host, DATABASE), file('yesterday.db'));
  put(db, 2);
  // Brings what is in the log so far into the file, so that the 3 of the second run comes on top
  // of a file that has 1 and 2.
  db.pragma('wal_checkpoint(PASSIVE)');
  close();

  ({ db, close } = openDatabase(host));
  put(db, 3);
  for (const [older, expected, foreign] of [
    [null, [1, 2, 3], false],
    [backup, [1], true],
    [file('yesterday.db'), [], true],
  ] as const) {
    // Makes the folder that the crash is copied into. It is removed at the end of each round, so
    // no round sees the files of the one before.
    const after = openDatabase(left);
    after.close();
    crash(host, left);
    // Replaces the file alone: the host's log stays beside it and now belongs to another copy.
    if (older) copyFileSync(older, join(left, DATABASE));
    const restored = openDatabase(left);
    // Yesterday's file has no table, and a plain SELECT from it would throw.
    const found = restored.db.prepare(`SELECT 1 FROM sqlite_master WHERE name = 'things'`).get()
      ? things(restored.db)
      : [];
    expect([older, found]).toEqual([older, expected]);
    // A foreign log is put aside under a numbered name, not deleted; one that belongs to its file
    // leaves nothing of the kind.
    expect(readdirSync(left).some((name) => /-wal-\d+$/.test(name))).toBe(foreign);
    restored.close();
    rmSync(left, { recursive: true });
  }
  close();
});

it('copies what a running host has stored into one file, and says so when it cannot', () => {
  const { db, close } = openDatabase(folder);
  db.exec('CREATE TABLE things (n INTEGER)');
  put(db, 7);
  // Another copy under the same name is on its way.
  writeFileSync(file('copy.db.part'), 'half');
  const copy = new Database(makeBackup(folder, file('copy.db')), { readonly: true });
  expect(things(copy)).toEqual([7]);
  // The other copy's half file must stay as it was, so a backup cannot write its own under this
  // plain name.
  expect(readFileSync(file('copy.db.part'), 'utf8')).toBe('half');
  expect(statSync(file('copy.db')).mode & 0o77).toBe(0);
  copy.close();
  expect(existsSync(file('copy.db-wal'))).toBe(false);
  expect(() => makeBackup(folder, file('copy.db'))).toThrow('exists already');
  // Here a file stands where the folder should be; the E begins the code of the system's error.
  expect(() => makeBackup(folder, file('copy.db/again.db'))).toThrow(/^No backup was made in .*copy\.db: E/);
  close();
  // A file in place of the folder, a folder below a file, and one in /proc, where not even root
  // can make any.
  for (const nowhere of [file('copy.db'), file('copy.db/data'), '/proc/data'])
    expect(() => openDatabase(nowhere)).toThrow(`${nowhere} cannot be written`);
  expect(() => makeBackup(folder, '/proc/data/copy.db')).toThrow('No backup was made in /proc/data');
});

it('makes two copies within a second, and clears away what killed ones have left', () => {
  openDatabase(folder).close();
  makeBackup(folder);
  const killed = (name: string, days: number) => {
    const path = file(`backups/varrow-${name}.db.${randomUUID()}.part`);
    writeFileSync(path, 'half');
    // Times are in seconds here, and a day has 86,400 of them. The ages of 1.1 and 0.9 days lie on
    // both sides of the one day after which a half copy is cleared away.
    utimesSync(path, 0, Date.now() / 1000 - 86_400 * days);
    return path;
  };
  const [old, present] = [killed('old', 1.1), killed('present', 0.9)];
  makeBackup(folder);
  // Three files remain: the two finished copies and the younger half one.
  expect([existsSync(old), existsSync(present), readdirSync(file('backups')).length]).toEqual([false, true, 3]);
});

it('closes what players wrote to everybody else, also what stood open before', () => {
  const [host, left] = [file('host'), file('left')];
  const open = (where: string) => readdirSync(where).filter((name) => statSync(join(where, name)).mode & 0o77);
  const running = openDatabase(host);
  running.db.exec('CREATE TABLE things (n INTEGER)');
  // Without a log in the folder, the next check would pass without having looked at one.
  expect(readdirSync(host)).toContain(`${DATABASE}-wal`);
  expect(open(host)).toEqual([]);
  mkdirSync(left);
  crash(host, left);
  running.close();
  writeFileSync(join(left, 'host.lock'), '');
  // Comes before the backups folder is made, since 0o644 would take away the right to enter it.
  for (const name of readdirSync(left)) chmodSync(join(left, name), 0o644);
  mkdirSync(join(left, 'backups'), 0o700);
  writeFileSync(join(left, 'backups/varrow-old.db'), '', { mode: 0o644 });
  const restarted = openDatabase(left);
  expect([...open(left), ...open(join(left, 'backups'))]).toEqual([]);
  restarted.close();
});

it.runIf(process.getuid?.() === 0)('leaves what root makes in the data folder to the server’s user', () => {
  const SERVER = 12_345;
  const data = file('data');
  openDatabase(data).close();
  // Only the file changes hands, so the owner expected of the backups below is the file's.
  chownSync(file('data/varrow.db'), SERVER, SERVER);
  makeBackup(data, file('data/backups/monthly/copy.db'));
  makeBackup(data, file('elsewhere/copy.db'));
  // The server's user may have put it there.
  symlinkSync(file('elsewhere'), file('data/link'));
  // By its name this path lies in the data folder, but the link leads out of it, so the copy must
  // stay root's.
  makeBackup(data, file('data/link/linked.db'));
  const owners = (...names: string[]) => names.map((name) => statSync(file(name)).uid);
  expect(owners('data/backups', 'data/backups/monthly', 'data/backups/monthly/copy.db')).toEqual(Array(3).fill(SERVER));
  expect(owners('elsewhere', 'elsewhere/copy.db', 'elsewhere/linked.db')).toEqual([0, 0, 0]);
});

it('moves a long log into the file, also after its thread has died, and gives its room back', async () => {
  const log = { warn: vi.fn(), error: vi.fn() };
  const { db, close } = openDatabase(folder, log);
  const megabytes = (name: string) => statSync(file(name)).size / 2 ** 20;
  db.exec('CREATE TABLE things (n BLOB)');
  const put = db.prepare('INSERT INTO things VALUES (randomblob(?))');
  // The thread finds no file where it should be.
  renameSync(file(DATABASE), file('elsewhere'));
  // The open connection keeps writing to the file that was moved, while the thread, which opens it
  // by its path, meets a folder and fails.
  mkdirSync(file(DATABASE));
  for (let i = 0; i < 40; i++) put.run(2 ** 20);
  expect(megabytes(`${DATABASE}-wal`)).toBeGreaterThan(40);
  await vi.waitFor(() => expect(log.error).toHaveBeenCalled(), LONGEST_WAIT);
  rmdirSync(file(DATABASE));
  renameSync(file('elsewhere'), file(DATABASE));
  // Writes again at each try: a move starts only when something has changed since the last one,
  // and a log that was moved whole begins anew only with the next write.
  await vi.waitFor(() => {
    put.run(1);
    expect(megabytes(`${DATABASE}-wal`)).toBeLessThan(20);
  }, LONGEST_WAIT);
  expect(megabytes(DATABASE)).toBeGreaterThan(40);
  close();
  // The disk has taken everything all the time, and that is no all-clear.
  expect([log.error, log.warn].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});
