/*
 * Drives the sign-in page and the way from there into the game, in a real browser against the
 * running server. Tests of the form fill in a name and a code, press the main button and read the
 * profile that the page leaves in sessionStorage for the next one. Others go on to player.html and
 * wait for the phone to appear, also for a friend who was given the address and for a script that
 * fails at first. The last looks at what a browser needs to install the game.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, it } from 'vitest';
import { PHONE, signIn } from './game.ts';
import { browser, game, play } from './play.ts';

play();
let page: Page;
// A new context has storage of its own, so no test finds the name or code of the one before.
beforeEach(async () => {
  page = await (await browser.newContext({ viewport: PHONE })).newPage();
});

/**
 * With nothing stored the text 'null' is parsed, which gives null.
 */
const stored = () => page.evaluate(() => JSON.parse(sessionStorage.getItem('classicProfile') ?? 'null'));

it('the sign-in page takes a valid name and knows which code it made', async () => {
  await page.goto(`${game.url}/classic/`);
  const code = 'AB'.repeat(32);
  await page.fill('#nick', ' <b>');
  await page.fill('#key', code);
  await page.click('button.main');
  expect(await page.getByRole('alert').textContent()).toBe('Choisis un pseudo valide.');
  expect(await stored()).toBeNull();

  // Declining keeps the code that is there.
  page.once('dialog', (dialog) => dialog.dismiss());
  await page.click('#generate');
  expect(await page.inputValue('#key')).toBe(code);

  // Enters the game, reads the profile there and comes back to the form. sessionStorage outlasts
  // these page changes because they stay in one tab and on one origin.
  const enter = async (name: string) => {
    await page.fill('#nick', name);
    await page.click('button.main');
    await page.waitForURL('**/player.html*');
    const profile = await stored();
    await page.goto(`${game.url}/classic/`);
    return profile;
  };
  // The blanks around the name are gone and the capitals of the code are lowered. A code that was
  // typed, not made by the page, gives create: false.
  expect(await enter(' Ann ')).toEqual({ name: 'Ann', key: code.toLowerCase(), create: false });
  expect(await page.inputValue('#nick')).toBe('Ann');

  // Somebody else on the same device would enter her city under his own name.
  await page.fill('#nick', 'Bob');
  await page.click('button.main');
  await page.getByText('Cette cité appartient à Ann. Y entrer comme Bob ?').waitFor();
  await page.getByRole('button', { name: 'Retour' }).click();
  expect(await stored()).toMatchObject({ name: 'Ann' });
  await page.click('button.main');
  await page.getByRole('button', { name: 'Entrer', exact: true }).click();
  await page.waitForURL('**/player.html*');
  expect(await stored()).toMatchObject({ name: 'Bob', key: code.toLowerCase() });
  await page.goto(`${game.url}/classic/`);
  // No question comes this time, as the code now belongs to Bob; if one did, enter would wait in
  // vain for player.html.
  expect(await enter('Bob')).toMatchObject({ name: 'Bob' });

  // The handler has to be there before the click, because Playwright dismisses a dialog that
  // nobody listens for.
  page.once('dialog', (dialog) => dialog.accept());
  await page.click('#generate');
  const made = await page.inputValue('#key');
  expect(made).toMatch(/^[0-9a-f]{64}$/);
  expect(await enter('Ann')).toEqual({ name: 'Ann', key: made, create: true });
});

it('the sign-in page speaks the language that is chosen there, and French again', async () => {
  await page.goto(`${game.url}/classic/`);
  const french = await page.locator('body').innerText();
  await page.selectOption('#lang', 'en');
  await page.click('#generate');
  const english = await page.locator('body').innerText();
  // Blank lines and names that read alike in both languages are left out; every other French line
  // must be gone from the English page.
  for (const line of french.split('\n').filter((text) => text.trim() && !/^(Tarrowen|Français|English)$/.test(text)))
    expect(english).not.toContain(line);
  expect(english).toContain('Hide the code');
  await page.click('#show');
  await page.selectOption('#lang', 'fr');
  expect(await page.locator('body').innerText()).toBe(french);
});

it('the address of a game leads friends through the sign-in page into its campaign', async () => {
  const phone = (at: Page) => at.locator('#city.varrow-phone').waitFor();
  await signIn(page, game.url, 'Ann');
  await phone(page);
  const address = page.url();
  const friend = await (await browser.newContext({ viewport: PHONE })).newPage();
  await friend.goto(address);
  // Without a profile the friend lands on the sign-in page, with whatever follows player.html in
  // the address kept, so that signing in leads back to the same place.
  expect(friend.url()).toBe(address.replace('player.html', ''));
  await friend.fill('#nick', 'Bob');
  await friend.click('#generate');
  await friend.click('button.main');
  await phone(friend);
  expect(friend.url()).toBe(address);

  // The phone knows its own address: Back closes a sheet and stays.
  await friend.click('[data-act="buildings"], [data-act="mailbox"]');
  await friend.locator('.vr-dialog:not([hidden])').waitFor();
  await friend.goBack();
  await friend.locator('.vr-dialog:not([hidden])').waitFor({ state: 'hidden' });
  expect(friend.url()).toBe(address);
});

it('a phone that did not arrive is fetched again by itself, once the line is back', async () => {
  let visits = 0;
  page.on('request', (request) => (visits += Number(request.url().endsWith('/player.html'))));
  // The first visit loses its script; from the second on it comes through.
  await page.route('**/built/phone-*.js', (route) => (visits > 1 ? route.continue() : route.abort()));
  // The page that says so is soon replaced by the next one.
  await page.addInitScript(() => {
    const look = () => document.body?.textContent.includes('Loading interrupted.') && (sessionStorage.told = 'yes');
    new MutationObserver(look).observe(document, { childList: true, subtree: true });
  });
  // The observer above looks for the English message, so the language must be 'en'.
  await signIn(page, game.url, 'Ann', 'en');
  await page.locator('#city.varrow-phone').waitFor();
  expect(await page.evaluate(() => sessionStorage.told)).toBe('yes');
  expect(await page.evaluate(() => sessionStorage.getItem('classic.varrow.loadRetry'))).toBeNull();
});

it('a browser gets everything that installing the game takes', async () => {
  await page.goto(game.url);
  const chrome = await page.context().newCDPSession(page);
  const manifest = await chrome.send('Page.getAppManifest');
  expect(manifest).toMatchObject({ url: `${game.url}/manifest.webmanifest`, errors: [] });
  expect(JSON.parse(manifest.data!).icons).toHaveLength(2);
  const fetched = (path: string) => page.evaluate(async (address) => (await fetch(address)).status, path);
  for (const path of ['/offline.html', '/offline-worker.js', '/icon-512.png']) expect(await fetched(path)).toBe(200);
});
