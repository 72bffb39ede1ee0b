/** The city inside the main front, with the real server. */
import type { Request } from 'playwright-core';
import { expect, it } from 'vitest';
import { PHONE } from './game.ts';
import { browser, foundCity, game, hear, play, screen, until, untilTold } from './play.ts';

play();

it('gives a newcomer a city that builds, rests behind other screens and survives a crash', async () => {
  const context = await browser.newContext({ viewport: PHONE });
  const page = await context.newPage();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  /** Questions of the city, and those that still wait for their answer. */
  let polls = 0;
  let open = 0;
  const isPoll = (request: Request) => request.url().endsWith('/api/city');
  page.on('request', (request) => isPoll(request) && (polls++, open++));
  for (const end of ['requestfinished', 'requestfailed'] as const)
    page.on(end as 'requestfinished', (request) => isPoll(request) && open--);
  const go = (screen: string) => page.evaluate((hash) => void (location.hash = hash), screen);
  const city = page.frameLocator('#campaign');
  const press = (label: RegExp) => city.getByRole('button', { name: label }).first().click();

  await foundCity(page, 'Ann');
  // What counts up does not push its neighbours about, in the pages as they are built.
  const figures = (element: Element) => getComputedStyle(element).fontVariantNumeric;
  for (const line of [city.locator('.vr-stocks > .food'), page.locator('#notice')])
    expect(await line.evaluate(figures)).toBe('tabular-nums');
  await press(/Bâtir/);
  await press(/Quartier général/);
  await press(/^Améliorer/);
  await city.getByText('Travaux en cours').waitFor();

  // What is open in the city stays open behind the other screens, and nothing is asked meanwhile.
  await go('guide');
  await page.getByText('objectifs sur 5').waitFor();
  await until(() => open).toBe(0);
  polls = 0;
  // The main front's own questions are four times rarer than the city's.
  for (let n = 0; n < 2; n++) await page.waitForRequest('**/api/state');
  expect(polls).toBe(0);
  await page.evaluate(() => (globalThis as any).varrowBack());
  await city.getByText('Travaux en cours').waitFor();
  await until(() => polls).toBeGreaterThan(0);

  await game.stop('SIGKILL');
  await city.getByText('Reconnexion…').waitFor();
  await game.start();
  await hear(page, 'Construction terminée dans ta cité.');
  // Five merit for the first level that counts.
  await untilTold(page, ({ player }) => player!.merit).toBe(5);

  while (await page.evaluate(() => (globalThis as any).varrowBack()));
  await press(/Menu/);
  await press(/Ravitaillement/);
  await city.getByText('Dépenser 20 or pour recevoir jusqu’à').waitFor();
  await press(/^Acheter$/);
  await untilTold(page, ({ player }) => player!.gold).toBe(80);
  await press(/^Profil/);
  await until(() => screen(page)).toBe('profile');

  // Whoever returns to the sheet that led away closes it there, and stays in the city.
  await page.goto('about:blank');
  await page.goto(game.url);
  await press(/Missions/);
  await press(/^Aller/);
  await until(() => screen(page)).toBe('map');
  await go('city');
  await press(/Journal/);
  await press(/Retour/);
  await press(/À faire/);
  await city.getByText('Actions disponibles').waitFor();
  expect(await screen(page)).toBe('city');

  // A sheet that was open at a reload leaves an entry to go back over; those that open after that close as ever.
  const browserSide = await context.newCDPSession(page);
  const entry = async () => (await browserSide.send('Page.getNavigationHistory')).currentIndex;
  const stepBack = () => page.evaluate(() => history.back());
  await page.reload();
  await press(/Menu/);
  await press(/Retour/);
  const last = await entry();
  await stepBack();
  await until(entry).toBe(last - 1);
  await press(/À faire/);
  await city.getByText('Actions disponibles').waitFor();
  await stepBack();
  await city.getByText('Actions disponibles').waitFor({ state: 'hidden' });
  expect(await screen(page)).toBe('city');
  expect(faults).toEqual([]);
  await context.close();
});
