/** The map of the main front's world, with the real server: soldiers leave, are sent elsewhere and turn back. */
import { expect, it } from 'vitest';
import type { StateSnapshot } from '../../front/snapshot.ts';
import { PHONE } from './game.ts';
import { browser, game, order, play, state, until, untilTold } from './play.ts';

play();

const soldiers = ({ world, player }: StateSnapshot) => ({
  free: world!.available,
  away: world!.armies.filter((army) => army.player === player!.id).map(({ phase, count }) => `${phase} ${count}`),
});

it('a march is sent, followed, sent elsewhere and called back, while snapshots leave the player alone', async () => {
  const page = await (await browser.newContext({ viewport: PHONE })).newPage();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await page.goto(game.url);
  await order(page, { action: 'register', name: 'Maud', password: 'une longue phrase' });
  await order(page, { action: 'join', world: 1 });
  await order(page, { action: 'social.create', name: 'Les Lampes' });
  await page.goto(`${game.url}/#map`);
  await page.reload();
  // The new city tells of its soldiers once it is awake.
  await untilTold(page, ({ world }) => world!.available).toBeGreaterThan(0);
  const { free } = soldiers(await state(page));

  await page.getByRole('button', { name: 'Conquérir' }).click();
  await page.getByRole('button', { name: 'Ordres · 3 manches' }).click();
  await page.getByRole('button', { name: /^Percée Contre/ }).click();
  await page.getByLabel('Plus de soldats').click();
  // The next snapshot replaces the whole markup.
  const clock = () => page.locator('.wm-stage').getAttribute('data-wm-clock');
  const before = await clock();
  await until(clock).not.toBe(before);
  expect(await page.getByLabel('Soldats à mobiliser').inputValue()).toBe('7');
  await page.getByText('Percée · Équilibre · Équilibre').waitFor();
  await page.getByRole('button', { name: 'Conquérir ›' }).click();

  const strip = page.locator('.wm-pursuit');
  await strip.getByText('En marche').waitFor();
  expect(soldiers(await state(page))).toEqual({ free: free - 7, away: ['out 7'] });

  await strip.getByRole('button', { name: 'Redéployer' }).click();
  await page.getByText('Touche la destination sur la carte.').waitFor();
  const { x, y, width, height } = (await page.locator('.wm-canvas').boundingBox())!;
  const target = await strip.locator('.wm-route b').textContent();
  // A tap far from the army chooses another land than the one it marches to.
  await page.mouse.click(x + 30, y + height / 2 + 20);
  expect(width).toBe(PHONE.width);
  await page.getByRole('button', { name: /^Redéployer ici/ }).click();
  await until(() => strip.locator('.wm-route b').textContent()).not.toBe(target);

  // A page that has just come follows the army at once; links open what they speak of all the same.
  await page.goto(`${game.url}/#war`);
  await page.reload();
  await page.getByRole('link', { name: /^Foyers · prévoir/ }).click();
  // The keyboard and who listens are there too.
  await until(() => page.evaluate(() => !!document.activeElement!.closest('#wm-fronts-panel'))).toBe(true);
  await page.locator('#wm-fronts-panel').getByText('← Retour').click();
  await strip.getByText('En marche').waitFor();

  await page.locator('.wm-tools').getByRole('button', { name: 'Armées' }).click();
  await page.getByRole('button', { name: 'Rappeler' }).click();
  await untilTold(page, soldiers).toEqual({ free: free - 7, away: ['return 7'] });
  expect(faults).toEqual([]);
});
