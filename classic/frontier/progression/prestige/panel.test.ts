/*
 * Checks the prestige screens through their markup and the commands they send. Direct changes to
 * `me` are followed by `refresh` before a body is read again.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { honorsReport } from './screens.ts';

// The second argument lists the manoeuvres that were ready, the third the one that fired; ready
// ones without a cast give the "did not occur" text.
test('a debrief tells of the manoeuvre and the marks, and leads on', () => {
  testPhone();
  expect(honorsReport([], [], null)).toBe('');
  const missed = honorsReport([], ['focus'], null);
  expect(missed).toContain('Maneuver conditions did not occur on this run.');
  expect(missed).toContain('data-act="prPairs"');
  const marks = honorsReport([{ i: 1, n: 3 }], ['focus'], { id: 'focus', amount: 42 });
  expect(marks).toContain('Skybreak · damage 42');
  expect(marks).toContain('Service marks · Armor +3');
  expect(marks).toContain('data-act="prRanks"');
});

// Six marks and six elite infantry suffice for branch 0. A job on branch 1 then disables that
// button, while branch 1 itself shows only its preview.
test('one ceremony at a time; its own branch offers nothing meanwhile', () => {
  const { me, world, refresh, body, press } = testPhone();
  Object.assign(me.buildings, { hq: 23, infantry: 22 });
  Object.assign(me, { food: 9999, metal: 9999, cores: 99, regiments: { infantry6: 6 }, troops: 20 });
  me.veterans.xp = [1443, 1443, 0];
  me.prestige.marks = [6, 6, 0];
  refresh();
  expect(body('prRanks')).toMatch(/data-act="prPromote" data-id="0\|0"[^>]*vr-wide">Spend and start ceremony/);
  me.prestige.job = { branch: 1, level: 1, start: world.time, end: world.time + 600 };
  refresh();
  expect(body('prRanks')).toMatch(/data-act="prPromote"[^>]* disabled>One ceremony at a time/);
  press('prBranch', '1');
  expect(body('prRanks')).not.toContain('prPromote');
  expect(body('prRanks')).toContain('Decorated grade VI preview');
});

// Slot 3, the garrison, starts on `auto`, so the first press sends nothing.
test('a plan changes only when another one is chosen', () => {
  const { press, send } = testPhone();
  press('prPlan', '3|auto');
  press('prPlan', '3|cover');
  expect(send.mock.calls).toEqual([[{ type: 'pairPlan', slot: 3, id: 'cover' }]]);
});
