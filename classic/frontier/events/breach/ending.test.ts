/*
 * Builds a last picture and a result by hand, lets `endingOf` work out the missing moment, and
 * checks the wall's strength and the blows added. Then `playOn` runs to the end of the scene, to
 * see who is left and whether they got past the wall.
 */
import { expect, test } from 'vitest';
import { endingOf, playOn } from './ending.ts';
import type { BreachEnemy, BreachView, DefenseResult } from './records.ts';
import { END } from './tables.ts';

type Live = NonNullable<BreachView['live']>;

const foe = (id: number, y: number, changes: Partial<BreachEnemy> = {}) =>
  ({ id, lane: 1, y, speed: 0.1, hp: 165, max: 220, boss: true, ...changes }) as BreachEnemy;

function end({ won, hp = 240, enemies }: { won: boolean; hp?: number; enemies: BreachEnemy[] }) {
  const last = {
    time: 100,
    hp,
    max: 240,
    freezeUntil: 0,
    barriers: [0, 20, 0],
    effects: [],
    enemies,
  } as unknown as Live;
  // The result comes 0.2 s after the picture, so at speed 0.1 a foe walks another 0.02: from 0.5
  // to 0.52, while 0.99 stops at the wall, at 1.
  return endingOf(last, { at: 100.2, won } as DefenseResult);
}

test.each([
  ['a guardian strikes the wall, which holds', { won: true, enemies: [foe(1, 0.99)] }, 148, [['leak', 92]]],
  ['the last foe is shot on his way', { won: true, enemies: [foe(1, 0.5)] }, 240, [['kill', 165]]],
  ['the wall falls', { won: false, hp: 80, enemies: [foe(1, 0.99), foe(2, 0.4)] }, 0, [['leak', 92]]],
  ['the host calls his army home', { won: false, enemies: [foe(1, 0.7)] }, 240, []],
])('%s', (_, given, hp, blows) => {
  const ending = end(given);
  expect(ending.b.hp).toBe(hp);
  expect(ending.b.effects.map(({ kind, amount }) => [kind, amount])).toEqual(blows);
  // After a victory nobody may be left, and the last check then holds for an empty list.
  const left = playOn(ending, END.lasts).enemies;
  expect(left).toHaveLength(given.won ? 0 : given.enemies.length);
  // Through a broken wall everybody runs; else nobody passes it.
  expect(left.every(({ y }) => y > 1)).toBe(ending.broken || given.won);
});
