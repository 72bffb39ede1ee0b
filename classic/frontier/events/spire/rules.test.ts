/*
 * Checks the tower rules as plain functions, without a world: who the rivals are and how strong,
 * what a floor pays, and which boons are offered. Strength is measured against opponent from the
 * league, so the tests fix the scale of the towers and not the league's own numbers.
 */
import { expect, test } from 'vitest';
import type { ArenaFighter } from '../league/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { opponent } from '../league/engine.ts';
import { choices, reward, rivals, type TowerRun } from './rules.ts';

const s = { heroes: HEROES };
/**
 * Bare fighters at full health; the cast hides the fields that these rules do not read.
 */
const team = (...ids: string[]) => ids.map((id) => ({ id, hp: 100, current: 100 }) as ArenaFighter);

// The last scale is (0.56 + 0.18 + 0.135) × 1.12 = 0.98, with the extra factor of floors 9 and 10.
test.each([
  [0, 1, 0, ['nova', 'rook'], 1, 0.56],
  [0, 1, 1, ['rook', 'iris'], 1, 0.65],
  [0, 1, 2, ['iris', 'mei'], 1, 0.74],
  [9, 10, 2, ['helios', 'odin', 'bram', 'neve', 'rex'], 29, 0.98],
])('house %i, floor %i, fight %i', (house, floor, round, heroes, stage, scale) => {
  const found = rivals(house, floor, round, s);
  expect(found.map((u) => u.id)).toEqual(heroes);
  const plain = opponent(stage, s, heroes);
  expect(found.map((u) => u.attack)).toEqual(plain.map((u) => Math.round(u.attack * scale)));
});

test('only the last fight of the giants’ house has its giant', () => {
  const giant = (round: number) => rivals(4, 3, round, s)[0]!;
  const plain = opponent(8, s, [giant(2).id])[0]!;
  // Doubling follows rounding, hence the 2 outside Math.round.
  expect(giant(2).hp).toBe(2 * Math.round(plain.hp * (0.56 + 0.18 + 0.06)));
  expect(giant(1).hp).toBeLessThan(plain.hp);
});

test('a replay pays little, the house’s own heroes and the day’s first floors more', () => {
  const spire = { cleared: [8, 0, 0, 0, 0, 0, 0, 0, 0, 0], day: 3, bonuses: 3 };
  const run = { house: 0, floor: 8, team: team('nova', 'rex', 'iris') };
  const today = { clock: 3 * 86_400 + 5 };
  // Floor 8 again pays 1 + 2, and Nova and Iris add one each. A day later the bonus of 4 is back,
  // which makes 9.
  expect(reward(today, { spire }, run)).toEqual({ first: false, kin: 2, daily: 0, dust: 5 });
  expect(reward({ clock: 4 * 86_400 }, { spire }, run).dust).toBe(9);
  expect(reward(today, { spire }, { ...run, floor: 9, team: team('rex') })).toMatchObject({ first: true, dust: 12 });
});

test('a fallen hero can be called back', () => {
  const run = { house: 1, floor: 2, round: 1, team: team('nova', 'rex') } as TowerRun;
  // 7 + 6 + 5 = 18 stands at the third place of the circle.
  expect(choices(run)).toEqual(['camp', 'speed', 'power']);
  run.team[1]!.current = 0;
  expect(choices(run)[0]).toBe('return');
});
