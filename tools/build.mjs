import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { ROOT } from './install.mjs';

const SOURCES = ['shared', 'classic', 'front', 'index.html', 'vite.config.ts', 'package-lock.json'];
const STAMP = `${ROOT}dist/.sources`;

/** Builds the pages that players load, unless nothing changed since the last time. */
export function buildPages() {
  const sources = stamp();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the pages …');
  const vite = [`${ROOT}node_modules/vite/bin/vite.js`, 'build', '--logLevel', 'error'];
  if (spawnSync(process.execPath, vite, { cwd: ROOT, stdio: 'inherit' }).status) process.exit(1);
  writeFileSync(STAMP, sources);
}

function stamp() {
  const hash = createHash('sha256');
  for (const source of SOURCES.filter((path) => existsSync(ROOT + path))) {
    const files = statSync(ROOT + source).isDirectory() ? readdirSync(ROOT + source, { recursive: true }).sort() : [''];
    for (const file of files) {
      if (file.endsWith('.test.ts')) continue;
      const { size, mtimeMs } = statSync(`${ROOT}${source}/${file}`.replace(/\/$/, ''));
      hash.update(`${source}/${file} ${size} ${mtimeMs}\n`);
    }
  }
  return hash.digest('hex');
}
