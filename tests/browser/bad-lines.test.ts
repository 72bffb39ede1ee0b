/** Trains, tunnels and cafés: what the line takes away or puts in the game's place comes back by itself. */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { PHONE } from './game.ts';
import { type Line, lineTo, type Weather } from './line.ts';
import { browser, foundCity, game, hear, markFilled, order, play, state, until, untilTold } from './play.ts';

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

/** Only a page that has been open for a while loads itself again. */
const age = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const now = performance.now.bind(performance);
    performance.now = () => now() + 3_600_000;
  });

test.each([
  ['its script', /front-.*\.js/],
  ['its styles', /front-.*\.css/],
])('a start page that lost %s on the way comes back', async (lost, files) => {
  const { page, line } = await travel();
  // What comes late stands there at once on a calm page.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const asked = spoil(line, 'cut', files);
  await page.goto(line.url);
  await until(asked).toBeGreaterThan(0);
  line.be('open');
  if (lost === 'its script') await page.getByRole('link', { name: 'Réessayer' }).click();
  else {
    // By the time it may load itself again, the map's sheets have come, which name most colours, too.
    const ahead = () => page.evaluate(() => getComputedStyle(document.body).getPropertyValue('--edge'));
    await until(ahead).not.toBe('');
    // A password that the browser knows is there again on the next page.
    await page.locator('[name=password]').evaluate((field: HTMLInputElement) => (field.value = 'une longue phrase'));
    await markFilled(page, '[name=password]');
    await age(page);
  }
  await page.getByLabel('Mot de passe').waitFor();
  await until(() => page.locator('#app').evaluate((app) => getComputedStyle(app).display)).toBe('grid');
});

test.each<[place: string, name: string, weather: Weather, lost: RegExp]>([
  ['a tunnel', 'Ann', 'cut', /unified\.html/],
  ['a tunnel that begins a moment later', 'Ben', 'cut', /unified-.*\.js/],
  ['a café', 'Eve', 'portal', /unified\.html/],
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

test('a café’s page takes the place neither of the map’s styles nor of the game', async () => {
  const { page, line } = await travel();
  // The page fetches the map ahead by itself, on a busy machine while the city is still being founded.
  const asked = spoil(line, 'portal', /\/built\/panel-.*\.css/);
  await foundCity(page, 'Dan', line.url);
  await until(asked).toBeGreaterThan(0);
  await age(page);
  line.be('portal');
  await page.evaluate(() => (location.hash = 'map'));
  await hear(page, 'Écran indisponible');
  line.be('open');
  // Without them it would grow until the page freezes.
  const width = () => page.locator('.wm-canvas').evaluate(({ clientWidth }) => clientWidth);
  await until(width).toBe(PHONE.width);
});

test('an army whose answer was lost is sent once, however often somebody presses', async () => {
  const { page, line } = await travel();
  await foundCity(page, 'Cléo', line.url);
  await order(page, { action: 'social.create', name: 'Les Lampes' });
  await untilTold(page, ({ world }) => world!.available).toBeGreaterThan(0);
  await page.evaluate(() => (location.hash = 'map'));
  // Else it would hear of the alliance, founded past it, only from a poll.
  await page.reload();
  await page.getByRole('button', { name: 'Conquérir' }).click();
  const send = page.getByRole('button', { name: 'Conquérir ›' });
  spoil(line, 'swallow', /\/api\//);
  await send.click();
  await hear(page, 'Serveur inaccessible');
  await page.locator('#app:not([aria-busy])').waitFor();
  // Whoever sees the army on its way has no reason to press again.
  spoil(line, 'cut', /\/api\/state/);
  await send.click();
  await hear(page, 'Ton premier ordre était bien arrivé.');
  line.be('open');
  const { world, player } = await state(page);
  expect(world!.armies.filter((army) => army.player === player!.id)).toHaveLength(1);
});

test('a message whose answer was lost leaves its field as soon as the room shows it', async () => {
  const { page, line } = await travel();
  await foundCity(page, 'Dora', line.url);
  await page.evaluate(() => (location.hash = 'chat'));
  const room = page.locator('.sg-room:not([hidden])');
  await room.getByLabel('Message', { exact: false }).first().fill('Bonsoir à tous');
  spoil(line, 'swallow', /\/api\//);
  await room.getByRole('button', { name: 'Envoyer' }).click();
  await hear(page, 'Serveur inaccessible');
  expect(await room.locator('[name=text]').inputValue()).toBe('Bonsoir à tous');
  line.be('open');
  await room.locator('.mine').getByText('Bonsoir à tous').waitFor();
  expect(await room.locator('[name=text]').inputValue()).toBe('');
});

test('on a line that hangs, whoever presses is told why nothing happens', async () => {
  const { page, line } = await travel();
  await foundCity(page, 'Gil', line.url);
  await page.evaluate(() => (location.hash = 'chat'));
  const room = page.locator('.sg-room:not([hidden])');
  await room.locator('[name=text]').fill('Bonsoir');
  line.be('hang');
  await room.getByRole('button', { name: 'Envoyer' }).click();
  await hear(page, 'Le serveur n’a pas encore répondu');
  await room.getByRole('button', { name: 'Envoyer' }).click();
  await hear(page, 'Le serveur n’a pas encore répondu');
});
