/**
 * What an operator does for an account, also while the server runs: `npm run admin NAME` makes it an administrator,
 * `npm run recover NAME` prints a new recovery code for an owner who has lost both password and code.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { demandPackages } from './install.mjs';

demandPackages();
const { register } = await import('tsx/esm/api');
register();
const { default: Database } = await import('better-sqlite3');
const { DATABASE } = await import('../host/store/backup.ts');
const { openAccounts } = await import('../host/front/accounts.ts');
const { lastResort } = await import('../host/front/entrance.ts');
const { readSettings } = await import('../host/settings.ts');

const deeds = {
  admin(accounts, { id, name }) {
    accounts.makeAdmin(id);
    return `${name} is an administrator now.`;
  },
  async recover(accounts, { id, name }) {
    const code = await lastResort(accounts, id);
    return `${name} gets back in with this code alone, under “Mot de passe oublié”: ${code}`;
  },
};

const [deed, ...words] = process.argv.slice(2);
const name = words.join(' ');
const path = join(readSettings(process.env).data, DATABASE);
process.exitCode = 1;
if (!name) console.error(`Which account? npm run ${deed} NAME`);
else if (!existsSync(path))
  console.error(`No game is stored in ${path}. Start it once, and make the account on its page.`);
else {
  const db = new Database(path);
  const accounts = openAccounts(db);
  const account = accounts.find(name);
  if (account) {
    console.log(await deeds[deed](accounts, account));
    process.exitCode = 0;
  } else console.error(`No account is named ${name}. Make it on the game’s page first.`);
  db.close();
}
