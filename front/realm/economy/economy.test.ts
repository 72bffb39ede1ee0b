/*
 * Plays days of the economy through a commander's orders and page, then checks how an
 * administrator's content is judged and merged with the standard. The helper merchant prepares a
 * rich commander and short calls; the scenarios send an order, repeat it and look at what the
 * purse and the page make of it. Orders depend on the time passed before them, so the steps of a
 * test cannot be moved freely.
 */
import { expect, test } from 'vitest';
import type { ActionRequest } from '../../snapshot.ts';
import { found } from '../alliance/alliances.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { type Play, testRealm } from '../fixture.ts';
import { edit, editGame } from '../record.ts';
import { changesTo, withChanges } from './changes.ts';
import { balance, contentOf, contentRevision, faultOf, STANDARD } from './content.ts';

/** Maud with gold, and short ways to play her day. */
function merchant() {
  const play = testRealm();
  const world = play.realm.worlds[1]!;
  const me = play.realm.common.seats[1]!.commanders[1]!;
  // Plenty of gold, so that a refusal comes from the rule in question and not from an empty purse.
  edit(world, 'purses', me).gold = 5000;
  const economy = () => play.see().economy!;
  const purse = () => ({ ...world.purses[me] });
  /** Empty when accepted. */
  const tries = (action: string, fields: object = {}): string => {
    const answer = play.send({ action, ...fields } as ActionRequest);
    return 'refused' in answer ? answer.refused : '';
  };
  const does = (action: string, fields: object = {}): void => expect(tries(action, fields), action).toBe('');
  /** What a button of today's page carries. */
  const today = () => ({ season: economy().season, day: economy().day });
  // Taken just before an order. A purchase changes the revision, so a quote kept from earlier
  // plays the old page.
  const quote = () => ({ stamp: economy().supplies!.stamp, revision: economy().supplies!.revision });
  return { ...play, play, world, me, economy, purse, tries, does, today, quote };
}

/**
 * Takes the first route `count` times. The standard rest is 10 minutes, so 11 let the next sortie
 * start, and the troop is ready again after the last one.
 */
function sorties({ pass }: Pick<Play, 'pass'>, does: (action: string, fields: object) => void, count: number): void {
  for (let n = 0; n < count; n++) {
    does('economy.mission', { id: 0 });
    pass(11 * MINUTE);
  }
}

test('a day’s contract and orders are paid once, and the next day brings new ones', () => {
  const { play, economy, purse, tries, does, today } = merchant();
  const stamp = today();
  const before = purse().gold;
  does('economy.start', { id: 0, ...stamp });
  expect(tries('economy.start', { id: 1, ...stamp })).not.toBe('');
  const mission = economy().missions[0]!;
  does('economy.mission', { id: 0 });
  expect(purse().gold).toBe(before! - STANDARD.difficulties[0]!.cost + mission.gold);
  expect(tries('economy.mission', { id: 0 })).toMatch('repose');
  expect(tries('economy.finish', { id: 0, ...stamp })).toMatch('pas encore');
  play.pass(11 * MINUTE);
  // Five sorties in all: enough for the contract's goal of 4 and the first order's goal of 2, and
  // the fifth opens the first talent rank.
  sorties(play, does, 4);

  const { relic } = economy().board.event;
  for (const [action, id] of [
    ['economy.finish', 0],
    ['economy.order', 0],
  ] as const) {
    const held = purse();
    does(action, { id, ...stamp });
    const paid = purse();
    expect(paid.gold).toBeGreaterThan(held.gold!);
    expect(tries(action, { id, ...stamp })).toMatch('déjà');
    expect(purse()).toEqual(paid);
  }
  expect(economy()).toMatchObject({ relics: [relic], total: 5, rank: 1, board: { done: true, claimed: [0] } });

  play.pass(DAY);
  // Contract, claims and activity start afresh, while relics and the count of sorties stay.
  expect(economy()).toMatchObject({
    day: stamp.day + 1,
    relics: [relic],
    total: 5,
    board: { done: false, choice: null, claimed: [] },
    field: { activity: 0 },
  });
  expect(tries('economy.start', { id: 0, ...stamp })).toMatch('terminée');
});

test('gifts, purchases and chests: an old page, a second tap and another price get nothing', () => {
  const { play, economy, purse, tries, does, quote, world, me } = merchant();
  const first = quote();
  does('economy.loginGift', first);
  expect(tries('economy.loginGift', first)).toMatch('déjà');
  expect(tries('economy.loginGift', quote())).toMatch('déjà');
  expect(economy().supplies).toMatchObject({ index: 0, claimed: true, items: { build: { count: 1 } } });

  // A missed day costs nothing.
  play.pass(2 * DAY);
  // Two days have passed but the index moved by one: gifts advance with claims, not with the
  // calendar.
  expect(economy().supplies).toMatchObject({ index: 1, claimed: false });

  const offer = economy().supplies!.stock.find(({ key }) => key === 'daily-epic')!;
  const order = { id: offer.key, price: offer.price, guild: 0, ...quote() };
  const { gold } = purse();
  expect(tries('economy.buyItem', { ...order, price: 1 })).toMatch('prix');
  does('economy.buyItem', order);
  expect(tries('economy.buyItem', order)).toMatch('inventaire a changé');
  // The standard sells one epic chest here, so a fresh quote gets past the revision and meets the
  // limit.
  expect(tries('economy.buyItem', { ...order, ...quote() })).toBe('Épuisé');
  expect(purse().gold).toBe(gold! - offer.price);

  const { tickets } = play.see().world!.city!;
  const open = { id: 'epic', ...quote() };
  does('economy.useItem', open);
  expect(tries('economy.useItem', open)).not.toBe('');
  expect(tries('economy.useItem', { ...open, ...quote() })).toMatch('pas cet objet');
  expect(purse().gold).toBe(gold! - offer.price + STANDARD.chests.epic.gold);
  expect(play.see().world!.city!.tickets).toBe(tickets + STANDARD.chests.epic.tickets);

  // The kit finds no hero in this city: it stays in the bag.
  expect(tries('economy.useItem', { id: 'module', target: 'x', ...quote() })).toMatch('conservé');
  expect(economy().supplies!.items.module!.count).toBe(1);

  const food = economy().goods![0]!;
  // The count of earlier deliveries goes with the order: after one delivery the same request is
  // out of date, although the limit of 5 is not reached.
  const delivery = { id: 'food', stamp: food.stamp, price: food.price, used: food.used };
  const stock = play.see().world!.city!.food;
  does('economy.orderGoods', delivery);
  expect(tries('economy.orderGoods', delivery)).toMatch('déjà été livré');
  expect(play.see().world!.city!.food).toBe(stock + food.amount);

  // An alliance's offer: a quarter goes to its purse.
  const scene = { ...play, world, time: play.env.now, secret: play.env.secret, nameTaken: () => false, subjects: [] };
  const { id: guild } = found(scene, me, 'Les Lanternes', '🏮');
  const whistle = { id: 'guild-build', price: 24, ...quote() };
  expect(tries('economy.buyItem', { ...whistle, guild: 0 })).toMatch('alliance');
  does('economy.buyItem', { ...whistle, guild });
  // Of the 24 gold paid, 24 / 4 = 6 reach the alliance.
  expect(world.treasuries[guild]!.gold).toBe(6);
  expect(tries('economy.buyItem', { id: 'guild-epic', price: 200, guild, ...quote() })).toBe('QG d’alliance 5 requis');
});

test('the pass: chests open once, stars also for levels reached before, and a season’s end leaves them', () => {
  const { play, economy, purse, tries, does } = merchant();
  // The season's last day, when the pass counts twice for whoever is behind.
  editGame(play.realm).start -= 41 * DAY;
  sorties(play, does, 4);
  // Four sorties at double count give 4 × 2 = 8 XP, which reaches two levels and so two chests.
  expect(economy()).toMatchObject({ day: 41, xp: 8, catchup: true });
  const [one, two] = economy().chests!;
  const { gold } = purse();
  expect(tries('economy.openChest', { ids: [one!.id, one!.id] })).not.toBe('');
  // One bad id refuses the whole list: the first chest is still closed and opens in the next step.
  expect(tries('economy.openChest', { ids: [one!.id, '1-60'] })).not.toBe('');
  does('economy.openChest', { ids: [one!.id] });
  expect(tries('economy.openChest', { ids: [one!.id] })).toMatch('déjà');
  expect(purse().gold).toBe(gold! + 20);

  const premium = { id: 'pass', season: 1, cents: economy().offers.find(({ id }) => id === 'pass')!.cents };
  does('economy.buy', premium);
  expect(tries('economy.buy', premium)).toMatch('déjà');
  // This star belongs to the first chest, opened before the pass was bought; the second chest
  // keeps its own until it is opened.
  expect(economy()).toMatchObject({ stars: 1, premium: true, spent: premium.cents });
  expect(economy().themes.map(({ id }) => id)).toEqual(['ember', 'dawn']);
  does('economy.theme', { id: 'dawn' });
  const study = { id: 'trails', season: 1, day: 41, price: 40 };
  does('economy.study', study);
  // The first rank cost 40 and the second costs 110, so the repeated price gives the old page
  // away.
  expect(tries('economy.study', study)).toMatch('prix');

  play.pass(DAY);
  // Day 41 is followed by season 2: the pass and its XP start again, while stars, theme and the
  // count of sorties remain.
  expect(economy()).toMatchObject({ season: 2, xp: 0, level: 0, premium: false, stars: 1, theme: 'dawn', total: 4 });
  expect(economy().field.studies[0]!.rank).toBe(0);
  // `two` was read before the purchase and shows no star; the waiting chest carries the one that
  // the pass gave it.
  expect(economy().chests).toEqual([{ ...two, stars: 1 }]);
  does('economy.openChest', { ids: [two!.id] });
  expect(economy()).toMatchObject({ stars: 2, chests: [] });
});

test('cartography takes its time, talents a day', () => {
  const { play, economy, tries, does, world, me } = merchant();
  expect(economy().projects[0]!.reason).toBe('Laboratoire niv. 1 requis');
  edit(world, 'cities', me).note.buildings.lab = 1;
  does('economy.build', { id: 'tech' });
  expect(tries('economy.build', { id: 'tech' })).toMatch('en cours');
  const { gold } = economy().missions[0]!;
  play.pass(HOUR);
  expect(economy()).toMatchObject({ levels: { tech: 1 }, project: null });
  expect(economy().missions[0]!.gold).toBe(gold + 1);

  expect(tries('economy.talent', { id: 0 })).toMatch('5 sorties');
  sorties(play, does, 5);
  does('economy.talent', { id: 2 });
  // Talent 2 at rank 1 takes one minute off the rest: 10 becomes 9.
  expect(economy().field.minutes).toBe(STANDARD.rest - 1);
  expect(tries('economy.talent', { id: 0 })).toMatch('moins d’un jour');
  // Accepted right after a change of talent, because the two have separate waits.
  does('economy.role', { id: 2 });
  play.pass(DAY);
  does('economy.talent', { id: 0 });
});

/**
 * An item may be in the stock twice, for everyone and for alliances: `build` costs 30 in one row
 * and 24 in the other, so the id alone is not enough.
 */
const offer = ({ stock }: typeof STANDARD, item: string, group = false) =>
  stock.find((entry) => entry.id === item && entry.group === group)!;

test('an administrator’s economy is checked before it counts', () => {
  const { realm, env } = testRealm();
  expect(faultOf(STANDARD)).toBe('');
  const changed = (change: (content: typeof STANDARD) => void): typeof STANDARD => {
    const copy = structuredClone(STANDARD);
    change(copy);
    return copy;
  };
  // Each change breaks one rule. The epic chest priced at 60 also holds 60 gold, and equal is
  // already too much.
  const wrong: [(content: typeof STANDARD) => void, string][] = [
    [(c) => (c.rest = 0), 'rest'],
    [(c) => (c.routes[2]!.gold = 1.5), 'routes.2.gold'],
    [(c) => void c.orders.pop(), 'orders.2'],
    [(c) => (offer(c, 'epic').price = 60), 'vaut plus'],
    [(c) => (offer(c, 'build', true).price = 25), 'divisible'],
    [(c) => Object.assign(c, { more: 1 }), 'inconnu'],
  ];
  for (const [change, why] of wrong) expect(faultOf(changed(change))).toMatch(why);
  const cheaper = JSON.stringify(changed((c) => (c.goods[0]!.price = 10)));
  balance(realm, env.now, 0, cheaper);
  expect(contentRevision(realm)).toBe(1);
  // Saved under the id `food` and not under its position, and nothing else of the content is kept.
  expect(realm.common.balances[1]!.changes).toEqual({ 'goods.food.price': 10 });
  expect(JSON.stringify(contentOf(realm))).toBe(cheaper);
  expect(() => balance(realm, env.now, 0, cheaper)).toThrow('autre version');
  expect(() => balance(realm, env.now, 1, '{')).toThrow('JSON');
});

test('an administrator’s prices stay when the game changes its own, as long as gold buys no more gold', () => {
  const before = structuredClone(STANDARD);
  const set = structuredClone(before);
  offer(set, 'build').price = 33;
  set.chests.common.gold = 70;
  offer(set, 'common').price = 75;
  const changes = changesTo(set, before);
  expect(changes).toEqual({ 'stock.build.price': 33, 'chests.common.gold': 70, 'stock.common.price': 75 });

  const later = structuredClone(before);
  later.rest = 8;
  // A new row at the front moves every position in the stock; the changes must still find theirs
  // by id.
  later.stock.unshift({ ...offer(later, 'build'), id: 'food' as 'build' });
  const isSound = (content: typeof STANDARD) => offer(content, 'common').price > content.chests.common.gold;
  const merged = withChanges(later, changes, isSound);
  // Together they fit, since 75 is more than 70, though 70 gold at the standard price of 23 would
  // not.
  expect(merged.refused).toEqual([]);
  const prices = (content: typeof STANDARD) => ['build', 'common'].map((item) => offer(content, item).price);
  expect([merged.content.rest, ...prices(merged.content)]).toEqual([8, 33, 75]);

  // A rule that this price breaks; the chest goes with it, the rest stays.
  const stricter = withChanges(later, changes, (content) => isSound(content) && offer(content, 'common').price < 60);
  // The price of 75 breaks the limit of 60, and 70 gold does not fit the standard price of 23, so
  // a second pass takes neither. The 33 for `build` fits by itself in the first pass.
  expect(stricter.refused.toSorted()).toEqual(['chests.common', 'stock.common']);
  expect(prices(stricter.content)).toEqual([33, offer(before, 'common').price]);
});
