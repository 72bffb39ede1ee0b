/*
 * Plays whole sieges in small worlds and checks the exchanges, abilities, garrison changes,
 * settlement, archive, live view and old saves. Most tests seat a few commanders, march one
 * against another until the siege begins, and then either tick it to its end or set the pools by
 * hand and settle at once. They hold on to the combat object of the first rally, which the engine
 * goes on changing in place, so figures needed for a comparison are copied out beforehand.
 */
import { describe, expect, test } from 'vitest';
import { seat, type Seated } from '../../territory/fixture.ts';
import { cohesion } from '../../numbers/cohesion.ts';
import { migrate } from '../../engine/migrate.ts';
import { wall } from '../../engine/snapshots.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { createWorld } from '../../engine/world-creation.ts';
import { tick } from '../../engine/world-step.ts';
import { free } from '../../numbers/armies.ts';
import { dispatch } from '../rally/rules.ts';
import { issue, sideOf } from '../tactics/rules.ts';
import { resolveSiege } from './resolve.ts';
import { manualSkill, type SiegeCombat, syncDefense } from './rules.ts';
import { SIEGE_SKILLS } from './tables.ts';
import { liveCombat, view } from './views.ts';

/**
 * The `const` type parameter keeps the names as a tuple, so that each seated commander can be
 * destructured with a type of its own. Everyone gets 60 troops, enough for the 50 that `besiege`
 * sends by default.
 */
function world<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const w = createWorld(7, 0, { individualCity: true });
  const players = seat(w, ...names);
  for (const p of players) p.troops = 60;
  return [w, ...players];
}

/** The siege of the first commander against the second, just begun. */
function besiege(w: World, p: Commander, q: Commander, count = 50): SiegeCombat {
  // The loop looks only at the first rally, so no other may be under way when this is called.
  // Small steps stop it right at the start of the siege, with `t` and `pulse` still 0.
  dispatch(w, p, { type: 'siege', tile: q.home, count }, 0);
  while (w.rallies[0]!.phase !== 'siege') tick(w, 0.05);
  return w.rallies[0]!.combat!;
}

const finish = (w: World) => {
  while (w.rallies.length) tick(w, 0.05);
};

test('every hero has its ability', () => {
  expect(Object.keys(SIEGE_SKILLS)).toHaveLength(30);
  // The order of the keys is pinned too, here for the entries at index 11 to 13.
  expect(Object.keys(SIEGE_SKILLS).slice(11, 14)).toEqual(['nimbus', 'nova', 'bram']);
});

test('24 exchanges in turn wear both camps down, and the recording tells it all', () => {
  const [w, ann, bob] = world('ann', 'bob');
  bob.buildings.hospital = 5;
  const combat = besiege(w, ann, bob);
  expect(combat).toMatchObject({ t: 0, pulse: 0, fortress: 0, arena: 'rampart', stance: 'balanced' });
  finish(w);
  const hits = combat.events.filter(({ kind }) => kind === 'hit');
  // Exchanges fall on every half second: the first at 0.5, the second at 1, and a 24th would fall
  // on 12. The attack strikes first and the camps alternate.
  expect(hits.map(({ t }) => t)).toEqual(hits.map((_, i) => (i + 1) / 2));
  expect(hits.every(({ side }, i) => side === (i % 2 ? 'defense' : 'attack'))).toBe(true);
  for (const { side, amount, attackMax, defenseMax } of hits) {
    // A hit is limited by the maximum of the camp it strikes, as the event recorded it: against
    // 1000 it may take 140 at most.
    expect(amount).toBeLessThanOrEqual(Math.ceil((side === 'attack' ? defenseMax : attackMax) * 0.14));
  }
  const casts = combat.events.filter(({ hero, kind }) => hero && kind !== 'hit');
  // These times are those of exchanges 3, 4, 9 and 10, so automatic casts keep to the rhythm of
  // the volleys.
  expect(casts.slice(0, 4).map(({ t, hero }) => `${t} ${hero}`)).toEqual(['1.5 nova', '2 nova', '4.5 bram', '5 bram']);
  expect(w.archive).toMatchObject([{ id: 'r1', attacker: 'ann', defender: 'bob', combat: { duration: combat.t } }]);
  expect(ann.replayIds).toEqual(['r1']);
  expect(ann.reports[0]!.replayId).toBe('r1');
});

test('slices of any length and a reload in the middle give the same siege', () => {
  const [w, ann, bob] = world('ann', 'bob');
  besiege(w, ann, bob);
  // The original, a plain clone and a copy that went through JSON and `migrate` run with different
  // steps. 0.037 doesn't divide the half second between exchanges, so events must be placed by
  // siege time and not by the end of a tick.
  const copies = [w, structuredClone(w), migrate(JSON.parse(JSON.stringify(w)))];
  copies.forEach((copy, i) => {
    while (copy.rallies.length) tick(copy, [0.05, 0.037, 0.5][i]!);
  });
  const [first, ...others] = copies.map(({ archive }) => archive[0]!.combat);
  for (const other of others) expect(other).toEqual(first);

  const [v, eve, zoe] = world('eve', 'zoe');
  besiege(v, eve, zoe);
  // 61 steps make about 3.05 seconds, so this reload happens between two exchanges. Both worlds
  // then run with the same step, which is why the whole archive and the reports can be compared,
  // times included.
  for (let i = 0; i < 61; i++) tick(v, 0.05);
  const copy = migrate(JSON.parse(JSON.stringify(v)));
  finish(v);
  finish(copy);
  expect(copy.archive).toEqual(JSON.parse(JSON.stringify(v.archive)));
  expect(copy.players[0]!.reports).toEqual(v.players[0]!.reports);
});

test('one ability by hand, and only one that can do something', () => {
  const [w, ann, bob] = world('ann', 'bob');
  ann.heroes.iris = 3;
  ann.formations[0] = ['nova', 'iris'];
  const combat = besiege(w, ann, bob);
  const [rally] = w.rallies;
  // Four refusals: iris is in the formation but has nothing to do yet, rex is not in it,
  // `constructor` is a name that plain objects inherit, and without a rally there is no siege.
  expect(manualSkill(w, ann, rally, 'iris')).toBe(false);
  expect(manualSkill(w, ann, rally, 'rex')).toBe(false);
  expect(manualSkill(w, ann, rally, 'constructor')).toBe(false);
  expect(manualSkill(w, ann, undefined, 'nova')).toBe(false);
  const { defense, defenseMax } = combat;
  expect(manualSkill(w, ann, rally, 'nova')).toBe(true);
  expect(combat.events.at(-1)).toMatchObject({ hero: 'nova', manual: true, amount: defense - combat.defense });
  // The cap of a burst is a share of the enemy's maximum: of 1000 it could take 240 at most.
  expect(defense - combat.defense).toBeLessThanOrEqual(Math.ceil(defenseMax * 0.24));
  // The first cast was the only one allowed by hand, so the same hero is refused now.
  expect(manualSkill(w, ann, rally, 'nova')).toBe(false);
});

test('guards who arrive or leave take their strength along', () => {
  const [w, ann, bob, friend] = world('ann', 'bob', 'friend');
  const alliance = { id: 'a1', name: 'Red', leader: 'bob', score: 0, war: null, cohesion: cohesion() } as Alliance;
  w.alliances.push(alliance);
  bob.alliance = friend.alliance = 'a1';
  const combat = besiege(w, ann, bob);
  const { defense, defenseMax } = combat;
  dispatch(w, friend, { type: 'reinforce', tile: bob.home, count: 30 }, 0);
  const march = w.marches.at(-1)!;
  const gain = 10 * march.power!;
  // Turning the march into a guard skips its way there. `syncDefense` then has to be called by
  // hand, as no tick runs.
  march.kind = 'guard';
  syncDefense(w, w.rallies[0]!);
  expect([combat.defense, combat.defenseMax]).toEqual([defense + gain, defenseMax + gain]);
  expect(combat.events.at(-1)).toMatchObject({ amount: gain, en: 'friend joins the defense' });
  // A second call without a change must not add the same guard twice.
  syncDefense(w, w.rallies[0]!);
  expect(combat.defenders).toHaveLength(2);

  // With half of the joint pool gone, a leaving guard takes only its remaining share from the pool
  // but its full part from the maximum. If 300 had joined 600, then 450 of 900 would become 300 of
  // 600. The tolerance of 1 is for rounding, and the event still names the full gain.
  combat.defense = Math.round(combat.defenseMax / 2);
  w.marches.pop();
  syncDefense(w, w.rallies[0]!);
  expect(combat.defenseMax).toBe(defenseMax);
  expect(Math.abs(combat.defense - defenseMax / 2)).toBeLessThanOrEqual(1);
  expect(combat.events.at(-1)).toMatchObject({ amount: -gain, en: 'friend withdraws' });
});

test('allies who were told of an attack hear its end, and whoever watched it sees the last figures', () => {
  const [w, ann, bob, friend, stranger] = world('ann', 'bob', 'friend', 'stranger');
  w.alliances.push({ id: 'a1', name: 'Red', leader: 'bob', score: 0, war: null, cohesion: cohesion() } as Alliance);
  bob.alliance = friend.alliance = 'a1';
  const combat = besiege(w, ann, bob);
  expect(wall(w).siegeEnds).toBeUndefined();
  finish(w);
  const { attack, defense } = combat;
  const outcome = attack > defense ? 'Breached' : 'Defense held';
  expect(friend.reports[0]).toMatchObject({ en: `ann → bob · ${attack} / ${defense} · ${outcome}` });
  expect(bob.reports[0]).toMatchObject({ replayId: 'r1', en: expect.stringContaining(outcome) });
  // The archive links its recording to the siege report of the same moment instead of adding a
  // second report.
  expect(bob.reports.filter(({ at }) => at === w.time)).toHaveLength(1);
  expect(stranger.reports).toEqual([]);
  expect(wall(w)).toMatchObject({ rallies: [], siegeEnds: [{ id: 'r1', combat: { attack, defense } }] });
  tick(w, 1.1);
  expect(wall(w).siegeEnds).toBeUndefined();
  // Attacks without end don't push all else out of what allies keep.
  tick(w, 300);
  // Counted after the wait, so that only the second siege could add to it. Its ending goes out
  // under the same key, made of leader and target, and takes the place of the earlier one.
  const kept = friend.reports.length;
  besiege(w, ann, bob, 5);
  finish(w);
  expect(friend.reports).toHaveLength(kept);
});

test('the garrison’s own changes reach the siege before the next exchange', () => {
  const [w, ann, bob] = world('ann', 'bob');
  const combat = besiege(w, ann, bob);
  // Twelve steps make 0.6 seconds, which puts the new wall level between the first exchange and
  // the second. The maximum must have grown by the time `pulse` reaches 2.
  for (let i = 0; i < 12; i++) tick(w, 0.05);
  const { defenseMax } = combat;
  bob.buildings.walltower += 1;
  while (combat.pulse < 2) tick(w, 0.05);
  expect(combat.defenseMax).toBe(defenseMax + 60);
  bob.troops += 10;
  // One tick is enough for new troops to be logged; they don't wait for an exchange.
  tick(w, 0.05);
  expect(combat.events.at(-1)).toMatchObject({ en: 'bob · garrison', t: combat.t });
});

test('computer commanders answer an order after their own time', () => {
  const replies = (personality: 'rookie' | 'regular' | 'skilled', t: number) => {
    const [w, ann, bob] = world('ann', 'bob');
    Object.assign(bob, { bot: true, personality });
    const combat = besiege(w, ann, bob);
    // Sums of 0.05 can end a hair below `t`. Without the tolerance one more tick would run and the
    // order would be given too late.
    while (combat.t < t - 1e-9) tick(w, 0.05);
    expect(issue(combat, ann, sideOf(combat, 'ann'), 'press')).toBe(true);
    // An empty list therefore means no answer within 2.5 seconds of the order.
    while (combat.t < t + 2.5) tick(w, 0.05);
    return combat.events.filter(({ id, kind }) => id === 'bob' && kind === 'order').map((e) => `${e.order} ${e.t}`);
  };
  expect(replies('skilled', 0.1)).toEqual(['hold 1']);
  expect(replies('regular', 0.1)).toEqual(['hold 1.5']);
  expect(replies('rookie', 0.05)).toEqual(['hold 2']);
  // A tenth of a second later than the case before, and the same rookie gives no answer at all.
  expect(replies('rookie', 0.15)).toEqual([]);
});

describe('settlement', () => {
  /** Ends a siege with these pools. */
  function settle(w: World, combat: SiegeCombat, attack: number, defense: number, target: Commander): void {
    // The pools alone decide who wins. Loot, points and losses come from the buildings and troops
    // of the moment, so these tests need no exchanges.
    combat.attack = attack;
    combat.defense = defense;
    resolveSiege(w, w.rallies[0]!, target);
  }

  test('a breach takes what the vault does not protect, and shields its victim', () => {
    const [w, ann, bob] = world('ann', 'bob');
    const combat = besiege(w, ann, bob);
    Object.assign(bob, { food: 60, metal: 5000 });
    const { food, metal } = ann;
    settle(w, combat, 10, 0, bob);
    // The headquarters is at level 1, so at most 45 + 10 = 55 metal can go, far less than the 12 %
    // share of the unprotected stock. Too little of the 60 food lies outside the vault for the
    // share to reach 1. The points are 20 + 4 = 24.
    expect([bob.food, bob.metal]).toEqual([60, 4945]);
    expect([ann.food - food, ann.metal - metal, ann.score]).toEqual([0, 55, 24]);
    expect(bob).toMatchObject({ shieldUntil: w.time + 120, raidsAfter: w.time + 480, resting: true });
    expect(ann.reports[0]!.en).toContain('ann → bob · 10 / 0 · Victory · +0 food · +55 metal · +24 pts');
    expect(w.rallies).toEqual([]);
    expect(w.marches).toMatchObject([{ kind: 'return', from: bob.home, tile: ann.home }]);
  });

  test('equal pools hold the headquarters', () => {
    const [w, ann, bob] = world('ann', 'bob');
    settle(w, besiege(w, ann, bob), 10, 10, bob);
    expect([bob.shieldUntil, bob.resting]).toEqual([0, undefined]);
    // The defender is paid for holding: half of the points, scaled by the strength of attack
    // against defense.
    expect(bob.score).toBeGreaterThan(0);
    expect(ann.score).toBe(0);
    expect(w.archive[0]!.won).toBe(false);
  });

  test('the columns share the spoils by strength, to the last point', () => {
    const [w, ann, bob] = world('ann', 'bob');
    dispatch(w, ann, { type: 'siege', tile: bob.home, count: 10 }, 0);
    const rally = w.rallies[0]!;
    for (const army of [1, 2]) {
      // Joining needs a rally that is still forming, and a shared alliance. Both are set by hand
      // so that ann's other two armies can join her own siege.
      rally.phase = 'forming';
      ann.alliance = rally.alliance = 'a1';
      expect(dispatch(w, ann, { type: 'joinRally', id: rally.id, count: 10 }, army)).toBe(true);
    }
    // All columns get the rally's arrival time, so that they reach the headquarters together.
    for (const march of w.marches) Object.assign(march, { end: rally.end, kind: 'siege' });
    rally.phase = 'march';
    while (!rally.combat) tick(w, 0.05);
    for (const march of w.marches) march.power = 100;
    bob.metal = 5000;
    settle(w, rally.combat, 1, 0, bob);
    const shares = ann.reports.slice(0, 3).map(({ en }) => Number(/\+(\d+) metal/.exec(en)![1]));
    // Of 55 metal the first of three equal columns gets round(18.33) = 18, the second round(37 /
    // 2) = 19, and the last the 18 left. Rounding each third of 55 on its own would lose one.
    expect(shares.toSorted()).toEqual([18, 18, 19]);
  });

  test('a seventh siege pushes the oldest recording out', () => {
    const [w, ann, bob] = world('ann', 'bob');
    for (let i = 0; i < 7; i++) {
      const combat = besiege(w, ann, bob, free(w, ann));
      // The attack loses each time, so no breach shields bob from the next siege.
      settle(w, combat, 0, 10, bob);
      if (i === 0) ann.selectedReplay = 'r1';
      while (w.marches.length) tick(w, 0.5);
      ann.troops = 60;
    }
    expect(ann.replayIds).toEqual(['r7', 'r6', 'r5', 'r4', 'r3', 'r2']);
    // The archive keeps a recording as long as some commander still lists it. Bob fought in the
    // same seven sieges, so r1 drops off his list as well and can go.
    expect(w.archive.map(({ id }) => id)).toEqual(ann.replayIds);
    expect(Object.keys(ann.siegeLosses).toSorted()).toEqual(ann.replayIds.toSorted());
    expect(ann.selectedReplay).toBeNull();
    ann.selectedReplay = 'r5';
    const { replays, replay } = view(w, ann);
    expect(replays).toHaveLength(6);
    // Only the selected replay carries its combat; the rows of the list go without.
    expect(replays[0]).not.toHaveProperty('combat');
    expect(replay).toMatchObject({ id: 'r5', combat: { pulse: 0 }, review: { side: 'attack' }, stanceImpact: null });
  });
});

test('the live view keeps the last six events and those of the last moment', () => {
  // Events half a second apart, from −4.5 to 10. The last six begin at 7.5, so the time window
  // must not reach back to the one at 7.
  const events = Array.from({ length: 30 }, (_, i) => ({ t: 10 - (29 - i) / 2, kind: 'hit' }));
  const live = liveCombat({ t: 10, events, attackers: [], defenders: [] } as unknown as SiegeCombat);
  expect(live.events).toEqual(events.slice(-6));
  // All 30 now lie one second back, inside the window, and a limit of 18 applies.
  const busy = events.map((event) => ({ ...event, t: 9 }));
  expect(liveCombat({ t: 10, events: busy } as unknown as SiegeCombat).events).toHaveLength(18);
});

// Each case spoils one field of a running siege, and each must end in the same error. `toString`
// stands for names that plain objects inherit, which a careless lookup would take for a known hero
// or stance.
test.each([
  ['no events', (c: SiegeCombat) => (c.events = [])],
  ['an unknown fighter', (c: SiegeCombat) => (c.attackers[0]!.id = 'nobody')],
  ['an unknown hero', (c: SiegeCombat) => (c.defenders[0]!.heroes = ['toString'])],
  ['a negative pool', (c: SiegeCombat) => (c.attack = -1)],
  ['too late a time', (c: SiegeCombat) => (c.t = 12.1)],
  ['an unknown stance', (c: SiegeCombat) => (c.stance = 'toString' as never)],
])('a save whose siege has %s is refused', (_name, spoil) => {
  const [w, ann, bob] = world('ann', 'bob');
  spoil(besiege(w, ann, bob));
  expect(() => migrate(w)).toThrow('Invalid Varrow siege history');
});

test('a siege from an old save is rebuilt up to this moment, without paying anything', () => {
  const [w, ann, bob] = world('ann', 'bob');
  besiege(w, ann, bob);
  const rally = w.rallies[0]!;
  // At 5.2 seconds ten exchanges are due, the last at 5.0, hence the `pulse` of 10. Removing the
  // three fields and setting version 4 gives the rally its old form, so `migrate` has to build the
  // combat anew.
  w.time = rally.start + 5.2;
  for (const key of ['combat', 'localCommand', 'combined'] as const) delete rally[key];
  w.version = 4;
  const { food } = ann;
  migrate(w);
  expect(rally).toMatchObject({ legacyWatch: true, combat: { pulse: 10, t: 5.2, stance: 'balanced' } });
  expect([ann.food, w.archive]).toEqual([food, []]);
});
