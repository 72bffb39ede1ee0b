/** Room on the strategic map: how much of the screen is free at six sizes, and whether all that is pressed most is in reach. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { SIZES } from './game.ts';
import { browser, game, order, play, until } from './play.ts';

play();

/** Percent of the whole screen where the map can be seen and touched. */
const free = (page: Page): Promise<number> =>
  page.evaluate(() => {
    let [seen, all] = [0, 0];
    for (let y = 2; y < innerHeight; y += 4)
      for (let x = 2; x < innerWidth; x += 4) {
        all++;
        if (document.elementFromPoint(x, y)?.matches('.wm-canvas')) seen++;
      }
    return (100 * seen) / all;
  });

/** Those of the selectors whose first control is not wholly on the screen, or lies under another. */
const outOfReach = (page: Page, selectors: string[]): Promise<string[]> =>
  page.evaluate(
    (list) =>
      list.filter((selector) => {
        const control = document.querySelector(selector);
        const { left, top, right, bottom } = control?.getBoundingClientRect() ?? new DOMRect();
        const inside = left >= 0 && top >= 0 && right <= innerWidth + 0.5 && bottom <= innerHeight + 0.5;
        const hit = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
        return right <= left || !inside || !control?.contains(hit);
      }),
    selectors,
  );

const ALWAYS = [
  '.wm-conquer',
  '.wm-hunts',
  '.wm-home',
  '[data-wm-zoom]',
  '[data-wm-panel=near]',
  '[data-wm-panel=army]',
];

it('leaves the map most of the screen, and every main action in reach', async () => {
  const page = await (await browser.newContext({ reducedMotion: 'reduce' })).newPage();
  await page.goto(game.url);
  await order(page, { action: 'register', name: 'Maud', password: 'une longue phrase' });
  await order(page, { action: 'join', world: 1 });
  await order(page, { action: 'social.create', name: 'Les Lampes' });
  await page.goto(`${game.url}/#map`);
  await page.reload();
  await until(() => page.locator('.wm-hunts').count()).toBe(1);

  /** One line a size; a size that has room enough and misses nothing is not told. */
  const check = async (least: number, controls: string[]): Promise<string[]> => {
    const faults: string[] = [];
    for (const size of SIZES) {
      const { width, height } = size;
      await page.setViewportSize(size);
      const share = await free(page);
      if (share < least) faults.push(`${width} × ${height}: ${share.toFixed(1)} % free`);
      for (const control of await outOfReach(page, controls)) faults.push(`${width} × ${height}: ${control}`);
    }
    return faults;
  };
  expect(await check(65, ALWAYS)).toEqual([]);

  await until(async () => {
    const { world } = await page.evaluate(async () => (await fetch('/api/state')).json());
    return world.available;
  }).toBeGreaterThan(0);
  await page.locator('.wm-conquer').click();
  const send = page.locator('[data-wm-dispatch]');
  await until(() => send.count()).toBe(1);
  expect(await check(20, ['[data-wm-dispatch]', '#wm-count', '#wm-focus-panel [data-wm-close]'])).toEqual([]);

  await send.click();
  await page.locator('.wm-pursuit').waitFor();
  expect(await check(50, [...ALWAYS, '[data-wm-pilot]', '.wm-redirect', '.wm-stop'])).toEqual([]);
});
