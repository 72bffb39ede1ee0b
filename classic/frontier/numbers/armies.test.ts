/*
 * Checks who may leave the garrison: how many heroes a preset holds, what their order is worth,
 * which troops are free and which armies are blocked. The host's answers come from marches, drills
 * and lent teams in a world, the phone's from a plain summary of them.
 */
import { expect, test } from 'vitest';
import type { March } from '../battles/march/rules.ts';
import type { Commander, World } from '../ground/records.ts';
import { canDeploy, canSend, cap, formationEffects, formationSize, free, inField } from './armies.ts';
import { createWorld, join } from '../engine/world-creation.ts';

function camp(): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  return [w, join(w, 'ann', 'Ann')!];
}

const column = (army: number, regular: number): March => ({
  id: 'ann',
  key: `ann#${army}`,
  army,
  regular,
  from: 0,
  tile: 1,
  start: 0,
  end: 10,
  kind: 'gather',
  count: regular,
  cargo: null,
  roster: {},
});

test.each([
  [8, 5, 5],
  [8, 4, 4],
  [7, 5, 4],
  [3, 9, 3],
])('headquarters %i and tactical centre %i give presets of %i heroes', (hq, command, size) => {
  // Both levels count: 7 and 5 miss the fifth place by one headquarters level, and at headquarters
  // 3 no centre lifts a preset above three.
  expect(formationSize({ buildings: { hq, command } })).toBe(size);
});

test('a line-up is worth its branches and their places', () => {
  const effects = formationEffects(['bram', 'iris', 'nova', 'rex', 'mei']);
  expect(effects).toMatchObject({ front: 12, attack: 12, gather: 10 });
  // Two heroes of a branch give 10 percent. The lone scout gives no branch entry, only its 10 for
  // standing behind the front row.
  expect(effects.branches).toEqual([
    { branch: 'assault', percent: 10 },
    { branch: 'guard', percent: 10 },
  ]);
  // Mei stands in front here, so only the scout behind counts towards `gather`, though both count
  // for the branch.
  expect(formationEffects(['mei', 'bram', 'iris', 'sol', 'orion'])).toMatchObject({
    gather: 10,
    branches: [
      { branch: 'guard', percent: 25 },
      { branch: 'scout', percent: 10 },
    ],
  });
  // `toBe` asks for the same object: the unknown name and the repeated hero are dropped before the
  // cache key is built.
  expect(formationEffects(['nova', 'constructor', 'nova'])).toBe(formationEffects(['nova']));
});

test('troops in the field and in the schools are not free', () => {
  const [w, p] = camp();
  p.troops = 30;
  w.marches.push(column(1, 12));
  p.drills.push({ type: 'convert', count: 4 } as Commander['drills'][number]);
  // 30 troops less 12 marching and 4 in a school.
  expect(free(w, p)).toBe(14);
});

test('a preset that shares a hero with an army in the field stays home', () => {
  const [w, p] = camp();
  p.formations[2] = ['rex', 'mei'];
  expect(canSend(w, p, 2)).toBe(true);
  w.marches.push(column(1, 5));
  expect(inField(w, p)).toEqual(['rex']);
  // Army 1 is out itself, and preset 2 shares rex with it. The last three are not valid army
  // numbers; the text '0' is not converted.
  expect([0, 1, 2, 3, '0', undefined].map((army) => canSend(w, p, army))).toEqual([
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
  p.worldTeams = [{ army: 0, ids: ['nova', 'bram'] }];
  expect(canSend(w, p, 0)).toBe(false);
});

test('troops lent away keep their places, but room never falls below none', () => {
  const [, p] = camp();
  expect(cap(p)).toBe(36);
  expect(cap({ ...p, worldAway: 10 })).toBe(26);
  expect(cap({ ...p, worldAway: 100 })).toBe(0);
});

test('the phone offers no army that the host would refuse', () => {
  const me = { available: 20, armies: [{ blocked: false }, { blocked: true }, {} as { blocked: boolean }] };
  expect(canDeploy(me, 0, 5)).toBe(true);
  // Each pair breaks one condition. Army 2 has no `blocked` value at all, which must count as
  // blocked.
  const refused = [
    [0, 4],
    [0, 5.5],
    [0, 21],
    [1, 5],
    [2, 5],
    [3, 5],
  ] as const;
  for (const [army, count] of refused) expect(canDeploy(me, army, count)).toBe(false);
});
