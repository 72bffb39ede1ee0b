import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import * as drone from '../drone/rules.ts';
import { day, owns } from '../../ground/lookups.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { projects } from '../construction-crews.ts';
import { isDue } from '../deadline.ts';
import * as heirlooms from '../heirlooms/rules.ts';
import { MAX_EXPERIENCE } from '../hero-mastery/tables.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import type { TimedTask } from '../timed-tasks.ts';
import {
  BATCH_SIZES,
  BOOK_XP,
  DRONE_PARTS,
  FAST_SECONDS,
  type Input,
  PRIZE,
  products,
  raw,
  type RawGood,
  RESERVE,
} from './tables.ts';

/** One order of the workshop; play seconds. Only the first batch of the queue runs. */
export interface FactoryBatch {
  /** Product index, 0 to 6. */
  i: number;
  /** 1, 3 or 5 units. */
  count: number;
  /** What was taken when it was ordered, zero amounts left out. */
  paid: Partial<Record<Input, number>>;
  start: number;
  end: number;
}

export interface FactoryRecord {
  alloy: number;
  cloth: number;
  cell: number;
  /** Mastery manuals. */
  books: number;
  /** The time reserve, in seconds. */
  seconds: number;
  /** Units completed over time. */
  made: number;
  /** Counts every change, so that a tap on an older view is refused. */
  revision: number;
  queue: FactoryBatch[];
  /** Calendar day of `done`, −1 before any delivery. */
  day: number;
  /** Market orders (0 to 2) delivered on that day. */
  done: number[];
}

interface FactoryQuote {
  paid: Partial<Record<Input, number>>;
  /** Products made inside the batch, the ordered one last. */
  steps: { i: number; n: number }[];
  duration: number;
  /** The workshop and the product's building stand. */
  ready: boolean;
  affordable: boolean;
}

export interface MarketOrder {
  day: number;
  /** Index of the order, and of the intermediate good that it asks for. */
  i: number;
  count: number;
  /** 0 reserve time, 1 recruitment tickets, 2 heirloom sparks. */
  prize: number;
  done: boolean;
}

export type FastKind =
  | 'build'
  | 'study'
  | 'training'
  | 'healing'
  | 'refining'
  | 'forging'
  | 'district'
  | 'drill'
  | 'prestige';

/** A running task that the time reserve can shorten. */
export interface FastTarget {
  kind: FastKind;
  j: TimedTask;
  id: string;
  /** Names the task at its present deadline. */
  key: string;
}

/** What orders and quotes read of a commander or of a seat's own record. */
type Maker = Pick<Commander, 'buildings' | 'food' | 'metal' | 'cores' | 'factory' | 'fastTimers'>;

export type Busy = Pick<
  Commander,
  'job' | 'otherJobs' | 'study' | 'training' | 'healing' | 'refining' | 'forging' | 'drills' | 'outskirts' | 'prestige'
>;

export function fresh(p: Pick<Commander, 'factory'>): FactoryRecord {
  return (p.factory ??= {
    alloy: 0,
    cloth: 0,
    cell: 0,
    books: 0,
    seconds: 0,
    made: 0,
    revision: 0,
    queue: [],
    day: -1,
    done: [],
  });
}

/** Batches that the queue can hold. */
export const capacity = (p: Pick<Commander, 'buildings'>): number =>
  Math.min(10, 2 + Math.floor(p.buildings.workshop / 2));

type Stock = Partial<Record<RawGood, number>>;

const isRaw = (input: string): input is RawGood => (raw as string[]).includes(input);

/** What a batch takes and makes: intermediates out of stock as far as it reaches, the rest from base resources. */
export function recipe(stock: Stock, product: number, count: number): Pick<FactoryQuote, 'paid' | 'steps'> {
  const paid: FactoryQuote['paid'] = {};
  const steps: FactoryQuote['steps'] = [];
  const take = (input: Input, n: number): void => {
    if (n > 0) paid[input] = (paid[input] ?? 0) + n;
  };
  const make = (i: number, n: number): void => {
    for (const [input, units] of Object.entries(products[i]![5]) as [Input, number][]) {
      if (!isRaw(input)) {
        take(input, n * units);
        continue;
      }
      const used = Math.min(stock[input] ?? 0, n * units);
      take(input, used);
      if (used < n * units) make(raw.indexOf(input), n * units - used);
    }
    steps.push({ i, n });
  };
  make(product, count);
  return { paid, steps };
}

/** The workshop and the product's own building stand. Intermediates made on the way need no building. */
export function open(p: Pick<Commander, 'buildings'>, product: number): boolean {
  const [, , building, level] = products[product]!;
  return p.buildings.workshop > 0 && p.buildings[building] >= level;
}

export const isBatch = (product: number, count: number): boolean =>
  isWhole(product, 0, products.length - 1) && BATCH_SIZES.includes(count);

export function quote(p: Maker, product: number, count: number): FactoryQuote | null {
  if (!isBatch(product, count)) return null;
  const stock: Partial<FactoryRecord> = p.factory ?? {};
  const { paid, steps } = recipe(stock, product, count);
  const work = steps.reduce((sum, { i, n }) => sum + products[i]![4] * n, 0);
  return {
    paid,
    steps,
    duration: p.fastTimers ? FAST_WAIT : Math.ceil(work / (1 + 0.04 * p.buildings.workshop)),
    ready: open(p, product),
    affordable: entries(paid).every(([input, n]) => n <= (isRaw(input) ? (stock[input] ?? 0) : p[input])),
  };
}

export const entries = (paid: FactoryBatch['paid']): [Input, number][] => Object.entries(paid) as [Input, number][];

/** Takes a payment (−1) or gives it back (1). */
function move(p: Commander, paid: FactoryBatch['paid'], sign: 1 | -1): void {
  for (const [input, n] of entries(paid)) {
    if (isRaw(input)) p.factory[input] += sign * n;
    else p[input] += sign * n;
  }
}

/** Delivers every due batch, in queue order. */
export function finish(p: Commander, now: number): void {
  const factory = p.factory;
  while (factory?.queue[0] && isDue(factory.queue[0], now)) {
    const { i, count } = factory.queue.shift()!;
    deliver(p, i, count);
    factory.made += count;
    factory.revision++;
  }
}

function deliver(p: Commander, product: number, count: number): void {
  switch (product) {
    case 3:
      p.factory.seconds += RESERVE * count;
      break;
    case 4:
      drone.fresh(p);
      p.drone!.parts += DRONE_PARTS * count;
      break;
    case 5:
      p.tickets += count;
      break;
    case 6:
      p.factory.books += count;
      break;
    default:
      p.factory[raw[product]!] += count;
  }
}

/** The day's three market orders; `clock` is calendar time. */
export function requests(p: Pick<Commander, 'factory'>, clock: number): MarketOrder[] {
  const today = day({ clock });
  return raw.map((_, i) => ({
    day: today,
    i,
    count: 2 + ((today + i) % 3),
    prize: (today + 2 * i) % 3,
    done: p.factory?.day === today && p.factory.done.includes(i),
  }));
}

/** The running tasks that the time reserve can shorten. */
export function tasks(p: Busy): FastTarget[] {
  const found: FastTarget[] = [];
  const add = (kind: FastKind, task: TimedTask | null | undefined, id = ''): void => {
    if (task) found.push({ kind, j: task, id, key: [kind, id, task.start, task.end].join(':') });
  };
  for (const job of projects(p)) add('build', job, job.id);
  add('study', p.study, p.study?.id);
  add('training', p.training);
  add('healing', p.healing);
  add('refining', p.refining);
  add('forging', p.forging);
  add('district', p.outskirts?.job, String(p.outskirts?.job?.site));
  for (const drill of p.drills) add('drill', drill, drill.id);
  add('prestige', p.prestige?.job);
  return found;
}

/** Mastery points that one manual gives a hero. */
export const bookXP = (p: Pick<Commander, 'heroes' | 'experience'>, hero: string): number =>
  owns(p, hero) ? Math.min(BOOK_XP, MAX_EXPERIENCE - (p.experience[hero] ?? 0)) : 0;

type Services = Pick<EngineServices, 'complete' | 'report'>;

export type FactoryOrder = Order<
  'factoryMake' | 'factoryCancel' | 'factoryTrade' | 'factoryBook' | 'factoryGive' | 'factoryFast'
>;

export function order(w: World, p: Commander, command: FactoryOrder, services: Services): boolean {
  const factory = fresh(p);
  if (command.revision !== factory.revision || !apply(w, p, command, services)) return false;
  factory.revision++;
  return true;
}

function apply(w: World, p: Commander, command: FactoryOrder, services: Services): boolean {
  switch (command.type) {
    case 'factoryMake':
      return make(w, p, command.index, command.count);
    case 'factoryCancel':
      return isWhole(command.index, 1, p.factory.queue.length - 1) && cancel(p, command.index);
    case 'factoryTrade':
      return trade(w, p, command.index, command.day);
    case 'factoryBook':
      return study(p, command.id);
    case 'factoryFast':
      return hurry(w, p, command.id, command.seconds, services);
    case 'factoryGive':
      return give(w, p, command.id, command.tile, services);
  }
}

function make(w: World, p: Commander, product: number, count: number): boolean {
  const { queue } = p.factory;
  const offer = quote(p, product, count);
  if (!offer?.ready || !offer.affordable || queue.length >= capacity(p)) return false;
  const start = queue.at(-1)?.end ?? w.time;
  move(p, offer.paid, -1);
  queue.push({ i: product, count, paid: offer.paid, start, end: start + offer.duration });
  return true;
}

/** Calls off a waiting batch: its payment comes back, the batches behind it move up. */
function cancel(p: Commander, index: number): boolean {
  const { queue } = p.factory;
  const batch = queue.splice(index, 1)[0]!;
  move(p, batch.paid, 1);
  for (const later of queue.slice(index)) {
    later.start -= batch.end - batch.start;
    later.end -= batch.end - batch.start;
  }
  return true;
}

function trade(w: World, p: Commander, index: number, seen: number): boolean {
  const { factory } = p;
  const wanted = requests(p, w.clock)[index];
  if (!wanted || wanted.day !== seen || wanted.done || !(p.buildings.market > 0)) return false;
  const good = raw[wanted.i]!;
  if (factory[good] < wanted.count) return false;
  if (factory.day !== wanted.day) {
    factory.day = wanted.day;
    factory.done = [];
  }
  factory[good] -= wanted.count;
  factory.done.push(wanted.i);
  if (wanted.prize === 0) factory.seconds += PRIZE.seconds;
  else if (wanted.prize === 1) p.tickets += PRIZE.tickets;
  else heirlooms.fresh(p).dust += PRIZE.sparks;
  return true;
}

function study(p: Commander, hero: string): boolean {
  const gain = bookXP(p, hero);
  if (gain <= 0 || p.factory.books < 1) return false;
  p.factory.books--;
  p.experience[hero] = (p.experience[hero] ?? 0) + gain;
  return true;
}

/** Shortens a running task with the time reserve. */
function hurry(w: World, p: Commander, key: string, seconds: number, services: Services): boolean {
  const task = tasks(p).find((target) => target.key === key)?.j;
  if (!task || !FAST_SECONDS.includes(seconds)) return false;
  const spent = Math.min(p.factory.seconds, seconds, Math.ceil(task.end - w.time));
  if (spent < 1) return false;
  p.factory.seconds -= spent;
  task.end = Math.max(w.time, task.end - spent);
  services.complete(w, p, w.time);
  return true;
}

/** Gives an ally a manual or three minutes of the reserve. */
function give(w: World, p: Commander, kind: string, tile: number, services: Services): boolean {
  const friend = w.players.find((q) => q.home === tile);
  if (!friend || friend.id === p.id || !p.alliance || friend.alliance !== p.alliance) return false;
  if (kind !== 'books' && kind !== 'seconds') return false;
  const amount = kind === 'books' ? 1 : RESERVE;
  if (p.factory[kind] < amount) return false;
  const receiver = fresh(friend);
  p.factory[kind] -= amount;
  receiver[kind] += amount;
  receiver.revision++;
  const [fr, en] =
    kind === 'books'
      ? ['Manuel reçu', 'Manual received']
      : [`${RESERVE / 60} minutes reçues`, `${RESERVE / 60} minutes received`];
  services.report(w, friend, `${p.name} · ${fr}`, `${p.name} · ${en}`);
  return true;
}
