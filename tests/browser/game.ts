/** The real game for browser tests: built pages, a host with its own empty data folder, and a browser. */
import { spawn, type ChildProcess } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type Page } from 'playwright-core';
import { findBrowser } from '../../tools/browser.mjs';
import { buildPages } from '../../tools/build.mjs';
import { ROOT } from '../../tools/install.mjs';

export interface Game {
  url: string;
  /** The folder of its own data. */
  data: string;
  /** Starts the host again on the same port and data. */
  start(): Promise<void>;
  /** Ends the host as an operator does, or as a crash does. */
  stop(signal?: 'SIGTERM' | 'SIGKILL'): Promise<void>;
  /** Stops everything and forgets the data. */
  close(): Promise<void>;
}

/** `settings` are the server's own, such as `CLOCK`. */
export async function startGame(settings: Record<string, string> = {}): Promise<Game> {
  buildPages();
  const port = await freePort();
  const url = `http://localhost:${port}`;
  const data = mkdtempSync(join(tmpdir(), 'varrow-'));
  let host: ChildProcess;

  const start = async () => {
    host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
      cwd: ROOT,
      stdio: ['ignore', 'ignore', 'inherit'],
      env: {
        ...process.env,
        ...settings,
        PORT: String(port),
        HOST: '127.0.0.1',
        DATA_DIR: data,
        THREADS: '1',
        LOG_LEVEL: 'error',
      },
    });
    while (!(await fetch(`${url}/healthz`).catch(() => null))) {
      if (host.exitCode !== null) throw new Error('The host did not start.');
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  };
  const stop = async (signal: 'SIGTERM' | 'SIGKILL' = 'SIGTERM') => {
    if (host.exitCode !== null || host.signalCode) return;
    const ended = new Promise((resolve) => host.once('exit', resolve));
    host.kill(signal);
    await ended;
  };

  await start();
  return {
    url,
    data,
    start,
    stop,
    async close() {
      await stop();
      rmSync(data, { recursive: true });
    },
  };
}

function freePort(): Promise<number> {
  return new Promise((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number };
      probe.close(() => resolve(port));
    });
  });
}

export const openBrowser = (): Promise<Browser> =>
  chromium.launch({ executablePath: findBrowser() ?? undefined, args: ['--no-sandbox'] });

export const PHONE = { width: 390, height: 844 };
export const DESKTOP = { width: 1440, height: 900 };

/** Goes through the city front's sign-in page as a new player and answers the private code. */
export async function signIn(page: Page, url: string, name: string, lang: 'fr' | 'en' = 'fr'): Promise<string> {
  await page.goto(`${url}/classic/`);
  await page.fill('#nick', name);
  await page.click('#generate');
  const code = await page.inputValue('#key');
  await page.selectOption('#lang', lang);
  await page.click('button.main');
  await page.waitForURL('**/player.html');
  return code;
}
