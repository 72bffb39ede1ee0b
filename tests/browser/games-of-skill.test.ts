/** A game of skill against the real server: its last blow, its end, and a result whose first answer gets lost. */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { PHONE } from './game.ts';
import { beginDay, browser, foundCity, play, promote, state, until } from './play.ts';

play({ CLOCK: 'manual' });

/** An order whose answer is lost is sent once more by the page itself, and then by the player. */
const LOST = 4;

/**
 * A page whose clock waits for its frames. They come late on a busy machine, but impacts don't: whoever always runs to the
 * gold lane would sometimes miss it.
 */
async function openPatient(options: BrowserContextOptions): Promise<Page> {
  const context = await browser.newContext(options);
  await context.addInitScript(() => {
    const LONGEST_FRAME = 50;
    const time = performance.now.bind(performance);
    const frame = requestAnimationFrame.bind(globalThis);
    let last = time();
    let now = last;
    const tick = (): void => {
      const next = time();
      now += Math.min(LONGEST_FRAME, next - last);
      last = next;
      frame(tick);
    };
    frame(tick);
    performance.now = () => now;
    globalThis.requestAnimationFrame = (draw) => frame(() => draw(now));
  });
  return context.newPage();
}

/** The field at the moment when the last blow is told, and whether it moves in the next frames. */
const lastBlow = (page: Page) =>
  page.evaluate(async () => {
    const field = document.querySelector('.titan-game')!;
    const told = await new Promise<{ text: string | null; whole: boolean }>((resolve) => {
      const look = (): void => {
        const title = field.querySelector('.finale b');
        if (title) resolve({ text: title.textContent, whole: getComputedStyle(title).opacity === '1' });
      };
      new MutationObserver(look).observe(field, { childList: true, subtree: true });
    });
    const canvas = field.querySelector('canvas')!;
    const before = canvas.toDataURL();
    for (let frames = 0; frames < 10; frames++) await new Promise(requestAnimationFrame);
    const note = field.querySelector('[role=status]')!.textContent;
    return { ...told, note, moves: canvas.isConnected && canvas.toDataURL() !== before };
  });

it('a raid is fought by finger, and its result is sent again until it is confirmed, at last by itself', async () => {
  const page = await openPatient({ viewport: PHONE });
  await foundCity(page, 'Ann');
  // A titan's wounds last for a day.
  promote('Ann');
  await beginDay(page, 1);
  await page.evaluate(() => (location.hash = 'guide'));
  await page.getByRole('button', { name: 'La Tisseuse' }).click();
  const raid = page.locator('.titan-game');
  const shown = (mode: string) => page.locator(`.titan-game[data-mode=${mode}]`).waitFor();

  const tries: string[] = [];
  let look = () => {};
  const seen = new Promise<void>((resolve) => (look = resolve));
  await page.route('**/api/action', async (route, request) => {
    if (request.postDataJSON().action !== 'world.titanFinish') return route.continue();
    tries.push(request.postDataJSON().token);
    const response = await route.fetch();
    if (tries.length > LOST) return route.fulfill({ response });
    await seen;
    // The server has booked it, but the page never hears of it.
    await page.route('**/api/state', (poll) => poll.abort());
    await route.abort();
  });
  await raid.getByRole('button', { name: 'Combattre · 18 s' }).click();
  await shown('battle');
  const { world } = await state(page);
  // Runs to the gold lane as soon as a wave shows it.
  await page.evaluate(() => {
    const run = () => {
      const gold = document.querySelector('.titan-game [data-points="◆ 5"]:not([aria-pressed=true])');
      gold?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
      if (document.querySelector('.titan-game[data-mode=battle]')) requestAnimationFrame(run);
    };
    run();
  });
  expect(await lastBlow(page)).toEqual({
    text: '60 / 60',
    note: 'Enregistrement des 60 dégâts…',
    whole: false,
    moves: true,
  });
  look();
  await shown('unconfirmed');
  await raid.getByRole('button', { name: 'Renvoyer le résultat' }).click();
  await until(() => tries.length).toBe(LOST);
  await shown('unconfirmed');
  // It waits for its player while somebody else has come into the page.
  await page.unroute('**/api/state');
  await page.route('**/api/state', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), user: 'Bob', world } });
  });
  await page.locator('.vd-who').getByText('Bob').waitFor({ state: 'attached' });
  await page.unroute('**/api/state');
  await shown('lobby');
  await raid.getByText('60 dégâts cette fois · 60 ajoutés au total du monde. +5 or reçus.').waitFor();
  expect(new Set(tries).size).toBe(1);
  expect(tries).toHaveLength(LOST + 1);
});

it('a raid is fought by keys alone, loses nothing to a hidden page, and shows its whole end at once where nothing may move', async () => {
  const page = await openPatient({ viewport: PHONE, reducedMotion: 'reduce' });
  await foundCity(page, 'Noé');
  await page.evaluate(() => (location.hash = 'guide'));
  const opener = page.getByRole('button', { name: 'La Tisseuse' });
  await opener.focus();
  await page.keyboard.press('Enter');
  const focused = () => page.evaluate(() => document.activeElement!.textContent);
  await until(focused).toBe('Combattre · 18 s');
  const hide = (hidden: boolean) =>
    page.evaluate((value) => Object.defineProperty(document, 'hidden', { value, configurable: true }), hidden);
  await hide(true);
  await page.keyboard.press('Enter');
  await until(focused).toBe('Reprendre');
  await page.waitForTimeout(2000);
  await hide(false);
  expect(await page.locator('.titan-game [data-wave]').textContent()).toBe('Vague 1 / 12');
  await page.keyboard.press('Enter');
  await page.evaluate(() => {
    const run = () => {
      const lane = (which: string) => Number(document.querySelector<HTMLElement>(`.titan-game ${which}`)?.dataset.lane);
      const way = lane('[data-points="◆ 5"]') - lane('[aria-pressed=true]');
      const key = way > 0 ? 'ArrowRight' : 'ArrowLeft';
      if (way) document.dispatchEvent(new KeyboardEvent('keydown', { key }));
      if (document.querySelector('.titan-game[data-mode=battle]')) requestAnimationFrame(run);
    };
    run();
  });
  expect(await lastBlow(page)).toMatchObject({ text: '60 / 60', whole: true, moves: false });
  // Two players are enough for the whole raid.
  await until(focused).toBe('Entraînement');
  await page.keyboard.press('Escape');
  await until(() => opener.evaluate((button) => button === document.activeElement)).toBe(true);
});
