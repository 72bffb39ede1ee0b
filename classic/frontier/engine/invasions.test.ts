/*
 * Runs the invasions on a board stripped of its usual owners, so that each test decides which
 * sectors the Varrow hold and which they can reach. The first two tests repeat invade and look at
 * the spread of targets; the last calls captureAI directly to follow a sector down to its fall.
 * The world starts from a fixed seed, so the draws are the same on each run.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../ground/lookups.ts';
import { captureAI } from '../territory/reclaim.ts';
import { invade } from './invasions.ts';
import type { World } from '../ground/records.ts';
import { createWorld, join } from './world-creation.ts';

/** A board of farms that belong to nobody. */
function world(): World {
  const w = createWorld(1, 0);
  for (const tile of w.tiles) if (tile.kind !== 'base') Object.assign(tile, { kind: 'farm', owner: null });
  return w;
}

test('the Varrow spread to a sector beside their own, never around the edge', () => {
  const w = world();
  // The first sector of the third row. Its index minus 1 is the end of the row above, which must
  // not count as a neighbour.
  const edge = tileOf(w, 2 * w.w);
  edge.owner = 'ai';
  const targets = new Set<number>();
  for (let i = 0; i < 60; i++) {
    invade(w);
    // splice empties the list, so index 0 is the new march each time.
    const march = w.marches.splice(0)[0]!;
    expect(march).toMatchObject({
      id: 'ai',
      key: `ai#${march.tile}`,
      kind: 'invasion',
      from: edge.id,
      start: 0,
      end: 8,
    });
    targets.add(march.tile - edge.id);
  }
  expect(targets).toEqual(new Set([1, -w.w, w.w]));
});

test('an attempt takes one draw even without a target, and owned sectors are tempting', () => {
  const w = world();
  const { seed } = w;
  invade(w);
  // The seed moves on even though the Varrow own nothing to spread from.
  expect(w.seed).not.toBe(seed);
  expect(w.marches).toEqual([]);

  const ann = join(w, 'ann', 'Ann')!;
  w.time = 4000;
  w.tiles[0]!.owner = 'ai';
  w.tiles[1]!.owner = 'ann';
  let owned = 0;
  for (let i = 0; i < 400; i++) {
    invade(w);
    if (w.marches.pop()!.tile === 1) owned += 1;
  }
  // From the corner the choice is between sector 1, which Ann owns, and the unowned one below. A
  // share of 3/4 means that hers weighs three to one; the precision of 1 allows a deviation of
  // less than 0.05.
  expect(owned / 400).toBeCloseTo(3 / 4, 1);
  expect(ann.notice?.en).toBe('Invasion approaching!');
});

test('each invasion wears one level down before the sector falls', () => {
  const w = world();
  const ann = join(w, 'ann', 'Ann')!;
  const tile = Object.assign(w.tiles[1]!, { owner: 'ann', level: 3 });
  // Level 3 drops to 2 and then to 1. The third invasion finds no level to wear down, so the level
  // stays 1 and the owner changes.
  const course = [1, 2, 3].map(() => {
    captureAI(w, tile);
    return `${tile.level} ${tile.owner} ${ann.notice?.en}`;
  });
  expect(course).toEqual([
    '2 ann A fortification stopped an invasion.',
    '1 ann A fortification stopped an invasion.',
    '1 ai The varrow reclaimed a sector.',
  ]);
});
