/** The road of a stranger through the main front, with the real server. */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { expect, it } from 'vitest';
import { DESKTOP, PHONE } from './game.ts';
import { browser, foundCity, game, hear, play, screen, until } from './play.ts';

play();

it.each([
  ['phone', PHONE],
  ['desktop', DESKTOP],
])('registers, chooses a world, survives a crash and recovers the account on a %s', async (name, viewport) => {
  const context = await browser.newContext({ viewport });
  const page = await context.newPage();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  page.on('dialog', (dialog) => dialog.accept());
  const back = () => page.evaluate(() => globalThis.varrowBack());

  await foundCity(page, `Ann ${name}`);
  // The forms are no place to go back to: the browser's Back leaves the game at once.
  await page.goBack();
  expect(page.url()).toBe('about:blank');
  await page.goForward();
  await until(() => screen(page)).toBe('city');

  // A round trip collapses, so Back leads home and then out of the game.
  for (const key of ['map', 'guide', 'map']) {
    await page.evaluate((hash) => (location.hash = hash), key);
    await until(() => screen(page)).toBe(key);
  }
  expect(await back()).toBe(true);
  await until(() => screen(page)).toBe('city');
  expect(await back()).toBe(false);

  await page.evaluate(() => (location.hash = 'guide'));
  await page.getByText('0 objectifs sur 5').waitFor();
  await page.getByRole('button', { name: 'Menu du jeu' }).click();
  await page.locator('#vd-hub').getByRole('link', { name: 'Commandant' }).click();
  await page.getByLabel('Mot de passe').fill('une longue phrase');
  await page.getByRole('button', { name: 'Générer un nouveau code' }).click();
  await page.getByRole('button', { name: 'Remplacer' }).click();
  const code = (await page.locator('#secret[open] code').textContent())!;
  await page.getByRole('button', { name: 'J’ai conservé le code' }).click();

  await page.evaluate(() => navigator.serviceWorker.ready);
  await game.stop('SIGKILL');
  await hear(page, 'Serveur inaccessible');
  await page.goto(`${game.url}/?player=1#profile`).catch(() => {});
  await page.reload().catch(() => {});
  await page.getByText('Connexion au monde interrompue').waitFor();
  // A path that begins so would name another host if it stood alone.
  const crafted = `${game.url}//elsewhere.test/healthz`;
  expect((await page.goto(crafted))!.headers().refresh).toBe(`10;url=${crafted}`);
  await page.goBack();
  // The proxy before another server says so itself.
  const proxy = createServer((_request, reply) => reply.writeHead(502).end('Bad Gateway'));
  await once(proxy.listen(Number(new URL(game.url).port)), 'listening');
  await page.reload();
  await page.getByText('Connexion au monde interrompue').waitFor();
  expect(await page.locator('img').evaluate((icon: HTMLImageElement) => icon.naturalWidth)).toBeGreaterThan(0);
  expect((await page.goto(`${game.url}/healthz`))!.status()).toBe(502);
  await page.goBack();
  proxy.closeAllConnections();
  await once(proxy.close(), 'close');
  await game.start();
  // Nobody touches the page, and the city's one would still know whose it is.
  await until(() => screen(page)).toBe('city');
  expect(page.url()).toContain('?player=1');

  await page.evaluate(() => (location.hash = 'profile'));
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.getByRole('link', { name: 'Mot de passe oublié' }).click();
  // On a busy machine the name would still go to the form before, which asks for one too.
  await until(() => screen(page)).toBe('recover');
  await page.getByLabel('Nom du commandant').fill(`ann ${name}`);
  await page.getByRole('textbox', { name: 'Code de récupération' }).fill(code);
  await page.getByLabel('Nouveau mot de passe').fill('une autre phrase');
  await page.getByRole('button', { name: 'Changer le mot de passe' }).click();
  await until(() => screen(page)).toBe('city');
  expect(faults).toEqual([]);
  await context.close();
});
