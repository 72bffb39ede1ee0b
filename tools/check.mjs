/** Types, lint, layers and format, in seconds; also counts what still stands in for a feature. */
import { spawn } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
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

const counts = new Map();
for (const file of readdirSync(`${ROOT}classic`, { recursive: true })) {
  if (!file.endsWith('.ts')) continue;
  for (const [, feature] of readFileSync(`${ROOT}classic/${file}`, 'utf8').matchAll(/\/\/ stand-in: (.+)/g))
    counts.set(feature, (counts.get(feature) ?? 0) + 1);
}
for (const [feature, count] of counts) console.log(`  ${count} stand-in${count > 1 ? 's' : ''}: ${feature}`);

process.exitCode = results.every(Boolean) ? 0 : 1;
