/**
 * Room on the screen: how much of the strategic map is free at six sizes, and whether all that is pressed most is in reach,
 * there and where people begin to play.
 */
import type { Frame, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { PHONE, SIZES } from './game.ts';
import { browser, game, order, play, until, untilTold } from './play.ts';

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
const outOfReach = (page: Page | Frame, selectors: string[]): Promise<string[]> =>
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

/** A player with a city and an alliance, on the map. */
async function onTheMap(name: string): Promise<Page> {
  const page = await (await browser.newContext({ reducedMotion: 'reduce' })).newPage();
  await page.goto(game.url);
  await order(page, { action: 'register', name, password: 'une longue phrase' });
  await order(page, { action: 'join', world: 1 });
  await order(page, { action: 'social.create', name: `Les amis de ${name}` });
  await page.goto(`${game.url}/#map`);
  await page.reload();
  await until(() => page.locator('.wm-hunts').count()).toBe(1);
  return page;
}

it('leaves the map most of the screen, and every main action in reach', async () => {
  const page = await onTheMap('Maud');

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

  await untilTold(page, ({ world }) => world!.available).toBeGreaterThan(0);
  await page.locator('.wm-conquer').click();
  const send = page.locator('[data-wm-dispatch]');
  await until(() => send.count()).toBe(1);
  expect(await check(20, ['[data-wm-dispatch]', '#wm-count', '#wm-focus-panel [data-wm-close]'])).toEqual([]);

  await send.click();
  await page.locator('.wm-pursuit').waitFor();
  expect(await check(50, [...ALWAYS, '[data-wm-pilot]', '.wm-redirect', '.wm-stop'])).toEqual([]);
});

it('shows the chosen land above its sheet, also at the edge of the far map', async () => {
  const page = await onTheMap('Nils');
  await page.setViewportSize(PHONE);
  const map = await page.locator('.wm-canvas').boundingBox();
  const middle = map!.x + map!.width / 2;
  await page.mouse.move(middle, map!.y + map!.height / 2);
  // As far as it goes: the whole world is as wide as the phone.
  await page.mouse.wheel(0, 9000);
  const scale = map!.width / 500;
  const number = page.locator('.wm-sector');
  const rowOf = async (): Promise<number> => Math.floor((Number(await number.inputValue()) - 1) / 25);

  // The last of twenty rows, each 25 units high.
  await page.evaluate(() => {
    const field = document.querySelector<HTMLInputElement>('.wm-sector')!;
    field.value = '488';
    field.form!.requestSubmit();
  });
  const sheet = page.locator('#wm-focus-panel');
  await sheet.waitFor();
  const top = (await sheet.boundingBox())!.y;
  // The land under a finger tells where the chosen one lies.
  const finger = map!.y + (top - map!.y) / 2;
  await page.mouse.click(middle, finger);
  await until(() => number.inputValue()).not.toBe('488');
  expect(finger + (19 - (await rowOf())) * 25 * scale).toBeLessThan(top);
});

/** Phones on their side, and a low laptop. */
const LOW = [
  { width: 667, height: 331 },
  { width: 932, height: 368 },
  { width: 1366, height: 625 },
];

it('low windows can enter, play on a field as high as they are, and build', async () => {
  const page = await (await browser.newContext({ reducedMotion: 'reduce' })).newPage();
  const faults: string[] = [];
  const look = async (place: Page | Frame, controls: string[], field?: string) => {
    for (const size of LOW) {
      await page.setViewportSize(size);
      const told = await outOfReach(place, controls);
      const { height = 0 } = (field && (await page.locator(field).boundingBox())) || {};
      if (field && height < 0.9 * size.height) told.push(`${field} is ${height} px high`);
      faults.push(...told.map((fault) => `${size.width} × ${size.height}: ${fault}`));
    }
  };
  await page.goto(game.url);
  await page.locator('.entry .go').waitFor();
  await look(page, ['.entry [name=password]', '.entry .go']);

  await order(page, { action: 'register', name: 'Lise', password: 'une longue phrase' });
  await order(page, { action: 'join', world: 1 });
  await page.goto(`${game.url}/#map`);
  await page.reload();
  await page.locator('.wm-defense').click();
  await page.locator('#wm-defense-panel [data-wm-encounter]').click();
  await page.locator('.hunt-game [data-go]:enabled').waitFor();
  await look(page, ['.hunt-game [data-go]', '.hunt-game [data-close]'], '.hunt-game canvas');

  await page.goto(`${game.url}/#city`);
  await page.reload();
  await page.frameLocator('#campaign').locator('.ci-foot').waitFor();
  const city = page.frames().find((frame) => frame.parentFrame())!;
  await look(city, ['.vr-objective', '.vr-dock[data-act=buildings]', '.vr-nav > button']);
  expect(faults).toEqual([]);
});
