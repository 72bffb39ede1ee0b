/*
 * Tests the champion screens through a simulated phone: the order of the hall, the reasons that
 * block a trial, and the portrait choice after gold. The tests share one prepared commander, press
 * buttons and then read the rendered markup or the orders sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

function champion() {
  const kit = testPhone();
  const { me, refresh } = kit;
  // The three formations cover the cases of a pair, a lone hero and an empty one; nova is strong
  // enough for trials and bram is not.
  me.formations = [['nova', 'bram'], ['nova'], []];
  Object.assign(me.heroes, { nova: 14, bram: 5 });
  Object.assign(me.stars, { nova: 3, bram: 1 });
  refresh();
  return kit;
}

test('heroes who are ready for a trial come first', () => {
  const { body } = champion();
  const order = [...body('lrHall').matchAll(/data-act="lrSelect" data-id="(\w+)"/g)].map(([, id]) => id);
  expect(order).toHaveLength(30);
  expect(order.slice(0, 2)).toEqual(['nova', 'bram']);
});

test('a trial says what it lacks, and starts when nothing does', () => {
  const { me, phone, refresh, press, body, send } = champion();
  // Returns the disabled mark and the button text; the mark is undefined when the button can be
  // pressed.
  const call = () => /data-act="lrStart"[^>]*?( disabled)?>([^<]+)</.exec(body('lrHero'))!.slice(1);
  press('lrSelect', 'bram');
  expect(call()).toEqual([' disabled', 'Upgrade the hero']);
  press('lrSelect', 'nova');
  expect(call()).toEqual([undefined, 'Start trial']);
  // With bronze held, the next trial needs two heroes, so the formation with nova alone falls
  // short.
  me.laurels = { nova: { rank: 1, classic: false } };
  refresh();
  press('lrArmy', 1);
  expect(call()).toEqual([' disabled', 'Incomplete formation']);
  press('lrArmy', 0);
  phone.m.arena.invite = { id: 'invite1', from: me.id, to: 'x', army: 0, end: 60 };
  expect(call()).toEqual([' disabled', 'Invitation pending']);
  phone.m.arena.invite = null;
  press('lrStart');
  expect(send).toHaveBeenCalledWith({ type: 'laurelFight', army: 0, id: 'nova', tier: 1 });
  expect(phone.dialog).toBe('lgFight');
});

test('gold ends the trials and leaves the choice of the portrait', () => {
  const { me, refresh, press, body, send } = champion();
  me.laurels = { nova: { rank: 3, classic: false } };
  refresh();
  press('lrSelect', 'nova');
  expect(body('lrHero')).toContain('Use classic portrait');
  expect(body('lrHero')).not.toContain('lrStart');
  press('lrLook');
  expect(send).toHaveBeenCalledWith({ type: 'laurelLook', id: 'nova', classic: true });
});
