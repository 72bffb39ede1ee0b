/*
 * Opens dialog after dialog on a test phone, presses the enabled buttons found in its markup, and
 * puts the order that a press sends to the rules. Orders that make no command or are refused
 * gather in one set, which must end empty, so a failure lists them together.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import { frontierCommand } from '../../engine/commands.ts';
import { tick } from '../../engine/world-step.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { freshChoices } from './features.ts';
import { testPhone } from './fixture.ts';

/** Buttons that only lead to a place on the page, which a test does not have. */
const JUMPS = new Set(['gdJump', 'guildJump']);
/** Dialogs that only a press on an open button shows, and what the link itself answers. */
const ASIDE = new Set(['leaveGroup', 'abandon', 'gdManual']);

/**
 * The ampersand is decoded last, or an escaped entity would be decoded twice.
 */
const plain = (text: string) => text.replaceAll('&quot;', '"').replaceAll('&#39;', "'").replaceAll('&amp;', '&');

const openButtons = (markup: string): [action: string, id: string][] =>
  [...markup.matchAll(/<button [^>]*data-act="([^"]*)" data-id="([^"]*)"([^>]*)>/g)]
    .filter(([, action, , rest]) => !JUMPS.has(action) && !/ disabled/.test(rest))
    .map(([, action, id]) => [action, plain(id)]);

test('what a screen lets a commander order, the rules accept', () => {
  const { phone, world, me, send, refresh, press, body } = testPhone();
  act(world, me.id, { type: 'create', name: 'Gulls' });
  for (const id of Object.keys(BUILDINGS)) if (me.layout[id]) me.buildings[id] = 9;
  Object.assign(me, { food: 20_000, metal: 20_000, cores: 900, tickets: 12, troops: 60 });
  tick(world, 30);
  refresh();

  const refused = new Set<string>();
  let orders = 0;
  for (const dialog of Object.keys(phone.headings).filter((id) => !ASIDE.has(id))) {
    const show = () => {
      Object.assign(phone, { dialog, tab: 'base', armed: '', chosen: freshChoices(), asked: {} });
      send.mockClear();
      return openButtons(body(dialog));
    };
    for (const [action, id] of show()) {
      // The press before may have changed the dialog or the drafts. Drawing again also empties the
      // mock, so its first call is this button's.
      show();
      press(action, id);
      // A first press may merely arm the button; the second then sends the order.
      if (phone.armed) press(action, id);
      const order = send.mock.calls[0]?.[0];
      if (!order) continue;
      orders++;
      const { command } = frontierCommand(order);
      // Each order meets a fresh copy, so none spends what the next one needs.
      if (!command || !act(structuredClone(world), me.id, command)) refused.add(`${dialog}: ${JSON.stringify(order)}`);
    }
  }
  expect([...refused]).toEqual([]);
  // Keeps the test from passing because hardly any button was found.
  expect(orders).toBeGreaterThan(50);
});
