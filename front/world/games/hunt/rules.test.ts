/*
 * Plays whole or partial hunts without a screen and compares the resulting numbers. A state made
 * by start is changed in place by step, wait or fight, and some tests set its fields by hand to
 * reach a rare case. The expected values follow from the seed, the tables and the order of the
 * phases within a step, so a change to one of these can shift them.
 */
import { expect, test } from 'vitest';
import type { Branch, HuntCaptain } from '../../../snapshot.ts';
import { fight } from '../../../../tools/play/runs.ts';
import { STORIES } from '../../../realm/map/encounter-tables.ts';
import { ability, type Echo, type HuntState, over, premium, replay, start, step } from './rules.ts';
import { AIR } from './tables.ts';

const captain = (skill: Branch, power = 5): HuntCaptain => ({
  id: 'a',
  name: 'A',
  level: 1,
  portrait: 0,
  skill,
  power,
});

/** Steps without anything that happens, up to a given one. */
function wait(s: HuntState, until: number, input = s.x): HuntState {
  // A finished fight makes step throw, so the loop asks over first and may stop before the wanted
  // tick. The default input is read once, at the call, which holds the squad where it stood.
  while (s.tick < until && !over(s)) step(s, input);
  return s;
}

test('who moves wins, who stands still falls, and a trace ends with the fight', () => {
  for (const [boss, frost] of [
    [false, false],
    [true, false],
    [true, true],
  ] as const) {
    const s = start(11, boss, 'line', null, frost);
    const trace = fight(s);
    expect(s.won).toBe(true);
    expect(s.hp).toBeGreaterThan(0);
    expect(premium(s)).toBeGreaterThanOrEqual(2);
    const judged = replay(11, boss, 'line', trace, false, null, frost);
    expect(judged).toEqual(s);
    expect(() => replay(11, boss, 'line', [...trace, 0], false, null, frost)).toThrow('Commandes de chasse');
    expect(() => replay(11, boss, 'line', trace.slice(1), false, null, frost)).toThrow();
    expect(wait(start(11, boss, 'line', null, frost), 600).won).toBe(false);
  }
});

test('waves stand where the seed says', () => {
  const s = wait(start(2, false, 'line'), 1);
  // Seed 2 shifts the columns by 2 % 3 = 2, so the first foe stands at 34 + 76 × 2 = 186. Each y
  // already holds the 2 that moveFoes adds in the step of the spawn.
  expect(s.foes.map(({ x, y }) => [x, y])).toEqual([
    [186, 72],
    [34, 72],
    [110, 72],
    [186, 32],
  ]);
});

test('impossible inputs are refused and change nothing', () => {
  const s = start(0, false, 'guard');
  for (const input of [241, 255, 1024, -1, 0.5, Number.NaN, '7' as unknown as number])
    expect(() => step(s, input)).toThrow('Commandes de chasse invalides.');
  expect(s).toEqual(start(0, false, 'guard'));
  expect(() => start(0, false, 'constructor')).toThrow('Formation inconnue.');
  expect(() => replay(0, false, 'line', Array(601).fill(0))).toThrow('Durée de chasse invalide.');
  expect(() => replay(0, false, 'line', [1])).toThrow('Chasse inachevée.');
  expect(replay(0, false, 'line', [1], true).tick).toBe(1);
});

test('powers are not spent on nothing', () => {
  const s = start(0, false, 'line', captain('assault'));
  step(s, s.x + 512);
  expect(s.iris).toBe(0);
  // The two foes left stand at x 34, which is 86 from the squad and beyond the reach of 52, so the
  // order stays unspent.
  s.foes = s.foes.filter(({ x }) => x < 60);
  step(s, s.x + 1024);
  expect(s.used).toBe(0);
  s.foes[0]!.x = s.x;
  step(s, s.x + 1024 + 256);
  expect([s.used, s.nova, s.kills]).toEqual([1, 148, 1]);

  const quick = wait(start(0, false, 'line', captain('scout')), 63);
  expect(quick.warnings).toHaveLength(1);
  step(quick, quick.x + 1024);
  expect([quick.warnings.length, quick.hp, quick.haste]).toEqual([0, 100, 64 + 70]);
  expect(ability(captain('scout'))!.detail).toContain('3,5 s');
});

test('ward, armour and shield take a blow in this order', () => {
  const s = start(0, false, 'line', captain('guard', 0));
  const blow = { x: 120, r: 9, at: 1, from: 0, y: 0 };
  Object.assign(s, { ward: 12, armor: 4, shield: 3, warnings: [{ ...blow }, { ...blow }] });
  step(s, 120);
  // The first blow of 22 loses 12, 4 and 3 to the covers and takes 3 life; the second finds them
  // empty.
  expect([s.ward, s.armor, s.shield, s.hp]).toEqual([0, 0, 0, 100 - 3 - 22]);
});

test('supplies wait in two circles while a wave is beaten early', () => {
  const cleared = (at: number) => {
    const s = wait(start(0, false, 'line', captain('scout')), at - 1, 30);
    Object.assign(s, { foes: [], warnings: [], nova: 400 });
    return s;
  };
  const s = cleared(98);
  step(s, 30);
  // At tick 98 the wave has 42 steps left, the least that still opens the circles. This step only
  // sets the side; twelve more fill the count.
  expect(s.supply).toEqual({ side: -1, ticks: 0 });
  for (let i = 0; i < 12; i++) step(s, 30);
  expect([s.pickup, s.armor, s.supply, s.nova]).toEqual(['ward', 12, null, 400]);
  const late = cleared(100);
  step(late, 30);
  expect(late.supply).toBeNull();
});

test('a defender leaves a track that the next one can join once a wave', () => {
  const first = start(3, true, 'line', null, true);
  fight(first);
  expect(first.track.map(({ length }) => length)).toEqual([17, 17, 17]);
  const echo: Echo = [[120], [], [0, 240]];
  const next = wait(start(3, true, 'line', null, true, echo), 21, 120);
  expect([next.links, next.ward, next.echoX]).toEqual([1, 12, null]);
  expect(wait(next, 170, 120).echoX).toBeNull();
});

test('no two giants look alike', () => {
  const looks = STORIES.boss.map(([name]) => AIR[name]);
  // A boss without an entry in AIR reads as undefined, which the set alone would count as one more
  // look.
  expect(looks).not.toContain(undefined);
  expect(new Set(looks).size).toBe(looks.length);
});
