/*
 * Holds back the code of late screens at the network while a player keeps pressing buttons. The
 * first fetch of a matching script fails and later ones wait on a promise that the test resolves,
 * so the placeholder can be examined before the real screen replaces it.
 */
import { expect, test } from 'vitest';
import { PHONE, signIn } from './game.ts';
import { browser, game, play } from './play.ts';

play();

test('a screen that is still on its way comes by itself, even after a line that failed', async () => {
  const page = await (await browser.newContext({ viewport: PHONE })).newPage();
  let fetches = 0;
  // The promise's executor runs at once, so this holds the real resolver before any request can
  // arrive.
  let open = () => {};
  const opened = new Promise<void>((resolve) => (open = resolve));
  await page.route('**/built/screens-*.js', async (route) => {
    // Only the first request sees 0 here and fails; the second sees 1 and waits. Once opened, the
    // promise stays resolved and further requests pass straight through.
    if (!fetches++) return route.abort();
    await opened;
    return route.continue();
  });
  await signIn(page, game.url, 'Ann');
  await page.locator('canvas[data-art="base"]').waitFor();
  await page.click('button[data-act="science"]');
  await page.locator('.vr-content .vr-coming').waitFor();
  // What is pressed meanwhile stands there under its own name.
  await page.evaluate(() => {
    const tile = document.createElement('button');
    Object.assign(tile.dataset, { act: 'building', id: 'mill' });
    document.querySelector('.vr-content')!.append(tile);
    tile.click();
  });
  const heading = page.locator('#vr-heading');
  expect(await heading.textContent()).toBe('Serres');
  await page.locator('.vr-content .vr-coming').waitFor();
  open();
  await page.locator('.vr-content button[data-act="build"][data-id="mill"]').waitFor();
  expect(await heading.textContent()).toBe('Serres');
  // The way back must lead to the screen pressed first, which has never been drawn until now.
  await page.locator('.vr-foot button').click();
  await page.locator('.vr-content button[data-act="rsPick"]').first().waitFor();
  expect(fetches).toBeGreaterThan(1);
  expect(await page.locator('.vr-coming').count()).toBe(0);
});
