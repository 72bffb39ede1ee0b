/**
 * Who may play: accounts, their sessions, invitations, and what went wrong at the door. Every request reads its account
 * anew, so a right that was given or taken counts at once, also when another process did it.
 */
import { INVITED_HOURS } from '../../front/admin/tables.ts';
import type Database from 'better-sqlite3';
import { randomBytes } from 'node:crypto';
import { guisesOf, shapeOf } from '../../front/sign-in/rules.ts';
import type { Preferences, Profile } from '../../front/snapshot.ts';
import { DAY, HOUR } from '../../shared/milliseconds.ts';
import { digestOf } from './private-codes.ts';

export interface Account {
  id: number;
  name: string;
  admin: boolean;
  /** Suspended: no session, no sign-in. */
  blocked: boolean;
  profile: Profile;
}

/** The account of a session. */
export interface SessionAccount extends Account {
  /** The game's generation that this session was shown last. */
  generation: number;
}

/** An account with its two secrets, as slow hashes. */
export interface Known extends Account {
  password: string;
  recovery: string | null;
}

interface Signal {
  at: number;
  kind: string;
  account: number;
}

export interface Accounts {
  /** What is written within is written together or not at all. */
  together<T>(work: () => T): T;
  /** The account of a session's token. */
  visitor(token: string): SessionAccount | null;
  find(name: string): Known | null;
  /** Somebody has this name, or one that looks like it. */
  isTaken(name: string): boolean;
  /** Null when the name went to somebody else, or the invitation was used up, in the meantime. */
  register(name: string, password: string, invitation: string | null): Account | null;
  setPassword(account: number, password: string): void;
  setRecovery(account: number, recovery: string): void;
  setProfile(account: number, profile: Profile): void;
  setBlocked(account: number, blocked: boolean): void;
  makeAdmin(account: number): void;

  /** A new session's token, in place of the one that the browser had. */
  open(account: number, generation: number, former?: string): string;
  setGeneration(token: string, generation: number): void;
  close(token: string): void;
  /** Ends all sessions of an account, but perhaps that of one token. */
  closeAll(account: number, except?: string): void;
  /** Ends all sessions of an account, and knows none of their browsers any more. */
  forgetAll(account: number): void;
  /** Whether the browser with this token was ever signed in to the account, lately enough. */
  isKnown(token: string, account: number): boolean;

  invite(code: string): void;
  isInvited(code: string): boolean;
  voidInvitations(): void;

  /** Notes what happened at the door, for administrators; account 0 is nobody's. */
  signal(kind: string, account?: number): void;
  signals(): Signal[];
  signalsOf(account: number): Signal[];
  count(): { accounts: number; sessions: number };
  /** Accounts whose name holds the fragment, by name. */
  search(fragment: string, most: number): Account[];
  /** The clock was set by so much, or the server was off for so long: nobody was away all that time. */
  shift(by: number): void;
  /** Forgets what is out of date. */
  tidy(): void;
}

/** A session ends when nobody used it for this long. */
const SESSION = 60 * DAY;
const INVITATION = INVITED_HOURS * HOUR;
/** A session in use is noted this often at most. */
const SEEN = 6 * HOUR;
/** Devices of one account; the one that was idle longest goes first. */
const MOST_SESSIONS = 20;
/** Signals shown of one kind: a thousand wrong passwords must not hide the one recovery. */
const SIGNALS_SHOWN = 25;
const SIGNALS_KEPT = 1000;

const TABLES = `
  CREATE TABLE IF NOT EXISTS accounts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    folded TEXT NOT NULL UNIQUE,
    password TEXT NOT NULL,
    recovery TEXT,
    admin INTEGER NOT NULL DEFAULT 0,
    blocked INTEGER NOT NULL DEFAULT 0,
    avatar INTEGER NOT NULL DEFAULT 1,
    preferences TEXT NOT NULL DEFAULT '{}',
    created INTEGER NOT NULL
  );
  CREATE TABLE IF NOT EXISTS sessions (
    digest BLOB PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts (id),
    seen INTEGER NOT NULL, -- below zero once the session has ended: the browser is still known
    generation INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS sessions_of_account ON sessions (account);
  CREATE TABLE IF NOT EXISTS invitations (
    digest BLOB PRIMARY KEY,
    expires INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS signals (
    id INTEGER PRIMARY KEY,
    at INTEGER NOT NULL,
    kind TEXT NOT NULL,
    account INTEGER NOT NULL
  );
`;

function bringUpToDate(db: Database.Database): void {
  const columns = (db.pragma('table_info(accounts)') as { name: string }[]).map(({ name }) => name);
  // What names are compared by when one is new; older accounts may share it.
  if (!columns.includes('shape')) db.exec('ALTER TABLE accounts ADD COLUMN shape TEXT');
  db.exec('CREATE INDEX IF NOT EXISTS accounts_by_shape ON accounts (shape)');
  const shape = db.prepare('UPDATE accounts SET shape = ? WHERE id = ?');
  // What counts as alike may have changed since.
  const all = db.prepare<[], { id: number; name: string; shape: string | null }>(
    'SELECT id, name, shape FROM accounts',
  );
  for (const one of all.all()) if (shapeOf(one.name) !== one.shape) shape.run(shapeOf(one.name), one.id);
}

/** Names are one when they differ only in case or in how a letter is written. */
const foldName = (name: string): string => name.normalize('NFKC').toUpperCase().toLowerCase();

interface Row {
  id: number;
  name: string;
  admin: number;
  blocked: number;
  avatar: number;
  preferences: string;
  password: string;
  recovery: string | null;
}

const PREFERENCES: Preferences = { language: 'fr', alerts: true, quietStart: '', quietEnd: '' };

const toAccount = ({ id, name, admin, blocked, avatar, preferences }: Row): Account => ({
  id,
  name,
  admin: admin === 1,
  blocked: blocked === 1,
  profile: { avatar, preferences: { ...PREFERENCES, ...JSON.parse(preferences) } },
});

/** For notes that nobody misses: a full disk must not stop those who only look. */
function ifPossible(write: () => void): void {
  try {
    write();
  } catch {
    // The game's own saves report it.
  }
}

export function openAccounts(db: Database.Database, now: () => number = Date.now): Accounts {
  db.exec(TABLES);
  db.transaction(bringUpToDate).immediate(db);
  const visitor = db.prepare<[Uint8Array, number], Row & { seen: number; generation: number }>(
    'SELECT a.*, s.seen, s.generation FROM sessions AS s JOIN accounts AS a ON a.id = s.account WHERE digest = ? AND seen > ? AND NOT blocked',
  );
  const seen = db.prepare('UPDATE sessions SET seen = ? WHERE digest = ?');
  const find = db.prepare<[string], Row>('SELECT * FROM accounts WHERE folded = ?');
  const taken = db.prepare<string[]>('SELECT 1 FROM accounts WHERE folded = ? OR shape IN (?, ?, ?)');
  const isTaken = (name: string): boolean => taken.get(foldName(name), ...guisesOf(name)) !== undefined;
  const add = db.prepare<[string, string, string, string, number], Row>(
    'INSERT INTO accounts (name, folded, shape, password, created) VALUES (?, ?, ?, ?, ?) RETURNING *',
  );
  const setPassword = db.prepare('UPDATE accounts SET password = ? WHERE id = ?');
  const setRecovery = db.prepare('UPDATE accounts SET recovery = ? WHERE id = ?');
  const setProfile = db.prepare('UPDATE accounts SET avatar = ?, preferences = ? WHERE id = ?');
  const setBlocked = db.prepare('UPDATE accounts SET blocked = ? WHERE id = ?');
  const makeAdmin = db.prepare('UPDATE accounts SET admin = 1 WHERE id = ?');
  const open = db.prepare('INSERT INTO sessions (digest, account, seen, generation) VALUES (?, ?, ?, ?)');
  const setGeneration = db.prepare('UPDATE sessions SET generation = ? WHERE digest = ?');
  const forget = db.prepare('DELETE FROM sessions WHERE digest = ?');
  const close = db.prepare('UPDATE sessions SET seen = -seen WHERE digest = ? AND seen > 0');
  const closeAll = db.prepare('UPDATE sessions SET seen = -seen WHERE account = ? AND digest <> ? AND seen > 0');
  const forgetAll = db.prepare('DELETE FROM sessions WHERE account = ?');
  const known = db.prepare<[Uint8Array, number]>('SELECT 1 FROM sessions WHERE digest = ? AND account = ?');
  const closeOldest = db.prepare(
    'DELETE FROM sessions WHERE account = @account AND digest NOT IN (SELECT digest FROM sessions WHERE account = @account ORDER BY seen > 0 DESC, abs(seen) DESC LIMIT @most)',
  );
  const invite = db.prepare('INSERT INTO invitations (digest, expires) VALUES (?, ?)');
  const invited = db.prepare<[Uint8Array, number]>('SELECT 1 FROM invitations WHERE digest = ? AND expires > ?');
  const spend = db.prepare('DELETE FROM invitations WHERE digest = ? AND expires > ?');
  const signal = db.prepare('INSERT INTO signals (at, kind, account) VALUES (?, ?, ?)');
  const signals = db.prepare<[number | null], Signal>(
    `SELECT at, kind, account FROM (
       SELECT *, row_number() OVER (PARTITION BY kind ORDER BY id DESC) AS nth FROM signals WHERE account = ifnull(?, account)
     ) WHERE nth <= ${SIGNALS_SHOWN} ORDER BY id DESC`,
  );
  const search = db.prepare<[string, number], Row>(
    'SELECT * FROM accounts WHERE instr(folded, ?) > 0 ORDER BY folded LIMIT ?',
  );
  const count = db.prepare<[number], { accounts: number; sessions: number }>(
    'SELECT (SELECT count(*) FROM accounts) AS accounts, (SELECT count(*) FROM sessions WHERE seen > ?) AS sessions',
  );

  return {
    together: (work) => db.transaction(work)(),
    visitor(token) {
      const digest = digestOf(token);
      const row = visitor.get(digest, now() - SESSION);
      if (!row) return null;
      if (now() - row.seen > SEEN) ifPossible(() => seen.run(now(), digest));
      return { ...toAccount(row), generation: row.generation };
    },
    find(name) {
      const row = find.get(foldName(name));
      return row ? { ...toAccount(row), password: row.password, recovery: row.recovery } : null;
    },
    isTaken,
    register: db.transaction((name: string, password: string, invitation: string | null) => {
      if (isTaken(name)) return null;
      if (invitation !== null && !spend.run(digestOf(invitation), now()).changes) return null;
      return toAccount(add.get(name, foldName(name), shapeOf(name), password, now())!);
    }),
    setPassword: (account, password) => void setPassword.run(password, account),
    setRecovery: (account, recovery) => void setRecovery.run(recovery, account),
    setProfile: (account, { avatar, preferences }) => void setProfile.run(avatar, JSON.stringify(preferences), account),
    makeAdmin: db.transaction((account: number) => {
      makeAdmin.run(account);
      signal.run(now(), 'Administration accordée', account);
    }),
    setBlocked: (account, blocked) => void setBlocked.run(Number(blocked), account),

    open: db.transaction((account: number, generation: number, former = '') => {
      const token = randomBytes(32).toString('base64url');
      open.run(digestOf(token), account, now(), generation);
      if (former) forget.run(digestOf(former));
      closeOldest.run({ account, most: MOST_SESSIONS });
      return token;
    }),
    setGeneration: (token, generation) => ifPossible(() => setGeneration.run(generation, digestOf(token))),
    close: (token) => void close.run(digestOf(token)),
    closeAll: (account, except = '') => void closeAll.run(account, digestOf(except)),
    forgetAll: (account) => void forgetAll.run(account),
    isKnown: (token, account) => known.get(digestOf(token), account) !== undefined,

    invite: (code) => void invite.run(digestOf(code), now() + INVITATION),
    isInvited: (code) => invited.get(digestOf(code), now()) !== undefined,
    voidInvitations: () => void db.exec('DELETE FROM invitations'),

    signal: (kind, account = 0) => ifPossible(() => signal.run(now(), kind, account)),
    signals: () => signals.all(null),
    signalsOf: (account) => signals.all(account),
    count: () => count.get(now() - SESSION)!,
    search: (fragment, most) => search.all(foldName(fragment), most).map(toAccount),
    shift(by) {
      // Those of before the clock was wrong are right already. Ended ones are below zero.
      if (by > 0) db.prepare('UPDATE sessions SET seen = sign(seen) * min(abs(seen) + ?, ?)').run(by, now());
      else db.prepare('UPDATE sessions SET seen = sign(seen) * ? WHERE abs(seen) > ?').run(now(), now());
    },
    tidy() {
      db.prepare('DELETE FROM sessions WHERE abs(seen) <= ?').run(now() - SESSION);
      db.prepare('DELETE FROM invitations WHERE expires <= ?').run(now());
      db.prepare(
        `DELETE FROM signals WHERE id IN (
           SELECT id FROM (SELECT id, row_number() OVER (PARTITION BY kind ORDER BY id DESC) AS nth FROM signals)
           WHERE nth > ${SIGNALS_KEPT}
         )`,
      ).run();
    },
  };
}
