/*
 * Checks how names and places are given out in a world: which names mend corrects, which ones
 * nameTaken holds back, and in which order freeSlot hands out slots.
 */
import { expect, it } from 'vitest';
import { neighbours } from '../../ground/campaign-route.ts';
import { isDry } from '../../ground/dry-places.ts';
import { city } from '../../ground/geometry.ts';
import { testRealm } from '../fixture.ts';
import { wardensOf } from '../map/lands.ts';
import { edit, insert, list } from '../record.ts';
import { CAPACITY, freeSlot, nameTaken } from './commanders.ts';
import { mend } from './population.ts';

it('first names alone are left to people, also in worlds from before', () => {
  const { realm, env } = testRealm();
  const world = realm.worlds[1]!;
  const simulated = list(world, 'commanders').filter(({ account }) => !account);
  edit(world, 'commanders', simulated[0]!.id).name = 'Léonie';
  mend({ realm, world, time: env.now, secret: env.secret, nameTaken: () => false, subjects: [] });
  // Read again by number, since the list was taken before mend ran.
  const names = simulated.map(({ id }) => world.commanders[id]!.name);
  expect(names[0]).toMatch(/^Léonie /);
  expect(names.filter((name) => !name.includes(' '))).toEqual([]);
});

it('nobody speaks in the game’s name or as one of its offices', () => {
  const { realm } = testRealm();
  const speaking = [
    ...['Tarrowen', 'Support Tarrowen', 'TARR0WEN-Équipe'],
    ...['Support', 'La Modération', 'SYSTÈME', 'Adm1n', 'Ⓢupport', 'L’Administration 2'],
  ];
  // Near misses: a part of the game's name, or an office with another word or ending. They must
  // also be unused in the test realm, since nameTaken looks at its commanders too.
  const others = ['Tarro', 'Admiral', 'Les Supporters', 'Support Lillois', 'Modeste'];
  expect(speaking.filter((name) => !nameTaken(realm, name))).toEqual([]);
  expect(others.filter((name) => nameTaken(realm, name))).toEqual([]);
});

it('a newcomer settles where lands lie on all sides', () => {
  const world = testRealm().realm.worlds[1]!;
  const sides = list(world, 'commanders').map(({ id }) => {
    const slot = freeSlot(world, true);
    // Taking the slot before the next round makes freeSlot look for another one.
    edit(world, 'commanders', id).slot = slot;
    return neighbours(city([id, '', 0, slot, 0]).sector).length;
  });
  expect(new Set(sides)).toEqual(new Set([4]));
});

it('a stronghold’s places are the last ones on land', () => {
  const world = testRealm().realm.worlds[1]!;
  const people = list(world, 'commanders').length;
  const dry = Array.from({ length: CAPACITY }, (_, slot) => slot).filter(isDry).length;
  const row = list(world, 'commanders')[0]!;
  // One round for each dry place still free, provided that all commanders present live on land.
  const guarded = Array.from({ length: dry - people }, (_, i) => {
    const slot = freeSlot(world, true);
    insert(world, 'commanders', { ...row, id: CAPACITY + i, slot });
    return wardensOf(world, city([0, '', 0, slot, 0]).sector) > 0;
  });
  const first = guarded.indexOf(true);
  // Fails for -1, when no guarded place came up, and for 0, when one came first.
  expect(first).toBeGreaterThan(0);
  expect(guarded.slice(first)).not.toContain(false);
});
