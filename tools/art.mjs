/** Draws the game's pictures again: `npm run art`, or one sheet by its name, `npm run art village`. */
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { installBrowser } from './browser.mjs';
import { ROOT } from './install.mjs';

const STUDIO = `${ROOT}assets/`;

if (!existsSync(`${STUDIO}node_modules/three`)) {
  console.log('Installing the studio …');
  execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: STUDIO,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
}
if (!installBrowser()) process.exit(1);
const { status } = spawnSync(process.execPath, ['studio/draw.mjs', ...process.argv.slice(2)], {
  cwd: STUDIO,
  stdio: 'inherit',
});
process.exitCode = status ?? 1;
