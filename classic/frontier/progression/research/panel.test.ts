import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.research;
  return {
    ...phone,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

test('a study shows what it gives now and next, and waits for a free laboratory', () => {
  const { me, world, refresh, body, tap } = setUp();
  expect(body('science')).toContain('0 / 220');
  tap('rsPick', 'agronomy');
  expect(body('rsDetail')).toMatch(/0 %<\/b> → <b[^>]*>\+8 %/);
  me.research.agronomy = 20;
  me.study = { id: 'industry', start: world.time, end: world.time + 60 };
  refresh();
  expect(body('rsDetail')).toContain('+160 %</b></span>');
  tap('rsPick', 'industry');
  expect(body('rsDetail')).not.toContain('Next level');
  tap('rsPick', 'tactics');
  expect(body('rsDetail')).toMatch(/data-act="research"[^>]* disabled>Laboratory busy/);
});

test('a policy changes at the second tap on its own page, and only after the wait', () => {
  const { me, world, refresh, body, tap, send } = setUp();
  Object.assign(me.research, { abundance: 1, planning: 1 });
  me.researchFocus = { city: { id: 'abundance', until: world.clock + 90 } };
  refresh();
  tap('rsPick', 'planning');
  expect(body('rsDetail')).toContain('You will lose the bonus from Abundance.');
  expect(body('rsDetail')).toMatch(/data-act="rsConfirm"[^>]* disabled/);
  me.researchFocus.city!.until = 0;
  refresh();
  expect(tap('switchResearch', 'planning')).toBe(false);
  tap('rsConfirm');
  tap('rsPick', 'planning');
  expect(tap('switchResearch', 'planning')).toBe(false);
  tap('rsConfirm');
  expect(body('rsDetail')).toContain('Confirm switch');
  expect(tap('switchResearch', 'planning')).toBe(true);
  expect(send.mock.calls).toEqual([[{ type: 'switchResearch', id: 'planning' }]]);
});

test('a large town weighs a study against its next headquarters', () => {
  const { me, refresh, body, tap } = setUp();
  Object.assign(me.buildings, { hq: 15, lab: 15 });
  me.research.agronomy = 12;
  Object.assign(me, { food: 4000, metal: 17_000, cores: 99 });
  refresh();
  tap('rsPick', 'agronomy');
  const budget = 'for the next HQ at its current price.';
  expect(body('rsDetail')).toContain(budget);
  me.job = { kind: 'build', id: 'hq', start: 0, end: 99 };
  refresh();
  expect(body('rsDetail')).not.toContain(budget);
});
