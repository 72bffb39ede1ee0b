/** The war's scores: nothing may cover them or cut them off, whatever the day and the window. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { WarState } from '../../front/snapshot.ts';
import { SIZES } from './game.ts';
import { browser, foundCity, game, play, until } from './play.ts';

play();

/** The longest scores of a week, and what its end makes of them. */
const WEEKS: [day: number, own: number, rival: number][] = [
  [1, 100, 100],
  [6, 20, 20],
  [7, 40, 0],
  [7, 0, 40],
];

/** Words of both worlds of which a corner or the middle lies under something else, or beyond the edge. */
const hidden = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const seen = (node: Node, side: Element): boolean => {
      node.parentElement!.scrollIntoView({ block: 'center' });
      const range = document.createRange();
      range.selectNodeContents(node);
      return [...range.getClientRects()].every(({ left, right, top, bottom }) =>
        [left + 1, (left + right) / 2, right - 1].every((x) => {
          const hit = document.elementFromPoint(x, (top + bottom) / 2);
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
  await page.route('**/api/state', async (route) => {
    const response = await route.fetch();
    const body: { war?: WarState } = await response.json();
    const [day, own, rival] = week;
    const world = (points: number) => ({ score: points, battle: points, effort: [1] });
    if (body.war) {
      Object.assign(body.war, { day });
      Object.assign(body.war.self, world(own));
      Object.assign(body.war.enemy, world(rival));
    }
    await route.fulfill({ response, json: body });
  });

  const faults: string[] = [];
  for (week of WEEKS) {
    await page.goto(`${game.url}/#war`);
    await page.reload();
    await until(() => page.locator('.vg-side').count()).toBe(2);
    for (const size of [{ width: 320, height: 568 }, ...SIZES]) {
      await page.setViewportSize(size);
      for (const text of await hidden(page)) faults.push(`${week.join(' ')}, ${size.width} × ${size.height}: ${text}`);
    }
  }
  expect(faults).toEqual([]);
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await context.close();
});
