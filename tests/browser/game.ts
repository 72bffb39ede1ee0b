/** The real game for browser tests: built pages, a host with its own empty data folder, and a browser. */
import { execFileSync, spawn, type ChildProcess } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import type { StateSnapshot } from '../../front/snapshot.ts';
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

/** The game and the browser of a file of tests, once it has called `play`. */
export let game: Game;
export let browser: Browser;

/** Opens a game and a browser before the tests of a file, and closes them afterwards. */
export function play(settings?: Record<string, string>): void {
  beforeAll(async () => {
    [game, browser] = await Promise.all([startGame(settings), openBrowser()]);
  });
  afterAll(async () => {
    await browser.close();
    await game.close();
  });
}

/** Waits until `ask` tells what is expected; slow machines take their time. */
export const until = <T>(ask: () => T) => expect.poll(ask, { timeout: 60_000 });

/** Registers a commander on the main front and founds a city in the first world. */
export async function foundCity(page: Page, name: string): Promise<void> {
  await page.goto(game.url);
  await page.getByRole('link', { name: 'Créer un compte' }).click();
  await page.getByLabel('Nom du commandant').fill(name);
  await page.getByLabel('Mot de passe').fill('une longue phrase');
  await page.getByRole('button', { name: 'Fonder ma cité' }).click();
  await page.getByRole('button', { name: 'Rejoindre' }).first().click();
  await until(() => screen(page)).toBe('city');
}

/** Sends what no button offers, or what a test is not about; answers the new snapshot, which tells a refusal. */
export const order = (page: Page, fields: object): Promise<StateSnapshot> =>
  page.evaluate(async (sent) => {
    const { generation } = await (await fetch('/api/state')).json();
    const response = await fetch('/api/action', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ generation, requestId: crypto.randomUUID(), ...sent }),
    });
    return response.json();
  }, fields);

/** The name of the main front's open screen. */
export const screen = (page: Page): Promise<string | undefined> => page.evaluate(() => document.body.dataset.screen);

/** Makes an account an administrator's, as operators do; answers what the command said. */
export const promote = (name: string): string =>
  execFileSync(process.execPath, ['tools/admin.mjs', name], {
    cwd: ROOT,
    env: { ...process.env, DATA_DIR: game.data },
    encoding: 'utf8',
  });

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
