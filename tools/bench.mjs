/**
 * Prints one line a figure. `npm run bench -- load` measures only what has that word in its file's name. A new figure is a
 * function in tools/bench/.
 */
import { readdirSync } from 'node:fs';
import { buildPages } from './build.mjs';
import { demandKnown } from './demand-known.mjs';
import { installPackages, ROOT } from './install.mjs';

const KIND = '.bench.ts';
const names = readdirSync(`${ROOT}tools/bench`)
  .filter((file) => file.endsWith(KIND))
  .map((file) => file.slice(0, -KIND.length))
  .sort();
const wanted = process.argv.slice(2);
demandKnown(wanted, names);

installPackages();
buildPages();
const { register } = await import('tsx/esm/api');
register();

let missed = 0;
for (const file of names.filter((name) => !wanted.length || wanted.some((word) => name.includes(word)))) {
  const { figures } = await import(`./bench/${file}${KIND}`);
  for await (const { name, value, unit, most } of figures()) {
    const late = most !== undefined && value > most;
    if (late) missed++;
    const aim = most === undefined ? '' : `  (at most ${most} ${unit})`;
    console.log(
      `${late ? '✗' : ' '} ${name.padEnd(62)} ${value.toFixed(value < 10 ? 2 : 0).padStart(8)} ${unit}${aim}`,
    );
  }
}
if (missed) console.log(`${missed} of them miss${missed === 1 ? 'es its' : ' their'} aim.`);
process.exit(missed ? 1 : 0);
