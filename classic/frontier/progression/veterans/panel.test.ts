/*
 * Checks the veteran dialogs through a test phone: displayed bonuses, target shares and the order
 * sent by a weight tap.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

test('roles show their bonus from the gate on; shares show what they aim at', () => {
  const { me, refresh, press, body, send } = testPhone();
  const bonuses = () => [...body('vtHome').matchAll(/\+(\d+\.\d) %/g)].map(([, percent]) => percent);
  // At rank 0 each role previews its gate rank: 18 × (0.5 + 1/60) = 9.3, 12 × (0.5 + 5/60) = 7.0,
  // 16 × (0.5 + 12/60) = 11.2.
  expect(bonuses()).toEqual(['9.3', '7.0', '11.2']);
  expect(body('vtHome').match(/>Requires rank/g)).toHaveLength(3);

  me.veterans.xp = [1443, 0, 0];
  me.veterans.mix[1] = [1, 1, 0];
  refresh();
  // Rank 30 makes the factor 1, so the full rates appear.
  expect(bonuses()).toEqual(['18.0', '12.0', '16.0']);
  expect(body('vtHome')).toContain('1443 / 1443 XP');
  expect(body('vtMix').match(/· Auto/g)).toHaveLength(3);
  press('vtOpenMix', '1');
  expect([...body('vtMix').matchAll(/(\d+) % target/g)].map(([, target]) => target)).toEqual(['50', '50', '0']);
  press('vtWeight', '2|3');
  expect(send).toHaveBeenCalledWith({ type: 'branchMix', army: 1, branch: 2, value: 3 });
});
