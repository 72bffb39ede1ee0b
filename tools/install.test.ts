/*
 * Runs `installPackages` in child processes whose file functions and npm are replaced by the
 * script in `surroundings`, so that a run can die before a chosen change. A finished online run
 * gives the starting point, which is copied aside and put back after each death. What a death
 * leaves behind is judged by later runs without network, under the new lock file and then the old
 * one.
 */
import { spawnSync } from 'node:child_process';
import {
  copyFileSync,
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { ROOT } from './install.mjs';

/** Runs before the installer: an npm that needs no network, and a death before the given change of a file. */
const surroundings = (online: boolean, death: number): string => `
  const files = require('node:fs');
  const processes = require('node:child_process');
  let changes = 0;
  for (const name of ['mkdirSync', 'copyFileSync', 'writeFileSync', 'renameSync', 'rmSync']) {
    const change = files[name];
    files[name] = (...how) => {
      if (changes++ === ${death}) process.kill(process.pid, 'SIGKILL');
      return change(...how);
    };
  }
  // What lies behind a link, lies on another volume.
  const { statSync, lstatSync } = files;
  files.statSync = (path) => Object.assign(statSync(path), lstatSync(path).isSymbolicLink() && { dev: -1 });
  processes.execFileSync = (npm, words, { cwd }) => {
    if (!${online}) throw new Error('no network');
    files.mkdirSync(cwd + '/node_modules/better-sqlite3', { recursive: true });
    files.writeFileSync(cwd + '/node_modules/better-sqlite3/index.js', 'module.exports = class {}');
  };
  require('node:module').syncBuiltinESMExports();
  import('./tools/install.mjs').then(({ installPackages }) => installPackages());`;

it('leaves packages that one of both versions starts with, whenever an installation is killed', () => {
  const folder = mkdtempSync(join(tmpdir(), 'varrow-'));
  const [project, before] = [join(folder, 'project'), join(folder, 'before')];
  // True only for exit code 0: a child killed by a signal has the status null. The count of
  // changes starts at 0, so the default death of -1 is never reached.
  const starts = (lock: string, online = false, death = -1) => {
    writeFileSync(join(project, 'package-lock.json'), lock);
    const { status } = spawnSync(process.execPath, ['-e', surroundings(online, death)], { cwd: project });
    return status === 0;
  };
  mkdirSync(join(project, 'tools'), { recursive: true });
  copyFileSync(`${ROOT}tools/install.mjs`, join(project, 'tools/install.mjs'));
  expect(starts('old')).toBe(false);
  expect(starts('old', true)).toBe(true);
  cpSync(project, before, { recursive: true });

  // Death 0 strikes before the first change, death 1 before the second, and so on, until a run
  // finishes before its number comes up. The number stands in the expectation so that a failure
  // shows which change it was.
  let death = 0;
  while (!starts('new', true, death)) {
    expect([death, starts('new') || starts('old')]).toEqual([death, true]);
    rmSync(project, { recursive: true });
    cpSync(before, project, { recursive: true });
    death++;
  }
  // Without this the loop could end at once, with no death tried.
  expect(death).toBeGreaterThan(5);
  expect(starts('new')).toBe(true);

  // Now `node_modules` is a link, and the patched `statSync` gives it another device number. A
  // failed update must leave the packages usable for `new`, and a successful one must fill the
  // folder behind the link.
  const volume = join(folder, 'volume');
  renameSync(join(project, 'node_modules'), volume);
  symlinkSync(volume, join(project, 'node_modules'));
  expect([starts('newest'), starts('new')]).toEqual([false, true]);
  expect([starts('newest', true), starts('newest')]).toEqual([true, true]);
  expect(readdirSync(volume)).toContain('better-sqlite3');
  rmSync(folder, { recursive: true });
});
