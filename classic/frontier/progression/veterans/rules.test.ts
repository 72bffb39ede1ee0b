/*
 * Tests the veteran rules on bare commanders that hold little more than a veteran record, from
 * ranks and experience to roles, quotas, actions in a lane battle and the check of a save.
 */
import { expect, test, vi } from 'vitest';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { earn, fieldXP, fresh, launch, order, pulse, quotas, rank, specialization, threshold, check } from './rules.ts';

const commander = (xp: [number, number, number] = [0, 0, 0]): Commander => {
  const p = {} as Commander;
  // fresh stores the record in p and returns that same object, so the experience set here lands in
  // p.
  fresh(p).xp = xp;
  return p;
};

test('ranks follow their thresholds', () => {
  expect([1, 5, 12, 15, 22, 30].map(threshold)).toEqual([8, 56, 255, 386, 795, 1443]);
  expect([0, 7, 8, 1442, 1443].map(rank)).toEqual([0, 0, 1, 29, 30]);
});

test('a branch earns up to the last rank, and a computer rival nothing', () => {
  const p = commander([1440, 0, 0]);
  // The calls build on each other: the first takes the 3 points left up to 1443, the second finds
  // none. An unknown branch and a fractional amount earn nothing.
  expect([earn(p, 'infantry', 9), earn(p, 'infantry', 9), earn(p, 'navy', 9), earn(p, 'air', 1.5)]).toEqual([
    3, 0, 0, 0,
  ]);
  expect(earn({ bot: true } as Commander, 'air', 9)).toBe(0);
  // Armor is 25 of 100 troops: 9 × √0.25 = 4.5, rounded to 5. Air is 1 of 100: 0.9, rounded to 1.
  expect(fieldXP(p, { air2: 1, armor1: 20, armor3: 5 }, 100, 9)).toEqual([
    { id: 'armor', xp: 5 },
    { id: 'air', xp: 1 },
  ]);
});

test('a role opens with its rank and works at half strength at first', () => {
  const p = commander([0, threshold(11), 0]);
  const choose = (branch: number, value: number) => order(p, { type: 'branchRole', army: 1, branch, value } as never);
  // Infantry has rank 0 and cannot take even its first role; armor at rank 11 is one short of its
  // third.
  expect([choose(0, 0), choose(1, 2), choose(1, 1)]).toEqual([false, false, true]);
  expect(specialization(p, 1, 'armor')).toEqual({ index: 4, rank: 11, stat: 'power', percent: 17 * (0.5 + 11 / 60) });
  // Army −1 has no row of choices, so armor falls back to its first role, 3 × 1 + 0.
  expect(specialization(p, -1, 'armor')?.index).toBe(3);
  expect(specialization(p, 1, 'air')).toBeNull();
});

// For 4, 1, 1 and two heads the floors are 1, 0, 0. All three remainders are 2, so the tie gives
// the last head to the first branch.
test.each<[[number, number, number], number, number[] | null]>([
  [[2, 1, 0], 10, [7, 3, 0]],
  [[2, 1, 0], 100, [67, 33, 0]],
  [[1, 1, 1], 10, [4, 3, 3]],
  [[4, 1, 1], 2, [2, 0, 0]],
  [[0, 0, 0], 10, null],
])('weights %j share %i heads', (mix, count, heads) => {
  const p = commander();
  mix.forEach((value, branch) => order(p, { type: 'branchMix', army: 0, branch, value } as never));
  expect(quotas(p, 0, count)).toEqual(heads);
});

test('veterans act by themselves on the road, never beyond its limits', () => {
  // Sentinels shield, carriers bring reinforcements.
  const p = commander([threshold(1), 0, threshold(5)]);
  p.veterans.choices[0] = [0, 0, 1];
  const battle = {
    army: 0,
    regular: 50,
    count: 995,
    barrier: 990,
    roster: { infantry1: 25, armor2: 10, air3: 15 },
    t: 4,
    objects: [{ kind: 'gate', hp: 0, y: 0.7 }],
  } as unknown as LaneBattle;
  launch(p, battle);
  // Armor has troops but rank 0, so it gets no unit and air takes the second start time.
  expect(battle.specialists).toEqual([
    { role: 0, share: 0.5, ready: 4 },
    { role: 7, share: 0.3, ready: 5.5 },
  ]);

  // The first unit is due at 4, but a gate is no enemy, so nothing happens and it stays ready.
  const hit = vi.fn(() => 0);
  pulse({} as World, battle, p, 100, hit);
  expect(battle.veteranCast).toBeUndefined();

  battle.t = 6;
  battle.objects.push({ kind: 'enemy', hp: 5, x: 0.2, y: 0.3 } as LaneBattle['objects'][number]);
  pulse({} as World, battle, p, 100, hit);
  // Infantry adds round(995 × 0.5 × 0.09) = 45 to the barrier and air 27 to the count; both end at
  // 999. The cast shows air because it acted last.
  expect(battle).toMatchObject({ barrier: 999, count: 999, veteranCast: { role: 7, at: 6, x: 0.2, y: 0.3 } });
  expect(battle.specialists!.map((unit) => unit.ready)).toEqual([15, 15]);
  expect(hit).not.toHaveBeenCalled();
});

test('a save with a role above its rank is refused', () => {
  const p = commander([threshold(4), 0, 0]);
  const w = { players: [p], battles: [] } as unknown as World;
  // Passes first, since a first role is accepted at any rank; only the changed choice can cause
  // the error below.
  check(w);
  p.veterans.choices[2] = [1, 0, 0];
  expect(() => check(w)).toThrow('Invalid veteran roster');
});
