/*
 * Pins the arithmetic of gates, the step that a crossing logs, and the refusal of malformed logs.
 * The battles are partial objects holding just the fields that `cross` reads.
 */
import { expect, test } from 'vitest';
import type { World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import { cross, through } from './rules.ts';
import { check } from './save-check.ts';

// With 10 troops, ×2 and a bonus of 0.4, the gain of 10 adds 4 more, hence 24. A loss earns no
// bonus, so −4 leaves 6. Halves round down, and at least one troop remains.
test.each([
  [7, '÷2', 0, 3],
  [3, '−5', 0, 1],
  [600, '×2', 0, 999],
  [10, '+5', 0.4, 17],
  [10, '×2', 0.4, 24],
  [10, '−4', 0.4, 6],
  [998, '+5', 0.4, 999],
])('%i troops through %s with a bonus of %d are %i', (count, value, bonus, after) => {
  expect(through(count, value, bonus)).toBe(after);
});

/**
 * Gates with the same `at` form a pair; `x` only tells their side.
 */
const gate = (x: number, value: string, at = 0): LaneObject => ({
  at,
  kind: 'gate',
  x,
  y: 0.82,
  value,
  hp: 0,
  maxHp: 0,
});

test('a crossing remembers what the other gate would have given, and only the last twelve', () => {
  const taken = gate(0.25, '+5');
  const b = { t: 3, count: 10, objects: [taken, gate(0.75, '×2')] } as LaneBattle;
  cross(b, taken, 0.4);
  expect(b.count).toBe(17);
  expect(b.roadLog!.gates[0]).toMatchObject({ before: 10, after: 17, other: '×2', alternative: 24 });

  // With no objects left there is no partner to record. Twelve more crossings push out the first
  // step, the one that had `other`.
  b.objects = [];
  for (let i = 0; i < 12; i += 1) cross(b, gate(0.25, '+1', i), 0);
  expect(b.roadLog!.gates).toHaveLength(12);
  expect(b.roadLog!.gates[0]).not.toHaveProperty('other');
});

test('a save with a forged gate or more manual casts than casts is refused', () => {
  const taken = gate(0.25, '+5');
  const b = { t: 3, count: 10, objects: [taken] } as LaneBattle;
  cross(b, taken, 0);
  const w = { battles: [b], players: [] } as unknown as World;
  const load = () => check(w, { nova: {} });
  // The log must pass untouched, so that the refusals below come from the changed field alone.
  expect(load).not.toThrow();

  b.roadLog!.heroes = { nova: { kind: 'wave', uses: 1, manual: 2, amount: 0, extra: 0 } };
  expect(load).toThrow('Invalid road log');
  b.roadLog!.heroes = {};
  b.roadLog!.gates[0]!.value = '<b>1';
  expect(load).toThrow('Invalid road log');
});
