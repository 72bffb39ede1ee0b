import { expect, it } from 'vitest';
import { testRealm } from '../fixture.ts';
import { edit, list } from '../record.ts';
import { mend } from './population.ts';

it('first names alone are left to people, also in worlds from before', () => {
  const { realm, env } = testRealm();
  const world = realm.worlds[1];
  const simulated = list(world, 'commanders').filter(({ account }) => !account);
  edit(world, 'commanders', simulated[0].id).name = 'Léonie';
  mend({ realm, world, time: env.now, secret: env.secret, nameTaken: () => false, subjects: [] });
  const names = simulated.map(({ id }) => world.commanders[id].name);
  expect(names[0]).toMatch(/^Léonie /);
  expect(names.filter((name) => !name.includes(' '))).toEqual([]);
});
