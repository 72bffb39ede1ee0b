/** The main front in windows where words are tight, from snapshots that stand still. */
import { expect, it } from 'vitest';
import { snapshotOf } from '../../front/fixture.ts';
import { screenKeys } from '../../front/shell/screens.ts';
import { DESKTOP } from './game.ts';
import { browser, game, play, screen, until } from './play.ts';

// The server is needed for the pages themselves; the answers under `/api/` are made up in each
// test.
play();

/** Small phones, a tablet, and the lowest and narrowest window with the rail at its side. */
const TIGHT = [
  { width: 320, height: 640 },
  { width: 360, height: 640 },
  { width: 768, height: 954 },
  { width: 911, height: 417 },
];

it.each(['noWorld', 'leader', 'saturday', 'sunday'] as const)('no screen breaks a word in two (%s)', async (state) => {
  const s = snapshotOf(state);
  const context = await browser.newContext({ reducedMotion: 'reduce' });
  // The state is the same at each poll, and other calls get an error, so nothing can redraw the
  // page with new words while it is measured.
  await context.route('**/api/*', (route) =>
    route.fulfill({ json: route.request().url().includes('/api/state') ? s : { error: 'Rien' } }),
  );
  const page = await context.newPage();
  const faults: string[] = [];
  for (const key of screenKeys(s).filter((one) => one !== 'city' && one !== 'admin')) {
    await page.goto(`${game.url}/#${key}`);
    await until(() => screen(page)).toBe(key);
    await page.locator('main:not(.waiting) :is(h1, h2)').first().waitFor({ state: 'attached' });
    // Another font has other widths: words measured before the fonts are there could break, or
    // hold, by accident.
    await page.evaluate(() => document.fonts.ready);
    for (const size of TIGHT) {
      await page.setViewportSize(size);
      // A fault starts with the window's width and the screen's key, as in `320 war` and then the
      // word.
      faults.push(...(await page.evaluate(brokenWords)).map((word) => `${size.width} ${key} ${word}`));
    }
  }
  expect(faults).toEqual([]);
  await context.close();
});

it('a land keeps its name whole beside its holder’s', async () => {
  const s = snapshotOf('leader');
  const context = await browser.newContext({ viewport: DESKTOP, reducedMotion: 'reduce' });
  await context.route('**/api/*', (route) => route.fulfill({ json: s }));
  const page = await context.newPage();
  await page.goto(`${game.url}/#map`);
  const number = page.getByRole('spinbutton', { name: 'Numéro de secteur' });
  const faults: string[] = [];
  // Lands without an owner have no holder's name to compete for the room.
  const held = s.social!.territories!.filter(({ owner }) => owner);
  for (const { id, name } of held.slice(0, 12)) {
    await number.fill(String(id));
    await number.press('Enter');
    // Without waiting for this very name, the heading of the land before would be measured again.
    await page
      .locator('.wm-place h3')
      .and(page.getByRole('heading', { name, exact: true }))
      .waitFor();
    faults.push(...(await page.evaluate(brokenWords)));
  }
  expect(faults).toEqual([]);
  // Without any held land the loop would check nothing and the test would pass.
  expect(held).not.toEqual([]);
  await context.close();
});

/** Runs in the page: words of which one part stands below the other. */
function brokenWords(): string[] {
  // The function is sent to the page as text, so it may use nothing from this module.
  const found: string[] = [];
  // What lies in a closed fold has no boxes to measure.
  for (const fold of document.querySelectorAll('main details')) fold.setAttribute('open', '');
  const range = document.createRange();
  const texts = document.createTreeWalker(document.querySelector('main')!, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (!text.parentElement!.checkVisibility() || text.parentElement!.closest('.unseen')) continue;
    // Runs of two letters or more; digits, hyphens and apostrophes end a word, so a line may well
    // break after a hyphen.
    for (const { 0: word, index } of text.data.matchAll(/\p{L}{2,}/gu)) {
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      // A range has a box for each line it touches. Tops are compared in steps of 6 pixels: 100
      // and 101 both give 17, one line, while 100 and 118 give 17 and 20, two lines. Boxes without
      // width show nothing and are left out.
      const lines = new Set(
        [...range.getClientRects()].filter(({ width }) => width).map(({ top }) => Math.round(top / 6)),
      );
      if (lines.size > 1) found.push(word);
    }
  }
  return found;
}
