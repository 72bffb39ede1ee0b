/*
 * Runs the prestige rules on small hand-made records: ceremonies and plans, what a contingent can
 * do, manoeuvres on the road and in a siege, and the marks a battle pays. The builders fill in
 * just the fields these rules read, hence the casts. Several tests also pass the resulting state
 * to the save check, so that what the rules write must also be loadable.
 */
import { expect, test } from 'vitest';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import type { SiegeCombat, SiegeFighter } from '../../battles/siege/rules.ts';
import type { Commander, World } from '../../ground/records.ts';
import { combatEvent } from '../../ground/siege-combat.ts';
import { threshold } from '../veterans/rules.ts';
import { award, complete, fresh, order, road, roadReward, setup, siege, type UnitPlan } from './rules.ts';
import { check } from './save-check.ts';

/**
 * Branches 0 and 1 have the experience of rank 15 and branch 2 has none. `fresh` runs after the
 * changes are spread in, so it adds a prestige record only if they brought none.
 */
const commander = (changes: Partial<Commander> = {}): Commander => {
  const xp = threshold(15);
  const p = { id: 'ann', home: 3, veterans: { xp: [xp, xp, 0] }, regiments: { infantry6: 5 }, ...changes } as Commander;
  fresh(p);
  return p;
};

const world = (p: Commander, parts: Partial<World> = {}): World =>
  ({ time: 100, players: [p], battles: [], rallies: [], archive: [], ...parts }) as World;

/**
 * Branch 0 qualifies by default, so a mark reward has somewhere to go.
 */
const unit = (pairs: UnitPlan['pairs'], manual = false): UnitPlan => ({
  pairs,
  manual,
  qualifying: [0],
  levels: [0, 0, 0],
});

test('a ceremony takes its marks at once and raises the branch at its end', () => {
  const p = commander();
  const w = world(p);
  const services = { pay: () => true, deployments: () => [] };
  const honor = (level: number, tier = 6) =>
    order(w, p, { type: 'honorBranch', branch: 0, level }, services, () => tier);
  // The first tier costs 6 marks: 5 are refused here, and 8 leave 2 below.
  p.prestige.marks = [5, 0, 0];
  expect(honor(0)).toBe(false);
  p.prestige.marks = [8, 0, 0];
  // The order of the calls matters: a wrong starting level, then too low a unit grade, then
  // success, then a refusal because the ceremony just started is still under way.
  expect([honor(1), honor(0, 5), honor(0), honor(0)]).toEqual([false, false, true, false]);
  expect(p.prestige).toMatchObject({ marks: [2, 0, 0], job: { branch: 0, level: 1, start: 100, end: 700 } });
  check(w);

  // While the first tier is under way, only the marks of the two others are still needed.
  expect(award(p, [0, 0], 50)).toEqual([{ i: 0, n: 40 }]);
  // Of the 50 marks offered, 40 fit: the later tiers ask for 42 and the branch holds 2. The record
  // now sits exactly on its limit, which the check must accept.
  check(w);
  // The ceremony is due at its end second, 700, and not one second earlier.
  expect(complete(p, 699)).toBeNull();
  expect(complete(p, 700)?.level).toBe(1);
  expect(p.prestige).toMatchObject({ levels: [1, 0, 0], job: null });
});

test('a plan changes only while its army is at home, the garrison’s only outside a siege', () => {
  const p = commander();
  const sent = { pay: () => true, deployments: () => [{ army: 1 }] as LaneBattle[] };
  // The besieged tile 3 is the commander's home, which locks slot 3; the deployment above locks
  // slot 1.
  const w = world(p, { rallies: [{ tile: 3, phase: 'siege' }] as World['rallies'] });
  const choose = (slot: number, id: string) => order(w, p, { type: 'pairPlan', slot, id }, sent, () => 6);
  expect([choose(0, 'cover'), choose(1, 'cover'), choose(3, 'cover')]).toEqual([true, false, false]);
  // Refused in turn: a plan that is already set, a name that exists only on the object prototype,
  // and `auto` where `auto` is the default.
  expect([choose(0, 'cover'), choose(0, 'constructor'), choose(2, 'auto')]).toEqual([false, false, false]);
});

test.each([
  ['both branches at a fifth', { infantry1: 20, armor1: 20 }, 100, ['cover']],
  ['one branch below a fifth', { infantry1: 20, armor1: 19 }, 100, undefined],
  ['a branch without rank', { armor1: 50, air1: 50 }, 100, undefined],
])('a contingent with %s', (_, roster, n, pairs) => {
  // The share test is 5 × count ≥ n: 20 of 100 passes, while 19 gives 95 and fails. With no
  // manoeuvre, no elite troops and no prestige level, `setup` returns null, hence the undefined
  // pairs.
  expect(setup(commander(), 0, roster, n)?.pairs).toEqual(pairs);
});

// 5 × 6 = 30 meets a contingent of 30 but not 31. The pilots have no experience here, so earning
// marks needs no veteran rank.
test('six of thirty elite pilots earn marks, six of thirty-one do not', () => {
  expect(setup(commander(), 0, { air6: 6 }, 30)?.qualifying).toEqual([2]);
  expect(setup(commander(), 0, { air6: 6 }, 31)).toBeNull();
});

test('a manoeuvre fires once on the road and keeps within the column’s limits', () => {
  const w = {} as World;
  const boss = { kind: 'boss', hp: 900, maxHp: 900, x: 0.4, y: 0.1 } as LaneObject;
  const battle = (pairs: UnitPlan['pairs'], changes: Partial<LaneBattle> = {}): LaneBattle => {
    const base = { regular: 500, count: 900, loss: 0, x: 0.5, t: 7, barrier: 980, objects: [boss] };
    return { ...base, unitPlan: unit(pairs), ...changes } as LaneBattle;
  };
  // Returns the damage unchanged, so the recorded amount is the strike that `road` asked for.
  const hit = (_w: World, _b: LaneBattle, _o: LaneObject, damage: number) => damage;

  // The living boss counts as a threat at any distance, so `cover` fires first. The cast records
  // the full 48 although the barrier stops at 999, 19 above its start. The second call changes
  // nothing because `pairCast` is set.
  const walled = battle(['cover', 'focus']);
  road(w, walled, 1000, hit);
  road(w, walled, 1000, hit);
  expect(walled).toMatchObject({ barrier: 999, pairCast: { id: 'cover', at: 7, amount: 48, x: 0.5, y: 0.76 } });

  // Armour rules out `focus`, so the next manoeuvre is tried. The boss allows a rescue whatever
  // the losses, and room for 9 troops below 999 limits it to 9 of the 30 fallen.
  const armoured = battle(['focus', 'rescue'], {
    loss: 30,
    count: 990,
    titan: { armored: true } as LaneBattle['titan'],
  });
  road(w, armoured, 1000, hit);
  expect(armoured).toMatchObject({ count: 999, loss: 21, pairCast: { id: 'rescue', amount: 9 } });

  // A chosen manoeuvre has its full effect, 580 for a power of 1000, and the cast takes the boss's
  // place instead of the column's.
  const striking = battle(['focus'], { unitPlan: unit(['focus'], true) });
  road(w, striking, 1000, hit);
  expect(striking.pairCast).toEqual({ id: 'focus', at: 7, amount: 580, x: 0.4, y: 0.1 });
});

test('a garrison that changes during a siege does not fire twice', () => {
  const combat = {
    t: 1,
    attack: 700,
    attackMax: 1000,
    defense: 950,
    defenseMax: 1000,
    attackers: [],
    defenders: [],
    events: [],
  } as unknown as SiegeCombat;
  // Defence at 950 of 1000 is still too high for `cover`, so `focus` takes 48 from the attack: 700
  // becomes 652.
  const garrison = { id: 'ann', army: -1, power: 100, unitPlan: unit(['cover', 'focus']) } as SiegeFighter;
  siege(combat, 'defense', garrison, combatEvent);
  // The copy is a new object with the same id and army; the earlier event is found by those two
  // values, so nothing fires.
  siege(combat, 'defense', { ...garrison }, combatEvent);
  expect(combat).toMatchObject({ attack: 652, defense: 950 });
  expect(combat.events).toHaveLength(1);
  expect(combat.events[0]).toMatchObject({ pair: 'focus', kind: 'burst', amount: 48, en: 'Skybreak −48', attack: 652 });
  check(world(commander(), { archive: [{ combat }] as unknown as World['archive'] }));
  // A `focus` event must have the kind `burst`; any other makes the check throw.
  combat.events[0]!.kind = 'heal';
  expect(() => check(world(commander(), { archive: [{ combat }] as unknown as World['archive'] }))).toThrow(
    'Invalid regimental honors',
  );
});

// The columns after the battle parts are won, fresh and the expected marks. A titan is judged by
// damage alone, from 100 up, even in a defeat; a rescue site pays nothing however late its stage.
test.each<[string, object, boolean, boolean, number]>([
  ['a hurt titan', { titan: { damage: 120 } }, false, false, 2],
  ['a scratched titan', { titan: { damage: 99 } }, true, false, 0],
  ['a sector’s first capture', {}, true, true, 2],
  ['a sector taken again', {}, true, false, 0],
  ['an early stage', { expedition: { stage: 29 } }, true, false, 0],
  ['a late stage', { expedition: { stage: 30 } }, true, false, 1],
  ['a late elite road', { expedition: { stage: 30, road: { elite: true } } }, true, false, 3],
  ['a late rescue', { expedition: { stage: 55, site: 11 } }, true, false, 0],
  ['a lost stage', { expedition: { stage: 60 } }, false, false, 0],
])('%s pays its service marks', (_, parts, won, fresh, marks) => {
  const battle = { unitPlan: unit([]), ...parts } as LaneBattle;
  expect(roadReward(commander(), battle, won, fresh)).toEqual(marks ? [{ i: 0, n: marks }] : []);
});
