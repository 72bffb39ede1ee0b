/** A short week of the war, on a server whose clock an administrator advances. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { DESKTOP, PHONE } from './game.ts';
import { browser, foundCity, order, play, promote, screen, state, until, untilTold } from './play.ts';

const HOUR = 3_600_000;

play({ CLOCK: 'manual' });

/**
 * Changes the hash within the loaded page instead of navigating. `key` serves twice, as the hash
 * and as the screen's name to wait for.
 */
const open = async (page: Page, key: string) => {
  await page.evaluate((hash) => (location.hash = hash), key);
  await until(() => screen(page)).toBe(key);
};

/** Lets the game's clock run until an hour of a day of this week, 1 Monday to 7 Sunday. */
async function advance(page: Page, day: number, hour: number): Promise<void> {
  const { now, start } = (await state(page)).war!;
  // Day 3, hour 1 lies 2 × 24 + 1 = 49 hours after the start of the week.
  const goal = start + ((day - 1) * 24 + hour) * HOUR;
  // The order is given in whole hours, rounded up. If 10.5 hours of the week have gone and the
  // goal is 49, 38.5 become 39 and the clock stops at 49.5, which is why the wait accepts a later
  // time than the goal. Calls have to go forward in time: a goal already passed gives no positive
  // number.
  await order(page, { action: 'adminAdvance', hours: Math.ceil((goal - now) / HOUR) });
  await untilTold(page, ({ war }) => war!.now).toBeGreaterThanOrEqual(goal);
  await page.reload();
}

/** A finger that scrolls the page begins on a control. */
async function scrollFrom(page: Page, control: Locator): Promise<void> {
  // The box is measured in the window, so scrolling comes first; afterwards the numbers would be
  // stale.
  await control.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await control.boundingBox())!;
  const devtools = await page.context().newCDPSession(page);
  // `up` counts pixels above the starting point, and the finger lies at four fifths of the
  // control's width. A `touchEnd` carries no points, since no finger is left.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', up = 0) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 0.8 * width, y: y + height / 2 - up }],
    });
  await touch('touchStart');
  // Eight small moves, up to 80 pixels, as a real finger makes them, rather than one jump.
  for (let up = 10; up <= 80; up += 10) await touch('touchMove', up);
  await touch('touchEnd');
}

it('contains the outbreak, votes, reserves soldiers, fights and is paid', async () => {
  const context = await browser.newContext({ viewport: PHONE, hasTouch: true });
  const page = await context.newPage();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await foundCity(page, 'Ann');
  // The clock obeys administrators, so this comes before the first `advance`.
  promote('Ann');

  await advance(page, 3, 1);
  await open(page, 'war');
  await page.getByRole('link', { name: 'Foyers · prévoir la propagation et intervenir' }).click();
  const board = page.locator('#wm-fronts-panel');
  // Focus on 263 and one press to the left should choose 262, which the confirmation's label then
  // proves.
  await board.locator('#ob-site-263').focus();
  await page.keyboard.press('ArrowLeft');
  await board.getByRole('button', { name: 'Traiter' }).click();
  // Within this test the name hides the imported `order`; `advance` stands outside and still sends
  // through that one.
  const order = board.getByRole('button', { name: 'Confirmer · Traiter le 262 et voter' });
  // All thirteen sites and the confirmation are in view at once.
  const gap = () =>
    page.evaluate(() => {
      const place = (id: string) => document.getElementById(id)?.getBoundingClientRect();
      // Negative while the button overlaps the last site, 0 when they touch.
      return place('ob-commit')!.top - place('ob-site-313')!.bottom;
    });
  await expect.poll(gap).toBeGreaterThanOrEqual(0);
  // The board stays under the thumb: the receipt lies over what stands above it.
  const place = () => page.evaluate(() => document.getElementById('ob-site-262')!.getBoundingClientRect().top);
  const before = await place();
  await order.click();
  await board.locator('#ob-result').getByText('Vote pour Convoi minier').waitFor();
  // With 0 digits the two places may differ by less than half a pixel.
  expect(await place()).toBeCloseTo(before, 0);
  // A touch on it gives back the orders that it covers.
  await board.locator('#ob-result').click();
  // A trial click checks that the button can be reached, uncovered, but does not press it, so the
  // orders left stay at 2 of 3.
  await board.getByRole('button', { name: 'Ravitailler' }).click({ trial: true });
  await board.getByText('2 / 3 ordres').waitFor();

  await advance(page, 5, 12);
  await open(page, 'war');
  await page.getByText('Manche 1 ·').click();
  await page.locator('.vg-order label').nth(2).click();
  await page.getByLabel('Ajuster l’effectif · manche 1').fill('5');
  await page.getByRole('button', { name: 'Réserver ces soldats' }).first().click();
  await page.getByText('5 réservés').waitFor();
  // The third label, `nth(2)`, is choice 2 for the server, which counts from 0. Asking the server
  // shows that the reservation is more than words on the page.
  expect((await state(page)).war!.plans[0]!.order).toEqual({ units: 5, choice: 2 });

  await advance(page, 6, 7);
  await open(page, 'war');
  await page.getByText('Tu as joué').waitFor();
  await page.locator('.vg-cell').nth(3).click();
  await page.getByLabel('Soldats à envoyer').fill('4');
  await page.getByText('+2 de puissance').waitFor();
  // The number was set to 4 just before. The garrison of 4 units below shows that the finger
  // passing over the control did not alter it.
  await scrollFrom(page, page.getByLabel('Ajuster les soldats'));
  await page.getByRole('button', { name: 'Engager les troupes' }).click();
  await page.getByText('Garnison au secteur 263 · 4 unités').waitFor();

  await advance(page, 7, 1);
  await page.setViewportSize(DESKTOP);
  await open(page, 'war');
  await page.getByText('Dernière récompense en or').waitFor();
  // The scores have been counted, and the crown has fallen.
  const { self } = (await state(page)).war!;
  // The shown score may still be counting up, so it is polled until it equals the server's.
  await until(() => page.locator('.vg-side.own .score b').textContent()).toBe(String(self.battle));
  await page.getByRole('button', { name: 'Réparer les quartiers' }).click();
  await page.getByText('Opérations terminées pour cette période.').waitFor();
  await open(page, 'brief');
  await page.getByText('Bon retour, Ann').waitFor();
  await page.getByRole('button', { name: 'Marquer ce bilan comme lu' }).click();
  await page.getByText('Bilan de commandement').waitFor();
  expect(faults).toEqual([]);
  await context.close();
});
