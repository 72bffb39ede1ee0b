/*
 * Drives the squad editor through simulated taps and checks both its working copy and the buttons
 * that it draws. Each test starts from a new `editor()`, whose phone and commander are shared by
 * the helpers returned with it. Changes to `me` stand in for an answer from the host and reach the
 * phone through `refresh`.
 */
import { expect, test } from 'vitest';
import { teamEditor } from '../../phone/heroes/squads.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { confirmed, unsaved } from './panel.ts';
import { head } from './screens.ts';

/** The squad editor on army 1 of a commander with seven heroes. */
function editor() {
  const seat = testPhone();
  const { phone, me, press } = seat;
  for (const id of ['nova', 'bram', 'iris', 'mei', 'rex', 'orion', 'flint']) me.heroes[id] = 1;
  me.formations = [['nova', 'bram'], ['mei'], ['rex']];
  seat.refresh();
  press('editTeam', 0);
  // Returns the opening tag and the text up to the next tag, enough to look for `disabled` or the
  // `•` of an unsaved army. It is undefined when no such button exists.
  const button = (action: string, id: string | number = '') =>
    new RegExp(`<button[^>]*data-act="${action}" data-id="${id}"[^>]*>[^<]*`).exec(teamEditor(phone))?.[0];
  return { ...seat, copy: () => phone.chosen.heroes.lineup!, button };
}

test('an army keeps its changes while the player looks at another one', () => {
  const { press, copy, button, phone } = editor();
  expect(button('saveTeam')).toContain('disabled');
  press('fmStyle', 'guard');
  press('teamArmy', 1);
  expect(copy()).toMatchObject({ army: 1, ids: ['mei'], plan: { style: 'assault' } });
  expect(button('teamArmy', 0)).toContain('•');
  expect(button('teamArmy', 1)).not.toContain('•');
  press('teamArmy', 0);
  expect(copy().plan.style).toBe('guard');
  expect(button('saveTeam')).not.toContain('disabled');
  press('close');
  press('editTeam', 0);
  // Closing discards the unsaved copies, so the editor opens again with the stored style.
  expect(copy().plan.style).toBe('assault');
  expect(unsaved(phone)).toBeUndefined();
});

test('a name that cannot be stored holds the save back', () => {
  const { copy, button, press, phone } = editor();
  press('fmOptions');
  // `readPlan` refuses `<`, which blocks the save, while the field still shows the typed text in
  // escaped form.
  copy().plan.name = '<b>';
  expect(button('saveTeam')).toContain('disabled');
  expect(head(phone, copy())).toContain('value="&lt;b&gt;"');
  copy().plan.name = 'Aurore';
  expect(button('saveTeam')).not.toContain('disabled');
});

test('two taps exchange two heroes; empty places take no part', () => {
  const { press, copy, button } = editor();
  press('teamSlot', 0);
  press('fmSwap');
  // Army 0 has two heroes, so place 2 is empty and cannot take part in the exchange.
  expect(button('teamSlot', 2)).toContain('disabled');
  press('teamSlot', 2);
  press('teamSlot', 1);
  expect(copy()).toMatchObject({ ids: ['bram', 'nova'], slot: 1, swap: false, tip: 'Positions swapped.' });
});

test('a suggestion leaves reserved heroes alone, and says when nothing is better', () => {
  const { press, copy } = editor();
  press('fmExclusive');
  press('fmSuggest');
  // With mei and rex reserved by the other armies, five of the seven heroes are left for three
  // places.
  expect(copy().ids).toHaveLength(3);
  expect(copy().ids).not.toContain('mei');
  expect(copy().ids).not.toContain('rex');
  expect(copy().tip).toBe('Assault · Review the suggestion before saving.');
  press('fmSuggest');
  expect(copy().tip).toBe('Assault · This squad already fits.');
});

test('presets are part of what is saved', () => {
  const { press, copy, send, me, refresh, phone } = editor();
  press('fmStore');
  press('teamSlot', 2);
  press('teamPick', 'iris');
  press('fmLoad');
  expect(copy().ids).toEqual(['nova', 'bram']);
  press('saveTeam');
  const plan = { name: '', style: 'assault', exclusive: false, presets: { assault: ['nova', 'bram'] } };
  expect(send).toHaveBeenCalledWith({ type: 'lineup', army: 0, heroes: ['nova', 'bram'], plan });
  press('fmReset');
  expect(copy().plan.presets).toEqual(plan.presets);
  // The reset kept the stored preset, which the commander's plan does not have yet; the copy
  // counts as confirmed once the snapshot includes it.
  expect(confirmed(phone, copy())).toBe(false);
  me.formationPlans = [structuredClone(copy().plan), null, null];
  refresh();
  expect(confirmed(phone, copy())).toBe(true);
});
