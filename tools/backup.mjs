/** One whole, checked file of everything that is stored: `npm run backup`, also beside a running server. */
import { demandPackages } from './install.mjs';

demandPackages();
const { register } = await import('tsx/esm/api');
register();
const { makeBackup } = await import('../host/store/backup.ts');
const { readSettings } = await import('../host/settings.ts');

try {
  console.log(makeBackup(readSettings(process.env).data, process.argv[2]));
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
}
