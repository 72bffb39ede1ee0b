/*
 * Checks the garrison rules without a phone: single edits to the preference, the wire format, the
 * line-up, the load check and the arithmetic of stances. Most cases start from the commander that
 * `seat` builds, while the stance tests use bare combat objects that hold just the fields read.
 */
import { expect, test } from 'vitest';
import { HEROES } from '../../ground/vocabulary.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import type { SiegeCombat } from '../siege/rules.ts';
import { command, defaults, impact, lineup, modifier, order, check } from './rules.ts';

function seat() {
  const p = join(createWorld(1, 0, { individualCity: true }), 'ann', 'Ann')!;
  Object.assign(p.heroes, { iris: 9, volt: 2, nyx: 2 });
  return p;
}

test('a preference changes by one clear step at a time', () => {
  const p = seat();
  const give = (op: string, id: string, size = 3, locked = false) =>
    order(p, { type: 'garrison', op, id }, size, HEROES, locked);
  for (const id of ['nova', 'iris', 'bram']) expect(give('add', id)).toBe(true);
  // Each step fails for its own reason: rex is owned but the list is full at three, while sylva
  // has room at size five but is not owned. Nova is already first and bram last, and `clear` takes
  // no id but `all`.
  const refused = [
    ['stance', 'balanced'],
    ['add', 'rex'],
    ['add', 'sylva', 5],
    ['remove', 'rex'],
    ['up', 'nova'],
    ['down', 'bram'],
    ['clear', 'bram'],
    ['stance', 'counter', 3, true],
  ] as const;
  for (const [op, id, size, locked] of refused) expect(give(op, id, size, locked), `${op} ${id}`).toBe(false);
  expect(p.garrison).toEqual({ stance: 'balanced', priority: ['nova', 'iris', 'bram'] });
  // From nova, iris, bram the steps give nova, bram, iris, then bram, nova, iris, then bram, nova.
  expect([give('up', 'bram'), give('down', 'nova'), give('remove', 'iris'), give('stance', 'reserve')]).not.toContain(
    false,
  );
  expect(p.garrison).toEqual({ stance: 'reserve', priority: ['bram', 'nova'] });
  expect([give('clear', 'all'), give('clear', 'all')]).toEqual([true, false]);
});

test('the wire carries only known steps', () => {
  expect(command({ type: 'garrison', op: 'add', id: 'nova', more: 1 })).toEqual({
    type: 'garrison',
    op: 'add',
    id: 'nova',
  });
  // `constructor` exists on every plain object by inheritance, so only an own-key lookup turns it
  // down.
  for (const [op, id] of [
    ['stance', 'constructor'],
    ['add', 'Nova'],
    ['add', 7],
    ['fly', 'nova'],
  ]) {
    expect(command({ type: 'garrison', op, id })).toBeNull();
  }
  expect(command(null)).toBeNull();
});

test('favourites defend first, whoever is away is passed over and returns to its place', () => {
  const p = seat();
  p.garrison.priority = ['volt', 'mei'];
  expect(lineup(p, [], 3)).toEqual({ active: ['volt', 'mei', 'nova'], bench: ['bram', 'rex', 'iris', 'nyx'] });
  expect(lineup(p, ['mei', 'nova'], 3).active).toEqual(['volt', 'bram', 'rex']);
  // A legacy line ignores the favourites and stops at three names, which leaves the bench empty.
  expect(lineup(p, ['bram'], 3, true)).toEqual({ active: ['nova', 'rex', 'mei'], bench: [] });
});

test.each([
  [null],
  [[]],
  [{ stance: 'toString', priority: [] }],
  [{ stance: 'balanced', priority: ['nova', 'nova'] }],
  [{ stance: 'balanced', priority: ['sylva'] }],
  [{ stance: 'balanced', priority: ['nova', 'bram', 'rex', 'mei'] }],
])('a saved preference %j is refused', (saved) => {
  const p = seat();
  p.garrison = saved as never;
  expect(() => check(p, 3, HEROES)).toThrow('Invalid Varrow garrison');
  // A missing preference is no fault, unlike a null one: it is filled with the defaults.
  delete (p as Partial<typeof p>).garrison;
  check(p, 3, HEROES);
  expect(p.garrison).toEqual(defaults());
});

test.each([
  ['balanced', 'attack', 1, 1],
  ['shelter', 'attack', 4, 0.85],
  ['shelter', 'attack', 4.5, 1.03],
  ['shelter', 'defense', 1, 1],
  ['counter', 'defense', 1, 1.09],
  ['counter', 'attack', 1, 1.05],
  ['reserve', 'defense', 1, 0.95],
  ['reserve', 'attack', 1, 1],
] as const)('%s turns a volley of the %s at %d s by %d', (stance, side, t, factor) => {
  // Half of the present defence is the home garrison, and half of its pool is left.
  const defenders = [
    { army: -1, power: 50 },
    { army: 0, power: 50 },
    { army: 1, power: 900, left: 0.5 },
  ];
  // The army with `left` set has gone and its 900 do not count, so the local share is 50 of 100.
  // The shelter's -30% at second 4 thus becomes -15%, a factor of 0.85.
  const c = { stance, t, defense: 50, defenseMax: 100, defenders, events: [] } as unknown as SiegeCombat;
  expect(modifier(c, side)).toBeCloseTo(factor, 12);
  // Exactly half still counts as strong; at 49 of 100 the bonus of 23% applies, halved to 11.5%.
  if (stance === 'reserve' && side === 'defense') expect(modifier({ ...c, defense: 49 }, side)).toBeCloseTo(1.115, 12);
});

test('a stance is summed up from the volleys that it changed', () => {
  const events = [{ side: 'attack', stanceDelta: -12 }, { side: 'defense', stanceDelta: 5 }, { side: 'defense' }];
  const c = { stance: 'counter', events } as unknown as SiegeCombat;
  expect(impact(c)).toEqual({ stance: 'counter', outgoing: 5, incoming: -12 });
  // The spread makes a new object, so the cached result of `c` cannot answer for it.
  expect(impact({ ...c, stance: 'balanced' })).toBeNull();
});
