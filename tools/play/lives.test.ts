/*
 * Lives the scene `ten` for four weeks with seed 7; each week needs talk without repeats and
 * captures, and some week a capital.
 */
import { expect, test } from 'vitest';
import { playLives } from './lives.ts';

test('weeks after a person has joined an alliance, its world still talks, fights and changes its capital', () => {
  const weeks = playLives('ten', 4, 7);
  for (const { messages, repeated, taken } of weeks) {
    expect(messages).toBeGreaterThan(40);
    expect(repeated).toBe(0);
    expect(taken).toBeGreaterThan(10);
  }
  expect(weeks.flatMap(({ holders }) => holders).length).toBeGreaterThan(0);
});
