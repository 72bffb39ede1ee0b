/*
 * Tests the council's rules directly on a world, without a phone. Orders go in through `apply`,
 * time is set by hand, and results are read from the board, the commanders and `view`. Setting
 * `w.time` alone triggers nothing: rights are worked out when asked for, while fronts move on when
 * `tick` runs. The fixtures build on each other, `outposts` adding two linked approaches and an
 * open front to `council`.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import { network } from '../../territory/network/rules.ts';
import { city, founded, road, s, seated } from '../fixture.ts';
import { tick, frontBonus, interruptPosts } from './fronts.ts';
import { order as apply, onDeparture } from './orders.ts';
import { check } from './save-check.ts';
import { seatOnline, setPresence } from './presence.ts';
import { view, declares, directs, succeeds } from './rules.ts';

function council() {
  const [w, seats] = seated(['ann', 'bob', 'cid', 'dee'] as const);
  const { ann, bob, cid, dee } = seats;
  const alliance = founded(w, 'a1', ann, bob, cid, dee);
  // The leader is read at each call, so these orders name whoever leads at that moment. `more` is
  // spread last and can override the other fields.
  const order = (p: typeof ann, op: string, more: object = {}) =>
    apply(w, p, { type: 'allianceOrder', alliance: 'a1', leader: alliance.leader, season: 1, op, ...more }, s);
  return { w, alliance, order, ...seats };
}

test('a member acts for a leader who has been away for 90 seconds, by role, then seat', () => {
  const { w, ann, bob, cid, dee, order } = council();
  expect(seatOnline(w, 'ann')).toBeNull();
  expect(view(w, bob)).toMatchObject({ acting: null, after: null, online: null });
  order(ann, 'deputy', { id: 'dee' });
  order(ann, 'officer', { id: 'cid' });

  // Ann is first reported absent at time 0, so with 90 seconds of grace a member may act from 90.
  // The report at 89 keeps her first time; if it restarted the wait, `after` would be 179.
  setPresence(w, ['bob', 'cid', 'dee']);
  w.time = 89;
  // Reports in between do not restart the wait.
  setPresence(w, ['bob', 'cid']);
  expect(view(w, bob)).toMatchObject({ acting: null, after: 90 });
  w.time = 90;
  // Dee, the deputy, is offline, so Cid ranks first as officer, ahead of Bob without a role. Once
  // Dee is connected she outranks him.
  expect(view(w, bob)!.acting).toBe('cid');
  setPresence(w, ['bob', 'cid', 'dee']);
  expect(view(w, bob)!.acting).toBe('dee');
  // Muted members are passed over until the mute ends, which leaves Bob. Acting for the leader
  // lets him direct, but declaring war needs a mandate of his own.
  w.rooms = [{ id: 'a1', seq: 0, pin: null, posts: [], mutes: ['cid', 'dee'].map((id) => ({ id, until: 400 })) }];
  expect(view(w, bob)!.acting).toBe('bob');
  expect([directs(w, bob), declares(w, bob)]).toEqual([true, false]);

  setPresence(w, ['ann', 'bob']);
  expect(directs(w, bob)).toBe(false);
  // Ann's return dropped her old absence. This new one starts at 90, so `after` becomes 90 + 90 =
  // 180. Nobody acts yet, and Cid directs through his officer role.
  setPresence(w, ['bob']);
  expect(view(w, dee)!.after).toBe(180);
  expect([cid, ann].map((p) => directs(w, p))).toEqual([true, true]);
});

test('roles carry mandates, and only the leader gives them', () => {
  const { w, ann, bob, cid, order } = council();
  expect(order(ann, 'officer', { id: 'bob' })).toBe(true);
  expect(order(ann, 'permit', { id: 'bob', enabled: true })).toBe(true);
  expect(order(ann, 'permit', { id: 'bob', enabled: true })).toBe(false);
  expect(order(ann, 'deputy', { id: 'bob' })).toBe(true);
  // Promotion replaces the role in the same entry and keeps the war mandate given to the officer.
  expect(w.commandPosts[0]!.roles).toEqual([{ id: 'bob', role: 'deputy', war: true }]);
  expect(declares(w, bob)).toBe(true);
  expect(order(ann, 'deputy', { id: 'cid' })).toBe(false);
  expect(order(ann, 'officer', { id: 'cid' })).toBe(true);
  expect(order(cid, 'remove', { id: 'bob' })).toBe(false);
  expect(order(bob, 'remove', { id: 'bob' })).toBe(true);
  expect(bob.reports[0]).toMatchObject({ fr: 'bob · membre', en: 'bob · member' });
  expect(() => check(w)).not.toThrow();
});

test('a handover clears the delegations and voids orders prepared for the former leader', () => {
  const { w, alliance, ann, bob, cid, order } = council();
  order(ann, 'officer', { id: 'cid' });
  expect(order(ann, 'handover', { id: 'bob' })).toBe(true);
  expect(order(ann, 'handover', { id: 'cid' })).toBe(false);
  const { id } = w.commandPosts[0]!.handover!;
  // An offer is visible to its target and to the leader, so Cid sees none although the board holds
  // it.
  expect([view(w, cid)!.handover, view(w, bob)!.handover?.id]).toEqual([null, id]);
  expect(order(cid, 'accept', { id })).toBe(false);
  expect(order(bob, 'accept', { id })).toBe(true);
  expect(alliance.leader).toBe('bob');
  expect(w.commandPosts[0]).toMatchObject({ roles: [], handover: null });
  // Bob leads now and could give this order, but it still names Ann as leader and is refused.
  const stale = { type: 'allianceOrder', alliance: 'a1', leader: 'ann', season: 1, op: 'officer', id: 'cid' };
  expect(apply(w, bob, stale, s)).toBe(false);

  order(bob, 'handover', { id: 'ann' });
  w.time = 120;
  expect(order(ann, 'accept', { id: w.commandPosts[0]!.handover!.id })).toBe(false);
});

test('the deputy succeeds a leader who leaves; without members the council goes', () => {
  const { w, alliance, ann, bob, cid, dee, order } = council();
  order(ann, 'deputy', { id: 'dee' });
  // Ann must be out of the alliance before `succeeds` looks for members. Dee then comes before
  // Bob, who is earlier in seat order, because she is deputy.
  ann.alliance = null;
  expect(succeeds(w, alliance)).toBe(dee);
  alliance.leader = 'dee';
  onDeparture(w, ann, 'a1', true, s);
  expect(w.commandPosts[0]!.roles).toEqual([]);
  expect(bob.reports[0]!.en).toBe('dee takes command. Delegations cleared.');
  for (const p of [bob, cid, dee]) p.alliance = null;
  w.alliances = [];
  onDeparture(w, dee, 'a1', true, s);
  expect(w.commandPosts).toEqual([]);
});

/** An alliance on two linked approaches of a city, with the front open. */
function outposts() {
  const scene = council();
  const { w, ann, order } = scene;
  const { site, posts } = city(w);
  const pair = [posts[0]!, posts[3]!];
  for (const tile of pair) road(w, ann, tile);
  for (const tile of pair) tileOf(w, tile).level = 2;
  expect(order(ann, 'begin', { tile: site.id, posts: pair })).toBe(true);
  const board = w.commandPosts[0]!;
  const pass = (time: number) => {
    w.time = time;
    tick(w, network(w), s);
  };
  return { ...scene, board, site, pair, pass, id: board.front!.id };
}

test('two outposts held for a minute strengthen the alliance at the city', () => {
  const { w, ann, bob, cid, order, board, site, pair, pass, id } = outposts();
  expect(order(ann, 'staff', { id, tile: pair[0] })).toBe(true);
  expect(order(ann, 'staff', { id, tile: pair[1] })).toBe(false);
  // A deposit takes 25 food, as Ann's drop from 1000 to 975 shows, so Bob is one short with 24.
  bob.food = 24;
  expect(order(bob, 'staff', { id, tile: pair[1] })).toBe(false);
  expect(order(cid, 'staff', { id, tile: pair[1] })).toBe(true);
  expect([ann.food, cid.metal, board.front!.since]).toEqual([975, 955, 0]);

  // A cut restarts the hold.
  w.time = 59;
  w.tiles[pair[0]!]!.owner = null;
  interruptPosts(w, network(w));
  expect(board.front!.since).toBeNull();
  w.tiles[pair[0]!]!.owner = 'ann';
  // The cut at 59 cleared `since`, and this pass starts the hold anew at 60. At 119 it has lasted
  // 59 seconds, at 120 the full 60, and the boost then runs 900 seconds, to 1020.
  pass(60);
  pass(119);
  expect(board.front).not.toBeNull();
  pass(120);
  expect([board.front, board.boost]).toEqual([null, { tile: site.id, end: 1020 }]);
  expect([frontBonus(w, 'a1', site.id), frontBonus(w, 'a1', pair[0]!)]).toEqual([15, 0]);
  // Ann held a post and goes from 16 cores to 24; Bob supplied none and stays at 16.
  expect([ann.cores, ann.tickets, ann.score, bob.cores]).toEqual([24, 6, 50, 16]);
  expect(() => check(w)).not.toThrow();
});

// The front opened at 0 and ends at 1200. A hold from 1140 is complete exactly then, while one
// from 1141 would need 1201. The pass at 1205 comes after the end in both cases, so the hold is
// measured against the end of the front, not the time of the pass. A failed front sets `ready` 60
// seconds after that pass, at 1265.
test.each([
  { name: 'a hold complete at the end counts in a later pass', since: 1140, boosted: true },
  { name: 'a hold cut short by the end does not', since: 1141, boosted: false },
])('$name', ({ since, boosted }) => {
  const { ann, bob, order, board, pair, pass, id } = outposts();
  order(ann, 'staff', { id, tile: pair[0] });
  order(bob, 'staff', { id, tile: pair[1] });
  board.front!.since = since;
  pass(1205);
  expect(Boolean(board.boost)).toBe(boosted);
  // Closing the front returns both deposits and rests the council.
  expect([ann.food, board.ready]).toEqual(boosted ? [975, 0] : [1000, 1265]);
});

test('a full award list pays nobody, but the city boost starts', () => {
  const { w, ann, bob, order, board, pair, pass, id } = outposts();
  // Sixty entries fill the list. Ann's cores stay at 16, yet the boost is set, so the reward and
  // the boost do not depend on each other.
  w.commandAwards = Array.from({ length: 60 }, () => ({ tile: 0, id: 'x' }));
  order(ann, 'staff', { id, tile: pair[0] });
  order(bob, 'staff', { id, tile: pair[1] });
  pass(60);
  expect([w.commandAwards.length, ann.cores, board.boost !== null]).toEqual([60, 16, true]);
});
