/**
 * The phone's link: the first message signs in, the others are orders; frames go back. Whatever a page does wrong ends
 * its connection and nothing else. Code 1008 and `varrowError` are final for the page, so they are kept for refusals that
 * no new try can mend; after any other end it comes back by itself.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { household, isOwnPage } from '../address.ts';
import { allowance } from '../allowance.ts';
import { buildMark } from '../build-mark.ts';
import { noteRefused, places } from '../crowd.ts';
import type { Keeper, Visit } from './keeper.ts';
import type { Answer } from './sign-in.ts';

const CLOSE = { binary: 1003, broken: 1007, failed: 1011, restart: 1012, later: 1013 };

/** Steering alone sends 22 messages a second; a line that was stuck for half a minute delivers them all at once. */
const MESSAGES = { most: 700, perSecond: 60 };
/** A whole frame costs as much as this many orders. */
const WHOLE = 15;
/** Pages of one city; the one that came first gives way. */
const PAGES = 6;
/** A school or a phone network shares one address. When it has too many, the oldest without a player gives way. */
const CONNECTIONS = 150;
/** A page that has not signed in after this long never will, ms. */
const SIGN_IN = 10_000;
/** A connection that does not answer from one beat to the next is dead, ms. */
const HEARTBEAT = 30_000;
/** A slow line gets no new frames while this much waits for it, bytes. */
const BACKLOG = 262_144;

const TOO_MANY =
  'Ta cité est ouverte dans trop de pages à la fois. Ferme-les, puis recharge celle-ci. / Your city is open in too many pages at once. Close them, then reload this one.';

export function serveSocket(
  app: FastifyInstance,
  keeper: Keeper,
  signIn: (profile: unknown, address: string) => Answer,
): void {
  const silent = new WeakSet<WebSocket>();
  const heartbeat = setInterval(() => {
    for (const socket of app.websocketServer.clients) {
      if (silent.has(socket)) {
        socket.terminate();
        continue;
      }
      silent.add(socket);
      socket.ping();
    }
  }, HEARTBEAT);
  app.addHook('onClose', async () => clearInterval(heartbeat));

  const comeIn = places(CONNECTIONS);
  const note = noteRefused(app.log);
  /** By seat, in the order of their coming. */
  const pages = new Map<string, Set<{ refuse(text: string): void }>>();

  // A browser says which page opens the line. Without this, any page could play with a city that it does not own.
  const ownPagesOnly = async ({ headers, host }: FastifyRequest, reply: FastifyReply) => {
    if (!isOwnPage(headers.origin, host)) return reply.code(403).send({ error: 'foreign page' });
  };

  app.get('/classic/socket', { websocket: true, preValidation: ownPagesOnly }, (socket, request) => {
    const address = household(request.ip);
    const putOff = (limit: string) => {
      note(address, limit);
      socket.close(CLOSE.later);
    };
    const place = comeIn(request.ip, () => putOff('city pages'));
    if (!place) return putOff('city pages');
    socket.on('close', place.leave);

    const messages = allowance(MESSAGES);
    let visit: Visit | null = null;
    let resting = false;

    const show = (frame: string) => {
      socket.send(frame, goOn);
      if (!resting && socket.bufferedAmount > BACKLOG) visit?.rest((resting = true));
    };
    const goOn = () => {
      if (resting && socket.bufferedAmount <= BACKLOG) visit?.rest((resting = false));
    };
    const refuse = (text: string) => {
      socket.send(JSON.stringify({ varrowError: text }));
      socket.close();
    };
    const enter = (profile: unknown) => {
      const answer = signIn(profile, address);
      if (!answer.seat) {
        if (answer.refusal) refuse(answer.refusal);
        else putOff('city sign-ins');
        return;
      }
      const interrupt = () => socket.close(CLOSE.restart);
      const { seat, name, giveUp } = answer;
      const turnAway = (text: string) => {
        if (!giveUp) return refuse(text);
        giveUp();
        interrupt();
      };
      place.keep();
      welcome(seat.id);
      if (buildMark) socket.send(JSON.stringify({ varrowBuild: buildMark }));
      visit = keeper.enter(seat, name, { show, interrupt, refuse: turnAway });
    };
    const welcome = (seat: string) => {
      const page = { refuse };
      const open = pages.get(seat) ?? new Set();
      pages.set(seat, open.add(page));
      if (open.size > PAGES) {
        const first = [...open][0]!;
        open.delete(first);
        first.refuse(TOO_MANY);
      }
      socket.on('close', () => {
        open.delete(page);
        if (!open.size) pages.delete(seat);
      });
    };
    const hear = (text: string) => {
      let message: unknown;
      try {
        message = JSON.parse(text);
      } catch {
        return socket.close(CLOSE.broken);
      }
      if (!visit) enter(message);
      else if ((message as { type?: unknown } | null)?.type === 'resync') {
        if (!messages.spend(WHOLE)) return socket.close(CLOSE.later);
        visit.ask(true);
      } else visit.order(message);
    };

    const hurry = setTimeout(() => socket.close(CLOSE.later), SIGN_IN);
    socket.on('message', (data, binary) => {
      clearTimeout(hurry);
      if (socket.readyState !== socket.OPEN) return;
      if (binary) return socket.close(CLOSE.binary);
      if (!messages.spend()) return socket.close(CLOSE.later);
      try {
        hear(String(data));
      } catch (error) {
        request.log.error({ error: String(error) }, 'message not handled');
        socket.close(CLOSE.failed);
      }
    });
    socket.on('pong', () => silent.delete(socket));
    socket.on('close', () => {
      clearTimeout(hurry);
      visit?.leave();
    });
  });
}
