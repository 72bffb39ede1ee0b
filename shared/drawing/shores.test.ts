/*
 * Checks that `coastCell` numbers the rim squares from 0 without gaps or repeats.
 */
import { expect, test } from 'vitest';
import { SQUARES, type Square } from './close-land.ts';
import { coastCell } from './shores.ts';

test('each square round the world has its own cell of the coast, row by row', () => {
  const places = Array.from({ length: SQUARES + 2 }, (_, i) => i - 1);
  // Either coordinate at -1 or `SQUARES` puts a square on the rim, corners included.
  const round = places.flatMap((row) =>
    places.filter((column) => [row, column].some((n) => n < 0 || n === SQUARES)).map((column): Square => [column, row]),
  );
  expect(round.map(coastCell)).toEqual([...round.keys()]);
});
