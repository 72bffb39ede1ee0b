import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

const NO_ELEMENT = null as unknown as HTMLElement;

function setUp() {
  const phone = testPhone();
  const panel = phone.shell.panels.observatory;
  return {
    ...phone,
    body: (dialog: string) => panel.panels!()[dialog](),
    tap: (action: string, id = '') => panel.click!(action, id, NO_ELEMENT),
  };
}

test('the page follows the next stage; others can be looked at', () => {
  const { me, refresh, body, tap } = setUp();
  me.astrolabe.level = 2;
  refresh();
  expect(body('obHome')).toContain('Next stage · III');
  tap('obStage', '0');
  expect(body('obHome')).toContain('Complete · I');
  expect(body('obHome')).not.toContain('obBuild');
  tap('obStage', '4');
  expect(body('obHome')).toMatch(/data-act="obBuild"[^>]* disabled>Finish earlier stages first/);
});

test('an alignment is confirmed in the season in which it was chosen', () => {
  const { me, world, refresh, body, tap, send } = setUp();
  me.astrolabe.level = 6;
  refresh();
  tap('obChoose', 'flight');
  expect(body('obFocus')).toContain('Confirm for this season');
  world.season += 1;
  refresh();
  expect(body('obFocus')).not.toContain('obConfirm');
  tap('obChoose', 'flight');
  tap('obConfirm', 'legacy');
  expect(send).not.toHaveBeenCalled();
  tap('obChoose', 'flight');
  tap('obConfirm', 'flight');
  expect(send).toHaveBeenCalledWith({ type: 'wonderFocus', id: 'flight', season: world.season });
});
