/** Trains, tunnels and cafés: what the line takes away or puts in the game's place comes back by itself. */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { PHONE } from './game.ts';
import { type Line, lineTo, type Weather } from './line.ts';
import { browser, foundCity, game, play, until } from './play.ts';

play();

/** A phone's page with a line of its own. */
async function travel(): Promise<{ page: Page; line: Line }> {
  const line = await lineTo(game.url);
  // The offline page, which a worker keeps, asks by itself.
  const context = await browser.newContext({ viewport: PHONE, deviceScaleFactor: 2, serviceWorkers: 'block' });
  onTestFinished(async () => {
    await context.close();
    await line.close();
  });
  return { page: await context.newPage(), line };
}

/** Breaks the line where these files come through; answers how many were asked for since. */
function spoil(line: Line, weather: Weather, files: RegExp): () => number {
  let asked = 0;
  line.be(weather, (path) => files.test(path) && !!++asked);
  return () => asked;
}

test.each<[place: string, name: string, weather: Weather, lost: RegExp]>([
  ['a tunnel', 'Ann', 'cut', /unified\.html/],
  ['a tunnel that begins a moment later', 'Ben', 'cut', /unified-.*\.js/],
  ['a café', 'Cleo', 'portal', /unified\.html/],
])('a newcomer’s city comes by itself after %s, and Back knows nothing of it', async (_place, name, weather, lost) => {
  const { page, line } = await travel();
  const asked = spoil(line, weather, lost);
  await foundCity(page, name, line.url);
  const entries = () => page.evaluate(() => history.length);
  const before = await entries();
  await until(asked).toBeGreaterThan(1);
  line.be('open');
  await page.frameLocator('#campaign').locator('canvas[data-art="base"]').waitFor();
  expect(await entries()).toBe(before);
});

test('a café’s page is never taken for the map’s styles', async () => {
  const { page, line } = await travel();
  await foundCity(page, 'Dan', line.url);
  const asked = spoil(line, 'portal', /\/built\/.*\.css/);
  await until(asked).toBeGreaterThan(0);
  line.be('open');
  await page.evaluate(() => (location.hash = 'map'));
  // Without them it would grow until the page freezes.
  const width = () => page.locator('.wm-canvas').evaluate(({ clientWidth }) => clientWidth);
  await until(width).toBe(PHONE.width);
});
