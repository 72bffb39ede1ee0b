/** The long run: `npm run soak`, or `npm run soak -- <game minutes> <seed>`. */
import { installPackages } from './install.mjs';

installPackages();
const { register } = await import('tsx/esm/api');
register();
const { soak } = await import('./play/soak.ts');

const [minutes = 730, seed = 1] = process.argv.slice(2).map(Number);
const { played, missing, seasons, sizes } = soak(seed, minutes, undefined, console.log);

console.log(`\n${minutes} game minutes, ${seasons} seasons, ${played.sent} commands sent. Accepted, by type:`);
const rows = [...played.accepted].sort(([, a], [, b]) => b - a).map(([type, count]) => `${type} ${count}`);
console.log(rows.join(', '));
console.log(`Size of the save by hour, KB: ${sizes.join(', ')}`);
if (missing.length) {
  console.error(`Never accepted: ${missing.join(', ')}`);
  process.exitCode = 1;
}
