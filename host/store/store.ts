/** Everything that outlives the process: one SQLite file in the data folder. Only the main thread opens it. */
import type Database from 'better-sqlite3';
import { randomBytes } from 'node:crypto';
import { MAX_HUMANS } from '../../classic/frontier/engine/world-creation.ts';
import { type Log, openDatabase } from './database.ts';

/** A player's place. The id is public: every snapshot of the campaign carries it. */
export interface Seat {
  id: string;
  campaign: string;
}

export interface Store {
  /** For the books of the main front, which stand in the same file. */
  database: Database.Database;
  /** The seat of a private code, by the code's digest. */
  seatOf(digest: Uint8Array): Seat | null;
  /**
   * Gives a new player the next free seat of the campaign that was played last, or a new campaign. Whoever names a campaign
   * gets a seat there or none, and its free seats are kept for others who name it.
   */
  addSeat(digest: Uint8Array, campaign?: string): Seat | null;
  /** Takes a new seat back, when its campaign turns out not to load. */
  removeSeat(id: string): void;
  /** The commander has moved away: the seat stays taken, and its code opens nothing more. */
  endSeat(id: string): void;
  /** The stored copies, packed, of a campaign's world, newest first: perhaps one that nobody checked, then the last good one. */
  copies(campaign: string): Uint8Array[];
  /** Only a good copy replaces the last good one. */
  save(campaign: string, world: Uint8Array, good: boolean): void;
  /** Keeps the newest copy for whoever mends it, since the campaign goes on without it. */
  setAside(campaign: string, fault: string): void;
  /** A campaign that does not load takes no new players until it does. */
  setFault(campaign: string, fault: string | null): void;
  /** Campaigns that fell or do not load. */
  faulty(): number;
  close(): void;
}

const TABLES = `
  CREATE TABLE IF NOT EXISTS campaigns (
    id TEXT PRIMARY KEY,
    created INTEGER NOT NULL,
    saved INTEGER,
    fault TEXT,
    good BLOB,
    latest BLOB
  );
  CREATE TABLE IF NOT EXISTS seats (
    digest BLOB PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    campaign TEXT NOT NULL REFERENCES campaigns (id),
    created INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS seats_of_campaign ON seats (campaign);
  CREATE TABLE IF NOT EXISTS faulty_copies (
    campaign TEXT PRIMARY KEY REFERENCES campaigns (id),
    saved INTEGER NOT NULL,
    fault TEXT NOT NULL,
    world BLOB NOT NULL
  );
`;

export function openStore(folder: string, log?: Log): Store {
  const { db, close } = openDatabase(folder, log);
  db.exec(TABLES);
  // Somebody has come by the campaign's address: its free seats are for friends.
  const hasFriends = db.prepare(`SELECT 1 FROM pragma_table_info('campaigns') WHERE name = 'friends'`).get();
  if (!hasFriends) db.exec('ALTER TABLE campaigns ADD COLUMN friends INTEGER NOT NULL DEFAULT 0');

  const seatOf = db.prepare<[Uint8Array], Seat>('SELECT id, campaign FROM seats WHERE digest = ?');
  const open = db.prepare<{ wanted: string | null; most: number }, { id: string }>(
    `SELECT id FROM campaigns AS c
     WHERE iif(:wanted IS NULL, NOT friends, id = :wanted) AND fault IS NULL
       AND (SELECT count(*) FROM seats WHERE campaign = c.id) < :most
     ORDER BY coalesce(saved, created) DESC LIMIT 1`,
  );
  const keepForFriends = db.prepare('UPDATE campaigns SET friends = 1 WHERE id = ?');
  const addCampaign = db.prepare('INSERT INTO campaigns (id, created) VALUES (?, ?)');
  const addSeat = db.prepare('INSERT INTO seats (digest, id, campaign, created) VALUES (?, ?, ?, ?)');
  const removeSeat = db.prepare('DELETE FROM seats WHERE id = ?');
  const endSeat = db.prepare('UPDATE seats SET digest = randomblob(32) WHERE id = ?');
  const copies = db.prepare<[string], { latest: Buffer | null; good: Buffer | null }>(
    'SELECT latest, good FROM campaigns WHERE id = ?',
  );
  const saveGood = db.prepare('UPDATE campaigns SET good = ?, latest = NULL, fault = NULL, saved = ? WHERE id = ?');
  const saveLatest = db.prepare('UPDATE campaigns SET latest = ?, saved = ? WHERE id = ?');
  const fault = db.prepare('UPDATE campaigns SET fault = ? WHERE id = ?');
  const faulty = db.prepare<[], number>('SELECT count(*) FROM campaigns WHERE fault IS NOT NULL').pluck();
  const setAside = db.prepare(
    `INSERT OR REPLACE INTO faulty_copies (campaign, saved, fault, world)
     SELECT id, saved, ?, latest FROM campaigns WHERE id = ? AND latest IS NOT NULL`,
  );

  return {
    database: db,
    seatOf: (digest) => seatOf.get(digest) ?? null,
    addSeat: db.transaction((digest: Uint8Array, wanted?: string) => {
      const now = Date.now();
      let campaign = open.get({ wanted: wanted ?? null, most: MAX_HUMANS })?.id;
      if (!campaign && wanted !== undefined) return null;
      if (!campaign) addCampaign.run((campaign = randomId()), now);
      if (wanted !== undefined) keepForFriends.run(campaign);
      const seat = { id: randomId(), campaign };
      addSeat.run(digest, seat.id, campaign, now);
      return seat;
    }),
    removeSeat: (id) => void removeSeat.run(id),
    endSeat: (id) => void endSeat.run(id),
    copies(campaign) {
      const { latest = null, good = null } = copies.get(campaign) ?? {};
      return [latest, good].filter((copy) => copy !== null);
    },
    save: (campaign, world, good) => void (good ? saveGood : saveLatest).run(world, Date.now(), campaign),
    setAside: (campaign, why) => void setAside.run(why, campaign),
    setFault: (campaign, why) => void fault.run(why, campaign),
    faulty: () => faulty.get()!,
    close,
  };
}

/** Hexadecimal, so it can never look like a computer rival's id. */
const randomId = () => randomBytes(12).toString('hex');
