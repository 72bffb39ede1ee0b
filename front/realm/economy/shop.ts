/*
 * Keeps each commander's bag of items and purchases, shows it with the shop, and carries out the
 * orders that change it. Reading goes through `bagOf`, which brings a stored bag up to the current
 * day without writing, and writing through `editBag`, which also raises the revision. The page
 * gets a stamp of day and prices together with that revision; supply orders send both back and are
 * refused when either has moved on. Orders make their checks before they change anything, then pay
 * in or out through purse, alliance fund, city or venture. Simulated commanders buy through the
 * same order as people.
 */
import { inTurn } from '../../../shared/arithmetic.ts';
import { reason } from '../../economy/rules.ts';
import { ALLIANCE_SHARE, RECEIPTS, STAR_COLORS } from '../../economy/tables.ts';
import type { EconomyState, MarketGood, SupplyCatalogue, SupplyOffer } from '../../snapshot.ts';
import { fund } from '../alliance/treasury.ts';
import { type Checks, listOf, recordOf, shape, text, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { DAY, dayAt, dayStart } from '../clock.ts';
import { exact, optional, whole as wholeField } from '../fields.ts';
import { charge, pay } from '../people/commanders.ts';
import { edit, insert, read, type Realm, remember, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Habit, Orders, Scene, Turn } from '../subject.ts';
import { contentOf, contentRevision, type ItemId } from './content.ts';
import {
  CALENDAR,
  CHESTS,
  describe,
  FIRST_THEME,
  GOODS,
  type Item,
  OFFERS,
  STAR_THEMES,
  type Theme,
  TOOLS,
} from './tables.ts';
import { editVenture, seasonAt, type Venture, ventureOf } from './ventures.ts';

/** What a commander owns and has bought, under the commander's number; made with the first thing. */
interface Bag extends Row {
  /** Grows with every gift, purchase and use, so that an old page or a second tap is noticed. */
  revision: number;
  items: Record<string, number>;
  /** Gifts taken in all, and the day of the last one, counted from 1. */
  gifts: number;
  /**
   * Stored as the day plus one, so that 0 can mean no gift yet: a gift on day 0 is kept as 1.
   */
  gift: number;
  /** Purchases of this day, counted from the game's first, by offer. */
  day: number;
  /**
   * Supplies count under prefixed keys such as `daily-epic` and `guild-epic`, goods under their
   * bare id such as `food`, so one record serves both without mixing their limits.
   */
  used: Record<string, number>;
  /** Latest purchases for gold, the newest first. */
  bought: Purchase[];
  /** Simulated purchases that last, and the end of the monthly one. */
  owned: string[];
  /**
   * A moment on the same clock as `time`; the monthly offer is owned while this lies ahead, so 0
   * means not owned.
   */
  until: number;
  receipts: Receipt[];
  /**
   * Total in cents. It keeps growing after old receipts are cut from the list, so it can't be
   * recomputed from them.
   */
  spent: number;
}

type Purchase = NonNullable<EconomyState['orders']>[number];
type Receipt = EconomyState['receipts'][number];

export interface Tables {
  bags: Bag;
}

export const tables: Checks<Tables> = {
  bags: {
    revision: whole,
    items: recordOf(whole),
    gifts: whole,
    gift: whole,
    day: whole,
    used: recordOf(whole),
    bought: listOf(shape<Purchase>({ at: whole, item: text, price: whole })),
    owned: listOf(text),
    until: whole,
    receipts: listOf(shape<Receipt>({ season: whole, item: text, cents: whole })),
    spent: whole,
  },
};

/** Purchases that are remembered. */
const PURCHASES = 12;
/**
 * A fixed span of thirty days from the purchase, whatever the calendar month.
 */
const MONTH = 30 * DAY;

/**
 * Its nested objects and lists are shared by every commander without a bag, so they must not be
 * changed in place; `editBag` clones them first.
 */
const EMPTY: Readonly<Bag> = {
  id: 0,
  revision: 0,
  items: {},
  gifts: 0,
  gift: 0,
  day: 0,
  used: {},
  bought: [],
  owned: [],
  until: 0,
  receipts: [],
  spent: 0,
};

/**
 * Gives the bag as it stands today without storing anything. A commander without a row gets an
 * empty one, and counts of another day are dropped from the copy, so daily limits reopen without a
 * task at midnight.
 */
function bagOf({ realm, world, time }: Scene, player: number): Readonly<Bag> {
  const row = world.bags[player] ?? { ...EMPTY, id: player };
  const day = dayAt(realm, time);
  return row.day === day ? row : { ...row, day, used: {} };
}

/** The bag, to be changed at once. Whatever the page showed before is outdated. */
function editBag(scene: Scene, player: number): Bag {
  const { world } = scene;
  // The clone separates nested records from the stored row and from `EMPTY`. Taking it from
  // `bagOf` also means that the new day and its emptied `used` are stored with the first change of
  // the day.
  const now = structuredClone(bagOf(scene, player));
  const row = world.bags[player] ? Object.assign(edit(world, 'bags', player), now) : insert(world, 'bags', now);
  // Each call adds one, so an order should edit the bag once and go on with the row it got.
  row.revision += 1;
  return row;
}

/** All items in the order of the inventory. */
const itemsOf = (realm: Realm): Readonly<Record<ItemId, Item>> =>
  remember(realm.common, 'items', ['balances'], () => {
    const { chests } = contentOf(realm);
    // `contents` is what marks a chest: `shop` and `economy.useItem` tell chests from tools by its
    // presence.
    const chest = (id: keyof typeof CHESTS): Item => ({
      name: CHESTS[id],
      description: describe(chests[id]),
      contents: chests[id],
    });
    return { ...TOOLS, common: chest('common'), rare: chest('rare'), epic: chest('epic') };
  });

/**
 * A count of 0 leaves no entry behind, while a negative one takes away without stopping at zero.
 */
const add = (items: Record<string, number>, id: string, count: number): void => {
  if (count) items[id] = (items[id] ?? 0) + count;
};

// What is on offer ----------------------------------------------------------------------------------------------------

/** Says on which day and with which prices an offer was seen. */
const stampOf = ({ realm, time }: Scene): string => `${dayAt(realm, time)}-${contentRevision(realm)}`;

function stockOf(scene: Scene, { used }: Readonly<Bag>): SupplyOffer[] {
  return contentOf(scene.realm).stock.map(({ id, group, level, limit, price }) => {
    // The same id can stand in both shops, so the prefix gives each its own limit and lets an
    // order name exactly one of them.
    const key = `${group ? 'guild' : 'daily'}-${id}`;
    return { key, id, group, level, limit, used: used[key] ?? 0, price };
  });
}

/**
 * Each good carries its own stamp, the general one with its id added, for example `12-3-food` on
 * day 12 with content revision 3.
 */
const goodsOf = (scene: Scene, { used }: Readonly<Bag>): MarketGood[] =>
  contentOf(scene.realm).goods.map(({ id, amount, price, limit }) => ({
    id,
    name: GOODS[id],
    amount,
    price,
    limit,
    used: used[id] ?? 0,
    stamp: `${stampOf(scene)}-${id}`,
  }));

function guildOf(world: World, alliance: number): SupplyCatalogue['guild'] {
  const row = world.alliances[alliance];
  return row ? { id: row.id, name: row.name, level: row.level } : null;
}

/** Banners that somebody can raise: the first one, those of their stars, those of their purchases. */
function themesOf({ time }: Scene, { stars }: Readonly<Venture>, { owned, until }: Readonly<Bag>): Theme[] {
  // The monthly purchase is not listed in `owned`; its banner is open only while `until` lies
  // ahead.
  const isOwned = (id: string): boolean => owned.includes(id) || (id === 'month' && until > time);
  return [
    FIRST_THEME,
    ...STAR_THEMES.filter((_, i) => stars >= STAR_COLORS[i]!),
    ...Object.entries(OFFERS).flatMap(([id, { name, hue }]) => (isOwned(id) ? [{ id, name, hue }] : [])),
  ];
}

/**
 * Ownership comes from three places: the pass from the venture, where it lapses with the season,
 * the month from its end, and the others from the lasting list.
 */
const offersOf = (
  { realm, time }: Scene,
  { premium }: Readonly<Venture>,
  { owned, until }: Readonly<Bag>,
): EconomyState['offers'] =>
  contentOf(realm).offers.map(({ id, cents }) => ({
    id,
    cents,
    ...OFFERS[id]!,
    owned: id === 'pass' ? premium : id === 'month' ? until > time : owned.includes(id),
  }));

/** Everything about the inventory and the shop. */
export function shop(turn: Turn) {
  const { realm, world, me, time } = turn;
  const bag = bagOf(turn, me.id);
  const venture = ventureOf(turn, me.id);
  const claimed = bag.gift === dayAt(realm, time) + 1;
  return {
    themes: themesOf(turn, venture, bag),
    theme: venture.theme,
    supplies: {
      items: Object.fromEntries(
        Object.entries(itemsOf(realm)).map(([id, { name, description, contents }]) => [
          id,
          { name, description, count: bag.items[id] ?? 0, chest: !!contents },
        ]),
      ),
      calendar: [...CALENDAR],
      index: (bag.gifts - (claimed ? 1 : 0)) % CALENDAR.length,
      claimed,
      resetAt: dayStart(realm, time) + DAY,
      stock: stockOf(turn, bag),
      guild: guildOf(world, me.alliance),
      stamp: stampOf(turn),
      revision: bag.revision,
    },
    until: bag.until,
    offers: offersOf(turn, venture, bag),
    goods: goodsOf(turn, bag),
    orders: bag.bought,
    receipts: bag.receipts,
    spent: bag.spent,
  } satisfies Partial<EconomyState>;
}

// Orders --------------------------------------------------------------------------------------------------------------

const quote = { stamp: exact(60), revision: wholeField() };

/** The commander must have seen today's offers, and their bag as it is. */
function mustBeCurrent(turn: Turn, { stamp, revision }: { stamp: string; revision: number }): void {
  must(stamp === stampOf(turn), 'Les offres ont changé. Vérifie-les, puis recommence.');
  must(revision === bagOf(turn, turn.me.id).revision, 'Ton inventaire a changé. Vérifie-le, puis recommence.');
}

/**
 * The caller must have made sure that the item is there, as the count isn't checked here. An entry
 * that reaches 0 is removed.
 */
function takeItem(turn: Turn, id: string): Bag {
  const own = editBag(turn, turn.me.id);
  add(own.items, id, -1);
  if (!own.items[id]) delete own.items[id];
  return own;
}

/** Notes a purchase for gold: its limit counts for the day, whatever the alliance. */
function note(turn: Turn, item: string, price: number): Bag {
  const own = editBag(turn, turn.me.id);
  add(own.used, item, 1);
  own.bought = [{ at: turn.time, item, price }, ...own.bought].slice(0, PURCHASES);
  return own;
}

export const orders: Orders = {
  'economy.theme': {
    fields: { id: exact(20) },
    apply(turn, { id }) {
      const { me } = turn;
      // Checked against the banners open now, so an id that the page offered earlier can still be
      // refused.
      const open = themesOf(turn, ventureOf(turn, me.id), bagOf(turn, me.id));
      must(
        open.some((theme) => theme.id === id),
        'Cette bannière n’est pas encore à toi.',
      );
      editVenture(turn, me.id).theme = id;
    },
  },
  'economy.loginGift': {
    fields: quote,
    apply(turn, seen) {
      const { realm, me, time } = turn;
      const today = dayAt(realm, time) + 1;
      must(bagOf(turn, me.id).gift !== today, 'Tu as déjà reçu le cadeau du jour.');
      mustBeCurrent(turn, seen);
      const own = editBag(turn, me.id);
      // The gift is chosen by the count before it grows: the first one uses index 0. Once claimed,
      // `shop` subtracts one again to point at the gift just received.
      add(own.items, inTurn(CALENDAR, own.gifts), 1);
      own.gifts += 1;
      own.gift = today;
    },
  },
  'economy.useItem': {
    fields: { id: exact(20), target: optional(exact(200)), ...quote },
    // Refuses an outdated page or a missing item. A chest needs nothing more and gives null; a
    // tool is handed on with its target, if it has one.
    ask(turn, { id, target, ...seen }) {
      mustBeCurrent(turn, seen);
      const items = itemsOf(turn.realm);
      must(Object.hasOwn(items, id) && bagOf(turn, turn.me.id).items[id], 'Tu n’as pas cet objet.');
      if (items[id as ItemId].contents) return null;
      return { item: target ? { id, target } : { id } };
    },
    // Takes the item for chests and tools alike, then unpacks a chest. With the first standard's
    // epic chest, one module goes into the bag, 60 gold into the purse and 2 tickets to the city.
    apply(turn, { id }) {
      const { realm, world, me } = turn;
      const own = takeItem(turn, id);
      const { contents } = itemsOf(realm)[id as ItemId];
      if (!contents) return;
      add(own.items, 'ration', contents.ration);
      add(own.items, 'module', contents.module);
      pay(world, me.id, contents.gold);
      if (contents.tickets) sendHome(world, me.id, { goods: { tickets: contents.tickets } });
    },
  },
  'economy.buyItem': {
    fields: { id: exact(40), price: wholeField(), guild: wholeField(), ...quote },
    apply(turn, { id, price, guild, ...seen }) {
      const { world, me } = turn;
      mustBeCurrent(turn, seen);
      const offer = stockOf(turn, bagOf(turn, me.id)).find(({ key }) => key === id);
      must(offer && offer.price === price, 'Cette offre a changé. Vérifie son prix.');
      const own = guildOf(world, me.alliance);
      // The page says which alliance it showed, 0 for daily offers, so that a commander who has
      // since moved doesn't pay into another fund. Without an alliance 0 matches here too, and the
      // decision falls to `reason`.
      must(guild === (offer.group ? (own?.id ?? 0) : 0), 'Tu as changé d’alliance. Vérifie l’offre.');
      const why = reason(offer, own, read(world, 'purses', me.id).gold);
      must(!why, why);
      charge(world, me.id, price);
      if (offer.group) fund(world, guild, price / ALLIANCE_SHARE);
      // The limit counts under the full key, the item under its plain id: `guild-epic` uses up the
      // alliance offer but adds an `epic`.
      add(note(turn, id, price).items, offer.id, 1);
    },
  },
  'economy.orderGoods': {
    fields: { id: exact(20), stamp: exact(60), price: wholeField(), used: wholeField() },
    apply(turn, { id, stamp, price, used }) {
      const { world, me } = turn;
      const good = goodsOf(turn, bagOf(turn, me.id)).find((entry) => entry.id === id);
      must(good && good.stamp === stamp && good.price === price, 'Cette offre a changé. Vérifie son prix.');
      must(good.used < good.limit, 'Ce stock est épuisé pour aujourd’hui.');
      // This order carries no bag revision; the count seen by the page takes its place. If a page
      // saw 1 and the first tap made it 2, the second tap stops here, while purchases of other
      // goods don't disturb it.
      must(good.used === used, 'Cet achat a déjà été livré. Vérifie le stock restant.');
      charge(world, me.id, price);
      note(turn, id, price);
      sendHome(world, me.id, { goods: { [good.id]: good.amount } });
    },
  },
  'economy.buy': {
    fields: { id: exact(20), season: wholeField(), cents: wholeField() },
    apply(turn, { id, season, cents }) {
      const { realm, me, time } = turn;
      const offer = offersOf(turn, ventureOf(turn, me.id), bagOf(turn, me.id)).find((entry) => entry.id === id);
      must(offer, 'Cette offre n’existe pas.');
      must(!offer.owned, 'Tu as déjà cette offre.');
      must(season === seasonAt(realm, time) && cents === offer.cents, 'Cette offre a changé. Vérifie son prix.');
      // No purse is charged: the purchase is simulated and leaves only its effects, a receipt and
      // the sum in cents.
      const own = editBag(turn, me.id);
      // Starting from now loses no days, since an offer that still runs was refused above as
      // owned.
      if (id === 'month') own.until = time + MONTH;
      else if (id === 'pass') {
        // Levels opened before the purchase get their star now: with three of them in `opened`,
        // three stars are added.
        const venture = editVenture(turn, me.id);
        venture.premium = true;
        // Chests that are still closed bring their star when they are opened.
        venture.stars += venture.opened.length;
      } else own.owned.push(id);
      own.receipts = [{ season, item: id, cents }, ...own.receipts].slice(0, RECEIPTS);
      own.spent += cents;
    },
  },
};

/** Gold that simulated commanders keep when they shop. */
const SAVINGS = 250;

/** They spend what they save, first in their alliance's shop, which fills its purse. */
export const habits: readonly Habit[] = [
  {
    weight: {
      industrial: 10,
      collaborative: 8,
      intensive: 8,
      regular: 9,
      scientist: 9,
      conqueror: 10,
      casual: 9,
      explorer: 8,
    },
    choose(turn) {
      const { world, me } = turn;
      const own = guildOf(world, me.alliance);
      const bag = bagOf(turn, me.id);
      // Can be negative. Passing this instead of the real gold makes `reason` judge as if the
      // savings were gone: a purse of 400 counts as 150.
      const spare = read(world, 'purses', me.id).gold - SAVINGS;
      // Searches from the end, so the order of the stock decides: alliance offers are tried first
      // only as long as they stand after the daily ones.
      const offer = stockOf(turn, bag).findLast((entry) => !reason(entry, own, spare));
      if (!offer) return null;
      const { key: id, price, group } = offer;
      // The assertion holds only if `reason` refuses alliance offers when there is no alliance.
      const guild = group ? own!.id : 0;
      return { action: 'economy.buyItem', id, price, guild, stamp: stampOf(turn), revision: bag.revision };
    },
  },
];
