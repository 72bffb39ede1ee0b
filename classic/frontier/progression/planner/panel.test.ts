import { expect, test, vi } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.planner;
  Object.assign(phone.me, { food: 5000, metal: 5000 });
  phone.refresh();
  const body = (dialog: string) => panel.panels!()[dialog]();
  const tap = (action: string, id = '') => panel.click!(action, id, NO_ELEMENT);
  return {
    ...phone,
    body,
    tap,
    /** Taps the first control of an action, as it stands on the screen. */
    press(dialog: string, action: string) {
      const [, id, disabled] = new RegExp(`data-act="${action}" data-id="([^"]*)"[^>]*?( disabled)?>`).exec(
        body(dialog),
      )!;
      return !disabled && tap(action, id);
    },
  };
}

test.each([
  [1, 5],
  [12, 14],
  [24, 25],
])('aiming at a building of level %i proposes level %i', (level, proposed) => {
  const { me, refresh, tap, body } = setUp();
  me.buildings.hq = level;
  refresh();
  tap('bpTarget', 'hq');
  expect(body('bpPath')).toContain(`Target ${proposed} / 25`);
});

test('a path is paid at the second tap, for the plan that was seen', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const { me, refresh, press, body, tap, send } = setUp();
  tap('bpTarget', 'lab');
  press('bpPath', 'bpReview');
  me.plan = { revision: 4, queue: [] };
  refresh();
  expect(body('bpPath')).not.toContain('bpPay');
  press('bpPath', 'bpReview');
  press('bpPath', 'bpPay');
  expect(send.mock.lastCall![0]).toMatchObject({ type: 'planPath', id: 'lab', level: 5, revision: 4 });
  expect(press('bpPath', 'bpReview')).toBe(false);
  vi.advanceTimersByTime(1400);
  expect(press('bpPath', 'bpReview')).toBe(true);
  vi.useRealTimers();
});

test('a cancellation names everything that goes with it', () => {
  const { me, refresh, press, body, send } = setUp();
  const entry = (level: number) => ({ id: 'hq', level, food: 10, metal: 20 });
  me.plan = { revision: 1, queue: [entry(2), entry(3)] };
  refresh();
  expect(press('bpHome', 'bpFirst')).toBe(false);
  press('bpHome', 'bpAsk');
  expect(body('bpHome')).toContain('Headquarters → 2 · Headquarters → 3');
  expect(body('bpHome')).toContain('Refund · 20 food · 40 metal');
  press('bpHome', 'bpCancel');
  expect(send).toHaveBeenCalledWith({ type: 'planCancel', index: 0, revision: 1 });
});
