/*
 * Runs the council dialog on a test phone against a world, so markup, presses and rules are tested
 * as one chain. An order's JSON is read out of a rendered button, pressed, caught by the mocked
 * `send` and carried out by `obey`. The world stays as it was until `obey` runs, and the tests
 * then call `refresh` before they read the result from the phone.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { join } from '../../engine/world-creation.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { pending, receive } from './panel.ts';

/** Ana leads an alliance with Ben in it. Orders that a button sends are carried out with `obey`. */
function council() {
  const seat = testPhone();
  const { world, phone, send } = seat;
  const ben = join(world, 'ben', 'Ben', '#d63b2f')!;
  act(world, 'ana', { type: 'create', name: 'Gulls' });
  act(world, 'ben', { type: 'join', id: world.alliances[0]!.id });
  const refresh = () => {
    seat.refresh();
    receive(phone);
  };
  refresh();
  seat.press('twCommand');
  /** The order on the button with this label, as the markup carries it. */
  const order = (text: string): string => {
    // The label must stand before the first nested tag of the button, and it goes into the pattern
    // unescaped. Without a match the destructuring throws, which fails the test here.
    const [, id] = new RegExp(`data-act="cpOrder" data-id="([^"]*)"[^>]*>[^<]*${text}`).exec(seat.body('twCommand'))!;
    return id!.replaceAll('&quot;', '"');
  };
  const obey = () => expect(act(world, 'ana', send.mock.lastCall![0] as Order)).toBe(true);
  return { ...seat, ben, refresh, order, obey };
}

test('an order leaves at its second press; a press on anything else forgets it', () => {
  const { press, body, order, send, obey, refresh } = council();
  press('cpMember', 'ben');
  press('cpOrder', order('Appoint deputy'));
  expect(body('twCommand')).toContain('Confirm · Appoint deputy');
  // Changing the tab disarms the order, so the next press arms it again instead of sending it.
  press('cpTab', 'team');
  press('cpOrder', order('Appoint deputy'));
  expect(send).not.toHaveBeenCalled();
  press('cpOrder', order('Appoint deputy'));
  expect(send).toHaveBeenCalledOnce();
  obey();
  refresh();
  expect(body('twCommand')).toContain('Deputy');
});

test('an offer of the leadership is read before anything else is confirmed', () => {
  const { world, phone, body, press, order, refresh } = council();
  const { id } = world.alliances[0]!;
  world.alliances[0]!.leader = 'ben';
  refresh();
  press('cpTab', 'front');
  press('cpPost', 0);
  phone.armed = 'something';
  act(world, 'ben', { type: 'allianceOrder', alliance: id, leader: 'ben', season: 1, op: 'handover', id: 'ana' });
  refresh();
  expect(phone.armed).toBe('');
  expect(phone.returnScroll).toBe(0);
  expect(pending(phone)).toBe(1);
  expect(JSON.parse(order('Take command'))).toMatchObject({ op: 'accept', leader: 'ben' });
  expect(body('twCommand')).toContain('Ben → Ana');

  // Outposts are open, but whoever takes command stays on the page he reads.
  press('cpTab', 'team');
  // The scope changes with the leader, but campaign, season, alliance and seat do not, so
  // `receive` keeps the tab. For a new seat, the front set here would have selected 'front'.
  phone.m.command!.front = {} as never;
  phone.m.command!.leader = 'ana';
  receive(phone);
  expect(phone.chosen.commandPost.tab).toBe('team');
});

test('the last two approaches chosen become outposts, which a volunteer supplies', () => {
  const { phone, press, body, order, obey, refresh, me } = council();
  Object.assign(me, { food: 500, metal: 500 });
  refresh();
  press('cpTab', 'front');
  const posts = [...body('twCommand').matchAll(/data-act="cpPost" data-id="(\d+)"/g)].map(([, id]) => Number(id));
  // The choice holds two posts at most: after the third press the first one drops out, leaving the
  // second and third.
  for (const id of posts.slice(0, 3)) press('cpPost', id);
  expect(phone.chosen.commandPost.posts).toEqual(posts.slice(1, 3));
  for (const text of ['Open both posts', 'Supply']) {
    press('cpOrder', order(text));
    press('cpOrder', order(text));
    obey();
    refresh();
  }
  expect(body('twCommand')).toContain('Leave post and recover deposit');
  // A vacant post would count as a pending matter, but not for a seat that already holds one of
  // the two.
  expect(pending(phone)).toBe(0);
});
