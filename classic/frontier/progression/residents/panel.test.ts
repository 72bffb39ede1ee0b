/*
 * Drives the residents' cards and dialogs through a test phone: a test changes the commander's
 * record, calls refresh, presses a tap by name, then reads the markup or the orders passed to
 * send. Since send only records the calls made to it, a test that needs a rescued resident writes
 * one into the record itself.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { readyCount } from './panel.ts';
import { building, home } from './screens.ts';

test('residents show up once somebody can join, and at their posts once somebody has', () => {
  const { phone, me, refresh, body, press, send } = testPhone();
  expect([home(phone), building(phone, 'hq'), readyCount(phone)]).toEqual(['', '', 0]);
  me.buildings.hq = 7;
  refresh();
  expect(home(phone)).toContain('Ready to join · 1');
  expect(building(phone, 'hq')).toBe('');
  press('rvInspect', 'ines');
  // With the HQ at level 7 the text still says 2 / 2, because progress is capped at the goal.
  expect(body('rvPerson')).toContain('HQ level · 2 / 2');
  press('rvRescue', 'ines');
  expect(send).toHaveBeenCalledWith({ type: 'rescue', id: 'ines' });
  // Of the 45 seconds of settling 33 have passed, so the card counts down from 0:12 and shows the
  // bonus to come.
  me.residents = { ines: { site: 'hq', xp: 0, shift: 33 } };
  refresh();
  expect(building(phone, 'hq')).toContain('0:12 → +7 % HQ upgrade speed');
  expect(building(phone, 'mill')).toContain('Assign a resident');
});

test('only a free resident takes a free post at the first press', () => {
  const { me, refresh, press, send } = testPhone();
  me.residents = { ines: { site: 'hq', xp: 0, shift: 45 }, tao: { site: null, xp: 0, shift: 0 } };
  refresh();
  press('rvAssign', 'tao:lab');
  expect(send).toHaveBeenLastCalledWith({ type: 'assignResident', id: 'tao', site: 'lab' });
  press('rvAssign', 'tao:hq');
  // A press on something else in between cancels the pending confirmation, so the next press
  // counts as a first one again.
  press('rvFilter', 'all');
  press('rvAssign', 'tao:hq');
  expect(send).toHaveBeenCalledTimes(1);
  press('rvAssign', 'tao:hq');
  expect(send).toHaveBeenCalledTimes(2);
  press('rvAssign', 'ines:none');
  expect(send).toHaveBeenCalledTimes(2);
  press('rvAssign', 'ines:none');
  expect(send).toHaveBeenLastCalledWith({ type: 'assignResident', id: 'ines', site: 'none' });
});

test('the town lists who can join first, then who is closest to it', () => {
  const { me, refresh, body, press } = testPhone();
  // Level 2 meets the goal of Ines, which gives her the lowest sort key. The others sort by the
  // share of their goal they have reached.
  Object.assign(me.buildings, { hq: 2 });
  me.research.agronomy = 1;
  refresh();
  press('rvFilter', 'missing');
  const names = [...body('rvTown').matchAll(/data-act="rvInspect" data-id="(\w+)"/g)].map(([, id]) => id);
  expect(names.slice(0, 3)).toEqual(['ines', 'gus', 'tao']);
});

test('inside the main front Mara’s goal leads to the outbreak, where soldiers are treated', () => {
  const { body, press, send } = testPhone({ embedded: true });
  press('rvInspect', 'mara');
  expect(body('rvPerson')).toContain('each “Traiter” on an outbreak site counts');
  press('rvOutbreak');
  expect(send).toHaveBeenCalledWith({ type: 'dominion', tab: 'map', objective: false, target: 'fronts' });
});
