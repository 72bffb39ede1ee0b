/*
 * Checks the deploy dialog and the chapter's gathering goal on a fixture phone. A shared helper
 * puts the seat before a farm or a mine with round figures; each test then changes a few fields
 * and reads the returned markup or figures.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../shell/fixture.ts';
import { deployment } from './deploy.ts';
import { chapterHaul } from './mission.ts';

/** A seat in the chapter that wants 25 resources brought home, in front of a sector. */
function camp(kind: 'farm' | 'mine', available = 60) {
  // The tile goes into both target lists, so gathering and attacking are allowed without further
  // setup.
  const { phone } = testPhone();
  const { m, v } = phone;
  const tile = v.tiles.findIndex((entry) => entry.kind === kind);
  Object.assign(m, { available, troops: available, support: 10, gatherTargets: [tile], targets: [tile] });
  Object.assign(m.operationsBook!, { chapter: 1 });
  Object.assign(m.armies[0]!, { yield: 0.5, mineYield: 2, power: 1000 });
  phone.tile = tile;
  Object.assign(phone.chosen.war, { mission: 'gather', selection: 0, amount: 10 });
  return phone;
}

// With 10 soldiers a farm brings 10 × 0.5 = 5 and a mine 10 × 2 = 20. The need rounds up: 25 / 2
// gives 13. With 5 remaining, 3 soldiers would do, but 5 are expected; a goal already met gives
// null.
test.each([
  ['farm', 0, { remaining: 25, need: 50, expected: 5 }],
  ['mine', 0, { remaining: 25, need: 13, expected: 20 }],
  ['mine', 20, { remaining: 5, need: 5, expected: 20 }],
  ['mine', 25, null],
] as const)('what the chapter wants from a %s after %i', (kind, gathered, expected) => {
  const phone = camp(kind);
  phone.m.operationsBook!.life.gathered = gathered;
  expect(chapterHaul(phone)).toEqual(expected);
});

// The need is 13: offered at 10 of 60, not once 13 are chosen, nor when only 12 are available.
test('the chapter’s amount is offered while it can be sent', () => {
  const phone = camp('mine');
  const offered = () => deployment(phone).includes('data-act="chapterCount"');
  expect(offered()).toBe(true);
  phone.chosen.war.amount = 13;
  expect(offered()).toBe(false);
  phone.chosen.war.amount = 5;
  phone.m.available = 12;
  expect(offered()).toBe(false);
});

// 1000 × (20 + 10) / (50 + 10) = 500.
test('allied support counts in the force sent and in the whole', () => {
  const phone = camp('farm', 50);
  Object.assign(phone.chosen.war, { mission: 'attack', amount: 20 });
  expect(deployment(phone)).toMatch(/Estimated deployed power.*?>500</s);
});

test('an army without heroes, and troops that are gone, cannot leave', () => {
  const phone = camp('farm');
  // Reads the opening tag only. The button must exist even when disabled, or the match is null and
  // the test fails.
  const order = () => /<button[^>]*data-act="dispatch"[^>]*>/.exec(deployment(phone))![0];
  expect(order()).not.toContain('disabled');
  phone.chosen.war.amount = 61;
  expect(order()).toContain('disabled');
  phone.chosen.war.amount = 10;
  phone.m.armies[0]!.squad = [];
  expect(order()).toContain('disabled');
  expect(deployment(phone)).toContain('You need a free squad');
});
