/*
 * Follows a newcomer's briefing from an empty start through a first building report to the moment
 * it becomes pending.
 */
import { expect, it } from 'vitest';
import { founded } from '../city/in-memory.ts';
import { takeNote } from '../city/city.ts';
import { HOUR } from '../clock.ts';
import { testRealm } from '../fixture.ts';

it('founding the city is no news, what is built from its first minute on is, and a newcomer is not welcomed back', () => {
  const { realm, see, pass } = testRealm();
  expect(see().brief!.gains).toEqual([]);
  const buildings = { hq: 2, mine: 1 };
  takeNote(realm.worlds[1]!, see().player!.id, { ...founded(), buildings }, see().now);
  expect(see().brief).toMatchObject({
    pending: false,
    gains: [{ level: 2 }, { level: 1 }],
    base: { city: { food: 200 } },
  });
  // Before any reading, six hours must pass; seven clear that, and the gains make it news.
  pass(7 * HOUR);
  expect(see().brief!.pending).toBe(true);
});
