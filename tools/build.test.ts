/*
 * Tests how built hosts are named and cleared away, and how several processes share one build of
 * the pages. Each test works in a temporary folder with real files, locks and processes, and
 * removes it at the end when its expectations hold.
 */
import { execFile } from 'node:child_process';
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { clearHosts, giveName, holdHost } from './build.mjs';
import { ROOT } from './install.mjs';

it('clears old hosts away, but never one that runs', () => {
  const hosts = mkdtempSync(join(tmpdir(), 'varrow-'));
  for (const [name, days] of [
    ['running', 30],
    ['left', 30],
    ['tested', 0],
  ] as const) {
    const folder = join(hosts, name);
    mkdirSync(folder);
    writeFileSync(join(folder, 'in-use'), '');
    // Takes the lock from the path of the main file, two levels above which lies the host's
    // folder. An empty file will do, since SQLite reads it as an empty database.
    if (name === 'running') holdHost(join(folder, 'host/main.js'));
    const then = Date.now() / 1000 - days * 86_400;
    // Dated last, because creating the lock file inside would renew the folder's time. Thirty days
    // lie beyond the limit of one day, so the lock alone saves `running`.
    utimesSync(folder, then, then);
  }
  clearHosts(hosts);
  expect(readdirSync(hosts)).toEqual(['running', 'tested']);
  rmSync(hosts, { recursive: true });
});

it.each([
  ['takes its name', undefined, 'named'],
  ['gives way to one that was faster', 'named/in-use', 'named'],
  ['serves all the same where the system refuses the name', 'named', 'fresh'],
])('a host that was just built %s', (_, other, stands) => {
  const hosts = mkdtempSync(join(tmpdir(), 'varrow-'));
  // In the second case `named` is a folder with a lock, so the new build is dropped; in the third
  // it is a plain file, which a folder cannot replace and which holds no lock, so `fresh` stays.
  for (const file of ['fresh/in-use', other ?? []].flat().map((name) => join(hosts, name))) {
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, '');
  }
  expect(giveName(join(hosts, 'fresh'), join(hosts, 'named'))).toBe(join(hosts, stands));
  expect(existsSync(join(hosts, stands, 'in-use'))).toBe(true);
  rmSync(hosts, { recursive: true });
});

/** Notes each build; the first one is killed in its middle. */
const MORTAL = `
  import { appendFileSync, existsSync } from 'node:fs';
  const note = (word) => appendFileSync('builds', word);
  export default {
    plugins: [{
      name: 'mortal',
      buildStart() {
        if (existsSync('builds')) return note('begun ');
        note('killed ');
        process.kill(process.pid, 'SIGKILL');
      },
      closeBundle: () => note('ended'),
    }],
  };`;

it('builds the pages once for all that start together, also when the first of them dies', async () => {
  const project = mkdtempSync(join(tmpdir(), 'varrow-'));
  for (const folder of ['tools', 'shared', 'classic', 'front', 'assets/public'])
    mkdirSync(join(project, folder), { recursive: true });
  // The tools find their root from where they stand, so these copies build this project and not
  // the real one.
  for (const file of ['build.mjs', 'install.mjs', 'pages.mjs'])
    copyFileSync(`${ROOT}tools/${file}`, join(project, 'tools', file));
  symlinkSync(`${ROOT}node_modules`, join(project, 'node_modules'));
  for (const [file, text] of Object.entries({
    'index.html': 'The game',
    'package-lock.json': '',
    'vite.config.ts': MORTAL,
  }))
    writeFileSync(join(project, file), text);

  const start = () =>
    promisify(execFile)(process.execPath, ['-e', `import('./tools/build.mjs').then((b) => b.buildPages())`], {
      cwd: project,
    });
  const ends = await Promise.allSettled([start(), start(), start()]);
  // Which process gets the lock first is open, hence the sorting. The one whose build is killed
  // exits with 1 and is rejected.
  expect(ends.map(({ status }) => status).sort()).toEqual(['fulfilled', 'fulfilled', 'rejected']);
  // The first build dies before it leaves a stamp, so the next in line builds anew; the third
  // finds that stamp and adds no word.
  expect(readFileSync(join(project, 'builds'), 'utf8')).toBe('killed begun ended');
  expect(existsSync(join(project, 'dist/index.html'))).toBe(true);
  rmSync(project, { recursive: true });
});
