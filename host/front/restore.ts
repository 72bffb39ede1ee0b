/** Brings back what earlier starts have set aside, once this version reads it. */
import { randomBytes } from 'node:crypto';
import {
  type Aside,
  ALONG,
  bringBack,
  type Env,
  obstacle,
  openRealm,
  rival,
  takeChanges,
} from '../../front/realm/realm.ts';
import { makeBackup } from '../store/backup.ts';
import { openDatabase } from '../store/database.ts';
import { openAccounts } from './accounts.ts';
import { openRows } from './rows.ts';

/** `ask` answers whether the former row comes back in place of what was begun anew. */
export async function restore(
  folder: string,
  ask: (former: string, present: string) => Promise<boolean>,
  say: (line: string) => void,
): Promise<void> {
  const { db, close } = openDatabase(folder);
  try {
    const rows = openRows(db);
    const accounts = openAccounts(db);
    const env: Env = {
      now: Date.now(),
      secret: () => randomBytes(32).toString('hex'),
      natural: true,
      nameTaken: accounts.isTaken,
      tell: say,
    };
    // The newest batch comes first. Each is settled by itself, so one that has to wait does not
    // hold up the older ones.
    const batches = rows.aside();
    if (!batches.length) return say('Nothing was set aside.');
    let copy = '';
    for (const batch of batches) {
      const damaged = batch.rows.filter(({ why }) => why !== ALONG);
      // A single unreadable row keeps its whole batch waiting. This is decided before the question
      // and the backup, while nothing of the batch has changed.
      const unread = damaged.find(obstacle);
      if (unread) {
        say(`${nameOf(unread)} still cannot be read (${obstacle(unread)}); what went with it waits too.`);
        continue;
      }
      // Read anew for each batch, because settling the one before has changed the stored rows.
      const { realm, aside } = openRealm(rows.all(), env);
      if (aside.length) throw new Error('There are new damaged rows: start the game once, then try again.');
      const declined = new Set<Aside>();
      for (const row of damaged) {
        // Without a rival there is nothing to choose, and the row comes back unasked.
        const present = rival(realm, row);
        if (present && !(await ask(`${nameOf(row)} ${row.row}`, JSON.stringify(present)))) declined.add(row);
      }
      // The backup is made before the first change and once per run: a filled `copy` makes later
      // batches skip it.
      if (!copy) say(`Everything as it was before: ${(copy = makeBackup(folder))}`);
      bringBack(realm, env, batch.rows, declined);
      // This deletes the whole batch from `damaged_rows`, declined rows included, so a later run
      // does not ask about them again.
      rows.settle(batch, takeChanges(realm));
      for (const row of damaged) say(`${nameOf(row)} ${declined.has(row) ? 'stays away' : 'is back'}.`);
    }
  } finally {
    close();
  }
}

/**
 * Place 0 counts as no world: id 61 in place 1 gives "commanders 61 of world 1", in place 0 just
 * "commanders 61".
 */
const nameOf = ({ place, table, id }: Aside): string => `${table} ${id}${place ? ` of world ${place}` : ''}`;
