/*
 * Runs the recruit queue's rules on plain commanders that each test builds and the rules change in
 * place. `send` gives an order at second 50 with the commander's current revision, and `duration`
 * and `pay` stand in for the host. The tests then read the group in training, the waiting groups,
 * the food and the revision. Later cases move the clock with `finish` or hand `check` a broken
 * queue.
 */
import { expect, test, vi } from 'vitest';
import type { Commander, Cost, World } from '../../ground/records.ts';
import { finish, order, room, check } from './rules.ts';

/** A town without barracks: groups of 8. */
const town = (changes: Partial<Commander> = {}): Commander =>
  ({ buildings: { barracks: 0 }, troops: 10, food: 100, training: null, ...changes }) as Commander;

const at = (time: number) => ({ time }) as World;

/** Ten seconds a group, whatever its size. */
const duration = () => 10;

const pay = (_: World, p: Commander, cost: Cost): boolean => {
  // Refuses before it subtracts, so that an order that cannot be paid leaves the commander as it
  // was.
  if (p.food < cost.food) return false;
  p.food -= cost.food;
  return true;
};

const send = (p: Commander, fields: object, space = 1000): boolean => {
  // `fields` comes last, so a case can replace the type or send a stale revision.
  const command = { type: 'musterAdd', revision: p.muster?.revision ?? 0, ...fields } as never;
  return order(at(50), p, command, space, duration, pay);
};

test('an order is cut into groups, the first of which starts at once', () => {
  const p = town();
  expect(send(p, { count: 20 })).toBe(true);
  // With groups of 8, 20 recruits become 8, 8 and 4. The order and the start of the first group
  // each raise the revision, hence 2, and the food falls by 20 × 3.
  expect(p.training).toEqual({ count: 8, start: 50, end: 60 });
  expect(p.muster).toEqual({ revision: 2, queue: [8, 4] });
  expect(p.food).toBe(40);
});

test('the queue takes twelve groups behind the one in training', () => {
  expect(room(town())).toBe(104);
  const training = { count: 8, start: 0, end: 10 };
  expect(room(town({ training, muster: { revision: 0, queue: Array(12).fill(8) } }))).toBe(0);
});

test('a cancelled group gives its food back and leaves the one in training alone', () => {
  const p = town();
  send(p, { count: 20 });
  expect(send(p, { type: 'musterCancel', index: 0 })).toBe(true);
  // The barracks is busy, so no group starts and the revision rises by one. The refund is 8 × 3 =
  // 24, from 40 to 64.
  expect(p.muster).toEqual({ revision: 3, queue: [4] });
  expect(p.food).toBe(64);
  expect(p.training?.count).toBe(8);
});

test.each([
  ['a stale revision', { count: 1, revision: 1 }],
  ['more recruits than the garrison has room for', { count: 11 }],
  ['more recruits than the queue has room for', { count: 105 }, 1000],
  ['more recruits than the food pays for', { count: 34 }, 1000],
  ['no recruits', { count: 0 }],
  ['half a recruit', { count: 1.5 }],
  ['cancelling a group that does not wait', { type: 'musterCancel', index: 0 }],
  ['another command', { type: 'train', count: 1 }],
])('refuses %s and changes nothing', (_, command, space = 10) => {
  const p = town();
  // The first case that lacks food asks for 34 × 3 = 102 of 100. The foreign command falls into
  // the cancel branch and fails there, since it has no index.
  expect(send(p, command, space)).toBe(false);
  expect(p).toEqual(town());
});

test('groups that fell due during an absence followed each other', () => {
  const p = town();
  send(p, { count: 30 });
  const trained = vi.fn<(count: number) => void>();
  // Cut into 8, 8, 8 and 6, the groups end at 60, 70, 80 and 90. The last one starts at 80, the
  // end before it, and not at 85.
  finish(p, 85, duration, trained);
  expect(trained.mock.calls).toEqual([[8], [8], [8]]);
  expect(p.troops).toBe(34);
  expect(p.training).toEqual({ count: 6, start: 80, end: 90 });
});

// A missing third value becomes a group in training, while the explicit null of the first case
// stays null.
test.each([
  ['waiting groups behind an idle barracks', { revision: 1, queue: [8] }, null],
  ['thirteen groups', { revision: 1, queue: Array(13).fill(1) }],
  ['a group above the barracks’ size', { revision: 1, queue: [9] }],
  ['a negative revision', { revision: -1, queue: [] }],
  ['a queue that is no list', { revision: 1, queue: {} }],
])('refuses a save with %s', (_, muster, training: Commander['training'] = { count: 1, start: 0, end: 9 }) => {
  const players = [town({ muster: muster as Commander['muster'], training })];
  expect(() => check({ players })).toThrow('Invalid recruit queue');
});

test('accepts a save of its own making', () => {
  const p = town();
  send(p, { count: 20 });
  expect(() => check({ players: [p, town()] })).not.toThrow();
});
