/*
 * Runs the socket route on a real local port, with a phone that stops reading, to see when its
 * visit rests and goes on.
 */
import websocket from '@fastify/websocket';
import fastify from 'fastify';
import { expect, it, vi } from 'vitest';
import { LONGEST_WAIT } from '../../tests/limits.ts';
import { testPhone } from '../fixture.ts';
import type { Guest, Keeper, Visit } from './keeper.ts';
import { serveSocket } from './socket.ts';

it('lets a stuck line rest, and go on once everything has gone out', async () => {
  const app = fastify();
  await app.register(websocket);
  const rest = vi.fn();
  const enter = vi.fn((_seat: unknown, _name: string, _guest: Guest) => ({ rest, leave() {} }) as unknown as Visit);
  serveSocket(app, { enter } as unknown as Keeper, () => ({ seat: { id: 'ann', campaign: 'c' }, name: 'Ann' }));
  await app.listen({ port: 0, host: '127.0.0.1' });
  const { port } = app.server.address() as { port: number };
  // The stubbed sign-in accepts any first message, even this empty one.
  const { socket } = testPhone(port, {});
  await vi.waitFor(() => expect(enter).toHaveBeenCalled(), LONGEST_WAIT);
  const [, , guest] = enter.mock.calls[0]!;
  socket.pause();
  const frame = JSON.stringify({ text: 'x'.repeat(100_000) });
  // The loop ends once over 262,144 bytes wait in the host's socket; 1000 frames of 100 kB are
  // only its upper bound.
  for (let i = 0; i < 1000 && !rest.mock.calls.length; i++) guest.show(frame, 0);
  // Frames that were on their way when it got stuck.
  guest.show(frame, 0);
  expect(rest.mock.calls).toEqual([[true]]);
  socket.resume();
  // Each sent frame calls goOn; the first to find the backlog small enough clears resting, so
  // later ones stay quiet.
  await vi.waitFor(() => expect(rest.mock.calls).toEqual([[true], [false]]), LONGEST_WAIT);
  socket.close();
  await app.close();
});
