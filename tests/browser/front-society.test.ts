/** Three people in two alliances: found, invite, plan, write, quarrel, make peace and vote. */
import Database from 'better-sqlite3';
import { join } from 'node:path';
import type { Page, Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { CAPITAL } from '../../front/ground/geometry.ts';
import { OTHER_PLAYER } from '../../front/sign-in/tables.ts';
import { DATABASE } from '../../host/store/backup.ts';
import { DESKTOP, PHONE } from './game.ts';
import { browser, game, hear, order, play, until } from './play.ts';

play();
/**
 * Filled by each person's page, with the name in front, so that a failure tells whose page it was.
 */
const faults: string[] = [];

/**
 * Somebody who plays in a browser context of their own, so several can be signed in at once.
 */
interface Person {
  page: Page;
  /** Opens a screen and asks the server for the news. */
  open: (screen: string) => Promise<void>;
}

/**
 * Registers and joins world 1 by orders instead of through the forms. The reload then lets the
 * page start with a player who is already in that world.
 */
async function arrive(name: string, viewport: typeof PHONE): Promise<Person> {
  const page = await (await browser.newContext({ viewport })).newPage();
  page.on('pageerror', (error) => faults.push(`${name}: ${error.message}`));
  page.on('dialog', (dialog) => dialog.accept());
  await page.goto(game.url);
  await order(page, { action: 'register', name, password: 'une longue phrase' });
  await order(page, { action: 'join', world: 1 });
  // Past the city, which would only take time.
  await page.evaluate(() => (location.hash = 'guide'));
  await page.reload();
  // Waits for a first screen, changes the address, asks for news, and returns when the wanted
  // screen stands. It doesn't wait for the answer to that question, so callers wait for the text
  // they need.
  const open = async (screen: string) => {
    await page.waitForFunction(() => document.body.dataset.screen);
    await page.evaluate((key) => {
      location.hash = key;
      // As if the player came back to the page, which then asks for the news.
      document.dispatchEvent(new Event('visibilitychange'));
    }, screen);
    await page.waitForFunction((key) => document.body.dataset.screen === key, screen);
  };
  return { page, open };
}

/**
 * The name may be a part of the button's text, so "Missions" also finds "Missions 1".
 */
const section = ({ page }: Person, name: string) => page.locator('.tabs').getByRole('button', { name }).click();

/** The line of another alliance, under "Pactes". */
const line = ({ page }: Person, alliance: string) =>
  page.locator('.sg-treaties .sg-line').filter({ hasText: alliance });

/**
 * Needs a person whose alliance already has a line for the other one. It returns after the
 * confirmation, so whoever opens the screen next can count on the new position.
 */
async function declare(person: Person, alliance: string, position: string): Promise<void> {
  await person.open('alliance');
  await section(person, 'Pactes');
  await line(person, alliance).getByLabel('Notre position').selectOption({ label: position });
  await line(person, alliance).getByRole('button', { name: 'Déclarer' }).click();
  await hear(person.page, 'Action enregistrée');
}

it('three people found two alliances, plan, write, quarrel, make peace and vote', async () => {
  const ann = await arrive('Ann', DESKTOP);
  const bob = await arrive('Bob', PHONE);
  const cleo = await arrive('Cléo', PHONE);

  for (const [{ page, open }, name] of [
    [ann, 'Les Lanternes'],
    [cleo, 'Ligue du Givre'],
  ] as const) {
    await open('alliance');
    await page.getByLabel('Nom de l’alliance').fill(name);
    await page.getByRole('button', { name: 'Créer mon alliance' }).click();
    await page.getByRole('heading', { name }).waitFor();
  }
  await section(ann, 'Membres');
  // Written in small letters on purpose of the check: the commander "Bob" has to be found all the
  // same.
  await ann.page.getByLabel('Nom ou numéro du commandant').fill('bob');
  await ann.page.getByRole('button', { name: 'Inviter' }).click();
  await ann.page.getByText('Invitation envoyée').waitFor();
  // On a low phone it stands below the form that would void it, and is seen nevertheless.
  await bob.page.setViewportSize({ width: 390, height: 664 });
  await bob.open('guide');
  await hear(bob.page, 'Une alliance t’invite');
  await bob.open('alliance');
  const accept = bob.page.getByRole('button', { name: 'Accepter l’invitation' });
  // The lower edge must lie within the window without the test scrolling. Playwright's click would
  // scroll by itself and hide the difference.
  await until(() => accept.evaluate((button) => button.getBoundingClientRect().bottom < innerHeight)).toBe(true);
  await accept.click();
  await bob.page.locator('.sg-shield.drops').waitFor();
  await bob.page.getByText('Alliance · R1').waitFor();

  await section(ann, 'Missions');
  await ann.page.getByLabel('Nom de l’opération').fill('Tenir le gué');
  await ann.page.getByLabel('Secteur').fill('121');
  await ann.page.getByLabel('Début dans combien').fill('1');
  await ann.page.getByRole('button', { name: 'Planifier' }).click();
  await bob.open('alliance');
  await section(bob, 'Missions');
  await bob.page.getByRole('button', { name: 'Participer' }).click();
  // Two, because Ann, who planned it, is counted along with Bob.
  await bob.page.getByText('2 inscrits').waitFor();
  // It begins soon, as the menu's number says.
  await bob.page.getByRole('button', { name: 'Missions 1' }).waitFor();
  await bob.page.getByRole('link', { name: 'secteur 121' }).click();
  await bob.page.locator('.wm-focus').getByText('· 121').waitFor();

  // What Bob may not do, asked for past his screen.
  const before = await order(bob.page, { action: 'social.read', channel: 'alliance' });
  // Sent as an order of its own, so it is the server that must refuse, whatever the screen offers.
  const generous = await order(bob.page, { action: 'social.donate', amount: 60 });
  expect(generous.error).toBe('Le premier jour, garde 100 or pour ta cité.');
  // Bob has just joined at R1, and treaties ask for R4.
  const refused = await order(bob.page, { action: 'social.treaty', id: 1, kind: 'war' });
  expect(refused.error).toBe('Réservé aux membres R4 et plus.');

  await declare(ann, 'Ligue du Givre', 'Guerre');
  await declare(cleo, 'Les Lanternes', 'Guerre');
  // Cleo's page shows both positions after Ann's declaration and her own, so the one made in
  // another browser has reached her.
  await line(cleo, 'Les Lanternes').getByText('Guerre · Leur position · Guerre').waitFor();
  await declare(cleo, 'Les Lanternes', 'Commerce');
  await declare(ann, 'Ligue du Givre', 'Commerce');
  await line(ann, 'Ligue du Givre').getByText('Commerce · Leur position · Commerce').waitFor();

  // What is written in one room waits there while another room speaks.
  await bob.open('chat');
  const rooms = bob.page.getByRole('group', { name: 'Salons de discussion' });
  // A locator searches anew at each use, so `text` means the field of whichever room is showing.
  // After the change to "Alliance" it is a different field from the one filled first.
  const text = bob.page.locator('.sg-room:not([hidden])').getByLabel('Message', { exact: false }).first();
  await text.fill('Pour plus tard');
  await rooms.getByRole('button', { name: 'Alliance' }).click();
  await text.fill('Je suis au gué, @Ann');
  await bob.page.locator('.sg-room:not([hidden])').getByRole('button', { name: 'Envoyer' }).click();
  await bob.page.getByText('Bob · toi').waitFor();
  // Sending empties the field of this room; the draft in the world's room must still be there two
  // lines below.
  expect(await text.inputValue()).toBe('');
  await rooms.locator('[data-sg-room=world]').click();
  expect(await text.inputValue()).toBe('Pour plus tard');
  await ann.open('alliance');
  await ann.page.getByRole('link', { name: 'Discussion' }).click();
  // The mention is looked for by its class, so it isn't enough that the message arrives: it must
  // be marked for Ann.
  await ann.page.locator('.sg-room:not([hidden]) .mention').getByText('Je suis au gué, @Ann').waitFor();

  await cleo.open('chat');
  await cleo.page.getByRole('button', { name: 'Écrire en privé' }).click();
  await cleo.page.getByLabel('Nom ou numéro du commandant').fill('ANN');
  await cleo.page.getByRole('button', { name: 'Ouvrir' }).click();
  await cleo.page.locator('.sg-room:not([hidden])').getByRole('heading', { name: 'Privé · Ann' }).waitFor();

  // Weeks of play, in short: the Lanternes hold the capital.
  await game.stop();
  // The server is stopped while its database is changed from outside, and the file is closed
  // before it starts again, so that it reads the new owner.
  const database = new Database(join(game.data, DATABASE));
  // Bob's earlier answer gives the id of the Lanternes, as he had joined them by then.
  const owner = before.social!.alliance!.id;
  // `json_set` changes the owner within the stored row and leaves its other fields as they are.
  database
    .prepare(`UPDATE world_rows SET row = json_set(row, '$.owner', ?) WHERE place = 1 AND list = 'lands' AND id = ?`)
    .run(owner, CAPITAL);
  database.close();
  await game.start();

  // The open pages go on with the restarted server, without signing in again.
  await ann.open('map');
  await ann.page.getByText('Conseil mondial').first().click();
  await ann.page.getByText('Proposer un objectif mondial').click();
  await ann.page.locator('.sg-council [name=sector]').fill('121');
  await ann.page.getByLabel('Annonce publique').fill('Tenons le gué ensemble');
  await ann.page.getByRole('button', { name: 'Publier' }).click();
  await cleo.open('map');
  await cleo.page.getByText('Conseil mondial').first().click();
  // Cleo is in the other alliance and is asked for a vote too. This also shows that Ann's proposal
  // has arrived before the button is pressed.
  await cleo.page.getByText('Ton avis est attendu.').waitFor();
  await cleo.page.getByRole('button', { name: 'Soutenir' }).click();
  // Simulated commanders may have voted, too.
  await cleo.page.getByText('Ton vote est favorable.').waitFor();
  expect(faults).toEqual([]);
});

it('what somebody writes waits for them while another player has come into the same browser', async () => {
  const { page, open } = await arrive('Zoé', PHONE);
  await open('chat');
  const message = page.locator('.sg-room:not([hidden])').getByLabel('Message', { exact: false }).first();
  await message.fill('On se retrouve au gué');
  await open('alliance');
  const name = page.getByLabel('Nom de l’alliance');
  await name.fill('Les Veilleurs');

  // A second page in the same context shares its cookies, so whoever signs in here is signed in on
  // the first page as well.
  const other = await page.context().newPage();
  await other.goto(game.url);
  // Holds back Zoé's order until Yann has come in, then lets it go on. It thus reaches the server
  // at a moment when her page still takes itself for hers.
  const comeIn = async (route: Route) => {
    await order(other, { action: 'register', name: 'Yann', password: 'une longue phrase' });
    await order(other, { action: 'join', world: 1 });
    await route.continue();
  };
  // The page doesn't know of it yet.
  await page.route('**/api/action', comeIn, { times: 1 });
  await page.getByRole('button', { name: 'Créer mon alliance' }).click();
  await hear(page, OTHER_PLAYER);
  await page.locator('.vd-who').getByText('Yann').waitFor();
  // Yann must not find Zoé's drafts, neither the alliance's name here nor the message in the chat.
  expect(await name.inputValue()).toBe('');
  await open('chat');
  expect(await message.inputValue()).toBe('');

  await order(other, { action: 'login', name: 'Zoé', password: 'une longue phrase' });
  // Opening the screen asks for news, and that is how the page learns that Zoé is back.
  await open('chat');
  await page.locator('.vd-who').getByText('Zoé').waitFor();
  expect(await message.inputValue()).toBe('On se retrouve au gué');
  await open('alliance');
  expect(await name.inputValue()).toBe('Les Veilleurs');
  // The press on "Créer mon alliance" met a change of player, and it must not have founded
  // anything for Zoé.
  expect((await order(page, { action: 'social.read', channel: 'world' })).social!.alliance).toBeNull();
});
