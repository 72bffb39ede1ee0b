/*
 * Drives the garrison dialogs through a test phone: it reads rendered text, alters the commander,
 * then presses choices and watches what is sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { forecast, link } from './panel.ts';

test('the headquarters shows who defends it, and keeps its choices during a siege', () => {
  const { phone, me, refresh, body, press, send } = testPhone();
  expect(link(phone)).toContain('Balanced · ');
  expect(forecast(phone, 0)).toContain('HQ heroes after departure');
  expect(body('gsHome')).not.toContain('</b>Heroes');
  me.buildings.hq = 4;
  refresh();
  expect(body('gsHome')).toContain('</b>Heroes');

  // Balanced is already the stance, so this tap sends nothing.
  press('gsChoose', 'balanced');
  expect(send).not.toHaveBeenCalled();
  press('gsChoose', 'counter');
  expect(send).toHaveBeenLastCalledWith({ type: 'garrison', op: 'stance', id: 'counter' });

  me.garrison = { stance: 'counter', priority: phone.m.garrison.active.slice(0, 1) };
  refresh();
  expect(body('gsHeroes')).toContain('Preferred');
  // The lock is set on the view itself, without staging a siege; a refresh afterwards could
  // rebuild the view and lose it.
  phone.v = { ...phone.v, me: { ...phone.m, garrison: { ...phone.m.garrison, locked: true } } };
  expect(body('gsHeroes')).toContain('Siege in progress.');
  expect(body('gsHeroes')).toMatch(/data-act="gsRemove"[^>]* disabled/);
});
