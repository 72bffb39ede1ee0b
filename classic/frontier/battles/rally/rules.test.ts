/*
 * Plays rallies, sieges, guards and losses through the real rules in small worlds. Each test seats
 * its own commanders, so nothing carries over between tests. Orders go out through `dispatch`, the
 * clock is set by hand, and the expectations read marches, rallies and reports straight from the
 * world.
 */
import { expect, test } from 'vitest';
import { seat, type Seated } from '../../territory/fixture.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { cohesion } from '../../numbers/cohesion.ts';
import { createWorld } from '../../engine/world-creation.ts';
import { contingent, guards, hostile, rallySummary, sendHome, withdraw } from './columns.ts';
import { baseDefense, casualties } from './defense.ts';
import { advanceRallies, dispatch, type DispatchCommand } from './rules.ts';

/** A world for humans only; "ann+" is one of Ann's allies. */
function seats<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const w = createWorld(1, 0, { individualCity: true });
  const players = seat(w, ...names);
  const alliance = { id: 'a1', name: 'Red', leader: 'ann', score: 0, war: null, cohesion: cohesion() } as Alliance;
  w.alliances.push(alliance);
  // The alliance gets members only when more than two are seated. With two names, ann stands alone
  // and her side is not an alliance.
  for (const p of players) if (p.id.startsWith('ann') && names.length > 2) p.alliance = 'a1';
  return [w, ...players];
}

/**
 * An explicit `count: undefined` in the fields overrides the default of 5, since a spread copies
 * undefined values too.
 */
const send = (w: World, p: Commander, type: DispatchCommand['type'], fields: Partial<DispatchCommand>, army = 0) =>
  dispatch(w, p, { type, count: 5, ...fields }, army);

/** Runs the rallies at a later moment. */
function at(w: World, time: number): void {
  // The time is absolute, and the rallies see the whole jump in one step.
  w.time = time;
  advanceRallies(w);
}

test('a siege leaves at once, and its target is warned', () => {
  const [w, ann, bob] = seats('ann', 'bob');
  // Without a count the column takes all 28 troops.
  expect(send(w, ann, 'siege', { tile: bob.home, count: undefined })).toBe(true);
  expect(w.rallies).toMatchObject([{ id: 'r1', leader: 'ann', phase: 'march', group: false, start: 0 }]);
  expect(w.marches).toMatchObject([{ kind: 'siege', rallyId: 'r1', regular: 28, end: w.rallies[0]!.end }]);
  expect(bob.reports[0]!.en).toBe('ann is preparing to attack bob');
  expect(ann.reports).toEqual([]);
});

test('a warning stands beside that for a friend; whoever calls again and again takes one line of what allies keep', () => {
  const [w, ann, anna, bob, cat] = seats('ann', 'anna', 'bob', 'cat');
  // The position in the list serves as the army number, so each call uses an army that is still
  // free.
  [anna, ann].forEach(({ home }, army) => send(w, bob, 'siege', { tile: home }, army));
  [bob, cat].forEach(({ home }, army) => {
    // A name may change with each visit.
    ann.name = `ann${army}`;
    send(w, ann, 'rally', { tile: home }, army);
  });
  // Reports stand newest first. The second rally has replaced the line of the first although ann's
  // name changed in between, while both warnings about bob remain.
  expect(anna.reports.map(({ en }) => en)).toEqual([
    'ann1 is rallying against cat',
    'bob is preparing to attack ann',
    'bob is preparing to attack anna',
  ]);
});

test('a refused mission changes nothing', () => {
  const [w, ann, friend, bob] = seats('ann', 'ann+', 'bob');
  // A farm is no headquarters, so it serves as a target without a commander.
  const empty = w.tiles.findIndex(({ kind }) => kind === 'farm');
  // Ties up army 2 and 5 of the 28 troops. That leaves 23, which is why a siege with 24 is refused
  // below.
  send(w, ann, 'rally', { tile: bob.home }, 2);
  // The rallies are not advanced here, so r1 is still marked as forming and `joinRally` has to
  // refuse by the clock.
  w.time = 45;
  // A deep copy, as the refused calls work on the same world object.
  const before = structuredClone(w);
  const refusals: [Commander, DispatchCommand['type'], Partial<DispatchCommand>, number?][] = [
    [ann, 'siege', { tile: friend.home }],
    [ann, 'siege', { tile: ann.home }],
    [ann, 'siege', { tile: empty }],
    [ann, 'siege', { tile: 1.5 }],
    [ann, 'siege', { tile: bob.home, count: 4 }],
    [ann, 'siege', { tile: bob.home, count: 24 }],
    [ann, 'siege', { tile: bob.home }, 2],
    [ann, 'siege', { tile: bob.home }, 3],
    [ann, 'reinforce', { tile: bob.home }],
    [ann, 'reinforce', { tile: ann.home }],
    [bob, 'rally', { tile: ann.home }],
    [bob, 'joinRally', { id: 'r1' }],
    [friend, 'joinRally', { id: 'r9' }],
    // The forming window has just ended.
    [friend, 'joinRally', { id: 'r1' }],
  ];
  for (const [p, type, fields, army] of refusals) {
    expect(send(w, p, type, fields, army), `${p.id} ${type} ${JSON.stringify(fields)}`).toBe(false);
  }
  // Deep equality also catches a stray report or a half-made march.
  expect(w).toEqual(before);
});

test('a shield, an alliance or a pact makes a headquarters untouchable; a shield of one’s own does not bind', () => {
  const [w, ann, friend, bob] = seats('ann', 'ann+', 'bob');
  ann.shieldUntil = 100;
  const attackable = [hostile(w, ann, bob), hostile(w, ann, friend), hostile(w, bob, ann), hostile(w, ann, null)];
  expect(attackable).toEqual([true, false, false, false]);
  // A commander without an alliance appears in a pact as `solo:` and the id.
  w.tarrowen.embassy.pacts.push({ a: 'a1', b: 'solo:bob', end: 50, left: ['ann'], right: ['bob'] } as never);
  expect(hostile(w, ann, bob)).toBe(false);
  // The pact ended at 50, and a shield that runs until 100 no longer counts at 100 itself.
  w.time = 100;
  expect([hostile(w, ann, bob), hostile(w, bob, ann)]).toEqual([true, true]);
});

test('a rally gathers, travels as one column and counts its commanders once', () => {
  const [w, ann, friend, bob] = seats('ann', 'ann+', 'bob');
  expect(send(w, ann, 'rally', { tile: bob.home })).toBe(true);
  expect(friend.reports[0]!.en).toBe('ann is rallying against bob');
  // A second army of the leader adds its power but no helper, so the sum below carries no bonus.
  expect(send(w, ann, 'joinRally', { id: 'r1' }, 1)).toBe(true);
  const alone = rallySummary(w, w.rallies[0]!);
  expect(alone.power).toBe(alone.members[0]!.power + alone.members[1]!.power);
  expect(send(w, friend, 'joinRally', { id: 'r1', count: 12 })).toBe(true);
  w.alliances[0]!.cohesion = cohesion(18);
  const { power, members } = rallySummary(w, w.rallies[0]!);
  // Three columns but two commanders make one helper. Its shared bonus and the cooperation from
  // this cohesion add up to 16 percent.
  expect(power).toBe(Math.round(members.reduce((sum, member) => sum + member.power, 0) * 1.16));

  // The forming window closes 45 seconds after the call.
  at(w, 45);
  const rally = w.rallies[0]!;
  expect(rally).toMatchObject({ phase: 'march', start: 45 });
  // A set with a single entry proves that the columns share kind and arrival.
  expect(new Set(contingent(w, rally).map(({ kind, end }) => `${kind} ${end}`))).toEqual(
    new Set([`siege ${rally.end}`]),
  );
  // `rally` is the live object, so its new phase can be read from the same reference.
  at(w, rally.end);
  expect(rally).toMatchObject({ phase: 'siege', localCommand: true, combined: true, combat: { t: 0 } });
  expect(w.marches.every(({ kind, from }) => kind === 'assault' && from === bob.home)).toBe(true);
});

test('the leader’s withdrawal ends a forming rally, and hands over a marching one', () => {
  for (const marching of [false, true]) {
    const [w, ann, friend, bob] = seats('ann', 'ann+', 'bob');
    send(w, ann, 'rally', { tile: bob.home });
    send(w, friend, 'joinRally', { id: 'r1' });
    if (marching) at(w, 45);
    // Gives a marching column one second of road behind it: started at 45 and recalled at 46, it
    // is home at 47.
    w.time += 1;
    expect(withdraw(w, w.marches[0]!)).toBe(true);
    expect(w.rallies.map(({ leader }) => leader)).toEqual(marching ? ['ann+'] : []);
    expect(friend.reports[0]!.en === 'Operation cancelled.').toBe(!marching);
    // In a forming rally the troops have not left, so its columns vanish without a march home.
    expect(w.marches.map(({ id, kind }) => `${id} ${kind}`)).toEqual(marching ? ['ann+ siege', 'ann return'] : []);
    // It turned back after one second and needs one second home.
    if (marching) expect(w.marches[1]!.end).toBeCloseTo(w.time + 1, 9);
  }
});

test.each([
  {
    change: { shieldUntil: 20 },
    told: 'Opération annulée. Ce QG vient de subir une brèche : son bouclier le protège.',
  },
  { change: { alliance: 'a1' }, told: 'Opération annulée.' },
])('a rally is called off when its target is no longer hostile: $told', ({ change, told }) => {
  // The skipped seat is the ally. It is needed as a third name, which puts ann into the alliance
  // that bob joins in the second case.
  const [w, ann, , bob] = seats('ann', 'ann+', 'bob');
  send(w, ann, 'siege', { tile: bob.home });
  Object.assign(bob, change);
  // At second 1 a shield until 20 still runs, so the first case gets the breach text; in the
  // second there is no shield to explain.
  at(w, 1);
  expect([w.rallies, w.marches.map(({ kind }) => kind)]).toEqual([[], ['return']]);
  expect(ann.reports[0]!.fr).toBe(told);
});

test('guards strengthen a headquarters, together more than alone', () => {
  const [w, ann, friend] = seats('ann', 'ann+', 'bob');
  const parts = { walls: 0, troops: 0, allies: 0, leadership: 0 };
  const alone = baseDefense(w, friend, parts);
  expect(parts).toEqual({ walls: 6, troops: 25, allies: 0, leadership: 0 });
  expect(alone).toBe(31);
  send(w, ann, 'reinforce', { tile: friend.home }, 2);
  // A reinforcement on the road is no guard yet, although its tile is already the friend's
  // headquarters.
  expect(guards(w, friend)).toEqual([]);
  // Stands in for the arrival, with a round power so that the gain can be read directly.
  Object.assign(w.marches[0]!, { kind: 'guard', power: 100 });
  w.alliances[0]!.cohesion = cohesion(88);
  // At this cohesion the guard's 100 counts as 116.
  expect(baseDefense(w, friend)).toBe(alone + 116);
  // A stationed guard has no road to turn back on, so it sets out on a new march home.
  sendHome(w, w.marches[0]!);
  expect(w.marches).toMatchObject([{ kind: 'return', from: friend.home, tile: ann.home, regular: 5 }]);
});

test('heroes at home lead the troops from headquarters 4 on, unless all are away', () => {
  const [w, ann] = seats('ann', 'bob');
  // Works the defence out anew at each call, so it follows the changes made to ann in between.
  const leadership = () => {
    const parts = { leadership: 0 };
    baseDefense(w, ann, parts);
    return parts.leadership;
  };
  // The lowest level at which local leadership is not cut to zero.
  ann.buildings.hq = 4;
  expect(leadership()).toBeGreaterThan(0);
  // Heroes in a world team count as in the field, which leaves nobody to lead at home.
  ann.worldTeams = [{ army: 0, ids: ['nova', 'bram', 'rex', 'mei'] }];
  expect(leadership()).toBe(0);
});

test('losses come off the column and are never more than it has', () => {
  const [w, ann, bob] = seats('ann', 'bob');
  send(w, ann, 'siege', { tile: bob.home, count: 10 });
  const column = w.marches[0]!;
  const outcome = casualties(w, ann, column, 10, 0.33);
  const lost = outcome.wounded + outcome.dead;
  expect(lost).toBeGreaterThan(0);
  expect([column.regular, column.count, outcome.survived]).toEqual([10 - lost, 10 - lost, 10 - lost]);
  // The commander's total includes troops on the road, so the column's losses lower it too.
  expect(ann.troops).toBe(28 - lost);
  // 18 troops stayed at home. A fraction of 50 asks for far more than 3, and the cap holds the
  // losses at the count given.
  expect(casualties(w, ann, null, 3, 50)).toMatchObject({ survived: 18 - 3 });
});
