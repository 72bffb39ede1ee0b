import { expect, test } from 'vitest';
import { testPhone } from '../shell/fixture.ts';

/** A seat in the chapter that wants 25 resources brought home, in front of a sector. */
function camp(kind: 'farm' | 'mine', available = 60) {
  const { shell } = testPhone();
  const { m, v, state } = shell;
  const tile = v.tiles.findIndex((entry) => entry.kind === kind);
  Object.assign(m, { available, troops: available, support: 10, gatherTargets: [tile], targets: [tile] });
  Object.assign(m.operationsBook!, { chapter: 1 });
  Object.assign(m.armies[0], { yield: 0.5, mineYield: 2, power: 1000 });
  Object.assign(state, { tile, mission: 'gather', selection: 0, amount: 10 });
  return shell;
}

test.each([
  ['farm', 0, { remaining: 25, need: 50, expected: 5 }],
  ['mine', 0, { remaining: 25, need: 13, expected: 20 }],
  ['mine', 20, { remaining: 5, need: 5, expected: 20 }],
  ['mine', 25, null],
] as const)('what the chapter wants from a %s after %i', (kind, gathered, expected) => {
  const shell = camp(kind);
  shell.m.operationsBook!.life.gathered = gathered;
  expect(shell.screens.deploy.chapterHaul()).toEqual(expected);
});

test('the chapter’s amount is offered while it can be sent', () => {
  const shell = camp('mine');
  const offered = () => shell.screens.deploy.dispatch().includes('data-act="chapterCount"');
  expect(offered()).toBe(true);
  shell.state.amount = 13;
  expect(offered()).toBe(false);
  shell.state.amount = 5;
  shell.m.available = 12;
  expect(offered()).toBe(false);
});

test('allied support counts in the force sent and in the whole', () => {
  const shell = camp('farm', 50);
  Object.assign(shell.state, { mission: 'attack', amount: 20 });
  expect(shell.screens.deploy.dispatch()).toMatch(/Estimated deployed power.*?>500</s);
});

test('an army without heroes, and troops that are gone, cannot leave', () => {
  const shell = camp('farm');
  const order = () => /<button[^>]*data-act="dispatch"[^>]*>/.exec(shell.screens.deploy.dispatch())![0];
  expect(order()).not.toContain('disabled');
  shell.state.amount = 61;
  expect(order()).toContain('disabled');
  shell.state.amount = 10;
  shell.m.armies[0].squad = [];
  expect(order()).toContain('disabled');
  expect(shell.screens.deploy.dispatch()).toContain('You need a free squad');
});
