/*
 * Drives the factory screens through a test phone and checks the orders that taps send and the
 * markup that the player sees. The tests edit the seat's record directly, so they call refresh
 * before relying on the new state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

function setUp() {
  const seat = testPhone();
  Object.assign(seat.me.buildings, { workshop: 4 });
  Object.assign(seat.me, { food: 999, metal: 999, cores: 9 });
  seat.refresh();
  return seat;
}

beforeEach(() => {
  // Fakes performance alone, so advancing the timers moves performance.now() while Date and
  // setTimeout stay real.
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

test('two quick taps order once; the host’s answer or a moment lifts the block', () => {
  const { me, refresh, body, press, send } = setUp();
  press('fxPick', '0');
  press('fxCount', '3');
  press('fxMakeNow');
  press('fxMakeNow');
  expect(send.mock.calls).toEqual([[{ type: 'factoryMake', index: 0, count: 3, revision: 0 }]]);
  expect(body('fxMake')).toMatch(/data-act="fxMakeNow"[^>]* disabled/);
  // The new revision plays the host's answer and lets the second order out; the third goes after
  // 1200 ms without any answer.
  me.factory.revision = 1;
  refresh();
  press('fxMakeNow');
  vi.advanceTimersByTime(1200);
  press('fxMakeNow');
  expect(send).toHaveBeenCalledTimes(3);
});

test('a cancellation asks again once the queue has moved on', () => {
  const { me, refresh, body, press, send } = setUp();
  const batch = (start: number) => ({ i: 0, count: 1, paid: { metal: 70 }, start, end: start + 40 });
  me.factory.queue = [batch(0), batch(40)];
  refresh();
  press('fxCancel', '1');
  expect(body('fxHome')).toContain('Cancel and recover supplies?');
  // A changed revision drops the pending confirmation, so the next tap asks again and the one
  // after it sends.
  me.factory.revision = 5;
  refresh();
  press('fxCancel', '1');
  expect(send).not.toHaveBeenCalled();
  press('fxCancel', '1');
  expect(send).toHaveBeenCalledWith({ type: 'factoryCancel', index: 1, revision: 5 });
});

// The reserve and the time left both cap an offer, and equal offers appear once: 1000 s against a
// 40 s task leaves just −0:40.
test.each([
  { reserve: 1000, left: 40, offers: ['−0:40'] },
  { reserve: 120, left: 3600, offers: ['−1:00', '−2:00'] },
  { reserve: 0, left: 3600, offers: ['−0:00'] },
])('a reserve of $reserve s shortens a task of $left s by $offers', ({ reserve, left, offers }) => {
  const { me, world, refresh, body } = setUp();
  me.factory.seconds = reserve;
  me.study = { id: 'agronomy', start: 0, end: world.time + left };
  refresh();
  expect([...body('fxStock').matchAll(/>(−[\d:]+)</g)].map(([, text]) => text)).toEqual(offers);
});
