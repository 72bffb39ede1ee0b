/*
 * Tests the heirloom rules: the price of each step, the orders that raise a rank or switch a mode,
 * the bonuses that result and the check of a save. `owner` builds a commander with the given
 * sparks and heirlooms, and most tests work on such a record.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { World } from '../../ground/records.ts';
import { BONDS } from '../paragons/tables.ts';
import { field, heroes, type Heirloom, fresh, order, price, skill, check } from './rules.ts';

const owner = (dust: number, items: Record<string, Heirloom> = {}) => {
  const p = commander({ time: 0, clock: 0 } as World, 'ana', 0);
  p.heirlooms = { dust, items };
  return p;
};

test('heirlooms follow the bonds', () => {
  expect(heroes).toEqual(BONDS.flatMap((bond) => bond.heroes));
});

test('all steps together cost 42 sparks', () => {
  // The sparks run 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, which makes 42.
  const steps = Array.from({ length: 12 }, (_, from) => price(from)!);
  expect(steps.reduce((sum, { dust }) => sum + dust, 0)).toBe(42);
  expect([steps[3], steps[11], price(12)]).toEqual([
    { dust: 2, hero: 4, stars: 2 },
    { dust: 6, hero: 30, stars: 4 },
    null,
  ]);
});

test('an heirloom rises step by step and finds its mode at the fourth rank', () => {
  // The first four steps cost 1 + 1 + 2 + 2 = 6 sparks, so one is left.
  const p = owner(7);
  Object.assign(p.heroes, { nova: 5 });
  Object.assign(p.stars, { nova: 2 });
  const send = (command: object, locked = false) => order(p, { id: 'nova', ...command } as never, locked);
  const raise = (level: number) => send({ type: 'heirLevel', level });
  expect(send({ type: 'heirLevel', level: 0 }, true)).toBe(false);
  expect(order(p, { type: 'heirLevel', id: 'iris', level: 0 } as never, false)).toBe(false);
  // The second `raise(0)` names a rank that has already passed, so it is refused and costs
  // nothing.
  expect([raise(0), raise(0), raise(1), raise(2)]).toEqual([true, false, true, true]);
  expect(send({ type: 'heirMode', mode: 'ward' })).toBe(false);
  expect(raise(3)).toBe(true);
  expect(p.heirlooms).toEqual({ dust: 1, items: { nova: { rank: 4, mode: 'force' } } });
  // Level 5 and two stars would do for this step, but it costs 3 sparks and one is left.
  expect(raise(4)).toBe(false);
  // Refused as already active, refused as unknown, then accepted.
  expect(['force', 'sword', 'pulse'].map((mode) => send({ type: 'heirMode', mode }))).toEqual([false, false, true]);
  expect(() => check(p)).not.toThrow();
});

test('gems act where the mode sends them', () => {
  const p = owner(0, {
    nova: { rank: 4, mode: 'force' },
    bram: { rank: 8, mode: 'force' },
    rex: { rank: 12, mode: 'pulse' },
  });
  // Nova has one gem and Bram two, so the squad gets 1 + 0.015 × 3 = 1.045.
  expect([field(p, 'force'), field(p, 'ward')]).toEqual([1.045, 1]);
  // Rex gets 0.015 × 12 = 0.18 for his ranks and 0.08 × 3 = 0.24 for his gems in `pulse`.
  expect([skill(p, 'rex'), skill(p, 'bram'), skill({}, 'nova')]).toEqual([1.42, 1.12, 1]);
});

test.each<[string, unknown]>([
  ['a mode before the fourth rank', { dust: 0, items: { nova: { rank: 2, mode: 'ward' } } }],
  ['no mode from the fourth rank on', { dust: 0, items: { nova: { rank: 5, mode: '' } } }],
  ['the heirloom of a hero who never joined', { dust: 0, items: { iris: { rank: 1, mode: '' } } }],
  ['half a spark', { dust: 0.5, items: {} }],
  ['no heirlooms at all', { dust: 0 }],
])('refuses a save with %s', (_, heirlooms) => {
  const p = Object.assign(owner(0), { heirlooms });
  expect(() => check(p)).toThrow('Invalid hero heirloom');
});

test('the record is created once', () => {
  // `toBe` compares identity, so the second call must return the stored object and not an equal
  // one.
  const p = {};
  expect(fresh(p)).toBe(fresh(p));
});
