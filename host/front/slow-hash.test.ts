import { expect, it } from 'vitest';
import { isHashOf, Rush, slowHash } from './slow-hash.ts';

it('keeps nobody waiting behind a crowd from one address', async () => {
  const ended: string[] = [];
  const ask = (address: string) => slowHash('un mot de passe', address).then(() => ended.push(address));
  const crowd = Array.from({ length: 30 }, () => ask('6.6.6.6').catch((error) => error));
  await ask('1.1.1.1');
  expect(ended.length).toBeLessThan(8);
  // Two at work, twenty waiting, the others come back later.
  expect((await Promise.all(crowd)).filter((answer) => answer instanceof Rush)).toHaveLength(8);
  expect(await isHashOf('un mot de passe', await slowHash('un mot de passe', ''), '')).toBe(true);
});
