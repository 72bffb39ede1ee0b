import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.factory;
  Object.assign(phone.me.buildings, { workshop: 4 });
  Object.assign(phone.me, { food: 999, metal: 999, cores: 9 });
  phone.refresh();
  return {
    ...phone,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

test('two quick taps order once; the host’s answer or a moment lifts the block', () => {
  const { me, refresh, body, tap, send } = setUp();
  tap('fxPick', '0');
  tap('fxCount', '3');
  tap('fxMakeNow');
  tap('fxMakeNow');
  expect(send.mock.calls).toEqual([[{ type: 'factoryMake', index: 0, count: 3, revision: 0 }]]);
  expect(body('fxMake')).toMatch(/data-act="fxMakeNow"[^>]* disabled/);
  me.factory.revision = 1;
  refresh();
  tap('fxMakeNow');
  vi.advanceTimersByTime(1200);
  tap('fxMakeNow');
  expect(send).toHaveBeenCalledTimes(3);
});

test('a cancellation asks again once the queue has moved on', () => {
  const { me, refresh, body, tap, send } = setUp();
  const batch = (start: number) => ({ i: 0, count: 1, paid: { metal: 70 }, start, end: start + 40 });
  me.factory.queue = [batch(0), batch(40)];
  refresh();
  tap('fxCancel', '1');
  expect(body('fxHome')).toContain('Cancel and recover supplies?');
  me.factory.revision = 5;
  refresh();
  tap('fxCancel', '1');
  expect(send).not.toHaveBeenCalled();
  tap('fxCancel', '1');
  expect(send).toHaveBeenCalledWith({ type: 'factoryCancel', index: 1, revision: 5 });
});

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
