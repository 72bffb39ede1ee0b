import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));
/** What can be made again: built hosts, and packages that are on their way. */
export const CACHE = `${ROOT}.cache`;
const PACKAGES = `${ROOT}node_modules`;
const LOCK = 'package-lock.json';
/** Stands in packages that are whole, and tells what they were made for. */
const STAMP = '.installed';
const OLDEST = [20, 19];

/** Installs the packages when they are missing, were made for another Node.js, or the lock file has changed since. */
export function installPackages() {
  demandNode();
  endChanges();
  const lock = createHash('sha256')
    .update(readFileSync(ROOT + LOCK))
    .digest('hex');
  const stamp = `${lock} ${process.platform} ${process.arch} ${process.versions.modules}`;
  const present = stampOf(PACKAGES);
  // Earlier versions noted the lock file alone.
  if (present === stamp || (present === lock && areSound(ROOT))) return;
  console.log('Installing packages: only this once, and it may take some minutes …');
  try {
    renew(stamp);
  } catch (error) {
    endChanges();
    console.error(`The packages could not be installed: ${error.message}`);
    process.exit(1);
  }
}

/** For commands beside a running server: they take the packages that are there, and never change them. */
export function demandPackages() {
  demandNode();
  if (areSound(ROOT)) return;
  console.error(
    `The game’s packages are missing, or were made for another Node.js than this one: ${process.execPath}, ${process.version}. Use the server’s, or start the game once with this one.`,
  );
  process.exit(1);
}

function demandNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > OLDEST[0] || (major === OLDEST[0] && minor >= OLDEST[1])) return;
  console.error(`Node.js ${OLDEST.join('.')} or newer is needed; ${process.execPath} is ${process.versions.node}.`);
  process.exit(1);
}

/**
 * Only the store's package has a part that serves a single version of Node.js. Another process tries it: whoever has tried
 * in vain cannot load the right one any more.
 */
const areSound = (folder) =>
  spawnSync(process.execPath, ['-e', `new (require('better-sqlite3'))(':memory:')`], { cwd: folder, stdio: 'ignore' })
    .status === 0;

const stampOf = (packages) => {
  const stamp = join(packages, STAMP);
  return existsSync(stamp) ? readFileSync(stamp, 'utf8') : null;
};

function fill(folder, stamp) {
  // npm belongs to the Node.js beside it, and makes the packages for that one.
  const env = { ...process.env, PATH: `${dirname(process.execPath)}${delimiter}${process.env.PATH}` };
  execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: folder,
    env,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (!areSound(folder)) throw new Error(`npm has made them for another Node.js than ${process.version}.`);
  writeFileSync(join(folder, 'node_modules', STAMP), stamp);
}

/** Each installation has its own place, named by its process. */
const PLACE = 'packages-';
const REST = 'rest-';
const FRESH = 'node_modules';
const FORMER = 'former';

/** Installs beside the present packages, and lets the two change places once the new ones are whole. */
function renew(stamp) {
  const place = join(CACHE, PLACE + process.pid);
  mkdirSync(place, { recursive: true });
  for (const file of [LOCK, 'package.json', '.npmrc'])
    if (existsSync(ROOT + file)) copyFileSync(ROOT + file, join(place, file));
  fill(place, stamp);
  const fresh = join(place, FRESH);
  if (existsSync(PACKAGES) && statSync(PACKAGES).dev !== statSync(ROOT).dev) pour(fresh, stamp);
  else {
    move(PACKAGES, join(place, FORMER));
    move(fresh, PACKAGES);
  }
  endChanges();
  if (stampOf(PACKAGES) !== stamp) throw new Error('another installation came in between. Try again.');
}

/** A volume of its own cannot change places: it takes the new packages in. Until the last of them it has no stamp. */
function pour(fresh, stamp) {
  const volume = realpathSync(PACKAGES);
  rmSync(join(volume, STAMP), { force: true });
  rmSync(join(fresh, STAMP));
  for (const name of readdirSync(volume)) rmSync(join(volume, name), { recursive: true, force: true });
  cpSync(fresh, volume, { recursive: true, verbatimSymlinks: true });
  writeFileSync(join(volume, STAMP), stamp);
}

/** Finishes a change that stands in its middle, or undoes it, and clears away what nobody works on any more. */
function endChanges() {
  const names = existsSync(CACHE) ? readdirSync(CACHE) : [];
  const places = names.filter((name) => name.startsWith(PLACE));
  const whole = places.map((name) => join(CACHE, name, FRESH)).filter((packages) => stampOf(packages));
  const former = places.map((name) => join(CACHE, name, FORMER));
  for (const packages of [...whole, ...former]) if (!existsSync(PACKAGES)) move(packages, PACKAGES);

  for (const name of places) if (!isWorking(Number(name.slice(PLACE.length)))) clear(name);
  for (const name of names) if (name.startsWith(REST)) clear(name);
}

/** Somebody else may be faster, and then all is well. */
function move(from, to) {
  try {
    renameSync(from, to);
  } catch (error) {
    if (!['ENOENT', 'ENOTEMPTY', 'EEXIST'].includes(error.code)) throw error;
  }
}

/** Under another name first: nobody must take half of it for packages. */
function clear(name) {
  const rest = join(CACHE, REST + name.replace(REST, ''));
  try {
    renameSync(join(CACHE, name), rest);
    rmSync(rest, { recursive: true, force: true });
  } catch {
    // What a killed installation has left running still writes there, or it is another user's: the next start looks again.
  }
}

function isWorking(pid) {
  if (pid === process.pid) return false;
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return error.code === 'EPERM';
  }
}
