/*
 * Runs two stories through a test realm, with orders and parcels on the strategic side and the
 * commander's view as the measure. The first follows soldiers and goods from waiting parcels into
 * a newer note and then to the deletion of their rows, with the totals staying equal throughout.
 * The second looks at the parcels for the deed that an order left there.
 */
import { expect, it } from 'vitest';
import type { ActionRequest } from '../../snapshot.ts';
import { testRealm } from '../fixture.ts';
import { order } from '../realm.ts';
import { list } from '../record.ts';
import { arrived, cityOf, hearOf } from './books.ts';
import { sendHome, worthOf } from './city.ts';
import { unpack } from './in-memory.ts';

it('what comes home while the city sleeps counts once, until its row may go', () => {
  const { realm, env, maud, see } = testRealm();
  const [world, me] = [realm.worlds[1]!, realm.common.seats[1]!.commanders[1]!];
  const shown = () => {
    const { available, city } = see().world!;
    return { available, food: city!.food };
  };
  for (const action of ['world.explore', 'world.harvest']) order(realm, maud, { action, sector: 7 }, env);
  sendHome(world, me, { soldiers: { count: 5, power: 5, roster: {} } });
  const all = { available: 65, food: 230 };
  expect(shown()).toEqual(all);
  // The list stops at 50 when 50 are asked for, and at the 65 free soldiers when 99 are. A founded
  // note values only 60, so entry 65 comes from the average: 60 / 60 = 1 each, times 65.
  expect(worthOf(world, world.commanders[me]!, 50).length).toBe(50);
  expect(worthOf(world, world.commanders[me]!, 99).at(-1)).toBe(65);

  // Nothing has changed since the briefing that is read now.
  order(realm, maud, { action: 'brief.read', baseline: see().brief!.revision }, env);
  expect(see().brief!.base.city!.food).toBe(all.food);

  // The city has taken it all in, but its copy is not checked yet.
  const parcels = list(world, 'parcels');
  const last = parcels.at(-1)!.id;
  const city = cityOf(realm, 1, me)!;
  // This note already contains the parcels, and `last` says so. Were they still added on top, food
  // would exceed 230.
  hearOf(realm, city, parcels.reduce(unpack, world.cities[me]!.note), env.now, last);
  expect(shown()).toEqual(all);
  arrived(realm, city, last);
  expect([shown(), list(world, 'parcels')]).toEqual([all, []]);
});

it('tells the city of the sites that its commander treated', () => {
  const { realm, env, maud, see } = testRealm();
  for (const { action, data } of see().war!.actions.filter(({ data }) => data.kind === 'event'))
    order(realm, maud, { action, ...data, foyer: 262 } as ActionRequest, env);
  // A journal is a string, which flatMap keeps whole; the default [] makes parcels without one
  // vanish.
  const deeds = list(realm.worlds[1]!, 'parcels').flatMap(({ journal = [] }) => journal);
  expect(deeds).toEqual(['treatedWorld']);
});
