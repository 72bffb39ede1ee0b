import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { World } from '../../ground/records.ts';
import type { PanelContext } from '../../phone/kit/context.ts';
import * as markup from '../../phone/kit/markup.ts';
import { musterPhone } from './panel.ts';

const send = vi.fn<PanelContext['send']>();

/** The panel looks at actions and ids only. */
const NO_ELEMENT = null as unknown as HTMLElement;

/** A phone in English on a seat with room for 30 recruits and food for 20. */
function phone(changes: object = {}) {
  const p = commander({ time: 0, clock: 0 } as World, 'ana', 0);
  const me = { ...p, capacity: 58, troops: 28, food: 62, recruitRate: 1, ...changes };
  const ui = {
    ...markup,
    m: me,
    v: { time: 100, me },
    t: (_: string, en: string) => en,
    n: String,
    control: (action: string, text: string, disabled = false, id = '') => markup.button(action, text, '', disabled, id),
    go: (action: string, text: string) => markup.button(action, text),
    send,
  } as unknown as PanelContext;
  const panel = musterPhone(ui);
  const body = () => panel.panels!().muHome();
  /** Taps the first control of an action, as the shell would; false when it is disabled. */
  const tap = (action: string, choice = '') => {
    const controls = body().match(/<button[^>]*>/g)!;
    const control = controls.find((tag) => tag.includes(`data-act="${action}" data-id="${choice}`))!;
    const id = control.match(/data-id="([^"]*)"/)![1];
    return !control.includes(' disabled') && panel.click!(action, id, NO_ELEMENT);
  };
  return { me, panel, body, tap };
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
  send.mockClear();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the amount follows the taps within what can be ordered', () => {
  const { me, body, tap } = phone();
  expect(body()).toContain('Train 10<');
  tap('muAmount', '+');
  expect(body()).toContain('Train 11<');
  tap('muAmount', 'max');
  expect(body()).toContain('Train 20<');
  // Groups of 10: 6 s and a third of a second a head, rounded up, for each.
  expect(body()).toContain('Estimated finish in 0:20 · 60 food');
  tap('muAmount', 'half');
  me.food = 15;
  expect(body()).toContain('Train 5<');
  me.food = 2;
  expect(body()).toContain('Not enough food.');
  me.capacity = 28;
  expect(body()).toContain('Garrison full.');
});

test('an order leaves once, until the host answers or the wait is over', () => {
  const { me, panel, tap } = phone();
  expect(tap('muAdd')).toBe(true);
  expect(tap('muAdd')).toBe(false);
  expect(panel.click!('muAdd', '0-10', NO_ELEMENT)).toBe(true);
  expect(send.mock.calls).toEqual([[{ type: 'musterAdd', revision: 0, count: 10 }]]);

  vi.advanceTimersByTime(1300);
  expect(tap('muAdd')).toBe(true);
  me.muster = { revision: 3, queue: [10, 4] };
  me.training = { count: 10, start: 95, end: 105 };
  expect(tap('muCancel')).toBe(true);
  expect(send.mock.lastCall).toEqual([{ type: 'musterCancel', revision: 3, index: 0 }]);
});

test('a tap on an outdated screen sends nothing', () => {
  const { panel } = phone({ muster: { revision: 3, queue: [] } });
  panel.click!('muAdd', '2-10', NO_ELEMENT);
  panel.click!('muAdd', '3-9', NO_ELEMENT);
  panel.click!('muCancel', '2-0', NO_ELEMENT);
  expect(send).not.toHaveBeenCalled();
  expect(panel.click!('pgTrain', '', NO_ELEMENT)).toBe(false);
});
