/** The war's scores: nothing may cover them or cut them off, whatever the day and the window, and Sunday tells them once. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { StateSnapshot } from '../../front/snapshot.ts';
import { SIZES } from './game.ts';
import { browser, foundCity, game, play, until } from './play.ts';

play();

/**
 * Left out, `infection` becomes 30 and `player` leaves the server's own id in place. `[7, 25, 12,
 * 31, 999]` is thus Sunday, 25 to 12, infection 31, seen by player 999.
 */
type Week = [day: number, own: number, rival: number, infection?: number, player?: number];

/** The longest scores of a week, and what its end makes of them. */
const WEEKS: Week[] = [
  [1, 100, 100],
  [6, 20, 20],
  [7, 40, 0],
  [7, 0, 40],
];

/** Lets a page's polls bring another week. */
const pretend = (page: Page, week: () => Week): Promise<unknown> =>
  page.route('**/api/state', async (route) => {
    // The server answers first and a few fields are overwritten, so the rest of the snapshot stays
    // real. `week` is a function because it is asked anew at each poll: a test changes its
    // variable, and the next answer follows.
    const response = await route.fetch();
    const body: StateSnapshot = await response.json();
    const [day, own, rival, infection = 30, player] = week();
    const world = (points: number) => ({ score: points, battle: points, effort: [1], infection });
    if (player) Object.assign(body.player!, { id: player });
    if (body.war) {
      Object.assign(body.war, { day });
      Object.assign(body.war.self, world(own));
      Object.assign(body.war.enemy, world(rival));
    }
    await route.fulfill({ response, json: body });
  });

/** Words of both worlds of which a corner or the middle lies under something else, or beyond the edge. */
const hidden = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const seen = (node: Node, side: Element): boolean => {
      // `elementFromPoint` knows nothing outside the window, so the text has to be scrolled into
      // it first.
      node.parentElement!.scrollIntoView({ block: 'center' });
      const range = document.createRange();
      range.selectNodeContents(node);
      return [...range.getClientRects()].every(({ left, right, top, bottom }) =>
        [left + 1, (left + right) / 2, right - 1].every((x) => {
          const hit = document.elementFromPoint(x, (top + bottom) / 2);
          // Beyond the window's edge there is no hit, and `undefined` never equals the side:
          // cut-off text fails like covered text. A picture counts as a cover even when it belongs
          // to the same side.
          return hit?.closest('.vg-side') === side && !hit.matches('.pic');
        }),
      );
    };
    return [...document.querySelectorAll('.vg-side')].flatMap((side) => {
      const faults: string[] = [];
      const texts = document.createTreeWalker(side, NodeFilter.SHOW_TEXT);
      while (texts.nextNode()) if (!seen(texts.currentNode, side)) faults.push(texts.currentNode.textContent!);
      return faults;
    });
  });

it('covers no score, be the week young, won or lost, from small phones to desktops', async () => {
  const context = await browser.newContext({ reducedMotion: 'reduce' });
  const page = await context.newPage();
  await foundCity(page, 'Ann');
  let week = WEEKS[0]!;
  await pretend(page, () => week);

  const faults: string[] = [];
  // The loop assigns the outer `week`, the very variable that the route reads; a `const` here
  // would leave the polls at the first week.
  for (week of WEEKS) {
    await page.goto(`${game.url}/#war`);
    // A new hash alone loads no new page, so the reload makes it start afresh with this week.
    await page.reload();
    await until(() => page.locator('.vg-side').count()).toBe(2);
    for (const size of [{ width: 320, height: 568 }, ...SIZES]) {
      await page.setViewportSize(size);
      // A fault reads like `6 20 20, 320 × 568: 20`: the week, the window and the hidden words.
      for (const text of await hidden(page)) faults.push(`${week.join(' ')}, ${size.width} × ${size.height}: ${text}`);
    }
  }
  expect(faults).toEqual([]);
  // A poll may still be on its way through the route when the context closes; its failure is not
  // the test's.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await context.close();
});

it('tells Sunday’s result once, with what polls have brought meanwhile', async () => {
  const context = await browser.newContext();
  const page = await context.newPage();
  await foundCity(page, 'Bob');
  let week: Week = [7, 25, 12, 30];
  await pretend(page, () => week);
  // Opened in the background, by a page that has not shown the day yet.
  await page.addInitScript(() => Object.defineProperty(document, 'hidden', { value: true, configurable: true }));
  // From the game's own address, `#war` would be a mere change of hash, and the init script runs
  // only when a document is created.
  await page.goto('about:blank');
  await page.goto(`${game.url}/#war`);
  await page.locator('.vg-side.own.winner').waitFor();
  // The property can be defined again because the init script left it configurable. Changing it
  // fires nothing, so the event has to be sent by hand.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: false });
    document.dispatchEvent(new Event('visibilitychange'));
  });

  // The crown falls: both scores stand, whatever comes.
  await page.locator('.vg-falling').waitFor({ state: 'attached' });
  week = [7, 25, 12, 31];
  // A handle leaves the set in the page, where the observer goes on filling it until it is read
  // below.
  const shown = await page.evaluateHandle(() => {
    const scores = new Set<string | null | undefined>();
    const note = () => scores.add(document.querySelector('.own .score b')?.lastChild?.textContent);
    new MutationObserver(note).observe(document.getElementById('app')!, { childList: true, subtree: true });
    document.dispatchEvent(new Event('visibilitychange'));
    return scores;
  });
  await page.locator('.vg-side.own.winner').getByText('Infection 31').waitFor();
  // One entry means that no other number, and no missing score, was noted at any change. An
  // observer that noted nothing would give an empty list and fail, too.
  expect(await shown.evaluate((scores) => [...scores])).toEqual(['25']);

  // The first init script still runs at each load, so this one has to make the page visible again.
  await page.addInitScript(() => Object.defineProperty(document, 'hidden', { value: false }));
  await page.reload();
  await page.locator('.vg-side.own').waitFor();
  expect(await page.locator('.tally').count()).toBe(0);

  // Somebody else plays on the same device.
  week = [7, 25, 12, 31, 999];
  // Day and scores are as before and only the player's id differs, yet the crown has to fall
  // again.
  await page.reload();
  await page.locator('.vg-falling').waitFor({ state: 'attached' });
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await context.close();
});
