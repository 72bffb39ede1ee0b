import { grouped } from '../../../shared/typography.ts';
import type { Stock } from '../../snapshot.ts';
import {
  fortPrice,
  GIFT_STEP,
  hqPrice,
  MOST_MOVED,
  researchPrice,
  SHARES,
  STABILIZE_PRICE,
  TOP_FORT,
  TOP_HQ,
  TOP_LOGISTICS,
  TRADE_STEP,
  YIELD,
} from '../../social/rules.ts';
import { type Checks, optional, recordOf, shape, text, upTo, whole } from '../checks.ts';
import { DAY, dayAt, HOUR, isNewWeek, weekAt, weekday, WEEKS_IN_SEASON } from '../clock.ts';
import { line, whole as wholeField } from '../fields.ts';
import { SECTORS } from '../../ground/geometry.ts';
import { FULL_LANDS } from '../../ground/tarrowen.ts';
import { factsAt } from '../map/lands.ts';
import { landsOf } from '../map/territories.ts';
import { noteIncome } from '../overview/brief.ts';
import { charge, FIRST_GOLD, pay } from '../people/commanders.ts';
import { edit, insert, list, listBy, read, type Realm, remove, type Row, type World } from '../record.ts';
import { must } from '../refusal.ts';
import type { Orders, Scene, Turn } from '../subject.ts';
import { infectionOf, stabilize } from '../war/outbreak.ts';
import { type Alliance, hasPeople, members, relation } from './alliances.ts';
import { noteBy } from './chronicle.ts';
import { contribute, weightOf } from './contributions.ts';
import { isBoosted } from './government.ts';

/** What an alliance owns together, under its number. It stands apart from the alliance since it changes all the time. */
interface Treasury extends Row {
  gold: number;
  /** Units by resource. */
  reserve: Record<string, number>;
  /** Units that are too few to be divided, until there is one for everybody. */
  waiting?: Record<string, number>;
  /** 0 to 10. */
  logistics: number;
  /** Seasonal: finished levels, teams that the works under way need (0 without), teams that came. */
  relay: { level: number; required: number; work: number };
}

/** A commander's own resources, under the commander's number; people only. */
interface Holding extends Row {
  stock: Record<string, number>;
}

/** One hour's division of one kind, for alliances with people, who can read it. */
interface Payday extends Row {
  alliance: number;
  at: number;
  kind: string;
  treasury: number;
  /** For each eligible member, and what people got on top of it. */
  equal: number;
  bonuses: Record<string, number>;
}

/** An alliance has calmed the infection on the day before this number. */
export interface Relief extends Row {
  alliance: number;
}

export interface Tables {
  treasuries: Treasury;
  holdings: Holding;
  paydays: Payday;
  reliefs: Relief;
}

export const tables: Checks<Tables> = {
  treasuries: {
    gold: whole,
    reserve: recordOf(whole),
    waiting: optional(recordOf(whole)),
    logistics: upTo(TOP_LOGISTICS),
    relay: shape<Treasury['relay']>({ level: whole, required: whole, work: whole }),
  },
  holdings: { stock: recordOf(whole) },
  paydays: { alliance: whole, at: whole, kind: text, treasury: whole, equal: whole, bonuses: recordOf(whole) },
  reliefs: { alliance: whole },
};

/** What each level of a fortification adds to its land's base. */
const FORT_GAIN = 0.02;
/** Units of its resource that a land yields an hour, before the yield. */
export const BASE_STOCK = 30;
/** Lands beyond the full ones yield less and less: a hundred lands are worth six. */
const DECLINE = 5;
export const GOLD = 'or';
/** How long a payment is shown. */
const SHOWN = 6 * HOUR;
const LAST_CONTAINMENT_DAY = 5;

const EMPTY: Readonly<Treasury> = {
  id: 0,
  gold: 0,
  reserve: {},
  logistics: 0,
  relay: { level: 0, required: 0, work: 0 },
};

export const treasuryOf = (world: World, alliance: number): Readonly<Treasury> => world.treasuries[alliance] ?? EMPTY;

export const editTreasury = (world: World, alliance: number): Treasury =>
  world.treasuries[alliance]
    ? edit(world, 'treasuries', alliance)
    : insert(world, 'treasuries', { ...EMPTY, id: alliance, reserve: {}, relay: { ...EMPTY.relay } });

/** Gold for the common purse. */
export function fund(world: World, alliance: number, gold: number): void {
  if (gold > 0 && world.alliances[alliance]) editTreasury(world, alliance).gold += Math.floor(gold);
}

/** Takes gold out of the common purse, or refuses. */
export function spend(world: World, alliance: number, gold: number): void {
  const missing = gold - treasuryOf(world, alliance).gold;
  must(missing <= 0, `Il manque ${grouped(missing)} or au trésor.`);
  editTreasury(world, alliance).gold -= gold;
}

const holdingOf = (world: World, player: number): Readonly<Record<string, number>> =>
  world.holdings[player]?.stock ?? {};

const editHolding = (world: World, player: number): Record<string, number> =>
  (world.holdings[player] ? edit(world, 'holdings', player) : insert(world, 'holdings', { id: player, stock: {} }))
    .stock;

/** In the order in which they first came in. */
export const stockRows = (stock: Readonly<Record<string, number>>): Stock[] =>
  Object.entries(stock)
    .filter(([, amount]) => amount > 0)
    .map(([kind, amount]) => ({ kind, amount }));

export const ownStock = (world: World, player: number): Stock[] => stockRows(holdingOf(world, player));

/** Takes units of a resource out of a stock, or refuses. */
function take(stock: Record<string, number>, kind: string, amount: number): void {
  must(Object.hasOwn(stock, kind) && stock[kind]! >= amount, 'Il n’y a pas assez de cette ressource.');
  stock[kind]! -= amount;
  if (!stock[kind]) delete stock[kind];
}

const add = (stock: Record<string, number>, kind: string, amount: number): number =>
  (stock[kind] = (Object.hasOwn(stock, kind) ? stock[kind]! : 0) + amount);

// Income -------------------------------------------------------------------------------------------------------------

/** Percent of the lands' base that reaches the alliance, after the infection. */
export function yieldOf(world: World, { id, level }: Readonly<Alliance>, time: number): number {
  const { logistics, relay } = treasuryOf(world, id);
  const points =
    YIELD.hq * level +
    YIELD.logistics * logistics +
    YIELD.relay * relay.level +
    (isBoosted(world, time) ? YIELD.support : 0);
  return Math.round(points * (1 - infectionOf(world) / 100));
}

/** What an alliance's lands bring an hour, the richest first: whole numbers, gold under its own name. */
export function production(world: World, alliance: Readonly<Alliance>, time: number): Record<string, number> {
  const share = yieldOf(world, alliance, time) / 100;
  const lands = landsOf(world, alliance.id)
    .map(({ id, level }) => ({ ...factsAt(world, id), factor: 1 + FORT_GAIN * level }))
    .toSorted((a, b) => b.rate * b.factor - a.rate * a.factor || a.id - b.id);
  const sums: Record<string, number> = { [GOLD]: 0 };
  lands.forEach(({ resource, rate, factor }, n) => {
    const part = share * factor * Math.min(1, (FULL_LANDS / (n + 1)) ** DECLINE);
    add(sums, GOLD, part * rate);
    add(sums, resource, part * BASE_STOCK);
  });
  for (const [kind, amount] of Object.entries(sums)) sums[kind] = Math.round(amount);
  return sums;
}

/** Who shares in the income, with their weights. */
const eligible = ({ realm, world, time }: Scene, alliance: number): { id: number; person: boolean; weight: number }[] =>
  members(world, alliance)
    .map(({ id, account }) => ({ id, person: account > 0, weight: weightOf(realm, world, id, time) }))
    .filter(({ weight }) => weight > 0);

/**
 * Divides an hour's income, together with what was too little for everybody before. What resources simulated commanders
 * get, they use up at home.
 */
function divide(scene: Scene, alliance: Readonly<Alliance>): void {
  const { world, time } = scene;
  const heirs = eligible(scene, alliance.id);
  const total = heirs.reduce((sum, { weight }) => sum + weight, 0);
  const waiting = { ...treasuryOf(world, alliance.id).waiting };
  for (const [kind, produced] of Object.entries(production(world, alliance, time))) {
    const amount = produced + (waiting[kind] ?? 0);
    if (!amount) continue;
    const isGold = kind === GOLD;
    const equal = heirs.length ? Math.floor(((SHARES.equal / 100) * amount) / heirs.length) : 0;
    if (heirs.length && !equal) {
      waiting[kind] = amount;
      continue;
    }
    delete waiting[kind];
    const bonuses: Record<string, number> = {};
    let rest = amount;
    for (const { id, person, weight } of heirs) {
      const bonus = Math.floor(((SHARES.earned / 100) * amount * weight) / total);
      if (person) bonuses[id] = bonus;
      if (!equal && !bonus) continue;
      if (person) noteIncome(world, id, kind, equal + bonus);
      if (isGold) pay(world, id, equal + bonus);
      else if (person) add(editHolding(world, id), kind, equal + bonus);
      rest -= equal + bonus;
    }
    const treasury = editTreasury(world, alliance.id);
    if (isGold) treasury.gold += rest;
    else add(treasury.reserve, kind, rest);
    if (hasPeople(world, alliance.id)) {
      insert(world, 'paydays', { alliance: alliance.id, at: time, kind, treasury: rest, equal, bonuses });
    }
  }
  editTreasury(world, alliance.id).waiting = waiting;
}

export function hour(scene: Scene): void {
  const { realm, world, time } = scene;
  for (const { id, at } of list(world, 'paydays')) if (at <= time - SHOWN) remove(world, 'paydays', id);
  for (const alliance of list(world, 'alliances')) divide(scene, alliance);
  if (isNewWeek(realm, time) && weekAt(realm, time) % WEEKS_IN_SEASON === 0) closeRelays(world);
}

/** A relay lasts for a season. */
function closeRelays(world: World): void {
  for (const { id, relay } of list(world, 'treasuries')) {
    if (relay.level || relay.required) edit(world, 'treasuries', id).relay = { ...EMPTY.relay };
  }
}

/** The latest payments as one member may see them: their own part and the treasury's. */
export const payments = (world: World, alliance: number, player: number) =>
  listBy(world, 'paydays', 'alliance', alliance)
    .toReversed()
    .flatMap(({ at, kind, treasury, equal, bonuses }) => [
      ...(Object.hasOwn(bonuses, player) ? [{ time: at, player, equalPay: equal, bonus: bonuses[player]!, kind }] : []),
      { time: at, player: 0, equalPay: treasury, bonus: 0, kind },
    ]);

/** Lets go of what belonged to an alliance that is gone. */
export function close(world: World, alliance: number): void {
  remove(world, 'treasuries', alliance);
  for (const { id } of listBy(world, 'paydays', 'alliance', alliance)) remove(world, 'paydays', id);
}

export function mend({ world }: Scene): void {
  for (const { id } of list(world, 'treasuries')) if (!world.alliances[id]) close(world, id);
  for (const { id } of list(world, 'holdings')) if (!world.commanders[id]) remove(world, 'holdings', id);
}

// Orders -------------------------------------------------------------------------------------------------------------

/** The alliance of whoever gives the order, if their rank reaches this threshold of the charter. */
export function authorized({ world, me }: Turn, right: 'manage' | 'spend' | 'plan'): Readonly<Alliance> {
  const alliance = ownAlliance({ world, me });
  must(me.rank >= alliance.settings[right], `Réservé aux membres R${alliance.settings[right]} et plus.`);
  return alliance;
}

export function ownAlliance({ world, me }: Pick<Turn, 'world' | 'me'>): Readonly<Alliance> {
  const alliance = world.alliances[me.alliance];
  must(alliance, 'Rejoins d’abord une alliance.');
  return alliance;
}

/** Sales bring a tenth more while a trade treaty holds. */
const trades = (world: World, alliance: number): boolean =>
  alliance > 0 && list(world, 'alliances').some(({ id }) => relation(world, alliance, id) === 'trade');

const amount = wholeField(1, MOST_MOVED);
const kind = line(40, 1);
const worldDay = (realm: Realm, time: number): number => dayAt(realm, time) + 1;

/** What keeps alliances from calming the infection now; empty when nothing does. */
export function calmBlock({ realm, world, time }: Scene): string {
  if (weekday(realm, time) > LAST_CONTAINMENT_DAY) return 'La stabilisation attend le prochain confinement.';
  return world.reliefs[worldDay(realm, time)] ? 'Ce monde a déjà été stabilisé aujourd’hui.' : '';
}

export const orders: Orders = {
  'social.sell': {
    fields: { kind, amount },
    apply({ world, me }, order) {
      take(editHolding(world, me.id), order.kind, order.amount);
      pay(world, me.id, order.amount + (trades(world, me.alliance) ? Math.floor(order.amount / TRADE_STEP) : 0));
    },
  },
  'social.gift': {
    fields: { kind, amount },
    apply(turn, order) {
      const { world, me } = turn;
      const alliance = ownAlliance(turn);
      take(editHolding(world, me.id), order.kind, order.amount);
      add(editTreasury(world, alliance.id).reserve, order.kind, order.amount);
      contribute(turn, me.id, Math.floor(order.amount / GIFT_STEP));
    },
  },
  'social.donate': {
    fields: { amount },
    apply(turn, order) {
      const { world, me } = turn;
      const alliance = ownAlliance(turn);
      const isNew = me.account && turn.time < me.joined + DAY;
      const left = read(world, 'purses', me.id).gold - order.amount;
      must(!isNew || left < 0 || left >= FIRST_GOLD, `Le premier jour, garde ${FIRST_GOLD} or pour ta cité.`);
      charge(world, me.id, order.amount);
      fund(world, alliance.id, order.amount);
      contribute(turn, me.id, Math.floor(order.amount / GIFT_STEP));
    },
  },
  'social.upgrade': {
    fields: {},
    apply(turn) {
      const { world } = turn;
      const { id, level } = authorized(turn, 'spend');
      must(level < TOP_HQ, 'Le QG d’alliance est au niveau maximal.');
      spend(world, id, hqPrice(level));
      edit(world, 'alliances', id).level = level + 1;
      noteBy(turn, `Quartier général · niveau ${level + 1}`);
    },
  },
  'social.research': {
    fields: { kind },
    apply(turn, order) {
      const { world } = turn;
      const { id } = authorized(turn, 'spend');
      const { logistics } = treasuryOf(world, id);
      must(logistics < TOP_LOGISTICS, 'La logistique est au niveau maximal.');
      const row = editTreasury(world, id);
      take(row.reserve, order.kind, researchPrice(logistics));
      row.logistics = logistics + 1;
      noteBy(turn, `Logistique · niveau ${logistics + 1}`);
    },
  },
  'social.fortify': {
    fields: { id: wholeField(1, SECTORS) },
    apply(turn, { id: sector }) {
      const { world } = turn;
      const { id } = authorized(turn, 'spend');
      const { owner, level } = read(world, 'lands', sector);
      must(owner === id, 'Ce secteur n’est pas à ton alliance.');
      must(level < TOP_FORT, 'Ces fortifications sont au niveau maximal.');
      spend(world, id, fortPrice(level));
      edit(world, 'lands', sector).level = level + 1;
      noteBy(turn, `Fortifications du secteur ${sector} · niveau ${level + 1}`);
    },
  },
  'social.stabilize': {
    fields: {},
    apply(turn) {
      const { realm, world, time } = turn;
      const { id } = authorized(turn, 'spend');
      const block = calmBlock(turn);
      must(!block, block);
      spend(world, id, STABILIZE_PRICE);
      for (const relief of list(world, 'reliefs')) remove(world, 'reliefs', relief.id);
      insert(world, 'reliefs', { id: worldDay(realm, time), alliance: id });
      stabilize(turn);
      noteBy(turn, 'Infection stabilisée pour tout le monde');
    },
  },
};
