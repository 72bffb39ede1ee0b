/*
 * Checks how siege orders, linked abilities and disruptions change amounts, and how the debrief
 * credits them afterwards. Each test builds its own combat with `siege`, writes to its log through
 * `issue` or `cast`, and moves time by setting `c.t`. The plans read that same log, so the order
 * of calls is part of each case: one ability can open a link for the next, and a spent disruption
 * is gone. Several tests end with `checkTactics`, because what the rules allow in play must also
 * load.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { combatEvent } from '../../ground/siege-combat.ts';
import type { SiegeCombat, SiegeFighter } from '../siege/rules.ts';
import { review } from './review.ts';
import { activeOrders, issue, liveTactics, powerPlan, prime, remaining, checkTactics, volleyPlan } from './rules.ts';

const commander = (id: string) => ({ id, name: id }) as Commander;
/**
 * Power sets the weight in the camp: 50 beside another 50 is a share of 0.5, and a lone fighter
 * has 1.
 */
const fighter = (id: string, power: number): SiegeFighter => {
  const troops = { army: 0, branch: null, count: power, heroes: ['nova'], power, joined: 0 };
  return { id, name: id, color: '#fff', ...troops };
};

/**
 * Both pools are full and the clock stands at 1 of 12 s, so `issue` accepts orders at once.
 * Default fighters are built anew on each call, so no test sees another's changes.
 */
function siege(attackers = [fighter('ann', 100)], defenders = [fighter('bob', 100)]): SiegeCombat {
  const pools = { attack: 1000, defense: 1000, attackMax: 1000, defenseMax: 1000 };
  const rest = { fortress: 0, arena: 'rampart' as const, t: 1, duration: 12, used: [], events: [], pulse: 0 };
  return { ...pools, ...rest, attackers, defenders, tactics: 1, initial: pools };
}

/**
 * Has to throw: `checkTactics` relies on `fail` not returning and would otherwise read on past the
 * fault.
 */
const fail = (): never => {
  throw new Error('unsound');
};

/**
 * Plans first and logs second. The other way round, `prime` would find the new ability itself as
 * the camp's last one. The link must be copied to the event, since that mark is what stops a
 * chain.
 */
function cast(c: SiegeCombat, unit: SiegeFighter, t: number, kind: 'burst' | 'heal' = 'burst') {
  c.t = t;
  const plan = powerPlan(c, 'attack', unit, kind, 100, 500);
  const event = combatEvent(c, 'attack', unit, 'nova', kind, plan.amount, '', '');
  if (plan.link) event.link = plan.link;
  if (plan.jam) event.jam = plan.jam;
  return plan;
}

test('orders of both camps bend a volley by the share of who gave them', () => {
  const c = siege([fighter('ann', 50), fighter('ally', 50)]);
  expect(issue(c, commander('ann'), 'attack', 'press')).toBe(true);
  expect(issue(c, commander('bob'), 'defense', 'hold')).toBe(true);
  // Own strike 1 + 0.5 / 2, enemy exposure 1 - 0.45; each order lists the change that it made.
  expect(volleyPlan(c, 'attack', 100, 500)).toEqual({
    amount: 69,
    actions: [
      { id: 'ann', order: 'press', side: 'attack', delta: 25 },
      { id: 'bob', order: 'hold', side: 'defense', delta: -56 },
    ],
  });
  // The same orders seen from the other camp: hold costs its own strike 0.15, press raises the
  // exposure by 0.5 × 0.2, so 100 × 0.85 × 1.1 = 93.5, rounded to 94.
  expect(volleyPlan(c, 'defense', 100, 500).amount).toBe(94);
  expect(volleyPlan(c, 'attack', 100, 40).amount).toBe(40);
  // Orders given at 1 have reached age 3, and an order lasts only while its age is below 3.
  c.t = 4;
  expect(volleyPlan(c, 'attack', 100, 500)).toEqual({ amount: 100, actions: [] });
});

test('a commander gives two orders, 4 s apart, and what was allowed also loads', () => {
  // Times whose binary difference is a hair below 4.
  for (const t of [0.05, 1.1, 2.3, 3.05, 6.7]) {
    const c = siege();
    c.t = t;
    expect(issue(c, commander('ann'), 'attack', 'jam')).toBe(true);
    c.t = Math.round((t + 3.9) * 1e6) / 1e6;
    expect(issue(c, commander('ann'), 'attack', 'press')).toBe(false);
    c.t = Math.round((t + 4) * 1e6) / 1e6;
    expect(remaining(c, 'ann')).toEqual({ count: 1, wait: 0 });
    expect(issue(c, commander('ann'), 'attack', 'press')).toBe(true);
    // The cooldown may be over here, but both orders are used up, so the limit refuses this one.
    c.t = 11.9;
    expect(issue(c, commander('ann'), 'attack', 'hold')).toBe(false);
    expect(() => checkTactics(c, fail)).not.toThrow();
  }
});

test('a siege saved before camps told when they joined still takes their orders', () => {
  const c = siege();
  // `present` reads a missing `joined` as 0. Without that default the comparison with undefined is
  // false and ann would count as absent.
  delete (c.attackers[0] as Partial<SiegeFighter>).joined;
  expect(issue(c, commander('ann'), 'attack', 'press')).toBe(true);
});

test('only somebody who fights there gives an order, while both camps stand', () => {
  const c = siege();
  expect(issue(c, commander('eve'), 'attack', 'press')).toBe(false);
  // A name that every object inherits: only an own key of `ORDERS` counts as an order.
  expect(issue(c, commander('ann'), 'attack', 'constructor')).toBe(false);
  expect(issue(c, commander('ann'), null, 'press')).toBe(false);
  expect(issue({ ...c, defense: 0 }, commander('ann'), 'attack', 'press')).toBe(false);
  expect(issue({ ...c, t: 12 }, commander('ann'), 'attack', 'press')).toBe(false);
  // The two spread copies above share this events array, so an order logged through them would
  // show here too.
  expect(c.events).toEqual([]);
});

test('abilities of allies link within 3.25 s and never chain', () => {
  const [ann, ally] = [fighter('ann', 50), fighter('ally', 50)];
  const c = siege([ann, ally]);
  expect(cast(c, ann, 1).amount).toBe(100);
  expect(cast(c, ann, 2)).toEqual({ amount: 100 });
  // Ann's second cast replaced her first as the opening. Its age is 5.25 - 2 = 3.25, just inside
  // the window, and a burst after a burst gives 100 × 1.25.
  expect(cast(c, ally, 5.25)).toMatchObject({ amount: 125, link: { id: 'ann', t: 2, extra: 25 } });
  expect(prime(c, 'attack')).toBeNull();
  // The last ability was linked, so this one gets nothing from it, but being unlinked it opens the
  // way for the heal at 6 (× 1.4).
  expect(cast(c, ann, 5.5)).toEqual({ amount: 100 });
  expect(cast(c, ally, 6, 'heal')).toMatchObject({ amount: 140 });
  cast(c, ann, 7);
  expect(cast(c, ally, 10.3)).toEqual({ amount: 100 });
  expect(() => checkTactics(c, fail)).not.toThrow();
});

test('a disruption weakens one ability and is then spent', () => {
  const c = siege([fighter('ann', 50)], [fighter('bob', 50), fighter('eve', 150)]);
  issue(c, commander('bob'), 'defense', 'jam');
  issue(c, commander('eve'), 'defense', 'jam');
  // Bob is a quarter of his camp: 0.55 / 4 less.
  expect(cast(c, c.attackers[0]!, 2)).toEqual({ amount: 86, jam: { id: 'bob', army: 0, blocked: 14 } });
  expect(activeOrders(c).map(({ id }) => id)).toEqual(['eve']);
  expect(cast(c, c.attackers[0]!, 3).jam?.id).toBe('eve');
  // Both orders are only 2.5 s old, so it is `spent`, not their age, that leaves this ability
  // whole.
  expect(cast(c, c.attackers[0]!, 3.5)).toEqual({ amount: 100 });
  expect(() => checkTactics(c, fail)).not.toThrow();

  const healed = siege();
  issue(healed, commander('bob'), 'defense', 'jam');
  // A cap of 0 leaves nothing to weaken, so the disruption is kept for a later ability.
  expect(powerPlan(healed, 'attack', healed.attackers[0]!, 'heal', 100, 0)).toEqual({ amount: 0 });
  expect(activeOrders(healed)).toHaveLength(1);
});

test('the live form gives the same answers as the whole log', () => {
  const [ann, ally] = [fighter('ann', 50), fighter('ally', 50)];
  const c = siege([ann, ally]);
  issue(c, commander('ann'), 'attack', 'press');
  cast(c, ann, 2);
  // With the events emptied, the answers can come only from `directives` and `openings`.
  const live = { ...c, ...liveTactics(c), events: [] };
  expect(volleyPlan(live, 'attack', 100, 500)).toEqual(volleyPlan(c, 'attack', 100, 500));
  expect(powerPlan(live, 'attack', ally, 'burst', 100, 500)).toEqual(powerPlan(c, 'attack', ally, 'burst', 100, 500));
  expect(remaining(live, 'ann')).toEqual(remaining(c, 'ann'));
});

test.each([
  ['an unknown order', { kind: 'order', order: 'constructor' }],
  ['a spent push', { kind: 'order', order: 'press', spent: 2 }],
  ['a disruption spent too late', { kind: 'order', order: 'jam', spent: 4 }],
  ['a link to oneself', { link: { id: 'ann', t: 1, extra: 1 } }],
  ['an old link', { t: 5, link: { id: 'bob', t: 1, extra: 1 } }],
  ['a negative block', { jam: { id: 'bob', blocked: -1 } }],
  ['foreign actions', { kind: 'hit', actions: [{ id: 'ann', order: 'jump', delta: 1 }] }],
])('a save with %s is refused', (_name, fields) => {
  const c = siege();
  // `combatEvent` returns the logged object itself, so the fields assigned here end up in the log
  // that is checked.
  Object.assign(combatEvent(c, 'attack', c.attackers[0]!, null, 'burst', 1, '', ''), fields);
  expect(() => checkTactics(c, fail)).toThrow('unsound');
});

test('a review credits each order, link and disruption to its commander', () => {
  const [ann, ally] = [fighter('ann', 50), fighter('ally', 50)];
  const c = siege([ann, ally]);
  issue(c, commander('ann'), 'attack', 'press');
  issue(c, commander('bob'), 'defense', 'jam');
  const { amount, actions } = volleyPlan(c, 'attack', 100, 500);
  combatEvent(c, 'attack', ann, null, 'hit', amount, '', '').actions = actions;
  const disrupted = cast(c, ann, 2);
  const linked = cast(c, ally, 3);
  // Must come after the last logged event: the result is kept per combat object, and later entries
  // would not appear in it.
  const seen = review(c, 'ann');
  expect(seen).toMatchObject({
    side: 'attack',
    attack: { damage: 125 + disrupted.amount + linked.amount, links: 1, extra: 25 },
    defense: { blocked: 55 },
    personal: { orders: 1, net: 25, powers: 45, links: 1 },
    peak: { t: 3 },
  });
  // Bob's order let 45 of ann's 100 through, and the 55 blocked is his net effect.
  expect(review(c, 'bob').personal).toEqual({ orders: 1, net: 55, powers: 0, links: 0 });
  expect(review(c, 'ann')).toBe(seen);
});
