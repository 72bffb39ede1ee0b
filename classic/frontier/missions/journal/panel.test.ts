/*
 * Drives the mission panels through a simulated phone. Each test changes the commander or presses
 * an action, then reads the rendered markup, the sent order or the phone's own state. A direct
 * change to the commander needs refresh() before the panels are read again, while press() works on
 * the phone as it stands.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { useWorldJournal } from './city-mode.ts';
import * as journal from './panel.ts';

test('the objective is the first goal still open', () => {
  const { me, refresh, phone, body } = testPhone();
  expect(journal.objective(phone)).toMatchObject({
    title: 'HQ level · 1/2',
    subtitle: 'Chapter 1 / 30 · First outpost',
  });
  Object.assign(me.buildings, { hq: 2, bureau: 1 });
  refresh();
  expect(journal.objective(phone)).toMatchObject({ title: 'Open chest', progress: 1 });
  expect(body('msBook')).toMatch(/data-act="msClaim" data-id="chapter:0"[^>]*>Open</);
  // Chapters are indexed 0 to 29, so 30 stands for a finished story: no chapter is current and
  // progress is full.
  me.journal!.chapter = 30;
  refresh();
  expect(journal.objective(phone)).toEqual({ title: 'Campaign journal', subtitle: 'Operations', progress: 1 });
  // A phone without a book gets the same titles as a finished story, but progress 0 instead of 1.
  phone.m.operationsBook = null;
  expect(journal.objective(phone).progress).toBe(0);
});

test('a chapter opens and closes under the finger', () => {
  const { body, press } = testPhone();
  const open = () => /data-id="(\d+)"[^>]*aria-expanded="true"/.exec(body('msChapters'))?.[1];
  expect(open()).toBe('0');
  // The current chapter starts open without any press, so the first press on it has to close it.
  press('msExpand', '0');
  expect(open()).toBeUndefined();
  press('msExpand', '0');
  expect(open()).toBe('0');
  press('msExpand', '4');
  expect(open()).toBe('4');
});

test('a hunt takes the chosen share of the free troops, but never less than five', () => {
  const { me, refresh, body, press, send, phone } = testPhone();
  me.troops = 12;
  refresh();
  expect(body('msTitan')).toContain('12 / 12');
  // A quarter of 12 is 3, which the panel raises to the minimum of 5.
  press('msShare', '0.25');
  press('msHunt');
  expect(send).toHaveBeenCalledWith({ type: 'hunt', id: phone.v.titan.id, army: 0, count: 5 });
  me.troops = 3;
  refresh();
  expect(body('msTitan')).toMatch(/data-act="msHunt"[^>]* disabled>Five troops required/);
});

test('a city played from the main front has its own journal', () => {
  const { world, me, refresh, phone, body } = testPhone({ lang: 'fr' });
  expect(body('msBook')).toContain('data-act="msTitan"');
  useWorldJournal(world, me);
  refresh();
  expect(phone.headings.msBook).toBe('Missions de cité');
  for (const id of ['msTitan', 'caHome', 'bdHome', 'msRadar']) {
    expect(body('msBook')).not.toContain(`data-act="${id}"`);
  }
  expect(body('msEvent')).not.toContain('Classement en direct');
});

test('"Go" leads to a building, a tab, a dialog or a target on the map', () => {
  const { phone, press } = testPhone();
  const at = () => [phone.tab, phone.dialog, phone.building];
  press('msGo', 'lab');
  expect(at()).toEqual(['base', 'building', 'lab']);
  press('msGo', 'msWeek');
  expect(at()[1]).toBe('msWeek');
  press('msGo', 'heroes');
  // Only tab and dialog are compared here: going to a tab must also close the open dialog.
  expect(at().slice(0, 2)).toEqual(['heroes', '']);
  press('msGo', 'world');
  expect(at()[0]).toBe('world');
});
