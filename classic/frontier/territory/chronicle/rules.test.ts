/*
 * Tests how the chronicle records tile ownership over a season, reads it for display and checks it
 * on load. The tests set the clock through `at`, change owners with `give` between looks, and
 * compare the frames that result. Several end with the load check, so that what `record` writes is
 * also shown to be loadable.
 */
import { expect, test } from 'vitest';
import type { World } from '../../ground/records.ts';
import { emptyBoard, give } from '../fixture.ts';
import * as chronicle from './rules.ts';
import * as chronicleSave from './save-check.ts';

/** Looks at the board after so many seconds of the season. */
function at(w: World, elapsed: number, force = false): void {
  // The world stores the time left, so elapsed time is set by subtraction.
  w.left = w.duration - elapsed;
  chronicle.record(w, force);
}

// Tile 4 changes hands and back between two looks and leaves no trace. The look at 209 is 179
// seconds after the last frame and adds nothing; at 210 the gap reaches 180 and an empty frame is
// kept.
test('changes are kept on half-minutes, and every third minute at least', () => {
  const [w, ann] = emptyBoard('ann', 'bob');
  at(w, 0);
  give(w, ann, 3, 4);
  at(w, 29.4);
  give(w, null, 4);
  at(w, 30.2);
  at(w, 209);
  at(w, 210);
  const book = w.chronicle![0]!;
  expect(book.frames.map((frame) => [frame.at, frame.diff])).toEqual([
    [0, [ann.home, 0, 919, 1]],
    [30, [3, 0]],
    [210, []],
  ]);
  expect(book).toMatchObject({
    season: 1,
    size: 37,
    last: 210,
    capital: 684,
    groups: [{ key: 'p:ann', name: 'ann' }, {}],
  });
  expect(chronicle.state(book, 1)[3]).toBe(0);
  expect(chronicle.state(book, 0)[3]).toBe(-1);
  chronicleSave.check(w);
});

// The second look needs `force`, being in the same half-minute. Its changes merge into the frame:
// tile 4 keeps its place but goes from group 0 to 1, and the score of 7.5 is rounded to 8.
test('two looks in one second become one frame', () => {
  const [w, ann, bob] = emptyBoard('ann', 'bob');
  at(w, 0);
  give(w, ann, 3, 4);
  at(w, 30, true);
  give(w, bob, 4, 5);
  ann.score = 7.5;
  at(w, 30, true);
  const frame = w.chronicle![0]!.frames[1];
  expect(frame).toMatchObject({
    diff: [3, 0, 4, 1, 5, 1],
    scores: [
      [0, 8],
      [1, 0],
    ],
  });
  chronicleSave.check(w);
});

test('a new name gets a group and a colour of its own', () => {
  const [w, ann, bob] = emptyBoard('ann', 'bob');
  // Colours are compared without regard to case, so Bob's counts as taken and he gets the first of
  // the palette. Renamed Ann loses hers to her own older group.
  bob.color = ann.color.toUpperCase();
  at(w, 0);
  ann.name = 'Anna';
  at(w, 30);
  const { groups } = w.chronicle![0]!;
  expect(groups.map(({ key, color }) => [key, color])).toEqual([
    ['p:ann', ann.color],
    ['p:bob', '#ffbe46'],
    ['p:ann', '#63dcff'],
  ]);
});

test('the shared display reads up to this second without touching the world', () => {
  const [w, ann] = emptyBoard('ann');
  at(w, 0);
  give(w, ann, 3);
  w.left = w.duration - 10;
  const before = structuredClone(w);
  const book = chronicle.read(w)[0]!;
  expect(book.frames.map((frame) => frame.at)).toEqual([0, 10]);
  expect(w).toEqual(before);
  w.left = w.duration - 20;
  // Tile 3 is free again, as in the stored book, so the diff is empty. Had the first read been
  // stored, it would show a change here.
  give(w, null, 3);
  expect(chronicle.read(w)[0]!.frames.at(-1)).toMatchObject({ at: 20, diff: [] });
});

test('three seasons are kept, and books that do not add up are refused', () => {
  const [w] = emptyBoard('ann');
  for (w.season = 1; w.season < 5; w.season++) {
    at(w, 0);
    at(w, w.duration, true);
  }
  w.season = 4;
  expect(w.chronicle!.map(({ season, last }) => [season, last])).toEqual([4, 3, 2].map((season) => [season, 21_600]));
  chronicleSave.check(w);
  // In turn: books out of order, owners that differ from the replayed frames, a diff of odd
  // length, a frame after the last look, and a colour that is not hexadecimal.
  const breaks: ((copy: World) => void)[] = [
    (copy) => copy.chronicle!.reverse(),
    (copy) => (copy.chronicle![0]!.owners[0] = 0),
    (copy) => copy.chronicle![1]!.frames[0]!.diff.push(1),
    (copy) => (copy.chronicle![2]!.frames[1]!.at = 30_000),
    (copy) => (copy.chronicle![0]!.groups[0]!.color = 'red'),
  ];
  for (const breakIt of breaks) {
    // A fresh copy for each case keeps one damage from hiding the next.
    const copy = structuredClone(w);
    breakIt(copy);
    expect(() => chronicleSave.check(copy), String(breakIt)).toThrow('Invalid world chronicle');
  }
  delete w.chronicle;
  chronicleSave.check(w);
});
