/*
 * Checks the screens of permanent progression by changing the seat, refreshing the phone, and
 * comparing the markup and the orders sent. Several cases cover controls that need a second tap or
 * remember a choice, where the number and order of presses matter. The expected prices and counts
 * follow from the levels and stocks that each test sets beforehand.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../shell/fixture.ts';
import { fastButtons } from './fast-buttons.ts';
import { building, dialogs } from './screens.ts';

const job = (id: string, end: number, paidMinutes?: number) => ({
  kind: 'build' as const,
  id,
  start: 0,
  end,
  paidMinutes,
});

test('a speed-up takes two taps in a row on the same project', () => {
  const { phone, me, world, refresh, press, body, send } = testPhone();
  // 61 seconds are two started minutes, hence 2 cores at the first rate.
  me.job = job('mill', world.time + 61);
  // With 15 minutes already bought the rate is 2, so five minutes cost 10 cores.
  me.otherJobs = [job('lab', world.time + 2700, 15)];
  me.cores = 50;
  refresh();
  expect(body('pgWorks')).toContain('Speed up · −1:01 · 2 cores');
  expect(body('pgWorks')).toContain('Speed up · −5:00 · 10 cores');
  expect(building(phone, 'lab')).toContain('2 cores per started minute.');

  press('pgAccelerate', 'mill');
  // Arming the lab replaces the armed mill, so two taps on different projects send nothing.
  press('pgAccelerate', 'lab');
  expect(send).not.toHaveBeenCalled();
  expect(body('pgWorks')).toContain('Confirm · Speed up · −5:00');
  press('pgAccelerate', 'lab');
  expect(send.mock.calls).toEqual([[{ type: 'accelerate', id: 'lab' }]]);
  // The order has used up the confirmation; a further tap only arms the lab again.
  press('pgAccelerate', 'lab');
  expect(send).toHaveBeenCalledOnce();
});

// With 240 seconds left both limits give four minutes, so the second offer is dropped. Twenty
// minutes cost 15 × 1 + 5 × 2 = 25 cores, and five minutes after 12 bought ones cost 3 × 1 + 2 × 2
// = 7.
test.each([
  { left: 240, paid: 0, offers: ['−4:00 · 4'] },
  { left: 1200, paid: 0, offers: ['−5:00 · 5', '−20:00 · 25'] },
  { left: 300, paid: 12, offers: ['−5:00 · 7'] },
])('a study with $left s left and $paid minutes bought has $offers.length offers', ({ left, paid, offers }) => {
  const { me, world, refresh, phone, press, send } = testPhone();
  me.study = { id: 'agronomy', start: 0, end: world.time + left, paidMinutes: paid };
  me.cores = 50;
  refresh();
  const buttons = fastButtons(phone, 'study');
  expect([...buttons.matchAll(/Speed up · (.*?) cores/g)].map(([, offer]) => offer)).toEqual(offers);
  const id = /data-id="([^"]*)"/.exec(buttons)![1];
  press('pgFast', id);
  // The minutes are the first button's limit, 5 even where only four remain. The id ends in the
  // minutes bought so far.
  expect(send).toHaveBeenCalledWith({ type: 'fastProject', kind: 'study', id: `agronomy.1.${paid}`, minutes: 5 });
});

test('no button of these screens is dead', () => {
  const { phone, press, body } = testPhone();
  const screens = Object.keys(dialogs!).map(body).join('');
  // The loop asserts nothing itself, so a button without a handler has to fail inside `press`.
  for (const [, action] of screens.matchAll(/data-act="(pg\w+)"/g)) press(action!);
  press('pgSite', 'vault');
  expect(phone).toMatchObject({ dialog: 'building', building: 'vault' });
});

test('facilities stand in the order in which they open, each with what it waits for', () => {
  const { body } = testPhone();
  // Cutting at the heading leaves out the links to the office, vault and refinery that stand
  // higher on the page.
  const page = body('pgWorks').split('Specialist facilities')[1]!;
  // The `s` flag lets the lazy match run over line breaks, from each id to the first small text
  // after it.
  const facilities = [...page.matchAll(/data-id="(\w+)".*?<small>(.*?)<\/small>/gs)].map(([, id, state]) => [
    id,
    state,
  ]);
  expect(facilities).toEqual([
    ['bureau', 'Build now'],
    ['infantry', 'Build now'],
    ['command', 'HQ 2'],
    ['academyhall', 'HQ 2'],
    ['armory', 'HQ 3'],
    ['vault', 'HQ 3'],
    ['refinery', 'HQ 4'],
    ['airfield', 'HQ 5'],
  ]);
});

test('a school trains the chosen number, within what it offers', () => {
  const { me, refresh, body, press, send } = testPhone();
  Object.assign(me.buildings, { hq: 5, infantry: 4, barracks: 5 });
  Object.assign(me, { troops: 20, food: 1000, metal: 1000 });
  refresh();
  press('pgSchool', 'infantry');
  expect(body('pgArmy')).toContain('<b>14 / 14</b>');
  // Half of the 14 on offer is 7, and one less makes 6.
  press('pgQuantity', 'half');
  press('pgQuantity', '-1');
  expect(body('pgArmy')).toContain('Train · 6 · Tier II');
  press('pgTrain');
  press('pgMode', 'retrain');
  expect(body('pgArmy')).toContain('Choose the source branch.');
  // Retraining still lacks a source branch, so this press sends nothing and the drill stays the
  // only order.
  press('pgTrain');
  expect(send.mock.calls).toEqual([[{ type: 'drill', id: 'infantry', count: 6 }]]);
});

test('a relic that somebody wears changes hands at the second press', () => {
  const { me, refresh, body, press, send } = testPhone();
  const [first, second] = Object.keys(me.heroes).filter((id) => me.heroes[id]);
  me.relics = { compass: 1, ember: 2 };
  me.equippedRelics = { [first!]: 'compass' };
  refresh();
  press('pgWearer', second);
  press('pgEquip', 'ember');
  // Nobody wears the ember, so it went out at once; the compass sits on the first hero and waits
  // for a confirmation.
  press('pgEquip', 'compass');
  expect(send).toHaveBeenCalledTimes(1);
  expect(body('pgForge')).toContain('Confirm transfer');
  press('pgEquip', 'compass');
  expect(send).toHaveBeenLastCalledWith({ type: 'equipRelic', hero: second, id: 'compass' });
});

test('the infirmary proposes what can be paid, and says why nothing can be treated', () => {
  const { me, refresh, body, press, send } = testPhone();
  me.buildings.hospital = 3;
  me.wounded = { count: 12, roster: { infantry2: 2 } };
  Object.assign(me, { troops: 10, food: 9, metal: 100 });
  refresh();
  const control = () => /data-act="pgHeal" data-id="(\d+)"/.exec(body('pgClinic'))![1];
  expect(Number(control())).toBeLessThan(12);
  press('pgPatients', '12');
  // A group picked by hand is kept even when the stocks can't pay for it; the card then gives the
  // reason.
  expect(control()).toBe('12');
  expect(body('pgClinic')).toContain('Insufficient resources for this group.');
  press('pgHeal', '2');
  expect(send).toHaveBeenCalledWith({ type: 'heal', count: 2 });
  // Once an order has left, the picked 12 is forgotten and the proposal is again one that can be
  // paid.
  expect(Number(control())).toBeLessThan(12);
  me.troops = 999;
  refresh();
  expect(body('pgClinic')).toContain('Garrison full.');
});
