/*
 * Plays realms through orders, jumps of the clock and snapshots, and checks what a player, an
 * administrator or the operator then sees. The first tests move env.now ahead, back and by
 * decades, and compare it with the game's own clock. The later ones plant a fault, fill a world to
 * its limit, or present keys of parts that were sent before. Each test starts from a testRealm of
 * its own, and gathers what env.tell or env.fault reports where that matters.
 */
import { expect, test } from 'vitest';
import { PLAYED } from '../../tools/play/commander.ts';
import type { HeldKeys, StateSnapshot } from '../snapshot.ts';
import { DAY, HOUR, MINUTE } from './clock.ts';
import { setting } from './env.ts';
import { BEGINNING, person, testRealm } from './fixture.ts';
import { schedule } from './moments.ts';
import { populate } from './people/population.ts';
import { advance, snapshot } from './realm.ts';
import { edit, list } from './record.ts';

test('an administrator advances the clock hour by hour, and can cancel the rest', () => {
  const { realm, env, maud, send, see } = testRealm();
  const admin = person(2, 'Noor', true);
  const order = { action: 'adminAdvance', hours: '30' };
  expect(send(order)).toEqual({ refused: 'Réservé à l’administration.' });
  expect(send(order, admin)).toEqual({ done: true });

  let events = 0;
  // Stops the simulation once ten of the thirty hours are done, when remaining has fallen to 20.
  // The count of events is a way out: if the hours never went down, this would still end after
  // 100,000 calls, and the check for more than eight hours would fail instead of the test hanging.
  const tenHours = (): boolean => (see(admin).ops!.remaining <= 20 ? true : ++events > 1e5);
  expect(advance(realm, env, tenHours)).toBe(false);
  expect(see().now - BEGINNING).toBeGreaterThan(8 * HOUR);
  expect(send({ action: 'join', world: 2 }, maud)).toHaveProperty('refused');

  // Cancelling is the one order that a simulation must hear.
  expect(send({ action: 'adminCancel' }, admin)).toEqual({ done: true });
  advance(realm, env);
  const stopped = see().now;
  expect(stopped).toBe(BEGINNING + 10 * HOUR);

  // The system's clock may be set back; the game's never is.
  env.now -= 5 * MINUTE;
  advance(realm, env);
  expect(see().now).toBe(stopped);
  env.now += 5 * MINUTE + DAY;
  advance(realm, env);
  expect(see()).toMatchObject({ now: stopped + DAY, war: { day: 2 } });
});

test('worlds that a wrong clock led into the future go on from there, with days that begin at midnight', () => {
  const { env, see, pass } = testRealm();
  const heard: string[] = [];
  env.tell = (what) => heard.push(what);
  pass(3.5 * DAY);
  const led = see().now;
  pass(-3.5 * DAY + MINUTE);
  const { now, war } = see();
  // The real clock is a minute past its start, and the game stands at 3.5 days. The game may not
  // go back and keeps the time of day, so it moves to four whole days ahead: 4 days and 1 minute,
  // less 3.5 days, is half a day and a minute.
  expect(now - led).toBe(DAY / 2 + MINUTE);
  expect(war!.day).toBe(5);
  expect(heard).toEqual([expect.stringContaining('4 days ahead')]);
  pass(HOUR);
  expect(see().now - now).toBe(HOUR);
  expect((see().now - env.now) % DAY).toBe(0);
});

test('worlds that are some hours ahead of the clock wait for it, tell so once, and take orders', () => {
  const { env, maud, send, see, pass } = testRealm();
  const heard: string[] = [];
  env.tell = (what) => heard.push(what);
  pass(2 * HOUR);
  const { now, war } = see();
  pass(-2 * HOUR);
  pass(5 * MINUTE);
  expect(send({ action: 'social.create', name: 'Les Patients' }, maud)).toEqual({ done: true });
  expect(see()).toMatchObject({ now, war: { day: war!.day } });
  // The second jump finds the worlds still 115 minutes ahead, yet adds no second message.
  expect(heard).toEqual([expect.stringContaining('wait 120 minutes')]);
  pass(2 * HOUR);
  expect(see().now).toBe(now + 5 * MINUTE);
});

test('a system clock that was years behind for a while costs the worlds a day at most', () => {
  const { env, see, pass } = testRealm();
  const { now } = see();
  const years = 57 * 365 * DAY;
  // A small machine starts in 1970, until it hears what time it is.
  pass(HOUR - years);
  expect(see().now - now).toBeLessThan(DAY);
  // Once the clock is right, the days that made up for it must go again, or the worlds would be
  // some 57 years ahead.
  pass(years);
  expect(see().now - now).toBeLessThanOrEqual(DAY + HOUR);
  expect((see().now - env.now) % DAY).toBe(0);
});

test('a moment that no subject knows is reported like any other fault, and the world goes on', () => {
  const { realm, env, pass } = testRealm();
  const faults: string[] = [];
  env.fault = (_error, where) => faults.push(where);
  schedule(realm.worlds[1]!, env.now + MINUTE, 'arival' as 'arrival', 1);
  pass(HOUR);
  expect(faults).toEqual(['moment arival']);
});

test('a fault in one commander’s habits holds up nobody’s clock', () => {
  const { realm, env, pass, see } = testRealm();
  const faults = new Set<string>();
  env.fault = (_error, where) => faults.add(where);
  // An intensive commander has at least 14 acts a day, so its longest pause is 24 h / 14 * 1.5 /
  // 0.25, about 10.3 h, and its next act falls within the day that passes.
  const [lost] = list(realm.worlds[1]!, 'commanders').filter(({ behaviour }) => behaviour === 'intensive');
  // RHYTHM has no entry under this name, so reading its acts or growth throws.
  edit(realm.worlds[1]!, 'commanders', lost!.id).behaviour = 'forgotten' as 'casual';
  const before = see().now;
  pass(DAY);
  expect(see().now).toBe(before + DAY);
  expect(faults).toContain('a simulated rhythm');
});

test('a full world takes nobody in, but lets everybody back, and the operator hears of it once', () => {
  const { realm, env, send, see, pass } = testRealm();
  const heard: string[] = [];
  env.tell = (what) => heard.push(what);
  // World 1 holds 61 commanders already, so this fills it to 2000. Inactive ones have no acts, so
  // populate plans no moments for them.
  populate({ ...setting(realm, env, env.now), world: realm.worlds[1]! }, 2000 - 61, 'inactive');
  const late = person(9, 'Paul');
  expect(send({ action: 'join', world: 1 }, late)).toEqual({ refused: 'Ce monde est complet.' });
  expect(see(late).player).toBeUndefined();
  expect(send({ action: 'join', world: 2 }, late)).toEqual({ done: true });
  const { id } = see().player!;
  send({ action: 'join', world: 2 });
  expect(send({ action: 'join', world: 1 })).toEqual({ done: true });
  expect(see().player).toMatchObject({ id, world: 1 });
  expect(see().worlds!.map(({ count, joined }) => [count, joined])).toEqual([
    [2000, true],
    [62, true],
  ]);
  expect(new Set(see().world!.cities!.map(([, , , slot]) => slot)).size).toBe(2000);
  pass(2 * HOUR);
  expect(heard).toEqual([expect.stringContaining('Aubevarrow, is nearly full')]);
});

test('a page that holds the big parts gets them again only when they changed, and never somebody else’s', () => {
  const { realm, env, maud, send, see } = testRealm();
  const noor = person(2, 'Noor');
  send({ action: 'join', world: 1 }, noor);
  const keysOf = ({ mapKey, battlesKey, citiesKey }: StateSnapshot): HeldKeys => ({
    map: mapKey,
    battles: battlesKey,
    cities: citiesKey,
  });
  const parts = (actor: typeof maud, held: HeldKeys): boolean[] => {
    const { social, world } = JSON.parse(snapshot(realm, actor, env, { held })) as StateSnapshot;
    // One flag each for territories, battles and cities, in this order: a part that the held key
    // makes superfluous is missing from the text, which Boolean turns into false.
    return [social!.territories, world!.battles, world!.cities].map(Boolean);
  };
  const held = keysOf(see());
  expect(parts(maud, held)).toEqual([false, false, false]);
  expect(parts(noor, held)).toEqual([true, true, true]);
  send({ action: 'join', world: 1 }, person(3, 'Paul'));
  expect(parts(maud, held)).toEqual([false, false, true]);
  send({ action: 'join', world: 2 });
  expect(parts(maud, held)).toEqual([true, true, true]);
});

test('whatever a player can order has a rule', () => {
  const { send } = testRealm();
  const answers = PLAYED.map((action) => `${action}: ${JSON.stringify(send({ action }))}`);
  // Without fields, orders may well be refused for other reasons; only the answer for an unknown
  // action counts.
  expect(answers.filter((answer) => answer.includes('Action inconnue'))).toEqual([]);
});
