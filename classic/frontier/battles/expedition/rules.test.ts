/*
 * Tests the solo fronts from the stage formula through the battle to the rewards. Battle tests set
 * the clock and the squad's lane by hand and call a single rule, since guardian, strikes and
 * crates depend on battle time. Progress tests work on the commander's stars, chests and patrols,
 * where repeating a call must not pay twice.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { hit } from '../lane/hit.ts';
import { claimChest, logRoute, nextStage, practiceStage, settle, sweep, sweepsLeft } from './progress.ts';
import { check } from './save-check.ts';
import { drops, frontBattle, level, motion, rate } from './rules.ts';

// For stage 10 the power is 13 × 1.087^9 × 1.24, about 34. Stage 11 comes out lower, at 32,
// because only a final stage has the factor 1.24.
test.each([
  [1, 0, false, 'gates', 7, 20, 1, 'infantry'],
  [2, 0, false, 'rescue', 8, 21, 1, 'armor'],
  [10, 0, true, 'rescue', 34, 32, 3, 'infantry'],
  [11, 1, false, 'gates', 32, 34, 3, 'armor'],
  [30, 2, true, 'rescue', 376, 94, 9, 'air'],
  [31, 3, false, 'gates', 338, 100, 10, 'infantry'],
  [50, 4, true, 'rescue', 3030, 276, 16, 'armor'],
  [60, 5, true, 'rescue', 8170, 471, 19, 'air'],
])('stage %i follows from its number', (stage, region, boss, type, power, keep, minimum, branch) => {
  expect(level(stage)).toMatchObject({ region, boss, type, power, keep, minimum, branch });
});

function run(stage: number): { w: World; p: Commander; b: LaneBattle } {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  const b = frontBattle(w, p, 0, 'ann#0', 100, {}, stage);
  w.battles.push(b);
  return { w, p, b };
}

const guardian = (hp: number, at = 18): LaneObject => ({
  at,
  kind: 'boss',
  x: 0.5,
  y: 0.2,
  value: '',
  hp,
  maxHp: hp,
});

test('a final guardian stops at two thirds, calls columns, then lets damage through again', () => {
  const { w, b } = run(10);
  const boss = guardian(1000);
  b.t = 19;
  // With the road's own events gone, only the columns that the guardian calls are left to compare.
  b.events = [];
  // The first phase ends at 660 of 1000, so 340 of the 900 gets through. The guardian then
  // regroups until 19 + 1.1 = 20.1 and takes nothing.
  expect(hit(w, b, boss, 900)).toBe(340);
  expect(b.events.map((event) => [event.at, event.x])).toEqual([
    [19.1, 0.24],
    [19.1, 0.76],
  ]);
  expect(hit(w, b, boss, 900)).toBe(0);
  b.t = 21;
  // Moving the guardian recomputes this flag on every tick. No tick runs here, so the test clears
  // it by hand.
  b.expedition!.armored = false;
  expect(hit(w, b, boss, 900)).toBe(340);
  b.t = 23;
  b.expedition!.armored = false;
  // Both phases are used up, so the full 900 passes and only the remaining 320 limits the result.
  expect(hit(w, b, boss, 900)).toBe(320);
});

test('a strike hits the lane where the squad stood at the warning', () => {
  const struck = (away: number): number => {
    const { b } = run(50);
    const boss = guardian(1000);
    // The warning opens at age 1.25 and the strike falls at 2.6. Two calls are needed: a single
    // late one would take the squad's current lane as the target and always hit.
    b.t = 18 + 1.3;
    motion(b, boss, 0.05);
    expect(b.expedition!.warning!.x).toBe(0.5);
    b.x = 0.5 + away;
    b.t = 18 + 2.61;
    motion(b, boss, 0.05);
    expect(b.expedition).toMatchObject({ warning: null, strikes: 1 });
    return b.loss;
  };
  expect(struck(0.18)).toBe(34);
  expect(struck(0.2)).toBe(0);
});

test('a supply crate is caught once, on the contact line, by a squad in its lane', () => {
  const { b } = run(2);
  b.t = 3.25 + 1;
  drops(b);
  expect(b.expedition!.drop).toMatchObject({ i: 0, x: 0.72, kind: 2 });
  b.x = 0.72;
  drops(b);
  expect(b.count).toBe(100);
  // At age 2.5 the crate is at 0.03 + 0.32 × 2.5 = 0.83, past the contact line but within its 2.7
  // seconds. It adds 12 + 3 troops, and the second call finds it already picked.
  b.t = 3.25 + 2.5;
  drops(b);
  drops(b);
  expect(b.count).toBe(115);
  expect(b.expedition).toMatchObject({ drop: null, picked: [0] });
});

test('stars pay once, and only what they add', () => {
  const { p, b } = run(1);
  const cores = p.cores;
  b.count = 1;
  expect(rate(b)).toBe(1);
  expect(settle(p, b, false)).toEqual({ loot: {}, xp: 0, first: false });
  expect(p.front).toMatchObject({ stars: [], last: 1 });
  // Cores are 4 for the first clear plus 2 for one star. Going from one star to three later pays 2
  // × 2 more.
  expect(settle(p, b, true)).toMatchObject({ loot: { food: 44, metal: 40, cores: 6 }, xp: 13, first: true });
  b.count = 100;
  b.expedition!.gates = 3;
  expect(settle(p, b, true).loot).toEqual({ cores: 4 });
  expect(settle(p, b, true).loot).toEqual({});
  expect(p.cores).toBe(cores + 10);
});

test('patrols share three a day over all fronts', () => {
  const { w, p } = run(1);
  p.front.stars = [3, 2, 3];
  expect(sweep(w, p, 2)).toBe(false);
  expect([1, 3, 1, 3].map((stage) => sweep(w, p, stage))).toEqual([true, true, true, false]);
  // A new day makes the old count void at once, though it is reset only by the next patrol.
  w.clock += 86_400;
  expect(sweepsLeft(w, p.front)).toBe(3);
  expect(sweep(w, p, 1)).toBe(true);
  expect(sweepsLeft(w, p.front)).toBe(2);
});

test('a chest needs its stars and opens once', () => {
  const { p } = run(1);
  p.front.stars = [3, 3, 3, 2];
  expect(claimChest(p, '0:0')).toBe(false);
  p.front.stars[3] = 3;
  // Twelve stars open the first chest but not the second. The last three ids do not fit the
  // pattern, which keeps them from being read as a region and chest.
  expect(['0:0', '0:0', '0:1', '6:0', '0:3', '00:1'].map((id) => claimChest(p, id))).toEqual([
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
});

test('heroes learn each cleared stage once, beyond the thirtieth too', () => {
  const { w, p } = run(1);
  p.front.stars = Array.from({ length: 60 }, () => 1);
  expect(nextStage(p.front)).toBe(60);
  // Stage 60 uses the last bit of the second word: index 59 gives word 1, bit 29.
  expect(logRoute(p, ['nova', 'bram'], 60)).toEqual(['nova', 'bram']);
  expect(logRoute(p, ['nova', 'rex'], 60)).toEqual(['rex']);
  expect(practiceStage(p, 'nova')).toBe(59);
  expect(practiceStage(p, 'mei')).toBe(60);
  check(w);
});

test('a loaded run takes names and difficulty from its stage, never from the save', () => {
  const { w, b } = run(1);
  Object.assign(b.expedition!, { fr: '<script>', power: 1, type: 'clean' });
  check(w);
  expect(b.expedition).toMatchObject(level(1));
  // The other fields are derived from the stage number, so a changed one is refused, not repaired.
  b.expedition!.stage = 2;
  expect(() => check(w)).toThrow('Invalid Varrow expedition');
});
