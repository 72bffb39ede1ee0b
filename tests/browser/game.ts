/** The real game for browser tests: built pages, a host with its own empty data folder, and a browser. */
import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type Logger, type Page } from 'playwright-core';
import { type RunningHost, startTestHost } from '../../tools/bench/host.ts';
import { findBrowser } from '../../tools/browser.mjs';
import { LONGEST_WAIT } from '../limits.ts';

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

/** Below the ports that outgoing connections take, so that a host that was stopped finds its own free again. */
const PORTS = [11_000, 32_000] as const;
/** Others may take one first. */
const TRIES = 5;

/** `settings` are the server's own, such as `CLOCK`. */
export async function startGame(settings: Record<string, string> = {}): Promise<Game> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-'));
  const own = { ...settings, LOG_LEVEL: 'error', PORT: '' };
  const begin = async (tries: number): Promise<RunningHost> => {
    own.PORT = String(randomInt(...PORTS));
    return startTestHost(data, own).catch((error) => {
      if (tries > 1) return begin(tries - 1);
      throw error;
    });
  };
  let { host, url } = await begin(TRIES);
  const stop = async (signal: 'SIGTERM' | 'SIGKILL' = 'SIGTERM') => {
    if (host.exitCode !== null || host.signalCode) return;
    const ended = once(host, 'exit');
    host.kill(signal);
    await ended;
  };
  return {
    url,
    data,
    async start() {
      ({ host } = await startTestHost(data, own));
    },
    stop,
    async close() {
      await stop();
      rmSync(data, { recursive: true });
    },
  };
}

/** Runs in every page: notes what the main front says in passing, since it may be gone before a test looks. */
function keepNotices(): void {
  const told: string[] = [];
  Object.assign(globalThis, { told });
  addEventListener('DOMContentLoaded', () => {
    const line = document.getElementById('notice');
    const note = () => void (line!.textContent && told.push(line!.textContent));
    if (line) new MutationObserver(note).observe(line, { childList: true, characterData: true, subtree: true });
  });
}

/** For a browser that paints as with a graphics chip, slowly. */
const GRAPHICS = ['--use-gl=angle', '--use-angle=swiftshader', '--enable-unsafe-swiftshader'];

/** All browsers that this file of tests has opened. */
export const opened: Browser[] = [];

/** Who hears what tests ask of their pages, in the words of Playwright's log: "=> locator.click started". */
export const listeners: ((call: string) => void)[] = [];
const logger: Logger = {
  isEnabled: (name) => name === 'api',
  log: (_name, _severity, call) => listeners.forEach((hear) => hear(String(call))),
};

/** Its pages wait as long as tests do. */
export async function openBrowser(graphics = false): Promise<Browser> {
  const args = ['--no-sandbox', ...(graphics ? GRAPHICS : [])];
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined, args, logger });
  opened.push(browser);
  const open = browser.newContext.bind(browser);
  browser.newContext = async (options) => {
    const context = await open(options);
    context.setDefaultTimeout(LONGEST_WAIT);
    await context.addInitScript(keepNotices);
    return context;
  };
  return browser;
}

export const PHONE = { width: 390, height: 844 };
export const DESKTOP = { width: 1440, height: 900 };
/** Phones upright and on their side, a laptop at 200 %, tablet and desktop. */
export const SIZES = [
  PHONE,
  { width: 360, height: 640 },
  { width: 844, height: 390 },
  { width: 683, height: 320 },
  { width: 1024, height: 768 },
  DESKTOP,
];

/** Goes through the city front's sign-in page as a new player and answers the private code. */
export async function signIn(page: Page, url: string, name: string, lang: 'fr' | 'en' = 'fr'): Promise<string> {
  await page.goto(`${url}/classic/`);
  await page.fill('#nick', name);
  await page.click('#generate');
  const code = await page.inputValue('#key');
  await page.selectOption('#lang', lang);
  await page.click('button.main');
  await page.waitForURL('**/player.html*');
  return code;
}
