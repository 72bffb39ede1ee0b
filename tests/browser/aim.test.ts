/** Screens change under a finger; its press still means what it came down on. */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { profile, testPhone } from '../../host/fixture.ts';
import { PHONE, signIn } from './game.ts';
import { browser, game, play, until } from './play.ts';

play();

const openPage = async (): Promise<Page> =>
  (await browser.newContext({ viewport: PHONE, hasTouch: true, isMobile: true })).newPage();

/** A finger comes down on a button; answers how it leaves. */
async function touch(button: Locator): Promise<() => Promise<unknown>> {
  // The middle of the button is worked out once, when the finger comes down: a box at x 20 with a
  // width of 100 is touched at x 70. The point stays there even if the page moves the button
  // later. A button that is not visible has no box, so callers wait for it first.
  const { x, y, width, height } = (await button.boundingBox())!;
  const page = button.page();
  // Playwright's tap() puts the finger down and lifts it in one go. Raw touch events over the
  // DevTools protocol leave time in between, in which the page can change.
  const hand = await page.context().newCDPSession(page);
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await hand.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  return () => hand.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('city: a tap on a list presses the entry that it meant, and one on a building nothing on the sheet that opens', async () => {
  const page = await openPage();
  /** Frames on their way to the page, while the test keeps them back. */
  let held: (() => void)[] | undefined;
  // Setting a handler on the server's side stops the automatic forwarding of its frames, so each
  // one goes through pass; what the page sends still reaches the server by itself. The route must
  // stand before signIn, since it catches only sockets opened after it.
  await page.routeWebSocket('**/classic/socket', (link) => {
    link.connectToServer().onMessage((frame) => {
      const pass = () => link.send(frame);
      if (held) held.push(pass);
      else pass();
    });
  });
  await signIn(page, game.url, 'Ann');
  const heading = page.locator('#vr-heading');
  await page.locator('[data-act=world]').tap();
  await page.locator('[data-act=front]').tap();
  const ann = page.locator('.vr-content [data-act=stronghold]').first();
  await until(() => ann.textContent()).toContain('Ann');
  // Holding back begins before Bob connects, so the frame that brings him into the list cannot
  // slip through early.
  held = [];
  const bob = testPhone(Number(new URL(game.url).port), profile('Bob', 'b'));
  await bob.until(({ me }) => me);
  await until(() => held!.length).toBeGreaterThan(0);
  const lift = await touch(ann);
  // The frames go out in the order they came, while the finger is still down.
  for (const pass of held) pass();
  held = undefined;
  // Another player comes first now.
  await until(() => ann.textContent()).toContain('Bob');
  await lift();
  await until(() => heading.textContent()).toBe('Quartier général');
  expect(await page.locator('.vr-content h2').first().textContent()).toBe('Ann');
  bob.socket.close();

  await page.locator('.vr-foot button').tap();
  await page.locator('.vr-foot button').tap();
  await page.locator('[data-act=base]').tap();
  // Before the town is drawn, nothing stands there.
  await until(async () => {
    await page.touchscreen.tap(90, 490);
    return heading.count();
  }).toBe(1);
  expect(await heading.textContent()).toBe('Serres');
});

test('main front: an answer that draws the page anew under a finger leaves it what it came down on', async () => {
  const page = await openPage();
  const asked: Route[] = [];
  // Intervals never fire in this page, so no repeated question gets between the requests that the
  // test answers one by one.
  await page.addInitScript(() => void (globalThis.setInterval = (() => 0) as never));
  await page.route('**/api/*', (route) => void asked.push(route));
  const next = async () => {
    await until(() => asked.length).toBeGreaterThan(0);
    return asked.shift()!;
  };
  const worlds = (...ids: number[]) => ({
    generation: 1,
    now: 1,
    user: 'Ann',
    profile: { avatar: 1, preferences: { language: 'fr', alerts: false, quietStart: '', quietEnd: '' } },
    worlds: ids.map((id) => ({ id, name: `Monde ${id}`, count: 1, joined: false })),
  });
  await page.goto(game.url);
  await (await next()).fulfill({ json: worlds(1, 2, 3) });
  const join = (id: number) => page.locator(`[data-action=join][data-world="${id}"]`);
  await join(1).tap();
  const order = await next();
  // The answer to the first join is still held back here. It will drop world 1 and redraw the list
  // while the finger rests on world 2.
  const lift = await touch(join(2));
  await order.fulfill({ json: worlds(2, 3) });
  await join(1).waitFor({ state: 'detached' });
  await lift();
  expect((await next()).request().postDataJSON()).toMatchObject({ action: 'join', world: 2 });
});
