/** The main front's page against a server that answers when and what the test wants. */
import type { Page, Request, Route } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PHONE } from './game.ts';
import { browser, game, hear, markFilled, play, screen, until } from './play.ts';

play();
let page: Page;
/** What the page asks, in order; each waits for `answer`. */
let asked: { request: Request; route: Route }[];
// Each test gets a browser context of its own, so cookies, storage and history don't pass from one
// to the next. The init script and the route are set up before the first `goto`, and both hold for
// later loads of the same page too, which the tests with a reload rely on.
beforeEach(async () => {
  page = await (await browser.newContext({ viewport: PHONE, hasTouch: true })).newPage();
  asked = [];
  // The page asks when the test wants it, and never by itself.
  await page.addInitScript(() => void (globalThis.setInterval = (() => 0) as never));
  // The handler stores the request and leaves it open. It stays pending until a test fulfils or
  // aborts its route, and that is how a test decides which of two answers arrives first.
  await page.route('**/api/*', (route, request) => void asked.push({ request, route }));
});
afterEach(() => page.context().close());

/**
 * Takes the oldest question off the queue, after waiting for one if the queue is empty. Every
 * question a test expects has to be taken here, or the following call returns it instead of the
 * one meant.
 */
const next = async () => {
  await until(() => asked.length).toBeGreaterThan(0);
  return asked.shift()!;
};
const signedOut = { generation: 1, now: 1, inviteOnly: true };
/**
 * `more` is spread last, so it wins over the defaults, and it replaces whole values: a `worlds`
 * given there stands for the full list, not for an addition to it.
 */
const signedIn = (more = {}) => ({
  ...signedOut,
  user: 'Ann',
  profile: { avatar: 1, preferences: { language: 'fr', alerts: false, quietStart: '', quietEnd: '' } },
  worlds: [{ id: 1, name: 'Valbrume', count: 1, joined: false }],
  ...more,
});
/**
 * Fulfils the held request from the test itself, so nothing reaches the real server. The build
 * header is sent just when a build is named.
 */
const answer = async ({ route }: { route: Route }, json: object, status = 200, build = '') =>
  route.fulfill({ json, status, headers: build ? { 'x-varrow-build': build } : {} });
/** A newer question would make the first answer stale, so it has to be shown before the page asks again. */
const shown = () => page.locator('.vd-who b').waitFor();
/**
 * With `setInterval` disabled above, this event is how a test brings the page to ask for news.
 */
const poll = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));

it('an order overtakes a poll, goes out once, and its answer holds', async () => {
  await page.goto(game.url);
  await answer(await next(), signedIn());
  await shown();
  await page.evaluate(() => (location.hash = 'profile'));

  await poll();
  // The poll has to be taken off the queue here, unanswered, so that the next entry is the order.
  // It is answered further down, after the order, to arrive out of turn.
  const late = await next();
  await page.getByLabel('Mot de passe').fill('ein langes Wort');
  // A trial click waits until the button could be clicked and doesn't press it; the real press
  // follows.
  await page.getByText('Générer un nouveau code').click({ trial: true });
  await page.getByText('Générer un nouveau code').click();
  await page.getByRole('button', { name: 'Remplacer' }).click();
  const order = await next();
  // Matches a part of the body, so further fields that the page sends along don't matter here.
  expect(order.request.postDataJSON()).toMatchObject({
    action: 'recoveryCode',
    generation: 1,
    password: 'ein langes Wort',
  });
  // While it is on its way, neither a second press nor a poll leaves.
  await page.getByText('Déconnecter les autres appareils').click();
  await poll();
  expect(await page.locator('#app').getAttribute('aria-busy')).toBe('true');

  // The newer question is answered first. The older poll then says that nobody is signed in, and
  // if the page believed it, Ann's name would be gone at the end.
  await answer(order, signedIn({ recoveryCode: 'ABCD', worlds: [{ id: 1, name: 'Neuf', count: 2, joined: false }] }));
  await page.locator('#secret[open]').getByText('ABCD').waitFor();
  await answer(late, signedOut);
  await page.getByText('J’ai conservé le code').click();
  // Closing has to empty the element as well as hide it, so that the code doesn't stay in the
  // document.
  await until(() => page.locator('#secret code').textContent()).toBe('');
  expect(await page.locator('#app').getAttribute('aria-busy')).toBeNull();
  expect(await page.locator('.vd-who b').textContent()).toBe('Ann');
  // An empty queue shows that the second press and the second poll were dropped, not just put off
  // until the order was answered.
  expect(asked).toEqual([]);
});

it('a refusal keeps what was typed and is shown as text; a lost line is told once, and its return', async () => {
  await page.goto(`${game.url}/#register`);
  await answer(await next(), signedOut);
  // A name of three blanks counts as none: pressing the button leaves the field empty and sends
  // nothing, hence '' and 0 below.
  await page.fill('[name=name]', '   ');
  await page.fill('[name=invitation]', 'abc');
  await page.fill('[name=password]', 'ein langes Wort');
  await page.click('.go');
  expect([await page.inputValue('[name=name]'), asked.length]).toEqual(['', 0]);
  await page.fill('[name=name]', 'Ann');
  await page.click('.go');
  const order = await next();
  expect(order.request.postDataJSON()).toMatchObject({ action: 'register', name: 'Ann', invitation: 'abc' });
  await answer(order, { error: '<b>Ce nom</b> est pris.' }, 409);
  // The text is looked for with its tags written out. Had the page taken the answer as markup,
  // there would be a bold "Ce nom" and no such text.
  await page.getByText('<b>Ce nom</b> est pris.', { exact: true }).waitFor();
  expect(await page.inputValue('[name=name]')).toBe('Ann');

  await poll();
  await (await next()).route.abort();
  await hear(page, 'Serveur inaccessible');
  await poll();
  await answer(await next(), signedOut);
  await hear(page, 'Connexion rétablie');
  // The password has by now outlived a refusal, a lost poll and a fresh answer.
  expect(await page.inputValue('[name=password]')).toBe('ein langes Wort');

  // The address of the form gives way to the first screen of the new state.
  await page.click('.go');
  // When only an answer is lost, the order is asked for once more under its own id, without a word.
  const lost = await next();
  await lost.route.abort();
  const again = await next();
  // The whole body is compared, so a retry that differed in any field, its id included, would fail
  // here.
  expect(again.request.postDataJSON()).toEqual(lost.request.postDataJSON());
  await answer(again, signedIn());
  await page.getByText('Choisis ton monde').waitFor();
  // Without this, the address would still name the registration form although Ann is signed in.
  expect(new URL(page.url()).hash).toBe('');
});

it('the next form takes over what somebody has typed, and nothing that the browser filled in', async () => {
  await page.goto(`${game.url}/#login`);
  await answer(await next(), signedOut);
  await page.fill('[name=name]', 'Ann');
  await page.fill('[name=password]', 'ein langes Wort');
  // Reads every input in document order, so the comparisons below check the number and order of
  // the fields too. The registration form has the invitation between name and password, which
  // gives the '' in the middle.
  const values = () =>
    page.locator('input').evaluateAll((fields) => fields.map((field) => 'value' in field && field.value));
  const follow = async (link: string, form: string) => {
    await page.getByRole('link', { name: link }).click();
    await until(() => screen(page)).toBe(form);
    return values();
  };
  expect(await follow('Créer un compte', 'register')).toEqual(['Ann', '', 'ein langes Wort']);
  expect(await follow('J’ai déjà un compte', 'login')).toEqual(['Ann', 'ein langes Wort']);

  // From here the password counts as put there by the browser. It stays behind on the way to the
  // other form, while the typed name goes along.
  await markFilled(page, '[name=password]');
  expect(await follow('Créer un compte', 'register')).toEqual(['Ann', '', '']);
});

it('an open recovery code closes when another player comes into the page, and not before', async () => {
  await page.goto(game.url);
  await answer(await next(), signedIn({ recoveryCode: 'ABCD' }));
  const code = page.locator('#secret code');
  await code.waitFor();
  await poll();
  // This answer carries no `recoveryCode`. Its absence must not close the dialog, since the user
  // is still Ann.
  await answer(await next(), signedIn({ announcement: 'Neuf' }));
  // Waiting for the announcement proves that the answer has been drawn before the code is checked.
  // Being attached is enough, as the text needn't be visible.
  await page.getByText('Neuf').first().waitFor({ state: 'attached' });
  expect(await code.textContent()).toBe('ABCD');
  await poll();
  await answer(await next(), signedIn({ user: 'Bob' }));
  await code.waitFor({ state: 'hidden' });
  // `textContent` also reads hidden elements, so this tells an emptied code from one that is
  // merely out of sight.
  await until(() => code.textContent()).toBe('');
});

it('what a stopping server did not read is sent to the next one, which hears nothing twice', async () => {
  await page.goto(`${game.url}/#profile`);
  await answer(await next(), signedIn());
  await page.getByText('Déconnecter les autres appareils').click();
  const unread = await next();
  await answer(unread, { error: 'Service Unavailable', message: 'Service Unavailable', statusCode: 503 }, 503);
  // The order fails in two ways, first with a 503 and then with a broken connection. The third
  // request is compared with the first: the same body lets a server recognise a repetition.
  await (await next()).route.abort();
  const again = await next();
  expect(again.request.postDataJSON()).toEqual(unread.request.postDataJSON());
  await answer(again, signedIn());
  await hear(page, 'Action enregistrée');
});

it('a new build loads the page again once, after what is being written and what is open', async () => {
  await page.goto(`${game.url}/#register`);
  // `timeOrigin` is set anew with each load of a document, so an equal value means that the page
  // has not been loaded again.
  const loaded = () => page.evaluate(() => performance.timeOrigin);
  const first = await loaded();
  // The first answer names the build that the page itself carries, which gives no cause for a
  // reload.
  await answer(await next(), signedOut, 200, (await page.locator('html').getAttribute('data-build'))!);
  await page.fill('[name=name]', 'Ann');
  // The field loses the focus, so what holds the reload back afterwards is the text in it and not
  // the cursor.
  await page.locator('[name=name]').blur();
  const offer = async (announcement: string) => {
    await poll();
    await answer(await next(), { ...signedOut, announcement }, 200, 'newer');
  };
  await offer('1');
  await offer('2');
  expect([await page.inputValue('[name=name]'), await loaded()]).toEqual(['Ann', first]);

  await page.fill('[name=name]', '');
  // With the field empty, nothing is being written any more, and this third offer brings the
  // reload. The next question in the queue is then that of the newly loaded page.
  await offer('3');
  // The same old page comes back, from somebody's cache.
  await answer(await next(), signedOut, 200, 'newer');
  // The field is emptied so that no text can be the reason why offers 4 and 5 pass without another
  // reload.
  await page.fill('[name=name]', '');
  const second = await loaded();
  expect(second).toBeGreaterThan(first);
  await offer('4');
  await offer('5');
  expect(await loaded()).toBe(second);
});

it('a screen is not replaced under a finger', async () => {
  await page.goto(`${game.url}/#profile`);
  await answer(await next(), signedIn());
  await page.getByText('Déconnecter les autres appareils').hover();
  await page.mouse.down();
  await poll();
  const news = await next();
  await answer(news, signedIn({ announcement: 'Neuf' }));
  // The answer must have arrived in full, and two frames must have passed, before the button is
  // released. Otherwise the page might have had no chance to draw, and the test would prove
  // nothing.
  await (await news.request.response())!.finished();
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
  await page.mouse.up();
  // A browser sends the click to a button when press and release hit the same element. Had the
  // screen been redrawn in between, no order would leave.
  expect((await next()).request.postDataJSON().action).toBe('logoutOther');
});

it('a new game loads the page anew and says why', async () => {
  await page.goto(`${game.url}/#profile`);
  await answer(await next(), signedIn());
  await shown();
  await poll();
  await answer(await next(), signedIn({ generation: 2, restarted: true }));
  // Generation 2 after 1 makes the page load anew, so a second question comes, and this answers it
  // without `restarted`. The reason still has to be told after the reload.
  await answer(await next(), signedIn({ generation: 2 }));
  await hear(page, 'Partie réinitialisée · Sauvegarde dans Administration');
  expect(new URL(page.url()).hash).toBe('');
});

it('a second tap presses nothing that the first one uncovered, and Back closes the menu, not the screen below', async () => {
  // Opened straight there, as by a shortcut.
  await page.goto(`${game.url}/#profile`);
  await answer(await next(), signedIn());
  await shown();
  const menu = page.getByRole('button', { name: 'Menu du jeu' });
  const away = page.locator('#vd-hub [data-close-hub]');

  await menu.tap();
  // The box is measured while the menu is open, as a hidden element has none. Both taps then go to
  // fixed coordinates, whatever lies there by that time.
  const { x, y } = (await away.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + 40, y + 20);
  const below = () =>
    page.evaluate(([x, y]) => document.elementFromPoint(x!, y!)!.closest('nav')?.className, [x + 40, y + 20]);
  // Both taps are sent without waiting for the effect of the first.
  await Promise.all([tap(), tap()]);
  await away.waitFor({ state: 'hidden' });
  // Shows that the test means something: under the tapped point there is indeed the navigation,
  // which a second tap could have pressed.
  expect(await below()).toBe('vd-rail');
  expect(await page.evaluate(() => location.hash)).toBe('#profile');

  await menu.tap();
  await page.evaluate(() => history.back());
  await away.waitFor({ state: 'hidden' });
  await until(() => page.evaluate(() => [location.hash, document.body.dataset.screen])).toEqual([
    '#profile',
    'profile',
  ]);
  // The menu used up the first Back. This one leaves the profile for the worlds, although the page
  // was opened straight at the profile.
  await page.goBack();
  await until(() => page.evaluate(() => document.body.dataset.screen)).toBe('worlds');
});

it('the open menu keeps the keyboard’s place when a poll draws the page anew', async () => {
  await page.goto(`${game.url}/#profile`);
  await answer(await next(), signedIn());
  await page.getByRole('button', { name: 'Menu du jeu' }).click();
  const away = page.locator('#vd-hub [data-close-hub]');
  await away.focus();
  await poll();
  await answer(await next(), signedIn({ announcement: 'Bonjour' }));
  await page.locator('#vd-hub').getByText('Bonjour').waitFor();
  // The locator looks the button up again, so a newly drawn one counts as well, provided that it
  // has the focus.
  expect(await away.evaluate((button) => button === document.activeElement)).toBe(true);
});

it('quick taps on a button that counts all count, and none of them confirms what the first one asked about', async () => {
  await page.goto(game.url);
  await answer(await next(), signedIn());
  await shown();
  // Puts a button over the whole page that shows the next text at each click it receives, and
  // "Fin" when none is left. The first text is used up at once, so three counted clicks lead from
  // "Encore 3" to "Fin".
  const show = (words: string[]) =>
    page.evaluate((texts) => {
      const button = document.createElement('button');
      button.style.cssText = 'position:fixed;inset:0;z-index:9999';
      const say = () => void (button.textContent = texts.shift() ?? 'Fin');
      button.addEventListener('click', say);
      say();
      document.body.append(button);
    }, words);
  // Both rows get three quick taps. In the first the texts differ by their number alone, and all
  // three count. In the second the first tap turns "Supprimer" into "Confirmer", and the other two
  // must not get through.
  for (const [y, words, end] of [
    [300, ['Encore 3', 'Encore 2', 'Encore 1'], 'Fin'],
    [600, ['Supprimer', 'Confirmer', 'Supprimé'], 'Confirmer'],
  ] as const) {
    await show([...words]);
    // The button of the first round stays in the document; the one added last lies on top and is
    // the one tapped.
    const button = page.locator('body > button').last();
    for (let n = 0; n < 3; n++) await page.touchscreen.tap(100, y);
    await until(() => button.textContent()).toBe(end);
  }
});
