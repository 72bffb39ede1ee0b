import { expect, test } from 'vitest';
import type { EnlistLock } from '../../engine/enlist/rules.ts';
import { player } from '../kit/board.ts';
import { testPhone } from '../shell/fixture.ts';

/** The leader of an alliance, with three settlers who live at growing distance. */
function leader() {
  const seat = testPhone();
  const { phone } = seat;
  const { m, v } = phone;
  m.alliance = 'a1';
  const settlers = v.players
    .filter(({ bot }) => bot)
    .slice(0, 3)
    .map(({ id }) => id);
  const list = settlers.map((id, i) => ({ id, serial: 0, delay: [8, 18, 12][i]!, lock: '' as EnlistLock }));
  m.enlist = { chief: true, custom: true, offers: [], limit: 3, list };
  settlers.forEach((id, i) => {
    player(phone, id)!.home = m.home + 1 + i;
  });
  const page = () => seat.body('aiRecruit');
  const order = () => [...page().matchAll(/data-act="enInvite" data-id="([^|"]*)\|/g)].map(([, id]) => id);
  return { ...seat, settlers, list, page, order };
}

test('the nearest come first, or the most skilled; whoever was looked for leads either list', () => {
  const { settlers, press, order } = leader();
  const [a, b, c] = settlers;
  expect(order()).toEqual([a, b, c]);
  press('enSort', 'skill');
  expect(order()).toEqual([b, c, a]);
  press('enTarget', a);
  expect(order()).toEqual([a, b, c]);
  press('enSort', 'skill');
  expect(order()).toEqual([b, c, a]);
});

test('a busy settler can be invited, one bound by an agreement cannot, and nobody without places or at the season’s end', () => {
  const { phone, list, page } = leader();
  list[0]!.lock = 'busy';
  list[1]!.lock = 'treaty';
  const closed = () => [...page().matchAll(/data-act="enInvite"[^>]*>/g)].map(([tag]) => tag.includes(' disabled'));
  expect(closed()).toEqual([false, true, false]);
  expect(page()).toContain('On duty. May reply upon return.');
  phone.m.enlist.limit = 1;
  list[2]!.serial = 5;
  expect(closed()).toEqual([true, true]);
  expect(page()).toContain('All slots are filled or reserved.');
  phone.m.enlist.limit = 3;
  phone.v.left = 60;
  expect(closed()).toEqual([true, true]);
  expect(page()).toContain('Alliances are fixed until the next season, in 1 min.');
  expect(page()).not.toContain('enRemove');
});

test('a recruit leaves after two taps on the same card', () => {
  const { settlers, list, press, send, page } = leader();
  list[0]!.serial = 5;
  list[1]!.serial = 6;
  press('enRemove', `${settlers[0]}|5`);
  expect(page()).toContain('data-act="enRelease"');
  press('enRelease', `${settlers[1]}|6`);
  expect(send).not.toHaveBeenCalled();
  press('enRemove', `${settlers[0]}|5`);
  press('enRelease', `${settlers[0]}|5`);
  expect(send.mock.calls).toEqual([[{ type: 'releaseAI', side: 'a1', id: settlers[0], serial: 5 }]]);
});
