/** Nobody takes all the room: so many connections of one address may be open at once. */
import type { FastifyBaseLogger } from 'fastify';
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { household, isLocal, neighbourhood } from './address.ts';
import { allowances } from './allowance.ts';

/** The operator hears of an address that is refused, and of the same limit once an hour at most. */
const NOTES = { most: 1, perSecond: 1 / 3600 };

/** Tells the operator which address is refused, and by what limit: a school may stand behind it. */
export function noteRefused(log: Pick<FastifyBaseLogger, 'warn'>): (address: string, limit: string) => void {
  const notes = allowances(NOTES);
  return (address, limit) => {
    if (notes(`${neighbourhood(address)} ${limit}`).spend()) log.warn({ address, limit }, 'refused: over the limit');
  };
}

/** A place that somebody has. */
interface Place {
  /** From now on nobody is let in instead. */
  keep(): void;
  leave(): void;
}

/**
 * Answers a place, or null when the address has them all. Of those who could make room and keep nothing yet, the one that
 * came first does so for a newcomer.
 */
export function places(most: number): (ip: string, makeRoom?: () => void) => Place | null {
  const taken = new Map<string, Set<{ makeRoom?: () => void }>>();
  return (ip, makeRoom) => {
    // A proxy on this machine that does not say who comes speaks for everybody.
    if (isLocal(ip)) return { keep() {}, leave() {} };
    const address = household(ip);
    const inside = taken.get(address) ?? new Set();
    if (inside.size >= most) {
      const first = [...inside].find((other) => other.makeRoom);
      if (!first) return null;
      inside.delete(first);
      first.makeRoom!();
    }
    const guest = { makeRoom };
    taken.set(address, inside.add(guest));
    return {
      keep: () => void (guest.makeRoom = undefined),
      leave() {
        if (inside.delete(guest) && !inside.size) taken.delete(address);
      },
    };
  };
}

/** Hangs up on whoever opens one connection too many; one that has asked nothing yet gives way to the next. */
export function keepRoom(server: Server, most: number, note: ReturnType<typeof noteRefused>): void {
  const enter = places(most);
  const taken = new WeakMap<Duplex, Place>();
  const keep = ({ socket }: IncomingMessage) => taken.get(socket)?.keep();
  server.on('request', keep);
  server.on('upgrade', keep);
  server.on('connection', (line) => {
    const ip = line.remoteAddress ?? '';
    const place = enter(ip, () => line.destroy());
    if (!place) {
      note(household(ip), 'connections');
      return void line.destroy();
    }
    taken.set(line, place);
    line.once('close', place.leave);
  });
}
