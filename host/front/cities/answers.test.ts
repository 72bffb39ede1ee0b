/*
 * Runs `openCities` against a hand-made keeper, so that the tests themselves play the thread
 * behind a city. Its `enter` keeps the guest it is handed, through which a test shows frames, and
 * in the second test also the shelf, through which it stores copies. A city's first visit enters
 * the steward before the page, so the order in which guests arrive matters.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { testRealm } from '../../../front/realm/fixture.ts';
import type { Guest, Keeper, Shelf, Visit } from '../../campaigns/keeper.ts';
import type { Seat } from '../../store/store.ts';
import type { Copies } from './copies.ts';
import { Interrupted, openCities } from './cities.ts';

afterEach(() => void vi.useRealTimers());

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

  // Both visits run up to their wait for a frame before anything is awaited here, so the second
  // finds the first still waiting on the same stream and rejects it.
  const givenUp = ask({});
  const answer = ask({ command: { type: 'train' }, requestId: 'b' });
  await expect(givenUp).rejects.toThrow(Interrupted);
  // The first one is the city's steward.
  guests[1]!.show('{"seq":1}', 1);
  // The number says how many questions the frame answers. The page has asked twice, so the frame
  // with 1 is dropped and this one with 2 resolves the order.
  guests[1]!.show('{"seq":1,"trained":true}', 2);
  expect(JSON.parse(await answer)).toMatchObject({ trained: true });
  // The page knows nothing of the frame that nobody got.
  expect(orders).toEqual([[{ type: 'train' }, 'b', true]]);
  cities.stop();
});

it('takes no more orders once the disk has refused the city for seconds, and goes on when it takes a copy again', async () => {
  // Only `performance` is faked, the clock by which a refusing disk is timed; timers stay real.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { realm, maud, see } = testRealm();
  let isFull = false;
  let store!: (good: boolean) => void;
  let page!: Guest;
  // The frame has to come a microtask later: `visit` sets up its wait only after `order` or `ask`
  // has returned. Infinity is never less than the number of questions asked.
  const answer = () => queueMicrotask(() => page.show('{"seq":1}', Infinity));
  const enter = ({ campaign }: Seat, _name: string, guest: Guest, { city }: { city: Shelf }) => {
    page = guest;
    store = (good) => city.save(campaign, new Uint8Array(), good);
    return { order: answer, ask: answer, receive() {}, leave() {} } as unknown as Visit;
  };
  const surroundings = { realm: () => realm, time: () => 0, save: () => !isFull, isAnswered: () => false };
  const cities = openCities({ enter } as unknown as Keeper, {} as Copies, surroundings);
  const ask = (type?: string) => {
    const question = { player: see().player!.id, stream: 'a'.repeat(32), frame: 0 };
    return cities.visit(maud.account, { ...question, ...(type && { command: { type }, requestId: type }) });
  };
  await ask();

  // Rules that refuse a copy are no reason to stop.
  store(false);
  isFull = true;
  expect(() => store(true)).toThrow('not stored');
  await ask('train');
  // The refusal was noted at 0 ms, so the order before this still passed; 5000 ms is beyond the
  // 4000 allowed.
  vi.advanceTimersByTime(5000);
  await expect(ask('train')).rejects.toThrow('rien enregistrer');
  // A question without a command loses nothing and is still answered.
  await ask();
  isFull = false;
  store(true);
  await ask('train');
  cities.stop();
});
