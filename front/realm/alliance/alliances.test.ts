import { expect, it } from 'vitest';
import { testRealm } from '../fixture.ts';
import { readRow } from '../loading.ts';
import { list } from '../record.ts';

it('a stored pale colour becomes a bright one, once; a chosen one stays', () => {
  const { banner, ...alliance } = list(testRealm().realm.worlds[1]!, 'alliances')[0]!;
  const read = (colors: object): unknown => {
    const row = JSON.stringify({ ...alliance, ...colors });
    return readRow({ place: 1, table: 'alliances', id: alliance.id, row });
  };
  expect(read({ color: '#e0a458' })).toMatchObject({ completed: true, row: { banner } });
  expect(read({ color: '#123456' })).toMatchObject({ completed: true, row: { banner: '#123456' } });
  expect(read({ color: '#e0a458', banner: '#7dbbac' })).toMatchObject({ completed: false, row: { banner: '#7dbbac' } });
});
