/** What the administrators' report says about the server's load. */
import { ANSWERS } from '../../front/admin/tables.ts';
import type { FastifyInstance } from 'fastify';
import type { Socket } from 'node:net';
import type { Traffic } from '../../front/snapshot.ts';

/** Processor time is measured over this long, ms. */
const SPAN = 10_000;
/** Browsers wait for an answer before they ask again on the same connection, and so do proxies. */
const MOST_UNANSWERED = 4;

export function countTraffic(app: FastifyInstance): () => Traffic {
  const counted = { cpu: 0, requests: 0, errors: 0 };
  const times: number[] = [];
  /**
   * Requests under way, by connection. An answer that waits behind another one never hears that their connection broke
   * (Node closes only the one that is being sent), so whatever is left goes with its connection.
   */
  const open = new Map<Socket, number>();
  const add = (socket: Socket, requests: number) => {
    const before = open.get(socket);
    if (before !== undefined) open.set(socket, before + requests);
  };
  let sent = 0;

  app.server.on('connection', (socket) => {
    open.set(socket, 0);
    socket.once('close', () => {
      open.delete(socket);
      sent += socket.bytesWritten;
    });
  });
  app.addHook('onRequest', async ({ socket }, reply) => {
    // A hundred questions in one breath would be worked out before anybody else is heard, and kept for who never reads.
    if ((open.get(socket) ?? 0) >= MOST_UNANSWERED) {
      socket.destroy();
      return reply.hijack();
    }
    add(socket, 1);
    reply.raw.once('close', () => {
      add(socket, -1);
      times[counted.requests++ % ANSWERS] = reply.elapsedTime;
      if (reply.statusCode >= 400) counted.errors++;
    });
  });

  let before = process.cpuUsage();
  const measure = setInterval(() => {
    const { user, system } = process.cpuUsage(before);
    counted.cpu = (user + system) / 10 / SPAN;
    before = process.cpuUsage();
  }, SPAN);
  app.addHook('onClose', async () => clearInterval(measure));

  return () => {
    const sorted = times.toSorted((a, b) => a - b);
    let bytes = sent;
    let active = 0;
    for (const [socket, requests] of open) {
      bytes += socket.bytesWritten;
      active += requests;
    }
    return { ...counted, active, connections: open.size, bytes, p95: sorted[Math.floor(sorted.length * 0.95)] ?? 0 };
  };
}
