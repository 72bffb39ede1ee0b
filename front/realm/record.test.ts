/*
 * Holds the realm's record against a store that is a mere Map from "place/table/id" to a row's
 * JSON text. Changes go from takeChanges into the Map through write, and come back through rowsOf
 * and openRealm, so each test can break off, damage or restart a game at will. Random orders and
 * malformed requests are drawn from a seeded stream, which makes a failing run repeatable. The
 * other tests cover long absences, damaged rows, fields that came later, stored rows that cannot
 * be read, and a restart of the whole game.
 */
import { expect, test } from 'vitest';
import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import { complete, listOf, recordOf, shape, since, text, upTo, whole } from './checks.ts';
import { DAY, HOUR, MINUTE } from './clock.ts';
import { dump, type Play, person, playOn, testEnv, testRealm } from './fixture.ts';
import {
  advance,
  ALONG,
  bringBack,
  type Change,
  freshRealm,
  openRealm,
  order,
  putBack,
  type Realm,
  restartRealm,
  takeChanges,
} from './realm.ts';
import { SUBJECTS } from './subjects.ts';

/** A store as simple as can be. */
type Store = Map<string, string>;

function write(store: Store, changes: readonly Change[]): void {
  for (const { place, table, id, row } of changes) {
    const key = `${place}/${table}/${id}`;
    if (row === null) store.delete(key);
    else store.set(key, row);
  }
}

const rowsOf = (store: Store) =>
  Array.from(store, ([key, row]) => {
    // Takes the key apart again: "1/about/1" is place 1, table "about", row 1.
    const [place, table = '', id] = key.split('/');
    return { place: Number(place), table, id: Number(id), row };
  });

/** Rows that the record and the store do not hold alike. */
function differences(realm: Realm, store: Store): string[] {
  const record = dump(realm);
  // Keys of both sides, so that a row which only the store still has is found as well as one it
  // lacks.
  const keys = new Set([...record.keys(), ...store.keys()]);
  return Array.from(keys).filter((key) => record.get(key) !== store.get(key));
}

const sorted = (store: Store) => Array.from(store).sort(([a], [b]) => (a < b ? -1 : 1));

/** A stream of its own, so that a failing run can be repeated. */
function dice(seed: number) {
  let state = seed;
  const below = (n: number): number => {
    // Math.imul keeps the low 32 bits and >>> 0 makes them unsigned, so state / 2 ** 32 is at
    // least 0 and below 1, and below(n) gives 0 to n - 1. From seed 7 the first state is
    // 3,429,651,764, a share of 0.7985, so below(3) gives 2. An additional draw anywhere shifts
    // all later ones, and with them the whole run.
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
    return Math.floor((state / 2 ** 32) * n);
  };
  return { below, of: <T>(list: readonly T[]): T => list[below(list.length)]! };
}
type Dice = ReturnType<typeof dice>;

/**
 * Every order with the names of its fields. It is strict when at least one field's reader throws
 * on an empty object; only then are bad fields enough to have it refused.
 */
const orders = SUBJECTS.flatMap(({ orders: own, deskOrders }) => Object.entries({ ...own, ...deskOrders })).map(
  ([action, { fields }]) => ({
    action,
    fields: Object.keys(fields),
    isStrict: Object.values(fields).some(refusesRubbish),
  }),
);

function refusesRubbish(read: (value: unknown) => unknown): boolean {
  try {
    read({});
    return false;
  } catch {
    return true;
  }
}

/** More of them find more, at a hundredth of a second each. */
const ORDERS = 500;

const WORDS = ['world', 'alliance', 'yes', 'no', 'pact', 'war', 'Métal', 'Maud', 'Brandon', 'start', 'food', ''];

/** Values that fit often enough: numbers that exist, words of the game, and what the page would send back. */
function guess(field: string, { below, of }: Dice, page: StateSnapshot): unknown {
  const quote = [page.economy, page.economy?.supplies, page.war, page.player] as (
    | Record<string, unknown>
    | undefined
  )[];
  const known = quote.find((part) => part && Object.hasOwn(part, field) && typeof part[field] !== 'object');
  // Seven times in eight the page's own value is sent back, as a real page would do; otherwise the
  // guess goes on below. Objects and null were passed over, as typeof calls both "object".
  if (known && below(8)) return known[field];
  if (field === 'plan') return Array.from({ length: 3 }, () => of(['balance', 'rush', 'guard', 'flank']));
  if (field === 'sector') return 1 + below(500);
  // A larger world only makes the test slower.
  if (field === 'count' || field === 'hours') return 1 + below(12);
  if (field === 'name') return 'Aurore';
  return below(3) ? 1 + below(of([6, 70, 500])) : of(WORDS);
}

function randomOrder(d: Dice, page: StateSnapshot): ActionRequest {
  const offered = page.war?.actions ?? [];
  // One time in ten an action that the page itself offers. The page is fetched anew only for every
  // fifth order, so it may be out of date or made for another player.
  if (offered.length && !d.below(10)) {
    const { action, data } = d.of(offered);
    return { ...data, action };
  }
  const { action, fields } = d.of(orders);
  return { action, ...Object.fromEntries(fields.map((field) => [field, guess(field, d, page)])) };
}

/** What a page shows, but for the tables that may be some seconds old. */
function shown(play: Play): unknown {
  const { ranking: _r, globalRanking: _g, ...rest } = play.see();
  return rest;
}

test('whatever is ordered, the store holds the record, and a restart changes nothing', () => {
  const d = dice(7);
  let play = testRealm();
  const people = [play.maud, person(2, 'Noor', true), person(3, 'Paul')];
  const store: Store = new Map();
  write(store, takeChanges(play.realm));
  const accepted = new Set<string>();
  let page = play.see();
  for (let n = 0; n < ORDERS; n++) {
    const actor = d.of(people);
    if (n % 5 === 0) page = play.see(actor);
    const request = randomOrder(d, page);
    const answer = play.send(request, actor);
    if ('done' in answer) accepted.add(request.action);
    if (!d.below(4)) play.pass(d.below(3 * HOUR));
    // This empties the journal, so one of the two branches must settle the changes: written, the
    // store catches up with the record; put back, the record returns to what the store holds. Both
    // ways the two must agree afterwards.
    const changes = takeChanges(play.realm);
    // Now and then the disk is full.
    if (d.below(20)) write(store, changes);
    else putBack(play.realm, changes);
    expect(differences(play.realm, store)).toEqual([]);
    if (n % 100 === 0) {
      play.pass(0);
      // Stored without a throw of the dice, since the reopened realm can only equal the running
      // one if the store is complete.
      write(store, takeChanges(play.realm));
      const { realm, aside } = openRealm(rowsOf(store), play.env);
      expect(aside).toEqual([]);
      expect(takeChanges(realm)).toEqual([]);
      const again = playOn(realm, play.env, play.maud);
      expect(shown(again)).toEqual(shown(play));
      // The game goes on in the reopened realm, so the next hundred orders work on rows that were
      // read from text.
      play = again;
    }
  }
  // If every order were refused, the comparisons above would prove little.
  expect(accepted).toContain('join');
});

test('a long stop ends in the same worlds as no stop, in slices, with a restart in between', () => {
  const now = testEnv();
  const stayed = freshRealm(now);
  const later = testEnv();
  let slept = freshRealm(later);
  for (let passed = 0; passed < 9 * DAY; passed += 7 * MINUTE) {
    now.now += 7 * MINUTE;
    advance(stayed, now);
  }
  later.now = now.now;
  let events = 0;
  // Breaks off at every 50th event and resumes, with the count running on; at every 1000th the
  // realm is also rebuilt from its rows. More than 1000 events at the end therefore mean that a
  // restart took place.
  while (!advance(slept, later, () => ++events % 50 === 0)) {
    if (events % 1000 === 0) slept = openRealm(rowsOf(dump(slept)), later).realm;
  }
  expect(sorted(dump(slept))).toEqual(sorted(dump(stayed)));
  expect(events).toBeGreaterThan(1000);
});

test('100,000 malformed requests change nothing and crash nothing', () => {
  const { realm, env, maud } = testRealm();
  const admin = person(2, 'Noor', true);
  order(realm, admin, { action: 'join', world: 2 }, env);
  takeChanges(realm);
  const d = dice(3);
  const rubbish: unknown[] = [
    {},
    [[]],
    [null],
    { length: 3 },
    { toString: null },
    Number.NaN,
    -1,
    1.5,
    1e300,
    [{}, {}],
  ];
  // Besides the real orders come names that a lookup in a plain object would find on its
  // prototype, an empty one and a very long one.
  const names = [...orders.map(({ action }) => action), 'constructor', '__proto__', 'toString', '', 'x'.repeat(9999)];
  const envelopes: object[] = [{ generation: 99 }, { generation: {} }, { generation: '1e9' }, { generation: null }];
  const wholes: unknown[] = [
    null,
    undefined,
    4,
    'join',
    [],
    [1],
    { action: {} },
    { action: { toString: null } },
    { action: ['join'] },
  ];
  let passed = 0;
  for (let n = 0; n < 100_000; n++) {
    const action = d.of(names);
    const found = orders.find((entry) => entry.action === action);
    const body = Object.fromEntries((found?.fields ?? []).map((field) => [field, d.of(rubbish)]));
    // An order that takes whatever it gets can only be wrong around its fields.
    const around = found?.isStrict && d.below(2) ? {} : d.of(envelopes);
    const request = d.below(50) ? { action, ...body, ...around } : d.of(wholes);
    const answer = order(realm, d.below(2) ? maud : admin, request as ActionRequest, env);
    if ('refused' in answer) expect(answer.refused).not.toBe('');
    else passed += 1;
  }
  expect(passed).toBe(0);
  // The journal was emptied before the loop and the clock stands still in it, so any change left
  // here would come from a refused order.
  expect(takeChanges(realm)).toEqual([]);
});

test('damaged rows are set aside, what pointed to them is mended, and the world goes on', () => {
  const play = testRealm();
  const store = dump(play.realm);
  const leader = Object.values(play.realm.worlds[1]!.commanders).find(({ rank }) => rank === 5)!;
  // Three kinds of damage: a field of the wrong type, text that breaks off, and a row whose id is
  // not the one in its key. An unknown table is only told to the operator. The two rows deleted
  // below are missing rather than damaged, so they do not appear among the damaged ones.
  store.set('1/alliances/1', '{"id":1,"name":7}');
  store.set('1/alliances/2', 'half a te');
  store.set(`1/commanders/${leader.id}`, '{}');
  store.set('1/unheard/1', '{"id":1}');
  store.delete('1/about/1');
  store.delete('1/lands/40');
  const told: string[] = [];
  const { realm, aside } = openRealm(rowsOf(store), { ...play.env, tell: (what) => told.push(what) });
  expect(told).toEqual([expect.stringContaining('knows no "unheard"')]);
  const damaged = aside.filter(({ why }) => why !== ALONG);
  expect(damaged.map(({ table, id, why }) => [table, id, why]).sort()).toEqual([
    ['alliances', 1, 'field name'],
    ['alliances', 2, 'unreadable text'],
    ['commanders', leader.id, 'another id'],
  ]);
  const again = playOn(realm, play.env, play.maud);
  again.pass(2 * DAY);
  const { social } = again.see();
  expect(social!.territories).toHaveLength(500);
  expect(social!.territories!.some(({ owner }) => owner === 1 || owner === 2)).toBe(false);
  expect(again.send({ action: 'join', world: 2 })).toEqual({ done: true });
});

test('what was planned anew meanwhile does not come back beside it', () => {
  const { realm, env } = testRealm();
  const store = dump(realm);
  const { id, kind, target } = Object.values(realm.worlds[1]!.moments)[0]!;
  const row = store.get(`1/moments/${id}`)!;
  store.set(`1/moments/${id}`, 'half a te');
  const { realm: opened, aside } = openRealm(rowsOf(store), env);
  // Opening has already planned a new moment in place of the damaged one. Giving the row its old
  // text back makes it fit to return, and without a check for the same kind and target there would
  // be two.
  const readable = aside.map((one) => ({ ...one, row }));
  bringBack(opened, env, readable, new Set());
  const same = Object.values(opened.worlds[1]!.moments).filter((one) => one.kind === kind && one.target === target);
  expect(same).toHaveLength(1);
});

test('a field that came later gets its first value, also within another one, and a level above the top the top', () => {
  const check = shape<object>({
    name: text,
    motto: since(text, ''),
    rank: since(upTo(5), 0),
    teams: since(listOf(shape<object>({ size: whole, camp: since(recordOf(whole), { tents: 2 }) })), []),
  });
  const rows: Record<string, unknown>[] = [
    { name: 'Ann' },
    { name: 'Bob', motto: 'Tenir', rank: 9, teams: [{ size: 3 }] },
  ];
  // Works on the rows themselves: a missing rank becomes 0, while the 9 is cut to 5.
  for (const row of rows) complete(row, check);
  expect(rows).toEqual([
    { name: 'Ann', motto: '', rank: 0, teams: [] },
    { name: 'Bob', motto: 'Tenir', rank: 5, teams: [{ size: 3, camp: { tents: 2 } }] },
  ]);
});

test('a version that cannot read what is stored says why, and touches nothing', () => {
  const { realm, env } = testRealm();
  const open = (change: (row: any, table: string) => unknown) => {
    const store = dump(realm);
    for (const [key, stored] of store) {
      const row = JSON.parse(stored);
      change(row, key.split('/')[1]!);
      // Setting a key that the Map already has keeps its position, so the loop still meets each
      // row once.
      store.set(key, JSON.stringify(row));
    }
    return () => openRealm(rowsOf(store), env);
  };
  // Here a whole table fails, such as all 121 purses of both worlds, or a row that the game cannot
  // do without. Opening then throws, where single damaged rows would be set aside.
  const cases: [table: string, change: (row: any) => void, sentence: RegExp][] = [
    ['alliances', ({ settings }) => delete settings.tag, / rows of "alliances" have no "settings.tag";.* since\(\)/],
    ['purses', (row) => (row.gold = 'much'), /121 of 121 rows of "purses" fail \(field gold\)/],
    ['game', (row) => delete row.offset, /1 of 1 rows of "game" have no "offset"/],
    ['game', (row) => (row.id = 2), /its own row "game" is lost/],
    ['about', (row) => (row.map = 99), /"Aubevarrow" began with a map that this version does not have/],
  ];
  for (const [changed, change, sentence] of cases)
    expect(open((row, table) => table === changed && change(row))).toThrow(sentence);
});

test('after a restart for all, everybody is where they were, with everything from the start', () => {
  const play = testRealm();
  play.pass(3 * DAY);
  const { generation, player, worlds } = play.see();
  // Even with her name reported as taken, Maud must keep it through the restart.
  play.env.nameTaken = (name) => name === 'Maud';
  const again = playOn(restartRealm(play.realm, play.env), play.env, play.maud);
  const fresh = again.see();
  expect(fresh).toMatchObject({
    generation: generation + 1,
    player: { world: player!.world, name: 'Maud', gold: 100 },
  });
  // The infection begins anew with the worlds.
  expect(fresh.worlds).toEqual(worlds!.map((world) => ({ ...world, infection: expect.any(Number) })));
  expect(fresh.war!.day).toBe(1);
});
