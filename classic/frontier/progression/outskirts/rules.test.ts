/*
 * Follows a district from its rescue to full restoration, on commanders with a chosen headquarters
 * level and chosen district levels. `rescue` turns a prepared stage into a district's battle, and
 * `settle` frees the district after a win. `restore` and `complete` then raise its level over
 * time. The last test passes saves to `check`, which repairs a name or throws.
 */
import { expect, test } from 'vitest';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { access, bonus, complete, factor, fresh, repair, rescue, restore, settle } from './rules.ts';
import { check } from './save-check.ts';
import { EFFECTS, type EffectId } from './tables.ts';

const town = (hq: number, levels: number[] = []): Commander => {
  const p = { id: 'ann', buildings: { hq }, food: 1e5, metal: 1e5, cores: 500, tickets: 0 } as unknown as Commander;
  // Overwrites the first levels in place, so the list keeps its twelve entries and the rest stay
  // 0.
  fresh(p).levels.splice(0, levels.length, ...levels);
  return p;
};

const at = (time: number) => ({ time }) as World;

/** A stage of beacons with its three gate pairs, the stronger gate of each on the left. */
const stage = (beacons = 0): LaneBattle =>
  ({
    id: 'ann',
    expedition: { stage: 6, beacons },
    events: [0, 6, 12].flatMap((time) => [
      { at: time, kind: 'gate', x: 0.25, rich: true },
      { at: time, kind: 'gate', x: 0.75, beacon: time !== 6 },
    ]),
  }) as unknown as LaneBattle;

test('each road opens one district after the other', () => {
  expect([0, 1, 3].map((site) => access(town(1), site))).toEqual([true, false, false]);
  // The second district needs level 2 in the first and headquarters 3; each of these two cases
  // lacks one of them. Index 12 lies past the last district.
  expect(access(town(3, [1]), 1)).toBe(false);
  expect(access(town(2, [2]), 1)).toBe(false);
  expect(access(town(3, [2]), 1)).toBe(true);
  expect(access(town(25), 12)).toBe(false);
});

test('a fully restored belt gives every bonus whole', () => {
  const p = town(25, Array(12).fill(5));
  const sums = (Object.keys(EFFECTS) as EffectId[]).map((effect) => bonus(p, effect));
  expect(sums).toEqual([40, 45, 70, 60, 5, 10, 15, 10]);
  // A commander without outskirts gets a bonus of 0 and a factor of 1, which change nothing.
  expect([bonus({}, 'food'), factor({}, 'build')]).toEqual([0, 1]);
});

test('restoring a district takes one crew, its price and its time', () => {
  const p = town(4, [1, 1, 0, 0, 0, 0, 2]);
  expect(repair(p, 0)).toEqual({ food: 54, metal: 72, cores: 0, hq: 2, seconds: 73 });
  // This district is still at level 0 and must be rescued before it can be restored.
  expect(repair(p, 2)).toBeNull();
  expect(restore(at(10), p, 0)).toBe(true);
  // The price is there, but the one crew is already at work.
  expect(restore(at(10), p, 1)).toBe(false);
  expect(p.food).toBe(1e5 - 54);
  // Started at 10 and lasting 73 seconds, the work ends at 83. A hair less still counts as due, so
  // rounding does not delay it.
  expect(complete(p, 82.9)).toBeUndefined();
  expect(complete(p, 83 - 1e-8)?.en).toBe('Water tower');
  expect(p.outskirts).toMatchObject({ levels: [2, 1, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0], job: null });
});

test('a rescue marks one gate of each pair with a beacon', () => {
  // Tells for each pair whether the beacon stands at the left, stronger gate. Three results per
  // stage show that the beacons already set in `stage` were replaced: district 3 has its strong
  // beacon in the first pair, 4 in the third and 5 in the second.
  const strong = (site: number) =>
    rescue(stage(), site)
      .events.filter((gate) => gate.beacon)
      .map((gate) => gate.x === 0.25);
  expect([strong(3), strong(4), strong(5)]).toEqual([
    [true, false, false],
    [false, false, true],
    [false, true, false],
  ]);
  expect(rescue(stage(), 4).events.some((gate) => 'rich' in gate)).toBe(false);
});

test('only a won rescue with enough crews frees a district, once', () => {
  const p = town(3, [2]);
  // One beacon is too few even with a win, and two do not help after a defeat.
  expect(settle(p, rescue(stage(1), 1), true).cleared).toBe(false);
  expect(settle(p, rescue(stage(2), 1), false).cleared).toBe(false);
  expect(settle(p, rescue(stage(2), 1), true)).toEqual({
    cleared: true,
    loot: { food: 195, metal: 210, cores: 8, tickets: 2 },
  });
  expect(p).toMatchObject({ outskirts: { levels: expect.arrayContaining([2, 1]) }, cores: 508, tickets: 2 });
  // The district is already free, so a second win brings no loot.
  expect(settle(p, rescue(stage(2), 1), true)).toEqual({ cleared: false, loot: {} });
});

test('a save keeps running rescues under their own name and refuses impossible districts', () => {
  const world = (p: Commander, battle?: LaneBattle) =>
    ({ players: [p], battles: battle ? [battle] : [] }) as unknown as World;
  const battle = rescue(stage(), 1);
  // `check` changes the save it is given: the stage's name gives way to the district's own.
  battle.expedition!.fr = 'Étape 6';
  check(world(town(3, [2]), battle));
  expect(battle.expedition!.fr).toBe('Gare des réfugiés');

  // With the first district at level 1, the second is out of reach, so its rescue cannot be
  // running.
  expect(() => check(world(town(3, [1]), battle))).toThrow('Invalid outskirts');
  const p = town(3);
  // District 0 is still at level 0, where no restoration can have started.
  p.outskirts.job = { site: 0, start: 1, end: 2 };
  expect(() => check(world(p))).toThrow('Invalid outskirts');
});
