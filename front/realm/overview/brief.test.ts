import { expect, it } from 'vitest';
import { founded } from '../city/in-memory.ts';
import { takeNote } from '../city/city.ts';
import { HOUR } from '../clock.ts';
import { testRealm } from '../fixture.ts';

it('founding the city is no news, and a newcomer is not welcomed back', () => {
  const { realm, see, pass } = testRealm();
  const levels = (buildings: Record<string, number>): void =>
    takeNote(realm.worlds[1], see().player!.id, { ...founded(), buildings }, see().now);
  levels({ hq: 1, mine: 1, farm: 1 });
  expect(see().brief!.gains).toEqual([]);
  pass(2 * HOUR);
  levels({ hq: 1, mine: 2, farm: 1 });
  expect(see().brief).toMatchObject({ pending: false, gains: [{ level: 2 }], base: { city: { food: 200 } } });
  pass(5 * HOUR);
  expect(see().brief!.pending).toBe(true);
});
