/*
 * Checks the school and roster rules as plain functions on commanders built in memory. Each case
 * passes the idle roster, available soldiers and capacity by hand, so these need not match the
 * commander's own regiments. Most expected numbers follow from grade times count, the unit in
 * which school work is priced. Some functions change what they are given, so those cases also look
 * at the commander or roster afterwards.
 */
import { expect, test, vi } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { Commander, World } from '../../ground/records.ts';
import {
  drillOffer,
  finishDrills,
  removeCasualties,
  selectRoster,
  size,
  type SpecialistRoster,
  tierFor,
  trainRival,
  unitStats,
  unitSummary,
} from './rules.ts';

/**
 * The changes are laid over the commander one level deep, so a passed `regiments` or `doctrines`
 * replaces the whole value instead of merging with it.
 */
const fresh = (changes: Partial<Commander> = {}): Commander =>
  Object.assign(commander({ time: 0, clock: 0 } as World, 'ana', 0), changes);

/** A commander whose headquarters and schools stand at the given levels. */
const schooled = (hq: number, school: number): Commander => {
  const p = fresh({ troops: 100 });
  Object.assign(p.buildings, { hq, infantry: school, armory: school, airfield: school, barracks: 1 });
  return p;
};

test.each([
  ['the doctrine’s branch before higher grades', 'air', { infantry6: 4, air1: 2 }, 3, { air1: 2, infantry6: 1 }],
  ['the best grades', 'balanced', { infantry1: 4, air2: 2, armor2: 2 }, 5, { armor2: 2, air2: 2, infantry1: 1 }],
  ['everybody when there are not enough', 'balanced', { air1: 2 }, 9, { air1: 2 }],
])('an army takes %s', (_, doctrine, idle, count, taken) => {
  const p = fresh({ doctrines: [doctrine, 'balanced', 'balanced'] });
  expect(selectRoster(p, idle, 0, count)).toEqual(taken);
});

test('an army’s mix sends each branch its share, then the best of the rest', () => {
  const p = fresh();
  p.veterans = { xp: [0, 0, 0], choices: [], mix: [[2, 0, 1]] } as unknown as Commander['veterans'];
  const idle = { infantry1: 5, armor3: 5, air1: 5 };
  // A mix of 2 : 0 : 1 turns six places into quotas of 4, 0 and 2, so the armor stays home despite
  // its higher grade.
  expect(selectRoster(p, idle, 0, 6)).toEqual({ infantry1: 4, air1: 2 });
  // Infantry fills 1 of its 4 places and air none of its 2; the 5 places left go to the best
  // remaining keys, even in a branch whose share is 0.
  expect(selectRoster(p, { infantry1: 1, armor3: 5 }, 0, 6)).toEqual({ infantry1: 1, armor3: 5 });
});

test('the summary counts branches and recruits', () => {
  const me = { ...fresh(), idleRoster: { infantry2: 8, air1: 4 } };
  expect(unitSummary(me, 0, 20, 'en')).toBe('8 Infantry · 4 Air wing · 8 recruits');
  expect(unitSummary(me, 0, 20, 'fr')).toBe('8 Infanterie · 4 Aviation · 8 recrues');
});

test('specialists strengthen a group by their share of it', () => {
  // Half the group is grade 3 armor, so power gains 0.5 × (0.18 + 0.08 × 3) = 0.21.
  const stats = unitStats(fresh(), 0, { armor3: 10 }, 20);
  expect(stats.power).toBeCloseTo(1.21);
  expect(stats.main).toBe('armor');
  // An empty group returns before any share is divided by its size.
  expect(unitStats(fresh(), 0, {}, 0)).toEqual({ power: 1, protection: 1, speed: 1, yield: 1, main: null });
});

test('losses are spread by largest remainder over specialists and recruits', () => {
  const p = fresh({ regiments: { infantry2: 5, air1: 2 } });
  const roster = { infantry2: 3, air1: 2 };
  // Exact losses are 1.05 infantry, 0.7 air and 5.25 recruits. Rounded down they make 6, and the
  // seventh goes to air, which has the largest remainder.
  expect(removeCasualties(p, roster, 20, 7)).toEqual({ infantry2: 1, air1: 1 });
  expect(roster).toEqual({ infantry2: 2, air1: 1 });
  expect(p.regiments).toEqual({ infantry2: 4, air1: 1 });
});

test('a grade needs the school and, from the second on, a headquarters one level higher', () => {
  // The first two cases differ in the headquarters alone: the third grade needs school level 8 and
  // therefore headquarters 9.
  expect([schooled(8, 8), schooled(9, 8), schooled(23, 22), schooled(1, 1)].map((p) => tierFor(p, 'armor'))).toEqual([
    2, 3, 6, 1,
  ]);
  expect(tierFor(schooled(9, 9), 'constructor')).toBe(0);
});

test('schools price the grades that soldiers still lack', () => {
  const p = schooled(9, 8);
  // Work 5 × 3 − 5 × 2: only the missing grade counts. A transfer keeps half of what was learned.
  expect(drillOffer(p, 'infantry', 'promote', { infantry2: 5 }, 100, 200)).toMatchObject({ count: 5, food: 10 });
  // Work is 5 × 3 minus half of 15 rounded down, so 8; food is twice that.
  expect(drillOffer(p, 'armor', 'retrain', { infantry3: 5 }, 100, 200, 5, 'infantry')).toMatchObject({
    food: 16,
    metal: 24,
    roster: { infantry3: 5 },
    from: 'infantry',
  });
  // Room for 110 − 100 = 10 soldiers is tighter than the school's 6 + 2 × 8 = 22. New soldiers
  // also eat 3 each: 2 × 30 + 30 = 90.
  expect(drillOffer(p, 'air', 'drill', {}, 100, 110)).toMatchObject({ count: 10, max: 10, tier: 3, food: 90 });
  // Of 100 available soldiers 96 are specialists already, which leaves 4 recruits to convert.
  expect(drillOffer(p, 'air', 'convert', { air1: 96 }, 100, 110)).toMatchObject({ count: 4, roster: {} });
});

test.each([
  ['more than the school takes', 'infantry', 'convert', 23],
  ['half a soldier', 'infantry', 'convert', 1.5],
  ['an unknown branch', 'constructor', 'convert', 1],
  ['an unknown order', 'infantry', 'dismiss', 1],
  ['a transfer within the branch', 'infantry', 'retrain', 1],
])('a school refuses %s', (_, id, type, count) => {
  expect(drillOffer(schooled(9, 8), id, type, { infantry1: 9 }, 100, 200, count, 'infantry')).toBeNull();
});

test('a branch trains one group at a time, and only new specialists count as trained', () => {
  const p = schooled(9, 8);
  p.regiments = { infantry2: 5 };
  const start = (type: string, id: string, count: number, from?: string) => {
    const idle: SpecialistRoster = type === 'convert' ? {} : { infantry2: 5 };
    const offer = drillOffer(p, id, type, idle, 100, 200, count, from);
    // An accepted offer joins `p.drills`, which the next call checks for a busy branch.
    if (offer) p.drills.push({ ...offer, start: 0, end: 10 });
    return !!offer;
  };
  expect(start('drill', 'air', 4)).toBe(true);
  expect(start('convert', 'air', 4)).toBe(false);
  expect(start('convert', 'armor', 3)).toBe(true);
  expect(start('promote', 'infantry', 5)).toBe(true);

  const trained = vi.fn<(count: number) => void>();
  // One second before the end nothing may change; all three drills fall due together at 10.
  finishDrills(p, 9, trained);
  expect(p.drills).toHaveLength(3);
  finishDrills(p, 10, trained);
  // The promotion of 5 is missing here, because those soldiers were specialists before.
  expect(trained.mock.calls).toEqual([[4], [3]]);
  expect(p.regiments).toEqual({ air3: 4, armor3: 3, infantry3: 5 });
  // The drill alone adds its 4 soldiers to the garrison; converted recruits were counted in it
  // from the start.
  expect(p.troops).toBe(104);
  expect(p.drills).toEqual([]);
});

test('a rival invests metal in the branch it chose', () => {
  const p = fresh({ bot: true, troops: 40, metal: 100, regiments: { air1: 4 } });
  p.buildings.hq = 5;
  trainRival(p, 'air', { air1: 4 }, 30);
  // Grade II at level 5: a budget of 7 soldiers at 4 metal each, four of them promoted.
  expect(p.regiments).toEqual({ air2: 7 });
  expect(p.metal).toBe(72);
  expect(size(p.regiments)).toBeLessThanOrEqual(p.troops);

  const early = fresh({ bot: true });
  // The headquarters is still too low for an airfield, so the call must leave before it raises the
  // school or places it in the town.
  trainRival(early, 'air', {}, 28);
  expect(early.buildings.airfield).toBe(0);
  expect(early.layout.airfield).toBeUndefined();
});
