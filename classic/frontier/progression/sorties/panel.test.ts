import { expect, test, vi } from 'vitest';
import type { PanelContext } from '../../phone/kit/context.ts';
import * as markup from '../../phone/kit/markup.ts';
import { makeSorties } from './panel.ts';
import type { SortiePreference } from './rules.ts';

/** A phone in English with one army. */
function phone(available: number, preference: SortiePreference, army: object = {}) {
  const me = {
    id: 'ana',
    available,
    sorties: [preference],
    armies: [{ army: 0, squad: ['nova'], blocked: false, sortiePower: 40, ...army }],
  };
  const send = vi.fn<PanelContext['send']>();
  const ui = {
    ...markup,
    m: me,
    v: { campaign: 'c1' },
    t: (_: string, en: string) => en,
    n: String,
    go: (action: string, text: string) => markup.button(action, text),
    teamStatus: () => 'Returning',
    unavailable: () => false,
    send,
  } as unknown as PanelContext;
  return { me, send, sorties: makeSorties(ui) };
}

test.each([
  ['Assign at least one hero', 20, 100, 0, { squad: [], blocked: true }],
  ['Formation unavailable · Returning', 20, 100, 0, { blocked: true }],
  ['Need 5 free troops', 4, 10, 90, {}],
  ['', 12, 50, 0, {}],
  ['Raise the share and lower the reserve to send 5 troops', 9, 50, 6, {}],
  ['Lower the reserve to free up 5 troops', 20, 100, 18, {}],
  ['Increase the share to send at least 5 troops', 9, 50, 0, {}],
])('%j with %i free troops, share %i and reserve %i', (reason, free, share, reserve, army) => {
  expect(phone(free, { share, reserve }, army).sorties.reason(0)).toBe(reason);
});

test('an army shows its troops and strength, or its state', () => {
  expect(phone(12, { share: 50, reserve: 0 }).sorties.formation(0)).toBe('6 troops<br>⚡ 40');
  expect(phone(12, { share: 50, reserve: 0 }, { blocked: true }).sorties.formation(0)).toBe('Returning');
});

test('one box opens at a time, for one seat, and its buttons send orders', () => {
  const { me, send, sorties } = phone(12, { share: 50, reserve: 0 });
  const element = null as unknown as HTMLElement;
  const ids = () => [...sorties.panel(0).matchAll(/data-act="ssSet" data-id="([^"]*)"/g)].map(([, id]) => id);
  expect(ids()).toEqual([]);
  sorties.click!('ssToggle', '0', element);
  expect(ids()).toHaveLength(13);
  for (const id of ['0/addShare/-1', '0/reset/0', '0/share/0']) sorties.click!('ssSet', id, element);
  expect(send.mock.calls).toEqual([
    [{ type: 'sortieSize', army: 0, field: 'addShare', value: -1 }],
    [{ type: 'sortieSize', army: 0, field: 'reset' }],
  ]);
  me.id = 'bea';
  expect(ids()).toEqual([]);
});
