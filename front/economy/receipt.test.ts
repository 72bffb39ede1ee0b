/*
 * Pins the words and orders of the economy pages: waits and prices, the question before a
 * purchase, the receipt after it, and the markup of shop and bag. Most tests take the leader's
 * snapshot, overwrite the few values they count with, and compare whole sentences, so a changed
 * word fails here too.
 */
import { expect, it } from 'vitest';
import { HOUR, MINUTE } from '../../shared/milliseconds.ts';
import { prepare } from '../shell/confirmations.ts';
import { snapshotOf } from '../fixture.ts';
import { duration, money } from './markup.ts';
import { render } from './panel.ts';
import { purchaseQuestion, supplyReceipt } from './receipt.ts';

it('says how long a wait is, and what a simulation would cost', () => {
  // The edges of rounding: a past end is held at 0, 59,999 ms still counts in seconds, and 61,000
  // ms has begun its second minute.
  expect([-5, 59_999, 60_000, 61_000].map((left) => duration(1000 + left, 1000))).toEqual([
    '0 s',
    '60 s',
    '1 min',
    '2 min',
  ]);
  expect([30, 90].map((minutes) => duration(minutes * MINUTE, 0, HOUR))).toEqual(['1 h', '2 h']);
  expect(money(499)).toBe('4,99 $ CA');
});

it('asks before gold is spent, with the alliance’s part, and tells what came', () => {
  const { economy } = snapshotOf('leader');
  const guild = economy!.supplies!.stock.find(({ group }) => group)!;
  guild.price = 30;
  const buy = { action: 'economy.buyItem', id: guild.key };
  expect(purchaseQuestion(economy, buy, 100)).toBe(
    'Acheter Coffre de route pour 30 or ? Il te restera 70 or. Ton alliance recevra 7.5 or.',
  );
  expect(supplyReceipt(economy, buy)).toBe('Livré dans ton inventaire · Coffre de route');
  // With supplies at hand, an unknown key means the offer is gone and gives false; without
  // supplies, as in the last check, there is nothing to say and the result is undefined.
  expect(supplyReceipt(economy, { action: 'economy.buyItem', id: 'daily-gone' })).toBe(false);
  expect(supplyReceipt(economy, { action: 'economy.useItem', id: 'common' })).toBe('Reçu · 25 or');
  expect(supplyReceipt({ ...economy!, supplies: undefined }, buy)).toBeUndefined();
});

it('asks about a delivery with plain numbers, and orders only what is still offered', () => {
  const s = snapshotOf('leader');
  const good = s.economy!.goods![0]!;
  Object.assign(good, { name: 'Vivres', amount: 2000, price: 20 });
  const buy = { action: 'economy.orderGoods', id: good.id };
  expect(purchaseQuestion(s.economy, buy, 1520)).toBe(
    'Acheter 2000 × Vivres pour 20 or ? Après cet achat, il te restera 1500 or.',
  );
  expect(prepare(s, buy)?.order).toEqual(buy);
  expect(prepare(s, { ...buy, id: 'gone' })).toBeNull();
});

it('names what was bought of the day’s offers', () => {
  const s = snapshotOf('leader');
  const { name } = s.economy!.supplies!.items.build!;
  // The key has a prefix that the item lacks; the receipts strip it to find the name. The shop's
  // markup holds all pages at once, so the text is there without choosing one.
  s.economy!.orders = [{ at: 0, item: 'daily-build', price: 20 }];
  expect(render(s, 'shop')).toContain(`1 × ${name}`);
});

it('opens all chests with one button, each once', () => {
  const s = snapshotOf('leader');
  s.economy!.chests = [1, 2, 3].map((level) => ({
    id: `1-${level}`,
    season: 1,
    level,
    gold: 20,
    stars: level < 3 ? 1 : 0,
    opened: false,
  }));
  const html = render(s, 'inventory');
  expect(html).toContain('Tout ouvrir (3)');
  // The comma list matches only the shared button, as each single one carries one id. Three chests
  // of 20 gold make 60, and levels 1 and 2 bring the two stars.
  const ids = /data-ids="(1-1,1-2,1-3)"/.exec(html)![1];
  expect(prepare(s, { action: 'economy.openChest', ids })).toEqual({
    order: { action: 'economy.openChest', ids: ['1-1', '1-2', '1-3'] },
    receipt: 'Reçu · +60 or · +2 étoiles',
  });
});
