/*
 * A sound world goes through checkDiplomacy first; then each row of a table damages one thing in a
 * fresh copy and expects the load check to throw. The rest exercises the cohesion numbers: the
 * rank that belongs to a count of points, and what progressAlliance pays the allies for a siege.
 * The damaging rows reach marches, players and bots by index, so they depend on the order in which
 * world() fills those lists.
 */
import { expect, test } from 'vitest';
import { seat } from '../territory/fixture.ts';
import { dispatch } from '../battles/rally/rules.ts';
import type { SiegeCombat } from '../battles/siege/rules.ts';
import { cohesion, progressAlliance } from '../numbers/cohesion.ts';
import { checkDiplomacy } from './diplomacy.ts';
import type { Alliance, Commander, World } from '../ground/records.ts';
import { createWorld } from './world-creation.ts';

/** Ann and an ally rally against Bob, with a guard on its way to her. */
function world(): World {
  const w = createWorld(1, 0);
  const [ann, friend, bob] = seat(w, 'ann', 'friend', 'bob');
  const alliance = { id: 'a1', name: 'Red', leader: 'ann', score: 0, war: null, cohesion: cohesion() } as Alliance;
  w.alliances.push(alliance);
  ann.alliance = friend.alliance = 'a1';
  // The order of these three orders fixes the indices used below: marches[0] is Ann's rally
  // column, marches[1] the friend's, and marches[2] the friend's guard.
  dispatch(w, ann, { type: 'rally', tile: bob.home, count: 5 }, 0);
  dispatch(w, friend, { type: 'joinRally', id: 'r1', count: 5 }, 0);
  dispatch(w, friend, { type: 'reinforce', tile: ann.home, count: 5 }, 1);
  return w;
}

test('a sound world passes', () => {
  expect(() => checkDiplomacy(world())).not.toThrow();
});

// Each row breaks one rule. 'toString' shows that an inherited property is no pace, and the palace
// row also sets nextBuild, so that the refusal comes from the building and not from a missing
// time.
test.each<[string, (w: World) => void]>([
  ['an unknown pace', (w) => (w.rivalMode = 'toString' as never)],
  ['one rival alliance', (w) => w.botAlliances.pop()],
  ['thirteen rivals', (w) => w.bots.push({ ...w.bots[4]!, name: 'Zed' })],
  ['two commanders of one id', (w) => (w.players[1]!.id = 'ann')],
  ['a homeless rival', (w) => (w.tiles[w.bots[0]!.home]!.owner = null)],
  ['a settler nobody knows', (w) => (w.bots[4]!.name = 'Zed')],
  ['a rival without personality', (w) => delete w.bots[0]!.personality],
  ['a rival that builds a palace', (w) => Object.assign(w.bots[0]!, { buildingOrder: 'palace', nextBuild: 1 })],
  ['a column late for its rally', (w) => (w.marches[1]!.end += 1)],
  ['a rally without its leader', (w) => w.marches.shift()],
  ['a rally against an ally', (w) => (w.players[2]!.alliance = 'a1')],
  ['a column without strength', (w) => (w.marches[0]!.power = 0)],
  ['a column without its rally', (w) => (w.rallies = [])],
  ['a guard at a stranger’s', (w) => (w.marches[2]!.tile = w.players[2]!.home)],
  ['a march of nobody', (w) => (w.marches[2]!.id = 'eve')],
])('a save with %s is refused', (_name, spoil) => {
  const w = world();
  spoil(w);
  expect(() => checkDiplomacy(w)).toThrow('Invalid Varrow diplomacy');
});

// The rows surround the last threshold: 87 points are still rank 7 with 88 ahead, while 88 are
// rank 8 and next is null. The bonus is twice the rank.
test.each([
  [0, 0, 4, 0],
  [4, 1, 10, 2],
  [87, 7, 88, 14],
  [88, 8, null, 16],
])('%d cohesion points are rank %d', (xp, rank, next, bonus) => {
  expect(cohesion(xp)).toEqual({ rank, xp, next, bonus });
});

test('a siege won together earns cohesion once, and a rank its reward', () => {
  const w = world();
  const [ann, friend, bob] = w.players as [Commander, Commander, Commander];
  const alliance = w.alliances[0]!;
  const rally = w.rallies[0]!;
  rally.combat = { attackers: [{ id: 'ann' }, { id: 'friend' }], defenders: [{ id: 'bob' }] } as SiegeCombat;
  alliance.cohesion = cohesion(86);
  // The friend has already claimed rank 8, so reaching it again must pay him nothing, while Ann
  // gets her 8 crystals.
  friend.cohesionClaims = [8];
  for (const p of [ann, friend]) p!.reports = [{ fr: 'Victoire', en: 'Victory', at: 0 }];
  const cores = [ann.cores, friend.cores];
  // 86 points and 2 for the siege make 88, exactly the threshold of rank 8.
  progressAlliance(w, rally, bob, true, 100, 10);
  expect(alliance.cohesion).toEqual(cohesion(88));
  expect([ann.cores - cores[0]!, friend.cores - cores[1]!]).toEqual([8, 0]);
  expect(ann.reports[0]!.en).toBe('Victory · Cohesion +2 · rank 8 · +8 crystals, +1 ticket');
  expect(friend.reports[0]!.fr).toBe('Victoire · Cohésion +2 · rang 8');

  // Points are set back to 0, so any further gain would show. The same call earns nothing a second
  // time.
  alliance.cohesion = cohesion();
  progressAlliance(w, rally, bob, true, 100, 10);
  expect(alliance.cohesion.xp).toBe(0);
  w.time = 180;
  progressAlliance(w, rally, bob, false, 100, 401);
  expect(alliance.cohesion.xp).toBe(0);
  // Only Ann is left among the attackers, and a siege without a second ally earns no cohesion.
  rally.combat.attackers.pop();
  progressAlliance(w, rally, bob, true, 100, 10);
  expect(alliance.cohesion.xp).toBe(0);
});
