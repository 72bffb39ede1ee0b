/*
 * Plays one solo match through the phone's pages: join, get ready, give an order, read the report
 * and return to the registration. A press only hands an order to the send mock; deliver applies
 * the latest one to the world and refreshes the phone, so page() then shows the outcome.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import { tick } from '../../engine/world-step.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { LENGTH, SPIRE } from './tables.ts';

test('from the registration to the report, as the player sees it', () => {
  const { phone, world, me, send, refresh, press, body } = testPhone();
  /** The phone's last order reaches the host. */
  const deliver = () => {
    expect(act(world, me.id, send.mock.lastCall![0])).toBe(true);
    refresh();
  };
  const page = () => body('twStorm');
  me.troops = 40;
  refresh();
  expect(page()).toContain('Open registration · 30 s');
  press('siPace', 'normal');
  press('siJoin');
  expect(send).toHaveBeenLastCalledWith({
    type: 'isles',
    season: world.season,
    id: 0,
    op: 'join',
    side: 0,
    army: 0,
    captain: 0,
    pace: 'normal',
  });
  deliver();
  expect(page()).toContain('Withdraw');
  // The lone player being ready is enough to start play before the lobby's time is up.
  press('siReady', 1);
  deliver();

  expect(page()).toContain('Send to Spire');
  press('siGo', SPIRE);
  deliver();
  expect(page()).toContain('Current destination · Spire');
  press('siSite', 6);
  expect(page()).toContain('Enemy port protected');
  press('siTab', 'rules');

  // The report comes by itself, whatever the player was reading.
  tick(world, LENGTH + 1);
  refresh();
  const { storm } = phone.m;
  // Shows the page for a moment without reports. The s flag lets the dot cross line breaks.
  phone.m.storm = { ...storm, history: [] };
  expect(page()).toMatch(/Final(?!.*first report)/s);
  phone.m.storm = storm;
  // One destination was ordered, and a prize takes three counted orders.
  expect(page()).toContain('No prize. You need 3 spaced orders');
  press('siNew');
  expect(page()).toContain('Open registration · 30 s');
});
