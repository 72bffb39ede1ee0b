/*
 * Tests the recruiting screen through its drawn markup and the orders it sends. Each test builds a
 * seat, changes its state directly and redraws to see the effect. Control ids hold a revision or
 * amount that the screen compares with its current state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

/** A seat with room for 30 recruits and food for 20. */
function setUp(changes: object = {}) {
  const seat = testPhone();
  const { phone, press } = seat;
  Object.assign(phone.m, { capacity: 58, troops: 28, food: 62, recruitRate: 1 }, changes);
  const body = () => seat.body('muHome');
  /** Taps the first control of an action; false when it is disabled. */
  const tap = (action: string, choice = '') => {
    // The markup is drawn afresh for each tap. The id is matched by its beginning, so an empty
    // choice takes the action's first control.
    const controls = body().match(/<button[^>]*>/g)!;
    const control = controls.find((tag) => tag.includes(`data-act="${action}" data-id="${choice}`))!;
    if (control.includes(' disabled')) return false;
    press(action, control.match(/data-id="([^"]*)"/)![1]);
    return true;
  };
  return { ...seat, me: phone.m, body, tap };
}

// Fakes only the performance clock, which the waiting time in the second test depends on.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

test('the amount follows the taps within what can be ordered', () => {
  const { me, body, tap } = setUp();
  expect(body()).toContain('Train 10<');
  tap('muAmount', '+');
  expect(body()).toContain('Train 11<');
  tap('muAmount', 'max');
  expect(body()).toContain('Train 20<');
  // Groups of 10: 6 s and a third of a second a head, rounded up, for each.
  expect(body()).toContain('Estimated finish in 0:20 · 60 food');
  tap('muAmount', 'half');
  // A recruit costs 3 food, so 15 food lowers the amount to 5 and 2 food allows none.
  me.food = 15;
  expect(body()).toContain('Train 5<');
  me.food = 2;
  expect(body()).toContain('Not enough food.');
  me.capacity = 28;
  expect(body()).toContain('Garrison full.');
});

test('an order leaves once, until the host answers or the wait is over', () => {
  const { me, press, send, tap } = setUp();
  expect(tap('muAdd')).toBe(true);
  expect(tap('muAdd')).toBe(false);
  // Pressing directly skips the helper's disabled check, proving that the handler itself refuses a
  // repeat.
  press('muAdd', '0-10');
  expect(send.mock.calls).toEqual([[{ type: 'musterAdd', revision: 0, count: 10 }]]);

  vi.advanceTimersByTime(1300);
  expect(tap('muAdd')).toBe(true);
  me.muster = { revision: 3, queue: [10, 4] };
  me.training = { count: 10, start: 95, end: 105 };
  expect(tap('muCancel')).toBe(true);
  expect(send.mock.lastCall).toEqual([{ type: 'musterCancel', revision: 3, index: 0 }]);
});

test('a tap on an outdated screen sends nothing', () => {
  const { press, send } = setUp({ muster: { revision: 3, queue: [] } });
  press('muAdd', '2-10');
  // The revision is current here, but the amount differs from the 10 on screen.
  press('muAdd', '3-9');
  press('muCancel', '2-0');
  expect(send).not.toHaveBeenCalled();
});
