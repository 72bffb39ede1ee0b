/**
 * The long runs:
 *
 *     npm run soak -- [game minutes] [seed]           a campaign of the city front
 *     npm run soak -- front [days] [seed]             a season of two full worlds of the main front
 *     npm run soak -- crashes [times] [seed]          the game's server, killed again and again
 *     npm run soak -- lives [weeks] [seed] [scene]    people with habits in the main front, what each week brought them
 */
import { demandKnown } from './demand-known.mjs';
import { installPackages } from './install.mjs';

const RUNS = ['front', 'crashes', 'lives'];
const [first, ...others] = process.argv.slice(2);
const isNumber = !first || Number(first) > 0;
if (!isNumber) demandKnown([first], RUNS, (name, word) => name === word);
const numbers = (isNumber ? [first, ...others] : others).filter(Boolean).map(Number);

installPackages();
const { register } = await import('tsx/esm/api');
register();

const faults = [];

/** Orders by how often they were accepted. */
function report(accepted) {
  const rows = [...accepted].sort(([, a], [, b]) => b - a).map(([type, count]) => `${type} ${count}`);
  console.log(`Accepted, by type:\n${rows.join(', ')}`);
}

if (first === 'front') {
  const { playSeason } = await import('./play/season.ts');
  const [days, seed] = numbers;
  const { accepted, missing, sizes, faults: found } = playSeason({ days, seed, tell: console.log });
  report(accepted);
  // Chance alone seldom meets what a few orders ask for, and a full world takes no more commanders.
  if (missing.length) console.log(`Never accepted: ${missing.join(', ')}`);
  // People's histories fill up within weeks.
  if (sizes.at(-1) > 1.25 * sizes[Math.floor((2 * sizes.length) / 3)]) faults.push('The store keeps growing.');
  faults.push(...found);
} else if (first === 'crashes') {
  const { playCrashes } = await import('./play/crashes.ts');
  const [times = 30, seed = 1] = numbers;
  faults.push(...(await playCrashes(times, seed, undefined, console.log)).faults);
} else if (first === 'lives') {
  const { tellLives } = await import('./play/lives.ts');
  const [weeks = 12, seed = 1] = others.map(Number);
  faults.push(...tellLives({ weeks, seed, scene: others[2], tell: console.log }));
} else {
  const { soak } = await import('./play/soak.ts');
  const [minutes = 730, seed = 1] = numbers;
  const { played, missing, seasons, sizes } = soak(seed, minutes, undefined, console.log);
  console.log(`\n${minutes} game minutes, ${seasons} seasons, ${played.sent} commands sent.`);
  report(played.accepted);
  if (missing.length) faults.push(`Never accepted: ${missing.join(', ')}`);
  console.log(`Size of the save by hour, KB: ${sizes.join(', ')}`);
  // After its first hours a campaign has all that it keeps.
  if (sizes.at(-1) > 1.6 * (sizes[1] ?? Infinity)) faults.push('The save keeps growing.');
}
for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);
