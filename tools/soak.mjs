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
const faults = [];
if (missing.length) faults.push(`Never accepted: ${missing.join(', ')}`);
// After its first hour a campaign only adds the atlas of its last three seasons.
if (sizes.at(-1) > 1.6 * (sizes[1] ?? Infinity)) faults.push('The save keeps growing.');
for (const fault of faults) console.error(fault);
process.exitCode = faults.length ? 1 : 0;
