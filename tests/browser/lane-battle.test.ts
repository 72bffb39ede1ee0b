import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { PHONE, signIn } from './game.ts';
import { browser, game, play } from './play.ts';

play();

/** A link whose host can be kept waiting: what it says meanwhile comes afterwards. */
async function holdLink(page: Page): Promise<{ hold(): void; release(): void }> {
  let held: (() => void)[] | undefined;
  await page.routeWebSocket('**/classic/socket', (phone) => {
    const host = phone.connectToServer();
    phone.onMessage((message) => host.send(message));
    host.onMessage((message) => {
      const pass = () => phone.send(message);
      if (held) held.push(pass);
      else pass();
    });
  });
  return {
    hold: () => (held = []),
    release() {
      const late = held ?? [];
      held = undefined;
      for (const pass of late) pass();
    },
  };
}

it('a lane battle is steered by finger, keys and mouse, and ends in its result', async () => {
  const page = await browser.newPage({ viewport: PHONE, hasTouch: true });
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  const link = await holdLink(page);
  await signIn(page, game.url, 'Ann', 'en');
  await page.locator('[data-act="exBook"]').first().click();
  await page.locator('[data-act="exLaunch"]').first().click();

  const road = page.locator('canvas[data-art="battle"]');
  const slider = page.getByRole('slider', { name: 'Steering' });
  /** Where the host has the column, in percent of the road. */
  const column = () => expect.poll(async () => Number(await slider.getAttribute('aria-valuenow')));
  await road.waitFor();

  // A drag from the glass's edge may be a phone's Back: the fight waits in the city.
  await page.goBack();
  await page.locator('.vr-strip [data-act="operation"]').click();
  await road.waitFor();

  // The player keeps the wheel, however long his next order takes.
  await page.locator('[data-act="auto"]').click();
  await slider.focus();
  await page.keyboard.press('Home');
  await column().toBeLessThan(15);

  // A finger on the road: the picture answers before the host does.
  link.hold();
  const answer = slider.evaluate(
    (knob) =>
      new Promise<string | null>((resolve) => {
        const shown = () => Math.round(100 * Number(knob.style.getPropertyValue('--x')));
        const look = () =>
          shown() > 30 ? resolve(knob.getAttribute('aria-valuenow')) : void requestAnimationFrame(look);
        look();
      }),
  );
  const { x, y, width, height } = (await road.boundingBox())!;
  await page.touchscreen.tap(x + 0.4 * width, y + height / 2);
  expect(Number(await answer)).toBeLessThan(15);
  link.release();
  await column().toBeGreaterThan(30);

  // Keys on the slider, then the mouse on an arrow, held until the road's edge.
  await slider.focus();
  await page.keyboard.press('End');
  await column().toBeGreaterThan(85);
  const arrow = (await page.getByRole('button', { name: 'Left' }).boundingBox())!;
  await page.mouse.move(arrow.x + 20, arrow.y + 20);
  await page.mouse.down();
  await column().toBeLessThan(12);
  await page.mouse.up();

  await page.getByRole('heading', { name: 'Battle results' }).waitFor();
  await page.locator('.vr-verdict h2', { hasText: /Victory|Withdrawal/ }).waitFor();
  await page.getByRole('button', { name: 'My gates and powers' }).click();
  await page.getByText('Other gate').first().waitFor();
  expect(errors).toEqual([]);
});
