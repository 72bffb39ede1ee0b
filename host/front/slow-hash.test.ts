/*
 * Sends crowds of sign-ins through the queue behind `slowHash` and `isHashOf`, and checks who is
 * served, who waits and who is refused with a `Rush`.
 */
import { expect, it } from 'vitest';
import { isHashOf, Rush, slowHash } from './slow-hash.ts';

it('lets a class in that comes at once, and keeps nobody waiting behind it', async () => {
  const ended: string[] = [];
  const ask = (address: string) => slowHash('un mot de passe', address).then(() => ended.push(address));
  const pupils = Array.from({ length: 30 }, () => ask('6.6.6.6'));
  // Two pupils are at work and 28 wait in one line. The newcomer gets a line of its own, which is
  // next after one more pupil.
  await ask('1.1.1.1');
  expect(ended.length).toBeLessThan(8);
  await Promise.all(pupils);
  expect(await isHashOf('un mot de passe', await slowHash('un mot de passe', ''), '')).toBe(true);
});

it('has a place for a newcomer, however many crowds there are and however many houses of one owner', async () => {
  // A tiny cost keeps hundreds of hashes quick.
  const cheap = `16:8:1:AAAA:${Buffer.alloc(32).toString('base64')}`;
  const ask = (address: string) => isHashOf('un mot de passe', cheap, address).catch((error) => error);
  const crowds = Array.from({ length: 280 }, (_, i) => ask(`6.6.6.${i % 14}`));
  expect(await ask('1.1.1.1')).toBe(false);
  await Promise.all(crowds);
  // Two at work, a hundred waiting, the others come back later.
  const houses = await Promise.all(Array.from({ length: 120 }, (_, i) => ask(`2001:db8:0:${i}`)));
  expect(houses.filter((answer) => answer instanceof Rush)).toHaveLength(18);
});
