/*
 * Runs the workshop's rules on small hand-made records: quotes, the queue, market orders, the time
 * reserve, manuals, gifts and the save check. A test builds commanders with maker, places them in
 * a world and issues orders through send, then compares the records that the order changed.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { bookXP, finish, fresh, order, quote, requests, tasks } from './rules.ts';
import { check } from './save-check.ts';

/**
 * Commanders share this object unless a test passes its own, so it must not be modified in place.
 * Workshop 4 holds 2 + 4 / 2 = 4 batches and divides work by 1.16.
 */
const buildings = { workshop: 4, hangar: 1, academy: 2, academyhall: 1, foundry: 1, mill: 1, lab: 1, market: 1 };

/**
 * The changes replace fields of the commander, while stock goes into its factory. fresh returns
 * the very record it stores, so the assignment reaches p.factory.
 */
const maker = (stock: object = {}, changes: object = {}): Commander => {
  const p = {
    id: 'ann',
    name: 'Ann',
    home: 1,
    alliance: 'a1',
    buildings,
    food: 1000,
    metal: 1000,
    cores: 10,
    tickets: 0,
    heroes: { nova: 1, mei: 0 },
    experience: { nova: 2990 },
    heirlooms: { dust: 0, items: {} },
    job: null,
    otherJobs: [],
    drills: [],
    ...changes,
  } as unknown as Commander;
  Object.assign(fresh(p), stock);
  return p;
};

/**
 * Play time and calendar time are separate: batches and tasks run on time 100, the market on
 * clock, here the first second of day 20,000.
 */
const world = (p: Commander, ...others: Commander[]): World =>
  ({ time: 100, clock: 20_000 * 86_400, players: [p, ...others] }) as World;

/**
 * Completion does nothing here, so a shortened task stays on the record for inspection.
 */
const services = { complete: () => {}, report: () => {} };

/**
 * Reads the revision at each call, since a successful order raises it; an order built beforehand
 * would be refused.
 */
const send = (w: World, p: Commander, type: string, fields: object): boolean =>
  order(w, p, { type, revision: p.factory.revision, ...fields } as never, services);

test('missing intermediates are made within the batch', () => {
  expect(quote(maker({}, { buildings: { workshop: 2 } }), 3, 1)).toMatchObject({
    paid: { metal: 100, food: 25, cores: 1 },
    duration: 167,
  });
  expect(quote(maker({ alloy: 1, cell: 1 }, { buildings: { workshop: 2 } }), 3, 1)).toMatchObject({
    paid: { alloy: 1, cell: 1 },
    duration: 70,
  });
  // Three units need six alloys: four come from stock and two are made first, along with three
  // cells. The ordered product comes last in the steps.
  expect(quote(maker({ alloy: 4 }), 4, 3)).toEqual({
    paid: { alloy: 4, metal: 230, food: 75, cores: 3 },
    steps: [
      { i: 0, n: 2 },
      { i: 2, n: 3 },
      { i: 4, n: 3 },
    ],
    duration: 466,
    ready: true,
    affordable: true,
  });
  expect(quote(maker({}, { buildings: { workshop: 0, foundry: 3 } }), 0, 1)?.ready).toBe(false);
  // Product 7 is past the last index, and 2 is not a batch size.
  expect([quote(maker(), 7, 1), quote(maker(), 0, 2)]).toEqual([null, null]);
});

test('batches follow each other; a waiting one can be called off and pays back to the unit', () => {
  const p = maker({ alloy: 1 });
  const w = world(p);
  for (const index of [1, 4, 0]) expect(send(w, p, 'factoryMake', { index, count: 1 })).toBe(true);
  // Three accepted orders have brought the revision to 3, so 2 is stale.
  expect(order(w, p, { type: 'factoryMake', index: 0, count: 1, revision: 2 } as never, services)).toBe(false);
  check(p);
  const { food, metal, cores } = p;
  const [first, second, third] = p.factory.queue.map((batch) => batch.end - batch.start);
  expect(p.factory.queue[2]!.start).toBe(100 + first! + second!);

  // Batch 0 is already running and cannot be called off. Batch 1 returns the alloy it took from
  // stock as well as its base resources.
  expect([send(w, p, 'factoryCancel', { index: 0 }), send(w, p, 'factoryCancel', { index: 1 })]).toEqual([false, true]);
  expect(p).toMatchObject({ food: food + 25, metal: metal + 100, cores: cores + 1, factory: { alloy: 1 } });
  // The last batch moves up to where the cancelled one started and keeps its own length.
  expect(p.factory.queue[1]).toMatchObject({ i: 0, start: 100 + first!, end: 100 + first! + third! });
  check(p);

  // Both remaining batches are due at this moment; the refunded alloy and the newly made one give
  // two.
  finish(p, 100 + first! + third!);
  expect(p.factory).toMatchObject({ cloth: 1, alloy: 2, made: 2, queue: [] });
});

test('a batch of drone parts counts its units, not its parts', () => {
  const p = maker({ queue: [{ i: 4, count: 5, paid: {}, start: 0, end: 9 }] });
  finish(p, 9);
  // Five units of four parts each give 20 parts, while the whole batch raises the revision once.
  expect([p.drone?.parts, p.factory.made, p.factory.revision]).toEqual([20, 5, 1]);
});

test('the market renews its three orders every calendar day', () => {
  const p = maker({ alloy: 9, cloth: 9 });
  const w = world(p);
  // 20,000 leaves remainder 2 when divided by 3, so order 0 asks for 2 + 2 = 4 goods and pays
  // prize 2.
  expect(requests(p, w.clock).map(({ count, prize }) => [count, prize])).toEqual([
    [4, 2],
    [2, 1],
    [3, 0],
  ]);
  const trade = (index: number, day: number) => send(w, p, 'factoryTrade', { index, day });
  // Refused in turn are an order seen on the previous day, a second delivery, and one for cells
  // that are not in stock.
  expect([trade(0, 19_999), trade(0, 20_000), trade(0, 20_000), trade(2, 20_000)]).toEqual([false, true, false, false]);
  w.clock += 86_400;
  // On the new day, order 1 asks for three cloths and pays sparks, and the list of deliveries
  // starts over.
  expect(trade(1, 20_001)).toBe(true);
  expect(p).toMatchObject({ heirlooms: { dust: 6 }, factory: { alloy: 5, cloth: 6, day: 20_001, done: [1] } });
});

test('the reserve shortens the task that the player saw, by what is left of it', () => {
  const study = { id: 'tactics', start: 90, end: 150.2 };
  const p = maker({ seconds: 120 }, { study, outskirts: { job: { site: 0, start: 1, end: 900 } } });
  const w = world(p);
  expect(tasks(p).map((task) => task.key)).toEqual(['study:tactics:90:150.2', 'district:0:1:900']);
  const hurry = (id: string, seconds = 300) => send(w, p, 'factoryFast', { id, seconds });
  // The deadline is part of the key, so 150 does not match 150.2, and 61 is not an offered amount.
  expect([hurry('study:tactics:90:150'), hurry('study:tactics:90:150.2', 61), hurry('study:tactics:90:150.2')]).toEqual(
    [false, false, true],
  );
  // Of the 300 s asked, only the 50.2 s left are charged, rounded up to 51: 120 − 51 = 69. The end
  // stops at the present, 100, instead of 99.2.
  expect([p.factory.seconds, p.study?.end]).toEqual([69, 100]);
});

test('a manual teaches up to the last mastery rank', () => {
  const p = maker({ books: 2 });
  const w = world(p);
  // Nova is 10 points short of the 3000 cap. The inherited name valueOf must not pass for an owned
  // hero.
  expect([bookXP(p, 'nova'), bookXP(p, 'mei'), bookXP(p, 'valueOf')]).toEqual([10, 0, 0]);
  // The second manual would teach nothing, so it is refused and stays in stock.
  expect([send(w, p, 'factoryBook', { id: 'nova' }), send(w, p, 'factoryBook', { id: 'nova' })]).toEqual([true, false]);
  expect([p.experience.nova, p.factory.books]).toEqual([3000, 1]);
});

test('gifts go to other members of the alliance only', () => {
  const p = maker({ seconds: 179, books: 3 });
  const friend = maker({}, { id: 'bob', home: 2 });
  const w = world(p, friend, maker({}, { id: 'eve', home: 3, alliance: 'a2' }));
  const give = (tile: number, id = 'books') => send(w, p, 'factoryGive', { tile, id });
  // The refusals cover the giver's own home, another alliance, an empty tile, a reserve one second
  // short of 180, and a good that cannot be given.
  expect([give(1), give(3), give(4), give(2, 'seconds'), give(2, 'alloy'), give(2)]).toEqual([
    false,
    false,
    false,
    false,
    false,
    true,
  ]);
  expect([p.factory.books, friend.factory.books, friend.factory.revision]).toEqual([2, 1, 1]);
});

/**
 * One alloy for 70 metal is the baseline from which the queue cases below each depart.
 */
const batch = (changes: object = {}) => ({ i: 0, count: 1, paid: { metal: 70 }, start: 0, end: 9, ...changes });

test.each<[string, object]>([
  ['a gap between two batches', { queue: [batch(), batch({ start: 10, end: 19 })] }],
  ['a batch that paid too little', { queue: [batch({ paid: { metal: 69 } })] }],
  ['a batch that paid something else', { queue: [batch({ paid: { metal: 70, food: 1 } })] }],
  ['an impossible stock', { alloy: 1.5 }],
  ['a market order delivered twice', { done: [1, 1] }],
])('a save with %s is refused', (_, stock) => {
  expect(() => check(maker(stock))).toThrow('Invalid workshop');
});
