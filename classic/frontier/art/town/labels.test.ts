/*
 * Checks placing, level-ups and upgrade conditions without drawing anything. `labelSlot` adds each
 * place it grants to the list it gets, and `changes` remembers levels by canvas, so the order of
 * calls matters in both tests.
 */
import { expect, test } from 'vitest';
import type { Cover } from '../../phone/kit/phone.ts';
import { affordable, changes, labelSlot } from './labels.ts';

const place = (taken: Cover[], x: number, y: number, reach = 16) => labelSlot(taken, 400, 800, x, y, 40, 20, reach);

test('labels slide past each other, change rows or stay away', () => {
  const taken: Cover[] = [];
  expect(place(taken, 100, 100)).toEqual({ x: 100, y: 100 });
  expect(taken).toEqual([{ left: 80, right: 120, top: 90, bottom: 112 }]);
  // Half a label to the right: sliding on costs less than another row.
  expect(place(taken, 130, 100)).toEqual({ x: 142, y: 100 });
  // Taken are 80 to 120 and 122 to 162. With 22 kept to each side, the nearest free centres are 58
  // and 184, over 60 away, and the next row is 26 away.
  expect(place(taken, 120, 100)).toBeNull();
  expect(place(taken, 120, 100, 30)).toEqual({ x: 120, y: 126 });
  expect(place([], -1, 100)).toBeNull();
  // At the canvas's edge a label is moved in, if that is within reach.
  expect(place([], 10, 100)).toEqual({ x: 22, y: 100 });
});

test('a single gained level shines; jumps, other towns and a clock set back do not', () => {
  const canvas = {} as HTMLCanvasElement;
  const seen = (id: string, lab: number, t: number) => changes(canvas, { id, buildings: { lab } }, t).lab;
  // The first sight of a town only stores its levels.
  expect(seen('ann', 7, 1)).toBeUndefined();
  expect(seen('ann', 8, 2)).toBe(2);
  expect(seen('ann', 8, 3)).toBe(2);
  expect(seen('ann', 8, 1)).toBeUndefined();
  expect(seen('ann', 10, 4)).toBeUndefined();
  // One above ann's 10, but another id starts a new memory.
  expect(seen('bob', 11, 5)).toBeUndefined();
});

test('the ready arrow asks for crew, levels, land and resources', () => {
  const cost = { food: 10, metal: 10, cores: 0, seconds: 5, hq: 3, requires: [{ id: 'mill', level: 2, have: 2 }] };
  const town = { buildings: { lab: 2, hq: 3 }, buildCosts: { lab: cost }, land: 1, food: 10, metal: 10, cores: 0 };
  expect(affordable(town, 'lab')).toBe(true);
  const job = { kind: 'build' as const, id: 'hq', start: 0, end: 9 };
  // Each case spoils one condition of a town that just meets them all; without `builders` there is
  // one crew, which a single job takes.
  for (const less of [
    { jobs: [job] },
    { job },
    { food: 9 },
    { buildings: { lab: 0, hq: 3 } },
    { buildings: { lab: 2, hq: 2 } },
    { buildCosts: { lab: null } },
    { buildCosts: { lab: { ...cost, land: 2 } } },
    { buildCosts: { lab: { ...cost, requires: [{ id: 'mill', level: 2, have: 1 }] } } },
  ]) {
    expect(affordable({ ...town, ...less }, 'lab')).toBe(false);
  }
  expect(affordable({ ...town, jobs: [job], builders: 2 }, 'lab')).toBe(true);
});
