/**
 * The phone's link: the first message signs in, the others are orders; frames go back. Whatever a page does wrong ends
 * its connection and nothing else. Code 1008 and `varrowError` are final for the page, so they are kept for refusals that
 * no new try can mend; after any other end it comes back by itself.
 */
import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import { allowance } from './allowance.ts';
import type { Keeper, Visit } from './keeper.ts';
import type { Answer } from './sign-in.ts';

const CLOSE = { binary: 1003, broken: 1007, failed: 1011, restart: 1012, later: 1013 };

/** Steering alone sends 22 messages a second. */
const MESSAGES = { most: 200, perSecond: 60 };
/** A page that has not signed in after this long never will, ms. */
const SIGN_IN = 10_000;
/** A connection that does not answer from one beat to the next is dead, ms. */
const HEARTBEAT = 30_000;
/** A slow line gets no new frames while this much waits for it, bytes. */
const BACKLOG = 262_144;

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

  app.get('/classic/socket', { websocket: true }, (socket, request) => {
    const messages = allowance(MESSAGES);
    let visit: Visit | null = null;
    let behind = false;

    const show = (frame: string) => {
      if (socket.bufferedAmount > BACKLOG) {
        behind = true;
      } else if (behind) {
        behind = false;
        visit?.ask(true);
      } else {
        socket.send(frame);
      }
    };
    const refuse = (text: string) => {
      socket.send(JSON.stringify({ varrowError: text }));
      socket.close();
    };
    const enter = (profile: unknown) => {
      const answer = signIn(profile, request.ip);
      if (!answer.seat) {
        if (answer.refusal) refuse(answer.refusal);
        else socket.close(CLOSE.later);
        return;
      }
      const interrupt = () => socket.close(CLOSE.restart);
      const { seat, name, giveUp } = answer;
      const turnAway = (text: string) => {
        if (!giveUp) return refuse(text);
        giveUp();
        interrupt();
      };
      visit = keeper.enter(seat, name, { show, interrupt, refuse: turnAway });
    };
    const hear = (text: string) => {
      let message: unknown;
      try {
        message = JSON.parse(text);
      } catch {
        return socket.close(CLOSE.broken);
      }
      if (!visit) enter(message);
      else if ((message as { type?: unknown } | null)?.type === 'resync') visit.ask(true);
      else visit.order(message);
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
