import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { PHONE, signIn } from './game.ts';
import { browser, game, play } from './play.ts';

/** How long a message needs each way, ms. */
const DELAY = 75;

play();

/** Puts the host further away. */
const delayLink = (page: Page) =>
  page.routeWebSocket('**/classic/socket', (phone) => {
    const host = phone.connectToServer();
    phone.onMessage((message) => void setTimeout(() => host.send(message), DELAY));
    host.onMessage((message) => void setTimeout(() => phone.send(message), DELAY));
  });

it('a lane battle is steered by finger, keys and mouse, and ends in its result', async () => {
  const page = await browser.newPage({ viewport: PHONE, hasTouch: true });
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  await delayLink(page);
  await signIn(page, game.url, 'Ann', 'en');
  await page.locator('[data-act="exBook"]').first().click();
  await page.locator('[data-act="exLaunch"]').first().click();

  const road = page.locator('canvas[data-art="battle"]');
  const slider = page.getByRole('slider', { name: 'Steering' });
  /** Where the host has the column, in percent of the road. */
  const column = () => expect.poll(async () => Number(await slider.getAttribute('aria-valuenow')), { timeout: 5000 });
  await road.waitFor();

  // A finger on the road: the picture answers before the host can.
  const answer = slider.evaluate(
    (knob) =>
      new Promise<string | null>((resolve) => {
        const shown = () => Math.round(100 * Number(knob.style.getPropertyValue('--x')));
        const look = () =>
          shown() < 40 ? resolve(knob.getAttribute('aria-valuenow')) : void requestAnimationFrame(look);
        look();
      }),
  );
  const { x, y, width, height } = (await road.boundingBox())!;
  await page.touchscreen.tap(x + 0.2 * width, y + height / 2);
  expect(Number(await answer)).toBeGreaterThan(40);
  await column().toBeLessThan(25);

  // Keys on the slider, then the mouse on an arrow, held until the road's edge.
  await slider.focus();
  await page.keyboard.press('End');
  await column().toBeGreaterThan(85);
  const arrow = (await page.getByRole('button', { name: 'Left' }).boundingBox())!;
  await page.mouse.move(arrow.x + 20, arrow.y + 20);
  await page.mouse.down();
  await column().toBeLessThan(12);
  await page.mouse.up();

  await page.getByRole('heading', { name: 'Battle results' }).waitFor({ timeout: 60_000 });
  await page.locator('.vr-verdict h2', { hasText: /Victory|Withdrawal/ }).waitFor();
  await page.getByRole('button', { name: 'My gates and powers' }).click();
  await page.getByText('Other gate').first().waitFor();
  expect(errors).toEqual([]);
});
