/*
 * Checks when a hero's journey asks for the player's attention, and what the book and story pages
 * show of it. Each test edits the commander's record and calls `refresh` before it reads the
 * markup or the orders sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { hasPending } from './panel.ts';
import { galleryLink } from './screens.ts';

const FULL = { feat: 0, wins: 15, lead: 4, casts: 25, hand: 5, team: [] };

test('a hero without a style waits for the player, and comes first in the book', () => {
  const { phone, me, refresh, body } = testPhone();
  me.heroes.atlas = 1;
  refresh();
  expect(hasPending(phone)).toBe(false);
  // Chapter 2 without a style is enough for `pending`, whether or not the tasks of the next
  // chapter are met.
  me.paths!.atlas = { ...FULL, chapter: 2, style: '', wins: 0 };
  refresh();
  expect(hasPending(phone)).toBe(true);
  expect(galleryLink(phone)).toContain(' · 1 ready');
  const order = [...body('jrBook').matchAll(/data-act="jrRead" data-id="(\w+)"/g)].map(([, hero]) => hero);
  expect(order[0]).toBe('atlas');
});

test('an awakened hero shows both styles at their second grade, and no open chapter', () => {
  const { phone, me, refresh, press, body, send } = testPhone();
  me.heroes.nova = 1;
  me.paths!.nova = { ...FULL, chapter: 4, style: 'solo' };
  refresh();
  press('jrRead', 'nova');
  expect(phone.dialog).toBe('jrStory');
  const page = body('jrStory');
  expect(page).toContain('First target takes +40');
  expect(page).not.toContain('data-act="jrClaim"');
  press('jrStyle', 'relay');
  expect(send).toHaveBeenLastCalledWith({ type: 'heroStyle', id: 'nova', style: 'relay' });
  // An unknown hero id must leave the open hero in place.
  press('jrRead', 'nobody');
  expect(phone.hero).toBe('nova');
});
