/*
 * Checks how stored alliances are read and in which order players see them. The first test turns
 * an alliance back into a row with the older `color` field and reads it again; the second lets a
 * leader fall silent and return, and compares the list as an invited player and a stranger see it.
 */
import { expect, it } from 'vitest';
import { DAY, HOUR } from '../clock.ts';
import { person, testRealm } from '../fixture.ts';
import { readRow } from '../loading.ts';
import { edit, list } from '../record.ts';

it('a stored pale colour becomes a bright one, once; a chosen one stays', () => {
  // The banner is left out so that it has to come from `color`. The first pale colour maps to the
  // first bright one, which this first alliance bears.
  const { banner, ...alliance } = list(testRealm().realm.worlds[1]!, 'alliances')[0]!;
  const read = (colors: object): unknown => {
    const row = JSON.stringify({ ...alliance, ...colors });
    return readRow({ place: 1, table: 'alliances', id: alliance.id, row });
  };
  expect(read({ color: '#e0a458' })).toMatchObject({ completed: true, row: { banner } });
  expect(read({ color: '#123456' })).toMatchObject({ completed: true, row: { banner: '#123456' } });
  expect(read({ color: '#e0a458', banner: '#7dbbac' })).toMatchObject({ completed: false, row: { banner: '#7dbbac' } });
});

it('alliances in which nobody plays come last, but for an invitation, until somebody comes back', () => {
  const { realm, send, see, pass } = testRealm();
  const [noor, paul] = [person(2, 'Noor'), person(3, 'Paul')];
  for (const one of [noor, paul]) send({ action: 'join', world: 1 }, one);
  send({ action: 'social.create', name: 'Les Lanternes' });
  send({ action: 'social.invite', target: 'Noor' });
  send({ action: 'social.create', name: 'Le Givre' }, paul);
  const listed = (one = paul) => see(one).social!.alliances.map(({ name, quiet }) => (quiet ? `${name}, quiet` : name));
  const { player, now } = see();
  edit(realm.worlds[1]!, 'purses', player!.id).seen = now - 15 * DAY;
  // Both have to be old, since the later one counts.
  edit(realm.worlds[1]!, 'cities', player!.id).at = now - 15 * DAY;
  pass(HOUR);
  // Whoever only looks doesn't play yet.
  see();
  expect(listed(noor)[0]).toBe('Les Lanternes, quiet');
  expect(listed().slice(-2)).toEqual(['Le Givre', 'Les Lanternes, quiet']);
  send({ action: 'social.ask' });
  see();
  expect(listed().slice(-2)).toEqual(['Les Lanternes', 'Le Givre']);
});
