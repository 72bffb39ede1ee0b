/** A game of skill against the real server, whose first answer to the result gets lost. */
import { expect, it } from 'vitest';
import { PHONE } from './game.ts';
import { browser, foundCity, play } from './play.ts';

play();

it('a raid is fought by finger, and its result is sent again until it is confirmed', async () => {
  const page = await (await browser.newContext({ viewport: PHONE })).newPage();
  await foundCity(page, 'Ann');
  await page.evaluate(() => (location.hash = 'guide'));
  await page.getByRole('button', { name: 'La Tisseuse' }).click();
  const raid = page.locator('.titan-game');
  const shown = (mode: string) => page.locator(`.titan-game[data-mode=${mode}]`).waitFor({ timeout: 40_000 });

  const tries: string[] = [];
  await page.route('**/api/action', async (route, request) => {
    if (request.postDataJSON().action !== 'world.titanFinish') return route.continue();
    tries.push(request.postDataJSON().token);
    const response = await route.fetch();
    if (tries.length > 1) return route.fulfill({ response });
    // The server has booked it, but the page never hears of it.
    await page.route('**/api/state', (poll) => poll.abort());
    await route.abort();
  });
  await raid.getByRole('button', { name: 'Combattre · 18 s' }).click();
  await shown('battle');
  // Runs to the gold lane as soon as a wave shows it.
  await page.evaluate(() => {
    const run = () => {
      const gold = document.querySelector('.titan-game [data-points="◆ 5"]:not([aria-pressed=true])');
      gold?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
      if (document.querySelector('.titan-game[data-mode=battle]')) requestAnimationFrame(run);
    };
    run();
  });
  await shown('unconfirmed');
  await raid.getByRole('button', { name: 'Renvoyer le résultat' }).click();
  await shown('lobby');
  await raid.getByText('60 dégâts cette fois · 60 ajoutés au total du monde. +5 or reçus.').waitFor();
  expect(new Set(tries).size).toBe(1);
  expect(tries).toHaveLength(2);
});
