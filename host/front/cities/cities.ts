/**
 * The cities inside the main front: the second transport beside the phones' socket, and the way between each city and the
 * strategic world around it. Threads play the cities; what passes between the two sides is stored in one piece.
 */
import { randomBytes } from 'node:crypto';
import { migrate } from '../../../classic/frontier/engine/migrate.ts';
import type { World } from '../../../classic/frontier/ground/records.ts';
import * as books from '../../../front/realm/city/books.ts';
import type { CityAnswer, CityWish } from '../../../front/realm/city/city.ts';
import { HQ_MERIT } from '../../../front/realm/city/city.ts';
import type { Realm } from '../../../front/realm/realm.ts';
import { MINUTE } from '../../../shared/milliseconds.ts';
import { allowances } from '../../allowance.ts';
import type { Guest, Keeper, Shelf, Visit } from '../../campaigns/keeper.ts';
import type { Dealt } from '../../campaigns/thread-messages.ts';
import { pack, unpack } from '../../store/packing.ts';
import type { Seat, Store } from '../../store/store.ts';
import { digestOf } from '../private-codes.ts';
import { Refusal, UNSAVED } from '../refusal.ts';
import type { Request } from '../rows.ts';
import type { Copies } from './copies.ts';
import { emigrate } from './emigration.ts';
import { SEAT } from './hall.ts';

/** What a city did for an order. It stands still until it hears what became of that order. */
export interface GrantedWish {
  answer: CityAnswer;
  /** Notes on the strategic side what the city has taken in; part of the order's changes. */
  book(): void;
  /** Writes the city's copy; part of the order's transaction. */
  write(): void;
  done(): void;
  undo(): void;
}

export interface Cities {
  /** What an order of the strategic world wants of a city. */
  ask(world: number, commander: number, wish: CityWish): Promise<GrantedWish | { refused: string }>;
  /** Tells the awake cities what is new for them. Everything that they hear of must be stored. */
  deliver(): void;
  /** A request of a city's page; answers a frame as JSON text. */
  visit(account: number, request: CityFields): Promise<string>;
  stop(): void;
}

type CityFields = Readonly<Record<string, unknown>>;

/** The strategic side, as the cities see it. */
export interface Surroundings {
  realm(): Realm;
  /** The game's clock. */
  time(): number;
  /** Stores what changed in the worlds, together with what `also` writes; false when nothing of it was stored. */
  save(request?: Request, also?: () => void): boolean;
  isAnswered(request: Request): boolean;
}

/** The page's connection is broken as far as it can tell: it comes back and sends again what was not answered. */
export class Interrupted extends Error {}

type ClassicStore = Pick<Store, 'seatOf' | 'copies' | 'endSeat'>;

interface Page {
  visit: Visit;
  /** Number of the last frame. */
  seq: number;
  /** How often it has asked, and how often it had when the last frame was written. */
  asked: number;
  answered: number;
  used: number;
  /** The request that waits for a frame. */
  waiting: { resolve(frame: string): void; reject(error: Error): void } | null;
}

interface Town {
  city: books.City;
  /** Keeps the city awake and talks for the strategic side. */
  steward: Visit;
  pages: Map<string, Page>;
  /** Last request of a page, or last wish. */
  used: number;
  fighting: boolean;
  /** What the city was told last. */
  told: unknown;
  dealing: ((dealt: Dealt) => void) | null;
}

/** A city falls asleep when nobody asked for it this long, ms. */
const AWAKE = 5 * MINUTE;
const SWEEP = 15_000;
/** A page gives up a request after 20 s. */
const PATIENCE = 15_000;
const MOST_PAGES = 8;
/** When the disk has refused a city's copies for this long, it takes no more orders that would be lost, ms. */
const UNSTORED = 4000;
/** Codes of classic cities that an account may try. */
const GUESSES = { most: 10, perSecond: 1 / 60 };

const AWAY = 'Ta cité ne répond pas. Réessaie dans un instant.';

export function openCities(
  keeper: Keeper,
  copies: Copies,
  { realm, time, save, isAnswered }: Surroundings,
  /** Where commanders of classic campaigns may come from. */
  classic?: ClassicStore,
): Cities {
  const towns = new Map<string, Town>();
  const guesses = allowances(GUESSES);
  /** Since when the disk refuses a city's copies. */
  const unstored = new Map<string, number>();

  const shelf: Shelf = {
    copies: (id) => copies.of(id),
    setAside: copies.setAside,
    setFault: copies.setFault,
    save(id, world, good, report) {
      const city = books.cityNamed(realm(), id);
      // The game began anew meanwhile.
      if (!city) return;
      if (report) {
        const town = towns.get(id);
        if (town) town.fighting = report.fighting;
        books.hearOf(realm(), city, report.note, time(), report.parcel);
        if (good) books.arrived(realm(), city, report.parcel);
      }
      if (save(undefined, () => copies.save(id, world, good))) return void unstored.delete(id);
      if (!unstored.has(id)) unstored.set(id, performance.now());
      throw new Error('The city was not stored.');
    },
  };

  function enter(city: books.City, guest: Guest): Visit {
    return keeper.enter({ id: SEAT, campaign: city.id }, city.name, guest, { paced: false, city: shelf });
  }

  function townOf(city: books.City): Town {
    const known = towns.get(city.id);
    if (known) return known;
    const leave = (refused: string) => {
      if (towns.get(city.id) === town) towns.delete(city.id);
      town.dealing?.({ refused });
      steward.leave();
    };
    const steward = enter(city, {
      show() {},
      interrupt: () => leave(AWAY),
      refuse: leave,
      hear: (dealt) => town.dealing?.(dealt),
    });
    const town: Town = {
      city,
      steward,
      pages: new Map(),
      used: performance.now(),
      fighting: false,
      told: null,
      dealing: null,
    };
    towns.set(city.id, town);
    tell(town);
    return town;
  }

  function tell(town: Town): void {
    const delivery = books.deliveryFor(realm(), town.city);
    if (delivery === town.told) return;
    town.told = delivery;
    town.steward.receive(delivery);
  }

  function pageOf(town: Town, stream: string): Page {
    const known = town.pages.get(stream);
    if (known) return known;
    if (town.pages.size >= MOST_PAGES) {
      const [idlest] = [...town.pages].reduce((a, b) => (b[1].used < a[1].used ? b : a));
      leavePage(town, idlest);
    }
    const end = (error: Error) => {
      if (town.pages.get(stream) === page) town.pages.delete(stream);
      page.waiting?.reject(error);
      visit.leave();
    };
    const visit = enter(town.city, {
      show(frame, asked) {
        page.seq = Number(/"seq":(\d+)/.exec(frame)![1]);
        page.answered = asked;
        // It answers an earlier question, whose page has given up: it knows nothing of the order that waits.
        if (asked < page.asked) return;
        page.waiting?.resolve(frame);
        page.waiting = null;
      },
      interrupt: () => end(new Interrupted()),
      refuse: (text) => end(new Refusal(text, 503)),
    });
    const page: Page = { visit, seq: 0, asked: 0, answered: 0, used: performance.now(), waiting: null };
    town.pages.set(stream, page);
    return page;
  }

  function leavePage(town: Town, stream: string): void {
    const page = town.pages.get(stream)!;
    town.pages.delete(stream);
    page.waiting?.reject(new Interrupted());
    page.visit.leave();
  }

  let generation = 0;
  /** The cities of a game that is over go with it. */
  function forgetOld(): void {
    if (generation === books.generationOf(realm())) return;
    generation = books.generationOf(realm());
    copies.forget(generation);
  }

  const sweep = setInterval(() => {
    const now = performance.now();
    try {
      forgetOld();
    } catch {
      generation = 0; // The disk refuses to write; the next time will do.
    }
    for (const [id, town] of towns) {
      for (const [stream, { used }] of town.pages) if (now - used > AWAKE) leavePage(town, stream);
      const over = !books.cityNamed(realm(), id);
      if (!over && (now - town.used < AWAKE || town.fighting || town.dealing)) continue;
      towns.delete(id);
      for (const stream of [...town.pages.keys()]) leavePage(town, stream);
      town.steward.leave();
    }
  }, SWEEP);

  /** Whether the commander still has to say if a city comes along. */
  const isOpen = (city: books.City): boolean => !!classic && !towns.has(city.id) && !copies.has(city.id);

  /** Moves the city of a classic code here, for good. */
  function bring(city: books.City, account: number, code: unknown): void {
    if (!guesses(String(account)).spend())
      throw new Refusal('Trop d’essais. Attends une minute avant de réessayer.', 429);
    const known = typeof code === 'string' && /^[0-9a-f]{64}$/.test(code);
    const seat = known ? classic!.seatOf(digestOf(code)) : null;
    if (!seat) throw new Refusal('Ce code privé n’ouvre aucune cité. Vérifie-le.', 403);
    const world = worldOf(seat);
    if (!world) throw new Refusal('Cette cité ne peut pas être chargée. Préviens l’administrateur du serveur.', 503);
    const stored = save(undefined, () => {
      copies.save(city.id, pack(world), true);
      classic!.endSeat(seat.id);
    });
    if (!stored) throw new Refusal(UNSAVED, 503);
  }

  /** From the newest copy of the campaign that loads. */
  function worldOf({ campaign, id }: Seat): string | null {
    for (const copy of classic!.copies(campaign)) {
      try {
        const world = emigrate(unpack(copy), id, Date.now());
        if (!world) continue;
        const text = JSON.stringify(world);
        migrate(JSON.parse(text) as World);
        return text;
      } catch {
        // An older copy may do.
      }
    }
    return null;
  }

  /** Steering is no loss, and a battle that runs goes on. */
  function mustBeStored({ id }: books.City, command: unknown): void {
    if (command === undefined || (command as CityFields | null)?.type === 'move') return;
    if (performance.now() - (unstored.get(id) ?? Infinity) > UNSTORED) throw new Refusal(UNSAVED, 503);
  }

  function give(page: Page, command: unknown, id: string, whole: boolean): void {
    try {
      page.visit.order(command, id, whole);
    } catch {
      // Lists within lists, deeper than a message to a thread can be.
      throw new Refusal('Cette demande est illisible.');
    }
  }

  /** Buys for the city with the gold of the world. */
  function resupply(town: Town, request: Request): void {
    if (isAnswered(request)) return;
    books.resupply(realm(), town.city, time());
    if (!save(request)) throw new Refusal(UNSAVED, 503);
    tell(town);
  }

  return {
    async ask(world, commander, wish) {
      const city = books.cityOf(realm(), world, commander);
      // The city hears only of parcels that are stored.
      if (!city || !save()) return { refused: AWAY };
      if (isOpen(city)) return { refused: 'Ouvre d’abord ta cité.' };
      const town = townOf(city);
      town.used = performance.now();
      const dealt = await new Promise<Dealt>((resolve) => {
        town.dealing = resolve;
        town.steward.deal(wish, books.deliveryFor(realm(), city));
      });
      town.dealing = null;
      if ('refused' in dealt) return dealt;
      const { lent, report, world: copy } = dealt;
      return {
        answer: { lent, note: report.note },
        book: () => books.arrived(realm(), city, report.parcel),
        write: () => copies.save(city.id, copy, true),
        done() {
          unstored.delete(city.id);
          town.steward.decide(true);
        },
        undo: () => town.steward.decide(false),
      };
    },

    deliver() {
      for (const town of towns.values()) if (books.cityNamed(realm(), town.city.id)) tell(town);
    },

    async visit(account, { player, stream, frame, command, requestId, claim, start }) {
      const city = books.cityOfAccount(realm(), account);
      if (!city || city.commander !== player)
        throw new Refusal('Cette cité n’est pas la tienne. Recharge la page.', 409);
      if (typeof stream !== 'string' || !/^[0-9a-f]{32}$/.test(stream))
        throw new Refusal('Cette demande est illisible.');
      if (isOpen(city)) {
        if (claim !== undefined) bring(city, account, claim);
        else if (start !== true) return '{"claimRequired":true}';
      }
      mustBeStored(city, command);
      const town = townOf(city);
      const page = pageOf(town, stream);
      page.used = town.used = performance.now();

      const id = typeof requestId === 'string' && requestId.length <= 64 ? requestId : randomBytes(16).toString('hex');
      const bought = (command as CityFields | undefined)?.type === 'supply';
      if (bought) resupply(town, { account, id });
      page.waiting?.reject(new Interrupted());
      page.waiting = null;
      const whole = frame !== page.seq || page.answered < page.asked;
      if (command === undefined || bought) page.visit.ask(whole);
      else give(page, command, id, whole);
      page.asked++;
      const shown = new Promise<string>((resolve, reject) => (page.waiting = { resolve, reject }));
      const patience = setTimeout(() => page.waiting?.reject(new Interrupted()), PATIENCE);
      try {
        return withPurse(await shown, city);
      } finally {
        clearTimeout(patience);
      }
    },

    stop: () => clearInterval(sweep),
  };

  /** Adds what the city's page shows of the world around it. */
  function withPurse(frame: string, city: books.City): string {
    const { cost, amount } = books.supplyFor(realm(), city);
    const purse = {
      strategicGold: books.goldOf(realm(), city),
      supplyCost: cost,
      supplyAmount: amount,
      hqMerit: HQ_MERIT,
    };
    return `${JSON.stringify(purse).slice(0, -1)},${frame.slice(1)}`;
  }
}
