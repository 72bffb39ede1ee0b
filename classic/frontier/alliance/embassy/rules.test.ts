/*
 * Checks the embassy's rules on small worlds, from reading a command to trades, pacts, rests and
 * computer envoys. Most tests go through order, as a player's command would, then look at stocks,
 * log or pacts. Time is set by hand, and expiry takes effect when something prunes or compares
 * against the clock, so the order of steps matters.
 */
import { expect, test } from 'vitest';
import { network } from '../../territory/network/rules.ts';
import { founded, s, seated } from '../fixture.ts';
import { tick, judgment } from './envoys.ts';
import { protectedPair } from './pacts.ts';
import { cancelDiplomacy, command, type EnvoyOffer, maySwitch, membershipChanged, order } from './rules.ts';
import { privateDiplomacy } from './view.ts';
import { check } from './save-check.ts';

/**
 * Ann leads a1 with Cid as member; Bob and Dee stand alone as solo sides. The replies go to the
 * first open offer, and with none open the id matches nothing, so the order is refused.
 */
function embassy() {
  const [w, seats] = seated(['ann', 'bob', 'cid', 'dee'] as const);
  const alliance = founded(w, 'a1', seats.ann, seats.cid);
  const offer = (p: typeof seats.ann, target: string, recipient: string, terms: object) =>
    order(w, p, { type: 'envoy', season: 1, side: p.alliance ?? `solo:${p.id}`, target, recipient, ...terms }, s);
  const reply = (p: typeof seats.ann, answer: string) =>
    order(w, p, { type: 'envoyReply', id: w.tarrowen.embassy.offers[0]?.id ?? 'none', answer }, s);
  const sound = () => {
    let good = true;
    check(w, () => (good = false));
    return good;
  };
  return { w, alliance, offer, reply, sound, ...seats };
}

const trade = { kind: 'trade', give: 'food', send: 100, ask: 50 };
const peace = { kind: 'peace', duration: 300 };

// 400 for 200 is exactly two to one and passes, while 50 for 200 is four to one. 75 is not a
// permitted amount, cores are not a tradable good, and 60 seconds is not a permitted duration.
test.each([
  [{ ...trade, send: 400, ask: 200 }, true],
  [{ ...trade, send: 50, ask: 200 }, false],
  [{ ...trade, send: 75 }, false],
  [{ ...trade, give: 'cores' }, false],
  [peace, true],
  [{ ...peace, duration: 60 }, false],
])('terms %o may be offered: %s', (terms, legal) => {
  const raw = { type: 'envoy', season: 1, side: 'a', target: 'b', recipient: 'c', extra: 1, ...terms };
  expect(command(raw) !== null).toBe(legal);
  expect(command(raw) ?? {}).not.toHaveProperty('extra');
});

test('a trade moves the goods of the two leaders once', () => {
  const { ann, bob, cid, offer, reply } = embassy();
  // Cid belongs to a1 but does not lead it, so he cannot negotiate.
  expect(offer(cid, 'solo:bob', 'bob', trade)).toBe(false);
  expect(offer(ann, 'solo:bob', 'bob', trade)).toBe(true);
  expect(ann.food).toBe(900);
  // Refused because the pair already has an open offer, whichever side made it.
  expect(offer(bob, 'a1', 'ann', trade)).toBe(false);
  bob.metal = 49;
  // Bob is one metal short of the ask. The refusal leaves the offer open, so he can accept once he
  // has 50.
  expect(reply(bob, 'accept')).toBe(false);
  bob.metal = 50;
  expect([reply(ann, 'accept'), reply(cid, 'accept'), reply(bob, 'accept'), reply(bob, 'accept')]).toEqual([
    false,
    false,
    true,
    false,
  ]);
  // Ann paid 100 food when she proposed and now receives 50 metal. Bob pays his last 50 metal and
  // gets the 100 food. The second acceptance found no offer and moved nothing.
  expect([ann.food, ann.metal, bob.food, bob.metal]).toEqual([900, 1050, 1100, 0]);
});

test.each(['declined', 'withdrawn', 'expired', 'leader', 'war', 'season'])(
  'a trade that ends as %s returns the deposit',
  (result) => {
    const { w, alliance, ann, bob, cid, offer, reply } = embassy();
    founded(w, 'a2', bob);
    offer(ann, 'a2', 'bob', trade);
    if (result === 'declined') reply(bob, 'decline');
    if (result === 'withdrawn') reply(ann, 'withdraw');
    if (result === 'expired') w.time = 120;
    if (result === 'leader') alliance.leader = 'cid';
    if (result === 'war') cancelDiplomacy(w, s, 'a2', 'a1');
    if (result === 'season') cancelDiplomacy(w, s);
    // Cid's membership has not changed; the call matters for the prune at its end, which closes
    // the expired offer and the one whose leader was replaced. In the other cases the offer is
    // already closed.
    membershipChanged(w, cid, s);
    expect([ann.food, w.tarrowen.embassy.log[0]!.result]).toEqual([1000, result]);
    expect(ann.reports[0]!.en).toMatch(/ · A1 \/ A2 · deposit returned$/);
  },
);

test('a pact protects both sides, binds who leaves and lets its parties rest', () => {
  const { w, ann, bob, cid, dee, offer, reply, sound } = embassy();
  expect([offer(ann, 'solo:bob', 'bob', peace), reply(bob, 'accept')]).toEqual([true, true]);
  expect(protectedPair(w, 'solo:bob', 'a1')).toBe(true);
  expect(protectedPair(w, 'a1', 'solo:dee')).toBe(false);

  cid.alliance = null;
  membershipChanged(w, cid, s);
  // Cid left a1 but stays listed on its side of the pact, so he is still protected from Bob and,
  // being on the same side, not from a1.
  expect(protectedPair(w, 'solo:cid', 'solo:bob')).toBe(true);
  expect(protectedPair(w, 'solo:cid', 'a1')).toBe(false);
  const allowed = ['create', 'leave', 'join'].map((type) => maySwitch(w, cid, { type, id: 'a1' }));
  // While bound he may leave, or join a1 again, but neither found an alliance nor join another.
  expect([...allowed, maySwitch(w, cid, { type: 'join', id: 'a2' })]).toEqual([false, true, true, false]);

  dee.alliance = 'a1';
  membershipChanged(w, dee, s);
  // Dee is bound on joining, and Cid keeps his place although he has left.
  expect(w.tarrowen.embassy.pacts[0]!.left).toEqual(['ann', 'cid', 'dee']);
  expect(sound()).toBe(true);
  cid.alliance = 'a2';
  // The save check refuses a bound commander who sits in a foreign alliance.
  expect(sound()).toBe(false);
  cid.alliance = null;

  w.time = 300;
  expect(protectedPair(w, 'solo:bob', 'a1')).toBe(false);
  // A bound commander's new side rests too, and trade is not delayed.
  w.time = 599;
  // The pact's rest runs from signing for its 300 seconds plus another 300, so it still holds at
  // 599. It reaches Cid's solo side through the list of signers.
  expect(offer(cid, 'solo:bob', 'bob', peace)).toBe(false);
  expect(offer(cid, 'solo:bob', 'bob', trade)).toBe(true);
  w.time = 600;
  // The rest is over at 600, but the trade just offered to Bob is still open and blocks a second
  // offer to him. Towards a1 nothing stands in the way.
  expect(offer(cid, 'solo:bob', 'bob', peace)).toBe(false);
  expect(privateDiplomacy(w, cid).peers.map(({ id, reasons }) => [id, reasons.peace])).toEqual([
    ['a1', ''],
    ['solo:bob', 'pending'],
  ]);
});

test('an attack between two sides keeps them from a pact', () => {
  const { w, ann, bob, offer } = embassy();
  const tile = w.tiles.find(({ kind }) => kind === 'farm')!;
  tile.owner = 'bob';
  s.march(w, ann, ann.home, tile.id, 'attack', 0, 20);
  // The march towards Bob's farm counts as a conflict between the two sides. Once it is gone, the
  // same pair can deal.
  expect(offer(ann, 'solo:bob', 'bob', peace)).toBe(false);
  w.marches = [];
  expect(offer(bob, 'a1', 'ann', peace)).toBe(true);
});

// Paying 100 of 250 metal leaves 150, below the reserve, while 300 leaves enough. Then 500 food
// exceeds 1.35 × 300 = 405, so an even swap is too dear, but 100 for 50 is accepted. The last row
// offers less than it asks.
test.each([
  ['reserves', { food: 500, metal: 250 }, { send: 100, ask: 100 }],
  ['price', { food: 500, metal: 300 }, { send: 100, ask: 100 }],
  [null, { food: 500, metal: 300 }, { send: 100, ask: 50 }],
  ['price', { food: 0, metal: 900 }, { send: 50, ask: 100 }],
])('a computer leader answers %s', (answer, stock, amounts) => {
  const [w, { ann }] = seated(['ann'] as const, true);
  const leader = Object.assign(w.bots[0]!, stock);
  const offer = { ...trade, ...amounts, a: 'solo:ann', b: leader.alliance!, from: ann.id, to: leader.id };
  expect(judgment(w, leader, offer as EnvoyOffer, network(w), s)).toBe(answer);
});

test('computer envoys answer after twelve seconds and take turns with small proposals', () => {
  const [w, { ann }] = seated(['ann'] as const, true);
  const [ash, frost] = w.botAlliances;
  const raw = { type: 'envoy', season: 1, side: 'solo:ann', target: ash!.id, recipient: ash!.leader, ...trade };
  // With no food and plenty of metal, the leader finds 100 food for 50 metal a good deal.
  Object.assign(
    w.bots.find(({ id }) => id === ash!.leader)!,
    { food: 0, metal: 900 },
  );
  expect(order(w, ann, raw, s)).toBe(true);
  const pass = (time: number) => {
    w.time = time;
    tick(w, s, network(w));
  };
  // At 11 seconds the offer is still too young to be answered; at 12 Ann receives the 50 metal.
  pass(11);
  expect(ann.metal).toBe(1000);
  pass(12);
  expect(ann.metal).toBe(1050);

  // Ample food and troops make each computer leader able to offer a trade without being short of
  // soldiers.
  for (const p of w.bots) Object.assign(p, { food: 900, metal: 0, troops: 500 });
  pass(480);
  // The interval has not passed at 500, so no second proposal joins the first. By 900 that one has
  // lapsed and the turn has moved on to the other alliance.
  pass(500);
  expect(w.tarrowen.embassy.offers.map(({ a }) => a)).toEqual([ash!.id]);
  pass(900);
  expect(w.tarrowen.embassy.offers.map(({ a }) => a)).toEqual([frost!.id]);
});
