/*
 * Checks the sortie box as text and as taps, on a test phone whose state is overwritten with one
 * army. The wording of each obstacle, the badge and the orders sent are all read through the
 * functions of `screens.ts`.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import type { SortiePreference } from './rules.ts';
import { box, formation, reason } from './screens.ts';

/** A seat with one army. */
function setUp(available: number, preference: SortiePreference, army: object = {}) {
  const seat = testPhone();
  Object.assign(seat.phone.m, {
    available,
    sorties: [preference],
    armies: [{ army: 0, squad: ['nova'], blocked: false, sortiePower: 40, ...army }],
  });
  return seat;
}

// The rows also fix which reason wins: a missing hero comes before a blocked army, and too few
// free troops before any advice on settings. With 9 free, share 50 and reserve 6, the share gives
// 4 and the reserve leaves 3, so both must change.
test.each([
  ['Assign at least one hero', 20, 100, 0, { squad: [], blocked: true }],
  ['Formation unavailable · Hero already deployed', 20, 100, 0, { blocked: true }],
  ['Need 5 free troops', 4, 10, 90, {}],
  ['', 12, 50, 0, {}],
  ['Raise the share and lower the reserve to send 5 troops', 9, 50, 6, {}],
  ['Lower the reserve to free up 5 troops', 20, 100, 18, {}],
  ['Increase the share to send at least 5 troops', 9, 50, 0, {}],
])('%j with %i free troops, share %i and reserve %i', (text, free, share, reserve, army) => {
  const { phone } = setUp(free, { share, reserve }, army);
  expect(reason(phone, 0)).toBe(text);
});

test('an army shows its troops and strength, or its state', () => {
  expect(formation(setUp(12, { share: 50, reserve: 0 }).phone, 0)).toBe('6 troops<br>⚡ 40');
  expect(formation(setUp(12, { share: 50, reserve: 0 }, { blocked: true }).phone, 0)).toBe('Hero already deployed');
});

test('one box opens at a time, for one seat, and its buttons send orders', () => {
  const { phone, press, send } = setUp(12, { share: 50, reserve: 0 });
  const ids = () => [...box(phone, 0).matchAll(/data-act="ssSet" data-id="([^"]*)"/g)].map(([, id]) => id);
  expect(ids()).toEqual([]);
  press('ssToggle', 0);
  // Two share steps, four presets, six reserve steps and the reset.
  expect(ids()).toHaveLength(13);
  for (const id of ['0/addShare/-1', '0/reset/0', '0/share/0']) press('ssSet', id);
  expect(send.mock.calls).toEqual([
    [{ type: 'sortieSize', army: 0, field: 'addShare', value: -1 }],
    [{ type: 'sortieSize', army: 0, field: 'reset' }],
  ]);
  // The key of the open box includes the seat's id, so another id finds it closed.
  phone.m.id = 'bea';
  expect(ids()).toEqual([]);
});
