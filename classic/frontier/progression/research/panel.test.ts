/*
 * Drives the research dialogs through a test phone. The tests change the commander or the world
 * directly, call refresh so that the dialogs are drawn from the new state, tap with press and read
 * the markup with body. They cover the study page, the two taps of a policy switch and the note on
 * the next headquarters.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('a study shows what it gives now and next, and waits for a free laboratory', () => {
  const { me, world, refresh, body, press } = testPhone();
  expect(body('science')).toContain('0 / 220');
  press('rsPick', 'agronomy');
  expect(body('rsDetail')).toMatch(/0 %<\/b> → <b[^>]*>\+8 %/);
  me.research.agronomy = 20;
  me.study = { id: 'industry', start: world.time, end: world.time + 60 };
  refresh();
  // Level 20 is the top, so 20 × 8 = 160 per cent closes the line with no arrow to a next value.
  expect(body('rsDetail')).toContain('+160 %</b></span>');
  press('rsPick', 'industry');
  expect(body('rsDetail')).not.toContain('Next level');
  press('rsPick', 'tactics');
  expect(body('rsDetail')).toMatch(/data-act="research"[^>]* disabled>Laboratory busy/);
});

test('a policy changes at the second tap on its own page, and only after the wait', () => {
  const { me, world, refresh, body, press, send } = testPhone();
  Object.assign(me.research, { abundance: 1, planning: 1 });
  me.researchFocus = { city: { id: 'abundance', until: world.clock + 90 } };
  refresh();
  press('rsPick', 'planning');
  expect(body('rsDetail')).toContain('You will lose the bonus from Abundance.');
  expect(body('rsDetail')).toMatch(/data-act="rsConfirm"[^>]* disabled/);
  me.researchFocus.city!.until = 0;
  refresh();
  press('switchResearch', 'planning');
  press('rsConfirm');
  // Picking the study again drops the first tap, so the switch that follows must send nothing
  // until rsConfirm has armed it anew.
  press('rsPick', 'planning');
  press('switchResearch', 'planning');
  press('rsConfirm');
  expect(body('rsDetail')).toContain('Confirm switch');
  expect(send).not.toHaveBeenCalled();
  press('switchResearch', 'planning');
  expect(send.mock.calls).toEqual([[{ type: 'switchResearch', id: 'planning' }]]);
});

test('a large town weighs a study against its next headquarters', () => {
  const { me, refresh, body, press } = testPhone();
  Object.assign(me.buildings, { hq: 15, lab: 15 });
  me.research.agronomy = 12;
  Object.assign(me, { food: 4000, metal: 17_000, cores: 99 });
  refresh();
  press('rsPick', 'agronomy');
  const budget = 'for the next HQ at its current price.';
  expect(body('rsDetail')).toContain(budget);
  me.job = { kind: 'build', id: 'hq', start: 0, end: 99 };
  refresh();
  expect(body('rsDetail')).not.toContain(budget);
});
