/** What the administrators' report says about the server's load. */
import type { FastifyInstance } from 'fastify';
import type { Socket } from 'node:net';
import type { Traffic } from '../../front/snapshot.ts';

const LAST = 500;
/** Processor time is measured over this long, ms. */
const SPAN = 10_000;

export function countTraffic(app: FastifyInstance): () => Traffic {
  const counted = { active: 0, cpu: 0, requests: 0, errors: 0 };
  const times: number[] = [];
  const open = new Set<Socket>();
  let sent = 0;

  app.server.on('connection', (socket) => {
    open.add(socket);
    socket.once('close', () => {
      open.delete(socket);
      sent += socket.bytesWritten;
    });
  });
  app.addHook('onRequest', async (_request, reply) => {
    counted.active++;
    reply.raw.once('close', () => {
      counted.active--;
      times[counted.requests++ % LAST] = reply.elapsedTime;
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
    for (const socket of open) bytes += socket.bytesWritten;
    return { ...counted, connections: open.size, bytes, p95: sorted[Math.floor(sorted.length * 0.95)] ?? 0 };
  };
}
