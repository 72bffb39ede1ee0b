/** Everything that must hold before a change lands: types, lint, layers, then the tests of rules, host and browser. */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { installBrowser } from './browser.mjs';
import { installPackages, ROOT } from './install.mjs';

installPackages();
/**
 * A missing browser does not stop the run: children get an empty CHROMIUM, and the verdict at the
 * end fails.
 */
const browser = installBrowser();

/**
 * Waits for the child. A child killed by a signal has a null status, so it counts as failed too.
 */
const node = (...args) =>
  spawnSync(process.execPath, args, {
    cwd: ROOT,
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM: browser ?? '' },
  }).status === 0;

/**
 * Kept for the verdict instead of ending here, so the tests still run after a failed check.
 */
const checked = node('tools/check.mjs');

const folder = mkdtempSync(join(tmpdir(), 'varrow-'));
const report = join(folder, 'report.json');
const ran = node(
  'node_modules/vitest/vitest.mjs',
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${report}`,
  ...process.argv.slice(2),
);
/**
 * With no report on disk the counts fall back to 0 and the file list to empty.
 */
const {
  numPassedTests: passed = 0,
  numFailedTests: failed = 0,
  testResults: files = [],
} = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {};
rmSync(folder, { recursive: true });

const fallen = files.filter(({ status }) => status === 'failed').map(({ name }) => relative(ROOT, name));
if (fallen.length) console.log(`Again, alone:\n${fallen.map((file) => `  npx vitest run ${file}`).join('\n')}`);

/**
 * A failed check with 0 failed tests still prints 1 failed, so the summary agrees with the exit
 * code.
 */
const sound = checked && ran && browser;
console.log(`${passed} passed, ${sound ? failed : Math.max(1, failed)} failed`);
process.exitCode = sound ? 0 : 1;
