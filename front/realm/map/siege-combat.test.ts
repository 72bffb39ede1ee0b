/*
 * Checks the siege calculation round by round against figures worked out by hand: bonuses, damage
 * dealt, remaining endurance and the final result. A small helper builds each fighter from a
 * power, three orders written as one string, extra points and hero skills.
 */
import { expect, it } from 'vitest';
import type { OrderPlan, SquadHero } from '../../snapshot.ts';
import { type Fighter, resolve } from './siege-combat.ts';

const fighter = (power: number, plan: string, points = 0, skills: SquadHero['skill'][] = []): Fighter => ({
  side: {
    player: 1,
    name: 'Maud',
    count: power,
    power,
    heroes: skills.map((skill) => ({ name: skill, skill, portrait: 0 })),
  },
  plan: plan.split(' ') as OrderPlan,
  points,
});

it('explains every point of a siege', () => {
  // Sector 1 favours rush, which the militia of 4 + 2 points follows. The garrison starts with ⌈1.15 × 40⌉ + 5.
  const { rounds, ...result } = resolve(
    1,
    1,
    [fighter(100, 'rush guard flank', 10)],
    [fighter(40, 'flank rush balance', 5)],
  );
  expect(result).toEqual({ won: true, atk: 167, def: 67, endurance: 167 });
  const gained = rounds.map(({ attack, defense }) => [attack[0]!.bonus, defense[0]!.bonus]);
  // 10 % + 20 % × 40/46, then 5 % + 20 % for countering garrison and militia, then 5 %: 27.4, 52.4, 57.4.
  expect(gained).toEqual([
    [27, 2],
    [25, 4],
    [5, 4],
  ]);
  // Over the three rounds each side deals its full strength: 64 + 61 + 42 = 167 and 21 + 23 + 23 =
  // 67.
  expect(rounds.map(({ dealt }) => dealt)).toEqual([
    [64, 21],
    [61, 23],
    [42, 23],
  ]);
  // Both sides start at 167, so round one leaves 167 − 21 = 146 and 167 − 64 = 103.
  expect(rounds.map(({ hp }) => hp)).toEqual([
    [146, 103],
    [123, 42],
    [100, 0],
  ]);
});

it('adds up fractions before it rounds, heroes’ powers included, and gives ties to the defence', () => {
  // Sector 2 favours guard: 10 %, and 8 % for a guard in front who matches the order.
  const { rounds } = resolve(2, 0, [fighter(10, 'guard guard guard', 0, ['guard'])], []);
  // Each round adds 18 % of 10, so the running total 1.8, 3.6, 5.4 rounds to 2, 4, 5 and yields
  // steps of 2, 2, 1. The skill's 0.8, 1.6, 2.4 gives 1, 1, 0.
  expect(rounds.map(({ attack: [unit] }) => [unit!.bonus, unit!.skill!.percent, unit!.skill!.points])).toEqual([
    [2, 8, 1],
    [2, 8, 1],
    [1, 8, 0],
  ]);
  expect(resolve(2, 0, [fighter(3, 'balance balance balance')], [])).toMatchObject({ won: false, atk: 4, def: 4 });
});
