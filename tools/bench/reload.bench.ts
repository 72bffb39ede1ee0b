/*
 * Measures how long a player waits after a page reload until the town is drawn again, against a
 * started game and in a real browser. Each front is first brought into play by signing in or by
 * founding an account, then reloaded a few times, and the median is yielded. The town's canvas is
 * the sign of being back, either in the page itself or in a frame inside it.
 */
import type { FrameLocator, Page } from 'playwright-core';
import { openBrowser, PHONE, signIn, startGame } from '../../tests/browser/game.ts';
import { median, type Figure } from './figure.ts';

const ROUNDS = 3;
const TOWN = 'canvas[data-art="base"]';

/** Milliseconds from a page's reload until the player sees their town again and can tap. */
async function reload(page: Page, city: Page | FrameLocator): Promise<number> {
  const times: number[] = [];
  for (let i = 0; i < ROUNDS; i++) {
    await city.locator(TOWN).waitFor();
    // Whoever reloads has played on meanwhile.
    await page.waitForTimeout(2000);
    const start = performance.now();
    // Returns as soon as the new document begins to arrive, so the check for the town runs while
    // the page is still loading.
    await page.reload({ waitUntil: 'commit' });
    await shown(city);
    times.push(performance.now() - start);
  }
  return median(times);
}

const shown = async (city: Page | FrameLocator): Promise<void> => {
  await city.locator(TOWN).waitFor();
  // An attached canvas may still be empty, so its middle pixel is copied to 0,0 of a small canvas
  // until it is no longer transparent. A canvas of 800 by 600 is drawn at -400,-300 for that.
  await city.locator('body').evaluate(async (body, town) => {
    const dot = document.createElement('canvas').getContext('2d')!;
    do {
      // Looking costs time, too.
      await new Promise((resolve) => setTimeout(resolve, 40));
      const canvas = body.querySelector<HTMLCanvasElement>(town);
      // Drawing from a canvas of width 0 would throw, so such a canvas counts as not yet drawn.
      if (canvas?.width) dot.drawImage(canvas, -canvas.width / 2, -canvas.height / 2);
    } while (!dot.getImageData(0, 0, 1, 1).data[3]);
  }, TOWN);
};

/** From a page reload to being back in play, with the real host. */
export async function* figures(): AsyncGenerator<Figure> {
  const [game, browser] = await Promise.all([startGame(), openBrowser()]);
  const open = async () => {
    const page = await (await browser.newContext({ viewport: PHONE, deviceScaleFactor: 2 })).newPage();
    // An init script runs again on every navigation before the page's own scripts, so the global
    // is still there after a reload.
    await page.addInitScript('globalThis.__name = (target) => target');
    return page;
  };
  const figure = (front: string, value: number): Figure => ({
    name: `${front}: from a reload to being back in play`,
    value,
    unit: 'ms',
    most: 2000,
  });
  try {
    const phone = await open();
    await signIn(phone, game.url, 'Ann');
    yield figure('city front', await reload(phone, phone));
    await phone.close();

    // Comes with a browser context of its own, so no cookies or storage of the first front carry
    // over.
    const page = await open();
    await page.goto(game.url);
    await page.getByRole('link', { name: 'Créer un compte' }).click();
    await page.getByLabel('Nom du commandant').fill('Ann');
    await page.getByLabel('Mot de passe').fill('une longue phrase');
    await page.getByRole('button', { name: 'Fonder ma cité' }).click();
    await page.getByRole('button', { name: 'Rejoindre' }).first().click();
    yield figure('main front', await reload(page, page.frameLocator('#campaign')));
  } finally {
    await browser.close();
    await game.close();
  }
}
