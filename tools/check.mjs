/** Types, lint, layers and format, in seconds. */
import { spawn } from 'node:child_process';
import { installPackages, ROOT } from './install.mjs';

// Must come before the import below: a static import would be loaded before the packages are
// there.
installPackages();
const { strayLooks } = await import('./looks.mjs');

const report = (name, isFine, output) => {
  console.log(`${isFine ? '✓' : '✗'} ${name}`);
  if (!isFine) console.log(output.trimEnd());
  return isFine;
};

/**
 * Resolves to false for a failed check instead of rejecting, so the others still finish and
 * report.
 */
const run = (name, script, ...args) =>
  new Promise((resolve) => {
    let output = '';
    const child = spawn(process.execPath, [`${ROOT}node_modules/${script}`, ...args], { cwd: ROOT });
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    // `close` comes after both streams have ended, so the output is whole; a killed process has
    // the code null and counts as failed.
    child.on('close', (code) => resolve(report(name, code === 0, output)));
  });

const stray = strayLooks();
const results = await Promise.all([
  report('looks', !stray.length, stray.join('\n')),
  run('types', 'typescript/bin/tsc', '--noEmit', '-p', '.'),
  run('lint and layers', 'oxlint/bin/oxlint', '-c', 'oxlint.config.mjs'),
  run('format (npx oxfmt mends it)', 'oxfmt/bin/oxfmt', '--check'),
]);

process.exitCode = results.every(Boolean) ? 0 : 1;
