/** Types, lint, layers and format, in seconds. */
import { spawn } from 'node:child_process';
import { installPackages, ROOT } from './install.mjs';

installPackages();

/** Where an entry of a list may be missing until the code has looked: everywhere but in one folder, which follows. */
const HONEST = /^(?!host\/campaigns)\S/;

/** `counts` tells which lines of the output are faults; without it, the command's own verdict holds. */
const run = (name, command, args, counts) =>
  new Promise((resolve) => {
    let output = '';
    const child = spawn(`${ROOT}node_modules/.bin/${command}`, args, {
      cwd: ROOT,
      shell: process.platform === 'win32',
    });
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.on('close', (verdict) => {
      let code = verdict;
      if (counts) {
        output = output
          .split('\n')
          .filter((line) => counts.test(line))
          .join('\n');
        code = output ? 1 : 0;
      }
      console.log(`${code ? '✗' : '✓'} ${name}`);
      if (code) console.log(output.trimEnd());
      resolve(code === 0);
    });
  });

const results = await Promise.all([
  run('types', 'tsc', ['--noEmit', '-p', '.']),
  run('lists that may be shorter', 'tsc', ['--noEmit', '-p', '.', '--noUncheckedIndexedAccess'], HONEST),
  run('lint and layers', 'oxlint', ['-c', 'oxlint.config.mjs']),
  run('format (npx oxfmt mends it)', 'oxfmt', ['--check']),
]);

process.exitCode = results.every(Boolean) ? 0 : 1;
