/*
 * Checks the rules for rescuing, posting and training residents on small hand-made commanders.
 * Orders go through order, time passes through work, and the results are read back with factor,
 * nextShift and rank. The tests also cover the cached bonus table: after an order or a step of
 * time, the next factor must reflect the change.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { achievements, factor, nextShift, rank, order, type Resident, check, work } from './rules.ts';

/**
 * The defaults are chosen for the edge cases: power is a known building at level 0, so it cannot
 * be a post, and a single research level leaves Tao one short of his goal.
 */
const town = (residents: Record<string, Resident>, changes: Partial<Commander> = {}): Commander =>
  ({
    buildings: { hq: 2, mill: 1, bureau: 1, power: 0 },
    research: { agronomy: 1 },
    residents,
    ...changes,
  }) as Commander;

/**
 * Returns a new object each time, because orders and work change residents in place.
 */
const idle = (): Resident => ({ site: null, xp: 0, shift: 0 });

/**
 * The cast lets the tests pass ids and sites that the order type would reject.
 */
const send = (p: Commander, type: string, id: string, site?: string): boolean => order(p, { type, id, site } as never);

test('a rescue waits for its goal and happens once', () => {
  const p = town({});
  expect(send(p, 'rescue', 'tao')).toBe(false);
  p.research.industry = 1;
  expect(send(p, 'rescue', 'tao')).toBe(true);
  expect(send(p, 'rescue', 'tao')).toBe(false);
  // Every plain object inherits constructor, so this id is refused only because isPerson looks at
  // own keys.
  expect(send(p, 'rescue', 'constructor')).toBe(false);
  expect(p.residents).toEqual({ tao: idle() });
});

// The two records use different field names for the same data. From best = [9, 4, 2], Kenji takes
// the largest of all three, Sora the larger of the last two, and Felix the third.
test('the phone counts the same deeds as the host', () => {
  const journal = { life: { signals: 3, gathered: 130 }, chapter: 2 };
  const best = [9, 4, 2];
  const host = town({}, { journal, defenseRecord: { best } } as unknown as Partial<Commander>);
  const phone = { ...town({}), operationsBook: journal, breach: { record: { best } } };
  expect(achievements(phone)).toEqual(achievements(host));
  expect(achievements(host)).toMatchObject({ lila: 3, jules: 130, ravi: 2, kenji: 9, sora: 4, felix: 2 });
});

// Each step is exactly as long as nextShift allows: first 45 seconds of settling, then 600 − 45 =
// 555 seconds to rank 2. At the top rank nothing is pending, so nextShift gives Infinity and the
// loop ends.
test('a new post pays after 45 seconds, and more with every rank', () => {
  const p = town({ ines: idle() });
  expect(nextShift(p)).toBe(Infinity);
  expect(send(p, 'assignResident', 'ines', 'bureau')).toBe(true);
  const seen: [number, number][] = [];
  for (let time = 0; time <= 86_400;) {
    seen.push([time, Math.round(100 * (factor(p, 'bureau') - 1))]);
    const slice = nextShift(p);
    expect(slice).toBeGreaterThan(0);
    if (slice === Infinity) break;
    work(p, slice);
    time += slice;
  }
  expect(seen).toEqual([
    [0, 0],
    [45, 7],
    [600, 8],
    [3600, 9],
    [14400, 10],
    [43200, 11],
    [86400, 12],
  ]);
});

test('time in small steps never leaves a bonus that cannot change', () => {
  const p = town({ ines: { site: 'bureau', xp: 0, shift: 0 } });
  // 12,000 steps of 0.05 add up to 600 seconds, the threshold of rank 2, but rounding can leave
  // the sum slightly off. The slack in the rules must absorb that.
  for (let i = 0; i < 12_000; i++) {
    const slice = Math.min(0.05, nextShift(p));
    expect(slice).toBeGreaterThan(0);
    work(p, slice);
  }
  expect(rank(p.residents.ines)).toBe(2);
  expect(factor(p, 'bureau')).toBeCloseTo(1.08);
});

test('a resident sent to a taken post swaps with its holder; both settle again and keep their experience', () => {
  const p = town({ ines: { site: 'hq', xp: 700, shift: 45 }, tao: { site: 'mill', xp: 50, shift: 45 } });
  expect(factor(p, 'hq')).toBeCloseTo(1.08);
  expect(send(p, 'assignResident', 'tao', 'hq')).toBe(true);
  expect(p.residents).toEqual({ ines: { site: 'mill', xp: 700, shift: 0 }, tao: { site: 'hq', xp: 50, shift: 0 } });
  expect(factor(p, 'hq')).toBe(1);
  expect(send(p, 'assignResident', 'tao', 'none')).toBe(true);
  // Tao is already unassigned, power is not built, and valueOf is merely inherited, so none of the
  // three changes anything.
  for (const site of ['none', 'power', 'valueOf']) expect(send(p, 'assignResident', 'tao', site)).toBe(false);
});

// Settling and experience grow together at a post, so 6 seconds of settling with 5 of experience
// cannot arise in play.
test.each<[string, Record<string, unknown>]>([
  ['two residents on one post', { ines: { site: 'hq', xp: 9, shift: 9 }, tao: { site: 'hq', xp: 9, shift: 9 } }],
  ['a resident in a building that was never built', { ines: { site: 'power', xp: 0, shift: 0 } }],
  ['more settling than experience', { ines: { site: 'hq', xp: 5, shift: 6 } }],
  ['settling without a post', { ines: { site: null, xp: 5, shift: 1 } }],
  ['an unknown person', { toString: idle() }],
])('a save with %s is refused', (_, residents) => {
  expect(() => check(town(residents as Record<string, Resident>))).toThrow('Invalid Varrow residents');
});
