import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { ROOT } from './install.mjs';

const SOURCES = ['shared', 'classic', 'front', 'assets/public', 'index.html', 'vite.config.ts', 'package-lock.json'];
const STAMP = `${ROOT}dist/.sources`;

/** Builds the pages that players load, unless nothing changed since the last time. */
export function buildPages() {
  const sources = stamp(SOURCES);
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the pages …');
  const vite = [`${ROOT}node_modules/vite/bin/vite.js`, 'build', '--logLevel', 'error'];
  if (spawnSync(process.execPath, vite, { cwd: ROOT, stdio: 'inherit' }).status) process.exit(1);
  writeFileSync(STAMP, sources);
}

const HOST_SOURCES = ['shared', 'classic', 'front', 'host', 'package-lock.json', 'tools/build.mjs'];
const HOSTS = `${ROOT}node_modules/.host`;
/** Nobody starts an older one any more, ms. */
const OUTDATED = 24 * 3_600_000;

/**
 * The host as plain JavaScript, for whoever starts many of them: it is up in a quarter of the time that the sources take.
 * Answers the file to run. Each state of the sources has a folder of its own, so a running host keeps its files.
 */
export async function buildHost() {
  const folder = join(HOSTS, stamp(HOST_SOURCES).slice(0, 16));
  const main = join(folder, 'host/main.js');
  if (existsSync(main)) return main;
  mkdirSync(HOSTS, { recursive: true });
  for (const old of readdirSync(HOSTS).map((name) => join(HOSTS, name)))
    if (Date.now() - statSync(old).mtimeMs > OUTDATED) rmSync(old, { recursive: true, force: true });

  const fresh = mkdtempSync(join(HOSTS, 'new-'));
  const { build } = await import('vite');
  await build({
    root: ROOT,
    configFile: false,
    publicDir: false,
    logLevel: 'error',
    plugins: [threads],
    build: {
      ssr: true,
      outDir: fresh,
      target: 'node20',
      rolldownOptions: {
        input: { 'host/main': 'host/main.ts', thread: 'host/thread.mjs' },
        // Files find pages, pictures and threads from where they stand.
        output: {
          entryFileNames: ({ name }) => (name === 'thread' ? 'thread.mjs' : '[name].js'),
          chunkFileNames: 'host/[name]-[hash].js',
        },
      },
    },
  });
  for (const name of ['dist', 'assets']) symlinkSync(`../../../${name}`, join(fresh, name), 'junction');
  try {
    renameSync(fresh, folder);
  } catch {
    // Somebody else was faster.
    rmSync(fresh, { recursive: true });
  }
  return main;
}

/** Threads read the file that they are told; here each is known beforehand. */
const threads = {
  name: 'threads',
  load: (id) =>
    id.endsWith('host/thread.mjs')
      ? `import { workerData } from 'node:worker_threads';
         await import.meta.glob('./*/*thread.ts')[workerData.file]();`
      : null,
};

function stamp(sources) {
  const hash = createHash('sha256');
  for (const source of sources.filter((path) => existsSync(ROOT + path))) {
    const files = statSync(ROOT + source).isDirectory() ? readdirSync(ROOT + source, { recursive: true }).sort() : [''];
    for (const file of files) {
      if (file.endsWith('.test.ts')) continue;
      const { size, mtimeMs } = statSync(`${ROOT}${source}/${file}`.replace(/\/$/, ''));
      hash.update(`${source}/${file} ${size} ${mtimeMs}\n`);
    }
  }
  return hash.digest('hex');
}
