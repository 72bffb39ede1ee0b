import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { fresh, stamp } from './rules.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.urban;
  return {
    ...phone,
    panel,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

test('an empty slot is saved at once, a filled one at the second tap, a stale tap never', () => {
  const { me, refresh, body, tap, send } = setUp();
  const key = () => /data-act="ubSave" data-id="([^"]*)"/.exec(body('ubPlan'))![1];
  tap('ubPick', '1');
  tap('ubSave', key());
  expect(send).toHaveBeenLastCalledWith({ type: 'urbanSave', revision: 0, stamp: stamp(me), index: 1 });

  me.urban = { ...fresh(), revision: 1, plans: [null, structuredClone(me.layout), null] };
  refresh();
  const old = key();
  tap('ubSave', old);
  expect(body('ubPlan')).toContain('Confirm overwrite');
  me.layout.lab.x += 1;
  refresh();
  tap('ubSave', old);
  tap('ubSave', key());
  expect(send).toHaveBeenCalledTimes(1);
  tap('ubSave', key());
  expect(send).toHaveBeenCalledTimes(2);
});

test('a building being placed hears of its partner', () => {
  const { me, refresh, panel } = setUp();
  me.layout.mill = { x: 10, y: 10 };
  refresh();
  expect(panel.previewText('market', { x: 16, y: 10 })).toBe('✓ Greenhouses · in range');
  expect(panel.previewText('market', { x: 17, y: 10 })).toBe('↔ Greenhouses · too far');
  expect(panel.previewText('tavern', { x: 10, y: 14 })).toBe('');
});
