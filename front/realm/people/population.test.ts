import { expect, it } from 'vitest';
import { neighbours } from '../../ground/campaign-route.ts';
import { city } from '../../ground/geometry.ts';
import { testRealm } from '../fixture.ts';
import { edit, list } from '../record.ts';
import { freeSlot } from './commanders.ts';
import { mend } from './population.ts';

it('first names alone are left to people, also in worlds from before', () => {
  const { realm, env } = testRealm();
  const world = realm.worlds[1]!;
  const simulated = list(world, 'commanders').filter(({ account }) => !account);
  edit(world, 'commanders', simulated[0]!.id).name = 'Léonie';
  mend({ realm, world, time: env.now, secret: env.secret, nameTaken: () => false, subjects: [] });
  const names = simulated.map(({ id }) => world.commanders[id]!.name);
  expect(names[0]).toMatch(/^Léonie /);
  expect(names.filter((name) => !name.includes(' '))).toEqual([]);
});

it('a newcomer settles where lands lie on all sides', () => {
  const world = testRealm().realm.worlds[1]!;
  const sides = list(world, 'commanders').map(({ id }) => {
    const slot = freeSlot(world, true);
    edit(world, 'commanders', id).slot = slot;
    return neighbours(city([id, '', 0, slot, 0]).sector).length;
  });
  expect(new Set(sides)).toEqual(new Set([4]));
});
