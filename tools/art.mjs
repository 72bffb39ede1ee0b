/** Draws the game's pictures and makes its sounds again: `npm run art`, or one by its name, `npm run art village`. */
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { installBrowser } from './browser.mjs';
import { ROOT } from './install.mjs';

const STUDIO = `${ROOT}assets/`;
const SOUNDS = 'sounds';

const wanted = process.argv.slice(2);
/**
 * Uses the Node that runs this script, with the studio as working directory. A failure is kept in
 * the exit code without ending the script, so pictures are still drawn after the sounds failed.
 */
const run = (program, words = []) => {
  const { status } = spawnSync(process.execPath, [program, ...words], { cwd: STUDIO, stdio: 'inherit' });
  if (status !== 0) process.exitCode = 1;
};

if ((!wanted.length || wanted.includes(SOUNDS)) && existsSync(`${STUDIO}sounds/make.mjs`)) run('sounds/make.mjs');

const pictures = wanted.filter((word) => word !== SOUNDS);
// With `sounds` alone, `pictures` is empty but `wanted` is not, so neither studio nor browser is
// installed.
if (pictures.length || !wanted.length) {
  if (!existsSync(`${STUDIO}node_modules/three`)) {
    console.log('Installing the studio …');
    // Throws when npm fails, which ends the script before anything is drawn.
    execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
      cwd: STUDIO,
      stdio: 'inherit',
      shell: process.platform === 'win32',
    });
  }
  if (installBrowser()) run('studio/draw.mjs', pictures);
  else process.exitCode = 1;
}
