import { spawnSync } from 'node:child_process';
import { createHash, randomUUID } from 'node:crypto';
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join, relative } from 'node:path';
import { CACHE, ROOT } from './install.mjs';

const SOURCES = ['shared', 'classic', 'front', 'assets/public', 'index.html', 'vite.config.ts', 'package-lock.json'];
const STAMP = `${ROOT}dist/.sources`;

/** Builds the pages that players load, unless nothing changed since the last time. */
export function buildPages() {
  if (areBuilt(stamp(SOURCES))) return;
  demandOwn(`${ROOT}node_modules`, dirname(STAMP), CACHE);
  console.log('Building the pages …');
  // Whoever builds holds the lock himself: it lasts as long as somebody writes there, even if this process is killed.
  run('tools/pages.mjs');
}

const areBuilt = (sources) => existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources;

/** Lets one build the pages at a time. Whoever had to wait finds them built, unless the other one has failed. */
export async function renewPages(build) {
  mkdirSync(CACHE, { recursive: true });
  const lock = openLock(CACHE, { timeout: LONGEST_WAIT });
  lock.exec('BEGIN EXCLUSIVE');
  const sources = stamp(SOURCES);
  if (!areBuilt(sources)) {
    // Whatever ends this build, half of it never counts as a whole one.
    rmSync(STAMP, { force: true });
    await build();
    writeFileSync(STAMP, sources);
  }
  lock.close();
}

const HOST_CONFIG = 'tools/host.config.mjs';
const HOST_SOURCES = ['shared', 'classic', 'front', 'host', 'package-lock.json', HOST_CONFIG];
const HOSTS = join(CACHE, 'host');
const LOCK = 'in-use';
/** The most that the lock can be told, ms: the system ends a wait, since it frees what a dead process held. */
const LONGEST_WAIT = 2 ** 31 - 1;
/** Tests and measurements that started an older one are over, ms. */
const OUTDATED = 24 * 3_600_000;

/**
 * The host as plain JavaScript, which starts in a third of the time that the sources take, with half their memory. Answers
 * the file to run. Each state of the sources has a folder of its own, so a running host keeps its files.
 */
export function buildHost() {
  const sources = stamp(HOST_SOURCES);
  const folder = join(HOSTS, sources.slice(0, 16));
  const main = (built) => join(built, 'host/main.js');
  if (existsSync(main(folder))) {
    touch(folder);
    return main(folder);
  }
  demandOwn(existsSync(CACHE) ? HOSTS : CACHE);
  mkdirSync(HOSTS, { recursive: true });
  clearHosts();
  const fresh = join(HOSTS, `new-${randomUUID()}`);
  // Others may build at the same time, since each has a folder of its own.
  const where = ['--config', HOST_CONFIG, '--configLoader', 'native', '--outDir', fresh];
  run('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'error', ...where, '--bypass-lock');
  writeFileSync(join(fresh, LOCK), '');
  // Sources that changed meanwhile belong to no name: this build serves once.
  return main(stamp(HOST_SOURCES) === sources ? giveName(fresh, folder) : fresh);
}

/** Answers where the build then stands. */
export function giveName(fresh, folder) {
  try {
    renameSync(fresh, folder);
  } catch {
    // Some systems refuse it while somebody looks through new files: this build serves once, too.
    if (!existsSync(join(folder, LOCK))) return fresh;
    // Somebody else was faster.
    rmSync(fresh, { recursive: true });
  }
  return folder;
}

/** Whoever once started the game as somebody else reads why it doesn't start now. */
function demandOwn(...folders) {
  for (const folder of folders.map((path) => (existsSync(path) ? path : dirname(path))))
    try {
      accessSync(folder, constants.W_OK);
    } catch {
      console.error(
        `The game cannot be built: this user may not write in ${folder}. Give it, with all that it holds, to the one who starts the game.`,
      );
      process.exit(1);
    }
}

function run(file, ...words) {
  // Nothing but 0 is a success: a killed process has no status.
  if (spawnSync(process.execPath, [ROOT + file, ...words], { cwd: ROOT, stdio: 'inherit' }).status !== 0)
    process.exit(1);
}

/** Names and contents: times and sizes stay when a file is unpacked or copied with them. */
function stamp(sources) {
  const hash = createHash('sha256');
  for (const source of sources)
    for (const file of filesIn(ROOT + source)) {
      const content = readFileSync(file);
      hash.update(`${relative(ROOT, file)} ${content.length}\n`).update(content);
    }
  return hash.digest('hex');
}

const filesIn = (path) =>
  statSync(path).isFile()
    ? [path]
    : readdirSync(path, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
        .map(({ parentPath, name }) => join(parentPath, name))
        .sort();

/** Whoever runs a host for long holds it; the system lets go of it when the process ends, however it ends. */
let held;

export function holdHost(main) {
  held = openLock(dirname(dirname(main)), { readonly: true });
  held.exec('BEGIN');
  held.prepare('SELECT count(*) FROM sqlite_master').get();
}

const openLock = (folder, how) => new (createRequire(import.meta.url)('better-sqlite3'))(join(folder, LOCK), how);

function isHeld(folder) {
  let lock;
  try {
    lock = openLock(folder, { timeout: 0 });
    lock.exec('BEGIN EXCLUSIVE');
    return false;
  } catch {
    return true;
  } finally {
    lock?.close();
  }
}

/** Clears away what nobody has started lately, and nobody runs. */
export function clearHosts(hosts = HOSTS) {
  for (const folder of readdirSync(hosts).map((name) => join(hosts, name)))
    // Others may clear away at the same time.
    if (Date.now() - statSync(folder, { throwIfNoEntry: false })?.mtimeMs > OUTDATED && !isHeld(folder))
      rmSync(folder, { recursive: true, force: true });
}

/** Says that it is still being started. */
function touch(folder) {
  try {
    utimesSync(folder, new Date(), new Date());
  } catch {
    // It belongs to another user, who may clear it tomorrow unless somebody holds it.
  }
}
