import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';
import { ROOT } from './install.mjs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The browser of the tests: the setting CHROMIUM, else the first one on the path, else one that stands elsewhere. */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const folder of (process.env.PATH ?? '').split(delimiter))
    for (const name of NAMES) if (existsSync(join(folder, name))) return join(folder, name);
  return findElsewhere();
}

/** Playwright knows where Chrome stands on each system, and where its own installer leaves a browser. */
function findElsewhere() {
  try {
    const { registry } = createRequire(import.meta.url)('playwright-core/lib/coreBundle').registry;
    const places = ['chrome', 'chromium'].map((name) => registry.findExecutable(name)?.executablePath('javascript'));
    return places.find((path) => path && existsSync(path)) ?? null;
  } catch {
    return null;
  }
}

/** How to get one by hand, where nothing else has helped. */
const ADVICE = { darwin: 'brew install --cask google-chrome', win32: 'winget install Google.Chrome' };

/** Finds a browser, or installs Debian's where this user may, else Playwright's; else says how to get one. */
export function installBrowser() {
  const found = findBrowser();
  if (found) return found;
  console.log('Installing Chromium for the browser tests …');
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) installDebians();
  if (!findBrowser())
    spawnSync(process.execPath, ['node_modules/playwright-core/cli.js', 'install', '--no-shell', 'chromium'], {
      cwd: ROOT,
      stdio: 'inherit',
    });
  const installed = findBrowser();
  if (!installed)
    console.error(
      `The browser tests need Chrome or Chromium. Install it (${ADVICE[process.platform] ?? 'Debian: sudo apt-get install chromium'}) or name one in the setting CHROMIUM.`,
    );
  return installed;
}

function installDebians() {
  const quiet = {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  };
  try {
    execFileSync('apt-get', ['update', '-qq'], quiet);
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], quiet);
  } catch {
    // The next way may help.
  }
}
