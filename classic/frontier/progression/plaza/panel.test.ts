/*
 * Checks the plaza dialogs through a test phone: each case changes the commander's record, calls
 * `refresh`, then reads the dialog markup or the orders sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import * as plaza from './panel.ts';

// The question belongs to one fair: tapping capture in between drops the one asked for trained,
// which must then be tapped twice in a row.
test('a running fair is replaced at the second tap only', () => {
  const { me, refresh, press, body, send } = testPhone();
  const tap = (id: string) => press('pzGoal', id);
  tap('works');
  expect(send).toHaveBeenCalledTimes(1);
  me.plaza.goal = 'works';
  refresh();
  tap('trained');
  tap('capture');
  tap('trained');
  expect(send).toHaveBeenCalledTimes(1);
  expect(body('pzFair')).toContain('Replace and lose progress?');
  tap('trained');
  expect(send).toHaveBeenLastCalledWith({ type: 'plazaFair', id: 'trained' });
});

// Two seals and 50 metal pay for level 1, which needs no cores.
test('a landmark shows what it waits for, then its price, then that it is complete', () => {
  const { phone, me, refresh, body } = testPhone();
  const page = () => body('pzItem');
  plaza.select(phone, 'skywing');
  expect(page()).toContain('HQ level · 1/6');
  me.buildings.hq = 6;
  me.plaza.seals = 2;
  Object.assign(me, { metal: 50 });
  refresh();
  expect(page()).toMatch(/data-act="pzUp"[^>]*vr-wide">Add to collection/);
  me.plaza.levels.skywing = 5;
  refresh();
  expect(page()).toContain('Maximum');
  expect(page()).not.toContain('pzUp');
});
