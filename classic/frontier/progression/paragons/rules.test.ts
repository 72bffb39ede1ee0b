/*
 * Checks that bonds cover the hero list, that squads get the right bond power, and that paragon
 * tasks read the right counters of a commander. The last test changes one commander step by step,
 * so its expectations build on each other.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { Commander, World } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { activeBonds, bondPower, requirement } from './rules.ts';
import { BONDS } from './tables.ts';

const fresh = () => commander({ time: 0, clock: 0 } as World, 'ana', 0);

test('every hero belongs to exactly one bond', () => {
  // Sorted lists without removing duplicates: a hero missing or listed twice fails.
  expect(BONDS.flatMap((bond) => bond.heroes).sort()).toEqual(Object.keys(HEROES).sort());
});

test.each([
  [['nova'], [], 1],
  [['nova', 'nova', 'rook', 'volt', 'constructor'], [{ index: 0, percent: 12 }], 1.12],
  [
    ['spark', 'nova', 'rook', 'volt', 'iris'],
    [
      { index: 1, percent: 12 },
      { index: 0, percent: 30 },
    ],
    1.42,
  ],
])('%j has its bonds', (heroes, bonds, power) => {
  expect(activeBonds(heroes)).toEqual(bonds);
  // Percentages become a floating-point factor, so equality is approximate.
  expect(bondPower(heroes)).toBeCloseTo(power);
});

test('a paragon’s task follows the commander’s feats', () => {
  const p = fresh();
  const progress = (id: string) => requirement(p, id)?.progress;
  expect(['nova', 'sylva', 'nimbus', 'spark', 'saffron'].map(progress)).toEqual([undefined, 0, 0, 0, 0]);
  // Twenty-five stars pass sylva's goal of 10 and copper's of 20, which cap them, but leave neve
  // at 25 of 30.
  p.front = { stars: Array(25).fill(1) } as unknown as Commander['front'];
  p.relics = { compass: 1 };
  p.gear.nova = 4;
  expect(['sylva', 'copper', 'neve', 'spark', 'saffron'].map(progress)).toEqual([10, 20, 25, 4, 1]);
  // Spark takes the larger of 7 and the gear total of 4.
  p.journal = { life: { gear: 7, slay: 3 } } as unknown as Commander['journal'];
  expect(['spark', 'nimbus', 'patch'].map(progress)).toEqual([7, 1, 0]);
});
