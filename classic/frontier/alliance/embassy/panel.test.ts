import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import type { EnvoyOffer } from './rules.ts';

const body = ({ shell }: ReturnType<typeof testPhone>) => shell.screens.popup.popup();

/** An embassy with the dialog open, and another side to deal with. */
function embassy() {
  const phone = testPhone();
  const { shell, press } = phone;
  press('twDiplomacy');
  body(phone);
  const [peer] = shell.m.tarrowen.embassy.peers;
  Object.assign(peer!.reasons, { trade: '', peace: '' });
  Object.assign(shell.m, { food: 500, metal: 500 });
  return { ...phone, peer: peer! };
}

test('an offer leaves at the second press of the same terms, within two to one', () => {
  const phone = embassy();
  const { press, peer, send, shell } = phone;
  press('dpPeer', peer.id);
  press('dpSend', 200);
  expect(body(phone)).toMatch(/data-act="dpAsk" data-id="50"[^>]* disabled/);
  press('dpOffer', peer.id);
  press('dpSend', 100);
  press('dpOffer', peer.id);
  expect(send).not.toHaveBeenCalled();
  press('dpOffer', peer.id);
  expect(send).toHaveBeenCalledExactlyOnceWith({
    type: 'envoy',
    season: shell.v.season,
    side: `solo:${shell.m.id}`,
    target: peer.id,
    recipient: peer.recipient,
    kind: 'trade',
    give: 'food',
    send: 100,
    ask: 200,
  });
});

test('a received offer shows what the viewer pays, and is accepted at the second press', () => {
  const phone = embassy();
  const { press, peer, send, shell } = phone;
  const offer: EnvoyOffer = {
    id: 'e1',
    kind: 'trade',
    give: 'metal',
    send: 100,
    ask: 50,
    a: peer.id,
    b: `solo:${shell.m.id}`,
    from: peer.recipient,
    to: shell.m.id,
    nameA: '<Ash>',
    nameB: 'Ana',
    start: 0,
    end: 120,
  };
  shell.m.tarrowen.embassy.offers = [{ ...offer, reason: '' }];
  expect(body(phone)).toMatch(/You give.*50 food.*You receive.*100 metal/s);
  expect(body(phone)).toContain('&lt;Ash&gt;');
  press('dpReply', 'accept/e1');
  expect(send).not.toHaveBeenCalled();
  press('dpReply', 'accept/e1');
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'envoyReply', id: 'e1', answer: 'accept' });
  shell.m.food = 49;
  expect(body(phone)).toMatch(/data-id="accept\/e1"[^>]* disabled/);
});
