/** A short week of the war, on a server whose clock an administrator advances. */
import { spawnSync } from 'node:child_process';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ROOT } from '../../tools/install.mjs';
import { DESKTOP, openBrowser, PHONE, startGame, type Game } from './game.ts';

let game: Game;
let browser: Browser;

beforeAll(async () => {
  [game, browser] = await Promise.all([startGame({ CLOCK: 'manual' }), openBrowser()]);
});
afterAll(async () => {
  await browser.close();
  await game.close();
});

const open = async (page: Page, screen: string) => {
  await page.evaluate((hash) => (location.hash = hash), screen);
  await expect.poll(() => page.evaluate(() => document.body.dataset.screen), { timeout: 20_000 }).toBe(screen);
};

/** Lets the game's clock run until an hour of a day of this week, 1 Monday to 7 Sunday. */
async function until(page: Page, day: number, hour: number): Promise<void> {
  await page.evaluate(
    async ([days, hours]) => {
      const see = async () => (await fetch('/api/state')).json();
      const goal = (war: { start: number }) => war.start + ((days - 1) * 24 + hours) * 3_600_000;
      const { generation, war } = await see();
      await fetch('/api/action', {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({
          generation,
          requestId: crypto.randomUUID(),
          action: 'adminAdvance',
          hours: Math.ceil((goal(war) - war.now) / 3_600_000),
        }),
      });
      for (;;) {
        const { war: now } = await see();
        if (now.now >= goal(war)) return;
        await new Promise((resolve) => setTimeout(resolve, 200));
      }
    },
    [day, hour] as const,
  );
  await page.reload();
}

it('contains the outbreak, votes, reserves soldiers, fights and is paid', async () => {
  const context = await browser.newContext({ viewport: PHONE });
  const page = await context.newPage();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await page.goto(`${game.url}/#register`);
  await page.getByLabel('Nom du commandant').fill('Ann');
  await page.getByLabel('Mot de passe').fill('une longue phrase');
  await page.getByRole('button', { name: 'Fonder ma cité' }).click();
  await page.getByRole('button', { name: 'Rejoindre' }).first().click();
  await expect.poll(() => page.evaluate(() => document.body.dataset.screen), { timeout: 20_000 }).toBe('city');
  const admin = spawnSync(process.execPath, ['tools/admin.mjs', 'Ann'], {
    cwd: ROOT,
    env: { ...process.env, DATA_DIR: game.data },
  });
  expect(admin.status).toBe(0);

  await until(page, 3, 1);
  await open(page, 'war');
  await page.getByRole('link', { name: 'Foyers · prévoir la propagation et intervenir' }).click();
  const board = page.locator('#wm-fronts-panel');
  await board.locator('#ob-site-263').focus();
  await page.keyboard.press('ArrowLeft');
  await board.getByRole('button', { name: 'Traiter' }).click();
  const order = board.getByRole('button', { name: 'Confirmer · Traiter le 262 et voter' });
  // All thirteen sites and the confirmation are in view at once.
  const gap = () =>
    page.evaluate(() => {
      const place = (id: string) => document.getElementById(id)?.getBoundingClientRect();
      return place('ob-commit')!.top - place('ob-site-313')!.bottom;
    });
  await expect.poll(gap).toBeGreaterThanOrEqual(0);
  await order.click();
  await board.locator('#ob-result').getByText('Vote pour Convoi minier').waitFor();
  await board.getByText('2 / 3 ordres').waitFor();

  await until(page, 5, 12);
  await open(page, 'war');
  await page.getByText('Manche 1 ·').click();
  await page
    .getByLabel(/^Soldats\s· maximum/)
    .first()
    .fill('5');
  await page.getByRole('button', { name: 'Réserver ces soldats' }).first().click();
  await page.getByText('5 réservés').waitFor();

  await until(page, 6, 7);
  await open(page, 'war');
  await page.getByText('Tu as joué').waitFor();
  await page.locator('.vg-cell').nth(3).click();
  await page.getByLabel('Soldats à envoyer').fill('4');
  await page.getByText('+2 de puissance').waitFor();
  await page.getByRole('button', { name: 'Engager les troupes' }).click();
  await page.getByText('Garnison au secteur 263 · 4 unités').waitFor();

  await until(page, 7, 1);
  await page.setViewportSize(DESKTOP);
  await open(page, 'war');
  await page.getByText('Dernière récompense en or').waitFor();
  await page.getByRole('button', { name: 'Réparer les quartiers' }).click();
  await page.getByText('Opérations terminées pour cette période.').waitFor();
  await open(page, 'brief');
  await page.getByText('Bon retour, Ann').waitFor();
  await page.getByRole('button', { name: 'Marquer ce bilan comme lu' }).click();
  await page.getByText('Bilan de commandement').waitFor();
  expect(faults).toEqual([]);
  await context.close();
});
