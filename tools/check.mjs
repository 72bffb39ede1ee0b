/** Types, lint, layers and format, in seconds. */
import { spawn } from 'node:child_process';
import { installPackages, ROOT } from './install.mjs';

installPackages();

const run = (name, command, args) =>
  new Promise((resolve) => {
    let output = '';
    const child = spawn(`${ROOT}node_modules/.bin/${command}`, args, {
      cwd: ROOT,
      shell: process.platform === 'win32',
    });
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.on('close', (code) => {
      console.log(`${code ? '✗' : '✓'} ${name}`);
      if (code) console.log(output.trimEnd());
      resolve(code === 0);
    });
  });

const results = await Promise.all([
  run('types', 'tsc', ['--noEmit', '-p', '.']),
  run('lint and layers', 'oxlint', ['-c', 'oxlint.config.mjs']),
  run('format (npx oxfmt mends it)', 'oxfmt', ['--check']),
]);

process.exitCode = results.every(Boolean) ? 0 : 1;
