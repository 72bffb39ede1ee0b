/** Brings back what a start had to set aside: `npm run restore`, while the server stands still. */
import { createInterface } from 'node:readline/promises';
import { demandPackages } from './install.mjs';

demandPackages();
const { register } = await import('tsx/esm/api');
// The TypeScript files below load through this hook, so their imports must come after it.
register();
const { restore } = await import('../host/front/restore.ts');
const { readSettings } = await import('../host/settings.ts');

const terminal = createInterface({ input: process.stdin, output: process.stdout });
/**
 * Gives true if the former stays, false if the present one does; any other answer is asked again.
 */
const ask = async (former, present) => {
  console.log(`Somebody has begun anew:\n  1  ${former}\n  2  ${present}`);
  for (;;) {
    const answer = (await terminal.question('Which one stays, 1 or 2? ')).trim();
    if (answer === '1' || answer === '2') return answer === '1';
  }
};
try {
  await restore(readSettings(process.env).data, ask, console.log);
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}
// Left open, it would keep the process waiting on stdin, after a failure too.
terminal.close();
