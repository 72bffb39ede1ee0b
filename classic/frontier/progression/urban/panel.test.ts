/*
 * Presses the plan page's buttons through a test phone and watches which orders leave it, then
 * checks the hint shown while a building is placed.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import * as urban from './panel.ts';
import { fresh, stamp } from './rules.ts';

test('an empty slot is saved at once, a filled one at the second press, a stale press never', () => {
  const { me, refresh, body, press, send } = testPhone();
  // Read anew from the rendered page for every press, since a stored key goes stale once the
  // layout changes.
  const key = () => /data-act="ubSave" data-id="([^"]*)"/.exec(body('ubPlan'))![1];
  press('ubPick', '1');
  press('ubSave', key());
  expect(send).toHaveBeenLastCalledWith({ type: 'urbanSave', revision: 0, stamp: stamp(me), index: 1 });

  // The clone keeps the saved plan apart from the live layout, which is altered below.
  me.urban = { ...fresh(), revision: 1, plans: [null, structuredClone(me.layout), null] };
  refresh();
  const old = key();
  press('ubSave', old);
  expect(body('ubPlan')).toContain('Confirm overwrite');
  me.layout.lab!.x += 1;
  refresh();
  press('ubSave', old);
  press('ubSave', key());
  // The one call is still the save into the empty slot: the old key is ignored, and the new key's
  // first press merely asks for confirmation.
  expect(send).toHaveBeenCalledTimes(1);
  press('ubSave', key());
  expect(send).toHaveBeenCalledTimes(2);
});

test('a building being placed hears of its partner', () => {
  const { phone, me, refresh } = testPhone();
  me.layout.mill = { x: 10, y: 10 };
  refresh();
  expect(urban.previewText(phone, 'market', { x: 16, y: 10 })).toBe('✓ Greenhouses · in range');
  // The limit compares squared distances: 6 plots apart gives 36 and is in reach, 7 gives 49 and
  // is not.
  expect(urban.previewText(phone, 'market', { x: 17, y: 10 })).toBe('↔ Greenhouses · too far');
  expect(urban.previewText(phone, 'tavern', { x: 10, y: 14 })).toBe('');
});
