import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.residents;
  return {
    ...phone,
    panel,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

test('residents show up once somebody can join, and at their posts once somebody has', () => {
  const { me, refresh, panel, body, tap, send } = setUp();
  expect([panel.home!(), panel.building('hq'), panel.readyCount()]).toEqual(['', '', 0]);
  me.buildings.hq = 7;
  refresh();
  expect(panel.home!()).toContain('Ready to join · 1');
  expect(panel.building('hq')).toBe('');
  tap('rvInspect', 'ines');
  expect(body('rvPerson')).toContain('HQ level · 2 / 2');
  tap('rvRescue', 'ines');
  expect(send).toHaveBeenCalledWith({ type: 'rescue', id: 'ines' });
  me.residents = { ines: { site: 'hq', xp: 0, shift: 33 } };
  refresh();
  expect(panel.building('hq')).toContain('0:12 → +7 % HQ upgrade speed');
  expect(panel.building('mill')).toContain('Assign a resident');
});

test('only a free resident takes a free post at the first tap', () => {
  const { me, refresh, tap, send } = setUp();
  me.residents = { ines: { site: 'hq', xp: 0, shift: 45 }, tao: { site: null, xp: 0, shift: 0 } };
  refresh();
  tap('rvAssign', 'tao:lab');
  expect(send).toHaveBeenLastCalledWith({ type: 'assignResident', id: 'tao', site: 'lab' });
  tap('rvAssign', 'tao:hq');
  tap('rvFilter', 'all');
  tap('rvAssign', 'tao:hq');
  expect(send).toHaveBeenCalledTimes(1);
  tap('rvAssign', 'tao:hq');
  expect(send).toHaveBeenCalledTimes(2);
  tap('rvAssign', 'ines:none');
  expect(send).toHaveBeenCalledTimes(2);
  tap('rvAssign', 'ines:none');
  expect(send).toHaveBeenLastCalledWith({ type: 'assignResident', id: 'ines', site: 'none' });
});

test('the town lists who can join first, then who is closest to it', () => {
  const { me, refresh, body, tap } = setUp();
  Object.assign(me.buildings, { hq: 2 });
  me.research.agronomy = 1;
  refresh();
  tap('rvFilter', 'missing');
  const names = [...body('rvTown').matchAll(/data-act="rvInspect" data-id="(\w+)"/g)].map(([, id]) => id);
  expect(names.slice(0, 3)).toEqual(['ines', 'gus', 'tao']);
});
