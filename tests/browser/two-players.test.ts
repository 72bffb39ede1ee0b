/*
 * Plays one continuous story against a real server: two players sign in from browsers of their
 * own, the host is killed and started again, and a third page opens Ann's city with her code. The
 * steps build on each other, so their order matters: the code that Ann's sign-in returns is used
 * after the crash, and her first page stays open to show what the third one changes. Uncaught page
 * errors gather from the start and are looked at last.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lastSaved } from '../../host/fixture.ts';
import { DESKTOP, openBrowser, PHONE, signIn, startGame, type Game } from './game.ts';

let game: Game;
let browsers: Browser[];

beforeAll(async () => {
  game = await startGame();
  browsers = await Promise.all([openBrowser(), openBrowser()]);
});

afterAll(async () => {
  await Promise.all(browsers.map((browser) => browser.close()));
  await game.close();
});

const playing = (page: Page) => page.locator('#city.varrow-phone');
const banner = (page: Page) => page.locator('#linkStatus');

it('two players meet in one campaign, lose the host and find everything again', async () => {
  const [ann, bob] = await Promise.all([
    browsers[0]!.newPage({ viewport: PHONE }),
    browsers[1]!.newPage({ viewport: DESKTOP }),
  ]);
  const errors: string[] = [];
  for (const page of [ann, bob]) page.on('pageerror', (error) => errors.push(String(error)));

  const code = await signIn(ann, game.url, 'Ann');
  await playing(ann).waitFor();
  await signIn(bob, game.url, 'Bob', 'en');
  await playing(bob).waitFor();
  expect(await (await fetch(`${game.url}/healthz`)).json()).toMatchObject({ campaigns: 1, connections: 2 });

  // A crash: the pages say so, keep what they showed, and go on by themselves once the host is back.
  const now = Date.now();
  // SIGKILL leaves the host no moment to save, so the kill waits for a save later than `now`, when
  // both cities already exist.
  await expect.poll(() => lastSaved(game.data)).toBeGreaterThan(now);
  await game.stop('SIGKILL');
  // Ann plays in French and Bob signed in with `en`, hence two endings for one message.
  await expect.poll(() => banner(ann).textContent()).toMatch(/monde…$/);
  await expect.poll(() => banner(bob).textContent()).toMatch(/world…$/);
  await playing(ann).waitFor();
  await game.start();
  await expect.poll(() => banner(ann).textContent()).toBe('');
  await expect.poll(() => banner(bob).textContent()).toBe('');

  // Somewhere else, the code alone opens the same city.
  const elsewhere = await browsers[1]!.newPage({ viewport: PHONE });
  await elsewhere.goto(`${game.url}/classic/`);
  await elsewhere.fill('#nick', 'Annie');
  // Typed in capitals, the code still has to open the same city.
  await elsewhere.fill('#key', code.toUpperCase());
  await elsewhere.click('button.main');
  await playing(elsewhere).waitFor();
  await expect.poll(() => ann.locator('.vr-top').textContent()).toContain('Annie');

  // A code that opens nothing is refused for good, in words.
  await elsewhere.goto(`${game.url}/classic/`);
  await elsewhere.fill('#key', '0'.repeat(64));
  await elsewhere.click('button.main');
  await expect.poll(() => banner(elsewhere).textContent()).toContain('n’ouvre aucune cité');
  expect(errors).toEqual([]);
});
