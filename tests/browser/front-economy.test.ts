/** One day of expeditions, gifts and purchases in a real browser and a real city, and the next morning. */
import { expect, it } from 'vitest';
import { PHONE } from './game.ts';
import { beginDay, browser, foundCity, hear, order, play, promote, state, untilTold } from './play.ts';

// The clock is in the test's hands, so a day begins when `beginDay` says so and not by waiting.
play({ CLOCK: 'manual' });

it('plays a day of expeditions and shopping, and the next day begins anew', async () => {
  const context = await browser.newContext({ viewport: PHONE, hasTouch: true });
  const page = await context.newPage();
  const faults: string[] = [];
  // Errors thrown in the page don't fail the test by themselves. They are gathered here and
  // compared with an empty list at the end.
  page.on('pageerror', (error) => faults.push(error.message));
  page.on('dialog', (dialog) => dialog.accept());
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const open = (screen: string) => page.evaluate((hash) => (location.hash = hash), screen);

  await foundCity(page, 'Marchande Ann');
  // The city must have food before the day starts, as its amount is compared further down.
  await untilTold(page, ({ world }) => world?.city?.food).toBeGreaterThan(0);
  promote('Marchande Ann');
  await beginDay(page, 1);
  // Her troop rests for two seconds instead of ten minutes.
  expect((await order(page, { action: 'adminFastTimers', enabled: true })).error).toBeUndefined();

  await open('expeditions');
  await page.getByText('Contrat du jour').tap();
  await button('Accepter · 5 or').click();
  await page.getByText('Ronde', { exact: true }).waitFor();
  // `force` skips the check that the input itself is visible and can be hit.
  await page.getByLabel('Sorties').check({ force: true });
  for (let n = 1; n <= 4; n++) {
    await button('Prospecter les filons · Partir').click();
    // The total must be exactly `n`, so a press that was lost or counted twice shows at once.
    // After the fourth trip the contract can be closed.
    await untilTold(page, ({ economy }) => economy!.total).toBe(n);
    // The page takes no other order before it has heard of this one.
    await page.locator('#app:not([aria-busy])').waitFor();
  }
  await page.getByLabel('Contrats').check({ force: true });
  await button('Recevoir la relique et la prime').click();
  await page.getByText('✓ Contrat terminé').waitFor();
  await button('Récupérer · Ouvrir la route').click();
  await page.getByText('✓ Prime reçue').waitFor();

  await open('inventory');
  await button('Recevoir · Sifflet de chantier').click();
  await hear(page, 'Reçu dans ton inventaire · Sifflet de chantier');
  await button('Tout ouvrir (2)').click();
  await hear(page, 'Reçu · +40 or');

  await open('shop');
  await page.locator('[data-id=daily-ration]').click();
  await page.getByText('Acheter Caisse de ravitaillement pour').waitFor();
  // A name given as a string also matches longer names that contain it; the anchored pattern
  // accepts "Acheter" alone.
  await button(/^Acheter$/).click();
  await hear(page, 'Livré dans ton inventaire · Caisse de ravitaillement');
  await open('inventory');
  // Read just before the crate is used. The comparison below asks for at least 100 more, because
  // the city's own production may add to it meanwhile: from 250, both 350 and 352 pass.
  const { food } = (await state(page)).world!.city!;
  await button('Utiliser une caisse').click();
  // The first goods have landed in the city's tab.
  await page.locator('.gain-tag', { hasText: '+100+100' }).waitFor();
  await hear(page, 'Ville · +100 vivres et +100 métal');
  expect((await state(page)).world!.city!.food).toBeGreaterThanOrEqual(food + 100);
  await page.getByText('Caisse de ravitaillement × 1').waitFor({ state: 'detached' });

  // The new day begins with the inventory still open, and the gift has to appear there without a
  // change of screen.
  await beginDay(page, 2);
  await button('Recevoir · Caisse de ravitaillement').waitFor();
  await open('expeditions');
  await page.getByText('Choisir un contrat').waitFor();
  await page.getByLabel('Contrats').check({ force: true });
  // The relic of the day before stays in the collection, while the contract is on offer again at
  // its price.
  await page.getByText('Collection de reliques · 1').waitFor();
  await button('Accepter · 5 or').waitFor();
  expect(faults).toEqual([]);
  await context.close();
});
