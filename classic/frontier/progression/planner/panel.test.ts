/*
 * Drives the planner's dialogs through a test phone: actions are pressed by name, the drawn markup
 * is read back as text and orders are caught by the `send` mock. The tests change the seat's
 * record directly, and `refresh` has to run before a dialog shows the change.
 */
import { expect, test, vi } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

function setUp() {
  const seat = testPhone();
  const { me, refresh, press, body } = seat;
  Object.assign(me, { food: 5000, metal: 5000 });
  refresh();
  /** Taps the first control of an action, as it stands on the screen; false when it is disabled. */
  const tap = (dialog: string, action: string) => {
    // Without a matching control `exec` gives null and the destructuring throws, so a missing
    // button fails the test instead of counting as disabled.
    const [, id, disabled] = new RegExp(`data-act="${action}" data-id="([^"]*)"[^>]*?( disabled)?>`).exec(
      body(dialog),
    )!;
    if (!disabled) press(action, id);
    return !disabled;
  };
  return { ...seat, tap };
}

test.each([
  [1, 5],
  [12, 14],
  [24, 25],
])('aiming at a building of level %i proposes level %i', (level, proposed) => {
  const { me, refresh, press, body } = setUp();
  me.buildings.hq = level;
  refresh();
  press('bpTarget', 'hq');
  expect(body('bpPath')).toContain(`Target ${proposed} / 25`);
});

test('a path is paid at the second press, for the plan that was seen', () => {
  // With `performance` under test control, the 1400 ms wait after an order passes by advancing the
  // clock.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { me, refresh, tap, body, press, send } = setUp();
  press('bpTarget', 'lab');
  tap('bpPath', 'bpReview');
  // The new revision changes the review key, so the armed payment lapses and must be reviewed
  // again.
  me.plan = { revision: 4, queue: [] };
  refresh();
  expect(body('bpPath')).not.toContain('bpPay');
  tap('bpPath', 'bpReview');
  tap('bpPath', 'bpPay');
  expect(send.mock.lastCall![0]).toMatchObject({ type: 'planPath', id: 'lab', level: 5, revision: 4 });
  expect(tap('bpPath', 'bpReview')).toBe(false);
  vi.advanceTimersByTime(1400);
  expect(tap('bpPath', 'bpReview')).toBe(true);
  vi.useRealTimers();
});

test('a cancellation names everything that goes with it', () => {
  const { me, refresh, tap, body, send } = setUp();
  const entry = (level: number) => ({ id: 'hq', level, food: 10, metal: 20 });
  me.plan = { revision: 1, queue: [entry(2), entry(3)] };
  refresh();
  expect(tap('bpHome', 'bpFirst')).toBe(false);
  tap('bpHome', 'bpAsk');
  expect(body('bpHome')).toContain('Headquarters → 2 · Headquarters → 3');
  expect(body('bpHome')).toContain('Refund · 20 food · 40 metal');
  tap('bpHome', 'bpCancel');
  expect(send).toHaveBeenCalledWith({ type: 'planCancel', index: 0, revision: 1 });
});
