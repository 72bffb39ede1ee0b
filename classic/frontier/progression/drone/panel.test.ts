/*
 * Drives the drone dialogs through a test seat: the commander's record is filled in, a dialog is
 * rendered to HTML, and single buttons are cut out of it by action and id. The tests then read a
 * button's text and disabled state, or tap it and look at the commands sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { fresh } from './rules.ts';

/** A seat with an assembled drone. */
function setUp(marches: object[] = []) {
  const seat = testPhone();
  const { phone, me, refresh } = seat;
  // Makes sure that a drone record exists, since the next line writes into it.
  fresh(me);
  Object.assign(me.drone!, { level: 6, parts: 50, installed: ['ember'] });
  me.buildings.hq = 5;
  refresh();
  Object.assign(phone.v, { marches });
  const home = seat.body('drHome');
  const control = (action: string, id: string): string =>
    home.match(new RegExp(`<button[^>]*data-act="${action}" data-id="${id}".*?</button>`))![0];
  return { ...seat, home, control };
}

test('each step names what is missing first', () => {
  const { home, control } = setUp();
  expect(control('drUpgrade', 'frame')).toMatch(/disabled.*Requires hangar 1</);
  // The lookahead forbids `disabled` anywhere before the label, so the button must be live.
  expect(control('drUpgrade', 'wing')).toMatch(/^((?!disabled).)*Upgrade</);
  expect(home).toContain('Siege strength');
  // Level 6 gives 0.4 × 6 = 2.4, as link is not installed; the interval is 4.6 − 0.05 × 6 = 4.30.
  expect(home).toContain('<b>+2.4 %</b>');
  expect(home).toContain('4.30 s');
});

test('while its army is away the whole loadout is frozen', () => {
  const { control } = setUp([{ id: 'ana', army: 0 }]);
  expect(control('drSlot', 'ember')).toContain('disabled');
  expect(control('drArmy', '1')).toContain('disabled');
  expect(control('drUpgrade', 'wing')).toMatch(/disabled.*Deployed/);
});

test('taps become commands', () => {
  const { press, send, body } = setUp();
  press('drArmy', 2);
  press('drSlot', 'wing');
  expect(send.mock.calls).toEqual([[{ type: 'droneArmy', army: 2 }], [{ type: 'droneSlot', id: 'wing' }]]);
  expect(body('drParts')).toContain('Sectors captured');
});
