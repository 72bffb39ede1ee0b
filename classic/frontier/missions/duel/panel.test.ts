/*
 * Checks that the duel page keeps a commander's points with their earlier alliance, escapes that
 * alliance's name and hides the boost.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('points stay with the banner under which they were won', () => {
  const { phone, body } = testPhone();
  expect(body('duHome')).toContain('Choose an alliance');
  const { duel } = phone.m;
  duel.me = { id: phone.m.id, team: 'old', name: '<Old>', points: 30, boost: false, counts: {} };
  const page = body('duHome');
  expect(page).toContain('Your points stay with &lt;Old&gt; until next round.');
  // With 30 points, the 20-point milestone is shown as reached.
  expect(page).toContain('✓ 20 · ◆ 1');
  expect(page).not.toContain('data-act="duBoost"');
});
