/** What browser tests have in common: a game and a browser of their own, and the first steps of a player. */
import { execFileSync } from 'node:child_process';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import type { StateSnapshot } from '../../front/snapshot.ts';
import { ROOT } from '../../tools/install.mjs';
import { type Game, openBrowser, startGame } from './game.ts';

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

/** Waits until `ask` tells what is expected. */
export const until = <T>(ask: () => T) => expect.poll(ask);

/** Registers a commander on the main front and founds a city in the first world; `url` may be that of a bad line. */
export async function foundCity(page: Page, name: string, url = game.url): Promise<void> {
  await page.goto(url);
  await page.getByRole('link', { name: 'Créer un compte' }).click();
  // The form before asks for a name, too.
  await until(() => screen(page)).toBe('register');
  await page.getByLabel('Nom du commandant').fill(name);
  await page.getByLabel('Mot de passe').fill('une longue phrase');
  await page.getByRole('button', { name: 'Fonder ma cité' }).click();
  await page.getByRole('button', { name: 'Rejoindre' }).first().click();
  await until(() => screen(page)).toBe('city');
}

/** What the server tells a page's player. */
export const state = (page: Page): Promise<StateSnapshot> =>
  page.evaluate(async () => (await fetch('/api/state')).json());

/** Whole answers are dear: whoever asks more often than this soon has his orders refused, ms. */
const PATIENCE = 1000;

/** Waits until the server tells what is expected. */
export const untilTold = <T>(page: Page, read: (s: StateSnapshot) => T) =>
  expect.poll(async () => read(await state(page)), { interval: PATIENCE });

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

/** Waits until the main front has said this in passing, be it gone again. The next call waits for what comes after it. */
export const hear = (page: Page, text: string): Promise<void> =>
  until(() =>
    page.evaluate((wanted) => {
      const { told } = globalThis as unknown as { told: string[] };
      const place = told.findIndex((notice) => notice.includes(wanted));
      return place < 0 ? told.join() : told.splice(0, place + 1).at(-1);
    }, text),
  ).toContain(text);

/** The name of the main front's open screen. */
export const screen = (page: Page): Promise<string | undefined> => page.evaluate(() => document.body.dataset.screen);

/** Makes an account an administrator's, as operators do; answers what the command said. */
export const promote = (name: string): string =>
  execFileSync(process.execPath, ['tools/account.mjs', 'admin', name], {
    cwd: ROOT,
    env: { ...process.env, DATA_DIR: game.data },
    encoding: 'utf8',
  });

/**
 * Lets an administrator's clock run into the first hour of a day, counted from 0; `CLOCK` has to be manual. What lasts for
 * a day would else end in the middle of a test that runs at midnight.
 */
export async function beginDay(page: Page, day: number): Promise<void> {
  const { now, economy } = await state(page);
  const hours = 24 * (day - economy!.day) - new Date(now).getUTCHours();
  // Midnight may just have passed.
  if (hours) expect((await order(page, { action: 'adminAdvance', hours })).error).toBeUndefined();
  await untilTold(page, (morning) => morning.economy!.day).toBe(day);
  await page.reload();
}

/** What stands in a field counts as filled in by the browser. */
export async function markFilled(page: Page, selector: string): Promise<void> {
  const chrome = await page.context().newCDPSession(page);
  await chrome.send('DOM.enable');
  await chrome.send('CSS.enable');
  const { root } = await chrome.send('DOM.getDocument');
  const { nodeId } = await chrome.send('DOM.querySelector', { nodeId: root.nodeId, selector });
  await chrome.send('CSS.forcePseudoState', { nodeId, forcedPseudoClasses: ['autofill'] });
}
