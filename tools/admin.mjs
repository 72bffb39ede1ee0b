/** Makes an account an administrator: `npm run admin NAME`, also while the server runs. */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages } from './install.mjs';

// Has to run before the dynamic imports below, which load installed packages. Static imports of
// them would be resolved before this call.
installPackages();
const { register } = await import('tsx/esm/api');
register();
const { default: Database } = await import('better-sqlite3');
const { DATABASE } = await import('../host/store/backup.ts');
const { openAccounts } = await import('../host/front/accounts.ts');
const { readSettings } = await import('../host/settings.ts');

/**
 * A name with spaces needs no quotes: the words `Red` and `Fox` become `Red Fox`.
 */
const name = process.argv.slice(2).join(' ');
const path = join(readSettings(process.env).data, DATABASE);
// Failure is the default. The branch that found the account sets 0 again.
process.exitCode = 1;
if (!name) console.error('Which account? npm run admin NAME');
else if (!existsSync(path))
  console.error(`No game is stored in ${path}. Start it once, and make the account on its page.`);
else {
  // better-sqlite3 creates a missing file on opening, so the check for the path has to come first.
  const db = new Database(path);
  const accounts = openAccounts(db);
  const account = accounts.find(name);
  if (account) {
    accounts.makeAdmin(account.id);
    console.log(`${account.name} is an administrator now.`);
    process.exitCode = 0;
  } else console.error(`No account is named ${name}. Make it on the game’s page first.`);
  db.close();
}
