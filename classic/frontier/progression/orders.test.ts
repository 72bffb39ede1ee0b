/*
 * Sends progression commands to one prepared commander at second 100 and reads the changes from
 * that commander. `services` replaces the engine with short answers, of which `complete` is a mock
 * that counts its calls. The replacement reads `p` and `away` at each call, so a test can reassign
 * either between two commands. The last test calls `donate` directly, without a command.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { commander } from '../engine/commander.ts';
import type { Commander, Cost, World } from '../ground/records.ts';
import type { EngineServices } from '../engine/services.ts';
import { donate, progressionOrder } from './orders.ts';

const w = { time: 100, clock: 0 } as World;
let p: Commander;
/** Armies away from home; army 0 leads `nova` and `bram`. */
let away: { army: number }[];
const complete = vi.fn<EngineServices['complete']>();
const services = {
  // Answers whether the price could be paid but takes nothing, so food and metal stay as they
  // were. Cores that the orders subtract themselves do change.
  pay: (_: World, payer: Commander, cost: Cost) => payer.food >= cost.food && payer.metal >= cost.metal,
  free: () => 60,
  cap: () => 100,
  deployments: () => away,
  // Turns the armies that are away into the heroes of their formations, the list on which hero
  // commands are refused.
  inField: () => away.flatMap(({ army }) => p.formations[army]),
  progress: () => {},
  complete,
} as unknown as EngineServices;

const send = (type: string, fields: object = {}) => progressionOrder(w, p, { type, ...fields } as never, services);

beforeEach(() => {
  p = commander(w, 'ana', 0);
  Object.assign(p.buildings, { hq: 9, infantry: 8, command: 1, refinery: 1, workshop: 1, academyhall: 4 });
  Object.assign(p, { troops: 60, food: 1000, metal: 1000, cores: 20 });
  away = [];
  complete.mockClear();
});

test('each kind of work runs once at a time', () => {
  // The second call is refused because `p.refining` is already set; the second `compass` fails on
  // `p.forging` in the same way.
  expect([send('refine'), send('refine')]).toEqual([true, false]);
  expect(p.refining).toEqual({ start: 100, end: 270, yield: 3 });
  expect([send('forge', { id: 'ember' }), send('forge', { id: 'compass' }), send('forge', { id: 'compass' })]).toEqual([
    false,
    true,
    false,
  ]);
  expect(p.forging).toEqual({ id: 'compass', level: 1, start: 100, end: 147 });
  expect([send('convert', { id: 'infantry', count: 5 }), send('convert', { id: 'infantry', count: 5 })]).toEqual([
    true,
    false,
  ]);
  expect(p.drills).toMatchObject([{ type: 'convert', count: 5, start: 100 }]);
});

test('an acceleration buys up to five minutes and lets finished work complete', () => {
  p.job = { kind: 'build', id: 'mill', start: 0, end: 820, paidMinutes: 14 };
  expect(send('accelerate', { id: 'mill' })).toBe(true);
  // Three purchases move the end from 820 to 520, 220 and 100. The third would reach −80 but stops
  // at the current time. They cost 5, 10 and 4 cores, and the fourth is refused because nothing is
  // left to shorten.
  expect([p.cores, p.job.end, p.job.paidMinutes]).toEqual([15, 520, 19]);
  expect(send('accelerate', { id: 'mill' })).toBe(true);
  expect([p.cores, p.job.end]).toEqual([5, 220]);
  expect(send('accelerate', { id: 'mill' })).toBe(true);
  expect([p.cores, p.job.end, complete.mock.calls.length]).toEqual([1, 100, 3]);
  expect(send('accelerate', { id: 'mill' })).toBe(false);
});

test('a fast study is bought once per tap', () => {
  p.study = { id: 'tactics', start: 0, end: 1100 };
  // Both taps send the same id. The first purchase changes the end and the paid minutes, and the
  // repeat is refused, so one price is taken.
  const tap = () => send('fastProject', { id: 'tactics.1.0', kind: 'study', minutes: 5 });
  expect([tap(), tap()]).toEqual([true, false]);
  expect([p.cores, p.study.end, p.study.paidMinutes]).toEqual([15, 800, 5]);
});

test('a doctrine changes at home only', () => {
  away = [{ army: 1 }];
  expect(send('doctrine', { id: 'air', army: 1 })).toBe(false);
  // There are three doctrines, so index 3 names no army. The repeat for army 0 fails because that
  // doctrine is already set.
  expect(send('doctrine', { id: 'air', army: 3 })).toBe(false);
  expect([send('doctrine', { id: 'air', army: 0 }), send('doctrine', { id: 'air', army: 0 })]).toEqual([true, false]);
  expect(p.doctrines).toEqual(['air', 'balanced', 'balanced']);
});

test('heroes learn and forget at home only', () => {
  p.experience.nova = 30;
  away = [{ army: 0 }];
  expect([send('talent', { id: 'lead', hero: 'nova' }), send('mentor', { id: 'nova', count: 5 })]).toEqual([
    false,
    false,
  ]);
  away = [];
  p.shards.rex = 53;
  // The count is an upper limit: here 3 shards of `rex` are used for 12 experience.
  expect(send('mentor', { id: 'nova', count: 5 })).toBe(true);
  expect([p.experience.nova, p.shards.rex]).toEqual([42, 50]);
  expect(send('talent', { id: 'lead', hero: 'nova' })).toBe(true);
  p.cores = 4;
  expect(send('respec', { hero: 'nova' })).toBe(false);
  p.cores = 5;
  // The first call spends the 5 cores and removes the talents, so the second has nothing to
  // forget.
  expect([send('respec', { hero: 'nova' }), send('respec', { hero: 'nova' })]).toEqual([true, false]);
  expect([p.talents, p.cores]).toEqual([{}, 0]);
});

test('a gift takes recruits first, then the lowest grades', () => {
  const ally = commander(w, 'bea', 0);
  p.regiments = { air2: 4, infantry1: 1 };
  // Of 8 available soldiers 5 are specialists, which leaves 3 recruits. A gift of 5 thus needs 2
  // specialists: the one of grade 1, then one of grade 2.
  donate(p, ally, { air2: 4, infantry1: 1 }, 8, 5);
  expect([p.regiments, ally.regiments]).toEqual([{ air2: 3 }, { infantry1: 1, air2: 1 }]);
  expect([p.troops, ally.troops]).toEqual([55, 33]);
});
