/*
 * Drives the embassy dialog through a test phone by pressing its buttons, reading the drawn markup
 * and watching what is sent. The tests cover writing an offer, answering one and showing an absent
 * leader. Both commands need a second press, so each test also checks that the first sends
 * nothing.
 */
import { expect, test } from 'vitest';
import { join } from '../../engine/world-creation.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { setPresence } from '../command-post/presence.ts';
import type { EnvoyOffer } from './rules.ts';

/** An embassy with the dialog open, and another side to deal with. */
function embassy() {
  const seat = testPhone();
  const { phone, press } = seat;
  press('twDiplomacy');
  seat.body('twDiplomacy');
  const [peer] = phone.m.tarrowen.embassy.peers;
  // Clears whatever blocks a deal with this peer, so the buttons depend only on the terms and the
  // stock.
  Object.assign(peer!.reasons, { trade: '', peace: '' });
  Object.assign(phone.m, { food: 500, metal: 500 });
  return { ...seat, peer: peer! };
}

test('an offer leaves at the second press of the same terms, within two to one', () => {
  const { phone, press, body, peer, send } = embassy();
  press('dpPeer', peer.id);
  press('dpSend', 200);
  // 200 against 50 is four to one, so that amount cannot be chosen.
  expect(body('twDiplomacy')).toMatch(/data-act="dpAsk" data-id="50"[^>]* disabled/);
  press('dpOffer', peer.id);
  // Changing the amount voids the first press, so the next press on the offer counts as a first
  // one again. The ask of 200 sent below differs from the draft's initial 50, which 200 had ruled
  // out; 100 for 200 is within the limit.
  press('dpSend', 100);
  press('dpOffer', peer.id);
  expect(send).not.toHaveBeenCalled();
  press('dpOffer', peer.id);
  expect(send).toHaveBeenCalledExactlyOnceWith({
    type: 'envoy',
    season: phone.v.season,
    side: `solo:${phone.m.id}`,
    target: peer.id,
    recipient: peer.recipient,
    kind: 'trade',
    give: 'food',
    send: 100,
    ask: 200,
  });
});

test('a received offer shows what the viewer pays, and is accepted at the second press', () => {
  const { phone, press, body, peer, send } = embassy();
  const offer: EnvoyOffer = {
    id: 'e1',
    kind: 'trade',
    give: 'metal',
    send: 100,
    ask: 50,
    a: peer.id,
    b: `solo:${phone.m.id}`,
    from: peer.recipient,
    to: phone.m.id,
    nameA: '<Ash>',
    nameB: 'Ana',
    start: 0,
    end: 120,
  };
  phone.m.tarrowen.embassy.offers = [{ ...offer, reason: '' }];
  // The proposer gives metal, so the viewer pays the ask in food. One food short of 50 disables
  // the button further down.
  expect(body('twDiplomacy')).toMatch(/You give.*50 food.*You receive.*100 metal/s);
  expect(body('twDiplomacy')).toContain('&lt;Ash&gt;');
  press('dpReply', 'accept/e1');
  expect(send).not.toHaveBeenCalled();
  press('dpReply', 'accept/e1');
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'envoyReply', id: 'e1', answer: 'accept' });
  phone.m.food = 49;
  expect(body('twDiplomacy')).toMatch(/data-id="accept\/e1"[^>]* disabled/);
});

test('a leader who has left is shown as away, before and while somebody writes an offer', () => {
  const { world, refresh, press, body } = embassy();
  join(world, 'ben', 'Ben', '#d63b2f');
  // Returns to the list, then opens Ben's page, and tells for each of the two whether he is marked
  // away.
  const shown = () => {
    refresh();
    press('dpBack');
    const list = body('twDiplomacy');
    press('dpPeer', 'solo:ben');
    return [list, body('twDiplomacy')].map((page) => page.includes('Ben · Away'));
  };
  setPresence(world, ['ana', 'ben']);
  expect(shown()).toEqual([false, false]);
  setPresence(world, ['ana']);
  expect(shown()).toEqual([true, true]);
});
