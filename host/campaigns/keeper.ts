/**
 * Keeps the campaigns: wakes one when its first player comes, on the thread with the least to do, and lets it sleep when
 * the last one has left. A transport only needs `enter` and the visit that it answers.
 */
import type { FastifyBaseLogger } from 'fastify';
import { randomInt } from 'node:crypto';
import { Worker } from 'node:worker_threads';
import type { Delivery } from '../../front/realm/city/books.ts';
import type { CityWish } from '../../front/realm/city/city.ts';
import { allowances } from '../allowance.ts';
import type { Report } from '../front/cities/hall.ts';
import type { Seat, Store } from '../store/store.ts';
import type { Dealt, FromThread, ToThread } from './thread-messages.ts';

/** Where a campaign's copies lie. */
export interface Shelf extends Pick<Store, 'copies' | 'setAside' | 'setFault'> {
  save(campaign: string, world: Uint8Array, good: boolean, report?: Report): void;
}

/** A connection, as the keeper sees it. */
export interface Guest {
  /** `asked` is how often this guest had asked, with or without an order, when the frame was written. */
  show(frame: string, asked: number): void;
  /** The campaign went away; a new visit finds it again. */
  interrupt(): void;
  /** No new visit will help. */
  refuse(text: string): void;
  /** What a city inside the main front answers to a wish. */
  hear?(dealt: Dealt): void;
}

export interface Visit {
  /** An order with an id counts once, however often it comes. Who is not paced asks with it, perhaps for a whole frame. */
  order(raw: unknown, id?: string, whole?: boolean): void;
  /** Asks for the next frame at once, or for a whole one. */
  ask(whole: boolean): void;
  /** A stuck line gets no frames; the first one afterwards tells everything since. */
  rest(on: boolean): void;
  leave(): void;
  /** Only in a city inside the main front: what comes home, a wish, and whether it was stored with its copy. */
  receive(delivery: Delivery): void;
  deal(wish: CityWish, delivery: Delivery): void;
  decide(done: boolean): void;
}

/** How somebody plays. */
interface Manner {
  /** Gets frames in the game's rhythm; otherwise only one for each time he asks. */
  paced: boolean;
  /** The campaign is a city inside the main front, and its copies lie here. */
  city?: Shelf;
}

export interface Keeper {
  /** The visit is there before the guest hears that it leads nowhere. */
  enter(seat: Seat, name: string, guest: Guest, manner?: Manner): Visit;
  /** For the operator. */
  state(): {
    campaigns: number;
    /** Pages that play. */
    connections: number;
    saveError: boolean;
    /** Threads that give no sign of life. */
    stuck: number;
  };
  /** Stores every campaign and ends the threads. */
  stop(): Promise<void>;
}

/** What the keeper needs of a thread. */
export interface Player {
  postMessage(message: ToThread): void;
  on(event: 'message', listener: (message: FromThread) => void): unknown;
  on(event: 'error', listener: (error: unknown) => void): unknown;
  on(event: 'exit', listener: () => void): unknown;
  terminate(): unknown;
}

const startPlayer = (): Player =>
  new Worker(new URL('../thread.mjs', import.meta.url), { workerData: { file: './campaigns/thread.ts' } });

interface Thread {
  worker: Player;
  campaigns: Set<Campaign>;
  /** Beats missed in a row; null before the first one. */
  silent: number | null;
}

interface Campaign {
  id: string;
  shelf: Shelf;
  thread: Thread;
  visitors: Set<number>;
  /** While the campaign falls asleep: what to do once it sleeps. */
  onceAsleep: (() => void)[] | null;
}

const UNLOADABLE =
  'Cette campagne ne peut pas être chargée. Préviens l’administrateur du serveur. / This campaign cannot be loaded. Tell the server’s administrator.';
const FULL = 'Cette campagne n’a plus de place. / This campaign has no free seat.';

/** A campaign whose rules throw errors again and again is closed for a while. */
const FALLS = { most: 5, perSecond: 1 / 120 };
/** After so many falls since its last good copy it goes on from that one. */
const RELAPSES = 2;
/** Threads are counted this often, ms, and given up after so many silent beats. */
const BEAT = 1000;
const MOST_SILENT = 15;
/** Stopping gives up on campaigns that do not answer, ms. */
const LAST_SAVES = 15_000;
/** How often the last copy of a sleeping campaign is offered again to a full disk, ms. */
const RETRY = 5000;
const SEEDS = 2 ** 32;

export function startKeeper(
  store: Shelf,
  threadLimit: number,
  log: FastifyBaseLogger,
  start: () => Player = startPlayer,
): Keeper {
  const threads = new Set<Thread>();
  const awake = new Map<string, Campaign>();
  const visitors = new Map<number, { campaign: Campaign; guest: Guest }>();
  /** Last copies of sleeping campaigns that the disk refused. */
  const unsaved = new Map<string, { shelf: Shelf; world: Uint8Array; good: boolean; report?: Report }>();
  const falls = allowances(FALLS);
  /** Falls of campaigns since their last good copy. */
  const relapses = new Map<string, number>();
  const saveErrors = new Set<string>();
  let visits = 0;
  let stopping = false;

  const tell = ({ thread }: Campaign, message: ToThread) => thread.worker.postMessage(message);

  function startThread(): Thread {
    const thread: Thread = { worker: start(), campaigns: new Set(), silent: null };
    thread.worker.on('message', (message) => {
      thread.silent = 0;
      if (message.type !== 'beat') hear(message);
    });
    thread.worker.on('error', (error) => lose(thread, String(error)));
    thread.worker.on('exit', () => lose(thread, 'the thread ended'));
    threads.add(thread);
    return thread;
  }

  /** Its campaigns wake elsewhere when their players come back. */
  function lose(thread: Thread, error: string): void {
    if (!threads.delete(thread)) return;
    void thread.worker.terminate();
    for (const campaign of thread.campaigns) fallen(campaign, error);
  }

  const watch = setInterval(() => {
    for (const thread of threads)
      if (thread.silent !== null && ++thread.silent > MOST_SILENT) lose(thread, 'the thread gave no sign of life');
  }, BEAT);

  function wake(id: string, city?: Shelf): Campaign {
    const [idlest] = [...threads].sort((a, b) => a.campaigns.size - b.campaigns.size);
    const thread = idlest && (!idlest.campaigns.size || threads.size >= threadLimit) ? idlest : startThread();
    const shelf = city ?? store;
    const campaign: Campaign = { id, shelf, thread, visitors: new Set(), onceAsleep: null };
    const copies = shelf.copies(id);
    if (unsaved.has(id)) copies.unshift(unsaved.get(id)!.world);
    const wentBack = copies.length > 1 && (relapses.get(id) ?? 0) >= RELAPSES;
    if (wentBack) {
      log.error({ campaign: id }, 'campaign falls again and again; it goes on from its last good copy');
      attempt(id, () => shelf.setAside(id, 'its rules threw errors in play'));
      copies.splice(0, copies.length - 1);
    }
    thread.campaigns.add(campaign);
    awake.set(id, campaign);
    tell(campaign, { type: 'wake', campaign: id, copies, seed: randomInt(SEEDS), city: !!city, wentBack });
    if (copies.length) log.debug({ campaign: id }, 'campaign wakes');
    else log.info({ campaign: id }, 'new campaign');
    return campaign;
  }

  function sleep(campaign: Campaign): void {
    if (campaign.onceAsleep) return;
    campaign.onceAsleep = [];
    tell(campaign, { type: 'sleep', campaign: campaign.id });
  }

  function forget(campaign: Campaign): void {
    awake.delete(campaign.id);
    campaign.thread.campaigns.delete(campaign);
    for (const next of campaign.onceAsleep ?? []) next();
  }

  function hear(message: Exclude<FromThread, { type: 'beat' }>): void {
    if (message.type === 'frame') return visitors.get(message.visitor)?.guest.show(message.frame, message.asked);
    if (message.type === 'full') return visitors.get(message.visitor)?.guest.refuse(FULL);
    if (message.type === 'dealt') return visitors.get(message.visitor)?.guest.hear?.(message.dealt);
    const campaign = awake.get(message.campaign);
    if (!campaign) return;
    if (message.type === 'fallen') {
      if (message.loading) unloadable(campaign, message.error);
      else fallen(campaign, message.error);
      return;
    }
    if (message.type === 'faulty') {
      log.error(
        { campaign: campaign.id, error: message.error },
        'newest copy set aside; campaign goes on from the last good one',
      );
      attempt(campaign.id, () => campaign.shelf.setAside(campaign.id, message.error));
      return;
    }
    const { world, good, fault, last, report } = message;
    const { shelf } = campaign;
    const stored = attempt(campaign.id, () => shelf.save(campaign.id, world, good, report), fault);
    if (stored) unsaved.delete(campaign.id);
    if (stored && good) relapses.delete(campaign.id);
    if (!last) return tell(campaign, { type: 'stored', campaign: campaign.id, ok: stored && !fault });
    if (!stored) unsaved.set(campaign.id, { shelf, world, good, report });
    log.debug({ campaign: campaign.id }, 'campaign sleeps');
    forget(campaign);
  }

  /** Writes to the store. The log hears of a campaign's first failure and of its end, not of every try. */
  function attempt(id: string, write: () => void, fault: string | null = null): boolean {
    let error = fault;
    let done = true;
    try {
      write();
    } catch (failure) {
      error = String(failure);
      done = false;
    }
    if (error && !saveErrors.has(id))
      log.error({ campaign: id, error }, 'campaign not saved; its last good copy stays');
    if (!error && saveErrors.has(id)) log.warn({ campaign: id }, 'campaign saved again');
    if (error) saveErrors.add(id);
    else saveErrors.delete(id);
    return done;
  }

  // The first player need not wait for the rules to load.
  startThread();

  const retry = setInterval(() => {
    for (const id of unsaved.keys()) if (!awake.has(id)) saveLate(id);
  }, RETRY);

  function saveLate(id: string): void {
    const { shelf, world, good, report } = unsaved.get(id)!;
    if (attempt(id, () => shelf.save(id, world, good, report))) unsaved.delete(id);
  }

  function unloadable(campaign: Campaign, error: string): void {
    log.error({ campaign: campaign.id, error }, 'campaign does not load; its stored copy stays as it is');
    attempt(campaign.id, () => campaign.shelf.setFault(campaign.id, error));
    for (const visitor of campaign.visitors) visitors.get(visitor)!.guest.refuse(UNLOADABLE);
    forget(campaign);
  }

  /**
   * The rules threw an error in play. The players come back by themselves and find the last stored copy; newcomers are
   * led elsewhere until a good one follows.
   */
  function fallen(campaign: Campaign, error: string): void {
    log.error({ campaign: campaign.id, error }, 'campaign fell; its last good copy stays');
    falls(campaign.id).spend();
    relapses.set(campaign.id, (relapses.get(campaign.id) ?? 0) + 1);
    attempt(campaign.id, () => campaign.shelf.setFault(campaign.id, error));
    for (const visitor of campaign.visitors) visitors.get(visitor)!.guest.interrupt();
    forget(campaign);
  }

  function enter(seat: Seat, name: string, guest: Guest, { paced, city }: Manner = { paced: true }): Visit {
    const visitor = ++visits;
    let gone = false;
    /** What is said before the campaign, which is falling asleep, has woken again. */
    const early: ToThread[] = [];

    const turnAway = (tell: () => void) => queueMicrotask(() => !gone && tell());
    const comeIn = () => {
      if (gone) return;
      if (stopping) return turnAway(() => guest.interrupt());
      if (falls(seat.campaign).left() < 1) return turnAway(() => guest.refuse(UNLOADABLE));
      let campaign: Campaign;
      try {
        campaign = awake.get(seat.campaign) ?? wake(seat.campaign, city);
      } catch (error) {
        log.error({ campaign: seat.campaign, error: String(error) }, 'stored campaign cannot be read');
        return turnAway(() => guest.interrupt());
      }
      campaign.visitors.add(visitor);
      visitors.set(visitor, { campaign, guest });
      tell(campaign, { type: 'enter', campaign: campaign.id, visitor, seat: seat.id, name, paced });
      for (const message of early.splice(0)) tell(campaign, message);
    };
    const say = (message: ToThread) => {
      const place = visitors.get(visitor);
      if (place) tell(place.campaign, message);
      else if (!gone) early.push(message);
    };

    const asleepSoon = awake.get(seat.campaign)?.onceAsleep;
    if (asleepSoon) asleepSoon.push(comeIn);
    else comeIn();

    return {
      order: (raw, id, whole) => say({ type: 'order', visitor, raw, id, whole }),
      ask: (whole) => say({ type: 'ask', visitor, whole }),
      rest: (on) => say({ type: 'rest', visitor, on }),
      leave() {
        gone = true;
        say({ type: 'leave', visitor });
        const campaign = visitors.get(visitor)?.campaign;
        visitors.delete(visitor);
        campaign?.visitors.delete(visitor);
        if (campaign && !campaign.visitors.size && awake.get(campaign.id) === campaign) sleep(campaign);
      },
      receive: (delivery) => say({ type: 'receive', visitor, delivery }),
      deal: (wish, delivery) => say({ type: 'deal', visitor, wish, delivery }),
      decide(done) {
        // A newer copy than the one that the disk refused is stored.
        if (done) unsaved.delete(seat.campaign);
        say({ type: 'decide', visitor, done });
      },
    };
  }

  return {
    enter,
    state: () => ({
      campaigns: awake.size,
      // Who hears of wishes is the strategic side, in a city that is awake.
      connections: [...visitors.values()].filter(({ guest }) => !guest.hear).length,
      saveError: saveErrors.size > 0,
      stuck: [...threads].filter(({ silent }) => silent !== null && silent > MOST_SILENT / 3).length,
    }),
    async stop() {
      stopping = true;
      const asleep = Promise.all(
        [...awake.values()].map(
          (campaign) =>
            new Promise<void>((resolve) => {
              sleep(campaign);
              campaign.onceAsleep!.push(resolve);
            }),
        ),
      );
      await Promise.race([asleep, new Promise((resolve) => setTimeout(resolve, LAST_SAVES))]);
      if (awake.size) log.fatal({ campaigns: [...awake.keys()] }, 'stopped with campaigns that did not answer');
      clearInterval(retry);
      clearInterval(watch);
      for (const id of unsaved.keys()) saveLate(id);
      if (unsaved.size) log.fatal({ campaigns: [...unsaved.keys()] }, 'stopped without storing what happened last');
      const players = [...threads].map(({ worker }) => worker);
      threads.clear();
      await Promise.all(players.map((player) => player.terminate()));
    },
  };
}
