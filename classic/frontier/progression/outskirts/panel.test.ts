/*
 * Renders the outskirts dialogs on a test phone and searches their markup for the expected texts.
 * Changes to the commander show after `refresh`.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('a road opens from its first district on, and says what the next one waits for', () => {
  const { me, refresh, body } = testPhone();
  me.outskirts.levels[0] = 1;
  refresh();
  const buttons = body('ouHome').match(/<button.*?<\/button>/gs)!;
  // The first district is at level 1, and the second names it with the level 2 that it waits for.
  expect(buttons[0]).toContain('<small>Lv. 1</small>');
  expect(buttons[1]).toContain('<small>Water tower · Lv. 2</small>');
  expect(buttons.filter((button) => button.includes('class="ready"'))).toEqual([]);
  me.buildings.hq = 3;
  refresh();
  expect(body('ouHome').match(/class="ready"/g)).toHaveLength(2);
});

test('one crew restores the districts, and the page says what it lacks', () => {
  const { me, world, refresh, body, press } = testPhone();
  me.buildings.hq = 9;
  me.outskirts.levels = me.outskirts.levels.map(() => 1);
  Object.assign(me, { food: 40, metal: 5000 });
  refresh();
  press('ouSelect', '0');
  // The district needs 54 food and the commander has 40, so 14 are missing.
  expect(body('ouSite')).toContain('−14');
  me.outskirts.job = { site: 9, start: world.time, end: world.time + 90 };
  refresh();
  // The crew works on district 9, so the page of district 0 names that work with its 90 seconds
  // but offers no acceleration.
  expect(body('ouSite')).toContain('Shipyard · 1:30');
  expect(body('ouSite')).not.toContain('Speed up');
  press('ouSelect', '9');
  expect(body('ouSite')).toContain('Speed up');
  me.outskirts.levels[9] = 5;
  refresh();
  expect(body('ouSite')).toContain('Fully restored');
});
