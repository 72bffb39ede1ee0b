/*
 * Times the simulation of a war week in a test realm, without a browser. The worlds are first
 * filled up to their places, then time passes hour by hour.
 */
import { HOUR, WEEK } from '../../front/realm/clock.ts';
import { setting } from '../../front/realm/env.ts';
import { testRealm } from '../../front/realm/fixture.ts';
import { populate } from '../../front/realm/people/population.ts';
import { takeChanges } from '../../front/realm/realm.ts';
import { list, worlds } from '../../front/realm/record.ts';
import type { Figure } from './figure.ts';

/** Places in a world. */
const FULL = 2000;

/** Two full worlds of the main front live through a whole week. */
export function* figures(): Iterable<Figure> {
  const { realm, env, pass } = testRealm();
  for (const world of worlds(realm)) {
    populate({ ...setting(realm, env, env.now), world }, FULL - list(world, 'commanders').length);
  }
  // The clock starts after the filling, so creating commanders costs nothing here; taking the
  // changes after each hour does count.
  const start = performance.now();
  for (let passed = 0; passed < WEEK; passed += HOUR) {
    pass(HOUR);
    takeChanges(realm);
  }
  yield { name: 'a war week of two full worlds', value: (performance.now() - start) / 1000, unit: 's', most: 60 };
}
