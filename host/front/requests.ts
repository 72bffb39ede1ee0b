/**
 * What the start page asks: the state, actions, and the administrators' and leaderboards' own questions. Who asks is known
 * from the session's cookie alone. Whatever is wrong with a request ends in one French sentence and an unchanged world.
 */
import type { FastifyError, FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { setTimeout as sleep } from 'node:timers/promises';
import { household, isLocal, isOwnPage, neighbourhood } from '../address.ts';
import { allowances } from '../allowance.ts';
import { noteRefused } from '../crowd.ts';
import type { Account, Accounts } from './accounts.ts';
import { sendText } from './compressed.ts';
import type { Entered, Entrance, Fields, Visitor } from './entrance.ts';
import { buildMark } from '../build-mark.ts';
import { Refusal as RefusedByRules } from '../../front/realm/refusal.ts';
import { OTHER_PLAYER } from '../../front/sign-in/tables.ts';
import type { HeldKeys } from '../../front/snapshot.ts';
import { Interrupted } from './cities/cities.ts';
import type { Game } from './game.ts';
import { digestOf } from './private-codes.ts';
import { Refusal, TooMany, UNSAVED } from './refusal.ts';

/** The longest action is a whole content version or the trace of a skill game, bytes. */
const LONGEST = 512 * 1024;
/** Strangers have a name, a password and a code to say, bytes. */
const LONGEST_OF_STRANGERS = 4096;
/** Reading a long text takes time from everybody: so many bytes count as one more request. */
const ONE_REQUEST = 16 * 1024;
/** No action nests its fields deeper; reading thousands of lists in each other would hold up everybody. */
const DEEPEST = 32;
/**
 * A page waits 30 s for an answer, and 10 more for that to the same request, ms. Its player may press again within ten
 * minutes, and needs what was given out: the account is made, the code is used up.
 */
const REPEATED = 60_000;
const PRESSED_AGAIN = 660_000;
const COOKIE = 'varrow';
/** The cookie outlives the session, which the server ends, seconds. */
const COOKIE_AGE = 34_560_000;

/**
 * A page polls every 6 s, after its own events, and once for each order of its city. Each large part that it gets counts
 * as one more request, and a page that was just loaded, or gave an order, gets all three.
 */
const OF_ACCOUNT = { most: 180, perSecond: 5 };
/** While its armies fight, a city's page asks as fast as it is answered. */
const OF_CITY = { most: 120, perSecond: 12 };
/** The first frame of a page is a whole one, and counts as so many more requests. */
const WHOLE_FRAME = 3;
/**
 * Large parts take time from everybody. Accounts that get more of them than anybody plays for stand in one line, and the
 * server works on a single answer for all of them.
 */
const OF_PARTS = { most: 30, perSecond: 3 };
/**
 * Hundreds of accounts behind one address would hold up everybody before each has had too much: together they have so many
 * states and large parts, and stand in the line beyond that.
 */
const OF_NETWORK = { most: 100, perSecond: 20 };
/** In the line everybody gets so many large parts before anybody gets more; an answer without any counts a little. */
const ROUND = 3;
const SMALL_ANSWER = 0.2;
/** The line waits no longer than this for one answer, ms: a city may be slow to wake. */
const TURN = 200;
/** A school or a phone network shares one address: as many for all who are signed in there as for all others. */
const OF_ADDRESS = { most: 1000, perSecond: 300 };
/**
 * Two classes that fight there need more. Whoever asks no more than one plays for, and so has half of his own stock left,
 * gets it from here: enough beside forty accounts that ask all they may, and not what hundreds of them could.
 */
const OF_CALM = { most: 5000, perSecond: 1000 };

const TOO_FAST = 'Trop de demandes à la fois. Attends un instant.';
const TOO_LONG = 'Cette demande est trop longue.';
const UNREADABLE = 'Cette demande est illisible.';
const SENTENCES: Record<string, string> = {
  FST_ERR_CTP_BODY_TOO_LARGE: TOO_LONG,
  FST_ERR_CTP_INVALID_MEDIA_TYPE: 'Le serveur ne lit que du JSON.',
};

export function serveFront(app: FastifyInstance, accounts: Accounts, entrance: Entrance, game: Game): void {
  void app.register(
    async (api) => {
      const ofAccount = allowances(OF_ACCOUNT);
      const ofCity = allowances(OF_CITY);
      const ofParts = allowances(OF_PARTS);
      const ofNetwork = allowances(OF_NETWORK);
      const ofPlayers = allowances(OF_ADDRESS);
      const ofStrangers = allowances(OF_ADDRESS);
      const ofCalm = allowances(OF_CALM);
      const line = openLine();
      const answerOnce = sameAnswers(accounts, entrance);

      api.removeAllContentTypeParsers();
      const parse = api.getDefaultJsonParser('error', 'error');
      api.addContentTypeParser<string>(
        'application/json',
        { parseAs: 'string', bodyLimit: LONGEST },
        (request, body, done) => (isDeep(body) ? done(new Refusal(UNREADABLE)) : parse(request, body, done)),
      );
      api.addHook('onRequest', async (request, reply) => {
        reply.header('cache-control', 'no-store');
        if (buildMark) reply.header('x-varrow-build', buildMark);
        // Who asks, and how often, is settled before anything that they sent is read.
        const { account, address } = visitorOf(request);
        const length = bodyLength(request);
        const city = request.routeOptions.url === '/api/city';
        const own = account && (city ? ofCity : ofAccount)(String(account.id));
        // What an account may not ask costs those nothing who share its address.
        if (own && !own.spend(1 + Math.floor(length / ONE_REQUEST))) throw new Refusal(TOO_FAST, 429);
        const isCalm = own && own.left() > (city ? OF_CITY : OF_ACCOUNT).most / 2;
        const shared = account ? ofPlayers : ofStrangers;
        // A proxy on this machine that does not say who comes speaks for everybody.
        const passes = isLocal(request.ip) || shared(address).spend() || (isCalm && ofCalm(address).spend());
        // A city's page takes an empty answer for a broken line, and sends its order again.
        if (!passes) throw new TooMany(city ? '' : TOO_FAST, 'requests');
        if (request.method !== 'GET' && request.method !== 'HEAD' && !isOwnPage(request.headers.origin, request.host))
          throw new Refusal('Cette demande ne vient pas du jeu.', 403);
        if (!account && length > LONGEST_OF_STRANGERS) throw new Refusal(TOO_LONG, 413);
      });
      const note = noteRefused(app.log);
      api.setErrorHandler((error: FastifyError, request, reply) => {
        if (error instanceof TooMany) note(household(request.ip), error.limit);
        return answerError(error, request, reply);
      });

      function visitorOf(request: FastifyRequest): Visitor {
        const token = readCookie(request.headers.cookie);
        return { account: token ? accounts.visitor(token) : null, token, address: household(request.ip) };
      }

      /** Whatever a page said that it holds, its account pays for what it gets. */
      function pay(own: typeof ofAccount, { id }: Account, parts: number): void {
        for (const stock of [own, ofParts]) stock(String(id)).owe(parts);
        line.count(id, parts);
      }

      /** Works at once, or in its turn for an account that has had too much; its rights may have changed by then. */
      function fairly<T>(visitor: Visitor, work: (visitor: Visitor) => Promise<T>, isCrowded = false): Promise<T> {
        const { account, token } = visitor;
        if (!account || (!isCrowded && ofParts(String(account.id)).left() >= 0)) return work(visitor);
        return line.inTurn(account.id, () => work({ ...visitor, account: accounts.visitor(token) }));
      }

      const show = (
        request: FastifyRequest,
        reply: FastifyReply,
        asking: Visitor,
        held?: HeldKeys,
        once?: Entered['once'],
      ): Promise<FastifyReply> => {
        // A proxy on this machine that does not say who comes speaks for everybody.
        const network = isLocal(request.ip) ? undefined : ofNetwork(neighbourhood(asking.address));
        const work = async (visitor: Visitor) => {
          const { text, large } = game.state(visitor, held, once);
          if (visitor.account) {
            pay(ofAccount, visitor.account, large);
            network?.owe(1 + large);
          }
          return sendText(request, reply, text);
        };
        return fairly(asking, work, network && network.left() < 0);
      };

      api.get('/state', (request, reply) => show(request, reply, visitorOf(request), heldBy(request)));

      api.post('/action', async (request, reply) => {
        const visitor = visitorOf(request);
        const fields = request.body;
        if (typeof fields !== 'object' || fields === null || Array.isArray(fields))
          throw new Refusal('Cette action est illisible.');
        const { action } = fields as Fields;
        if (typeof action !== 'string') throw new Refusal('Cette action est illisible.');

        // Two pages of one browser share its session: the other may have let somebody else in.
        const { expectedUser } = fields as Fields;
        if (visitor.account && expectedUser !== undefined && expectedUser !== visitor.account.name)
          throw new Refusal(OTHER_PLAYER, 409);

        const own = Object.hasOwn(entrance, action) ? entrance[action] : undefined;
        const { token = visitor.token, once } = await (own
          ? answerOnce(own, visitor, fields as Fields)
          : game.order(visitor, fields as Fields));
        if (token !== visitor.token) reply.header('set-cookie', cookie(token, request.protocol === 'https'));
        // Rights and profile may have changed.
        const account = token ? accounts.visitor(token) : null;
        return show(request, reply, { ...visitor, account, token }, undefined, once);
      });

      api.post('/city', async (request, reply) => {
        const fields = request.body;
        if (typeof fields !== 'object' || fields === null) throw new Refusal(UNREADABLE);
        try {
          return await fairly(visitorOf(request), async (visitor) => {
            const frame = await game.city(visitor, fields as Fields);
            if (/"seq":(\d+)/.exec(frame)?.[1] === '1') pay(ofCity, visitor.account!, WHOLE_FRAME);
            return sendText(request, reply, frame);
          });
        } catch (error) {
          // An answer without a record means a broken link: the page then sends its order again.
          if (error instanceof Interrupted) return reply.code(503).send('');
          throw error;
        }
      });

      for (const name of ['accounts', 'config', 'ranks'] as const)
        api.get<{ Querystring: Fields }>(`/${name}`, (request, reply) =>
          sendText(request, reply, JSON.stringify(game.question(visitorOf(request), name, request.query))),
        );
    },
    { prefix: '/api' },
  );
}

/**
 * A page whose answer was lost sends its request again, word for word and with the same id. An account is made once, and
 * a recovery code opens once, so the second time gets what the first one got; also when the new session's cookie came
 * through and the rest did not. Whoever can say all that again knows the password in it: where the session has ended
 * since, for somebody else came in with this browser, it opens another one.
 */
function sameAnswers(
  accounts: Accounts,
  entrance: Entrance,
): (answer: Entrance[string], visitor: Visitor, fields: Fields) => Promise<Entered> {
  const given = new Map<string, Promise<Entered>>();
  return async (answer, visitor, fields) => {
    if (!fields.requestId) return answer(visitor, fields);
    const key = digestOf(JSON.stringify(fields)).toString('base64');
    const known = given.get(key);
    if (known) {
      const entered = await known;
      const hasEnded = entered.token && !accounts.visitor(entered.token);
      return hasEnded ? { ...entered, ...(await entrance.login!(visitor, fields)) } : entered;
    }
    const fresh = (async () => answer(visitor, fields))();
    given.set(key, fresh);
    const forget = () => given.delete(key);
    fresh.then(({ token, once }) => setTimeout(forget, token || once ? PRESSED_AGAIN : REPEATED).unref(), forget);
    return fresh;
  };
}

interface Line {
  /** Works for one account after another. */
  inTurn<T>(account: number, work: () => Promise<T>): Promise<T>;
  /** Notes what an account gets while others wait. */
  count(account: number, parts: number): void;
}

/**
 * Everybody has a turn in each round, and the last that came is next: one person among hundreds who ask without end hardly
 * waits, and nobody waits for good.
 */
function openLine(): Line {
  const waiting = new Map<number, (() => void)[]>();
  const had = new Map<number, number>();
  let round = 0;
  let busy = false;
  /** Who comes later has saved up nothing. */
  const shareOf = (account: number) => Math.max(round * ROUND, had.get(account) ?? 0);
  const roundOf = (account: number) => Math.floor(shareOf(account) / ROUND);

  function callNext(): void {
    const [first, ...others] = waiting.keys();
    busy = first !== undefined;
    if (first === undefined) return had.clear();
    const next = others.reduce((best, other) => (roundOf(other) <= roundOf(best) ? other : best), first);
    round = roundOf(next);
    const starts = waiting.get(next)!;
    const start = starts.shift()!;
    if (!starts.length) waiting.delete(next);
    start();
  }

  const count: Line['count'] = (account, parts) => {
    if (busy) had.set(account, shareOf(account) + parts);
  };
  return {
    count,
    async inTurn(account, work) {
      if (busy) {
        const starts = waiting.get(account) ?? [];
        waiting.set(account, starts);
        await new Promise<void>((start) => starts.push(start));
      }
      busy = true;
      count(account, SMALL_ANSWER);
      const done = (async () => work())();
      void Promise.race([done.catch(() => {}), sleep(TURN)]).then(callNext);
      return done;
    },
  };
}

/** A browser says how long a text is before it sends it. */
const bodyLength = ({ method, headers }: FastifyRequest): number =>
  method === 'POST' ? Number(headers['content-length'] ?? LONGEST) : 0;

/** Whether a JSON text holds too many lists and records in each other. */
function isDeep(text: string): boolean {
  let depth = 0;
  let quoted = false;
  for (let i = 0; i < text.length; i++) {
    const sign = text[i];
    if (sign === '"') quoted = !quoted;
    else if (quoted) i += sign === '\\' ? 1 : 0;
    else if (sign === '[' || sign === '{') depth++;
    else if (sign === ']' || sign === '}') depth--;
    if (depth > DEEPEST) return true;
  }
  return false;
}

/** The big parts that the page still has. */
function heldBy({ headers }: FastifyRequest): HeldKeys {
  const key = (name: string) => String(headers[`x-varrow-${name}`] ?? '');
  return { battles: key('battles'), map: key('map'), cities: key('cities') };
}

function readCookie(header = ''): string {
  for (const part of header.split(';')) {
    const [name, value = ''] = part.trim().split('=');
    if (name === COOKIE) return value;
  }
  return '';
}

const cookie = (token: string, secure: boolean): string =>
  `${COOKIE}=${token}; Path=/api; HttpOnly; SameSite=Strict; Max-Age=${COOKIE_AGE}${secure ? '; Secure' : ''}`;

function answerError(error: FastifyError, request: FastifyRequest, reply: FastifyReply): FastifyReply {
  if (error instanceof Refusal) return reply.code(error.status).send(error.message && { error: error.message });
  if (error instanceof RefusedByRules) return reply.code(409).send({ error: error.message });
  const status = error.statusCode ?? 500;
  if (status < 500) return reply.code(status).send({ error: SENTENCES[error.code] ?? UNREADABLE });
  request.log.error({ error: error.stack }, 'request failed');
  if (error.code?.startsWith('SQLITE_')) return reply.code(503).send({ error: UNSAVED });
  return reply.code(500).send({ error: 'Le serveur n’a pas pu répondre. Rien n’a changé.' });
}
