import { expect, it } from 'vitest';
import { testRealm } from '../../../front/realm/fixture.ts';
import type { Guest, Keeper, Visit } from '../../campaigns/keeper.ts';
import type { Copies } from './copies.ts';
import { Interrupted, openCities } from './cities.ts';

it('takes a late answer to a question that was given up for no answer to the next order', async () => {
  const { realm, maud, see } = testRealm();
  const guests: Guest[] = [];
  const orders: unknown[][] = [];
  const visit = { order: (...order: unknown[]) => orders.push(order), ask() {}, receive() {}, leave() {} };
  const enter = (_seat: unknown, _name: string, guest: Guest) => {
    guests.push(guest);
    return visit as unknown as Visit;
  };
  const surroundings = { realm: () => realm, time: () => 0, save: () => true, isAnswered: () => false };
  const cities = openCities({ enter } as unknown as Keeper, {} as Copies, surroundings);
  const ask = (more: object) =>
    cities.visit(maud.account, { player: see().player!.id, stream: 'a'.repeat(32), frame: 0, ...more });

  const givenUp = ask({});
  const answer = ask({ command: { type: 'train' }, requestId: 'b' });
  await expect(givenUp).rejects.toThrow(Interrupted);
  // The first one is the city's steward.
  guests[1]!.show('{"seq":1}', 1);
  guests[1]!.show('{"seq":1,"trained":true}', 2);
  expect(JSON.parse(await answer)).toMatchObject({ trained: true });
  // The page knows nothing of the frame that nobody got.
  expect(orders).toEqual([[{ type: 'train' }, 'b', true]]);
  cities.stop();
});
