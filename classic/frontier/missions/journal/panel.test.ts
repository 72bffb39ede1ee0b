import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { useWorldJournal } from './city-mode.ts';

const element = (objective?: string) => ({ dataset: { objective } }) as unknown as HTMLElement;

function setUp(lang: 'fr' | 'en' = 'en') {
  const phone = testPhone({ lang });
  const panel = phone.shell.panels.missions;
  return {
    ...phone,
    panel,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '', objective?: string) => panel.click!(action, id, element(objective)),
  };
}

test('the objective is the first goal still open', () => {
  const { me, refresh, panel, shell, body } = setUp();
  expect(panel.objective()).toMatchObject({ title: 'HQ level · 1/2', subtitle: 'Chapter 1 / 30 · First outpost' });
  Object.assign(me.buildings, { hq: 2, bureau: 1 });
  refresh();
  expect(panel.objective()).toMatchObject({ title: 'Open chest', progress: 1 });
  expect(body('msBook')).toMatch(/data-act="msClaim" data-id="chapter:0"[^>]*>Open</);
  me.journal!.chapter = 30;
  refresh();
  expect(panel.objective()).toEqual({ title: 'Campaign journal', subtitle: 'Operations', progress: 1 });
  shell.m.operationsBook = null;
  expect(panel.objective().progress).toBe(0);
  expect(panel.home!()).toBe('');
});

test('a chapter opens and closes under the finger', () => {
  const { body, tap } = setUp();
  const open = () => /data-id="(\d+)"[^>]*aria-expanded="true"/.exec(body('msChapters'))?.[1];
  expect(open()).toBe('0');
  tap('msExpand', '0');
  expect(open()).toBeUndefined();
  tap('msExpand', '0');
  expect(open()).toBe('0');
  tap('msExpand', '4');
  expect(open()).toBe('4');
});

test('a hunt takes the chosen share of the free troops, but never less than five', () => {
  const { me, refresh, body, tap, send, shell } = setUp();
  me.troops = 12;
  refresh();
  expect(body('msTitan')).toContain('12 / 12');
  tap('msShare', '0.25');
  tap('msHunt');
  expect(send).toHaveBeenCalledWith({ type: 'hunt', id: shell.v.titan.id, army: 0, count: 5 });
  me.troops = 3;
  refresh();
  expect(body('msTitan')).toMatch(/data-act="msHunt"[^>]* disabled>Five troops required/);
});

test('a city played from the main front has its own journal', () => {
  const { world, me, refresh, panel, body } = setUp('fr');
  expect(body('msBook')).toContain('data-act="msTitan"');
  useWorldJournal(world, me);
  refresh();
  expect(panel.headings!().msBook).toBe('Missions de cité');
  for (const id of ['msTitan', 'caHome', 'bdHome', 'msRadar']) {
    expect(body('msBook')).not.toContain(`data-act="${id}"`);
  }
  expect(body('msEvent')).not.toContain('Classement en direct');
});

test('"Go" leads to a building, a tab, a dialog or a target on the map', () => {
  const { shell, tap } = setUp();
  const at = () => [shell.state.tab, shell.state.dialog, shell.state.building];
  tap('msGo', 'lab');
  expect(at()).toEqual(['base', 'building', 'lab']);
  tap('msGo', 'msWeek');
  expect(at()[1]).toBe('msWeek');
  tap('msGo', 'heroes');
  expect(at().slice(0, 2)).toEqual(['heroes', '']);
  tap('msGo', 'world', 'gather');
  expect(at()[0]).toBe('world');
});
