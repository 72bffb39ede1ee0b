/** An operator runs a server with two worlds from the browser; a player sees what comes of it. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { DESKTOP, PHONE } from './game.ts';
import { browser, foundCity, game, play, promote, screen, until } from './play.ts';

play({ CLOCK: 'manual' });

/**
 * Shared by the pages of both players and checked once at the very end, so an error in either page
 * fails the test.
 */
const faults: string[] = [];

async function join(name: string, viewport: typeof PHONE): Promise<Page> {
  // A context of its own keeps each player's cookies and storage apart, so both stay signed in
  // side by side.
  const page = await (await browser.newContext({ viewport })).newPage();
  page.on('pageerror', (error) => faults.push(error.message));
  // Without a listener Playwright dismisses dialogs, which would answer every confirmation with
  // no.
  page.on('dialog', (dialog) => dialog.accept());
  await foundCity(page, name);
  return page;
}

it('announces, edits a season, jumps to Sunday and reads the boards', async () => {
  const ada = await join('Ada', DESKTOP);
  const bob = await join('Bob', PHONE);
  expect(promote('Ada')).toContain('administrator');
  await ada.reload();
  await ada.evaluate(() => (location.hash = 'admin'));
  await bob.goto(`${game.url}/#admin`);
  // Going to an address that differs only in its hash loads no new document, so the reload makes
  // the page start at #admin. Bob, who was not promoted, ends in his city.
  await bob.reload();
  await until(() => screen(bob)).toBe('city');

  await ada.getByLabel('Annonce commune').fill('Fête <b>ce soir</b>');
  await ada.getByRole('button', { name: 'Afficher dans le jeu' }).click();
  await ada.getByText('Annonce affichée').waitFor();
  await ada.getByRole('button', { name: 'Sauvegarder' }).click();
  await ada.getByText('Mio · vérifiée').waitFor();
  await bob.reload();
  await bob.evaluate(() => (location.hash = 'rank'));
  // The tags must turn up in the text itself: had they been taken as markup, textContent would
  // hold only "Fête ce soir".
  await expect.poll(() => bob.locator('#app').textContent()).toContain('Fête <b>ce soir</b>');

  await ada.getByRole('button', { name: 'Modifier la prochaine saison' }).click();
  const editor = ada.getByRole('dialog', { name: 'Éditeur de contenu' });
  await editor.getByText('Saison 2 · Modifie le JSON puis valide.').waitFor();
  const field = editor.getByLabel('Configuration JSON');
  const content = await field.inputValue();
  // Each call fills in the whole text anew, so a refused attempt leaves nothing behind for the
  // next.
  const save = async (text: string, answer: string | RegExp) => {
    await field.fill(text);
    await editor.getByRole('button', { name: 'Valider et enregistrer' }).click();
    await editor.getByText(answer).waitFor();
  };
  // The template adds one closing brace too many, which makes the text invalid JSON.
  await save(`${content}}`, /JSON at position/);
  // Still valid JSON, but replace renames just the first "story" key, so the complaint names
  // chapter 1.
  await save(content.replace('"story": "', '"tale": "'), 'Chapitre 1 : « story »');
  await save(content, 'Version validée et enregistrée.');
  await editor.getByRole('button', { name: 'Fermer' }).click();

  await ada.getByLabel('Prochaine occurrence').selectOption('result');
  await ada.getByRole('button', { name: 'Avancer', exact: true }).click();
  await ada.getByText('Saut de phase').waitFor();
  // The jump goes on after it is announced; Bob's boards are read only when it has finished.
  await expect.poll(() => ada.getByText('Simulation en cours').count()).toBe(0);

  await bob.reload();
  await bob.getByLabel('Classement').selectOption('archive');
  await bob.getByRole('heading', { name: '· Semaine 1' }).waitFor();
  await bob.getByLabel('Classement').selectOption('containment');
  await expect.poll(() => bob.locator('.rk li').count()).toBeGreaterThan(3);
  await ada.goto(`${game.url}/performance.html`);
  await ada.getByText('Total estimé · 2,16 $ CA/mois hors taxes').waitFor();
  expect(faults).toEqual([]);
});
