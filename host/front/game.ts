/**
 * Keeps the strategic worlds: brings them to the present, hands them the orders, and stores what changed before anybody
 * hears of it. All of it runs on the main thread, one piece after the other.
 */
import { FOUND } from '../../front/admin/tables.ts';
import type { FastifyBaseLogger } from 'fastify';
import { randomBytes } from 'node:crypto';
import {
  type Actor,
  advance,
  ALONG,
  type Env,
  freshRealm,
  game as gameOf,
  isBehind,
  nameTaken,
  needsBackup,
  openRealm,
  order,
  present,
  putBack,
  question,
  record,
  type Realm,
  restartRealm,
  snapshot,
  takeChanges,
  type Wants,
} from '../../front/realm/realm.ts';
import type { ActionRequest, HeldKeys } from '../../front/snapshot.ts';
import type { Accounts } from './accounts.ts';
import type { Cities, GrantedWish, Surroundings } from './cities/cities.ts';
import type { Entered, Fields, Visitor } from './entrance.ts';
import { Refusal, UNSAVED } from './refusal.ts';
import type { Request, Rows } from './rows.ts';

/** What the host adds to an answer. */
type More = NonNullable<Wants['more']>;

export interface Game {
  /** The whole answer for whoever asks, as JSON text, and how many of its large parts they did not hold. */
  state(visitor: Visitor, held?: HeldKeys, once?: Entered['once']): { text: string; large: number };
  /** What a city's page asks and orders; answers a frame as JSON text. */
  city(visitor: Visitor, request: Fields): Promise<string>;
  /** Carries an order out, or refuses it. Afterwards it is stored. One that had been carried out says so. */
  order(visitor: Visitor, request: Fields): Promise<Entered>;
  /** What the lists of accounts, content and ranks ask. */
  question(visitor: Visitor, name: 'accounts' | 'config' | 'ranks', query: Fields): unknown;
  /** Writes into the journal of operations what the host did for an administrator. */
  record(visitor: Visitor, what: string): void;
  generation(): number;
  inviteOnly(): boolean;
  isSimulated(name: string): boolean;
  /** For the operator: `stopped` when the clock stands still for a fault, and `faults` in the rules since the start. */
  health(): { behind: boolean; saveError: boolean; stopped: boolean; faults: number };
  stop(): void;
}

interface Services {
  rows: Rows;
  accounts: Accounts;
  /** Milliseconds since 1970. */
  now: () => number;
  /** The clock runs by itself: administrators cannot advance it. */
  natural: boolean;
  /** Of the wrapper application that players can download here. */
  androidVersion?: string;
  /** Makes a checked copy of everything, or refuses. */
  backup: (reason: 'order' | 'restart') => Promise<void>;
  /** What administrators see of the host. */
  report: () => More['ops'];
  log: FastifyBaseLogger;
  cities: (surroundings: Surroundings) => Cities;
}

/** Longest piece of simulated time between two requests, ms. */
const SLICE = 10;
/** Without any request the worlds move on this often, ms. */
const TICK = 1000;
/** Orders of one account that may wait for each other. */
const MOST_WAITING = 8;

const describe = (error: unknown): string => (error instanceof Error && error.stack) || String(error);

export function openGame({ rows, accounts, now, natural, backup, report, log, ...services }: Services): Game {
  const { androidVersion } = services;
  const env = (): Env => ({
    now: now(),
    secret: () => randomBytes(32).toString('hex'),
    natural,
    nameTaken: accounts.isTaken,
    tell: (what) => log.warn(what),
    fault(error, where) {
      faults++;
      log.error({ error: describe(error), where }, 'fault in the rules; undone');
    },
  });
  let faults = 0;
  let stopped = false;
  let saveError = false;
  /** Something was stored that the cities have not been told. */
  let isNews = false;
  let realm = load();
  const cities = services.cities({
    realm: () => realm,
    time: () => present(realm, now()),
    save,
    isAnswered: rows.isAnswered,
  });

  function load(): Realm {
    const stored = [...rows.all()];
    if (!stored.length) return begin(freshRealm(env()));
    const { realm: opened, aside } = openRealm(stored, env());
    for (const { place, table, id, why } of aside)
      if (why !== ALONG) log.error({ world: place, table, id, why }, 'damaged row set aside; the rest goes on');
    if (aside.length) rows.setAside(aside, takeChanges(opened));
    else rows.write(takeChanges(opened));
    return opened;
  }

  /** Stores a new game in place of whatever there was. */
  function begin(fresh: Realm): Realm {
    rows.replace(takeChanges(fresh));
    return fresh;
  }

  /** Stores what changed. When that fails, the rows are as before. */
  function save(request?: Request, also?: () => void): boolean {
    const changes = takeChanges(realm);
    if (!changes.length && !request && !also) return true;
    try {
      rows.write(changes, request, also);
      isNews ||= changes.length > 0;
      if (saveError) log.warn('worlds saved again');
      saveError = false;
      return true;
    } catch (error) {
      putBack(realm, changes);
      if (!saveError) log.error({ error: String(error) }, 'worlds not saved; nothing of it happened');
      saveError = true;
      return false;
    }
  }

  /** The open cities hear of it once it is stored. */
  function tellCities(): void {
    if (isNews) cities.deliver();
    isNews = false;
  }

  /** Brings the worlds as far as a slice reaches; true when that is the present. */
  function moveOn(): boolean {
    const until = performance.now() + SLICE;
    const caughtUp = advance(realm, env(), () => performance.now() >= until);
    const stored = save();
    if (stored) tellCities();
    return stored && caughtUp;
  }

  let timer: NodeJS.Timeout;
  function tick(): void {
    let caughtUp = true;
    try {
      caughtUp = moveOn();
      if (stopped) log.warn('the worlds’ clock goes on');
      stopped = false;
    } catch (error) {
      if (!stopped) log.error({ error: describe(error) }, 'the worlds’ clock stands still');
      stopped = true;
    }
    // Requests are heard between two slices.
    timer = setTimeout(tick, caughtUp || saveError ? TICK : 0);
  }
  tick();

  const waiting = new Map<number, { last: Promise<unknown>; count: number }>();

  /** Orders of one account run one after another, for a city may have to be asked. */
  async function inTurn<T>(account: number, work: () => Promise<T>): Promise<T> {
    const line = waiting.get(account) ?? { last: Promise.resolve(), count: 0 };
    if (line.count >= MOST_WAITING) throw new Refusal('Attends la fin de tes ordres précédents.', 429);
    waiting.set(account, line);
    line.count++;
    const turn = line.last.then(work);
    line.last = turn.catch(() => {});
    try {
      return await turn;
    } finally {
      if (!--line.count) waiting.delete(account);
    }
  }

  /** Stores an order together with what its commander's city did for it. */
  function store(request?: Request, granted?: GrantedWish): boolean {
    granted?.book();
    return save(request, granted?.write);
  }

  async function obey(actor: Actor, fields: ActionRequest, request?: Request): Promise<Entered> {
    if (request && rows.isAnswered(request)) return { once: { repeated: true } };
    if (actor.admin && needsBackup(fields.action)) await backup(fields.action === 'adminReset' ? 'restart' : 'order');

    let answer = order(realm, actor, fields, env());
    let granted: GrantedWish | undefined;
    if ('ask' in answer) {
      const asked = await cities.ask(answer.world, answer.commander, answer.ask);
      if ('refused' in asked) throw new Refusal(asked.refused, 409);
      granted = asked;
    }
    let stored = false;
    let settled = false;
    try {
      if (granted) answer = order(realm, actor, fields, env(), granted.answer);
      const done = 'done' in answer;
      // A refused order may still have brought the worlds to the present.
      stored = done ? store(request, granted) : save();
      settled = done && stored;
    } finally {
      // The city waits for one or the other.
      if (settled) granted?.done();
      else granted?.undo();
    }
    if (stored) tellCities();
    if ('refused' in answer) throw new Refusal(answer.refused, 409);
    if (!stored) throw new Refusal(UNSAVED, 503);
    if ('restart' in answer && answer.restart) {
      realm = begin(restartRealm(realm, env()));
      log.warn({ generation: gameOf(realm).generation }, 'the game began anew');
    }
    if (fields.action === 'adminInvites' && !gameOf(realm).inviteOnly) accounts.voidInvitations();
    return {};
  }

  /** True once for each session after the game began anew. */
  function isRestarted({ account, token }: Visitor): boolean {
    const { generation } = gameOf(realm);
    if (!account || account.generation === generation) return false;
    accounts.setGeneration(token, generation);
    return true;
  }

  const actorOf = ({ account }: Visitor): Actor | null =>
    account && { account: account.id, name: account.name, admin: account.admin, profile: account.profile };

  return {
    state(visitor, held, once) {
      if (!isBehind(realm, now())) moveOn();
      const more: More = { androidVersion, ...once };
      if (isRestarted(visitor)) more.restarted = true;
      if (visitor.account?.admin) more.ops = report();
      let large = 0;
      const text = snapshot(realm, actorOf(visitor), env(), { held, more, weigh: (parts) => (large = parts) });
      return { text, large };
    },
    city({ account }, request) {
      if (!account) throw new Refusal('Connecte-toi pour continuer.', 401);
      if (request.generation !== gameOf(realm).generation)
        throw new Refusal('La partie a recommencé. Recharge la page.', 409);
      return cities.visit(account.id, request);
    },
    async order(visitor, fields) {
      const actor = actorOf(visitor);
      if (!actor) throw new Refusal('Connecte-toi pour continuer.', 401);
      const { requestId } = fields;
      const request =
        typeof requestId === 'string' && requestId && requestId.length <= 64
          ? { account: actor.account, id: requestId }
          : undefined;
      return inTurn(actor.account, () => obey(actor, fields as ActionRequest, request));
    },
    question(visitor, name, query) {
      const actor = actorOf(visitor);
      if (!actor) throw new Refusal('Connecte-toi pour continuer.', 401);
      const found =
        name === 'accounts' && actor.admin
          ? accounts
              .search(String(query.q ?? '').slice(0, 24), FOUND)
              .map(({ id, name, admin }) => ({ id, name, admin, signals: accounts.signalsOf(id) }))
          : [];
      const reply = question(realm, actor, env(), name, { ...query, accounts: found });
      if ('refused' in reply) throw new Refusal(reply.refused, 403);
      return reply.answer;
    },
    record(visitor, what) {
      record(realm, actorOf(visitor)!, env(), what);
      save();
    },
    generation: () => gameOf(realm).generation,
    inviteOnly: () => gameOf(realm).inviteOnly,
    isSimulated: (name) => nameTaken(realm, name),
    health: () => ({ behind: isBehind(realm, now()), saveError, stopped, faults }),
    stop() {
      clearTimeout(timer);
      cities.stop();
      save();
    },
  };
}
