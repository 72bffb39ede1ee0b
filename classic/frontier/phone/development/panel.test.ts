import { expect, test, vi } from 'vitest';
import { testPhone } from '../shell/fixture.ts';
import { fastButtons } from './fast-buttons.ts';

/** The panel touches no element. */
const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.progression;
  return {
    ...phone,
    panel,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

const job = (id: string, end: number, paidMinutes?: number) => ({
  kind: 'build' as const,
  id,
  start: 0,
  end,
  paidMinutes,
});

test('a speed-up takes two taps in a row on the same project, whatever the shell does in between', () => {
  const { me, world, refresh, panel, tap, body, send } = setUp();
  me.job = job('mill', world.time + 61);
  me.otherJobs = [job('lab', world.time + 2700, 15)];
  me.cores = 50;
  refresh();
  expect(body('pgWorks')).toContain('Speed up · −1:01 · 2 cores');
  expect(body('pgWorks')).toContain('Speed up · −5:00 · 10 cores');
  expect(panel.building('lab')).toContain('2 cores per started minute.');

  tap('pgAccelerate', 'mill');
  tap('pgAccelerate', 'lab');
  expect(send).not.toHaveBeenCalled();
  // Tabs are dialogs of the shell's: they never reach the panel.
  expect(tap('vtHome')).toBe(false);
  expect(body('pgWorks')).toContain('Confirm · Speed up · −5:00');
  tap('pgAccelerate', 'lab');
  expect(send.mock.calls).toEqual([[{ type: 'accelerate', id: 'lab' }]]);
  tap('pgAccelerate', 'lab');
  expect(send).toHaveBeenCalledOnce();
});

test.each([
  { left: 240, paid: 0, offers: ['−4:00 · 4'] },
  { left: 1200, paid: 0, offers: ['−5:00 · 5', '−20:00 · 25'] },
  { left: 300, paid: 12, offers: ['−5:00 · 7'] },
])('a study with $left s left and $paid minutes bought has $offers.length offers', ({ left, paid, offers }) => {
  const { me, world, refresh, shell, tap, send } = setUp();
  me.study = { id: 'agronomy', start: 0, end: world.time + left, paidMinutes: paid };
  me.cores = 50;
  refresh();
  const buttons = fastButtons(shell, 'study');
  expect([...buttons.matchAll(/Speed up · (.*?) cores/g)].map(([, offer]) => offer)).toEqual(offers);
  const id = /data-id="([^"]*)"/.exec(buttons)![1];
  tap('pgFast', id);
  expect(send).toHaveBeenCalledWith({ type: 'fastProject', kind: 'study', id: `agronomy.1.${paid}`, minutes: 5 });
});

test('no button of these screens is dead', () => {
  const { panel, shell, tap, body } = setUp();
  const building = vi.spyOn(shell, 'building');
  const screens = Object.keys(panel.panels!()).map(body).join('');
  const actions = new Set([...screens.matchAll(/data-act="(pg\w+)"/g)].map(([, action]) => action));
  expect([...actions].filter((action) => !Object.hasOwn(shell.headings(), action) && !tap(action))).toEqual([]);
  tap('pgSite', 'vault');
  expect(building).toHaveBeenLastCalledWith('vault');
});

test('facilities stand in the order in which they open, each with what it waits for', () => {
  const { body } = setUp();
  const page = body('pgWorks').split('Specialist facilities')[1];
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
  const { me, refresh, body, tap, send } = setUp();
  Object.assign(me.buildings, { hq: 5, infantry: 4, barracks: 5 });
  Object.assign(me, { troops: 20, food: 1000, metal: 1000 });
  refresh();
  tap('pgSchool', 'infantry');
  expect(body('pgArmy')).toContain('<b>14 / 14</b>');
  tap('pgQuantity', 'half');
  tap('pgQuantity', '-1');
  expect(body('pgArmy')).toContain('Train · 6 · Tier II');
  tap('pgTrain');
  tap('pgMode', 'retrain');
  expect(body('pgArmy')).toContain('Choose the source branch.');
  tap('pgTrain');
  expect(send.mock.calls).toEqual([[{ type: 'drill', id: 'infantry', count: 6 }]]);
});

test('a relic that somebody wears changes hands at the second tap', () => {
  const { me, refresh, body, tap, send } = setUp();
  const [first, second] = Object.keys(me.heroes).filter((id) => me.heroes[id]);
  me.relics = { compass: 1, ember: 2 };
  me.equippedRelics = { [first]: 'compass' };
  refresh();
  tap('pgWearer', second);
  tap('pgEquip', 'ember');
  tap('pgEquip', 'compass');
  expect(send).toHaveBeenCalledTimes(1);
  expect(body('pgForge')).toContain('Confirm transfer');
  tap('pgEquip', 'compass');
  expect(send).toHaveBeenLastCalledWith({ type: 'equipRelic', hero: second, id: 'compass' });
});

test('the infirmary proposes what can be paid, and says why nothing can be treated', () => {
  const { me, refresh, body, tap, send } = setUp();
  me.buildings.hospital = 3;
  me.wounded = { count: 12, roster: { infantry2: 2 } };
  Object.assign(me, { troops: 10, food: 9, metal: 100 });
  refresh();
  const control = () => /data-act="pgHeal" data-id="(\d+)"/.exec(body('pgClinic'))![1];
  expect(Number(control())).toBeLessThan(12);
  tap('pgPatients', '12');
  expect(control()).toBe('12');
  expect(body('pgClinic')).toContain('Insufficient resources for this group.');
  tap('pgHeal', '2');
  expect(send).toHaveBeenCalledWith({ type: 'heal', count: 2 });
  expect(Number(control())).toBeLessThan(12);
  me.troops = 999;
  refresh();
  expect(body('pgClinic')).toContain('Garrison full.');
});
