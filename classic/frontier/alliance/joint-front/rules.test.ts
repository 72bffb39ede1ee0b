/*
 * Plays joint offensives through the rules on a small world: a computer of alliance 'ash' plans
 * and invites, humans join or decline, and `tick` concludes the pair. `pair` builds the shared
 * position and returns helpers that march and win without running real battles. The tests set
 * time, presence and ownership by hand, so `tick` has to be called before a conclusion can be
 * seen.
 */
import { expect, test } from 'vitest';
import { network } from '../../territory/network/rules.ts';
import { setPresence } from '../command-post/presence.ts';
import { city, road, s, seated } from '../fixture.ts';
import {
  check,
  dismiss,
  finishMarch,
  followPlan,
  heldForPartner,
  invite,
  joinMarch,
  jointPlan,
  tick,
  privateJoint,
  publicJoint,
} from './rules.ts';

/** A computer alliance with two humans whose land ends three sectors before a city, and its next moves. */
function pair() {
  const [w, { ann, bob }] = seated(['ann', 'bob'] as const, true);
  const lead = w.bots.find(({ alliance }) => alliance === 'ash')!;
  ann.alliance = 'ash';
  bob.alliance = 'ash';
  const { site, posts } = city(w);
  const north = posts[0]!;
  for (const tile of w.tiles) if (tile.kind !== 'base') tile.owner = null;
  // Tile ids grow by `w.w` per row, so the lead's land stops two rows above the approach to the
  // city.
  road(w, lead, north - 2 * w.w);
  const plan = () => {
    const net = network(w);
    return jointPlan(w, lead, net, s.targets(w, lead), site.id);
  };
  const march = (p: typeof lead, tile: number, army: number) => {
    s.march(w, p, p.home, tile, 'attack', army, 20);
    joinMarch(w, p, tile, army);
  };
  // Stands in for a battle: the march is removed, the tile changes owner, and the leg is marked
  // won with 3 war points. Without `finishMarch`, the next `tick` would find no march and mark the
  // leg withdrawn.
  const win = (p: typeof lead, tile: number, army: number) => {
    w.marches = w.marches.filter(({ id }) => id !== p.id);
    w.tiles[tile]!.owner = p.id;
    finishMarch(w, { id: p.id, army, tile }, true, 3);
  };
  return { w, ann, bob, lead, site, north, plan, march, win };
}

test('a computer invites only while a human of its alliance is awake and the season long enough', () => {
  const { w, ann, plan } = pair();
  expect(plan()).not.toBeNull();
  // An empty report means that nobody is connected, whereas no report at all, as in the first
  // check, counts as awake.
  setPresence(w, []);
  expect(plan()).toBeNull();
  setPresence(w, ['ann']);
  expect(plan()).not.toBeNull();
  ann.resting = true;
  expect(plan()).toBeNull();
  ann.resting = false;
  w.left = 154;
  expect(plan()).toBeNull();
});

test('a pair that wins both sectors opens outposts, and the computer goes on', () => {
  const { w, ann, bob, lead, site, plan, march, win } = pair();
  Object.assign(lead, { food: 500, metal: 500, troops: 200 });
  const found = plan()!;
  expect(found).toMatchObject({ goal: site.id });
  march(lead, found.tile, 1);
  invite(w, lead, found, 1, s);
  expect(plan()).toBeNull();
  expect(ann.reports[0]!.en).toMatch(/^.+ is moving on \w+\. You can take \w+ in Tarrowen\. No troops sent/);
  expect(heldForPartner(w, 'ash', found.target)).toBe(true);

  // Ann's march arrives first and becomes the wing. Bob's march on the same tile leaves the pair
  // unchanged, and his dismissal fails because the wing is taken.
  march(ann, found.target, 0);
  march(bob, found.target, 2);
  const invitation = w.tarrowen.joint.active[0]!;
  expect(invitation.wing).toMatchObject({ id: 'ann', army: 0, state: 'moving' });
  expect(dismiss(w, bob, invitation.id)).toBe(false);
  expect(publicJoint(w)[0]!.legs).toHaveLength(2);
  expect(() => check(w)).not.toThrow();

  // The lead has won, but the wing still moves, so this `tick` keeps the pair active. It concludes
  // after Ann's win.
  win(lead, found.tile, 1);
  tick(w, s);
  expect(w.tarrowen.joint.active).toHaveLength(1);
  win(ann, found.target, 0);
  tick(w, s);
  const [result] = w.tarrowen.joint.history;
  expect(result).toMatchObject({ held: 2, reached: false, wing: { state: 'won', warPoints: 3, link: 'linked' } });
  expect(bob.reports[0]!.en).toMatch(/^Joint offensive · 2\/2 sectors linked\. /);
  const follow = followPlan(w, lead, network(w), s.targets(w, lead), site.id);
  // The plan carries the history entry itself, not a copy, because `followMarch` writes the next
  // move into it.
  expect(follow?.h).toBe(result);
  expect(() => check(w)).not.toThrow();
});

test.each([
  { parallel: false, concluded: 1 },
  { parallel: true, concluded: 0 },
])('a lost lead ends an invitation at once unless its target stands alone: $parallel', ({ parallel, concluded }) => {
  const { w, ann, lead, plan } = pair();
  const before = ann.reports.length;
  const found = { ...plan()!, parallel };
  invite(w, lead, found, 1, s);
  // The lead never marched here, so its loss must be recorded before `tick`, which would otherwise
  // withdraw the leg.
  finishMarch(w, { id: lead.id, army: 1, tile: found.tile }, false);
  tick(w, s);
  expect(w.tarrowen.joint.history).toHaveLength(concluded);
  w.time = 110;
  tick(w, s);
  expect(w.tarrowen.joint.history).toHaveLength(1);
  // Without a partner nobody is told.
  expect(ann.reports).toHaveLength(before + 1);
});

test('an invitation that every human declines frees its target, and a vanished march withdraws its leg', () => {
  const { w, ann, bob, lead, plan, march } = pair();
  const found = plan()!;
  march(lead, found.tile, 1);
  invite(w, lead, found, 1, s);
  const { id } = w.tarrowen.joint.active[0]!;
  // The first call puts Ann in `skip`; the second finds her there and returns false.
  expect([dismiss(w, ann, id), dismiss(w, ann, id)]).toEqual([true, false]);
  expect([privateJoint(w, ann), privateJoint(w, bob)?.current?.id]).toEqual([null, id]);
  expect(heldForPartner(w, 'ash', found.target)).toBe(true);
  dismiss(w, bob, id);
  expect(heldForPartner(w, 'ash', found.target)).toBe(false);
  // With the march gone, one `tick` both withdraws the lead's leg and concludes the pair, since no
  // human is left to accept.
  w.marches = [];
  tick(w, s);
  expect(w.tarrowen.joint.history[0]!.lead.state).toBe('withdrawn');
});
