/*
 * Drives the astrolabe pages through a test phone: each test edits the state, calls `refresh`,
 * then compares the drawn markup or the orders sent.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('the page follows the next stage; others can be looked at', () => {
  const { me, refresh, body, press } = testPhone();
  me.astrolabe.level = 2;
  refresh();
  expect(body('obHome')).toContain('Next stage · III');
  press('obStage', '0');
  expect(body('obHome')).toContain('Complete · I');
  expect(body('obHome')).not.toContain('obBuild');
  press('obStage', '4');
  expect(body('obHome')).toMatch(/data-act="obBuild"[^>]* disabled>Finish earlier stages first/);
});

test('an alignment is confirmed in the season in which it was chosen', () => {
  const { me, world, refresh, body, press, send } = testPhone();
  me.astrolabe.level = 6;
  refresh();
  press('obChoose', 'flight');
  expect(body('obFocus')).toContain('Confirm for this season');
  world.season += 1;
  refresh();
  expect(body('obFocus')).not.toContain('obConfirm');
  press('obChoose', 'flight');
  // Only `flight` was chosen, so confirming another id must send nothing.
  press('obConfirm', 'legacy');
  expect(send).not.toHaveBeenCalled();
  press('obChoose', 'flight');
  press('obConfirm', 'flight');
  expect(send).toHaveBeenCalledWith({ type: 'wonderFocus', id: 'flight', season: world.season });
});
