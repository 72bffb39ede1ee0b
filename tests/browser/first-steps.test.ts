import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { DESKTOP, PHONE } from './game.ts';
import { browser, game, play, until } from './play.ts';

play();

/** How a player presses what the page shows, and leaves a dialog. */
interface Hand {
  press(control: Locator): Promise<void>;
  leave(page: Page): Promise<void>;
}

const finger: Hand = {
  press: (control) => control.tap(),
  // On its rim, away from the tab below: two quick taps on one place count as one.
  leave: (page) => page.locator('.vr-foot button').tap({ position: { x: 60, y: 20 } }),
};

const keyboard: Hand = {
  async press(control) {
    await control.waitFor();
    const keys = control.page().keyboard;
    for (let steps = 0; steps < 60; steps++) {
      if (await control.evaluate((element) => element === document.activeElement)) return keys.press('Enter');
      await keys.press('Tab');
    }
    throw new Error(`The Tab key does not lead to ${control}`);
  },
  leave: (page) => page.keyboard.press('Escape'),
};

interface Player {
  page: Page;
  hand: Hand;
  lang: 'fr' | 'en';
}

const reads = ({ page, lang }: Player, fr: string, en: string) =>
  page
    .getByText(lang === 'fr' ? fr : en)
    .first()
    .waitFor();

/** A control that can be pressed; nothing behind an open dialog can. */
const control = (page: Page, action: string) => page.locator(`[data-act="${action}"]:enabled:not([inert] *)`).first();

async function enter({ page, hand, lang }: Player): Promise<void> {
  await page.goto(`${game.url}/classic/`);
  await hand.press(page.locator('#nick'));
  await page.keyboard.type('Ann');
  await hand.press(page.locator('#generate'));
  await page.selectOption('#lang', lang);
  await hand.press(page.locator('main button.main'));
}

async function firstSteps(player: Player): Promise<void> {
  const { page, hand } = player;
  const press = (action: string) => hand.press(control(page, action));
  await enter(player);

  // The card at the foot of the city names the first step, which is the headquarters.
  await press('gdVisit');
  await press('build');
  await reads(player, 'Travaux en cours', 'Under construction');
  // Its button is gone, the keyboard is still in the dialog.
  await until(() => page.evaluate(() => !!document.activeElement!.closest('.vr-content'))).toBe(true);
  await hand.leave(page);
  await press('army');
  await press('train');
  await reads(player, 'en formation', 'in training');
  await hand.leave(page);

  // A look at a building costs nobody their place in the list.
  const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset.act);
  await press('buildings');
  await press('building');
  await until(focused).not.toBe('building');
  await hand.leave(page);
  await until(focused).toBe('building');
  await hand.leave(page);

  await press('world');
  await press('attack');
  await press('dispatch');
  await page.locator('canvas[data-art="battle"]').waitFor();
  await page.locator('.vr-verdict').waitFor();
  await hand.leave(page);
  await press('reports');
  await press('laneResult');
  await reads(player, 'Bilan du combat', 'Battle results');
  await hand.leave(page);
  await hand.leave(page);
}

it('a newcomer builds, trains, fights, reads the report, loses the link and goes on: by finger, and by keyboard alone', async () => {
  const players: Player[] = [
    { page: await browser.newPage({ viewport: PHONE, hasTouch: true }), hand: finger, lang: 'fr' },
    { page: await browser.newPage({ viewport: DESKTOP }), hand: keyboard, lang: 'en' },
  ];
  const errors: string[] = [];
  for (const { page } of players) page.on('pageerror', (error) => errors.push(String(error)));
  await Promise.all(players.map(firstSteps));

  await game.stop();
  await Promise.all(players.map((player) => reads(player, 'Reconnexion…', 'Reconnecting…')));
  await game.start();
  await Promise.all(
    players.map(async (player) => {
      const { page, hand } = player;
      await hand.press(control(page, 'base'));
      await hand.press(control(page, 'army'));
      await hand.press(control(page, 'train'));
      await reads(player, 'en formation', 'in training');
    }),
  );
  expect(errors).toEqual([]);
});
