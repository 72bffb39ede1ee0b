/**
 * Goods fly home as gold does: stocks into the tab that leads to the city, and what was bought for oneself into the link to
 * the inventory.
 */
import { CRATE } from '../../shared/city-numbers.ts';
import { isCalm } from '../../shared/drawing/calm.ts';
import { label, middle, pop, type Spot, toss } from '../frame/gain.ts';
import { DEPOT, HARVEST } from '../ground/encounters.ts';
import { grouped } from '../kit/markup.ts';
import type { ActionRequest, MarketGood, StateSnapshot } from '../snapshot.ts';
import { stow } from './gift.ts';
import { chest, sign } from './markup.ts';

type Goods = Partial<Record<MarketGood['id'], number>>;

const SIGNS: Record<MarketGood['id'], string> = {
  food: sign('food', 'goods'),
  metal: sign('metal', 'goods'),
  cores: sign('cores', 'goods'),
  tickets: chest('goods'),
};
/** The most pictures of one kind. */
const MOST = 5;

/** What an order brings to the city at once. */
function stocks({ action, id }: ActionRequest, economy: StateSnapshot['economy']): Goods {
  if (action === 'world.depot') return DEPOT;
  if (action === 'world.harvest') return HARVEST;
  if (action === 'economy.useItem' && id === 'ration') return CRATE;
  const good = action === 'economy.orderGoods' && economy?.goods?.find((entry) => entry.id === id);
  return good ? { [good.id]: good.amount } : {};
}

/** Called once the page shows what an order has brought; `economy` is the one before it. */
export function bringHome(order: ActionRequest, economy: StateSnapshot['economy']): void {
  if (document.querySelector('dialog[open]')) return;
  if (order.action === 'economy.buyItem') return stow(String(order.id));
  const tab = document.querySelector('.vd-rail [href="#city"] .vd-icon');
  if (!tab) return;
  const { x, y } = middle(tab);
  // Beside a rail that stands upright, above one that lies below the page.
  const isBelow = y > 0.8 * innerHeight;
  bring(stocks(order, economy), { x, y }, isBelow ? { x: 8, y: y - 76 } : { x: x + 34, y: y - 18 }, () => pop(tab));
}

/** Handfuls of goods on their way, and their amounts where they land. */
export function bring(goods: Goods, to: Spot, told: Spot, landed?: () => void): void {
  const list = Object.entries(goods) as [MarketGood['id'], number][];
  if (!list.length) return;
  const words = list.map(([id, amount]) => `${SIGNS[id]}+${grouped(amount)}`);
  if (isCalm()) return label(words, told);
  // All kinds mixed, as out of one hand.
  const pictures = Array.from({ length: MOST }, (_, i) =>
    list.filter(([, amount]) => i < amount).map(([id]) => SIGNS[id]),
  ).flat();
  toss(pictures, to, {}, (left) => {
    if (left === pictures.length - 1) label(words, told);
    landed?.();
  });
}
