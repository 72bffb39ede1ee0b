/*
 * Checks that a seed fixes the board, that capital, cities and starts land on set sectors, and
 * that seating, building plots and hero presets keep their limits. The worlds are made with a
 * clock of 0, so the current time plays no part. Each test builds its own state, so their order
 * does not matter.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../ground/lookups.ts';
import { canPlace } from '../numbers/town-plots.ts';
import { separateFormations } from '../numbers/preset-separation.ts';
import { createWorld, join } from './world-creation.ts';

test('the seed alone decides the board', () => {
  const board = (seed: number) => createWorld(seed, 0).tiles;
  expect(board(1)).toEqual(board(1));
  // The seed is cut to 32 unsigned bits, so 2 ** 32 + 1 wraps round to 1.
  expect(board(2 ** 32 + 1)).toEqual(board(1));
  expect(board(2)).not.toEqual(board(1));
});

test('capital, cities and the surroundings of every start have their places', () => {
  const w = createWorld(7, 0);
  const at = (x: number, y: number) => tileOf(w, x + y * 37);
  expect(w.tiles.filter((tile) => tile.kind === 'city').map(({ x, y }) => [x, y])).toEqual([
    [18, 9],
    [9, 18],
    [27, 18],
    [18, 27],
  ]);
  expect(at(18, 18).kind).toBe('core');
  // Next to the capital a fort is certain only where x or y is even; a corner such as 17, 17
  // depends on the draw.
  expect([at(18, 17), at(17, 18), at(19, 18), at(18, 19)].map((tile) => tile.kind)).toEqual(Array(4).fill('fort'));
  for (let x = 15; x <= 21; x++) for (let y = 15; y <= 21; y++) expect(at(x, y).owner).toBe('ai');
  expect([at(5, 11), at(4, 12), at(6, 12), at(5, 13)].map(({ kind, owner }) => [kind, owner])).toEqual([
    ['farm', null],
    ['mine', null],
    ['ruins', null],
    ['relay', null],
  ]);
});

test('eight humans are seated, and nobody takes the seat of another', () => {
  const w = createWorld(1, 0, { size: 25 });
  for (let i = 1; i <= 8; i++) join(w, `seat${i}`, `<b>${i}</b>`, i === 1 ? '#112233' : undefined);
  expect(w.players.map((p) => p.name)).toEqual([1, 2, 3, 4, 5, 6, 7, 8].map((i) => `b${i}/b`));
  expect(w.players.map((p) => w.tiles[p.home]!.owner)).toEqual(w.players.map((p) => p.id));
  const before = structuredClone(w);
  for (const id of ['ninth', '', 'ai', 'x'.repeat(129), 7]) expect(join(w, id, 'Late')).toBeNull();
  w.bots.push({ ...w.players[0]!, id: 'bot' });
  expect(join(w, 'bot', 'Thief')).toBeNull();
  w.bots.pop();
  expect(w).toEqual(before);
  // A known id gets through even when all seats are taken. The blank name cleans to nothing, so
  // seat index 2 gives P3.
  expect(join(w, 'seat3', ' ')).toMatchObject({ name: 'P3', home: before.players[2]!.home });
});

test('a building needs four cells on one axis to every other', () => {
  const p = join(createWorld(1, 0, { individualCity: true }), 'ann', 'Ann')!;
  expect(canPlace(p, 'depot', 13, 13)).toBe(false);
  expect(canPlace(p, 'depot', 14, 6)).toBe(true);
  expect(canPlace(p, 'hq', 10, 9)).toBe(true);
  // Plain objects inherit a 'constructor' key, so a bare lookup by id would find something for the
  // last one.
  for (const [id, x] of [
    ['depot', 27],
    ['depot', 1.5],
    ['depot', '4'],
    ['constructor', 4],
  ] as const) {
    expect(canPlace(p, id, x, 4)).toBe(false);
  }
});

test('presets share the heroes out, and armies in the field keep theirs', () => {
  const presets = { formations: [['nova', 'bram'], ['nova'], ['bram']], formation: 0 };
  const heroes = { nova: 1, bram: 1, rex: 3, mei: 1 };
  expect(separateFormations({ ...presets, heroes })).toEqual([['nova', 'bram'], ['rex'], ['mei']]);
  // Preset 2 is in the field and keeps bram, which leaves the active preset 0 with nova alone.
  expect(separateFormations({ ...presets, heroes }, [2])).toEqual([['nova'], ['rex'], ['bram']]);
  expect(separateFormations({ ...presets, heroes: { nova: 1, bram: 1 } })).toBeNull();
});
